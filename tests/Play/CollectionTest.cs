/*
 * Plays with mounts, pets, wings, costumes and shapes on a client and its server, and checks
 * slots, feeding, combining, sets and their bonuses. Give and direct changes on game.Server.Loop
 * alter the server's hero, while Held, Health and the window show what the client knows, so a test
 * waits with game.Until between the two. Open must come before Choose, because Choose searches the
 * list of the open tab. Some tests send packets through a second player, Bryn, to reach the server
 * without the client's windows.
 */
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

public class CollectionTest
{
    /// <summary>
    /// Boar and Wolf go into the slots for mounts; Dollop, Nipper and Weaver are pets, and Treat is
    /// food for them. Boar, Dollop and Nipper together complete set 1, so a test that gives all
    /// three also gets the set's bonus.
    /// </summary>
    const int Boar = 50001,
        Wolf = 50002,
        Dollop = 51001,
        Nipper = 51002,
        Weaver = 51003,
        Treat = 55002;

    /// <summary>
    /// Null until the window has been opened for the first time, which is why Open checks for that.
    /// </summary>
    static CollectionUIWnd Window => CollectionUIWnd.instance;

    /// <summary>
    /// Null if the client knows of no such item, so the tests use it to wait both for gifts and for
    /// things that are used up.
    /// </summary>
    static ITEM_INFO Held(int itemId) => ConstItem.GetItemInfoByItemId(itemId);

