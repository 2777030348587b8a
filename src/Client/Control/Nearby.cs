namespace Vandor.Client;

/// <summary>Functions for interacting with nearby NPCs, objects to gather and gates.</summary>
public static class Nearby
{
    const float Reach = 12,
        Beside = 4;

    /// <summary>Lets my hero walk to the entity and interact with it. Returns false if that isn't possible.</summary>
    public static bool Approach(BaseEntity entity)
    {
        if (!IsMeant(entity))
            return false;
        var (auto, zone) = (AutoPlayMgr.instance, GetCurrentZoneID());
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

    static bool IsMeant(BaseEntity entity) =>
        entity != null
        && entity._entityType is eEntityType.NPC or eEntityType.Gather or eEntityType.Portal
        // Some objects can be gathered only during a quest.
        && (!entity.Is(out BaseGather plant) || plant._isGatherAble);

    static BaseEntity Nearest(Func<BaseEntity, bool> which, float range)
    {
        var (here, best) = (GetCurrentPlayer().Pos, default(BaseEntity));
        foreach (var entity in NetObjectMgr.instance.objectCaching)
            Try(entity);
        foreach (var entity in LocalObjectMgr.instance._allEntityGroup)
            Try(entity);
        return best;

        void Try(BaseEntity entity)
        {
            if (
                entity != null
                && which(entity)
                && IsInnerDistance(here, entity.Pos, range)
                && (best == null || GetDistanceNoYSqr(here, entity.Pos) < GetDistanceNoYSqr(here, best.Pos))
            )
                best = entity;
        }
    }

    /// <summary>Whether <see cref="Interact"/> would talk or gather, and not lead through a gate, although the enemy may be attacked. A person
    /// comes first if my hero stands beside him, and the enemy farther away.</summary>
    public static bool ComesBefore(BaseEntity foe) =>
        Nearest(IsMeant, Reach).Is(out var entity)
        && entity._entityType != eEntityType.Portal
        && (
            foe == null
            || entity._entityType == eEntityType.NPC
                && GetDistanceNoY(GetCurrentPlayer().Pos, entity.Pos) is < Beside and var away
                && away < GetDistanceNoY(GetCurrentPlayer().Pos, foe.Pos)
        );

    static void Go(BaseEntity entity)
    {
        if (!Approach(entity))
            GameMsgCore.instance.Show_GameMsgText(GetLanguageText("UI_Npc_None"));
    }

    /// <summary>Interacts with the nearest entity. Not just after a dialogue, or the key that skips its last page would start the next one,
    /// and not while a window covers the world.</summary>
    public static void Interact()
    {
        if (
            GetCurrentPlayer() != null
            && !GetCurrentPlayer().IsDead()
            && !Moment.Holds(eMoment.Talk)
            && !Moment.HasJustTalked
            && !Moment.IsCovered
        )
            Go(Nearest(IsMeant, Reach));
    }

    /// <summary>Talks to an NPC; with 0 to the nearest one.</summary>
    public static void DialogNPC(int entityId)
    {
        if (GetCurrentPlayer() != null)
            Go(
                Nearest(
                    person => person._entityType == eEntityType.NPC && (entityId == 0 || person._entityId == entityId),
                    GetMyCharInfo()._detectRange
                )
            );
    }
}
