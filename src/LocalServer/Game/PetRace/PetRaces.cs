namespace Vandor.LocalServer;

public sealed partial class Realm
{
    public PetRace Race { get; set; } = new();
}

/// <summary>Saved record of the pet race: the current race with its bets, the previous one, and the runners' statistics.</summary>
public sealed class PetRace
{
    /// <summary>Number of the race. It starts at 1, since a client that never bet would take race 0 for one that it had bet on.</summary>
    public int Index { get; set; } = 1;

    /// <summary>Scheduled start, on the server's clock.</summary>
    public long StartsAt { get; set; }
    public bool Runs { get; set; }

    /// <summary>Actual start of the running race, in milliseconds since 1970.</summary>
    public long Began { get; set; }
    public List<Racer> Racers { get; set; } = [];
    public List<Stake> Stakes { get; set; } = [];
    public List<Racer> LastRacers { get; set; } = [];
    public List<Stake> LastStakes { get; set; } = [];
    public Dictionary<int, RaceRecord> Records { get; set; } = [];
}

public sealed class Racer
{
    public int Id { get; set; }

    /// <summary>The runner's form, from 1 (bad) to 7 (good).</summary>
    public int Condition { get; set; }
    public long Seed { get; set; }
    public double Lap { get; set; }

    /// <summary>Payout per gold and per coin that was bet.</summary>
    public float Rate { get; set; }
    public float CoinRate { get; set; }
}

public sealed class Stake
{
    public long Character { get; set; }
    public int Racer { get; set; }
    public long Gold { get; set; }
    public long Coins { get; set; }
    public long Won { get; set; }
    public long CoinsWon { get; set; }
}

public sealed class RaceRecord
{
    public int Won { get; set; }
    public int Run { get; set; }
    public float BestRate { get; set; }
    public float BestCoinRate { get; set; }
}

/// <summary>Server feature: the pet race. Players can bet until shortly before the scheduled start; then six animals run, and bets on the
/// winner are paid.</summary>
sealed class PetRaces : Feature
{
    readonly Belongings _belongings = null!;
    readonly News _news = null!;

    public const int RaceZone = 300,
        LastBets = 60;

    /// <summary>Share of the lap time by which each step of form and luck change it.</summary>
    const double FormCounts = 0.005,
        LuckCounts = 0.06;

    /// <summary>Number of smallest bets that the server places at the start. It is so high that a single player's bet hardly changes the
    /// payout rates.</summary>
    const int FirstStakes = 300_000;

    double _raceAt,
        _raceEnds;

