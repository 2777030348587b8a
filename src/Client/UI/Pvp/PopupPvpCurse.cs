/*
 * Lists the curses of PKDebuffTable and sends the chosen one to the server. ShowPopup stores the
 * log entry and the killer's name, which SendCurseRequest later sends along with the curse. A
 * click travels from PopupCurseScrollItem through its callback to OnClickBtnCurse, which checks
 * whether the hero can pay. The price is only compared here, not deducted.
 */
namespace Vandor.Client;

/// <summary>Popup that lists the curses a killed hero can put on his killer, with their prices.</summary>
public sealed class PopupPvpCurse : ZonePopup<PopupPvpCurse>
{
    const int Tolen = (int)eCurrencyType.Currency_BlueTolen;

    public UIScrollViewRecycle list;
    public Label txt_target;

    long mLogId;
    string mCharName = "";

    /// <summary>Opens for an entry of the death record; 0 means the last death.</summary>
    public static void ShowPopup(long logId, string charName)
    {
        if (!Self.Is(out var popup))
            return;
        popup.Show();
        (popup.mLogId, popup.mCharName, popup.txt_target.Text) = (logId, charName, GUtilCore.Literal(charName));
        popup.list.Show(GExcelTableMgr.PKDebuffTable.arrayData, popup.Fill);
        popup.list.ResetPosition();
    }

    void Fill(SceneObject node, TData_PKDebuff row)
    {
        var item = node.Get<PopupCurseScrollItem>();
        // Assigned rather than added, so a row that is filled again doesn't call the handler
        // twice.
        item._onClickCurse = OnClickBtnCurse;
        item.SetSlotInfo(row);
    }

    public void OnClickBtnCurse(int curseId)
    {
        if (GExcelTableMgr.PKDebuffTable.TryGetData(curseId) is not { } row)
            return;
        // The order of the cases decides. Gold below the price is caught first, so the plain gold
        // case further down means there is enough. For a price of 1000, 999 gold brings the
        // message and 1000 sends the request.
        switch (row.CurrencyType)
        {
            case ConstItem.Gold when ConstItem.GetCurrency(eCurrencyType.Currency_Gold) < row.DebuffPrice:
                GameMsgCore.instance.Show_GameMsgBoxKey("UI_System_Notice", "GameMsgNotice_Resource_NotEnoughGold");
                break;
            case Tolen:
                GameMsgCore.Show_MsgConfirmUseGoldTolen(
                    row.DebuffPrice,
                    () =>
                    {
                        // The popup may be gone by the time the player confirms.
                        if (this == null)
                            return;
                        // The balance is compared only after the confirmation, so it is the one at
                        // that moment. An amount equal to the price is enough.
                        if (GetCurrencyTotalTolen() >= row.DebuffPrice)
                            SendCurseRequest(curseId);
                        else
                            GameMsgCore.instance.Show_GameMsgBoxKey("UI_System_Notice", "UI_CommonText_NotEnoughBlueTolen");
                    }
                );
                break;
            case ConstItem.Gold:
                SendCurseRequest(curseId);
                break;
            // Any other currency type is taken as an item id. If the hero has too few of that
            // item, the default case reports it.
            case var item when ConstItem.GetItemAmount(item, true, true, true, 0) >= row.DebuffPrice:
                SendCurseRequest(curseId);
                break;
            default:
                GameMsgCore.Show_Msg_CurrenyInsufficient(row.CurrencyType);
                break;
        }
    }

    void SendCurseRequest(int curseId)
    {
        // Sends without waiting for an answer, then brings back the revival choices, because the
        // killed hero still has to choose one.
        GamePacket.instance.SendReq_PKCurse(mLogId, mCharName, curseId);
        PopupRevival.ShowChoicesAgain();
        CloseSelf();
    }
}

/// <summary>List row for a curse.</summary>
public sealed class PopupCurseScrollItem : Component
{
    public Sprite spr_icon,
        spr_cost;
    public Label txt_name,
        txt_desc,
        txt_time,
        txt_cost;

    public Action<int> _onClickCurse;

    /// <summary>
    /// Also the key into StatusEffectTable and StatusEffectStatTable, so a curse and its status
    /// effect must share one id.
    /// </summary>
    int mBuffId;

    public void SetSlotInfo(TData_PKDebuff row)
    {
        mBuffId = row.PKdebuffID;
        if (GExcelTableMgr.StatusEffectTable.TryGetData(mBuffId) is { } effect)
        {
            txt_name.Text = GetLanguageText(effect.Name);
            GUtil.SetUISpriteAtlasSpr(spr_icon, effect.IconAtlas, effect.IconSprite);
            txt_time.Text = ChangeTimeSecToTwoString((int)effect.Duration);
            var text = GetLanguageText(effect.Descriptions);
            var values = (GExcelTableMgr.StatusEffectStatTable.TryGetDataListById(mBuffId) ?? []).Select(ConstPvp.EffectValue);
            // Passes only as many values as the text has placeholders, counted from {0}. A text
            // with {0} and {1} and an effect with three stats gets the first two values.
            txt_desc.Text = StringFormat(text, [.. values.TakeWhile((_, i) => text.Contains($"{{{i}}}", StringComparison.Ordinal))]);
        }
        // The price is shown even when the status effect has no table row.
        GUtil.SetUICurrencyIcon(spr_cost, row.CurrencyType);
        txt_cost.Text = row.DebuffPrice.ToString();
    }

    [Callable]
    public void OnClick() => _onClickCurse?.Invoke(mBuffId);
}
