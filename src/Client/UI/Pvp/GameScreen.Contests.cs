/*
 * Passes wanted heroes, bounties, curses and the revival choices on to the map window, the notices
 * or the popup that shows them. If the map window or the notices can't be obtained, the call does
 * nothing.
 */
namespace Vandor.Client;

// Wanted heroes on the map.
public sealed partial class GameScreen
{
    public void ShowWanted(int zoneId, long zoneInstanceId, string name, long charId, Vector3 place)
    {
        if (GameUIWndMgr.TryGetWnd<MinimapUIWnd2>(MinimapUIWnd2.AssetName).Is(out var map))
            map.ShowZoneMapWithWantedChar(zoneId, zoneInstanceId, name, charId, place);
    }

    public void ShowBounty(CHAR_BASIC_INFO caught, long channelId, int coins)
    {
        if (Notices.Is(out var notices))
            notices.UINotifyPkBounty(caught, channelId, coins);
    }

    public void ShowBountyRecord() => PopupBountyHunterRecord.ShowPopup();

    public void ShowCurse(int effectId, string text)
    {
        if (Notices.Is(out var notices))
            notices.UINotifyPkCurse(effectId, text);
    }

    public void ShowRevivalAgain(string cursed) => PopupRevival.ShowChoicesAgain(cursed);
}
