/*
 * Drives the shop window from the choice of a shop down to the board that shows its goods.
 * ShowShopWindow sets the shop, tabs and title, SetCategory settles the category and fills the
 * column beside the goods, and SetGoodsWindowBg switches on the one board that fits. The current
 * shop is kept in ConstShop, where the tab buttons read it too, while the category is a field of
 * the window. Tabs and category rows call back into the window on a click, and WndRefresh repeats
 * the drawing for the same choice without scrolling back.
 */
namespace Vandor.Client;

/// <summary>Window of all shops: the main shops have tabs, merchants' shops open alone. Each category has a kind of board for its
/// goods.</summary>
public sealed partial class ShopUIWnd : BaseUIWndSingletonDestroyOnLoad<ShopUIWnd>
{
    /// <summary>
    /// The main tabs are numbered from FirstSubCategory in the order of their shop IDs: 120, 121
    /// and so on.
    /// </summary>
    const int FirstSubCategory = 120,
        GuildShopSubCategory = 95;
    /// <summary>
    /// X position of the boards while the category column is visible; without the column they move
    /// to 0.
    /// </summary>
    const float BesideCategories = 92;

    /// <summary>
    /// Matched to the visible costume categories by position, so the order here must follow the
    /// order of the category rows.
    /// </summary>
    static readonly string[] costumeCategoryIconArray =
    [
        "04_base_equip_package",
        "04_base_equip_weapon",
        "04_base_equip_helm",
        "04_base_equip_armor",
        "04_base_equip_bag",
        "04_base_equip_gloves",
        "04_base_equip_boots",
        "04_base_equip_set",
    ];

    public SceneObject tabs,
        categories,
        boards;
    public Label mFontNoGoods;
    public ShopListBoard cSmallListBoard,
        cLargeListBoard;
    public ShopSingleItemBoard cSingleItemBoard;
    public ShopListBoardCostume cCostumeItemBoard;
    public ShopEventBannerBoard cEventBannerBoard;

    /// <summary>
    /// Index of the category, counted from 1; 0 means that the shop has no categories.
    /// </summary>
    int curCategoryID;

    static int curShopID
    {
        get => ConstShop._curShopID;
        set => ConstShop._curShopID = value;
    }
    public ShopListBoardCostume _costumeItemBoard => cCostumeItemBoard;

    static IEnumerable<TData_Shop> MainShops =>
        GExcelTableMgr.ShopTable.arrayData.Where(row => row.ShopType == 1).OrderBy(row => row.ShopID);

    /// <summary>
    /// Reopens the shop and category that were shown last; a category of 0 leads to the first one.
    /// </summary>
    protected override void OnEnabled()
    {
        ShowShopWindow(curShopID, curCategoryID);
        TrackingMgr.instance.ShowNoticePopup("notice_shop");
    }

    protected override void OnDisabled() => CloseAllPopup();

    public override void ShowFirstPage() => ShowShopWindow(ConstShop.MainShop, 0);

    // ---- Choosing the shop

    /// <summary>Opens a shop on a category; 0 means the first one.</summary>
    public void ShowShopWindow(int shopId, int categoryId)
    {
        // An unknown shop is only logged, and the window keeps the shop and category it had.
        if (GExcelTableMgr.ShopTable.TryGetData(shopId) is not { } shop)
        {
            GLog.LogWarning("IsValidData - " + shopId);
            return;
        }
        ConstShop.DateShopCountRefresh();
        // Must be set before ShowInTopMenu, which tells main shops from merchants' shops by
        // whether the tabs are active.
        tabs.SetActive(shop.ShopType == 1);
        var id = FirstSubCategory;
        // Set before the tabs are filled, since each one compares its shop with it to look chosen,
        // and before ShowInTopMenu, which reads it for the title.
        curShopID = shopId;
        GUtil.FillRows(tabs, [.. MainShops], (tab, row) => tab.Get<ShopUITabButton>().Set(row, id++, row.ShopID == curShopID));
        ShowInTopMenu();
        SetCategory(shopId, categoryId);
    }

    public override void ShowInTopMenu()
    {
        if (tabs.Active)
        {
            PopupTopMenu.SetTitle(GetMenuName(nameof(ShopUIWnd)));
            // Every tab is asked, but only the one whose shop is open reacts and sets the
            // currencies.
            foreach (var tab in tabs.GetAllInChildren<ShopUITabButton>())
                tab.ShowGoods();
            return;
        }
        PopupTopMenu.SetTitle(GetLanguageText(GExcelTableMgr.ShopTable.TryGetData(curShopID)?.Name));
        if (ConstShop.IsGuildShop() && PopupUIWnd.TryGetPopupUI<PopupTopMenu>(PopupTopMenu.TopMenuAssetName).Is(out var bar))
            bar.SetGoods(GuildShopSubCategory);
    }

