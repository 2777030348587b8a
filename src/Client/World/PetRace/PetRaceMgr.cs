/*
 * Builds the pet race from the server's data and takes it through its states, from betting to the
 * result. OnUpdate calls Sync_PetRace for new data while no race is playing, and Step in the
 * frames of a race. Sync_PetRace lays out the timetable, fills the lanes and sets the clock; Step
 * moves that clock on and calls Enter when a part ends. Enter gives runners, camera, sounds and
 * screen their orders for the new state. All of them share mStateCur, mRaceTimeCur and the lane
 * lists.
 */
namespace Vandor.Client;

/// <summary>Start and length of one part of the race, in seconds on the race's clock.</summary>
public sealed class RaceTimeFlow
{
    public float tmBegin,
        tmMax;

    /// <summary>
    /// The end of this part is the start of the next: with tmBegin 3 and tmMax 6 it is 9.
    /// </summary>
    public float GetNextEventStartTime() => tmBegin + tmMax;
}

/// <summary>Manager of the pet race in its zone. It rebuilds the race when the server sends new data, and then plays its parts by a clock
/// that all clients share. It is part of the zone's level and is destroyed with it.</summary>
public sealed class PetRaceMgr : MonoSingletonDestroyOnLoad<PetRaceMgr>
{
    public const int Lanes = 6;
    /// <summary>
    /// Seconds of running at finishing speed that give the length of the run-out: 8 units per
    /// second with weight 1 make 6 units.
    /// </summary>
    public const float fOverrunLength = 0.75f;
    const float fResultEffectInterval = 1,
        fRunningWowInterval = 5,
        FarthestTouch = 30,
        IntroduceStep = 0.2f,
        MostDrift = 0.08f,
        LongestEnd = 10;
    const string strRunningWowSound = "Racing_Wow";

    /// <summary>
    /// Sync_PetRace puts the parts end to end in this order, which must match ePetRaceState because
    /// Step goes on by adding one. A null key marks a length that isn't configured: Running lasts
    /// as long as the slowest lap.
    /// </summary>
    static readonly (ePetRaceState State, string Key, float Default)[] Lengths =
    [
        (ePetRaceState.StartPos, "PetRaceStartPosTime", 3),
        (ePetRaceState.Introduce, "PetRaceIntroduceTime", 6),
        (ePetRaceState.Ready, "PetRaceReadyTime", 3),
        (ePetRaceState.Running, null, 0),
        (ePetRaceState.Result, "PetRaceRunFinishDelayTime", 4),
        (ePetRaceState.End, "PetRaceFinishTime", 4),
    ];

    /// <summary>
    /// The index of a runner is its lane, and also the index of its box, track and lap checker.
    /// </summary>
    readonly List<PetRaceRunner> mPetRunnerList = [];
    readonly List<Transform> mLockerRoomList = [];
    /// <summary>
    /// Holds null for a track that the level lacks, so that later lanes keep their index. The list
    /// of lap checkers does the same.
    /// </summary>
    readonly List<RacePath> mTrackContainerList = [];
    readonly List<PetRaceLabChecker> lapChecker = [];
    readonly List<Transform> mResultEffectPosList = [];
    readonly List<SceneObject> tempEffectGOlist = [];
    readonly Dictionary<int, PetRaceRunner> mCachedRunnersList = [];
    /// <summary>
    /// The lengths are read from the configuration once, when the manager is made. None and Bet
    /// have no entry, which TimeInState allows for.
    /// </summary>
    readonly Dictionary<ePetRaceState, RaceTimeFlow> mRaceTimeFlowList = Lengths.ToDictionary(
        static one => one.State,
        static one => new RaceTimeFlow { tmMax = one.Key is null ? 0 : ConstDataMgr.GetDesignerConfigValue(one.Key, one.Default) }
    );
    readonly Dictionary<ePetRaceState, PetRaceCamEvent> mCamEventPositionList = [];
    PetRaceCam mPetRaceCam;
    Routine coResultEffect;
    /// <summary>
    /// mCurRaceIndex is the race the lanes were built for. It can lag behind _RaceInfo.raceIndex
    /// while a result is still shown.
    /// </summary>
    int mCurRaceIndex,
        _leftRace = -1,
        mReadyCount = -1,
        mWinner = -1;
    /// <summary>
    /// mRaceTimeCur is in seconds on the race's clock: StartPos begins at 0, and the time before
    /// that is negative.
    /// </summary>
    float mRaceTimeCur,
        fWowSoundRemainTime;
    ePetRaceState mStateCur;

