/*
 * Keeps the entities around my hero in step with the server and with the placement data of the
 * zone. Server packets create, remove and move entities by object ID, while OnVisibleCheck_InZone
 * uses Sweep to place NPCs and gates by their distance from the hero. Entering a zone is a chain:
 * the object list is created, then the playable state is requested, and its answer marks the
 * player as playable and takes the companions. Changes of look go through Dress, which tells
 * whether a model has to be refreshed.
 */
namespace Vandor.Client;

// Packets about the entities in sight: their appearance, movement and looks.
public sealed partial class GameZoneScene
{
    // ---- Appearing and disappearing

    void RecvAck_SyncObjectList(PACKET_ACK_SYNC_OBJECT_LIST packet)
    {
        if (Refused(packet.result))
            return;
        // The entities are created before the playable state is requested, so they are in place
        // when RecvAck_ClientStatePlayable arrives. A refused list stops the chain here.
        GameUtil.CreateSyncObjectList(packet.sync_object_list_info, eNetSyncType.EnterZone);
        GamePacket.instance.SendReq_ClientStatePlayable(GetCurrentZoneID());
    }

    void RecvAck_VisibleObject(PACKET_ACK_VISIBLE_OBJECT packet) =>
        GameUtil.CreateSyncObjectList(packet.sync_object_list_info, eNetSyncType.Visible);

    void RecvNtf_ObjectSpawn(PACKET_NTF_OBJECT_SPAWN packet) =>
        GameUtil.CreateSyncObjectList(packet.sync_object_list_info, eNetSyncType.Spawn);

    void RecvAck_InvisibleObject(PACKET_ACK_INVISIBLE_OBJECT packet)
    {
        // Each ID is handled on its own: one that is unknown is logged and skipped, and the rest
        // of the list is still removed.
        foreach (var id in packet.object_id)
        {
            // The entity may leave before it was created.
            if (Zone.mSyncObjectGenerageMgr.Forget(id))
                continue;
            if (!Zone.GetEntityByObjectId(id).Is(out var entity))
            {
                GUtilCore.Err_NoObj($"RecvNtf_InvisibleObject:No aiEntity:{id}");
                continue;
            }
            // Auto play must let go of its target before the entity disappears, or it would keep a
            // focus on something that has left.
            if (AutoPlayUtil.instance.GetFocusEntity() == entity)
                AutoPlayUtil.instance.SetFocusTargetEntity(null, eAutoTargetType.None);
            entity.RecvNtf_InvisibleObject();
        }
    }

    void RecvAck_ClientStatePlayable(PACKET_ACK_CLIENT_STATE_PLAYABLE packet)
    {
        if (Refused(packet.result))
            return;
        GLog.Log("RecvAck_ClientStatePlayable 성공");
        // The companions are taken even if there is no current player yet; only the playable mark
        // depends on him.
        if (GetCurrentPlayer() != null)
            GetCurrentPlayer().SetClientStatePlayable(true);
        TakeCompanions(packet);
    }

    /// <summary>Creates the placed NPCs and gates near my hero, and removes those that are far away.</summary>
    [Callable]
    public void OnVisibleCheck_InZone()
    {
        var places = ZoneDisposeDataMgr.instance;
        // Sweep reads the player's position without a test of its own, so it relies on this one.
        if (!places.IsPreloadComplete || GetCurrentPlayer() == null)
            return;
        Sweep(
            places.NPCs,
            static row =>
            {
                if (!GameUtilCore.CreateNPC(row.EntityID, row.Position, row.Rotation).Is(out DevNPC npc))
                    return null;
                // The dispose ID also serves as the object ID. It is the same key that Sweep
                // passes to NoteSpawn for this row.
                npc._disposeID = row.DisposeID;
                npc._netObjectInfo.SetObjectId(row.DisposeID);
                npc.SetNameHUDText(ZoneDisposeDataMgr.GetNPCHUDName(row.EntityID));
                return npc;
            }
        );
        Sweep(places.Portals, static row => GameUtilCore.CreatePortal(row));
    }

    /// <summary>
    /// Compares each row's distance with its IsVisible flag and acts only on rows that have crossed
    /// the border. The flag and Placed are set together: true with an entity, or false with null.
    /// If make returns nothing, the row stays invisible and the next sweep tries again.
    /// </summary>
    static void Sweep<T>(List<T> rows, Func<T, BaseEntity> make)
        where T : TData_DisposeBase
    {
        var (here, reach) = (GetCurrentPlayer().Pos, ZoneDisposeDataMgr.instance.CheckDistance);
        foreach (var row in rows)
        {
            // Squares are compared, which needs no root, and the border itself counts as near.
            // With a reach of 10, a row 6 and 8 units away on two axes gives 36 + 64 = 100, and
            // 100 <= 100 is near.
            var near = Vector3.DistanceSquared(row.Position, here) <= reach * reach;
            if (near == row.IsVisible)
                continue;
            if (!near)
            {
                // The row is reset below even if it holds no entity, so it can be placed again
                // when the hero returns.
                if ((row.Placed as BaseEntity).Is(out BaseEntity gone))
                    gone.RecvNtf_InvisibleObject();
                (row.Placed, row.IsVisible) = (null, false);
                BattleInfoMgr.instance.NoteSpawn(row.DisposeID, null);
            }
            else if (make(row).Is(out var entity))
            {
                (row.Placed, row.IsVisible) = (entity, true);
                // The row is marked and the entity is registered before it is told that it is
                // visible.
                BattleInfoMgr.instance.NoteSpawn(row.DisposeID, entity);
                LocalObjectMgr.instance.AddEntity(entity);
                entity.RecvAck_VisibleObject();
            }
        }
    }

