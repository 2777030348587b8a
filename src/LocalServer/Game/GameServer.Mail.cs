namespace Vandor.LocalServer;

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
                foreach (var letter in MailOf(character).Where(letter => request.mail_serial_list.Contains(letter.Serial)).ToList())
                {
                    if (letter.Item > 0)
                    {
                        if (Gain(character, letter.Item, letter.Amount) is not { } item)
                            continue;
                        gained.Add(item);
                        answer.item_list.Add(new ITEM_AMOUNT { item_id = letter.Item, amount = letter.Amount });
                    }
                    character.Mail.Remove(letter);
                    answer.mail_serial_list.Add(letter.Serial);
                }
                if (answer.mail_serial_list.Count == 0)
                    answer.result = Errors.CannotUse;
                if (gained.Count > 0)
                    TellItems(player, gained);
                player.Tell(MessageType.packet_ack_reception_mail, answer);
            }
        );

    /// <summary>Letters that nobody has opened in time are gone.</summary>
    List<Letter> MailOf(Character character)
    {
        character.Mail.RemoveAll(letter =>
            Tables.SystemMailTable.TryGetData(letter.Kind) is not { } row || letter.Sent + row.KeepDay * 86400L < Stamp
        );
        return character.Mail;
    }

    void Post(Character character, LetterKind kind, int item, long amount)
    {
        var letter = new Letter
        {
            Serial = _game.Accounts.NewId(),
            Kind = (int)kind,
            Sent = Stamp,
            Item = item,
            Amount = amount,
        };
        character.Mail.Add(letter);
        Online(character.Id)?.Tell(MessageType.packet_ack_mail_info, new PACKET_ACK_MAIL_INFO { mail_list = { InfoOf(letter) } });
    }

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
        return info;
    }
}
