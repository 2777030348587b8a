namespace Vandor.Client;

// What can be asked of another player, wherever he was tapped.
public static partial class ConstSocial
{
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

    /// <summary>False when my party has no room for him.</summary>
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

    /// <summary>Nothing more is heard of him, once I have said yes.</summary>
    public static void AskToBlock(long charId, string name) =>
        GameMsgCore.Ask(
            GetLanguageText("UI_System_Notice"),
            StringFormatKey("UI_Setting_Social_Block_Confirm", GUtilCore.Literal(name)),
            () => GamePacket.instance.SendReq_AddBlockPlayer(charId, "")
        );

    /// <summary>Whoever waits for a dungeon is asked first: a duel takes him out of that.</summary>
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
