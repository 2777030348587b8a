namespace Vandor.Client.Session;

/// <summary>
/// Carries a session's messages over one connection after another. Reading and writing happen on worker threads; what they find out
/// is acted on in <see cref="Update"/>, on the main thread. Messages may be sent from any thread.
/// </summary>
public abstract class Transport(TransportProtocol protocol, string label, HostAddr address, TransportOption option)
{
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

    enum ConnectState
    {
        kUnknown,
        kReconnecting,
        kConnected,
    }

    readonly QuorinCompressor compressor_ = option.CreateCompressor?.Invoke() ?? QuorinCompressor.Create(option.CompressionType);
    readonly PostEventList event_ = new();
    readonly QuorinTimerList timer_ = new();
    readonly SessionId session_id_ = new();

    volatile State state_;
    ConnectState cstate_;
    volatile Connection connection_;
    byte[] encryption_pub_key_;
    bool is_paused_;
    float exponential_time_;
    uint last_seq_,
        sent_ack_;
    bool first_seq_ = true;

    // Where the last decoding failure happened: the same message failing again is no accident of the line.
    long failed_seq_ = -1;

    // All of these belong to sending_lock_.
    readonly object sending_lock_ = new();
    readonly List<QuorinMessage> first_ = [],
        own_ = [];
    readonly Queue<QuorinMessage> unsent_queue_ = new();
    readonly Outbox outbox_ = new();
    readonly WireWriter encoder_ = new();
    bool is_writing_,
        first_sending_ = true,
        session_id_has_been_sent_;
    uint seq_;

    QuorinPingTimer ping_timer_;

    public event Action<Transport, TransportEventType> EventCallback;
    public event Action<Transport, TransportError> ErrorCallback;

    /// <summary>Every message that is not the transport's own, with its number or its reserved name.</summary>
    public event Action<Transport, string, QuoMessage> ReceivedCallback;

    public TransportProtocol protocol { get; } = protocol;
    public string str_protocol { get; } = label;
    public HostAddr address { get; } = address;
    public TransportOption option { get; } = option;
    public State state => state_;
    public int PingTime { get; private set; }
    public TransportError LastError { get; private set; } = TransportError.None;

    public bool IsReliable { get; init; }
    public bool sendSessionIdOnlyOnce { get; set; }
    public float delayedAckInterval { get; set; }
    public string encryptionPublicKey
    {
        set => encryption_pub_key_ = Sodium.UnHexifyKey(value);
    }
    public bool allowPlainText { private get; set; }

    /// <summary>The session moves to another server: what fails now ends.</summary>
    public bool IsRedirecting { get; set; }

    public bool IsStopped => state_ == State.kUnknown;
    public bool IsStandby => state_ == State.kStandby;
    public bool IsEstablished => state_ == State.kEstablished;
    public bool Connecting => state_ is not State.kUnknown and not State.kEstablished;
    public bool Reconnecting => cstate_ == ConnectState.kReconnecting;
    public bool Connected => connection_ is { IsOpen: true } && state_ >= State.kConnected;
    public bool HasUnsentMessages
    {
        get
        {
            lock (sending_lock_)
                return is_writing_ || HasSomethingToSend;
        }
    }
    bool HasSomethingToSend => first_.Count > 0 || own_.Count > 0 || outbox_.HasUnsent;
    public bool InProcess => state_ == State.kConnecting || protocol == TransportProtocol.kTcp && Connected && HasUnsentMessages;

    TcpTransportOption Tcp => option as TcpTransportOption;
    bool AutoReconnect => Tcp is { AutoReconnect: true } && !IsRedirecting;
    bool IsNumbering => IsReliable || option.SequenceValidation;

    protected abstract Connection MakeConnection();

    // ---- Start and end

    public void Start()
    {
        if (state_ != State.kUnknown)
            return;
        setConnectionTimeout();
        onStart();
    }

