namespace Vandor.Client;

public static partial class GUtil
{
    public static void SetUIButtonSprite(Button btn, string sprName)
    {
        if (btn == null)
            GUtilCore.Err_NoObj("SetUIButtonSprite", sprName);
        else
            btn.NormalSprite = sprName;
    }

    public static void SetUIButtonSprite(SceneObject parent, string path, string value) =>
        SetUIButtonSprite(GUtilCore.GetChild<Button>(parent, path), value);

    public static void SetUIButtonAtlasSprite(Button btn, string atlasName, string sprName)
    {
        if (btn != null && SetUISpriteAtlasSpr(btn.Get<Sprite>(), atlasName, sprName))
            btn.NormalSprite = sprName;
        else
            GUtilCore.Err_NoObj("SetUIButtonSprite", atlasName, sprName);
    }

    public static void SetUIButtonAtlasSprite(SceneObject parent, string path, string atlasName, string sprName) =>
        SetUIButtonAtlasSprite(GUtilCore.GetChild<Button>(parent, path), atlasName, sprName);

    public static bool NoAssetUIMgr_SetUIButtonAtlasSprite(Button btn, string atlasName, string sprName)
    {
        if (btn != null && NoAssetUIMgr_SetUISpriteAtlasSpr(btn.Get<Sprite>(), atlasName, sprName))
        {
            btn.NormalSprite = sprName;
            return true;
        }
        GUtilCore.Err_NoObj("NoAssetUIMgr_SetUISpriteAtlasSpr", atlasName, sprName);
        return false;
    }

    /// <summary>Enables or disables a button. Disabled buttons ignore clicks and have grey labels.</summary>
    public static void SetUIButtonEnable(Button btn, bool value, string sprName = null)
    {
        if (btn == null)
            return;
        btn.Interactable = value;
        if (!string.IsNullOrEmpty(sprName))
            SetUIButtonSprite(btn, sprName);
        foreach (var label in btn.GetAllInChildren<Label>())
            label.Color = value ? COLOR_WHITE : COLOR_LIGHTGRAY;
    }

    public static void SetUIButtonLabel(Button co, Color color, bool bEnabled)
    {
        if (co == null)
            return;
        co.Interactable = bEnabled;
        foreach (var label in co.GetAllInChildren<Label>())
            label.Color = color;
    }

    public static void SetUIButtonLabel(Button co, string value)
    {
        if (co != null)
            SetUIButtonLabel(co.GetInChildren<Label>(inactive: true), value);
    }

    /// <summary>Changes a button's text. If the words change, clicks are ignored for a moment, so that a double click doesn't trigger the
    /// new action.</summary>
    public static void SetUIButtonLabel(Label caption, string value)
    {
        if (caption == null || caption.Text == value)
            return;
        if (!Words(caption.Text).SequenceEqual(Words(value)) && caption.GetInParents<TouchArea>().Is(out var area))
            area.ShowAnew();
        caption.Text = value;
    }

    static IEnumerable<char> Words(string text) => (text ?? "").Where(char.IsLetter);

    public static void SetUIButtonActive(Button btn, bool value) => GUtilCore.SetActive(btn, value);

    /// <summary>Replaces all click handlers with one action.</summary>
    public static void SetUIButtonOnClickEvent(Button btn, Action action)
    {
        if (btn != null)
            btn.Tapped.Set(action);
    }

    /// <summary>Replaces the click handlers of a button below the parent.</summary>
    public static void SetUIButtonOnClickEvent(SceneObject parent, string path, Action action) =>
        SetUIButtonOnClickEvent(GUtilCore.GetChild<Button>(parent, path), action);

    /// <summary>Adds a method of the target as a click handler, with an optional argument.</summary>
    public static void SetUIButtonOnClickEvent(Button btn, Component target, string funcName)
    {
        if (btn != null && target != null)
            btn.Tapped.Add(new Binding(target, funcName));
    }

    public static void SetUIButtonOnClickEvent(Button btn, Component target, string funcName, object value)
    {
        if (btn != null && target != null && EngineObject.Alive(value))
            btn.Tapped.Add(new Binding(target, funcName, value));
    }

    /// <summary>Enables or disables a gold button. Its label is dark while enabled, and has to be lighter on the dark disabled
    /// sprite.</summary>
    public static void SetGoldButton(Button btn, bool isOn)
    {
        btn.Interactable = isOn;
        foreach (var text in btn.GetAllInChildren<Label>(inactive: true))
            text.Color = isOn ? new Color(0.165f, 0.11f, 0.04f) : new Color(0.6f, 0.6f, 0.6f);
    }

    /// <summary>Sets the icon, the amount and optionally the label of a price.</summary>
    public static void SetUIButtonSaleValue(SceneObject obj, string sprName, string value, string label = null) =>
        SetUIButtonSaleValueEx(obj, null, sprName, value, label);

    public static void SetUIButtonSaleValueEx(SceneObject obj, string atlasName, string sprName, string value, string label = null)
    {
        var icon = GUtilCore.GetChild<Sprite>(obj, "spr_icon");
        if (icon == null)
            GLog.Log("spr_icon is not");
        else if (string.IsNullOrEmpty(atlasName))
            icon.SpriteName = sprName;
        else
            SetUISpriteAtlasSpr(icon, atlasName, sprName);

        var amount = GUtilCore.GetChild<Label>(obj, "txt_value");
        if (amount == null)
            GLog.Log("txt_value is not");
        else
            amount.Text = value;

        var caption = label == null ? null : GUtilCore.GetChild<Label>(obj, "txt_label");
        if (caption != null)
            caption.Text = label;
    }

    /// <summary>Sets a button's price. Optionally, the colour of the button or of the labels shows whether the player can pay.</summary>
    public static void SetUIButtonCurrency(
        Button btn,
        int currencyType,
        long value,
        string label = null,
        bool changeBtnSprite = false,
        bool changeLabelColor = false
    )
    {
        if (btn == null)
            return;
        var row = GExcelTableMgr.ItemTable.TryGetData(currencyType);
        SetUIButtonSaleValueEx(btn.Owner, row?.IconAtlas, row?.IconSprite, GUtilCore.NumberToCommaText(value), label);
        var enough = ConstUtil.GetCurrency(currencyType, true) >= value;
        if (changeBtnSprite)
            SetUIButtonSprite(btn, enough ? "btn_light_blue" : "btn_light_darkgray");
        if (changeLabelColor)
            foreach (var text in btn.GetAllInChildren<Label>())
                SetUILabelColor(text, enough);
    }
}
