namespace Vandor.Client;

/// <summary>Helpers for short visual effects in a window, which remove themselves.</summary>
public static class UIEffects
{
    const float Longest = 3;

    /// <summary>Plays an effect just above a panel; null if there is no such effect.</summary>
    public static SceneObject Play(string name, SceneObject parent, Vector3 place, Panel above, float scale = 1, bool stays = false)
    {
        var effect = GUtil.LoadUIEffect(name, parent, place);
        if (effect == null)
            return null;
        effect.Transform.LocalScale = Vector3.One;
        GUtil.SetUIEffectRenderQueue(effect, above, scale);
        if (!stays)
            GUtil.SetUIEffectCallback(effect, Longest, () => GUtilCore.SafeDestroy(effect));
        return effect;
    }
}
