namespace Vandor.Client;

/// <summary>Sets the contents of widgets. Most methods take the widget, or a parent and the widget's path. A missing widget is ignored, in
/// some cases with a log line.</summary>
public static partial class GUtil
{
    public static Color AlphaColor(Color col, float alpha) => col.WithAlpha(alpha);

    public static void SetUILabelText(Label co, string text)
    {
        if (co == null)
            GUtilCore.Err_NoObj("No Label Obj", text);
        else
            co.Text = text;
    }

    public static void SetUILabelText(SceneObject parent, string path, string value) =>
        SetUILabelText(GUtilCore.GetChild<Label>(parent, path), value);

    public static void SetUILabelColor(Label co, bool enabled)
    {
        if (co != null)
            co.Color = enabled ? COLOR_WHITE : COLOR_RED;
    }

    /// <summary>Size that the label's text needs.</summary>
    public static void AutoTextLineSize(Label text, ref int width, ref int height)
    {
        var printed = text.PrintedSize;
        width = (int)MathF.Min(printed.X, text.Width);
        var lines = text.Width == 0 ? 0 : (int)printed.X / text.Width;
        height = text.Height * lines + (int)printed.Y + 5;
    }

    /// <summary>Sets a toggle without calling its handlers.</summary>
    public static void SetUIToggleValue(Toggle co, bool value)
    {
        if (co == null)
            GUtilCore.Err_NoObj($"SetUIToggleValue(null, {value})");
        else
            co.Value = value;
    }

    public static void SetUIToggleValue(SceneObject parent, string path, bool value) =>
        SetUIToggleValue(GUtilCore.GetChild<Toggle>(parent, path), value);

    public static bool GetUIToggleValue(Toggle co)
    {
        if (co == null)
            GUtilCore.Err_NoObj("GetUIToggleValue(null)");
        return co != null && co.Value;
    }

    public static bool GetUIToggleValue(SceneObject parent, string path) => GetUIToggleValue(GUtilCore.GetChild<Toggle>(parent, path));

    public static void SetUISprite(Sprite co, string value)
    {
        if (co == null)
            GUtilCore.Err_NoObj("No Sprite Obj", value);
        else
            co.SpriteName = value;
    }

    public static void SetUISprite(SceneObject parent, string path, string value) =>
        SetUISprite(GUtilCore.GetChild<Sprite>(parent, path), value);

    /// <summary>Sets the sprite by an index into the list. An invalid index changes nothing.</summary>
    public static void SetUISprite(Sprite co, IReadOnlyList<string> lstText, int index)
    {
        if (co != null && lstText != null && index >= 0 && index < lstText.Count)
            co.SpriteName = lstText[index];
        else
            GUtilCore.Err_NoObj($"SetUISprite({GUtilCore.GetObjName(co)}, {index})");
    }

    public static void SetUISpriteFillAmount(Sprite co, float value)
    {
        if (co == null)
            GUtilCore.Err_NoObj($"SetUISpriteFillAmount(null, {value})");
        else
            co.Fill = value;
    }

    public static void SetUISpriteFillAmount(SceneObject parent, string path, float value) =>
        SetUISpriteFillAmount(GUtilCore.GetChild<Sprite>(parent, path), value);

    public static void SetUISpriteMakePixelPerfect(Sprite co)
    {
        if (co == null)
            GUtilCore.Err_NoObj("SetUISpriteMakePixelPerfect(null)");
        else
            co.MakeNaturalSize();
    }

    public static void SetUIButtonSpriteMakePixelPerfect(Button co) => SetUISpriteMakePixelPerfect(co == null ? null : co.Get<Sprite>());

    /// <summary>Sets atlas and sprite. Returns false if no sprite was set; the atlas may have changed even then.</summary>
    public static bool SetUISpriteAtlasSpr(Sprite spr, string atlasName, string sprName)
    {
        if (spr == null)
            return false;
        if (!string.IsNullOrEmpty(atlasName) && (spr.Atlas == null || spr.Atlas.Name != atlasName))
            spr.Atlas = AtlasUIMgr.instance.FindAtlas(atlasName);
        if (string.IsNullOrEmpty(sprName))
            return false;
        spr.SpriteName = sprName;
        return true;
    }

    public static bool SetUISpriteAtlasSpr(SceneObject parent, string path, string atlasName, string sprName) =>
        SetUISpriteAtlasSpr(GUtilCore.GetChild<Sprite>(parent, path), atlasName, sprName);

    /// <summary>Sets the icon of a currency. Since gold Tolens can replace blue ones, an icon with both is used for blue ones.</summary>
    public static void SetUICurrencyIcon(Sprite spr, int currency)
    {
        if (currency == (int)eCurrencyType.Currency_BlueTolen)
            SetUISpriteAtlasSpr(spr, ICON_GOLDBLUE_TOLEN_ATLAS, ICON_GOLDBLUE_TOLEN_SPRITE);
        else if (GExcelTableMgr.ItemTable.TryGetData(currency) is { } row)
            SetUISpriteAtlasSpr(spr, row.IconAtlas, row.IconSprite);
    }

    /// <summary>Sets atlas and sprite without creating an atlas manager, for scenes that may have none.</summary>
    public static bool NoAssetUIMgr_SetUISpriteAtlasSpr(Sprite spr, string atlasName, string sprName)
    {
        if (spr == null)
        {
            GUtilCore.Err_NoObj("No Sprite Obj", atlasName + " : " + sprName);
            return false;
        }
        if (AtlasUIMgr.IsCreated() && !string.IsNullOrEmpty(atlasName) && (spr.Atlas == null || spr.Atlas.Name != atlasName))
            spr.Atlas = AtlasUIMgr.instance.FindAtlas(atlasName);
        spr.SpriteName = sprName;
        return true;
    }

    public static Atlas NoAssetUIMgr_LoadUIAtlas(string atlasName)
    {
        var atlas = string.IsNullOrEmpty(atlasName) ? null : Resources.Load<Atlas>("ingameui", atlasName);
        if (atlas == null)
            GUtilCore.Err_NoObj("NoAssetUIMgr_LoadUIAtlas", atlasName);
        return atlas;
    }
}
