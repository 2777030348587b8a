using System.Text.Json.Serialization;

namespace Vandor.LocalServer;

public sealed partial class Monster
{
    /// <summary>For a building in a guild war: its record, and the team that defends it.</summary>
    public WarBuilding? Building;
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
    readonly Runs _runs = null!;

    public const int WarZone = 11000,
        Aether = 4,
        ChoosesWithin = 70,
        MostFellows = 2;

    public override void Answers()
    {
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
            _buffs.AddBuff(character, row.StatusEffectID);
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
        if (player.Character!.Level < (Tables.ZoneInstanceDifficultyTable.TryGetData(WarZone, 1)?.MinEnterLevel ?? 1))
            return Errors.WrongLevel;
        if (
            match.Run is { Zone.Ended: false } known
            && BattleFields.CountOf(known, side.Team) >= (int)Setting("GuildWar_Max_Basic_GuildMember_Number")
        )
            return Errors.Full;
        if (match.Run is not { Zone.Ended: false } && !Begin(match))
            return Errors.CannotGo;
        EnterWar(match, side, player);
        // Bots of the guild join the player's side, and at least as many join the enemy's. A player without any bots still meets a full
        // group of enemies.
        Call(
            side,
            MostFellows - match.Run!.Members.Count(member => !member.Left && member.Team == side.Team && Online(member.Id) is Person)
        );
        var foe = match.Foe(side)!;
        Call(
            foe,
            Math.Max(1 + MostFellows, BattleFields.CountOf(match.Run!, side.Team)) - BattleFields.CountOf(match.Run!, foe.Team),
            BattleFields.WorthOfHeroes
        );
        return 0;

        void Call(GuildSide side, int most, float worth = 1)
        {
            if (_guilds.GuildBy(side.Guild) is { } host)
                foreach (var person in _guildFields.Fighters(host, player, worth).Take(most))
                    EnterWar(match, side, person);
        }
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
        return true;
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
        Show(match.Run.Of(player)!, warrior);
        foreach (var buff in _guilds.GuildBy(side.Guild)?.guild_warfare_info.reserved_guild_buff_group_list ?? [])
            Support(character, buff);
    }

    static void Show(DungeonMember member, Warrior warrior)
    {
        var told = member.Progress;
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

    /// <summary>Whether a building belongs to the player's own team, and so can't be attacked by him.</summary>
    public static bool IsOwn(Player player, Monster monster) =>
        monster.Building is not null && monster.Zone?.Run?.Of(player)?.Team == monster.Team;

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
        Show(lost.Member, lost.Warrior);
        TellScore(match, won, fallen);
        Runs.TellProgress(match.Run!, lost.Member);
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
        Show(won.Member, won.Warrior);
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
