namespace Vandor.Client;

/// <summary>Keeps the visual effects of a window or a card, to remove them with it.</summary>
public sealed class OwnEffects
{
    readonly List<SceneObject> _playing = [];

    /// <summary>Plays an effect; null if it doesn't exist.</summary>
    public SceneObject Play(string name, SceneObject parent, Vector3 place = default)
    {
        var effect = GUtil.LoadUIEffect(name, parent, place);
        if (effect == null)
            return null;
        effect.Transform.LocalScale = Vector3.One;
        effect.GetOrAdd<UIParticleRenderqueue>();
        _playing.Add(effect);
        return effect;
    }

    /// <summary>Hides the effects whose names begin like this.</summary>
    public void Hide(string name)
    {
        foreach (var effect in _playing)
            if (effect != null && effect.Name.StartsWith(name, StringComparison.Ordinal))
                effect.SetActive(false);
    }

    public void Clear()
    {
        foreach (var effect in _playing)
            if (effect != null)
                Objects.Destroy(effect);
        _playing.Clear();
    }
}
