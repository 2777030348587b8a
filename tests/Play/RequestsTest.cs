/*
 * Checks that requests can be repeated after a lost connection without harm. The first test
 * compares the rules in Requests with the names in MessageType, and the second asks a running
 * server and its client whether they handle what the other side sends. Both go through the enum
 * itself, so a new packet is checked as soon as it exists there, unless it is listed as an
 * exception. The last test cuts the connection with WhileCut, taps several times during the outage
 * and then compares the items with what a player would expect.
 */
namespace Vandor.Play.Tests;

/// <summary>Tests of requests that are repeated while the connection is down.</summary>
public class RequestsTest
{
    const int Gold = 1,
        Potion = 20001;

    /// <summary>The client holds a repeated request back until the first one is answered, so a request without an answer would block it for
    /// good. Whether the server really answers is tested by HostileTest.</summary>
    [Fact]
    public void EveryRequestNamesItsAnswer()
    {
        // Messages for servers other than the game server are left out of both lists made from
        // this one.
        var all = Enum.GetValues<MessageType>().Where(type => ZekoSessionMgr.ServerOf(type) == CONNECT_SERVER.GAME_SERVER).ToList();
        var answers = all.FindAll(type => $"{type}".StartsWith("packet_ack_"));
        // The prefix only tells requests from answers. Whether two of them belong together is
        // decided by IsAnsweredBy, which is tried with every answer until one fits.
        var open = all.FindAll(type =>
            $"{type}".StartsWith("packet_req_")
            && !Requests.Free.Contains(type)
            && !answers.Exists(answer => Requests.IsAnsweredBy(type, answer))
        );
        // The condition is tested by count and not by Assert.Empty, so that a failure names the
        // open requests.
        Assert.True(open.Count == 0, $"Name in Requests what answers these, or that nothing does: {string.Join(", ", open)}");
        // No type may be in both sets, because each of them stands for a different treatment of a
        // request.
        Assert.Empty(Requests.Free.Intersect(Requests.States));
    }

    /// <summary>Packets of older versions or of a company's own services, which neither the client nor the server uses.</summary>
    static readonly MessageType[] Retired =
    [
        MessageType.packet_req_fly_to_goal_coordinate,
        MessageType.packet_req_fly_stop,
        MessageType.packet_req_fly,
        MessageType.packet_req_landing,
        MessageType.packet_req_reward_ads_tapjoy,
        MessageType.packet_req_enchant_item,
        MessageType.packet_req_option_enchant_item,
        MessageType.packet_req_option_reroll_item,
        MessageType.packet_req_upgrade_quality_item,
        MessageType.packet_req_upgrade_tier_item,
        MessageType.packet_req_purchase_apple,
        MessageType.packet_req_purchase_onestore,
        MessageType.packet_req_purchase_steam_start,
        MessageType.packet_req_purchase_steam_final,
        MessageType.packet_req_purchase_steam_cancel,
        MessageType.packet_req_renewal_quest,
        MessageType.packet_req_upgrade_collection,
        MessageType.packet_req_select_collection,
        MessageType.packet_req_call_collection,
        MessageType.packet_req_arena_enter,
        MessageType.packet_req_refresh_guild_mission,
        MessageType.packet_req_buy_guild_support,
        MessageType.packet_req_reference_guild_member_info,
        MessageType.packet_req_reference_guild_ranking_info,
        MessageType.packet_req_reference_guild_building_info,
        MessageType.packet_req_sync_object_test,
        MessageType.packet_ack_leave_char,
        MessageType.packet_ack_fly_to_goal_coordinate,
        MessageType.packet_ack_fly_stop,
        MessageType.packet_ntf_fly_to_goal_coordinate,
        MessageType.packet_ntf_fly_stop,
        MessageType.packet_ntf_fly,
        MessageType.packet_ntf_landing,
        MessageType.packet_ack_fire_buff,
        MessageType.packet_ntf_field_gather_info,
        MessageType.packet_ack_enchant_item,
        MessageType.packet_ack_option_enchant_item,
        MessageType.packet_ack_option_reroll_item,
        MessageType.packet_ack_upgrade_quality_item,
        MessageType.packet_ack_upgrade_tier_item,
        MessageType.packet_ntf_enchant_item,
        MessageType.packet_ack_renewal_quest,
        MessageType.packet_ack_advise_quest,
        MessageType.packet_ack_quest_phase_change,
        MessageType.packet_ack_trigger_warp,
        MessageType.packet_ntf_trigger_warp,
        MessageType.packet_ack_refresh_guild_mission,
        MessageType.packet_ack_reference_guild_member_info,
        MessageType.packet_ack_reference_guild_ranking_info,
        MessageType.packet_ack_reference_guild_building_info,
        MessageType.packet_ack_sync_object_test,
    ];

