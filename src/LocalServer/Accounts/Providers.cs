namespace Vandor.LocalServer;

public sealed partial class Account
{
    /// <summary>Id of the member whom the account is linked to; empty for a guest's account.</summary>
    public string Member { get; set; } = "";

    /// <summary>Nobody can sign in to the account before this time on the server's clock. Set by hand in the file.</summary>
    public long BlockedUntil { get; set; }
}

/// <summary>Links between accounts and members, used by both the login server and the game server.</summary>
public sealed class Providers(LocalGame game)
{
    /// <summary>The account's provider and id. A guest's id is enough to sign in, so it is only sent to its own client.</summary>
    public static SERVICE_PROVIDER_INFO Of(Account account) =>
        account.Member.Length > 0
            ? new() { service_provider = SERVICE_PROVIDER.TOLEN, service_id = account.Member }
            : new() { service_provider = SERVICE_PROVIDER.GUEST, service_id = account.Id };

    /// <summary>Checks a member's token: 0 if it is right, else the error.</summary>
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

    /// <summary>Links the account to a member. If the member already has another account, nothing changes and <paramref name="other"/> is
    /// that one.</summary>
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

    /// <summary>The account's heroes without the deleted ones, whose records are kept for a day.</summary>
    public static IEnumerable<Character> HeroesOf(Account account) => account.Characters.Where(static character => character.Deleted == 0);

    /// <summary>Describes another account, so that the player recognises it: the last hero played on it, when and on which
    /// server.</summary>
    public static SERVICE_PROVIDER_INFO Describe(Account other)
    {
        var info = new SERVICE_PROVIDER_INFO { service_provider = SERVICE_PROVIDER.TOLEN, service_id = other.Member };
        if (HeroesOf(other).MaxBy(character => character.LastLogout) is { } last)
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

    /// <summary>The account that a member is linked to. His token is checked again, since anybody can send an id.</summary>
    public int Select(SERVICE_PROVIDER_INFO? provider, out Account? account)
    {
        account = null;
        var result = Check(provider);
        if (result == 0 && (account = Find(provider!.service_id)) is null)
            result = Errors.WrongAccount;
        return result;
    }

    /// <summary>Links a member to this account instead of the one that he had.</summary>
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
