/*
 * Drives the client's battle pad, auto play and map against the local server and checks what the
 * player sees and what the hero does. Each test creates its own Game and enters the world before
 * it touches the client's managers, which are reached through static members. Changes to the
 * server's hero run in the server's loop; the client learns of them only through packets, so tests
 * wait with Until or send the packet themselves. Frames.Run and Runtime.Step let the client's time
 * pass between an input and its check.
 */
using System.Numerics;
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

public class PadTest
{
    /// <summary>
    /// Read again at each use, so it refers to the window of the game that is running now.
    /// </summary>
    static BattleUIWnd Pad => BattleUIWnd.instance;

    /// <summary>
    /// Runs the function in the server's loop with the server's side of the hero and returns its
    /// result. Callers that only change something return any value, as the type demands one.
    /// </summary>
    static T Ask<T>(Game game, Func<Player, T> act) => game.Server.Loop.Ask(() => act(game.Hero()));

    [Fact]
    public void SkillsHaveCoolDownsAndAreHiddenInPeacefulPlaces()
    {
        using var game = new Game();
        game.Enter();
        // The list counts from 0 but the slots count from 1, so entry 1 is the slot that the calls
        // below name 2.
        var (skill, evade) = (Pad.mSkillSlotList[1], ConstSkill._skillInfoMgr._evadeSkillId);
        Assert.True(
            SkillPad.IsReadyAttackSkillSlot(2) && SkillPad.GetAttackSkillSlot(skill.mSkillId) == 2 && !SkillPad.IsReadyAttackSkillId(0)
        );
        SkillPad.OnRecv_SkillCoolTime([
            new() { skill_id = skill.mSkillId, cooltime_milliseconds = 12345 },
            new() { skill_id = evade, cooltime_milliseconds = 60000 },
        ]);
        // The packet counts in milliseconds: 12345 become 12.345 seconds. The evading skill
        // reports 5 seconds, although the packet says 60000.
        Assert.Equal((12.345f, 5f), (SkillPad.GetSlotCoolTimeBySkillId(skill.mSkillId), SkillPad.GetSlotCoolTimeBySkillId(evade)));
        Assert.False(SkillPad.IsReadyAttackSkillSlot(2));
        Runtime.Step();
        // The remaining time is rounded up: a little over 12 seconds shows as 13.
        Assert.Equal("13", skill.mGoButton.Find("txt_cooltime").Get<Label>().Text);
        Assert.Equal(SkillPad.GetSkillIdFromSkillSlotList(1), SkillPad.CheckValidOrGetRandomSkillId(skill.mSkillId));
        // A skill pressed during its cooldown is used as soon as it is ready. Pressing an empty slot has no later effect.
        var empty = Array.FindIndex(Pad.mSkillSlotList, slot => slot.mSkillId < 1 && slot.Owner.Active) + 1;
        // Both slots are pressed and let go alike. Afterwards only slot 2, whose skill is cooling
        // down, may still count as pressed.
        foreach (var slot in (int[])[empty, 2])
        {
            Pad.OnClick_Skill_Press(slot);
            Frames.Run(0.1f);
            Pad.OnClick_Skill_Release(slot);
            Frames.Run(0.1f);
            Assert.Equal(slot == 2, MyJoystickMgr.IsSkillSlotButtonPressed(slot));
        }
        // A new packet replaces the long cooldown with 2 seconds. After 1.5 nothing may have
        // happened yet; within one more second the remembered press must start the attack, without
        // another input.
        SkillPad.OnRecv_SkillCoolTime([new() { skill_id = skill.mSkillId, cooltime_milliseconds = 2000 }]);
        Frames.Run(1.5f);
        Assert.False(GetCurrentPlayer().IsState_Attack());
        game.Until(() => GetCurrentPlayer().IsState_Attack(), "the skill", 1);
        Assert.Equal(skill.mSkillId, GetCurrentPlayer().MyPlayerController._netSkillInfo._skillId);
        // A click uses a ready skill only once, although the button is still held when the cooldown begins.
        game.Until(static () => SkillPad.IsReadyAttackSkillSlot(2) && GetCurrentPlayer().IsState_Idle(), "the skill again", 60);
        Pad.OnClick_Skill_Press(2);
        Frames.Run(0.1f);
        Assert.True(GetCurrentPlayer().IsState_Attack());
        Pad.OnClick_Skill_Release(2);
        Frames.Run(0.1f);
        Assert.False(MyJoystickMgr.IsSkillSlotButtonPressed(2));
        // A press that waits for the cooldown is forgotten when the player sends the hero away or opens a window.
        SkillPad.OnRecv_SkillCoolTime([new() { skill_id = skill.mSkillId, cooltime_milliseconds = 2000 }]);
        var away = GetCurrentPlayerPos() + new Vector3(9, 0, 0);
        foreach (
            var other in (Action[])
                [
                    () => AutoPlayMgr.instance.SetJourneyMode(eAutoCommandType.Move, GetCurrentZoneID(), 0, away),
                    static () => GameUIWndMgr.instance.OpenWindow(eMenuType.Inventory, true),
                ]
        )
        {
            // The previous round has cleared the remembered press, so each action needs a new one.
            // The cooldown of 2 seconds outlasts both rounds of 0.1, so the skill can't simply
            // have been used.
            PlayerInput.UseSlot(2);
            other();
            Frames.Run(0.1f);
            Assert.False(MyJoystickMgr.IsSkillSlotButtonPressed(2));
        }
        // The journey and the open window from the loop would disturb the checks that follow.
        AutoPlayMgr.instance.CancelAutoMode();
        GameUIWndMgr.instance.CloseWindow();

        // The flag and the event together stand for entering a peaceful place, without walking
        // there. Both are undone in the same way further down.
        BattleInfoMgr.instance._isSafetyZone = true;
        Pad.OnEventEnterSafetyZone("");
        Frames.Run(0.5f);
        // The first slot is switched off, whereas the skill is checked by its transparency. The
        // half second before gives the pad time to change.
        Assert.True(SceneObject.FindActive("btn_dialog") != null && !Pad.mSkillSlotList[0].Owner.Active && skill.Get<Sprite>().Alpha == 0);
        // The attack key and auto battle say why nothing happens.
        var reason = GetLanguageText("UI_Pad_NoTarget");
        PlayerInput.UseSlot(1);
        game.Until(() => SceneObject.FindAll<Label>().Any(label => label.Text == reason), "the reason", 4);
        // Auto battle also says what to do instead.
        MainUIWnd.instance.OnClick_AutoBattle();
        game.Until(
            () => Game.Text("system_msg/txt_msg") == StringFormatKey("UI_Auto_Map", GetLanguageText("UI_Auto_Nobody"), "Aldermoor"),
            "the way out",
            4
        );
        AutoPlayMgr.instance._autoBtnMgr.OnClick_AutoBattle(false);
        BattleInfoMgr.instance._isSafetyZone = false;
        Pad.OnEventExitSafetyZone();
        Frames.Run(0.5f);
        // The skill must be both visible and back at its place, so a change that stops halfway is
        // noticed as well.
        Assert.Equal((1, new Vector3(413, -316, 0)), (skill.Get<Sprite>().Alpha, skill.Transform.LocalPosition));
    }

