namespace Vandor.Client;

// Skills, hits, death and the way back.
public sealed partial class GameZoneScene
{
    const float RevivalDelay = 1.6f;

    static BasePlayerController MyWill => Me == null ? null : Me.Get<BasePlayerController>();

    void ListenToFights()
    {
        On<PACKET_ACK_SKILL_CAST>(MessageType.packet_ack_skill_cast, packet => RefuseSkill(packet.result, packet.skill_id));
        On<PACKET_ACK_SKILL_MOTION>(MessageType.packet_ack_skill_motion, packet => RefuseSkill(packet.result, packet.skill_id));
        On<PACKET_ACK_SKILL_FIRE>(MessageType.packet_ack_skill_fire, packet => { if (packet.result == 0 && Me != null) Strike(packet.result_list, packet.ability_id, Me._objectId); });
        On<PACKET_NTF_SKILL_CAST>(MessageType.packet_ntf_skill_cast, packet => Cast(packet.object_id, packet.skill_id, 0, packet.direction_coordinate, packet.target_list));
        On<PACKET_NTF_SKILL_MOTION>(MessageType.packet_ntf_skill_motion, packet => Cast(packet.object_id, packet.skill_id, packet.skill_motion_index, packet.direction_coordinate, packet.target_list));
        On<PACKET_NTF_SKILL_FIRE>(MessageType.packet_ntf_skill_fire, packet => Strike(packet.result_list, packet.ability_id, packet.object_id));
        On<PACKET_NTF_OBJECT_DEAD>(MessageType.packet_ntf_object_dead, packet => { if (NetObjectMgr.instance.FindAI(packet.object_id).Is(out var dead) && dead != Me) dead.Die(); });
        On<PACKET_ACK_CHAR_DEAD>(MessageType.packet_ack_char_dead, _ => Fall());
        On<PACKET_ACK_REVIVE>(MessageType.packet_ack_revive, packet =>
        {
            if (Refused(packet.result)) PopupRevival.AnswerAgain();
            else Rise(ConstUtil.Convert_CoordinateInfo(packet.current_coordinate_info), packet.stat_info);
        });
        On<PACKET_NTF_REVIVE>(MessageType.packet_ntf_revive, packet =>
        {
            if (NetObjectMgr.instance.FindAI(packet.object_id).Is(out var risen) && risen != Me) risen.Revive(ConstUtil.Convert_CoordinateInfo(packet.current_coordinate_info), packet.stat_info);
        });
        On<PACKET_NTF_OBJECT_STAT>(MessageType.packet_ntf_object_stat, packet => { if (NetObjectMgr.instance.Find(packet.object_id).Is(out var entity)) entity.mNetObjectInfo.AddStatInfoList(packet.stat_list); });
        On<PACKET_NTF_OBJECT_GRADE>(MessageType.packet_ntf_object_grade, packet =>
        {
            if (!NetObjectMgr.instance.Find(packet.object_id).Is(out var entity)) return;
            entity.mNetObjectInfo.Get_CHAR_GRADE_INFO(packet.grade_info);
            EntityEffect.Play("vfx_common|levelup", entity.Pos, entity.Transform);
        });
    }

    static void RefuseSkill(int result, int skillId)
    {
        if (result == 0) return;
        ConstSkill._skillInfoMgr.LastCastTimeClear(skillId);
        if (MyWill.Is(out var will)) will.RefuseSkill(skillId);
    }

    static void Cast(long casterId, int skillId, int motion, COORDINATE_INFO direction, List<long> targets)
    {
        if (!NetObjectMgr.instance.FindAI(casterId).Is(out var caster) || caster == Me) return;
        if (targets.Count > 0) caster.mTargetId = targets[0];
        caster.RecvNtf_SkillCast(skillId, motion, ConstUtil.Convert_CoordinateInfo(direction), targets);
    }

    static void Strike(List<SKILL_FIRE_RESULT> results, int abilityId, long attackerId)
    {
        foreach (var result in results)
            if (NetObjectMgr.instance.FindAI(result.object_id).Is(out var struck)) struck.OnHitBySkillFire(result, abilityId, attackerId);
    }

    void Fall()
    {
        if (Me == null || Me.IsDead) return;
        if (MyWill.Is(out var will)) { will.CancelOrders(); will.SetTarget(null); }
        AutoPlayMgr.Stop();
        Me.Die();
        Cancel(AskForRevival);
        Delay(AskForRevival, RevivalDelay);
    }

    void AskForRevival() { if (Me != null && Me.IsDead) PopupRevival.Open(); }

    void Rise(Vector3 place, List<STAT_INFO> stats)
    {
        Cancel(AskForRevival);
        PopupRevival.Close();
        if (Me != null) Me.Revive(place, stats);
    }
}
