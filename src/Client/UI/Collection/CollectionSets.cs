/*
 * Lists the collection sets for the hero's class, filters them and lets the player double,
 * bookmark or level them up. Board_Refresh rebuilds the list through UpdateList and hands each
 * record to a CollectionSetScrollItem, which draws it in Refresh from the set tables and the
 * inventory. The toggles only change a filter flag and rebuild. Clicks on a row open a popup or
 * send a request and don't edit the record, so a new state shows only after a refresh. Both
 * classes use IsDoubled: the tab to price doubling many sets, the row to choose its buttons and
 * run a countdown.
 */
namespace Vandor.Client;

/// <summary>Component of the tab that lists all collection sets for my hero's class, with their bonuses.</summary>
public sealed class CollectionSetController_CollectionTab : BaseCollectionTabController
{
    public UIScrollViewRecycle list;
    public Button btn_all;
    public Toggle btn_bookmark,
        btn_completed;
    public Label txt_none;

    readonly List<COLLECTION_SET_INFO> mCollectionSetList = [];
    bool mSortFilter_Bookmark,
        mSortFilter_Completed;

    /// <summary>
    /// This tab shows whole sets instead of single items, so it has no item type of its own, and
    /// the overrides for the board and the selection are empty.
    /// </summary>
    public override eCollectionType GetCollectionType() => eCollectionType.None;

    public override void SetOwnBoard() { }

    public override void SelectItem(ITEM_INFO item) { }

    public override void Board_Refresh()
    {
        GUtil.SetUIButtonLabel(
            btn_all,
            mSortFilter_Bookmark
                ? $"{GetLanguageText("UI_CollectionSet_Button_Favorites")}\n{GetLanguageText("UI_CollectionSet_Button_DoubleOption_All")}"
                : GetLanguageText("UI_CollectionSet_Button_DoubleOption_All")
        );
        UpdateList();
        txt_none.Owner.SetActive(mCollectionSetList.Count == 0);
        list.Show(mCollectionSetList, static (row, set) => row.Get<CollectionSetScrollItem>().SetData(set));
    }

    void UpdateList()
    {
        mCollectionSetList.Clear();
        foreach (var row in GExcelTableMgr.CollectionSetTable.arrayData)
        {
            // Sets for other classes are skipped before the record is made, so they don't get one
            // here.
            if (row == null || !IsForMyClass(row.RequireClassID))
                continue;
            var mine = ConstCollection.GetCurrentCollectionSetList();
            var set = mine.Find(entry => entry.collection_set_id == row.CollectionSetID);
            // Add the missing record, so that every set has one from now on.
            if (set == null)
                mine.Add(set = new COLLECTION_SET_INFO { collection_set_id = row.CollectionSetID });
            if (
                mSortFilter_Bookmark && !set.is_bookmark
                || mSortFilter_Completed
                    && !ConstCollection.IsHaveCollectionSetContetnsWithoutLevel(row.CollectionSetID, set.collection_set_level)
            )
                continue;
            mCollectionSetList.Add(set);
        }
    }

    void Filter()
    {
        Board_Refresh();
        list.ResetPosition();
    }

    [Callable]
    public void OnToggle_SortFilter_Bookmark()
    {
        // When the toggle reports the value already stored, nothing is rebuilt and the scroll
        // position stays.
        if (mSortFilter_Bookmark == btn_bookmark.Value)
            return;
        mSortFilter_Bookmark = btn_bookmark.Value;
        Filter();
    }

    [Callable]
    public void OnToggle_SortFilter_Completed()
    {
        if (mSortFilter_Completed == btn_completed.Value)
            return;
        mSortFilter_Completed = btn_completed.Value;
        Filter();
    }

