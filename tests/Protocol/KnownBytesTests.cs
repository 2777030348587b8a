/*
 * Pins the wire format of the records to fixed bytes, so that a wrong field number, type or
 * default is found even if writer and reader agree on it. The table Known pairs bytes with records
 * and is checked in both directions, by writing the record and by reading the bytes and writing
 * them again. A second test feeds bytes in unusual order and states how they come out. Both go
 * through Hex, and reading goes through ReadAndWritten.
 */
namespace Vandor.Protocol.Tests;

/// <summary>Tests that compare records with the exact bytes that other clients and servers use. Writing and reading back wouldn't find a
/// mistake in the schema.</summary>
public class KnownBytesTests
{
    /// <summary>
    /// Each of the three floats takes a tag and four bytes, which makes 15 bytes, the length 0F in
    /// the rows that contain a position.
    /// </summary>
    static COORDINATE_INFO At(float x, float y, float z) =>
        new()
        {
            x = x,
            y = y,
            z = z,
        };

    /// <summary>
    /// A tag is the field number times 8 plus the wire type: 08 is field 1 as a varint, 12 is field
    /// 2 with a length, and 2D is field 5 as four bytes. Varints have their low seven bits first,
    /// so 1001 is E9 07 (105 + 7 * 128). Two-byte tags work alike: 90 02 is 272, field 34. Some
    /// rows hold zeros that nobody set, such as 08 00, because those fields are written in any
    /// case. Fields that are left out, such as 3 and 4 of CREATURE_STATE_INFO, don't appear at all.
    /// </summary>
    static readonly (string Bytes, Record Record)[] Known =
    [
        ("08 00", new QuoPingMessage()),
        ("08 FF FF FF FF FF FF FF FF FF 01", new QuoPingMessage { timestamp = -1 }),
        ("08 00 18 00 20 00", new CHAR_BASIC_INFO()),
        ("08 05 20 00", new ITEM_AMOUNT { item_id = 5 }),
        ("08 E9 07 10 03", new SKILL_INFO { skill_id = 1001, skill_level = 3 }),
        (
            "08 F1 A2 04 10 B0 09 18 00 20 1E 28 01",
            new BUFF_INFO
            {
                buff_serial_id = 70001,
                status_effect_id = 1200,
                remain_time = 30,
                skill_level = 1,
            }
        ),
        (
            "0A 04 08 23 10 03",
            new PACKET_REQ_MASTERY_STAT_UP
            {
                stat_point_list =
                {
                    new STAT_POINT_INFO { stat_type = STAT_TYPE.MaxHP, value = 3 },
                },
            }
        ),
        ("08 00 90 02 00", new PACKET_ACK_ENTER_CHAR { activate_skill_group_indexSpecified = true }),
        ("08 05 12 0F 0D 00 00 80 3F 15 00 00 00 40 1D 00 00 40 40", new OBJECT_SYNC_INFO { object_id = 5, coordinate_info = At(1, 2, 3) }),
        (
            "0A 0F 0D 00 00 20 41 15 00 00 00 3F 1D 00 00 A0 41 10 00",
            new PACKET_REQ_MOVE_STOP { current_coordinate_info = At(10, 0.5f, 20) }
        ),
        (
            "08 02 10 02 2D 00 00 C0 3F",
            new CREATURE_STATE_INFO
            {
                creature_state = CREATURE_STATE.MOVE,
                move_mode = MOVE_MODE.MOVE_RUN,
                close_distance = 1.5f,
            }
        ),
        ("08 65 10 07 10 09", new PACKET_REQ_SKILL_CAST { skill_id = 101, target_list = { 7, 9 } }),
        (
            "0A 09 08 03 10 E9 07 18 05 20 01",
            new PACKET_REQ_BUY_GOODS
            {
                goods_list =
                {
                    new GOODS_AMOUNT
                    {
                        // These four fields take nine bytes, since 1001 needs two for its value.
                        // That is the length 09 after the list's tag 0A.
                        shop_id = 3,
                        goods_id = 1001,
                        amount = 5,
                        buy_discount = true,
                    },
                },
            }
        ),
        (
            "08 00 10 D1 0F 1A 05 08 E9 07 20 03",
            new PACKET_ACK_PURCHASE_GOODS
            {
                goods_id = 2001,
                item_list =
                {
                    new ITEM_AMOUNT { item_id = 1001, amount = 3 },
                },
            }
        ),
        (
            "10 05 1A 00 22 00 28 01 32 00",
            new PACKET_REQ_PURCHASE_APPLE
            {
                goods_id = 5,
                quantity = 1,
                apple_receipt_data = "",
                apple_product_id = "",
                transaction_identifier = "",
            }
        ),
        (
            "08 01 10 02 18 03 30 04 38 05",
            new MARKET_PRICE_INFO
            {
                item_id = 1,
                equipment_level = 2,
                enchant_level = 3,
                update_time = 4,
                current_price = 5,
            }
        ),
        ("08 00 15 00 00 C0 3F", new PACKET_ACK_UPGRADE_COLLECTION_ITEM { multiply_exp = 1.5f }),
        (
            "08 07 12 03 61 62 63 18 05",
            new PACKET_REQ_CHAT
            {
                message_type = MESSAGE_TYPE.MESSAGE_PERSONAL,
                message = "abc",
                target_char_id = 5,
            }
        ),
        ("08 11", new PACKET_REQ_PLAYER_RANKING { ranking_category = RANKING_CATEGORY.RANKING_GUILD_WARFARE }),
        ("0A 00", new PACKET_NTF_RESERVED_GUILD_SUPPORT { reserved_guild_buff_group_list = { new GUILD_SUPPORT_INFO() } }),
    ];