    /// <summary>Packets that GamePacket handles, because they can also arrive outside of zones.</summary>
    static readonly MessageType[] OutsideOfZones =
    [
        MessageType.packet_ack_auth_game,
        MessageType.packet_ack_reconnect,
        MessageType.packet_ack_char_list,
        MessageType.packet_ack_create_char,
        MessageType.packet_ack_delete_char,
        MessageType.packet_ack_enter_char,
        MessageType.packet_ack_block_char,
        MessageType.packet_ack_rename_char,
        MessageType.packet_ack_force_disconnect,
        MessageType.packet_ack_guild_info,
    ];

    /// <summary>Every packet that one side sends has a handler on the other side.</summary>
    [Fact]
    public void EveryPacketHasAHandler()
    {
        // A game has to run, since both checks below ask live objects: the routes of the server
        // and the instance of GameZoneScene.
        using var game = new Game();
        game.Enter();
        // Types for which MessageTable creates nothing are skipped. The lookup puts the requests
        // under true, and under false whatever else remains, answers and notifications alike.
        var all = Enum.GetValues<MessageType>()
            .Where(type => ZekoSessionMgr.ServerOf(type) == CONNECT_SERVER.GAME_SERVER && MessageTable.Create(type) is not null)
            .Except(Retired)
            .ToLookup(type => $"{type}".StartsWith("packet_req_"));
        var requests = all[true].Where(type => !game.Server.Game.Routes.Answers(type)).ToList();
        Assert.True(requests.Count == 0, $"No feature of the server answers these by Routes.On: {string.Join(", ", requests)}");
        var news = all[false].Except(OutsideOfZones).Where(type => !GameZoneScene.instance.Hears(type)).ToList();
        Assert.True(news.Count == 0, $"No method of GameZoneScene takes these: {string.Join(", ", news)}");
    }

    /// <summary>
    /// Cuts the connections once and then taps with a pause of 0.1 after each tap, so four taps
    /// take 0.4 and fall into the outage. The last 4 are left for the reconnection, the repeated
    /// requests and their answers. Callers can therefore compare results directly after the call.
    /// </summary>
    static void WhileCut(Game game, params Action[] taps)
    {
        game.Server.Game.Wire.CutAll();
        foreach (var tap in taps)
        {
            tap();
            game.Settle(0.1);
        }
        game.Settle(4);
    }

    [Fact]
    public void RepeatedRequestsCountOnceAndTheLastStateWins()
    {
        using var game = new Game(options => options.Born = hero => hero.Level = 20);
        game.SpareLine("This test breaks the connection itself.");
        game.Enter();
        BagTest.Get(game, (Potion, 20), (Gold, 5000));
        // Popups from entering or from the gifts are closed, so that the texts and buttons checked
        // at the end stem from the taps.
        PopupUIMgr.instance.CloseAllPopup();
        var potions = ConstItem.GetItemInfoByItemId(Potion);
        // The later counts start from this stock: two equal taps during the outage take 5 once,
        // and one more after the answer makes it 10.
        var held = BagTest.Held(Potion);
        // Each call builds an equal request, with the same serial number, item and amount, as if
        // the player had tapped the same button again.
        void Throw() =>
            GamePacket.instance.SendReq_RemoveItem([
                new()
                {
                    serial_number = potions.serial_number,
                    item_id = Potion,
                    amount = 5,
                },
            ]);
        WhileCut(game, Throw, Throw);
        Assert.Equal(held - 5, BagTest.Held(Potion));
        // After the answer, the same request counts as a new action.
        Throw();
        game.Until(() => BagTest.Held(Potion) == held - 10, "five more gone");

        void Lock(bool isLocked) => GamePacket.instance.SendReq_LockItem(potions.serial_number, isLocked, potions.item_container_category);
        // A state can't be treated like the thrown potions: the taps differ, and the item must end
        // as the last one says, locked, although an unlock was tapped in between.
        WhileCut(game, () => Lock(true), () => Lock(false), () => Lock(true));
        Assert.True(ConstItem.GetItemInfoByItemId(Potion).locked);

        // The index needs a hero who wears at least one piece at this moment.
        var worn = ConstItem.GetCurrentEquipItemList()[0].serial_number;
        void PutOn(bool isOn)
        {
            if (isOn)
                GamePacket.instance.SendReq_AttachEquipmentItem(worn);
            else
                GamePacket.instance.SendReq_DetachEquipmentItem(worn);
        }
        // The piece is taken off twice in a row, then put on and taken off again. The last tap
        // decides, so it must end in the bag.
        WhileCut(game, () => PutOn(false), () => PutOn(false), () => PutOn(true), () => PutOn(false));
        Assert.DoesNotContain(ConstItem.GetCurrentEquipItemList(), item => item.serial_number == worn);
        // The right final state isn't enough. A repeated request that the server refuses could
        // still show this message or leave a popup with its button open.
        Assert.NotEqual("You don't have this item.", Game.Text("PopupMessage/system_msg/txt_msg"));
        Assert.Null(SceneObject.FindActive("btnOK"));
        Assert.Empty(game.Lines.Errors);
    }
}
