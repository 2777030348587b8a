using Vandor.GameData;

namespace Vandor.LocalServer;

public sealed partial class GuildBook
{
    /// <summary>What all members have done together.</summary>
    public Dictionary<int, MissionCount> Missions { get; set; } = [];
}

// Goals that a guild sets: some for each member, who fills its chest with them, and some for all together.
public sealed partial class GameServer
{
    const int PersonalGoal = 5,
        OwnGoals = 1,
        CommonGoals = 2,
        GuildRecipes = 3;

    void RouteGuildMissions()
    {
        _claims[PersonalGoal] = ClaimOwnGoal;
        _claims[CooperativeMission] = ClaimCommonGoal;
        _meritsHeard.Add(CountForGuild);
    }

    /// <summary>By the guild's own level, or by that of one of its buildings.</summary>
    bool IsUnlocked(GUILD_INFO guild, int content, int id) =>
        Tables.GuildUnlock.TryGetData(content, id) is { } row
        && (row.BuildingType == 0 ? guild.guild_basic_info.guild_level : LevelOf(guild, (GUILD_BUILDING_TYPE)row.BuildingType))
            >= row.BuildingLevel;

    void CountForGuild(Player player, Merit merit, int with, long amount)
    {
        if (GuildOf(player) is not { } guild)
            return;
        foreach (var row in Tables.MissionTable.arrayData)
        {
            if (
                row.MissionCategoryType != CooperativeMission
                || row.MissionObjectiveType != (int)merit
                || row.ObjectiveParameterValue != 0 && row.ObjectiveParameterValue != with
                || !IsUnlocked(guild, CommonGoals, row.MissionID)
                || Tables.MissionPhaseTable.TryGetDataListById(row.MissionID) is not { Count: > 0 } phases
            )
                continue;
            var count = CountOf(BookOf(guild).Missions, row);
            if (count.Value >= phases[^1].ObjectiveValue)
                continue;
            count.Value = Math.Min(count.Value + amount, phases[^1].ObjectiveValue);
            TellGoal(guild, row, count);
        }
    }

    void TellGoal(GUILD_INFO guild, TData_Mission row, MissionCount count)
    {
        ShowGoals(guild);
        TellGuild(guild, new() { guild_mission_info = InfoOf(row.MissionID, count) });
    }

    /// <summary>Takes them from the book into what the members know; a new week begins with nothing.</summary>
    void ShowGoals(GUILD_INFO guild)
    {
        guild.guild_mission_info_list.Clear();
        foreach (var (id, _) in BookOf(guild).Missions)
            if (Tables.MissionTable.TryGetData(id) is { } row)
                guild.guild_mission_info_list.Add(InfoOf(id, CountOf(BookOf(guild).Missions, row)));
    }

    TData_MissionPhase? Reached(TData_Mission row, MissionCount count) =>
        Tables.MissionPhaseTable.TryGetData(row.MissionID, count.Phase + 1) is { } phase && count.Value >= phase.ObjectiveValue
            ? phase
            : null;

    void ClaimOwnGoal(Player player, TData_Mission row)
    {
        var answer = new PACKET_ACK_REWARD_MISSION { result = Errors.QuestNotReady };
        var count = CountOf(player.Character!, row);
        if (GuildOf(player) is { } guild && IsUnlocked(guild, OwnGoals, row.MissionID) && Reached(row, count) is { } phase)
        {
            count.Phase++;
            (answer.result, answer.mission_info) = (0, InfoOf(row.MissionID, count));
            answer.item_list.AddRange(PayGoal(player.Character!, phase));
            FillChest(guild, player.Character!.Id, phase);
            Write(guild, GUILD_LOG_TYPE.GUILD_LOG_CLEARE_MISSION_PERSONAL, player.Character.Name, row.MissionID, count.Phase);
            _game.Accounts.Save();
        }
        player.Tell(answer);
    }

    /// <summary>Whoever asks first opens it for all.</summary>
    void ClaimCommonGoal(Player player, TData_Mission row)
    {
        var answer = new PACKET_ACK_REWARD_MISSION { result = Errors.QuestNotReady };
        if (
            GuildOf(player) is { } guild
            && IsUnlocked(guild, CommonGoals, row.MissionID)
            && CountOf(BookOf(guild).Missions, row) is var count
            && Reached(row, count) is { } phase
        )
        {
            count.Phase++;
            answer.result = 0;
            foreach (var member in guild.guild_member_info_list)
                if (CharacterOf(member.char_id) is { } character && !_selves.ContainsKey(member.char_id))
                {
                    var things = PayGoal(character, phase);
                    if (character == player.Character)
                        answer.item_list.AddRange(things);
                }
            FillChest(guild, player.Character!.Id, phase);
            Write(guild, GUILD_LOG_TYPE.GUILD_LOG_CLEARE_MISSION_COOPERATIVE, player.Character.Name, row.MissionID, count.Phase);
            TellGoal(guild, row, count);
            _game.Accounts.Save();
        }
        player.Tell(answer);
    }

    List<ITEM_AMOUNT> PayGoal(Character character, TData_MissionPhase phase)
    {
        if (phase.RewardItemID <= 0)
            return [];
        var changed = new List<HeldItem>();
        Give(character, [new Thing(phase.RewardItemID, phase.RewardAmount)], changed);
        if (Online(character.Id) is { } player)
            TellItems(player, changed);
        return [new ITEM_AMOUNT { item_id = phase.RewardItemID, amount = phase.RewardAmount }];
    }

    void FillChest(GUILD_INFO guild, long charId, TData_MissionPhase phase)
    {
        var purse = guild.guild_currency_info;
        if (phase.GuildRewardItemID == GuildGold)
            purse.guild_gold += phase.GuildRewardAmount;
        else if (phase.GuildRewardItemID == DarkAether)
            purse.guild_dark_aether += phase.GuildRewardAmount;
        TellGuild(guild, new() { guild_currency_info = purse });
        Contribute(guild, charId, phase.GuildRewardAmount / 10.0);
    }
}
