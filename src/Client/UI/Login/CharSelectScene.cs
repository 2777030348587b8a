/*
 * Receives the server's answers on the hero selection screen and passes each to its own handler,
 * which updates the hero list in User and then CharSelectWnd. Creating a hero leads straight on to
 * entering the world with him. An accepted entry loads the hero's data, finds his zone and travels
 * there, after the intro movie if CharSelectWnd.sPlayPrologue is set. If entering is refused,
 * blocked or his data can't be read, StayHere makes the selection usable again.
 */
namespace Vandor.Client;

/// <summary>Scene component of the hero selection: handles the server's answers about heroes, and takes the chosen hero into his
/// zone.</summary>
public sealed class CharSelectScene : EventBehaviour
{
    static UserInfo User => UserDataMgr.myUserInfo;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Globals._eSceneType = Globals.eSCENE_TYPE.CHARSELECT_SCENE;
        SoundMgr.instance.PlayBGM("BGM_MainTitle", 1);
        InappMgr.instance.ProductRequest();
    }

    public override bool OnReceiveEvent(string eventName, object[] parameter)
    {
        // Runs before the packet is examined, so refusals and packets without a case below count
        // as answers too.
        CharSelectWnd.instance.Answered();
        switch (parameter.FirstOrDefault())
        {
            // A list with any other result matches no case and leaves the known heroes untouched.
            case PACKET_ACK_CHAR_LIST { result: 0 } packet:
                // Read before the list is replaced and set again afterwards, so the selection
                // outlasts the new list.
                var made = User.selectedCharId;
                User.SetEntryCharInfoList(packet);
                User.SetSelectedSimpleCharId(made);
                CharSelectWnd.instance.WndRefresh();
                break;
            case PACKET_ACK_CREATE_CHAR packet:
                RecvAck_CreateChar(packet);
                break;
            case PACKET_ACK_DELETE_CHAR packet:
                RecvAck_DeleteChar(packet);
                break;
            case PACKET_ACK_ENTER_CHAR packet:
                RecvAck_EnterChar(packet);
                break;
            case PACKET_ACK_BLOCK_CHAR packet:
                RecvAck_BlockChar(packet);
                break;
            case PACKET_ACK_RENAME_CHAR packet:
                RecvAck_RenameChar(packet);
                break;
        }
        return true;
    }

    /// <summary>
    /// Result 0 means success. For anything else the error box gets the code, and refused as its
    /// callback, which lets a failed creation ask for the name again.
    /// </summary>
    static bool Accepted(int result, GameMsgCore.CALLBACK refused = null)
    {
        GameMsgCore.instance.Hide_SystemMsgText();
        if (result != 0)
            GameMsgCore.instance.Show_ErrorMsgBox(result, refused);
        return result == 0;
    }

    static void RecvAck_CreateChar(PACKET_ACK_CREATE_CHAR packet)
    {
        if (!Accepted(packet.result, static (_, _) => CharSelectWnd.instance.AskName()))
        {
            CharSelectWnd.instance.SetCreateCharButton(true);
            return;
        }
        // The new hero has to be the selected one before the world is entered.
        User.SetSelectedSimpleCharId(packet.created_char_id);
        CharSelectWnd.instance.WorldEnter();
    }

    static void RecvAck_DeleteChar(PACKET_ACK_DELETE_CHAR packet)
    {
        if (!Accepted(packet.result) || User.entryCharInfoList.Find(info => info.char_id == packet.deleted_char_id) is not { } entry)
            return;
        // A hero younger than 24 hours isn't deleted at once: the server keeps him for a day, and the answer says since when.
        var age = -GTimeMgr.TimeUntil(entry.create_time);
        // TimeUntil is negative for the past, hence the minus sign above. A hero made 30 hours ago
        // has an age of 30 and leaves the list; one made 5 hours ago stays with his delete_time,
        // unless that is 0, which also removes him.
        if (age.TotalHours >= 24 || packet.delete_time == 0)
            User.entryCharInfoList.Remove(entry);
        else
            entry.delete_time = packet.delete_time;
        // Nobody stays selected, even if the hero is still listed and only awaits deletion.
        User.SetSelectedSimpleCharId(-1);
        CharSelectWnd.instance.WndRefresh();
    }

    static void RecvAck_RenameChar(PACKET_ACK_RENAME_CHAR packet)
    {
        if (!Accepted(packet.result))
            return;
        // An empty new name leaves the old one in place.
        if (User.entryCharInfoList.Find(info => info.char_id == packet.char_id) is { } entry && packet.new_name.Length > 0)
            entry.name = packet.new_name;
        CharSelectWnd.instance.WndRefresh();
    }

    static void RecvAck_BlockChar(PACKET_ACK_BLOCK_CHAR packet)
    {
        GameMsgCore.instance.Hide_SystemMsgText();
        LoginPacket.ShowBlocked(packet);
        StayHere();
    }

    /// <summary>Called when a hero can't enter the world. A new hero isn't in the list yet, so the list is requested again, and the intro
    /// is cancelled.</summary>
    static void StayHere()
    {
        // Here the flag tells that a new hero was about to enter, so it is read before it is
        // cleared below.
        if (CharSelectWnd.sPlayPrologue)
        {
            GamePacket.instance.SendReq_CharList();
            CharSelectWnd.instance.SetCreateCharButton(true);
        }
        CharSelectWnd.sPlayPrologue = false;
        CharSelectWnd.instance.SetWorldEnterButton(true);
    }

    static void RecvAck_EnterChar(PACKET_ACK_ENTER_CHAR packet)
    {
        if (!Accepted(packet.result))
        {
            StayHere();
            return;
        }
        if (!User.myCharInfo.GetInfo(packet))
        {
            GLog.LogError("MyCharInfo_GET Fail");
            GameMsgCore.instance.Show_SystemMsgBoxKey("SystemMsgBox_ConnectFailed_Title", "SystemMsgBox_ConnectFailed_Desc");
            StayHere();
            return;
        }
        InGameTimeMgr.instance.SetShopRefreshTime(GTimeMgr.GetNow_Server().Ticks);
        PlayNANOOMgr.instance.Init();
        // A zone missing from the table can't be loaded, and the hero's data is already taken
        // over, so confirming the message leads back to the login instead of staying here.
        if (!GExcelTableMgr.ZoneTable.GetData(User.myCharInfo._zoneId, out var zone))
        {
            GameMsgCore.instance.Show_SystemMsgBoxKey(
                "SystemMsgBox_ConnectFailed_Title",
                "UI_Loading_LevelMissing",
                eMsgBoxType.Ok,
                (_, _) => ReConnectUIMgr.instance.LoginSceneChange()
            );
            return;
        }
        // Runs at once, or as the movie's callback when the intro is played.
        void Travel()
        {
            SettingUIOptions.LoadOptionInfo_EnterGameZone();
            LoadLevelMgr.instance.LoadToGameZone(zone.Prefab, "EnteredZoneByEnterChar");
            GPGSMgr.instance.PostingLeaderboard((long)GetCurrentBattlePower(), GPGSMgr.BoardID_Battle_power);
        }
        if (!CharSelectWnd.sPlayPrologue)
        {
            Travel();
            return;
        }
        // Set before the movie starts, so that the callback is in place whenever it ends.
        PrologueMovie.OnEndMovieCallback = Travel;
        PrologueMovie.Init(false);
    }
}
