/*
 * Presents the end of a guild war in two steps: the result with ranking and rewards, then, for a
 * victory with buffs on offer, the choice of a buff. SetGuildWarResult hands the server's packet
 * to Fill, which resets the popup, starts the countdown and fills the first page through ShowRank
 * and ShowReward. Victory is stored in mIsSuccess, which later decides whether the first OK button
 * opens the buff page or leaves. Both pages end in Leave. The chosen buff is kept in ConstGuild
 * and not in the popup.
 */
namespace Vandor.Client;

/// <summary>Popup with the result of a guild war: a ranking, the rewards, and for the winners a buff to choose. It closes by itself when
/// the dungeon's timer ends.</summary>
public sealed class PopupGuildWarResult : ZonePopup<PopupGuildWarResult>
{
    const float Outside = 1000,
        WordAt = 270,
        WordSize = 0.4f;
    /// <summary>
    /// Only used in the text about the remaining time; changing it doesn't change how long a buff
    /// lasts.
    /// </summary>
    const int BuffHours = 10;

    public SceneObject Result_01,
        mResult01_Left,
        mResult01_Right,
        Result_02,
        ranks,
        raised,
        conditions,
        buffs;
    public Sprite spr_bg;
    public Label txt_title,
        txt_desc,
        txt_countdown_time,
        txt_gold,
        txt_aether,
        txt_coins,
        txt_own_aether,
        txt_left_name,
        txt_right_name,
        txt_member_count,
        txt_destroy_reward,
        txt_buff_remainingtime;
    public Button btn_ok;

    bool mIsSuccess;

    public override bool MayBeClosed => false;
    public override bool OwesSomething => MyDungeon.LeavesIn > 0;

    public static void SetGuildWarResult(PACKET_ACK_COMPLETE_DUNGEON_REWARD pkt)
    {
        if (Self.Is(out var popup))
            popup.Fill(pkt);
    }

    /// <summary>
    /// mIsSuccess has to be set first, since the texts, the colours and ShowReward depend on it.
    /// </summary>
    void Fill(PACKET_ACK_COMPLETE_DUNGEON_REWARD pkt)
    {
        mIsSuccess = pkt.complete_type == DUNGEON_COMPLETE_TYPE.DUNGEON_QUEST_CLEAR;
        // Clears away other popups before Show opens this one. Leave makes the same call to
        // finish, so it must not come after Show.
        PopupUIMgr.instance.CloseAllPopup();
        GameMsgCore.instance.Hide_SystemMsgText();
        if (GuildWarKillInfoNotify.instance.Is(out var fallen))
            fallen.Clear();
        Show();
        // Stops an earlier countdown, so that filling the popup a second time doesn't leave two
        // running.
        CancelAll();
        Repeat(InvokeCountDownTime, 0, 1);
        Result_01.SetActive(true);
        Result_02.SetActive(false);
        // The halves start 1000 units to either side and meet in the middle.
        SlideIn(mResult01_Left, -Outside);
        SlideIn(mResult01_Right, Outside);
        // A draw has its own title but otherwise counts as not won: it shares the description, the
        // colour and the signs of the rewards with a defeat.
        var draw = pkt.complete_type == DUNGEON_COMPLETE_TYPE.DUNGEON_DRAW;
        txt_title.Text = GetLanguageText(
            mIsSuccess ? "UI_CommonText_Win"
            : draw ? "UI_GuildWar_Result_Draw"
            : "UI_CommonText_Lose"
        );
        txt_desc.Text = GetLanguageText(
            mIsSuccess ? "UI_GuildWar_Result_rewards_canbe_obtainedafter" : "UI_GuildWar_Result2_Defeat_Loss_Msg"
        );
        txt_destroy_reward.Text = GetLanguageText(
            mIsSuccess ? "UI_GuildWar_ProcessManual_Title_DestroyBonus" : "UI_GuildWar_Result2_Defeat_LossCurrency"
        );
        txt_title.Color = mIsSuccess ? Color.FromBytes(255, 217, 106) : Color.FromBytes(236, 128, 108);
        // The background takes the title's colour at 35 percent opacity, so it must be set after
        // the title.
        spr_bg.Color = txt_title.Color with { A = 0.35f };
        // The animated title exists only for a victory and a defeat; a label shows the draw.
        txt_title.Owner.SetActive(draw);
        if (draw)
            CutSceneUIMgr.instance.DungeonResult_EffectStop();
        else
            CutSceneUIMgr.instance.DungeonResult_EffectTo(Owner, new(0, WordAt, 0), WordSize);
        ShowRank(pkt);
        ShowReward(pkt);
    }

