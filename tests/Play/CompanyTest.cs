using System.Numerics;
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

public class CompanyTest
{
    [Fact]
    public void TwoPlayersBecomeFriendsFormAPartyAndFoundAGuild()
    {
        using var game = new Game();
        game.SpareLine("A disconnect would close the menu in which the test double-clicks.");
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 2);
        var ash = GetMyCharInfo()._charId;

        game.Until(
            () => NetObjectMgr.instance.objectCaching.Exists(entity => entity.Is(out BasePlayer other) && other._charId == bryn.Id),
            "Bryn in sight"
        );
        var body = NetObjectMgr.instance.objectCaching.First(entity => entity.Is(out BasePlayer other) && other._charId == bryn.Id);
        Assert.True(
            Physics.Raycast(
                new Ray(body.Pos + new System.Numerics.Vector3(0, 9, 0), -System.Numerics.Vector3.UnitY),
                out var hit,
                10,
                1 << Layers.Player
            )
                && hit.Collider.Owner.Get<BaseEntity>() != null,
            "he can't be clicked"
        );
        TargetContextMenu.SetActiveContextMenu(body);
        game.Tap("btn_friend");
        Assert.Equal(FRIEND_INFO.FRIEND_STATE.ANSWER, bryn.Hear<PACKET_ACK_FRIEND_INFO>().friend_info.friend_state);
        bryn.Say(new PACKET_REQ_ACCEPT_FRIEND { char_id = ash, accept = true });
        game.Until(() => GetMyCharInfo().IsMyFriendCharId(bryn.Id), "a friend");
        // A double click on the same button ends the friendship, and doesn't ask for it again.
        game.Settle(0.6);
        game.Click("TargetContextMenu/box/btn_friend", times: 2);
        game.Settle(0.5);
        Assert.Empty(GetMyCharInfo()._allFriendInfoList);

        // Declining the invitation of a player who has left, or of a guild that no longer exists, shows no error.
        GamePacket.instance.SendReq_InviteReplyParty("Gone", false);
        GamePacket.instance.SendReq_AcceptInviteGuild(1, false);
        game.Settle(0.5);
        Assert.NotEqual(GetLanguageText("SVR_ERROR_SOCIAL_NOBODY"), Game.Text("PopupMessage/system_msg/txt_msg"));
        bryn.Say(new PACKET_REQ_INVITE_PARTY { target_char_name = "Ash" });
        game.Tap("banner_msg/btn_cancel");
        Assert.Equal(Errors.InvitationDeclined, bryn.Hear<PACKET_ACK_INVITE_REPLY_PARTY>().result);
        bryn.Say(new PACKET_REQ_INVITE_PARTY { target_char_name = "Ash" });
        game.Tap("banner_msg/btn_ok");
        game.Until(() => ConstParty.GetPartyCount() == 2 && ConstParty.IsMyPartyLeader(bryn.Id), "a party of two");
        // The party list has just replaced the quests. A click that was meant for a quest must not reach it.
        game.Until(() => SceneObject.FindActive("cards/btn_state") != null, "the list of them", 1);
        game.Click("cards/btn_state");
        Assert.Null(SceneObject.FindActive(nameof(PopupPartyUI2)));
        game.Settle(0.6);
        game.Click("cards/btn_state");
        Assert.NotNull(SceneObject.FindActive(nameof(PopupPartyUI2)));
        PopupUIMgr.instance.CloseAllPopup();
        // My hero runs after a member who moves on, even if another tab hides the list.
        var me = GetCurrentPlayer();
        var (before, now) = (GetNavPos(me.Pos + new Vector3(0, 0, 30)), GetNavPos(me.Pos - new Vector3(30, 0, 0)));
        void Stand(Vector3 place) => game.Server.Loop.Do(() => game.Server.Game.Of<Movement>().Stand(game.Hero("Bryn"), place));
        Stand(before);
        game.Settle();
        game.Tap("party_notify/btn_move");
        game.Tap("btn_tab_quest");
        Stand(now);
        game.Until(() => GetDistanceNoY(me.Pos, now) < 5, "my hero beside her", 60);
        // Bryn moves on just when my hero has reached her last place.
        Stand(before);
        game.Settle();
        var her = ConstParty.GetPartyInfo(bryn.Id);
        MemberJourney.Go(her, before);
        game.Until(() => GetDistanceNoY(me.Pos, before) < MemberJourney.Arrived, "my hero where she was", 60);
        her.coordinate_info = now.ToRecord();
        game.Until(() => GetDistanceNoY(me.Pos, now) < 5, "my hero beside her again", 60);
        // Bryn changes the channel while my hero runs to her, so he has to change it, too.
        MemberJourney.Go(her, before);
        game.Server.Loop.Do(() =>
            game.Server.Game.Of<Zones>().MoveTo(game.Hero("Bryn"), game.Server.Game.Of<Channels>().Copy(GetCurrentZoneID(), 1), now)
        );
        bryn.Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
        game.Until(() => GetCurrentChannelId() == 1, "her channel", 20);
        // Only the party leader can remove members.
        GamePacket.instance.SendReq_KickPartyMember(bryn.Id);
        GamePacket.instance.SendReq_Chat(MESSAGE_TYPE.MESSAGE_PARTY, "To the woods", 0);
        Assert.Equal("To the woods", bryn.Hear<PACKET_NTF_CHAT>().message);

