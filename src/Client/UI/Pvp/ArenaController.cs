/*
 * Runs the arena page: a controller for three tabs, a board with up to four opponents and the
 * day's rewards, and the card that shows one opponent. ArenaController.Refresh reaches only the
 * board of the chosen tab. ArenaEnterBoard draws from data stored in ConstPvp, ConstDungeon and
 * ConstQuest, so it has to be refreshed again after that data changes. Its set of shown ids lets a
 * click on refresh page through the stored opponents before new ones are requested. A fight starts
 * from the id held by the clicked card.
 */
namespace Vandor.Client;

/// <summary>Component of the arena, with tabs for opponents, ranking and tiers.</summary>
public sealed class ArenaController : Component
{
    public TabRow tabs;
    public SceneObject pages,
        block;
    public ArenaEnterBoard enter;
    public RankingBoard ranking;
    public RankInfoBoard tiers;

    /// <summary>
    /// Counts from 1, while TabRow counts from 0: 1 is opponents, 2 is ranking, 3 is tiers.
    /// </summary>
    int mTabType;

    protected override void OnCreated()
    {
        tabs.Chose = tab => OnClick_TabBtn(tab + 1);
        // Without a first choice mTabType would stay 0, for which Refresh updates no board.
        OnClick_TabBtn(1);
    }

    void OnClick_TabBtn(int tab)
    {
        // Only stores and marks the tab. The opponents' board draws itself in OnEnabled, so no
        // refresh is started here.
        mTabType = tab;
        tabs.Mark(tab - 1);
    }

    public void Refresh()
    {
        // Clicks are blocked while new opponents are requested.
        block.SetActive(ConstPvp.IsAskingForOpponents);
        switch (mTabType)
        {
            case 1:
                enter.Refresh();
                break;
            case 2:
                ranking.Refresh();
                break;
            case 3:
                tiers.Refresh();
                break;
        }
    }
}

/// <summary>Board with four possible opponents, the hero's own rank, and the rewards for today's wins.</summary>
public sealed class ArenaEnterBoard : Component
{
    /// <summary>
    /// The zone id is used when the table has no arena row. The other two must not exceed the
    /// number of children under cards and phases, which are fetched by index.
    /// </summary>
    const int DEFAULT_ZONE_ID = 5000,
        MAX_PVPLIST = 4,
        MostPhases = 5;

    public SceneObject cards,
        phases,
        mGoMaskEffect;
    public Sprite spr_tier;
    public Label txt_tier,
        txt_next,
        txt_point,
        txt_ranking,
        txt_record,
        txt_streak,
        txt_count;
    public ProgressBar gauge;
    public Button btn_claim;

    /// <summary>Ids of the opponents that were shown already.</summary>
    readonly HashSet<long> mShowPvpPlayerIDList = [];
    /// <summary>
    /// True until the board has been enabled once inside a zone; that first time, the opponents are
    /// requested.
    /// </summary>
    bool mIsOneEnter = true;

    /// <summary>
    /// Takes the first arena row of the zone table. The table is searched again at each read, so
    /// ShowText keeps the result in a local.
    /// </summary>
    static int ZoneId
    {
        get
        {
            if (
                Array.Find(GExcelTableMgr.ZoneInstanceTable.arrayData, static row => row.InstanceType == (int)eInstanceType.Arena) is
                { } row
            )
                return row.ZoneID;
            GLog.Log("Not TData_ZoneInstance Type Area");
            return DEFAULT_ZONE_ID;
        }
    }

    static int Mission => (int)ConstDataMgr.GetDesignerConfigValue("MiscMission_Daily_ArenaWin", 0f);

    protected override void OnEnabled()
    {
        // The stored data is drawn first, so the board has content while the request is under way.
        // Outside a zone the flag stays true, and the request is made when the board is next
        // enabled there.
        Refresh();
        if (!mIsOneEnter || !Globals.isEnteredZone)
            return;
        mIsOneEnter = false;
        // An empty list makes the count test in OnClick_Refresh fail, which forces a request
        // instead of paging through old opponents.
        ConstPvp._pvpInfoList.Clear();
        OnClick_Refresh();
    }

    public void Refresh()
    {
        ShowMyInfo();
        ShowPvPList();
        ShowReward();
        ShowText();
    }

