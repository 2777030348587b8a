using Vandor.LocalServer;

namespace Vandor.Play.Tests;

/// <summary>Tests of training skills, putting them on the battle pad, and switching between groups.</summary>
public class SkillsTest
{
    const int BladeStorm = 105,
        LastDance = 106,
        Might = 121;

    static int Laid(int slot) => ConstSkill.GetRegistedSkillId(slot, ConstSkill.GetCurrentSkillGroupNo());

    static int LevelOf(int skill) => ConstSkill.GetSkillInfo(skill)?._skillLevel ?? 0;

    /// <summary>The skill's name in the open window's list.</summary>
    static string NameOf(int skill) =>
        GUtilCore
            .GetChild<Label>(
                SkillUIWnd.instance.GetAllInChildren<SkillScrollItem>().Single(line => line._skillData?.SkillID == skill).Owner,
                "txt_name"
            )
            .Text;

    /// <summary>Nothing removes these effects, so they must end by themselves.</summary>
    [Fact]
    public void TheEffectsOfPassiveSkillsEnd()
    {
        using var game = new Game();
        game.Enter();
        game.Settle(4);
        static int Shown() =>
            BattleInfoMgr.instance.EtcRoot.Transform.Children.Count(static effect =>
                effect.Owner.Active && effect.Owner.Get<VFXCore>() != null
            );
        var before = Shown();
        foreach (var skill in GExcelTableMgr.SkillPassiveAbilityTable.arrayData)
            GetCurrentPlayer().RecvNtf_SkillFire(skill.SkillID, 0, []);
        Assert.NotEqual(before, Shown());
        game.Settle(4);
        Assert.Equal(before, Shown());
    }

