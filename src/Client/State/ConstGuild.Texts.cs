/*
 * Turns a guild log entry into one line of text in the player's language. ChangeGuildLogToString
 * picks a language key by log type and reads the entry's two numbers as that type needs them: as
 * ids, levels, codes or plain amounts. Small codes become words through Word, and ids become names
 * through the table lookups at the end. Line, directly or through About and By, then fills the
 * template. A missing object name empties the whole line, while an unknown code only leaves its
 * own place blank.
 */
#nullable enable
using System.Globalization;

namespace Vandor.Client;

// Texts for guild log entries and their codes.
public static partial class ConstGuild
{
    /// <summary>
    /// The code is the position in the list of keys, so the order of the arguments in the callers
    /// below is part of the data format. Negative codes and codes past the end give an empty text
    /// instead of an exception.
    /// </summary>
    static string Word(int code, params ReadOnlySpan<string> keys) => code >= 0 && code < keys.Length ? GetLanguageText(keys[code]) : "";

    public static string GetGuildDelegateMaster(GUILD_MASTER_DELEGATION_TYPE type) =>
        Word(
            (int)type,
            "",
            "UI_Guild_Log_MasterDelegation_Reason1",
            "UI_Guild_Log_MasterDelegation_Reason2",
            "UI_Guild_Log_MasterDelegation_Reason3"
        );

    /// <summary>
    /// Codes start at 0 here: 0 is deletion, 1 addition and 2 modification. The other lists have
    /// their first real word at 1.
    /// </summary>
    public static string GetNotifiyChangeString(int type) =>
        Word(type, "UI_CommonText_Delete", "UI_CommonText_Add", "UI_CommonText_Modification");

    public static string GetGuioldJoinTypeString(int type) => Word(type, "", "UI_Guild_JoiningRequest", "UI_CommonText_Invite");

    public static string GetGuildExitTypeString(int type) => Word(type, "", "UI_CommonText_Leave", "UI_Guild_Member_KickOut");

    public static string GetGuildRecommendTypeString(GUILD_RECOMMEND_TYPE gradeType) =>
        Word(
            (int)gradeType,
            "",
            "UI_Guild_Filter_Recommend",
            "UI_Guild_Filter_HighRanking",
            "UI_Guild_JoinType_Free",
            "UI_Guild_Filter_Requested"
        );

