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
    /// <summary>TCP transports number, acknowledge and resend, so that a lost connection loses no message.</summary>
    public bool sessionReliability { get; init; }

    /// <summary>0 acknowledges after each reading; more collects for so many seconds.</summary>
    public float delayedAckInterval { get; init; }
    public bool sendSessionIdOnlyOnce { get; init; }
    public int redirectTimeout { get; init; } = 10;

    /// <summary>Keeps what is sent during a move to another server, and sends it there.</summary>
    public bool useRedirectQueue { get; init; }
    public string encryptionPublicKey { get; init; }

    /// <summary>Lets a server that holds a key talk in the clear all the same; for tests on one machine.</summary>
    public bool allowPlainText { get; init; }
}

/// <summary>Equal options can share one transport.</summary>
public record TransportOption
{
    public EncryptionType Encryption { get; init; } = EncryptionType.kDefaultEncryption;
    public QuoCompressionType CompressionType { get; init; }
    public bool SequenceValidation { get; init; }

    /// <summary>Seconds from the start, or from the loss of a connection, until the session stands; 0 waits for ever.</summary>
    public float ConnectionTimeout { get; init; }

    /// <summary>A compressor of the game's own, in place of the one of the type.</summary>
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

    /// <summary>Requests go through the engine's own, as those of all other pages do.</summary>
    public bool UseWWW { get; init; }
}

public record HostAddr(string host, ushort port)
{
    public override string ToString() => $"{host}:{port}";
}
