/*
 * Shows two popups about a collection set from the game's tables: one lists its level 1 items, the
 * other compares its current level with the next one and requests the level-up. A static Open
 * stores the set and then calls PopupRefresh, which fills the widgets from that stored state. Both
 * popups write item names through NameOf, so a missing item looks the same in each. In the
 * level-up popup ShowButton sets the state and price that OnClick_LevelUp relies on, and LevelUp
 * reacts once the set has risen.
 */
namespace Vandor.Client;

/// <summary>Popup that lists the items of a collection set and marks the missing ones.</summary>
public sealed class PopupCollectionSetInfo : ZonePopup<PopupCollectionSetInfo>
{
    public Label txt_title;
    public UIScrollViewRecycle list;

    int mCollectionSetId = -1;

    public static void Open(int collectionSetId)
    {
        if (Self.Is(out var popup))
            popup.ShowCollectionSet(collectionSetId);
    }

    public void ShowCollectionSet(int collectionSetId)
    {
        Show();
        // PopupRefresh takes no argument and reads this field, so the id is stored first. The
        // scroll position is reset last, when the new rows are in place.
        mCollectionSetId = collectionSetId;
        PopupRefresh();
        list.ResetPosition();
    }

    public override void PopupRefresh()
    {
        if (GExcelTableMgr.CollectionSetTable.TryGetData(mCollectionSetId) is { } set)
            txt_title.Text = StringFormatKey("UI_CollectionSet_Popup_SetInformation_Title", GetLanguageText(set.Name));
        list.Show(
            GExcelTableMgr.CollectionSetContentsTable.TryGetDataList(mCollectionSetId, 1) ?? [],
            static (row, member) =>
            {
                var cell = GUtilCore.GetChild<CollectionItemSlot>(row, "cell");
                cell.SetItemID(member.ItemID, 1);
                cell.ShowCollectionLevel(member.RequireCollectionLevel);
                GUtil.SetUILabelText(row, "txt_name", NameOf(member));
                GUtil.SetUILabelText(
                    row,
                    "txt_kind",
                    ConstCollection.ItemTypeToString((eItemType)(GExcelTableMgr.ItemTable.TryGetData(member.ItemID)?.ItemType ?? 0))
                );
            }
        );
    }

    /// <summary>The item's name, in red while the hero doesn't have it at the required level.</summary>
    public static string NameOf(TData_CollectionSetContents member)
    {
        if (GExcelTableMgr.ItemTable.TryGetData(member.ItemID) is not { } row)
            return "";
        var isHeld = ConstCollection.IsHaveCollectionSetContents(member.ItemID, member.RequireCollectionLevel);
        // A requirement below 1 adds no suffix; a requirement of 3 adds a space, the translated
        // level word and 3.
        var level = member.RequireCollectionLevel < 1 ? "" : $" {GetLanguageText("UI_CommonText_Lv")}{member.RequireCollectionLevel}";
        return $"{(isHeld ? "[ffffff]" : "[d80504]")}{GetLanguageText(row.Name)}{level}";
    }
}

/// <summary>Popup that shows the cost and the gain of a collection set's next level.</summary>
public sealed class PopupCollectionSetLevelUpInfo : ZonePopup<PopupCollectionSetLevelUpInfo>
{
    public Label txt_title,
        txt_before,
        txt_after;
    public SceneObject contents,
        stats;
    public Button btn_level_up;

    COLLECTION_SET_INFO mCollectionSetInfo;
    /// <summary>
    /// Price of the next level, written only by ShowButton. Currency -1 with cost 0 means that it
    /// offered nothing to buy.
    /// </summary>
    int mLevelUpCurrencyType = -1,
        mLevelUpCost;

    public static void Open(COLLECTION_SET_INFO set)
    {
        if (set == null || !Self.Is(out var popup))
            return;
        popup.Show();
        popup.mCollectionSetInfo = set;
        popup.PopupRefresh();
    }

    /// <summary>Called when a set has gained a level; closes the popup at the last one.</summary>
    public static void LevelUp(COLLECTION_SET_INFO set)
    {
        if (!IsOpen || !Self.Is(out var popup) || popup.mCollectionSetInfo?.collection_set_id != set.collection_set_id)
            return;
        // The next level has another price, so ignore the second click of a double click.
        popup.btn_level_up.Get<TouchArea>().ShowAnew();
        UIEffects.Play("UI_Item_Upgrade_Result", popup.txt_after.Owner, Vector3.Zero, popup.Get<Panel>(), 0.7f);
        // A next level exists only if the cost table has a row for it: after reaching level 4, the
        // popup stays open if level 5 has a row.
        if (GExcelTableMgr.CollectionSetLevelCostTable.TryGetData(set.collection_set_id, set.collection_set_level + 1) == null)
            popup.CloseSelf();
    }

