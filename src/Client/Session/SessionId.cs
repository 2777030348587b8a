/*
 * Keeps a session id as text and as bytes at once and compares it in either form. The SetId
 * overloads replace both fields together, so the two stay in step until Clear empties them.
 */
using System.Text;

namespace Vandor.Client.Session;

/// <summary>Session id from the server: 16 bytes, or 36 characters that are sent as ASCII bytes.</summary>
public sealed class SessionId
{
    public const int kArrayLength = 16,
        kStringLength = 36;

    string id_string_ = "";
    byte[] id_array_ = [];

    public bool IsValid => id_string_.Length > 0 && id_array_.Length > 0;
    /// <summary>
    /// Also true for an empty id, so it says something only if IsValid is true.
    /// </summary>
    public bool IsStringArray => id_array_.Length != kArrayLength;
    public byte[] Bytes => id_array_;

    public void SetId(SessionId other) => (id_string_, id_array_) = (other.id_string_, other.id_array_);

    /// <summary>
    /// Copies the bytes. Lengths other than 16 and 36 give an empty text, which leaves IsValid
    /// false.
    /// </summary>
    public void SetId(byte[] bytes) => (id_string_, id_array_) = (ToString(bytes), [.. bytes]);

    public void SetId(string text) => (id_string_, id_array_) = (text, Encoding.UTF8.GetBytes(text));

    public void Clear() => (id_string_, id_array_) = ("", []);

    public static string ToString(byte[] bytes)
    {
        if (bytes.Length == kStringLength)
            return Encoding.UTF8.GetString(bytes);
        if (bytes.Length != kArrayLength)
            return "";
        var digits = Convert.ToHexStringLower(bytes);
        // Groups the 32 hex digits as 8-4-4-4-12, which makes 36 characters with the dashes.
        return $"{digits[..8]}-{digits[8..12]}-{digits[12..16]}-{digits[16..20]}-{digits[20..]}";
    }

    public bool Is(SessionId other) => id_string_ == other.id_string_;

    /// <summary>Whether the bytes are this id, in either of the two forms.</summary>
    public bool Is(byte[] bytes) => id_array_.AsSpan().SequenceEqual(bytes) || IsValid && ToString(bytes) == id_string_;

    public override string ToString() => id_string_;
}
