namespace Vandor.Engine;

/// <summary>Component of a level that sets its sky, as a copy that the weather can tint.</summary>
public sealed class LevelSky : Component
{
    public Material? Sky;
    Material? _mine;

    protected internal override void OnEnabled() => Environment3D.Sky = _mine = Sky?.Copy();

    protected internal override void OnDisabled()
    {
        if (ReferenceEquals(Environment3D.Sky, _mine))
            Environment3D.Sky = null;
    }
}
