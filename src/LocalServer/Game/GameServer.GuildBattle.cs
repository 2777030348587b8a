namespace Vandor.LocalServer;

// The field where two guilds meet.
public sealed partial class GameServer
{
    void LeaveBattle(GuildMatch match, GuildSide? winner) { }
}
