/*
 * Buys, rents, opens and trades goods against a local server, partly through the shop's windows
 * and partly by sending requests directly, which passes by the client's own checks. A typical test
 * sets the clock, enters with a hero of a certain level, puts money into his bag inside the
 * server's loop and waits until the client has it. It then notes the amounts, buys, and compares.
 * Limits and offers depend on the day, so GoTo has to come before whatever relies on a weekday.
 * Open and Choose lead through the window up to the popup with the price, and Owned reads the
 * result.
 */
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

public class ShopTest
{
    /// <summary>
    /// Blue is used both as an item number when money is given and as a currency number when it is
    /// counted, so the two numberings must agree.
    /// </summary>
    const int Offers = 6,
        Blue = 2;

    /// <summary>
    /// Counts what the client knows. After a purchase or a gift this lags behind the server, so
    /// tests wait for it with Until or Settle before they compare.
    /// </summary>
    static long Owned(int item) => ConstItem.GetItemAmount(item, true, true, true, 0);

    /// <summary>Presses the price button of these goods in the open shop.</summary>
    internal static void Choose(Game game, int goods)
    {
        // Goods can have views that are hidden or have no price button. Those are skipped, because
        // a tap on them would open nothing.
        GoodsView Shown() =>
            SceneObject
                .FindLoaded<GoodsView>()
                .FirstOrDefault(view =>
                    view.Owner.ActiveInHierarchy && view.Goods?.GoodsID == goods && view.Owner.Find("btn_price") != null
                );
        // The views appear some time after the shop opens or changes its page. The view is looked
        // up again for the tap, in case it was rebuilt meanwhile.
        game.Until(() => Shown() != null, "goods " + goods);
        Shown().Owner.Find("btn_price").Get<Button>().Tap();
    }

    /// <summary>
    /// The order matters: the first call brings up the window whose instance the second one uses to
    /// show the shop and its category.
    /// </summary>
    internal static void Open(Game game, int shop, int category)
    {
        GameUIWndMgr.instance.OpenWindow(eMenuType.Shop, true);
        ShopUIWnd.instance.ShowShopWindow(shop, category);
    }

    /// <summary>Sets the clock to noon of the next such day.</summary>
    internal static void GoTo(DayOfWeek day)
    {
        // Uses the server's time, since its weekday decides which goods and limits apply.
        var now = GTimeMgr.GetNow_Server();
        // From Wednesday (3) to Monday (1) it is (1 - 3 + 7) % 7 = 5 days. If it is already that
        // day, the result is 0 days, so the clock moves to noon of the same date. The server's
        // noon is 3 o'clock UTC, hence 12 - 9.
        Clock.SetUtcNow(now.Date.AddDays(((int)day - (int)now.DayOfWeek + 7) % 7).AddHours(12 - 9));
    }

