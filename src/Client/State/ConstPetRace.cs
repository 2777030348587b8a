/*
 * Keeps one PetRaceInfo for each hero and merges the server's packets into it. UpdatePetRaceInfo
 * sets the phase, the clock and the runners, while both UpdatePetBettingInfo overloads replace the
 * bets through TakeBets. Bets are recorded under the raceIndex held at that moment, so the race
 * info has to arrive before them. Changes to the index, phase, times or runners clear
 * isRunnerInfoSync, and nothing here sets it again. The rules on betting and on the way to the
 * race read the same state through _RaceInfoHolder.
 */
#nullable enable
namespace Vandor.Client;

/// <summary>Rules for the pet race, its bets, and its state from the server.</summary>
public static partial class ConstPetRace
{
    /// <summary>
    /// Smallest and largest number of 18 digits, the seed length SimpleRandom works with:
    /// GetSeedRandom uses two digits a draw, so a seed lasts for nine draws.
    /// </summary>
    public const long RAND_MIN = 100000000000000000,
        RAND_MAX = 999999999999999999;
    public const int PetRaceZoneNumber = 300;
    public const eMainUIPartFlag eIngameUIFlag =
            eMainUIPartFlag.CENTER_LEFT | eMainUIPartFlag.CENTER | eMainUIPartFlag.BOTTOM_LEFT | eMainUIPartFlag.BOTTOM_CENTER,
        eOutGameUIFlag = eMainUIPartFlag.ALL;

    static readonly Dictionary<long, PetRaceInfo> mCharRaceInfoDic = [];
    static Dictionary<int, TData_PetRaceParticipationPet>? _participants;

    /// <summary>
    /// Both caches are rebuilt from the tables at their next use. A PetRaceInfo obtained earlier is
    /// no longer the shared one afterwards, so fetch it again through _RaceInfoHolder.
    /// </summary>
    static void ResetStatics()
    {
        mCharRaceInfoDic.Clear();
        (_participants, _rankStat) = (null, null);
    }

    /// <summary>
    /// Reading creates the entry for the current hero if it is missing, so the result is never
    /// null. While there is no hero, the state is kept under id -1.
    /// </summary>
    public static PetRaceInfo _RaceInfoHolder
    {
        get
        {
            var id = GetMyCharInfo() is { } my ? my._charId : -1;
            if (!mCharRaceInfoDic.TryGetValue(id, out var info))
                mCharRaceInfoDic.Add(id, info = new());
            return info;
        }
    }

    /// <summary>
    /// Builds an index by Link_EntityId on first use, since the table has a different key. If two
    /// rows link to the same entity, the later one wins; an unknown id gives null.
    /// </summary>
    public static TData_PetRaceParticipationPet? GetParticipationDataByEntityId(int entityId)
    {
        if (_participants is null)
        {
            _participants = [];
            foreach (var row in GExcelTableMgr.PetRaceParticipationPet.dicData.Values)
                _participants[row.Link_EntityId] = row;
        }
        return _participants.GetValueOrDefault(entityId);
    }

    public static TData_PetRaceConditionSetting? GetConditionData(int conditionId) =>
        GExcelTableMgr.PetRaceConditionSetting.GetData(conditionId);

    // ---- Updates from the server

