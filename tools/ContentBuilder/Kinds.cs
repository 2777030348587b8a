/*
 * Searches the game's tables for entries that break a pattern the rest of their kind follows, and
 * describes each one found. Gaps joins the results of the private checks, each of which names the
 * table to correct and says what is wrong there. NearFieldBoss stands apart, because it needs the
 * placement of one zone besides the tables. The checks only read the tables and share no other
 * state, so their order affects nothing but the order of the messages.
 */
using System.Numerics;
using Vandor.GameData;

namespace Vandor.ContentBuilder;

/// <summary>Checks that what holds for one member of a kind holds for all: gear, sets, loot, dungeons, effects and tutorials.</summary>
public static class Kinds
{
    /// <summary>The most levels that a monster may be above the best gear that it drops.</summary>
    const int MostAboveLoot = 6;

    /// <summary>The highest number of a hero's own skill.</summary>
    const int LastOfHeroes = 9999;

    /// <summary>
    /// The checks are private and run only through this list, so a new one must be added here.
    /// Spreading them into a collection runs them all during the call, not when the caller
    /// enumerates the result.
    /// </summary>
    public static IEnumerable<(string Table, string What)> Gaps(GameTables tables) =>
        [
            .. EmptySlots(tables),
            .. LeftSets(tables),
            .. PoorLoot(tables),
            .. CheapRewards(tables),
            .. WeakerResults(tables),
            .. LeftLessons(tables),
            .. EarlyTabs(tables),
            .. OwnersSkills(tables),
            .. UselessGoods(tables),
            .. UselessWorks(tables),
            .. SameWings(tables),
            .. EndlessEffects(tables),
        ];

    /// <summary>Monsters within reach of their zone's field boss, who would strike down every hero who hunts them.</summary>
    public static IEnumerable<string> NearFieldBoss(GameTables tables, Placement zone)
    {
        // Monsters of this grade or a higher one count as bosses.
        const int bossGrade = 4;
        var ambushes = zone.Ambushes();
        // A monster without a row compares as false and lands among the ordinary ones. So the row
        // is never null in the group of bosses, which the loop below relies on.
        var monsters = zone
            .MOBs.Where(mob => !ambushes.Contains(mob.DisposeID))
            .Select(mob => (Mob: mob, Row: tables.EntityMonsterTable.TryGetData(mob.EntityID)))
            .ToLookup(static monster => monster.Row?.MonsterGradeType >= bossGrade);
        // The limit assumes the worst case: both spawn at the near edges of their areas, and the
        // boss wanders towards the monsters and then detects them. With a detection range of 10,
        // wandering 5 and spawn radii 3 and 2, a distance of 19 is reported and one of 20 is not.
        foreach (var (boss, row) in monsters[true])
        foreach (var (mob, _) in monsters[false])
            if (Vector3.Distance(boss.Position, mob.Position) < row!.DetectRange + row.WanderingRadius + boss.SpawnRadius + mob.SpawnRadius)
                yield return $"monsters {mob.DisposeID} stand within reach of the field boss, {boss.DisposeID}";
    }

    /// <summary>Wings that look like others, so that a hero who has those would pay for nothing.</summary>
    static IEnumerable<(string Table, string What)> SameWings(GameTables tables)
    {
        // Costumes that bring wings are compared too. They follow the wing items, so where both
        // share a look, the message names the wing item as the one that was there first.
        var looks = tables
            .ItemWingTable.arrayData.Select(static wing => (wing.ItemID, wing.Prefab))
            .Concat(
                tables
                    .ItemCostumeTable.arrayData.Where(static dress => dress.HasWing == 1)
                    .Select(static dress => (dress.ItemID, dress.Prefab))
            );
        string NameOf(int item) => tables.ItemTable.TryGetData(item)?.Name ?? "";
        // Items of the same name count as one, so variants of one item are not reported against
        // each other. If items 1 and 2 are both called A and item 3 is called B, all with one
        // prefab, only 3 is reported, as a copy of 1.
        foreach (
            var same in looks.Where(static look => look.Prefab.Length > 0).GroupBy(static look => look.Prefab, static look => look.ItemID)
        )
        foreach (var item in same.DistinctBy(NameOf).Skip(1))
            yield return ("Item", $"{item} has the same wings as {same.First()}");
    }

