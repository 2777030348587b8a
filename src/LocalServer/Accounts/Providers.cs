namespace Vandor.LocalServer;

public sealed partial class Account
{
    /// <summary>The member of the maker's service who it belongs to; empty for a guest's.</summary>
    public string Member { get; set; } = "";

    /// <summary>Nobody gets in before this moment on the servers' clock. Set by hand.</summary>
    public long BlockedUntil { get; set; }
}

/// <summary>Which account belongs to whom. The login server and the game server both ask here, so that they say the same.</summary>
public sealed class Providers(LocalGame game)
{
    /// <summary>How the account is known. A guest's id lets anybody in who has it, so it is only told to himself.</summary>
    public static SERVICE_PROVIDER_INFO Of(Account account) =>
        account.Member.Length > 0
            ? new() { service_provider = SERVICE_PROVIDER.TOLEN, service_id = account.Member }
            : new() { service_provider = SERVICE_PROVIDER.GUEST, service_id = account.Id };

    /// <summary>The error for a sign-in with an account's token; 0 when the token is right.</summary>
    public int Check(SERVICE_PROVIDER_INFO? provider) =>
        provider is not { service_provider: SERVICE_PROVIDER.TOLEN } ? Errors.WrongProvider
        : game.Members.Vouches(provider.service_id, provider.service_token) ? 0
        : Errors.WrongServiceToken;

    public Account? Find(string member) =>
        game.Accounts.All.FirstOrDefault(account =>
            account.Member.Length > 0 && account.Member.Equals(member, StringComparison.OrdinalIgnoreCase)
        );

    public void Bind(Account account, string member)
    {
        account.Member = member;
        game.Accounts.Save();
    }

    /// <summary>Binds the account, or gives the other one that the member has already.</summary>
    public int Link(Account account, SERVICE_PROVIDER_INFO? provider, out Account? other)
    {
        other = null;
        var result = Check(provider);
        if (result != 0)
            return result;
        other = Find(provider!.service_id);
        if (other == account)
            other = null;
        if (other is null)
            Bind(account, provider.service_id);
        return 0;
    }

    /// <summary>What tells a player whose the other account is: when it was played last, where, and with whom.</summary>
    public static SERVICE_PROVIDER_INFO Describe(Account other)
    {
        var info = new SERVICE_PROVIDER_INFO { service_provider = SERVICE_PROVIDER.TOLEN, service_id = other.Member };
        if (other.Characters.MaxBy(character => character.LastLogout) is { } last)
        {
            info.last_server_id = last.Server;
            info.last_time = (int)Math.Clamp(last.LastLogout, 0, int.MaxValue);
            info.last_char_info = Describe(last);
        }
        return info;
    }

    public static SERVER_CHAR_INFO Describe(Character character) =>
        new()
        {
            server_id = character.Server,
            char_name = character.Name,
            char_class = character.Class,
            char_level = character.Level,
            logout_time = character.LastLogout,
        };

    /// <summary>The account that the member has; his token is asked for again, since anybody can name an id.</summary>
    public int Select(SERVICE_PROVIDER_INFO? provider, out Account? account)
    {
        account = null;
        var result = Check(provider);
        if (result == 0 && (account = Find(provider!.service_id)) is null)
            result = Errors.WrongAccount;
        return result;
    }

    /// <summary>Takes the member from the account that he has, and gives him to this one.</summary>
    public int Overwrite(Account account, SERVICE_PROVIDER_INFO? provider)
    {
        var result = Check(provider);
        if (result != 0)
            return result;
        if (Find(provider!.service_id) is { } other)
            other.Member = "";
        Bind(account, provider.service_id);
        return 0;
    }
}
