/*
 * Decides in which order and through which filters the market's list appears, and keeps the sort
 * buttons and drop-downs in step with it. BeginSort only resets the options for a list that is
 * still on its way; rows appear when RefreshSort runs over the data held by ConstMarket.
 * RefreshSort settles the directions, draws the controls, then sorts, sifts and hands the result
 * to ShowKinds or ShowOffers. The chosen category and item ids decide which options and filters
 * apply, so they must be set before either method is called.
 */
namespace Vandor.Client;

// Sorting and filtering the market's lists.
public sealed partial class Market_BuyController
{
    /// <summary>
    /// Ids of sub-categories. They start with the number of their main category:
    /// IsClassFilterActive pairs 106 with main category 1 and the other three with 3.
    /// </summary>
    const int Jewels = 106,
        Shapes = 303,
        ClassWings = 304,
        Costumes = 305;

    const string All = "UI_StorageCategory_TabName_230001";

    // Texts of the filters. The index is the number of the class, the kind of transformation, or the part of the body; 0 shows all.
    static readonly string[] ClassEntries = [All, "Class_Slayer", "Class_Wizard", "Class_Berserker", "Class_Ranger"],
        ShapeEntries =

        [
            All,
            "UI_StorageCategory_TabName_230002",
            "UI_StorageCategory_TabName_230003",
            "UI_StorageCategory_TabName_230004",
            "UI_StorageCategory_TabName_230005",
        ],
        CostumeEntries =

        [
            All,
            "UI_Costume_Shop_Category_Weapon",
            "UI_Costume_Shop_Category_Head",
            "UI_Costume_Shop_Category_Body",
            "UI_Costume_Shop_Category_Hand",
            "UI_Costume_Shop_Category_Shoes",
            "UI_Costume_Shop_Category_Wing",
        ];

    /// <summary>
    /// The texts are the last parts of language keys that ShowSorts completes. An option that
    /// OfferSorts can add needs an entry here, or the lookup throws.
    /// </summary>
    static readonly Dictionary<SORT_OPTION, (string Plain, string Rising, string Falling)> Captions = new()
    {
        [SORT_OPTION.GRADE] = ("Grade", "GradeMax", "GradeMin"),
        [SORT_OPTION.NAME_KOREAN] = ("Name", "NameDirect", "NameUnDirect"),
        [SORT_OPTION.LEVEL] = ("Level", "LevelMax", "LevelMin"),
        [SORT_OPTION.ENCHANT] = ("Growth", "GrowthMax", "GrowthMin"),
        [SORT_OPTION.PRICE] = ("SellCost", "SellCostMax", "SellCostMin"),
    };

    /// <summary>
    /// The first list keeps the options created so far, so their directions outlive a change of
    /// category. The second holds those offered for the current list, in the order of the buttons.
    /// </summary>
    readonly List<SortOption> mSortOptionTotalList = [],
        mSortOptionList = [];
    /// <summary>
    /// The previous option is the one used by the last RefreshSort. Comparing with it tells a
    /// second click on the same button from a first one.
    /// </summary>
    SortOption mCurSelectSortOption,
        mPrevSelectSortOption;
    /// <summary>
    /// Null until the filter is first needed, because 0 is a real choice that shows all classes.
    /// From then on the choice is kept across categories.
    /// </summary>
    int? mCurSelectedClass;
    /// <summary>
    /// An index into ShapeEntries or CostumeEntries, depending on the sub-category, so it has no
    /// meaning in another one and goes back to 0 there.
    /// </summary>
    int mCurSelectedDropDownChangeformType;
    /// <summary>
    /// True while ShowDropDowns sets the drop-downs, so that their change handlers ignore it.
    /// </summary>
    bool _isFilling;

    int SelectedClass => mCurSelectedClass ??= GetCurrentPlayerClassId_Int();

    /// <summary>The single instance of a sort option, which remembers its direction.</summary>
    SortOption GetSortOption(SORT_OPTION option)
    {
        // Options are compared with == elsewhere, so asking twice for one kind must return the
        // same object.
        if (mSortOptionTotalList.Find(known => known._sortOption == option) is { } found)
            return found;
        mSortOptionTotalList.Add(found = new(option, true));
        return found;
    }

    SortOption GetSortOption_Init(SORT_OPTION option, bool isAsending)
    {
        var found = GetSortOption(option);
        found._isAsending = isAsending;
        return found;
    }

