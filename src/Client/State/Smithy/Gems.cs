#nullable enable
namespace Vandor.Client;

/// <summary>Smithy page with the sockets of a piece of equipment. Gems are inserted here; the other operations on sockets and gems start
/// from it.</summary>
public sealed class GemBoard2 : SmithWork
{
    /// <summary>Id of the row that offers to add a socket.</summary>
    public const int AddSocket = -2;

    const int NoSocket = -10,
        Sockets = 5;

    public override eBlacksmithTabType2 Kind => eBlacksmithTabType2.Gem;
    public override eSmithList[] Lists => [eSmithList.Equipment, eSmithList.Gem];

    /// <summary>Serial number of the gem that waits until a socket is chosen.</summary>
    public long AttachGemSN { get; private set; }

    public override eSmithList Take(ITEM_INFO item, eSmithList list)
    {
        AttachGemSN = 0;
        SetPiece(item);
        return list;
    }

    public override void Clear()
    {
        base.Clear();
        AttachGemSN = 0;
    }

    protected override bool IsListed(ITEM_INFO item, TData_Item row, eSmithList list) =>
        list == eSmithList.Gem
            ? row.ItemType == (int)eItemType.Gem
            : row.ItemType == (int)eItemType.Equipment
                && item.durability != 0
                && GExcelTableMgr.ItemEquipmentTable.TryGetData(item.item_id) is { MaxSocketAmount: > 0 };

    public override List<SmithChoice> Choices
    {
        get
        {
            var rows = new List<SmithChoice>();
            if (Piece is not { } piece || Gear is not { } gear)
                return rows;
            foreach (var socket in piece.socket_info_list)
                rows.Add(RowOf(socket, gear));
            if (rows.Count < gear.MaxSocketAmount)
                rows.Add(new(AddSocket, GetLanguageText("UI_Blacksmith_Gem_AddSocket_Title")));
            while (rows.Count < Sockets)
                rows.Add(new(NoSocket - rows.Count, $"[adb0b4]{GetLanguageText("UI_Blacksmith_Gem_Socket_Unusable")}[-]", IsOpen: false));
            return rows;
        }
    }

    public static SmithChoice RowOf(ITEM_SOCKET_INFO socket, TData_ItemEquipment gear)
    {
        var colour = GExcelTableMgr.GemTypeTable.TryGetData((int)socket.gem_type);
        if (GExcelTableMgr.ItemTable.TryGetData(socket.item_id) is not { } gem)
            return new(socket.index, $"{GetLanguageText("UI_Blacksmith_Gem_Socket_Empty")} ({GetLanguageText(colour?.ColorName)})")
            {
                Socket = socket.gem_type,
            };
        var stat = ConstItem.GetGemStat(gear.EquipmentOptionCategoryType, socket);
        return new(
            socket.index,
            $"{ConstItem.GetItemColorName(gem)} Lv.{socket.item_level} [adb0b4]({GetLanguageText(colour?.ColorName)})[-]",
            $"{stat.name} {stat.strValue}"
        )
        {
            Socket = socket.gem_type,
            Item = socket.item_id,
            Matches = GExcelTableMgr.ItemGemTable.TryGetData(socket.item_id)?.GemType == (int)socket.gem_type,
        };
    }

    public ITEM_SOCKET_INFO? SocketOf(int index) => Piece?.socket_info_list.Find(socket => socket.index == index);

    public bool HasEmptySocket => Piece?.socket_info_list.Exists(socket => socket.item_id == 0) ?? false;

    /// <summary>Puts a gem into the chosen socket. If none is chosen, the gem waits for the choice; 0 takes it back.</summary>
    public void SetAttach(long gem)
    {
        AttachGemSN = gem;
        Attach(Choice);
    }

    /// <summary>Puts the waiting gem into a socket.</summary>
    public void Attach(int index)
    {
        if (Piece is not { } piece || SocketOf(index) is not { item_id: 0 } || AttachGemSN == 0)
            return;
        GamePacket.instance.SendReq_InsertGemSocketEquipmentItem(piece.serial_number, AttachGemSN, index);
        Unanswered.ShowWait();
        AttachGemSN = 0;
        Choose(-1);
    }

    /// <summary>The page has no button of its own, only its rows.</summary>
    protected override bool IsChosen => false;

    protected override void Send() { }
}

/// <summary>Smithy operation: adds a socket. It can fail.</summary>
public sealed class SocketDrilling : SmithWork
{
    public override eBlacksmithTabType2 Kind => eBlacksmithTabType2.Tab_GemAddSocket;
    protected override eItemChangeType Change => eItemChangeType.Equip_AddGemSlot;

    protected override bool IsListed(ITEM_INFO item, TData_Item row, eSmithList list) => item.durability != 0;

    TData_EquipmentSocketAdd? Cost =>
        Piece is { } piece && piece.socket_info_list.Count < (Gear?.MaxSocketAmount ?? 0)
            ? GExcelTableMgr.EquipmentSocketAddTable.TryGetData(piece.socket_info_list.Count + 1)
            : null;

