/*
 * Checks the engine's world systems through their effects: navigation, triggers, particles, ray
 * casts, animation, light data and occlusion. A typical test builds scene objects, adds
 * components, advances the engine with Steps and then compares positions, logs or counts. Steps
 * without a second argument run at 60 per second, so 150 of them are 2.5 seconds, and many of the
 * expected numbers follow from that. Navigation.Mesh and the lists in Environment3D are static:
 * navigation tests set the mesh before they query it or create an agent, and the light tests
 * compare whole lists, so entries left over from elsewhere would break them.
 */
using System.Numerics;

namespace Vandor.Engine.Tests;

public class WorldTests : EngineTest
{
    /// <summary>A floor of 40 by 40 metres in squares of 2 metres, rising to the east. The blockers are cut out of it.</summary>
    static NavMesh Floor(params NavBlocker[] blockers)
    {
        // 21 by 21 vertices enclose 20 by 20 squares. The ground rises 0.2 for each 2 metres of x,
        // so its height is x / 10 everywhere; the heights expected by the navigation tests come
        // from this, such as 3.5 at x = 35.
        var (vertices, triangles) = (new List<Vector3>(), new List<int>());
        for (var z = 0; z <= 20; z++)
        for (var x = 0; x <= 20; x++)
            vertices.Add(new Vector3(x * 2, x * 0.2f, z * 2));
        for (var z = 0; z < 20; z++)
        for (var x = 0; x < 20; x++)
        {
            // Index of the square's corner with the lowest x and z: i + 1 is its neighbour in x, i
            // + 21 the one in z. For x = 1, z = 2 that gives 43, 44 and 64, with 65 opposite. Both
            // triangles are wound so that their normals point up.
            var i = z * 21 + x;
            triangles.AddRange([i, i + 21, i + 1, i + 1, i + 21, i + 22]);
        }
        return NavMeshBuilder.Build(vertices, triangles, blockers);
    }

    /// <summary>
    /// Cuts 30 random blockers out of the floor per round, reduces the mesh with Connected from the
    /// origin, and demands a complete path home from wherever Nearest puts a random point. A
    /// leftover island that Nearest can still return would fail here.
    /// </summary>
    [Fact]
    public void Every_reachable_point_has_a_path_back()
    {
        // The fixed seed gives the same blockers and points on each run, so a failing round can be
        // repeated. An added or reordered draw changes all later ones.
        var random = new Random(1);
        float Any(float most) => random.NextSingle() * most;
        for (var round = 0; round < 6; round++)
        {
            var blockers = Enumerable
                .Range(0, 30)
                .Select(_ => new NavBlocker(new(Any(40), 4, Any(40)), new(Any(3), 12, Any(3)), random.Next(8) * 22.5f))
                .ToArray();
            Navigation.Mesh = NavMeshBuilder.Connected(Floor(blockers), default);
            // Home is looked up anew in each round, because a blocker may cover the origin itself;
            // some ground must then remain within 5 metres.
            Assert.True(Navigation.Nearest(default, 5, out var home));
            for (var i = 0; i < 2000; i++)
                if (Navigation.Nearest(new(Any(40), 4, Any(40)), 256, out var place))
                    Assert.True(Navigation.Path(place, home, []) == PathStatus.Complete, $"round {round}: no way from {place}");
        }
    }

    /// <summary>
    /// A square of 8 by 8 metres turned by 30 degrees in the middle of the floor. Its height spans
    /// 0 to 6, while the ground beneath it lies at about 2, so it cuts right through the mesh.
    /// </summary>
    static readonly NavBlocker House = new(new Vector3(20, 3, 20), new Vector3(8, 6, 8), 30);

