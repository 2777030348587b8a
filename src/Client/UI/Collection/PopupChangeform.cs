/*
 * Lists the transformation items of the bag in three tabs, shows the details of the chosen one,
 * and asks to transform or change back. Opening the popup, switching tabs and a finished
 * transformation go through Refresh, which chooses the item in use and calls Fill. Fill rebuilds
 * the rows from the bag and ends in ShowDetail, which sets the texts and decides whether the start
 * button is blocked. The tab index and the chosen item are the state that these steps share. For
 * an item that expires, ShowDetail also starts ShowLeft as a repeating timer, which has to be
 * cancelled when the detail changes or the popup closes.
 */
namespace Vandor.Client;

/// <summary>Popup that lists the transformations my hero can use, with their duration and cost.</summary>
public sealed class PopupChangeform : BasePopup
{
    /// <summary>
    /// Tab indexes start at 0 while ChangeformType starts at 1, so FirstBodies = 1 is the tab for
    /// type 2.
    /// </summary>
    const int FirstBodies = 1,
        Kinds = 3,
        BesideTheEdge = -226;

    public SceneObject tabs,
        rows,
        detail,
        txt_none;
    public Label txt_name,
        txt_power,
        txt_time,
        txt_cost,
        txt_gather,
        txt_left,
        txt_start;
    public Sprite spr_cost;
    public Button btn_start;
    public ScrollView scroll;

    int mTabIndex = FirstBodies;
    /// <summary>
    /// The chosen copy, or null. ShowDetail reads it again from the bag by serial number, so don't
    /// keep other references to the object.
    /// </summary>
    ITEM_INFO mCurSelectedChangeformItemInfo;

    /// <summary>
    /// Null if the item has no row. Usable drops such items, which is why OnEnabled, Fill and
    /// FillRow use the result without a check.
    /// </summary>
    static TData_ItemChangeform FormOf(ITEM_INFO item) => GExcelTableMgr.ItemChangeformTable.TryGetData(item.item_id);

    public static void Toggle()
    {
        var popup = PopupUIWnd.TryGetPopupUI(nameof(PopupChangeform), eAnchorType.CENTER_RIGHT);
        if (popup == null)
            return;
        if (popup.Active)
            PopupUIMgr.instance.ClosePopup(popup);
        else
            PopupUIMgr.instance.OpenPopup(popup);
    }

    protected override void OnEnabled()
    {
        Transform.LocalPosition = new(BesideTheEdge, 0, 0);
        // Opens on the first kind that my hero owns; the tutorial needs the tab with monsters.
        var kinds = Usable().Select(item => FormOf(item).ChangeformType - 1).ToHashSet();
        // Owning types 2 and 3 gives the set {1, 2}, so tab 1 opens; owning only type 3 opens tab
        // 2. With nothing usable in the bag it falls back to FirstBodies.
        mTabIndex = PopupTutorial2.IsTutorial() ? FirstBodies : Enumerable.Range(0, Kinds).FirstOrDefault(kinds.Contains, FirstBodies);
        Refresh();
        scroll.ResetPosition();
    }

    /// <summary>
    /// Stops the timer that ShowDetail may have started; otherwise it would go on for a closed
    /// popup.
    /// </summary>
    protected override void OnDisabled() => Cancel(ShowLeft);

    /// <summary>Called when the bag changes; keeps the chosen transformation.</summary>
    public override void PopupRefresh() => Fill();

    /// <summary>Refreshes the popup, if it is open, after my hero transformed.</summary>
    public static void RefreshOpen()
    {
        if (PopupUIWnd.Existing(nameof(PopupChangeform)).Is(out var open) && open.Active)
            open.Get<PopupChangeform>().Refresh();
    }

    /// <summary>Refreshes the list and chooses the transformation in use.</summary>
    public void Refresh()
    {
        // Without a player nothing is chosen, and ShowDetail then hides the detail panel.
        mCurSelectedChangeformItemInfo = GetCurrentPlayer() == null ? null : GetCurrentPlayer()._itemInfoChangeform;
        Fill();
    }

    /// <summary>
    /// Reads the bag again on each enumeration. An item must pass all tests: type, class, not a
    /// growth material, a form row with an indicate type, and not expired. A missing row in one of
    /// the three tables fails its pattern and drops the item too.
    /// </summary>
    static IEnumerable<ITEM_INFO> Usable() =>
        ConstItem
            .GetInventoryItemList(ITEM_CONTAINER_CATEGORY.COLLECTIONITEM)
            .Where(item =>
                GExcelTableMgr.ItemTable.TryGetData(item.item_id) is { ItemType: (int)eItemType.Changeform } row
                && IsForMyClass(row.RequireClassID)
                && GExcelTableMgr.ItemCollectionTable.TryGetData(item.item_id) is { IsGrowMaterial: <= 0 }
                && FormOf(item) is { UiindicateType: not 0 }
                && !ConstItem.isExpiryItem(item)
            );

