/*
 * Shows dungeons by kind and carries the player's requests to enter, match, sweep or leave them.
 * Tab changes lead to Choose, whether from a click, OnEnabled or SetToggleBtn: it stores the tab
 * in the static _tab, so that a reopened window returns to it, and then redraws the tab's page.
 * The static actions first check what the client knows, then ask the player or hand over to
 * ConstDungeon, GamePacket or MyDungeon. They need no instance of the window, so the dungeon panel
 * can call DungeonExit while it is closed.
 */
namespace Vandor.Client;

/// <summary>Window of all dungeons, with a tab for each kind. It also holds the actions to enter a dungeon, find players for it, sweep it
/// and leave it.</summary>
public sealed class DungeonUIWnd : BaseUIWndSingletonDestroyOnLoad<DungeonUIWnd>
{
    public TabRow tabs;
    public DungeonList dungeons;

    /// <summary>The chosen tab, counted from 1 like the kinds of dungeons.</summary>
    static int _tab = 1;

    /// <summary>
    /// Needed because _tab is static and outlives the window: destroying the window does not put it
    /// back.
    /// </summary>
    static void ResetStatics() => _tab = 1;

    /// <summary>
    /// Tabs count from 0 and kinds from 1, so a click on the third tab (2) chooses kind 3. The list
    /// forgets its selection first, because a dungeon picked on one tab does not belong to the
    /// next.
    /// </summary>
    protected override void AwakeSelf() =>
        tabs.Chose = tab =>
        {
            dungeons.Forget();
            Choose(tab + 1);
        };

    protected override void OnEnabled() => Choose(_tab);

    protected override void OnDisabled() => dungeons.Forget();

    /// <summary>Opens the window on a tab, with a dungeon chosen unless its id is 0.</summary>
    public static void OpenAt(int tabType, int selectZoneId, int selectDifficulty)
    {
        if (!GameUIWndMgr.TryGetWnd<DungeonUIWnd>(nameof(DungeonUIWnd)).Is(out var window))
            return;
        window.SetToggleBtn(tabType, selectZoneId, selectDifficulty);
    }

    public void SetToggleBtn(int tabType, int selectZoneId, int selectDifficulty)
    {
        _tab = tabType;
        // Read before OpenWindow, which changes the answer. _tab is set earlier still, because
        // OnEnabled reads it while the window opens.
        var open = Owner.ActiveInHierarchy;
        GameUIWndMgr.instance.OpenWindow(eMenuType.Dungeon, true);
        dungeons.Select(selectZoneId, selectDifficulty);
        // A window that was closed has drawn its tab in OnEnabled, but before Select ran, so it
        // needs a second pass only if a dungeon was selected. A window that was already open is
        // not enabled anew and needs Choose in either case.
        if (open || selectZoneId != 0)
            Choose(tabType);
    }

    void Choose(int tab)
    {
        _tab = tab;
        tabs.Mark(tab - 1);
        if (Controller.Is(out var page))
            page.Refresh(true);
    }

    public DungeonTabController Controller => tabs.Page.Is(out var page) ? page.Get<DungeonTabController>() : null;

    public override void WndRefresh()
    {
        if (Controller.Is(out var page))
            page.Refresh(false);
    }

    /// <summary>Opens the list of dungeons that players can be found for, with the searches that are running.</summary>
    [Callable]
    public void OnClick_DungeonWaitView() => PopupPartyUI.ShowDungeonWaitUi();

    // ---- Entering

    static void Say(string key) => GameMsgCore.instance.Show_GameMsgBoxKey("SVR_ERROR_COMMON_TITLE_NOTICE", key);

    public static void QuickStart(int zoneId, int difficulty)
    {
        if (GUtilCore.IsPhaseChange())
        {
            Say("UI_Dungeon_NoEnter_PhaseSpace");
            return;
        }
        // Kept as a delegate because entry happens either at once, for a zone without an instance
        // row, or later, when AskForPrice calls it.
        var enter = () => ConstDungeon.QuickStartMatchingPartyCheck(zoneId, difficulty, 0);
        if (GExcelTableMgr.ZoneInstanceTable.TryGetData(zoneId) is not { } row)
        {
            enter();
            return;
        }
        // From difficulty 2 on, story dungeons need a party.
        if (row.InstanceType == (int)eInstanceType.Dungeon && difficulty >= 2)
        {
            // At difficulty 1 this block is skipped. At 2 a hero without a party stops here, and a
            // member who is not the leader stops at the next check.
            if (!ConstParty.IsParty())
            {
                Say("SVR_ERROR_DUNGEON_NOT_PARTY_JOIN");
                return;
            }
            if (!ConstParty.IsMyPartyLeader(GetMyCharInfo()._charId))
            {
                Say("GameMsgNotice_Dungeon_NotLeader");
                return;
            }
        }
        ConstDungeon.AskForPrice(zoneId, difficulty, enter);
    }

