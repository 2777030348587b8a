/*
 * Turns small functions of time into camera clips and stores them as animation sets. Make lists
 * the states of three sets, the state builders supply a curve from t = 0 to t = 1, State samples
 * that curve into key frames, and Save writes the set into the bundle. The shakes, the quakes and
 * the push end at zero offset, so the view returns to its place, while Round ends at a position of
 * its own.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Camera animations: shakes for hits, and flights for great skills.</summary>
static class Cameras
{
    public static void Make(Build build)
    {
        var bundle = build.Bundle("ent_camera");
        Save(
            bundle,
            "zone_camera",
            Rest(),
            Push("Push", 0.7f, 1.5f),
            Quake("Quake", 0.35f, 0.09f),
            Quake("GreatQuake", 0.55f, 0.17f),
            Round("Finale", 1.5f)
        );
        Save(bundle, "select_camera", Rest(), Quake("Quake", 0.45f, 0.07f), Quake("GreatQuake", 0.7f, 0.14f));
        Save(bundle, "zone_camera_shake", Rest(), Shake("Hit", 0.2f, 0.05f, 0.25f), Shake("CriticalHit", 0.32f, 0.12f, 0.6f));
    }

    /// <summary>
    /// Start names the state "Empty", so the states passed in must include the one that Rest makes.
    /// </summary>
    static void Save(BundleWriter bundle, string name, params AnimationState[] states)
    {
        var set = new AnimationSet
        {
            Name = name,
            ControllerId = name,
            Layers = [new AnimationLayer { Start = "Empty", States = states }],
        };
        bundle.Add("animation", name, writer => AnimationFiles.WriteSet(writer, set));
    }

    static AnimationState State(string name, float length, Func<float, (Vector3 Place, Vector3 Turn)> at)
    {
        // The extra frame puts a key at both ends: at a rate of 30, a length of 0.1 gives 4 frames
        // at t = 0, 1/3, 2/3 and 1. A length that rounds to no interval would divide zero by zero
        // in the next step.
        var frames = (int)MathF.Round(length * AnimationClip.Rate) + 1;
        var poses = Enumerable.Range(0, frames).Select(frame => at((float)frame / (frames - 1))).ToArray();
        return new AnimationState
        {
            Name = name,
            Clip = new AnimationClip
            {
                Name = name,
                Length = length,
                Frames = frames,
                Bones = [""],
                Scales =
                [
                    [],
                ],
                Alphas =
                [
                    [],
                ],
                Positions =
                [
                    [.. poses.Select(pose => pose.Place)],
                ],
                Rotations =
                [
                    [.. poses.Select(pose => Maths.Euler(pose.Turn))],
                ],
            },
        };
    }

    static AnimationState Rest() => State("Empty", 0.1f, _ => default);

    // The shake is fast at first and calm at the end.
    static AnimationState Shake(string name, float length, float far, float turn) =>
        State(
            name,
            length,
            t =>
            {
                // Squared, so a quarter of the strength is left half way through. The factor
                // Min(1, t * 6) below grows over the first sixth, because the cosine starts at 1
                // and would make the view jump.
                var left = (1 - t) * (1 - t);
                return t >= 1
                    ? default
                    : (
                        new Vector3(MathF.Sin(t * 31), MathF.Cos(t * 23), 0) * (far * left * MathF.Min(1, t * 6)),
                        new Vector3(0, 0, MathF.Sin(t * 27) * turn * left)
                    );
            }
        );

    /// <summary>An earthquake: the view drops, then swings until it is still.</summary>
    static AnimationState Quake(string name, float length, float far) =>
        State(
            name,
            length,
            t =>
                t >= 1
                    ? default
                    : (
                        new Vector3(MathF.Sin(t * 41) * 0.4f, -MathF.Cos(t * 30), 0) * (far * (1 - t) * (1 - t)),
                        new Vector3(0, 0, MathF.Sin(t * 25) * far * 3 * (1 - t) * (1 - t))
                    )
        );

    /// <summary>A short push of the camera towards the enemy, and back.</summary>
    static AnimationState Push(string name, float length, float far) =>
        State(
            name,
            length,
            t => t >= 1 ? default : (new Vector3(0, -0.25f, far) * (t < 0.3f ? Smooth(t / 0.3f) : 1 - Smooth((t - 0.3f) / 0.7f)), default)
        );

    /// <summary>A flight from beside the hero's face round to the back. Positions are relative to the hero's feet; the hero looks along
    /// z.</summary>
    static AnimationState Round(string name, float length) =>
        State(
            name,
            length,
            t =>
            {
                // With z ahead of the hero, the camera starts at about (-2.3, 1.1, 4), before the
                // face, and ends at about (-1.2, 2.6, -6.8), behind the back.
                var angle = Maths.Lerp(150, 15, Smooth(t)) * Maths.DegToRad;
                var place = new Vector3(
                    -MathF.Sin(angle) * 4.6f,
                    Maths.Lerp(1.1f, 2.6f, Smooth(t)),
                    -MathF.Cos(angle) * Maths.Lerp(4.6f, 7, t)
                );
                // The view stays on one point, 1.25 up and 0.6 ahead. The rotation becomes Euler
                // angles because State expects them and converts them again.
                return (place, Maths.ToEuler(Maths.LookRotation(new Vector3(0, 1.25f, 0.6f) - place)));
            }
        );

    /// <summary>
    /// Starts and stops with no speed: 0.25 gives about 0.16, and 0.5 gives 0.5. It does not clamp,
    /// so t must lie in 0 to 1.
    /// </summary>
    static float Smooth(float t) => t * t * (3 - 2 * t);
}
