using System.Numerics;
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

public class HudTest
{
    static BUFF_INFO Buff(int id, int left) => new() { status_effect_id = id, remain_time = left };

    /// <summary>Instances for single heroes or parties have no channel number, so two members in different instances look alike by zone and
    /// channel.</summary>
    [Fact]
    public void APartyMembersCardShowsWhereHeIs()
    {
        using var game = new Game();
        game.Enter();
        var card = SceneObject.FindLoaded<MainUI_PartyNotify>().First();
        var (zone, body) = (GetCurrentZoneID(), GetCurrentPlayer()._objectId);
        var name = GetLanguageText(GExcelTableMgr.ZoneTable.TryGetData(zone).Name);
        foreach (
            var (mine, his, seen, where) in ((long, long, long, string)[])
                [(0, 0, 0, "near"), (0, 1, 0, $"{name}  Ch2"), (0, -1, 0, name), (-1, -1, 0, name), (-1, -1, body, "near")]
        )
        {
            GetMyCharInfo().SetZoneAndChannelId(zone, mine);
            card.SetPartyNotify(
                new PARTY_MEMBER_INFO
                {
                    char_id = 9,
                    class_id = 1,
                    zone_id = zone,
                    zone_channel_id = his,
                    object_id = seen,
                }
            );
            Assert.Equal(where, card.mTxtDistance.Owner.Active ? "near" : card.mTxtZoneName.Text);
        }
    }

