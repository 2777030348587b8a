/*
 * Plays the settings and help windows through a complete game with its own server. Tests find
 * controls by the names of scene objects, so the window and the tab must be open before a control
 * is looked up. Results are checked where they take effect: in the static options, in the saved
 * preferences, or on the server, whose state is read through its loop.
 */
namespace Vandor.Play.Tests;

/// <summary>Tests of the settings, the help pages, and blocked requests.</summary>
public class SettingsTest
{
    /// <summary>
    /// Gives an empty text while no page is shown, so it can be polled from the start.
    /// </summary>
    static string Page => SceneObject.FindActive("PopupGMNoteWeb/WebView/Scroll/txt_page").Is(out var page) ? page.Get<Label>().Text : "";

    [Fact]
    public void NotesAndWindowsOpenTheirPages()
    {
        // The {0} stands for the root address of the game's web server, as the check of the label
        // below shows.
        using var game = new Game(options => options.Note = "Hello. [url={0}help/en/bag.html]Read[/url]");
        game.Enter();
        game.Tap("btn_note");
        var note = SceneObject.FindActive("PopupGMNoteUI/TXT/ScrollView/txt_message").Get<Label>();
        Assert.Contains($"[url={game.Server.Web.Root}help/en/bag.html]", note.Text);
        game.Server.Options.Note = "";
        // The button has to go by itself once the server's note is empty; nothing in the window is
        // tapped for it.
        game.Until(() => SceneObject.FindActive("btn_note") == null, "the note's end");
        PopupUIMgr.instance.CloseAllPopup();

        // Set before the window opens, so that the help button asks for the Korean page.
        SettingUIOptions._setLanguage = (int)eLanguage.ko;
        GameUIWndMgr.instance.OpenWindow(eMenuType.Inventory, true);
        game.Tap("PopupTopMenu/Top/spr_top_wnd/Help");
        game.Until(() => Page.Contains("가방"), "the page about bags");
        // Every help page that the menu names exists in both languages.
        foreach (
            var address in GExcelTableMgr
                .UISubCategoryTable.arrayData.Select(row => row.HelpPageURL)
                .Where(address => address?.Length > 0)
                .Distinct()
        )
        foreach (var language in (string[])["en", "ko"])
            Assert.True(
                File.Exists(Path.Combine(Resources.ContentFolder, "pages", $"help_{language}_{Path.GetFileName(address)}")),
                $"{address} in {language}"
            );
        // Only web addresses are opened.
        PopupGMNoteWeb.Open("file:///etc/hosts");
        // The page must show the message for a missing page instead of the file's contents.
        game.Until(() => Page == GetLanguageText("UI_Web_Missing"), "a refusal");
        PopupUIMgr.instance.CloseAllPopup();
    }

    /// <summary>
    /// Finds a control below its row. The names of controls repeat from row to row, so the row is
    /// needed, and it has to be active.
    /// </summary>
    static T Control<T>(string row, string control)
        where T : Component
    {
        var found = SceneObject.FindActive(row);
        // Names the missing row, which a null reference in the next line wouldn't.
        Assert.True(found != null, "there is no row " + row);
        return found.Find(control).Get<T>();
    }