    /// <summary>Opens the category that sells a currency, or the first category if none does.</summary>
    public void ShowShopWindowByIdentifyKey(int identifyKey)
    {
        // No category is looked up for the blue currency itself; the one that sells the gold
        // currency is opened instead.
        var row = ConstShop.GetCategoryByShortcutIdentifyKey(
            identifyKey == (int)eCurrencyType.Currency_BlueTolen ? (int)eCurrencyType.Currency_GoldTolen : identifyKey
        );
        // Without a matching category this becomes the main shop with category 0, which
        // SetCategory turns into the first.
        ShowShopWindow(row?.ShopID ?? ConstShop.MainShop, row?.Index ?? 0);
    }

    public void UpdateBadge()
    {
        // Walks the direct children, so each child of the tabs object must carry a
        // ShopUITabButton. Those not yet given a shop skip their badge.
        for (var i = 0; i < tabs.Transform.ChildCount; i++)
            tabs.Transform.GetChild(i).Owner.Get<ShopUITabButton>().UpdateBadge();
        BadgeUIMgr2.instance.UpdateBadge(eBadgeType.MenuShop, eCreateType.MainMenu);
    }

    // ---- Choosing the category

    public void SetCategory(int shopId, int categoryId)
    {
        (curShopID, curCategoryID) = (shopId, ConstShop.IsCategoryExist(shopId) ? Math.Max(1, categoryId) : 0);
        // The category is settled by now: in a shop with categories a request for 0 has become 1,
        // and in a shop without them even a request for 3 has become 0.
        FillCategories();
        // A newly chosen category starts at the top of its list, unlike a refresh, which passes
        // false.
        SetGoodsWindowBg(curShopID, curCategoryID, true);
    }

    void FillCategories()
    {
        categories.SetActive(curCategoryID > 0);
        if (curCategoryID == 0)
            return;
        var rows = ConstShop.GetVisibleCategoryList(curShopID) ?? [];
        // Icons appear only if all visible categories are of the costume kind; a single other one
        // leaves the whole column without icons.
        var isDress = rows.TrueForAll(row => row.GoodsDisplayType == (int)ConstShop.GoodsDisplayType.Costume);
        // Counts the rows as they are filled. The array has eight icons, so a ninth costume
        // category gets null and is shown without one.
        var place = 0;
        GUtil.FillRows(
            categories,
            rows,
            (row, category) =>
                row.Get<ShopCategoryScrollItem>()
                    .SetCategoryItem(
                        category,
                        isDress ? costumeCategoryIconArray.ElementAtOrDefault(place++) : null,
                        category.Index == curCategoryID
                    )
        );
    }

    /// <summary>Shows the kind of board that the category uses.</summary>
    public void SetGoodsWindowBg(int shopId, int categoryId, bool reposition)
    {
        // Taken as given, without the correction that SetCategory makes, so callers must pass an
        // index that is already valid for the shop.
        curCategoryID = categoryId;
        boards.Transform.LocalPosition = boards.Transform.LocalPosition with { X = categoryId > 0 ? BesideCategories : 0 };
        // A category without a table row counts as Huge, so a shop without categories, which uses
        // index 0, falls back to the single item board.
        var type = (ConstShop.GoodsDisplayType)(
            GExcelTableMgr.ShopCategoryTable.TryGetData(shopId, categoryId)?.GoodsDisplayType ?? (int)ConstShop.GoodsDisplayType.Huge
        );
        // All five boards are switched before one is filled, so the board is already active when
        // it gets its goods. A type not listed here hides them all and logs a warning.
        cSmallListBoard.Owner.SetActive(type == ConstShop.GoodsDisplayType.Small);
        cLargeListBoard.Owner.SetActive(type == ConstShop.GoodsDisplayType.Large);
        cSingleItemBoard.Owner.SetActive(type == ConstShop.GoodsDisplayType.Huge);
        cCostumeItemBoard.Owner.SetActive(type == ConstShop.GoodsDisplayType.Costume);
        cEventBannerBoard.Owner.SetActive(type == ConstShop.GoodsDisplayType.Banner);
        switch (type)
        {
            case ConstShop.GoodsDisplayType.Small:
                cSmallListBoard.ShowShopGoods(shopId, categoryId, reposition);
                break;
            case ConstShop.GoodsDisplayType.Large:
                cLargeListBoard.ShowShopGoods(shopId, categoryId, reposition);
                break;
            case ConstShop.GoodsDisplayType.Huge:
                cSingleItemBoard.ShowSingleItem(shopId, categoryId);
                break;
            case ConstShop.GoodsDisplayType.Costume:
                cCostumeItemBoard.ShowShopGoods(shopId, categoryId, reposition);
                break;
            case ConstShop.GoodsDisplayType.Banner:
                cEventBannerBoard.ShowSingleItem(shopId, categoryId);
                break;
            default:
                GLog.LogWarning("Unknown GoodsDisplayType - " + (int)type);
                break;
        }
    }

