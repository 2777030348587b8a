using System.Numerics;

namespace Vandor.Engine;

/// <summary>Animation of named bones or widgets, sampled at a fixed rate. Values are local: position, rotation, scale.</summary>
public sealed class AnimationClip : EngineObject
{
    public const int Rate = 30;

    public float Length = 1;
    public int Frames = 1;

    /// <summary>Names of the animated objects, or their paths below the animator.</summary>
    public string[] Bones = [];

    /// <summary>For each bone, one value per frame. An empty array leaves that value of the bone unchanged.</summary>
    public Vector3[][] Positions = [];
    public Quaternion[][] Rotations = [];
    public Vector3[][] Scales = [];

    /// <summary>Distance that the whole figure has moved by each frame; empty for animations that stay in place.</summary>
    public Vector3[] RootMotion = [];

    /// <summary>For each widget, its alpha per frame; a value below 0 deactivates the object.</summary>
    public float[][] Alphas = [];

    /// <summary>Distance moved up to a time in seconds, including completed loops.</summary>
    internal Vector3 RootAt(float seconds)
    {
        if (RootMotion.Length == 0 || Length <= 0)
            return Vector3.Zero;
        var loops = MathF.Floor(seconds / Length);
        var at = (seconds / Length - loops) * (RootMotion.Length - 1);
        var frame = Math.Clamp((int)at, 0, RootMotion.Length - 1);
        return RootMotion[^1] * loops + Vector3.Lerp(RootMotion[frame], RootMotion[Math.Min(frame + 1, RootMotion.Length - 1)], at - frame);
    }
}

public enum ParameterKind
{
    Float,
    Int,
    Bool,
    Trigger,
}

public enum ConditionMode
{
    If,
    IfNot,
    Greater,
    Less,
    Equals,
    NotEquals,
}

public sealed record AnimationCondition(string Parameter, ConditionMode Mode, float Value);

/// <summary>Transition to another state. It begins when all conditions hold or, if it has an exit time, when the state reaches
/// that.</summary>
public sealed record AnimationTransition(string To, float Fade, float ExitTime, AnimationCondition[] Conditions);

public sealed class AnimationState
{
    public string Name = "",
        Tag = "";
    public AnimationClip? Clip;
    public float Speed = 1;
    public bool Loops;
    public AnimationTransition[] Transitions = [];
    internal int Hash,
        ShortHash,
        TagHash;
}

public sealed class AnimationLayer
{
    public string Name = "Base Layer";
    public AnimationState[] States = [];

    /// <summary>Name of the initial state; by default the first one.</summary>
    public string Start = "";

    /// <summary>Transitions that can begin from any state.</summary>
    public AnimationTransition[] FromAny = [];
}

/// <summary>The animations of an animator: layers of states with their parameters and transitions.</summary>
public sealed class AnimationSet : EngineObject
{
    /// <summary>Identifier by which the game tells animation sets apart.</summary>
    public string ControllerId = "";
    public AnimationLayer[] Layers = [];
    public Dictionary<string, ParameterKind> Parameters = [];
    Dictionary<int, AnimationState>[]? _byHash;

    public IEnumerable<AnimationClip> Clips =>
        Layers.SelectMany(layer => layer.States).Select(state => state.Clip).OfType<AnimationClip>().Distinct();

    internal AnimationState? Find(int layer, int hash)
    {
        _byHash ??= [.. Layers.Select(Index)];
        return layer < _byHash.Length ? _byHash[layer].GetValueOrDefault(hash) : null;
    }

    static Dictionary<int, AnimationState> Index(AnimationLayer layer)
    {
        var found = new Dictionary<int, AnimationState>();
        foreach (var state in layer.States)
        {
            (state.Hash, state.ShortHash, state.TagHash) = (
                Animator.HashOf(layer.Name + "." + state.Name),
                Animator.HashOf(state.Name),
                state.Tag.Length > 0 ? Animator.HashOf(state.Tag) : 0
            );
            found.TryAdd(state.Hash, state);
            found.TryAdd(state.ShortHash, state);
        }
        return found;
    }
}

