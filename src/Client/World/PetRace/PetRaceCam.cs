namespace Vandor.Client;

/// <summary>Camera work for one part of the race: up to three paths for the camera, each with one for the point it looks at.</summary>
public sealed class PetRaceCamEvent
{
    public ePetRaceState mMyState { get; private init; }
    public RacePath[] mAtMovePath { get; private init; } = [];
    public RacePath[] mEyeMovePath { get; private init; } = [];
    public float mTmCur,
        mTmMax,
        mFirstRunnerTime;

    /// <summary>Reads the paths from an object in the level. Paths that it lacks are null.</summary>
    public static PetRaceCamEvent FromPreset(SceneObject preset, ePetRaceState state)
    {
        RacePath[] Paths(string kind) =>
            state == ePetRaceState.Running ? [Path(kind, "_Path01"), Path(kind, "_Path02"), Path(kind, "_Path03")] : [Path(kind, "_Path")];
        RacePath Path(string kind, string end) =>
            preset != null && preset.Find($"{kind}/{state}_{kind}{end}").Is(out var found) ? found.Get<RacePath>() : null;
        return new()
        {
            mMyState = state,
            mAtMovePath = Paths("At"),
            mEyeMovePath = Paths("Eye"),
        };
    }

    public PetRaceCamEvent CopyEvent() =>
        new()
        {
            mMyState = mMyState,
            mAtMovePath = mAtMovePath,
            mEyeMovePath = mEyeMovePath,
            mTmMax = mTmMax,
        };

    public float GetRate() => mTmMax <= 0 ? 1 : Math.Clamp(mTmCur, 0, mTmMax) / mTmMax;
}

/// <summary>Component that films a race on which the player has bet. During other races the camera stays with my hero.</summary>
[UpdateOrder(-40)]
public sealed class PetRaceCam : Component
{
    const float RaceFOV = 60,
        fMinProgressApproachTime = 2,
        fMinProgressPerSec = 4,
        RollFrom = -10,
        RollTo = -20;
    const int iRunningCamChange = 7,
        Views = 3;

    static readonly Vector3 vResultCamPos_At = new(0, 0.5f, -1),
        vResultCamPos_Eye = new(0, 1.1f, 3);

    /// <summary>Whether the race controls the camera. My hero's dialogues and auto play aren't shown then.</summary>
    public static bool _IsTakingCam { get; private set; }

    static void ResetStatics() => _IsTakingCam = false;

    readonly List<PetRaceCamEvent> mCamEventList = [];
    readonly List<PetRaceRunner> mPetRunnerList = [],
        mOverrunnerList = [],
        mTempRunnerSort = [];
    readonly float[] fPrevProgress = new float[Views],
        fMinProgressApproaching = new float[Views];
    Vector3 mCurrentEyePos,
        mCurrentAtPos;
    int _CurrentRunningRaceIndex = -1;

    static PetRaceInfo Info => ConstPetRace._RaceInfoHolder;

    public void SetPetRunnerList(List<PetRaceRunner> runners)
    {
        mPetRunnerList.Clear();
        // Runners who have finished are equally far; this order then tells who was first.
        mPetRunnerList.AddRange(runners.OrderBy(static runner => runner.mLapTime));
    }

    /// <summary>Adds a part of the race that began <paramref name="tmCur"/> seconds ago.</summary>
    public void PushEventClone(PetRaceCamEvent preset, float tmCur)
    {
        if (preset is null)
            return;
        var copy = preset.CopyEvent();
        copy.mTmCur = Math.Clamp(tmCur, 0, copy.mTmMax);
        if (copy.mMyState == ePetRaceState.Running)
            copy.mFirstRunnerTime = mPetRunnerList.Select(static runner => runner.mLapTime).Append(copy.mTmMax).Min();
        mCamEventList.Add(copy);
        if (mCamEventList.Count == 1)
            Begin(copy);
    }

    /// <summary>Corrects the time in the latest part of the race.</summary>
    public void SetTime(float tmCur)
    {
        if (mCamEventList is [.., var latest])
            latest.mTmCur = Math.Clamp(tmCur, 0, latest.mTmMax);
    }

    public void ClearEventClone()
    {
        if (mCamEventList.Count > 0)
            End(mCamEventList[0]);
        mCamEventList.Clear();
    }

