namespace Vandor.Client;

/// <summary>How far a work has come.</summary>
public sealed class GatherEventUI : Component
{
    public SceneObject root;
    public ProgressBar gauge;

    /// <summary>Things that I could take from where I stand.</summary>
    public static List<BaseGather> Near { get; } = [];
    static void ResetStatics() => Near.Clear();
    public static void ShowGatherEnterEvent(BaseGather gather) { if (!Near.Contains(gather)) Near.Add(gather); }
    public static void ShowGatherExitEvent(BaseGather gather) => Near.Remove(gather);

    protected override void OnUpdate()
    {
        var shown = QuestMgr.IsGathering && QuestMgr.instance.GatherProgress > 0;
        root.SetActive(shown);
        if (shown) gauge.Value = QuestMgr.instance.GatherProgress;
    }
}