/// <summary>Data of the state that is playing or comes next.</summary>
/// <param name="Hash">Hash of "Base Layer." and the name, or 0 for no state.</param>
/// <param name="Time">Progress in loops: 3.1 is early in the fourth loop.</param>
public readonly record struct StateInfo(int Hash, int ShortHash, int TagHash, double Time, float Length, bool Loops)
{
    public bool Is(string name) => Hash != 0 && Animator.HashOf(name) is var hash && (ShortHash == hash || Hash == hash);

    public bool IsTagged(string tag) => TagHash != 0 && TagHash == Animator.HashOf(tag);
}

/// <summary>Component that plays the states of an animation set on the bones or widgets below it. Both Play methods take effect within the
/// call.</summary>
public sealed partial class Animator : Component
{
    sealed class LayerPlay
    {
        public AnimationState? State,
            Next;
        public double Time,
            NextTime;
        public float Fade,
            FadeLength;
        public bool Told;
    }

    const float CatchUp = 0.5f;

    static readonly List<Animator> All = [];

    static Animator() => Runtime.OnStart(All.Clear);

    [Field]
    AnimationSet? _set;
    public float Speed = 1;

    /// <summary>Whether the animation's root motion moves the object. <see cref="DeltaPosition"/> is available in any case.</summary>
    public bool AppliesRootMotion;

    /// <summary>Whether the figure tilts with the slope of the ground instead of standing upright.</summary>
    public bool FollowsGround;

    /// <summary>Additional rotation of the whole figure around the point on which it stands.</summary>
    public Quaternion Lean = Quaternion.Identity;

    readonly Dictionary<string, float> _parameters = [];
    LayerPlay[] _layers = [];
    AnimationState? _over;
    float _overTime,
        _overShare,
        _held,
        _behind;
    readonly Dictionary<AnimationClip, Transform?[]> _bones = [];

    /// <summary>Root motion of the last pose, in world space.</summary>
    public Vector3 DeltaPosition { get; private set; }

    public AnimationSet? Set
    {
        get => _set;
        set
        {
            if (_set != value)
            {
                _set = value;
                Rebind();
            }
        }
    }

    /// <summary>Hash of a state's, tag's or parameter's name. Event tables store these numbers, so the function must not change.</summary>
    public static int HashOf(string name)
    {
        var hash = 2166136261u;
        foreach (var letter in name)
            hash = (hash ^ letter) * 16777619u;
        return hash == 0 ? 1 : (int)hash;
    }

    protected internal override void OnCreated() => Rebind();

    protected internal override void OnEnabled() => All.Add(this);

    protected internal override void OnDisabled() => All.Remove(this);

    /// <summary>Clears the cached bones. Call it when bones were added or replaced.</summary>
    public void Rebind()
    {
        _bones.Clear();
        _layers =
            _set == null
                ? []
                :
                [
                    .. _set.Layers.Select(layer => new LayerPlay
                    {
                        State = layer.States.FirstOrDefault(state => state.Name == layer.Start) ?? layer.States.FirstOrDefault(),
                    }),
                ];
        if (_set != null)
            _set.Find(0, 0);
    }

    LayerPlay? PlayOf(int layer)
    {
        if (_layers.Length == 0 && _set != null)
            Rebind();
        return (uint)layer < (uint)_layers.Length ? _layers[layer] : null;
    }

    public bool HasState(int hash, int layer = 0) => _set != null && _set.Find(layer, hash) is not null;

    public bool HasState(string state, int layer = 0) => HasState(HashOf(state), layer);

    public void Play(int hash, int layer = 0, float time = 0)
    {
        if (PlayOf(layer) is not { } play || _set!.Find(layer, hash) is not { } state)
            return;
        if (play.Next is { } skipped)
            RaiseLeft(layer, Info(skipped, play.NextTime));
        if (play.State is { } old)
            RaiseLeft(layer, Info(old, play.Time));
        (play.State, play.Time, play.Next, play.Told) = (state, time, null, true);
        RaiseEntered(layer, Info(state, time));
    }

