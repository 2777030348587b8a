/*
 * Counts, rewards and settles guild missions. Personal missions keep their counts on the hero,
 * common ones in the guild's book, from which ShowGoals rebuilds the list that members see.
 * Actions reach CountForGuild through MeritsHeard, Fallen or a direct call, and claims arrive
 * through the two handlers registered in Answers. A phase's reward has two parts: items for
 * heroes, and currency that FillChest adds to the treasury. What stays unclaimed is handed out by
 * the TurnDay methods or, when a member leaves, by SettleWith.
 */
using Vandor.GameData;

namespace Vandor.LocalServer;

public sealed partial class GuildBook
{
    /// <summary>Progress of the missions that all members do together.</summary>
    public Dictionary<int, MissionCount> Missions { get; set; } = [];
}

/// <summary>Server feature: guild missions. Some are for each member and fill the guild's chest; others are done by all members
/// together.</summary>
sealed class GuildMissions : Feature
{
    readonly Belongings _belongings = null!;
    readonly GuildBooks _guildBooks = null!;
    readonly Guilds _guilds = null!;
    readonly Mail _mail = null!;
    readonly Missions _missions = null!;
    readonly People _people = null!;

    /// <summary>
    /// PersonalGoal is compared with a mission's MissionCategoryType, while OwnGoals and
    /// CommonGoals are content numbers for IsUnlocked. The two kinds of numbers can't be exchanged.
    /// </summary>
    public const int PersonalGoal = 5,
        OwnGoals = 1,
        CommonGoals = 2,
        GuildRecipes = 3;

    public override void Answers()
    {
        _missions.Claims[PersonalGoal] = ClaimOwnGoal;
        _missions.Claims[Missions.CooperativeMission] = ClaimCommonGoal;
        // Merits that Missions hears of are passed on to the guild's common missions; personal
        // counts aren't touched here.
        _missions.MeritsHeard.Add(CountForGuild);
    }

    /// <summary>Whether the guild's level, or that of one of its buildings, is high enough for this content.</summary>
    public bool IsUnlocked(GUILD_INFO guild, int content, int id) =>
        Tables.GuildUnlock.TryGetData(content, id) is { } row
        && (row.BuildingType == 0 ? guild.guild_basic_info.guild_level : GuildForts.LevelOf(guild, (GUILD_BUILDING_TYPE)row.BuildingType))
            >= row.BuildingLevel;

    public override void Fallen(Player victor, Monster monster)
    {
        if (victor is Person)
            CountForGuild(victor.Character!, Merit.Kill, monster.Row.EntityID);
    }

    /// <summary>Counts a member's action for the common missions. Bots have no missions of their own, so they report their actions only
    /// here.</summary>
    public void CountForGuild(Character member, Merit merit, int with, long amount = 1)
    {
        if (_guilds.GuildOf(member.Id) is not { } guild)
            return;
        // One action can advance several missions at once. An ObjectiveParameterValue of 0 accepts
        // any target; otherwise it must equal the one given. Missions still locked for the guild
        // gain nothing, even if they are unlocked later.
        foreach (var row in Tables.MissionTable.arrayData)
        {
            if (
                row.MissionCategoryType != Missions.CooperativeMission
                || row.MissionObjectiveType != (int)merit
                || row.ObjectiveParameterValue != 0 && row.ObjectiveParameterValue != with
                || !IsUnlocked(guild, CommonGoals, row.MissionID)
                || Tables.MissionPhaseTable.TryGetDataListById(row.MissionID) is not { Count: > 0 } phases
            )
                continue;
            var count = Missions.CountOf(_guildBooks.BookOf(guild).Missions, row);
            // One count runs through all phases, so the last phase's goal is its limit. With a
            // goal of 100, a count of 95 and an amount of 10 give 100; later actions stop here and
            // send no message.
            if (count.Value >= phases[^1].ObjectiveValue)
                continue;
            count.Value = Math.Min(count.Value + amount, phases[^1].ObjectiveValue);
            TellGoal(guild, row, count);
        }
    }

