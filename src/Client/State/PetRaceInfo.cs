/*
 * Keeps the runners, bets, records and timing of the pet race. NoticeRemainTime compares the time
 * left with that of the previous call to find a mark that has just been passed. Early marks are
 * returned as a world message, while those from two minutes on go to the race's own popup. Times
 * are anchored to Clock.Real and converted when read.
 */
#nullable enable
namespace Vandor.Client;

public sealed class PetRunnerInfo
{
    public int runnerId = -1;
    public float lapTime;
    public long randomSeed;
}

/// <summary>Bets on a runner, with my own.</summary>
public sealed class PetBetInfo
{
    public int runnerId = -1,
        condition,
        rank;
    public float winRate,
        bettingRate,
        bettingRateTCoin;
    public long myBetCoin,
        myEarnCoin,
        myBetCoinTCoin,
        myEarnCoinTCoin;

    public bool IsMine => myBetCoin > 0 || myBetCoinTCoin > 0;

    public PetBetInfo(PET_RACE_BETTING_INFO info)
    {
        (runnerId, condition, winRate) = (info.runner_id, info.condition, info.accumulate_win_rate);
        (bettingRate, myBetCoin, myEarnCoin) = (info.accumulate_betting_rate, info.my_betting_coin, info.my_reward_coin);
        (bettingRateTCoin, myBetCoinTCoin) = (info.accumulate_betting_rate_tcoin, info.my_betting_coin_tcoin);
        myEarnCoinTCoin = info.my_reward_coin_tcoin;
    }
}

public sealed class PetRecordInfo
{
    public int runnerId,
        winCount,
        totalCount;
    public float bestBettingRate,
        bestBettingRateTCoin;
}

/// <summary>State of the pet race, as received from the server.</summary>
public sealed class PetRaceInfo
{
    const double BETTING_UPDATE_INTERVAL = 5;

    /// <summary>
    /// Ordered from the longest time to the shortest, as GetCurrentNotice returns the first mark
    /// passed. If the time left jumps from 700 to 290 seconds, only Min_10 is reported.
    /// </summary>
    static readonly ePetRaceNotice[] Marks =
    [
        ePetRaceNotice.Min_60,
        ePetRaceNotice.Min_30,
        ePetRaceNotice.Min_10,
        ePetRaceNotice.Min_5,
        ePetRaceNotice.Min_2,
        ePetRaceNotice.Min_1,
        ePetRaceNotice.Sec_5,
        ePetRaceNotice.Sec_4,
        ePetRaceNotice.Sec_3,
        ePetRaceNotice.Sec_2,
        ePetRaceNotice.Sec_1,
    ];

    /// <summary>
    /// Seconds left at the previous call. After a reset to 0 no mark counts as passed, so the first
    /// call only records the time.
    /// </summary>
    public double dLastRemainTime;

    /// <summary>False if the race has to be rebuilt from the next update.</summary>
    public bool isRunnerInfoSync;
    public int existMyBetting,
        raceIndex;
    public DateTime dtLastBettingInfoUpdate,
        dtServerDateTime;
    public bool isRacing;
    public float currentRaceTime;
    public List<PetRunnerInfo> curRaceRunnerList = [],
        allocSwapList = [];
    public readonly List<PetBetInfo> curRaceBetList = [],
        prevRaceBetList = [];
    public readonly Dictionary<int, PetRecordInfo> raceRecordList = [];
    public int _myBetting;
    public long _lTotalBetting,
        _lTotalBettingTCoin;

    // These two are based on the time since the start, because the system time may be changed before a race.
    double _nextRaceAt,
        _toldRaceTime;

    /// <summary>
    /// Set at Clock.Real 100 for a race in 60 seconds, _nextRaceAt is 160; at 130 the getter
    /// returns the server's time plus 30 seconds.
    /// </summary>
    public DateTime nextRaceTime
    {
        get => GTimeMgr.GetNow_Server().AddSeconds(_nextRaceAt - Clock.Real);
        set => _nextRaceAt = Clock.Real + (value - GTimeMgr.GetNow_Server()).TotalSeconds;
    }

    /// <summary>Current time in the race. The server's value may be old by the time the level is loaded.</summary>
    public float RaceTimeNow => currentRaceTime + (float)(Clock.Real - _toldRaceTime);

    public void TakeRaceTime(float seconds) => (currentRaceTime, _toldRaceTime) = (seconds, Clock.Real);

    /// <summary>
    /// existMyBetting holds the index of a race, not a flag or a count.
    /// </summary>
    public bool ExistMyBet() => raceIndex == existMyBetting;

    public bool NeedBettingInfoUpdate() =>
        GTimeMgr.GetNow_Server() > dtLastBettingInfoUpdate + TimeSpan.FromSeconds(BETTING_UPDATE_INTERVAL);

    public void InitRaceInfo() => (dLastRemainTime, isRunnerInfoSync, dtLastBettingInfoUpdate) = (0, false, default);

    /// <summary>
    /// True just once per passing: from 60.01 to 59.99 gives Min_1, but the next call starts from
    /// 59.99.
    /// </summary>
    public bool CheckNoticeTime(ePetRaceNotice notice, double curRemainTime) =>
        curRemainTime <= (int)notice && dLastRemainTime > (int)notice;

    public ePetRaceNotice GetCurrentNotice(double curRemainTime)
    {
        foreach (var mark in Marks)
            if (CheckNoticeTime(mark, curRemainTime))
                return mark;
        return ePetRaceNotice.None;
    }

    /// <summary>Called each frame. Returns a notice when one of the time marks before the race is passed.</summary>
    public PACKET_WORLD_NOTIFY? NoticeRemainTime()
    {
        if (isRacing)
            return null;
        var remain = (nextRaceTime - GTimeMgr.GetNow_Server()).TotalSeconds;
        var mark = GetCurrentNotice(remain);
        // Must follow GetCurrentNotice, which needs the previous value.
        dLastRemainTime = remain;
        switch (mark)
        {
            case ePetRaceNotice.None:
                return null;
            // Covers the marks in seconds too. None is 0 and would match, so it is handled first.
            case <= ePetRaceNotice.Min_2:
                if (PetRaceMgr.IsCreated())
                    PetRaceMgr.instance.PopupNotifyUI_RemainTime(mark);
                if (mark == ePetRaceNotice.Min_1)
                    Screen.CloseRace();
                return null;
            default:
                // The level is in minutes: Min_5 is 300, which gives 5.
                return new() { msg_type = WORLD_NOTIFY_TYPE.WORLD_NOTIFY_PET_RACE_REMAIN_TIME, level = (int)mark / 60 };
        }
    }
}

/// <summary>
/// Values are seconds before the start, and Sec_1 to Sec_5 get theirs by position, so a member
/// inserted among them would shift the marks. START isn't in Marks and is never returned as a
/// notice.
/// </summary>
public enum ePetRaceNotice
{
    None,
    Sec_1,
    Sec_2,
    Sec_3,
    Sec_4,
    Sec_5,
    Min_1 = 60,
    Min_2 = 120,
    Min_5 = 300,
    Min_10 = 600,
    Min_30 = 1800,
    Min_60 = 3600,
    START = 10000,
}
