/*
 * Answers questions about the hero's guild from the record in GetMyCharInfo()._guildInfo, which is
 * read anew on each call, so results follow that record without a refresh step. The state declared
 * here is the list of join requests and the flag for its next page, which the two Forget methods
 * reset. Rights are decided in two steps: the hero's own member entry gives a rank, and the rank
 * is compared with the lowest rank that a right allows. Missions pass through IsGuildUnlock first
 * and are then sorted by progress, so that callers can judge a whole list by its first entry.
 */
#nullable enable
namespace Vandor.Client;

/// <summary>Rules about my hero's guild, its members and their rights. Without a guild the methods return empty values.</summary>
public static partial class ConstGuild
{
    /// <summary>Guilds that I have asked to join, as far as this client knows.</summary>
    public static List<long> mRequestedGuildIdList { get; private set; } = [];

    /// <summary>Whether the next page of the guild list will bring the complete list of my join requests.</summary>
    public static bool IsRequestListAsked { get; set; }

    // The answer was lost with the session, and the next answer belongs to another request.
    static void ForgetSession() => IsRequestListAsked = false;

    static void ForgetHero()
    {
        // A new list is assigned instead of clearing the old one, because SetRequestedGuildList
        // may have stored a list that its caller still holds.
        mRequestedGuildIdList = [];
        ResetWar();
    }

    // ---- Guild record

    public static GUILD_INFO GetMyGuildInfo() => GetMyCharInfo()._guildInfo;

    public static GUILD_WARFARE_INFO GetMyGuildWarInfo() => GetMyGuildInfo().guild_warfare_info;

    /// <summary>
    /// Gives 0 when the record has no basic info, so a level of 0 can mean "no guild".
    /// </summary>
    public static int GetGuildLevel() => GetMyGuildInfo().guild_basic_info?.guild_level ?? 0;

    /// <summary>
    /// Null means that the guild's record has no entry for this building type, which differs from
    /// an entry at level 0; IsGuildUnlock depends on the difference.
    /// </summary>
    public static GUILD_BUILDING_INFO? GetGuildBuildingInfo(GUILD_BUILDING_TYPE type) =>
        GetMyGuildInfo().guild_building_info_list.Find(building => building.guild_building_type == type);

    public static long GetGuildGold() => GetMyGuildInfo().guild_currency_info?.guild_gold ?? 0;

    public static long GetGuildDarkAether() => GetMyGuildInfo().guild_currency_info?.guild_dark_aether ?? 0;

    public static long GetGuildGoldHarvestAmount() => GetMyGuildInfo().guild_currency_info?.guild_gold_harvest_amount ?? 0;

    public static long GetGuildDarkAetherHarvestAmount() => GetMyGuildInfo().guild_currency_info?.guild_aether_harvest_amount ?? 0;

    /// <summary>
    /// Takes any level, not just the guild's current one. A level without a table row gives 0, so
    /// check the result before dividing by it.
    /// </summary>
    public static long GetGuildCurrentMaxExp(int level) => GExcelTableMgr.GuildLevel.GetData(level)?.RequireExp ?? 0;

    public static GUILD_JOIN_REQUIREMENT_INFO GetGuildJoinRequirementInfo() => GetMyGuildInfo().guild_join_requirement_info;

    /// <summary>
    /// Copies the three values into the caller's object, so a window can edit them without changing
    /// the guild's record. If the guild has no requirement record, the object keeps the values it
    /// came with.
    /// </summary>
    public static void CopyJoinGuildRequirement(GUILD_JOIN_REQUIREMENT_INFO info)
    {
        if (GetGuildJoinRequirementInfo() is { } mine)
            (info.auto_join, info.min_level, info.min_power) = (mine.auto_join, mine.min_level, mine.min_power);
    }

    // ---- Members

    public static bool IsGuild() => GetMyGuildInfo().guild_basic_info is { guild_id: > 0 };

    /// <summary>
    /// Without basic info the left side is null, and null equals no id, so the answer is false even
    /// for a charId of 0.
    /// </summary>
    public static bool IsGuildMaster(long charId) => GetMyGuildInfo().guild_basic_info?.guild_master_char_id == charId;

    /// <summary>When servers were merged, duplicate guild names got a '#'. The guild master has to choose a new name.</summary>
    public static bool IsMustGuildReName() => GetMyGuildInfo().guild_basic_info?.guild_name?.Contains('#') ?? false;

