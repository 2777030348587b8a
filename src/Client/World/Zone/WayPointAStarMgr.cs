/*
 * Builds a graph from the level's waypoints once and then answers requests for routes with it.
 * BuildWayPointAStar numbers the points, joins paths whose ends meet, and fills mGraph.
 * Calc_PathVectorList tries a direct walk first; otherwise it picks the nodes nearest to both
 * positions, searches between them with Calc_AStar, and lets Navigation find the legs to and from
 * the graph. The graph must be built before a search can succeed.
 */
namespace Vandor.Client;

/// <summary>Parent of a level's paths: each child is a path, and each of its children a point of the path.</summary>
public sealed class WaypointManager : Component;

/// <summary>Planner of paths along the level's waypoints, so that heroes follow the roads instead of crossing the forest.</summary>
public sealed class WayPointAStarMgr : MonoSingletonDestroyOnLoad<WayPointAStarMgr>
{
    /// <summary>
    /// JunctionSqr is a squared distance: ends less than about 1.41 apart form a junction.
    /// </summary>
    const float StraightWalk = 20,
        JunctionSqr = 2,
        Stray = 1;

    readonly List<WPPathInfo> mWPPathInfoList = [];
    /// <summary>
    /// Corners of the latest Walk. Each call of Walk or IsStraight overwrites them, so copy them
    /// first if they are still needed.
    /// </summary>
    readonly List<Vector3> _leg = [];
    Graph mGraph = new();
    WaypointManager mWaypointMgr;

    sealed class WPPathInfo(Transform path)
    {
        public readonly Vector3[] Points = [.. Enumerable.Range(0, path.ChildCount).Select(i => path.GetChild(i).Position)];

        /// <summary>Whether the path's first or last point is also a point of another path.</summary>
        public bool _headConnect,
            _tailConnect;
        /// <summary>
        /// Id of the first point; point i has FirstId + i, even if it gets no node.
        /// </summary>
        public int FirstId;
        public readonly List<Node> _nodeList = [];

        public Vector3 _posBegin => Points[0];
        public Vector3 _posEnd => Points[^1];
        public Vector3 _midPos => (_posBegin + _posEnd) / 2;
        /// <summary>
        /// Squared distance between the two ends, neither halved nor measured along the path: ends
        /// 10 apart give 100.
        /// </summary>
        public float _radiusSqrMagnitude => Vector3.DistanceSquared(_posBegin, _posEnd);
    }

    protected override void AwakeSelf() => BuildWayPointAStar();

    /// <summary>Builds the graph for the present level. Returns false if there are no waypoints yet; the next call tries again.</summary>
    public bool BuildWayPointAStar()
    {
        if (mWaypointMgr != null)
            return true;
        mGraph = new();
        mWPPathInfoList.Clear();
        if (!SceneObject.FindAny<WaypointManager>().Is(out var ways))
            return false;
        mWaypointMgr = ways;
        var id = 0;
        for (var i = 0; i < ways.Transform.ChildCount; i++)
        {
            // Beside needs a neighbor for each end, so a path must have at least two points.
            if (ways.Transform.GetChild(i).ChildCount < 2)
                continue;
            var path = new WPPathInfo(ways.Transform.GetChild(i)) { FirstId = id };
            mWPPathInfoList.Add(path);
            id += path.Points.Length;
        }
        // Each pair of paths comes up twice, as (a, b) and (b, a). The set with ordered ids keeps
        // one link for both.
        var crossings = new HashSet<(int, int)>();
        foreach (var a in mWPPathInfoList)
        foreach (var b in mWPPathInfoList)
        {
            if (a == b)
                continue;
            if (IsCross(a._posBegin, b._posBegin))
                Cross(a, true, b, true);
            else if (IsCross(a._posBegin, b._posEnd))
                Cross(a, true, b, false);
            if (IsCross(a._posEnd, b._posBegin))
                Cross(a, false, b, true);
            else if (IsCross(a._posEnd, b._posEnd))
                Cross(a, false, b, false);
        }
        foreach (var path in mWPPathInfoList)
        {
            // Paths of 4 and 3 points have the ids 0 to 3 and 4 to 6. If point 3 meets point 4,
            // neither gets a node, and 2 is linked with 5.
            var (first, end) = (path._headConnect ? 1 : 0, path.Points.Length - (path._tailConnect ? 1 : 0));
            for (var i = first; i < end; i++)
            {
                path._nodeList.Add(mGraph.AddNode(path.FirstId + i, GetNavPos(path.Points[i])));
                if (i > first)
                    Link(path.FirstId + i - 1, path.FirstId + i);
            }
        }
        // These links must wait until all nodes exist, because AddEdge ignores unknown ids.
        foreach (var (a, b) in crossings)
            Link(a, b);
        return true;

        // Connects the points next to a junction and leaves out the junction itself, so that heroes cut the corner.
        void Cross(WPPathInfo a, bool aHead, WPPathInfo b, bool bHead)
        {
            var (x, y) = (Beside(a, aHead), Beside(b, bHead));
            crossings.Add((Math.Min(x, y), Math.Max(x, y)));
        }
        static int Beside(WPPathInfo path, bool head)
        {
            if (head)
                path._headConnect = true;
            else
                path._tailConnect = true;
            return path.FirstId + (head ? 1 : path.Points.Length - 2);
        }
        void Link(int a, int b)
        {
            mGraph.AddEdge(a, b);
            mGraph.AddEdge(b, a);
        }
    }

