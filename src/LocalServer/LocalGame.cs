using System.Security.Cryptography;
using Vandor.GameData;

namespace Vandor.LocalServer;

public sealed record LocalGameOptions
{
    /// <summary>Where accounts and the servers' secret key are kept.</summary>
    public required string DataFolder { get; set; }

    /// <summary>What the content builder made.</summary>
    public required string ContentFolder { get; init; }
    public string GateKey { get; init; } = "0123456789abcdef0123456789abcdef";
    public string GateVector { get; init; } = "000102030405060708090a0b0c0d0e0f";

    /// <summary>"live"; "qa" refuses old versions at once; "error" sends everybody to the store.</summary>
    public string Service { get; set; } = "live";

    /// <summary>The versions of the game that may enter.</summary>
    public List<string> Versions { get; set; } = [typeof(LocalGame).Assembly.GetName().Version!.ToString(3)];

    /// <summary>Seconds on the servers' clock between which nobody may sign in.</summary>
    public (long From, long Until) Maintenance { get; set; }
    public List<string> ClosedNations { get; set; } = [];

    /// <summary>Newcomers are asked for their consent first, as where the law wants it.</summary>
    public bool AsksConsent { get; set; }

    /// <summary>What there is to say of single game servers, by number.</summary>
    public Dictionary<int, ServerNature> Servers { get; set; } =
        new()
        {
            [1] = new(Load: 12),
            [2] = new(Load: 4),
            [3] = new(Load: 85, Line: 3),
            [4] = new(Closed: true),
            [5] = new(PcStyle: true),
        };

    /// <summary>How many places each newcomer waits in line, for trying that out.</summary>
    public int WaitingLine { get; set; }

    /// <summary>What everybody reads who comes, "English | Korean". It may have links; {0} is the address of the game's own pages.</summary>
    public string Note { get; set; } = "";

    /// <summary>Words in capitals, and what each account gets for them once.</summary>
    public Dictionary<string, Thing> Coupons { get; init; } = [];

    /// <summary>Nobody may speak aloud.</summary>
    public bool Silenced { get; set; }

    /// <summary>How many people of the server's own live in the world at most.</summary>
    public int People { get; set; } = int.MaxValue;

    /// <summary>What a newcomer brings along, for trying out what comes later.</summary>
    public Action<Character>? Born { get; set; }

    /// <summary>What is kept outlives the death of the whole machine, and damage. A test does without the time that it takes.</summary>
    public bool IsLasting { get; set; } = true;
    public int Seed { get; init; } = RandomNumberGenerator.GetInt32(int.MaxValue);

    /// <summary>The time in UTC, if not the machine's. The servers' loop then stands still but for <see cref="ServerLoop.Advance"/>.</summary>
    public Func<DateTime>? UtcNow { get; set; }
}

/// <summary>How a game server is doing: closed, its load in percent, and how many wait before it.</summary>
public sealed record ServerNature(bool Closed = false, int Load = 0, int Line = 0, bool PcStyle = false);

/// <summary>Everything that a player's game talks to, on this machine: gate, patch files, login server and game server.</summary>
public sealed class LocalGame : IDisposable
{
    public LocalGameOptions Options { get; }
    public ServerLoop Loop { get; }
    public GateCipher Cipher { get; }
    public AccountStore Accounts { get; }
    public Members Members { get; }
    public Providers Providers { get; }
    public PatchFiles Patches { get; }
    public PlayStore Store { get; }
    public LoginServer Login { get; }
    public GameServer Game { get; }
    public WebHost Web { get; }
    public Fuse Fuse { get; } = new();

    /// <summary>The question's address, with {0} where its text goes.</summary>
    public string GateAddress => Web.Root + "gate/GateService?data={0}";
    public string PublicKey => Game.Wire.PublicKey;

    public LocalGame(LocalGameOptions options)
    {
        Options = options;
        Loop = new("server", stepped: options.UtcNow is not null);
        GameServer.UtcNow = options.UtcNow ?? GameServer.UtcNow;
        Cipher = new GateCipher(options.GateKey, options.GateVector);
        byte[] secret;
        try
        {
            Accounts = new AccountStore(options.DataFolder, Loop.AtEnd, options.IsLasting);
            secret = ReadSecret(Path.Combine(options.DataFolder, "server.secret"));
        }
        catch (Exception error)
        {
            Loop.Dispose();
            Accounts?.Dispose();
            throw new IOException(Trouble.WordsFor(error, options.DataFolder).English, error);
        }
        (Members, Providers) = (new Members(this), new Providers(this));
        Store = new PlayStore(this);
        // Its first start takes a while, as the tables do.
        var web = Background.Run(() => new WebHost(this));
        Patches = new PatchFiles(Path.Combine(options.ContentFolder, "bundles"));
        var tables = new GameTables();
        var server = Path.Combine(options.ContentFolder, "server");
        // The server speaks to nobody in words.
        new TableLoad(
            [.. tables.GetTableList().Where(table => !table.Asset.StartsWith("Locale", StringComparison.Ordinal))],
            new TableFiles((asset, _) => Read(server, asset), "en"),
            bundle: true
        ).Finish();
        foreach (var table in new TableData[] { tables.ClassTable, tables.ServerListTable })
            if (Read(server, table.Asset) is { } file)
                table.Take(table.ReadRows(file));
        Game = new GameServer(this, tables, secret, name => Read(server, name));
        Login = new LoginServer(this, secret);
        Web = web.GetAwaiter().GetResult();
    }

    static byte[]? Read(string folder, string name) =>
        File.Exists(Path.Combine(folder, name)) ? File.ReadAllBytes(Path.Combine(folder, name)) : null;

    // Known to nobody but this machine, and the same at each start, so that a game that is still running finds back.
    static byte[] ReadSecret(string path)
    {
        if (File.Exists(path) && File.ReadAllBytes(path) is { Length: 32 } kept)
            return kept;
        var secret = Sodium.RandomBytes(32);
        var file = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows())
            file.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using (var written = new FileStream(path, file))
            written.Write(secret);
        return secret;
    }

    public void Dispose()
    {
        try
        {
            Loop.Post(Game.SaveAll);
            Loop.Post(Game.Of<People>().KeepPeople);
            // Until both are through, whether they succeed or not.
            Loop.Ask(static () => 0);
            Web.Dispose();
            Login.Wire.Dispose();
            Game.Wire.Dispose();
        }
        finally
        {
            Loop.Dispose();
            GameServer.Ahead = 0;
            GameServer.UtcNow = GameServer.MachineTime;
            Accounts.Dispose();
        }
    }
}
