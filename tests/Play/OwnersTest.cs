/*
 * Plays heroes against the local server to check who ends up owning an item and whether it is
 * bound. Most tests stock a hero's bag within the server's loop, send requests through a Companion
 * or tap the client's own windows, and then compare the server's items with the expected binding,
 * result code or owner. Changes to the server's state go through Loop.Do and have to come before
 * the requests that rely on them. The store test starts several games on one home directory, so
 * that orders and heroes outlive each game.
 */
namespace Vandor.Play.Tests;

/// <summary>Tests that items keep their owner and their binding, whatever is done with them and whichever hero is played.</summary>
public class OwnersTest
{
    const BELONG_TYPE Free = BELONG_TYPE.BELONG_NONE,
        Bound = BELONG_TYPE.BELONG_GENERAL;

    /// <summary>
    /// Pack and HuntersRoad are the keys under which a hero's purchases are counted. Sack is an
    /// item and Hunt a mission that the buyer of both must have in the end.
    /// </summary>
    const int Pack = 6201,
        Sack = 24024,
        HuntersRoad = 6504,
        Hunt = 702;

    /// <summary>
    /// The orb requests must all name the same colour and slot: the slot is added first, then
    /// filled, then emptied.
    /// </summary>
    static ORB_INFO Red(int slot) => new() { orb_type = ORB_INFO.ORB_TYPE.RED, slot = slot };

    /// <summary>All ways to make an item from two others, with the requests for it.</summary>
    static readonly (string What, int Item, int Level, Func<long, long, Protocol.Record[]> Ask)[] Ways =
    [
        ("gems joined", 40801, 3, (one, two) => [new PACKET_REQ_COMPOSE_GEM_ITEM { main_serial_number = one, sub_serial_number = two }]),
        (
            "gear melted",
            11201,
            3,
            (one, two) => [new PACKET_REQ_COMPOSE_EQUIPMENT_ITEM { main_serial_number = one, sub_serial_number = two }]
        ),
        ("gear upgraded", 11201, 3, (_, two) => [new PACKET_REQ_UPGRADE_EQUIPMENT_ITEM { serial_number = two }]),
        (
            "pets combined",
            51002,
            5,
            (one, two) => [new PACKET_REQ_COMPOUND_COLLECTION_ITEM { main_serial_number = one, stuff_serial_number = two }]
        ),
        (
            "dress combined",
            53122,
            0,
            (one, two) => [new PACKET_REQ_COMPOUND_COSTUME_ITEM { main_costume_serial_number = one, sub_costume_serial_number = two }]
        ),
        ("a relic broken", 14101, 0, (_, two) => [new PACKET_REQ_BREAK_ITEM { serial_number = { two } }]),
        (
            "a relic traded in",
            14301,
            0,
            (_, two) => [new PACKET_REQ_EXCHANGE_EQUIPMENT_ITEM { serial_number = two, exchange_item_id = 11303 }]
        ),
        (
            "a ring made of rings",
            12701,
            3,
            (_, _) =>
                [
                    new PACKET_REQ_CRAFT_ITEM
                    {
                        // This request names no serial number, so it can't tell the server which
                        // ring to use up. The bag must therefore hold only the ring under test.
                        item_amount = new() { item_id = 63, amount = 1 },
                    },
                ]
        ),
        ("a chest opened", 24004, 0, (_, two) => [new PACKET_REQ_USE_ITEM { serial_number = two, amount = 1 }]),
        (
            "an orb put in and taken out",
            42801,
            0,
            (_, two) =>
                [
                    new PACKET_REQ_ADD_ORB_SLOT { orb_info = Red(1) },
                    new PACKET_REQ_ATTACH_ORB_ITEM { serial_number = two, orb_info = Red(1) },
                    new PACKET_REQ_DETACH_ORB_ITEM { orb_info = Red(1) },
                ]
        ),
    ];

