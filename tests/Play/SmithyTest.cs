/*
 * Tests the smithy's work on gear and gems, both through its windows and by sending requests
 * directly. A test usually gets gold and materials with Give, starts a work, waits until the
 * client's items show the result, and then compares amounts, levels and sockets. Client items are
 * ITEM_INFO objects and server items are HeldItem objects; the two are matched by serial number.
 * Where a test prepares an item on the server, it does so inside Loop.Do, and the client sees the
 * change only when the server next sends that item.
 */
namespace Vandor.Play.Tests;

public class SmithyTest
{
    /// <summary>
    /// Also raises the hero's experience by 300,000 on each call. At least one thing is required,
    /// because the wait looks at the last one.
    /// </summary>
    internal static void Give(Game game, params Thing[] things)
    {
        var player = game.Hero();
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Levels>().GainExperience(player, 300_000);
            game.Server.Game.Of<Belongings>().Give(player, things);
        });
        // Only the last thing is checked, since all are given in one step. If the client already
        // holds that amount, the wait ends at once.
        game.Until(() => ConstItem.GetItemAmount(things[^1].Item, true, true, true, 0) >= things[^1].Amount, "the materials");
    }

    /// <summary>
    /// Returns the server's own record, not the client's view of it, or null if the hero has no
    /// item with this serial. Tests change the record to reach states that would take long to play.
    /// </summary>
    static HeldItem Held(Game game, long serial)
    {
        var hero = game.Hero().Character;
        return game.Server.Loop.Ask(() => hero.Items.Find(item => item.Serial == serial));
    }

    /// <summary>
    /// Looks the item up anew at each use. So it is null while the hand is empty, and it is another
    /// item after an upgrade.
    /// </summary>
    static ITEM_INFO Weapon => ConstItem.GetItemInfoByEquipmentType(1);

    /// <summary>
    /// Follows one weapon from its first level to the next better item, with the price limiting the
    /// first step and the last level limiting the others.
    /// </summary>
    [Fact]
    public void AWeaponIsLevelledUpAndUpgraded()
    {
        using var game = new Game();
        game.Enter();
        Give(game, (1, 50_000), (13, 20), (30004, 30), (30101, 5));
        // The damage is read before any work, to be compared after two levels.
        var (weapon, damage) = (Weapon, GetMyCharInfo().GetStatValue(STAT_TYPE.Damage));
        BlacksmithUIWnd2.SetToggleBtn(eBlacksmithTabType2.Tab_LevelUp, weapon.serial_number);
        // Three levels are possible, but the hero can pay for only one.
        game.Tap("counter/btn_count");
        game.Tap("PopupNumberPad/kmax");
        game.Tap("PopupNumberPad/kok");
        // The greatest number the pad offers is what the hero can pay for, here 1, while the label
        // still shows all 3 levels that are left.
        Assert.Equal("1 / 3", Game.Text("counter/btn_count/txt_count"));
        // Changing the tab closes the number pad, because its number was meant for the previous page.
        game.Tap("counter/btn_count");
        BlacksmithUIWnd2.instance.subs.Choose(1);
        Assert.Null(SceneObject.FindActive("PopupNumberPad"));
        BlacksmithUIWnd2.SetToggleBtn(eBlacksmithTabType2.Tab_LevelUp, weapon.serial_number);
        // With 40 more of this material a second level can be paid for, so the button for more can
        // raise the number from 1 to 2.
        Give(game, (13, 40));
        game.Tap("counter/btn_more");
        game.Tap("view/btn_do");
        game.Until(() => Weapon.equipment_level == 2, "two levels");
        Assert.Null(SceneObject.FindActive("BattlePowerUI"));
        Assert.True(GetMyCharInfo().GetStatValue(STAT_TYPE.Damage) > damage);
        // The result's own button repeats the work, now for one level: 2 + 1 = 3.
        game.Tap("after/btn_retry");
        game.Until(() => Weapon.equipment_level == 3, "its last level");
        // Most is the number of levels that can still be chosen, and at the last level there are
        // none.
        Assert.False(BlacksmithUIWnd2.instance.WorkOf(eBlacksmithTabType2.Tab_LevelUp).Most > 0);
        PopupUIMgr.instance.ClosePopup();

        // Enchantment and gems are kept when the weapon is upgraded, and the window selects it for upgrading.
        var held = Held(game, weapon.serial_number);
        game.Server.Loop.Do(() =>
        {
            held.Enchant = 4;
            held.Sockets.Add(new(1, GEM_TYPE.GEM_RED, 40801, 2));
        });
        BlacksmithUIWnd2.SetToggleBtn(eBlacksmithTabType2.Tab_EquipmentUpgrade, weapon.serial_number);
        game.Tap("view/btn_do");
        // The better weapon has the next item id. The hand may be empty for a moment during the
        // exchange, hence the null check.
        game.Until(() => Weapon?.item_id == weapon.item_id + 1, "a better weapon in hand");
        // The enchantment of 4 and the gem move to the new weapon, while its level starts at 0
        // again.
        Assert.Equal((4, 0, 40801), (Weapon.enchant_level, Weapon.equipment_level, Weapon.socket_info_list[0].item_id));
        // An upgrade makes a new item with a serial of its own, so the old serial must be gone.
        Assert.Null(ConstItem.GetItemInfoBySN(weapon.serial_number));
        game.Until(
            () => GetCurrentPlayer().Owner.GetAllInChildren<VFXCore>().Any(core => core.mVFXObjType == eVFXObjType.VFXObj_Enchant),
            "its glow"
        );
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// Enchants a weapon until it breaks, checks that it can't be worn while broken, then mends it
    /// and puts it on again.
    /// </summary>
    [Fact]
    public void FailedEnchantmentsBreakAnItemUntilItsRepair()
    {
        using var game = new Game();
        game.Enter();
        Give(game, (1, 900_000), (30106, 50), (30101, 900));
        var serial = Weapon.serial_number;
        var held = Held(game, serial);
        for (var tries = 0; held.Durability > 0; tries++)
        {
            // The outcome of a try is left to chance, so this limit makes the test fail instead of
            // running for ever.
            Assert.True(tries < 60, "it never breaks");
            // Each try starts at the same high level. Otherwise earlier successes or failures
            // would change the conditions of the next one.
            game.Server.Loop.Ask(() => held.Enchant = 12);
            var stones = ConstItem.GetItemAmount(30101, true, true, true, 0);
            GamePacket.instance.SendReq_EnchantEquipmentItem(serial, 30101);
            // A try uses up stones whether it succeeds or not, so a lower amount shows that the
            // answer has arrived.
            game.Until(() => ConstItem.GetItemAmount(30101, true, true, true, 0) < stones, "a try");
        }
        game.Until(() => Weapon == null, "empty hands");
        // The broken weapon must be refused. The hand is checked a little further down, once the
        // window is open.
        GamePacket.instance.SendReq_AttachEquipmentItem(serial);
        BlacksmithUIWnd2.SetToggleBtn(eBlacksmithTabType2.Tab_Repair, serial);
        var window = BlacksmithUIWnd2.instance;
        // Chooses the repair kit as the material. The weapon was already chosen when the tab was
        // opened.
        window.SelectScrollItem(GetMyCharInfo()._itemList.Find(item => item.item_id == 30106));
        Assert.Null(Weapon);
        for (var tries = 0; held.Durability == 0; tries++)
        {
            Assert.True(tries < 30, "no kit holds");
            var kits = ConstItem.GetItemAmount(30106, true, true, true, 0);
            // Repairing can fail too and still uses a kit, so this goes on until durability is
            // above 0, for at most 30 tries.
            window.view.OnClick_Do();
            game.Until(() => ConstItem.GetItemAmount(30106, true, true, true, 0) < kits, "a try to mend it");
            if (PopupUIMgr.instance.IsOpen("PopupBlacksmithResult"))
                PopupUIMgr.instance.ClosePopup();
        }
        PopupUIMgr.instance.CloseAllPopup();
        GameUIWndMgr.instance.CloseAllWindows();
        // The mended weapon is offered to the player, and accepting the offer has to equip the
        // same serial.
        game.Tap("PopupQuickEquip/offer/btn_quick_equip");
        game.Until(() => Weapon?.serial_number == serial, "the weapon in hand again");
    }

    /// <summary>
    /// Goes through the life of a gem, from the socket to the bag and on to combining, and then
    /// through the crafting page. The parts build on each other: the amounts given at the start are
    /// used up in this order.
    /// </summary>
    [Fact]
    public void GemsAreInsertedAndRemovedAndRecipesCrafted()
    {
        using var game = new Game(options => options.Born = hero => hero.Level = 6);
        game.Enter();
        Give(game, (1, 50_000), (30103, 10), (40801, 1), (30004, 20));
        var serial = Weapon.serial_number;
        GamePacket.instance.SendReq_AddSocketEquipmentItem(serial);
        game.Until(() => Weapon.socket_info_list.Count == 1, "a socket");
        // The server chooses the number of the socket, so it is kept for the request that removes
        // the gem.
        var socket = Weapon.socket_info_list[0].index;

        // The gem could be put into the socket: the menu shows a red dot although it was never opened, and the tab shows one until that is
        // done.
        Assert.True(BadgeUIMgr2.instance.UpdateBadge(eBadgeType.MenuBlacksmith, eCreateType.MainMenu));
        // A locked gem can't be inserted.
        var gem = ConstItem.GetItemInfoByItemId(40801);
        // Only the client's copy is locked, which is enough because the red dots are worked out on
        // the client.
        gem.locked = true;
        Assert.False(BadgeRules.IsBlacksmithGem());
        gem.locked = false;
        BlacksmithUIWnd2.SetToggleBtn(eBlacksmithTabType2.Tab_LevelUp, 0);
        // A missing badge counts as not marked, just like a hidden one.
        bool IsMarked() => BadgeUIMgr2.instance.GetUIBadge(eBadgeType.BlacksmithTab_Gem, eCreateType.SubTab) is { IsShown: true };
        game.Until(IsMarked, "a dot on the gems");
        // A player who has selected the socket first isn't asked for it again.
        BlacksmithUIWnd2.SetToggleBtn(eBlacksmithTabType2.Gem, serial);
        game.Settle(0.6);
        BlacksmithUIWnd2.instance.view.choices.Transform.GetChild(0).Owner.Get<Button>().Tap();
        game.Settle(0.6);
        // The socket was chosen before, so the gem chosen here goes straight to the button that
        // inserts it.
        BlacksmithUIWnd2.instance.list.RowOf(0).Get<BlacksmithItemSlot>().OnClick();
        game.Settle(0.6);
        game.Tap("btn_attach");
        game.Until(() => !IsMarked(), "no dot any more");
        // Both ends of the move are checked, because the gem must be in the socket and no longer
        // in the bag.
        game.Until(
            () => Weapon.socket_info_list[0].item_id == 40801 && ConstItem.GetItemAmount(40801, true, true, true, 0) == 0,
            "the gem in it"
        );
        GamePacket.instance.SendReq_RemoveGemSocketEquipmentItem(serial, socket);
        game.Until(
            () => Weapon.socket_info_list[0].item_id == 0 && ConstItem.GetItemAmount(40801, true, true, true, 0) == 1,
            "the gem again"
        );

        // A gem of the highest level can be combined, any other can be levelled up. Each of the two buttons has its own place.
        BlacksmithUIWnd2.SetToggleBtn(eBlacksmithTabType2.Gem, 0);
        game.Settle();
        BlacksmithUIWnd2.instance.WorkOf(eBlacksmithTabType2.Gem).Take(Weapon, eSmithList.Equipment);
        ITEM_INFO Gem() => GetMyCharInfo()._itemList.Find(item => item.item_id == 40801);
        foreach (var (level, other) in ((int, string)[])[(3, "btn_compose"), (1, "btn_level_up")])
        {
            // The level is set only on the client, since the popup chooses its buttons from that
            // copy. Level 3 is the highest for this gem and offers combining, level 1 offers
            // levelling up.
            Gem().equipment_level = level;
            PopupGemInfo.Open(Gem(), 0);
            game.Settle(0.3);
            var buttons = SceneObject.FindActive("PopupGemInfo/popup/frame/buttons").Transform.Children.Where(one => one.Owner.Active);
            Assert.Equal(["btn_attach", other], buttons.Select(one => one.Owner.Name));
            // Two buttons at the same position would leave only one distinct place.
            Assert.Equal(2, buttons.Select(one => one.LocalPosition).Distinct().Count());
            PopupUIMgr.instance.CloseAllPopup();
        }

        // A gem below the highest level can't be combined, and isn't counted.
        Give(game, (40801, 1));
        Gem().equipment_level = 3;
        PopupGemCompose.Open(Gem(), 0);
        game.Settle(0.3);
        // One of the two gems is at level 3 and the other is below it, so one of the two needed is
        // counted.
        Assert.Contains(SceneObject.FindActive("PopupGemCompose").GetAllInChildren<Label>(), label => label.Text.EndsWith("1/2"));
        PopupUIMgr.instance.CloseAllPopup();

        // After crafting, the amount is 1 again. After leaving the page, no recipe is selected.
        BlacksmithUIWnd2.SetToggleBtn(eBlacksmithTabType2.Craft, 0);
        var craft = BlacksmithUIWnd2.instance._craftCtr;
        craft.categories.Transform.GetChild(2).Owner.Get<Button>().Tap();
        void ChooseWhetstone()
        {
            game.Settle(0.6);
            craft.list.RowOf(1).Get<Button>().Tap();
            game.Settle(0.6);
        }
        // Gives an empty text while no recipe is selected, because the page's body is hidden then.
        string Number() => craft.body.Active ? craft.txt_count.Text : "";
        ChooseWhetstone();
        craft.OnClick_Count(2);
        // The amount starts at 1, and 2 more make 3. The 20 pieces of material are enough for 10,
        // at two for each whetstone.
        Assert.Equal("3 / 10", Number());
        craft.OnClick_Craft();
        game.Until(() => ConstItem.GetItemAmount(30101, true, true, true, 0) == 3, "three whetstones");
        game.Until(() => Number() == "1 / 7", "one to be made next");
        // Three whetstones took 3 × 2 pieces, so 20 - 6 = 14 are left, which is enough for the 7
        // shown above.
        Assert.Equal(14, ConstItem.GetItemAmount(30004, true, true, true, 0));
        // The selected recipe stays selected even if the filter hides it.
        craft.OnClick_Check();
        craft.OnClick_Count(1);
        Assert.Equal("2 / 7", Number());
        craft.OnClick_Check();
        Assert.Equal("2 / 7", Number());
        PopupUIMgr.instance.CloseAllPopup();
        BlacksmithUIWnd2.SetToggleBtn(eBlacksmithTabType2.Tab_LevelUp, serial);
        // Choosing the page that is already open must not drop the weapon on it.
        BlacksmithUIWnd2.instance.subs.Choose(0);
        Assert.Equal(serial, BlacksmithUIWnd2.instance.WorkOf(eBlacksmithTabType2.Tab_LevelUp).Piece.serial_number);
        BlacksmithUIWnd2.SetToggleBtn(eBlacksmithTabType2.Craft, 0);
        Assert.Equal("", Number());
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// Combines two helmets where only the second has been worked on, to show that its enchantment
    /// and socket aren't lost with it.
    /// </summary>
    [Fact]
    public void CombiningKeepsTheWorkDoneOnEitherPiece()
    {
        using var game = new Game();
        game.Enter();
        Give(game, (1, 50_000), (11202, 1), (11202, 1));
        var helms = GetMyCharInfo()._itemList.FindAll(item => item.item_id == 11202).ConvertAll(item => item.serial_number);
        var (plain, sharp) = (Held(game, helms[0]), Held(game, helms[1]));
        game.Server.Loop.Do(() =>
        {
            (plain.Level, sharp.Level, sharp.Enchant) = (5, 5, 8);
            // This socket has no gem in it. The empty socket itself has to be carried over.
            sharp.Sockets.Add(new(1, GEM_TYPE.GEM_RED));
        });
        // The plain helmet is the main piece and the sharp one is used up, so the 8 in the result
        // can only come from the piece that disappears.
        GamePacket.instance.SendReq_ComposeEquipmentItem(plain.Serial, sharp.Serial);
        game.Until(() => Has(11203) == 1, "a better helmet");
        var made = ConstItem.GetItemInfoByItemId(11203);
        Assert.Equal((8, 1), (made.enchant_level, made.socket_info_list.Count));
    }

    static long Has(int item) => ConstItem.GetItemAmount(item, true, true, true, 0);

    /// <summary>Does this work in its window, and checks that it takes exactly the materials shown.</summary>
    static void PaysWhatItSays(Game game, SmithWork work, string what)
    {
        // The price is read before the work is done, because doing it changes the piece and with
        // it the next price.
        var (currency, cost) = work.Price;
        Thing[] price = [(currency, cost), .. work.Materials.Select(need => new Thing(need.Item, need.Needed))];
        // The amounts are copied into an array at once. A lazy query would count again after the
        // work and compare the new amounts with themselves.
        var had = price.Select(thing => Has(thing.Item)).ToArray();
        // A price of nothing would make the comparison below meaningless, so something must be
        // asked for.
        Assert.True(work.IsReady && work.CanPay && price.Sum(thing => thing.Amount) > 0, what);
        work.Do();
        // Combining asks for a confirmation first, and the work is sent only after the answer.
        if (work is TabCompose)
            game.Tap("btnYES");
        // Waits until each amount with a price has changed at all, not until it is right. A wrong
        // price is then reported by the comparison instead of by a timeout.
        game.Until(() => price.Zip(had).All(pair => Has(pair.First.Item) != pair.Second || pair.First.Amount == 0), what);
        // Compares what should be left with what is left: 900 held and 20 asked must leave 880.
        // The name of the work is in each entry so that a failure tells which one it was.
        Assert.Equal(
            price.Zip(had, (thing, before) => (what, thing.Item, before - thing.Amount)),
            price.Select(thing => (what, thing.Item, Has(thing.Item)))
        );
        // Afterwards, one level is selected again.
        Assert.Equal(1, work.Count);
        PopupUIMgr.instance.ClosePopup();
    }

    /// <summary>
    /// Runs each kind of work once or more through PaysWhatItSays. The order matters, because later
    /// works need the levels, sockets and enchantments that earlier ones have made.
    /// </summary>
    [Fact]
    public void EachWorkCostsThePriceShown()
    {
        using var game = new Game();
        game.Enter();
        Give(
            game,
            (1, 900_000),
            (13, 900),
            (14, 900),
            (16, 90),
            (30004, 90),
            (30102, 90),
            (30103, 90),
            (30106, 9),
            (55003, 9),
            (30101, 90),
            (30105, 90)
        );
        Give(game, (10102, 1), (11501, 1), (11501, 1), (11502, 1), (12701, 1), (40801, 1), (53002, 1));
        // Takes the last match in the list. With two equal pieces, Find gives the other one.
        static ITEM_INFO Of(int item) => GetMyCharInfo()._itemList.FindLast(held => held.item_id == item);
        void Try(SmithWork work, int item, int material = 0, int choice = -1, int count = 1)
        {
            // The piece goes into the work's first list and the material into its last. The count
            // is set after all choices, just before paying.
            work.Take(Of(item), work.Lists[0]);
            if (material > 0)
                work.Take(Of(material), work.Lists[^1]);
            if (choice >= 0)
                work.Choose(choice);
            work.SetCount(count);
            PaysWhatItSays(game, work, $"{work.Kind} of {item}, {count}");
        }
        // Two levels and then one bring this weapon to three, and the upgrade further down takes
        // the same weapon.
        Try(new TabLevelUp(), 10101, count: 2);
        Try(new TabLevelUp(), 10101);
        Try(new TabLevelUp(), 10102, count: 5);
        Try(new TabLevelUp(), 11501, count: 3);
        // The last of the two equal pieces has just been levelled to 3 by Try. The other is
        // brought to 3 by a direct request, so that the two can be combined later.
        var (first, second) = (Of(11501), GetMyCharInfo()._itemList.Find(held => held.item_id == 11501));
        GamePacket.instance.SendReq_LevelUpEquipmentItem(second.serial_number, 3);
        game.Until(() => ConstItem.GetItemInfoBySN(second.serial_number).equipment_level == 3, "two finished pieces");
        Try(new TabEnchant(), 10101, 30101);
        // A better stone raises the enchantment by two levels at once, and costs accordingly.
        Try(new TabEnchant(), 10101, 30105);
        // The first stone gave 1 level and the better one 2, so 1 + 2 = 3.
        Assert.Equal(3, Of(10101).enchant_level);
        Try(new TabOptionReroll(), 11502, choice: Of(11502).equipment_option_list[0].option_id);
        Try(new SocketDrilling(), 11502);
        // The weaker steps depend on each other here: the drilling just before has made the socket
        // whose number is chosen.
        Try(new SocketColouring(), 11502, choice: Of(11502).socket_info_list[0].index);
        Try(new GemLevelling(), 40801, choice: 0, count: 2);
        var weaving = new TabMagicEnhance();
        Try(weaving, 53002, 55003, choice: 0);
        // The new option stays chosen, and the next try would replace it.
        Assert.Equal(GetLanguageText("UI_Smith_ReplaceMagic"), weaving.Caption);
        // A ring at its last level can be combined, but there is no upgrade for it.
        var ring = Of(12701);
        // The level is set only in the client's copy, which is what the item's page reads.
        ring.equipment_level = 3;
        GameUtil.ShowPopupItemInfo(ring, ConstItem.GetItemData(ring), true);
        Assert.NotNull(SceneObject.FindActive("PopupItemInfo/RIGHT_BTN/table/btn_06"));
        Assert.Null(SceneObject.FindActive("PopupItemInfo/RIGHT_BTN/table/btn_07"));
        PopupUIMgr.instance.CloseAllPopup();
        Try(new TabUpgrade(), 10101);
        var hero = game.Hero().Character;
        // Both places have slot 5, in sets 0 and 1.
        HeldPlace[] both = [new(0, 5), new(1, 5)];
        game.Server.Loop.Do(() =>
        {
            // The first piece is worn in one set and the second in both. Simply joining their
            // places would list set 0 twice.
            hero.Items.Find(item => item.Serial == first.serial_number).Places = [both[0]];
            hero.Items.Find(item => item.Serial == second.serial_number).Places = [.. both];
        });
        // A chosen piece is removed by a click on its slot, not by another one in the list.
        BlacksmithUIWnd2.SetToggleBtn(eBlacksmithTabType2.Tab_EquipmentCompose, first.serial_number);
        var pair = BlacksmithUIWnd2.instance.WorkOf(eBlacksmithTabType2.Tab_EquipmentCompose);
        // The second piece becomes the material. Selecting the first one again then has to change
        // nothing.
        BlacksmithUIWnd2.instance.SelectScrollItem(second);
        BlacksmithUIWnd2.instance.SelectScrollItem(first);
        Assert.Equal((first, second), (pair.Piece, pair.Material));
        game.Settle(0.6);
        game.Tap("becomes/result");
        // A click on the slot of the result takes out the material but leaves the main piece,
        // which has a slot of its own.
        Assert.Equal((first, null), (pair.Piece, pair.Material));
        game.Tap("body/piece");
        Assert.Null(pair.Piece);
        GameUIWndMgr.instance.CloseWindow();
        var melting = new TabCompose();
        melting.Take(first, eSmithList.Equipment);
        melting.Take(second, eSmithList.Equipment);
        // A lock on the piece that would be used up stops the work, and WhyNot has to name that
        // reason.
        second.locked = true;
        Assert.Equal((false, GetLanguageText("UI_Smith_SecondLocked")), (melting.IsReady, melting.WhyNot));
        // Either piece can be the one that is used up. The red dot goes out only when both are locked.
        Assert.True(BadgeRules.IsBlacksmithCompose());
        first.locked = true;
        Assert.False(BadgeRules.IsBlacksmithCompose());
        // Both locks are taken off again, or the work below wouldn't be ready.
        first.locked = second.locked = false;
        PaysWhatItSays(game, melting, "two of a kind");
        // The new item is equipped in both equipment sets, once in each.
        Assert.Equal(both, game.Server.Loop.Ask(() => hero.Items.Last(item => item.Places.Count > 0 && item.Places[0].Slot == 5).Places));
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// Uses three equal swords, one locked, one with a gem and one plain. The order in which
    /// crafting takes them shows which it prefers.
    /// </summary>
    [Fact]
    public void CraftingSparesLockedGearAndWarnsBeforeItTakesAGem()
    {
        const int sword = 10102,
            recipe = 71;
        using var game = new Game(options => options.Born = hero => hero.Level = 20);
        game.Enter();
        BagTest.Get(game, (1, 90_000), (30004, 900), (sword, 1), (sword, 1), (sword, 1));
        var swords = GetMyCharInfo()._itemList.FindAll(item => item.item_id == sword);
        var (locked, gemmed, plain) = (swords[0], swords[1], swords[2]);
        game.Server.Loop.Do(() =>
        {
            // The plain sword has more sockets than the one with the gem, so the server must look into them.
            Find(gemmed).Sockets.Add(new(1, GEM_TYPE.GEM_RED, 40801, 1));
            // These two sockets are empty. Counting sockets instead of gems would make the plain
            // sword look like the more valuable one.
            Find(plain).Sockets.AddRange([new(1, GEM_TYPE.GEM_RED), new(2, GEM_TYPE.GEM_RED)]);
        });
        // The answers also bring the new sockets.
        foreach (
            var (item, isLocked) in ((ITEM_INFO, bool)[])[(gemmed, true), (gemmed, false), (plain, true), (plain, false), (locked, true)]
        )
            GamePacket.instance.SendReq_LockItem(item.serial_number, isLocked, item.item_container_category);
        game.Until(() => locked.locked && ConstItem.HasGem(gemmed) && plain.socket_info_list.Count == 2, "a gem, a lock and sockets");

        BlacksmithUIWnd2.SetToggleBtn(eBlacksmithTabType2.Craft, 0);
        var craft = BlacksmithUIWnd2.instance._craftCtr;
        // The plain sword goes first and without a question. Only then is the sword with the gem
        // taken, and the player has to agree to that.
        foreach (var (taken, warns) in ((ITEM_INFO, bool)[])[(plain, false), (gemmed, true)])
        {
            game.Settle();
            craft.categories.Transform.GetChild(3).Owner.Get<Button>().Tap();
            game.Settle(0.6);
            craft.list.RowOf(2).Get<Button>().Tap();
            game.Settle(0.6);
            craft.OnClick_Craft();
            Assert.Equal(warns, SceneObject.FindActive("btnYES") != null);
            if (warns)
                game.Tap("btnYES");
            // The serial shows which of the equal swords was used; the item id alone couldn't.
            game.Until(() => ConstItem.GetItemInfoBySN(taken.serial_number) == null, "the craft");
            PopupUIMgr.instance.CloseAllPopup();
        }
        // The locked sword is the only one left, and since it doesn't count as material, nothing
        // more can be made.
        Assert.Equal(0, ConstCraft.GetCanMakeCount(GExcelTableMgr.CraftRecipeTable.TryGetData(recipe)));
        Assert.NotNull(ConstItem.GetItemInfoBySN(locked.serial_number));
        Assert.Empty(game.Lines.Errors);

        // Finds the server's record of a client item. It is called inside Loop.Do above.
        HeldItem Find(ITEM_INFO item) => game.Hero().Character.Items.Find(held => held.Serial == item.serial_number);
    }

    /// <summary>
    /// Cuts the connection right after a work was sent, then does several other works and compares
    /// the hero with what is loaded after a restart.
    /// </summary>
    [Fact]
    public void ADisconnectDuringAWorkPaysOnceAndAllIsSaved()
    {
        using var game = new Game();
        game.Enter();
        Give(game, (1, 90_000), (14, 50), (30103, 9), (40801, 1), (42201, 1), (14101, 4), (30101, 50));
        var (serial, hero) = (Weapon.serial_number, game.Hero().Character);
        var work = new TabEnchant();
        work.Take(Weapon, eSmithList.Equipment);
        work.Take(ConstItem.GetItemInfoByItemId(30101), eSmithList.MaterialEnchant);
        work.Do();
        // The cut follows without a step of the game in between, so the client can't have had its
        // answer yet.
        game.Server.Game.Wire.CutAll();
        game.Until(() => Weapon.enchant_level == 1 && Has(30101) == 49, "one try");
        // Leaves time for a repeated request to do harm. A second payment would bring the stones
        // from 49 to 48.
        game.Settle(5);
        Assert.Equal((1, 49L), (Weapon.enchant_level, Has(30101)));
        // The notice that a request is being sent has to be gone once the answer is there.
        Assert.False(PopupUIWnd.instance._popupSendAsk.Owner.Active);

        GamePacket.instance.SendReq_AddSocketEquipmentItem(serial);
        game.Until(() => Weapon.socket_info_list.Count == 1, "a socket");
        GamePacket.instance.SendReq_InsertGemSocketEquipmentItem(
            serial,
            ConstItem.GetItemInfoByItemId(40801).serial_number,
            Weapon.socket_info_list[0].index
        );
        var place = new ORB_INFO { orb_type = (ORB_INFO.ORB_TYPE)2, slot = 1 };
        GamePacket.instance.SendReq_AddOrbSlot(place);
        GamePacket.instance.SendReq_AttachOrbItem(ConstItem.GetItemInfoByItemId(42201).serial_number, place);
        // Three relics can be exchanged; the fourth is refused.
        for (var left = 3; left >= 0; left--)
        {
            GamePacket.instance.SendReq_ExchangeEquipmentItem(ConstItem.GetItemInfoByItemId(14101).serial_number, 10103);
            // Of the four relics 3, 2 and then 1 are left. In the last round left is 0, but the
            // refusal keeps the amount at 1.
            game.Until(() => Has(14101) == Math.Max(1, left), "a relic traded in");
            game.Settle();
        }
        // Three trades use three of the four relics and bring three weapons.
        Assert.Equal((1L, 3L), (Has(14101), Has(10103)));

        // After a restart of the server everything is still there.
        using var kept = game.AfterRestart();
        var again = kept.Characters.Single(other => other.Id == hero.Id);
        // Items keep their serial numbers when they are saved, so the weapon can be found by the
        // old one.
        var piece = again.Items.Find(item => item.Serial == serial);
        Assert.Equal((1, 40801, 42201), (piece.Enchant, piece.Sockets[0].Gem, again.Orbs[0].Item));
        // The record of exchanges must be kept as well, because the limit on trades depends on it.
        Assert.Equal(hero.Exchanges, again.Exchanges);
    }

    [Fact]
    public void EnchantingWithoutStonesSaysWhatIsMissing()
    {
        using var game = new Game();
        game.Enter();
        BlacksmithUIWnd2.SetToggleBtn(eBlacksmithTabType2.Tab_Enchant, Weapon.serial_number);
        game.Settle();
        var (window, none) = (BlacksmithUIWnd2.instance, GetLanguageText("UI_Smith_None_Tab_Enchant"));
        var work = window.WorkOf(eBlacksmithTabType2.Tab_Enchant);
        // The list and the work give the same reason, and the button can't be pressed.
        Assert.Equal((none, none, false), (window.txt_none.Text, work.WhyNot, window.view.btn_do.Interactable));
        Assert.True(window.txt_none.Owner.ActiveInHierarchy);
        Give(game, (30101, 1));
        game.Until(() => !window.txt_none.Owner.Active, "a whetstone in the list");
        // With a stone in the list the reason changes from having none to not having chosen one.
        Assert.Equal(GetLanguageText("UI_Smithy_ChooseFirst"), work.WhyNot);
    }

    /// <summary>
    /// Sends requests past the client's own checks, through a Companion. Each must be answered with
    /// an error and must leave the hero's items as they were.
    /// </summary>
    [Fact]
    public void InvalidSmithyRequestsAreRefused()
    {
        using var game = new Game();
        using var hostile = new Companion(game, "Bryn", 2);
        var player = game.Hero("Bryn");
        var hero = player.Character;
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Levels>().GainExperience(player, 300_000);
            game.Server.Game.Of<Belongings>()
                .Give(player, (13, 500), (14, 500), (20001, 9), (30101, 9), (11501, 1), (40801, 1), (30004, 90), (10202, 1));
            // Both are brought to the level needed for combining. Otherwise the requests that name
            // one item twice might be refused for its level instead.
            foreach (var item in hero.Items.Where(item => item.Item is 11501 or 40801))
                item.Level = 3;
        });
        long Own(int item) => hero.Items.Find(held => held.Item == item).Serial;
        // Writes the serial, item, amount, level, enchantment and number of sockets of each item
        // into one text, so that a change to any of them shows up when two texts are compared.
        string Holdings() =>
            game.Server.Loop.Ask(() =>
                string.Join(
                    '\n',
                    hero.Items.Select(item => $"{item.Serial} {item.Item} x{item.Amount} {item.Level} {item.Enchant} {item.Sockets.Count}")
                )
            );
        var (weapon, boots, gem) = (Own(10201), Own(11501), Own(40801));
        var before = Holdings();
        // Among these are counts out of range, an unknown serial, a wrong kind of material, one
        // item given as both pieces, and a socket that doesn't exist.
        Protocol.Record[] asked =
        [
            new PACKET_REQ_LEVEL_UP_EQUIPMENT_ITEM { serial_number = weapon, level_count = -1 },
            new PACKET_REQ_LEVEL_UP_EQUIPMENT_ITEM { serial_number = weapon, level_count = int.MaxValue },
            new PACKET_REQ_LEVEL_UP_EQUIPMENT_ITEM { serial_number = 1 },
            new PACKET_REQ_ENCHANT_EQUIPMENT_ITEM { serial_number = weapon, material_item_id = 20001 },
            new PACKET_REQ_REPAIR_EQUIPMENT_ITEM { serial_number = weapon, repair_serial_number = Own(30101) },
            new PACKET_REQ_COMPOSE_EQUIPMENT_ITEM { main_serial_number = boots, sub_serial_number = boots },
            new PACKET_REQ_COMPOSE_GEM_ITEM { main_serial_number = gem, sub_serial_number = gem },
            new PACKET_REQ_BREAK_ITEM { serial_number = { boots, boots } },
            new PACKET_REQ_INSERT_GEM_SOCKET_EQUIPMENT_ITEM
            {
                serial_number = weapon,
                socket_index = 99,
                gem_serial_number = gem,
            },
            new PACKET_REQ_LEVEL_UP_GEM_ITEM { serial_number = boots, level_count = 1 },
            // Requests to craft a weapon of another class, a negative amount, and more than the hero can make.
            new PACKET_REQ_CRAFT_ITEM
            {
                item_amount = new() { item_id = 73, amount = 1 },
            },
            new PACKET_REQ_CRAFT_ITEM
            {
                item_amount = new() { item_id = 21, amount = -1 },
            },
            new PACKET_REQ_CRAFT_ITEM
            {
                item_amount = new() { item_id = 21, amount = int.MaxValue },
            },
            // The hero can't pay for the following two requests.
            new PACKET_REQ_UPGRADE_EQUIPMENT_ITEM { serial_number = boots },
            new PACKET_REQ_ADD_SOCKET_EQUIPMENT_ITEM { serial_number = weapon },
        ];
        foreach (var request in asked)
        {
            var type = MessageTable.TypeOf(request);
            hostile.Say(request);
            var answer = (Protocol.Record)null;
            // Finds the answer by its name: a type with _req_ in it is answered by the one with
            // _ack_ in its place. The record is kept for the check below.
            game.Until(
                () =>
                    (answer = hostile.Listen().FirstOrDefault(heard => $"{heard.Type}" == $"{type}".Replace("_req_", "_ack_")).Record)
                    != null,
                $"an answer to {type}"
            );
            // The result is read by reflection because the answers have different types. Any
            // number but 0 is a refusal.
            Assert.NotEqual(0, answer.GetType().GetProperty("result").GetValue(answer));
            // Compared after each request, so that a failure points to the one that changed
            // something.
            Assert.Equal(before, Holdings());
        }
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void DismantlingARelicAlsoReturnsWhetstones()
    {
        const int relic = 14101,
            dust = 13,
            whetstone = 30101;
        using var game = new Game();
        game.Enter();
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Belongings>().Give(game.Hero(), [(relic, 1)]);
        });
        game.Until(() => GetMyCharInfo()._itemList.Exists(item => item.item_id == relic), "the relic");
        int Held(int item) => (int)ConstItem.GetItemAmount(item, true, true, true, 0);
        var before = (Held(dust), Held(whetstone));
        GamePacket.instance.SendReq_BreakItem([GetMyCharInfo()._itemList.Find(item => item.item_id == relic).serial_number]);
        game.Until(() => Held(relic) == 0, "its pieces");
        // Leaves time for further changes, so that a surplus would be noticed as well.
        game.Settle();
        // One relic gives 39 dust and 2 whetstones on top of what the hero had before.
        Assert.Equal((before.Item1 + 39, before.Item2 + 2), (Held(dust), Held(whetstone)));
    }

    [Fact]
    public void ItemsOfOtherClassesCanOnlyBeUnbound()
    {
        const int staff = 10202,
            mail = 11306;
        using var game = new Game();
        game.Enter();
        // Both items are given as bound ones, since only those can be unbound.
        Give(game, new(mail, 1) { Belong = BELONG_TYPE.BELONG_GENERAL }, new(staff, 1) { Belong = BELONG_TYPE.BELONG_GENERAL });
        var serial = ConstItem.GetItemInfoByItemId(staff).serial_number;
        foreach (
            var (work, isTaken) in ((eBlacksmithTabType2, bool)[])
                [(eBlacksmithTabType2.Tab_LevelUp, false), (eBlacksmithTabType2.UnBelong, true)]
        )
        {
            BlacksmithUIWnd2.SetToggleBtn(work, serial);
            game.Settle(0.6);
            // The work stands on both sides only so that a failure names the tab. What is tested
            // is whether the tab has taken the staff.
            Assert.Equal((work, isTaken), (work, BlacksmithUIWnd2.instance.WorkOf(work).Piece != null));
        }
        // The best gear can't be traded, so the smith doesn't take gold for unbinding it.
        BlacksmithUIWnd2.SetToggleBtn(eBlacksmithTabType2.UnBelong, ConstItem.GetItemInfoByItemId(mail).serial_number);
        // The mail is refused with a reason of its own.
        Assert.Equal(GetLanguageText("UI_Smithy_NeverTraded"), BlacksmithUIWnd2.instance.WorkOf(eBlacksmithTabType2.UnBelong).WhyNot);
        foreach (var (item, isOffered) in ((int, bool)[])[(staff, true), (mail, false)])
        {
            GameUtil.ShowPopupItemInfo(ConstItem.GetItemInfoByItemId(item), ConstItem.GetItemData(item), true);
            // The page offers unbinding for the staff only, in line with what the smithy accepts.
            Assert.Equal(isOffered, SceneObject.FindActive("PopupItemInfo/RIGHT_BTN/table/btn_03") != null);
        }
        // The smithy doesn't list gear for a higher level either, so the gear's page must not lead there.
        Assert.False(SceneObject.FindActive("PopupItemInfo/RIGHT_BTN/table/btn_00").Get<Button>().Interactable);
    }

    /// <summary>Servers choose the numbers of sockets, and 0 is allowed.</summary>
    [Fact]
    public void ASocketMayHaveTheNumberZero()
    {
        // The two gems differ in item id, so a result that shows the gem of the wrong socket is
        // noticed.
        const int ruby = 40801,
            sapphire = 40201;
        using var game = new Game(options => options.Born = hero => hero.Level = 20);
        game.Enter();
        BagTest.Get(game, (1, 900_000), (14, 900), (30103, 9), (sapphire, 1));
        var weapon = ConstItem.GetItemInfoByEquipmentType(1);
        game.Server.Loop.Do(() =>
        {
            var items = game.Hero().Character!.Items;
            // This loose gem is the partner for the one of level 3 in socket 2 when the two are
            // combined.
            items.Find(item => item.Item == sapphire)!.Level = 3;
            var held = items.Find(item => item.Serial == weapon.serial_number)!;
            // The weapon expires in three days, which makes the client ask before the work on the
            // socket further down.
            held.Expires = GameServer.Stamp + 3 * 86400;
            held.Sockets.AddRange([
                new(0, GEM_TYPE.GEM_RED, ruby, 2),
                new(1, GEM_TYPE.GEM_RED, sapphire, 1),
                new(2, GEM_TYPE.GEM_RED, sapphire, 3),
            ]);
        });
        // Locking and unlocking changes nothing in the end, but the answers bring the client the
        // state that was set directly on the server.
        foreach (var item in (ITEM_INFO[])[weapon, ConstItem.GetItemInfoByItemId(sapphire)])
        foreach (var isLocked in (bool[])[true, false])
            GamePacket.instance.SendReq_LockItem(item.serial_number, isLocked, item.item_container_category);
        game.Until(() => weapon.socket_info_list.Count == 3, "the gems in it");
        game.Settle();
        PopupUIMgr.instance.CloseAllPopup();

        // The result shows the gem that was changed, not the one in another socket.
        foreach (
            var (open, popup, made) in ((Action<ITEM_INFO, int>, string, (int Item, int Level))[])
                [
                    (PopupGemLevelUp.Open, nameof(PopupGemLevelUp), (sapphire, 2)),
                    (PopupGemCompose.Open, nameof(PopupGemCompose), (sapphire + 1, 1)),
                ]
        )
        {
            // Socket 1 holds the gem of level 1, which rises to 2. Socket 2 holds the one of level
            // 3, which becomes the next gem at level 1.
            var socket = popup == nameof(PopupGemLevelUp) ? 1 : 2;
            open(weapon, socket);
            game.Tap($"{popup}/popup/frame/view/btn_do");
            game.Until(() => SceneObject.FindActive("PopupBlacksmithResult/BG/frame/after") != null, "the result");
            var result = SceneObject.FindActive("PopupBlacksmithResult").Get<PopupBlacksmithResult>();
            // Checks the socket on the weapon and the picture in the result together, since either
            // could be right while the other shows a neighbour.
            Assert.Equal(
                (made, made.Item),
                ((weapon.socket_info_list[socket].item_id, weapon.socket_info_list[socket].item_level), result.cell._itemID)
            );
            Assert.Equal(ConstItem.GetItemColorName(ConstItem.GetItemData(made.Item)), result.txt_name.Text);
            PopupUIMgr.instance.CloseAllPopup();
        }

        // The popup must stay open until the player has agreed to work on an item that expires.
        PopupGemSocketChange.Open(weapon, 0);
        var colouring = SceneObject.FindActive(nameof(PopupGemSocketChange));
        game.Settle(0.6);
        // Chooses a colour. The popup has to stay open after this as well as after the button
        // below.
        colouring.Get<PopupGemSocketChange>().view.choices.Transform.GetChild(0).Owner.Get<Button>().Tap();
        game.Settle(0.6);
        Assert.True(colouring.Active);
        game.Tap("PopupGemSocketChange/popup/frame/view/btn_do");
        game.Settle(0.6);
        Assert.True(colouring.Active);
        // Agreeing closes the question and the popup behind it at once, without another step of
        // the game.
        SceneObject.FindActive(nameof(PopupConfirmPeriod)).Get<PopupConfirmPeriod>().OnClickConfirm();
        Assert.False(colouring.Active);
        // Socket 0 has to be changed like any other, so its number must not be taken for no socket
        // at all.
        game.Until(() => weapon.socket_info_list[0].gem_type != GEM_TYPE.GEM_RED, "another colour");
        PopupUIMgr.instance.CloseAllPopup();
        PopupGemInfo.Open(weapon, 0);
        game.Tap("btn_remove_gem_socket");
        // The ruby was in socket 0, so its return shows that removal accepts this number too.
        game.Until(() => BagTest.Held(ruby) == 1, "the gem in the bag");
        Assert.Empty(game.Lines.Errors);
    }
}
