/*
 * Stores what the server's administration says about the account in UserDataMgr.myUserInfo and
 * passes tutorial and coupon answers on to the player. An answer with a result goes through
 * Refused first, and the success step runs only if that returns false. The handlers don't depend
 * on each other.
 */
namespace Vandor.Client;

// Packets from the server's administration, and about tutorials, coupons and campaigns.
public sealed partial class GameZoneScene
{
    static void RecvNtf_Admin_Note(PACKET_NTF_ADMIN_NOTE packet) => UserDataMgr.myUserInfo.SetGMNote(packet.gm_note);

    static void RecvNtf_Admin_ChatBlock(PACKET_NTF_ADMIN_CHAT_BLOCK packet) => UserDataMgr.myUserInfo.SetChatBlock(packet.chat_block);

    static void RecvNtf_Admin_ADS(PACKET_NTF_ADMIN_ADS packet)
    {
        // An absent field leaves the current setting alone. Without this test its default would be
        // stored as if the server had sent it.
        if (!packet.admobSpecified)
            return;
        UserDataMgr.myUserInfo._IsAdmobOn = packet.admob;
        Records.Changed(eRecord.Account);
    }

    static void RecvAck_TutorialItem(PACKET_ACK_TUTORIAL_ITEM packet)
    {
        if (!Refused(packet.result))
            Screen.BeginLesson(packet.tutorial_id);
    }

    void RecvAck_UseCoupon(PACKET_ACK_USE_COUPON packet)
    {
        if (!Refused(packet.result))
            GameMsgCore.instance.Show_GameMsgNotice(GetLanguageText("Setting_Coupon_Success"));
    }

    static void RecvAck_CampaignList(PACKET_ACK_CAMPAIGN_LIST packet) => UserDataMgr.myUserInfo.SetEventCampaignList(packet.campaign_list);

    void RecvAck_RewardAdsTapjoy(PACKET_ACK_REWARD_ADS_TAPJOY packet) => Refused(packet.result);

    static void RecvAck_ClientLog(PACKET_ACK_CLIENT_LOG _) { }
}

public partial interface IScreen
{
    void BeginLesson(int lesson);
}