    /// <summary>At the ruins, the next golem appears only after a quarter of an hour, and another one only for a quest.</summary>
    [Theory]
    [InlineData(301, "UI_Auto_Waits")]
    [InlineData(305, "UI_Auto_Nobody")]
    public void AutoBattleSaysWhetherMonstersWillReappear(int spot, string reason)
    {
        using var game = new Game();
        game.Enter();
        Ask(
            game,
            static hero =>
            {
                // No health and an endless wait keep the monsters from coming back during the
                // test, so the answer depends on the spot alone.
                foreach (var monster in hero.Zone.Monsters)
                    (monster.Health, monster.BackAt) = (0, double.PositiveInfinity);
                return 0;
            }
        );
        // The client's monsters are removed by hand, as the server's change sends no packet here.
        // ToList makes a copy first, because despawning may change the list that is being walked
        // through.
        foreach (
            var monster in NetObjectMgr.instance.objectCaching.Where(static entity => entity._objectType == eNetObjectType.Monster).ToList()
        )
            monster.DespawnEntity();
        GetCurrentPlayer().SetEntityPosImmediately(GetNavPos(ZoneDisposeDataMgr.instance.MOBs.Find(row => row.DisposeID == spot).Position));
        MainUIWnd.instance.OnClick_AutoBattle();
        // Only the beginning is compared, since the message can go on after the reason with advice
        // on where to go.
        game.Until(() => Game.Text("system_msg/txt_msg").StartsWith(GetLanguageText(reason), StringComparison.Ordinal), "the reason", 20);
    }