    /// <summary>Shows the tier for a number of points and the progress to the next one; false if there is no tier for them.</summary>
    public static bool ShowTier(int point, Sprite icon, Label name, Label way, ProgressBar gauge)
    {
        if (GExcelTableMgr.ArenaRankTable.TryGetData(ConstPvp.GetArenaRankID(point)) is not { } tier)
            return false;
        GUtil.SetUISpriteAtlasSpr(icon, tier.IconAtlas, tier.IconSprite);
        name.Text = GetLanguageText(tier.Name);
        // Tier ids must be consecutive, as the next tier is found by adding 1. If there is none,
        // this is the highest tier and the gauge is full.
        if (GExcelTableMgr.ArenaRankTable.TryGetData(tier.ArenaRankID + 1) is { } next)
        {
            way.Text = $"{GetLanguageText("UI_CommonText_Until_Next_Tier")} {GUtilCore.NumberToCommaText(next.MinArenaPoint - point)}";
            // With tiers starting at 1000 and 1500, 1200 points leave 300 to go and fill the gauge
            // to 200 / 500 = 0.4. The cast prevents an integer division, which would give 0.
            gauge.Value = (point - tier.MinArenaPoint) / (float)(next.MinArenaPoint - tier.MinArenaPoint);
        }
        else
            (way.Text, gauge.Value) = (GetLanguageText("UI_CommonText_MaxRank"), 1);
        return true;
    }

    void ShowMyInfo()
    {
        var mine = ConstPvp._myRankInfo;
        var point = mine.ranking_value;
        // Without a tier for the points, the labels below keep their previous text.
        if (!ShowTier(point, spr_tier, txt_tier, txt_next, gauge))
            return;
        txt_point.Text = GUtilCore.NumberToCommaText(point);
        txt_ranking.Text = StringFormatKey("UI_Arena_Ranking", GUtilCore.NumberToCommaText(mine.ranking_id));
        txt_record.Text = StringFormatKey(
            "UI_Arena_Record",
            GUtilCore.NumberToCommaText(mine.total_count),
            GUtilCore.NumberToCommaText(mine.total_win_count)
        );
        txt_streak.Text = StringFormatKey("UI_Arena_WinningStreak", GUtilCore.NumberToCommaText(mine.total_win_repeated_count));
    }

    // ---- Opponents

    void ShowPvPList()
    {
        var most = (int)ConstDataMgr.GetDesignerConfigValue("MaxLevel", 700f);
        var all = ConstPvp._pvpInfoList;
        // Heroes of the highest level only fight each other.
        var fair = all.FindAll(one => GetCurrentLevel() < most || one.basic_info.char_level >= most);
        // Leaves out the opponents seen before the last refresh click. Drawing a card doesn't add
        // its id to the set, so repeated calls of Refresh keep showing the same opponents.
        var shown = fair.FindAll(one => !mShowPvpPlayerIDList.Contains(one.basic_info.char_id));
        // Once all suitable opponents have been seen, the round starts over with the full suitable
        // list.
        if (shown.Count == 0 && mShowPvpPlayerIDList.Count > 0)
        {
            mShowPvpPlayerIDList.Clear();
            shown = fair;
        }
        // Reached when nobody passes the level test: the rule is dropped, so that a hero of the
        // highest level still gets opponents. With an empty stored list, all four cards are
        // hidden.
        if (shown.Count == 0)
            shown = all;
        for (var i = 0; i < MAX_PVPLIST; i++)
        {
            var card = CardAt(i);
            card.Owner.SetActive(i < shown.Count);
            if (i < shown.Count)
                card.SetPvpInfo(shown[i]);
        }
    }

    PvpInfo CardAt(int slot) => cards.Transform.GetChild(slot).Owner.Get<PvpInfo>();

    /// <summary>
    /// Shows the next opponents from the stored list, or asks for new ones when too few unseen ones
    /// are left to fill the four cards.
    /// </summary>
    [Callable]
    public void OnClick_Refresh()
    {
        // Hidden cards keep the id of an earlier opponent, so only active ones count as seen.
        for (var i = 0; i < MAX_PVPLIST; i++)
            if (CardAt(i).Owner.Active)
                mShowPvpPlayerIDList.Add(CardAt(i)._playerId);
        // More than 3 left means a full page. With 12 stored and 4 seen, 8 are left and the next
        // four are shown; with all 12 seen, 0 are left and new ones are requested.
        if (ConstPvp._pvpInfoList.Count - mShowPvpPlayerIDList.Count > 3)
        {
            ShowPvPList();
            return;
        }
        // Ids from the old list must not filter the new one.
        mShowPvpPlayerIDList.Clear();
        ConstPvp.AskForOpponents();
    }

    [Callable]
    public void OnClick_Battle(int slot)
    {
        if (slot is < 0 or >= MAX_PVPLIST)
            return;
        if (GUtilCore.IsPhaseChange())
        {
            GameMsgCore.instance.Show_GameMsgBoxKey("SVR_ERROR_COMMON_TITLE_NOTICE", "UI_Dungeon_NoEnter_PhaseSpace");
            return;
        }
        // Read before the callback is created, so refilling the card in the meantime can't change
        // who is fought.
        var opponent = CardAt(slot)._playerId;
        ConstDungeon.AskForPrice(ZoneId, 1, () => Fight(opponent));
    }

