using Vandor.Engine.UI;

namespace Vandor.Client;

/// <summary>Fills widgets. Most setters take the widget, or a parent and the path to it; an absent one is passed over with a log line.</summary>
public static class GUtil
{
    public static readonly Color COLOR_WHITE = Color.White, COLOR_LIGHTGRAY = ConstUtil.COLOR_LIGHTGRAY, COLOR_RED = new(1, 0, 42 / 255f);

    public static void SetUILabelText(Label co, string text) { if (co == null) GUtilCore.Err_NoObj("No Label Obj, " + text); else co.Text = text; }
    public static void SetUILabelText(SceneObject parent, string path, string value) => SetUILabelText(GUtilCore.GetChild<Label>(parent, path), value);
    public static void SetUILabelColor(Label co, bool enabled) { if (co != null) co.Color = enabled ? COLOR_WHITE : COLOR_RED; }

    public static void SetUIToggleValue(Toggle co, bool value) { if (co == null) GUtilCore.Err_NoObj("SetUIToggleValue(null)"); else co.Set(value); }
    public static bool GetUIToggleValue(Toggle co) => co != null && co.Value;

    public static void SetUISprite(Sprite co, string value) { if (co == null) GUtilCore.Err_NoObj("SetUISprite(null), " + value); else co.SpriteName = value; }
    public static void SetUISprite(SceneObject parent, string path, string value) => SetUISprite(GUtilCore.GetChild<Sprite>(parent, path), value);
    public static void SetUISpriteFillAmount(Sprite co, float value) { if (co != null) co.Fill = value; }
    public static void SetUISpriteFillAmount(SceneObject parent, string path, float value) => SetUISpriteFillAmount(GUtilCore.GetChild<Sprite>(parent, path), value);

    public static bool SetUISpriteAtlasSpr(Sprite spr, string atlasName, string sprName)
    {
        if (spr == null) return false;
        if (!string.IsNullOrEmpty(atlasName) && (spr.Atlas == null || spr.Atlas.Name != atlasName)) spr.Atlas = AtlasUIMgr.instance.FindAtlas(atlasName);
        if (string.IsNullOrEmpty(sprName)) return false;
        spr.SpriteName = sprName;
        return true;
    }
    public static bool SetUISpriteAtlasSpr(SceneObject parent, string path, string atlasName, string sprName) =>
        SetUISpriteAtlasSpr(GUtilCore.GetChild<Sprite>(parent, path), atlasName, sprName);

    public static void SetUIButtonSprite(Button btn, string sprName)
    {
        if (btn == null) { GUtilCore.Err_NoObj("SetUIButtonSprite, " + sprName); return; }
        btn.NormalSprite = sprName;
    }

    public static void SetUIButtonEnable(Button btn, bool value, string sprName = null)
    {
        if (btn == null) return;
        btn.Interactable = value;
        if (!string.IsNullOrEmpty(sprName)) SetUIButtonSprite(btn, sprName);
        foreach (var label in btn.GetAllInChildren<Label>()) label.Color = value ? COLOR_WHITE : COLOR_LIGHTGRAY;
    }

    public static void SetUIButtonLabel(Button co, string value)
    {
        if (co == null) return;
        var label = co.GetInChildren<Label>();
        if (label != null) label.Text = value;
    }

    public static void SetUIButtonActive(Button btn, bool value) => GUtilCore.SetActive(btn, value);
    public static void SetUIButtonOnClickEvent(Button btn, Action action) { if (btn != null) btn.Tapped.Set(action); }

    public static void SetUIButtonSaleValueEx(SceneObject obj, string atlasName, string sprName, string value, string label)
    {
        SetUISpriteAtlasSpr(obj, "spr_icon", atlasName, sprName);
        SetUILabelText(obj, "txt_value", value);
        if (label != null) SetUILabelText(obj, "txt_label", label);
    }

    /// <summary>A price, in red or on grey when the player can't pay it.</summary>
    public static void SetUIButtonCurrency(Button btn, int currencyType, long value, string label = null, bool changeBtnSprite = false, bool changeLabelColor = false)
    {
        if (btn == null) return;
        var row = GExcelTableMgr.ItemTable.TryGetData(currencyType);
        SetUIButtonSaleValueEx(btn.Owner, row?.IconAtlas, row?.IconSprite, GUtilCore.NumberToCommaText(value), label);
        var enough = ConstUtil.GetCurrency(currencyType, true) >= value;
        if (changeBtnSprite) SetUIButtonSprite(btn, enough ? "btn_light_blue" : "btn_light_darkgray");
        if (changeLabelColor) foreach (var text in btn.GetAllInChildren<Label>()) SetUILabelColor(text, enough);
    }

    /// <summary>One copy of a template for each item, filled in order.</summary>
    public static List<SceneObject> FillItemUIObj<T>(string pathPrefab, SceneObject goParent, Action<SceneObject, T, int> funcSetItem, IReadOnlyList<T> lstItem, bool deleteChildAll)
    {
        if (goParent == null || lstItem == null) { GUtilCore.Err_NoObj("Fail:FillItemUIObj, " + pathPrefab); return null; }
        if (deleteChildAll) GUtilCore.SafeDestroyImmediateChildAll(goParent);
        var made = new List<SceneObject>();
        for (var i = 0; i < lstItem.Count; i++)
        {
            var copy = GUtilCore.NewPrefabGameObj(pathPrefab, goParent);
            if (copy == null) return null;
            copy.Name = $"{pathPrefab[(pathPrefab.LastIndexOf('/') + 1)..]}_{i}";
            made.Add(copy);
            funcSetItem?.Invoke(copy, lstItem[i], i);
        }
        return made;
    }

    public static void SetUIScrollViewResetPosition(ScrollView scrView, Grid grid)
    {
        if (grid != null) grid.Reposition();
        if (scrView != null) scrView.ResetPosition();
    }
}
