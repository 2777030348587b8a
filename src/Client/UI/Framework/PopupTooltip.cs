/*
 * Shows tooltips next to a widget, for items and for plain texts. The base class opens, closes and
 * places them; a derived class calls Open, writes its texts, sizes mWidgetTooltip to fit them and
 * then calls PlaceBeside. That order matters, because Open looks up the frame and the placement
 * reads its size. Item tooltips from a table row or from an owned item meet in one private Show,
 * and DescriptionOf supplies their text.
 */
namespace Vandor.Client;

/// <summary>Base class of tooltips that open next to the clicked widget.</summary>
public abstract class BesidePopup : BasePopup
{
    const int Gap = 10;

    /// <summary>
    /// The frame that is sized and moved, while the popup object itself stays put. It is null until
    /// Open has looked it up, and the placing methods do nothing without it.
    /// </summary>
    protected Widget mWidgetTooltip;

    protected void Open()
    {
        // The lookup of children is skipped once isCreatedOrSet returns true. Find runs after the
        // frame is set and before the popup is shown, so an override can rely on mWidgetTooltip.
        if (!isCreatedOrSet())
        {
            mWidgetTooltip = GUtilCore.GetChild<Widget>(Owner, "Tooltip");
            Find();
        }
        // Without PopupUIWnd the tooltip is only switched on and doesn't enter the popup manager's
        // list. OnClick_Close makes the same distinction.
        if (PopupUIWnd.instance != null)
            PopupUIMgr.instance.OpenPopup(Owner);
        else
            Owner.SetActive(true);
    }

    protected virtual void Find() { }

    // Any click closes the tooltip, without blocking what is clicked: it may be the next item to read about.
    protected override void OnUpdate()
    {
        if (Input.Down(Key.Mouse0))
            OnClick_Close();
    }

    [Callable]
    public void OnClick_Close()
    {
        if (PopupUIWnd.instance != null)
            PopupUIMgr.instance.ClosePopup(Owner);
        else
            Owner.SetActive(false);
    }

    /// <summary>Places the tooltip above the widget and to the left, so that the next items of a row stay visible and can be
    /// clicked.</summary>
    protected void PlaceAbove(Widget target)
    {
        if (target == null || mWidgetTooltip == null || Transform.Parent == null)
            return;
        Span<Vector3> corners = stackalloc Vector3[4];
        target.GetCorners(corners);
        // Corner 2 is the upper right one. The limits below treat the popup's origin as the middle
        // of the screen and the frame's position as its centre.
        var end = Transform.WorldToLocal(corners[2]);
        var (width, height) = (mWidgetTooltip.Width / 2f, mWidgetTooltip.Height / 2f);
        // Right edges line up unless the frame would pass the left screen edge. With a half width
        // of 200 and a screen 1280 wide, a target ending at -300 gives max(-500, -440) = -440, so
        // the frame starts exactly at -640.
        var x = Math.Max(end.X - width, width - UIRoot.WidthNow / 2);
        mWidgetTooltip.Transform.LocalPosition = new(MathF.Round(x), MathF.Round(Math.Min(end.Y + height, UIRoot.Height / 2 - height)), 0);
    }

    /// <summary>Places the tooltip to the left of the widget, or to the right if there is no space, and never above the top of the
    /// screen.</summary>
    protected void PlaceBeside(Widget target)
    {
        if (target == null || mWidgetTooltip == null || Transform.Parent == null)
            return;
        Span<Vector3> corners = stackalloc Vector3[4];
        target.GetCorners(corners);
        var (low, high) = (Transform.WorldToLocal(corners[0]), Transform.WorldToLocal(corners[2]));
        var (width, height, half) = (mWidgetTooltip.Width, mWidgetTooltip.Height, UIRoot.WidthNow / 2);
        // With a frame 400 wide and a screen 1280 wide, a target starting at -200 leaves room:
        // -610 isn't below -640, so the centre is -410. One from -300 to -240 would need -710, so
        // the frame goes right, centred at -30.
        var x = low.X - width - Gap < -half ? high.X + Gap + width / 2f : low.X - Gap - width / 2f;
        // Bottom edges line up if the frame fits below the top of the screen, otherwise top edges
        // do. With height 170 on a screen 720 high, a target bottom at 100 gives 185; a target
        // from 250 to 310 would reach 420, above 360, so y is 310 - 85 = 225.
        var y = Math.Min(low.Y + height > UIRoot.Height / 2f ? high.Y - height / 2f : low.Y + height / 2f, (UIRoot.Height - height) / 2f);
        mWidgetTooltip.Transform.LocalPosition = new(MathF.Round(x), MathF.Round(y), 0);
    }
}