    [Fact]
    public void AutoPlayRestsWhenManaRunsOut()
    {
        // The hero is born with this skill learned and in a slot, so auto play could choose it at
        // any time.
        const int rest = 108;
        using var game = new Game(static options => options.Born = static hero => (hero.Skills[rest], hero.Slots[2]) = (1, rest));
        game.Enter();
        AutoPlayUtil.instance.SetAttackTargetEntity(
            NetObjectMgr.instance.objectCaching.First(static entity => GameUtilCore.IsMyAttackableEntity(entity, false)),
            eAutoTargetType.TouchFocus
        );
        // With mana left, the rest must not be chosen although it is in a slot. Without this
        // check, the wait below could succeed for the wrong reason.
        Assert.NotEqual(rest, SkillPad.CheckValidOrGetRandomSkillId(0));
        // Only the server's value changes, so the wait below also covers the time until the client
        // hears of it.
        Ask(game, static player => player.Mana = 0);
        game.Until(static () => SkillPad.CheckValidOrGetRandomSkillId(0) == rest, "a rest", 3);
    }

    [Fact]
    public void PotionsAreUsedOnlyIfTheyHelpAndThenReplaced()
    {
        using var game = new Game();
        game.Enter();
        // Turns off the automatic use of potions, so that only the taps and requests of this test
        // use any.
        SettingUIOptions._hpPotionAutoRate = 0;
        Pad.OnClick_Item_1();
        // The hero isn't wounded yet, so the tap must not use a potion; a used one would start the
        // cooldown and the slot would not be ready.
        Assert.True(Pad._cUIPotionItem_1.IsReadySlot());
        Ask(
            game,
            player =>
            {
                // With a single potion left, the next use empties the pile, and the two of kind
                // 20011 have to take its place in the slot.
                player.Character!.Items.Find(item => item.Item == 20001)!.Amount = 1;
                game.Server.Game.Of<Belongings>().Give(player, [(20011, 2)]);
                player.Character.Level = 50;
                player.Health = 30;
                // Setting the health on the server tells the client nothing, so the packet is sent
                // by hand. Otherwise the client would still refuse the potion as useless.
                player.Session.Send(
                    new PACKET_ACK_CHAR_STAT
                    {
                        stat_list =
                        {
                            new STAT_INFO { stat_type = STAT_TYPE.HP, value = 30 },
                        },
                    }
                );
                return true;
            }
        );
        game.Until(() => GetMyStatInfo(STAT_TYPE.HP) < 60, "a wound");
        // The level was raised on the server only; the client gets the same 50 here, before the
        // tap.
        GetMyCharInfo().Get_CHAR_GRADE_INFO(new() { level = 50 });
        Pad.OnClick_Item_1();
        Assert.False(Pad._cUIPotionItem_1.IsReadySlot());
        game.Until(() => Pad._cUIPotionItem_1._potionInfo is { item_id: 20011 }, "the next kind in its place");

        game.Until(Pad._cUIPotionItem_1.IsReadySlot, "the next potion", 60);
        // Again one potion and a wounded hero, so that this use takes the last one and brings up
        // the warning.
        Ask(game, static player => (player.Character!.Items.Find(static item => item.Item == 20011)!.Amount, player.Health) = (1, 30));
        GamePacket.instance.SendReq_UseItem(Pad._cUIPotionItem_1._potionInfo.serial_number, 1, ITEM_CONTAINER_CATEGORY.COMMON);
        var warning = GetLanguageText("GameMsgText_NoHpLeft");
        game.Until(
            () => SceneObject.FindAll<Label>().Any(label => label.Owner.ActiveInHierarchy && label.Text == warning),
            "the warning",
            10
        );

        // Without potions, the client offers to open the shop, even in a fight.
        GetMyCharInfo()._itemList.Clear();
        // Makes the client believe that the hero has just fought.
        GetCurrentPlayer().MyPlayerController.mLastAttackOrHitTime = Clock.Real;
        Pad.OnClick_Item_1();
        Assert.True(MsgBox.instance.IsActive());
    }

