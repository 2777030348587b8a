namespace Vandor.Client;

/// <summary>Manager of the cutscenes in quests. It hides the windows while one plays, and reports its end to the server.</summary>
public sealed partial class CutSceneUIMgr : Component
{
    public static CutSceneUIMgr instance { get; private set; }

    /// <summary>Whether a cutscene has begun whose end hasn't been reported to the server yet.</summary>
    public static bool mIsCutScene
    {
        get;
        private set
        {
            field = value;
            Moment.Changed();
        }
    }

    /// <summary>Whether my hero is riding a wyvern to another zone.</summary>
    public static bool mIsRideWyvern
    {
        get;
        set
        {
            field = value;
            Moment.Changed();
        }
    }

    /// <summary>Whether my hero is on a wyvern flight, its landing included.</summary>
    public static bool IsInFlight => mIsRideWyvern || instance != null && instance.mFlight != null;

    /// <summary>Whether somebody stands for my hero: an actor in a cutscene, or his figure in a dialogue. He himself is hidden meanwhile, even
    /// if he dismounts or gets other clothes.</summary>
    public static bool IsPlayed { get; private set; }
    static bool mIsAutoPlay;
    static int mAutoQuestID;

    static void ResetStatics() =>
        (instance, mIsCutScene, mIsRideWyvern, IsPlayed, mIsAutoPlay, mAutoQuestID) = (null, false, false, false, false, 0);

    /// <summary>Longest wait, in seconds, for the server's answer to the end of a cutscene.</summary>
    const float AnswerPatience = 5;

    int mEntityId;
    (int EntityId, double Until) mReported;
    SceneObject mGoEntityCutScene;
    CutScene mCutScene;

    /// <summary>Whether the end of this cutscene was just reported to the server. Until its answer arrives, the quest still asks for the same
    /// cutscene, which mustn't start again.</summary>
    public bool HasJustEnded(int entityId) => entityId == mReported.EntityId && Clock.Real < mReported.Until;

    public string Subtitle => mCutScene == null ? "" : mCutScene.Subtitle;

    protected override void OnCreated() => instance = this;

    /// <summary>Ends the cutscenes when the player leaves the zone, or the keys would still be locked when he comes back.</summary>
    protected override void OnDestroyed()
    {
        foreach (var film in (ReadOnlySpan<CutScene>)[mCutScene, mFlight])
        {
            if (film == null)
                continue;
            film.Stopped -= Entity_CutSceneStop;
            film.Stopped -= WyvernCutSceneStopped;
            film.Stop();
            GUtilCore.SafeDestroy(film.Owner);
        }
        if (ReferenceEquals(instance, this))
            ResetStatics();
    }

    public void Entity_CutSceneStart(TData_Entity dataEntity, int entityId)
    {
        if (entityId == mEntityId || GExcelTableMgr.EntityMovieTable.TryGetData(entityId) is not { } movie)
            return;
        // The next cutscene may start during the last second of the previous one.
        if (mCutScene != null)
            mCutScene.Stop();
        (mIsCutScene, mEntityId) = (true, entityId);
        var wasTyping = TextInput.AnyFocused;
        PopupUIMgr.instance.CloseAllPopup();
        SetActiveWnd(false);
        PopupCutScene.Open(movie.IsSkipMovie == 1, wasTyping);
        GLog.Log("==== cutScene begin : " + dataEntity.Prefab);
        var template = Resources.Load<SceneObject>(dataEntity.BundleName, dataEntity.Prefab);
        if (template == null)
        {
            GLog.Log("==== cutScene is not : " + dataEntity.Prefab);
            Entity_CutSceneClose();
            return;
        }
        mGoEntityCutScene = Objects.Copy(template);
        mCutScene = mGoEntityCutScene.Get<CutScene>();
        if (mCutScene == null)
        {
            GLog.Log("===== cutscene is null");
            GUtilCore.SafeDestroy(mGoEntityCutScene);
            Entity_CutSceneClose();
            return;
        }
        Subtitles(mCutScene, movie);
        if (mGoEntityCutScene.Find("PC_Player").Is(out var part))
        {
            part.Transform.Position = GetNavPos(part.Transform.Position);
            DummyCreateMyPlayer(part, movie.PlayerPose == 1 ? EntityAnimHash.Idle : EntityAnimHash.VehicleFly);
            ShowMe(false);
        }
        (mIsAutoPlay, mAutoQuestID) = (BattleInfoMgr.instance.IsAutoPlay(), ConstQuest.mAutoQuestID);
        AutoPlayMgr.instance.CancelAutoMode();
        mCutScene.Stopped += Entity_CutSceneStop;
        mCutScene.Play();
        // Report the end one second early, so that the server can already prepare what follows.
        if (movie.IsNextJump == 1 && mCutScene != null)
            Delay(Entity_CutSceneStop, Math.Max(0, mCutScene.PlayEndTime - 1));
    }

    /// <summary>Hides my hero while somebody stands for him, or shows him again.</summary>
    internal static void ShowMe(bool isShown)
    {
        IsPlayed = !isShown;
        if (GetCurrentPlayer().Is(out var me))
            CutSceneActor.Show(me, isShown);
    }

