namespace Vandor.Client;

/// <summary>What the guild's workshop can make.</summary>
public sealed class GuildCraftUIWnd : BaseUIWndSingletonDestroyOnLoad<GuildCraftUIWnd>
{
    public GuildCraftController _craftCtr;

    public override void WndRefresh() => _craftCtr.Refresh(false);
}

/// <summary>The recipes that the guild has unlocked; of several pieces one is asked how many.</summary>
public sealed class GuildCraftController : CraftController
{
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

    /// <summary>Guilds also make things for higher levels than their members have.</summary>
    protected override string DescriptionOf(TData_CraftRecipe recipe) => ConditionOf(recipe);

    protected override void ShowOffer()
    {
        price.SetPrice(_recipe.CostType, _recipe.CostValue);
        GUtil.SetGoldButton(btn_craft, ConstCraft.IsCraft(_recipe));
        WhyNot.Set(btn_craft, ConstCraft.WhyNot(_recipe));
    }

    [Callable]
    public override void OnClick_Craft()
    {
        if (_recipe == null)
            return;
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
