using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

// Soft shapes for leaves, needles and blades of grass. They are built from single vertices, each with its own light.
sealed partial class Shape
{
    /// <summary>Adds a single vertex that neighbouring triangles can share, so that light runs softly over them.</summary>
    public int Corner(Vector3 place, Vector3 normal, float light = 1, float loose = 0) =>
        Add(place, Maths.Unit(normal), Pack(Paint with { A = 1 - loose }, light));

    /// <summary>Adds a triangle that faces in the direction of its vertices' normals.</summary>
    public void Join(int a, int b, int c)
    {
        var (p, q, r) = (_positions[a], _positions[b], _positions[c]);
        _triangles.AddRange(Vector3.Dot(Vector3.Cross(q - p, r - p), _normals[a] + _normals[b] + _normals[c]) >= 0 ? [a, b, c] : [a, c, b]);
    }

    /// <summary>Adds a leaf or blade of three vertices with the same normal.</summary>
    public void Leaf(Vector3 a, Vector3 b, Vector3 tip, Vector3 normal, float root, float light, float loose)
    {
        var first = Corner(a, normal, root, loose * 0.5f);
        Corner(b, normal, root, loose * 0.5f);
        Corner(tip, normal, light, loose);
        Join(first, first + 1, first + 2);
    }

    /// <summary>Adds a lump of leaves, bright at the top and dark at the bottom. Its normals point away from the crown's middle, so that
    /// the crown is lit as a whole.</summary>
    public Shape Clump(Vector3 center, Vector3 radius, Vector3 heart, float loose, Random random, int sides = 7, int rings = 4)
    {
        var first = _positions.Count;
        var tone = 0.93f + random.NextSingle() * 0.14f;
        for (var r = 0; r <= rings; r++)
        {
            // A pole needs only one vertex.
            var around = r == 0 || r == rings ? 1 : sides;
            for (var s = 0; s < around; s++)
            {
                var (v, u) = (MathF.PI * r / rings, MathF.Tau * (s + r % 2 * 0.5f) / sides);
                var n = new Vector3(MathF.Sin(v) * MathF.Cos(u), MathF.Cos(v), MathF.Sin(v) * MathF.Sin(u));
                var place = center + n * radius * (0.84f + random.NextSingle() * 0.3f);
                Corner(
                    place,
                    Maths.Unit(n / radius) + Maths.Unit(place - heart) * 0.8f,
                    tone * (0.86f + 0.26f * n.Y + random.NextSingle() * 0.08f),
                    loose
                );
            }
        }
        int At(int r, int s) =>
            r == 0 ? first
            : r == rings ? first + 1 + (rings - 1) * sides
            : first + 1 + (r - 1) * sides + s % sides;
        for (var r = 0; r < rings; r++)
        for (var s = 0; s < sides; s++)
        {
            // Every second ring is rotated by half a side.
            var turn = r % 2;
            var (a, b, c, d) = (At(r, s), At(r, s + 1), At(r + 1, s + turn), At(r + 1, s + 1 + turn));
            if (r > 0)
                Join(a, b, c);
            if (r < rings - 1)
                Join(b, d, c);
        }
        return this;
    }

    /// <summary>Single leaves that stick out of a lump and make its outline uneven.</summary>
    public void Frills(Vector3 center, Vector3 radius, Vector3 heart, int amount, float size, float loose, Random random)
    {
        for (var i = 0; i < amount; i++)
        {
            var (y, u) = (random.NextSingle() * 1.5f - 0.5f, random.NextSingle() * MathF.Tau);
            var flat = MathF.Sqrt(MathF.Max(0, 1 - y * y));
            var n = new Vector3(flat * MathF.Cos(u), y, flat * MathF.Sin(u));
            var along = Maths.Unit(
                new Vector3(random.NextSingle() - 0.5f, random.NextSingle() - 0.7f, random.NextSingle() - 0.5f) + n * 0.35f
            );
            var across = Maths.Unit(Vector3.Cross(along, n)) * size * 0.5f;
            var place = center + n * radius * 0.93f;
            Leaf(
                place - across,
                place + across,
                place + along * size,
                n + Maths.Unit(place - heart),
                0.86f + 0.22f * y,
                1.02f + 0.26f * y + random.NextSingle() * 0.12f,
                loose
            );
        }
    }
}
