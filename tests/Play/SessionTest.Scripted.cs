/*
 * Plays the server's side by hand, so that a test can send the client exact messages, texts or
 * bytes. Most tests hand ScriptedPeer a function that gets the connection's number and what was
 * just heard, null when a connection begins, and returns the replies. Connect, from the other part
 * of the class, makes the client and fills _events and _errors; Until then steps the runtime while
 * a test waits. The datagram and web tests bring their own small servers and create the session
 * directly, so they set the static encryption key and the error handler themselves.
 */
using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using System.Net.WebSockets;
using System.Text.Json.Nodes;

namespace Vandor.Play.Tests;

// Tests of the session with a scripted server: how it handles unusual messages.
public sealed partial class SessionTest
{
    /// <summary>
    /// Sixteen bytes each, 1 to 16 and 100 to 115, so the two ids differ in every byte. Written as
    /// text, the first is the id that Messages_may_travel_as_text spells out.
    /// </summary>
    static readonly byte[] Id = [.. Enumerable.Range(1, 16).Select(n => (byte)n)],
        OtherId = [.. Enumerable.Range(100, 16).Select(n => (byte)n)];

    /// <summary>
    /// The greeting that gives the client its session id. An array can't be a default value, so
    /// null stands for Id.
    /// </summary>
    static QuoMessage Opened(byte[] id = null) => new() { sid = id ?? Id, msgtype = "_session_opened" };

    /// <summary>
    /// Passes no text name, only the numeric type. The scripts rely on this difference: numbered
    /// messages set msgtype2, the protocol's own ones, such as "_ping_s", set msgtype.
    /// </summary>
    static QuoMessage Note(string text) =>
        ScriptedPeer.Say(null, MessageType.packet_ntf_admin_note, new PACKET_NTF_ADMIN_NOTE { gm_note = text });

    /// <summary>
    /// Gives null when the record can't be read, so a handler can still add an entry for such a
    /// message to its list.
    /// </summary>
    static string TextOf(QuoMessage message) =>
        QuorinMessage.GetMessage<PACKET_NTF_ADMIN_NOTE>(message, MessageType.packet_ntf_admin_note)?.gm_note;

    /// <summary>
    /// The first connection opens the session and ends at the first message; the second one greets
    /// with a different id. The client must give up instead of carrying on under that id.
    /// </summary>
    [Fact]
    public void A_session_is_not_resumed_under_another_id()
    {
        // The null inside the array takes the place of a message and ends the connection. On later
        // connections the foreign id and the note go out whatever was heard.
        using var peer = new ScriptedPeer(
            (connection, heard) =>
                connection == 1
                    ? heard == null
                        ? [Opened()]
                        : [null]
                    : [new QuoMessage { sid = OtherId, ack = 1 }, Note("for somebody else")]
        );
        var heard = new List<string>();
        var client = Connect(peer.Port);
        client.ReceivedMessageCallback += (_, message) => heard.Add(TextOf(message));
        Until(() => client.Connected);
        // This message is what makes the script end the first connection.
        client.SendMessage(MessageType.packet_req_chat, Numbered(1));
        Until(() => !client.Started, "giving up");
        Assert.Contains(TransportError.Type.kDisconnected, _errors);
        // The note came right behind the foreign id, so an empty list shows that nothing after the
        // id was delivered.
        Assert.Empty(heard);
    }