    public void TellGoal(GUILD_INFO guild, TData_Mission row, MissionCount count)
    {
        ShowGoals(guild);
        _guilds.TellGuild(guild, new() { guild_mission_info = Missions.InfoOf(row.MissionID, count) });
    }

    /// <summary>Copies the common missions from the guild's record to the info for its members.</summary>
    public void ShowGoals(GUILD_INFO guild)
    {
        // The book is the source and this list only a view of it, so changes made to the list
        // alone are lost here.
        guild.guild_mission_info_list.Clear();
        foreach (var (id, count) in _guildBooks.BookOf(guild).Missions)
            if (Tables.MissionTable.IsValidData(id))
                guild.guild_mission_info_list.Add(Missions.InfoOf(id, count));
    }

    public override void TurnDay(Character hero, Turn turn, List<Thing> unclaimed) =>
        _missions.TurnCounts(
            hero.Missions,
            turn,
            static row => row.MissionCategoryType == PersonalGoal,
            (row, phase) =>
            {
                // The mission must be unlocked for the guild that the hero is in now; without one,
                // the phase pays neither him nor a chest.
                if (_guilds.GuildOf(hero.Id) is not { } guild || !IsUnlocked(guild, OwnGoals, row.MissionID))
                    return;
                unclaimed.Add((phase.RewardItemID, phase.RewardAmount));
                FillChest(guild, hero.Id, phase);
            }
        );

    /// <summary>Sends unclaimed rewards of common missions to all members by mail. Nobody claimed them, so they count as nobody's
    /// contribution.</summary>
    public override void TurnDay(GUILD_INFO guild, Turn turn)
    {
        var book = _guildBooks.BookOf(guild);
        _missions.TurnCounts(
            book.Missions,
            turn,
            static _ => true,
            (_, phase) =>
            {
                // Members found in Selves get no letter, and neither does anyone when the phase
                // has no reward item.
                foreach (var member in guild.guild_member_info_list)
                    if (phase.RewardItemID > 0 && CharacterOf(member.char_id) is { } hero && !_people.Selves.ContainsKey(hero.Id))
                        _mail.Post(hero, LetterKind.Reward, (phase.RewardItemID, phase.RewardAmount));
                // Stands outside the loop over the members, so the treasury is filled once for the
                // phase and not once for each member.
                FillChest(guild, 0, phase);
            }
        );
        // Comes after TurnCounts, so that the members are sent the counts as they stand in the new
        // week.
        if (turn.IsNewWeek)
            foreach (var (id, count) in book.Missions)
                if (Tables.MissionTable.TryGetData(id) is { } goal)
                    TellGoal(guild, goal, count);
    }

    public override void ClockSetBack()
    {
        foreach (var guild in Accounts.Guilds)
            Missions.ClockSetBack(_guildBooks.BookOf(guild).Missions);
    }

    /// <summary>Sends a leaving member the rewards that he has earned and not claimed, as no other guild would give them to him. The last
    /// member also gets those of the common missions.</summary>
    public void SettleWith(GUILD_INFO guild, Character leaver)
    {
        if (_people.Selves.ContainsKey(leaver.Id))
            return;
        Settle(leaver.Missions, PersonalGoal, OwnGoals);
        // The leaver must still be in the list when this runs: a count of 1 means that he is the
        // last member.
        if (guild.guild_member_info_list.Count == 1)
            Settle(_guildBooks.BookOf(guild).Missions, Missions.CooperativeMission, CommonGoals);

        void Settle(Dictionary<int, MissionCount> missions, int category, int content)
        {
            foreach (var (id, count) in missions)
                if (Tables.MissionTable.TryGetData(id) is { } row && row.MissionCategoryType == category && IsUnlocked(guild, content, id))
                    foreach (var phase in _missions.Unclaimed(row, count))
                    {
                        _mail.Post(leaver, LetterKind.Reward, (phase.RewardItemID, phase.RewardAmount));
                        FillChest(guild, leaver.Id, phase);
                    }
        }
    }

