using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>The kinds of light that are baked into vertex colours.</summary>
enum VAOPRESET
{
    /// <summary>Soft shade below eaves, in corners and where walls meet the ground.</summary>
    AMBIENTOCCLUSION,

    /// <summary>The light of fires and lamps.</summary>
    INDIRECTLIGHTING,

    /// <summary>Shade within a treetop, whose leaves let some light through.</summary>
    THICKNESS,

    /// <summary>Colour of the ambient light: surfaces that don't see the sky are lit by earth and walls, which are warmer.</summary>
    AMBIENTCUBE,
}

/// <summary>Bakes a place's light into the vertex colours of its static meshes. The place is filled into a grid of cells, in which each
/// vertex looks around: rendering the view from each of a million vertices would take hours.</summary>
sealed class VertexAO
{
    const float Cell = 0.25f,
        Reach = 2.5f,
        Strength = 0.85f,
        Brightness = 170;

    static readonly VAOPRESET[] Shade = [VAOPRESET.AMBIENTOCCLUSION, VAOPRESET.AMBIENTCUBE];
    public static readonly VAOPRESET[] Buildings = [.. Shade, VAOPRESET.INDIRECTLIGHTING],
        Crowns = [VAOPRESET.THICKNESS];
    static readonly Vector3 Earth = new(1.12f, 1, 0.84f);

    /// <summary>Distances at which the grid around a vertex is searched for surfaces that shade it, each with the grid's level of detail
    /// and the weight of the result.</summary>
    static readonly (float Far, int Level, float Weight)[] Looks = [(0.42f, 0, 0.9f), (0.95f, 1, 0.75f), (2, 2, 0.45f)];
    static readonly Vector3[] Ways =
    [
        Vector3.UnitY,
        .. Enumerable
            .Range(0, 6)
            .Select(i => new Vector3(MathF.Cos(i * MathF.Tau / 6) * 0.84f, 0.54f, MathF.Sin(i * MathF.Tau / 6) * 0.84f)),
    ];

    readonly Vector3 _low;
    readonly (int X, int Y, int Z) _size;
    readonly float[][] _cells = new float[3][];

    /// <summary>Bakes the light into meshes. <see cref="Mesh.Painted"/> keeps their original colours for
    /// <see cref="Build.ForLook"/>.</summary>
    /// <param name="sels">The meshes, grouped by place. Neighbouring places shade each other, too.</param>
    /// <param name="ground">The height of the ground at x and z.</param>
    /// <param name="fires">Position, reach and colour of each light.</param>
    public static void Dirt(
        IReadOnlyList<Mesh[]> sels,
        Func<float, float, float> ground,
        IReadOnlyList<(Vector3 At, float Reach, Color Color)> fires,
        VAOPRESET[] presets
    )
    {
        var all = sels.SelectMany(place => place).ToArray();
        // The number of grids in memory is limited.
        Parallel.ForEach(
            sels,
            new ParallelOptions { MaxDegreeOfParallelism = Math.Min(8, Environment.ProcessorCount) },
            place =>
            {
                var grid = new VertexAO(place, all, ground);
                foreach (var mesh in place)
                {
                    mesh.Painted = [.. mesh.Colors];
                    var near = fires.Where(fire => mesh.Bounds.Intersects(new Bounds(fire.At, new Vector3(fire.Reach)))).ToArray();
                    for (var i = 0; i < mesh.Positions.Length; i++)
                    {
                        var (at, normal, c) = (mesh.Positions[i], mesh.Normals[i], mesh.Colors[i]);
                        var color = new Vector3(c & 255, c >> 8 & 255, c >> 16 & 255);
                        color = Vector3.Min(grid.Apply(presets, color, at, normal, near), new Vector3(255));
                        mesh.Colors[i] = (uint)color.X | (uint)color.Y << 8 | (uint)color.Z << 16 | c & 0xff000000;
                    }
                }
            }
        );
    }

