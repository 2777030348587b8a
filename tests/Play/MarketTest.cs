/*
 * Plays trading on the market from end to end, with a real game client and its local server in one
 * process. Most tests start a Game, change the server's state inside Server.Loop.Do or Loop.Ask,
 * tap through the client's windows, and wait with game.Until for the client to catch up before
 * they compare anything. Companion heroes act as other sellers and buyers by sending packets
 * without a window. Expected sums follow from amount times unit price, less a fee of a tenth that
 * is rounded down. Two tests work without an entered hero: one restarts the server on the same
 * folder, the other lets time pass in an empty world.
 */
using Vandor.GameData;
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

/// <summary>Tests of buying and selling on the market. Nobody must get anything without paying.</summary>
public class MarketTest
{
    /// <summary>
    /// Reads the client's gold anew at each use, so a test has to copy it into a variable before a
    /// payment to compare it afterwards.
    /// </summary>
    static long Gold => ConstItem.GetGold();

    /// <summary>
    /// Heroes are born at level 12. The test of the long list depends on this number too: a weapon
    /// that requires level 18 must still be too high for the hero.
    /// </summary>
    static void Rich(LocalGameOptions options) => options.Born = character => character.Level = 12;

    /// <summary>
    /// The root menu is used only if the market isn't open yet, so a second visit within a test
    /// just changes the tab.
    /// </summary>
    static void Visit(Game game, string tab)
    {
        if (!GameUIWndMgr.instance.IsWindows(eMenuType.Market))
            MainUIWnd.instance.OnClick_RootMenu(eMenuType.Market);
        game.Tap(tab);
    }