    /// <summary>Effects of buffs that something else uses. They last until the buff ends, so there nothing would remove them.</summary>
    static IEnumerable<(string Table, string What)> EndlessEffects(GameTables tables)
    {
        // Empty names must be left out, or each row below without an effect would match a buff
        // without one.
        var ofBuffs = tables
            .StatusEffectTable.arrayData.Select(static buff => buff.Vfx)
            .Where(static effect => effect.Length > 0)
            .ToHashSet();
        IEnumerable<(string Table, int Id, string Effect)> uses =
        [
            .. tables.AbilityAttackTable.arrayData.Select(static row => ("AbilityAttack", row.AbilityID, row.HitVFX)),
            .. tables.AbilityAttackTable.arrayData.Select(static row => ("AbilityAttack", row.AbilityID, row.CriticalHitVFX)),
            .. tables.AbilityTargetBaseTable.arrayData.Select(static row => ("AbilityTargetBase", row.AbilityID, row.ApplyVFX)),
            .. tables.AbilityTargetBaseTable.arrayData.Select(static row => ("AbilityTargetBase", row.AbilityID, row.TargetVFX)),
            .. tables.SkillPassiveAbilityTable.arrayData.Select(static row => ("SkillPassiveAbility", row.SkillID, row.FireVFX)),
        ];
        // A row whose normal and critical hits both use such an effect is reported once for each.
        return uses.Where(use => ofBuffs.Contains(use.Effect))
            .Select(static use => (use.Table, $"{use.Id} uses {use.Effect}, which only the end of a buff removes"));
    }

    /// <summary>Goods that are sold before a hero can use them.</summary>
    static IEnumerable<(string Table, string What)> UselessGoods(GameTables tables)
    {
        foreach (var goods in tables.GoodsTable.arrayData)
        {
            if (tables.ItemTable.TryGetData(goods.ItemID) is not { } item)
                continue;
            // A minimum level of 0 counts as 1, so goods without a limit may hold items for level
            // 1. An item for level 5 sold from level 3 is reported.
            if (item.RequireLevel > Math.Max(1, goods.MinLevel))
                yield return ("Goods", $"{goods.GoodsID} is sold from level {goods.MinLevel}, but can't be used below {item.RequireLevel}");
        }
    }

    /// <summary>Items for which the smith offers a work that leads to nothing.</summary>
    static IEnumerable<(string Table, string What)> UselessWorks(GameTables tables)
    {
        foreach (var row in tables.ItemTable.arrayData)
        {
            // Items without an equipment row are passed over here. For gear, the result is looked
            // up by its type and quality together, so a type may have results for some qualities
            // only.
            if (
                row.ItemComposeable != 0
                && tables.ItemEquipmentTable.TryGetData(row.ItemID) is { } gear
                && tables.EquipmentComposeTable.TryGetData(gear.EquipmentType, row.ItemQualityType) is null
            )
                yield return ("Item", $"{row.ItemID} can be combined, but EquipmentCompose has no result for it");
            // Independent of the check above, so one item can give both messages.
            if (row is { ItemBelongType: 1, MarketGoodsID: 0 })
                yield return ("Item", $"{row.ItemID} is bound by its first use, but unbinding it is useless: the market doesn't take it");
        }
    }

    /// <summary>Skills that other players would see the pet's owner use, because their numbers are those of heroes' skills.</summary>
    static IEnumerable<(string Table, string What)> OwnersSkills(GameTables tables) =>
        tables
            .ItemPetSkillTable.dicData.Values.SelectMany(static skills => skills)
            .Where(static row => row.SkillID <= LastOfHeroes)
            .Select(static row => ("ItemPetSkill", $"{row.SkillID} must be above {LastOfHeroes}: up to there, skills are those of heroes"));

    /// <summary>
    /// Reports equipment types whose index no row of ItemEquipment uses as its type.
    /// </summary>
    static IEnumerable<(string Table, string What)> EmptySlots(GameTables tables) =>
        tables
            .EquipmentTypeTable.arrayData.Where(type =>
                !Array.Exists(tables.ItemEquipmentTable.arrayData, gear => gear.EquipmentType == type.Index)
            )
            .Select(static type => ("EquipmentType", $"{type.Index} {type.EquipmentType} has no item, so its slot stays empty"));

    /// <summary>Upgrades that cost the hero the bonus of a set, because their result belongs to none.</summary>
    static IEnumerable<(string Table, string What)> LeftSets(GameTables tables)
    {
        // Sets are told apart by class and group rather than by their own ID, so an upgrade may
        // lead to another set of the same class and group.
        HashSet<(int Class, int Group)> SetsOf(int item) =>
            [
                .. tables
                    .EquipmentSetTable.arrayData.Where(set => tables.EquipmentSetPieceTable.IsValidData(set.EquipmentSetID, item))
                    .Select(static set => (set.ClassID, set.EquipmentSetGroup)),
            ];
        // The result may gain sets but must keep each one the item had. An item in no set passes,
        // since the empty set is a subset of any other.
        return tables
            .EquipmentUpgradeTable.arrayData.Where(row => !SetsOf(row.ItemID).IsSubsetOf(SetsOf(row.ResultItemID)))
            .Select(static row => ("EquipmentUpgrade", $"{row.ItemID} belongs to a set, but {row.ResultItemID} doesn't"));
    }

