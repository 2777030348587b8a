namespace Vandor.Client;

// Whom the account belongs to, changed while one plays.
public sealed partial class GameZoneScene
{
    static void Adopt(SERVICE_PROVIDER_INFO provider, string accountId)
    {
        // An answer that names nobody leaves things as they were.
        if (provider == null)
            return;
        LinkData.Adopt(provider, accountId);
        Records.Changed(eRecord.Account);
    }

    void RecvAck_LinkProvider_Game(PACKET_ACK_LINK_PROVIDER_GAME pkt)
    {
        if (Refused(pkt.result))
            return;
        Adopt(pkt.provider, pkt.account_id);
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
        if (!Refused(pkt.result))
            Adopt(pkt.provider, pkt.account_id);
    }

    void RecvAck_UnLinProvider_Game(PACKET_ACK_UNLINK_PROVIDER_GAME pkt)
    {
        if (!Refused(pkt.result))
            Adopt(pkt.provider, pkt.account_id);
    }

    void RecvAck_Delete_Provider_Game(PACKET_ACK_DELETE_PROVIDER_GAME pkt)
    {
        if (Refused(pkt.result))
            return;
        // Another guest of this machine keeps his key.
        if (UserDataMgr.myUserInfo.SelectProvide == SERVICE_PROVIDER.GUEST)
            LinkData.Guest = "";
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
    /// <summary>Where one says who he is.</summary>
    void CloseAccount();

    /// <summary>Both have heroes: one of them goes on.</summary>
    void AskWhichAccount(SERVICE_PROVIDER_INFO now, SERVICE_PROVIDER_INFO other, int check);

    /// <summary>Back to the title, as whoever the account belongs to now.</summary>
    void BeginAnew();
}