    public static PetRaceInfo _RaceInfo => ConstPetRace._RaceInfoHolder;
    public List<PetRaceRunner> _PetRunnerList => mPetRunnerList;
    public ePetRaceState _CurState => mStateCur;
    public static int _MaxLabCount => 2;

    /// <summary>
    /// Null if the current race has no runner with this id.
    /// </summary>
    public static PetRunnerInfo GetRunnerInfo(int entityId) => _RaceInfo.curRaceRunnerList.Find(runner => runner.runnerId == entityId);

    public static PetBetInfo GetCurBettingInfo(int entityId) => _RaceInfo.curRaceBetList.Find(bet => bet.runnerId == entityId);

    public static PetBetInfo GetPrevBettingInfo(int entityId) => _RaceInfo.prevRaceBetList.Find(bet => bet.runnerId == entityId);

    public static PetRecordInfo GetRecordInfo(int entityId) => _RaceInfo.raceRecordList.GetValueOrDefault(entityId);

    // ---- The level

    protected override void AwakeSelf()
    {
        mLockerRoomList.AddRange(ChildrenOf("PetLockerRoom"));
        mResultEffectPosList.AddRange(ChildrenOf("ResultEffectPosition"));
        for (var i = 0; i < Math.Min(Lanes, mLockerRoomList.Count); i++)
        {
            // Each handler needs its own copy. The loop variable is shared, so all handlers would
            // see its final value.
            var box = i;
            if (mLockerRoomList[i].Get<TouchBoundObject>().Is(out var touch))
                touch.OnTouch = distance => OnTouchLockerRoomRunner(box, distance);
        }
        for (var lane = 0; lane < Lanes; lane++)
        {
            var track = Owner.Find($"tracks/track_{lane:D2}_00");
            mTrackContainerList.Add(track == null ? null : track.Get<RacePath>());
            lapChecker.Add(track == null ? null : track.Get<PetRaceLabChecker>());
        }
        mPetRaceCam = new SceneObject("PetRaceCam", Transform).Add<PetRaceCam>();
        // Sync_PetRace and Enter read this dictionary without a check, so each state needs an
        // entry. The names of the enum are part of the path to the presets.
        foreach (var state in Enum.GetValues<ePetRaceState>())
            mCamEventPositionList[state] = PetRaceCamEvent.FromPreset(Owner.Find("RaceStateCameraPreset/" + state), state);
        Screen.EndRaceOrder();
    }

    IEnumerable<Transform> ChildrenOf(string name) => Owner.Find(name).Is(out var found) ? found.Transform.Children : [];

    protected override void OnDestroySelf()
    {
        // The race's data is reached through a static holder, so it would stay filled if only the
        // level were destroyed.
        _RaceInfo.InitRaceInfo();
        CleanResultEffect();
        Screen.EndRaceOrder();
        PetRaceCam.LetGo();
    }

    // ---- Bets

    public bool IsBetState() => mStateCur == ePetRaceState.Bet;

    /// <summary>
    /// Stricter than IsBetState: with 59.9 seconds left on the server's clock it is already false.
    /// </summary>
    public bool IsAbleBetting() => (_RaceInfo.nextRaceTime - GTimeMgr.GetNow_Server()).TotalSeconds >= 60 && IsBetState();

    /// <summary>Opens the window with all runners, if betting is open. Used by the race's button and its NPC.</summary>
    public bool OnClickPetRaceBtn()
    {
        if (IsBetState())
        {
            Screen.OpenWindow(eMenuType.PetRace);
            return true;
        }
        GameMsgCore.instance.Show_GameMsgBoxKey("UI_PetRace_RacingBettingStop_Title", "UI_PetRace_RacingBettingStop_Desc");
        return false;
    }

