namespace Vandor.Engine;

/// <summary>Component that applies a light map to a flat mesh whose vertices are too far apart for vertex lighting. Where the light map has
/// half its maximum brightness, the mesh keeps its own colours.</summary>
public sealed class LightMappedBlockV5 : Component
{
    /// <summary>Light maps for different times of day.</summary>
    public Texture[] m_Lightmaps = [];

    /// <summary>Index of the light map that is shown first.</summary>
    public int lightmapIndex;

    protected internal override void OnEnabled()
    {
        if (Get<MeshRenderer>() is not { } renderer)
            return;
        renderer.LightMapIndex = Environment3D.LightMaps.Count + lightmapIndex;
        Environment3D.LightMaps.AddRange(m_Lightmaps);
    }

    protected internal override void OnDisabled()
    {
        if (Get<MeshRenderer>() is not { } renderer)
            return;
        // Replace the entries by null instead of removing them, so that other meshes' indices stay valid.
        for (var i = 0; i < m_Lightmaps.Length; i++)
            LightMapUtils.SwitchMaps(renderer.LightMapIndex - lightmapIndex + i, null);
        renderer.LightMapIndex = -1;
        while (Environment3D.LightMaps is [.., null])
            Environment3D.LightMaps.RemoveAt(Environment3D.LightMaps.Count - 1);
    }
}

/// <summary>Replaces light maps at run time.</summary>
public static class LightMapUtils
{
    /// <summary>Sets the light map at an index.</summary>
    public static void SwitchMaps(int index, Texture? map)
    {
        if (index >= 0 && index < Environment3D.LightMaps.Count)
            Environment3D.LightMaps[index] = map;
    }
}
