#nullable enable
namespace Vandor.Client;

public enum eMsgBoxType
{
    Ok,
    YesNo,
}

/// <summary>Shows all messages to the player: texts, popups, notices, and texts for the server's error codes.</summary>
public sealed class GameMsgCore : MonoSingleton<GameMsgCore>
{
    public delegate void CALLBACK(eMsgBoxType boxType, bool isYes);

    /// <summary>Shows a text until it is hidden. A timer of the previous text is cancelled.</summary>
    public void Show_SystemMsgText(string sMsg, Vector3 pos = default)
    {
        Cancel(Hide_SystemMsgText);
        Screen.ShowSystemText(sMsg, pos);
    }

    public void Show_SystemMsgText(string sMsg, float time, Vector3 pos = default)
    {
        Show_SystemMsgText(sMsg, pos);
        Delay(Hide_SystemMsgText, time);
    }

    public void Hide_SystemMsgText() => Screen.HideSystemText();

    public void Show_SystemMsgBox(
        string title,
        string text,
        eMsgBoxType boxType = eMsgBoxType.Ok,
        CALLBACK? callback = null,
        string? strBtn1 = null
    ) => Screen.ShowSystemBox(title, text, boxType, callback, strBtn1);

    public void Show_SystemMsgBoxKey(
        string keyTitle,
        string keyText,
        eMsgBoxType boxType = eMsgBoxType.Ok,
        CALLBACK? callback = null,
        string? strBtn1 = null
    ) => Show_SystemMsgBox(GetLanguageText(keyTitle), GetLanguageText(keyText), boxType, callback, strBtn1);

    public void Show_GameMsgBox(
        string title,
        string text,
        eMsgBoxType boxType = eMsgBoxType.Ok,
        CALLBACK? callback = null,
        int itemId = 0,
        long value = 0,
        string? strBtn1 = null,
        string? strBtn2 = null
    ) => Screen.ShowBox(title, text, boxType, callback, itemId, value, strBtn1, strBtn2);

    public void Show_GameMsgBoxKey(
        string keyTitle,
        string keyText,
        eMsgBoxType boxType = eMsgBoxType.Ok,
        CALLBACK? callback = null,
        int itemId = 0,
        long value = 0,
        string? strBtn1 = null,
        string? strBtn2 = null
    ) => Show_GameMsgBox(GetLanguageText(keyTitle), GetLanguageText(keyText), boxType, callback, itemId, value, strBtn1, strBtn2);

    /// <summary>Asks a question, and calls yes if the player agrees.</summary>
    public static void Ask(string title, string text, Action yes, int itemId = 0, long value = 0) =>
        instance.Show_GameMsgBox(
            title,
            text,
            eMsgBoxType.YesNo,
            (_, isYes) =>
            {
                if (isYes)
                    yes();
            },
            itemId,
            value
        );

    /// <summary>Notices are shown only in the game world, because other scenes have no place for them.</summary>
    public void Show_PopupMessage_UINotify(eNotifyType notifyType, string value1, string value2 = "")
    {
        if (Globals._eSceneType == Globals.eSCENE_TYPE.GAMEZONE_SCENE)
            Screen.ShowNotice(notifyType, value1, value2);
    }

    public void Show_GameMsgText(string sMsg) => Show_PopupMessage_UINotify(eNotifyType.MISSION_MSG, sMsg);

    public void Show_RollingText(string text) => Show_PopupMessage_UINotify(eNotifyType.ROLLING_MSG, text);

    public void Show_GameMsgNotice(string text) => Show_PopupMessage_UINotify(eNotifyType.SYSTEM_MSG, text);

    /// <summary>Shows a notice by its text key.</summary>
    public static void Notice(string key, params object[] values) =>
        instance.Show_GameMsgNotice(values.Length == 0 ? GetLanguageText(key) : StringFormatKey(key, values));

    public void Hide_GameMsgNotice() => Screen.HideNotice();

    public void Show_BattleMsgNotice(string text) => Show_PopupMessage_UINotify(eNotifyType.BATTLE_MSG, text);

    /// <summary>Title and text for a server's error code. For an unknown code, the text contains the number.</summary>
    public static void GetErrorCodeTitleAndText(int errorCode, out string title, out string text)
    {
        title = text = "";
        if (GExcelTableMgr.ErrorCode.TryGetData(errorCode, out var row))
        {
            title = GetLanguageText(row.KeyTitle);
            text = GetLanguageText(row.KeyText);
            if (text.Length > 0 && row.NotiErrorCode > 0)
                text += $"\r\n({errorCode})";
        }
        if (title.Length == 0)
            title = GetLanguageText("SVR_ERROR_COMMON_TITLE_ERROR");
        if (text.Length == 0)
            text = $"{GetLanguageText("SVR_ERROR_COMMON_UNKNOWN")}\r\n({errorCode})";
    }

