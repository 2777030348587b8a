/*
 * Turns calls to connect and stop into commands in cmd_list_, which OnUpdate works through, and
 * turns the transports' reports into session states and events. After connect has started a
 * transport, its kStarted event leads to a request for a session id; TakeSessionId stores the
 * answer and establishes the waiting transports, and CheckAllConnected sets kConnected when none
 * is left out. Stopping goes through stop or stopAll until CheckAllStopped returns the state to
 * kUnknown. Send bypasses the commands and hands the message to the transport on the caller's
 * thread.
 */
using System.Collections.Concurrent;

namespace Vandor.Client.Session;

/// <summary>Client side of a session with one server. It has a transport for each protocol, and it outlives disconnects. All methods can be
/// called from any thread; all events are raised on the main thread.</summary>
public sealed partial class QuorinSession : QuorinMono.Listener
{
    /// <summary>
    /// connect leads from kUnknown to kStarted, the request for an id to kWaitForSessionId, and the
    /// last established transport to kConnected. Every value but kUnknown counts as started.
    /// </summary>
    public enum State
    {
        kUnknown,
        kStarted,
        kConnected,
        kWaitForSessionId,
        kWaitForStop,
        kReconnecting,
    }

    const float kWaitForStopTimeout = 3;

    // Order from the most to the least reliable.
    static readonly TransportProtocol[] Preferred =
    [
        TransportProtocol.kTcp,
        TransportProtocol.kWebsocket,
        TransportProtocol.kHttp,
        TransportProtocol.kUdp,
    ];

    readonly SessionOption option_;
    readonly CommandList cmd_list_ = new();
    /// <summary>
    /// prev_session_id_ keeps the last id after Close has cleared session_id_, so that a late
    /// message of the closed session isn't taken for a new one.
    /// </summary>
    readonly SessionId session_id_ = new(),
        prev_session_id_ = new();
    readonly ConcurrentDictionary<TransportProtocol, Transport> transports_ = new();
    readonly ResponseTimeout<int> response_timeout_;
    HostAddr server_address_;
    volatile State state_;

    /// <summary>Raised with the session id, which is empty after the session was closed.</summary>
    public event Action<SessionEventType, string> SessionEventCallback;
    public event Action<TransportProtocol, TransportEventType> TransportEventCallback;
    public event Action<TransportProtocol, TransportError> TransportErrorCallback;

    /// <summary>Raised with the type name if the message has one. Otherwise the message contains the type number.</summary>
    public event Action<string, QuoMessage> ReceivedMessageCallback;
    public event Action<string, QuoMessage> MulticastMessageCallback;
    public event Action<QuoMessage> MaintenanceCallback;

    /// <summary>Raised when a message couldn't be sent. Called on the sender's thread.</summary>
    public event Action<string, QuoMessage> DroppedMessageCallback;
    public event Action<int> ResponseTimeoutIntCallback;

    QuorinSession(string hostname_or_ip, SessionOption option)
    {
        server_address_ = new HostAddr(hostname_or_ip, 0);
        option_ = option ?? new SessionOption();
        response_timeout_ = new(type => ResponseTimeoutIntCallback?.Invoke(type));
        setMonoListener();
    }

    public override string name => "QuorinSession";

    public static QuorinSession Create(string hostname_or_ip, SessionOption option = null) => new(hostname_or_ip, option);

    /// <summary>Stops the session at once, without further events.</summary>
    public static void Destroy(QuorinSession session)
    {
        if (session == null)
            return;
        // Queued events read these fields when they run, so clearing them also silences session
        // and transport events that are already waiting in event_.
        session.SessionEventCallback = null;
        session.TransportEventCallback = null;
        session.TransportErrorCallback = null;
        session.ReceivedMessageCallback = null;
        session.Teardown();
    }

    /// <summary>Sends the pending messages, then destroys the session. No further events are raised.</summary>
    public static void StopAndDestroy(QuorinSession session)
    {
        if (session == null)
            return;
        session.SessionEventCallback = null;
        session.TransportEventCallback = null;
        session.TransportErrorCallback = null;
        session.ReceivedMessageCallback = null;
        // Commands queued earlier, such as a connect that is still waiting, would delay the stop.
        session.cmd_list_.Clear();
        session.Stop();
        // Queued behind Stop, whose command is finished when the session is no longer started, so
        // the pending messages get their time first.
        session.cmd_list_.Add(session.Teardown);
    }

