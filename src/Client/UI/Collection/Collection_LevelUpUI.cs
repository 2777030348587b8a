/*
 * Lets the player choose an item and its materials, previews the growth and asks the server for
 * it. SelectItem takes the first item as the one to level up and later ones as materials to add or
 * remove. Changes lead to Refresh, which drops items no longer held, recomputes _growth and
 * redraws. OnClick_LevelUp leads through the confirmations to Send, which sets _asked. From then
 * until the animation ends, IsBusy blocks changes to the choice, and disabling the panel clears
 * it.
 */
namespace Vandor.Client;

/// <summary>Component of the panel that levels up a collection item with others as materials, with a preview of the new level.</summary>
public sealed partial class Collection_LevelUpUI : Component
{
    const int LastCommonQuality = (int)eItemQualityType.Epic;
    const string Grey = BBC_COLOR_LIGHTGRAY,
        Green = BBC_COLOR_GREEN;

    public int maxRegistCount = 100;
    public CollectionItemSlot target;
    public Label txt_name,
        txt_quality,
        txt_level,
        txt_next,
        txt_count,
        txt_count_max,
        txt_hint;
    public ProgressBar gauge;
    public SceneObject stats;
    public UIScrollViewRecycle strip;
    public Button btn_level_up;

    readonly List<ITEM_INFO> mRegistedItemList = [];
    /// <summary>
    /// Preview for the chosen item with the current materials. Its CanMax stops further materials
    /// and its Cost is the price checked before sending, so a change to the list must recompute it.
    /// </summary>
    Growth _growth;
    /// <summary>
    /// Number of materials at the last ShowStrip; rows from this index on are new and get the
    /// effect.
    /// </summary>
    int mPrevRegistedItemCount;

    /// <summary>Serial number of the item that the server was asked to level up. The panel is locked until the answer.</summary>
    long _asked;

    // Level and gauge before the request: the answer changes the item's record before the animation starts.
    int _startLevel;
    float _startFilled;

    public ITEM_INFO _itemInfo { get; private set; }
    public List<ITEM_INFO> _rgistedItemList => mRegistedItemList;
    public bool _canMaxLevel => _growth.CanMax;
    public bool _playingEffect { get; private set; }
    /// <summary>
    /// _asked covers the wait for the answer and _playingEffect the animation after it; 0 in _asked
    /// means that no request is pending.
    /// </summary>
    bool IsBusy => _playingEffect || _asked != 0;

    static CollectionUIWnd Window => CollectionUIWnd.instance;

    /// <summary>
    /// Clicking the target gives up the item but keeps the materials, which then count for the next
    /// item chosen.
    /// </summary>
    protected override void OnCreated() =>
        target.onClick = _ =>
        {
            if (IsBusy)
                return;
            _itemInfo = null;
            HideBonus();
            Refresh();
            Window.ResetSelectedItem();
            Window.WndRefresh(false);
        };

    protected override void OnEnabled()
    {
        Refresh();
        // Repeated because the name of an expiring item includes its remaining time.
        Repeat(ShowName, 1, 1);
    }

    protected override void OnDisabled()
    {
        // With the item and _asked cleared as well, an answer that arrives after reopening, while
        // no new request is pending, fails the check in PlayEffect and isn't animated.
        StopShow();
        (_itemInfo, _asked) = (null, 0);
        mRegistedItemList.Clear();
        mPrevRegistedItemCount = 0;
        Cancel(ShowName);
    }

    // ---- Choosing the item and its materials

    public bool IsRegistedItem(ITEM_INFO item) => item == _itemInfo || mRegistedItemList.Contains(item);

    public void SelectItem(ITEM_INFO item)
    {
        if (IsBusy)
            return;
        if (_itemInfo == null)
            SetItem(item);
        else if (mRegistedItemList.Contains(item))
            DeleteRegistItem(item);
        else
            SetRegistItem(item, true);
    }

