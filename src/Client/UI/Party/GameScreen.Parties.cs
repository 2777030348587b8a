/*
 * Hands the found parties to both party popups, PopupPartyUI2 first.
 */
namespace Vandor.Client;

// Search results for parties.
public sealed partial class GameScreen
{
    public void ShowFoundParties(List<PARTY_INFO> parties)
    {
        PopupPartyUI2.ShowFound(parties);
        PopupPartyUI.ShowFound(parties);
    }
}
