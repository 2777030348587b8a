using System.Text;
using System.Text.Json;

namespace Vandor.Client;

/// <param name="hero">Id of the hero who bought it; 0 if the store doesn't know.</param>
public sealed record StorePurchase(string product_id, string order_id, string purchase_token, long hero = 0);

public sealed record StoreProduct(string product_id, string title, string price, string currency);

/// <summary>Store for real-money purchases. The built-in one never charges anything; a real store can be connected here.</summary>
public interface IBillingService
{
    const int Cancelled = -1005;

    bool IsSupported { get; }

    /// <summary>Returns the purchases that aren't consumed yet, and the products for sale. Both are null if the store doesn't
    /// answer.</summary>
    void QueryInventory(Action<List<StorePurchase>, List<StoreProduct>> answer);

    /// <summary>Buys a product for my hero. Returns the purchase, or null and an error code.</summary>
    void Purchase(string productId, Action<StorePurchase, int> answer);
    void Consume(StorePurchase purchase, Action<bool> answer);
}

/// <summary>Handles real-money purchases: the store sells, the game server verifies the purchase and delivers the goods, and only then the
/// purchase is consumed. Purchases that were paid but not delivered are sent again at the next start.</summary>
public sealed class InappMgr : MonoSingleton<InappMgr>
{
    const int Delivered = 134100;

    // Errors after which the purchase is consumed, because it can never be delivered. After any other error it is kept and sent again
    // later.
    static readonly int[] Final = [Delivered, 134103, 134104, 134109];

    readonly Queue<StorePurchase> mRemainPurchase = [];
    List<StoreProduct> mProductGoogle;
    StorePurchase mCurPurchaseGoogle;
    TData_Goods mPurchaseGoods;
    bool mIsProductRequest,
        mIsBuying;

    public IBillingService Service { get; set; } = new HomeStore(Deployment.BillingAddress);

    static IEnumerable<TData_Goods> Sold =>
        GExcelTableMgr.GoodsTable.arrayData.Where(row => row.CurrencyType == 0 && !string.IsNullOrEmpty(row.IAPProductID));

    /// <summary>Queries the store once, as soon as the account has heroes.</summary>
    public void ProductRequest()
    {
        if (mIsProductRequest || Service is not { IsSupported: true })
            return;
        mIsProductRequest = true;
        Service.QueryInventory(
            (purchases, products) =>
            {
                if (purchases == null)
                    return;
                mProductGoogle = products;
                foreach (var purchase in purchases)
                    mRemainPurchase.Enqueue(purchase);
                if (purchases.Count > 0)
                    StartRoutine(Co_WaitInGameGoogle());
            }
        );
    }

    /// <summary>Asks the player to confirm a purchase that was requested by an external link.</summary>
    public void AskPurchase(TData_Goods goods) =>
        GameMsgCore.instance.Show_GameMsgBox(
            GetLanguageText("UI_System_Notice"),
            StringFormatKey("UI_Store_Ask", GetLanguageText(goods.Name), GetPriceString(goods)),
            eMsgBoxType.YesNo,
            (_, isYes) =>
            {
                if (isYes)
                    purhcaseProduct(goods);
                else
                    TrackingMgr.instance.InitDeeplink();
            }
        );

    /// <summary>Buys goods. Only one purchase can run at a time.</summary>
    public void purhcaseProduct(TData_Goods goods)
    {
        if (goods == null || mIsBuying)
            return;
        if (Service is not { IsSupported: true })
        {
            GameMsgCore.instance.Show_GameMsgBoxKey("SVR_ERROR_COMMON_TITLE_ERROR", "UI_Market_ErrorPopup_Title");
            return;
        }
        GLog.Log("[Inapp]PurchaseGood " + goods.IAPProductID);
        mIsBuying = true;
        Service.Purchase(
            goods.IAPProductID,
            (purchase, response) =>
            {
                mIsBuying = false;
                if (purchase == null)
                {
                    GLog.Log("[Inapp]purchaseFailedEvent: " + response);
                    if (response == IBillingService.Cancelled)
                        TrackingMgr.instance.InitDeeplink();
                    else
                        GameMsgCore.instance.Show_GameMsgBoxKey("SVR_ERROR_COMMON_TITLE_ERROR", "UI_Store_Failed");
                    return;
                }
                mRemainPurchase.Enqueue(purchase);
                Records.Changed(eRecord.Shop);
                CheckRemainPurchase();
            }
        );
    }

    /// <summary>Whether my hero has paid for the goods and not received them yet.</summary>
    public bool IsOnOrder(TData_Goods goods) =>
        mRemainPurchase
            .Append(mCurPurchaseGoogle)
            .Any(purchase =>
                purchase != null
                && purchase.product_id == goods.IAPProductID
                && (purchase.hero == 0 || purchase.hero == GetMyCharInfo()._charId)
            );

    IEnumerator Co_WaitInGameGoogle()
    {
        while (Globals._eSceneType != Globals.eSCENE_TYPE.GAMEZONE_SCENE || !Globals.isEnteredZone || LoadingUIMgr.instance._isLoading)
            yield return Wait.Seconds(1);
        CheckRemainPurchase();
    }

