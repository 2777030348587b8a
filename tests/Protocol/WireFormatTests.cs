/*
 * Checks how records are read and written, first against Google's library as a second opinion and
 * then with hand-made bytes for the special cases. Random samples of each record type must pass
 * through both implementations without a changed byte. The remaining tests fix the rules for
 * presence, merging, unknown fields and incomplete records, and require that bad input ends in a
 * ProtocolException at little cost. Most of them read through Decode, which starts with an empty
 * record.
 */
using Google.Protobuf;

namespace Vandor.Protocol.Tests;

public class WireFormatTests
{
    /// <summary>
    /// Finds the generated message classes by reflection. Nested ones are called Outer+Types+Inner
    /// there, and the key becomes Outer.Inner, the form in which the test below builds its names. A
    /// record without a generated class makes the lookup fail.
    /// </summary>
    static readonly Dictionary<string, MessageParser> Parsers = typeof(WireFormatTests)
        .Assembly.GetTypes()
        .Where(type => typeof(IMessage).IsAssignableFrom(type) && type.Namespace != typeof(WireFormatTests).Namespace && !type.IsAbstract)
        .ToDictionary(
            type => type.FullName!.Split('.')[^1].Replace("+Types+", "."),
            type => (MessageParser)type.GetProperty("Parser")!.GetValue(null)!
        );

    // Compares every record of the protocol, with all fields filled, with code that the Protocol Buffers compiler generates from the same
    // schema.
    [Fact]
    public void Every_record_agrees_with_the_compilers_own_code_both_ways()
    {
        var random = new Random(7);
        var count = 0;
        foreach (var type in Samples.RecordTypes)
        {
            var record = Samples.Fill(type, random);
            var ours = record.ToBytes();
            var name = type.FullName!.Split('.')[^1].Replace('+', '.');
            // The first half of the comparison: the library must understand our bytes and write
            // the same ones, which also requires the same order of fields.
            var theirs = Parsers[name].ParseFrom(ours).ToByteArray();
            Assert.True(ours.AsSpan().SequenceEqual(theirs), $"{name}: their bytes differ from ours");
            // The second half: our reader gets the library's bytes. Comparing bytes avoids having
            // to compare records field by field.
            var again = Decode(type, theirs);
            Assert.True(ours.AsSpan().SequenceEqual(again.ToBytes()), $"{name}: read and written again, the bytes differ");
            count++;
        }
        // Guards against a loop that passes because types are missing from the table.
        Assert.True(count >= 727, "a record is lost");
    }

    static Record Decode(Type type, byte[] bytes)
    {
        var record = (Record)Activator.CreateInstance(type)!;
        var reader = new WireReader(bytes);
        record.Read(ref reader);
        return record;
    }

    static T Decode<T>(params byte[] bytes)
        where T : Record => (T)Decode(typeof(T), bytes);

    /// <summary>
    /// The body's field number is the message id. B5 9C 01 is 20021 as the value of field 6, and AA
    /// E3 09 is 20021 * 8 + 2 = 160170, the tag of field 20021 with a length. The final 00 is the
    /// length of an empty body.
    /// </summary>
    [Fact]
    public void Envelopes_carry_their_body_as_a_field_of_its_number()
    {
        var envelope = new QuoMessage { msgtype2 = 20021 };
        envelope.KeepFields().Append(20021, new PACKET_REQ_CHAR_LIST(), new WireWriter());
        Assert.Equal([0x30, 0xB5, 0x9C, 0x01, 0xAA, 0xE3, 0x09, 0x00], envelope.ToBytes());

        var received = Decode<QuoMessage>(envelope.ToBytes());
        // After reading, the body is among the kept fields. Extract finds it under its own number
        // and returns false for another, and it doesn't remove it, since the last line still gets
        // equal bytes.
        Assert.True(received.Kept!.Extract(20021, new PACKET_REQ_CHAR_LIST()));
        Assert.False(received.Kept.Extract(20022, new PACKET_ACK_CHAR_LIST()));
        Assert.Equal(envelope.ToBytes(), received.ToBytes());
    }

