/*
 * Builds text templates for particle effects and puts them in the vfx_common bundle. Small helpers
 * each return one particle system as a line of key=value settings; At puts a position in front of
 * such a line, while After and On append a delay or a shift towards the camera. Methods such as
 * Hits and Moments combine these lines and hand them to Add, which reads the timings back out of
 * the text to set the effect's lifetime, or to Stay, which sets none; both end in Write. Ground
 * warnings take another path: Areas builds flat meshes and writes their templates itself.
 */
using System.Globalization;
using System.Text.RegularExpressions;
using Vandor.Engine;
using static System.FormattableString;

namespace Vandor.ContentBuilder;

/// <summary>Makes the effects for hits, skills and other events. An effect stands on the ground at a character's position and is removed
/// when its last particle has faded.</summary>
public static partial class Effects
{
    /// <summary>
    /// Ends in the separator, so a picture name must follow directly: Picture plus "flare" gives
    /// Texture=vfx_common|flare. The bundle name in it must stay equal to the one that Make opens.
    /// </summary>
    const string Picture = "Texture=vfx_common|";

    /// <summary>
    /// The single public entry. The groups share one bundle, so an effect name has to be unique
    /// across all of them, not just within its own method.
    /// </summary>
    public static void Make(Build build)
    {
        var bundle = build.Bundle("vfx_common");
        EffectPictures.Make(bundle);
        Hits(bundle);
        Moments(bundle);
        Blades(bundle);
        Spells(bundle);
        Slams(bundle);
        Arrows(bundle);
        Lasting(bundle);
        Weapons(bundle);
        Areas(build, bundle);
        Feats(bundle);
        // The position in this list becomes part of the path: Default is 0_AfterImage_Default and
        // Red is 1_AfterImage_Red. Inserting or reordering entries therefore renames the ones
        // behind them; add new colors at the end. Colors here are four numbers from 0 to 1, not
        // the hex digits used for particles, and the materials go to BuiltIn instead of the
        // effects bundle.
        foreach (
            var (i, (name, color)) in new[]
            {
                ("Default", "0.7,0.8,1,1"),
                ("Red", "1,0.35,0.3,1"),
                ("Green", "0.4,1,0.5,1"),
                ("Blue", "0.35,0.65,1,1"),
                ("Purple", "0.75,0.45,1,1"),
                ("Orange", "1,0.6,0.25,1"),
                ("Yellow", "1,0.9,0.4,1"),
            }.Index()
        )
            build.BuiltIn.Add(
                "material",
                $"Etc/AfterImageMaterial/{i}_AfterImage_{name}",
                $"shader {ConstCustomShaders.GetShaderName(eVandorM_Shader_Type.ForAfterImage)}\n_RimColor {color}\n"
            );
    }

    // ---- Building blocks

    static string NumberOf(string system, string name, string otherwise) =>
        Regex.Match(system, $@"\b{name}=([\d.]+)") is { Success: true } found ? found.Groups[1].Value : otherwise;

    /// <summary>
    /// Takes the first setting of that exact name; the equals sign in the pattern keeps Life from
    /// matching LifeSpread. Only digits and dots are read, so a negative value counts as absent and
    /// yields the fallback. The invariant culture is needed because the settings use a dot for
    /// decimals.
    /// </summary>
    static float Time(string system, string name, string otherwise) =>
        float.Parse(NumberOf(system, name, otherwise), CultureInfo.InvariantCulture);

    /// <summary>
    /// Adds an effect that ends by itself. Needs at least one system, since Max throws on an empty
    /// list.
    /// </summary>
    static void Add(BundleWriter bundle, string name, params string[] systems)
    {
        // The last particle may appear at the very end of the emission and live for the longest
        // spread life, so delay, duration and stretched life are summed, and the slowest system
        // wins. For Rise with its defaults this is 0 + 0.8 + 0.9 * 1.3 = 1.97 seconds. The
        // fallback values stand for settings that a line leaves out, so they have to agree with
        // what the particle system itself assumes.
        var life = systems.Max(system =>
            Time(system, "StartDelay", "0")
            + Time(system, "Duration", "1")
            + Time(system, "Life", "0.8") * (1 + Time(system, "LifeSpread", "0.3"))
        );
        // Loop=true is not looked at, so a looping system passed to Add is still cut off after its
        // computed time.
        Write(bundle, name, life, systems);
    }

