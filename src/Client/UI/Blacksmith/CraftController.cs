using System.Globalization;

namespace Vandor.Client;

/// <summary>Recipes by kind, folded under their headings, and what the chosen one takes and gives.</summary>
public sealed class CraftController : Component
{
    /// <summary>A heading, or a recipe below it.</summary>
    readonly record struct Row(TData_CraftSubCategoryType Heading, TData_CraftRecipe Recipe);

    public SceneObject categories,
        materials,
        body;
    public UIScrollViewRecycle list;
    public Button btn_check,
        btn_craft;
    public Label txt_help_01,
        txt_name,
        txt_desc,
        txt_success,
        txt_count,
        txt_none;
    public ItemSlotEquip slot_item;
    public CurrencyValue_slot price;

    int _category = 1,
        _open = 101,
        _count = 1;
    bool _isCheck = true;
    TData_CraftRecipe _recipe;

    /// <summary>What was asked for last, to tell how it went.</summary>
    static (TData_CraftRecipe Recipe, int Count) _asked;

    static void ResetStatics() => _asked = default;

    static string Text(string key) => ConstUtil.GetLanguageText(key);

    protected override void OnEnabled() => Refresh(true);

    // ---- The list

    public void Refresh(bool isReposition)
    {
        GUtil.FillRows(
            categories,
            [
                .. GExcelTableMgr
                    .CraftCategoryTypeTable.arrayData.Where(row => row.Index != (int)eCraftCategoryType.Guild)
                    .OrderBy(row => row.Index),
            ],
            (tab, row) =>
            {
                GUtil.SetUILabelText(tab, "txt", Text(row.Name));
                tab.Get<Button>().NormalSprite = row.Index == _category ? "tab_on" : "tab";
                GUtil.SetUIButtonOnClickEvent(
                    tab.Get<Button>(),
                    () =>
                    {
                        (_category, _open, _recipe) = (row.Index, row.Index * 100 + 1, null);
                        Refresh(true);
                    }
                );
            }
        );
        btn_check.NormalSprite = _isCheck ? "btn_gold" : "btn";
        var rows = Rows();
        txt_none.Owner.SetActive(!rows.Exists(row => row.Recipe != null));
        list.Show(rows, Fill);
        if (isReposition)
            list.ResetPosition();
        if (_recipe != null && !rows.Exists(row => row.Recipe == _recipe))
            _recipe = null;
        ShowRecipe();
    }

    List<Row> Rows()
    {
        var rows = new List<Row>();
        foreach (var heading in GExcelTableMgr.CraftSubCategoryTypeTable.arrayData.Where(row => row.Index / 100 == _category))
        {
            rows.Add(new(heading, null));
            if (_isCheck || heading.Index == _open)
                rows.AddRange(
                    GExcelTableMgr
                        .CraftRecipeTable.arrayData.Where(recipe =>
                            recipe.CraftType == 1
                            && recipe.CraftSubCategoryType == heading.Index
                            && GExcelTableMgr.ItemTable.TryGetData(recipe.ItemID) is { } item
                            && (item.RequireClassID == 0 || item.RequireClassID == ConstUtil.GetCurrentPlayerClassId_Int())
                            && (!_isCheck || CanMake(recipe) > 0 && ConstItem.CheckItemRequirement(item))
                        )
                        .Select(recipe => new Row(null, recipe))
                );
        }
        return rows;
    }

    void Fill(SceneObject row, Row entry)
    {
        var isHeading = entry.Heading != null;
        var button = row.Get<Button>();
        button.NormalSprite =
            entry.Recipe != null && entry.Recipe == _recipe || isHeading && entry.Heading.Index == _open && !_isCheck ? "row_on" : "row";
        GUtilCore.SetActive(row, "slot_item", !isHeading);
        GUtilCore.SetActive(row, "txt_can_make_count", !isHeading);
        GUtil.SetUILabelText(row, "txt_heading", isHeading ? Text(entry.Heading.Name) : "");
        GUtil.SetUILabelText(row, "txt_name", isHeading ? "" : Text(entry.Recipe.Name));
        GUtil.SetUIButtonOnClickEvent(button, () => Tap(entry));
        if (isHeading)
            return;
        GUtilCore.GetChild<ItemSlotEquip>(row, "slot_item").SetItemID(entry.Recipe.ItemID, entry.Recipe.ItemAmount);
        GUtil.SetUILabelText(row, "txt_can_make_count", $"{Text("UI_Blacksmith_Craft_AvailableAmount")} {CanMake(entry.Recipe)}");
    }

