/*
 * Plays a hero's bag in the client against a server running inside the test: equipment offers, the
 * dot, typed amounts, confirmation questions, a full bag and sales. Each test builds its own Game
 * and enters it before touching client state. Gifts and changes to a hero are made on the server's
 * loop, and the client learns of them later. So the tests wait with Until for a state that must
 * come, and with Settle where nothing may happen or where no single sign marks the end. Held,
 * Wears and Get also serve the other test classes here.
 */
using System.Globalization;
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

public class BagTest
{
    const int Hide = 30001,
        Helm = 11201,
        Boots = 11501,
        Relic = 14301;

    /// <summary>
    /// Reads the client's count, which trails the server's until the news has arrived. Waiting on
    /// it therefore proves that a change has reached the client.
    /// </summary>
    internal static int Held(int itemId) => (int)ConstItem.GetItemAmount(itemId, true, true, true, 0);

    /// <summary>
    /// Compares item ids, not serial numbers, so it can't tell which of two equal items is worn.
    /// </summary>
    internal static bool Wears(int itemId) => ConstItem.GetCurrentEquipItemList().Exists(item => item.item_id == itemId);

    /// <summary>
    /// Gives the things on the server and returns once the client counts at least that many. The
    /// hero must have entered. The wait compares totals, not gains: if 20 hides are held already,
    /// asking for 20 more can end before the new ones arrive.
    /// </summary>
    internal static void Get(Game game, params (int Item, long Amount)[] things)
    {
        var hero = game.Hero();
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Belongings>().Give(hero, things.Select(thing => new Thing(thing.Item, thing.Amount)));
        });
        game.Until(() => things.All(thing => Held(thing.Item) >= thing.Amount), "what he was given");
    }

    [Fact]
    public void APotionShowsHowMuchItGivesBack()
    {
        using var game = new Game();
        game.Enter();
        var hero = game.Hero();
        foreach (var (type, most) in ((ePotionType, float)[])[(ePotionType.HP, hero.MaxHealth), (ePotionType.MP, hero.MaxMana)])
        {
            // Only the tested value drops to a fifth while the other stays full. Changing the hero
            // on the server isn't enough, so TellVitals passes the new values on before the potion
            // is drunk.
            game.Server.Loop.Do(() =>
            {
                (hero.Health, hero.Mana) = type == ePotionType.HP ? (most * 0.2f, hero.MaxMana) : (hero.MaxHealth, most * 0.2f);
                game.Server.Game.Of<Levels>().TellVitals(hero);
            });
            game.Settle(0.1);
            ItemActions.DrinkPotion(type);
            // A potion restores 35 % of the maximum, cut to a whole number. With a maximum of
            // 1000, the hero goes from 200 to 550 and "+350" appears. Starting at 20 % keeps the
            // gain clear of the upper limit, which would shorten it.
            game.Until(
                () => SceneObject.FindLoaded<DamageHUD>().Any(number => number.mTxtLable.Text == $"+{(int)(most * 0.35f)}"),
                "the number",
                3
            );
        }
    }

    [Fact]
    public void BetterItemsAreOfferedAndAutoEquipWearsTheRest()
    {
        using var game = new Game(static options => options.Born = static hero => hero.Level = 20);
        game.Enter();
        // While a popup is open, better equipment isn't offered yet, because the offer would go unnoticed.
        MainUIWnd.instance.OpenPopup("PopupMail");
        Get(game, (Boots, 1));
        // The long wait gives the offer ample time to appear, so its absence is due to the popup
        // and not to an early look.
        game.Settle(15);
        Assert.Null(SceneObject.FindActive("PopupQuickEquip"));
        PopupUIMgr.instance.ClosePopup();
        game.Settle(0.1);
        Assert.NotNull(SceneObject.FindActive("PopupQuickEquip"));
        // The same applies to power saving, which may begin after the offer.
        PowerSavingMgr.instance.SetSavingMode(true);
        game.Settle(15);
        Assert.Null(SceneObject.FindActive("PopupQuickEquip"));
        PowerSavingMgr.instance.SetSavingMode(false);
        // No new item came in the meantime, so this tap finds its button only if the earlier offer
        // returned when power saving ended.
        game.Tap("PopupQuickEquip/offer/btn_quick_equip");
        game.Until(() => Wears(Boots), "the boots on his feet");
        Assert.Null(SceneObject.FindActive("PopupQuickEquip"));

        MainUIWnd.instance.OpenMenu(eMenuType.Inventory);
        // Some of the items are parts of a set, so the battle power promised below must include the set's bonuses.
        Get(game, (Helm, 1), (10105, 1), (11305, 1), (11405, 1));
        Assert.Null(SceneObject.FindActive("PopupQuickEquip"));
        // Items that came while the bag was open are offered when it closes.
        GameUIWndMgr.instance.CloseAllWindows();
        game.Until(() => SceneObject.FindActive("PopupQuickEquip") != null, "the offer");
        MainUIWnd.instance.OpenMenu(eMenuType.Inventory);
        Assert.Null(SceneObject.FindActive("PopupQuickEquip"));
        // The power before the change must be read now, because it is subtracted from the power
        // after it to check the promise.
        var power = GetCurrentBattlePower();
        game.Tap("btn_auto_equip");
        // The text is kept before the popup is confirmed and goes away. It can be judged only
        // later, when the new equipment counts.
        var promised = SceneObject.FindActive("PopupAutoEquip").Get<PopupAutoEquip>().txt_battle_power_change.Text;
        game.Tap("PopupAutoEquip/popup/frame/btn_ok");
        game.Until(() => Wears(Helm), "the helm on his head");
        // A gain of 1234 must read "▲1,234". The invariant culture keeps the comma on machines
        // with other regional settings, and only the end of the label is compared.
        Assert.EndsWith(string.Create(CultureInfo.InvariantCulture, $"▲{GetCurrentBattlePower() - power:#,##0}"), promised);

        // Equipped items can't be sold or dismantled.
        var helm = ConstItem.GetItemInfoByItemId(Helm);
        GameUtil.ShowPopupItemInfo(helm, ConstItem.GetItemData(helm), true);
        Assert.False(SceneObject.FindActive("PopupItemInfo/BTN/btn_sale").Get<Button>().Interactable);
        // For a worn item this same button takes it off, as the wait for the bare head confirms.
        game.Tap("PopupItemInfo/BTN/btn_equip");
        game.Until(() => !Wears(Helm), "a bare head");
        Assert.NotNull(SceneObject.FindActive("BattlePowerUI"));
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>Another dot of the menu, such as the one for an elixir, must not hold up the bag's.</summary>
    [Fact]
    public void TheDotOnTheBagShowsWhetherItHoldsChests()
    {
        const int elixir = 22001,
            chest = 24001;
        using var game = new Game(static options => options.Born = static hero => hero.Level = 20);
        game.Enter();
        Get(game, (elixir, 1), (chest, 1));
        static bool IsMarked() => SceneObject.FindActive("btn_bag/spr_badge") != null;
        game.Until(IsMarked, "a dot", 5);
        GamePacket.instance.SendReq_UseItem(ConstItem.GetItemInfoByItemId(chest).serial_number, 1, ITEM_CONTAINER_CATEGORY.COMMON);
        // The elixir is still in the bag here. A dot that counted it as well would stay lit and
        // let this wait run out.
        game.Until(static () => !IsMarked(), "no dot", 5);
    }

    /// <summary>The page of another player opens in front of the bag if its answer comes late. Both show a 3D model.</summary>
    [Fact]
    public void TheBagShowsItsHeroAgainAfterAnotherPlayersPage()
    {
        using var game = new Game();
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 2);
        // The request leaves before the bag is opened and nothing waits in between, so the answer
        // finds the bag already open.
        GamePacket.instance.SendReq_ReferenceChar(game.Hero("Bryn").Character!.Id);
        MainUIWnd.instance.OpenMenu(eMenuType.Inventory);
        game.Until(() => SceneObject.FindActive("PopupCharReference") != null, "her page");
        game.Settle(1);
        PopupUIMgr.instance.CloseAllPopup();
        game.Settle(0.1);
        // Closing her page has to bring back the hero's own panel, although nobody opens the bag
        // again.
        Assert.NotNull(SceneObject.FindActive("PopupCharEquipSlot"));
    }

    [Fact]
    public void TypingAnAmountNeedsNoClickAndTriggersNoSkill()
    {
        using var game = new Game();
        game.Enter();
        Get(game, (Hide, 20));
        PopupUIMgr.instance.CloseAllPopup();
        // Holds a key down together with the text it types, then lets go. Both halves need time:
        // the client must see the key pressed, and must see it released before the next call can
        // count as a new press.
        void Press(Key key, string typed = "")
        {
            var hands = game.Platform.Next;
            hands.Typed.AddRange(typed);
            hands.Held[(int)key] = true;
            game.Settle(0.1);
            hands.Held[(int)key] = false;
            game.Settle(0.1);
            // If the key had reached the battle pad, its empty slot would have shown a notice.
            Assert.Null(SceneObject.FindActive("PopupMessage/system_msg"));
        }
        var hides = ConstItem.GetItemInfoByItemId(Hide);
        void Sell()
        {
            PopupUseSale.Ask(hides.serial_number, ConstItem.GetItemData(Hide), PopupUseSale.eOkType.Sale, 20);
            game.Settle(0.1);
        }
        Sell();
        // No field is tapped first, so the typed 5 has to reach the amount by itself. Return then
        // confirms, and 20 - 5 leaves 15.
        Press(Key.Alpha5, "5");
        Press(Key.Return);
        game.Until(() => Held(Hide) == 15, "five hides less");
        Sell();
        Press(Key.Escape);
        Assert.Null(SceneObject.FindActive("PopupUseSale"));

        // Zero lies outside the allowed 1 to 99, so a 5 found here later can only have come from
        // the number pad's callback.
        var told = 0L;
        PopupNumberPad.Ask(1, 1, 99, amount => told = amount);
        game.Settle(0.1);
        Press(Key.Alpha5, "5");
        Press(Key.Return);
        Assert.Equal(5, told);

        // A message box that has just appeared while the player was typing must stay until he could read it.
        GameMsgCore.instance.Show_GameMsgBox("News", "Something has happened.", eMsgBoxType.Ok, null);
        // This Return comes right after the box appears, and Press lasts only 0.2 in all, so the
        // box must ignore it. After a further 0.5 the same key closes it.
        Press(Key.Return);
        Assert.True(MsgBox.instance.IsActive());
        game.Settle(0.5);
        Press(Key.Return);
        Assert.False(MsgBox.instance.IsActive());
    }

    [Fact]
    public void ValuableItemsAreNotLostWithoutAQuestion()
    {
        const int scroll = 1200,
            chest = 24002,
            blades = 10102,
            skill = 101;
        // The skill starts at level 3 so that the scroll's effect, a return to level 1, can be
        // seen.
        using var game = new Game(static options => options.Born = static hero => (hero.Level, hero.Skills[skill]) = (12, 3));
        game.Enter();
        Get(game, (scroll, 1));
        game.Server.Loop.Do(() =>
        {
            // Get passes on only item and amount, so blades with an Enchant have to be given
            // directly and need a wait of their own.
            game.Server.Game.Of<Belongings>().Give(game.Hero(), new Thing(blades, 1) { Enchant = 5 });
        });
        game.Until(() => Held(blades) == 1, "sharpened blades");

        void Open(int item) =>
            GameUtil.ShowPopupItemInfo(ConstItem.GetItemInfoByItemId(item), GExcelTableMgr.ItemTable.TryGetData(item), true);
        int Trained() => ConstSkill.GetSkillInfo(skill)._skillLevel;
        // The refusal has to come first: the scroll must survive it to be used in the second pass,
        // where the level falls from 3 to 1.
        foreach (var (answer, level) in ((string, int)[])[("btnNO", 3), ("btnYES", 1)])
        {
            Open(scroll);
            game.Tap("PopupItemInfo/BTN/btn_use");
            game.Tap(answer);
            game.Settle();
            Assert.Equal(level, Trained());
        }
        // A single chest asks for confirmation, too.
        Get(game, (chest, 1));
        PopupUIMgr.instance.CloseAllPopup();
        Open(chest);
        game.Tap("PopupItemInfo/BTN/btn_use");
        // Leaves time for a chest opened without a question to vanish from the count, which the
        // next check would notice.
        game.Settle();
        Assert.Equal(1, Held(chest));
        game.Tap("PopupUseSale/popup/frame/btn_ok");
        game.Until(() => Held(chest) == 0, "the open chest");
        PopupUIMgr.instance.CloseAllPopup();
        Open(blades);
        game.Tap("PopupItemInfo/BTN/btn_sale");
        // The sale is never confirmed. What matters is that the question mentions the work put
        // into the blades.
        Assert.Contains(GetLanguageText("UI_Inventory_WorkedOn"), SceneObject.FindActive("PopupUseSale").Get<PopupUseSale>().txt_desc.Text);
    }

    [Fact]
    public void AFullBagRefusesOnlyChestsWhoseContentGoesThere()
    {
        const int sack = 24001;
        // The other boxes contain a mount for some days, companions, and clothes.
        int[] boxes = [sack, 24011, 24022, 24025];
        using var game = new Game();
        game.Enter();
        Get(game, [.. boxes.Select(box => (box, 1L))]);
        var hero = game.Hero();
        foreach (var box in boxes)
        {
            // The bag is filled up anew before each box, since opening the previous one can free a
            // place. Counting and giving happen in one go on the loop, so the number of free
            // places still holds when the helms arrive. Each helm takes a place of its own.
            game.Server.Loop.Do(() =>
            {
                var belongings = game.Server.Game.Of<Belongings>();
                var free = belongings.FreeIn(hero.Character, ITEM_CONTAINER_CATEGORY.COMMON);
                belongings.Give(hero, Enumerable.Repeat(new Thing(Helm, 1), free));
            });
            GamePacket.instance.SendReq_UseItem(ConstItem.GetItemInfoByItemId(box).serial_number, 1, ITEM_CONTAINER_CATEGORY.COMMON);
            // A refusal changes nothing that could be awaited, so a fixed pause has to do for all
            // boxes.
            game.Settle(0.5);
        }
        // Comparing the whole list catches both mistakes: a sack opened into the full bag, and
        // another box refused for no reason.
        Assert.Equal([sack], boxes.Where(static box => Held(box) > 0));
    }

    [Fact]
    public void PartsOfAStackAndManyItemsAtOnceCanBeSold()
    {
        using var game = new Game();
        game.Enter();
        Get(game, (Helm, 2), (Boots, 1), (Relic, 3), (Hide, 5));
        PopupUIMgr.instance.CloseAllPopup();
        MainUIWnd.instance.OpenMenu(eMenuType.Inventory);
        var (hides, gold) = (ConstItem.GetItemInfoByItemId(Hide), ConstItem.GetGold());
        GameUtil.ShowPopupItemInfo(hides, ConstItem.GetItemData(hides), true);
        game.Tap("PopupItemInfo/BTN/btn_sale");
        SceneObject.FindActive("PopupUseSale").Get<UIMultipleIntInput>().SetValue(3);
        // The button is kept because the second question further down is confirmed with it, too.
        var sell = SceneObject.FindActive("PopupUseSale/popup/frame/btn_ok").Get<Button>();
        sell.Tap();
        // A double tap must sell only once: 5 - 3 leaves 2 hides, and the gold grows by exactly
        // three times the price.
        sell.Tap();
        game.Until(() => Held(Hide) == 2, "three hides less");
        Assert.Equal(gold + 3 * ConstItem.GetItemData(hides).SellPrice, ConstItem.GetGold());

        // If one item of the stack is lost while the question is open, only the remaining ones are sold.
        PopupUseSale.Ask(hides.serial_number, ConstItem.GetItemData(hides), PopupUseSale.eOkType.Sale, 99);
        var hero = game.Hero();
        game.Server.Loop.Ask(() => game.Server.Game.Of<Belongings>().Take(hero, (Hide, 1)));
        game.Until(() => Held(Hide) == 1, "one less");
        game.Settle(0.1);
        sell.Tap();
        game.Until(() => Held(Hide) == 0, "the last one sold", 5);

        const int potion = 20001,
            rename = 21011;
        Get(game, (potion, 1), (rename, 1));
        // The potion must sit in its quick slot before it is clicked, because that is the reason
        // expected for refusing it.
        game.Until(() => ItemActions.LinkedPotion(ePotionType.HP) != null, "a potion in its quick slot");
        PopupUIMgr.instance.CloseAllPopup();
        game.Tap("btn_batch_sale");
        // A click on an item that can't be sold says why.
        InvenController.instance.OnClick_TabBtn((int)eInvenTabType.Consumable);
        foreach (var (item, why) in (ReadOnlySpan<(int, string)>)[(potion, "UI_Why_InUse"), (rename, "UI_Why_NotSold")])
        {
            // Slots that are hidden or have no serial number are passed over, so the click lands
            // on the item itself.
            SceneObject
                .FindLoaded<InvenItemSlot>()
                .First(slot => slot.Owner.ActiveInHierarchy && slot._sn > 0 && slot._itemInfo?.item_id == item)
                .OnClick();
            Assert.Equal(GetLanguageText(why), Game.Text("PopupMessage/system_msg/txt_msg"));
        }
        // The refused clicks must not have put anything on the list, or the filter's count below
        // would be wrong.
        Assert.Empty(InvenController.instance._batchList);
        game.Tap("Batch/btn_equip_02");
        for (var quality = 1; quality <= 4; quality++)
            game.Tap($"Batch/btn_quality_0{quality}");
        // Two helms, one pair of boots and three relics take a place each, which makes the six
        // expected below.
        game.Tap("btn_apply");
        // Relics have levels from the start, so these don't count as work that the filter leaves out.
        Assert.Equal(6, InvenController.instance._batchList.Count);
        game.Tap("BTN_2/btn_sale");
        game.Tap("btnYES");
        game.Until(() => Held(Helm) + Held(Boots) == 0, "an empty wardrobe");
        // After the sale the bag must leave the batch mode by itself.
        Assert.Equal(InvenController.eBatchMode.COMMON, InvenController.instance.mBatchMode);
        Assert.Empty(game.Lines.Errors);
    }
}
