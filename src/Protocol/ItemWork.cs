namespace Vandor.Protocol;

/// <summary>What the server answers to work on somebody's things. All such answers have the same three parts.</summary>
public interface IItemWork
{
    int result { get; set; }

    /// <summary>What has changed; the thing that was worked on comes first.</summary>
    List<ITEM_INFO> item_info { get; }

    /// <summary>Loose gems change none.</summary>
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