    /// <summary>Adds an effect that stays until the code removes it.</summary>
    static void Stay(BundleWriter bundle, string name, params string[] systems) => Write(bundle, name, 0, systems);

    /// <summary>
    /// A line that starts with "Trail " already names its own node and is written as it is; other
    /// lines become Particles nodes p0, p1 and so on. The index counts trails too, so numbers can
    /// have gaps. Life is rounded to two decimals, and a life of 0 is what Stay uses for no time
    /// limit.
    /// </summary>
    static void Write(BundleWriter bundle, string name, float life, string[] systems) =>
        bundle.Add(
            "template",
            name,
            Invariant($"Node {name}\n  +FXTimeDelete FXTime={life:0.##}\n")
                + string.Concat(
                    systems.Select(
                        (system, i) =>
                            system.StartsWith("Trail ", StringComparison.Ordinal) ? $"  {system}\n" : $"  Particles p{i} {system}\n"
                    )
                )
        );

    /// <summary>
    /// Height comes first because it is the one most often needed; z and x follow the system. The
    /// position goes in front of the text, so a trail from Band must not be passed through here: it
    /// would no longer start with "Trail " and Write would wrap it as particles.
    /// </summary>
    static string At(float y, string system, float z = 0, float x = 0) => Invariant($"at={x},{y},{z} {system}");

    /// <summary>
    /// Appends the delay at the end, so it can wrap a line with or without At. Add finds the
    /// StartDelay in the text and lengthens the effect's life by it.
    /// </summary>
    static string After(float seconds, string system) => Invariant($"{system} StartDelay={seconds}");

    /// <summary>
    /// Fades to transparent by appending 00 as the end alpha, so the color must be exactly six hex
    /// digits. Colors("ffe27a", "88") gives StartColor=ffe27a88 EndColor=ffe27a00.
    /// </summary>
    static string Colors(string color, string alpha = "") => $"StartColor={color}{alpha} EndColor={color}00";

    /// <summary>
    /// A single still particle: a burst of one, no further emission and no life spread, so it lasts
    /// exactly its life and Add counts life + 0.1. Callers append colors and flags, and must not
    /// repeat a key that is already set here.
    /// </summary>
    static string Once(string picture, float life, float from, float to) =>
        Invariant(
            $"{Picture}{picture} Shape=Point Burst=1 Rate=0 Duration=0.1 Life={life} LifeSpread=0 StartSpeed=0 StartSize={from} EndSize={to}"
        );

    /// <summary>
    /// Only finished strings are inserted here, so Invariant is not needed; Once has already
    /// formatted the numbers. The flare grows from 0.7 to 1.5 times the size.
    /// </summary>
    static string Flash(string color, float size = 1) => $"{Once("flare", 0.22f, size * 0.7f, size * 1.5f)} {Colors(color)}";

    static string Glow(string color, float size) => $"{Once("drop", 0.35f, size, size * 1.3f)} {Colors(color, "88")}";

    /// <summary>
    /// Differs from Flash in being drawn without additive blending, which keeps the color visible
    /// on bright ground.
    /// </summary>
    static string Slash(string color, float size, float life = 0.2f) =>
        $"{Once("cut", life, size * 0.7f, size * 1.25f)} Additive=false Turns=80 {Colors(color)}";

    /// <summary>Draws particles nearer to the camera, so that they appear in front of the body and not inside it.</summary>
    static string[] On(params string[] systems) =>
        [.. systems.Select(system => system.Contains("Flat=true", StringComparison.Ordinal) ? system : system + " Near=1.1")];

    /// <summary>
    /// Reach is a radius but EndSize is a full width, hence the doubling: a reach of 2.6 ends at
    /// EndSize=5.2. The ring begins at 0.4 whatever the reach, so a longer reach with the same life
    /// also runs faster.
    /// </summary>
    static string Wave(string color, float reach, float life = 0.45f) =>
        $"{Once("ring", life, 0.4f, reach * 2)} Flat=true Additive=false {Colors(color, "dd")}";

