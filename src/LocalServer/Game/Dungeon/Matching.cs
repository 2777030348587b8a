using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>A vote of a group on entering a dungeon. It fails if anybody declines or doesn't answer.</summary>
sealed class DungeonVote(long serial, TData_ZoneInstance kind, TData_ZoneInstanceDifficulty row, double until)
{
    public long Serial => serial;
    public TData_ZoneInstance Kind => kind;
    public TData_ZoneInstanceDifficulty Row => row;
    public double Until => until;
    public readonly Dictionary<long, bool> Answers = [];
    public readonly List<long> Asked = [];
}

/// <summary>A player's or party's search for others to enter a dungeon with.</summary>
sealed class DungeonSearch(List<long> who, int party, int zone, int parameter, int difficulty, double since)
{
    public List<long> Who => who;
    public int Party => party;
    public int Zone => zone;

    /// <summary>The parameter from the request, by which the client identifies the search.</summary>
    public int Parameter => parameter;
    public int Difficulty => difficulty;

    /// <summary>Since when the search has been waiting for others. Restarts after a failed vote.</summary>
    public double Since { get; set; } = since;
}

/// <summary>Server feature: finds groups for dungeons, and lets their members vote before they enter.</summary>
sealed class Matching : Feature
{
    readonly BattleFields _battleFields = null!;
    readonly Dungeons _dungeons = null!;
    readonly Parties _parties = null!;
    readonly PeopleRuns _peopleRuns = null!;
    readonly Runs _runs = null!;

