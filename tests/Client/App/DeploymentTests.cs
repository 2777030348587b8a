/*
 * Checks that the addresses of the player's own servers are taken over even if they arrive after
 * the engine's start, and that the web address loses its final slash.
 */
namespace Vandor.Client.Tests;

public class DeploymentTests : ClientTest
{
    [Fact]
    public void Own_servers_are_found_even_if_the_engine_starts_first()
    {
        var servers = new TaskCompletionSource<(string, string, string)>();
        Deployment.PlayAtHome(servers.Task);
        Runtime.Start(Platform, stepped: true);
        Assert.True(Deployment.AtHome);
        servers.SetResult(("http://gate/", "key", "http://web/"));
        Assert.Equal(("http://gate/", "key", "http://web"), (Deployment.GateAddress, Deployment.ServerPublicKey, Deployment.MemberAddress));
    }
}
