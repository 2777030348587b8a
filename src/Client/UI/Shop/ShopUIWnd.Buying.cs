/*
 * Chooses the purchase popup for some goods and carries a purchase through to the request.
 * BuyPurchaseAndGoodsCheck tests the arguments and the funds, then BuyPurchaseAndGoods runs a
 * chain of optional questions, where each "yes" calls the next step and a "no" ends the purchase.
 * The last step compares the terms with those noted at the start, closes the popups and hands over
 * to the in-app purchase or to BuyGoods. Shop and terms are captured before the first question,
 * because the player may take any time to answer.
 */
namespace Vandor.Client;

// Buying goods: all purchases in all shops are checked and sent here.
public sealed partial class ShopUIWnd
{
    /// <summary>
    /// MissionGoods and Package share a value but belong to different columns, GoodsType and
    /// TreasureBoxType. Booster is an item ID.
    /// </summary>
    const int MissionGoods = 1,
        Package = 1,
        Booster = 2100310;

    static readonly string[] PurchasePopups =
    [
        "PopupPurchase",
        "PopupPurchaseMulti",
        "PopupPurchaseCollection",
        "PopupPurchasePackage",
        "PopupPurchaseList",
    ];

    /// <summary>
    /// Closes only popups that exist and are active, so it may be called when none is open, as on
    /// closing the window or just before a purchase is sent.
    /// </summary>
    public static void CloseAllPopup()
    {
        foreach (var name in PurchasePopups)
            if (PopupUIWnd.Existing(name).Is(out var popup) && popup.Active)
                PopupUIMgr.instance.ClosePopup(popup);
    }

    /// <summary>Opens the purchase popup that fits the goods.</summary>
    public void SetPopupPurchase(TData_Goods goods)
    {
        if (goods == null)
            return;
        // Comes before the item lookup, so mission goods need no item row. Goods of this type
        // whose mission ID is 0 go on to the choice by item.
        if (goods.GoodsType == MissionGoods && ConstShop.TryGetMissionID(goods.GoodsID) != 0)
        {
            Open<ShopPopupPurchase>("PopupPurchaseMission", goods);
            return;
        }
        if (GExcelTableMgr.ItemTable.TryGetData(goods.ItemID) is not { } item)
            return;
        // The first match wins: a mount that can be bought in bulk opens the bulk popup, not the
        // collection one. If the collection popup cannot be obtained, its condition fails and the
        // later branches still choose a popup.
        if (goods.IsBulkBuyable == 1)
            Open<ShopPopupPurchase>("PopupPurchaseMulti", goods);
        else if (
            (eItemType)item.ItemType
                is eItemType.CollectionItem
                    or eItemType.Mount
                    or eItemType.Pet
                    or eItemType.Changeform
                    or eItemType.Wing
            && PopupUIWnd.TryGetPopupUI<ShopPopupPurchaseCollection>("PopupPurchaseCollection").Is(out var popup)
        )
            popup.ShowPopupPurchaseCollection(goods);
        else if (GExcelTableMgr.ItemTreasureBoxTable.TryGetData(goods.ItemID) is { TreasureBoxType: Package })
            Open<ShopPopupPurchase>("PopupPurchasePackage", goods);
        else
            Open<ShopPopupPurchase>("PopupPurchase", goods);
    }

    static void Open<T>(string name, TData_Goods goods)
        where T : ShopPopupPurchase
    {
        if (PopupUIWnd.TryGetPopupUI<T>(name).Is(out var popup))
            popup.SetPopupPurchase(goods);
    }

    public void BuyPurchaseAndGoodsCheck(TData_Goods goods, int count)
    {
        if (goods == null || count < 1)
            return;
        // Funds are checked for the whole count, and a shortage ends here with a message. The blue
        // currency asks first, showing the full price; the window may be gone when the player
        // answers, hence the test of this.
        if (!GoodsView.CanPay(goods, count))
            GameMsgCore.Show_Msg_CurrenyInsufficient(goods.CurrencyType);
        else if (goods.CurrencyType == (int)eCurrencyType.Currency_BlueTolen)
            GameMsgCore.Show_MsgConfirmUseGoldTolen(
                GoodsView.PriceOf(goods, count),
                () =>
                {
                    if (this != null)
                        BuyPurchaseAndGoods(goods, count);
                }
            );
        else
            BuyPurchaseAndGoods(goods, count);
    }

