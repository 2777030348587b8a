/*
 * Checks gear in two ways: once through the client's windows, and once by computing a hero's
 * strength straight on the server. Piece turns a hero, a slot and a tier into an item id, and both
 * tests build their gear from it. The second test upgrades one slot at a time, so that sets of
 * mixed tiers occur, and compares the server's sums with what the client's item and set tables
 * promise.
 */
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

// Tests of gear as a whole: all slots, and sets of mixed quality.
public class GearTest
{
    /// <summary>
    /// First and last slot. Enumerable.Range takes a start and a count, so Range(Weapon, Belt)
    /// yields slots 1 to 10 only because Weapon is 1.
    /// </summary>
    const int Weapon = 1,
        Belt = 10;

    /// <summary>The item for this slot. Jewellery has three tiers.</summary>
    static int Piece(int hero, int slot, int tier) =>
        slot switch
        {
            Weapon => 10000 + hero * 100 + tier,
            >= 6 and < Belt => 12000 + slot * 100 + (tier + 1) / 2,
            _ => 11000 + slot * 100 + tier,
        };

    [Fact]
    public void HeroWearsGearInAllSlots()
    {
        using var game = new Game(static options => options.Born = static hero => hero.Level = 20);
        game.Enter();
        // At tier 5, hero 1 gets weapon 10105, armour such as 11205 for slot 2, jewellery such as
        // 12603 for slot 6, and belt 12005.
        BagTest.Get(game, [.. Enumerable.Range(Weapon, Belt).Select(static slot => (Piece(1, slot, 5), 1L))]);
        MainUIWnd.instance.OpenMenu(eMenuType.Inventory);
        game.Settle(0.6);
        game.Tap("btn_auto_equip");
        game.Tap("PopupAutoEquip/popup/frame/btn_ok");
        game.Until(
            () =>
                Enumerable.Range(Weapon, Belt).All(static slot => ConstItem.GetItemInfoByEquipmentType(slot)?.item_id == Piece(1, slot, 5)),
            "gear in all slots"
        );
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// Tier arrays are indexed by slot, so they have Belt + 1 entries and entry 0 is unused.
    /// </summary>
    [Fact]
    public void ABetterPieceNeverWeakensAHeroAndHisSetBonusesAreShown()
    {
        using var game = new Game();
        game.Enter();
        var (server, faults) = (game.Server.Game, new List<string>());
        // Computes the stats on the server's loop for a made-up character who wears one item per
        // slot. The result starts with stat 1, so a stat's index is its number less one.
        float[] Strength(int hero, int[] tiers) =>
            game.Server.Loop.Ask(() =>
            {
                var worn = new Character { Class = hero, Level = 30 };
                for (var slot = Weapon; slot <= Belt; slot++)
                    worn.Items.Add(
                        new()
                        {
                            Serial = slot,
                            Item = Piece(hero, slot, tiers[slot]),
                            Amount = 1,
                            Slot = slot,
                            Durability = 100,
                        }
                    );
                var sum = server.Of<Stats>().StrengthOf(worn);
                return Enumerable.Range(1, (int)STAT_TYPE.MaxStat - 1).Select(stat => sum[(STAT_TYPE)stat]).ToArray();
            });

        // Armour of the items alone, and what the shown set bonuses promise.
        static float Promised(int hero, int[] tiers)
        {
            // The whole worn list goes to IsSetBonusActive, so the client's own rule decides which
            // pieces of mixed tiers count together.
            var worn = Enumerable.Range(Weapon, Belt).Select(slot => new ITEM_INFO { item_id = Piece(hero, slot, tiers[slot]) }).ToList();
            return worn.Select(item => GExcelTableMgr.ItemEquipmentTable.GetData(item.item_id))
                    .Where(static row => row.MainStatType == (int)STAT_TYPE.Armor)
                    .Sum(static row => row.MainStatValue)
                + GExcelTableMgr
                    .EquipmentSetTable.arrayData.Where(set => set.ClassID == hero)
                    .SelectMany(set =>
                        GExcelTableMgr
                            .EquipmentSetOptionTable.TryGetDataListById(set.EquipmentSetID)
                            .Where(row => row.StatType == (int)STAT_TYPE.Armor && ConstItem.IsSetBonusActive(set, row.PieceAmount, worn))
                    )
                    .Sum(static row => row.StatValue);
        }

        for (var hero = 1; hero <= 4; hero++)
        {
            // What remains of the armour without items and set bonuses. It is measured once at
            // tier 1 and must hold for the later mixtures.
            var bare =
                Strength(hero, [.. Enumerable.Repeat(1, Belt + 1)])[(int)STAT_TYPE.Armor - 1]
                - Promised(hero, [.. Enumerable.Repeat(1, Belt + 1)]);
            for (var tier = 1; tier < 6; tier++)
            {
                // The hero improves his gear piece by piece.
                var tiers = Enumerable.Repeat(tier, Belt + 1).ToArray();
                var before = Strength(hero, tiers);
                for (var slot = Weapon; slot <= Belt; slot++)
                {
                    // Jewellery changes only at every other step: tiers 1 and 2 both give piece 1,
                    // and tier 3 gives piece 2. Equal stats are therefore no fault.
                    tiers[slot]++;
                    var after = Strength(hero, tiers);
                    for (var stat = 0; stat < after.Length; stat++)
                        if (after[stat] < before[stat])
                            faults.Add(
                                $"class {hero}, slot {slot}, tier {tier + 1}: {(STAT_TYPE)(stat + 1)} {before[stat]} -> {after[stat]}"
                            );
                    // A wrong armour sum ends the test at once, whereas weakened stats are
                    // gathered and reported together at the end.
                    Assert.Equal(bare + Promised(hero, tiers), after[(int)STAT_TYPE.Armor - 1], 0.5f);
                    before = after;
                }
            }
        }
        Assert.Empty(faults);
    }
}
