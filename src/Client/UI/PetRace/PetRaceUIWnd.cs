/*
 * Shows betting, records and last results of the pet race, all read from
 * ConstPetRace._RaceInfoHolder. AskAnew either requests new betting data or, if the data is
 * current, draws at once through WndRefresh, which handles the chosen tab only. While the window
 * is enabled, EachSecond updates the countdown and asks again when a new race takes bets. OnUpdate
 * runs separately and only counts the two totals up to their new values.
 */
namespace Vandor.Client;

/// <summary>Window of the pet race, with tabs for betting, the runners' records, and the result of the last race.</summary>
public sealed class PetRaceUIWnd : BaseUIWndSingletonDestroyOnLoad<PetRaceUIWnd>
{
    const float fTotalBetEffectTime = 1;

    public TabRow tabs;
    public SceneObject title_prev,
        title_cur,
        title_next;
    public Label txt_remain,
        txt_total,
        txt_total_coin,
        txt_able,
        txt_no_prev;
    public UIScrollViewRecycle list_betting,
        list_record,
        list_prev;

    /// <summary>
    /// The two totals with the amounts between which they are counted: first gold, then coins. The
    /// labels are filled in by AwakeSelf, before OnUpdate can write to them.
    /// </summary>
    readonly (Label Label, long From, long To)[] _totals = new (Label, long, long)[2];
    /// <summary>
    /// Starts at the full duration, so nothing is counted until ShowBetting sets it to zero.
    /// </summary>
    float _counted = fTotalBetEffectTime;
    /// <summary>
    /// Index of the race for which data was last requested, not necessarily received.
    /// </summary>
    int _raceShown;

    static PetRaceInfo Info => ConstPetRace._RaceInfoHolder;

    protected override void AwakeSelf()
    {
        tabs.Chose = _ => WndRefresh();
        tabs.Mark((int)ePetRaceTab.Betting);
        (_totals[0].Label, _totals[1].Label) = (txt_total, txt_total_coin);
    }

    protected override void OnEnabled()
    {
        // The first call comes without delay, so the countdown does not show old text for a
        // second.
        Repeat(EachSecond, 0, 1);
        AskAnew();
    }

    protected override void OnDisabled() => Cancel(EachSecond);

    void EachSecond()
    {
        RefreshRemainTimeLabel();
        // The next race has begun to take bets: request them, and the result of the last race.
        if (Info.raceIndex != _raceShown && Info.NeedBettingInfoUpdate())
            AskAnew();
    }

    [Callable]
    public void OnClickRefresh() => AskAnew();

    void AskAnew()
    {
        if (Info.NeedBettingInfoUpdate())
        {
            // Stored when the request is sent. EachSecond thus asks once per race and not every
            // second while the answer is on its way; the refresh button is not bound by this.
            _raceShown = Info.raceIndex;
            GamePacket.instance.SendReq_PetRaceBettingInfo();
            Unanswered.ShowWait();
        }
        else
            WndRefresh();
    }

    public override void WndRefresh()
    {
        // The number of the chosen tab is cast directly, so the tabs must stand in the order of
        // ePetRaceTab.
        switch ((ePetRaceTab)tabs.Chosen)
        {
            case ePetRaceTab.Betting:
                ShowBetting();
                break;
            case ePetRaceTab.Record:
                list_record.Show(Info.raceRecordList.Values.ToList(), ShowRecord);
                break;
            case ePetRaceTab.Prev:
                list_prev.Show(Info.prevRaceBetList, ShowPrev);
                txt_no_prev.Owner.SetActive(Info.prevRaceBetList.Count == 0);
                break;
        }
    }

    [Callable]
    public void OnClickExchange() => PopupTokenExchange.Open();

    [Callable]
    public void OnClick_QustionButton()
    {
        if (PopupUIWnd.TryGetPopupUI<PopupDescription>(nameof(PopupDescription)).Is(out var popup))
            popup.Show(GetLanguageText("UI_PetRace_PetInfo_Hint_Title"), GetLanguageText("UI_PetRace_PetInfo_Hint"));
    }

    // ---- Betting

    void ShowBetting()
    {
        ShowTitles();
        // The previous target becomes the new start, so a total that rises from 1000 to 1500
        // counts on from 1000. The very first count starts from 0.
        for (var i = 0; i < 2; i++)
            (_totals[i].From, _totals[i].To) = (_totals[i].To, i == 0 ? Info._lTotalBetting : Info._lTotalBettingTCoin);
        _counted = 0;
        txt_able.Text = $"[42a3fe]{Info._myBetting}[-] / {ConstPetRace.GetMaxBetCount()}";
        list_betting.Show(Info.curRaceRunnerList, ShowRunner);
    }

