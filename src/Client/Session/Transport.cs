/*
 * Drives one session over a replaceable connection. Start calls onStart, which makes a connection
 * and runs its reading loop; that loop decrypts frames into the connection's Received queue, and
 * Update moves the state on, handles the queue in Decode and Receive, runs queued events and
 * timers, and starts a writer if something is waiting. Worker threads pass their errors back
 * through event_, so closing and reconnecting happen within Update. Code that outlives a
 * connection compares its own reference with connection_ and gives up if they differ. What the
 * senders share is guarded by sending_lock_.
 */
namespace Vandor.Client.Session;

/// <summary>Sends and receives the messages of a session. After a disconnect it opens a new connection. Reading and writing run on worker
/// threads; <see cref="Update"/> handles the results on the main thread. Messages can be sent from any thread.</summary>
public abstract partial class Transport(TransportProtocol protocol, string label, HostAddr address, TransportOption option)
{
    /// <summary>
    /// The order matters: Connected and Update compare states with &gt;=. A reliable session that
    /// resumes passes through kWaitForAck before kStandby; SetEstablish then leads to kEstablished.
    /// </summary>
    public enum State
    {
        kUnknown,
        kConnecting,
        kHandshaking,
        kConnected,
        kWaitForAck,
        kStandby,
        kEstablished,
    }

    /// <summary>
    /// Kept apart from State, because reconnecting lasts through several attempts, each of which
    /// sets State to kConnecting again. onAutoReconnect restarts its waits only when this isn't
    /// kReconnecting yet.
    /// </summary>
    enum ConnectState
    {
        kUnknown,
        kReconnecting,
        kConnected,
    }

    /// <summary>
    /// May be null. Messages are then sent uncompressed, and a compressed one that arrives becomes
    /// a fault.
    /// </summary>
    readonly QuorinCompressor compressor_ = option.CreateCompressor?.Invoke() ?? QuorinCompressor.Create(option.CompressionType);
    /// <summary>
    /// Work for the main thread, queued by the worker threads or put off until the current call has
    /// ended.
    /// </summary>
    readonly PostEventList event_ = new();
    readonly QuorinTimerList timer_ = new();
    readonly SessionId session_id_ = new();

    volatile State state_;
    ConnectState cstate_;
    /// <summary>
    /// Null between two attempts. It also tells whether a worker thread or a queued event still
    /// belongs to the current connection.
    /// </summary>
    volatile Connection connection_;
    byte[] encryption_pub_key_;
    bool is_paused_;
    float exponential_time_;
    /// <summary>
    /// last_seq_ is the number of the last message received and counts only once first_seq_ is
    /// false. An acknowledgement names the next number expected: after message 41, sent_ack_
    /// becomes 42 when the acknowledgement goes out.
    /// </summary>
    uint last_seq_,
        sent_ack_;
    bool first_seq_ = true;

    // Sequence number at the last decoding failure. If the same message fails twice, a new connection won't help.
    long failed_seq_ = -1;

    // These fields are protected by sending_lock_.
    readonly object sending_lock_ = new();
    /// <summary>
    /// first_ holds what a new connection sends before anything else, such as keys and the resume
    /// message. own_ holds acknowledgements and pings, which get no sequence number.
    /// </summary>
    readonly List<QuorinMessage> first_ = [],
        own_ = [];
    /// <summary>
    /// Messages from before the session was established. SetEstablish encodes them in order, so
    /// they get their numbers only then.
    /// </summary>
    readonly Queue<QuorinMessage> unsent_queue_ = new();
    readonly Outbox outbox_ = new();
    readonly WireWriter encoder_ = new();
    /// <summary>
    /// While is_writing_ is true no second writer starts, which keeps the messages in order on the
    /// connection.
    /// </summary>
    bool is_writing_,
        first_sending_ = true,
        session_id_has_been_sent_;
    /// <summary>
    /// Last number given out. It gets a random start with a new session id, goes on counting after
    /// a reconnect and may wrap around.
    /// </summary>
    uint seq_;

    QuorinPingTimer ping_timer_;

    public event Action<Transport, TransportEventType> EventCallback;
    public event Action<Transport, TransportError> ErrorCallback;

    /// <summary>Raised for each message that isn't the transport's own, with its type name or QuorinMessage.Number.</summary>
    public event Action<Transport, string, QuoMessage> ReceivedCallback;

