/*
 * Turns the game server's answers into the next step. A good sign-in answer leads to the request
 * for the hero list, and a good hero list is stored in the user data before the hero selection
 * opens. A non-zero result of either goes to Leave, which stops the patch window's routines, and
 * with them its wait for the server, and then shows the error.
 */
namespace Vandor.Client;

/// <summary>Scene component of the patch screen: handles the game server's answers to signing in and to the request for the hero
/// list.</summary>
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
            // This case must stay above the next one, which takes the same event with whatever
            // parameter is left, even a missing one, and treats it as success.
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

    static void Leave(int why)
    {
        // The server has answered, so the timeout message must not appear any more.
        if (SceneObject.FindAny<PatchSceneUIWnd>().Is(out var patch))
            patch.StopAllRoutines();
        GameMsgCore.instance.Show_ErrorMsgBox(why, static (_, _) => ReConnectUIMgr.instance.LoginSceneChange());
    }

    public static void RecvAck_CharList(PACKET_ACK_CHAR_LIST packet)
    {
        GameMsgCore.instance.Hide_SystemMsgText();
        if (packet.result != 0)
        {
            Leave(packet.result);
            return;
        }
        UserDataMgr.myUserInfo.SetEntryCharInfoList(packet);
        LoadLevelMgr.instance.LoadScene(CHAR_SELECT_SCENE);
    }
}