    [Fact]
    public void Points_above_the_mesh_keep_their_position()
    {
        Navigation.Mesh = Floor(House);
        Assert.True(Navigation.Nearest(new Vector3(3.3333f, 50, 7.7777f), 256, out var found));
        // X and Z are compared without tolerance: a point above the mesh may only have its height
        // replaced, here by 3.3333 / 10.
        Assert.Equal((3.3333f, 7.7777f), (found.X, found.Z));
        Assert.Equal(0.33333f, found.Y, 1e-4f);
        Assert.True(Navigation.Nearest(new Vector3(20, 2, 20), 256, out found));
        // From the centre of the house the closest wall is 4 metres away. The result must lie 0.2
        // to 0.5 farther out, because the mesh keeps a margin around blockers.
        Assert.InRange(Maths.FlatDistance(found, new Vector3(20, 0, 20)), 4.2f, 4.5f);
        Assert.False(Navigation.Nearest(new Vector3(100, 0, 100), 5, out found));
        // A failed search must leave a position that is not finite, so that using it by mistake
        // shows up instead of passing for a real place.
        Assert.False(Maths.IsFinite(found));
        Assert.True(Navigation.Nearest(new Vector3(100, 0, 20), 256, out found));
        Assert.Equal(40, found.X, 1e-3f);
    }

    /// <summary>
    /// Ray returns true when something stops it and then gives the stopping point; false means the
    /// way is free, and the end is the target set on the ground. That is why a target at height 0
    /// comes back at 3.5.
    /// </summary>
    [Fact]
    public void Paths_lead_around_the_house()
    {
        Navigation.Mesh = Floor(House);
        Assert.True(Navigation.Ray(new Vector3(5, 0.5f, 20), new Vector3(35, 3.5f, 20), out var stop));
        // Along z = 20 the turned wall is met 4 / cos 30° = 4.6 metres before the centre, at x =
        // 15.4, and the margin moves the stop a little farther west.
        Assert.InRange(stop.X, 14, 17);
        Assert.False(Navigation.Ray(new Vector3(5, 0.5f, 5), new Vector3(35, 0, 5), out var end));
        Assert.Equal(new Vector3(35, 3.5f, 5), end);
        // A vertical ray finds the height of the ground, or the nearest ground if there is none at that position.
        Assert.False(Navigation.Ray(new Vector3(39.1f, -60, 5.3f), new Vector3(39.1f, 60, 5.3f), out end));
        Assert.Equal((39.1f, 5.3f), (end.X, end.Z));
        Assert.Equal(3.91f, end.Y, 1e-3f);
        Assert.True(Navigation.Ray(new Vector3(60, 0, 5), new Vector3(60, 100, 5), out end));
        Assert.Equal(40, end.X, 1e-2f);
        var corners = new List<Vector3>();
        Assert.Equal(PathStatus.Complete, Navigation.Path(new Vector3(5, 0, 20), new Vector3(35, 0, 21), corners));
        // The list contains both ends, so three corners mean a single bend around the house.
        Assert.True(corners.Count is >= 3 and <= 6, string.Join(" ", corners));
        var length = corners.Zip(corners.Skip(1), Vector3.Distance).Sum();
        // The straight line, climb included, is about 30.2 metres long. A shorter result than 30.5
        // would cut through the house, a much longer one would be a needless detour.
        Assert.InRange(length, 30.5f, 34.5f);
        // Each leg must be free of walls. It is tested to 98 percent only, so the result does not
        // hang on how a ray ending exactly on a bend at the mesh's edge is judged.
        for (var i = 1; i < corners.Count; i++)
            Assert.False(
                Navigation.Ray(corners[i - 1], Vector3.Lerp(corners[i - 1], corners[i], 0.98f), out _),
                $"corner {i} of {string.Join(" ", corners)}"
            );
    }

