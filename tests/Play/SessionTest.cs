/*
 * Runs the client against a WireServer in the same process and checks what arrives, which events
 * and errors are raised, and what survives lost connections. A test calls Serve, then Connect,
 * which takes the server's public key and records events and errors, and then Until, which steps
 * the client's runtime. The server's callbacks run on _loop, so tests fetch what they collect with
 * _loop.Ask. The runtime, the encryption key and the reconnect pace are static, so tests must not
 * run in parallel.
 */
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Text;

[assembly: CollectionBehavior(DisableTestParallelization = true)]

namespace Vandor.Play.Tests;

/// <summary>Tests of the client's session with the server's own implementation, over real sockets.</summary>
public sealed partial class SessionTest : IDisposable
{
    /// <summary>
    /// The base that tests vary with "with". AutoReconnect is what the tests of lost connections
    /// depend on.
    /// </summary>
    static readonly TcpTransportOption Option = new() { AutoReconnect = true, ConnectionTimeout = 10 };

    readonly LogCapture _lines = Log.Capture();
    readonly ServerLoop _loop = new("test server");
    /// <summary>
    /// Holds two kinds of entries in the order they came: session events as the type and the length
    /// of the id, such as "kOpened:36", and transport events as the bare type, such as "kStarted".
    /// </summary>
    readonly List<string> _events = [];
    readonly List<TransportError.Type> _errors = [];
    /// <summary>
    /// Stays null in tests that bring their own peer; Connect and Dispose allow for that.
    /// </summary>
    WireServer _server;

    /// <summary>
    /// xunit creates an instance for each test case, so each one starts with a fresh runtime and
    /// empty lists.
    /// </summary>
    public SessionTest()
    {
        Runtime.Start(new SilentPlatform());
        Transport.ReconnectPace = 0.002f;
    }

    /// <summary>
    /// Stops the client first, then the server, then the loop the server runs on. The log capture
    /// goes last, so it still gets what the others write while they stop.
    /// </summary>
    public void Dispose()
    {
        Runtime.Quit();
        _server?.Dispose();
        _loop.Dispose();
        _lines.Dispose();
    }

    /// <summary>
    /// Makes a new secret for each server and keeps the server in _server, where Connect finds its
    /// key and Dispose finds it for cleaning up.
    /// </summary>
    WireServer Serve(string offer = "104") => _server = new WireServer(_loop, Sodium.RandomBytes(32), offer: offer);

    /// <summary>
    /// Returns before the connection is made; a test waits for it with Until, or sends at once and
    /// lets the messages queue.
    /// </summary>
    QuorinSession Connect(
        ushort port,
        TcpTransportOption option = null,
        string key = null,
        SessionOption session_option = null,
        QuoEncoding encoding = QuoEncoding.kProtobuf
    )
    {
        // A given key wins, then that of the running server. With neither, the key is null, as the
        // scripted peers need it. It is set before the session connects, because the handshake
        // uses it.
        QuorinEncryptor.public_key = key ?? _server?.PublicKey;
        var session = QuorinSession.Create("127.0.0.1", session_option ?? new SessionOption { sessionReliability = true });
        // The handlers are added before Connect is called, so that no early event is missed.
        session.SessionEventCallback += (type, id) => _events.Add($"{type}:{id.Length}");
        session.TransportEventCallback += (_, type) => _events.Add(type.ToString());
        session.TransportErrorCallback += (_, error) => _errors.Add(error.type);
        session.Connect(TransportProtocol.kTcp, encoding, port, option ?? Option);
        return session;
    }

    /// <summary>
    /// Waits at most 60 seconds of real time. Each round moves the runtime on by 1/60 second but
    /// sleeps only about a millisecond, so timeouts measured in runtime steps pass faster than on
    /// the clock. Client callbacks come during the step, on the test's own thread. The text in
    /// "what" is built before the wait begins, so counts in it are from that moment.
    /// </summary>
    static void Until(Func<bool> met, string what = "")
    {
        var clock = Stopwatch.StartNew();
        while (!met())
        {
            Assert.True(clock.Elapsed.TotalSeconds < 60, "Too late: " + what);
            Runtime.Step(1 / 60f);
            Thread.Sleep(1);
        }
    }

    /// <summary>
    /// A chat request whose text is the number, so that the receiver can check order and
    /// completeness by parsing it.
    /// </summary>
    static QuoMessage Numbered(int number) =>
        QuorinMessage.CreateQuoMessage(new PACKET_REQ_CHAT { message = number.ToString() }, MessageType.packet_req_chat);

