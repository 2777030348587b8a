/*
 * Leads the player through the market's levels and shows the list that belongs to the current one.
 * Three ids hold the place: main category, sub-category and item. A click changes them, clears the
 * old content and sends a request; the rows appear only when Refresh is called and RefreshSort
 * redraws from ConstMarket. An item id other than 0 means that offers are shown instead of kinds,
 * and the sorting, the buttons and the captions follow from that. The ids must therefore change
 * before anything that draws or sorts.
 */
namespace Vandor.Client;

/// <summary>Component for buying on the market: the player chooses a category, then a kind of item, then an offer. The server sends
/// complete lists, which the client sorts and filters.</summary>
public sealed partial class Market_BuyController : Component
{
    public enum TITLE_KEY
    {
        NONE = -1,
        MAIN,
        SUB,
        ITEM_ID,
        ITEM_LEVEL,
    }

    public sealed record TitleKeyInfo(TITLE_KEY _key = TITLE_KEY.NONE, string _titleName = "");

    /// <summary>
    /// Measures for the background behind the sub-category tabs, which stops growing at ten rows;
    /// ShowSubTabs combines them.
    /// </summary>
    const int SUB_MENU_LIMIT = 10,
        SUB_BG_HEIGHT_DEFAULT = 8,
        SUB_BG_GAP = 4,
        SUB_BG_HEIGHT_UNIT = 40;

    /// <summary>
    /// Where the panel with the sub-categories comes to rest. It starts 60 to the left, at -360,
    /// and slides here.
    /// </summary>
    static readonly Vector3 SubPlace = new(-300, -58, 0);

    public SceneObject btn_back,
        main_tabs,
        sub_panel,
        sorts,
        btn_refresh,
        btn_exist,
        spr_exist;
    public Sprite sub_back;
    public UIScrollViewRecycle sub_tabs,
        list;
    public Button txt_back_x2,
        txt_back;
    public Label txt_none;
    public TextInput input_search;
    public DropDown drop_class,
        drop_type;
    public PopupMarket_SearchResult search_result;
    public Market_ItemBuyInfo _itemBuyInfo;

    /// <summary>
    /// What the two captions at the top show, by position. A null entry keeps its place but hides
    /// its caption.
    /// </summary>
    readonly List<TitleKeyInfo> mSelectedTitleInfoList = [];
    /// <summary>
    /// The rows now on screen, after sorting and sifting. They aren't the full answer of the
    /// server, which ConstMarket holds.
    /// </summary>
    List<MARKET_CATEGORY_INFO> mMarketCategoryInfoList = [];
    List<MARKET_ITEM_INFO> mMarketItemList = [];
    /// <summary>
    /// Passed to ConstMarket when it picks the kinds to list. It survives a change of category and
    /// the closing of the page.
    /// </summary>
    bool mIsShowExistItemList = true;

    /// <summary>Ids of the chosen main category, sub-category and item; 0 for none.</summary>
    public int mCurMainCategoryState { get; set; }
    public int mCurSubCategoryState { get; set; }
    public int mCurSelectItemCategory { get; set; }

    /// <summary>
    /// Only the item id decides the level, so going back to a list of kinds means setting it to 0.
    /// </summary>
    bool IsItemLevel => mCurSelectItemCategory != 0;

    protected override void OnCreated()
    {
        // Clicks pass the id from the table, but SetActiveMainTab marks by position, so the
        // table's ids must run 1, 2, 3 in the order of its rows.
        GUtil.FillRows(
            main_tabs,
            GExcelTableMgr.MarketMainCategoryTable.arrayData,
            (tab, row) =>
            {
                GUtil.SetUILabelText(tab, "txt", GetLanguageText(row.MainCategoryName));
                GUtil.SetUIButtonOnClickEvent(tab.Get<Button>(), () => OnClick_MainCategory(row.MainCategoryId));
            }
        );
        drop_class.Items = [.. ClassEntries.Select(GetLanguageText)];
        // Added once at creation and not in OnEnabled, where they would pile up with each opening.
        drop_class.Changed.Add(OnChangeDropDownValue_00);
        drop_type.Changed.Add(OnChangeDropDownValue_01);
    }

    protected override void OnEnabled() => Init();

    protected override void OnDisabled()
    {
        (mCurMainCategoryState, mCurSubCategoryState, mCurSelectItemCategory) = (0, 0, 0);
        ClearContent();
        // The ids are 0 by now, so this leaves no entries and hides both captions.
        SetTitleKeyInfo();
    }