    static string Rune(string color, float size, float life = 1) =>
        $"{Once("rune", life, size * 0.8f, size)} Flat=true Additive=false Turns=0 Spin=70 {Colors(color)}";

    static string Pillar(string color, float size, float life = 0.8f) =>
        $"{Once("beam", life, size * 0.8f, size)} Turns=0 {Colors(color, "88")}";

    /// <summary>The trail that a blade leaves in the air.</summary>
    static string Band(string color, string root, string tip, float seconds = 0.2f, float life = 0.13f, string alpha = "dd") =>
        Invariant($"Trail band Root={root} Tip={tip} Duration={seconds} Life={life} Color={color}{alpha}");

    /// <summary>Light on the ground below the effect.</summary>
    static string Shine(string color, float size, float life = 0.5f) =>
        $"{Once("glow", life, size * 0.8f, size)} Flat=true Additive=false {Colors(color, "aa")}";

    /// <summary>
    /// Additive blending can only brighten, so the dark default color needs Additive=false to show
    /// at all.
    /// </summary>
    static string Crack(float size, float life = 1.4f, string color = "1c120a") =>
        $"{Once("crack", life, size * 0.8f, size)} Flat=true Additive=false {Colors(color, "ee")}";

    /// <summary>Dust that rolls outwards over the ground.</summary>
    static string Dust(float speed, int burst = 12, string color = "a8977a", float size = 0.5f) =>
        Invariant(
            $"{Picture}puff Additive=false Shape=Circle Radius=0.3 Burst={burst} Rate=0 Duration=0.1 Life=0.7 StartSpeed={speed} SpeedSpread=0.25 Drag=3.5 Gravity=-0.5 Spin=50 StartSize={size} EndSize={size * 2.6f} StartColor={color}99 EndColor={color}00"
        );

    /// <summary>
    /// Strong gravity pulls the stones back down within their short life. The end alpha is aa, so
    /// they are still clearly visible when they vanish.
    /// </summary>
    static string Stones(int burst, float speed, float radius = 0.5f, float size = 0.2f, string color = "6f6252") =>
        Invariant(
            $"{Picture}stone Additive=false Shape=Cone Radius={radius} Spread=38 Burst={burst} Rate=0 Duration=0.1 Life=0.75 StartSpeed={speed} Gravity=16 Spin=500 StartSize={size} EndSize={size * 0.7f} StartColor={color} EndColor={color}aa"
        );

    /// <summary>
    /// Negative gravity lifts the flames. Start and end differ in hue, yellow to red, so the colors
    /// are written out instead of using Colors, which keeps one hue. Size shrinks to 35 percent, so
    /// 0.7 ends near 0.25.
    /// </summary>
    static string Fire(int burst, float speed, float size = 0.7f, float radius = 0.3f, string shape = "Sphere") =>
        Invariant(
            $"{Picture}flame Additive=false Shape={shape} Radius={radius} Spread=20 Burst={burst} Rate=0 Duration=0.1 Life=0.5 StartSpeed={speed} Drag=2.5 Gravity=-2.5 Turns=50 StartSize={size} EndSize={size * 0.35f} StartColor=ffb83a EndColor=e8280a00"
        );

    /// <summary>
    /// The spikes do not move: they stand at the given reach and grow in place, from 0.35 to 1.5
    /// times the size, so 0.9 grows from about 0.32 to 1.35.
    /// </summary>
    static string Ice(int burst, float reach, float size = 0.9f) =>
        Invariant(
            $"{Picture}spike Additive=false Shape=Circle Radius={reach} Burst={burst} Rate=0 Duration=0.1 Life=0.75 LifeSpread=0.15 StartSpeed=0 Turns=24 StartSize={size * 0.35f} EndSize={size * 1.5f} StartColor=f0fcff EndColor=8fd8ff00"
        );

    static string Bolt(string color, float size, float life = 0.2f) => $"{Once("bolt", life, size, size)} Turns=14 {Colors(color)}";

