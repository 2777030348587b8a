/*
 * Turns poses written as offsets from rest into clips with one value per frame, and gathers them
 * as the states of an animation set. Callers chain calls on a Pose, then pass a function of time
 * from 0 to 1 to Motions.Add, which samples it, lets Legs.Plant work on each sample and writes the
 * tracks. Keys builds such a function from Pose.Blend. Feint, Then, Same and Clip find earlier
 * states by name, so those states must have been added before. Save comes last, since it writes
 * the states collected so far.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>A figure's pose: each bone's rotation in degrees (pitch forward and down, yaw to the right, roll) and the offset of the
/// hips.</summary>
sealed class Pose
{
    /// <summary>
    /// Degrees, with pitch in X, yaw in Y and roll in Z. A bone without an entry reads as zero.
    /// </summary>
    public readonly Dictionary<string, Vector3> Turns = [];
    /// <summary>
    /// Added to a bone's local rest position. The mere presence of a key, even with a zero offset,
    /// makes Motions.Add write a position for each frame.
    /// </summary>
    public readonly Dictionary<string, Vector3> Shifts = [];

    /// <summary>Changes of the bones' sizes: 0 is the normal size, 0.2 is a fifth larger.</summary>
    public readonly Dictionary<string, Vector3> Sizes = [];

    /// <summary>Offsets of the feet from their rest positions; only for skeletons with <see cref="Skeleton.Legs"/>.</summary>
    public readonly Dictionary<string, Vector3> Feet = [];

    /// <summary>1 where the legs hang from the body as their bones are rotated, 0 where the feet stay on the ground.</summary>
    public float Loose;

    /// <summary>Computed rotations, which replace those in degrees.</summary>
    public readonly Dictionary<string, Quaternion> Exact = [];
    /// <summary>
    /// Goes into the position track of the root bone alone, on top of that bone's own shift.
    /// </summary>
    public Vector3 Root;

    /// <summary>
    /// Adds to the earlier angles axis by axis, so two calls with a pitch of 10 give 20. It changes
    /// this pose and returns it for chaining.
    /// </summary>
    public Pose Turn(string bone, float pitch, float yaw = 0, float roll = 0)
    {
        Turns[bone] = Turns.GetValueOrDefault(bone) + new Vector3(pitch, yaw, roll);
        return this;
    }

    public Pose Up(float x, float y, float z)
    {
        Root += new Vector3(x, y, z);
        return this;
    }

    /// <summary>
    /// Replaces an earlier size, whereas Turn, Up and Foot add to what is there.
    /// </summary>
    public Pose Size(string bone, float x, float y, float z)
    {
        Sizes[bone] = new(x, y, z);
        return this;
    }

    public Pose Foot(string foot, float x, float y, float z)
    {
        Feet[foot] = Feet.GetValueOrDefault(foot) + new Vector3(x, y, z);
        return this;
    }

    /// <summary>
    /// Blending a pose with itself fills new dictionaries, so later calls on the copy leave this
    /// pose as it is.
    /// </summary>
    public Pose Copy() => Blend(this, this, 0);

    /// <summary>The same pose with left and right swapped.</summary>
    public Pose Mirror()
    {
        // Cuts off the last letter and keeps the space: "Hand L" becomes "Hand R". Names without
        // such an ending, like those of bones in the middle, stay the same.
        static string Other(string name) =>
            name.EndsWith(" L", StringComparison.Ordinal) ? name[..^1] + "R"
            : name.EndsWith(" R", StringComparison.Ordinal) ? name[..^1] + "L"
            : name;
        // The mirror is the plane X = 0, so sideways offsets change sign. Pitch turns around the X
        // axis and stays, while yaw and roll are reversed.
        var pose = new Pose { Root = Root with { X = -Root.X }, Loose = Loose };
        foreach (var (bone, turn) in Turns)
            pose.Turns[Other(bone)] = new(turn.X, -turn.Y, -turn.Z);
        foreach (var (bone, shift) in Shifts)
            pose.Shifts[Other(bone)] = shift with { X = -shift.X };
        // Sizes have no left or right direction, so they move to the other bone with their signs
        // unchanged.
        foreach (var (bone, size) in Sizes)
            pose.Sizes[Other(bone)] = size;
        foreach (var (foot, place) in Feet)
            pose.Feet[Other(foot)] = place with { X = -place.X };
        return pose;
    }

    /// <summary>
    /// Gives a at t = 0 and b at t = 1. Exact isn't read here, so rotations stored there don't
    /// reach the result.
    /// </summary>
    public static Pose Blend(Pose a, Pose b, float t)
    {
        var pose = new Pose { Root = Vector3.Lerp(a.Root, b.Root, t), Loose = Maths.Lerp(a.Loose, b.Loose, t) };
        foreach (var bone in a.Sizes.Keys.Union(b.Sizes.Keys))
            pose.Sizes[bone] = Vector3.Lerp(a.Sizes.GetValueOrDefault(bone), b.Sizes.GetValueOrDefault(bone), t);
        foreach (var foot in a.Feet.Keys.Union(b.Feet.Keys))
            pose.Feet[foot] = Vector3.Lerp(a.Feet.GetValueOrDefault(foot), b.Feet.GetValueOrDefault(foot), t);
        // The union lets a bone that one pose leaves out fade to or from zero: a pitch of 40
        // against no entry gives 30 at t = 0.25. Angles are blended as plain numbers, so halfway
        // from 350 to 10 is 180, not 0.
        foreach (var bone in a.Turns.Keys.Union(b.Turns.Keys))
            pose.Turns[bone] = Vector3.Lerp(a.Turns.GetValueOrDefault(bone), b.Turns.GetValueOrDefault(bone), t);
        foreach (var bone in a.Shifts.Keys.Union(b.Shifts.Keys))
            pose.Shifts[bone] = Vector3.Lerp(a.Shifts.GetValueOrDefault(bone), b.Shifts.GetValueOrDefault(bone), t);
        return pose;
    }
}

/// <summary>Bakes movements into clips and collects them as the states of an animation set.</summary>
sealed class Motions(Skeleton skeleton, string root)
{
    /// <summary>
    /// Body states and face states are kept apart because Save puts them in separate layers.
    /// Lookups by name search the body states.
    /// </summary>
    readonly List<AnimationState> _states = [],
        _looks = [];

    public Motions Add(string name, float length, bool loops, Func<float, Pose> pose)
    {
        // The extra frame lets both ends be sampled: at a rate of 30, one second would take 31
        // frames. The minimum of two keeps the division by frames - 1 valid for very short clips.
        var frames = Math.Max(2, (int)MathF.Round(length * AnimationClip.Rate) + 1);
        // The array keeps the pose function from running again for each track below. Planting
        // comes first, so the search for moved bones sees what it changed.
        var poses = Enumerable.Range(0, frames).Select(frame => Legs.Plant(skeleton, pose((float)frame / (frames - 1)))).ToArray();
        var moved = skeleton
            .Bones.Where(bone =>
                bone.Name == root
                || poses.Any(p => p.Turns.ContainsKey(bone.Name) || p.Exact.ContainsKey(bone.Name) || p.Shifts.ContainsKey(bone.Name))
            )
            .Select(bone => bone.Name)
            .ToArray();
        // A clip contains all bones, even those at rest: the clip before it may have left them rotated.
        var all = skeleton.Bones.Select(bone => bone.Name).Where(bone => !skeleton.Features.Contains(bone)).ToArray();
        var clip = new AnimationClip
        {
            Name = name,
            Length = length,
            Frames = frames,
            Bones = all,
            Positions = new Vector3[all.Length][],
            Rotations = new Quaternion[all.Length][],
            Scales = new Vector3[all.Length][],
            Alphas = new float[all.Length][],
        };
        // The index i means the same bone in each array of the clip.
        for (var i = 0; i < all.Length; i++)
        {
            // Sizes hold the difference from normal, so 0.2 becomes a scale of 1.2. Bones outside
            // skeleton.Soft get an empty track, and their sizes are ignored.
            var bone = all[i];
            (clip.Scales[i], clip.Alphas[i]) = (
                skeleton.Soft.Contains(bone) ? [.. poses.Select(p => Vector3.One + p.Sizes.GetValueOrDefault(bone))] : [],
                []
            );
            // An exact rotation wins over one in degrees, frame by frame. A bone that no pose
            // moves gets a single identity key, which GPUSkinningSampler.PosesAt repeats for later
            // frames.
            clip.Rotations[i] = moved.Contains(bone)
                ? [.. poses.Select(p => p.Exact.TryGetValue(bone, out var exact) ? exact : Turn(p.Turns.GetValueOrDefault(bone)))]
                : [Quaternion.Identity];
            var rest = skeleton.Local(skeleton.Number(bone));
            // Moved bones and the root get a position per frame, loose bones at rest one key, and
            // the others an empty track, for which PosesAt falls back to the same local rest
            // position.
            clip.Positions[i] =
                bone == root || poses.Any(p => p.Shifts.ContainsKey(bone))
                    ? [.. poses.Select(p => rest + p.Shifts.GetValueOrDefault(bone) + (bone == root ? p.Root : default))]
                : skeleton.Loose.Contains(bone) ? [rest]
                : [];
        }
        _states.Add(
            new AnimationState
            {
                Name = name,
                Clip = clip,
                Loops = loops,
            }
        );
        return this;
    }

    /// <summary>Adds a clip for the face. It plays on a layer of its own, over the body's clip.</summary>
    public Motions Look(string name, float length, Func<float, Pose> pose)
    {
        var frames = (int)MathF.Round(length * AnimationClip.Rate) + 1;
        // Face poses skip Legs.Plant, and only their shifts are used below; rotations and sizes
        // set in them have no effect.
        var poses = Enumerable.Range(0, frames).Select(frame => pose((float)frame / (frames - 1))).ToArray();
        var features = skeleton.Features.ToArray();
        var clip = new AnimationClip
        {
            Name = name,
            Length = length,
            Frames = frames,
            Bones = features,
            Rotations = [.. features.Select(_ => Array.Empty<Quaternion>())],
            Scales = [.. features.Select(_ => Array.Empty<Vector3>())],
            Alphas = [.. features.Select(_ => Array.Empty<float>())],
        };
        clip.Positions =
        [
            .. features.Select(bone =>
                poses.Select(p => skeleton.Local(skeleton.Number(bone)) + p.Shifts.GetValueOrDefault(bone)).ToArray()
            ),
        ];
        _looks.Add(
            new AnimationState
            {
                Name = name,
                Clip = clip,
                Loops = true,
            }
        );
        return this;
    }

    /// <summary>Adds a clip from key poses, with eased movement between them.</summary>
    public Motions Keys(string name, float length, bool loops, params (float At, Pose Pose)[] keys) =>
        Add(
            name,
            length,
            loops,
            t =>
            {
                // Finds the first key at or after t, so keys must be listed in ascending time. Two
                // keys at the same time make a jump: the first is used at that time, the second
                // just after it.
                var next = Array.FindIndex(keys, key => key.At >= t);
                // Before the first key or after the last, that key's pose is held. The key's own
                // object is returned, not a copy.
                if (next <= 0)
                    return next == 0 ? keys[0].Pose : keys[^1].Pose;
                var (from, to) = (keys[next - 1], keys[next]);
                // The key before next lies strictly before t, so the divisor is above zero.
                var share = (t - from.At) / (to.At - from.At);
                // The curve is flat at both ends, so movement slows down at each key: a share of
                // 0.25 becomes about 0.16.
                return Pose.Blend(from.Pose, to.Pose, share * share * (3 - 2 * share));
            }
        );

    /// <summary>Adds a threat: the beginning of another clip, held for a moment and taken back.</summary>
    public Motions Feint(string name, string of, float until, float length)
    {
        var (clip, frames) = (Clip(of), (int)MathF.Round(length * AnimationClip.Rate) + 1);
        // Tracks with no value or one value don't change over time and are passed on as they are;
        // longer ones are resampled.
        T[][] Some<T>(T[][] all) =>
            [
                .. all.Select(values =>
                    values.Length < 2 ? values : [.. Enumerable.Range(0, frames).Select(frame => values[From((float)frame / (frames - 1))])]
                ),
            ];
        // Rises during the first 30% of the time, holds until 65%, then falls back to frame 0.
        // With until = 0.4 and a source of 31 frames, the peak is frame 12, and t = 0.15 gives
        // frame 6. The pattern always matches and just names the share. Keep until between 0 and
        // 1, or the index leaves the track.
        int From(float t) =>
            (int)
                MathF.Round(
                    MathF.Min(1, MathF.Min(t / 0.3f, (1 - t) / 0.35f)) is var share
                        ? share * share * (3 - 2 * share) * until * (clip.Frames - 1)
                        : 0
                );
        _states.Add(
            new AnimationState
            {
                Name = name,
                Clip = new AnimationClip
                {
                    Name = name,
                    Length = length,
                    Frames = frames,
                    Bones = clip.Bones,
                    Positions = Some(clip.Positions),
                    Rotations = Some(clip.Rotations),
                    Scales = Some(clip.Scales),
                    Alphas = clip.Alphas,
                },
            }
        );
        return this;
    }

    /// <summary>Makes one state follow another after a number of loops.</summary>
    public Motions Then(string state, string other, float rounds)
    {
        // Replaces the state's whole list of transitions, so the last call for a state counts. It
        // also keeps Save from adding its own way back to idle.
        _states.Find(one => one.Name == state)!.Transitions = [new AnimationTransition(other, 0.35f, rounds, [])];
        return this;
    }

    /// <summary>Adds the same clip under another name, with its own speed, and without a loop if <paramref name="once"/> is set.</summary>
    public Motions Same(string name, string as_, float speed = 1, bool once = false)
    {
        // Both states share one clip object, so a change to it shows in both. Transitions aren't
        // taken over, and a clip that doesn't loop can't be made to loop here.
        var state = _states.Find(state => state.Name == as_)!;
        _states.Add(
            new AnimationState
            {
                Name = name,
                Clip = state.Clip,
                Loops = state.Loops && !once,
                Speed = speed,
            }
        );
        return this;
    }

    /// <summary>
    /// The library takes yaw first, hence Y before X. Roll is applied first, then pitch, then yaw.
    /// </summary>
    public static Quaternion Turn(Vector3 degrees) =>
        Quaternion.CreateFromYawPitchRoll(degrees.Y * Maths.DegToRad, degrees.X * Maths.DegToRad, degrees.Z * Maths.DegToRad);

    public void Save(BundleWriter bundle, string name, string start, string controller)
    {
        // Pastimes and talks that don't loop lead back to the idle state.
        foreach (var state in _states)
            if (state.Transitions.Length == 0 && (state.Name is "Idle01" or "Idle02" or "IdleAction" or "Talk") && !state.Loops)
                state.Transitions = [new AnimationTransition("Idle", 0.3f, 0.92f, [])];
        // Built after the loop above, so that the added transitions are included. The face layer
        // is left out when no looks were added.
        var set = new AnimationSet
        {
            Name = name,
            ControllerId = controller,
            Layers =
            [
                new AnimationLayer { Start = start, States = [.. _states] },
                .. _looks.Count > 0 ? [new AnimationLayer { Name = "Face", States = [.. _looks] }] : Array.Empty<AnimationLayer>(),
            ],
        };
        bundle.Add("animation", name, writer => AnimationFiles.WriteSet(writer, set));
    }

    /// <summary>
    /// Returns the first match, so a later state with the same name can't be reached. An unknown
    /// name throws.
    /// </summary>
    public AnimationClip Clip(string name) => _states.Find(state => state.Name == name)!.Clip!;

    /// <summary>
    /// Evaluated when enumerated, so it also shows states added after the call.
    /// </summary>
    public IEnumerable<string> Names => _states.Select(state => state.Name);
}
