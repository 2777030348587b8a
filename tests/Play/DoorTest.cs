using System.Net;

namespace Vandor.Play.Tests;

/// <summary>Tests of everything between the title and the world: regions, terms, accounts, full and closed servers, and the deletion of
/// heroes.</summary>
public class DoorTest
{
    static bool Reads(string text) => SceneObject.FindAll<Label>().Any(label => label.Owner.ActiveInHierarchy && label.Text.Contains(text));

    static void See(Game game, string key) => game.Until(() => Reads(GetLanguageText(key).Split('{')[0]), "the words of " + key);

    static void Type(string path, string text) => SceneObject.FindActive(path).Get<TextInput>().Text = text;

    static void Choose(string path, int index) =>
        SceneObject.FindActive(path).Transform.Children.Where(row => row.Owner.Active).ElementAt(index).Owner.Get<Button>().Tap();

    /// <summary>Opens the title with the terms accepted. Signs in as a new guest if no account is known.</summary>
    static void ToTitle(Game game)
    {
        Preferences.Set("TermsKey", 1);
        Scenes.Load("LoginScene");
        game.Until(() => LoginUI.instance != null && LoginUI.instance.mIsLoginAuth, "signing in");
    }

    static void SignUp(Game game, string id, bool confirmed = true)
    {
        using var browser = new HttpClient();
        var form = new FormUrlEncodedContent([new("id", id), new("password", "a good password")]);
        using var answer = browser.PostAsync(SocialConnect.AddressOf("signup/index.php"), form).GetAwaiter().GetResult();
        Assert.Contains("a member now", answer.Content.ReadAsStringAsync().GetAwaiter().GetResult());
        Assert.NotEqual("", game.Server.Members.Certify(id, "a good password", confirm: false).Token);
        game.Server.Loop.Ask(() => game.Server.Accounts.Realm.Members[^1].Confirmed = confirmed);
    }

    static void OpenAccounts(Game game)
    {
        game.Tap("spr_account_back");
        game.Until(() => SceneObject.FindActive("LinkAccountUI/body") != null, "the accounts");
    }

    static void SignInAs(Game game, string id)
    {
        OpenAccounts(game);
        Choose("LinkAccountUI/body", 0);
        game.Until(() => SceneObject.FindActive("OfficialAccountUI") != null, "the account's fields");
        // A pasted id often contains blanks.
        Type("spr_input_id", id[..2] + " " + id[2..] + "\n");
        Type("spr_input_pw", "a good password");
        game.Tap("btn_login");
    }

    [Fact]
    public void TheQualityChosenAtTheTitleUpdatesTheSwitchForHDR()
    {
        using var game = new Game();
        ToTitle(game);
        game.Until(() => SceneObject.FindActive("btn_hdr") != null, "the switch");
        var isOn = Game.Text("btn_hdr/txt");
        game.Tap("btn_graphic");
        game.Tap("btn_low");
        game.Tap("GraphicSettingUI/OkAndCancel/btn_ok");
        Assert.NotEqual(isOn, Game.Text("btn_hdr/txt"));
        game.Tap("btn_hdr");
        Assert.Equal(isOn, Game.Text("btn_hdr/txt"));
    }

    [Fact]
    public void EscapeSkipsTheIntroWithoutAskingToQuit()
    {
        using var game = new Game();
        Scenes.Load("SplashScene");
        game.Settle(1);
        game.Platform.Next.Held[(int)Key.Escape] = true;
        game.Settle(0.2);
        game.Platform.Next.Held[(int)Key.Escape] = false;
        game.Until(() => LoginUI.instance != null, "the title", 5);
        game.Settle(0.5);
        Assert.Null(SceneObject.FindActive("MsgBox(Clone)"));
    }

    [Fact]
    public void ANewHeroSeesThePrologue()
    {
        using var game = new Game { SeesPrologue = true };
        game.Create("Ash");
        for (var line = 1; line <= 4; line++)
            game.Until(() => Reads(GetLanguageDialogText("D_100_" + line)), "what is read below the film");
        game.Until(() => Globals.isEnteredZone, "the village");
        Assert.False(CharSelectWnd.sPlayPrologue);
    }

    [Fact]
    public void ASessionThatEndsDuringThePrologueIsReported()
    {
        using var game = new Game { SeesPrologue = true };
        game.Create("Ash");
        game.Until(() => Reads(GetLanguageDialogText("D_100_1")), "the film");
        CloseAll(game);
        ReConnectUIMgr.instance.OnClick_BackButton();
        game.Return();
    }

    static void CloseAll(Game game) =>
        game.Server.Loop.Ask(() =>
        {
            foreach (var session in game.Server.Game.Wire.Sessions)
                session.Close();
            return 0;
        });

