using System.Globalization;

namespace Vandor.Client.Session;

/// <summary>The ciphers of one connection: which ones the server offers, their keys, and which one a message takes. A transport's own
/// server key overrides the common one; and with a key known, whoever answers without it is not that server.</summary>
public sealed class QuorinEncryptor(byte[] encryption_pub_key_, bool allowPlainText)
{
    const string kEncryptionHandshakeBegin = "HELLO!";

    static byte[] default_pub_key_;

    static void ResetStatics() => default_pub_key_ = null;

    /// <summary>The server's key for all transports, as 64 hexadecimal characters; set before any session is made.</summary>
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

    /// <summary>Takes a greeting message. True when every cipher is ready; throws when the server offers none that may be used.</summary>
    public bool doHandshaking(string value)
    {
        parseEncryptionHeader(value, out var type, out var header);
        if (type == kEncryptionHandshakeBegin)
        {
            if (header.Length > 0)
                foreach (var number in header.Split(','))
                    createEncryptor(Parse(number));
            if (ServerKey != null && !allowPlainText && !encryptors_.Keys.Any(Encryptor.IsSecret))
                throw new FrameException("The server offers no encryption that keeps a secret.");
        }
        else if (
            !encryptors_.TryGetValue(Parse(type), out var encryptor)
            || encryptor.state != Encryptor.State.kHandshaking
            || !encryptor.Handshake(header)
        )
            return false;
        return encryptors_.Values.All(encryptor => encryptor.state == Encryptor.State.kEstablished);
    }

    /// <summary>Makes this connection's keys; answers the public half, null when there is no server key to agree with.</summary>
    public string generatePublicKey(EncryptionType type) =>
        ServerKey != null && encryptors_.TryGetValue(type, out var encryptor) ? encryptor.generatePublicKey(ServerKey) : null;

    // The ciphers of the last messages, one for the writing and one for the reading thread: the next ones mostly take the same.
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
        // Once a secret is agreed, nobody may slip in a message without it.
        if (plain)
            return !encryptors_.Keys.Any(Encryptor.IsSecret) || allowPlainText;
        if (header.Length > 0 || !encryptors_.TryGetValue(Parse(type), out var encryptor))
            return false;
        (decrypting_, decrypting_value_) = (encryptor, value);
        return encryptor.Decrypt(body);
    }
}