    void ClaimOwnGoal(Player player, TData_Mission row)
    {
        var answer = new PACKET_ACK_REWARD_MISSION { result = Errors.QuestNotReady };
        var count = Missions.CountOf(player.Character!, row);
        if (
            _guilds.GuildOf(player) is { } guild
            && IsUnlocked(guild, OwnGoals, row.MissionID)
            && _missions.Reached(row, count) is { } phase
        )
        {
            // Raised before InfoOf is called, so the answer and the log carry the new phase. Each
            // request claims a single phase.
            count.Phase++;
            (answer.result, answer.mission_info) = (0, Missions.InfoOf(row.MissionID, count));
            answer.item_list.AddRange(PayGoal(player.Character!, phase));
            FillChest(guild, player.Character!.Id, phase);
            _guildBooks.Write(guild, GUILD_LOG_TYPE.GUILD_LOG_CLEARE_MISSION_PERSONAL, player.Character.Name, row.MissionID, count.Phase);
            Accounts.Save();
        }
        player.Tell(answer);
    }

    /// <summary>Claims the reward of a common mission. The first member who does so gets it for all.</summary>
    void ClaimCommonGoal(Player player, TData_Mission row)
    {
        var answer = new PACKET_ACK_REWARD_MISSION { result = Errors.QuestNotReady };
        if (
            _guilds.GuildOf(player) is { } guild
            && IsUnlocked(guild, CommonGoals, row.MissionID)
            && Missions.CountOf(_guildBooks.BookOf(guild).Missions, row) is var count
            && _missions.Reached(row, count) is { } phase
        )
        {
            // The count is shared, so raising the phase closes it for the whole guild. That's why
            // the loop below has to pay the other members now, including those who are offline.
            count.Phase++;
            answer.result = 0;
            foreach (var member in guild.guild_member_info_list)
                if (CharacterOf(member.char_id) is { } character && !_people.Selves.ContainsKey(member.char_id))
                {
                    var things = PayGoal(character, phase);
                    // The answer lists only the claimant's own items; other members who are online
                    // hear of theirs through PayGoal.
                    if (character == player.Character)
                        answer.item_list.AddRange(things);
                }
            FillChest(guild, player.Character!.Id, phase);
            _guildBooks.Write(
                guild,
                GUILD_LOG_TYPE.GUILD_LOG_CLEARE_MISSION_COOPERATIVE,
                player.Character.Name,
                row.MissionID,
                count.Phase
            );
            TellGoal(guild, row, count);
            Accounts.Save();
        }
        player.Tell(answer);
    }

    List<ITEM_AMOUNT> PayGoal(Character character, TData_MissionPhase phase)
    {
        // Such a phase has no items for heroes, but its callers still fill the chest.
        if (phase.RewardItemID <= 0)
            return [];
        var changed = new List<HeldItem>();
        _belongings.Give(character, [new Thing(phase.RewardItemID, phase.RewardAmount)], changed);
        if (Online(character.Id) is { } player)
            _belongings.TellItems(player, changed);
        return [new ITEM_AMOUNT { item_id = phase.RewardItemID, amount = phase.RewardAmount }];
    }

    void FillChest(GUILD_INFO guild, long charId, TData_MissionPhase phase)
    {
        // Only gold and dark aether reach the treasury; another item id adds nothing there, yet
        // the contribution still counts. That is a tenth of the amount, with its fraction: 25
        // gives 2.5. A charId of 0 stands for nobody.
        var purse = guild.guild_currency_info;
        if (phase.GuildRewardItemID == GuildGold)
            purse.guild_gold += phase.GuildRewardAmount;
        else if (phase.GuildRewardItemID == DarkAether)
            purse.guild_dark_aether += phase.GuildRewardAmount;
        _guilds.TellGuild(guild, new() { guild_currency_info = purse });
        _guildBooks.Contribute(guild, charId, phase.GuildRewardAmount / 10.0);
    }
}