    static bool IsCross(Vector3 a, Vector3 b) => Vector3.DistanceSquared(a, b) < JunctionSqr;

    /// <summary>
    /// Also false if both ids are the same. Read pathList only after true, since a failed search
    /// can leave the previous path in it.
    /// </summary>
    public bool Calc_AStar(int beginId, int endId) => mGraph.AStar(beginId, endId);

    public Node TryFindNearstNode(Vector3 posCur)
    {
        var place = new Vector3(MathF.Floor(posCur.X), MathF.Floor(posCur.Y), MathF.Floor(posCur.Z));
        // The second pass checks all paths, in case the filter of the first leaves no node.
        return Nearest(true) ?? Nearest(false);

        Node Nearest(bool near)
        {
            var (found, least) = ((Node)null, float.PositiveInfinity);
            foreach (var path in mWPPathInfoList)
            {
                // Both sides are squared: with ends 10 apart, a path is skipped if its middle is
                // more than about 14.1 away.
                if (near && Vector3.DistanceSquared(path._midPos, place) > path._radiusSqrMagnitude * 2)
                    continue;
                foreach (var node in path._nodeList)
                    if (Vector3.DistanceSquared(node.pos, place) is var away && away < least)
                        (found, least) = (node, away);
            }
            return found;
        }
    }

    /// <summary>The corners of the path; null if no waypoints lead there.</summary>
    public List<Vector3> Calc_PathVectorList(Vector3 posCur, Vector3 posGoal)
    {
        var far = Vector3.Distance(posCur, posGoal);
        if (far <= StraightWalk && IsStraight(posCur, posGoal))
            return [.. _leg];
        if (TryFindNearstNode(posCur) is not { } from)
            return null;
        // The goal is nearer than the closest waypoint, so the roads would be a detour.
        if (Vector3.Distance(from.pos, posCur) > far)
            return Walk(posCur, posGoal) ? [.. _leg] : null;
        // Walk comes last, so that _leg holds the way to the first node when it is copied below.
        if (TryFindNearstNode(posGoal) is not { } to || !Calc_AStar(from.id, to.id) || !Walk(posCur, from.pos))
            return null;
        var route = new List<Vector3>(_leg);
        // The first and last nodes already belong to the walked legs. Of 4 nodes only the 2 inner
        // ones are added, each shifted by up to 1 in x and z.
        for (var i = 1; i < mGraph.pathList.Count - 1; i++)
            route.Add(mGraph.pathList[i].pos + new Vector3(Dice.Range(-Stray, Stray), 0, Dice.Range(-Stray, Stray)));
        if (!Walk(to.pos, posGoal))
            return null;
        route.AddRange(_leg);
        // Drops the first stop if the one after it can be reached in a straight line, which saves
        // a step back to a waypoint behind the hero.
        if (route.Count > 2 && IsStraight(posCur, route[2]))
            route.RemoveAt(1);
        // Does the same at the goal. The count is tested again because the removal above may have
        // left only two points.
        if (route.Count > 2 && IsStraight(posGoal, route[^3]))
            route.RemoveAt(route.Count - 2);
        return route;
    }

    bool Walk(Vector3 from, Vector3 to) => Navigation.Path(from, to, _leg) == PathStatus.Complete;

    /// <summary>
    /// Two corners are just the start and the end, so the way has no bend.
    /// </summary>
    bool IsStraight(Vector3 from, Vector3 to) => Walk(from, to) && _leg.Count == 2;
}
