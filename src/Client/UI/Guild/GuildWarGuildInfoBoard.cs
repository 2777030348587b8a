namespace Vandor.Client;

/// <summary>Panel about a guild of the war, shown above the comparison of both sides.</summary>
public sealed class GuildWarGuildInfoBoard : Component
{
    public GuildInfoBoard info;

    public void SetGuildInfoBoard(PACKET_ACK_REFERENCE_GUILD_INFO guild)
    {
        Owner.SetActive(true);
        info.SetGuildInfoBoard(guild);
    }

    [Callable]
    public void OnClickClose() => Owner.SetActive(false);
}
