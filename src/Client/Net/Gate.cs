using System.Text.Json;

namespace Vandor.Client;

/// <summary>Answer of the gate service: the address of the login server, the allowed versions, and the maintenance state.</summary>
public sealed class FirstConnectInfo
{
    public string service { get; set; } = "";
    public ConnectInfo info { get; set; } = new();
    public List<string> serviceNationExcept { get; set; } = [];
}

public sealed class ConnectInfo
{
    public string login_server_ip { get; set; } = "";
    public ushort login_server_port { get; set; }
    public string login_server_proxy_ip { get; set; } = "";
    public ushort login_server_proxy_port { get; set; }
    public Maintance maintance { get; set; } = new();
    public int patch_version { get; set; }
    public string path_aweb { get; set; } = "";
    public string path_bundle { get; set; } = "";
    public List<string> version { get; set; } = [];
}

public sealed class Maintance
{
    /// <summary>State of the servers: 0 during maintenance.</summary>
    public int server_state { get; set; } = 1;
    public ServerStateText server_state_text { get; set; } = new();
    public string server_state_time_begin { get; set; } = "";
    public string server_state_time_end { get; set; } = "";
    public int server_state_utc { get; set; }
}

public sealed class ServerStateText
{
    public string en { get; set; } = "";
    public string kr { get; set; } = "";
}

/// <summary>Envelope of the answer; data is the encrypted FirstConnectInfo.</summary>
public sealed class LoginData
{
    public string data { get; set; } = "";
}

/// <summary>Request to the gate service. Run it in a routine and wait for it.</summary>
public sealed class GateCheck
{
    public const int GameID_VandorM = 10001;
    const float Patience = 10;

    public FirstConnectInfo Answer { get; private set; }

    /// <summary>Description of an error in the settings or in the answer, for the operator. Null if the service doesn't answer.</summary>
    public string Why { get; private set; }
    public bool NeedsNewVersion => IsTooOld(Answer);
    public bool IsMaintenance => IsClosed(Answer);

    static bool IsTooOld(FirstConnectInfo answer) =>
        answer is { service: "live" or "qa", info.version: { } versions } && !versions.Contains(GUtilCore.GetAppVersion());

    static bool IsClosed(FirstConnectInfo answer) => answer is { service: "live" or "qa", info.maintance.server_state: 0 };

    public IEnumerator Run()
    {
        Why = Deployment.WrongSetting();
        if (Why != null)
        {
            GLog.LogError(Why);
            yield break;
        }
        Session.QuorinEncryptor.public_key = Deployment.ServerPublicKey;
        // Never log the request: it contains the version and the device id.
        var question = Globals.Encription(
            $"gID={GameID_VandorM}&region={ZekoSessionMgr._Nation}&store=google&version={GUtilCore.GetAppVersion()}&cID={Device.Id}"
        );
        var request = WebRequest.Get(Deployment.GateAddress.Replace("{0}", question), Patience);
        yield return request;
        if (!request.Succeeded)
        {
            GLog.LogWarning("The gate service doesn't answer: " + request.Error);
            yield break;
        }
        Why = StringFormatKey("UI_Login_WrongGateAnswer", new Uri(Deployment.GateAddress.Replace("{0}", "")).Authority);
        try
        {
            var answer = JsonSerializer.Deserialize<FirstConnectInfo>(
                Globals.Decription(JsonSerializer.Deserialize<LoginData>(request.Body)?.data)
            );
            if (TurnsAway(answer) || IsSound(answer))
                (Answer, Why) = (answer, null);
            else
                GLog.LogError("The gate service's answer names addresses that can't be used.");
        }
        catch (Exception error)
            when (error is JsonException or FormatException or System.Security.Cryptography.CryptographicException or ArgumentException)
        {
            GLog.LogError("The gate service's answer can't be read: " + error.Message);
        }
    }

    // A refusal needs no addresses, because the client goes nowhere.
    static bool TurnsAway(FirstConnectInfo answer) =>
        answer is { service: "error" } || answer is { info.version: not null } && (IsClosed(answer) || IsTooOld(answer));

    // The answer decides where the client signs in and where it downloads data, so accept only valid host names and web addresses.
    static bool IsSound(FirstConnectInfo answer) =>
        answer is { info.version: not null }
        && Uri.CheckHostName(answer.info.login_server_ip) != UriHostNameType.Unknown
        && answer.info.login_server_port != 0
        && GUtilCore.IsWebAddress(answer.info.path_bundle)
        && (string.IsNullOrEmpty(answer.info.path_aweb) || GUtilCore.IsWebAddress(answer.info.path_aweb));
}
