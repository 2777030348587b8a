/*
 * Follows things that a player has paid for, earned or been promised, from the promise to the
 * delivery, and checks the amounts on both sides. Some tests work the client's shop by taps, while
 * others let a Companion send packets and read the answers. Server state is prepared inside
 * Server.Loop.Do, often just below a limit, so that one more step crosses it. Tests that need a
 * restart create two Games in turn with the same home folder, and the first must be disposed
 * before the second reads what it saved.
 */
namespace Vandor.Play.Tests;

/// <summary>Tests of paid or promised things: they must arrive once, complete, and as they were at the time of the payment.</summary>
public sealed class PromisesTest
{
    /// <summary>
    /// Pack and HuntersRoad are IDs of goods in the shop, Hunt is the mission that HuntersRoad
    /// brings, and Sack and Tonic are items.
    /// </summary>
    const int Pack = 6201,
        Sack = 24024,
        HuntersRoad = 6504,
        Hunt = 702,
        Tonic = 20001;

    static T Of<T>(Game game)
        where T : Feature => game.Server.Game.Of<T>();

    /// <summary>
    /// Heroes are born at level 30 with quest 0. A test passes a home folder if a second Game has
    /// to find the accounts of the first.
    /// </summary>
    static Game Grown(DirectoryInfo home = null) =>
        new(options => options.Born = static hero => (hero.Level, hero.Quest) = (30, 0), home: home?.FullName);

    /// <summary>The hero pays on the last day of an offer, and the game ends before the delivery.</summary>
    [Theory]
    [InlineData(false, 600, 0)]
    [InlineData(true, 550, 1)]
    public void AnOrderBringsTheGoodsOfItsPaymentDay(bool isOfOlderFile, int tolens, int counted)
    {
        // An order that notes its goods and day brings 600 tolens, and its pack doesn't count as a
        // purchase of the new period. An order without these notes brings 550, and its pack counts
        // as bought now.
        var home = Directory.CreateTempSubdirectory("vandor-offer");
        using (var game = Grown(home))
        {
            ShopTest.GoTo(DayOfWeek.Sunday);
            game.Enter();
            foreach (var product in (string[])["vandor.tolens.550", "vandor.pack.journey"])
            {
                // The answer of the store is ignored here, because the test looks at the stored
                // orders instead.
                InappMgr.instance.Service.Purchase(product, (_, _) => { });
                game.Tap("btnYES");
                game.Settle();
            }
            var orders = game.Server.Accounts.Realm.Orders;
            Assert.Equal(2, orders.Count);
            // Zeros in both fields make the orders look as if they came from a file without these
            // notes.
            if (isOfOlderFile)
                game.Server.Loop.Do(() => orders.ForEach(static order => (order.Goods, order.Ordered) = (0, 0)));
        }
        // The first Game is disposed by now, so this one starts from the saved accounts with two
        // orders still open.
        using (var game = Grown(home))
        {
            // The player returns on the first Monday of the next month.
            Clock.SetUtcNow(new DateTime(2027, 1, 4, 3, 0, 0, DateTimeKind.Utc));
            // The clock has been moved before the login, so the delivery takes place entirely in
            // the new month.
            Scenes.Load("LoginScene");
            game.Return();
            game.Until(() => game.Server.Accounts.Realm.Orders.TrueForAll(static order => order.Consumed), "what he paid for");
            Assert.Equal((tolens, 1), (ConstItem.GetCurrency(3), BagTest.Held(Sack)));
            // The count is the client's, for the period in which the hero returns, not for the day
            // of payment.
            Assert.Equal(counted, ConstShop.GetPurchaseCount(GExcelTableMgr.GoodsTable.TryGetData(Pack)!));
            Assert.NotNull(SceneObject.FindActive("PopupGetItem"));
            Assert.Empty(game.Lines.Errors);
        }
        home.Delete(recursive: true);
    }