    [Fact]
    public void SkillsAreTrainedEquippedAndSwitchedInGroups()
    {
        // At this point of the story the window is unlocked.
        using var game = new Game(static options => options.Born = static hero => (hero.Level, hero.Quest) = (4, 4));
        game.Enter();
        Open();
        Assert.DoesNotContain("Lv.", NameOf(LastDance));
        GameUIWndMgr.instance.CloseWindow();
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Levels>().GainExperience(game.Hero(), 100_000);
        });
        game.Until(() => LevelOf(LastDance) == 1 && Laid(6) == LastDance, "all skills of the class");
        var (damage, gold) = (GetMyCharInfo().GetStatValue(STAT_TYPE.Damage), ConstItem.GetGold());
        Open();
        // The list is up to date at once, not only after the next packet.
        Assert.Contains("Lv.1", NameOf(LastDance));
        var (list, board) = (SkillUIWnd.instance.active, SkillUIWnd.instance.active._activeSkillInfoBoard);

        void Open()
        {
            MainUIWnd.instance.OpenMenu(eMenuType.Skill);
            game.Until(() => SkillUIWnd.instance != null && SkillUIWnd.instance.active.Owner.ActiveInHierarchy, "the window");
        }

        // The panel shows the values of this level and the next one. The hero can't pay for the training yet.
        list.SelectSkillId(BladeStorm);
        Assert.Contains("110%", board.txt_now.Text);
        Assert.Contains("120%", board.txt_next.Text);
        Assert.False(board.btn_train.Interactable);
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Belongings>().Give(game.Hero(), new Thing(1, 20_000), new Thing(2, 1000), new Thing(23001, 1));
        });
        game.Until(() => board.btn_train.Interactable, "enough gold");
        // A double click must not pay for two levels.
        game.Click("Board/btn_train", times: 2);
        game.Until(() => LevelOf(BladeStorm) == 2, "a lesson");
        Assert.Equal(gold + 20_000 - 320, ConstItem.GetGold());

        // Every class has a skill for each slot that is sold.
        foreach (var hero in GExcelTableMgr.ClassTable.arrayData)
            Assert.True(
                GExcelTableMgr
                    .ClassSkillTable.GetDataListById(hero.ClassID)
                    .Count(row => GExcelTableMgr.SkillActiveTable.TryGetData(row.SkillID) is { ActiveSkillCategoryType: > 0 })
                    >= ConstSkill.SKILL_SLOT_9
            );
        // The sixth slot is reserved for another skill. The seventh has to be bought.
        game.Tap("Board/btn_register");
        game.Tap("slots/slot_6");
        game.Tap("btnOK");
        board.OnClick_NotRegistration();
        game.Tap("slots/slot_7");
        game.Tap("PopupUseSale/popup/frame/btn_ok");
        game.Until(() => GetMyCharInfo()._myCharSpecificInfo._skillActiveLock == 7, "a seventh place");
        game.Tap("Board/btn_register");
        game.Tap("slots/slot_7");
        game.Until(() => Laid(7) == BladeStorm, "it on the pad");

        // The strongest skill is trained with books.
        list.SelectSkillId(LastDance);
        // A click on the book tells what it is, and leaves its picture.
        var picture = board.spr_cost_1.SpriteName;
        game.Click("Board/spr_cost_1");
        Assert.Contains("Warden", Game.Text("PopupTooltip/Tooltip/Desc/txt_common_desc"));
        Assert.Equal(picture, board.spr_cost_1.SpriteName);
        game.Tap("Board/btn_train");
        game.Tap("PopupUseSale/popup/frame/btn_ok");
        game.Until(() => LevelOf(LastDance) == 2 && !ConstItem.IsHaveItem(23001), "a book read");

        // A passive skill is trained on its own tab.
        SkillUIWnd.instance.tabs.Choose(1);
        game.Tap("rows/row/btn_train");
        game.Until(() => LevelOf(Might) == 2, "a lesson in what works by itself");
        SkillUIWnd.instance.tabs.Choose(0);

        // A second group of skills is bought, filled, and selected with its key.
        game.Tap("groups/group_1");
        game.Tap("PopupUseSale/popup/frame/btn_ok");
        game.Until(() => ConstSkill._skillInfoMgr._groupSize == 2, "a second group");
        GameUIWndMgr.instance.CloseWindow();
        game.Platform.Next.Held[(int)Key.E] = true;
        Runtime.Step();
        game.Platform.Next.Held[(int)Key.E] = false;
        game.Until(() => ConstSkill.GetCurrentSkillGroupNo() == 1, "the other group");
        Assert.Equal((100, 0), (Laid(1), Laid(2)));
        GamePacket.instance.SendReq_AttachSkill(101, 2);
        game.Until(() => Laid(2) == 101, "a skill in it");
        // A press that waits for a skill isn't meant for the one that takes its slot.
        SkillPad.OnRecv_SkillCoolTime([new() { skill_id = 101, cooltime_milliseconds = 60_000 }]);
        PlayerInput.UseSlot(2);
        GamePacket.instance.SendReq_AttachSkill(102, 2);
        game.Until(() => Laid(2) == 102, "another skill in its place");
        game.Settle(0.1);
        Assert.False(MyJoystickMgr.IsSkillSlotButtonPressed(2));

        // Invalid requests change nothing.
        foreach (
            var (skill, slot) in ((int, int)[])[(102, 0), (102, 10), (102, -1), (102, 6), (LastDance, 3), (102, 1), (121, 3), (999, 3)]
        )
            GamePacket.instance.SendReq_AttachSkill(skill, slot);
        GamePacket.instance.SendReq_SwitchSkillGroup(0);
        GamePacket.instance.SendReq_SwitchSkillGroup(3);
        GamePacket.instance.SendReq_SkillUp(LastDance);
        GamePacket.instance.SendReq_SkillUp(201);
        GamePacket.instance.SendReq_DetachSkill(100);
        GamePacket.instance.SendReq_AttachSkill(102, 3);
        game.Until(() => Laid(3) == 102, "the one that is right");
        Assert.Equal((1, 2, 0, 100), (ConstSkill.GetCurrentSkillGroupNo(), LevelOf(LastDance), Laid(6), Laid(1)));
        Assert.True(GetMyCharInfo().GetStatValue(STAT_TYPE.Damage) >= damage);

        // A new skill leaves the slot that the client chose for it if the server refuses.
        ConstSkill._skillInfoMgr.RegisterEarly(101, 4, 1);
        GamePacket.instance.SendReq_AttachSkill(101, 1);
        game.Until(() => Laid(4) == 0, "the slot free again");
    }

    [Fact]
    public void HeroesLearnSkillsThatTheirClassGotLater()
    {
        using var game = new Game(static options => options.Born = static hero => (hero.Level, hero.Quest) = (20, 24));
        game.Enter();
        game.Server.Loop.Do(() => game.Server.Game.Of<Levels>().GainExperience(game.Hero(), 1));
        game.Until(static () => LevelOf(LastDance) == 1 && Laid(6) == LastDance, "the skills of his level");
    }
}
