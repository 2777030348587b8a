/*
 * Checks the numeric helpers: easing curves, random numbers, noise, Bezier curves and line
 * geometry. The tests share only the list of curves and compare results with exact values, with
 * tolerances or, for the nearest curve point, with a brute-force search. Several expected values
 * pin down edge behaviour that callers can see, such as clamping, inclusive bounds and unchecked
 * input.
 */
namespace Vandor.Client.Tests;

public class NumbersTests
{
    /// <summary>
    /// The selection follows the numeric order of the enum: only types with a value below bounce
    /// are tested, so a curve placed after it is not covered by this list.
    /// </summary>
    static readonly EasingType[] Curves = [.. Enum.GetValues<EasingType>().Where(type => type < EasingType.bounce)];

    [Fact]
    public void Every_curve_runs_from_start_to_end_without_a_jump()
    {
        foreach (var type in Curves)
        {
            // The arguments after the type are time, start, change and duration. At time 4 of 4
            // the result is exactly 5 + 2 = 7, while the start may be off by 0.003.
            Assert.Equal(7f, Easing.Do(type, 4, 5, 2, 4));
            Assert.Equal(5, Easing.Do(type, 0, 5, 2, 4), 0.003);
            // A thousand small steps must each change the value by less than 0.07, which steep
            // curves keep to but a break between two pieces of a curve would not.
            for (var i = 0; i < 1000; i++)
                Assert.True(
                    Math.Abs(Easing.Do(type, (i + 1) / 1000.0, 0, 1, 1) - Easing.Do(type, i / 1000.0, 0, 1, 1)) < 0.07,
                    $"{type} at {i}"
                );
        }
        Assert.Equal(5f, Easing.Do(EasingType.easeInExpo, 0, 5, 2, 4));
        // Easing.Do has no spring curve and answers -1, whatever the start and change are.
        Assert.Equal(-1, Easing.Do(EasingType.spring, 0.5, 5, 2, 4));
    }

    /// <summary>
    /// For example, easeOutInQuad at 0.25 is halfway through its ease-out half: 0.75 of that half
    /// gives 0.375. Values are compared to five decimals.
    /// </summary>
    [Theory]
    [InlineData(EasingType.easeInQuad, 0.5, 0.25)]
    [InlineData(EasingType.easeOutCubic, 0.5, 0.875)]
    [InlineData(EasingType.easeInOutQuad, 0.25, 0.125)]
    [InlineData(EasingType.easeOutInQuad, 0.25, 0.375)]
    [InlineData(EasingType.easeOutSine, 1 / 3.0, 0.5)]
    [InlineData(EasingType.easeInBack, 0.5, -0.0876975)]
    [InlineData(EasingType.easeOutBounce, 0.5, 0.765625)]
    [InlineData(EasingType.easeOutElastic, 0.5, 1.015625)]
    public void Curves_have_their_shape(EasingType type, double at, double value) => Assert.Equal(value, Easing.Do(type, at, 0, 1, 1), 5);

    [Fact]
    public void Eased_places_stay_between_their_ends()
    {
        var (a, b) = (new Vector3(1, 2, 3), new Vector3(4, 5, 6));
        // easeOutBack has overshot to about 1.08 at 0.7, and spring yields -1, so the results b
        // and a show that the fraction is held between 0 and 1.
        Assert.Equal(b, Easing.EaseVector3(EasingType.easeOutBack, a, b, 0.7f));
        Assert.Equal(a, Easing.EaseVector3(EasingType.spring, a, b, 0.5f));
    }

    [Fact]
    public void Curves_between_two_values()
    {
        Assert.Same(Easing2.GetFunction(EasingType.easeInBack), Easing2.GetFunction(EasingType.easeInBack));
        Assert.Throws<NotImplementedException>(() => Easing2.GetFunction(EasingType.easeOutInQuad));
        Assert.Throws<NotImplementedException>(() => Easing2.GetFunction(EasingType.easeInElastic));
        // Two to the power of -10 remains at the start; unlike Easing.Do, this version does not
        // return the exact start value.
        Assert.Equal(1 / 1024f, Easing2.easeInExpo(0, 1, 0));
        // Angles take the short way round: from 350 to 10 is 20 degrees forward, ending at 370,
        // and the way back ends at -10. The result is not wrapped into 0 to 360.
        Assert.Equal(370, Easing2.clerp(350, 10, 1));
        Assert.Equal(-10, Easing2.clerp(10, 350, 1));
        Assert.Equal(13.5f, Easing2.GetFunction(EasingType.easeOutCubic)(10, 14, 0.5f));
        Assert.Equal(14, Easing2.spring(10, 14, 1), 4);
        Assert.Equal(0, Easing2.punch(3, 1));
    }

