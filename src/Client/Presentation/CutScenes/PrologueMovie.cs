namespace Vandor.Client;

/// <summary>How the story began: pictures with a line each, before a new hero's first step. Any key or click passes it. The settings show it again.</summary>
public sealed class PrologueMovie : Component
{
    const int Lines = 3;
    const float LineTime = 3.6f,
        Fade = 0.7f,
        Nearer = 1.08f;

    /// <summary>What follows, once.</summary>
    public static Action OnEndMovieCallback { get; set; }

    static bool mIsCallSetting;

    static void ResetStatics() => (OnEndMovieCallback, mIsCallSetting) = (null, false);

    Picture mPicture;
    Label mCaption;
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
        mPicture = GUtilCore.GetChild<Picture>(Owner, "picture");
        mCaption = GUtilCore.GetChild<Label>(Owner, "txt_caption");
        (mBackBefore, ReConnectUIMgr.SceneBackAction) = (ReConnectUIMgr.SceneBackAction, Skipped);
    }

    protected override void OnStarted() => StartRoutine(Co_PlayPrologue());

    IEnumerator Co_PlayPrologue()
    {
        var pictures = LoadingScreens.Pages.Select(LoadingScreens.Load).Where(picture => picture != null).Reverse().ToArray();
        for (var i = 0; i < Lines; i++)
        {
            if (pictures.Length > 0)
                mPicture.Texture = pictures[i % pictures.Length];
            mCaption.Text = ConstUtil.GetLanguageText($"Prologue_{i + 1}");
            for (var t = 0f; t < LineTime; t += Clock.Delta)
            {
                mPicture.Alpha = mCaption.Alpha = Math.Clamp(Math.Min(t, LineTime - t) / Fade, 0, 1);
                mPicture.Transform.LocalScale = new(1 + (Nearer - 1) * t / LineTime);
                yield return null;
            }
        }
        OnMovieStopped();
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
    public void OnSkip() => OnMovieStopped();

    void OnMovieStopped()
    {
        if (!Enabled)
            return;
        Enabled = false;
        StopAllRoutines();
        ReConnectUIMgr.SceneBackAction = mBackBefore;
        // Before the first step it stays dark until the zone's own curtain has fallen.
        if (mIsCallSetting)
            GUtilCore.SafeDestroy(Owner);
        else
            (mPicture.Alpha, mCaption.Text) = (0, "");
        End();
    }

    static void End()
    {
        if (!mIsCallSetting)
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
