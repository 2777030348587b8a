namespace Vandor.Client;

/// <summary>Popup that plays the opening of a box before its items are shown.</summary>
public sealed class PopupShopEffect : ZonePopup<PopupShopEffect>
{
    Action mCallBack;
    readonly OwnEffects _effects = new();

    /// <summary>Calls <paramref name="callback"/> exactly once: when the animation ends or is closed, or at once if it can't be
    /// shown.</summary>
    public static void Play(Action callback)
    {
        if (Self.Is(out var popup))
            popup.ShowEffect(callback);
        else
            callback();
    }

    public void ShowEffect(Action callback)
    {
        _effects.Clear();
        var effect = _effects.Play("Ani_BoxOpen_vfx", Owner);
        if (effect == null)
        {
            callback();
            return;
        }
        mCallBack = callback;
        Show();
        GUtil.SetUIEffectCallback(effect, 0, CloseSelf);
    }

    [Callable]
    public void OnClick_Close() => CloseSelf();

    protected override void OnDisabled()
    {
        var callback = mCallBack;
        mCallBack = null;
        _effects.Clear();
        callback?.Invoke();
    }
}
