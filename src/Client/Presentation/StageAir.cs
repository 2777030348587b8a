namespace Vandor.Client;

/// <summary>The piece of world behind those who stand in no zone is small, and its end lies in the mist. In the evening one sees on its ground
/// what shines there.</summary>
public sealed class StageAir : Component
{
    const int Evening = 1;
    const float LowSun = 20;

    protected override void OnEnabled() => (Environment3D.FogStart, Environment3D.FogEnd) = (18, 90);

    protected override void OnStarted()
    {
        if (Environment3D.SunEuler.X < LowSun && GetInChildren<LightMappedBlockV5>().Is(out var ground))
            LightMapUtils.SwitchMaps(ground.Get<MeshRenderer>().LightMapIndex, ground.m_Lightmaps[Evening]);
    }
}