    public void SetItem(ITEM_INFO item)
    {
        if (item == null || item == _itemInfo || item.item_id == ConstCollection.Untouchable)
            return;
        // An item can't be its own material, so it leaves the list when it becomes the target.
        mRegistedItemList.Remove(item);
        _itemInfo = item;
        HideBonus();
        Refresh();
        Window.WndRefresh(false);
    }

    /// <summary>Adds a material. Automatic selection adds many with <paramref name="ui_refresh"/> off: then nothing is redrawn and no
    /// message explains why an item can't be added.</summary>
    public void SetRegistItem(ITEM_INFO item, bool ui_refresh)
    {
        if (item == null || IsBusy)
            return;
        // The materials so far already reach the maximum level, so another would be wasted.
        if (_growth.CanMax)
        {
            if (ui_refresh)
                GameMsgCore.instance.Show_GameMsgBoxKey("UI_Collection_LevelUp", "UI_Collection_Regist_Material_Enough", eMsgBoxType.Ok);
            return;
        }
        if (item.locked)
        {
            if (ui_refresh)
                AskToUnlock(item);
            return;
        }
        // These refusals stay silent even with ui_refresh on: a full list, the untouchable item,
        // one already chosen, or one away on a mission.
        if (
            mRegistedItemList.Count >= maxRegistCount
            || item.item_id == ConstCollection.Untouchable
            || IsRegistedItem(item)
            || ConstCollection.IsCollectionInDispatchMission(item)
        )
            return;
        mRegistedItemList.Add(item);
        HideBonus();
        // The preview is updated even without a redraw, because the next call reads CanMax from
        // it; otherwise a run of automatic additions would go on past the maximum. The caller then
        // has to redraw when it is done.
        if (ui_refresh)
            RefreshAll();
        else
            _growth = ConstCollection.PreviewGrowth(_itemInfo, mRegistedItemList);
    }

    /// <summary>Asks whether to unlock the item; once unlocked, another click adds it.</summary>
    public static void AskToUnlock(ITEM_INFO item) =>
        GameMsgCore.Ask(
            GetLanguageText("UI_ItemLock_Unlock"),
            GetLanguageText("UI_ItemLock_Unlock_Desc"),
            () => GamePacket.instance.SendReq_LockItem(item.serial_number, false, ITEM_CONTAINER_CATEGORY.COLLECTIONITEM)
        );

    public void DeleteRegistItem(ITEM_INFO item)
    {
        // Remove returns false for an item that isn't in the list, which saves a pointless redraw.
        if (!IsBusy && mRegistedItemList.Remove(item))
            RefreshAll();
    }

    public void ClearItems()
    {
        if (IsBusy)
            return;
        mRegistedItemList.Clear();
        strip.ResetPosition();
        RefreshAll();
    }

    void RefreshAll()
    {
        Refresh();
        Window.UpdateScrollItems();
    }

    // ---- Display

    public void Refresh()
    {
        // A redraw now would overwrite the levels and the gauge that the routine is animating.
        if (_playingEffect)
            return;
        // Items that are gone, such as spent materials, are dropped before the preview is
        // computed, so that neither the display nor the price counts them.
        if (_itemInfo != null && !ConstItem.IsHaveItem(_itemInfo.serial_number))
            _itemInfo = null;
        mRegistedItemList.RemoveAll(item => !ConstItem.IsHaveItem(item.serial_number));
        // The preview is made twice: with the materials for the display, and with none for the
        // gauge as it stands, from which the animation later starts.
        _growth = ConstCollection.PreviewGrowth(_itemInfo, mRegistedItemList);
        (_startLevel, _startFilled) = (_itemInfo?.equipment_level ?? 0, ConstCollection.PreviewGrowth(_itemInfo, []).Filled);
        txt_hint.Owner.SetActive(_itemInfo == null);
        if (_itemInfo == null)
            target.Clear();
        else
            target.SetItemInfo(_itemInfo, true, true);
        txt_quality.Text = _itemInfo == null ? "" : ConstCollection.GetGradeText(_itemInfo);
        ShowName();
        ShowStrip();
        if (_itemInfo == null)
            ShowLevels(0, 1, 0);
        else
            ShowLevels(_growth.Level, _growth.Next, _itemInfo.equipment_level);
        gauge.Value = _itemInfo == null ? 0 : _growth.Filled;
        ShowStats();
        (txt_count.Text, txt_count_max.Text) = ($"{mRegistedItemList.Count}", $"/ {maxRegistCount}");
        ShowPrice();
    }

