/*
 * Plays the client against a server full of bots, whose number is set by options.People, and
 * compares what the client shows with what the server holds. On the client, a bot is a BasePlayer
 * in the object cache; on the server, it is a Person among the Players of a zone, and is reached
 * through Loop.Ask or Loop.Do. Bots act in their own time, so the tests mostly wait with
 * game.Until for a condition, whose text says what is awaited. Several tests first put heroes,
 * bots or monsters into a chosen state on the server, to make a rare meeting happen at once. The
 * last one opens two games in turn on one home directory.
 */
using System.Numerics;
using Vandor.GameData;
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

/// <summary>Tests of the bots, as a player meets them.</summary>
public class PeopleTest
{
    /// <summary>
    /// Searches the cache anew at each use, so two uses in a row can give different players. The
    /// hero of this client is left out.
    /// </summary>
    static IEnumerable<BasePlayer> Others =>
        NetObjectMgr.instance.objectCaching.Where(entity => entity.Is(out BasePlayer other) && !other._isMyAvatar).OfType<BasePlayer>();

    [Fact]
    public void BotsAnswerBecomeFriendsAndJoinParties()
    {
        using var game = new Game(options => options.People = 60);
        game.Enter();
        game.Until(() => Others.Count() >= 20, "neighbours");
        // Remembers where everybody stood. In the check below, a player who came later has no
        // entry and is compared with his own position, which gives a distance of 0 and doesn't
        // count as movement.
        var places = Others.ToDictionary(other => other._charId, other => other.Pos);
        game.Until(
            () => Others.Count(other => Vector3.Distance(places.GetValueOrDefault(other._charId, other.Pos), other.Pos) > 3) > 5,
            "people about their day",
            60
        );

        // A bot who is called by name answers in the hero's language, accepts his friendship and joins his party.
        var neighbour = game.Server.Loop.Ask(() =>
            game.Hero("Ash").Zone!.Players.OfType<Person>().First(person => person is { Row.Level: < 8, Row.Trade: Trade.Stroller })
        );
        using var bryn = new Companion(game, "Bryn", 2);
        // Whispers to the bot as Bryn, then reads her chat packets until a personal message from
        // this bot arrives. Other chat heard meanwhile is dropped.
        string AnswerTo(string words)
        {
            bryn.Say(
                new PACKET_REQ_CHAT
                {
                    message_type = MESSAGE_TYPE.MESSAGE_PERSONAL,
                    message = words,
                    target_char_id = neighbour.Self.Id,
                }
            );
            while (true)
                if (
                    bryn.Hear<PACKET_NTF_CHAT>()
                        is { message_type: MESSAGE_TYPE.MESSAGE_PERSONAL, char_basic_info.char_id: var who, message: var answer }
                    && who == neighbour.Self.Id
                )
                    return answer;
        }
        // The elements are evaluated in order, and each call waits for its answer, so this is a
        // conversation of five turns. The bot must not repeat himself in it.
        string[] answers = [AnswerTo("Hello"), AnswerTo("Really?"), AnswerTo("And now?"), AnswerTo("Well."), AnswerTo("Well!")];
        Assert.Contains(neighbour.Row.Answers[0].English, answers);
        Assert.Equal(answers.Length, answers.Distinct().Count());
        const int dance = 108;
        bryn.Say(new PACKET_REQ_COMMON_ACTION { common_action_id = dance });
        // Discards other actions until the dance is heard.
        while (bryn.Hear<PACKET_NTF_COMMON_ACTION>().common_action_id != dance) { }
        // From here on, the client's own hero acts instead of Bryn. A party count of 2 means him
        // and the bot.
        GamePacket.instance.SendReq_AskFriend(neighbour.Self.Id);
        GamePacket.instance.SendReq_InviteParty(neighbour.Self.Name);
        game.Until(
            () => GetMyCharInfo().IsMyFriendCharId(neighbour.Self.Id) && ConstParty.GetPartyCount() == 2,
            "a friend in the party",
            60
        );
        GamePacket.instance.SendReq_Chat(MESSAGE_TYPE.MESSAGE_PARTY, "Shall we hunt?", 0);
        game.Until(
            () => ConstSocial._chatDic[MESSAGE_TYPE.MESSAGE_PARTY].Exists(line => line.charID == neighbour.Self.Id),
            "his answer to the party",
            20
        );

        // The popup with another hero's equipment opens in front of the list from which it was opened.
        PopupSocialUI.ShowTab(PopupSocialUI.AddTab);
        GamePacket.instance.SendReq_ReferenceChar(neighbour.Self.Id);
        game.Until(() => SceneObject.FindActive("PopupCharReference") != null, "how he looks");
        game.Settle();
        game.Click("PopupCharReference/popup/frame/Menu/btn_whisper");
        // The button must hand the bot's id on to the chat, so that the next whisper would go to
        // him.
        Assert.Equal(neighbour.Self.Id, ChatBoard.instance._whisperTargetCharId);
        PopupUIMgr.instance.CloseAllPopup();

        // The party is advertised to everybody, and a bot joins it. After the hero has left, his name has its usual colour again.
        GamePacket.instance.SendReq_PromoteParty();
        GamePacket.instance.SendReq_Chat(MESSAGE_TYPE.MESSAGE_PROMOTE, "1.1.0", 0);
        // The party had two members, so a count above 2 means that somebody joined through the
        // advert.
        game.Until(() => ConstParty.GetPartyCount() > 2, "somebody who has read the advert", 60);
        // Keeps the label itself, so that the same one is read before and after leaving. Its text
        // includes the colour, which is why comparing the texts is enough.
        var plate = ((EntityHUD)GetCurrentPlayer()._nameHUD).txt_name;
        var inParty = plate.Text;
        GamePacket.instance.SendReq_LeaveParty();
        game.Until(() => !ConstParty.IsParty(), "alone again");
        Assert.NotEqual(inParty, plate.Text);
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>The client never shows a hero walking, so the feet of a slower bot would slide.</summary>
    [Fact]
    public void BotsMoveAtRunningSpeed()
    {
        using var game = new Game(options => options.People = 60);
        game.Enter();
        // The hero's own speed is the measure. The set holds object ids, so a bot that is seen on
        // many looks counts once towards the twelve.
        var (running, seen) = (GetCurrentPlayer().GetStatValue(STAT_TYPE.MoveSpeed), new HashSet<long>());
        // The condition also does the checking: each look tests the speed of the bots moving at
        // that moment, and a wrong speed ends the test at once.
        game.Until(
            () =>
            {
                foreach (var bot in Others.Where(static other => other.IsState_Move()))
                {
                    Assert.InRange(bot.MyPlayerController.MyNavAgentController.GetNavMoveSpeedValue, running, running * 3);
                    seen.Add(bot._objectId);
                }
                return seen.Count >= 12;
            },
            "a dozen bots on their way"
        );
    }

    [Fact]
    public void BotsGatherInDifferentPlaces()
    {
        using var game = new Game(options => options.People = 60);
        game.SpareLine("During a disconnect, the client can't hear that a bot has walked on.");
        game.Enter();
        // These are sums over all 40 looks, not numbers of different bots: one who kneels during
        // ten looks adds ten to kneel.
        var (crowded, kneel, gone) = (0, 0, 0);
        for (var look = 0; look < 40; look++)
        {
            game.Settle(4);
            // ToList takes a snapshot, so that the cache itself isn't being enumerated while the
            // server is asked about each bot.
            foreach (var one in Others.Where(static other => other.IsState_Gather()).ToList())
            {
                kneel++;
                // Finds the server's player for the same object id. If there is none, the pattern
                // fails and the bot isn't counted as gone.
                if (
                    game.Server.Loop.Ask(() => game.Hero().Zone!.Players.Find(player => player.ObjectId == one._objectId)) is { } there
                    && Vector3.Distance(there.Position, one.Pos) > 3
                )
                    gone++;
            }
            crowded += game.Server.Loop.Ask(() =>
            {
                var resting = game.Hero().Zone!.Players.OfType<Person>().Where(person => !person.Walking).ToList();
                // Counts gatherers, not pairs: two of them 0.4 apart add 2, and a gatherer beside
                // another resting bot adds 1. Bots who are walking past are left out on both
                // sides.
                return resting.Count(one =>
                    one.Row.Trade == Trade.Gatherer
                    && resting.Exists(other => other != one && Vector3.Distance(one.Position, other.Position) < 0.5f)
                );
            });
        }
        Assert.Equal(0, crowded);
        // A bot who has walked on must not be shown kneeling any longer.
        Assert.InRange(gone, 0, kneel / 2);
    }

    [Fact]
    public void ABossIgnoresBotsUntilTheyComeWithAPlayerAndStaysDeadWhileNobodyPlays()
    {
        using var game = new Game(options => options.People = 60);
        game.Enter();
        var (hero, server) = (game.Hero(), game.Server);
        // The zone is kept as well, because it has to be watched later, after the hero has left
        // it.
        var (zone, boss, bot) = server.Loop.Ask(() =>
            (
                hero.Zone!,
                hero.Zone!.Monsters.First(static monster => monster is { Dead: false, Row: { MonsterGradeType: 4, IsHostile: 1 } }),
                hero.Zone!.Players.OfType<Person>().First(static person => person is { Row.Level: < 8, Row.Trade: Trade.Stroller })
            )
        );
        // Puts the bot 2 units from the boss and restores his health before each look, so that
        // neither distance nor death explains a missing target. The answer shows how the boss
        // reacted to earlier calls, which is why the callers leave time between them.
        bool IsNoticed() =>
            server.Loop.Ask(() =>
            {
                (bot.Position, bot.Health) = (boss.Position + new Vector3(2, 0, 0), bot.MaxHealth);
                return boss.Target == bot;
            });
        for (var look = 0; look < 20; look++)
        {
            Assert.False(IsNoticed());
            game.Settle(0.2);
        }
        GamePacket.instance.SendReq_InviteParty(bot.Self.Name);
        // The same check serves as the condition, so the bot is put back beside the boss while the
        // invitation is being answered. What has changed since the loop above is his party.
        game.Until(IsNoticed, "the boss going for a bot in a player's party", 60);

        // Health has to be 0 before Fall is told of the death. The value returned is there because
        // Ask needs one.
        server.Loop.Ask(() =>
        {
            boss.Health = 0;
            server.Game.Of<Combat>().Fall(bot, boss);
            return true;
        });
        // Leaves the world but keeps the server running. The wait that follows makes sure that the
        // zone is without a watcher before the hero returns; otherwise the boss wouldn't have been
        // left alone at all.
        Scenes.Load("LoginScene");
        game.Until(() => server.Loop.Ask(() => !zone.IsWatched), "his leaving");
        game.Return();
        Assert.True(server.Loop.Ask(() => boss.Dead));
    }

    [Fact]
    public void BotsInviteHeroesToPartiesAndGuilds()
    {
        using var game = new Game(options =>
        {
            options.People = 60;
            // Changes each hero as he is created. Later tests use the same hook to let him begin
            // in a chosen zone and place.
            options.Born = hero => hero.Level = 6;
        });
        game.Enter();
        // The text is "1" while two invitations wait, so the one on display isn't included in the
        // number.
        game.Until(() => Game.Text("banner_msg/count/txt_count") == "1", "two invitations at once", 120);
        // The order matters: the first tap refuses the party, and the second accepts the guild,
        // which comes forward then. The assertions below would fail if the two arrived the other
        // way round.
        game.Tap("banner_msg/btn_cancel");
        game.Tap("banner_msg/btn_ok");
        // The hero is a member himself, so more than one entry means that he has joined others.
        game.Until(() => GetMyCharInfo()._guildInfo.guild_member_info_list.Count > 1, "a guild");
        Assert.False(ConstParty.IsParty());
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>A potion gives him half of his health. If he drank one whenever he could, nobody could earn the bounty.</summary>
    [Fact]
    public void AWantedBotDrinksSeldomWhileAPlayerFightsHim()
    {
        const int potion = 20011;
        using var game = new Game(options =>
        {
            options.People = 200;
            options.Born = static hero => (hero.Level, hero.Zone, hero.X, hero.Y, hero.Z) = (14, 20, 346, 22, 250);
        });
        game.Enter();
        var (hero, server) = (game.Hero(), game.Server);
        // The fight lasts 25 seconds, and the wait below allows 30, so it ends through the
        // condition and not through the limit.
        var until = Clock.Time + 25;
        // A weaker one could fall in between.
        var outlaw = server.Loop.Ask(() => hero.Zone.Players.OfType<Person>().Where(PeopleFights.IsOutlaw).MaxBy(one => one.MaxHealth)!);
        server.Loop.Ask(() => hero.Character.PkMode = PK_MODE_TYPE.PK_MODE_LAWFUL);
        // Each look renews the fight. The hero is healed, the outlaw is set back to a quarter of
        // his health, which gives him a reason to drink, and the entry in Attackers is refreshed
        // so that the fight counts as recent.
        game.Until(
            () =>
                server.Loop.Ask(() =>
                {
                    (hero.Health, outlaw.Health) = (hero.MaxHealth, outlaw.MaxHealth / 4);
                    // Goal is set together with Position, or the hero would still have an older
                    // place to walk to.
                    hero.Position = hero.Goal = outlaw.Position + new Vector3(1, 0, 0);
                    outlaw.Recent.Attackers[hero.Character.Id] = Clock.Time;
                    return Clock.Time > until;
                }),
            "a long fight",
            30
        );
        // An exact amount, so drinking more often and not drinking at all would both show.
        Assert.Equal(98, outlaw.Self.Items.Find(static item => item.Item == potion).Amount);
    }

    [Fact]
    public void BountyHuntersAttackAWantedPlayer()
    {
        using var game = new Game(options =>
        {
            options.People = 200;
            // Negative PkPoints and a bounty make the hero a wanted man from the start, without a
            // crime having to be played.
            options.Born = static hero =>
                (hero.Level, hero.Zone, hero.X, hero.Y, hero.Z, hero.PkPoints, hero.Bounty) = (20, 20, 346, 22, 250, -100, 10);
        });
        game.Enter();
        var hero = game.Hero();
        // The hero does nothing himself. How soon a hunter comes is up to the bots, hence the far
        // longer limit than elsewhere.
        game.Until(() => game.Server.Loop.Ask(() => hero.Recent.Attackers.Count > 0), "a hunter", 1800);
    }

    [Fact]
    public void TheBountyIsPaidIfAMonsterIsQuicker()
    {
        const int slam = 5024,
            mark = 50013,
            coins = 7;
        using var game = new Game(options =>
        {
            options.People = 200;
            options.Born = static hero => (hero.Level, hero.Zone, hero.X, hero.Y, hero.Z) = (14, 20, 346, 22, 250);
        });
        game.Enter();
        var (hero, server) = (game.Hero(), game.Server.Game);
        // Everything happens within one Ask, so the price, the blow and the payment are read in a
        // single turn of the loop.
        var (price, paid) = game.Server.Loop.Ask(() =>
        {
            var outlaw = hero.Zone.Players.OfType<Person>().First(PeopleFights.IsOutlaw);
            var monster = hero.Zone.Monsters.First(static one => one is { Dead: false, Row.PlayerTargetPKType: 0 });
            // Read while the outlaw is alive, because his death may change it.
            var bounty = outlaw.Self.Bounty;
            // Records the hero as an attacker, which gives him a claim although the monster
            // strikes the last blow.
            outlaw.Recent.Attackers[hero.Character.Id] = Clock.Time;
            (outlaw.Position, outlaw.Health) = (monster.Position, 1);
            // One blow might not kill, even at 1 point of health. Up to 50 are tried, and the loop
            // stops at his death.
            for (var i = 0; i < 50 && !outlaw.Dead; i++)
                server.Of<Feats>().Land(hero.Zone, monster, slam, mark, monster.Position, 3);
            return (bounty, server.Of<Belongings>().AmountOf(hero.Character, coins));
        });
        // Comparing pairs also demands a price above 0. Otherwise an outlaw without a bounty would
        // pass, with 0 promised and 0 paid.
        Assert.Equal((true, price), (price > 0, paid));
    }

    /// <summary>Bots change their names now and then, and usually have the old ones again after a restart.</summary>
    [Fact]
    public void FriendsAndGuildMembersKeepTheirNames()
    {
        var home = Directory.CreateTempSubdirectory("vandor-names");
        // Both lists are declared outside the games, because the second game is compared with what
        // the first one left. Of the bots, it uses just the ids.
        List<Person> known;
        List<string> names;
        using (var game = new Game(static options => options.People = 60, home: home.FullName))
        {
            game.Enter();
            GuildTest.Found(game, "Embers");
            var (guilds, gear) = (game.Server.Game.Of<Guilds>(), game.Server.Game.Of<PeopleGear>());
            // Bots with a guild in their row are left out, since one of the two has to join the
            // hero's guild. False sorts before true, so strollers come first, and known[0], who is
            // asked for friendship, is one if there is any.
            known = game.Server.Loop.Ask(() =>
                game
                    .Server.Game.Of<People>()
                    .All.Where(static bot => bot is { Character: not null, Row: { Trade: not Trade.Grump, Guild: "" } })
                    .OrderBy(static bot => bot.Row.Trade != Trade.Stroller)
                    .Take(2)
                    .ToList()
            );
            void Rename() => game.Server.Loop.Do(() => known.ForEach(gear.TakeAnotherName));
            // Proves that a rename works on these bots while they have no tie to the hero. Without
            // this, the unchanged names after the second rename would show nothing.
            Rename();
            names = known.ConvertAll(static bot => bot.Self.Name);
            Assert.All(known, static bot => Assert.NotEqual(bot.Row.Name, bot.Self.Name));
            GamePacket.instance.SendReq_AskFriend(known[0].Self.Id);
            game.Until(() => GetMyCharInfo().IsMyFriendCharId(known[0].Self.Id), "a friend", 20);
            // One bot is now a friend and the other a guild member, so the second rename tests
            // both ties at once.
            game.Server.Loop.Do(() => guilds.Admit(guilds.GuildOf(game.Hero("Ash")), known[1].Self, GUILD_JOIN_TYPE.GUILD_JOIN_INVITE));
            Rename();
            Assert.Equal(names, known.ConvertAll(static bot => bot.Self.Name));
            // Has to run before the block ends, as the second game reads the names from the shared
            // home directory.
            game.Server.Loop.Do(game.Server.Game.Of<People>().KeepPeople);
        }
        // Looks the bots up by id among the new server's Selves, as the Person objects in the list
        // belong to the game that has ended.
        using (var game = new Game(static options => options.People = 60, home: home.FullName))
            Assert.Equal(
                names,
                game.Server.Loop.Ask(() => known.ConvertAll(bot => game.Server.Game.Of<People>().Selves[bot.Self.Id].Name))
            );
        // Both games have been disposed by now, so neither still uses the directory.
        home.Delete(recursive: true);
    }
}
