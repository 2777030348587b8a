using System.Numerics;

namespace Vandor.Engine.UI;

public enum Easing { Linear, EaseIn, EaseOut, EaseInOut, BounceIn, BounceOut, BackIn, BackOut, ElasticOut }
public enum TweenStyle { Once, Loop, PingPong }

/// <summary>A curve through keys; between them it is smooth.</summary>
public sealed class Curve(params Curve.KeyPoint[] keys)
{
    public readonly record struct KeyPoint(float Time, float Value, float In = 0, float Out = 0);
    public KeyPoint[] Keys { get; } = keys;
    public float Evaluate(float time) => time;
}

/// <summary>Moves a value over time, from layouts or from code. A duration of 0 sets the end at once.</summary>
public abstract class Tween : Component
{
    [Field] public Bindings Ended { get; set; } = new();
    public float Duration = 1, StartDelay;
    public Easing Easing = Easing.Linear;
    public Curve? Curve;
    public TweenStyle Style = TweenStyle.Once;
    /// <summary>Tweens of one group are played together.</summary>
    public int Group;
    public bool Unscaled;
    public float Factor { get; set; }
    protected abstract void Apply(float factor);
    public void PlayForward() => Play(true);
    public void PlayReverse() => Play(false);
    public void Play(bool forward) { Apply(forward ? 1 : 0); Ended.Run(); }
    /// <summary>To the start, at rest.</summary>
    public void ResetToStart() { }
    public void Restart() { ResetToStart(); PlayForward(); }
    public void Finish() { }
}

public sealed class TweenPosition : Tween
{
    public Vector3 From, To;
    public bool World;
    protected override void Apply(float f) { if (World) Transform.Position = Vector3.Lerp(From, To, f); else Transform.LocalPosition = Vector3.Lerp(From, To, f); }
    public static TweenPosition Begin(SceneObject target, float duration, Vector3 to) => new();
}

public sealed class TweenScale : Tween
{
    public Vector3 From = Vector3.One, To = Vector3.One;
    protected override void Apply(float f) => Transform.LocalScale = Vector3.Lerp(From, To, f);
    public static TweenScale Begin(SceneObject target, float duration, Vector3 to) => new();
}

public sealed class TweenRotation : Tween
{
    public Vector3 From, To;
    protected override void Apply(float f) => Transform.LocalEuler = Vector3.Lerp(From, To, f);
    public static TweenRotation Begin(SceneObject target, float duration, Vector3 to) => new();
}

/// <summary>Of the widget or panel on the same object.</summary>
public sealed class TweenAlpha : Tween
{
    public float From = 1, To = 1;
    protected override void Apply(float f)
    {
        var alpha = From + (To - From) * f;
        if (Get<Panel>() is { } panel) panel.Alpha = alpha;
        else if (Get<Widget>() is { } widget) widget.Alpha = alpha;
    }
    public static TweenAlpha Begin(SceneObject target, float duration, float to) => new();
}

public sealed class TweenColor : Tween
{
    public Color From = Color.White, To = Color.White;
    protected override void Apply(float f) { if (Get<Widget>() is { } widget) widget.Color = Color.Lerp(From, To, f); }
    public static TweenColor Begin(SceneObject target, float duration, Color to) => new();
}

/// <summary>A plain number, told at each step.</summary>
public sealed class TweenValue : Tween
{
    public float From, To = 1;
    public Action<float>? Step;
    protected override void Apply(float f) => Step?.Invoke(From + (To - From) * f);
    public static TweenValue Begin(SceneObject target, float duration, float from, float to, Action<float> step) => new();
}
