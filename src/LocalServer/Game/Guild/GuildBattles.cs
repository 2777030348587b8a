using System.Text.Json.Serialization;

namespace Vandor.LocalServer;

public sealed partial class Monster
{
    /// <summary>For a building in a guild war: its record.</summary>
    public WarBuilding? Building;

    /// <summary>For a building: the hero who attacked it last, and the time until which it counts as attacked by several.</summary>
    public long Striker;
    public double SharedUntil;

    /// <summary>The team that a building or mercenary defends in a guild war; otherwise 0.</summary>
    public int Team;
}

public sealed partial class GuildMatch
{
    /// <summary>The instance of the battle, while anybody is in it.</summary>
    [JsonIgnore]
    [Fleeting]
    public DungeonRun? Run;
}

/// <summary>Server feature: the battle of a guild war, in which each of two guilds defends its buildings and attacks the other's.</summary>
sealed class GuildBattles : Feature
{
    readonly BattleFields _battleFields = null!;
    readonly Buffs _buffs = null!;
    readonly GuildFields _guildFields = null!;
    readonly GuildWars _guildWars = null!;
    readonly Guilds _guilds = null!;
    readonly Monsters _monsters = null!;
    readonly Runs _runs = null!;

    /// <summary>Entity ID of the mercenaries without their rank, and the first and last ID of their placements without the team's
    /// hundred.</summary>
    const int HiredBlade = 6020,
        FirstBladePlace = 21,
        LastBladePlace = 29;

    public const int WarZone = 11000,
        Aether = 4,
        ChoosesWithin = 70;

    /// <summary>How many bots of their guild fight beside the heroes: from the start, and later.</summary>
    const int FirstFellows = 2,
        MostFellows = 4;
    const double ReinforcesEvery = 10,
        TogetherWithin = 6;

    /// <summary>Damage rate against a building that nobody else attacks.</summary>
    const float AloneAtWalls = 1 / 3f;

    public override void Answers()
    {
        Loop.Every(ReinforcesEvery, Reinforce);
        Routes.On<PACKET_REQ_JOIN_GUILD_WARFARE>(
            (player, _) => player.Tell(new PACKET_ACK_JOIN_GUILD_WARFARE { result = JoinWar(player) })
        );
        Routes.On<PACKET_REQ_SELECT_GUILD_WARFARE_WIN_BUFF>(
            (player, request) =>
            {
                var fight = _guilds.GuildOf(player) is { } guild ? _guildWars.FightOf(guild) : null;
                if (
                    fight?.Side.Warriors.Find(warrior => warrior.Id == player.Character!.Id) is not { MayChoose: true } warrior
                    || _guilds.GuildOf(player)!.guild_support_info_list.Find(held => held.buff_id == request.buff_group_id) is not { } buff
                    || _guildWars.KindOf(buff) != GuildWars.VictoryBuff
                )
                {
                    player.Tell(new PACKET_ACK_SELECT_GUILD_WARFARE_WIN_BUFF { result = Errors.NoRight });
                    return;
                }
                warrior.MayChoose = false;
                Accounts.Save();
                Support(player.Character!, buff);
                player.Tell(new PACKET_ACK_SELECT_GUILD_WARFARE_WIN_BUFF { buff_group_id = request.buff_group_id });
            }
        );
    }

    /// <summary>Adds a guild buff to a hero. It works on dead heroes, too, as many winners are dead when the last building falls.</summary>
    public void Support(Character character, GUILD_SUPPORT_INFO buff)
    {
        if (Tables.GuildBuffGroupLevelTable.TryGetData(buff.buff_id, buff.level) is { } row)
            _buffs.AddBuff(
                character,
                row.StatusEffectID,
                Tables.GuildBuffGroupLevelTable.TryGetDataListById(buff.buff_id)!.Select(static level => level.StatusEffectID)
            );
    }

    HashSet<int>? _towerEffects;

    /// <summary>Whether an effect comes from a guild's towers. These only work during the war.</summary>
    public bool IsOfTower(int effect) =>
        (
            _towerEffects ??= [
                .. Tables
                    .GuildBuffGroupLevelTable.arrayData.Where(row =>
                        Tables.GuildBuffGroupTable.TryGetData(row.BuffGroupId) is { BuffType: GuildWars.TowerBuff }
                    )
                    .Select(static row => row.StatusEffectID),
            ]
        ).Contains(effect);

