/*
 * Passes dungeon events on to the windows, panels and popups that show them, and keeps no state
 * here. The methods follow a run: the vote goes to DungeonVote, the countdown to
 * PopupDungeonStart, progress to the side panel and the result to PopupDungeonResult, while
 * ReturnFromDungeon opens a matching window again.
 */
namespace Vandor.Client;

// Dungeons: the vote, the run, its result, and the crystal event.
public sealed partial class GameScreen
{
    public void ShowWayToCrystals(bool isOpen)
    {
        if (MainUIWnd.instance != null && MainUIWnd.instance._mMainUI_BtnGrid != null)
            MainUIWnd.instance._mMinimapUI_BtnGrid.SetActiveBtn(eMainUI_BtnGridType.Elite_Crystal, isOpen);
    }

    /// <summary>
    /// The main window and the special dungeon board are checked apart, so one is updated even if
    /// the other does not exist.
    /// </summary>
    public void ShowCrystalClock()
    {
        if (MainUIWnd.instance != null)
            MainUIWnd.instance._mMainUI_RightBtnController.SetTextDungeonExit();
        if (SpecialDungeonController.instance != null)
            SpecialDungeonController.instance._specialDungeonBoard.SetEliteDungeonRemainTime();
    }

    // ---- The vote

    public void AskToEnter(PACKET_NTF_VOTE_JOIN_DUNGEON vote) => DungeonVote.Ask(vote);

    public void ShowVote(long charId, bool agrees) => DungeonVote.Mark(charId, agrees);

    public void EndVote() => DungeonVote.End();

    // ---- The run

    public void ShowDungeonReady() => PopupDungeonStart.ShowReady();

    public void ShowWhoIsThere(int present, int expected) => PopupDungeonStart.ShowCount(present, expected);

    public void ShowTimeToStart(PACKET_ACK_DUNGEON_REMAIN_TIME time) => PopupDungeonStart.WaitTimer(time);

    public void ShowDungeonStart(bool isUnderWay) => PopupDungeonStart.ShowStart(isUnderWay);

    public void HideDungeonStart() => PopupDungeonStart.Hide();

    public void ShowFelled(PACKET_ACK_BATTLE_PROGRESS_INFO news)
    {
        if (MainUI_DungeonQuestController.instance != null)
            MainUI_DungeonQuestController.instance._dungeonQuestNotify.RefreshBattleField(news);
    }

    public void ShowResult(PACKET_ACK_COMPLETE_DUNGEON_REWARD result)
    {
        // An open message box is closed first, so that it does not cover the result. IsCreated is
        // asked before instance is used.
        if (MsgBox.IsCreated() && MsgBox.instance.IsActive())
            MsgBox.instance.CloseMsgBox();
        PopupDungeonResult.ShowResult(result);
    }

    public void ShowMopUp(PACKET_ACK_SWEEP_DUNGEON_REWARD result) => PopupMopUp.SetMopUp(result);

    public void ReturnFromDungeon(int zoneId)
    {
        var type = ConstDungeon.GetDungeonInstanceType(zoneId);
        // The value of eInstanceType serves as the tab number, so these kinds and the window's
        // tabs must keep the same numbers. Types in neither list, such as a guild fort, open
        // nothing.
        if (type is eInstanceType.Dungeon or eInstanceType.DailyDungeon or eInstanceType.InfinityTower)
            DungeonUIWnd.OpenAt((int)type, zoneId, 0);
        else if (type is eInstanceType.Arena or eInstanceType.BattleField)
            PvpUIWnd.OpenAt(type == eInstanceType.Arena ? PvpUIWnd.Arena : PvpUIWnd.BattleField, 0);
    }

    // ---- Dispatch missions

    public void CloseDispatch()
    {
        if (DispatchController.instance.Is(out var board) && board.Owner.ActiveInHierarchy)
            board.CloseDetailView();
    }

    public void ShowDispatched(DISPATCH_MISSION_INFO mission, bool isSuccess, List<ITEM_AMOUNT> reward)
    {
        if (GameUIWndMgr.instance != null)
            GameUIWndMgr.instance.RefreshDispatchInfo(mission);
        // The reward waits in the closure until the popup calls back, so it is not shown together
        // with the result.
        PopupDispatchResult.ShowResult(isSuccess, () => ShowReceived(reward));
    }
}
