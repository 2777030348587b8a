#nullable enable
namespace Vandor.Client;

public enum eMsgBoxType
{
    Ok,
    YesNo,
}

/// <summary>The one way to tell the player something: a line, a box, a notice, or what an error number means.</summary>
public sealed class GameMsgCore : MonoSingleton<GameMsgCore>
{
    public delegate void CALLBACK(eMsgBoxType boxType, bool isYes);

    /// <summary>Stays until it is hidden, however short the one before it was meant to stand.</summary>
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

    public void Show_SystemMsgBox(string title, string text, eMsgBoxType boxType = eMsgBoxType.Ok, CALLBACK? callback = null) =>
        Screen.ShowSystemBox(title, text, boxType, callback);

    public void Show_SystemMsgBoxKey(string keyTitle, string keyText, eMsgBoxType boxType = eMsgBoxType.Ok, CALLBACK? callback = null) =>
        Show_SystemMsgBox(GetLanguageText(keyTitle), GetLanguageText(keyText), boxType, callback);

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

    /// <summary>A question after whose Yes something happens, and after No nothing.</summary>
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

    /// <summary>Notices belong to the zone; elsewhere nobody would see them.</summary>
    public void Show_PopupMessage_UINotify(eNotifyType notifyType, string value1, string value2 = "")
    {
        if (Globals._eSceneType == Globals.eSCENE_TYPE.GAMEZONE_SCENE)
            Screen.ShowNotice(notifyType, value1, value2);
    }

    public void Show_GameMsgText(string sMsg) => Show_PopupMessage_UINotify(eNotifyType.MISSION_MSG, sMsg);

    public void Show_RollingText(string text) => Show_PopupMessage_UINotify(eNotifyType.ROLLING_MSG, text);

    public void Show_GameMsgNotice(string text) => Show_PopupMessage_UINotify(eNotifyType.SYSTEM_MSG, text);

    /// <summary>A notice that nobody has to confirm, by its key.</summary>
    public static void Notice(string key, params object[] values) =>
        instance.Show_GameMsgNotice(values.Length == 0 ? GetLanguageText(key) : StringFormatKey(key, values));

    public void Hide_GameMsgNotice() => Screen.HideNotice();

    public void Show_BattleMsgNotice(string text) => Show_PopupMessage_UINotify(eNotifyType.BATTLE_MSG, text);

    /// <summary>What a server's number means; an unknown one shows itself.</summary>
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

    /// <summary>Shows an error as its row asks for. Whoever waits for the answer gets one, box or not.</summary>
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
        [5] = "UI_CommonText_NotEnoughMileage",
        [6] = "UI_CommonText_NotEnoughFriendPoint",
        [8] = "UI_CommonText_NotEnoughGuildCoin",
        [10] = "UI_CommonText_NotEnoughHonerCoin",
        [13] = "UI_CommonText_NotEnoughMysticShard",
        [14] = "UI_CommonText_NotEnoughMysticPowder",
        [15] = "UI_CommonText_NotEnoughTCoin",
    };

    /// <summary>The player lacks a currency; for the one that is sold, he may go to the shop.</summary>
    public static void Show_Msg_CurrenyInsufficient(int itemID)
    {
        if (ConstItem.GetItemData(itemID) is not { } row)
            return;
        var sold = itemID == (int)eCurrencyType.Currency_GoldTolen;
        instance.Show_GameMsgBox(
            GetLanguageText("UI_CommonText_NotEnoughCost"),
            Shortfalls.TryGetValue(itemID, out var key)
                ? GetLanguageText(key)
                : StringFormatKey("UI_Why_Unpaid", GetLanguageText(row.Name)),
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

    /// <summary>Where the currency that is paid for would be confirmed; here it is spent at once.</summary>
    public static void Show_MsgConfirmUseGoldTolen(long price, Action confirmCB) => confirmCB?.Invoke();
}

public partial interface IScreen
{
    void ShowSystemText(string text, Vector3 place);
    void HideSystemText();
    void ShowSystemBox(string title, string text, eMsgBoxType boxType, GameMsgCore.CALLBACK? callback);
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

    /// <summary>The question asked last ends when this holds no longer. Silence is what it means if he doesn't answer.</summary>
    void QuestionLastsWhile(Func<bool> holds, bool silence = false);
    void ShowNotice(eNotifyType notifyType, string value1, string value2);
    void HideNotice();

    /// <summary>The server has been asked, or has answered.</summary>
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