    /// <summary>
    /// Names no texture, unlike most helpers here. Stretch draws each spark out along its flight.
    /// </summary>
    static string Sparks(string color, int burst = 16, float speed = 4, float size = 0.1f, float gravity = 7) =>
        Invariant(
            $"Additive=false Shape=Sphere Radius=0.1 Burst={burst} Rate=0 Duration=0.1 Life=0.45 StartSpeed={speed} StartSize={size} EndSize=0.01 Gravity={gravity} Drag=1.5 Stretch=0.05 {Colors(color)}"
        );

    /// <summary>A firework: it opens in the sky, hangs there for a moment, and sinks.</summary>
    static string Bloom(string color) =>
        $"Shape=Sphere Radius=0.1 Additive=false Burst=110 Rate=0 Duration=0.1 Life=1.7 LifeSpread=0.2 StartSpeed=9 SpeedSpread=0.25 StartSize=0.6 EndSize=0.2 Gravity=1.2 Drag=2 Stretch=0.05 {Colors(color)}";

    /// <summary>
    /// Height is passed as the start speed, not as a distance: with a life of 0.9, a height of 2
    /// climbs about 1.8. Emission goes on for the given seconds, so the defaults give 8 + 36 * 0.8,
    /// about 37 drops, and a longer time also prolongs the whole effect.
    /// </summary>
    static string Rise(string color, float height = 2, float radius = 0.7f, float seconds = 0.8f) =>
        Invariant(
            $"{Picture}drop Shape=Cone Radius={radius} Spread=3 Burst=8 Rate=36 Duration={seconds} Life=0.9 StartSpeed={height} StartSize=0.32 EndSize=0.1 {Colors(color)}"
        );

    static string Smoke(string color, float size = 0.5f, int burst = 7) =>
        Invariant(
            $"{Picture}puff Additive=false Shape=Sphere Radius=0.25 Burst={burst} Rate=0 Duration=0.1 Life=0.8 StartSpeed=0.9 Drag=2 Gravity=-0.4 Spin=40 StartSize={size} EndSize={size * 2.4f} StartColor={color}77 EndColor={color}00"
        );

    static string Flakes(string picture, string color, int burst, float speed, float size = 0.25f) =>
        Invariant(
            $"{Picture}{picture} Shape=Sphere Radius=0.3 Burst={burst} Rate=0 Duration=0.1 Life=0.7 StartSpeed={speed} Drag=2 Gravity=1.5 Spin=180 StartSize={size} EndSize={size * 0.5f} {Colors(color)}"
        );

    static string Leaves(string color, int burst, float speed) =>
        Invariant(
            $"{Picture}drop Additive=false Shape=Sphere Radius=0.3 Burst={burst} Rate=0 Duration=0.1 Life=0.9 StartSpeed={speed} Drag=2.5 Gravity=1.2 Spin=300 StartSize=0.16 EndSize=0.1 {Colors(color)}"
        );

    // ---- The effects

