/*
 * Shows rankings page by page from the lists held in ConstRanking and requests those that are
 * missing. A main tab selects a group of table rows and a sub tab one ranking; both end in
 * ShowOrAsk, which asks the server if there is no list and draws what it has. WndRefresh draws
 * again once a list or a refusal is in. ShowCurPageList sets texts and buttons, then lets Fill
 * hand each entry to a RankingScrollItem, the same kind of row that shows the hero's own rank.
 */
namespace Vandor.Client;

/// <summary>
/// AwakeSelf compares these numbers with RankingCategoryType in the table, so their order must not
/// change.
/// </summary>
public enum RANKING_CATEGORY_MAIN
{
    NONE,
    GENERAL,
    BLACKSMITH,
    GAMEPLAY,
    GUILD,
}

/// <summary>Window with the server's rankings by category: pages of twenty, and the hero's own rank above them.</summary>
public sealed class RankingUIWnd : BaseUIWndSingletonDestroyOnLoad<RankingUIWnd>
{
    const int PAGE_UNIT = 20;

    /// <summary>Height of the row with the hero's own rank; without it the list begins higher.</summary>
    const float OwnRow = 54;

    /// <summary>
    /// Order of the main tabs. Tab 1 is GAMEPLAY, whose value is 3, so a tab index and a category
    /// must not be mixed up.
    /// </summary>
    static readonly RANKING_CATEGORY_MAIN[] Mains =
    [
        RANKING_CATEGORY_MAIN.GENERAL,
        RANKING_CATEGORY_MAIN.GAMEPLAY,
        RANKING_CATEGORY_MAIN.GUILD,
    ];

    public TabRow main_tabs,
        sub_tabs;
    public RankingScrollItem myRanking;
    public UIScrollViewRecycle list;
    public Label txt_page,
        txt_desc,
        txt_error,
        txt_nodata;
    public Button btn_prev,
        btn_next;

    readonly Dictionary<RANKING_CATEGORY_MAIN, List<TData_Ranking>> mSubTabBtnNameDict = [];
    RANKING_CATEGORY_MAIN mCurSelectMainCategory;
    RANKING_CATEGORY mCurSelectSubCategory;
    int mCurPageNum,
        mPageMax;
    /// <summary>
    /// Height of the list's clip area with the own row shown, read in AwakeSelf before
    /// ShowMyRankingInfo changes it.
    /// </summary>
    float _height;

    protected override void AwakeSelf()
    {
        // Each group is cut to the number of sub tabs, as a ranking beyond that would have no tab.
        foreach (var main in Mains)
            mSubTabBtnNameDict[main] =
            [
                .. GExcelTableMgr
                    .RankingTable.arrayData.Where(row => row.RankingCategoryType == (int)main)
                    .OrderBy(static row => row.SortOrder)
                    .Take(sub_tabs.Transform.ChildCount),
            ];
        main_tabs.Chose = tab => OnClickMainTab((int)Mains[tab]);
        sub_tabs.Chose = tab => OnClickSubTab(mSubTabBtnNameDict[mCurSelectMainCategory][tab].RankingID);
        _height = list.Panel.ClipArea.W;
    }

    protected override void OnEnabled()
    {
        if (mCurSelectMainCategory == RANKING_CATEGORY_MAIN.NONE)
            OnClickMainTab((int)RANKING_CATEGORY_MAIN.GENERAL);
        else
            ShowOrAsk();
        if (Globals.isLockPacket)
            TrackingMgr.instance.ShowNoticePopup("notice_rank");
    }

    /// <summary>
    /// The category must be one from Mains; for another, the lookup of its rows throws.
    /// </summary>
    public void OnClickMainTab(int main)
    {
        mCurSelectMainCategory = (RANKING_CATEGORY_MAIN)main;
        main_tabs.Mark(Array.IndexOf(Mains, mCurSelectMainCategory));
        var rows = mSubTabBtnNameDict[mCurSelectMainCategory];
        for (var i = 0; i < sub_tabs.Transform.ChildCount; i++)
        {
            var tab = sub_tabs.Transform.GetChild(i).Owner;
            tab.SetActive(i < rows.Count);
            if (i < rows.Count)
                GUtil.SetUILabelText(tab, "txt", GetLanguageText(rows[i].Name));
        }
        sub_tabs.Get<Grid>().Reposition();
        // A group without rankings selects category 0, and Row is then null.
        OnClickSubTab(rows.FirstOrDefault()?.RankingID ?? 0);
    }