    /// <summary>Opens the first main category, whatever was shown before.</summary>
    void Init()
    {
        btn_back.SetActive(false);
        input_search.Text = "";
        ClearSearchResultList();
        _itemBuyInfo.Init();
        mCurSelectSortOption = GetSortOption(SORT_OPTION.GRADE);
        // Goes on to open that category's first sub-category, so opening the page sends one
        // request.
        OnClick_MainCategory(1);
    }

    /// <summary>
    /// Empties the list and hides what lies over it, so that no rows of the old choice remain while
    /// the answer is awaited. The ids and the sorting stay as they are.
    /// </summary>
    void ClearContent()
    {
        (mMarketCategoryInfoList, mMarketItemList) = ([], []);
        list.Show(mMarketItemList, static (_, _) => { });
        txt_none.Owner.SetActive(false);
        _itemBuyInfo.Owner.SetActive(false);
        // Search results would cover the next list.
        ClearSearchResultList();
    }

    // ---- Categories

    [Callable]
    public void OnClick_MainCategory(int tabNum)
    {
        (mCurMainCategoryState, mCurSubCategoryState, mCurSelectItemCategory) = (tabNum, 0, 0);
        btn_back.SetActive(false);
        ClearContent();
        sub_panel.Transform.LocalPosition = SubPlace with { X = SubPlace.X - 60 };
        // The tabs are filled and usable during the 0.3 seconds of the slide. Their scroll
        // position is reset below and once more when the slide ends.
        var slide = TweenPosition.Begin(sub_panel, 0.3f, SubPlace);
        slide.Easing = TweenEase.EaseOut;
        slide.Ended.Add(SetCategorySubTabReposition);
        SetActiveMainTab();
        // No tab is marked yet, since the sub-category is still 0. The id opened next is built
        // from text: 3 gives "301", so every main category needs a sub-category ending in 01.
        ShowSubTabs();
        // Open the first sub-category at once.
        OnClick_CategoryList(int.Parse(StringFormat("{0}01", tabNum), System.Globalization.CultureInfo.InvariantCulture));
        SetCategorySubTabReposition();
    }

    public void SetActiveMainTab()
    {
        for (var i = 0; i < main_tabs.Transform.ChildCount; i++)
            main_tabs.Transform.GetChild(i).Owner.Get<Button>().NormalSprite = mCurMainCategoryState == i + 1 ? "tab_on" : "tab";
    }

    void ShowSubTabs()
    {
        // A main category without rows gives an empty list, and the background is hidden.
        var rows = GExcelTableMgr.MarketSubCategoryTable.TryGetDataListById(mCurMainCategoryState) ?? [];
        var seen = Math.Min(rows.Count, SUB_MENU_LIMIT);
        // There is a gap between rows but not after the last: three rows give 8 + 120 + 8 = 136.
        // Beyond ten rows the height stays at 8 + 400 + 36 = 444, and the rest must be scrolled
        // to.
        sub_back.Height = SUB_BG_HEIGHT_DEFAULT + SUB_BG_HEIGHT_UNIT * seen + SUB_BG_GAP * (seen - 1);
        sub_back.Owner.SetActive(seen > 0);
        sub_tabs.Show(
            rows,
            (tab, row) =>
            {
                GUtil.SetUILabelText(tab, "txt", GetLanguageText(row.SubCategoryName));
                tab.Get<Button>().NormalSprite = mCurSubCategoryState == row.SubCategoryId ? "tab_on" : "tab";
                GUtil.SetUIButtonOnClickEvent(tab.Get<Button>(), () => OnClick_CategoryList(row.SubCategoryId));
            }
        );
    }

    public void SetCategorySubTabReposition() => sub_tabs.ResetPosition();

    /// <summary>
    /// Opens the kinds of a sub-category. The main category isn't changed, so it must already be
    /// the right one.
    /// </summary>
    public void OnClick_CategoryList(int categoryID)
    {
        (mCurSubCategoryState, mCurSelectItemCategory) = (categoryID, 0);
        btn_back.SetActive(true);
        ClearContent();
        // Reads the ids set above to choose the options, so it can't come before them.
        BeginSort(SORT_OPTION.GRADE);
        // The tabs compare themselves with the sub-category when they are filled, so the new id
        // has to be in place by now.
        sub_tabs.UpdateScrollView();
        GamePacket.instance.SendReq_SaleMarketCategoryList(categoryID);
    }