    public void Play(string state, int layer = 0, float time = 0) => Play(HashOf(state), layer, time);

    public void CrossFade(int hash, float seconds, int layer = 0, float time = 0)
    {
        if (seconds <= 0)
        {
            Play(hash, layer, time);
            return;
        }
        if (PlayOf(layer) is not { } play || _set!.Find(layer, hash) is not { } state)
            return;
        if (play.Next is { } half)
        {
            // A new fade starts during another one: continue from the state that is more visible.
            if (play.Fade * 2 > play.FadeLength)
            {
                RaiseLeft(layer, Info(play.State!, play.Time));
                (play.State, play.Time) = (half, play.NextTime);
            }
            else
                RaiseLeft(layer, Info(half, play.NextTime));
        }
        (play.Next, play.NextTime, play.Fade, play.FadeLength) = (state, time, 0, seconds);
        RaiseEntered(layer, Info(state, time));
    }

    public void CrossFade(string state, float seconds, int layer = 0, float time = 0) => CrossFade(HashOf(state), seconds, layer, time);

    static StateInfo Info(AnimationState? state, double time) =>
        state is null
            ? default
            : new StateInfo(
                state.Hash,
                state.ShortHash,
                state.TagHash,
                time,
                state.Clip is null ? 1 : state.Clip.Length / MathF.Max(0.01f, MathF.Abs(state.Speed)),
                state.Loops
            );

    public StateInfo Current(int layer = 0) => PlayOf(layer) is { } play ? Info(play.State, play.Time) : default;

    public StateInfo Next(int layer = 0) => PlayOf(layer) is { } play ? Info(play.Next, play.NextTime) : default;

    public bool Fading(int layer = 0) => PlayOf(layer)?.Next is not null;

    public void SetFloat(string parameter, float value) => _parameters[parameter] = value;

    public float GetFloat(string parameter) => _parameters.GetValueOrDefault(parameter);

    public void SetInt(string parameter, int value) => _parameters[parameter] = value;

    public int GetInt(string parameter) => (int)_parameters.GetValueOrDefault(parameter);

    public void SetBool(string parameter, bool value) => _parameters[parameter] = value ? 1 : 0;

    public bool GetBool(string parameter) => _parameters.GetValueOrDefault(parameter) != 0;

    /// <summary>Raised when a state is entered or left, with the layer and the state.</summary>
    public event Action<int, StateInfo>? Entered,
        Left;

    void RaiseEntered(int layer, StateInfo state) => Entered?.Invoke(layer, state);

    void RaiseLeft(int layer, StateInfo state) => Left?.Invoke(layer, state);

    /// <summary>Plays a short state on top of the current one, with at most the given weight. Used for a twitch that doesn't interrupt the
    /// current action.</summary>
    public void Twitch(int hash, float share)
    {
        if (_set == null || _set.Find(0, hash) is not { Clip: not null } state)
            return;
        (_over, _overTime, _overShare) = (state, 0, share);
    }

    /// <summary>Freezes the pose for a moment, after which it catches up. The time of the states goes on meanwhile.</summary>
    public void Hold(float seconds) => _held = seconds;

    internal static void PoseAll()
    {
        for (var i = 0; i < All.Count; i++)
            All[i].PoseNow(Clock.Delta);
    }

