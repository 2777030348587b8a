/*
 * Walks over a UTF-8 byte span and hands out XML tokens one at a time, as slices of that span. The
 * caller repeats Next until it gets Finished; after a Start it may call NextAttribute until that
 * returns false, and Next skips whatever attributes were left unread. Both advance the same
 * position, while a stack of open elements pairs end tags with start tags. Names, text and
 * attribute values come out raw, so text and values need Decode before use. Malformed input ends
 * in an InvalidDataException. A copy of the struct has its own position but shares the stack, so
 * pass it by reference.
 */
using System.Text;

namespace Vandor.Base;

public enum XmlToken
{
    Start,
    /// <summary>
    /// Also returned for an element written as &lt;b/&gt;, which has no end tag in the text.
    /// </summary>
    End,
    Text,
    Finished,
}

/// <summary>Reader for UTF-8 XML that creates no objects for its elements. Document type definitions are refused, so a file can't make it
/// read other files.</summary>
public ref struct XmlScanner(ReadOnlySpan<byte> text)
{
    /// <summary>
    /// Checked before an element is added, so 64 can be open at once and the 65th throws.
    /// </summary>
    const int DeepestNesting = 64;

    readonly ReadOnlySpan<byte> _text = text;
    /// <summary>
    /// Positions of the open elements' names in the text, innermost last. Offsets spare a string
    /// per element.
    /// </summary>
    readonly List<(int Start, int Length)> _open = [];
    int _at = SkipMark(text);
    /// <summary>
    /// _inTag holds from a Start until the tag's closing bracket is read; _selfClosing holds from
    /// "/&gt;" until Next has returned the matching End.
    /// </summary>
    bool _inTag,
        _selfClosing;

    static int SkipMark(ReadOnlySpan<byte> text) => text.StartsWith("\uFEFF"u8) ? 3 : 0;

    /// <summary>Name of the element after a start or end token.</summary>
    public ReadOnlySpan<byte> Name { get; private set; }

    /// <summary>Undecoded characters after a text token; see <see cref="Decode"/>.</summary>
    public ReadOnlySpan<byte> Raw { get; private set; }
    /// <summary>
    /// Counts the element that has just started, but not one that has just ended: in
    /// &lt;a&gt;&lt;b/&gt;&lt;/a&gt; it is 2 after the Start of b and 1 after its End.
    /// </summary>
    public readonly int Depth => _open.Count;

    /// <summary>
    /// Returns the exception instead of throwing it, so that callers write "throw" and the compiler
    /// sees that the path ends. Lines are counted only here, which costs nothing while the text is
    /// well-formed.
    /// </summary>
    readonly Exception Bad(string what)
    {
        var line = 1 + _text[..Math.Min(_at, _text.Length)].Count((byte)'\n');
        return new InvalidDataException($"{what} in line {line}");
    }

    static bool IsSpace(byte b) => b is (byte)' ' or (byte)'\n' or (byte)'\r' or (byte)'\t';

    void SkipSpace()
    {
        while (_at < _text.Length && IsSpace(_text[_at]))
            _at++;
    }

    /// <summary>
    /// Leaves the position on the character that ended the name, for the caller to check. An empty
    /// name throws, so loops over attributes can't stand still.
    /// </summary>
    ReadOnlySpan<byte> ReadName()
    {
        var start = _at;
        while (
            _at < _text.Length && _text[_at] is not ((byte)'=' or (byte)'>' or (byte)'/' or (byte)'<' or (byte)'"') && !IsSpace(_text[_at])
        )
            _at++;
        if (_at == start)
            throw Bad("A name is missing");
        return _text[start.._at];
    }

    public XmlToken Next()
    {
        // Must come first: it moves past the tag and finds out whether the element closes itself,
        // which the next test relies on.
        while (_inTag)
            NextAttribute(out _, out _);
        if (_selfClosing)
        {
            _selfClosing = false;
            var (start, length) = _open[^1];
            _open.RemoveAt(_open.Count - 1);
            Name = _text.Slice(start, length);
            return XmlToken.End;
        }
        while (true)
        {
            if (_at >= _text.Length)
            {
                if (_open.Count > 0)
                    throw Bad("The text ends inside an element");
                return XmlToken.Finished;
            }
            var rest = _text[_at..];
            if (rest[0] != (byte)'<')
            {
                var end = rest.IndexOf((byte)'<');
                if (end < 0)
                    end = rest.Length;
                Raw = rest[..end];
                _at += end;
                // Indentation between elements yields no token. Other text keeps its outer spaces,
                // and a comment within it splits it into two tokens.
                if (Raw.Trim(" \t\r\n"u8).Length == 0)
                    continue;
                if (_open.Count == 0)
                    throw Bad("Text stands outside the root element");
                return XmlToken.Text;
            }
            if (rest.StartsWith("<?"u8))
            {
                Skip("?>"u8);
                continue;
            }
            if (rest.StartsWith("<!--"u8))
            {
                Skip("-->"u8);
                continue;
            }
            // Comments start with the same two characters, so they must be tested before this.
            // CDATA sections are refused here too.
            if (rest.StartsWith("<!"u8))
                throw Bad("Document types are not allowed");
            if (rest.StartsWith("</"u8))
            {
                EndTag();
                return XmlToken.End;
            }
            _at++;
            var nameStart = _at;
            Name = ReadName();
            if (_open.Count >= DeepestNesting)
                throw Bad("Too many elements inside each other");
            _open.Add((nameStart, Name.Length));
            _inTag = true;
            return XmlToken.Start;
        }
    }

    void Skip(ReadOnlySpan<byte> end)
    {
        // Relative to the current position: for "<?x?>" it is 3, and adding the 2 characters of
        // the end mark moves on by 5.
        var found = _text[_at..].IndexOf(end);
        if (found < 0)
            throw Bad("A comment or instruction does not end");
        _at += found + end.Length;
    }

    void EndTag()
    {
        _at += 2;
        Name = ReadName();
        SkipSpace();
        if (_at >= _text.Length || _text[_at] != (byte)'>')
            throw Bad("An end tag does not end");
        _at++;
        // Only the innermost open element may end, so <a><b></a> throws. The count is tested first
        // because an empty list has no last entry.
        if (_open.Count == 0 || !Name.SequenceEqual(_text.Slice(_open[^1].Start, _open[^1].Length)))
            throw Bad($"An end tag '{Encoding.UTF8.GetString(Name)}' has no start");
        _open.RemoveAt(_open.Count - 1);
    }

    /// <summary>Reads the next attribute of the element that has just started. Its value isn't decoded.</summary>
    public bool NextAttribute(out ReadOnlySpan<byte> name, out ReadOnlySpan<byte> value)
    {
        name = value = default;
        if (!_inTag)
            return false;
        SkipSpace();
        if (_at >= _text.Length)
            throw Bad("A tag does not end");
        if (_text[_at] == (byte)'>')
        {
            _at++;
            _inTag = false;
            return false;
        }
        if (_text[_at] == (byte)'/')
        {
            if (_at + 1 >= _text.Length || _text[_at + 1] != (byte)'>')
                throw Bad("A tag does not end");
            _at += 2;
            _inTag = false;
            // The element stays on the stack until the following Next removes it and reports its
            // End.
            _selfClosing = true;
            return false;
        }
        name = ReadName();
        SkipSpace();
        if (_at >= _text.Length || _text[_at] != (byte)'=')
            throw Bad("An attribute has no value");
        _at++;
        SkipSpace();
        if (_at >= _text.Length || _text[_at] is not ((byte)'"' or (byte)'\''))
            throw Bad("An attribute's value has no quotes");
        // Searches for the same quote that opened the value, so the other kind may occur inside
        // it.
        var length = _text[(_at + 1)..].IndexOf(_text[_at]);
        if (length < 0)
            throw Bad("An attribute's value does not end");
        value = _text.Slice(_at + 1, length);
        // The 2 covers both quotes: a value of 3 bytes moves the position by 5.
        _at += length + 2;
        return true;
    }

    /// <summary>Replaces the entities in a raw value by their characters.</summary>
    public static string Decode(ReadOnlySpan<byte> raw)
    {
        if (raw.IndexOfAny("&\n\r\t"u8) < 0)
            return Encoding.UTF8.GetString(raw);
        var text = new StringBuilder(raw.Length);
        while (raw.Length > 0)
        {
            var special = raw.IndexOfAny("&\n\r\t"u8);
            if (special < 0)
            {
                text.Append(Encoding.UTF8.GetString(raw));
                break;
            }
            // Cutting here can't split a character, because the bytes of a multi-byte UTF-8
            // sequence never equal an ASCII character.
            text.Append(Encoding.UTF8.GetString(raw[..special]));
            raw = raw[special..];
            if (raw[0] != (byte)'&')
            {
                // A Windows line break becomes one space, not two. A break written as &#10;
                // survives, since resolved characters aren't examined again.
                var pair = raw.Length > 1 && raw[0] == (byte)'\r' && raw[1] == (byte)'\n';
                text.Append(' ');
                raw = raw[(pair ? 2 : 1)..];
                continue;
            }
            var end = raw.IndexOf((byte)';');
            if (end < 0)
                throw new InvalidDataException("A character reference does not end");
            // Appended without another pass, so "&amp;lt;" becomes the text "&lt;" and not "<".
            text.Append(Resolve(raw[1..end]));
            raw = raw[(end + 1)..];
        }
        return text.ToString();
    }

    static string Resolve(ReadOnlySpan<byte> reference)
    {
        if (reference.SequenceEqual("amp"u8))
            return "&";
        if (reference.SequenceEqual("lt"u8))
            return "<";
        if (reference.SequenceEqual("gt"u8))
            return ">";
        if (reference.SequenceEqual("quot"u8))
            return "\"";
        if (reference.SequenceEqual("apos"u8))
            return "'";
        if (reference.Length > 1 && reference[0] == (byte)'#')
        {
            var hex = reference[1] is (byte)'x' or (byte)'X';
            var style = hex ? System.Globalization.NumberStyles.AllowHexSpecifier : System.Globalization.NumberStyles.None;
            // Both "#65" and "#x41" give "A". The number styles admit no signs or spaces, and
            // surrogates or values above 10FFFF (hexadecimal) fail the Rune check and reach the
            // exception below.
            if (int.TryParse(reference[(hex ? 2 : 1)..], style, null, out var code) && Rune.IsValid(code))
                return new Rune(code).ToString();
        }
        throw new InvalidDataException($"There is no character named '{Encoding.UTF8.GetString(reference)}'");
    }
}
