#nullable enable
namespace Vandor.Client;

/// <summary>Rules for crafting: the materials of a recipe, how many items I can craft now, and the request and its result.</summary>
public static class ConstCraft
{
    const int Most = 9999;

    public static TData_Item? ItemOf(TData_CraftRecipe recipe) => GExcelTableMgr.ItemTable.TryGetData(recipe.ItemID);

    public static List<TData_CraftMaterial> MaterialsOf(TData_CraftRecipe recipe) =>
        GExcelTableMgr.CraftMaterialTable.TryGetDataListById(recipe.CraftRecipeID) ?? [];

    /// <summary>Number of usable materials: neither locked nor equipped, and of the required level.</summary>
    public static long Owned(TData_CraftMaterial row) =>
        row.CraftMaterialParmeterType == 1
            ? ConstItem.GetItemAmountWithLv(row.MaterialItemID, false, false, false, row.MaterialParmeter)
            : ConstItem.GetItemAmount(row.MaterialItemID, false, false, false, 0);

    public static int GetCanMakeCount(TData_CraftRecipe recipe)
    {
        var materials = MaterialsOf(recipe);
        return materials.Count == 0 ? 0 : (int)Math.Min(Most, materials.Min(row => row.Amount < 1 ? 0 : Owned(row) / row.Amount));
    }

    /// <summary>Maximum count for one request.</summary>
    public static int GetMost(TData_CraftRecipe recipe) => Math.Min(GetCanMakeCount(recipe), recipe.MultiCraft == 0 ? 1 : Most);

    /// <summary>Maximum count that I can also pay for and that fits into the bag. At least 1 if the materials suffice, so that a failed
    /// attempt shows the player the reason.</summary>
    public static int GetMostPaid(TData_CraftRecipe recipe)
    {
        var most = GetMost(recipe);
        var room = ConstItem.GetRoomFor(recipe.ItemID) / Math.Max(1, recipe.ItemAmount);
        var paid = recipe.CostValue < 1 ? most : ConstUtil.GetCurrency(recipe.CostType, false) / recipe.CostValue;
        return (int)Math.Clamp(Math.Min(room, paid), Math.Min(1, most), most);
    }

    public static bool IsCraft(TData_CraftRecipe recipe) => WhyNot(recipe) == null;

    /// <summary>Reason why I can't craft the recipe, or null.</summary>
    public static string? WhyNot(TData_CraftRecipe recipe) =>
        ItemOf(recipe) is not { } item ? ""
        : GetCanMakeCount(recipe) < 1 ? GetLanguageText("UI_Smithy_NoMaterials")
        : ConstItem.WhyUnfit(item);

    /// <summary>Whether the craft would use up equipment that is equipped, has been improved or holds a gem.</summary>
    public static bool CheckMaterialWarning(TData_CraftRecipe recipe, int count) =>
        MaterialsOf(recipe)
            .Exists(row =>
                ConstItem.IsEquipmentType(row.MaterialItemID)
                && ConstItem.GetCraftableEquipMaterialCount(row.MaterialItemID) < (long)row.Amount * count
            );

    /// <summary>Recipe and count of the last request, needed to show the result.</summary>
    static (TData_CraftRecipe Recipe, int Count) _asked;

    static void ForgetHero() => _asked = default;

    public static void Ask(TData_CraftRecipe recipe, int count)
    {
        if (recipe == null || count < 1)
            return;
        if (!ConstUtil.CanPay(recipe.CostType, (long)count * recipe.CostValue))
            return;
        _asked = (recipe, count);
        Screen.BeginCraft();
        AnalysisMgr.Event_Blacksmith_Craft(recipe.CostType, count * recipe.CostValue);
        foreach (var row in MaterialsOf(recipe))
            AnalysisMgr.Event_Blacksmith_Craft(row.MaterialItemID, count * row.Amount);
        GamePacket.instance.SendReq_CraftItem(
            new ITEM_AMOUNT { item_id = recipe.CraftRecipeID, amount = count },
            recipe.CraftType == (int)eCraftType.Guild ? CRAFT_TYPE.CRAFT_GUILD : CRAFT_TYPE.CRAFT_BASIC
        );
        Unanswered.ShowWait();
    }

    public static void Result_CraftItem(List<ITEM_AMOUNT> made)
    {
        var (recipe, _) = _asked;
        _asked = default;
        Screen.ShowCraft(recipe, made);
    }
}

public partial interface IScreen
{
    void BeginCraft();

    /// <summary>Shows the result: at once if the craft can't fail, otherwise after the hammering animation.</summary>
    void ShowCraft(TData_CraftRecipe recipe, List<ITEM_AMOUNT> made);
}
