/*
 * Passes the server's packets about skills and buffs on to the entities, the skill list and the
 * screen. RegisterNetRecvPackets finds the handlers by reflection, from a name that starts with
 * Recv and a single packet parameter, so a renamed handler would no longer be called, and a second
 * one for the same packet type would make the registration throw. Notices that go through Other
 * leave my hero out, because his own skills and buffs come as answers, which act on
 * GetCurrentPlayer. He may be missing from the zone, so handlers check for him before they use
 * him.
 */
namespace Vandor.Client;

// Packets about skills and buffs.
public sealed partial class GameZoneScene
{
    // Buffs that protect beginners. A hero who receives one is switched to peace mode.
    static readonly HashSet<int> PeaceEffects = [314000, 314010, 314020];

    // ---- Skills of other entities

    void RecvNtf_SkillCast(PACKET_NTF_SKILL_CAST packet) =>
        Other(
            packet.object_id,
            caster =>
                caster.RecvNtf_SkillCast(
                    packet.skill_id,
                    0,
                    Direction(packet.direction_coordinate),
                    Goal(packet.move_coordinate),
                    packet.target_list,
                    0
                )
        );

    void RecvNtf_SkillMotion(PACKET_NTF_SKILL_MOTION packet) =>
        Other(
            packet.object_id,
            caster =>
                caster.RecvNtf_SkillMotion(
                    packet.skill_id,
                    packet.skill_motion_index,
                    Direction(packet.direction_coordinate),
                    Goal(packet.move_coordinate),
                    packet.target_list,
                    0
                )
        );

    /// <summary>
    /// Looks the caster up with GetEntityByObjectId instead of the AI entity lookup in Other, so it
    /// has to leave out my hero itself. His hits arrive in RecvAck_SkillFire.
    /// </summary>
    void RecvNtf_SkillFire(PACKET_NTF_SKILL_FIRE packet)
    {
        if (!IsMyObjectId(packet.object_id) && Zone.GetEntityByObjectId(packet.object_id).Is(out var caster))
            caster.RecvNtf_SkillFire(packet.skill_id, packet.ability_id, packet.result_list);
    }

    void RecvNtf_StealHP(PACKET_NTF_STEAL_HP packet) => Other(packet.object_id, thief => thief.RecvNtf_StealHP(packet));

    /// <summary>
    /// A packet without a move coordinate gives the default vector, so the conversion never gets
    /// null from here.
    /// </summary>
    static Vector3 Goal(COORDINATE_INFO place) => place == null ? default : Convert_CoordinateInfo(place);

    static Vector3 Direction(COORDINATE_INFO way)
    {
        var heading = Convert_CoordinateInfo(way);
        // Changes the vector in place through ref, so the heading is only ready to return after
        // this call.
        CheckOrGetValidNormalizeVector3(ref heading);
        return heading;
    }

    // ---- My hero's skills

    void RecvAck_SkillCast(PACKET_ACK_SKILL_CAST packet) => RefuseSkill(packet.result, packet.skill_id);

    void RecvAck_SkillMotion(PACKET_ACK_SKILL_MOTION packet) => RefuseSkill(packet.result, packet.skill_id);

    // A dying hero's last skill is refused, too; that needs no notice.
    static bool RefusedSkill(int result) => result != 0 && GetCurrentPlayer().Is(out var me) && me.IsDead() || Refused(result);

    // The client shows a skill before the server's answer, so a refused one is stopped again.
    static void RefuseSkill(int result, int skillId)
    {
        // This call also shows the error, unless the hero is dead, so call it only once for each
        // answer. A result of 0 gives false, and the skill goes on.
        if (!RefusedSkill(result))
            return;
        // Done for each refused skill, even if the hero is no longer busy with it.
        ConstSkill._skillInfoMgr.LastCastTimeClear(skillId);
        // The answer may come late. If skill 10 is refused while the hero already performs skill
        // 11, the ids differ and skill 11 isn't broken off.
        if (GetCurrentPlayer().Is(out var me) && me.IsState_Attack() && me.MyPlayerController._netSkillInfo._skillId == skillId)
            me.MyPlayerController.PlayState_Idle();
    }

    void RecvAck_SkillFire(PACKET_ACK_SKILL_FIRE packet)
    {
        // The hero is checked first, so a refusal that arrives without one shows no message.
        if (GetCurrentPlayer() == null || RefusedSkill(packet.result))
            return;
        GetCurrentPlayer().RecvNtf_SkillFire(packet.skill_id, packet.ability_id, packet.result_list);
        // The count is optional. Unless the server is of the PC style, ShowCombo gets false and
        // leaves the number on the screen alone.
        if (packet.redov_countSpecified)
            ShowCombo(packet.redov_count, UserDataMgr.myUserInfo._IsPCStyleServer);
        foreach (var result in packet.result_list)
            ShowGain(result);
    }