    void Teardown()
    {
        if (Started)
            stopAll(immediately: true);
        cmd_list_.Clear();
        // Goes through event_ too, so that the listener is released behind the events that stopAll
        // has just queued.
        event_.Add(releaseMonoListener);
    }

    public override void OnQuit()
    {
        Teardown();
        Update(0);
    }

    public override void OnPause(bool paused)
    {
        if (!Started)
            return;
        foreach (var transport in transports_.Values)
            cmd_list_.Add(() => transport.OnPaused(paused));
    }

    public override void OnUpdate(float deltaTime)
    {
        cmd_list_.Update();
        foreach (var (_, transport) in transports_)
            transport.Update(deltaTime);
        response_timeout_.Update(deltaTime);
    }

    public override void OnFrameEnd()
    {
        foreach (var (_, transport) in transports_)
            transport.SendPendingMessages();
    }

    // ---- Queries

    public bool Started => state_ != State.kUnknown;
    public bool Connected => state_ == State.kConnected;
    public State CurrentState => state_;
    /// <summary>
    /// With HTTP and UDP this gives HTTP, as it comes earlier in Preferred. Without a transport it
    /// is the enum's zero value, for which GetTransport finds nothing.
    /// </summary>
    public TransportProtocol DefaultProtocol => Preferred.FirstOrDefault(transports_.ContainsKey);

    public string GetSessionId() => session_id_.ToString();

    public int PingTime => GetTransport(TransportProtocol.kTcp)?.PingTime ?? 0;
    public bool HasUnsentMessages => transports_.Values.Any(transport => transport.HasUnsentMessages);

    /// <summary>Whether messages would be lost if the session ended now.</summary>
    public bool HasUnconfirmedMessages => transports_.Values.Any(transport => transport.HasUnconfirmedMessages);

    public Transport GetTransport(TransportProtocol protocol = TransportProtocol.kDefault) =>
        transports_.GetValueOrDefault(protocol == TransportProtocol.kDefault ? DefaultProtocol : protocol);

    // ---- Connecting and stopping

    /// <summary>Connects with the given transport. An existing one with equal options is reused, so that a lost session can be
    /// resumed.</summary>
    public void Connect(TransportProtocol protocol, QuoEncoding encoding, ushort port, TransportOption option = null)
    {
        // The transport is created and registered at once on the caller's thread; only starting it
        // is queued.
        if (MakeTransport(protocol, encoding, port, option) is { } transport)
            Connect(transport);
    }

    public void Connect(TransportProtocol protocol = TransportProtocol.kDefault)
    {
        if (GetTransport(protocol) is { } transport)
            Connect(transport);
        else
            Log.Warning($"Session.Connect({protocol}) called but can't find a transport.");
    }

    public void Reconnect()
    {
        foreach (var (_, transport) in transports_)
            Connect(transport);
    }

    /// <summary>
    /// Either outcome ends the command: a transport that fails and stops must not hold up the
    /// commands behind it.
    /// </summary>
    void Connect(Transport transport) => cmd_list_.Add(() => connect(transport), () => transport.IsEstablished || transport.IsStopped);

    public void Stop(TransportProtocol protocol)
    {
        if (GetTransport(protocol) is { } transport)
            cmd_list_.Add(() => stop(transport), () => transport.IsStopped);
    }

    /// <summary>Stops after the pending messages are sent, or after some seconds. Commands that are still queued are dropped.</summary>
    public void Stop() => cmd_list_.Add(() => stopAll(immediately: false), () => !Started);