/// <summary>Tooltip that describes an item.</summary>
public sealed class PopupTooltip : BesidePopup
{
    const int popupMinWidth = 400,
        popupMinHeight = 170,
        popupWidthWithoutName = 135,
        popupHeightWithoutDesc = 100;

    Label mTxtItemName,
        mTxtDesc;
    ItemSlotCharEquip mItemSlot;

    protected override void Find()
    {
        mTxtItemName = GUtilCore.GetChild<Label>(Owner, "Tooltip/Name/txt_name");
        mTxtDesc = GUtilCore.GetChild<Label>(Owner, "Tooltip/Desc/txt_common_desc");
        mItemSlot = GUtilCore.GetChild<ItemSlotCharEquip>(Owner, "Tooltip/slot_item");
        mItemSlot.CreateUI();
        // No hover tip for the icon: the tooltip already contains the same text.
        HoverTip.Set(mItemSlot.Owner, static () => "");
    }

    public static void ShowFor(int itemId, Widget beside)
    {
        if (GExcelTableMgr.ItemTable.TryGetData(itemId) is not { } row)
            return;
        var popup = PopupUIWnd.TryGetPopupUI<PopupTooltip>(nameof(PopupTooltip));
        if (popup != null)
            popup.ShowTooltip(row, beside);
    }

    public static void ShowAbove(int itemId, Widget target)
    {
        // ShowFor fills and sizes the tooltip and puts it beside the target; PlaceAbove then only
        // moves it, using that size.
        ShowFor(itemId, target);
        if (PopupUIWnd.Existing(nameof(PopupTooltip)).Is(out var popup))
            popup.Get<PopupTooltip>().PlaceAbove(target);
    }

    public void ShowTooltip(TData_Item itemData, Widget tarSpr) => ShowTooltip(itemData, 0, tarSpr);

    /// <summary>
    /// A null item passes level 0 to the overload below, which ignores the call.
    /// </summary>
    public void ShowTooltip(ITEM_INFO itemInfo, Widget tarSpr) => ShowTooltip(itemInfo, itemInfo?.enchant_level ?? 0, tarSpr);

    public void ShowTooltip(TData_Item itemData, int enchantLevel, Widget tarSpr)
    {
        if (itemData != null)
            Show(itemData, null, enchantLevel, tarSpr);
    }

    public void ShowTooltip(ITEM_INFO itemInfo, int enchantLevel, Widget tarSpr)
    {
        if (itemInfo != null && GExcelTableMgr.ItemTable.GetData(itemInfo.item_id, out var row))
            Show(row, itemInfo, enchantLevel, tarSpr);
    }

    /// <summary>
    /// A null item means that only the type is described, from its table row. Callers make sure
    /// that row isn't null.
    /// </summary>
    void Show(TData_Item row, ITEM_INFO item, int enchantLevel, Widget beside)
    {
        Open();
        mItemSlot.Clear();
        if (item == null)
            mItemSlot.SetItemData(row);
        else
            mItemSlot.SetItemInfo(item, true, true);
        mItemSlot.ShowEnchantLevel(enchantLevel);
        GUtil.SetUILabelText(mTxtItemName, ConstItem.GetItemColorName(row));
        GUtil.SetUILabelText(mTxtDesc, DescriptionOf(row, item));
        // The texts must be written before this point, because the frame is sized from their
        // printed size. If a part is missing, the tooltip stays open with its former size and
        // position.
        if (mWidgetTooltip == null || mTxtItemName == null || mTxtDesc == null)
            return;
        // A name 300 wide gives 435; one 200 wide would give 335 and is raised to 400.
        mWidgetTooltip.Width = Math.Max(popupMinWidth, (int)mTxtItemName.PrintedSize.X + popupWidthWithoutName);
        mWidgetTooltip.Height = Math.Max(popupMinHeight, (int)mTxtDesc.PrintedSize.Y + popupHeightWithoutDesc);
        PlaceBeside(beside);
    }

