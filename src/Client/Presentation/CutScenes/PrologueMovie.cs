namespace Vandor.Client;

/// <summary>Film that tells the beginning of the story before a new hero enters the world. Any key or click skips it. It can be played
/// again from the settings.</summary>
public sealed class PrologueMovie : Component
{
    const int Film = 530000;
    const string Sound = "Prologue";

    /// <summary>Seconds to wait at most for the loading screen to disappear.</summary>
    const float Patience = 5;

    enum State
    {
        Preparing,
        Shown,
        Over,
    }

    /// <summary>Called once when the film has ended.</summary>
    public static Action OnEndMovieCallback { get; set; }

    static bool mIsCallSetting;

    /// <summary>Whether the film is being played again, in front of the world, where the game goes on.</summary>
    public static bool IsReplay => mIsCallSetting;

    /// <summary>Whether the film is on the screen. It needs no connection, so the notice of a disconnect waits for its end.</summary>
    public static bool IsPlaying { get; private set; }

    static void ResetStatics() => (OnEndMovieCallback, mIsCallSetting, IsPlaying) = (null, false, false);

    public MediaPlayer mediaCtrl;
    public MovieSubtitle movSubTitle;
    State mState;
    Func<bool> mBackBefore;

    public static void Init(bool IsCallSettting)
    {
        mIsCallSetting = IsCallSettting;
        var root = SceneObject.FindAny<UIRoot>();
        var made =
            root == null
                ? null
                : GUtilCore.NewPrefabGameObj(Resources.Load<SceneObject>("Prefabs/UI/PrologueMovie"), root.Owner, "PrologueMovie");
        if (made == null)
            End();
        else
            made.SetActive(true);
    }

    protected override void OnCreated()
    {
        IsPlaying = true;
        (mBackBefore, ReConnectUIMgr.SceneBackAction) = (ReConnectUIMgr.SceneBackAction, Skipped);
    }

    protected override void OnStarted() => StartRoutine(Co_PlayPrologue());

    IEnumerator Co_PlayPrologue()
    {
        if (GExcelTableMgr.EntityTable.TryGetData(Film) is { } film)
            mediaCtrl.Open(film.BundleName, film.Prefab);
        SoundMgr.instance._DoNotPlay = true;
        for (var time = 0f; time < Patience && LoadingUIMgr.IsCreated() && LoadingUIMgr.instance._isLoading; time += Clock.UnscaledDelta)
            yield return null;
        SoundMgr.instance.StopBGM(0);
        // Allow only the film's own sound while it plays.
        SoundMgr.instance._DoNotPlay = false;
        SoundMgr.instance.PlaySoundEffect(Sound, noSkip: true);
        SoundMgr.instance._DoNotPlay = true;
        movSubTitle.SetMediaPlayer(mediaCtrl);
        movSubTitle.SetSubtitleByEntityId(Film);
        mState = State.Shown;
        mediaCtrl.Ended += OnMovieStopped;
        mediaCtrl.Play();
    }

    protected override void OnUpdate()
    {
        if (Input.Typed.Count > 0 || Input.Down(Key.Return))
            OnSkip();
    }

    bool Skipped()
    {
        OnSkip();
        return true;
    }

    [Callable]
    public void OnSkip()
    {
        if (mState == State.Shown)
            OnMovieStopped();
    }

    void OnMovieStopped()
    {
        mState = State.Over;
        Silence();
        // Before a hero's first zone this object stays as a black screen until the loading screen covers it.
        if (mIsCallSetting)
            GUtilCore.SafeDestroy(Owner);
        else
        {
            mediaCtrl.Unload();
            movSubTitle.Owner.SetActive(false);
        }
        End();
    }

    // The scene may also be destroyed while the film plays, for example when the connection is lost.
    protected override void OnDestroyed()
    {
        if (mState == State.Over)
            return;
        (OnEndMovieCallback, mIsCallSetting) = (null, false);
        Silence();
    }

    void Silence()
    {
        IsPlaying = false;
        if (ReConnectUIMgr.SceneBackAction == Skipped)
            ReConnectUIMgr.SceneBackAction = mBackBefore;
        if (!SoundMgr.IsCreated())
            return;
        SoundMgr.instance.StopSoundEffect(Sound);
        SoundMgr.instance._DoNotPlay = false;
    }

    static void End()
    {
        if (mIsCallSetting)
        {
            mIsCallSetting = false;
            SoundMgr.instance.PlayBGMOfZone();
        }
        else
        {
            CharSelectWnd.sPlayPrologue = false;
            TrackingMgr.instance.FirstTimeExperience(TrackingMgr.FIRST_PROLOGUE_COMPLETE);
            AnalysisMgr.Event_PrologueComplete();
        }
        var next = OnEndMovieCallback;
        OnEndMovieCallback = null;
        next?.Invoke();
    }
}
