namespace Vandor.Client;

/// <summary>Component that finds a runner's lap by the waypoints of the track. The screen shows the leader's lap.</summary>
public sealed class PetRaceLabChecker : Component
{
    static int curMax = -1;

    static void ResetStatics() => curMax = -1;

    /// <summary>The waypoint at which each lap begins.</summary>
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
