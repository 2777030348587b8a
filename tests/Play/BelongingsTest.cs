/*
 * Checks that a hero's things stay right for client and server when they are stored, found,
 * rented, swapped or sold, even if the connection breaks. Each test gives items through
 * BagTest.Get, then acts by tapping the UI or by sending requests through GamePacket. Gold,
 * amounts and stats are noted before an action and compared after Until has seen its result, so
 * the order of these reads matters. Where the client's view isn't enough, the server's accounts
 * and heroes are examined directly.
 */
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

// Tests of items that change places: into the storage, out of chests, and rented ones that expire.
public class BelongingsTest
{
    const int Ticket = 131,
        Honey = 20011,
        Chest = 24002,
        Helm = 11201,
        Boots = 11501,
        BetterBoots = 11502,
        RentedBoots = 11509;

    /// <summary>
    /// Looks exactly two levels below the list, through its grids to their cells, and returns null
    /// if no active cell shows the item. Tests use that null to prove that something isn't offered.
    /// The list itself must be open.
    /// </summary>
    static SceneObject Cell(string list, int item) =>
        SceneObject
            .FindActive(list)
            .Transform.Children.SelectMany(grid => grid.Children)
            .Select(cell => cell.Owner)
            .FirstOrDefault(cell => cell.ActiveInHierarchy && cell.Get<ItemSlotEquip>()._itemInfo?.item_id == item);

    static float Armour() => GetMyCharInfo().GetStatValue(STAT_TYPE.Armor);

    /// <summary>
    /// Popups are closed first so that they don't cover the menu, and the pause lets the lists fill
    /// before Cell searches them.
    /// </summary>
    static void OpenStorage(Game game)
    {
        PopupUIMgr.instance.CloseAllPopup();
        MainUIWnd.instance.OpenMenu(eMenuType.Storage);
        game.Settle(0.5);
    }

    [Fact]
    public void HeroesOfAnAccountShareTheStorage()
    {
        // Both games use this directory, so the second finds the account and storage that the
        // first left behind. The first must be disposed before the second starts.
        var home = Directory.CreateTempSubdirectory("vandor-shared");
        Game Start() => new(options => options.Born = hero => hero.Level = 6, home: home.FullName);
        using (var game = Start())
        {
            game.Enter();
            BagTest.Get(game, (Honey, 60), (RentedBoots, 1));
            OpenStorage(game);
            // Turns on the selection, picks the item's cell and stores it. It only pauses at the
            // end, because the outcome differs: without a ticket a question appears, with one the
            // stack moves.
            void StoreAll(int item)
            {
                game.Tap("btn_select_push");
                Cell("list_bag", item).Get<Button>().Tap();
                game.Tap("btn_push");
                game.Settle();
            }

            // Storing needs a ticket. Without one, the client offers to open the shop.
            StoreAll(Honey);
            game.Tap("btnNO");
            // Turns off the selection left on by the failed attempt, so that the next StoreAll
            // starts from the same state.
            game.Tap("btn_select_push");
            Assert.Empty(ConstStorage.GetListStored());

            // Rented items can't be stored, so they aren't listed.
            Assert.Null(Cell("list_bag", RentedBoots));
            BagTest.Get(game, (Ticket, 1));
            StoreAll(Honey);
            // One ticket is enough to move the whole stack of 60 as a single entry.
            Assert.Equal(60, Assert.Single(ConstStorage.GetListStored()).amount);
            Assert.Equal(0, BagTest.Held(Honey));
        }
        using (var game = Start())
        {
            // Enter isn't used here, because the account needs a second hero. The test walks
            // through the login itself, and the last active row leads to making one.
            Scenes.Load("LoginScene");
            game.Tap("touchScreen");
            game.Until(() => SceneObject.FindActive("SLOT_PLAYER") != null, "the heroes");
            SceneObject.FindActive("SLOT_PLAYER/LEFT/UITable").Transform.Children.Last(row => row.Owner.Active).Owner.Get<Button>().Tap();
            game.Make("Bryn", 2);
            game.Until(() => Globals.isEnteredZone && GetCurrentPlayer() != null, "the other one's zone");
            OpenStorage(game);
            Cell("list_stored", Honey).Get<Button>().Tap();
            // Takes 30 of the 60 that the first hero stored, so both the bag and the storage must
            // end up with 30.
            SceneObject.FindActive("AmountController").Get<UIMultipleIntInput>().SetValue(30);
            game.Tap("PopupItemInfo/BTN/btn_storage_pull");
            game.Until(() => BagTest.Held(Honey) == 30, "half of it");
            Assert.Equal(30, Assert.Single(ConstStorage.GetListStored()).amount);

            // A reward for the whole account disappears for all heroes once one of them has taken it.
            var sacks = BagTest.Held(24001);
            // The current hero is the second one now. The experience carries him to his tenth
            // level, which brings the account a further letter besides that of the first hero's
            // birth.
            game.Server.Loop.Do(() =>
            {
                game.Server.Game.Of<Levels>().GainExperience(game.Hero(), 100_000);
            });
            PopupUIMgr.instance.CloseAllPopup();
            game.Settle();
            game.Tap("btn_mail");
            game.Tap("PopupMail/btn_tab_01");
            game.Tap("PopupMail/btn_claim");
            game.Until(() => BagTest.Held(24001) == sacks + 4, "the letters of the first hero's birth and of his tenth level");
            // Single also proves that both heroes belong to one account. Its mail must be empty
            // after one claim, so no other hero can take the reward again.
            Assert.Empty(game.Server.Loop.Ask(() => game.Server.Accounts.All.Single().Mail));
            Assert.Empty(game.Lines.Errors);
        }
        // The directory can go only now, when the second game no longer uses it.
        home.Delete(recursive: true);
    }