    void onStart()
    {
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
            connection_ = connection;
            // Until it stands or has failed.
            Background.Add(1);
            _ = Task.Run(() => Run(connection));
        }
        catch (Exception error)
        {
            onFailure(new(TransportError.Type.kStartingFailed, $"[{str_protocol}] Failure in Start: {error.Message}"));
        }
    }

    /// <summary>Still hands over what has arrived, then forgets the connection.</summary>
    public void Stop()
    {
        if (state_ == State.kUnknown)
            return;
        var wasConnected = Connected;
        state_ = State.kUnknown;
        cstate_ = ConnectState.kUnknown;
        if (wasConnected)
            Decode();
        event_.Clear();
        timer_.Clear();
        exponential_time_ = 0;
        onClose();
        EventCallback?.Invoke(this, TransportEventType.kStopped);
    }

    void onClose()
    {
        stopPingTimer();
        var old = connection_;
        connection_ = null;
        old?.Dispose();
        lock (sending_lock_)
        {
            is_writing_ = session_id_has_been_sent_ = false;
            if (IsReliable)
                return;
            own_.Clear();
            outbox_.Clear();
        }
    }

    // ---- The connection's own thread

    async Task Run(Connection connection)
    {
        var failure = (Type: TransportError.Type.kStartingFailed, Text: "Failure in startCb: ");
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
                    while (reader.Next(out var frame))
                        connection.Received.Enqueue(Read(connection, frame));
                }
                catch (FrameException error) when (protocol == TransportProtocol.kUdp)
                {
                    Log.Warning($"[{str_protocol}] A datagram was skipped: {error.Message}");
                }
                if (protocol == TransportProtocol.kUdp)
                    reader.Clear();
                connection.Line?.Took(count);
            }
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

    // Deciphering takes longer than acting on most messages; the main thread has better things to do.
    Arrival Read(Connection connection, Frame frame)
    {
        if (frame.Length == 0)
            return new(frame.Encryption);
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

    /// <summary>What a writing task has in hand.</summary>
    sealed class Batch
    {
        public readonly List<QuorinMessage> Own = [];
        public byte[] Encoded = [];
        public int Length;
        public byte[] Id;
        public readonly FrameBuffer Sending = new();
        public readonly WireWriter Writer = new();
    }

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
                        is_writing_ = false;
                        return;
                    }
                }
                // Encrypting is the long part, and nobody waits for it.
                Build(connection, batch);
                if (batch.Sending.Length > 0)
                    await connection.Write(batch.Sending.Written).ConfigureAwait(false);
            }
        }
        catch (Exception error)
        {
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
            // What came before the line broke still counts.
            Decode();
            if (connection == connection_)
                onDisconnected(error);
        });

    // ---- Sending

    /// <summary>A message sent first goes out before the session stands; all others wait for it, in order.</summary>
    public void SendMessage(QuorinMessage msg, bool sendingFirst = false)
    {
        lock (sending_lock_)
        {
            if (sendingFirst)
                first_.Add(msg);
            else if (state_ == State.kEstablished)
                Encode(msg);
            else
                unsent_queue_.Enqueue(msg);
        }
    }

    void SendOwn(QuorinMessage msg)
    {
        lock (sending_lock_)
            own_.Add(msg);
    }

    /// <summary>Sends what has come together: after the pump, and again at the end of the frame. A frame's messages share one write.</summary>
    public void SendPendingMessages()
    {
        lock (sending_lock_)
        {
            if (is_writing_ || is_paused_ || !Connected || !HasSomethingToSend)
                return;
            is_writing_ = true;
            var connection = connection_;
            _ = Background.Run(() => Write(connection));
        }
    }

    bool Take(Batch batch)
    {
        if (is_paused_)
            return false;
        batch.Own.Clear();
        batch.Length = 0;
        batch.Id =
            session_id_.IsValid && !(sendSessionIdOnlyOnce && session_id_has_been_sent_ && protocol != TransportProtocol.kHttp)
                ? session_id_.Bytes
                : null;
        var own = first_.Count > 0 ? first_ : own_;
        // After a reconnection the server first says what it lacks; anything new before that would look like a gap.
        if (own == own_ && (!HasSomethingToSend || !session_id_.IsValid || state_ == State.kWaitForAck))
            return false;
        batch.Own.AddRange(own);
        own.Clear();
        if (own != own_)
            return true;
        // Pieces of this size let the other side read while the rest is being made.
        batch.Length = outbox_.Send(FrameBuffer.Piece, ref batch.Encoded);
        if (!IsReliable)
            outbox_.ForgetSent();
        return true;
    }

    void Build(Connection connection, Batch batch)
    {
        batch.Sending.Clear();
        foreach (var message in batch.Own)
        {
            if (message.msg_type == "_pub_key")
            {
                var key = connection.encryptor_.generatePublicKey(message.enc_type);
                if (key == null)
                    Fail(connection, "Please set the server's public key before connecting.");
                else
                    batch.Sending.Add([], message.enc_type, key, announce: Announces());
                continue;
            }
            batch.Writer.Clear();
            if (message.message is { } envelope)
            {
                if (message.msg_type is not ("_ack" or "_empty"))
                    envelope.msgtype = message.msg_type;
                envelope.sid = batch.Id;
                envelope.Write(batch.Writer);
            }
            Add(connection, batch, message.enc_type);
        }
        for (ReadOnlySpan<byte> rest = batch.Encoded.AsSpan(0, batch.Length); !rest.IsEmpty; )
        {
            batch.Writer.Clear();
            batch.Writer.Raw(Outbox.Next(ref rest, out var type));
            if (batch.Id != null)
                Envelopes.WriteId(batch.Writer, batch.Id);
            Add(connection, batch, type);
        }
    }

    // Only the first message of all names our version.
    bool Announces() => first_sending_ && !(first_sending_ = false);

    void Add(Connection connection, Batch batch, EncryptionType type)
    {
        var body = batch.Writer.Written;
        var size = 0;
        if (
            compressor_ != null
            && body.Length >= compressor_.compression_threshold
            && compressor_.Compress(body) is { Length: > 0 } compressed
        )
        {
            size = body.Length;
            body = compressed;
        }
        type = connection.encryptor_.getEncryption(type);
        var before = batch.Sending.Length;
        if (connection.encryptor_.encryptMessage(batch.Sending.Add(body, type, "", size, Announces()), type))
            return;
        batch.Sending.Cut(before);
        Fail(connection, $"Message encryption failed. type:{(int)type}");
    }

    void Fail(Connection connection, string text) =>
        event_.Add(() =>
        {
            if (connection == connection_)
                onFailure(new(TransportError.Type.kEncryptionFailed, text));
        });

    // Numbered and encoded at once: what waits here for its acknowledgement is bytes and no objects. The session's id comes in front when
    // it goes out, since a later connection may have to name it again.
    void Encode(QuorinMessage message)
    {
        var envelope = message.message;
        if (message.id != default)
            envelope.msgtype2 = (int)message.id;
        else
            envelope.msgtype = message.msg_type;
        if (IsNumbering)
            envelope.seq = ++seq_;
        if (IsReliable && !first_seq_)
            envelope.ack = sent_ack_ = last_seq_ + 1;
        encoder_.Clear();
        envelope.Write(encoder_);
        outbox_.Add(envelope.seq, message.enc_type, encoder_.Written);
    }

    // ---- Every frame

    public void Update(float deltaTime)
    {
        if (state_ == State.kConnecting && connection_ is { IsOpen: true } connection)
        {
            state_ = State.kHandshaking;
            if (!connection.Greets)
            {
                state_ = State.kConnected;
                cstate_ = ConnectState.kConnected;
                onStarted();
            }
        }
        if (state_ >= State.kHandshaking)
            Decode();
        event_.Update(deltaTime);
        timer_.Update(deltaTime);
        SendPendingMessages();
    }

    void Decode()
    {
        var connection = connection_;
        while (connection == connection_ && connection != null && connection.Received.TryDequeue(out var arrival))
            try
            {
                if (state_ == State.kHandshaking)
                    Handshake(arrival);
                else if (arrival.Fault != null)
                    throw new FrameException(arrival.Fault);
                else if (arrival.Block != null)
                    Receive(connection.Envelopes.Read(arrival.Block, arrival.Start, arrival.Length));
            }
            catch (Exception error) when (error is FrameException or ProtocolException)
            {
                Undecodable(error.Message);
                if (protocol != TransportProtocol.kUdp)
                    return;
            }
        if (IsReliable && delayedAckInterval <= 0)
            SendAck();
    }

    void Undecodable(string reason)
    {
        // Datagrams don't lean on each other: the next one may be sound.
        if (protocol == TransportProtocol.kUdp)
        {
            Log.Warning($"[{str_protocol}] A message was skipped: {reason}");
            return;
        }
        var again = failed_seq_ == last_seq_;
        failed_seq_ = last_seq_;
        var text = $"[{str_protocol}] Failure in onReceivedMessage: {reason}";
        if (state_ == State.kUnknown)
            return;
        // Nothing that stands behind such a message may be believed.
        onClose();
        if (!again)
            onDisconnected(new(TransportError.Type.kDeserializeFailed, text));
        else
        {
            Tell(new(TransportError.Type.kDisconnected, text));
            event_.Add(Stop);
        }
    }

    void Handshake(Arrival arrival)
    {
        if (arrival.Block != null || arrival.Fault != null || !connection_.encryptor_.doHandshaking(arrival.Encryption))
            return;
        state_ = State.kConnected;
        cstate_ = ConnectState.kConnected;
        foreach (var type in connection_.encryptor_.Agreed)
            SendMessage(new QuorinMessage("_pub_key", null, type), sendingFirst: true);
        onStarted();
    }

    void Receive(QuoMessage message)
    {
        // What belongs to another session says nothing about this one's numbers; the session refuses the rest of it.
        var foreign = message.sidSpecified && session_id_.IsValid && !session_id_.Is(message.sid);
        if (IsReliable && foreign && state_ == State.kWaitForAck)
            throw new FrameException("The server resumed another session.");
        if (IsReliable && !foreign)
        {
            if (message.ackSpecified)
                onAckReceived(message.ack);
            if (message.seqSpecified && !onSeqReceived(message.seq))
                return;
        }
        var type =
            message.msgtypeSpecified ? message.msgtype
            : (MessageType)message.msgtype2 is MessageType._sc_redirect or MessageType._cs_redirect_connect
                ? ((MessageType)message.msgtype2).ToString()
            : message.msgtype2Specified ? QuorinMessage.Number
            : "";
        if (sendSessionIdOnlyOnce && IsEstablished && type.Length > 0)
            lock (sending_lock_)
                session_id_has_been_sent_ = true;
        if (type == "_ping_s")
        {
            // It may be the first that names the session.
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
        if (type.Length == 0 && state_ == State.kWaitForAck)
            Resume(0, all: true);
        // A handler's mistake must not cost the connection, nor the messages behind it.
        try
        {
            ReceivedCallback?.Invoke(this, type, message);
        }
        catch (Exception error)
        {
            Log.Error($"[{str_protocol}] Failure in the handler of '{type}' {message.msgtype2}", error);
        }
    }

    // ---- Numbers and acknowledgements

    // Numbers wrap around: a comes before b when the way up from a to b is the shorter one.
    static bool Before(uint a, uint b) => (int)(b - a) > 0;

    bool onSeqReceived(uint seq)
    {
        if (!first_seq_)
        {
            if (!Before(last_seq_, seq))
                return false;
            if (seq != last_seq_ + 1)
                throw new FrameException($"Received wrong sequence number {seq}. {last_seq_ + 1} expected.");
        }
        // The writer reads these without the lock: an acknowledgement that is one message old does no harm.
        if (first_seq_)
            sent_ack_ = seq;
        last_seq_ = seq;
        first_seq_ = false;
        return true;
    }

    void onAckReceived(uint ack)
    {
        if (!Connected)
            return;
        lock (sending_lock_)
            outbox_.Confirm(ack);
        if (state_ == State.kWaitForAck)
            Resume(ack, all: false);
    }

    // The server told what it has: the rest of what was sent goes out again, before anything newer.
    void Resume(uint ack, bool all)
    {
        lock (sending_lock_)
        {
            if (!all && outbox_.Oldest is { } oldest && Before(ack, oldest))
                throw new FrameException($"Wrong sequence number: {ack} ");
            outbox_.Rewind();
            state_ = State.kStandby;
        }
        EventCallback?.Invoke(this, TransportEventType.kStarted);
    }

    void SendAck()
    {
        lock (sending_lock_)
        {
            if (first_seq_ || sent_ack_ == last_seq_ + 1 || !IsEstablished)
                return;
            sent_ack_ = last_seq_ + 1;
            own_.Add(new QuorinMessage("_ack", new QuoMessage { ack = sent_ack_ }, EncryptionType.kDefaultEncryption));
        }
    }

    void onStarted()
    {
        if (IsReliable && session_id_.IsValid)
        {
            state_ = State.kWaitForAck;
            var resume = new QuoMessage();
            if (!first_seq_)
                resume.ack = sent_ack_ = last_seq_ + 1;
            SendMessage(new QuorinMessage(first_seq_ ? "_empty" : "_ack", resume, EncryptionType.kDefaultEncryption), sendingFirst: true);
            return;
        }
        state_ = State.kStandby;
        EventCallback?.Invoke(this, TransportEventType.kStarted);
    }

    public void SetEstablish(SessionId sid)
    {
        if (IsEstablished)
            return;
        lock (sending_lock_)
        {
            if (!session_id_.Is(sid))
            {
                session_id_.SetId(sid);
                if (IsNumbering)
                    seq_ = (uint)Random.Shared.Next(int.MaxValue) + (uint)Random.Shared.Next(int.MaxValue);
            }
            state_ = State.kEstablished;
            while (unsent_queue_.TryDequeue(out var message))
                Encode(message);
        }
        resetConnectionTimeout();
        startPingTimer();
        if (IsReliable && delayedAckInterval > 0)
            timer_.Add(new QuorinLoopTimer("delayed_ack", delayedAckInterval, SendAck), removeOld: true);
    }

    /// <summary>The session is over: its number, its id and whatever still waited.</summary>
    public void SetAbolish()
    {
        lock (sending_lock_)
        {
            session_id_.Clear();
            failed_seq_ = -1;
            last_seq_ = sent_ack_ = 0;
            first_seq_ = true;
            own_.Clear();
            outbox_.Clear();
            unsent_queue_.Clear();
        }
    }

    /// <summary>The server has lost the id; tell it again.</summary>
    public void SendSessionIdAgain()
    {
        lock (sending_lock_)
            session_id_has_been_sent_ = false;
    }

    public void OnPaused(bool paused)
    {
        is_paused_ = paused;
        if (!IsEstablished)
            return;
        if (paused)
        {
            stopPingTimer();
            return;
        }
        startPingTimer();
    }

    // ---- Ping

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
        if (QuorinMessage.CreateQuoMessage(new QuoPingMessage { timestamp = Clock.UtcNow.Ticks }, MessageType.cs_ping) is { } ping)
            SendOwn(new QuorinMessage("_ping_c", ping, EncryptionType.kDefaultEncryption));
    }

    void onClientPingMessage(QuoMessage message)
    {
        if (QuorinMessage.GetMessage<QuoPingMessage>(message, MessageType.cs_ping) is not { } ping)
            return;
        ping_timer_?.Reset();
        PingTime = ping.timestamp == 0 ? 0 : (int)((Clock.UtcNow.Ticks - ping.timestamp) / TimeSpan.TicksPerMillisecond);
    }

    void onServerPingMessage(QuoMessage message)
    {
        if (QuorinMessage.GetMessage<QuoPingMessage>(message, MessageType.cs_ping) is not { } ping)
            return;
        var answer = new QuoPingMessage { timestamp = ping.timestamp };
        if (ping.dataSpecified && ping.data.Length > 0)
            answer.data = ping.data;
        SendOwn(
            new QuorinMessage("_ping_s", QuorinMessage.CreateQuoMessage(answer, MessageType.cs_ping), EncryptionType.kDefaultEncryption)
        );
    }

    // ---- What goes wrong

    void setConnectionTimeout()
    {
        if (option.ConnectionTimeout > 0)
            timer_.Add(new QuorinTimer("connection", option.ConnectionTimeout, onConnectionTimedout), removeOld: true);
    }

    void resetConnectionTimeout() => timer_.Remove("connection");

    void onConnectionTimedout()
    {
        if (state_ is State.kUnknown or State.kEstablished)
            return;
        Tell(new(TransportError.Type.kConnectionTimeout, $"[{str_protocol}] Connection waiting time has been exceeded."));
        event_.Add(Stop);
    }

    void Tell(TransportError error)
    {
        LastError = error;
        Log.Warning(error.message);
        ErrorCallback?.Invoke(this, error);
    }

    public void ForcedDisconnect() =>
        event_.Add(() =>
            onDisconnected(new(TransportError.Type.kDisconnected, $"[{str_protocol}] Forcibly closed the connection for testing."))
        );

    /// <summary>Nothing that a new connection could mend.</summary>
    void onFailure(TransportError error)
    {
        Tell(error);
        if (AutoReconnect && !IsEstablished && error.type != TransportError.Type.kEncryptionFailed)
            onAutoReconnect();
        else
            event_.Add(Stop);
    }

    void onDisconnected(TransportError error)
    {
        if (IsStopped)
            return;
        Tell(error);
        if (AutoReconnect)
            onAutoReconnect();
        else
            event_.Add(Stop);
    }

    void onAutoReconnect()
    {
        var wasEstablished = IsEstablished;
        onClose();
        if (cstate_ != ConnectState.kReconnecting)
        {
            cstate_ = ConnectState.kReconnecting;
            exponential_time_ = 1;
            if (wasEstablished)
                setConnectionTimeout();
            EventCallback?.Invoke(this, TransportEventType.kReconnecting);
        }
        var wait = exponential_time_;
        if (exponential_time_ < 8)
            exponential_time_ *= 2;
        timer_.Add(new QuorinTimer("reconnect", wait * ReconnectPace, onStart), removeOld: true);
    }

    /// <summary>Tests hurry the waits between attempts.</summary>
    internal static float ReconnectPace = 1;

    static void ResetStatics() => ReconnectPace = 1;
}

public sealed class TcpTransport(HostAddr address, TcpTransportOption tcp) : Transport(TransportProtocol.kTcp, "TCP", address, tcp)
{
    protected override Connection MakeConnection() => new TcpConnection(address.host, address.port, tcp);
}

public sealed class UdpTransport(HostAddr address, TransportOption option) : Transport(TransportProtocol.kUdp, "UDP", address, option)
{
    protected override Connection MakeConnection() => new UdpConnection(address.host, address.port);
}

public sealed class HttpTransport(HostAddr address, HttpTransportOption http) : Transport(TransportProtocol.kHttp, "HTTP", address, http)
{
    protected override Connection MakeConnection() => new HttpConnection(address.host, address.port, http.HTTPS);
}

public sealed class WebsocketTransport(HostAddr address, TransportOption option)
    : Transport(TransportProtocol.kWebsocket, "Websocket", address, option)
{
    protected override Connection MakeConnection() => new WebsocketConnection(address.host, address.port);
}
