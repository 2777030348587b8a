/*
 * Builds a coloured text dump of the guild war data held by ConstGuild and puts it into one label
 * when the component is enabled. ShowGuildWarDebugInfo starts the text, and ShowTab adds a part
 * that depends on the tab open in GuildWarUIWnd. SetDebugLine, Missing, ShowBuffs and ShowGuild
 * append to one shared StringBuilder, so the order of calls is the order of lines. The text is a
 * snapshot that stays until ShowGuildWarDebugInfo runs again.
 */
using System.Globalization;
using System.Text;

namespace Vandor.Client;

/// <summary>Developer window with all guild war data that the client has.</summary>
public sealed class GuildWarDebugWnd : Component
{
    const float mTextWanningUnit = 0.3f;

    public Label txt_debug;

    readonly StringBuilder mDebugData = new();

    protected override void OnEnabled() => ShowGuildWarDebugInfo();

    [Callable]
    public void OnClick_Close() => Owner.SetActive(false);

    /// <summary>
    /// A null info leaves the value blank between the colour tags, because interpolation writes
    /// null as nothing.
    /// </summary>
    void SetDebugLine(string title, object info) => mDebugData.Append(CultureInfo.InvariantCulture, $"{title} : [ffc100]{info}[-]\n");

    void Missing(string what) => mDebugData.Append(CultureInfo.InvariantCulture, $"[d80504]{what} IS NULL.[-]\n");

    public void ShowGuildWarDebugInfo()
    {
        // The builder outlives each run, so without this the new dump would follow the old one.
        mDebugData.Clear();
        if (ConstGuild.GetMyGuildWarInfo() is not { } war)
        {
            txt_debug.Text = "[d80504]GUILD_WARFARE_INFO IS NULL.[-]";
            return;
        }
        SetDebugLine("길드전 상태", ConstGuild._curGuildWarMatchingState);
        SetDebugLine("<내 길드전 정보>", "");
        SetDebugLine("길드전 ID", war.guild_warfare_id);
        // A start time of 0 has no countdown, so just the raw value below is printed; otherwise
        // both appear under the same title.
        if (war.guild_warfare_start_time > 0)
            SetDebugLine("길드전 시작 시간", ChangeTimeSecToTwoString(GTimeMgr.SecondsUntil(war.guild_warfare_start_time)));
        SetDebugLine("길드전 시작 시간", war.guild_warfare_start_time);
        SetDebugLine("길드전 신청 여부", war.guild_warfare_application_type);
        SetDebugLine("<내가 원래 가지고 있던 GUILD_WARFARE_CONDITION_INFO>", "");
        ShowBuffs(war.reserved_guild_buff_group_list, "예약된 수호탑 버프 아이디", 0);
        var answer = ConstGuild._guildWarConditionInfo;
        SetDebugLine("<길드전에서 받은 CONDITION_INFO>", "");
        // Without an answer the heading stands alone; an answer that lacks my side passes null on,
        // and ShowBuffs reports it as missing.
        if (answer != null)
            ShowBuffs(answer.my_guild_warfare_condition_info?.guild_buff_group_list, "예약된 수호탑 버프 아이디", 0);
        SetDebugLine("길드전 승패 횟수", $"{war.win_count} / {war.lose_count}");
        SetDebugLine("길드전 완료 타입", war.guild_warfare_complete_type);
        SetDebugLine("마지막 길드전 완료 길드전 스케쥴 ID", war.guild_warfare_complete_id);
        if (GuildWarUIWnd.instance.Is(out var window))
            ShowTab(window, answer);
        txt_debug.Text = mDebugData.ToString();
    }

    void ShowTab(GuildWarUIWnd window, PACKET_ACK_GUILD_WARFARE_CONDITION answer)
    {
        if (window.mTabMainState != GuildWarUIWnd.TAB_STATE_MAIN.GUILD_WAR)
        {
            var win = window.mTabSubState == GuildWarUIWnd.TAB_STATE_SUB.ENCHANT_BUFF_WIN;
            SetDebugLine("<내 길드 buff 정보> ", win ? "개인 버프" : "수호탑 버프");
            // Passes 1 as ahead, so experience is measured against the row one level above the
            // buff's own; the calls for war buffs pass 0.
            ShowBuffs(ConstGuild.GetGuildWarBuffList_byType(win ? 1 : 2), "버프 아이디", 1);
            return;
        }
        if (answer == null)
            return;
        var (mine, target) = (answer.my_guild_warfare_condition_info, answer.target_guild_warfare_condition_info);
        // Both sides are checked before returning, so that a dump with two gaps names both.
        if (mine == null)
            Missing("MY GUILD_WARFARE_CONDITION_INFO");
        if (target == null)
            Missing("TARGET GUILD_WARFARE_CONDITION_INFO");
        if (mine == null || target == null)
            return;
        ShowGuild("<내 길드 정보>", mine);
        ShowGuild("<상대 길드 정보>", target);
    }

