namespace Vandor.Client;

/// <summary>Tells by the waypoints of a track in which round a runner is; the screen shows the leader's.</summary>
public sealed class PetRaceLabChecker : Component
{
    static int curMax = -1;

    static void ResetStatics() => curMax = -1;

    /// <summary>Where each round begins.</summary>
    [Field]
    public int[] iWayPointLap = [];

    public static void InitCount() => curMax = -1;

    public void Pass(int waypoint)
    {
        var lap = Math.Max(0, Array.FindLastIndex(iWayPointLap, mark => mark <= waypoint)) + 1;
        if (lap <= curMax)
            return;
        curMax = lap;
        Screen.ShowLap(Math.Min(lap, PetRaceMgr._MaxLabCount), PetRaceMgr._MaxLabCount);
    }
}
