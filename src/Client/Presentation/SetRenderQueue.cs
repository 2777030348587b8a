namespace Vandor.Client;

/// <summary>Component that sets the draw order of an effect among the widgets.</summary>
public sealed class SetRenderQueue : Component
{
    [Field]
    int renderQueue = 3000;
    bool _started;

    public int GetRenderQueueNo() => renderQueue;

    public void SetRenderQueueNo(int value)
    {
        renderQueue = value;
        if (_started)
            Apply();
    }

    protected override void OnStarted()
    {
        _started = true;
        Apply();
    }

    void Apply()
    {
        var (renderer, particles) = (Get<MeshRenderer>(), Get<ParticleSystem>());
        if (renderer != null)
            foreach (var material in renderer.Materials)
                material.DrawOrder = renderQueue;
        else if (particles != null)
            particles.DrawOrder = renderQueue;
    }

    /// <summary>Sets the draw order of all particles below this object, and scales them if asked to.</summary>
    public void UpdatePaticleRenderQueueInChildren(int queue, float scaleUnit = 1, bool isUseScale = true)
    {
        foreach (var particles in GetAllInChildren<ParticleSystem>(inactive: true))
        {
            if (isUseScale)
                particles.Transform.LocalScale *= scaleUnit;
            particles.DrawOrder = queue;
        }
    }
}

/// <summary>Component that sets the draw order of its materials among transparent objects, wherever they are used.</summary>
public sealed class CustomRenderQueue : Component
{
    const int Usual = 3000;

    public int renderQueue;

    protected override void OnCreated()
    {
        if (Get<MeshRenderer>().Is(out var renderer))
            foreach (var material in renderer.SharedMaterials)
                material.DrawOrder = Usual + renderQueue;
    }
}
