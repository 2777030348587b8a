using Outcome = Vandor.Protocol.GUILD_WARFARE_COMPLETE_TYPE;

namespace Vandor.LocalServer;

/// <summary>Server feature: the result of a guild war. Decides the winner and gives both guilds and their members what they win or
/// lose.</summary>
sealed class GuildWarEnds : Feature
{
    readonly Belongings _belongings = null!;
    readonly GuildBattles _guildBattles = null!;
    readonly GuildBooks _guildBooks = null!;
    readonly GuildFolk _guildFolk = null!;
    readonly GuildForts _guildForts = null!;
    readonly GuildWars _guildWars = null!;
    readonly Guilds _guilds = null!;
    readonly Mail _mail = null!;
    readonly People _people = null!;

    /// <summary>A guild wins because it has no enemy, or none any more. If nobody had fought, the guild gets back what it paid for
    /// buffs.</summary>
    public void WinByDefault(GuildMatch match)
    {
        match.Over = true;
        if (_guilds.GuildBy(match.Sides[0].Guild) is not { } guild)
            return;
        var record = guild.guild_warfare_info;
        record.win_count++;
        (record.guild_warfare_complete_id, record.guild_warfare_complete_type) = (
            _guildWars.War.Id,
            Outcome.GUILD_WARFARE_COMPLETE_DEFAULT_WIN
        );
        _guildBooks.Write(guild, GUILD_LOG_TYPE.GUILD_LOG_WARFARE_RESULT_DEFAULT_WIN);
        _guilds.TellGuild(guild, new() { guild_warfare_info = record });
        if (match.Sides[0].Warriors.Count == 0)
            _guildWars.GiveBackSupport(guild);
    }

    public override void FallRewarded(Monster monster)
    {
        if (monster.Zone!.Run?.Match is { Over: false } match && match.Sides.Exists(static side => side.Standing == 0))
            EndMatch(match);
    }

    /// <summary>Ends a match. The guild with more standing buildings wins, then the one with the higher score. If both are equal, a guild
    /// that took part beats one that didn't. If nobody took part, nobody loses anything.</summary>
    public void EndMatch(GuildMatch match)
    {
        if (match.Over)
            return;
        if (match.Sides.TrueForAll(side => side.Warriors.Count == 0 && _guildFolk.IsLedByFolk(side)))
            _guildFolk.FightItOut(match);
        match.Over = true;
        var isFought = match.Sides.Exists(static side => side.Warriors.Count > 0);
        var (first, second) = (match.Sides[0], match.Sides[1]);
        var order = (first.Standing, first.Score).CompareTo((second.Standing, second.Score));
        var winner =
            order > 0 ? first
            : order < 0 ? second
            : match.Sides.Find(side => isFought && Came(side) && !Came(match.Foe(side)!));
        if (order != 0 && isFought)
            Take(winner!, match.Foe(winner!)!);
        foreach (var side in match.Sides)
            Conclude(match, side, winner);
        LeaveBattle(match, winner);
        if (winner is not null && _guilds.GuildBy(winner.Guild) is { } victor)
            foreach (var member in victor.guild_member_info_list)
                if (!winner.Warriors.Exists(warrior => warrior.Id == member.char_id && warrior.MayChoose))
                    Bless(winner, member.char_id);
        Accounts.Save();
    }

    /// <summary>Whether a guild took part. Bots' guilds always do.</summary>
    bool Came(GuildSide side) => side.Warriors.Count > 0 || _guildFolk.IsLedByFolk(side);

