/*
 * Sends a hero's companions on timed missions and settles the outcome when the player comes back
 * for it. A start request is checked, paid for and stored in the character's Dispatches under the
 * mission id, with its end time and chance of success already fixed. From then on that entry is
 * the only state: IsAway reads it to tell which companions are taken, cancelling removes it before
 * the end time, and claiming removes it from the end time on. Each request gets an answer, whose
 * result is 0 only if the request was carried out.
 */
namespace Vandor.LocalServer;

public sealed class Dispatch
{
    public DISPATCH_MISSION_START_TYPE Type { get; set; }
    public long Starts { get; set; }
    public long Ends { get; set; }
    /// <summary>
    /// Serial numbers of the items sent, the mount included. They are distinct, since StartDispatch
    /// refuses a list with duplicates.
    /// </summary>
    public List<long> Companions { get; set; } = [];

    /// <summary>Chance of success in percent, as the client showed it at the start.</summary>
    public int Chance { get; set; }
}

public sealed partial class Character
{
    /// <summary>Companions that are away, by mission id.</summary>
    public Dictionary<int, Dispatch> Dispatches { get; set; } = [];
}

/// <summary>Server feature: missions on which companions are sent alone for some time. They return with a reward or without.</summary>
sealed class Dispatches : Feature
{
    readonly Belongings _belongings = null!;
    readonly Missions _missions = null!;

