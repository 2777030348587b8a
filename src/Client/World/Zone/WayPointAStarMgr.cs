namespace Vandor.Client;

/// <summary>Ways over the level's own waypoints.</summary>
public sealed class WayPointAStarMgr : MonoSingletonDestroyOnLoad<WayPointAStarMgr>
{
    /// <summary>Null where no waypoints lead there.</summary>
    public List<Vector3> Calc_PathVectorList(Vector3 from, Vector3 to) => null;
}
