/*
 * Plays guild life with bots against a local server: joining, leadership, raids and wars. Each
 * test starts its own Game, acts through the client's packets and windows or through a Companion
 * as a second player, and then waits with Until for what the server or its bots do. Server state
 * is mostly read and changed through Server.Loop. Time passes by moving the static
 * GameServer.Ahead forward or by GuildWarTest.Hurry, which is given the war state to reach.
 * EnterWar is the shared way into a war and needs a hero whose guild may apply.
 */
using Vandor.LocalServer;
using static Vandor.Play.Tests.GuildTest;

namespace Vandor.Play.Tests;

/// <summary>Tests of the guilds of bots, and of the choice of a new guild master when the old one stays away.</summary>
public class GuildFolkTest
{
    /// <summary>
    /// Bryn becomes elder and Cole stays a plain member. Only Cole remains online, so he is the one
    /// who must inherit.
    /// </summary>
    [Fact]
    public void AnAbsentGuildMasterIsReplaced()
    {
        using var game = new Game();
        game.Enter();
        Found(game, "Embers");
        Companion Joins(string name, int hero)
        {
            // The packet that confirms the joining is awaited before returning, so the caller can
            // rely on the membership, for example to promote the friend.
            var friend = new Companion(game, name, hero);
            friend.Say(new PACKET_REQ_JOIN_REQUEST_GUILD { guild_id = GetMyCharInfo()._guildInfo.guild_basic_info.guild_id });
            friend.Hear<PACKET_ACK_JOIN_GUILD>();
            return friend;
        }
        using var bryn = Joins("Bryn", 2);
        GamePacket.instance.SendReq_ChangeGuildMemberGrade(bryn.Id, GUILD_MEMBER_GRADE_TYPE.GUILD_MEMBER_GRADE_ELDER);
        using var cole = Joins("Cole", 3);
        // Single also demands that the server has exactly one guild, which holds because this game
        // is started without bots.
        long Master() => game.Server.Loop.Ask(() => game.Server.Accounts.Guilds.Single().guild_basic_info.guild_master_char_id);
        // The guild's elder stays away as well, so a lower member follows the master.
        bryn.Dispose();
        // The id is taken while the hero is still logged in, because the later checks run after he
        // has left.
        var ash = GetMyCharInfo()._charId;
        ReConnectUIMgr.instance.LoginSceneChange();
        // Three players were online, so a count of one means that both the master and the elder
        // are gone and only Cole is left. The clock must not move before that.
        game.Until(() => game.Server.Loop.Ask(() => game.Server.Game.PlayerCount) == 1, "two who have gone");
        // Ahead counts seconds, and 86400 make a day. After 29 days the master keeps his office,
        // and the next step brings the absence to 31 days.
        GameServer.Ahead += 29 * 86400;
        game.Settle(2);
        Assert.Equal(ash, Master());
        GameServer.Ahead += 2 * 86400;
        game.Settle(2);
        // The master isn't replaced by the date alone: the clock may be wrong, or the server was off and he couldn't log in.
        Assert.Equal(ash, Master());
        // Now the server also gets running time while the master is away. Only after this does one
        // more day bring the change.
        RulesTest.LetRun(game, 2);
        RulesTest.LetRun(game, 25);
        GameServer.Ahead += 86400;
        game.Until(() => Master() == cole.Id, "another master", 10);
        // Cole is still connected, so a further day must not pass the office on again.
        GameServer.Ahead += 86400;
        game.Settle(2);
        Assert.Equal(cole.Id, Master());
    }

