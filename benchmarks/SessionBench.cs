/*
 * Sends 100,000 small messages in both directions at once and compares two ways of doing it over
 * the loopback address. Bare pushes the same number of payload bytes through a plain socket pair,
 * while Ours connects a real client session to a WireServer and steps the runtime until everything
 * has arrived. Run alternates the two and compares their medians. Both start the clock only after
 * the connection stands.
 */
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using Vandor.Client.Session;
using Vandor.Engine;
using Vandor.LocalServer.Wire;
using Vandor.Protocol;
using Vandor.Protocol.Wire;

namespace Vandor.Benchmarks;

/// <summary>Compares encrypted, numbered and acknowledged messages with the same bytes sent in batches over plain sockets.</summary>
static class SessionBench
{
    /// <summary>
    /// Each direction carries 100,000 * 60 = 6,000,000 bytes, which Bare sends as 366 full batches
    /// and a last one of 3,456 bytes.
    /// </summary>
    const int Count = 100_000,
        Size = 60,
        Batch = 16 * 1024;

    public static void Run()
    {
        var (bare, ours) = (new List<double>(), new List<double>());
        // The first rounds aren't measured: the compiler still optimizes the code.
        for (var round = 0; round < 12; round++)
            Ours();
        for (var round = 0; round < 9; round++)
        {
            bare.Add(Bare().GetAwaiter().GetResult());
            ours.Add(Ours());
        }
        // Index 4 of nine sorted times is the median. The limit in the printed text is only a
        // note; nothing here enforces it.
        var (low, high) = (bare.Order().ElementAt(4), ours.Order().ElementAt(4));
        Console.WriteLine($"  bare sockets {low * 1e3:0.0} ms, session {high * 1e3:0.0} ms: {high / low:0.0}x (at most 10x)");
    }

    static async Task<double> Bare()
    {
        // Port 0 lets the system choose a free port, so the endpoint can be read only after Start.
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        using var one = new TcpClient();
        await one.ConnectAsync((IPEndPoint)listener.LocalEndpoint);
        using var other = await listener.AcceptTcpClientAsync();
        var clock = Stopwatch.StartNew();
        // Sending and receiving must overlap: if both sides only sent, the socket buffers would
        // fill up and block them.
        await Task.WhenAll(
            Task.Run(() => Send(one.Client)),
            Task.Run(() => Send(other.Client)),
            Task.Run(() => Receive(one.Client)),
            Task.Run(() => Receive(other.Client))
        );
        return clock.Elapsed.TotalSeconds;

        static void Send(Socket socket)
        {
            var batch = new byte[Batch];
            for (var left = Count * Size; left > 0; left -= Batch)
                socket.Send(batch, 0, Math.Min(Batch, left), SocketFlags.None);
        }

        static void Receive(Socket socket)
        {
            var batch = new byte[Batch];
            for (var left = Count * Size; left > 0; )
                left -= socket.Receive(batch);
        }
    }

    static double Ours()
    {
        Runtime.Start(new SilentPlatform(), stepped: true);
        // These are disposed in reverse order, the server before the loop that it uses.
        using var loop = new ServerLoop("bench");
        using var server = new WireServer(loop, Sodium.RandomBytes(32));
        ServerSession? peer = null;
        var (up, down) = (0, 0);
        server.Opened = session => peer = session;
        server.Received = (_, _, _) => up++;
        // The client needs the server's key before it connects.
        QuorinEncryptor.public_key = server.PublicKey;
        var client = QuorinSession.Create("127.0.0.1", new SessionOption { sessionReliability = true });
        client.ReceivedMessageCallback += (_, _) => down++;
        client.Connect(TransportProtocol.kTcp, QuoEncoding.kProtobuf, server.Port, new TcpTransportOption { AutoReconnect = true });
        // Both ends must be ready: the client reports its connection, and peer is set by the
        // server's callback. Stepping the runtime lets the client make progress.
        while (!client.Connected || peer is null)
            Runtime.Step(0.01f);
        var move = new PACKET_REQ_MOVE_STOP
        {
            current_coordinate_info = new COORDINATE_INFO
            {
                x = 1,
                y = 2,
                z = 3,
            },
        };
        var clock = Stopwatch.StartNew();
        // 100 posts of 1,000 sends each, so the server's loop can handle incoming messages between
        // the bursts.
        for (var burst = 0; burst < Count; burst += 1000)
            loop.Post(() =>
            {
                for (var i = 0; i < 1000; i++)
                    peer.Send(move);
            });
        for (var i = 0; i < Count; i++)
        {
            client.SendMessage(MessageType.packet_req_move_stop, QuorinMessage.CreateQuoMessage(move, MessageType.packet_req_move_stop));
            // Process the received messages as a frame would, but without waiting for the next frame.
            if (i % 1000 == 999)
                Runtime.Step(0.01f);
        }
        // Finished only when both directions are complete. The server's callback counts up outside
        // this loop, so it's read as volatile.
        while (Volatile.Read(ref up) < Count || down < Count)
            Runtime.Step(0.01f);
        // Taken before Quit, so the shutdown isn't measured.
        var time = clock.Elapsed.TotalSeconds;
        Runtime.Quit();
        return time;
    }
}
