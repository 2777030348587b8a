namespace Vandor.Engine;

/// <summary>Component that makes the air shimmer around it, most strongly in the middle of its lifetime.</summary>
public sealed class FX_DistortionParticle : Component
{
    internal static readonly List<FX_DistortionParticle> All = [];

    static FX_DistortionParticle() => Runtime.OnStart(All.Clear);

    public float RefMax = 3000,
        Alpha = 1,
        Lifetime = 1,
        Radius = 2;
    float _elapsed;

    /// <summary>Current strength of the distortion, at most <see cref="RefMax"/>.</summary>
    public float DistoPow => RefMax * MathF.Sin(MathF.PI * Math.Min(_elapsed / Math.Max(Lifetime, 0.1f), 1));

    protected internal override void OnEnabled()
    {
        _elapsed = 0;
        All.Add(this);
    }

    protected internal override void OnDisabled() => All.Remove(this);

    protected internal override void OnUpdate() => _elapsed += Clock.Delta;
}