    // ---- Moving, jumping and gestures

    void RecvAck_MoveToGoalPos(PACKET_ACK_MOVE_TO_GOAL_COORDINATE packet) => Refused(packet.result);

    void RecvAck_MoveStop(PACKET_ACK_MOVE_STOP packet) => Refused(packet.result);

    void RecvNtf_SyncObjectMovementUpdate(PACKET_NTF_SYNC_OBJECT_MOVEMENT_UPDATE _) { }

    void RecvNtf_MoveToGoalPos(PACKET_NTF_MOVE_TO_GOAL_COORDINATE packet)
    {
        var id = packet.object_sync_info.object_id;
        if (!Zone.GetAIEntityByObjectId(id).Is(out var walker))
        {
            GUtilCore.Err_NoObj($"RecvNtf_SyncMovement:No aiEntity:{id}");
            return;
        }
        var from = Convert_CoordinateInfo(packet.object_sync_info.coordinate_info, walker);
        // Without a goal the start is used as the goal, so the walker gets a move that ends where
        // it begins.
        var goal = packet.goal_coordinate_info == null ? from : Convert_CoordinateInfo(packet.goal_coordinate_info, walker);
        if (packet.move_mode == MOVE_MODE.MOVE_WITH_SKILL)
            walker.RecvNtf_SkillMoveInput(goal);
        else
            walker.RecvNtf_MoveToGoalPos(packet.move_mode, from, goal, id);
        // The stats are registered after either kind of move.
        walker.RegistStatInfoList(packet.stat_info, false);
    }

    void RecvNtf_MoveStop(PACKET_NTF_MOVE_STOP packet)
    {
        // A stop for an entity that isn't found is ignored without an error, unlike a move.
        if (!Zone.GetAIEntityByObjectId(packet.object_sync_info.object_id).Is(out var walker))
            return;
        var place = Convert_CoordinateInfo(packet.object_sync_info.coordinate_info, walker);
        if (packet.move_mode == MOVE_MODE.MOVE_WITH_SKILL)
            walker.RecvNtf_SkillMoveStop(place);
        else
            walker.RecvNtf_MoveStop(place);
    }

    void RecvNtf_Jump(PACKET_NTF_JUMP packet)
    {
        if (Somebody(packet.object_id).Is(out var jumper))
            jumper.Jump();
    }

    void RecvNtf_CommonAction(PACKET_NTF_COMMON_ACTION packet) =>
        Other(packet.object_id, other => other.CommonAction((eCommonActionType)packet.common_action_id, packet.target_object_id));

    // ---- Hidden parts of a hero's look

    void RecvAck_CharLook(PACKET_ACK_CHAR_LOOK packet)
    {
        // This comes before the test of the result, so that a refused request counts as answered,
        // too.
        GamePacket.instance.LookAnswered();
        if (Refused(packet.result))
            return;
        // Each Specified flag turns an absent field into null, which Dress leaves alone. The model
        // and the hero's record are refreshed only if Dress reports a change.
        if (
            Dress(
                GetMyCharInfo()._modelCustomSet,
                packet.option_hide_helmSpecified ? packet.option_hide_helm : null,
                packet.option_hide_wingSpecified ? packet.option_hide_wing : null,
                packet.option_hide_costumeSpecified ? packet.option_hide_costume : null,
                packet.option_hide_costume_backSpecified ? packet.option_hide_costume_back : null
            )
        )
        {
            MyPlayerRefreshCharModel();
            Records.Changed(eRecord.Hero);
        }
    }

    void RecvNtf_CharLook(PACKET_NTF_CHAR_LOOK packet)
    {
        // The test for the player comes first, since Dress needs his model set. A player who isn't
        // found is skipped.
        if (
            Somebody(packet.object_id).Is(out var other)
            && Dress(
                other._netPlayerInfo._modelCustomSet,
                packet.option_hide_helmSpecified ? packet.option_hide_helm : null,
                packet.option_hide_wingSpecified ? packet.option_hide_wing : null,
                packet.option_hide_costumeSpecified ? packet.option_hide_costume : null,
                packet.option_hide_costume_backSpecified ? packet.option_hide_costume_back : null
            )
        )
            other.RefreshPlayerModelParts();
    }

    /// <summary>Updates which parts are hidden; null leaves a part as it is. Returns true if anything has changed.</summary>
    static bool Dress(ModelCustomSet look, bool? helmet, bool? wing, bool? costume, bool? back)
    {
        // The flags are copied first and compared as a whole at the end. If only the helmet is
        // sent as hidden and it was shown, (false, ...) becomes (true, ...) and the result is
        // true. If it was hidden already, the result is false and the callers refresh nothing.
        var before = (look._hideHelmet, look._hideWing, look._hideCostume, look._hideCostumeBack);
        if (helmet is { } h)
            look.SetHideHelmet(h);
        if (wing is { } w)
            look.SetHideWing(w);
        if (costume is { } c)
            look.SetHideCostume(c);
        if (back is { } b)
            look.SetHideCostumeBack(b);
        return before != (look._hideHelmet, look._hideWing, look._hideCostume, look._hideCostumeBack);
    }
}