    [Fact]
    public void ANewPlayerChoosesRegionAccountAndServer()
    {
        using var game = new Game();
        Deployment.Set("home", "0");
        game.Server.Options.AsksConsent = true;
        Scenes.Load("LoginScene");
        game.Tap("SelectNationUI/btn_close");
        game.Tap("WebviewUI/btn_close");
        game.Tap("btn_left");
        game.Tap("btn_right");
        game.Tap("btnOK");
        game.Tap("LinkAccountUI/btn_close");
        // The client signs in while this page is still open.
        game.Until(() => LoginUI.instance.mIsLoginAuth, "signing in");
        Assert.Equal((int)SonMgr.CheckDevicePerformance(), SettingUIOptions._graphicQuality);
        game.Until(() => SceneObject.FindActive("ServerListSlot") != null, "the recommended servers");
        Choose("ScrollView/Table", 0);
        Assert.Equal("row_on", SceneObject.FindActive("ServerListSlot").Get<Sprite>().SpriteName);
        game.Tap("SelectGameServerUI/btn_ok");
        game.Tap("touchScreen");
        game.Until(() => SceneObject.FindActive("BackCollider") != null, "the scene of a class");
        ReConnectUIMgr.instance.OnClick_BackButton();
        game.Until(() => SceneObject.FindActive("input_nickname") != null, "a place for the name", seconds: 0.3);
        var name = SceneObject.FindActive("input_nickname").Get<TextInput>();
        // The first Enter presses the button that creates the hero. The second one closes the message about the name, once it could be
        // read, and the player can type on.
        (name.Text, name.Focused) = ("1", true);
        ShellTest.Press(game, Key.Return);
        See(game, "UI_Char_NameRule");
        Assert.False(name.Focused);
        game.Settle(0.6);
        ShellTest.Press(game, Key.Return);
        game.Until(() => name.Focused, "the name again");
        name.Focused = false;
        game.Settle(0.1);
        ReConnectUIMgr.instance.OnClick_BackButton();
        See(game, "UI_Common_Back_Beginning_Screen_Desc");
        Assert.Equal(SERVICE_PROVIDER.GUEST, UserDataMgr.myUserInfo.SelectProvide);
        // The account's number must not appear in the preferences or in the log.
        Assert.DoesNotContain(UserDataMgr.myUserInfo.AccountID, File.ReadAllText(Path.Combine(Device.DataFolder, "preferences.txt")));
        Assert.DoesNotContain(UserDataMgr.myUserInfo.AccountID, string.Join('\n', game.Lines.All));
        Assert.DoesNotContain(game.Lines.All, static line => line.Contains("Exception"));
    }

    [Fact]
    public void AGuestLinksAnAccountAndAnotherGuestFindsItsHeroes()
    {
        using var game = new Game();
        SignUp(game, "Tester1", confirmed: false);
        ToTitle(game);
        var first = UserDataMgr.myUserInfo.AccountID;
        game.Server.Loop.Ask(() => game.Server.Accounts.Find(first)!.Characters)
            .Add(
                new Character
                {
                    Id = 7,
                    Name = "Rowan",
                    Class = 1,
                    LastLogout = GameServer.Stamp - 7200,
                }
            );
        SignInAs(game, "tester1");
        See(game, "KXEM0003");
        game.Tap("btnYES");
        game.Until(() => UserDataMgr.myUserInfo.SelectProvide == SERVICE_PROVIDER.TOLEN, "the link");
        Assert.Equal((first, ""), (UserDataMgr.myUserInfo.AccountID, LinkData.Guest));
        Assert.Equal(0, LoginUI.IsActiveUICount(isScene: false));

        // After signing out, the next player here is a new guest. When he signs in to the same account, its heroes are offered to him.
        LinkData.SignOut();
        LoginUI.BeginAnew();
        game.Until(
            () =>
                LoginUI.instance != null
                && LoginUI.instance.mIsLoginAuth
                && UserDataMgr.myUserInfo.AccountID is { Length: > 0 } now
                && now != first,
            "a new guest"
        );
        var second = UserDataMgr.myUserInfo.AccountID;
        SignInAs(game, "Tester1");
        game.Until(() => Reads("Rowan"), "the other account");
        Assert.Equal(1, LoginUI.IsActiveUICount(isScene: false));
        game.Tap("btn_confirm");
        game.Tap("btnYES");
        game.Until(() => UserDataMgr.myUserInfo.AccountID == first, "the old heroes");

        // At the next start the saved password gets a new token, without typing.
        ToTitle(game);
        Assert.Equal((SERVICE_PROVIDER.TOLEN, first), (UserDataMgr.myUserInfo.SelectProvide, UserDataMgr.myUserInfo.AccountID));
        var open = File.ReadAllText(Path.Combine(Device.DataFolder, "preferences.txt")) + string.Join('\n', game.Lines.All);
        foreach (var secret in new[] { first, LinkData.Password, LinkData.GetToken(SERVICE_PROVIDER.TOLEN) })
        {
            Assert.NotEmpty(secret);
            Assert.DoesNotContain(secret, open);
        }

        // The row for guests leads back to the second guest, whose heroes would be lost if the linked account took his place.
        OpenAccounts(game);
        Choose("LinkAccountUI/body", 3);
        game.Tap("btnYES");
        Assert.Equal(second, NextAccount(game, first));
    }

    /// <summary>A guest's number is the only key to his heroes, so nothing that he clicks while the gate doesn't answer may delete
    /// it.</summary>
    [Theory]
    [InlineData("closes the accounts")]
    [InlineData("chooses the guest")]
    [InlineData("signs in as a member")]
    public void AGuestKeepsHisAccountIfTheGateDoesNotAnswer(string what)
    {
        using var game = new Game();
        SignUp(game, "Tester1");
        ToTitle(game);
        var (guest, gate) = (UserDataMgr.myUserInfo.AccountID, Deployment.GateAddress);
        Deployment.Set("gate.address", "http://127.0.0.1:9/?data={0}");
        Scenes.Load("LoginScene");
        void Decline()
        {
            See(game, "SystemMsgBox_ConnectFailed_Desc");
            game.Tap("btnNO");
        }
        Decline();
        if (what == "signs in as a member")
        {
            SignInAs(game, "Tester1");
            Decline();
        }
        OpenAccounts(game);
        if (what == "chooses the guest")
            Choose("LinkAccountUI/body", 3);
        else
            game.Tap("LinkAccountUI/btn_close");
        Decline();
        Deployment.Set("gate.address", gate);
        game.Tap("touchScreen");
        game.Until(() => LoginUI.instance.mIsLoginAuth, "signing in");
        Assert.Equal((SERVICE_PROVIDER.GUEST, guest), (UserDataMgr.myUserInfo.SelectProvide, UserDataMgr.myUserInfo.AccountID));
    }