    /// <summary>
    /// The getter gives the default STAND while nothing is set, but only Specified decides whether
    /// it is written. Turning it on writes that default as 10 01, and turning it off leaves the
    /// field out again.
    /// </summary>
    [Fact]
    public void Presence_follows_what_was_set()
    {
        Assert.Equal([0x08, 0x00], new PACKET_ACK_REVIVE().ToBytes());
        var ack = new PACKET_ACK_REVIVE();
        Assert.Equal(REVIVE_OPTION.STAND, ack.revive_option);
        ack.revive_optionSpecified = true;
        Assert.Equal([0x08, 0x00, 0x10, 0x01], ack.ToBytes());
        ack.revive_optionSpecified = false;
        Assert.Equal([0x08, 0x00], ack.ToBytes());

        // The two differ: the text is then written with length 0, while the bytes in sid stay
        // absent.
        var envelope = new QuoMessage { msgtypeSpecified = true, sidSpecified = true };
        Assert.Equal([0x12, 0x00], envelope.ToBytes());
        Assert.False(envelope.sidSpecified);
        // A new request holds 0, which the enum doesn't declare, so writing it must fail.
        Assert.Contains(
            "vandor_messages.REVIVE_OPTION.0",
            Assert.Throws<ProtocolException>(() => new PACKET_REQ_REVIVE().ToBytes()).Message
        );
    }

    /// <summary>A hero without a guild may come with an empty guild record, and one bad entry of a list must not keep him out of the
    /// world.</summary>
    [Fact]
    public void Incomplete_records_are_left_out_of_a_message()
    {
        var snapshot = new PACKET_ACK_ENTER_CHAR { guild_info = new() };
        snapshot.block_player_info_list.AddRange([new(), new() { basic_info = new() }]);
        // IsWhole does more than ask: it takes incomplete entries out of the list, so two go in
        // and one is left. The checks below must therefore come after it.
        Assert.True(snapshot.IsWhole());
        Assert.NotNull(snapshot.guild_info);
        Assert.Single(snapshot.block_player_info_list);
        // Incompleteness in the message itself can't be left out, so the answer is false.
        Assert.False(new PACKET_ACK_PARTY_INFO().IsWhole());
    }

    [Fact]
    public void Reading_merges_fields_and_keeps_unknown_ones()
    {
        // If a field occurs twice, bytes are joined, and the last text counts. Field 9 is unknown and is written after the known ones.
        var envelope = Decode<QuoMessage>(0x48, 0x05, 0x0A, 0x01, 0xAA, 0x0A, 0x01, 0xBB, 0x12, 0x01, 0x41, 0x12, 0x01, 0x42);
        Assert.Equal([0xAA, 0xBB], envelope.sid);
        Assert.Equal("B", envelope.msgtype);
        Assert.Equal([0x0A, 0x02, 0xAA, 0xBB, 0x12, 0x01, 0x42, 0x48, 0x05], envelope.ToBytes());

        // A packed list is read like an unpacked one, and written unpacked.
        var unpacked = new PACKET_REQ_RECEPTION_MAIL { mail_serial_list = { 1, 300, -1 } }.ToBytes();
        // 0D announces 13 bytes: one for 1, two for 300 (AC 02), and ten for -1, which is written
        // as a 64-bit number.
        var packed = Decode<PACKET_REQ_RECEPTION_MAIL>(
            0x0A,
            0x0D,
            0x01,
            0xAC,
            0x02,
            0xFF,
            0xFF,
            0xFF,
            0xFF,
            0xFF,
            0xFF,
            0xFF,
            0xFF,
            0xFF,
            0x01
        );
        Assert.Equal(unpacked, packed.ToBytes());
    }

    /// <summary>
    /// Each row is the least input for one failure. For example, 28 02 gives a bool the value 2, 0A
    /// 05 01 promises five bytes and has one, and 0A FF FF FF FF 07 promises 2,147,483,647. 4B
    /// opens a group that doesn't end. The last row's tenth varint byte, 81, still announces
    /// another.
    /// </summary>
    public static TheoryData<string, byte[]> BadEnvelopes =>
        new()
        {
            { "Unexpected boolean value", [0x28, 0x02] },
            { "Invalid field in source data: 0", [0x00] },
            { "Unexpected end-group", [0x0C] },
            { "Unexpected end of data", [0x0A, 0x05, 0x01] },
            { "Unexpected end of data", [0x0A, 0xFF, 0xFF, 0xFF, 0xFF, 0x07] },
            { "Unexpected end of data", [0x30] },
            { "Unexpected end of data", [0x4B, 0x08, 0x01] },
            { "Invalid wire type 5 for field 1", [0x0D, 0, 0, 0, 0] },
            { "too large for uint32", [0x18, 0xFF, 0xFF, 0xFF, 0xFF, 0x7F] },
            { "too long", [0x48, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0x81] },
        };

