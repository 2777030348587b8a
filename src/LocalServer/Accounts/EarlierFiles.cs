/*
 * Turns older JSON save files into named records of UTF-8 JSON, in the list form that
 * Database.Write accepts. Take fills one ordered dictionary from accounts.json, its log and then
 * people.json, so a later record replaces an earlier one of the same name. Take changes nothing on
 * disk; PutAside renames the files, after which Take no longer finds them. PutAside therefore
 * belongs after Take, once the records are stored.
 */
using System.Buffers.Binary;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Vandor.LocalServer;

/// <summary>Import of the save files used before the database: accounts.json with a log of later differences, and people.json. They are
/// read once and then renamed.</summary>
static class EarlierFiles
{
    /// <summary>
    /// Bytes before each log entry: its length at 0 and its checksum at 4, both little-endian.
    /// </summary>
    const int Head = 8;

    public static List<(string Name, byte[]? Body)> Take(string folder)
    {
        var records = new OrderedDictionary<string, byte[]>(StringComparer.Ordinal);
        Read(Path.Combine(folder, "accounts.json"), file => TakeAccounts(file, folder, records));
        Read(
            Path.Combine(folder, "people.json"),
            file =>
            {
                foreach (var person in file.AsArray())
                    records[$"person/{person!["Id"]}"] = Bytes(person);
            }
        );
        // No body is null here: a record removed by the log is simply missing from the list.
        return [.. records.Select(record => (record.Key, (byte[]?)record.Value))];
    }

    public static void PutAside(string folder)
    {
        // Both lists are complete before the first move, so renaming can't disturb the search. The
        // pattern also matches the log and files already renamed, hence the check for .old.
        foreach (var path in Directory.GetFiles(folder, "accounts.json*").Concat(Directory.GetFiles(folder, "people.json")))
            if (!path.EndsWith(".old", StringComparison.Ordinal))
                File.Move(path, path + ".old", overwrite: true);
    }

    static void Read(string path, Action<JsonNode> take)
    {
        if (!File.Exists(path))
            return;
        try
        {
            take(JsonNode.Parse(File.ReadAllBytes(path))!);
        }
        catch (Exception error) when (error is JsonException or InvalidOperationException or NullReferenceException)
        {
            // Records taken before the error stay in the dictionary, and Take goes on with the
            // next file.
            Log.Error($"{path} can't be read. It is kept as {path}.old", error);
        }
    }

    static byte[] Bytes(JsonNode node) => JsonSerializer.SerializeToUtf8Bytes(node);

    static void TakeAccounts(JsonNode file, string folder, OrderedDictionary<string, byte[]> records)
    {
        if (file["Documents"] is not { } documents)
        {
            TakeWhole(file, records);
            return;
        }
        foreach (var (name, document) in documents.AsObject())
            records[name] = Bytes(document!);
        if (Path.Combine(folder, $"accounts.json.{file["Log"]}.log") is var log && File.Exists(log))
            Replay(File.ReadAllBytes(log), records);
    }

    /// <summary>Reads the oldest format: one JSON object with everything in it.</summary>
    static void TakeWhole(JsonNode file, OrderedDictionary<string, byte[]> records)
    {
        records["next"] = Bytes(file["NextId"] ?? 0);
        foreach (var account in file["Accounts"]?.AsArray() ?? [])
        {
            var roster = new JsonArray();
            foreach (var hero in account!["Characters"]?.AsArray() ?? [])
            {
                // A JSON node can have only one parent, so the id is cloned before it joins the
                // roster.
                roster.Add(hero!["Id"]!.DeepClone());
                records[$"character/{hero["Id"]}"] = Bytes(hero);
            }
            // Heroes have their own records by now; the account keeps only their ids.
            account.AsObject().Remove("Characters");
            account["Roster"] = roster;
            records[$"account/{account["Id"]}"] = Bytes(account);
        }
        // The count grows with each guild added, so the names differ: after six records come
        // guild/6 and guild/7.
        foreach (var guild in file["Guilds"]?.AsArray() ?? [])
            records[$"guild/{records.Count}"] = Bytes(guild!);
        foreach (var (name, part) in file["Realm"]?.AsObject() ?? [])
            if (part is not null)
                records["realm/" + name] = Bytes(part);
    }

    /// <summary>Applies the log of differences. An entry has its length, its checksum, and for each record the bytes that changed between
    /// the unchanged beginning and end.</summary>
    static void Replay(ReadOnlySpan<byte> log, OrderedDictionary<string, byte[]> records)
    {
        while (log.Length >= Head)
        {
            var length = BinaryPrimitives.ReadInt32LittleEndian(log);
            // An entry cut off at the end of the log ends the replay, keeping the changes before
            // it. Subtracting Head, not adding it to length, avoids overflow.
            if (length < 0 || length > log.Length - Head)
                return;
            var entry = log.Slice(Head, length);
            if (BinaryPrimitives.ReadUInt32LittleEndian(log[4..]) != Kept.Sum(entry))
            {
                Log.Error("The log of accounts.json is damaged. The changes after the damaged place are lost.");
                return;
            }
            using var reader = new BinaryReader(new MemoryStream(entry.ToArray()));
            while (reader.BaseStream.Position < length)
            {
                // The tuple is evaluated from left to right, which must match the order of the
                // fields in the log.
                var (name, front, back, changed) = (reader.ReadString(), reader.ReadInt32(), reader.ReadInt32(), reader.ReadInt32());
                var old = records.GetValueOrDefault(name) ?? [];
                // A negative count means removal. Otherwise, with 10 old bytes, front 4, back 3
                // and changed 5, the new body has 4 + 5 + 3 = 12 bytes.
                if (changed < 0)
                    records.Remove(name);
                else
                    records[name] = [.. old.AsSpan(0, front), .. reader.ReadBytes(changed), .. old.AsSpan(old.Length - back)];
            }
            log = log[(Head + length)..];
        }
    }
}
