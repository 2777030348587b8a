/*
 * Fills the side quest page with reusable rows and sends the player's choices to the server.
 * SubQuestController rebuilds the list in SetSubQuest on a tab change, a refresh or a click on a
 * zone; the tab type in ConstQuest decides between quests in progress and quests on offer grouped
 * by zone. Each SubQuestScroll is set up by SetZone or SetQuest, and a null _row tells it that it
 * shows a zone. Its clicks unfold a zone through the page, send accept, cancel, complete and sweep
 * requests, or start a run to the NPC.
 */
namespace Vandor.Client;

/// <summary>Page of the side quests, by zone: those in progress and those on offer.</summary>
public sealed class SubQuestController : QuestPage
{
    const int Ongoing = 1,
        Acceptability = 2,
        DailyMission = 30000;

    public TabRow tabs;
    public ScrollView scroll;
    public Table list;
    public Label txt_count,
        txt_none;
    public Button btn_reward;

    readonly List<SubQuestScroll> mSubQuestList = [];
    /// <summary>
    /// Zone unfolded on the tab of quests on offer; 0 means that all are folded.
    /// </summary>
    int mZoneID;

    /// <summary>
    /// Includes hidden rows kept for reuse, so its count can exceed what is on screen.
    /// </summary>
    public List<SubQuestScroll> _subQuestList => mSubQuestList;

    protected override void OnCreated() =>
        tabs.Chose = tab =>
        {
            ConstQuest.mSubQuestTabType = tab + 1;
            mZoneID = GetBestTopPossibleZoneId();
            SetSubQuest(true);
        };

    /// <summary>
    /// The stored type counts from 1 and the tabs from 0; a type of 0 also gives the first tab.
    /// </summary>
    protected override void OnEnabled() => tabs.Choose(Math.Max(Ongoing, ConstQuest.mSubQuestTabType) - 1);

    public override void Refresh() => SetSubQuest(false);

    /// <summary>
    /// Takes the last row in table order whose quest level the hero has reached, which need not be
    /// the highest level. At level 30, with rows of level 10, 25 and 40, the second row's zone is
    /// chosen. A row without a quest entry compares as false and is passed over; without a match
    /// the result is 0.
    /// </summary>
    static int GetBestTopPossibleZoneId() =>
        GExcelTableMgr
            .QuestSubTable.arrayData.LastOrDefault(static row =>
                row.IsEliteDungeonQuest != 1 && GExcelTableMgr.QuestTable.TryGetData(row.QuestID)?.QuestLevel <= GetCurrentLevel()
            )
            ?.ZoneID
        ?? 0;

    void SetSubQuest(bool reposition)
    {
        ShowReward();
        // Counts the rows used so far and so is the index of the next one; the rows from there on
        // are hidden at the end.
        var shown = 0;
        if (ConstQuest.mSubQuestTabType == Acceptability)
            foreach (
                var zone in GExcelTableMgr
                    .QuestSubTable.arrayData.Where(static row => row.IsEliteDungeonQuest != 1)
                    .GroupBy(static row => row.ZoneID)
                    .Reverse()
            )
            {
                // For a zone without an entry the comparison with null is false, so the zone is
                // kept.
                if (GExcelTableMgr.ZonePermanentTable.TryGetData(zone.Key)?.QuestMinLevel > GetCurrentLevel())
                    continue;
                // Reversed like the zones, so later table rows come first; the sort by category
                // below is stable and keeps that order within a category.
                var open = zone.Where(static row => ConstQuest.IsSubQuestCheck(row, true)).Reverse().ToList();
                Row(mSubQuestList, shown++, list).SetZone(this, zone.Key, open.Count, zone.Key == mZoneID);
                if (zone.Key == mZoneID)
                    foreach (var row in open.OrderBy(static row => row.SubQuestCategoryType))
                        Row(mSubQuestList, shown++, list).SetQuest(this, row, null);
            }
        else
            foreach (
                var info in ConstQuest
                    .GetProgressQuestList(QUEST_CATEGORY.SUB)
                    .Where(static info => info.quest_progress_type != QUEST_PROGRESS_TYPE.CLOSED)
                    .OrderByDescending(static info => info.quest_progress_type)
            )
                if (GExcelTableMgr.QuestSubTable.TryGetData(info.quest_id) is { } row)
                    Row(mSubQuestList, shown++, list).SetQuest(this, row, info);
        HideFrom(mSubQuestList, shown);
        txt_none.Owner.SetActive(shown == 0);
        list.Reposition();
        if (reposition)
            scroll.ResetPosition();
    }

