namespace Vandor.Client;

/// <summary>A box opens over the screen; what was in it shows when it has.</summary>
public sealed class PopupShopEffect : ZonePopup<PopupShopEffect>
{
    Action mCallBack;
    readonly OwnEffects _effects = new();

    /// <summary>The callback runs once: at the film's end, when it is closed, or at once where there is none.</summary>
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