    /// <summary>
    /// Opens the offers of one item. The request also carries the sub-category, which callers must
    /// have set first, as GoTo does.
    /// </summary>
    public void OnClick_Category2List(int itemID)
    {
        mCurSelectItemCategory = itemID;
        btn_back.SetActive(true);
        ClearContent();
        BeginSort(SORT_OPTION.PRICE);
        GamePacket.instance.SendReq_SaleMarketItemList(mCurSubCategoryState, itemID);
    }

    /// <summary>Shows new data from the server; keeps the sorting and the position in the list.</summary>
    public void Refresh()
    {
        if (!Owner.ActiveInHierarchy)
            return;
        // Nothing is turned or reset here, because an answer may arrive while the player is
        // reading or has changed the sorting.
        RefreshSort(mCurSelectSortOption, false, false, keepsPlace: true);
        _itemBuyInfo.Refresh();
    }

    // ---- The list

    void ShowKinds(List<MARKET_CATEGORY_INFO> kinds, bool keepsPlace)
    {
        mMarketCategoryInfoList = kinds ?? [];
        list.Show(
            mMarketCategoryInfoList,
            (row, kind) =>
            {
                // The handler is assigned, not added, so filling the same row again doesn't make
                // one click count twice.
                var item = row.Get<MarketScrollItem>();
                item.SetCategory2Info(kind);
                item._onClickCategory2 = OnClick_Category2List;
            }
        );
        Shown(mMarketCategoryInfoList.Count, keepsPlace);
    }

    void ShowOffers(List<MARKET_ITEM_INFO> offers, bool keepsPlace)
    {
        mMarketItemList = offers ?? [];
        list.Show(
            mMarketItemList,
            (row, offer) =>
            {
                var item = row.Get<MarketScrollItem>();
                item.SetItemInfo(offer);
                item._onClickShowItemMarketInfo = ShowOffer;
            }
        );
        Shown(mMarketItemList.Count, keepsPlace);
    }

    /// <summary>
    /// Last step for both kinds of list. The captions change here, together with the rows, and not
    /// at the click that sent the request.
    /// </summary>
    void Shown(int count, bool keepsPlace)
    {
        txt_none.Owner.SetActive(count == 0);
        if (!keepsPlace)
            list.ResetPosition();
        SetTitleKeyInfo();
    }

    void ShowOffer(long marketSerialNum)
    {
        // The offer is looked up again by its serial number. If it can't be found any more, the
        // click does nothing.
        if (ConstMarket.GetLastSelectedMarketItemInfo(marketSerialNum) is not { } offer)
            return;
        _itemBuyInfo.Owner.SetActive(true);
        _itemBuyInfo.SetMarketItemInfo(offer);
        ConstMarket.AskPrice(offer.item_info);
    }

    [Callable]
    public void OnClick_ShowExistItem()
    {
        mIsShowExistItemList = !mIsShowExistItemList;
        spr_exist.SetActive(mIsShowExistItemList);
        // Needs no request, since ConstMarket picks from data it already has. At item level the
        // new setting takes effect in the next list of kinds.
        if (!IsItemLevel)
            RefreshSort(mCurSelectSortOption, false, false);
    }

    [Callable]
    public void OnClick_Refresh()
    {
        // Only offers are requested anew. The call below first redraws what is already held, from
        // the top of the list.
        if (IsItemLevel)
            GamePacket.instance.SendReq_SaleMarketItemList(mCurSubCategoryState, mCurSelectItemCategory);
        RefreshSort(mCurSelectSortOption, false, false);
    }

    // ---- Back buttons

    [Callable]
    public void OnClick_Back()
    {
        // Goes from offers to the kinds of their sub-category. From a list of kinds it goes no
        // further and only redraws the captions.
        btn_back.SetActive(mCurSubCategoryState != 0);
        // After a search, the list of the item's category hasn't been loaded yet.
        if (IsItemLevel && ConstMarket.GetCurrentSelectCategoryList(mCurSubCategoryState, true) == null)
            OnClick_CategoryList(mCurSubCategoryState);
        else if (IsItemLevel)
        {
            // Has to come before RefreshSort, which would otherwise show the offers again.
            mCurSelectItemCategory = 0;
            ClearContent();
            mCurSelectSortOption = GetSortOption(SORT_OPTION.GRADE);
            // With isInit the sort directions and the type filter start afresh; the data is
            // already there, so no request is sent.
            RefreshSort(mCurSelectSortOption, true, false);
        }
        SetTitleKeyInfo();
    }

