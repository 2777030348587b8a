using Vandor.LocalServer;

namespace Vandor.Play.Tests;

public class CompanionsTest
{
    static BasePlayer Me => ConstUtil.GetCurrentPlayer();

    static ITEM_INFO Held(int itemId) => ConstItem.GetItemInfoByItemId(itemId);

    static void Give(Game game, string name, params Thing[] things) =>
        game.Server.Loop.Ask(() =>
        {
            game.Server.Game.Give(game.Hero(name), things);
            return true;
        });

    static BaseEntity Strike(Game game)
    {
        var near = NetObjectMgr
            .instance.objectCaching.FindAll(entity => GameUtilCore.IsMyAttackableEntity(entity, true))
            .MinBy(entity => ConstUtil.GetDistanceNoY(Me.Pos, entity.Pos));
        game.Until(
            () =>
            {
                if (Me.IsState_Idle())
                    MyNavMgr.instance.NavBegin(near.Pos, false);
                return ConstUtil.IsInnerDistance(Me.Pos, near.Pos, 5);
            },
            "a foe",
            60
        );
        AutoPlayUtil.instance.SetFocusTargetEntity(near, eAutoTargetType.TouchFocus);
        AutoPlayMgr.instance.SetRepeatNormalAttackMode(BattleUIWnd.instance.GetSkillIdFromSkillSlotList(1), near);
        return near;
    }

    [Fact]
    public void APetFollowsAMountCarriesAndAShapeFights()
    {
        using var game = new Game();
        game.Enter();
        Give(game, "Ash", (50001, 1), (51002, 1), (54001, 1), (30003, 5));
        game.Until(() => Held(54001) != null, "the companions");

        // Put to use, a pet comes by itself and keeps up.
        GamePacket.instance.SendReq_AttachCollectionItem(Held(51002).serial_number, 0);
        game.Until(() => Me._isPetSummoned, "a pet");
        Assert.Equal(Me._objectId, Me._petEntity._objectId);
        var start = Me.Pos;
        MyNavMgr.instance.NavBegin(start + new System.Numerics.Vector3(0, 0, -14), false);
        game.Until(() => ConstUtil.GetDistanceNoY(start, Me.Pos) > 10 && Me.IsState_Idle(), "a walk", 20);
        game.Until(() => ConstUtil.IsInnerDistance(Me.Pos, Me._petEntity.Pos, 4) && Me._petEntity.IsState_Idle(), "the pet beside me", 20);

        // A mount is faster than feet, and striking ends the ride.
        GamePacket.instance.SendReq_AttachCollectionItem(Held(50001).serial_number, 0);
        game.Until(() => ConstCollection.GetRegistedCollectionItem(eItemType.Mount, 0) != null, "a mount in use");
        var walks = Me.MyPlayerController.MyNavAgentController.GetNavMoveSpeedValue;
        BattleUIWnd.instance.OnClick_Mount();
        game.Until(() => Me._isModelVehicle, "the saddle");
        Assert.True(Me.MyPlayerController.MyNavAgentController.GetNavMoveSpeedValue > walks + 1);
        Assert.True(Me.IsAnimState(EntityAnimHash.VehicleIdle));
        MyJoystickMgr.SetSkillSlotButtonPressed(2);
        game.Until(() => !Me._isModelVehicle && Me.MyPlayerController.MyNavAgentController.GetNavMoveSpeedValue == walks, "my own feet");
        game.Until(() => Me.IsState_Idle(), "the end of the blow", 10);

        // In another body the pad holds that body's skills; it ends by itself.
        Me.TrySend_CallChangeform(Held(54001), true);
        game.Until(() => Me._isChangeformMonsterOrNPC, "another shape");
        Assert.Equal((5201, 0), (BattleUIWnd.instance.GetSkillIdFromSkillSlotList(1), BattleUIWnd.instance.GetSkillIdFromSkillSlotList(2)));
        Assert.Equal(4, Held(30003).amount);
        var struck = Strike(game);
        game.Until(() => struck._hpCur < struck._hpMax, "a blow of its fists", 30);
        // The pet strikes with me and then follows again.
        game.Until(() => Me._petEntity.IsState_Attack(), "a bite", 30);
        game.Until(() => Me._petEntity.IsState_Idle(), "its end", 5);
        AutoPlayMgr.instance.CancelAutoMode();
        game.Until(() => !Me._isModelChangeform, "my own shape", 70);
        Assert.True(Me._goEntityModel.ActiveInHierarchy && Me.MyAnimator == Me._aniEntityModel);
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void OthersAreSeenRidingChangedAndInCompany()
    {
        using var game = new Game();
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 2);
        Give(game, "Bryn", (50001, 1), (51001, 1), (54001, 1), (30003, 1));
        var items = bryn.Hear<PACKET_ACK_UPDATED_ITEM>(MessageType.packet_ack_updated_item)
            .item_list.ToDictionary(item => item.item_id, item => item.serial_number);
        BasePlayer Bryn() => NetObjectMgr.instance.GetPlayerByCharId(bryn.Id);
        void Call(int item, bool calls) =>
            bryn.Say(
                MessageType.packet_req_call_collection_item,
                new PACKET_REQ_CALL_COLLECTION_ITEM { is_call = calls, serial_number = items[item] }
            );
        game.Until(() => Bryn() != null, "Bryn");

        // Only what is in use comes when called.
        Call(50001, true);
        Assert.NotEqual(0, bryn.Hear<PACKET_ACK_CALL_COLLECTION_ITEM>(MessageType.packet_ack_call_collection_item).result);
        foreach (var item in (int[])[50001, 51001])
        {
            bryn.Say(
                MessageType.packet_req_attach_collection_item,
                new PACKET_REQ_ATTACH_COLLECTION_ITEM { serial_number = items[item], slot = 0 }
            );
            Call(item, true);
        }
        game.Until(() => Bryn()._isModelVehicle && Bryn()._isPetSummoned, "a rider with a pet");
        Call(54001, true);
        game.Until(() => Bryn()._isChangeformMonsterOrNPC && !Bryn()._isModelVehicle, "a walking oak");
        Call(54001, false);
        Call(51001, false);
        game.Until(() => !Bryn()._isModelChangeform && !Bryn()._isPetSummoned, "Bryn alone");
        Assert.Empty(game.Lines.Errors);
    }
}