    public override void PopupRefresh()
    {
        if (mCollectionSetInfo == null || GExcelTableMgr.CollectionSetTable.TryGetData(mCollectionSetInfo.collection_set_id) is not { } row)
            return;
        var (id, level, lv) = (row.CollectionSetID, mCollectionSetInfo.collection_set_level, GetLanguageText("UI_CommonText_Lv"));
        txt_title.Text = $"{GetLanguageText(row.Name)} {lv}{level}";
        // These are the needs of the next level, so a set at level 2 lists the contents of level
        // 3, cut to the first eight.
        GUtil.FillRows(
            contents,
            [.. (GExcelTableMgr.CollectionSetContentsTable.TryGetDataList(id, level + 1) ?? []).Take(8)],
            static (line, member) =>
            {
                var type = (eItemType)(GExcelTableMgr.ItemTable.TryGetData(member.ItemID)?.ItemType ?? 0);
                GUtil.SetUISprite(line, "spr_icon", ConstCollection.ItemTypeToIconSprite(type));
                GUtil.SetUILabelText(line, "txt_name", PopupCollectionSetInfo.NameOf(member));
            }
        );
        ShowButton(id, level);
        (txt_before.Text, txt_after.Text) = (lv + level, lv + (level + 1));
        // Stats are paired by StatType, with the next level deciding which rows appear. A stat of
        // 10 now and 15 next shows both numbers; one that first appears at the next level shows 0
        // before.
        var now = GExcelTableMgr.CollectionSetOptionTable.TryGetDataList(id, level) ?? [];
        GUtil.FillRows(
            stats,
            GExcelTableMgr.CollectionSetOptionTable.TryGetDataList(id, level + 1) ?? [],
            (line, option) =>
            {
                var stat = (STAT_TYPE)option.StatType;
                GUtil.SetUILabelText(line, "txt_name", ConstItem.GetStatName(stat));
                GUtil.SetUILabelText(
                    line,
                    "txt_before",
                    ConstItem.GetStatValue(stat, now.Find(old => old.StatType == option.StatType)?.StatValue ?? 0, false)
                );
                GUtil.SetUILabelText(line, "txt_after", ConstItem.GetStatValue(stat, option.StatValue, false));
            }
        );
    }

    /// <summary>
    /// Clears the stored price before anything else, so that an early return or a blocked button
    /// can't leave the price of an earlier refresh for OnClick_LevelUp.
    /// </summary>
    void ShowButton(int id, int level)
    {
        (mLevelUpCurrencyType, mLevelUpCost) = (-1, 0);
        var (paid, next) = (
            GExcelTableMgr.CollectionSetLevelCostTable.TryGetData(id, level),
            GExcelTableMgr.CollectionSetLevelCostTable.TryGetData(id, level + 1)
        );
        btn_level_up.Owner.SetActive(ConstDataMgr.GetDesignerConfigValue("CollectionSet_LevelUp_Able", 0) > 0 && paid != null);
        if (!btn_level_up.Owner.Active)
            return;
        // At the last level there's no next row, so the button shows the price of the level
        // already reached, and the reason becomes the maximum-level text.
        var price = next ?? paid;
        GUtil.SetUIButtonCurrency(btn_level_up, price.CurrencyType, price.SetLevelUpCost, changeLabelColor: true);
        WhyNot.Set(
            btn_level_up,
            next != null && ConstCollection.IsHaveCollectionSetContetns(id, level + 1),
            next == null ? "UI_CommonText_MaxLevel" : "UI_CollectionSet_Lacks"
        );
        // Interactable is read after WhyNot.Set has received the condition, so the order matters.
        // The condition includes next not being null, which is why next can be used under this
        // flag below.
        btn_level_up.NormalSprite = btn_level_up.Interactable ? "btn_light_mint" : "btn_light_darkgray";
        if (btn_level_up.Interactable)
            (mLevelUpCurrencyType, mLevelUpCost) = (next.CurrencyType, next.SetLevelUpCost);
    }

    [Callable]
    public void OnClick_LevelUp()
    {
        if (mCollectionSetInfo is not { } set || !btn_level_up.Interactable)
            return;
        if (mLevelUpCurrencyType >= 0 && !ConstUtil.CanPay(mLevelUpCurrencyType, mLevelUpCost))
            return;
        // The items are checked again at the click, since the inventory may have changed after the
        // last refresh.
        if (ConstCollection.IsHaveCollectionSetContetns(set.collection_set_id, set.collection_set_level + 1))
            GamePacket.instance.SendReq_CollectionSetLevelUp(set.collection_set_id);
    }
}
