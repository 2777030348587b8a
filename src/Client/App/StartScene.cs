namespace Vandor.Client;

/// <summary>Loads what every start needs before texts can be shown: tables, options, nation and language.</summary>
public static class Startup
{
    static bool s_IsLoaded;

    static void ResetStatics() => s_IsLoaded = false;

    public static void Prepare()
    {
        if (s_IsLoaded)
            return;
        s_IsLoaded = Globals.NetworkMode = true;
        Globals.CreateTime = (Resources.Load<string>("buildinfo") ?? "").Split('\r', '\n')[0];
        GExcelTableMgr.LoadResourceTable();
        SettingUIOptions.LoadOptionInfo();
        SetNation();
        SetLanguage();
        GExcelTableMgr.LoadResourceLocaleTable();
        Layouts.TextLookup = GetLanguageText;
        Resources.VariantOf = VariantOf;
        (Globals.SCREEN_NATIVE_RESOLUTIOIN_X, Globals.SCREEN_NATIVE_RESOLUTIOIN_Y) = (Runtime.Platform.Width, Runtime.Platform.Height);
        Globals.ScreenRatioNative =
            Runtime.Platform.Height > 0 ? (float)Runtime.Platform.Width / Runtime.Platform.Height : Globals.ScreenRatioDefault;
        GameUtil.PrintSystemInfo();
        SonMgr.PrintDeviceInfo();
        ResolutionManager.PrintResolution();
        Button.AnyTapped += () => SoundMgr.instance.PlaySoundEffect("UI_Click");
        _ = ZekoSessionMgr.instance;
        _ = GameZoneScenePacketMgr.instance;
        _ = ReConnectUIMgr.instance;
        Runtime.Ending = ReConnectUIMgr.TakeLeave;
        PushMgr.instance.Init();
        new FBAnalytics().SetAnalysisEventHandler(AnalysisMgr.instance);
        AnalysisMgr.Event_ApplicationInit();
    }

    /// <summary>Language suffix of a bundle. Voices, loading pictures and other bundles can each have a different language.</summary>
    public static string VariantOf(string bundle)
    {
        var row = GExcelTableMgr.LanguageListTable.TryGetData(SettingUIOptions._setLanguage);
        return bundle.Contains("snd_") ? row?.SoundCode ?? ""
            : bundle.Contains("ui_loading") ? row?.LoadingCode ?? ""
            : SettingUIOptions._setLanguage == (int)eLanguage.ko ? "kr"
            : "en";
    }

    static void SetNation()
    {
        var nation = Preferences.GetInt(ZekoSessionMgr.KeyNation, -1);
        if (nation == -1)
        {
            nation = (int)ZekoSessionMgr.GetConnectRegionByNation(Device.Country.ToUpperInvariant());
            Preferences.Set(ZekoSessionMgr.KeyNation, nation);
            Preferences.Save();
        }
        ZekoSessionMgr._Nation = (GameServiceNation)nation;
    }

    // Until the player has accepted the terms, the system's language is used; afterwards the player's choice.
    static void SetLanguage()
    {
        static bool InUse(int language) => GExcelTableMgr.LanguageListTable.TryGetData(language) is { IsLanguageUse: not 0 };
        if (Preferences.Has("TermsKey") && InUse(SettingUIOptions._setLanguage))
            return;
        var language = Preferences.Has("Setting_LanguageType")
            ? Preferences.GetInt("Setting_LanguageType", 1)
            : (int)Globals.MatchLanguage(Device.Language);
        if (!InUse(language))
            language = (int)eLanguage.en;
        SettingUIOptions._setLanguage = language;
        Preferences.Set("Setting_LanguageType", language);
        Preferences.Save();
    }
}

/// <summary>Scene with the intro film and the credits. A key or a click skips it.</summary>
public sealed class SplashScene : Component
{
    const float Fade = 0.5f,
        Longest = 20;

    public MovieSubtitle subtitles;

    protected override void OnCreated()
    {
        Startup.Prepare();
        SonMgr.SetLobbyQualitySettings();
        // Escape isn't read in OnUpdate: the title screen would take its release for the back key, and ask whether to quit.
        ReConnectUIMgr.SceneBackAction = () =>
        {
            MoveNextScene();
            return true;
        };
    }

    protected override void OnStarted() => StartRoutine(Show());

    protected override void OnUpdate()
    {
        if (Input.Typed.Count > 0 || Input.Down(Key.Return) || Input.Down(Key.Mouse0))
            MoveNextScene();
    }

    IEnumerator Show()
    {
        Delay(MoveNextScene, Longest);
        // The film has no sound of its own. The title screen goes on with the same music.
        SoundMgr.instance.PlayBGM("", "BGM_MainTitle", true, 1);
        var film = CutScene.PlayFilm("Opening");
        if (film != null)
        {
            subtitles.Owner.SetActive(true);
            subtitles.Play(film, MovieSubtitle.Opening);
            yield return Wait.Seconds(film.PlayEndTime);
            subtitles.Owner.SetActive(false);
            GUtilCore.SafeDestroy(film.Owner);
        }
        if (GUtilCore.TryGetChild(Owner, "PanelBG").Is(out var ground))
        {
            TweenAlpha.Begin(ground, Fade, 1);
            yield return Wait.Seconds(Fade);
        }
        foreach (var (name, stay) in ((string, float)[])[("PanelCompany", 2.5f), ("PanelEngine", 2f)])
        {
            var panel = GUtilCore.TryGetChild<Panel>(Owner, name);
            if (panel == null)
                continue;
            for (var t = 0f; t < Fade * 2 + stay; t += Clock.Delta)
            {
                panel.Alpha = Math.Clamp(Math.Min(t / Fade, (Fade * 2 + stay - t) / Fade), 0, 1);
                yield return null;
            }
            panel.Alpha = 0;
        }
        MoveNextScene();
    }

    bool _left;

    void MoveNextScene()
    {
        if (_left)
            return;
        _left = true;
        LoadLevelMgr.instance.LoadScene(LOGIN_SCENE);
    }
}
