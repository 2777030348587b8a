/*
 * Builds the effects of the heroes' weapons and skills as templates in a bundle. Blades, Spells,
 * Slams and Arrows cover one class each and may run on their own, but projectiles from Fly name
 * the impacts "sparks" and "splinters", which Spells and Arrows add. A system is a line of text:
 * At gives it a height and, optionally, a distance ahead, After delays it, and Add joins several
 * under one name. Core and Tail supply the systems of flying things.
 */
using System.Numerics;
using Vandor.Engine;
using static System.FormattableString;

namespace Vandor.ContentBuilder;

// Effects of the heroes' skills, by class: blades, elements, the axe's earthquakes, and the bow.
public static partial class Effects
{
    /// <summary>
    /// Points as text, x, y and z, which go to Band in pairs: the two edges between which a
    /// weapon's trail is drawn.
    /// </summary>
    const string Blade = "0,0,0.16",
        BladeTip = "0,0.02,0.84",
        Shaft = "0,0.2,0.3",
        AxeTip = "0,0.56,0.84",
        Orb = "0,0.6,0.32",
        OrbTip = "0,0.8,0.43";

    /// <summary>The effect where a projectile hits a wall. It returns to its pool when the last particle has faded.</summary>
    static void Impact(BundleWriter bundle, string name, string ends, params string[] systems) =>
        bundle.Add(
            "template",
            name,
            $"Node {name}\n  +{ends} spawnPoolName={name}\n" + string.Concat(systems.Select((system, i) => $"  Particles p{i} {system}\n"))
        );

    /// <summary>
    /// Shared by the "splinters" impact and by the five impacts inside projectile_405, so a change
    /// here shows in both.
    /// </summary>
    static readonly string[] Splinters =
    [
        Stones(9, 3.8f, 0.05f, 0.16f, "b08a5a"),
        Smoke("b8a488", 0.16f, 4),
        $"{Once("flare", 0.12f, 0.25f, 0.5f)} {Colors("fff4d8")}",
    ];

    // A projectile. It flies to its target and ends there or at a wall.
    static void Fly(BundleWriter bundle, string name, params string[] systems) =>
        bundle.Add(
            "template",
            name,
            $"Node {name} layer=Effect\n  Node tip\n    +BoxCollider Center=0,0,-0.2 Size=0.2,0.2,0.8\n    +ProjectileTrigger\n"
                // Projectiles that fall from the sky have no impact effect: they pass through treetops and burst on the ground.
                + (
                    name.StartsWith("falling", StringComparison.Ordinal)
                        ? ""
                        : $"    +ProjectileImpact Effect={(name.StartsWith("projectile_4", StringComparison.Ordinal) ? "splinters" : "sparks")}\n"
                )
                + string.Concat(
                    systems.Select(
                        (system, i) =>
                            $"  {(system.StartsWith("Mesh ", StringComparison.Ordinal) ? "" : $"Particles p{i} Loop=true ")}{system}\n"
                    )
                )
        );

    /// <summary>
    /// A sprite that stays with its projectile: it has no speed and InWorld=false. At 40 a second
    /// with a life of 0.1, about four overlap, which gives a steady light. The text in "more" comes
    /// last.
    /// </summary>
    static string Core(string picture, string color, float size, string more = "") =>
        Invariant(
            $"{Picture}{picture} InWorld=false Shape=Point StartSpeed=0 Life=0.1 LifeSpread=0 Rate=40 StartSize={size} EndSize={size * 0.7f} {Colors(color)} {more}"
        );

    /// <summary>
    /// The trail behind a projectile. An empty picture leaves the texture out. "to" must have six
    /// digits because 00 is appended to make it fade, while "from" may carry its own alpha, as in
    /// 4a3c3488. Rate times life is the number alive, about 24 with the defaults.
    /// </summary>
    static string Tail(string picture, string from, string to, float size, int rate = 70, float life = 0.35f, string more = "") =>
        Invariant(
            $"{(picture.Length > 0 ? Picture + picture : "")} Shape=Sphere Radius=0.06 StartSpeed=0.3 Life={life} Rate={rate} StartSize={size} EndSize={size * 0.15f} StartColor={from} EndColor={to}00 {more}"
        );

    // ---- Two blades

