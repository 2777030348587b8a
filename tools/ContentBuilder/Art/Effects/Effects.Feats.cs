/*
 * Builds the templates of the bosses' great attacks. Feats describes an attack through its local
 * function Feat, which joins three parts: the circles from Warning, systems that run during the
 * warning, and the hit, whose systems are all delayed by the warning's length. Systems are plain
 * text, so the helpers here take strings, wrap them or replace parts of them. Numbers go through
 * Invariant, because a decimal comma would break values such as 0.1,0.1,0.1.
 */
using Vandor.Engine;
using static System.FormattableString;

namespace Vandor.ContentBuilder;

// Bosses' great attacks: a warning on the ground that fills up, then the hit itself. Times and sizes must match the table
// EntityDynamicVolume.
public static partial class Effects
{
    /// <summary>
    /// Six digits without alpha; Mark appends the two alpha digits.
    /// </summary>
    const string Danger = "ff4a2a";

    static string[] Warning(float reach, float seconds)
    {
        string Mark(string picture, float from, float to, string alpha) =>
            At(
                0.16f,
                Invariant(
                    $"{Once(picture, seconds, from, to)} Flat=true Additive=false Turns=0 StartColor={Danger}{alpha} EndColor={Danger}{alpha}"
                )
            );
        // The painted circle fills 0.92 of its texture, so the quad must be larger: a reach of 3
        // needs 6.52 to show a circle 6 across.
        var size = reach * 2 / EffectPictures.MarkReach;
        // The outline has its full size from the start, while the disc grows from 12 percent to
        // meet it just as the time is up. Start and end colours are equal, so neither fades.
        return [Mark("mark", size, size, "ff"), Mark("disc", size * 0.12f, size, "aa")];
    }

    /// <summary>An object that falls from the sky and lands when the warning is full.</summary>
    static string Falls(string picture, string color, float size, float lands, string more = "Additive=false Spin=260") =>
        After(
            lands - 0.4f,
            At(
                9,
                Invariant(
                    $"{Picture}{picture} Shape=Box BoxSize=0.1,0.1,0.1 Burst=1 Rate=0 Duration=0.1 Life=0.4 LifeSpread=0 StartSpeed=-22 SpeedSpread=0 StartSize={size} EndSize={size} StartColor={color} EndColor={color} {more}"
                )
            )
        );

