namespace Vandor.Client;

/// <summary>Opening animation of windows and popups: a short fade and zoom.</summary>
public static class OpenMotion
{
    const float Time = 0.14f,
        From = 0.96f;

    public static void Play(SceneObject window, float size = 1)
    {
        if (!window.Get<Panel>().Is(out var panel))
            return;
        panel.Alpha = 0;
        // The animation uses unscaled time, because a message can open while the game's clock is stopped.
        TweenAlpha.Begin(window, Time, 1).Unscaled = true;
        window.Transform.LocalScale = new(From * size);
        var grow = TweenScale.Begin(window, Time, new(size));
        (grow.Easing, grow.Unscaled) = (TweenEase.EaseOut, true);
        if (window.Get<UIAniEvent>().Is(out var sound))
            sound.OnAnimEvent_Sound();
    }
}