    /// <summary>Moves the winner's prize from the loser's treasury. It is never more than the loser has, except that players get the whole
    /// prize from a bots' guild: bots spend nearly all that their bank doesn't protect, so there would be nothing to win.</summary>
    void Take(GuildSide winner, GuildSide loser)
    {
        if (_guilds.GuildBy(winner.Guild) is not { } victor || _guilds.GuildBy(loser.Guild) is not { } victim)
            return;
        var (worth, open, bonus) = (
            _guildWars.WorthOf(loser),
            _guildWars.OpenOf(victim),
            loser.Standing == 0 ? _guildWars.PlunderOf(victim, loser) : default
        );
        var most = _guildFolk.HasHeroes(winner) && !_guildFolk.HasHeroes(loser) ? (Gold: long.MaxValue, Aether: long.MaxValue) : open;
        (winner.Gold, winner.Aether) = (Math.Min(worth.Gold, most.Gold), Math.Min(worth.Aether, most.Aether));
        (winner.BonusGold, winner.BonusAether) = (
            Math.Min(bonus.Gold, most.Gold - winner.Gold),
            Math.Min(bonus.Aether, most.Aether - winner.Aether)
        );
        (loser.Gold, loser.Aether) = (
            -Math.Min(winner.Gold + winner.BonusGold, open.Gold),
            -Math.Min(winner.Aether + winner.BonusAether, open.Aether)
        );
        victim.guild_currency_info.guild_gold += loser.Gold;
        victim.guild_currency_info.guild_dark_aether += loser.Aether;
        victor.guild_currency_info.guild_gold += winner.Gold + winner.BonusGold;
        victor.guild_currency_info.guild_dark_aether += winner.Aether + winner.BonusAether;
    }

    void Conclude(GuildMatch match, GuildSide side, GuildSide? winner)
    {
        if (_guilds.GuildBy(side.Guild) is not { } guild)
            return;
        var foe = match.Foe(side)!;
        var (record, enemy) = (guild.guild_warfare_info, _guilds.GuildBy(foe.Guild)?.guild_basic_info.guild_name ?? "");
        record.guild_warfare_complete_id = _guildWars.War.Id;
        _guildWars.JoinCycle(guild);
        _guildBooks.Write(guild, GUILD_LOG_TYPE.GUILD_LOG_KILL_PLAYER_GUILD_WARFARE, value1: KillsOf(side), value2: KillsOf(foe));
        _guildBooks.Write(
            guild,
            GUILD_LOG_TYPE.GUILD_LOG_DESTROY_BUILDING_GUILD_WARFARE,
            value1: foe.Buildings.Count - foe.Standing,
            value2: side.Buildings.Count - side.Standing
        );
        if (winner is null)
        {
            record.guild_warfare_complete_type = Outcome.GUILD_WARFARE_COMPLETE_NONE;
            _guildBooks.Write(guild, GUILD_LOG_TYPE.GUILD_LOG_WARFARE_RESULT_TIE, enemy);
        }
        else if (side == winner)
        {
            record.guild_warfare_complete_type = Outcome.GUILD_WARFARE_COMPLETE_WIN;
            record.win_count++;
            _guildBooks.Write(
                guild,
                GUILD_LOG_TYPE.GUILD_LOG_GAIN_RESOURCE_GUILD_WARFARE,
                enemy,
                side.Gold + side.BonusGold,
                side.Aether + side.BonusAether
            );
        }
        else
        {
            record.guild_warfare_complete_type = Outcome.GUILD_WARFARE_COMPLETE_LOSE;
            record.lose_count++;
            // A defeat while the treasury is protected doesn't extend the protection: a guild that always loses would never pay again.
            if (!side.IsSafe)
                _guildForts.BeginPeace(guild);
            _guildBooks.Write(guild, GUILD_LOG_TYPE.GUILD_LOG_LOSE_RESOURCE_GUILD_WARFARE, enemy, -side.Gold, -side.Aether);
        }
        foreach (var warrior in side.Warriors)
            _guildBooks.Contribute(guild, warrior.Id, warrior.Contribution);
        foreach (var hurt in side.Buildings)
            if (hurt.Health < _guildWars.HealthOf(hurt.Type, hurt.Level) && GuildForts.BuildingOf(guild, hurt.Type) is { } building)
                _guildForts.BeginRepair(guild, building);
        _guilds.TellGuild(guild, new() { guild_warfare_info = record, guild_currency_info = guild.guild_currency_info });

        static int KillsOf(GuildSide side) => side.Warriors.Sum(warrior => warrior.Kills);
    }