    [Fact]
    public void TwentyChestsShowAllItemsAndTheRestIsSentByMail()
    {
        using var game = new Game(options => options.Born = hero => hero.Level = 6);
        game.Enter();
        var player = game.Hero();
        BagTest.Get(game, (Chest, 20));
        // Fills the bag except for four places. With 100 places and 10 of them taken, 86 helms are
        // given. The count is read after the chests have arrived, since they take up room as well.
        BagTest.Get(
            game,
            (
                Helm,
                ConstItem.GetMaxInvenCapacity(ITEM_CONTAINER_CATEGORY.COMMON)
                    - 4
                    - ConstItem.GetInventoryItemList(ITEM_CONTAINER_CATEGORY.COMMON).Count
            )
        );
        game.Settle();
        PopupUIMgr.instance.CloseAllPopup();
        var letters = player.Character!.Mail.Count;
        // Amounts are noted for each serial number, because a find may join a stack that was there
        // before.
        var known = GetMyCharInfo()._itemList.ToDictionary(item => item.serial_number, item => item.amount);
        var chest = ConstItem.GetItemInfoByItemId(Chest);
        GameUtil.ShowPopupItemInfo(chest, ConstItem.GetItemData(chest), true);
        game.Tap("PopupItemInfo/BTN/btn_use");
        SceneObject.FindActive("PopupUseSale").Get<UIMultipleIntInput>().SetValue(20);
        game.Tap("PopupUseSale/popup/frame/btn_ok");

        var shown = new HashSet<string>();
        game.Until(() => SceneObject.FindActive("PopupGetItem") != null, "the finds");
        // A page names up to five items, and its button leads to the next page or closes the last
        // one. The pause gives a next page time to open before the loop decides that there is
        // none.
        while (SceneObject.FindActive("PopupGetItem") != null)
        {
            for (var i = 0; i < 5; i++)
                if (SceneObject.FindActive($"get_item_{i}/txt_item_name").Is(out var name))
                    shown.Add(name.Get<Label>().Text);
            game.Tap("PopupGetItem/BTN/btn_ok");
            game.Settle(0.5);
        }
        Assert.Equal(0, BagTest.Held(Chest));
        // A stack counts as found if it grew or is new, as an unknown serial number yields 0. One
        // that went from 3 to 5 is included, one still at 3 isn't.
        var found = ConstUtil
            .GetMyCharInfo()
            ._itemList.Where(item => item.item_id > 16 && item.amount > known.GetValueOrDefault(item.serial_number))
            .Select(item => ConstItem.GetItemColorName(ConstItem.GetItemData(item)))
            .ToHashSet();
        // Everything that reached the bag must have been shown. The pages may name more, since
        // what didn't fit went by mail.
        Assert.Superset(found, shown);
        Assert.True(player.Character.Mail.Count > letters, "letters");
        // Equal finds must share a letter: no two letters may agree in kind, item and hours.
        Assert.Equal(
            player.Character.Mail.Count,
            player.Character.Mail.DistinctBy(letter => (letter.Kind, letter.Item, letter.Hours)).Count()
        );
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void RentedItemsExpireAndCanBeExtendedOrThrownAway()
    {
        using var game = new Game(options => options.Born = hero => hero.Level = 6);
        game.Enter();
        BagTest.Get(game, (RentedBoots, 1), (1, 2000));
        game.Tap("PopupQuickEquip/offer/btn_quick_equip");
        game.Until(() => BagTest.Wears(RentedBoots), "the boots on his feet");
        game.Settle();
        var armour = Armour();
        // Moves the clock on by 169 hours, one more than a week of 7 × 24 = 168, and waits until
        // the boots come off. It starts from the current time, so it works again after the
        // extension. The popup that lists rented items is left open for the next tap.
        void RunOut()
        {
            Clock.SetUtcNow(Clock.UtcNow.AddHours(169));
            game.Until(() => !BagTest.Wears(RentedBoots), "bare feet");
            PopupUIMgr.instance.CloseAllPopup();
            MainUIWnd.instance.OpenPopup(nameof(PopupHasPeriodItem));
        }
        RunOut();
        Assert.True(Armour() < armour, "weaker without them");
        // The expired boots are still in the bag, so the smithy can be handed them and must give
        // the reason for its refusal.
        var smithy = new TabLevelUp();
        smithy.Take(ConstItem.GetItemInfoByItemId(RentedBoots), eSmithList.Equipment);
        Assert.Equal(GetLanguageText("UI_DurationItem_Expired"), smithy.WhyNot);
        var gold = ConstItem.GetGold();
        game.Tap("PopupHasPeriodItem/popup/frame/list/grid/row/btn_extension");
        game.Tap("PopupItemExtension/popup/frame/btnYES");
        game.Until(() => !ConstItem.isExpiryItem(ConstItem.GetItemInfoByItemId(RentedBoots)), "another week");
        Assert.Equal(gold - 600, ConstItem.GetGold());

        PopupUIMgr.instance.CloseAllPopup();
        // Once extended, the boots must be offered for wearing again, although no new item has
        // arrived.
        game.Tap("PopupQuickEquip/offer/btn_quick_equip");
        game.Until(() => BagTest.Wears(RentedBoots), "the boots on his feet again");
        RunOut();
        game.Tap("PopupHasPeriodItem/popup/frame/list/grid/row/btn_remove");
        game.Tap("btnYES");
        game.Until(() => BagTest.Held(RentedBoots) == 0, "no boots");
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void BothEquipmentSetsAreProtectedAndSwitchedAtOnce()
    {
        using var game = new Game(options => options.Born = hero => hero.Level = 12);
        game.Enter();
        // The ticket makes sure that the storage request further down isn't refused merely for
        // want of one.
        BagTest.Get(game, (Boots, 1), (BetterBoots, 1), (Ticket, 1));
        using var other = new Companion(game, "Bryn", 2);
        PopupUIMgr.instance.CloseAllPopup();
        var (first, second) = (ConstItem.GetItemInfoByItemId(Boots), ConstItem.GetItemInfoByItemId(BetterBoots));
        GamePacket.instance.SendReq_AttachEquipmentItem(first.serial_number);
        game.Until(() => BagTest.Wears(Boots), "the first boots");
        var armour = Armour();
        MainUIWnd.instance.OpenMenu(eMenuType.Inventory);
        game.Tap("btn_preset_01");
        game.Until(() => !BagTest.Wears(Boots), "the empty second set");
        GamePacket.instance.SendReq_AttachEquipmentItem(second.serial_number);
        game.Until(() => BagTest.Wears(BetterBoots) && Armour() > armour, "better boots");
        // Counting reads through what the companion has received so far. Otherwise Hear could
        // return the earlier switch to the empty set instead of the next one.
        other.Listen().Count();
        game.Tap("btn_preset_00");
        // The armour must match exactly, so nothing of the second set may linger in the stats.
        game.Until(() => BagTest.Wears(Boots) && Armour() == armour, "the first set again");
        var seen = other.Hear<PACKET_NTF_SWAP_EQUIPMENT_ITEM>();
        Assert.Contains(seen.equipment_item_info, item => item.item_id == Boots);
        Assert.DoesNotContain(seen.equipment_item_info, item => item.item_id == BetterBoots);

        Assert.DoesNotContain(ConstItem.GetCurrentStorableItemList(), item => item.item_id is Boots or BetterBoots);
        // Both pairs are kept back, but for different reasons: one is worn now, the other belongs
        // to the set that isn't active.
        Assert.Equal(GetLanguageText("UI_Why_InUse"), Reasons.Kept(ConstItem.GetItemInfoByItemId(Boots)));
        Assert.Equal(GetLanguageText("UI_Why_InOtherSet"), Reasons.Kept(ConstItem.GetItemInfoByItemId(BetterBoots)));
        var gold = ConstItem.GetGold();
        // The requests are sent directly, past the reasons that the UI would give, so it is the
        // server that has to refuse them. Nothing should change, hence the pause instead of a
        // wait.
        foreach (var item in (ITEM_INFO[])[first, second])
        {
            List<ITEM_AMOUNT> one = [new() { serial_number = item.serial_number, amount = 1 }];
            GamePacket.instance.SendReq_SellItem(one);
            GamePacket.instance.SendReq_MoveItemStorage(false, one);
            game.Settle();
        }
        Assert.Equal((1, 1, gold), (BagTest.Held(Boots), BagTest.Held(BetterBoots), ConstItem.GetGold()));
        Assert.Empty(ConstStorage.GetListStored());
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void TheBagGrowsToItsLimitAndNoSlotIsPaidInVain()
    {
        using var game = new Game();
        game.Enter();
        const int tolens = 2;
        static int Places() => ConstItem.GetMaxInvenCapacity(ITEM_CONTAINER_CATEGORY.COMMON);
        BagTest.Get(game, (tolens, 9000));
        var (first, purse) = (Places(), ConstItem.GetCurrency(tolens));
        GameUtil.ExpandInventory();
        // The input has to cut this huge number down to what can still be bought.
        SceneObject.FindActive("PopupUseSale").Get<UIMultipleIntInput>().SetValue(int.MaxValue);
        game.Tap("PopupUseSale/popup/frame/btn_ok");
        game.Until(() => Places() == 200, "all places that there are");
        game.Settle();
        // Places come in fives at 50 each. Starting from 100, the remaining 100 would cost 100 / 5
        // * 50 = 1000. Even 200 places would cost 2000, so the 9000 given always suffice.
        Assert.Equal(purse - (200 - first) / 5 * 50, ConstItem.GetCurrency(tolens));
        GameUtil.ExpandInventory();
        Assert.Null(SceneObject.FindActive("PopupUseSale"));

        // Three tonics can be used automatically, so the fifth slot is the last one that is sold.
        MainUIWnd.instance.OpenMenu(eMenuType.Inventory);
        InvenController.instance.OnClick_TabBtn((int)eInvenTabType.Consumable);
        game.Tap("btn_auto_use");
        // The slots are counted from 0, so this is the fifth one, and InvenAutoUseSlot_5 would be
        // a sixth.
        game.Tap("Table/InvenAutoUseSlot_4");
        game.Tap("PopupUseSale/popup/frame/btn_ok");
        game.Until(() => GetMyCharInfo()._myCharSpecificInfo._consumption_slot_size == 5, "a fifth slot");
        game.Settle();
        Assert.Null(SceneObject.FindActive("Table/InvenAutoUseSlot_5"));
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void ADisconnectAfterSellingSellsOnce()
    {
        using var game = new Game();
        game.Enter();
        const int hide = 30001;
        BagTest.Get(game, (hide, 50));
        var price = GExcelTableMgr.ItemTable.TryGetData(hide).SellPrice;
        // The connection is cut 0, 1, 2 and 3 frames after the request, so that the break hits the
        // exchange at different moments. The four sales use up 20 of the 50 hides.
        for (var frames = 0; frames < 4; frames++)
        {
            var (held, gold) = (BagTest.Held(hide), ConstItem.GetGold());
            GamePacket.instance.SendReq_SellItem([new() { serial_number = ConstItem.GetItemInfoByItemId(hide).serial_number, amount = 5 }]);
            // Brings up the waiting notice at once, so that its disappearance can be checked after
            // the sale.
            Unanswered.ShowWait();
            Assert.NotNull(SceneObject.FindActive("PopupSendAsk"));
            for (var frame = 0; frame < frames; frame++)
                Frames.Step();
            game.Server.Game.Wire.CutAll();
            game.Until(() => BagTest.Held(hide) < held, $"what was sold {frames} frames before a cut", 30);
            // Until ends with the first sign of a sale. The extra time would let a repeated one
            // show up as 10 hides less instead of 5.
            game.Settle(3);
            Assert.Equal((held - 5, gold + 5 * price), (BagTest.Held(hide), ConstItem.GetGold()));
            Assert.Null(SceneObject.FindActive("PopupSendAsk"));
        }
    }
}
