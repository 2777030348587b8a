/*
 * Turns the guild war data in ConstGuild into the status panel: step icons, title and description,
 * guild, scores, reward and countdowns. RefreshGuildWarState is the entry point; it maps the
 * server's stage to mCurState, after which RefreshState picks the texts and tells ShowGuild,
 * ShowScores and ShowReward what to display. ShowTimes runs at the end of each refresh with war
 * data and about once a second from OnUpdate. A win by default and a war without the guild
 * override the texts of the normal stages.
 */
using Application = Vandor.Protocol.GUILD_WARFARE_APPLICATION_TYPE;
using Outcome = Vandor.Protocol.GUILD_WARFARE_COMPLETE_TYPE;
using Stage = Vandor.Protocol.GUILD_WARFARE_STATE_TYPE;

namespace Vandor.Client;

/// <summary>Component that shows the current stage of the guild war, the guild's part in it, and the time left.</summary>
public sealed class GuildWarStateInfo : Component
{
    /// <summary>
    /// Seconds after the start of the war during which the message about a win by default may still
    /// open.
    /// </summary>
    const int GAP_SHOW_POPUP_WIN_BY_DEFAULT = 15;

    /// <summary>
    /// The numbers are used as indexes of the step icons, and their order is compared in ShowGuild,
    /// so a reordering changes both.
    /// </summary>
    public enum STATE
    {
        NONE = -1,
        NOT_APPLICATION,
        APPLICATION_NOW,
        MATCHING,
        PLAY,
        REWARD,
    }

    public SceneObject steps,
        GuildMark,
        group_guild,
        group_buffs,
        group_scores,
        group_reward,
        group_reward_bonus;
    public Label txt_guildwar_state_text,
        txt_guildwar_desc,
        txt_guild_name_level,
        txt_count_win,
        txt_count_lose,
        txt_decided,
        txt_left_score,
        txt_left_members,
        txt_right_score,
        txt_right_members,
        txt_result,
        txt_result_desc,
        font_reward,
        txt_gold,
        txt_aether,
        txt_bonus_gold,
        txt_bonus_aether,
        font_time,
        txt_time,
        font_time_sub,
        txt_time_sub;

    /// <summary>
    /// Survives between refreshes, because stages that the mapping doesn't list keep the last
    /// value.
    /// </summary>
    STATE mCurState = STATE.NONE;
    /// <summary>
    /// Set once the message has been shown and cleared in the reward state, so that the next war
    /// can show it again.
    /// </summary>
    bool mIsDontShowWinByDefaultPopup;
    float _tick;

    /// <summary>
    /// Read anew on each access and null without war data. IsIdle uses it without a check when the
    /// guild takes no part, so callers test it first, as ComparesBuildings and RefreshGuildWarState
    /// do.
    /// </summary>
    static GUILD_WARFARE_INFO War => ConstGuild.GetMyGuildWarInfo();

    /// <summary>Whether the guild won because it had no opponent.</summary>
    static bool WonByDefault =>
        War
            is {
                // The comparison relies on the order of the stage enum. Null war data fails the
                // pattern, so the property is then false.
                guild_warfare_complete_type: Outcome.GUILD_WARFARE_COMPLETE_DEFAULT_WIN,
                guild_warfare_state: >= Stage.GUILD_WARFARE_STATE_PLAY
            }
        && ConstGuild.IsCompleteCurrentGuildWar();

    static bool Takes => ConstGuild.TakesPart(War);

    /// <summary>Whether the war has begun without my hero's guild.</summary>
    static bool IsIdle => !Takes && War.guild_warfare_state >= Stage.GUILD_WARFARE_STATE_MATCHMAKING;

    /// <summary>Whether both sides' buildings are compared: not during matchmaking, and not if the guild won by default or doesn't take
    /// part.</summary>
    public static bool ComparesBuildings =>
        War is { guild_warfare_state: not Stage.GUILD_WARFARE_STATE_MATCHMAKING } && !IsIdle && !WonByDefault;

