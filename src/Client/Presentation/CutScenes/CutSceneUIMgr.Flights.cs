namespace Vandor.Client;

// Takeoff and landing of a wyvern flight. The next zone loads in between.
public sealed partial class CutSceneUIMgr
{
    const float MovesBeforeEnd = 2;

    int mTargetZoneId;
    CutScene mFlight;

    /// <summary>Plays the takeoff (true), after which the server moves my hero to the next zone, or the landing (false).</summary>
    public void TakeWyvern(bool isDownUp, int targetZoneId)
    {
        mTargetZoneId = targetZoneId;
        // Set at once: from now on keys don't control my hero.
        mIsRideWyvern = true;
        StartRoutine(isDownUp ? WyvernUpRide() : WyvernDownRide());
    }

    IEnumerator WyvernUpRide()
    {
        yield return null;
        SetActiveWnd(false);
        PopupUIWnd.instance._popupMessage.UINotifyBannerClose();
        var flight = Play(GExcelTableMgr.ZonePermanentTable.TryGetData(GetCurrentZoneID())?.TakeOffCutScene);
        yield return Wait.Seconds(Math.Max(0, flight - MovesBeforeEnd));
        GamePacket.instance.SendReq_RideWyvern(mTargetZoneId, false);
    }

    IEnumerator WyvernDownRide()
    {
        yield return null;
        mIsRideWyvern = false;
        SetActiveWnd(false);
        yield return Wait.Seconds(Play(GExcelTableMgr.ZonePermanentTable.TryGetData(GetCurrentZoneID())?.LandingCutScene));
        GamePacket.instance.SendReq_AdviseQuest(PACKET_REQ_ADVISE_QUEST.ADVISE_TYPE.BOARDING_WYVERN, 0);
    }

    /// <summary>Plays the flight's cutscene and returns its length in seconds; 0 if there is none.</summary>
    float Play(string name)
    {
        var template = string.IsNullOrEmpty(name) ? null : Resources.Load<SceneObject>("ingame_drama", name);
        var scene = template == null ? null : Objects.Copy(template).Get<CutScene>();
        if (scene == null)
        {
            SetActiveWnd(true);
            return 0;
        }
        mFlight = scene;
        if (scene.Owner.Find("saddle/PC_Player").Is(out var part))
        {
            DummyCreateMyPlayer(part, EntityAnimHash.VehicleFly);
            ShowMe(false);
        }
        scene.Stopped += WyvernCutSceneStopped;
        scene.Play();
        return scene.PlayEndTime;
    }

    void WyvernCutSceneStopped(CutScene scene)
    {
        scene.Stopped -= WyvernCutSceneStopped;
        ShowMe(true);
        SetActiveWnd(true);
        GUtilCore.SafeDestroy(scene.Owner);
        mFlight = null;
        Moment.Changed();
    }
}

/// <summary>Component that keeps the wyvern, with the hero on its back, in front of the camera.</summary>
[UpdateOrder(-39)]
public sealed class WyvernSaddle : Component
{
    const float Beat = 5.2f,
        Stroke = 24,
        Aside = -20;

    public Vector3 Seat = new(0.3f, -1.6f, 6.6f);
    public SceneObject wing_left,
        wing_right;

    protected override void OnLateUpdate()
    {
        if (ZoneCameraMgr._mgr == null)
            return;
        var (eye, beat) = (ZoneCameraMgr._mgr._currentCamera.Transform, (float)Math.Sin(Clock.Time * Beat));
        Transform.Rotation = eye.Rotation * Maths.Euler(0, Aside, 0);
        Transform.Position = eye.Position + Vector3.Transform(Seat + new Vector3(0, beat * 0.05f, 0), eye.Rotation);
        wing_left.Transform.LocalEuler = new(0, 0, -beat * Stroke);
        wing_right.Transform.LocalEuler = new(0, 0, beat * Stroke);
    }
}
