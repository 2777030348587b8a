namespace Vandor.Client;

/// <summary>Component that loads further scenes into its own.</summary>
public sealed class LoadSubScenes : Component
{
    public string[] m_LoadScenes = [];

    protected override void OnCreated()
    {
        foreach (var scene in m_LoadScenes)
            LoadLevelMgr.instance.LoadToSubMapScene(scene);
    }
}
