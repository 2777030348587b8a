/*
 * Turns a world notice packet into the line that players see. GetWorldMsg picks the builder for
 * the message type from Notices and hands it the packet and the localized format; the builder
 * looks up names and fills the format. An empty result means that there is nothing to show. Some
 * builders also play a sound or start fireworks, so GetWorldMsg should run once for each packet.
 */
using System.Globalization;

namespace Vandor.Client;

// Texts of the world notices.
public static partial class ConstUtil
{
    /// <summary>
    /// The format is already in the player's language. A builder returns an empty text if it can't
    /// name its boss or item.
    /// </summary>
    delegate string NoticeText(PACKET_WORLD_NOTIFY pkt, string format);

    /// <summary>
    /// A new notice type needs an entry here and a row in WorldMsgTable. Boss channels are shown
    /// one higher than in the packet, so 0 reads as 1. The end of a pet race ignores the given
    /// format, because RaceResult chooses between two texts.
    /// </summary>
    static readonly Dictionary<WORLD_NOTIFY_TYPE, NoticeText> Notices = new()
    {
        [WORLD_NOTIFY_TYPE.WORLD_NOTIFY_FIELD_BOSS_APPEAR] = (pkt, format) =>
            EntityName(pkt) is { } boss ? Fill(format, boss, pkt.channel + 1) : "",
        [WORLD_NOTIFY_TYPE.WORLD_NOTIFY_FIELD_BOSS_CLEAR] = (pkt, format) =>
            EntityName(pkt) is { } boss ? Fill(format, boss, WhoOf(pkt)) : "",
        [WORLD_NOTIFY_TYPE.WORLD_NOTIFY_EQUIPMENT_GET] = ItemNotice,
        [WORLD_NOTIFY_TYPE.WORLD_NOTIFY_ENCHANT_SUCCESS] = ItemNotice,
        [WORLD_NOTIFY_TYPE.WORLD_NOTIFY_ENCHANT_FAIL] = ItemNotice,
        [WORLD_NOTIFY_TYPE.WORLD_NOTIFY_PET_RACE_START] = (_, format) => format,
        [WORLD_NOTIFY_TYPE.WORLD_NOTIFY_PET_RACE_REMAIN_TIME] = (pkt, format) => Fill(format, pkt.level),
        [WORLD_NOTIFY_TYPE.WORLD_NOTIFY_PET_RACE_END] = (pkt, _) => RaceResult(pkt),
        [WORLD_NOTIFY_TYPE.WORLD_NOTIFY_JACKPOT] = (pkt, format) =>
            ItemName(pkt) is { Length: > 0 } item ? Celebrate(pkt.char_name_1, Fill(format, WhoOf(pkt), item)) : "",
        [WORLD_NOTIFY_TYPE.WORLD_NOTIFY_JACKPOT_UPGRADE] = (pkt, format) =>
            ItemName(pkt) is { Length: > 0 } item ? GoodNews(Fill(format, item)) : "",
    };

    /// <summary>Text of a world notice; empty if the tables don't have it.</summary>
    public static string GetWorldMsg(PACKET_WORLD_NOTIFY pkt) =>
        Notices.TryGetValue(pkt.msg_type, out var textOf) && GExcelTableMgr.WorldMsgTable.TryGetData((int)pkt.msg_type) is { } row
            ? textOf(pkt, GetLanguageText(row.Key))
            : "";

    // If the text has too many placeholders, it is returned unchanged.
    static string Fill(string format, params object[] values)
    {
        // Unlike StringFormat, this doesn't compare counts: surplus values are ignored, so a
        // translation may leave some out. Numbers look the same in each system language.
        try
        {
            return KoreanParticles.Fit(string.Format(CultureInfo.InvariantCulture, format, values));
        }
        catch (FormatException)
        {
            return format;
        }
    }

    /// <summary>
    /// Null means that the entity isn't in the table, and the boss notices then stay empty.
    /// </summary>
    static string EntityName(PACKET_WORLD_NOTIFY pkt) =>
        GExcelTableMgr.EntityTable.TryGetData(pkt.entity_id) is { } row ? GetLanguageText(row.Name) : null;

    /// <summary>
    /// For display only; Celebrate compares names and therefore gets the raw one.
    /// </summary>
    static string WhoOf(PACKET_WORLD_NOTIFY pkt) => GUtilCore.Literal(pkt.char_name_1);

    static string ItemName(PACKET_WORLD_NOTIFY pkt) => ConstItem.GetItemColorName(GExcelTableMgr.ItemTable.TryGetData(pkt.entity_id));

    static string GoodNews(string text)
    {
        SoundMgr.instance.PlaySoundEffect("UI_Goodnews");
        return text;
    }

    /// <summary>Shows fireworks above the named player if he is in sight.</summary>
    static string Celebrate(string name, string text)
    {
        // If nobody matches, only the fireworks are missing; the sound and text still follow.
        foreach (var entity in NetObjectMgr.instance.objectCaching)
            if (entity.Is(out BasePlayer player) && player._netObjectInfo._objectName == name)
                player.Celebration_Jackpot();
        return GoodNews(text);
    }

    static string ItemNotice(PACKET_WORLD_NOTIFY pkt, string format)
    {
        if (GExcelTableMgr.ItemTable.TryGetData(pkt.entity_id) is not { } item)
            return "";
        // Joins the marks that belong to the item itself with those from its forge level in the
        // packet.
        var pluses = ConstItem.Pluses(item.PlusMarkable) + ConstItem.Pluses(pkt.forgelevel);
        var quality = GExcelTableMgr.ItemQualityTypeTable.TryGetData(item.ItemQualityType);
        // Without a quality row the letter is simply empty, as null adds nothing to a string.
        var grade = quality?.QualityLetter + (pluses.Length > 0 ? " " + pluses : "");
        var decoration = $"[{GetLanguageText(quality?.Name)} ({grade})]";
        // Enchant notices get the level as a fourth value and play no sound. For found equipment,
        // the sound depends on the plus marks.
        if (pkt.msg_type != WORLD_NOTIFY_TYPE.WORLD_NOTIFY_EQUIPMENT_GET)
            return Fill(format, WhoOf(pkt), decoration, ConstItem.GetItemColorName(item), pkt.level);
        var text = Fill(format, WhoOf(pkt), decoration, ConstItem.GetItemColorName(item));
        return pluses.Length > 0 ? GoodNews(text) : text;
    }

    static string RaceResult(PACKET_WORLD_NOTIFY pkt)
    {
        // Searches by the linked entity, because the packet names the entity and not the table's
        // key.
        var runner = GExcelTableMgr.PetRaceParticipationPet.dicData.Values.FirstOrDefault(row => row.Link_EntityId == pkt.entity_id);
        var name = runner == null ? "Unknown" : GetLanguageText(runner.Name);
        // Negative rates count as zero. Only if both are zero is the text without payouts used;
        // with 2.5 and 0 it shows "x 2.50" and "x 0.00".
        var (rate, rate2) = (Math.Max(0, pkt.rate), Math.Max(0, pkt.rate2));
        return rate == 0 && rate2 == 0
            ? Fill(GetLanguageText("WorldMsgNotice_PetRace_End2"), name)
            : Fill(GetLanguageText("WorldMsgNotice_PetRace_End"), name, PayoutOf(rate), PayoutOf(rate2));
    }

    static string PayoutOf(double rate) => string.Create(CultureInfo.InvariantCulture, $"x {rate:0.00}");
}