    [Fact]
    public void Random_numbers_keep_to_their_ranges()
    {
        var seen = new HashSet<int>();
        for (var i = 0; i < 500; i++)
        {
            seen.Add(RandomUtils.RangeInt(2, 5));
            Assert.InRange(RandomUtils.WRangeInt(0, 9), 0, 9);
            Assert.InRange(RandomUtils.RangeInt(7), 0, 7);
        }
        // Both bounds are inclusive. With 500 draws from four values, missing one is practically
        // impossible.
        Assert.Equal([2, 3, 4, 5], seen.Order());
        Assert.Null(RandomUtils.PickRandomFromArray(new List<string>()));

        float[] weights = [1, 3, 3];
        Assert.InRange(RandomUtils.PickRandomWeightEntry(weights, 3), 1, 2);
        // The call writes to the caller's array: 1, 3, 3 come back divided by 3. A caller that
        // needs the weights again must keep a copy.
        Assert.Equal([1 / 3f, 1, 1], weights);
        Assert.Equal(0, RandomUtils.PickRandomWeightEntry([0, 0], 5));

        // The 32 seed words are fixed, so each run averages the same 20000 numbers.
        var generator = new WELLRNG1024a([.. Enumerable.Range(1, 32).Select(i => (uint)i * 2654435761)]);
        var mean = Enumerable.Range(0, 20000).Average(_ => generator.Generate());
        Assert.Equal(0.5, mean, 0.02);
    }

    [Fact]
    public void Noise_is_smooth_and_rests_on_the_lattice()
    {
        var noise = new PerlinNoise();
        for (var i = -3; i < 300; i += 7)
        {
            Assert.Equal(0, noise.Noise(i), 4);
            Assert.Equal(0, noise.Noise(i, i + 1), 4);
            Assert.Equal(0, noise.Noise(i, i + 1, i + 2), 4);
            // The two points lie on either side of a cell border, where a wrong blend would show
            // as a jump.
            Assert.Equal(noise.Noise(i + 0.999f, 0.3f, 0.6f), noise.Noise(i + 1.001f, 0.3f, 0.6f), 0.02);
        }
    }

    [Fact]
    public void The_nearest_point_of_a_curve_is_nearest()
    {
        Vector2[] curve = [new(0, 0), new(1, 3), new(4, -2), new(5, 1)];
        foreach (var point in new Vector2[] { new(1, 1), new(2.5f, 0.4f), new(4, 2), new(-3, -3), new(9, 1), new(3, -5) })
        {
            var found = BezierUtils.NearestPointOnCurve(point, curve);
            // The reference is the best of 2001 evenly spaced samples. It can miss the true
            // nearest point slightly, hence the tolerance of 0.001.
            var best = Enumerable.Range(0, 2001).Min(i => Vector2.Distance(point, BezierUtils.Bezier(curve, i / 2000f)));
            Assert.Equal(best, Vector2.Distance(point, found.point), 0.001);
            Assert.Equal(found.point, BezierUtils.Bezier(curve, found.t));
        }
        Vector3[] points = [.. curve.Select(p => new Vector3(p, 0))];
        Assert.True(Vector3.Distance(new(BezierUtils.Bezier(curve, 0.3f), 0), BezierUtils.FindBezierPoint(0.3f, points)) < 1e-5f);
    }

    [Fact]
    public void Lines_and_numbers()
    {
        var (a, b) = (Vector3.Zero, new Vector3(0, 0, 10));
        Assert.Equal(b, MathUtils.GetClosestPointOnLine(a, b, new(3, 0, 40)));
        Assert.Equal(new(0, 0, 4), MathUtils.GetClosestPointOnLine(a, b, new(3, 0, 4)));
        // A line of no length gives its start point instead of dividing by zero.
        Assert.Equal(a, MathUtils.GetClosestPointOnLine(a, a, new(3, 0, 4)));
        // The fraction is not clamped: 40 along a line of length 10 gives 4, although the closest
        // point above stops at b.
        Assert.Equal(4, MathUtils.GetTOnLine(a, b, new(3, 0, 40)));
        // Characters are not checked: '1' gives 1, then 1 * 10 + ('a' - '0') = 10 + 49 = 59.
        Assert.Equal(59, MathUtils.IntParseFast("1a"));
        Assert.Equal(-90, MathUtils.SignedVectorAngle(Vector3.UnitZ, -Vector3.UnitX, Vector3.UnitY), 3);
        Assert.Equal((5, 1), (MathUtils.Clamp(7, 1, 5), MathUtils.Clamp(0, 1, 5)));
        // Scale comes first, then rotation, then the move: (0, 0, 1) becomes (0, 0, 2), then (2,
        // 0, 0), then (3, 2, 3).
        var place = Vector3.Transform(Vector3.UnitZ, MathUtils.TRS(new(1, 2, 3), new(0, 90, 0), new(1, 1, 2)));
        Assert.True(Vector3.Distance(new(3, 2, 3), place) < 1e-5f);
    }
}
