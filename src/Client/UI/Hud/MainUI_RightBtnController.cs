namespace Vandor.Client;

/// <summary>Exit button for hunting grounds and pet races, which have no dungeon panel with one.</summary>
public sealed class MainUI_RightBtnController : Component
{
    public Button btn_dungeon_exit;

    static bool IsShown => ConstDungeon.IsEliteDungeon() || ConstUtil.IsPetRaceZone();

    public void Refresh()
    {
        btn_dungeon_exit.Owner.SetActive(IsShown);
        SetTextDungeonExit();
    }

    /// <summary>Sets the button's text. During the crystal event it shows the time left.</summary>
    public void SetTextDungeonExit()
    {
        if (!btn_dungeon_exit.Owner.Active)
            return;
        var here = GetCurrentZoneID();
        var text =
            ConstDungeon.IsEliteCrystal() && ConstDungeon.mNextCrystalMineEventState == CRYSTAL_MINE_EVENT.EVENT_CRYSTAL_BEGIN
                ? StringFormatKey(
                    "GameMsgText_CystalMine_LeftTimeEventEnd",
                    ChangeTimeSecToTwoString(ConstDungeon.mCrystalMineNextStepRemainTime)
                )
                : GetLanguageText(
                    ConstDungeon.IsEventDungeon(here) || ConstUtil.IsPetRaceZone() ? "UI_Resurrection_Exit" : "UI_ElitDungeon_Out"
                );
        GUtil.SetUIButtonLabel(btn_dungeon_exit, text);
    }

    [Callable]
    public void OnClick_EliteExit() => DungeonUIWnd.DungeonExit();
}

/// <summary>Text in the crystal mine that shows how many crystals my hero may still gather today.</summary>
public sealed class MainUI_EliteCrystalController : Component
{
    public Label txt;

    int _shown = -1;

    protected override void OnUpdate() => Refresh();

    public void Refresh()
    {
        var left =
            (int)ConstDataMgr.GetDesignerConfigValue("CrystalMine_GatherDailyCount", 0f)
            - GetMyCharInfo()._myCharSpecificInfo._dailyCrystalMineCount;
        if (_shown == left && txt.Text.Length > 0)
            return;
        _shown = left;
        txt.Text = StringFormatKey("GameMsgText_CystalMine_DailyGatherCount", left);
    }
}
