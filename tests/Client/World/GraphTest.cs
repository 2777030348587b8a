using System.Numerics;

namespace Vandor.Client.Tests;

public class GraphTest
{
    [Fact]
    public void ThePathWithTheFewestZonesAndTheShortestOneAreFound()
    {
        // Zones have no positions, so only their number counts: the path through 5 is shorter than the one through 2, 3 and 4.
        var zones = new Graph();
        for (var id = 1; id <= 6; id++)
            zones.AddNode(id);
        foreach (var (from, to) in new[] { (1, 2), (2, 3), (3, 4), (4, 6), (1, 5), (5, 6), (6, 99) })
            zones.AddEdge(from, to);
        Assert.True(zones.AStar(1, 6));
        Assert.Equal([1, 5, 6], zones.pathList.Select(node => node.id));
        Assert.False(zones.AStar(6, 1));
        Assert.Equal(3, zones.getPathLength());

        // Here the path through 4 and 5 is the shortest, although 2 looks nearer at first.
        var places = new Graph();
        foreach (var (id, x, z) in new[] { (1, 0, 0), (2, 5, 1), (3, 6, 30), (4, 3, -4), (5, 7, -4), (6, 10, 0) })
            places.AddNode(id, new Vector3(x, 0, z));
        foreach (var (from, to) in new[] { (1, 2), (2, 3), (3, 6), (1, 4), (4, 5), (5, 6) })
            places.AddEdge(from, to);
        Assert.True(places.AStar(1, 6));
        Assert.Equal([1, 4, 5, 6], places.pathList.Select(node => node.id));
    }
}
