using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>A figure's bones. They have no rotation at rest; their positions are given in the figure's space.</summary>
sealed class Skeleton
{
    public readonly List<(string Name, string Parent, Vector3 Place)> Bones = [];
    readonly Dictionary<string, int> _numbers = [];

    /// <summary>Legs whose feet stay on the ground however the body moves.</summary>
    public readonly List<Leg> Legs = [];

    /// <summary>Bones whose size can change.</summary>
    public readonly HashSet<string> Soft = [];

    /// <summary>Bones that can move away from their parent, as a weapon does from the hand to the belt.</summary>
    public readonly HashSet<string> Loose = [];

    /// <summary>Bones of the face, which are animated separately from the body.</summary>
    public readonly HashSet<string> Features = [];

    public Skeleton Add(string name, string parent, float x, float y, float z)
    {
        _numbers.Add(name, Bones.Count);
        Bones.Add((name, parent, new(x, y, z)));
        return this;
    }

    public Skeleton Held(string name, string parent, float x, float y, float z)
    {
        Loose.Add(name);
        return Add(name, parent, x, y, z);
    }

    public Skeleton Feature(string name, string parent, float x, float y, float z)
    {
        Features.Add(name);
        return Add(name, parent, x, y, z);
    }

    /// <summary>Adds a bone on each side; {0} in the names becomes L or R.</summary>
    public Skeleton Pair(string name, string parent, float x, float y, float z) =>
        Add(string.Format(name, "L"), string.Format(parent, "L"), -x, y, z)
            .Add(string.Format(name, "R"), string.Format(parent, "R"), x, y, z);

    public int Number(string bone) => _numbers[bone];

    public Vector3 Place(string bone) => Bones[_numbers[bone]].Place;

    public Vector3 Local(int bone) => Bones[bone].Place - (Bones[bone].Parent.Length > 0 ? Place(Bones[bone].Parent) : Vector3.Zero);
}

/// <summary>Builds low-poly meshes from simple solids. Each solid gets the current paint, placement and bone.</summary>
sealed partial class Shape
{
    readonly List<Vector3> _positions = [],
        _normals = [];
    readonly List<uint> _colors = [];
    readonly List<float> _glows = [];
    readonly List<int> _triangles = [];
    readonly List<byte> _bones = [];
    readonly List<Vector4> _weights = [];
    readonly Skeleton? _skeleton;
    readonly Random _random = new(11);

    /// <summary>How far the ends of tubes bulge out, relative to their radius.</summary>
    public float Bulge { get; set; } = 0.25f;

    public Shape(Skeleton? skeleton = null) => _skeleton = skeleton;

    public Color Paint = Color.White;
    public Matrix4x4 At = Matrix4x4.Identity;
    public string Bone = "";

    /// <summary>How strongly the paint glows.</summary>
    public float Glow;

    /// <summary>How much the brightness of single faces varies, so that surfaces look natural.</summary>
    public float Variety = 0.05f;
    public int Count => _positions.Count;

    public Shape With(Color paint, string bone = "", float glow = 0)
    {
        (Paint, Glow) = (paint, glow);
        if (bone.Length > 0)
            Bone = bone;
        return this;
    }

    public Shape Move(float x, float y, float z, float yaw = 0, float pitch = 0, float roll = 0, float size = 1)
    {
        At =
            Matrix4x4.CreateScale(size)
            * Matrix4x4.CreateRotationZ(roll * Maths.DegToRad)
            * Matrix4x4.CreateRotationX(pitch * Maths.DegToRad)
            * Matrix4x4.CreateRotationY(yaw * Maths.DegToRad)
            * Matrix4x4.CreateTranslation(x, y, z);
        return this;
    }

    public Shape Home()
    {
        At = Matrix4x4.Identity;
        return this;
    }

    static uint Pack(Color color, float light) =>
        (uint)(byte)Math.Clamp(color.R * light * 255, 0, 255)
        | (uint)(byte)Math.Clamp(color.G * light * 255, 0, 255) << 8
        | (uint)(byte)Math.Clamp(color.B * light * 255, 0, 255) << 16
        | (uint)(byte)Math.Clamp(color.A * 255, 0, 255) << 24;