    /// <summary>Text of a guild log entry; empty if an id in it is unknown.</summary>
    public static string ChangeGuildLogToString(GUILD_LOG_INFO logInfo)
    {
        var (name, target) = (logInfo.name ?? "", logInfo.target_name ?? "");
        var (value1, value2) = (logInfo.value_1, logInfo.value_2);
        // The same two numbers serve as table ids or codes in some cases and as printed amounts in
        // others. Lookups use the int copies, while the texts mostly get the values as they came.
        var (id, level) = ((int)value1, (int)value2);
        switch (logInfo.log_type)
        {
            case GUILD_LOG_TYPE.GUILD_LOG_INCREASE_LEVEL:
                return Line("UI_Guild_Log_LevelUp", value1);
            case GUILD_LOG_TYPE.GUILD_LOG_START_BUILD:
                return About(BuildingName(id)!, "UI_Guild_Log_BuildStart", value2);
            case GUILD_LOG_TYPE.GUILD_LOG_END_BUILD:
                return About(BuildingName(id)!, "UI_Guild_Log_BuildEnd", value2);
            case GUILD_LOG_TYPE.GUILD_LOG_DELEGATE_MASTER:
                return Line("UI_Guild_Log_MasterDelegation", name, target, GetGuildDelegateMaster((GUILD_MASTER_DELEGATION_TYPE)id));
            case GUILD_LOG_TYPE.GUILD_LOG_CHANGE_INTRODUCE:
                return Line("UI_Guild_Log_InfoEditing", name);
            case GUILD_LOG_TYPE.GUILD_LOG_CHANGE_JOIN_REQUIREMENT:
                // The first number goes through GetShowLevel before it is printed; the second is
                // printed as it is.
                return Line("UI_Guild_Log_Requirement", name, GUtilCore.GetShowLevel(id), value2);
            case GUILD_LOG_TYPE.GUILD_LOG_CHANGE_ASK_JOIN_REQUEST:
                return Line(
                    "UI_Guild_Log_JoiningType",
                    name,
                    GetLanguageText(id == 1 ? "UI_Guild_JoinType_Free" : "UI_Guild_JoinType_NeedApproval")
                );
            case GUILD_LOG_TYPE.GUILD_LOG_CHANGE_MARK:
                return Line("UI_Guild_Log_MarkEditing", name);
            case GUILD_LOG_TYPE.GUILD_LOG_CHANGE_NOTIFICATION:
                return Line("UI_Guild_Log_NotificationEditing", name, GetNotifiyChangeString(id));
            case GUILD_LOG_TYPE.GUILD_LOG_APPOINTMENT_MEMBER:
                // Both numbers are grades here, and the template receives them in the order
                // value_1, value_2.
                return Line(
                    "UI_Guild_Log_MemberAppointment",
                    name,
                    target,
                    GetMyGuildGradeNameByGradeType((GUILD_MEMBER_GRADE_TYPE)id),
                    GetMyGuildGradeNameByGradeType((GUILD_MEMBER_GRADE_TYPE)level)
                );
            case GUILD_LOG_TYPE.GUILD_LOG_CLEARE_MISSION_PERSONAL:
                return By(name, MissionName(id)!, "UI_Guild_Log_PersonalMission", value2);
            case GUILD_LOG_TYPE.GUILD_LOG_CLEARE_MISSION_COOPERATIVE:
                return About(MissionName(id)!, "UI_Guild_Log_CooperativeMission", value2);
            case GUILD_LOG_TYPE.GUILD_LOG_CLEARE_GUILD_DUNGEON:
                return About(ZoneName(id)!, "UI_Guild_Log_GuildRaidClear");
            case GUILD_LOG_TYPE.GUILD_LOG_JOIN:
                return Line("UI_Guild_Log_Join", name, GetGuioldJoinTypeString(id));
            case GUILD_LOG_TYPE.GUILD_LOG_LEAVE:
                return Line("UI_Guild_Log_Quit", name, GetGuildExitTypeString(id));
            case GUILD_LOG_TYPE.GUILD_LOG_BUY_SHOP_ITEM:
                return By(name, GExcelTableMgr.GoodsTable.TryGetData(id)?.Name!, "UI_Guild_Log_ShopBuying", value2);
            case GUILD_LOG_TYPE.GUILD_LOG_CREATE:
                return Line("UI_Guild_Log_Create", name);
            case GUILD_LOG_TYPE.GUILD_LOG_RAID_CREATE:
                return About(ZoneName(id)!, "UI_Guild_Log_GuildRaidCreate");
            case GUILD_LOG_TYPE.GUILD_LOG_RAID_COMPLETE:
                // Here value_2 is the outcome, not a level: 1 means cleared, anything else failed.
                // The cleared text is the one also used for the guild dungeon.
                return About(ZoneName(id)!, level == 1 ? "UI_Guild_Log_GuildRaidClear" : "UI_Guild_Log_GuildRaidFail");
            case GUILD_LOG_TYPE.GUILD_LOG_START_HALIDOM_CRAFT:
                // The second number is used twice, as the level in the lookup and as a printed
                // value. With value_1 = 5 and value_2 = 3, row (5, 3) gives the name for {1}, and
                // 3 fills {2}.
                return By(name, Relic(id, level)?.Name!, "UI_Guild_Log_BasicHalidom_CraftStart", value2);
            case GUILD_LOG_TYPE.GUILD_LOG_END_HALIDOM_CRAFT:
                return About(Relic(id, level)?.Name!, "UI_Guild_Log_BasicHalidom_CraftEnd", value2);
            case GUILD_LOG_TYPE.GUILD_LOG_START_SPECIAL_HALIDOM_CRAFT:
                // Special relics are looked up at level 1, so value_2 plays no part.
                return By(name, Relic(id, 1)?.Name!, "UI_Guild_Log_SpecialHalidom_CraftStart");
            case GUILD_LOG_TYPE.GUILD_LOG_END_SPECIAL_HALIDOM_CRAFT:
                // The row is checked here rather than in About, because DestructTime is read from
                // it before About is called.
                return Relic(id, 1) is { } made
                    ? About(made.Name, "UI_Guild_Log_SpecialHalidom_CraftEnd", ChangeTimeSecToTwoString(made.DestructTime))
                    : "";
            case GUILD_LOG_TYPE.GUILD_LOG_EXPIRED_HALIDOM:
                return About(Relic(id, 1)?.Name!, "UI_Guild_Log_Halidom_Expired");
            case GUILD_LOG_TYPE.GUILD_LOG_START_REPAIR_BUILDING:
                if (GetGuildBuildingInfo((GUILD_BUILDING_TYPE)id) is not { } hurt)
                    return "";
                // The log keeps the entry after the repair, when no time is left.
                var left = GTimeMgr.SecondsUntil(hurt.repair_complete_time);
                // The text depends on the moment of the call: with 90 seconds left it includes the
                // remaining time, at 0 or below it uses the key without one. A text kept for later
                // therefore goes out of date.
                return left > 0
                    ? About(BuildingName(id)!, "UI_Guild_Log_RepairBuilding_Start", ChangeTimeSecToTwoString(left))
                    : About(BuildingName(id)!, "UI_Guild_Log_RepairBuilding_Past");
            case GUILD_LOG_TYPE.GUILD_LOG_END_REPAIRBUILDING:
                return Line("UI_Guild_Log_RepairBuilding_End", name);
            case GUILD_LOG_TYPE.GUILD_LOG_GAIN_RESOURCE_GUILD_WARFARE:
                return Line("UI_GuildWar_BattleLog_Rape_the_GuildMaterial", name, value1, value2);
            case GUILD_LOG_TYPE.GUILD_LOG_LOSE_RESOURCE_GUILD_WARFARE:
                return Line("UI_GuildWar_BattleLog_Loss_of_GuildMaterial", name, value1, value2);
            case GUILD_LOG_TYPE.GUILD_LOG_KILL_PLAYER_GUILD_WARFARE:
                return Line("UI_GuildWar_BattleLog_Hunt_enemy_Guild_member", value1, value2);
            case GUILD_LOG_TYPE.GUILD_LOG_DESTROY_BUILDING_GUILD_WARFARE:
                return Line("UI_GuildWar_BattleLog_destroy_enemy_Guildbuildings", value1, value2);
            case GUILD_LOG_TYPE.GUILD_LOG_WARFARE_RESULT_TIE:
                return Line("UI_GuildWar_BattleLog_Result_Tie", name);
            case GUILD_LOG_TYPE.GUILD_LOG_WARFARE_RESULT_DEFAULT_WIN:
                return Line("UI_Guild_Log_Plunder_NoDicision", value1, value2);
            default:
                // A log type without a case gives an empty line and a warning, so a new type needs
                // a case above.
                GLog.LogWarning("정의되지 않은 로그타입");
                return "";
        }
    }

