/*
 * Registers one deed for bots whose start condition needs a real player close by, and whose action
 * collects the toggles that the bot's own items permit, then sends one of them as an ordinary
 * request.
 */
namespace Vandor.LocalServer;

/// <summary>Server feature: now and then a bot mounts, summons his pet, transforms or changes his costume, for the players to
/// see.</summary>
sealed class PeopleShows : Feature
{
    readonly People _people = null!;

    const double ShowsApart = 45;
    const float InView = 30;

    /// <summary>
    /// Shared by all bots, so one bot's show holds back the others too: after a show at 100, none
    /// starts before 145.
    /// </summary>
    double _showsFrom;

    public override void Answers()
    {
        _people.Deeds.Add(
            new(
                1.5,
                person =>
                    Now >= _showsFrom
                    && person.Zone!.Players.Exists(player =>
                        player is not Person && Geometry.Flat(player.Position, person.Position) < InView
                    ),
                Parade
            )
        );
    }

    void Parade(Person person)
    {
        var self = person.Self;
        var shows = new List<Action>();
        foreach (var item in self.Items)
            switch (KindOf(item))
            {
                // The slot condition covers mounts and pets only; a shape qualifies in any slot.
                case ItemKind.Mount or ItemKind.Pet when item.Slot == 1:
                case ItemKind.Shape:
                    shows.Add(() =>
                        _people.Do(person, new PACKET_REQ_CALL_COLLECTION_ITEM { is_call = !item.Called, serial_number = item.Serial })
                    );
                    break;
                // Must stay ahead of the unconditional costume case, so that a worn costume is
                // taken off instead of put on again.
                case ItemKind.Costume when item.InUse:
                    shows.Add(() => _people.Do(person, new PACKET_REQ_DETACH_COSTUME_ITEM { serial_number = item.Serial }));
                    break;
                case ItemKind.Costume:
                    shows.Add(() => _people.Do(person, new PACKET_REQ_ATTACH_COSTUME_ITEM { serial_number = item.Serial }));
                    break;
                case ItemKind.Wing when item.InUse:
                    shows.Add(() => _people.Do(person, new PACKET_REQ_CHAR_LOOK { option_hide_wing = !self.Hides.Wings }));
                    break;
            }
        // Leaving here keeps the pause unstarted, so a bot with nothing to show doesn't use up the
        // others' turn.
        if (_people.Draw(shows) is not { } show)
            return;
        _showsFrom = Now + ShowsApart;
        show();
    }
}