    [Callable]
    public void OnClick_BackPrev() => OnClick_Back();

    [Callable]
    public void OnClick_BackPrevX2() => OnClick_Back();

    /// <summary>
    /// Rebuilds the captions from the ids. A list of kinds gives main and sub-category, an offer
    /// list only the item's name. An id missing from its table gives null, so its caption is hidden
    /// but the other keeps its position.
    /// </summary>
    void SetTitleKeyInfo()
    {
        mSelectedTitleInfoList.Clear();
        var main = GExcelTableMgr.MarketMainCategoryTable.TryGetData(mCurMainCategoryState);
        if (IsItemLevel)
        {
            mSelectedTitleInfoList.Add(
                GExcelTableMgr.ItemTable.TryGetData(mCurSelectItemCategory) is { } item ? new(TITLE_KEY.ITEM_ID, item.Name) : null
            );
            if (main is not { StepType: 3 })
                mSelectedTitleInfoList.Add(null);
        }
        else if (mCurMainCategoryState != 0)
        {
            mSelectedTitleInfoList.Add(main == null ? null : new(TITLE_KEY.MAIN, main.MainCategoryName));
            if (mCurSubCategoryState != 0)
                mSelectedTitleInfoList.Add(
                    GExcelTableMgr.MarketSubCategoryTable.TryGetData(mCurMainCategoryState, mCurSubCategoryState) is { } sub
                        ? new(TITLE_KEY.SUB, sub.SubCategoryName)
                        : null
                );
        }
        SetBackBtnCategory();
    }

    void SetBackBtnCategory()
    {
        Button[] captions = [txt_back_x2, txt_back];
        for (var i = 0; i < captions.Length; i++)
        {
            var entry = mSelectedTitleInfoList.ElementAtOrDefault(i);
            // Only a second caption gets the ">" in front, so a single one stands without it.
            var isLast = i > 0 && i == mSelectedTitleInfoList.Count - 1;
            captions[i].Owner.SetActive(entry != null);
            GUtil.SetUIButtonLabel(captions[i], entry == null ? "" : $"{(isLast ? ">   " : "")}{GetLanguageText(entry._titleName)}");
        }
        // Place the second caption after the end of the first.
        const float gap = 14;
        // Comes after the labels are set, because it measures the printed text. Positions are
        // taken as the middle of a widget: with x -100, width 200 and a text of 80, the text ends
        // at -120, and a second caption 60 wide goes to -120 + 14 + 30 = -76.
        var (first, second) = (txt_back_x2.Get<Widget>(), txt_back.Get<Widget>());
        var end = first.Transform.LocalPosition.X - first.Width / 2f + GUtilCore.GetChild<Label>(first.Owner, "txt").PrintedSize.X;
        second.Transform.LocalPosition = second.Transform.LocalPosition with { X = end + gap + second.Width / 2f };
    }

    // ---- Search

    [Callable]
    public void OnClick_Search()
    {
        var found = ConstMarket.GetDataMarketSearchItemList(input_search.Text);
        if (found == null)
        {
            GameMsgCore.Notice("UI_Market_NotFound");
            input_search.Text = "";
        }
        // After a failed search this passes null, which clears the results of the search before.
        search_result.SetSearchResultList(found);
    }

    [Callable]
    public void OnClick_SearchDelete()
    {
        input_search.Text = "";
        ClearSearchResultList();
    }

    public void ClearSearchResultList() => search_result.SetSearchResultList(null);

    public void SetSearchInput(string itemName) => input_search.Text = itemName;

    /// <summary>Opens the offers of an item that the player searched for.</summary>
    public void GoTo(int mainCategory, int subCategory, int itemID)
    {
        // Both categories are set before the tabs are drawn, so the right ones are marked. The
        // kinds of the sub-category aren't requested, which is why OnClick_Back may have to load
        // them.
        mCurMainCategoryState = mainCategory;
        SetActiveMainTab();
        mCurSubCategoryState = subCategory;
        ShowSubTabs();
        OnClick_Category2List(itemID);
    }
}