    /// <summary>
    /// Values fill the placeholders in order: About puts the object at {0} and By puts the player
    /// at {0} and the object at {1}, with further values after them. A template that asks for more
    /// values than it gets makes string.Format throw. The particles are fitted last, since they
    /// depend on the words that were filled in.
    /// </summary>
    static string Line(string key, params object[] values) =>
        KoreanParticles.Fit(string.Format(CultureInfo.InvariantCulture, GetLanguageText(key), values));

    /// <summary>Log line that begins with the name of an object; empty if the object is unknown.</summary>
    static string About(string thing, string key, params object[] more) =>
        string.IsNullOrEmpty(thing) ? "" : Line(key, [GetLanguageText(thing), .. more]);

    /// <summary>Log line that begins with a player's name, followed by the name of an object; empty if the object is unknown.</summary>
    static string By(string name, string thing, string key, params object[] more) =>
        string.IsNullOrEmpty(thing) ? "" : Line(key, [name, GetLanguageText(thing), .. more]);

    /// <summary>
    /// Returns a language key, not finished text; About translates it. The name comes from the
    /// level 1 row whatever level the building has, and null for an unknown type makes About return
    /// an empty line.
    /// </summary>
    static string? BuildingName(int type) => GExcelTableMgr.GuildBuildingTable.TryGetData(type, 1)?.Name;

    static string? MissionName(int id) => GExcelTableMgr.MissionTable.TryGetData(id)?.Name;

    static string? ZoneName(int id) => GExcelTableMgr.ZoneTable.TryGetData(id)?.Name;

    /// <summary>
    /// Id and level together select the row, so a known id with a level that has no row gives null
    /// as well.
    /// </summary>
    static TData_GuildHalidom? Relic(int id, int level) => GExcelTableMgr.GuildHalidom.TryGetData(id, level);
}