    /// <summary>Updates the pose at once instead of in the frame's animation step.</summary>
    public void PoseNow(float seconds)
    {
        if (_set == null)
            return;
        if (_layers.Length == 0)
            Rebind();
        seconds *= Speed;
        DeltaPosition = Vector3.Zero;
        _behind = _held > 0 ? _behind + MathF.Min(seconds, _held) : MathF.Max(0, _behind - seconds * CatchUp);
        _held -= seconds;
        for (var layer = 0; layer < _layers.Length; layer++)
            Advance(layer, _layers[layer], seconds);
        if (_over is not null)
            LayOver(seconds);
        if (
            Lean != Quaternion.Identity
            && _layers is [{ State.Clip: { Bones.Length: > 0 } clip }, ..]
            && BonesOf(clip)[0] is { Destroyed: false } root
        )
            (root.LocalPosition, root.LocalRotation) = (Vector3.Transform(root.LocalPosition, Lean), Lean * root.LocalRotation);
        if (AppliesRootMotion && DeltaPosition != Vector3.Zero)
            Transform.Position += DeltaPosition;
        var components = Owner.Parts;
        for (var i = 0; i < components.Count; i++)
            if (components[i].Running && components[i].Hooks.Moves)
                Lifecycle.Call(components[i], static c => c.OnMotion(), "OnMotion");
    }

    void LayOver(float seconds)
    {
        var clip = _over!.Clip!;
        if (_held <= 0)
            _overTime += seconds / clip.Length;
        if (_overTime >= 1)
        {
            _over = null;
            return;
        }
        Pose(clip, _over, _overTime + _behind / clip.Length, _overShare * MathF.Min(1, (1 - _overTime) * 2));
    }

    void Advance(int layer, LayerPlay play, float seconds)
    {
        if (play.State is null)
            return;
        if (!play.Told)
        {
            play.Told = true;
            RaiseEntered(layer, Info(play.State, play.Time));
        }
        if (play.Next is null)
            Lead(layer, play);
        var motion = Step(play.State, ref play.Time, seconds);
        if (play.Next is { } next)
        {
            var nextMotion = Step(next, ref play.NextTime, seconds);
            play.Fade += MathF.Abs(seconds);
            var share = Maths.Clamp01(play.Fade / play.FadeLength);
            motion = Vector3.Lerp(motion, nextMotion, share);
            if (share >= 1)
            {
                var old = Info(play.State, play.Time);
                (play.State, play.Time, play.Next) = (next, play.NextTime, null);
                RaiseLeft(layer, old);
            }
            else
                Pose(play.State, play.Time, next, play.NextTime, share * share * (3 - 2 * share));
        }
        if (play.Next is null)
            Pose(play.State, play.Time, null, 0, 0);
        if (layer == 0 && motion != Vector3.Zero)
            DeltaPosition = Vector3.TransformNormal(motion, Transform.World);
    }

    static Vector3 Step(AnimationState state, ref double time, float seconds)
    {
        if (state.Clip is not { } clip)
        {
            time += seconds * state.Speed;
            return default;
        }
        var before = time;
        time += clip.Length <= 0 ? 1 : seconds * state.Speed / clip.Length;
        if (clip.RootMotion.Length == 0)
            return default;
        // Subtract completed loops first: after many loops, a float would be too imprecise for the motion of one frame.
        var loops = state.Loops ? Math.Floor(before) : 0;
        Vector3 At(double moment) => clip.RootAt((float)(state.Loops ? moment - loops : Math.Min(moment, 0.9999)) * clip.Length);
        return At(time) - At(before);
    }

    void Lead(int layer, LayerPlay play)
    {
        var definition = _set!.Layers[layer];
        if (Lead(layer, play, definition.FromAny, any: true))
            return;
        Lead(layer, play, play.State!.Transitions, any: false);
    }

    bool Lead(int layer, LayerPlay play, AnimationTransition[] transitions, bool any)
    {
        foreach (var transition in transitions)
        {
            if (
                transition.ExitTime > 0 && play.Time < transition.ExitTime
                || any && transition.To == play.State!.Name
                || !Holds(transition)
            )
                continue;
            foreach (var condition in transition.Conditions)
                if (_set!.Parameters.GetValueOrDefault(condition.Parameter) == ParameterKind.Trigger)
                    _parameters[condition.Parameter] = 0;
            CrossFade(HashOf(transition.To), transition.Fade, layer);
            return true;
        }
        return false;
    }