    public TransportProtocol protocol { get; } = protocol;
    public string str_protocol { get; } = label;
    public HostAddr address { get; } = address;
    public TransportOption option { get; } = option;
    public State state => state_;
    public int PingTime { get; private set; }
    public TransportError LastError { get; private set; } = TransportError.None;

    public QuoEncoding encoding { get; init; }
    public bool IsReliable { get; init; }
    public bool sendSessionIdOnlyOnce { get; set; }
    public float delayedAckInterval { get; set; }
    /// <summary>
    /// Takes effect with the next connection, because onStart passes the key to a new encryptor.
    /// </summary>
    public string encryptionPublicKey
    {
        set => encryption_pub_key_ = Sodium.UnHexifyKey(value);
    }
    public bool allowPlainText { private get; set; }

    /// <summary>Set while the session moves to another server. A failure then ends the connection.</summary>
    public bool IsRedirecting { get; set; }

    public bool IsStopped => state_ == State.kUnknown;
    public bool IsStandby => state_ == State.kStandby;
    public bool IsEstablished => state_ == State.kEstablished;
    /// <summary>
    /// Also true in kStandby: the connection is open then, but the session isn't established yet.
    /// </summary>
    public bool Connecting => state_ is not State.kUnknown and not State.kEstablished;
    public bool Reconnecting => cstate_ == ConnectState.kReconnecting;
    /// <summary>
    /// Both parts are needed. After a disconnect state_ keeps its old value until the next attempt,
    /// while connection_ is already null.
    /// </summary>
    public bool Connected => connection_ is { IsOpen: true } && state_ >= State.kConnected;
    /// <summary>
    /// A running write counts too, because Take removes messages from the lists before they reach
    /// the socket.
    /// </summary>
    public bool HasUnsentMessages
    {
        get
        {
            lock (sending_lock_)
                return is_writing_ || HasSomethingToSend;
        }
    }
    public bool HasUnconfirmedMessages
    {
        get
        {
            lock (sending_lock_)
                return outbox_.Oldest is not null;
        }
    }
    /// <summary>
    /// Reads the lists without locking, so the caller must hold sending_lock_.
    /// </summary>
    bool HasSomethingToSend => first_.Count > 0 || own_.Count > 0 || outbox_.HasUnsent;
    public bool InProcess => state_ == State.kConnecting || protocol == TransportProtocol.kTcp && Connected && HasUnsentMessages;

    TcpTransportOption Tcp => option as TcpTransportOption;
    bool AutoReconnect => Tcp is { AutoReconnect: true } && !IsRedirecting;
    /// <summary>
    /// Reliable sessions need numbers because acknowledgements refer to them; without reliability
    /// the option decides.
    /// </summary>
    bool IsNumbering => IsReliable || option.SequenceValidation;

    /// <summary>
    /// Called for each attempt. It must return a new object, because the old one has been disposed
    /// and late work is recognised by comparing references.
    /// </summary>
    protected abstract Connection MakeConnection();

    // ---- Start and stop

    public void Start()
    {
        if (state_ != State.kUnknown)
            return;
        setConnectionTimeout();
        onStart();
    }

    /// <summary>
    /// Runs for the first attempt and again from the reconnect timer, so it doesn't check the
    /// state.
    /// </summary>
    void onStart()
    {
        // Keys and resume messages left from the last attempt belong to that connection; the new
        // one queues its own.
        lock (sending_lock_)
            first_.Clear();
        LastError = TransportError.None;
        state_ = State.kConnecting;
        try
        {
            var connection = MakeConnection();
            connection.encryptor_ = new QuorinEncryptor(encryption_pub_key_, allowPlainText);
            if (option.Encryption != EncryptionType.kDefaultEncryption)
                connection.encryptor_.setEncryption(option.Encryption);
            // Must be set before the reading loop starts, because reports from a connection that
            // isn't the current one are ignored.
            connection_ = connection;
            // Counts as work until the connection is open or has failed.
            Background.Add(1);
            _ = Background.Serve(() => Run(connection));
        }
        catch (Exception error)
        {
            onFailure(new(TransportError.Type.kStartingFailed, $"[{str_protocol}] Failure in Start: {error.Message}"));
        }
    }