    /// <summary>Of several copies of a transformation, the one to use: not away on a mission, then the highest level, then one that expires
    /// before a permanent one.</summary>
    static ITEM_INFO Best(IEnumerable<ITEM_INFO> copies) =>
        copies
            .OrderBy(ConstCollection.IsCollectionInDispatchMission)
            .ThenByDescending(item => item.equipment_level)
            .ThenByDescending(item => item.expiry_time)
            .First();

    void Fill()
    {
        for (var i = 0; i < Kinds; i++)
            tabs.Transform.GetChild(i).Owner.Get<Button>().NormalSprite = i == mTabIndex ? "tab_on" : "tab";
        // Copies with the same item_id share one row, and a group has at least one item, as First
        // in Best requires. With copies at level 3 and level 5 the row stands for level 5, but if
        // that one is away on a mission, it stands for level 3.
        var shown = Usable()
            .GroupBy(item => item.item_id)
            .Select(Best)
            .Where(item => FormOf(item).ChangeformType == mTabIndex + 1)
            .OrderByDescending(item => GExcelTableMgr.ItemTable.GetData(item.item_id).ItemQualityType)
            .ThenByDescending(item => item.item_id)
            .ToList();
        txt_none.SetActive(shown.Count == 0);
        GUtil.FillRows(rows, shown, FillRow);
        ShowDetail();
    }

    void FillRow(SceneObject row, ITEM_INFO item)
    {
        var data = GExcelTableMgr.ItemTable.GetData(item.item_id);
        GUtil.SetUISpriteAtlasSpr(row, "icon", data.IconAtlas, data.IconSprite);
        GUtilCore.GetChild<Sprite>(row, "back").SpriteName = $"03_item_bg_0{data.ItemQualityType}";
        GUtil.SetUILabelText(row, "txt_name", ConstItem.GetItemColorName(data));
        GUtilCore.SetActive(row, "txt_away", ConstCollection.IsCollectionInDispatchMission(item));
        GUtilCore.SetActive(row, "spr_period", item.expiry_time > 0);
        var form = FormOf(item);
        GUtilCore.GetChild<ItemSlotBasic>(row, "cost").SetItemID(form.ChangeMaterialItemID, form.ChangeMaterialCost);
        row.Get<Button>().NormalSprite = IsChosen(item) ? "row_on" : "row";
        // The click calls Fill and not Refresh, because Refresh would put the choice back to the
        // transformation in use.
        GUtil.SetUIButtonOnClickEvent(
            row.Get<Button>(),
            () =>
            {
                mCurSelectedChangeformItemInfo = item;
                Fill();
            }
        );
    }

    /// <summary>
    /// Compares serial numbers, because copies share their item_id and ShowDetail replaces the
    /// chosen object by the one from the bag.
    /// </summary>
    bool IsChosen(ITEM_INFO item) =>
        mCurSelectedChangeformItemInfo != null && mCurSelectedChangeformItemInfo.serial_number == item.serial_number;

    /// <summary>
    /// True only while my hero is transformed and the chosen copy is the very one he uses. Choosing
    /// another copy makes it false, and the button then offers to transform.
    /// </summary>
    bool IsInUse => GetCurrentPlayer().Is(out var me) && me._isModelChangeform && IsChosen(me._itemInfoChangeform);

