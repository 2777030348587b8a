/*
 * Provides the calculations behind transforms, movement, hit tests and colours, along with random
 * numbers. Angles are degrees at the public surface and become radians only inside. Degenerate
 * input, such as a direction without length, mostly gets a defined result instead of NaN, and
 * callers build on that: LookRotation tests for the zero vector that Unit returns. The functions
 * keep no state, except that Dice shares one generator, and that damping stores its speed in a
 * variable of the caller and, in the short overloads, takes the frame time from Clock.
 */
using System.Numerics;

namespace Vandor.Engine;

/// <summary>Geometry functions for the game's coordinates: left-handed, y up, degrees. Positive yaw turns right, positive pitch looks
/// down.</summary>
public static class Maths
{
    public const float DegToRad = MathF.PI / 180,
        RadToDeg = 180 / MathF.PI;

    /// <summary>
    /// Vectors no longer than 1e-5 give zero, so that a division by almost nothing can't produce
    /// NaN or a random direction.
    /// </summary>
    public static Vector3 Unit(Vector3 v)
    {
        var length = v.Length();
        return length > 1e-5f ? v / length : Vector3.Zero;
    }

    public static Vector2 Unit(Vector2 v)
    {
        var length = v.Length();
        return length > 1e-5f ? v / length : Vector2.Zero;
    }

    /// <summary>Rotation from angles; applies roll first, then pitch, then yaw.</summary>
    public static Quaternion Euler(Vector3 degrees) =>
        Quaternion.CreateFromYawPitchRoll(degrees.Y * DegToRad, degrees.X * DegToRad, degrees.Z * DegToRad);

    public static Quaternion Euler(float x, float y, float z) => Euler(new Vector3(x, y, z));

    /// <summary>
    /// Reverses Euler. The sine of the pitch comes first, since it decides whether yaw and roll can
    /// be told apart.
    /// </summary>
    public static Vector3 ToEuler(Quaternion q)
    {
        var sine = 2 * (q.W * q.X - q.Y * q.Z);
        float pitch,
            yaw,
            roll;
        // Looking straight up or down, yaw and roll turn around the same axis, so only their
        // combination is known. All of it goes into yaw and roll becomes 0. A pitch of -90 is
        // returned as 270.
        if (MathF.Abs(sine) > 0.99999f)
        {
            pitch = MathF.CopySign(90, sine);
            yaw = MathF.Atan2(-2 * (q.X * q.Z - q.W * q.Y), 1 - 2 * (q.Y * q.Y + q.Z * q.Z)) * RadToDeg;
            roll = 0;
        }
        else
        {
            pitch = MathF.Asin(sine) * RadToDeg;
            yaw = MathF.Atan2(2 * (q.X * q.Z + q.W * q.Y), 1 - 2 * (q.X * q.X + q.Y * q.Y)) * RadToDeg;
            roll = MathF.Atan2(2 * (q.X * q.Y + q.W * q.Z), 1 - 2 * (q.X * q.X + q.Z * q.Z)) * RadToDeg;
        }
        return new Vector3(Turn360(pitch), Turn360(yaw), Turn360(roll));
    }

    /// <summary>
    /// The remainder keeps the sign, so -30 becomes 330. A tiny negative angle plus 360 rounds to
    /// 360 itself, which the last line turns into 0.
    /// </summary>
    public static float Turn360(float degrees)
    {
        degrees %= 360;
        if (degrees < 0)
            degrees += 360;
        return degrees >= 359.99999f ? 0 : degrees;
    }

    public static Quaternion LookRotation(Vector3 forward) => LookRotation(forward, Vector3.UnitY);