    [Fact]
    public void Agents_arrive_exactly_and_stay_out_of_the_house()
    {
        Navigation.Mesh = Floor(House);
        var agent = new SceneObject("a").Add<NavAgent>();
        agent.Warp(new Vector3(5, 0, 20));
        agent.StoppingDistance = 0.5f;
        // Without a destination the remaining distance is infinite, so code that waits for it to
        // become small does not mistake an idle agent for one that has arrived.
        Assert.True(float.IsPositiveInfinity(agent.RemainingDistance));
        Assert.True(agent.SetDestination(new Vector3(35, 0, 20)));
        var frames = 0;
        // Arrival is an exact float comparison: the agent has to report precisely its stopping
        // distance once it is there. If it never does, the loop ends with frames at 2001, which
        // the range check below rejects.
        while (agent.RemainingDistance != agent.StoppingDistance && frames++ < 2000)
        {
            Steps();
            Assert.True(Navigation.Nearest(agent.Transform.Position, 0.05f, out _), $"off the mesh at {agent.Transform.Position}");
        }
        Assert.InRange(frames, 400, 900);
        Assert.Equal(0.5f, Maths.FlatDistance(agent.Transform.Position, new Vector3(35, 0, 20)), 0.05f);

        // An agent that is already at its destination has arrived.
        Assert.True(agent.SetDestination(agent.Transform.Position));
        Steps();
        Assert.Equal(agent.StoppingDistance, agent.RemainingDistance);

        // An agent whose position is set by code slides along the wall.
        agent.Warp(new Vector3(12, 0, 18));
        // The pushes add up to 16 metres, which would carry the agent from x = 12 to 28, straight
        // through the house. Getting past x = 15 shows that it did not stick to the wall, and the
        // distance from the centre that it did not enter.
        for (var i = 0; i < 200; i++)
        {
            agent.Transform.Position += new Vector3(0.08f, 0, 0);
            Steps();
        }
        Assert.True(agent.Transform.Position.X > 15 && Navigation.Nearest(agent.Transform.Position, 0.05f, out _));
        Assert.True(Vector2.Distance(new(agent.Transform.Position.X, agent.Transform.Position.Z), new(20, 20)) > 4);
    }

    /// <summary>
    /// Drives an agent by position alone through twelve thin fences at random angles, with a new
    /// heading every 50 steps. Sharp corners and narrow gaps are where putting it back on the mesh
    /// could throw it far or leave it outside.
    /// </summary>
    [Fact]
    public void Agents_along_fences_keep_their_speed_and_stay_on_the_mesh()
    {
        var random = new Random(5);
        float Any(float most) => random.NextSingle() * most;
        Navigation.Mesh = Floor([
            House,
            .. Enumerable.Range(0, 12).Select(_ => new NavBlocker(new(5 + Any(30), 2, 5 + Any(30)), new(0.3f, 6, 2 + Any(8)), Any(360))),
        ]);
        var agent = new SceneObject("a").Add<NavAgent>();
        agent.Warp(new Vector3(3, 0, 3));
        var way = default(Vector3);
        for (var i = 0; i < 60_000; i++)
        {
            if (i % 50 == 0)
                way = Vector3.Transform(new(0.083f, 0, 0), Maths.Euler(0, random.Next(16) * 22.5f, 0));
            var before = agent.Transform.Position;
            agent.Transform.Position += way;
            Steps();
            // One push is 0.083 metres, so 0.09 leaves little room for a correction to add speed.
            // The distance is flat because the slope adds height to each step.
            Assert.InRange(Maths.FlatDistance(before, agent.Transform.Position), 0, 0.09f);
            // The message is formatted only on failure. As an argument of Assert.True it would be
            // built in each of the 60,000 rounds.
            if (!Navigation.Nearest(agent.Transform.Position, 0.05f, out _))
                Assert.Fail($"off the mesh at {agent.Transform.Position}");
        }
    }

    [Fact]
    public void Obstacles_block_the_path_while_they_exist()
    {
        Navigation.Mesh = Floor();
        var wall = new SceneObject("wall");
        wall.Transform.Position = new Vector3(20, 2, 20);
        var obstacle = wall.Add<NavObstacle>();
        // At 60 metres the wall spans z from -10 to 50 and overlaps both edges of the floor, so
        // there is no way around it and the path can only be partial. No step runs between the
        // changes and the queries: adding and deactivating an obstacle must take effect at once.
        obstacle.Size = new Vector3(2, 10, 60);
        var corners = new List<Vector3>();
        Assert.Equal(PathStatus.Partial, Navigation.Path(new Vector3(5, 0, 20), new Vector3(35, 0, 20), corners));
        wall.SetActive(false);
        Assert.Equal(PathStatus.Complete, Navigation.Path(new Vector3(5, 0, 20), new Vector3(35, 0, 20), corners));
    }