    public void BuyPurchaseAndGoods(TData_Goods goods, int count)
    {
        // Noted once, before any question. Buy compares these terms with fresh ones, and BuyGoods
        // sends this shop even if another tab was opened meanwhile.
        var (shop, terms) = (curShopID, GoodsView.TermsOf(goods, count));
        if (ConstShop.CheckGoodsRequirement(goods) == ConstShop.RequirementResult.Rank && goods.LevelLimitedSale == 0)
            Ask(GetLanguageText("UI_Shop_LevelCondition_Desc"), AskForFree);
        else
            AskForFree();

        // Warns if the goods will soon be free again, because a paid purchase uses up one of the free ones.
        void AskForFree()
        {
            // Asks only if this purchase costs something, free ones remain and the next is still
            // some time away. A wait of 0 goes straight on to the booster question.
            if (
                terms.Price > 0
                && ConstShop.GetRemainFreeOfferCount(goods) > 0
                && ConstShop.GetRemainFreeOfferTime(goods) is > 0 and var wait
            )
                Ask(
                    StringFormatKey("UI_Shop_FreeSoon_Desc", ChangeTimeSecToTwoString(wait), ConstShop.GetPriceText(terms.Price)),
                    AskForBooster
                );
            else
                AskForBooster();
        }

        void AskForBooster()
        {
            if (CheckPosionBoosterHigh(goods))
                Ask(GetLanguageText("UI_Shop_Warning_Potion_Booster_High"), Buy);
            else
                Buy();
        }

        void Buy()
        {
            // The price may have changed while the questions were open. If Hold returns false,
            // nothing is closed or sent.
            if (!Terms.Hold(terms, GoodsView.TermsOf(goods, count), PopupUIMgr.instance.PopupRefresh))
                return;
            CloseAllPopup();
            // Currency type 0 goes to the in-app purchase; every other type is sent as a request
            // to the game server.
            if (goods.CurrencyType == 0)
                InappMgr.instance.purhcaseProduct(goods);
            else
                BuyGoods(goods, shop, count);
        }
    }

    static void Ask(string question, Action does) =>
        GameMsgCore.instance.Show_GameMsgBox(
            GetLanguageText("UI_Shop_LevelCondition_Title"),
            question,
            eMsgBoxType.YesNo,
            (_, isYes) =>
            {
                // Being static, this tests the singleton instead of this. "No" simply drops the
                // next step, which ends the chain.
                if (isYes && instance != null)
                    does();
            }
        );

    /// <summary>Whether the goods are or contain the strong booster. The player is warned, because a second one is easily wasted.</summary>
    public static bool CheckPosionBoosterHigh(TData_Goods goods) =>
        goods.ItemID == Booster
        || (GExcelTableMgr.ItemTreasureBoxRewardTable.TryGetDataListById(goods.ItemID) ?? []).Exists(row => row.RewardItemID == Booster);

    static void BuyGoods(TData_Goods goods, int shop, int count)
    {
        // Plays the coin sound when gold is either the price or the goods, but not when the total
        // price is 0.
        if ((goods.CurrencyType == ConstItem.Gold || goods.ItemID == ConstItem.Gold) && GoodsView.PriceOf(goods, count) > 0)
            SoundMgr.instance.PlaySoundEffect("UI_Coin");
        GamePacket.instance.SendReq_BuyGoods(goods.GoodsID, shop, ConstShop.IsShowSaleMark(goods.GoodsID, out _), count);
        // Starts the wait display only once the request has been sent.
        Unanswered.ShowWait();
    }
}