    /// <summary>
    /// Puts the half at its starting offset, then moves it to the zero position in 0.3 seconds.
    /// </summary>
    static void SlideIn(SceneObject half, float from)
    {
        half.Transform.LocalPosition = new(from, 0, 0);
        TweenPosition.Begin(half, 0.3f, default);
    }

    void ShowRank(PACKET_ACK_COMPLETE_DUNGEON_REWARD pkt)
    {
        // The best five players, and my hero even if he isn't among them.
        var team = ConstDungeon.GetGuildRankList(true);
        var most = (int)ConstDataMgr.GetDesignerConfigValue("GuildWar_Max_Basic_GuildMember_Number", 20f);
        txt_member_count.Text = $"{Math.Min(most, team.Count)} / {most}";
        // Relies on the list being ordered from the best player down.
        var shown = team.Take(5).ToList();
        // The Contains check prevents a second row for my hero if he is already among the five;
        // otherwise he becomes the sixth.
        if (team.Find(static member => member.char_id == GetMyCharInfo()._charId) is { } me && !shown.Contains(me))
            shown.Add(me);
        GUtil.FillRows(
            ranks,
            shown,
            static (row, member) => row.Get<GuildWarRankScroll>().SetRankInfo(member.progress_info.ranking, member, null)
        );
    }

    void ShowReward(PACKET_ACK_COMPLETE_DUNGEON_REWARD pkt)
    {
        // Without a victory the guild amounts are shown as losses and the bonus is left out. A
        // reward of 500 with a bonus of 200 shows 700 after a victory and -500 otherwise.
        var sign = mIsSuccess ? 1 : -1;
        txt_gold.Text = GUtilCore.NumberToCommaText(
            sign * pkt.guild_warfare_reward_gold + (mIsSuccess ? pkt.guild_warfare_bonus_reward_gold : 0)
        );
        txt_aether.Text = GUtilCore.NumberToCommaText(
            sign * pkt.guild_warfare_reward_darkaether + (mIsSuccess ? pkt.guild_warfare_bonus_reward_darkaether : 0)
        );
        // Item 8 is counted here, and the amounts of all other items are added up for
        // txt_own_aether below. With no matching items the sum is 0.
        txt_coins.Text = GUtilCore.NumberToCommaText(
            pkt.reward_item_list.Where(static item => item.item_id == 8).Sum(static item => item.amount)
        );
        txt_own_aether.Text = GUtilCore.NumberToCommaText(
            pkt.reward_item_list.Where(static item => item.item_id != 8).Sum(static item => item.amount)
        );
        var info = ConstGuild._guildWarConditionInfo;
        txt_left_name.Text = GUtilCore.Literal(info?.my_guild_warfare_condition_info?.guild_basic_info?.guild_name ?? "");
        txt_right_name.Text = GUtilCore.Literal(info?.target_guild_warfare_condition_info?.guild_basic_info?.guild_name ?? "");
        // The team of my own entry separates the two sums. If my hero isn't in the packet, no
        // member matches, so the own sum is 0 and everyone counts for the other side.
        var mine = pkt.member_info.Find(static member => member.char_id == GetMyCharInfo()._charId);
        (long Own, long Other) Sum(Func<TEAM_MEMBER_PROGRESS_INFO, int> of) =>
            (
                pkt.member_info.Where(member => member.team_id == mine?.team_id).Sum(member => of(member.progress_info ?? new())),
                pkt.member_info.Where(member => member.team_id != mine?.team_id).Sum(member => of(member.progress_info ?? new()))
            );
        var (buildings, points) = (
            ((long)ConstGuild.iGuildWarScore_Building_My, (long)ConstGuild.iGuildWarScore_Building_Enemy),
            Sum(static progress => progress.score)
        );
        // Picks the row to highlight, by its position in the list below. Buildings come first; if
        // they are level, points decide: 3 to 3 buildings with 120 to 90 points gives 2. If both
        // are level, -1 highlights nothing. This affects only the display, as the outcome itself
        // comes from the packet.
        var decides =
            buildings.Item1 != buildings.Item2 ? 0
            : points.Own != points.Other ? 2
            : -1;
        GUtil.FillRows(
            conditions,
            (List<(string, (long Own, long Other), bool)>)
                [
                    ("UI_GuildWar_Result_Buildings", buildings, decides == 0),
                    ("UI_GuildWar_Result_Kills", Sum(static progress => progress.kill_player), false),
                    ("UI_GuildWar_Result_Points", points, decides == 2),
                ],
            static (row, line) =>
            {
                row.Get<Sprite>().SpriteName = line.Item3 ? "row_on" : "row";
                GUtil.SetUILabelText(row, "txt_name", GetLanguageText(line.Item1));
                GUtil.SetUILabelText(row, "txt_left", GUtilCore.NumberToCommaText(line.Item2.Own));
                GUtil.SetUILabelText(row, "txt_right", GUtilCore.NumberToCommaText(line.Item2.Other));
            }
        );
        // One icon for each building type in my hero's own progress; a missing entry or list gives
        // no icons.
        GUtil.FillRows(
            raised,
            mine?.progress_info?.destroy_building_type ?? [],
            static (icon, type) => GUtil.SetUISpriteAtlasSpr(icon.Get<Sprite>(), "GuildWarIcon_Atlas", $"building_{type}")
        );
    }

