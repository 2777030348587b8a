/*
 * Builds the bundles for mounts, pets and the shapes a hero can take, mostly by handing factories
 * to Beasts.All, which makes the figures in parallel and saves them. Mount wraps a beast's painter
 * to add a saddle and edits the template to scale the beast and seat a rider. Leaps and Runners
 * add clips to a beast's moves, and BigHead enlarges a node. Champion writes its mesh and template
 * itself, since it has no animations to save. Mount and BigHead edit the text that Beasts.Save
 * writes, so its layout and node names must stay in step with them.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Makes a hero's companions: mounts, pets, and the shapes that a hero can take.</summary>
static class Companions
{
    public static void Make(Build build)
    {
        // The third figure for the moves is divided by the mount's size, 7.5 / 1.15 and 8.5 / 1.4,
        // because Mount scales the whole model by that size. Change both together. The skeletons
        // are made here, before the parallel work, and each mount has its own.
        Beasts.All(
            build.Bundle("ent_mount"),
            "ent_mount",
            Mount(
                "ride_boar",
                1.15f,
                0.33f,
                0.31f,
                0.67f,
                "8a2f2a",
                Wild.BoarBones(),
                (s, b) => Wild.Boar(s, b, new("3c3a44", "6a6470", "d8d0c0", "8a7a78", "2a2830", "ff7a3a"), 1800),
                b => Wild.BoarMoves(b, new(1.6f, 0.7f, 7.5f / 1.15f, 0.4f, 0.16f))
            ),
            Mount(
                "ride_wolf",
                1.4f,
                0.62f,
                0.16f,
                0.86f,
                "35507a",
                Wild.WolfBones(),
                (s, b) => Wild.Wolf(s, b, new("98a2bc", "b8bece", "e2ded6", "5c6a8c", "6ad8ff"), 2200),
                b => Wild.WolfMoves(b, new(1.6f, 0.7f, 8.5f / 1.4f, 0.4f, 0.16f))
            )
        );
        // Pets must keep up with a hero on short legs, so their feet slide a little.
        Beasts.All(
            build.Bundle("ent_pet"),
            "ent_pet",
            (
                "dollop",
                () =>
                    Creature.Of(
                        Slimes.Bones(),
                        (s, b) => Slimes.Sprout(Slimes.Paint(s, b, new("c8487a", "ff9abc", "fff0f4"))),
                        b => Leaps(Slimes.Moves(b, 2, 7))
                    ),
                null
            ),
            (
                "pup",
                () =>
                    Creature.Of(
                        Wild.WolfBones(),
                        (s, b) => Wild.Wolf(s, b, new("b06a34", "d89a58", "f8e8c8", "6a3a20", "3a2a1a"), 1900),
                        b => Leaps(Wild.WolfMoves(b, new(2, 0.5f, 7.5f, 0.3f, 0.16f)))
                    ),
                BigHead
            ),
            (
                "weaver",
                () =>
                    Creature.Of(
                        Spiders.Bones(),
                        (s, b) => Spiders.Paint(s, b, new("3f8a96", "2f6a7a", "ffe27a", "8ad8d0", "fff0a0"), 1050),
                        b => Leaps(Spiders.Moves(b, 2, 8))
                    ),
                BigHead
            )
        );
        // The runners go into the pets' bundle, so their names must differ from those of the pets.
        Runners(build.Bundle("ent_pet"));

        var shapes = build.Bundle("ent_shape");
        // Class ids start at 1, and the upper end must match the number of entries in Champions.
        for (var c = 1; c <= 4; c++)
            Champion(shapes, c);
        // Naming ent_shape makes the templates point to this bundle and keeps Save from adding the
        // monsters' idle links.
        Beasts.All(
            shapes,
            "ent_shape",
            (
                "oak",
                () =>
                    Creature.Of(
                        Giants.Bones(breadth: 0.85f),
                        (s, b) =>
                            Giants.Treant(s, b, new("8a6a4a", "5a4434", "6f9a3c", "ffe27a", ["4f8a34", "7ab04a", "3f7030", "a8c85a"])),
                        b => GiantMoves.Moves(b, 1.6f, 5.2f, 0.45f)
                    ),
                null
            ),
            (
                "hill",
                () =>
                    Creature.Of(
                        Giants.Bones(),
                        (s, b) => Giants.Golem(s, b, Giants.Hill, 1700),
                        b => GiantMoves.Moves(b, 1.6f, 5.2f, 0.45f)
                    ),
                null
            )
        );
        // First throws if none of the townsfolk is called druid, which stops the build here.
        var druid = Humans.Townsfolk.First(one => one.Name == "druid");
        // The figure wears the townsman's look and face but moves with Guise. The bundle name has
        // to be given, because Save would otherwise treat the figure as a monster and refer to
        // ent_monster in its template.
        Beasts.Save(
            shapes,
            "druid",
            Creature.Of(Humans.Bones, (s, _) => Humans.Dressed(s, druid.Look, druid.Face), _ => Humans.Guise(1)),
            "ent_shape"
        );
    }

    /// <summary>
    /// The order matters: an entry's index is the class id less one, so class 1 is the slayer. The
    /// name is used for both the mesh and the template.
    /// </summary>
    static readonly (string Name, Humans.Look Look)[] Champions =
    [
        ("ChaosHero_slayer", new("2a2440", "ffb84a", "1c1a26", "e8d8b0", 1, "slayer")),
        ("ChaosHero_wizard", new("5a2a7a", "ffd87a", "2a2038", "e0c8ff", 0.95f, "wizard")),
        ("ChaosHero_berserker", new("7a2a22", "ffa04a", "2a1c18", "c8b8a8", 1.3f, "berserker")),
        ("ChaosHero_ranger", new("1f5a5a", "c8ff9a", "24302a", "c0e0c8", 1, "ranger")),
    ];

    /// <summary>A heroic shape for one class. Its mesh is skinned to the hero's own bones, weapon included.</summary>
    static void Champion(BundleWriter bundle, int classId)
    {
        // The same shift by one picks the face, the first in the row for that class.
        var (name, look) = Champions[classId - 1];
        var shape = new Shape(Humans.Bones) { Variety = 0.03f };
        Humans.Dressed(shape, look, Humans.Faces[classId - 1][0]);
        // The pauldrons and the gem that follow are bound to the chest, so this comes after the
        // body is dressed and before the hands are chosen.
        shape.Bone = Humans.Chest;
        // The value is the side of the body, -1 for the left and 1 for the right.
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
            Humans.Pauldron(shape, x, look.Breadth, 0.125f, 4, C(look.Metal), C(look.Trim));
        // The depth grows with the breadth so that the gem stays on the front of a wide chest:
        // 0.142 for breadth 1 and about 0.185 for the berserker's 1.3.
        shape.With(C(look.Trim), glow: 0.6f).Ball(0, 1.34f, 0.142f * look.Breadth, 0.026f, 0.036f, 0.02f, 8, 6);
        // Class 1 holds a pair, while the others hold one weapon, in the right hand or, for class
        // 4, in the left. The bone and the sign of x must change together, or the weapon would
        // follow the wrong hand.
        if (classId == 1)
            Weapons.Pair(shape, 5);
        else
        {
            var left = classId == 4;
            shape.Bone = left ? "B_LeftHand" : "B_RightHand";
            Weapons.Paint(shape, classId, 5, new(left ? -0.28f : 0.28f, 0.84f, 0.02f));
        }
        Models.Add(bundle, shape.ToMesh(name));
        // The template is a lone skin without an Animator or bones, unlike those that Beasts.Save
        // writes.
        bundle.Add("template", name, $"Skin {name} Mesh=ent_shape|{name} SharedMaterials=ent_common|figure\n");
    }

    /// <summary>Adds a greeting: a leap and the landing.</summary>
    static Motions Leaps(Motions moves)
    {
        // The turn is applied to the bone called Body, so these clips are meant for skeletons that
        // have one.
        static Pose At(float height, float pitch, float loose) =>
            new Pose { Loose = loose }
                .Up(0, height, 0)
                .Turn("Body", pitch);
        // Key times are shares of a clip, not its own units: Fly has a length of 0.5, yet its keys
        // run to 1, and its key at 0.25 falls at 0.125. Landing starts near the height where Fly
        // ends, dips to -0.07 to take the weight, and ends with no offset, so that Idle can follow
        // smoothly.
        return moves
            .Keys("Fly", 0.5f, false, (0, At(-0.05f, 4, 0)), (0.25f, At(0.1f, -16, 0.7f)), (0.65f, At(0.22f, -4, 1)), (1, At(0.17f, 8, 1)))
            .Keys("Landing", 0.6f, false, (0, At(0.13f, 10, 0.8f)), (0.25f, At(-0.07f, 6, 0)), (0.6f, At(0.02f, -2, 0)), (1, At(0, 0, 0)))
            .Then("Landing", "Idle", 0.9f);
    }

    // Enlarges the head, as young animals have it.
    static string BigHead(string template) => template.Replace("Node \"Head\"", "Node \"Head\" scale=1.45");

    /// <summary>A cloth over a beast's back that hangs down on both sides and widens towards the shoulders.</summary>
    static void Drape(Shape shape, float height, float radius, float from, float to, float reach)
    {
        const int folds = 14;
        for (var i = 0; i < folds; i++)
        {
            // Fold 0 to 14 becomes -1 to 1 and then an angle from straight up, so fold 7 is the
            // top of the back. A reach of 1.78 radians is about 102 degrees, so the edges hang
            // past the widest point and curve in a little. The share adds up to 0.018 to the
            // radius towards the front.
            Vector3 At(int fold, float z, float share) =>
                new(
                    MathF.Sin((fold * 2f / folds - 1) * reach) * (radius + share * 0.018f),
                    height + MathF.Cos((fold * 2f / folds - 1) * reach) * (radius + share * 0.018f),
                    z
                );
            var (a, b, c, d) = (At(i, from, 0), At(i, to, 1), At(i + 1, to, 1), At(i + 1, from, 0));
            // Each strip is a quad split into two triangles. The point on the middle line of the
            // back tells Outward which side is the inside. Neighbouring strips compute the same
            // edge, so no gap opens.
            shape.Outward(new(0, height, (from + to) / 2), a, b, c);
            shape.Outward(new(0, height, (from + to) / 2), a, c, d);
        }
    }

    /// <summary>A mount with its saddle. The rider keeps the same size on mounts of any size.</summary>
    static (string, Func<Creature>, Func<string, string>) Mount(
        string name,
        float size,
        float seat,
        float girth,
        float back,
        string cloth,
        Skeleton bones,
        Action<Shape, Skeleton> paint,
        Func<Skeleton, Motions> moves
    )
    {
        // The back is the height of the drape's middle line and the girth its radius, so their sum
        // is the top: 0.98 for the boar and 1.02 for the wolf, before scaling.
        var top = back + girth;
        void Saddle(Shape shape)
        {
            // The whole saddle is bound to the Body bone, so it moves with the beast's trunk.
            shape.Bone = "Body";
            // The golden cloth lies 0.012 below the coloured one but is 0.03 longer at each end
            // and reaches further down, so it shows as a border. Its radius must stay the smaller,
            // or it would cover the cloth.
            Drape(shape.With(C("d8a84a")), back, girth + 0.014f, -0.38f, 0.2f, 1.78f);
            Drape(shape.With(C(cloth)), back, girth + 0.026f, -0.35f, 0.17f, 1.7f);
            shape
                .With(C("5a3a26"))
                .Ball(0, top + 0.02f, -0.1f, 0.15f, 0.045f, 0.2f, 10, 6)
                .Ball(0, top + 0.08f, -0.27f, 0.12f, 0.07f, 0.04f, 9, 5)
                .Ball(0, top + 0.08f, 0.06f, 0.06f, 0.07f, 0.04f, 8, 5);
            // One strap and one stirrup for each side. The stirrup's centre hangs just under the
            // strap's lower end, and both are worked out from the girth, so they fit a broad boar
            // and a slim wolf.
            foreach (var x in (ReadOnlySpan<int>)[-1, 1])
                shape
                    .With(C("4a3020"))
                    .Tube(
                        new(x * girth * 0.9f, top - 0.08f, -0.05f),
                        new(x * (girth + 0.07f), back - girth * 0.3f, 0.16f),
                        [(0, 0.014f), (1, 0.014f)],
                        5
                    )
                    .With(C("c8a24c"))
                    .Ball(x * (girth + 0.07f), back - girth * 0.36f, 0.17f, 0.03f, 0.03f, 0.05f, 7, 4);
        }
        return (
            name,
            () =>
                Creature.Of(
                    bones,
                    (s, b) =>
                    {
                        // The beast is painted first; the saddle then chooses its own bone and
                        // colours.
                        paint(s, b);
                        Saddle(s);
                    },
                    moves
                ),
            template =>
            {
                // The rider's node is a child of Body inside a scaled model, so the seat height is
                // divided by the size and lowered by the bone's own height. For the boar that is
                // 0.33 / 1.15, about 0.287, less the height of Body, with a scale of 0.8696 that
                // cancels the 1.15. The invariant format keeps a decimal point on machines that
                // would write a comma.
                var place = FormattableString.Invariant(
                    $"      Node PC_Dummy at=0,{seat / size - bones.Place("Body").Y:0.####},-0.1 scale={1 / size:0.####}\n"
                );
                // The second line of the text from Beasts.Save is the model node, and it is
                // replaced whole, so anything added to that line there would be lost here.
                var lines = template.Split('\n').ToList();
                lines[1] = FormattableString.Invariant($"  Node model scale={size}");
                // The rider goes right after the Body line, with six spaces to make it a child of
                // that node. The template must contain such a line. The line break is trimmed
                // because Join adds one.
                lines.Insert(lines.FindIndex(line => line.Contains("Node \"Body\"")) + 1, place.TrimEnd('\n'));
                return string.Join('\n', lines);
            }
        );
    }

    /// <summary>The beasts of the pet race: faster than those of the wilds, with further clips for winning and losing.</summary>
    static void Runners(BundleWriter bundle)
    {
        // Racer returns a factory, so painting and clips wait for the parallel run, while the
        // skeleton is made at once by the caller. Falldown, Win and Lose are taken from
        // Damage_Down, Idle01 and CC_Stun, so the moves of each racer must include those three
        // clips.
        static Func<Creature> Racer(Skeleton bones, Action<Shape, Skeleton> paint, Func<Skeleton, Motions> moves) =>
            () =>
                Creature.Of(
                    bones,
                    paint,
                    b => moves(b).Same("Falldown", "Damage_Down", 1).Same("Win", "Idle01", 1.6f).Same("Lose", "CC_Stun", 0.6f)
                );
        // The boar, wolf, treant and golem take their colours from the same named sets as the wild
        // ones. The slime's and spider's colours are written out again here, so a change to the
        // wild ones must be repeated to keep them alike.
        Beasts.All(
            bundle,
            "ent_pet",
            (
                "runner_boar",
                Racer(Wild.BoarBones(), (s, b) => Wild.Boar(s, b, Wild.Brown), b => Wild.BoarMoves(b, new(1.4f, 0.72f, 8, 0.4f))),
                null
            ),
            (
                "runner_wolf",
                Racer(Wild.WolfBones(), (s, b) => Wild.Wolf(s, b, Wild.Grey), b => Wild.WolfMoves(b, new(1.6f, 0.7f, 8, 0.4f))),
                null
            ),
            (
                "runner_slime",
                Racer(
                    Slimes.Bones(),
                    (s, b) => Slimes.Lily(Slimes.Paint(s, b, new("1f5f9a", "4ab8e0", "c8f4ff"))),
                    b => Slimes.Moves(b, 2, 8)
                ),
                null
            ),
            (
                "runner_spider",
                Racer(
                    Spiders.Bones(),
                    (s, b) => Spiders.Paint(s, b, new("4a3058", "2c2038", "ff6a3a", "b85a8a", "ff5a3a")),
                    b => Spiders.Moves(b, 2, 8)
                ),
                null
            ),
            (
                "runner_treant",
                Racer(Giants.Bones(breadth: 0.85f), (s, b) => Giants.Treant(s, b, Giants.Autumn), b => GiantMoves.Moves(b, 1.5f, 12, 0.5f)),
                null
            ),
            (
                "runner_golem",
                Racer(Giants.Bones(), (s, b) => Giants.Golem(s, b, Giants.Hill), b => GiantMoves.Moves(b, 1.5f, 12, 0.5f, 1.1f)),
                null
            )
        );
    }
}
