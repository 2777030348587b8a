/*
 * Shows one page of wanted heroes from the character info and lets the player pay to be led to
 * one. Refresh draws the stored page, while RequestCurPageList only asks the server for one, so
 * Refresh has to run again when the list has changed. A click on a card passes the hero's id to
 * OnClick_TraceCallback, which opens PvpUIPopup_Trace. Confirming there sends the chase request.
 */
namespace Vandor.Client;

/// <summary>Component that lists the wanted heroes of this zone, five on a page. For a price, the player is led to one of them.</summary>
public sealed class PvpUIWnd_BountyHunter : Component
{
    /// <summary>
    /// Used for the cards, named Wanted_00 to Wanted_04, and for the number of pages, so the
    /// server's page size has to match.
    /// </summary>
    const int COUNT_MAX_SLOT = 5;

    public SceneObject WantedList;
    public Label txt_coin,
        txt_page,
        txt_nodata;
    public Button btn_prev,
        btn_next;
    public PvpUIPopup_Trace trace;

    /// <summary>
    /// Both count from 0, and _CurPageMax is the index of the last page, not the number of pages.
    /// </summary>
    int _CurPageNum,
        _CurPageMax;

    protected override void OnEnabled()
    {
        // Refresh has to come first: it takes over the stored page number, which is then requested
        // again.
        Refresh();
        RequestCurPageList(_CurPageNum);
    }

    static void RequestCurPageList(int pageNum) => GamePacket.instance.SendReq_ZoneWantedList(pageNum);

    /// <summary>Shows the stored list, without asking the server.</summary>
    public void Refresh()
    {
        txt_coin.Text =
            $"{GetMyCharInfo()._MyNetPlayerInfo._dailyLawfulCoin}/{(int)ConstDataMgr.GetDesignerConfigValue("PK_BountyCoin_DayLimit", 0f)}";
        // Leaves out empty entries and the player's own hero, so a page can show fewer than five
        // cards.
        var wanted = GetMyCharInfo()
            ._wantedCharInfoList.FindAll(static one => one?.char_basic_info is { } who && who.char_id != GetMyCharInfo()._charId);
        for (var i = 0; i < COUNT_MAX_SLOT; i++)
        {
            var card = GUtilCore.GetChild<PvpWantedSlot>(WantedList, "Wanted_0" + i);
            card.Owner.SetActive(i < wanted.Count);
            card._onClickTrace = OnClick_TraceCallback;
            if (i < wanted.Count)
                card.SetSlotInfo(wanted[i]);
        }
        txt_nodata.Owner.SetActive(wanted.Count == 0);
        _CurPageNum = GetMyCharInfo()._wantedCharPageNumber;
        // Rounds up to whole pages, then subtracts 1 for the index. A total of 11 gives 15 / 5 - 1
        // = 2, and 10 gives 14 / 5 - 1 = 1. A total of 0 gives -1, which is raised to 0.
        _CurPageMax = Math.Max(0, (GetMyCharInfo()._wantedCharTotalNumber + COUNT_MAX_SLOT - 1) / COUNT_MAX_SLOT - 1);
        txt_page.Text = $"{_CurPageNum + 1}";
        btn_prev.Owner.SetActive(_CurPageNum > 0);
        btn_next.Owner.SetActive(_CurPageNum < _CurPageMax);
    }

    /// <summary>
    /// The number changes before the answer arrives, so a second quick click goes one page further.
    /// The next Refresh replaces it with the stored page number.
    /// </summary>
    [Callable]
    public void OnClick_PagePrev() => RequestCurPageList(_CurPageNum = Math.Max(0, _CurPageNum - 1));

    [Callable]
    public void OnClick_PageNext() => RequestCurPageList(_CurPageNum = Math.Min(_CurPageNum + 1, _CurPageMax));

    void OnClick_TraceCallback(long charId)
    {
        // Looked up by id at the click, as the stored list may have been replaced since the card
        // was filled. If the hero is no longer in it, nothing opens.
        if (GetMyCharInfo()._wantedCharInfoList.Find(one => one.char_basic_info?.char_id == charId) is { } wanted)
            trace.ShowPopupTrace(wanted, (int)ConstDataMgr.GetDesignerConfigValue("PK_BountyChaseGold", 0f));
    }