    [Fact]
    public void Pings_are_answered_and_a_silent_server_is_disconnected()
    {
        // Echoes the client's own pings on the first connection only. The server's ping goes out
        // with the greeting, so its answer can be checked without any other traffic.
        using var peer = new ScriptedPeer(
            (connection, heard) =>
                heard switch
                {
                    null =>
                    [
                        Opened(),
                        ScriptedPeer.Say("_ping_s", MessageType.cs_ping, new QuoPingMessage { timestamp = 77, data = [1, 2] }),
                    ],
                    { msgtype: "_ping_c" } when connection == 1 => [heard],
                    _ => [],
                }
        );
        // The timeout is five intervals long, which is why the test waits for six echoed pings
        // before it concludes that the echoes keep the connection alive.
        var client = Connect(peer.Port, Option with { EnablePing = true, PingIntervalSeconds = 1, PingTimeoutSeconds = 5 });
        Until(() => peer.Heard.Any(message => message.msgtype == "_ping_s"));
        var answer = peer.Heard.First(message => message.msgtype == "_ping_s");
        var ping = QuorinMessage.GetMessage<QuoPingMessage>(answer, MessageType.cs_ping);
        // The answer must bring back the timestamp and the data unchanged, and carry no sequence
        // number: pings stand outside the numbered messages that are repeated after a reconnect.
        Assert.Equal((77, false), (ping.timestamp, answer.seqSpecified));
        Assert.Equal([1, 2], ping.data);
        // Answered pings keep the connection open beyond the timeout.
        Until(() => peer.Heard.Count(message => message.msgtype == "_ping_c") >= 6);
        // Must be checked before the silent server is used, because both clients write to the same
        // _errors and _events.
        Assert.Empty(_errors);

        // Opens a session and then answers nothing, so the client's pings run into the timeout of
        // 1.5.
        using var silent = new ScriptedPeer((_, heard) => heard == null ? [Opened(OtherId)] : []);
        Connect(silent.Port, Option with { EnablePing = true, PingIntervalSeconds = 1, PingTimeoutSeconds = 1.5f });
        Until(() => _errors.Contains(TransportError.Type.kDisconnected));
        // Option has AutoReconnect set and the copy made by "with" keeps it, so the timeout leads
        // to a new attempt and not straight to the end.
        Assert.Contains("kReconnecting", _events);
    }

    /// <summary>
    /// The server that a redirect leads to. It opens a session under its own id and confirms the
    /// token message with an empty one of the same type; other messages get no reply but can still
    /// be found in Heard.
    /// </summary>
    static ScriptedPeer NextServer() =>
        new(
            (_, heard) =>
                heard switch
                {
                    null => [Opened(OtherId)],
                    { msgtype: "_cs_redirect_connect" } =>
                    [
                        ScriptedPeer.Say("_cs_redirect_connect", MessageType._cs_redirect_connect, new QuoRedirectConnectMessage()),
                    ],
                    _ => [],
                }
        );

    /// <summary>
    /// One message goes to the first server and causes the redirect, a second is sent while the
    /// redirect runs. The new server must get the token and the second message, but not the first
    /// one again.
    /// </summary>
    [Fact]
    public void A_redirect_takes_the_session_and_what_was_sent_meanwhile_along()
    {
        // Has to exist before the redirect is put together, since its port goes into the message.
        using var next = NextServer();
        var redirect = new QuoRedirectMessage
        {
            host = "127.0.0.1",
            token = "let me in",
            flavor = "game",
        };
        redirect.ports.Add(
            new QuoRedirectMessage.ServerPort
            {
                port = next.Port,
                protocol = QuoRedirectMessage.Protocol.PROTO_TCP,
                encoding = QuoRedirectMessage.Encoding.ENCODING_PROTOBUF,
            }
        );
        // Only the chat request causes the redirect. Other messages, such as bare acknowledgments,
        // get no reply and so can't start a second one.
        using var first = new ScriptedPeer(
            (_, heard) =>
                heard == null ? [Opened()]
                : heard.msgtype2 == (int)MessageType.packet_req_chat
                    ? [ScriptedPeer.Say("_sc_redirect", MessageType._sc_redirect, redirect)]
                : []
        );

        // Options given here replace the default ones of Connect as a whole, so sessionReliability
        // has to be repeated next to the redirect queue.
        var client = Connect(first.Port, session_option: new SessionOption { sessionReliability = true, useRedirectQueue = true });
        client.SessionEventCallback += (type, _) =>
        {
            // Sent from inside the event, when the old connection is being left and the new one
            // isn't ready, so the message has to wait in the queue. Its type differs from the
            // first message's, which lets the checks below tell the two apart.
            if (type == SessionEventType.kRedirectStarted)
                client.SendMessage(MessageType.packet_req_char_list, Numbered(2));
        };
        Until(() => client.Connected);
        client.SendMessage(MessageType.packet_req_chat, Numbered(1));
        Until(() => _events.Any(line => line.StartsWith("kRedirectSucceeded")), string.Join(' ', _events));
        // The success of the redirect doesn't prove that the queued message has arrived, so this
        // is a wait of its own.
        Until(() => next.Heard.Any(message => message.msgtype2Specified));
        var token = next.Heard.First(message => message.msgtypeSpecified);
        Assert.Equal("let me in", QuorinMessage.GetMessage<QuoRedirectConnectMessage>(token, MessageType._cs_redirect_connect).token);
        // The first numbered message here is the one from the queue. Had the chat request been
        // repeated to the new server, it would show up first and fail the check.
        Assert.Equal((int)MessageType.packet_req_char_list, next.Heard.First(message => message.msgtype2Specified).msgtype2);
        Assert.Empty(_errors);
    }

