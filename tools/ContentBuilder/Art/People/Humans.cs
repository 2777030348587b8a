/*
 * Defines the one skeleton that people share, decides how strongly its bones pull on a point of
 * the surface, and fills the hero and townsfolk bundles. Make is the way in: it queues painting
 * actions in Parts, and nothing is painted until Parts.Save runs them in parallel and writes a
 * mesh and a template for each. Carry turns a point's limb shares into bone weights, using heights
 * and joint positions that must agree with Bones. Bones are found by name throughout, so a renamed
 * bone must be changed wherever its name is spelled out. Make ends with Onlookers, which reuses
 * the skeleton and the painters for spectators.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>People: one skeleton, and the parts that heroes and townsfolk are made of.</summary>
static partial class Humans
{
    public const string Hips = "Bip001 Pelvis",
        Spine = "Bip001 Spine",
        Chest = "Bip001 Spine1",
        Neck = "Bip001 Neck",
        Head = "Bip001 Head";

    /// <summary>Bones of the face. They only shift the parts that they carry and never turn.</summary>
    public const string Jaw = "Jaw",
        Lids = "Lids",
        Brows = "Brows",
        Eyes = "Eyes",
        Smile = "Smile";

    /// <summary>
    /// This name, like those below, must match what the "{0}" pattern in Bones yields for the same
    /// side, because Carry looks bones up by it.
    /// </summary>
    public static string Arm(char side) => $"Bip001 {side} UpperArm";

    public static string Fore(char side) => $"Bip001 {side} Forearm";

    public static string Hand(char side) => $"Bip001 {side} Hand";

    public static string Thigh(char side) => $"Bip001 {side} Thigh";

    public static string Calf(char side) => $"Bip001 {side} Calf";

    public static string Foot(char side) => $"Bip001 {side} Foot";

    public static readonly char[] Sides = ['L', 'R'];

    /// <summary>
    /// Positions are measured from the model's origin, not from the parent: Head stands at 1.55
    /// although its parent Neck is already at 1.47. Tree asks Local for the values that nested
    /// nodes need. Left is negative X, as the held bones show, and a pair is given once with
    /// positive X.
    /// </summary>
    public static readonly Skeleton Bones = new Skeleton()
        .Add(Hips, "", 0, 0.96f, 0)
        .Add(Spine, Hips, 0, 1.1f, 0)
        .Add(Chest, Spine, 0, 1.26f, 0)
        .Add(Neck, Chest, 0, 1.47f, 0)
        .Add(Head, Neck, 0, 1.55f, 0.01f)
        .Pair("Bip001 {0} UpperArm", Chest, 0.205f, 1.41f, 0)
        .Pair("Bip001 {0} Forearm", "Bip001 {0} UpperArm", 0.25f, 1.15f, 0)
        .Pair("Bip001 {0} Hand", "Bip001 {0} Forearm", 0.275f, 0.91f, 0.01f)
        .Held("B_LeftHand", "Bip001 L Hand", -0.28f, 0.84f, 0.02f)
        .Held("B_RightHand", "Bip001 R Hand", 0.28f, 0.84f, 0.02f)
        .Pair("Bip001 {0} Thigh", Hips, 0.1f, 0.93f, 0)
        .Pair("Bip001 {0} Calf", "Bip001 {0} Thigh", 0.105f, 0.51f, 0.005f)
        .Pair("Bip001 {0} Foot", "Bip001 {0} Calf", 0.11f, 0.1f, -0.02f)
        .Feature(Jaw, Head, 0, 1.6f, 0.08f)
        .Feature(Lids, Head, 0, 1.67f, 0.08f)
        .Feature(Brows, Head, 0, 1.7f, 0.08f)
        .Feature(Eyes, Head, 0, 1.67f, 0.08f)
        .Feature(Smile, Head, 0, 1.6f, 0.08f);

    /// <summary>A person's clothes: colours, breadth of the body, and the name of a special outfit.</summary>
    public sealed record Look(string Cloth, string Trim, string Leather, string Metal, float Breadth = 1, string Style = "");

    // ---- Bone weights

    public const int TrunkLimb = 0,
        NeckLimb = 1,
        HeadLimb = 2,
        ArmLimb = 3,
        LegLimb = 4,
        SkirtLimb = 5,
        CapeLimb = 6;

    /// <summary>
    /// Ties a point wholly to one bone: the first of the four weights is 1 and the others are 0.
    /// </summary>
    public static Hold On(string bone) => new((uint)Bones.Number(bone), Vector4.UnitX);

    /// <summary>
    /// Eases from 0 to 1 as value goes from one bound to the other. The bounds may be given in
    /// falling order: Ramp(0.99, 0.85, y) is 0 at the hip and 1 lower down the thigh. They must
    /// differ, or the division is by zero.
    /// </summary>
    static float Ramp(float from, float to, float value)
    {
        var t = Math.Clamp((value - from) / (to - from), 0, 1);
        return t * t * (3 - 2 * t);
    }

    /// <summary>Bone weights of a point, from its shares in the limbs. They depend on the point alone, so parts that meet there stay
    /// together in every pose.</summary>
    public static Hold Carry(Vector3 p, ReadOnlySpan<float> limbs)
    {
        // One slot for each bone, in the skeleton's numbering. Limbs add to it in turn.
        Span<float> bones = stackalloc float[Bones.Bones.Count];
        var side = p.X < 0 ? 'L' : 'R';
        // The limb tests are written for the positive side only. Folding X over lets both sides
        // use the same numbers, while side remembers which bones to name.
        var right = p with { X = MathF.Abs(p.X) };
        for (var limb = 0; limb <= CapeLimb; limb++)
        {
            // The caller must pass at least seven shares, in the order of the limb constants, or
            // this index fails.
            var share = limbs[limb];
            if (share < 0.01f)
                continue;
            // Adds instead of assigning because limbs overlap on a bone: trunk, leg, skirt and
            // cape can all pull on Hips. The span is a parameter since a local function cannot
            // capture one.
            void Put(Span<float> bones, string bone, float part) => bones[Bones.Number(bone)] += share * part;
            switch (limb)
            {
                case TrunkLimb or NeckLimb:
                    // The four height ranges rise without overlapping, so one ramp is full before
                    // the next starts. The differences below are therefore never negative and add
                    // up to 1. At height 1.10 spine is 0.5 and the rest are 0, which gives Hips
                    // and Spine half each. A trunk point has no neck or head part, so above 1.33
                    // it follows Chest alone.
                    var (spine, chest, neck, head) = (
                        Ramp(1.03f, 1.17f, p.Y),
                        Ramp(1.19f, 1.33f, p.Y),
                        limb == NeckLimb ? Ramp(1.465f, 1.51f, p.Y) : 0,
                        limb == NeckLimb ? Ramp(1.52f, 1.58f, p.Y) : 0
                    );
                    Put(bones, Hips, 1 - spine);
                    Put(bones, Spine, spine - chest);
                    Put(bones, Chest, chest - neck);
                    Put(bones, Neck, neck - head);
                    Put(bones, Head, head);
                    break;
                case HeadLimb:
                    // Smile takes its part first, then jaw and head divide what is left, so the
                    // three still add up to 1.
                    var (jaw, smile) = (JawShare(p), SmileShare(p));
                    Put(bones, Head, (1 - jaw) * (1 - smile));
                    Put(bones, Jaw, jaw * (1 - smile));
                    Put(bones, Smile, smile);
                    break;
                case ArmLimb:
                    // Directions from shoulder to elbow and from elbow to wrist. They, and the
                    // joints below, repeat positions from Bones as plain numbers, so moving an arm
                    // joint there means changing them here too.
                    var (upper, lower) = (Maths.Unit(new Vector3(0.045f, -0.26f, 0)), Maths.Unit(new Vector3(0.025f, -0.24f, 0.01f)));
                    // Each dot product is the distance past a joint along the arm, negative before
                    // it. The shoulder blends widest, from 0.06 before the joint to 0.07 beyond,
                    // and the wrist narrowest, 0.02 either way.
                    var (arm, fore, hand) = (
                        Ramp(-0.06f, 0.07f, Vector3.Dot(right - new Vector3(0.205f, 1.41f, 0), upper)),
                        Ramp(-0.035f, 0.035f, Vector3.Dot(right - new Vector3(0.25f, 1.15f, 0), upper)),
                        Ramp(-0.02f, 0.02f, Vector3.Dot(right - new Vector3(0.275f, 0.91f, 0.01f), lower))
                    );
                    Put(bones, Chest, 1 - arm);
                    Put(bones, Arm(side), arm - fore);
                    Put(bones, Fore(side), fore - hand);
                    Put(bones, Hand(side), hand);
                    break;
                case LegLimb or SkirtLimb:
                    var skirt = limb == SkirtLimb;
                    // A skirt never follows the legs fully: Hips keep at least 0.15 of it and the
                    // feet get none. At height 0.2 thigh is 0.85 and calf 0.5, so the weights are
                    // Hips 0.15, thighs 0.35 and calves 0.5.
                    var (thigh, calf, foot) = skirt
                        ? (Ramp(1.02f, 0.7f, p.Y) * 0.85f, Ramp(0.6f, 0.2f, p.Y) * 0.5f, 0)
                        : (Ramp(0.99f, 0.85f, p.Y), Ramp(0.555f, 0.465f, p.Y), Ramp(0.135f, 0.075f, p.Y));
                    var wide = skirt ? 0.13f : 0.025f;
                    // The other leg's part is 0.5 on the middle line and falls to 0 at the
                    // distance wide. Both legs pull equally at X = 0, so the surface does not tear
                    // where side flips from L to R.
                    var other = Ramp(wide, -wide, right.X);
                    Put(bones, Hips, 1 - thigh);
                    foreach (var (leg, part) in (ReadOnlySpan<(char, float)>)[(side, 1 - other), (side == 'L' ? 'R' : 'L', other)])
                    {
                        Put(bones, Thigh(leg), (thigh - calf) * part);
                        Put(bones, Calf(leg), (calf - foot) * part);
                        Put(bones, Foot(leg), foot * part);
                    }
                    break;
                case CapeLimb:
                    // Swing starts at height 1, just where low reaches its full 0.9, so low -
                    // swing stays positive. At height 0.5 and below, on the middle line, Chest has
                    // 0.1, Hips 0.55 and each thigh 0.175.
                    var (low, swing) = (Ramp(1.4f, 1, p.Y) * 0.9f, Ramp(1, 0.5f, p.Y) * 0.35f);
                    // Uses the signed X, not the folded one, because the cape is a single sheet
                    // that passes from the left thigh to the right.
                    var across = Ramp(-0.15f, 0.15f, p.X);
                    Put(bones, Chest, 1 - low);
                    Put(bones, Hips, low - swing);
                    Put(bones, Thigh('R'), swing * across);
                    Put(bones, Thigh('L'), swing * (1 - across));
                    break;
            }
        }
        return Hold.Of(bones);
    }

    // ---- All people

    public static void Make(Build build)
    {
        var bundle = build.Bundle("ent_player");
        var parts = new Parts(bundle, "ent_player");
        for (var c = 1; c <= 4; c++)
        for (var head = 0; head < 3; head++)
        {
            // Classes is indexed from 1 here and Faces from 0. The painters run only in Save,
            // after the loops have ended, so they capture these variables, which are new in each
            // round, and not the loop counters.
            var (look, face) = (Classes[c], Faces[c - 1][head]);
            parts.Add($"part_{c}_2_{head}", s => PaintHead(s, look, face));
            // Heads 0 and 2 share a body, except where the clothes show skin.
            if (head == 2 && look.Style != "berserker")
                parts.Same($"part_{c}_3_2", $"part_{c}_3_0");
            else
                parts.Add($"part_{c}_3_{head}", s => PaintBody(s, look, face));
            parts.Add($"part_{c}_4_{head}", s => PaintHands(s, look, face));
            // Feet are painted from the look alone, without the face, so the heads of a class
            // share one mesh.
            if (head > 0)
                parts.Same($"part_{c}_5_{head}", $"part_{c}_5_0");
            else
                parts.Add($"part_{c}_5_0", s => PaintFeet(s, look));
            // Class 1 is left out because its weapons are made further down as parts on the
            // skeleton.
            if (c > 1)
                Models.Still(bundle, $"part_{c}_1_{head}", s => Weapons.Paint(s, c, 1), material: "steel");
        }
        var wizard = Classes[2];
        // Each hero's face gets this headgear in the wizard's look, whatever the hero's own class.
        OnEveryFace(parts, "hat_pointed", (s, face) => PaintHead(s, wizard, face));
        OnEveryFace(
            parts,
            "robe_hooded",
            (s, face) =>
            {
                PaintBody(s, wizard, face);
                PaintHead(s, wizard, face);
            }
        );
        // Must follow the last Add, since parts queued later would not be written.
        parts.Save();
        // A Parts object has one material for all it holds, so steel needs its own.
        var blades = new Parts(bundle, "ent_player", "steel");
        blades.Add("part_1_1_0", static s => Weapons.Pair(s, 1));
        blades.Same("part_1_1_1", "part_1_1_0");
        blades.Same("part_1_1_2", "part_1_1_0");
        blades.Save();
        Heroes(bundle);

        // Clip sets are saved under the name of the manner, and the templates below refer to them
        // by it. A townsperson's manner must therefore be one of the keys in Manners.
        var folk = build.Bundle("ent_npc");
        foreach (var (manner, moves) in Manners)
            Folk(moves).Save(folk, manner, "Idle", "folk");
        var people = new Parts(folk, "ent_npc", "figure");
        foreach (var (name, look, face, manner) in Townsfolk)
        {
            people.Add(name + "_body", s => Dressed(s, look, face));
            // Heroes can wear the likeness of these two, and hold weapons of their own.
            if (name is "elder" or "pedlar")
                people.Add(name + "_likeness", s => EmptyHanded(s, look, face));
            // Indentation makes the hierarchy: bones and skin both sit at four spaces, inside the
            // model node. The text must end with a line break because the winged pedlar appends
            // more lines to it.
            var template =
                $"Node {name}\n  Node model\n    +Animator Set=ent_npc|{manner}\n    +AnimationSM_AnimEnd states=Talk,Idle01\n{Tree(Bones, 4)}    Skin body Mesh=ent_npc|{name}_body SharedMaterials=ent_common|figure\n";
            folk.Add("template", name, template);
            // The pedlar can wear the wings that he sells.
            if (name == "pedlar")
                folk.Add(
                    "template",
                    "pedlar_winged",
                    $"{template}    Skin wing off Mesh=ent_wing|wing_3 SharedMaterials=ent_common|figure\n    +AttachWing Wing=wing\n"
                );
        }
        people.Save();
        Onlookers(build);
    }

    /// <summary>Makes headgear that leaves the face open, once for each hero's face. The client finds it by the class and head numbers
    /// after the name.</summary>
    public static void OnEveryFace(Parts parts, string name, Action<Shape, Face> paint)
    {
        for (var c = 1; c <= Faces.Length; c++)
        for (var head = 0; head < Faces[c - 1].Length; head++)
        {
            var face = Faces[c - 1][head];
            parts.Add($"{name}_{c}_{head}", s => paint(s, face));
        }
        // The bare name stands for the version made for class 1, head 0.
        parts.Same(name, $"{name}_1_0");
    }

    /// <summary>Parts for the people's skeleton. They are computed in parallel when saved.</summary>
    public sealed class Parts(BundleWriter bundle, string bundleName, string material = "hero")
    {
        readonly List<(string Name, Action<Shape> Paint)> _all = [];

        public void Add(string name, Action<Shape> paint) => _all.Add((name, paint));

        /// <summary>Adds a second name for a part.</summary>
        public void Same(string name, string as_) => Template(name, as_);

        /// <summary>
        /// A template written for a second name points at a mesh that arrives only with Save, so
        /// that mesh must be queued under the same bundle name.
        /// </summary>
        void Template(string name, string mesh) =>
            bundle.Add("template", name, $"Skin {name} Mesh={bundleName}|{mesh} SharedMaterials=ent_common|{material}\n");

        public void Save()
        {
            // Painters run at the same time and must not write to anything shared. AsOrdered keeps
            // the order of the Add calls whatever the timing, and ToList finishes all painting
            // before the loop writes to the bundle from one thread.
            foreach (
                var mesh in _all.AsParallel()
                    .AsOrdered()
                    .Select(part =>
                    {
                        var shape = new Shape(Bones) { Variety = 0.03f };
                        part.Paint(shape);
                        return shape.ToMesh(part.Name);
                    })
                    .ToList()
            )
            {
                Models.Add(bundle, mesh);
                Template(mesh.Name, mesh.Name);
            }
        }
    }

    /// <summary>The bones as nodes of a layout, indented.</summary>
    public static string Tree(Skeleton skeleton, int indent)
    {
        var text = new System.Text.StringBuilder();
        void Write(string parent, int depth)
        {
            // Writes each child followed by its own children, two spaces deeper. The walk starts
            // from the empty parent name, so a bone whose parent is not in the skeleton is left
            // out without an error.
            for (var i = 0; i < skeleton.Bones.Count; i++)
            {
                if (skeleton.Bones[i].Parent != parent)
                    continue;
                var at = skeleton.Local(i);
                // The invariant culture keeps the decimal point; a decimal comma would run into
                // the commas between the coordinates.
                text.Append(' ', depth)
                    .Append(
                        System.Globalization.CultureInfo.InvariantCulture,
                        $"Node \"{skeleton.Bones[i].Name}\" at={at.X:0.####},{at.Y:0.####},{at.Z:0.####}\n"
                    );
                Write(skeleton.Bones[i].Name, depth + 2);
            }
        }
        Write("", indent);
        return text.ToString();
    }
}