    void OnTouchLockerRoomRunner(int box, float distance)
    {
        // Enter puts runner i into box i, so the box number finds the runner. A box beyond the
        // last runner is ignored.
        if (distance <= FarthestTouch && box < mPetRunnerList.Count)
            OpenBettingPopupByEntityId(mPetRunnerList[box].entityId);
    }

    public void OpenBettingPopupByEntityId(int entityId)
    {
        if (!IsBetState())
            return;
        if (ConstPetRace.IsBettingAble(entityId))
            Screen.AskForStake(entityId);
        else
            GameMsgCore.instance.Show_GameMsgBoxKey("UI_PetRace_DontBettingTitle", "UI_PetRace_DontBettingMaxPetNumberDesc");
    }

    public void PopupNotifyUI_RemainTime(ePetRaceNotice typeNotice)
    {
        // Up to Sec_5, the value of the enum is itself the number put into the text.
        if (typeNotice <= ePetRaceNotice.Sec_5)
        {
            Screen.ShowRaceNotice(StringFormatKey("UI_PetRace_WordRaceStartTime", (int)typeNotice));
            return;
        }
        var text = GetLanguageText(typeNotice == ePetRaceNotice.Min_1 ? "UI_PetRace_RaceStart1Minutes" : "UI_PetRace_RaceStart2Minutes");
        GameMsgCore.instance.Show_RollingText(text);
        ConstSocial.AddSystemChat(text, true);
    }

    // ---- The clock

    protected override void OnUpdate()
    {
        // Data of a race that the player has already left, for example after a reconnect, must not lead him back into it.
        var isLeft = _RaceInfo.isRacing && _RaceInfo.raceIndex == _leftRace;
        if (mStateCur is ePetRaceState.None or ePetRaceState.Bet && !_RaceInfo.isRunnerInfoSync && !isLeft)
            Sync_PetRace();
        if (mStateCur >= ePetRaceState.StartPos)
            Step();
    }

    /// <summary>Rebuilds the race from the server's data.</summary>
    void Sync_PetRace()
    {
        var info = _RaceInfo;
        mCurRaceIndex = info.raceIndex;
        var next = 0f;
        // With the default lengths and a slowest lap of 30 seconds, Running goes from 12 to 42,
        // Result to 46 and End to 50. StateAt looks up the clock in these times, so they must be
        // set first.
        foreach (var (state, _, _) in Lengths)
        {
            var flow = mRaceTimeFlowList[state];
            // DefaultIfEmpty gives 0 for a race without runners, where Max alone would throw.
            if (state == ePetRaceState.Running)
                flow.tmMax = info.curRaceRunnerList.Select(static runner => runner.lapTime).DefaultIfEmpty().Max();
            flow.tmBegin = next;
            next = flow.GetNextEventStartTime();
            mCamEventPositionList[state].mTmMax = flow.tmMax;
        }
        var (now, clock) = StateAt(info);

        // Runners are only hidden, not destroyed. RunnerOf takes them from its cache if they run
        // again.
        foreach (var runner in mPetRunnerList)
            runner.Owner.SetActive(false);
        mPetRunnerList.Clear();
        mWinner = -1;
        var order = info.curRaceRunnerList.ToList();
        // During betting, the rank is just the place in the server's list. Once the race is on, it
        // is the place by lap time, with 0 for the winner.
        if (now > ePetRaceState.Bet)
            order = [.. order.OrderBy(static runner => runner.lapTime)];
        foreach (var runnerInfo in info.curRaceRunnerList)
        {
            if (!RunnerOf(runnerInfo.runnerId).Is(out var runner))
                continue;
            // A runner without a model was skipped above, so the next one takes its lane and no
            // gap is left. The rank still counts the skipped one.
            var (lane, rank) = (mPetRunnerList.Count, order.IndexOf(runnerInfo));
            runner.Owner.SetActive(true);
            // The last argument scales the run-out. The winner gets 1; rank 3 of 6 with a roll of
            // 0.5 gets 1 - 0.5 * 3 / 6 * 0.8 = 0.8.
            runner.SetRunnerInfo(
                runnerInfo,
                lane < mTrackContainerList.Count ? mTrackContainerList[lane] : null,
                rank,
                1 - Dice.Value * rank / order.Count * 0.8f
            );
            runner.bMyBet = info.existMyBetting == mCurRaceIndex && GetCurBettingInfo(runnerInfo.runnerId) is { IsMine: true };
            if (rank == 0)
                mWinner = lane;
            mPetRunnerList.Add(runner);
        }
        // A correction of the clock must not repeat the start signal, nor close what the player has opened since.
        var goesOn = now > ePetRaceState.Bet && now == mStateCur;
        if (!goesOn)
            mPetRaceCam.ClearEventClone();
        mPetRaceCam.SetPetRunnerList(mPetRunnerList);
        // Enter works out the time within the state from this clock, so it must be set before the
        // call.
        mRaceTimeCur = clock;
        Enter(now, goesOn);
        if (now is ePetRaceState.Result or ePetRaceState.End)
            foreach (var runner in mPetRunnerList)
                runner.SetPosToOverPos();
        // Marks the data as used. Without this, OnUpdate would rebuild the race in each frame of
        // betting.
        info.isRunnerInfoSync = true;
    }