    /// <summary>
    /// OpenDispatches is the id of the mission whose count sets the hero's dispatch level. MostSent
    /// limits pets and shapes together; one mount may come on top.
    /// </summary>
    const int OpenDispatches = 337,
        MostSent = 3;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_START_DISPATCH_MISSION>(StartDispatch);
        Routes.On<PACKET_REQ_CANCEL_DISPATCH_MISSION>(
            (player, request) =>
            {
                var answer = new PACKET_ACK_CANCEL_DISPATCH_MISSION { result = Errors.QuestNotReady };
                // A mission that is already over can't be cancelled.
                if (
                    player.Character!.Dispatches.TryGetValue(request.mission_id, out var dispatch)
                    && dispatch.Ends > Stamp
                    && player.Character.Dispatches.Remove(request.mission_id)
                )
                    (answer.result, answer.dispatch_mission_info) = (0, StateOf(request.mission_id, null));
                player.Tell(answer);
            }
        );
        Routes.On<PACKET_REQ_REWARD_DISPATCH_MISSION>(EndDispatch);
    }

    /// <summary>Whether a companion is away on a mission. It then can't be used, sold, fed or given away.</summary>
    public static bool IsAway(Character character, long serial) =>
        character.Dispatches.Values.Any(mission => mission.Companions.Contains(serial));

    public override void ClockSetBack(Character hero)
    {
        // The right side is evaluated in full before anything is assigned, so the mission's length
        // is still taken from the old start.
        foreach (var dispatch in hero.Dispatches.Values)
            (dispatch.Starts, dispatch.Ends) = (NoLater(dispatch.Starts), NoLater(dispatch.Ends, dispatch.Ends - dispatch.Starts));
    }

    /// <summary>
    /// Without a dispatch, the start type is NONE and the times and serials stay unset, which tells
    /// the client after a cancel or claim that the mission is free again.
    /// </summary>
    public static DISPATCH_MISSION_INFO StateOf(int mission, Dispatch? dispatch)
    {
        var info = new DISPATCH_MISSION_INFO
        {
            dispatch_mission_id = mission,
            start_type = dispatch?.Type ?? DISPATCH_MISSION_START_TYPE.DISPATCH_MISSION_START_NONE,
        };
        if (dispatch is not null)
        {
            (info.start_time, info.end_time) = (dispatch.Starts, dispatch.Ends);
            info.serial_number_list.AddRange(dispatch.Companions);
        }
        return info;
    }

    /// <summary>
    /// A hero with no record of that mission is at level 1; a count of 2 gives level 3.
    /// </summary>
    long OpenDispatchLevel(Character character) => 1 + (character.Missions.TryGetValue(OpenDispatches, out var count) ? count.Value : 0);

    /// <summary>
    /// A pet of the wanted type counts 10% more, while a shape gets no such bonus. A missing table
    /// row makes the companion worth 0.
    /// </summary>
    float DispatchWorth(HeldItem companion, int wanted) =>
        KindOf(companion) switch
        {
            ItemKind.Pet => (Tables.ItemPetLevelTable.TryGetData(companion.Item, companion.Level)?.DispatchDamage ?? 0)
                * (Tables.ItemPetTable.TryGetData(companion.Item)?.PetType == wanted ? 1.1f : 1),
            ItemKind.Shape => Tables.ItemChangeformLevelTable.TryGetData(companion.Item, companion.Level)?.Damage ?? 0,
            _ => 0,
        };

    void StartDispatch(Player player, PACKET_REQ_START_DISPATCH_MISSION request)
    {
        var character = player.Character!;
        var doubled = request.start_type == DISPATCH_MISSION_START_TYPE.DISPATCH_MISSION_START_DOUBLE;
        // Duplicates and serials that yield no item drop out here, so the list gets shorter than
        // the request: serials 5, 5 leave one item against two, and Refusal rejects them.
        var sent = request.serial_number_list.Distinct().Select(serial => Belongings.Held(player, serial)).OfType<HeldItem>().ToList();
        var (mounts, others) = (
            sent.FindAll(item => KindOf(item) == ItemKind.Mount),
            sent.FindAll(item => KindOf(item) is ItemKind.Pet or ItemKind.Shape)
        );
        var row = Tables.DispatchMission.TryGetData(request.mission_id);
        // Returns 0 or the error to send. Call it once only, as its last step takes the payment.
        int Refusal()
        {
            if (
                row is null
                || character.Dispatches.ContainsKey(request.mission_id)
                || row.Level > OpenDispatchLevel(character)
                || request.start_type == DISPATCH_MISSION_START_TYPE.DISPATCH_MISSION_START_NONE
            )
                return Errors.QuestNotReady;
            if (
                sent.Count != request.serial_number_list.Count
                || sent.Count != mounts.Count + others.Count
                || others.Count is < 1 or > MostSent
                || mounts.Count > 1
                || sent.Exists(item => item.Slot > 0 || item.Called || IsAway(character, item.Serial) || item.HasRunOut)
            )
                return Errors.NoItem;
            // Payment comes last, so that a request refused for another reason costs nothing.
            return _belongings.Pay(player, doubled ? row.X2CostType : row.CostType, doubled ? row.X2Cost : row.Cost) ? 0 : Errors.TooPoor;
        }

        var answer = new PACKET_ACK_START_DISPATCH_MISSION { result = Refusal() };
        if (answer.result == 0)
        {
            var saved = mounts.Sum(mount => Tables.ItemMountLevelTable.TryGetData(mount.Item, mount.Level)?.DispatchTimeBonus ?? 0);
            var worth = others.Sum(item => DispatchWorth(item, row!.PetType)) / Math.Max(1, row!.MonsterAttack);
            // With a worth of 1 and a MissionTime of 50, the chance is 70 - 2.5, cut to 67. A
            // mount bonus of 600 shortens the 3000 to 2400, and the end is always at least 1 after
            // the start.
            var dispatch = character.Dispatches[request.mission_id] = new Dispatch
            {
                Type = request.start_type,
                Starts = Stamp,
                Ends = Stamp + (long)Math.Max(1, row.MissionTime * 60 - saved),
                Companions = [.. request.serial_number_list],
                Chance = (int)Math.Clamp(worth * 0.7f * 100 - row.MissionTime * 0.05f, 0, 100),
            };
            answer.dispatch_mission_info = StateOf(request.mission_id, dispatch);
            Accounts.Save();
        }
        player.Tell(answer);
    }

    void EndDispatch(Player player, PACKET_REQ_REWARD_DISPATCH_MISSION request)
    {
        var character = player.Character!;
        var answer = new PACKET_ACK_REWARD_DISPATCH_MISSION { result = Errors.QuestNotReady, is_success = false };
        // The end time itself already counts as over, the exact opposite of the check for
        // cancelling, so a mission can be either cancelled or claimed, never both.
        if (
            character.Dispatches.TryGetValue(request.mission_id, out var dispatch)
            && dispatch.Ends <= Stamp
            && Tables.DispatchMission.TryGetData(request.mission_id) is { } row
        )
        {
            // Removed whether or not the mission succeeds: the companions are free again, and a
            // repeated request finds nothing to claim.
            character.Dispatches.Remove(request.mission_id);
            (answer.result, answer.dispatch_mission_info) = (0, StateOf(request.mission_id, null));
            answer.is_success = Chance(dispatch.Chance / 100.0);
            if (answer.is_success)
            {
                var amount = row.RewardAmount * (dispatch.Type == DISPATCH_MISSION_START_TYPE.DISPATCH_MISSION_START_DOUBLE ? 2 : 1);
                _belongings.Give(player, (row.Reward, amount));
                answer.reward_item_list.Add(new ITEM_AMOUNT { item_id = row.Reward, amount = amount });
                // Only a success at the hero's current level counts towards raising it; at level
                // 4, a mission of level 3 doesn't.
                if (row.Level == OpenDispatchLevel(character))
                    _missions.Achieve(player, Merit.RaiseDispatch);
            }
            // Counted for failed missions, too.
            _missions.Achieve(player, Merit.Dispatch, request.mission_id);
            Accounts.Save();
        }
        player.Tell(answer);
    }
}