    public static void FindStart(int zoneId, int dungeonDifficulty) => ConstDungeon.FindStart(zoneId, dungeonDifficulty);

    public static void ClickSweepBtn(int zoneId, int difficulty)
    {
        if (
            GExcelTableMgr.ZoneInstanceTable.TryGetData(zoneId) is not { } zone
            || GExcelTableMgr.ZoneInstanceDifficultyTable.TryGetData(zoneId, difficulty) is not { } row
            || ConstDungeon.IsRefusedToday(zoneId)
        )
            return;
        // The id of the price: 0 while entries are free, then a key item, or a currency if the hero has no key.
        int Price() =>
            !ConstDungeon.IsOverFreeEnterCount(zoneId) ? 0
            : ConstItem.GetItemInfoByItemId(zone.EnterItemID) is { amount: > 0 } ? zone.EnterItemID
            : row.DungeonEnterCostType;

        // Price is handed over as a function, not as a number, and is called again on
        // confirmation, because free entries and keys can change while the question is open.
        Terms.Ask(
            Price,
            (price, yes) =>
            {
                var text = GetLanguageText("UI_Dungeon_UseClearItem_Desc");
                if (price == row.DungeonEnterCostType)
                    text +=
                        "\n"
                        + StringFormatKey(
                            "UI_Dungeon_UseTolen_Desc",
                            GetTextByCurrencyType((eCurrencyType)price),
                            row.DungeonEnterCostAmount
                        );
                else if (price > 0 && GExcelTableMgr.ItemTable.TryGetData(price) is { } key)
                    text += "\n" + StringFormatKey("UI_Dungeon_UseItem_Desc", GetLanguageText(key.Name));
                GameMsgCore.Ask(GetLanguageText("UI_Dungeon_UseClearItem_Title"), text, yes);
            },
            () =>
            {
                // Only the currency needs CanPay: Price returns the key only while the hero holds
                // one, and 0 while entries are free. If CanPay refuses, nothing is sent.
                if (Price() == row.DungeonEnterCostType && !ConstDungeon.CanPay(row))
                    return;
                GamePacket.instance.SendReq_SweepDungeonReward(zoneId, difficulty);
                Unanswered.ShowWait();
            }
        );
    }

    // ---- Leaving

    static void Leave()
    {
        MainUIWnd.instance.SetAutoPlay(false, false);
        MyDungeon.Leave();
    }

    public static void DungeonExit()
    {
        var zoneId = GetCurrentZoneID();
        // The ways out are tried in order: a pet race leaves at once, a zone whose
        // ZoneExitUIDelayValue is 1 leaves through a cast, and the rest ask the player first. A
        // boss wave skips the cast even with that value and goes on to the question.
        if (ConstUtil.IsPetRaceZone())
        {
            MainUIWnd.instance.SetAutoPlay(false, false);
            GamePacket.instance.SendReq_LeaveDungeon();
            return;
        }
        if (GExcelTableMgr.ZoneTable.TryGetData(zoneId) is not { } zone)
            return;
        var wave = ConstDungeon.IsBossWaveDungeon();
        if (!wave && zone.ZoneExitUIDelayValue == 1)
        {
            ConstDungeon.CastInstanceMoveCheck(CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_LEAVE_DUNGEON, 0, 0, 0, 0);
            return;
        }
        if (GExcelTableMgr.ZoneInstanceTable.TryGetData(zoneId) == null)
            return;
        var fort = ConstDungeon.GetDungeonInstanceType(zoneId) == eInstanceType.GuildFort;
        GameMsgCore.Ask(
            GetLanguageText("UI_System_Notice"),
            GetLanguageText(
                wave ? "UI_PopUp_Dungeon_Exit_Desc"
                : fort ? "GameMsgText_LeaveGuildFort"
                : "GameMsgText_LeaveDungeon"
            ),
            () =>
            {
                // A guild fort has a request of its own and returns before Leave. Both fort and
                // wave keep the values they had when the question was put.
                if (fort)
                {
                    GamePacket.instance.SendReq_LeaveGuildFort();
                    return;
                }
                Leave();
                // Dropped only once the player has confirmed, so a cancelled exit keeps the
                // collected rewards on the panel.
                if (wave)
                    ConstDungeon.ClearBossWaveRewardItem();
            }
        );
    }
}
