/*
 * Collects simple shapes as triangles and turns them into scene objects. Draw lets the components
 * below an object add their shapes; spheres, cubes and lines all end in Quad, which appends to the
 * Part for the colour that is set at that moment. Afterwards Draw builds one mesh object per
 * colour and empties the collection. Color, Matrix and LineWidth are shared static state that
 * affects only shapes added later, and Draw resets the first two before each component.
 */
using System.Numerics;

namespace Vandor.Engine;

/// <summary>Shapes that make invisible things visible for authors of levels, such as spawn points and trigger areas. Components draw them
/// in OnDrawGizmos, which only developer tools call.</summary>
public static class Gizmos
{
    const int Around = 20,
        Rings = 10;

    /// <summary>
    /// Geometry of one colour. Points and Normals grow together, and Triangles holds indices into
    /// both.
    /// </summary>
    sealed class Part
    {
        public readonly List<Vector3> Points = [],
            Normals = [];
        public readonly List<int> Triangles = [];
    }

    static readonly Dictionary<Color, Part> Parts = [];

    public static Color Color { get; set; } = Color.White;

    /// <summary>Transformation of the shapes; initially that of the component's object.</summary>
    public static Matrix4x4 Matrix { get; set; } = Matrix4x4.Identity;

    /// <summary>Lines are drawn as boxes of this width, in metres.</summary>
    public static float LineWidth { get; set; } = 0.05f;

    /// <summary>Calls OnDrawGizmos on all components of an object and its descendants, and shows the shapes.</summary>
    public static void Draw(SceneObject root)
    {
        foreach (var component in root.GetAllInChildren<Component>())
        {
            (Color, Matrix) = (Color.White, component.Transform.World);
            component.OnDrawGizmos();
        }
        foreach (var (color, part) in Parts)
        {
            var shown = new SceneObject("gizmos") { Layer = Layers.TransparentFX }.Add<MeshRenderer>();
            shown.Mesh = new Mesh
            {
                Positions = [.. part.Points],
                Normals = [.. part.Normals],
                Triangles = [.. part.Triangles],
            };
            // Setting the positions doesn't update a mesh's bounds, so they are computed here.
            shown.Mesh.FitBounds();
            shown.CastsShadow = false;
            shown.SharedMaterials = [new Material { Color = color, Keywords = { "Transparent" } }];
        }
        // Without this, the next call would show the same shapes again.
        Parts.Clear();
    }

    static Part Here => Parts.TryGetValue(Color, out var part) ? part : Parts[Color] = new();

