/*
 * Moves a NavAgent over the ground of real levels and checks each frame's step, once along
 * computed paths and once by free steering. LoadGround provides the level, Somewhere picks points
 * on it, and both tests pass their movement to Check, which fails at the first bad step. The last
 * test needs no level: it asks a NavGraph of one triangle how a straight walk ends.
 */
using System.Numerics;

namespace Vandor.Play.Tests;

/// <summary>Tests of paths and steering on the ground of the two largest levels, which have slopes, cliffs, lakes and houses.</summary>
public sealed class WalkingTest
{
    /// <summary>
    /// The fixed seed makes a failure repeatable: xUnit creates a new instance for each case, so
    /// each level gets the same sequence of numbers.
    /// </summary>
    readonly Random _random = new(1);

    /// <summary>
    /// The mesh is global and is replaced after the game has been created. The caller owns the game
    /// and must dispose of it.
    /// </summary>
    static Game LoadGround(string level)
    {
        var game = new Game();
        Navigation.Mesh = Resources.Load<NavMesh>(level, "ground");
        return game;
    }

    /// <summary>
    /// Picks x and z between 200 and 400 and lets GetNavPos move the point onto walkable ground.
    /// </summary>
    Vector3 Somewhere() => GetNavPos(new(200 + _random.NextSingle() * 200, 22, 200 + _random.NextSingle() * 200));

    [Theory, InlineData("zone_aldermoor"), InlineData("zone_thornwilds")]
    public void PathsStayOnWalkableGround(string level)
    {
        using var game = LoadGround(level);
        var agent = new SceneObject("walker").Add<NavAgent>();
        // The values of my hero on a path.
        (agent.Speed, agent.Acceleration) = (5, 25);
        for (var i = 0; i < 200; i++)
        {
            var (start, goal) = (Somewhere(), Somewhere());
            agent.Warp(start);
            agent.SetDestination(goal);
            // Allows 120 seconds at 60 frames, enough for a way of about 600 at speed 5. If the
            // time runs out, the distance to the goal fails the test.
            for (var frame = 0; frame < 120 * 60 && agent.HasPath; frame++)
                Check(agent, () => agent.Step(1 / 60f));
            Assert.True(Vector3.Distance(agent.Transform.Position, goal) < 0.1f, $"the path from {start} doesn't end at {goal}");
        }
    }

    [Theory, InlineData("zone_aldermoor"), InlineData("zone_thornwilds")]
    public void SteeringNeverLeavesTheWalkableGround(string level)
    {
        using var game = LoadGround(level);
        var agent = new SceneObject("walker").Add<NavAgent>();
        agent.Speed = 5;
        for (var i = 0; i < 20; i++)
        {
            agent.Warp(Somewhere());
            var (yaw, turn, gone) = (0f, 0f, 0f);
            // Five minutes of walking for each start.
            for (var frame = 0; frame < 300 * 60; frame++)
            {
                // A new direction every four seconds, straight on or in a curve.
                if (frame % 240 == 0)
                    (yaw, turn) = (_random.NextSingle() * MathF.Tau, (_random.Next(3) - 1) * 0.4f);
                // The turn is in radians per second: 0.4 over four seconds bends the way by 1.6,
                // about a quarter circle.
                yaw += turn / 60;
                gone += Check(agent, () => agent.Move(new Vector3(MathF.Sin(yaw), 0, MathF.Cos(yaw)) * agent.Speed / 60));
            }
            // Unhindered, he would cover 300 * 5 = 1500. Sliding along edges may cost more than
            // half of that, but an agent stuck in a corner stays below 600.
            Assert.True(gone > 600, $"caught at {agent.Transform.Position}");
        }
    }

    /// <summary>Checks the movement of one frame, and returns its length.</summary>
    static float Check(NavAgent agent, Action move)
    {
        var before = agent.Transform.Position;
        move();
        var (now, gone) = (agent.Transform.Position, Maths.FlatDistance(before, agent.Transform.Position));
        // At speed 5 a step may measure 5 / 60 + 0.01, about 0.093, on the flat. Height is left
        // out, so slopes do not count as longer steps.
        if (!MovementCheck.IsWalkable(now) || gone > agent.Speed / 60 + 0.01f)
            Assert.Fail($"a step from {before} to {now} is too long, or leaves the walkable ground");
        return gone;
    }

    [Fact]
    public void AWalkFromOutsideItsTriangleIsNotFree()
    {
        // One triangle with its right angle at the origin and legs of 4, so a point lies inside if
        // both coordinates are positive and their sum is below 4.
        var graph = new NavGraph(NavMeshBuilder.Build([new(0, 0, 0), new(0, 0, 4), new(4, 0, 0)], [0, 1, 2], []));
        WalkResult Walk(Vector2 from, Vector2 to)
        {
            // Each walk claims to start in triangle 0, even where its starting point lies outside.
            var triangle = 0;
            return graph.Walk(ref triangle, from, to, Navigation.AllAreas, out _, out _);
        }
        // From (1, 1) to (2, 1) stays inside, as 3 < 4, and to (9, 1) meets the edge. From (5, 1)
        // the start is already outside, so the walk is lost, even if its goal is inside.
        Assert.Equal(
            [WalkResult.Free, WalkResult.Blocked, WalkResult.Lost, WalkResult.Lost],
            [Walk(new(1, 1), new(2, 1)), Walk(new(1, 1), new(9, 1)), Walk(new(5, 1), new(9, 1)), Walk(new(5, 1), new(1, 1))]
        );
    }
}