    public void RefreshGuildWarState()
    {
        // No war data after the guild was disbanded.
        group_guild.SetActive(War != null);
        // Without war data the rest of the panel keeps its content, and the methods below may rely
        // on War.
        if (War is not { } war)
            return;
        // During the application stage the state depends on whether a decision exists, not on
        // which: both yes and no give APPLICATION_NOW. The two stages after the fighting share
        // REWARD.
        mCurState = war.guild_warfare_state switch
        {
            Stage.GUILD_WARFARE_STATE_APPLICATION => war.guild_warfare_application_type
                is Application.GUILD_WARFARE_APPLICATION_TRUE
                    or Application.GUILD_WARFARE_APPLICATION_FALSE
                ? STATE.APPLICATION_NOW
                : STATE.NOT_APPLICATION,
            Stage.GUILD_WARFARE_STATE_MATCHMAKING => STATE.MATCHING,
            Stage.GUILD_WARFARE_STATE_PLAY => STATE.PLAY,
            Stage.GUILD_WARFARE_STATE_PLAY_END or Stage.GUILD_WARFARE_STATE_REWARD_PROCESSING => STATE.REWARD,
            _ => mCurState,
        };
        // Child i belongs to state i: in MATCHING, which is 2, the third child gets
        // "09_guildwar_state_02_on" and the others their name without the suffix. With NONE no
        // step is lit.
        for (var i = 0; i < steps.Transform.ChildCount; i++)
            steps.Transform.GetChild(i).Owner.Get<Sprite>().SpriteName = $"09_guildwar_state_0{i}{(i == (int)mCurState ? "_on" : "")}";
        // Needs the new mCurState, so it has to follow the mapping above.
        RefreshState();
        ShowTimes();
    }

    void RefreshState()
    {
        string title;
        // An empty description and no result are the defaults that the two special cases below
        // build on.
        var (desc, result) = ("", false);
        var idle = IsIdle;
        // Tested before the stage, so a win by default shows its result while the war is still in
        // the PLAY state.
        if (WonByDefault)
        {
            (title, result) = ("UI_GuildWar_Msg_treated_Win_as_bye", true);
            Congratulate();
        }
        else if (idle)
            title = "UI_GuildWar_Process_Title_ReadyCancel";
        else
            (title, desc, result) = mCurState switch
            {
                STATE.NOT_APPLICATION => ("UI_GuildWar_not_the_whole_time", "UI_GuildWar_Process_Desc_GuildWar_Authority", false),
                STATE.APPLICATION_NOW => (
                    Takes ? "UI_GuildWar_Process_Title_Ready" : "UI_GuildWar_Process_Title_ReadyCancel",
                    "UI_GuildWar_Process_Desc_Ready",
                    false
                ),
                STATE.MATCHING => ("UI_GuildWar_Process_Title_MatchMaking", "UI_GuildWar_Process_Desc_MatchMaking", false),
                STATE.PLAY => ("UI_GuildWar_Process_Title_Start", "UI_GuildWar_Process_Desc_Start", false),
                STATE.REWARD => ("UI_GuildWar_Process_Title_End", "", true),
                _ => ("", "", false),
            };
        if (mCurState == STATE.REWARD)
            mIsDontShowWinByDefaultPopup = false;
        txt_guildwar_state_text.Text = GetLanguageText(title);
        txt_guildwar_desc.Text = GetLanguageText(desc);
        // Appends to the description just set, so it must come after it. The added line names the
        // hero and says whether his grade may apply for the war.
        if (mCurState == STATE.NOT_APPLICATION && !idle)
            txt_guildwar_desc.Text +=
                "\n"
                + StringFormatKey(
                    ConstGuild.GetMyAuthorizeByType(
                        GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_APPLICATION_GUILD_WARFARE
                    )
                        ? "UI_GuildWar_Process_Message_Authority"
                        : "UI_GuildWar_Process_Message_NotAuthority",
                    GetCurrentCharName()
                );
        ShowGuild(idle);
        // A win by default sets result, which hides the scores and shows the reward panel in the
        // same stage.
        ShowScores(!result && !idle && mCurState == STATE.PLAY);
        ShowReward(result);
    }

    /// <summary>Shows the message about a win by default, once and only shortly after the war began.</summary>
    void Congratulate()
    {
        // With a start at second 1000, a refresh at 1010 has 5 seconds left and opens the message;
        // from 1015 on nothing is left and it stays closed.
        if (
            mIsDontShowWinByDefaultPopup
            || mCurState != STATE.PLAY
            || GTimeMgr.SecondsUntil(War.guild_warfare_start_time + GAP_SHOW_POPUP_WIN_BY_DEFAULT) <= 0
        )
            return;
        // Refreshes can repeat within those seconds, and this keeps them from opening the message
        // again.
        mIsDontShowWinByDefaultPopup = true;
        GameMsgCore.instance.Show_GameMsgBoxKey(
            "UI_GuildWar_Result2_Congraturation",
            "UI_GuildWar_Result2_NoDicision_Popup_msg",
            eMsgBoxType.Ok,
            null
        );
    }

