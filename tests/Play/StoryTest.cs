using System.Diagnostics;
using System.Text;
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

/// <summary>The story as somebody plays it who reads what he is told and leaves the fighting to his hero; out/pace keeps how he fared.</summary>
public class StoryTest
{
    const float LettersASecond = 22, SecondsOfRest = 1.2f;

    static BasePlayer Me => ConstUtil.GetCurrentPlayer();
    static long Amount(int item) => ConstItem.GetItemAmount(item, true, true, true, 0);

    [Theory, InlineData(1), InlineData(2), InlineData(3), InlineData(4)]
    public void EveryClassComesThrough(int hero)
    {
        if (Environment.GetEnvironmentVariable("VANDOR_TEST_LONG") != "1") return;
        var most = double.Parse(Environment.GetEnvironmentVariable("VANDOR_PACE_MINUTES") ?? "100");
        using var game = new Game();
        game.Create("Ash", hero);
        if (Environment.GetEnvironmentVariable("VANDOR_PACE_FROM")?.Split(',') is { } from) Begin(game, int.Parse(from[0]), int.Parse(from[1]), int.Parse(from[2]));
        game.Until(() => Globals.isEnteredZone, "the first zone", 30);
        var player = game.Server.Loop.Ask(() => game.Server.Game.Wire.Sessions.Select(session => session.Owner).OfType<Player>().Single(player => player.Character != null));
        var (lines, name) = (new StringBuilder(), $"class{hero}{Environment.GetEnvironmentVariable("VANDOR_PACE_FROM")}.txt");
        var folder = Directory.CreateDirectory(Path.Combine(Game.FindUp("out/content"), "../pace")).FullName;
        void Tell(string line) { lines.AppendLine(line); File.WriteAllText(Path.Combine(folder, name), lines.ToString()); }

        game.Server.Loop.SetSpeed(0);
        var (start, real) = (Clock.Time, Stopwatch.StartNew());
        var (level, quest, deaths, dead, lowest) = (1, 0, 0, false, 1f);
        var (health, mana, drunkHealth, drunkMana, gold, earned, spent) = (Amount(20001) + Amount(20011), Amount(20002) + Amount(20012), 0L, 0L, ConstItem.GetGold(), 0L, 0L);
        var (readUntil, words, moved, reached) = (0.0, "", 0.0, (0, 0, 0));
        double Minutes() => (Clock.Time - start) / 60;
        while (Minutes() < most && ConstQuest.GetMainQuestProgressInfo() is { quest_id: not 0 })
        {
            // Both clocks go step by step, however busy this machine is.
            Runtime.Step(1 / 30f);
            game.Server.Loop.Advance(1 / 30.0);
            var now = PopupDialog.IsOpen ? Game.Text("PopupDialog/txt_dailog") : PopupQuestComplete.IsOpen ? "A look at the reward, and at what comes next." : "";
            if (now != words) (words, readUntil) = (now, Clock.Time + now.Length / LettersASecond + SecondsOfRest);
            if (Clock.Time >= readUntil) Game.PlayOn();
            if (ConstQuest.GetMainQuestProgressInfo() is { } main && (main.quest_id, main.quest_objective_index, main.quest_objective_value) is var now2 && now2 != reached) (reached, moved) = (now2, Minutes());
            Assert.True(Minutes() - moved < 8, $"stuck at {reached}, {(Me == null ? default : Me.Pos)} {AutoPlayMgr.instance.autoMode}, server {player.Position} {player.Health} {player.Character.Quest} {player.Character.Objective} {player.Character.QuestState}, dialog {PopupDialog.IsOpen} '{words}', {string.Join('\n', game.Lines.All.TakeLast(25))}");
            if (Me == null) continue;
            if (Me.IsDead() && !dead) { deaths++; Tell($"        fell at {Minutes():0.0}, quest {ConstQuest.GetProgressMainQuestId()}, level {ConstUtil.GetCurrentLevel()}"); }
            dead = Me.IsDead();
            if (!dead && Me._hpMax > 0) lowest = Math.Min(lowest, (float)Me._hpCur / Me._hpMax);
            var (nowHealth, nowMana, nowGold) = (Amount(20001) + Amount(20011), Amount(20002) + Amount(20012), ConstItem.GetGold());
            (drunkHealth, drunkMana) = (drunkHealth + Math.Max(0, health - nowHealth), drunkMana + Math.Max(0, mana - nowMana));
            (earned, spent) = (earned + Math.Max(0, nowGold - gold), spent + Math.Max(0, gold - nowGold));
            (health, mana, gold) = (nowHealth, nowMana, nowGold);
            if (ConstQuest.GetProgressMainQuestId() != quest)
            {
                quest = ConstQuest.GetProgressMainQuestId();
                Tell($"    quest {quest,2} at {Minutes(),5:0.0}  level {ConstUtil.GetCurrentLevel(),2} {100 * player.Character.Experience / Math.Max(1, GExcelTableMgr.PlayerCharacterLevelTable.GetData(ConstUtil.GetCurrentLevel()).RequireExp),3}%  lowest health {lowest:0%}  potions {drunkHealth}+{drunkMana}");
                lowest = 1;
            }
            if (ConstUtil.GetCurrentLevel() == level) continue;
            level = ConstUtil.GetCurrentLevel();
            var gear = string.Join(" ", ConstItem.GetCurrentEquipItemList().Where(item => item.item_id != 0).Select(item => item.item_id));
            Tell($"level {level,2} at {Minutes(),5:0.0} min  deaths {deaths}  drunk {drunkHealth}+{drunkMana} left {health}+{mana}  gold +{earned} -{spent}  {gear}  (x{(Clock.Time - start) / real.Elapsed.TotalSeconds:0})");
        }
        Tell($"end at {Minutes():0.0} min, level {ConstUtil.GetCurrentLevel()}, quest {ConstQuest.GetProgressMainQuestId()}, deaths {deaths}, drunk {drunkHealth}+{drunkMana}, gold +{earned} -{spent}, {game.Lines.Errors.Count()} errors");
        game.Server.Loop.SetSpeed(1);
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>Somebody who has come so far already, in gear of that tier.</summary>
    static void Begin(Game game, int quest, int level, int tier)
    {
        game.Until(() => game.Server.Accounts.Characters.Any(), "the hero's birth", 30);
        game.Server.Loop.Ask(() =>
        {
            var (hero, tables) = (game.Server.Accounts.Characters.Single(), game.Server.Game.Tables);
            (hero.Quest, hero.Level) = (quest, level);
            foreach (var row in tables.ClassSkillTable.arrayData)
                if (row.ClassID == hero.Class && row.LearnSkillLevel <= level && hero.Skills.TryAdd(row.SkillID, 1)) hero.Slots[row.SkillID % 100 + 1] = row.SkillID;
            for (var done = 1; done < quest; done++) hero.CompletedQuests[done] = 1;
            hero.Items.RemoveAll(item => item.Slot == 1 && item.Item < 20000);
            foreach (var (kind, item) in (ReadOnlySpan<(int, int)>)[(1, 10000 + hero.Class * 100 + tier), (2, 11200 + tier), (3, 11300 + tier), (4, 11400 + tier), (5, 11500 + tier)])
                hero.Items.Add(new HeldItem { Serial = game.Server.Accounts.NewId(), Item = item, Amount = 1, Slot = kind });
            return true;
        });
    }
}
