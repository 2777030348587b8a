namespace Vandor.Client;

/// <summary>
/// What depends on where the game is run: addresses, keys and editions. They come from one settings file of "name = value" lines; see
/// the commented sample beside it. Without a gate the program plays against a server of its own.
/// </summary>
public static class Deployment
{
    [Lasting("Read before the engine starts.")]
    static readonly Dictionary<string, string> _values = [];

    [Lasting("Started before the engine is.")]
    static Task<(string Gate, string PublicKey, string Web)> _servers;

    /// <summary>What the way in can't do without, and the text that tells how each has to be written.</summary>
    static readonly (string Name, Func<bool> IsSound, string Form)[] Forms =
    [
        ("gate.address", static () => GUtilCore.IsWebAddress(GateAddress), "UI_Login_GateAddress_Form"),
        ("gate.key", static () => GateCipher.IsKey(GateKey), "UI_Login_GateKey_Form"),
        ("gate.vector", static () => IsHex(GateVector, 32), "UI_Login_GateVector_Form"),
        ("server.publickey", static () => ServerPublicKey.Length == 0 || IsHex(ServerPublicKey, 64), "UI_Login_PublicKey_Form"),
    ];

    /// <summary>Where somebody finds his settings.</summary>
    [Lasting("Read before the engine starts.")]
    public static string SettingsFile { get; private set; } = "settings.txt";

    public static void Load(string path)
    {
        SettingsFile = path;
        if (File.Exists(path))
            Take(File.ReadLines(path), path);
    }

    public static void Take(IEnumerable<string> lines, string from)
    {
        var number = 0;
        foreach (var line in lines)
        {
            number++;
            var text = line.Trim();
            if (text.Length == 0 || text[0] == '#')
                continue;
            var equals = text.IndexOf('=');
            if (equals <= 0)
                Log.Error($"{from}({number}): not a \"name = value\" line");
            else
                Set(text[..equals].Trim(), text[(equals + 1)..].Trim());
        }
    }

    public static void Set(string name, string value) => _values[name] = value;

    /// <summary>In a sentence, what setting keeps everybody out; null when all can be used.</summary>
    public static string WrongSetting()
    {
        foreach (var (name, isSound, form) in Forms)
            if (!isSound())
                return StringFormatKey("UI_Login_WrongSetting", name, GetLanguageText(form), GUtilCore.Literal(SettingsFile));
        return null;
    }

    static bool IsHex(string text, int length) => text.Length == length && text.All(char.IsAsciiHexDigit);

    /// <summary>The game has brought its own servers: they stand for everything that isn't set otherwise.</summary>
    public static void PlayAtHome(string gate, string publicKey, string web)
    {
        Set("gate.address", gate);
        Set("server.publickey", publicKey);
        Set("consent.address", web + "getconfig/pubvendors");
        Set("member.address", web);
        Set("billing.address", web);
        Set("home", "1");
    }

    /// <summary>The same while they are still starting: only who asks for their addresses waits.</summary>
    public static void PlayAtHome(Task<(string Gate, string PublicKey, string Web)> servers)
    {
        _servers = servers;
        Set("home", "1");
    }

    static string GetAddress(string name)
    {
        if (_servers != null)
        {
            var (gate, publicKey, web) = _servers.GetAwaiter().GetResult();
            _servers = null;
            PlayAtHome(gate, publicKey, web);
        }
        return Get(name);
    }

    static string Get(string name, string fallback = "") => _values.GetValueOrDefault(name, fallback);

    /// <summary>The gate service, with {0} where its enciphered question goes. Empty: play on this machine.</summary>
    public static string GateAddress => GetAddress("gate.address");
    public static string GateKey => Get("gate.key", "0123456789abcdef0123456789abcdef");
    public static string GateVector => Get("gate.vector", "000102030405060708090a0b0c0d0e0f");

    /// <summary>The game servers' public key, 64 hexadecimal characters.</summary>
    public static string ServerPublicKey => GetAddress("server.publickey");
    public static string ConsentAddress => GetAddress("consent.address");

    /// <summary>The game brought its own servers, so whatever is asked for lies on this machine.</summary>
    public static bool AtHome => Get("home") == "1";

    /// <summary>The host of the maker's account service.</summary>
    public static string MemberAddress => GetAddress("member.address").TrimEnd('/');

    /// <summary>Where a newer version is to be had, where players talk, and where they are helped.</summary>
    public static string StoreAddress => Get("store.address");
    public static string ForumAddress => Get("forum.address");
    public static string HelpAddress => Get("help.address");
    public static string TranslateAddress => Get("translate.address");

    /// <summary>The store that takes no money. Without it nothing is sold for any.</summary>
    public static string BillingAddress => GetAddress("billing.address");

    /// <summary>How the servers behave that the game brings.</summary>
    public static string ServerNature(string name, string fallback = "") => Get("home." + name, fallback);

    public static string ClientOS => Get("client.os", Device.PlatformName + "Player");

    /// <summary>Whoever works on the game sees more.</summary>
    public static bool IsDeveloper => Get("developer") == "1";
    public static bool UsePing => Get("server.ping") == "1";
}
