namespace Vandor.Engine;

/// <summary>Component of a level that sets its navigation mesh and removes it together with the level.</summary>
public sealed class LevelGround : Component
{
    public NavMesh? Mesh;

    protected internal override void OnEnabled() => Navigation.Mesh = Mesh;

    protected internal override void OnDisabled()
    {
        if (ReferenceEquals(Navigation.Mesh, Mesh))
            Navigation.Mesh = null;
    }
}