    /// <summary>
    /// Builds three perpendicular axes: right from up and forward, then the true up from those two.
    /// The given up only has to point roughly upwards. A forward without length gives no rotation.
    /// </summary>
    public static Quaternion LookRotation(Vector3 forward, Vector3 up)
    {
        var z = Unit(forward);
        if (z == Vector3.Zero)
            return Quaternion.Identity;
        var x = Unit(Vector3.Cross(up, z));
        // Forward is parallel to up, or up has no length. A steep forward takes the x axis as
        // right, so looking straight up with up = y still has a defined roll; a flat one uses y as
        // up.
        if (x == Vector3.Zero)
            x = MathF.Abs(z.Y) > 0.5f ? Vector3.UnitX : Unit(Vector3.Cross(Vector3.UnitY, z));
        var y = Vector3.Cross(z, x);
        // The rows are the images of the x, y and z axes, as vectors are multiplied from the left.
        var m = new Matrix4x4(x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, 0, 0, 0, 1);
        return Quaternion.Normalize(Quaternion.CreateFromRotationMatrix(m));
    }

    /// <summary>The smallest rotation that turns one direction into another.</summary>
    public static Quaternion FromTo(Vector3 from, Vector3 to)
    {
        var (a, b) = (Unit(from), Unit(to));
        var dot = Vector3.Dot(a, b);
        // The cross product with 1 + dot as w is the wanted rotation once normalized. For opposite
        // directions both vanish, so it makes a half turn around an axis perpendicular to a,
        // crossing with y if a lies close to x. If a direction has no length, the result is no
        // rotation.
        return dot < -0.9999f
            ? Quaternion.CreateFromAxisAngle(Unit(Vector3.Cross(a, MathF.Abs(a.X) < 0.9f ? Vector3.UnitX : Vector3.UnitY)), MathF.PI)
            : Quaternion.Normalize(new(Vector3.Cross(a, b), 1 + dot));
    }

    /// <summary>The unsigned angle between two directions.</summary>
    public static float Angle(Vector3 a, Vector3 b)
    {
        var lengths = MathF.Sqrt(a.LengthSquared() * b.LengthSquared());
        // Rounding can push the quotient slightly beyond 1, where Acos would return NaN; hence the
        // clamp.
        return lengths < 1e-15f ? 0 : MathF.Acos(Math.Clamp(Vector3.Dot(a, b) / lengths, -1, 1)) * RadToDeg;
    }

    public static float Angle(Quaternion a, Quaternion b)
    {
        // A quaternion and its negative are the same rotation, so the sign of the dot product is
        // dropped and the angle is at most 180. Differences below about 0.16 degrees count as 0.
        var dot = MathF.Min(MathF.Abs(Quaternion.Dot(a, b)), 1);
        return dot > 0.999999f ? 0 : MathF.Acos(dot) * 2 * RadToDeg;
    }

    /// <summary>The signed difference between two headings, -180 to 180.</summary>
    public static float DeltaAngle(float from, float to)
    {
        // From 350 to 10, Repeat gives 20. From 10 to 350 it gives 340, which becomes -20. Exactly
        // half a turn is 180.
        var delta = Repeat(to - from, 360);
        return delta > 180 ? delta - 360 : delta;
    }

    /// <summary>
    /// Floor rather than a remainder makes negative values wrap too: -30 with length 360 gives 330.
    /// The clamp catches rounding errors at the ends. The length must be positive.
    /// </summary>
    public static float Repeat(float value, float length) => Math.Clamp(value - MathF.Floor(value / length) * length, 0, length);

    /// <summary>
    /// Rises to the length and falls back to 0: with length 3, a value of 4 gives 2.
    /// </summary>
    public static float PingPong(float value, float length) => length - MathF.Abs(Repeat(value, length * 2) - length);

    public static float Clamp01(float value) =>
        value < 0 ? 0
        : value > 1 ? 1
        : value;

    public static float Lerp(float a, float b, float t) => a + (b - a) * Clamp01(t);

    public static Vector3 Lerp(Vector3 a, Vector3 b, float t) => a + (b - a) * Clamp01(t);

