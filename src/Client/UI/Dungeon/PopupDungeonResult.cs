/*
 * Presents the end of a dungeon run in timed steps. ShowResult leads to Fill, which closes other
 * windows, resets the popup and starts the Present routine; Present waits, opens the page, then
 * adds figures and rewards one at a time. Fill captures mZoneUIType and _pointBefore for the
 * routine to read later, while mRewardItemList may still grow through AddRewardItem as it runs.
 * The countdown belongs to MyDungeon: the popup only displays it and lets the player leave early.
 */
namespace Vandor.Client;

/// <summary>Popup with the result of a dungeon run: success or failure, then the figures one after the other, the rewards, and each
/// player's damage. It closes when the dungeon's timer sends the hero out.</summary>
public sealed class PopupDungeonResult : ZonePopup<PopupDungeonResult>
{
    /// <summary>
    /// Seconds. The heading stands alone for mResultTime, then a FigurePause precedes the first
    /// figure and follows each one. With three figures they appear about 4.5, 5 and 5.5 seconds
    /// after Fill, the first reward at 6 and the next at 6.2.
    /// </summary>
    const float mResultTime = 4,
        FigurePause = 0.5f,
        RewardPause = 0.2f;
    const string RowPrefab = "Prefabs/UI/UIObj/DungeonUIWnd/DungeonResultPlayerScroll";
    static readonly Color Won = Color.FromBytes(255, 217, 106),
        Lost = Color.FromBytes(214, 104, 88);

    public SceneObject BG,
        tier,
        pages,
        Result_page,
        Tab_Player,
        Reward,
        boxes;
    public Label txt_title,
        txt_timer,
        txt_result,
        txt_step;
    public Sprite spr_line,
        spr_bg,
        spr_arena_rank_icon,
        spr_class_icon;
    public Label txt_rank_name,
        txt_next_rank;
    public ProgressBar spr_gauge;
    public TabRow tabs;
    public Grid players,
        figures;

    readonly OwnEffects _effects = new();
    /// <summary>
    /// Holds copies of the packet's items, so that AddRewardItem can raise an amount without
    /// changing the packet.
    /// </summary>
    readonly List<ITEM_AMOUNT> mRewardItemList = [];
    /// <summary>
    /// Rows are kept and reused from one result to the next, so the list grows but does not shrink.
    /// </summary>
    readonly List<DungeonResultPlayerScroll> mPlayerScrollList = [];
    eZoneUIType mZoneUIType = eZoneUIType.Dungeon;
    /// <summary>
    /// Arena points known to the client when the result arrived; Figures subtracts them from the
    /// new score.
    /// </summary>
    int _pointBefore;

    static long MyObject => GetCurrentPlayer().Is(out var me) ? me._objectId : 0;

    protected override void OnCreated() => tabs.Chose = ShowPage;

    protected override void OnDisabled() => _effects.Clear();

    public override bool MayBeClosed => false;
    public override bool OwesSomething => MyDungeon.LeavesIn > 0;

    void ShowPage(int page)
    {
        Result_page.SetActive(page == 0);
        Tab_Player.SetActive(page == 1);
        // ListPlayers may have arranged the grid while its page was hidden, so it is laid out
        // again once visible.
        if (page == 1)
            players.Reposition();
    }

    public static void ShowResult(PACKET_ACK_COMPLETE_DUNGEON_REWARD pkt)
    {
        if (Self.Is(out var popup))
            popup.Fill(pkt);
    }

    /// <summary>Adds the reward for a first clear, which arrives after the result; false if no result is open.</summary>
    public static bool AddRewardItem(List<ITEM_AMOUNT> rewardItem)
    {
        if (MyDungeon.LeavesIn == 0 || !Self.Is(out var popup))
            return false;
        // Rewards for an item already listed are merged: 5 held and 3 more become one entry of 8.
        // Other items are added as copies.
        foreach (var reward in rewardItem)
            if (popup.mRewardItemList.Find(held => held.item_id == reward.item_id) is { } known)
                known.amount += reward.amount;
            else
                popup.mRewardItemList.Add(new ITEM_AMOUNT { item_id = reward.item_id, amount = reward.amount });
        return true;
    }

