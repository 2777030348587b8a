/*
 * Animates properties of scene objects by moving a progress factor between 0 and 1 and handing its
 * eased value to Apply, which each subclass maps to its own target. OnUpdate advances the factor
 * until End applies the last value, disables the component and runs the Ended handlers. From code,
 * a subclass's static Begin gets a reset tween from the generic Begin, sets From and To, and only
 * then calls Run, which applies the first value at once.
 */
using System.Numerics;

namespace Vandor.Engine.UI;

public enum TweenEase
{
    Linear,
    EaseIn,
    EaseOut,
    EaseInOut,
    BounceIn,
    BounceOut,
    BackIn,
    BackOut,
    ElasticOut,
}

public enum TweenStyle
{
    Once,
    Loop,
    PingPong,
}

/// <summary>A smooth curve through key points.</summary>
public sealed class Curve(params Curve.KeyPoint[] keys)
{
    /// <summary>
    /// In and Out are the slopes, in value per unit of time, with which the curve reaches and
    /// leaves the key. At 0 it is flat there.
    /// </summary>
    public readonly record struct KeyPoint(float Time, float Value, float In = 0, float Out = 0);

    public KeyPoint[] Keys { get; } = keys;

    public float Evaluate(float time)
    {
        if (Keys.Length == 0)
            return 0;
        if (time <= Keys[0].Time)
            return Keys[0].Value;
        for (var i = 1; i < Keys.Length; i++)
        {
            // Keys must be in ascending order of time. Two keys with the same time make a jump and
            // cause no division by zero, because a time past the first is also past the second.
            if (time > Keys[i].Time)
                continue;
            var (a, b) = (Keys[i - 1], Keys[i]);
            var span = b.Time - a.Time;
            var t = (time - a.Time) / span;
            var (t2, t3) = (t * t, t * t * t);
            // Cubic Hermite interpolation; the slopes are scaled by span because t runs from 0 to
            // 1. Between the keys (0, 0) and (1, 10) with flat slopes, time 0.25 gives 0.15625 *
            // 10 = 1.5625.
            return (2 * t3 - 3 * t2 + 1) * a.Value
                + (t3 - 2 * t2 + t) * a.Out * span
                + (-2 * t3 + 3 * t2) * b.Value
                + (t3 - t2) * b.In * span;
        }
        return Keys[^1].Value;
    }
}

/// <summary>Base class of components that animate a value over time, started by layouts or by code. A duration of 0 sets the final value at
/// once.</summary>
public abstract class Tween : Component
{
    [Field]
    public Bindings Ended { get; set; } = new();
    public float Duration = 1,
        StartDelay;
    public TweenEase Easing = TweenEase.EaseInOut;
    public Curve? Curve;
    public TweenStyle Style = TweenStyle.Once;
    public bool Unscaled;

    /// <summary>Whether the component is removed when the animation ends.</summary>
    public bool Once;
    int _direction = 1;
    /// <summary>
    /// Stays at or above StartDelay once the delay is over, so resuming doesn't wait again until
    /// ResetToStart or Begin clears it.
    /// </summary>
    float _waited;

    /// <summary>Progress of the animation: 0 at the start, 1 at the end.</summary>
    public float Factor { get; set; }
    protected abstract void Apply(float factor);

    protected internal override void OnStarted()
    {
        Sample(Factor);
    }

    /// <summary>
    /// A curve replaces the easing. Either can return values outside 0 to 1, so Apply must cope
    /// with overshoot.
    /// </summary>
    void Sample(float factor) => Apply(Curve is not null ? Curve.Evaluate(factor) : Ease(Easing, factor));

    protected internal override void OnUpdate()
    {
        var delta = Unscaled ? Clock.UnscaledDelta : Clock.Delta;
        if (_waited < StartDelay && (_waited += delta) < StartDelay)
            return;
        Factor += Duration <= 0 ? _direction : _direction * delta / Duration;
        if (Style == TweenStyle.Loop && Factor > 1)
            Factor -= MathF.Floor(Factor);
        else if (Style == TweenStyle.PingPong && Factor is > 1 or < 0)
        {
            // Reflects the overshoot at the end that was passed: 1.1 becomes 0.9 and -0.1 becomes
            // 0.1. The clamp catches steps longer than a whole pass, such as 3.5, which reflects
            // to -1.5.
            Factor = Math.Clamp(Factor > 1 ? 2 - Factor : -Factor, 0, 1);
            _direction = -_direction;
        }
        if (Style != TweenStyle.Once || Factor is > 0 and < 1)
        {
            Sample(Maths.Clamp01(Factor));
            return;
        }
        End();
    }