    /// <summary>Shows the names of the last, current and next race. Before the first race of the day comes yesterday's last one, after the
    /// last tomorrow's first.</summary>
    void ShowTitles()
    {
        var at = Info.dtServerDateTime;
        // A default date means there is no server time yet, and the titles stay as they are.
        if (at == default)
            return;
        // The first and last row are taken as the first and last race of the day, so the schedule
        // must list each day's races in order of time.
        var rows = RacesOf(at);
        // Looks for the race that starts at exactly this hour and minute, and otherwise takes the
        // day's first. It is null on a day without races.
        var now = rows.Find(row => row.StartTimeGroup == at.Hour && row.StartTimeMinute == at.Minute) ?? rows.FirstOrDefault();
        var isFirst = rows.Count > 0 && at.Hour <= rows[0].StartTimeGroup;
        var isLast = rows.Count > 0 && at.Hour >= rows[^1].StartTimeGroup && at.Minute >= rows[^1].StartTimeMinute;
        var (yesterday, tomorrow) = (at.AddDays(-1), at.AddDays(1));
        // The first race has index 1 and therefore no predecessor to show.
        GUtilCore.SetActive(title_prev, Info.raceIndex > 1);
        Title(
            title_prev,
            "UI_PetRace_Before",
            Info.raceIndex - 1,
            isFirst ? yesterday : at,
            isFirst ? RacesOf(yesterday).LastOrDefault() : now
        );
        Title(title_cur, "UI_PetRace_Now", Info.raceIndex, at, now);
        Title(
            title_next,
            "UI_PetRace_After",
            Info.raceIndex + 1,
            isLast ? tomorrow : at,
            isLast ? RacesOf(tomorrow).FirstOrDefault() : now
        );
    }

    /// <summary>
    /// Weekly_index follows .NET's DayOfWeek, in which Sunday is 0 and Saturday 6. The order of the
    /// table is kept.
    /// </summary>
    static List<TData_PetRaceMainSchedule> RacesOf(DateTime day) =>
        [.. GExcelTableMgr.PetRaceMainSchedule.arrayData.Where(row => row.Weekly_index == (int)day.DayOfWeek)];

    static void Title(SceneObject box, string when, int index, DateTime day, TData_PetRaceMainSchedule row)
    {
        GUtil.SetUILabelText(box, "txt_title", $"{GetLanguageText(when)} {StringFormatKey("UI_PetRace_RaceTitle", index)}");
        // A day without a matching race still gets its date, only with an empty name.
        var name = row is null ? "" : GetLanguageText(row.Name);
        GUtil.SetUILabelText(box, "txt_info", StringFormatKey("UI_PetRace_RaceTimeTitle", day.Year, day.Month, day.Day, name));
    }

    void RefreshRemainTimeLabel()
    {
        // The cast drops fractions, so 59.9 seconds show as 59, and a start time already past
        // shows as zero instead of a negative time.
        var seconds = Math.Max(0, (int)(Info.nextRaceTime - GTimeMgr.GetNow_Server()).TotalSeconds);
        txt_remain.Text = GUtilCore.GetTimeStringHHMMSS(seconds, " : ");
    }

    protected override void OnUpdate()
    {
        if (_counted >= fTotalBetEffectTime)
            return;
        // Moves both totals evenly towards their targets: from 1000 to 1500, after half of the
        // time, gives 1250. Min caps the share at 1, so the last step lands on the target even if
        // the frame overshoots. Multiplying as double keeps large amounts exact where float would
        // round them.
        _counted += Clock.Delta;
        foreach (var (label, from, to) in _totals)
            label.Text = GUtilCore.NumberToCommaText(from + (long)((to - from) * (double)Math.Min(_counted / fTotalBetEffectTime, 1)));
    }

