namespace Vandor.LocalServer;

/// <summary>Kinds of letters, as numbered in the table SystemMail. That table also says whether a letter goes to one hero or to the whole
/// account.</summary>
enum LetterKind
{
    Welcome = 1,
    Reward,
    Market,
    BagFull,
    AccountGift,
    Notice,
    Ticket,

    /// <summary>An order from the store that was delivered while its buyer wasn't online. Only he gets the letter, and "claim
    /// all" leaves it out.</summary>
    Purchase,
}

/// <summary>Server feature: letters with an item attached, for one hero or for the first one of an account who opens them. Items that don't
/// fit into a full bag are sent by mail, too.</summary>
sealed class Mail : Feature
{
    readonly Belongings _belongings = null!;
    readonly RunTime _runTime = null!;
    readonly Storage _storage = null!;

    public override void Answers() =>
        Routes.On<PACKET_REQ_RECEPTION_MAIL>(
            (player, request) =>
            {
                var (character, answer, gained) = (player.Character!, new PACKET_ACK_RECEPTION_MAIL(), new List<HeldItem>());
                var refused = 0;
                foreach (var serial in request.mail_serial_list.Distinct())
                {
                    if (MailOf(character).FirstOrDefault(letter => letter.Serial == serial) is not { } letter)
                    {
                        // The letter has expired meanwhile. The client shows it until the answer names it.
                        answer.mail_serial_list.Add(serial);
                        continue;
                    }
                    if (
                        letter.Returned is { } whole
                            ? !_belongings.HasRoom(character, whole, whole.Amount)
                            : !_belongings.HasRoom(character, letter.Gift)
                    )
                    {
                        refused = Errors.NoRoom;
                        continue;
                    }
                    if (letter.Item > 0)
                    {
                        if (letter.Returned is { } item)
                            _belongings.Return(character, item, gained);
                        else
                            _belongings.Give(character, [letter.Gift], gained);
                        answer.item_list.Add(new ITEM_AMOUNT { item_id = letter.Item, amount = letter.Amount });
                    }
                    foreach (var list in LettersOf(character))
                        list.Remove(letter);
                    answer.mail_serial_list.Add(serial);
                }
                // Some letters may have been opened: the result only says why the others are left.
                answer.result = refused;
                if (gained.Count > 0)
                    _belongings.TellItems(player, gained);
                player.Tell(answer);
            }
        );

    /// <summary>The letters of the hero and of his account, without those that expired long ago.</summary>
    IEnumerable<List<Letter>> LettersOf(Character character)
    {
        foreach (var list in (List<Letter>?[])[character.Mail, _storage.AccountOf(character)?.Mail])
            if (list is not null)
            {
                list.RemoveAll(letter => _runTime.IsLongPast(EndOf(letter)));
                yield return list;
            }
    }

    /// <summary>When a letter expires. One of a kind that is missing in the table never does, as the kind may be added again and the gift
    /// still belongs to somebody.</summary>
    long EndOf(Letter letter) =>
        Tables.SystemMailTable.TryGetData(letter.Kind) is { KeepDay: >= 0 } row ? letter.Sent + row.KeepDay * 86400L : long.MaxValue;

    /// <summary>The letters that the hero can open now.</summary>
    public IEnumerable<Letter> MailOf(Character character) =>
        LettersOf(character).SelectMany(list => list).Where(letter => EndOf(letter) >= Stamp).ToList();

    /// <summary>Sends a letter, with or without a gift.</summary>
    public void Post(Character character, LetterKind kind, Thing gift = default, HeldItem? returned = null)
    {
        var letter = new Letter
        {
            Serial = Accounts.NewId(),
            Kind = (int)kind,
            Sent = Stamp,
            Item = gift.Item,
            Amount = gift.Amount,
            Hours = gift.Hours,
            Belong = gift.Belong,
            Enchant = gift.Enchant,
            Level = gift.Level,
            Returned = returned,
        };
        if (IsForAccount(letter) && _storage.AccountOf(character) is { } account)
        {
            account.Mail.Add(letter);
            Accounts.Changed(account);
        }
        else
        {
            character.Mail.Add(letter);
            Accounts.Changed(character);
        }
        Online(character.Id)?.Tell(new PACKET_ACK_MAIL_INFO { mail_list = { InfoOf(letter) } });
    }

    bool IsForAccount(Letter letter) => Tables.SystemMailTable.TryGetData(letter.Kind) is { MailCategory: 1 };

    public MAIL_INFO InfoOf(Letter letter)
    {
        var info = new MAIL_INFO
        {
            mail_serial_id = letter.Serial,
            mail_category = IsForAccount(letter) ? MAIL_CATEGORY.MAIL_ACCOUNT : MAIL_CATEGORY.MAIL_CHARACTER,
            mail_table_id = letter.Kind,
            receive_time = letter.Sent,
        };
        if (letter.Item > 0)
            (info.item_id, info.item_amount) = (letter.Item, letter.Amount);
        if (_belongings.HoursOf(letter.Gift) is > 0 and var hours)
            info.item_duration = hours;
        return info;
    }
}

public sealed partial class Account
{
    public List<Letter> Mail { get; set; } = [];
}
