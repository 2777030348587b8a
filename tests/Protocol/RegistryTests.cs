/*
 * Checks the two tables that connect numbers with classes: MessageTable, from message ids to names
 * and records, and QuoMessageSerializer, from type keys to records and enums. Minimum counts
 * reveal lost entries, and fixed ids and keys reveal shifted ones.
 */
namespace Vandor.Protocol.Tests;

public class RegistryTests
{
    [Fact]
    public void All_ids_have_a_name_and_a_class_of_their_own()
    {
        var members = Enum.GetValues<MessageType>();
        Assert.True(members.Length >= 607, "a message is lost");
        // Two ids with the same class, or two with none, would make the distinct types fewer than
        // the ids.
        Assert.Equal(members.Length, members.Select(MessageTable.GetType).Distinct().Count());
        Assert.All(members, member => Assert.Equal(member.ToString(), MessageTable.Lookup(member)));
        // From 10000 on, the class is named like the message, in capitals. The five ids left out
        // break this rule.
        Assert.All(
            members.Where(m => (int)m >= 10000 && (int)m is not (20036 or 20701 or 20702 or 20970 or 20971)),
            member => Assert.Equal(member.ToString().ToUpperInvariant(), MessageTable.GetType(member)!.Name)
        );
    }

    /// <summary>
    /// The last three rows are ids without a message: they give an empty name and no type instead
    /// of an exception.
    /// </summary>
    [Theory]
    [InlineData(9, "cs_ping", typeof(QuoPingMessage))]
    [InlineData(10, "_sc_redirect", typeof(QuoRedirectMessage))]
    [InlineData(20036, "packet_ntf_rename_char_by_item", typeof(PACKET_NFT_RENAME_CHAR_BY_ITEM))]
    [InlineData(20701, "packet_req_upgrade_collection", typeof(PACKET_REQ_UPGRAE_COLLECTION))]
    [InlineData(20970, "packet_req_move_elitedungeon", typeof(PACKET_REQ_MOVE_ELITE_DUNGEON))]
    [InlineData(29800, "packet_world_notify", typeof(PACKET_WORLD_NOTIFY))]
    [InlineData(13, "", null)]
    [InlineData(-1, "", null)]
    [InlineData(30000, "", null)]
    public void Irregular_ids(int id, string name, Type? type)
    {
        Assert.Equal(name, MessageTable.Lookup((MessageType)id));
        Assert.Equal(type, MessageTable.GetType((MessageType)id));
    }

    [Fact]
    public void The_type_model_reads_and_writes_by_key()
    {
        var model = new QuoMessageSerializer();
        Assert.True(QuoMessageSerializer.Count >= 796, "a type is lost");
        Assert.Equal(1, model.GetKeyImpl(typeof(QuoMessage)));
        // Keys are positions that callers pass as plain numbers, so a type put in between would
        // shift those behind it.
        Assert.Equal(795, model.GetKeyImpl(typeof(WORLD_NOTIFY_TYPE)));
        Assert.Equal(768, model.GetKeyImpl(typeof(SERVER_CHAR_COUNT)));
        Assert.Equal(-1, model.GetKeyImpl(typeof(string)));

        var writer = new WireWriter();
        // An enum has no record of its own, so its value is written as field 1: tag 08, then 9.
        model.Serialize(795, WORLD_NOTIFY_TYPE.WORLD_NOTIFY_JACKPOT, writer);
        Assert.Equal([0x08, 0x09], writer.ToArray());
        // An undeclared number is a protocol failure, while an object of the wrong class is a
        // failed cast.
        Assert.Throws<ProtocolException>(() => model.Serialize(795, 99, writer));
        Assert.Throws<InvalidCastException>(() => model.Serialize(1, new QuoPingMessage(), writer));
        Assert.Throws<InvalidCastException>(() => model.Serialize(795, "9", writer));

        var envelope = new QuoMessage();
        // 18 07 is field 3 with the value 7, which is seq. Deserialize must fill the given
        // envelope instead of creating another.
        var reader = new WireReader([0x18, 0x07]);
        Assert.Same(envelope, model.Deserialize(1, envelope, ref reader));
        Assert.Equal(7u, envelope.seq);
        // Keys just outside the range, at both ends, give null.
        Assert.Null(model.Deserialize(QuoMessageSerializer.Count, null, ref reader));
        Assert.Null(model.Deserialize(-1, null, ref reader));
    }
}
