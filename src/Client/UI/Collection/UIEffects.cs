namespace Vandor.Client;

/// <summary>Short effects in a window, which go by themselves.</summary>
public static class UIEffects
{
    const float Longest = 3;

    /// <summary>Just above a panel; null when there is no such effect.</summary>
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