    public static void UpdatePetRaceInfo(PACKET_NTF_PET_RACE_INFO packet)
    {
        // Any other status leaves the last known race untouched.
        if (
            packet is null
            || (PET_RACE_STATUS)packet.race_status is not (PET_RACE_STATUS.PET_RACE_STATUS_BETTING or PET_RACE_STATUS.PET_RACE_STATUS_RACE)
        )
            return;
        var info = _RaceInfoHolder;
        var isRacing = (PET_RACE_STATUS)packet.race_status == PET_RACE_STATUS.PET_RACE_STATUS_RACE;
        // Must be checked before the new index and phase are stored below, or a change would go
        // unnoticed.
        if (packet.race_index != info.raceIndex || isRacing != info.isRacing)
        {
            info.isRunnerInfoSync = false;
            // Unless the server says how long ago, the race starts now.
            info.TakeRaceTime(0);
        }
        (info.raceIndex, info.isRacing) = (packet.race_index, isRacing);
        // The time is in milliseconds, and its meaning depends on the phase: during betting it
        // counts down to the start, during the race it is the time already run. So 90000 means
        // either a start in 90 seconds or a race 90 seconds old.
        if (packet.race_timeSpecified)
        {
            var seconds = Math.Clamp(packet.race_time, int.MinValue, int.MaxValue) / 1000f;
            if (!isRacing)
                (info.nextRaceTime, info.isRunnerInfoSync) = (GTimeMgr.GetNow_Server().AddSeconds(seconds), false);
            else
            {
                // Can only clear the flag: an equal time leaves it as it was. The comparison needs
                // the time held so far, so it precedes TakeRaceTime.
                info.isRunnerInfoSync &= seconds == info.currentRaceTime;
                info.TakeRaceTime(seconds);
            }
        }
        // An empty list means no news about the runners, not a race without any.
        if (packet.pet_race_list.Count > 0)
            TakeRunners(info, packet.pet_race_list);
        // Evaluated last because IsWayOpen depends on the phase and start time set above. This
        // only opens the way; ShowWayByNotice closes it.
        if (IsWayOpen)
            Screen.ShowWayToRace(true);
    }

    /// <summary>
    /// Updates known runners in place and collects them with the new ones in the spare list, which
    /// is swapped in only if needed.
    /// </summary>
    static void TakeRunners(PetRaceInfo info, List<PET_RACE_RUNNER_INFO> told)
    {
        var known = 0;
        // After an earlier call the spare list still contains runners, either from a swap or from
        // an update that kept the current list.
        info.allocSwapList.Clear();
        foreach (var one in told)
        {
            var runner = PetRaceMgr.GetRunnerInfo(one.runner_id);
            if (runner is null)
                runner = new() { runnerId = one.runner_id };
            else
                known++;
            // Compared as float, the precision in which lapTime is stored, so that rounding alone
            // doesn't count as a change.
            if (one.lap_timeSpecified && (float)one.lap_time != runner.lapTime)
                (runner.lapTime, info.isRunnerInfoSync) = ((float)one.lap_time, false);
            // Unlike the lap time, a seed clears the flag whenever it is sent, even if the value
            // is the same.
            if (one.race_seedSpecified)
                (runner.randomSeed, info.isRunnerInfoSync) = (one.race_seed, false);
            info.allocSwapList.Add(runner);
        }
        // If five runners are held and the packet names those five, the list stays, because its
        // objects already have the new values. If none is known, as with a new line-up, the lists
        // are swapped and the old one becomes the spare.
        if (known > 0 && known == info.curRaceRunnerList.Count)
            return;
        (info.curRaceRunnerList, info.allocSwapList) = (info.allocSwapList, info.curRaceRunnerList);
        info.isRunnerInfoSync = false;
    }

    public static void UpdatePetBettingInfo(PACKET_ACK_PET_RACE_INFO packet)
    {
        if (packet is null)
            return;
        var info = _RaceInfoHolder;
        info.dtLastBettingInfoUpdate = GTimeMgr.GetNow_Server();
        info.dtServerDateTime = GTimeMgr.CalcDateTime_SVR(packet.next_race_time, false);
        // A total that the packet doesn't specify is passed as null, which makes TakeBets keep the
        // previous one.
        TakeBets(
            info,
            packet.betting_list,
            packet.total_betting_coinSpecified ? packet.total_betting_coin : null,
            packet.total_betting_coin_tcoinSpecified ? packet.total_betting_coin_tcoin : null
        );
        // Stores the index of the race that was bet on, not a yes or no.
        if (info.curRaceBetList.Exists(bet => bet.IsMine))
            info.existMyBetting = info.raceIndex;

        // Ranks follow from ascending lap times: if runners 7, 9 and 4 took 61, 58 and 60, the
        // order is 9, 4, 7 and a bet on runner 4 gets rank 2. A bet whose runner isn't in the list
        // gets rank 0 and is sorted to the front.
        var order = packet.prev_pet_race_list.OrderBy(runner => runner.lap_time).Select(runner => runner.runner_id).ToList();
        info.prevRaceBetList.Clear();
        info.prevRaceBetList.AddRange(
            packet.prev_betting_list.Select(bet => new PetBetInfo(bet) { rank = order.IndexOf(bet.runner_id) + 1 }).OrderBy(bet => bet.rank)
        );
        // Replaces records by runner id; runners the packet doesn't mention keep theirs.
        foreach (var record in packet.all_runner_list)
            info.raceRecordList[record.runner_id] = new()
            {
                runnerId = record.runner_id,
                winCount = record.wincount,
                totalCount = record.totalcount,
                bestBettingRate = record.accumulate_best_betting_rate,
                bestBettingRateTCoin = record.accumulate_best_betting_rate_tcoin,
            };
    }