    static void Blades(BundleWriter bundle)
    {
        // The red slash is larger and lasts longer than the white one, 0.24 against 0.15 seconds,
        // so a red edge remains when the white core has gone.
        Add(
            bundle,
            "hit_1",
            On(
                At(0.9f, Slash("ff4a32", 2.5f, 0.24f)),
                At(0.9f, Slash("ffffff", 2.2f, 0.15f)),
                At(0.9f, Flash("ffd0b0", 0.7f)),
                At(0.9f, Sparks("ffc88a", 12, 6.5f, 0.08f))
            )
        );
        // The red band starts further out and ends at 0.88, beyond the white one's 0.84, so the
        // trail gets a red outer edge.
        Add(bundle, "trail_1", Band("fff0ea", Blade, BladeTip, 0.24f), Band("ff5a42", "0,0,0.4", "0,0.02,0.88", 0.24f, 0.22f, "99"));
        // The same two bands as trail_1, but with 0.5 in place of 0.24 for a longer swing.
        Add(
            bundle,
            "trail_1_long",
            Band("fff0ea", Blade, BladeTip, 0.5f, 0.15f),
            Band("ff5a42", "0,0,0.4", "0,0.02,0.9", 0.5f, 0.28f, "99")
        );
        // Longer still, 0.85, with a slightly wider and denser red band.
        Add(
            bundle,
            "trail_1_storm",
            Band("fff0ea", Blade, BladeTip, 0.85f, 0.15f),
            Band("ff4a3a", "0,0,0.4", "0,0.02,0.92", 0.85f, 0.3f, "aa")
        );
        // Two cuts in the air in front of the hero.
        string Cut(float tilt, string color, float size) =>
            Invariant(
                $"rot=0,0,{tilt} {Once("swing", 0.26f, size * 0.85f, size * 1.15f)} Flat=true Additive=false Turns=0 Spin=0 InWorld=false {Colors(color)}"
            );
        // A round sweep about the hero. Despite its name, "spin" tilts the node: 4 gives
        // rot=4,0,-4, and the particle's own Spin stays 0. The size grows from 0.9 to 1.1 of the
        // given one.
        string Gust(float height, float size, float after, float spin, string color = "ffffff") =>
            After(
                after,
                At(
                    height,
                    Invariant(
                        $"{Once("swing", 0.24f, size * 0.9f, size * 1.1f)} Flat=true Additive=false Turns=360 Spin=0 InWorld=false {Colors(color, "bb")}"
                    ) + Invariant($" rot={spin},0,{-spin}")
                )
            );
        // Two crossing cuts: the second comes 0.1 seconds later, leans the other way and is
        // larger, so it shows as a follow-up.
        Add(
            bundle,
            "skill_1_1",
            At(1.15f, Cut(-34, "ffe4dc", 3), 0.4f),
            After(0.1f, At(1.05f, Cut(30, "ff6a52", 3.3f), 0.5f)),
            At(0.2f, Dust(2, 5)),
            After(0.06f, At(1.1f, Sparks("ffc0a0", 12, 7, 0.07f), 1.6f))
        );
        // Three sweeps at 0, 0.1 and 0.2 seconds, at different heights and tilts, so they do not
        // lie on top of each other.
        Add(
            bundle,
            "skill_1_2",
            At(0.14f, Dust(5.5f, 12)),
            Gust(1.1f, 4, 0, 4),
            Gust(0.95f, 4.4f, 0.1f, -6, "ff8a72"),
            Gust(1.15f, 4, 0.2f, 5),
            At(0.12f, Wave("ffd0c0", 3.2f, 0.4f))
        );
        // Ground effects stay at the centre, while the slash is shown 0.6 ahead, where the blades
        // come down.
        Add(
            bundle,
            "skill_1_3",
            At(0.12f, Crack(2.6f)),
            At(0.2f, Dust(5, 12)),
            At(0.2f, Stones(8, 5)),
            At(0.14f, Shine("ff6a42", 4)),
            At(1, Slash("ffd8cc", 2.6f, 0.24f), 0.6f),
            At(0.12f, Wave("ffc0a8", 2.8f, 0.35f))
        );
        // The ring runs from size 2 down to 0.5, so it closes in on the hero, and the glow follows
        // at 0.3 seconds.
        Add(
            bundle,
            "skill_1_4",
            At(0.12f, Shine("ff8a5a", 3, 1)),
            Invariant(
                $"{Picture}drop Shape=Circle Radius=0.8 Burst=0 Rate=40 Duration=0.7 Life=0.8 StartSpeed=0.1 Gravity=-6 StartSize=0.34 EndSize=0.08 {Colors("ff9a72")}"
            ),
            After(0.15f, At(0.9f, Invariant($"{Once("ring", 0.6f, 2, 0.5f)} Flat=true {Colors("ffd8b0")}"))),
            After(0.3f, At(1.1f, Glow("ffb080", 2.2f)))
        );
        // Six sweeps, 0.13 seconds apart. The remainder of 3 repeats the heights 0.7, 1.05 and
        // 1.4, and even and odd ones swap tilt and colour. The last starts at 0.65 and lasts 0.24,
        // so the storm ends at about 0.89.
        Add(
            bundle,
            "skill_1_5",
            [
                At(0.14f, Shine("ff5a42", 5, 1)),
                .. Enumerable
                    .Range(0, 6)
                    .Select(i => Gust(0.7f + i % 3 * 0.35f, 4.4f, i * 0.13f, i % 2 == 0 ? 8 : -10, i % 2 == 0 ? "ffffff" : "ff7a62")),
                .. Enumerable.Range(0, 3).Select(i => After(i * 0.25f, At(0.14f, Dust(6, 8)))),
            ]
        );
        // A white cut and, 0.04 seconds later, a larger red one at nearly the same tilt, which
        // reads as its afterglow.
        Add(
            bundle,
            "skill_1_6",
            At(1.1f, Cut(-20, "ffffff", 6), 0.3f),
            After(0.04f, At(1.05f, Cut(-14, "ff4a3a", 7), 0.3f)),
            At(0.14f, Dust(6, 10)),
            At(0.14f, Shine("ff4a3a", 6))
        );
        // The closing blow: two cuts at -38 and 38 degrees start together and form a cross.
        Add(
            bundle,
            "skill_1_6_end",
            At(0.12f, Crack(5, 1.8f)),
            At(0.14f, Shine("ff4a32", 8, 0.8f)),
            At(1.3f, Cut(-38, "ffffff", 6.5f), 0.6f),
            At(1.3f, Cut(38, "ffffff", 6.5f), 0.6f),
            At(1, Flash("ffe0d0", 3)),
            At(0.14f, Dust(8, 16)),
            At(0.3f, Stones(12, 7)),
            At(0.8f, Sparks("ff9a72", 30, 9)),
            At(0.12f, Wave("ffb8a8", 5, 0.5f))
        );
    }