    /// <summary>
    /// Changes settings on several tabs and checks each at once, then returns to the title and
    /// loads the saved options over edited ones.
    /// </summary>
    [Fact]
    public void SettingsApplyAtOnceAndAfterARestart()
    {
        using var game = new Game();
        game.Enter();
        MainUIWnd.instance.OpenMenu(eMenuType.Setting);
        game.Until(() => SceneObject.FindActive("Setting_DetectRange") != null, "the settings");
        Control<Slider>("Setting_DetectRange", "slider").Value = 1;
        Control<Toggle>("Setting_IsAutoBattleOnAttacked", "btn_toggle").Set(true);
        Control<Toggle>("Setting_HPPotionAutoRegisterType", "btn_toggle_02").Set(true);
        // The slider runs from 0 to 1, and its upper end gives the character a range of 20.
        Assert.Equal(20, GetMyCharInfo()._detectRange);
        game.Tap("btn_Tab_Graphic");
        Control<Toggle>("Setting_GraphicQualityType", "btn_toggle_00").Set(true);
        // One choice of quality sets several options together, so the other three are checked
        // along with it.
        Assert.Equal(
            (0, 1, false, true),
            (SettingUIOptions._graphicQuality, SettingUIOptions._showViewEffect, SettingUIOptions._isGraphicHDR, SettingUIOptions._isBloom)
        );
        PopupUIMgr.instance.CloseAllPopup();
        game.Tap("btn_Tab_Divice");
        Control<Slider>("Setting_BGMVolume", "slider").Value = 0.25f;
        Assert.Equal(0.25f, SoundMgr.BGMVolume);
        game.Tap("btn_Tab_UI");
        Control<Toggle>("Setting_ChattingDetail", "btn_toggle_03").Set(false);
        // The chat toggles are independent: turning off one channel leaves the world channel on.
        Assert.Equal((true, false), (SettingUIOptions._isOnChatWorld, SettingUIOptions._isOnChatParty));
        game.Tap("Setting_GaugeResourceValue/btn_help");
        Assert.Contains(GetLanguageText("Setting_GaugeResourceValue_Desc"), Game.Text("Popup_tooltip/txt_desc"));
        SettingUIWnd.instance.CloseTooltip();

        // When a shortcut is removed, the following ones move up.
        game.Tap("Setting_Shortcuts/btn_one");
        // The inventory is already in the first slot, so these three fill the second to the
        // fourth.
        foreach (var menu in (string[])["UICategory_Character", "UICategory_Quest", "UICategory_Setting"])
            game.Tap(menu + "/btn_Register");
        // The buttons count from 1 and the slots from 0: deleting button 02 clears
        // _shortkeySlot_01, the character. The quest and the setting then move up and the last
        // slot becomes empty.
        game.Tap("btn_shortKey_02/btn_shortKey_Delete");
        Assert.Equal(
            ["UICategory_Inventory", "UICategory_Quest", "UICategory_Setting", ""],
            [
                SettingUIOptions._shortkeySlot_00,
                SettingUIOptions._shortkeySlot_01,
                SettingUIOptions._shortkeySlot_02,
                SettingUIOptions._shortkeySlot_03,
            ]
        );
        PopupUIMgr.instance.ClosePopup();

        // Blocked requests are sent to the server when the window closes.
        game.Tap("btn_Tab_Social");
        Control<Toggle>("Setting_PartyRequestBlock", "btn_toggle").Set(true);
        game.Tap("PopupTopMenu/Top/spr_top_wnd/btn_back");
        // The refusal travels over the connection, so the test waits for the server's state to
        // change.
        game.Until(
            () => game.Server.Loop.Ask(() => game.Hero().Character.Refuses.Contains(BLOCK_OPTION_TYPE.BLOCK_OPTION_TYPE_INVITE_PARTY)),
            "his refusal"
        );

        // Blocked requests are also sent when the player goes back to the title from the settings.
        MainUIWnd.instance.OpenMenu(eMenuType.Setting);
        game.Tap("btn_Tab_Social");
        Control<Toggle>("Setting_DuelRequestBlock", "btn_toggle").Set(true);
        game.Tap("btn_Tab_Account");
        game.Tap(SettingUIOptions.ACCOUNT_GO_TO_LOGIN + "/btn_one");
        game.Tap("btnYES");
        game.Until(() => LoginUI.instance != null, "the title");
        // The hero has left the world, so the count is read from the accounts. It is 2 because the
        // earlier refusal of parties is kept next to that of duels.
        Assert.Equal(2, game.Server.Loop.Ask(() => game.Server.Accounts.Characters.Single().Refuses.Count));

        // Invalid values in an edited settings file are ignored.
        Assert.Equal(SERVICE_PROVIDER.GUEST, UserInfo.GetProvider("77"));
        // Three kinds of bad values: a text that isn't a number, a choice that doesn't exist, and
        // a volume above 1.
        Preferences.Set("Setting_EffectVolume", "abc");
        Preferences.Set("Setting_FpsLimitType", "9");
        Preferences.Set("Setting_MasterVolume", "7");
        // Changes only the value in memory. Loading must bring back the 0.25 that was saved when
        // the slider moved.
        SettingUIOptions._volume_BGM = 1;
        SettingUIOptions.LoadOptionInfo();
        // The bad values give 1, 3 and 1 for effects, frame limit and main volume. The last two
        // come from the toggles set at the start, where btn_toggle_02 stands for the value 2.
        Assert.Equal(
            (0.25f, 1f, 3, 1f, true, 2),
            (
                SettingUIOptions._volume_BGM,
                SettingUIOptions._volume_Effect,
                SettingUIOptions._limitFramePerSecond,
                SettingUIOptions._volume_Main,
                SettingUIOptions._hitMeAutoBattle,
                SettingUIOptions._hpPotionAutoRegister
            )
        );
    }