    void Fill(PACKET_ACK_COMPLETE_DUNGEON_REWARD pkt)
    {
        GameUIWndMgr.instance.CloseAllWindows();
        PopupUIMgr.instance.CloseAllPopup();
        // If the other team never came, the run ends before the countdown does.
        PopupDungeonStart.Hide();
        Show();
        // An earlier result may still be on its way through Present. Its routine and its repeating
        // timer are stopped, so that two runs do not write to the same labels.
        StopAllRoutines();
        CancelAll();
        // Must be set before SetPopUpResuitFrame, which reads it through IsContest. It is stored
        // because Present goes on for several seconds after this call.
        mZoneUIType = ConstDungeon.GetZoneUIType(GetCurrentZoneID());
        _pointBefore = ConstPvp._myRankInfo.ranking_value;
        ListPlayers(pkt.member_info);
        // Keeps the page and its background hidden until Present turns them on after the heading.
        BG.SetActive(false);
        pages.SetActive(false);
        SetPopUpResuitFrame(pkt.complete_type == DUNGEON_COMPLETE_TYPE.DUNGEON_QUEST_CLEAR);
        mRewardItemList.Clear();
        mRewardItemList.AddRange(pkt.reward_item_list.Select(item => new ITEM_AMOUNT { item_id = item.item_id, amount = item.amount }));
        StartRoutine(Present(pkt));
    }

    void ListPlayers(List<TEAM_MEMBER_INFO> members)
    {
        // Most damage first, with ties ordered by team; a member without progress counts as 0. The
        // place is simply the position plus 1, so equal damage still gives different places.
        var ranked = members.OrderByDescending(member => member.progress_info?.make_damage ?? 0).ThenBy(member => member.team_id).ToList();
        while (mPlayerScrollList.Count < ranked.Count)
            mPlayerScrollList.Add(
                GUtilCore
                    .NewPrefabGameObj(Resources.Load<SceneObject>(RowPrefab), players.Owner, nameof(DungeonResultPlayerScroll))
                    .Get<DungeonResultPlayerScroll>()
            );
        // If a run of 5 is followed by one of 3, rows 0 to 2 are filled again and rows 3 and 4 are
        // hidden.
        for (var i = 0; i < mPlayerScrollList.Count; i++)
        {
            mPlayerScrollList[i].Owner.SetActive(i < ranked.Count);
            if (i < ranked.Count)
                mPlayerScrollList[i].SetPlayerInfo(ranked[i], i + 1);
        }
        players.Reposition();
    }

    void SetPopUpResuitFrame(bool isSuccess)
    {
        // The key is put together from two choices: a won arena match gives UI_CommonText_Win, a
        // failed dungeon UI_CommonText_Failure. These language keys appear nowhere in full, so a
        // search for them will not lead here.
        txt_result.Text = GetLanguageText(
            "UI_CommonText_"
                + (
                    IsContest
                        ? isSuccess
                            ? "Win"
                            : "Lose"
                        : isSuccess
                            ? "Success"
                            : "Failure"
                )
        );
        txt_result.Color = spr_line.Color = isSuccess ? Won : Lost;
        // Takes only the tint and keeps the transparency that the background already has.
        spr_bg.Color = (isSuccess ? Won : Lost) with { A = spr_bg.Color.A };
        CutSceneUIMgr.instance.DungeonResult_EffectStop();
        CutSceneUIMgr.instance.DungeonResult_Effect(mZoneUIType, isSuccess);
        SoundMgr.instance.PlaySoundEffect(isSuccess ? "UI_QuestClear" : "UI_NewInfo");
    }

    /// <summary>
    /// Fights between players are won or lost rather than completed or failed. GetTitle therefore
    /// adds "complete" to their name even after a defeat.
    /// </summary>
    bool IsContest => mZoneUIType is eZoneUIType.Arena or eZoneUIType.BattleField or eZoneUIType.Duel or eZoneUIType.GuildWar;

    /// <summary>The dungeon's name, followed by "complete" unless the run failed.</summary>
    string GetTitle(bool isSuccess) =>
        GExcelTableMgr.ZoneTable.TryGetData(GetCurrentZoneID()) is not { } zone ? ""
        : isSuccess || IsContest ? $"{GetLanguageText(zone.Name)}({GetLanguageText("UI_CommonText_Complete")})"
        : GetLanguageText(zone.Name);

    // ---- Showing the figures one after the other