    /// <summary>
    /// The wall appears after the agent has walked for one second. With a length of 20 it spans z
    /// from 10 to 30 and can be passed at either end; with 60 it divides the floor, and the agent
    /// must give up its path without crossing.
    /// </summary>
    [Theory, InlineData(20, true), InlineData(60, false)]
    public void Agents_do_not_cross_an_obstacle_that_appears_on_their_path(float length, bool arrives)
    {
        Navigation.Mesh = Floor();
        // The goal's height is that of the ground at x = 35, since the final check measures the
        // distance in three dimensions.
        var (agent, goal) = (new SceneObject("a").Add<NavAgent>(), new Vector3(35, 3.5f, 20));
        agent.Warp(new Vector3(5, 0, 20));
        agent.SetDestination(goal);
        Steps(60);
        var wall = new SceneObject("wall");
        wall.Transform.Position = new Vector3(20, 2, 20);
        wall.Add<NavObstacle>().Size = new Vector3(2, 10, length);
        for (var frame = 0; frame < 2000 && agent.HasPath; frame++)
        {
            Steps();
            Assert.True(Navigation.Nearest(agent.Transform.Position, 0.05f, out _), $"off the mesh at {agent.Transform.Position}");
        }
        Assert.Equal(arrives, Vector3.Distance(agent.Transform.Position, goal) < 0.1f);
    }

    [Fact]
    public void An_agent_that_is_shoved_off_its_path_goes_around_the_house_all_the_same()
    {
        Navigation.Mesh = Floor(House);
        var (agent, goal) = (new SceneObject("a").Add<NavAgent>(), new Vector3(35, 3.5f, 20));
        agent.Warp(new Vector3(5, 0, 20));
        agent.SetDestination(goal);
        for (var frame = 0; frame < 2000 && agent.HasPath; frame++)
        {
            // 59 pushes of 0.1 move the agent up to 5.9 metres sideways while it follows its path,
            // so the corners computed at the start may no longer be in a straight line from it.
            if (frame is > 60 and < 120)
                agent.Transform.Position += new Vector3(0, 0, 0.1f);
            Steps();
            Assert.True(Navigation.Nearest(agent.Transform.Position, 0.05f, out _), $"off the mesh at {agent.Transform.Position}");
        }
        Assert.Equal(goal.X, agent.Transform.Position.X, 0.1f);
    }

    /// <summary>
    /// Records trigger events in the order in which they arrive. The collider passed on exit is
    /// null when the object was destroyed inside the trigger, which is logged as "nobody".
    /// </summary>
    sealed class Gate : Component
    {
        public readonly List<string> Log = [];

        protected override void OnTriggerEnter(Collider other) => Log.Add("in " + other.Name);

        protected override void OnTriggerExit(Collider? other) => Log.Add("out " + (other == null ? "nobody" : other!.Name));
    }

    /// <summary>
    /// Creates the arrow in the middle of a frame, at the origin and so inside the gate's trigger.
    /// It disables itself afterwards, or each update would make another arrow.
    /// </summary>
    sealed class Bow : Component
    {
        protected override void OnUpdate()
        {
            new SceneObject("arrow").Add<CapsuleCollider>().Add<Arrow>();
            Enabled = false;
        }
    }

    sealed class Arrow : Component
    {
        protected override void OnStarted() => Transform.Position = new Vector3(10, 0, 0);
    }

    [Fact]
    public void Triggers_report_entering_leaving_and_destroyed_objects()
    {
        var gate = new SceneObject("gate").Add<Gate>();
        var box = gate.Add<BoxCollider>();
        (box.IsTrigger, box.Size) = (true, new Vector3(4));
        var walker = new SceneObject("walker");
        walker.Add<CapsuleCollider>();
        walker.Transform.Position = new Vector3(10, 0, 0);
        Steps(5);
        // The trigger ends at x = 2, so the walker's centre stays outside; only the radius of its
        // capsule reaches in. Entering depends on overlapping shapes, not on positions.
        walker.Transform.Position = new Vector3(2.2f, 0, 0);
        Steps(5);
        walker.Transform.Position = new Vector3(10, 0, 0);
        Steps(5);
        walker.Transform.Position = default;
        Steps(5);
        Objects.DestroyNow(walker);
        Steps(5);
        // The new object starts inside the trigger, but moves away in its first frame, so the trigger must not fire.
        new SceneObject("bow").Add<Bow>();
        Steps(5);
        Assert.Equal(["in walker", "out walker", "in walker", "out nobody"], gate.Log);
    }

