using System.Security.Cryptography;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Vandor.LocalServer;

/// <summary>What belongs to all characters of somebody. A feature adds what it keeps in its own file.</summary>
public sealed partial class Account
{
    public string Id { get; set; } = "";
    public long LastCharacter { get; set; }
    public List<Character> Characters { get; set; } = [];
}

/// <summary>One character as it is kept between visits. A feature adds what it keeps in its own file.</summary>
public sealed partial class Character
{
    public long Id { get; set; }
    public int Server { get; set; } = 1;
    public string Name { get; set; } = "";
    public int Class { get; set; }
    public int Head { get; set; }
    public int Level { get; set; } = 1;
    public long Experience { get; set; }
    public int Zone { get; set; }
    public float X { get; set; }
    public float Y { get; set; }
    public float Z { get; set; }
    public float Health { get; set; }
    public float Mana { get; set; }
    public long Created { get; set; }
    public long LastLogout { get; set; }
    public long Deleted { get; set; }
    public List<HeldItem> Items { get; set; } = [];
    public Dictionary<int, int> Skills { get; set; } = [];

    /// <summary>The battle pad: skill by slot, those of the second row from 11 on.</summary>
    public Dictionary<int, int> Slots { get; set; } = [];
    public int SkillRow { get; set; }
    public int Quest { get; set; }
    public int Objective { get; set; }
    public int Progress { get; set; }
    public QUEST_PROGRESS_TYPE QuestState { get; set; }
    public Dictionary<int, long> CompletedQuests { get; set; } = [];
    public List<SideQuest> SideQuests { get; set; } = [];
    public int DailyRevives { get; set; }
    public long DailyRevivesOn { get; set; }
    public List<Letter> Mail { get; set; } = [];

    /// <summary>Friends, and those who asked or were asked to become one.</summary>
    public Dictionary<long, FRIEND_INFO.FRIEND_STATE> Friends { get; set; } = [];

    /// <summary>Whom he doesn't want to hear, and since when.</summary>
    public Dictionary<long, long> Blocked { get; set; } = [];
    public HashSet<BLOCK_OPTION_TYPE> Refuses { get; set; } = [];
    public List<HeldBuff> Buffs { get; set; } = [];

    /// <summary>What elixirs have added for good, by stat.</summary>
    public Dictionary<int, float> Elixirs { get; set; } = [];
}

/// <summary>What belongs to the world and to nobody in it: offers, rankings, races. A feature adds what it keeps in its own file.</summary>
public sealed partial class Realm { }

public sealed class HeldBuff
{
    public long Serial { get; set; }
    public int Effect { get; set; }
    public int Ability { get; set; }
    public int Level { get; set; }
    public long Ends { get; set; }
}

public sealed class Letter
{
    public long Serial { get; set; }

    /// <summary>Names its words, and how long it is kept.</summary>
    public int Kind { get; set; }
    public long Sent { get; set; }
    public int Item { get; set; }
    public long Amount { get; set; }
    public int Hours { get; set; }
    public bool Bound { get; set; }
    public int Enchant { get; set; }
}

public sealed class SideQuest
{
    public int Quest { get; set; }
    public int Objective { get; set; }
    public int Progress { get; set; }
    public QUEST_PROGRESS_TYPE State { get; set; }
}

/// <summary>All accounts, in one file that is replaced whole, so that a crash never leaves half of one.</summary>
public sealed class AccountStore
{
    sealed class Content
    {
        public long NextId { get; set; } = 1001;
        public List<Account> Accounts { get; set; } = [];
        public List<byte[]> Guilds { get; set; } = [];
        public Realm Realm { get; set; } = new();
    }

    static readonly JsonSerializerOptions Form = new() { WriteIndented = true };

    readonly string _path;
    readonly Content _content = new();
    readonly Dictionary<string, Account> _byId = new(StringComparer.Ordinal);

    public AccountStore(string path)
    {
        _path = path;
        if (!File.Exists(path))
            return;
        try
        {
            _content = JsonSerializer.Deserialize<Content>(File.ReadAllBytes(path)) ?? _content;
        }
        catch (JsonException error)
        {
            // Whoever can mend it finds it; nothing overwrites it.
            var aside = path + ".damaged";
            File.Move(path, aside, overwrite: true);
            Log.Error($"The accounts in {path} can't be read ({error.Message}). They now lie in {aside}, and new ones begin.");
        }
        foreach (var account in _content.Accounts)
            _byId[account.Id] = account;
        foreach (var record in _content.Guilds)
        {
            var guild = new GUILD_INFO();
            var reader = new WireReader(record);
            guild.Read(ref reader);
            Guilds.Add(guild);
        }
    }

    /// <summary>Kept in the form in which their members are told of them.</summary>
    public List<GUILD_INFO> Guilds { get; } = [];
    public IEnumerable<Character> Characters => _content.Accounts.SelectMany(account => account.Characters);

    public IEnumerable<Account> All => _content.Accounts;

    public Realm Realm => _content.Realm;

    public Account? Find(string id) => _byId.GetValueOrDefault(id);

    public long NewId() => _content.NextId++;

    /// <summary>A guest's account id is all that lets him in again, so nobody may guess it.</summary>
    public Account Create()
    {
        var account = new Account { Id = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(16)) };
        _content.Accounts.Add(account);
        _byId.Add(account.Id, account);
        Save();
        return account;
    }

    public void Remove(Account account)
    {
        _content.Accounts.Remove(account);
        _byId.Remove(account.Id);
        Save();
    }

    public void Save()
    {
        _content.Guilds = [.. Guilds.Select(guild => guild.ToBytes())];
        var written = _path + ".new";
        Directory.CreateDirectory(Path.GetDirectoryName(_path)!);
        File.WriteAllBytes(written, JsonSerializer.SerializeToUtf8Bytes(_content, Form));
        if (!OperatingSystem.IsWindows())
            File.SetUnixFileMode(written, UnixFileMode.UserRead | UnixFileMode.UserWrite);
        File.Move(written, _path, overwrite: true);
    }
}
