using System.Security.Cryptography;
using System.Text;

namespace Vandor.Protocol.Wire;

/// <summary>How the gate service and the game wrap what they tell each other. Every copy of the game knows the key, so it hides nothing;
/// it belongs to the format.</summary>
public sealed class GateCipher(string key, string vector)
{
    /// <summary>Whether a key of that many letters is one.</summary>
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
