/*
 * Runs staged fights between a hero and monsters made to fit his level, and checks the averages
 * against limits. Both tests first call Clear, so that the zone's own monsters don't interfere,
 * then call Grow for rising levels and collect an Outcome from each fight. Rest restores the hero,
 * Make scales a table row to the wanted level, and Meet places the monsters, runs the frames and
 * removes them again. Client objects are used directly by the test, while most changes to server
 * state go through the server's loop with Do or Ask.
 */
using System.Numerics;
using System.Reflection;
using System.Text;
using Vandor.GameData;
using Vandor.LocalServer;
using Monster = Vandor.LocalServer.Monster;

namespace Vandor.Play.Tests;

/// <summary>Measures how much health and how many potions fights cost a hero with the equipment of his level, for several ways to fight.
/// The results are written to out/fights.</summary>
public partial class FightsTest
{
    /// <summary>
    /// Make compares these numbers with MonsterGradeType, so they must match the values in the
    /// monster table.
    /// </summary>
    enum Foe
    {
        Even = 1,
        Elite = 2,
        Boss = 4,
    }

    enum Way
    {
        /// <summary>The player clicks on the monster once, and does nothing else.</summary>
        Stands,
        /// <summary>
        /// Auto battle fights alone, and the Dodger is not asked to look.
        /// </summary>
        Auto,

        /// <summary>The player leaves the marked areas by hand; auto play only attacks.</summary>
        Rolls,
    }

    /// <summary>How the hero restores his health.</summary>
    enum Drinks
    {
        Nothing,
        /// <summary>
        /// Potions are drunk automatically with the rate set to 0.5; Nothing sets it to 0.
        /// </summary>
        InTime,
    }

    /// <summary>
    /// Left and Lowest are shares of full health from 0 to 1. Won means that the foes died, so a
    /// fight that runs out of time counts as lost even if the hero lives.
    /// </summary>
    readonly record struct Outcome(double Seconds, float Left, float Lowest, bool Won);

    const float LongestFight = 240;
    static readonly Vector3 Meadow = new(356, 0, 312);
    /// <summary>
    /// Must stay above Levels and Fights: static fields are initialised in the order of the text,
    /// and both read it.
    /// </summary>
    internal static readonly bool IsLong = Environment.GetEnvironmentVariable("VANDOR_TEST_LONG") == "1";
    /// <summary>
    /// Must rise, because Grow can add levels but not take them away.
    /// </summary>
    static readonly int[] Levels = IsLong ? [3, 6, 10, 15, 20] : [10];

    /// <summary>The kind of monster, its levels above the hero's, and the number of fights for each way to fight.</summary>
    static readonly (Foe Foe, int Above, int Times)[] Fights = IsLong
        ? [(Foe.Even, 0, 5), (Foe.Elite, 0, 2), (Foe.Boss, 0, 2), (Foe.Boss, 3, 2)]
        : [(Foe.Even, 0, 10), (Foe.Boss, 0, 2)];

    public static TheoryData<int> Heroes => IsLong ? [1, 2, 3, 4] : [1];

