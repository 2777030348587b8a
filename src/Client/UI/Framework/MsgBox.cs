/*
 * Queues questions and notices for two boxes built from different prefabs. CreateMsgBox hands a
 * Question to Ask, which presents it at once if no other is waiting. The base class writes title,
 * text and buttons, and calls Fill last for what only this box has. SetSubMessage changes the
 * newest question, so call it right after CreateMsgBox.
 */
namespace Vandor.Client;

/// <summary>Message box for questions and notices inside a zone, with an optional price.</summary>
public sealed class MsgBox : MessageBox<MsgBox>
{
    protected override string Template => "Prefabs/UI/MsgBox";
    protected override string Root => "";

    public MsgBox CreateMsgBox(
        string title,
        string msg,
        eMsgBoxType boxType,
        GameMsgCore.CALLBACK callback,
        int itemId,
        long value,
        string strBtn1,
        string strBtn2
    )
    {
        Ask(
            new()
            {
                Title = title,
                Text = msg,
                Type = boxType,
                Callback = callback,
                ItemId = itemId,
                Value = value,
                Yes = strBtn1,
                No = strBtn2,
            }
        );
        return this;
    }

    protected override void Fill(Question question)
    {
        ShowSub(question);
        // The same box object serves successive questions, so the price row is switched both on
        // and off here. With item 0 the value is ignored.
        GUtilCore.SetActive(mMsgBox, "MONEY", question.ItemId != 0);
        if (question.ItemId == 0)
            return;
        GUtil.SetUICurrencyIcon(GUtilCore.GetChild<Sprite>(mMsgBox, "MONEY/spr_icon"), question.ItemId);
        GUtil.SetUILabelText(mMsgBox, "MONEY/txt_value", GUtilCore.NumberToCommaText(question.Value));
    }

    /// <summary>Sets a smaller second line for the newest question.</summary>
    public void SetSubMessage(string msgSub)
    {
        if (Newest is not { } question)
            return;
        // Kept in the question, because Fill writes it when a waiting question gets its turn or
        // the box is shown again.
        question.Sub = msgSub;
        if (IsShown(question))
            ShowSub(question);
    }

    void ShowSub(Question question)
    {
        GUtilCore.SetActive(mMsgBox, "TEXT/msg_sub", !string.IsNullOrEmpty(question.Sub));
        GUtil.SetUILabelText(mMsgBox, "TEXT/msg_sub", question.Sub);
    }
}

/// <summary>Message box for system messages, which works in every scene.</summary>
public sealed class SMsgBox : MessageBox<SMsgBox>
{
    protected override string Template => "Prefabs/UI/SMsgBox";
    /// <summary>
    /// Put directly before the control paths, hence the slash at the end: "MsgBox/BTN/btnOK".
    /// </summary>
    protected override string Root => "MsgBox/";

    /// <summary>
    /// A yes/no question gets the common cancel text on its no button, since No stays null.
    /// </summary>
    public void CreateMsgBox(string title, string msg, eMsgBoxType boxType, GameMsgCore.CALLBACK callback, string strBtn1 = null) =>
        Ask(
            new()
            {
                Title = title,
                Text = msg,
                Type = boxType,
                Callback = callback,
                Yes = strBtn1,
            }
        );
}
