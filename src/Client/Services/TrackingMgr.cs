using System.Text.Json;

namespace Vandor.Client;

/// <summary>Marketing service that receives events and shows popups. By default there is none.</summary>
public interface ITrackingService
{
    void FirstTimeExperience(string activityName, string param);
    void Purchase(string orderId, string productId, string productName, double price, int quantity, string currency, string category);
    void ShowPopup(string popupSpace);
    void StartSession();
    void EndSession();

    /// <summary>Handler for deep links, called on the main thread with the link's text.</summary>
    Action<string> DeeplinkReceived { set; }
}

/// <summary>Reports a player's first steps, shows news popups once per run, and handles deep links.</summary>
public sealed class TrackingMgr : MonoSingleton<TrackingMgr>
{
    public const string FIRST_AGREEMENT_EULA = "agreement_eula",
        FIRST_PROLOGUE_COMPLETE = "prologue_complete",
        FIRST_GRAPHIC_OPTION = "graphic_option",
        FIRST_GUEST_JOIN = "guest_join",
        FIRST_START_GAME = "start_game",
        FIRST_SERVER_CHANGE = "server_change",
        FIRST_START_PATCH = "start_patch",
        FIRST_CREATE_CHARACTER = "create_character";

    readonly HashSet<string> mPopupHistory = [];
    string curProcDeeplink;

    /// <summary>Deep link that arrived before a hero entered; handled afterwards.</summary>
    string _waiting;

    /// <summary>The marketing service; null by default.</summary>
    public ITrackingService Service
    {
        get;
        set
        {
            field = value;
            if (value != null)
                value.DeeplinkReceived = OnReceiveDeeplinkDataAndroid;
        }
    }

    public static bool CheckTracking() => ZekoSessionMgr.mFirstConnectInfo is { service: "live" };

    public void FirstTimeExperience(string activityName, string param = "")
    {
        if (CheckTracking())
            Service?.FirstTimeExperience(activityName, param);
    }

    public void Purchase(StorePurchase purchase, string productName, double price, string currencyCode)
    {
        if (CheckTracking())
            Service?.Purchase(purchase.order_id, purchase.product_id, productName, price, 1, GetCurrency(currencyCode), "");
    }

    public void ShowNoticePopup(string popupSpace)
    {
        if (mPopupHistory.Add(popupSpace))
            Service?.ShowPopup(popupSpace);
    }

    public void EndSession() => Service?.EndSession();

    protected override void OnPause(bool paused)
    {
        if (paused)
            EndSession();
        else
            Service?.StartSession();
    }

    public static string GetCurrency(string currencyCode) => currencyCode;

    /// <summary>Allows the same deep link to be handled again.</summary>
    public void InitDeeplink() => curProcDeeplink = null;

    sealed class DeepGoods
    {
        public int GoodsID { get; set; }
    }

    /// <summary>Handles a deep link, but only in the game zone. A purchase from a link always needs the player's confirmation.</summary>
    public void OnReceiveDeeplinkDataAndroid(string deeplink)
    {
        if (!Globals.isEnteredZone)
        {
            _waiting = deeplink;
            return;
        }
        if (deeplink == curProcDeeplink)
        {
            GLog.Log("[deep link data] Same.");
            return;
        }
        curProcDeeplink = deeplink;
        if (
            !deeplink.Contains("GoodsID")
            || Globals._eSceneType != Globals.eSCENE_TYPE.GAMEZONE_SCENE
            || Read(deeplink) is not { } goods
            || GExcelTableMgr.GoodsTable.TryGetData(goods.GoodsID) is not { CurrencyType: 0, IAPProductID.Length: > 0 } row
        )
            return;
        if (row.PurchaseLimitPeriod == 4 && ConstShop.GetPeriodicGoodsRemainTimeSec(row) > 0)
        {
            GLog.Log("[deep link data] These goods can't be bought yet.");
            return;
        }
        InappMgr.instance.AskPurchase(row);
    }

    protected override void OnUpdate()
    {
        if (_waiting == null || !Globals.isEnteredZone || !Moment.Allows(eAllowed.Invitations))
            return;
        var link = _waiting;
        _waiting = null;
        OnReceiveDeeplinkDataAndroid(link);
    }

    static DeepGoods Read(string text)
    {
        try
        {
            return JsonSerializer.Deserialize<DeepGoods>(text);
        }
        catch (JsonException)
        {
            return null;
        }
    }
}