    // ---- The elements

    static void Spells(BundleWriter bundle)
    {
        // The coloured burst is drawn with Additive=false, so its violet holds against a bright
        // background, where added light would wash out.
        Add(
            bundle,
            "hit_2",
            On(
                At(0.9f, $"{Once("burst", 0.2f, 0.7f, 1.5f)} Additive=false {Colors("b49aff")}"),
                At(0.9f, Flash("f0eaff", 1.1f)),
                At(0.9f, Bolt("d8ccff", 1.5f, 0.14f)),
                At(0.9f, Sparks("b8a0ff", 12, 4.5f, 0.1f, 2)),
                At(0.12f, Shine("a890ff", 2.4f, 0.25f))
            )
        );
        // Smoke waits 0.08 seconds, so it does not darken the first flash.
        Add(
            bundle,
            "hit_fire",
            On(
                At(1, $"{Once("burst", 0.16f, 1, 2)} Additive=false {Colors("ffe08a")}"),
                At(0.9f, Fire(10, 3.2f, 0.8f)),
                At(1, Sparks("ffb04a", 16, 6)),
                After(0.08f, At(1, Smoke("4a3c34", 0.5f, 4))),
                At(0.12f, Shine("ff8a2a", 3.6f))
            )
        );
        // The ice stands at 0.1, by the ground, while the flash and the flakes appear at the
        // height of the body.
        Add(
            bundle,
            "hit_frost",
            On(
                At(1, Flash("c8f4ff", 1.3f)),
                At(0.1f, Ice(4, 0.4f, 0.9f)),
                At(1, Flakes("snow", "e8faff", 7, 2.6f)),
                At(0.12f, Shine("8fdcff", 2.6f))
            )
        );
        // The bolt is placed at 2.2, about half its size of 4.6, so a picture centred there
        // reaches down to the ground.
        Add(
            bundle,
            "hit_bolt",
            On(
                At(2.2f, Bolt("e8e0ff", 4.6f, 0.2f)),
                At(1, Flash("f0eaff", 1.6f)),
                At(0.8f, Sparks("c0b0ff", 16, 6, 0.09f)),
                At(0.12f, Shine("a890ff", 3.4f, 0.3f))
            )
        );
        // The burst of a single one of several projectiles.
        Add(
            bundle,
            "burst_frost",
            At(0.12f, Shine("8fdcff", 6, 0.9f)),
            At(0.1f, Ice(10, 2.4f, 1.3f)),
            After(0.06f, At(0.1f, Ice(5, 1, 1.7f))),
            At(0.12f, Wave("dff8ff", 3.4f)),
            At(0.6f, Flakes("snow", "f0fcff", 14, 4.5f)),
            At(0.2f, Dust(4, 8, "dcf4ff"))
        );
        // The explosion comes first, then smoke at 0.1 and a ground fire at 0.15. That fire feeds
        // for 0.8 seconds and its flames live 0.5, so the place burns until about 1.45 seconds.
        Add(
            bundle,
            "burst_fire",
            At(0.12f, Crack(4.2f, 2)),
            At(0.13f, Shine("ff7a1a", 7.5f, 0.9f)),
            At(1, Flash("fff0c0", 4)),
            At(0.5f, Fire(22, 5.5f, 1.2f, 0.6f)),
            After(0.1f, At(0.6f, Smoke("3a302a", 1.1f, 9))),
            At(0.3f, Stones(14, 9, 0.6f, 0.22f, "5a3a2a")),
            At(0.8f, Sparks("ffb04a", 26, 9, 0.13f)),
            At(0.12f, Wave("ffc87a", 4, 0.4f)),
            After(
                0.15f,
                At(
                    0.2f,
                    Invariant(
                        $"{Picture}flame Shape=Cone Radius=1.5 Spread=4 Burst=0 Rate=26 Duration=0.8 Life=0.5 StartSpeed=1 Turns=30 StartSize=0.55 EndSize=0.15 Additive=false StartColor=ffb03a EndColor=e8280a00"
                    )
                )
            )
        );
        // A second, violet bolt strikes 0.07 seconds after the white one, which looks like a
        // flicker. The height of 3.2 is nearly half of both sizes, so both reach the ground.
        Add(
            bundle,
            "burst_bolt",
            At(3.2f, Bolt("ffffff", 6.6f, 0.16f)),
            After(0.07f, At(3.2f, Bolt("b8a0ff", 7, 0.2f))),
            At(0.12f, Shine("a890ff", 6.5f, 0.4f)),
            At(0.6f, Flash("f0eaff", 2.6f)),
            At(0.4f, Sparks("d0c4ff", 24, 8, 0.1f)),
            At(0.12f, Crack(2.2f, 0.9f, "2a2238")),
            After(0.1f, At(0.4f, Smoke("5a5468", 0.5f, 4)))
        );
        // Two waves: the violet one starts 0.06 later but is given a larger reach, 5.2 against
        // 4.6, so the rings stay apart.
        Add(
            bundle,
            "burst_star",
            At(0.13f, Shine("ffdc8a", 8, 0.9f)),
            At(0.12f, Crack(4, 1.6f, "241c30")),
            At(1.2f, Flash("fffbe8", 4.4f)),
            At(0.13f, Rune("e8d0ff", 5, 0.8f)),
            At(0.6f, Flakes("flare", "ffe9b0", 26, 7, 0.5f)),
            At(0.12f, Wave("fff0c8", 4.6f, 0.45f)),
            After(0.06f, At(0.12f, Wave("c8a8ff", 5.2f, 0.55f))),
            At(0.2f, Dust(6, 10, "c8b8d8"))
        );
        // A single band over the short stretch from Orb to OrbTip, so the orb draws the trail and
        // not the whole staff.
        Add(bundle, "trail_2", Band("cbb8ff", Orb, OrbTip, 0.3f, 0.2f, "cc"));
        // No At here: the systems play at the effect's own origin, with no height added.
        Add(bundle, "cast_2", Flash("d8ccff", 1.1f), Sparks("b8a8ff", 8, 2.6f, 0.08f, 1));
        // Both systems use InWorld=false, so the fire follows the hand or weapon it hangs on, and
        // both stop feeding after 0.34 seconds.
        Add(
            bundle,
            "gather_fire",
            Invariant(
                $"{Picture}flame InWorld=false Shape=Sphere Radius=0.12 Burst=0 Rate=60 Duration=0.34 Life=0.22 StartSpeed=0.6 Additive=false Turns=40 StartSize=0.5 EndSize=0.2 StartColor=ffb03a EndColor=e8280a00"
            ),
            Invariant(
                $"{Picture}flare InWorld=false Shape=Point Burst=0 Rate=30 Duration=0.34 Life=0.1 StartSpeed=0 StartSize=0.5 EndSize=0.9 {Colors("ffc85a")}"
            )
        );
        // The quarter turn points the cone of fire ahead. It is put before the text of Fire
        // because it belongs to the node, and At adds the height and the distance.
        Add(
            bundle,
            "skill_2_1",
            At(1.3f, Flash("ffd27a", 1.8f), 0.9f),
            At(1.3f, "rot=90,0,0 " + Fire(8, 5, 0.6f, 0.1f, "Cone"), 0.8f),
            At(0.13f, Shine("ff8a2a", 3.4f, 0.35f), 0.6f)
        );
        // Rune, glow and two waves lie flat at 0.12 and 0.13; the ice rises from a circle of 1.7
        // within them.
        Add(
            bundle,
            "skill_2_2",
            At(0.13f, Shine("8fdcff", 6, 0.9f)),
            At(0.13f, Rune("c8f0ff", 4.4f, 0.9f)),
            At(0.1f, Ice(12, 1.7f, 0.9f)),
            At(0.12f, Wave("e8faff", 4, 0.5f)),
            After(0.1f, At(0.12f, Wave("8fd8ff", 4.4f, 0.55f))),
            At(0.2f, Dust(6, 10, "dcf4ff")),
            At(0.5f, Flakes("snow", "f0fcff", 12, 4))
        );
        // Short and low, because the blow itself is shown by other templates: here are just the
        // rune, its glow and the rising sparks.
        Add(bundle, "skill_2_3", At(0.13f, Rune("ff9a3a", 3, 1)), At(0.13f, Shine("ff7a1a", 4, 0.9f)), Rise("ffb04a", 3, 0.9f, 0.4f));
        // The pillar waits 0.25 seconds, so the rune is visible on the ground before light rises
        // from it.
        Add(
            bundle,
            "skill_2_4",
            At(0.13f, Shine("9affc0", 4, 1.2f)),
            At(0.13f, Rune("c0ffd0", 2.6f, 1.3f)),
            Invariant(
                $"{Picture}drop Shape=Circle Radius=0.9 Burst=0 Rate=36 Duration=0.8 Life=0.9 StartSpeed=0.05 Gravity=-3 StartSize=0.4 EndSize=0.1 {Colors("8affb0")}"
            ),
            After(0.25f, At(1.6f, Pillar("d0ffe0", 3.6f, 0.7f)))
        );
        // Like cast_2, this has no At and plays at its origin.
        Add(bundle, "skill_2_5", Flash("e8e0ff", 1.6f), Bolt("c8b8ff", 1.6f, 0.16f), Sparks("b8a8ff", 10, 4, 0.08f, 1));
        // Two runes of different size, 0.01 apart in height so that they do not share a plane,
        // over which lights keep coming for 0.9 seconds.
        Add(
            bundle,
            "skill_2_6",
            At(0.13f, Rune("ffe9b0", 5.4f, 1.6f)),
            At(0.14f, Rune("c8a8ff", 3.4f, 1.5f)),
            At(0.13f, Shine("e0c0ff", 6, 1.3f)),
            Invariant(
                $"{Picture}flare Shape=Circle Radius=2.2 Burst=0 Rate=44 Duration=0.9 Life=0.9 StartSpeed=0.05 Gravity=-5 StartSize=0.5 EndSize=0.15 {Colors("ffe9b0")}"
            )
        );

        // Fly refers to this name for projectiles that neither start with "falling" nor with
        // "projectile_4", so renaming it here means renaming it there.
        Impact(
            bundle,
            "sparks",
            "AutoDeSpawnParticleSystemEx",
            Flash("fff0d0", 0.9f),
            Sparks("ffc88a", 14, 5, 0.08f),
            Smoke("8a8490", 0.25f, 4)
        );
        // The small bolt lives 0.07 seconds at 26 a second, so about two are visible at a time,
        // with varied turns: the missile seems to crackle.
        Fly(
            bundle,
            "projectile_2",
            Core("flare", "f0eaff", 0.8f),
            Core("glow", "a890ff", 0.6f),
            Tail("", "d8ccff", "7a5aff", 0.26f),
            Invariant(
                $"{Picture}bolt InWorld=false Shape=Point StartSpeed=0 Life=0.07 Rate=26 Turns=360 StartSize=0.7 EndSize=0.5 {Colors("c8b8ff")}"
            )
        );
        // Flame and smoke use Additive=false so that they keep their colour. The smoke starts with
        // alpha 88, which Tail accepts in its first colour.
        Fly(
            bundle,
            "projectile_201",
            Core("glow", "ffb04a", 1.3f),
            Core("flare", "fff0c0", 1),
            Tail("flame", "ffb03a", "e8280a", 0.75f, 80, 0.34f, "Additive=false"),
            Tail("puff", "4a3c3488", "4a3c34", 0.4f, 20, 0.5f, "Additive=false")
        );
        // Two overlapping rocks, dark outside and glowing orange where the second one breaks
        // through. The name "boulder" is what falling_203 looks up.
        Models.Add(
            bundle,
            new Shape()
                .With(C("6a2c14"))
                .Rock(Vector3.Zero, new(0.62f, 0.5f, 0.55f), 4)
                .With(C("ff7a2a"))
                .Rock(new(0.16f, 0.1f, 0.12f), new(0.5f, 0.46f, 0.48f), 9)
                .ToMesh("boulder")
        );
        // The mesh text contains a line break and its own indentation, so that FX_RandomRotation
        // becomes a component of the mesh's node. Because it starts with "Mesh ", Fly writes it
        // without the particle prefix.
        Fly(
            bundle,
            "falling_203",
            Core("glow", "ff9a3a", 3),
            "Mesh boulder Mesh=vfx_common|boulder SharedMaterials=ent_common|glow CastsShadow=false\n    +FX_RandomRotation",
            Tail("flame", "ffb03a", "e8280a", 1.7f, 90, 0.4f, "Additive=false"),
            Tail("puff", "3a302aaa", "3a302a", 1, 34, 0.7f, "Additive=false")
        );
        // No mesh here: the star is made of two large sprites and a dense tail from gold to
        // violet.
        Fly(
            bundle,
            "falling_206",
            Core("flare", "fffbe8", 3),
            Core("glow", "ffdc8a", 2),
            Tail("flare", "ffe9b0", "a880ff", 0.9f, 90, 0.45f)
        );
    }