    public static bool IsMyGuildMember(long charId) => GetGuildMember(charId) != null;

    public static GUILD_MEMBER_INFO? GetGuildMember(long charId) =>
        GetMyGuildInfo().guild_member_info_list.Find(member => member.char_id == charId);

    /// <summary>
    /// Counts online and offline members alike.
    /// </summary>
    public static int GetGuildGradeMemberCount(GUILD_MEMBER_GRADE_TYPE type) =>
        GetMyGuildInfo().guild_member_info_list.Count(member => member.grade_type == type);

    /// <summary>Members who are online or offline, highest rank first.</summary>
    public static List<GUILD_MEMBER_INFO> GetGuildMemberListByOnline(bool isOnline) =>
        [.. GetMyGuildInfo().guild_member_info_list.Where(member => member.online == isOnline).OrderBy(member => member.grade_type)];

    /// <summary>Join requests, newest first.</summary>
    public static List<GUILD_JOIN_REQUEST_PLAYER_INFO> GetJoinRequestedList() =>
        [.. GetMyGuildInfo().guild_join_request_player_info_list.OrderByDescending(request => request.request_time)];

    // ---- Ranks and rights

    public static GUILD_MEMBER_GRADE_TYPE GetMyGuildGradeType() => GetGuildMember(GetMyCharInfo()._charId)?.grade_type ?? 0;

    /// <summary>
    /// A smaller rank number means a higher rank, with the guild master at 1. A right with
    /// min_grade_type 3 is therefore granted to ranks 1, 2 and 3 and refused to rank 4. Rank 0
    /// means that the hero is not in the member list; it needs its own check because 0 would pass
    /// the comparison for every right. A right that is missing from the list is refused.
    /// </summary>
    public static bool GetMyAuthorizeByType(GUILD_MEMBER_GRADE_AUTHORIZE_TYPE type) =>
        GetMyGuildInfo().guild_member_grade_authorize_info_list.Find(right => right.authorize_type == type) is { } right
        && GetMyGuildGradeType() != 0
        && right.min_grade_type >= GetMyGuildGradeType();

    /// <summary>
    /// Uses the same comparison as GetMyAuthorizeByType, but for a given rank: rank 2 gets the
    /// rights whose min_grade_type is 2 or more, and not those reserved for rank 1.
    /// </summary>
    public static List<GUILD_MEMBER_GRADE_AUTHORIZE_TYPE> GetAuthorizeList(GUILD_MEMBER_GRADE_TYPE type) =>
        [
            .. GetMyGuildInfo()
                .guild_member_grade_authorize_info_list.Where(right => right.min_grade_type >= type)
                .Select(right => right.authorize_type),
        ];

    /// <summary>
    /// The index is the numeric value of GUILD_MEMBER_GRADE_AUTHORIZE_TYPE, so the order must match
    /// that enum. Entry 0 only fills the place of value 0, which GetGuildAuthTypeToString rejects
    /// before it reads the array.
    /// </summary>
    static readonly string[] RightNames =
    [
        null!,
        "UI_Guild_Member_MasterDelegation_Title",
        "UI_Guild_Member_Grade_MemberAuthorize_Title",
        "UI_Guild_Member_Grade_Name_Title",
        "UI_Guild_Member_Authority_MarkEditing",
        "UI_Guild_Member_Authority_FortManagement",
        "UI_Guild_Member_Authority_HalidomCrafting",
        "UI_Guild_Member_Authority_JoinRequirement",
        "UI_Guild_Member_Authority_InfoEditing",
        "UI_Guild_Member_Authority_NotificationEditing",
        "UI_Guild_Member_Authority_MemberAppointment",
        "UI_Guild_Member_Authority_KickOut",
        "UI_Guild_Member_Authority_JoinRequestManaging",
        "UI_Guild_Member_Authority_GuildRaidRequest",
        "UI_GuildWar_Join_War",
        "UI_Guild_Member_Authority_Inviting",
    ];

    public static string GetGuildAuthTypeToString(GUILD_MEMBER_GRADE_AUTHORIZE_TYPE type)
    {
        // With 16 entries, values 1 to 15 are looked up. Anything else is logged and gives an
        // empty text instead of an index exception.
        if ((int)type > 0 && (int)type < RightNames.Length)
            return GetLanguageText(RightNames[(int)type]);
        GLog.LogWarning("정의되지 길드권한");
        return "";
    }

