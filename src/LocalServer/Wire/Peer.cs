/*
 * Carries one client connection from greeting to end. Run sends the offer, then receives bytes in
 * a loop; each complete frame goes through Take, which sets a key, opens a session or passes the
 * frame to Read for decryption and decoding. Messages of an attached session gather in _taken and
 * are handed over once per receive. In the other direction the session frames and encrypts its
 * packets with Add and sends them with Send. Cut ends it from any thread by disposing the socket,
 * after which Run detaches the session.
 */
using System.Net;
using System.Net.Sockets;

namespace Vandor.LocalServer.Wire;

/// <summary>One connection of a client: does the handshake and then carries the packets of a session.</summary>
sealed class Peer(WireServer server, Socket socket)
{
    /// <summary>Maximum size of a frame, in bytes, from a client that hasn't signed in yet, and from one that has. The largest requests of
    /// the game are much smaller.</summary>
    const int LongestOfStrangers = 1 << 16,
        LongestOfPlayers = 1 << 20;

    readonly FrameReader _reader = new("Server") { Longest = LongestOfStrangers };
    readonly Envelopes _envelopes = new();
    readonly Dictionary<EncryptionType, Encryptor> _ciphers = [];
    readonly List<QuoMessage> _taken = [];
    EncryptionType _cipher;
    Encryptor? _decrypting;
    string? _decryptingHeader;
    /// <summary>
    /// Volatile because the receiving path sets it while Standing is read from the accepting path
    /// and the loop.
    /// </summary>
    volatile ServerSession? _session;
    Line.End? _line;
    Task _parting = Task.CompletedTask;
    /// <summary>
    /// Continuations run asynchronously because Cut can be called under the session's lock, and Run
    /// must not resume inside it.
    /// </summary>
    readonly TaskCompletionSource _cut = new(TaskCreationOptions.RunContinuationsAsynchronously);
    /// <summary>
    /// Starts at the present, so a client that never sends anything is silent since it connected.
    /// </summary>
    double _heard = server.Loop.Now;

    /// <summary>When the client last sent something, on the loop's clock.</summary>
    public double Heard => Volatile.Read(ref _heard);

    public Standing Standing => _session is { } session ? server.StandingOf(session) : Standing.Unknown;

    public async Task Run()
    {
        // Counted as background work until the greeting is sent.
        var isComing = 1;
        Background.Add(isComing);
        try
        {
            _line = Line.Join(server.Port, ((IPEndPoint)socket.RemoteEndPoint!).Port, isServer: true);
            socket.NoDelay = true;
            var greeting = new FrameBuffer();
            greeting.AddOffer(server.Offer);
            await Send(greeting.Written).ConfigureAwait(false);
            Background.Add(-isComing);
            isComing = 0;
            // The first offered type that Create supports encrypts everything sent; the client may
            // use any of them. Reading starts only afterwards, so no answer can arrive before its
            // cipher exists.
            foreach (var number in server.Offer.Split(',', StringSplitOptions.RemoveEmptyEntries))
                if (Encryptor.Create((EncryptionType)int.Parse(number)) is { } cipher)
                {
                    _ciphers.Add(cipher.type, cipher);
                    if (_cipher == EncryptionType.kNoneEncryption)
                        _cipher = cipher.type;
                }
            while (true)
            {
                var count = await socket.ReceiveAsync(_reader.Free, SocketFlags.None).ConfigureAwait(false);
                if (count == 0)
                    break;
                // Linux can return to delayed acknowledgements by itself, so this is repeated
                // after every receive.
                Acknowledge();
                Volatile.Write(ref _heard, server.Loop.Now);
                var passed = server.Fuse.Pass(count);
                _reader.Received(passed);
                while (Next(out var frame))
                    Take(frame);
                // Without a session this is null and nothing is waited for.
                var isHeard = _session?.Take(_taken, passed);
                _taken.Clear();
                _line?.Took(count);
                await _parting.ConfigureAwait(false);
                // The task is unfinished while the session has too much unhandled data, and not
                // reading on slows the client. Waiting for _cut too lets a broken connection end
                // without the handlers.
                if (isHeard is { IsCompleted: false })
                    await Task.WhenAny(isHeard, _cut.Task).ConfigureAwait(false);
                if (passed < count)
                    break;
            }
        }
        catch (Exception error) when (error is SocketException or ObjectDisposedException) { }
        catch (Exception error)
        {
            Log.Warning("[server] A connection was closed: " + error.Message);
        }
        finally
        {
            Cut();
            server.Remove(this);
            _session?.Detach(this);
            _line?.Stops();
            // Changes nothing once the greeting is sent, as isComing is 0 then; otherwise it takes
            // back the 1 added at the start.
            Background.Add(-isComing);
        }
    }

