/*
 * Shows the recipes of one category as a folding list, with the materials, amount, chance and
 * price of the chosen recipe. Handlers change the category, unfolded heading, filter, recipe or
 * amount and then redraw through Refresh, or through ShowRecipe alone if only the amount changed.
 * Refresh rebuilds the rows from the game tables, drops a recipe that is no longer offered and
 * ends in ShowRecipe, which brings the amount into range before drawing. The craft itself goes to
 * ConstCraft, and AfterCraft resets the choice afterwards. A subclass can override which
 * categories and recipes appear and how the offer is shown.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>Component of the crafting page: recipes in folding categories, and the materials and result of the chosen recipe.</summary>
public class CraftController : Component
{
    /// <summary>List row: either a category heading or a recipe below it.</summary>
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

    /// <summary>
    /// _open holds the index of the unfolded heading, which is the category times 100 plus a
    /// number: 101 is the first heading of category 1. 0 means that all are folded.
    /// </summary>
    protected int _category = 1,
        _open = 101;
    /// <summary>
    /// While true, only recipes that can be crafted now are listed, and all headings are unfolded.
    /// </summary>
    protected bool _isCheck = true;
    protected TData_CraftRecipe _recipe;
    /// <summary>
    /// From 1 up to Most, or 0 when Most is 0.
    /// </summary>
    int _count = 1;

    protected override void OnEnabled()
    {
        (_recipe, _count) = (null, 1);
        // The tutorial on crafting points at a recipe, so one must be listed even if nothing can be crafted yet.
        if (Moment.IsLesson)
        {
            // Switches the filter off if it leaves no recipe, so the next call to Rows also finds
            // recipes that cannot be crafted yet, under the unfolded heading. If there is still
            // none, Find gives an empty Row and the recipe stays null.
            _isCheck &= Rows().Exists(static row => row.Recipe != null);
            _recipe = Rows().Find(static row => row.Recipe != null).Recipe;
        }
        Refresh(true);
    }

    /// <summary>After a craft, resets the amount to 1 and clears the chosen recipe if it is no longer listed.</summary>
    public void AfterCraft()
    {
        // Changes state only; the page shows it at the next Refresh. With the filter off, a recipe
        // under a folded heading also counts as not listed.
        _count = 1;
        if (!Rows().Exists(row => row.Recipe == _recipe))
            _recipe = null;
    }

    // ---- The recipe list

    /// <summary>Whether this window lists the recipe.</summary>
    protected virtual bool IsOffered(TData_CraftRecipe recipe) => recipe.CraftType == 1;

    protected virtual void ShowCategories() =>
        GUtil.FillRows(
            categories,
            [
                .. GExcelTableMgr
                    .CraftCategoryTypeTable.arrayData.Where(row =>
                        row.Index is not ((int)eCraftCategoryType.None or (int)eCraftCategoryType.Guild)
                    )
                    .OrderBy(row => row.Index),
            ],
            (tab, row) =>
            {
                GUtil.SetUILabelText(tab, "txt", GetLanguageText(row.Name));
                tab.Get<Button>().NormalSprite = row.Index == _category ? "tab_on" : "tab";
                // A new category opens with its first heading unfolded and no recipe chosen:
                // category 3 sets _open to 301.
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

    public void Refresh(bool isReposition)
    {
        ShowCategories();
        btn_check.NormalSprite = _isCheck ? "btn_gold" : "btn";
        var rows = Rows();
        // Without the filter the headings still show what exists, so the text for an empty list is
        // needed only with it.
        txt_none.Owner.SetActive(_isCheck && !rows.Exists(row => row.Recipe != null));
        list.Show(rows, Fill);
        if (isReposition)
            list.ResetPosition();
        // Can safely follow the drawing of the list: Rows holds only offered recipes, so a recipe
        // dropped here had no marked row.
        if (_recipe != null && !IsOffered(_recipe))
            _recipe = null;
        ShowRecipe();
    }

    List<Row> Rows()
    {
        var rows = new List<Row>();
        // Integer division gives the category of a heading: 203 / 100 is 2. Headings are added
        // even if no recipe follows. Recipes whose item is missing or belongs to another class are
        // left out.
        foreach (var heading in GExcelTableMgr.CraftSubCategoryTypeTable.arrayData.Where(row => row.Index / 100 == _category))
        {
            rows.Add(new(heading, null));
            if (_isCheck || heading.Index == _open)
                rows.AddRange(
                    GExcelTableMgr
                        .CraftRecipeTable.arrayData.Where(recipe =>
                            IsOffered(recipe)
                            && recipe.CraftSubCategoryType == heading.Index
                            && ConstCraft.ItemOf(recipe) is { } item
                            && IsForMyClass(item.RequireClassID)
                            && (!_isCheck || ConstCraft.IsCraft(recipe))
                        )
                        .Select(recipe => new Row(null, recipe))
                );
        }
        return rows;
    }

    /// <summary>
    /// List rows are reused for other entries, so each call sets all parts both ways, including
    /// empty texts and the click handler.
    /// </summary>
    void Fill(SceneObject row, Row entry)
    {
        var isHeading = entry.Heading != null;
        var button = row.Get<Button>();
        // True for the chosen recipe, or for the unfolded heading while the filter is off; with
        // the filter on, all headings are unfolded and none stands out.
        button.NormalSprite =
            entry.Recipe != null && entry.Recipe == _recipe || isHeading && entry.Heading.Index == _open && !_isCheck ? "row_on" : "row";
        GUtilCore.SetActive(row, "slot_item", !isHeading);
        GUtilCore.SetActive(row, "txt_can_make_count", !isHeading);
        GUtilCore.SetActive(row, "spr_fold", isHeading);
        // No rotation means unfolded, half a turn means folded.
        GUtilCore.GetChild(row, "spr_fold").Transform.LocalRotation = Quaternion.CreateFromAxisAngle(
            Vector3.UnitZ,
            isHeading && (_isCheck || entry.Heading.Index == _open) ? 0 : MathF.PI
        );
        GUtil.SetUILabelText(row, "txt_desc", isHeading ? "" : DescriptionOf(entry.Recipe));
        GUtil.SetUILabelText(row, "txt_heading", isHeading ? GetLanguageText(entry.Heading.Name) : "");
        GUtil.SetUILabelText(row, "txt_name", isHeading ? "" : GetLanguageText(entry.Recipe.Name));
        GUtil.SetUIButtonOnClickEvent(button, () => Tap(entry));
        if (isHeading)
            return;
        GUtilCore.GetChild<ItemSlotEquip>(row, "slot_item").SetItemID(entry.Recipe.ItemID, entry.Recipe.ItemAmount);
        GUtil.SetUILabelText(
            row,
            "txt_can_make_count",
            $"{GetLanguageText("UI_Blacksmith_Craft_AvailableAmount")} {ConstCraft.GetCanMakeCount(entry.Recipe)}"
        );
    }

    /// <summary>The recipe's description; if it has none, the level that its item requires.</summary>
    protected virtual string DescriptionOf(TData_CraftRecipe recipe) =>
        recipe.Descriptions.Length > 0 ? GetLanguageText(recipe.Descriptions) : ConditionOf(recipe);

    /// <summary>
    /// Empty if the item is missing or the hero already meets its requirement.
    /// </summary>
    protected static string ConditionOf(TData_CraftRecipe recipe) =>
        ConstCraft.ItemOf(recipe) is { } item && !ConstItem.CheckItemRequirement(item)
            ? StringFormatKey("UI_CommonText_UsingCondition", GUtilCore.GetShowLevel(item.RequireLevel))
            : "";

    void Tap(Row entry)
    {
        // A newly tapped recipe starts at an amount of 1. Tapping the unfolded heading again sets
        // _open to 0, which folds it.
        if (entry.Recipe != null)
            (_recipe, _count) = (entry.Recipe, 1);
        else if (_isCheck)
            return; // the filter keeps all categories unfolded
        else
            _open = _open == entry.Heading.Index ? 0 : entry.Heading.Index;
        Refresh(false);
        // Scroll to the last recipe of a category that was just unfolded.
        if (entry.Heading != null && entry.Heading.Index == _open && Rows() is var rows)
            list.ScrollTo(rows.FindLastIndex(row => row.Recipe?.CraftSubCategoryType == _open));
    }

    [Callable]
    public void OnClick_Check()
    {
        _isCheck = !_isCheck;
        _open = _category * 100 + 1;
        Refresh(true);
    }

    // ---- The chosen recipe

    int Most => _recipe == null ? 0 : ConstCraft.GetMost(_recipe);
    /// <summary>
    /// Used as a target by the buttons below; OnClick_Count still limits the result to Most.
    /// </summary>
    int MostPaid => _recipe == null ? 0 : ConstCraft.GetMostPaid(_recipe);

    // If the materials are missing, the price for one is shown.
    long Cost => (long)Math.Max(1, _count) * _recipe.CostValue;

    void ShowRecipe()
    {
        txt_help_01.Owner.SetActive(_recipe == null);
        body.SetActive(_recipe != null);
        if (_recipe == null)
            return;
        // The lower bound follows Most: with 5 possible the range is 1 to 5, with none it is 0 to
        // 0. A fixed lower bound of 1 would make Math.Clamp throw when Most is 0.
        _count = Math.Clamp(_count, Math.Min(1, Most), Most);
        var item = GExcelTableMgr.ItemTable.TryGetData(_recipe.ItemID);
        slot_item.SetItemID(_recipe.ItemID, _recipe.ItemAmount);
        txt_name.Text = ConstItem.GetItemColorName(item);
        // An orb shows its stat as the description; other items show only the first paragraph of
        // theirs.
        if (item.ItemType == (int)eItemType.Orb)
        {
            ConstItem.GetOrbStat(item, out var name, out var value, out _);
            txt_desc.Text = $"{name}  +{value}";
        }
        else
            txt_desc.Text = GetLanguageText(item.Descriptions).Split("\n\n")[0];
        ShowMaterials(materials, _recipe);
        ShowOffer();
    }

    /// <summary>Shows the amount to craft, the chance of success and the price.</summary>
    protected virtual void ShowOffer()
    {
        // The invariant culture keeps a point as the decimal sign in each language: a rate of
        // 0.125 reads 12.5%.
        txt_success.Text = string.Create(
            CultureInfo.InvariantCulture,
            $"{GetLanguageText("UI_Blacksmith_Common_SuccessChance")} [{ColourOf(_recipe.CraftRate)}]{_recipe.CraftRate * 100:0.##}%[-]"
        );
        txt_count.Text = $"{_count} / {Most}";
        price.SetPrice(_recipe.CostType, Cost);
        GUtil.SetGoldButton(btn_craft, ConstCraft.IsCraft(_recipe));
        WhyNot.Set(btn_craft, ConstCraft.WhyNot(_recipe));
    }

    /// <summary>Lists the recipe's materials, and how many of each the hero has.</summary>
    public static void ShowMaterials(SceneObject materials, TData_CraftRecipe recipe) =>
        GUtil.FillRows(
            materials,
            ConstCraft.MaterialsOf(recipe),
            (row, need) =>
            {
                // The owned number turns red when it is below the need. Only a parameter of type 1
                // is shown as an equipment level; other types show 0.
                var (cell, owned) = (row.Get<ItemSlotEquip>(), ConstCraft.Owned(need));
                cell.SetItemID(need.MaterialItemID, 1);
                cell.ShowEquipmentLevel(need.CraftMaterialParmeterType == 1 ? need.MaterialParmeter : 0);
                cell.SetItemCountText($"{(owned < need.Amount ? "[ff8a7a]" : "")}{GUtilCore.NumberToCommaText(owned)}/{need.Amount}");
            }
        );

    /// <summary>
    /// The bounds below 1 are exclusive: exactly 0.75 gives "ffc100" and exactly 0.25 gives
    /// "ff002a".
    /// </summary>
    static string ColourOf(float rate) =>
        rate >= 1 ? "04d312"
        : rate > 0.75f ? "42a3fe"
        : rate > 0.5f ? "ffc100"
        : rate > 0.25f ? "cc2af5"
        : "ff002a";

    /// <summary>
    /// Takes a difference, not an amount. The two methods below convert their target: from 3 to a
    /// MostPaid of 10 they pass 7.
    /// </summary>
    [Callable]
    public void OnClick_Count(int more)
    {
        _count = Math.Clamp(_count + more, Math.Min(1, Most), Most);
        ShowRecipe();
    }

    [Callable]
    public void OnClick_Most() => OnClick_Count(MostPaid - _count);

    [Callable]
    public void OnClick_Number() => PopupNumberPad.Ask(_count, 1, MostPaid, count => OnClick_Count((int)count - _count));

    [Callable]
    public virtual void OnClick_Craft()
    {
        if (_recipe == null || _count < 1)
            return;
        // Copied because the question is answered later, when another recipe or amount may be
        // chosen on the page.
        var (recipe, count) = (_recipe, _count);
        if (!ConstCraft.CheckMaterialWarning(recipe, count))
            ConstCraft.Ask(recipe, count);
        else
            GameMsgCore.Ask(
                GetLanguageText("UI_System_Notice"),
                GetLanguageText("UI_Blacksmith_CraftEquipment_Notice"),
                () => ConstCraft.Ask(recipe, count)
            );
    }
}