    static void Quad(Part part, Vector3 a, Vector3 b, Vector3 c, Vector3 d)
    {
        var first = part.Points.Count;
        // Corners a, b and c decide the normal. In the top ring of a sphere, a and b are both the
        // pole, so the cross product is zero and can't be normalized; straight up replaces it.
        var normal = Vector3.Cross(b - a, c - a) is var across && across.LengthSquared() > 0 ? Vector3.Normalize(across) : Vector3.UnitY;
        // Quads don't share vertices, so each face keeps its own flat normal.
        foreach (var corner in (ReadOnlySpan<Vector3>)[a, b, c, d])
        {
            part.Points.Add(corner);
            part.Normals.Add(normal);
        }
        part.Triangles.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);
    }

    /// <summary>
    /// Ring 0 is the top pole and ring 10 the bottom one; step 20 comes round to step 0 again.
    /// </summary>
    static Vector3 OnBall(Vector3 center, float radius, int ring, int step)
    {
        var (up, turn) = (MathF.PI * ring / Rings, MathF.Tau * step / Around);
        var way = new Vector3(MathF.Sin(up) * MathF.Cos(turn), MathF.Cos(up), MathF.Sin(up) * MathF.Sin(turn));
        return Vector3.Transform(center + way * radius, Matrix);
    }

    public static void DrawSphere(Vector3 center, float radius)
    {
        var part = Here;
        for (var ring = 0; ring < Rings; ring++)
        for (var step = 0; step < Around; step++)
            Quad(
                part,
                OnBall(center, radius, ring, step),
                OnBall(center, radius, ring, step + 1),
                OnBall(center, radius, ring + 1, step + 1),
                OnBall(center, radius, ring + 1, step)
            );
    }

    /// <summary>Draws three circles: the equator and two through the poles.</summary>
    public static void DrawWireSphere(Vector3 center, float radius)
    {
        for (var step = 0; step < Around; step++)
        {
            var (from, to) = (MathF.Tau * step / Around, MathF.Tau * (step + 1) / Around);
            Vector2 At(float turn) => new Vector2(MathF.Cos(turn), MathF.Sin(turn)) * radius;
            var (a, b) = (At(from), At(to));
            DrawLine(center + new Vector3(a.X, 0, a.Y), center + new Vector3(b.X, 0, b.Y));
            DrawLine(center + new Vector3(a.X, a.Y, 0), center + new Vector3(b.X, b.Y, 0));
            DrawLine(center + new Vector3(0, a.X, a.Y), center + new Vector3(0, b.X, b.Y));
        }
    }

    // One of the box's eight corners; each bit of the number selects the side on one axis.
    static Vector3 Corner(Vector3 center, Vector3 size, int bits) =>
        center + size / 2 * new Vector3((bits & 1) * 2 - 1, (bits >> 1 & 1) * 2 - 1, (bits >> 2 & 1) * 2 - 1);

    public static void DrawCube(Vector3 center, Vector3 size)
    {
        var part = Here;
        Vector3 At(int bits) => Vector3.Transform(Corner(center, size, bits), Matrix);
        // The corners of each face are ordered so that the normal from Quad points outwards. For
        // (0, 2, 3, 1), up × right gives -Z, the side on which those four corners lie.
        foreach (
            var (a, b, c, d) in (ReadOnlySpan<(int, int, int, int)>)
                [(0, 2, 3, 1), (4, 5, 7, 6), (0, 1, 5, 4), (2, 6, 7, 3), (0, 4, 6, 2), (1, 3, 7, 5)]
        )
            Quad(part, At(a), At(b), At(c), At(d));
    }

    public static void DrawWireCube(Vector3 center, Vector3 size)
    {
        // Starts an edge only at the corner whose bit for that axis is clear, which gives each of
        // the 12 edges once. Corner 1, for example, leads to 3 and 5. The corners stay
        // untransformed because DrawLine applies Matrix.
        for (var corner = 0; corner < 8; corner++)
        for (var axis = 1; axis < 8; axis <<= 1)
            if ((corner & axis) == 0)
                DrawLine(Corner(center, size, corner), Corner(center, size, corner | axis));
    }

    public static void DrawLine(Vector3 from, Vector3 to)
    {
        (from, to) = (Vector3.Transform(from, Matrix), Vector3.Transform(to, Matrix));
        // Both ends are transformed already, so a scale in Matrix changes the length of the line
        // but not its width. Lines shorter than about 0.03 mm are dropped, since they have no
        // usable direction.
        var way = to - from;
        if (way.LengthSquared() < 1e-9f)
            return;
        way = Vector3.Normalize(way);
        // The helper axis must not be parallel to the line, or the cross product would vanish;
        // steep lines therefore use X instead of Y.
        var side = Vector3.Normalize(Vector3.Cross(way, MathF.Abs(way.Y) < 0.9f ? Vector3.UnitY : Vector3.UnitX)) * (LineWidth / 2);
        var up = Vector3.Cross(way, side);
        var part = Here;
        Vector3[] around = [side + up, side - up, -side - up, -side + up];
        // Adds the four long sides of the box; its ends stay open.
        for (var i = 0; i < 4; i++)
            Quad(part, from + around[i], to + around[i], to + around[(i + 1) % 4], from + around[(i + 1) % 4]);
    }
}
