namespace Vandor.Client;

/// <summary>Component that uses potions automatically when health or mana is low.</summary>
public sealed class AutoCare : Component
{
    const float Every = 0.4f;

    double _next;

    protected override void OnUpdate()
    {
        if (!Globals.isEnteredZone || Clock.Time < _next)
            return;
        _next = Clock.Time + Every;
        ItemActions.DrinkInTime();
    }
}
