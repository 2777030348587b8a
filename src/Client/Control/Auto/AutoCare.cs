namespace Vandor.Client;

/// <summary>What nobody should have to think of: a potion in time, and, while the hero follows a quest by himself, the better of two pieces.</summary>
public sealed class AutoCare : Component
{
    const float Every = 0.4f;

    float _next;
    int _items = -1;

    protected override void OnUpdate()
    {
        var me = GetCurrentPlayer();
        if (me == null || me.IsDead() || !Globals.isEnteredZone || Clock.Time < _next)
            return;
        _next = Clock.Time + Every;
        ItemActions.DrinkInTime();
        if (AutoPlayMgr.instance._autoBtnMgr.IsAutoPlay())
            WearBetter();
    }

    void WearBetter()
    {
        var items = ConstItem.GetCurrentItemList();
        if (_items == items.Count)
            return;
        _items = items.Count;
        foreach (var item in items)
            if (item.symboliclink_info_list.Count == 0 && ConstItem.IsBetterThanWorn(item))
            {
                GamePacket.instance.SendReq_AttachEquipmentItem(item.serial_number);
                return;
            }
    }
}