    /// <summary>
    /// Rebuilds the offered options from the current ids. With isInit they get their starting
    /// directions, otherwise they keep the ones they have. The order of the Add calls is the order
    /// of the buttons, and OnClick_Align takes an index into it.
    /// </summary>
    void OfferSorts(bool isInit)
    {
        mSortOptionList.Clear();
        if (mCurSubCategoryState == 0)
            return;
        void Add(SORT_OPTION option, bool isRising) =>
            mSortOptionList.Add(isInit ? GetSortOption_Init(option, isRising) : GetSortOption(option));
        // Kinds of items have no price or level of their own to sort by here, so only grade and
        // name are offered.
        if (!IsItemLevel)
        {
            Add(SORT_OPTION.GRADE, false);
            Add(SORT_OPTION.NAME_KOREAN, true);
            return;
        }
        // For example, main category 1 offers price, enchant and level, main category 4 price and
        // level, and costumes (305) only price.
        Add(SORT_OPTION.PRICE, true);
        if (mCurMainCategoryState is 1 or 2)
            Add(SORT_OPTION.ENCHANT, false);
        if (mCurMainCategoryState <= 4 && mCurSubCategoryState != Costumes)
            Add(SORT_OPTION.LEVEL, false);
    }

    /// <summary>Resets sorting and filters for a new list, which arrives with the server's answer.</summary>
    void BeginSort(SORT_OPTION option)
    {
        // The previous option isn't touched here; the RefreshSort that follows the answer brings
        // it up to date.
        mCurSelectSortOption = GetSortOption(option);
        mCurSelectedDropDownChangeformType = 0;
        OfferSorts(isInit: true);
    }

    /// <summary>Sorts, filters and shows the current list. All changes of the list go through this method.</summary>
    void RefreshSort(SortOption sortOption, bool isInit, bool isInvert, bool keepsPlace = false)
    {
        // Without an option, offers go by price and kinds by grade. With no sub-category chosen it
        // stays null, and no list is shown below.
        sortOption ??=
            IsItemLevel ? GetSortOption(SORT_OPTION.PRICE)
            : mCurSubCategoryState != 0 ? GetSortOption(SORT_OPTION.GRADE)
            : null;
        OfferSorts(isInit);
        // A second click on the same option turns it round; otherwise price starts rising and the
        // rest falling. For example, kinds open with grade falling, so a click on grade makes it
        // rise, and the next makes it fall again. After isInit the directions are fresh and must
        // not be turned.
        if (isInit)
            mCurSelectedDropDownChangeformType = 0;
        else if (isInvert)
            foreach (var option in mSortOptionList)
                option._isAsending =
                    option == sortOption && option == mPrevSelectSortOption ? !option._isAsending : option._sortOption == SORT_OPTION.PRICE;
        // Must follow the comparison above, which still needs the option of the last run.
        mPrevSelectSortOption = mCurSelectSortOption;
        ShowSorts();
        // Must run before sifting, because it sets the type filter back to 0 where that filter
        // doesn't apply.
        ShowDropDowns();
        // If ConstMarket has no offers, null goes on to ShowOffers, which shows it as an empty
        // list.
        if (IsItemLevel)
            ShowOffers(
                // A late answer may hold the offers of an item that was chosen before.
                Sift(ConstMarket.GetCurrentSelectItemList_ByLast(sortOption))
                    ?.FindAll(offer => offer.item_info?.item_id == mCurSelectItemCategory),
                keepsPlace
            );
        else if (mCurSubCategoryState != 0)
            ShowKinds(Sift(Sort(sortOption)), keepsPlace);
    }

    List<MARKET_CATEGORY_INFO> Sort(SortOption sortOption)
    {
        // Empty if the last answer was about another category.
        var kinds = ConstMarket.GetCurrentSelectCategoryList(mCurSubCategoryState, mIsShowExistItemList);
        // An option that doesn't fit kinds leaves the rows as they were last shown.
        return sortOption?._sortOption switch
        {
            SORT_OPTION.NAME_KOREAN => ConstMarket.GetCurrentSelectItemList_SortByKorean(kinds, sortOption._isAsending),
            SORT_OPTION.GRADE => ConstMarket.GetCurrentSelectItemList_SortByGrade(kinds, sortOption._isAsending),
            _ => mMarketCategoryInfoList,
        };
    }

    // ---- Filters

    eChangeformMarketCategory ShapeKind => (eChangeformMarketCategory)mCurSelectedDropDownChangeformType;

    /// <summary>
    /// The class filter works only on kinds, never on offers. In main category 1 it covers
    /// everything but 106; in 3 it covers 304, 305, and 303 while the type filter is at 0 or 1.
    /// ShowDropDowns uses the same test, so the drop-down is visible just when it has an effect.
    /// </summary>
    bool IsClassFilterActive =>
        !IsItemLevel
        && mCurSubCategoryState != 0
        && (
            mCurMainCategoryState == 1 && mCurSubCategoryState != Jewels
            || mCurMainCategoryState == 3
                && (
                    mCurSubCategoryState is ClassWings or Costumes
                    || mCurSubCategoryState == Shapes && mCurSelectedDropDownChangeformType <= 1
                )
        );

