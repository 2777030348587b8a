using Vandor.LocalServer;
using Record = Vandor.Protocol.Record;

namespace Vandor.Play.Tests;

public class GuildTest
{
    static FullCharInfo My => ConstUtil.GetMyCharInfo();

    static GUILD_MARK_INFO Emblem => new() { main_guild_mark_id = 1 };

    static void Found(Game game, string name)
    {
        game.Server.Loop.Ask(() =>
        {
            game.Server.Game.Give(game.Hero("Ash"), [(1, 5000)]);
            return true;
        });
        GamePacket.instance.SendReq_CreateGuild(name, Emblem, GUILD_JOIN_REQUIREMENT_TYPE.GUILD_JOIN_REQUIREMENT_AUTO);
        game.Until(() => My._guildInfo.guild_basic_info?.guild_name == name, "a guild of his own");
    }

    /// <summary>Lets the stages of the war pass quickly.</summary>
    static void Hurry(Game game, Func<GUILD_WARFARE_INFO, bool> until) =>
        game.Server.Loop.Ask(() =>
        {
            while (!until(game.Server.Accounts.Guilds[0].guild_warfare_info))
                game.Server.Game.HurryWar();
            return true;
        });

    /// <summary>What the server says to a request that isn't one's own to make.</summary>
    static int Refusal<T>(Companion who, MessageType type, Record request, Func<T, int> result)
        where T : Record, new()
    {
        who.Say(type, request);
        return result(who.Hear<T>(type + 1));
    }

    [Fact]
    public void AGuildBuildsPaysAndGoesToWarAsItsRightsAllow()
    {
        using var game = new Game();
        game.Enter();
        Found(game, "Embers");
        using var bryn = new Companion(game, "Bryn", 2);
        bryn.Say(
            MessageType.packet_req_join_request_guild,
            new PACKET_REQ_JOIN_REQUEST_GUILD { guild_id = My._guildInfo.guild_basic_info.guild_id }
        );
        bryn.Hear<PACKET_ACK_JOIN_GUILD>(MessageType.packet_ack_join_guild);
        game.Until(() => My._guildInfo.guild_member_info_list.Count == 2, "a second member");

        // Whoever has no right may not; once he has it, he may at once.
        var build = new PACKET_REQ_BUILD_GUILD_BUILDING
        {
            guild_building_type = GUILD_BUILDING_TYPE.GUILD_BUILDING_GOLD_FOUNDRY,
            immediately = false,
        };
        int Build() =>
            Refusal<PACKET_ACK_BUILD_GUILD_BUILDING>(bryn, MessageType.packet_req_build_guild_building, build, answer => answer.result);
        game.Server.Loop.Ask(() =>
        {
            game.Server.Accounts.Guilds.Single().guild_currency_info.guild_gold = 50_000;
            return true;
        });
        Assert.NotEqual(0, Build());
        GamePacket.instance.SendReq_ChangeGuildMemberGrade(bryn.Id, GUILD_MEMBER_GRADE_TYPE.GUILD_MEMBER_GRADE_ELDER);
        bryn.Hear<PACKET_NTF_GUILD_SYNC_INFO>(MessageType.packet_ntf_guild_sync_info);
        game.Until(
            () =>
                My._guildInfo.guild_member_info_list.Find(member => member.char_id == bryn.Id)?.grade_type
                == GUILD_MEMBER_GRADE_TYPE.GUILD_MEMBER_GRADE_ELDER,
            "an elder"
        );
        Assert.Equal(0, Build());
        Assert.NotEqual(0, Build());
        GameServer.Ahead += 120;
        game.Until(
            () =>
                My._guildInfo.guild_building_info_list.Exists(building =>
                    building is { guild_building_type: GUILD_BUILDING_TYPE.GUILD_BUILDING_GOLD_FOUNDRY, guild_building_level: 1 }
                ),
            "a foundry"
        );

        // A war without an enemy is won. The next one: the present one's applications may be about to close.
        var war = My._guildInfo.guild_warfare_info.guild_warfare_id;
        Hurry(game, guild => guild.guild_warfare_id > war);
        GamePacket.instance.SendReq_ApplicationGuildWarfare([], GUILD_WARFARE_APPLICATION_TYPE.GUILD_WARFARE_APPLICATION_TRUE);
        game.Until(
            () =>
                My._guildInfo.guild_warfare_info.guild_warfare_application_type
                == GUILD_WARFARE_APPLICATION_TYPE.GUILD_WARFARE_APPLICATION_TRUE,
            "the application"
        );
        Hurry(game, guild => guild.guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_PLAY);
        game.Until(() => My._guildInfo.guild_warfare_info.win_count == 1, "a victory without a fight");
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void GuildsOfTheServersPeopleTakeInWhomTheyWant()
    {
        using var game = new Game(options => options.People = 60);
        using var bryn = new Companion(game, "Bryn", 2);
        var guilds = game.Server.Loop.Ask(() =>
            game.Server.Accounts.Guilds.ToDictionary(guild => guild.guild_basic_info.guild_name, guild => guild.guild_basic_info.guild_id)
        );
        Assert.Equal(5, guilds.Count);
        int Ask(string guild) =>
            Refusal<PACKET_ACK_JOIN_REQUEST_GUILD>(
                bryn,
                MessageType.packet_req_join_request_guild,
                new PACKET_REQ_JOIN_REQUEST_GUILD { guild_id = guilds[guild] },
                answer => answer.result
            );
        Assert.NotEqual(0, Ask("Oldoak"));
        Assert.NotEqual(0, Ask("Highmark"));
        Assert.Equal(0, Ask("Lakeside"));
        GameServer.Ahead += 31;
        var joined = bryn.Hear<PACKET_ACK_JOIN_GUILD>(MessageType.packet_ack_join_guild).guild_info;
        Assert.Equal("Lakeside", joined.guild_basic_info.guild_name);
    }
}