    public const double GraceOfVotes = 2;
    public readonly List<DungeonVote> Votes = [];
    readonly List<DungeonSearch> _searches = [];
    long _lastVote;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_SEARCH_JOIN_DUNGEON>(SearchDungeon);
        Routes.On<PACKET_REQ_STOP_SEARCH_JOIN_DUNGEON>(
            (player, request) =>
            {
                var search = SearchOf(player);
                if (search is null || search.Zone != request.zoneid)
                {
                    player.Tell(new PACKET_ACK_STOP_SEARCH_JOIN_DUNGEON { result = Errors.Nobody });
                    return;
                }
                if (_parties.PartyOf(player) is not null && _parties.LedBy(player) is null)
                    player.Tell(new PACKET_ACK_STOP_SEARCH_JOIN_DUNGEON { result = Errors.NoRight });
                else
                    EndSearch(search);
            }
        );
        Routes.On<PACKET_REQ_VOTE_JOIN_DUNGEON>(
            (player, request) =>
            {
                if (
                    Votes.Find(vote => vote.Serial == request.vote_serial_num) is { } vote
                    && vote.Asked.Contains(player.Character!.Id)
                    && !vote.Answers.ContainsKey(player.Character.Id)
                )
                    Answer(vote, player.Character.Id, request.agree);
            }
        );
        Loop.Every(1, Match);
    }

    // ---- Votes

    /// <summary>Starts a vote. A party's leader has asked for it himself, so he counts as agreeing; all others must answer.</summary>
    public void BeginVote(TData_ZoneInstance kind, TData_ZoneInstanceDifficulty row, List<Player> players, Player? leader)
    {
        // A second click on the start button must not cancel the running vote.
        if (
            leader is not null
            && Votes.Exists(vote =>
                (vote.Kind.ZoneID, vote.Row.DungeonDifficultyType) == (kind.ZoneID, row.DungeonDifficultyType)
                && vote.Asked.Count == players.Count
                && players.TrueForAll(player => vote.Asked.Contains(player.Character!.Id))
            )
        )
            return;
        foreach (var player in players)
            if (_dungeons.MayEnter(player, kind.ZoneID, row.DungeonDifficultyType) is not 0 and var refusal)
            {
                // Ends the search of a player who can't enter. Otherwise the same vote would start again a second later. The client shows one
                // notice at a time, so the reason has to follow the notice about the end of the search.
                if (leader is null)
                    GiveUp(player.Character!.Id, kind.ZoneID, row.DungeonDifficultyType);
                foreach (var told in players)
                    told.Tell(
                        new PACKET_NTF_VOTE_CHECK_DUNGEON
                        {
                            // CannotGo says that there is no way, but there is one: this player is dead or in another dungeon. TooPoor would
                            // be wrong for the others, who could pay.
                            result = refusal switch
                            {
                                Errors.CannotGo => Errors.SomebodyAway,
                                Errors.TooPoor when told != player => Errors.SomebodyPoor,
                                _ => refusal,
                            },
                            player_id = player.Character!.Id,
                            zoneid = kind.ZoneID,
                            zoneparameter = row.DungeonDifficultyType,
                        }
                    );
                return;
            }
        // A new vote replaces an old one of the same players.
        foreach (var old in Votes.FindAll(vote => players.Exists(player => vote.Asked.Contains(player.Character!.Id))))
            EndVote(old, VOTE_PROCESS_TYPE.VOTE_CANCEL);
        var answer = (int)Setting("DungeonVoteTime");
        var vote = new DungeonVote(++_lastVote, kind, row, Now + answer + GraceOfVotes);
        Votes.Add(vote);
        vote.Asked.AddRange(players.Select(player => player.Character!.Id));
        foreach (var player in players)
            Ask(vote, player, answer);
        foreach (var player in players)
            if (_parties.LedBy(player) is not null && Votes.Contains(vote))
                Answer(vote, player.Character!.Id, agree: true);
    }

    static void Ask(DungeonVote vote, Player player, int seconds) =>
        player.Tell(
            new PACKET_NTF_VOTE_JOIN_DUNGEON
            {
                zoneid = vote.Kind.ZoneID,
                zoneparameter = vote.Row.DungeonDifficultyType,
                agreesecond = seconds,
                vote_serial_num = vote.Serial,
            }
        );

    /// <summary>Sends a running vote again after signing in, as the new client doesn't know of it. The player must answer again, within the
    /// same time as the others.</summary>
    public void AskAgain(Player player)
    {
        var who = player.Character!.Id;
        if (
            Votes.Find(vote => vote.Asked.Contains(who)) is not { } vote
            || (int)(vote.Until - GraceOfVotes - Now) is not (> 0 and var left)
        )
            return;
        if (_parties.LedBy(player) is null)
            vote.Answers.Remove(who);
        Ask(vote, player, left);
        foreach (var other in vote.Answers.Keys)
            player.Tell(Said(other, agree: true));
    }

    static PACKET_NTF_VOTE_RESULT_DUNGEON Said(long who, bool agree) =>
        new()
        {
            process = VOTE_PROCESS_TYPE.VOTE_WORK,
            agree = agree,
            player_id = who,
        };

    void TellVoters(DungeonVote vote, PACKET_NTF_VOTE_RESULT_DUNGEON result)
    {
        (result.vote_serial_num, result.zoneid, result.zoneparameter) = (vote.Serial, vote.Kind.ZoneID, vote.Row.DungeonDifficultyType);
        foreach (var id in vote.Asked)
            Online(id)?.Tell(result);
    }

    void Answer(DungeonVote vote, long who, bool agree)
    {
        vote.Answers.Add(who, agree);
        TellVoters(vote, Said(who, agree));
        if (!agree)
        {
            GiveUp(who, vote);
            EndVote(vote, VOTE_PROCESS_TYPE.VOTE_CANCEL);
        }
        else if (vote.Answers.Count == vote.Asked.Count)
            EndVote(vote, VOTE_PROCESS_TYPE.VOTE_COMPLETE);
    }

    public void EndVote(DungeonVote vote, VOTE_PROCESS_TYPE how)
    {
        Votes.Remove(vote);
        var players = vote.Asked.Select(Online).OfType<Player>().ToList();
        // Since the vote began somebody may have died, left or spent his money.
        var able =
            players.Count == vote.Asked.Count
            && players.TrueForAll(player => _dungeons.MayEnter(player, vote.Kind.ZoneID, vote.Row.DungeonDifficultyType) == 0);
        if (how == VOTE_PROCESS_TYPE.VOTE_COMPLETE && !able)
            how = VOTE_PROCESS_TYPE.VOTE_CANCEL;
        TellVoters(vote, new PACKET_NTF_VOTE_RESULT_DUNGEON { process = how });
        var searches = _searches.FindAll(search => search.Who.Exists(vote.Asked.Contains));
        if (how != VOTE_PROCESS_TYPE.VOTE_COMPLETE)
        {
            foreach (var search in searches)
                search.Since = Now;
            return;
        }
        foreach (var search in searches)
            EndSearch(search);
        if (vote.Kind.InstanceType == InstanceKind.BattleField)
            _battleFields.EnterBattle(players, vote.Kind, vote.Row);
        else
            _runs.EnterRun(players, vote.Kind, vote.Row);
    }

    /// <summary>Removes a player who enters a run from his votes. He is sent "complete", which closes the vote's window without a message;
    /// the others are told that the vote was cancelled.</summary>
    public void Withdraw(Player player)
    {
        var who = player.Character!.Id;
        foreach (var vote in Votes.FindAll(vote => vote.Asked.Contains(who)))
        {
            player.Tell(new PACKET_NTF_VOTE_RESULT_DUNGEON { process = VOTE_PROCESS_TYPE.VOTE_COMPLETE, vote_serial_num = vote.Serial });
            vote.Asked.Remove(who);
            EndVote(vote, VOTE_PROCESS_TYPE.VOTE_CANCEL);
        }
    }

    // ---- Searches

    public DungeonSearch? SearchOf(Player player) => _searches.Find(search => search.Who.Contains(player.Character!.Id));

    /// <summary>The largest party that can search. On a battlefield it must fit into one team, or its members would fight each
    /// other.</summary>
    int PlacesIn(TData_ZoneInstanceDifficulty row) =>
        Tables.ZoneInstanceTable.TryGetData(row.ZoneID) is { InstanceType: InstanceKind.BattleField } ? row.MaxPlayer / 2 : row.MaxPlayer;

    void SearchDungeon(Player player, PACKET_REQ_SEARCH_JOIN_DUNGEON request)
    {
        var (zone, parameter) = (request.dungeon_option.zone_id, request.dungeon_option.zone_parameter);
        var party = _parties.PartyOf(player);
        // A request for a battlefield has no difficulty: the player's level decides.
        var row =
            parameter > 0
                ? Tables.ZoneInstanceDifficultyTable.TryGetData(zone, parameter)
                : Tables
                    .ZoneInstanceDifficultyTable.TryGetDataListById(zone)
                    ?.Find(row => player.Character!.Level >= row.MinEnterLevel && player.Character.Level <= row.MaxEnterLevel);
        var result =
            party is not null && _parties.LedBy(player) is null ? Errors.NoRight
            : row is null ? Errors.WrongLevel
            : row.IsDungeonFindable == 0 ? Errors.CannotGo
            : SearchOf(player) is not null ? Errors.Taken
            : party?.Members.Count > PlacesIn(row) ? Errors.PartyTooLarge
            : _dungeons.MayEnter(player, zone, row.DungeonDifficultyType);
        if (result != 0)
        {
            player.Tell(
                new PACKET_ACK_SEARCH_JOIN_DUNGEON
                {
                    result = result,
                    zoneid = zone,
                    zoneparameter = parameter,
                }
            );
            return;
        }
        var search = new DungeonSearch(
            party is null ? [player.Character!.Id] : [.. party.Members],
            party?.Id ?? 0,
            zone,
            parameter,
            row!.DungeonDifficultyType,
            Now
        );
        _searches.Add(search);
        // The client shows only the latest search, so this one ends the search for a party.
        player.Seeks = null;
        foreach (var id in search.Who)
            Online(id)?.Tell(new PACKET_ACK_SEARCH_JOIN_DUNGEON { zoneid = zone, zoneparameter = parameter });
    }

    void EndSearch(DungeonSearch search)
    {
        if (!_searches.Remove(search))
            return;
        foreach (var id in search.Who)
            Online(id)?.Tell(new PACKET_ACK_STOP_SEARCH_JOIN_DUNGEON { zoneid = search.Zone, zoneparameter = search.Parameter });
    }

    void GiveUp(long who, DungeonVote vote) => GiveUp(who, vote.Kind.ZoneID, vote.Row.DungeonDifficultyType);

    /// <summary>Ends the search of a player who declines or can't enter, together with his party's.</summary>
    void GiveUp(long who, int zone, int difficulty)
    {
        if (_searches.Find(search => search.Who.Contains(who) && (search.Zone, search.Difficulty) == (zone, difficulty)) is { } search)
            EndSearch(search);
    }

    /// <summary>Whether a search is still valid. Like in the client, it ends when the party or its leader changes, or somebody enters a
    /// dungeon. A fight in a quest's own instance doesn't end it.</summary>
    bool Holds(DungeonSearch search) =>
        search.Who.TrueForAll(id =>
            Online(id) is { Zone.Run: null } player
            && _parties.PartyOf(player) is var party
            && (party?.Id ?? 0) == search.Party
            && (party?.Members.Count ?? 1) == search.Who.Count
            && (party?.Members[0] ?? id) == search.Who[0]
        );

    public void EndSearchOf(Player player)
    {
        if (SearchOf(player) is { } search)
            EndSearch(search);
    }

    void Match()
    {
        foreach (var vote in Votes.FindAll(vote => Now > vote.Until))
        {
            foreach (var silent in vote.Asked.Where(who => !vote.Answers.ContainsKey(who)))
                GiveUp(silent, vote);
            EndVote(vote, VOTE_PROCESS_TYPE.VOTE_CANCEL);
        }
        foreach (var search in _searches.FindAll(search => !Holds(search)))
            EndSearch(search);
        foreach (var group in _searches.GroupBy(search => (search.Zone, search.Difficulty)).ToArray())
        {
            var (kind, row) = (
                Tables.ZoneInstanceTable.TryGetData(group.Key.Zone)!,
                Tables.ZoneInstanceDifficultyTable.TryGetData(group.Key.Zone, group.Key.Difficulty)!
            );
            var isBattle = kind.InstanceType == InstanceKind.BattleField;
            var (together, parties) = (new List<Player>(), 0);
            // A group is skipped while one of its members is dead, on a flight or in an instance.
            foreach (
                var search in group
                    .Where(search => search.Who.TrueForAll(who => Online(who) is { Dead: false, Character.FliesTo: 0, Zone.Passes: false }))
                    .OrderBy(search => search.Since)
            )
                if (
                    together.Count + search.Who.Count <= row.MaxPlayer
                    && !Votes.Exists(vote => vote.Asked.Exists(search.Who.Contains))
                    // On a battlefield, each team has room for one party: of three pairs, one would be torn apart.
                    && (!isBattle || search.Who.Count == 1 || parties < 2)
                )
                {
                    together.AddRange(search.Who.Select(Online).OfType<Player>());
                    parties += search.Who.Count > 1 ? 1 : 0;
                }
            if (together.Count == 0)
                continue;
            if (together.Count < row.MaxPlayer && Now < group.Min(search => search.Since) + row.PrimaryMatchTime)
                continue;
            if (together.Count < row.MaxPlayer)
                together.AddRange(_peopleRuns.Volunteers(together, row).Take(row.MaxPlayer - together.Count));
            if (together.Count < Math.Max(1, row.MinPlayer))
                continue;
            // A party alone on a battlefield has no opponents.
            if (isBattle && _parties.PartyOf(together[0])?.Members.Count == together.Count)
                continue;
            BeginVote(kind, row, together, leader: null);
        }
    }
}
