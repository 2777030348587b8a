/*
 * Decides which account a session acts for, and ties accounts to members of a sign-in provider. A
 * client comes in through Enter or NewAccount, which set the visitor's Account; the linking
 * requests then work on that account and answer WrongRequest without one. Checks and bindings are
 * left to _game.Providers. When Link or Overwrite succeeds, the account's tokens are withdrawn and
 * its other sessions closed. In Enter, NewAccount and Select a blocked account gets the message
 * from IsBlocked in place of the usual answer, so these return at once.
 */
namespace Vandor.LocalServer;

// Signing in, and linking accounts to sign-in providers.
public sealed partial class LoginServer
{
    void RouteAccounts()
    {
        _routes.On<PACKET_REQ_AUTH>(Enter);
        _routes.On<PACKET_REQ_NEW_ACCOUNT>(NewAccount);
        _routes.On<PACKET_REQ_LINK_PROVIDER>(Link);
        _routes.On<PACKET_REQ_SELECT_PROVIDER>(Select);
        _routes.On<PACKET_REQ_OVERWRITE_PROVIDER>(Overwrite);
        _routes.On<PACKET_REQ_UNLINK_PROVIDER>(Unlink);
    }

    /// <summary>Whether an account is blocked. The player is then sent only the end of the block.</summary>
    static bool IsBlocked(Visitor who, Account account)
    {
        // A block ends at the very moment BlockedUntil is reached, as an equal stamp already
        // counts as free.
        if (account.BlockedUntil <= GameServer.Stamp)
            return false;
        // Signing out matters for Select, where the visitor is still signed in to another account;
        // it also costs him his place in the waiting line.
        who.Account = null;
        who.Tell(new PACKET_ACK_BLOCK_ACCOUNT { block_time = account.BlockedUntil });
        return true;
    }

    void Enter(Visitor who, PACKET_REQ_AUTH request)
    {
        var answer = new PACKET_ACK_AUTH();
        // The old sign-in ends before anything is checked, so a refused request leaves the session
        // without an account.
        who.Account = null;
        Account? account = null;
        if (request.protocol_version != (int)PROTOCOL_INFO.VERSION)
            answer.result = Errors.OldProtocol;
        else if (request.provider is { service_provider: SERVICE_PROVIDER.GUEST })
        {
            // An empty number is not looked up; it leaves the account null and so ends as
            // WrongAccount below.
            account = request.account_id.Length > 0 ? _game.Accounts.Find(request.account_id) : null;
            // A linked account needs its member's token. The refusal names the member, so that a client with his password can get one.
            if (account is { Member.Length: > 0 })
                (answer.provider, account) = (Providers.Of(account), null);
        }
        else if ((answer.result = _game.Providers.Check(request.provider)) == 0)
            account = _game.Providers.Find(request.provider.service_id);
        // Reached with an unknown or empty guest number, with a linked account that was asked for
        // as a guest, and with a provider that passed its check but has no account here. An
        // earlier error such as OldProtocol is kept.
        if (answer.result == 0 && account is null)
            answer.result = Errors.WrongAccount;
        if (account is not null)
        {
            if (IsBlocked(who, account))
                return;
            who.Account = account;
            answer.account_id = account.Id;
            answer.provider = Providers.Of(account);
            answer.server_list.AddRange(Servers());
        }
        who.Tell(answer);
    }

    void NewAccount(Visitor who, PACKET_REQ_NEW_ACCOUNT request)
    {
        var answer = new PACKET_ACK_NEW_ACCOUNT();
        who.Account = null;
        // A guest needs no check by the provider. A request without a provider does not match the
        // pattern, so it goes to Check like the others.
        if (request.protocol_version != (int)PROTOCOL_INFO.VERSION)
            answer.result = Errors.OldProtocol;
        else if (request.provider is not { service_provider: SERVICE_PROVIDER.GUEST })
            answer.result = _game.Providers.Check(request.provider);
        if (answer.result == 0)
        {
            // A member who signs in on a new machine gets his existing account.
            var member = request.provider.service_provider == SERVICE_PROVIDER.TOLEN ? request.provider.service_id : "";
            // Only a TOLEN sign-in has a member to search for. With any other provider the member
            // is empty, so a new account is created and stays unbound.
            var account = member.Length > 0 ? _game.Providers.Find(member) : null;
            if (account is not null && IsBlocked(who, account))
                return;
            if (account is null)
            {
                // The account is bound before the answer is filled, so that Providers.Of already
                // describes the new link.
                account = _game.Accounts.Create();
                if (member.Length > 0)
                    _game.Providers.Bind(account, member);
            }
            who.Account = account;
            answer.account_id = account.Id;
            answer.provider = Providers.Of(account);
            answer.server_list.AddRange(Servers());
        }
        who.Tell(answer);
        // Comes after Tell, so that the refusal is sent before the session is closed.
        CloseRefused(who, answer.result);
    }

