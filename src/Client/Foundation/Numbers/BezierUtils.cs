namespace Vandor.Client;

/// <summary>Point on a curve with its parameter from 0 to 1.</summary>
public record struct PointOnBezier(Vector2 point, float t);

/// <summary>Calculates points on Bézier curves, and the nearest point on one by Philip J. Schneider's method, which finds the roots of a
/// polynomial of degree five.</summary>
public static class BezierUtils
{
    public const int DEGREE = 3,
        W_DEGREE = 5,
        MAXDEPTH = 64;
    public static readonly float EPSILON = MathUtils.Ldexp(1, -65);
    static readonly float[,] Z =
    {
        { 1, 0.6f, 0.3f, 0.1f },
        { 0.4f, 0.6f, 0.6f, 0.4f },
        { 0.1f, 0.3f, 0.6f, 1 },
    };

    public static Vector2 Bezier(Vector2[] V, float t) => Bezier(V, t, DEGREE, null, null);

    /// <summary>Point at t. Left and Right receive the control points of the two parts into which it divides the curve.</summary>
    public static Vector2 Bezier(Vector2[] V, float t, int degree, Vector2[] Left, Vector2[] Right)
    {
        var points = new Vector2[W_DEGREE + 1, W_DEGREE + 1];
        for (var j = 0; j <= degree; j++)
            points[0, j] = V[j];
        for (var i = 1; i <= degree; i++)
        for (var j = 0; j <= degree - i; j++)
            points[i, j] = (1 - t) * points[i - 1, j] + t * points[i - 1, j + 1];
        for (var j = 0; j <= degree; j++)
        {
            if (Left != null)
                Left[j] = points[j, 0];
            if (Right != null)
                Right[j] = points[degree - j, j];
        }
        return points[degree, 0];
    }

    public static PointOnBezier NearestPointOnCurve(Vector2 P, Vector2[] V)
    {
        var roots = new float[W_DEGREE];
        var count = FindRoots(ConvertToBezierForm(P, V), W_DEGREE, roots, 0);
        var (nearest, best) = (0f, Vector2.DistanceSquared(P, V[0]));
        for (var i = 0; i < count; i++)
            Try(roots[i], Bezier(V, roots[i]));
        Try(1, V[DEGREE]);
        return new(Bezier(V, nearest), nearest);

        void Try(float t, Vector2 point)
        {
            if (Vector2.DistanceSquared(P, point) is var distance && distance < best)
                (nearest, best) = (t, distance);
        }
    }

    public static Vector2[] ConvertToBezierForm(Vector2 P, Vector2[] V)
    {
        var w = new Vector2[W_DEGREE + 1];
        for (var k = 0; k <= W_DEGREE; k++)
        {
            w[k].X = (float)k / W_DEGREE;
            for (var i = Math.Max(0, k - (DEGREE - 1)); i <= Math.Min(k, DEGREE); i++)
                w[k].Y += Vector2.Dot(3 * (V[k - i + 1] - V[k - i]), V[i] - P) * Z[k - i, i];
        }
        return w;
    }

    /// <summary>Finds the roots in ascending order and returns their number.</summary>
    public static int FindRoots(Vector2[] w, int degree, float[] t, int depth) => FindRoots(w, degree, t.AsSpan(), depth);

    static int FindRoots(Vector2[] w, int degree, Span<float> t, int depth)
    {
        if (t.IsEmpty)
            return 0;
        switch (CrossingCount(w, degree))
        {
            case 0:
                return 0;
            case 1 when depth >= MAXDEPTH:
                t[0] = (w[0].X + w[degree].X) / 2;
                return 1;
            case 1 when ControlPolygonFlatEnough(w, degree):
                t[0] = ComputeXIntercept(w, degree);
                return 1;
        }
        // Because of rounding, a part may still have several roots when it can't be divided any further.
        if (depth >= MAXDEPTH)
            return 0;
        var (left, right) = (new Vector2[degree + 1], new Vector2[degree + 1]);
        Bezier(w, 0.5f, degree, left, right);
        var count = FindRoots(left, degree, t, depth + 1);
        return count + FindRoots(right, degree, t[count..], depth + 1);
    }

    public static int CrossingCount(Vector2[] V, int degree)
    {
        var count = 0;
        for (var i = 1; i <= degree; i++)
            if (MathUtils.Sgn(V[i].Y) != MathUtils.Sgn(V[i - 1].Y))
                count++;
        return count;
    }

    public static bool ControlPolygonFlatEnough(Vector2[] V, int degree)
    {
        var (first, last) = (V[0], V[degree]);
        var (a, b, c) = (first.Y - last.Y, last.X - first.X, first.X * last.Y - last.X * first.Y);
        var (above, below) = (0f, 0f);
        for (var i = 1; i < degree; i++)
        {
            var value = a * V[i].X + b * V[i].Y + c;
            (above, below) = (MathF.Max(above, value), MathF.Min(below, value));
        }
        return MathF.Abs((c - above) / -a - (c - below) / -a) < EPSILON;
    }

    /// <summary>Root of the line from the first to the last control point.</summary>
    public static float ComputeXIntercept(Vector2[] V, int degree) => V[0].X - V[0].Y * (V[degree].X - V[0].X) / (V[degree].Y - V[0].Y);

    /// <summary>Point on a curve with any number of control points.</summary>
    public static Vector3 FindBezierPoint(float t, IReadOnlyList<Vector3> points)
    {
        var n = points.Count - 1;
        if (t <= 0)
            return points[0];
        if (t >= 1)
            return points[n];
        var sum = Vector3.Zero;
        for (var k = 0; k <= n; k++)
            sum += BinomialCoefficient(n, k) * MathF.Pow(1 - t, n - k) * MathF.Pow(t, k) * points[k];
        return sum;
    }

    public static float BinomialCoefficient(int n, int k)
    {
        if (k < 0 || n < k)
            return 0;
        if (k > n / 2)
            k = n - k;
        return FallingPower(n, k) / (float)Factorial(k);
    }

    public static int FallingPower(int n, int p) => p < 1 ? 1 : n * FallingPower(n - 1, p - 1);

    public static int Factorial(int n) =>
        n == 0 ? 1
        : n <= 2 ? n
        : n * Factorial(n - 1);
}