    /// <summary>
    /// Goes through all ways twice, with a free and with a bound second item. The first item is
    /// free in both rounds, so the bound round shows that a single bound part is enough to bind the
    /// product, and the free round that nothing gets bound without cause.
    /// </summary>
    [Fact]
    public void ItemsMadeFromBoundOnesAreBound()
    {
        using var game = new Game(options => options.Born = hero => (hero.Level, hero.Quest) = (60, 0));
        using var bryn = new Companion(game, "Bryn", 2);
        var (player, hero, belongings) = (game.Hero("Bryn"), game.Hero("Bryn").Character!, game.Server.Game.Of<Belongings>());
        // Adds up the amounts for each pair of item and binding, so a gain is noticed even if it
        // lands on an existing pile. Items up to 20 are left out, such as the million of item 1
        // given below; otherwise a payout of them would pass for a product.
        Dictionary<(int Item, BELONG_TYPE Belong), long> Piles() =>
            hero
                .Items.Where(item => item.Item > 20)
                .GroupBy(item => (item.Item, item.Belong))
                .ToDictionary(pile => pile.Key, pile => pile.Sum(item => item.Amount));
        foreach (var belong in (BELONG_TYPE[])[Free, Bound])
        foreach (var (what, kind, level, ask) in Ways)
        {
            // Give adds the items it creates to this list, so parts[0] is the unbound one and
            // parts[^1] the one whose binding is tested. For rings both are still listed, though
            // the first has left the bag.
            var parts = new List<HeldItem>();
            game.Server.Loop.Do(() =>
            {
                // Each case starts from an emptied bag, so that products and leftovers of the case
                // before can't be taken for its own.
                hero.Items.RemoveAll(item => item.Item > 20);
                belongings.Give(player, (1, 1_000_000), (30001, 100), (30004, 100), (30101, 100));
                // Only the second item is bound. The recipe for rings needs a single one, so the unbound one is removed.
                belongings.Give(hero, [new Thing(kind, 1) { Level = level }], parts);
                belongings.Give(hero, [new Thing(kind, 1) { Level = level, Belong = belong }], parts);
                if (kind == 12701)
                    hero.Items.Remove(parts[0]);
            });
            var before = Piles();
            foreach (var request in ask(parts[0].Serial, parts[^1].Serial))
            {
                // Taken anew before each request, so only the gain from the last one is judged.
                // For the orb, this is the moment when it sits in its slot; its return to the bag
                // is then the gain.
                before = Piles();
                bryn.Say(request);
                // Say hands back no answer, so the test gives the server some time before it looks
                // at the bag again.
                game.Settle(0.2);
            }
            // A pile that didn't exist before counts as 0, so new kinds are found as well. Piles
            // that shrank, such as used materials, drop out.
            var made = Piles().Where(pile => pile.Value > before.GetValueOrDefault(pile.Key)).ToList();
            // The count is checked as well, because TrueForAll is also true for an empty list: a
            // refused request would otherwise pass.
            Assert.True(made.Count > 0 && made.TrueForAll(pile => pile.Key.Belong == belong), $"{what}, {belong}: {made.Count} things");
        }
    }

    /// <summary>
    /// Gives the hero what RewardsOf yields for one quest, so the binding comes from the server's
    /// own reward code and not from the test. The sword is then unbound by taps in the client, and
    /// the market must offer to register it only after that.
    /// </summary>
    [Fact]
    public void StoryRewardsAreBoundAndCanBeUnbound()
    {
        const int quest = 8,
            sword = 10102,
            pup = 51002,
            runedust = 30102;
        using var game = new Game(options => options.Born = hero => (hero.Level, hero.Quest) = (12, 24));
        game.Enter();
        var player = game.Hero();
        game.Server.Loop.Do(() =>
        {
            var tables = game.Server.Game.Tables;
            var gift = game.Server.Game.Of<Quests>().RewardsOf(player.Character!, tables.QuestTable.TryGetData(quest)!);
            game.Server.Game.Of<Belongings>().Give(player, [(1, 50_000), (runedust, 10), .. gift]);
        });
        // Looks the sword up again at each call, so the waits below see the client's present
        // state. It yields null until the gift has arrived, in spite of the exclamation mark;
        // hence the check for null in the next wait.
        ITEM_INFO Sword() => ConstItem.GetItemInfoByItemId(sword)!;
        game.Until(() => Sword() != null, "his gift");
        Assert.Equal((Bound, Bound), (Sword().belong, ConstItem.GetItemInfoByItemId(pup)!.belong));

        // Runs once before the unbinding and once after it. The market may still be open the
        // second time, so it is opened only if needed. The tap on the sword's slot brings up the
        // item window that the checks read.
        void Offer()
        {
            if (!GameUIWndMgr.instance.IsWindows(eMenuType.Market))
                MainUIWnd.instance.OnClick_RootMenu(eMenuType.Market);
            game.Tap("tab_manage");
            game.Settle(0.5);
            SceneObject.FindLoaded<Market_InvenItemSlot>().First(slot => slot._itemInfo?.item_id == sword).Owner.Get<Button>().Tap();
            game.Settle(0.5);
        }
        game.Settle();
        PopupUIMgr.instance.CloseAllPopup();
        Offer();
        Assert.Equal(GetLanguageText("UI_CommonText_UnbelongItem"), Game.Text("PopupItemInfo/TOP/txt_belong"));
        // While the sword is bound, its window has the button to unbind it but none to register
        // it.
        Assert.Null(SceneObject.FindActive("btn_regist_market"));
        game.Tap("btn_unbelong");
        game.Tap("view/btn_do");
        game.Until(() => Sword().belong == Free, "the smith's work");
        game.Settle();
        // The item window is closed and opened again, so that the last check reads one built after
        // the unbinding.
        PopupUIMgr.instance.CloseAllPopup();
        Offer();
        Assert.NotNull(SceneObject.FindActive("btn_regist_market"));
    }

