#nullable enable
namespace Vandor.Client;

// Red dots of the guild windows.
public static partial class BadgeRules
{
    /// <summary>A building is finished, or resources are ready to harvest.</summary>
    [Badge(eBadgeType.Guild_Fort, eBadgeType.MenuGuild)]
    public static bool IsGuildFort() =>
        ConstGuild.IsGuild()
        && (
            GetMyCharInfo()._isBadgeGuildBuildingComplete
            || ConstGuild.IsHarvest(GUILD_BUILDING_TYPE.GUILD_BUILDING_GOLD_FOUNDRY)
            || ConstGuild.IsHarvest(GUILD_BUILDING_TYPE.GUILD_BUILDING_AETHER_REFINERY)
        );

    /// <summary>A player asks to join the guild, and my hero has the right to answer.</summary>
    [Badge(eBadgeType.Guild_Member, eBadgeType.MenuGuild)]
    public static bool IsGuildAsked() =>
        ConstGuild.GetJoinRequestedList().Count > 0
        && ConstGuild.GetMyAuthorizeByType(GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_ASK_JOIN_REQUEST);

    /// <summary>A cooperative mission has a reward to claim. The guild's record counts these missions, not the hero's.</summary>
    [Badge(eBadgeType.Guild_Mission_Cooperate, eBadgeType.Guild_Mission, eBadgeType.MenuGuild)]
    public static bool GetIsCompleteGuildMissionCooperate() => ConstGuild.IsRewardWaiting(eGuildUnlockContentsType.GuildCooperativeMission);
}
