/*
 * Shows the currencies that the top bar's current subcategory leaves out, with icon, name and
 * amount. SpreadCurrency fills the rows, fits the background to them and starts the slide; a
 * second call closes the list, as does OnAreaTouch. Opening and closing both report to the top bar
 * through SetBtnCurrencyInfoFold.
 */
namespace Vandor.Client;

/// <summary>List below the top bar that slides out and shows the currencies that the bar itself doesn't.</summary>
public sealed class SpreadCurrencyInfo : Component
{
    const int Currencies = 16,
        Gap = 10;
    const float SlideTime = 0.2f;

    public Grid mSlotGrid;
    public SceneObject mTwnSpread;
    public Sprite back;

    /// <summary>
    /// True during the slide, when OnAreaTouch is ignored; SpreadCurrency can still close the list.
    /// </summary>
    bool bBlockFlag;

    static PopupTopMenu Bar => PopupUIWnd.TryGetPopupUI<PopupTopMenu>(PopupTopMenu.TopMenuAssetName);

    /// <summary>Opens the list, or closes it if it is open.</summary>
    public void SpreadCurrency()
    {
        if (Owner.Active)
        {
            CloseUI();
            return;
        }
        Bar.SetBtnCurrencyInfoFold(false);
        var rows = ListOf(Bar.UISubCategoryId);
        Owner.SetActive(true);
        GUtil.FillRows(mSlotGrid.Owner, rows, Fill);
        // Three rows of height 40 give 3 * 40 + 10 = 130. The list then starts that far from its
        // resting place at zero.
        back.Height = (int)mSlotGrid.CellHeight * rows.Count + Gap;
        mTwnSpread.Transform.LocalPosition = new(0, back.Height, 0);
        bBlockFlag = true;
        TweenPosition.Begin(mTwnSpread, SlideTime, default).Ended.Set(() => bBlockFlag = false);
    }

    static List<TData_Item> ListOf(int subCategory)
    {
        // A subcategory without a row gives an empty list, not one of all currencies.
        if (GExcelTableMgr.UISubCategoryTable.TryGetData(subCategory) is not { } shown)
            return [];
        return
        [
            .. Enumerable
                .Range(1, Currencies)
                .Except([shown.CurrencyType, shown.CurrencyType2, shown.CurrencyType3, shown.CurrencyType4])
                .Select(id => GExcelTableMgr.ItemTable.TryGetData(id))
                .Where(row => row is { TopMenuCurrency: 1 }),
        ];
    }

    static void Fill(SceneObject slot, TData_Item row)
    {
        GUtil.SetUISpriteAtlasSpr(slot, "spr_icon", row.IconAtlas, row.IconSprite);
        GUtil.SetUILabelText(slot, "txt_value", GUtilCore.NumberToCommaText(ConstItem.GetItemAmount(row.ItemID, true, true, true, 0)));
        GUtil.SetUILabelText(slot, "txt_name", GetLanguageText(row.Name));
    }

    public void CloseUI()
    {
        Owner.SetActive(false);
        Bar.SetBtnCurrencyInfoFold(true);
    }

    [Callable]
    public void OnAreaTouch()
    {
        if (!bBlockFlag)
            CloseUI();
    }
}
