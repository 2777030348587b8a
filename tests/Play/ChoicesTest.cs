/*
 * Runs a client together with its server and checks that what the player has chosen, and what he
 * has agreed to pay, survives refreshes, late answers, double clicks and lost connections. Changes
 * on the server go through game.Server.Loop, and the tests then wait with game.Until or
 * game.Settle before they look at the client. Most tests take one window through a fixed story.
 * The last one instead goes through the windows by name: ChooseIn makes choices, ChoicesIn reads
 * them before and after the disturbance, and Picks adds what these two can't find by themselves.
 */
using Vandor.GameData;
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

/// <summary>Tests that packets which arrive between two clicks never undo what the player has selected, ticked or typed.</summary>
public class ChoicesTest
{
    const int Hide = 30001,
        Stone = 30101,
        Boots = 11501;

    /// <summary>
    /// Takes the first visible component that fits; without a condition, the null result also
    /// differs from false, so each visible one fits. It throws if there is none, so the window must
    /// be open before the call.
    /// </summary>
    static T Shown<T>(Func<T, bool> which = null)
        where T : Component => SceneObject.FindLoaded<T>().First(part => part.Owner.ActiveInHierarchy && which?.Invoke(part) != false);

    /// <summary>Gives the hero an item, so that all open windows are refreshed.</summary>
    static void Find(Game game)
    {
        // The count before the gift is what the wait below compares with, so it must be taken
        // first. Without that wait, a test could check its window before the refresh has happened.
        var before = BagTest.Held(Hide);
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Belongings>().Give(game.Hero(), new Thing(Hide, 1));
        });
        game.Until(() => BagTest.Held(Hide) > before, "the find");
    }

    /// <summary>
    /// In each window something is selected, then Find brings a new item, and then the selection
    /// must still be there. The windows are closed in between, so that each part starts afresh.
    /// </summary>
    [Fact]
    public void ANewItemKeepsThePlayersSelections()
    {
        using var game = new Game(options => options.Born = hero => hero.Level = 20);
        game.Enter();
        BagTest.Get(game, (131, 1), (Stone, 5), (Boots, 1), (Hide, 3), (1, 100_000));
        PopupUIMgr.instance.CloseAllPopup();

        // A party search that goes on must keep its button.
        GetMyCharInfo().SetPartyState(ConstParty.PartyState.FIND_PARTY);
        MainUIWnd.instance._mMainUI_BtnGrid.Refresh();
        Assert.True(MainUIWnd.instance._mMainUI_BtnGrid.btn_search.Active);

        // In the storage, the selected items stay selected.
        MainUIWnd.instance.OpenMenu(eMenuType.Storage);
        game.Tap("btn_select_push");
        // Looks the cell up anew at each call, since a refresh may show the item in another cell.
        // The child "chosen" must exist but needn't be active: its presence tells these cells from
        // others, and its activity tells whether the item is selected.
        ItemSlotEquip Cell(int item) => Shown<ItemSlotEquip>(cell => cell._itemInfo?.item_id == item && cell.Owner.Find("chosen") != null);
        Cell(Hide).Owner.Get<Button>().Tap();
        Find(game);
        Assert.True(Cell(Hide).Owner.Find("chosen").Active);
        // Storing works on the selection, so this also shows that the selection is more than a
        // mark on the cell.
        game.Tap("btn_push");
        game.Until(() => ConstStorage.GetListStored().Exists(item => item.item_id == Hide), "it to be stored");
        GameUIWndMgr.instance.CloseAllWindows();

        // The bag, where a stack selected for sale grows.
        Find(game);
        MainUIWnd.instance.OpenMenu(eMenuType.Inventory);
        var bag = InvenController.instance;
        bag.OnClick_TabBtn((int)eInvenTabType.Other);
        bag.OnClick_BTN1_BatchSale();
        bag.AddBatchItemSlot(ConstItem.GetItemInfoByItemId(Hide));
        Find(game);
        // The price is asked for after the stack has grown, so a text with the old amount fails.
        // The space keeps a longer number with the same end from passing: " 120" isn't the end of
        // "1120".
        Assert.EndsWith($" {ConstItem.GetItemSellPrice(ConstItem.GetItemInfoByItemId(Hide).serial_number)}", bag.txt_sale.Text);
        GameUIWndMgr.instance.CloseAllWindows();

        // The smithy, where the stone may be selected before the item.
        BlacksmithUIWnd2.SetToggleBtn(eBlacksmithTabType2.Tab_Enchant, 0, eSmithList.MaterialEnchant);
        var smithy = BlacksmithUIWnd2.instance;
        smithy.SelectScrollItem(ConstItem.GetItemInfoByItemId(Stone));
        Find(game);
        // A lost selection gives null here, which fails the comparison.
        Assert.Equal(Stone, smithy.WorkOf(eBlacksmithTabType2.Tab_Enchant).Material?.item_id);
        GameUIWndMgr.instance.CloseAllWindows();

        // A dungeon's difficulty, although the window was opened with another one. The second difficulty is for parties.
        DungeonUIWnd.OpenAt(1, 1000, 1);
        game.Settle(0.6);
        game.Tap("Scenario/Board/tabs/btn_tab_difficulty_2");
        Find(game);
        // This button belongs to the second difficulty, so it would be missing if the refresh had
        // gone back to the one that the window was opened with.
        Assert.NotNull(SceneObject.FindActive("Scenario/Board/btn_dungeon_search"));
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// The rows are counted at the first opening, and the list is closed and opened again before
    /// the click. If it remembered a wrong state from before, the first click would leave the
    /// number of rows as it was.
    /// </summary>
    [Fact]
    public void AReopenedReputationListFoldsWithTheFirstClick()
    {
        using var game = new Game();
        game.Enter();
        static int Rows() => SceneObject.FindLoaded<RegionScrollItem>().Count(static row => row.Owner.ActiveInHierarchy);
        CharUIWnd.Open(CharUIWnd.eCharTab.Region);
        game.Settle(0.6);
        var unfolded = Rows();
        GameUIWndMgr.instance.CloseWindow();
        GameUIWndMgr.instance.OpenWindow(eMenuType.Character, true);
        Shown<RegionScrollItem>().Get<Button>().Tap();
        Assert.True(Rows() < unfolded);
    }

    /// <summary>
    /// Replaces the chosen option three times and closes the popup right after the answer, before
    /// the smith has finished. The work must then have chosen the option that has just come,
    /// because the old one is no longer on the item.
    /// </summary>
    [Fact]
    public void SkippingTheSmithsAnimationSelectsTheNewOption()
    {
        const int boots = 11502;
        using var game = new Game();
        game.Enter();
        SmithyTest.Give(game, (1, 900_000), (13, 900), (14, 900), (30004, 90), (30102, 90), (30103, 90), (boots, 1));
        PopupUIMgr.instance.CloseAllPopup();
        static ITEM_INFO Held() => ConstItem.GetItemInfoByItemId(boots);
        BlacksmithUIWnd2.SetToggleBtn(eBlacksmithTabType2.Tab_OptionReroll, Held().serial_number);
        var work = BlacksmithUIWnd2.instance.WorkOf(eBlacksmithTabType2.Tab_OptionReroll);
        work.Choose(Held().equipment_option_list[0].option_id);
        for (var changed = 0; changed < 3; changed++)
        {
            // Read anew in each round: the option to be replaced now is the one that the last
            // round has brought.
            var before = work.Choice;
            work.Do();
            game.Until(() => !Held().equipment_option_list.Exists(option => option.option_id == before), "another option");
            PopupUIMgr.instance.ClosePopup();
            game.Settle(0.5);
            Assert.True(work.IsReady, "the next try is for nothing");
        }
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void ApplyingForAWarSurvivesARefresh()
    {
        using var game = new Game();
        game.Enter();
        GuildTest.Found(game, "Embers");
        // The number of the present war, so that the waits below accept only a later one and not a
        // war that is already over.
        var before = GetMyCharInfo()._guildInfo.guild_warfare_info.guild_warfare_id;
        GuildWarTest.Hurry(game, war => war.guild_warfare_id > before);
        static GUILD_WARFARE_INFO War() => GetMyCharInfo()._guildInfo.guild_warfare_info;
        game.Until(
            () => War().guild_warfare_id > before && War().guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_APPLICATION,
            "the time to apply"
        );
        GameUIWndMgr.instance.OpenWindow(eMenuType.GuildWar, true);
        // Each click opens the next popup: the request opens the question whether to join, and
        // that one the choice of a buff. The refresh comes between the last two, where it could
        // close the popup or make it forget the war.
        GuildWarUIWnd.instance.OnClickRequestGuildWar();
        Shown<GuildWarPopupJoin>().OnClickJoin();
        GameUIWndMgr.instance.WindowRefresh();
        Shown<GuildWarPopupBuffSelect>().OnClickSelect();
        game.Until(
            () => War().guild_warfare_application_type == GUILD_WARFARE_APPLICATION_TYPE.GUILD_WARFARE_APPLICATION_TRUE,
            "the application"
        );
        // The guild's information is asked for once more, and the window must show the name from
        // it after the application.
        GamePacket.instance.SendReq_Reference_Guild_Info(GetCurrentGuildID());
        game.Until(() => Game.Text("popup_guild/about/info/txt_guild_name") == "Embers", "who they are");
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// The sale ends while the page is open. The first click on OK may therefore only show the new
    /// price, 25 instead of 18, and the second one pays it.
    /// </summary>
    [Fact]
    public void AChangedPriceIsShownBeforeThePurchase()
    {
        const int blue = 2;
        using var game = new Game(options => options.Born = hero => hero.Level = 6);
        ShopTest.GoTo(DayOfWeek.Monday);
        game.Enter();
        BagTest.Get(game, (blue, 100));
        ShopTest.Open(game, 6, 1);
        ShopTest.Choose(game, 6008);
        var page = Shown<ShopPopupPurchase>();
        game.Until(() => page.view.ShownTerms.Price == 18, "the price of the sale");
        var purse = ConstItem.GetCurrency(blue);
        ShopTest.GoTo(DayOfWeek.Tuesday);
        page.OnClick_OkBtn();
        Assert.Equal(25, page.view.ShownTerms.Price);
        // Gives a wrong purchase the time to arrive; without this, the unchanged purse would prove
        // nothing.
        game.Settle();
        Assert.Equal(purse, ConstItem.GetCurrency(blue));
        page.OnClick_OkBtn();
        game.Until(() => ConstItem.GetCurrency(blue) == purse - 25, "the price that he has seen");
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>When a set is doubled or another box is opened, the server sends no price with its answer, so the client's last question
    /// must have shown the right one.</summary>
    [Fact]
    public void AYesCountsOnlyForThePriceInTheQuestion()
    {
        const int blue = 2,
            boxes = 6102;
        // The first three complete set 1, and the other three set 2.
        int[] members = [50001, 51001, 51002, 50002, 51003, 52002];
        using var game = new Game(options => options.Born = hero => hero.Level = 20);
        game.Enter();
        BagTest.Get(game, [(blue, 2000), .. members.Select(member => (member, 1L))]);
        PopupUIMgr.instance.CloseAllPopup();
        static long Tolens() => ConstUtil.GetCurrency(blue, true);

        // One of two sets is still doubled when the question appears, and no longer when the player says yes.
        static COLLECTION_SET_INFO First() => ConstCollection.GetCurrentCollectionSetList().Find(set => set.collection_set_id == 1);
        game.Until(() => First() is { collection_set_level: 1 }, "a set");
        GamePacket.instance.SendReq_CollectionSetDouble(1);
        game.Until(() => ConstCollection.GetDoubledSeconds(First()) > 0, "it doubled");
        // An assignment also gives its value, so client and server get the same end, 5 seconds
        // from now. Both are set by hand, as the server's change alone isn't announced to the
        // client.
        First().double_expiry_time = game.Server.Loop.Ask(() =>
            game.Hero().Character!.CollectionSets[1].DoubledUntil = GameServer.Stamp + 5
        );
        GameUIWndMgr.instance.OpenWindow(eMenuType.Collection, true);
        CollectionUIWnd.instance.tabs.Choose((int)CollectionUIWnd.CategoryType.Set - 1);
        game.Settle(0.3);
        var before = Tolens();
        Shown<CollectionSetController_CollectionTab>().OnClick_AllBuffx2();
        // Longer than the 5 seconds that are left, so the doubling ends while the question is
        // open. The question named the price for one set, but two would be doubled now.
        game.Settle(10);
        // This yes was for the old price, so it may only bring a new question. The next one pays
        // 15 for both sets.
        game.Tap("btnYES");
        game.Settle();
        Assert.Equal(before, Tolens());
        game.Tap("btnYES");
        game.Until(() => Tolens() == before - 15, "what both cost");
        GameUIWndMgr.instance.CloseAllWindows();

        // Opening the same boxes again, after their price has risen.
        ShopTest.Open(game, 6, 2);
        ShopTest.Choose(game, boxes);
        game.Tap("PopupPurchase/popup/frame/view/btn_price");
        game.Tap("PopupGachaEffect/btn_open");
        // The button can't be used before the boxes have been opened, and an earlier tap would be
        // lost.
        game.Until(
            static () => SceneObject.FindActive("PopupGachaEffect/btn_retry")?.Get<Button>().Interactable == true,
            "the offer to go on"
        );
        before = Tolens();
        // Client and server have tables of their own. Both must change, or the client would show
        // another price than the server takes.
        foreach (var tables in (GameTables[])[GExcelTableMgr.Tables, game.Server.Game.Tables])
            tables.GoodsTable.TryGetData(boxes).Price += 10;
        // Shows the new price without paying. The second tap pays 310, which is the usual 300 and
        // the 10 added above.
        game.Tap("PopupGachaEffect/btn_retry");
        game.Settle();
        Assert.Equal(before, Tolens());
        game.Tap("PopupGachaEffect/btn_retry");
        game.Until(() => Tolens() == before - 310, "the new price");
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>During a disconnect requests are queued. Repeated clicks on a purchase must still be paid for only once.</summary>
    [Fact]
    public void RepeatedClicksDuringADisconnectPayOnce()
    {
        const int blue = 2,
            boxes = 6102,
            set = 1;
        int[] friends = [50001, 51001, 51002];
        using var game = new Game(options => options.Born = hero => hero.Level = 20);
        game.SpareLine("This test breaks the connection itself.");
        game.Enter();
        BagTest.Get(game, [(1, 900_000), (Stone, 9), (30004, 60), (blue, 2000), .. friends.Select(friend => (friend, 1L))]);
        // The levels are written directly on the server, which sends nothing about it, so the
        // client's items get the same level below. Without level 5, the set couldn't be raised
        // later on.
        game.Server.Loop.Do(() =>
        {
            foreach (var item in game.Hero().Character!.Items.Where(item => friends.Contains(item.Item)))
                item.Level = 5;
        });
        foreach (var friend in friends)
            ConstItem.GetItemInfoByItemId(friend).equipment_level = 5;
        game.Settle();
        // Cuts the connection before the taps, so all three requests are made without one. The 4
        // seconds afterwards are for connecting again and for the answers, and the popups are
        // closed so that they don't cover the next step.
        void TapThrice(Action tap)
        {
            game.Server.Game.Wire.CutAll();
            for (var i = 0; i < 3; i++)
            {
                tap();
                game.Settle(0.1);
            }
            game.Settle(4);
            PopupUIMgr.instance.CloseAllPopup();
        }

        BlacksmithUIWnd2.SetToggleBtn(eBlacksmithTabType2.Tab_Enchant, ConstItem.GetItemInfoByEquipmentType(1).serial_number);
        BlacksmithUIWnd2.instance.SelectScrollItem(ConstItem.GetItemInfoByItemId(Stone));
        // Nine stones become eight. Three strokes would leave six.
        TapThrice(BlacksmithUIWnd2.instance.view.OnClick_Do);
        Assert.Equal(8, BagTest.Held(Stone));
        // After the answer, the same request counts as a new action.
        BlacksmithUIWnd2.instance.view.OnClick_Do();
        game.Until(() => BagTest.Held(Stone) == 7, "a second stroke");
        PopupUIMgr.instance.CloseAllPopup();

        // Puts the client's set on level 1 before the popup for the next level opens. Paid once,
        // the server's set ends on level 2, not 3 or 4.
        ConstCollection.GetCurrentCollectionSetList().Find(mine => mine.collection_set_id == set).collection_set_level = 1;
        PopupCollectionSetLevelUpInfo.Open(ConstCollection.GetCurrentCollectionSetList().Find(mine => mine.collection_set_id == set));
        game.Settle(0.3);
        TapThrice(Shown<PopupCollectionSetLevelUpInfo>().OnClick_LevelUp);
        Assert.Equal(2, game.Hero().Character!.CollectionSets[set].Level);

        ShopTest.Open(game, 6, 2);
        ShopTest.Choose(game, boxes);
        game.Tap("PopupPurchase/popup/frame/view/btn_price");
        game.Tap("PopupGachaEffect/btn_open");
        game.Until(
            static () => SceneObject.FindActive("PopupGachaEffect/btn_retry")?.Get<Button>().Interactable == true,
            "the offer to go on"
        );
        var tolens = ConstItem.GetCurrency(blue);
        TapThrice(Shown<PopupGachaEffect>().OnClick_Retry);
        Assert.Equal(tolens - 300, ConstItem.GetCurrency(blue));

        // The hero's own place is the destination, so only the price matters: 5 more, which makes
        // 305 with the 300 for the boxes.
        var square = Convert_CoordinateInfo(GetCurrentPlayer().Pos);
        TapThrice(() => GamePacket.instance.SendReq_TeleportToDestination(GetCurrentZoneID(), square, false, -1));
        Assert.Equal(tolens - 305, ConstItem.GetCurrency(blue));
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>By the second click, the button may have another function.</summary>
    [Fact]
    public void ADoubleClickTriggersNoSecondAction()
    {
        const int boar = 50001,
            Elder = 2001,
            FirstWords = 101;
        using var game = new Game();
        game.Enter();
        game.Settle(3);
        PopupUIMgr.instance.CloseAllPopup();

        // Deleting one letter must not also delete or claim another.
        var letters = GetMyCharInfo()._mailInfoList;
        game.Server.Loop.Do(() => game.Server.Game.Of<Mail>().Post(game.Hero().Character!, LetterKind.Reward));
        game.Until(() => letters.Exists(letter => letter.item_id == 0), "a letter without a gift", 5);
        game.Tap("btn_mail");
        var gifts = letters.Count(letter => letter.item_id > 0);
        // Rows count from 0, so the last of the character's letters is at their number less one.
        var last = letters.Count(letter => letter.mail_category == MAIL_CATEGORY.MAIL_CHARACTER) - 1;
        Shown<PopupMail>().list.RowOf(last).Get<Button>().Tap();
        game.Click("PopupMail/btn_claim", 2);
        game.Settle();
        // Only the letter without a gift may be gone. With three gifts, four letters become three,
        // and all three still have their gift; a second action would lower one of the numbers.
        Assert.Equal((gifts, gifts), (letters.Count, letters.Count(letter => letter.item_id > 0)));
        PopupUIMgr.instance.CloseAllPopup();

        // A double click on "equip" must not remove the companion again, or equip it twice.
        BagTest.Get(game, (boar, 1));
        bool IsUsed() => ConstCollection.IsRegistedCollectionItem(ConstItem.GetItemInfoByItemId(boar), 0);
        GameUIWndMgr.instance.OpenWindow(eMenuType.Collection, true);
        CollectionUIWnd.instance.tabs.Choose((int)CollectionUIWnd.CategoryType.Mount - 1);
        game.Settle();
        // The button puts the companion into its slot, and the slot takes it out again. If both
        // clicks counted, the second would undo the first, and IsUsed would be the same as before.
        foreach (var place in (string[])["group_general/btn_equip", "slots/slot_0"])
        {
            var before = IsUsed();
            game.Click(place, 2);
            game.Settle();
            Assert.NotEqual(before, IsUsed());
        }
        GameUIWndMgr.instance.CloseAllWindows();

        // A slow double click that answers a question above the map must not send the hero anywhere.
        GameUIWndMgr.instance.OpenWindow(eMenuType.MiniMap, false);
        GameMsgCore.Ask("", "", static () => { });
        game.Settle();
        game.Click("btnYES");
        // After this pause the question is gone, and the pointer still rests where its button was,
        // now above the map. The press that follows is made by hand, as a second click at the same
        // place.
        game.Settle(0.5);
        game.Platform.Next.Held[(int)Key.Mouse0] = true;
        game.Settle(0.1);
        game.Platform.Next.Held[(int)Key.Mouse0] = false;
        game.Settle(0.1);
        Assert.False(AutoPlayMgr.instance.IsAutoMode());
        GameUIWndMgr.instance.CloseAllWindows();

        // A double click must not skip a line of a dialogue.
        PopupDialog.instance.CallDialog(Elder, FirstWords);
        game.Until(() => PopupDialog.IsOpen, "the elder");
        game.Settle();
        // Two fast clicks move the dialogue on by one line only. After half a second, a click
        // counts again and brings the line after it.
        game.Click("PopupDialog/btn_next", 2);
        Assert.StartsWith("I'm Ash.", Game.Text("PopupDialog/txt_dailog"));
        game.Settle(0.5);
        game.Click("PopupDialog/btn_next");
        Assert.StartsWith("Hands, yes.", Game.Text("PopupDialog/txt_dailog"));
        PopupDialog.instance.DialogClose();

        // Text typed for one player isn't kept when the chat switches to another.
        ChatBoard.ShowWhisperTab(7, "Ann", 1, 1);
        ChatBoard.instance.input.Text = "Only between us";
        ChatBoard.ShowWhisperTab(8, "Ben", 1, 1);
        Assert.Equal("", ChatBoard.instance.input.Text);
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// Sends changes without waiting for the answers to earlier ones. An answer that carries an
    /// older state must not undo a later change.
    /// </summary>
    [Fact]
    public void TwoQuickTogglesBothCount()
    {
        using var game = new Game();
        game.Enter();
        GamePacket.instance.SendReq_CharLookHideHelmet(true);
        GamePacket.instance.SendReq_CharLookHideCostume(true);
        game.Until(() => IsHideHelmet() && IsHideCostume(), "both");

        // A second change counts, too, even if the first one is still unanswered.
        GameUIWndMgr.instance.OpenWindow(eMenuType.Collection, true);
        CollectionUIWnd.instance.ShowCollectionUIWnd(CollectionUIWnd.CategoryType.Costume);
        var dress = SceneObject.FindLoaded<Costume2Board>().First();
        // The two switches are always set to opposite values, and the second round turns both
        // around. Only the last values count, so the costume ends up hidden and the back shown.
        foreach (var hides in (bool[])[false, true])
        {
            dress.btn_hide_costume.Value = hides;
            dress.OnClick_HideCostume();
            dress.btn_hide_back.Value = !hides;
            dress.OnClick_HideCostumeBack();
        }
        game.Settle();
        Assert.Equal((true, false), (IsHideCostume(), IsHideCostumeBack()));
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>Selections that some windows offer beyond tabs, toggles and texts: how to make them and how to read them.</summary>
    static readonly Dictionary<string, (Action Pick, Func<object> Read)> Picks = new()
    {
        ["InventoryUIWnd"] = (
            static () =>
            {
                // Selecting for sale needs the bag's sale mode, so this comes first. Then the
                // first item that can be sold at all is taken, since one without a price wouldn't
                // change the text.
                InvenController.instance.OnClick_BTN1_BatchSale();
                InvenController.instance.AddBatchItemSlot(
                    GetMyCharInfo()._itemList.Find(item => ConstItem.GetItemSellPrice(item.serial_number) > 0)
                );
                GameUIWndMgr.instance.WindowRefresh();
            },
            static () => InvenController.instance.txt_sale.Text
        ),
        ["BlacksmithUIWnd2"] = (
            static () =>
            {
                BlacksmithUIWnd2.SetToggleBtn(eBlacksmithTabType2.Tab_Enchant, 0, eSmithList.MaterialEnchant);
                // Needs a stone in the bag, which the test gives to the hero before it opens any
                // window.
                BlacksmithUIWnd2.instance.SelectScrollItem(ConstItem.GetItemInfoByItemId(Stone));
            },
            static () => BlacksmithUIWnd2.instance.WorkOf(eBlacksmithTabType2.Tab_Enchant).Material?.item_id
        ),
    };

    /// <summary>The visible choices of the player: selected tabs, toggles, typed texts and scroll positions.</summary>
    static Dictionary<string, object> ChoicesIn(SceneObject root)
    {
        // Each choice is stored under the path of its object and its kind, so the same one is
        // found again after a refresh even if the component is a new one. Of two objects with the
        // same path, only the last is kept.
        var found = new Dictionary<string, object>();
        foreach (var tabs in root.GetAllInChildren<TabRow>())
            found[tabs.Owner.Path + " tab"] = tabs.Chosen;
        foreach (var tick in root.GetAllInChildren<Toggle>())
            found[tick.Owner.Path + " tick"] = tick.Value;
        foreach (var input in root.GetAllInChildren<TextInput>())
            found[input.Owner.Path + " text"] = input.Text;
        // Rounded, so that a tiny shift of the list doesn't count as a lost position.
        foreach (var list in root.GetAllInChildren<UIScrollViewRecycle>())
            found[list.Owner.Path + " scrolled"] = MathF.Round(list.scrollPosition.Y);
        if (Picks.TryGetValue(root.Name, out var own))
            found["his own pick"] = own.Read();
        return found;
    }

    /// <summary>
    /// Changes what ChoicesIn reads, so that a window which falls back to its first state is
    /// noticed. Tabs come first, because they decide which toggles, texts and lists are visible.
    /// </summary>
    static void ChooseIn(Game game, SceneObject root)
    {
        // Taps the last active tab, as the first one is often open already. Of four tabs with the
        // fourth hidden, the third is tapped, index 2; a row without any active tab gives -1 and
        // is skipped.
        foreach (var tabs in root.GetAllInChildren<TabRow>())
            if (
                Enumerable.Range(0, tabs.Transform.ChildCount).LastOrDefault(tab => tabs.Transform.GetChild(tab).Owner.Active, -1)
                is >= 0
                    and var last
            )
                tabs.Transform.GetChild(last).Owner.Get<Button>().Tap();
        game.Settle(0.3);
        // A toggle in a group is switched on, and one without a group is flipped: group 0 with the
        // value true becomes false, while group 3 becomes true either way.
        foreach (var tick in root.GetAllInChildren<Toggle>())
            if (tick.Interactable)
                tick.Set(tick.Group != 0 || !tick.Value);
        // Valid both as a text and as a number, so fields for amounts accept it as well.
        foreach (var input in root.GetAllInChildren<TextInput>())
            input.Text = "12";
        // Halfway down, rounded towards zero: 7 items give 3, and an empty list stays at 0.
        foreach (var list in root.GetAllInChildren<UIScrollViewRecycle>())
            list.ScrollTo(list.itemCount / 2, instant: true);
        if (Picks.TryGetValue(root.Name, out var own))
            own.Pick();
        game.Settle(0.3);
    }

    /// <summary>Opens all windows and popups, makes choices in each, and then refreshes everything and breaks the connection.</summary>
    [Fact]
    public void EveryWindowKeepsThePlayersChoices()
    {
        using var game = Heroes.Wake("master", eLanguage.en);
        BagTest.Get(game, (Stone, 5));
        PopupUIMgr.instance.CloseAllPopup();
        var lost = new List<string>();
        // These pages close by themselves here: a guild's master can't found a guild, and nothing is offered on the market.
        foreach (var name in Windows.Names.Except([.. Windows.Doors.Keys, "PopupCreateGuild", "PopupCreateEmblem", "PopupMarketBuy"]))
        {
            if (Windows.Open(game, name).Is(out var root))
            {
                ChooseIn(game, root);
                var before = ChoicesIn(root);
                GameUIWndMgr.instance.WindowRefresh();
                PopupUIMgr.instance.PopupRefresh();
                game.Settle(0.1);
                // A window without any choices has nothing to lose, so the slow break of the
                // connection is left out for it.
                if (before.Count > 0)
                {
                    game.Server.Game.Wire.CutAll();
                    game.Settle(3);
                }
                var after = ChoicesIn(root);
                // Only what was there before is compared, and things that appear later are
                // ignored. A choice that has vanished reads as null and is reported, unless it was
                // null before.
                foreach (var (what, value) in before)
                    if (!Equals(after.GetValueOrDefault(what), value))
                        lost.Add($"{name}: {what} was {value}, is {after.GetValueOrDefault(what)}");
            }
            Windows.CloseAll(game);
        }
        // The losses are collected and reported together, so one run names all windows that forget
        // something.
        Assert.True(lost.Count == 0, string.Join('\n', lost));
    }
}