    static void Hits(BundleWriter bundle)
    {
        // On brings both systems in front of the body that was hit.
        Add(
            bundle,
            "hit_claw",
            On(
                At(1.1f, $"{Once("claws", 0.28f, 0.8f, 1.05f)} Turns=50 Additive=false {Colors("ff7a6a")}"),
                At(1, Sparks("ff6a5a", 9, 3, 0.08f))
            )
        );
        // The smaller white burst dies after 0.12 seconds and leaves the yellow one, which lasts
        // 0.2. The slash starts 0.04 later so that it follows the burst. On leaves the wave alone
        // because it is flat on the ground.
        Add(
            bundle,
            "hit_critical",
            On(
                At(0.9f, $"{Once("burst", 0.2f, 1.6f, 3)} Additive=false {Colors("ffe27a")}"),
                At(0.9f, $"{Once("burst", 0.12f, 1, 1.8f)} Additive=false {Colors("ffffff")}"),
                After(0.04f, At(0.9f, Slash("ffffff", 3, 0.2f))),
                At(0.9f, Sparks("ffd24a", 26, 8.5f, 0.15f)),
                At(0.1f, Wave("ffc84a", 1.9f, 0.35f))
            )
        );
        // Ground hits of giants, and the splash where a slime lands.
        Add(bundle, "slam", At(0.06f, Wave("e0d0b0", 2.6f)), At(0.3f, Smoke("8a7a6a", 0.9f, 12)), At(0.3f, Sparks("b8a488", 24, 6, 0.12f)));
        // The rune lies 0.01 above the wave, so the two flat pictures do not share one plane and
        // flicker.
        Add(
            bundle,
            "slam_wild",
            At(0.07f, Rune("7affd8", 5, 1)),
            At(0.06f, Wave("7affd8", 4)),
            At(0.3f, Smoke("6a7a70", 1.1f, 14)),
            At(0.4f, Leaves("e0a83c", 26, 6)),
            At(0.3f, Sparks("c8fff0", 20, 6.5f))
        );
        // Drops are emitted for 2.4 seconds, so Rise sets the lifetime: 2.4 + 0.9 * 1.3 = 3.57.
        // The delayed rune is done by 0.4 + 0.1 + 2 = 2.5.
        Add(
            bundle,
            "death_wild",
            At(0.5f, Smoke("5a6a62", 1.2f, 14)),
            Rise("7affd8", 2.4f, 2.2f, 2.4f),
            At(0.6f, Leaves("e0a83c", 30, 4)),
            After(0.4f, At(0.07f, Rune("7affd8", 5.5f, 2)))
        );
        // Shimmering air behind the greatest skills.
        bundle.Add(
            "template",
            "shimmer",
            "Node shimmer layer=Effect\n  +FXTimeDelete FXTime=1.1\n  Node air at=0,1.1,0\n    +FX_DistortionParticle Lifetime=1.1 Radius=3.2\n"
        );
        Add(bundle, "splash", At(0.06f, Wave("9fdcff", 1.1f)), At(0.2f, Sparks("8ad4ff", 16, 3.4f, 0.1f, 9)));
        // Warnings where a giant's normal attack will land.
        Add(bundle, "danger_2", Warning(2.2f, 0.7f));
        Add(bundle, "danger_3", Warning(2.8f, 0.9f));
        // The same picture twice: the dark copy is larger throughout and shows as a rim around the
        // golden one. Keep both lives equal and the sizes in step, or the rim comes loose.
        Add(
            bundle,
            "notice",
            On(
                At(0.62f, $"{Once("alert", 0.85f, 0.6f, 0.95f)} Additive=false Turns=0 InWorld=false StartColor=5a1408 EndColor=5a1408cc"),
                At(0.62f, $"{Once("alert", 0.85f, 0.5f, 0.82f)} Additive=false Turns=0 InWorld=false StartColor=ffd24a EndColor=ff8a2acc")
            )
        );
        Add(bundle, "death", At(0.5f, Smoke("4a4450", 0.6f, 9)), Rise("b08aff", 1.5f, 0.6f));
        Add(bundle, "spawn", At(0.4f, Smoke("9a9aa4", 0.5f, 8)), At(0.06f, Wave("d8d8e8", 1.1f)));
    }

