/*
 * Turns errors into either a new connection attempt or a stop. Failures reach onFailure or
 * onDisconnected, which report through Tell and then call onAutoReconnect or queue Stop. The
 * reconnect timer calls onStart, and a further failure leads back here with a wait that grows up
 * to a limit, until the session is established or the connection timeout, if one is set, queues
 * Stop.
 */
namespace Vandor.Client.Session;

// Handling of failed connections and timeouts.
public abstract partial class Transport
{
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
        // Queued, because Stop clears the timer list that is running this callback.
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

    /// <summary>Handles errors while connecting or encrypting. Before the session is established there is another attempt, but never after
    /// a failed encryption, because it would fail again.</summary>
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
        // An error that arrives after Stop must not open a connection again.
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
            // SetEstablish removed the first timeout, so the new attempts need their own.
            // Otherwise the one from Start still runs.
            if (wasEstablished)
                setConnectionTimeout();
            EventCallback?.Invoke(this, TransportEventType.kReconnecting);
        }
        // The waits are 1, 2, 4 and 8 times ReconnectPace, then stay at 8.
        var wait = exponential_time_;
        if (exponential_time_ < 8)
            exponential_time_ *= 2;
        // Uses onStart, because Start returns at once unless the state is kUnknown.
        timer_.Add(new QuorinTimer("reconnect", wait * ReconnectPace, onStart), removeOld: true);
    }

    /// <summary>Factor for the waits between connection attempts. Tests reduce it.</summary>
    internal static float ReconnectPace = 1;

    static void ResetStatics() => ReconnectPace = 1;
}