    /// <summary>A point between b and c on a smooth curve that also passes through a and d.</summary>
    public static Vector3 Curve(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float t) =>
        0.5f * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t * t + (3 * b - 3 * c + d - a) * t * t * t);

    /// <summary>
    /// Never passes the target: from 0 to 10 with a step of 4 the values are 4, 8 and 10.
    /// </summary>
    public static float MoveTowards(float from, float to, float step) =>
        MathF.Abs(to - from) <= step ? to : from + MathF.Sign(to - from) * step;

    public static Vector3 MoveTowards(Vector3 from, Vector3 to, float step)
    {
        var way = to - from;
        var length = way.Length();
        return length <= step || length == 0 ? to : from + way / length * step;
    }

    public static Quaternion Slerp(Quaternion a, Quaternion b, float t) => Quaternion.Slerp(a, b, Clamp01(t));

    public static Quaternion RotateTowards(Quaternion from, Quaternion to, float degrees)
    {
        var angle = Angle(from, to);
        // At an angle of 0 it takes the target, which also avoids dividing by zero. For rotations
        // 90 degrees apart, a limit of 30 gives a third of the way.
        return angle == 0 ? to : Quaternion.Slerp(from, to, MathF.Min(1, degrees / angle));
    }

    /// <summary>Moves a value towards its target like a critically damped spring. With a time of 0 it reaches the target at once.</summary>
    public static float SmoothDamp(float current, float target, ref float velocity, float time, float maxSpeed, float delta)
    {
        // While time stands still, the velocity is left as it is, so the movement continues
        // afterwards.
        if (delta <= 0)
            return current;
        if (time <= 0.0001f)
        {
            velocity = 0;
            return target;
        }
        var omega = 2 / time;
        var x = omega * delta;
        // Approximates e to the power of -x without calling Exp: for x = 1 it gives 0.3683 instead
        // of 0.3679.
        var decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
        // Limiting the distance that the spring sees limits its speed. From 0 to 10 with time 1,
        // delta 0.5 and no velocity, change is -10, temp is -10, and the result is about 2.63 with
        // a velocity of 7.37.
        var change = Math.Clamp(current - target, -maxSpeed * time, maxSpeed * time);
        var temp = (velocity + omega * change) * delta;
        velocity = (velocity - omega * temp) * decay;
        var result = current - change + (change + temp) * decay;
        // Returns the result as long as it hasn't passed the target. Otherwise it stops there, so
        // the value doesn't swing around it.
        if (target - current > 0 != result > target)
            return result;
        velocity = 0;
        return target;
    }

    /// <summary>
    /// Advances by the current frame's time, so call it once per frame and keep the velocity
    /// between calls.
    /// </summary>
    public static float SmoothDamp(float current, float target, ref float velocity, float time) =>
        SmoothDamp(current, target, ref velocity, time, float.PositiveInfinity, Clock.Delta);

    /// <summary>
    /// Replaces the target by the equivalent angle nearest to the current one: from 350 to 10 it
    /// aims at 370. The result can therefore leave the range 0 to 360.
    /// </summary>
    public static float SmoothDampAngle(float current, float target, ref float velocity, float time) =>
        SmoothDamp(current, current + DeltaAngle(current, target), ref velocity, time, float.PositiveInfinity, Clock.Delta);

    public static Vector3 SmoothDamp(Vector3 current, Vector3 target, ref Vector3 velocity, float time)
    {
        var result = new Vector3(
            SmoothDamp(current.X, target.X, ref velocity.X, time),
            SmoothDamp(current.Y, target.Y, ref velocity.Y, time),
            SmoothDamp(current.Z, target.Z, ref velocity.Z, time)
        );
        return result;
    }

    public static float Distance(Vector3 a, Vector3 b) => Vector3.Distance(a, b);

    /// <summary>
    /// Ignores the height, y.
    /// </summary>
    public static float FlatDistance(Vector3 a, Vector3 b) => MathF.Sqrt((a.X - b.X) * (a.X - b.X) + (a.Z - b.Z) * (a.Z - b.Z));

    public static bool IsFinite(Vector3 v) => float.IsFinite(v.X) && float.IsFinite(v.Y) && float.IsFinite(v.Z);
}

