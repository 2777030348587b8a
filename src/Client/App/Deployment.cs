namespace Vandor.Client;

/// <summary>Settings of this installation: addresses, keys and editions, read from a file with "name = value" lines;
/// settings.sample describes them. If no gate address is set, the program starts its own server and connects to that.</summary>
public static class Deployment
{
    [Lasting("Read before the engine starts.")]
    static readonly Dictionary<string, string> _values = [];

    [Lasting("Started before the engine is.")]
    static Task<(string Gate, string PublicKey, string Web)> _servers;

    /// <summary>Settings that the connection needs: a check for each, and the text that describes its format.</summary>
    static readonly (string Name, Func<bool> IsSound, string Form)[] Forms =
    [
        ("gate.address", static () => GUtilCore.IsWebAddress(GateAddress), "UI_Login_GateAddress_Form"),
        ("gate.key", static () => GateCipher.IsKey(GateKey), "UI_Login_GateKey_Form"),
        ("gate.vector", static () => IsHex(GateVector, 32), "UI_Login_GateVector_Form"),
        ("server.publickey", static () => ServerPublicKey.Length == 0 || IsHex(ServerPublicKey, 64), "UI_Login_PublicKey_Form"),
    ];

    /// <summary>Path of the settings file, shown in error messages.</summary>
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

    /// <summary>Message about the first invalid setting, or null if all are valid.</summary>
    public static string WrongSetting()
    {
        foreach (var (name, isSound, form) in Forms)
            if (!isSound())
                return StringFormatKey("UI_Login_WrongSetting", name, GetLanguageText(form), GUtilCore.Literal(SettingsFile));
        return null;
    }

    static bool IsHex(string text, int length) => text.Length == length && text.All(char.IsAsciiHexDigit);

    /// <summary>Sets the addresses of the servers that this program has started, in place of any from the settings file.</summary>
    public static void PlayAtHome(string gate, string publicKey, string web)
    {
        Set("gate.address", gate);
        Set("server.publickey", publicKey);
        Set("consent.address", web + "getconfig/pubvendors");
        Set("member.address", web);
        Set("billing.address", web);
        Set("home", "1");
    }

    /// <summary>Uses the program's own servers while they are still starting. Only code that reads one of their addresses waits.</summary>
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

    /// <summary>Address of the gate service, with {0} in place of the encrypted request. If empty, the client plays on this
    /// machine.</summary>
    public static string GateAddress => GetAddress("gate.address");
    public static string GateKey => Get("gate.key", "0123456789abcdef0123456789abcdef");
    public static string GateVector => Get("gate.vector", "000102030405060708090a0b0c0d0e0f");

    /// <summary>Public key of the game servers, as 64 hexadecimal characters.</summary>
    public static string ServerPublicKey => GetAddress("server.publickey");
    public static string ConsentAddress => GetAddress("consent.address");

    /// <summary>Whether this program has started its own servers.</summary>
    public static bool AtHome => Get("home") == "1";

    /// <summary>Address of the publisher's account service.</summary>
    public static string MemberAddress => GetAddress("member.address").TrimEnd('/');

    /// <summary>Pages in the browser: the store for a newer version, the forum, and the help desk.</summary>
    public static string StoreAddress => Get("store.address");
    public static string ForumAddress => Get("forum.address");
    public static string HelpAddress => Get("help.address");
    public static string TranslateAddress => Get("translate.address");

    /// <summary>Address of the built-in store, which charges nothing. If empty, nothing is sold for real money.</summary>
    public static string BillingAddress => GetAddress("billing.address");

    /// <summary>Setting of the built-in servers.</summary>
    public static string ServerNature(string name, string fallback = "") => Get("home." + name, fallback);

    public static string ClientOS => Get("client.os", Device.PlatformName + "Player");

    /// <summary>Whether developer features are shown.</summary>
    public static bool IsDeveloper => Get("developer") == "1";
    public static bool UsePing => Get("server.ping") == "1";
}