    /// <summary>
    /// The effect is restarted at the origin and moved before the first step. The burst must wait
    /// for that step, and it must still happen although the step of 1/60 second is longer than the
    /// whole duration of 0.01.
    /// </summary>
    [Fact]
    public void Bursts_begin_where_an_effect_is_put_after_it_was_made()
    {
        var effect = new SceneObject("spark").Add<ParticleSystem>();
        (effect.Shape, effect.Rate, effect.Burst, effect.Duration, effect.Life, effect.LifeSpread) = (
            EmitterShape.Point,
            0,
            8,
            0.01f,
            0.5f,
            0
        );
        effect.Restart();
        effect.Transform.Position = new Vector3(50, 3, 50);
        Steps();
        Assert.Equal(8, effect.Count);
        foreach (var particle in effect.Particles)
            Assert.Equal(new Vector3(50, 3, 50), particle.Position);
        // One second is twice the life of a particle, and with a rate of 0 no new ones follow.
        Steps(60);
        Assert.False(effect.HasParticles);
    }

    /// <summary>
    /// A collider is hit only where the ray enters it from outside. Rays that start inside a box or
    /// capsule, or reach a triangle from behind, pass through.
    /// </summary>
    [Fact]
    public void Rays_hit_fronts_from_outside()
    {
        var box = new SceneObject("box") { Layer = 3 }.Add<BoxCollider>();
        box.Transform.LocalScale = new Vector3(2);
        Assert.True(Physics.Raycast(new Ray(new Vector3(0, 0, -10), Vector3.UnitZ), out var hit));
        // The box reaches from -1 to 1 after scaling, so a ray from z = -10 travels 9 metres. The
        // two calls with a limit of 5 and with a mask for layer 4 instead of 3 must therefore
        // miss.
        Assert.Equal((9, -Vector3.UnitZ), (hit.Distance, hit.Normal));
        Assert.False(Physics.Raycast(new Ray(Vector3.Zero, Vector3.UnitZ), out _));
        Assert.False(Physics.Raycast(new Ray(new Vector3(0, 0, -10), Vector3.UnitZ), out _, 5));
        Assert.False(Physics.Raycast(new Ray(new Vector3(0, 0, -10), Vector3.UnitZ), out _, 50, 1 << 4));
        // A tall capsule has no gaps, and a round top.
        var trunk = new SceneObject("trunk").Add<CapsuleCollider>();
        (trunk.Radius, trunk.Height, trunk.Transform.Position) = (0.25f, 10, new(20, 5, 0));
        for (var high = 0.3f; high < 9.7f; high += 0.1f)
        {
            Assert.True(Physics.Raycast(new Ray(new Vector3(20.1f, high, -10), Vector3.UnitZ), out hit), $"through it at {high}");
            // The ray passes 0.1 beside the axis, where the surface is sqrt(0.25² - 0.1²) = 0.23
            // in front of it, hence 10 - 0.23.
            Assert.Equal(9.77f, hit.Distance, 0.01f);
        }
        Assert.True(Physics.Raycast(new Ray(new Vector3(20, 20, 0), -Vector3.UnitY), out hit));
        Assert.Equal(10, hit.Distance, 0.001f);
        // Here a flat end would be hit, as 0.24 is within the radius. The point is 0.31 away from
        // the centre of the top sphere at height 9.75, though, so the ray passes over the
        // rounding.
        Assert.False(Physics.Raycast(new Ray(new Vector3(20.24f, 9.95f, -10), Vector3.UnitZ), out _));
        Assert.False(Physics.Raycast(new Ray(new Vector3(20, 0.2f, 0), Vector3.UnitY), out _));
        var ground = new SceneObject("ground").Add<MeshCollider>();
        // The order of the three corners makes the normal point up; swapping two of them would
        // turn both results below around.
        ground.Mesh = new Mesh { Positions = [new(50, 0, 0), new(50, 0, 9), new(59, 0, 0)], Triangles = [0, 1, 2] };
        ground.Mesh.FitBounds();
        Assert.True(Physics.Raycast(new Ray(new Vector3(52, 5, 2), -Vector3.UnitY), out hit));
        Assert.Equal(Vector3.UnitY, hit.Normal);
        Assert.False(Physics.Raycast(new Ray(new Vector3(52, -5, 2), Vector3.UnitY), out _));
    }

