namespace Vandor.LocalServer;

// Learning skills and laying them on the battle pad.
public sealed partial class GameServer
{
    void RouteSkills()
    {
        _routes.On<PACKET_REQ_SKILL_UP>(MessageType.packet_req_skill_up, (player, request) =>
        {
            var character = player.Character!;
            var next = character.Skills.GetValueOrDefault(request.skill_id) + 1;
            var row = Tables.SkillLevelTable.TryGetData(request.skill_id, next);
            var ofClass = Tables.ClassSkillTable.arrayData.Any(skill => skill.ClassID == character.Class && skill.SkillID == request.skill_id);
            var answer = new PACKET_ACK_SKILL_UP();
            if (!ofClass || row is null || row.RequireLevel > character.Level) answer.result = Errors.MaxLevel;
            else if (!Pay(player, row.ItemID_1, row.Cost_1)) answer.result = Errors.TooPoor;
            else
            {
                character.Skills[request.skill_id] = next;
                answer.skill_info = new SKILL_INFO { skill_id = request.skill_id, skill_level = next };
                answer.stat_info.AddRange(StatsOf(player));
            }
            player.Session.Send(MessageType.packet_ack_skill_up, answer);
        });
        _routes.On<PACKET_REQ_ATTACH_SKILL>(MessageType.packet_req_attach_skill, (player, request) =>
        {
            var character = player.Character!;
            var answer = new PACKET_ACK_ATTACH_SKILL();
            if (!character.Skills.ContainsKey(request.skill_id) || request.skill_slot is < 1 or > 9) answer.result = Errors.SkillNotReady;
            else
            {
                foreach (var slot in character.Slots.Where(slot => slot.Value == request.skill_id).Select(slot => slot.Key).ToList()) character.Slots.Remove(slot);
                character.Slots[request.skill_slot] = request.skill_id;
                answer.skill_group_info.AddRange(character.Slots.Select(slot => new SKILL_GROUP_INFO { index = 0, skill_slot = slot.Key, skill_id = slot.Value }));
            }
            player.Session.Send(MessageType.packet_ack_attach_skill, answer);
        });
        _routes.On<PACKET_REQ_DETACH_SKILL>(MessageType.packet_req_detach_skill, (player, request) =>
        {
            var character = player.Character!;
            var answer = new PACKET_ACK_DETACH_SKILL { result = Errors.SkillNotReady };
            foreach (var slot in character.Slots.Where(slot => slot.Value == request.skill_id).Select(slot => slot.Key).ToList())
            {
                character.Slots.Remove(slot);
                answer.result = 0;
                answer.skill_group_info.Add(new SKILL_GROUP_INFO { index = 0, skill_slot = slot, skill_id = request.skill_id });
            }
            player.Session.Send(MessageType.packet_ack_detach_skill, answer);
        });
    }
}