    void ShowGuild(bool idle)
    {
        // Also true for NONE, which is below APPLICATION_NOW.
        group_guild.SetActive(idle || mCurState <= STATE.APPLICATION_NOW);
        if (!group_guild.Active || ConstGuild.GetMyGuildInfo() is not { guild_basic_info: { } basics } guild)
            return;
        ConstGuild.SetGuildMark(GuildMark, guild.guild_mark_info);
        txt_guild_name_level.Text = $"Lv.{basics.guild_level} {GUtilCore.Literal(basics.guild_name)}";
        (txt_count_win.Text, txt_count_lose.Text) = ($"{War.win_count}", $"{War.lose_count}");
        // The name of the player who made the decision; empty means that there was none, and the
        // text then says that the guild doesn't participate.
        var who = War.guild_warfare_application_player_name;
        txt_decided.Text = string.IsNullOrEmpty(who)
            ? GetLanguageText("UI_GuildWar_not_participate_guildwar")
            : $"{GUtilCore.Literal(who)} {GetLanguageText(Takes ? "UI_GuildWar_Process_Title_Ready_MemberInfo" : "UI_GuildWar_Process_Title_ReadyCancel_MemberInfo")}";
        // A guild that doesn't take part gets an empty list, even if buffs are still reserved.
        GUtil.FillRows(
            group_buffs,
            (Takes ? War.reserved_guild_buff_group_list : []).ConvertAll(buff =>
                GExcelTableMgr.GuildBuffGroupTable.TryGetData(buff.buff_id)
            ),
            static (row, buff) =>
            {
                // The buff is null when the table has no row for its id, hence the
                // null-conditional reads.
                GUtil.SetUISpriteAtlasSpr(row, "icon", buff?.IconAtlas, buff?.IconSprite);
                GUtil.SetUILabelText(row, "txt", GetLanguageText(buff?.Name));
            }
        );
    }

    void ShowScores(bool shown)
    {
        var answer = ConstGuild._guildWarConditionInfo;
        // The group's visibility doubles as the null check: past the return below, the answer and
        // both sides exist.
        group_scores.SetActive(
            shown && answer is { my_guild_warfare_condition_info: not null, target_guild_warfare_condition_info: not null }
        );
        if (!group_scores.Active)
            return;
        var most = (int)ConstDataMgr.GetDesignerConfigValue("GuildWar_Max_Basic_GuildMember_Number", 20f);
        var (mine, foe) = (answer.my_guild_warfare_condition_info, answer.target_guild_warfare_condition_info);
        (txt_left_score.Text, txt_left_members.Text) = ($"{mine.score}", $"{mine.join_guild_member_count} / {most}");
        (txt_right_score.Text, txt_right_members.Text) = ($"{foe.score}", $"{foe.join_guild_member_count} / {most}");
    }

    void ShowReward(bool shown)
    {
        group_reward.SetActive(shown);
        if (!shown)
            return;
        // Includes the win by default, unlike taken below, so such a guild sees the winning text
        // without amounts.
        var won = War.guild_warfare_complete_type is Outcome.GUILD_WARFARE_COMPLETE_WIN or Outcome.GUILD_WARFARE_COMPLETE_DEFAULT_WIN;
        // Both parts can be null: no answer yet, or a war without an opponent.
        var (mine, foe) = (
            ConstGuild._guildWarConditionInfo?.my_guild_warfare_condition_info,
            ConstGuild._guildWarConditionInfo?.target_guild_warfare_condition_info?.guild_basic_info
        );
        // Any outcome that is neither a win nor a loss reads as a draw, and shares the colour of a
        // loss.
        var word = GetLanguageText(
            won ? "UI_CommonText_Win"
            : War.guild_warfare_complete_type == Outcome.GUILD_WARFARE_COMPLETE_LOSE ? "UI_CommonText_Lose"
            : "UI_GuildWar_Result_Draw"
        );
        (txt_result.Text, txt_result.Color) = (word, won ? COLOR_BLUE : COLOR_RED);
        // Without an opponent's data there is no name to put into the sentence, so a general
        // message for win or loss replaces it.
        txt_result_desc.Text =
            foe == null
                ? GetLanguageText(won ? "UI_GuildWar_Result2_Congraturation" : "UI_GuildWar_Process_Result_Loss_Msg")
                : StringFormatKey("UI_GuildWar_Process_Desc_Result", $"Lv.{foe.guild_level} {GUtilCore.Literal(foe.guild_name)}", word);
        font_reward.Text = GetLanguageText(won ? "UI_GuildWar_Process_Word_WinReward" : "UI_GuildWar_Process_Result_Lose_Currency");
        // Nothing is won or lost after a draw or a war without an opponent.
        var taken = War.guild_warfare_complete_type is Outcome.GUILD_WARFARE_COMPLETE_WIN or Outcome.GUILD_WARFARE_COMPLETE_LOSE;
        // For gold and aether the label's parent is switched, so whatever sits beside the number
        // goes with it.
        foreach (
            var part in (ReadOnlySpan<SceneObject>)[font_reward.Owner, txt_gold.Transform.Parent.Owner, txt_aether.Transform.Parent.Owner]
        )
            part.SetActive(taken);
        // Winners see the reward and all others the loss; missing condition data counts as 0.
        txt_gold.Text = GUtilCore.NumberToCommaText((won ? mine?.reward_gold : mine?.lose_gold) ?? 0);
        txt_aether.Text = GUtilCore.NumberToCommaText((won ? mine?.reward_dark_aether : mine?.lose_dark_aether) ?? 0);
        // The bonus group belongs to a fought win; a win by default doesn't open it.
        group_reward_bonus.SetActive(War.guild_warfare_complete_type == Outcome.GUILD_WARFARE_COMPLETE_WIN);
        txt_bonus_gold.Text = GUtilCore.NumberToCommaText(mine?.perfect_kill_reward_gold ?? 0);
        txt_bonus_aether.Text = GUtilCore.NumberToCommaText(mine?.perfect_kill_reward_dark_aether ?? 0);
    }