    // ---- Entering

    int LowestLevel => Tables.ZoneInstanceDifficultyTable.TryGetData(WarZone, 1)?.MinEnterLevel ?? 1;

    int JoinWar(Player player)
    {
        if (
            _guilds.GuildOf(player) is not { } guild
            || _guildWars.FightOf(guild) is not { Match: { Over: false, Sides.Count: 2 } match, Side: { } side }
            || _guildWars.War.Stage != GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_PLAY
            || !player.MaySetOff
            || player.Zone is { Run: not null }
        )
            return Errors.CannotGo;
        if (player.Character!.Level < LowestLevel)
            return Errors.WrongLevel;
        if (
            match.Run is { Zone.Ended: false } known
            && BattleFields.CountOf(known, side.Team) >= (int)Setting("GuildWar_Max_Basic_GuildMember_Number")
        )
            return Errors.Full;
        if (match.Run is not { Zone.Ended: false } && !Begin(match))
            return Errors.CannotGo;
        EnterWar(match, side, player);
        CallFighters(match, FirstFellows, atOnce: 1 + FirstFellows);
        return 0;
    }

    /// <summary>Calls bots of both guilds into a war in which heroes fight: allies for the heroes, and as many enemies. More enemies than that
    /// only come if the heroes are strong enough, as three of them would tear down a single hero's fort within a minute.</summary>
    void CallFighters(GuildMatch match, int fellows, int atOnce)
    {
        List<Player> TeamOf(GuildSide side) =>
            [
                .. match
                    .Run!.Members.Where(member => !member.Left && member.Team == side.Team)
                    .Select(member => Online(member.Id))
                    .OfType<Player>(),
            ];
        static float MeanOf(List<Player> players) => MathF.Sqrt(BattleFields.StrengthOf(players) / Math.Max(1, players.Count));

        foreach (var side in match.Sides.OrderBy(side => TeamOf(side).TrueForAll(static player => player is Person)).ToArray())
            for (var called = 0; called < atOnce; called++)
            {
                var (own, foes) = (TeamOf(side), TeamOf(match.Foe(side)!));
                var heroes = own.FindAll(static player => player is not Person);
                var most = Math.Max(heroes.Count > 0 ? heroes.Count + fellows : 1 + FirstFellows, foes.Count);
                if (own.Count >= most || _guilds.GuildBy(side.Guild) is not { } guild)
                    break;
                var power = Math.Max(MeanOf(foes), MeanOf(heroes));
                // Further enemies come only as long as they don't become stronger than the heroes' team.
                var limit =
                    heroes.Count > 0 || own.Count < Math.Min(foes.Count, 1 + FirstFellows)
                        ? float.PositiveInfinity
                        : MathF.Sqrt(Math.Max(0, BattleFields.StrengthOf(foes) - BattleFields.StrengthOf(own)));
                if (_guildFields.Recruit(guild, LowestLevel, power, limit) is not { } fighter)
                    break;
                EnterWar(match, side, fighter);
            }
    }

    /// <summary>Calls one more bot for each side, as long as a hero is in the battle.</summary>
    void Reinforce()
    {
        foreach (var match in _guildWars.War.Matches)
            if (match is { Over: false, Run.Zone: { Ended: false } field } && field.Players.Exists(static player => player is not Person))
                CallFighters(match, MostFellows, atOnce: 1);
    }

    bool Begin(GuildMatch match)
    {
        if (
            Tables.ZoneInstanceTable.TryGetData(WarZone) is not { } kind
            || Tables.ZoneInstanceDifficultyTable.TryGetData(WarZone, 1) is not { } row
            || _runs.BeginRun(kind, row) is not { } run
        )
            return false;
        (match.Run, run.Match, run.Status) = (run, match, DUNGEON_STATUS.DUNGEON_STATUS_WORK);
        run.Ends = Now + Math.Max(1, _guildWars.War.Starts + _guildWars.WarTime - Stamp);
        foreach (var side in match.Sides)
        foreach (var building in side.Buildings)
            if (
                building.Health > 0
                && _guildWars.MonsterOf(building.Type, building.Level) is { } body
                && run.Zone.Placement.MOBs.Find(place => place.DisposeID == side.Team * 100 + (int)building.Type) is { } place
            )
            {
                run.Zone.Ways.Cover(place.Position, SizeOf(body.EntityID), true);
                run.Zone.Monsters.Add(
                    new Monster
                    {
                        Row = body,
                        Spawn = place,
                        Zone = run.Zone,
                        ObjectId = NewObject(),
                        Position = place.Position,
                        Home = place.Position,
                        MaxHealth = body.MaxHP,
                        Health = building.Health,
                        BackAt = double.PositiveInfinity,
                        Building = building,
                        Team = side.Team,
                    }
                );
            }
        foreach (var side in match.Sides)
            HireBlades(run.Zone, side);
        return true;
    }