    /// <summary>
    /// Returns when the server has the items. The client learns of them later, so the caller must
    /// wait before it uses them.
    /// </summary>
    static void Give(Game game, string name, params Thing[] things) =>
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Belongings>().Give(game.Hero(name), things);
        });

    /// <summary>
    /// Reads the saved hero from the store and not from the running server. It throws unless
    /// exactly one character was saved, so it doesn't fit a test with a second player.
    /// </summary>
    static Character AfterRestart(Game game)
    {
        using var store = game.AfterRestart();
        return store.Characters.Single();
    }

    /// <summary>
    /// The client's value, with all bonuses included. The tests compare it with an earlier reading,
    /// so they needn't know the hero's basic health.
    /// </summary>
    static float Health => GetMyCharInfo().GetStatValue(STAT_TYPE.MaxHP);

    static void Open(Game game, CollectionUIWnd.CategoryType tab)
    {
        // Opens the window only if it isn't visible, so a change of tabs keeps the window as it
        // is. Tabs count from 0 and the categories from 1, hence the subtraction below.
        if (Window == null || !Window.Owner.ActiveInHierarchy)
            GameUIWndMgr.instance.OpenWindow(eMenuType.Collection, true);
        Window.tabs.Choose((int)tab - 1);
        game.Settle(0.3);
    }

    /// <summary>
    /// Throws if the item isn't in the list of the open tab, so a wrong tab is noticed at once.
    /// </summary>
    static void Choose(int itemId) => Window.SelectItem(Window._itemList.First(item => item.item_id == itemId));

    /// <summary>A hero wears his first wings at once, as a reward of the story.</summary>
    [Fact]
    public void TheFirstWingsArePutOn()
    {
        const int wings = 52001;
        using var game = new Game();
        game.Enter();
        var bare = Parts();
        // Giving alone only fills the bag. The list of what was gained is handed on to Befriend,
        // which puts the new wings into their slot.
        game.Server.Loop.Do(() =>
        {
            var gained = new List<HeldItem>();
            game.Server.Game.Of<Belongings>().Give(game.Hero().Character!, [new(wings, 1)], gained);
            game.Server.Game.Of<Companions>().Befriend(game.Hero(), gained);
        });
        game.Until(() => Held(wings) is { } item && ConstCollection.IsRegistedCollectionItem(item, 0), "wings in their slot", 5);
        game.Until(() => Parts() > bare, "wings on his back", 5);

        // Counts the drawn parts of the hero's model; wings add at least one, which shows that
        // they are visible and not only in a slot.
        static int Parts() => GetCurrentPlayer().Owner.GetAllInChildren<MeshRenderer>().Length;
    }

    [Fact]
    public void NewWingsOfAClassAreBetterThanFullyGrownOnesBefore()
    {
        const int ember = 52002;
        using var game = new Game();
        game.Enter();
        // Puts the wings on the hero for one calculation and takes them off again. It all happens
        // in one job on the server's loop, so nothing else there sees them. The removal relies on
        // the new item being the last in the list.
        Strength With(int wings, int level) =>
            game.Server.Loop.Ask(() =>
            {
                var hero = game.Hero().Character!;
                hero.Items.Add(
                    new()
                    {
                        Serial = 7,
                        Item = wings,
                        Amount = 1,
                        Level = level,
                        Slot = 1,
                    }
                );
                var strength = game.Server.Game.Of<Stats>().StrengthOf(hero);
                hero.Items.RemoveAt(hero.Items.Count - 1);
                return strength;
            });
        var before = With(ember, 10);
        // Each of these at level 1 is compared with the old wings at level 10. Single values may
        // stay equal, but the battle power must rise.
        foreach (var wings in (int[])[1300271, 1300371])
        {
            var now = With(wings, 1);
            foreach (var stat in (STAT_TYPE[])[STAT_TYPE.Damage, STAT_TYPE.Armor, STAT_TYPE.MaxHP, STAT_TYPE.MaxMP])
                Assert.True(now[stat] >= before[stat], $"{wings}: {stat} {now[stat]} after {before[stat]}");
            Assert.True(now[STAT_TYPE.BattlePower] > before[STAT_TYPE.BattlePower]);
        }
    }

    /// <summary>Some companions could reach higher levels in older versions.</summary>
    [Fact]
    public void ACompanionIsNeverAboveHisHighestLevel()
    {
        // The hero is born with a boar of level 9, as if he had been saved that way. The highest
        // level is 5, and the client must already see that one.
        using var game = new Game(static options =>
            options.Born = static hero =>
                hero.Items.Add(
                    new()
                    {
                        Serial = 7,
                        Item = Boar,
                        Amount = 1,
                        Level = 9,
                        Slot = 1,
                    }
                )
        );
        game.Enter();
        Assert.Equal(5, Held(Boar).equipment_level);
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void CompanionsAreEquippedFedAndCombined()
    {
        using var game = new Game();
        game.Enter();
        Give(game, "Ash", (1, 100_000), (2, 200), (Boar, 1), (Wolf, 1), (Dollop, 1), (Treat, 20));
        game.Until(() => Held(Treat) != null, "the companions");

        // The first slot is free and the second must be bought. Each mount in a slot gives its bonus.
        Open(game, CollectionUIWnd.CategoryType.Mount);
        Choose(Boar);
        // Read before the first mount is in its slot: the boar adds 10, and the wolf then 60 more,
        // which makes the 70 below.
        var before = Health;
        game.Tap("group_general/btn_equip");
        game.Until(() => ConstCollection.IsRegistedCollectionItem(Held(Boar), 0) && Health == before + 10, "a mount in its place");
        // The slot isn't bought yet, so this tap brings up the question about the price. After the
        // purchase, the same tap puts the chosen wolf into it.
        game.Tap("slot_1");
        game.Tap("btnYES");
        game.Until(() => ConstCollection.GetCollectionItemSlotSize(SYMBOLICLINK_CATEGORY.SYMBOLICLINK_MOUNT) == 2, "a second place");
        Choose(Wolf);
        game.Tap("slot_1");
        game.Until(() => ConstCollection.IsRegistedCollectionItem(Held(Wolf), 1) && Health == before + 70, "a second mount");

        // Feeding raises the level as announced, or more if the food has worked especially well.
        Open(game, CollectionUIWnd.CategoryType.Pet);
        Choose(Dollop);
        game.Tap("group_general/btn_level_up");
        // The window lists treats one by one, so four entries are four treats. The range throws if
        // there are fewer.
        var food = Window._itemList.FindAll(item => item.item_id == Treat)[..4];
        foreach (var item in food)
            Window.SelectItem(item);
        // Both are read before the feeding, since afterwards the food is gone and the preview
        // can't be made again.
        var (growth, gold) = (ConstCollection.PreviewGrowth(Held(Dollop), food), ConstItem.GetGold());
        // Four treats at 50 gold cost 200. They take the slime from level 1 to level 3, with 160
        // of the 360 points for level 4.
        Assert.Equal((3, 4, 160L, 360L, 200L, false), (growth.Level, growth.Next, growth.Exp, growth.ExpMax, growth.Cost, growth.CanMax));
        game.Tap("LevelUp/btn_level_up");
        game.Until(() => Held(Dollop).equipment_level >= 3, "a grown slime");
        // The preview is the least that may happen: either a higher level than 3, or level 3 with
        // 160 points or more. The price and the four treats are the same in both cases.
        Assert.True(Held(Dollop).equipment_level > 3 || Held(Dollop).equipment_exp >= 160);
        Assert.Equal((gold - 200, 16), (ConstItem.GetGold(), ConstItem.GetItemAmount(Treat, true, true, true, 0)));
        game.Until(() => !Window._levelUpUI._playingEffect, "the end of the show", 30);
        // When the show is over, the slime is still the one to be fed, and the food that was eaten
        // is no longer selected.
        Assert.True(Window._levelUpUI.IsRegistedItem(Held(Dollop)) && Window._levelUpUI._rgistedItemList.Count == 0);

        // The automatic choice takes treats, unless the player ticks something else.
        game.Tap("group_level_up/btn_auto_select");
        game.Tap("btn_select");
        Assert.NotEmpty(Window._levelUpUI._rgistedItemList);
        Assert.All(Window._levelUpUI._rgistedItemList, static item => Assert.Equal(Treat, item.item_id));
        game.Tap("LevelUp/btn_close");

        // Two fully grown pets of one quality become a better one of level 1.
        game.Server.Loop.Do(() =>
        {
            var hero = game.Hero("Ash");
            game.Server.Game.Of<Belongings>().Give(hero, (Nipper, 2));
            foreach (var item in hero.Character!.Items.Where(item => item.Item == Nipper))
                item.Level = 5;
        });
        game.Until(() => ConstItem.GetItemAmount(Nipper, true, true, true, 0) == 2, "two pups");
        // This request changes nothing about the lock. It makes the server send each pup again,
        // and with it the new level that the client doesn't know yet.
        foreach (var pup in ConstItem.GetCurrentItemList().FindAll(item => item.item_id == Nipper))
            GamePacket.instance.SendReq_LockItem(pup.serial_number, false, ITEM_CONTAINER_CATEGORY.COLLECTIONITEM);
        game.Until(
            () => ConstItem.GetCurrentItemList().FindAll(item => item.item_id == Nipper).TrueForAll(item => item.equipment_level == 5),
            "grown pups"
        );
        Open(game, CollectionUIWnd.CategoryType.Pet);
        Choose(Nipper);
        game.Tap("group_general/btn_compound");
        // The back key closes the panel before it closes the window.
        ReConnectUIMgr.instance.OnClick_BackButton();
        Assert.True(Window.ActiveAndEnabled && SceneObject.FindActive("Compound/btn_compound") == null);
        game.Tap("group_general/btn_compound");
        foreach (var pup in Window._itemList.FindAll(item => item.item_id == Nipper))
            Window.SelectItem(pup);
        // The boar and the slime are there already, so the pups complete set 1. The wait matters:
        // without the set, combining them wouldn't bring up the question that is answered below.
        game.Until(() => ConstCollection.GetCurrentCollectionSetList().Exists(set => set.collection_set_level > 0), "a set with the pups");
        game.Tap("Compound/btn_compound");
        // The set will lose its bonus, so the player is asked first.
        game.Tap("btnYES");
        game.Until(() => Held(Weaver) != null && Held(Nipper) == null, "a weaver of two pups");
        Assert.Equal(1, Held(Weaver).equipment_level);

        // After a restart of the server, slots and companions are still there.
        var kept = AfterRestart(game);
        // The server counts slots from 1 and the client from 0, so the wolf in slot_1 is saved
        // with slot 2. Only a second place for mounts was bought, so pets still have one.
        Assert.Equal((2, 1, 2), (kept.MountPlaces, kept.PetPlaces, kept.Items.Find(item => item.Item == Wolf)!.Slot));
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>The connection breaks before the server has received the request, and in the second case before its answer
    /// arrives.</summary>
    [Theory, InlineData(0), InlineData(1)]
    public void ADisconnectWhileFeedingFeedsOnce(int frames)
    {
        using var game = new Game();
        game.Enter();
        Give(game, "Ash", (1, 10_000), (Dollop, 1), (Treat, 6));
        game.Until(() => Held(Treat) != null, "the companions");
        Open(game, CollectionUIWnd.CategoryType.Pet);
        Choose(Dollop);
        game.Tap("group_general/btn_level_up");
        // Selects that many treats and feeds them, with the second click before any answer. It
        // relies on the window for feeding being open, so a window that closed by itself would
        // fail here.
        void Feed(int meals)
        {
            foreach (var item in Window._itemList.FindAll(item => item.item_id == Treat)[..meals])
                Window.SelectItem(item);
            Window._levelUpUI.OnClick_LevelUp();
            // The player clicks twice.
            Window._levelUpUI.OnClick_LevelUp();
        }
        var gold = ConstItem.GetGold();
        Feed(1);
        for (var i = 0; i < frames; i++)
            Frames.Step();
        game.Server.Game.Wire.CutAll();
        game.Until(() => Held(Dollop).equipment_level > 1, "a meal");
        // The window for feeding is still open and ready for the next time.
        game.Settle(5);
        Assert.True(Window._levelUpUI.Owner.ActiveInHierarchy);
        // One of six treats is gone, and 50 gold. If the request had counted twice, more of both
        // would be missing.
        Assert.Equal((5, gold - 50), (ConstItem.GetItemAmount(Treat, true, true, true, 0), ConstItem.GetGold()));
        Feed(5);
        game.Until(() => Held(Treat) == null, "another meal");
        // Six treats at 50 gold, one from the first meal and five from the second.
        Assert.Equal(gold - 300, ConstItem.GetGold());
        Assert.DoesNotContain(game.Lines.All, static line => line.Contains("13400", StringComparison.Ordinal));
    }

    [Fact]
    public void ACollectionSetIsCompletedLevelledUpAndDoubled()
    {
        using var game = new Game();
        game.Enter();
        Give(game, "Ash", (1, 100_000), (2, 200), (Boar, 1), (Dollop, 1));
        game.Until(() => Held(Dollop) != null, "two of three");
        game.Settle();
        // Null until all three companions are there, so the set exists for the client only once it
        // is complete.
        COLLECTION_SET_INFO Set() => ConstCollection.GetCurrentCollectionSetList().Find(set => set.collection_set_id == 1);
        // Read after the game has settled, with two of three companions. No part of the bonus is
        // in it, and the amounts below can be added to it.
        var before = Health;
        Assert.Null(Set());
        Give(game, "Ash", (Nipper, 1));
        game.Until(() => Set() is { collection_set_level: 1 } && Health == before + 60, "the village's friends");

        Open(game, CollectionUIWnd.CategoryType.Set);
        game.Tap("row/btn_bookmark");
        game.Until(() => Set().is_bookmark, "a mark");
        game.Tap("has/btn_double");
        game.Tap("btnYES");
        // The doubling lasts about a day, so more than 23 hours must be left. The bonus of 60
        // becomes 120.
        game.Until(() => ConstCollection.GetDoubledSeconds(Set()) > 23 * 3600 && Health == before + 120, "twice as much");
        // The list of effects opens on the page with the set, because the other one is empty.
        PopupBuffInfo.ShowPopupBuffInfo();
        game.Until(
            static () => Game.Text("buff/txt_name") == GetLanguageText(GExcelTableMgr.CollectionSetTable.TryGetData(1).Name),
            "the set in the list",
            1
        );
        // Doubling the set's bonus again has no effect and costs nothing.
        var tolens = ConstUtil.GetCurrency(2, true);
        GamePacket.instance.SendReq_CollectionSetDouble(1);
        game.Settle();
        Assert.Equal(tolens, ConstUtil.GetCurrency(2, true));

        // Companions of a higher level allow a higher level of the set. If one of them is missing, the set gives no bonus but keeps its
        // level.
        game.Server.Loop.Do(() =>
        {
            foreach (var item in game.Hero("Ash").Character!.Items.Where(item => item.Item is Boar or Dollop or Nipper))
                item.Level = 3;
        });
        GamePacket.instance.SendReq_CollectionSetLevelUp(1);
        // The second level gives 120, and the doubling from before still counts, which makes 240.
        game.Until(() => Set().collection_set_level == 2 && Health == before + 240, "its second level");
        // The server must notice by itself that the pup is gone and take the bonus away, since the
        // client asks for nothing here.
        game.Server.Loop.Ask(() => game.Hero("Ash").Character!.Items.RemoveAll(item => item.Item == Nipper));
        game.Until(() => Health == before, "what is left without one of them");
        Assert.Equal(2, Set().collection_set_level);

        // After a restart nothing has changed.
        GamePacket.instance.SendReq_CharLookHideWing(true);
        game.Until(IsHideWing, "hidden wings");
        var kept = AfterRestart(game);
        // The end of the doubling is compared with the client's value, so client and store must
        // agree on the very second.
        Assert.Equal(
            (2, true, Set().double_expiry_time),
            (kept.CollectionSets[1].Level, kept.CollectionSets[1].Bookmark, kept.CollectionSets[1].DoubledUntil)
        );
        // Only the second flag is set, the one for the wings that were hidden above.
        Assert.Equal(new HiddenLooks(false, true, false, false), kept.Hides);
    }

    /// <summary>A slime gives 12 experience, and the set 1 % more.</summary>
    [Fact]
    public void ABonusOfOnePercentCountsForSmallRewards()
    {
        const int slimes = 500;
        using var game = new Game(static options => options.Born = static hero => hero.Level = 6);
        game.Enter();
        var me = game.Hero();
        // Adds up the reward for 500 slimes in one job on the server's loop. The experience is set
        // back to 0 before each, so the hero never gains a level, which could change his rewards,
        // and each sum is the reward of one slime.
        long Earned() =>
            game.Server.Loop.Ask(() =>
            {
                var (sum, slime) = (0L, me.Zone!.Monsters.First(static monster => monster.Row is { Level: 2, MonsterGradeType: 1 }));
                for (var n = 0; n < slimes; n++)
                {
                    me.Character!.Experience = 0;
                    game.Server.Game.Of<Spoils>().Share(me, slime);
                    sum += me.Character.Experience;
                }
                return sum;
            });
        var plain = Earned();
        Give(game, "Ash", (Boar, 1), (Dollop, 1), (Nipper, 1));
        game.Until(static () => GetMyCharInfo().GetStatValue(STAT_TYPE.ExpRate) > 0, "the village's friends");
        // Without the set, 500 * 12 = 6000. One percent is only 0.12 per slime: if the fraction
        // were dropped each time, the sum would stay at 6000, and if it counts it comes to about
        // 6060. The limit of 6030 lies halfway between, which leaves room for chance.
        Assert.True(Earned() > plain * 1.005);
    }

    [Fact]
    public void ABoughtMountCompletesASetBesideAnExpiredOne()
    {
        using var game = new Game();
        game.Enter();
        // These three complete set 2, with a wolf that is rented for 72 hours.
        Give(game, "Ash", (Weaver, 1), (52002, 1), new Thing(Wolf, 1) { Hours = 72 });
        bool Complete() => ConstCollection.IsHaveCollectionSetContetns(2, 1);
        static float Damage() => GetMyCharInfo().GetStatValue(STAT_TYPE.Damage);
        game.Until(() => Complete(), "a set with a rented wolf");
        game.Settle();
        var before = Damage();
        // One hour more than the rent, so the wolf has expired and the set must lose its bonus.
        Clock.SetUtcNow(Clock.UtcNow.AddHours(73));
        game.Until(() => !Complete() && Damage() < before, "the end of the rent");
        // The new wolf is the same kind of item as the expired one. The set must count the one
        // that is still valid, and the damage must come back to exactly the old value.
        Give(game, "Ash", (Wolf, 1));
        game.Until(() => Complete() && Damage() == before, "the same set with a wolf of his own");
    }

    /// <summary>
    /// Combining the staff and the blades must be refused, and both must stay. The helmet and the
    /// staff do give something new, so the same request works with them, and both are used up.
    /// </summary>
    [Fact]
    public void TwoCostumesDontBecomeOneOfThemselves()
    {
        const int staff = 53113,
            blades = 53112,
            helmet = 53122;
        using var game = new Game();
        game.Enter();
        Give(game, "Ash", (staff, 1), (blades, 1), (helmet, 1));
        game.Until(() => Held(helmet) != null, "three costumes");
        GamePacket.instance.SendReq_CompoundCollectionItem(Held(staff).serial_number, Held(blades).serial_number);
        // A refusal changes nothing that could be waited for, so the test gives the server some
        // time before it looks.
        game.Settle();
        Assert.NotNull(Held(blades));
        GamePacket.instance.SendReq_CompoundCollectionItem(Held(helmet).serial_number, Held(staff).serial_number);
        game.Until(() => Held(53123) != null && Held(staff) == null && Held(helmet) == null, "a better helmet");
    }

    /// <summary>A player who only follows the story completes this set before level 7.</summary>
    [Fact]
    public void TheStoryCompletesTheFirstCollectionSet()
    {
        const int Road = 8;
        // Starts the hero at quest 8 with level 4, as if he had done the first seven, which would
        // take long to play.
        using var game = new Game(static options => options.Born = static hero => (hero.Level, hero.Quest, hero.Objective) = (4, Road, 0));
        game.Enter();
        // Companions that the hero got as rewards of earlier quests.
        int[] given = [.. Enumerable.Range(1, Road - 1).Select(quest => GExcelTableMgr.QuestTable.GetData(quest).RewardItemID)];
        Give(game, "Ash", [.. given.Where(item => item is Boar or Dollop).Select(item => new Thing(item, 1))]);
        game.Until(() => Held(Dollop) != null && Held(Boar) != null, "two of three");
        game.Settle();
        var before = Health;
        // The condition also plays: each check takes the story a step further through PlayOn,
        // until the set is complete or the time is up.
        game.Until(
            () =>
            {
                Game.PlayOn();
                return ConstCollection
                    .GetCurrentCollectionSetList()
                    .Exists(set => set is { collection_set_id: 1, collection_set_level: 1 });
            },
            "the village's friends",
            600
        );
        Assert.InRange(GetCurrentLevel(), 1, 6);
        // The hero may have gained levels on the way, which raise his health too, so more than the
        // 60 of the set is accepted.
        game.Until(() => Health >= before + 60, "more health");
    }

    [Fact]
    public void InvalidCollectionRequestsCostNothing()
    {
        using var game = new Game();
        game.Enter();
        // Bryn sends packets directly, so requests arrive that the client's windows wouldn't
        // offer.
        using var bryn = new Companion(game, "Bryn", 2);
        Give(game, "Ash", (Dollop, 1));
        Give(game, "Bryn", (1, 10_000), (2, 500), (Boar, 1), (Dollop, 1), (Treat, 2), (55001, 1));
        var mine = bryn.Hear<PACKET_ACK_UPDATED_ITEM>().item_list;
        long Of(int item) => mine.First(held => held.item_id == item).serial_number;
        // Writes all of Bryn's items with amount, level, experience and slot into one text, so a
        // single comparison shows whether any request has changed something.
        string Worth() =>
            game.Server.Loop.Ask(() =>
                string.Join(
                    ' ',
                    game.Hero("Bryn").Character!.Items.Select(item => (item.Item, item.Amount, item.Level, item.Experience, item.Slot))
                )
            );
        var before = Worth();
        // Place, Feed and Raise each send one request and wait for its answer, so the requests
        // can't overlap. A result of 0 means success, and any other value a refusal.
        int Place(long serial, int slot)
        {
            bryn.Say(new PACKET_REQ_ATTACH_COLLECTION_ITEM { serial_number = serial, slot = slot });
            return bryn.Hear<PACKET_ACK_ATTACH_COLLECTION_ITEM>().result;
        }
        int Feed(long whom, params long[] food)
        {
            bryn.Say(new PACKET_REQ_UPGRADE_COLLECTION_ITEM { main_serial_number = whom, stuff_serial_number_list = { food } });
            return bryn.Hear<PACKET_ACK_UPGRADE_COLLECTION_ITEM>().result;
        }
        int Raise(int set)
        {
            bryn.Say(new PACKET_REQ_COLLECTION_SET_LEVEL_UP { collection_set_id = set });
            return bryn.Hear<PACKET_ACK_COLLECTION_SET_LEVEL_UP>().result;
        }
        // A slime that belongs to Ash. Its number is real, but Bryn may neither use it nor feed it
        // to his own.
        var others = game.Server.Loop.Ask(() => game.Hero("Ash").Character!.Items.First(item => item.Item == Dollop).Serial);
        // Slots out of range, an item that fits no slot, things of another player, one treat named
        // a hundred times, a slime fed to itself, a mount as food for a pet, no food at all, and
        // sets that Bryn can't raise or that don't exist.
        int[] results =
        [
            Place(Of(Boar), 4),
            Place(Of(Boar), -1),
            Place(Of(55001), 0),
            Place(others, 0),
            Feed(Of(Dollop), Enumerable.Repeat(Of(Treat), 100).ToArray()),
            Feed(Of(Dollop), Of(Dollop)),
            Feed(Of(Dollop), others),
            Feed(Of(Dollop), Of(Boar)),
            Feed(Of(Dollop)),
            Raise(13),
            Raise(99),
            Raise(1),
        ];
        Assert.All(results, static result => Assert.NotEqual(0, result));
        Assert.Equal(before, Worth());
        // After all the invalid requests, a valid one still works.
        Assert.Equal(0, Feed(Of(Dollop), Of(Treat)));
    }

    [Fact]
    public void TheBestCopyOfAShapeIsOfferedAndRentedOnesCountDown()
    {
        const int Oak = 54001;
        using var game = new Game();
        game.Enter();
        // Two copies of one shape, of which the second is rented for an hour. The five other items
        // are what a transformation uses up.
        Give(game, "Ash", new Thing(30003, 5), new Thing(Oak, 1), new Thing(Oak, 1) { Hours = 1 });
        game.Until(() => ConstItem.GetItemAmount(Oak, true, true, true, 0) == 2, "two oaks");
        static string Left() => Game.Text("PopupChangeform/detail/txt_left");
        BattleUIWnd.instance.OnClick_Changeform();
        game.Tap("PopupChangeform/list/rows/row");
        game.Until(() => Left().StartsWith("(00:59", StringComparison.Ordinal), "the hour of the rented one");
        // The time left is compared after 2 seconds: the text must be another one but still show
        // 59 minutes, so it counts on for the same copy.
        var before = Left();
        // A packet about another item doesn't change the selection.
        Give(game, "Ash", (1, 10));
        game.Settle(2);
        Assert.NotEqual(before, Left());
        Assert.StartsWith("(00:59", Left(), StringComparison.Ordinal);

        // The copy without a time limit has a higher level now, so it is offered instead.
        var stays = ConstItem.GetCurrentItemList().Find(item => item is { item_id: Oak, expiry_time: 0 });
        game.Server.Loop.Ask(() => game.Hero("Ash").Character!.Items.Find(item => item.Serial == stays.serial_number)!.Level = 2);
        // As with the pups above, this request makes the server send the item again, so the client
        // learns of the level that was set directly.
        GamePacket.instance.SendReq_LockItem(stays.serial_number, false, ITEM_CONTAINER_CATEGORY.COLLECTIONITEM);
        // The client updates the item it already has, so the same object shows the new level. The
        // sign for a time limit must vanish from the row as well, which shows that the other copy
        // is offered now.
        game.Until(() => stays.equipment_level == 2 && SceneObject.FindActive("PopupChangeform/list/rows/row/spr_period") == null, "it");
        game.Tap("PopupChangeform/list/rows/row");
        game.Tap("PopupChangeform/btn_start");
        game.Until(() => GetCurrentPlayer()._itemInfoChangeform?.serial_number == stays.serial_number, "an oak");
        // One of the five was used for the transformation.
        Assert.Equal(4, ConstItem.GetItemAmount(30003, true, true, true, 0));
    }

    [Fact]
    public void ABewitchedAcornTransformsTheHeroWhoFindsIt()
    {
        const int acorn = 54005;
        using var game = new Game();
        game.Enter();
        // Nothing is clicked: finding the acorn is enough to change the hero.
        BagTest.Get(game, (acorn, 1));
        game.Until(() => GetCurrentPlayer()._isModelChangeform, "a tree");
        // Just over a minute, after which the hero must have his own form again.
        game.Settle(61);
        Assert.False(GetCurrentPlayer()._isModelChangeform);
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void BotsRideAndChangeCostumes()
    {
        using var game = new Game(static options => options.People = 30);
        game.Enter();
        var (rides, dress) = (new Dictionary<long, bool>(), new Dictionary<long, string>());
        var (rode, changed) = (false, false);
        // Tells whether a player's state differs from the one seen last, and remembers the new
        // one. The first sight never counts: a bot that appears in the saddle gives false, and
        // only if he is later seen on foot, or the other way round, it gives true.
        static bool Turns<T>(Dictionary<long, T> seen, long who, T now)
        {
            var turns = seen.TryGetValue(who, out var before) && !Equals(before, now);
            seen[who] = now;
            return turns;
        }
        game.Until(
            () =>
            {
                foreach (var other in NetObjectMgr.instance.objectCaching.OfType<BasePlayer>().Where(other => !other._isMyAvatar))
                {
                    // Unlike ||, this operator calls Turns even if the result is true already, so
                    // the last state of each player is always recorded.
                    rode |= Turns(rides, other._charId, other._isModelVehicle);
                    // The worn costumes and the flag for hidden wings are joined into one text, so
                    // a change of either counts as a change of dress.
                    var look = string.Join(' ', other._costumeItemIdList.Select(item => item.item_id));
                    changed |= Turns(dress, other._charId, $"{look} {other._netPlayerInfo._modelCustomSet._hideWing}");
                }
                return rode && changed;
            },
            "somebody who climbs into his saddle, and another who changes his dress",
            900
        );
    }

    [Fact]
    public void CostumesOpenOnAKindThatTheHeroOwns()
    {
        using var game = new Game();
        game.Enter();
        // The only costume that the hero has. The window must open on its kind by itself, as the
        // test chooses none, and the list must hold just this one.
        BagTest.Get(game, (53001, 1));
        GameUIWndMgr.instance.OpenWindow(eMenuType.Collection, true);
        CollectionUIWnd.instance.ShowCollectionUIWnd(CollectionUIWnd.CategoryType.Costume);
        Assert.Equal(53001, Assert.Single(CollectionUIWnd.instance._itemList).item_id);
    }

    /// <summary>
    /// Bryn changes his clothes with packets, and the test watches him through Ash's client and
    /// through his own list of heroes. Costumes come first, then gear beneath them, and at last
    /// both are hidden.
    /// </summary>
    [Fact]
    public void CostumesCoverEquipmentUntilHidden()
    {
        using var game = new Game();
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 2);
        // Bryn as Ash's client sees him, looked up at each call. It is null until he has appeared
        // there.
        BasePlayer Bryn() => NetObjectMgr.instance.GetPlayerByCharId(bryn.Id);
        game.Until(() => Bryn() != null, "Bryn");
        Give(game, "Bryn", (53133, 1), (53011, 1), (11201, 1));
        var mine = bryn.Hear<PACKET_ACK_UPDATED_ITEM>().item_list;
        // Takes the item's number from the packet that the server sent after the gift, so that
        // packet must be heard before anything is worn.
        void Wear(int item) =>
            bryn.Say(new PACKET_REQ_ATTACH_COSTUME_ITEM { serial_number = mine.First(held => held.item_id == item).serial_number });
        // This costume also covers the head, so it replaces the hat.
        Wear(53011);
        game.Until(() => Bryn()._costumeItemIdList.Exists(item => item.item_id == 53011), "a hat");
        Wear(53133);
        // The pattern fits only a list with exactly this one costume, so the hat must be gone and
        // not just covered.
        game.Until(() => Bryn()._costumeItemIdList is [{ item_id: 53133 }], "a likeness in its place");
        // The list of heroes shows him in the same costume.
        CHAR_LIST_INFO Listed() => bryn.Ask<PACKET_ACK_CHAR_LIST>(new PACKET_REQ_CHAR_LIST()).char_list_info.Single();
        bryn.Say(new PACKET_REQ_ATTACH_EQUIPMENT_ITEM { serial_number = mine.First(held => held.item_id == 11201).serial_number });
        // The gear is put on while the costume is worn. The list must name both, as the costume
        // covers the gear but doesn't replace it.
        Assert.Equal([53133], Listed().costume_item_list);
        Assert.Contains(11201, Listed().equipment_item_list);
        bryn.Say(new PACKET_REQ_CHAR_LOOK { option_hide_costume = true, option_hide_helm = true });
        game.Until(() => Bryn()._netPlayerInfo._modelCustomSet._hideCostume, "gear again");
        // Hidden costumes are left out of the list, and so is item 11201, which the option for the
        // helmet hides.
        Assert.Empty(Listed().costume_item_list);
        Assert.DoesNotContain(11201, Listed().equipment_item_list);
        Assert.Empty(game.Lines.Errors);
    }
}
