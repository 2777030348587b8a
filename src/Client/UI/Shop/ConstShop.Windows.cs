/*
 * Fills a description popup with the event's dates, the time left for the payback and a count
 * derived from the bonus points. Nothing happens if the popup can't be obtained.
 */
namespace Vandor.Client;

// Popup about the bonus event for boxes.
public static partial class ConstShop
{
    public static void ShowGachaBonusPaybackNoticePopup(int goodsID)
    {
        if (!PopupUIWnd.TryGetPopupUI<PopupDescription>(nameof(PopupDescription)).Is(out var popup))
            return;
        var (from, until, points) = (_GachaBonusEventStartTime, _GachaBonusEventExpireTime, GetGachaBonusCount(goodsID));
        var left = GetGachaBonusPaybackExpireTime(goodsID) - GTimeMgr.GetNow_Server();
        // Once the time is up, time and count are both shown as 0.
        if (left <= TimeSpan.Zero)
            (left, points) = (default, 0);
        // The count grows only when a full round is exceeded: GACHA_BONUS_MAX points still give 0,
        // one more gives 1.
        popup.Show(
            GetLanguageText("UI_GachaBonus_Tip_Title"),
            string.Format(
                System.Globalization.CultureInfo.InvariantCulture,
                GetLanguageText("UI_GachaBonus_Tip_Desc"),
                from.Year,
                from.Month,
                from.Day,
                until.Year,
                until.Month,
                until.Day,
                left.Days,
                left.Hours,
                left.Minutes,
                points < 1 ? 0 : (points - 1) / GACHA_BONUS_MAX
            )
        );
    }
}
