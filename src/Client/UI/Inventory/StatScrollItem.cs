/*
 * Lays out one StatValue as a row with a name, a value and, for a gem, its socket and icon.
 * SetStat can be called repeatedly with different kinds of stats, as it also resets indent, size
 * and colour.
 */
namespace Vandor.Client;

/// <summary>List row about an item: a stat, a gem in its socket, a piece of a set, a heading or plain text.</summary>
public sealed class StatScrollItem : Component
{
    const int Indented = 26,
        Beside = 340,
        Whole = 496;

    public Sprite spr_gem_back;
    public IItemID spr_gem_icon;
    public Label txt_name,
        txt_value;

    /// <summary>
    /// Indents are counted from this starting position; counted from the current one, a row reused
    /// for gems would move 26 further each time.
    /// </summary>
    float _left;

    protected override void OnCreated() => _left = txt_name.Transform.LocalPosition.X;

    public void SetStat(StatValue stat)
    {
        var isGem = stat.statKind == eStatKind.GemStat;
        txt_name.Text = stat.name;
        txt_name.Color = stat.statKind == eStatKind.Title ? COLOR_WHITE : COLOR_LIGHTGRAY;
        txt_name.FontSize = stat.statKind == eStatKind.Title ? 17 : 16;
        txt_name.Transform.LocalPosition = txt_name.Transform.LocalPosition with { X = _left + (isGem ? Indented : 0) };
        // Without a value the name may use the whole row.
        txt_name.Width = stat.strValue.Length > 0 ? Beside : Whole;
        txt_value.Text = stat.strValue;
        spr_gem_back.Owner.SetActive(isGem);
        if (!isGem)
            return;
        if (GExcelTableMgr.GemTypeTable.TryGetData((int)stat.gemSocketType) is { } type)
            GUtil.SetUISpriteAtlasSpr(spr_gem_back, type.SocketAtlas, type.SocketSprite);
        // An empty socket has item ID 0 and shows only its background.
        spr_gem_icon.Owner.SetActive(stat.itemID != 0);
        if (stat.itemID != 0)
            spr_gem_icon.SetItemId(stat.itemID);
    }
}
