/*
 * Moves one pet along its track and plays its animations, on orders from PetRaceMgr. SetRunnerInfo
 * makes a plan of running and falling parts from the lap time and seed, and SetStep_Running starts
 * it at a given time. OnUpdate then calls UpdateRun, which turns time into a place on the spline;
 * after the lap time, RunOut lets the runner coast to a stop. Each step begins with Reset, so that
 * no flag or time of the last one remains.
 */
namespace Vandor.Client;

/// <summary>
/// The values index States, so both must keep the same order and count.
/// </summary>
public enum ePetRaceRunnerAni
{
    Idle,
    Idle01,
    Run,
    FallDown,
    Intro,
    Win,
    Lose,
}

/// <summary>Runner in the pet race. Its position depends only on its plan and the time, so it is the same on all clients.</summary>
public sealed class PetRaceRunner : EntityBehaviour
{
    /// <summary>
    /// Before is how far ahead of the finish CalcOverTime takes its second point to measure the
    /// speed.
    /// </summary>
    const float Fade = 0.1f,
        OverrunSeconds = 2,
        Before = 1 / 60f;

    static readonly int[] States =
    [
        Animator.HashOf("Base Layer.Idle"),
        Animator.HashOf("Base Layer.Idle01"),
        Animator.HashOf("Base Layer.Run"),
        Animator.HashOf("Base Layer.Falldown"),
        Animator.HashOf("Base Layer.Win"),
        Animator.HashOf("Base Layer.Win"),
        Animator.HashOf("Base Layer.Lose"),
    ];

    public int entityId = -1;
    public float mLapTime = 10,
        fOverrunWeight = 1;

    /// <summary>Whether the player has bet on this runner.</summary>
    public bool bMyBet;

    /// <summary>
    /// The first entry is the part being played. Finished parts are removed, so a plan serves for
    /// one run and SetRunnerInfo must make the next.
    /// </summary>
    List<RaceEvent> mRaceEventList = [];
    SplineMove2 mSplineMove;
    TData_PetRaceParticipationPet tRaceParticipation;
    PetRaceRankHUD mRankHUD;
    ePetRaceRunnerAni curAni;
    Vector3 mOverRunPos0,
        mOverRunPos1;
    Quaternion mOverRunRot = Quaternion.Identity;
    float mNextIdleTimeCur,
        mNextIdleTimeMax;
    bool mIsBetting;

    public bool mIsRunning { get; private set; }
    public bool mIsIntroduce { get; private set; }
    /// <summary>
    /// Leaves out the time of falls, which mTimeTot includes.
    /// </summary>
    public float mTimeRun { get; private set; }
    public float mTimeTot { get; private set; }
    /// <summary>
    /// Stays 0 until CalcOverTime has set the points of the run-out, and so tells whether that is
    /// still to be done.
    /// </summary>
    public float mOverRunTime { get; private set; }

    public float GetFullPosition() => mSplineMove == null ? 0 : mSplineMove.Position;

    public int _CurWaypoint => mSplineMove == null ? 0 : mSplineMove.CurrentWaypoint;

    /// <summary>
    /// With a lap of 30 seconds and a run-out of 2, a total of 31 gives 0.5. Without a run-out it
    /// is 1, even before the finish.
    /// </summary>
    public float GetOverrunRate() => mOverRunTime > 0 ? (mTimeTot - mLapTime) / mOverRunTime : 1;

    protected override void OnCreated()
    {
        base.OnCreated();
        mSplineMove = GUtilCore.GetOrAddComponent<SplineMove2>(Owner);
        if (SpawnerMgr.instance != null && Screen.MakeRankMark().Is(out var badge))
            (mRankHUD = badge).SetTarget(Transform);
    }

    protected override void OnDestroyed()
    {
        if (mRankHUD != null)
            Objects.Destroy(mRankHUD.Owner);
    }

    public void SetRunnerInfo(PetRunnerInfo runnerInfo, RacePath path, int rank, float overrunWeight)
    {
        Reset();
        fOverrunWeight = overrunWeight;
        tRaceParticipation = ConstPetRace.GetParticipationDataByEntityId(entityId);
        // Without data, the runner is reset but keeps its former lap time, plan and track.
        if (runnerInfo is null)
            return;
        mLapTime = runnerInfo.lapTime;
        // The 100 is the whole distance, so distances in the plan are percentages of the track. A
        // fall takes 1.5 seconds if there is no participation data.
        ConstPetRace.GeneratePetRaceRunnerEvent(
            out mRaceEventList,
            rank,
            mLapTime,
            100,
            runnerInfo.randomSeed,
            tRaceParticipation?.FallDownTime ?? 1.5f
        );
        mSplineMove.PathContainer = path;
    }

