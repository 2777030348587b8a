/*
 * Applies the server's answers about guild wars to the client's guild data, or shows them to the
 * player. Answers go through Refused first, and a refused one changes nothing. Handlers that do no
 * more than that have no state of their own to update. The notification about reserved buffs
 * carries no result that is checked, so it depends only on whether my guild has war data.
 */
namespace Vandor.Client;

// Packets about guild wars and their buffs.
public sealed partial class GameZoneScene
{
    void RecvAck_SelectGuildWarfareWinBuff(PACKET_ACK_SELECT_GUILD_WARFARE_WIN_BUFF packet) => Refused(packet.result);

    void RecvAck_JoinGuildWarfare(PACKET_ACK_JOIN_GUILD_WARFARE packet) => Refused(packet.result);

    void RecvAck_ApplicationGuildWarfare(PACKET_ACK_APPLICATION_GUILD_WARFARE packet)
    {
        // Refused runs first, so a refusal is handled even when there is no war data to update.
        if (Refused(packet.result) || ConstGuild.GetMyGuildWarInfo() is not { } war)
            return;
        // The type is optional in the packet; when it wasn't sent, the known one stays.
        if (packet.guild_warfare_application_typeSpecified)
            war.guild_warfare_application_type = packet.guild_warfare_application_type;
        Records.Changed(eRecord.Guild);
    }

    void RecvAck_GuildWarfareCondition(PACKET_ACK_GUILD_WARFARE_CONDITION packet)
    {
        if (Refused(packet.result))
            return;
        ConstGuild._guildWarConditionInfo = packet;
        ConstGuild.SetTotalGuildWarGetGuildGold(packet.target_guild_warfare_condition_info);
    }

    void RecvAck_GrowGuildSupport(PACKET_ACK_GROW_GUILD_SUPPORT packet)
    {
        if (!Refused(packet.result))
            GameMsgCore.instance.Show_GameMsgBoxKey("UI_GuildWar_BuffGrowthUp_Title", "UI_GuildWar_BuffGrowthUp_Msg", eMsgBoxType.Ok, null);
    }

    void RecvAck_BuyGuildSupport(PACKET_ACK_BUY_GUILD_SUPPORT packet) => Refused(packet.result);

    void RecvNtf_ReservedGuildSupport(PACKET_NTF_RESERVED_GUILD_SUPPORT packet)
    {
        if (ConstGuild.GetMyGuildWarInfo() is not { } war)
            return;
        war.reserved_guild_buff_group_list.Refill(packet.reserved_guild_buff_group_list);
    }

    /// <summary>
    /// The answer isn't stored; the screen gets the whole packet.
    /// </summary>
    void RecvAck_ReferenceGuildInfo(PACKET_ACK_REFERENCE_GUILD_INFO packet)
    {
        if (!Refused(packet.result))
            Screen.ShowGuildAtWar(packet);
    }
}

public partial interface IScreen
{
    void ShowGuildAtWar(PACKET_ACK_REFERENCE_GUILD_INFO guild);
}