    public override (int, long) Price => (ConstItem.Gold, Cost?.GoldCost ?? 0);
    public override IReadOnlyList<(int, int)> Materials => Cost is { } cost ? [(cost.MaterialItemID, cost.MaterialCost)] : [];
    protected override bool IsChosen => Cost != null && Piece!.durability != 0;
    public override string ChanceText => Cost is { } cost ? $"{cost.SuccessChance * 100:0.##}%" : "";

    public override string Note =>
        Cost is null
            ? ""
            : $"{GetLanguageText("ItemData_Equipment_Durability")} : {Piece!.durability}/{Piece.max_durability}\n{GetLanguageText("UI_Blacksmith_Common_SuccessChance")} : {ChanceText}"
                + (RiskText.Length > 0 ? "\n" + RiskText : "");

    public override string RiskText => Cost is { SuccessChance: < 1, DurabilityOnFail: not 0 and var loss } ? WearText(loss) : "";

    protected override void Send() => GamePacket.instance.SendReq_AddSocketEquipmentItem(Piece!.serial_number);

    protected override void Analyse(int item, int amount) => AnalysisMgr.Event_Blacksmith_AddGemSocket(item, amount);

    public override bool Repeats => IsChosen;
    public override string RepeatText => GetLanguageText("UI_Blacksmith_Gem_Socket_Addable");
}

/// <summary>Smithy operation: changes the colour of a socket. The gem stays in it.</summary>
public sealed class SocketColouring : SmithWork
{
    public override eBlacksmithTabType2 Kind => eBlacksmithTabType2.Tab_GemSocketChange;
    protected override eItemChangeType Change => eItemChangeType.Equip_ChangeGemSlot;

    protected override bool IsListed(ITEM_INFO item, TData_Item row, eSmithList list) => item.durability != 0;

    TData_EquipmentSocketColorChange? Cost =>
        Row is { } row ? GExcelTableMgr.EquipmentSocketColorChangeTable.TryGetData(row.ItemQualityType) : null;
    ITEM_SOCKET_INFO? Socket => Piece?.socket_info_list.Find(socket => socket.index == Choice);

    public override (int, long) Price => (ConstItem.Gold, Cost?.GoldCost ?? 0);
    public override IReadOnlyList<(int, int)> Materials => Cost is { } cost ? [(cost.MaterialItemID, cost.MaterialCost)] : [];
    protected override bool IsChosen => Cost != null && Socket != null;

    /// <summary>The socket in its current state.</summary>
    public override List<SmithChoice> Choices => Socket is { } socket && Gear is { } gear ? [GemBoard2.RowOf(socket, gear)] : [];

    public override string Note =>
        Socket is { } socket ? GetLanguageText(GExcelTableMgr.GemTypeTable.TryGetData((int)socket.gem_type)?.ColorName) : "";

    protected override void Send() => GamePacket.instance.SendReq_ChangeColorSocketEquipmentItem(Piece!.serial_number, Choice);

    protected override void Analyse(int item, int amount) => AnalysisMgr.Event_Blacksmith_ChangeGemSocket(item, amount);

    public override bool Repeats => IsChosen;
    public override string RepeatText => GetLanguageText("UI_Blacksmith_Gem_SocketColorChange_Title");
}

/// <summary>Base of smithy operations on a gem, in the bag or in a socket. For a gem in a socket, Piece is the equipment and Choice the
/// socket.</summary>
public abstract class GemWork : SmithWork
{
    protected override bool IsListed(ITEM_INFO item, TData_Item row, eSmithList list) => true;

    protected bool IsLoose => Row is { ItemType: (int)eItemType.Gem };
    protected ITEM_SOCKET_INFO? Socket => IsLoose ? null : Piece?.socket_info_list.Find(socket => socket.index == Choice);

    /// <summary>The gem as an item record, even if it is in a socket.</summary>
    public ITEM_INFO? Gem =>
        IsLoose ? Piece
        : Socket is { item_id: > 0 } socket
            ? new ITEM_INFO
            {
                item_id = socket.item_id,
                equipment_level = socket.item_level,
                amount = 1,
            }
        : null;
    protected TData_Item? GemItem => Gem is { } gem ? GExcelTableMgr.ItemTable.TryGetData(gem.item_id) : null;
    protected TData_ItemGem? GemRow => Gem is { } gem ? GExcelTableMgr.ItemGemTable.TryGetData(gem.item_id) : null;

    /// <summary>Bonuses of the gem in each kind of equipment. In a socket of its own colour they are higher.</summary>
    public static List<StatValue> StatsOf(ITEM_SOCKET_INFO? socket, int item, int level) =>
        ConstItem.GetGemStatList(
            socket == null
                ? null!
                : new()
                {
                    gem_type = socket.gem_type,
                    item_id = item,
                    item_level = level,
                },
            item,
            level
        );

    public static string StatsText(List<StatValue> stats) =>
        string.Join("\n", stats.Select((line, place) => $"({CategoryOf(place)}) {line.name} {line.strValue}"));