    /// <summary>For each rank: the default name, the colour on labels, and the colour in short lists.</summary>
    static readonly (string Name, string Color, string SmallColor)[] Grades =
    [
        ("", "[ffffff]", "[ffffff]"),
        ("UI_Guild_Member_Master", "[dd7b03]", "[ffc529]"),
        ("UI_Guild_Member_Grade1", "[ed65fa]", "[dd7b03]"),
        ("UI_Guild_Member_Grade2", "[64f077]", "[38cbfb]"),
        ("UI_Guild_Member_Grade3", "[38cbfb]", "[ed65fa]"),
        ("UI_Guild_Member_Grade4", "[ffffff]", "[64f077]"),
    ];

    /// <summary>
    /// The cast to uint turns a negative value into a very large one, so a single comparison
    /// catches both ends. Ranks 1 to 5 have their own entry; others get entry 0, with no name and
    /// white.
    /// </summary>
    static (string Name, string Color, string SmallColor) GradeOf(GUILD_MEMBER_GRADE_TYPE type) =>
        (uint)type < Grades.Length ? Grades[(int)type] : Grades[0];

    public static GUILD_MEMBER_GRADE_NAME_INFO? GetGuildGradeNameInfoByGradeType(GUILD_MEMBER_GRADE_TYPE gradeType) =>
        GetMyGuildInfo().guild_member_grade_name_info_list.Find(name => name.grade_type == gradeType);

    public static string GetMyGuildGradeNameByGradeType(GUILD_MEMBER_GRADE_TYPE gradeType) =>
        GetOtherGuildGradeNameByGradeType(GetMyGuildInfo().guild_member_grade_name_info_list, gradeType);

    /// <summary>The guild's own name for a rank, or the default name.</summary>
    public static string GetOtherGuildGradeNameByGradeType(
        List<GUILD_MEMBER_GRADE_NAME_INFO> gradeInfoList,
        GUILD_MEMBER_GRADE_TYPE gradeType
    ) =>
        gradeInfoList?.Find(name => name.grade_type == gradeType) is { } own
            ? GUtilCore.Literal(own.grade_name)
            : GetLanguageText(GradeOf(gradeType).Name);

    public static void SetGuildGradeNameLabel(Label label, GUILD_MEMBER_GRADE_TYPE type)
    {
        // The label keeps its old text when the hero has no guild. The closing [-] ends the
        // colour, so text appended later is not tinted.
        if (label != null && IsGuild())
            label.Text = $"{GradeOf(type).Color}{GetMyGuildGradeNameByGradeType(type)}[-]";
    }

    /// <summary>
    /// Not interchangeable with the colour in SetGuildGradeNameLabel: [dd7b03] marks rank 1 there
    /// but rank 2 here.
    /// </summary>
    public static string GetGuildGradeNameColor(GUILD_MEMBER_GRADE_TYPE type) => GradeOf(type).SmallColor;

    // ---- My join requests

    public static bool IsRequestedGuild(long guildID) => mRequestedGuildIdList.Contains(guildID);

    public static void AddRequestedGuild(long guildId)
    {
        // The check keeps an id from being added twice, which matters because Remove deletes just
        // the first match.
        if (!IsRequestedGuild(guildId))
            mRequestedGuildIdList.Add(guildId);
    }

    public static void RemoveRequestedGuild(long guildId) => mRequestedGuildIdList.Remove(guildId);

    public static void ClearRequestedGuild() => mRequestedGuildIdList.Clear();

    /// <summary>
    /// Stores the caller's list itself, not a copy, so later additions and removals here also
    /// change the list that the caller holds.
    /// </summary>
    public static void SetRequestedGuildList(List<long> guildIdList) => mRequestedGuildIdList = guildIdList;

    // ---- Name plates

    public static void RefreshPlayerHUDGuild()
    {
        foreach (var entity in NetObjectMgr.instance.objectCaching)
            if (entity.Is(out BasePlayer player))
                player.RefreshHUDbyGuild(player._charId == GetMyCharInfo()._charId);
        // The hero gets a call of its own, so the name plate is refreshed even if the object cache
        // does not contain the hero.
        if (GetCurrentPlayer().Is(out var me))
            me.RefreshHUDbyGuild(true);
    }

    // ---- Missions and unlocked content

    public static List<TData_Mission> GetGuildPersonalMissionList() =>
        MissionsOf(eGuildUnlockContentsType.GuildPersonalMission, eMissionCategoryType.GuildPersonalMission);

