/*
 * Draws a guild's emblem on a widget from the ids in its mark data, and returns the table rows for
 * one kind of emblem part or colour. SetGuildMark first resets the border and hides the three
 * layers, then has Show fill pattern, sign and decoration, and last lets a valid flag take over
 * the sign's sprite. Show leaves a layer untouched when it returns false, so the hiding beforehand
 * is what keeps a reused widget from showing parts of an old emblem.
 */
#nullable enable
namespace Vandor.Client;

// Guild emblems: a sign on a pattern with an ornament, or a flag that replaces all three.
public static partial class ConstGuild
{
    const string EmblemAtlas = "GuildEmblem_Atlas";

    /// <summary>Draws an emblem on a widget that has a sprite for each layer. Without an emblem only the empty frame is shown.</summary>
    public static void SetGuildMark(SceneObject emblem, GUILD_MARK_INFO mark)
    {
        var border = GUtilCore.GetChild<Sprite>(emblem, "spr_border");
        var pattern = GUtilCore.GetChild<Sprite>(emblem, "spr_pattern");
        var sign = GUtilCore.GetChild<Sprite>(emblem, "spr_guild_mark");
        var decoration = GUtilCore.GetChild<Sprite>(emblem, "spr_decoration");
        GUtilCore.TrySetActive(border == null ? null : border.Owner, true);
        foreach (var layer in (ReadOnlySpan<Sprite>)[pattern, sign, decoration])
            GUtilCore.TrySetActive(layer == null ? null : layer.Owner, false);
        if (border != null)
        {
            if (mark == null)
            {
                GUtil.SetUISpriteAtlasSpr(border, "MainUI_Atlas2", "00_btn_pad_stick_on");
                (border.Width, border.Height) = (250, 250);
            }
            else
            {
                GUtil.SetUISpriteAtlasSpr(border, EmblemAtlas, "09_bg_shape2");
                // Undoes the 250 by 250 size that a reused widget may still have from an earlier
                // call without a mark.
                border.MakeNaturalSize();
            }
        }
        if (mark == null)
            return;
        Show(pattern, mark.pattern_id, eGuildMarkType.Pattern, mark.pattern_color_id);
        Show(sign, mark.main_guild_mark_id, eGuildMarkType.MainMark, mark.main_guild_mark_color_id, 160);
        Show(decoration, mark.decoration_id, eGuildMarkType.Decoration, 0);
        // The flag is drawn over the finished sign, at 120 instead of 160. If its id is unknown,
        // the layered emblem stays as drawn.
        if (mark.nationalflag_id < 1 || !Show(sign, mark.nationalflag_id, eGuildMarkType.NationalFlag, 0, 120))
            return;
        sign.Color = COLOR_WHITE;
        foreach (var layer in (ReadOnlySpan<Sprite>)[border!, pattern, decoration])
            GUtilCore.TrySetActive(layer == null ? null : layer.Owner, false);
    }

    static bool Show(Sprite layer, int id, eGuildMarkType kind, int colorId, int size = 0)
    {
        // The kind has to match as well: the id of a Pattern row passed as MainMark draws nothing.
        if (layer == null || id < 1 || GExcelTableMgr.GuildMarkTable.TryGetData(id) is not { } row || row.GuildMarkType != (int)kind)
            return false;
        layer.Owner.SetActive(true);
        GUtil.SetUISpriteAtlasSpr(layer, row.IconAtlas, row.IconSprite);
        if (size > 0)
            (layer.Width, layer.Height) = (size, size);
        // Reset the colour: list rows are reused for other emblems.
        layer.Color = GExcelTableMgr.GuildMarkColor.TryGetData(colorId) is { } color ? MyUtil.StringToColor(color.Color_RGB) : COLOR_WHITE;
        return true;
    }

    public static List<TData_GuildMark> GetGuildMarkDataListByGuildMarkType(eGuildMarkType guildMarkType) =>
        [.. GExcelTableMgr.GuildMarkTable.arrayData.Where(row => row.GuildMarkType == (int)guildMarkType)];

    /// <summary>
    /// Filters the colour table, while the method above filters the emblem parts.
    /// </summary>
    public static List<TData_GuildMarkColor> GetDataListByGuildMarkType(eGuildMarkType guildMarkType) =>
        [.. GExcelTableMgr.GuildMarkColor.arrayData.Where(row => row.GuildMarkType == (int)guildMarkType)];
}

/// <summary>
/// The values are compared with the GuildMarkType column of both tables, so the order must stay:
/// Pattern is 2, NationalFlag is 4.
/// </summary>
public enum eGuildMarkType
{
    None,
    MainMark,
    Pattern,
    Decoration,
    NationalFlag,
}
