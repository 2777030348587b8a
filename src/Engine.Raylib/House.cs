using System.Numerics;

namespace Vandor.Engine.Window;

/// <summary>The house that the camera is in or right in front of while it follows the hero. All of it fades: if only the parts close to the
/// camera did, eaves, gables and posts would be left hanging in the air.</summary>
/// <param name="ToWithin">Transforms world positions into a box from -1 to 1 around the house and its roof.</param>
/// <param name="Gone">How far the house has faded, from 0 to 1.</param>
readonly record struct House(Matrix4x4 ToWithin, Bounds Box, float Gone)
{
    // In metres. Eaves and Roof: how far roofs extend beyond the walls and above them. Thin: an occluder of less than twice this depth isn't a
    // house. Begins and Fades: distance from a wall at which the house begins to fade, and over which it disappears. Ahead: length of the line
    // towards the hero that is tested.
    const float Eaves = 1.3f,
        Roof = 5,
        Thin = 0.5f,
        Begins = 2.6f,
        Fades = 0.35f,
        Ahead = 5.6f;

    const int Steps = 5;

    public static House Around(Vector3 eye, Vector3 focus)
    {
        var house = default(House);
        // Test only the line towards the hero: otherwise the houses beside the view would fade as well, and streets would look empty.
        var way = focus - eye;
        var step = way * (Math.Min(0.6f, Ahead / Math.Max(0.1f, way.Length())) / Steps);
        foreach (var walls in Occluder.All)
        {
            var world = walls.Transform.World;
            var (x, y, z) = (
                Row(world.M11, world.M12, world.M13),
                Row(world.M21, world.M22, world.M23),
                Row(world.M31, world.M32, world.M33)
            );
            // A thin occluder belongs to a gable.
            if (Math.Min(x.Half, z.Half) < Thin)
                continue;
            // A tower in front of the house counts as a part of it.
            var depth = (z.Way, z.Half + walls.Front / 2);
            var (from, nearest) = (eye - walls.Transform.Position - z.Way * (walls.Front / 2), Begins);
            for (var i = 0; i <= Steps; i++, from += step)
                nearest = Math.Min(
                    nearest,
                    Vector3.Max(default, new(Beyond(from, x), Beyond(from, y) - Roof, Beyond(from, depth))).Length()
                );
            var gone = Math.Min(1, (Begins - nearest) / Fades);
            if (gone <= house.Gone)
                continue;
            var (wide, high, deep) = (
                x.Way * (x.Half + Eaves),
                y.Way * (y.Half + Roof + walls.Top / 2),
                z.Way * (z.Half + Eaves + walls.Front / 2)
            );
            var middle = walls.Transform.Position + y.Way * (walls.Top / 2) + z.Way * (walls.Front / 2);
            var grown = new Matrix4x4(
                wide.X,
                wide.Y,
                wide.Z,
                0,
                high.X,
                high.Y,
                high.Z,
                0,
                deep.X,
                deep.Y,
                deep.Z,
                0,
                middle.X,
                middle.Y,
                middle.Z,
                1
            );
            if (Matrix4x4.Invert(grown, out var toWithin))
                house = new(toWithin, new Bounds(default, Vector3.One).In(grown), gone);
        }
        return house;

        static (Vector3 Way, float Half) Row(float x, float y, float z) =>
            (Maths.Unit(new Vector3(x, y, z)), new Vector3(x, y, z).Length() / 2);

        static float Beyond(Vector3 from, (Vector3 Way, float Half) side) => MathF.Abs(Vector3.Dot(from, side.Way)) - side.Half;
    }

    public bool Touches(Bounds box) => Gone > 0 && Box.Intersects(box);

    public void Tell(GpuShader shader)
    {
        shader.Set("uHouse", ToWithin);
        shader.Set("uHouseGone", Gone);
    }
}
