/*
 * Closes the market's item popup, and does nothing when none exists.
 */
namespace Vandor.Client;

public sealed partial class GameScreen
{
    public void CloseOffer()
    {
        if (PopupUIWnd.Existing(PopupMarket_ItemInfo.Asset).Is(out var offer))
            PopupUIMgr.instance.ClosePopup(offer);
    }
}