    /// <summary>
    /// The class filter comes first, and the type filter then narrows its result, so a kind has to
    /// pass both.
    /// </summary>
    List<MARKET_CATEGORY_INFO> Sift(List<MARKET_CATEGORY_INFO> kinds)
    {
        if (IsClassFilterActive)
            kinds = ConstMarket.GetFilteredClass_MakretCategoryList((ePlayerClassId)SelectedClass, kinds);
        return mCurSubCategoryState switch
        {
            Costumes => ConstMarket.GetFilteredCostumeSlotType_MakretCategoryList(
                (eCostumeEquipSlotType)mCurSelectedDropDownChangeformType,
                kinds
            ),
            Shapes => ConstMarket.GetFilteredChangeformType_MakretCategoryList(
                ShapeKind,
                kinds,
                ShapeKind == eChangeformMarketCategory.GrownMaterial
            ),
            _ => kinds,
        };
    }

    /// <summary>
    /// There is no class filter here. RefreshSort reaches this after ShowDropDowns has set the type
    /// to 0 at item level.
    /// </summary>
    List<MARKET_ITEM_INFO> Sift(List<MARKET_ITEM_INFO> offers) =>
        mCurSubCategoryState switch
        {
            Costumes => ConstMarket.GetFilteredCostumeSlotType_MakretItemList(
                (eCostumeEquipSlotType)mCurSelectedDropDownChangeformType,
                offers
            ),
            Shapes => ConstMarket.GetFilteredChangeformType_MakretItemList(
                ShapeKind,
                offers,
                ShapeKind == eChangeformMarketCategory.GrownMaterial
            ),
            _ => offers,
        };

    // ---- Choosing sorting and filters

    void ShowSorts()
    {
        btn_refresh.SetActive(mCurMainCategoryState != 0 && mCurSubCategoryState != 0);
        btn_exist.SetActive(!IsItemLevel && mCurSubCategoryState != 0);
        // The number of buttons is fixed by the scene. Those without an option are hidden, and
        // options beyond the last button wouldn't show.
        for (var i = 0; i < sorts.Transform.ChildCount; i++)
        {
            var button = sorts.Transform.GetChild(i).Owner;
            var option = mSortOptionList.ElementAtOrDefault(i);
            button.SetActive(option != null);
            if (option == null)
                continue;
            // The chosen option shows its direction: rising price gives
            // "UI_Market_TradegoodsListSort_SellCostMax", while an option that isn't chosen ends
            // in plain "SellCost".
            var (plain, rising, falling) = Captions[option._sortOption];
            var isActive = option == mCurSelectSortOption;
            GUtil.SetUIButtonLabel(
                button.Get<Button>(),
                GetLanguageText(
                    "UI_Market_TradegoodsListSort_"
                        + (
                            !isActive ? plain
                            : option._isAsending ? rising
                            : falling
                        )
                )
            );
            button.Get<Button>().NormalSprite = isActive ? "tab_on" : "tab";
        }
    }

    [Callable]
    public void OnClick_Align(int index)
    {
        // If there is still no sub-category, the list stays empty and the click is ignored below.
        if (mSortOptionList.Count == 0)
            OfferSorts(isInit: true);
        if (mSortOptionList.ElementAtOrDefault(index) is not { } option)
            return;
        // Set before RefreshSort, which marks this option's button and remembers it as the
        // previous one.
        mCurSelectSortOption = option;
        RefreshSort(option, false, true);
    }

    void ShowDropDowns()
    {
        // Setting an index could raise Changed, and its handler would call RefreshSort, which
        // leads back here.
        _isFilling = true;
        drop_class.Owner.SetActive(IsClassFilterActive);
        drop_class.Index = SelectedClass;
        var hasType = !IsItemLevel && mCurSubCategoryState is Shapes or Costumes;
        if (IsItemLevel || !hasType)
            (hasType, mCurSelectedDropDownChangeformType) = (false, 0);
        drop_type.Owner.SetActive(hasType);
        // The two sub-categories share one drop-down, so its texts are replaced before the index
        // is set.
        drop_type.Items = [.. (mCurSubCategoryState == Costumes ? CostumeEntries : ShapeEntries).Select(GetLanguageText)];
        drop_type.Index = mCurSelectedDropDownChangeformType;
        _isFilling = false;
    }

    void OnChangeDropDownValue_00()
    {
        if (_isFilling || drop_class.Index < 0)
            return;
        // The choice is kept even if the filter is inactive now; only the redraw is skipped.
        mCurSelectedClass = drop_class.Index;
        if (IsClassFilterActive)
            RefreshSort(mCurSelectSortOption, false, false);
    }

    void OnChangeDropDownValue_01()
    {
        if (_isFilling || drop_type.Index < 0)
            return;
        mCurSelectedDropDownChangeformType = drop_type.Index;
        // isInit must be false here, because true would put the type just chosen back to 0.
        RefreshSort(mCurSelectSortOption, false, false);
    }
}