    static void ShowRunner(SceneObject row, PetRunnerInfo runner)
    {
        // Without participation data there is nothing to introduce, and the rest of the row is
        // left untouched.
        if (!Introduce(row, runner.runnerId))
            return;
        // The number is the runner's place in the list counted from 1, with two digits, so the
        // first is 01.
        GUtil.SetUILabelText(row, "txt_number", $"{Info.curRaceRunnerList.IndexOf(runner) + 1:D2}");
        var bet = PetRaceMgr.GetCurBettingInfo(runner.runnerId);
        if (bet is null)
            return;
        ShowCondition(row, bet.condition);
        // The rate is a fraction: 0.125 is shown as 12.50 %.
        GUtil.SetUILabelText(row, "txt_win", $"{GetLanguageText("UI_PetRace_WordWinRate")} {bet.winRate * 100:F2} %");
        GUtil.SetUILabelText(row, "txt_rate", $"{GetLanguageText("UI_PetRace_WordBettingRate")} x {bet.bettingRate:F2}");
        GUtil.SetUILabelText(row, "txt_gold", GUtilCore.NumberToCommaText(bet.myBetCoin));
        GUtil.SetUILabelText(row, "txt_coin", GUtilCore.NumberToCommaText(bet.myBetCoinTCoin));
        // What the hero's stake would bring at the current rates, rounded down: 101 at a rate of
        // 2.5 gives 252. Coins have their own rate and are mentioned only if the result is above
        // zero.
        var (gold, coins) = ((long)(bet.bettingRate * bet.myBetCoin), (long)(bet.bettingRateTCoin * bet.myBetCoinTCoin));
        GUtil.SetUILabelText(
            row,
            "txt_return",
            GUtilCore.NumberToCommaText(gold)
                + (coins > 0 ? $" + {GetLanguageText("UI_PetRace_Coins")} {GUtilCore.NumberToCommaText(coins)}" : "")
        );
        GUtilCore.SetActive(row, "my_bet", bet.IsMine);
        // Before the race manager exists, only the rule for this runner counts; afterwards the
        // manager must allow betting too.
        var isOpen = ConstPetRace.IsBettingAble(runner.runnerId) && (!PetRaceMgr.IsCreated() || PetRaceMgr.instance.IsAbleBetting());
        GUtilCore.SetActive(row, "blind", !isOpen);
        var button = GUtilCore.GetChild<Button>(row, "btn_bet");
        GUtil.SetUILabelText(button.Owner, "txt", GetLanguageText(bet.IsMine ? "UI_PetRace_WordAddBetting" : "UI_PetRace_WordBetting"));
        // The button looks disabled, but a click still explains why.
        button.NormalSprite = isOpen ? "btn" : "btn_off";
        GUtil.SetUIButtonOnClickEvent(button, () => OnClickBetting(runner.runnerId));
    }

    static void OnClickBetting(int entityId)
    {
        // The click tests more than the drawing does: it must also be betting time, and the race
        // manager must exist, because it opens the popup. The message tells whether this runner is
        // barred or the time is the obstacle.
        var isAble = ConstPetRace.IsBettingAble(entityId);
        if (isAble && ConstPetRace.IsBettingTime() && PetRaceMgr.IsCreated())
            PetRaceMgr.instance.OpenBettingPopupByEntityId(entityId);
        else
            GameMsgCore.instance.Show_GameMsgBoxKey(
                "UI_PetRace_DontBettingTitle",
                isAble ? "UI_PetRace_RaceStart1Minutes" : "UI_PetRace_DontBettingMaxPetNumberDesc"
            );
    }

    /// <summary>
    /// Fills in picture and name, which the rows of all three tabs share. False means that the
    /// runner has no participation data, and callers then stop.
    /// </summary>
    static bool Introduce(SceneObject row, int entityId)
    {
        if (ConstPetRace.GetParticipationDataByEntityId(entityId) is not { } pet)
            return false;
        GUtil.SetUISpriteAtlasSpr(row, "spr_pet", pet.IconAtlas, pet.IconSprite);
        GUtil.SetUILabelText(row, "txt_name", GetLanguageText(pet.Name));
        return true;
    }

    /// <summary>Shows a runner's condition with up to three marks: the further from normal, the more.</summary>
    public static void ShowCondition(SceneObject parent, int condition)
    {
        var row = ConstPetRace.GetConditionData(condition);
        for (var i = 1; i <= 3; i++)
        {
            // The number of marks is the distance from 4, at most three. Condition 4 shows none, 6
            // shows two, and 1 shows three.
            var isShown = i <= Math.Abs(condition - 4);
            GUtilCore.SetActive(parent, "spr_condition_" + i, isShown);
            if (isShown)
                GUtil.SetUISpriteAtlasSpr(parent, "spr_condition_" + i, row?.IconAtlas ?? "", row?.IconSprite ?? "");
        }
    }