    void Tap(Row entry)
    {
        if (entry.Recipe != null)
            (_recipe, _count) = (entry.Recipe, 1);
        else if (!_isCheck)
            _open = _open == entry.Heading.Index ? 0 : entry.Heading.Index;
        Refresh(false);
    }

    [Callable]
    public void OnClick_Check()
    {
        _isCheck = !_isCheck;
        _open = _category * 100 + 1;
        Refresh(true);
    }

    // ---- The recipe

    static List<TData_CraftMaterial> MaterialsOf(TData_CraftRecipe recipe) =>
        GExcelTableMgr.CraftMaterialTable.TryGetDataListById(recipe.CraftRecipeID) ?? [];

    /// <summary>Neither locked nor worn, and of the level that is asked for.</summary>
    static long Owned(TData_CraftMaterial row) =>
        row.CraftMaterialParmeterType == 1
            ? ConstItem.GetItemAmountWithLv(row.MaterialItemID, false, false, false, row.MaterialParmeter)
            : ConstItem.GetItemAmount(row.MaterialItemID, false, false, false, 0);

    static int CanMake(TData_CraftRecipe recipe)
    {
        var materials = MaterialsOf(recipe);
        return materials.Count == 0 ? 0 : (int)Math.Min(9999, materials.Min(row => row.Amount < 1 ? 0 : Owned(row) / row.Amount));
    }

    int Most => _recipe == null ? 0 : Math.Min(CanMake(_recipe), _recipe.MultiCraft == 0 ? 1 : int.MaxValue);
    long Cost => (long)_count * _recipe.CostValue;

    void ShowRecipe()
    {
        txt_help_01.Owner.SetActive(_recipe == null);
        body.SetActive(_recipe != null);
        if (_recipe == null)
            return;
        _count = Math.Clamp(_count, Math.Min(1, Most), Most);
        var item = GExcelTableMgr.ItemTable.TryGetData(_recipe.ItemID);
        slot_item.SetItemID(_recipe.ItemID, _recipe.ItemAmount);
        txt_name.Text = ConstItem.GetItemColorName(item);
        if (item.ItemType == (int)eItemType.Orb)
        {
            ConstItem.GetOrbStat(item, out var name, out var value, out _);
            txt_desc.Text = $"{name}  +{value}";
        }
        else
            txt_desc.Text = Text(item.Descriptions);
        txt_success.Text = string.Create(
            CultureInfo.InvariantCulture,
            $"{Text("UI_Blacksmith_Common_SuccessChance")} [{ColourOf(_recipe.CraftRate)}]{_recipe.CraftRate * 100:0.##}%[-]"
        );
        GUtil.FillRows(
            materials,
            MaterialsOf(_recipe),
            (row, need) =>
            {
                var (cell, owned) = (row.Get<ItemSlotEquip>(), Owned(need));
                cell.SetItemID(need.MaterialItemID, 1);
                cell.ShowEquipmentLevel(need.CraftMaterialParmeterType == 1 ? need.MaterialParmeter : 0);
                cell.SetItemCountText($"{(owned < need.Amount ? "[ff8a7a]" : "")}{GUtilCore.NumberToCommaText(owned)}/{need.Amount}");
            }
        );
        txt_count.Text = $"{_count} / {Most}";
        price.SetData(new(_recipe.CostType, (int)Math.Min(int.MaxValue, Cost)));
        GUtil.SetGoldButton(btn_craft, _count > 0);
    }

    static string ColourOf(float rate) =>
        rate >= 1 ? "04d312"
        : rate > 0.75f ? "42a3fe"
        : rate > 0.5f ? "ffc100"
        : rate > 0.25f ? "cc2af5"
        : "ff002a";

    [Callable]
    public void OnClick_Count(int more)
    {
        _count = Math.Clamp(_count + more, Math.Min(1, Most), Most);
        ShowRecipe();
    }

