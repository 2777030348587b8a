/*
 * Gives quest code one place to open windows, popups and dialogues and to mark things in the
 * world. Most methods pass straight on to a window or popup and do nothing if it can't be
 * obtained. The gather marks are the part with state: ShowGatherMark and HideGatherMark keep a
 * spawned mark for each object id and must be used as a pair.
 */
namespace Vandor.Client;

// Windows, dialogues and marks that quests need.
public sealed partial class GameScreen
{
    const int SubQuestTab = 2;

    /// <summary>Opens the window for a dungeon, with that dungeon chosen.</summary>
    public void OpenDungeon(int zoneId)
    {
        // Having a row in the elite table decides the window; other ids go to the party window.
        if (GExcelTableMgr.ZoneEliteDungeonTable.TryGetData(zoneId) != null)
            DungeonUIWnd.OpenAt((int)eDungeonCategoryType.EliteDungeon, zoneId, 0);
        else
            ConstDungeon.OpenDungeonPartyUI(zoneId);
    }

    public void OpenSmithy(eBlacksmithTabType2 work) => BlacksmithUIWnd2.SetToggleBtn(work, 0);

    public void ShowQuestMarks()
    {
        QuestMarks.ShowMainQuestExclamationMark();
        QuestMarks.ShowSubQuestExclamationMark();
    }

    public void OfferShapes()
    {
        if (PopupUIWnd.TryGetPopupUI(nameof(PopupChangeform), eAnchorType.CENTER_RIGHT).Is(out var popup))
            PopupUIMgr.instance.OpenPopup(popup);
    }

    public void OpenSubQuests()
    {
        // Both tabs are set before the window opens, so that it finds them when it starts.
        ConstQuest.mQuestTabType = ConstQuest.mSubQuestTabType = SubQuestTab;
        OpenWindow(eMenuType.Quest);
    }

    public void BeginLesson(int lesson) => PopupTutorial2.RefreshTutorial(lesson);

    public void EndQuestMark(int questId) => QuestMarks.QuestExclamationMarkComplete(questId);

    public void OfferBranches(List<int> questIds)
    {
        if (PopupUIWnd.TryGetPopupUI<PopupQuestDiverge>(nameof(PopupQuestDiverge)).Is(out var choice))
            choice.ShowQuestDiverge(questIds);
    }

    public void ShowQuestComplete(int questId)
    {
        if (PopupUIWnd.TryGetPopupUI<PopupQuestComplete>(nameof(PopupQuestComplete)).Is(out var popup))
            popup.SetPopupQuestComplete(questId, ConstQuest.GetRewardList(questId));
    }

    public void ShowLevelShortage()
    {
        if (PopupUIWnd.TryGetPopupUI<PopupQuestLevelShortage>(nameof(PopupQuestLevelShortage)).Is(out var popup))
            popup.SetQuestLevelShortage();
    }

    public void Talk(int npcEntityId, int dialogId)
    {
        // A dialogue id of 0 stands for no dialogue.
        if (dialogId != 0 && PopupDialog.instance.Is(out var popup))
            popup.CallDialog(npcEntityId, dialogId);
    }

    // ---- Marks on objects that the hero can gather

    readonly Dictionary<long, GatherMark> _gatherMarks = [];

    public void ShowGatherMark(BaseEntity thing)
    {
        // Removes an earlier mark of the same object first. Otherwise the new entry would
        // overwrite it and nothing could despawn it any more.
        HideGatherMark(thing._objectId);
        if (
            SpawnerMgr.instance == null
            || !SpawnerMgr.instance.Spawn(nameof(eSpawnPoolType.UI_GatherMark), TEMP_SPAWN_POS).Is(out var made)
        )
            return;
        var mark = made.Get<GatherMark>();
        mark.ShowGather(thing.Owner, thing._entityId, thing._objectId);
        _gatherMarks[thing._objectId] = mark;
    }

    public void HideGatherMark(long objectId)
    {
        // The entry goes even if its mark has already been destroyed; only the despawn is skipped
        // then. An unknown id does nothing.
        if (_gatherMarks.Remove(objectId, out var mark) && mark != null)
            SpawnerMgr.DeSpawn(mark.Owner);
    }
}
