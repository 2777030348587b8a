/*
 * Compares the project's own message code with Google.Protobuf on one large packet. The packet is
 * filled with stats and items and encoded once by our writer, and Google's parser reads those
 * bytes, so both sides work on the same content. Writing and reading are then raced separately,
 * with Google's library first as the base of the ratios.
 */
using Google.Protobuf;
using Vandor.Protocol;

namespace Vandor.Benchmarks;

static class ProtocolBench
{
    public static void Run()
    {
        var snapshot = new PACKET_ACK_ENTER_CHAR
        {
            object_id = 4711,
            zone_id = 1001,
            zone_parameter = 0,
        };
        for (var i = 0; i < 73; i++)
            snapshot.overall_stat_list.Add(new STAT_INFO { stat_type = (STAT_TYPE)i, value = i * 1.5f });
        for (var i = 0; i < 300; i++)
        {
            // The values vary so that the encoded numbers differ in length; the serial numbers are
            // too large for 32 bits.
            var item = new ITEM_INFO
            {
                serial_number = 9_000_000_000 + i,
                item_container_category = ITEM_CONTAINER_CATEGORY.COMMON,
                item_id = 100_000 + i,
                amount = 1 + i % 99,
                enchant_level = i % 10,
                equipment_level = i % 60,
                durability = 90,
                max_durability = 100,
            };
            // Every third item, 100 of the 300, also carries four options and a link, so the
            // packet mixes short and nested entries.
            if (i % 3 == 0)
            {
                item.equipment_option_sync = item.symboliclink_info_sync = true;
                for (var n = 0; n < 4; n++)
                    item.equipment_option_list.Add(new ITEM_OPTION_INFO { option_id = 100 + n, value = n * 2.5f });
                item.symboliclink_info_list.Add(
                    new SYMBOLICLINK_INFO
                    {
                        symboliclink_category = SYMBOLICLINK_CATEGORY.EQUIPMENT,
                        index = 1,
                        slot = i % 9,
                    }
                );
            }
            snapshot.item_list.Add(item);
        }
        var bytes = snapshot.ToBytes();
        var theirs = VandorMessages.PACKET_ACK_ENTER_CHAR.Parser.ParseFrom(bytes);
        var writer = new WireWriter();
        // Google's WriteTo demands a span of exactly the encoded size, so the race only works
        // while both encodings have the same length.
        var buffer = new byte[bytes.Length];
        Console.WriteLine($"  {bytes.Length:#,0} bytes");
        new Race()
            .Add("Google.Protobuf", () => theirs.WriteTo(buffer.AsSpan()))
            .Add(
                "ours",
                () =>
                {
                    // One writer serves all runs, so it's emptied before each.
                    writer.Clear();
                    snapshot.Write(writer);
                }
            )
            .Run("write");
        new Race()
            .Add("Google.Protobuf", () => VandorMessages.PACKET_ACK_ENTER_CHAR.Parser.ParseFrom(bytes))
            .Add(
                "ours",
                () =>
                {
                    // The reader moves forward as Read consumes the bytes, so each run starts with
                    // a new one. Like Google's parser, it fills a new packet each time.
                    var reader = new WireReader(bytes);
                    new PACKET_ACK_ENTER_CHAR().Read(ref reader);
                }
            )
            .Run("read");
    }
}