    /// <summary>Sets the button's price, which is red until my hero has enough gold.</summary>
    public void ShowPrice()
    {
        if (_playingEffect)
            return;
        // Until an item and a material are chosen, the price is 0. The message key then tells a
        // pending request apart from a missing choice.
        var isReady = _itemInfo != null && mRegistedItemList.Count > 0 && !IsBusy;
        GUtil.SetUIButtonCurrency(btn_level_up, (int)eCurrencyType.Currency_Gold, isReady ? _growth.Cost : 0, changeLabelColor: true);
        WhyNot.Set(btn_level_up, isReady, IsBusy ? "UI_Why_Asked" : "UI_Collection_ChooseFood");
    }

    /// <summary>
    /// Levels above start are green, others grey: with start 3, levels 3 and 4 show grey and green,
    /// while 5 and 6 are both green.
    /// </summary>
    void ShowLevels(int level, int next, int start)
    {
        txt_level.Text = $"{(level > start ? Green : Grey)}{GetLanguageText("UI_CommonText_Lv")} {level}";
        txt_next.Text = $"{(next > start ? Green : Grey)}{GetLanguageText("UI_CommonText_Lv")} {next}";
    }

    void ShowName() =>
        txt_name.Text =
            ConstItem.GetItemData(_itemInfo) is not { } row ? ""
            : _itemInfo.expiry_time < 1 ? GetLanguageText(row.Name)
            : $"{GetLanguageText(row.Name)} [d80504]({ConstItem.GetDurationString_RemainedDuration(_itemInfo)})[-]";

    void ShowStats()
    {
        // Next is still being filled unless CanMax is set, so the level reached is one less. At
        // level 3 with Next 6, the stats of 3 and 5 are compared; with Next 4, nothing rises and 3
        // is compared with itself.
        var next = _growth.CanMax ? _growth.Next : _growth.Next - 1;
        var rises = _itemInfo != null && (_itemInfo.equipment_level < _growth.Next - 1 || _growth.CanMax);
        GUtil.FillRows(
            stats,
            _itemInfo == null ? [] : ConstCollection.GetLevelStats(_itemInfo.item_id, _itemInfo.equipment_level, next),
            (row, line) => row.Get<CollectionItemLevelUpStatScrollItem>().Show(line, rises)
        );
    }

    void ShowStrip()
    {
        // First row to get the effect, limited to what fits in view. From 2 to 30 materials with 6
        // in view, it is 24; after a removal it is past the end and no row lights up.
        var from = Math.Max(mPrevRegistedItemCount, mRegistedItemList.Count - InView);
        strip.Show(
            mRegistedItemList,
            (row, item) =>
            {
                var slot = row.Get<CollectionItemSlot>();
                slot.SetItemInfo(item, true, true);
                slot.onClick = _ => DeleteRegistItem(item);
            }
        );
        // Scrolls before the loop below, so that the newest materials are in view when their rows
        // are looked up.
        if (mRegistedItemList.Count > 0)
            strip.ScrollTo(mRegistedItemList.Count - 1, instant: true);
        for (var i = from; i < mRegistedItemList.Count; i++)
            if (strip.RowOf(i).Is(out var row))
            {
                UIEffects.Play("UI_Item_Upgrade_Select_Light", row, Vector3.Zero, strip.Panel, 0.5f);
                UIEffects.Play("UI_Item_Upgrade_Select", row, Vector3.Zero, strip.Panel, 0.5f);
            }
        mPrevRegistedItemCount = mRegistedItemList.Count;
    }

