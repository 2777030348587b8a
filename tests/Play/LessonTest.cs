/*
 * Plays the lessons through the client's windows against a local server, checking that none gets
 * stuck or ends early. Prepare, called through the Born option, finds the lesson's quest in the
 * tables and gives the new hero the progress that leads up to it. The test then pays out the
 * rewards of the finished quests, triggers the lesson by a counted kill or a completed quest, and
 * taps through its rows in the step table. Prepare hands over quest and step through captured
 * locals, so they may be read only after Enter.
 */
using Vandor.GameData;
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

/// <summary>Plays every lesson where its quest starts it, with what a hero has by then.</summary>
public class LessonTest
{
    public static TheoryData<int> Lessons => [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 18];

    [Theory, MemberData(nameof(Lessons))]
    public void ALessonCanBeFinishedWhereItComes(int lesson)
    {
        TData_Quest quest = null;
        TData_QuestObjective step = null;
        Game game = null;
        // Prepare uses the captured game, so this assignment must be done before Born is called;
        // it would find null if heroes were born in the constructor.
        using var _ = game = new Game(options => options.Born = hero => Prepare(hero)) { SeesLessons = true };
        game.SpareLine("A disconnect would end the lesson.");
        // Odd lessons run with language 1 and even ones with language 0, so the theory covers
        // both.
        SelectLanguageUI.Speak(lesson % 2);
        game.Enter();
        var (player, server) = (game.Hero(), game.Server.Game);
        // The rewards of the story until now.
        game.Server.Loop.Do(() =>
        {
            foreach (var done in player.Character!.CompletedQuests.Keys)
            {
                var row = server.Tables.QuestTable.TryGetData(done)!;
                server.Of<Belongings>().Give(player, [(1, row.RewardGold), .. server.Of<Quests>().RewardsOf(player.Character, row)]);
                server.Of<Levels>().GainExperience(player, row.RewardExp + ExperienceOfHunts(done));
            }
        });
        game.Settle(15);
        if (GameUIWndMgr.instance.IsWindows(eMenuType.Event))
            GameUIWndMgr.instance.CloseAllWindows();
        game.Settle(1);

        // A lesson tied to an objective begins when the server counts a kill of that objective's
        // monster. One tied to the quest itself begins when the client reports the quest as
        // complete.
        if (step != null)
            game.Server.Loop.Do(() => server.Of<Quests>().Count(player, ObjectiveKind.Kill, step.ParameterValue2));
        else
            QuestFollow.SendQuestComplete(quest.QuestID, (QUEST_CATEGORY)quest.QuestType, false);
        game.Until(PopupTutorial2.IsTutorial, "the lesson's question", 5);
        game.Settle(0.6);
        game.Tap("PopupTutorial2/MsgBox/btn_ok");
        foreach (var row in GExcelTableMgr.TutorialStepTable.arrayData.Where(row => row.TutorialID == lesson))
        {
            game.Settle(0.8);
            Assert.True(PopupTutorial2.IsTutorial(), $"the lesson ended before step {row.StepIndex}");
            // The target of each step must exist: a named button, or a row of a list.
            Assert.True(
                row.FocusAreaSize == "0, 0" || row.StepFinishParameter is not { Length: > 0 } path || SceneObject.FindActive(path) != null,
                $"step {row.StepIndex} points at nothing"
            );
            // List type 0 means that the step points at no list; for other types the first row,
            // index 0, must exist.
            Assert.True(
                row.TutorialListType == 0 || TutorialTargets.Find(row.TutorialListType, 0) != null,
                $"step {row.StepIndex}: no row"
            );
            var isFocus = row.StepFinishType == (int)PopupTutorial2.eStepFinishType.TouchFocus;
            // Checked in both directions: a step with an area must show the focus sprite, and a
            // step with "0, 0" must not.
            Assert.Equal(row.FocusAreaSize != "0, 0", SceneObject.FindActive("PopupTutorial2/Panel/spr_focus") != null);
            // A tap on the wrong collider wouldn't finish the step, and the next round would then
            // look at the wrong row.
            game.Tap(
                isFocus ? "PopupTutorial2/Panel/spr_focus"
                : row.ScreenMaskType == 1 ? "boxcollider_04"
                : "boxcollider_05"
            );
        }
        game.Settle();
        Assert.False(PopupTutorial2.IsTutorial());
        Assert.False(MsgBox.instance.IsActive());
        Assert.Empty(game.Lines.Errors);

        // Hunting gives experience beside the quest's reward: an objective of 5 kills at 20 each
        // adds 100. The cast makes the product 64 bits wide.
        long ExperienceOfHunts(int done) =>
            server
                .Tables.QuestObjectiveTable.TryGetDataListById(done)!
                .Where(static row => row.QuestObjectiveType == (int)ObjectiveKind.Kill)
                .Sum(row => row.ObjectiveValue * (long)server.Tables.EntityMonsterTable.TryGetData(row.ParameterValue2)!.RewardExp);

        void Prepare(Character hero)
        {
            var tables = game.Server.Game.Tables;
            step = tables.QuestObjectiveTable.arrayData.FirstOrDefault(row => row.TutorialID == lesson);
            // An objective that carries the lesson decides the quest; without one, the quest must
            // carry it, and First throws if none does.
            quest = tables.QuestTable.arrayData.First(row => step == null ? row.TutorialID == lesson : row.QuestID == step.QuestID);
            hero.Level = Math.Max(1, quest.QuestLevel);
            var isStory = tables.QuestMainTable.IsValidData(quest.QuestID);
            // Story quests are taken as numbered without gaps from 1. For story quest 5, quests 1
            // to 4 are done and 5 is current; for a side quest that requires 7, quests 1 to 7 are
            // done and 8 is current, or 0 if the story has no quest 8.
            var before = isStory ? quest.QuestID - 1 : tables.QuestSubConditionTable.TryGetDataListById(quest.QuestID)![0].PreQuestID;
            for (var done = 1; done <= before; done++)
                hero.CompletedQuests[done] = 1;
            hero.Quest = tables.QuestMainTable.IsValidData(before + 1) ? before + 1 : 0;
            if (isStory)
                hero.QuestState = QUEST_PROGRESS_TYPE.FINISHED;
            else
                hero.SideQuests.Add(
                    new() { Quest = quest.QuestID, State = step == null ? QUEST_PROGRESS_TYPE.FINISHED : QUEST_PROGRESS_TYPE.WORK }
                );
        }
    }