    /// <summary>Places the mercenaries of a guild's barracks in its half of the field. They are neither buildings nor members, so killing
    /// them doesn't count for the result.</summary>
    void HireBlades(Zone zone, GuildSide side)
    {
        if (
            side.Buildings.Find(static building => building is { Type: GUILD_BUILDING_TYPE.GUILD_BUILDING_BARRACK, Health: > 0 })
                is not { } barracks
            || Tables.GuildBuildingTable.TryGetData((int)barracks.Type, barracks.Level) is not { } level
            || Tables.EntityMonsterTable.TryGetData(HiredBlade + level.Value) is not { } row
        )
            return;
        foreach (var place in zone.Placement.MOBs)
            if (place.DisposeID - side.Team * 100 is >= FirstBladePlace and <= LastBladePlace)
                _monsters.Place(zone, place, row).Team = side.Team;
    }

    void EnterWar(GuildMatch match, GuildSide side, Player player)
    {
        var character = player.Character!;
        if (side.Warriors.Find(known => known.Id == character.Id) is not { } warrior)
            side.Warriors.Add(warrior = new Warrior { Id = character.Id });
        (warrior.Name, warrior.Class, warrior.Level, warrior.Left) = (character.Name, character.Class, character.Level, false);
        // Replaces the old entry of a member who returns to the battle.
        match.Run!.Members.RemoveAll(member => member.Id == character.Id);
        _runs.EnterRun(match.Run, player, side.Team);
        // Entering is free and unlimited, so there is nothing to give back.
        character.Entry = null;
        Show(match.Run.Of(player)!.Progress, warrior);
        foreach (var buff in _guilds.GuildBy(side.Guild)?.guild_warfare_info.reserved_guild_buff_group_list ?? [])
            Support(character, buff);
    }

    public static void Show(TEAM_MEMBER_PROGRESS_INFO told, Warrior warrior)
    {
        (told.kill_player, told.repeated_kill_player, told.death, told.score) = (
            warrior.Kills,
            warrior.InARow,
            warrior.Deaths,
            warrior.Score
        );
        told.destroy_building_type.Clear();
        told.destroy_building_type.AddRange(warrior.Destroyed);
    }

    public static IEnumerable<TEAM_BUILDING_INFO> BuildingsOf(DungeonRun run, int team) =>
        run
            .Zone.Monsters.Where(monster => monster is { Dead: false, Building: not null } && monster.Team == team)
            .Select(monster => new TEAM_BUILDING_INFO
            {
                object_id = monster.ObjectId,
                building_type = (int)monster.Building!.Type,
                entity_id = monster.Row.EntityID,
                level = monster.Building.Level,
            });

    float SizeOf(int entity) => Tables.EntityTable.TryGetData(entity) is { } row ? row.HitRadius * row.DrawScale : 0;

    /// <summary>Distance from a building's centre to its walls, which is added to the range of attacks on it. 0 for anything
    /// else.</summary>
    public float WallsOf(Creature foe) => foe is Monster { Building: not null } building ? SizeOf(building.Row.EntityID) : 0;

    /// <summary>Damage rate of an attack on a building: several fighters together do full damage, one alone a part of it. 1 for anything
    /// else.</summary>
    public float RateAgainst(Player player, Monster monster)
    {
        if (monster.Building is null)
            return 1;
        if (monster.Striker != 0 && monster.Striker != player.Character!.Id)
            monster.SharedUntil = Now + TogetherWithin;
        monster.Striker = player.Character!.Id;
        return Now < monster.SharedUntil ? 1 : AloneAtWalls;
    }

