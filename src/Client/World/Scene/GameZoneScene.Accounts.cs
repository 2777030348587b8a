namespace Vandor.Client;

// Answers about the account: linking it to a login provider and deleting it during the session.
public sealed partial class GameZoneScene
{
    static void Adopt(SERVICE_PROVIDER_INFO provider, string accountId)
    {
        // The player then stays signed in as he was.
        if (provider == null)
            return;
        LinkData.Adopt(provider, accountId);
        Records.Changed(eRecord.Account);
    }

    void RecvAck_LinkProvider_Game(PACKET_ACK_LINK_PROVIDER_GAME pkt)
    {
        if (Refused(pkt.result))
            return;
        Adopt(pkt.provider ?? LinkData.Last, pkt.account_id);
        Screen.CloseAccount();
    }

    void RecvAck_OverlapProvider_Game(PACKET_ACK_OVERLAP_PROVIDER_GAME pkt)
    {
        Screen.CloseAccount();
        Screen.AskWhichAccount(pkt.now_provider, pkt.new_provider, pkt.check_provider);
    }

    void RecvAck_SelectProvider_Game(PACKET_ACK_SELECT_PROVIDER_GAME pkt)
    {
        if (Refused(pkt.result))
            return;
        Adopt(pkt.provider, pkt.account_id);
        Screen.BeginAnew();
    }

    void RecvAck_OverwriteProvider_Game(PACKET_ACK_OVERWRITE_PROVIDER_GAME pkt)
    {
        if (pkt.result == 0)
            Adopt(pkt.provider, pkt.account_id);
        else
            GLog.Log("OverWrite");
    }

    void RecvAck_UnLinProvider_Game(PACKET_ACK_UNLINK_PROVIDER_GAME pkt)
    {
        if (!Refused(pkt.result))
            Adopt(pkt.provider ?? new() { service_provider = SERVICE_PROVIDER.GUEST }, pkt.account_id);
    }

    void RecvAck_Delete_Provider_Game(PACKET_ACK_DELETE_PROVIDER_GAME pkt)
    {
        if (Refused(pkt.result))
            return;
        LinkData.ForgetGuest(UserDataMgr.myUserInfo.AccountID);
        LinkData.SignOut();
        GameMsgCore.instance.Show_GameMsgBoxKey(
            "UI_System_Notice",
            "GameMsgNotice_AccountDeleteSuccess",
            eMsgBoxType.Ok,
            (_, _) => Screen.BeginAnew()
        );
    }
}

public partial interface IScreen
{
    /// <summary>Closes the window for linking the account.</summary>
    void CloseAccount();

    /// <summary>Asks the player which account to keep, since both have heroes.</summary>
    void AskWhichAccount(SERVICE_PROVIDER_INFO now, SERVICE_PROVIDER_INFO other, int check);

    /// <summary>Returns to the title screen, where the changed account signs in.</summary>
    void BeginAnew();
}