    [Fact]
    public void FreeAndLimitedGoodsAreCountedAndReset()
    {
        using var game = new Game(options => options.Born = hero => hero.Level = 6);
        // Wednesday is the day before the event, so the usual goods are on sale until the test
        // moves on to Thursday.
        GoTo(DayOfWeek.Wednesday);
        game.Enter();
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Belongings>().Give(game.Hero(), (1, 5000), (Blue, 100));
        });
        Assert.True(ConstShop.IsAnythingFree());

        // One chest is free. After a while the next one is, and its button reappears by itself.
        Open(game, Offers, 1);
        game.Until(() => ConstItem.GetGold() >= 5000, "a purse");
        // The amounts before the purchase, read only after the gift has arrived. The sums of this
        // test refer to this gold until it is read anew on Thursday.
        var gold = ConstItem.GetGold();
        var chests = Owned(24001);
        Choose(game, 6001);
        game.Tap("PopupPurchase/popup/frame/view/btn_price");
        game.Until(() => Owned(24001) == chests + 1, "the free chest");
        Assert.Equal(gold, ConstItem.GetGold());
        var chest = GExcelTableMgr.GoodsTable.TryGetData(6001);
        // One of the two free chests is taken. The other still counts as remaining but isn't free
        // yet, because the waiting time has just begun.
        Assert.False(ConstShop.CheckFreeOfferGoods(chest));
        Assert.Equal(1, ConstShop.GetRemainFreeOfferCount(chest));

        // A player who is about to pay for something that will be free soon is asked first.
        ShopUIWnd.instance.BuyPurchaseAndGoodsCheck(chest, 1);
        game.Tap("btnNO");
        game.Settle();
        Assert.Equal(gold, ConstItem.GetGold());
        // Moves the start of the waiting time back instead of the clock. Setting the clock could
        // change the day, and with it the limits that are checked next.
        GetMyCharInfo()._goodsFreeOfferTimePivotDic[6001] -= 300;
        game.Until(
            () => ConstShop.IsAnythingFree() && SceneObject.FindLoaded<Label>().Any(label => label.Text == "Free (1/2)"),
            "another one"
        );

        // Five packs are allowed a day: three now, then at most two, and five again on the next day.
        Choose(game, 6002);
        game.Tap("PopupPurchaseMulti/popup/frame/amount/btn_plus");
        game.Tap("PopupPurchaseMulti/popup/frame/amount/btn_plus");
        // The player must pay exactly what he was shown. If the price has changed, the new one is shown first.
        var pack = GExcelTableMgr.GoodsTable.TryGetData(6002);
        // With three packs chosen, 160 makes 480 and 150 makes 450. Both times the tap only
        // updates the price shown and the gold stays the same. The loop ends at 150, the price on
        // which the later sums are based.
        foreach (var (price, shown) in ((int, string)[])[(160, "480"), (150, "450")])
        {
            pack.Price = price;
            game.Tap("PopupPurchaseMulti/popup/frame/view/btn_price");
            game.Settle();
            Assert.Equal((gold, shown), (ConstItem.GetGold(), Game.Text("PopupPurchaseMulti/popup/frame/view/btn_price/txt_value")));
        }
        // The same button now pays, because the price hasn't changed since it was last shown.
        game.Tap("PopupPurchaseMulti/popup/frame/view/btn_price");
        game.Until(() => ConstItem.GetGold() == gold - 450, "three packs");
        PopupUIMgr.instance.CloseAllPopup();
        Choose(game, 6002);
        // The maximum is what the daily limit leaves: 5 - 3 = 2 packs. Together with the first
        // three that makes 5 * 150 = 750.
        game.Tap("PopupPurchaseMulti/popup/frame/amount/btn_max");
        game.Tap("PopupPurchaseMulti/popup/frame/view/btn_price");
        game.Until(() => ConstItem.GetGold() == gold - 750, "the last two");
        // Asks for a sixth pack without the window, so it is the server that has to refuse it.
        GamePacket.instance.SendReq_BuyGoods(6002, Offers, false, 1);
        game.Settle();
        Assert.Equal(gold - 750, ConstItem.GetGold());

        // A bought mission also pays for levels that the hero already has. Its rewards can't be claimed before it is bought.
        GamePacket.instance.SendReq_RewardMission(701);
        game.Settle();
        PopupUIMgr.instance.CloseAllPopup();
        ShopUIWnd.instance.ShowShopWindow(Offers, 6);
        var tolens = ConstItem.GetCurrency(Blue);
        Choose(game, 6501);
        game.Until(() => SceneObject.FindActive("ShopMissionScrollItem/btn_claim") != null, "the steps");
        // The steps and their buttons are visible before the purchase, and the button tells why it
        // can't be used yet.
        Assert.Equal("Buy this first.", SceneObject.FindActive("ShopMissionScrollItem/btn_claim").Get<WhyNot>().Words);
        game.Tap("PopupPurchaseMission/popup/frame/view/btn_price");
        game.Until(() => ConstShop.IsRewardableMissionExist_MissionID() == 701, "rewards to claim");
        Assert.Equal(tolens - 50, ConstItem.GetCurrency(Blue));
        PopupUIMgr.instance.CloseAllPopup();
        GameUIWndMgr.instance.CloseWindow();
        game.Tap("btn_mission");
        game.Until(() => SceneObject.FindActive("ShopMissionScrollItem/btn_claim") != null, "the rewards' page");
        // The values are running totals: the first claim pays 20 and the second 40. One request
        // claims one step, so each is awaited before the next is sent.
        foreach (var sum in (int[])[20, 60])
        {
            GamePacket.instance.SendReq_RewardMission(701);
            game.Until(() => ConstItem.GetCurrency(Blue) == tolens - 50 + sum, "a reward");
        }
        GamePacket.instance.SendReq_RewardMission(701);
        game.Settle();
        // The mission cost 50 and paid 60, which leaves 10 more than before. The third claim added
        // nothing, because no reward was left for the hero's level.
        Assert.Equal(tolens + 10, ConstItem.GetCurrency(Blue));

        // On Thursday the event's goods replace the usual ones, even in a shop that is already open.
        PopupUIMgr.instance.CloseAllPopup();
        Open(game, Offers, 1);
        // Asks for the goods that the client would list now, so the same check serves before and
        // after the change of day.
        bool Sells(int goods) => ConstShop.GetVisibleShopGoods(Offers, 1).Exists(row => row.GoodsID == goods);
        Assert.True(Sells(6010) && !Sells(6017) && !Sells(6016));
        GoTo(DayOfWeek.Thursday);
        game.Until(() => !Sells(6010) && Sells(6017) && Sells(6016), "the event");
        // Read again, because the purchase that follows belongs to another day. It succeeds
        // although five packs were bought on Wednesday, so the count has started anew.
        gold = ConstItem.GetGold();
        GamePacket.instance.SendReq_BuyGoods(6002, Offers, false, 1);
        game.Until(() => ConstItem.GetGold() == gold - 150, "a pack of the new day");
    }

    [Fact]
    public void AFullBagLimitsThePurchase()
    {
        const int potion = 20001,
            sword = 10101,
            price = 25;
        using var game = new Game();
        game.Enter();
        // The number of empty slots. A sword takes one slot, so giving this many fills the bag
        // exactly.
        var free =
            ConstItem.GetMaxInvenCapacity(ITEM_CONTAINER_CATEGORY.COMMON)
            - ConstItem.GetInventoryItemList(ITEM_CONTAINER_CATEGORY.COMMON).Count;
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Belongings>().Give(game.Hero(), (1, 100_000), (sword, free));
        });
        game.Until(() => ConstItem.IsInvenFull(ITEM_CONTAINER_CATEGORY.COMMON) && ConstItem.GetGold() >= 100_000, "a full bag");
        // Potions lie on each other up to 999, so even a full bag has room for 999 minus those he
        // already has.
        var (gold, room) = (ConstItem.GetGold(), 999 - Owned(potion));
        Open(game, 1, 1);
        Choose(game, 1001);
        // The gold would pay for about 4,000 potions at 25 each. The button must stop at the room
        // that is left, not at what the hero can afford.
        game.Tap("PopupPurchaseMulti/popup/frame/amount/btn_max");
        game.Tap("PopupPurchaseMulti/popup/frame/view/btn_price");
        game.Until(() => Owned(potion) == 999, "as many potions as lie on each other");
        Assert.Equal(gold - room * price, ConstItem.GetGold());

        // The collection has a limit of its own, and each piece of food takes a slot.
        const int pet = 51001,
            treat = 55002;
        var places =
            ConstItem.GetMaxInvenCapacity(ITEM_CONTAINER_CATEGORY.COLLECTIONITEM)
            - ConstItem.GetInventoryItemList(ITEM_CONTAINER_CATEGORY.COLLECTIONITEM).Count;
        game.Server.Loop.Do(() =>
        {
            // Leaves three places free, so the largest purchase of food must be exactly three
            // pieces.
            game.Server.Game.Of<Belongings>().Give(game.Hero(), (pet, places - 3));
        });
        game.Until(() => Owned(pet) >= places - 3, "nearly a full collection");
        Open(game, 3, 4);
        Choose(game, 3042);
        game.Tap("PopupPurchaseMulti/popup/frame/amount/btn_max");
        game.Tap("PopupPurchaseMulti/popup/frame/view/btn_price");
        game.Until(() => Owned(treat) == 3, "as much food as there is room for");
    }

    /// <summary>
    /// The hero already owns a seal and wings for good. The shop must tell him so at the price
    /// button, and the server must refuse the same goods when they are requested directly.
    /// </summary>
    [Fact]
    public void NothingIsSoldThatBringsAHeroNothing()
    {
        const int seal = 110,
            wings = 52002;
        using var game = new Game(options => options.Born = hero => hero.Level = 6);
        game.Enter();
        BagTest.Get(game, (1, 5000), (Blue, 1000), (seal, 1), (wings, 1));
        var purse = (ConstItem.GetGold(), ConstItem.GetCurrency(Blue));
        // A second ticket, and a week with wings that he has for good.
        foreach (var (shop, category, goods) in (ReadOnlySpan<(int, int, int)>)[(1, 2, 1018), (4, 2, 4013)])
        {
            Open(game, shop, category);
            GoodsView Shown() => SceneObject.FindLoaded<GoodsView>().FirstOrDefault(view => view.Goods?.GoodsID == goods);
            game.Until(() => Shown() != null, "goods " + goods);
            Assert.Equal(GetLanguageText("UI_CommonText_Own"), Shown().Owner.Find("btn_price").Get<WhyNot>().Words);
            // The request passes by the blocked button. Gold and Tolens are compared together, so
            // it doesn't matter which of them the goods cost.
            GamePacket.instance.SendReq_BuyGoods(goods, shop, false, 1);
            game.Settle();
            Assert.Equal(purse, (ConstItem.GetGold(), ConstItem.GetCurrency(Blue)));
        }
    }

    /// <summary>
    /// The three cases rent something from three different shops. The last number is the item that
    /// the goods must bring.
    /// </summary>
    [Theory, InlineData(1, 1031, 131), InlineData(4, 4013, 52002), InlineData(Offers, 6305, 53011)]
    public void RentingAgainAddsTime(int shop, int goods, int item)
    {
        using var game = new Game(options => options.Born = hero => hero.Level = 6);
        game.Enter();
        BagTest.Get(game, (1, 5000));
        for (var times = 1; times <= 2; times++)
        {
            GamePacket.instance.SendReq_BuyGoods(goods, shop, false, 1);
            game.Settle();
            // Single also shows that the second renting prolongs the item the hero has instead of
            // adding another one.
            var lent = Assert.Single(ConstItem.GetCurrentItemList(), held => held.item_id == item);
            var hours = GExcelTableMgr.GoodsTable.TryGetData(goods).Duration * times;
            // The expected time grows with the number of purchases: after the second, twice the
            // duration in hours must remain. Up to 60 seconds may be missing, because the clock
            // goes on during the test.
            Assert.InRange(lent.expiry_time - GameServer.Stamp, hours * 3600 - 60, hours * 3600);
            // Closes the popup with the received item, so that the second round finds the same
            // screen as the first.
            game.Tap("PopupGetItem/BTN/btn_ok");
            game.Settle();
        }
    }

    [Fact]
    public void AStoreMissionStartsAfterThePayment()
    {
        using var game = new Game(options => options.Born = hero => hero.Level = 6);
        game.Enter();
        Open(game, Offers, 6);
        Choose(game, 6504);
        game.Tap("PopupPurchaseMission/popup/frame/view/btn_price");
        // These goods are paid for in the store, which asks for a confirmation of its own after
        // the tap on the price.
        game.Tap("btnYES");
        game.Until(() => ConstQuest.GetMissionInfoByMissionID(702) != null, "the mission");
        // The popup may stay open after the purchase, but it must no longer offer a price.
        game.Until(() => SceneObject.FindActive("PopupPurchaseMission/popup/frame/view/btn_price") == null, "nothing more to buy");
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void BoxesAreShownAsCardsAndCostumesCanBeTriedOn()
    {
        using var game = new Game(options => options.Born = hero => hero.Level = 6);
        // The goods on sale change with the weekday, so a fixed day keeps the offers of this test
        // the same whenever it runs.
        GoTo(DayOfWeek.Tuesday);
        game.Enter();
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Belongings>().Give(game.Hero(), (1, 20000), (Blue, 2000));
            // Sets the gauge to 9 points that are still valid for a while. The next purchase
            // brings the tenth, so the bonus can be seen without nine purchases before it.
            game.Hero().Character!.Purchases[6102] = new() { Points = 9, PointsUntil = GameServer.Stamp + 9999 };
        });
        game.Until(() => ConstItem.GetCurrency(Blue) >= 2000, "a purse");

        // Eleven boxes are shown as eleven cards, and the bag has room for exactly those. The tenth purchase fills the bonus gauge.
        Open(game, Offers, 2);
        var (things, tolens) = (ConstItem.GetCurrentItemList().Count, ConstItem.GetCurrency(Blue));
        Choose(game, 6102);
        game.Tap("PopupPurchase/popup/frame/view/btn_price");
        // News that could tell what the cards hide waits until they are turned over: the world's about a rare item, and the hero's own about
        // a complete collection.
        game.Until(() => SceneObject.FindActive("PopupGachaEffect/btn_open") != null, "the cards");
        // Older news must have gone, or the check below couldn't tell it from the news that is
        // held back.
        game.Until(() => SceneObject.FindActive("rolling_msg") == null, "no older news");
        GameMsgCore.instance.Show_PopupMessage_UINotify(eNotifyType.ROLLING_MSG_BOTTOM, "A rare item!");
        // These three items complete the collection that is named in the message below. They count
        // as new things in the bag, so the expected number grows by 3.
        BagTest.Get(game, (53002, 1), (52001, 1), (54001, 1));
        things += 3;
        // Gives the news time to appear wrongly. Without this pause, the checks for its absence
        // would pass at once and prove nothing.
        game.Settle(1);
        Assert.Null(SceneObject.FindActive("rolling_msg"));
        Assert.Null(SceneObject.FindActive("system_msg"));
        Assert.False(PopupUIWnd.instance._popupMessage.IsPresenting);
        game.Tap("PopupGachaEffect/btn_open");
        game.Until(() => SceneObject.FindActive("PopupGachaEffect/btn_ok") != null, "all turned over");
        game.Until(() => SceneObject.FindActive("rolling_msg") != null, "the news");
        Assert.Equal(
            StringFormatKey("UI_CollectionSet_SystemMsg_Complete", GetLanguageText("CollectionSet_3")),
            Game.Text("system_msg/txt_msg")
        );
        // Only cards that are both visible and turned over count, since others may be loaded but
        // hidden.
        Assert.Equal(11, SceneObject.FindLoaded<PopupGachaResultItem>().Count(card => card.Owner.ActiveInHierarchy && card._isOpened));
        Assert.Equal((things + 11, tolens - 300), (ConstItem.GetCurrentItemList().Count, ConstItem.GetCurrency(Blue)));
        Assert.NotNull(SceneObject.FindActive("PopupGachaEffect/fever"));
        game.Tap("PopupGachaEffect/btn_retry");
        game.Until(() => ConstItem.GetCurrentItemList().Count == things + 22, "eleven more");
        game.Until(() => SceneObject.FindActive("PopupGachaEffect/btn_open") != null, "their cards");
        // The first purchase filled the gauge from 9 to 10 and emptied it. The retry is the first
        // point of the new round.
        Assert.Equal(1, ConstShop.GetGachaBonusGauge(6102));
        PopupUIMgr.instance.CloseAllPopup();

        // For items with a random level, the card counts up to it before the player can go on.
        Choose(game, 6105);
        game.Tap("PopupPurchase/popup/frame/view/btn_price");
        game.Tap("PopupGachaEnchantEffect/btn_open");
        game.Tap("PopupGachaEnchantEffect/btn_ok");

        // A click on the festival's image shows what it costs before anything is paid.
        PopupUIMgr.instance.CloseAllPopup();
        ShopUIWnd.instance.ShowShopWindow(Offers, 5);
        // Read just before the click, because the purchases above have changed the amount.
        var purse = ConstItem.GetCurrency(Blue);
        game.Tap("cEventBannerBoard/view");
        game.Until(() => SceneObject.FindActive("PopupPurchase/popup/frame/view/btn_price") != null, "the price");
        Assert.Equal(purse, ConstItem.GetCurrency(Blue));
        PopupUIMgr.instance.CloseAllPopup();

        // A robe with a hood can't be worn with a hat, so the hat is deselected. Robe and gloves are one purchase in two currencies.
        ShopUIWnd.instance.ShowShopWindow(Offers, 4);
        // The order matters: the hat (6301) is chosen first, so the robe that follows has
        // something to push out. The gloves go with both.
        foreach (var goods in (int[])[6301, 6302, 6303])
            Choose(game, goods);
        game.Until(() => ShopUIWnd.instance._costumeItemBoard.GetCurrentItemDataList().Count == 2, "robe and gloves");
        Assert.False(ShopUIWnd.instance._costumeItemBoard.IsSelectedGoods(6301));
        game.Tap("cCostumeItemBoard/btn_purchase");
        game.Tap("PopupPurchaseList/popup/frame/btn_purchase");
        game.Until(() => Owned(53012) == 1 && Owned(53013) == 1, "both");
        // Refers to the amount at the start of the test, so the 720 include the 300 for the first
        // eleven boxes and whatever was paid in this currency after them.
        Assert.Equal(tolens - 720, ConstItem.GetCurrency(Blue));
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void PurchasesAndLimitsSurviveARestart()
    {
        // Both games get this directory as their home, so the second finds what the first has
        // stored.
        var home = Directory.CreateTempSubdirectory("vandor-again");
        static int Left(int goods) => ConstShop.GetRemainPurchaseCount(GExcelTableMgr.GoodsTable.TryGetData(goods));
        // Builds a game on the shared directory. It must be disposed of before the next one
        // starts, which the two using blocks below take care of.
        Game Start() => new(options => options.Born = hero => hero.Level = 6, home: home.FullName);
        static void Buy(Game game, int goods, int amount)
        {
            GamePacket.instance.SendReq_BuyGoods(goods, Offers, false, amount);
            game.Settle();
        }

        using (var game = Start())
        {
            game.Enter();
            game.Server.Loop.Do(() =>
            {
                game.Server.Game.Of<Belongings>().Give(game.Hero(), (1, 5000));
            });
            foreach (var (goods, amount) in (ReadOnlySpan<(int, int)>)[(6001, 1), (6002, 5), (6003, 1), (6006, 1)])
                Buy(game, goods, amount);
            // One of two free chests is left, none of the five daily packs, and none of the goods
            // that are sold once.
            Assert.Equal((1, 0, 0), (Left(6001), Left(6002), Left(6003)));
            // The game ends after the payment in the store and before the delivery.
            InappMgr.instance.Service.Purchase("vandor.tolens.100", (_, _) => { });
            game.Tap("btnYES");
            // The order must have reached the server's records before the game is closed. The
            // callback given to the store does nothing, so the Tolens stay undelivered.
            game.Until(() => game.Server.Loop.Ask(() => game.Server.Accounts.Realm.Orders.Count) == 1, "an order");
        }
        using (var game = Start())
        {
            Scenes.Load("LoginScene");
            // The hero exists already, so the player returns to him from the login scene instead
            // of entering anew.
            game.Return();
            Assert.Equal((1, 0, 0), (Left(6001), Left(6002), Left(6003)));
            Assert.True(ConstShop.GetRemainFreeOfferTime(GExcelTableMgr.GoodsTable.TryGetData(6001)) > 0);
            // Goods bought while the clock was a year ahead must be available again after the usual time.
            var hourly = GExcelTableMgr.GoodsTable.TryGetData(6006);
            // Pretends that the purchase happened a year in the future. The remaining time must
            // still lie within the usual hours and not grow by that year.
            GetMyCharInfo()._goodsPurchaseInfoList.Find(static record => record.goods_id == 6006).purchase_time += 365 * 86_400;
            Assert.InRange(ConstShop.GetPeriodicGoodsRemainTimeSec(hourly), 1, hourly.PurchaseLimitHour * 3600L);
            // The test does nothing for this: after the return, the order left open by the first
            // game is delivered by itself.
            game.Until(() => ConstItem.GetCurrency(3) == 100, "what the store owes");
            Open(game, Offers, 1);
            Assert.Contains(SceneObject.FindLoaded<Label>(), label => label.Text == "Today 5 of 5");
            var potions = Owned(20001);
            Buy(game, 6002, 1);
            // The sixth pack of the day is refused after the restart as well, so the server has
            // kept its count too.
            Assert.Equal(potions, Owned(20001));

            // The shop stays open at midnight.
            PopupUIMgr.instance.CloseAllPopup();
            GoTo(DayOfWeek.Thursday);
            game.Until(() => SceneObject.FindLoaded<Label>().Any(label => label.Text == "Today 0 of 5"), "five more");
            Buy(game, 6002, 1);
            // One pack brings ten potions and leaves four for the day. The goods 6003 are still
            // used up, because a new day alone doesn't renew them.
            Assert.Equal((potions + 10, 4, 0), (Owned(20001), Left(6002), Left(6003)));
            GoTo(DayOfWeek.Monday);
            // On Monday they are available again, together with all five packs, so their limit
            // lasts for a week.
            Assert.Equal((5, 1), (Left(6002), Left(6003)));
            // Still 100 and not 200: the order from before the restart was delivered only once.
            Assert.Equal(100, ConstItem.GetCurrency(3));
        }
        // Comes after both using blocks, when neither game needs its files any longer.
        home.Delete(recursive: true);
    }

    /// <summary>
    /// Cuts the connection at different moments of a purchase and checks that the goods arrive and
    /// are paid for exactly once. This is done for the shop, the market and the store.
    /// </summary>
    [Fact]
    public void ADisconnectAfterBuyingBuysOnce()
    {
        using var game = new Game(options => options.Born = hero => hero.Level = 12);
        game.Enter();
        // An offer of 50 hides at 5 gold each. It is put straight into the market's list, so no
        // second player is needed to sell them.
        var offer = new Offer
        {
            Id = 7,
            Item = new() { Item = 30001, Amount = 50 },
            Price = 5,
            State = MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE,
            Since = GameServer.Stamp,
        };
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Belongings>().Give(game.Hero(), (1, 5000));
            game.Server.Accounts.Realm.Market.Offers.Add(offer);
        });
        game.Until(() => ConstItem.GetGold() >= 5000, "a purse");
        // Lets the given number of frames pass after the request, cuts all connections and waits
        // until the purchase has arrived. The last three seconds give a request that was sent
        // twice the time to show.
        void CutAfter(int frames, Func<bool> done)
        {
            for (var frame = 0; frame < frames; frame++)
                Frames.Step();
            game.Server.Game.Wire.CutAll();
            game.Until(done, $"what was bought {frames} frames before a cut", 30);
            game.Settle(3);
        }
        // With 0 to 3 frames before the cut, it can strike before the request has left, while it
        // is under way or once it has been answered.
        for (var frames = 0; frames < 4; frames++)
        {
            // The store sells these Tolens only once a day.
            GoTo(DayOfWeek.Monday + frames);
            // The clock has just moved on by a day, so the offer gets a fresh date and doesn't
            // grow older from round to round.
            game.Server.Loop.Ask(() => offer.Since = GameServer.Stamp);
            var (gold, potions, hides) = (ConstItem.GetGold(), Owned(20001), Owned(30001));
            Open(game, 1, 1);
            Choose(game, 1001);
            game.Tap("PopupPurchaseMulti/popup/frame/view/btn_price");
            CutAfter(frames, () => Owned(20001) > potions);
            GamePacket.instance.SendReq_BuyMarketItem(offer.Id, 2);
            CutAfter(frames, () => Owned(30001) > hides);
            PopupUIMgr.instance.CloseAllPopup();
            // One potion at 25 and two hides at 5 each make 35 gold. A purchase done twice would
            // show up in the gold as well as in the goods.
            Assert.Equal((gold - 35, potions + 1, hides + 2), (ConstItem.GetGold(), Owned(20001), Owned(30001)));

            var tolens = ConstItem.GetCurrency(3);
            InappMgr.instance.purhcaseProduct(GExcelTableMgr.GoodsTable.TryGetData(9901));
            game.Tap("btnYES");
            // Waits for the moment in between: the store has been paid, but the order isn't marked
            // as consumed. The cut then falls into the delivery.
            game.Until(() => game.Server.Loop.Ask(() => game.Server.Accounts.Realm.Orders.Exists(order => !order.Consumed)), "an order");
            CutAfter(frames, () => ConstItem.GetCurrency(3) > tolens);
            Assert.Equal(tolens + 100, ConstItem.GetCurrency(3));
            Assert.True(game.Server.Loop.Ask(() => game.Server.Accounts.Realm.Orders.TrueForAll(order => order.Consumed)));
            // The player must not be left with an error message or with a popup that still waits
            // for an answer.
            Assert.Null(SceneObject.FindActive("btnOK"));
            Assert.Null(SceneObject.FindActive("PopupSendAsk"));
            PopupUIMgr.instance.CloseAllPopup();
        }

        // The player leaves for the title while the store is still selling. He gets his Tolens when he returns.
        GoTo(DayOfWeek.Friday);
        var before = ConstItem.GetCurrency(3);
        InappMgr.instance.purhcaseProduct(GExcelTableMgr.GoodsTable.TryGetData(9901));
        game.Tap("btnYES");
        // Leaves right after the confirmation, without waiting for the order, so the store's
        // answer finds the player outside the game.
        ReConnectUIMgr.instance.LoginSceneChange();
        game.Until(() => LoginUI.instance != null, "the title");
        game.Return();
        game.Until(() => ConstItem.GetCurrency(3) == before + 100, "what was paid for", 30);
    }

    [Fact]
    public void TheStoreKeepsItsLimitsBeforeAnythingIsDelivered()
    {
        using var game = new Game(options => options.Born = hero => hero.Level = 6);
        GoTo(DayOfWeek.Monday);
        game.Enter();
        // Orders goods directly from the store, without the shop's window. Returns whether the store has sold them.
        bool Orders(string product)
        {
            // Null means that the store hasn't answered yet, which is what the wait below relies
            // on. A refusal is an answer without a purchase and gives false.
            bool? isSold = null;
            InappMgr.instance.Service.Purchase(product, (purchase, _) => isSold = purchase != null);
            game.Tap("btnYES");
            game.Until(() => isSold != null, "the store's answer");
            return isSold == true;
        }
        Assert.True(Orders("vandor.tolens.100"));
        // The callback delivers nothing, so the refusal can only rest on what the store has
        // already sold and not on what the hero received.
        Assert.False(Orders("vandor.tolens.100"));
        Assert.True(Orders("vandor.pack.journey"));
        GoTo(DayOfWeek.Tuesday);
        Assert.True(Orders("vandor.tolens.100"));
        // A day later the Tolens are available again, but the pack isn't, so its limit is longer
        // than a day.
        Assert.False(Orders("vandor.pack.journey"));
        // The store sells 550 Tolens only to heroes of level 10 or higher.
        Assert.False(Orders("vandor.tolens.550"));
        // Raises the level directly on the server. Ask returns only when the change is made, so
        // the next order already meets the new level.
        game.Server.Loop.Ask(() => game.Hero().Character!.Level = 10);
        Assert.True(Orders("vandor.tolens.550"));
    }

    [Fact]
    public void TwentyBoxesShowTwentyResults()
    {
        using var game = new Game(options => options.Born = hero => hero.Level = 6);
        game.Enter();
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Belongings>().Give(game.Hero(), (24021, 20));
        });
        // Gives null when no box is left, which serves both the wait for the gift and the check
        // that all twenty are used up.
        ITEM_INFO Boxes() => GetMyCharInfo()._itemList.Find(item => item.item_id == 24021);
        game.Until(() => Boxes() != null, "twenty boxes");
        // The number of entries in the bag for each item before the boxes are opened, since the
        // hero may already have some of what they contain.
        var before = ConstItem.GetCurrentItemList().GroupBy(item => item.item_id).ToDictionary(kind => kind.Key, kind => kind.Count());
        GamePacket.instance.SendReq_UseItem(Boxes().serial_number, 20, ITEM_CONTAINER_CATEGORY.COMMON);
        game.Until(() => SceneObject.FindActive("PopupGetItem") != null, "what was in them");
        var shown = new Dictionary<int, int>();
        // The popup shows up to five results at a time, and its button leads to the next ones. The
        // loop ends when the button closes it for good.
        while (SceneObject.FindActive("PopupGetItem") != null)
        {
            for (var i = 0; i < 5; i++)
                if (SceneObject.FindActive($"get_item_{i}/cell").Is(out var cell))
                    shown[cell.Get<ItemSlotEquip>()._itemData.ItemID] = Game.Text($"get_item_{i}/cell/txt_count") is { Length: > 0 } count
                        ? int.Parse(count)
                        : 1;
            game.Tap("PopupGetItem/BTN/btn_ok");
            game.Settle(0.3);
        }
        Assert.Null(Boxes());
        Assert.Equal(20, shown.Values.Sum());
        // Compares the cards with the bag: what was shown must have been added to what was there.
        // An item that the hero didn't have before counts from 0.
        foreach (var (item, count) in shown)
            Assert.Equal(before.GetValueOrDefault(item) + count, ConstItem.GetCurrentItemList().Count(held => held.item_id == item));
    }

    /// <summary>
    /// Sends requests that the windows would not offer, one rule broken at a time, and compares the
    /// hero's belongings on the server before and after.
    /// </summary>
    [Fact]
    public void InvalidShopRequestsGainNothing()
    {
        using var game = new Game(options => options.Born = hero => hero.Level = 6);
        // Not the day of the event, so the goods that belong to it must be refused.
        GoTo(DayOfWeek.Monday);
        game.Enter();
        game.Server.Loop.Do(() =>
        {
            // The hero has plenty of the currencies involved, so the refusals can't be explained
            // by a lack of money.
            game.Server.Game.Of<Belongings>().Give(game.Hero(), (1, 50000), (Blue, 500), (3, 500), (5, 500), (8, 500), (15, 50));
        });
        game.Until(() => ConstItem.GetCurrency(15) == 50, "a purse");
        // Reads the server's own list and not the client's copy. Sorting by serial number makes
        // two equal bags give equal texts.
        string Belongings() =>
            game.Server.Loop.Ask(() =>
                string.Join(' ', game.Hero().Character!.Items.OrderBy(item => item.Serial).Select(item => $"{item.Item}:{item.Amount}"))
            );
        var before = Belongings();
        // An amount of -1 could pay the hero instead of charging him, and int.MaxValue times a
        // price of 25 no longer fits into 32 bits. Neither may change the bag.
        foreach (
            var (goods, shop, amount, onSale) in (ReadOnlySpan<(int, int, int, bool)>)
                [
                    (1001, 1, -1, false),
                    (1001, 1, int.MaxValue, false),
                    (1001, 1, 1, true), // these goods have no discount
                    (1001, 2, 1, false), // sold by another shop
                    (999999, 1, 1, false),
                    (9501, 95, 1, false), // sold only to guilds
                    (6016, Offers, 1, false), // sold only during an event
                    (6007, Offers, 1, false), // only for regular customers
                    (6201, Offers, 1, false), // sold only by the platform's store
                    (9901, 1, 1, false),
                    (6001, Offers, 2, false),
                    (6006, Offers, 2, false),
                ]
        )
            GamePacket.instance.SendReq_BuyGoods([
                new()
                {
                    goods_id = goods,
                    shop_id = shop,
                    amount = amount,
                    buy_discount = onSale,
                },
            ]);
        // A purchase of several goods succeeds or fails as a whole, and may not contain the same goods twice.
        GamePacket.instance.SendReq_BuyGoods([new() { goods_id = 6301, shop_id = Offers }, new() { goods_id = 6016, shop_id = Offers }]);
        GamePacket.instance.SendReq_BuyGoods([new() { goods_id = 6005, shop_id = Offers }, new() { goods_id = 6005, shop_id = Offers }]);
        // The hero has 50 coins and 500 Tolens, so 31 is refused because of the limit for one
        // exchange and not for lack of coins.
        foreach (var coins in (int[])[0, -5, 31, int.MaxValue])
        {
            GamePacket.instance.SendReq_ExchangeContentsCoin(true, coins);
            GamePacket.instance.SendReq_ExchangeContentsCoin(false, coins);
        }
        GamePacket.instance.SendReq_PurchaseGoogle(new() { service_id = "me" }, 9901, "vandor", "", "invented", "invented");
        game.Settle();
        Assert.Equal(before, Belongings());
        // A valid request at the end shows that the server still listens and that the exchange
        // works, so the refusals above were real. Ten of the 50 coins become ten Tolens.
        GamePacket.instance.SendReq_ExchangeContentsCoin(true, 10);
        game.Until(() => ConstItem.GetCurrency(15) == 40 && ConstItem.GetCurrency(Blue) == 510, "ten coins' worth");
    }

    /// <summary>
    /// Follows a purchase from the walk to the trader up to the use of the goods, and ends with
    /// goods that the hero can't afford.
    /// </summary>
    [Fact]
    public void ATraderSellsGoodsForGold()
    {
        using var game = new Game();
        game.Enter();
        var trader = LocalObjectMgr.instance._allEntityGroup.OfType<BaseNPC>().First(npc => npc._entityId == 2003);
        Assert.True(Nearby.Approach(trader));
        game.Until(() => PopupDialog.IsOpen, "a word with the trader", 120);
        // Waits for the whole sentence, because the dialogue can be open before its text is
        // complete.
        game.Until(() => Game.Text("PopupDialog/txt_dailog") == "Potions, bandages, good advice. The last one is free.", "her words");
        game.Tap("PopupDialog/btn_skip");
        game.Tap("PopupDialog/spr_npc_function_wnd/btn_function_1");
        game.Until(() => ShopUIWnd.instance != null && ConstShop._curShopID == 1, "her shop");

        // Empties the quick slot, so that the check after the purchase shows that bought potions
        // go there by themselves.
        GamePacket.instance.SendReq_DetachConsumptionItem(ConstItem.GetHPItemInfo().serial_number);
        game.Until(() => ConstItem.GetHPItemInfo() == null, "an empty quick slot");
        var (gold, potions) = (ConstItem.GetGold(), ConstItem.GetItemAmount(20001, true, true, true, 0));
        Choose(game, 1001);
        // The popup starts with one potion, so two taps make three, and 3 * 25 gives the 75 that
        // the button must show.
        for (var more = 0; more < 2; more++)
            game.Tap("PopupPurchaseMulti/popup/frame/amount/btn_plus");
        Assert.Equal("75", Game.Text("PopupPurchaseMulti/popup/frame/view/btn_price/txt_value"));
        game.Tap("PopupPurchaseMulti/popup/frame/view/btn_price");
        game.Until(() => ConstItem.GetItemAmount(20001, true, true, true, 0) == potions + 3, "three potions");
        Assert.Equal(gold - 3 * 25, ConstItem.GetGold());
        game.Until(() => ConstItem.GetHPItemInfo()?.item_id == 20001, "the potions in the empty quick slot");

        // A pack contains what its table rows say.
        game.Server.Loop.Ask(() => game.Hero().Character!.Items.Find(item => item.Item == 1)!.Amount = 5000);
        GamePacket.instance.SendReq_BuyGoods(1023, 1, false, 1);
        game.Until(() => ConstItem.GetItemAmount(24004, true, true, true, 0) == 1, "a pack");
        GamePacket.instance.SendReq_UseItem(
            GetMyCharInfo()._itemList.Find(item => item.item_id == 24004).serial_number,
            1,
            ITEM_CONTAINER_CATEGORY.COMMON
        );
        // The pack brings one piece of 21023 and 50 potions. With the three bought before, the
        // hero has 53 more than at first.
        game.Until(
            () =>
                ConstItem.GetItemAmount(21023, true, true, true, 0) == 1
                && ConstItem.GetItemAmount(20001, true, true, true, 0) == potions + 53,
            "what is in it"
        );
        Assert.Equal(0, ConstItem.GetItemAmount(24004, true, true, true, 0));
        gold = ConstItem.GetGold();

        // Goods that the hero can't pay for aren't sold, even if a client requests them.
        GamePacket.instance.SendReq_BuyGoods(3012, 3, false, 1);
        GamePacket.instance.SendReq_BuyGoods(3001, 1, false, 1);
        // Ask is answered only when the server's loop gets to it, and the frames after it give the
        // client time to receive whatever might have been sold.
        game.Until(() => game.Server.Loop.Ask(() => true), "the server's answer");
        for (var frame = 0; frame < 60; frame++)
            Runtime.Step();
        Assert.Equal(gold, ConstItem.GetGold());
        // The sum of both amounts is 0 only if neither of the two requests brought anything.
        Assert.Equal(0, ConstItem.GetItemAmount(51001, true, true, true, 0) + ConstItem.GetItemAmount(50002, true, true, true, 0));
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void EveryTextOnTheScreenExists()
    {
        using var game = new Game();
        game.Enter();
        // Opens one window after another and lets it run for five frames, so that its labels are
        // filled before they are read.
        foreach (
            var menu in (eMenuType[])
                [eMenuType.Inventory, eMenuType.Skill, eMenuType.MiniMap, eMenuType.Shop, eMenuType.Blacksmith, eMenuType.Setting]
        )
        {
            GameUIWndMgr.instance.OpenWindow(menu, false);
            for (var frame = 0; frame < 5; frame++)
                Runtime.Step();
            // A text that is missing from the language table shows up with these words in it.
            // Loaded labels that are hidden at the moment are checked, too.
            Assert.DoesNotContain(SceneObject.FindLoaded<Label>(), label => label.Text.Contains("No Language"));
        }
    }
}
