/*
 * Builds the monsters of the ent_monster bundle and the objects of the ent_object bundle as
 * meshes, animation sets and text templates, all made in code. Make lists most monsters as a name,
 * a factory and an optional change to the template. All runs the factories in parallel, then
 * passes each finished Creature to Save, one at a time and in list order. Save writes mesh,
 * animations and template under one name, because the template finds the other two as bundle|name.
 * Creature.Of fixes the order within a factory: skeleton, paint, moves. All and Save take the
 * bundle as a parameter, so other figure makers can share them.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Makes the monsters, and the objects in the field that players can use.</summary>
static class Beasts
{
    /// <summary>
    /// Asset names appear twice, once where an asset is added and again inside template and
    /// material text such as ent_object|gate. The text is plain strings that the compiler can't
    /// check, so a renamed asset must be renamed in both places.
    /// </summary>
    public static void Make(Build build)
    {
        var bundle = build.Bundle("ent_monster");
        // The factories run on several threads at once, so an entry must not change anything that
        // another entry reads. That is why each lambda asks for its bones itself instead of taking
        // a skeleton made once for the whole list.
        All(
            bundle,
            "ent_monster",
            (
                "boar",
                () =>
                    Creature.Of(
                        Wild.BoarBones(),
                        (s, b) => Wild.Boar(s, b, Wild.Brown),
                        b => Wild.BoarMoves(b, new(1.4f, 0.72f, 4.2f, 0.44f))
                    ),
                null
            ),
            (
                "wolf",
                () =>
                    Creature.Of(Wild.WolfBones(), (s, b) => Wild.Wolf(s, b, Wild.Grey), b => Wild.WolfMoves(b, new(1.6f, 0.7f, 5, 0.42f))),
                null
            ),
            (
                "slime",
                () =>
                    Creature.Of(
                        Slimes.Bones(),
                        (s, b) => Slimes.Lily(Slimes.Paint(s, b, new("1f5f9a", "4ab8e0", "c8f4ff"))),
                        b => Slimes.Moves(b, 1, 2.8f)
                    ),
                null
            ),
            (
                "spider",
                () =>
                    Creature.Of(
                        Spiders.Bones(),
                        (s, b) => Spiders.Paint(s, b, new("4a3058", "2c2038", "ff6a3a", "b85a8a", "ff5a3a")),
                        b => Spiders.Moves(b, 1.5f / 1.1f, 4.8f / 1.1f)
                    ),
                null
            ),
            (
                "golem",
                () =>
                    Creature.Of(
                        Giants.Bones(),
                        (s, b) => Giants.Golem(s, b, Giants.Hill),
                        b => GiantMoves.Moves(b, 1.2f / 1.6f, 3.4f / 1.6f, 0.9f, 1.1f)
                    ),
                null
            ),
            (
                "treant",
                () =>
                    Creature.Of(
                        Giants.Bones(breadth: 0.85f),
                        (s, b) => Giants.Treant(s, b, Giants.Autumn),
                        b => GiantMoves.Moves(b, 1.1f / 1.25f, 3.6f / 1.25f, 0.7f)
                    ),
                null
            ),
            ("warden", () => Creature.Of(Keeper.Bones(), Keeper.Paint, b => Keeper.Moves(b, 1.2f / 2, 3.6f / 2, 0.9f)), Fireflies),
            // Monsters with names of their own, and beasts that the wilds have changed.
            (
                "gorse",
                () =>
                    Creature.Of(
                        Wild.BoarBones(),
                        (s, b) =>
                        {
                            // The gorse shares the boar's skeleton and moves and differs by its
                            // colours and by what Gorse adds. The boar is painted first, and Gorse
                            // then works on the same shape.
                            Wild.Boar(s, b, new("4a443e", "7a7066", "2c2824", "a88a78", "2c2724", "ffd42a"));
                            Wild.Gorse(s);
                        },
                        b => Wild.BoarMoves(b, new(1.4f / 1.7f, 0.9f, 4.8f / 1.7f, 0.52f))
                    ),
                null
            ),
            (
                "briar",
                () =>
                    Creature.Of(
                        Wild.WolfBones(),
                        (s, b) =>
                        {
                            // As with the gorse, the common beast is painted first and the extra
                            // parts go on the same shape after it.
                            Wild.Wolf(s, b, new("2c3a34", "4f5f52", "a8a888", "1c2420", "ff4a3a"));
                            Wild.Briars(s);
                        },
                        b => Wild.WolfMoves(b, new(1.7f / 1.2f, 0.72f, 5.2f / 1.2f, 0.42f))
                    ),
                null
            ),
            (
                "spinner",
                () =>
                    Creature.Of(
                        Spiders.Bones(),
                        (s, b) => Spiders.Paint(s, b, new("8a98a8", "d8dee4", "4af0c0", "5a6a80", "7affd8"), 3000),
                        b => Spiders.Moves(b, 1.3f / 2.1f, 4.6f / 2.1f)
                    ),
                null
            ),
            (
                "sleeper",
                () =>
                    Creature.Of(
                        Giants.Bones(),
                        (s, b) => Giants.Golem(s, b, new("98a4ac", "7a868e", "5a646c", "5f8a6a", "9fe4ff", "", "", ""), 1500),
                        b => GiantMoves.Moves(b, 1.1f / 1.1f, 3.2f / 1.1f, 0.9f)
                    ),
                null
            ),
            ("post", () => Creature.Of(TrainingPost.Bones(), TrainingPost.Paint, TrainingPost.Moves), null),
            (
                "mossback",
                () =>
                    Creature.Of(
                        Giants.Bones(breadth: 1.1f),
                        (s, b) => Giants.Golem(s, b, new("66705a", "4f5a48", "333d32", "9ac83c", "a8ff5a", "3c4a30", "", ""), 2400),
                        b => GiantMoves.Moves(b, 1.1f / 1.9f, 3.2f / 1.9f, 0.9f)
                    ),
                null
            ),
            (
                "blighted",
                () =>
                    Creature.Of(
                        Giants.Bones(breadth: 0.85f),
                        (s, b) =>
                            Giants.Treant(s, b, new("5a5658", "38343a", "6a5a7a", "e07aff", ["6a3a7a", "8a4a8a", "4a2c58", "a85a7a"])),
                        b => GiantMoves.Moves(b, 1.1f / 1.6f, 3.6f / 1.6f, 0.7f)
                    ),
                null
            ),
            (
                "nameless",
                () =>
                    Creature.Of(
                        Giants.Bones(),
                        (s, b) => Giants.Golem(s, b, new("5c5458", "443e42", "2c282c", "4a3a34", "ff5a2a", "1c1618", "", "")),
                        b => GiantMoves.Moves(b, 1.2f / 2.6f, 3.6f / 2.6f, 0.9f, 1.3f)
                    ),
                null
            )
        );
        // The human figures are saved one by one, after the parallel list is done. They leave out
        // the bundle name, so Save uses its default, ent_monster, and gives them the same extra
        // idle handling as the beasts.
        Save(
            bundle,
            "bandit",
            Creature.Of(Humans.Bones, (s, _) => Humans.Dressed(s, Humans.Bandit.Look, Humans.Bandit.Face), _ => Humans.Brute(1))
        );
        Save(
            bundle,
            "blade",
            Creature.Of(Humans.Bones, (s, _) => Humans.Dressed(s, Humans.HiredBlade.Look, Humans.HiredBlade.Face), _ => Humans.Brute(1))
        );
        // Digger and Varrow are passed as method groups, so their parameters must stay Shape and
        // Skeleton to fit what Creature.Of expects of a painter, although neither reads the
        // skeleton.
        Save(bundle, "digger", Creature.Of(Humans.Bones, Digger, _ => Humans.Brute(1)));
        Save(bundle, "varrow", Creature.Of(Humans.Bones, Varrow, _ => Humans.Brute(1)));

        // Things to gather flash now and then, so that players find them in the grass.
        const string Findable = "  +ShaderRimBlingBling BlingDurationTime=0.9 StartValue=0.1 BlingValue=3\n";
        // Findable starts with two spaces because indentation sets the nesting in template text,
        // and two spaces is the depth right below the root node.
        var things = build.Bundle("ent_object");
        Models.Still(
            things,
            "herb",
            s =>
            {
                // Nine leaves grow from one point, 0.7 radians apart. The last stands at 5.6 of
                // the 6.28 radians in a full turn, so none falls on the first. Tip heights repeat
                // in threes: 0.35, 0.47, 0.59.
                for (var i = 0; i < 9; i++)
                {
                    var a = i * 0.7f;
                    s.With(C(i % 2 == 0 ? "5f9e4a" : "78b858"))
                        .Tube(
                            new(0, 0, 0),
                            new(MathF.Cos(a) * 0.35f, 0.35f + i % 3 * 0.12f, MathF.Sin(a) * 0.35f),
                            [(0, 0.02f), (0.5f, 0.05f), (1, 0.004f)],
                            5,
                            flat: 0.3f
                        );
                }
                // Four stems stand about a quarter turn apart. Each flower repeats the x and z of
                // its stem's end, with its centre 0.03 above it, so the two must be changed
                // together.
                for (var i = 0; i < 4; i++)
                {
                    var a = i * 1.6f;
                    s.With(C("6b4a8c"))
                        .Tube(new(0, 0, 0), new(MathF.Cos(a) * 0.15f, 0.55f, MathF.Sin(a) * 0.15f), [(0, 0.012f), (1, 0.01f)], 4)
                        .With(C("c79bff"))
                        .Ball(MathF.Cos(a) * 0.15f, 0.58f, MathF.Sin(a) * 0.15f, 0.065f, 0.05f, 0.065f, 7, 5);
                }
            },
            "ent_object",
            more: Findable
        );
        Models.Still(
            things,
            "drowsecap",
            s =>
            {
                // The mushrooms wind outwards and shrink as they go: the first is the tallest and
                // stands in the middle, and each next one is 1.3 radians further round.
                for (var i = 0; i < 5; i++)
                {
                    var (sine, cosine) = MathF.SinCos(i * 1.3f);
                    // For i = 0 this gives 0 away and 0.44 high, for i = 4 it gives 0.28 away and
                    // 0.2 high. More than seven mushrooms would bring the height below zero.
                    var (away, high) = (i * 0.07f, 0.44f - i * 0.06f);
                    // The stem's top is 1.4 times as far out as its foot, so the stems lean
                    // outwards. The cap and its pale spot repeat that factor to stay on the stem.
                    s.With(C("e6dcee"))
                        .Tube(
                            new(sine * away, 0, cosine * away),
                            new(sine * away * 1.4f, high, cosine * away * 1.4f),
                            [(0, 0.04f), (1, 0.03f)],
                            6
                        )
                        .With(C(i % 2 == 0 ? "8a5ac8" : "a878e0"))
                        .Ball(sine * away * 1.4f, high, cosine * away * 1.4f, 0.17f - i * 0.014f, 0.1f, 0.17f - i * 0.014f, 10, 6)
                        .With(C("f0e4ff"))
                        .Ball(sine * away * 1.4f + 0.05f, high + 0.07f, cosine * away * 1.4f, 0.03f, 0.02f, 0.03f, 5, 4);
                }
            },
            "ent_object",
            more: Findable
        );
        Models.Still(
            things,
            "ore",
            s =>
            {
                // The last argument runs from 5 to 8, so that each rock is made from a different
                // number.
                for (var i = 0; i < 4; i++)
                    s.With(C("7d8088"))
                        .Rock(new(MathF.Cos(i * 1.9f) * 0.3f, 0.22f, MathF.Sin(i * 1.9f) * 0.3f), new(0.4f, 0.34f, 0.38f), i + 5);
                // Seven crystals start at height 0.35, among the rocks, and lean outwards from
                // radius 0.25 to 0.42. Their tips reach 0.8, 0.9 or 1, in turn. Steps of 0.95
                // radians end at 5.7, short of a full turn.
                for (var i = 0; i < 7; i++)
                {
                    var a = i * 0.95f;
                    s.With(C("6fe0ff"))
                        .Tube(
                            new(MathF.Cos(a) * 0.25f, 0.35f, MathF.Sin(a) * 0.25f),
                            new(MathF.Cos(a) * 0.42f, 0.8f + i % 3 * 0.1f, MathF.Sin(a) * 0.42f),
                            [(0, 0.07f), (0.7f, 0.05f), (1, 0.002f)],
                            5
                        );
                }
            },
            "ent_object",
            more: Findable
        );
        // The pot gets no Findable line, so it doesn't flash as the things to gather do.
        Models.Still(things, "soup_pot", Camp.Pot, "ent_object");
        // Each kind of quest place has a template of its own, because pooled objects keep the components that were added to them.
        foreach (var place in new[] { "area", "lookout", "trap" })
            things.Add("template", place, $"Node {place}\n");
        // A flattened tube that widens upwards, with a gap and a ball below it, has the form of an
        // exclamation mark. The mesh stands on the origin and is added without a template.
        Models.Add(
            things,
            new Shape()
                .With(Color.White)
                .Tube(new(0, 0.22f, 0), new(0, 0.78f, 0), [(0, 0.045f), (0.75f, 0.11f), (1, 0.1f)], 10, flat: 0.7f)
                .Ball(0, 0.08f, 0, 0.075f, 0.075f, 0.055f)
                .ToMesh("quest_mark")
        );
        Barriers.Make(things);
        Forts.Make(things);
        var gate = new Shape();
        // Thirteen stones make twelve steps of 15 degrees, so the first and last land exactly on
        // the two feet of the arch, at x 1.75 and -1.75 and y 0.5. The middle stone, i = 6, is
        // centred at x 0 and y 3.1. Dividing by 13 would leave the left foot short.
        for (var i = 0; i < 13; i++)
        {
            var a = MathF.PI * i / 12;
            // Each box is drawn round its own centre, and Move puts it on the arch. The roll is in
            // degrees while the angle is in radians, hence the factor. It turns each stone along
            // with the curve.
            gate.With(C(i % 2 == 0 ? "8b8f9c" : "7a7e8c"))
                .Move(MathF.Cos(a) * 1.75f, 0.5f + MathF.Sin(a) * 2.6f, 0, roll: a * Maths.RadToDeg)
                .Box(0, 0, 0, 0.55f, 0.7f, 0.6f);
        }
        // Home ends the placing of the last stone, so that the two foot blocks and the golden ball
        // are measured from the middle of the gate again.
        gate.Home()
            .With(C("6d7180"))
            .Box(-1.8f, 0.2f, 0, 1, 0.4f, 1.1f)
            .Box(1.8f, 0.2f, 0, 1, 0.4f, 1.1f)
            .With(C("ffd27a"))
            .Ball(0, 3.3f, 0.28f, 0.16f, 0.16f, 0.08f);
        // The portal template below refers to this mesh as gate, and to the next one as veil, a
        // name that Whirl sets itself.
        Models.Add(things, gate.ToMesh("gate"));
        Models.Add(things, Whirl());
        // The portal's light is small until a hero comes near.
        var light = new Skeleton().Add("veil", "", 0, 1.65f, 0);
        light.Soft.Add("veil");
        // The empty pose is the veil at its full size, so the figures for Size are changes from
        // that: shut takes 0.62 off width and height, and wide adds 0.08.
        var (shut, wide, open) = (new Pose().Size("veil", -0.62f, -0.62f, 0), new Pose().Size("veil", 0.08f, 0.08f, 0), new Pose());
        // Open starts from the pose that Idle holds, so the veil doesn't jump. It grows a little
        // too large at 0.7 of the clip, which is 0.77 of its length of 1.1, and then settles at
        // full size.
        new Motions(light, "veil")
            .Add("Idle", 1, true, _ => shut)
            .Keys("Open", 1.1f, false, (0, shut), (0.7f, wide), (1, open))
            .Save(things, "portal", "Idle", "portal");
        // The size here must match the 64 by 64 pixels that Flow fills. The texture has to repeat,
        // because the disc's texture places run up to 3.8 and the template scrolls them further.
        things.Add("texture", "flow", writer => AssetFiles.WriteTexture(writer, 64, 64, Flow(), repeat: true));
        // The two materials differ only in name and colour. The template puts whirl on the veil
        // and whirl_before on the smaller disc in front of it.
        foreach (var (name, color) in new[] { ("whirl", "8fd8ff"), ("whirl_before", "d8c8ff99") })
            things.Add(
                "material",
                name,
                $"shader Standard\ncolor {color}\ntexture ent_object|flow\n_Glow 1.6\n_RimPower 0\nkeyword Transparent\nkeyword TwoSided\n"
            );
        // Indentation decides what belongs to what. The node called veil must keep the name of the
        // bone in the portal's animation set and stay below the node with the Animator, or the
        // opening wouldn't move it. The disc called before is a child of veil, so it grows and
        // shrinks with it.
        things.Add(
            "template",
            "portal",
            "Node portal\n  Node model\n    +Animator Set=ent_object|portal\n    +BasePortalController\n    Mesh stone Mesh=ent_object|gate SharedMaterials=ent_common|figure\n    Mesh veil at=0,1.65,0 Mesh=ent_object|veil CastsShadow=false SharedMaterials=ent_object|whirl\n      +UVScrollScript uvAnimationRate=0.06,-0.3\n      Mesh before at=0,0,0.1 scale=0.8 Mesh=ent_object|veil CastsShadow=false SharedMaterials=ent_object|whirl_before\n        +ShaderUVTwirl SpeedValue=0.6\n        +AnimatedUVs_Curve length=2.4 loopType=PingPong easingType=easeInOutSine curveV=\"0:0 1:0.35\"\n        +CustomRenderQueue renderQueue=1\n    Particles sparks at=0,0.4,0 Loop=true Shape=Box BoxSize=2.4,0.2,0.3 StartSpeed=0.9 Life=2 Rate=16 StartSize=0.1 EndSize=0.02 StartColor=8fd8ff EndColor=8fd8ff00\n"
        );
    }

    /// <summary>A disc whose texture spirals inwards.</summary>
    static Mesh Whirl()
    {
        // The grid has 33 points on each of 7 rings. The extra column lies on the first one but
        // has a texture place 3 further on, so the last segment doesn't run the texture backwards.
        const int around = 32,
            rings = 6;
        var mesh = new Mesh { Name = "veil" };
        var (places, uvs, colors, faces) = (new List<Vector3>(), new List<Vector2>(), new List<uint>(), new List<int>());
        for (var ring = 0; ring <= rings; ring++)
        for (var i = 0; i <= around; i++)
        {
            // The cast comes before the division, since whole numbers would give 0 for every ring
            // but the last. The radius then runs from 0 to 1, and the disc is 1.5 wide from centre
            // to rim.
            var (radius, (sine, cosine)) = ((float)ring / rings, MathF.SinCos(i * MathF.Tau / around));
            places.Add(new Vector3(cosine, sine, 0) * radius * 1.5f);
            // The texture goes round three times, and a whole number is needed for the seam to
            // close. The 0.8 shifts it further round towards the rim, which bends the strands into
            // a spiral.
            uvs.Add(new(i * 3f / around + radius * 0.8f, MathF.Sqrt(radius) * 1.4f));
            // The colour is white with its opacity in the top byte: 165 at the centre, rising to
            // 255 at the rim.
            colors.Add(0x00ffffff | (uint)(255 - 90 * (1 - radius)) << 24);
            // The last ring and the last column only close the cells before them; starting a cell
            // there would point past the grid or join the wrong rows. The first cell gives 0, 33,
            // 34 and 0, 34, 1. On the inner ring the second triangle has no area, because its
            // inner points all lie at the centre.
            if (ring < rings && i < around)
                faces.AddRange([
                    ring * (around + 1) + i,
                    (ring + 1) * (around + 1) + i,
                    (ring + 1) * (around + 1) + i + 1,
                    ring * (around + 1) + i,
                    (ring + 1) * (around + 1) + i + 1,
                    ring * (around + 1) + i + 1,
                ]);
        }
        (mesh.Positions, mesh.TexturePlaces, mesh.Colors, mesh.Triangles) = ([.. places], [.. uvs], [.. colors], [.. faces]);
        // The disc is flat in x and y, so each point has the same normal. There must be as many
        // normals as positions.
        mesh.Normals = [.. places.Select(_ => Vector3.UnitZ)];
        // The bounds are fitted after the positions are in place, since they depend on them.
        mesh.FitBounds();
        return mesh;
    }

    /// <summary>A tileable texture of bright strands.</summary>
    static byte[] Flow()
    {
        // Four bytes for each pixel: red, green, blue and opacity.
        var pixels = new byte[64 * 64 * 4];
        for (var i = 0; i < 64 * 64; i++)
        {
            // The whole-number division gives the row and the remainder the column. Both are
            // scaled so that one texture width is one full turn.
            var (x, y) = (i % 64 * MathF.Tau / 64, i / 64 * MathF.Tau / 64);
            // The texture tiles because x and y enter the sines only in whole multiples, here 1
            // and 2; a factor such as 1.5 would show a seam. The wave is moved into 0 to 1, and
            // the power thins the bright strands: 0.5 falls to about 0.18 while 1 stays 1. All
            // bytes stay in range, with opacity from 95 to 245.
            var strand = MathF.Pow(0.5f + 0.5f * MathF.Sin(x * 2 + MathF.Sin(y) * 1.6f + MathF.Sin(x + y * 2)), 2.5f);
            (pixels[i * 4], pixels[i * 4 + 1], pixels[i * 4 + 2], pixels[i * 4 + 3]) = (
                (byte)(90 + 165 * strand),
                (byte)(150 + 105 * strand),
                255,
                (byte)(95 + 150 * strand)
            );
        }
        return pixels;
    }

    /// <summary>The Digger: a dead man who dug for the hills' hearts. Roots hold him together, and he still has his shovel.</summary>
    static void Digger(Shape shape, Skeleton bones)
    {
        var (bark, moss) = (C("5e4630"), C("6f9a3e"));
        // The with expressions make changed copies, so the ordinary bandit keeps his look. The
        // shovel is drawn along z, from the grip at -0.36 to the blade's tip at 0.92. Its lambda
        // is static and can't capture bark or moss, so it makes its own colours.
        Humans.Dressed(
            shape,
            Humans.Bandit.Look with
            {
                Cloth = "55603c",
                Trim = "8a7a4a",
                Leather = "3a3024",
                Metal = "6a6e5e",
            },
            Humans.Bandit.Face with
            {
                Skin = "8f9c74",
                Hair = "3f5a2c",
                Eyes = "c8ff6a",
            },
            static shovel =>
                shovel
                    .With(C("7a5638"))
                    .Tube(new(0, 0, -0.35f), new(0, 0, 0.62f), [(0, 0.018f), (1, 0.018f)], 7)
                    .Tube(new(-0.07f, 0, -0.36f), new(0.07f, 0, -0.36f), [(0, 0.018f), (1, 0.018f)], 7)
                    .With(C("7d828a"))
                    .Tube(new(0, 0, 0.58f), new(0, 0.02f, 0.92f), [(0, 0.05f), (0.15f, 0.12f), (0.7f, 0.11f), (1, 0.02f)], 8, flat: 0.2f)
        );
        // Each root winds up a limb and ends in a leaf.
        foreach (
            var (bone, x, from, to, wide, turns) in (ReadOnlySpan<(string, float, float, float, float, float)>)
                [
                    (Humans.Calf('L'), -0.1f, 0.12f, 0.46f, 0.085f, 1.4f),
                    (Humans.Calf('R'), 0.1f, 0.1f, 0.4f, 0.085f, 1.2f),
                    (Humans.Thigh('R'), 0.1f, 0.54f, 0.84f, 0.11f, 1),
                    (Humans.Chest, 0, 1.1f, 1.42f, 0.19f, 1.1f),
                ]
        )
        {
            // Nine pieces need ten points, so At is called with 0 up to and including Parts.
            const int Parts = 9;
            Vector3 At(int i)
            {
                // The root makes the given number of turns over its whole length. Adding from * 9
                // starts each root at a different angle, so that they don't all wind alike.
                var (s, c) = MathF.SinCos(i * turns * MathF.Tau / Parts + from * 9);
                // Height rises evenly between the two ends. The root with x 0 is the one round the
                // chest, and its depth is cut to 0.74, as a chest is less deep than wide; limbs
                // get a full circle.
                return new(x + s * wide, from + (to - from) * i / Parts, c * wide * (x == 0 ? 0.74f : 1));
            }
            // Each piece starts as thick as the one before it ended: 0.026 to 0.0245, then 0.0245
            // to 0.023, down to 0.0125. Changing one of the two starting figures alone would leave
            // steps in the root.
            for (var i = 0; i < Parts; i++)
                shape.With(bark, bone).Tube(At(i), At(i + 1), [(0, 0.026f - i * 0.0015f), (1, 0.0245f - i * 0.0015f)], 5);
            var end = At(Parts);
            // The leaf names no bone and relies on the one set for the root just before, so it
            // moves with the same limb.
            shape.With(moss).Tube(end, end + new Vector3(0.05f, 0.13f, 0.05f), [(0, 0.01f), (0.5f, 0.05f), (1, 0.004f)], 6, flat: 0.3f);
        }
        // Plants that grow on his shoulder.
        for (var i = 0; i < 6; i++)
        {
            // Six shoots at 1.05 radians, about a sixth of a turn each, spread from a single
            // point. They are bound to the chest, so they don't follow the arm.
            var (s, c) = MathF.SinCos(i * 1.05f);
            shape
                .With(i % 2 == 0 ? moss : C("8ab84e"), Humans.Chest)
                .Tube(
                    new(-0.17f, 1.45f, -0.02f),
                    new(-0.17f + s * 0.14f, 1.6f + i % 3 * 0.05f, -0.02f + c * 0.12f),
                    [(0, 0.012f), (0.6f, 0.04f), (1, 0.004f)],
                    5,
                    flat: 0.3f
                );
        }
    }

    /// <summary>Varrow, the bandits' captain, who wears the glowing stone hearts that he trades in.</summary>
    static void Varrow(Shape shape, Skeleton bones)
    {
        // Only the listed values differ from the ordinary bandit. Breadth widens the body, and the
        // face keeps all but its hair colour.
        Humans.Dressed(
            shape,
            Humans.Bandit.Look with
            {
                Cloth = "23304e",
                Trim = "c83a34",
                Leather = "2a2028",
                Metal = "d8b060",
                Breadth = 1.12f,
            },
            Humans.Bandit.Face with
            {
                Hair = "8a8a90",
            }
        );
        // The five stones run slantwise over the chest, from x -0.13 and y 1.42 to x 0.13 and y
        // 1.2. The sine moves them slightly in depth so that the row isn't quite straight.
        for (var i = 0; i < 5; i++)
            shape
                .With(C("ff7434"), Humans.Chest, 0.8f)
                .Ball(-0.13f + i * 0.065f, 1.42f - i * 0.055f, 0.155f + MathF.Sin(i * 0.8f) * 0.012f, 0.028f, 0.032f, 0.022f, 6, 4);
        // The glow given to With stays on the shape, so it is cleared before the shape is handed
        // back.
        shape.Glow = 0;
    }

    /// <summary>
    /// This works by adding to the end of the text from Save, which closes with a line break. Four
    /// spaces put the particles beside the skin, under the model node.
    /// </summary>
    static string Fireflies(string template) =>
        template
        + "    Particles fireflies at=0,2,0 Loop=true Shape=Box BoxSize=2.2,1.2,2 StartSpeed=0.25 Life=2.6 Rate=7 StartSize=0.09 EndSize=0.02 StartColor=7affd8 EndColor=7affd800\n";

    /// <summary>Makes several figures in parallel and saves them in their given order.</summary>
    public static void All(
        BundleWriter bundle,
        string bundleName,
        params (string Name, Func<Creature> Make, Func<string, string>? Change)[] wanted
    )
    {
        // ToList waits for all the factories before anything is saved, and only the calling thread
        // writes to the bundle. AsOrdered keeps the results in list order; without it Zip could
        // pair a name with another figure. If a factory throws, the error arrives as an
        // AggregateException and no figure of this call is saved.
        foreach (var (one, creature) in wanted.Zip(wanted.AsParallel().AsOrdered().Select(one => one.Make()).ToList()))
            Save(bundle, one.Name, creature, bundleName, one.Change);
    }

    /// <summary>Saves a figure's mesh, animations and template under the same name.</summary>
    public static void Save(
        BundleWriter bundle,
        string name,
        Creature creature,
        string bundleName = "ent_monster",
        Func<string, string>? change = null
    )
    {
        Models.Add(bundle, creature.Shape.ToMesh(name));
        // Only monsters get these additions; mounts, pets and shapes pass another bundle name.
        // They change the creature's own Moves and must come before Moves.Save below, or they
        // would be missing from the saved set.
        if (bundleName == "ent_monster")
        {
            creature.Moves.Feint("Skill00", "Attack00", 0.3f, 0.9f);
            // A monster that stands idle for long plays a pastime, and then lies down if it has a clip for that.
            var sleeps = creature.Moves.Names.Contains("Idle02");
            // The link to Idle01 takes 0.9 if a lying clip follows and 2.6 if not. A figure with
            // Idle02 needs Idle01 as well, since the second link starts from it.
            if (creature.Moves.Names.Contains("Idle01"))
                creature.Moves.Then("Idle", "Idle01", sleeps ? 0.9f : 2.6f);
            if (sleeps)
                creature.Moves.Then("Idle01", "Idle02", 0.92f);
        }
        creature.Moves.Save(bundle, name, "Idle", name);
        // FollowsGround is set when the first bone is called Body, so renaming or reordering bones
        // can drop it without an error. The skeleton must have at least one bone. The bones are
        // written at a depth of four spaces, level with the skin, and other code edits this text
        // by its lines and node names.
        var template =
            $"Node {name}\n  Node model\n    +Animator Set={bundleName}|{name}{(creature.Bones.Bones[0].Name == "Body" ? " FollowsGround=true" : "")}\n{Humans.Tree(creature.Bones, 4)}    Skin body Mesh={bundleName}|{name} SharedMaterials=ent_common|figure\n";
        // The change sees the whole finished text and returns what is stored in its place; null
        // stores the text as it is.
        bundle.Add("template", name, change is null ? template : change(template));
    }
}

/// <summary>A finished figure: skeleton, mesh and animations.</summary>
sealed record Creature(Skeleton Bones, Shape Shape, Motions Moves)
{
    /// <summary>
    /// The shape, the painter and the moves all get the same skeleton object. The moves are made
    /// last, so they see anything that painting did to the bones.
    /// </summary>
    public static Creature Of(Skeleton bones, Action<Shape, Skeleton> paint, Func<Skeleton, Motions> moves)
    {
        var shape = new Shape(bones);
        paint(shape, bones);
        return new(bones, shape, moves(bones));
    }
}
