/*
 * Tests over real TCP connections how the server treats silent, flooding and not yet signed-in
 * clients. Each test opens guests with Come, sends frames with Say and learns from Hears whether
 * the server answered or hung up. Posted work runs on the loop while the test goes on, but the
 * loop's time only moves when a test calls Advance.
 */
using System.Net.Sockets;
using Vandor.LocalServer.Wire;
using Vandor.Protocol;
using Vandor.Protocol.Wire;

namespace Vandor.LocalServer.Tests;

public sealed class PortTests : IDisposable
{
    readonly ServerLoop _loop = new("test", stepped: true);
    readonly WireServer _server;
    readonly List<TcpClient> _guests = [];

    public PortTests() =>
        _server = new WireServer(_loop, Sodium.RandomBytes(32), offer: "") { Most = 3, StandingOf = static _ => Standing.Playing };

    public void Dispose()
    {
        _guests.ForEach(static guest => guest.Dispose());
        _server.Dispose();
        _loop.Dispose();
    }

    /// <summary>Opens a new connection and waits for the server's greeting.</summary>
    TcpClient Come()
    {
        var guest = new TcpClient("127.0.0.1", _server.Port);
        _guests.Add(guest);
        Assert.True(Hears(guest));
        _loop.Advance(1);
        return guest;
    }

    /// <summary>
    /// An empty message still sends a frame, which is how the tests make a guest break his silence.
    /// </summary>
    static void Say(TcpClient guest, byte[] message)
    {
        var frame = new FrameBuffer();
        frame.Add(message);
        try
        {
            guest.Client.Send(frame.Written.Span);
        }
        // The server may have closed the connection already; the test notices that when it reads.
        catch (SocketException) { }
    }

    /// <summary>False if the server has closed the connection.</summary>
    static bool Hears(TcpClient guest)
    {
        // Receive blocks until something happens. Zero bytes mean an orderly close and an
        // exception means a reset, so both count as closed.
        try
        {
            return guest.Client.Receive(new byte[1000]) > 0;
        }
        catch (SocketException)
        {
            return false;
        }
    }

    [Fact]
    public void SilentConnectionsAreClosedAndPlayersStay()
    {
        var player = Come();
        Say(player, []);
        Assert.True(Hears(player));

        // With the player these two fill the three places, so the next guest costs the first one
        // his. The player is older but has spoken, and stays. The second guest is closed only
        // because time passes.
        var (first, second) = (Come(), Come());
        Come();
        Assert.False(Hears(first));
        _loop.Advance(100);
        Assert.False(Hears(second));

        Say(player, new QuoMessage { msgtype = "_ping_c" }.ToBytes());
        Assert.True(Hears(player));
    }

    static QuoMessage Move(int number) => new() { seq = (uint)number, msgtype2 = (int)MessageType.packet_req_move_stop };

    /// <summary>A client that sends more than the server can handle has to wait; the others don't.</summary>
    [Fact]
    public async Task AFloodingClientIsSlowedDownButFullyHandled()
    {
        const int Said = 500;
        var (heard, heardBefore) = (0, -1);
        var session = new TaskCompletionSource<ServerSession>();
        _server.Opened = session.SetResult;
        _server.Received = (_, _, _) => heard++;
        Say(Come(), []);
        var flood = await session.Task;

        using var gate = new ManualResetEventSlim();
        // Holds up the loop, so that nothing is handled while both batches are handed over. The
        // first is accepted at once; the second, with its size of 2 << 20, has to wait.
        _loop.Post(gate.Wait);
        var may = flood.Take([.. Enumerable.Range(1, Said).Select(Move)], 1000);
        var mayNot = flood.Take([Move(Said + 1)], 2 << 20);
        _loop.Post(() => heardBefore = heard);
        Assert.Equal((true, false), (may.IsCompleted, mayNot.IsCompleted));
        gate.Set();
        await mayNot;
        Assert.Equal(Said + 1, heard);
        // The count was taken by a callback posted behind the 500 messages. At most 250 handled by
        // then shows that other work gets its turn in the middle of a flood.
        Assert.InRange(heardBefore, 1, Said / 2);
        Assert.True(flood.Take([Move(Said + 2)], 1000).IsCompleted);
    }

    [Theory]
    [InlineData(Standing.Unknown)]
    [InlineData(Standing.SignedIn)]
    public void LargeMessagesNeedALogin(Standing standing)
    {
        _server.StandingOf = _ => standing;
        var guest = Come();
        Say(guest, []);
        Assert.True(Hears(guest));
        Say(guest, new QuoMessage { msgtype = "_" + new string('x', 100_000) }.ToBytes());
        Say(guest, new QuoMessage { msgtype = "_ping_c" }.ToBytes());
        // The ping shows whether the connection outlived the large message. The comparison relies
        // on Unknown being the lowest standing.
        Assert.Equal(standing > Standing.Unknown, Hears(guest));
    }
}
