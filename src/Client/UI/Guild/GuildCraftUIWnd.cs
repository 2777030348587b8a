/*
 * Offers the guild's recipes in a window of their own. GuildCraftController sets the category once
 * and overrides the steps of CraftController that choose, describe and price a recipe. Pressing
 * the craft button leads to the popup for an amount or straight to a request for one piece.
 */
namespace Vandor.Client;

/// <summary>Window of the guild's workshop.</summary>
public sealed class GuildCraftUIWnd : BaseUIWndSingletonDestroyOnLoad<GuildCraftUIWnd>
{
    public GuildCraftController _craftCtr;

    public override void WndRefresh() => _craftCtr.Refresh(false);
}

/// <summary>Component that lists the recipes the guild has unlocked. A popup asks for the amount.</summary>
public sealed class GuildCraftController : CraftController
{
    /// <summary>
    /// Guild is 5 in the enum, so this is 5 * 100 + 1 = 501. A value inserted before Guild would
    /// shift it.
    /// </summary>
    const int First = (int)eCraftCategoryType.Guild * 100 + 1;

    public GuildCraftController() => (_category, _isCheck) = ((int)eCraftCategoryType.Guild, false);

    protected override void OnEnabled()
    {
        _open = First;
        base.OnEnabled();
    }

    protected override void ShowCategories() { }

    protected override bool IsOffered(TData_CraftRecipe recipe) =>
        recipe.CraftType == (int)eCraftType.Guild && ConstGuild.IsGuildUnlock(eGuildUnlockContentsType.GuildCraft, recipe.CraftRecipeID);

    /// <summary>Always shows the required level, because guild recipes include items above their members' level.</summary>
    protected override string DescriptionOf(TData_CraftRecipe recipe) => ConditionOf(recipe);

    protected override void ShowOffer()
    {
        price.SetPrice(_recipe.CostType, _recipe.CostValue);
        GUtil.SetGoldButton(btn_craft, ConstCraft.IsCraft(_recipe));
        // Runs last, so the reason decides whether the button can be pressed; null enables it.
        WhyNot.Set(btn_craft, ConstCraft.WhyNot(_recipe));
    }

    [Callable]
    public override void OnClick_Craft()
    {
        if (_recipe == null)
            return;
        // The popup needs a choice of amounts and the price of at least one piece. Otherwise Ask
        // is called for one.
        if (ConstCraft.GetMost(_recipe) > 1 && ConstUtil.GetCurrency(_recipe.CostType, false) >= _recipe.CostValue)
            PopupCraft.SetPopupCraft(_recipe);
        else
            ConstCraft.Ask(_recipe, 1);
    }
}

public enum eCraftCategoryType
{
    None,
    Orb,
    Consumable,
    Material,
    Exchange,
    Guild,
    Equipment,
    Collection,
    Max,
}