    (ePetRaceState State, float Clock) StateAt(PetRaceInfo info)
    {
        if (!info.isRacing)
            return (ePetRaceState.Bet, 0);
        var time = info.RaceTimeNow;
        // A race that is still to come waits in StartPos with a negative clock: from -2, a
        // StartPos of 3 seconds takes 5.
        if (time < 0)
            return (ePetRaceState.StartPos, time);
        if (time > mRaceTimeFlowList[ePetRaceState.End].GetNextEventStartTime())
            return (ePetRaceState.End, time);
        // A part includes its begin but not its end: with Ready from 9 to 12, a time of exactly 12
        // is Running.
        foreach (var (state, flow) in mRaceTimeFlowList)
            if (state != ePetRaceState.End && time >= flow.tmBegin && time < flow.GetNextEventStartTime())
                return (state, time);
        return (ePetRaceState.Bet, 0);
    }

    PetRaceRunner RunnerOf(int entityId)
    {
        if (mCachedRunnersList.TryGetValue(entityId, out var known) && known != null)
            return known;
        // Both the table row and the model are needed. Otherwise the caller gets null and leaves
        // the runner out.
        if (
            GExcelTableMgr.EntityTable.TryGetData(entityId) is not { } row
            || !Resources.Load<SceneObject>(row.BundleName, GUtilCore.AssetPathNameOnly(row.Prefab)).Is(out var template)
        )
        {
            GLog.LogError($"There is no model for runner {entityId}");
            return null;
        }
        var made = GUtilCore.NewPrefabGameObj(template, Owner, "runner_" + entityId);
        made.Transform.LocalScale = new(row.DrawScale);
        GUtilCore.SetLayer(made, Layers.Pet);
        made.SetActive(true);
        var runner = made.Add<PetRaceRunner>();
        // Must be set before SetRunnerInfo, which looks up the participation data by it.
        runner.entityId = entityId;
        MecanimEventEmitterWithExcel.Attach(runner, eAnimEntityType.Pet, row.Prefab);
        return mCachedRunnersList[entityId] = runner;
    }

    float TimeInState => mRaceTimeCur - (mRaceTimeFlowList.TryGetValue(mStateCur, out var flow) ? flow.tmBegin : 0);

    /// <summary>Whether the race here isn't where it is on other clients, for example after a very long frame or late packets.</summary>
    bool HasDrifted =>
        _RaceInfo.isRacing
        && _RaceInfo.raceIndex == mCurRaceIndex
        && mStateCur <= ePetRaceState.Running
        && Math.Abs(_RaceInfo.RaceTimeNow - mRaceTimeCur) > MostDrift;