    /// <summary>
    /// Assert.All goes through the whole table and reports all rows that fail, not just the first.
    /// </summary>
    [Fact]
    public void Records_have_the_expected_bytes() =>
        Assert.All(
            Known,
            known =>
            {
                // Tests the writer alone. If it fails, the next check says little, as that one
                // needs the writer too.
                Assert.Equal(known.Bytes, Hex(known.Record));
                // Tests the reader: a field it doesn't know would move behind the others, and one
                // it reads wrongly would change its value.
                Assert.Equal(known.Bytes, ReadAndWritten(known.Record.GetType(), known.Bytes));
            }
        );

    // Writing puts declared fields first and in order, and unknown ones after them. Packed lists become unpacked, and records that occur
    // twice are merged.
    [Theory]
    [InlineData(typeof(GOODS_AMOUNT), "28 07 10 E9 07 08 03", "08 03 10 E9 07 28 07")]
    [InlineData(typeof(BUY_GOODS_RESULT), "08 07 1A 04 08 07 10 01 1A 04 08 07 28 05", "08 07 1A 06 08 07 10 01 28 05")]
    [InlineData(typeof(PACKET_REQ_ADD_ORB_SLOT), "08 07 12 06 08 02 10 03 18 00", "12 06 08 02 10 03 18 00 08 07")]
    [InlineData(typeof(PACKET_ACK_RECOMMEND_GUILD), "08 00 20 04 22 02 05 06 20 07", "08 00 20 04 20 05 20 06 20 07")]
    [InlineData(typeof(QuoMulticastMessage), "52 03 0A 01 41 42 01 54", "42 01 54 52 03 0A 01 41")]
    public void Reading_and_writing_again_puts_fields_in_order(Type type, string received, string written) =>
        Assert.Equal(written, ReadAndWritten(type, received));

    /// <summary>
    /// Two capital digits a byte, with single spaces between them. The expected texts must have the
    /// same form, as they are compared as text.
    /// </summary>
    static string Hex(Record record) => string.Join(' ', record.ToBytes().Select(b => b.ToString("X2")));

    /// <summary>
    /// Creates an empty record of the type, fills it from the bytes and writes it again. Unknown
    /// fields survive this, so in the first row of the test above 28 07 is field 5 of GOODS_AMOUNT
    /// and ends up last.
    /// </summary>
    static string ReadAndWritten(Type type, string bytes)
    {
        var record = (Record)Activator.CreateInstance(type)!;
        // FromHexString accepts no spaces, so they are removed first.
        var reader = new WireReader(Convert.FromHexString(bytes.Replace(" ", "")));
        // The reader goes by reference because it keeps its position while the record reads.
        record.Read(ref reader);
        return Hex(record);
    }
}