    [Fact]
    public void TheMapSendsTheHeroAndShowsHisPath()
    {
        using var game = new Game();
        game.Enter();
        MainUIWnd.instance.OpenMenu(eMenuType.MiniMap);
        var map = MinimapUIWnd2.instance.map;
        // Names of the visible rows from top to bottom; Y grows upwards, hence the descending
        // order.
        string[] Rows() =>
            [
                .. SceneObject
                    .FindAll<MinimapScrollItem>()
                    .Where(row => row.Owner.Active)
                    .OrderByDescending(row => row.Transform.LocalPosition.Y)
                    .Select(row => row._objName),
            ];
        // Some monsters have a title before their level.
        Assert.Equal(Rows().OrderBy(name => int.Parse(name[(name.IndexOf("Lv.", StringComparison.Ordinal) + 3)..].Split(' ')[0])), Rows());
        // If the same kind of monster lives in several places, the list has a row for each of them.
        foreach (var boars in SceneObject.FindAll<MinimapScrollItem>().Where(row => row.Owner.Active && row._entityId == 1001).ToArray())
        {
            // Choosing a row sends the hero off. The target must be the place of this very row,
            // not that of another one with the same kind of monster.
            map.SelectScrollItem(boars);
            Assert.InRange(GetDistanceNoY(boars._posWorld, AutoPlayMgr.instance.refrenceCommand.targetPos), 0, 0.1f);
        }
        // New items must not close the list that the player is reading.
        map.OnClick_TabChannel();
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Belongings>().Give(game.Hero(), new Thing(1, 50));
        });
        game.Settle(0.5);
        Assert.True(map.mGoTabChannel.Active);
        map.OnClick_TabNPC();
        Assert.Contains(Rows(), name => name.Contains("Maren"));
        Assert.Contains(SceneObject.FindAll<MinimapFieldMark>(), mark => mark._isQuest && mark._entityId == 2001);
        map.SelectScrollItem(SceneObject.FindAll<MinimapScrollItem>().First(row => row._entityId == 2002));
        // The waits follow the order of events: first a route exists, then its line is drawn on
        // the map, and at last the hero arrives and the smith's dialog opens by itself.
        game.Until(() => MyNavMgr.instance.isNavRun, "a way", 5);
        game.Until(
            () =>
                SceneObject
                    .FindAll<Sprite>()
                    .Any(line => line.Owner.Active && line.Name.StartsWith("minimap_path_line", StringComparison.Ordinal)),
            "a line along it",
            3
        );
        game.Until(() => PopupDialog.IsOpen, "the smith", 60);
        Assert.Empty(game.Lines.Errors);
    }
}