    // After these errors a client waits for the server to close the session before it tries again.
    static void CloseRefused(Visitor who, int result)
    {
        if (result is Errors.WrongProvider or Errors.OldProtocol or Errors.WrongRequest)
            who.Session.Close();
    }

    void Link(Visitor who, PACKET_REQ_LINK_PROVIDER request)
    {
        // Stays null if nobody is signed in, as Providers.Link is then not called.
        Account? other = null;
        var answer = new PACKET_ACK_LINK_PROVIDER
        {
            result = who.Account is null ? Errors.WrongRequest : _game.Providers.Link(who.Account, request.provider_info, out other),
        };
        if (other is not null)
        {
            // The member already belongs to another account, so the client is shown both in place
            // of the usual answer. It can go on with Select, which signs in to a chosen account,
            // or with Overwrite, which keeps the current one. check_provider is 1 if the other
            // account has heroes, which tells the client that there is something to lose.
            who.Tell(
                new PACKET_ACK_OVERLAP_PROVIDER
                {
                    now_provider = Providers.Of(who.Account!),
                    new_provider = Providers.Describe(other),
                    check_provider = Providers.HeroesOf(other).Any() ? 1 : 0,
                }
            );
            return;
        }
        if (answer.result == 0)
        {
            (answer.account_id, answer.provider) = (who.Account!.Id, Providers.Of(who.Account));
            // Tokens handed out earlier may have been obtained with the guest's number alone, so
            // they end together with the other sign-ins. This session stays signed in and gets a
            // new token from its next Connect.
            ForgetTokens(who.Account);
            SignOutOthers(who.Account, who);
        }
        who.Tell(answer);
    }

    void Select(Visitor who, PACKET_REQ_SELECT_PROVIDER request)
    {
        Account? account = null;
        var answer = new PACKET_ACK_SELECT_PROVIDER
        {
            result = who.Account is null ? Errors.WrongRequest : _game.Providers.Select(request.select_provider, out account),
        };
        if (account is not null)
        {
            // Tested before the account is assigned, so a blocked account is never signed in, not
            // even for a moment.
            if (IsBlocked(who, account))
                return;
            // A change of account clears the waiting line, while choosing the account that is
            // already signed in keeps it.
            who.Account = account;
            (answer.account_id, answer.provider) = (account.Id, Providers.Of(account));
        }
        who.Tell(answer);
    }

    void Overwrite(Visitor who, PACKET_REQ_OVERWRITE_PROVIDER request)
    {
        var answer = new PACKET_ACK_OVERWRITE_PROVIDER
        {
            result = who.Account is null ? Errors.WrongRequest : _game.Providers.Overwrite(who.Account, request.select_provider),
        };
        if (answer.result == 0)
        {
            (answer.account_id, answer.provider) = (who.Account!.Id, Providers.Of(who.Account));
            // The same steps as after a successful Link, since the account's member has changed
            // here too.
            ForgetTokens(who.Account);
            SignOutOthers(who.Account, who);
        }
        who.Tell(answer);
    }

    /// <summary>Ends the other sign-ins to an account that has just been linked. They needed only the guest's number, which is no longer
    /// enough.</summary>
    void SignOutOthers(Account account, Visitor? linker)
    {
        // The linker's own session is spared. With a null linker no session is, so all that are
        // signed in to the account end.
        foreach (var session in Wire.Sessions)
            if (session.Owner is Visitor other && other != linker && other.Account == account)
            {
                // Clearing the account also sets WaitsFor to 0, so MoveLine can't hand this
                // visitor a token if it still meets the session.
                other.Account = null;
                session.Close();
            }
    }

    /// <summary>Called when an account was linked during the game. Its token stays, because the player needs it to reconnect.</summary>
    public void LinkedInGame(Account account) => SignOutOthers(account, linker: null);

    void Unlink(Visitor who, PACKET_REQ_UNLINK_PROVIDER _)
    {
        var answer = new PACKET_ACK_UNLINK_PROVIDER { result = who.Account is null ? Errors.WrongRequest : 0 };
        if (who.Account is { } account)
        {
            // The provider is read again after the binding, so the answer shows the new state. The
            // visitor stays signed in.
            _game.Providers.Bind(account, "");
            answer.provider_info = Providers.Of(account);
        }
        who.Tell(answer);
        // Closes the session only if nobody was signed in, as the result is 0 otherwise.
        CloseRefused(who, answer.result);
    }
}