    /// <summary>Total cost, by currency, of doubling the bonuses of all complete sets.</summary>
    static OrderedDictionary<int, long> CostOfAll(bool onlyBookmarked)
    {
        // Sums the prices per currency: two sets at 100 in currency 1 and one at 50 in currency 2
        // give 200 and 50. Sets that lack their level 1 items, are already doubled or have no
        // price are left out, so the result can be empty.
        var sums = new OrderedDictionary<int, long>();
        foreach (var set in ConstCollection.GetCurrentCollectionSetList())
            if (
                ConstCollection.IsHaveCollectionSetContetns(set.collection_set_id, 1)
                && (!onlyBookmarked || set.is_bookmark)
                && !CollectionSetScrollItem.IsDoubled(set)
                && GExcelTableMgr.CollectionSetTable.TryGetData(set.collection_set_id) is { DoubleStatCost: > 0 } row
            )
                sums[row.CurrencyType] = sums.GetValueOrDefault(row.CurrencyType) + row.DoubleStatCost;
        return sums;
    }

    /// <summary>The server picks the sets to double. A set may be completed or expire while the confirmation is open, so the price is
    /// checked again.</summary>
    [Callable]
    public void OnClick_AllBuffx2()
    {
        // Copied, so that the price and the request type still agree if the filter is toggled
        // while the confirmation is open.
        var onlyBookmarked = mSortFilter_Bookmark;
        var (what, type) = onlyBookmarked
            ? ("Favorites", COLLECTION_SET_DOUBLE_TYPE.COLLECTION_SET_DOUBLE_BOOKMARK)
            : ("All", COLLECTION_SET_DOUBLE_TYPE.COLLECTION_SET_DOUBLE_ALL);
        // The price becomes text such as "[1, 200] [2, 50]", so that two states can be compared as
        // strings. The dictionary keeps insertion order, so the same sets in the same order give
        // the same text. Empty text means that there's nothing to double, and no popup opens.
        Terms.Ask(
            () => string.Join(' ', CostOfAll(onlyBookmarked)),
            (cost, yes) =>
            {
                if (cost.Length > 0)
                    PopupCurrencyMsgBox.ShowPopup(
                        GetLanguageText($"UI_CollectionSet_Popup_DoubleOption_{what}_Title"),
                        $"{GetLanguageText($"UI_CollectionSet_Popup_DoubleOption_{what}_Description")}\n{GetLanguageText("UI_CollectionSet_Popup_DoubleOption_ApplicationTime_Many")}",
                        GetLanguageText("UI_CollectionSet_Cost_Deduct"),
                        eMsgBoxType.YesNo,
                        CostOfAll(onlyBookmarked),
                        (_, isYes) =>
                        {
                            if (isYes)
                                yes();
                        }
                    );
            },
            () => GamePacket.instance.SendReq_CollectionSetDoubles(type)
        );
    }
}

/// <summary>List row for a collection set: its bonuses, its items, and buttons for what the player can do with it now.</summary>
public sealed class CollectionSetScrollItem : Component
{
    const string Green = BBC_COLOR_GREEN;
    const float Missing = 0.4f;

    public Label txt_name,
        txt_level,
        txt_stats,
        txt_time;
    public Button btn_bookmark,
        btn_level_up,
        btn_double;
    public SceneObject bookmarked,
        has,
        incomplete,
        max_level,
        doubled;
    public Grid cells;

    COLLECTION_SET_INFO _set;

    public static bool IsDoubled(COLLECTION_SET_INFO set) => ConstCollection.GetDoubledSeconds(set) > 0;

    /// <summary>
    /// A disabled row drops its set and stops its timer, so that ShowTime doesn't go on for a row
    /// out of sight. Refresh then does nothing until SetData is called again.
    /// </summary>
    protected override void OnDisabled()
    {
        _set = null;
        Cancel(ShowTime);
    }

    public void SetData(COLLECTION_SET_INFO set)
    {
        _set = set;
        Refresh();
    }

