/*
 * Tests contact by comparing squared distances, which avoids roots where it can. The point and
 * circle tests take two positions, while the rectangle and arc tests expect the circle's position
 * already converted into the shape's own space. Mere touching counts as a hit.
 */
namespace Vandor.Client;

/// <summary>Functions that test whether an entity's circle touches a shape on the ground.</summary>
public static class ConstLine
{
    public static bool IsCollision_Circle_Point(Vector3 circle1, float radius1, Vector3 pos) =>
        Vector3.DistanceSquared(circle1, pos) <= radius1 * radius1;

    public static bool IsCollision_Circle_Circle(Vector3 circle1, float radius1, Vector3 circle2, float radius2) =>
        IsCollision_Circle_Point(circle1, radius1 + radius2, circle2);

    /// <summary>The rectangle's center is the origin; width2 and height2 are half its size.</summary>
    public static bool IsCollision_Circle_Rect(Vector3 circlePos, float radius, float width2, float height2)
    {
        var (x, z) = (MathF.Abs(circlePos.X), MathF.Abs(circlePos.Z));
        if (x > radius + width2 || z > radius + height2)
            return false;
        // Beside a side the overlap test above suffices; only near a corner does the distance
        // matter.
        if (x <= width2 || z <= height2)
            return true;
        // With half sizes 2 and 1 and radius 1, a circle at (2.5, 1.5) gives 0.25 + 0.25 and hits;
        // at (2.9, 1.9) it gives 1.62 and misses.
        return (x - width2) * (x - width2) + (z - height2) * (z - height2) <= radius * radius;
    }

    /// <summary>The arc's tip is the origin, and it opens forward.</summary>
    public static bool IsCollision_Circle_Arc(Vector3 circlePos, float circleRadius, float arcRadius, float arcDegree)
    {
        var away = circlePos.LengthSquared();
        if (away > (circleRadius + arcRadius) * (circleRadius + arcRadius))
            return false;
        if (away <= circleRadius * circleRadius || MathF.Abs(MathF.Atan2(circlePos.X, circlePos.Z)) * 180 / MathF.PI <= arcDegree / 2)
            return true;
        // The centre is outside the angle, so only the two straight edges can still be touched.
        // Forward is 90 degrees here: an arc of 60 has its edges at 120 and 60.
        return Touches(90 + arcDegree / 2) || Touches(90 - arcDegree / 2);

        bool Touches(float degrees)
        {
            var angle = degrees * MathF.PI / 180;
            var edge = new Vector3(MathF.Cos(angle), 0, MathF.Sin(angle)) * arcRadius;
            var (a, b, c) = (Vector3.Dot(edge, edge), Vector3.Dot(edge, circlePos), away - circleRadius * circleRadius);
            var inside = b * b - a * c;
            return inside >= 0 && (b - MathF.Sqrt(inside)) / a is >= 0 and <= 1;
        }
    }
}