    /// <summary>Rewards every member who fought to the end, even if he is elsewhere by now. Those still in the instance have some time to
    /// choose a buff.</summary>
    public void LeaveBattle(GuildMatch match, GuildSide? winner)
    {
        var run = match.Run is { Zone.Ended: false } field ? field : null;
        if (run is not null)
        {
            (run.Status, run.Ends) = (DUNGEON_STATUS.DUNGEON_STATUS_COMPLETE, Now + GuildBattles.ChoosesWithin);
            // Buildings and mercenaries stop attacking.
            foreach (var monster in run.Zone.Monsters)
                monster.HeldUntil = double.PositiveInfinity;
        }
        // Members who have left are included, as their points count for the result.
        var members = match.Sides.SelectMany(static side => side.Warriors.Select(warrior => InfoOf(side, warrior))).ToList();
        foreach (var side in match.Sides)
        foreach (var warrior in side.Warriors)
        {
            if (warrior.Left || _people.Selves.ContainsKey(warrior.Id) || CharacterOf(warrior.Id) is not { } character)
                continue;
            // A member who has left his guild meanwhile gets nothing.
            var share =
                _guilds.GuildOf(warrior.Id)?.guild_basic_info.guild_id != side.Guild ? 0
                : side == winner ? 2
                : 1;
            Thing[] prize = [(GuildCoin, share * (5 + warrior.Score / 20)), (GuildBattles.Aether, share * (10 + warrior.Score / 10))];
            if (RunEnds.IsAway(Online(warrior.Id)))
                RunEnds.Miss(character, GuildBattles.WarZone, 1, side == winner);
            if (Online(warrior.Id) is not { Zone: { } zone } player || zone != run?.Zone)
            {
                foreach (var thing in prize.Where(static thing => thing.Amount > 0))
                    _mail.Post(character, LetterKind.Reward, thing);
                continue;
            }
            warrior.MayChoose = share > 0 && side == winner;
            _belongings.Give(player, prize);
            player.Tell(
                new PACKET_ACK_COMPLETE_DUNGEON_REWARD
                {
                    complete_type =
                        winner is null ? DUNGEON_COMPLETE_TYPE.DUNGEON_DRAW
                        : side == winner ? DUNGEON_COMPLETE_TYPE.DUNGEON_QUEST_CLEAR
                        : DUNGEON_COMPLETE_TYPE.DUNGEON_FAILED,
                    zone_id = GuildBattles.WarZone,
                    zone_parameter = 1,
                    exp = 0,
                    gold = 0,
                    member_info = { members },
                    reward_item_list = { Dungeons.ThingsIn(prize) },
                    guild_warfare_reward_gold = (int)Math.Abs(side.Gold),
                    guild_warfare_reward_darkaether = (int)Math.Abs(side.Aether),
                    guild_warfare_bonus_reward_gold = (int)side.BonusGold,
                    guild_warfare_bonus_reward_darkaether = (int)side.BonusAether,
                }
            );
        }
    }

    static TEAM_MEMBER_INFO InfoOf(GuildSide side, Warrior warrior)
    {
        var info = new TEAM_MEMBER_INFO
        {
            team_id = side.Team,
            char_id = warrior.Id,
            name = warrior.Name,
            class_id = warrior.Class,
            level = warrior.Level,
            progress_info = new(),
        };
        GuildBattles.Show(info.progress_info, warrior);
        return info;
    }

    /// <summary>Gives the strongest victory buff to a member of the winning guild who can't choose one himself.</summary>
    public void Bless(GuildSide winner, long member)
    {
        if (
            !_people.Selves.ContainsKey(member)
            && CharacterOf(member) is { } character
            && _guilds
                .GuildBy(winner.Guild)
                ?.guild_support_info_list.Where(buff => _guildWars.KindOf(buff) == GuildWars.VictoryBuff)
                .MaxBy(static buff => buff.level)
                is { } best
        )
            _guildBattles.Support(character, best);
    }
}