    public void OnClickSubTab(int category)
    {
        mCurSelectSubCategory = ConstRanking.curSelectCategory = (RANKING_CATEGORY)category;
        sub_tabs.Mark(mSubTabBtnNameDict[mCurSelectMainCategory].FindIndex(row => row.RankingID == category));
        mCurPageNum = 0;
        ShowOrAsk();
    }

    void ShowOrAsk()
    {
        ConstRanking.CheckServerId();
        if (Total == null)
            ConstRanking.Ask(mCurSelectSubCategory);
        // Drawn even without a list, so that the previous category's rows don't stay on screen
        // during the wait.
        ShowCurPageList();
        list.ResetPosition();
    }

    /// <summary>If the server has discarded the rankings, the list on screen stays until the player chooses a category.</summary>
    public override void WndRefresh()
    {
        if (Total != null || IsRefused)
            ShowCurPageList();
    }

    /// <summary>A refusal only counts if the chosen category has no list: the player may have switched since the request.</summary>
    bool IsRefused => ConstRanking.IsRefused && Total == null;

    bool OfGuilds => ConstRanking.IsOfGuilds(mCurSelectSubCategory);

    /// <summary>The ranking of the chosen category; null until the server has sent it.</summary>
    IReadOnlyList<object> Total =>
        OfGuilds ? ConstRanking.GetGuildRankingInfoList(mCurSelectSubCategory) : ConstRanking.GetRankingInfoList(mCurSelectSubCategory);

    TData_Ranking Row => mSubTabBtnNameDict[mCurSelectMainCategory].Find(row => row.RankingID == (int)mCurSelectSubCategory);

    [Callable]
    public void OnClickPagePrev()
    {
        mCurPageNum = Math.Max(0, mCurPageNum - 1);
        ShowOrAsk();
    }

    [Callable]
    public void OnClickPageNext()
    {
        // mPageMax is 0 while there is no list; the inner Max then keeps the page at 0 instead of
        // -1.
        mCurPageNum = Math.Min(mCurPageNum + 1, Math.Max(0, mPageMax - 1));
        ShowOrAsk();
    }

    void ShowCurPageList()
    {
        var (row, total) = (Row, Total);
        txt_desc.Text = row == null ? "" : GetLanguageText(row.Descriptions);
        // Rounds up: 41 entries give 60 / 20 = 3 pages, 40 give 59 / 20 = 2, and none gives 0.
        mPageMax = ((total?.Count ?? 0) + PAGE_UNIT - 1) / PAGE_UNIT;
        // The page number is kept until the list has arrived.
        if (total != null)
            mCurPageNum = Math.Clamp(mCurPageNum, 0, Math.Max(0, mPageMax - 1));
        txt_page.Text = $"{mCurPageNum + 1}";
        btn_prev.Owner.SetActive(mCurPageNum > 0);
        btn_next.Owner.SetActive(mCurPageNum < mPageMax - 1);
        txt_error.Owner.SetActive(IsRefused);
        // An empty list has arrived without entries; a null one has not arrived and does not show
        // this text.
        txt_nodata.Owner.SetActive(total is { Count: 0 });
        ShowMyRankingInfo(row);
        // Pages count from 0, so page 1 skips 20 entries and shows the 21st to the 40th.
        list.Show(
            [.. (total ?? []).Skip(mCurPageNum * PAGE_UNIT).Take(PAGE_UNIT)],
            (node, entry) => Fill(node.Get<RankingScrollItem>(), entry, row)
        );
    }

    void Fill(RankingScrollItem item, object entry, TData_Ranking row)
    {
        item.OnClickRankSlotItem = CallbackShowCharReferencePopup;
        // Total holds both kinds as object, so the entry's type picks the overload; whatever is
        // not a guild must be a player's entry, or the cast throws.
        if (entry is GUILD_RANKING_INFO guild)
            item.SetRankInfo(mCurSelectSubCategory, guild, row);
        else
            item.SetRankInfo(mCurSelectSubCategory, (PLAYER_RANKING_INFO)entry, row);
    }

