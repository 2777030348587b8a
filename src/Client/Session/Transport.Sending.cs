namespace Vandor.Client.Session;

// Encoding and sending of messages.
public abstract partial class Transport
{
    /// <summary>Sends a message. With sendingFirst it is sent before the session is established; all others wait for that, in
    /// order.</summary>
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

    /// <summary>Sends the collected messages. Called after the update and at the end of the frame, so that all messages of a frame share
    /// one write.</summary>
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
        // After a reconnect, wait until the server has told which messages it is missing. New messages sent before that would look like a
        // gap.
        if (own == own_ && (!HasSomethingToSend || !session_id_.IsValid || state_ == State.kWaitForAck))
            return false;
        batch.Own.AddRange(own);
        own.Clear();
        if (own != own_)
            return true;
        // Limit the size, so that the server can read one part while the next is being written.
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
                QuorinMessage.Serialize(envelope, encoding, batch.Writer);
            }
            Add(connection, batch, message.enc_type);
        }
        for (ReadOnlySpan<byte> rest = batch.Encoded.AsSpan(0, batch.Length); !rest.IsEmpty; )
        {
            batch.Writer.Clear();
            var message = Outbox.Next(ref rest, out var type);
            if (batch.Id != null && encoding == QuoEncoding.kJson)
                JsonEnvelopes.WriteWithId(message, batch.Id, batch.Writer);
            else
            {
                batch.Writer.Raw(message);
                if (batch.Id != null)
                    Envelopes.WriteId(batch.Writer, batch.Id);
            }
            Add(connection, batch, type);
        }
    }

    // The client's protocol version is sent only with the first message.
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

    // Number and encode the message now, so that only bytes are kept until the acknowledgement. The session id is added when the message is
    // sent, because a later connection may have to send it again.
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
        QuorinMessage.Serialize(envelope, encoding, encoder_);
        outbox_.Add(envelope.seq, message.enc_type, encoder_.Written);
    }
}
