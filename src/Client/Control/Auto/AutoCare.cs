namespace Vandor.Client;

/// <summary>What nobody should have to think of: a potion in time, and, while the hero follows a quest by himself, the better of two pieces.</summary>
public sealed class AutoCare : Component
{
    const float Every = 0.4f,
        LooksEvery = 3,
        AsksAgainAfter = 30;

    // What the server has refused once isn't asked for again and again.
    readonly HashSet<long> _asked = [];
    float _next,
        _looks,
        _forgets;

    protected override void OnUpdate()
    {
        var me = GetCurrentPlayer();
        if (me == null || me.IsDead() || !Globals.isEnteredZone || Clock.Time < _next)
            return;
        _next = Clock.Time + Every;
        ItemActions.DrinkInTime();
        if (AutoPlayMgr.instance._autoBtnMgr.IsAutoPlay() && Clock.Time >= _looks)
            WearBetter();
    }

    void WearBetter()
    {
        _looks = Clock.Time + LooksEvery;
        if (Clock.Time >= _forgets)
        {
            _forgets = Clock.Time + AsksAgainAfter;
            _asked.Clear();
        }
        for (var type = eEquipmentType.Weapon; type <= eEquipmentType.Belt; type++)
            if (ConstItem.GetBetterEquipment(type) is { } better && _asked.Add(better.serial_number))
            {
                GamePacket.instance.SendReq_AttachEquipmentItem(better.serial_number);
                GameMsgCore.News("UI_Auto_PutsOn", ConstItem.GetItemColorName(ConstItem.GetItemData(better)));
                return;
            }
    }
}