    /// <summary>Handles the messages that have arrived, then closes the connection.</summary>
    public void Stop()
    {
        if (state_ == State.kUnknown)
            return;
        // Read before the state changes, because Connected depends on it.
        var wasConnected = Connected;
        // Set before Decode, so that an unreadable message doesn't start a reconnect now and a
        // handler that calls Stop returns at once.
        state_ = State.kUnknown;
        cstate_ = ConnectState.kUnknown;
        if (wasConnected)
            Decode();
        event_.Clear();
        // Also drops a waiting reconnect timer, which would otherwise open a connection after the
        // stop.
        timer_.Clear();
        exponential_time_ = 0;
        onClose();
        EventCallback?.Invoke(this, TransportEventType.kStopped);
    }

    void onClose()
    {
        stopPingTimer();
        var old = connection_;
        // Cleared before Dispose, so that errors which the closing causes in the reading and
        // writing loops are ignored as those of an old connection.
        connection_ = null;
        old?.Dispose();
        lock (sending_lock_)
        {
            // Lets the next connection start its own writer. An old writer sees that connection_
            // has changed and returns without touching the flag.
            is_writing_ = session_id_has_been_sent_ = false;
            // A reliable session keeps its encoded messages to send them again after the
            // reconnect. Otherwise they are dropped, but unsent_queue_ stays in both cases.
            if (IsReliable)
                return;
            own_.Clear();
            outbox_.Clear();
        }
    }

    // ---- Reading thread

    async Task Run(Connection connection)
    {
        var failure = (Type: TransportError.Type.kStartingFailed, Text: "Failure in startCb: ");
        // Balances the Background.Add(1) in onStart exactly once: after a successful Open it
        // becomes 0 and the finally block subtracts nothing; if Open fails, the finally block
        // subtracts the 1.
        var isOpening = 1;
        try
        {
            await connection.Open().ConfigureAwait(false);
            connection.IsOpen = true;
            Background.Add(-isOpening);
            isOpening = 0;
            failure = (TransportError.Type.kReceivingFailed, "Failure in receiveBytesCb: ");
            var reader = new FrameReader(str_protocol);
            while (true)
            {
                var count = await connection.Read(reader.FreeFor(connection.LongestRead)).ConfigureAwait(false);
                if (count < 1)
                    break;
                reader.Received(count);
                try
                {
                    // One read can bring several frames or only a part of one, so the reader is
                    // kept across reads.
                    while (reader.Next(out var frame))
                        connection.Received.Enqueue(Read(connection, frame));
                }
                catch (FrameException error) when (protocol == TransportProtocol.kUdp)
                {
                    Log.Warning($"[{str_protocol}] A datagram was skipped: {error.Message}");
                }
                // A datagram doesn't continue in the next one, so leftover bytes must not be
                // joined with it.
                if (protocol == TransportProtocol.kUdp)
                    reader.Clear();
                connection.Line?.Took(count);
            }
            // An expected end stops the transport without an error and without a reconnect.
            if (connection.EndedWell)
            {
                event_.Add(() =>
                {
                    if (connection == connection_)
                        Stop();
                });
                return;
            }
            Report(
                connection,
                new(TransportError.Type.kDisconnected, $"{str_protocol} can't receive messages. Maybe the socket is closed.")
            );
        }
        catch (Exception error)
        {
            Report(connection, new(failure.Type, $"[{str_protocol}] {failure.Text}{error.Message}"));
        }
        finally
        {
            connection.Line?.Stops();
            Background.Add(-isOpening);
        }
    }

    // Decrypt here, because that takes longer than handling most messages on the main thread.
    Arrival Read(Connection connection, Frame frame)
    {
        // An empty frame gives an arrival with neither block nor fault. Handshake uses it; in
        // other states Decode passes over it.
        if (frame.Length == 0)
            return new(frame.Encryption);
        // Returned as a fault instead of thrown, so that the messages queued before it are handled
        // first and the main thread deals with the error in its turn.
        if (!connection.encryptor_.decryptMessage(frame.Body, frame.Encryption))
            return new(frame.Encryption, Fault: $"A message with encryption '{frame.Encryption}' can't be read.");
        if (frame.UncompressedSize == 0)
            return new(frame.Encryption, frame.Block, frame.Start, frame.Length);
        if (compressor_ == null)
            return new(frame.Encryption, Fault: "Received a compressed message. But the transport is not configured with compression.");
        var body = compressor_.Decompress(frame.Body, frame.UncompressedSize);
        return body.Length == 0
            ? new(frame.Encryption, Fault: "Failed to decompress the message.")
            : new(frame.Encryption, body, 0, body.Length);
    }