    IEnumerator Present(PACKET_ACK_COMPLETE_DUNGEON_REWARD pkt)
    {
        // Looked up before the first wait. It is null if the hero is not among the members, and
        // Figures then counts his share as 0.
        var mine = pkt.member_info.Find(member => member.object_id == MyObject)?.progress_info;
        yield return Wait.Seconds(mResultTime);
        // A guild war shares only the heading and then moves to its own popup; the page, the
        // figures and the timer label below are not started.
        if (mZoneUIType == eZoneUIType.GuildWar)
        {
            Close();
            PopupGuildWarResult.SetGuildWarResult(pkt);
            yield break;
        }
        txt_title.Text = GetTitle(pkt.complete_type == DUNGEON_COMPLETE_TYPE.DUNGEON_QUEST_CLEAR);
        BG.SetActive(true);
        pages.SetActive(true);
        tabs.Choose(0);
        // Figures is a lazy iterator; ToList runs it once, here, and gives the count that limits
        // the loop below.
        var lines = Figures(pkt, mine).ToList();
        for (var i = 0; i < figures.Transform.ChildCount; i++)
            figures.Transform.GetChild(i).Owner.SetActive(false);
        var opponent = mZoneUIType == eZoneUIType.Duel ? OpponentOf(pkt) : null;
        spr_class_icon.Owner.SetActive(opponent != null);
        if (opponent != null)
            spr_class_icon.SpriteName = GetCharClassIcon(opponent.class_id, false);
        QuestReward.Fill(Reward, null);
        // Because of the &&, ShowTier runs only for the arena, and its answer decides whether the
        // tier is visible.
        tier.SetActive(
            mZoneUIType == eZoneUIType.Arena
                && ArenaEnterBoard.ShowTier(pkt.arena_score, spr_arena_rank_icon, txt_rank_name, txt_next_rank, spr_gauge)
        );
        boxes.SetActive(mZoneUIType == eZoneUIType.BossWave);
        txt_step.Owner.SetActive(mZoneUIType == eZoneUIType.BossWave);
        if (mZoneUIType == eZoneUIType.BossWave)
        {
            txt_step.Text = StringFormatKey("UI_Dungeon_ClearRound", ConstDungeon.mCurBossWaveQuestStepNum);
            // The boxes must be drawn before the next call, which empties the list that ShowBoxes
            // reads.
            MainUI_DungeonQuestNotify.ShowBoxes(boxes);
            ConstDungeon.ClearBossWaveRewardItem();
        }
        // Writes the countdown at once and then each second, while the routine goes on with the
        // figures.
        Repeat(ShowTimer, 0, 1);
        yield return Wait.Seconds(FigurePause);
        // The scene's rows set the limit: figures beyond them are left out.
        for (var i = 0; i < lines.Count && i < figures.Transform.ChildCount; i++)
        {
            var row = figures.Transform.GetChild(i).Owner;
            row.SetActive(true);
            figures.Reposition();
            GUtil.SetUILabelText(row, "txt_name", GetLanguageText(lines[i].Name));
            GUtil.SetUILabelText(row, "txt_value", lines[i].Value);
            GUtil.SetUILabelText(row, "txt_parts", lines[i].Parts);
            _effects.Play("UI_PVP_Result", row);
            Swelling.Swell(row, 1.15f);
            yield return Wait.Seconds(FigurePause);
        }
        // Each pass fills the cells with the first count rewards, so three rewards appear as one,
        // then two, then three. The loop ends when the rewards or the cells run out.
        for (var count = 1; count <= Reward.Transform.ChildCount; count++)
        {
            // Read again at each step: the reward for a first clear may have arrived meanwhile.
            var things = mRewardItemList.FindAll(static item => item.amount > 0);
            if (count > things.Count)
                break;
            QuestReward.Fill(Reward, things[..count]);
            yield return Wait.Seconds(RewardPause);
        }
    }

    /// <summary>
    /// Searches from the end for a member who is not the hero; null if there is none, in which case
    /// the duel shows neither class icon nor figure.
    /// </summary>
    static TEAM_MEMBER_INFO OpponentOf(PACKET_ACK_COMPLETE_DUNGEON_REWARD pkt) =>
        pkt.member_info.FindLast(member => member.char_id != GetMyCharInfo()._charId);

