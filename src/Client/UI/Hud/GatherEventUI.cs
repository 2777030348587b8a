namespace Vandor.Client;

/// <summary>How far a work has come.</summary>
public sealed class GatherEventUI : Component
{
    public SceneObject root;
    public ProgressBar gauge;

    protected override void OnUpdate()
    {
        var shown = QuestMgr.IsGathering && QuestMgr.instance.GatherProgress > 0;
        root.SetActive(shown);
        if (shown) gauge.Value = QuestMgr.instance.GatherProgress;
    }
}
