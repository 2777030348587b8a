/*
 * Feeds hand-made race and betting data into the same update calls of ConstPetRace on demand. The
 * types ending in _2 are editable copies of packet types, and their CopyGen methods build the real
 * packets from them. A preset set wraps one such copy with a send flag. PetRaceTester polls these
 * flags and its own in OnUpdate, carries out what was asked and clears the flag, so a button or an
 * edited field only has to set a flag. Its OnCreated must run first, because it loads missing
 * tables and collects the labels.
 */
namespace Vandor.Client;

// Simulates the server's packets for the pet race, for developers. The presets are plain fields, so that a scene can store and edit them.

public sealed class PET_RACE_RUNNER_INFO_2
{
    /// <summary>
    /// Setting a value doesn't set its Specified flag. CopyGen passes both on as they stand, so a
    /// preset has to fill in both.
    /// </summary>
    public double lap_time;
    public bool lap_timeSpecified;
    public long race_seed;
    public bool race_seedSpecified;
    public int runner_id;

    /// <summary>
    /// Builds a new object on each call, so later edits to the preset don't reach a packet that was
    /// already handed over.
    /// </summary>
    public PET_RACE_RUNNER_INFO CopyGen() =>
        new()
        {
            lap_time = lap_time,
            lap_timeSpecified = lap_timeSpecified,
            race_seed = race_seed,
            race_seedSpecified = race_seedSpecified,
            runner_id = runner_id,
        };
}

/// <summary>
/// Editable form of the race notification. Here race_status stays a plain int in the packet too,
/// unlike in the betting answer, where it is cast to an enum.
/// </summary>
public sealed class PACKET_NTF_PET_RACE_INFO_2
{
    public int race_index,
        race_status;
    public long race_time;
    public bool race_timeSpecified;
    public List<PET_RACE_RUNNER_INFO_2> pet_race_list = [];

    public PACKET_NTF_PET_RACE_INFO CopyGen()
    {
        var made = new PACKET_NTF_PET_RACE_INFO
        {
            race_index = race_index,
            race_status = race_status,
            race_time = race_time,
            race_timeSpecified = race_timeSpecified,
        };
        // Converts each runner as well, so the packet holds no runner object of the preset. An
        // empty list gives a packet without runners.
        made.pet_race_list.AddRange(pet_race_list.Select(static runner => runner.CopyGen()));
        return made;
    }
}

/// <summary>
/// One runner's betting figures. The fields ending in _tcoin are a second set beside the plain
/// ones, each with its own flag, and neither set is calculated from the other.
/// </summary>
public sealed class PET_RACE_BETTING_INFO_2
{
    public int runner_id,
        condition;
    public float accumulate_win_rate;
    public bool accumulate_win_rateSpecified,
        is_player_betting,
        is_player_bettingSpecified;
    public float accumulate_betting_rate;
    public bool accumulate_betting_rateSpecified;
    public int my_betting_coin;
    public bool my_betting_coinSpecified;
    public int my_reward_coin;
    public bool my_reward_coinSpecified;
    public float accumulate_betting_rate_tcoin;
    public bool accumulate_betting_rate_tcoinSpecified;
    public int my_betting_coin_tcoin;
    public bool my_betting_coin_tcoinSpecified;
    public int my_reward_coin_tcoin;
    public bool my_reward_coin_tcoinSpecified;

    /// <summary>
    /// Copies field by field, with no check that the values fit together. A field added to this
    /// class must be added here too, or its value is silently left out of the packet.
    /// </summary>
    public PET_RACE_BETTING_INFO CopyGen() =>
        new()
        {
            runner_id = runner_id,
            condition = condition,
            accumulate_win_rate = accumulate_win_rate,
            accumulate_win_rateSpecified = accumulate_win_rateSpecified,
            is_player_betting = is_player_betting,
            is_player_bettingSpecified = is_player_bettingSpecified,
            accumulate_betting_rate = accumulate_betting_rate,
            accumulate_betting_rateSpecified = accumulate_betting_rateSpecified,
            my_betting_coin = my_betting_coin,
            my_betting_coinSpecified = my_betting_coinSpecified,
            my_reward_coin = my_reward_coin,
            my_reward_coinSpecified = my_reward_coinSpecified,
            accumulate_betting_rate_tcoin = accumulate_betting_rate_tcoin,
            accumulate_betting_rate_tcoinSpecified = accumulate_betting_rate_tcoinSpecified,
            my_betting_coin_tcoin = my_betting_coin_tcoin,
            my_betting_coin_tcoinSpecified = my_betting_coin_tcoinSpecified,
            my_reward_coin_tcoin = my_reward_coin_tcoin,
            my_reward_coin_tcoinSpecified = my_reward_coin_tcoinSpecified,
        };
}

/// <summary>
/// A runner's overall record. The counts and best rates are independent inputs: nothing here
/// checks, for example, that wincount is at most totalcount.
/// </summary>
public sealed class PET_RACE_ALL_RUNNER_INFO_2
{
    public int runner_id,
        totalcount;
    public bool totalcountSpecified;
    public int wincount;
    public bool wincountSpecified;
    public float accumulate_best_betting_rate;
    public bool accumulate_best_betting_rateSpecified;
    public float accumulate_best_betting_rate_tcoin;
    public bool accumulate_best_betting_rate_tcoinSpecified;

