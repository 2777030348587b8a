using System.Security.Cryptography;
using System.Text;

namespace Vandor.Protocol.Wire;

/// <summary>How the gate service and the game wrap what they tell each other. Every copy of the game knows the key, so it hides nothing;
/// it belongs to the format.</summary>
public sealed class GateCipher(string key, string vector)
{
    readonly byte[] _key = Encoding.UTF8.GetBytes(key),
        _vector = Convert.FromHexString(vector);

    public string Close(string text)
    {
        using var aes = Make();
        return Convert.ToBase64String(aes.EncryptCbc(Encoding.UTF8.GetBytes(text), _vector));
    }

    public string Open(string text)
    {
        using var aes = Make();
        return Encoding.UTF8.GetString(aes.DecryptCbc(Convert.FromBase64String(text), _vector));
    }

    Aes Make()
    {
        var aes = Aes.Create();
        aes.Key = _key;
        return aes;
    }
}