    /// <summary>
    /// The helm itself is free throughout; only the gem in its socket changes. The same offer is
    /// refused while the bound gem is inside and accepted once it is out, so the refusal can come
    /// from nothing but the gem.
    /// </summary>
    [Fact]
    public void AnItemWithABoundGemCannotBeSold()
    {
        const int helm = 11203,
            gem = 40801;
        using var game = new Game(options => options.Born = hero => (hero.Level, hero.Quest) = (60, 0));
        using var bryn = new Companion(game, "Bryn", 2);
        var (player, hero) = (game.Hero("Bryn"), game.Hero("Bryn").Character!);
        // Returns the first match, or null if there is none. That is enough for the single helm,
        // but not for telling the two gems apart while both are in the bag.
        HeldItem Piece(int item) => hero.Items.Find(held => held.Item == item)!;
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Belongings>()
                .Give(player, (1, 100_000), (helm, 1), new Thing(gem, 1) { Level = 3 }, new Thing(gem, 1) { Level = 3, Belong = Bound });
            // The helm gets its socket directly on the server. Its number 1 is the socket_index
            // that the three gem requests below use.
            Piece(helm).Sockets.Add(new(1, GEM_TYPE.GEM_RED));
        });
        // Built once, before any gem is put in, and sent twice. Serial number and price are thus
        // the same for the refused and the accepted try.
        var offer = new PACKET_REQ_REGISTER_MARKET_ITEM
        {
            serial_number = Piece(helm).Serial,
            amount = 1,
            unit_price = Prices.FairPrice(game.Server.Game.Prices.FirstPriceOf(Piece(helm))),
        };
        // The bound gem is sought by its binding alone, which works only as long as the hero holds
        // no other bound item before it.
        var (free, bound) = (
            hero.Items.Find(item => item.Item == gem && item.Belong == Free)!,
            hero.Items.Find(item => item.Belong == Bound)!
        );
        bryn.Ask<PACKET_ACK_INSERT_GEM_SOCKET_EQUIPMENT_ITEM>(
            new PACKET_REQ_INSERT_GEM_SOCKET_EQUIPMENT_ITEM
            {
                serial_number = offer.serial_number,
                socket_index = 1,
                gem_serial_number = free.Serial,
            }
        );
        // Combined with a bound gem, the gem in the socket becomes bound, too.
        bryn.Ask<PACKET_ACK_COMPOSE_GEM_SOCKET_EQUIPMENT_ITEM>(
            new PACKET_REQ_COMPOSE_GEM_SOCKET_EQUIPMENT_ITEM
            {
                serial_number = offer.serial_number,
                socket_index = 1,
                gem_serial_number = bound.Serial,
            }
        );
        Assert.Equal(Errors.IsBound, bryn.Ask<PACKET_ACK_REGISTER_MARKET_ITEM>(offer).result);
        bryn.Ask<PACKET_ACK_REMOVE_GEM_SOCKET_EQUIPMENT_ITEM>(
            new PACKET_REQ_REMOVE_GEM_SOCKET_EQUIPMENT_ITEM { serial_number = offer.serial_number, socket_index = 1 }
        );
        // Two gems 40801 have become one 40802, which is still bound after it has left the socket.
        Assert.Equal(Bound, Piece(gem + 1).Belong);
        Assert.Equal(0, bryn.Ask<PACKET_ACK_REGISTER_MARKET_ITEM>(offer).result);
    }

    /// <summary>
    /// Checks two separate rules with one hero: a gem with limited hours can't be combined even
    /// with a lasting one of the same kind and level, and deleting a hero takes his offers off the
    /// market.
    /// </summary>
    [Fact]
    public void RentedGemsCannotBeCombinedAndDeletedHeroesHaveNoOffers()
    {
        const int gem = 40801,
            hide = 30001;
        using var game = new Game(options => options.Born = hero => (hero.Level, hero.Quest) = (60, 0));
        using var bryn = new Companion(game, "Bryn", 2);
        var (player, hero, gems) = (game.Hero("Bryn"), game.Hero("Bryn").Character!, new List<HeldItem>());
        game.Server.Loop.Do(() =>
        {
            var belongings = game.Server.Game.Of<Belongings>();
            belongings.Give(player, (1, 100_000), (hide, 10));
            // The two gems differ only in Hours, so the refusal below must be due to the rent.
            // Give fills the list in this order, which makes gems[1] the rented one.
            belongings.Give(hero, [new Thing(gem, 1) { Level = 3 }, new Thing(gem, 1) { Level = 3, Hours = 24 }], gems);
        });
        var join = new PACKET_REQ_COMPOSE_GEM_ITEM { main_serial_number = gems[0].Serial, sub_serial_number = gems[1].Serial };
        Assert.Equal(Errors.CannotUse, bryn.Ask<PACKET_ACK_COMPOSE_GEM_ITEM>(join).result);

        var hides = hero.Items.Find(item => item.Item == hide)!;
        var offer = new PACKET_REQ_REGISTER_MARKET_ITEM
        {
            serial_number = hides.Serial,
            amount = 1,
            unit_price = Prices.FairPrice(game.Server.Game.Prices.FirstPriceOf(hides)),
        };
        // The offer has to be accepted first, or its absence after the deletion would prove
        // nothing.
        Assert.Equal(0, bryn.Ask<PACKET_ACK_REGISTER_MARKET_ITEM>(offer).result);
        Assert.Equal(0, bryn.Ask<PACKET_ACK_DELETE_CHAR>(new PACKET_REQ_DELETE_CHAR { char_id = hero.Id }).result);
        Assert.DoesNotContain(game.Server.Accounts.Realm.Market.Offers, lot => lot.Seller == hero.Id);
    }

    [Fact]
    public void ItemsWithoutAnEffectAreNotUsedUp()
    {
        const int wisdom = 21001,
            fame = 21008,
            lastMastery = 50;
        // The hero starts at mastery level 49, one below the last, so a part of the 900 notes is
        // enough to reach the end.
        using var game = new Game(options => options.Born = hero => (hero.Level, hero.Quest, hero.MasteryLevel) = (60, 0, lastMastery - 1));
        using var bryn = new Companion(game, "Bryn", 2);
        var (player, hero) = (game.Hero("Bryn"), game.Hero("Bryn").Character!);
        game.Server.Loop.Do(() => game.Server.Game.Of<Belongings>().Give(player, (wisdom, 900), (fame, 2)));
        // Uses the first pile of this item and returns the server's result, 0 for success. The
        // hero must still hold such a pile; otherwise Find returns null and the call throws.
        int Use(int item, int amount) =>
            bryn.Ask<PACKET_ACK_USE_ITEM>(
                new PACKET_REQ_USE_ITEM { serial_number = hero.Items.Find(held => held.Item == item)!.Serial, amount = amount }
            ).result;
        long Held(int item) => hero.Items.Where(held => held.Item == item).Sum(held => held.Amount);

        // Only as many notes are used as are needed for the highest level.
        Assert.Equal(0, Use(wisdom, 900));
        Assert.Equal(lastMastery, hero.MasteryLevel);
        // At most 899 left means that some notes were used, at least 100 that the server didn't
        // take the whole pile it was offered.
        Assert.InRange(Held(wisdom), 100, 899);
        var left = Held(wisdom);
        Assert.Equal(Errors.NothingToLearn, Use(wisdom, 1));
        Assert.Equal(left, Held(wisdom));

        Assert.Equal(0, Use(fame, 1));
        // The first of the two fame items works where the hero stands. In zone 210 the second is
        // refused, so 2 - 1 = 1 must remain.
        game.Server.Loop.Do(() => player.Zone = game.Server.Game.ZoneOf(210));
        Assert.Equal(Errors.NoRepute, Use(fame, 1));
        Assert.Equal(1, Held(fame));
    }

    /// <summary>A hero who was still in the world when his player signed in again stays there while the client shows the list of heroes. His
    /// packets must not reach the hero who is chosen there.</summary>
    [Fact]
    public void AHeroGetsNoPacketsOfTheOneWhoWasPlayedBefore()
    {
        using var game = new Game();
        game.Enter();
        var ash = game.Hero().Character!;
        ReConnectUIMgr.instance.LoginSceneChange();
        game.Until(() => LoginUI.instance != null && LoginUI.instance.mIsLoginAuth, "the title");
        // Signs in to the client's own account with Ash's id, which puts Ash into the world while
        // the client is still at the title.
        using var other = new Companion(game, UserDataMgr.myUserInfo.AccountID, ash.Id);
        // Ash must have entered his zone before he gets the sack, or nothing would be sent to a
        // hero in the world.
        other.Hear<PACKET_ACK_ENTERED_ZONE>();
        game.Tap("touchScreen");
        game.Until(() => SceneObject.FindActive("SLOT_PLAYER") != null, "the heroes");
        game.Server.Loop.Do(() => game.Server.Game.Of<Belongings>().Give(game.Hero("Ash"), (Sack, 1)));
        // The last active row leads to the making of a new hero, which game.Make then completes.
        SceneObject.FindActive("SLOT_PLAYER/LEFT/UITable").Transform.Children.Last(row => row.Owner.Active).Owner.Get<Button>().Tap();
        game.Make("Bryn", 2);
        game.Until(() => Globals.isEnteredZone && GetCurrentPlayer() != null, "the other one's zone");
        game.Settle();
        // Ash's bag on the server shows that the gift did take place. Only then does it mean
        // something that the client has neither the sack nor the window announcing it.
        Assert.Contains(ash.Items, item => item.Item == Sack);
        Assert.Equal(("Bryn", 0), (GetCurrentCharName(), BagTest.Held(Sack)));
        Assert.Null(SceneObject.FindActive("PopupGetItem"));
    }

    /// <summary>
    /// What happens to the buyer or his orders before another hero enters the world; it decides who
    /// gets the goods.
    /// </summary>
    public enum Fate
    {
        /// <summary>
        /// Ash still exists but isn't played, so the goods must go to him and the sack into his
        /// mail.
        /// </summary>
        Away,
        /// <summary>
        /// Ash is marked as deleted, so the hero being played gets the goods instead.
        /// </summary>
        Deleted,
        /// <summary>
        /// The orders name hero 0, so no buyer can be found and the hero being played gets the
        /// goods.
        /// </summary>
        Unnamed,
    }

    /// <summary>The game ends after the payment and before the delivery, and another hero is played next.</summary>
    [Theory]
    [InlineData(Fate.Away)]
    [InlineData(Fate.Deleted)]
    [InlineData(Fate.Unnamed)]
    public void AStoreOrderIsDeliveredToTheHeroWhoPaid(Fate fate)
    {
        // Each start uses this same directory, which carries the account, the hero and the
        // unfinished orders from one game to the next.
        var home = Directory.CreateTempSubdirectory("vandor-orders");
        Game Start() => new(options => options.Born = hero => hero.Level = 6, home: home.FullName);
        using (var game = Start())
        {
            game.Enter();
            foreach (var product in (string[])["vandor.pack.journey", "vandor.road.hunter"])
            {
                // The callback does nothing with the paid purchase, so the order is still open
                // when this game ends.
                InappMgr.instance.Service.Purchase(product, (_, _) => { });
                game.Tap("btnYES");
                game.Settle();
            }
            // Both orders must name Ash as the one who paid. The delivery in the next game depends
            // on this, and the Unnamed case wipes out just this mark.
            Assert.Equal(
                2,
                game.Server.Loop.Ask(() => game.Server.Accounts.Realm.Orders.Count(order => order.Hero == game.Hero().Character!.Id))
            );
        }
        using (var game = Start())
        {
            // Single also checks the restart: it throws unless exactly one account, and in it one
            // hero, has come back from the directory.
            var account = game.Server.Accounts.All.Single();
            var ash = account.Characters.Single();
            Scenes.Load("LoginScene");
            game.Tap("touchScreen");
            game.Until(() => SceneObject.FindActive("SLOT_PLAYER") != null, "the heroes");
            // The fate is set while the client shows the list of heroes, before Bryn enters the
            // world and the orders are dealt with.
            game.Server.Loop.Do(() =>
            {
                if (fate == Fate.Deleted)
                    ash.Deleted = GameServer.Stamp;
                if (fate == Fate.Unnamed)
                    game.Server.Accounts.Realm.Orders.ForEach(order => order.Hero = 0);
            });
            SceneObject.FindActive("SLOT_PLAYER/LEFT/UITable").Transform.Children.Last(row => row.Owner.Active).Owner.Get<Button>().Tap();
            game.Make("Bryn", 2);
            game.Until(() => Globals.isEnteredZone && GetCurrentPlayer() != null, "the other one's zone");
            // The checks below must wait for this in each case: before the delivery, the other
            // hero would have no purchases anyway, and those checks would pass without meaning.
            game.Until(
                () => game.Server.Loop.Ask(() => game.Server.Accounts.Realm.Orders.TrueForAll(order => order.Consumed)),
                "the orders' end"
            );
            var bryn = game.Hero("Bryn").Character!;
            // Only Away leaves a buyer who can be found. In the other two cases Bryn stands in for
            // him, and Ash must get nothing.
            var (buyer, other) = fate == Fate.Away ? (ash, bryn) : (bryn, ash);
            Assert.Equal((1, 1), (buyer.Purchases[Pack].Count, buyer.Purchases[HuntersRoad].Count));
            Assert.True(buyer.Missions.ContainsKey(Hunt));
            Assert.Empty(other.Purchases);
            Assert.False(other.Missions.ContainsKey(Hunt));
            // The client's bag is Bryn's. With Away it must hold no sack, as that waits in Ash's
            // mail; otherwise Bryn has received it directly, along with the window that announces
            // it.
            Assert.Equal(fate == Fate.Away ? 0 : 1, BagTest.Held(Sack));
            Assert.Equal(fate == Fate.Away, ash.Mail.Exists(letter => letter.Item == Sack));
            Assert.Equal(fate != Fate.Away, SceneObject.FindActive("PopupGetItem") != null);
            Assert.Null(SceneObject.FindActive("btnOK"));
            game.Server.Loop.Do(() => account.LastCharacter = ash.Id);
        }
        // Only Away has left a letter behind, so only then is a third game needed to see whether
        // Ash can really get at his sack.
        if (fate == Fate.Away)
        {
            using var game = Start();
            Scenes.Load("LoginScene");
            game.Tap("touchScreen");
            game.Until(() => SceneObject.FindActive("SLOT_PLAYER") != null, "the heroes");
            // Here the first row is tapped, not the last: it belongs to an existing hero, and the
            // check of the name below makes sure that he is Ash.
            SceneObject.FindActive("SLOT_PLAYER/LEFT/UITable").Transform.Children.First(row => row.Owner.Active).Owner.Get<Button>().Tap();
            game.Return();
            Assert.Equal("Ash", GetCurrentCharName());
            MainUIWnd.instance.OpenPopup("PopupMail");
            game.Tap("PopupMail/btn_claim");
            game.Settle();
            PopupUIMgr.instance.CloseAllPopup();

            // "Claim all" leaves this letter out; the player has to open it himself.
            Assert.Equal(0, BagTest.Held(Sack));
            MainUIWnd.instance.OpenPopup("PopupMail");
            game.Settle(0.5);
            // The letter is found by its translated title and opened first. The same button that
            // claimed everything before now claims this single letter.
            SceneObject
                .FindActive("PopupMail/list/grid")
                .Transform.Children.First(row => row.Owner.Find("txt_title").Get<Label>().Text == GetLanguageText("Mail_Purchase"))
                .Owner.Get<Button>()
                .Tap();
            game.Tap("PopupMail/btn_claim");
            game.Until(() => BagTest.Held(Sack) == 1, "what he paid for");
        }
        home.Delete(recursive: true);
    }
}
