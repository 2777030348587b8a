/*
 * Runs the game client against a local server and checks how mounts, pets and changed shapes
 * behave for the hero Ash and for a second player, Bryn. Tests act on two sides: client calls and
 * button clicks go through the client's managers, while Give and direct state changes run on the
 * server's loop. Results reach the client later, so nearly every step is followed by game.Until,
 * which polls a condition and names what it waits for. Bryn is a Companion without a client, so
 * her looks and movement are read from Ash's client, and her own packets from her queue.
 */
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

public class CompanionsTest
{
    /// <summary>
    /// Looks in the client's own item list, so the result is null until the server's item packet
    /// has arrived. Tests wait for a non-null result before they use the serial number.
    /// </summary>
    static ITEM_INFO Held(int itemId) => ConstItem.GetItemInfoByItemId(itemId);

    /// <summary>
    /// Each Thing is a pair of item id and amount, so (30003, 5) gives five of item 30003. The
    /// client learns of the items by packet, so callers must wait with Held or Hear before using
    /// them.
    /// </summary>
    static void Give(Game game, string name, params Thing[] things) =>
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Belongings>().Give(game.Hero(name), things);
        });

    /// <summary>
    /// Walks to the nearest attackable entity, focuses it and starts repeated normal attacks, which
    /// go on after the return until auto mode is cancelled. At least one such entity must be
    /// loaded, because MinBy gives null for an empty list.
    /// </summary>
    static BaseEntity Strike(Game game)
    {
        var near = NetObjectMgr
            .instance.objectCaching.FindAll(entity => GameUtilCore.IsMyAttackableEntity(entity, true))
            .MinBy(entity => GetDistanceNoY(GetCurrentPlayer().Pos, entity.Pos));
        game.Until(
            () =>
            {
                // Starts a walk only while the hero stands still, so a walk in progress isn't
                // restarted at each check, and one that ends too early is tried again.
                if (GetCurrentPlayer().IsState_Idle())
                    MyNavMgr.instance.NavBegin(near.Pos, false);
                return IsInnerDistance(GetCurrentPlayer().Pos, near.Pos, 5);
            },
            "a foe",
            60
        );
        AutoPlayUtil.instance.SetFocusTargetEntity(near, eAutoTargetType.TouchFocus);
        // The skill id is read from slot 1 at this moment, so in another shape the attack is that
        // shape's skill.
        AutoPlayMgr.instance.SetRepeatNormalAttackMode(SkillPad.GetSkillIdFromSkillSlotList(1), near);
        return near;
    }

    [Fact]
    public void PetsFollowMountsCarryAndShapesFight()
    {
        using var game = new Game();
        game.Enter();
        Give(game, "Ash", (50001, 1), (51002, 1), (54001, 1), (30003, 5));
        game.Until(() => Held(54001) != null, "the companions");

        // A pet in a slot appears by itself and follows the hero.
        GamePacket.instance.SendReq_AttachCollectionItem(Held(51002).serial_number, 0);
        game.Until(() => GetCurrentPlayer()._isPetSummoned, "a pet");
        // The pet carries its owner's object id, not one of its own.
        Assert.Equal(GetCurrentPlayer()._objectId, GetCurrentPlayer()._petEntity._objectId);
        var start = GetCurrentPlayer().Pos;
        MyNavMgr.instance.NavBegin(start + new System.Numerics.Vector3(0, 0, -14), false);
        // Both conditions are needed: the hero is also idle before the walk begins, and at 10
        // metres he is still moving towards the goal 14 metres away.
        game.Until(() => GetDistanceNoY(start, GetCurrentPlayer().Pos) > 10 && GetCurrentPlayer().IsState_Idle(), "a walk", 20);
        game.Until(
            () =>
                IsInnerDistance(GetCurrentPlayer().Pos, GetCurrentPlayer()._petEntity.Pos, 4)
                && GetCurrentPlayer()._petEntity.IsState_Idle(),
            "the pet beside me",
            20
        );

        // A pet disappears in zones where pets aren't allowed, and returns afterwards.
        game.Server.Loop.Do(() =>
        {
            // The second argument of Arrive answers whether pets are allowed. False must remove
            // the called pet, and true must bring it back without a new request from the client.
            var (companions, hero) = (game.Server.Game.Of<Companions>(), game.Hero().Character);
            companions.Arrive(hero, static _ => false);
            Assert.Null(companions.CalledOf(hero, 17));
            companions.Arrive(hero, static _ => true);
            Assert.NotNull(companions.CalledOf(hero, 17));
        });

        // Riding is faster than walking, and attacking ends it.
        GamePacket.instance.SendReq_AttachCollectionItem(Held(50001).serial_number, 0);
        game.Until(() => ConstCollection.GetRegistedCollectionItem(eItemType.Mount, 0) != null, "a mount in use");
        // Taken before mounting, because it serves twice: the riding speed must exceed it by more
        // than 1, and after dismounting the speed must equal it again.
        var walks = GetCurrentPlayer().MyPlayerController.MyNavAgentController.GetNavMoveSpeedValue;
        BattleUIWnd.instance.OnClick_Mount();
        game.Until(() => GetCurrentPlayer()._isModelVehicle, "the saddle");
        Assert.True(GetCurrentPlayer().MyPlayerController.MyNavAgentController.GetNavMoveSpeedValue > walks + 1);
        Assert.True(GetCurrentPlayer().IsAnimState(EntityAnimHash.VehicleIdle));
        MyJoystickMgr.SetSkillSlotButtonPressed(2);
        game.Until(
            () =>
                !GetCurrentPlayer()._isModelVehicle
                && GetCurrentPlayer().MyPlayerController.MyNavAgentController.GetNavMoveSpeedValue == walks,
            "my own feet"
        );
        // The attack that ended the ride is still playing. The hero must be idle before he asks
        // for another shape.
        game.Until(() => GetCurrentPlayer().IsState_Idle(), "the end of the blow", 10);

        // In another shape, the skill buttons show that shape's skills. The change ends by itself.
        GetCurrentPlayer().TrySend_CallChangeform(Held(54001), true);
        game.Until(() => GetCurrentPlayer()._isChangeformMonsterOrNPC, "another shape");
        // This shape has a single skill: 5201 in slot 1, while 0 means that slot 2 is empty.
        Assert.Equal((5201, 0), (SkillPad.GetSkillIdFromSkillSlotList(1), SkillPad.GetSkillIdFromSkillSlotList(2)));
        // The change costs one of item 30003: five were given, so four remain.
        Assert.Equal(4, Held(30003).amount);
        var struck = Strike(game);
        game.Until(() => struck._hpCur < struck._hpMax, "a blow of its fists", 30);
        // The pet attacks together with the hero and then follows him again.
        game.Until(() => GetCurrentPlayer()._petEntity.IsState_Attack(), "a bite", 30);
        game.Until(() => GetCurrentPlayer()._petEntity.IsState_Idle(), "its end", 5);
        // Ends the repeated attack that Strike began, so that only the change of shape is left to
        // wait for.
        AutoPlayMgr.instance.CancelAutoMode();
        game.Until(() => !GetCurrentPlayer()._isModelChangeform, "my own shape", 70);
        // The hero's own model must be visible again and his animator must be the one of that
        // model, not of the shape he left.
        Assert.True(
            GetCurrentPlayer()._goEntityModel.ActiveInHierarchy && GetCurrentPlayer().MyAnimator == GetCurrentPlayer()._aniEntityModel
        );
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>A wolf's head is a metre and a half in front of its rider, so he must stop farther away.</summary>
    [Fact]
    public void ARiderStopsBesideAnNpcAndTalks()
    {
        using var game = new Game();
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 2);
        Give(game, "Ash", (50002, 1));
        game.Until(() => Held(50002) != null && NetObjectMgr.instance.GetPlayerByCharId(bryn.Id) != null, "a wolf, and Bryn");
        GamePacket.instance.SendReq_AttachCollectionItem(Held(50002).serial_number, 0);
        game.Until(() => ConstCollection.GetRegistedCollectionItem(eItemType.Mount, 0) != null, "a mount in use");
        BattleUIWnd.instance.OnClick_Mount();
        game.Until(() => GetCurrentPlayer()._isModelVehicle, "the saddle");

        foreach (var id in (int[])[2001, 2007])
        {
            var person = LocalObjectMgr.instance._npcGroup.Find(entity => entity._entityId == id);
            Nearby.Approach(person);
            game.Until(() => Moment.Holds(eMoment.Talk), "a talk", 20);
            // At the lower limit of 2 metres, a head 1.5 metres in front of the rider still leaves
            // half a metre to the person.
            Assert.InRange(GetDistanceNoY(GetCurrentPlayer().Pos, person.Pos), 2, 3);
            Assert.True(GetCurrentPlayer()._isModelVehicle);
            PopupDialog.instance.OnClick_Exit();
            // Waits for both flags, so that the talk with the first person can't affect the
            // approach to the second.
            game.Until(() => !Moment.Holds(eMoment.Talk) && !Moment.HasJustTalked, "its end");
        }
        var other = NetObjectMgr.instance.GetPlayerByCharId(bryn.Id).Pos;
        AutoPlayMgr.instance.SetJourneyModeToChar(eAutoCommandType.Move, GetCurrentZoneID(), 0, 0, bryn.Id, GetCurrentChannelId(), other);
        game.Until(() => !AutoPlayMgr.instance.IsAutoMode(), "the way to Bryn", 20);
        // The journey ends closer than a talk does, but not below 1.5 metres, the reach of the
        // wolf's head.
        Assert.InRange(GetDistanceNoY(GetCurrentPlayer().Pos, other), 1.5f, 2.1f);
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>The client waits only for the end of the hero's own fight, and auto play then mounts by itself. So a refusal by the server
    /// would appear as a message that the player can't explain.</summary>
    [Fact]
    public void AHeroCanMountWhileHisPetStillFights()
    {
        using var game = new Game();
        game.SpareLine("After a disconnect, the monster that the test uses would be created anew.");
        game.Enter();
        Give(game, "Ash", (50001, 1), (51002, 1));
        game.Until(() => Held(51002) != null, "the companions");
        foreach (var item in (int[])[50001, 51002])
            GamePacket.instance.SendReq_AttachCollectionItem(Held(item).serial_number, 0);
        game.Until(() => GetCurrentPlayer()._isPetSummoned && GetCurrentPlayer()._petEntity._ownerIsMyAvatar, "a pet");
        var foe = NetObjectMgr.instance.objectCaching.Find(entity => GameUtilCore.IsMyAttackableEntity(entity, true));
        game.Server.Loop.Do(() =>
        {
            // The client's object id also finds the monster on the server. It is put on the hero's
            // spot and held there without end, so the pet always has it in reach.
            var monster = (Monster)game.Hero().Zone!.Find(foe._objectId)!;
            (monster.Position, monster.HeldUntil) = (game.Hero().Position, double.PositiveInfinity);
        });
        // Puts the client's copy of the monster at the same place at once, without waiting for the
        // server's move to be shown.
        foe.SetEntityPosImmediately(GetCurrentPlayer().Pos);
        AutoPlayUtil.instance.SetFocusTargetEntity(foe, eAutoTargetType.TouchFocus);
        // Some bites miss.
        game.Until(
            () =>
            {
                // The pet alone is told to attack. The hero only has the foe in focus, so he has
                // no fight of his own that could delay mounting.
                if (Frames.Every(2))
                    GetCurrentPlayer()._petEntity.TrySend_PetSkillCast(15102, foe);
                return foe._hpCur < foe._hpMax;
            },
            "a bite",
            20
        );
        BattleUIWnd.instance.OnClick_Mount();
        // The short limit is the point of the test: mounting must work right after the bite, not
        // after the pet's fight has run out.
        game.Until(() => GetCurrentPlayer()._isModelVehicle, "the saddle", 2);
    }

    /// <summary>
    /// Bryn acts by packets alone, and each check reads how Ash's client draws her, so this covers
    /// what the server tells other players.
    /// </summary>
    [Fact]
    public void OtherHeroesAreShownWithMountShapeAndPet()
    {
        using var game = new Game();
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 2);
        Give(game, "Bryn", (50001, 1), (51001, 1), (54001, 1), (54012, 1), (30003, 6));
        // Relies on all five items arriving in one packet, as they were given in one call, and on
        // each item id occurring once, because ToDictionary throws on a repeated key.
        var items = bryn.Hear<PACKET_ACK_UPDATED_ITEM>().item_list.ToDictionary(item => item.item_id, item => item.serial_number);
        BasePlayer Bryn() => NetObjectMgr.instance.GetPlayerByCharId(bryn.Id);
        void Call(int item, bool calls) => bryn.Say(new PACKET_REQ_CALL_COLLECTION_ITEM { is_call = calls, serial_number = items[item] });
        game.Until(() => Bryn() != null, "Bryn");

        // Only companions in a slot can be called.
        Call(50001, true);
        // A result other than 0 is a refusal. The mount is owned here but not yet in a slot.
        Assert.NotEqual(0, bryn.Hear<PACKET_ACK_CALL_COLLECTION_ITEM>().result);
        foreach (var item in (int[])[50001, 51001])
        {
            // Mount and pet both go into slot 0 and are then shown together, so slots are counted
            // separately for each kind.
            bryn.Say(new PACKET_REQ_ATTACH_COLLECTION_ITEM { serial_number = items[item], slot = 0 });
            Call(item, true);
        }
        game.Until(() => Bryn()._isModelVehicle && Bryn()._isPetSummoned, "a rider with a pet");
        Call(54001, true);
        // Taking a shape also ends the ride, though no packet calls the mount off. Item 54001 was
        // never put in a slot, so the slot rule doesn't hold for shapes.
        game.Until(() => Bryn()._isChangeformMonsterOrNPC && !Bryn()._isModelVehicle, "a walking oak");
        Call(54001, false);
        Call(51001, false);
        game.Until(() => !Bryn()._isModelChangeform && !Bryn()._isPetSummoned, "Bryn alone");
        // The light must not be attached to her hidden mount.
        Call(54012, true);
        game.Until(
            () => Bryn().GetAllInChildren<VFXCore>().Any(static effect => effect.mVFXObjType == eVFXObjType.VFXObj_Collection),
            "the light around a champion",
            20
        );
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void AMountOfAHigherLevelIsFasterForAllClients()
    {
        const int Boar = 50001,
            Oats = 55001;
        using var game = new Game();
        game.SpareLine("A disconnect would end the ride that this test measures.");
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 2);
        BasePlayer Bryn() => NetObjectMgr.instance.GetPlayerByCharId(bryn.Id);
        game.Until(() => Bryn() != null, "Bryn");
        Thing[] things = [(1, 10_000), (Boar, 1), (Oats, 20)];
        Give(game, "Ash", things);
        Give(game, "Bryn", things);
        // Hear drops every packet before the one it returns, so the list is kept: it supplies the
        // serial numbers of both the mount and the oats later.
        var hers = bryn.Hear<PACKET_ACK_UPDATED_ITEM>().item_list;
        var boar = hers.First(item => item.item_id == Boar).serial_number;
        game.Until(() => Held(Boar) != null, "a mount");
        GamePacket.instance.SendReq_AttachCollectionItem(Held(Boar).serial_number, 0);
        bryn.Say(new PACKET_REQ_ATTACH_COLLECTION_ITEM { serial_number = boar });
        game.Settle();
        GamePacket.instance.SendReq_CallCollectionItem(true, Held(Boar).serial_number);
        bryn.Say(new PACKET_REQ_CALL_COLLECTION_ITEM { is_call = true, serial_number = boar });
        game.Until(() => GetCurrentPlayer()._isModelVehicle && Bryn()._isModelVehicle, "two riders");

        // Returns the speed in metres a second while riding there and back.
        float Ride(BasePlayer rider, Action<System.Numerics.Vector3> go, float way)
        {
            // Measures from 2 metres after the start, so the delay before moving doesn't count. Of
            // the 14 metres, 12 are then left, so the result is a true speed only while the rider
            // covers less than that in the measured second.
            var start = rider.Pos;
            go(start + new System.Numerics.Vector3(0, 0, way));
            game.Until(() => GetDistanceNoY(start, rider.Pos) > 2, "the first steps", 10);
            var from = rider.Pos;
            game.Settle(1);
            var gone = GetDistanceNoY(from, rider.Pos);
            game.Until(() => rider.IsState_Idle(), "the end of the ride", 20);
            return gone;
        }
        // Bryn has no navigation of her own, so her current position is taken from Ash's client
        // and sent along with the goal.
        void Send(System.Numerics.Vector3 goal) =>
            bryn.Say(
                new PACKET_REQ_MOVE_TO_GOAL_COORDINATE
                {
                    current_coordinate_info = Convert_CoordinateInfo(Bryn().Pos),
                    goal_coordinate_info = Convert_CoordinateInfo(goal),
                    move_mode = MOVE_MODE.MOVE_RUN,
                }
            );
        // The rides run one after the other, Ash's first. Both go 14 metres one way, and the later
        // pair goes 14 metres back, so all four cover the same ground.
        var (mine, seen) = (Ride(GetCurrentPlayer(), goal => MyNavMgr.instance.NavBegin(goal, false), -14), Ride(Bryn(), Send, -14));

        // Feeding the mount while riding raises its speed at once.
        GamePacket.instance.SendReq_UpgradeCollectionitem(
            Held(Boar).serial_number,
            ConstItem.GetCurrentItemList().FindAll(item => item.item_id == Oats).ConvertAll(item => item.serial_number)
        );
        bryn.Say(
            new PACKET_REQ_UPGRADE_COLLECTION_ITEM
            {
                main_serial_number = boar,
                stuff_serial_number_list = { hers.Where(item => item.item_id == Oats).Select(item => item.serial_number) },
            }
        );
        // Only Ash's mount can be checked by its level here. Bryn's request gets its time from the
        // Settle that follows.
        game.Until(() => Held(Boar).equipment_level == 5, "a grown mount");
        game.Settle();
        Assert.True(Ride(GetCurrentPlayer(), goal => MyNavMgr.instance.NavBegin(goal, false), 14) > mine + 1);
        // Her speed is measured on Ash's client, so this also proves that other clients learn of
        // the new speed during the ride.
        Assert.True(Ride(Bryn(), Send, 14) > seen + 1);
        Assert.Empty(game.Lines.Errors);
    }
}