    [Fact]
    public void AfterARefusalAllButtonsStillWork()
    {
        using var game = new Game();
        ToTitle(game);
        var guest = UserDataMgr.myUserInfo.AccountID;
        OpenAccounts(game);
        ((LinkAccountUI)LoginUI.GetUI("LinkAccountUI")).SignedIn(SERVICE_PROVIDER.TOLEN, "Somebody", "made up");
        game.Until(() => SceneObject.FindActive("btnOK") != null, "the refusal");
        game.Tap("btnOK");
        game.Tap("LinkAccountUI/btn_close");
        game.Tap("touchScreen");
        game.Until(() => CharSelectWnd.instance != null, "the heroes");

        // A player who hasn't typed a name is told why nothing happens.
        game.Tap("BackCollider");
        game.Until(() => SceneObject.FindActive("btn_create_char") != null, "the making of a hero");
        game.Settle(2);
        game.Click("btn_create_char");
        See(game, "UI_Char_NameRule");
        // A forbidden name that consists of allowed letters.
        SceneObject.FindActive("input_nickname").Get<TextInput>().Text = "Admin";
        game.Click("btn_create_char");
        See(game, "SVR_ERROR_CHAR_WRONG_NAME");

        // The account's token and password are wrong, so the player becomes the guest again that he was before.
        LinkData.Adopt(SERVICE_PROVIDER.TOLEN, guest, "Somebody", "made up");
        LinkData.Password = "forgotten";
        Scenes.Load("LoginScene");
        foreach (var refusal in (string[])["KXEM0004", "SVR_ERROR_AUTH_WRONG_SERIVCE_TOKEN"])
        {
            See(game, refusal);
            game.Tap("btnOK");
        }
        game.Until(() => SceneObject.FindActive("LinkAccountUI/body") != null, "the accounts");
        Choose("LinkAccountUI/body", 3);
        game.Until(() => LoginUI.instance.mIsLoginAuth, "signing in");
        Assert.Equal((SERVICE_PROVIDER.GUEST, guest), (UserDataMgr.myUserInfo.SelectProvide, UserDataMgr.myUserInfo.AccountID));
    }

    [Fact]
    public void AHeroRefusedWhenEnteringIsKeptAndToldWhy()
    {
        using var game = new Game(static options => options.Born = static hero => hero.BlockedUntil = GameServer.Stamp + 100);
        ToTitle(game);
        game.Tap("touchScreen");
        game.Until(static () => Globals._eSceneType == Globals.eSCENE_TYPE.PATCH_SCENE, "the patch");
        UserDataMgr.myUserInfo.AccessToken = "made up";
        See(game, "SVR_ERROR_AUTH_WRONG_ACCESS_TOKEN");
        game.Settle(35);
        game.Tap("btnOK");
        game.Until(static () => LoginUI.instance != null, "the title");

        game.Tap("touchScreen");
        game.Make("Ash");
        See(game, "SVR_ERROR_AUTH_BLOCK_CHARACTER");
        game.Tap("btnOK");
        game.Until(static () => SceneObject.FindActive("SLOT_PLAYER") != null && Reads("Ash"), "the hero who was made");
        Assert.False(CharSelectWnd.sPlayPrologue);
        game.Settle(100);
        game.Tap("btn_world_enter");
        game.Arrive(10);

        // The same refusal is shown when the client signs in again by itself.
        game.Hero().Character.BlockedUntil = GameServer.Stamp + 100;
        CloseAll(game);
        game.Tap("btnOK");
        game.Until(() => Reads(GetLanguageText("SVR_ERROR_AUTH_BLOCK_CHARACTER")), "the reason", 20);
        game.Tap("btnOK");
        game.Until(static () => LoginUI.instance != null, "the title");
    }

    /// <summary>Waits until the title has signed in with another account than the known one, and returns its id.</summary>
    static string NextAccount(Game game, string known)
    {
        game.Until(
            () =>
                LoginUI.instance != null
                && LoginUI.instance.mIsLoginAuth
                && UserDataMgr.myUserInfo.AccountID is { Length: > 0 } now
                && now != known,
            "another account"
        );
        return UserDataMgr.myUserInfo.AccountID;
    }

    [Fact]
    public void EachServerHasItsOwnGuestAccount()
    {
        using var game = new Game();
        ToTitle(game);
        var guests = new List<string> { UserDataMgr.myUserInfo.AccountID };
        foreach (var home in (string[])["0", "1", "0"])
        {
            Deployment.Set("home", home);
            Scenes.Load("LoginScene");
            if (guests.Count == 1)
                game.Tap("LinkAccountUI/btn_close");
            guests.Add(NextAccount(game, guests[^1]));
        }
        Assert.Equal(guests[..2], guests[2..]);
    }