    // ---- Timers

    protected override void OnUpdate()
    {
        // Gathers frame times until a full second has passed. The surplus is dropped at the reset,
        // so intervals are slightly longer than a second, which is harmless because the times are
        // computed afresh.
        _tick += Clock.Delta;
        if (_tick < 1)
            return;
        _tick = 0;
        ShowTimes();
    }

    void ShowTimes()
    {
        // No start time means no countdown, so both time labels are emptied.
        if (War is not { guild_warfare_start_time: > 0 } war)
        {
            txt_time.Text = txt_time_sub.Text = "";
            return;
        }
        var (start, now) = (GTimeMgr.SecondsUntil(war.guild_warfare_start_time), war.guild_warfare_state);
        // Relative seconds like start, which turns negative once the war runs. If it began 100 s
        // ago and lasts 30 minutes, end is -100 + 1800 = 1700.
        var end = start + 60 * ConstGuild.MinutesOf("GuildWar_Upkeep_TimeMinutes");
        // First the main countdown, then the smaller one. While guilds apply these run to the
        // start and to the close of applications: 3600 s before the start with 10 minutes of
        // matchmaking, the second is 3000. A guild that stays away counts to the end of the war
        // already during matchmaking. After the war just the wait for the final result is left.
        var (main, other) = now switch
        {
            <= Stage.GUILD_WARFARE_STATE_APPLICATION => (start, start - 60 * ConstGuild.MinutesOf("GuildWar_Maching_Waiting_TimeMinutes")),
            Stage.GUILD_WARFARE_STATE_MATCHMAKING => (IsIdle ? end : start, 0),
            Stage.GUILD_WARFARE_STATE_PLAY => (end, 0),
            _ => (0, end + 60 * ConstGuild.MinutesOf("GuildWar_Result_Delay_TimeMinutes")),
        };
        var over = now >= Stage.GUILD_WARFARE_STATE_PLAY_END;
        font_time.Text = over
            ? ""
            : GetLanguageText(
                now == Stage.GUILD_WARFARE_STATE_PLAY || IsIdle ? "UI_GuildWar_Process_EndRemainTime" : "UI_GuildWar_Time_left_before"
            );
        // If the countdown has run out but the stage hasn't changed yet, a loading text stands in
        // for a zero or negative time.
        txt_time.Text =
            over ? ""
            : main > 0 ? ChangeTimeSecToTwoString(main)
            : GetLanguageText("UI_GuildWar_Process_Title_Start_Loading");
        // Heading and time share the condition other > 0, so neither appears without the other.
        font_time_sub.Text =
            other > 0
                ? GetLanguageText(over ? "UI_GuildWar_Result2_FinalResultReward" : "UI_GuildWar_Main_Word_Reservation_Remaining")
                : "";
        txt_time_sub.Text = other > 0 ? ChangeTimeSecToTwoString(other) : "";
    }
}