    [Callable]
    public void OnClick_ShowPopupUserBountyHunterClass() => PopupBountyHunterClass.ShowPopup();

    /// <summary>Requests the record of kills and deaths; the answer opens its popup.</summary>
    [Callable]
    public void OnClick_ShowPopupUserBountyHunterRecord() => GamePacket.instance.SendReq_BountHuntLog();
}

/// <summary>Card of a wanted hero, with the reward for killing him.</summary>
public sealed class PvpWantedSlot : Component
{
    public Label txt_name,
        txt_level,
        txt_reward,
        txt_zone,
        txt_channel;
    public Sprite spr_class;

    public Action<long> _onClickTrace;

    long mCharId;

    public void SetSlotInfo(CHAR_WANTED_INFO wanted) =>
        SetSlotInfo(wanted.char_basic_info, wanted.pk_bounty_coin, (int)wanted.zone_id, wanted.instance_id);

    public void SetSlotInfo(CHAR_BASIC_INFO who, long wantedReward, int zoneId, long channelId)
    {
        mCharId = who.char_id;
        txt_name.Text = GUtilCore.Literal(who.char_name);
        if (GExcelTableMgr.ClassTable.GetData(who.char_class) is { } row)
            GUtil.SetUISpriteAtlasSpr(spr_class, "MainUI_Atlas2", row.IconSprite);
        txt_level.Text = $"Lv.{who.char_level}";
        txt_reward.Text = GUtilCore.NumberToCommaText(wantedReward);
        txt_zone.Text = GExcelTableMgr.ZoneTable.TryGetData(zoneId) is { } zone ? GetLanguageText(zone.Name) : "";
        // Channel ids count from 0, but the player sees them from 1.
        txt_channel.Text = StringFormatKey("UI_Map_CurrentChannel", channelId + 1);
    }

    [Callable]
    public void OnClick_Trace() => _onClickTrace?.Invoke(mCharId);
}

/// <summary>Popup that asks whether to pay for being led to a wanted hero.</summary>
public sealed class PvpUIPopup_Trace : BasePopup
{
    public PvpWantedSlot card;
    public Label txt_cost,
        txt_safe;

    long mCharId;

    /// <summary>
    /// Shows at most one warning, the first that applies: safe zone, then ally, then PK mode. It
    /// doesn't prevent the chase. The last test relies on the numeric order of PK_MODE_TYPE, so a
    /// mode inserted before PK_MODE_LAWFUL would get the warning too.
    /// </summary>
    public void ShowPopupTrace(CHAR_WANTED_INFO wanted, int traceCost)
    {
        isCreatedOrSet();
        PopupUIMgr.instance.OpenPopup(Owner);
        mCharId = wanted.char_basic_info.char_id;
        txt_cost.Text = GUtilCore.NumberToCommaText(traceCost);
        // The wanted hero can't be attacked in a safe zone, as an ally or with the wrong PK mode: the player should know before he pays.
        txt_safe.Text =
            GExcelTableMgr.ZoneTable.TryGetData((int)wanted.zone_id) is { PkRuleType: (int)ePKRuleType.Safety } zone
                ? StringFormatKey("UI_Bounty_Safe", GetLanguageText(zone.Name))
            : GetMyCharInfo()._pkModeType is not (PK_MODE_TYPE.PK_MODE_ALL or PK_MODE_TYPE.PK_MODE_SELECT_TARGET)
            && GetMyCharInfo().IsOtherPlayerFriendly(mCharId, true)
                ? GetLanguageText("UI_Bounty_Ally")
            : GetMyCharInfo()._pkModeType is < PK_MODE_TYPE.PK_MODE_LAWFUL or PK_MODE_TYPE.PK_MODE_CHAOTIC
                ? GetLanguageText("UI_Bounty_NotLawful")
            : "";
        card.SetSlotInfo(wanted);
    }

    [Callable]
    public void OnClickTrace()
    {
        // The id is 0 until ShowPopupTrace has set it, and then there is nobody to request.
        if (mCharId <= 0)
            return;
        // Only the hero's id is sent; the price is just displayed by this popup.
        GamePacket.instance.SendReq_ChaseWanted_Coordinate(mCharId, false);
        CloseSelf();
    }
}