    /// <summary>
    /// Follows one sword through the whole sale by way of the windows: put up, waiting, on sale,
    /// sold, paid, and written into the log.
    /// </summary>
    [Fact]
    public void AnItemIsSoldOnTheMarketAndPaid()
    {
        using var game = new Game(options =>
        {
            Rich(options);
            options.People = 1;
        });
        game.Enter();
        var hero = game.Hero();
        game.Server.Loop.Do(() =>
        {
            // The bag belongs to the server, so it is changed on the server's loop. The client
            // learns of it by packet, which is why the next step waits.
            game.Server.Game.Of<Belongings>().Give(hero, (10103, 1));
        });
        game.Until(() => ConstItem.GetItemAmount(10103, true, true, true, 0) == 1, "a sword");

        Visit(game, "tab_manage");
        game.Tap("thing");
        game.Tap("btn_regist_market");
        var popup = PopupUIWnd.TryGetPopupUI<PopupMarket_ItemInfo>(PopupMarket_ItemInfo.Asset);
        var least = ConstMarket.CalculateFirstPrice(popup._itemInfo);
        // The popup gets the usual price only after the server has answered. Until then the price
        // isn't above the lowest allowed one, and reading it too early would spoil the sum
        // expected at the end.
        game.Until(() => popup._registerSetPrice > least, "the usual price");
        var price = popup._registerSetPrice;
        game.Tap("PopupMarketItemInfo/popup/frame/btn_ok");
        game.Tap("btnYES");
        game.Tap("btnOK");
        // The sword leaves the bag as soon as it is offered, while the offer itself is still
        // waiting for its place.
        Assert.Equal(0, ConstItem.GetItemAmount(10103, true, true, true, 0));
        Assert.Equal("Being put up…", Game.Text("own/grid/row/txt_waiting"));

        // Looks the offer up again at each call, since its state changes with news from the
        // server. Single also fails the test if the offer is missing or was put up twice.
        MARKET_ITEM_INFO Mine() => ConstMarket.GetManageMarketItemList().Single();
        game.Until(() => Mine().state == MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE, "its place on the market", 30);
        game.Until(() => Mine().state == MARKET_ITEM_STATE.MARKET_ITEM_STATE_SOLD_OUT, "a buyer", 200);
        // The seller is notified at once, even above the open window, and the button that leads to his payment has a red dot.
        Assert.Contains(
            GetLanguageText("UI_Market_SellResult_AlarmMSG"),
            Enumerable.Range(1, 3).Select(static line => Game.Text($"PopupMessage/mission_msg/txt_msg{line}"))
        );
        // The badge is on the main menu, so the market window has to be closed and the menu opened
        // before it can be found.
        GameUIWndMgr.instance.CloseAllWindows();
        MainUIWnd.instance.MainMenuOpen(true);
        Assert.NotNull(SceneObject.FindActive("btn_menu_market/spr_badge"));
        Visit(game, "tab_manage");
        // Taken after the sale but before the payment is collected: a sale alone brings no gold,
        // the collecting does.
        var gold = Gold;
        game.Tap("own/grid/row/btn_collect");
        game.Tap("btnYES");
        game.Until(() => ConstMarket.GetManageMarketItemList().Count == 0, "an empty stall");
        // The fee is a tenth, rounded down by integer division. A price of 1005 would bring 1005 -
        // 100 = 905.
        Assert.Equal(gold + price - price / 10, Gold);

        game.Tap("tab_log");
        game.Until(() => Game.Text("trades/grid/row/txt_desc").StartsWith("Sold ", StringComparison.Ordinal), "the story of it");
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>The average price is asked for by item, level and enchantment only. If sales with gems counted, nobody would buy a plain
    /// piece at the price that the market then proposes for it.</summary>
    [Fact]
    public void GemsDoNotRaiseThePriceProposedForPlainGear()
    {
        const int sword = 10103;
        using var game = new Game(options =>
        {
            Rich(options);
            options.People = 1;
        });
        game.Enter();
        var server = game.Server;
        // The order matters. The sword with a gem is sold first, so its price is already among the
        // sales when the plain sword's usual price is asked in the second round.
        foreach (var gem in (int[])[40203, 0])
        {
            BagTest.Get(game, (sword, 1));
            var held = ConstItem.GetItemInfoByItemId(sword);
            // Puts the gem directly into the server's item, or empties the sockets, and then takes
            // the lowest price that the server accepts for exactly this item.
            var least = server.Loop.Ask(() =>
            {
                var item = Belongings.Held(game.Hero(), held.serial_number);
                item.Sockets = gem > 0 ? [new(0, GEM_TYPE.GEM_RED, gem, 1)] : [];
                return server.Game.Prices.FirstPriceOf(item);
            });
            // Forgets the price of the round before. Otherwise the wait below would end at once
            // with the old price instead of the server's new answer.
            ConstMarket.ClearMarketPriceInfo();
            ConstMarket.AskPrice(held);
            game.Until(() => ConstMarket.GetMarketCurPriceInfo(held) != null, "the usual price");
            // An offer below the lowest price would be refused, so that limit wins if the usual
            // price is lower. With a limit of 120 and a usual price of 100, the sword is offered
            // at 120.
            var proposed = Math.Max(least, ConstMarket.GetMarketCurPriceInfo(held).current_price);
            GamePacket.instance.SendReq_RegisterMarketItem(held.serial_number, 1, proposed);
            // Offers with seller 0 come from the market itself, so a seller other than 0 marks the
            // hero's own offer.
            game.Until(() => server.Loop.Ask(() => server.Accounts.Realm.Market.Offers.Exists(offer => offer.Seller != 0)), "an offer");
            // Runs the server's time forward in one go, so that the simulated buyers have their
            // chance without the test waiting for them.
            server.Loop.Advance(1200);
            var sold = server.Loop.Ask(() => server.Accounts.Realm.Market.Offers.Single(offer => offer.Seller != 0).Sold);
            // The gem is part of both tuples, so a failure tells which round went wrong.
            Assert.Equal((gem, 1), (gem, sold));
            game.Settle();
            GamePacket.instance.SendReq_CollectMarketPayment([
                .. ConstMarket.GetManageMarketItemList().Select(static offer => offer.market_item_id),
            ]);
            // The stall must be empty before the next round, because Single above expects just one
            // offer by a hero.
            game.Until(() => ConstMarket.GetManageMarketItemList().Count == 0, "an empty stall");
            PopupUIMgr.instance.CloseAllPopup();
        }
    }

    /// <summary>
    /// Buys goods from several shops and offers each piece at a valid price. The binding depends on
    /// what was paid with, and the market must refuse whatever is bound.
    /// </summary>
    [Fact]
    public void WhatIsBoughtForTolensCannotBeOffered()
    {
        using var game = new Game(Rich);
        game.Enter();
        using var buyer = new Companion(game, "Bryn", 1);
        var hero = game.Hero("Bryn");
        // Gives the currencies for all purchases in the table at once. They are held as items like
        // any other, and item 1 is gold.
        game.Server.Loop.Do(() => game.Server.Game.Of<Belongings>().Give(hero, (1, 5000), (2, 50), (3, 60), (5, 30), (15, 3)));
        foreach (
            var (what, shop, goods, isBound) in ((string, int, int, bool)[])
                [
                    ("a costume for gold", 4, 4101, false),
                    ("a costume for Tolens", 4, 4111, true),
                    ("a box's prize", 6, 6101, true),
                    ("scrolls for mileage", 6, 6009, true),
                    ("food for tickets", 90, 9051, true),
                ]
        )
        {
            var bought = buyer.Ask<PACKET_ACK_BUY_GOODS>(
                new PACKET_REQ_BUY_GOODS
                {
                    goods_list =
                    {
                        new()
                        {
                            shop_id = shop,
                            goods_id = goods,
                            amount = 1,
                        },
                    },
                }
            );
            var item = bought.result_list.Single().item_list.Single();
            // The lowest accepted price is used, so that a refusal can't come from the price and
            // must come from the binding.
            var price = game.Server.Loop.Ask(() => game.Server.Game.Prices.FirstPriceOf(Belongings.Held(hero, item.serial_number)));
            var offered = buyer.Ask<PACKET_ACK_REGISTER_MARKET_ITEM>(
                new PACKET_REQ_REGISTER_MARKET_ITEM
                {
                    serial_number = item.serial_number,
                    amount = 1,
                    unit_price = price,
                }
            );
            // An unbound piece must be accepted with result 0, which shows that the request itself
            // is in order and the refusals have their own reason.
            Assert.Equal((what, isBound ? Errors.IsBound : 0), (what, offered.result));
        }
    }

    /// <summary>
    /// Checks that the typed price survives the answer "no", is dropped when the server refuses it
    /// under a new limit, and is taken over from the number pad even without confirming.
    /// </summary>
    [Fact]
    public void ATypedPriceIsKeptUntilTheItemIsOffered()
    {
        using var game = new Game(Rich);
        game.Enter();
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Belongings>().Give(game.Hero(), (10103, 1));
        });
        game.Until(() => ConstItem.GetItemAmount(10103, true, true, true, 0) == 1, "a sword");
        // If the number pad was opened elsewhere first, it exists before the popup that then uses it. It must still appear in front.
        PopupNumberPad.Ask(1, 1, 9, _ => { });
        PopupUIMgr.instance.ClosePopup();

