/*
 * Lets my hero walk to a nearby person, plant or gate and use it. Interact picks the closest one
 * within Reach from the networked and the local entities and passes it to Approach. Approach does
 * no walking itself: it gives AutoPlayMgr a journey and returns at once.
 */
namespace Vandor.Client;

// Whatever is near and isn't fought: people, plants, gates.
public sealed partial class BattleUIWnd
{
    const float Reach = 12;

    /// <summary>Walks there and does what one does with it. False when there is nothing to do.</summary>
    public static bool Approach(BaseEntity entity)
    {
        if (entity == null || entity._entityType is not (eEntityType.NPC or eEntityType.Gather or eEntityType.Portal))
            return false;
        var (auto, zone) = (AutoPlayMgr.instance, GetCurrentZoneID());
        // A gate only needs my hero to get there, so it is a plain move with id 0. The others need
        // an action on arrival and so pass their ids; an entity that isn't net-synced passes 0 as
        // object id.
        if (entity._entityType == eEntityType.Portal)
            auto.SetJourneyMode(eAutoCommandType.Move, zone, 0, entity.Pos);
        else
            auto.SetJourneyModeToObject(
                eAutoCommandType.Action,
                zone,
                entity._entityId,
                entity.IsNetSyncEntity ? entity._objectId : 0,
                entity.Pos
            );
        return true;
    }

    /// <summary>The nearest of all.</summary>
    public static void Interact()
    {
        if (GetCurrentPlayer() == null || GetCurrentPlayer().IsDead() || PopupDialog.IsOpen)
            return;
        BaseEntity best = null;
        foreach (var entity in NetObjectMgr.instance.objectCaching)
            Try(entity);
        foreach (var entity in LocalObjectMgr.instance._allEntityGroup)
            Try(entity);
        if (best == null)
            GameMsgCore.instance.Show_PopupMessage_UINotify(eNotifyType.MISSION_MSG, GetLanguageText("UI_Npc_None"));
        else
            Approach(best);

        void Try(BaseEntity entity)
        {
            if (
                entity == null
                || entity._entityType is not (eEntityType.NPC or eEntityType.Gather or eEntityType.Portal)
                || !IsInnerDistance(GetCurrentPlayer().Pos, entity.Pos, Reach)
            )
                return;
            // On a tie the earlier one stays, so a networked object wins over a local one at the
            // same distance.
            if (best == null || GetDistanceNoYSqr(GetCurrentPlayer().Pos, entity.Pos) < GetDistanceNoYSqr(GetCurrentPlayer().Pos, best.Pos))
                best = entity;
        }
    }
}
