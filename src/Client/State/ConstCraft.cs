#nullable enable
namespace Vandor.Client;

/// <summary>Recipes: what they take, how often I could make them now, and how a craft is asked for and told of.</summary>
public static class ConstCraft
{
    const int Most = 9999;

    public static TData_Item? ItemOf(TData_CraftRecipe recipe) => GExcelTableMgr.ItemTable.TryGetData(recipe.ItemID);

    public static List<TData_CraftMaterial> MaterialsOf(TData_CraftRecipe recipe) =>
        GExcelTableMgr.CraftMaterialTable.TryGetDataListById(recipe.CraftRecipeID) ?? [];

    /// <summary>Neither locked nor worn, and of the level that is asked for.</summary>
    public static long Owned(TData_CraftMaterial row) =>
        row.CraftMaterialParmeterType == 1
            ? ConstItem.GetItemAmountWithLv(row.MaterialItemID, false, false, false, row.MaterialParmeter)
            : ConstItem.GetItemAmount(row.MaterialItemID, false, false, false, 0);

    public static int GetCanMakeCount(TData_CraftRecipe recipe)
    {
        var materials = MaterialsOf(recipe);
        return materials.Count == 0 ? 0 : (int)Math.Min(Most, materials.Min(row => row.Amount < 1 ? 0 : Owned(row) / row.Amount));
    }

    /// <summary>How many may be asked for at once.</summary>
    public static int GetMost(TData_CraftRecipe recipe) => Math.Min(GetCanMakeCount(recipe), recipe.MultiCraft == 0 ? 1 : Most);

    /// <summary>As many as the purse pays for and the bag has room for, too, but one at least: whoever makes it hears why not.</summary>
    public static int GetMostPaid(TData_CraftRecipe recipe)
    {
        var most = GetMost(recipe);
        var room = ConstItem.GetRoomFor(recipe.ItemID) / Math.Max(1, recipe.ItemAmount);
        var paid = recipe.CostValue < 1 ? most : ConstUtil.GetCurrency(recipe.CostType, false) / recipe.CostValue;
        return (int)Math.Clamp(Math.Min(room, paid), Math.Min(1, most), most);
    }

    public static bool IsCraft(TData_CraftRecipe recipe) => WhyNot(recipe) == null;

    /// <summary>What keeps me from making one; null when nothing does.</summary>
    public static string? WhyNot(TData_CraftRecipe recipe) =>
        ItemOf(recipe) is not { } item ? ""
        : GetCanMakeCount(recipe) < 1 ? GetLanguageText("UI_Smithy_NoMaterials")
        : ConstItem.WhyUnfit(item);

    /// <summary>Gear that has been worked on or is worn would go too.</summary>
    public static bool CheckMaterialWarning(TData_CraftRecipe recipe, int count) =>
        MaterialsOf(recipe)
            .Exists(row =>
                ConstItem.IsEquipmentType(row.MaterialItemID)
                && ConstItem.GetCraftableEquipMaterialCount(row.MaterialItemID) < (long)row.Amount * count
            );

    /// <summary>What was asked for last, to tell how it went. A guild's crafts never fail.</summary>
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

    /// <summary>What is certain is shown at once; of what may fail one hears after some hammering.</summary>
    void ShowCraft(TData_CraftRecipe recipe, List<ITEM_AMOUNT> made);
}