    /// <summary>
    /// Goes through a whole session, once for each offer of encryption the server can make,
    /// including one with two choices.
    /// </summary>
    [Theory, InlineData("104"), InlineData("105"), InlineData("105,104")]
    public void Opens_talks_and_closes(string offer)
    {
        Serve(offer);
        var heard = new List<string>();
        _server.Received = (session, _, message) =>
        {
            var request = new PACKET_REQ_CHAT();
            message.Kept!.Extract((int)MessageType.packet_req_chat, request);
            // The answer is sent before the close, and the client must still get it: "end!" is
            // expected below.
            session.Send(new PACKET_NTF_ADMIN_NOTE { gm_note = request.message + "!" });
            if (request.message == "end")
                session.Close();
        };
        var client = Connect(_server.Port);
        client.ReceivedMessageCallback += (_, message) =>
            heard.Add(QuorinMessage.GetMessage<PACKET_NTF_ADMIN_NOTE>(message, MessageType.packet_ntf_admin_note).gm_note);
        // Sent before there is a connection, so it has to wait for the session. The letter takes
        // two bytes in UTF-8, which makes the text 80000 bytes long, and the answer has to bring
        // it back whole.
        client.SendMessage(
            MessageType.packet_req_chat,
            QuorinMessage.CreateQuoMessage(new PACKET_REQ_CHAT { message = new string('é', 40000) }, MessageType.packet_req_chat)
        );
        client.SendMessage(
            MessageType.packet_req_chat,
            QuorinMessage.CreateQuoMessage(new PACKET_REQ_CHAT { message = "end" }, MessageType.packet_req_chat)
        );
        Until(() => _events.Contains("kClosed:0"));
        Assert.Equal([new string('é', 40000) + "!", "end!"], heard);
        // The exact order matters: the session opens, the transport reports its start, and only
        // then is the session connected. At the end the id is already empty, hence the length 0.
        Assert.Equal(["kOpened:36", "kStarted", "kConnected:36", "kStopped", "kStopped:0", "kClosed:0"], _events);
        Assert.Empty(_errors);
        Assert.Empty(_lines.Errors);
    }

    /// <summary>
    /// Cuts the connection a thousand times while numbered messages go up and come back, then
    /// compares both directions with the full sequence.
    /// </summary>
    [Fact]
    public void Disconnects_lose_repeat_and_reorder_nothing()
    {
        Serve();
        var (up, down) = (new List<int>(), new List<int>());
        var sent = 0;
        ServerSession peer = null;
        _server.Opened = session => peer = session;
        _server.Received = (session, _, message) =>
        {
            var request = new PACKET_REQ_CHAT();
            message.Kept!.Extract((int)MessageType.packet_req_chat, request);
            up.Add(int.Parse(request.message));
            session.Send(new PACKET_NTF_ADMIN_NOTE { gm_note = request.message });
        };
        var client = Connect(_server.Port);
        client.ReceivedMessageCallback += (_, message) =>
            down.Add(int.Parse(QuorinMessage.GetMessage<PACKET_NTF_ADMIN_NOTE>(message, MessageType.packet_ntf_admin_note).gm_note));
        Until(() => client.Connected);
        // A fixed seed repeats the same choices in each run, although the timing of the sockets
        // still varies.
        var random = new Random(7);
        for (var cut = 0; cut < 1000; cut++)
        {
            var frames = random.Next(1, 6);
            for (var frame = 0; frame < frames; frame++)
            {
                // Sends 0 to 19 messages in each of 1 to 5 frames, so a cut may meet an idle
                // connection or a full queue.
                for (var burst = random.Next(0, 20); burst > 0; burst--)
                    client.SendMessage(MessageType.packet_req_chat, Numbered(sent++));
                Runtime.Step(1 / 60f);
                // In one of three frames, waits up to 2 milliseconds, so that the cuts hit
                // different stages of sending and receiving.
                if (random.Next(3) == 0)
                    Thread.Sleep(random.Next(3));
            }
            _server.CutAll();
            // Some disconnects happen in the middle of a reconnect.
            if (random.Next(3) > 0)
                Until(() => client.Connected, $"reconnection {cut}, {client.GetTransport()?.state}");
        }
        // Uses "at least" so that a repeated message also ends the wait and then fails the
        // comparison below, instead of running into the time limit.
        Until(() => down.Count >= sent, $"{down.Count} of {sent}");
        // The list belongs to the server's loop, so it is copied there.
        Assert.Equal(Enumerable.Range(0, sent), _loop.Ask(() => up.ToArray()));
        Assert.Equal(Enumerable.Range(0, sent), down);
        // The session was opened once; every reconnect resumed it.
        Assert.Single(_events, "kOpened:36");
    }

