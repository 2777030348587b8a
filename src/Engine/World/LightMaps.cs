namespace Vandor.Engine;

/// <summary>Lays a picture of the light over a flat mesh whose corners lie too far apart to show any shade. Where the picture is half as bright as it
/// could be, the mesh looks as it was painted.</summary>
public sealed class LightMappedBlockV5 : Component
{
    /// <summary>The light at several hours.</summary>
    public Texture[] m_Lightmaps = [];

    /// <summary>Which of them is shown at first.</summary>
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
        // Others keep their places.
        for (var i = 0; i < m_Lightmaps.Length; i++)
            LightMapUtils.SwitchMaps(renderer.LightMapIndex - lightmapIndex + i, null);
        renderer.LightMapIndex = -1;
        while (Environment3D.LightMaps is [.., null])
            Environment3D.LightMaps.RemoveAt(Environment3D.LightMaps.Count - 1);
    }
}

/// <summary>Changes the light on what has a picture of it.</summary>
public static class LightMapUtils
{
    /// <summary>Shows another picture in the place of one.</summary>
    public static void SwitchMaps(int index, Texture? map)
    {
        if (index >= 0 && index < Environment3D.LightMaps.Count)
            Environment3D.LightMaps[index] = map;
    }
}