    bool Holds(AnimationTransition transition)
    {
        foreach (var (parameter, mode, value) in transition.Conditions)
        {
            var now = _parameters.GetValueOrDefault(parameter);
            if (
                !(
                    mode switch
                    {
                        ConditionMode.If => now != 0,
                        ConditionMode.IfNot => now == 0,
                        ConditionMode.Greater => now > value,
                        ConditionMode.Less => now < value,
                        ConditionMode.Equals => now == value,
                        _ => now != value,
                    }
                )
            )
                return false;
        }
        return transition.Conditions.Length > 0 || transition.ExitTime > 0;
    }

    Transform?[] BonesOf(AnimationClip clip)
    {
        if (_bones.TryGetValue(clip, out var bones))
            return bones;
        bones = new Transform?[clip.Bones.Length];
        for (var i = 0; i < bones.Length; i++)
            bones[i] = clip.Bones[i].Length == 0 ? Transform : Transform.Find(clip.Bones[i]) ?? Transform.FindDeep(clip.Bones[i]);
        return _bones[clip] = bones;
    }

    static (int Frame, int After, float Share) Place(AnimationClip clip, AnimationState state, double time)
    {
        var part = (float)(state.Loops ? time - Math.Floor(time) : Math.Clamp(time, 0, 1));
        var at = part * (clip.Frames - 1);
        var frame = Math.Clamp((int)at, 0, clip.Frames - 1);
        return (frame, Math.Min(frame + 1, clip.Frames - 1), at - frame);
    }

    void Pose(AnimationState state, double time, AnimationState? next, double nextTime, float share)
    {
        if (state.Clip is not { } clip)
        {
            if (next?.Clip is { } only)
                Pose(only, next, nextTime, 1);
            return;
        }
        Pose(clip, state, time, 1);
        if (next?.Clip is { } other)
            Pose(other, next, nextTime, share);
    }

    /// <summary>Blends a clip into the current pose of the bones with the given weight.</summary>
    void Pose(AnimationClip clip, AnimationState state, double time, float share)
    {
        var bones = BonesOf(clip);
        var (frame, after, between) = Place(clip, state, time - _behind / MathF.Max(0.01f, clip.Length));
        for (var i = 0; i < bones.Length; i++)
        {
            if (bones[i] is not { Destroyed: false } bone)
                continue;
            var (positions, rotations, scales) = (clip.Positions[i], clip.Rotations[i], clip.Scales[i]);
            if (rotations.Length > 0)
            {
                var rotation = rotations.Length == 1 ? rotations[0] : Blend(rotations[frame], rotations[after], between);
                bone.LocalRotation = share >= 1 ? rotation : Blend(bone.LocalRotation, rotation, share);
            }
            if (positions.Length > 0)
            {
                var position = positions.Length == 1 ? positions[0] : Vector3.Lerp(positions[frame], positions[after], between);
                bone.LocalPosition = share >= 1 ? position : Vector3.Lerp(bone.LocalPosition, position, share);
            }
            if (scales.Length > 0)
            {
                var scale = scales.Length == 1 ? scales[0] : Vector3.Lerp(scales[frame], scales[after], between);
                bone.LocalScale = share >= 1 ? scale : Vector3.Lerp(bone.LocalScale, scale, share);
            }
            if (clip.Alphas.Length > i && clip.Alphas[i] is { Length: > 0 } alphas)
                PoseWidget(bone, Maths.Lerp(alphas[frame], alphas[after], between));
        }
    }

    static void PoseWidget(Transform item, float alpha)
    {
        item.Owner.SetActive(alpha >= 0);
        if (alpha < 0)
            return;
        if (item.Owner.Get<UI.Panel>() is { } panel)
            panel.Alpha = alpha;
        else if (item.Owner.Get<UI.Widget>() is { } widget)
            widget.Alpha = alpha;
    }

    static Quaternion Blend(Quaternion a, Quaternion b, float t) => Quaternion.Lerp(a, b, t);
}