    public static void UpdatePetBettingInfo(PACKET_ACK_PET_RACE_BETTING packet)
    {
        if (packet is null)
            return;
        var info = _RaceInfoHolder;
        info.existMyBetting = info.raceIndex;
        TakeBets(
            info,
            packet.betting_list,
            packet.total_betting_coinSpecified ? packet.total_betting_coin : null,
            packet.total_betting_coin_tcoinSpecified ? packet.total_betting_coin_tcoin : null
        );
        // Comes last, so the screen finds the new bets and totals in place.
        Screen.EndBetting();
    }

    static void TakeBets(PetRaceInfo info, List<PET_RACE_BETTING_INFO> bets, long? total, long? totalTCoin)
    {
        info.curRaceBetList.Clear();
        info.curRaceBetList.AddRange(bets.Select(bet => new PetBetInfo(bet)));
        // Counted from the refilled list; IsBettingAble checks this number against GetMaxBetCount.
        info._myBetting = info.curRaceBetList.Count(bet => bet.IsMine);
        info._lTotalBetting = total ?? info._lTotalBetting;
        info._lTotalBettingTCoin = totalTCoin ?? info._lTotalBettingTCoin;
    }

    /// <summary>Whether the pet race can be entered. Calculated from the race time, because players who enter the world later have missed
    /// the notice.</summary>
    public static bool IsWayOpen =>
        ConstUtil.IsPetRaceZone()
        || _RaceInfoHolder.isRacing
        || (_RaceInfoHolder.nextRaceTime - GTimeMgr.GetNow_Server()).TotalSeconds is > 0 and <= (int)ePetRaceNotice.Min_30;

    /// <summary>Shows the button to the race from the first notice until the race ends. In the race zone it stays, because it opens the
    /// bets there.</summary>
    public static void ShowWayByNotice(WORLD_NOTIFY_TYPE type)
    {
        var isNear = type == WORLD_NOTIFY_TYPE.WORLD_NOTIFY_PET_RACE_REMAIN_TIME;
        // Other notices leave the button as it is.
        if (isNear || type == WORLD_NOTIFY_TYPE.WORLD_NOTIFY_PET_RACE_END)
            Screen.ShowWayToRace(isNear || ConstUtil.IsPetRaceZone());
    }

    public static void ShowDontMoveZonePopup() =>
        GameMsgCore.instance.Show_GameMsgBoxKey("UI_PetRace_DontMoveZoneTitle", "UI_PetRace_DontMoveZoneDesc");

    // ---- Rules

    /// <summary>Maximum number of runners on which a player can bet in one race.</summary>
    public static int GetMaxBetCount() => (int)ConstDataMgr.GetDesignerConfigValue("RaceTotalBettingPetMax", 6);

    /// <summary>Whether my hero may bet on a runner. Until he has bet on this race, the known bets may still be those on the last
    /// one.</summary>
    public static bool IsBettingAble(int entityId) =>
        !_RaceInfoHolder.ExistMyBet()
        || _RaceInfoHolder.curRaceBetList.Find(bet => bet.runnerId == entityId) is not { } bet
        || bet.IsMine
        || _RaceInfoHolder._myBetting < GetMaxBetCount();

    /// <summary>
    /// The cast drops fractions, so betting ends as soon as less than 61 seconds remain: 61.0
    /// passes, 60.9 becomes 60 and doesn't.
    /// </summary>
    public static bool IsBettingTime() => (int)(_RaceInfoHolder.nextRaceTime - GTimeMgr.GetNow_Server()).TotalSeconds > 60;
}

public partial interface IScreen
{
    /// <summary>Closes the betting popup after a bet was placed.</summary>
    void EndBetting();
    void ShowWayToRace(bool isOpen);
    void CloseRace();
}
