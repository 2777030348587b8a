using System.Collections;
using System.Reflection;
using System.Security.Cryptography;
using System.Text.Json;
using System.Text.Json.Serialization.Metadata;
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Store of everything that outlives a server run. Changes to a player's own data are saved before the packets about them are
/// sent: sending one marks his hero and account as changed, and <see cref="Commit"/> runs before an event's packets leave. Code that
/// changes another hero, a guild or the realm must call <see cref="Changed(Character)"/> or <see cref="Save"/> itself. Each account, hero,
/// guild and part of the realm is a record of its own. One that can't be read is skipped and stays in the file. To edit a record by hand,
/// use any program for such databases and set the record's seal to NULL.</summary>
public sealed class AccountStore : IDisposable
{
    /// <summary>Ids are reserved in blocks of this size. Unused ones of a run are never given out.</summary>
    const long Numbers = 1000;

    static readonly JsonSerializerOptions Form = new()
    {
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { LeaveOutDefaults } },
    };

    static readonly PropertyInfo[] RealmParts = typeof(Realm).GetProperties();

    readonly Database _database;
    readonly Action<Action> _atEnd;
    readonly Dictionary<string, Account> _byId = new(StringComparer.Ordinal);
    readonly List<Account> _accounts = [];
    readonly HashSet<Account> _changedAccounts = [];
    readonly HashSet<Character> _changedCharacters = [];
    readonly List<(string, byte[]?)> _changes = [];

    /// <summary>Names of the records that were read successfully. Only these may be removed from the file.</summary>
    readonly HashSet<string> _known = new(StringComparer.Ordinal);
    long _nextId = 1001,
        _takenUntil;
    bool _all,
        _due;

    /// <param name="folder">Folder of the database file, or of the older files that it replaces.</param>
    /// <param name="atEnd">Runs an action at the end of the current event, so that no half-finished change is saved.</param>
    /// <param name="isLasting">See <see cref="Database"/>.</param>
    public AccountStore(string folder, Action<Action>? atEnd = null, bool isLasting = true)
    {
        _atEnd = atEnd ?? (static action => action());
        _database = new Database(Path.Combine(folder, "accounts.db"), isLasting);
        if (_database.IsNew && EarlierFiles.Take(folder) is { Count: > 0 } earlier)
        {
            _database.Write(earlier);
            EarlierFiles.PutAside(folder);
        }
        var characters = new Dictionary<long, Character>();
        foreach (var (name, body) in _database.Records.ToList())
            try
            {
                var part = name[(name.IndexOf('/') + 1)..];
                if (name == "next")
                    _nextId = _takenUntil = JsonSerializer.Deserialize<long>(body);
                else if (name == Database.DamageRecord)
                    Damage = JsonSerializer.Deserialize<Damage>(body);
                else if (name.StartsWith("account/", StringComparison.Ordinal))
                    _accounts.Add(Read<Account>(body));
                else if (name.StartsWith("character/", StringComparison.Ordinal))
                    characters.Add(long.Parse(part), Read<Character>(body));
                else if (name.StartsWith("person/", StringComparison.Ordinal))
                    People.Add(long.Parse(part), Read<Character>(body));
                else if (name.StartsWith("guild/", StringComparison.Ordinal))
                    Guilds.Add(GuildFrom(Read<byte[]>(body)));
                else if (Array.Find(RealmParts, property => property.Name == part) is { } kept)
                    kept.SetValue(Realm, JsonSerializer.Deserialize(body, kept.PropertyType, Form));
                else
                    continue;
                _known.Add(name);
            }
            catch (Exception error)
            {
                Log.Error($"The record '{Database.Shown(name)}' can't be read. It is kept unchanged in {folder}", error);
                // A new, empty part of the realm will take this name, so the unreadable record is kept under another one.
                if (name.StartsWith("realm/", StringComparison.Ordinal))
                    _database.Write([("unread/" + name, body)]);
            }
        foreach (var account in _accounts)
        {
            account.Characters = [.. account.Roster.Where(characters.ContainsKey).Select(id => characters[id])];
            account.Unread = [.. account.Roster.Where(id => !characters.ContainsKey(id))];
            _byId[account.Id] = account;
        }
        // After damage, ids may be in use that the file no longer knows of: skip enough of them.
        if (Damage is { IsNew: true })
        {
            _nextId += 1_000_000;
            Damage.IsNew = false;
            Save();
        }
    }

    static T Read<T>(byte[] body) => JsonSerializer.Deserialize<T>(body, Form) ?? throw new JsonException("The record is empty.");

    static GUILD_INFO GuildFrom(byte[] record)
    {
        var guild = new GUILD_INFO();
        var reader = new WireReader(record);
        guild.Read(ref reader);
        return guild;
    }

    /// <summary>Leaves out properties that have the same value in a new object.</summary>
    static void LeaveOutDefaults(JsonTypeInfo type)
    {
        if (type.Kind != JsonTypeInfoKind.Object || type.Type.IsValueType || type.Type.GetConstructor([]) is null)
            return;
        var fresh = Activator.CreateInstance(type.Type)!;
        foreach (var property in type.Properties.ToList())
            if (type.Type == typeof(Account) && property.Name == nameof(Account.Characters))
                type.Properties.Remove(property);
            else if (property.Get is { } get && get(fresh) is var usual && IsEmpty(usual) is var isUsuallyEmpty)
                property.ShouldSerialize = (_, value) => !Equals(value, usual) && !(isUsuallyEmpty && IsEmpty(value));

        static bool IsEmpty(object? value) =>
            value is ICollection known ? known.Count == 0 : value is IEnumerable all && !all.GetEnumerator().MoveNext();
    }

    /// <summary>Guilds, in the form of the packet that their members receive.</summary>
    public List<GUILD_INFO> Guilds { get; } = [];
    public IReadOnlyList<Account> All => _accounts;
    public IEnumerable<Character> Characters => _accounts.SelectMany(account => account.Characters);

    public Realm Realm { get; } = new();

    /// <summary>The bots' heroes, as <see cref="KeepPeople"/> last saved them.</summary>
    public Dictionary<long, Character> People { get; } = [];

    /// <summary>Record of the last damage to the file, with the lost data; null if there was none.</summary>
    public Damage? Damage { get; }

    /// <summary>Why nothing can be saved at present; null when saving works.</summary>
    public Saying? Trouble { get; private set; }

    public Account? Find(string id) => _byId.GetValueOrDefault(id);

    /// <summary>An id that was never used before.</summary>
    public long NewId()
    {
        if (_nextId >= _takenUntil)
            Due();
        return _nextId++;
    }

    /// <summary>Creates an account. Its id must be hard to guess, as a guest signs in with nothing else.</summary>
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

    /// <summary>Saves all changes of any record at the end of the current event.</summary>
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

    /// <summary>Writes all changes in one transaction.</summary>
    public void Commit()
    {
        if (Trouble is null && (_due || _all))
            Write();
    }

    /// <summary>Tries again after saving has failed, for instance on a full disk. Changes made meanwhile are included.</summary>
    public void Retry()
    {
        if (Trouble is not null)
            Write();
    }

    void Write()
    {
        _due = false;
        _changes.Clear();
        if (_nextId >= _takenUntil)
            Compare("next", JsonSerializer.SerializeToUtf8Bytes(_takenUntil = _nextId + Numbers));
        foreach (var account in _all ? _accounts : (IEnumerable<Account>)_changedAccounts)
        {
            account.Roster = [.. account.Characters.Select(character => character.Id), .. account.Unread];
            foreach (var character in account.Characters)
                if (_all || !_known.Contains(NameOf(character)))
                    Compare(NameOf(character), character);
            Compare("account/" + account.Id, account);
        }
        // Only accounts' heroes are compared here; those of bots are saved by <see cref="KeepPeople"/>.
        if (!_all)
            foreach (var character in _changedCharacters)
                if (_known.Contains(NameOf(character)))
                    Compare(NameOf(character), character);
        if (_all)
            CompareWorld();
        _changedAccounts.Clear();
        _changedCharacters.Clear();
        _all = false;
        Put();
    }

    void Put()
    {
        try
        {
            if (_changes.Count > 0)
                _database.Write(_changes);
            _known.ExceptWith(_changes.Where(static change => change.Item2 is null).Select(static change => change.Item1));
            if (Trouble is not null)
                Log.Info("Saving works again");
            Trouble = null;
        }
        catch (Exception error)
        {
            if (Trouble is null)
                Log.Error("Nothing can be saved", error);
            Trouble = LocalServer.Trouble.WordsFor(error, _database.Folder);
            _all = true;
            _takenUntil = 0;
        }
    }

    void CompareWorld()
    {
        foreach (var guild in Guilds)
            Compare("guild/" + guild.guild_basic_info.guild_id, JsonSerializer.SerializeToUtf8Bytes(guild.ToBytes()));
        foreach (var part in RealmParts)
            Compare("realm/" + part.Name, JsonSerializer.SerializeToUtf8Bytes(part.GetValue(Realm), part.PropertyType, Form));
        if (Damage is not null)
            Compare(Database.DamageRecord, Damage);
        var held = Guilds
            .Select(guild => "guild/" + guild.guild_basic_info.guild_id)
            .Concat(_accounts.Select(account => "account/" + account.Id))
            .Concat(Characters.Select(NameOf))
            .ToHashSet();
        foreach (var name in _known)
            if (name.Split('/') is ["guild" or "account" or "character", _] && !held.Contains(name))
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
            Log.Error($"The record '{Database.Shown(name)}' can't be saved", error);
        }
    }

    void Compare(string name, byte[] body)
    {
        _known.Add(name);
        if (!_database.Records.TryGetValue(name, out var before) || !before.AsSpan().SequenceEqual(body))
            _changes.Add((name, body));
    }

    /// <summary>Saves the bots' heroes. They change all the time and losing a few minutes of them does no harm, so this runs only now and
    /// then.</summary>
    public void KeepPeople(IEnumerable<Character> people)
    {
        if (Trouble is not null)
            return;
        Commit();
        _changes.Clear();
        foreach (var person in people)
            Compare("person/" + person.Id, person);
        Put();
    }

    /// <summary>See <see cref="Database.IsFull"/>.</summary>
    public bool IsFull
    {
        set => _database.IsFull = value;
    }

    /// <summary>See <see cref="Database.Copy"/>.</summary>
    public void Copy() => _database.Copy();

    public void Dispose()
    {
        Commit();
        Retry();
        _database.Dispose();
    }
}
