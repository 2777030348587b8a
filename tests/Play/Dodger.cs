/*
 * Each call of Look drops the movement keys, gathers the marks that cover the player, and then
 * holds keys to run, rolls, or does both. The times in _seen link the calls.
 */
using System.Numerics;
using Vandor.GameData;

namespace Vandor.Play.Tests;

/// <summary>Plays like somebody who watches the marks on the ground: it rolls aside at the last moment, and runs out of areas that are too
/// large for that.</summary>
public sealed class Dodger(Game game)
{
    const float LastMoment = 0.5f,
        Room = 0.6f;

    static readonly (Key Key, Vector2 Way)[] Keys =
    [
        (Key.Up, new(0, 1)),
        (Key.Down, new(0, -1)),
        (Key.Left, new(-1, 0)),
        (Key.Right, new(1, 0)),
    ];

    readonly Dictionary<long, double> _seen = [];

    /// <summary>Releases all keys.</summary>
    public void Rest()
    {
        foreach (var (key, _) in Keys)
            game.Platform.Next.Held[(int)key] = false;
    }

    /// <summary>Must be called once a frame.</summary>
    public void Look()
    {
        // Releasing first stops an earlier run even when one of the returns below is taken.
        Rest();
        if (!GetCurrentPlayer().Is(out var me) || me.IsDead())
            return;
        var (marks, soonest, middle) = (0, float.PositiveInfinity, Vector3.Zero);
        foreach (var mark in NetObjectMgr.instance.objectCaching)
        {
            if (
                mark._entityType != eEntityType.DynamicVolume
                || !GExcelTableMgr.AbilityAttackTable.IsValidData(mark._entityId)
                || GExcelTableMgr.EntityDynamicVolume.TryGetData(mark._entityId) is not { } row
            )
                continue;
            // The remaining time counts from the first sighting: seen at 10 with a LifeSpan of 2,
            // a mark has 0.4 left at 11.6, which is late enough to roll.
            if (!_seen.TryGetValue(mark._objectId, out var at))
                _seen[mark._objectId] = at = Clock.Time;
            var left = (float)(at + row.LifeSpan - Clock.Time);
            if (left > 0 && GetDistanceNoY(me.Pos, mark.Pos) < row.RadiusnLength + Room)
                (marks, soonest, middle) = (marks + 1, Math.Min(soonest, left), middle + mark.Pos);
        }
        if (marks == 0)
            return;
        var rolls = ConstSkill.GetSkillRemainCoolTime(ConstSkill._skillInfoMgr._evadeSkillId) <= 0;
        // Several marks make the player run even if a roll is ready. The sum becomes their average
        // position.
        if (!rolls || marks > 1)
            Run(me, middle / marks);
        if (rolls && soonest < LastMoment)
            PlayerInput.Evade();
    }

    void Run(BasePlayer me, Vector3 from)
    {
        var way = (me.Pos - from) with { Y = 0 };
        // Close to the middle there is no usable direction, and normalizing a zero vector would
        // give NaN.
        if (way.LengthSquared() < 0.1f)
            way = me.Forward;
        // Keys within about 66 degrees of the way are held, so a diagonal (0.71 for both) holds
        // two.
        foreach (var (key, axis) in Keys)
            game.Platform.Next.Held[(int)key] =
                Vector3.Dot(Vector3.Normalize(ZoneCameraCore.instance.GetPlayerMoveVector(axis)), Vector3.Normalize(way)) > 0.4f;
    }
}