    public PET_RACE_ALL_RUNNER_INFO CopyGen() =>
        new()
        {
            runner_id = runner_id,
            totalcount = totalcount,
            totalcountSpecified = totalcountSpecified,
            wincount = wincount,
            wincountSpecified = wincountSpecified,
            accumulate_best_betting_rate = accumulate_best_betting_rate,
            accumulate_best_betting_rateSpecified = accumulate_best_betting_rateSpecified,
            accumulate_best_betting_rate_tcoin = accumulate_best_betting_rate_tcoin,
            accumulate_best_betting_rate_tcoinSpecified = accumulate_best_betting_rate_tcoinSpecified,
        };
}

/// <summary>
/// Editable form of the answer with the betting data. It combines the current bets, the previous
/// bets, the records of the runners and the previous race, each in a list that may stay empty.
/// </summary>
public sealed class PACKET_ACK_PET_RACE_INFO_2
{
    public int race_index,
        race_status;
    public long next_race_time;
    public List<PET_RACE_BETTING_INFO_2> betting_list = [],
        prev_betting_list = [];
    public List<PET_RACE_ALL_RUNNER_INFO_2> all_runner_list = [];
    public List<PET_RACE_RUNNER_INFO_2> prev_pet_race_list = [];

    public PACKET_ACK_PET_RACE_INFO CopyGen()
    {
        // The cast accepts any int, so a race_status without a matching PET_RACE_STATUS member is
        // passed on unchanged.
        var made = new PACKET_ACK_PET_RACE_INFO
        {
            race_index = race_index,
            race_status = (PET_RACE_STATUS)race_status,
            next_race_time = next_race_time,
        };
        made.betting_list.AddRange(betting_list.Select(static bet => bet.CopyGen()));
        made.prev_betting_list.AddRange(prev_betting_list.Select(static bet => bet.CopyGen()));
        made.all_runner_list.AddRange(all_runner_list.Select(static record => record.CopyGen()));
        made.prev_pet_race_list.AddRange(prev_pet_race_list.Select(static runner => runner.CopyGen()));
        return made;
    }
}

/// <summary>
/// A race preset with its triggers. SendPacket clears bSendPacket but leaves bGenNewRandom as it
/// is, so while that stays true, each sending draws new seeds.
/// </summary>
public sealed class RaceTestNtfPacketSet
{
    /// <summary>
    /// Bounds for one part of a seed. partialLong_max is also the factor that shifts a part six
    /// decimal places to the left.
    /// </summary>
    const int partialLong_min = 100000,
        partialLong_max = 1000000;

    public bool bGenNewRandom,
        bSendPacket;
    public PACKET_NTF_PET_RACE_INFO_2 raceInfo = new();

    public void SendPacket()
    {
        // Seeds within RAND_MIN to RAND_MAX are kept unless new ones are wanted, which lets the
        // same race be repeated. A new seed joins three parts: 123456, 234567 and 345678 give
        // 123456234567345678, which fits in a long. It is stored in the preset, not just in the
        // packet, so the next sending can reuse it.
        foreach (var runner in raceInfo.pet_race_list)
            if (bGenNewRandom || runner.race_seed is < ConstPetRace.RAND_MIN or > ConstPetRace.RAND_MAX)
                runner.race_seed = (Part() * partialLong_max + Part()) * partialLong_max + Part();
        // Takes the race index, not a yes or no. It is already set when UpdatePetRaceInfo begins.
        PetRaceMgr._RaceInfo.existMyBetting = raceInfo.race_index;
        ConstPetRace.UpdatePetRaceInfo(raceInfo.CopyGen());
        // Without this, OnUpdate would send the preset again in every frame.
        bSendPacket = false;
    }

    /// <summary>
    /// The lower bound gives each part six digits, so no part starts with zeros and the first one
    /// can't shorten the seed.
    /// </summary>
    static long Part() => Dice.Range(partialLong_min, partialLong_max);
}

/// <summary>
/// A betting preset with its trigger. Unlike the race preset it is sent exactly as entered, with no
/// values generated.
/// </summary>
public sealed class BettingTestAckPacketSet
{
    public bool bSendPacket;
    public PACKET_ACK_PET_RACE_INFO_2 betInfo = new();

    public void SendPacket()
    {
        ConstPetRace.UpdatePetBettingInfo(betInfo.CopyGen());
        bSendPacket = false;
    }
}

/// <summary>Sends presets to the pet race as if they came from the server. Setting a flag triggers its action once.</summary>
public sealed class PetRaceTester : Component
{
    /// <summary>
    /// Racing is an int because the preset stores race_status as an int.
    /// </summary>
    const int Portal = 300,
        Racing = (int)PET_RACE_STATUS.PET_RACE_STATUS_RACE;