    Transport MakeTransport(TransportProtocol protocol, QuoEncoding encoding, ushort port, TransportOption option)
    {
        var address = server_address_ with { port = port };
        // A given option must have the class that the casts below expect: a plain TransportOption
        // for TCP or HTTP throws InvalidCastException.
        option ??= protocol switch
        {
            TransportProtocol.kTcp => new TcpTransportOption(),
            TransportProtocol.kHttp => new HttpTransportOption(),
            _ => new TransportOption(),
        };
        if (transports_.TryGetValue(protocol, out var present))
        {
            if (present.address == address && present.encoding == encoding && present.option.Equals(option))
                return present;
            // The old transport is stopped later, but it is replaced in transports_ already below,
            // so its remaining events are ignored.
            cmd_list_.Add(present.Stop);
        }
        var reliable = protocol == TransportProtocol.kTcp && option_.sessionReliability;
        Transport transport = protocol switch
        {
            TransportProtocol.kTcp => new TcpTransport(address, (TcpTransportOption)option) { encoding = encoding, IsReliable = reliable },
            TransportProtocol.kUdp => new UdpTransport(address, option) { encoding = encoding },
            TransportProtocol.kHttp => new HttpTransport(address, (HttpTransportOption)option) { encoding = encoding },
            TransportProtocol.kWebsocket => new WebsocketTransport(address, option) { encoding = encoding },
            _ => null,
        };
        if (transport == null)
        {
            Log.Error($"createTransport - {protocol} is invalid protocol type.");
            return null;
        }
        transport.sendSessionIdOnlyOnce = option_.sendSessionIdOnlyOnce;
        transport.delayedAckInterval = option_.delayedAckInterval;
        transport.allowPlainText = option_.allowPlainText;
        if (option_.encryptionPublicKey != null)
            transport.encryptionPublicKey = option_.encryptionPublicKey;
        transport.EventCallback += onTransportEvent;
        transport.ErrorCallback += (from, error) =>
        {
            if (IsCurrent(from))
                Raise(from.protocol, error);
        };
        transport.ReceivedCallback += onReceived;
        return transports_[protocol] = transport;
    }

    /// <summary>
    /// Compares the instance, not the protocol: after a change of port, the old TCP transport is no
    /// longer current although the protocol still has one.
    /// </summary>
    bool IsCurrent(Transport transport) => transports_.GetValueOrDefault(transport.protocol) == transport;

    bool connect(Transport transport)
    {
        if (!Started)
            state_ = State.kStarted;
        if (transport.Connected)
            return false;
        transport.Start();
        return true;
    }

    bool stop(Transport transport)
    {
        if (!Started || transport.IsStopped)
            return false;
        StopGently(transport);
        return true;
    }

    bool stopAll(bool immediately)
    {
        if (state_ is State.kUnknown or State.kWaitForStop)
            return false;
        state_ = State.kWaitForStop;
        foreach (var (_, transport) in transports_)
            if (immediately)
                transport.Stop();
            else
                StopGently(transport);
        // Without transports, or if they had all stopped before, no kStopped event would come to
        // end kWaitForStop.
        CheckAllStopped();
        return true;
    }

    void StopGently(Transport transport)
    {
        if (transport.Connected)
            StartRoutine(WaitAndStop(transport));
        else
            transport.Stop();
    }

    static IEnumerator WaitAndStop(Transport transport)
    {
        // Lets a frame pass, so that OnFrameEnd can send messages added in this one before
        // InProcess is first checked.
        yield return null;
        var deadline = Clock.Real + kWaitForStopTimeout;
        while (transport.InProcess && Clock.Real < deadline)
            yield return new SleepForSeconds(0.1f);
        transport.Stop();
    }

    // ---- Transport events

