namespace Vandor.Client;

/// <summary>Hears the game server's first answers: the account is let in, then its characters come.</summary>
public sealed class PatchScene : EventBehaviour
{
    protected override void OnEnabled()
    {
        base.OnEnabled();
        Globals.isReconnect = false;
        Globals._eSceneType = Globals.eSCENE_TYPE.PATCH_SCENE;
        ReConnectUIMgr.IgnoreLosses = false;
    }

    public override bool OnReceiveEvent(string eventName, object[] parameter)
    {
        switch (eventName, parameter.FirstOrDefault())
        {
            case ("RecvAck_AuthGame", PACKET_ACK_AUTH_GAME { result: not 0 } refusal):
                Leave(refusal.result);
                break;
            case ("RecvAck_AuthGame", _):
                GameMsgCore.instance.Show_SystemMsgText(
                    "[70f38d]" + GetLanguageText("UI_LogIn_Entering_GameServer"),
                    new Vector3(0, -60, 0)
                );
                GamePacket.instance.SendReq_CharList();
                break;
            case ("RecvAck_CharList", PACKET_ACK_CHAR_LIST list):
                RecvAck_CharList(list);
                break;
        }
        return true;
    }

    static void Leave(int why) => GameMsgCore.instance.Show_ErrorMsgBox(why, static (_, _) => ReConnectUIMgr.instance.LoginSceneChange());

    public static void RecvAck_CharList(PACKET_ACK_CHAR_LIST packet)
    {
        GameMsgCore.instance.Hide_SystemMsgText();
        if (packet.result != 0)
        {
            Leave(packet.result);
            return;
        }
        var user = UserDataMgr.myUserInfo;
        user.entryCharInfoList.Clear();
        user.entryCharInfoList.AddRange(packet.char_list_info.Select(info => new EntryCharInfo(info)));
        user.SetSelectedSimpleCharId(
            packet.last_char_idSpecified && user.entryCharInfoList.Exists(info => info.char_id == packet.last_char_id)
                ? packet.last_char_id
                : -1
        );
        LoadLevelMgr.instance.LoadScene(CHAR_SELECT_SCENE);
    }
}