    [Fact]
    public void TheMainScreenShowsHealthBuffsAndNewItems()
    {
        using var game = new Game();
        game.Enter();
        var (screen, me) = (MainUIWnd.instance, MainUIWnd.instance._mMainUI_CharInfo);
        game.Until(() => me.txt_hp_value.Text.Length > 0, "the bars");

        // A shield never makes the bar too long, and doesn't count as health.
        me.SetCharHP(800, 1000, 400);
        Assert.Equal(("80%", "800 / 1000", 1f), (me.txt_hp.Text, me.txt_hp_value.Text, me.spr_shield.Fill));
        Assert.Equal(2 / 3f, me.spr_hp.Fill, 3);
        screen.SetMonsterHP(500, 1000, 300);
        Assert.Equal((0.5f, 0.8f, "500 / 1,000"), (screen.spr_target_hp.Fill, screen.spr_target_shield.Fill, screen.txt_target_hp.Text));

        var plate = (EntityHUD)GetCurrentPlayer()._nameHUD;
        plate.SetSliderBarHp(50, 100, 100);
        Assert.Equal((1 / 3f, 1f), (MathF.Round(plate.spr_hp.Fill * 3) / 3, plate.spr_shield.Fill));
        plate.SetChat((int)MESSAGE_TYPE.MESSAGE_ZONE, "[ff0000]" + new string('x', 30));
        Assert.Equal("[ff0000]" + new string('x', 17) + "...", Label.StripTags(plate.txt_chat.Text).Replace("\u200b", ""));

        // A click on a panel must not reach the ground behind it.
        screen.TargetInfo.SetActive(true);
        foreach (var panel in SceneObject.FindAll<Sprite>().Where(sprite => sprite.SpriteName is "hud_box" or "hud_frame"))
        {
            var camera = Camera.ForLayer(panel.Owner.Layer);
            var middle = camera.WorldToScreen(panel.Transform.LocalToWorld(panel.LocalCenter));
            Assert.False(Events.Pick(new(middle.X, middle.Y), out _)?.Owner.Tag == "TouchCatcher", panel.Owner.Name);
        }

        // Equal buffs are shown once, with the longest remaining time.
        var all = new List<NetBuffInfo> { new(Buff(101, 10)), new(Buff(102, 5)), new(Buff(101, 20)) };
        List<NetBuffInfo> drawn = null;
        MainUIWnd.GetDrawBuffList(ref drawn, ref all);
        MainUIWnd.CheckSameBuffException(ref drawn);
        Assert.Equal([101, 102], drawn.ConvertAll(buff => buff._buffInfo.status_effect_id));

        // The distance shown falls at once, but doesn't rise by a single metre, or it would flicker on winding paths.
        Assert.Equal(
            [35, 35, 35, 37],
            new[] { 35, 36, 35, 37 }
                .Aggregate(new List<int> { 0 }, (shown, raw) => [.. shown, MainUIWnd.SteadyDistance(raw, shown[^1])])
                .Skip(1)
        );
        Assert.Equal(
            ["To", "To (35m)", "To (2F 35m)"],
            new[] { MainUIWnd.AutoModeText("To", 0, 0), MainUIWnd.AutoModeText("To", 0, 35), MainUIWnd.AutoModeText("To", 2, 35) }
        );

        // New items are listed one below the other, and disappear from the top.
        ItemNotifyMgr.instance.SetHuntItemList([
            new() { item_id = 20001, amount = 5 },
            new() { item_id = 123456789, amount = 1 },
            new() { item_id = 20002, amount = 1 },
        ]);
        var finds = SceneObject
            .FindLoaded<HuntItemNotify>()
            .Where(card => card.Owner.ActiveInHierarchy)
            .OrderByDescending(card => card.Transform.LocalPosition.Y)
            .ToArray();
        Assert.Equal([200f, 134f], finds.Select(card => card.Transform.LocalPosition.Y));
        Assert.EndsWith("(5)", finds[0].txt_name.Text);
        game.Until(() => !SceneObject.FindLoaded<HuntItemNotify>().Any(card => card.Owner.ActiveInHierarchy), "them gone", 10);

        // Each line about a mission is shown; the fourth one replaces the first.
        foreach (var line in (string[])["Boars (1/5)", "Boars (2/5)", "Slimes (1/3)", "Boars (3/5)"])
            GameMsgCore.instance.Show_GameMsgText(line);
        Assert.Equal(
            ["Boars (3/5)", "Boars (2/5)", "Slimes (1/3)"],
            Enumerable.Range(1, 3).Select(line => Game.Text($"PopupMessage/mission_msg/txt_msg{line}"))
        );

        // Clicks go through the chat strip once it has faded.
        var strip = screen.MainChatUI;
        strip.ShowChatUI();
        game.Settle(0.1);
        Assert.Equal(strip.back.Owner, Under(strip.back));
        game.Until(() => !strip.IsShowChat, "a faded strip", 60);
        game.Settle(0.1);
        Assert.NotEqual(strip.back.Owner, Under(strip.back));
        static SceneObject Under(Widget widget)
        {
            var middle = Camera.ForLayer(widget.Owner.Layer).WorldToScreen(widget.Transform.LocalToWorld(widget.LocalCenter));
            return Events.Pick(new(middle.X, middle.Y), out _)?.Owner;
        }

        screen.ApplyPartUIFlag((eMainUIPartFlag)216);
        Assert.Equal(
            (false, true),
            (SceneObject.FindActive("MainUIWnd/MainUI/TOP_LEFT") != null, SceneObject.FindActive("MainUIWnd/MainUI/BOTTOM_CENTER") != null)
        );
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void GreyButtonsSayWhy()
    {
        using var game = new Game();
        game.Enter();
        game.Settle();
        var button = SceneObject.FindActive("btn_map_strip").Get<Button>();
        WhyNot.Set(button, "Not yet.");
        var (hands, at) = (game.Platform.Next, Camera.ForLayer(button.Owner.Layer).WorldToScreen(button.Transform.Position));
        hands.Mouse = new(at.X, at.Y);
        game.Settle(1);
        hands.Held[(int)Key.Mouse0] = true;
        game.Settle(0.1);
        hands.Held[(int)Key.Mouse0] = false;
        Assert.Equal("Not yet.", Game.Text("PopupMessage/system_msg/txt_msg"));
    }

    /// <summary>The click first closes a tooltip, and the banner must not move away before the click ends.</summary>
    [Fact]
    public void ABannerStaysInPlaceDuringAClick()
    {
        using var game = new Game();
        game.Enter();
        game.Settle();
        bool? answer = null;
        PopupUIWnd.instance._popupMessage.UINotifyBanner(
            eNotifyType.BANNER_CANCEL_OK,
            eBannerVoteType.InviteParty,
            "Merle",
            (isYes, _) => answer = isYes,
            agreeSecond: 60
        );
        MainUIWnd.instance.MainMenuOpen(true);
        PopupTooltip.ShowFor(20001, SceneObject.FindActive("btn_menu_market").Get<Widget>());
        game.Settle(4);
        game.Click("banner_msg/btn_ok");
        game.Settle(0.2);
        Assert.True(answer);
    }

    [Fact]
    public void ButtonsOfTheMainScreenWork()
    {
        using var game = new Game();
        game.Enter();
        var (screen, map) = (MainUIWnd.instance, MainUIWnd.instance._mMainMinimapUI);

        // A map that the player has folded stays folded in the next zone, until a window is closed.
        game.Tap("btn_map_strip");
        map.InitMapRefresh();
        Assert.False(map.Owner.Active);

        // Without a mount, the button offers to open the shop.
        game.Tap("btn_mount");
        game.Tap("btnYES");
        game.Until(() => ShopUIWnd.instance != null && ShopUIWnd.instance.Owner.ActiveInHierarchy, "the shop");
        Assert.Equal(ConstShop.GetCategoryByShortcutIdentifyKey(160000000).ShopID, ConstShop._curShopID);
        GameUIWndMgr.instance.CloseWindow();
        Assert.True(map.Owner.Active);

        // The popup of the zone's boss names it, and stays open while the hero goes there.
        game.Tap("btn_boss");
        Assert.NotEmpty(Game.Text("PopupFieldBoss/aside/txt_monster_name"));
        game.Settle(0.6);
        game.Tap("PopupFieldBoss/aside/btn_claim");
        Assert.Equal(FieldBossClock.BossId, AutoPlayMgr.instance.refrenceCommand.targetEntityId);
        var place = GetCurrentPlayerPos();
        game.Until(() => GetDistanceNoY(place, GetCurrentPlayerPos()) > 3, "the way to the boss", 5);
        Assert.True(PopupFieldBoss.IsOpen);
        AutoPlayMgr.instance.CancelAutoMode();

        // A popup in front of it has the 3D figure in its own place meanwhile. A window takes the figure and closes the boss's popup.
        var (boss, figure) = (SceneObject.FindActive("PopupFieldBoss").Get<PopupFieldBoss>(), UIModelObjRenderTextureMgr.instance.panel);
        PopupCollectionInfo.Open(new() { item_id = GExcelTableMgr.ItemMountTable.arrayData[0].ItemID });
        game.Settle(0.6);
        Assert.NotEqual(boss.figure.Transform.Position, figure.Transform.Position);
        PopupCollectionInfo.Close();
        game.Until(() => UIModelObjRenderTextureMgr.IsShownIn(boss), "the boss's figure", 1);
        var key = (int)KeyboardShortCutManager.instance.GetMappedKey(eShortcutType.UI_Inventory);
        game.Platform.Next.Held[key] = true;
        game.Settle(0.1);
        game.Platform.Next.Held[key] = false;
        Assert.NotNull(SceneObject.FindActive(nameof(InventoryUIWnd)));
        Assert.False(PopupFieldBoss.IsOpen);
        Assert.True(UIModelObjRenderTextureMgr.IsShown);
        GameUIWndMgr.instance.CloseWindow();

        // A click on a mark of the minimap sends the hero there. NPCs of quests are marked on both pages.
        map.OnClick_Fold();
        map.OnClick_Fold();
        var elder = map.GetAllInChildren<MinimapFieldMark>().Single(mark => mark._entityId == 2001);
        Assert.True(elder._isQuest);
        game.Tap("btn_people");
        Assert.Contains(map.GetAllInChildren<MinimapFieldMark>(), mark => mark._entityId == 2002);
        map.mZoneMapController.SelectMark(elder);
        Assert.Equal(elder._entityId, AutoPlayMgr.instance.refrenceCommand.targetEntityId);
        game.Until(() => map.mZoneMapController.mMyFieldMark.mGoPathLineList.Active, "the way on the map", 5);
        AutoPlayMgr.instance.CancelAutoMode();

        // The mark above the story's next NPC does the same.
        game.Tap("DialogMark_000/mark");
        Assert.Equal(elder._entityId, AutoPlayMgr.instance.refrenceCommand.targetEntityId);
        AutoPlayMgr.instance.CancelAutoMode();

        // A double click switches auto play on, not on and off.
        game.Tap("btn_auto");
        game.Tap("btn_auto");
        Assert.True(screen.IsAutoPlay());
        game.Settle(1);
        game.Tap("btn_auto");
        Assert.False(screen.IsAutoPlay());

        // The cooldown's widgets are children of this one and inherit its alpha, so it must be visible itself.
        foreach (var wait in BattleUIWnd.instance.GetAllInChildren<CoolTimeSlot>(inactive: true))
            Assert.Equal(1, wait.Get<Widget>().Alpha);

        // This button opens the settings and scrolls to the skills for auto play, at the end of the page.
        game.Tap("btn_option");
        game.Until(() => SceneObject.FindActive("SettingUIWnd") != null, "the settings");
        game.Settle(0.3);
        Assert.True(SettingUIWnd.instance._gamePlayWnd.ScrollView.Transform.LocalPosition.Y > 0);

        GameUIWndMgr.instance.CloseWindow();

        // Auto battle is announced each time it is switched on.
        for (var time = 0; time < 2; time++)
        {
            screen.SetAutoBattle(true);
            game.Settle(1);
            Assert.Equal((true, 1f), (screen.AutoInfo.Active, screen.txt_auto_mode.Alpha));
            game.Settle(5);
            Assert.Equal(0, screen.txt_auto_mode.Alpha);
            screen.SetAutoBattle(false);
        }

        // The icon of a doubled collection set disappears when its time is up, although no packet announces that.
        ConstCollection.UpdateCollectionSet(
            new COLLECTION_SET_INFO
            {
                collection_set_id = GExcelTableMgr.CollectionSetTable.arrayData[0].CollectionSetID,
                double_expiry_time = (long)(GTimeMgr.GetNow_Server() - DateTime.UnixEpoch).TotalSeconds + 2,
            }
        );
        screen.RefreshBuffInfoIcon();
        Assert.NotNull(SceneObject.FindActive("BuffInfo/spr_buff_0"));
        game.Settle(3.5);
        Assert.Null(SceneObject.FindActive("BuffInfo/spr_buff_0"));

        // Once the hero has reached the highest level, his experience bar is always full.
        game.Server.Loop.Do(() =>
        {
            for (var time = 0; time < 2; time++)
                game.Server.Game.Of<Levels>().GainExperience(game.Hero(), 100_000_000);
        });
        game.Until(() => GetCurrentMasteryLevel() > 0, "the highest level", 10);
        game.Settle(0.3);
        Assert.Equal("100%", screen.txt_exp.Text);
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void ChannelsTeleportsAndRevivalsWork()
    {
        using var game = new Game();
        game.SpareLine("A disconnect would end the countdown before the change of channel.");
        game.Enter();
        var known = NetObjectMgr
            .instance.objectCaching.Where(entity => entity != GetCurrentPlayer())
            .Select(entity => entity._objectId)
            .ToHashSet();
        GetCurrentPlayer().TrySend_ChannelChangeCast(CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_CHANNEL, 1, 0, 0, 0);
        game.Until(() => GetCurrentChannelId() == 1 && Globals.isEnteredZone, "the other channel", 60);
        game.Until(
            () =>
                NetObjectMgr.instance.objectCaching.Exists(entity =>
                    entity != null && entity != GetCurrentPlayer() && !known.Contains(entity._objectId)
                ),
            "who lives there"
        );

        // A scroll takes the hero to his destination at once.
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Belongings>().Give(game.Hero(), [(21022, 1)]);
        });
        game.Until(() => ConstItem.GetItemAmount(21022, true, true, true, 0) == 1, "a scroll");
        var goal = LocalObjectMgr.instance._npcGroup.MaxBy(npc => GetDistanceNoY(npc.Pos, GetCurrentPlayer().Pos));
        // The scroll teleports the hero to his current destination, not to the first one.
        foreach (var place in (Vector3[])[GetCurrentPlayer().Pos + new Vector3(-40, 0, 0), goal.Pos])
        {
            AutoPlayMgr.instance.SetJourneyMode(eAutoCommandType.Move, GetCurrentZoneID(), 0, place);
            game.Until(() => SceneObject.FindActive("btn_teleport") != null, "the offer", 2);
            game.Settle(0.1);
        }
        game.Tap("btn_teleport");
        game.Until(() => GetDistanceNoY(goal.Pos, GetCurrentPlayer().Pos) < 6, "the goal");
        Assert.Equal(0, ConstItem.GetItemAmount(21022, true, true, true, 0));
        // The way that the hero has skipped is no longer counted.
        Assert.InRange(GetCurrentPlayer().MyPlayerController.MyNavAgentController.GetRemainDistance(), 0, 8);

        game.Server.Loop.Do(() =>
        {
            game.Hero().Character!.Counts.Clear();
            game.Server.Game.Of<Zones>().Die(game.Hero(), game.Hero().Zone!.Monsters.First());
        });
        game.Until(() => PopupRevival.IsOpen, "the question");
        // A dead hero can still chat.
        var chat = SceneObject.FindAll<HideChatController>().Single().input;
        ShellTest.Press(game, Key.Return);
        Assert.True(chat.Focused && chat.Owner.ActiveInHierarchy);
        chat.Focused = false;
        Assert.Equal(StringFormatKey("UI_Resurrection_InPlace", 5, 5), Game.Text("PopupRevival/btn_here/txt"));
        game.Tap("PopupRevival/btn_here");
        game.Until(() => !GetCurrentPlayer().IsDead() && !PopupRevival.IsOpen, "life");
        game.Until(() => GetMyCharInfo()._myCharSpecificInfo._dailyInstantRevive == 1, "the count");
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void LootNoticesMakeRoomForAFriendRequest()
    {
        using var game = new Game();
        game.Enter();
        MainUIWnd.instance.RefreshGold(5);
        MainUIWnd.instance._askFriendNotify.SetAskFriendNotify(
            new()
            {
                char_id = 5,
                char_info = new() { char_name = "Merle" },
            }
        );
        game.Settle(0.5);
        static float At(string path) => SceneObject.FindActive(path).Transform.Position.X;
        Assert.True(At("mission_msg/txt_msg1") > At("AskFriend/box/btn_reject"));
    }

    [Fact]
    public void AFullPartyIsReadableBesideAFriendRequest()
    {
        using var game = new Game();
        game.Enter();
        var party = ConstParty.GetPartyInfo();
        party.party_id = 1;
        foreach (var (i, name) in ((string[])["Merle", "Tobin", "Silas", "Isla"]).Index())
            party.member_list.Add(
                new()
                {
                    char_id = i + 5,
                    object_id = i + 100_000,
                    name = name,
                    class_id = 1,
                    zone_id = GetCurrentZoneID(),
                    zone_channel_id = GetCurrentChannelId(),
                    coordinate_info = Convert_CoordinateInfo(GetCurrentPlayer().Pos),
                }
            );
        MainUIWnd.instance.GetInChildren<MainUI_QuestTab>().Refresh();
        MainUIWnd.instance._askFriendNotify.SetAskFriendNotify(
            new()
            {
                char_id = 5,
                char_info = new() { char_name = "Merle" },
            }
        );
        game.Settle(1);
        Assert.Empty(Windows.Faults(MainUIWnd.instance.Owner));
    }

    /// <summary>These popups leave the buttons of the main screen free, so a window can be opened while they are open.</summary>
    [Fact]
    public void NoPopupCoversAWindowOpenedFromTheMainScreen()
    {
        using var game = new Game();
        game.Enter();
        foreach (var popup in (string[])["PopupMail", "PopupAdvertise", "PopupChangeform"])
        {
            MainUIWnd.instance.OpenPopup(popup);
            game.Settle(0.6);
            game.Click("btn_bag");
            Assert.True(GameUIWndMgr.instance.IsWindows(eMenuType.Inventory), popup);
            Assert.False(PopupUIMgr.instance.IsOpen(popup), popup);
            GameUIWndMgr.instance.CloseAllWindows();
            game.Settle(0.6);
        }
    }
}