    void onTransportEvent(Transport transport, TransportEventType type)
    {
        if (!IsCurrent(transport))
            return;
        switch (type)
        {
            case TransportEventType.kStarted when session_id_.IsValid:
                // The id is already known, for example after a reconnect, so it needn't be
                // requested.
                Establish(transport);
                CheckAllConnected();
                break;
            case TransportEventType.kStarted:
                // One transport asks for the id on behalf of the others. UDP leaves it to a more
                // reliable one: with TCP and UDP, a UDP start that comes first does nothing here,
                // and TakeSessionId establishes UDP when TCP has got the id.
                if (
                    state_ == State.kWaitForSessionId
                    || transport.protocol == TransportProtocol.kUdp && DefaultProtocol != TransportProtocol.kUdp
                )
                    break;
                state_ = State.kWaitForSessionId;
                // Goes to the transport directly, since Send refuses a message without a body and
                // an unreliable transport that isn't established.
                transport.SendMessage(new QuorinMessage("_empty", null, EncryptionType.kDefaultEncryption), sendingFirst: true);
                break;
            case TransportEventType.kStopped:
                // Raised before the check, so that the transport's kStopped precedes the
                // session's.
                Raise(transport.protocol, type);
                CheckAllStopped();
                break;
            case TransportEventType.kReconnecting:
                Raise(transport.protocol, type);
                if (!wait_for_redirect_)
                    state_ = State.kReconnecting;
                break;
        }
    }

    void Establish(Transport transport)
    {
        // A transport that isn't connected yet is skipped here and comes back through its own
        // kStarted event.
        if (!transport.Connected || !transport.IsStandby)
            return;
        transport.SetEstablish(session_id_);
        // Callers learn of kStarted here, not when the transport reports it, so the session id is
        // set by then.
        Raise(transport.protocol, TransportEventType.kStarted);
    }

    void CheckAllConnected()
    {
        // One transport that is still connecting holds back kConnected for the session. If the
        // session is connected already, the event isn't raised again.
        if (Connected || !transports_.Values.All(transport => transport.IsEstablished))
            return;
        state_ = State.kConnected;
        Raise(SessionEventType.kConnected);
    }

    void CheckAllStopped()
    {
        // A transport in one of these phases keeps the session alive. Started turns false below,
        // so further calls don't repeat kStopped.
        if (!Started || transports_.Values.Any(transport => transport.Connected || transport.Connecting || transport.Reconnecting))
            return;
        state_ = State.kUnknown;
        response_timeout_.Clear();
        Raise(SessionEventType.kStopped);
    }

    // Events are raised in the next frame, outside the code that caused them. During a redirect they are suppressed.
    void Raise(SessionEventType type)
    {
        // The flag is tested now, but the id is read when the event runs, so kClosed carries an
        // empty id because Close has cleared it.
        if (!wait_for_redirect_)
            event_.Add(() => SessionEventCallback?.Invoke(type, GetSessionId()));
    }

    void Raise(TransportProtocol protocol, TransportEventType type)
    {
        if (!wait_for_redirect_)
            event_.Add(() =>
            {
                // The session may have stopped between queuing and running; a kStarted would then
                // come too late, while kStopped must still be passed on.
                if (Started || type != TransportEventType.kStarted)
                    TransportEventCallback?.Invoke(protocol, type);
            });
    }

    void Raise(TransportProtocol protocol, TransportError error)
    {
        if (!wait_for_redirect_)
            event_.Add(() => TransportErrorCallback?.Invoke(protocol, error));
    }

    // ---- Receiving

    void onReceived(Transport transport, string type, QuoMessage message)
    {
        if (!IsCurrent(transport) || message.sidSpecified && !TakeSessionId(transport, message.sid))
            return;
        switch (type)
        {
            // The message contained only the session id or an acknowledgement.
            case "" or "_session_opened":
                break;
            case "_session_closed":
                // During a redirect, Redirect closes the old session itself, and the commands
                // below could stop the new transports.
                if (wait_for_redirect_)
                    break;
                cmd_list_.Add(() => stopAll(immediately: true), () => !Started);
                cmd_list_.Add(Close);
                break;
            case "_sc_redirect":
                onRedirectMessage(message);
                break;
            case "_cs_redirect_connect":
                onRedirectResult(message);
                break;
            case "_maintenance":
                MaintenanceCallback?.Invoke(message);
                break;
            case "_multicast":
                MulticastMessageCallback?.Invoke(type, message);
                break;
            default:
                // Removed before the handler runs, so that the handler can wait for the same type
                // again; SetResponseTimeout would refuse it otherwise.
                if (message.msgtype2Specified)
                    response_timeout_.Remove(message.msgtype2);
                ReceivedMessageCallback?.Invoke(type, message);
                break;
        }
    }

