using System.Security.Cryptography;

namespace Vandor.Client.Session;

// Sequence numbers and acknowledgements, resending after a reconnect, and the changes of the session's state.
public abstract partial class Transport
{
    // Sequence numbers wrap around, so compare them by their distance.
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
        // The writing thread reads these without the lock; an acknowledgement that is one message old does no harm.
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

    // After a reconnect the server has acknowledged what it received; send the rest again before anything new.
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
                    seq_ = BitConverter.ToUInt32(RandomNumberGenerator.GetBytes(4));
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

    /// <summary>Called when the session is over. Clears the session id, the sequence numbers and all queued messages.</summary>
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

    /// <summary>Sends the session id with the next message again, because the server doesn't know it any more.</summary>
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
}