        Visit(game, "tab_manage");
        game.Tap("thing");
        game.Tap("btn_regist_market");
        const string page = "PopupMarketItemInfo/popup/frame/";
        // The limit stays empty until the server's answer is there, and the pad's key for the
        // maximum needs it.
        game.Until(() => Game.Text(page + "high/txt_high").Length > 0, "what may be asked");
        game.Tap(page + "btn_price");
        game.Settle(0.6);
        game.Click("PopupNumberPad/kmax");
        ShellTest.Press(game, Key.Return);
        var typed = Game.Text(page + "btn_price/txt");
        Assert.Equal(Game.Text(page + "high/txt_high"), typed);

        // Offering takes two taps: the button in the popup, then the answer to the question
        // whether the player is sure.
        void Offer(string answer)
        {
            game.Tap(page + "btn_ok");
            game.Tap(answer);
        }
        Offer("btnNO");
        Assert.Equal(typed, Game.Text(page + "btn_price/txt"));
        // Meanwhile the highest allowed price has fallen, so the player has to start again with the new limit.
        var rule = Array.Find(game.Server.Game.Tables.DesignerConfigTable.arrayData, row => row.Name == "MarketLimitMaxRate");
        var before = rule.Value;
        rule.Value = 0;
        Offer("btnYES");
        game.Tap("btnOK");
        Assert.Null(SceneObject.FindActive("PopupMarketItemInfo"));
        // The old limit has to be back before the second attempt, because the last line expects
        // the same highest price as was typed the first time.
        rule.Value = before;
        game.Tap("thing");
        game.Tap("btn_regist_market");
        game.Until(() => Game.Text(page + "high/txt_high").Length > 0, "what may be asked now");
        // The player needn't confirm the number on the pad before he offers the item.
        game.Tap(page + "btn_price");
        game.Tap("PopupNumberPad/kmax");
        Offer("btnYES");
        game.Tap("btnOK");
        Assert.Null(SceneObject.FindActive("PopupMarketItemInfo"));
        // The popup shows the price with commas while the offer holds a plain number, so the
        // number is formatted the same way before the two are compared.
        Assert.Equal(typed, GUtilCore.NumberToCommaText(Assert.Single(ConstMarket.GetManageMarketItemList()).unit_price));
    }

    /// <summary>
    /// Lets the player and a rival buy from the same offer, then has the seller collect. Of 30
    /// hides 21 are offered at 6 gold: the rival takes 3, the player 17, and the rival the last
    /// one.
    /// </summary>
    [Fact]
    public void OnlyOneOfTwoBuyersGetsTheLastItem()
    {
        using var game = new Game(Rich);
        game.Enter();
        using var seller = new Companion(game, "Bryn", 2);
        using var rival = new Companion(game, "Cole", 3);
        var (me, other, third) = (game.Hero("Ash"), game.Hero("Bryn"), game.Hero("Cole"));
        var server = game.Server;
        // Adds up all stacks of the item in the server's bag, since one kind of item can lie in
        // several places.
        long Held(Player player, int item) => player.Character!.Items.Where(held => held.Item == item).Sum(held => held.Amount);
        var serial = server.Loop.Ask(() =>
        {
            server.Game.Of<Belongings>().Give(other, (30001, 30));
            foreach (var player in (Player[])[me, third])
                server.Game.Of<Belongings>().Give(player, (1, 100_000));
            return other.Character!.Items.Find(item => item.Item == 30001)!.Serial;
        });
        // Returns the server's result instead of checking it, because the same request is used for
        // offers that must fail and for the one that must succeed.
        int PutUp(long item, int amount, long price)
        {
            seller.Say(
                new PACKET_REQ_REGISTER_MARKET_ITEM
                {
                    serial_number = item,
                    amount = amount,
                    unit_price = price,
                }
            );
            return seller.Hear<PACKET_ACK_REGISTER_MARKET_ITEM>().result;
        }
        // The seller holds 30 pieces, so 0, -1, 31 and the largest integer are amounts that he
        // can't offer. The other cases have a valid amount and a price that is too low, too high
        // or at the ends of the range.
        foreach (
            var (amount, price) in ((int, long)[])
                [(0, 6), (-1, 6), (31, 6), (int.MaxValue, 6), (30, 1), (30, 100), (30, long.MaxValue), (30, long.MinValue)]
        )
            Assert.NotEqual(0, PutUp(serial, amount, price));
        // The serial belongs to another hero's item. The server must look for it in the seller's
        // own bag.
        Assert.NotEqual(0, PutUp(server.Loop.Ask(() => me.Character!.Items[0].Serial), 1, 6));
        // If guests aren't allowed to trade, the offer is refused.
        var rule = Array.Find(server.Game.Tables.DesignerConfigTable.arrayData, row => row.Name == "MarketGuestTrade");
        rule.Value = 0;
        Assert.Equal(150030, PutUp(serial, 21, 6));
        rule.Value = 1;
        Assert.Equal(0, PutUp(serial, 21, 6));
        // Shared by Buy and Collect, which read its id when they are called. It is replaced
        // further down, and from then on Collect asks for the new offer.
        Offer offer = null;
        game.Until(
            () =>
                server.Loop.Ask(() => offer = server.Accounts.Realm.Market.Offers.Single()).State
                == MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE,
            "an offer",
            30
        );

        int Buy(Companion buyer, int amount)
        {
            buyer.Say(new PACKET_REQ_BUY_MARKET_ITEM { market_item_id = offer.Id, amount = amount });
            return buyer.Hear<PACKET_ACK_BUY_MARKET_ITEM>().result;
        }

        // The player selects all pieces but one. Before he confirms, another hero buys some of them.
        Visit(game, "tab_buy");
        MarketUIWnd.instance._buyController.SetSearchInput("hide");
        game.Tap("btn_search");
        game.Tap("found/grid/entry");
        game.Tap("offers/grid/row/btn_buy");
        Assert.Equal(0, Buy(rival, 3));
        // 21 - 3 = 18 pieces are left, and 18 * 6 = 108. The open popup must follow the rival's
        // purchase by itself.
        game.Until(() => Game.Text("PopupMarketBuy/popup/frame/txt_price") == "108", "what is left of it");
        // One piece fewer makes 17 * 6 = 102 gold, and leaves a single piece for the next part of
        // the test.
        game.Tap("PopupMarketBuy/popup/frame/amount/btn_minus");
        var gold = Gold;
        game.Tap("PopupMarketBuy/popup/frame/btn_ok");
        game.Tap("btnOK");
        Assert.Equal((gold - 102, 17), (Gold, ConstItem.GetItemAmount(30001, true, true, true, 0)));
        game.Until(() => Game.Text("offers/grid/row/txt_info").StartsWith("6 ", StringComparison.Ordinal), "what is left of it");

        // Another hero buys the last piece first: the player is told why he can't buy it, and keeps his gold.
        game.Tap("offers/grid/row");
        var panel = MarketUIWnd.instance._buyController._itemBuyInfo.Owner;
        game.Until(() => panel.Active, "the offer's panel");
        // One piece is left, so 2 is already too many. None of these requests may use it up, or
        // the rival's proper purchase below would fail.
        foreach (var amount in (int[])[0, -1, 2, int.MaxValue])
            Assert.NotEqual(0, Buy(rival, amount));
        // The seller may not buy his own goods.
        Assert.NotEqual(0, Buy(seller, 1));
        Assert.Equal(0, Buy(rival, 1));
        // The request is sent without the window, so that it reaches the server although the piece
        // has just been sold.
        GamePacket.instance.SendReq_BuyMarketItem(offer.Id, 1);
        game.Until(() => MsgBox.instance.IsActive(), "the reason");
        Assert.Equal(gold - 102, Gold);
        game.Until(() => SceneObject.FindActive("txt_no_goods") != null && !panel.Active, "an empty list");

        // The payment can be collected once, and only by the seller.
        int Collect(Companion who)
        {
            // The same id is named three times in one request. It may be paid only once, which the
            // sums below prove.
            who.Say(new PACKET_REQ_COLLECT_MARKET_PAYMENT { market_item_id_list = { offer.Id, offer.Id, offer.Id } });
            return who.Hear<PACKET_ACK_COLLECT_MARKET_PAYMENT>().result;
        }
        var before = server.Loop.Ask(() => (Held(other, 1), Held(third, 1)));
        Assert.NotEqual(0, Collect(rival));
        Assert.Equal(0, Collect(seller));
        Assert.NotEqual(0, Collect(seller));
        // 21 * 6 = 126 gold less a fee of 12. The fee is a tenth of the whole: rounded down for
        // each purchase of 18, 102 and 6 gold, it would be 1 + 10 + 0 = 11. The rival's gold must
        // not change at all.
        Assert.Equal((before.Item1 + 126 - 12, before.Item2), server.Loop.Ask(() => (Held(other, 1), Held(third, 1))));
        Assert.Equal(12, server.Loop.Ask(() => other.Character!.Deals.Sum(deal => deal.Fee)));
        // The seller keeps 30 - 21 = 9 hides, and the rival has 3 + 1 = 4.
        Assert.Equal((9, 4), server.Loop.Ask(() => (Held(other, 30001), Held(third, 30001))));

        // An item that returns to a full bag is sent by mail, with its enchantment.
        var letter = server.Loop.Ask(() =>
        {
            // The expired offer is placed straight into the market, because waiting for a real one
            // to expire would take a day of game time.
            offer = new()
            {
                Id = 7,
                Seller = seller.Id,
                Item = new()
                {
                    Serial = 8,
                    Item = 10203,
                    Amount = 1,
                    Enchant = 5,
                },
                Price = 2000,
                State = MARKET_ITEM_STATE.MARKET_ITEM_STATE_EXPIRED,
            };
            server.Accounts.Realm.Market.Offers.Add(offer);
            server.Game.Of<Belongings>().Give(other, (10201, 100));
            // Counted after the bag has been filled, so that letters caused by the filling itself
            // are skipped later.
            return other.Character!.Mail.Count;
        });
        Assert.Equal(0, Collect(seller));
        var serials = server.Loop.Ask(() =>
        {
            // Makes room for the returned item. What the hero is using stays, and the letters are
            // picked by the number counted before.
            other.Character!.Items.RemoveAll(item => item is { Item: 10201, InUse: false });
            return other.Character.Mail.Skip(letter).Select(mail => mail.Serial).ToList();
        });
        seller.Say(new PACKET_REQ_RECEPTION_MAIL { mail_serial_list = { serials } });
        Assert.Equal(0, seller.Hear<PACKET_ACK_RECEPTION_MAIL>().result);
        Assert.Equal(5, server.Loop.Ask(() => other.Character!.Items.Single(item => item.Item == 10203).Enchant));
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// Sends the client packets at awkward moments: in the middle of typing, after typing, and many
    /// in one frame.
    /// </summary>
    [Fact]
    public void PacketsKeepTheTypedPriceAndRefreshOnce()
    {
        const int hides = 30001;
        using var game = new Game(Rich);
        game.Enter();
        BagTest.Get(game, (hides, 30));
        PopupUIMgr.instance.CloseAllPopup();
        // Sends from the server's loop and then lets the client handle the packet, so the next
        // line already sees its effect.
        void Hear(Action<Player> news)
        {
            game.Server.Loop.Do(() =>
            {
                news(game.Hero());
            });
            game.Settle();
        }
        void HearPrice(long price) =>
            Hear(hero =>
                hero.Tell(
                    new PACKET_ACK_MARKET_PRICE
                    {
                        market_price = new() { item_id = hides, current_price = price },
                    }
                )
            );

        // The average price changes while the player types his own price, and again afterwards.
        Visit(game, "tab_manage");
        game.Tap("thing");
        game.Tap("btn_regist_market");
        game.Settle();
        // Gives the popup a known average first, so that the change to 10 during typing can be
        // told apart from it.
        HearPrice(8);
        game.Tap("PopupMarketItemInfo/popup/frame/btn_price");
        game.Tap("PopupNumberPad/k1");
        HearPrice(10);
        var offer = PopupUIWnd.Existing(PopupMarket_ItemInfo.Asset).Get<PopupMarket_ItemInfo>();
        Assert.Equal("10", offer.mTxtCurrencyPriceAverage.Text);
        // The second 1 must join the first to make 11. If the packet had replaced the typed
        // number, the result would be another one.
        game.Tap("PopupNumberPad/k1");
        game.Tap("PopupNumberPad/kok");
        HearPrice(9);
        Assert.Equal(("9", 11), (offer.mTxtCurrencyPriceAverage.Text, offer._registerSetPrice));
        // If some of the items are gone, the amount of the offer is reduced.
        var held = ConstItem.GetItemInfoByItemId(hides);
        Hear(hero =>
            hero.Tell(
                new PACKET_ACK_UPDATED_ITEM
                {
                    item_list =
                    {
                        new ITEM_INFO { serial_number = held.serial_number, amount = 20 },
                    },
                }
            )
        );
        // 20 pieces remain of 30, and the typed price still holds: 20 * 11 = 220.
        Assert.Equal("220", offer.mTxtPriceTotal.Text);
        PopupUIMgr.instance.CloseAllPopup();

        // Many changes in one frame cause a single refresh, and an unchanged record causes none.
        var drawn = 0;
        // Counts how often the window is redrawn because the market's record has changed.
        Redraw.With(MarketUIWnd.instance, eRecord.Market, () => drawn++);
        for (var i = 0; i < 100; i++)
            ConstMarket.ClearMarketPriceInfo();
        Runtime.Step();
        // Sets a copy with the same missions. It isn't a change of the market's record, so the
        // next frame must not add to the count.
        GetMyCharInfo().SetMissionList([.. GetMyCharInfo()._missionList]);
        Runtime.Step();
        Assert.Equal(1, drawn);
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// Covers the extra price in coins. At 60 gold each, 90 pieces cost 5400 gold and 5 coins,
    /// while 50 pieces for 3000 gold and 80 for 4800 cost none.
    /// </summary>
    [Fact]
    public void ABuyerPaysTheCoinsThatHeWasShown()
    {
        const int hides = 30001,
            ticket = 132,
            coin = 15;
        using var game = new Game(Rich);
        game.Enter();
        BagTest.Get(game, (1, 900_000), (coin, 50), (ticket, 1));
        game.Server.Loop.Do(() =>
        {
            var held = game.Hero().Character!.Items.Find(item => item.Item == ticket)!;
            // The pass lasts 75 seconds, and the popup below stays open for 80, so it runs out in
            // between.
            held.Expires = GameServer.Stamp + 75;
            // The expiry was changed behind the client's back, so the client's own copy of the
            // item has to be changed as well.
            ConstItem.GetItemInfoBySN(held.Serial).expiry_time = held.Expires;
            foreach (var amount in (int[])[50, 90, 100])
                game.Server.Accounts.Realm.Market.Offers.Add(
                    new()
                    {
                        Id = amount,
                        Item = new()
                        {
                            Serial = 1_000_000 + amount,
                            Item = hides,
                            Amount = amount,
                        },
                        Price = 60,
                        State = MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE,
                        Since = GameServer.Stamp,
                    }
                );
        });
        PopupUIMgr.instance.CloseAllPopup();
        Visit(game, "tab_buy");
        // The popup takes its offer from the last list that the client received, so this list has
        // to be requested first.
        GamePacket.instance.SendReq_SaleMarketItemList(ConstItem.GetItemData(hides).MarketGoodsID, hides);
        game.Settle();
        void Look(long offer) => PopupMarket_Buy.Ask(ConstMarket.GetLastSelectedMarketItemInfo(offer));

        // The market pass expires while the popup is open: the player is shown the new price before he pays.
        Look(90);
        Assert.Contains("(", Shown().mTxtPrice_TCoin.Text);
        game.Settle(80);
        // This first tap buys nothing. It only replaces the outdated price by the 5 coins due
        // without the pass, and the 50 coins are still there afterwards.
        Shown().OnClick_Buy();
        Assert.Equal("5", Shown().mTxtPrice_TCoin.Text);
        game.Settle();
        Assert.Equal(50, BagTest.Held(coin));
        // The second tap accepts the price now shown: 50 - 5 = 45 coins are left.
        Shown().OnClick_Buy();
        game.Until(() => BagTest.Held(hides) == 90, "what he paid for");
        Assert.Equal(45, BagTest.Held(coin));

        // Small purchases cost no coins.
        PopupUIMgr.instance.CloseAllPopup();
        Look(50);
        Assert.False(Shown().mSprCurrencyBG_TCoin.Active);
        Shown().OnClick_Buy();
        game.Until(() => BagTest.Held(hides) == 140, "the rest");
        Assert.Equal(45, BagTest.Held(coin));

        // Without enough coins, only small purchases are possible.
        PopupUIMgr.instance.CloseAllPopup();
        // Takes the rest of the coins, 45 after the purchase above.
        game.Server.Loop.Do(() => game.Server.Game.Of<Belongings>().Take(game.Hero(), (coin, 45)));
        game.Until(() => BagTest.Held(coin) == 0, "no coins left");
        Look(100);
        Assert.Equal(GetLanguageText("UI_CommonText_NotEnoughTCoin"), Shown().btn_ok.Get<WhyNot>().Words);
        // Fewer pieces bring the price back under the limit for coins, and the button must wake up
        // without the popup being opened again.
        Shown().mMultipleIntInput.SetValue(80);
        Assert.True(Shown().btn_ok.Interactable);
        Assert.Empty(game.Lines.Errors);

        // Looks the popup up at each call, because it is closed and opened again several times.
        static PopupMarket_Buy Shown() => PopupUIWnd.Existing(PopupMarket_Buy.Asset).Get<PopupMarket_Buy>();
    }

    /// <summary>
    /// Writes a market that was last active two hours ago, closes the server, and checks what the
    /// next start makes of the time in between.
    /// </summary>
    [Fact]
    public void OffersSurviveARestartAndAreSoldMeanwhile()
    {
        var folder = Directory.CreateTempSubdirectory("vandor-market").FullName;
        // Both starts use the same folder, which is how the second server finds the first one's
        // offers.
        LocalGame Start() =>
            new(
                new()
                {
                    DataFolder = folder,
                    ContentFolder = Sources.FindUp("out/content"),
                    People = 1,
                }
            );
        // The block ends the first server before the second one opens the folder.
        using (var before = Start())
            before.Loop.Do(() =>
            {
                var hero = new Character { Id = before.Accounts.NewId(), Name = "Ash" };
                before.Accounts.Create().Characters.Add(hero);
                var market = before.Accounts.Realm.Market;
                // Tells the market that it last ran 7200 seconds ago. The next start has to make
                // up for these two hours.
                market.SeenAt = GameServer.Stamp - 7200;
                // One offer at a fair price, and one that nobody bought for a whole day because it is too expensive.
                foreach (var (price, age) in ((long, long)[])[(1000, 7200), (1460, 90000)])
                    market.Offers.Add(
                        new()
                        {
                            Id = price,
                            Seller = hero.Id,
                            Item = new() { Item = 10102, Amount = 1 },
                            Price = price,
                            State = MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE,
                            Since = GameServer.Stamp - age,
                        }
                    );
                before.Accounts.Save();
            });
        using var after = Start();
        var (states, deals, others) = after.Loop.Ask(() =>
        {
            var offers = after.Accounts.Realm.Market.Offers;
            return (
                offers.Where(offer => offer.Seller != 0).Select(offer => offer.State).ToList(),
                after.Accounts.Characters.Single().Deals.Select(deal => (deal.Kind, deal.Price, deal.Fee)).ToList(),
                offers.Count(offer => offer.Seller == 0)
            );
        });
        // The offers are still in the order in which they were added: the fair one is sold, the
        // expensive one has expired.
        Assert.Equal([MARKET_ITEM_STATE.MARKET_ITEM_STATE_SOLD_OUT, MARKET_ITEM_STATE.MARKET_ITEM_STATE_EXPIRED], states);
        // The failed sale costs no fee. The other one costs a tenth of 1000, which is 100.
        Assert.Equal([(MARKET_LOG_TYPE.MARKET_LOG_TYPE_FAILED, 1460, 0), (MARKET_LOG_TYPE.MARKET_LOG_TYPE_SELL, 1000, 100)], deals);
        // Offers without a seller are the market's own, put up while the start catches up.
        Assert.InRange(others, 150, 200);
    }

    /// <summary>
    /// Nobody enters here. A day is skipped at once, then an hour is run through, and after that
    /// the market must be neither empty nor overflowing.
    /// </summary>
    [Fact]
    public void TheMarketIsFilledAfterANightWithoutPlayers()
    {
        using var game = new Game(options => options.People = 1);
        GameServer.Ahead += 86_400;
        game.Server.Loop.Advance(3600);
        Assert.InRange(game.Server.Accounts.Realm.Market.Offers.Count, 130, 200);
    }

    /// <summary>
    /// Fills the market with one kind of item and checks that the list reuses a few rows, then
    /// walks through the pages, the sorting and the search.
    /// </summary>
    [Fact]
    public void ThousandsOfOffersCreateOnlyVisibleRows()
    {
        using var game = new Game(Rich);
        game.Enter();
        game.Server.Loop.Do(() =>
        {
            for (var i = 0; i < 5000; i++)
                game.Server.Accounts.Realm.Market.Offers.Add(
                    new()
                    {
                        Id = 1_000_000 + i,
                        Item = new() { Item = 30001, Amount = 1 },
                        Price = 5 + i,
                        State = MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE,
                        Since = GameServer.Stamp,
                    }
                );
        });
        Visit(game, "tab_buy");
        var buying = MarketUIWnd.instance._buyController;
        buying.GoTo(5, 503, 30001);
        game.Until(() => buying.list.itemCount == 5000, "all of them");
        buying.list.ScrollTo(4999, instant: true);
        Runtime.Step();
        // The limit is far below 5000, so it fails as soon as a row is created for each offer.
        Assert.True(buying.list.mainGrid.Transform.ChildCount < 20);
        Assert.StartsWith("5,004 ", buying.list.RowOf(4999).Get<MarketScrollItem>().txt_info.Text);

        // The page before shows the kinds of items, with the number of offers for each.
        string First() => buying.list.RowOf(0).Is(out var row) ? row.Get<MarketScrollItem>().txt_info.Text : "";
        game.Tap("buy/btn_back");
        game.Until(() => First() == "On sale : 5,000", "the kinds of materials");
        buying.list.RowOf(0).Get<Button>().Tap();
        game.Until(() => buying.list.itemCount == 5000, "all of them again");
        game.Tap("sort_0");
        game.Until(() => First().StartsWith("5,004 ", StringComparison.Ordinal), "the dearest first");

        // An offer that the hero can't use yet says so.
        game.Server.Loop.Do(() =>
        {
            // Turns an existing offer into one for a weapon of level 18, while the hero is at
            // level 12.
            game.Server.Accounts.Realm.Market.Offers[0].Item.Item = 10105;
        });
        buying.GoTo(1, 101, 10105);
        game.Until(() => First().Contains("Requires level 18", StringComparison.Ordinal), "a weapon for later");

        // Each class has a book of this name, and only one of them is for this hero.
        buying.SetSearchInput("Book of Mastery");
        game.Tap("btn_search");
        var books = SceneObject.FindAll<SearchResultScrollItem>().Select(static row => Label.StripTags(row.txt_name.Text)).ToList();
        // Four books are found, and tags are removed from the names before they are compared. The
        // name stands without any addition for just one of them.
        Assert.Equal((4, 1), (books.Count, books.Count(static name => name == "Book of Mastery")));
    }

    /// <summary>Otherwise players could make gold from nothing, by buying from traders and selling on the market or the other way
    /// round. And nobody buys at the price that the market proposes if a trader asks less.</summary>
    [Fact]
    public void MarketPricesLeaveNoProfitWithTraders()
    {
        using var game = new Game();
        game.Enter();
        var server = game.Server.Game;
        // Faults are collected instead of stopping at the first, so one run names all the items
        // whose prices need a change.
        var wrong = new List<string>();
        foreach (var row in server.Tables.ItemTable.arrayData.Where(row => row.MarketGoodsID > 0))
        {
            // The level takes part in the price, so the server's prices and the client's
            // calculation are asked with the same one.
            var level = row.ItemType >= 15 ? 1 : 0;
            var first = server.Prices.FirstPriceOf(new() { Item = row.ItemID, Level = level });
            var asked = server.Prices.TraderAsks(new HeldItem { Item = row.ItemID, Level = level });
            var paid = server.Prices.TraderPays(new() { Item = row.ItemID, Level = level }, 1);
            var proposed = Prices.FairPrice(first);
            // Even the lowest market price must be above what a trader pays, and the proposed one
            // must not exceed what a trader asks. If traders pay 10 and ask 40, the market may
            // start at 11 and propose up to 40.
            if (first <= paid || proposed > asked)
                wrong.Add($"{row.ItemID} {row.Name}: traders pay {paid} and ask {asked}, the market takes {first} and proposes {proposed}");
            // An item without a row in the list of the market gives null here, which differs from
            // its number too and is reported as well.
            if (server.Tables.MarketItemListTable.TryGetData(row.ItemID)?.SubCategoryID != row.MarketGoodsID)
                wrong.Add($"{row.ItemID} {row.Name} lies in two places");
            // The client works out the lowest price by itself. If it differed from the server's,
            // the popup would offer prices that are then refused.
            if (ConstMarket.CalculateFirstPrice(new() { item_id = row.ItemID, equipment_level = level }) != first)
                wrong.Add($"{row.ItemID} {row.Name}: game and server don't agree");
        }
        Assert.Empty(wrong);
    }
}