    /// <summary>Messages that are sent in one write to the socket.</summary>
    sealed class Batch
    {
        public readonly List<QuorinMessage> Own = [];
        public byte[] Encoded = [];
        /// <summary>
        /// Number of bytes in use in Encoded, which is kept from one round to the next.
        /// </summary>
        public int Length;
        /// <summary>
        /// Null if the messages of this batch go out without the session id.
        /// </summary>
        public byte[] Id;
        public readonly FrameBuffer Sending = new();
        public readonly WireWriter Writer = new();
    }

    /// <summary>
    /// Takes a batch under the lock, then builds and sends it outside, so that SendMessage never
    /// waits for the network. It repeats until Take finds nothing more to send.
    /// </summary>
    async Task Write(Connection connection)
    {
        var batch = new Batch();
        try
        {
            while (true)
            {
                lock (sending_lock_)
                {
                    if (connection != connection_)
                        return;
                    if (!Take(batch))
                    {
                        // Cleared under the same lock as the check in Take. A message added later
                        // therefore finds the flag false, and the next SendPendingMessages starts
                        // a writer.
                        is_writing_ = false;
                        return;
                    }
                }
                // Encryption takes the most time, so do it on this thread.
                Build(connection, batch);
                // Nothing is left to write if, for example, the encryption of each message in the
                // batch failed.
                if (batch.Sending.Length > 0)
                    await connection.Write(batch.Sending.Written).ConfigureAwait(false);
            }
        }
        catch (Exception error)
        {
            // is_writing_ stays true here, so no other writer starts on the broken connection;
            // onClose resets it.
            Report(
                connection,
                new(
                    error is AnswerException ? TransportError.Type.kReceivingFailed : TransportError.Type.kSendingFailed,
                    $"[{str_protocol}] Failure in wireSend: {error.Message}"
                )
            );
        }
    }

    void Report(Connection connection, TransportError error) =>
        event_.Add(() =>
        {
            if (connection != connection_)
                return;
            // Handle the messages that arrived before the disconnect.
            Decode();
            // Checked again, because Decode may have closed the connection itself. A second
            // onDisconnected would then report another error and lengthen the wait.
            if (connection == connection_)
                onDisconnected(error);
        });

    // ---- Each frame

    public void Update(float deltaTime)
    {
        // The reading thread only sets IsOpen. The state moves on here, so that the callbacks of
        // onStarted run within Update.
        if (state_ == State.kConnecting && connection_ is { IsOpen: true } connection)
        {
            state_ = State.kHandshaking;
            // Without a greeting from the server there is no handshake, so the connection can be
            // used at once.
            if (!connection.Greets)
            {
                state_ = State.kConnected;
                cstate_ = ConnectState.kConnected;
                onStarted();
            }
        }
        // Includes kHandshaking, because the frames of the handshake arrive in the same queue as
        // the messages.
        if (state_ >= State.kHandshaking)
            Decode();
        event_.Update(deltaTime);
        timer_.Update(deltaTime);
        SendPendingMessages();
    }

    void Decode()
    {
        var connection = connection_;
        // Compared in each round, because a handler may stop the transport; the remaining arrivals
        // of the old connection are then left alone.
        while (connection == connection_ && connection != null && connection.Received.TryDequeue(out var arrival))
            try
            {
                if (state_ == State.kHandshaking)
                    Handshake(arrival);
                else if (arrival.Fault != null)
                    throw new FrameException(arrival.Fault);
                else if (arrival.Block != null)
                    Receive(
                        encoding == QuoEncoding.kJson
                            ? JsonEnvelopes.Read(arrival.Block.AsSpan(arrival.Start, arrival.Length))
                            : connection.Envelopes.Read(arrival.Block, arrival.Start, arrival.Length)
                    );
            }
            catch (Exception error) when (error is FrameException or ProtocolException)
            {
                Undecodable(error.Message);
                // Undecodable has dealt with the connection, so the rest of its queue is dropped.
                // With UDP the loop goes on to the next datagram.
                if (protocol != TransportProtocol.kUdp)
                    return;
            }
        // Acknowledges once for the whole queue: after messages 10 to 14 a single 15 goes out,
        // unless another message has carried it. With a positive interval the delayed_ack timer
        // does this instead.
        if (IsReliable && delayedAckInterval <= 0)
            SendAck();
    }

