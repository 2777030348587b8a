/*
 * Fills the crowd bundle with pennants, a shared set of animation clips, and one mesh and template
 * for each entry in Crowd. Onlookers drives it all: Watching builds the clips from the stance
 * methods, the sampler stores them once, and then each body is painted, coarsened and saved
 * through that same sampler. Bodies and clips both rely on the skeleton in Bones, so they must be
 * rebuilt together when it changes. Unlike a hero, a spectator is one mesh, with head, body, hands
 * and feet painted into a single shape.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Spectators. There are many at once, so a shader poses them instead of the processor.</summary>
static partial class Humans
{
    /// <summary>Distances in metres from which spectators use coarser meshes.</summary>
    const float Away = 12,
        Far = 26;

    /// <summary>The spectators that levels can choose from, by name.</summary>
    public static readonly (string Name, Look Look, Face Face)[] Crowd =
    [
        (
            "farmer",
            new("b8803c", "e8d09a", "7a6a3a", "8f959c", 1.04f, "armour"),
            new("e0a478", "6a4a2a", "5a7a8c", "short", "short", Mood: 1)
        ),
        (
            "weaver",
            new("4a8a5a", "e8d088", "6a4630", "d8b868", 0.95f, "trader"),
            new("f2b78f", "5a2f1c", "5a8a5a", "bun", Woman: true, Mood: 1)
        ),
        (
            "boatman",
            new("4a7898", "e0d0a8", "8a5038", "8f959c", 1, "fisher"),
            new("b87e5a", "4a3a30", "4a6a7a", "cropped", "full", Mood: 0.8f)
        ),
        (
            "singer",
            new("b04a5c", "f4e0b0", "5a3c34", "c8a04c", 0.93f, "trader"),
            new("e8ac84", "d8a050", "5a7aa0", "plait", Woman: true, Mood: 1)
        ),
        (
            "carter",
            new("6c789a", "d0924a", "6a4a34", "8f959c", 1.14f, "smith"),
            new("9c6a46", "1e1a1c", "5a3a24", "short", "moustache", Mood: 0.8f)
        ),
        (
            "student",
            new("7a64ac", "e0d4e8", "8a4a5c", "b8b8c0", 0.92f, "armour"),
            new("f4c09a", "2b2228", "5a8ab0", "swept", Age: -0.4f, Mood: 1)
        ),
        (
            "baker",
            new("e4e0d4", "c05a3c", "b84a44", "b8b8c0", 1.02f, "armour"),
            new("8a5a3e", "26201e", "4a3020", "braid", Woman: true, Mood: 1)
        ),
        (
            "grandfather",
            new("5a7a5a", "c04a3c", "a08a5a", "8f959c", 0.96f, "armour"),
            new("e2aa86", "eceae6", "6a8aa0", "crown", "full", Age: 1, Mood: 0.9f)
        ),
    ];

    /// <summary>The spectators' clips: standing about until something happens, then clapping, waving and leaping.</summary>
    static GPUSkinningSampler Watching()
    {
        // Each stance method gives the pose for a moment t of its loop, and Round makes a named
        // clip of it.
        var moves = new Motions(Bones, Hips)
            .Round("Idle", 5, default, Standing)
            .Round("Idle_Folded", 6, default, t => Folded(t))
            .Round("Cheer", 1.6f, default, Leaping)
            .Round("Cheer_Clap", 1.2f, default, Clapping)
            .Round("Cheer_Wave", 1.8f, default, Waving);
        // Clips are fetched by the names given above, so both lists must agree. A clip that is
        // made above but not added here does not reach the bundle.
        return new GPUSkinningSampler(Bones)
            .Add(moves.Clip("Idle"), true)
            .Add(moves.Clip("Idle_Folded"), true)
            .Add(moves.Clip("Cheer"), true, (0.3f, 1))
            .Add(moves.Clip("Cheer_Clap"), true)
            .Add(moves.Clip("Cheer_Wave"), true);
    }

    /// <summary>Arms folded, with the weight shifting from leg to leg.</summary>
    static Stance Folded(float t) =>
        Standing(t)
            .Hip(Wave(t) * 0.03f, -0.024f)
            .Turn(0, 2, Wave(t) * -2.5f)
            .Lean(-2, 0, Wave(t) * 3)
            .Hand('L', -42, -30, 0.5f)
            .Hand('R', -40, -38, 0.5f)
            .Elbow('L', 26)
            .Elbow('R', 30)
            .Look(3, Wave(t, 1, 0.3f) * 14);

    /// <summary>Both fists up, leaping off the ground.</summary>
    static Stance Leaping(float t)
    {
        // Splits one wave into its two halves, leap and crouch, so that at most one of them is
        // above 0 at a time.
        var up = MathF.Max(0, Wave(t));
        var down = MathF.Max(0, -Wave(t));
        // With up at 1 the hips are at 0.08 and both feet rise by 0.1, so the legs leave the
        // ground together with the body. With down at 1 the hips sink to -0.11 while the feet stay
        // down, which bends the knees, and the hands drop from 62 and 66 to 12.
        return Stance
            .Plain.Hip(0, up * 0.1f - down * 0.09f - 0.02f)
            .Bend(-4 + down * 12)
            .Look(-6)
            .Foot('L', 0.13f, 0.02f, up * 0.1f)
            .Foot('R', 0.13f, -0.02f, up * 0.1f)
            .Sole('L', up * 30, 10)
            .Sole('R', up * 30, 10)
            .Hand('L', 20, 62 - down * 50, 0.93f - down * 0.3f)
            .Hand('R', 20, 66 - down * 54, 0.95f - down * 0.3f)
            .Elbow('L', 16)
            .Elbow('R', 16);
    }

    static Stance Clapping(float t)
    {
        // The hands clap four times in each loop.
        var open = 0.5f + 0.5f * Wave(t, 4);
        // Both hands get the same values, so they meet in the middle. As open goes from 0 to 1
        // their first angle goes from -24 to -2. The hips bob at half the pace of the hands, twice
        // in each loop.
        return Standing(t)
            .Hip(0, -0.03f + Wave(t, 2) * 0.012f)
            .Hand('L', -24 + open * 22, 2, 0.72f)
            .Hand('R', -24 + open * 22, 2, 0.72f)
            .Elbow('L', 34)
            .Elbow('R', 34)
            .Look(-2, Wave(t) * 5);
    }

    /// <summary>One arm waves over the head, and the body sways with it.</summary>
    static Stance Waving(float t) =>
        Standing(t)
            .Hip(Wave(t) * 0.035f, -0.03f)
            .Bend(-3, 0, Wave(t) * -6)
            .Hand('R', 40 + Wave(t, 1, 0.06f) * 60, 66, 0.95f)
            .Elbow('R', 14)
            .Hand('L', 20, -50, 0.7f)
            .Elbow('L', 30)
            .Look(-6, Wave(t, 1, 0.1f) * 6);

    /// <summary>
    /// The position in this list becomes the number in the mesh name, pennant_0 onwards, so
    /// reordering the colours changes what each name shows.
    /// </summary>
    public static readonly string[] Pennants = ["c8443a", "3a68b0", "e0b040"];

    /// <summary>A stick with a pointed cloth. Its origin is the middle of the stick, where a hand holds it.</summary>
    static void Pennant(Shape s, Color paint)
    {
        // The stick reaches 0.3 below the origin and 0.8 above it, so a hand at the origin holds
        // it nearer the lower end.
        s.With(C("8a6a48")).Tube(new(0, -0.3f, 0.03f), new(0, 0.8f, 0.03f), [(0, 0.02f), (1, 0.017f)], 5);
        s.With(paint);
        var (top, low, tip) = (new Vector3(0, 0.79f, 0.03f), new Vector3(0, 0.42f, 0.03f), new Vector3(0.1f, 0.6f, -0.56f));
        // The cloth is one flat triangle without thickness. It is added twice, with a reference
        // point on either side of it, so that it has a face each way.
        foreach (var side in (ReadOnlySpan<float>)[-3, 3])
            s.Outward(new(side, 0.6f, 0), top, low, tip);
    }

    static void Onlookers(Build build)
    {
        const string name = "ent_crowd";
        var bundle = build.Bundle(name);
        // The name onlooker is shared by this material and the clips saved below, and the
        // templates spell it out again, so a change must reach all of these.
        bundle.Add("material", "onlooker", "shader TolenGames/GPUSkinning\ncolor ffffff\n");
        foreach (var (i, paint) in Pennants.Index())
            Models.Still(bundle, $"pennant_{i}", shape => Pennant(shape, C(paint)), name, "plain");
        var sampler = Watching();
        // Clips belong to the whole crowd, so they are written once, before the loop over bodies.
        sampler.Save(bundle, "onlooker", Hand('R'));
        foreach (
            var body in Crowd
                .AsParallel()
                .AsOrdered()
                .Select(one =>
                {
                    // Every spectator gets a shape of its own, because these run in parallel. The
                    // results come back in the order of Crowd, and the bundle is touched only
                    // afterwards, in the loop body.
                    var shape = new Shape(Bones) { Variety = 0.03f };
                    PaintHead(shape, one.Look, one.Face);
                    PaintBody(shape, one.Look, one.Face);
                    PaintHands(shape, one.Look, one.Face);
                    PaintFeet(shape, one.Look);
                    var body = shape.ToMesh(one.Name);
                    // Changes the mesh in place, so it has to come before the sampler saves that
                    // mesh with the distances for the coarser versions.
                    Simplify.Coarsen(body, 0.45f, 0.14f, 0.05f);
                    return body;
                })
                .ToList()
        )
        {
            sampler.Save(bundle, name, body, Away, Far);
            // Mesh and template both carry the name from Crowd, while the clips and the material
            // are the same for every spectator.
            bundle.Add(
                "template",
                body.Name,
                $"Node {body.Name}\n  +GPUSkinningPreviewModel IsEditorMode=true animData={name}|onlooker textureRawData={name}|onlooker meshData={name}|{body.Name} materialData={name}|onlooker\n"
            );
        }
    }
}