    IEnumerable<(string Name, string Value, string Parts)> Figures(PACKET_ACK_COMPLETE_DUNGEON_REWARD pkt, TEAM_MEMBER_PROGRESS_INFO mine)
    {
        string Parts(long monsters, long clear) =>
            StringFormatKey("UI_DungeonResult_Parts", GUtilCore.NumberToCommaText(monsters), GUtilCore.NumberToCommaText(clear));
        switch (mZoneUIType)
        {
            // A raid shows its damage and then, through the goto, the same experience and gold
            // lines as a battlefield.
            case eZoneUIType.Raid:
                yield return ("UI_DungeonResult_Damage", GUtilCore.NumberToCommaText(mine?.make_damage ?? 0), "");
                goto case eZoneUIType.BattleField;
            case eZoneUIType.BattleField:
                yield return ("UI_DungeonResult_Exp", GUtilCore.NumberToCommaText(pkt.exp), "");
                yield return ("UI_DungeonResult_Gold", GUtilCore.NumberToCommaText(pkt.gold), "");
                break;
            // The change in points carries its sign: going from 1200 to 1250 gives (+50), to 1170
            // gives (-30), and no change gives (+0).
            case eZoneUIType.Arena:
                yield return (
                    "UI_DungeonResult_Point",
                    GUtilCore.NumberToCommaText(pkt.arena_score),
                    $"[64f077]({pkt.arena_score - _pointBefore:+#,0;-#,0;+0})[-]"
                );
                yield return ("UI_DungeonResult_Rank", GUtilCore.NumberToCommaText(pkt.arena_ranking), "");
                yield return (
                    "UI_DungeonResult_Record",
                    StringFormatKey("UI_Arena_Record", pkt.arena_total_count, pkt.arena_win_count),
                    StringFormatKey("UI_Arena_WinningStreak", pkt.arena_continue_win_count)
                );
                break;
            case eZoneUIType.Duel:
                if (OpponentOf(pkt) is { } other)
                    yield return ("UI_DungeonResult_Opponent", GUtilCore.Literal(other.name), $"Lv.{other.level}");
                break;
            // No figures here: Present shows the round reached and the reward boxes instead.
            case eZoneUIType.BossWave:
                break;
            default:
                // Adds what the hero gained during the run to what the result grants: 300 and 200
                // show as 500, with 300 and 200 listed as the parts.
                var (exp, gold) = (mine?.progress_exp ?? 0, mine?.progress_gold ?? 0);
                yield return ("UI_DungeonResult_Exp", GUtilCore.NumberToCommaText(exp + pkt.exp), Parts(exp, pkt.exp));
                yield return ("UI_DungeonResult_Gold", GUtilCore.NumberToCommaText(gold + pkt.gold), Parts(gold, pkt.gold));
                break;
        }
    }

    // ---- Leaving

    void ShowTimer() => txt_timer.Text = $"{MyDungeon.LeavesIn}s";

    /// <summary>
    /// Leaves before the countdown is over. The repeating timer is stopped first, so it no longer
    /// writes to the label while the popups close.
    /// </summary>
    [Callable]
    public void OnClick_LeaveDungeon()
    {
        CancelAll();
        MyDungeon.Leave();
        PopupUIMgr.instance.CloseAllPopup();
    }
}

/// <summary>List row for a player who took part in the run.</summary>
public sealed class DungeonResultPlayerScroll : Component
{
    public Label txt_name,
        txt_point,
        txt_rank,
        txt_ranking;
    public Sprite spr_ranking;

    /// <summary>
    /// Indexed by the place itself; entry 0 only fills the gap so that places 1 to 3 fit.
    /// </summary>
    static readonly Color[] Medals =
    [
        default,
        Color.FromBytes(255, 210, 90),
        Color.FromBytes(206, 214, 224),
        Color.FromBytes(214, 148, 96),
    ];

    /// <summary>
    /// ranking counts from 1. Despite its name, txt_rank shows the player's level; the place goes
    /// to txt_ranking.
    /// </summary>
    public void SetPlayerInfo(TEAM_MEMBER_INFO member_info, int ranking)
    {
        var mine = member_info.char_id == GetMyCharInfo()._charId;
        txt_name.Text = $"{(mine ? "[42a3fe]" : "[d05546]")}{GUtilCore.Literal(member_info.name)}[-]";
        txt_point.Text = GUtilCore.NumberToCommaText(member_info.progress_info?.make_damage ?? 0);
        txt_rank.Text = $"Lv.{member_info.level}";
        txt_ranking.Text = ranking.ToString();
        // The limit matches the last index of Medals. Fourth place and below hide the picture and
        // read no colour, which would be out of range.
        spr_ranking.Owner.SetActive(ranking <= 3);
        if (ranking <= 3)
            spr_ranking.Color = Medals[ranking];
    }
}
