/*
 * Plays friendships and parties from both ends: one hero sits behind real client windows, and
 * other players are simulated as companions or bots of a server that runs in the same process. A
 * test starts a game, acts through button paths or direct requests, and then compares the client's
 * static state, the open windows and sometimes the server's objects. Requests are answered later,
 * so a wait with Until stands between an action and the check that depends on it, while Settle
 * lets time pass where something must not happen. Server objects are read and changed through the
 * server's loop. Companions speak in bare packets: Say only sends, Ask returns the reply, and Hear
 * waits for a packet.
 */
using Vandor.GameData;

namespace Vandor.Play.Tests;

public class TogetherTest
{
    /// <summary>
    /// Computed anew on each access, so a test has to copy the amount first to compare it with a
    /// later one.
    /// </summary>
    static long Points => ConstItem.GetItemAmount(6, true, true, true, 0);

    /// <summary>
    /// One friendship from request to end, then the cases in which a request must wait or is
    /// refused. The steps build on each other: the friend count, the online list and the block list
    /// hold what the steps before have left.
    /// </summary>
    [Fact]
    public void FriendshipsAreRequestedRewardedAndEnded()
    {
        using var game = new Game();
        game.Enter();
        // Using declarations are disposed in reverse order, so the companions go before the game
        // that they were made with.
        using var bryn = new Companion(game, "Bryn", 2);
        using var cole = new Companion(game, "Cole", 3);

        // Two players ask for friendship at once: the second request is shown after the first was answered.
        foreach (var other in new[] { bryn, cole })
        {
            // A result of 0 means only that the server took the request. Waiting until the client
            // knows it, before the next player asks, fixes the order of the two boxes: Bryn first,
            // then Cole.
            Assert.Equal(0, AskForFriendship(other));
            game.Until(() => ConstSocial.GetFriendInfoByCharID(other.Id) != null, "a request");
        }
        // Both requests use the same box and path, so only the order tells them apart. The wait
        // for the first friend comes before the second tap; otherwise that tap could still meet
        // Bryn's request.
        game.Tap("AskFriend/box/btn_accept");
        game.Until(() => ConstSocial.GetFriendCount() == 1, "a friend");
        game.Tap("AskFriend/box/btn_reject");
        // The friend count was already 1 while Cole's request was open, so it can't prove the
        // rejection. The complete list also has to shrink to 1, and the box must be gone.
        game.Until(
            () => GetMyCharInfo()._allFriendInfoList.Count == 1 && SceneObject.FindActive("AskFriend/box") == null,
            "an answer for both"
        );
        Assert.True(GetMyCharInfo().IsMyFriendCharId(bryn.Id));
        // Another server may send only what has changed.
        game.Server.Loop.Do(() =>
            game.Hero("Ash")
                .Tell(
                    new PACKET_ACK_FRIEND_INFO
                    {
                        friend_info = new()
                        {
                            char_id = bryn.Id,
                            char_info = new() { char_id = bryn.Id, char_level = 4 },
                        },
                    }
                )
        );
        game.Until(() => ConstSocial.GetFriendInfoByCharID(bryn.Id).char_info.char_level == 4, "the friend's new level");
        // The packet carried a level but no name. The name survives only if the client merges the
        // change into its entry instead of replacing the entry.
        Assert.Equal("Bryn", ConstSocial.GetFriendInfoByCharID(bryn.Id).char_info.char_name);

        // The friend leaves, while his menu is open, and returns on another day.
        const string whisper = "PopupSocialUI/popup/frame/Menu/Grid/btn_whisper";
        // Taken before the friend leaves, as the amount that his gift must exceed when he returns.
        var points = Points;
        PopupSocialUI.ShowTab(PopupSocialUI.FriendTab);
        GamePacket.instance.SendReq_SimpleReferenceChar(bryn.Id);
        game.Until(() => SceneObject.FindActive(whisper) != null, "his menu");
        Assert.True(SceneObject.FindActive(whisper).Get<Button>().Interactable);
        bryn.Say(new PACKET_REQ_LEAVE_CHAR());
        game.Until(() => ConstSocial.GetOnlineFriendList().Count == 0, "his leaving");
        // The wait above ends as soon as the online list is empty; the open menu gets a moment to
        // follow it before its button is checked.
        game.Settle(0.1);
        Assert.False(SceneObject.FindActive(whisper).Get<Button>().Interactable);
        PopupUIMgr.instance.CloseAllPopup();
        // Resetting the stored gift day stands in for the other day, so the clock needn't be
        // moved. It must happen before the friend enters again, because the gift is expected on
        // entering.
        game.Server.Loop.Ask(() => game.Server.Accounts.Characters.First(character => character.Name == "Bryn").GiftsOn = 0);
        bryn.Say(new PACKET_REQ_ENTER_CHAR { char_id = bryn.Id });
        game.Until(() => ConstSocial.GetOnlineFriendList().Count == 1 && Points > points, "his gift");

        GamePacket.instance.SendReq_DeleteFriend(bryn.Id);
        game.Until(() => GetMyCharInfo()._allFriendInfoList.Count == 0, "the end of a friendship");

        // A request stays until it is answered.
        Assert.Equal(0, AskForFriendship(bryn));
        game.Until(() => SceneObject.FindActive("AskFriend/box") != null, "his request");
        // A long pause without an answer: the box must neither time out nor be withdrawn.
        game.Settle(30);
        Assert.NotNull(SceneObject.FindActive("AskFriend/box"));
        Assert.True(ConstSocial.GetIsAnswerFriend());
        GamePacket.instance.SendReq_AddBlockPlayer(cole.Id, "");
        game.Until(() => GetMyCharInfo().IsTargetExistBlockList(cole.Id), "a block");
        // The same request from Cole was accepted at the start of this test, so the block makes
        // the difference.
        Assert.NotEqual(0, AskForFriendship(cole));
        MainUIWnd.instance.OpenPopup("PopupBlockList");
        game.Tap("list/grid/row/btn_delete");
        game.Until(() => !GetMyCharInfo().IsTargetExistBlockList(cole.Id), "his pardon");
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// Sends the request as the companion, aimed at the hero's own id, and returns the result of
    /// the server's reply: 0 if it was taken. The hero's client may not know of it yet, so callers
    /// wait for that themselves.
    /// </summary>
    static int AskForFriendship(Companion who) =>
        who.Ask<PACKET_ACK_ASK_FRIEND>(new PACKET_REQ_ASK_FRIEND { char_id = GetMyCharInfo()._charId }).result;

    /// <summary>
    /// A request to somebody who is offline stays open, and is accepted only after the bot has come
    /// online.
    /// </summary>
    [Fact]
    public void ABotAnswersAFriendRequestWhenItComesOnline()
    {
        using var game = new Game(static options => options.People = 60);
        game.Enter();
        var people = game.Server.Game.Of<People>();
        // A person without a character is offline. Grumps are left out, since the test needs
        // somebody who accepts.
        var absent = game.Server.Loop.Ask(() =>
            people.All.First(static person => person.Character is null && person.Row.Trade != Trade.Grump)
        );
        GamePacket.instance.SendReq_AskFriend(absent.Self.Id);
        game.Until(() => ConstSocial.GetFriendInfoByCharID(absent.Self.Id) != null, "the request");
        game.Settle(10);
        // The client has an entry for this person by now, but an entry alone isn't a friendship:
        // the request is still unanswered.
        Assert.False(GetMyCharInfo().IsMyFriendCharId(absent.Self.Id));
        // Brings the bot in at the home of somebody who is online already.
        game.Server.Loop.Do(() => people.Come(absent, people.All.First(static person => person.Character is not null).Home));
        game.Until(() => GetMyCharInfo().IsMyFriendCharId(absent.Self.Id), "the answer", 30);
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// Follows one party through its whole life and then a second one, with the hero as leader,
    /// member and outsider. Later steps need the membership, leader and block list that earlier
    /// ones leave behind.
    /// </summary>
    [Fact]
    public void APartyIsCreatedJoinedLedAndLeft()
    {
        using var game = new Game();
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 2);
        using var cole = new Companion(game, "Cole", 3);

        // A private party can't be joined, even by a player who knows its number.
        PopupPartyUI2.Open(ePartyPopupOpenMode.PartyCreate);
        game.Tap("setting/check");
        game.Tap("setting/btn_apply");
        game.Until(ConstParty.IsParty, "a party");
        var party = ConstParty.GetPartyInfo().party_id;
        // Asks to join by number, as the given companion; 0 means joined, anything else is a
        // refusal.
        int Join(Companion who) => who.Ask<PACKET_ACK_JOIN_SEARCH_PARTY>(new PACKET_REQ_JOIN_SEARCH_PARTY { party_id = party }).result;
        Assert.NotEqual(0, Join(bryn));
        PopupPartyUI.OpenManagement();
        game.Settle(0.5);
        // What nobody can join can't be advertised either: the button is off while the party is
        // private.
        Assert.False(SceneObject.FindActive("MemberBoard/btn_promote").Get<Button>().Interactable);
        PopupPartyUI2.Open();

        // The party is opened, but requires more battle power than Bryn has; then the requirement is lowered.
        void Change(PARTY_ACCESS_TYPE access, int power)
        {
            // The wait recognises the new option by its power alone. Each call therefore needs
            // another power than the one before, here 900,000 and then 1; with the same value it
            // would end before the server has answered.
            GamePacket.instance.SendReq_ChangePartyOption(
                new()
                {
                    match_id = 4,
                    access_type = access,
                    require_power = power,
                }
            );
            game.Until(() => ConstParty.GetPartyOption().require_power == power, "another option");
        }
        Change(PARTY_ACCESS_TYPE.PARTY_ACCESS_PUBLIC, 900_000);
        // The exact code is compared, not just any refusal, so that a party which is still private
        // by mistake doesn't pass for one that asks too much power.
        Assert.Equal(136006, Join(bryn));
        Change(PARTY_ACCESS_TYPE.PARTY_ACCESS_PUBLIC, 1);
        Assert.Equal(0, Join(bryn));
        game.Until(() => ConstParty.GetPartyCount() == 2, "a party of two");
        // The level changes on the server only, while the party window is open, so the label
        // proves that the change travels to the client and redraws the member's row.
        game.Server.Loop.Ask(() => game.Hero("Bryn").Character.Level = 7);
        game.Until(
            () => SceneObject.FindActive("PopupPartyUI2").GetAllInChildren<Label>().Any(static label => label.Text == "7"),
            "her new level in the open window"
        );

        // Members can't remove others or advertise the party. The leader's call reaches everybody.
        Assert.NotEqual(
            0,
            bryn.Ask<PACKET_ACK_KICK_PARTY_MEMBER>(new PACKET_REQ_KICK_PARTY_MEMBER { target_char_id = GetMyCharInfo()._charId }).result
        );
        Assert.NotEqual(0, bryn.Ask<PACKET_ACK_PROMOTE_PARTY>(new PACKET_REQ_PROMOTE_PARTY()).result);
        PopupPartyUI.OpenManagement();
        game.Tap("MemberBoard/btn_promote");
        // Cole isn't a member yet, so hearing the call shows that it goes beyond the party. The
        // dot ends the number: for party 12, a message that starts with \"123.\" would fail.
        Assert.StartsWith($"{party}.", cole.Hear<PACKET_NTF_CHAT>().message, StringComparison.Ordinal);
        // A player whom the leader has blocked can't join.
        GamePacket.instance.SendReq_AddBlockPlayer(cole.Id, "");
        game.Until(() => GetMyCharInfo().IsTargetExistBlockList(cole.Id), "a block");
        Assert.NotEqual(0, Join(cole));
        GamePacket.instance.SendReq_RemoveBlockPlayer(cole.Id);
        game.Until(() => !GetMyCharInfo().IsTargetExistBlockList(cole.Id), "his pardon");
        // The same request succeeds once the block is gone, so nothing else had kept Cole out.
        Assert.Equal(0, Join(cole));
        game.Until(() => ConstParty.GetPartyCount() == 3, "a party of three");
        game.Until(() => SceneObject.FindActive("MemberBoard/list/grid").Transform.ChildCount >= 3, "a row for each");
        Assert.Contains(
            "Company wanted: Hunting.",
            ConstSocial._chatDic[MESSAGE_TYPE.MESSAGE_PROMOTE][0].message,
            StringComparison.Ordinal
        );

        // A disconnect doesn't end the party.
        game.Server.Game.Wire.CutAll();
        GamePacket.instance.SendReq_Chat(MESSAGE_TYPE.MESSAGE_PARTY, "Still here?", 0);
        // Bryn may have older chat messages waiting, such as the leader's call, so these are
        // skipped until the right one comes.
        while (bryn.Hear<PACKET_NTF_CHAT>().message != "Still here?") { }
        Assert.Equal(3, ConstParty.GetPartyCount());

        // The new leader removes both other members.
        GamePacket.instance.SendReq_ChangePartyLeader(bryn.Id);
        // Has to be awaited, because the server refuses removals by anybody but the leader, as
        // shown above.
        game.Until(() => ConstParty.IsMyPartyLeader(bryn.Id), "another leader");
        foreach (var other in new[] { cole.Id, GetMyCharInfo()._charId })
            Assert.Equal(0, bryn.Ask<PACKET_ACK_KICK_PARTY_MEMBER>(new PACKET_REQ_KICK_PARTY_MEMBER { target_char_id = other }).result);
        game.Until(() => !ConstParty.IsParty(), "his dismissal");

        // Bryn's party is still in the list of open parties.
        PopupPartyUI.ShowPartyUI();
        // The search can also find rows that aren't displayed, so only active ones count.
        game.Until(
            () => SceneObject.FindAll<PartyFindScrollItem>().Any(row => row.Owner.ActiveInHierarchy && row.txt_name.Text == "Bryn"),
            "her party among the open ones"
        );
        PopupUIMgr.instance.CloseAllPopup();

        // Two players invite the hero at once: the second invitation is shown after the first was answered.
        foreach (var other in new[] { bryn, cole })
            Assert.Equal(0, other.Ask<PACKET_ACK_INVITE_PARTY>(new PACKET_REQ_INVITE_PARTY { target_char_name = "Ash" }).result);
        // Bryn's invitation is declined and Cole's accepted through the same banner. That Cole
        // leads the party afterwards proves the order.
        game.Tap("banner_msg/btn_cancel");
        game.Tap("banner_msg/btn_ok");
        game.Until(() => ConstParty.GetPartyCount() == 2, "the second party");
        Assert.True(ConstParty.IsMyPartyLeader(cole.Id));

        // Both members get the reward for a monster, and a boss's death is announced to the whole world.
        game.Server.Loop.Do(() =>
        {
            var hero = game.Hero("Ash");
            // Lets the monster fall by the hero's hand directly on the server, without a fight, so
            // the outcome doesn't depend on damage or time.
            game.Server.Game.Of<Combat>().Fall(hero, hero.Zone.Monsters.First(monster => monster.Row.EntityID == 1005));
        });
        // Cole did nothing to the monster; the reward comes from being in the hero's party.
        Assert.True(cole.Hear<PACKET_ACK_CHAR_KILL_REWARD>().exp > 0);
        game.Until(() => ConstSocial.GetAllWorldNotifyLog().Count > 0, "the news");
        Assert.Contains("Ash", ConstSocial.GetAllWorldNotifyLog()[0].ToStringMessage(), StringComparison.Ordinal);

        // The hero's log names the monster that killed him.
        var foe = NetObjectMgr.instance.objectCaching.First(static entity => GameUtilCore.IsMyAttackableEntity(entity, true));
        game.Server.Loop.Do(() =>
        {
            var hero = game.Hero("Ash");
            game.Server.Game.Of<Zones>().Die(hero, hero.Zone.Monsters.First(monster => monster.ObjectId == foe._objectId));
        });
        game.Until(() => ConstSocial.GetAllBattleLog().Any(log => log.logType == BATTLELOG_TYPE.DamagedKill), "the log");
        Assert.Contains(foe._objectName, ConstSocial.GetAllBattleLog()[^1].ToMessageString(), StringComparison.Ordinal);
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// After the first click the next entry moves under the pointer, and the second click must not
    /// act on it. This is checked for requests, friends and party members, each time by a count
    /// that may change by one only.
    /// </summary>
    [Fact]
    public void ADoubleClickAffectsOnlyTheFirstRow()
    {
        using var game = new Game();
        game.Enter();
        // ToList creates the companions once. Without it, each pass over the sequence would create
        // new ones. They have no using declaration, so they are disposed at the end of the test.
        var others = new[] { "Bryn", "Cole", "Dora" }.Select(name => new Companion(game, name, 2)).ToList();
        foreach (var other in others)
        {
            Assert.Equal(0, AskForFriendship(other));
            game.Until(() => ConstSocial.GetFriendInfoByCharID(other.Id) != null, "a request");
        }
        // The next request appears in the place of the previous one.
        game.Settle();
        game.Click("AskFriend/box/btn_accept", times: 2);
        game.Settle();
        // Three requests were open. A second click that got through would make two friends.
        Assert.Equal(1, ConstSocial.GetFriendCount());
        // Asks for all three without knowing which one the click accepted, so the request for that
        // one is a repetition and must not disturb the total.
        foreach (var other in others)
            GamePacket.instance.SendReq_AcceptFriend(other.Id, true);
        game.Until(() => ConstSocial.GetFriendCount() == 3, "three friends");
        MsgBox.instance.Dismiss();
        PopupSocialUI.ShowTab(PopupSocialUI.FriendTab);
        game.Settle();
        game.Click("btn_remove", times: 2);
        game.Settle();
        Assert.Equal(2, ConstSocial.GetFriendCount());
        PopupUIMgr.instance.CloseAllPopup();

        GamePacket.instance.SendReq_CreateParty(new() { match_id = 4, access_type = PARTY_ACCESS_TYPE.PARTY_ACCESS_PUBLIC });
        game.Until(ConstParty.IsParty, "a party");
        var join = new PACKET_REQ_JOIN_SEARCH_PARTY { party_id = ConstParty.GetPartyInfo().party_id };
        foreach (var other in others)
            Assert.Equal(0, other.Ask<PACKET_ACK_JOIN_SEARCH_PARTY>(join).result);
        // The hero and three companions make four, so a double click on the button for removal
        // must leave three.
        game.Until(() => ConstParty.GetPartyCount() == 4, "a party of four");
        PopupPartyUI2.Open();
        game.Settle();
        game.Click("btn_kick", times: 2);
        game.Settle();
        Assert.Equal(3, ConstParty.GetPartyCount());
        others.ForEach(static other => other.Dispose());
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// First the sender of an open invitation moves to another party, which makes accepting it
    /// useless; then one of two valid invitations is accepted, which must take the other away.
    /// </summary>
    [Fact]
    public void AnInvitationEndsWhenItsSenderJoinsAnotherParty()
    {
        using var game = new Game();
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 2);
        using var cole = new Companion(game, "Cole", 3);
        Assert.Equal(0, bryn.Ask<PACKET_ACK_INVITE_PARTY>(new PACKET_REQ_INVITE_PARTY { target_char_name = "Ash" }).result);
        cole.Ask<PACKET_ACK_INVITE_PARTY>(new PACKET_REQ_INVITE_PARTY { target_char_name = "Bryn" });
        bryn.Say(new PACKET_REQ_INVITE_REPLY_PARTY { request_char_name = "Cole", agree = true });
        // The tap is only meaningful once Cole's party exists. Without waiting for this packet,
        // the hero might accept while Bryn's invitation still holds.
        cole.Hear<PACKET_ACK_PARTY_INFO>();
        game.Tap("banner_msg/btn_ok");
        game.Settle();
        Assert.False(ConstParty.IsParty());

        // Once he has accepted one of two invitations, the other one disappears.
        using var dora = new Companion(game, "Dora", 2);
        foreach (var other in new[] { cole, dora })
            Assert.Equal(0, other.Ask<PACKET_ACK_INVITE_PARTY>(new PACKET_REQ_INVITE_PARTY { target_char_name = "Ash" }).result);
        game.Tap("banner_msg/btn_ok");
        game.Until(ConstParty.IsParty, "a party");
        game.Settle();
        Assert.True(SceneObject.FindActive("banner_msg/btn_ok") == null);
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// The client's list is out of date when the hero taps a row: the party has ended in the
    /// meantime. The failed attempt to join must remove the row.
    /// </summary>
    [Fact]
    public void APartyThatCannotBeJoinedLeavesTheList()
    {
        using var game = new Game();
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 2);
        bryn.Ask<PACKET_ACK_CREATE_PARTY>(new PACKET_REQ_CREATE_PARTY { party_option = new() { match_id = 1 } });
        PopupPartyUI2.Open();
        game.Tap("btn_select");
        game.Until(() => SceneObject.FindActive("btn_join") != null, "her party", 5);
        // Bryn was the only member, so the party ends here, while its row is still displayed.
        bryn.Ask<PACKET_ACK_LEAVE_PARTY>(new PACKET_REQ_LEAVE_PARTY());
        game.Tap("btn_join");
        game.Until(() => SceneObject.FindActive("btn_join") == null, "an empty list", 5);
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void ANewLoginEndsPartySearches()
    {
        using var game = DungeonTest.Start(20, 24);
        game.SpareLine("A reconnection would withdraw the notice of the ended session that this test causes.");
        // Reports a closed session to the client, waits for the notice and signs in again. The
        // flag for the entered zone is cleared before that, so that it can't stay true from the
        // ended session.
        void SignInAnew()
        {
            ReConnectUIMgr.instance.ZekoSessionEvent(eNetType.SessionClosed);
            game.Until(() => SceneObject.FindActive("btnOK") != null, "the notice");
            Globals.isEnteredZone = false;
            game.Return();
        }
        GamePacket.instance.SendReq_QuickJoinParty(new() { match_id = 2 });
        game.Until(() => ConstParty.IsSeekingParty, "a search for a party");
        SignInAnew();
        Assert.False(ConstParty.IsSeekingParty);
        // The second round shows that a search can be started again after a sign-in has ended the
        // previous one, and that the count is 1 again and not 2.
        for (var i = 0; i < 2; i++)
        {
            GamePacket.instance.SendReq_SearchJoinDungeon(new() { zone_id = 4000, zone_parameter = 1 });
            game.Until(() => ConstDungeon.GetDungeonSearchingCount() == 1, "a search for company");
            SignInAnew();
            Assert.Equal(0, ConstDungeon.GetDungeonSearchingCount());
        }
    }

    /// <summary>
    /// What the leader has typed but not applied stays when a member joins, although the party
    /// changes. Only another option replaces it.
    /// </summary>
    [Fact]
    public void ANewPartyMemberKeepsTheLeadersInput()
    {
        using var game = new Game();
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 2);
        GamePacket.instance.SendReq_CreateParty(new() { match_id = 4, access_type = PARTY_ACCESS_TYPE.PARTY_ACCESS_PUBLIC });
        game.Until(ConstParty.IsParty, "a party");
        PopupPartyUI2.Open(ePartyPopupOpenMode.PartySetting);
        game.Settle(0.5);
        // Single fails unless exactly one settings page is active, so the text is surely typed
        // into the visible one.
        var power = SceneObject.FindAll<TabPartySetting>().Single(static page => page.Owner.ActiveInHierarchy).input_power;
        power.Text = "500";
        GamePacket.instance.SendReq_InviteParty("Bryn");
        bryn.Hear<PACKET_ACK_INVITE_PARTY>();
        bryn.Say(new PACKET_REQ_INVITE_REPLY_PARTY { request_char_name = "Ash", agree = true });
        game.Until(() => ConstParty.GetPartyCount() == 2, "a party of two");
        // Gives the window time to redraw for the new member; checked at once, the text could be
        // unchanged merely because nothing was drawn yet.
        game.Settle(0.5);
        Assert.Equal("500", power.Text);
        GamePacket.instance.SendReq_ChangePartyOption(new() { match_id = 4, require_power = 7 });
        game.Until(() => power.Text == "7", "what holds now", 5);
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// With 60 people on the server, others can fill the party; the hero's arrival in the zone
    /// shows that the search succeeded.
    /// </summary>
    [Fact]
    public void APartyOfOneCanSearchForMembers()
    {
        using var game = DungeonTest.Start(20, 24, people: 60);
        GamePacket.instance.SendReq_CreateParty(new() { match_id = 4 });
        game.Until(ConstParty.IsParty, "a party of one");
        GamePacket.instance.SendReq_SearchJoinDungeon(new() { zone_id = 4000, zone_parameter = 1 });
        game.Arrive(4000, "the raid");
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void APartyFoundForADungeonEntersIt()
    {
        // Free keeps its default in this record, so a bot may lead and start the dungeon. The next
        // test sets it to 2, and the lead goes to the hero.
        using var game = DungeonTest.Start(18, 24, static hero => hero.Dungeons.Add(1000, new DungeonRecord { Cleared = [1] }), people: 60);
        GamePacket.instance.SendReq_QuickJoinParty(new() { match_id = 11 });
        game.Until(() => SceneObject.FindActive("banner_msg/btn_ok") != null && ConstParty.GetPartyCount() > 1, "their leader's call", 60);
        game.Settle(0.6);
        game.Tap("banner_msg/btn_ok");
        game.Arrive(1000, "all of them inside", 20);
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>His free entries are used up, so a bot doesn't start the dungeon for him.</summary>
    [Fact]
    public void ABotLetsThePlayerLeadWhenTheDungeonCostsHim()
    {
        // Constants, because the static lambda below can't capture local variables.
        const int vault = 1000,
            vaultPurpose = 11;
        using var game = DungeonTest.Start(
            18,
            24,
            static hero => hero.Dungeons.Add(vault, new DungeonRecord { Cleared = [1], Free = 2 }),
            people: 60
        );
        GamePacket.instance.SendReq_QuickJoinParty(new() { match_id = vaultPurpose });
        game.Until(() => ConstParty.IsMyPartyLeader(GetMyCharInfo()._charId), "the lead", 60);

        // After he has changed the party and left it, other players find the usual one again.
        GamePacket.instance.SendReq_ChangePartyOption(new() { match_id = 4, access_type = PARTY_ACCESS_TYPE.PARTY_ACCESS_PRIVATE });
        // Sent right after the change without a wait; the order counts, since he can change the
        // option only while he is in the party.
        GamePacket.instance.SendReq_LeaveParty();
        game.Until(
            () => game.Server.Loop.Ask(() => game.Server.Game.Of<Parties>().All.Exists(party => party.Option.match_id == vaultPurpose)),
            "a party for the vault",
            20
        );
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void ActivePartySearchesAreShown()
    {
        using var game = DungeonTest.Start(20, 24);
        var raid = (Zone: 4000, Difficulty: 1);
        void Search() => GamePacket.instance.SendReq_SearchJoinDungeon(new() { zone_id = raid.Zone, zone_parameter = raid.Difficulty });
        // Waits a moment, then compares the client's two kinds of search as one pair, so a failure
        // shows both values. The server must agree on whether the hero seeks a party.
        void Settle(bool seeks, int searches)
        {
            game.Settle(0.5);
            Assert.Equal((seeks, searches), (ConstParty.IsSeekingParty, ConstDungeon.GetDungeonSearchingCount()));
            Assert.Equal(seeks, game.Server.Loop.Ask(() => game.Hero().Seeks != null));
        }
        // The two searches don't exclude each other equally. A search for a party may join a
        // running one for a dungeon, giving (true, 1), and stopping the latter leaves (true, 0).
        // But a new search for a dungeon ends the one for a party, giving (false, 1).
        Search();
        Settle(false, 1);
        GamePacket.instance.SendReq_QuickJoinParty(new() { match_id = 2 });
        Settle(true, 1);
        GamePacket.instance.SendReq_StopSearchJoinDungeon(raid.Zone, raid.Difficulty);
        Settle(true, 0);
        Search();
        Settle(false, 1);
    }
}
