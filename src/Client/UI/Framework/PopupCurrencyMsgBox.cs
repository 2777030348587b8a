/*
 * Asks the player to confirm a list of costs and reports the answer through a callback. ShowPopup
 * stores the costs and the callback before it calls PopupRefresh, which compares each cost with
 * what the player has. The result stays in mNotEnoughCurrencyId, and OnClick_Yes reads it to
 * choose between answering and reporting the missing currency.
 */
namespace Vandor.Client;

/// <summary>Popup that asks before something is paid for in several currencies, and marks those of which the player has too
/// little.</summary>
public sealed class PopupCurrencyMsgBox : ZonePopup<PopupCurrencyMsgBox>
{
    const int Height = 290,
        LeastHeight = 350;
    const string Short = BBC_COLOR_RED,
        Enough = "[ffffff]";

    public Sprite spr_wnd_bg;
    public Label txt_title,
        txt_top,
        txt_bottom;
    public SceneObject btnOK,
        btnNO,
        btnYES;
    public Grid CURRENCY_LIST;

    IReadOnlyDictionary<int, long> mCurrencyDic;
    GameMsgCore.CALLBACK mCallback;
    /// <summary>
    /// Highest id among the listed currencies that fall short, or -1 if none does.
    /// </summary>
    int mNotEnoughCurrencyId = -1;

    /// <summary>Shows the question. The dictionary holds the costs by currency item id, in the order in which they are listed.</summary>
    public static void ShowPopup(
        string title,
        string msg1,
        string msg2,
        eMsgBoxType boxType,
        IReadOnlyDictionary<int, long> currencyDic,
        GameMsgCore.CALLBACK callback
    )
    {
        if (!Self.Is(out var popup))
        {
            // The question can't be shown, so nothing is paid.
            callback?.Invoke(boxType, false);
            return;
        }
        popup.Show();
        (popup.txt_title.Text, popup.txt_top.Text, popup.txt_bottom.Text) = (title, msg1, msg2);
        popup.btnOK.SetActive(boxType == eMsgBoxType.Ok);
        popup.btnYES.SetActive(boxType == eMsgBoxType.YesNo);
        popup.btnNO.SetActive(boxType == eMsgBoxType.YesNo);
        (popup.mCurrencyDic, popup.mCallback) = (currencyDic, callback);
        // With cells 40 high, one cost gives 290 + 40 = 330, which is raised to 350, and two give
        // 370.
        popup.spr_wnd_bg.Height = Math.Max(
            LeastHeight,
            currencyDic == null ? 0 : (int)(Height + popup.CURRENCY_LIST.CellHeight * currencyDic.Count)
        );
        popup.PopupRefresh();
    }

    public override void PopupRefresh()
    {
        mNotEnoughCurrencyId = -1;
        var row = 0;
        foreach (var (id, amount) in mCurrencyDic ?? new Dictionary<int, long>())
        {
            if (row == CURRENCY_LIST.Transform.ChildCount)
                break;
            if (GExcelTableMgr.ItemTable.GetData(id) is not { ItemType: (int)eItemType.Currency } item)
                continue;
            // The row advances only for ids that passed the check above, so a skipped id leaves no
            // gap in the list.
            var (slot, enough) = (CURRENCY_LIST.Transform.GetChild(row++).Owner, ConstUtil.GetCurrency(id, true) >= amount);
            slot.SetActive(true);
            GUtil.SetUISpriteAtlasSpr(slot, "spr_icon", item.IconAtlas, item.IconSprite);
            GUtil.SetUILabelText(slot, "txt_value", (enough ? Enough : Short) + GUtilCore.NumberToCommaText(amount));
            if (!enough)
                mNotEnoughCurrencyId = Math.Max(mNotEnoughCurrencyId, id);
        }
        // Rows filled by an earlier, longer list would otherwise stay visible.
        for (; row < CURRENCY_LIST.Transform.ChildCount; row++)
            CURRENCY_LIST.Transform.GetChild(row).Owner.SetActive(false);
    }

    void Answer(eMsgBoxType type, bool isYes)
    {
        // Closing comes first, so a callback that opens this popup again doesn't have its new
        // question closed.
        CloseSelf();
        mCallback?.Invoke(type, isYes);
    }

    [Callable]
    public void OnClick_OK() => Answer(eMsgBoxType.Ok, true);

    [Callable]
    public void OnClick_No() => Answer(eMsgBoxType.YesNo, false);

    [Callable]
    public void OnClick_Yes()
    {
        if (mNotEnoughCurrencyId < 0)
        {
            Answer(eMsgBoxType.YesNo, true);
            return;
        }
        // This path doesn't invoke mCallback; the message about the missing currency takes the
        // place of an answer.
        CloseSelf();
        GameMsgCore.Show_Msg_CurrenyInsufficient(mNotEnoughCurrencyId);
    }
}