    // Invalid greetings of a server, and the error that each must cause.
    [Theory]
    [InlineData("VER:1\nLEN:0\nENC:HELLO!-104\n\n", TransportError.Type.kConnectionTimeout)]
    [InlineData("VER:1\nLE", TransportError.Type.kConnectionTimeout)]
    [InlineData("VER:1\nLEN:0\nENC:HELLO!-101\n\n", TransportError.Type.kDisconnected)]
    [InlineData("VER:1\nLEN:-5\n\n", TransportError.Type.kReceivingFailed)]
    [InlineData("VER:1\nLEN:2000000000\n\n", TransportError.Type.kReceivingFailed)]
    [InlineData("VER:2\nLEN:0\n\n", TransportError.Type.kReceivingFailed)]
    public void A_bad_peer_ends_in_an_error(string greeting, TransportError.Type expected)
    {
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        // Greets each connection with the same text and then stays silent without closing, so the
        // client itself has to find the fault or time out.
        _ = Task.Run(async () =>
        {
            while (true)
            {
                var peer = await listener.AcceptTcpClientAsync();
                await peer.GetStream().WriteAsync(Encoding.ASCII.GetBytes(greeting));
            }
        });
        // Cases that expect a timeout get a short one. The others get 60, so that a timeout can't
        // come before the expected error.
        var isTimeout = expected == TransportError.Type.kConnectionTimeout;
        // There is no server to take a key from, so a made-up one is given: 62 letters and "00"
        // make 64 hex digits, or 32 bytes.
        var client = Connect(
            (ushort)((IPEndPoint)listener.LocalEndpoint).Port,
            Option with
            {
                ConnectionTimeout = isTimeout ? 0.5f : 60,
            },
            new string('a', 62) + "00"
        );
        // A timeout has to stop the transport, while the other errors only have to be raised; with
        // AutoReconnect they may come more than once, so the check looks for the error and not for
        // a single entry.
        Until(() => isTimeout ? _events.Contains("kStopped") : _errors.Contains(expected));
        Assert.Contains(expected, _errors);
        Assert.DoesNotContain(_events, line => line.StartsWith("kOpened"));
        if (isTimeout)
            Assert.False(client.Started);
    }

    [Fact]
    public void A_record_that_cant_be_written_sends_nothing_and_says_so()
    {
        Serve();
        var (received, dropped) = (new List<int>(), 0);
        _server.Received = (_, id, _) => received.Add(id);
        var client = Connect(_server.Port);
        client.DroppedMessageCallback += (_, _) => dropped++;
        // This record can't be written: its required option isn't set, and 0 isn't a valid value for it.
        var message = QuorinMessage.CreateQuoMessage(new PACKET_REQ_REVIVE(), MessageType.packet_req_revive);
        // The failure shows as null and one logged line with the type's name, not as an exception.
        Assert.Null(message);
        Assert.Contains("packet_req_revive", Assert.Single(_lines.Errors).ToString());
        // Sending the null must be counted as one dropped message and leave the session usable.
        client.SendMessage(MessageType.packet_req_revive, message);
        // Messages arrive in order, so when this one is the first the server gets, nothing was
        // sent for the one before it.
        client.SendMessage(MessageType.packet_req_chat, Numbered(1));
        Until(() => _loop.Ask(() => received.Count) > 0);
        Assert.Equal([(int)MessageType.packet_req_chat], received);
        Assert.Equal(1, dropped);
    }

    [Fact]
    public void A_server_that_forgot_the_session_closes_it()
    {
        Serve();
        var client = Connect(_server.Port);
        Until(() => client.Connected);
        // Kept so that the new server can listen on the same port, where the client will try to
        // reconnect.
        var port = _server.Port;
        var secret = Sodium.RandomBytes(32);
        _server.Dispose();
        _server = new WireServer(_loop, secret, port);
        // The new secret comes with another public key. Without this line the client would fail in
        // the encryption and never learn that its session is unknown.
        QuorinEncryptor.public_key = _server.PublicKey;
        Until(() => _events.Contains("kClosed:0"));
        // After the close the client no longer holds the old id.
        Assert.Equal("", client.GetSessionId());
    }

    [Fact]
    public void Nothing_is_sent_without_a_key()
    {
        Serve();
        QuorinEncryptor.public_key = null;
        // Built by hand, because Connect would replace a null key with that of the running server.
        var client = QuorinSession.Create("127.0.0.1", new SessionOption { sessionReliability = true });
        client.TransportErrorCallback += (_, error) => _errors.Add(error.type);
        client.Connect(TransportProtocol.kTcp, QuoEncoding.kProtobuf, _server.Port, Option);
        client.SendMessage(MessageType.packet_req_chat, Numbered(1));
        // Waits for both, since the error may be reported before the session has stopped.
        Until(() => _errors.Count > 0 && !client.Started);
        Assert.Equal(TransportError.Type.kEncryptionFailed, _errors[0]);
    }
}
