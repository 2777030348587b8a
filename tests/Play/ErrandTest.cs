/*
 * Plays the game client against a local server and checks that side quests are offered, advance
 * and finish through the hero's deeds. Begin sets up the errand tests: a level 20 hero with a
 * chosen place in the story and errands already in progress. The tests then change the server's
 * state inside Server.Loop.Do and read the outcome from the client, through ConstQuest,
 * AutoPlayMgr or the things in the scene. A change needs time to travel between the two, so
 * game.Until has to confirm it before a later step relies on it.
 */
using System.Numerics;
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

/// <summary>Tests of the side quests for heroes who have finished the story.</summary>
public class ErrandTest
{
    const int Wilds = 20;

    /// <summary>
    /// The errands go straight into the hero's record as already taken, so a test needn't accept
    /// them through the client first.
    /// </summary>
    static Game Begin(int quest, int objective, params int[] errands)
    {
        var game = new Game(options =>
            options.Born = hero =>
            {
                (hero.Level, hero.Quest, hero.Objective, hero.QuestState) = (20, quest, objective, QUEST_PROGRESS_TYPE.WORK);
                // Quest 0 marks quests 1 to 24 as completed. Any other number marks only those
                // below it, so 23 marks 1 to 22.
                for (var done = 1; done < (quest == 0 ? 25 : quest); done++)
                    hero.CompletedQuests[done] = 1;
                foreach (var errand in errands)
                    hero.SideQuests.Add(new() { Quest = errand, State = QUEST_PROGRESS_TYPE.WORK });
            }
        );
        game.SpareLine("A disconnect would end the actions that the errands ask for.");
        game.Enter();
        // The server does the moving, so Arrive has to follow before a test looks at anything in
        // the zone.
        game.Server.Loop.Do(() => game.Server.Game.Of<Zones>().MoveTo(game.Hero(), Wilds, 0));
        game.Arrive(Wilds);
        game.Settle(1);
        return game;
    }

