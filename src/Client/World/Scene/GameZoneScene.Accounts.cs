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
        if (GameUIWndMgr.instance != null)
            GameUIWndMgr.instance.WindowRefresh();
    }

    void RecvAck_LinkProvider_Game(PACKET_ACK_LINK_PROVIDER_GAME pkt)
    {
        PopupSendAsk.Show(false);
        if (Refused(pkt.result))
            return;
        Adopt(pkt.provider, pkt.account_id);
        MainUIWnd.instance.GPGSMenuCheckActive();
        LoginUI.RemoveUI("OfficialAccountUI", isScene: false);
    }

    void RecvAck_OverlapProvider_Game(PACKET_ACK_OVERLAP_PROVIDER_GAME pkt)
    {
        PopupSendAsk.Show(false);
        LoginUI.RemoveUI("OfficialAccountUI", isScene: false);
        LoginUI.ShowOverlap(pkt.now_provider, pkt.new_provider, pkt.check_provider);
    }

    void RecvAck_SelectProvider_Game(PACKET_ACK_SELECT_PROVIDER_GAME pkt)
    {
        PopupSendAsk.Show(false);
        if (Refused(pkt.result))
            return;
        Adopt(pkt.provider, pkt.account_id);
        LoginUI.BeginAnew();
    }

    void RecvAck_OverwriteProvider_Game(PACKET_ACK_OVERWRITE_PROVIDER_GAME pkt)
    {
        PopupSendAsk.Show(false);
        if (!Refused(pkt.result))
            Adopt(pkt.provider, pkt.account_id);
    }

    void RecvAck_UnLinProvider_Game(PACKET_ACK_UNLINK_PROVIDER_GAME pkt)
    {
        PopupSendAsk.Show(false);
        if (!Refused(pkt.result))
            Adopt(pkt.provider, pkt.account_id);
    }

    void RecvAck_Delete_Provider_Game(PACKET_ACK_DELETE_PROVIDER_GAME pkt)
    {
        PopupSendAsk.Show(false);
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
            (_, _) => LoginUI.BeginAnew()
        );
    }
}
