namespace Vandor.Client;

/// <summary>Graph of positions with an A* search for paths. Costs are squared distances, which favors short edges.</summary>
public sealed class Graph
{
    readonly Dictionary<int, Node> _byId = [];
    readonly List<Node> _open = [];
    int _search;

    public List<Edge> edges { get; } = [];
    public List<Node> nodes { get; } = [];

    /// <summary>The path that was found last, beginning with its start.</summary>
    public List<Node> pathList { get; } = [];

    public Node AddNode(int id, Vector3 pos = default)
    {
        var node = new Node(id, pos);
        nodes.Add(node);
        _byId.TryAdd(id, node);
        return node;
    }

    public void AddEdge(int fromNode, int toNode)
    {
        if (findNode(fromNode) is not { } from || findNode(toNode) is not { } to)
            return;
        var edge = new Edge(from, to);
        edges.Add(edge);
        from.edgelist.Add(edge);
    }

    public Node findNode(int id) => _byId.GetValueOrDefault(id);

    public static float distance(Node a, Node b) => Vector3.DistanceSquared(a.pos, b.pos);

    public bool AStar(int startId, int endId)
    {
        if (startId == endId)
        {
            pathList.Clear();
            return false;
        }
        if (findNode(startId) is not { } start || findNode(endId) is not { } end)
            return false;
        _search++;
        _open.Clear();
        Reach(start, null, 0, end);
        while (_open.Count > 0)
        {
            var at = lowestF(_open);
            var node = _open[at];
            if (node == end)
            {
                reconstructPath(start, end);
                return true;
            }
            _open.RemoveAt(at);
            node.closed = true;
            foreach (var edge in node.edgelist)
            {
                var (next, cost) = (edge.endNode, node.g + distance(node, edge.endNode));
                if (next.search != _search)
                    Reach(next, node, cost, end);
                else if (!next.closed && cost < next.g)
                    (next.cameFrom, next.g, next.f) = (node, cost, cost + next.h);
            }
        }
        return false;
    }

    void Reach(Node node, Node from, float cost, Node end)
    {
        (node.search, node.closed, node.cameFrom, node.g, node.h) = (_search, false, from, cost, distance(node, end));
        node.f = node.g + node.h;
        _open.Add(node);
    }

    /// <summary>Index of the node with the lowest estimate; of equal ones the first. If all edges cost the same, this finds the path with
    /// the fewest edges.</summary>
    public static int lowestF(List<Node> l)
    {
        var lowest = 0;
        for (var i = 1; i < l.Count; i++)
            if (l[i].f < l[lowest].f)
                lowest = i;
        return lowest;
    }

    void reconstructPath(Node start, Node end)
    {
        pathList.Clear();
        for (var node = end; node != null; node = node == start ? null : node.cameFrom)
            pathList.Add(node);
        pathList.Reverse();
    }

    public int getPathLength() => pathList.Count;

    public int getPathPoint(int index) => pathList[index].id;

    public void printPath()
    {
        foreach (var node in pathList)
            GLog.Log(node.id.ToString());
    }
}

public sealed class Node(int id, Vector3 pos)
{
    internal int search;
    internal bool closed;

    public readonly int id = id;
    public readonly Vector3 pos = pos;
    public readonly List<Edge> edgelist = [];

    /// <summary>f: estimated cost of the whole path; g: cost from the start to here; h: estimated cost from here to the goal.</summary>
    public float f,
        g,
        h;
    public Node cameFrom;
}

/// <summary>Edge in one direction.</summary>
public sealed record Edge(Node startNode, Node endNode);
