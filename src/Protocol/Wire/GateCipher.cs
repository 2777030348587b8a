using System.Security.Cryptography;
using System.Text;

namespace Vandor.Protocol.Wire;

/// <summary>Encrypts the messages between the gate service and the client. Every client knows the key, so this isn't secure; it is only
/// part of the format.</summary>
public sealed class GateCipher(string key, string vector)
{
    /// <summary>Whether the text has a valid length for a key.</summary>
    public static bool IsKey(string text) => Encoding.UTF8.GetByteCount(text) is 16 or 24 or 32;

    public string Close(string text)
    {
        using var aes = Make();
        return Convert.ToBase64String(aes.EncryptCbc(Encoding.UTF8.GetBytes(text), Convert.FromHexString(vector)));
    }

    public string Open(string text)
    {
        using var aes = Make();
        return Encoding.UTF8.GetString(aes.DecryptCbc(Convert.FromBase64String(text), Convert.FromHexString(vector)));
    }

    Aes Make()
    {
        var aes = Aes.Create();
        aes.Key = Encoding.UTF8.GetBytes(key);
        return aes;
    }
}