    void Fight(long opponent) =>
        ConstDungeon.QuickStartMatchingPartyCheck(
            ZoneId,
            0,
            opponent,
            () =>
            {
                ConstPvp.RemoveRankInfo(opponent);
                // OnClick_Refresh subtracts the size of this set from that of the stored list. An
                // id whose hero has left the list would make the remainder too small.
                mShowPvpPlayerIDList.Remove(opponent);
            }
        );

    // ---- Entries and rewards of the day

    void ShowText()
    {
        var zone = ZoneId;
        var (free, most) = (ConstDungeon.GetDungeonFreeMaxEnterCount(zone), ConstDungeon.GetDungeonDaiyMaxEnterCount(zone));
        // The order matters: free entries come first, and only when they are used up does the
        // daily limit decide between the red refusal and the count of additional entries.
        if (!ConstDungeon.IsOverFreeEnterCount(zone))
            Write(StringFormatKey("UI_Dungeon_EnterCount", ConstDungeon.GetDungeonEnterCount(zone), free), COLOR_WHITE);
        else if (ConstDungeon.IsOverDalyLimitEnterCount(zone))
            Write(GetLanguageText("UI_Dungeon_CannotEnter"), COLOR_RED);
        else
            Write(StringFormatKey("UI_Dungeon_EnterCount_Additional", ConstDungeon.GetDungeonDaiyEnterCount(zone), most), COLOR_LIGHTRED);

        void Write(string text, Color color) => (txt_count.Text, txt_count.Color) = (text, color);
    }

    void ShowReward()
    {
        if (GExcelTableMgr.MissionPhaseTable.TryGetDataListById(Mission) is not { Count: > 0 } rows)
            return;
        // The number of phases already taken, which is also the index of the next one. A mission
        // without stored progress counts as 0.
        var done = ConstQuest.GetMissionInfoByMissionID(Mission)?.phase_index ?? 0;
        var waits = ConstQuest.HasPhaseReward(Mission) && done < MostPhases;
        mGoMaskEffect.SetActive(waits);
        // No reason is given while a reward waits. Otherwise the text names the wins needed for
        // the next phase, or says that the rewards were taken.
        WhyNot.Set(
            btn_claim,
            waits ? null
                : done < rows.Count ? StringFormatKey("UI_Arena_RewardAt", rows[done].ObjectiveValue)
                : GetLanguageText("UI_Why_Taken")
        );
        for (var i = 0; i < MostPhases; i++)
        {
            var slot = phases.Transform.GetChild(i).Owner;
            var cell = GUtilCore.GetChild<ItemSlotEquip>(slot, "cell");
            // A slot beyond the table's rows is cleared with item 0, amount 0 and an empty text.
            cell.SetItemID(i < rows.Count ? rows[i].RewardItemID : 0, i < rows.Count ? rows[i].RewardAmount : 0);
            GUtilCore.SetActive(slot, "spr_check", i < done);
            GUtil.SetUILabelText(slot, "txt_wins", i < rows.Count ? $"{rows[i].ObjectiveValue}" : "");
            // The effect moves to the reward that waits. With two phases taken, slots 0 and 1 have
            // a check and slot 2 gets the effect.
            if (waits && i == done)
                mGoMaskEffect.Transform.Position = cell.Transform.Position;
        }
    }

    [Callable]
    public void OnClick_Claim() => GamePacket.instance.SendReq_RewardMission(Mission);

    /// <summary>
    /// Tells whether a free entry is left today; additional entries after those don't count.
    /// </summary>
    [Badge(eBadgeType.PVPTab_Arena_Enter, eBadgeType.PVPTab_Arena, eBadgeType.MenuPvp)]
    public static bool HasFreeEntries() => !ConstDungeon.IsOverFreeEnterCount(ZoneId);
}

/// <summary>Card of a possible opponent.</summary>
public sealed class PvpInfo : Component
{
    public Sprite spr_tier;
    public RankBadge badge;
    public Label txt_ranking,
        txt_name,
        txt_power;

    /// <summary>
    /// Set by SetPvpInfo and kept when the card is hidden. OnClick_Battle and OnClick_Refresh
    /// identify the opponent by it.
    /// </summary>
    public long _playerId { get; private set; }

    public void SetPvpInfo(RANKING_INFO info)
    {
        var who = info.basic_info;
        _playerId = who.char_id;
        if (GExcelTableMgr.ArenaRankTable.TryGetData(ConstPvp.GetArenaRankID(info.ranking_value)) is { } tier)
            GUtil.SetUISpriteAtlasSpr(spr_tier, tier.IconAtlas, tier.IconSprite);
        SocialRows.ShowWho(badge, txt_name, who);
        txt_ranking.Text = StringFormatKey("UI_Arena_Ranking", GUtilCore.NumberToCommaText(info.ranking_id));
        txt_power.Text = $"{GetLanguageText("StatType_BattlePower")} {GUtilCore.NumberToCommaText((long)info.battle_power)}";
    }
}