    /// <summary>Goes to the title of this machine's server or of another one, and returns the account that signs in. The player agrees to
    /// a new guest whenever he is asked.</summary>
    static string GuestAt(Game game, bool isHome)
    {
        Deployment.Set("home", isHome ? "1" : "0");
        Preferences.Set("TermsKey", 1);
        var before = LoginUI.instance;
        Scenes.Load("LoginScene");
        game.Until(
            () =>
            {
                Game.Press("LinkAccountUI/btn_close");
                Game.Press("btnYES");
                return LoginUI.instance != null && !ReferenceEquals(LoginUI.instance, before) && LoginUI.instance.mIsLoginAuth;
            },
            "signing in",
            30
        );
        return UserDataMgr.myUserInfo.AccountID;
    }

    /// <summary>Does the same to the sign-in as deleting the file of preferences.</summary>
    static void LosePreferences()
    {
        foreach (var line in File.ReadAllLines(Path.Combine(Device.DataFolder, "preferences.txt")))
            Preferences.Delete(line.Split('=')[0]);
    }

    [Theory, InlineData(true), InlineData(false)]
    public void LostPreferencesLoseNoGuest(bool startsAtHome)
    {
        using var game = new Game();
        var (home, away) = (GuestAt(game, isHome: true), GuestAt(game, isHome: false));
        LosePreferences();
        GuestAt(game, startsAtHome);
        Assert.Equal((home, away), (GuestAt(game, isHome: true), GuestAt(game, isHome: false)));
    }

    /// <summary>Older versions stored one guest without saying of which server, and later a second one under the other server's
    /// name.</summary>
    [Theory, InlineData(true, false), InlineData(false, false), InlineData(true, true), InlineData(false, true)]
    public void TheGuestsOfOlderVersionsAreKept(bool wasAtHome, bool hasSecond)
    {
        using var game = new Game();
        var accounts = game.Server.Accounts;
        var (first, second) = (game.Server.Loop.Ask(accounts.Create), game.Server.Loop.Ask(accounts.Create));
        var key = $"{ZekoSessionMgr._Nation}_GuestAccountKey";
        Secrets.Set(key, first.Id);
        Secrets.Set(UserInfo.KeyAccount, first.Id);
        if (hasSecond)
            Secrets.Set(key + (wasAtHome ? "_away" : "_home"), second.Id);

        // The first start after the update goes to the other server. One server plays both here, so it refuses the account meanwhile.
        game.Server.Loop.Do(() => game.Server.Providers.Bind(first, "Elsewhere"));
        var other = GuestAt(game, !wasAtHome);
        game.Server.Loop.Do(() => game.Server.Providers.Bind(first, ""));
        Assert.Equal(hasSecond, other == second.Id);
        Assert.Equal((first.Id, other), (GuestAt(game, wasAtHome), GuestAt(game, !wasAtHome)));
    }

    /// <summary>Older versions stored one guest for each host.</summary>
    [Fact]
    public void ServersOnOneHostHaveTheirOwnGuests()
    {
        using var game = new Game();
        static string At(int port)
        {
            Deployment.Set("gate.address", $"http://example.com:{port}/?data={{0}}");
            LinkData.SignOutIfServerChanged();
            return LinkData.Guest;
        }
        Deployment.Set("home", "0");
        Secrets.Set($"{ZekoSessionMgr._Nation}_GuestAccountKey_example.com", "first");
        Preferences.Set("AccountPlace", "example.com");
        LinkData.Password = "a good password";
        LinkData.Guest = At(1);
        Assert.Equal("a good password", LinkData.Password);
        At(2);
        Assert.Equal("", LinkData.Password);
        LinkData.Guest = "second";
        Assert.Equal(("first", "second"), (At(1), At(2)));
        // The second server's gate has moved.
        Assert.Equal("second", At(3));
    }

    [Fact]
    public void ALinkedAccountIsNoGuestsUntilItsLinkIsRemoved()
    {
        using var game = new Game();
        SignUp(game, "Tester1");
        LoginUI.SetNation(GameServiceNation.KR);
        var linked = GuestAt(game, isHome: true);
        // The guest of a closed region goes on in the global one, so both have his key.
        game.Server.Options.ClosedNations = ["KR"];
        Assert.Equal(linked, GuestAt(game, isHome: true));
        SignInAs(game, "Tester1");
        game.Until(() => UserDataMgr.myUserInfo.SelectProvide == SERVICE_PROVIDER.TOLEN, "the link");
        Assert.DoesNotContain(File.ReadAllLines(Path.Combine(Device.DataFolder, "secrets.txt")), line => line.Contains("GuestAccountKey"));

        // A copy of the data folder still has the key.
        LinkData.SignOut();
        LinkData.Guest = linked;
        Scenes.Load("LoginScene");
        See(game, "UI_Login_NewGuestAsk");
        game.Tap("btnNO");

        SignInAs(game, "Tester1");
        game.Until(() => LoginUI.instance.mIsLoginAuth, "signing in");
        OpenAccounts(game);
        Choose("LinkAccountUI/body", 3);
        game.Tap("btnYES");
        game.Until(() => UserDataMgr.myUserInfo.SelectProvide == SERVICE_PROVIDER.GUEST, "the end of the link");
        Assert.Equal(linked, GuestAt(game, isHome: true));
    }