    public void Refresh_UnFlod(int zoneId)
    {
        // One zone is open at a time: with zone 5 open, a click on 5 folds it and stores 0, while
        // a click on 7 opens 7 instead.
        mZoneID = zoneId == mZoneID ? 0 : zoneId;
        SetSubQuest(true);
    }

    // ---- Side quests done today

    void ShowReward()
    {
        var counts = ConstQuest.mSubQuestTabType != Acceptability;
        var target = ConstQuest.mMissionSubCompleteLimit;
        // Capped, so that a value of 7 with a limit of 5 reads 5/5.
        var done = (int)Math.Min(ConstQuest.GetMissionObjectiveValue(DailyMission), target);
        txt_count.Text = counts
            ? $"{GetLanguageText("UI_SubQuest_Clear")}  {done}/{target}"
            : $"{GetLanguageText("UI_SubQuest_Progress")}  {ConstQuest.GetProgressQuestList(QUEST_CATEGORY.SUB).Count}/{ConstQuest.mMaxOngoingCount}";
        btn_reward.Owner.SetActive(counts);
        // A reward already taken is named before a count that is too low; null means that neither
        // stands in the way.
        WhyNot.Set(
            btn_reward,
            (ConstQuest.GetMissionInfoByMissionID(DailyMission)?.phase_index ?? 0) != 0 ? GetLanguageText("UI_Why_Taken")
                : done < target ? StringFormatKey("UI_SubQuest_RewardAt", target)
                : null
        );
    }

    [Callable]
    public void OnClick_RewardAccept() => GamePacket.instance.SendReq_RewardMission(DailyMission);
}

/// <summary>List row for a zone that unfolds, or for a side quest with its buttons.</summary>
public sealed class SubQuestScroll : Component
{
    const int Important = 2,
        QuestPass = 135;

    public SceneObject Category,
        Objective,
        reward;
    public Label txt_zone,
        txt_number,
        txt_level,
        txt_name,
        txt_desc,
        txt_exp,
        txt_gold,
        txt_time;
    public Sprite btn_fold;
    public Button btn_ok,
        btn_sweep;

    SubQuestController _board;
    /// <summary>
    /// Null for a quest not yet accepted, and for a zone row.
    /// </summary>
    QUEST_PROGRESS_INFO _info;
    TData_QuestSub _row;
    int mZoneID;

    public int _questId => _row?.QuestID ?? 0;

    void Show(SubQuestController board, bool isZone)
    {
        _board = board;
        Category.SetActive(isZone);
        Objective.SetActive(!isZone);
        Get<Widget>().Height = isZone ? 52 : 92;
    }

    public void SetZone(SubQuestController board, int zoneId, int count, bool unfolded)
    {
        Show(board, true);
        (mZoneID, _row, _info) = (zoneId, null, null);
        txt_zone.Text = GetLanguageText(GExcelTableMgr.ZoneTable.TryGetData(zoneId)?.Name ?? "");
        txt_number.Text = count.ToString();
        var levels = GExcelTableMgr.ZonePermanentTable.TryGetData(zoneId);
        txt_level.Text = $"{GetLanguageText("Word_Appropriate_levell")} Lv.{levels?.QuestMinLevel ?? 0} ~ Lv.{levels?.QuestMaxLevel ?? 0}";
        btn_fold.FlipY = unfolded;
    }

