/*
 * Writes the game's particle effects as text templates into the vfx_common bundle. Small local
 * recipes (Sparks, Flash, Ring, Rise, Smoke) each return the settings of one particle system, and
 * Add joins them under a named node. The looping projectile trails are written out by hand
 * instead.
 */
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Hits, spells and other flashes: particle systems that end by themselves.</summary>
public static class Effects
{
    public static void Make(Build build)
    {
        var bundle = build.Bundle("vfx_common");
        // Systems are numbered in the order given: heal becomes a node with p0 for Rise and p1 for
        // Flash. The indent and line ends are part of the text format.
        void Add(string name, params string[] systems) => bundle.Add("template", name, $"Node {name}\n" + string.Concat(systems.Select((system, i) => $"  Particles p{i} {system}\n")));
        // Invariant formatting keeps the decimal point whatever the machine's language; otherwise
        // 0.12 could come out as 0,12. Colours must be six hex digits, since an alpha of 00 is
        // appended to fade them out.
        string Sparks(string color, int burst = 16, float speed = 4, float size = 0.12f, float gravity = 6) =>
            FormattableString.Invariant($"Shape=Sphere Radius=0.1 Burst={burst} Rate=0 Duration=0.3 Life=0.45 StartSpeed={speed} StartSize={size} EndSize=0.01 Gravity={gravity} Stretch=0.04 StartColor={color} EndColor={color}00");
        // A single particle that grows by 1.7 as it fades, from 0.9 to about 1.53.
        string Flash(string color, float size = 0.9f) => FormattableString.Invariant($"Shape=Point Burst=1 Rate=0 Duration=0.2 Life=0.18 LifeSpread=0 StartSpeed=0 StartSize={size} EndSize={size * 1.7f} StartColor={color}cc EndColor={color}00");
        // Small spreads in life and speed keep the 40 particles together as a ring.
        string Ring(string color, float reach = 3) => FormattableString.Invariant($"Shape=Circle Radius=0.3 Burst=40 Rate=0 Duration=0.3 Life=0.5 LifeSpread=0.05 StartSpeed={reach * 2} SpeedSpread=0.05 Drag=2 StartSize=0.25 EndSize=0.05 StartColor={color} EndColor={color}00");
        // Height is used as the starting speed, not as a distance.
        string Rise(string color, float height = 2) => FormattableString.Invariant($"Shape=Cone Radius=0.7 Spread=4 Burst=10 Rate=40 Duration=0.9 Life=0.9 StartSpeed={height} StartSize=0.16 EndSize=0.02 StartColor={color} EndColor={color}00");
        // Additive blending can only brighten, so dark smoke turns it off. Only text is inserted,
        // so number formatting does not matter here.
        string Smoke(string color) => $"Additive=false Shape=Sphere Radius=0.3 Burst=8 Rate=0 Duration=0.2 Life=0.8 StartSpeed=0.8 StartSize=0.4 EndSize=0.9 StartColor={color}88 EndColor={color}00";
        Add("hit_1", Flash("ffe2b0"), Sparks("ffd08a"));
        Add("hit_2", Flash("9fdcff", 1.1f), Sparks("7fd4ff", 20, 3, 0.16f, 1));
        Add("hit_3", Flash("ffb070", 1.3f), Sparks("ff9a4a", 22, 5), Smoke("6b5a4a"));
        Add("hit_4", Flash("d8ffb0", 0.7f), Sparks("c8f08a", 12, 5, 0.08f));
        Add("hit_claw", Flash("ff8a7a", 0.7f), Sparks("ff6a5a", 12, 3, 0.1f));
        Add("hit_critical", Flash("fff4c0", 1.8f), Sparks("ffe27a", 34, 7, 0.16f), Ring("ffc84a", 1.6f));
        Add("levelup", Flash("ffe9a0", 2.4f), Rise("ffd86a", 3), Ring("ffe9a0", 2.4f));
        Add("heal", Rise("8affa0", 1.8f), Flash("a8ffb8", 1.2f));
        Add("mana", Rise("8ab8ff", 1.8f), Flash("a8c8ff", 1.2f));
        Add("warp", Rise("9fd8ff", 4), Ring("9fd8ff", 2), Flash("c8ecff", 2.6f));
        Add("Common_E_Changeform", Smoke("d8c8f0"), Rise("c8a0ff", 2.6f), Ring("e0c8ff", 1.8f), Flash("f0e0ff", 2.2f));
        Add("death", Smoke("4a4450"), Rise("b08aff", 1.4f));
        Add("spawn", Smoke("8a8a94"), Ring("d8d8e8", 1));
        Add("click", "Shape=Circle Radius=0.15 Burst=20 Rate=0 Duration=0.2 Life=0.35 LifeSpread=0.05 StartSpeed=1.2 SpeedSpread=0.05 Drag=2 Gravity=-1.5 StartSize=0.1 EndSize=0.03 StartColor=ffe9a0 EndColor=ffe9a000");
        // Four colours times six patterns give 24 templates, skill_1_1 to skill_4_6.
        foreach (var (c, color) in new[] { (1, "ff7a5a"), (2, "7fc8ff"), (3, "ffa04a"), (4, "b8f07a") })
        {
            Add($"skill_{c}_1", Flash(color, 1.4f), Sparks(color, 24, 6));
            Add($"skill_{c}_2", Ring(color, 2.4f), Sparks(color, 30, 5, 0.16f, 2));
            Add($"skill_{c}_3", Flash(color, 1.8f), Ring(color, 1.4f), Smoke("6a6a70"));
            Add($"skill_{c}_4", Rise(color, 2.4f), Flash(color, 1.6f));
            Add($"skill_{c}_5", Ring(color, 3), Rise(color, 3), Sparks(color, 40, 7));
            Add($"skill_{c}_6", Flash(color, 3), Ring(color, 4), Rise(color, 4), Smoke("5a5a60"));
        }
        // These trails loop and so do not end by themselves, unlike the bursts above. Rate times
        // life gives about 24 live particles here and 13 in the next.
        bundle.Add("template", "projectile_2", "Node projectile_2\n  Particles trail Loop=true Shape=Sphere Radius=0.08 StartSpeed=0.3 Life=0.35 Rate=70 StartSize=0.3 EndSize=0.04 StartColor=8fdcff EndColor=4a8cff00\n");
        bundle.Add("template", "projectile_4", "Node projectile_4\n  Particles trail Loop=true Shape=Point StartSpeed=0 Life=0.16 Rate=80 StartSize=0.1 EndSize=0.02 StartColor=f4ffd8 EndColor=c8f08a00\n");
    }
}