    /// <summary>Creates the actor who plays my hero, with the same look.</summary>
    static void DummyCreateMyPlayer(SceneObject part, int pose)
    {
        var figure = part.Add<ModelObj>();
        figure._Layer = GLayers.Player;
        figure.LoadMyUICharModel();
        GUtilCore.SetLayer(part, GLayers.Player);
        if (figure.mAniModel != null && figure.mAniModel.HasState(pose))
            figure.mAniModel.Play(pose);
    }

    /// <summary>Ends the cutscene if my hero dies, or if its popup was closed by a reconnect: the player needs the windows then.</summary>
    protected override void OnUpdate()
    {
        if (mCutScene != null && (!PopupCutScene.IsOpen || GetCurrentPlayer().Is(out var me) && me.IsDead()))
            mCutScene.Stop();
    }

    static void Subtitles(CutScene scene, TData_EntityMovie movie)
    {
        foreach (var row in GExcelTableMgr.EntityMovieSubtitleTable.TryGetDataListById(movie.EntityID) ?? [])
        foreach (var shot in scene._shots)
            if (shot.Track == row.SubtitleKey)
                shot.Text = GetLanguageDialogText(row.SubtitleKey).Replace("[@@]", GetCurrentCharName());
    }

    /// <summary>Tells the server, once, that the cutscene has ended.</summary>
    public void Entity_CutSceneStop()
    {
        if (!mIsCutScene)
            return;
        GamePacket.instance.SendReq_AdviseQuest(PACKET_REQ_ADVISE_QUEST.ADVISE_TYPE.CINEMATIC_PAUSE, mEntityId);
        mReported = (mEntityId, Clock.Real + AnswerPatience);
        (mIsCutScene, mEntityId) = (false, 0);
        if (mIsAutoPlay)
        {
            // Auto play goes on when the server's answer arrives.
            AutoPlayMgr.instance._autoBtnMgr.SetAIPlayButtonToggle(true);
            ConstQuest.mAutoQuestID = mAutoQuestID;
        }
        mIsAutoPlay = false;
    }

    void Entity_CutSceneStop(CutScene scene)
    {
        scene.Stopped -= Entity_CutSceneStop;
        ShowMe(true);
        GUtilCore.SafeDestroy(mGoEntityCutScene);
        (mGoEntityCutScene, mCutScene) = (null, null);
        Cancel(Entity_CutSceneStop);
        Entity_CutSceneClose();
    }

    public void Entity_CutSceneClose()
    {
        SetActiveWnd(true);
        PopupCutScene.Close();
        Entity_CutSceneStop();
    }

    public void OnClick_SkipBtn()
    {
        if (mCutScene != null)
            mCutScene.Stop();
    }

    static void SetActiveWnd(bool isVisible)
    {
        GameUIWndMgr.instance.SetMainUICloseType(isVisible ? eMainUICloseType.Init : eMainUICloseType.CutScene, false);
        UISpawn.instance._sundryRoot.SetActive(isVisible);
        if (!isVisible && BattlePowerUI.instance != null)
            BattlePowerUI.instance.Owner.SetActive(false);
        if (WorldUI.instance != null)
            WorldUI.instance.Owner.SetActive(isVisible);
        if (PopupUIWnd.instance._popupMessage.Is(out var notices))
            notices.IsAside = !isVisible;
    }
}

/// <summary>Popup with the subtitles of a cutscene and the button to skip it.</summary>
public sealed class PopupCutScene : ZonePopup<PopupCutScene>
{
    const double Aftermath = 1;

    public Label txt_subtitle;
    public SceneObject btn_skip;

    double _endedAt = double.NegativeInfinity;

    /// <summary>Whether the cutscene has interrupted the player while he was typing. His next Enter is meant to send the text.</summary>
    bool _wasTyping;

    public static bool HasJustEnded => Self.Is(out var popup) && Clock.Real < popup._endedAt + Aftermath;

    public static void Open(bool canSkip, bool wasTyping)
    {
        if (!Self.Is(out var popup))
            return;
        popup._wasTyping = wasTyping;
        popup.btn_skip.SetActive(canSkip);
        popup.Show();
    }

    protected override void OnDisabled() => _endedAt = Clock.Real;

    protected override void OnUpdate()
    {
        txt_subtitle.Text = CutSceneUIMgr.instance.Subtitle;
        if (!Input.Down(Key.Return))
            return;
        if (!_wasTyping)
            Back();
        _wasTyping = false;
    }

    [Callable]
    public void OnClick_Skip()
    {
        if (btn_skip.Active)
            CutSceneUIMgr.instance.OnClick_SkipBtn();
    }

    public override eMoment AsMoment => eMoment.Film;

    public override bool CloseUI()
    {
        OnClick_Skip();
        return false;
    }

    /// <summary>Skips the cutscene, but not when it has only just begun: the key was probably meant for something else.</summary>
    public override void Back()
    {
        if (btn_skip.Get<TouchArea>().IsRead)
            OnClick_Skip();
    }
}