    /// <summary>Shows an error in the way that its table row asks for. The callback is always called, even if no popup is shown.</summary>
    public void Show_ErrorMsgBox(int errorCode, CALLBACK? callback = null)
    {
        GetErrorCodeTitleAndText(errorCode, out var title, out var text);
        var kind = GExcelTableMgr.ErrorCode.TryGetData(errorCode, out var row)
            ? (eErrorCodeNotiType)row.NotiType
            : eErrorCodeNotiType.GameMsgBox;
        switch (kind)
        {
            case eErrorCodeNotiType.SystemMsgBox:
                Show_SystemMsgBox(title, text, eMsgBoxType.Ok, callback);
                return;
            case eErrorCodeNotiType.ErrorMsgBox or eErrorCodeNotiType.GameMsgBox:
                Show_GameMsgBox(title, text, eMsgBoxType.Ok, callback);
                return;
            case eErrorCodeNotiType.SystemMsgText:
                Show_SystemMsgText(text, 5);
                break;
            case eErrorCodeNotiType.GameMsgText:
                Show_GameMsgText(text);
                break;
            case eErrorCodeNotiType.GameMsgNotice:
                Show_GameMsgNotice(text);
                break;
            case eErrorCodeNotiType.RollingText:
                Show_RollingText(text);
                break;
        }
        callback?.Invoke(eMsgBoxType.Ok, true);
    }

    static readonly Dictionary<int, string> Shortfalls = new()
    {
        [1] = "UI_CommonText_NotEnoughGold",
        [2] = "UI_CommonText_NotEnoughBlueTolen",
        [3] = "UI_CommonText_NotEnoughGoldTolen",
        [4] = "UI_CommonText_NotEnoughAether",
        [5] = "UI_CommonText_NotEnoughMileage",
        [6] = "UI_CommonText_NotEnoughFriendPoint",
        [8] = "UI_CommonText_NotEnoughGuildCoin",
        [10] = "UI_CommonText_NotEnoughHonerCoin",
        [13] = "UI_CommonText_NotEnoughMysticShard",
        [14] = "UI_CommonText_NotEnoughMysticPowder",
        [15] = "UI_CommonText_NotEnoughTCoin",
    };

    /// <summary>Text that the player lacks a currency, and where to get it.</summary>
    public static string TextOfShortfall(TData_Item currency) =>
        Shortfalls.TryGetValue(currency.ItemID, out var key)
            ? GetLanguageText(key)
            // The description says where the currency comes from.
            : $"{StringFormatKey("UI_Why_Unpaid", GetLanguageText(currency.Name))}\n{GetLanguageText(currency.Descriptions)}";

    /// <summary>Shows that the player lacks a currency. For the one sold for real money, offers to open the shop.</summary>
    public static void Show_Msg_CurrenyInsufficient(int itemID)
    {
        if (ConstItem.GetItemData(itemID) is not { } row)
            return;
        var sold = itemID == (int)eCurrencyType.Currency_GoldTolen;
        instance.Show_GameMsgBox(
            GetLanguageText("UI_CommonText_NotEnoughCost"),
            TextOfShortfall(row),
            sold ? eMsgBoxType.YesNo : eMsgBoxType.Ok,
            sold
                ? (_, isYes) =>
                {
                    if (isYes)
                        Screen.OpenShop(itemID);
                }
                : null
        );
    }

    public static void Show_Msg_CurrenyInsufficient(TData_Item itemTable)
    {
        if (itemTable is { ItemType: (int)eItemType.Currency })
            Show_Msg_CurrenyInsufficient(itemTable.ItemID);
    }

    /// <summary>Place for a confirmation before spending the paid currency. There is none, so the purchase goes on at once.</summary>
    public static void Show_MsgConfirmUseGoldTolen(long price, Action confirmCB) => confirmCB?.Invoke();
}

public partial interface IScreen
{
    void ShowSystemText(string text, Vector3 place);
    void HideSystemText();
    void ShowSystemBox(string title, string text, eMsgBoxType boxType, GameMsgCore.CALLBACK? callback, string? strBtn1);
    void ShowBox(
        string title,
        string text,
        eMsgBoxType boxType,
        GameMsgCore.CALLBACK? callback,
        int itemId,
        long value,
        string? strBtn1,
        string? strBtn2
    );

    /// <summary>Closes the last question when holds returns false. Silence is the answer that is then assumed.</summary>
    void QuestionLastsWhile(Func<bool> holds, bool silence = false);
    void ShowNotice(eNotifyType notifyType, string value1, string value2);
    void HideNotice();

    /// <summary>Shows or hides the waiting indicator while a request is unanswered.</summary>
    void Wait(bool isAsked);
}

public enum eErrorCodeNotiType
{
    None,
    SystemMsgBox,
    ErrorMsgBox,
    GameMsgBox,
    SystemMsgText,
    GameMsgText,
    GameMsgNotice,
    RollingText,
}
