/*
 * Fills ent_monster with animated creatures and ent_object with still things and the portal. A
 * creature comes from three pieces that must agree on bone names: a Skeleton, a Shape painted bone
 * by bone, and Motions that turn those bones; Save then writes mesh, movements and template under
 * one name. Boar and wolf share FourLegs, FourLegMoves and Legs, slime and spider make all three
 * pieces themselves, and the bipeds take bones and movements from Humans. Colour and Bone stay set
 * on a Shape until changed, so the order of painting matters.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Monsters, and things in the field that one can use.</summary>
static class Beasts
{
    static Color C(string hex) => Humans.Hex(hex);

    public static void Make(Build build)
    {
        var bundle = build.Bundle("ent_monster");
        Boar(bundle);
        Wolf(bundle);
        Slime(bundle);
        Spider(bundle);
        Biped(bundle, "bandit", 1, Bandit);
        Biped(bundle, "golem", 1.35f, Golem);
        Biped(bundle, "treant", 1.45f, Treant);

        var things = build.Bundle("ent_object");
        Models.Still(things, "herb", s =>
        {
            for (var i = 0; i < 9; i++) { var a = i * 0.7f; s.With(C(i % 2 == 0 ? "5f9e4a" : "78b858")).Tube(new(0, 0, 0), new(MathF.Cos(a) * 0.35f, 0.35f + i % 3 * 0.12f, MathF.Sin(a) * 0.35f), [(0, 0.02f), (0.5f, 0.05f), (1, 0.004f)], 5, flat: 0.3f); }
            for (var i = 0; i < 4; i++) { var a = i * 1.6f; s.With(C("6b4a8c")).Tube(new(0, 0, 0), new(MathF.Cos(a) * 0.15f, 0.55f, MathF.Sin(a) * 0.15f), [(0, 0.012f), (1, 0.01f)], 4).With(C("c79bff")).Ball(MathF.Cos(a) * 0.15f, 0.58f, MathF.Sin(a) * 0.15f, 0.065f, 0.05f, 0.065f, 7, 5); }
        }, "ent_object");
        Models.Still(things, "ore", s =>
        {
            for (var i = 0; i < 4; i++) s.With(C("7d8088")).Rock(new(MathF.Cos(i * 1.9f) * 0.3f, 0.22f, MathF.Sin(i * 1.9f) * 0.3f), new(0.4f, 0.34f, 0.38f), i + 5);
            for (var i = 0; i < 7; i++) { var a = i * 0.95f; s.With(C("6fe0ff")).Tube(new(MathF.Cos(a) * 0.25f, 0.35f, MathF.Sin(a) * 0.25f), new(MathF.Cos(a) * 0.42f, 0.8f + i % 3 * 0.1f, MathF.Sin(a) * 0.42f), [(0, 0.07f), (0.7f, 0.05f), (1, 0.002f)], 5); }
        }, "ent_object");
        // One for each kind: what lies in a pool keeps what it was given.
        foreach (var place in new[] { "area", "lookout", "trap" }) things.Add("template", place, $"Node {place}\n");
        Models.Add(things, new Shape().With(Color.White).Tube(new(0, 0.22f, 0), new(0, 0.78f, 0), [(0, 0.045f), (0.75f, 0.11f), (1, 0.1f)], 10, flat: 0.7f).Ball(0, 0.08f, 0, 0.075f, 0.075f, 0.055f).ToMesh("quest_mark"));
        Barriers.Make(things);
        var gate = new Shape();
        for (var i = 0; i < 13; i++)
        {
            // Half a turn in twelve steps of 15 degrees. Stone 0 stands at (1.75, 0.5), stone 6 on
            // top at (0, 3.1) and stone 12 at (-1.75, 0.5); the roll turns each along the arch.
            var a = MathF.PI * i / 12;
            gate.With(C(i % 2 == 0 ? "8b8f9c" : "7a7e8c")).Move(MathF.Cos(a) * 1.75f, 0.5f + MathF.Sin(a) * 2.6f, 0, roll: a * Maths.RadToDeg).Box(0, 0, 0, 0.55f, 0.7f, 0.6f);
        }
        // Home comes before the feet because their places are measured from the gate's middle, not
        // from the last stone that Move went to.
        gate.Home().With(C("6d7180")).Box(-1.8f, 0.2f, 0, 1, 0.4f, 1.1f).Box(1.8f, 0.2f, 0, 1, 0.4f, 1.1f).With(C("ffd27a")).Ball(0, 3.3f, 0.28f, 0.16f, 0.16f, 0.08f);
        Models.Add(things, gate.ToMesh("gate"));
        Models.Add(things, Whirl());
        // It must repeat: Whirl hands out texture places well above 1, and the portal's scroll
        // script moves them on.
        things.Add("texture", "flow", writer => AssetFiles.WriteTexture(writer, 64, 64, Flow(), repeat: true));
        // Refers to the texture flow added above; the portal's veil uses this material as
        // ent_object|whirl. The disc has one layer of faces and so needs TwoSided to be seen from
        // behind.
        things.Add("material", "whirl", "shader Standard\ncolor 8fd8ff\ntexture ent_object|flow\n_Glow 1.6\n_Rim 0\nkeyword Transparent\nkeyword TwoSided\n");
        // The names gate and veil are those given to the meshes above. The veil hangs at 1.65 with
        // a radius of 1.5, so it spans heights from 0.15 to 3.15.
        things.Add("template", "portal", "Node portal\n  Node model\n    Mesh stone Mesh=ent_object|gate SharedMaterials=ent_common|figure\n    Mesh veil at=0,1.65,0 Mesh=ent_object|veil CastsShadow=false SharedMaterials=ent_object|whirl\n      +UVScrollScript uvAnimationRate=0.06,-0.3\n    Particles sparks at=0,0.4,0 Loop=true Shape=Box BoxSize=2.4,0.2,0.3 StartSpeed=0.9 Life=2 Rate=16 StartSize=0.1 EndSize=0.02 StartColor=8fd8ff EndColor=8fd8ff00\n");
    }

    /// <summary>A disc whose texture runs round and inwards.</summary>
    static Mesh Whirl()
    {
        // Each ring has 33 places for 32 steps: the last lies on the first but has its own texture
        // place, three whole repeats further on, so the pattern closes without a seam.
        const int around = 32, rings = 6;
        var mesh = new Mesh { Name = "veil" };
        var (places, uvs, colors, faces) = (new List<Vector3>(), new List<Vector2>(), new List<uint>(), new List<int>());
        for (var ring = 0; ring <= rings; ring++)
            for (var i = 0; i <= around; i++)
            {
                // The cast comes before the division, otherwise whole numbers would give radius 0
                // for each ring but the last.
                var (radius, (sine, cosine)) = ((float)ring / rings, MathF.SinCos(i * MathF.Tau / around));
                places.Add(new Vector3(cosine, sine, 0) * radius * 1.5f);
                // The added radius * 0.8 twists the strands into a spiral. The root makes v change
                // fastest at the middle: from ring 0 to 1 by 0.57, from 5 to 6 by 0.12.
                uvs.Add(new(i * 3f / around + radius * 0.8f, MathF.Sqrt(radius) * 1.4f));
                // White, with the opacity in the top byte: 165 at the middle, 255 at the rim.
                colors.Add(0x00ffffff | (uint)(255 - 90 * (1 - radius)) << 24);
                // Two triangles per cell; for ring 0 and i 0 they are 0, 33, 34 and 0, 34, 1. The
                // outer ring and the last column start no cell, or the indices would run past the
                // places or wrap to the next ring.
                if (ring < rings && i < around) faces.AddRange([ring * (around + 1) + i, (ring + 1) * (around + 1) + i, (ring + 1) * (around + 1) + i + 1, ring * (around + 1) + i, (ring + 1) * (around + 1) + i + 1, ring * (around + 1) + i + 1]);
            }
        (mesh.Positions, mesh.TexturePlaces, mesh.Colors, mesh.Triangles) = ([.. places], [.. uvs], [.. colors], [.. faces]);
        mesh.Normals = [.. places.Select(_ => Vector3.UnitZ)];
        mesh.FitBounds();
        return mesh;
    }

    /// <summary>Bright strands that fit together at their borders.</summary>
    static byte[] Flow()
    {
        var pixels = new byte[64 * 64 * 4];
        for (var i = 0; i < 64 * 64; i++)
        {
            var (x, y) = (i % 64 * MathF.Tau / 64, i / 64 * MathF.Tau / 64);
            // x and y occur only with whole factors, so the far border leads on to the near one; a
            // factor such as 1.5 would show a seam. The power 2.5 thins the strands: a middling
            // 0.5 drops to about 0.18.
            var strand = MathF.Pow(0.5f + 0.5f * MathF.Sin(x * 2 + MathF.Sin(y) * 1.6f + MathF.Sin(x + y * 2)), 2.5f);
            (pixels[i * 4], pixels[i * 4 + 1], pixels[i * 4 + 2], pixels[i * 4 + 3]) = ((byte)(90 + 165 * strand), (byte)(150 + 105 * strand), 255, (byte)(95 + 150 * strand));
        }
        return pixels;
    }

    /// <summary>Mesh, movements and template of a figure, all of one name.</summary>
    public static void Save(BundleWriter bundle, string name, Skeleton bones, Shape shape, Motions moves, string bundleName = "ent_monster", Func<string, string>? change = null)
    {
        // Mesh and movements must be stored under the same name, since the template looks both up
        // as bundleName|name. A caller that saves to another bundle than ent_monster has to pass
        // that bundle's name as well.
        Models.Add(bundle, shape.ToMesh(name));
        moves.Save(bundle, name, "Idle", name);
        var template = $"Node {name}\n  Node model\n    +Animator Set={bundleName}|{name}\n{Humans.Tree(bones, 4)}    Skin body Mesh={bundleName}|{name} SharedMaterials=ent_common|figure\n";
        bundle.Add("template", name, change is null ? template : change(template));
    }

    // ---- On four legs

    public static Skeleton FourLegs(float height, float length, float width) => new Skeleton()
        .Add("Body", "", 0, height, 0).Add("Chest", "Body", 0, height, length * 0.35f).Add("Head", "Chest", 0, height * 1.12f, length * 0.72f).Add("Jaw", "Head", 0, height * 1.02f, length * 0.8f).Add("Tail", "Body", 0, height * 1.05f, -length * 0.5f)
        .Pair("Fore {0}", "Chest", width, height * 0.85f, length * 0.34f).Pair("ForeShin {0}", "Fore {0}", width, height * 0.45f, length * 0.34f)
        .Pair("Hind {0}", "Body", width, height * 0.85f, -length * 0.36f).Pair("HindShin {0}", "Hind {0}", width, height * 0.45f, -length * 0.36f);

    /// <summary>
    /// Makes the clips for a skeleton from FourLegs, whose bone names are written out here. Key
    /// times are parts of the clip from 0 to 1. Damage00, Damage01 and Damage_Down are the
    /// reactions AnimationEvents checks, so renaming a clip affects the event files too.
    /// </summary>
    public static Motions FourLegMoves(Skeleton bones, float runLength)
    {
        // gallop is 0 for the walk and 1 for the run, and swing is the largest angle of the upper
        // leg. Each sine runs through whole turns between t 0 and 1, so the clip's end meets its
        // start.
        Pose Gait(float t, float swing, float gallop, float bob)
        {
            var pose = new Pose { Root = new(0, MathF.Sin(t * MathF.Tau * (gallop > 0 ? 1 : 2)) * bob, 0) };
            pose.Turn("Body", MathF.Sin(t * MathF.Tau) * gallop * 7).Turn("Head", -MathF.Sin(t * MathF.Tau) * (3 + gallop * 6)).Turn("Tail", -20, MathF.Sin(t * MathF.Tau) * 14);
            // The numbers are parts of a cycle by which the legs are apart. Walking, diagonal legs
            // move together; running, the fore pair leads and the hind pair follows half a cycle
            // later, with 0.12 between left and right.
            foreach (var (leg, shift) in (ReadOnlySpan<(string, float)>)[("Fore{0} L", 0f), ("Fore{0} R", gallop > 0 ? 0.12f : 0.5f), ("Hind{0} L", gallop > 0 ? 0.5f : 0.5f), ("Hind{0} R", gallop > 0 ? 0.62f : 0)])
            {
                var p = (t + shift) * MathF.Tau;
                // {0} becomes nothing or Shin, so "Fore{0} L" names both Fore L and ForeShin L.
                // Max lets the shin bend one way only, in the half of the cycle in which the
                // cosine is positive, up to 1.3 * swing.
                pose.Turn(string.Format(leg, ""), -MathF.Sin(p) * swing).Turn(string.Format(leg, "Shin"), MathF.Max(0, MathF.Cos(p)) * swing * 1.3f);
            }
            return pose;
        }
        Pose Rest(float t) => new Pose { Root = new(0, MathF.Sin(t * MathF.Tau) * 0.008f, 0) }.Turn("Head", MathF.Sin(t * MathF.Tau) * 3, MathF.Sin(t * MathF.Tau) * 8).Turn("Tail", -10, MathF.Sin(t * MathF.Tau * 2) * 10);
        // Turn changes the pose it is called on, so each key pose starts from a fresh Rest(0).
        // Setting Root afterwards replaces the one from Rest: here the body draws back 0.12, and
        // in bite it lunges 0.4 forwards.
        var back = Rest(0).Turn("Chest", -12).Turn("Head", -22).Turn("Jaw", 26).Turn("Hind L", 16).Turn("Hind R", 16);
        back.Root = new(0, -0.05f, -0.12f);
        var bite = Rest(0).Turn("Chest", 8).Turn("Head", 22).Turn("Fore L", -34).Turn("Fore R", -34);
        bite.Root = new(0, 0.04f, 0.4f);
        // Lying on its side: rolled by 86 degrees and lowered by 0.62 of the body's height, which
        // for the boar's 0.6 leaves it at about 0.23.
        var side = new Pose { Root = new(0.1f, -bones.Place("Body").Y * 0.62f, 0) }.Turn("Body", 0, 0, 86).Turn("Fore L", -30).Turn("Hind L", 20).Turn("Head", 10).Turn("Jaw", 16);
        var hit = Rest(0).Turn("Body", -6, 8).Turn("Head", -20, 16);
        var low = Rest(0).Turn("Body", 0, 0, 20).Turn("Fore L", -40).Turn("ForeShin L", 60);
        low.Root = new(0, -0.14f, 0);
        var crouch = Rest(0).Turn("Fore L", -30).Turn("ForeShin L", 40).Turn("Fore R", -30).Turn("ForeShin R", 40).Turn("Hind L", -24).Turn("HindShin L", 40).Turn("Hind R", -24).Turn("HindShin R", 40);
        crouch.Root = new(0, -0.12f, 0);
        var leap = Rest(0).Turn("Body", -10).Turn("Fore L", -62).Turn("Fore R", -54).Turn("Hind L", 52).Turn("Hind R", 46).Turn("Head", 10);
        leap.Root = new(0, 0.55f, 0);
        var shake = Rest(0).Turn("Head", -24, 22, 12).Turn("Jaw", 18).Turn("Fore L", -32).Turn("ForeShin L", 54);
        var sniff = Rest(0).Turn("Chest", 14).Turn("Head", 34, -12);
        // A pose given twice in a row is held: shake stays from 0.2 to 0.36. The crouch of Jump is
        // both the take-off and the landing, with the leap at 0.5.
        return new Motions(bones, "Body").Keys("Jump", 0.9f, false, (0, Rest(0)), (0.18f, crouch), (0.5f, leap), (0.85f, crouch), (1, Rest(0))).Keys("Idle01", 3, false, (0, Rest(0)), (0.2f, shake), (0.36f, shake), (0.6f, sniff), (0.82f, sniff), (1, Rest(0)))
            .Add("Idle", 3, true, Rest).Add("Walk", 1.05f, true, t => Gait(t, 24, 0, 0.02f)).Add("Run", runLength, true, t => Gait(t, 46, 1, 0.07f))
            .Keys("Attack00", 0.95f, false, (0, Rest(0)), (0.28f, back), (0.47f, bite), (0.62f, bite), (1, Rest(0)))
            .Keys("Damage00", 0.4f, false, (0, Rest(0)), (0.3f, hit), (1, Rest(0))).Same("Damage01", "Damage00").Same("Damage_Down", "Damage00", 0.6f)
            .Keys("Death00", 1.1f, false, (0, Rest(0)), (0.3f, low), (0.7f, side), (1, side))
            .Keys("Spawn", 0.8f, false, (0, low), (1, Rest(0))).Same("Idle_Battle", "Idle", 1.4f);
    }

    /// <summary>
    /// Places come from the skeleton, so the legs fit the height and width given to FourLegs, while
    /// the bodies above them are painted with fixed numbers.
    /// </summary>
    static void Legs(Shape s, Skeleton bones, string paint, string hoof, float thick)
    {
        foreach (var end in (ReadOnlySpan<string>)["Fore", "Hind"])
            foreach (var side in (ReadOnlySpan<string>)["L", "R"])
            {
                var (top, mid) = (bones.Place($"{end} {side}"), bones.Place($"{end}Shin {side}"));
                s.Bone = $"{end} {side}";
                // Starts a little above the joint, to sink into the body, and ends with the radius
                // 0.75 * thick with which the shin begins, so no step shows at the knee.
                s.With(C(paint)).Tube(top + new Vector3(0, thick * 0.8f, 0), mid, [(0, thick * 1.3f), (0.5f, thick * 1.1f), (1, thick * 0.75f)], 7, $"{end}Shin {side}");
                s.Bone = $"{end}Shin {side}";
                // No With before the tube: it keeps the paint of the upper leg, and only the hoof
                // changes it.
                s.Tube(mid, mid with { Y = 0.06f }, [(0, thick * 0.75f), (0.7f, thick * 0.55f), (1, thick * 0.62f)], 7).With(C(hoof)).Ball(mid.X, 0.05f, mid.Z + thick * 0.3f, thick * 0.8f, 0.05f, thick * 1.1f, 7, 4);
            }
    }

    static void Boar(BundleWriter bundle)
    {
        // PaintBoar's fixed numbers suit these proportions, which put the head bone 0.67 high and
        // 0.86 ahead. Change both together.
        var bones = FourLegs(0.6f, 1.2f, 0.17f);
        var s = new Shape(bones) { Variety = 0.04f };
        PaintBoar(s, bones);
        Save(bundle, "boar", bones, s, FourLegMoves(bones, 0.5f));
    }

    public static void PaintBoar(Shape s, Skeleton bones)
    {
        s.Bone = "Body";
        s.With(C("6d4d38")).Tube(new(0, 0.62f, -0.62f), new(0, 0.66f, 0.3f), [(0, 0.1f), (0.2f, 0.27f), (0.6f, 0.33f), (1, 0.32f)], 11, "Chest");
        s.Bone = "Chest";
        s.Tube(new(0, 0.66f, 0.26f), new(0, 0.7f, 0.66f), [(0, 0.32f), (0.5f, 0.3f), (1, 0.2f)], 11, "Head");
        s.Bone = "Head";
        s.With(C("7d5a42")).Tube(new(0, 0.7f, 0.56f), new(0, 0.52f, 1.02f), [(0, 0.21f), (0.5f, 0.16f), (0.9f, 0.095f), (1, 0.09f)], 9).With(C("c08a78")).Tube(new(0, 0.52f, 1.0f), new(0, 0.51f, 1.05f), [(0, 0.092f), (1, 0.085f)], 9);
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
        {
            s.With(C("efe6cf")).Tube(new(x * 0.09f, 0.5f, 0.9f), new(x * 0.17f, 0.68f, 1.0f), [(0, 0.03f), (0.6f, 0.022f), (1, 0.003f)], 6);
            s.With(C("5a3f2e")).Tube(new(x * 0.14f, 0.84f, 0.6f), new(x * 0.24f, 0.98f, 0.56f), [(0, 0.06f), (1, 0.005f)], 6, flat: 0.4f).With(C("1c1512")).Ball(x * 0.135f, 0.74f, 0.76f, 0.024f, 0.026f, 0.024f, 6, 4);
        }
        s.Bone = "Body";
        for (var i = 0; i < 9; i++) s.With(C("3a2a20")).Tube(new(0, 0.9f, 0.35f - i * 0.11f), new(0, 1.06f - i * 0.012f, 0.26f - i * 0.11f), [(0, 0.06f), (1, 0.004f)], 5, flat: 0.35f);
        s.Bone = "Tail";
        s.Tube(new(0, 0.68f, -0.6f), new(0, 0.56f, -0.76f), [(0, 0.022f), (1, 0.006f)], 5);
        Legs(s, bones, "5f4230", "2c211b", 0.085f);
    }

    static void Wolf(BundleWriter bundle)
    {
        var bones = FourLegs(0.72f, 1.25f, 0.13f);
        var s = new Shape(bones) { Variety = 0.04f };
        PaintWolf(s, bones, new("6f7580", "7f8692", "8f96a2", "5a606a", "646a75", "ffce5a"));
        Save(bundle, "wolf", bones, s, FourLegMoves(bones, 0.46f));
    }

    /// <summary>
    /// Hex colours by region, though some serve twice: Back also colours the tail, Chest the head,
    /// and Ears the lower jaw.
    /// </summary>
    public sealed record Fur(string Back, string Chest, string Mane, string Ears, string Legs, string Eyes);

    public static void PaintWolf(Shape s, Skeleton bones, Fur fur)
    {
        s.Bone = "Body";
        s.With(C(fur.Back)).Tube(new(0, 0.74f, -0.6f), new(0, 0.76f, 0.28f), [(0, 0.1f), (0.2f, 0.18f), (0.55f, 0.19f), (1, 0.25f)], 10, "Chest");
        s.Bone = "Chest";
        s.With(C(fur.Chest)).Tube(new(0, 0.76f, 0.24f), new(0, 0.92f, 0.72f), [(0, 0.26f), (0.4f, 0.24f), (1, 0.15f)], 10, "Head");
        for (var i = 0; i < 8; i++) { var a = i * 0.8f; s.With(C(fur.Mane)).Tube(new(MathF.Cos(a) * 0.18f, 0.84f + MathF.Sin(a) * 0.18f, 0.42f), new(MathF.Cos(a) * 0.3f, 0.82f + MathF.Sin(a) * 0.3f, 0.2f), [(0, 0.09f), (1, 0.004f)], 5); }
        s.Bone = "Head";
        s.With(C(fur.Chest)).Ball(0, 0.94f, 0.82f, 0.14f, 0.135f, 0.16f, 9, 7).Tube(new(0, 0.91f, 0.88f), new(0, 0.86f, 1.16f), [(0, 0.09f), (0.6f, 0.062f), (1, 0.045f)], 8).With(C("22242a")).Ball(0, 0.885f, 1.17f, 0.035f, 0.03f, 0.03f, 6, 4);
        foreach (var x in (ReadOnlySpan<int>)[-1, 1]) s.With(C(fur.Ears)).Tube(new(x * 0.085f, 1.03f, 0.78f), new(x * 0.115f, 1.21f, 0.74f), [(0, 0.05f), (1, 0.004f)], 6, flat: 0.5f).With(C(fur.Eyes)).Ball(x * 0.075f, 0.965f, 0.945f, 0.02f, 0.02f, 0.02f, 6, 4);
        s.Bone = "Jaw";
        // The With at the end draws nothing yet; it sets the colour of the teeth in the loop
        // below.
        s.With(C(fur.Ears)).Tube(new(0, 0.84f, 0.88f), new(0, 0.81f, 1.1f), [(0, 0.06f), (1, 0.03f)], 7).With(C("f4efe2"));
        foreach (var x in (ReadOnlySpan<int>)[-1, 1]) s.Tube(new(x * 0.03f, 0.82f, 1.08f), new(x * 0.03f, 0.87f, 1.09f), [(0, 0.01f), (1, 0.001f)], 4);
        s.Bone = "Tail";
        s.With(C(fur.Back)).Tube(new(0, 0.78f, -0.56f), new(0, 0.52f, -1.0f), [(0, 0.05f), (0.5f, 0.1f), (1, 0.008f)], 7);
        Legs(s, bones, fur.Legs, "3a3d44", 0.062f);
    }

    static void Slime(BundleWriter bundle)
    {
        var (bones, s, m) = MakeSlime(new Color(0.36f, 0.82f, 0.6f, 1));
        Save(bundle, "slime", bones, s, m);
    }

    public static (Skeleton, Shape, Motions) MakeSlime(Color jelly)
    {
        var bones = new Skeleton().Add("Body", "", 0, 0.35f, 0).Add("Top", "Body", 0, 0.68f, 0);
        var s = new Shape(bones) { Bone = "Body" };
        s.With(jelly).Tube(new(0, 0, 0), new(0, 0.5f, 0), [(0, 0.42f), (0.3f, 0.54f), (0.7f, 0.47f), (1, 0.34f)], 14, "Top");
        s.Bone = "Top";
        // Begins at 0.48, below the 0.5 where the body ends, with nearly the same radius, so that
        // the joint is covered. It still has the jelly colour, and so must come before the eyes.
        s.Tube(new(0, 0.48f, 0), new(0, 0.84f, 0), [(0, 0.35f), (0.4f, 0.24f), (0.8f, 0.1f), (1, 0.02f)], 14);
        // Back to Body, or the eyes and mouth would move with Top as it is squashed.
        s.Bone = "Body";
        foreach (var x in (ReadOnlySpan<int>)[-1, 1]) s.With(C("ffffff")).Ball(x * 0.15f, 0.4f, 0.45f, 0.075f, 0.09f, 0.05f, 8, 6).With(C("17323a")).Ball(x * 0.15f, 0.395f, 0.49f, 0.038f, 0.055f, 0.025f, 8, 5);
        s.With(C("17503f")).Box(0, 0.25f, 0.505f, 0.14f, 0.02f, 0.03f);
        // up moves Top against the body, so below zero flattens and above zero stretches; hop
        // moves the whole slime. Each call makes a new pose, so Turn may be applied to the result.
        Pose Squash(float up, float hop) { var pose = new Pose { Root = new(0, hop, 0) }; pose.Shifts["Top"] = new(0, up, 0); return pose; }
        // In Walk and Run, the Max keeps the slime on the ground for half of each cycle. Walk is
        // highest at t 0.25, with a stretch of 0.13 and a hop of 0.25.
        var m = new Motions(bones, "Body").Keys("Idle01", 2, false, (0, Squash(0, 0)), (0.2f, Squash(-0.2f, -0.05f)), (0.45f, Squash(0.2f, 0.5f)), (0.7f, Squash(-0.24f, -0.06f)), (1, Squash(0, 0))).Add("Idle", 1.6f, true, t => Squash(MathF.Sin(t * MathF.Tau) * 0.05f, 0))
            .Add("Walk", 0.9f, true, t => Squash(MathF.Sin(t * MathF.Tau) * 0.13f, MathF.Max(0, MathF.Sin(t * MathF.Tau)) * 0.25f)).Add("Run", 0.6f, true, t => Squash(MathF.Sin(t * MathF.Tau) * 0.16f, MathF.Max(0, MathF.Sin(t * MathF.Tau)) * 0.35f))
            .Keys("Attack00", 0.95f, false, (0, Squash(0, 0)), (0.3f, Squash(-0.24f, -0.06f)), (0.47f, new Pose { Root = new(0, 0.3f, 0.55f) }.Turn("Top", 36)), (0.7f, Squash(-0.1f, 0)), (1, Squash(0, 0)))
            .Keys("Damage00", 0.4f, false, (0, Squash(0, 0)), (0.3f, Squash(-0.2f, 0).Turn("Top", -30)), (1, Squash(0, 0))).Same("Damage01", "Damage00").Same("Damage_Down", "Damage00", 0.6f)
            .Keys("Death00", 0.9f, false, (0, Squash(0, 0)), (0.4f, Squash(0.15f, 0.1f)), (1, Squash(-0.5f, -0.32f))).Keys("Spawn", 0.7f, false, (0, Squash(-0.5f, -0.3f)), (0.7f, Squash(0.18f, 0)), (1, Squash(0, 0))).Same("Idle_Battle", "Idle", 1.4f);
        return (bones, s, m);
    }

    static void Spider(BundleWriter bundle)
    {
        var (bones, s, m) = MakeSpider("3d2f4a", "4a3a5a", "c85a7a");
        Save(bundle, "spider", bones, s, m);
    }

    public static (Skeleton, Shape, Motions) MakeSpider(string rearColor, string bodyColor, string mark)
    {
        var bones = new Skeleton().Add("Body", "", 0, 0.55f, 0).Add("Rear", "Body", 0, 0.6f, -0.25f).Add("Head", "Body", 0, 0.52f, 0.3f);
        // Doubled braces survive the interpolation as {0}, which Pair fills with the side. From
        // front to back the hips stand at z 0.24, 0.08, -0.08 and -0.24, with the knees spread
        // wider, from 0.5 to -0.58.
        for (var i = 0; i < 4; i++) bones.Pair($"Leg{i} {{0}}", "Body", 0.2f, 0.56f, 0.24f - i * 0.16f).Pair($"Shin{i} {{0}}", $"Leg{i} {{0}}", 0.72f, 0.92f, 0.5f - i * 0.36f);
        var s = new Shape(bones) { Bone = "Rear" };
        s.With(C(rearColor)).Ball(0, 0.68f, -0.6f, 0.36f, 0.33f, 0.44f, 11, 8).With(C(mark)).Ball(0, 0.86f, -0.6f, 0.12f, 0.17f, 0.2f, 7, 5);
        s.Bone = "Body";
        s.With(C(bodyColor)).Ball(0, 0.55f, 0, 0.25f, 0.2f, 0.3f, 10, 7);
        s.Bone = "Head";
        s.Ball(0, 0.52f, 0.34f, 0.18f, 0.15f, 0.17f, 9, 6);
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
        {
            s.With(C("ff5a4a")).Ball(x * 0.07f, 0.58f, 0.48f, 0.03f, 0.03f, 0.025f, 6, 4).Ball(x * 0.13f, 0.62f, 0.43f, 0.02f, 0.02f, 0.02f, 5, 4);
            s.With(C("e9dcc4")).Tube(new(x * 0.06f, 0.44f, 0.46f), new(x * 0.03f, 0.3f, 0.54f), [(0, 0.03f), (1, 0.002f)], 5);
            var side = x < 0 ? "L" : "R";
            for (var i = 0; i < 4; i++)
            {
                var (hip, knee) = (bones.Place($"Leg{i} {side}"), bones.Place($"Shin{i} {side}"));
                // The knee at 0.92 is higher than both the hip at 0.56 and the foot at 0, which
                // arches the leg. x and side must mean the same side, or the foot would land
                // across the body.
                var foot = new Vector3(x * 1.05f, 0, 0.72f - i * 0.5f);
                s.Bone = $"Leg{i} {side}";
                s.With(C(bodyColor)).Tube(hip, knee, [(0, 0.055f), (1, 0.042f)], 6, $"Shin{i} {side}");
                s.Bone = $"Shin{i} {side}";
                s.With(C("33283f")).Tube(knee, foot, [(0, 0.042f), (0.5f, 0.035f), (1, 0.006f)], 6);
            }
        }
        Pose Crawl(float t, float swing)
        {
            var pose = new Pose { Root = new(0, MathF.Sin(t * MathF.Tau * 2) * 0.02f, 0) }.Turn("Rear", MathF.Sin(t * MathF.Tau) * 4);
            for (var i = 0; i < 4; i++)
                foreach (var side in (ReadOnlySpan<string>)["L", "R"])
                {
                    // The comparison puts L0, R1, L2 and R3 in one step and the other four half a
                    // cycle later, so neighbours on a side alternate.
                    var p = t * MathF.Tau + (i % 2 == 0 == (side == "L") ? 0 : MathF.PI);
                    var out_ = side == "L" ? -1 : 1;
                    // out_ mirrors the turns for the two sides. A leg lifts only while the cosine
                    // is positive, by at most 0.7 * swing, 14 degrees in Walk; a swing of 0 at t 0
                    // gives the standing pose that the keys use.
                    pose.Turn($"Leg{i} {side}", 0, -out_ * MathF.Sin(p) * swing, out_ * MathF.Max(0, MathF.Cos(p)) * swing * 0.7f);
                }
            return pose;
        }
        var rear = Crawl(0, 0).Turn("Body", -26).Turn("Leg0 L", -40).Turn("Leg0 R", -40);
        var bite = Crawl(0, 0).Turn("Body", 14).Turn("Head", 12);
        bite.Root = new(0, -0.05f, 0.35f);
        // On its back; the legs then fold with opposite signs because left and right mirror each
        // other.
        var dead = new Pose { Root = new(0, -0.2f, 0) }.Turn("Body", 0, 0, 180);
        for (var i = 0; i < 4; i++) dead.Turn($"Leg{i} L", 0, 0, -60).Turn($"Leg{i} R", 0, 0, 60).Turn($"Shin{i} L", 0, 0, -40).Turn($"Shin{i} R", 0, 0, 40);
        var m = new Motions(bones, "Body").Keys("Idle01", 2, false, (0, Crawl(0, 0)), (0.3f, rear), (0.6f, rear), (1, Crawl(0, 0))).Add("Idle", 2.4f, true, t => Crawl(t, 1.5f)).Add("Walk", 0.8f, true, t => Crawl(t, 20)).Add("Run", 0.45f, true, t => Crawl(t, 30))
            .Keys("Attack00", 0.95f, false, (0, Crawl(0, 0)), (0.3f, rear), (0.47f, bite), (0.6f, bite), (1, Crawl(0, 0))).Keys("Damage00", 0.4f, false, (0, Crawl(0, 0)), (0.3f, Crawl(0, 0).Turn("Body", -10, 14)), (1, Crawl(0, 0)))
            .Same("Damage01", "Damage00").Same("Damage_Down", "Damage00", 0.6f).Keys("Death00", 1, false, (0, Crawl(0, 0)), (0.6f, dead), (1, dead)).Keys("Spawn", 0.8f, false, (0, new Pose { Root = new(0, 1.2f, 0) }), (0.6f, bite), (1, Crawl(0, 0))).Same("Idle_Battle", "Idle", 1.4f);
        return (bones, s, m);
    }

    // ---- On two legs: the same bones as people, other bodies

    static void Biped(BundleWriter bundle, string name, float size, Action<Shape> paint)
    {
        // Painted on human bones at human size; size reaches only the movements, through
        // Humans.Brute. A painter must therefore keep to the places of Humans.Bones.
        var shape = new Shape(Humans.Bones) { Variety = 0.05f };
        paint(shape);
        Save(bundle, name, Humans.Bones, shape, Humans.Brute(size));
    }

    static void Bandit(Shape s) => Humans.Dressed(s, new("d0a07c", "5a3a34", "a8842f", "33291f", "8f959c", 1.05f, "bandit"), "2a2320", 2);

    public static void Golem(Shape s)
    {
        // Each stone belongs to a single bone and so stays rigid. Stone leaves s.Bone changed,
        // which is why the eyes and the glow on the chest set it again.
        void Stone(string bone, float x, float y, float z, float rx, float ry, float rz, int seed, string color = "8a8f86") { s.Bone = bone; s.With(C(color)).Rock(new(x, y, z), new(rx, ry, rz), seed); }
        Stone(Humans.Hips, 0, 0.95f, 0, 0.26f, 0.2f, 0.22f, 1);
        Stone(Humans.Chest, 0, 1.32f, 0, 0.42f, 0.32f, 0.31f, 2, "959a90");
        Stone(Humans.Head, 0, 1.66f, 0.08f, 0.17f, 0.16f, 0.17f, 3);
        s.Bone = Humans.Head;
        foreach (var x in (ReadOnlySpan<int>)[-1, 1]) s.With(C("ffb347")).Ball(x * 0.065f, 1.68f, 0.235f, 0.03f, 0.024f, 0.02f, 6, 4);
        s.Bone = Humans.Chest;
        s.With(C("ffb347")).Ball(0, 1.34f, 0.27f, 0.08f, 0.1f, 0.05f, 6, 5).With(C("5f8a4a")).Rock(new(-0.22f, 1.58f, -0.05f), new(0.2f, 0.06f, 0.18f), 9).Rock(new(0.26f, 1.55f, 0.02f), new(0.16f, 0.05f, 0.15f), 8);
        foreach (var (side, x) in (ReadOnlySpan<(char, int)>)[('L', -1), ('R', 1)])
        {
            // x in the seed gives the two arms different stones: 3 on the left, 5 on the right.
            Stone($"Bip001 {side} UpperArm", x * 0.42f, 1.32f, 0, 0.15f, 0.2f, 0.15f, 4 + x);
            Stone($"Bip001 {side} Forearm", x * 0.46f, 1.02f, 0.02f, 0.15f, 0.19f, 0.16f, 7 + x);
            Stone($"Bip001 {side} Hand", x * 0.47f, 0.78f, 0.05f, 0.18f, 0.16f, 0.18f, 12 + x, "7d827a");
            Stone($"Bip001 {side} Thigh", x * 0.15f, 0.7f, 0, 0.15f, 0.19f, 0.15f, 15 + x);
            Stone($"Bip001 {side} Calf", x * 0.16f, 0.34f, 0, 0.14f, 0.19f, 0.14f, 20 + x);
            Stone($"Bip001 {side} Foot", x * 0.16f, 0.09f, 0.06f, 0.15f, 0.1f, 0.2f, 25 + x, "7d827a");
        }
    }

    public static void Treant(Shape s)
    {
        var (bark, dark, leaf) = ("6b5138", "523d2a", "5c8a3f");
        s.Bone = Humans.Hips;
        s.With(C(bark)).Tube(new(0, 0.8f, 0), new(0, 1.15f, 0), [(0, 0.2f), (1, 0.19f)], 8, Humans.Spine);
        s.Bone = Humans.Chest;
        s.Tube(new(0, 1.1f, 0), new(0, 1.62f, 0), [(0, 0.19f), (0.5f, 0.27f), (1, 0.16f)], 8);
        s.Bone = Humans.Head;
        s.Tube(new(0, 1.55f, 0), new(0, 1.95f, 0), [(0, 0.17f), (0.5f, 0.16f), (1, 0.1f)], 8);
        foreach (var x in (ReadOnlySpan<int>)[-1, 1]) s.With(C("d8ff7a")).Ball(x * 0.065f, 1.76f, 0.14f, 0.03f, 0.02f, 0.02f, 6, 4);
        s.With(C(dark)).Box(0, 1.66f, 0.15f, 0.14f, 0.03f, 0.03f);
        for (var i = 0; i < 9; i++) { var a = i * 0.7f; s.With(C(i % 2 == 0 ? leaf : "6fa04a")).Rock(new(MathF.Cos(a) * 0.24f, 2.02f + i % 3 * 0.12f, MathF.Sin(a) * 0.24f), new(0.2f, 0.15f, 0.2f), i); }
        foreach (var (side, x) in (ReadOnlySpan<(char, int)>)[('L', -1), ('R', 1)])
        {
            s.Bone = $"Bip001 {side} UpperArm";
            s.With(C(bark)).Tube(new(x * 0.2f, 1.42f, 0), new(x * 0.36f, 1.12f, 0), [(0, 0.1f), (1, 0.07f)], 7, $"Bip001 {side} Forearm").With(C(leaf)).Rock(new(x * 0.3f, 1.5f, 0), new(0.17f, 0.11f, 0.17f), 30 + x);
            s.Bone = $"Bip001 {side} Forearm";
            s.With(C(bark)).Tube(new(x * 0.36f, 1.13f, 0), new(x * 0.42f, 0.84f, 0.03f), [(0, 0.075f), (1, 0.085f)], 7);
            s.Bone = $"Bip001 {side} Hand";
            // The middle finger ends at x 0.44, the outer two at 0.47 and 0.1 to either side in z,
            // so the hand spreads.
            for (var i = -1; i <= 1; i++) s.With(C(dark)).Tube(new(x * 0.42f, 0.86f, 0.03f + i * 0.04f), new(x * (0.44f + MathF.Abs(i) * 0.03f), 0.62f, 0.08f + i * 0.1f), [(0, 0.04f), (1, 0.005f)], 5);
            s.Bone = $"Bip001 {side} Thigh";
            s.With(C(bark)).Tube(new(x * 0.12f, 0.9f, 0), new(x * 0.15f, 0.5f, 0), [(0, 0.12f), (1, 0.1f)], 7, $"Bip001 {side} Calf");
            s.Bone = $"Bip001 {side} Calf";
            s.Tube(new(x * 0.15f, 0.51f, 0), new(x * 0.16f, 0.06f, 0), [(0, 0.1f), (1, 0.13f)], 7);
            s.Bone = $"Bip001 {side} Foot";
            // Four roots about a quarter turn apart, as 1.5 is close to π / 2, run out to 0.01
            // above the ground.
            for (var i = 0; i < 4; i++) { var a = i * 1.5f; s.With(C(dark)).Tube(new(x * 0.16f, 0.08f, 0), new(x * 0.16f + MathF.Cos(a) * 0.26f, 0.01f, MathF.Sin(a) * 0.26f), [(0, 0.07f), (1, 0.006f)], 5); }
        }
    }
}
