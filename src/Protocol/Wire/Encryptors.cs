using System.Buffers.Binary;
using System.Globalization;
using System.Numerics;
using System.Security.Cryptography;

namespace Vandor.Protocol.Wire;

public enum EncryptionType
{
    kNoneEncryption = 0,

    /// <summary>Lets the transport choose the cipher; this value is never sent.</summary>
    kDefaultEncryption = 100,
    kDummyEncryption = 101,
    kZekoEngine1Encryption = 102,
    kZekoEngine2Encryption = 103,
    kChaCha20Encryption = 104,
    kAes128Encryption = 105,
}

/// <summary>Cipher of one connection. It changes bodies in place. If it returns false, the message must not be sent or trusted.</summary>
public abstract class Encryptor(EncryptionType type, string name, Encryptor.State initial = Encryptor.State.kEstablished)
{
    public enum State
    {
        kHandshaking,
        kEstablished,
    }

    public EncryptionType type { get; } = type;
    public string name { get; } = name;
    public State state { get; protected set; } = initial;

    public virtual bool Handshake(string in_header) => true;

    public virtual void Reset() { }

    /// <summary>Client side of the key exchange: creates a key pair and the session's keys. Returns the public key as text, or "" for a
    /// cipher without one.</summary>
    public virtual string generatePublicKey(byte[] server_pub_key) => "";

    /// <summary>Server side of the key exchange.</summary>
    public virtual void AcceptPublicKey(byte[] client_pub_key, byte[] secret) { }

    public abstract bool Encrypt(Span<byte> body);
    public abstract bool Decrypt(Span<byte> body);

    public static Encryptor? Create(EncryptionType type) =>
        type switch
        {
            EncryptionType.kDummyEncryption => new Encryptor0(),
            EncryptionType.kZekoEngine1Encryption => new Encryptor1(),
            EncryptionType.kZekoEngine2Encryption => new Encryptor2(),
            EncryptionType.kChaCha20Encryption => new EncryptorChacha20(),
            EncryptionType.kAes128Encryption => new EncryptorAes128(),
            _ => null,
        };

    /// <summary>Whether the cipher protects messages from third parties.</summary>
    public static bool IsSecret(EncryptionType type) => type is EncryptionType.kChaCha20Encryption or EncryptionType.kAes128Encryption;
}

public sealed class Encryptor0() : Encryptor(EncryptionType.kDummyEncryption, "dummy")
{
    public override bool Encrypt(Span<byte> body) => true;

    public override bool Decrypt(Span<byte> body) => true;
}

/// <summary>Masks messages with numbers from a counter that both sides advance with each message. This isn't secure.</summary>
public sealed class Encryptor1() : Encryptor(EncryptionType.kZekoEngine1Encryption, "zke1", State.kHandshaking)
{
    // Client and server must use the same numbers. Any pair that gives the full period works.
    const uint Multiplier = 1664525,
        Increment = 1013904223;

    uint enc_key_,
        dec_key_;

    public override bool Handshake(string in_header)
    {
        if (!uint.TryParse(in_header, NumberStyles.None, CultureInfo.InvariantCulture, out var key))
            return false;
        enc_key_ = dec_key_ = key;
        state = State.kEstablished;
        return true;
    }

    public override void Reset() => state = State.kHandshaking;

    public override bool Encrypt(Span<byte> body) => Mask(ref enc_key_, body);

    public override bool Decrypt(Span<byte> body) => Mask(ref dec_key_, body);

    static bool Mask(ref uint key, Span<byte> body)
    {
        key = key * Multiplier + Increment;
        var word = BitOperations.RotateLeft(key, (int)(key % 16));
        Span<byte> mask = stackalloc byte[4];
        BinaryPrimitives.WriteUInt32LittleEndian(mask, word);
        var whole = body.Length & ~3;
        for (var i = 0; i < whole; i++)
            body[i] ^= mask[i & 3];
        var last = Bits.Left((byte)key, (int)(key % 8));
        for (var i = whole; i < body.Length; i++)
            body[i] ^= last;
        return true;
    }
}

public sealed class Encryptor2() : Encryptor(EncryptionType.kZekoEngine2Encryption, "zke2")
{
    public override bool Encrypt(Span<byte> body)
    {
        foreach (ref var value in body)
            value = Bits.Left((byte)(value ^ body.Length), body.Length % 8);
        return true;
    }