    [Fact]
    public void AMissionIsPaidOnce()
    {
        using var game = Grown();
        game.Enter();
        // The proof of payment is still on its way, because the connection is slow.
        var (wire, late) = (game.Server.Game.Wire, new List<Action>());
        // The usual handler is kept, both to pass on messages from the wrapper and to be put back
        // later.
        var received = wire.Received;
        // Only the proof of purchase is held back, as an action to run later. Everything else goes
        // through, so the game carries on with a mission that is paid for but not delivered.
        wire.Received = (session, type, message) =>
        {
            if (type == (int)MessageType.packet_req_purchase_google)
                late.Add(() => received(session, type, message));
            else
                received(session, type, message);
        };
        // Opens the shop anew and chooses the mission, so the popup shows the state at that
        // moment.
        void Look()
        {
            ShopTest.Open(game, 6, 6);
            ShopTest.Choose(game, HuntersRoad);
        }
        Look();
        game.Tap("PopupPurchaseMission/popup/frame/view/btn_price");
        game.Tap("btnYES");
        game.Until(() => late.Count == 1, "the proof");
        Look();
        game.Settle();
        var price = SceneObject.FindActive("PopupPurchaseMission/popup/frame/view/btn_price");
        // While the order is open, the price button is disabled and its label says so.
        Assert.False(price.Get<Button>().Interactable);
        Assert.Equal(GetLanguageText("UI_Shop_OnOrder"), Game.Text("PopupPurchaseMission/popup/frame/view/btn_price/txt_label"));

        // The mission can't be bought a second time in another way, neither now nor after its delivery.
        var orders = game.Server.Accounts.Realm.Orders;
        void BuyAgain()
        {
            var answers = 0;
            // A refusal, with no purchase, adds 1 and a successful purchase adds 99. A sum of
            // exactly 1 therefore means one refusal and nothing else.
            InappMgr.instance.Service.Purchase("vandor.road.hunter", (purchase, _) => answers += purchase == null ? 1 : 99);
            game.Tap("btnYES");
            game.Until(() => answers > 0, "the store's answer");
            Assert.Equal(1, answers);
        }
        BuyAgain();
        // Delivers the proof on the server's loop. Single would throw if the second attempt had
        // sent another proof.
        game.Server.Loop.Do(late.Single());
        game.Until(() => ConstQuest.GetMissionInfoByMissionID(Hunt) != null && orders.Single().Consumed, "the mission");
        BuyAgain();

        // If the mission was paid for twice all the same, the second order isn't used up.
        var second = new StoreOrder
        {
            Id = "2",
            Token = "second",
            Product = "vandor.road.hunter",
            Hero = GetMyCharInfo()._charId,
        };
        // The store refuses a second sale, so the order is put directly into the server's list.
        game.Server.Loop.Do(() => orders.Add(second));
        // The usual handler must be back before the request below, or the wrapper would hold that
        // one back too.
        wire.Received = received;
        GamePacket.instance.SendReq_PurchaseGoogle(
            new() { service_id = "me" },
            HuntersRoad,
            "vandor",
            second.Product,
            second.Token,
            second.Id
        );
        game.Until(() => SceneObject.FindActive("btnOK") != null, "word that he has it");
        // The order must stay untouched: neither delivered nor marked as consumed.
        Assert.Equal((false, false), (second.Delivered, second.Consumed));
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void UnclaimedGiftsOfTheReturnEventAreSentByMail()
    {
        const int welcome = 20060;
        using var game = Grown();
        using var bryn = new Companion(game, "Bryn", 2);
        // Both are fetched while the hero is online, as they are needed after he has left.
        var (hero, account) = (game.Hero("Bryn").Character!, game.Hero("Bryn").Account!.Id);
        // A value of 2 in phase 0 stands for two gifts that were earned but not claimed.
        game.Server.Loop.Do(() => hero.Missions[welcome] = new() { Value = 2, Since = GameServer.Stamp });
        // Letters that are already there are counted, so that only the new ones are compared
        // below.
        var letters = hero.Mail.Count;
        bryn.Ask<PACKET_ACK_LEAVE_CHAR>(new PACKET_REQ_LEAVE_CHAR());
        // The clock moves by eight days of 86,400 seconds, and only after the hero has left, so he
        // is away all that time.
        GameServer.Ahead += 8 * 86_400;
        using var again = new Companion(game, account, bryn.Id);
        // The letters are read only after the hero has entered the zone again.
        again.Hear<PACKET_ACK_ENTERED_ZONE>();
        // The first letter is the gift for having been online.
        Assert.Equal(
            [(Tonic, 10), (24011, 1), (Tonic, 50)],
            hero.Mail.Skip(letters).Select(static letter => (letter.Item, (int)letter.Amount))
        );
        // The event has begun anew with its first day, and nothing of it has been claimed.
        Assert.Equal((1, 0), ((int)hero.Missions[welcome].Value, hero.Missions[welcome].Phase));
    }

    /// <summary>The gifts don't come again with another hero, nor if the accounts file is too old to contain the note that they were
    /// given.</summary>
    [Fact]
    public void TheGiftsForTheFirstHeroComeOnce()
    {
        var (home, id, hero) = (Directory.CreateTempSubdirectory("vandor-first"), "", 0L);
        // Counts the account's letters and the ticket letters of its hero. Single requires that
        // the account has exactly one hero at that time.
        static (int, int) Gifts(Account account) =>
            (account.Mail.Count, account.Characters.Single().Mail.Count(static letter => letter.Kind == (int)LetterKind.Ticket));
        using (var game = Grown(home))
        {
            using var bryn = new Companion(game, "Bryn", 2);
            var account = game.Hero("Bryn").Account!;
            (id, hero) = (account.Id, bryn.Id);
            Assert.Equal((1, 1), Gifts(account));
            game.Server.Loop.Do(() =>
            {
                // Clearing the note imitates a file from before it existed. Saving at once writes
                // this state for the second Game.
                account.HadFirstGifts = false;
                account.Characters.Single().Created -= 2 * 86_400;
                game.Server.Accounts.Save();
            });
        }
        using (var game = Grown(home))
        {
            using var bryn = new Companion(game, id);
            Assert.Equal(0, bryn.Ask<PACKET_ACK_DELETE_CHAR>(new PACKET_REQ_DELETE_CHAR { char_id = hero }).result);
            var account = game.Server.Accounts.Find(id)!;
            // The account must be empty first, so that Gifts looks at the new hero and not at the
            // deleted one.
            Assert.Empty(account.Characters);
            Assert.Equal(0, bryn.Ask<PACKET_ACK_CREATE_CHAR>(new PACKET_REQ_CREATE_CHAR { name = "Cole", class_id = 1 }).result);
            // The account still has its one letter from before, and the new hero gets no ticket.
            Assert.Equal((1, 0), Gifts(account));
        }
        home.Delete(recursive: true);
    }

    [Fact]
    public void ItemsFromALetterMayFillSeveralStacks()
    {
        using var game = Grown();
        using var bryn = new Companion(game, "Bryn", 2);
        var (hero, belongings) = (game.Hero("Bryn").Character!, Of<Belongings>(game));
        var most = game.Server.Game.Tables.ItemTable.TryGetData(Tonic)!.MaxStackAmount;
        game.Server.Loop.Do(() =>
        {
            // Tonics that the hero already has are removed, so the two piles made below are the
            // only ones.
            hero.Items.RemoveAll(static item => item.Item == Tonic);
            for (var pile = 0; pile < 2; pile++)
            {
                var held = belongings.Make((Tonic, 0));
                // Each pile has room for 30 more, which makes 60 in all, but neither can take the
                // 50 alone.
                held.Amount = most - 30;
                hero.Items.Add(held);
            }
            // Fills the remaining places, so the tonics can't start a new pile. This comes after
            // the two piles, because FreeIn must no longer count their places.
            belongings.Give(hero, [(11401, belongings.FreeIn(hero, ITEM_CONTAINER_CATEGORY.COMMON))], []);
            var returned = belongings.Make((Tonic, 0));
            returned.Amount = 50;
            Of<Mail>(game).Post(hero, LetterKind.Market, (Tonic, 50), returned);
        });
        // Opens the newest letters, one unless told otherwise, and returns the server's answer.
        PACKET_ACK_RECEPTION_MAIL Open(int last = 1) =>
            bryn.Ask<PACKET_ACK_RECEPTION_MAIL>(
                new PACKET_REQ_RECEPTION_MAIL { mail_serial_list = { hero.Mail.TakeLast(last).Select(static letter => letter.Serial) } }
            );
        var letters = hero.Mail.Count;
        Assert.Single(Open().mail_serial_list);
        // The 50 are split into 30 and 20, so the sum is 2 * (most - 30) + 50 = 2 * most - 10. The
        // opened letter is gone.
        Assert.Equal(
            (letters - 1, 2 * most - 10),
            (hero.Mail.Count, hero.Items.Where(static item => item.Item == Tonic).Sum(static item => item.Amount))
        );

        // Of two letters, only one fits: it is opened, and the player is told why the other isn't.
        game.Server.Loop.Do(() =>
        {
            // The piles have room for 10 more tonics, so the 5 fit, while the other item would
            // need a place of its own.
            Of<Mail>(game).Post(hero, LetterKind.Reward, (11401, 1));
            Of<Mail>(game).Post(hero, LetterKind.Reward, (Tonic, 5));
        });
        var answer = Open(last: 2);
        // The result reports the lack of room even though one letter was opened.
        Assert.Equal((Errors.NoRoom, 1), (answer.result, answer.mail_serial_list.Count));
    }

    [Fact]
    public void ACompanionOnAMissionStillBelongsToItsOwner()
    {
        const int horse = 50002,
            sword = 11509;
        using var game = Grown();
        using var bryn = new Companion(game, "Bryn", 2);
        var (player, hero, lent) = (game.Hero("Bryn"), game.Hero("Bryn").Character!, new List<HeldItem>());
        game.Server.Loop.Do(() =>
        {
            // This is the money to pay for the longer time.
            Of<Belongings>(game).Give(player, (1, 10_000));
            // The new items are added to lent in the order given: the horse first, then the sword.
            Of<Belongings>(game).Give(hero, [new Thing(horse, 1) { Hours = 2 }, new Thing(sword, 1) { Hours = 2 }], lent);
            // The horse is away for 600 seconds, while the sword stays with its owner.
            hero.Dispatches[1] = new()
            {
                Starts = GameServer.Stamp,
                Ends = GameServer.Stamp + 600,
                Companions = { lent[0].Serial },
            };
        });
        // The old times are copied first, because the items themselves change when they are
        // extended.
        var ends = lent.ConvertAll(static item => item.Expires);
        var extends = new PACKET_REQ_EXTEND_EXPIRED_TIME_ITEM { serial_number_list = { lent.Select(static item => item.Serial) } };
        Assert.Equal(0, bryn.Ask<PACKET_ACK_EXTEND_EXPIRED_TIME_ITEM>(extends).result);
        Assert.All(lent.Zip(ends), static one => Assert.True(one.First.Expires > one.Second));
        var locks = new PACKET_REQ_LOCK_ITEM { serial_number = lent[0].Serial, is_lock = true };
        Assert.Equal((0, true), (bryn.Ask<PACKET_ACK_LOCK_ITEM>(locks).result, lent[0].Locked));
        var sells = new PACKET_REQ_SELL_ITEM
        {
            item_amount =
            {
                new ITEM_AMOUNT
                {
                    item_id = horse,
                    serial_number = lent[0].Serial,
                    amount = 1,
                },
            },
        };
        // Extending and locking worked, but the horse can't be sold during its mission.
        Assert.NotEqual(0, bryn.Ask<PACKET_ACK_SELL_ITEM>(sells).result);
    }

    [Fact]
    public void TheBountyShownIsTheOnePaid()
    {
        const int coin = 7;
        using var game = Grown();
        using var cara = new Companion(game, "Cara", 1);
        using var bryn = new Companion(game, "Bryn", 2);
        var (hunter, wanted) = (game.Hero("Bryn"), game.Hero("Cara"));
        game.Server.Loop.Do(() =>
        {
            wanted.Character!.Bounty = 30;
            // The hunter may earn only 10 more coins today, so a bounty of 30 is cut to 10.
            hunter.Character!.Counts["Bounties"] = (int)game.Server.Game.Tables.Setting("PK_BountyCoin_DayLimit") - 10;
            Of<Renegades>(game).Beaten(wanted, hunter, run: null, struckFirst: false);
        });
        Assert.Equal(10, bryn.Hear<PACKET_ACK_BOUNTY_HUNT>().bounty_coin);
        // The amount in the bag must be the one that the message named.
        Assert.Equal(10, Of<Belongings>(game).AmountOf(hunter.Character!, coin));
    }

    [Fact]
    public void ItemsThatDoNotExistCostNothing()
    {
        const int gold = 1;
        using var game = Grown();
        using var bryn = new Companion(game, "Bryn", 2);
        var (belongings, hero) = (Of<Belongings>(game), game.Hero("Bryn"));
        long Gold() => belongings.AmountOf(hero.Character!, gold);
        // The hero needs enough gold for the payment of 300 that follows.
        game.Server.Loop.Do(() => belongings.Give(hero, (gold, 500)));
        var before = Gold();
        // Payment and goods belong to the same step on the loop. As the item doesn't exist, the
        // 300 just taken must come back.
        game.Server.Loop.Do(() =>
        {
            Assert.True(belongings.Take(hero, (gold, 300)));
            belongings.Give(hero, (999_999, 1));
        });
        Assert.Equal(before, Gold());
        // The failure leaves exactly one error, which names the unknown item.
        Assert.Contains("999999", Assert.Single(game.Lines.Errors));
        // Nothing is paid back for goods that were paid for earlier.
        game.Server.Loop.Do(() => belongings.Take(hero, (gold, 300)));
        // This is a step of its own, so the gold taken in the step before stays spent.
        game.Server.Loop.Do(() => belongings.Give(hero, (999_999, 1)));
        Assert.Equal(before - 300, Gold());
    }

    /// <summary>The hero wins, reaches the next tier, and falls below it again.</summary>
    [Fact]
    public void ADefeatKeepsTheDaysTierReward()
    {
        using var game = Grown();
        using var bryn = new Companion(game, "Bryn", 2);
        var (hero, arena) = (game.Hero("Bryn").Character!, Of<Arena>(game));
        // A minimum above 10 picks a tier that has to be earned.
        var tier = game.Server.Game.Tables.ArenaRankTable.arrayData.First(static row => row.MinArenaPoint > 10);
        game.Server.Loop.Do(() =>
        {
            // The hero starts 15 points short, so the victory has to bring at least 15 for the
            // tier to count as reached.
            hero.Arena.Points = tier.MinArenaPoint - 15;
            arena.CountMatch(hero, won: true, new());
            arena.CountMatch(hero, won: false, new());
        });
        // If the hero were still in the tier, the reward below would prove nothing.
        Assert.True(hero.Arena.Points < tier.MinArenaPoint);
        var takes = new PACKET_REQ_ARENA_DAILY_REWARD { arena_rank_id = tier.ArenaRankID, item_id = tier.DailyRewardItemID };
        Assert.Equal(0, bryn.Ask<PACKET_ACK_ARENA_DAILY_REWARD>(takes).result);
        // The same request again must fail, because the reward is there only once a day.
        Assert.NotEqual(0, bryn.Ask<PACKET_ACK_ARENA_DAILY_REWARD>(takes).result);
    }

    [Fact]
    public void AnErrandCountsForTheRegionWhereItBegan()
    {
        const int errand = 111,
            ofGround = 301,
            village = 10,
            wilds = 20,
            mine = 2001;
        using var game = Grown();
        using var bryn = new Companion(game, "Bryn", 2);
        var (player, hero) = (game.Hero("Bryn"), game.Hero("Bryn").Character!);
        game.Server.Loop.Do(() =>
        {
            // The errand is finished before the hero moves, so it belongs to the village and not
            // to the wilds where he hands it in.
            hero.SideQuests.Add(new() { Quest = errand, State = QUEST_PROGRESS_TYPE.FINISHED });
            Of<Zones>(game).MoveTo(player, wilds, 0);
        });
        var done = new QUEST_INFO { quest_category = QUEST_CATEGORY.SUB, quest_id = errand };
        Assert.Equal(0, bryn.Ask<PACKET_ACK_COMPLETE_QUEST>(new PACKET_REQ_COMPLETE_QUEST { quest_info = done }).result);
        // The village gets 10 points and the wilds don't appear at all.
        Assert.Equal([(village, 10)], hero.Reputation.Select(static land => (land.Key, land.Value)));

        // Quests that end in a dungeon, or began in a hunting ground, count for the region from which the hero entered it.
        game.Server.Loop.Do(() =>
        {
            var tables = game.Server.Game.Tables;
            var kind = tables.ZoneInstanceTable.TryGetData(mine)!;
            // The hero enters the mine from the wilds, and that is the region the next two quests
            // must count for.
            Of<Runs>(game).EnterRun([player], kind, tables.ZoneInstanceDifficultyTable.TryGetData(mine, 1)!);
            (hero.Quest, hero.QuestState) = (1, QUEST_PROGRESS_TYPE.FINISHED);
            hero.SideQuests.Add(new() { Quest = ofGround, State = QUEST_PROGRESS_TYPE.FINISHED });
        });
        foreach (var (category, quest) in ((QUEST_CATEGORY, int)[])[(QUEST_CATEGORY.MAIN, 1), (QUEST_CATEGORY.SUB, ofGround)])
        {
            done = new QUEST_INFO { quest_category = category, quest_id = quest };
            Assert.Equal(0, bryn.Ask<PACKET_ACK_COMPLETE_QUEST>(new PACKET_REQ_COMPLETE_QUEST { quest_info = done }).result);
        }
        // Two quests of 10 points each make 20 for the wilds, and the village keeps its 10.
        Assert.Equal([(village, 10), (wilds, 20)], hero.Reputation.Select(static land => (land.Key, land.Value)));
    }

    [Fact]
    public void AFullBonusGaugeEndsWithItsPoints()
    {
        const int box = 6102;
        using var game = Grown();
        ShopTest.GoTo(DayOfWeek.Wednesday);
        static bool IsFull() => ConstShop.IsGachaBonusFull(GExcelTableMgr.GoodsTable.TryGetData(box)!);
        // Replaces the callback set by Grown, so this hero isn't raised to level 30. It has to be
        // set before Enter, when the hero is born.
        game.Server.Options.Born = static hero =>
            hero.Purchases[box] = new()
            {
                Points = 10,
                PointsUntil = Campaigns.BonusUntil,
                Last = GameServer.Stamp,
            };
        game.Enter();
        // The campaign is refreshed before the gauge is read, and the order of the two conditions
        // ensures that.
        Assert.True(ConstShop.RefreshActiveShopCampaign() != null && IsFull());
        ShopTest.GoTo(DayOfWeek.Monday);
        game.Settle(3);
        ConstShop.RefreshActiveShopCampaign();
        // A bonus event is running again, so the gauge is empty because its points ran out and not
        // because there is no event.
        Assert.Equal((true, false), (ConstShop.IsGachaBonusEvent(), IsFull()));
    }
}