    /// <summary>
    /// Builds a set with one layer, one bone and three states. Idle changes to Run over 0.2 seconds
    /// while the parameter holds, Run has no way out of its own, and Attack00 goes back to Idle
    /// near its end without any condition. Each clip turns the arm evenly from 0 to its angle, so
    /// the arm's angle tells the time within the clip.
    /// </summary>
    static AnimationSet Figure()
    {
        AnimationClip Clip(string name, float length, float angle, Vector3 way) =>
            new()
            {
                Name = name,
                Length = length,
                Frames = 2,
                Bones = ["arm"],
                Positions =
                [
                    [],
                ],
                Scales =
                [
                    [],
                ],
                Rotations =
                [
                    [Quaternion.Identity, Maths.Euler(0, angle, 0)],
                ],
                RootMotion = way == default ? [] : [default, way],
            };
        return new AnimationSet
        {
            Parameters = { ["Run"] = ParameterKind.Bool },
            Layers =
            [
                new AnimationLayer
                {
                    States =
                    [
                        new AnimationState
                        {
                            Name = "Idle",
                            Clip = Clip("idle", 1, 0, default),
                            Loops = true,
                            Transitions = [new("Run", 0.2f, 0, [new("Run", ConditionMode.If, 0)])],
                        },
                        new AnimationState
                        {
                            Name = "Run",
                            Clip = Clip("run", 0.5f, 40, new Vector3(0, 0, 2)),
                            Loops = true,
                        },
                        new AnimationState
                        {
                            Name = "Attack00",
                            Clip = Clip("attack", 1, 90, default),
                            Tag = "Attack",
                            Transitions = [new("Idle", 0.1f, 0.9f, [])],
                        },
                    ],
                },
            ],
        };
    }

    [Fact]
    public void Animation_states_continue_fade_and_follow_each_other()
    {
        var body = new SceneObject("body");
        var arm = new SceneObject("arm", body.Transform).Transform;
        var animator = body.Add<Animator>();
        // The set is written to bytes and read back, so this test also covers the file format; a
        // field lost there shows up as a wrong state or pose.
        animator.Set = AnimationFiles.ReadSet(Bytes(Figure()), "x");
        var log = new List<string>();
        animator.Entered += (_, state) =>
            log.Add(
                "in "
                    + (
                        state.Is("Idle") ? "Idle"
                        : state.Is("Run") ? "Run"
                        : "Attack"
                    )
            );
        Steps(150);
        // The idle clip lasts one second, yet the time is 2.5: it goes on counting through the
        // loops instead of starting again at 0.
        Assert.Equal(2.5f, animator.Current().Time, 0.01f);
        Assert.True(animator.Current().Is("Idle") && animator.Current().Loops);
        animator.SetBool("Run", true);
        Steps(5);
        Assert.True(animator.Next().Is("Run") && animator.Current().Is("Idle"));
        Steps(30);
        Assert.True(animator.Current().Is("Run") && animator.Next().Hash == 0);
        // The run clip covers 2 metres in half a second, 4 metres per second. The animator only
        // reports this movement; the body stays in place until other code applies it.
        Assert.Equal(4f / 60, animator.DeltaPosition.Z, 1e-3f);
        Assert.Equal(Vector3.Zero, body.Transform.Position);
        // The parameter is cleared first, because the attack returns to Idle, which would
        // otherwise change to Run at once and add another entry to the log.
        animator.SetBool("Run", false);
        animator.Play("Attack00");
        Assert.Equal(1, animator.Current().Length);
        Assert.True(animator.Current().IsTagged("Attack"));
        Steps(30);
        // Half of the attack's 90 degrees. One step turns the arm by 1.5 degrees, so the tolerance
        // of 2 allows for a single step of difference.
        Assert.Equal(45, arm.LocalEuler.Y, 2f);
        Steps(60);
        Assert.Equal(["in Idle", "in Run", "in Attack", "in Idle"], log);
        Assert.False(animator.HasState("Jump"));
        Assert.True(animator.HasState(Animator.HashOf("Base Layer.Run")));
    }