    /// <summary>
    /// Whole cells that fit in the clip width: 650 over a cell of 100 gives 6.
    /// </summary>
    int InView => (int)(strip.Panel.ClipArea.Z / strip.mainGrid.CellWidth);

    // ---- Leveling up

    [Callable]
    public void OnClick_Close()
    {
        // Blocks closing only during the animation; while an answer is pending the panel can be
        // closed, and OnDisabled then forgets the request.
        if (_playingEffect)
            return;
        Owner.SetActive(false);
        Window.WndRefresh(true);
    }

    [Callable]
    public void OnClick_LevelUp()
    {
        if (IsBusy || _itemInfo == null)
            return;
        if (ConstUtil.CanPay(eCurrencyType.Currency_Gold, _growth.Cost) && mRegistedItemList.Count > 0)
            PopupConfirmPeriod.Ask(eItemChangeType.Collection_LevelUp, _itemInfo, ExcuteSendPacket);
    }

    void ExcuteSendPacket()
    {
        // Checked again, because the choice may have changed while the confirmation was open.
        if (_itemInfo == null || mRegistedItemList.Count == 0 || IsBusy)
            return;
        // Send works on these copies, so what goes to the server is what the player was asked
        // about, even if the list changes while the question is open.
        var (whom, food, cost) = (_itemInfo.serial_number, mRegistedItemList.ConvertAll(item => item.serial_number), _growth.Cost);
        var warnings = new List<string>();
        // High quality takes precedence over the warning about raised items, and the one about
        // sets is added to either. An item without table data raises no quality warning.
        if (mRegistedItemList.Exists(item => ConstItem.GetItemData(item)?.ItemQualityType > LastCommonQuality))
            warnings.Add(GetLanguageText("UI_Collection_Regist_Warning_Description"));
        else if (mRegistedItemList.Exists(ConstItem.IsWorkedOn))
            warnings.Add(GetLanguageText("UI_Collection_Regist_Warning_Raised"));
        if (ConstCollection.IsNeededForSets(mRegistedItemList))
            warnings.Add(GetLanguageText("UI_CollectionSet_Needed"));
        if (warnings.Count > 0)
            GameMsgCore.Ask(GetLanguageText("UI_Collection_Regist_Warning_Title"), string.Join("\n", warnings), Send);
        else
            Send();

        void Send()
        {
            // The question may have stayed open while another request went out, so the lock is
            // checked once more before it is taken.
            if (IsBusy)
                return;
            // PlayEffect compares this with the item on show, so it must be the serial number of
            // the item in the request.
            _asked = whom;
            btn_level_up.Interactable = false;
            AnalysisMgr.Event_Collection_Upgrade((int)eCurrencyType.Currency_Gold, (int)cost);
            GamePacket.instance.SendReq_UpgradeCollectionitem(whom, food);
        }
    }
}

/// <summary>List row for a stat with its current and next value, which is larger if it changes.</summary>
public sealed class CollectionItemLevelUpStatScrollItem : Component
{
    public Sprite spr_icon;
    public Label txt_name,
        txt_value,
        txt_value_next;

    public void Show(ConstCollection.StatLine line, bool isFocused)
    {
        spr_icon.Owner.SetActive(line.Icon.Length > 0);
        if (line.Icon.Length > 0)
            spr_icon.SpriteName = line.Icon;
        (txt_name.Text, txt_value.Text, txt_value_next.Text) = (line.Name, line.Value, line.Next);
        // ShowStats passes the same isFocused to all rows, so the size follows the level and not
        // this stat. The green color also needs a changed value: a stat that stays at 5 is large
        // but keeps its color.
        txt_value_next.FontSize = isFocused ? 20 : txt_value.FontSize;
        txt_value_next.Color = isFocused && line.Next != line.Value ? new Color(0.56f, 0.88f, 0.54f) : txt_value.Color;
    }
}