    [Theory, MemberData(nameof(Heroes))]
    public void MarkedAttacksAreDangerousToHeroesWhoStayInside(int hero)
    {
        using var game = new Game();
        game.SpareLine("A delay of a fifth of a second is too long for dodging attacks.");
        game.Enter("Ash", hero);
        Clear(game);
        var (table, all, marked) = (new StringBuilder(), new List<(Foe Foe, int Above, Way Way, Outcome End)>(), new List<float>());
        foreach (var level in Levels)
        {
            Grow(game, level);
            // No boss is meant for heroes of level 3.
            var hasBosses = level > 3;
            // Costs leaves the hero wounded, which does no harm because Fight restores him first.
            if (hasBosses)
                marked.AddRange(Costs(game, level));
            foreach (var (foe, above, times) in Fights.Where(fight => hasBosses || fight.Foe != Foe.Boss))
            {
                table.Append($"level {level, 2} {foe, -5} {(above > 0 ? $"+{above}" : "  ")}");
                foreach (var way in Enum.GetValues<Way>())
                {
                    // The list is needed: the results are read several times below, and a lazy
                    // sequence would fight again for each reading.
                    var ends = Enumerable.Range(0, times).Select(_ => Fight(game, foe, level + above, way)).ToList();
                    all.AddRange(ends.Select(end => (foe, above, way, end)));
                    table.Append($" | {way, -6} left {ends.Average(static end => end.Left), 4:0%}");
                    table.Append($" worst {ends.Min(static end => end.Lowest), 4:0%} {ends.Average(static end => end.Seconds), 5:0.0} s");
                    table.Append($" fell {ends.Count(static end => !end.Won)} of {times}");
                }
                table.AppendLine();
            }
        }
        table.AppendLine($"marked blows cost {string.Join(' ', marked.Select(static cost => $"{cost:0%}"))}");
        Write($"class{hero}.txt", table);

        // Averages over the tested levels together. It throws if no fight matches, so it may only
        // be asked for combinations that were fought.
        double Average(Foe foe, int above, Way way, Func<Outcome, double> of) =>
            all.Where(one => (one.Foe, one.Above, one.Way) == (foe, above, way)).Average(one => of(one.End));
        double Won(Foe foe, int above, Way way) => Average(foe, above, way, static end => end.Won ? 1 : 0);
        double Lowest(int above, Way way) => Average(Foe.Boss, above, way, static end => end.Lowest);
        var cost = 1 - Average(Foe.Even, 0, Way.Stands, static end => end.Left);
        // In the short run, 10 even fights must all be won to exceed 0.95, and both boss fights to
        // reach 0.75. The long run has 25 even fights and may lose one (0.96), and 8 boss fights
        // of which it may lose two. Bosses three levels above are fought only in the long run, so
        // IsLong has to be tested before their averages are asked for.
        Assert.True(
            cost is > 0.06f and < 0.4f
                && marked.TrueForAll(static blow => blow is > 0.06f and < 0.35f)
                && Won(Foe.Even, 0, Way.Auto) > 0.95
                && Won(Foe.Boss, 0, Way.Auto) >= 0.75
                && Lowest(0, Way.Rolls) > Lowest(0, Way.Auto)
                && (!IsLong || Lowest(3, Way.Rolls) > Lowest(3, Way.Auto) && Won(Foe.Boss, 3, Way.Rolls) >= Won(Foe.Boss, 3, Way.Auto)),
            $"{cost:0%}\n{table}"
        );
    }

    /// <summary>Wolves come in packs of three, and the next pack attacks before the hero has recovered.</summary>
    [Theory, MemberData(nameof(Hunted))]
    public void PotionsGiveAChanceAgainstThreeWolves(int hero)
    {
        const int packs = 5;
        using var game = new Game();
        game.Enter("Ash", hero);
        Clear(game);
        var (table, felled) = (new StringBuilder(), new List<(Drinks Drinks, int Packs)>());
        foreach (var level in Levels)
        {
            Grow(game, level);
            table.Append($"level {level, 2} health {game.Hero().MaxHealth, 5:0}");
            foreach (var drinks in Enum.GetValues<Drinks>())
            {
                // This is a static setting of the client, so it holds for the following fights
                // until the next kind of drinking sets it again.
                SettingUIOptions._hpPotionAutoRate = drinks == Drinks.InTime ? 0.5f : 0;
                var (potions, ends) = (Potions(), new List<Outcome>());
                for (var time = 0; time < (IsLong ? 3 : 2); time++)
                {
                    // Rest comes once before a series of packs. The packs then go straight to
                    // Meet, so wounds and used skills carry over from one to the next.
                    Rest(game);
                    var pack = 0;
                    // Counts the packs beaten: losing the first gives 0, losing the third gives 2,
                    // and the fifth victory ends the series with 5.
                    do ends.Add(Meet(game, Foe.Even, level, Way.Auto, wolves: 3));
                    while (ends[^1].Won && ++pack < packs);
                    felled.Add((drinks, pack));
                    table.Append($"{(time == 0 ? $" | {drinks, -7} packs" : ",")} {pack}");
                }
                table.Append(
                    $" left {string.Join(' ', ends.Select(static end => $"{end.Left:0%}"))}, {ends.Average(static end => end.Seconds):0.0} s a pack, {potions - Potions()} potions"
                );
            }
            table.AppendLine();
        }
        Write($"threes{hero}.txt", table);
        double Felled(Drinks drinks) => felled.Where(one => one.Drinks == drinks).Average(static one => one.Packs);
        // In the short run there are two series for each kind of drinking, so an average above 4
        // needs at least 9 of 10 packs.
        Assert.True(Felled(Drinks.InTime) > 4 && Felled(Drinks.Nothing) < Felled(Drinks.InTime), table.ToString());

        // Adds up both kinds of potion, because Grow gives 20001 below level 10 and 20011 from
        // there on. The difference between two calls is the number drunk.
        static long Potions() =>
            ConstItem.GetCurrentItemList().Where(static item => item.item_id is 20001 or 20011).Sum(static item => item.amount);
    }

