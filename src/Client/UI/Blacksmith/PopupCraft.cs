namespace Vandor.Client;

/// <summary>How many of a recipe to make at once, for windows that have no room to ask.</summary>
public sealed class PopupCraft : ZonePopup<PopupCraft>
{
    public ItemSlotEquip cell;
    public SceneObject materials;
    public Label txt_name;
    public UIMultipleIntInput mMultipleIntInput;
    public CurrencyValue_slot price;

    TData_CraftRecipe _recipe;

    /// <summary>Begins with as many as can be made and paid for.</summary>
    public static void SetPopupCraft(TData_CraftRecipe recipe)
    {
        if (!Self.Is(out var popup))
            return;
        popup._recipe = recipe;
        popup.Show();
        var most = ConstCraft.GetMostPaid(recipe);
        popup.mMultipleIntInput.onValueChanged = _ => popup.ShowText();
        popup.mMultipleIntInput.SetMinMax(Math.Min(1, most), most);
        popup.mMultipleIntInput.SetValue(most);
        popup.PopupRefresh();
    }

    /// <summary>A guild's recipes are known only there.</summary>
    public override bool Lasts => _recipe?.CraftType != (int)eCraftType.Guild || ConstGuild.IsGuild();

    public override void PopupRefresh()
    {
        if (_recipe == null)
            return;
        cell.SetItemID(_recipe.ItemID, _recipe.ItemAmount);
        txt_name.Text = ConstItem.GetItemColorName(ConstCraft.ItemOf(_recipe));
        CraftController.ShowMaterials(materials, _recipe);
        ShowText();
    }

    void ShowText() => price.SetPrice(_recipe.CostType, (long)mMultipleIntInput.value * _recipe.CostValue);

    [Callable]
    public void OnClick_Plus() => mMultipleIntInput.SetValue(mMultipleIntInput.value + 1);

    [Callable]
    public void OnClick_Minus() => mMultipleIntInput.SetValue(mMultipleIntInput.value - 1);

    [Callable]
    public void OnClick_CraftBtn()
    {
        // What the purse can't pay for stays on show.
        if (ConstUtil.GetCurrency(_recipe.CostType, false) >= (long)mMultipleIntInput.value * _recipe.CostValue)
            CloseSelf();
        ConstCraft.Ask(_recipe, mMultipleIntInput.value);
    }
}

/// <summary>A line that says how crafting went, and goes by itself.</summary>
public sealed class PopupCraftMessage : ZonePopup<PopupCraftMessage>
{
    const float Hammering = 3,
        Shown = 5;

    public Label txt_notice;
    public SceneObject alpha_widget,
        anvil;

    string _text;
    Color _color;
    Action _told;

    /// <summary>After some hammering.</summary>
    public static void Tell(string text, Color color, Action told)
    {
        if (!Self.Is(out var popup))
        {
            told();
            return;
        }
        popup.Cancel(popup.ShowText);
        popup.Cancel(popup.CloseSelf);
        (popup._text, popup._color, popup._told) = (text, color, told);
        popup.Show();
        popup.alpha_widget.SetActive(false);
        popup.anvil.SetActive(true);
        SoundMgr.instance.PlaySoundEffect("UI_Craft_Working");
        popup.Delay(popup.ShowText, Hammering);
    }

    void ShowText()
    {
        anvil.SetActive(false);
        alpha_widget.SetActive(true);
        (txt_notice.Text, txt_notice.Color) = (_text, _color);
        Delay(CloseSelf, Shown);
        _told();
    }
}
