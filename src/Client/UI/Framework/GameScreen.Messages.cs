/*
 * Passes texts, boxes and notices on to the widgets that display them. Message boxes go to two
 * separate singletons, SMsgBox and MsgBox, and each has its own method here for the condition
 * under which it lasts, so the condition must go to the box that was opened. Notices and votes go
 * through the popup window's message popup.
 */
namespace Vandor.Client;

// Texts, message boxes and notices.
public sealed partial class GameScreen
{
    /// <summary>
    /// Null until the popup window exists. Notices are then dropped without an error.
    /// </summary>
    static PopupMessage Notices => PopupUIWnd.instance == null ? null : PopupUIWnd.instance._popupMessage;

    public void ShowSystemText(string text, Vector3 place) => MsgUI.instance.ShowMsg(text, place, 40);

    public void HideSystemText() => MsgUI.instance.HideMsg();

    public void ShowSystemBox(string title, string text, eMsgBoxType boxType, GameMsgCore.CALLBACK callback, string strBtn1) =>
        SMsgBox.instance.CreateMsgBox(title, text, boxType, callback, strBtn1);

    public void SystemBoxLastsWhile(Func<bool> holds) => SMsgBox.instance.LastsWhile(holds);

    public void ShowBox(
        string title,
        string text,
        eMsgBoxType boxType,
        GameMsgCore.CALLBACK callback,
        int itemId,
        long value,
        string strBtn1,
        string strBtn2
    ) => MsgBox.instance.CreateMsgBox(title, text, boxType, callback, itemId, value, strBtn1, strBtn2);

    public void QuestionLastsWhile(Func<bool> holds, bool silence) => MsgBox.instance.LastsWhile(holds, silence);

    public void ShowNotice(eNotifyType notifyType, string value1, string value2)
    {
        if (Notices.Is(out var popup))
            popup.UINotify(notifyType, value1, value2);
    }

    public void ShowItemNews(string text)
    {
        if (Notices.Is(out var popup))
            popup.UINotifyItemNews(text);
    }

    public void HideNotice()
    {
        if (Notices.Is(out var popup))
            popup.HideSystemMessage();
    }

    public void ShowQuestItem(int itemId)
    {
        if (Notices.Is(out var popup))
            popup.UINotifyFakeQuestItem(itemId);
    }

    /// <summary>
    /// The caller gets an answer even when no banner can be shown: it counts as a no, given at
    /// once, before this method returns.
    /// </summary>
    public void AskFor(eBannerVoteType vote, string text, Action<bool> answer, Func<bool> lastsWhile)
    {
        if (Notices.Is(out var popup))
            popup.UINotifyBanner(
                eNotifyType.BANNER_CANCEL_OK,
                vote,
                text,
                (isYes, _) => answer(isYes),
                agreeSecond: ConstDataMgr.GetDesignerConfigValue("DungeonVoteTime", 0),
                lastsWhile: lastsWhile
            );
        else
            answer(false);
    }

    public void Wait(bool isAsked) => PopupSendAsk.Show(isAsked);
}