    int Add(Vector3 place, Vector3 normal, uint color, (string Bone, float Share)? second = null)
    {
        _positions.Add(Vector3.Transform(place, At));
        _normals.Add(Maths.Unit(Vector3.TransformNormal(normal, At)));
        _colors.Add(color);
        _glows.Add(Glow);
        if (_skeleton is not null)
        {
            var share = second?.Share ?? 0;
            _bones.AddRange([(byte)_skeleton.Number(Bone), (byte)(second is { } other ? _skeleton.Number(other.Bone) : 0), 0, 0]);
            _weights.Add(new(1 - share, share, 0, 0));
        }
        return _positions.Count - 1;
    }

    /// <summary>Adds a vertex with a given normal and colour.</summary>
    public int Point(Vector3 place, Vector3 normal, Color color, Hold hold = default)
    {
        _positions.Add(Vector3.Transform(place, At));
        _normals.Add(Maths.Unit(Vector3.TransformNormal(normal, At)));
        _colors.Add(Pack(color, 1));
        _glows.Add(Glow);
        if (_skeleton is null)
            return _positions.Count - 1;
        for (var i = 0; i < 4; i++)
            _bones.Add((byte)(hold.Bones >> i * 8));
        _weights.Add(hold.Shares);
        return _positions.Count - 1;
    }

    public void Triangle(int a, int b, int c) => _triangles.AddRange([a, b, c]);

    public void Face(params ReadOnlySpan<Vector3> corners)
    {
        // Some vertices may coincide, as at the tip of a blade, so the normal comes from all triangles.
        var normal = Vector3.Zero;
        for (var i = 2; i < corners.Length; i++)
            normal += Vector3.Cross(corners[i - 1] - corners[0], corners[i] - corners[0]);
        // Scaled up, or the normals of tiny faces would count as zero.
        normal = Maths.Unit(normal * 1e6f);
        var color = Pack(Paint, 1 + (_random.NextSingle() - 0.5f) * 2 * Variety);
        var first = _positions.Count;
        foreach (var corner in corners)
            Add(corner, normal, color);
        for (var i = 2; i < corners.Length; i++)
            _triangles.AddRange([first, first + i - 1, first + i]);
    }