/// <summary>Random numbers. Integer ranges exclude the upper end, float ranges include both ends.</summary>
public static class Dice
{
#pragma warning disable RS0030 // The only place that uses a random seed.
    static Random _random = new();
#pragma warning restore RS0030

    /// <summary>
    /// The same seed followed by the same calls gives the same numbers.
    /// </summary>
    public static void Seed(int seed) => _random = new Random(seed);

    public static float Value => _random.NextSingle();

    /// <summary>
    /// An empty or reversed range returns its start instead of throwing, so a count of 0 gives 0.
    /// </summary>
    public static int Range(int from, int to) => from >= to ? from : _random.Next(from, to);

    /// <summary>
    /// The double is below 1, but can round up to 1 as a float, so the upper end is possible.
    /// </summary>
    public static float Range(float from, float to) => from + (to - from) * (float)_random.NextDouble();

    public static Vector2 InCircle()
    {
        var a = Range(0, MathF.Tau);
        // The root spreads the points evenly over the area. The circle of half the radius has a
        // quarter of the area, and a Value of 0.25 gives exactly that radius; without the root,
        // points would crowd at the centre.
        var r = MathF.Sqrt(Value);
        return new(r * MathF.Cos(a), r * MathF.Sin(a));
    }

    public static Vector3 OnSphere()
    {
        // Bands of equal height on a sphere have equal areas, so an even z gives even points. The
        // arguments must be floats: the integer overload would return only -1 or 0.
        var z = Range(-1f, 1f);
        var a = Range(0, MathF.Tau);
        var r = MathF.Sqrt(1 - z * z);
        return new(r * MathF.Cos(a), r * MathF.Sin(a), z);
    }
}

/// <summary>
/// Distances count in lengths of Direction, so they are metres only if it has length 1.
/// </summary>
public record struct Ray(Vector3 Origin, Vector3 Direction)
{
    public readonly Vector3 At(float distance) => Origin + Direction * distance;

    /// <summary>Reciprocal of the direction, for tests against boxes. Never infinite, so that a ray along a side of a box still hits
    /// it.</summary>
    public readonly Vector3 Inverse => new(Over(Direction.X), Over(Direction.Y), Over(Direction.Z));

    /// <summary>
    /// With infinity, an origin exactly on a side would give 0 * infinity, which is NaN; with 1e12
    /// it gives 0.
    /// </summary>
    static float Over(float value) => MathF.Abs(value) < 1e-12f ? 1e12f : 1 / value;
}

/// <summary>
/// Extents are half the size and must not be negative, or the tests below fail.
/// </summary>
public record struct Bounds(Vector3 Center, Vector3 Extents)
{
    public static Bounds FromMinMax(Vector3 min, Vector3 max) => new((min + max) / 2, (max - min) / 2);

    public readonly Vector3 Min => Center - Extents;
    public readonly Vector3 Max => Center + Extents;
    public readonly Vector3 Size => Extents * 2;

    public readonly bool Contains(Vector3 p)
    {
        var d = Vector3.Abs(p - Center);
        return d.X <= Extents.X && d.Y <= Extents.Y && d.Z <= Extents.Z;
    }

    /// <summary>
    /// Boxes that only touch count as intersecting.
    /// </summary>
    public readonly bool Intersects(in Bounds b)
    {
        var d = Vector3.Abs(b.Center - Center);
        var e = b.Extents + Extents;
        return d.X <= e.X && d.Y <= e.Y && d.Z <= e.Z;
    }

    /// <summary>The axis-aligned box around this one after the transformation.</summary>
    public readonly Bounds In(Matrix4x4 world) =>
        new(
            Vector3.Transform(Center, world),
            Vector3.Abs(new Vector3(world.M11, world.M12, world.M13)) * Extents.X
                + Vector3.Abs(new Vector3(world.M21, world.M22, world.M23)) * Extents.Y
                + Vector3.Abs(new Vector3(world.M31, world.M32, world.M33)) * Extents.Z
        );

