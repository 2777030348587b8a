/*
 * Plays the game through a client and its server to check what clicks, keys, the on-screen stick
 * and auto battle make the hero do. Each test creates its own Game, enters it, arranges hero and
 * targets, gives the input and then waits with Until or runs frames before it asserts. A creature
 * exists twice, as a client entity and as a server object, so tests that need it in a certain
 * place often set both. Changes to the server's state go through its loop, while client state is
 * changed directly. Click, WalkTo, HoldMonsters and Nearest are the shared steps, and WalkTo
 * usually comes before aiming.
 */
using System.Numerics;

namespace Vandor.Play.Tests;

public class ControlTest
{
    /// <summary>
    /// Evaluated at each use instead of stored, because each test creates its own Game and a stored
    /// instance could outlast the one it came from.
    /// </summary>
    static AutoPlayMgr Auto => AutoPlayMgr.instance;

    /// <summary>A place in the first zone where nothing hides a monster from the hero.</summary>
    static readonly Vector3 OpenGround = new(320.5f, 21.9f, 266);

    /// <summary>
    /// Projects the place to the screen once, then moves, presses and releases in separate runs of
    /// frames, so that each change of input can be noticed by itself. The target should stand still
    /// meanwhile, since the pointer doesn't follow it.
    /// </summary>
    static void Click(Game game, Vector3 place)
    {
        var hands = game.Platform.Next;
        var at = Camera.Main.WorldToScreen(place);
        hands.Mouse = new(at.X, at.Y);
        Frames.Run(0.05f);
        // A place behind the camera also yields X and Y, so the depth must be positive. The
        // interface is checked only after frames have run with the new pointer position, or the
        // answer would be about the old one.
        Assert.True(at.Z > 0 && !Events.OverInterface, $"{at} is under {Events.Hovered?.Path}");
        hands.Held[(int)Key.Mouse0] = true;
        Frames.Run(0.05f);
        hands.Held[(int)Key.Mouse0] = false;
        Frames.Run(0.05f);
    }

    /// <summary>
    /// Returns as soon as the hero is within the distance, and doesn't stop him: the path may still
    /// be running. Tests that need him to stand call MyNav_StopMove afterwards.
    /// </summary>
    static void WalkTo(Game game, Vector3 place, float within = 8)
    {
        Auto.CancelAutoMode();
        game.Until(
            () =>
            {
                // Checked at each poll, so a path that ends early is begun again instead of
                // leaving the wait to run out.
                if (!MyNavMgr.instance.isNavRun)
                    MyNavMgr.instance.NavBegin(place, false);
                return IsInnerDistance(place, GetCurrentPlayer().Pos, within);
            },
            $"the way to {place}",
            60
        );
    }

    /// <summary>
    /// Holds the monsters that are in the hero's zone when the loop runs this; one that is added
    /// later isn't held. No clock reaches positive infinity, so the hold doesn't expire.
    /// </summary>
    static void HoldMonsters(Game game) =>
        game.Server.Loop.Do(() =>
        {
            foreach (var monster in game.Hero().Zone.Monsters)
                monster.HeldUntil = double.PositiveInfinity;
        });

    /// <summary>
    /// Searches the entities that the client knows and ignores height. The result is null if none
    /// matches, so a test that may ask too early has to wait for the creatures first.
    /// </summary>
    static BaseEntity Nearest(Func<BaseEntity, bool> which) =>
        NetObjectMgr.instance.objectCaching.Where(which).MinBy(entity => GetDistanceNoY(entity.Pos, GetCurrentPlayer().Pos));

