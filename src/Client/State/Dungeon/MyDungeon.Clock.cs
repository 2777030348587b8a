#nullable enable
namespace Vandor.Client;

// Timing of a dungeon run: the start, the time limit, respawning and the exit. The zone calls Step each frame, so that it works without a
// window.
public static partial class MyDungeon
{
    const float CountDown = 6,
        RespawnTime = 10,
        BeforeResult = 4,
        ShowsResult = 10,
        ShowsResultOfWar = 30;

    static double _beginsAt,
        mLimitTime,
        mRevivalTime,
        _leavesAt;
    static float _limit;
    static int mOldRound,
        _endedIn;
    static bool _runs,
        _tellsRespawn;

    /// <summary>Dungeon that the hero has just left; its window opens again outside.</summary>
    static int mDungeonZoneID;

    public static eDungeonState mDungeonState { get; private set; }

    static double Now => Clock.Real;

    /// <summary>Seconds left in the run, or the full time limit before it begins.</summary>
    public static int RemainTime =>
        mLimitTime <= 0 ? 0
        : _runs ? (int)Math.Max(0, mLimitTime - Now)
        : (int)_limit;

    /// <summary>Seconds until the hero is moved out after the end of the run.</summary>
    public static int LeavesIn => _leavesAt <= 0 ? 0 : (int)Math.Ceiling(Math.Max(0, _leavesAt - Now));

    static void ResetClock()
    {
        (_beginsAt, _limit, mLimitTime, mRevivalTime, _leavesAt) = (0, 0, 0, 0, 0);
        (mOldRound, _runs, _tellsRespawn, mDungeonState) = (0, false, false, eDungeonState.NONE);
    }

    /// <summary>Called each frame.</summary>
    public static void Step()
    {
        if (_beginsAt > 0 && Now >= _beginsAt)
            Begin();
        if (_runs && mLimitTime > 0 && Now > mLimitTime)
            Stop();
        if (_leavesAt > 0 && Now >= _leavesAt)
            Leave();
    }

    // ---- Start

    /// <summary>Starts the countdown when all heroes have arrived. There is none if the run has already begun.</summary>
    public static void Start(bool alreadyWorks)
    {
        if (alreadyWorks)
            Begin();
        else
            _beginsAt = Now + CountDown;
    }

    static void Begin()
    {
        _beginsAt = 0;
        (_runs, mDungeonState) = (true, eDungeonState.START);
        AutoDungeonQuest();
        ProcessTriggerMovie();
    }

    // ---- Time limit

    public static void Remain_StopWatch(int remain_second)
    {
        mLimitTime = Now + remain_second;
        (_runs, mDungeonState) = (true, eDungeonState.START);
    }

    /// <summary>In some dungeons each round has its own time limit.</summary>
    static void FollowRound()
    {
        if (Kind is not (eZoneUIType.Abyss or eZoneUIType.BossWave) || ObjectiveOf(MainQuest!) is not { } step)
            return;
        if (Kind == eZoneUIType.BossWave)
            ConstDungeon.mCurBossWaveQuestStepNum = Math.Max(ConstDungeon.mCurBossWaveQuestStepNum, step.ObjectiveIndex);
        if (step.ObjectiveIndex <= mOldRound)
            return;
        mOldRound = step.ObjectiveIndex;
        if (Kind == eZoneUIType.Abyss && step.LimitTime > 0)
            (_limit, mLimitTime) = (step.LimitTime, Now + step.LimitTime);
    }

    /// <summary>Called when the hero dies. In contests the server revives him after a while, whoever killed him.</summary>
    public static void CountToRespawn()
    {
        if (Kind is eZoneUIType.BattleField or eZoneUIType.GuildWar)
            mRevivalTime = Now + RespawnTime;
    }

    /// <summary>Called each second while the hero is dead.</summary>
    public static void TellRespawn()
    {
        if (mRevivalTime - Now < 1 || RemainTime <= 0)
        {
            Hide_RevivalTime();
            return;
        }
        _tellsRespawn = true;
        GameMsgCore.instance.Show_SystemMsgText(
            StringFormatKey("UI_BattleField_Respawn_Time", $"[d80504]{(int)(mRevivalTime - Now)}[-]"),
            new Vector3(0, 200, 0)
        );
    }

    /// <summary>Other code shows texts in the same place, so hide only the respawn text.</summary>
    public static void Hide_RevivalTime()
    {
        mRevivalTime = 0;
        if (_tellsRespawn)
            GameMsgCore.instance.Hide_SystemMsgText();
        _tellsRespawn = false;
    }

    // ---- End and exit

    static void Stop() => (_runs, mLimitTime, mDungeonState) = (false, 0, eDungeonState.END);

    /// <summary>Ends the run: stops auto play, and moves the hero out after the result was shown.</summary>
    public static void Finish(PACKET_ACK_COMPLETE_DUNGEON_REWARD pkt)
    {
        _beginsAt = 0;
        Stop();
        Auto._autoBtnMgr.SetAIPlayButtonToggle(false);
        // The arena started auto battle automatically; it shouldn't go on in the field.
        if (Kind == eZoneUIType.Arena)
            Auto._autoBtnMgr.OnClick_AutoBattle(false);
        Auto.CancelAutoMode();
        AutoPlayUtil.instance.SetFocusTargetEntity(null, eAutoTargetType.None);
        var war = Kind == eZoneUIType.GuildWar;
        if (war)
            ConstGuild.EndWar(pkt.complete_type == DUNGEON_COMPLETE_TYPE.DUNGEON_QUEST_CLEAR);
        (_endedIn, _leavesAt) = (Here, Now + BeforeResult + (war ? ShowsResultOfWar : ShowsResult));
    }

    public static void Leave()
    {
        _leavesAt = 0;
        ConstGuild.TakeWinBuff();
        mDungeonZoneID = Here;
        GamePacket.instance.SendReq_LeaveDungeon();
    }

    /// <summary>Returns the dungeon that the hero has just left, only once, or 0. Party members get 0, because they follow their
    /// leader.</summary>
    public static int TakeLeftDungeon()
    {
        if (mDungeonZoneID == 0 || ConstDungeon.IsDungeon(Here))
            return 0;
        var left = mDungeonZoneID;
        mDungeonZoneID = 0;
        return ConstParty.IsParty() && !ConstParty.IsMyPartyLeader(GetMyCharInfo()._charId) ? 0 : left;
    }
}

public enum eDungeonState
{
    NONE,
    READY,
    START,
    WARK,
    END,
}