    public void SetQuest(SubQuestController board, TData_QuestSub row, QUEST_PROGRESS_INFO info)
    {
        // A click already in progress was meant for the quest that this row showed before.
        if (_row != row)
            TouchArea.ShowAnew(Owner);
        Show(board, false);
        (mZoneID, _row, _info) = (row.ZoneID, row, info);
        var quest = GExcelTableMgr.QuestTable.TryGetData(row.QuestID);
        var steps = GExcelTableMgr.QuestObjectiveTable.TryGetDataListById(row.QuestID);
        // A quest on offer shows its first step; one in hand shows the step with its objective
        // index, or the first if none matches.
        var step = info == null ? steps?[0] : steps?.Find(step => step.ObjectiveIndex == info.quest_objective_index) ?? steps?[0];
        txt_name.Text = GetLanguageText(quest.Name);
        txt_desc.Text =
            step == null ? "" : $"{GetLanguageText(step.Descriptions)}  ({info?.quest_objective_value ?? 0}/{step.ObjectiveValue})";
        (txt_exp.Text, txt_gold.Text) = (GUtilCore.NumberToCommaText(quest.RewardExp), GUtilCore.NumberToCommaText(quest.RewardGold));
        // Fill takes null as no rewards and hides the slots.
        QuestReward.Fill(
            reward,
            quest.RewardItemID == 0 ? null : [new ITEM_AMOUNT { item_id = quest.RewardItemID, amount = quest.RewardItemAmount }]
        );
        ShowBtn();
        ShowTime();
    }

    void ShowBtn()
    {
        var done = _info is { quest_progress_type: QUEST_PROGRESS_TYPE.FINISHED };
        // Hidden only for an unfinished quest in hand that can't be canceled.
        btn_ok.Owner.SetActive(_info == null || done || _row.IsCancelable == 1);
        GUtil.SetUIButtonLabel(
            btn_ok,
            GetLanguageText(
                _info == null
                    ? _row.IsHidden == 0
                        ? "UI_Quest_Agree"
                        : "UI_Quest_Move"
                    : done
                        ? "UI_Quest_Complete"
                        : "UI_CommonText_Cancel_Btn"
            )
        );
        btn_ok.NormalSprite =
            done ? "btn_light_orange"
            : _info == null && _row.IsHidden != 0 ? "btn_light_blue"
            : "btn_light_gray";
        // IsSubQuestAcceptLimit returns true while more quests are allowed, despite its name. Room
        // matters only before a quest is accepted.
        WhyNot.Set(
            btn_ok,
            !ConstQuest.IsSubQuestAcceptLimit() ? GetLanguageText("UI_Quest_NoMoreToday")
                : _info == null && !ConstQuest.HasRoomFor(_row) ? GetLanguageText("UI_Quest_HandsFull")
                : null
        );
        var pass = _row.IsRepeatable == 0 && HasPass;
        // Sweeping is for accepted, unfinished quests outside the Important category. Daily ones
        // qualify by themselves, others only if they are not repeatable and the hero holds a valid
        // pass.
        btn_sweep.Owner.SetActive(_info != null && !done && _row.SubQuestCategoryType != Important && (_row.IsDailyQuest == 1 || pass));
        var token = GExcelTableMgr.ItemTable.TryGetData((int)ConstDataMgr.GetDesignerConfigValue("Materia_DailyQuestClear", 0));
        // A pass that applies replaces the token; otherwise at least one token must be owned. A
        // token missing from the item table also leads to the reason text, with an empty name.
        WhyNot.Set(
            btn_sweep,
            pass || token != null && ConstItem.GetItemAmount(token.ItemID, true, true, true, 0) > 0
                ? null
                : StringFormatKey("UI_Dungeon_SweepToken", GetLanguageText(token?.Name ?? ""))
        );
    }

    static bool HasPass => ConstItem.GetItemInfoByItemId(QuestPass) is { amount: > 0 } pass && !ConstItem.isExpiryItem(pass);

    /// <summary>
    /// SetQuest already shows the time once; this keeps it current while the row is enabled, and
    /// OnDisabled has to cancel it.
    /// </summary>
    protected override void OnEnabled() => Repeat(ShowTime, 1, 1);