    /// <summary>Name of the kind of equipment for which a gem's bonus with this position counts.</summary>
    public static string CategoryOf(int place) => GetLanguageText(Categories.ElementAtOrDefault(place));

    static readonly string[] Categories =
    [
        "EquipmentOptionCategorySlotType_Offensive",
        "EquipmentOptionCategorySlotType_Defensive",
        "EquipmentOptionCategorySlotType_Jewellery",
    ];
}

/// <summary>Smithy operation: levels up a gem with dust.</summary>
public sealed class GemLevelling : GemWork
{
    public override eBlacksmithTabType2 Kind => eBlacksmithTabType2.Tab_GemLeveUp;

    public override int Most => GemRow is { } row ? row.MaxGemLevel - Gem!.equipment_level : 0;

    // The price of the next level counts for each of the levels.
    public override (int, long) Price =>
        (
            (int)eCurrencyType.Currency_MysticDust,
            GemItem is { } item && GExcelTableMgr.GemLevelTable.TryGetData(item.ItemQualityType, Gem!.equipment_level + 1) is { } level
                ? (long)level.MysticDustCost * Count
                : 0
        );
    protected override bool IsChosen => Most > 0;

    public override ITEM_INFO? Result => Gem is { } gem ? Copy(gem, levels: Count) : null;

    public override string Note =>
        Gem is { } gem
            ? string.Join(
                "\n",
                StatsOf(Socket!, gem.item_id, gem.equipment_level)
                    .Zip(StatsOf(Socket!, gem.item_id, gem.equipment_level + Count))
                    .Select(
                        (pair, place) =>
                            $"({CategoryOf(place)}) {pair.First.name} {pair.First.strValue} [70f38d]> {pair.Second.strValue}[-]"
                    )
            )
            : "";

    protected override void Send()
    {
        if (IsLoose)
            GamePacket.instance.SendReq_LevelUpGemItem(Piece!.serial_number, Count);
        else
            GamePacket.instance.SendReq_LevelUpGemSocketEquipmentItem(Piece!.serial_number, Choice, Count);
    }

    protected override void Analyse(int item, int amount)
    {
        if (IsLoose)
            AnalysisMgr.Event_Blacksmith_GemLvUp(item, amount);
        else
            AnalysisMgr.Event_Blacksmith_GemLvUp_Equipped(item, amount);
    }

    public override bool Repeats => IsChosen;
    public override string RepeatText => GetLanguageText("UI_Blacksmith_Gem_GemLevelUp_Title");
}

/// <summary>Smithy operation: combines two equal gems at their maximum level into a better one.</summary>
public sealed class GemComposing : GemWork
{
    public override eBlacksmithTabType2 Kind => eBlacksmithTabType2.Tab_GemCompose;

    TData_GemCompose? Cost => Gem is { } gem ? GExcelTableMgr.GemComposeTable.TryGetData(gem.item_id) : null;

    /// <summary>The second gem, from the bag.</summary>
    public ITEM_INFO? Other => ConstItem.GetGemList().Find(IsOther);

    bool IsOther(ITEM_INFO item) =>
        GemRow is { } row
        && item.item_id == row.ItemID
        && item.serial_number != Piece!.serial_number
        && item.equipment_level == row.MaxGemLevel
        && !item.locked;

    public override (int, long) Price => (ConstItem.Gold, Cost?.GoldCost ?? 0);

    /// <summary>The second gem is the material. A gem from the bag counts as well, because it is part of the owned amount.</summary>
    public override IReadOnlyList<(int, int)> Materials => Gem is { } gem ? [(gem.item_id, IsLoose ? 2 : 1)] : [];

    /// <summary>Only gems at their maximum level that aren't locked count.</summary>
    public override long Owned(int itemId) => ConstItem.GetGemList().Count(IsOther) + (IsLoose ? 1 : 0);

    protected override bool IsChosen => Cost != null && Other != null && Gem!.equipment_level >= GemRow!.MaxGemLevel;

    public override ITEM_INFO? Result =>
        Cost is { } cost
            ? new ITEM_INFO
            {
                item_id = cost.ResultItemID,
                equipment_level = 1,
                amount = 1,
            }
            : null;

    public override string Note =>
        Cost is not { } cost ? ""
        : Other == null ? Obstacle(GetLanguageText("UI_Smith_NoSecondGem"))
        : StatsText(StatsOf(Socket!, cost.ResultItemID, 1));

    protected override void Send()
    {
        if (IsLoose)
            GamePacket.instance.SendReq_ComposeGemItem(Piece!.serial_number, Other!.serial_number);
        else
            GamePacket.instance.SendReq_ComposeGemSocketEquipmentItem(Piece!.serial_number, Other!.serial_number, Choice);
    }

    protected override void Analyse(int item, int amount)
    {
        if (IsLoose)
            AnalysisMgr.Event_Blacksmith_GemCompose(item, amount);
        else
            AnalysisMgr.Event_Blacksmith_GemCompose_Equipped(item, amount);
    }
}