    protected override void OnDestroyed()
    {
        mCamEventList.Clear();
        ReleaseCameraHandle();
    }

    protected override void OnLateUpdate()
    {
        if (mCamEventList.Count == 0)
            ReleaseCameraHandle();
        else if (mCamEventList.Count > 1 && mCamEventList[0].GetRate() >= 1)
        {
            End(mCamEventList[0]);
            mCamEventList.RemoveAt(0);
            Begin(mCamEventList[0]);
        }
        else
            Play(mCamEventList[0]);
    }

    // ---- Control of the camera

    public void TakeCameraHandle()
    {
        _IsTakingCam = true;
        if (ZoneCameraMgr._mgr != null)
            ZoneCameraMgr._mgr.ReleaseCameraHandle();
        if (Camera.Main.Is(out var camera))
            camera.FieldOfView = RaceFOV;
    }

    public void ReleaseCameraHandle()
    {
        if (_IsTakingCam && ZoneCameraMgr._mgr != null)
            ZoneCameraMgr._mgr.TakeCameraHandle();
        _IsTakingCam = false;
    }

    /// <summary>Called when the race's level is destroyed: shows the whole main screen again.</summary>
    public static void LetGo()
    {
        _IsTakingCam = false;
        Screen.ShowParts(ConstPetRace.eOutGameUIFlag);
    }

    // Whether the player has bet on this race. The second condition keeps filming the result when the next race is already open for bets.
    bool IsMine(ePetRaceState state) =>
        state >= ePetRaceState.StartPos
        && Info.existMyBetting > 0
        && (Info.ExistMyBet() || _CurrentRunningRaceIndex == Info.existMyBetting);

    void Begin(PetRaceCamEvent part)
    {
        if (part.mMyState <= ePetRaceState.Bet)
        {
            _CurrentRunningRaceIndex = -1;
            ReleaseCameraHandle();
            Screen.ShowParts(ConstPetRace.eOutGameUIFlag);
            return;
        }
        if (!IsMine(part.mMyState))
        {
            ReleaseCameraHandle();
            return;
        }
        if (part.mMyState <= ePetRaceState.Running)
            _CurrentRunningRaceIndex = Info.raceIndex;
        TakeCameraHandle();
        Screen.MakeWayForRace();
        if (part.mMyState == ePetRaceState.Running)
        {
            mOverrunnerList.Clear();
            mTempRunnerSort.Clear();
        }
        else if (part.mMyState >= ePetRaceState.Result)
            Screen.EndRaceOrder();
        Screen.ShowParts(ConstPetRace.eIngameUIFlag);
    }

    void End(PetRaceCamEvent part)
    {
        if (part.mMyState == ePetRaceState.Running)
        {
            Array.Clear(fPrevProgress);
            Array.Clear(fMinProgressApproaching);
        }
        else if (part.mMyState == ePetRaceState.End)
            ReleaseCameraHandle();
    }

    // ---- Filming

    void Play(PetRaceCamEvent part)
    {
        part.mTmCur += Clock.Delta;
        if (!IsMine(part.mMyState))
        {
            Screen.ShowParts(ConstPetRace.eOutGameUIFlag);
            Screen.EndRaceOrder();
            return;
        }
        switch (part.mMyState)
        {
            case ePetRaceState.StartPos or ePetRaceState.Introduce or ePetRaceState.Ready:
                Follow(part, 0, part.GetRate() * 100);
                break;
            case ePetRaceState.Running:
                var shown = part.mFirstRunnerTime <= 0 ? 1 : Math.Clamp(part.mTmCur / part.mFirstRunnerTime, 0, 1);
                GetRaceViewPos(part, Math.Min((int)(shown * iRunningCamChange), iRunningCamChange - 1) % Views);
                break;
            case ePetRaceState.Result or ePetRaceState.End:
                ResultView(part.mMyState == ePetRaceState.End ? 1 : part.GetRate());
                break;
        }
        ApplyCamera();
        Screen.ShowParts(ConstPetRace.eIngameUIFlag);
    }

    void Follow(PetRaceCamEvent part, int view, float position)
    {
        if (view < part.mAtMovePath.Length && part.mAtMovePath[view].Is(out var at))
            mCurrentAtPos = at.PointAt(position);
        if (view < part.mEyeMovePath.Length && part.mEyeMovePath[view].Is(out var eye))
            mCurrentEyePos = eye.PointAt(position);
    }