    public void Refresh()
    {
        if (_set == null || GExcelTableMgr.CollectionSetTable.TryGetData(_set.collection_set_id) is not { } row)
            return;
        var (id, level) = (_set.collection_set_id, _set.collection_set_level);
        // Complete takes both a level above 0 and the items of level 1. Items for the next level
        // matter only in ShowButtons.
        var isComplete = level > 0 && ConstCollection.IsHaveCollectionSetContetns(id, 1);
        txt_name.Text = GetLanguageText(row.Name);
        (txt_level.Text, txt_level.Color) = isComplete
            ? (GetLanguageText("UI_CommonText_Lv") + level, COLOR_WHITE)
            : (GetLanguageText("UI_CollectionSet_Incomplete"), COLOR_RED);
        txt_stats.Text = StatsOf(isComplete);
        bookmarked.SetActive(_set.is_bookmark);
        has.SetActive(isComplete);
        incomplete.SetActive(!isComplete);
        if (isComplete)
            ShowButtons(row);
        ShowContents();
    }

    string StatsOf(bool isComplete)
    {
        // A set at level 0 borrows the bonuses of level 1, and an incomplete set lists only their
        // names. For a complete set a value of 50 is written as +50, or as +100 in green while the
        // set is doubled.
        var lines = new List<string>();
        foreach (
            var option in GExcelTableMgr.CollectionSetOptionTable.TryGetDataList(
                _set.collection_set_id,
                Math.Max(1, _set.collection_set_level)
            ) ?? []
        )
        {
            var name = ConstItem.GetStatName((STAT_TYPE)option.StatType);
            string Value(float value) => ConstItem.GetStatValue((STAT_TYPE)option.StatType, value, false);
            lines.Add(
                !isComplete ? name
                : IsDoubled(_set) ? $"{name} {Green}+{Value(option.StatValue * 2)}[-]"
                : $"{name} +{Value(option.StatValue)}"
            );
        }
        return string.Join("\n", lines);
    }

    void ShowButtons(TData_CollectionSet row)
    {
        var (id, next) = (_set.collection_set_id, _set.collection_set_level + 1);
        var mayRise = ConstDataMgr.GetDesignerConfigValue("CollectionSet_LevelUp_Able", 0) > 0;
        var cost = GExcelTableMgr.CollectionSetLevelCostTable.TryGetData(id, next);
        // At most one of the two is shown: the button while the next level has a cost row, the
        // mark when it has none. With the config value at 0 or below, both are hidden.
        btn_level_up.Owner.SetActive(mayRise && cost != null);
        max_level.SetActive(mayRise && cost == null);
        if (cost != null)
        {
            GUtil.SetUIButtonCurrency(btn_level_up, cost.CurrencyType, cost.SetLevelUpCost, changeLabelColor: true);
            // The sprite hints whether the items for the next level are held. The button isn't
            // blocked here, as the popup it opens does its own checks.
            btn_level_up.NormalSprite = ConstCollection.IsHaveCollectionSetContetns(id, next) ? "btn_light_mint" : "btn_light_gray";
        }
        var mayDouble = ConstDataMgr.GetDesignerConfigValue("CollectionSet_Doping_Able", 0) > 0;
        btn_double.Owner.SetActive(mayDouble && !IsDoubled(_set));
        doubled.SetActive(mayDouble && IsDoubled(_set));
        GUtil.SetUIButtonCurrency(btn_double, row.CurrencyType, row.DoubleStatCost, changeLabelColor: true);
        // A running timer is cancelled first, so that refreshing the row doesn't start a second
        // one beside it.
        Cancel(ShowTime);
        if (doubled.Active)
            Repeat(ShowTime, 0, 1);
    }

    /// <summary>
    /// Repeats while the set is doubled. When the time is up it cancels itself before Refresh, so
    /// that ShowButtons alone decides whether a new countdown starts, and the button for doubling
    /// can come back.
    /// </summary>
    void ShowTime()
    {
        if (_set != null && IsDoubled(_set))
        {
            txt_time.Text = ChangeTimeSecToOneString((int)ConstCollection.GetDoubledSeconds(_set), -1);
            return;
        }
        Cancel(ShowTime);
        Refresh();
    }

