/*
 * Keeps letters in the character's own mail list until they are taken or run out. Post adds one
 * and tells its owner if he is online. The reception handler reads the list through MailOf, which
 * first drops what has expired, so a late letter can't be claimed. A letter stores the description
 * of its gift, and the item itself is made only on reception; Item 0 means no gift.
 */
namespace Vandor.LocalServer;

/// <summary>
/// The number is stored in the letter and looked up in SystemMailTable, so it must match a row
/// there. Reward is 2, Market 3 and BagFull 4; a new name in between would shift those after it.
/// </summary>
enum LetterKind
{
    Welcome = 1,
    Reward,
    Market,
    BagFull,
}

// Letters with a gift inside. What a full bag can't take comes by mail.
public sealed partial class GameServer
{
    void RouteMail() =>
        _routes.On<PACKET_REQ_RECEPTION_MAIL>(
            MessageType.packet_req_reception_mail,
            (player, request) =>
            {
                var character = player.Character!;
                var answer = new PACKET_ACK_RECEPTION_MAIL();
                var gained = new List<HeldItem>();
                // A list of its own, because the loop removes letters from the mail.
                foreach (var letter in MailOf(character).Where(letter => request.mail_serial_list.Contains(letter.Serial)).ToList())
                {
                    if (letter.Item > 0)
                    {
                        var gift = new Thing(letter.Item, letter.Amount)
                        {
                            Hours = letter.Hours,
                            Bound = letter.Bound,
                            Enchant = letter.Enchant,
                        };
                        // Asked anew for each letter, since the gifts before it have already taken
                        // room. One that doesn't fit stays in the mail, and a later one may still
                        // fit.
                        if (!HasRoom(character, gift))
                            continue;
                        Give(character, [gift], gained);
                        answer.item_list.Add(new ITEM_AMOUNT { item_id = letter.Item, amount = letter.Amount });
                    }
                    character.Mail.Remove(letter);
                    answer.mail_serial_list.Add(letter.Serial);
                }
                // Taking some of the letters counts as success; the error is only for when none
                // left the mail.
                if (answer.mail_serial_list.Count == 0)
                    answer.result = Errors.NoRoom;
                if (gained.Count > 0)
                    TellItems(player, gained);
                player.Tell(MessageType.packet_ack_reception_mail, answer);
            }
        );

    /// <summary>Letters that nobody has opened in time are gone.</summary>
    List<Letter> MailOf(Character character)
    {
        // With KeepDay 7, a letter sent at 1000000 goes once Stamp is past 1604800. A kind without
        // a row goes at once.
        character.Mail.RemoveAll(letter =>
            Tables.SystemMailTable.TryGetData(letter.Kind) is not { } row || letter.Sent + row.KeepDay * 86400L < Stamp
        );
        return character.Mail;
    }

    /// <summary>A letter, with a gift unless there is none.</summary>
    void Post(Character character, LetterKind kind, Thing gift = default)
    {
        var letter = new Letter
        {
            Serial = _game.Accounts.NewId(),
            Kind = (int)kind,
            Sent = Stamp,
            Item = gift.Item,
            Amount = gift.Amount,
            Hours = gift.Hours,
            Bound = gift.Bound,
            Enchant = gift.Enchant,
        };
        character.Mail.Add(letter);
        // Done whether or not he is online; the notice below is only for those who are.
        _game.Accounts.Changed(character);
        Online(character.Id)?.Tell(MessageType.packet_ack_mail_info, new PACKET_ACK_MAIL_INFO { mail_list = { InfoOf(letter) } });
    }

    /// <summary>
    /// Gift fields are filled in only when there is a gift, and the duration only when it is
    /// limited.
    /// </summary>
    static MAIL_INFO InfoOf(Letter letter)
    {
        var info = new MAIL_INFO
        {
            mail_serial_id = letter.Serial,
            mail_category = MAIL_CATEGORY.MAIL_CHARACTER,
            mail_table_id = letter.Kind,
            receive_time = letter.Sent,
        };
        if (letter.Item > 0)
            (info.item_id, info.item_amount) = (letter.Item, letter.Amount);
        if (letter.Hours > 0)
            info.item_duration = letter.Hours;
        return info;
    }
}
