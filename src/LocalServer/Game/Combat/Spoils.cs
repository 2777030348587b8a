namespace Vandor.LocalServer;

/// <summary>Server feature: experience, gold and loot from dead monsters, and who gets them.</summary>
sealed class Spoils : Feature
{
    readonly Belongings _belongings = null!;
    readonly Companions _companions = null!;
    readonly Levels _levels = null!;
    readonly News _news = null!;
    readonly Parties _parties = null!;
    readonly Quests _quests = null!;
    readonly Runs _runs = null!;

    /// <summary>Each further player in a party raises its total reward by this share. Two who hunt in one place defeat only some 1.5 times as
    /// many monsters as one, so with much less each would earn more alone.</summary>
    const double EachMore = 0.5;

    public void Share(Player victor, Monster monster)
    {
        var company = CompanyOf(victor, monster);
        foreach (var member in company)
            Reward(member, monster, (1 + EachMore * (company.Count - 1)) / company.Count);
    }

    /// <summary>Players who share the reward: members of the hero's party, or of his team in a dungeon run, who are near enough. A dead one
    /// counts if he had damaged the monster.</summary>
    public List<Player> CompanyOf(Player player, Monster monster)
    {
        var (party, run) = (_parties.PartyOf(player), player.Zone!.Run);
        return player.Zone.Players.FindAll(other =>
            other == player
            || other is not Person
                && (!other.Dead || monster.HurtBy(other) > 0)
                && (
                    party is not null && party.Members.Contains(other.Character!.Id)
                    || run is not null && run.Of(other) is { } fellow && fellow.Team == run.Of(player)?.Team
                )
                && Geometry.Flat(other.Position, player.Position) <= Friends.NearBy
        );
    }

    /// <summary>Rounds up as often as the fraction says. Otherwise a bonus of a few percent would add nothing to small rewards.</summary>
    int Rounded(double amount) => (int)(amount + Random.NextDouble());

    void Reward(Player player, Monster monster, double share)
    {
        var character = player.Character!;
        // Monsters far below the hero's level give little experience and gold. Otherwise hunting the weakest would pay best.
        var lesson = Math.Clamp(1 - (character.Level - monster.Row.Level - 5) * 0.15, 0.1, 1);
        var luck = _companions.Luck(character);
        var experience = Math.Max(1, Rounded(monster.Row.RewardExp * lesson * (luck.Experience + player.Stats[STAT_TYPE.ExpRate]) * share));
        var gold = Rounded(
            Random.Next(monster.Row.MinRewardGold, monster.Row.MaxRewardGold + 1)
                * lesson
                * (luck.Gold + player.Stats[STAT_TYPE.GoldRate])
                * share
        );
        var finds = Runs.LootShare(player);
        var reward = new PACKET_ACK_CHAR_KILL_REWARD { exp = experience, gold = gold };
        var changed = new List<HeldItem>();
        _belongings.Give(character, [(1, gold)], changed);
        var left = Tables
            .LootRewardTable.arrayData.Where(loot => loot.LootID == monster.Row.LootID && Chance(loot.DropChance * finds))
            .Select(static loot => loot.ItemID)
            .Concat(
                (Tables.EntityMonsterItemReward.TryGetDataListById(monster.Row.EntityID) ?? [])
                    .Where(own => Chance(own.ItemDropChance * finds))
                    .Select(static own => own.RewardItemID)
            )
            .Concat(_runs.BoxOfTheWave(monster));
        foreach (var item in left)
            if (_belongings.Keep(character, (item, 1), changed) == 0)
            {
                reward.item_list.Add(new ITEM_AMOUNT { item_id = item, amount = 1 });
                _news.TellFind(character, item);
            }
            else
                _belongings.TellLost(player);
        player.Tell(reward);
        _levels.GainExperience(player, experience);
        _belongings.TellItems(player, changed);
        foreach (var item in reward.item_list)
            _quests.Count(player, ObjectiveKind.GetItem, item.item_id);
        foreach (var feature in Server.All)
            feature.Slain(player, monster, experience, gold);
    }
}