    /// <summary>Moves the view with the first, the last or the middle runner, and at the end with the winner.</summary>
    void GetRaceViewPos(PetRaceCamEvent part, int view)
    {
        // Insertion sort without allocation: the list is short and almost sorted.
        for (var i = 1; i < mPetRunnerList.Count; i++)
        for (var j = i; j > 0 && mPetRunnerList[j].GetFullPosition() > mPetRunnerList[j - 1].GetFullPosition(); j--)
            (mPetRunnerList[j], mPetRunnerList[j - 1]) = (mPetRunnerList[j - 1], mPetRunnerList[j]);
        if (mPetRunnerList.Count == 0)
            return;
        ReadOnlySpan<float> wanted =
        [
            mPetRunnerList[0].GetFullPosition(),
            mPetRunnerList[^1].GetFullPosition(),
            mPetRunnerList[mPetRunnerList.Count / 2].GetFullPosition(),
        ];
        for (var k = 0; k < Views; k++)
            Advance(k, wanted[k]);

        mTempRunnerSort.Clear();
        mTempRunnerSort.AddRange(mOverrunnerList);
        foreach (var runner in mPetRunnerList)
        {
            if (mOverrunnerList.Contains(runner))
                continue;
            mTempRunnerSort.Add(runner);
            if (runner.mOverRunTime <= 0)
                continue;
            if (mOverrunnerList.Count == 0)
                PetRaceMgr.instance.ResultEffect();
            mOverrunnerList.Add(runner);
        }

        Follow(part, view, fPrevProgress[view]);
        if (mOverrunnerList.Count > 0)
        {
            // Move smoothly from the present view to the winner.
            var winner = mOverrunnerList[0];
            var (rate, offset) = (Math.Clamp(winner.GetOverrunRate(), 0, 1), mCurrentEyePos - mCurrentAtPos);
            mCurrentAtPos = Vector3.Lerp(mCurrentAtPos, winner.Transform.Position, rate);
            mCurrentEyePos = Vector3.Lerp(mCurrentEyePos, winner.Transform.Position + offset, rate);
        }
        Screen.ShowRaceOrder(mTempRunnerSort);
        for (var i = 0; i < mTempRunnerSort.Count; i++)
            mTempRunnerSort[i].SetRankHUD(i);
    }

    // Moves the camera along the track. If the runner that it follows falls, it goes on slowly until he has caught up.
    void Advance(int view, float position)
    {
        var least = fPrevProgress[view] + fMinProgressPerSec * Clock.Delta;
        if (fPrevProgress[view] != 0 && position < least)
        {
            fMinProgressApproaching[view] = MathF.Min(fMinProgressApproaching[view] + Clock.Delta, fMinProgressApproachTime);
            position = least + (position - least) * fMinProgressApproaching[view] / fMinProgressApproachTime;
        }
        else
            fMinProgressApproaching[view] = 0;
        fPrevProgress[view] = position;
    }

    void ResultView(float rate)
    {
        // A player who arrives after the last finish has no winner recorded yet.
        if (mOverrunnerList.Count == 0 && mPetRunnerList.Count > 0)
            mOverrunnerList.Add(mPetRunnerList.MinBy(static runner => runner.mLapTime));
        if (mOverrunnerList.Count == 0)
            return;
        var winner = mOverrunnerList[0].Transform;
        var roll = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, Maths.Lerp(RollFrom, RollTo, rate) * Maths.DegToRad);
        mCurrentAtPos = winner.Position + Vector3.Transform(vResultCamPos_At, winner.Rotation);
        mCurrentEyePos = winner.Position + Vector3.Transform(vResultCamPos_Eye, winner.Rotation * roll);
    }

    void ApplyCamera()
    {
        var camera = Camera.Main;
        if (!_IsTakingCam || camera == null)
            return;
        // A player who arrives between the last finish and the end of the race has no view yet.
        if (mCurrentEyePos == default && mCurrentAtPos == default)
            return;
        if (mCurrentEyePos == mCurrentAtPos)
            mCurrentEyePos = mCurrentAtPos + new Vector3(0, 1, 1);
        camera.Transform.Position = mCurrentEyePos;
        camera.Transform.LookAt(mCurrentAtPos);
    }
}
