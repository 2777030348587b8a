namespace Vandor.Client;

/// <summary>Whom I felled and who felled me, the last first.</summary>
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

/// <summary>One fight that ended deadly.</summary>
public sealed class BountyHunterRankSlot : Component
{
    public Sprite spr_class;
    public Label txt_level,
        txt_name,
        txt_time,
        txt_result;

    public void SetInfo(PK_LOG_INFO entry)
    {
        GUtil.SetUISprite(spr_class, GetCharClassIcon(entry.char_class_id, true));
        txt_level.Text = $"Lv.{entry.char_level}";
        txt_name.Text = GUtilCore.Literal(entry.char_name);
        var ago = -GTimeMgr.TimeUntil(entry.create_time);
        txt_time.Text = StringFormatKey("UI_Bounty_KillBefore", ChangeTimeSecToTwoString((int)ago.TotalSeconds));
        txt_result.Color = entry.pk_log_type == PK_LOG_TYPE.PK_LOG_CURSE ? COLOR_PURPLE : COLOR_WHITE;
        txt_result.Text = entry.pk_log_type switch
        {
            PK_LOG_TYPE.PK_LOG_KILL => GetLanguageText("UI_Bounty_Kill"),
            PK_LOG_TYPE.PK_LOG_DEAD or PK_LOG_TYPE.PK_LOG_CURSE => GetLanguageText("UI_Bounty_Death"),
            _ => "",
        };
    }
}
