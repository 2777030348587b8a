/*
 * Turns an item's details into one flat list of lines and then fills the rows of UITable from it.
 * SetStatList chooses the sections by item type, while SetSetInfo shows only an equipment set.
 * Both empty _lines, let the Add methods and Section append to it, fill the rows and scroll to the
 * top. The order in which lines are added is the order on screen.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>Component that lists an item's details: stats, options, gems, set effects and description.</summary>
public sealed class ItemInfo_StatList : Component
{
    /// <summary>
    /// Colour tags that open a highlighted or dimmed text; Lit closes them with [-].
    /// </summary>
    const string InForce = "[42a3fe]",
        Idle = BBC_COLOR_IDLE;

    public ScrollView ScrollView;
    public SceneObject UITable;

    readonly List<StatValue> _lines = [];

    public void SetStatList(ITEM_INFO itemInfo, bool isMyInfo, List<ITEM_INFO> worn = null)
    {
        _lines.Clear();
        // An item without a table row adds no lines, but the rows are still filled below, so the
        // previous item's details don't stay on screen.
        if (GExcelTableMgr.ItemTable.TryGetData(itemInfo.item_id) is { } row)
        {
            switch ((eItemType)row.ItemType)
            {
                case eItemType.AntiqueEquipment or eItemType.Equipment:
                    Section("UI_Inventory_ItemInfo_Option", ConstItem.GetEquipmentOptionStatList(itemInfo, false));
                    AddSockets(itemInfo);
                    // A list given by the caller wins. Without one, the player's own equipment is
                    // used if isMyInfo is set, and otherwise an empty list.
                    AddSet(row, worn ?? (isMyInfo ? ConstItem.GetCurrentEquipItemList() : []));
                    break;
                case eItemType.Costume:
                    Section("UIMinorCategory_Blacksmith_ChangeStatus_MagicEnhance", ConstItem.GetEquipmentOptionStatList(itemInfo, false));
                    break;
                case eItemType.Orb:
                    ConstItem.GetOrbStat(row, out var name, out var value, out _);
                    Section("UI_Inventory_EquipStat", [new() { name = name, strValue = value }]);
                    break;
                case eItemType.Gem:
                    var stats = ConstItem.GetGemStatList(itemInfo, null);
                    // The category comes from the stat's position, so the order of GetGemStatList
                    // must be kept. It is appended before Section copies the names into lines.
                    for (var i = 0; i < stats.Count; i++)
                        stats[i].name += $" ({GemWork.CategoryOf(i)})";
                    Section("UI_Inventory_ItemInfo_Gem_Stat", stats);
                    break;
            }
            // Costumes get no description. Equipment and antiques show it in italics and quotation
            // marks, other types as plain text.
            if (row.ItemType != (int)eItemType.Costume && ConstItem.GetDescription(row) is { Length: > 0 } words)
                Add(
                    eStatKind.Descriptions,
                    row.ItemType is (int)eItemType.Equipment or (int)eItemType.AntiqueEquipment ? $"[i]'{words}'[/i]" : words
                );
        }
        GUtil.FillRows(UITable, _lines, static (line, stat) => line.Get<StatScrollItem>().SetStat(stat));
        ScrollView.ResetPosition();
    }

    void Add(eStatKind kind, string name, string value = "") =>
        _lines.Add(
            new()
            {
                statKind = kind,
                name = name,
                strValue = value,
            }
        );

    void Section(string key, List<StatValue> stats)
    {
        // A title is added only if at least one stat has a name, so a null, empty or nameless list
        // leaves no heading without content.
        if (stats == null || !stats.Exists(stat => stat.name.Length > 0))
            return;
        Add(eStatKind.Title, GetLanguageText(key));
        foreach (var stat in stats)
            Add(eStatKind.Stat, stat.name, stat.strValue);
    }

    void AddSockets(ITEM_INFO item)
    {
        if (
            GExcelTableMgr.ItemEquipmentTable.TryGetData(item.item_id) is not { } row
            || ConstItem.GetGemStatList(item, null) is not { Count: > 0 } gems
        )
            return;
        Add(eStatKind.Title, GetLanguageText("UI_Inventory_ItemInfo_Socket"));
        // Bounded by both counts: with 3 sockets and 5 entries 3 lines are added, with 3 sockets
        // and 2 entries only 2.
        for (var i = 0; i < Math.Min(row.MaxSocketAmount, gems.Count); i++)
        {
            // These objects go into the list directly, because Add would pass on just the name and
            // value and lose whatever else they hold for the row.
            gems[i].statKind = eStatKind.GemStat;
            _lines.Add(gems[i]);
        }
    }

    /// <summary>Adds the item's set for its class, or my hero's class if any class can wear it. Worn pieces and active effects are
    /// highlighted.</summary>
    void AddSet(TData_Item item, List<ITEM_INFO> worn)
    {
        // A class of 0 in the table means any class, and then the set is looked up for the
        // player's current class.
        var classId = item.RequireClassID != 0 ? item.RequireClassID : GetCurrentPlayerClassId_Int();
        if (ConstItem.GetSetItemData(item.ItemID, classId) is { } set)
            AddSet(set, item.ItemID, classId, worn);
    }

    void AddSet(TData_EquipmentSet set, int itemId, int classId, List<ITEM_INFO> worn)
    {
        Add(eStatKind.Title, GetLanguageText(set.Name));
        // A set without a piece list counts as having none, and a piece without an item row is
        // skipped; the set's title stays in both cases.
        foreach (var piece in GExcelTableMgr.EquipmentSetPieceTable.TryGetDataListById(set.EquipmentSetID) ?? [])
            if (GExcelTableMgr.ItemTable.TryGetData(piece.ItemID) is { } row)
                Add(eStatKind.Stat, Lit(GetLanguageText(row.Name), ConstItem.HasPieceOrBetter(set, piece.ItemID, worn)));
        // Without effects the list ends after the pieces, so that no note or heading stands above
        // nothing.
        if (ConstItem.GetEquipmentSetOptionValueList(itemId, classId) is not { Count: > 0 } effects)
            return;
        Add(eStatKind.Descriptions, GetLanguageText("UI_Inventory_Set_Better"));
        Add(eStatKind.Title, GetLanguageText("UI_Inventory_ItemInfo_SetOption"));
        foreach (var effect in effects)
        {
            // Each effect must be a text and a number of pieces joined by one bar: "Attack +5%|3"
            // becomes the text "Attack +5%" and needs 3 pieces. A malformed entry is logged and
            // skipped, and the others are still shown.
            if (effect.Split('|') is not [var words, var amount])
                GLog.LogError("itemSetOption Infomation Split fail!");
            else if (!int.TryParse(amount, CultureInfo.InvariantCulture, out var needed))
                GLog.LogError("itemSetOption SetPieceAmount Get fail!");
            else if (words.Length > 0)
                Add(eStatKind.Stat, Lit(words, ConstItem.IsSetBonusActive(set, needed, worn)));
        }
    }

    /// <summary>Shows only the set, for the popup about missing pieces.</summary>
    public void SetSetInfo(TData_EquipmentSet set, int itemId, int classId)
    {
        _lines.Clear();
        // Always compares with the player's own equipment, unlike SetStatList, where the caller
        // can supply another list.
        AddSet(set, itemId, classId, ConstItem.GetCurrentEquipItemList());
        GUtil.FillRows(UITable, _lines, static (line, stat) => line.Get<StatScrollItem>().SetStat(stat));
        ScrollView.ResetPosition();
    }

    /// <summary>
    /// For a worn piece named Helmet this gives "[42a3fe]Helmet[-]".
    /// </summary>
    static string Lit(string words, bool isLit) => $"{(isLit ? InForce : Idle)}{words}[-]";
}
