namespace Vandor.Client;

/// <summary>Whatever is near and isn't fought: people, plants, gates.</summary>
public static class Nearby
{
    const float Reach = 12;

    /// <summary>Walks there and does what one does with it. False when there is nothing to do.</summary>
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
        // Some plants are there for a quest only.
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

    static void Go(BaseEntity entity)
    {
        if (!Approach(entity))
            GameMsgCore.instance.Show_GameMsgText(GetLanguageText("UI_Npc_None"));
    }

    /// <summary>The nearest of all. Who hurries through a talk begins no second one, and who is shown something reads that first.</summary>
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

    /// <summary>Somebody to talk to; 0 for whoever is near.</summary>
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