    public void SetActiveNoGoodsText(bool isShown)
    {
        mFontNoGoods.Owner.SetActive(isShown);
        // If goods will come at a later level, the text names that level, otherwise it says there
        // are none. Both are looked up for the current shop and category, which must therefore be
        // set before this is called.
        if (isShown)
            mFontNoGoods.Text = ConstShop.NextLevelOf(curShopID, curCategoryID) is { } level
                ? StringFormatKey("UI_Shop_NoGoodsYet", GUtilCore.GetShowLevel(level))
                : GetLanguageText("UI_Shop_NoGoods");
    }

    public override void WndRefresh()
    {
        // A hidden window can skip this, because OnEnabled draws everything again.
        if (!Owner.ActiveInHierarchy)
            return;
        FillCategories();
        SetGoodsWindowBg(curShopID, curCategoryID, false);
        UpdateBadge();
    }

    /// <summary>Called when a shop event has begun or ended, since its goods may no longer be on sale.</summary>
    public void RefreshShopEventCampaign() => WndRefresh();
}

/// <summary>Tab of a main shop.</summary>
public sealed class ShopUITabButton : Component
{
    /// <summary>
    /// Stays 0 until Set is called, and UpdateBadge does nothing for a tab in that state.
    /// </summary>
    int _shop;

    public void Set(TData_Shop shop, int subCategory, bool isChosen)
    {
        _shop = shop.ShopID;
        GUtil.SetUILabelText(Owner, "txt", GetLanguageText(shop.Name));
        Get<Button>().NormalSprite = isChosen ? "tab_on" : "tab";
        var menu = Get<UISubCategory>();
        menu.mUISubCategoryID = subCategory;
        menu.LockCheck();
        UpdateBadge();
    }

    /// <summary>Makes the top bar show this shop's currencies if it is open.</summary>
    public void ShowGoods()
    {
        if (_shop == ConstShop._curShopID)
            Get<UISubCategory>().OnClick();
    }

    public void UpdateBadge()
    {
        if (_shop > 0)
            GUtilCore.GetChild<UIBadge>(Owner, "spr_badge").ShowBadge(ConstShop.CheckFreeOfferGoods(_shop));
    }

    [Callable]
    public void OnClick() => ShopUIWnd.instance.ShowShopWindow(_shop, 0);
}

/// <summary>List row for a category, in the column beside the goods.</summary>
public sealed class ShopCategoryScrollItem : Component
{
    TData_ShopCategory _category;

    public TData_ShopCategory GetCategoryData() => _category;

    public void SetCategoryItem(TData_ShopCategory category, string icon, bool isChosen)
    {
        _category = category;
        Get<Button>().NormalSprite = isChosen ? "tab_on" : "tab";
        var label = GUtilCore.GetChild<Label>(Owner, "txt");
        label.Text = GetLanguageText(category.Name);
        // Moves the name aside to make room for the icon.
        label.Transform.LocalPosition = new(icon == null ? 0 : 13, 0, 0);
        var picture = GUtilCore.GetChild<Sprite>(Owner, "spr_icon");
        // Hidden as well as shown here, so a row that is filled again without an icon does not
        // keep the previous one.
        picture.Owner.SetActive(icon != null);
        if (icon != null)
            picture.SpriteName = icon;
        // Looks at this category alone, whereas the tab's badge covers the whole shop.
        GUtilCore.GetChild<UIBadge>(Owner, "spr_badge").ShowBadge(ConstShop.CheckFreeOfferGoods(category.ShopID, category.Index));
    }

    /// <summary>
    /// Goes through the window, so that the whole column is filled again and the highlight moves to
    /// this row.
    /// </summary>
    [Callable]
    public void OnClick_Category() => ShopUIWnd.instance.SetCategory(_category.ShopID, _category.Index);
}
