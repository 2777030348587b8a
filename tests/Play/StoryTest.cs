/*
 * Runs a whole game on the game clock and checks that a hero gets through the story at a
 * reasonable pace. Each pass of the loop advances one frame, waits as long as a reader would need,
 * lets the game play on, and then compares the hero's state with the previous pass. Changes of
 * quest or level become rows of a diary, which is both the report on disk and the message of
 * failing assertions. An environment variable chooses between a short run with one hero and long
 * runs with four.
 */
using System.Text;
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

/// <summary>Plays the story like a player who reads the texts and leaves the fighting to auto play. Some runs avoid marked attacks from the
/// start, the others only after a monster has killed the hero. The results are written to out/pace.</summary>
public class StoryTest
{
    const double LettersASecond = 22,
        SecondsOfRest = 1.2;

    static readonly bool IsLong = Environment.GetEnvironmentVariable("VANDOR_TEST_LONG") == "1";

    public static TheoryData<int, bool> Heroes =>
        IsLong
            ? new()
            {
                { 1, true },
                { 2, false },
                { 3, false },
                { 4, true },
            }
            : new() { { 2, false } };

    static long Amount(params int[] items) => items.Sum(item => ConstItem.GetItemAmount(item, true, true, true, 0));

    [Theory, MemberData(nameof(Heroes))]
    public void EveryClassCompletesTheStory(int hero, bool attentive)
    {
        using var game = new Game();
        game.Enter("Ash", hero);
        var (eyes, diary, start) = (new Dodger(game), new StringBuilder(), Clock.Time);
        var (level, quest, deaths, beaten, dead, lowest, levelTen) = (1, 0, 0, 0, false, 1f, 0.0);
        var (words, readUntil, reached, moved) = ("", 0.0, (0, 0, 0), 0.0);
        // Baselines for the running totals. Each pass adds only drops in potions and rises in
        // gold, so going from 10 potions to 8 adds 2 to drunk, while buying potions or spending
        // gold subtracts nothing.
        var (potions, gold, drunk, earned) = (Amount(20001, 20011), ConstItem.GetGold(), 0L, 0L);
        var moves = new MovementCheck(game);
        double Minutes() => (Clock.Time - start) / 60;
        while (Minutes() < (IsLong ? 90 : 4) && ConstQuest.GetMainQuestProgressInfo() is { quest_id: not 0 } main)
        {
            Frames.Step();
            moves.Look();
            var now =
                PopupDialog.IsOpen ? Game.Text("PopupDialog/txt_dailog")
                : PopupQuestComplete.IsOpen ? "A look at the reward, and at what comes next."
                : "";
            // The wait restarts only when the text changes. A text of 44 letters holds play for 44
            // / 22 + 1.2 = 3.2 seconds, and closing a window, which makes the text empty, still
            // costs 1.2.
            if (now != words)
                (words, readUntil) = (now, Clock.Time + now.Length / LettersASecond + SecondsOfRest);
            if (Clock.Time >= readUntil)
                Game.PlayOn();
            // Since beaten holds the quest of the latest death, an inattentive hero stops dodging
            // once the quest changes.
            if (attentive || beaten == main.quest_id)
                eyes.Look();

            var stands = (main.quest_id, main.quest_objective_index, main.quest_objective_value);
            if (stands != reached)
                (reached, moved) = (stands, Minutes());
            Assert.True(Minutes() - moved < 8, $"stuck at {reached}\n{diary}{string.Join('\n', game.Lines.All.TakeLast(25))}");
            if (GetCurrentPlayer() == null)
                continue;
            // Compares with the previous pass, so a death counts once however many frames the hero
            // lies dead; dead must be updated afterwards.
            if (GetCurrentPlayer().IsDead() && !dead)
                (deaths, beaten) = (deaths + 1, main.quest_id);
            dead = GetCurrentPlayer().IsDead();
            if (!dead && GetCurrentPlayer()._hpMax > 0)
                lowest = Math.Min(lowest, (float)GetCurrentPlayer()._hpCur / GetCurrentPlayer()._hpMax);
            (drunk, earned) = (drunk + Math.Max(0, potions - Amount(20001, 20011)), earned + Math.Max(0, ConstItem.GetGold() - gold));
            (potions, gold) = (Amount(20001, 20011), ConstItem.GetGold());
            if (main.quest_id == quest && GetCurrentLevel() == level)
                continue;
            (quest, level) = (main.quest_id, GetCurrentLevel());
            // Zero means level ten was not reached, which also fails the lower bound of 14 minutes
            // at the end.
            if (level >= 10 && levelTen == 0)
                levelTen = Minutes();
            var gear = string.Join(' ', ConstItem.GetCurrentEquipItemList().Select(item => item.item_id).Where(item => item != 0).Order());
            diary.AppendLine(
                $"{Minutes(), 5:0.0} min  quest {quest, 2}  level {level, 2}  fallen {deaths}  lowest health {lowest, 4:0%}  drunk {drunk}, left {potions}  gold earned {earned}  {gear}"
            );
            lowest = 1;
        }
        // Written before the closing assertions so that the report survives when they fail.
        File.WriteAllText(
            Path.Combine(Directory.CreateDirectory(Path.Combine(Sources.FindUp("out/content"), "../pace")).FullName, $"class{hero}.txt"),
            $"{diary}{Minutes(), 5:0.0} min  the end\n"
        );
        Assert.Empty(game.Lines.Errors);
        Assert.True(level >= 2, diary.ToString());
        if (!IsLong)
            return;
        // Heroes must get the levels that they need from the story alone, but not too fast. Bosses should be dangerous, but not hopeless.
        Assert.True(
            ConstQuest.GetMainQuestProgressInfo() is null or { quest_id: 0 } && levelTen is > 14 and < 35 && deaths <= 12,
            diary.ToString()
        );
    }
}