    /// <summary>
    /// Reports monsters whose best gear is for heroes of a much lower level than their own.
    /// </summary>
    static IEnumerable<(string Table, string What)> PoorLoot(GameTables tables)
    {
        foreach (var monster in tables.EntityMonsterTable.arrayData)
        {
            // Drops come from both the shared loot table and the monster's own rewards, and only
            // gear counts. A monster that drops no gear gets its own level as the best, which
            // makes the gap 0 and lets it pass.
            var best = (tables.LootRewardTable.TryGetDataListById(monster.LootID) ?? [])
                .Select(static row => row.ItemID)
                .Concat((tables.EntityMonsterItemReward.TryGetDataListById(monster.EntityID) ?? []).Select(static row => row.RewardItemID))
                .Where(tables.ItemEquipmentTable.IsValidData)
                .Select(item => tables.ItemTable.TryGetData(item)?.RequireLevel ?? 0)
                .DefaultIfEmpty(monster.Level)
                .Max();
            // A gap of exactly the limit is allowed: at level 30, gear for level 24 passes and
            // gear for level 23 is reported.
            if (monster.Level - best > MostAboveLoot)
                yield return ("EntityMonster", $"{monster.EntityID} has level {monster.Level}, but its best gear is for level {best}");
        }
    }

    /// <summary>Dungeons with a cheaper reward than an easier one of the same kind.</summary>
    static IEnumerable<(string Table, string What)> CheapRewards(GameTables tables)
    {
        // The cast comes before the multiplication, so the product is worked out as a double and
        // can't overflow an integer. A reward without an item row is worth 0.
        double WorthOf(TData_ZoneInstanceDifficulty run) =>
            (double)run.RewardItemAmount * (tables.ItemTable.TryGetData(run.RewardItemID)?.BasePrice ?? 0);
        var kinds = tables.ZoneInstanceDifficultyTable.arrayData.GroupBy(run =>
            (tables.ZoneInstanceTable.TryGetData(run.ZoneID)?.InstanceType, tables.ZoneTable.TryGetData(run.ZoneID)?.ZoneUIType)
        );
        // Both comparisons are strict, so equal levels or equal worths pass. If a run of level 10
        // gives 500 and one of level 20 gives 400, the second is reported, together with the first
        // such easier run in table order.
        foreach (var kind in kinds)
        foreach (var run in kind)
            if (kind.FirstOrDefault(other => other.Level < run.Level && WorthOf(other) > WorthOf(run)) is { } easier)
                yield return (
                    "ZoneInstanceDifficulty",
                    $"{run.ZoneID} {run.DungeonDifficultyType} has a cheaper reward than {easier.ZoneID} {easier.DungeonDifficultyType}, which is easier"
                );
    }