    /// <summary>
    /// Tests both directions with texts of one repeated letter: 1000 letters go up and 5000 come
    /// down, with the same compression set on the client and on the peer.
    /// </summary>
    [Theory, InlineData(QuoCompressionType.kDeflate), InlineData(QuoCompressionType.kZstd)]
    public void Long_messages_travel_compressed(QuoCompressionType type)
    {
        using var peer = new ScriptedPeer(
            (_, heard) =>
                heard == null ? [Opened()]
                : heard.msgtype2Specified ? [Note(new string('b', 5000))]
                : [],
            type
        );
        var heard = new List<string>();
        var client = Connect(peer.Port, Option with { CompressionType = type });
        client.ReceivedMessageCallback += (_, message) => heard.Add(TextOf(message));
        client.SendMessage(
            MessageType.packet_req_chat,
            QuorinMessage.CreateQuoMessage(new PACKET_REQ_CHAT { message = new string('a', 1000) }, MessageType.packet_req_chat)
        );
        Until(() => heard.Count > 0);
        Assert.Equal([new string('b', 5000)], heard);
        // A thousand equal letters compress to far fewer bytes than 1000, so this range fits the
        // length before compression: the letters and at most 100 bytes around them. Assert.Single
        // also demands that just one message came compressed.
        Assert.InRange(Assert.Single(peer.Sizes), 1000, 1100);
    }

    // A handler that throws costs one message. A message that can't be decoded costs the connection, and the second time the session.
    [Fact]
    public void Errors_are_limited_to_their_message_or_connection()
    {
        // The script and the test share these three variables: the test sets "broken" to change
        // the replies, and the script reports the latest connection and keeps the number to
        // acknowledge.
        var broken = false;
        var connections = 0;
        uint next = 0;
        using var peer = new ScriptedPeer(
            (connection, heard) =>
            {
                connections = connection;
                // Has to come before the check of "broken", so that the second connection is
                // greeted as well before the session is resumed.
                if (heard == null)
                    return [Opened()];
                // An acknowledgment names the next number that is expected, not the last one
                // heard: after a message with number 41 it is 42.
                if (heard.seqSpecified)
                    next = heard.seq + 1;
                // Resumes the session, and sends the same invalid message again.
                if (broken)
                    return [new QuoMessage { sid = Id, ack = next }, new QuoMessage { msgtype2 = 1, seq = 9999 }];
                // Just a message with a numeric type brings the notes. Replying to the client's
                // other messages would bring more than three.
                return heard.msgtype2Specified ? [Note("one"), Note("two"), Note("three")] : [];
            }
        );
        var heard = new List<string>();
        var client = Connect(peer.Port);
        client.ReceivedMessageCallback += (_, message) =>
        {
            // Adds the text before it throws, so the second note is in the list too. The third one
            // shows that delivery goes on after the exception.
            heard.Add(TextOf(message));
            if (heard.Count == 2)
                throw new InvalidOperationException("a handler's mistake");
        };
        client.SendMessage(MessageType.packet_req_chat, Numbered(1));
        Until(() => heard.Count == 3);
        Assert.Equal(["one", "two", "three"], heard);
        // The exception ends up in the log and not among the transport errors, which stay empty.
        Assert.Contains(_lines.Errors, line => line.ToString().Contains("a handler's mistake"));
        Assert.Empty(_errors);

        // Set only after the three notes have been checked, because the script reads it at each
        // message it hears.
        broken = true;
        client.SendMessage(MessageType.packet_req_chat, Numbered(2));
        Until(() => !client.Started, "giving up");
        // No further note was delivered, and there were two connections: the first invalid message
        // cost one connection, the second one the session.
        Assert.Equal((3, 2), (heard.Count, connections));
    }