    /// <summary>The same light as two textures of the ground, one without and one with the fires. Half of white leaves the ground's colour
    /// unchanged.</summary>
    /// <param name="from">The corner of the texture with the smallest x and z.</param>
    /// <param name="texel">The size of a pixel in metres.</param>
    public static (byte[] Shade, byte[] Shine) Map(
        Mesh[] place,
        Func<float, float, float> ground,
        IEnumerable<(Vector3 At, float Reach, Color Color)> fires,
        Vector2 from,
        (int Width, int Height) size,
        float texel
    )
    {
        const float paint = 128;
        var (grid, near) = (new VertexAO(place, place, ground), fires.ToArray());
        var (shade, shine) = (new byte[size.Width * size.Height * 4], new byte[size.Width * size.Height * 4]);
        Parallel.For(
            0,
            size.Height,
            row =>
            {
                for (var column = 0; column < size.Width; column++)
                {
                    var (x, z) = (from.X + (column + 0.5f) * texel, from.Y + (row + 0.5f) * texel);
                    var normal = Maths.Unit(new Vector3(ground(x - 1, z) - ground(x + 1, z), 2, ground(x, z - 1) - ground(x, z + 1)));
                    var at = new Vector3(x, ground(x, z), z);
                    Set(shade, grid.Apply(Shade, new(paint), at, normal, near));
                    Set(shine, grid.Apply(Buildings, new(paint), at, normal, near));
                    void Set(byte[] picture, Vector3 color)
                    {
                        color = Vector3.Min(color, new(255));
                        var pixel = (row * size.Width + column) * 4;
                        (picture[pixel], picture[pixel + 1], picture[pixel + 2], picture[pixel + 3]) = (
                            (byte)color.X,
                            (byte)color.Y,
                            (byte)color.Z,
                            255
                        );
                    }
                }
            }
        );
        return (shade, shine);
    }

    /// <summary>Applies the light to a colour whose parts run from 0 to 255.</summary>
    Vector3 Apply(
        VAOPRESET[] presets,
        Vector3 color,
        Vector3 at,
        Vector3 normal,
        ReadOnlySpan<(Vector3 At, float Reach, Color Color)> fires
    )
    {
        var light = LightAt(at, normal);
        foreach (var preset in presets)
            color = preset switch
            {
                VAOPRESET.AMBIENTOCCLUSION => color * light,
                VAOPRESET.THICKNESS => color * MathF.Sqrt(light),
                VAOPRESET.AMBIENTCUBE => color * Vector3.Lerp(Earth, Vector3.One, light),
                _ => color + ShineOn(at, normal, fires),
            };
        return color;
    }

    static Vector3 ShineOn(Vector3 at, Vector3 normal, ReadOnlySpan<(Vector3 At, float Reach, Color Color)> fires)
    {
        var sum = Vector3.Zero;
        foreach (var (fire, reach, shine) in fires)
        {
            var away = Vector3.Distance(at, fire);
            if (away < reach)
                sum +=
                    new Vector3(shine.R, shine.G, shine.B)
                    * (
                        Brightness
                        * (1 - away / reach)
                        * (1 - away / reach)
                        * MathF.Max(0.1f, Vector3.Dot(normal, (fire - at) / MathF.Max(away, 0.1f)))
                    );
        }
        return sum;
    }

    VertexAO(Mesh[] place, Mesh[] all, Func<float, float, float> ground)
    {
        var margin = new Vector3(Reach);
        var (low, high) = (
            place.Aggregate(new Vector3(float.MaxValue), (at, mesh) => Vector3.Min(at, mesh.Bounds.Min)) - margin,
            place.Aggregate(new Vector3(float.MinValue), (at, mesh) => Vector3.Max(at, mesh.Bounds.Max)) + margin
        );
        _low = low;
        // Rounded up to a multiple of the coarsest cells.
        int Count(float length) => ((int)(length / Cell) / 4 + 1) * 4;
        _size = (Count(high.X - low.X), Count(high.Y - low.Y), Count(high.Z - low.Z));
        var cells = _cells[0] = new float[_size.X * _size.Y * _size.Z];
        for (var x = 0; x < _size.X; x++)
        for (var z = 0; z < _size.Z; z++)
        {
            var top = Math.Min(_size.Y, (int)MathF.Round((ground(low.X + (x + 0.5f) * Cell, low.Z + (z + 0.5f) * Cell) - low.Y) / Cell));
            for (var y = 0; y < top; y++)
                cells[(x * _size.Z + z) * _size.Y + y] = 1;
        }
        foreach (var mesh in all)
            if (mesh.Bounds.Intersects(Bounds.FromMinMax(low, high)))
                for (var i = 0; i < mesh.Triangles.Length; i += 3)
                    Fill(mesh.Positions[mesh.Triangles[i]], mesh.Positions[mesh.Triangles[i + 1]], mesh.Positions[mesh.Triangles[i + 2]]);
        for (var level = 1; level < 3; level++)
            _cells[level] = Coarser(_cells[level - 1], level);
    }

