#nullable enable
namespace Vandor.Client;

// Requests to another player: party, friendship, guild, duel and so on.
public static partial class ConstSocial
{
    /// <summary>Row of UISubCategory that unlocks the guild.</summary>
    const int GuildMenu = 90;

    /// <summary>Buttons in the popup about another player, by their layout names: whether each is shown, and the reason if it can't be used
    /// now.</summary>
    public static (string Button, bool IsShown, string? Why)[] WhatToAsk(long charId, bool online, long partyId, long guildId)
    {
        var isOther = charId != GetMyCharInfo()._charId;
        var friend = GetFriendInfoByCharID(charId);
        var isFellow = ConstParty.IsMyPartyMember(charId);
        var isLeader = ConstParty.IsParty() && ConstParty.IsMyPartyLeader(GetMyCharInfo()._charId);
        var here = GExcelTableMgr.ZoneTable.TryGetData(GetCurrentZoneID());
        var away = WhyAway(charId, online);
        string? Young(int level) => GetMyCharInfo()._level >= level ? null : StringFormatKey("UI_Item_Level", level);
        return
        [
            ("btn_whisper", isOther, away),
            ("btn_warp", isOther, away ?? Young((int)ConstDataMgr.GetDesignerConfigValue("TeleportOpenCharacterLevel", 0))),
            ("btn_ask_friend", isOther && friend == null, null),
            ("btn_remove_friend", isOther && friend?.friend_state == FRIEND_INFO.FRIEND_STATE.FRIEND, null),
            ("btn_join_party", isOther && !ConstParty.IsParty() && partyId > 0, null),
            // A hero without a party founds one by inviting another.
            (
                "btn_invite_party",
                isOther && here is { PartySearchZone: 1 } && partyId == 0 && !isFellow && (isLeader || !ConstParty.IsParty()),
                away
            ),
            ("btn_give_party_leader", isOther && isLeader && isFellow, null),
            ("btn_kick_member", isOther && isLeader && isFellow && ConstParty.IsAbleKickMember(), null),
            (
                "btn_join_guild",
                isOther && GetCurrentGuildID() == 0 && guildId > 0,
                ConstGuild.IsRequestedGuild(guildId) ? GetLanguageText("UI_Why_GuildAsked") : null
            ),
            (
                "btn_invite_guild",
                isOther
                    && GetCurrentGuildID() > 0
                    && guildId <= 0
                    && ConstGuild.GetMyAuthorizeByType(GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_INVITE),
                away ?? Young(GExcelTableMgr.UISubCategoryTable.TryGetData(GuildMenu)?.UnlockLevel ?? 0)
            ),
            ("btn_block_player", isOther && !GetMyCharInfo().IsTargetExistBlockList(charId), null),
        ];
    }

    /// <summary>The reason why an offline player can't be asked; null if he is online. A friend's record is always current, while <paramref
    /// name="wasOnline"/> is as old as the popup.</summary>
    public static string? WhyAway(long charId, bool wasOnline) =>
        (GetFriendInfoByCharID(charId) is { } friend ? friend.logout_time == 0 : wasOnline)
            ? null
            : GetLanguageText("GameMsgNotice_TargetOffline");

    public static void AskFriend(long charId, string name)
    {
        if (GetFriendInfoByCharID(charId) != null)
            GameMsgCore.Notice("GameMsgNotice_Friend_RequestError");
        else if (HasEnoughFriends)
            GameMsgCore.Notice("GameMsgNotice_Friend_OwnFriendsMax");
        else
        {
            GamePacket.instance.SendReq_AskFriend(charId);
            GameMsgCore.Notice("GameMsgNotice_Friend_SendRequest", GUtilCore.Literal(name));
        }
    }

    /// <summary>Invites a player to my party. Returns false if the party is full.</summary>
    public static bool InviteToParty(string name)
    {
        if (ConstParty.IsPartyFull())
        {
            GameMsgCore.Notice("GameMsgNotice_Party_Max");
            return false;
        }
        GamePacket.instance.SendReq_InviteParty(name);
        GameMsgCore.Notice("GameMsgNotice_Party_SendInvite", GUtilCore.Literal(name));
        return true;
    }

    public static void InviteToGuild(string name)
    {
        GamePacket.instance.SendReq_InviteGuild(name);
        GameMsgCore.Notice("GameMsgNotice_Guild_SendInvite", GUtilCore.Literal(name));
    }

    /// <summary>Blocks a player after a confirmation.</summary>
    public static void AskToBlock(long charId, string name) =>
        GameMsgCore.Ask(
            GetLanguageText("UI_System_Notice"),
            StringFormatKey("UI_Setting_Social_Block_Confirm", GUtilCore.Literal(name)),
            () => GamePacket.instance.SendReq_AddBlockPlayer(charId, "")
        );

    /// <summary>Invites a player to a duel. If a dungeon search is running, the player has to confirm, because the duel ends it.</summary>
    public static void InviteDuel(long charId, string name)
    {
        if (ConstDungeon.GetDungeonSearchingCount() < 1)
        {
            GamePacket.instance.SendReq_InviteDuel(charId, name);
            return;
        }
        GameMsgCore.Ask(
            GetLanguageText("UI_UserInfo_DuelRequest"),
            StringFormatKey("UI_Desc_Duel_SendRequest_ExitAlert", GUtilCore.Literal(name)),
            () => GamePacket.instance.SendReq_InviteDuel(charId, name)
        );
    }
}