        // When the leader prepares to enter a dungeon, or cancels that, the members are told.
        game.Server.Loop.Do(() =>
        {
            var leader = game.Hero("Bryn").Character;
            (leader.Level, leader.Quest) = (12, 20);
            leader.Dungeons.Add(1000, new DungeonRecord { Cleared = [1] });
        });
        var enters = CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_ENTER_DUNGEON;
        bryn.Say(
            new PACKET_REQ_CAST_MOVE_INSTANCE
            {
                type = enters,
                zone_id = 1000,
                zone_parameter = 2,
            }
        );
        game.Until(() => ConstParty.IsPartyLeaderCastMove, "her way into the vault", 5);
        bryn.Say(new PACKET_REQ_CANCEL_MOVE_INSTANCE { type = enters });
        game.Until(() => !ConstParty.IsPartyLeaderCastMove, "her change of mind", 5);

        // Founding a guild costs gold. This guild accepts members only after an application.
        bryn.Say(
            new PACKET_REQ_CREATE_GUILD
            {
                guild_name = "Embers",
                guild_mark_info = new() { main_guild_mark_id = 1 },
                guild_join_requiredment_type = GUILD_JOIN_REQUIREMENT_TYPE.GUILD_JOIN_REQUIREMENT_MANUAL,
            }
        );
        Assert.NotEqual(0, bryn.Hear<PACKET_ACK_CREATE_GUILD>().result);
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Belongings>().Give(game.Hero("Bryn"), [(1, 5000)]);
        });
        bryn.Say(
            new PACKET_REQ_CREATE_GUILD
            {
                guild_name = "Embers",
                guild_mark_info = new() { main_guild_mark_id = 1 },
                guild_join_requiredment_type = GUILD_JOIN_REQUIREMENT_TYPE.GUILD_JOIN_REQUIREMENT_MANUAL,
            }
        );
        var guild = bryn.Hear<PACKET_ACK_GUILD_INFO>().guild_info;
        Assert.Equal(15, guild.guild_member_grade_authorize_info_list.Count);
        bryn.Say(new PACKET_REQ_INVITE_GUILD { char_name = "Ash" });
        game.Tap("banner_msg/btn_cancel");
        Assert.Equal(0, bryn.Hear<PACKET_ACK_INVITE_GUILD>().result);
        Assert.Equal(Errors.InvitationDeclined, bryn.Hear<PACKET_ACK_INVITE_GUILD>().result);
        GamePacket.instance.SendReq_JoinRequestGuild(guild.guild_basic_info.guild_id);
        while (bryn.Hear<PACKET_NTF_GUILD_SYNC_INFO>().guild_sync_info.guild_join_request_player_info == null) { }
        Assert.Equal(0, GetMyCharInfo()._guildInfo.guild_basic_info?.guild_id ?? 0);
        bryn.Say(new PACKET_REQ_MANAGE_JOIN_REQUEST_GUILD { char_id = ash, accept = true });
        game.Until(
            () =>
                GetMyCharInfo()._guildInfo.guild_basic_info?.guild_name == "Embers"
                && GetMyCharInfo()._guildInfo.guild_member_info_list.Count == 2,
            "the guild"
        );

        // The guild is still there after a restart of the server.
        using var kept = game.AfterRestart();
        Assert.Equal(["Bryn", "Ash"], kept.Guilds.Single().guild_member_info_list.Select(member => member.char_basic_info.char_name));

        // A new name also reaches the lists of the party, the guild and the friends.
        GamePacket.instance.SendReq_AskFriend(bryn.Id);
        game.Until(() => ConstSocial.GetFriendInfoByCharID(bryn.Id) != null, "a question to her");
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Belongings>().Give(game.Hero("Bryn"), [(21011, 1)]);
        });
        bryn.Say(new PACKET_REQ_RENAME_CHAR_BY_ITEM { item_id = 21011, new_name = "Soot" });
        game.Until(
            () =>
                ConstParty.GetPartyInfo(bryn.Id)?.name == "Soot"
                && ConstGuild.GetGuildMember(bryn.Id).char_basic_info.char_name == "Soot"
                && ConstSocial.GetFriendInfoByCharID(bryn.Id).char_info.char_name == "Soot",
            "her new name",
            5
        );
        // So does a new level. The guild's list also contains the player himself.
        Character[] members = [game.Hero("Ash").Character, game.Hero("Soot").Character];
        game.Server.Loop.Do(() =>
        {
            foreach (var member in members)
                game.Server.Game.Of<Levels>().GainExperience(game.Hero(member.Name), 10_000);
        });
        game.Until(
            () =>
                Array.TrueForAll(members, member => ConstGuild.GetGuildMember(member.Id).char_basic_info.char_level == member.Level)
                && ConstSocial.GetFriendInfoByCharID(bryn.Id).char_info.char_level == members[1].Level,
            "their new levels",
            5
        );

        Assert.Equal(2, ConstParty.GetPartyCount());
        GamePacket.instance.SendReq_LeaveParty();
        game.Until(() => !ConstParty.IsParty(), "the end of the party");
        Assert.Equal(ash, bryn.Hear<PACKET_ACK_PARTY_MEMBER_EXIT>().exit_char_id);

        // When the guild's master leaves, the notice about that doesn't hide the one about the player's new rank.
        bryn.Ask<PACKET_ACK_LEAVE_GUILD>(new PACKET_REQ_LEAVE_GUILD());
        game.Until(() => ConstGuild.IsGuildMaster(ash), "his new rank", 5);
        Assert.Contains(GetLanguageText("UI_Guild_Member_Master"), Game.Text("PopupMessage/system_msg/txt_msg"));
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void AGiftInALetterIsTakenOnce()
    {
        using var game = new Game();
        game.Enter();
        var (letter, potions) = (
            GetMyCharInfo()._mailInfoList.Single(mail => mail.item_id == 20001),
            ConstItem.GetItemAmount(20001, true, true, true, 0)
        );
        game.Tap("btn_mail");
        // The back key closes only the open letter.
        game.Tap("PopupMail/list/grid/row");
        PopupUIMgr.instance.ClosePopup();
        game.Tap("PopupMail/list/grid/row/btn_take");
        GamePacket.instance.SendReq_ReceptionMail([letter.mail_serial_id]);
        game.Until(
            () => !GetMyCharInfo()._mailInfoList.Contains(letter) && ConstItem.GetItemAmount(20001, true, true, true, 0) > potions,
            "the gift"
        );
        // The sound for a new letter was played.
        Assert.Contains(
            SoundMgr.instance.Owner.GetAll<AudioSource>(),
            static source => source.Clip != null && source.Clip.Name.EndsWith("ui_goodnews", StringComparison.Ordinal)
        );

        // "Claim all" leaves out orders from the store, which must be opened first. A letter without a gift is deleted after reading.
        int Letters() => GetMyCharInfo()._mailInfoList.Count(mail => mail.mail_category == MAIL_CATEGORY.MAIL_CHARACTER);
        game.Server.Loop.Do(() =>
        {
            var (mail, hero) = (game.Server.Game.Of<Mail>(), game.Hero("Ash").Character!);
            mail.Post(hero, LetterKind.Purchase, (20002, 1));
            mail.Post(hero, LetterKind.Reward);
        });
        game.Until(() => Letters() == 4, "two more letters", 5);
        foreach (var (opened, left) in ((bool, int)[])[(false, 2), (true, 1), (true, 0)])
        {
            if (opened)
                game.Tap("PopupMail/list/grid/row/btn_take");
            game.Tap("PopupMail/btn_claim");
            game.Until(() => Letters() == left, "its end", 5);
        }
        game.Until(() => SceneObject.FindActive("PopupMail/font_no_mail") != null, "an empty box");
        // The letter to all heroes of the account is on the other tab.
        static bool IsMarked(string button) => SceneObject.FindActive(button + "/spr_badge") != null;
        Assert.Equal((true, false, true), (IsMarked("btn_mail"), IsMarked("btn_tab_00"), IsMarked("btn_tab_01")));
        Assert.Equal(potions + letter.item_amount, ConstItem.GetItemAmount(20001, true, true, true, 0));
    }
}
