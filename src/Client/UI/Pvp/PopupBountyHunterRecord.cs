/*
 * Shows the log of kills and deaths held in the hero's character info, in its stored order.
 * ShowPopup requests nothing, so the log has to be stored before it is called. Each entry is drawn
 * by BountyHunterRankSlot.SetInfo.
 */
namespace Vandor.Client;

/// <summary>Popup that lists the hero's kills and deaths in fights with other players, newest first.</summary>
public sealed class PopupBountyHunterRecord : ZonePopup<PopupBountyHunterRecord>
{
    public UIScrollViewRecycle list;
    public Label txt_nodata;

    public static void ShowPopup()
    {
        if (!Self.Is(out var popup))
            return;
        popup.Show();
        var log = GetMyCharInfo()._bountyHuntLogInfo;
        popup.txt_nodata.Owner.SetActive(log.Count == 0);
        popup.list.Show(log, static (row, entry) => row.Get<BountyHunterRankSlot>().SetInfo(entry));
        popup.list.ResetPosition();
    }
}

/// <summary>List row for a kill or a death.</summary>
public sealed class BountyHunterRankSlot : Component
{
    public RankBadge badge;
    public Label txt_name,
        txt_time,
        txt_result;

    public void SetInfo(PK_LOG_INFO entry)
    {
        SocialRows.ShowWho(badge, txt_name, entry.char_class_id, entry.char_level, entry.char_name);
        // The time until a past moment is negative, so the sign is turned: -90 seconds becomes 90
        // seconds ago.
        var ago = -GTimeMgr.TimeUntil(entry.create_time);
        txt_time.Text = StringFormatKey("UI_Bounty_KillBefore", ChangeTimeSecToTwoString((int)ago.TotalSeconds));
        // A death that was answered with a curse reads like any other death and differs only in
        // color.
        txt_result.Color = entry.pk_log_type == PK_LOG_TYPE.PK_LOG_CURSE ? COLOR_PURPLE : COLOR_WHITE;
        txt_result.Text = entry.pk_log_type switch
        {
            PK_LOG_TYPE.PK_LOG_KILL => GetLanguageText("UI_Bounty_Kill"),
            PK_LOG_TYPE.PK_LOG_DEAD or PK_LOG_TYPE.PK_LOG_CURSE => GetLanguageText("UI_Bounty_Death"),
            _ => "",
        };
    }
}
