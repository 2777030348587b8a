namespace Vandor.Client.Session;

public enum SessionEventType
{
    kOpened,
    kConnected,
    kStopped,
    kClosed,
    kRedirectStarted,
    kRedirectSucceeded,
    kRedirectFailed,
}

public enum TransportEventType
{
    kStarted,
    kStopped,
    kReconnecting,
}

public enum TransportProtocol
{
    kDefault,
    kTcp,
    kUdp,
    kHttp,
    kWebsocket,
}

public enum QuoEncoding
{
    kNone,
    kJson,
    kProtobuf,
}

public sealed record TransportError(TransportError.Type type, string message)
{
    public enum Type
    {
        kNone,
        kStartingFailed,
        kConnectionTimeout,
        kEncryptionFailed,
        kDeserializeFailed,
        kSendingFailed,
        kReceivingFailed,
        kRequestFailed,
        kWebsocketError,
        kDisconnected,
    }

    public static readonly TransportError None = new(Type.kNone, "");
}

public sealed record SessionOption
{
    /// <summary>Whether TCP messages are numbered, acknowledged and sent again, so that a lost connection loses none.</summary>
    public bool sessionReliability { get; init; }

    /// <summary>Seconds for which acknowledgements are collected; 0 sends one after each read.</summary>
    public float delayedAckInterval { get; init; }
    public bool sendSessionIdOnlyOnce { get; init; }
    public int redirectTimeout { get; init; } = 10;

    /// <summary>Whether messages sent during a redirect are queued for the new server.</summary>
    public bool useRedirectQueue { get; init; }
    public string encryptionPublicKey { get; init; }

    /// <summary>Whether unencrypted messages are accepted although a server key is set. For tests on one machine.</summary>
    public bool allowPlainText { get; init; }
}

/// <summary>Options of a transport. They are compared by value: a new connect with equal options reuses the transport.</summary>
public record TransportOption
{
    public EncryptionType Encryption { get; init; } = EncryptionType.kDefaultEncryption;
    public QuoCompressionType CompressionType { get; init; }
    public bool SequenceValidation { get; init; }

    /// <summary>Seconds to establish the session after a start or a lost connection; 0 means no limit.</summary>
    public float ConnectionTimeout { get; init; }

    /// <summary>Creates a custom compressor, used in place of the one for CompressionType.</summary>
    public Func<QuorinCompressor> CreateCompressor { get; init; }
}

public sealed record TcpTransportOption : TransportOption
{
    public const int kPingIntervalDefault = 3;

    public bool AutoReconnect { get; init; }
    public bool DisableNagle { get; init; }
    public bool EnablePing { get; init; }
    public int PingIntervalSeconds { get; init; }
    public float PingTimeoutSeconds { get; init; }
    public bool UseTLS { get; init; }
}

public sealed record HttpTransportOption : TransportOption
{
    public bool HTTPS { get; init; }

    /// <summary>Whether requests are sent through the engine's WebRequest.</summary>
    public bool UseWWW { get; init; }
}

public record HostAddr(string host, ushort port)
{
    public override string ToString() => $"{host}:{port}";
}