    [Fact]
    public void An_animator_pauses_twitches_and_leans_within_its_state()
    {
        var body = new SceneObject("body");
        var arm = new SceneObject("arm", body.Transform).Transform;
        var animator = body.Add<Animator>();
        animator.Set = Figure();
        animator.Play("Attack00");
        Steps(30);
        animator.Hold(0.1f);
        Steps(6);
        // Hold freezes the pose but not the clock: after 36 steps the time is 0.6, while the arm
        // still shows the 45 degrees of step 30. Once the hold is over the pose catches up, to 51
        // / 60 * 90 = 76.5 degrees.
        Assert.Equal(
            (0.6, 45f),
            (animator.Current().Time, arm.LocalEuler.Y),
            (a, b) => Math.Abs(a.Item1 - b.Item1) < 0.03 && MathF.Abs(a.Item2 - b.Item2) < 2
        );
        Steps(15);
        Assert.Equal(76, arm.LocalEuler.Y, 2f);

        animator.Play("Idle");
        // A twitch lays another state's clip over the current one without entering that state. At
        // half strength, the 45 degrees of the attack's middle become 22.5.
        animator.Twitch(Animator.HashOf("Attack00"), 0.5f);
        Steps(30);
        Assert.True(animator.Current().Is("Idle"));
        Assert.Equal(22.5f, arm.LocalEuler.Y, 2f);

        // The time must stay exact enough after days in the same animation.
        animator.Play("Idle", time: 500_000);
        // Near 500,000 neighbouring float values are 1/32 apart, more than a step of 1/60, so the
        // time has to be kept in double precision. It counts in clip lengths, hence the
        // multiplication by the length below.
        var before = animator.Current().Time;
        Steps(1);
        Assert.Equal(1 / 60.0, (animator.Current().Time - before) * animator.Current().Length, 1e-4);
        Steps(35);
        Assert.Equal(0, arm.LocalEuler.Y, 0.1f);

        animator.Lean = Maths.Euler(30, 0, 0);
        Steps(3);
        Assert.Equal(30, arm.LocalEuler.X, 0.1f);
    }

    static byte[] Bytes(AnimationSet set)
    {
        using var memory = new MemoryStream();
        // The inner block closes the writer, and so flushes it, before the bytes are taken.
        // ToArray still works on the memory stream that is closed along with it.
        using (var writer = new BinaryWriter(memory))
            AnimationFiles.WriteSet(writer, set);
        return memory.ToArray();
    }