    // ---- The great axe

    static void Slams(BundleWriter bundle)
    {
        // The orange burst is larger and lasts longer than the pale one, so it frames the pale one
        // and remains for a moment after it.
        Add(
            bundle,
            "hit_3",
            On(
                At(0.9f, $"{Once("burst", 0.22f, 1.2f, 2.7f)} Additive=false {Colors("f0701a")}"),
                At(0.9f, $"{Once("burst", 0.16f, 0.9f, 1.8f)} Additive=false StartColor=fff8e8 EndColor=ffd89a00"),
                At(0.9f, Sparks("ffc06a", 16, 7.5f, 0.13f)),
                At(0.5f, Stones(5, 4, 0.2f, 0.13f)),
                At(0.3f, Dust(3, 6))
            )
        );
        // The orange band lies further out, from 0.5 to 0.9, and passes the white one's end at
        // 0.84, which gives the swing a glowing edge.
        Add(bundle, "trail_3", Band("fff4e0", Shaft, AxeTip, 0.28f, 0.17f), Band("ff9a3a", "0,0.34,0.5", "0,0.6,0.9", 0.28f, 0.3f, "88"));
        // The plain slam; slam_3_great repeats these four systems with larger numbers and adds
        // three more.
        Add(
            bundle,
            "slam_3",
            At(0.12f, Crack(2.8f)),
            At(0.13f, Shine("ff9a3a", 3.6f, 0.35f)),
            At(0.15f, Dust(5, 11)),
            At(0.1f, Stones(9, 6))
        );
        // A glowing crack lies just above the dark one and lasts 0.7 seconds, so the ground looks
        // hot at first and then cools.
        Add(
            bundle,
            "slam_3_great",
            At(0.12f, Crack(4.2f, 1.8f)),
            At(0.13f, Shine("ff8a2a", 6, 0.6f)),
            At(0.13f, $"{Once("crack", 0.7f, 3, 3.4f)} Flat=true {Colors("ff9a3a")}"),
            At(0.15f, Dust(7, 14, "a8977a", 0.7f)),
            At(0.1f, Stones(16, 8, 0.8f, 0.26f)),
            At(0.12f, Wave("ffd8a0", 3.4f, 0.35f)),
            At(0.6f, Flash("ffd8a0", 2))
        );
        // Rings of stone and dust, one after the other.
        Add(
            bundle,
            "skill_3_2",
            [
                At(0.12f, Crack(8, 2.2f)),
                At(0.13f, $"{Once("crack", 0.9f, 6, 7)} Flat=true {Colors("ff9a3a")}"),
                At(0.13f, Shine("ff8a2a", 9, 0.7f)),
                At(0.6f, Flash("ffe0b0", 2.6f)),
                .. Enumerable
                    .Range(0, 3)
                    .SelectMany(i =>
                        new[]
                        {
                            After(i * 0.09f, At(0.12f, Wave("ffd8a0", 3 + i * 1.4f, 0.4f))),
                            After(
                                i * 0.09f,
                                At(
                                    0.1f,
                                    Invariant(
                                        $"{Picture}stone Additive=false Shape=Circle Radius={1.2f + i * 1.2f} Burst={9 + i * 3} Rate=0 Duration=0.1 Life=0.6 StartSpeed=0.4 Gravity=-9 Drag=5 Spin=300 StartSize={0.36f - i * 0.05f} EndSize=0.2 StartColor=6f6252 EndColor=6f625200"
                                    )
                                )
                            ),
                        }
                    ),
                At(0.15f, Dust(10, 18, "a8977a", 0.8f)),
            ]
        );
        // Dust comes for 0.4 seconds, and so do the streaks. Their turn of -90 is opposite to that
        // of the fire in skill_2_1, so they stream the other way.
        Add(
            bundle,
            "skill_3_3",
            Invariant(
                $"{Picture}puff Additive=false Shape=Sphere Radius=0.3 Burst=6 Rate=40 Duration=0.4 Life=0.6 StartSpeed=0.8 Gravity=-0.5 Spin=40 StartSize=0.5 EndSize=1.3 StartColor=a8977aaa EndColor=a8977a00"
            ),
            At(
                1,
                "rot=-90,0,0 "
                    + Invariant(
                        $"Shape=Cone Radius=0.6 Spread=6 Burst=0 Rate=60 Duration=0.4 Life=0.25 StartSpeed=7 StartSize=0.05 EndSize=0.02 Stretch=0.12 {Colors("ffe0b0")}"
                    ),
                0.6f
            )
        );
        // The war cry as visible sound waves.
        Add(
            bundle,
            "skill_3_4",
            [
                At(0.13f, Shine("ff4a2a", 5, 1)),
                .. Enumerable
                    .Range(0, 4)
                    .Select(i => After(i * 0.12f, At(1.5f, $"{Once("ring", 0.45f, 0.6f, 5.4f)} {Colors("ffb08a", "99")}"))),
                At(0.15f, Dust(6, 14)),
                Invariant(
                    $"{Picture}flame Shape=Circle Radius=0.7 Burst=0 Rate=34 Duration=0.7 Life=0.6 StartSpeed=0.1 Gravity=-3.4 Additive=false Turns=20 StartSize=0.7 EndSize=0.2 StartColor=ff6a3a EndColor=d8180a00"
                ),
            ]
        );
        // The ground splits open in front of the hero, further and further.
        Add(
            bundle,
            "skill_3_6",
            [
                .. Enumerable
                    .Range(0, 5)
                    .SelectMany(i =>
                        new[]
                        {
                            After(i * 0.06f, At(0.12f, Crack(3.2f + i * 0.3f, 1.9f), 0.6f + i * 1.3f)),
                            After(
                                i * 0.06f,
                                At(0.13f, $"{Once("crack", 1, 2.6f + i * 0.3f, 3.2f)} Flat=true {Colors("ff8a2a")}", 0.6f + i * 1.3f)
                            ),
                            After(i * 0.06f, At(0.1f, Stones(7, 9 + i, 0.5f, 0.28f), 0.6f + i * 1.3f)),
                            After(i * 0.06f, At(0.2f, Fire(5, 4.5f, 1.1f, 0.4f), 0.6f + i * 1.3f)),
                        }
                    ),
                At(0.13f, Shine("ff6a1a", 9, 1), 2.5f),
                At(0.15f, Dust(9, 16, "a8977a", 0.9f)),
                At(0.8f, Flash("ffe8c0", 3.4f)),
            ]
        );
    }