    /// <summary>
    /// Moves the clock on by a frame, then does the work of the state or goes to the next one. At
    /// most one part ends per call. The clock isn't reset at a border, so if StartPos ends at 3.02
    /// instead of 3, Introduce starts at 0.02.
    /// </summary>
    void Step()
    {
        mRaceTimeCur += Clock.Delta;
        // A clock at 20.0 against 20.1 on the server leads to a rebuild. Sync_PetRace then enters
        // the right state itself, so the rest of Step is skipped.
        if (HasDrifted)
        {
            Sync_PetRace();
            return;
        }
        var (time, length) = (TimeInState, mRaceTimeFlowList[mStateCur].tmMax);
        var over = time >= length;
        switch (mStateCur)
        {
            case ePetRaceState.Introduce when !over:
                Introduce(time);
                break;
            case ePetRaceState.Ready when !over:
                CountDown(length - time);
                break;
            case ePetRaceState.Running when !over:
                Cheer();
                CountLaps();
                break;
            case ePetRaceState.Result:
                Cheer();
                break;
            case ePetRaceState.End:
                if (_RaceInfo.raceIndex != mCurRaceIndex && over)
                    Sync_PetRace();
                // Sync_PetRace may just have changed the state, so it is tested again. With the
                // default length of 4 seconds, betting opens by itself after 14.
                if (mStateCur == ePetRaceState.End && time >= length + LongestEnd)
                    Enter(ePetRaceState.Bet);
                return;
        }
        if (over)
            Enter(mStateCur + 1);
    }

    /// <summary>Opens the betting again for a player who has closed the result.</summary>
    public void ChangeStateToBetting()
    {
        if (mStateCur == ePetRaceState.Bet)
            return;
        _leftRace = mCurRaceIndex;
        Enter(ePetRaceState.Bet);
    }

    /// <summary>
    /// Switches to a state and brings runners, camera and screen into line with it. With goesOn,
    /// the state is the same as before and only the clock was corrected: the runners are set again,
    /// because their plans are new, but the start sounds are left out and the camera keeps its
    /// event.
    /// </summary>
    void Enter(ePetRaceState state, bool goesOn = false)
    {
        mStateCur = state;
        var time = TimeInState;
        if (state == ePetRaceState.Bet)
            mPetRaceCam.ClearEventClone();
        switch (state)
        {
            case ePetRaceState.Bet:
                // Runners without a box get the call, too, since it also ends their run.
                for (var i = 0; i < mPetRunnerList.Count; i++)
                    mPetRunnerList[i].SetStep_LockerRoom(i < mLockerRoomList.Count ? mLockerRoomList[i] : null);
                time = 0;
                break;
            case ePetRaceState.StartPos or ePetRaceState.Introduce or ePetRaceState.Ready:
                // This also clears mIsIntroduce, which Introduce tests before it starts a runner's
                // animation.
                foreach (var runner in mPetRunnerList)
                    runner.SetStep_StartPos();
                if (state == ePetRaceState.StartPos && !goesOn)
                    Screen.CloseRace();
                mReadyCount = -1;
                if (state == ePetRaceState.Ready && !goesOn)
                    SoundMgr.instance.PlaySoundEffect("Pet_Ready");
                break;
            case ePetRaceState.Running:
                foreach (var runner in mPetRunnerList)
                    runner.SetStep_Running(time);
                if (goesOn)
                    break;
                fWowSoundRemainTime = fRunningWowInterval;
                SoundMgr.instance.PlaySoundEffect("Pet_Start");
                SoundMgr.instance.PlaySoundEffect(strRunningWowSound);
                // The highest lap is static and still holds the value of the last race, which
                // would keep the laps of this one from being shown.
                PetRaceLabChecker.InitCount();
                Screen.ShowLap(0, _MaxLabCount);
                break;
            case ePetRaceState.Result:
                // mWinner is -1 if the fastest runner has no model, and then all others lose.
                for (var i = 0; i < mPetRunnerList.Count; i++)
                    mPetRunnerList[i].SetStep_Result(i == mWinner);
                break;
        }
        if (goesOn)
            mPetRaceCam.SetTime(time);
        else
            mPetRaceCam.PushEventClone(mCamEventPositionList[state], time);
        if (state == ePetRaceState.Ready)
            CountDown(mRaceTimeFlowList[state].tmMax - time);
        // The fastest comes first. Runners with equal lap times stay in the order of their lanes.
        if (state == ePetRaceState.End)
            Screen.ShowRaceResult([
                .. mPetRunnerList.OrderBy(static runner => runner.mLapTime).Select(static runner => (runner.entityId, runner.bMyBet)),
            ]);
    }

