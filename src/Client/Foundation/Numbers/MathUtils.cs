/*
 * Collects stateless helpers for lines, rounding, comparing, fast parsing, angles and matrices,
 * and a guarded look rotation. BezierUtils builds its tolerance with Ldexp and counts sign changes
 * with Sgn, so changes to these two also affect its search for roots.
 */
namespace Vandor.Client;

public static class MathUtils
{
    /// <summary>Parameter of the point's projection onto the line: 0 at vA, 1 at vB. May lie outside that range.</summary>
    public static float GetTOnLine(Vector3 vA, Vector3 vB, Vector3 vPoint) => Vector3.Dot(vPoint - vA, vB - vA) / (vB - vA).LengthSquared();

    /// <summary>
    /// Stays between the two ends: from (0,0,0) to (10,0,0), the point (4,3,0) gives t = 0.4 and so
    /// (4,0,0).
    /// </summary>
    public static Vector3 GetClosestPointOnLine(Vector3 vA, Vector3 vB, Vector3 vPoint)
    {
        var t = GetTOnLine(vA, vB, vPoint);
        // If vA equals vB, t is NaN, both comparisons fail and the result is vA.
        return t >= 1 ? vB
            : t > 0 ? vA + (vB - vA) * t
            : vA;
    }

    /// <summary>Side of a line on the ground on which the point lies, given by the sign; 0 on the line.</summary>
    public static float GetSideOfLine(Vector3 vA, Vector3 vB, Vector3 vPoint) =>
        (vB.X - vA.X) * (vPoint.Z - vA.Z) - (vB.Z - vA.Z) * (vPoint.X - vA.X);

    /// <summary>
    /// Compares the whole parts rounded down: 2.1 is larger than 1.9, but 2.9 isn't larger than
    /// 2.1.
    /// </summary>
    public static bool IsIntegerComponentLarger(float float1, float float2) => (int)MathF.Floor(float1) > (int)MathF.Floor(float2);

    public static float Ldexp(float x, int n) => MathF.ScaleB(x, n);

    public static float Max2(float a, float b) => a > b ? a : b;

    public static float Min2(float a, float b) => a < b ? a : b;

    public static int MaxInt2(int a, int b) => Math.Max(a, b);

    public static int MinInt2(int a, int b) => Math.Min(a, b);

    /// <summary>
    /// Zero has a sign of its own, so CrossingCount counts two changes for 1, 0, -1.
    /// </summary>
    public static int Sgn(float f) =>
        f > 0 ? 1
        : f == 0 ? 0
        : -1;

    /// <summary>
    /// Rounds down, also below zero: with a step of 2.5, 7.8 becomes 7.5 and -1 becomes -2.5. The
    /// step must not be 0.
    /// </summary>
    public static float SnapToValue(float f, float snapStep) => (int)MathF.Floor(f / snapStep) * snapStep;

    public static bool AlmostEqual(float a, float b, float epsilon) => MathF.Abs(a - b) < epsilon;

    /// <summary>Parses a text that must contain only digits; nothing is checked.</summary>
    public static int IntParseFast(string text)
    {
        // An empty text gives 0; "407" grows from 4 to 40 to 407.
        var value = 0;
        foreach (var letter in text)
            value = value * 10 + IntParseFast(letter);
        return value;
    }

    public static int IntParseFast(char letter) => letter - '0';

    public static float SignedVectorAngle(Vector3 referenceVector, Vector3 otherVector, Vector3 normal)
    {
        var angle = Maths.Angle(referenceVector, otherVector);
        // The normal decides which direction counts as positive; reversing it flips the sign.
        return Vector3.Dot(Vector3.Cross(normal, referenceVector), otherVector) < 0 ? -angle : angle;
    }

    public static Matrix4x4 RotateX(float aAngleRad) => Matrix4x4.CreateRotationX(aAngleRad);

    public static Matrix4x4 RotateY(float aAngleRad) => Matrix4x4.CreateRotationY(aAngleRad);

    public static Matrix4x4 RotateZ(float aAngleRad) => Matrix4x4.CreateRotationZ(aAngleRad);

    public static Matrix4x4 Rotate(Vector3 aEulerAngles) => Matrix4x4.CreateFromQuaternion(Maths.Euler(aEulerAngles));

    public static Matrix4x4 Scale(Vector3 aScale) => Matrix4x4.CreateScale(aScale);

    public static Matrix4x4 Translate(Vector3 aPosition) => Matrix4x4.CreateTranslation(aPosition);

    /// <summary>
    /// The leftmost matrix acts first. With scale 2 and position (5,0,0), (1,0,0) becomes (7,0,0);
    /// translating first would scale the position too and give (12,0,0).
    /// </summary>
    public static Matrix4x4 TRS(Vector3 aPos, Vector3 aEuler, Vector3 aScale) => Scale(aScale) * Rotate(aEuler) * Translate(aPos);

    /// <summary>
    /// Checks min first and doesn't throw if min is above max.
    /// </summary>
    public static T Clamp<T>(T val, T min, T max)
        where T : IComparable<T> =>
        val.CompareTo(min) < 0 ? min
        : val.CompareTo(max) <= 0 ? val
        : max;

    /// <summary>
    /// Returns y if both are equal.
    /// </summary>
    public static T Max<T>(T x, T y) => Comparer<T>.Default.Compare(x, y) > 0 ? x : y;

    public static T Min<T>(T x, T y) => Comparer<T>.Default.Compare(x, y) < 0 ? x : y;
}

public static class QuaternionUtils
{
    /// <summary>Rotation toward a direction, or the default if the direction is too short.</summary>
    public static Quaternion LookRotation(Vector3 forward, Vector3 upwards, Quaternion defaultQuaternion) =>
        forward.LengthSquared() < 1e-10f ? defaultQuaternion : Maths.LookRotation(forward, upwards);
}
