/*
 * Brings the running game, by window name, to a state in which that window shows, and returns its
 * scene object. The functions in Doors lean on three helpers that build on each other: ToTitle
 * reaches the login page, ToHeroes goes on to the hero list, and ToCreation from there to the
 * creation page. They drive singletons and change shared data such as the preferences and the hero
 * list. IsRedrawn reads the keys of Doors, too, to leave these windows out.
 */
#nullable disable
namespace Vandor.Play.Tests;

// Windows before the world is entered. Opening one of them leaves the world, so they must come last.
static partial class Windows
{
    /// <summary>
    /// A suffix after a dot, as in SLOT_PLAYER.Delete, marks another state of the same page. The
    /// object returned need not bear the key's name: LoadingUIRoot yields LoadingPanel.
    /// </summary>
    public static readonly Dictionary<string, Func<Game, SceneObject>> Doors = new()
    {
        ["LoadingUIRoot"] = static game =>
        {
            LoadingUIMgr.instance.StartRoutine(LoadingUIMgr.instance.Show());
            game.Settle(0.5);
            return SceneObject.FindActive("LoadingPanel");
        },
        ["SplashScene"] = static game =>
        {
            ToTitle(game);
            Scenes.Load("SplashScene");
            // Finding the panel active is not enough, as it may still be fading in; the wait ends
            // at an alpha of 1.
            game.Until(static () => SceneObject.FindActive("PanelCompany").Is(out var maker) && maker.Get<Panel>().Alpha >= 1, "the maker");
            return SceneObject.FindActive("Splash");
        },
        ["TermsUI"] = static game =>
        {
            // The key has to be 0 before the login scene loads, so that the terms come up. ToTitle
            // would wait for mIsLoginAuth instead of the terms. Once they show, 1 is stored for
            // later visits to the title.
            Preferences.Set("TermsKey", 0);
            ReConnectUIMgr.instance.LoginSceneChange();
            game.Until(static () => SceneObject.FindActive("TermsUI") != null, "the terms");
            Preferences.Set("TermsKey", 1);
            return SceneObject.FindActive("TermsUI");
        },
        ["LoginUI"] = static game => ToTitle(game).Owner,
        ["SelectGameServerUI"] = static game =>
        {
            ToTitle(game).OnClick_ChangeServer();
            // Inactive tabs are passed over: with A and B active and C not, B is tapped. Last
            // throws if no tab is active.
            SceneObject.FindActive("TabBtnList").Transform.Children.Last(static tab => tab.Owner.Active).Owner.Get<Button>().Tap();
            return SceneObject.FindActive("SelectGameServerUI");
        },
        ["MyCharListUI"] = static game =>
        {
            ToTitle(game).OnClick_ChangeServer();
            game.Tap("btn_mychar");
            return SceneObject.FindActive("MyCharListUI");
        },
        ["ServerWaitUI"] = static game =>
        {
            GUtilCore.GetChild<ServerWaitUI>(ToTitle(game).Owner, "Center/ServerWaitUI").SetServerWaitUI(1, 1234);
            return SceneObject.FindActive("ServerWaitUI");
        },
        ["InspectUI"] = static game =>
        {
            const string Reason = "Two of the cellars have to be dried out.|Thank you for your patience!";
            GUtilCore
                .GetChild<InspectUI>(ToTitle(game).Owner, "Center/InspectUI")
                .SetData(
                    new Maintance
                    {
                        server_state_time_begin = "2026/12/23 02:00",
                        server_state_time_end = "2026/12/23 23:30",
                        server_state_utc = 9,
                        server_state_text = new() { en = Reason, kr = Reason },
                    }
                );
            return SceneObject.FindActive("InspectUI");
        },
        ["PatchSceneUIWnd"] = static game =>
        {
            ToTitle(game);
            LoadLevelMgr.instance.LoadScene("PatchScene");
            game.Until(static () => SceneObject.FindAny<PatchSceneUIWnd>() != null, "the patch");
            var patch = SceneObject.FindAny<PatchSceneUIWnd>();
            // Stops the window's own routines before the sample values are set, or they could
            // write their own progress over them.
            patch.StopAllRoutines();
            patch.Get<PatchPage>().CreatePageUI(isMulti: true);
            // The samples are not derived from each other: 112 of 143 would be 78.3%. The 7130
            // seconds are 1 hour, 58 minutes and 50 seconds.
            patch.Show(
                "UI_Loading_Downloading",
                0.4f,
                "112 / 143",
                "36.2%",
                StringFormatKey("UI_Loading_LeftTime", ChangeTimeSecToTwoString(7130))
            );
            return patch.Owner;
        },
        ["SLOT_PLAYER"] = ToHeroes,
        ["SLOT_PLAYER.Delete"] = static game =>
        {
            ToHeroes(game);
            game.Tap("btn_char_delete");
            return SceneObject.FindActive("Delete");
        },
        ["SLOT_PLAYER.Rename"] = static game =>
        {
            ToHeroes(game);
            // ToHeroes appends its extra heroes, so index 0 is still the one listed first. The
            // name changes in the data alone, hence the refresh before the tap.
            UserDataMgr.myUserInfo.entryCharInfoList[0].name += "#1017";
            CharSelectWnd.instance.WndRefresh();
            game.Tap("btn_world_enter");
            return SceneObject.FindActive("Rename");
        },
        ["SLOT_CREATE.Slayer"] = static game => ToCreation(game, 1),
        ["SLOT_CREATE.Wizard"] = static game => ToCreation(game, 2),
        ["SLOT_CREATE.Berserker"] = static game => ToCreation(game, 3),
        ["SLOT_CREATE.Ranger"] = static game => ToCreation(game, 4),
    };