    /// <summary>Shows the health and mana that a hit has given back to my hero.</summary>
    static void ShowGain(SKILL_FIRE_RESULT result)
    {
        // A result list can name several entities, and callers pass every entry, so this picks out
        // those about my hero.
        if (result == null || !GetCurrentPlayer().Is(out var me) || result.object_id != me._objectId)
            return;
        // Only gains are shown here: a change of 50 shows 50, while 0 or -30 shows nothing.
        if (result.changed_hp > 0)
            me.ShowDamageHUD(eDamageHUDType.Hp, result.changed_hp, 0);
        if (result.changed_mp > 0)
            me.ShowDamageHUD(eDamageHUDType.Mp, result.changed_mp, 0);
    }

    void RecvAck_SkillCoolTime(PACKET_ACK_SKILL_COOLTIME packet) => SkillPad.OnRecv_SkillCoolTime(packet.skill_cooltime);

    void RecvAck_SkillRedov(PACKET_ACK_SKILL_REDOV packet) => ShowCombo(packet.redov_count, isNews: true);

    /// <summary>
    /// With isNews false the count is ignored, but the records are still told of a change.
    /// </summary>
    static void ShowCombo(int count, bool isNews)
    {
        if (isNews)
        {
            SetCurrentRedovNumber(count);
            Screen.ShowCombo(count);
        }
        // Some dungeons have a combo as their task.
        Records.Changed(eRecord.Run);
    }

    /// <summary>
    /// An amount of zero or less is dropped, so the hero only hears of health that he really
    /// gained.
    /// </summary>
    void RecvAck_StealHP(PACKET_ACK_STEAL_HP packet)
    {
        if (GetCurrentPlayer() != null && packet.steal_hp > 0)
            GetCurrentPlayer().RecvAck_StealHP(packet);
    }

    // The packet doesn't tell which entity it is about.
    void RecvAck_SkillError(PACKET_ACK_SKILL_ERROR packet) => GLog.MustLog($"SKillError({packet.error_id}): Null Entity(0)");

    void RecvAck_SkillUp(PACKET_ACK_SKILL_UP packet)
    {
        // Without skill_info the whole answer is dropped, including its stats.
        if (Refused(packet.result) || packet.skill_info is not { } skill)
            return;
        var learned = ConstSkill.AddSkillList(skill);
        // Taken before the table lookup, so the stats count even if the table has no row for the
        // skill.
        TakeStats(packet.stat_info, true);
        if (GExcelTableMgr.SkillTable.GetData(skill.skill_id) is not { } row)
            return;
        // Both conditions must hold for a notice and a slot. A skill that was already known, or a
        // new one of another type, only plays the sound.
        if (learned && row is { SkillUserType: 1, SkillType: 1 })
            Learn(skill.skill_id);
        else
            Play("UI_LevelUp");
        Screen.ShowSkillUp(row);
    }

    static void Learn(int skillId)
    {
        GameMsgCore.instance.Show_PopupMessage_UINotify(eNotifyType.NEW_SKILL, skillId.ToString());
        // Only a skill with a row in the active table gets a slot. Others end with the notice.
        if (GExcelTableMgr.SkillActiveTable.IsValidData(skillId))
            ConstSkill.SetAttachSkillEmptySlot(skillId);
    }

    // Sent after a reset of the skills, and also when a new level brings new ones.
    void RecvAck_SkillInit(PACKET_ACK_SKILL_INIT packet)
    {
        if (Refused(packet.result))
            return;
        // Tells the two uses of the packet apart: if no skill turns out to be new, it was a plain
        // reset, and the sound for that is played at the end.
        var learned = false;
        foreach (var skill in packet.skill_info)
            if (skill != null && ConstSkill.AddSkillList(skill))
            {
                Learn(skill.skill_id);
                learned = true;
            }
        TakeStats(packet.stat_info, true);
        if (!learned)
            Play("UI_ArmorOFF");
    }

    // ---- Skill slots

    void RecvAck_AttachSkill(PACKET_ACK_ATTACH_SKILL packet)
    {
        if (Refused(packet.result))
        {
            // Only a refused attachment has slot changes to take back. The return keeps the list
            // in the packet from being registered.
            ConstSkill._skillInfoMgr.TakeBackUnconfirmed();
            return;
        }
        Play("UI_SkillON");
        foreach (var slot in packet.skill_group_info)
            if (slot != null)
                ConstSkill.SetRegisterSkillList(slot.skill_id, slot.skill_slot, slot.index);
    }

    void RecvAck_DetachSkill(PACKET_ACK_DETACH_SKILL packet)
    {
        if (Refused(packet.result))
            return;
        Play("UI_SkillOFF");
        foreach (var slot in packet.skill_group_info)
            if (slot != null)
            {
                ConstSkill._skillInfoMgr.LastCastTimeClear(slot.skill_id);
                // Slot 0 takes the skill out of its slot. Attaching uses the same call with the
                // slot number from the packet.
                ConstSkill.SetRegisterSkillList(slot.skill_id, 0, slot.index);
            }
        if (AutoPlayMgr.instance.IsAutoCommand_Battle())
            AutoPlayMgr.instance.CancelAutoCommand();
    }