    /// <summary>Short description of an item or, if item is null, of its type. Hover tips of item slots use it, too.</summary>
    public static string DescriptionOf(TData_Item row, ITEM_INFO item)
    {
        switch ((eItemType)row.ItemType)
        {
            case eItemType.Equipment or eItemType.AntiqueEquipment:
                var text = item == null ? ConstItem.GetEquipmentStat(row) : ConstItem.GetEquipmentStat(item, out _, out _);
                // Options are counted only for an actual item, and the two equipment types keep
                // them in different lists. A count of zero adds no line.
                var options =
                    item == null ? 0
                    : row.ItemType == (int)eItemType.Equipment ? item.equipment_option_list.Count
                    : item.antique_equipment_option_list.Count;
                if (options > 0)
                    text += "\n" + StringFormatKey("UI_Common_ItemToolTip_OptionSocketAmount", options);
                // The pattern also fails for a null item, so a bare type gets no gem line.
                if (item is { socket_info_list.Count: > 0 })
                    text += "\n" + StringFormatKey("UI_Common_ItemToolTip_GemSocketActiveAmount", item.socket_info_list.Count);
                return text;
            case eItemType.CollectionItem
            or eItemType.Costume
            or eItemType.Mount
            or eItemType.Pet
            or eItemType.Changeform
            or eItemType.Wing:
                return item != null && ConstItem.GetEquipmentOptionToString(item) is { Length: > 0 } known
                    ? known
                    : ConstCollection.ItemTypeToString((eItemType)row.ItemType);
            case eItemType.Gem:
                // Each stat ends with a line break, and TrimEnd removes the last one so that it
                // doesn't add to the measured height.
                return string.Concat(
                        (item == null ? ConstItem.GetGemStatList(null, row.ItemID, 1) : ConstItem.GetGemStatList(item, null)).Select(stat =>
                            $"{stat.name} {stat.value}\n"
                        )
                    )
                    .TrimEnd();
            case eItemType.SkillBook:
                // The learned mark needs both a book row and skill info. If IsSkillBookRequired is
                // above zero, the skill must also be at its maximum: level 4 of 5 gets no mark,
                // level 5 does.
                return GetLanguageText(row.Descriptions)
                    + (
                        GExcelTableMgr.ItemSkillBookTable.TryGetData(row.ItemID) is { } book
                        && ConstSkill.GetSkillInfo(book.SkillID) is { } skill
                        && (skill._skillData.IsSkillBookRequired <= 0 || skill._skillLevel == skill._skillData.MaxSkillLevel)
                            ? $"\n[8fe08a]{GetLanguageText("UI_Tooltip_Learned")}[-]"
                            : ""
                    );
            default:
                return ConstItem.GetDescription(row);
        }
    }
}

/// <summary>Tooltip with a title and a text.</summary>
public sealed class PopupTextTooltip : BesidePopup
{
    const int AroundBody = 78;

    public void Show(string title, string text, Widget tarSpr, bool showBackground)
    {
        Open();
        GUtil.SetUILabelText(Owner, "Tooltip/txt_title", title);
        GUtil.SetUILabelText(Owner, "Tooltip/Body/txt_body", text);
        GUtilCore.SetActive(Owner, "back", showBackground);
        var body = GUtilCore.GetChild<Label>(Owner, "Tooltip/Body/txt_body");
        // Only the height follows the text: a body 40 high gives 40 + 78 = 118. The width stays as
        // it is.
        if (mWidgetTooltip != null && body != null)
            mWidgetTooltip.Height = (int)body.PrintedSize.Y + AroundBody;
        PlaceBeside(tarSpr);
    }
}