    // ---- Records and the last race

    static void ShowRecord(SceneObject row, PetRecordInfo record)
    {
        if (!Introduce(row, record.runnerId))
            return;
        GUtil.SetUILabelText(row, "record_forward", $"{Won(record)} {Lost(record)}");
        GUtil.SetUILabelText(row, "max_bet_rate", $"[ x {record.bestBettingRate:F2} | x {record.bestBettingRateTCoin:F2} ]");
        // The lookup needs no null check, because Introduce has just succeeded with the same id.
        GUtil.SetUILabelText(
            row,
            "txt_attribute",
            GetLanguageText(ConstPetRace.GetParticipationDataByEntityId(record.runnerId).Attribute_Txt)
        );
    }

    /// <summary>
    /// A missing record counts as no wins, so callers may pass null.
    /// </summary>
    public static string Won(PetRecordInfo record) =>
        StringFormatKey("UI_PetRace_FormatWin", GUtilCore.NumberToCommaText(record?.winCount ?? 0));

    /// <summary>
    /// Losses are not stored but derived: 20 races with 7 wins make 13. A missing record gives 0.
    /// </summary>
    public static string Lost(PetRecordInfo record) =>
        StringFormatKey("UI_PetRace_FormatLose", GUtilCore.NumberToCommaText(record is null ? 0 : record.totalCount - record.winCount));

    static void ShowPrev(SceneObject row, PetBetInfo bet)
    {
        if (!Introduce(row, bet.runnerId))
            return;
        // The first three ranks have a picture. From the fourth on the rank is written as a number
        // and the mark for losing appears.
        GUtilCore.SetActive(row, "spr_rank", bet.rank < 4);
        if (bet.rank < 4)
            GUtil.SetUISpriteAtlasSpr(row, "spr_rank", "MainUI_Atlas2", "07_dungeon_rank_" + bet.rank);
        GUtil.SetUILabelText(row, "txt_rank", bet.rank > 3 ? $"{bet.rank}" : "");
        GUtilCore.SetActive(row, "txt_lose", bet.rank > 3);
        GUtil.SetUILabelText(row, "txt_bet", GUtilCore.NumberToCommaText(bet.myBetCoin));
        GUtil.SetUILabelText(row, "txt_rate", $"{StringFormatKey("UI_PetRace_FormatBettingRate", "")} {bet.bettingRate:F2}");
        GUtilCore.SetActive(row, "my_bet", bet.IsMine);
        // Only an own bet on the winner earns something; for other rows the gain box is hidden and
        // nothing more is filled in.
        var hasWon = bet.IsMine && bet.rank == 1;
        GUtilCore.SetActive(row, "gain", hasWon);
        if (!hasWon)
            return;
        // The fee is a share of the earnings, not of the stake, rounded down. A share of 0.3 takes
        // 300 from 1000.
        var fee = (long)(ConstDataMgr.GetDesignerConfigValue("PetRaceTotalFee", 0.3f) * bet.myEarnCoin);
        GUtil.SetUILabelText(
            row,
            "gain/txt_total",
            $"{StringFormatKey("UI_PetRace_FormatTotalGain", "")} {GUtilCore.NumberToCommaText(bet.myEarnCoin)}"
        );
        // If the fee is already deducted from the rates, there is only one amount in gold to show, and the second line is free for the
        // coins.
        if (fee == 0)
        {
            GUtil.SetUILabelText(
                row,
                "gain/txt_after",
                bet.myEarnCoinTCoin > 0 ? $"{GetLanguageText("UI_PetRace_Coins")} {GUtilCore.NumberToCommaText(bet.myEarnCoinTCoin)}" : ""
            );
            return;
        }
        // The amount after the fee is never shown below the stake. Earnings of 1000 with a fee of
        // 300 show 700 for a stake of 500, but 800 for a stake of 800.
        GUtil.SetUILabelText(
            row,
            "gain/txt_after",
            $"{StringFormatKey("UI_PetRace_ExcludingFee", "")} {GUtilCore.NumberToCommaText(Math.Max(bet.myEarnCoin - fee, bet.myBetCoin))}"
        );
    }
}

/// <summary>
/// WndRefresh casts the tab's number to these values, so their order must match the order of the
/// tabs.
/// </summary>
public enum ePetRaceTab
{
    Betting,
    Record,
    Prev,
}