    void ShowContents()
    {
        var contents =
            GExcelTableMgr.CollectionSetContentsTable.TryGetDataList(_set.collection_set_id, Math.Max(1, _set.collection_set_level)) ?? [];
        var mine = ConstItem.GetInventoryItemList(ITEM_CONTAINER_CATEGORY.COLLECTIONITEM);
        // The grid's existing cells are reused: with 8 cells and 5 contents the last 3 are hidden,
        // and contents beyond the last cell aren't drawn.
        for (var i = 0; i < cells.Transform.ChildCount; i++)
        {
            var cell = cells.Transform.GetChild(i).Owner.Get<CollectionItemSlot>();
            cell.Owner.SetActive(i < contents.Count);
            if (i >= contents.Count)
                continue;
            // Of several unexpired copies the one with the highest level is shown. MaxBy returns
            // null if there's no copy, and the cell then shows the plain table item, faded to 0.4.
            var held = mine.Where(item => item.item_id == contents[i].ItemID && !ConstItem.isExpiryItem(item))
                .MaxBy(static item => item.equipment_level);
            // The cell may still hold an item of another set, and the click handler looks at
            // _itemInfo first, so old content is cleared before the new is set.
            cell.Clear();
            if (held != null)
                cell.SetItemInfo(held, true, true);
            else
                cell.SetItemID(contents[i].ItemID, 1);
            cell.SetAlpha(held != null ? 1 : Missing);
            cell.onClick = OnClick_CollectionItemSlot;
        }
        cells.Reposition();
    }

    static void OnClick_CollectionItemSlot(CollectionItemSlot cell)
    {
        if (!PopupUIWnd.TryGetPopupUI<PopupTooltip>(nameof(PopupTooltip)).Is(out var popup))
            return;
        if (cell._itemInfo != null)
            popup.ShowTooltip(cell._itemInfo, cell._sprImg);
        else if (cell._itemData != null)
            popup.ShowTooltip(cell._itemData, cell._sprImg);
    }

    // ---- Clicks

    [Callable]
    public void OnClick_LevelUp() => PopupCollectionSetLevelUpInfo.Open(_set);

    [Callable]
    public void OnClick_OpenSetInfo() => PopupCollectionSetInfo.Open(_set.collection_set_id);

    [Callable]
    public void OnClick_SetBookmark()
    {
        if (_set == null)
            return;
        if (_set.is_bookmark)
            GamePacket.instance.SendReq_CollectionSetRemoveBookmark(_set.collection_set_id);
        else
            GamePacket.instance.SendReq_CollectionSetAddBookmark(_set.collection_set_id);
    }

    [Callable]
    public void OnClick_Buffx2()
    {
        if (_set == null || GExcelTableMgr.CollectionSetTable.TryGetData(_set.collection_set_id) is not { } row)
            return;
        // Copied, because the row may be disabled or given another set while the confirmation is
        // open; reading _set in the callback could then fail or double the wrong set.
        var id = _set.collection_set_id;
        PopupCurrencyMsgBox.ShowPopup(
            GetLanguageText("UI_CollectionSet_Popup_DoubleOption_Title"),
            $"{GetLanguageText("UI_CollectionSet_Popup_DoubleOption_Description")}\n{StringFormatKey("UI_CollectionSet_Popup_DoubleOption_ApplicationTime", row.DoubleStatTime)}",
            GetLanguageText("UI_CollectionSet_Cost_Deduct"),
            eMsgBoxType.YesNo,
            new Dictionary<int, long> { [row.CurrencyType] = row.DoubleStatCost },
            (_, isYes) =>
            {
                if (isYes)
                    GamePacket.instance.SendReq_CollectionSetDouble(id);
            }
        );
    }
}