    static void Feats(BundleWriter bundle)
    {
        // Times in "then" count from the hit. Those in "before" count from the start of the
        // warning, so Falls must be given the same seconds as the Feat around it.
        void Feat(string name, float reach, float seconds, string[] before, params string[] then) =>
            Add(bundle, name, [.. Warning(reach, seconds), .. before, .. then.Select(system => After(seconds, system))]);
        // Reuses Ice in brown by swapping its two colours in the finished text. Both codes must
        // match what Ice writes; if they differ, Replace changes nothing and the thorns keep the
        // colours of ice.
        string Thorns(int burst, float reach, float size) =>
            Ice(burst, reach, size).Replace("f0fcff", "8a6a4a").Replace("8fd8ff00", "4a382a00");
        // Flames that keep coming for 0.7 seconds over a disc, rather than in one burst.
        string Blaze(float reach, int rate) =>
            Invariant(
                $"{Picture}flame Shape=Cone Radius={reach} Spread=4 Burst=0 Rate={rate} Duration=0.7 Life=0.5 StartSpeed=1 Turns=30 StartSize=0.6 EndSize=0.15 Additive=false StartColor=ffb03a EndColor=e8280a00"
            );

        // Glow and stone fall together and land at 1.3, when the hit starts. The glow passes an
        // empty last argument, which drops the Additive=false and the spin of the default.
        Feat(
            "feat_heart",
            3,
            1.3f,
            [Falls("glow", "ff8a3a", 1.6f, 1.3f, ""), Falls("stone", "5a3020", 0.9f, 1.3f)],
            At(0.12f, Crack(4, 1.8f)),
            At(0.13f, Shine("ff7a1a", 7, 0.8f)),
            At(1, Flash("fff0c0", 3)),
            At(0.4f, Fire(20, 5, 1.1f, 0.6f)),
            At(0.2f, Blaze(2, 34)),
            At(0.3f, Stones(12, 8, 0.6f, 0.2f, "5a3a2a")),
            At(0.12f, Wave("ffc87a", 3.4f, 0.35f))
        );
        // Nothing falls here, so the list before the hit is empty and the circles alone announce
        // it.
        Feat(
            "feat_slam",
            6,
            1.7f,
            [],
            At(0.12f, Crack(11, 2.4f)),
            At(0.15f, Dust(11, 26, "a8977a", 0.9f)),
            At(0.1f, Stones(26, 9, 3.4f, 0.34f)),
            At(0.12f, Wave("ffe0b0", 6.4f, 0.4f)),
            At(0.14f, Shine("ffb06a", 12, 0.5f))
        );
        // The falling stone has size 2.6, nearly the reach of 2.8, and the fragments have its
        // colour, so they seem to come from it.
        Feat(
            "feat_rock",
            2.8f,
            1.3f,
            [Falls("stone", "7a736a", 2.6f, 1.3f)],
            At(0.12f, Crack(4.4f, 1.8f)),
            At(0.15f, Dust(6, 14, "a8977a", 0.7f)),
            At(0.3f, Stones(16, 7, 0.8f, 0.34f, "7a736a")),
            At(0.12f, Wave("e8dcc0", 3, 0.35f))
        );
        // The pictures of the crack and the rune, in pale colours and laid flat, serve as the
        // threads of the web. Their end alpha is 00, so they fade.
        Feat(
            "feat_web",
            3.2f,
            1.2f,
            [Falls("puff", "e8f4f0", 1.6f, 1.2f)],
            At(0.13f, $"{Once("crack", 2, 5.6f, 6.4f)} Flat=true Additive=false StartColor=f0f8f4ee EndColor=f0f8f400"),
            At(0.14f, $"{Once("rune", 1.6f, 5, 5.6f)} Flat=true Additive=false StartColor=d8f0e8aa EndColor=d8f0e800"),
            At(0.3f, Smoke("e8f4f0", 0.8f, 10)),
            At(0.12f, Wave("e8fff4", 3.2f, 0.35f))
        );
        Feat(
            "feat_pounce",
            3.4f,
            1.2f,
            [],
            At(0.12f, Crack(5, 1.6f)),
            At(0.15f, Dust(7, 16, "9a9a94", 0.7f)),
            At(0.2f, Stones(10, 6)),
            At(0.12f, Wave("d8fff0", 3.6f, 0.35f))
        );
        // The longest warning of these attacks, 1.8 seconds, for a reach of 7.
        Feat(
            "feat_warden",
            7,
            1.8f,
            [],
            At(0.12f, Crack(12, 2.4f)),
            At(0.14f, Rune("7affd8", 12, 1.2f)),
            At(0.12f, Wave("7affd8", 7.4f, 0.45f)),
            At(0.15f, Dust(12, 26, "6a7a70", 0.9f)),
            At(0.3f, Stones(22, 9, 3.6f, 0.34f)),
            At(0.4f, Leaves("e0a83c", 40, 8))
        );
        // Two groups of thorns: ten over a radius of 1.6 and four taller ones close to the centre.
        Feat(
            "feat_roots",
            2.6f,
            1.1f,
            [],
            At(0.12f, Crack(4, 1.6f)),
            At(0.1f, Thorns(10, 1.6f, 1.5f)),
            At(0.1f, Thorns(4, 0.5f, 2)),
            At(0.15f, Dust(4, 10, "6a5a4a", 0.6f)),
            At(0.4f, Leaves("e0a83c", 14, 5)),
            At(0.13f, Shine("7affd8", 4.4f, 0.6f))
        );
        // The widest attack, with a reach of 9. A glowing crack lies 0.01 above the dark one, so
        // the two flat pictures do not share a plane.
        Feat(
            "feat_quake",
            9,
            1.7f,
            [],
            At(0.12f, Crack(17, 2.6f)),
            At(0.13f, $"{Once("crack", 1, 14, 16)} Flat=true {Colors("ff7a3a")}"),
            At(0.15f, Dust(15, 34, "8a7a6a", 1)),
            At(0.1f, Stones(34, 10, 5, 0.4f, "4a4044")),
            At(0.12f, Wave("ffb08a", 9.4f, 0.5f))
        );
        // The shortest list of systems: dust, stones and a wave slightly wider than the warning.
        Feat("feat_charge", 2.4f, 1.3f, [], At(0.15f, Dust(6, 14)), At(0.2f, Stones(8, 6)), At(0.12f, Wave("ffe0b0", 2.6f, 0.3f)));
    }
}