    /// <summary>
    /// The two arguments come from different enums and must name the same kind: the first selects
    /// the unlock rows, the second the mission rows.
    /// </summary>
    public static List<TData_Mission> GetGuildCooperativeMissionList() =>
        MissionsOf(eGuildUnlockContentsType.GuildCooperativeMission, eMissionCategoryType.GuildCooperativeMission);

    // Missions with a reward to claim come first, then completed ones, then those in progress.
    static List<TData_Mission> MissionsOf(eGuildUnlockContentsType content, eMissionCategoryType category) =>
        [
            .. GExcelTableMgr
                .MissionTable.arrayData.Where(row => row.MissionCategoryType == (int)category && IsGuildUnlock(content, row.MissionID))
                .OrderBy(row => ConstQuest.StateOf(row.MissionID, MissionInfoOf(row)!)),
        ];

    /// <summary>Whether a mission of this type has a reward to claim.</summary>
    public static bool IsRewardWaiting(eGuildUnlockContentsType kind)
    {
        var list = kind == eGuildUnlockContentsType.GuildPersonalMission ? GetGuildPersonalMissionList() : GetGuildCooperativeMissionList();
        // One look at the first entry is enough because MissionsOf sorts by state. States 0, 1, 2
        // give true; 1, 1, 2 give false, as does an empty list.
        return list.Count > 0 && ConstQuest.StateOf(list[0].MissionID, MissionInfoOf(list[0])!) == 0;
    }

    /// <summary>Progress of a mission: from the guild's record for cooperative missions, otherwise from my own.</summary>
    static MISSION_INFO? MissionInfoOf(TData_Mission row) =>
        row.MissionCategoryType == (int)eMissionCategoryType.GuildCooperativeMission
            ? GetGuildCooperativeMissionInfoByMissionID(row.MissionID)
            : GetGuildPersonMissionInfoByMissionID(row.MissionID);

    public static MISSION_INFO? GetGuildPersonMissionInfoByMissionID(int missionID) => ConstQuest.GetMissionInfoByMissionID(missionID);

    /// <summary>
    /// Null means that the guild's record has no entry for the mission; MissionsOf still lists it
    /// and passes the null on to ConstQuest.StateOf.
    /// </summary>
    public static MISSION_INFO? GetGuildCooperativeMissionInfoByMissionID(int missionID) =>
        GetMyGuildInfo().guild_mission_info_list.Find(info => info.mission_id == missionID);

    /// <summary>
    /// A missing table row arrives as null in the other overload, which treats it as locked.
    /// </summary>
    public static bool IsGuildUnlock(eGuildUnlockContentsType type, int ContentsID) =>
        IsGuildUnlock(GExcelTableMgr.GuildUnlock.TryGetData((int)type, ContentsID)!);

    public static bool IsGuildUnlock(TData_GuildUnlock guildUnlockData)
    {
        // The guild check is needed because GetGuildLevel gives 0 without a guild, which would
        // satisfy a row that requires level 0.
        if (guildUnlockData == null || !IsGuild())
            return false;
        // BuildingType 0 means that the guild's own level counts. A building that the guild lacks
        // counts as -1, so it fails even a required level of 0, while an existing building at
        // level 0 passes.
        var reached =
            guildUnlockData.BuildingType == 0
                ? GetGuildLevel()
                : GetGuildBuildingInfo((GUILD_BUILDING_TYPE)guildUnlockData.BuildingType)?.guild_building_level ?? -1;
        // Reaching the level is not enough: the content must also exist in its own table. A
        // content type without a case here stays locked, so a new enum value needs a case too.
        return reached >= guildUnlockData.BuildingLevel
            && (eGuildUnlockContentsType)guildUnlockData.ContentType switch
            {
                eGuildUnlockContentsType.GuildPersonalMission or eGuildUnlockContentsType.GuildCooperativeMission =>
                    GExcelTableMgr.MissionTable.IsValidData(guildUnlockData.ContentID),
                eGuildUnlockContentsType.GuildCraft => GExcelTableMgr.CraftRecipeTable.IsValidData(guildUnlockData.ContentID),
                _ => false,
            };
    }
}

/// <summary>
/// The numeric values are the first key of the GuildUnlock table and are compared with its
/// ContentType column, so inserting or reordering names would select the wrong rows.
/// </summary>
public enum eGuildUnlockContentsType
{
    None,
    GuildPersonalMission,
    GuildCooperativeMission,
    GuildCraft,
}
