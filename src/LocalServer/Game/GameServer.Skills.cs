/*
 * Raises skills for a price and keeps them laid out in rows. Slots is one dictionary for both
 * rows: PlaceOf packs row and slot into its key, and RowsOf unpacks them for the answers. SkillRow
 * names the row in use, and attaching and detaching touch only that one. RowsOf also fills the
 * second row when it is due, so reading the rows can change the character.
 */
namespace Vandor.LocalServer;

// Learning skills and laying them on the battle pad.
public sealed partial class GameServer
{
    void RouteSkills()
    {
        _routes.On<PACKET_REQ_SKILL_UP>(
            MessageType.packet_req_skill_up,
            (player, request) =>
            {
                var character = player.Character!;
                // A skill not yet learned counts as level 0, so learning it is a step to level 1.
                var next = character.Skills.GetValueOrDefault(request.skill_id) + 1;
                var row = Tables.SkillLevelTable.TryGetData(request.skill_id, next);
                var ofClass = Tables.ClassSkillTable.arrayData.Any(skill =>
                    skill.ClassID == character.Class && skill.SkillID == request.skill_id
                );
                var answer = new PACKET_ACK_SKILL_UP();
                // Wrong class, no further level and too low a character level share one error. Pay
                // comes last, so nothing is taken for a step that is refused.
                if (!ofClass || row is null || row.RequireLevel > character.Level)
                    answer.result = Errors.MaxLevel;
                else if (!Pay(player, row.ItemID_1, row.Cost_1))
                    answer.result = Errors.TooPoor;
                else
                {
                    character.Skills[request.skill_id] = next;
                    answer.skill_info = new SKILL_INFO { skill_id = request.skill_id, skill_level = next };
                    answer.stat_info.AddRange(StatsOf(player));
                }
                player.Tell(MessageType.packet_ack_skill_up, answer);
            }
        );
        _routes.On<PACKET_REQ_ATTACH_SKILL>(
            MessageType.packet_req_attach_skill,
            (player, request) =>
            {
                var character = player.Character!;
                var answer = new PACKET_ACK_ATTACH_SKILL();
                // Slots 1 to 9 keep the packed place within its row; a 10 would unpack as slot 0
                // of the next one.
                if (!character.Skills.ContainsKey(request.skill_id) || request.skill_slot is < 1 or > 9)
                    answer.result = Errors.SkillNotReady;
                else
                {
                    // Taken out of its old slot first, so that a skill stands only once in a row.
                    // Whatever held the new slot is replaced.
                    TakeOut(character, request.skill_id);
                    character.Slots[PlaceOf(character.SkillRow, request.skill_slot)] = request.skill_id;
                    answer.skill_group_info.AddRange(RowsOf(character).Where(slot => slot.index == character.SkillRow));
                }
                player.Tell(MessageType.packet_ack_attach_skill, answer);
            }
        );
        _routes.On<PACKET_REQ_DETACH_SKILL>(
            MessageType.packet_req_detach_skill,
            (player, request) =>
            {
                var answer = new PACKET_ACK_DETACH_SKILL();
                answer.skill_group_info.AddRange(TakeOut(player.Character!, request.skill_id));
                // Nothing taken out means that the skill wasn't in the row in use.
                if (answer.skill_group_info.Count == 0)
                    answer.result = Errors.SkillNotReady;
                player.Tell(MessageType.packet_ack_detach_skill, answer);
            }
        );
        _routes.On<PACKET_REQ_SWITCH_SKILL_GROUP>(
            MessageType.packet_req_switch_skill_group,
            (player, request) =>
            {
                var character = player.Character!;
                var answer = new PACKET_ACK_SWITCH_SKILL_GROUP();
                if (request.index < 0 || request.index >= SkillRows(character))
                    answer.result = Errors.SkillNotReady;
                else
                    answer.index = character.SkillRow = request.index;
                player.Tell(MessageType.packet_ack_switch_skill_group, answer);
            }
        );
    }

    // ---- Rows of skills: the second one comes with experience, laid like the first

    // A class has an attack and six skills.
    const int SecondRowFrom = 10,
        SlotsOfRow = 10,
        OpenSlots = 7;

    static int SkillRows(Character character) => character.Level >= SecondRowFrom ? 2 : 1;

    /// <summary>
    /// Row 1, slot 3 gives 13; dividing by SlotsOfRow gives the row back and the remainder the
    /// slot.
    /// </summary>
    static int PlaceOf(int row, int slot) => row * SlotsOfRow + slot;

    static IEnumerable<SKILL_GROUP_INFO> RowsOf(Character character)
    {
        // From level 10 on, while the second row is empty, the first is copied into it: 3 goes to
        // 13 as well. ToArray is needed because the loop adds to the dictionary it reads.
        if (SkillRows(character) > 1 && !character.Slots.Keys.Any(place => place > SlotsOfRow))
            foreach (var (place, skill) in character.Slots.ToArray())
                character.Slots[SlotsOfRow + place] = skill;
        // Read lazily from Slots, so the result has to be used up before Slots changes.
        return character.Slots.Select(slot => new SKILL_GROUP_INFO
        {
            index = slot.Key / SlotsOfRow,
            skill_slot = slot.Key % SlotsOfRow,
            skill_id = slot.Value,
        });
    }

    static List<SKILL_GROUP_INFO> TakeOut(Character character, int skill)
    {
        // ToList ends the reading before the loop below removes places.
        var taken = RowsOf(character).Where(slot => slot.index == character.SkillRow && slot.skill_id == skill).ToList();
        foreach (var slot in taken)
            character.Slots.Remove(PlaceOf(slot.index, slot.skill_slot));
        return taken;
    }
}
