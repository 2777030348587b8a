namespace Vandor.Client;

/// <summary>Fills widgets. Most setters take the widget, or a parent and the path to it; an absent one is passed over with a log line at most.</summary>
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

    /// <summary>The room that a label's text takes.</summary>
    public static void AutoTextLineSize(Label text, ref int width, ref int height)
    {
        var printed = text.PrintedSize;
        width = (int)MathF.Min(printed.X, text.Width);
        var lines = text.Width == 0 ? 0 : (int)printed.X / text.Width;
        height = text.Height * lines + (int)printed.Y + 5;
    }

    /// <summary>Shows a state; the toggle's handlers don't run.</summary>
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

    /// <summary>An index outside of the list leaves the sprite as it was.</summary>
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

    /// <summary>False where no sprite was set; the atlas may have changed all the same.</summary>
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

    /// <summary>What a price is paid in. Gold Tolens make up for blue ones, so both are shown for these.</summary>
    public static void SetUICurrencyIcon(Sprite spr, int currency)
    {
        if (currency == (int)eCurrencyType.Currency_BlueTolen)
            SetUISpriteAtlasSpr(spr, ICON_GOLDBLUE_TOLEN_ATLAS, ICON_GOLDBLUE_TOLEN_SPRITE);
        else if (GExcelTableMgr.ItemTable.TryGetData(currency) is { } row)
            SetUISpriteAtlasSpr(spr, row.IconAtlas, row.IconSprite);
    }

    /// <summary>For scenes that may have no atlas manager; none is made.</summary>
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
