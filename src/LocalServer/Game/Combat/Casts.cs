/*
 * Decides whether a skill may start, charges for it and records it as the cast in progress.
 * CastSkill asks MayCast, answers the client, and only after a success takes mana or rage, sets
 * the cooldown and shows the skill to the zone. It stores the cast in player.Cast, or in
 * player.PetCast for a pet's skill, where Combat finds it when the hits arrive. GoOn moves the
 * hero's cast to its next motion at no further cost.
 */
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Server feature: the start of a skill. Checks whether the hero may use it, takes its cost, and shows it to other
/// players.</summary>
sealed class Casts : Feature
{
    readonly Companions _companions = null!;
    readonly Levels _levels = null!;
    readonly Returns _returns = null!;
    readonly Stats _stats = null!;
    readonly Volumes _volumes = null!;

    /// <summary>
    /// Values of ResourceType. A skill with another type is neither refused for lack of a resource
    /// nor charged.
    /// </summary>
    public const int Mana = 2,
        Rage = 4;

    /// <summary>Number of targets that are sent on to other players. No skill has so many.</summary>
    const int MostTargets = 50;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_SKILL_CAST>(CastSkill);
        Routes.On<PACKET_REQ_SKILL_MOTION>(GoOn);
    }

    /// <summary>
    /// Returns 0 if the skill may start, otherwise an error code. It changes nothing, and accepts a
    /// null row so that callers can pass a failed lookup straight on.
    /// </summary>
    public int MayCast(Player player, int skill, TData_SkillActive? row)
    {
        var level = _companions.LevelOf(player, skill);
        if (player.Dead || row is null || level == 0)
            return Errors.SkillNotReady;
        // Allows a cast up to 0.3 seconds early: a skill ready at 100.0 is accepted from 99.7. A
        // skill without an entry has no cooldown running.
        if (player.ReadyAt.GetValueOrDefault(skill) > Now + 0.3)
            return Errors.SkillNotReady;
        var cost = CostOf(player, skill, row);
        return row.ResourceType == Mana && player.Mana < cost || row.ResourceType == Rage && player.Rage < cost ? Errors.NoResource : 0;
    }

    /// <summary>
    /// The cost depends on the skill's level and is 0 if that level has no row. Only mana costs are
    /// reduced, and the result is rounded up: 25 with a share of 0.1 gives 22.5, so 23.
    /// </summary>
    int CostOf(Player player, int skill, TData_SkillActive row)
    {
        var cost = Tables.SkillLevelTable.TryGetData(skill, _companions.LevelOf(player, skill))?.ResourceCost ?? 0;
        return row.ResourceType == Mana ? (int)MathF.Ceiling(cost * (1 - _stats.Share(player, STAT_TYPE.MPCostReduction))) : cost;
    }

    void CastSkill(Player player, PACKET_REQ_SKILL_CAST request)
    {
        if (player.Zone is not { } zone)
            return;
        var row = Tables.SkillActiveTable.TryGetData(request.skill_id);
        var result = MayCast(player, request.skill_id, row);
        // The client is answered in either case; after a refusal nothing has been spent or shown.
        player.Tell(new PACKET_ACK_SKILL_CAST { result = result, skill_id = request.skill_id });
        if (result != 0)
            return;
        // The row can't be null here, since MayCast refuses a null row.
        var cost = CostOf(player, request.skill_id, row!);
        if (row!.ResourceType == Mana)
            player.Mana -= cost;
        if (row.ResourceType == Rage)
            player.Rage -= cost;
        player.ReadyAt[request.skill_id] = Now + row.CooldownTime;
        player.HasActed = true;
        if (row.CooldownTime >= GameServer.SaveEvery)
            _returns.Remember(player);
        // Motion and used hits start at 0, and the time starts the 4 seconds in which Combat
        // accepts a hit. Pets have a separate cast, so their skills don't interrupt the hero's.
        if (_companions.IsPets(request.skill_id))
            player.PetCast = (request.skill_id, 0, 0, Now);
        else
        {
            player.Cast = (request.skill_id, 0, 0, Now);
            _companions.Dismount(player);
            // The client sends no positions during a leap, so its goal is noted now.
            if (request.move_coordinate?.ToPoint() is { } goal && Geometry.IsInWorld(goal))
                (player.Goal, player.Mode, player.MovedAt) = (goal, MOVE_MODE.MOVE_WITH_SKILL, Now);
        }
        if (cost > 0)
            _levels.TellVitals(player);
        var told = new PACKET_NTF_SKILL_CAST
        {
            object_id = player.ObjectId,
            skill_id = request.skill_id,
            skill_flag = request.skill_flag,
        };
        // These targets are only shown to others; Combat takes those it strikes from the later
        // fire request.
        told.target_list.AddRange(request.target_list.Take(MostTargets));
        (told.direction_coordinate, told.move_coordinate) = (request.direction_coordinate.IfSound(), request.move_coordinate.IfSound());
        zone.Tell(told, except: player);
        _volumes.LeaveMark(zone, player, request);
    }

    /// <summary>Starts the next motion of the skill that is in progress.</summary>
    void GoOn(Player player, PACKET_REQ_SKILL_MOTION request)
    {
        if (player.Zone is null || player.Dead)
            return;
        // Only the skill in the hero's own cast can go on; any other is answered with
        // SkillNotReady and leaves the cast as it was.
        var known = player.Cast.Skill == request.skill_id;
        // Resets the used hits to 0 and restarts the time, so that the new motion has all its own
        // hits.
        if (known)
            player.Cast = (request.skill_id, request.skill_motion_index, 0, Now);
        player.Tell(new PACKET_ACK_SKILL_MOTION { result = known ? 0 : Errors.SkillNotReady, skill_id = request.skill_id });
        if (!known)
            return;
        var told = new PACKET_NTF_SKILL_MOTION
        {
            object_id = player.ObjectId,
            skill_id = request.skill_id,
            skill_motion_index = request.skill_motion_index,
            skill_flag = request.skill_flag,
        };
        told.target_list.AddRange(request.target_list.Take(MostTargets));
        (told.direction_coordinate, told.move_coordinate) = (request.direction_coordinate.IfSound(), request.move_coordinate.IfSound());
        player.Zone.Tell(told, except: player);
    }
}