    /// <summary>
    /// Waits for two types of message. The note arrives, which clears its timeout; the other type
    /// is never sent by this peer, so its timeout must fire.
    /// </summary>
    [Fact]
    public void Response_timeouts_fire_once()
    {
        using var peer = new ScriptedPeer(
            (_, heard) =>
                heard == null ? [Opened()]
                : heard.msgtype2Specified ? [Note("in time")]
                : []
        );
        var (heard, late) = (0, new List<int>());
        var client = Connect(peer.Port);
        client.ReceivedMessageCallback += (_, _) => heard++;
        client.ResponseTimeoutIntCallback += late.Add;
        Until(() => client.Connected);
        Assert.True(client.SetResponseTimeout(MessageType.packet_ntf_admin_note, 30));
        // A second timeout for the same type is refused while the first one is still pending; the
        // 30 set before stays in force.
        Assert.False(client.SetResponseTimeout(MessageType.packet_ntf_admin_note, 9));
        Assert.True(client.SetResponseTimeout(MessageType.packet_ack_char_list, 0.5f));
        client.SendMessage(MessageType.packet_req_chat, Numbered(1));
        // Needs both conditions: the timeout may fire before or after the note arrives, and the
        // checks below depend on both.
        Until(() => late.Count > 0 && heard > 0);
        Assert.Equal([(int)MessageType.packet_ack_char_list], late);
        // False means that there was nothing left to remove: the arrival of the note had already
        // taken the timeout away.
        Assert.False(client.RemoveResponseTimeout(MessageType.packet_ntf_admin_note));
    }

    // A record that can't be read costs only itself, an invalid JSON text the connection. Then the session moves to a server that uses
    // binary messages.
    [Fact]
    public void Messages_may_travel_as_text()
    {
        const string Mine = "01020304-0506-0708-090a-0b0c0d0e0f10";
        using var next = NextServer();
        // The script adds to this queue while the test searches it, hence a concurrent collection.
        var said = new ConcurrentQueue<JsonNode>();
        using var peer = new ScriptedPeer(
            (connection, text) =>
            {
                if (text == null)
                    return [$$"""{"_sid":"{{Mine}}","_msgtype":"_session_opened"}"""];
                var heard = JsonNode.Parse(text);
                said.Enqueue(heard);
                // On the second connection, a message without a type is the client's wish to
                // resume. The reply acknowledges the first numbered request, so if that had number
                // 9, _ack is 10 and the client has no reason to repeat it.
                if (connection == 2 && heard["_msgtype"] == null)
                    return [$$"""{"_sid":"{{Mine}}","_ack":{{(uint)said.First(past => past["_seq"] != null)["_seq"] + 1}}}"""];
                // A message without a "message" field gives null and falls to the empty reply.
                // Request "1" brings a ping, a good note, one whose field has the wrong kind of
                // value, another good one, and last a text that breaks off. Request "2" brings the
                // redirect, whose number 8 continues after 7 although the connection is a new one.
                return (string)heard["message"] switch
                {
                    "1" =>
                    [
                        """{"_msgtype":"_ping_s","timestamp":77,"data":"AQI="}""",
                        """{"_msgtype":"packet_ntf_admin_note","_seq":5,"gm_note":"für \"uns\""}""",
                        """{"_msgtype":"packet_ntf_admin_note","_seq":6,"gm_note":[7]}""",
                        """{"_msgtype":"packet_ntf_admin_note","_seq":7,"gm_note":"after"}""",
                        """{"_msgtype":""",
                    ],
                    "2" =>
                    [
                        $$"""
                            {"_msgtype":"_sc_redirect","_seq":8,"host":"127.0.0.1","token":"let me in","flavor":"",
                            "ports":[{"protocol":1,"encoding":2,"port":{{next.Port}}}]}
                            """,
                    ],
                    _ => [],
                };
            }
        );
        var heard = new List<string>();
        Type unread = null;
        // Reports the type of the record that couldn't be read, which is how the test sees that
        // the note with the number 6 failed.
        QuorinMessage.ParsingErrorCallback += type => unread = type;
        var client = Connect(peer.Port, encoding: QuoEncoding.kJson);
        client.ReceivedMessageCallback += (_, message) => heard.Add(TextOf(message));
        client.SendMessage(MessageType.packet_req_chat, Numbered(1));
        // The text that breaks off ends the first connection and the client reconnects by itself,
        // so "kStarted" comes twice.
        Until(() => _events.Count(line => line == "kStarted") == 2, "a second connection");
        // The null in the middle comes from TextOf: the unreadable note still reaches the handler,
        // and the one after it is read as usual.
        Assert.Equal(["für \"uns\"", null, "after"], heard);
        Assert.Equal(typeof(PACKET_NTF_ADMIN_NOTE), unread);
        Assert.Equal([TransportError.Type.kDeserializeFailed], _errors);
        Until(() => said.Any(message => (string)message["_msgtype"] == "_ping_s"), "the answer to a ping");

        client.SendMessage(MessageType.packet_req_chat, Numbered(2));
        Until(() => _events.Any(line => line.StartsWith("kRedirectSucceeded")), string.Join(' ', _events));
        var requests = said.Where(message => message["message"] != null).ToArray();
        // Each request was heard once and in order, so the acknowledgment kept "1" from being sent
        // again after the reconnect.
        Assert.Equal(["1", "2"], requests.Select(request => (string)request["message"]));
        // In JSON a numeric type travels as text, "_int#" followed by the number, and each request
        // names the session that the server opened.
        Assert.All(
            requests,
            request =>
                Assert.Equal((Mine, $"_int#{(int)MessageType.packet_req_chat}"), ((string)request["_sid"], (string)request["_msgtype"]))
        );
        var answer = said.First(message => (string)message["_msgtype"] == "_ping_s");
        Assert.Equal((77, "AQI="), ((int)answer["timestamp"], (string)answer["data"]));
        // The redirect has already been reported as a success, so this reads what the new server
        // heard without another wait.
        Assert.Equal(
            "let me in",
            QuorinMessage.GetMessage<QuoRedirectConnectMessage>(next.Heard.First(), MessageType._cs_redirect_connect).token
        );
        // Still only the error from the broken text: neither the unreadable record nor the
        // redirect added one.
        Assert.Single(_errors);
    }