    /// <summary>Whether a building or mercenary belongs to the player's own team, and so can't be attacked by him.</summary>
    public static bool IsOwn(Player player, Monster monster) => monster.Team != 0 && monster.Zone?.Run?.Of(player)?.Team == monster.Team;

    // ---- During the battle

    public void FellInWar(GuildMatch match, Player fallen, Player killer)
    {
        if (match.Over || WarriorOf(match, fallen) is not { } lost || WarriorOf(match, killer) is not { } won)
            return;
        won.Warrior.Kills++;
        won.Warrior.InARow++;
        won.Warrior.Score += (int)Setting("GuildWar_Result_Point_PerPVP");
        lost.Warrior.Deaths++;
        lost.Warrior.InARow = 0;
        _battleFields.LetLie(match.Run!, lost.Member);
        Show(lost.Member.Progress, lost.Warrior);
        TellScore(match, won, fallen);
        Runs.TellProgress(match.Run!, lost.Member);
    }

    /// <summary>Revives heroes with their team too if a mercenary or poison killed them, since no enemy player reports that
    /// death.</summary>
    public void LetFallenLie(DungeonRun run)
    {
        foreach (var member in run.Members)
            if (
                member is { Left: false, IsLying: false }
                && Online(member.Id) is { Dead: true, Sees: true } fallen
                && fallen.Zone == run.Zone
            )
                _battleFields.LetLie(run, member);
    }

    /// <summary>A building is destroyed. This must run before its death is sent, while the clients still know the building.</summary>
    public override void Falling(Player killer, Monster monster)
    {
        if (monster is not { Building: { } building, Zone.Run.Match: { } match })
            return;
        building.Health = 0;
        monster.Zone.Ways.Cover(monster.Spawn.Position, SizeOf(monster.Row.EntityID), false);
        if (match.Over || WarriorOf(match, killer) is not { } won)
            return;
        won.Warrior.Destroyed.Add((int)building.Type);
        won.Warrior.Score += Tables.GuildBuildingLevelTable.TryGetData((int)building.Type, building.Level)?.GuildWarDestroyPoint ?? 0;
        TellScore(match, won, monster);
    }

    /// <summary>Counts damage to buildings as a member's contribution, which his guild gets at the end of the war.</summary>
    public override void Struck(Player player, Creature struck, int damage, float lost)
    {
        if (
            struck is Monster { Building: { } building, Zone.Run.Match: { Over: false } match }
            && WarriorOf(match, player) is { } own
            && Tables.GuildBuildingMainTable.TryGetData((int)building.Type) is { } row
        )
            own.Warrior.Contribution += 100 * lost / struck.MaxHealth * row.AddContributionPerHP;
    }

    /// <summary>Saves a building's health for the whole war, even if everybody leaves the battle or the server restarts.</summary>
    public override void Weakened(Monster monster)
    {
        if (monster.Building is { } building)
            building.Health = monster.Health;
    }

    public static (Warrior Warrior, DungeonMember Member)? WarriorOf(GuildMatch match, Player player) =>
        match.Run?.Of(player) is { } member
        && match.Sides.Find(side => side.Team == member.Team)?.Warriors.Find(warrior => warrior.Id == member.Id) is { } warrior
            ? (warrior, member)
            : null;

    void TellScore(GuildMatch match, (Warrior Warrior, DungeonMember Member) won, Creature target)
    {
        var (run, (a, b)) = (match.Run!, (match.Sides[0], match.Sides[1]));
        Show(won.Member.Progress, won.Warrior);
        run.Zone.Tell(
            new PACKET_ACK_BATTLE_PROGRESS_INFO
            {
                attacker_team_id = won.Member.Team,
                attacker_id = won.Member.Progress.object_id,
                target_id = target.ObjectId,
                repeated_kill = won.Warrior.InARow,
                a_team_score = a.Score,
                b_team_score = b.Score,
                remain_building_count_a = a.Standing,
                remain_building_count_b = b.Standing,
                total_kill_count_a = a.Warriors.Sum(static warrior => warrior.Kills),
                total_kill_count_b = b.Warriors.Sum(static warrior => warrior.Kills),
            }
        );
        Runs.TellProgress(run, won.Member);
    }
}