    /// <summary>Whether a ray hits a box given by its corners. For trees of boxes, which test many boxes with one ray.</summary>
    public static bool IsHit(Vector3 low, Vector3 high, Vector3 origin, Vector3 inverse, float length)
    {
        // Along each axis, finds where the ray crosses the two planes of the box; Min and Max sort
        // them, since a negative direction swaps them. The ray hits if it has entered on all axes
        // before it leaves on the first, between 0 and the length. The inverse is meant to come
        // from Ray.Inverse.
        var (a, b) = ((low - origin) * inverse, (high - origin) * inverse);
        var (near, far) = (Vector3.Min(a, b), Vector3.Max(a, b));
        return MathF.Max(MathF.Max(near.X, near.Y), MathF.Max(near.Z, 0)) <= MathF.Min(MathF.Min(far.X, far.Y), MathF.Min(far.Z, length));
    }

    /// <summary>Whether the ray hits the box, and at what distance; 0 if the ray begins inside.</summary>
    public readonly bool IsHitBy(Ray ray, out float distance)
    {
        var (a, b) = ((Min - ray.Origin) * ray.Inverse, (Max - ray.Origin) * ray.Inverse);
        var (near, far) = (Vector3.Min(a, b), Vector3.Max(a, b));
        // For a box from -1 to 1 and a ray from x = -5 along x, the planes are at 4 and 6, so the
        // distance is 4. It is also set on a miss, where it means nothing.
        distance = MathF.Max(MathF.Max(near.X, near.Y), MathF.Max(near.Z, 0));
        return distance <= MathF.Min(far.X, MathF.Min(far.Y, far.Z));
    }

    /// <summary>
    /// Begin with a box around the first point: a default box is a point at the origin, which would
    /// stay included.
    /// </summary>
    public void Include(Vector3 p) => this = FromMinMax(Vector3.Min(Min, p), Vector3.Max(Max, p));

    public void Include(Bounds b) => this = FromMinMax(Vector3.Min(Min, b.Min), Vector3.Max(Max, b.Max));
}

/// <summary>A colour as red, green, blue and alpha, each from 0 to 1.</summary>
public record struct Color(float R, float G, float B, float A = 1)
{
    public static readonly Color White = new(1, 1, 1),
        Black = new(0, 0, 0),
        Clear = new(0, 0, 0, 0),
        Red = new(1, 0, 0),
        Green = new(0, 1, 0),
        Blue = new(0, 0, 1),
        Yellow = new(1, 0.92156863f, 0.015686275f);

    public readonly Color WithAlpha(float alpha) => this with { A = alpha };

    public static Color Lerp(Color a, Color b, float t)
    {
        t = Maths.Clamp01(t);
        return new(a.R + (b.R - a.R) * t, a.G + (b.G - a.G) * t, a.B + (b.B - a.B) * t, a.A + (b.A - a.A) * t);
    }

    public static Color operator *(Color a, Color b) => new(a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A);

    /// <summary>
    /// Scales alpha as well, and doesn't limit the results to 1.
    /// </summary>
    public static Color operator *(Color a, float f) => new(a.R * f, a.G * f, a.B * f, a.A * f);

    public static Color FromBytes(int r, int g, int b, int a = 255) => new(r / 255f, g / 255f, b / 255f, a / 255f);

    /// <summary>Parses rrggbb or rrggbbaa.</summary>
    public static bool TryParse(ReadOnlySpan<char> hex, out Color color)
    {
        // On failure the caller gets white along with false.
        color = White;
        if (hex.Length > 0 && hex[0] == '#')
            hex = hex[1..];
        if (hex.Length is not (6 or 8) || !uint.TryParse(hex, System.Globalization.NumberStyles.AllowHexSpecifier, null, out var value))
            return false;
        // Without alpha digits the colour is opaque: ff8000 becomes ff8000ff, read below from the
        // highest byte down as red 1, green 0.502, blue 0 and alpha 1.
        if (hex.Length == 6)
            value = value << 8 | 0xff;
        color = FromBytes((int)(value >> 24), (int)(value >> 16 & 255), (int)(value >> 8 & 255), (int)(value & 255));
        return true;
    }
}