    /// <summary>Goods for a store product. During a campaign, its goods replace the normal ones.</summary>
    public static TData_Goods GetGoodsByIap(string iapID)
    {
        var (rows, running) = (Sold.Where(row => row.IAPProductID == iapID).ToList(), ConstShop.RefreshActiveShopCampaign());
        return rows.Find(row => running.Contains(row.GoodsID)) ?? rows.Find(row => row.EventID == 0) ?? rows.FirstOrDefault();
    }

    // Only one purchase is sent to the server at a time, so that its answer is unambiguous.
    void CheckRemainPurchase()
    {
        if (mCurPurchaseGoogle != null || !mRemainPurchase.TryDequeue(out var purchase))
            return;
        mPurchaseGoods = GetGoodsByIap(purchase.product_id);
        if (mPurchaseGoods == null)
        {
            GLog.LogError("[Inapp]Error. Not Contains ProductData.");
            CheckRemainPurchase();
            return;
        }
        mCurPurchaseGoogle = purchase;
        var user = UserDataMgr.myUserInfo;
        GamePacket.instance.SendReq_PurchaseGoogle(
            new SERVICE_PROVIDER_INFO { service_provider = user.SelectProvide, service_id = user.AccountID },
            mPurchaseGoods.GoodsID,
            Device.Package,
            purchase.product_id,
            purchase.purchase_token,
            purchase.order_id
        );
    }

    /// <summary>Called when a hero enters. Sends the purchase again whose answer was lost with the previous session.</summary>
    public void SendAgain()
    {
        if (mCurPurchaseGoogle is not { } lost)
            return;
        mCurPurchaseGoogle = null;
        mRemainPurchase.Enqueue(lost);
        StartRoutine(Co_WaitInGameGoogle());
    }

    /// <summary>Handles the server's answer. Returns whether to show it: failures of other heroes' purchases and goods delivered earlier
    /// aren't shown.</summary>
    public bool RecvServerVerify(int result)
    {
        if (mCurPurchaseGoogle is not { } purchase)
            return true;
        var goods = mPurchaseGoods;
        (mCurPurchaseGoogle, mPurchaseGoods) = (null, null);
        Records.Changed(eRecord.Shop);
        if (result == 0)
            AnalysisMgr.Event_PurchaseGoods(goods, purchase.order_id);
        else
            AnalysisMgr.Event_PurchaseGoodsFail(goods, purchase.order_id);
        if (result == 0 || Final.Contains(result))
            Service.Consume(
                purchase,
                isConsumed =>
                {
                    if (isConsumed && result == 0)
                        TrackingMgr.instance.Purchase(purchase, ProductOf(goods)?.title ?? "", goods.Price, "KRW");
                    CheckRemainPurchase();
                }
            );
        else
            CheckRemainPurchase();
        return result == 0 || result != Delivered && (purchase.hero == 0 || purchase.hero == GetMyCharInfo()._charId);
    }

    StoreProduct ProductOf(TData_Goods goods) => mProductGoogle?.Find(product => product.product_id == goods.IAPProductID);

    public string GetPriceString(TData_Goods goods) =>
        ProductOf(goods) is { } product
            ? string.IsNullOrEmpty(product.price)
                ? GetLanguageText("UI_Store_NoPrice")
                : product.price
            : "￦" + GUtilCore.NumberToCommaText(goods.Price);
}

/// <summary>Built-in store of the game's own servers. Asks for confirmation and says that nothing is charged.</summary>
public sealed class HomeStore(string address) : IBillingService
{
    sealed record Inventory(List<StorePurchase> purchases, List<StoreProduct> products);

    public bool IsSupported => address.Length > 0;

    static void Ask<T>(string address, object question, Action<T> answer)
        where T : class
    {
        static IEnumerator Run(WebRequest request, Action<T> answer)
        {
            yield return request;
            T read = null;
            try
            {
                if (request.Succeeded)
                    read = JsonSerializer.Deserialize<T>(request.Body);
            }
            catch (JsonException) { }
            answer(read);
        }
        InappMgr.instance.StartRoutine(
            Run(WebRequest.Post(address, Encoding.UTF8.GetBytes(JsonSerializer.Serialize(question)), "application/json", 10), answer)
        );
    }

    public void QueryInventory(Action<List<StorePurchase>, List<StoreProduct>> answer) =>
        Ask<Inventory>(address + "store/owned", new { owner = Device.Id }, found => answer(found?.purchases, found?.products));

    public void Purchase(string productId, Action<StorePurchase, int> answer)
    {
        var (hero, goods) = (GetMyCharInfo()._charId, InappMgr.GetGoodsByIap(productId));
        GameMsgCore.instance.Show_SystemMsgBoxKey(
            "UI_Store_Title",
            "UI_Store_Free",
            eMsgBoxType.YesNo,
            (_, isYes) =>
            {
                if (isYes)
                    Ask<StorePurchase>(
                        address + "store/purchase",
                        new
                        {
                            owner = Device.Id,
                            product = productId,
                            hero,
                        },
                        purchase => answer(purchase, -1)
                    );
                else
                    answer(null, IBillingService.Cancelled);
            }
        );
        // Close the question if the product's goods change at midnight, because the player was shown the old ones.
        SMsgBox.instance.LastsWhile(() => GetMyCharInfo()._charId == hero && InappMgr.GetGoodsByIap(productId) == goods);
    }

    public void Consume(StorePurchase purchase, Action<bool> answer) =>
        Ask<object>(address + "store/consume", new { owner = Device.Id, token = purchase.purchase_token }, found => answer(found != null));
}