    [Fact]
    public void TheLessonAboutSkillsGoesOnIfTheSkillNeedsAHigherLevel()
    {
        using var game = new Game(static options => options.Born = static hero => (hero.Level, hero.Quest) = (2, 3)) { SeesLessons = true };
        game.Enter();
        game.Settle(5);
        // The player has looked at the passive skills before.
        MainUIWnd.instance.OpenMenu(eMenuType.Skill);
        game.Until(() => SkillUIWnd.instance != null && SkillUIWnd.instance.active.Owner.ActiveInHierarchy, "the window");
        SkillUIWnd.instance.tabs.Choose(1);
        game.Settle(1);
        GameUIWndMgr.instance.CloseAllWindows();
        game.Settle(1);
        PopupTutorial2.RefreshTutorial(3);
        game.Settle(0.6);
        game.Tap("PopupTutorial2/MsgBox/btn_ok");
        for (var step = 1; step <= 3; step++)
        {
            game.Settle(0.8);
            game.Tap("PopupTutorial2/Panel/spr_focus");
        }
        // The skill can't be trained yet, but the lesson must still be running, with no message
        // box in its way.
        Assert.False(SkillUIWnd.instance.active._activeSkillInfoBoard.btn_train.Interactable);
        Assert.True(PopupTutorial2.IsTutorial() && !MsgBox.instance.IsActive());
    }
}