    static void Moments(BundleWriter bundle)
    {
        // Rise lasts longest here, 1.2 + 0.9 * 1.3 = 2.37 seconds, so the delayed second wave and
        // sparks have ended before the effect is removed.
        Add(
            bundle,
            "levelup",
            At(0.07f, Rune("ffb82a", 3.6f, 1.8f)),
            At(2, Pillar("ffc84a", 5.2f, 1.3f)),
            Rise("ffe08a", 3, 1, 1.2f),
            At(0.06f, Wave("ffe9a0", 2.8f, 0.7f)),
            After(0.25f, At(0.06f, Wave("ffc84a", 3.4f, 0.8f))),
            At(1.2f, Flash("fff4c8", 2.4f)),
            After(0.15f, At(1.8f, Sparks("ffe27a", 40, 5, 0.12f, 4)))
        );
        Add(bundle, "heal", Rise("4aff7a", 1.8f), At(0.07f, Wave("4aff7a", 1.1f, 0.7f)), At(1, Glow("6aff9a", 1.5f)));
        Add(bundle, "mana", Rise("4a98ff", 1.8f), At(0.07f, Wave("4a98ff", 1.1f, 0.7f)), At(1, Glow("6aa8ff", 1.5f)));
        Add(bundle, "haste", Rise("ffe27a", 1.8f), At(0.07f, Wave("ffe27a", 1.1f, 0.7f)), At(1, Glow("ffeca0", 1.5f)));
        Add(
            bundle,
            "warp",
            At(0.07f, Rune("4aa8ff", 2.8f, 1.1f)),
            At(1.8f, Pillar("5ab8ff", 4.6f, 0.9f)),
            Rise("c0e8ff", 4, 0.8f),
            At(1, Flash("d8f2ff", 2.2f))
        );
        Add(
            bundle,
            "Common_E_Changeform",
            Smoke("d8c8f0", 0.8f, 12),
            Rise("a860ff", 2.6f),
            At(0.06f, Wave("b880ff", 2)),
            At(0.07f, Rune("a860ff", 2.8f, 0.9f)),
            Flash("f0e0ff", 2)
        );
        // Each tuple holds color, delay and sideways offset. The delay also raises the burst: the
        // third one starts after 0.7 seconds at height 5.7 and x = -1.1. Its Bloom fixes the
        // lifetime at 0.7 + 0.1 + 1.7 * 1.2 = 2.84 seconds.
        Add(
            bundle,
            "Common_E_Fireworks01",
            [
                .. new[] { ("ff7a9a", 0f, 0f), ("8ad0ff", 0.35f, 1.2f), ("ffe27a", 0.7f, -1.1f) }.SelectMany(burst =>
                    new[]
                    {
                        After(burst.Item2, At(5 + burst.Item2, Bloom(burst.Item1), 0, burst.Item3)),
                        After(burst.Item2, At(5 + burst.Item2, Flash(burst.Item1, 4), 0, burst.Item3)),
                    }
                ),
            ]
        );
        // The ring shrinks from 0.9 to 0.25, closing in on the clicked point, where Wave would
        // spread away from it.
        Add(
            bundle,
            "click",
            At(0.05f, $"{Once("ring", 0.4f, 0.9f, 0.25f)} Flat=true {Colors("ffe9a0")}"),
            $"Shape=Circle Radius=0.15 Burst=12 Rate=0 Duration=0.1 Life=0.35 LifeSpread=0.05 StartSpeed=1.2 SpeedSpread=0.05 Drag=2 Gravity=-1.5 StartSize=0.08 EndSize=0.02 {Colors("ffe9a0")}"
        );
        // Written directly, without FXTimeDelete: both systems loop and nothing in the template
        // ends them, so whoever places the effect must also remove it.
        bundle.Add(
            "template",
            "ground_frost",
            "Node ground_frost\n  Particles mist at=0,0.2,0 Loop=true Additive=false Shape=Circle Radius=3.4 StartSpeed=0.12 Life=1.6 Rate=26 StartSize=0.7 EndSize=1.3 StartColor=c8ecff44 EndColor=e8f8ff00\n  Particles glitter at=0,0.1,0 Loop=true Shape=Cone Radius=3.4 Spread=3 StartSpeed=0.7 Life=1.3 Rate=36 StartSize=0.1 EndSize=0.02 StartColor=9fdcff EndColor=9fdcff00\n"
        );
        // Speed, life and height belong together: 17 * 0.35 is about 6, so the arrows fade just as
        // they reach the ground from their start at height 6. The dust radius of 2.5 is half the
        // width of the box they fall from. This template has no time limit either.
        bundle.Add(
            "template",
            "ground_arrows",
            "Node ground_arrows\n  Particles rain at=0,6,0 Loop=true Additive=false Shape=Box BoxSize=5,0.5,5 StartSpeed=-17 SpeedSpread=0.1 Life=0.35 LifeSpread=0.02 Rate=34 StartSize=0.05 EndSize=0.05 Stretch=0.05 StartColor=d8c8a0ee EndColor=d8c8a0ee\n  Particles dust at=0,0.1,0 Loop=true Additive=false Shape=Cone Radius=2.5 Spread=10 StartSpeed=0.8 Life=0.7 Rate=22 StartSize=0.25 EndSize=0.6 StartColor=a8987866 EndColor=a8987800\n"
        );
    }