    [Fact]
    public void Messages_of_another_session_are_ignored()
    {
        using var peer = new ScriptedPeer(
            (_, heard) =>
            {
                if (heard == null)
                    return [Opened()];
                // Keeps the two notes from being sent again in reply to messages that aren't
                // requests.
                if (!heard.msgtype2Specified)
                    return [];
                // The stray note comes first and has numbers far from the client's own. If the
                // client used them before it compared the ids, 5555 could upset the order of what
                // it receives and 7777 could acknowledge messages it never sent.
                var (stray, mine) = (Note("for somebody else"), Note("mine"));
                (stray.sid, stray.seq, stray.ack) = (OtherId, 5555, 7777);
                return [stray, mine];
            }
        );
        var heard = new List<string>();
        var client = Connect(peer.Port);
        client.ReceivedMessageCallback += (_, message) => heard.Add(TextOf(message));
        client.SendMessage(MessageType.packet_req_chat, Numbered(1));
        Until(() => heard.Count > 0);
        Assert.Equal(["mine"], heard);
        Assert.Empty(_errors);
    }

    /// <summary>
    /// Sends two redirects that can't be followed, one after the other. Each is followed by a note,
    /// whose arrival shows that the session goes on.
    /// </summary>
    [Fact]
    public void A_redirect_to_nowhere_is_refused()
    {
        var redirect = new QuoRedirectMessage { host = "127.0.0.1", token = "let me in" };
        // The first redirect has two entries that are the same in protocol, encoding and port.
        foreach (var port in new[] { 3, 3 })
            redirect.ports.Add(
                new QuoRedirectMessage.ServerPort
                {
                    port = port,
                    protocol = QuoRedirectMessage.Protocol.PROTO_TCP,
                    encoding = QuoRedirectMessage.Encoding.ENCODING_PROTOBUF,
                }
            );
        // The script holds the same redirect object that the test edits below, so the second reply
        // carries the changed ports.
        using var peer = new ScriptedPeer(
            (_, heard) =>
                heard == null ? [Opened()]
                : heard.msgtype2Specified ? [ScriptedPeer.Say("_sc_redirect", MessageType._sc_redirect, redirect), Note("still here")]
                : []
        );
        var heard = new List<string>();
        var client = Connect(peer.Port);
        client.ReceivedMessageCallback += (_, message) => heard.Add(TextOf(message));
        client.SendMessage(MessageType.packet_req_chat, Numbered(1));
        // The first reply must be through before the object is changed, since the script builds
        // its message from it.
        Until(() => heard.Count > 0);
        redirect.ports.RemoveAt(1);
        // The second redirect has a single entry whose port is above 65535, the highest there is.
        redirect.ports[0].port = 70000;
        client.SendMessage(MessageType.packet_req_chat, Numbered(2));
        Until(() => heard.Count > 1);
        // Covers all events whose names begin this way: the redirects aren't even reported as
        // started.
        Assert.DoesNotContain(_events, line => line.StartsWith("kRedirect"));
    }

