/*
 * Turns the server's fight packets into actions of the entities in the zone. ListenToFights
 * registers the handlers: notices pass through Other, which drops those about my hero, while
 * answers to my own requests act on Me. My hero's death runs from Fall through a delayed
 * AskForRevival to the popup. An accepted revival goes to Rise, which ends that wait and shares
 * Revive with the notices about others.
 */
namespace Vandor.Client;

// Skills, hits, death and the way back.
public sealed partial class GameZoneScene
{
    const float RevivalDelay = 1.6f;

    void ListenToFights()
    {
        // My hero's cast and motion are on screen before the answer comes, so a result of 0 needs
        // no work here.
        On<PACKET_ACK_SKILL_CAST>(MessageType.packet_ack_skill_cast, packet => RefuseSkill(packet.result, packet.skill_id));
        On<PACKET_ACK_SKILL_MOTION>(MessageType.packet_ack_skill_motion, packet => RefuseSkill(packet.result, packet.skill_id));
        On<PACKET_ACK_SKILL_FIRE>(MessageType.packet_ack_skill_fire, packet => { if (packet.result == 0 && Me != null) Me.RecvNtf_SkillFire(packet.skill_id, packet.ability_id, packet.result_list); });
        On<PACKET_NTF_SKILL_CAST>(MessageType.packet_ntf_skill_cast, packet => Other(packet.object_id, caster =>
            caster.RecvNtf_SkillCast(packet.skill_id, 0, Direction(packet.direction_coordinate), Goal(packet.move_coordinate), packet.target_list, 0)));
        On<PACKET_NTF_SKILL_MOTION>(MessageType.packet_ntf_skill_motion, packet => Other(packet.object_id, caster =>
            caster.RecvNtf_SkillMotion(packet.skill_id, packet.skill_motion_index, Direction(packet.direction_coordinate), Goal(packet.move_coordinate), packet.target_list, 0)));
        On<PACKET_NTF_SKILL_FIRE>(MessageType.packet_ntf_skill_fire, packet => Other(packet.object_id, attacker => attacker.RecvNtf_SkillFire(packet.skill_id, packet.ability_id, packet.result_list)));
        On<PACKET_NTF_OBJECT_DEAD>(MessageType.packet_ntf_object_dead, packet => Other(packet.object_id, dead => dead.RecvNtf_ObjectDead(packet.killer_object_id)));
        On<PACKET_ACK_CHAR_DEAD>(MessageType.packet_ack_char_dead, _ => Fall());
        On<PACKET_ACK_REVIVE>(MessageType.packet_ack_revive, packet =>
        {
            // After a refusal the hero is still dead, so the popup must take another answer.
            if (Refused(packet.result)) PopupRevival.AnswerAgain();
            else Rise(ConstUtil.Convert_CoordinateInfo(packet.current_coordinate_info), packet.stat_info);
        });
        On<PACKET_NTF_REVIVE>(MessageType.packet_ntf_revive, packet => Other(packet.object_id, risen => Revive(risen, ConstUtil.Convert_CoordinateInfo(packet.current_coordinate_info), packet.stat_info)));
        // Not filtered by Other: the stats of my own hero may come this way too.
        On<PACKET_NTF_OBJECT_STAT>(MessageType.packet_ntf_object_stat, packet => With<BaseEntity>(packet.object_id, entity => entity.RegistStatInfoList(packet.stat_list, false)));
        On<PACKET_NTF_OBJECT_GRADE>(MessageType.packet_ntf_object_grade, packet => With<BaseEntity>(packet.object_id, entity =>
        {
            entity._netObjectInfo.Get_CHAR_GRADE_INFO(packet.grade_info);
            EntityEffect.Play("vfx_common|levelup", entity.Pos, entity.Transform);
        }));
    }

    /// <summary>Somebody else: what I do myself, I have shown already.</summary>
    static void Other(long objectId, Action<BaseAIEntity> act) { if (!ConstUtil.IsMyObjectId(objectId)) With(objectId, act); }

    /// <summary>
    /// Normalizing a zero vector would give NaN, so a missing, non-finite or very short way yields
    /// the zero vector. (3, 0, 4) becomes (0.6, 0, 0.8); (0, 0, 0.0005) has a squared length of
    /// 0.00000025, below the limit, and becomes zero.
    /// </summary>
    static Vector3 Direction(COORDINATE_INFO way) => way == null || new Vector3(way.x, way.y, way.z) is var heading && (heading.LengthSquared() < 1e-6f || ConstUtil.IsPos_NanOrInfinity(heading)) ? default : Vector3.Normalize(heading);
    static Vector3 Goal(COORDINATE_INFO place) => place == null ? default : ConstUtil.Convert_CoordinateInfo(place);

    static void RefuseSkill(int result, int skillId)
    {
        if (result == 0) return;
        // The refused cast must not leave the skill cooling down.
        ConstSkill._skillInfoMgr.LastCastTimeClear(skillId);
        // By now the hero may be using another skill, which must go on.
        if (Me != null && Me.IsState_Attack() && Me.MyPlayerController._netSkillInfo._skillId == skillId) Me.MyPlayerController.PlayState_Idle();
    }

    void Fall()
    {
        // A repeated packet must not restart the wait for the popup.
        if (Me == null || Me.IsDead()) return;
        AutoPlayMgr.instance.CancelAutoMode();
        Me.RecvNtf_ObjectDead(0);
        Cancel(AskForRevival);
        Delay(AskForRevival, RevivalDelay);
    }

    /// <summary>
    /// Checks again, because the hero may be gone or alive once the delay is over.
    /// </summary>
    void AskForRevival() { if (Me != null && Me.IsDead()) PopupRevival.Open(); }

    void Rise(Vector3 place, List<STAT_INFO> stats)
    {
        Cancel(AskForRevival);
        PopupRevival.Close();
        if (Me != null) Revive(Me, place, stats);
    }

    static void Revive(BaseAIEntity risen, Vector3 place, List<STAT_INFO> stats)
    {
        // The move comes first, since the effect is played at the new position.
        risen.SetEntityPosImmediately(place);
        risen.RecvNtf_ObjectRevive(stats);
        EntityEffect.Play("vfx_common|warp", risen.Pos);
    }
}