    PetRace Race => Accounts.Realm.Race;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_PET_RACE_INFO>((player, _) => player.Tell(BetsOf(player)));
        Routes.On<PACKET_REQ_PET_RACE_BETTING>(Bet);
        Loop.Post(ResumeRace);
        Loop.Every(0.5, WatchRace);
        Loop.Every(20, OthersBet);
    }

    // ---- Course of a race

    /// <summary>Continues after a restart. A race that should have ended meanwhile is settled now; one that should have started waits for
    /// the next date in the schedule and keeps its bets.</summary>
    void ResumeRace()
    {
        if (Race.Racers.Count == 0)
            OpenBets();
        else if (!Race.Runs)
            Schedule();
        else
            // If the clock was set back meanwhile, the race started in the future, and would otherwise last for too long.
            _raceEnds =
                Now + RaceLength - Math.Max(0, new DateTimeOffset(GameServer.UtcNow()).ToUnixTimeMilliseconds() - Race.Began) / 1000.0;
    }

    void WatchRace()
    {
        if (Race.Runs)
        {
            if (Now >= _raceEnds)
                EndRace();
            return;
        }
        if (_raceAt <= 0)
            return;
        if (Now >= _raceAt)
            BeginRace();
        else if (Math.Abs(Race.StartsAt - Stamp - (_raceAt - Now)) > LastBets)
        {
            // The computer has slept, or its clock was set: the race waits for the next date in the schedule and keeps its bets.
            Schedule();
            TellRace();
        }
    }

    /// <summary>Seconds from the first scene to the end, with the slowest runner's lap. Clients calculate the same.</summary>
    double RaceLength =>
        Setting("PetRaceStartPosTime")
        + Setting("PetRaceIntroduceTime")
        + Setting("PetRaceReadyTime")
        + Race.Racers.Max(racer => racer.Lap)
        + Setting("PetRaceRunFinishDelayTime")
        + Setting("PetRaceFinishTime");

    /// <summary>The next start in the schedule after a given time on the server's clock.</summary>
    long NextRace(long after)
    {
        var day = DateTimeOffset.FromUnixTimeSeconds(after).UtcDateTime.Date;
        for (var ahead = 0; ahead <= 7; ahead++, day = day.AddDays(1))
            foreach (var row in Tables.PetRaceMainSchedule.arrayData.Where(row => row.Weekly_index == (int)day.DayOfWeek))
                if (
                    new DateTimeOffset(day, TimeSpan.Zero).ToUnixTimeSeconds() + row.StartTimeGroup * 3600 + row.StartTimeMinute * 60
                        is var at
                    && at > after
                )
                    return at;
        return 0;
    }

    void Schedule()
    {
        Race.StartsAt = NextRace(Stamp);
        _raceAt = Race.StartsAt == 0 ? 0 : Now + Race.StartsAt - Stamp;
    }

    /// <summary>Starts the next race in this many seconds, whatever the schedule says. For tests.</summary>
    public void RaceIn(double seconds) =>
        Loop.Ask(() =>
        {
            _raceAt = Now + seconds;
            Race.StartsAt = Stamp + (long)seconds;
            TellRace();
            return true;
        });

    void OpenBets()
    {
        Race.Racers =
        [
            .. Tables.PetRaceParticipationPet.arrayData.Select(row => new Racer { Id = row.Link_EntityId, Condition = Random.Next(1, 8) }),
        ];
        Race.Stakes = [];
        // The server bets first, in proportion to the runners' chances. Without that there would be no money to share.
        foreach (var racer in Race.Racers)
            if (Math.Max(1, (long)(FirstStakes * ChanceOf(racer, Race.Racers))) is var stakes)
                AddStake(
                    0,
                    racer.Id,
                    stakes * (long)Setting("PetRaceBettingMinNumber"),
                    stakes * (long)Setting("PetRaceBettingTcoinMinNumber")
                );
        Rate();
        Schedule();
        TellRace();
    }

    void BeginRace()
    {
        do foreach (var racer in Race.Racers)
            (racer.Lap, racer.Seed) = (
                QuickestOf(racer) + LapOf(racer.Id) * LuckCounts * Random.NextDouble(),
                Random.NextInt64(100000000000000000, 1000000000000000000)
            );
        while (Race.Racers.DistinctBy(racer => (float)racer.Lap).Count() < Race.Racers.Count);
        (Race.Runs, Race.Began) = (true, new DateTimeOffset(GameServer.UtcNow()).ToUnixTimeMilliseconds());
        _raceEnds = Now + RaceLength;
        Accounts.Save();
        TellRace();
        _news.TellWorld(new PACKET_WORLD_NOTIFY { msg_type = WORLD_NOTIFY_TYPE.WORLD_NOTIFY_PET_RACE_START });
    }

    double LapOf(int racer) => Array.Find(Tables.PetRaceParticipationPet.arrayData, row => row.Link_EntityId == racer)?.Basic_LapTime ?? 60;

    double QuickestOf(Racer racer) => LapOf(racer.Id) * (1 + (4 - racer.Condition) * FormCounts);

    /// <summary>The runner's chance to win, from his form and that of all others.</summary>
    double ChanceOf(Racer racer, List<Racer> racers)
    {
        const int Steps = 200;
        var (quickest, luck) = (QuickestOf(racer), LapOf(racer.Id) * LuckCounts);
        var others = racers.Where(other => other != racer).Select(other => (QuickestOf(other), LapOf(other.Id) * LuckCounts)).ToArray();
        var sum = 0.0;
        for (var step = 0; step < Steps; step++)
        {
            var lap = quickest + luck * (step + 0.5) / Steps;
            var first = 1.0;
            foreach (var (his, hisLuck) in others)
                first *= 1 - Math.Clamp((lap - his) / hisLuck, 0, 1);
            sum += first;
        }
        return sum / Steps;
    }

    void EndRace()
    {
        var winner = Race.Racers.MinBy(racer => racer.Lap)!;
        foreach (var racer in Race.Racers)
        {
            if (!Race.Records.TryGetValue(racer.Id, out var record))
                Race.Records.Add(racer.Id, record = new());
            record.Run++;
            if (racer != winner)
                continue;
            record.Won++;
            (record.BestRate, record.BestCoinRate) = (Math.Max(record.BestRate, racer.Rate), Math.Max(record.BestCoinRate, racer.CoinRate));
        }
        foreach (var stake in Race.Stakes.Where(stake => stake.Racer == winner.Id))
        {
            (stake.Won, stake.CoinsWon) = ((long)(stake.Gold * winner.Rate), (long)(stake.Coins * winner.CoinRate));
            if (CharacterOf(stake.Character) is not { } character)
                continue;
            var gains = new Thing[] { (GoldItem, stake.Won), (ContentsCoin, stake.CoinsWon) };
            if (Online(stake.Character) is { } player)
            {
                _belongings.Give(player, gains.Where(gain => gain.Amount > 0));
                foreach (
                    var (what, korean, won) in ((string, string, long)[])
                        [("Gold", "골드", stake.Won), ("Market tickets", "거래소 이용권", stake.CoinsWon)]
                )
                    if (won > 0)
                        Keeping.Announce(
                            player,
                            new($"You bet on the winner! {what}: {won:N0}", $"우승 주자를 맞혔습니다! {korean}: {won:N0}")
                        );
            }
            else
            {
                _belongings.Give(character, gains.Where(gain => gain.Amount > 0), []);
                Accounts.Changed(character);
            }
        }
        (Race.LastRacers, Race.LastStakes, Race.Runs) = (Race.Racers, Race.Stakes, false);
        Race.Index++;
        _news.TellWorld(
            new PACKET_WORLD_NOTIFY
            {
                msg_type = WORLD_NOTIFY_TYPE.WORLD_NOTIFY_PET_RACE_END,
                entity_id = winner.Id,
                rate = winner.Rate,
                rate2 = winner.CoinRate,
            }
        );
        OpenBets();
        Accounts.Save();
    }

    // ---- Bets

    /// <summary>Gold that the player has bet on the current race.</summary>
    public long StakesOf(Player player) => Race.Stakes.Where(stake => stake.Character == player.Character!.Id).Sum(stake => stake.Gold);

    void AddStake(long character, int racer, long gold, long coins)
    {
        if (Race.Stakes.Find(stake => stake.Character == character && stake.Racer == racer) is not { } stake)
            Race.Stakes.Add(stake = new() { Character = character, Racer = racer });
        stake.Gold += gold;
        stake.Coins += coins;
    }

    void Rate()
    {
        var least = Tables.PetRaceMainSchedule.arrayData.FirstOrDefault()?.Basic_DividendRate ?? 1;
        // The payout rates that clients are sent are after deduction of the house's share.
        var shared = 1 - Setting("PetRaceHouseShare");
        var (gold, coins) = (Race.Stakes.Sum(stake => stake.Gold), Race.Stakes.Sum(stake => stake.Coins));
        foreach (var racer in Race.Racers)
        {
            var own = Race.Stakes.Where(stake => stake.Racer == racer.Id).ToList();
            racer.Rate = Math.Max(least, gold * shared / Math.Max(1, own.Sum(stake => stake.Gold)));
            racer.CoinRate = Math.Max(least, coins * shared / Math.Max(1, own.Sum(stake => stake.Coins)));
        }
    }

    void Bet(Player player, PACKET_REQ_PET_RACE_BETTING request)
    {
        var answer = new PACKET_ACK_PET_RACE_BETTING
        {
            result = TakeBet(player, request),
            race_index = Race.Index,
            race_status = RaceStatus,
        };
        if (answer.result == 0)
        {
            Rate();
            answer.betting_list.AddRange(Race.Racers.Select(racer => BetOn(racer, player, Race.Racers, Race.Stakes)));
            (answer.total_betting_coin, answer.total_betting_coin_tcoin) = (
                Race.Stakes.Sum(stake => stake.Gold),
                Race.Stakes.Sum(stake => stake.Coins)
            );
        }
        player.Tell(answer);
    }

    int TakeBet(Player player, PACKET_REQ_PET_RACE_BETTING request)
    {
        if (Race.Runs || _raceAt - Now < LastBets || request.race_index != Race.Index)
            return Routes<Player>.NotYet;
        var (gold, coins) = (request.betting_coin, request.betting_coin_tcoin);
        var mine = Race.Stakes.FindAll(stake => stake.Character == player.Character!.Id);
        var here = mine.Find(stake => stake.Racer == request.runner_id);
        if (
            !Race.Racers.Exists(racer => racer.Id == request.runner_id)
            || gold < 0
            || coins < 0
            || gold + coins == 0
            || !Allowed(gold, here?.Gold ?? 0, "PetRaceBettingMinNumber", "PetRaceBettingMaxNumber")
            || !Allowed(coins, here?.Coins ?? 0, "PetRaceBettingTcoinMinNumber", "PetRaceBettingTcoinMaxNumber")
            || here is null && mine.Count >= (int)Setting("RaceTotalBettingPetMax")
        )
            return Errors.CannotUse;
        if (!_belongings.Take(player, new Thing[] { (GoldItem, gold), (ContentsCoin, coins) }.Where(price => price.Amount > 0)))
            return Errors.TooPoor;
        AddStake(player.Character!.Id, request.runner_id, gold, coins);
        Accounts.Save();
        return 0;
    }

    bool Allowed(long amount, long already, string min, string max)
    {
        var room = (long)Setting(max) - already;
        return amount == 0 || amount <= room && amount >= ((long)Setting(min) < room ? (long)Setting(min) : 1);
    }

    /// <summary>Lets bots bet now and then, mostly on runners with good chances, so that players see the total grow.</summary>
    void OthersBet()
    {
        if (Race.Runs || Race.Racers.Count == 0 || _raceAt - Now < LastBets || !Playing.Any(player => player is not Person))
            return;
        var pick = Random.NextDouble();
        var racer = Race.Racers.Find(racer => (pick -= ChanceOf(racer, Race.Racers)) < 0) ?? Race.Racers[^1];
        var people = Playing.OfType<Person>().ToList();
        AddStake(
            people.Count > 0 ? people[Random.Next(people.Count)].Self.Id : 0,
            racer.Id,
            Random.Next(1, 9) * (long)Setting("PetRaceBettingMinNumber"),
            Random.Next(3)
        );
        Rate();
    }

    // ---- Packets to the clients

    PET_RACE_STATUS RaceStatus => Race.Runs ? PET_RACE_STATUS.PET_RACE_STATUS_RACE : PET_RACE_STATUS.PET_RACE_STATUS_BETTING;

    /// <summary>Seconds since the running race began, counted as in the clients.</summary>
    public double RaceClock => RaceLength - (_raceEnds - Now);

    void TellRace()
    {
        foreach (var player in Playing)
            TellRace(player);
    }

    /// <summary>Sends the current race. Lap times and seeds reveal the winner, so they are sent only once betting is closed.</summary>
    public void TellRace(Player player)
    {
        if (Race.Racers.Count == 0)
            return;
        var news = new PACKET_NTF_PET_RACE_INFO
        {
            race_index = Race.Index,
            race_status = (int)RaceStatus,
            race_time = (long)((Race.Runs ? RaceClock : _raceAt - Now) * 1000),
        };
        foreach (var racer in Race.Racers)
        {
            var runner = new PET_RACE_RUNNER_INFO { runner_id = racer.Id };
            if (Race.Runs)
                (runner.race_seed, runner.lap_time) = (racer.Seed, racer.Lap);
            news.pet_race_list.Add(runner);
        }
        player.Tell(news);
        // A client that has signed in again needs its bets to show the race.
        if (Race.Runs && Race.Stakes.Exists(stake => stake.Character == player.Character!.Id))
            player.Tell(BetsOf(player));
    }

    PACKET_ACK_PET_RACE_INFO BetsOf(Player player)
    {
        var answer = new PACKET_ACK_PET_RACE_INFO
        {
            race_index = Race.Index,
            race_status = RaceStatus,
            next_race_time = Race.StartsAt,
            total_betting_coin = Race.Stakes.Sum(stake => stake.Gold),
            total_betting_coin_tcoin = Race.Stakes.Sum(stake => stake.Coins),
        };
        answer.betting_list.AddRange(Race.Racers.Select(racer => BetOn(racer, player, Race.Racers, Race.Stakes)));
        answer.prev_betting_list.AddRange(Race.LastRacers.Select(racer => BetOn(racer, player, Race.LastRacers, Race.LastStakes)));
        answer.prev_pet_race_list.AddRange(
            Race.LastRacers.Select(racer => new PET_RACE_RUNNER_INFO
            {
                runner_id = racer.Id,
                race_seed = racer.Seed,
                lap_time = racer.Lap,
            })
        );
        answer.all_runner_list.AddRange(
            Race.Racers.Select(racer => (racer.Id, Record: Race.Records.GetValueOrDefault(racer.Id) ?? new()))
                .Select(one => new PET_RACE_ALL_RUNNER_INFO
                {
                    runner_id = one.Id,
                    wincount = one.Record.Won,
                    totalcount = one.Record.Run,
                    accumulate_best_betting_rate = one.Record.BestRate,
                    accumulate_best_betting_rate_tcoin = one.Record.BestCoinRate,
                })
        );
        return answer;
    }

    PET_RACE_BETTING_INFO BetOn(Racer racer, Player player, List<Racer> racers, List<Stake> stakes)
    {
        var mine = stakes.Find(stake => stake.Character == player.Character!.Id && stake.Racer == racer.Id);
        return new()
        {
            runner_id = racer.Id,
            condition = racer.Condition,
            accumulate_win_rate = (float)ChanceOf(racer, racers),
            accumulate_betting_rate = racer.Rate,
            accumulate_betting_rate_tcoin = racer.CoinRate,
            is_player_betting = mine is not null,
            my_betting_coin = mine?.Gold ?? 0,
            my_betting_coin_tcoin = mine?.Coins ?? 0,
            my_reward_coin = mine?.Won ?? 0,
            my_reward_coin_tcoin = mine?.CoinsWon ?? 0,
        };
    }
}
