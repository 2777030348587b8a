/*
 * Passes chat, mail and news of other players on to the windows that show them. Chat and
 * friendship calls go straight to ChatBoard, PopupSocialUI or the main window, which may not exist
 * yet and is therefore checked before each use.
 */
namespace Vandor.Client;

// Chat, mail and other players.
public sealed partial class GameScreen
{
    public void AddChat(CHAT_INFO line)
    {
        if (MainUIWnd.instance != null && MainUIWnd.instance.MainChatUI != null)
            MainUIWnd.instance.MainChatUI.AddChat(line);
        ChatBoard.AddChat(line);
    }

    public void AddBattleLog(BATTLELOG_INFO blow) => ChatBoard.AddBattleLog(blow);

    public void EndSending(bool isRefused) => ChatBoard.EndSending(isRefused);

    // ---- Mail

    public void TellOfMail()
    {
        // During the prologue only the notice is left out; the sound still plays.
        if (!CharSelectWnd.sPlayPrologue)
            GameMsgCore.Notice("GameMsgText_Mail");
        SoundMgr.instance.PlaySoundEffect("UI_Goodnews");
    }

    public void ShowGifts(List<MAIL_INFO> letters, List<ITEM_AMOUNT> gifts)
    {
        // Items with a limited duration are recorded before the popup gets its gifts. Tokens and
        // items without data are skipped.
        foreach (var letter in letters)
            if (letter.item_duration > 0 && ConstItem.GetItemData(letter.item_id) is { ItemType: not (int)eItemType.Token })
                PopupGetItem.RecordMail(letter.item_id, letter.item_duration);
        if (gifts.Count > 0 && PopupUIWnd.TryGetPopupUI<PopupGetItem>(nameof(PopupGetItem)).Is(out var popup))
            popup.SetPopupUI(gifts);
        // Runs even without gifts, so the button matches the letters that are left.
        if (MainUIWnd.instance != null)
            MainUIWnd.instance.ShowMailBtn(GetMyCharInfo()._mailInfoList.Count > 0);
    }

    // ---- Other players

    public void ShowCharacter(CHAR_EXTERIOR_INFO who)
    {
        // This overload uses a popup of its own, whereas the one for the server's answer shows the
        // player through PopupSocialUI.
        if (PopupUIWnd.TryGetPopupUI<PopupCharReference>(nameof(PopupCharReference)).Is(out var popup))
            popup.ShowCharReference(who);
    }

    public void ShowCharacter(PACKET_ACK_SIMPLE_REFERENCE_CHAR who) => PopupSocialUI.ShowReference(who);

    public void ShowFoundFriend(CHAR_BASIC_INFO who, long lastSeen) => PopupSocialUI.ShowSearchResult(who, lastSeen);

    public void ShowPossibleFriends(List<FRIEND_INFO> near, List<FRIEND_INFO> met) => PopupSocialUI.ShowSuggestions(near, met);

    public void AskForFriendship(FRIEND_INFO friend)
    {
        if (MainUIWnd.instance != null && MainUIWnd.instance._askFriendNotify.Is(out var notify))
            notify.SetAskFriendNotify(friend);
    }

    public void EndAskForFriendship(long charId)
    {
        if (MainUIWnd.instance != null && MainUIWnd.instance._askFriendNotify.Is(out var notify))
            notify.CloseWithQueue(charId);
    }
}
