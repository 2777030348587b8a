namespace Vandor.Protocol;

/// <summary>Answer to a request that changes an item, such as an upgrade. All these answers have the same three parts.</summary>
public interface IItemWork
{
    int result { get; set; }

    /// <summary>All changed items. The one that the request was for comes first.</summary>
    List<ITEM_INFO> item_info { get; }

    /// <summary>The hero's new stats. Gems outside a socket don't change any.</summary>
    List<STAT_INFO> stat_info => [];
}

public partial class PACKET_ACK_LEVEL_UP_EQUIPMENT_ITEM : IItemWork;

public partial class PACKET_ACK_ENCHANT_EQUIPMENT_ITEM : IItemWork;

public partial class PACKET_ACK_OPTION_REROLL_EQUIPMENT_ITEM : IItemWork;

public partial class PACKET_ACK_REPAIR_EQUIPMENT_ITEM : IItemWork;

public partial class PACKET_ACK_UPGRADE_EQUIPMENT_ITEM : IItemWork;

public partial class PACKET_ACK_COMPOSE_EQUIPMENT_ITEM : IItemWork;

public partial class PACKET_ACK_EXCHANGE_EQUIPMENT_ITEM : IItemWork;

public partial class PACKET_ACK_RELEASE_BELONG_ITEM : IItemWork;

public partial class PACKET_ACK_MAGIC_ENHANCE_COSTUME_ITEM : IItemWork;

public partial class PACKET_ACK_ADD_SOCKET_EQUIPMENT_ITEM : IItemWork;

public partial class PACKET_ACK_CHANGE_COLOR_SOCKET_EQUIPMENT_ITEM : IItemWork;

public partial class PACKET_ACK_INSERT_GEM_SOCKET_EQUIPMENT_ITEM : IItemWork;

public partial class PACKET_ACK_REMOVE_GEM_SOCKET_EQUIPMENT_ITEM : IItemWork;

public partial class PACKET_ACK_LEVEL_UP_GEM_SOCKET_EQUIPMENT_ITEM : IItemWork;

public partial class PACKET_ACK_COMPOSE_GEM_SOCKET_EQUIPMENT_ITEM : IItemWork;

public partial class PACKET_ACK_LEVEL_UP_GEM_ITEM : IItemWork;

public partial class PACKET_ACK_COMPOSE_GEM_ITEM : IItemWork;