    /// <summary>The short run tests only the class with the least health.</summary>
    public static TheoryData<int> Hunted => IsLong ? [1, 2, 3, 4] : [2];

    /// <summary>
    /// Creates the folder if it is missing, and replaces a file of the same name.
    /// </summary>
    internal static void Write(string name, StringBuilder table) =>
        File.WriteAllText(
            Path.Combine(Directory.CreateDirectory(Path.Combine(Sources.FindUp("out/content"), "../fights")).FullName, name),
            table.ToString()
        );

    /// <summary>The share of the hero's health that each marked attack of a boss takes if he stays inside.</summary>
    static float[] Costs(Game game, int level) =>
        game.Server.Loop.Ask(() =>
        {
            // The foe is never added to the zone's monsters; it only serves as the source of the
            // blows. All the blows land within one call on the server's loop, so no frame passes
            // between them.
            var (player, tables) = (game.Hero(), game.Server.Game.Tables);
            var foe = new Monster
            {
                Row = Make(tables, Foe.Boss, level),
                Zone = player.Zone,
                Spawn = new(),
                Health = 1,
            };
            // Skills with a StanceIndex above 0 are the marked ones, and the first ability of each
            // is measured. The average of 40 blows evens out differences between them. ToArray
            // makes the blows land here, on the server's loop, and not later in the test.
            return tables
                .EntityMonsterSkillTable.TryGetDataListById(foe.Row.EntityID)!
                .Where(static feat => feat.StanceIndex > 0)
                .Select(feat => (feat.SkillID, tables.SkillActiveAbilityTable.TryGetDataListById(feat.SkillID)![0].AbilityID))
                .Select(mark => Enumerable.Range(0, 40).Average(_ => Cost(mark.SkillID, mark.AbilityID)))
                .ToArray();

            // Starts from full health for each blow, so that the results are independent: 800 left
            // of 1000 gives a cost of 0.2.
            float Cost(int skill, int ability)
            {
                (player.Health, player.Cast) = (player.MaxHealth, default);
                game.Server.Game.Of<Feats>().Land(player.Zone, foe, skill, ability, player.Position, 6);
                return 1 - player.Health / player.MaxHealth;
            }
        });

    /// <summary>Removes all monsters except the opponent.</summary>
    static void Clear(Game game)
    {
        game.Server.Loop.Do(() =>
        {
            var zone = game.Hero().Zone;
            // The infinite BackAt keeps them from coming back during the measurements. The
            // server's values are set directly, so the client has to be told of the deaths by
            // packet.
            foreach (var monster in zone.Monsters)
            {
                (monster.Health, monster.BackAt) = (0, double.PositiveInfinity);
                zone.Tell(new PACKET_NTF_OBJECT_DEAD { object_id = monster.ObjectId, killer_object_id = monster.ObjectId });
            }
        });
        game.Settle(6);
    }

    /// <summary>Raises the hero to this level, with the rewards of the story and equipment from the smith.</summary>
    internal static void Grow(Game game, int level)
    {
        var (server, player) = (game.Server.Game, game.Hero());
        var tables = server.Tables;
        // Each reward is given once: the best of several copies would have better options than a player's.
        var before = player.Character.Level;
        game.Server.Loop.Do(() =>
        {
            // Grants what the current level requires and looks again, so it climbs by the level
            // table and does nothing if the hero is already there.
            while (player.Character.Level < level)
                server.Of<Levels>().GainExperience(player, tables.PlayerCharacterLevelTable.TryGetData(player.Character.Level)!.RequireExp);
            // The item number combines class and tier, and the tier stops at 3: class 2 at level
            // 10 gets 10000 + 200 + 3 = 10203, and at level 20 still 10203.
            server
                .Of<Belongings>()
                .Give(player, [(10000 + player.Character.Class * 100 + Math.Min(3, 1 + level / 5), 1), (level < 10 ? 20001 : 20011, 20)]);
            // Takes the quests from just above the previous call's limit up to two levels below
            // the new one. Growing from 6 to 10 covers quest levels 5 to 8, and the next step to
            // 15 covers 9 to 13. A treasure box of type 1 is replaced by its contents.
            var rewards = tables
                .QuestTable.arrayData.Where(quest => quest.QuestType == 1 && quest.QuestLevel <= level - 2 && quest.QuestLevel > before - 2)
                .SelectMany(quest =>
                    tables.ItemTreasureBoxTable.TryGetData(quest.RewardItemID) is { TreasureBoxType: 1 }
                        ? tables.ItemTreasureBoxRewardTable.TryGetDataListById(quest.RewardItemID)!.Select(static row => row.RewardItemID)
                        : [quest.RewardItemID]
                );
            foreach (var reward in rewards)
                if (tables.ItemEquipmentTable.TryGetData(reward) is { EquipmentType: > 1 })
                    server.Of<Belongings>().Give(player, [(reward, 1)]);
        });
        // The new items must reach the client before Dress looks for them.
        game.Settle(1);
        Dress(game);
    }

