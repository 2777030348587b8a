using System.Globalization;
using System.Security.Cryptography;
using System.Text.Json;

namespace Vandor.LocalServer;

/// <summary>The gate: the first web address that a client asks. It answers where the login server is, which client versions may sign in,
/// and whether the service is open.</summary>
sealed class Gate(LocalGame game, string root)
{
    const string GameId = "10001";
    const int LongestQuestion = 4 << 10;

    /// <summary>The answer to a request, or null if the request can't be read or is for another game.</summary>
    public string? Answer(string query)
    {
        const string Name = "data=";
        var data = query.TrimStart('?');
        if (!data.StartsWith(Name, StringComparison.Ordinal) || data.Length > LongestQuestion)
            return null;
        try
        {
            // Plus signs may arrive unchanged, escaped, or as spaces.
            var question = game.Cipher.Open(Uri.UnescapeDataString(data[Name.Length..]).Replace(' ', '+'));
            var asked = new Dictionary<string, string>(StringComparer.Ordinal);
            foreach (var part in question.Split('&'))
                if (part.IndexOf('=') is > 0 and var equals)
                    asked[part[..equals]] = part[(equals + 1)..];
            return asked.GetValueOrDefault("gID") == GameId
                ? JsonSerializer.Serialize(new { data = game.Cipher.Close(JsonSerializer.Serialize(Facts())) })
                : null;
        }
        catch (Exception error) when (error is FormatException or CryptographicException or ArgumentException)
        {
            Log.Warning("[server] The gate received a request that can't be read");
            return null;
        }
    }

    object Facts()
    {
        static string Moment(long stamp) => DateTime.UnixEpoch.AddSeconds(stamp).ToString("yyyy/MM/dd HH:mm", CultureInfo.InvariantCulture);
        var (options, now) = (game.Options, GameServer.Stamp);
        var (from, until) = options.Maintenance;
        return new
        {
            service = options.Service,
            info = new
            {
                login_server_ip = "127.0.0.1",
                login_server_port = game.Login.Port,
                login_server_proxy_ip = "",
                login_server_proxy_port = 0,
                maintance = new
                {
                    server_state = from <= now && now < until ? 0 : 1,
                    server_state_text = new
                    {
                        en = "The servers are under maintenance.|Please come back a little later.",
                        kr = "서버를 점검하고 있습니다.|잠시 후 다시 접속해 주세요.",
                    },
                    server_state_time_begin = Moment(from),
                    server_state_time_end = Moment(until),
                    server_state_utc = 9,
                },
                patch_version = game.Patches.Version,
                path_aweb = root + "web/",
                path_bundle = root + "patch/",
                version = options.Versions,
            },
            serviceNationExcept = options.ClosedNations,
        };
    }
}
