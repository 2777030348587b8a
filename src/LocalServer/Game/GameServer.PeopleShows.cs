/*
 * Adds a deed that can be chosen only while a real player is near, and whose act, Parade, gathers
 * what the person could show and draws one. The show runs through Do as the request a player would
 * send. All people share _showsFrom, so one show holds back everybody's next.
 */
namespace Vandor.LocalServer;

// The server's people like to be looked at: now and then one of them rides, calls his pet, takes another shape or changes his dress.
public sealed partial class GameServer
{
    const double ShowsApart = 45;
    const float InView = 30;

    double _showsFrom;

    void RoutePeopleShows()
    {
        _deeds.Add(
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
                // Mounts and pets count only in slot 1, shapes anywhere. The request turns the
                // present state round: what is out is sent away, what isn't is called.
                case Mount or Pet when item.Slot == 1:
                case Shape:
                    shows.Add(() =>
                        Do(person, new PACKET_REQ_CALL_COLLECTION_ITEM { is_call = !item.Called, serial_number = item.Serial })
                    );
                    break;
                case Costume when item.InUse:
                    shows.Add(() => Do(person, new PACKET_REQ_DETACH_COSTUME_ITEM { serial_number = item.Serial }));
                    break;
                case Costume:
                    shows.Add(() => Do(person, new PACKET_REQ_ATTACH_COSTUME_ITEM { serial_number = item.Serial }));
                    break;
                case Wing when item.InUse:
                    shows.Add(() => Do(person, new PACKET_REQ_CHAR_LOOK { option_hide_wing = !self.Hides.Wings }));
                    break;
            }
        if (Draw(shows) is not { } show)
            return;
        // Set only once something was drawn, so a person with nothing to show doesn't use up the
        // pause.
        _showsFrom = Now + ShowsApart;
        show();
    }
}