    void Undecodable(string reason)
    {
        // Datagrams are independent of each other, so skip only this one.
        if (protocol == TransportProtocol.kUdp)
        {
            Log.Warning($"[{str_protocol}] A message was skipped: {reason}");
            return;
        }
        // If 7 was the last good message and the next one fails, failed_seq_ becomes 7 and the
        // transport may reconnect. If it fails again with last_seq_ still 7, the transport stops.
        // The initial -1 matches no sequence number.
        var again = failed_seq_ == last_seq_;
        failed_seq_ = last_seq_;
        var text = $"[{str_protocol}] Failure in onReceivedMessage: {reason}";
        if (state_ == State.kUnknown)
            return;
        // Data after an unreadable message can't be trusted.
        onClose();
        if (!again)
            onDisconnected(new(TransportError.Type.kDeserializeFailed, text));
        else
        {
            // Doesn't go through onDisconnected, which would reconnect if AutoReconnect is on.
            Tell(new(TransportError.Type.kDisconnected, text));
            event_.Add(Stop);
        }
    }

    void Handshake(Arrival arrival)
    {
        // Only empty frames without a fault belong to the handshake. Until doHandshaking returns
        // true, the state stays and the next frame is awaited.
        if (arrival.Block != null || arrival.Fault != null || !connection_.encryptor_.doHandshaking(arrival.Encryption))
            return;
        state_ = State.kConnected;
        cstate_ = ConnectState.kConnected;
        // Queued before onStarted adds its resume message, so the keys go out ahead of it. Build
        // replaces each of these messages by the public key for its type.
        foreach (var type in connection_.encryptor_.Agreed)
            SendMessage(new QuorinMessage("_pub_key", null, type), sendingFirst: true);
        onStarted();
    }

    void Receive(QuoMessage message)
    {
        // A message of another session doesn't affect the sequence numbers. The session ignores it.
        var foreign = message.sidSpecified && session_id_.IsValid && !session_id_.Is(message.sid);
        // Decode catches this and closes the connection, since the unconfirmed messages belong to
        // a session that the server didn't resume.
        if (IsReliable && foreign && state_ == State.kWaitForAck)
            throw new FrameException("The server resumed another session.");
        if (IsReliable && !foreign)
        {
            // Handled before the sequence number, so that the acknowledgement in a repeated
            // message still counts although the message itself is dropped below.
            if (message.ackSpecified)
                onAckReceived(message.ack);
            if (message.seqSpecified && !onSeqReceived(message.seq))
                return;
        }
        // A text name comes first. The two redirect numbers are turned into their names, other
        // numbers share QuorinMessage.Number, and a message without a type, such as a bare
        // acknowledgement, gives an empty string.
        var type =
            message.msgtypeSpecified ? message.msgtype
            : (MessageType)message.msgtype2 is MessageType._sc_redirect or MessageType._cs_redirect_connect
                ? ((MessageType)message.msgtype2).ToString()
            : message.msgtype2Specified ? QuorinMessage.Number
            : "";
        // A typed message in an established session is taken as a sign that the server knows the
        // id, so Take can leave it out until the connection closes.
        if (sendSessionIdOnlyOnce && IsEstablished && type.Length > 0)
            lock (sending_lock_)
                session_id_has_been_sent_ = true;
        if (type == "_ping_s")
        {
            // A ping may be the first message that contains the session id.
            if (message.sidSpecified && !session_id_.IsValid)
                ReceivedCallback?.Invoke(this, "", message);
            onServerPingMessage(message);
            return;
        }
        if (type == "_ping_c")
        {
            onClientPingMessage(message);
            return;
        }
        // Reached only if the message carried no acknowledgement, because onAckReceived would
        // already have left kWaitForAck. Without a number to compare, everything kept in the
        // outbox is sent again.
        if (type.Length == 0 && state_ == State.kWaitForAck)
            Resume(0, all: true);
        // An exception in a handler must not close the connection or drop the following messages.
        try
        {
            ReceivedCallback?.Invoke(this, type, message);
        }
        catch (Exception error)
        {
            Log.Error($"[{str_protocol}] Failure in the handler of '{type}' {message.msgtype2}", error);
        }
    }

    // ---- Ping