    void RecvAck_SwitchSkillGroup(PACKET_ACK_SWITCH_SKILL_GROUP packet)
    {
        // Cleared before the result is checked, because a refusal ends the switch as well.
        // Otherwise the pad would stay in the switching state.
        SkillPad.IsSwitchSkillGroup = false;
        if (Refused(packet.result))
            return;
        // Keeps the group within the existing ones: with 3 groups, index 5 becomes 2. With a size
        // of 0 the inner Max makes the upper limit 0 instead of -1, for which Clamp would throw.
        if (packet.indexSpecified)
            ConstSkill._skillInfoMgr._groupNo = Math.Clamp(packet.index, 0, Math.Max(0, ConstSkill._skillInfoMgr._groupSize - 1));
        SkillPad.StartCoolTime_BySwitchGroup();
    }

    // ---- Buffs

    void RecvNtf_AddBuff(PACKET_NTF_ADD_BUFF packet) =>
        Other(packet.object_id, other => other.RecvNtf_AddBuff(packet.buff_info_list, packet.stat_info_list));

    void RecvNtf_RemoveBuff(PACKET_NTF_REMOVE_BUFF packet) =>
        Other(packet.object_id, other => other.RecvNtf_RemoveBuff(packet.buff_serial_id_list, packet.stat_info_list));

    void RecvNtf_UpdateBuff(PACKET_NTF_UPDATE_BUFF packet) => Other(packet.object_id, other => other.RecvNtf_UpdateBuff(packet.buff_info));

    void RecvAck_RemoveBuff(PACKET_ACK_REMOVE_BUFF packet)
    {
        if (GetCurrentPlayer() != null)
            GetCurrentPlayer().RecvNtf_RemoveBuff(packet.buff_serial_id_list, packet.stat_info_list);
    }

    void RecvAck_UpdateBuff(PACKET_ACK_UPDATE_BUFF packet)
    {
        if (GetCurrentPlayer() != null)
            GetCurrentPlayer().RecvNtf_UpdateBuff(packet.buff_info);
    }

    void RecvAck_AddBuff(PACKET_ACK_ADD_BUFF packet)
    {
        if (GetCurrentPlayer() == null)
            return;
        // The hero takes the whole list first. The loop below only announces the buffs, so one
        // without a table row still works on him.
        GetCurrentPlayer().RecvNtf_AddBuff(packet.buff_info_list, packet.stat_info_list);
        foreach (var buff in packet.buff_info_list)
        {
            if (buff == null || GExcelTableMgr.StatusEffectTable.TryGetData(buff.status_effect_id) is not { } row)
                continue;
            // Nothing is announced on the screen during loading, but the peace request and the
            // notice below don't depend on that.
            if (row.isViewonHUD == 1 && !LoadLevelMgr.IsLoading)
                Screen.ShowEffect(row);
            // The last condition saves a request when the hero is in peace mode already.
            if (
                row.isViewonHUD == 1
                && row.IsBuff != 0
                && PeaceEffects.Contains(row.StatusEffectID)
                && GetMyCharInfo()._pkModeType != PK_MODE_TYPE.PK_MODE_PEACE
            )
                GamePacket.instance.SendReq_UpdatePKModeType(PK_MODE_TYPE.PK_MODE_PEACE);
            if (row.SystemNotifyDesc is { Length: > 0 })
                Notice(row.SystemNotifyDesc);
        }
    }

    /// <summary>Shows an effect of a buff that repeats, such as damage over time.</summary>
    void RecvNtf_FireBuff(PACKET_NTF_FIRE_BUFF packet)
    {
        // OnHitBySkillFire takes a list of abilities, so the single one is wrapped once for all
        // results.
        List<int> abilities = [packet.ability_id];
        for (var i = 0; i < packet.result_list.Count; i++)
        {
            if (packet.result_list[i] is not { } result)
                continue;
            // Unlike Other, this lookup doesn't leave out my hero, so he is struck by his own
            // buffs and debuffs, too. The index counts skipped entries: in a list of null and one
            // hit, the hit gets index 1.
            if (Zone.GetAIEntityByObjectId(result.object_id).Is(out var struck))
                struck.OnHitBySkillFire(result, packet.object_id, i, abilities);
            ShowGain(result);
        }
    }
}

public partial interface IScreen
{
    /// <summary>Shows the number of hits without a pause.</summary>
    void ShowCombo(int count);
    /// <summary>
    /// Called for a newly learned skill as well as for a raised one, but not if the skill table
    /// lacks it.
    /// </summary>
    void ShowSkillUp(TData_Skill skill);

    /// <summary>Announces a buff or debuff that my hero has received.</summary>
    void ShowEffect(TData_StatusEffect effect);
}