    /// <summary>Cloth as a grid of points, u across and v down, with a colour for each cell. The wind moves the parts that hang
    /// free.</summary>
    public Shape Sheet(
        int across,
        int down,
        Func<float, float, Vector3> at,
        Func<float, float, Color> paint,
        Func<float, float, float> free
    )
    {
        Vector3 Facing(float u, float v) =>
            Maths.Unit(Vector3.Cross(at(u, v + 0.02f) - at(u, v - 0.02f), at(u + 0.02f, v) - at(u - 0.02f, v)));
        for (var i = 0; i < across; i++)
        for (var j = 0; j < down; j++)
        {
            var color = paint((i + 0.5f) / across, (j + 0.5f) / down);
            var first = _positions.Count;
            foreach (var (du, dv) in (ReadOnlySpan<(int, int)>)[(0, 0), (1, 0), (1, 1), (0, 1)])
            {
                var (u, v) = ((float)(i + du) / across, (float)(j + dv) / down);
                // Where the cloth narrows to a point it has no normal, so that of its surroundings is used.
                var facing = Facing(u, v) is var its && its != Vector3.Zero ? its : Facing((i + 0.5f) / across, (j + 0.5f) / down);
                Add(at(u, v), facing, Pack(color with { A = 1 - free(u, v) }, 1));
            }
            _triangles.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);
        }
        return this;
    }

    /// <summary>A box whose top may be narrower than its bottom.</summary>
    public Shape Box(float x, float y, float z, float width, float height, float depth, float top = 1, float topDepth = -1)
    {
        if (topDepth < 0)
            topDepth = top;
        var (w, h, d) = (width / 2, height / 2, depth / 2);
        var c = new Vector3(x, y, z);
        Vector3 P(float sx, float sy, float sz) => c + new Vector3(sx * w * (sy > 0 ? top : 1), sy * h, sz * d * (sy > 0 ? topDepth : 1));
        Face(P(-1, 1, -1), P(-1, 1, 1), P(1, 1, 1), P(1, 1, -1));
        Face(P(-1, -1, 1), P(-1, -1, -1), P(1, -1, -1), P(1, -1, 1));
        Face(P(-1, -1, -1), P(-1, 1, -1), P(1, 1, -1), P(1, -1, -1));
        Face(P(1, -1, 1), P(1, 1, 1), P(-1, 1, 1), P(-1, -1, 1));
        Face(P(-1, -1, 1), P(-1, 1, 1), P(-1, 1, -1), P(-1, -1, -1));
        Face(P(1, -1, -1), P(1, 1, -1), P(1, 1, 1), P(1, -1, 1));
        return this;
    }

    /// <summary>A smooth tube of rings along a line, each with its position along the line and its radius. The last ring may belong half to
    /// the next bone, so that joints bend.</summary>
    public Shape Tube(
        Vector3 from,
        Vector3 to,
        ReadOnlySpan<(float At, float Radius)> rings,
        int sides = 8,
        string next = "",
        float flat = 1,
        bool closed = true,
        string before = ""
    )
    {
        var way = Maths.Unit(to - from);
        var right = Maths.Unit(Vector3.Cross(MathF.Abs(way.Y) > 0.9f ? Vector3.UnitZ : Vector3.UnitY, way));
        var up = Vector3.Cross(way, right);
        var color = Pack(Paint, 1 + (_random.NextSingle() - 0.5f) * Variety);
        var first = _positions.Count;
        for (var r = 0; r < rings.Length; r++)
        {
            var (at, radius) = rings[r];
            var slope =
                r + 1 < rings.Length
                    ? (rings[r].Radius - rings[r + 1].Radius) / MathF.Max(0.001f, (rings[r + 1].At - at) * Vector3.Distance(from, to))
                    : (rings[r - 1].Radius - radius) / MathF.Max(0.001f, (at - rings[r - 1].At) * Vector3.Distance(from, to));
            (string, float)? second =
                next.Length > 0 && r >= rings.Length - 1 ? (next, 0.5f)
                : next.Length > 0 && r == rings.Length - 2 && rings.Length > 3 ? (next, 0.15f)
                : before.Length > 0 && r == 0 ? (before, 0.5f)
                : null;
            for (var s = 0; s <= sides; s++)
            {
                var angle = MathF.Tau * s / sides;
                var side = right * MathF.Cos(angle) + up * MathF.Sin(angle) * flat;
                Add(from + (to - from) * at + side * radius, Maths.Unit(side + way * Math.Clamp(slope, -2, 2)), color, second);
            }
        }
        for (var r = 0; r + 1 < rings.Length; r++)
        for (var s = 0; s < sides; s++)
        {
            var a = first + r * (sides + 1) + s;
            _triangles.AddRange([a, a + 1, a + sides + 1, a + 1, a + sides + 2, a + sides + 1]);
        }
        if (closed)
        {
            Cap(from + (to - from) * rings[0].At, -way, right, up * flat, rings[0].Radius, sides);
            Cap(from + (to - from) * rings[^1].At, way, right, up * flat, rings[^1].Radius, sides);
        }
        return this;
    }

    void Cap(Vector3 center, Vector3 way, Vector3 right, Vector3 up, float radius, int sides)
    {
        if (radius < 0.004f)
            return;
        var color = Pack(Paint, 1);
        var middle = Add(center + way * radius * Bulge, way, color);
        for (var s = 0; s <= sides; s++)
        {
            var angle = MathF.Tau * s / sides;
            Add(
                center + (right * MathF.Cos(angle) + up * MathF.Sin(angle)) * radius,
                Maths.Unit(way + (right * MathF.Cos(angle) + up * MathF.Sin(angle)) * 0.6f),
                color
            );
        }
        var turned = Vector3.Dot(Vector3.Cross(right, up), way) > 0;
        for (var s = 0; s < sides; s++)
            _triangles.AddRange(turned ? [middle, middle + 1 + s, middle + 2 + s] : [middle, middle + 2 + s, middle + 1 + s]);
    }

    public Shape Ball(float x, float y, float z, float rx, float ry, float rz, int sides = 10, int rings = 7)
    {
        var color = Pack(Paint, 1 + (_random.NextSingle() - 0.5f) * Variety);
        var first = _positions.Count;
        for (var r = 0; r <= rings; r++)
        for (var s = 0; s <= sides; s++)
        {
            var (v, u) = (MathF.PI * r / rings, MathF.Tau * s / sides);
            var n = new Vector3(MathF.Sin(v) * MathF.Cos(u), MathF.Cos(v), MathF.Sin(v) * MathF.Sin(u));
            Add(new Vector3(x, y, z) + n * new Vector3(rx, ry, rz), Maths.Unit(n / new Vector3(rx, ry, rz)), color);
        }
        for (var r = 0; r < rings; r++)
        for (var s = 0; s < sides; s++)
        {
            var a = first + r * (sides + 1) + s;
            _triangles.AddRange([a, a + 1, a + sides + 1, a + 1, a + sides + 2, a + sides + 1]);
        }
        return this;
    }

    /// <summary>A rough stone: a ball with randomly shifted vertices and flat faces.</summary>
    public Shape Rock(Vector3 center, Vector3 radius, int seed, int sides = 7, int rings = 5)
    {
        var random = new Random(seed);
        var points = new Vector3[(rings + 1) * sides];
        for (var r = 0; r <= rings; r++)
        for (var s = 0; s < sides; s++)
        {
            var (v, u) = (MathF.PI * r / rings, MathF.Tau * (s + (r % 2) * 0.5f) / sides);
            var push = r == 0 || r == rings ? 1 : 0.78f + random.NextSingle() * 0.4f;
            points[r * sides + s] =
                center + new Vector3(MathF.Sin(v) * MathF.Cos(u), MathF.Cos(v), MathF.Sin(v) * MathF.Sin(u)) * radius * push;
        }
        for (var r = 0; r < rings; r++)
        for (var s = 0; s < sides; s++)
        {
            var (a, b, c, d) = (
                points[r * sides + s],
                points[r * sides + (s + 1) % sides],
                points[(r + 1) * sides + s],
                points[(r + 1) * sides + (s + 1) % sides]
            );
            if (r > 0)
                Outward(center, a, b, c);
            if (r < rings - 1)
                Outward(center, b, d, c);
        }
        return this;
    }

    /// <summary>A triangle that faces away from a point, whatever the order of its vertices.</summary>
    public Shape Outward(Vector3 from, Vector3 a, Vector3 b, Vector3 c)
    {
        if (Vector3.Dot(Vector3.Cross(b - a, c - a), (a + b + c) / 3 - from) >= 0)
            Face(a, b, c);
        else
            Face(a, c, b);
        return this;
    }

    public Mesh ToMesh(string name)
    {
        var mesh = new Mesh
        {
            Name = name,
            Positions = [.. _positions],
            Normals = [.. _normals],
            Colors = [.. _colors],
            Triangles = [.. _triangles],
            TexturePlaces = [.. _glows.Select(glow => new Vector2(glow, 0))],
        };
        if (_skeleton is not null)
        {
            // Only bones with vertices are saved, because each costs a little time in every frame.
            var bones = Enumerable
                .Range(0, _skeleton.Bones.Count)
                .Where(bone =>
                    _weights.Index().Any(point => Enumerable.Range(0, 4).Any(i => point.Item[i] > 0 && _bones[point.Index * 4 + i] == bone))
                )
                .ToList();
            mesh.BoneIndices = [.. _bones.Select(bone => (byte)Math.Max(0, bones.IndexOf(bone)))];
            mesh.BoneWeights = [.. _weights];
            mesh.BoneNames = [.. bones.Select(bone => _skeleton.Bones[bone].Name)];
            mesh.BindPoses = [.. bones.Select(bone => Matrix4x4.CreateTranslation(-_skeleton.Bones[bone].Place))];
        }
        mesh.FitBounds();
        if (_skeleton is not null)
            Simplify.Coarsen(mesh, 0.45f, 0.14f);
        return mesh;
    }
}
