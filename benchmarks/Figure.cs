/*
 * Supplies the animated test figure in two forms that must agree: as scene objects for the engine
 * and as ready matrices for a loop that skins by itself. Limbs describes the skeleton, MakeMesh
 * wraps a tube around each limb, and Turn gives each limb's rotation in a frame. Motion stores
 * these rotations in a clip, Make builds the bones and attaches renderer and animator, and Pose
 * computes the same movement directly. The mesh and the material are shared by all figures.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.Benchmarks;

/// <summary>An animated figure of 16 limbs and 1,536 triangles.</summary>
static class Figure
{
    /// <summary>
    /// A limb has 8 * 7 = 56 vertices and 6 bands of 8 * 2 triangles, which is 96; 16 limbs give
    /// the 1,536.
    /// </summary>
    const int Sides = 8,
        Rings = 7;

    // For each limb, the index of its parent and its start in metres.
    static readonly (int Parent, Vector3 At)[] Limbs =
    [
        (-1, new(0, 1, 0)),
        (0, new(0, 0.2f, 0)),
        (1, new(0, 0.2f, 0)),
        (2, new(0, 0.2f, 0)),
        (2, new(-0.2f, 0.1f, 0)),
        (4, new(-0.25f, 0, 0)),
        (5, new(-0.25f, 0, 0)),
        (2, new(0.2f, 0.1f, 0)),
        (7, new(0.25f, 0, 0)),
        (8, new(0.25f, 0, 0)),
        (0, new(-0.1f, 0, 0)),
        (10, new(0, -0.45f, 0)),
        (11, new(0, -0.45f, 0)),
        (0, new(0.1f, 0, 0)),
        (13, new(0, -0.45f, 0)),
        (14, new(0, -0.45f, 0)),
    ];

    /// <summary>
    /// Static fields are initialized in the order of the text, and MakeMesh reads Limbs, so this
    /// line must stay below that table.
    /// </summary>
    public static readonly Mesh Mesh = MakeMesh();
    static readonly Material Skin = new() { Shader = "Character", Color = new Color(0.75f, 0.6f, 0.5f) };

    /// <summary>
    /// Adds up the offsets to the root. Limb 5 goes through 4, 2, 1 and 0 and ends at (-0.45, 1.5,
    /// 0); the root's parent -1 ends the recursion with zero.
    /// </summary>
    static Vector3 PlaceOf(int limb) => limb < 0 ? Vector3.Zero : PlaceOf(Limbs[limb].Parent) + Limbs[limb].At;

    static Mesh MakeMesh()
    {
        var (points, normals, triangles, bones, weights) = (
            new List<Vector3>(),
            new List<Vector3>(),
            new List<int>(),
            new List<byte>(),
            new List<Vector4>()
        );
        for (var limb = 0; limb < Limbs.Length; limb++)
        {
            // Triangle indices count over the whole mesh, so each limb needs its own start: limb 3
            // begins at 168.
            var first = points.Count;
            for (var r = 0; r < Rings; r++)
            for (var s = 0; s < Sides; s++)
            {
                var (sin, cos) = MathF.SinCos(s * MathF.Tau / Sides);
                points.Add(PlaceOf(limb) + new Vector3(cos * 0.09f, r * 0.04f, sin * 0.09f));
                normals.Add(new Vector3(cos, 0, sin));
                // The lowest ring hangs half on the parent, which keeps the joint closed when the
                // limb turns. The root has no parent, so Max makes both halves bone 0 and the
                // weights still add up to 1.
                var share = r == 0 ? 0.5f : 1;
                bones.AddRange([(byte)limb, (byte)Math.Max(0, Limbs[limb].Parent), 0, 0]);
                weights.Add(new Vector4(share, 1 - share, 0, 0));
            }
            for (var r = 0; r + 1 < Rings; r++)
            for (var s = 0; s < Sides; s++)
            {
                // The remainder joins the last side to the first. In the first limb, r = 1 and s =
                // 7 give a = 15 and b = 8, not 16, which belongs to the next ring.
                var (a, b) = (first + r * Sides + s, first + r * Sides + (s + 1) % Sides);
                triangles.AddRange([a, a + Sides, b, b, a + Sides, b + Sides]);
            }
        }
        // Limbs aren't rotated at rest, so the inverse of a rest pose is just the negated
        // translation.
        var mesh = new Mesh
        {
            Positions = [.. points],
            Normals = [.. normals],
            Triangles = [.. triangles],
            BoneIndices = [.. bones],
            BoneWeights = [.. weights],
            BoneNames = [.. Enumerable.Range(0, Limbs.Length).Select(i => "bone" + i)],
            BindPoses = [.. Enumerable.Range(0, Limbs.Length).Select(i => Matrix4x4.CreateTranslation(-PlaceOf(i)))],
        };
        mesh.FitBounds();
        return mesh;
    }

    /// <summary>
    /// Swings around the X axis by up to 0.4 radians, with a period of 30 frames. The limb's number
    /// shifts the phase, so the limbs don't move in step.
    /// </summary>
    static Quaternion Turn(int limb, int frame) => Quaternion.CreateFromYawPitchRoll(0, MathF.Sin(frame * MathF.Tau / 30 + limb) * 0.4f, 0);

    public static AnimationSet Motion() =>
        new()
        {
            Layers =
            [
                new AnimationLayer
                {
                    // Frames 0 to 30 make 31 keys, and the last equals the first, so the loop
                    // closes without a jump. Only rotations have keys.
                    States =
                    [
                        new AnimationState
                        {
                            Name = "Run",
                            Loops = true,
                            Clip = new AnimationClip
                            {
                                Length = 1,
                                Frames = 31,
                                Bones = [.. Mesh.BoneNames],
                                Positions = [.. Limbs.Select(_ => Array.Empty<Vector3>())],
                                Scales = [.. Limbs.Select(_ => Array.Empty<Vector3>())],
                                Rotations =
                                [
                                    .. Limbs.Select((_, limb) => Enumerable.Range(0, 31).Select(frame => Turn(limb, frame)).ToArray()),
                                ],
                            },
                        },
                    ],
                },
            ],
        };

    /// <summary>The bones' matrices in a frame, from the rest pose into the figure's space.</summary>
    public static Matrix4x4[] Pose(int frame)
    {
        var world = new Matrix4x4[Limbs.Length];
        // Works in one pass because each parent stands before its children in Limbs; a limb listed
        // earlier than its parent would read an empty matrix.
        for (var i = 0; i < world.Length; i++)
        {
            var local = Matrix4x4.CreateFromQuaternion(Turn(i, frame)) * Matrix4x4.CreateTranslation(Limbs[i].At);
            world[i] = Limbs[i].Parent < 0 ? local : local * world[Limbs[i].Parent];
        }
        // The bind pose comes first: it moves a vertex from its rest place to the bone's origin,
        // where the rotation has to act.
        return [.. world.Select((matrix, i) => Mesh.BindPoses[i] * matrix)];
    }

    public static SceneObject Make(AnimationSet set, Vector3 place)
    {
        var figure = new SceneObject("figure") { Layer = Layers.Player };
        figure.Transform.Position = place;
        var bones = new Transform[Limbs.Length];
        // Parents must exist before their children here too. The bones' names equal the mesh's
        // BoneNames and the clip's Bones, so all three must change together.
        for (var i = 0; i < bones.Length; i++)
        {
            bones[i] = new SceneObject("bone" + i).Transform;
            bones[i].SetParent(Limbs[i].Parent < 0 ? figure.Transform : bones[Limbs[i].Parent], keepWorld: false);
            bones[i].LocalPosition = Limbs[i].At;
        }
        var skin = figure.Add<SkinnedRenderer>();
        skin.Mesh = Mesh;
        skin.SharedMaterials = [Skin];
        skin.Bind(figure.Transform);
        figure.Add<Animator>().Set = set;
        return figure;
    }
}
