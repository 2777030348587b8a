using System.Numerics;
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Server feature: skills that leave an area on the ground for a while, which damages enemies in it.</summary>
sealed class Volumes : Feature
{
    readonly Combat _combat = null!;
    readonly Companions _companions = null!;
    readonly Movement _movement = null!;
    readonly Strikes _strikes = null!;

    const double Lands = 0.6;

    static readonly Dictionary<int, int> Marks = new() { [202] = 3701, [402] = 3702 };

    /// <summary>Starts the skill's area, if it has one: at the target, or at the end of its range if no target is in it.</summary>
    public void LeaveMark(Zone zone, Player player, PACKET_REQ_SKILL_CAST request)
    {
        if (!Marks.TryGetValue(request.skill_id, out var mark))
            return;
        var range = Tables.SkillActiveTable.TryGetData(request.skill_id)?.FireRange ?? 0;
        var target = request.target_list.Count > 0 ? zone.Find(request.target_list[0]) : null;
        if (target is not null && Geometry.Flat(target.Position, player.Position) > range + Combat.RangeTolerance)
            target = null;
        var way = request.direction_coordinate.IfSound()?.ToPoint() ?? default;
        var ahead = player.Position + (way == default ? default : Vector3.Normalize(way) * range);
        // The area appears where the target is then: one that runs towards the hero would have left its old place.
        Loop.After(Lands, () => Lay(zone, player, request.skill_id, mark, target?.Position ?? ahead));
    }

    void Lay(Zone zone, Player player, int skill, int mark, Vector3 place)
    {
        var volume = new VOLUME_SYNC_INFO
        {
            object_sync_info = new() { object_id = NewObject(), coordinate_info = place.ToRecord() },
            volume_id = mark,
            owner_object_id = player.ObjectId,
        };
        zone.Tell(new PACKET_NTF_OBJECT_SPAWN { sync_object_list_info = new() { volume_sync_info = { volume } } });
        if (
            Tables.EntityDynamicVolume.TryGetData(mark) is not { AbilityApplyInterval: > 0 } row
            || Tables.AbilityAttackTable.TryGetData(mark) is not { } attack
        )
            return;
        for (var n = 0; n < (int)(row.LifeSpan / row.AbilityApplyInterval); n++)
            Loop.After(n * row.AbilityApplyInterval, () => Bite(zone, player, attack, skill, place, row.RadiusnLength));
    }

    /// <summary>Damages all targets in the area. The area's ability has the same id as the area.</summary>
    void Bite(Zone zone, Player player, TData_AbilityAttack attack, int skill, Vector3 place, float radius)
    {
        if (player.Zone != zone || player.Dead)
            return;
        var level = Math.Max(1, _companions.LevelOf(player, skill));
        var (killed, fallen) = (new List<Monster>(), new List<Player>());
        var told = new PACKET_NTF_FIRE_BUFF { object_id = player.ObjectId, ability_id = attack.AbilityID };
        foreach (var monster in zone.Monsters)
            if (!monster.Dead && Strikes.MayStrike(player, monster) && Geometry.Flat(monster.Position, place) <= radius)
                told.result_list.Add(_combat.Hit(player, monster, attack, level, killed));
        foreach (var foe in zone.Players)
            if (_strikes.AreFoes(player, foe) && Geometry.Flat(_movement.PlaceOf(foe), place) <= radius)
                told.result_list.Add(_strikes.HitFoe(player, foe, attack, level, fallen));
        if (told.result_list.Count > 0)
            zone.Tell(told);
        foreach (var monster in killed)
            _combat.Fall(player, monster);
        foreach (var foe in fallen)
            _combat.Beat(player, foe, zone.Run);
    }
}
