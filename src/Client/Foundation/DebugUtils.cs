/*
 * Writes log lines through Base.Log; only lines logged with a channel pass the filter set by
 * SetChannel, while the others are written regardless of it.
 */
namespace Vandor.Client;

/// <summary>
/// Each channel is a single bit, so several can be combined with |.
/// </summary>
[Flags]
public enum eDebugChannel
{
    GAME = 1,
    SYSTEM = 2,
    NETWORK = 4,
    PURCHASE = 8,
    PLAYER = 16,
    NPC = 32,
    MOB = 64,
    BOSS = 128,
    PET = 256,
    VEHICLE = 512,
    EFFECT = 1024,
    ANIMATION = 2048,
    UI = 4096,
    ETC = 8192,
    /// <summary>
    /// Covers 16 bits, so new channels up to 32768 are included.
    /// </summary>
    ALL = 65535,
}

/// <summary>Log with channels, so that a developer can select which lines are written.</summary>
public static class DebugUtils
{
    public const string CHANNEL_PREFIX = "[*] LOG_";
    static eDebugChannel eChannel = eDebugChannel.ALL;

    static void ResetStatics() => eChannel = eDebugChannel.ALL;

    public static void SetChannel(eDebugChannel channel) => eChannel = channel;

    public static void Log(eDebugChannel channel, object message)
    {
        if (FlagsUtils.Is(eChannel, channel))
            Base.Log.Info($"{CHANNEL_PREFIX}{channel} : {message}");
    }

    public static void Log(object message) => Base.Log.Info($"{message}");

    public static void LogWarning(object message) => Base.Log.Warning($"{message}");

    public static void LogError(object message) => Base.Log.Error($"{message}");

    /// <summary>
    /// The message is empty because the exception itself carries the details.
    /// </summary>
    public static void LogException(Exception exception) => Base.Log.Error("", exception);

    /// <summary>
    /// Throws in release builds too, unlike Debug.Assert.
    /// </summary>
    public static void AssertTrue(bool condition, string msg)
    {
        if (!condition)
            throw new InvalidOperationException(msg);
    }
}