    [Fact]
    public void Datagrams_are_independent_of_each_other()
    {
        // Port 0 lets the system pick a free one, which is read back from the socket when the
        // session connects.
        using var socket = new UdpClient(new IPEndPoint(IPAddress.Loopback, 0));
        // Waits for the client's first datagram, because only that tells the address to send to.
        // Then four datagrams go out: the greeting, a long note, rubbish and a short note.
        var serving = Task.Run(async () =>
        {
            var asked = await socket.ReceiveAsync();
            foreach (var message in new[] { Opened(), Note(new string('b', 40000)), null, Note("after") })
            {
                // A new buffer for each message, so each datagram holds one complete frame and
                // nothing of the one before.
                var frame = new FrameBuffer();
                if (message != null)
                    frame.Add(message.ToBytes());
                // The null in the list stands for the rubbish, which has the look of a header but
                // a length that isn't a number.
                var bytes = message == null ? "LEN:x\n\nrubbish"u8.ToArray() : frame.Written.ToArray();
                await socket.SendAsync(bytes, asked.RemoteEndPoint);
            }
        });
        // The key is static and this test doesn't go through Connect, so it clears what an earlier
        // test may have left.
        QuorinEncryptor.public_key = null;
        var session = QuorinSession.Create("127.0.0.1", new SessionOption());
        session.TransportErrorCallback += (_, error) => _errors.Add(error.type);
        var heard = new List<string>();
        session.ReceivedMessageCallback += (_, message) => heard.Add(TextOf(message));
        session.Connect(
            TransportProtocol.kUdp,
            QuoEncoding.kProtobuf,
            (ushort)((IPEndPoint)socket.Client.LocalEndPoint).Port,
            new TransportOption()
        );
        // Without this message the server would never learn the client's address and would send
        // nothing.
        session.SendMessage(MessageType.packet_req_chat, Numbered(1), TransportProtocol.kUdp);
        Until(() => heard.Count == 2, "both notes");
        // The long note and "after", with its 5 letters. The rubbish between them neither stopped
        // the second one nor, as the next check shows, raised an error.
        Assert.Equal([40000, 5], heard.Select(text => text.Length));
        Assert.Empty(_errors);
        // An exception inside the task would otherwise go unnoticed.
        Assert.True(serving.IsCompletedSuccessfully);
    }

