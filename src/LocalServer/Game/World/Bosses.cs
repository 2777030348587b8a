namespace Vandor.LocalServer;

/// <summary>Server feature: bosses. They attack the hero who did them most damage, and every client is sent their target. A zone's field
/// boss returns at a time that its players are sent.</summary>
sealed class Bosses : Feature
{
    readonly Parties _parties = null!;

    /// <summary>A boss changes its target only if another hero did this many times more damage than the current one.</summary>
    const float HateMore = 1.2f;

    public override void Answers() => Loop.Every(1, WakeFieldBosses);

    /// <summary>Revives bosses in zones without players, where monsters aren't updated otherwise: the return of a field boss is announced
    /// to all players.</summary>
    void WakeFieldBosses()
    {
        foreach (var zone in Server.Zones.Values)
            if (zone is { IsWatched: false, Passes: false })
                foreach (var boss in zone.Monsters)
                    if (boss is { Dead: true, Row.MonsterGradeType: >= Combat.BossGrade } && Now >= boss.BackAt)
                        Server.Tick(zone, boss);
    }

    /// <summary>Whether this monster and this player fight each other. Field bosses and bots ignore each other, as a boss would otherwise
    /// be dead before a player reached it. Bots in a player's party do fight it.</summary>
    public bool AreFoes(Monster monster, Player player) =>
        player is not Person
        || monster.Row.MonsterGradeType < Combat.BossGrade
        || monster.Zone!.Run is not null
        || _parties.PartyOf(player) is { } party && party.Members.Exists(id => Online(id) is not null and not Person);

    public void TurnToHated(Zone zone, Monster boss)
    {
        Player? worst = null;
        var most = 0f;
        foreach (var player in zone.Players)
            if (boss.HurtBy(player) is var hurt && hurt > most && !player.Dead && AreFoes(boss, player))
                (worst, most) = (player, hurt);
        if (
            worst is not null
            && worst != boss.Target
            && (boss.Target is null || !AreFoes(boss, boss.Target) || most > boss.HurtBy(boss.Target) * HateMore)
        )
            boss.Target = worst;
        if (boss.Target == boss.Threatens)
            return;
        boss.Threatens = boss.Target;
        var told = boss.Target?.ObjectId ?? 0;
        boss.Target?.Tell(new PACKET_ACK_BOSS_TARGET { atk_object_id = boss.ObjectId, target_object_id = told });
        zone.Tell(new PACKET_NTF_BOSS_TARGET { atk_object_id = boss.ObjectId, target_object_id = told }, except: boss.Target);
    }

    // ---- Respawn times, which are kept across restarts

    static string KeyOf(Zone zone, Monster boss) => FormattableString.Invariant($"{zone.Id}/{zone.Channel}/{boss.Spawn.DisposeID}");

    public override void Falling(Player killer, Monster monster)
    {
        var zone = monster.Zone!;
        if (zone.Passes || monster.Row.MonsterGradeType < Combat.BossGrade || double.IsInfinity(monster.BackAt))
            return;
        Accounts.Realm.Fallen[KeyOf(zone, monster)] = Stamp + (long)(monster.BackAt - Now);
        Accounts.Save();
    }

    public void RecallFall(Zone zone, Monster monster)
    {
        var left = zone.Passes ? 0 : Accounts.Realm.Fallen.GetValueOrDefault(KeyOf(zone, monster)) - Stamp;
        if (left > 0)
            // If the clock was set back meanwhile, the saved time could be far in the future: wait for one interval at most.
            (monster.Health, monster.BackAt) = (0, Now + Math.Min(left, monster.Spawn.SpawnInterval));
    }

    // ---- Field bosses

    Monster? FieldBossOf(Zone zone) =>
        zone.Passes
            ? null
            : zone.Monsters.Find(monster =>
                !zone.Ambushes.Contains(monster.Spawn.DisposeID)
                && (
                    Tables.ZonePermanentFieldBossTable.TryGetDataListById(zone.Id)?.Exists(row => row.FieldBossID == monster.Row.EntityID)
                    ?? false
                )
            );

    PACKET_NTF_FIELD_BOSS_INFO ClockOf(Monster boss) =>
        new()
        {
            boss_entity_id = boss.Row.EntityID,
            remain_respawn = boss.Dead ? (int)Math.Ceiling(Math.Max(0, boss.BackAt - Now)) : 0,
            dispose_id = boss.Spawn.DisposeID,
        };

    public void TellFieldBoss(Player player)
    {
        if (player.Zone is { } zone && FieldBossOf(zone) is { } boss)
            player.Tell(ClockOf(boss));
    }

    public override void Fallen(Player victor, Monster monster) => TellFieldBoss(monster.Zone!, monster);

    /// <summary>Tells a zone's players that the field boss has died or is back.</summary>
    public void TellFieldBoss(Zone zone, Monster monster)
    {
        if (monster.Row.MonsterGradeType >= Combat.BossGrade && FieldBossOf(zone) == monster)
            zone.Tell(ClockOf(monster));
    }
}

public sealed partial class Realm
{
    /// <summary>When dead field bosses return, on the server's clock, by zone, channel and placement id.</summary>
    public Dictionary<string, long> Fallen { get; set; } = [];
}

public sealed partial class Monster
{
    /// <summary>The target that was last sent to the players.</summary>
    public Player? Threatens;
}