    void Reset()
    {
        (mTimeRun, mTimeTot, mOverRunTime) = (0, 0, 0);
        (mOverRunPos0, mOverRunPos1, mOverRunRot) = (default, default, Quaternion.Identity);
        (mIsRunning, mIsIntroduce, mIsBetting) = (false, false, false);
    }

    public void SetStep_LockerRoom(Transform box)
    {
        // Comes before the check, so that a runner without a box stops running, too.
        Reset();
        if (box == null)
            return;
        (Transform.Position, Transform.Rotation) = (box.Position, box.Rotation);
        PlayAni(ePetRaceRunnerAni.Idle);
        // Set after Reset, which clears it. It makes OnUpdate call Stretch.
        mIsBetting = true;
    }

    public void SetStep_StartPos()
    {
        Reset();
        if (!mSplineMove.IsReady)
            return;
        mSplineMove.SetPosition(0);
        PlayAni(ePetRaceRunnerAni.Idle);
    }

    public void SetStep_Introduce()
    {
        Reset();
        PlayAni(ePetRaceRunnerAni.Intro);
        mIsIntroduce = true;
    }

    public void SetStep_Result(bool won)
    {
        // Ends the run but leaves the position, so the runner plays the animation where it stands.
        Reset();
        PlayAni(won ? ePetRaceRunnerAni.Win : ePetRaceRunnerAni.Lose);
    }

    // ---- Running

    /// <summary>Puts the runner where it is <paramref name="startTime"/> seconds after the start.</summary>
    public void SetStep_Running(float startTime)
    {
        Reset();
        var (run, ani) = (0f, ePetRaceRunnerAni.Idle);
        // Passes over the parts that have ended and finds the current one. Take Run from 0 to 10,
        // a fall from 10 to 11.5, then Run, with a start at 11: run becomes 10, the fall stands at
        // 1 second and its animation is chosen.
        foreach (var part in mRaceEventList)
        {
            part.mIsBegin = true;
            var isRun = part.mEventType == eRaceEventType.Run;
            if (part.mTotalTimeEnd <= startTime)
            {
                (part.mTimeCur, part.mIsEnd) = (part.mTimeMax, true);
                run += isRun ? part.mTimeMax : 0;
                continue;
            }
            part.mTimeCur = startTime - part.mTotalTimeBegin;
            run += isRun ? part.mTimeCur : 0;
            ani = isRun ? ePetRaceRunnerAni.Run : ePetRaceRunnerAni.FallDown;
            break;
        }
        // UpdateRun takes the first entry for the current part, so the finished ones must go.
        mRaceEventList.RemoveAll(static part => part.mTimeCur >= part.mTimeMax);
        if (!mSplineMove.IsReady)
        {
            GLog.LogError("트랙 or Spline 이 없습니다.");
            return;
        }
        (mIsRunning, mTimeTot, mTimeRun) = (true, startTime, run);
        UpdateRun(0);
        PlayAni(ani);
    }

    protected override void OnUpdate()
    {
        if (mIsRunning)
            UpdateRun(Clock.Delta);
        else
        {
            if (mIsBetting)
                Stretch();
            if (mRankHUD != null && mRankHUD.Owner.Active)
                mRankHUD.Owner.SetActive(false);
        }
        // Starts Run again if the animator has ended up in another state. It waits while a fade is
        // on, or it would begin the fade anew in each frame.
        if (curAni == ePetRaceRunnerAni.Run && MyAnimator != null && !MyAnimator.Fading() && !IsAnimState(States[(int)curAni]))
            PlayAni(curAni);
    }

    // Plays a small idle animation now and then while the runner waits in its box.
    void Stretch()
    {
        // Waits last from 5 to 15 seconds. Reset leaves both timers alone.
        if (mNextIdleTimeMax <= 0)
            mNextIdleTimeMax = Dice.Range(0f, 10f) + 5;
        mNextIdleTimeCur += Clock.Delta;
        if (mNextIdleTimeCur < mNextIdleTimeMax)
            return;
        PlayAni(ePetRaceRunnerAni.Idle01);
        (mNextIdleTimeCur, mNextIdleTimeMax) = (0, Dice.Range(0f, 10f) + 5);
    }

