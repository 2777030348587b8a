using System.Globalization;

namespace Vandor.Client.Session;

/// <summary>Ciphers of one connection: those that the server offers, their keys, and the choice for each message. The transport's server
/// key overrides the common one. If a key is set, a server that offers no encryption is refused.</summary>
public sealed class QuorinEncryptor(byte[] encryption_pub_key_, bool allowPlainText)
{
    const string kEncryptionHandshakeBegin = "HELLO!";

    static byte[] default_pub_key_;

    static void ResetStatics() => default_pub_key_ = null;

    /// <summary>Public key of the servers, as 64 hexadecimal characters. Must be set before the first session is created.</summary>
    public static string public_key
    {
        set => default_pub_key_ = string.IsNullOrEmpty(value) ? null : Sodium.UnHexifyKey(value);
    }

    readonly Dictionary<EncryptionType, Encryptor> encryptors_ = [];
    EncryptionType default_encryptor_;

    byte[] ServerKey => encryption_pub_key_ ?? default_pub_key_;

    public IEnumerable<EncryptionType> Agreed => encryptors_.Keys.Where(Encryptor.IsSecret).Order();

    bool createEncryptor(EncryptionType type)
    {
        if (encryptors_.ContainsKey(type))
            return true;
        if (ServerKey != null && !allowPlainText && !Encryptor.IsSecret(type))
            return false;
        if (Encryptor.Create(type) is not { } made)
            return false;
        encryptors_.Add(type, made);
        if (default_encryptor_ == EncryptionType.kNoneEncryption)
            default_encryptor_ = type;
        return true;
    }

    public void setEncryption(EncryptionType type)
    {
        if (createEncryptor(type))
            default_encryptor_ = type;
    }

    public EncryptionType getEncryption(EncryptionType enc_type) =>
        enc_type == EncryptionType.kDefaultEncryption ? default_encryptor_ : enc_type;

    static void parseEncryptionHeader(string value, out string type, out string header)
    {
        var dash = value.IndexOf('-');
        (type, header) =
            value == " " ? ("", "")
            : dash < 0 ? (value, value)
            : (value[..dash], value[(dash + 1)..]);
    }

    static EncryptionType Parse(string number) =>
        int.TryParse(number, NumberStyles.None, CultureInfo.InvariantCulture, out var type)
            ? (EncryptionType)type
            : EncryptionType.kNoneEncryption;

    /// <summary>Handles a handshake message. Returns true when all ciphers are ready. Throws if the server offers no allowed
    /// cipher.</summary>
    public bool doHandshaking(string value)
    {
        parseEncryptionHeader(value, out var type, out var header);
        if (type == kEncryptionHandshakeBegin)
        {
            if (header.Length > 0)
                foreach (var number in header.Split(','))
                    createEncryptor(Parse(number));
            if (ServerKey != null && !allowPlainText && !encryptors_.Keys.Any(Encryptor.IsSecret))
                throw new FrameException("The server offers no secure encryption.");
        }
        else if (
            !encryptors_.TryGetValue(Parse(type), out var encryptor)
            || encryptor.state != Encryptor.State.kHandshaking
            || !encryptor.Handshake(header)
        )
            return false;
        return encryptors_.Values.All(encryptor => encryptor.state == Encryptor.State.kEstablished);
    }

    /// <summary>Creates the key pair for a cipher and returns the public key, or null without a server key.</summary>
    public string generatePublicKey(EncryptionType type) =>
        ServerKey != null && encryptors_.TryGetValue(type, out var encryptor) ? encryptor.generatePublicKey(ServerKey) : null;

    // Last used ciphers, cached because the next message usually has the same. One for each thread: writing and reading.
    Encryptor encrypting_,
        decrypting_;
    string decrypting_value_;

    public bool encryptMessage(Span<byte> body, EncryptionType type)
    {
        if (type == EncryptionType.kNoneEncryption)
            return true;
        if (encrypting_?.type != type && !encryptors_.TryGetValue(type, out encrypting_))
            return false;
        return encrypting_.state == Encryptor.State.kEstablished && (body.IsEmpty || encrypting_.Encrypt(body));
    }

    public bool decryptMessage(Span<byte> body, string value)
    {
        if (ReferenceEquals(value, decrypting_value_))
            return decrypting_.Decrypt(body);
        parseEncryptionHeader(value, out var type, out var header);
        var plain = type.Length == 0;
        // After a key exchange, unencrypted messages are refused, because anybody could have inserted them.
        if (plain)
            return !encryptors_.Keys.Any(Encryptor.IsSecret) || allowPlainText;
        if (header.Length > 0 || !encryptors_.TryGetValue(Parse(type), out var encryptor))
            return false;
        (decrypting_, decrypting_value_) = (encryptor, value);
        return encryptor.Decrypt(body);
    }
}