    void Introduce(float time)
    {
        // Runner i begins 0.2 * i seconds into the state, so the sixth begins after 1 second.
        for (var i = 0; i < mPetRunnerList.Count; i++)
            if (!mPetRunnerList[i].mIsIntroduce && time >= IntroduceStep * i)
                mPetRunnerList[i].SetStep_Introduce();
    }

    void CountDown(float left)
    {
        // Open the popup at three; it counts down by itself. The rounding makes a late frame start it, too.
        var count = (int)MathF.Ceiling(left);
        // With 2.98 seconds left the count is 3, and later frames with the same count stop here. A
        // player who joins with 1.5 left gets 2, and so no popup.
        if (count < 0 || count == mReadyCount)
            return;
        mReadyCount = count;
        if (count == 3)
            Screen.CountDownToRace();
    }

    void Cheer()
    {
        // Running and Result share this timer, so the rhythm of the sound goes on from one to the
        // other.
        fWowSoundRemainTime -= Clock.Delta;
        if (fWowSoundRemainTime > 0)
            return;
        SoundMgr.instance.PlaySoundEffect(strRunningWowSound);
        fWowSoundRemainTime = fRunningWowInterval;
    }

    void CountLaps()
    {
        // The checkers share one highest lap, so a runner behind the leader changes nothing on the
        // screen.
        for (var i = 0; i < mPetRunnerList.Count; i++)
            if (i < lapChecker.Count && lapChecker[i] != null)
                lapChecker[i].Pass(mPetRunnerList[i]._CurWaypoint);
    }

    // ---- Fireworks

    public void ResultEffect()
    {
        // Ends an earlier show first, so that its routine and effects don't mix with the new ones.
        CleanResultEffect();
        coResultEffect = StartRoutine(Fireworks());
    }

    /// <summary>
    /// One place is lit per second, and the effects stay 5 seconds more: three places take 8
    /// seconds in all.
    /// </summary>
    IEnumerator Fireworks()
    {
        foreach (var place in mResultEffectPosList)
        {
            SoundMgr.instance.PlaySoundEffect("Fireworks");
            if (EfxMgr.NewEfxObj("vfx_common", "Common_E_Fireworks01", place.Position).Is(out var effect))
                tempEffectGOlist.Add(effect);
            yield return Wait.Seconds(fResultEffectInterval);
        }
        yield return Wait.Seconds(5);
        CleanResultEffect();
    }

    public void CleanResultEffect()
    {
        if (coResultEffect != null)
            StopRoutine(coResultEffect);
        coResultEffect = null;
        foreach (var effect in tempEffectGOlist)
            Objects.Destroy(effect);
        tempEffectGOlist.Clear();
    }
}

/// <summary>
/// The order is part of the logic: Step adds one to get the next state, and other code compares
/// states by size.
/// </summary>
public enum ePetRaceState
{
    None,
    Bet,
    StartPos,
    Introduce,
    Ready,
    Running,
    Result,
    End,
}

public partial interface IScreen
{
    void AskForStake(int entityId);

    /// <summary>The race starts: closes all windows except its own result.</summary>
    void MakeWayForRace();

    /// <summary>Shows only these parts of the main screen.</summary>
    void ShowParts(eMainUIPartFlag parts);
    void ShowRaceNotice(string text);
    void CountDownToRace();
    /// <summary>
    /// Gets lap 0 when Running begins, and after that the leader's lap, which is capped at the lap
    /// count.
    /// </summary>
    void ShowLap(int lap, int of);

    /// <summary>Shows the six runners in their present order.</summary>
    void ShowRaceOrder(List<PetRaceRunner> sorted);
    void EndRaceOrder();
    void ShowRaceResult(List<(int EntityId, bool IsMine)> order);
}