    /// <summary>Gear, gems and companions that are weaker than the fully grown ones that became them.</summary>
    static IEnumerable<(string Table, string What)> WeakerResults(GameTables tables)
    {
        // The result is taken without any levels of its own, the old item with all of them. A stat
        // of 100 that grows by 2.5 over 15 levels ends at 137.5, rounded down to 137, so a result
        // with 137 passes and one with 136 is reported.
        foreach (var row in tables.EquipmentUpgradeTable.arrayData)
            if (
                tables.ItemEquipmentTable.TryGetData(row.ItemID) is { } old
                && tables.ItemEquipmentTable.TryGetData(row.ResultItemID) is { } made
                && made.MainStatValue < MathF.Floor(old.MainStatValue + old.MainStatPerEquipmentLevel * old.MaxEquipmentLevel)
            )
                yield return ("EquipmentUpgrade", $"{row.ResultItemID} is weaker than a fully levelled {row.ItemID}");
        // Compares each stat category by itself and skips those the result lacks. The result
        // counts at level 1, the old gem at its highest level: 15 + 4 = 19 is weaker than 10 + 2 *
        // 5 = 20. A gem without a row counts as level 1.
        foreach (var row in tables.GemComposeTable.arrayData)
        foreach (var stat in tables.ItemGemStatTable.TryGetDataListById(row.ItemID) ?? [])
            if (
                tables.ItemGemStatTable.TryGetData(row.ResultItemID, stat.OptionCategoryType) is { } better
                && better.StatValue + better.StatValuePerGemLevel
                    < stat.StatValue + stat.StatValuePerGemLevel * (tables.ItemGemTable.TryGetData(row.ItemID)?.MaxGemLevel ?? 1)
            )
                yield return ("GemCompose", $"{row.ResultItemID} is weaker than a fully grown {row.ItemID}");
        // Each result is compared at level 1 with every fully grown companion of the same grade,
        // item type and changeform type that isn't mere growth material. One lower value is enough
        // for a report, even if the others are higher: 6 and 2 lose against 5 and 3.
        foreach (var row in tables.ItemCollectionCompoundTable.arrayData)
        foreach (var old in tables.ItemCollectionTable.arrayData)
            if (
                old.CollectionGradeType == row.CollectionGradeType
                && old.IsGrowMaterial == 0
                && tables.ItemTable.TryGetData(old.ItemID)?.ItemType == row.ItemType
                && (tables.ItemChangeformTable.TryGetData(old.ItemID)?.ChangeformType ?? 0) == row.ChangeformType
                && ValuesOf(old.ItemID, old.MaxLevel).Zip(ValuesOf(row.ItemID, 1)).Any(static pair => pair.First > pair.Second)
            )
                yield return ("ItemCollectionCompound", $"{row.ItemID} is weaker than a fully grown {old.ItemID}");

        // Takes the values from the first table that has a row for this item and level. Zip pairs
        // them by position, so each list must keep one order. It also stops at the shorter list,
        // so an item without a level row is compared in nothing and passes.
        float[] ValuesOf(int item, int level) =>
            tables.ItemPetLevelTable.TryGetData(item, level) is { } pet ? [pet.ExpBonusRate, pet.GoldBonusRate, pet.DispatchDamage]
            : tables.ItemMountLevelTable.TryGetData(item, level) is { } mount ? [mount.FixedMoveSpeed, mount.DispatchTimeBonus]
            : tables.ItemWingLevelTable.TryGetData(item, level) is { } wing ? [wing.Damage, wing.Armor, wing.MaxHP, wing.MaxMP]
            : tables.ItemChangeformLevelTable.TryGetData(item, level) is { } shape
                ? [shape.Duration, shape.Damage, shape.Armor, shape.MaxHP, shape.MaxMP, shape.GatheringSpeed]
            : [];
    }

    /// <summary>Tutorials that no quest starts.</summary>
    static IEnumerable<(string Table, string What)> LeftLessons(GameTables tables) =>
        tables
            .TutorialTable.arrayData.Select(static row => row.TutorialID)
            .Except(tables.QuestTable.arrayData.Select(static row => row.TutorialID))
            .Except(tables.QuestObjectiveTable.arrayData.Select(static row => row.TutorialID))
            .Select(static lesson => ("Tutorial", $"no quest starts {lesson}: name it in TutorialID of a quest or an objective"));

    /// <summary>Tabs of the dungeons' window that open before the hero may enter any of their dungeons.</summary>
    static IEnumerable<(string Table, string What)> EarlyTabs(GameTables tables)
    {
        // The row of the window itself. The tab of a category has this number plus the category's,
        // so category 3 is row 73.
        const int window = 70;
        var opens = tables.UISubCategoryTable.TryGetData(window)?.UnlockLevel ?? 0;
        foreach (
            var kind in tables
                .ZoneTable.arrayData.Where(static zone => zone.DungeonCategoryType > 0)
                .GroupBy(static zone => zone.DungeonCategoryType)
        )
        {
            // Takes the lowest entry level over all runs and elite dungeons of the category. The
            // appended maximum can't beat a real level, and it keeps Min from failing on an empty
            // sequence.
            var lowest = kind.SelectMany(zone =>
                    (tables.ZoneInstanceDifficultyTable.TryGetDataListById(zone.ZoneID) ?? [])
                        .Select(static run => run.MinEnterLevel)
                        .Append(tables.ZoneEliteDungeonTable.TryGetData(zone.ZoneID)?.MinEnterLevel ?? int.MaxValue)
                )
                .Min();
            // A tab can't be reached before its window, so the later of the two levels counts.
            // With the window at 30 and the tab at 20, a first dungeon at 30 passes and one at 35
            // is reported. Categories without a tab are skipped.
            if (tables.UISubCategoryTable.TryGetData(window + kind.Key) is { } tab && Math.Max(tab.UnlockLevel, opens) < lowest)
                yield return (
                    "UISubCategory",
                    $"{tab.UISubCategoryID} opens at level {tab.UnlockLevel}, but its first dungeon at {lowest}"
                );
        }
    }
}