    [Fact]
    public void ErrandsCountMoreThanKillsAndTalks()
    {
        const int potions = 212,
            bonus = 213,
            shape = 214,
            ore = 215,
            chain = 216,
            skill = 141,
            potion = 20011,
            treant = 54001,
            herb = 30003,
            digger = 1015;
        using var game = Begin(0, 0, potions, bonus, shape, ore, chain, skill);
        BagTest.Get(game, (potion, 3), (treant, 1), (herb, 5));
        var (hero, server) = (game.Hero(), game.Server.Game);
        // The serial number is looked up in the client's bag on each call, so the item must still
        // be there when this runs.
        long SerialOf(int item) => GetMyCharInfo()._itemList.Find(held => held.item_id == item).serial_number;
        // Done means that the client's objective index stands at 1, so each wait for it also
        // proves that the server's count has reached the client.
        static bool IsDone(int errand) => ConstQuest.GetObjectiveIndex(QUEST_CATEGORY.SUB, errand) == 1;

        game.Until(
            () =>
            {
                // The bag got only three potions. The requests are spaced out and stop once the
                // errand is done, since SerialOf would then find no potion.
                if (!IsDone(potions) && Frames.Every(1))
                    GamePacket.instance.SendReq_UseItem(SerialOf(potion), 1, ITEM_CONTAINER_CATEGORY.COMMON);
                return IsDone(potions);
            },
            "three potions",
            90
        );
        // The hero must own skill 102 on the server before the client asks to put it under a key.
        game.Server.Loop.Do(() => hero.Character!.Skills[102] = 1);
        GamePacket.instance.SendReq_AttachSkill(102, 2);
        game.Until(() => IsDone(skill), "a skill under a key", 5);
        GamePacket.instance.SendReq_CallCollectionItem(true, SerialOf(treant));
        game.Until(() => IsDone(shape), "another shape", 5);
        // Both counts are made in one job of the server loop. The check for 29 further down has no
        // wait of its own and relies on that.
        game.Server.Loop.Do(() =>
        {
            server.Of<Missions>().Achieve(hero, Merit.Option);
            server.Of<Combos>().CountCombo(hero, 101, 29);
        });
        game.Until(() => IsDone(bonus), "a changed bonus", 5);
        // A pause ends the chain, and the errand begins again.
        Assert.Equal(29, ConstQuest.GetQuestProgressInfo(chain).quest_objective_value);
        game.Until(() => ConstQuest.GetQuestProgressInfo(chain).quest_objective_value == 0, "the end of the chain", 10);
        // CountCombo takes the length of the whole chain and not one more hit, so a single call
        // with 30 is enough although the count has fallen back to 0.
        game.Server.Loop.Do(() => server.Of<Combos>().CountCombo(hero, 101, 30));
        game.Until(() => IsDone(chain), "thirty hits", 5);
        game.Until(
            () =>
            {
                game.Server.Loop.Do(() =>
                {
                    // ToList makes a copy, so the loop survives if Fall changes the zone's list.
                    // The dead are skipped, and Until repeats the round with whichever diggers are
                    // alive by then.
                    foreach (var foe in hero.Zone!.Monsters.Where(static foe => foe.Row.EntityID == digger && !foe.Dead).ToList())
                    {
                        foe.Health = 0;
                        server.Of<Combat>().Fall(hero, foe);
                    }
                });
                return IsDone(ore);
            },
            "eight lumps of ore"
        );
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>The button of auto play must not stay lit while the hero only stands there.</summary>
    [Fact]
    public void AutoPlayPassesOverErrandsThatOnlyThePlayerCanDo()
    {
        const int potions = 212,
            oaks = 218,
            talks = 231,
            bread = 303;
        using var game = Begin(0, 0, potions, talks);
        // This errand is finished after the day's last reward.
        for (var done = 1; done <= ConstQuest.mSubCompleteLimit; done++)
            ConstQuest.SetCompleteQuestInfo(
                new()
                {
                    quest_category = QUEST_CATEGORY.SUB,
                    quest_id = 1000 + done,
                    complete_time = GameServer.Stamp,
                }
            );
        // Choosing the errand of the talks also switches auto play on. The next assertion makes
        // sure of it, or the later check that it went off would prove nothing.
        QuestFollow.SetAutoQuestID(ConstQuest.GetQuestProgressInfo(talks));
        Assert.True(AutoPlayMgr.instance.IsAutoMode(eAutoMode.Quest));
        game.Server.Loop.Do(() =>
        {
            // The talks are counted on the server directly, so the hero finishes the errand
            // without walking to either of the two.
            foreach (var npc in (int[])[2005, 2009])
                game.Server.Game.Of<SideQuests>().CountSideQuests(game.Hero(), ObjectiveKind.Talk, npc, null);
        });
        game.Until(static () => ConstQuest.GetQuestProgressInfo(talks).quest_progress_type == QUEST_PROGRESS_TYPE.FINISHED, "both talks");
        // Only the potions are left, which auto play can't drink for their errand. Both the mode
        // and the lit button have to go off.
        Assert.False(AutoPlayMgr.instance.IsAutoMode() || MainUIWnd.instance.IsAutoPlay());
        GameUIWndMgr.instance.CloseAllWindows();

        // The oaks are taken last, so auto play can't arrive at them below merely by picking the
        // first errand.
        foreach (var errand in (int[])[bread, oaks])
        {
            game.Server.Loop.Do(() => game.Server.Game.Of<SideQuests>().TakeSideQuest(game.Hero(), errand, anywhere: true));
            game.Until(() => ConstQuest.IsProgressQuestInfo(errand), $"errand {errand}");
        }
        MainUIWnd.instance.SetAutoPlay(true, false);
        Assert.Equal((oaks, eAutoMode.Quest), (ConstQuest.mAutoQuestID, AutoPlayMgr.instance.autoMode));
        foreach (var errand in (int[])[potions, bread])
        {
            // Choosing an errand that only the player can do leaves the button dark. Pressing the
            // button afterwards must turn to the oaks and not stay with that choice.
            QuestFollow.SetAutoQuestID(ConstQuest.GetQuestProgressInfo(errand));
            Assert.False(MainUIWnd.instance.IsAutoPlay());
            MainUIWnd.instance.SetAutoPlay(true, false);
            Assert.Equal(oaks, ConstQuest.mAutoQuestID);
        }
    }

    [Fact]
    public void ThornsCanOnlyBeCutForTheirErrand()
    {
        const int fence = 211,
            thorns = 3105;
        using var game = Begin(23, 2);
        var hero = game.Hero();
        bool IsOffered(int errand) => game.Server.Loop.Ask(() => game.Server.Game.Of<SideQuests>().MayTake(hero, errand, anywhere: true));
        // First throws if the client hasn't loaded the thorns, so the wait for them has to come
        // before the first call.
        static BaseGather Thorns() => NetObjectMgr.instance.objectCaching.OfType<BaseGather>().First(thing => thing._entityId == thorns);

        // The errand comes with a step of the story, and Bram's lessons are for one class each.
        Assert.False(IsOffered(fence));
        // This moves the story from objective 2 to 3 and completes quest 24. The same question
        // about the fence, refused a moment ago, must now be answered with yes.
        game.Server.Loop.Do(() => (hero.Character!.Objective, hero.Character.CompletedQuests[24]) = (3, 1));
        Assert.Equal((true, true, false), (IsOffered(fence), IsOffered(141), IsOffered(142)));

        var place = GetNavPos(new Vector3(308, 0, 350));
        GetCurrentPlayer().SetEntityPosImmediately(place);
        // Client and server each keep a position for the hero, and both are set to the same place.
        game.Server.Loop.Do(() => hero.Position = place);
        game.Until(() => NetObjectMgr.instance.objectCaching.OfType<BaseGather>().Any(thing => thing._entityId == thorns), "the thorns");
        // The thorns can be seen but not cut yet. Taking the errand must change them while the
        // hero stands beside them.
        Assert.False(Thorns()._isGatherAble);
        game.Server.Loop.Do(() => game.Server.Game.Of<SideQuests>().TakeSideQuest(hero, fence, anywhere: true));
        game.Until(() => ConstQuest.IsProgressQuestInfo(fence), "the errand");
        game.Until(() => Thorns()._isGatherAble, "thorns that can be cut", 5);
        // Approach only tells whether the hero sets out. The cutting takes longer, so its count is
        // awaited separately.
        Assert.True(Nearby.Approach(Thorns()));
        game.Until(() => ConstQuest.GetQuestProgressInfo(fence).quest_objective_value == 1, "the first cutting", 30);
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void ATopicTurnsGreyOnceItWasHeard()
    {
        const int elder = 2001,
            greeting = 9001;
        using var game = new Game();
        game.Enter();
        PopupDialog.instance.CallDialog(elder, greeting);
        game.Until(() => PopupDialog.IsOpen, "the elder");
        game.Tap("PopupDialog/btn_skip");
        Assert.Equal(GetLanguageText("Topic_Village"), Game.Text("btn_function_1/txt"));
        game.Tap("btn_function_1");
        Assert.StartsWith("Older than", Game.Text("PopupDialog/txt_dailog"), StringComparison.Ordinal);
        game.Tap("PopupDialog/btn_skip");
        // The label is the same as before with a colour code in front, so comparing the whole text
        // checks the grey as well.
        Assert.Equal(BBC_COLOR_IDLE + GetLanguageText("Topic_Village"), Game.Text("btn_function_1/txt"));
        Assert.Empty(game.Lines.Errors);
    }
}