    /// <summary>Equips the best items and puts the potion on its button.</summary>
    static void Dress(Game game)
    {
        // An empty symboliclink_info_list means that the item is not attached yet, so later calls
        // leave the potion where it is.
        if (ConstItem.GetItemInfoByItemId(20011) is { symboliclink_info_list.Count: 0 } potion)
            GamePacket.instance.SendReq_AttachConsumptionItem(potion.serial_number);
        // Each pass wears one item and waits for the answer, because the next comparison depends
        // on what is worn by then. Without the wait, the same item would be found again.
        while (
            ConstItem.GetCurrentItemList().Find(item => item.symboliclink_info_list.Count == 0 && ConstItem.IsBetterThanWorn(item))
                is { } better
        )
        {
            GamePacket.instance.SendReq_AttachEquipmentItem(better.serial_number);
            game.Settle(0.3);
        }
    }

    /// <summary>Creates a monster of exactly this level. Its values are those of the nearest monster of this kind, scaled by the difference
    /// between ordinary monsters of the two levels.</summary>
    static TData_EntityMonster Make(GameTables tables, Foe kind, int level, bool isWolf = false)
    {
        var foes = tables.EntityMonsterTable.arrayData.Where(static row => row is { LootID: > 2, IsStructure: 0 }).ToList();
        // Wolves are the two listed kinds. A row of the wanted grade must exist, since its values
        // are copied below.
        var near = foes.Where(row => row.MonsterGradeType == (int)kind && (!isWolf || row.EntityID is 1003 or 1012))
            .MinBy(row => Math.Abs(row.Level - level));
        // A new object is filled, so the shared table row stays unchanged.
        var made = new TData_EntityMonster();
        // Only damage and health are scaled. If a boss has 500 health, and ordinary monsters have
        // 200 at its level and 300 at the wanted one, the result is 500 * 300 / 200 = 750.
        foreach (var column in typeof(TData_EntityMonster).GetProperties().Where(static column => column.CanWrite))
            column.SetValue(
                made,
                column.Name is "MinDamage" or "MaxDamage" or "MaxHP"
                    ? (int)((int)column.GetValue(near) * Plain(column, level) / Plain(column, near.Level))
                    : column.GetValue(near)
            );
        // The hero must not gain levels or items while he is measured.
        (made.Level, made.RewardExp, made.LootID) = (level, 0, 0);
        return made;

        // Draws a line through the nearest ordinary monster and the nearest one of another level,
        // and reads it at the wanted level, even beyond the two. With 100 at level 8 and 160 at
        // level 11, level 10 gives 100 + 60 * 2 / 3 = 140. At least two levels must exist, or
        // there is no line.
        double Plain(PropertyInfo column, int at)
        {
            var plain = foes.Where(static row => row.MonsterGradeType == 1).OrderBy(row => Math.Abs(row.Level - at)).ToList();
            var (one, other) = (plain[0], plain.Find(row => row.Level != plain[0].Level));
            // Damage is divided by the attack delay, so that slow, heavy hitters compare fairly
            // with quick ones.
            double Of(TData_EntityMonster row) => (int)column.GetValue(row) / (column.Name == "MaxHP" ? 1 : (double)row.AttackDelay);
            return Of(one) + (Of(other) - Of(one)) * (at - one.Level) / (other.Level - one.Level);
        }
    }

    /// <summary>Fights one monster, or several wolves.</summary>
    static Outcome Fight(Game game, Foe kind, int level, Way way, int wolves = 0)
    {
        Rest(game);
        return Meet(game, kind, level, way, wolves);
    }