    void ShowMyRankingInfo(TData_Ranking row)
    {
        object mine = OfGuilds ? ConstRanking.GetMyGuildRankingInfo(mCurSelectSubCategory) : ConstRanking.GetMyRankingInfo();
        // A refused category shows no own rank, whatever ConstRanking still holds.
        if (IsRefused)
            mine = null;
        myRanking.Owner.SetActive(mine != null);
        if (mine != null)
            Fill(myRanking, mine, row);
        var clip = list.Panel.ClipArea;
        var height = mine != null ? _height : _height + OwnRow;
        // The height is set to one of two exact values, so comparing floats for equality works,
        // and repeated calls don't shift the list again.
        if (clip.W == height)
            return;
        // Y is the middle of the clip area. When the height goes from 400 to 454, Y rises by 27,
        // so the lower edge stays and the upper one rises by 54.
        list.Panel.ClipArea = clip with { Y = clip.Y + (height - clip.W) / 2, W = height };
        // clip still holds the old height, so the rows move by the same distance as the upper
        // edge.
        list.mainGrid.Transform.LocalPosition += new Vector3(0, height - clip.W, 0);
    }

    static void CallbackShowCharReferencePopup(long charId)
    {
        // Guild rows carry -1 and so send no request.
        if (charId > 0 && Globals.isShowUserInfo)
            GamePacket.instance.SendReq_ReferenceChar(charId);
    }
}

/// <summary>List row for a hero's or a guild's rank.</summary>
public sealed class RankingScrollItem : Component
{
    public Label txt_ranking,
        txt_guild,
        txt_name,
        txt_score;
    public Sprite spr_ranking;
    public RankBadge badge;
    public SceneObject GuildMark;

    public Action<long> OnClickRankSlotItem;

    public long _charId { get; private set; }

    [Callable]
    public void OnClick() => OnClickRankSlotItem?.Invoke(_charId);

    public void SetCharMode(bool isChar)
    {
        badge.Owner.SetActive(isChar);
        txt_guild.Owner.SetActive(isChar);
        GuildMark.SetActive(!isChar);
    }

    /// <summary>
    /// Places 1 to 3 get a medal sprite, such as 07_dungeon_rank_2 for place 2; later ones show
    /// their number, and a place below 1 shows a dash.
    /// </summary>
    void ShowPlace(int place)
    {
        var medal = place is >= 1 and <= 3;
        spr_ranking.Owner.SetActive(medal);
        txt_ranking.Owner.SetActive(!medal);
        if (medal)
            spr_ranking.SpriteName = $"07_dungeon_rank_{place}";
        txt_ranking.Text = place < 1 ? "-" : $"{place}";
    }

    public void SetRankInfo(RANKING_CATEGORY category, PLAYER_RANKING_INFO info, TData_Ranking row)
    {
        var who = info.basic_info;
        _charId = who.char_id;
        SetCharMode(true);
        ShowPlace(info.ranking);
        SocialRows.ShowWho(badge, txt_name, who);
        txt_guild.Text = GUtilCore.Literal(info.guild_name ?? "");
        // The level ranking is built from level and mastery instead of the score; elsewhere a
        // negative score becomes a dash within the format. Without a table row there is no format,
        // so the whole text is a dash.
        txt_score.Text =
            row == null ? "-"
            : category == RANKING_CATEGORY.RANKING_LEVEL
                ? StringFormatKey(row.PointFormat, GUtilCore.GetShowLevel(who.char_level))
                    + StringFormatKey(row.PointFormat2, who.char_mastery_level)
            : StringFormatKey(row.PointFormat, info.score < 0 ? "-" : GUtilCore.NumberToCommaText(info.score));
    }

    public void SetRankInfo(RANKING_CATEGORY category, GUILD_RANKING_INFO info, TData_Ranking row)
    {
        _charId = -1;
        SetCharMode(false);
        // By now the row is in guild mode with -1 as its ID, so a click on it asks for no hero
        // even when there is no entry.
        if (info == null)
            return;
        ShowPlace(info.ranking);
        ConstGuild.SetGuildMark(GuildMark, info.guild_mark_info);
        txt_name.Text = GUtilCore.Literal(info.basic_info.guild_name);
        var score = GUtilCore.NumberToCommaText(info.score);
        // Just the two guild rankings named here show a score; another one leaves the text empty.
        txt_score.Text =
            row == null ? "-"
            : category == RANKING_CATEGORY.RANKING_GUILD_WARFARE ? StringFormatKey("PointFormat_RANKING_GUILD_WIN", score)
            : category == RANKING_CATEGORY.RANKING_GUILD_TOTAL ? score
            : "";
    }
}
