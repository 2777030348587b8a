namespace Vandor.Client;

/// <summary>The piece of world behind those who stand in no zone is small, and its end lies in the mist.</summary>
public sealed class StageAir : Component
{
    protected override void OnEnabled() => (Environment3D.FogStart, Environment3D.FogEnd) = (18, 90);
}