    /// <summary>Effects that last for a while: buffs and debuffs on a body, and skills that go on.</summary>
    static void Lasting(BundleWriter bundle)
    {
        // Each loop starts a new picture after 1.5 seconds while the old one lives for 1.6, so
        // they overlap by 0.1 and the circle never blinks. Life must stay longer than Duration,
        // and LifeSpread at 0, for this to hold.
        string Circle(string color, float size, string picture = "rune") =>
            Invariant(
                $"{Picture}{picture} Loop=true Shape=Point Burst=1 Rate=0 Duration=1.5 Life=1.6 LifeSpread=0 StartSpeed=0 StartSize={size} EndSize={size} Flat=true Additive=false Turns=0 Spin=50 InWorld=false StartColor={color}ff EndColor={color}aa"
            );
        // The motes barely have a speed of their own; height is negated into gravity, so a larger
        // value pulls them upwards faster. No Duration is written, so Add would count its fallback
        // of 1 second.
        string Motes(string color, float height, float radius = 0.5f, int rate = 9, string picture = "drop", float size = 0.5f) =>
            Invariant(
                $"{Picture}{picture} Loop=true Shape=Circle Radius={radius} Rate={rate} Life=1.1 StartSpeed=0.05 Gravity={-height} StartSize={size} EndSize={size * 0.4f} {Colors(color)}"
            );
        Stay(
            bundle,
            "Common_E_Return",
            At(0.07f, Circle("4aa8ff", 2.6f)),
            Motes("c0e8ff", 2.4f, 0.9f, 30),
            At(0.07f, Circle("d8f2ff", 1.9f, "ring"))
        );
        // The second ring shrinks from 1.7 to 0.4 while its alpha rises from 00 to ff, so it fades
        // in as it closes. Its life equals its duration, which gives one ring at a time.
        Stay(
            bundle,
            "Common_E_MousePointer",
            Circle("ffe9a0", 1.1f, "ring"),
            $"{Picture}ring Loop=true Shape=Point Burst=1 Rate=0 Duration=1 Life=1 LifeSpread=0 StartSpeed=0 StartSize=1.7 EndSize=0.4 Flat=true Turns=0 InWorld=false StartColor=ffe9a000 EndColor=ffe9a0ff"
        );
        Stay(bundle, "fort_smoke", At(2, Motes("5a544e", 5, 2.2f, 12, "puff", 1.5f)));
        Stay(bundle, "fort_fire", At(1, Motes("ff8a3a", 4, 2.4f, 26, "flare", 0.8f)), At(3, Motes("3a3430", 6, 2, 10, "puff", 1.8f)));
        // Uses Add although both systems loop: the circle's 1.5 + 1.6 gives a lifetime of 3.1
        // seconds, after which the loops are cut off.
        Add(bundle, "fort_boom", At(0.3f, Circle("ffb05a", 7)), Motes("ffcf7a", 5, 2.5f, 60, "flare", 0.9f));
        Stay(bundle, "Common_GuildBuilding_Alive01", At(0.1f, Circle("ffd86a", 5)), Motes("ffe9a0", 1.6f, 2, 16));
        foreach (
            var (name, color) in (ReadOnlySpan<(string, string)>)
                [("Might", "ff8a5a"), ("Guard", "6aa8ff"), ("Life", "4aff7a"), ("Haste", "ffe27a")]
        )
            Stay(bundle, $"Buff_{name}", At(0.06f, $"{Circle(color, 1.3f, "ring")}"), Motes(color, 1.5f, 0.5f, 8));
        Stay(bundle, "Buff_Curse", At(0.06f, Circle("a070d8", 1.4f)), Motes("b08ae8", 0.8f, 0.5f, 3, "skull", 0.32f));
        Stay(bundle, "Hero_Aura", At(0.06f, Circle("ffb84a", 1.8f)), Motes("ffd88a", 1.7f, 0.55f, 14));
    }