    /// <summary>Over HTTP there is one answer for each request; over a web socket both sides send when they want, and the server begins.
    /// "end" ends the connection.</summary>
    [Theory]
    [InlineData(TransportProtocol.kHttp, TransportError.Type.kReceivingFailed, false)]
    [InlineData(TransportProtocol.kHttp, TransportError.Type.kReceivingFailed, true)]
    [InlineData(TransportProtocol.kWebsocket, null, false)]
    public void A_session_works_over_http_and_web_sockets(TransportProtocol protocol, TransportError.Type? end, bool byEngine)
    {
        // HttpListener needs a definite port in its prefix, so this listener only finds a free one
        // and is stopped before the web server takes it.
        using var probe = new TcpListener(IPAddress.Loopback, 0);
        probe.Start();
        var port = ((IPEndPoint)probe.LocalEndpoint).Port;
        probe.Stop();
        using var web = new HttpListener { Prefixes = { $"http://127.0.0.1:{port}/" } };
        web.Start();
        // Not awaited, because the loop has no end of its own; it lasts until the listener is
        // disposed.
        _ = ServeWeb(web);
        QuorinEncryptor.public_key = null;
        var session = QuorinSession.Create("127.0.0.1", new SessionOption());
        session.TransportErrorCallback += (_, error) => _errors.Add(error.type);
        var heard = new List<string>();
        session.ReceivedMessageCallback += (_, message) => heard.Add(TextOf(message));
        // With byEngine set, the same HTTP exchange runs through the UseWWW option; otherwise the
        // session gets no transport option.
        session.Connect(protocol, QuoEncoding.kProtobuf, (ushort)port, byEngine ? new HttpTransportOption { UseWWW = true } : null);
        Until(() => session.Connected, "the session");
        // Sent without waiting for answers, so the order checked below has to hold with several
        // requests under way.
        foreach (var number in new[] { 1, 2, 3 })
            session.SendMessage(MessageType.packet_req_chat, Numbered(number), protocol);
        Until(() => heard.Count == 3, "three answers");
        Assert.Equal(["1!", "2!", "3!"], heard);
        // The text "-1" makes the server's Answer return null, which becomes status 500 over HTTP
        // and a normal close over a web socket.
        session.SendMessage(MessageType.packet_req_chat, Numbered(-1), protocol);
        Until(() => !session.Started, "the end");
        // A null in the test data means that no error may come: a web socket that is closed
        // normally ends the session without one.
        Assert.Equal(end is { } error ? [error] : [], _errors);
    }

    /// <summary>
    /// Serves one request at a time: while a web socket is open, no other request is accepted.
    /// </summary>
    static async Task ServeWeb(HttpListener web)
    {
        // Shared by both protocols. An empty body asks for the session and gets the greeting, "-1"
        // gives null to end the connection, and other texts come back with "!" added.
        static QuoMessage Answer(ReadOnlySpan<byte> body)
        {
            if (body.IsEmpty)
                return Opened();
            var message = new QuoMessage();
            var reader = new WireReader(body.ToArray());
            message.Read(ref reader);
            var said = QuorinMessage.GetMessage<PACKET_REQ_CHAT>(message, MessageType.packet_req_chat).message;
            return said == "-1" ? null : Note(said + "!");
        }
        while (true)
        {
            var request = await web.GetContextAsync();
            if (!request.Request.IsWebSocketRequest)
            {
                using var body = new MemoryStream();
                await request.Request.InputStream.CopyToAsync(body);
                if (Answer(body.ToArray()) is { } answer)
                    request.Response.OutputStream.Write(answer.ToBytes());
                else
                    request.Response.StatusCode = 500;
                // Completes the response; until then the client would go on waiting for it.
                request.Response.Close();
                continue;
            }
            var socket = (await request.AcceptWebSocketAsync(null)).WebSocket;
            // Both live as long as the socket. The reader has to, because a frame may arrive in
            // pieces over several receives.
            var (sending, reader) = (new FrameBuffer(), new FrameReader("web"));
            // The server speaks first on a web socket, so its offer goes out before anything is
            // read.
            sending.AddOffer("");
            await socket.SendAsync(sending.Written, WebSocketMessageType.Binary, true, default);
            while (socket.State == WebSocketState.Open)
            {
                // The bytes are received straight into the reader's free space, and Received tells
                // it how many there are. One receive may complete no frame, one or several, hence
                // the inner loop.
                reader.Received((await socket.ReceiveAsync(reader.Free, default)).Count);
                while (reader.Next(out var frame))
                {
                    sending.Clear();
                    if (Answer(frame.Body) is { } answer)
                        sending.Add(answer.ToBytes());
                    else
                        await socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, "", default);
                    // After a close the buffer is empty, and nothing may be sent once the output
                    // is closed. The socket is then no longer open, which ends the outer loop.
                    if (sending.Length > 0)
                        await socket.SendAsync(sending.Written, WebSocketMessageType.Binary, true, default);
                }
            }
        }
    }
}