    // ---- The bow

    static void Arrows(BundleWriter bundle)
    {
        // The arrow lies along z with its tip at 0.5. Arrow below finds it by the bundle and name
        // given here.
        Models.Still(
            bundle,
            "arrow",
            shape =>
            {
                // The head starts at 0.34, inside the shaft that ends at 0.36, so no gap shows
                // between them.
                shape
                    .With(C("8a6844"))
                    .Tube(new(0, 0, -0.4f), new(0, 0, 0.36f), [(0, 0.012f), (1, 0.012f)], 5)
                    .With(C("dfe6ec"))
                    .Tube(new(0, 0, 0.34f), new(0, 0, 0.5f), [(0, 0.035f), (1, 0.002f)], 4);
                // Two thin plates crossed at a right angle are the feathers, visible from all
                // sides.
                shape.With(C("e8f4c8")).Box(0, 0, -0.34f, 0.09f, 0.008f, 0.14f).Box(0, 0, -0.34f, 0.008f, 0.09f, 0.14f);
            },
            "vfx_common"
        );
        // Rings across the arrow's path.
        const string Across = "rot=90,0,0 Flat=true InWorld=false";
        // Must begin with "Mesh ", since that is how Fly tells a mesh from a particle system.
        const string Arrow = "Mesh arrow Mesh=vfx_common|arrow SharedMaterials=ent_common|plain CastsShadow=false";
        // Leaves thrown out in one burst: the drag soon slows them, and the spin keeps them
        // tumbling.
        string Whirl(string color, int burst, float speed) =>
            Invariant(
                $"{Picture}leaf Additive=false Shape=Sphere Radius=0.3 Burst={burst} Rate=0 Duration=0.1 Life=0.9 StartSpeed={speed} Drag=2.5 Gravity=1.2 Spin=300 StartSize=0.2 EndSize=0.12 {Colors(color)}"
            );
        // Arrows over a square with sides of twice the radius. They fall 24 * 0.19 = 4.56 in their
        // life, so At must place them about that high. The burst is an integer division: a rate of
        // 110 gives 13 at once, and 0.3 seconds add about 33.
        string Rain(float radius, int rate, float seconds) =>
            Invariant(
                $"{Picture}arrow Additive=false Shape=Box BoxSize={radius * 2},0.6,{radius * 2} Burst={rate / 8} Rate={rate} Duration={seconds} Life=0.19 LifeSpread=0.05 StartSpeed=-24 SpeedSpread=0.08 StartSize=0.32 EndSize=0.32 Stretch=0.03 StartColor=e8dcc0 EndColor=c8f08aee"
            );
        // Everything sits at height 1, and the leaves are few and slow beside the sparks, so the
        // hit itself stays clear.
        Add(
            bundle,
            "hit_4",
            On(
                At(1, Flash("f4ffd8", 1.2f)),
                At(1, Sparks("c8f07a", 10, 6.5f, 0.08f)),
                At(1, Whirl("8fc05a", 4, 2.2f)),
                At(1, $"{Once("ring", 0.18f, 0.2f, 1.2f)} Additive=false {Colors("e8ffc8")}")
            )
        );
        // The arrows start 4.2 up and need about 0.17 seconds to come down. Dust, leaves, wave and
        // sparks wait 0.1 to 0.14 seconds, so the ground answers as the first ones arrive.
        Add(
            bundle,
            "burst_4",
            At(0.13f, Shine("a8e05a", 6, 0.6f)),
            At(4.2f, Rain(2, 110, 0.3f)),
            After(0.12f, At(0.2f, Dust(3.5f, 9))),
            After(0.1f, At(0.5f, Whirl("a8d86a", 12, 4))),
            After(0.1f, At(0.12f, Wave("d8f8a8", 3, 0.4f))),
            After(0.14f, At(0.3f, Sparks("e8f8c0", 14, 4, 0.07f)))
        );
        // The ring stands across the shot, and the same quarter turn sends seven streaks forward
        // from the bow.
        Add(
            bundle,
            "loose_4",
            Flash("eaffd0", 0.7f),
            $"{Once("ring", 0.16f, 0.1f, 0.6f)} {Across} {Colors("e8ffd0", "99")}",
            "rot=90,0,0 "
                + Invariant(
                    $"Shape=Cone Radius=0.05 Spread=10 Burst=7 Rate=0 Duration=0.1 Life=0.2 StartSpeed=9 StartSize=0.04 EndSize=0.02 Stretch=0.06 {Colors("e8ffd0")}"
                )
        );
        // A negative speed draws the sparks inwards: from a radius of 0.9 they travel 4 * 0.2 =
        // 0.8 and end close to the centre. Both systems stop at about a quarter of a second.
        Add(
            bundle,
            "draw_4",
            Invariant(
                $"Shape=Sphere Radius=0.9 Burst=0 Rate=60 Duration=0.24 Life=0.2 StartSpeed=-4 StartSize=0.12 EndSize=0.03 InWorld=false {Colors("c8ff8a")}"
            ),
            Invariant(
                $"{Picture}flare InWorld=false Shape=Point Burst=0 Rate=24 Duration=0.26 Life=0.12 StartSpeed=0 StartSize=0.4 EndSize=0.9 {Colors("d8ffa8")}"
            )
        );
        // Three rings at 1, 1.9 and 2.7 ahead, 0.04 seconds apart and smaller each time, so they
        // seem to follow the arrow away from the bow.
        Add(
            bundle,
            "skill_4_1",
            At(1.35f, $"{Once("ring", 0.26f, 0.3f, 2)} {Across} {Colors("d8ffa0")}", 1),
            After(0.04f, At(1.35f, $"{Once("ring", 0.26f, 0.2f, 1.4f)} {Across} {Colors("ffffff")}", 1.9f)),
            After(0.08f, At(1.35f, $"{Once("ring", 0.24f, 0.1f, 0.9f)} {Across} {Colors("d8ffa0")}", 2.7f)),
            At(1.35f, Flash("f0ffd8", 1.6f), 0.8f),
            At(0.15f, Dust(4, 9)),
            At(0.13f, Shine("a8e05a", 3.4f, 0.35f))
        );
        // The flash is high, at 1.8, because the shot goes upwards; the flight itself is the
        // template arrows_up below.
        Add(bundle, "skill_4_2", At(1.8f, Flash("eaffd0", 1.6f), 0.5f), At(0.13f, Shine("a8e05a", 3, 0.4f)));
        // Arrows fly up from the bow and come down in the target area.
        bundle.Add(
            "template",
            "arrows_up",
            "Node arrows_up\n  +FXTimeDelete FXTime=0.5 checkUpdateTime=true\n"
                + string.Concat(
                    Enumerable
                        .Range(0, 5)
                        .Select(i =>
                            Invariant(
                                $"  Node arrow_{i} at={(i - 2) * 0.12f},0,0.4\n    +FX_MoveArcBall arcHeightMin={1.6f + i % 3 * 0.7f} arcHeightMax={2.2f + i % 3 * 0.7f}\n    Particles head Loop=true {Core("flare", "f4ffd8", 1.1f)}\n    Particles tail Loop=true {Tail("", "f4ffd8", "8ae03a", 0.34f, 150, 0.3f)}\n"
                            )
                        )
                )
        );
        // Dust and a few leaves at the hero's feet accompany the jump or step; there is no light
        // here.
        Add(bundle, "skill_4_3", At(0.15f, Dust(4, 9)), At(0.5f, Whirl("a8d86a", 8, 3)));
        // Leaves and drops use circles of different radius, 0.8 and 0.6, and both keep coming for
        // 0.8 seconds.
        Add(
            bundle,
            "skill_4_4",
            At(0.13f, Shine("8ae07a", 3.6f, 1.1f)),
            Invariant(
                $"{Picture}leaf Additive=false Shape=Circle Radius=0.8 Burst=0 Rate=22 Duration=0.8 Life=1 StartSpeed=0.1 Gravity=-2.2 Spin=200 StartSize=0.24 EndSize=0.12 {Colors("8fd05a")}"
            ),
            Invariant(
                $"{Picture}drop Shape=Circle Radius=0.6 Burst=0 Rate=22 Duration=0.8 Life=0.9 StartSpeed=0.05 Gravity=-2.6 StartSize=0.34 EndSize=0.1 {Colors("a8ff9a")}"
            )
        );
        // The hawk lies flat at 1.2 and grows from 1.6 to 5 while it fades. Turns=0 and
        // InWorld=false keep it pointing the way the hero faces.
        Add(
            bundle,
            "skill_4_6",
            At(0.13f, Rune("d8ffa8", 4.4f, 1)),
            At(0.13f, Shine("a8e05a", 5.5f, 0.9f)),
            At(0.2f, Dust(7, 12)),
            At(0.6f, Whirl("b8e87a", 16, 5)),
            At(1.2f, Invariant($"{Once("hawk", 0.6f, 1.6f, 5)} Flat=true Turns=0 InWorld=false {Colors("e0ffb8")}"), 0.6f)
        );
        // The mesh takes index 0 in Fly, so its one particle system is named p1.
        Fly(bundle, "projectile_4", Arrow, Tail("", "f4ffd8", "c8f08a", 0.1f, 90, 0.16f));
        // Puts a scale between the node's name and its first property. The text still begins with
        // "Mesh ", so Fly treats it as a mesh.
        Fly(
            bundle,
            "projectile_401",
            Arrow.Replace("arrow Mesh", "arrow scale=1.8 Mesh"),
            Core("flare", "e8ffc8", 1.2f),
            Tail("", "f8ffe8", "8ae03a", 0.34f, 110, 0.34f),
            Tail("leaf", "a8d86a", "a8d86a", 0.26f, 24, 0.5f, "Additive=false Spin=300")
        );
        // Fly refers to this name for projectiles whose name starts with "projectile_4".
        Impact(bundle, "splinters", "AutoDeSpawnParticleSystem", Splinters);
        // Five arrows that fan out, each with its own splinters for hitting a wall.
        static string Quiet(IEnumerable<string> systems) =>
            string.Concat(systems.Select((system, i) => $"      Particles p{i} PlayOnStart=false {system}\n"));
        // Written by hand, not through Fly, because one template holds five arrows with a collider
        // each. i runs from -2 to 2: the offset is i * 0.15, the outer arrows start up to 0.02
        // later, and the speeds are 56, 55, 58, 61 and 60, as % keeps the sign. There must be as
        // many impact nodes as arrows; their -90 undoes the volley's 90. All particles have
        // PlayOnStart=false, so something else has to start them.
        bundle.Add(
            "template",
            "projectile_405",
            "Node projectile_405 layer=Effect\n  +AutoDestructParticleSystem\n  Node volley rot=90,0,0\n"
                + "    +GE_CompositeEffectHandler SizeBottom=1 SizeUp=10 Offset=10 ShowProjectileEffect=true\n"
                + string.Concat(
                    Enumerable
                        .Range(-2, 5)
                        .Select(i =>
                            Invariant(
                                $"    Node arrow{i + 2}\n      +BoxCollider Size=0.1,0.1,0.8 IsTrigger=true\n      +GE_CompositeEffectCollisionDetector m_fBottomRandPos={i * 0.15f} m_fSpeed={58 + i * 3 % 4} m_fStartTime={MathF.Abs(i) * 0.01f}\n      {Arrow}\n"
                            ) + Quiet([$"Loop=true {Tail("", "f4ffd8", "c8f08a", 0.12f, 90, 0.2f)}"])
                        )
                )
                + string.Concat(Enumerable.Range(0, 5).Select(i => $"    Node impact{i} rot=-90,0,0\n{Quiet(Splinters)}"))
        );
        // The hawk picture replaces the arrow mesh. At 26 a second with a life of 0.12, about
        // three overlap, so the bird does not blink, and InWorld=false keeps it with the
        // projectile.
        Fly(
            bundle,
            "projectile_406",
            Invariant(
                $"{Picture}hawk InWorld=false Flat=true Turns=0 Shape=Point StartSpeed=0 Life=0.12 LifeSpread=0 Rate=26 StartSize=3 EndSize=3.1 {Colors("e8ffc0")}"
            ),
            Tail("", "e8ffc0", "8ae03a", 0.5f, 90, 0.4f),
            Tail("leaf", "a8d86a", "a8d86a", 0.3f, 26, 0.6f, "Additive=false Spin=300")
        );
    }
}
