/*
 * Finds the level's trigger rows by DisposeID and switches the objects placed for them. A live
 * notice goes through TriggerActive, which can also switch dependent triggers;
 * Reconnect_TriggerActive sets a single one. Both use Switch for the object and MoveDoors for the
 * row's actions, which end in Block. The class keeps no state of its own: it works on the data of
 * ZoneDisposeDataMgr and FieldMapBlockMgr.
 */
namespace Vandor.Client;

/// <summary>Manager that applies the server's notices about triggers: which are active, and which doors they open.</summary>
public sealed class TriggerMgr : MonoSingleton<TriggerMgr>
{
    static ZoneDisposeDataMgr Places => ZoneDisposeDataMgr.instance;

    public void TriggerActive(int trigger_dispos_id, TRIGGER_STATUS status)
    {
        foreach (var row in Places.Triggers)
        {
            // A row without a placed object is skipped whole, so its dependent triggers stay as
            // they are too.
            if (row.DisposeID != trigger_dispos_id || !Switch(row, status == TRIGGER_STATUS.TRIGGER_STATUS_ON))
                continue;
            if (status == TRIGGER_STATUS.TRIGGER_STATUS_OFF)
            {
                // Dependents are switched directly, not through TriggerActive, so the change ends
                // after one step: if 1 turns on 2, the lists of 2 aren't read. An id in both lists
                // ends up off.
                TriggerOnIDList(row.DisposeTriggerOnIDList);
                TriggerOffIDList(row.DisposeTriggerOffIDList);
            }
            MoveDoors(row);
        }
    }

    /// <summary>Sets one trigger to its state after a reconnect. The server sends the state of each trigger, so this doesn't switch the
    /// triggers that depend on it.</summary>
    public void Reconnect_TriggerActive(TRIGGER_STATE_INFO trigger_state_info)
    {
        var armed = trigger_state_info.trigger_status == TRIGGER_STATUS.TRIGGER_STATUS_ON;
        // Switch stands before the test of armed because the object must be set in either state.
        foreach (var row in Places.Triggers)
            if (row.DisposeID == trigger_state_info.trigger_dispos_id && Switch(row, armed) && !armed)
                MoveDoors(row);
    }

    static bool Switch(TData_DisposeTrigger row, bool on)
    {
        // The row is null when a list names an id that Find doesn't know. Such ids are passed over
        // without an error.
        if (row == null || !(row.Placed as BaseEntity).Is(out BaseEntity trigger))
            return false;
        trigger.Owner.SetActive(on);
        return true;
    }

    void MoveDoors(TData_DisposeTrigger row)
    {
        // Actions run in the order of the list, so if two of them name the same barrier, the later
        // one decides.
        foreach (var action in row.EventActionList)
            if (action.ActionType == eTriggerActionType.NavBlockingOn)
                NavBlockingOnIDList(action.ActionDisposeIDList);
            else if (action.ActionType == eTriggerActionType.NavBlockingOff)
                NavBlockingOffIDList(action.ActionDisposeIDList);
    }

    public void TriggerOnIDList(List<int> ids)
    {
        foreach (var id in ids)
            Switch(Places.Triggers.Find(row => row.DisposeID == id), true);
    }

    public void TriggerOffIDList(List<int> ids)
    {
        foreach (var id in ids)
            Switch(Places.Triggers.Find(row => row.DisposeID == id), false);
    }

    public void NavBlockingOnIDList(List<int> ids) => Block(ids, true);

    public void NavBlockingOffIDList(List<int> ids) => Block(ids, false);

    static void Block(List<int> ids, bool blocks)
    {
        // An id without map data, or whose object has no BaseNavBlockingVolume, is skipped and the
        // others still take effect.
        foreach (var id in ids)
            if (FieldMapBlockMgr.instance.GetData(id, out var block) && block.MyGameObject.Get<BaseNavBlockingVolume>().Is(out var door))
                door.SetBlocking(blocks);
    }
}