    /// <summary>
    /// Only the list references are readonly. Presets can be added at any time, and OnUpdate picks
    /// them up on its next run.
    /// </summary>
    public readonly List<BettingTestAckPacketSet> mBetInfoTestPresets = [];
    public readonly List<RaceTestNtfPacketSet> mRaceTestPresets = [];
    /// <summary>
    /// Requests, not states: OnUpdate reads and clears each of them through Take.
    /// </summary>
    public bool openBetPopup,
        openRaceWnd,
        warpPetZone;
    /// <summary>
    /// Read at the moment the popup opens, so it must be set no later than openBetPopup.
    /// </summary>
    public int betPopupId;
    public Label dLabel_1,
        dLabel_2,
        dLabel_3,
        dLabel_4,
        dLabel_5,
        dLabel_6;

    /// <summary>
    /// Empty until OnCreated fills it, so the label loop does nothing before then.
    /// </summary>
    Label[] _labels = [];

    protected override void OnCreated()
    {
        // In a test scene the tables aren't loaded yet.
        if (GExcelTableMgr.PetRaceParticipationPet.dicData.Count == 0)
            GExcelTableMgr.LoadAllDataTableImmediately();
        // The array keeps the labels assigned at this moment; replacing a dLabel field later has
        // no effect on the display. Unassigned labels stay in as null, so that label and runner
        // positions still match.
        _labels = [dLabel_1, dLabel_2, dLabel_3, dLabel_4, dLabel_5, dLabel_6];
    }

    protected override void OnUpdate()
    {
        // Race presets go out before betting presets, so if both are flagged in one frame, the
        // betting data arrives second.
        foreach (var preset in mRaceTestPresets)
            if (preset.bSendPacket)
                preset.SendPacket();
        foreach (var preset in mBetInfoTestPresets)
            if (preset.bSendPacket)
                preset.SendPacket();
        // Take stands first, so the request is cleared even if the popup can't be found. A failed
        // attempt is dropped rather than repeated in every frame.
        if (Take(ref openBetPopup) && PopupUIWnd.TryGetPopupUI<PopupPetBetting>(PopupPetBetting.AssetName).Is(out var popup))
        {
            PopupUIMgr.instance.OpenPopup(popup.Owner);
            popup.SetData(betPopupId);
        }
        // Here too the request is used up when there is no main window.
        if (Take(ref openRaceWnd) && MainUIWnd.instance != null)
            MainUIWnd.instance.OpenPetRaceUI();
        if (Take(ref warpPetZone))
            GamePacket.instance.SendReq_WarpZone(Portal, -1);
        // The six labels read runners 0 to 5, so at least six runners are needed. With fewer, the
        // labels keep their last text.
        if (PetRaceMgr.IsCreated() && PetRaceMgr.instance._PetRunnerList is { Count: > 5 } runners)
            for (var i = 0; i < _labels.Length; i++)
                if (_labels[i] != null)
                    _labels[i].Text = runners[i].GetDebugString();
    }

    /// <summary>
    /// Returns the flag's old value and resets it through the reference. A flag set to true
    /// therefore yields true once and false on the next call.
    /// </summary>
    static bool Take(ref bool wish)
    {
        var was = wish;
        wish = false;
        return was;
    }

    // ---- Buttons, for use without an editor

    /// <summary>Starts the first preset, with the same race again or with a new one.</summary>
    [Callable]
    public void OnClick_Race(bool isNew)
    {
        // A sample is made only if there is no preset yet. Later clicks reuse the first preset
        // with its stored seeds, which is what makes a repeat with isNew false possible.
        if (mRaceTestPresets.Count == 0)
            mRaceTestPresets.Add(new() { raceInfo = Sample() });
        (mRaceTestPresets[0].bGenNewRandom, mRaceTestPresets[0].bSendPacket) = (isNew, true);
    }

    /// <summary>
    /// Only leaves a request; the window opens on the next OnUpdate.
    /// </summary>
    [Callable]
    public void OnClick_Bets() => openRaceWnd = true;

    /// <summary>
    /// Also just a request, which OnUpdate turns into the warp packet.
    /// </summary>
    [Callable]
    public void OnClick_Go() => warpPetZone = true;

    /// <summary>
    /// Makes one runner per table row and spreads the lap times by 0.4 per position: with a base of
    /// 30 in each row, the first three get 30, 30.4 and 30.8. The index is at least 1, even if the
    /// current raceIndex is 0. Seeds start at 0 and go through the range check in SendPacket.
    /// </summary>
    static PACKET_NTF_PET_RACE_INFO_2 Sample() =>
        new()
        {
            race_index = Math.Max(1, PetRaceMgr._RaceInfo.raceIndex),
            race_status = Racing,
            race_timeSpecified = true,
            pet_race_list =
            [
                .. GExcelTableMgr.PetRaceParticipationPet.arrayData.Select(
                    static (row, i) =>
                        new PET_RACE_RUNNER_INFO_2
                        {
                            runner_id = row.Link_EntityId,
                            race_seedSpecified = true,
                            lap_timeSpecified = true,
                            lap_time = row.Basic_LapTime + i * 0.4,
                        }
                ),
            ],
        };
}
