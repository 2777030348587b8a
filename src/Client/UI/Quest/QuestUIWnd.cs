namespace Vandor.Client;

/// <summary>Window of quests and missions, with tabs for main quests, side quests, achievements, daily goals and dispatch
/// missions.</summary>
public sealed class QuestUIWnd : BaseUIWndSingletonDestroyOnLoad<QuestUIWnd>
{
    public const int MainQuest = 1,
        SubQuest = 2,
        Achievement = 3,
        Activity = 4,
        Dispatch = 5;

    public TabRow tabs;

    /// <summary>Time of the last request for missions, in real seconds.</summary>
    double mMissionRequestTime = double.NegativeInfinity;

    protected override void AwakeSelf() =>
        tabs.Chose = tab =>
        {
            ConstQuest.mQuestTabType = tab + 1;
            ShowPage();
        };

    protected override void OnEnabled()
    {
        ShowPage();
        if (Clock.Real <= mMissionRequestTime + ConstDataMgr.mLoadMissionRequestDelayTime)
            return;
        mMissionRequestTime = Clock.Real;
        GamePacket.instance.SendReq_RefreshMissionInfo();
    }

    /// <summary>Opens the window on a tab.</summary>
    public static void OpenAt(int tab)
    {
        ConstQuest.mQuestTabType = tab;
        GameUIWndMgr.instance.OpenWindow(eMenuType.Quest, true);
        if (GameUIWndMgr.TryGetWnd<QuestUIWnd>(nameof(QuestUIWnd)).Is(out var window))
            window.tabs.Choose(tab - 1);
    }

    void ShowPage()
    {
        tabs.Mark(ConstQuest.mQuestTabType - 1);
        WndRefresh();
    }

    public override void WndRefresh()
    {
        if (tabs.Page.Is(out var page))
            page.Get<QuestPage>().Refresh();
    }
}

/// <summary>Base class of the quest window's pages.</summary>
public abstract class QuestPage : Component
{
    public abstract void Refresh();

    /// <summary>The list row at an index, created from its prefab when it is needed for the first time.</summary>
    protected static T Row<T>(List<T> rows, int index, Component parent)
        where T : Component
    {
        while (rows.Count <= index)
            rows.Add(
                GUtilCore
                    .NewPrefabGameObj(
                        Resources.Load<SceneObject>("Prefabs/UI/UIObj/QuestUIWnd/" + typeof(T).Name),
                        parent.Owner,
                        typeof(T).Name
                    )
                    .Get<T>()
            );
        rows[index].Owner.SetActive(true);
        return rows[index];
    }

    protected static void HideFrom<T>(List<T> rows, int first)
        where T : Component
    {
        for (var i = first; i < rows.Count; i++)
            rows[i].Owner.SetActive(false);
    }
}