    /// <summary>
    /// Follows one hero from a refused request to membership, and then his guild through a whole
    /// war.
    /// </summary>
    [Fact]
    public void BotGuildsAcceptSomeHeroes()
    {
        using var game = new Game(options => options.People = 60);
        using var bryn = new Companion(game, "Bryn", 2);
        var guilds = game.Server.Loop.Ask(() =>
            game.Server.Accounts.Guilds.ToDictionary(guild => guild.guild_basic_info.guild_name, guild => guild.guild_basic_info.guild_id)
        );
        Assert.Equal(5, guilds.Count);
        // A hero can meet every guild's terms.
        Assert.All(game.Server.Accounts.Guilds, static guild => Assert.InRange(guild.guild_join_requirement_info.min_level, 1, 20));
        // Sends a request to join and returns the result code of the answer: zero if the request
        // is taken, anything else if it is refused.
        int Ask(string guild) =>
            bryn.Ask<PACKET_ACK_JOIN_REQUEST_GUILD>(new PACKET_REQ_JOIN_REQUEST_GUILD { guild_id = guilds[guild] }).result;
        Assert.NotEqual(0, Ask("Oldoak"));
        Assert.NotEqual(0, Ask("Highmark"));
        Assert.Equal(0, Ask("Lakeside"));
        // A taken request isn't membership yet. The guild's consent comes as a packet of its own,
        // for which the clock is put 31 seconds ahead.
        GameServer.Ahead += 31;
        var joined = bryn.Hear<PACKET_ACK_JOIN_GUILD>().guild_info;
        Assert.Equal("Lakeside", joined.guild_basic_info.guild_name);

        // All guilds take part in the war, and it is decided even if no hero enters it. Members of the winners get the bonus.
        List<GUILD_WARFARE_INFO> Wars() =>
            game.Server.Loop.Ask(() => game.Server.Accounts.Guilds.ConvertAll(guild => guild.guild_warfare_info));
        GuildWarTest.Hurry(game, war => war.guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_APPLICATION);
        // Nobody in the test applies for these guilds, so the applications must come from the bots
        // themselves.
        game.Until(
            () =>
                Wars()
                    .TrueForAll(war => war.guild_warfare_application_type == GUILD_WARFARE_APPLICATION_TYPE.GUILD_WARFARE_APPLICATION_TRUE),
            "five guilds that want to fight"
        );
        // If a hero took part before the server was restarted, his points decide the match.
        GuildWarTest.Hurry(game, war => war.guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_PLAY);
        var fought = game.Server.Loop.Ask(() =>
        {
            // The match object is kept, so its warriors can still be examined after the war has
            // moved on to the rewards.
            var match = game.Server.Accounts.Realm.GuildWar.Matches[0];
            match.Sides[0].Warriors.Add(new() { Id = bryn.Id, Score = 1 });
            return match;
        });
        GuildWarTest.Hurry(game, war => war.guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_REWARD_PROCESSING);
        Assert.Contains(Wars(), war => war.lose_count > 0);
        // The one warrior is the entry added above. Single fails if the server adds others to this
        // match or drops that entry.
        Assert.Single(fought.Sides.SelectMany(side => side.Warriors));
        // ConvertAll keeps the order of the guilds, so an index found in the guild list also fits
        // the list of wars.
        var won = Wars()[game.Server.Accounts.Guilds.FindIndex(guild => guild.guild_basic_info.guild_name == "Lakeside")].win_count > 0;
        // Lakeside may win or lose. The test accepts both, as long as Bryn has a buff exactly when
        // her guild has won.
        Assert.Equal(won, game.Server.Loop.Ask(() => game.Hero("Bryn").Character.Buffs.Count > 0));
    }

    /// <summary>A bot leads the guild while its master stays away. It must not spend the members' gold on a war.</summary>
    [Fact]
    public void ABotLeadingForTheMasterSpendsNothing()
    {
        using var game = new Game(options => options.People = 60);
        using var bryn = new Companion(game, "Bryn", 2);
        // Bryn's character is fetched while she is online, since she has to found the guild before
        // she leaves.
        var (guilds, hero) = (game.Server.Game.Of<Guilds>(), game.Hero("Bryn").Character!);
        var (embers, emberwatch) = game.Server.Loop.Ask(() =>
        {
            // The guild receives 50,000 of both currencies, so an empty purse can't be the reason
            // why nothing is spent.
            var guild = guilds.Found("Embers", new() { main_guild_mark_id = 1 }, autoJoin: true, hero);
            (guild.guild_currency_info.guild_gold, guild.guild_currency_info.guild_dark_aether) = (50_000, 50_000);
            // An online bot without a guild is needed: a character that isn't null means that he
            // is in the game.
            var loner = game.Server.Game.Of<People>().All.First(one => one.Character is not null && guilds.GuildOf(one) is null);
            // He must be admitted before he is crowned, because MemberOf looks him up among the
            // guild's members.
            guilds.Admit(guild, loner.Self, GUILD_JOIN_TYPE.GUILD_JOIN_INVITE);
            guilds.Crown(guild, Guilds.MemberOf(guild, loner.Self.Id)!, GUILD_MASTER_DELEGATION_TYPE.GUILD_MASTER_DELEGATION_NOT_JOIN);
            return (guild, game.Server.Accounts.Guilds.Find(static one => one.guild_basic_info.guild_name == "Emberwatch")!);
        });
        // With Bryn gone, the bot is master and no player of the guild is online.
        bryn.Ask<PACKET_ACK_LEAVE_CHAR>(new PACKET_REQ_LEAVE_CHAR());
        bool GoesToWar(GUILD_INFO guild) =>
            guild.guild_warfare_info.guild_warfare_application_type == GUILD_WARFARE_APPLICATION_TYPE.GUILD_WARFARE_APPLICATION_TRUE;
        static bool Builds(GUILD_INFO guild) => guild.guild_building_info_list.Exists(static building => building.build_complete_time > 0);
        GuildWarTest.Hurry(game, static war => war.guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_APPLICATION);
        // Emberwatch is the yardstick. Once its bots have applied and built, the bots have shown
        // that they were active, and Embers' idleness means something.
        game.Until(() => GoesToWar(emberwatch) && Builds(emberwatch), "a guild of theirs that goes to war and builds", 900);
        game.Settle(10);
        Assert.Equal((false, false), (GoesToWar(embers), Builds(embers)));
    }

