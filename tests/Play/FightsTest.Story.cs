/*
 * Takes one hero through the bosses in Great within a single game, so his level, equipment and
 * quest progress carry over from boss to boss. ComeAsFarAs completes the quests before each boss,
 * the hero is then placed near it on both client and server, and auto play fights until Sought
 * reports another target or he dies. The entries must stay in story order, because quests are only
 * completed forwards.
 */
using System.Numerics;
using System.Text;
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

// Fights against the story's bosses in their own places, with all the monsters that help them.
public partial class FightsTest
{
    /// <summary>The quest, its boss, the zone, and a position a little way before the boss.</summary>
    static readonly (int Quest, int Foe, int Zone, Vector3 Place)[] Great =
    [
        (12, 1010, 10, new(222, 0, 362)),
        (13, 1005, 10, new(376, 0, 376)),
        (23, 1008, 20, new(300, 0, 366)),
    ];

    [Theory, InlineData(1), InlineData(2), InlineData(3), InlineData(4)]
    public void AutoPlayDefeatsTheStoryBosses(int hero)
    {
        using var game = new Game();
        game.SpareLine("A delay of a fifth of a second is too long for dodging attacks.");
        game.Enter("Ash", hero);
        var (player, table) = (game.Hero(), new StringBuilder());
        foreach (var (quest, foe, zone, place) in Great)
        {
            ComeAsFarAs(game, quest, foe);
            // Quests 12 and 13 share zone 10, so a move is needed only when the hero is elsewhere.
            // The client must arrive before he is placed, or the position would be set in the old
            // zone.
            if (GetCurrentZoneID() != zone)
            {
                game.Server.Loop.Do(() =>
                {
                    game.Server.Game.Of<Zones>().MoveTo(player, zone, 0);
                });
                game.Arrive(zone);
            }
            ConstUtil.GetCurrentPlayer().SetEntityPosImmediately(ConstUtil.GetNavPos(place));
            var here = ConstUtil.GetCurrentPlayer().Pos;
            // The server gets the position that the client ended up with, so both agree where the
            // fight begins.
            game.Server.Loop.Ask(() => (player.Position, player.Health) = (here, player.MaxHealth));
            var (level, start, lowest) = (player.Character!.Level, Clock.Time, 1f);
            game.Until(
                () =>
                {
                    Game.PlayOn();
                    lowest = Math.Min(lowest, player.Health / player.MaxHealth);
                    return player.Dead || Sought(game) != foe;
                },
                "the end of one of them"
            );
            table.AppendLine($"{foe} level {level, 2} health {player.MaxHealth, 5:0} {Clock.Time - start, 4:0} s worst {lowest, 4:0%}");
            // Written before the assertions, so the table survives a failure.
            Write($"story{hero}.txt", table);
            Assert.False(player.Dead, table.ToString());
            // Called monsters die with their boss. Otherwise they would strike the hero in the cutscene that follows.
            Assert.DoesNotContain(
                game.Server.Loop.Ask(() => player.Zone!.Monsters.FindAll(static monster => !monster.Dead)),
                static monster => monster.Row.EntityID is 1019 or 1020
            );
        }
    }

    /// <summary>
    /// Without a current objective this gives 0, which is no boss's number and therefore also ends
    /// the fight.
    /// </summary>
    static int Sought(Game game) =>
        game.Server.Loop.Ask(() => game.Server.Game.Of<Quests>().ObjectiveOf(game.Hero().Character!)?.ParameterValue2 ?? 0);

    /// <summary>Completes the story up to this quest, with all its rewards.</summary>
    static void ComeAsFarAs(Game game, int quest, int foe)
    {
        var (server, player, character) = (game.Server.Game, game.Hero(), game.Hero().Character!);
        // Only an exact match ends the loop, so the wanted quest must not lie behind the hero.
        while (character.Quest != quest)
        {
            var done = character.Quest;
            game.Server.Loop.Do(() =>
            {
                character.QuestState = QUEST_PROGRESS_TYPE.FINISHED;
                // Skipped kills still pay: an objective of 10 monsters worth 30 each gives 300
                // experience.
                foreach (var row in server.Tables.QuestObjectiveTable.arrayData)
                    if (row.QuestID == done && row.QuestObjectiveType == (int)ObjectiveKind.Kill)
                        server
                            .Of<Levels>()
                            .GainExperience(
                                player,
                                row.ObjectiveValue * server.Tables.EntityMonsterTable.TryGetData(row.ParameterValue2)!.RewardExp
                            );
            });
            QuestFollow.SendQuestComplete(done, QUEST_CATEGORY.MAIN, false);
            game.Until(() => ConstQuest.GetMainQuestProgressInfo().quest_id != done, "the next quest", 5);
        }
        QuestFollow.SendQuestAccept(quest, QUEST_CATEGORY.MAIN);
        game.Until(() => character.QuestState == QUEST_PROGRESS_TYPE.WORK, "the quest", 5);
        game.Server.Loop.Do(() =>
        {
            // Skips the objectives before the boss on the server alone, which is why the client is
            // sent the new progress afterwards. The quest must have an objective for this foe.
            while (server.Of<Quests>().ObjectiveOf(character)!.ParameterValue2 != foe)
                character.Objective++;
            player.Tell(new PACKET_ACK_PROGRESS_QUEST { quest_progress_info = server.Of<Quests>().ProgressOf(character) });
        });
        // Dress reads the client's item list, so the rewards need time to get there.
        game.Settle(1);
        Dress(game);
    }
}
