namespace Vandor.Client;

/// <summary>Popup that asks how many of a recipe to craft, for windows without a field for the amount.</summary>
public sealed class PopupCraft : ZonePopup<PopupCraft>
{
    public ItemSlotEquip cell;
    public SceneObject materials;
    public Label txt_name;
    public UIMultipleIntInput mMultipleIntInput;
    public CurrencyValue_slot price;

    TData_CraftRecipe _recipe;

    /// <summary>Opens with the largest amount that the hero has materials and money for.</summary>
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

    /// <summary>Guild recipes are only open to members, so leaving the guild closes the popup.</summary>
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
        // The popup stays open if the hero can't pay.
        if (ConstUtil.GetCurrency(_recipe.CostType, false) >= (long)mMultipleIntInput.value * _recipe.CostValue)
            CloseSelf();
        ConstCraft.Ask(_recipe, mMultipleIntInput.value);
    }
}

/// <summary>Popup with a one-line result of crafting, which closes by itself.</summary>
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

    /// <summary>Shows the text after a short hammering animation, then calls <paramref name="told"/>.</summary>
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
