namespace Vandor.LocalServer;

public sealed partial class Character
{
    /// <summary>The hero can't enter the world before this time on the server's clock. Set by hand in the file.</summary>
    public long BlockedUntil { get; set; }
}

public partial class Player
{
    /// <summary>Number of the game server that the player chose. Only his heroes of that server are listed.</summary>
    public int Server { get; set; } = 1;

    /// <summary>The account was deleted: further requests of this connection are ignored.</summary>
    public bool Deleted { get; set; }
}

/// <summary>Server feature: signing in at the game server, linking accounts, and deleting accounts and heroes.</summary>
sealed class SignIn : Feature
{
    readonly Belongings _belongings = null!;
    readonly Campaigns _campaigns = null!;
    readonly Characters _characters = null!;
    readonly Friends _friends = null!;
    readonly Matching _matching = null!;
    readonly Notes _notes = null!;
    readonly Parties _parties = null!;
    readonly Returns _returns = null!;
    readonly Zones _zones = null!;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_AUTH_GAME>(Authorize);
        Routes.On<PACKET_REQ_LINK_PROVIDER_GAME>(Link);
        Routes.On<PACKET_REQ_SELECT_PROVIDER_GAME>(Select);
        Routes.On<PACKET_REQ_OVERWRITE_PROVIDER_GAME>(Overwrite);
        Routes.On<PACKET_REQ_UNLINK_PROVIDER_GAME>(Unlink);
        Routes.On<PACKET_REQ_DELETE_PROVIDER_GAME>((player, _) => DeleteAccount(player));
        Loop.Post(() =>
        {
            ClearDeleted();
            MarkSharedNames();
        });
        Loop.Every(1, ClearDeleted);
    }

    void Authorize(Player player, PACKET_REQ_AUTH_GAME request)
    {
        // Another account may sign in over the same connection: the hero of the previous one must not stay in the world.
        Server.Leave(player);
        (player.Account, player.Server) = Home.Login.Redeem(request.account, request.access_token);
        player.Locale = request.client_locale;
        player.Tell(
            new PACKET_ACK_AUTH_GAME
            {
                result = player.Account is null ? Errors.WrongToken : 0,
                admob = true,
                gm_note = _notes.NoteFor(player),
                chat_block = Options.Silenced,
                campaign_list = { _campaigns.All },
            }
        );
        if (player.Account is null)
            return;
        // An account can only be used once at a time. The earlier client is told so and disconnected.
        foreach (var other in Server.Wire.Sessions)
            if (other != player.Session && other.Owner is Player { Account: { } account } earlier && account == player.Account)
            {
                if (earlier.Character is { } character && character.Server != player.Server)
                    Server.Leave(earlier);
                else if (earlier.Character is { } same)
                {
                    _returns.Remember(earlier);
                    // The new client doesn't know of a running search for a group.
                    _matching.EndSearchOf(earlier);
                    // The hero keeps his object id, by which the client knows him.
                    (player.Character, player.ObjectId, player.IsAtList) = (same, earlier.ObjectId, true);
                    Server.Entered[same.Id] = player;
                    _zones.Disappear(earlier);
                    earlier.Character = null;
                }
                earlier.Tell(new PACKET_ACK_FORCE_DISCONNECT { reason = Errors.SignedInElsewhere });
                earlier.Account = null;
                other.Close();
            }
    }

    void Link(Player player, PACKET_REQ_LINK_PROVIDER_GAME request)
    {
        var answer = new PACKET_ACK_LINK_PROVIDER_GAME
        {
            result = Home.Providers.Link(player.Account!, request.provider_info, out var other),
        };
        if (other is not null)
        {
            player.Tell(
                new PACKET_ACK_OVERLAP_PROVIDER_GAME
                {
                    now_provider = Providers.Of(player.Account!),
                    new_provider = Providers.Describe(other),
                    check_provider = Providers.HeroesOf(other).Any() ? 1 : 0,
                }
            );
            return;
        }
        if (answer.result == 0)
        {
            (answer.account_id, answer.provider) = (player.Account!.Id, Providers.Of(player.Account));
            Home.Login.LinkedInGame(player.Account);
        }
        player.Tell(answer);
    }

    // After this answer the client returns to the title and signs in to the other account from there.
    void Select(Player player, PACKET_REQ_SELECT_PROVIDER_GAME request)
    {
        var answer = new PACKET_ACK_SELECT_PROVIDER_GAME { result = Home.Providers.Select(request.select_provider, out var account) };
        if (account is not null)
            (answer.account_id, answer.provider) = (account.Id, Providers.Of(account));
        player.Tell(answer);
    }

    void Overwrite(Player player, PACKET_REQ_OVERWRITE_PROVIDER_GAME request)
    {
        var answer = new PACKET_ACK_OVERWRITE_PROVIDER_GAME { result = Home.Providers.Overwrite(player.Account!, request.select_provider) };
        if (answer.result == 0)
        {
            (answer.account_id, answer.provider) = (player.Account!.Id, Providers.Of(player.Account));
            Home.Login.LinkedInGame(player.Account);
        }
        player.Tell(answer);
    }

    void Unlink(Player player, PACKET_REQ_UNLINK_PROVIDER_GAME _)
    {
        Home.Providers.Bind(player.Account!, "");
        player.Tell(new PACKET_ACK_UNLINK_PROVIDER_GAME { account_id = player.Account!.Id, provider = Providers.Of(player.Account) });
    }

    /// <summary>Deletes an account with everything that belongs to it. The client then says goodbye and closes the session
    /// itself.</summary>
    void DeleteAccount(Player player)
    {
        var account = player.Account!;
        Server.Leave(player);
        foreach (var character in account.Characters)
            Forget(character);
        Accounts.Remove(account);
        player.Deleted = true;
        player.Tell(new PACKET_ACK_DELETE_PROVIDER_GAME { account_id = account.Id });
    }

    // ---- Deleting heroes

    void Forget(Character gone)
    {
        foreach (var feature in Server.All)
            feature.Deleting(gone);
    }

    public void DeleteCharacter(Player player, PACKET_REQ_DELETE_CHAR request)
    {
        var answer = new PACKET_ACK_DELETE_CHAR { result = Errors.NoCharacter };
        if (Characters.CharactersOf(player).FirstOrDefault(character => character.Id == request.char_id) is { } gone)
        {
            (answer.result, answer.deleted_char_id) = (0, gone.Id);
            if (gone.Deleted == 0)
            {
                if (player.Character == gone)
                    Server.Leave(player);
                Forget(gone);
                gone.Deleted = Stamp;
                // A hero less than a day old is kept for a day after his deletion. He can't be restored, but still takes up one of the
                // account's slots.
                if (gone.Deleted - gone.Created >= OneDay)
                    player.Account!.Characters.Remove(gone);
                Accounts.Save();
            }
            answer.delete_time = gone.Deleted;
        }
        player.Tell(answer);
    }

    public override void ClockSetBack(Character hero) => hero.Deleted = NoLater(hero.Deleted);

    void ClearDeleted()
    {
        var now = Stamp;
        var any = false;
        foreach (var account in Accounts.All)
            any |= account.Characters.RemoveAll(character => character.Deleted > 0 && now >= character.Deleted + OneDay) > 0;
        if (any)
            Accounts.Save();
    }

    // ---- Names

    public const char NewNameWanted = '#';

    /// <summary>Two heroes may share a name after a damaged file was repaired. The younger one's name gets a mark, and he must choose
    /// another before he enters.</summary>
    void MarkSharedNames()
    {
        var any = false;
        foreach (
            var same in Accounts
                .Characters.Where(character => character.Deleted == 0)
                .GroupBy(character => character.Name, StringComparer.OrdinalIgnoreCase)
                .Where(same => same.Count() > 1)
                .ToList()
        )
        foreach (var younger in same.OrderBy(character => character.Created).Skip(1))
        {
            younger.Name += $"{NewNameWanted}{younger.Id}";
            any = true;
        }
        if (any)
            Accounts.Save();
    }

    public void RenameCharacter(Player player, PACKET_REQ_RENAME_CHAR request)
    {
        var answer = new PACKET_ACK_RENAME_CHAR { result = _characters.CheckName(request.new_name) };
        if (Characters.Living(player, request.char_id) is not { } character)
            answer.result = Errors.NoCharacter;
        else if (answer.result == 0 && !character.Name.Contains(NewNameWanted))
            // Other heroes need an item to change their name.
            answer.result = Errors.WrongName;
        else if (answer.result == 0)
        {
            character.Name = request.new_name;
            Accounts.Save();
            (answer.char_id, answer.new_name) = (character.Id, character.Name);
        }
        player.Tell(answer);
    }

    public void RenameByItem(Player player, PACKET_REQ_RENAME_CHAR_BY_ITEM request)
    {
        const int NewName = 11;
        var answer = new PACKET_ACK_RENAME_CHAR_BY_ITEM { result = _characters.CheckName(request.new_name) };
        if (player.Character is not { } character || Tables.ItemConsumable.TryGetData(request.item_id) is not { ConsumableType: NewName })
            answer.result = Errors.CannotUse;
        else if (answer.result == 0 && !_belongings.Take(player, new Thing(request.item_id, 1)))
            answer.result = Errors.NoItem;
        else if (answer.result == 0)
        {
            character.Recent.FormerName = character.Name;
            character.Name = request.new_name;
            Accounts.Save();
            (answer.item_id, answer.new_name) = (request.item_id, character.Name);
            player.Zone!.Tell(
                new PACKET_NFT_RENAME_CHAR_BY_ITEM { object_id = player.ObjectId, new_name = character.Name },
                except: player
            );
            _parties.TellName(player);
            _friends.TellPresence(character);
        }
        player.Tell(answer);
    }
}