    public override bool Decrypt(Span<byte> body)
    {
        foreach (ref var value in body)
            value = (byte)(Bits.Left(value, 8 - body.Length % 8) ^ body.Length);
        return true;
    }
}

static class Bits
{
    public static byte Left(byte value, int count) => (byte)(value << (count & 7) | value >> (8 - (count & 7)));
}

/// <summary>Base class of ciphers whose keys come from an X25519 key exchange, repeated for every connection.</summary>
public abstract class AgreedEncryptor(EncryptionType type, string name) : Encryptor(type, name)
{
    protected bool HasKeys { get; private set; }

    public override string generatePublicKey(byte[] server_pub_key)
    {
        var secret = Sodium.RandomBytes(Sodium.KeySize);
        var own = Sodium.ScalarMultBase(secret);
        SetKeys(Digest(Sodium.ScalarMult(secret, server_pub_key), own, server_pub_key), server: false);
        HasKeys = true;
        return Convert.ToHexStringLower(own);
    }

    public override void AcceptPublicKey(byte[] client_pub_key, byte[] secret)
    {
        SetKeys(Digest(Sodium.ScalarMult(secret, client_pub_key), client_pub_key, Sodium.ScalarMultBase(secret)), server: true);
        HasKeys = true;
    }

    public override void Reset() => HasKeys = false;

    static byte[] Digest(byte[] shared, byte[] client, byte[] server) => SHA512.HashData([.. shared, .. client, .. server]);

    protected abstract void SetKeys(ReadOnlySpan<byte> digest, bool server);
}

public sealed class EncryptorChacha20() : AgreedEncryptor(EncryptionType.kChaCha20Encryption, "chacha20")
{
    byte[] enc_key_ = [],
        enc_nonce_ = [],
        dec_nonce_ = [];
    ulong enc_idx_,
        dec_idx_;

    protected override void SetKeys(ReadOnlySpan<byte> digest, bool server)
    {
        enc_key_ = digest[..32].ToArray();
        var (down, up) = (digest[32..40].ToArray(), digest[40..48].ToArray());
        (dec_nonce_, enc_nonce_) = server ? (up, down) : (down, up);
        enc_idx_ = dec_idx_ = 0;
    }

    public override bool Encrypt(Span<byte> body) => HasKeys && Apply(body, enc_nonce_, ref enc_idx_);

    public override bool Decrypt(Span<byte> body) => HasKeys && Apply(body, dec_nonce_, ref dec_idx_);

    // Advance the counter by the number of bytes, not by the cipher's blocks of 64 bytes: the other side does the same.
    bool Apply(Span<byte> body, byte[] nonce, ref ulong index)
    {
        if (!Sodium.StreamChacha20XorIc(body, nonce, enc_key_, index))
            return false;
        index += (ulong)body.Length;
        return true;
    }
}

public sealed class EncryptorAes128() : AgreedEncryptor(EncryptionType.kAes128Encryption, "aes128")
{
    Aes? _key;
    byte[] enc_nonce_ = [],
        dec_nonce_ = [];

    protected override void SetKeys(ReadOnlySpan<byte> digest, bool server)
    {
        _key?.Dispose();
        _key = Aes.Create();
        _key.Key = digest[..16].ToArray();
        var (down, up) = (digest[16..32].ToArray(), digest[32..48].ToArray());
        (dec_nonce_, enc_nonce_) = server ? (up, down) : (down, up);
    }

    public override bool Encrypt(Span<byte> body) => HasKeys && Apply(body, enc_nonce_);

    public override bool Decrypt(Span<byte> body) => HasKeys && Apply(body, dec_nonce_);

    bool Apply(Span<byte> body, byte[] nonce)
    {
        var counter = BinaryPrimitives.ReadUInt128BigEndian(nonce);
        Span<byte> stream = stackalloc byte[1024];
        while (!body.IsEmpty)
        {
            for (var at = 0; at < stream.Length; at += 16)
                BinaryPrimitives.WriteUInt128BigEndian(stream[at..], counter++);
            _key!.EncryptEcb(stream, stream, PaddingMode.None);
            var count = Math.Min(stream.Length, body.Length);
            for (var i = 0; i < count; i++)
                body[i] ^= stream[i];
            body = body[count..];
        }
        // Increment the nonce for the next message, as a number with its lowest byte first, although the counter above reads it the other
        // way round. The other side does the same.
        for (var i = 0; i < nonce.Length && ++nonce[i] == 0; i++) { }
        return true;
    }
}