    [Callable]
    public void OnClick_Most() => OnClick_Count(Most);

    [Callable]
    public void OnClick_Craft()
    {
        if (_recipe == null || _count < 1)
            return;
        if (ConstUtil.GetCurrency(_recipe.CostType, false) < Cost)
        {
            GameMsgCore.Show_Msg_CurrenyInsufficient(_recipe.CostType);
            return;
        }
        // Gear that has been worked on would go too.
        if (
            MaterialsOf(_recipe)
                .Exists(row =>
                    ConstItem.IsEquipmentType(row.MaterialItemID)
                    && ConstItem.GetCraftableEquipMaterialCount(row.MaterialItemID) < row.Amount * _count
                )
        )
            GameMsgCore.instance.Show_GameMsgBoxKey(
                "UI_System_Notice",
                "UI_Blacksmith_CraftEquipment_Notice",
                eMsgBoxType.YesNo,
                (_, isYes) =>
                {
                    if (isYes)
                        Ask(_recipe, _count);
                }
            );
        else
            Ask(_recipe, _count);
    }

    /// <summary>For any window that crafts.</summary>
    public static void Ask(TData_CraftRecipe recipe, int count)
    {
        if (recipe == null || count < 1)
            return;
        _asked = (recipe, count);
        PopupCraftMessage.Close();
        PopupSendAsk.Show(true);
        AnalysisMgr.Event_Blacksmith_Craft(recipe.CostType, count * recipe.CostValue);
        foreach (var row in MaterialsOf(recipe))
            AnalysisMgr.Event_Blacksmith_Craft(row.MaterialItemID, count * row.Amount);
        GamePacket.instance.SendReq_CraftItem(
            new ITEM_AMOUNT { item_id = recipe.CraftRecipeID, amount = count },
            recipe.CraftType == 4 ? CRAFT_TYPE.CRAFT_GUILD : CRAFT_TYPE.CRAFT_BASIC
        );
    }

    // ---- How it went

    /// <summary>What is certain is told at once; what may fail, after some hammering.</summary>
    public static void Result_CraftItem(PACKET_ACK_CRAFT_ITEM packet)
    {
        var (recipe, count) = _asked;
        _asked = default;
        if (recipe == null)
            return;
        var made = packet.item_list.Sum(item => item.amount);
        var isSuccess = recipe.CraftRate < 1 ? made > 0 : made >= (long)count * recipe.ItemAmount;
        PopupCraftMessage.Tell(
            isSuccess ? ConstUtil.StringFormatKey("CraftRecipe_FailureMessage_Success", made) : Text("CraftRecipe_FailureMessage_Part"),
            isSuccess || recipe.CraftRate >= 1 ? ConstUtil.COLOR_GREEN : ConstUtil.COLOR_RED,
            recipe.CraftRate < 1 ? 3 : 0
        );
    }
}

/// <summary>A line that says how crafting went, and goes by itself.</summary>
public sealed class PopupCraftMessage : ZonePopup<PopupCraftMessage>
{
    const float Shown = 5;

    public Label txt_notice;
    public SceneObject alpha_widget,
        anvil;

    string _text;
    Color _color;

    public static void Tell(string text, Color color, float after)
    {
        if (!Self.Is(out var popup))
            return;
        popup.Cancel(popup.ShowText);
        popup.Cancel(popup.CloseSelf);
        (popup._text, popup._color) = (text, color);
        popup.Show();
        popup.alpha_widget.SetActive(false);
        popup.anvil.SetActive(after > 0);
        if (after > 0)
        {
            SoundMgr.instance.PlaySoundEffect("UI_Craft_Working");
            popup.Delay(popup.ShowText, after);
        }
        else
            popup.ShowText();
    }

    void ShowText()
    {
        anvil.SetActive(false);
        alpha_widget.SetActive(true);
        (txt_notice.Text, txt_notice.Color) = (_text, _color);
        SoundMgr.instance.PlaySoundEffect(_color == ConstUtil.COLOR_RED ? "UI_Craft_Fail" : "UI_Goodnews");
        Delay(CloseSelf, Shown);
    }
}