    /// <summary>The title of another client, where the guest is signed in already, leads into the account only with the password.</summary>
    [Fact]
    public void LinkingAnAccountEndsItsSignInAtOtherTitles()
    {
        using var game = new Game();
        SignUp(game, "Tester1");
        var guest = GuestAt(game, isHome: true);
        using var linker = new Companion(game, guest);
        linker.Say(
            new PACKET_REQ_LINK_PROVIDER_GAME
            {
                provider_info = new()
                {
                    service_provider = SERVICE_PROVIDER.TOLEN,
                    service_id = "Tester1",
                    service_token = game.Server.Members.Certify("Tester1", "a good password", confirm: false).Token,
                },
            }
        );
        Assert.Equal(0, linker.Hear<PACKET_ACK_LINK_PROVIDER_GAME>().result);
        See(game, "SystemMsgBox_SessionClosed_Title");
        game.Tap("btnOK");
        See(game, "UI_Login_NewGuestAsk");
        Assert.True(linker.IsIn);
    }

    [Fact]
    public void ALinkWhoseAnswerWasLostIsFoundAtTheNextStart()
    {
        using var game = new Game();
        SignUp(game, "Tester1");
        var guest = GuestAt(game, isHome: true);
        LinkData.Password = "a good password";
        game.Server.Loop.Do(() => game.Server.Providers.Bind(game.Server.Accounts.Find(guest), "Tester1"));
        Assert.Equal((guest, SERVICE_PROVIDER.TOLEN), (GuestAt(game, isHome: true), UserDataMgr.myUserInfo.SelectProvide));
    }

    [Fact]
    public void EachRegionHasItsOwnGuestAccount()
    {
        using var game = new Game();
        game.Enter();
        var first = UserDataMgr.myUserInfo.AccountID;
        ReConnectUIMgr.instance.LoginSceneChange();
        NextAccount(game, "");
        var guests = new List<string> { first };
        foreach (var region in (int[])[1, 0, 1])
        {
            game.Tap("btn_nation_setting");
            Choose("SelectNationUI/body/grid", region);
            game.Tap("btnYES");
            guests.Add(NextAccount(game, guests[^1]));
        }
        Assert.Equal(guests[..2], guests[2..]);

        // When a region closes, its guest must not replace the one of the global region.
        game.Server.Options.ClosedNations = [ZekoSessionMgr._Nation.ToString()];
        Scenes.Load("LoginScene");
        Assert.Equal(first, NextAccount(game, guests[1]));

        game.Return();
        PopupDeleteAccount.Open();
        Type("PopupDeleteAccount/Input", Game.Text("PopupDeleteAccount/TEXT/txt_rnd"));
        game.Tap("PopupDeleteAccount/btn_ok");
        See(game, "GameMsgNotice_AccountDeleteSuccess");
        game.Tap("btnOK");
        NextAccount(game, first);
        Assert.Null(game.Server.Loop.Ask(() => game.Server.Accounts.Find(first)));
    }

    [Fact]
    public void AFullServerHasAQueueAndAClosedOneSaysSo()
    {
        using var game = new Game();
        ToTitle(game);
        void Take(int group, int row)
        {
            game.Tap("spr_server_back");
            game.Until(() => SceneObject.FindActive("TabBtnList") != null, "the servers");
            Choose("TabBtnList", group);
            Choose("ScrollView/Table", row);
            game.Tap("SelectGameServerUI/btn_ok");
            game.Tap("touchScreen");
        }
        Take(2, 1);
        See(game, "SVR_ERROR_AUTH_CLOSED_SERVER");
        game.Tap("btnOK");
        Take(2, 0);
        See(game, "UI_LogIn_ServerState_CrowdWaitLine");
        game.Tap("btn_cancel");
        game.Tap("touchScreen");
        game.Until(() => CharSelectWnd.instance != null, "the heroes, after the line");
    }

    /// <summary>A player without a last server is taken to the one with his heroes, however fast he clicks.</summary>
    [Fact]
    public void WithASlowConnectionTheServerWithTheHeroesIsFound()
    {
        using var game = new Game();
        ToTitle(game);
        var heroes = game.Server.Loop.Ask(() => game.Server.Accounts.Find(UserDataMgr.myUserInfo.AccountID)!.Characters);
        heroes.Add(
            new Character
            {
                Id = 7,
                Name = "Rowan",
                Class = 1,
                Server = 2,
                LastLogout = GameServer.Stamp,
            }
        );
        game.Server.Login.Wire.Lag = 1;
        ToTitle(game);
        game.Tap("touchScreen");
        game.Settle(0.2);
        // The server can't be changed while the client connects to it.
        game.Tap("spr_server_back");
        Assert.Null(SceneObject.FindActive("SelectGameServerUI"));
        game.Until(() => CharSelectWnd.instance != null, "the heroes");
        game.Until(() => Reads("Rowan"), "the hero on the second server", 10);
    }

    [Theory]
    [InlineData("qa", false, "UI_login_OldversionUpdate")]
    [InlineData("live", false, "UI_LogIn_System_Store")]
    [InlineData("error", true, "UI_LogIn_System_Store")]
    public void AnOldVersionIsToldWhereToGo(string service, bool known, string words)
    {
        using var game = new Game(options =>
        {
            options.Service = service;
            if (!known)
                options.Versions = ["9.9.9"];
        });
        Scenes.Load("LoginScene");
        See(game, words);
    }