    void End()
    {
        Factor = Maths.Clamp01(Factor);
        Sample(Factor);
        // Disabled before the handlers run, so that a handler can play the tween again. The check
        // below then finds it enabled and doesn't destroy it.
        Enabled = false;
        Ended.Run();
        if (Once && !Enabled)
            Objects.Destroy(this);
    }

    public void PlayForward() => Play(true);

    /// <summary>
    /// Continues from the current Factor, so turning round halfway causes no jump. With neither
    /// duration nor delay, the end handlers run inside this call.
    /// </summary>
    public void Play(bool forward)
    {
        _direction = forward ? 1 : -1;
        if (Duration <= 0 && StartDelay <= 0)
        {
            Factor = forward ? 1 : 0;
            End();
            return;
        }
        Enabled = true;
        Sample(Maths.Clamp01(Factor));
    }

    /// <summary>Sets the value of the start and stops there.</summary>
    public void ResetToStart()
    {
        Factor = _direction > 0 ? 0 : 1;
        _waited = 0;
        Sample(Factor);
    }

    [Callable]
    public void Restart()
    {
        // Must come first, since ResetToStart picks the starting end by direction.
        _direction = 1;
        ResetToStart();
        PlayForward();
    }

    public void Finish()
    {
        Factor = _direction > 0 ? 1 : 0;
        End();
    }

    protected static T Begin<T>(SceneObject target, float duration)
        where T : Tween, new()
    {
        // Takes over only a tween that is marked Once; others of the same type on the object keep
        // their settings.
        var tween = target.GetAll<T>().FirstOrDefault(t => t.Once) ?? target.Add<T>();
        // An animation that is still running is reused. Its end handlers belong to the old one, so they are dropped.
        tween.Ended.Clear();
        (tween.Duration, tween.Factor, tween.Once, tween.Style, tween._direction) = (duration, 0, true, TweenStyle.Once, 1);
        (tween.StartDelay, tween._waited, tween.Easing, tween.Curve, tween.Unscaled) = (0, 0, TweenEase.EaseInOut, null, false);
        return tween;
    }

    protected static T Run<T>(T tween)
        where T : Tween
    {
        // Factor is 0 after Begin, so playing applies From at once. With a duration of 0 it
        // applies To and runs the end instead.
        tween.Started = true;
        tween.PlayForward();
        return tween;
    }

    /// <summary>
    /// Maps 0 to 0 and 1 to 1 in each case. The Back curves leave that range on the way: BackIn
    /// gives about -0.088 at 0.5, BackOut about 1.088. ElasticOut returns both ends unchanged
    /// because its formula gives about 1.0005 at 1.
    /// </summary>
    public static float Ease(TweenEase easing, float t) =>
        easing switch
        {
            TweenEase.EaseIn => 1 - MathF.Sin(0.5f * MathF.PI * (1 - t)),
            TweenEase.EaseOut => MathF.Sin(0.5f * MathF.PI * t),
            TweenEase.EaseInOut => t - MathF.Sin(t * MathF.Tau) / MathF.Tau,
            TweenEase.BounceIn => 1 - Bounce(1 - t),
            TweenEase.BounceOut => Bounce(t),
            TweenEase.BackIn => t * t * (2.70158f * t - 1.70158f),
            TweenEase.BackOut => 1 + (t - 1) * (t - 1) * (2.70158f * (t - 1) + 1.70158f),
            TweenEase.ElasticOut => t is 0 or 1 ? t : MathF.Pow(2, -10 * t) * MathF.Sin((t - 0.075f) * MathF.Tau / 0.3f) + 1,
            _ => t,
        };

