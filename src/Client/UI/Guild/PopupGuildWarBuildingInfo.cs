/*
 * Shows the state of a running guild war: a popup with the buildings of both sides, and a header
 * with guild names, scores and the remaining time. Both classes start a repeating Refresh when
 * they are enabled and cancel it when they are disabled. Each Refresh reads the current values
 * from ConstGuild, ConstDungeon and the tables, so no caller has to pass in changes. Both draw
 * their two sides with one helper per side, called once for the left and once for the right.
 */
namespace Vandor.Client;

/// <summary>Popup that shows which buildings of both guilds still stand, and the reward for destroying each.</summary>
public sealed class PopupGuildWarBuildingInfo : ZonePopup<PopupGuildWarBuildingInfo>
{
    public SceneObject buildings,
        left,
        right;

    /// <summary>
    /// Does nothing if no popup instance can be obtained. Show is enough to fill it, because
    /// enabling starts the refresh.
    /// </summary>
    public static void Open()
    {
        if (Self.Is(out var popup))
            popup.Show();
    }

    protected override void OnEnabled() => Repeat(Refresh, 0, 1);

    protected override void OnDisabled() => CancelAll();

    void Refresh()
    {
        ShowKills(left, true);
        ShowKills(right, false);
        // One row per building type in the table, with my guild's building in the left part and
        // the enemy's in the right.
        GUtil.FillRows(
            buildings,
            GExcelTableMgr.GuildBuildingMainTable.arrayData,
            static (row, building) =>
            {
                GUtil.SetUISpriteAtlasSpr(row, "spr_icon", "GuildWarIcon_Atlas", building.IconSprite);
                GUtil.SetUILabelText(row, "txt_name", GetLanguageText(building.Name));
                ShowBuilding(row.Transform.Find("left").Owner, true, building.GuildBuildingID);
                ShowBuilding(row.Transform.Find("right").Owner, false, building.GuildBuildingID);
            }
        );
    }

    /// <summary>
    /// The reward per kill comes from the configuration and is the same on both sides; only the
    /// total depends on the side.
    /// </summary>
    static void ShowKills(SceneObject part, bool mine)
    {
        GUtil.SetUILabelText(
            part,
            "txt_kill_reward",
            $"{GetLanguageText("UI_GuildWar_StatusInfo_KillScore")} {ConstDataMgr.GetDesignerConfigValue("GuildWar_Result_Point_PerPVP", 0f)}pt"
        );
        GUtil.SetUILabelText(part, "txt_kill_total", ConstDungeon.GetKillTotalCount(mine).ToString());
    }

    static void ShowBuilding(SceneObject part, bool mine, int type)
    {
        var (level, now, most) = ConstGuild.GetGuildBuildingHp(mine, type);
        // Level 0 stands for a building that this side doesn't have: its part is hidden and
        // nothing more is filled in.
        part.SetActive(level > 0);
        if (level == 0)
            return;
        // A maximum of zero or less gives an empty gauge instead of a division by zero. The cast
        // keeps the fraction: 250 of 1000 gives 0.25.
        part.Transform.Find("gauge").Owner.Get<Slider>().Value = most <= 0 ? 0 : (float)now / most;
        // Health of zero or less shows the word for a fallen building. Otherwise level 3 with 250
        // of 1000 shows Lv.3 and 25 percent; the divisor is at least 1, so a missing maximum can't
        // divide by zero.
        GUtil.SetUILabelText(
            part,
            "txt",
            now <= 0 ? GetLanguageText("UI_GuildWar_Fallen") : $"Lv.{level}  {(float)now / Math.Max(1, most):P0}"
        );
        // Rewards depend on both type and level. Without a table row for the pair the method stops
        // here, with the gauge and health text already set.
        if (GExcelTableMgr.GuildBuildingLevelTable.TryGetData(type, level) is not { } worth)
            return;
        GUtil.SetUILabelText(part, "txt_gold", GUtilCore.NumberToCommaText(worth.GuildWarGuildGoldBasicReward));
        GUtil.SetUILabelText(part, "txt_aether", GUtilCore.NumberToCommaText(worth.GuildWarDarkAetherBasicReward));
        GUtil.SetUILabelText(
            part,
            "txt_points",
            $"{GetLanguageText("UI_GuildWar_StatusInfo_DestroyScore")} {worth.GuildWarDestroyPoint}pt"
        );
    }
}

/// <summary>Component at the top of guild war popups: both guilds, their points, and the time left.</summary>
public sealed class GuildWarHeader : Component
{
    public Label txt_timer,
        txt_left_guild_point,
        txt_right_guild_point;
    public Slider gauge;
    public SceneObject left,
        right;

    protected override void OnEnabled() => Repeat(Refresh, 0, 1);

    protected override void OnDisabled() => CancelAll();

    /// <summary>
    /// The guild may be null, in which case the name is blank and the level is 0.
    /// </summary>
    static void ShowSide(SceneObject side, GUILD_BASIC_INFO guild, int members)
    {
        GUtil.SetUILabelText(side, "txt_guild_name", $"{GUtilCore.Literal(guild?.guild_name ?? "")} Lv.{guild?.guild_level ?? 0}");
        var most = (int)ConstDataMgr.GetDesignerConfigValue("GuildWar_Max_Basic_GuildMember_Number", 20f);
        // The count is capped for display: 23 members with a limit of 20 show as 20/20.
        GUtil.SetUILabelText(
            side,
            "txt_enter_count",
            $"{GetLanguageText("UI_GuildWar_StatusInfo_EnterMemberNumber")} {Math.Min(most, members)}/{most}"
        );
    }

    void Refresh()
    {
        // Null as long as there is no war record or no opponent in it; ShowSide copes with the
        // missing guild.
        var theirs = ConstGuild._guildWarConditionInfo?.target_guild_warfare_condition_info;
        ShowSide(left, ConstGuild.GetMyGuildInfo().guild_basic_info, ConstDungeon.mMyTeamMemberList.Count);
        ShowSide(right, theirs?.guild_basic_info, ConstDungeon.mOtherTeamMemberList.Count);
        (txt_left_guild_point.Text, txt_right_guild_point.Text) = (
            ConstGuild.iGuildWarScore_Building_My.ToString(),
            ConstGuild.iGuildWarScore_Building_Enemy.ToString()
        );
        var time = MyDungeon.RemainTime;
        // A zone without a row for difficulty 1 gives 0, and the gauge then stays empty instead of
        // dividing by zero. With 300 left of 1200 it stands at 0.25.
        var whole = GExcelTableMgr.ZoneInstanceDifficultyTable.TryGetData(GetCurrentZoneID(), 1)?.LimitTime ?? 0;
        gauge.Value = whole <= 0 ? 0 : (float)time / whole;
        txt_timer.Text = GUtilCore.GetTimeStringMMSS(time);
    }
}
