namespace Vandor.Engine;

/// <summary>Brings a level's walkable ground with it, and takes it away when the level goes.</summary>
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