    void InvokeCountDownTime() => txt_countdown_time.Text = $"{GetLanguageText("UI_GuildWar_LeftTimeToExitAuto")} {MyDungeon.LeavesIn}";

    [Callable]
    public void OnClick_Result01_Ok()
    {
        // The buff page is skipped unless the war was won and there is at least one buff of type
        // 1. The pattern also treats a null list as empty.
        if (!mIsSuccess || ConstGuild.GetGuildWarBuffList_byType(1) is not { Count: > 0 })
        {
            Leave();
            return;
        }
        Result_01.SetActive(false);
        Result_02.SetActive(true);
        ShowBuffs();
    }

    /// <summary>
    /// Draws the whole page from mWinSelectBuffId, so Choose only has to store the ID and call this
    /// again to move the mark. The OK button stays hidden while the ID is 0.
    /// </summary>
    void ShowBuffs()
    {
        btn_ok.Owner.SetActive(ConstGuild.mWinSelectBuffId > 0);
        txt_buff_remainingtime.Text = StringFormatKey("UI_GuildWar_Result2_WinBuff_Msg_RemainingTime", BuffHours);
        GUtil.FillRows(
            buffs,
            ConstGuild.GetGuildWarBuffList_byType(1),
            (row, buff) => row.Get<GuildWarPopupBuffItem>().SetInfo(buff, IsMine(buff), true, () => Choose(buff.buff_id))
        );

        // Until the player chooses, the buff that my hero has from an earlier war is marked.
        bool IsMine(GUILD_SUPPORT_INFO buff) =>
            ConstGuild.mWinSelectBuffId == 0
                ? GuildWarBuffScrollItem.RowOf(buff) is { } row && ConstGuild.IsGuildWarPersonalBuff(row.StatusEffectID)
                : buff.buff_id == ConstGuild.mWinSelectBuffId;

        void Choose(int id)
        {
            ConstGuild.mWinSelectBuffId = id;
            ShowBuffs();
        }
    }

    [Callable]
    public void OnClick_Result02_Ok() => Leave();

    /// <summary>
    /// Stops the countdown and the title effect before leaving the dungeon, so that neither carries
    /// on after the popup is gone.
    /// </summary>
    void Leave()
    {
        CancelAll();
        CutSceneUIMgr.instance.DungeonResult_EffectStop();
        MyDungeon.Leave();
        PopupUIMgr.instance.CloseAllPopup();
    }
}