    /// <summary>
    /// Four parabolas that meet at 1, the later ones dipping to 0.75, 0.9375 and 0.984375. The
    /// subtraction changes t before the second factor reads it: 0.5 becomes about -0.045, which
    /// gives 0.7656.
    /// </summary>
    static float Bounce(float t) =>
        t switch
        {
            < 1 / 2.75f => 7.5625f * t * t,
            < 2 / 2.75f => 7.5625f * (t -= 1.5f / 2.75f) * t + 0.75f,
            < 2.5f / 2.75f => 7.5625f * (t -= 2.25f / 2.75f) * t + 0.9375f,
            _ => 7.5625f * (t -= 2.625f / 2.75f) * t + 0.984375f,
        };
}

public sealed class TweenPosition : Tween
{
    public Vector3 From,
        To;
    public bool World;

    protected override void Apply(float f)
    {
        if (World)
            Transform.Position = From + (To - From) * f;
        else
            Transform.LocalPosition = From + (To - From) * f;
    }

    public static TweenPosition Begin(SceneObject target, float duration, Vector3 to)
    {
        var tween = Begin<TweenPosition>(target, duration);
        (tween.From, tween.To) = (target.Transform.LocalPosition, to);
        return Run(tween);
    }
}

public sealed class TweenScale : Tween
{
    public Vector3 From = Vector3.One,
        To = Vector3.One;

    protected override void Apply(float f) => Transform.LocalScale = From + (To - From) * f;

    public static TweenScale Begin(SceneObject target, float duration, Vector3 to)
    {
        var tween = Begin<TweenScale>(target, duration);
        (tween.From, tween.To) = (target.Transform.LocalScale, to);
        return Run(tween);
    }
}

public sealed class TweenRotation : Tween
{
    public Vector3 From,
        To;

    /// <summary>
    /// Each angle is interpolated by itself, so going from 350 to 10 passes through 180.
    /// </summary>
    protected override void Apply(float f) => Transform.LocalEuler = From + (To - From) * f;

    public static TweenRotation Begin(SceneObject target, float duration, Vector3 to)
    {
        var tween = Begin<TweenRotation>(target, duration);
        (tween.From, tween.To) = (target.Transform.LocalEuler, to);
        return Run(tween);
    }
}

/// <summary>Component that fades the widget or panel on the same object.</summary>
public sealed class TweenAlpha : Tween
{
    public float From = 1,
        To = 1;

    float Now
    {
        // A panel takes precedence over a widget. With neither, reading gives 1 and writing does
        // nothing.
        get => Get<Panel>() is { } panel ? panel.Alpha : Get<Widget>()?.Alpha ?? 1;
        set
        {
            if (Get<Panel>() is { } panel)
                panel.Alpha = value;
            else if (Get<Widget>() is { } widget)
                widget.Alpha = value;
        }
    }

    protected override void Apply(float f) => Now = From + (To - From) * f;

    public static TweenAlpha Begin(SceneObject target, float duration, float to)
    {
        var tween = Begin<TweenAlpha>(target, duration);
        (tween.From, tween.To) = (tween.Now, to);
        return Run(tween);
    }
}

public sealed class TweenColor : Tween
{
    public Color From = Color.White,
        To = Color.White;

    protected override void Apply(float f)
    {
        // This replaces the widget's alpha too, so of this and a TweenAlpha on the same widget the
        // later one wins.
        if (Get<Widget>() is { } widget)
            widget.Color = Color.Lerp(From, To, f);
    }

    public static TweenColor Begin(SceneObject target, float duration, Color to)
    {
        var tween = Begin<TweenColor>(target, duration);
        (tween.From, tween.To) = (target.Get<Widget>()?.Color ?? to, to);
        return Run(tween);
    }
}

/// <summary>Animates a plain number and passes it to a callback at each step.</summary>
public sealed class TweenValue : Tween
{
    public float From,
        To = 1;
    public Action<float>? Step;

    protected override void Apply(float f) => Step?.Invoke(From + (To - From) * f);

    /// <summary>
    /// The callback is already called during this method, with the starting value if there is a
    /// duration.
    /// </summary>
    public static TweenValue Begin(SceneObject target, float duration, float from, float to, Action<float> step)
    {
        var tween = Begin<TweenValue>(target, duration);
        (tween.From, tween.To, tween.Step) = (from, to, step);
        return Run(tween);
    }
}
