namespace Vandor.Client;

/// <summary>Component for the small scenery behind heroes outside of zones. Fog hides its border, and in the evening its ground uses the
/// lightmap with lit lamps.</summary>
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
