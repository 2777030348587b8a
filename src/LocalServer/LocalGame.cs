using System.Security.Cryptography;
using Vandor.GameData;

namespace Vandor.LocalServer;

public sealed record LocalGameOptions
{
    /// <summary>Folder for the accounts and the server's secret key.</summary>
    public required string DataFolder { get; set; }

    /// <summary>Folder with the output of the content builder.</summary>
    public required string ContentFolder { get; init; }
    public string GateKey { get; init; } = "0123456789abcdef0123456789abcdef";
    public string GateVector { get; init; } = "000102030405060708090a0b0c0d0e0f";

    /// <summary>State of the service: "live", "qa" (refuses old versions at once) or "error" (sends everybody to the store).</summary>
    public string Service { get; set; } = "live";

    /// <summary>Client versions that may sign in.</summary>
    public List<string> Versions { get; set; } = [typeof(LocalGame).Assembly.GetName().Version!.ToString(3)];

    /// <summary>Start and end of a maintenance during which nobody may sign in, on the server's clock.</summary>
    public (long From, long Until) Maintenance { get; set; }
    public List<string> ClosedNations { get; set; } = [];

    /// <summary>Whether new players are asked for their consent first, as some countries' law demands.</summary>
    public bool AsksConsent { get; set; }

    /// <summary>State of single game servers, by their number.</summary>
    public Dictionary<int, ServerNature> Servers { get; set; } =
        new()
        {
            [1] = new(Load: 12),
            [2] = new(Load: 4),
            [3] = new(Load: 85, Line: 3),
            [4] = new(Closed: true),
            [5] = new(PcStyle: true),
        };

    /// <summary>Position in the waiting line that a new connection gets, for trying out the line.</summary>
    public int WaitingLine { get; set; }

    /// <summary>Note to all players, "English | Korean". It may contain links; {0} is the address of the server's web pages.</summary>
    public string Note { get; set; } = "";

    /// <summary>Coupon codes in capitals, and the item that each account gets for them once.</summary>
    public Dictionary<string, Thing> Coupons { get; init; } = [];

    /// <summary>Whether the chat is blocked for everybody.</summary>
    public bool Silenced { get; set; }

    /// <summary>Highest number of bots in the world.</summary>
    public int People { get; set; } = int.MaxValue;

    /// <summary>Called for each new hero, to give him things for trying out later parts of the game.</summary>
    public Action<Character>? Born { get; set; }

    /// <summary>Whether saved data must survive a power failure and damaged files. Tests turn this off to save time.</summary>
    public bool IsLasting { get; set; } = true;
    public int Seed { get; init; } = RandomNumberGenerator.GetInt32(int.MaxValue);

    /// <summary>The time in UTC, if not the machine's. The server's loop then runs only through <see cref="ServerLoop.Advance"/>.</summary>
    public Func<DateTime>? UtcNow { get; set; }
}

/// <summary>State of a game server: closed, its load in percent, and the length of its waiting line.</summary>
public sealed record ServerNature(bool Closed = false, int Load = 0, int Line = 0, bool PcStyle = false);

/// <summary>The whole local server that the client connects to: gate, patch files, login server and game server.</summary>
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

    /// <summary>Address of the gate, with {0} for the text of the request.</summary>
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
        // The web host starts while the tables load, as both take a while.
        var web = Background.Run(() => new WebHost(this));
        Patches = new PatchFiles(Path.Combine(options.ContentFolder, "bundles"));
        var tables = new GameTables();
        var server = Path.Combine(options.ContentFolder, "server");
        // The server needs no texts, so the language tables aren't loaded.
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

    // The secret key stays on this machine and is the same at each start, so that a running client can reconnect after a restart.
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
            // Waits until both have run, even if one fails.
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
