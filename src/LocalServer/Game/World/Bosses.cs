namespace Vandor.LocalServer;

/// <summary>The great turn to whom they hate most, and everybody sees it. Some of them have a hour at which a zone expects them.</summary>
sealed class Bosses : Feature
{
    readonly Parties _parties = null!;

    /// <summary>So much more must another have hurt it before it leaves the one it fights.</summary>
    const float HateMore = 1.2f;

    /// <summary>Whether this monster and this player fight each other. A boss in the field and the bots ignore each other, or it would be dead before a
    /// player reached it. Bots in a player's party fight it with him.</summary>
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

    // ---- The time that they take, though the servers end meanwhile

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
            // With a clock that was set back since, it would stay away for as long.
            (monster.Health, monster.BackAt) = (0, Now + Math.Min(left, monster.Spawn.SpawnInterval));
    }

    // ---- Those that a zone expects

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

    /// <summary>It has fallen, or it is back.</summary>
    public void TellFieldBoss(Zone zone, Monster monster)
    {
        if (monster.Row.MonsterGradeType >= Combat.BossGrade && FieldBossOf(zone) == monster)
            zone.Tell(ClockOf(monster));
    }
}

public sealed partial class Realm
{
    /// <summary>When great foes who have fallen are back, on the servers' clock, by zone, channel and placement.</summary>
    public Dictionary<string, long> Fallen { get; set; } = [];
}

public sealed partial class Monster
{
    /// <summary>Whom everybody was told that it goes for.</summary>
    public Player? Threatens;
}
