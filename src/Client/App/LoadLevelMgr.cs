namespace Vandor.Client;

/// <summary>Loads scenes: those of the lobby, or a zone behind the loading screen.</summary>
public sealed class LoadLevelMgr : MonoSingleton<LoadLevelMgr>
{
    static readonly (string Name, Globals.eSCENE_TYPE Type)[] Lobby =
    [
        (LOGIN_SCENE, Globals.eSCENE_TYPE.LOGIN_SCENE),
        (CHAR_SELECT_SCENE, Globals.eSCENE_TYPE.CHARSELECT_SCENE),
        (PATCH_SCENE, Globals.eSCENE_TYPE.PATCH_SCENE),
    ];

    // Bundles with content that differs between zones. They are closed when another zone is loaded.
    static readonly string[] BundlesOfPlaces = ["ent_monster", "ent_npc", "ent_object", "ui_places"];

    // Seconds between two removals of unused assets. Needed because a player may stay in one zone for hours.
    const float SweepEvery = 480;

    bool mIsGameUIScene;

    protected override void AwakeSelf() => Repeat(static () => Resources.DropUnreferenced(), SweepEvery, SweepEvery);

    public bool IsSceneLoading { get; private set; }

    /// <summary>Raised with the name of a scene that was added to the current one.</summary>
    public event Action<string> onLoadSubLevelComplete;

    public static bool IsLoading => IsCreated() && instance.IsSceneLoading;

    public void LoadScene(string sceneName)
    {
        Globals._eSceneType = Array.Find(Lobby, entry => entry.Name == sceneName).Type;
        if (PopupUIMgr.IsCreated())
            PopupUIMgr.instance.CloseAllPopup();
        ReConnectUIMgr.SceneBackAction = null;
        StopAllRoutines();
        StartRoutine(ToLobby(sceneName));
    }

    IEnumerator ToLobby(string sceneName)
    {
        IsSceneLoading = true;
        SoundMgr.instance.ClearEffectAll();
        // The loading screen may still be open if loading a zone was interrupted.
        if (LoadingUIMgr.IsCreated())
            LoadingUIMgr.instance.Progress = 1;
        if (sceneName == LOGIN_SCENE)
        {
            LeaveZone();
            Statics.ForgetHero();
        }
        yield return Scenes.Load(sceneName);
        yield return Resources.DropUnreferenced();
        IsSceneLoading = false;
        SonMgr.SetLobbyQualitySettings();
    }

    public void LoadToSubMapScene(string sceneName) => StartRoutine(LoadSubMapScene(sceneName));

    IEnumerator LoadSubMapScene(string sceneName)
    {
        var scene = Scenes.Add(sceneName);
        yield return scene;
        if (scene.Succeeded)
            onLoadSubLevelComplete?.Invoke(sceneName);
    }

    // The user interface and the zone controller are kept between zones, but destroyed on the way to the login scene.
    void LeaveZone()
    {
        if (PowerSavingMgr.IsCreated())
            PowerSavingMgr.instance.Stop();
        Camera.WorldRests = false;
        ConstUtil.SafeDestroyImmediate(Globals.mGameUIRoot);
        ConstUtil.SafeDestroyImmediate(Globals.mGameZoneScene);
        mIsGameUIScene = false;
    }

    /// <summary>Loads the level of a zone, then sends the event to the zone controller.</summary>
    public void LoadToGameZone(string sceneName, string eventName)
    {
        Globals._eSceneType = Globals.eSCENE_TYPE.GAMEZONE_SCENE;
        Globals.isLockPacket = false;
        if (PopupUIMgr.IsCreated())
            PopupUIMgr.instance.CloseAllPopup();
        ReConnectUIMgr.SceneBackAction = null;
        StopAllRoutines();
        StartRoutine(ToZone(sceneName, eventName));
    }

