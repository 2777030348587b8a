/*
 * Fills a slot's child widgets from an item in the bag, an item type or shop goods. SetItemInfo
 * and SetGoodsData store their source and call SetItemID, which finds the table row and hands it
 * to SetItemData, where icon, frame, quality and duration are drawn. The stored mItemInfo and
 * _itemGoods decide how the duration is worked out, so they must be set before the row is drawn.
 * The setters create the widget references on demand, and null or unknown items end in Clear.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>Item slot: the item's icon in the frame of its quality. Child widgets are looked up on first use, and a layout may omit any of
/// them.</summary>
public class ItemSlotBase : Component
{
    protected const string DEFAULT_SPR_BACK = "03_item_bg_00";

    protected Sprite mSprImg,
        mSprBack;
    protected bool mIsCreated;

    public Sprite _sprImg => mSprImg;

    protected override void OnCreated() => CreateUI();

    /// <summary>
    /// The setters call this as well as OnCreated, so a slot can be filled before OnCreated has
    /// run. The flag makes repeated calls cheap.
    /// </summary>
    public virtual void CreateUI()
    {
        if (mIsCreated)
            return;
        mIsCreated = true;
        (mSprImg, mSprBack) = (Part<Sprite>("spr_item"), Part<Sprite>("spr_bg"));
    }

    protected T Part<T>(string path)
        where T : Component => GUtilCore.TryGetChild<T>(Owner, path);

    protected static void Show(Component part, bool shown)
    {
        if (part != null)
            part.Owner.SetActive(shown);
    }

    protected static void SetY(Component part, float y)
    {
        if (part != null)
            part.Transform.LocalPosition = part.Transform.LocalPosition with { Y = y };
    }

    public virtual void Clear()
    {
        CreateUI();
        if (mSprImg == null || mSprBack == null)
            return;
        // The icon is hidden, not emptied, so SetIcon has to show it again.
        Show(mSprImg, false);
        SetBackGround(DEFAULT_SPR_BACK);
    }

    public virtual void SetIcon(string atlasName, string sprName)
    {
        CreateUI();
        Show(mSprImg, true);
        // The second lookup runs only when the first reports that it couldn't set the sprite.
        if (mSprImg != null && !GUtil.SetUISpriteAtlasSpr(mSprImg, atlasName, sprName))
            GUtil.NoAssetUIMgr_SetUISpriteAtlasSpr(mSprImg, atlasName, sprName);
    }

    public void SetBackGround(string sprName)
    {
        if (mSprBack != null)
            mSprBack.SpriteName = sprName;
    }
}

/// <summary>Item slot that also shows amount, quality and duration. It can show an item in the bag, an item type, or goods of a
/// shop.</summary>
public class ItemSlotBasic : ItemSlotBase
{
    static readonly Color s_Color_Expiry = Color.FromBytes(255, 40, 0);

    protected Label mTxtCount,
        mTxtQuality,
        mTxtDuration;
    protected Sprite mSprPeriodIcon;
    protected Vector3 mVecPeriodIcon_OldPos;
    protected ITEM_INFO mItemInfo;
    protected TData_Item mItemData;
    protected bool mIsShowCount;

    public ITEM_INFO _itemInfo => mItemInfo;
    public TData_Item _itemData => mItemData;
    /// <summary>
    /// 0 stands for an empty slot.
    /// </summary>
    public int _itemID => mItemData?.ItemID ?? 0;
    public TData_Goods _itemGoods { get; set; }

    /// <summary>Whether the slot itself shows and hides its icon for limited-time items.</summary>
    public bool _IsUseDurationEffect { get; set; } = true;

    public override void CreateUI()
    {
        // Must be tested before base.CreateUI, which sets the flag: tested afterwards, the labels
        // below would never be looked up. An override in a subclass has to keep the same order.
        if (mIsCreated)
            return;
        base.CreateUI();
        (mTxtCount, mTxtQuality, mTxtDuration, mSprPeriodIcon) = (
            Part<Label>("txt_count"),
            Part<Label>("txt_quality"),
            Part<Label>("txt_duration"),
            Part<Sprite>("spr_periodicon")
        );
        if (mSprPeriodIcon != null)
            mVecPeriodIcon_OldPos = mSprPeriodIcon.Transform.LocalPosition;
        // The function runs when the tip is needed and reads the fields at that time, so it is set
        // once and follows later changes of item. An empty slot returns an empty text and so gets
        // no tip.
        HoverTip.Set(
            Owner,
            () =>
                mItemData == null
                    ? ""
                    : $"{ConstItem.GetItemColorName(mItemData)}{LetterMeaning(mItemData)}\n{PopupTooltip.DescriptionOf(mItemData, mItemInfo)}"
        );
    }

    static string LetterMeaning(TData_Item row) =>
        HasLetter(row) && ConstItem.ItemQualityTypeToStringENG(row, true) is { Length: > 0 } letter
            ? $"\n{letter}: {ConstItem.ItemQualityToStringKOR(row.ItemQualityType)}"
            : "";

    /// <summary>
    /// False only if the type has a row whose IsShowQualityLetter isn't 1. A missing row gives
    /// null, which doesn't match the inner pattern, so the letter is shown.
    /// </summary>
    static bool HasLetter(TData_Item row) => GExcelTableMgr.ItemTypeTable.TryGetData(row.ItemType) is not { IsShowQualityLetter: not 1 };

    public override void Clear()
    {
        base.Clear();
        (mItemData, _itemGoods, mItemInfo) = (null, null, null);
        // Also hides the label, since only amounts above 1 are shown.
        SetItemCount(0);
        if (mTxtQuality != null)
            mTxtQuality.Text = "";
        Show(mSprPeriodIcon, false);
        Show(mTxtDuration, false);
    }

    // ---- Setting the item

    public virtual void SetItemInfo(ITEM_INFO itemInfo, bool isShowCount, bool isMyEquipInfo)
    {
        CreateUI();
        if (itemInfo == null)
        {
            Clear();
            return;
        }
        (mIsShowCount, mItemInfo) = (isShowCount, itemInfo);
        SetItemID(itemInfo.item_id, itemInfo.amount);
    }

    public virtual void SetGoodsData(TData_Goods goodsData)
    {
        CreateUI();
        if (goodsData == null)
        {
            Clear();
            return;
        }
        // Stored before SetItemID, because GivenHours reads it while the item is being drawn.
        _itemGoods = goodsData;
        SetItemID(goodsData.ItemID, goodsData.Amount);
    }

    public virtual void SetItemID(int itemID, long amount)
    {
        CreateUI();
        mIsShowCount = true;
        // Drops the bag item of an earlier call, or its remaining time would be shown for a
        // different item. After SetItemInfo the ids match and it stays. SetItemData repeats the
        // test because it can be called directly.
        if (mItemInfo != null && mItemInfo.item_id != itemID)
            mItemInfo = null;
        SetItemCount(amount);
        // The same item needs only its duration refreshed. The null test matters for id 0: an
        // empty slot also has _itemID 0, and ShowDuration would then read a row that isn't there.
        // ShowDuration stands first because it must run for its effect on the label.
        if (_itemID == itemID && mItemData != null)
            EnabledDurationEffect(ShowDuration() || mItemInfo is { expiry_time: > 0 });
        else if (GExcelTableMgr.ItemTable.TryGetData(itemID) is { } row)
            SetItemData(row);
        else
            Clear();
    }

    public virtual void SetItemData(TData_Item itemData)
    {
        CreateUI();
        if (itemData == null)
        {
            Clear();
            return;
        }
        if (mItemInfo != null && mItemInfo.item_id != itemData.ItemID)
            mItemInfo = null;
        mItemData = itemData;
        SetIcon(itemData.IconAtlas, itemData.IconSprite);
        SetBackGround(ConstItem.ItemQualityTypeSprName(itemData));
        SetItemQualityENG(itemData);
        // Called ahead of the choice below, because it also updates the label and must not be
        // skipped by a short circuit.
        var isGiven = ShowDuration();
        var hours = 0;
        // While a craft is recorded, the icon depends on whether the recipe's product, searched as
        // a box, gives this item for a limited time. Otherwise a record in PopupGetItem or the
        // item's own expiry time decides. The hours are filled in by the call but not read.
        EnabledDurationEffect(
            PopupGetItem.sRecordCraftID >= 1
                ? isGiven
                    || GExcelTableMgr.CraftRecipeTable.TryGetData(PopupGetItem.sRecordCraftID) is { } recipe
                        && FindReward(recipe.ItemID, itemData.ItemID)
                : isGiven || PopupGetItem.TryGetValue(itemData.ItemID, ref hours) || mItemInfo is { expiry_time: > 0 }
        );
    }

    // ---- Duration

    /// <summary>Shows the item's duration. Returns true for an item that the player doesn't have yet and would get for a limited
    /// time.</summary>
    bool ShowDuration()
    {
        // Without a label the answer is false, and the icon then depends on the callers' other
        // conditions.
        if (mTxtDuration == null)
            return false;
        // Hidden first, so that the early returns below don't leave the previous item's text
        // visible.
        Show(mTxtDuration, false);
        if (mItemData.ItemType == (int)eItemType.Token)
            return false;
        // Stays 0 for an item in the bag: its remaining time is shown, but the method returns
        // false, and the callers check expiry_time instead. An item type given for 24 hours shows
        // its text and returns true.
        var hours = mItemInfo == null ? GivenHours() : 0;
        var text =
            mItemInfo != null
                ? ConstItem.GetDurationString_RemainedDuration(mItemInfo)
                : ConstItem.GetDurationString_GivenDurationHour(hours);
        if (string.IsNullOrEmpty(text))
            return false;
        mTxtDuration.Text = text;
        Show(mTxtDuration, true);
        return hours > 0;
    }

    int GivenHours()
    {
        if (_itemGoods == null)
            return ConstItem.GetDurationHour(mItemData, null, null);
        if (mItemData.ItemType == (int)eItemType.Currency)
            return 0;
        if (!GExcelTableMgr.ItemTreasureBoxTable.IsValidData(_itemGoods.ItemID))
            return ConstItem.GetDurationHour(mItemData, null, _itemGoods);
        // For a box on sale, the duration comes from the reward row of the item shown. Only direct
        // rewards are searched; an item that isn't among them gets 0.
        var reward = RewardsOf(_itemGoods.ItemID).Find(row => row.RewardItemID == mItemData.ItemID);
        return reward == null ? 0 : ConstItem.GetDurationHour(mItemData, reward, _itemGoods);
    }

    /// <summary>
    /// An unknown box counts as empty, so callers can search the result without a null test.
    /// </summary>
    static List<TData_ItemTreasureBoxReward> RewardsOf(int box) => GExcelTableMgr.ItemTreasureBoxRewardTable.TryGetDataListById(box) ?? [];

    /// <summary>Whether a box, or another box inside it that opens at once, contains this item for a limited time.</summary>
    public static bool FindReward(int itemIDBox, int itemIDFind) => FindReward(itemIDBox, itemIDFind, []);

    // A box can contain itself, so boxes already searched are skipped.
    static bool FindReward(int box, int wanted, HashSet<int> seen) =>
        seen.Add(box)
        && RewardsOf(box)
            .Exists(reward =>
                GExcelTableMgr.ItemTable.TryGetData(reward.RewardItemID) is { } row
                && (
                    row is { ItemType: (int)eItemType.LootBox, IsDirectUse: 1 }
                        ? FindReward(reward.RewardItemID, wanted, seen)
                        : reward.RewardItemID == wanted && (row.Duration > 0 || reward.Duration > 0)
                )
            );

    /// <summary>Whether a box, or any box inside it, contains a limited-time item.</summary>
    public static bool FindPeriodItem(int itemIDBox) => FindPeriodItem(itemIDBox, []);

    /// <summary>
    /// Unlike FindReward, this goes into each loot box, whether or not it opens at once, and for
    /// other rewards it looks only at the reward row's duration. If A contains B and B contains A,
    /// the second visit to A fails at seen.Add and returns false, which ends the recursion.
    /// </summary>
    static bool FindPeriodItem(int box, HashSet<int> seen) =>
        seen.Add(box)
        && RewardsOf(box)
            .Exists(reward =>
                GExcelTableMgr.ItemTable.TryGetData(reward.RewardItemID) is { ItemType: (int)eItemType.LootBox }
                    ? FindPeriodItem(reward.RewardItemID, seen)
                    : reward.Duration > 0
            );

    public void EnabledDurationEffect(bool bEnable)
    {
        // With the effect switched off, the icon is left as it is, neither shown nor hidden. Clear
        // hides it regardless.
        if (!_IsUseDurationEffect || mSprPeriodIcon == null)
            return;
        Show(mSprPeriodIcon, bEnable);
        // White has to be set again, because a reused slot may still have the colour of an expired
        // item.
        if (bEnable)
            mSprPeriodIcon.Color = ConstItem.isExpiryItem(mItemInfo) ? s_Color_Expiry : Color.White;
    }

    // ---- Amount and quality

    public virtual void SetItemCount(long count)
    {
        if (mTxtCount == null)
            return;
        // 1500 becomes "1,500" in any system language. For 0 or 1 the text is set but the label
        // stays hidden.
        mTxtCount.Text = count.ToString("#,##0", CultureInfo.InvariantCulture);
        Show(mTxtCount, mIsShowCount && count > 1);
    }

    /// <summary>
    /// Shows the text whatever the amount. A later SetItemID or SetItemCount overwrites it, so call
    /// this last.
    /// </summary>
    public virtual void SetItemCountText(string countText)
    {
        CreateUI();
        if (mTxtCount == null)
            return;
        mTxtCount.Text = countText;
        Show(mTxtCount, true);
    }

    public void SetItemQualityENG(TData_Item itemData)
    {
        CreateUI();
        if (mTxtQuality == null)
            return;
        mTxtQuality.Text =
            itemData == null
                ? ""
                : ConstItem.ItemQualityTypeToStringENG(itemData, false)
                    + (itemData.PlusMarkable >= 1 ? " " + ConstItem.Pluses(itemData.PlusMarkable) : "");
        // The text is set even for types without a letter; only the label is hidden. Without an
        // item it is visible but empty.
        Show(mTxtQuality, itemData == null || HasLetter(itemData));
    }

    [Callable]
    public virtual void OnClick()
    {
        if (
            _itemID == 0
            || !GExcelTableMgr.ItemTable.IsValidData(_itemID)
            || !PopupUIWnd.TryGetPopupUI<PopupTooltip>(nameof(PopupTooltip)).Is(out var popup)
        )
            return;
        // An item in the bag is passed itself, so the tooltip can tell more than the table row
        // holds.
        if (mItemInfo != null)
            popup.ShowTooltip(mItemInfo, mSprImg);
        else
            popup.ShowTooltip(mItemData, mSprImg);
    }
}
