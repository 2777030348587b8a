#nullable enable
namespace Vandor.Client;

// What waits in the player's guild.
public static partial class BadgeRules
{
    /// <summary>Something has been finished there, or waits for the harvest.</summary>
    [Badge(eBadgeType.Guild_Fort, eBadgeType.MenuGuild)]
    public static bool IsGuildFort() =>
        ConstGuild.IsGuild()
        && (
            GetMyCharInfo()._isBadgeGuildBuildingComplete
            || ConstGuild.IsHarvest(GUILD_BUILDING_TYPE.GUILD_BUILDING_GOLD_FOUNDRY)
            || ConstGuild.IsHarvest(GUILD_BUILDING_TYPE.GUILD_BUILDING_AETHER_REFINERY)
        );

    /// <summary>Somebody asks to join, and the player may answer.</summary>
    [Badge(eBadgeType.Guild_Member, eBadgeType.MenuGuild)]
    public static bool IsGuildAsked() =>
        ConstGuild.GetJoinRequestedList().Count > 0
        && ConstGuild.GetMyAuthorizeByType(GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_ASK_JOIN_REQUEST);

    /// <summary>The guild itself keeps what all of it do together.</summary>
    [Badge(eBadgeType.Guild_Mission_Cooperate, eBadgeType.Guild_Mission, eBadgeType.MenuGuild)]
    public static bool IsCommonGoalReached() => ConstGuild.IsRewardWaiting((eGuildUnlockContentsType)2);
}
