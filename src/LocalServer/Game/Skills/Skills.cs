/*
 * Lets a hero raise the skills he knows, arrange them on the battle pad, and buy more room there.
 * The pad is one dictionary, Character.Slots, whose key packs row and slot into a single number:
 * PlaceOf builds keys and RowsOf splits them. Requests come in through the routes set in Answers
 * and get an answer even when they are refused, while BuySkillRoom hands its result back to its
 * caller. Laying and removing skills touches just the row in use, SkillRow. Abilities reads the
 * pad and the cooldowns through RowsOf and CoolsDown.
 */
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Server feature: learning and upgrading skills, putting them on the battle pad, and buying more slots.</summary>
sealed class Skills : Feature
{
    readonly Belongings _belongings = null!;
    readonly Missions _missions = null!;
    readonly Quests _quests = null!;
    readonly Returns _returns = null!;
    readonly Shop _shop = null!;
    readonly Stats _stats = null!;

    /// <summary>
    /// Slots are numbered from 1, so 0 can stand for "not laid". SlotsOfRow has to stay greater
    /// than LastSlot, or slots of neighbouring rows would share a key. Sold slots are counted from
    /// FirstSlots: 6 and 3 extra ones reach LastSlot.
    /// </summary>
    public const int SlotsOfRow = 10,
        AttackSlot = 1,
        UltimateSlot = 6,
        LastSlot = 9,
        Ultimate = 6,
        FirstSlots = 6;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_SKILL_UP>(TrainSkill);
        Routes.On<PACKET_REQ_ATTACH_SKILL>(LaySkill);
        Routes.On<PACKET_REQ_DETACH_SKILL>(
            (player, request) =>
            {
                var character = player.Character!;
                var answer = new PACKET_ACK_DETACH_SKILL();
                // The basic attack has to stay on the pad, and a skill can't be removed while it
                // cools down.
                if (CoolsDown(player, request.skill_id) || SlotOf(character, request.skill_id) is AttackSlot or 0)
                    answer.result = Errors.SkillNotReady;
                else
                    answer.skill_group_info.AddRange(TakeOut(character, request.skill_id));
                player.Tell(answer);
            }
        );
        Routes.On<PACKET_REQ_SWITCH_SKILL_GROUP>(
            (player, request) =>
            {
                var character = player.Character!;
                var answer = new PACKET_ACK_SWITCH_SKILL_GROUP();
                // Rows count from 0, so a hero with 2 rows may ask for 0 or 1. A refused switch
                // doesn't start the waiting time again.
                if (
                    request.index < 0
                    || request.index >= character.SkillRows
                    || request.index == character.SkillRow
                    || Now < player.Recent.ChangesRowAt
                )
                    answer.result = Errors.SkillNotReady;
                else
                {
                    answer.index = character.SkillRow = request.index;
                    player.Recent.ChangesRowAt = Now + Setting("Skillslot_Shift_Group_Cooltime");
                }
                player.Tell(answer);
            }
        );
    }

    void TrainSkill(Player player, PACKET_REQ_SKILL_UP request)
    {
        var character = player.Character!;
        var answer = new PACKET_ACK_SKILL_UP();
        var known = character.Skills.GetValueOrDefault(request.skill_id);
        // An unlearned skill has level 0 and is refused, so this can't teach a new one. The next
        // level needs its own row: at level 4, the row for 5 is read. Take is the last condition,
        // because it already removes the price.
        if (known == 0 || Tables.SkillTable.TryGetData(request.skill_id) is not { IsSkillBookRequired: 0 })
            answer.result = Errors.SkillNotReady;
        else if (Tables.SkillLevelTable.TryGetData(request.skill_id, known + 1) is not { } next || next.RequireLevel > character.Level)
            answer.result = Errors.MaxLevel;
        else if (!_belongings.Take(player, new Thing(next.ItemID_1, next.Cost_1), new Thing(next.ItemID_2, next.Cost_2)))
            answer.result = Errors.TooPoor;
        else
        {
            character.Skills[request.skill_id] = known + 1;
            _missions.Achieve(player, Merit.LearnSkill, request.skill_id);
            // Strengthen reads the levels of passive skills, so the new level must be set before
            // this call, and StatsOf read after it.
            _stats.Calculate(player);
            answer.skill_info = new SKILL_INFO { skill_id = request.skill_id, skill_level = known + 1 };
            answer.stat_info.AddRange(_stats.StatsOf(player));
        }
        player.Tell(answer);
    }

    // ---- The battle pad

    bool IsUltimate(int skill) => Tables.SkillActiveTable.TryGetData(skill)?.ActiveSkillCategoryType == Ultimate;

    /// <summary>
    /// A skill without an entry counts as ready at 0, and one whose time equals Now is ready too.
    /// </summary>
    public bool CoolsDown(Player player, int skill) => player.ReadyAt.GetValueOrDefault(skill) > Now;

    void LaySkill(Player player, PACKET_REQ_ATTACH_SKILL request)
    {
        var (character, skill, slot) = (player.Character!, request.skill_id, request.skill_slot);
        var answer = new PACKET_ACK_ATTACH_SKILL();
        var attack = Tables.ClassTable.TryGetData(character.Class)!.BasicAttackSkill;
        // The two comparisons with != demand that slot and skill agree: the attack slot takes the
        // basic attack and nothing else, the ultimate slot an ultimate and nothing else. An
        // ordinary skill for slot 6 gives true != false and is refused, and so is an ultimate for
        // slot 3.
        if (!character.Skills.ContainsKey(skill) || !Tables.SkillActiveTable.IsValidData(skill))
            answer.result = Errors.SkillNotReady;
        else if (
            slot < AttackSlot
            || slot > Math.Min(character.SkillSlots, LastSlot)
            || slot == AttackSlot != (skill == attack)
            || slot == UltimateSlot != IsUltimate(skill)
        )
            answer.result = Errors.WrongSlot;
        else
        {
            // Without this, moving a skill from slot 3 to 5 would leave it in both. Whatever held
            // the target slot is overwritten, so the answer carries the whole row.
            TakeOut(character, skill);
            character.Slots[PlaceOf(character.SkillRow, slot)] = skill;
            answer.skill_group_info.AddRange(RowsOf(character).Where(laid => laid.index == character.SkillRow));
        }
        player.Tell(answer);
        if (answer.result == 0)
            _quests.Count(player, ObjectiveKind.RegisterSkill, skill);
        // The client forgets a skill's cooldown when it is taken from its slot, so it is sent again.
        if (answer.result == 0 && CoolsDown(player, skill))
            player.Tell(new PACKET_ACK_SKILL_COOLTIME { skill_cooltime = { _returns.RestOf(player, skill) } });
    }

    /// <summary>
    /// Row 2, slot 3 becomes key 23, which RowsOf splits again into 23 / 10 = 2 and 23 % 10 = 3.
    /// </summary>
    static int PlaceOf(int row, int slot) => row * SlotsOfRow + slot;

    /// <summary>
    /// A skill that is laid in another row gives 0 as well.
    /// </summary>
    static int SlotOf(Character character, int skill) =>
        RowsOf(character).FirstOrDefault(laid => laid.index == character.SkillRow && laid.skill_id == skill)?.skill_slot ?? 0;

    /// <summary>
    /// Covers all rows, and reads Slots when it is enumerated, not when it is called. The entries
    /// are new objects, so changing them doesn't change the pad.
    /// </summary>
    public static IEnumerable<SKILL_GROUP_INFO> RowsOf(Character character) =>
        character.Slots.Select(slot => new SKILL_GROUP_INFO
        {
            index = slot.Key / SlotsOfRow,
            skill_slot = slot.Key % SlotsOfRow,
            skill_id = slot.Value,
        });

    static List<SKILL_GROUP_INFO> TakeOut(Character character, int skill)
    {
        // The list must be made before the removal: a lazy query would run again for the answer
        // and find nothing.
        var taken = RowsOf(character).Where(slot => slot.index == character.SkillRow && slot.skill_id == skill).ToList();
        foreach (var slot in taken)
            character.Slots.Remove(PlaceOf(slot.index, slot.skill_slot));
        return taken;
    }

    // ---- Buying slots and rows

    /// <summary>Buys the next slot or row if these goods are one, and returns the result. Null for other goods.</summary>
    public int? BuySkillRoom(Player player, TData_Goods goods)
    {
        var character = player.Character!;
        // 0 means that no setting names these goods. Slots are numbered by extra slot, from 1, but
        // rows by the total they lead to, from 2.
        var (slot, row) = (
            Enumerable.Range(1, 3).FirstOrDefault(n => goods.GoodsID == (int)Setting($"Goods_Function_ActiveSkillSlot_Extra{n}")),
            Enumerable.Range(2, 4).FirstOrDefault(n => goods.GoodsID == (int)Setting($"Goods_Item_SkillSwitchGroupSlot_{n}_Tolen"))
        );
        if (slot == 0 && row == 0)
            return null;
        // Room is sold in order. With 7 slots, extra slot 2 fits, as 6 + 2 = 7 + 1, while 1 and 3
        // are refused. With 1 row, only row 2 fits. This is checked before Pay, so a refusal costs
        // nothing.
        if (slot > 0 ? FirstSlots + slot != character.SkillSlots + 1 : row != character.SkillRows + 1)
            return Errors.CannotUse;
        if (!_belongings.Pay(player, goods.CurrencyType, _shop.PriceOf(goods)))
            return Errors.TooPoor;
        if (slot > 0)
            character.SkillSlots++;
        else
        {
            character.SkillRows++;
            // The new row gets the basic attack, or the hero couldn't attack from it.
            character.Slots[PlaceOf(character.SkillRows - 1, AttackSlot)] = Tables.ClassTable.TryGetData(character.Class)!.BasicAttackSkill;
        }
        player.Tell(
            new PACKET_ACK_CHAR_SPECIFIC
            {
                specific_info =
                    slot > 0 ? new() { skill_active_lock = character.SkillSlots } : new() { skill_group_size = character.SkillRows },
            }
        );
        // The number of rows doesn't say what lies in the new one, so its places follow. After the
        // step from 1 row to 2, these are the places with index 1.
        if (row > 0)
        {
            var laid = new PACKET_ACK_ATTACH_SKILL();
            laid.skill_group_info.AddRange(RowsOf(character).Where(place => place.index == character.SkillRows - 1));
            player.Tell(laid);
        }
        return 0;
    }

    public override void Strengthen(Character character, Strength sum)
    {
        // Each level's row holds its full value: level 3 adds its own row, not the sum of rows 1
        // to 3.
        foreach (var (skill, level) in character.Skills)
            if (Tables.SkillPassiveStatTable.TryGetData(skill, level) is { } row)
                sum.Add(row.StatType, row.StatValue);
    }
}

public sealed partial class Character
{
    /// <summary>Number of open slots in each row. Heroes from before slots were sold have one more.</summary>
    public int SkillSlots { get; set; } = 7;

    /// <summary>Number of rows on the battle pad, one of which is in use.</summary>
    public int SkillRows { get; set; } = 1;
}

public sealed partial class Recent
{
    /// <summary>
    /// Time on the Now clock from which the hero may switch rows again; the initial 0 doesn't hold
    /// him back.
    /// </summary>
    public double ChangesRowAt;
}
