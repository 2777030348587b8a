/*
 * Fills and places the tooltip that tells why a menu entry is locked. ShowFor fetches the popup by
 * name and hands over to ShowTooltip. That opens it first, because Open looks up the frame, then
 * writes the texts, stacks the lines and sizes the frame. PlaceBeside comes last, since it reads
 * the frame's height.
 */
namespace Vandor.Client;

/// <summary>Tooltip of a locked menu entry: the quest, the level or both that unlock it, or that it can't be used in this
/// place.</summary>
public sealed class PopupMenuLockTooltip : BesidePopup
{
    const int AroundLines = 66;

    public Label txt_name,
        txt_desc,
        txt_quest,
        txt_level;
    public Table lines;

    public static void ShowFor(int uiSubCategoryId, Widget beside)
    {
        var popup = PopupUIWnd.TryGetPopupUI<PopupMenuLockTooltip>(nameof(PopupMenuLockTooltip));
        if (popup != null)
            popup.ShowTooltip(uiSubCategoryId, beside);
    }

    public void ShowTooltip(int uiSubCategoryId, Widget tarSpr)
    {
        Open();
        var row = GExcelTableMgr.UISubCategoryTable.TryGetData(uiSubCategoryId);
        // Without a subcategory row, category 0 is looked up; if no category is found, name and
        // description become empty.
        var category = GExcelTableMgr.UICategoryTable.TryGetData(row?.UICategoryID ?? 0);
        txt_name.Text = category == null ? "" : GetLanguageText(category.Name);
        txt_desc.Text = string.IsNullOrEmpty(category?.Descriptions) ? "" : GetLanguageText(category.Descriptions);
        Write(txt_quest, MenuLocks.RequiredQuest(uiSubCategoryId));
        Write(
            txt_level,
            MenuLocks.IsClosedHere(uiSubCategoryId)
                ? GetLanguageText("UI_Menu_ToolTip_ClosedHere")
                : MenuLocks.RequiredLevel(uiSubCategoryId)
        );
        lines.Reposition();
        mWidgetTooltip.Height = (int)WidgetBounds.Of(lines.Transform, lines.Transform).Size.Y + AroundLines;
        PlaceBeside(tarSpr);
    }

    /// <summary>
    /// Null hides the line, whereas an empty string leaves it active but blank.
    /// </summary>
    static void Write(Label line, string text)
    {
        line.Text = text ?? "";
        line.Owner.SetActive(text != null);
    }
}