    /// <summary>
    /// Fills the panel for the chosen item. At the end the first matching reason blocks the button:
    /// the cooldown comes first and so also stops changing back, while the tests for a mission,
    /// expiry and cost are skipped for the transformation in use.
    /// </summary>
    void ShowDetail()
    {
        // Looks the copy up again, so that level and expiry are current. If the lookup gives null,
        // the choice is dropped as well.
        var item =
            mCurSelectedChangeformItemInfo == null
                ? null
                : mCurSelectedChangeformItemInfo = ConstItem.GetItemInfoBySN(mCurSelectedChangeformItemInfo.serial_number);
        detail.SetActive(item != null);
        // Cancelled before the panel is filled, so that the timer of the item shown before can't
        // go on; it starts again below only for an item that expires.
        Cancel(ShowLeft);
        GUtil.SetUIButtonLabel(txt_start, GetLanguageText(IsInUse ? "UI_Changeform_Disengage" : "UI_Changeform_Changeform"));
        // Blocks the button first, so that the early return below leaves it blocked when nothing
        // is chosen.
        WhyNot.Set(btn_start, false, "UI_Why_ChooseFirst");
        if (item == null || FormOf(item) is not { } form)
            return;
        // The level table is read from level 1 up, so an item at level 0 uses the figures of level
        // 1.
        var level = Math.Max(1, item.equipment_level);
        var figures = GExcelTableMgr.ItemChangeformLevelTable.TryGetData(item.item_id, level);
        var held = ConstItem.GetItemInfoByItemId(form.ChangeMaterialItemID)?.amount ?? 0;
        txt_name.Text = $"{ConstItem.GetItemColorName(GExcelTableMgr.ItemTable.GetData(item.item_id))} Lv.{item.equipment_level}";
        txt_power.Text =
            $"{GetLanguageText("StatType_BattlePower")} ▲{ConstChangeform.GetCurrentChangeformBattlePower_fromIdLevel(item.item_id, level)}";
        txt_time.Text = figures == null ? "" : ChangeTimeSecToOneString(figures.Duration, -1);
        // A gathering bonus takes precedence over the text about skills. The speed is a fraction
        // and the cast drops decimals: 0.255 is shown as 25%.
        txt_gather.Text =
            figures is { GatheringSpeed: > 0 }
                ? $"{GetLanguageText("Word_Changeform_Improving_GatheringSpeed_Growth")} {(int)(figures.GatheringSpeed * 100)}%"
            : ConstChangeform.GetSkillsInstead(item.item_id) is { Length: > 0 } skills
                ? $"{GetLanguageText("UI_Changeform_SkillsInstead")} {skills}"
            : "";
        GUtil.SetUICurrencyIcon(spr_cost, form.ChangeMaterialItemID);
        txt_cost.Text = $"{GUtilCore.NumberToCommaText(held)}/{GUtilCore.NumberToCommaText(form.ChangeMaterialCost)}";
        txt_left.Owner.SetActive(item.expiry_time >= 1);
        if (item.expiry_time >= 1)
            Repeat(ShowLeft, 0, 1);
        // Changing back is free, so the cost isn't checked while a transformation is in use.
        WhyNot.Set(
            btn_start,
            BattleUIWnd.instance.IsChangeformCooltime() ? GetLanguageText("UI_Changeform_Rests")
                : IsInUse ? null
                : ConstCollection.IsCollectionInDispatchMission(item) ? GetLanguageText("UI_Why_Away")
                : ConstItem.isExpiryItem(item) ? GetLanguageText("UI_DurationItem_Expired")
                : held < form.ChangeMaterialCost
                    ? StringFormatKey("UI_Why_Unpaid", GetLanguageText(ConstItem.GetItemData(form.ChangeMaterialItemID)?.Name))
                : null
        );
    }

    void ShowLeft()
    {
        if (mCurSelectedChangeformItemInfo == null)
            return;
        txt_left.Text = $"({ConstItem.GetDurationString_RemainedDuration(mCurSelectedChangeformItemInfo)})";
        // The item can expire while the popup is open, after ShowDetail has judged it. From then
        // on the button works only for changing back.
        if (ConstItem.isExpiryItem(mCurSelectedChangeformItemInfo))
            WhyNot.Set(btn_start, IsInUse, "UI_DurationItem_Expired");
    }

    /// <summary>
    /// Takes the index from 0. A click on the open tab keeps choice and scroll position; another
    /// tab goes through Refresh, which returns the choice to the transformation in use.
    /// </summary>
    [Callable]
    public void OnClick_TabBtn(int tab)
    {
        if (tab == mTabIndex)
            return;
        mTabIndex = tab;
        Refresh();
        scroll.ResetPosition();
    }

    /// <summary>
    /// If the chosen transformation is in use, only the request to end it is sent. If my hero uses
    /// another one, that one is ended first and the chosen one is started after it. IsInUse is read
    /// once before sending, so both steps follow the same decision.
    /// </summary>
    [Callable]
    public void OnClick_Changeform()
    {
        var (me, chosen) = (GetCurrentPlayer(), mCurSelectedChangeformItemInfo);
        if (me == null)
            return;
        var ends = IsInUse;
        if (me._isModelChangeform && (ends || chosen != null))
            me.TrySend_CallChangeform(me._itemInfoChangeform, false);
        if (!ends)
            me.TrySend_CallChangeform(chosen, true);
        OnClick_CloseBtn();
    }

    [Callable]
    public void OnClick_CloseBtn() => PopupUIMgr.instance.ClosePopup(Owner);
}
