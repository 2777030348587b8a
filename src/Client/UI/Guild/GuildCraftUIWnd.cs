namespace Vandor.Client;

/// <summary>What the guild's workshop can make: one piece with each tap.</summary>
public sealed class GuildCraftUIWnd : BaseUIWndSingletonDestroyOnLoad<GuildCraftUIWnd>
{
    public UIScrollViewRecycle list;
    public Label font_none;

    protected override void OnEnabled() => WndRefresh();

    public override void WndRefresh()
    {
        var recipes = GExcelTableMgr
            .CraftRecipeTable.arrayData.Where(row =>
                row.CraftType == (int)eCraftType.Guild
                && ConstGuild.IsGuildUnlock(eGuildUnlockContentsType.GuildCraft, row.CraftRecipeID)
                && GExcelTableMgr.ItemTable.IsValidData(row.ItemID)
            )
            .ToList();
        list.Show(recipes, static (row, recipe) => row.Get<GuildCraftScrollItem>().SetCraft(recipe));
        font_none.Owner.SetActive(recipes.Count == 0);
    }
}

public sealed class GuildCraftScrollItem : Component
{
    public ItemSlotBasic item;
    public Label txt_name,
        txt_materials,
        txt_value;
    public Sprite spr_price;
    public Button btn_craft;

    TData_CraftRecipe _recipe;

    public void SetCraft(TData_CraftRecipe recipe)
    {
        _recipe = recipe;
        item.SetItemID(recipe.ItemID, recipe.ItemAmount);
        txt_name.Text = ConstUtil.GetLanguageText(GExcelTableMgr.ItemTable.TryGetData(recipe.ItemID).Name);
        var materials = GExcelTableMgr.CraftMaterialTable.TryGetDataListById(recipe.CraftRecipeID) ?? [];
        txt_materials.Text = string.Join(
            "   ",
            materials.Select(static material =>
                $"{(Owned(material.MaterialItemID) < material.Amount ? "[d05546]" : "")}{ConstUtil.GetLanguageText(GExcelTableMgr.ItemTable.TryGetData(material.MaterialItemID)?.Name)} {Owned(material.MaterialItemID)}/{material.Amount}[-]"
            )
        );
        var coin = GExcelTableMgr.ItemTable.TryGetData(recipe.CostType);
        GUtil.SetUISpriteAtlasSpr(spr_price, coin?.IconAtlas, coin?.IconSprite);
        txt_value.Text = GUtilCore.NumberToCommaText(recipe.CostValue);
        GUtil.SetUIButtonEnable(btn_craft, materials.TrueForAll(static material => Owned(material.MaterialItemID) >= material.Amount));
    }

    static long Owned(int item) => ConstItem.GetItemAmount(item, true, true, true, 0);

    [Callable]
    public void OnClick_Craft()
    {
        if (ConstCraft.GetMost(_recipe) > 1)
            PopupCraft.SetPopupCraft(_recipe);
        else
            ConstCraft.Ask(_recipe, 1);
    }
}