    /// <summary>Restores the hero completely, with all skills ready and no monster attacking him.</summary>
    static void Rest(Game game)
    {
        var player = game.Hero();
        // Auto battle goes off first, so that the hero doesn't start or continue a fight while he
        // is being restored.
        AutoPlayMgr.instance._autoBtnMgr.OnClick_AutoBattle(false);
        game.Settle(1);
        // PlayOn presses the button of the revival window, so a hero who fell in the last fight
        // gets up here.
        game.Until(
            () =>
            {
                var isUp = ConstUtil.GetCurrentPlayer().Is(out var him) && !him.IsDead();
                // The server may have restored his health at the moment of his death.
                if (!isUp)
                {
                    game.Server.Loop.Ask(() => player.Health = 0);
                    Game.PlayOn();
                }
                return isUp;
            },
            "he is up"
        );
        var me = ConstUtil.GetCurrentPlayer();
        me.SetEntityPosImmediately(ConstUtil.GetNavPos(Meadow));
        // Lasting damage from the previous fight must not kill him now.
        game.Server.Loop.Ask(() => (player.Position, player.Health) = (me.Pos, player.MaxHealth));
        game.Settle(4);
        // Restores him a second time, because the wait may have cost health. Clearing ReadyAt
        // makes the skills usable at once.
        game.Server.Loop.Do(() =>
        {
            (player.Health, player.Mana, player.Rage) = (player.MaxHealth, player.MaxMana, 0);
            player.ReadyAt.Clear();
        });
    }

    static Outcome Meet(Game game, Foe kind, int level, Way way, int wolves = 0)
    {
        var (server, player) = (game.Server.Game, game.Hero());
        // The monsters share one row and stand 8 units to the side, 2 apart: three wolves have
        // offsets of 0, 2 and 4. With no wolves asked for, one monster of the given kind comes.
        var foes = game.Server.Loop.Ask(() =>
        {
            var row = Make(server.Tables, kind, level, wolves > 0);
            var skills = server.Tables.EntityMonsterSkillTable.TryGetDataListById(row.EntityID);
            Monster[] come =
            [
                .. Enumerable
                    .Range(0, Math.Max(1, wolves))
                    .Select(place => new Monster
                    {
                        Row = row,
                        Zone = player.Zone,
                        Spawn = new()
                        {
                            DisposeID = 9999,
                            Position = player.Position + new Vector3(-8, 0, place * 2),
                            SpawnInterval = 100000,
                        },
                        MaxHealth = row.MaxHP,
                        Skill = skills.Find(skill => skill.StanceIndex == 0).SkillID,
                        Feats = [.. skills.Where(skill => skill.StanceIndex > 0)],
                    }),
            ];
            player.Zone.Monsters.AddRange(come);
            return come;
        });
        // The client must know the foes before they attack and before the clock starts, or the
        // hero could be struck by something he can't target yet.
        game.Until(() => foes.All(static foe => NetObjectMgr.instance.GetAIEntityByObjectId(foe.ObjectId) != null), "the foes");
        game.Server.Loop.Do(() =>
        {
            foreach (var foe in foes)
                foe.Target = player;
        });
        var (eyes, start, lowest) = (new Dodger(game), Clock.Time, 1f);
        // Dead foes, a dead hero or the time limit end the fight, and only the first counts as
        // won.
        while (!foes.All(static foe => foe.Dead) && !player.Dead && Clock.Time - start < LongestFight)
        {
            if (way == Way.Stands)
            {
                // The order to attack is given again only when the client is no longer in an auto
                // mode, and only while it still has the foe.
                if (!AutoPlayMgr.instance.IsAutoMode() && NetObjectMgr.instance.GetAIEntityByObjectId(foes[0].ObjectId).Is(out var foe))
                {
                    AutoPlayUtil.instance.SetAttackTargetEntity(foe, eAutoTargetType.TouchFocus);
                    AutoPlayMgr.instance.SetRepeatNormalAttackMode(player.Character.Class * 100, foe);
                }
            }
            else if (!AutoPlayMgr.instance._autoBtnMgr.IsAutoBattle())
                AutoPlayMgr.instance._autoBtnMgr.OnClick_AutoBattle(true);
            // Auto battle was switched on above for this way too; the Dodger is an addition to it.
            if (way == Way.Rolls)
            {
                eyes.Look();
                // A hero who always rolls away leads the foe so far from home that it would go back there and heal.
                foreach (var foe in foes)
                    foe.Home = foe.Position;
            }
            Frames.Step();
            // Sampled once a frame, after client and server have both moved on.
            lowest = Math.Min(lowest, player.Health / player.MaxHealth);
        }
        eyes.Rest();
        // Must be taken before the foes are removed.
        var outcome = new Outcome(Clock.Time - start, player.Health / player.MaxHealth, lowest, foes.All(static foe => foe.Dead));
        // Survivors of a lost or timed-out fight would otherwise join the next one.
        game.Server.Loop.Do(() =>
        {
            foreach (var foe in foes)
            {
                player.Zone.Monsters.Remove(foe);
                player.Zone.Tell(new PACKET_NTF_OBJECT_DEAD { object_id = foe.ObjectId, killer_object_id = foe.ObjectId });
            }
        });
        return outcome;
    }
}