    protected override void OnDisabled() => Cancel(ShowTime);

    void ShowTime()
    {
        if (_row == null)
            return;
        // Rounds to the nearest minute but never gives 0 for a timed quest under way: 100 seconds
        // give 130 / 60 = 2, and 20 seconds give 50 / 60 = 0, raised to 1. A quest on offer shows
        // its full time, and 0 hides the time display.
        var minutes =
            _row.AutoCompleteTime <= 0 ? 0
            : _info == null ? _row.AutoCompleteTime
            : _info.quest_progress_type == QUEST_PROGRESS_TYPE.WORK ? Math.Max(1, (ConstQuest.SecondsLeft(_info) + 30) / 60)
            : 0;
        GUtilCore.SetActive(Objective, "spr_time", minutes > 0);
        txt_time.Text =
            _info is { quest_progress_type: QUEST_PROGRESS_TYPE.WORK } && ConstQuest.SecondsLeft(_info) <= 60
                ? $"{GetLanguageText("UI_CommonText_RemainTime")} 1{GetLanguageText("UI_CommonText_Under_Min")}"
                : StringFormatKey("UI_Quest_RemainTime", minutes);
    }

    // ---- Clicks

    [Callable]
    public void OnClick()
    {
        if (_row == null)
            _board.Refresh_UnFlod(mZoneID);
    }

    [Callable]
    public void OnClick_Accept()
    {
        if (_row == null)
            return;
        // For a quest in hand the same button completes it or cancels it, depending on whether it
        // is finished.
        if (_info != null)
        {
            if (_info.quest_progress_type != QUEST_PROGRESS_TYPE.FINISHED)
                QuestFollow.SendCancelQuest(_questId);
            else
            {
                QuestFollow.SendQuestComplete(_questId, QUEST_CATEGORY.SUB, false);
                SoundMgr.instance.PlaySoundEffect("UI_ItemGet");
            }
            Unanswered.ShowWait();
            return;
        }
        // Quests with IsHidden 0 can be accepted right from the list; the others continue below.
        if (_row.IsHidden == 0)
        {
            QuestFollow.SendQuestAccept(_questId, QUEST_CATEGORY.SUB);
            Unanswered.ShowWait();
            return;
        }
        if (GUtilCore.IsPhaseChange())
        {
            GameMsgCore.instance.Show_GameMsgBoxKey("UI_System_Notice", "UI_Quest_SubQuest_NotGive");
            return;
        }
        // The quest must be accepted from its NPC, so the hero runs there.
        GameUIWndMgr.instance.CloseWindow();
        GameUIWndMgr.instance.SetMainUICloseType(eMainUICloseType.Init, false);
        // The NPC's position is looked up only in the current zone; for another zone the journey
        // gets the zone, the NPC's ID and a default position.
        AutoPlayMgr.instance.SetJourneyMode(
            eAutoCommandType.Action,
            mZoneID,
            _row.GiveNpcID,
            mZoneID == GetCurrentZoneID() ? ZoneDisposeDataMgr.instance.GetZoneDisposePos(eEntityType.NPC, _row.GiveNpcID) : default
        );
    }

    [Callable]
    public void OnClick_Sweep() =>
        GamePacket.instance.SendReq_SweepQuest(new() { quest_category = QUEST_CATEGORY.SUB, quest_id = _questId });
}

/// <summary>
/// SubQuestScroll repeats Important as its own constant 2, so a change of order here has to be made
/// there too.
/// </summary>
public enum eSubQuestCategoryType
{
    None,
    RankUp,
    Important,
    Elite,
    Daily,
    Repeat,
}

/// <summary>
/// SubQuestController repeats Ongoing as 1 and Acceptability as 2 and gets the tab index by
/// subtracting 1, so the order here is also that of the tabs.
/// </summary>
public enum eSubQuestTabType
{
    None,
    Ongoing,
    Acceptability,
}