    void ShowBuffs(List<GUILD_SUPPORT_INFO> buffs, string title, int ahead)
    {
        if (buffs is not { Count: > 0 })
        {
            Missing("GUILD_SUPPORT_INFO");
            return;
        }
        // Buffs for which RowOf finds no row are left out without a message.
        foreach (var buff in buffs)
            if (GuildWarBuffScrollItem.RowOf(buff) is { } row)
            {
                var most = GExcelTableMgr.GuildBuffGroupLevelTable.TryGetData(buff.buff_id, buff.level + ahead)?.LevelUpExp ?? 0;
                // The cast forces a fractional division, so 50 of 200 gives 0.25; a missing table
                // row makes most 0, and the rate is then 0 instead of a division by zero.
                var rate = most == 0 ? 0 : (float)buff.exp / most;
                // The text is formatted here with the invariant culture, because SetDebugLine
                // would receive it as a finished string and could no longer affect its numbers.
                SetDebugLine(
                    string.Create(
                        CultureInfo.InvariantCulture,
                        $"{title} : {buff.buff_id} , 버프이름 : {GetLanguageText(row.Name)}, 버프설명 : {GetLanguageText(row.DetailDescription)}, 버프exp : {buff.exp}, 버프expMax : {most}, 버프expRate : {rate}"
                    ),
                    ""
                );
            }
    }

    void ShowGuild(string title, GUILD_WARFARE_CONDITION_INFO side)
    {
        SetDebugLine(title, "");
        if (side.guild_basic_info is { } guild)
            SetDebugLine(
                "길드정보",
                $"길드 ID : {guild.guild_id}, 길드 이름 : [dd7b03]{GUtilCore.Literal(guild.guild_name)}[-], 길드 레벨 : [dd7b03]Lv .{guild.guild_level}[-], 길드 exp : [dd7b03]{guild.guild_exp}[-], 길드마스터 ID : [dd7b03]{guild.guild_master_char_id}[-]"
            );
        foreach (var building in side.guild_building_info_list)
            SetDebugLine("길드 건물정보", SetBuildingConditionInfo(building));
    }

    static string SetBuildingConditionInfo(GUILD_BUILDING_INFO building)
    {
        // Level 0 is looked up as level 1 to get a name and an entity, while the text below still
        // prints the real level.
        if (
            GExcelTableMgr.GuildBuildingTable.TryGetData((int)building.guild_building_type, Math.Max(1, building.guild_building_level))
            is not { } row
        )
            return "";
        var text = $"{GetLanguageText(row.Name)}, [dd7b03]Lv. {building.guild_building_level}, [-]";
        // HP needs both the monster row, for the maximum, and a HP entry among the building's
        // stats; if either is absent, name and level are returned alone.
        return
            GExcelTableMgr.EntityMonsterTable.TryGetData(row.EntityID) is { } body
            && building.stat_info_list.Find(stat => stat.stat_type == STAT_TYPE.HP) is { } health
            ? $"{text}HP : {SetBuildingTextHpColor(health.value, body.MaxHP)}"
            : text;
    }

    /// <summary>
    /// Colours by the share of health left: 0 of 100 is red, 25 of 100 gives 0.25 and is orange, 50
    /// of 100 is white. A share of exactly mTextWanningUnit still counts as orange.
    /// </summary>
    public static string SetBuildingTextHpColor(float cur, float max)
    {
        // A maximum of 0 also yields rate 0 and so the red colour, without dividing.
        var rate = cur == 0 || max == 0 ? 0 : cur / max;
        var color =
            rate == 0 ? "[d05546]"
            : rate <= mTextWanningUnit ? "[dd7b03]"
            : "[ffffff]";
        return string.Create(CultureInfo.InvariantCulture, $"{color}{cur} / {max}[-]");
    }
}