    /// <summary>
    /// The same click is made twice on a stranger: while she is protected it only gives her the
    /// focus, and once the effect is gone it must also lead to a blow.
    /// </summary>
    [Fact]
    public void AHeroWhoWasProtectedIsAttackedAtTheNextClick()
    {
        using var game = new Game(static options =>
            options.Born = static hero => (hero.Level, hero.Zone, hero.X, hero.Y, hero.Z) = (12, 20, 346, 22, 250)
        );
        game.SpareLine("After a disconnect, the hero that the test aims at would be created anew.");
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 2);
        game.Until(() => NetObjectMgr.instance.GetPlayerByCharId(bryn.Id) != null, "a stranger");
        // Both are the same hero: foe is the server's object, whose health is read at the end, and
        // stranger is the client's entity, which can be clicked and focused.
        var (foe, stranger) = (game.Hero("Bryn"), NetObjectMgr.instance.GetPlayerByCharId(bryn.Id));
        var ahead = GetNavPos(GetCurrentPlayer().Pos + GetCurrentPlayer().Forward * 7);
        var peace = GExcelTableMgr.StatusEffectTable.arrayData.First(static row => row.CrowdControlStateType == 3).StatusEffectID;
        game.Server.Loop.Do(() =>
        {
            // The goal is set with the position, so that no earlier goal is left that would lead
            // her away from the spot where the test clicks.
            foe.Position = foe.Goal = ahead;
            game.Server.Game.Of<Buffs>().AddBuff(foe, peace, 0, 1);
        });
        stranger.SetEntityPosImmediately(ahead);
        GamePacket.instance.SendReq_UpdatePKModeType(PK_MODE_TYPE.PK_MODE_SELECT_TARGET);
        game.Until(() => stranger._netObjectInfo.IsCCOn(eCrowdControlType.PKDefense), "her peace");
        Frames.Run(1);
        // One unit above the ground, so that the pointer meets the body and not the ground at her
        // feet.
        Click(game, ahead + Vector3.UnitY);
        Assert.Equal(stranger, AutoPlayUtil.instance.GetFocusEntity());
        // Only the effect is removed. Focus and position stay as the first click left them, so the
        // second click differs in nothing but the protection.
        game.Server.Loop.Do(() => game.Server.Game.Of<Buffs>().RemoveBuffs(foe, buff => buff.Effect == peace));
        game.Until(() => !stranger._netObjectInfo.IsCCOn(eCrowdControlType.PKDefense), "the end of her peace");
        Click(game, ahead + Vector3.UnitY);
        game.Until(() => foe.Health < foe.MaxHealth, "the first blow", 5);
    }

    /// <summary>
    /// One session goes through ground, monster and townsfolk in turn. The order matters: the fight
    /// relies on the monsters being held, and the talk relies on walking back to the starting place
    /// stored in before.
    /// </summary>
    [Fact]
    public void AClickWalksTalksOrAttacks()
    {
        using var game = new Game();
        game.SpareLine("After a disconnect, the monster that the test aims at would be created anew.");
        game.Enter();
        // An empty queue alone would also be true before the first creature has been announced, so
        // a minimum number of known entities is required as well.
        game.Until(
            () => NetObjectMgr.instance.mSyncObjectGenerageMgr.Count == 0 && NetObjectMgr.instance.objectCaching.Count > 5,
            "the zone's creatures"
        );
        Frames.Run(1);

        // The click also ends a gesture.
        GetCurrentPlayer().TrySend_CommonAction(eCommonActionType.SocialDance, 0);
        Assert.True(GetCurrentPlayer().IsState_CommonAction());
        var before = GetCurrentPlayer().Pos;
        Click(game, GetCurrentPlayer().Pos + new Vector3(-2, 0, 0));
        static bool IsMarked() => Auto.Transform.Children.Any(static mark => mark.Owner.ActiveInHierarchy);
        Assert.True(IsMarked());
        // The click lies 2 units towards negative X, so passing 1 unit proves that he walks there:
        // from X 320 he has to get below 319.
        game.Until(() => GetCurrentPlayer().Pos.X < before.X - 1, "the way to the clicked ground");
        game.Until(() => !IsMarked(), "the end of the mark where he has arrived", 5);
        // The camera keeps its mode, so that the next click still hits the ground where the player sees it.
        Assert.True(ZoneCameraCore.instance.IsCameraMode(eZoneCameraMode.D3Free));
        // A monster or hero who walks would move the target away from the pointer.
        WalkTo(game, OpenGround, 1);
        MyNavMgr.instance.MyNav_StopMove();
        HoldMonsters(game);
        var foe = Nearest(entity => GameUtilCore.IsMyAttackableEntity(entity, true));
        // The camera's direction is flattened and then normalized, so that the distance is 6
        // whatever the tilt. Without normalizing, a camera looking down by 60 degrees would give 6
        // * 0.5 = 3 units.
        var ahead = GetNavPos(GetCurrentPlayer().Pos + Vector3.Normalize(Camera.Main.Transform.Forward with { Y = 0 }) * 6);
        game.Server.Loop.Do(() =>
        {
            game.Hero().Zone.Find(foe._objectId).Position = ahead;
        });
        foe.SetEntityPosImmediately(ahead);
        Frames.Run(0.5f);
        // Expert comes first because its click must leave the repeated attack off. After the click
        // in Normal the mode is on, and the check for Expert would no longer mean anything.
        KeyboardShortCutManager.instance.PCControlType = ePCControlType.Expert;
        Click(game, foe.Pos + new Vector3(0, 0.4f, 0));
        Assert.False(Auto.IsAutoMode(eAutoMode.RepeatNormalAttack));
        KeyboardShortCutManager.instance.PCControlType = ePCControlType.Normal;
        Click(game, foe.Pos + new Vector3(0, 0.4f, 0));
        Assert.True(Auto.IsAutoMode(eAutoMode.RepeatNormalAttack));
        game.Until(() => GetCurrentPlayer().IsState_Attack(), "the first blow");

        // A step aside doesn't end the repeated attack.
        game.Server.Loop.Ask(() => ((Monster)game.Hero().Zone.Find(foe._objectId)).Health = 100_000);
        // First the key goes down and he must move, then it comes up and he must attack again
        // without another click.
        foreach (var held in (ReadOnlySpan<bool>)[true, false])
        {
            game.Platform.Next.Held[(int)Key.S] = held;
            game.Until(
                () => held ? GetCurrentPlayer().IsState_Move() : GetCurrentPlayer().IsState_Attack(),
                held ? "a step" : "the next blow",
                5
            );
        }
        Assert.True(Auto.IsAutoMode(eAutoMode.RepeatNormalAttack));

        // A skill that is pressed before it is ready is used between two attacks.
        var skillId = SkillPad.GetSkillIdFromSkillSlotList(2);
        // The client is told of a cooldown of 2000 milliseconds, so the press on the next line
        // comes too early and has to be remembered. The skill must then start within the limit of
        // 4.
        SkillPad.OnRecv_SkillCoolTime([new() { skill_id = skillId, cooltime_milliseconds = 2000 }]);
        PlayerInput.UseSlot(2);
        game.Until(() => GetCurrentPlayer().MyPlayerController._netSkillInfo._skillId == skillId, "the skill", 4);
        // Another skill id after this one shows that the waiting skill was used once and the
        // repeated attack went on.
        game.Until(() => GetCurrentPlayer().MyPlayerController._netSkillInfo._skillId != skillId, "the next blow", 4);

        WalkTo(game, before);
        game.Until(() => LocalObjectMgr.instance._npcGroup.Count > 0, "the townsfolk");
        var elder = LocalObjectMgr.instance._npcGroup.MinBy(entity => GetDistanceNoY(entity.Pos, GetCurrentPlayer().Pos));
        WalkTo(game, elder.Pos);
        // The elder becomes the camera's focus before the click, because Click fails for a place
        // that isn't in front of the camera.
        ZoneCameraCore.instance.SetD3FocusMode(elder);
        Frames.Run(1);
        Click(game, elder.Pos + new Vector3(0, 1, 0));
        game.Until(() => PopupDialog.IsOpen, "a talk");
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// A skill is left waiting in a fight, then the ground is clicked. The walk must reach its
    /// goal, and the skill must not pull the hero back when it becomes ready.
    /// </summary>
    [Fact]
    public void AClickOnTheGroundLeavesTheFightEvenIfASkillIsWaiting()
    {
        using var game = new Game();
        game.SpareLine("A disconnect would end the attack and the walk that this test starts.");
        // A hero with a sword, who has to go back to the monster to use a skill.
        game.Enter(hero: 1);
        var foe = Nearest(entity => GameUtilCore.IsMyAttackableEntity(entity, true));
        WalkTo(game, foe.Pos);
        game.Server.Loop.Ask(() => ((Monster)game.Hero().Zone.Find(foe._objectId)).Health = 100_000);
        ShellTest.Press(game, Key.Alpha1);
        game.Until(() => GetCurrentPlayer().IsState_Attack(), "the first blow", 10);
        SkillPad.OnRecv_SkillCoolTime([new() { skill_id = SkillPad.GetSkillIdFromSkillSlotList(2), cooltime_milliseconds = 2000 }]);
        ShellTest.Press(game, Key.Alpha2);
        game.Settle(0.1);
        // Makes sure that the skill really waits; otherwise the rest of the test would pass
        // without proving anything.
        Assert.True(MyJoystickMgr.IsSkillSlotButtonPressed(2));

        var ahead = Vector3.Normalize(Camera.Main.Transform.Forward with { Y = 0 });
        // 22 units ahead and 8 to the side make a way of about 23.4 units, long enough for the
        // cooldown to pass while he walks, which is asserted on arrival.
        Click(game, GetNavPos(GetCurrentPlayer().Pos + ahead * 22 + Vector3.Cross(ahead, Vector3.UnitY) * 8));
        Assert.Equal(eAutoMode.Journey, Auto.autoMode);
        // Taken from the command while the journey lasts, because the point that the click hit can
        // differ a little from the one it was aimed at.
        var goal = Auto.refrenceCommand.targetPos;
        game.Until(() => !Auto.IsAutoMode(eAutoMode.Journey), "the end of the way", 15);
        Assert.True(SkillPad.IsReadyAttackSkillSlot(2), "the skill has become ready on the way, and wasn't used");
        Assert.Equal((eAutoMode.None, true), (Auto.autoMode, IsInnerDistance(GetCurrentPlayer().Pos, goal, 2)));
    }

    /// <summary>Pressing a skill button keeps paths from being ended, but my hero must turn round.</summary>
    [Fact]
    public void ASkillPressedOnAJourneyIsUsedOnTheEnemy()
    {
        using var game = new Game();
        game.SpareLine("A disconnect would end the attack that this test starts.");
        game.Enter(hero: 1);
        WalkTo(game, OpenGround, 1);
        HoldMonsters(game);
        var (me, foe) = (GetCurrentPlayer(), Nearest(entity => GameUtilCore.IsMyAttackableEntity(entity, true)));
        // The goal lies on the line from the enemy through the hero, 50 units further on. With the
        // enemy at X 300 and the hero at X 320 it is about X 370, so using the skill means turning
        // back.
        Auto.SetJourneyMode(eAutoCommandType.Move, GetCurrentZoneID(), 0, GetNavPos(me.Pos + Maths.Unit(me.Pos - foe.Pos) * 50));
        game.Until(() => GetDistanceNoY(foe.Pos, me.Pos) > 10, "the way past the enemy", 10);
        AutoPlayUtil.instance.SetAttackTargetEntity(foe, eAutoTargetType.TouchFocus);
        ShellTest.Press(game, Key.Alpha2);
        game.Until(() => foe._hpCur < foe._hpMax, "the skill", 6);
    }

    /// <summary>
    /// Clicking a friend opens her menu, but auto battle must go on to another monster while that
    /// menu stays open.
    /// </summary>
    [Fact]
    public void ClickingAFriendDoesNotDisturbAutoBattle()
    {
        using var game = new Game();
        game.SpareLine("After a disconnect, the other hero would be created anew.");
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 2);
        game.Until(() => NetObjectMgr.instance.GetPlayerByCharId(bryn.Id) != null, "a friend");
        WalkTo(game, OpenGround, 1);
        Auto._autoBtnMgr.OnClick_AutoBattle(true);
        game.Until(() => GetCurrentPlayer().IsState_Attack(), "a fight", 30);
        var (friend, ahead) = (NetObjectMgr.instance.GetPlayerByCharId(bryn.Id), GetCurrentPlayer().Pos);
        friend.SetEntityPosImmediately(ahead);
        Click(game, ahead + Vector3.UnitY);
        Assert.True(TargetContextMenu.IsOpen);
        var (foe, next) = (AutoPlayUtil.instance.GetFocusEntity(), default(BaseEntity));
        // A different focus alone could be a mere change of target, so the hero must also be
        // attacking. The assignment inside the condition keeps the entity for both comparisons.
        game.Until(
            () => (next = AutoPlayUtil.instance.GetFocusEntity()) != null && next != foe && GetCurrentPlayer().IsState_Attack(),
            "the next monster",
            60
        );
        Assert.True(TargetContextMenu.IsOpen);
    }

    [Fact]
    public void AHeroOnAutoBattleGathersWhatThePlayerClicks()
    {
        using var game = new Game(static options => options.Born = static hero => hero.Level = 12);
        game.SpareLine("A disconnect would end the gathering.");
        game.Enter();
        var foes = NetObjectMgr.instance.objectCaching.FindAll(entity => GameUtilCore.IsMyAttackableEntity(entity, true));
        // Picks the plant that has a monster closest to it, so that auto battle soon finds a
        // target there. Min throws on an empty list, so monsters must be known by now.
        var plant = NetObjectMgr
            .instance.objectCaching.OfType<BaseGather>()
            .Where(thing => thing._isGatherAble)
            .MinBy(thing => foes.Min(foe => GetDistanceNoY(foe.Pos, thing.Pos)));
        WalkTo(game, plant.Pos, 1);
        Auto._autoBtnMgr.OnClick_AutoBattle(true);
        game.Until(Auto.IsAutoCommand_Battle, "a target", 10);
        SceneObject.FindAll<GatherMark>().First(static mark => mark.Owner.ActiveInHierarchy).OnClick_GatherBtn();
        game.Until(() => GetCurrentPlayer().IsState_Gather(), "the work", 10);
        // The harvest is recognized by the plant vanishing from the client's entities; after that
        // the hero must return to fighting by himself.
        game.Until(() => !NetObjectMgr.instance.IsExistEntity(plant), "the harvest", 10);
        game.Until(() => GetCurrentPlayer().IsState_Attack(), "the next fight", 30);
    }

    [Fact]
    public void TheCameraTurnsBehindTheHeroOnALongWay()
    {
        using var game = new Game();
        game.Enter();
        Frames.Run(1);
        // The camera stands on the border of two boxes of the octree, and a ray straight ahead runs along it.
        Click(game, GetCurrentPlayer().Pos + new Vector3(0, 0, 30));
        game.Until(() => ZoneCameraCore.instance.IsCameraMode(eZoneCameraMode.D3Auto), "the view behind the hero", 4);
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void ASettingDecidesWhetherAnAttackedHeroFightsBack()
    {
        using var game = new Game();
        game.Enter();
        game.Until(
            () => NetObjectMgr.instance.mSyncObjectGenerageMgr.Count == 0 && NetObjectMgr.instance.objectCaching.Count > 5,
            "the zone's creatures"
        );
        Frames.Run(1);
        var foe = Nearest(entity => GameUtilCore.IsMyAttackableEntity(entity, true));
        // False comes first, when the journey must survive the hit. True comes last because the
        // step below needs auto battle to be running.
        foreach (var fights in (ReadOnlySpan<bool>)[false, true])
        {
            SettingUIOptions._hitMeAutoBattle = fights;
            // Starts a journey in each round, so that there is a mode which the hit can either
            // leave alone or replace with War.
            Click(game, GetCurrentPlayer().Pos + new Vector3(-6, 0, 0));
            // The hit is reported to the client directly, so the test doesn't depend on when a
            // monster really strikes.
            Auto.OnHitMyPlayer(foe._objectId);
            Frames.Run(0.3f);
            Assert.Equal(fights ? eAutoMode.War : eAutoMode.Journey, Auto.autoMode);
        }
        // A step doesn't switch auto battle off.
        game.Platform.Next.Held[(int)Key.S] = true;
        Frames.Run(0.3f);
        game.Platform.Next.Held[(int)Key.S] = false;
        Frames.Run(0.3f);
        Assert.True(Auto.IsAutoMode(eAutoMode.War));

        // A hero who is sent to a monster fights it there, but auto battle stays off.
        Auto._autoBtnMgr.OnClick_AutoBattle(false);
        // The monster's entity id goes with the destination, unlike the plain journey in another
        // test, which passes 0. This makes him fight on arrival.
        Auto.SetJourneyMode(eAutoCommandType.Move, GetCurrentZoneID(), foe._entityId, foe.Pos);
        game.Until(() => GetCurrentPlayer().IsState_Attack(), "the first blow", 30);
        Assert.False(Auto._autoBtnMgr.IsAuto());
    }

    [Fact]
    public void ADeadHeroIgnoresKeysAndClicks()
    {
        using var game = new Game();
        game.Enter();
        // Searches anew at each call, so the wait below can start while there is still no monster
        // and the result is null.
        BaseEntity Foe() => Nearest(entity => GameUtilCore.IsMyAttackableEntity(entity, true));
        game.Until(() => Foe() != null, "the zone's creatures");
        WalkTo(game, Foe().Pos);
        Auto.CancelAutoMode();

        // A cooldown of a minute keeps the pressed skill waiting until the hero dies. The last
        // assertion then covers this press as well as the keys pressed after his death.
        SkillPad.OnRecv_SkillCoolTime([new() { skill_id = SkillPad.GetSkillIdFromSkillSlotList(2), cooltime_milliseconds = 60_000 }]);
        PlayerInput.UseSlot(2);
        // The potion is drunk too late: the server has already let the hero die.
        var potion = ItemActions.LinkedPotion(ePotionType.HP);
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Zones>().Die(game.Hero(), game.Hero().Zone.Monsters[0]);
        });
        GamePacket.instance.SendReq_UseItem(potion.serial_number, 1, potion.item_container_category);
        game.Until(() => PopupRevival.IsOpen, "his fall", 10);
        Frames.Run(0.5f);
        Assert.NotEqual(GetLanguageText("SVR_ERROR_ITEM_CANNOT_USE"), Game.Text("PopupMessage/system_msg/txt_msg"));

        // The keys for attacks must do nothing while the hero is dead, or he would run back to the monster after his revival.
        foreach (var key in (Key[])[Key.Tab, Key.Alpha1])
        {
            game.Platform.Next.Held[(int)key] = true;
            Frames.Run(0.1f);
            game.Platform.Next.Held[(int)key] = false;
            Frames.Run(0.1f);
        }
        Assert.False(Auto.IsAutoMode());
        Assert.DoesNotContain(true, MyJoystickMgr.mSkillSlotButtonPressed);
    }

    [Fact]
    public void ChoosingATargetPrefersOneInSight()
    {
        using var game = new Game();
        game.SpareLine("The test sets the positions of monsters itself, and late packets would move them again.");
        game.Enter();
        static bool IsFoe(BaseEntity entity) => GameUtilCore.IsMyAttackableEntity(entity, true);
        game.Until(() => NetObjectMgr.instance.objectCaching.Count(IsFoe) > 1, "the zone's creatures");
        WalkTo(game, OpenGround, 1);
        MyNavMgr.instance.MyNav_StopMove();
        // None may walk between the hero and his target.
        HoldMonsters(game);
        game.Settle();
        // Here me is a position and not the entity, so the places computed from it stay fixed.
        var (me, ahead) = (GetCurrentPlayer().Pos, Camera.Main.Transform.Forward with { Y = 0 });
        ahead = Vector3.Normalize(ahead);
        var near = Nearest(IsFoe);
        var far = Nearest(entity => entity != near && IsFoe(entity));
        // A third monster in sight could be nearer than these two.
        foreach (var other in NetObjectMgr.instance.objectCaching.FindAll(entity => entity != near && entity != far && IsFoe(entity)))
            other.SetEntityPosImmediately(me - ahead * 30);
        // Restores both positions and clears the focus before pressing Tab, so that the two calls
        // differ only in the wall. The near monster is 8 units away, the far one about 11.7.
        BaseEntity Chosen()
        {
            near.SetEntityPosImmediately(me + ahead * 8);
            far.SetEntityPosImmediately(me + ahead * 11 + Vector3.Cross(ahead, Vector3.UnitY) * 4);
            AutoPlayUtil.instance.SetFocusTargetEntity(null, eAutoTargetType.None);
            ShellTest.Press(game, Key.Tab);
            return AutoPlayUtil.instance.GetFocusEntity();
        }
        Assert.Same(near, Chosen());
        var wall = new SceneObject("wall") { Layer = GLayers.BlockingVolume };
        wall.Transform.Position = me + ahead * 6;
        // The wall's centre lies on the line to the near monster. The line to the far one passes
        // it at 6 * 4 / 11.7, about 2.05 units, which is more than the 1.41 from the centre to a
        // corner, so it stays clear however the hero faces.
        wall.Add<BoxCollider>().Size = new(2, 8, 2);
        Assert.Same(far, Chosen());
    }

    [Fact]
    public void HealingNeedsNoTargetInRangeButAttacksDo()
    {
        const int Herbs = 404;
        using var game = new Game();
        game.Enter(hero: 4);
        var hero = game.Hero();
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Levels>().GainExperience(hero, 100_000);
        });
        game.Until(() => ConstSkill.GetSkillInfo(Herbs) != null, "the skill");
        Frames.Run(1);
        var foe = Nearest(entity => GameUtilCore.IsMyAttackableEntity(entity, true));
        WalkTo(game, foe.Pos);
        MyNavMgr.instance.MyNav_StopMove();
        // Only the client's entity is moved, which is enough to test whether the hero walks
        // towards his target before he uses the skill.
        foe.SetEntityPosImmediately(GetCurrentPlayer().Pos + new Vector3(6, 0, 0));
        AutoPlayUtil.instance.SetAttackTargetEntity(foe, eAutoTargetType.TouchFocus);
        var (pad, place) = (BattleUIWnd.instance, GetCurrentPlayer().Pos);
        pad.OnClick_Skill_Press(SkillPad.GetAttackSkillSlot(Herbs));
        game.Until(
            () => GetCurrentPlayer().IsState_Attack() && GetCurrentPlayer().MyPlayerController._netSkillInfo._skillId == Herbs,
            "the herbs",
            3
        );
        // He used the herbs where he stood; an approach to the monster would have taken him more
        // than 1 unit away.
        Assert.True(IsInnerDistance(GetCurrentPlayer().Pos, place, 1));
        pad.OnClick_Skill_Release(SkillPad.GetAttackSkillSlot(Herbs));

        // If the attacked monster is elsewhere on the server, the client is sent its position.
        var far = place + new Vector3(0, 0, 40);
        // The way is cleared first, so that the monster doesn't walk on from its new place. The
        // client still shows it about 40 units from there, so coming within 12 needs the server's
        // correction.
        game.Server.Loop.Ask(() =>
        {
            var monster = (Monster)hero.Zone.Find(foe._objectId);
            monster.Way.Clear();
            return monster.Position = far;
        });
        Auto.SetRepeatNormalAttackMode(400, foe);
        game.Until(() => IsInnerDistance(foe.Pos, far, 12), "the foe's true place", 4);
    }

    [Fact]
    public void AutoBattleLeavesTargetsThatTakeNoDamage()
    {
        using var game = new Game();
        game.Enter();
        var foe = Nearest(entity => GameUtilCore.IsMyAttackableEntity(entity, true));
        WalkTo(game, foe.Pos);
        // The monster no longer exists on the server, but the client hasn't been told.
        var zone = game.Hero().Zone;
        // Taken straight out of the zone's list, so the client keeps an entity that no blow can
        // hurt any more.
        game.Server.Loop.Ask(() => zone.Monsters.RemoveAll(monster => monster.ObjectId == foe._objectId));
        AutoPlayUtil.instance.SetAttackTargetEntity(foe, eAutoTargetType.Search);
        Auto._autoBtnMgr.OnClick_AutoBattle(true);
        // The focus may be empty between two targets; Is guards against that before the
        // comparison.
        game.Until(() => AutoPlayUtil.instance.GetFocusEntity().Is(out var other) && other != foe, "another foe", 20);

        // One press is one jump. While the key is held, no notice may say that the next one isn't ready.
        game.Platform.Next.Held[(int)Key.Space] = true;
        game.Until(() => !SkillPad.IsReadyEvadeSkillSlot(), "a leap", 5);
        Frames.Run(0.3f);
        Assert.NotEqual(GetLanguageText("GameMsgText_Cooldown"), Game.Text("mission_msg/txt_msg1"));
        game.Platform.Next.Held[(int)Key.Space] = false;
    }

    [Fact]
    public void OnePressIsOneJump()
    {
        using var game = new Game();
        game.Enter();
        static bool Jumps() => GetCurrentPlayer().IsAnimState(EntityAnimHash.Jump);
        // Held until the test ends. The leap must begin within 0.3, and after the landing another
        // half second must pass without a second one.
        game.Platform.Next.Held[(int)Key.Space] = true;
        game.Until(Jumps, "the jump", 0.3);
        game.Until(static () => !Jumps(), "the landing", 3);
        Frames.Run(0.5f);
        Assert.False(Jumps());
    }

    [Fact]
    public void AutoBattleChoosesSkillsWithoutTheSkillBar()
    {
        using var game = new Game();
        game.Enter();
        // Auto battle must choose skills from the slots themselves, without the window that shows
        // them.
        GUtilCore.SafeDestroy(BattleUIWnd.instance.Owner);
        var foe = Nearest(entity => GameUtilCore.IsMyAttackableEntity(entity, true));
        WalkTo(game, foe.Pos);
        Auto._autoBtnMgr.OnClick_AutoBattle(true);
        // Looks at the eight slots after the basic attack. An empty slot is skipped, since it
        // isn't ready either; a filled one that isn't ready shows that its skill was used.
        game.Until(
            () =>
                Enumerable
                    .Range(SkillPad.Attack + 1, 8)
                    .Any(slot => SkillPad.GetSkillIdFromSkillSlotList(slot) is > 0 && !SkillPad.IsReadyAttackSkillSlot(slot)),
            "a skill that rests after its blow",
            60
        );
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void TheStickOnTheScreenSteersTheHero()
    {
        // This hero has more quests than a new one, and their list must not cover the stick.
        using var game = new Game(static options => options.Born = static hero => (hero.Level, hero.Quest) = (12, 9));
        game.Enter();
        Frames.Run(1);
        var stick = GJoystick.instance;
        Frames.Run(0.1f);
        Assert.False(stick.mGoJoystickBack.Active);
        Preferences.Set(GJoystick.ShownKey, 1);
        stick.Refresh();
        Frames.Run(0.1f);

        var hands = game.Platform.Next;
        // The stick is part of the interface, so its place is projected with the camera of that
        // layer and not with the main one.
        var middle = Camera.ForLayer(Layers.UI).WorldToScreen(stick.mGoJoystickBack.Transform.Position);
        hands.Mouse = new(middle.X, middle.Y);
        Frames.Run(0.05f);
        hands.Held[(int)Key.Mouse0] = true;
        Frames.Run(0.05f);
        // The offset (30, 40) has length 50, so the direction is 30 / 50 = 0.6 and 40 / 50 = 0.8.
        // The rate is checked separately, as it tells how far the stick is pushed.
        hands.Mouse += new Vector2(30, 40);
        Frames.Run(0.05f);
        Assert.Equal(0.6f, MyJoystickMgr._realMoveValue.X, 0.01f);
        Assert.Equal(0.8f, MyJoystickMgr._realMoveValue.Y, 0.01f);
        Assert.Equal(0.5f, MyJoystickMgr._realRateValue.Length(), 0.01f);
        // Now the offset is (430, 40), far beyond the stick's reach, and the rate must stop at 1.
        hands.Mouse += new Vector2(400, 0);
        Frames.Run(0.05f);
        Assert.Equal(1, MyJoystickMgr._realRateValue.Length(), 0.01f);
        Assert.True(GetCurrentPlayer().IsState_Move());
        // Letting go must clear the movement and bring the knob back to its centre, or the hero
        // would keep walking.
        hands.Held[(int)Key.Mouse0] = false;
        Frames.Run(0.1f);
        Assert.Equal(default, MyJoystickMgr._realMoveValue);
        Assert.Equal(Vector3.Zero, stick.mGoJoystickCur.Transform.LocalPosition);
        Assert.Empty(game.Lines.Errors);
    }
}
