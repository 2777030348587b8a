using System.Collections;
using System.Reflection;
using System.Security.Cryptography;
using System.Text.Json;
using System.Text.Json.Serialization.Metadata;

namespace Vandor.LocalServer;

/// <summary>
/// Everything that outlives the servers. What somebody has been told about himself is written before he hears of it: the servers have
/// <see cref="Commit"/> called before an event's answers leave, and whoever is told something lasting counts as changed. Whoever changes
/// somebody else, a guild or the realm says so by <see cref="Changed(Character)"/> or <see cref="Save"/>.
/// </summary>
public sealed class AccountStore : IDisposable
{
    /// <summary>How the file looked when it was written whole.</summary>
    sealed class OlderContent
    {
        public long NextId { get; set; }
        public List<Account> Accounts { get; set; } = [];
        public List<byte[]> Guilds { get; set; } = [];
        public Realm Realm { get; set; } = new();
    }

    /// <summary>So many numbers are taken at a time; what a run leaves of them is never used.</summary>
    const long Numbers = 1000;

    static readonly JsonSerializerOptions Form = new()
    {
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { LeaveOutDefaults } },
    };

    static readonly PropertyInfo[] RealmParts = typeof(Realm).GetProperties();

    readonly Journal _journal;
    readonly Action<Action> _atEnd;
    readonly Dictionary<string, Account> _byId = new(StringComparer.Ordinal);
    readonly List<Account> _accounts = [];
    readonly HashSet<Account> _changedAccounts = [];
    readonly HashSet<Character> _changedCharacters = [];
    readonly List<(string, byte[]?)> _changes = [];
    long _nextId = 1001,
        _takenUntil;
    bool _all,
        _due;

    /// <param name="path">The file.</param>
    /// <param name="atEnd">Runs something when the present event is through, so that nobody sees half of one.</param>
    public AccountStore(string path, Action<Action>? atEnd = null)
    {
        _atEnd = atEnd ?? (static action => action());
        _journal = new Journal(path);
        if (_journal.Older is { } older)
        {
            TakeOlder(JsonSerializer.Deserialize<OlderContent>(older) ?? new());
            return;
        }
        var characters = new Dictionary<long, Character>();
        foreach (var (name, bytes) in _journal.Documents)
            try
            {
                var part = name[(name.IndexOf('/') + 1)..];
                if (name == "next")
                    _nextId = _takenUntil = JsonSerializer.Deserialize<long>(bytes);
                else if (name.StartsWith("account/", StringComparison.Ordinal))
                    _accounts.Add(JsonSerializer.Deserialize<Account>(bytes, Form)!);
                else if (name.StartsWith("character/", StringComparison.Ordinal))
                    characters.Add(long.Parse(part), JsonSerializer.Deserialize<Character>(bytes, Form)!);
                else if (name.StartsWith("guild/", StringComparison.Ordinal))
                    Guilds.Add(GuildFrom(JsonSerializer.Deserialize<byte[]>(bytes)!));
                else if (Array.Find(RealmParts, property => property.Name == part) is { } kept)
                    kept.SetValue(Realm, JsonSerializer.Deserialize(bytes, kept.PropertyType, Form));
            }
            catch (JsonException error)
            {
                Log.Error($"'{name}' can't be read and is left out", error);
            }
        foreach (var account in _accounts)
        {
            account.Characters = [.. account.Roster.Where(characters.ContainsKey).Select(id => characters[id])];
            _byId[account.Id] = account;
        }
    }

    void TakeOlder(OlderContent content)
    {
        (_nextId, Realm) = (content.NextId, content.Realm);
        _accounts.AddRange(content.Accounts);
        foreach (var account in _accounts)
            _byId[account.Id] = account;
        Guilds.AddRange(content.Guilds.Select(GuildFrom));
        _all = true;
        Commit();
        _journal.Fold();
    }

    static GUILD_INFO GuildFrom(byte[] record)
    {
        var guild = new GUILD_INFO();
        var reader = new WireReader(record);
        guild.Read(ref reader);
        return guild;
    }

    /// <summary>A value that a new object has anyway needn't be written.</summary>
    static void LeaveOutDefaults(JsonTypeInfo type)
    {
        if (type.Kind != JsonTypeInfoKind.Object || type.Type.IsValueType || type.Type.GetConstructor([]) is null)
            return;
        var fresh = Activator.CreateInstance(type.Type)!;
        foreach (var property in type.Properties.ToList())
            if (type.Type == typeof(Account) && property.Name == nameof(Account.Characters))
                type.Properties.Remove(property);
            else if (property.Get is { } get && get(fresh) is var usual)
                property.ShouldSerialize = (_, value) => !Equals(value, usual) && !(IsEmpty(value) && IsEmpty(usual));

        static bool IsEmpty(object? value) => value is IEnumerable all && !all.GetEnumerator().MoveNext();
    }

    /// <summary>Kept in the form in which their members are told of them.</summary>
    public List<GUILD_INFO> Guilds { get; } = [];
    public IReadOnlyList<Account> All => _accounts;
    public IEnumerable<Character> Characters => _accounts.SelectMany(account => account.Characters);

    public Realm Realm { get; private set; } = new();

    public Account? Find(string id) => _byId.GetValueOrDefault(id);

    /// <summary>A number that nothing else has or ever had.</summary>
    public long NewId()
    {
        if (_nextId >= _takenUntil)
            Due();
        return _nextId++;
    }

    /// <summary>A guest's account id is all that lets him in again, so nobody may guess it.</summary>
    public Account Create()
    {
        var account = new Account { Id = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(16)) };
        _accounts.Add(account);
        _byId.Add(account.Id, account);
        Changed(account);
        return account;
    }

    public void Remove(Account account)
    {
        _accounts.Remove(account);
        _byId.Remove(account.Id);
        Save();
    }

    public void Changed(Account account)
    {
        _changedAccounts.Add(account);
        Due();
    }

    public void Changed(Character character)
    {
        _changedCharacters.Add(character);
        Due();
    }

    /// <summary>Whatever has changed anywhere is written at the end of the present event.</summary>
    public void Save()
    {
        _all = true;
        Due();
    }

    void Due()
    {
        if (_due)
            return;
        _due = true;
        _atEnd(Commit);
    }

    /// <summary>Writes what has changed, all of it or nothing.</summary>
    public void Commit()
    {
        if (!_due && !_all)
            return;
        _due = false;
        _changes.Clear();
        if (_nextId >= _takenUntil)
            Compare("next", JsonSerializer.SerializeToUtf8Bytes(_takenUntil = _nextId + Numbers));
        foreach (var account in _all ? _accounts : (IEnumerable<Account>)_changedAccounts)
        {
            account.Roster = [.. account.Characters.Select(character => character.Id)];
            foreach (var character in account.Characters)
                if (_all || !_journal.Documents.ContainsKey(NameOf(character)))
                    Compare(NameOf(character), character);
            Compare("account/" + account.Id, account);
        }
        // The server's own people have characters too, which aren't kept here.
        if (!_all)
            foreach (var character in _changedCharacters)
                if (_journal.Documents.ContainsKey(NameOf(character)))
                    Compare(NameOf(character), character);
        if (_all)
            CompareWorld();
        _changedAccounts.Clear();
        _changedCharacters.Clear();
        _all = false;
        if (_changes.Count == 0)
            return;
        try
        {
            _journal.Write(_changes);
        }
        catch (IOException error)
        {
            Log.Error("What has happened can't be written down", error);
        }
    }

    void CompareWorld()
    {
        foreach (var guild in Guilds)
            Compare("guild/" + guild.guild_basic_info.guild_id, JsonSerializer.SerializeToUtf8Bytes(guild.ToBytes()));
        foreach (var part in RealmParts)
            Compare("realm/" + part.Name, JsonSerializer.SerializeToUtf8Bytes(part.GetValue(Realm), part.PropertyType, Form));
        var held = Guilds
            .Select(guild => "guild/" + guild.guild_basic_info.guild_id)
            .Concat(_accounts.Select(account => "account/" + account.Id))
            .Concat(Characters.Select(NameOf))
            .ToHashSet();
        foreach (var name in _journal.Documents.Keys)
            if (name != "next" && !name.StartsWith("realm/", StringComparison.Ordinal) && !held.Contains(name))
                _changes.Add((name, null));
    }

    static string NameOf(Character character) => "character/" + character.Id;

    void Compare<T>(string name, T value)
    {
        try
        {
            Compare(name, JsonSerializer.SerializeToUtf8Bytes(value, Form));
        }
        catch (Exception error) when (error is JsonException or NotSupportedException or InvalidOperationException)
        {
            Log.Error($"'{name}' can't be written down", error);
        }
    }

    void Compare(string name, byte[] bytes)
    {
        if (!_journal.Documents.TryGetValue(name, out var before) || !before.AsSpan().SequenceEqual(bytes))
            _changes.Add((name, bytes));
    }

    public void Dispose()
    {
        Commit();
        _journal.Dispose();
    }
}