    /// <summary>If the gate's answer can't be used, the title says so and tries again.</summary>
    [Fact]
    public void InvalidAnswersOfTheGateAreReportedAndRetried()
    {
        using var game = new Game();
        string[] records =
        [
            "null",
            "{}",
            "[]",
            "{'info':null}",
            "{'service':'live','info':{'version':null,'login_server_port':1}}",
            // This one is valid: a version that isn't listed needs no server.
            "{'service':'live','info':{'version':['9.9.9']}}",
        ];
        string[] bodies =
        [
            "",
            "null",
            "[]",
            "words",
            "{'data':null}",
            "{'data':'AAAA'}",
            .. records.Select(record => $"{{'data':'{Globals.Encription(record.Replace('\'', '"'))}'}}"),
        ];
        var asked = 0;
        using var probe = new System.Net.Sockets.TcpListener(IPAddress.Loopback, 0);
        probe.Start();
        var address = $"http://{probe.LocalEndpoint}/";
        probe.Stop();
        using var gate = new HttpListener { Prefixes = { address } };
        gate.Start();
        _ = Task.Run(() =>
        {
            while (true)
            {
                var body = gate.GetContext().Response;
                body.Close(System.Text.Encoding.UTF8.GetBytes(bodies[asked++].Replace('\'', '"')), willBlock: true);
            }
        });
        var real = Deployment.GateAddress;
        Deployment.Set("gate.address", address + "?data={0}");
        Preferences.Set("TermsKey", 1);
        Scenes.Load("LoginScene");
        for (var i = 1; i < bodies.Length; i++)
        {
            See(game, "UI_Login_WrongGateAnswer");
            Assert.Equal(i, asked);
            if (i == bodies.Length - 1)
                Deployment.Set("gate.address", real);
            game.Tap("btnYES");
            game.Settle(0.5);
        }
        game.Until(() => LoginUI.instance.mIsLoginAuth, "signing in");
        Deployment.Set("gate.address", address + "?data={0}");
        Scenes.Load("LoginScene");
        See(game, "UI_LogIn_System_Store");
    }

    [Theory]
    [InlineData("gate.address", "here", "a web address")]
    [InlineData("gate.key", "short", "16, 24 or 32 letters")]
    [InlineData("gate.vector", "zz", "32 hexadecimal characters")]
    [InlineData("server.publickey", "0123", "64 hexadecimal characters")]
    public void AnInvalidSettingIsNamedAndCanBeCorrected(string name, string wrong, string form)
    {
        using var game = new Game();
        var right = name switch
        {
            "gate.address" => Deployment.GateAddress,
            "gate.key" => Deployment.GateKey,
            "gate.vector" => Deployment.GateVector,
            _ => Deployment.ServerPublicKey,
        };
        Deployment.Set(name, wrong);
        Preferences.Set("TermsKey", 1);
        Scenes.Load("LoginScene");
        game.Until(() => Reads($"{name}: it has to be {form}"), "what is wrong");
        game.Tap("btnNO");
        Deployment.Set(name, right);
        game.Tap("touchScreen");
        game.Until(() => LoginUI.instance.mIsLoginAuth, "signing in");
    }

    [Fact]
    public void MaintenanceIsShownWithoutAReasonAndWithInvalidTimes()
    {
        using var game = new Game();
        ToTitle(game);
        GUtilCore
            .GetChild<InspectUI>(LoginUI.instance.Owner, "Center/InspectUI")
            .SetData(
                new Maintance
                {
                    server_state_text = null,
                    server_state_time_begin = null,
                    server_state_time_end = "9999/99/99",
                    server_state_utc = int.MaxValue,
                }
            );
        game.Settle();
        Assert.Equal(GetLanguageText("UI_login_InspectionTime"), SceneObject.FindActive("txt_desc_time").Get<Label>().Text);
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void AfterMaintenanceAClickSignsInAndAClosedRegionIsReplaced()
    {
        using var game = new Game(options => options.ClosedNations = ["KR", "", "Nowhere"]);
        LoginUI.SetNation(GameServiceNation.KR);
        game.Server.Options.Maintenance = (0, GameServer.Stamp);
        GameServer.Ahead = -600;
        Preferences.Set("TermsKey", 1);
        Scenes.Load("LoginScene");
        See(game, "UI_login_InspectionTime");
        Assert.Equal(GameServiceNation.Global, ZekoSessionMgr._Nation);
        GameServer.Ahead = 0;
        game.Tap("btn_connect_gate");
        game.Until(() => LoginUI.instance != null && LoginUI.instance.mIsLoginAuth, "signing in");
    }

    [Fact]
    public void NewHeroesCannotBeDeletedForADayAndMarkedOnesNeedANewName()
    {
        using var game = new Game();
        ToTitle(game);
        var id = UserDataMgr.myUserInfo.AccountID;
        var heroes = game.Server.Loop.Ask(() => game.Server.Accounts.Find(id)!.Characters);
        foreach (var (number, name, age) in ((int, string, int)[])[(1, "Old", 100_000), (2, "Young", 60), (3, "Ana#3", 30)])
            heroes.Add(
                new Character
                {
                    Id = number,
                    Name = name,
                    Class = 1,
                    Zone = 10,
                    Created = GameServer.Stamp - age,
                }
            );
        game.Tap("touchScreen");
        game.Until(() => CharSelectWnd.instance != null && SceneObject.FindActive("SLOT_PLAYER") != null, "the heroes");
        void Delete(int row, string typed)
        {
            Choose("SLOT_PLAYER/LEFT/UITable", row);
            game.Tap("btn_char_delete");
            Type("Delete/input_nickname", typed);
            game.Tap("Delete/btn_ok");
        }
        Delete(1, "young");
        See(game, "UI_CharacterSelection_Delete_WrongName");
        game.Tap("btnOK");
        Delete(1, "Young");
        game.Until(() => Reads("23 h 59 min"), "the time that is left");
        game.Until(() => Reads("23 h 58 min"), "less time", 70);
        Delete(0, "Old");
        game.Until(() => UserDataMgr.myUserInfo.entryCharInfoList.Count == 2, "the old one's end");

        Choose("SLOT_PLAYER/LEFT/UITable", 1);
        game.Tap("btn_world_enter");
        game.Until(() => SceneObject.FindActive("Rename") != null, "the question for a name");
        // The deleted hero's name is free again.
        Type("Rename/input_nickname", "Young");
        game.Tap("Rename/btn_ok");
        game.Until(() => UserDataMgr.myUserInfo.entryCharInfoList.TrueForAll(hero => hero.name == "Young"), "the new name");
        game.Tap("btn_world_enter");
        Assert.False(SceneObject.FindActive("btn_char_delete").Get<Button>().Interactable);

        GameServer.Ahead = 86_400;
        game.Until(() => game.Server.Loop.Ask(() => heroes.Count) == 1, "the end of the young one");
    }

    [Theory, InlineData(false), InlineData(true)]
    public void ALoginFromASecondClientEndsTheFirstSession(bool isCut)
    {
        using var game = new Game();
        game.Enter();
        var account = UserDataMgr.myUserInfo.AccountID;
        if (isCut)
            game.Server.Game.Wire.CutAll();
        using var other = new Companion(game, account);
        game.Until(() => Reads(GetLanguageText("SystemMsgBox_SessionClosed_Title")), "the notice");
        game.Tap("btnOK");
        game.Until(() => LoginUI.instance != null, "the title");
        Assert.True(other.IsIn);
    }

    [Fact]
    public void AnExpiredTokenIsRenewedAndTheGuestsNumberIsKept()
    {
        using var game = new Game();
        SignUp(game, "Tester1");
        ToTitle(game);
        var guest = UserDataMgr.myUserInfo.AccountID;
        SignInAs(game, "Tester1");
        game.Until(() => UserDataMgr.myUserInfo.SelectProvide == SERVICE_PROVIDER.TOLEN, "the link");
        Preferences.Set("TermsKey", 0);
        game.Enter();
        game.Server.Loop.Advance(4000);
        CloseAll(game);
        See(game, "SystemMsgBox_SessionClosed_Title");
        Globals.isEnteredZone = false;
        game.Tap("btnOK");
        game.Until(() => Globals.isEnteredZone, "the village again");
        Assert.Equal(guest, UserDataMgr.myUserInfo.AccountID);

        LinkData.Guest = "another";
        GamePacket.instance.SendReq_Delete_Provider_Game();
        See(game, "GameMsgNotice_AccountDeleteSuccess");
        Assert.Equal("another", LinkData.Guest);
    }

    /// <summary>A damaged download is noticed, and fetched again if the player agrees.</summary>
    [Theory, InlineData("btnYES"), InlineData("btnNO")]
    public void DamagedTablesAreReportedAndFetchedAgain(string answer)
    {
        using var game = new Game();
        // Damage from before the start is found while the title loads. This test damages the file after that.
        ToTitle(game);
        var bundle = Path.Combine(Directory.CreateDirectory(Resources.DownloadFolder).FullName, GExcelTableMgr.DataBundle);
        var bytes = File.ReadAllBytes(Path.Combine(Resources.ContentFolder, "bundles", GExcelTableMgr.DataBundle));
        bytes.AsSpan(bytes.Length / 2, 100).Clear();
        File.WriteAllBytes(bundle, bytes);
        File.WriteAllLines(
            Path.Combine(Resources.DownloadFolder, "..", "caching.txt"),
            game.Server.Patches.List.Split("\r\n")
                .Select(line => line.Split(','))
                .Where(line => line.Length == 3)
                .Select(line => $"{line[0]},{line[2]}")
        );
        game.Tap("touchScreen");
        See(game, "UI_Patch_Damaged");
        // The loading picture is shown even if nothing is downloaded.
        Assert.True(SceneObject.FindAny<PatchPage>().IsShowing);
        game.Tap(answer);
        game.Until(() => CharSelectWnd.instance != null, "the heroes");
        Assert.Equal(answer == "btnYES", GExcelTableMgr.Failures.Count == 0);
    }

    // Requests of a client that hasn't signed in, all of which must be refused.
    [Fact]
    public void RequestsWithoutALoginAreRefused()
    {
        using var game = new Game();
        SignUp(game, "Victim");
        var victim = game.Server.Loop.Ask(() =>
        {
            var account = game.Server.Accounts.Create();
            game.Server.Providers.Bind(account, "Victim");
            return account;
        });
        using var thief = new Companion(game, "Thief", 1);
        var claim = new SERVICE_PROVIDER_INFO
        {
            service_provider = SERVICE_PROVIDER.TOLEN,
            service_id = "Victim",
            service_token = "made up",
        };
        thief.Say(new PACKET_REQ_LINK_PROVIDER_GAME { provider_info = claim });
        Assert.NotEqual(0, thief.Hear<PACKET_ACK_LINK_PROVIDER_GAME>().result);
        thief.Say(new PACKET_REQ_SELECT_PROVIDER_GAME { select_provider = claim });
        var answer = thief.Hear<PACKET_ACK_SELECT_PROVIDER_GAME>();
        Assert.NotEqual(0, answer.result);
        Assert.True(string.IsNullOrEmpty(answer.account_id));
        thief.Say(new PACKET_REQ_OVERWRITE_PROVIDER_GAME { select_provider = claim });
        Assert.NotEqual(0, thief.Hear<PACKET_ACK_OVERWRITE_PROVIDER_GAME>().result);
        Assert.Equal("Victim", victim.Member);

        using var web = new HttpClient { BaseAddress = new Uri(game.Server.Web.Root) };
        HttpStatusCode Ask(string path, string body = null)
        {
            try
            {
                return (body == null ? web.GetAsync(path) : web.PostAsync(path, new StringContent(body)))
                    .GetAwaiter()
                    .GetResult()
                    .StatusCode;
            }
            catch (HttpRequestException error) when (error.InnerException is IOException && body != null)
            {
                // The server closed the connection before the whole body was sent.
                return HttpStatusCode.RequestEntityTooLarge;
            }
        }
        Assert.Equal(HttpStatusCode.BadRequest, Ask("gate/GateService?data=" + new string('a', 100_000 / 8)));
        Assert.Equal(HttpStatusCode.RequestEntityTooLarge, Ask("en/tolen/signup/index.php", new string('a', 1_000_000)));
        Assert.Equal(HttpStatusCode.NotFound, Ask("web/..%2f..%2fserver%2fzone_10"));
        for (var i = 0; i < 5; i++)
            Assert.Equal(Members.Wrong, game.Server.Members.Certify("Victim", "wrong" + i, confirm: false).Error);
        Assert.Equal(Members.TooOften, game.Server.Members.Certify("Victim", "a good password", confirm: false).Error);
    }

    [Fact]
    public void TheStoreTakesNoMoneyAndDeliversOnce()
    {
        using var game = new Game();
        game.Enter();
        var offered = GExcelTableMgr.GoodsTable.TryGetData(9901);
        InappMgr.instance.purhcaseProduct(offered);
        See(game, "UI_Store_Free");
        game.Tap("btnYES");
        game.Until(() => ConstItem.GetCurrency(eCurrencyType.Currency_GoldTolen) == 100, "the Tolens");
        var order = game.Server.Loop.Ask(() => game.Server.Accounts.Realm.Orders.Single());
        game.Until(() => order.Consumed, "the end of the purchase");

        // A proof of payment can't be used twice, nor for more expensive goods.
        foreach (var goods in new[] { 9901, 9903 })
            GamePacket.instance.SendReq_PurchaseGoogle(new() { service_id = "me" }, goods, "vandor", "", order.Token, order.Id);
        See(game, "SVR_ERROR_RECEIPT_USED");
        Assert.Equal(100, ConstItem.GetCurrency(eCurrencyType.Currency_GoldTolen));
    }

    [Fact]
    public void AnAdvertIsRewardedOnceAndThenHasAWaitingTime()
    {
        using var game = new Game();
        game.Enter();
        var had = ConstItem.GetCurrency(eCurrencyType.Currency_BlueTolen);
        game.Tap("btn_advert");
        game.Tap("PopupAdvertise/list/advert/btn_view");
        game.Tap("PopupFilm/btn_close");
        game.Tap("PopupAdvertise/list/advert/btn_view");
        game.Until(() => ConstItem.GetCurrency(eCurrencyType.Currency_BlueTolen) == had + 5, "the gift", 30);
        Assert.False(AdMobMgr.instance._AdvertiseNetInfo[0].IsReady);
        GamePacket.instance.SendReq_RewardAds(1);
        See(game, "SVR_ERROR_ITEM_NOT_PURCHASE_LIMIT");
        Assert.Equal(had + 5, ConstItem.GetCurrency(eCurrencyType.Currency_BlueTolen));
    }

    /// <summary>Wherever the connection breaks between the title and the village, a player who keeps clicking gets in. Either all
    /// connections break while he waits, or one breaks in the middle of a packet.</summary>
    [Fact]
    public void ADisconnectWhileEnteringKeepsNobodyOut()
    {
        using var game = new Game();
        game.Enter();
        var isLong = Environment.GetEnvironmentVariable("VANDOR_TEST_LONG") == "1";
        var random = new Random(isLong ? Environment.TickCount : 3);
        const int Whole = int.MaxValue;
        int Travel(string how, int frame, int bytes)
        {
            ReConnectUIMgr.instance.LoginSceneChange();
            game.Server.Fuse.Light(bytes);
            var (passed, left) = (0, false);
            game.Return(
                "the village after a cut " + how,
                () =>
                {
                    if (++passed == frame)
                    {
                        game.Server.Login.Wire.CutAll();
                        game.Server.Game.Wire.CutAll();
                    }
                    left |= LoginUI.instance != null;
                    return left && passed > frame && (bytes == Whole || game.Server.Fuse.Left == Whole);
                }
            );
            return Whole - game.Server.Fuse.Left;
        }
        var way = Travel("that never comes", 0, Whole);
        for (var round = 0; round < (isLong ? 200 : 6); round++)
        {
            var (frame, bytes) = (random.Next(1, 150), random.Next(way));
            Travel($"at frame {frame} in round {round}", frame, Whole);
            Travel($"at byte {bytes} in round {round}", 0, bytes);
        }
    }
}
