/*
 * Turns .proto text into lists of messages, enums and extensions. ReadFile cuts the text into
 * tokens, and the Read methods consume one shared queue by recursive descent, each leaving it just
 * past the definition it read. Results accumulate over ReadFile calls on the same instance, so an
 * extension number is also compared with those from files read earlier.
 */
using System.Text.RegularExpressions;

namespace Vandor.Generator;

sealed record ProtoField(string Label, string Type, string Name, int Number);

sealed record ProtoEnum(string Name, string FullName, List<(string Name, int Value)> Values);

sealed record ProtoExtension(string Extendee, string Type, string Name, int Number);

sealed class ProtoRecord(string name, string fullName)
{
    public string Name { get; } = name;
    public string FullName { get; } = fullName;
    public List<ProtoField> Fields { get; } = [];
    public List<ProtoEnum> Enums { get; } = [];
    public List<ProtoRecord> Records { get; } = [];
}

/// <summary>Parser for the part of the .proto language that the schema uses.</summary>
sealed partial class ProtoSchema
{
    public List<ProtoRecord> Records { get; } = [];
    public List<ProtoEnum> Enums { get; } = [];
    public List<ProtoExtension> Extensions { get; } = [];

    /// <summary>
    /// At a quote the string alternative takes the whole literal, so "//" inside it starts no
    /// comment. Characters that fit no alternative are dropped silently: "[packed = true]" yields
    /// packed, = and true.
    /// </summary>
    [GeneratedRegex("""//[^\n]*|"[^"]*"|[\w.-]+|[{}=;]""")]
    private static partial Regex Token();

    public void ReadFile(string path)
    {
        var text = File.ReadAllText(path);
        // The matches are kept beside the queue because only they know their position in the text.
        var words = Token().Matches(text).Where(static match => !match.Value.StartsWith("//", StringComparison.Ordinal)).ToArray();
        var tokens = new Queue<string>(words.Select(static word => word.Value));
        try
        {
            Read(tokens);
        }
        catch (Exception wrong) when (wrong is InvalidDataException or InvalidOperationException or FormatException)
        {
            // Finds the last token consumed: with 10 words and 4 left in the queue, 6 were taken,
            // so index 5. The newlines before it, plus one, give its line.
            var last = words[Math.Max(0, words.Length - tokens.Count - 1)];
            throw new SchemaException(
                path,
                text.AsSpan(0, last.Index).Count('\n') + 1,
                tokens.Count == 0 ? "the file ends in the middle of a definition" : wrong.Message
            );
        }
    }

    void Read(Queue<string> tokens)
    {
        // Prefixes the definitions that follow: package a.b and message M give a.b.M, and an enum
        // E nested in M gives a.b.M.E. Without a package the name starts with a dot, as in ".M".
        var package = "";
        while (tokens.Count > 0)
        {
            switch (tokens.Dequeue())
            {
                case "syntax":
                    tokens.Dequeue();
                    tokens.Dequeue();
                    tokens.Dequeue();
                    break;
                case "import":
                    // Skips the path and the semicolon; the imported file is not opened here.
                    tokens.Dequeue();
                    tokens.Dequeue();
                    break;
                case "package":
                    package = tokens.Dequeue();
                    tokens.Dequeue();
                    break;
                case "message":
                    Records.Add(ReadRecord(tokens, package));
                    break;
                case "enum":
                    Enums.Add(ReadEnum(tokens, package));
                    break;
                case "extend":
                    ReadExtensions(tokens);
                    break;
                case var other:
                    throw new InvalidDataException($"unexpected '{other}'");
            }
        }
    }

    static ProtoEnum ReadEnum(Queue<string> tokens, string outer)
    {
        var name = tokens.Dequeue();
        var values = new List<(string, int)>();
        tokens.Dequeue();
        // Peek throws InvalidOperationException on an empty queue, so an unclosed brace ends in a
        // SchemaException from ReadFile.
        while (tokens.Peek() != "}")
        {
            var member = tokens.Dequeue();
            tokens.Dequeue();
            values.Add((member, int.Parse(tokens.Dequeue())));
            tokens.Dequeue();
        }
        tokens.Dequeue();
        return new ProtoEnum(name, outer + "." + name, values);
    }

    static ProtoRecord ReadRecord(Queue<string> tokens, string outer)
    {
        var name = tokens.Dequeue();
        var record = new ProtoRecord(name, outer + "." + name);
        tokens.Dequeue();
        while (tokens.Peek() != "}")
        {
            var word = tokens.Dequeue();
            // A word other than these three keywords counts as a field label, so fields need one.
            // "int32 id = 1;" is read as label int32, type id and name "=", and fails with "'=' is
            // missing before '1'".
            if (word == "enum")
                record.Enums.Add(ReadEnum(tokens, record.FullName));
            else if (word == "message")
                record.Records.Add(ReadRecord(tokens, record.FullName));
            else if (word == "extensions")
                while (tokens.Dequeue() != ";") { }
            else
                record.Fields.Add(ReadField(word, tokens));
        }
        tokens.Dequeue();
        return record;
    }

    static ProtoField ReadField(string label, Queue<string> tokens)
    {
        var (type, name) = (tokens.Dequeue(), tokens.Dequeue());
        Take(tokens, "=");
        var number = int.Parse(tokens.Dequeue());
        Take(tokens, ";");
        return new ProtoField(label, type, name, number);
    }

    /// <summary>
    /// Each entry is read as a field, but its label is not stored.
    /// </summary>
    void ReadExtensions(Queue<string> tokens)
    {
        var extendee = tokens.Dequeue();
        tokens.Dequeue();
        while (tokens.Peek() != "}")
        {
            var field = ReadField(tokens.Dequeue(), tokens);
            // Extendees are compared as written, so a.M and M count as different messages.
            if (Extensions.Find(other => other.Extendee == extendee && other.Number == field.Number) is { } same)
                throw new InvalidDataException($"{field.Name} has the same number as {same.Name}");
            Extensions.Add(new ProtoExtension(extendee, field.Type, field.Name, field.Number));
        }
        tokens.Dequeue();
    }

    /// <summary>
    /// Consumes the token even when it is wrong, so the reported line is that of the token found.
    /// </summary>
    static void Take(Queue<string> tokens, string wanted)
    {
        if (tokens.Dequeue() is var found && found != wanted)
            throw new InvalidDataException($"'{wanted}' is missing before '{found}'");
    }
}