    void UpdateRun(float delta)
    {
        mTimeTot += delta;
        // A lap time of 0 would mean a division by zero below.
        if (mLapTime <= 0)
            return;
        if (mTimeTot >= mLapTime)
        {
            RunOut(delta);
            return;
        }
        // Rounding can end the plan a frame before the lap. The time of falls counts, too, or the runner would jump back from the line.
        var place = mTimeTot / mLapTime;
        var carry = 0f;
        // Moves the current part on. If it ends, the surplus goes to the next part: at 9.99 of 10
        // seconds, a frame of 0.03 carries over 0.02, so the plan keeps up with the clock.
        if (mRaceEventList.Count > 0)
        {
            var part = mRaceEventList[0];
            part.mTimeCur += delta;
            mTimeRun += part.mEventType == eRaceEventType.Run ? delta : 0;
            if (part.mTimeCur >= part.mTimeMax)
            {
                carry = part.mTimeCur - part.mTimeMax;
                mRaceEventList.RemoveAt(0);
            }
        }
        if (mRaceEventList.Count > 0)
        {
            var part = mRaceEventList[0];
            if (!part.mIsBegin)
            {
                part.mIsBegin = true;
                var isRun = part.mEventType == eRaceEventType.Run;
                if (carry > 0)
                {
                    part.mTimeCur = carry;
                    mTimeRun += isRun ? carry : 0;
                }
                PlayAni(isRun ? ePetRaceRunnerAni.Run : ePetRaceRunnerAni.FallDown);
            }
            // A part from 40 to 60 that is 2 of its 4 seconds in gives 50, and so a place of 0.5.
            // A part without length stays at its begin.
            var rate = part.mTimeMax > 0 ? Math.Clamp(part.mTimeCur / part.mTimeMax, 0, 1) : 0;
            place = (part.mTotalDistBegin + (part.mTotalDistEnd - part.mTotalDistBegin) * rate) * 0.01f;
        }
        mSplineMove.SetPosition(place * 100);
    }

    // ---- After the finish

    void CalcOverTime()
    {
        mSplineMove.SetPosition(100);
        var end = mSplineMove.PathContainer.PointAt(100);
        // The place 1/60 second before the finish at the average speed of the lap: about 99.94
        // percent for a lap of 30 seconds.
        var last = mSplineMove.PathContainer.PointAt((mLapTime - Before) / mLapTime * 100);
        var way = end - last;
        mOverRunPos0 = end;
        // Dividing by Before gives the speed per second. The runner goes straight on for 0.75
        // seconds' worth of it times the weight, so a weight of 0.8 gives 0.6.
        mOverRunPos1 = end + way / Before * (PetRaceMgr.fOverrunLength * fOverrunWeight);
        mOverRunTime = OverrunSeconds;
        mOverRunRot = Maths.LookRotation(way with { Y = 0 }, Vector3.UnitY);
    }

    void RunOut(float delta)
    {
        if (mOverRunTime <= 0)
            CalcOverTime();
        mTimeRun += delta;
        var rate = (mTimeTot - mLapTime) / mOverRunTime;
        if (rate >= 1)
        {
            (mIsRunning, rate) = (false, 1);
            PlayAni(ePetRaceRunnerAni.Idle);
        }
        // The sine rises fast at first and flattens out, so the runner slows to a stop: half the
        // time covers about 71 percent of the way.
        Transform.Position = Vector3.Lerp(mOverRunPos0, mOverRunPos1, MathF.Sin(rate * MathF.PI / 2));
        Transform.Rotation = mOverRunRot;
    }

    /// <summary>Puts the runner where it stops after the finish.</summary>
    public void SetPosToOverPos()
    {
        if (!mSplineMove.IsReady)
            return;
        if (mOverRunTime <= 0)
            CalcOverTime();
        (Transform.Position, Transform.Rotation) = (mOverRunPos1, mOverRunRot);
    }

    // ---- Animations and effects

    public void SetRankHUD(int rIdx)
    {
        if (mRankHUD != null)
            mRankHUD.SetRank(rIdx);
    }

    public void PlayAni(ePetRaceRunnerAni ani)
    {
        // Stored before the check, so that OnUpdate can still start Run once there is an animator.
        curAni = ani;
        if (MyAnimator == null)
            GLog.LogError("펫 러너 애니메이터 없음");
        else
            MyAnimator.CrossFade(States[(int)ani], Fade);
    }

    public override void OnAnimEvent_Sound(int stateHash, string param) => SoundMgr.instance.PlaySoundEffect(param);

    /// <summary>Hidden for players who only want to see effects of their own hero.</summary>
    public override void OnAnimEvent_Effect(int stateHash, string param)
    {
        if (SettingUIOptions._showViewEffect >= (int)eSettingShowVFX.NoOtherPlayer && EffectParam.Of(param) is { } read)
            SpawnEfxObj(read.Bundle, read.Asset, read.Bone, read.Attaches, read.Offset);
    }

    public string GetDebugString() =>
        mRaceEventList.Count == 0
            ? ""
            : string.Format(
                System.Globalization.CultureInfo.InvariantCulture,
                "lapTime : {3}, eStart : {0}, eEnd : {1}, mTimeCur : {2}, mTimeMax : {4}, mTimeTot : {5}",
                mRaceEventList[0].mTotalDistBegin,
                mRaceEventList[0].mTotalDistEnd,
                mRaceEventList[0].mTimeCur,
                mLapTime,
                mRaceEventList[0].mTimeMax,
                mTimeTot
            );
}