    /// <summary>
    /// Contains is enough, as messages may say more than the reason. "too long" is a short label
    /// and stands for a longer piece of the message.
    /// </summary>
    [Theory, MemberData(nameof(BadEnvelopes))]
    public void Broken_bytes_are_an_ordinary_failure(string reason, byte[] bytes) =>
        Assert.Contains(
            reason == "too long" ? "A varint is too" : reason,
            Assert.Throws<ProtocolException>(() => Decode<QuoMessage>(bytes)).Message
        );

    [Fact]
    public void Undeclared_numbers_and_endless_nesting_fail()
    {
        Assert.Contains(
            "No vandor_messages.REVIVE_OPTION enum is mapped to the wire-value 3",
            Assert.Throws<ProtocolException>(() => Decode<PACKET_REQ_REVIVE>(0x08, 0x03)).Message
        );
        // Each 4B opens a group of the unknown field 9 inside the one before. The depth needs a
        // limit, because a reader that calls itself so often would overflow the stack, which .NET
        // can't catch.
        var groups = Enumerable.Repeat((byte)0x4B, 100_000).ToArray();
        Assert.Contains("inside each other", Assert.Throws<ProtocolException>(() => Decode<QuoMessage>(groups)).Message);
    }

    // Input of a few bytes a piece that would cost much more to read: fields to join one by one, and empty records.
    [Fact]
    public void Small_input_never_takes_much_time_or_memory()
    {
        // Three megabytes that set the same field a million times. Copying all earlier bytes for
        // each piece would come to about 500 billion bytes.
        var pieces = Enumerable.Repeat<byte[]>([0x0A, 0x01, 0x07], 1_000_000).SelectMany(piece => piece).ToArray();
        Assert.Contains("too many pieces", Assert.Throws<ProtocolException>(() => Decode<QuoMessage>(pieces)).Message);
        // Two bytes here ask for a whole object, so the number of records needs a limit of its
        // own.
        var items = Enumerable.Repeat<byte[]>([0x62, 0x00], 1_000_000).SelectMany(item => item).ToArray();
        Assert.Contains("records in one message", Assert.Throws<ProtocolException>(() => Decode<PACKET_ACK_ENTER_CHAR>(items)).Message);
    }

    // Damaged and random bytes must fail only with a ProtocolException, and must not allocate memory for wrong lengths.
    [Fact]
    public void Random_bytes_never_do_more_than_fail()
    {
        // The long run uses a new seed each time, so the failure message below contains the type
        // and the bytes needed to repeat it.
        var isLong = Environment.GetEnvironmentVariable("VANDOR_TEST_LONG") == "1";
        var random = new Random(isLong ? Environment.TickCount : 11);
        var types = Samples.RecordTypes.ToArray();
        for (var left = isLong ? 2_000_000 : 20_000; left > 0; left--)
        {
            var type = types[random.Next(types.Length)];
            var bytes = Samples.Fill(type, random).ToBytes();
            // The bytes must not be empty, because the loop below picks a position to damage.
            // Random input replaces about a fifth of the samples.
            if (bytes.Length == 0 || random.Next(5) == 0)
                random.NextBytes(bytes = new byte[random.Next(1, 200)]);
            for (var i = random.Next(1, 6); i > 0; i--)
                bytes[random.Next(bytes.Length)] = (byte)random.Next(256);
            // Cuts off the end, possibly everything. Nothing indexes the bytes after this, so an
            // empty input is allowed.
            if (random.Next(3) == 0)
                bytes = bytes[..random.Next(bytes.Length)];
            // Counts this thread only, so tests running beside it don't disturb the result, and
            // starts after the sample has been made.
            var before = GC.GetAllocatedBytesForCurrentThread();
            try
            {
                Decode(type, bytes).ToBytes();
            }
            catch (ProtocolException) { }
            // The limit is a fixed part plus 400 bytes for each byte of input: 280,000 for 200
            // bytes. A wrong length that led to a large buffer would exceed it even if reading
            // failed afterwards.
            Assert.True(
                GC.GetAllocatedBytesForCurrentThread() - before < 200_000 + bytes.Length * 400L,
                $"{type.Name}: {Convert.ToHexString(bytes)}"
            );
        }
    }
}