    /// <summary>
    /// Joins a hero to a bot guild and checks the traces of its members' work, then their raid.
    /// </summary>
    [Fact]
    public void BotsWorkForTheirGuildAndInviteToARaid()
    {
        using var game = new Game(static options => (options.People, options.Born) = (90, static hero => hero.Level = 10));
        game.Enter();
        var guild = game.Server.Loop.Ask(() =>
        {
            var found = game.Server.Accounts.Guilds.Single(static guild => guild.guild_basic_info.guild_name == "Emberwatch");
            // The officers of this guild may be offline on that day, so all other members become elders.
            foreach (var member in found.guild_member_info_list.Skip(1))
                member.grade_type = GUILD_MEMBER_GRADE_TYPE.GUILD_MEMBER_GRADE_ELDER;
            // The guild is given a workshop of level 1, so the test doesn't depend on the bots
            // having built one already.
            found.guild_building_info_list.Add(
                new() { guild_building_type = GUILD_BUILDING_TYPE.GUILD_BUILDING_WORK_SHOP, guild_building_level = 1 }
            );
            return found;
        });
        GamePacket.instance.SendReq_JoinRequestGuild(guild.guild_basic_info.guild_id);
        game.Until(ConstGuild.IsGuild, "a guild");
        game.Until(ConstGuild.IsOpenGuildRaidNow, "a call to a raid", 900);
        // The day is saved, so a restarted server doesn't open a second raid.
        using (var kept = game.AfterRestart())
            Assert.NotEqual(0, kept.Realm.GuildBooks[guild.guild_basic_info.guild_id].CalledToRaidOn);
        // These three checks read the client's copy of the guild, so they also show that the bots'
        // work reaches the hero's screen.
        Assert.Contains(ConstGuild.GetMyGuildInfo().guild_building_info_list, static building => building.build_complete_time > 0);
        Assert.NotEmpty(ConstGuild.GetMyGuildInfo().guild_halidom_info_list);
        Assert.Contains(ConstGuild.GetMyGuildInfo().guild_mission_info_list, static goal => goal.objective_value > 0);

        // The guild's bots wait for the hero to join their raid, and fight beside him.
        var raid = ConstGuild.GetOpenGuildRaidID();
        game.Tap("banner_msg/btn_ok");
        game.Arrive(raid);
        // The test never orders the hero to attack. A monster that is hurt but not dead therefore
        // points to his companions. Monsters killed at one blow don't count, so another one has to
        // be struck.
        game.Until(
            () =>
                game.Server.Loop.Ask(() =>
                    game.Hero().Zone!.Monsters.Exists(static monster => monster.Health < monster.MaxHealth && !monster.Dead)
                ),
            "a foe whom his companions have struck",
            120
        );
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// Leaves the finder for the shop and comes back. The choice must be cleared, but the list must
    /// stay whole and usable.
    /// </summary>
    [Fact]
    public void ReturningToTheGuildFinderKeepsItsList()
    {
        using var game = new Game(static options => (options.People, options.Born) = (60, static hero => hero.Level = 20));
        game.Enter();
        GameUIWndMgr.instance.OpenWindow(eMenuType.Guild, true);
        GuildUIWnd.instance.SetGuildWindow(GuildController.GuildTab.Summary);
        var finder = GuildUIWnd.instance._guildFindController;
        void Choose()
        {
            // Taps an entry of the list and waits until its details are open and the join button
            // can be pressed.
            finder.GetInChildren<GuildFindScrollItem>().Get<Button>().Tap();
            game.Until(() => finder._guildInfoBoard.Owner.Active && finder.btn_join_guild.Interactable, "what it is like");
        }
        game.Until(() => finder.list.itemCount > 1, "guilds");
        // The number is noted before the detour, to show at the end that the list was neither
        // emptied nor filled twice.
        var found = finder.list.itemCount;
        Choose();
        GameUIWndMgr.instance.OpenWindow(eMenuType.Shop, true);
        game.Settle(0.3);
        GameUIWndMgr.instance.CloseWindow();
        game.Until(() => finder.Owner.ActiveInHierarchy, "the finder again");
        // Neither the details nor a usable join button may be left over from the earlier choice.
        Assert.False(finder._guildInfoBoard.Owner.Active || finder.btn_join_guild.Interactable);
        Choose();
        Assert.Equal(found, finder.list.itemCount);
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// The office goes from the hero to a bot, back to the hero, to the bot again when the hero
    /// leaves, and at last to Bryn.
    /// </summary>
    [Fact]
    public void BotsLeadAHerosGuildOnlyWhileHeIsAway()
    {
        using var game = new Game(options => options.People = 60);
        game.Enter();
        Found(game, "Embers");
        // No one is invited here. The second member is a bot who comes of his own accord, hence
        // the long limit.
        game.Until(() => GetMyCharInfo()._guildInfo.guild_member_info_list.Count > 1, "somebody who wants to come in", 900);
        var other = GetMyCharInfo()._guildInfo.guild_member_info_list.Find(member => member.char_id != GetMyCharInfo()._charId).char_id;
        GamePacket.instance.SendReq_ChangeGuildMemberGrade(other, GUILD_MEMBER_GRADE_TYPE.GUILD_MEMBER_GRADE_MASTER);
        game.Until(() => GetMyCharInfo()._guildInfo.guild_basic_info.guild_master_char_id == other, "another master");
        // The hero is online and does nothing, so it is the bot who must hand the office back.
        game.Until(
            () => GetMyCharInfo()._guildInfo.guild_basic_info.guild_master_char_id == GetMyCharInfo()._charId,
            "his office again",
            15
        );

        // When the master leaves, the guild's elder follows him. A bot then gives the guild to a player, even one without a rank.
        using var bryn = new Companion(game, "Bryn", 2);
        bryn.Say(new PACKET_REQ_JOIN_REQUEST_GUILD { guild_id = GetMyCharInfo()._guildInfo.guild_basic_info.guild_id });
        bryn.Hear<PACKET_ACK_JOIN_GUILD>();
        // Bryn has to be a member by now, or the bot would have no player to give the guild to.
        GamePacket.instance.SendReq_LeaveGuild();
        game.Until(() => !ConstGuild.IsGuild(), "a way out");
        var demoted = StringFormatKey(
            "GameMsgNotice_Guild_NewGrade",
            ConstGuild.GetMyGuildGradeNameByGradeType(GUILD_MEMBER_GRADE_TYPE.GUILD_MEMBER_GRADE_ELDER)
        );
        // A hero who has left must not be shown the notice that he is now an elder.
        Assert.NotEqual(demoted, Game.Text("PopupMessage/system_msg/txt_msg"));
        // The guild is looked up by name on the server, since the hero's client no longer has a
        // guild and bot guilds exist beside it.
        long Master() =>
            game.Server.Loop.Ask(() =>
                game
                    .Server.Accounts.Guilds.Single(static guild => guild.guild_basic_info.guild_name == "Embers")
                    .guild_basic_info.guild_master_char_id
            );
        // This is asked right after the leaving, before the bot passes the office on. A longer
        // wait above could miss this moment.
        Assert.Equal(other, Master());
        game.Until(() => Master() == bryn.Id, "a player as master", 15);
    }

    /// <summary>Lets the hero's guild apply for the next war, and takes him to its field when it begins.</summary>
    static void EnterWar(Game game)
    {
        // The order matters: the application is sent in the application state, and the field is
        // entered only once the war is in its play state.
        GuildWarTest.Hurry(game, war => war.guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_APPLICATION);
        GamePacket.instance.SendReq_ApplicationGuildWarfare([], GUILD_WARFARE_APPLICATION_TYPE.GUILD_WARFARE_APPLICATION_TRUE);
        // The guild's officers act only every few seconds.
        game.Settle(10);
        GuildWarTest.Hurry(game, war => war.guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_PLAY);
        ConstGuild.EnterZone(11000);
        game.Arrive(11000, "the field");
    }

    [Fact]
    public void ASingleHeroInAWarIsNotOutnumbered()
    {
        using var game = new Game(options => (options.People, options.Born) = (int.MaxValue, static hero => hero.Level = 20));
        game.Enter();
        // With manual admission, bots who ask to join are not let in by themselves, so the hero
        // remains the only member.
        Found(game, "Embers", GUILD_JOIN_REQUIREMENT_TYPE.GUILD_JOIN_REQUIREMENT_MANUAL);
        EnterWar(game);
        // Gives surplus fighters time to show up. Without this wait, one against one could be seen
        // too early.
        game.Settle(15);
        Assert.Equal((1, 1), (ConstDungeon.mMyTeamMemberList.Count, ConstDungeon.mOtherTeamMemberList.Count));
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>Bots who were offline when the war began join, too, and as many enemies come.</summary>
    [Fact]
    public void MembersJoinTheirHeroInAWar()
    {
        using var game = new Game(static options => (options.People, options.Born) = (int.MaxValue, static hero => hero.Level = 20));
        game.Enter();
        Found(game, "Embers", GUILD_JOIN_REQUIREMENT_TYPE.GUILD_JOIN_REQUIREMENT_MANUAL);
        var (guilds, people) = (game.Server.Game.Of<Guilds>(), game.Server.Game.Of<People>());
        var away = game.Server.Loop.Ask(() =>
        {
            // Picks up to four bots who are offline, have no guild and are at least level 8. A
            // null character is what marks them as offline.
            var fellows = people
                .All.FindAll(one => guilds.GuildOf(one.Self.Id) is null && one is { Character: null, Self.Level: >= 8 })
                .Take(4)
                .ToList();
            foreach (var fellow in fellows)
                guilds.Admit(guilds.GuildOf(game.Hero())!, fellow.Self, GUILD_JOIN_TYPE.GUILD_JOIN_INVITE);
            return fellows;
        });
        // Four fellows and the hero make the five that are awaited below. With fewer bots found,
        // the test stops here with a clear cause.
        Assert.Equal(4, away.Count);
        EnterWar(game);
        game.Until(
            () => (ConstDungeon.mMyTeamMemberList.Count, ConstDungeon.mOtherTeamMemberList.Count) == (5, 5),
            "five against five",
            60
        );

        // The bots go offline again after the war.
        GuildWarTest.Hurry(game, war => war.guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_REWARD_PROCESSING);
        // The hero is back in zone 10 before the test waits for his fellows to go offline.
        game.Arrive(10);
        game.Until(() => game.Server.Loop.Ask(() => away.TrueForAll(static fellow => fellow.Character is null)), "their leaving", 90);
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>Bots spend nearly everything that their bank doesn't protect. The winners still get what the war's window promises.</summary>
    [Fact]
    public void AWarWonAgainstBotsPaysWhatItPromises()
    {
        using var game = new Game(static options => (options.People, options.Born) = (int.MaxValue, static hero => hero.Level = 20));
        game.Enter();
        Found(game, "Embers", GUILD_JOIN_REQUIREMENT_TYPE.GUILD_JOIN_REQUIREMENT_MANUAL);
        EnterWar(game);
        // The old answer is cleared first, so the wait ends only with a fresh one.
        ConstGuild._guildWarConditionInfo = null;
        GamePacket.instance.SendReq_GuildWarfareCondition();
        game.Until(static () => ConstGuild._guildWarConditionInfo != null, "both sides");
        var promised = ConstGuild._guildWarConditionInfo.my_guild_warfare_condition_info.reward_gold;
        // Read after the application and before the end of the war, so the difference is the
        // reward alone.
        var before = ConstGuild.GetGuildGold();
        game.Server.Loop.Do(() =>
        {
            // FightOf gives the match and the hero's own side. It has a value only while his guild
            // has a fight, so this must follow EnterWar. Setting the health of the foe's first
            // building to zero makes the hero's side the winner.
            var (match, side) = game.Server.Game.Of<GuildWars>().FightOf(game.Server.Game.Of<Guilds>().GuildOf(game.Hero()))!.Value;
            match.Foe(side).Buildings[0].Health = 0;
        });
        GuildWarTest.Hurry(game, war => war.guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_REWARD_PROCESSING);
        game.Until(() => ConstGuild.GetGuildGold() > before, "the spoils", 10);
        // The gold must grow by exactly the promised sum. The check that the promise is above zero
        // keeps an empty promise from passing.
        Assert.Equal((true, before + promised), (promised > 0, ConstGuild.GetGuildGold()));
        Assert.Empty(game.Lines.Errors);
    }
}