    static LoginUI ToTitle(Game game)
    {
        ReConnectUIMgr.instance.LoginSceneChange();
        game.Until(static () => !LoadLevelMgr.IsLoading && LoginUI.instance != null && LoginUI.instance.mIsLoginAuth, "the title");
        game.Settle(0.2);
        return LoginUI.instance;
    }

    /// <summary>Opens a full list of heroes: the sample hero and others with long names, one of whom is being deleted.</summary>
    static SceneObject ToHeroes(Game game)
    {
        ToTitle(game);
        game.Tap("touchScreen");
        game.Until(static () => SceneObject.FindActive("SLOT_PLAYER") != null, "the heroes");
        var heroes = UserDataMgr.myUserInfo.entryCharInfoList;
        // The class id doubles as the character id, which keeps the two entries apart. Of these
        // two, the wizard gets a delete time and the other 0.
        foreach (var id in (ePlayerClassId[])[ePlayerClassId.Wizard, ePlayerClassId.Berserker])
            heroes.Add(
                new EntryCharInfo
                {
                    char_id = (int)id,
                    name = "WMWMWMWMWM",
                    class_id = id,
                    level = 60,
                    battle_power = 1_234_567,
                    last_zone_id = 10,
                    create_time = GameServer.Stamp,
                    delete_time = id == ePlayerClassId.Wizard ? GameServer.Stamp : 0,
                }
            );
        CharSelectWnd.instance.WndRefresh();
        return SceneObject.FindActive("SLOT_PLAYER");
    }

    /// <summary>
    /// The number becomes part of a button's name, so such a button must exist: 2 taps btn_class_2.
    /// </summary>
    static SceneObject ToCreation(Game game, int hero)
    {
        ToHeroes(game);
        CharSelectWnd.instance.ChangeUI(create: true);
        game.Tap("BackCollider");
        game.Tap($"btn_class_{hero}");
        game.Settle(0.2);
        // The collider may be inactive by now, so it is looked up before a second tap.
        if (SceneObject.FindActive("BackCollider") != null)
            game.Tap("BackCollider");
        game.Until(static () => SceneObject.FindActive("Skills") != null, "his skills");
        SceneObject.FindActive("Skills").Transform.Children.First().Owner.Get<Button>().Tap();
        return SceneObject.FindActive("SLOT_CREATE");
    }
}