    /// <summary>Acknowledges received data at once. The client sends its next small packet only after that, and Linux waits up to 40 ms with
    /// it.</summary>
    void Acknowledge()
    {
        const int Tcp = 6,
            QuickAck = 12;
        if (OperatingSystem.IsLinux())
            socket.SetRawSocketOption(Tcp, QuickAck, On);
    }

    static readonly byte[] On = [1, 0, 0, 0];

    bool Next(out Frame frame)
    {
        // Checked before each frame, so signing in raises the limit even for frames already
        // received.
        if (_reader.Longest == LongestOfStrangers && Standing > Standing.Unknown)
            _reader.Longest = LongestOfPlayers;
        return _reader.Next(out frame);
    }

    void Take(Frame frame)
    {
        // A shortcut for the same string instance as last time; an equal copy is merely parsed
        // again. Empty frames must go on to the session request below.
        if (ReferenceEquals(frame.Encryption, _decryptingHeader) && frame.Length > 0)
        {
            Read(frame, _decrypting);
            return;
        }
        // "104-ab" gives type 104 and the key "ab", "104-" gives type 104 without a key, and text
        // without a dash means no encryption.
        var dash = frame.Encryption.IndexOf('-');
        var header = dash < 0 ? "" : frame.Encryption[(dash + 1)..];
        Encryptor? cipher = null;
        if (
            dash > 0
            && (!int.TryParse(frame.Encryption.AsSpan(0, dash), out var type) || !_ciphers.TryGetValue((EncryptionType)type, out cipher))
        )
            throw new FrameException($"The client uses the encryption '{frame.Encryption}', which the server didn't offer.");
        // Returns before the check for an empty frame, so a frame that brings a key never opens a
        // session.
        if (header.Length > 0)
        {
            cipher!.AcceptPublicKey(Sodium.UnHexifyKey(header), server.Secret);
            return;
        }
        if (frame.Length == 0)
        {
            // An empty frame asks for a new session.
            _session ??= server.Open(this);
            return;
        }
        Read(frame, cipher);
        if (cipher is not null)
            (_decrypting, _decryptingHeader) = (cipher, frame.Encryption);
    }

    void Read(Frame frame, Encryptor? cipher)
    {
        // Plain messages are accepted only if none of the offered ciphers is secret.
        if (cipher is null ? _ciphers.Keys.Any(Encryptor.IsSecret) : !cipher.Decrypt(frame.Body))
            throw new FrameException("A message can't be decrypted.");
        var message = _envelopes.Read(frame.Block, frame.Start, frame.Length);
        // The first message of a connection without a session only resumes one: its id and
        // acknowledgement are used, and the rest is dropped.
        if (_session is null)
        {
            if (!message.sidSpecified || server.Find(message.sid) is not { } session)
            {
                SayClosed(message.sidSpecified ? message.sid : []);
                return;
            }
            session.Attach(this, message.ackSpecified ? message.ack : null);
            _session = session;
            return;
        }
        if (message.sidSpecified && !message.sid.AsSpan().SequenceEqual(_session.IdBytes))
            throw new FrameException("A message belongs to another session.");
        _taken.Add(message);
    }

    // Tells a client that its session no longer exists. It then signs in again.
    void SayClosed(byte[] id)
    {
        var buffer = new FrameBuffer();
        var writer = new WireWriter();
        Add(buffer, writer, new QuoMessage { sid = id, msgtype = "_session_closed" });
        _parting = Send(buffer.Written).AsTask();
    }

    public void Add(FrameBuffer buffer, WireWriter writer, QuoMessage message)
    {
        writer.Clear();
        message.Write(writer);
        Add(buffer, writer.Written);
    }

    public void Add(FrameBuffer buffer, ReadOnlySpan<byte> message)
    {
        var body = buffer.Add(message, _cipher);
        if (_cipher != EncryptionType.kNoneEncryption && !_ciphers[_cipher].Encrypt(body))
            throw new FrameException("There is no key yet to encrypt a message.");
    }

    public async ValueTask Send(ReadOnlyMemory<byte> bytes)
    {
        // With the fuse at 100, sending 60 and then 80 bytes passes 60 and then 40, after which
        // the connection is cut.
        var passed = server.Fuse.Pass(bytes.Length);
        var isCut = passed < bytes.Length;
        bytes = bytes[..passed];
        _line?.Sends(bytes.Length);
        while (!bytes.IsEmpty)
            bytes = bytes[await socket.SendAsync(bytes, SocketFlags.None).ConfigureAwait(false)..];
        if (isCut)
            Cut();
    }

    public void Cut()
    {
        _line?.HangsUp();
        socket.Dispose();
        _cut.TrySetResult();
    }
}