    /// <summary>The glow of enchanted weapons, fitted to each class's weapon: blue, then violet, then gold.</summary>
    static void Weapons(BundleWriter bundle)
    {
        // Each entry holds the number used in the effect name, the place and tilt of the glow, and
        // the size of the box that the particles fill. The place is written by hand because At
        // cannot express a rotation. Four entries with three steps make twelve effects,
        // enchant_1_1 to enchant_4_3.
        foreach (
            var (c, place, box) in (ReadOnlySpan<(int, string, string)>)
                [
                    (1, "at=0,0,0.5", "0.05,0.05,0.75"),
                    (2, "at=0,0.5,0.3 rot=-62,0,0", "0.07,0.07,1.3"),
                    (3, "at=0,0.4,0.55 rot=-34,0,0", "0.15,0.2,0.45"),
                    (4, "at=0,0,0.05", "0.05,1.1,0.08"),
                ]
        )
            for (var step = 1; step <= 3; step++)
            {
                // Steps start at 1, so the empty first entry only fills index 0.
                var color = new[] { "", "8fc8ff", "c89aff", "ffc04a" }[step];
                // Higher steps are denser as well as recolored: the glow's rate runs 18, 26, 34
                // and the flares' 4, 8, 12.
                Stay(
                    bundle,
                    $"enchant_{c}_{step}",
                    $"{place} Loop=true InWorld=false Shape=Box BoxSize={box} StartSpeed=0 Rate={10 + step * 8} Life=0.5 StartSize={0.14 + step * 0.03:0.##} EndSize=0.05 {Colors(color, "99")}",
                    $"{place} {Picture}flare Loop=true Shape=Box BoxSize={box} StartSpeed=0.15 Gravity=-0.6 Rate={step * 4} Life=0.6 StartSize=0.13 EndSize=0.03 {Colors(color)}"
                );
            }
    }

    /// <summary>Warnings on the ground where a boss's attack will land. They are one unit wide at a scale of 0.1.</summary>
    static void Areas(Build build, BundleWriter bundle)
    {
        // Lives in ent_common, not in the effects bundle, and Area refers to it by that full name,
        // so both must change together.
        build
            .Bundle("ent_common")
            .Add("material", "warning", "shader Standard\ncolor ff4a2a66\n_Glow 2\nkeyword Transparent\nkeyword TwoSided\n");
        // Angles must be multiples of 10, because the fan is built from whole ten-degree slices.
        foreach (var angle in (ReadOnlySpan<int>)[60, 90, 120, 150, 180, 240, 360])
            Area(
                $"Common_Circle_{angle}",
                shape =>
                {
                    // One triangle for each ten degrees: 60 gives 6 and the full circle 36. An
                    // angle of 65 would also give 6 and lose its last five degrees.
                    var steps = angle / 10;
                    for (var i = 0; i < steps; i++)
                    {
                        // Gives a point on the rim, measured from the +z axis so that the sector
                        // is centered on straight ahead. For angle 60, step 0 lies at -30 degrees,
                        // x = -2.5 and z = 4.33, and step 6 at +30. The pattern always matches; it
                        // only names both results within one expression. Inside this loop, the
                        // name hides the On that works on particle lines.
                        System.Numerics.Vector3 On(int step) =>
                            (MathF.SinCos((step * 10 - angle / 2f) * MathF.PI / 180) is var (sine, cosine))
                                ? new(sine * 5, 0.1f, cosine * 5)
                                : default;
                        shape.Face(new(0, 0.1f, 0), On(i), On(i + 1));
                    }
                }
            );
        Area(
            "Common_Box",
            shape =>
            {
                // Two triangles with the same turning direction as the sector slices, over a
                // square from -5 to 5, so the box is as wide as the full circle.
                shape.Face(new(-5, 0.1f, -5), new(-5, 0.1f, 5), new(5, 0.1f, 5));
                shape.Face(new(-5, 0.1f, -5), new(5, 0.1f, 5), new(5, 0.1f, -5));
            }
        );

        // Puts mesh and template into the bundle under one name, which the Mesh setting relies on.
        // There are no particle lines to measure, so the lifetime is a fixed 2 seconds.
        void Area(string name, Action<Shape> paint)
        {
            var shape = new Shape();
            paint(shape.With(Color.White));
            Models.Add(bundle, shape.ToMesh(name));
            bundle.Add(
                "template",
                name,
                $"Node {name}\n  +FXTimeDelete FXTime=2\n  Mesh area CastsShadow=false Mesh=vfx_common|{name} SharedMaterials=ent_common|warning\n"
            );
        }
    }
}