    [Fact]
    public void SettingsAreSavedWhenTheGameIsClosed()
    {
        using var game = new Game();
        game.Enter();
        MainUIWnd.instance.OpenMenu(eMenuType.Setting);
        Control<Toggle>("Setting_IsAutoBattleOnAttacked", "btn_toggle").Set(true);
        game.Tap("btn_Tab_Social");
        Control<Toggle>("Setting_DuelRequestBlock", "btn_toggle").Set(true);
        // Ends the game with the settings window still open, so the usual sending on closing the
        // window hasn't happened yet.
        Runtime.End();
        // Checked without a wait: when End returns, the refusal must already have reached the
        // server.
        Assert.Single(game.Server.Loop.Ask(() => game.Server.Accounts.Characters.Single().Refuses));
        Assert.Equal(1, Preferences.GetInt("Setting_IsAutoBattleOnAttacked", 0));
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void ACouponBringsALetterOnce()
    {
        using var game = new Game(options => options.Coupons["WELCOME"] = (24002, 1));
        game.Enter();
        // Enters a code as a player would and waits for the result, which is either a logged line
        // with the key or a label with its translated text. Logged lines stay, so each call needs
        // a result that hasn't come before.
        void Type(string code, string says)
        {
            game.Tap("Setting_Coupon/btn_one");
            game.Settle(0.1);
            game.Platform.Next.Typed.AddRange(code);
            Runtime.Step();
            // Cleared after one step, or the same letters would be typed again in the next one.
            game.Platform.Next.Typed.Clear();
            ShellTest.Press(game, Key.Return);
            game.Until(() => game.Lines.All.Any(line => line.Contains(says)) || Shows(says), says);
        }
        GameUIWndMgr.instance.OpenWindow(eMenuType.Setting, true);
        game.Tap("btn_Tab_Account");
        // Spaces around the code and small letters don't matter: this still matches WELCOME.
        Type(" welcome ", "Setting_Coupon_Success");
        Type("WELCOME", "SVR_ERROR_COUPON_USED");
        Type("NONE", "SVR_ERROR_COUPON_WRONG");
        // Goes past the input field to send a far longer code than the others. The game has to
        // stay usable, as the check after it needs the hero.
        GamePacket.instance.SendReq_SendCoupon(new string('x', 10000));
        game.Settle();
        // Counts after all four attempts, so the used, the wrong and the overlong code must have
        // added nothing.
        Assert.Equal(1, game.Server.Loop.Ask(() => game.Hero().Character.Mail.Count(letter => letter.Item == 24002)));
    }

    /// <summary>
    /// Looks only at labels that are visible through all their parents, so texts left in closed
    /// windows don't count.
    /// </summary>
    static bool Shows(string key) =>
        SceneObject.FindAll<Label>().Any(label => label.Owner.ActiveInHierarchy && label.Text.Contains(GetLanguageText(key)));
}
