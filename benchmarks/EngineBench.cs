/*
 * Measures two parts of the engine without a window: the memory and time of a frame, and the
 * search for the nearest point on a navigation mesh. Frames fills a scene with moving objects and
 * animated figures, warms it up and then counts bytes over many steps. Nearest builds a wavy
 * ground and races Navigation.Nearest against Scan, which tries each triangle with OnTriangle.
 * Both start the runtime in stepped mode, so time advances only through Runtime.Step.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.Benchmarks;

static class EngineBench
{
    /// <summary>
    /// Moves in every update, so none of the 2,000 transforms stays unchanged between frames.
    /// </summary>
    sealed class Walker : Component
    {
        protected internal override void OnUpdate() => Transform.LocalPosition += new Vector3(0, 0, 0.001f);
    }

    /// <summary>Measures how much memory each frame allocates after startup.</summary>
    public static void Frames()
    {
        Runtime.Start(stepped: true);
        for (var i = 0; i < 2000; i++)
            new SceneObject("thing" + i).Add<Walker>();
        var set = Figure.Motion();
        for (var i = 0; i < 100; i++)
            Figure.Make(set, new Vector3(i % 10, 0, i / 10));
        // Let first-time allocations happen before the count starts.
        for (var i = 0; i < 200; i++)
            Runtime.Step();
        // This counter covers only the current thread, so memory that other threads allocate isn't
        // in the result.
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 1000; i++)
            Runtime.Step();
        var bytes = GC.GetAllocatedBytesForCurrentThread() - before;
        new Race().Add("a frame", () => Runtime.Step()).Run("engine");
        Console.WriteLine($"  {bytes / 1000.0:0.0} bytes allocated a frame, over 1,000 frames");
    }

    public static void Nearest()
    {
        // 159 * 159 points make 158 * 158 * 2 = 49,928 triangles with sides of about 3.8, at
        // heights between 14 and 26.
        const int side = 158;
        var (points, triangles) = (new List<Vector3>(), new List<int>());
        for (var i = 0; i <= side; i++)
        for (var j = 0; j <= side; j++)
            points.Add(new Vector3(i * 600f / side, MathF.Sin(i * 0.2f) * 3 + MathF.Cos(j * 0.17f) * 3 + 20, j * 600f / side));
        for (var i = 0; i < side; i++)
        for (var j = 0; j < side; j++)
        {
            // Points are stored column by column, side + 1 to each i. For i = 1 and j = 2, a is
            // 161 and the opposite corner a + side + 2 is 321, the point at i = 2 and j = 3.
            var a = i * (side + 1) + j;
            triangles.AddRange([a, a + 1, a + side + 2, a, a + side + 2, a + side + 1]);
        }
        Runtime.Start(stepped: true);
        Navigation.Mesh = new NavMesh
        {
            Vertices = [.. points],
            Triangles = [.. triangles],
            Areas = new byte[triangles.Count / 3],
        };
        // The fixed seed gives the same questions in each run.
        var random = new Random(1);
        var asked = Enumerable.Range(0, 256).Select(_ => new Vector3(random.NextSingle() * 600, 25, random.NextSingle() * 600)).ToArray();
        // Each candidate has its own counter, so both walk through the same points in the same
        // order. The & 255 wraps at the 256 questions, even if a counter overflows.
        var (one, two) = (0, 0);

        Vector3 Scan(Vector3 point)
        {
            var (best, found) = (float.MaxValue, point);
            for (var t = 0; t < triangles.Count; t += 3)
            {
                var near = OnTriangle(point, points[triangles[t]], points[triangles[t + 1]], points[triangles[t + 2]]);
                // The var pattern always matches and only names the distance. On a tie the earlier
                // triangle stays.
                if (Vector3.DistanceSquared(near, point) is var away && away < best)
                    (best, found) = (away, near);
            }
            return found;
        }

        Console.WriteLine($"  {triangles.Count / 3:#,0} triangles");
        var times = new Race(rounds: 9)
            .Add("ours", () => Navigation.Nearest(asked[one++ & 255], 256, out _))
            .Add("scan of all triangles", () => Scan(asked[two++ & 255]))
            .Run("nearest");
        Console.WriteLine($"  {times[1] / times[0]:#,0} times as fast as the scan");
    }

    /// <summary>
    /// Finds the point of triangle abc nearest to p by testing the corners, then the edges, then
    /// the inside. The order counts, since each test relies on the earlier ones having failed.
    /// </summary>
    static Vector3 OnTriangle(Vector3 p, Vector3 a, Vector3 b, Vector3 c)
    {
        var (ab, ac, ap) = (b - a, c - a, p - a);
        var (d1, d2) = (Vector3.Dot(ab, ap), Vector3.Dot(ac, ap));
        if (d1 <= 0 && d2 <= 0)
            return a;
        var bp = p - b;
        var (d3, d4) = (Vector3.Dot(ab, bp), Vector3.Dot(ac, bp));
        if (d3 >= 0 && d4 <= d3)
            return b;
        // Beside edge ab. The divisor d1 - d3 is the squared length of ab, so the quotient runs
        // from 0 at a to 1 at b.
        if (d1 * d4 - d3 * d2 <= 0 && d1 >= 0 && d3 <= 0)
            return a + ab * (d1 / (d1 - d3));
        var cp = p - c;
        var (d5, d6) = (Vector3.Dot(ab, cp), Vector3.Dot(ac, cp));
        if (d6 >= 0 && d5 <= d6)
            return c;
        if (d5 * d2 - d1 * d6 <= 0 && d2 >= 0 && d6 <= 0)
            return a + ac * (d2 / (d2 - d6));
        var va = d3 * d6 - d5 * d4;
        if (va <= 0 && d4 - d3 >= 0 && d5 - d6 >= 0)
            return b + (c - b) * ((d4 - d3) / (d4 - d3 + (d5 - d6)));
        // Above the inside, va, vb and vc are the weights of the corners. With a at the origin, b
        // = (1, 0, 0), c = (0, 0, 1) and p = (0.25, 5, 0.25) they are 0.5, 0.25 and 0.25, which
        // gives (0.25, 0, 0.25).
        var (vb, vc) = (d5 * d2 - d1 * d6, d1 * d4 - d3 * d2);
        var sum = 1 / (va + vb + vc);
        return a + ab * (vb * sum) + ac * (vc * sum);
    }
}
