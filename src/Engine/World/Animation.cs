using System.Numerics;

namespace Vandor.Engine;

/// <summary>Poses of named bones over time, baked at a fixed rate.</summary>
public sealed class AnimationClip : EngineObject
{
    public float Length = 1;
    public bool Loop;
}

/// <summary>What an animator plays: layers of states, their parameters and transitions.</summary>
public sealed class AnimationSet : EngineObject
{
    /// <summary>The game asks for it to tell controllers apart.</summary>
    public string ControllerId = "";
    public AnimationClip[] Clips = [];
}

/// <summary>The state that plays now, or comes next.</summary>
/// <param name="Hash">Of "Base Layer." and the name; 0 for none.</param>
/// <param name="Time">Runs on past 1: 3.1 in the fourth loop.</param>
public readonly record struct StateInfo(int Hash, int TagHash, float Time, float Length, bool Loops)
{
    public bool Is(string name) => Hash == Animator.HashOf("Base Layer." + name) || Hash == Animator.HashOf(name);
}

/// <summary>Plays the states of an animation set on the bones, or widgets, below it. Both plays act inside the call.</summary>
public sealed partial class Animator : Component
{
    internal static void PoseAll() { }

    public AnimationSet? Set;
    public float Speed = 1;
    /// <summary>Whether the animation's own motion moves the object; it can be read either way.</summary>
    public bool AppliesRootMotion;
    /// <summary>The movement of the root in the last pose.</summary>
    public Vector3 DeltaPosition { get; internal set; }

    /// <summary>One fixed hash of a state's, tag's or parameter's name; event tables store these numbers.</summary>
    public static int HashOf(string name)
    {
        var hash = 2166136261u;
        foreach (var letter in name) hash = (hash ^ letter) * 16777619u;
        return hash == 0 ? 1 : (int)hash;
    }

    public bool HasState(int hash, int layer = 0) => false;
    public void Play(int hash, int layer = 0, float time = 0) { }
    public void Play(string state, int layer = 0, float time = 0) => Play(HashOf("Base Layer." + state), layer, time);
    public void CrossFade(int hash, float seconds, int layer = 0, float time = 0) { }
    public void CrossFade(string state, float seconds, int layer = 0, float time = 0) => CrossFade(HashOf("Base Layer." + state), seconds, layer, time);
    public StateInfo Current(int layer = 0) => default;
    public StateInfo Next(int layer = 0) => default;
    public bool Fading(int layer = 0) => false;
    public void SetFloat(int parameter, float value) { }
    public void SetBool(string parameter, bool value) { }
    public bool GetBool(string parameter) => false;
    public void SetFloat(string parameter, float value) { }
    public float GetFloat(string parameter) => 0;
    public void SetInt(string parameter, int value) { }
    public int GetInt(string parameter) => 0;
    public void SetTrigger(string parameter) { }
    /// <summary>State entered or left: layer, state.</summary>
    public event Action<int, StateInfo>? Entered, Left;
    internal void RaiseEntered(int layer, StateInfo state) => Entered?.Invoke(layer, state);
    internal void RaiseLeft(int layer, StateInfo state) => Left?.Invoke(layer, state);
    /// <summary>Poses now instead of at the frame's animation step.</summary>
    public void PoseNow(float seconds) { }
}

/// <summary>Plays single clips by name: doors, volumes.</summary>
public sealed class ClipPlayer : Component
{
    public AnimationClip[] Clips = [];
    public bool Playing { get; private set; }
    public bool Play(string name) => false;
    public void Stop() => Playing = false;
    public void Add(AnimationClip clip, string name) { }
}