    [Fact]
    public void A_hundred_animators_allocate_nothing()
    {
        var set = Figure();
        for (var i = 0; i < 100; i++)
        {
            var body = new SceneObject("body");
            new SceneObject("arm", body.Transform);
            body.Add<Animator>().Set = set;
        }
        // The first steps may allocate while things are set up; only the steady state after them
        // is measured, and only on this thread.
        Steps(10);
        var before = GC.GetAllocatedBytesForCurrentThread();
        Steps(20);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    [Fact]
    public void An_unloaded_level_removes_only_its_own_lights()
    {
        // The object is inactive while it is put together, so that the probe's numbers are in
        // place when activation registers them. Seven numbers make one probe: three for the
        // position, one for the reach and three for the last vector.
        static SceneObject Level(params float[] probes)
        {
            var level = new SceneObject("level");
            level.SetActive(false);
            level.Add<ApplyLightProbe>().m_LightProbes = probes;
            level.SetActive(true);
            return level;
        }
        var first = Level(1, 2, 3, 5, 1, 0.5f, 0.25f);
        Assert.Equal([new LightProbe(new(1, 2, 3), 5, new(1, 0.5f, 0.25f))], Environment3D.LightProbes);
        var next = Level(4, 5, 6, 7, 1, 1, 1);
        first.SetActive(false);
        Assert.Equal(7, Assert.Single(Environment3D.LightProbes).Reach);
        next.SetActive(false);
        Assert.Empty(Environment3D.LightProbes);
    }

    [Fact]
    public void Air_distortion_is_strongest_halfway_and_restarts()
    {
        var air = new SceneObject("air").Add<FX_DistortionParticle>();
        // The strength peaks after 0.5 seconds and is gone after 1.2. The second round starts with
        // the object switched off and on again, and passes only if that resets the effect's clock.
        for (var time = 0; time < 2; time++)
        {
            Steps(5, 0.1f);
            Assert.Equal(air.RefMax, air.DistoPow, 1f);
            Steps(7, 0.1f);
            Assert.Equal(0, air.DistoPow, 1f);
            air.Owner.SetActive(false);
            air.Owner.SetActive(true);
        }
    }

    [Fact]
    public void LightMapsKeepTheirIndexWhenAnotherIsRemoved()
    {
        // Activation comes last, when the maps, the index and the renderer all exist. The index
        // given here counts within the block's own maps.
        static (MeshRenderer Shown, Texture[] Maps) Block(int first, int maps)
        {
            var owner = new SceneObject("block");
            owner.SetActive(false);
            var block = owner.Add<LightMappedBlockV5>();
            block.m_Lightmaps = [.. Enumerable.Range(0, maps).Select(_ => new Texture(1, 1, new byte[4]))];
            block.lightmapIndex = first;
            var renderer = owner.Add<MeshRenderer>();
            owner.SetActive(true);
            return (renderer, block.m_Lightmaps);
        }
        var (old, fresh) = (Block(0, 3), Block(1, 2));
        // The first block takes slots 0 to 2, so the second starts at slot 3 and its own index 1
        // becomes 4. That number must stay valid after the first block is gone, so the slots of
        // the others must not move up.
        Assert.Equal((0, 4), (old.Shown.LightMapIndex, fresh.Shown.LightMapIndex));
        old.Shown.Owner.SetActive(false);
        Assert.Null(old.Shown.LightMap);
        Assert.Same(fresh.Maps[1], fresh.Shown.LightMap);
        LightMapUtils.SwitchMaps(4, fresh.Maps[0]);
        Assert.Same(fresh.Maps[0], fresh.Shown.LightMap);
        fresh.Shown.Owner.SetActive(false);
        Assert.Empty(Environment3D.LightMaps);
    }

    /// <summary>The camera is ten metres in front of a house that is 8 metres wide, 4 high and 6 deep.</summary>
    [Theory]
    [InlineData(0, 1, 20, 1, true)]
    [InlineData(9, 1, 20, 1, true)]
    [InlineData(0, 1, 5, 1, true)] // inside it
    [InlineData(10.5f, 1, 20, 1, false)] // partly visible beside it
    [InlineData(0, 7, 20, 1, false)] // above it
    [InlineData(0, 1, 20, 15, false)] // larger than the house
    [InlineData(0, 1, -5, 1, false)] // in front of it
    [InlineData(0, 1, -20, 1, false)] // behind the camera
    [InlineData(0, 1, 3, 1, false)] // sticks out of its front
    public void Objects_completely_behind_a_house_are_hidden(float x, float y, float z, float half, bool isHidden)
    {
        // House, camera and object are turned together around the origin, so the answer must be
        // the same for each angle.
        foreach (var yaw in (ReadOnlySpan<float>)[0, 37, 250])
        {
            var turn = Maths.Euler(new Vector3(0, yaw, 0));
            var house = new SceneObject("house").Add<Occluder>();
            (house.Transform.Position, house.Transform.Rotation) = (Vector3.Transform(new(0, 2, 6), turn), turn);
            house.Transform.LocalScale = new(8, 4, 6);
            house.Look(Vector3.Transform(new(0, 2, -7), turn));
            // Seen from the camera at z = -7, the front corner at x = 4 covers everything up to x
            // = 4 * 27 / 10 = 10.8 at z = 20. A box at x = 9 is therefore hidden, while one at
            // 10.5 sticks out.
            Assert.Equal(isHidden, house.Hides(new Bounds(Vector3.Transform(new(x, y, z), turn), new Vector3(half * 0.6f))));
            // With the camera inside the house, it must hide nothing, not even an object far
            // behind it.
            house.Look(house.Transform.Position);
            Assert.False(house.Hides(new Bounds(new(0, 2, 60), Vector3.One)));
        }
    }
}