    bool TakeSessionId(Transport transport, byte[] id)
    {
        if (session_id_.IsValid)
        {
            if (session_id_.Is(id))
                return true;
            // With this option the id isn't repeated in later messages, and a UDP datagram can get
            // lost, so the transport has to send it again. The received message is still ignored.
            if (option_.sendSessionIdOnlyOnce && transport.protocol == TransportProtocol.kUdp)
                transport.SendSessionIdAgain();
            else if (id.Length == SessionId.kArrayLength && session_id_.IsStringArray)
            {
                // The same session goes on with an id in array form: no kOpened is raised and the
                // transports aren't established again.
                session_id_.SetId(id);
                prev_session_id_.SetId(id);
                return true;
            }
            else
                Log.Warning("Received a wrong session id. This message will be ignored.");
            return false;
        }
        if (prev_session_id_.Is(id))
            return false;
        session_id_.SetId(id);
        prev_session_id_.SetId(id);
        // Queued before the transports' kStarted and the session's kConnected, so handlers see
        // them in this order.
        Raise(SessionEventType.kOpened);
        foreach (var (_, other) in transports_)
            Establish(other);
        CheckAllConnected();
        return true;
    }

    void Close()
    {
        session_id_.Clear();
        foreach (var (_, transport) in transports_)
            transport.SetAbolish();
        Raise(SessionEventType.kClosed);
    }

    // ---- Sending

    public void SendMessage(
        MessageType msg_type,
        QuoMessage message,
        TransportProtocol protocol = TransportProtocol.kDefault,
        EncryptionType enc_type = EncryptionType.kDefaultEncryption
    ) => Send(new QuorinMessage(QuorinMessage.Number, message, enc_type, msg_type), protocol);

    public void SendMessage(
        string msg_type,
        QuoMessage message,
        TransportProtocol protocol = TransportProtocol.kDefault,
        EncryptionType enc_type = EncryptionType.kDefaultEncryption
    ) => Send(new QuorinMessage(msg_type, message, enc_type), protocol);

    void Send(QuorinMessage outgoing, TransportProtocol protocol)
    {
        // The packet couldn't be written, which was already logged. Sending the message without a body would confuse the server.
        if (outgoing.message == null)
        {
            DroppedMessageCallback?.Invoke(outgoing.msg_type, null);
            return;
        }
        // Resolved before Keep, which looks up the real protocol in the redirect list.
        if (protocol == TransportProtocol.kDefault)
            protocol = DefaultProtocol;
        // The token must get through during a redirect, because the new server's answer to it ends
        // the redirect.
        var isToken = outgoing.msg_type == "_cs_redirect_connect";
        if (wait_for_redirect_ && option_.useRedirectQueue && !isToken)
        {
            Keep(protocol, outgoing);
            return;
        }
        var transport = GetTransport(protocol);
        // A reliable transport takes messages even before it is established; with another one, a
        // message sent too early is dropped below.
        if (transport != null && (transport.IsReliable || transport.IsEstablished) && (!wait_for_redirect_ || isToken))
        {
            transport.SendMessage(outgoing);
            return;
        }
        var reason =
            wait_for_redirect_ ? "Now redirecting to another server."
            : transport == null ? $"There's no {protocol} transport."
            : $" {transport.str_protocol}:{transport.state}";
        // The number is appended to the name: '_int#1001' for type 1001, but 'login0' for a
        // message sent by the name 'login'.
        Log.Warning($"SendMessage - '{outgoing.msg_type}{(int)outgoing.id}' message skipped. {reason} session:{state_}");
        DroppedMessageCallback?.Invoke(outgoing.msg_type, outgoing.message);
    }

    /// <summary>Starts waiting for an answer of a type. Returns false if it is already being waited for.</summary>
    public bool SetResponseTimeout(MessageType msg_type, float waiting_time) => response_timeout_.Add((int)msg_type, waiting_time);

    /// <summary>
    /// onReceived already ends the wait when a message with this number arrives; this call is for
    /// giving up sooner.
    /// </summary>
    public bool RemoveResponseTimeout(MessageType msg_type) => response_timeout_.Remove((int)msg_type);
}