    // Not the time of day, which somebody may correct while a ping is on its way.
    static long Now => (long)(Clock.Real * TimeSpan.TicksPerSecond);

    /// <summary>
    /// Makes a new timer each time, so after a pause the time without an answer counts from zero.
    /// Intervals below 1 second are replaced by the default.
    /// </summary>
    void startPingTimer()
    {
        if (Tcp is not { EnablePing: true } tcp)
            return;
        ping_timer_ = new QuorinPingTimer(
            tcp.PingIntervalSeconds >= 1 ? tcp.PingIntervalSeconds : TcpTransportOption.kPingIntervalDefault,
            tcp.PingTimeoutSeconds,
            Ping,
            () =>
                onDisconnected(new(TransportError.Type.kDisconnected, $"[{str_protocol}] Didn't received a ping message for a long time."))
        );
        timer_.Add(ping_timer_, removeOld: true);
    }

    void stopPingTimer()
    {
        timer_.Remove("ping");
        PingTime = 0;
        // A reliable session keeps own_ over a reconnect. A ping sent late would carry an old
        // timestamp and give a PingTime that is too long.
        lock (sending_lock_)
            own_.RemoveAll(message => message.msg_type == "_ping_c");
    }

    void Ping()
    {
        if (!Connected)
        {
            stopPingTimer();
            return;
        }
        if (QuorinMessage.CreateQuoMessage(new QuoPingMessage { timestamp = Now }, MessageType.cs_ping) is { } ping)
            SendOwn(new QuorinMessage("_ping_c", ping, EncryptionType.kDefaultEncryption));
    }

    /// <summary>
    /// Handles the answer to the client's own ping. Only this resets the timeout; pings from the
    /// server don't.
    /// </summary>
    void onClientPingMessage(QuoMessage message)
    {
        if (QuorinMessage.GetMessage<QuoPingMessage>(message, MessageType.cs_ping) is not { } ping)
            return;
        ping_timer_?.Reset();
        // The server returns the client's timestamp, so both times come from the same clock. A
        // tick is 100 ns: a difference of 350,000 ticks gives 35 ms.
        PingTime = ping.timestamp == 0 ? 0 : (int)((Now - ping.timestamp) / TimeSpan.TicksPerMillisecond);
    }

    void onServerPingMessage(QuoMessage message)
    {
        if (QuorinMessage.GetMessage<QuoPingMessage>(message, MessageType.cs_ping) is not { } ping)
            return;
        // The timestamp goes back unchanged, because it was taken from the server's clock and
        // can't be compared with the client's.
        var answer = new QuoPingMessage { timestamp = ping.timestamp };
        if (ping.dataSpecified && ping.data.Length > 0)
            answer.data = ping.data;
        SendOwn(
            new QuorinMessage("_ping_s", QuorinMessage.CreateQuoMessage(answer, MessageType.cs_ping), EncryptionType.kDefaultEncryption)
        );
    }
}

/// <summary>
/// Its option type also enables what the base class reads through Tcp: automatic reconnecting and
/// the ping timer.
/// </summary>
public sealed class TcpTransport(HostAddr address, TcpTransportOption tcp) : Transport(TransportProtocol.kTcp, "TCP", address, tcp)
{
    protected override Connection MakeConnection() => new TcpConnection(address.host, address.port, tcp);
}

/// <summary>
/// With this protocol the base class skips an unreadable datagram instead of closing the
/// connection.
/// </summary>
public sealed class UdpTransport(HostAddr address, TransportOption option) : Transport(TransportProtocol.kUdp, "UDP", address, option)
{
    protected override Connection MakeConnection() => new UdpConnection(address.host, address.port);
}

/// <summary>
/// Each message here carries the session id once it is valid, even with sendSessionIdOnlyOnce,
/// because Take makes an exception for HTTP.
/// </summary>
public sealed class HttpTransport(HostAddr address, HttpTransportOption http) : Transport(TransportProtocol.kHttp, "HTTP", address, http)
{
    protected override Connection MakeConnection() => new HttpConnection(address.host, address.port, http.HTTPS, http.UseWWW);
}

public sealed class WebsocketTransport(HostAddr address, TransportOption option)
    : Transport(TransportProtocol.kWebsocket, "Websocket", address, option)
{
    protected override Connection MakeConnection() => new WebsocketConnection(address.host, address.port);
}
