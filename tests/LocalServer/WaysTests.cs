using System.Numerics;
using Vandor.GameData;

namespace Vandor.LocalServer.Tests;

public class WaysTests
{
    /// <summary>Creates walkable ground from rectangles: left, bottom, right, top.</summary>
    static Ways Over(params (float X, float Y, float Right, float High)[] fields) =>
        new(
            FreeGround.Read(
                FreeGround.Pack([
                    .. fields.SelectMany(field =>
                        new Vector2[]
                        {
                            new(field.X, field.Y),
                            new(field.Right, field.Y),
                            new(field.Right, field.High),
                            new(field.X, field.Y),
                            new(field.Right, field.High),
                            new(field.X, field.High),
                        }
                    ),
                ])
            )
        );

    static (Vector3 End, Vector3[] Corners) Way(Ways ways, Vector3 from, Vector3 to)
    {
        var corners = new Queue<Vector3>();
        return (ways.Find(from, to, corners), [.. corners]);
    }

    [Fact]
    public void PathsLeadAroundAFenceAndAsNearAsPossibleToAnIsland()
    {
        // Two fields with a fence between them that has a gap beyond z = 16, and an island in the east.
        var ways = Over((0, 0, 9.5f, 20), (10.5f, 0, 20, 20), (9, 16, 11, 20), (30, 0, 36, 20));
        Assert.Equal(
            (new(8, 0, 12), [new(8, 0, 12)]),
            Way(ways, new(2, 0, 3), new(8, 0, 12)),
            (a, b) => a.End == b.End && a.Corners.SequenceEqual(b.Corners)
        );

        var (end, corners) = Way(ways, new(8, 0, 2), new(12, 0, 2));
        Assert.Equal(new(12, 0, 2), end);
        Assert.InRange(corners.Length, 2, 5);
        Assert.Contains(corners, corner => corner.Z > 15.5f);
        var before = new Vector3(8, 0, 2);
        foreach (var corner in corners)
        {
            for (var part = 0f; part <= 1; part += 0.05f)
                Assert.False(Vector3.Lerp(before, corner, part) is { X: > 9.6f and < 10.4f, Z: < 15.9f }, $"through the fence to {corner}");
            before = corner;
        }

        Assert.InRange(Way(ways, new(12, 0, 10), new(33, 0, 10)).End.X, 19, 20);
        // A position inside the fence is moved to free ground.
        Assert.InRange(MathF.Abs(ways.Free(new(10, 0, 5)).X - 10), 0.5f, 1);
        // A path never ends inside the rocks around the island, however far away the destination is.
        Assert.InRange(Way(ways, new(33, 0, 10), new(56, 0, 10)).End.X, 35, 36);
        // A building blocks the path until it is destroyed.
        ways.Cover(new(5, 0, 8), 2, true);
        var round = Way(ways, new(5, 0, 2), new(5, 0, 14)).Corners;
        Assert.Contains(round, corner => MathF.Abs(corner.X - 5) > 1.5f);
        Assert.DoesNotContain(round, corner => Vector3.Distance(corner, new(5, 0, 8)) < 2);
        ways.Cover(new(5, 0, 8), 2, false);
        Assert.Single(Way(ways, new(5, 0, 2), new(5, 0, 14)).Corners);
        // Without data about the ground, every position is free.
        Assert.Single(Way(new(null), new(8, 0, 2), new(12, 0, 2)).Corners);
    }
}
