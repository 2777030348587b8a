namespace Vandor.Client;

/// <summary>Scenes that belong to the one that this stands in, and join it.</summary>
public sealed class LoadSubScenes : Component
{
    public string[] m_LoadScenes = [];

    protected override void OnCreated()
    {
        foreach (var scene in m_LoadScenes)
            LoadLevelMgr.instance.LoadToSubMapScene(scene);
    }
}