    void Fill(Vector3 a, Vector3 b, Vector3 c)
    {
        var steps =
            (int)(
                MathF.Sqrt(
                    MathF.Max(Vector3.DistanceSquared(a, b), MathF.Max(Vector3.DistanceSquared(b, c), Vector3.DistanceSquared(a, c)))
                ) / (Cell * 0.8f)
            ) + 1;
        for (var i = 0; i <= steps; i++)
        for (var j = 0; j <= steps - i; j++)
        {
            var at = (a + (b - a) * ((float)i / steps) + (c - a) * ((float)j / steps) - _low) / Cell;
            var (x, y, z) = ((int)at.X, (int)at.Y, (int)at.Z);
            if (at.X >= 0 && at.Y >= 0 && at.Z >= 0 && x < _size.X && y < _size.Y && z < _size.Z)
                _cells[0][(x * _size.Z + z) * _size.Y + y] = 1;
        }
    }

    /// <summary>Combines eight cells into one. Four full cells make a full one, because a thin wall fills only half of them but still
    /// blocks the light.</summary>
    float[] Coarser(float[] finer, int level)
    {
        var (w, h, d) = (_size.X >> level, _size.Y >> level, _size.Z >> level);
        var cells = new float[w * h * d];
        for (var x = 0; x < w; x++)
        for (var z = 0; z < d; z++)
        for (var y = 0; y < h; y++)
        {
            var sum = 0f;
            for (var k = 0; k < 4; k++)
            {
                var from = ((x * 2 + (k & 1)) * d * 2 + z * 2 + (k >> 1)) * h * 2 + y * 2;
                sum += finer[from] + finer[from + 1];
            }
            cells[(x * d + z) * h + y] = MathF.Min(1, sum / 4);
        }
        return cells;
    }

    float At(Vector3 place, int level)
    {
        var at = (place - _low) / (Cell * (1 << level)) - new Vector3(0.5f);
        var (x, y, z, h, d) = ((int)at.X, (int)at.Y, (int)at.Z, _size.Y >> level, _size.Z >> level);
        if (at.X < 0 || at.Y < 0 || at.Z < 0 || x + 1 >= _size.X >> level || y + 1 >= h || z + 1 >= d)
            return 0;
        var (cells, fx, fy, fz, first) = (_cells[level], at.X - x, at.Y - y, at.Z - z, (x * d + z) * h + y);
        float Up(int from) => cells[from] + (cells[from + 1] - cells[from]) * fy;
        var (near, far) = (
            Up(first) + (Up(first + h) - Up(first)) * fz,
            Up(first + d * h) + (Up(first + d * h + h) - Up(first + d * h)) * fz
        );
        return near + (far - near) * fx;
    }

    float LightAt(Vector3 at, Vector3 normal)
    {
        var side = Maths.Unit(Vector3.Cross(MathF.Abs(normal.Y) > 0.9f ? Vector3.UnitX : Vector3.UnitY, normal));
        var (front, from, light) = (Vector3.Cross(normal, side), at + normal * 0.14f, 0f);
        foreach (var way in Ways)
        {
            var (ray, open) = (side * way.X + normal * way.Y + front * way.Z, 1f);
            foreach (var (far, level, weight) in Looks)
                open *= 1 - weight * At(from + ray * far, level);
            light += open;
        }
        // The shader squares colours before lighting, hence the root.
        return MathF.Sqrt(1 - Strength * (1 - light / Ways.Length));
    }
}