    IEnumerator ToZone(string sceneName, string eventName)
    {
        IsSceneLoading = true;
        var screen = LoadingUIMgr.instance;
        yield return screen.Show();
        SoundMgr.instance.ClearEffectAll();
        if (!mIsGameUIScene)
        {
            yield return Scenes.Add("GameUIScene");
            screen.Progress = 0.3f;
            yield return Scenes.Add("GameZoneScene");
            mIsGameUIScene = true;
        }
        screen.Progress = 0.5f;
        var left = Scenes.Active.Name;
        var level = Scenes.Load(sceneName);
        yield return level;
        // Levels are large, and most aren't needed again soon.
        if (left != sceneName)
            foreach (var bundle in (ReadOnlySpan<string>)[left, .. BundlesOfPlaces])
                Resources.Close(bundle);
        yield return Resources.DropUnreferenced();
        IsSceneLoading = false;
        screen.Progress = 1;
        if (level.Succeeded)
            EventNotifier.instance.SendEvent("GameZoneScene", "", eventName, sceneName);
        else
            GameMsgCore.instance.Show_SystemMsgBoxKey(
                "SystemMsgBox_ConnectFailed_Title",
                "UI_Loading_LevelMissing",
                eMsgBoxType.Ok,
                (_, _) => ReConnectUIMgr.instance.LoginSceneChange()
            );
    }
}

/// <summary>Loading screen for zones, with a picture, a tip and a progress bar.</summary>
public sealed class LoadingUIMgr : MonoSingleton<LoadingUIMgr>
{
    const float Fade = 0.35f;

    SceneObject mLoadingRoot,
        mPanel;
    Slider mSliderLoadingBar;
    float _shown;
    bool _leaving;

    /// <summary>Progress from 0 to 1. The bar follows smoothly, and the screen closes when it is full.</summary>
    public float Progress { private get; set; }
    public bool _isLoading => mLoadingRoot != null && mLoadingRoot.Active;

    public IEnumerator Show()
    {
        if (mLoadingRoot == null)
        {
            mLoadingRoot = GUtilCore.NewPrefabGameObj(Resources.Load<SceneObject>("Prefabs/UI/LoadingUIRoot"), Owner);
            if (mLoadingRoot == null)
                yield break;
            GUtilCore.SetLayer(mLoadingRoot, Layers.UI);
            mPanel = GUtilCore.GetChild(mLoadingRoot, "LoadingPanel");
            mSliderLoadingBar = GUtilCore.GetChild<Slider>(mPanel, "LoadingBar");
        }
        // The next zone may load before the screen of the last one has closed.
        StopRoutine(nameof(Leave));
        (Progress, _shown, _leaving) = (0.05f, 0, false);
        if (mSliderLoadingBar != null)
            mSliderLoadingBar.Value = 0;
        var tips = GExcelTableMgr.TooltipTypeTable.arrayData.Where(row => row.TipType == 2).ToArray();
        GUtil.SetUILabelText(mPanel, "txt_zone", GetLanguageText(GExcelTableMgr.ZoneTable.TryGetData(GetCurrentZoneID())?.Name ?? ""));
        GUtil.SetUILabelText(
            mPanel,
            "txt_tip",
            tips.Length == 0
                ? ""
                : "[ffda20]Tip.[-]  " + KeyboardShortCutManager.instance.NameKeys(GetLanguageText(tips[GUtilCore.Rand(0, tips.Length)].Key))
        );
        if (LoadingScreens.LoadFor(GetCurrentZoneID()) is { } picture)
            GUtilCore.GetChild<Picture>(mPanel, "tex_bg").Texture = picture;
        // Mute the zone while the loading screen covers it.
        SoundMgr.instance._DoNotPlay = true;
        mLoadingRoot.SetActive(true);
        Moment.Changed();
        mPanel.Get<Panel>().Alpha = 0;
        TweenAlpha.Begin(mPanel, Fade, 1).Unscaled = true;
        yield return Wait.Seconds(Fade);
    }

    protected override void OnUpdate()
    {
        if (!_isLoading || _leaving)
            return;
        _shown = Math.Min(Progress, _shown + Clock.UnscaledDelta * 1.5f);
        if (mSliderLoadingBar != null)
            mSliderLoadingBar.Value = _shown;
        if (_shown < 1)
            return;
        _leaving = true;
        StartRoutine(Leave());
    }

    IEnumerator Leave()
    {
        yield return Wait.Seconds(0.2f);
        SoundMgr.instance._DoNotPlay = PowerSavingMgr.IsSaving;
        TweenAlpha.Begin(mPanel, Fade, 0).Unscaled = true;
        yield return Wait.Seconds(Fade);
        mLoadingRoot.SetActive(false);
        Moment.Changed();
    }
}

public enum eLOADING_TYPE
{
    GAMEZONE_SCENE,
    INGAME_SUBMAP,
    MOVIE_SCENE,
    CHANGE_SCENE,
}

public enum eLoadType
{
    Normal,
    PreLoad,
    End,
}
