/*
 * Plays out logins, departures and deletions against the server of one game and checks what the
 * heroes keep. Except in the test of an unfinished attack, the heroes are played by Companions,
 * clients that exchange packets with the server; another Companion with the same account is the
 * same player on a new client. A test usually prepares state on the server's loop, sends requests,
 * and then checks the answers and the server's own objects. After a change of place a companion
 * says PACKET_REQ_CLIENT_STATE_PLAYABLE, as a client does when it has loaded. In most answers a
 * result of 0 means success.
 */
using Vandor.GameData;

namespace Vandor.Play.Tests;

/// <summary>Tests of heroes who log in from another client, leave a place or a guild, or are deleted. They must keep what is theirs, and
/// leave nothing behind.</summary>
public sealed class LeavingTest
{
    /// <summary>
    /// Treant, Essence and GuildCoin are items. Battle, Ring and Raid are zones that can be given
    /// to Begin. OwnGoal is a key in the missions of a hero, CommonGoal one in those of a guild.
    /// </summary>
    const int Treant = 54001,
        Essence = 30003,
        Battle = 6000,
        Ring = 5000,
        Raid = 4000,
        OwnGoal = 601,
        CommonGoal = 611,
        GuildCoin = 8;

    /// <summary>
    /// Only fetches the feature. Calls on it that change the game belong inside Loop.Do or
    /// Loop.Ask, so that they run on the server's loop.
    /// </summary>
    static T Of<T>(Game game)
        where T : Feature => game.Server.Game.Of<T>();

    /// <summary>
    /// Heroes are born at level 30 with Quest 0. The assignment of a tuple sets both in one
    /// expression.
    /// </summary>
    static Game Grown() => new(options => options.Born = static hero => (hero.Level, hero.Quest) = (30, 0));

    [Fact]
    public void AShapeSurvivesANewLogin()
    {
        using var game = Grown();
        using var bryn = new Companion(game, "Bryn", 2);
        var hero = game.Hero("Bryn");
        // The account's id is kept because the later companions log in with it. Together with the
        // id of the hero they enter the game as Bryn at once.
        var account = hero.Account!.Id;
        game.Server.Loop.Do(() => Of<Belongings>(game).Give(hero, (Treant, 1), (Essence, 5)));
        // The request names one particular item by its serial number, not by its kind, so the item
        // must be looked up after it was given.
        var shape = hero.Character!.Items.Single(item => item.Item == Treant);
        var asks = new PACKET_REQ_CALL_COLLECTION_ITEM { serial_number = shape.Serial, is_call = true };
        Assert.True(bryn.Ask<PACKET_ACK_CALL_COLLECTION_ITEM>(asks).is_call);
        using (var again = new Companion(game, account, bryn.Id))
        {
            var told = again.Hear<PACKET_ACK_CLIENT_STATE_PLAYABLE>();
            Assert.Equal(shape.Serial, told.changeform_item);
            // A range, because time passes between the call and the login.
            Assert.InRange(told.changeform_remain_time, 40, 60);
        }
        // The transformation still ends in time, although the hero has logged in again.
        GameServer.Ahead += 100;
        // At most 60 seconds were left and the clock has jumped by 100, so the field for the shape
        // must not even be set.
        using var late = new Companion(game, account, bryn.Id);
        Assert.False(late.Hear<PACKET_ACK_CLIENT_STATE_PLAYABLE>().changeform_itemSpecified);
    }

    [Fact]
    public void LeavingDuringAnAttackLogsNoError()
    {
        using var game = new Game();
        game.Enter(hero: 3);
        var me = GetCurrentPlayer();
        // Plays the animation directly, so the attack needs no target and no input.
        me.Native_PlayAnim(EntityAnimHash.Skill01, 0, 1);
        // Leave just before the attack lands (at 0.39 of the animation), so that it would land while the title is loading.
        game.Until(() => me.MyAnimator.Current().Time > 0.37, "the blow", 5);
        ReConnectUIMgr.instance.LoginSceneChange();
        // Lets the moment of the blow pass. Without the wait the check for errors would come
        // before the blow could cause any.
        game.Settle(0.5);
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>Starts a run with two heroes as opponents, or as one team.</summary>
    static DungeonRun Begin(Game game, int zone, Player one, Player other = null) =>
        game.Server.Loop.Ask(() =>
        {
            // Everything happens in one call on the loop, so the server doesn't see the run with
            // only one of the two heroes in it. The run uses the first difficulty listed for the
            // zone.
            var tables = game.Server.Game.Tables;
            var begun = Of<Runs>(game)
                .BeginRun(tables.ZoneInstanceTable.TryGetData(zone)!, tables.ZoneInstanceDifficultyTable.TryGetDataListById(zone)![0])!;
            // The last argument is the team. Begin puts the second hero into team 2; a test that
            // wants both in one team leaves him out here and calls EnterRun with 1 itself.
            Of<Runs>(game).EnterRun(begun, one, 1);
            if (other is not null)
                Of<Runs>(game).EnterRun(begun, other, 2);
            return begun;
        });

    /// <summary>Battles and arena matches go on while one of the heroes logs in again from another client.</summary>
    [Theory]
    [InlineData(Battle)]
    [InlineData(Ring)]
    public void ADeadHeroInAContestIsRevivedByANewLogin(int contest)
    {
        using var game = Grown();
        using var cara = new Companion(game, "Cara", 1);
        using var bryn = new Companion(game, "Bryn", 2);
        var (hero, other) = (game.Hero("Bryn"), game.Hero("Cara"));
        var account = hero.Account!.Id;
        var run = Begin(game, contest, hero, other);
        foreach (var one in new[] { bryn, cara })
            one.Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
        // The run reaches this status only after its start, which waits for the clients to report
        // that they have loaded.
        game.Until(() => run.Status == DUNGEON_STATUS.DUNGEON_STATUS_WORK, "the fight");
        game.Server.Loop.Do(() =>
        {
            // Die only kills the hero. On a battlefield the defeat is reported separately, which
            // the test does by hand because no real blow was struck.
            Of<Zones>(game).Die(hero, other);
            if (contest == Battle)
                Of<BattleFields>(game).Beaten(hero, other, run, struckFirst: false);
        });
        // Only the server may revive him here, so his own request is refused.
        Assert.NotEqual(0, bryn.Ask<PACKET_ACK_REVIVE>(new PACKET_REQ_REVIVE { revive_option = REVIVE_OPTION.STAND }).result);
        Assert.True(hero.Dead);
        // No hero is named, so this client stays at the list of heroes until it sends
        // PACKET_REQ_ENTER_CHAR below.
        using var again = new Companion(game, account);
        // The ring match ends while the hero is away, but the battle goes on. This decides where
        // he comes back.
        if (contest == Ring)
            game.Server.Loop.Do(() => Of<Rings>(game).EndRing(run, 2));
        game.Settle(12);
        again.Say(new PACKET_REQ_ENTER_CHAR { char_id = bryn.Id });
        again.Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
        again.Hear<PACKET_ACK_ENTERED_ZONE>();
        game.Settle(2);
        // Looks the hero up again, so that the checks see the player of the new login.
        var now = game.Hero("Bryn");
        // From the battle, which still runs, he returns to zone 6000. The ring match is over, so
        // he is in zone 10.
        Assert.Equal(contest == Battle ? Battle : 10, now.Zone!.Id);
        Assert.InRange(now.Health, now.MaxHealth * 0.9f, now.MaxHealth);
    }

    /// <summary>The contest ends while the hero is at the list of heroes. When he returns he is told how.</summary>
    [Theory]
    [InlineData(0, Merit.Friend)]
    [InlineData(Battle, Merit.BattleField)]
    [InlineData(Ring, Merit.Arena)]
    [InlineData(Rings.DuelZone, Merit.Duel)]
    [InlineData(Raid, Merit.ClearDungeon)]
    public void AchievementsAreCountedForOfflineHeroes(int contest, Merit merit)
    {
        // A contest of 0 stands for no contest at all: there the achievement comes from a
        // friendship.
        using var game = Grown();
        using var cara = new Companion(game, "Cara", 1);
        using var bryn = new Companion(game, "Bryn", 2);
        var (hero, other, counted) = (game.Hero("Bryn"), game.Hero("Cara"), new List<(string, Merit)>());
        var account = hero.Account!.Id;
        // The listener is added before anything can be earned, and keeps repeated entries, so an
        // achievement that is counted twice shows up.
        game.Server.Loop.Do(() => Of<Missions>(game).MeritsHeard.Add((who, what, _, _) => counted.Add((who.Name, what))));
        var run = contest == 0 ? null : Begin(game, contest, hero, other);
        // Bryn must ask while he is still in the game. Cara accepts only after he has left it.
        if (run is null)
            Assert.Equal(0, bryn.Ask<PACKET_ACK_ASK_FRIEND>(new PACKET_REQ_ASK_FRIEND { char_id = cara.Id }).result);
        else
        {
            foreach (var one in new[] { bryn, cara })
                one.Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
            game.Until(() => run.Status == DUNGEON_STATUS.DUNGEON_STATUS_WORK, "the fight");
        }
        // Takes Bryn out of the game before the contest ends or the friendship begins. In the
        // other order he would be present and the test would prove nothing about offline heroes.
        using var away = new Companion(game, account);
        if (run is null)
            cara.Ask<PACKET_ACK_ACCEPT_FRIEND>(new PACKET_REQ_ACCEPT_FRIEND { char_id = bryn.Id, accept = true });
        else if (contest == Battle)
            game.Server.Loop.Do(() => Of<BattleFields>(game).EndBattle(run));
        else if (contest == Raid)
            game.Server.Loop.Do(() => Of<RunEnds>(game).Complete(run, DUNGEON_COMPLETE_TYPE.DUNGEON_QUEST_CLEAR));
        else
            game.Server.Loop.Do(() => Of<Rings>(game).EndRing(run, 1));
        // This form of Single counts only the entries equal to the given pair, so achievements of
        // Cara may be in the list too.
        Assert.Single(counted, ("Bryn", merit));

        // The achievement isn't counted again when the hero returns.
        away.Say(new PACKET_REQ_ENTER_CHAR { char_id = bryn.Id });
        away.Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
        away.Hear<PACKET_ACK_ENTERED_ZONE>();
        game.Settle();
        Assert.Single(counted, ("Bryn", merit));
        // The end of a contest is told exactly once after the return. A new friendship isn't
        // announced in this way.
        Assert.Equal(
            run is null ? 0 : 1,
            away.Listen()
                .Count(static told => told.Record is PACKET_NTF_CHAT { message: var words } && words.Contains("while you were away"))
        );
    }

    /// <summary>A battlefield must not wait for a hero whose client never finishes loading, or does so only during the countdown.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AContestStartsWhileAHeroIsStillLoading(bool comesLate)
    {
        // Only Bryn reports that he has loaded. Cara stays silent, or reports when the countdown
        // is nearly over.
        using var game = Grown();
        using var cara = new Companion(game, "Cara", 1);
        using var bryn = new Companion(game, "Bryn", 2);
        var run = Begin(game, Battle, game.Hero("Bryn"), game.Hero("Cara"));
        bryn.Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
        // The server waits for missing heroes for Runs.ComesWithin; the 2 seconds more are slack
        // for the test.
        game.Until(() => run.IsStarting, "the countdown", Runs.ComesWithin + 2);
        // Leaves about 2 seconds of the countdown. The fight must then begin within 4, whether or
        // not Cara reports now, so her late arrival may not hold it up.
        game.Settle(Runs.Countdown - 2);
        if (comesLate)
            cara.Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
        game.Until(() => run.Status == DUNGEON_STATUS.DUNGEON_STATUS_WORK, "the fight", 4);
    }

    [Fact]
    public void TeleportingOutOfADuelRestoresHealth()
    {
        using var game = Grown();
        using var cara = new Companion(game, "Cara", 1);
        using var bryn = new Companion(game, "Bryn", 2);
        var hero = game.Hero("Bryn");
        var run = Begin(game, Rings.DuelZone, hero, game.Hero("Cara"));
        foreach (var one in new[] { bryn, cara })
            one.Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
        game.Until(() => run.Status == DUNGEON_STATUS.DUNGEON_STATUS_WORK, "the fight");
        // Item 2 pays for the teleport. With a health of 1, the check at the end can't pass unless
        // the health is restored.
        game.Server.Loop.Do(() =>
        {
            Of<Belongings>(game).Give(hero, (2, 1000));
            hero.Health = 1;
        });
        var jump = new PACKET_REQ_TELEPORT_TO_DESTINATION
        {
            zone_id = 10,
            coordinate_info = game.Server.Game.ZoneOf(10).SpawnPoint().ToRecord(),
        };
        Assert.Equal(0, bryn.Ask<PACKET_ACK_TELEPORT_TO_DESTINATION>(jump).result);
        Assert.Equal(10, hero.Zone!.Id);
        Assert.InRange(hero.Health, hero.MaxHealth * 0.9f, hero.MaxHealth);
    }

    [Fact]
    public void ADungeonEnteredFromAHuntingGroundLeadsBackThere()
    {
        const int ground = 210;
        using var game = Grown();
        using var bryn = new Companion(game, "Bryn", 2);
        var hero = game.Hero("Bryn");
        game.Server.Loop.Do(() => Of<Grounds>(game).GoOut(hero, ground));
        bryn.Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
        // Taken after the hero has gone out and before he enters the dungeon, as this is the exact
        // spot to which he must return.
        var place = hero.Position;
        Begin(game, 2001, hero);
        bryn.Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
        game.Settle();
        // The same request is sent twice. The first leads out of the dungeon to the hunting
        // ground, the second from the hunting ground to zone 10.
        foreach (var back in (int[])[ground, 10])
        {
            Assert.Equal(0, bryn.Ask<PACKET_ACK_LEAVE_DUNGEON>(new PACKET_REQ_LEAVE_DUNGEON()).result);
            bryn.Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
            game.Settle();
            Assert.Equal(back, hero.Zone!.Id);
            if (back == ground)
                Assert.Equal(place, hero.Position);
        }
    }

    [Fact]
    public void DeadHeroesGetTheirShareOfAKill()
    {
        const int raid = 4000;
        using var game = Grown();
        using var cara = new Companion(game, "Cara", 1);
        using var bryn = new Companion(game, "Bryn", 2);
        var (hero, other) = (game.Hero("Bryn"), game.Hero("Cara"));
        var run = Begin(game, raid, hero);
        // Team 1 is also the team of the first hero, so the two fight side by side, unlike two
        // heroes given to Begin.
        game.Server.Loop.Do(() => Of<Runs>(game).EnterRun(run, other, 1));
        foreach (var one in new[] { bryn, cara })
            one.Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
        game.Until(() => run.Status == DUNGEON_STATUS.DUNGEON_STATUS_WORK, "the raid");
        // Drops what Bryn has heard so far, so that the reward found at the end is the one for
        // this kill.
        bryn.Forget();
        game.Server.Loop.Do(() =>
        {
            // Both heroes are entered as having hurt the monster, with 10 and 100. Bryn then dies
            // before it falls to Cara, so he is dead when the experience is shared out.
            var foe = run.Zone.Monsters.Find(static monster => !monster.Dead)!;
            (foe.Hurt[hero.Character!.Id], foe.Hurt[other.Character!.Id]) = (10, 100);
            Of<Zones>(game).Die(hero, foe);
            Of<Combat>(game).Fall(other, foe);
        });
        Assert.True(bryn.Hear<PACKET_ACK_CHAR_KILL_REWARD>().exp > 0);
    }

    /// <summary>Two raids run at the same time, and each must report only its own damage.</summary>
    [Fact]
    public void EachRaidReportsOnlyItsOwnDamage()
    {
        const int raid = 4000;
        using var game = Grown();
        using var cara = new Companion(game, "Cara", 1);
        using var bryn = new Companion(game, "Bryn", 2);
        Companion[] both = [cara, bryn];
        // Keeps the order of the companions, so heroes, runs and companions with the same index
        // belong together.
        var heroes = both.Select((_, place) => game.Hero(place == 0 ? "Cara" : "Bryn")).ToArray();
        // Each call begins a run of its own, so the two heroes are alone in two raids of the same
        // zone.
        var runs = heroes.Select(hero => Begin(game, raid, hero)).ToArray();
        foreach (var one in both)
            one.Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
        game.Until(() => runs.All(static run => run.Status == DUNGEON_STATUS.DUNGEON_STATUS_WORK), "both raids");
        foreach (var one in both)
            one.Forget();
        // In each of the 10 seconds both raids get one strike.
        for (var second = 0; second < 10; second++)
        {
            foreach (var hero in heroes)
                game.Server.Loop.Do(() => Of<Runs>(game).Struck(hero, hero, 1, 1));
            game.Settle(1);
        }
        // Reports needn't come for every strike, so 4 are enough. A client that also heard about
        // the other raid could get more than 10.
        foreach (var one in both)
            Assert.InRange(one.Listen().Count(static told => told.Record is PACKET_ACK_TEAM_MEMBER_PROGRESS_INFO), 4, 10);
    }

    /// <summary>The hero prepares to change the channel and is moved into a dungeon meanwhile.</summary>
    [Fact]
    public void ChangingThePlaceCancelsAChannelChange()
    {
        using var game = Grown();
        using var bryn = new Companion(game, "Bryn", 2);
        var hero = game.Hero("Bryn");
        var asks = new PACKET_REQ_CAST_MOVE_INSTANCE { type = CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_CHANNEL, channel_id = 1 };
        // The preparation must be accepted first. Otherwise the refusal below would say nothing
        // about the move in between.
        Assert.Equal(0, bryn.Ask<PACKET_ACK_CAST_MOVE_INSTANCE>(asks).result);
        game.Server.Loop.Do(() =>
        {
            var tables = game.Server.Game.Tables;
            // This form of EnterRun takes the heroes and the rows of the zone and its difficulty,
            // so no run has to be begun before.
            Of<Runs>(game)
                .EnterRun([hero], tables.ZoneInstanceTable.TryGetData(2001)!, tables.ZoneInstanceDifficultyTable.TryGetData(2001, 1)!);
        });
        game.Settle(6);
        // The client tries to finish what it prepared in the old place. The server must refuse,
        // and the hero must still be in his run.
        var ends = new PACKET_REQ_EXECUTE_MOVE_INSTANCE { type = CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_CHANNEL, channel_id = 1 };
        Assert.NotEqual(0, bryn.Ask<PACKET_ACK_EXECUTE_MOVE_INSTANCE>(ends).result);
        Assert.NotNull(hero.Zone!.Run);
    }

    [Fact]
    public void AFlyingHeroCannotPayForATeleport()
    {
        using var game = Grown();
        using var bryn = new Companion(game, "Bryn", 2);
        var hero = game.Hero("Bryn");
        game.Server.Loop.Do(() => Of<Belongings>(game).Give(hero, (2, 100)));
        // Read after the gift and before the request, so any payment would show as a difference.
        var (tolens, there) = (Of<Belongings>(game).AmountOf(hero.Character!, 2), hero.Position.ToRecord());
        // Puts the hero in flight to zone 20, the same zone to which he then asks to teleport.
        game.Server.Loop.Do(() => hero.Character!.FliesTo = 20);
        var asks = new PACKET_REQ_TELEPORT_TO_DESTINATION { zone_id = 20, coordinate_info = there };
        Assert.NotEqual(0, bryn.Ask<PACKET_ACK_TELEPORT_TO_DESTINATION>(asks).result);
        // A refusal must leave no trace: the amount is unchanged and the hero is still in zone 10.
        Assert.Equal((tolens, 10), (Of<Belongings>(game).AmountOf(hero.Character!, 2), hero.Zone!.Id));
    }

    /// <summary>
    /// Lets the companion's hero found a guild and returns the server's own record of it. The name
    /// must be that of the same hero, because he gets the money by name but the request comes from
    /// the companion. Only one guild may exist in the game, or Single throws.
    /// </summary>
    static GUILD_INFO Found(Game game, Companion master, string name)
    {
        game.Server.Loop.Do(() => Of<Belongings>(game).Give(game.Hero(name), (1, 500_000), (2, 5000)));
        // The guild accepts members automatically, so a request to join is answered with
        // PACKET_ACK_JOIN_GUILD and nobody has to approve it.
        var asks = new PACKET_REQ_CREATE_GUILD
        {
            guild_name = "Embers",
            guild_mark_info = new() { main_guild_mark_id = 1 },
            guild_join_requiredment_type = GUILD_JOIN_REQUIREMENT_TYPE.GUILD_JOIN_REQUIREMENT_AUTO,
        };
        Assert.Equal(0, master.Ask<PACKET_ACK_CREATE_GUILD>(asks).result);
        return game.Server.Accounts.Guilds.Single();
    }

    /// <summary>The hero loses his connection in a guild raid, is back in it after a new login, leaves it and joins again.</summary>
    [Fact]
    public void AGuildRaidCanBeJoinedAgain()
    {
        const int raid = 7001;
        using var game = Grown();
        using var cara = new Companion(game, "Cara", 1);
        var guild = Found(game, cara, "Cara");
        using var bryn = new Companion(game, "Bryn", 2);
        var account = game.Hero("Bryn").Account!.Id;
        bryn.Say(new PACKET_REQ_JOIN_REQUEST_GUILD { guild_id = guild.guild_basic_info.guild_id });
        bryn.Hear<PACKET_ACK_JOIN_GUILD>();
        // Cara has to open the raid before anyone can join it.
        var opens = new PACKET_REQ_OPEN_GUILD_RAID { dungeon_option = new() { zone_id = raid } };
        Assert.Equal(0, cara.Ask<PACKET_ACK_OPEN_GUILD_RAID>(opens).result);
        cara.Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
        void Join(Companion companion)
        {
            // Without this, Hear could find the report of an earlier entry and pass although the
            // new one failed.
            companion.Forget();
            companion.Say(new PACKET_REQ_JOIN_GUILD_RAID { zoneid = raid });
            companion.Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
            Assert.Equal(raid, companion.Hear<PACKET_ACK_ENTERED_ZONE>().zone_id);
        }
        Join(bryn);
        // Named with his hero, Bryn goes straight back into the game, and must find himself in the
        // raid without asking to join.
        using var again = new Companion(game, account, bryn.Id);
        Assert.Equal(raid, again.Hear<PACKET_ACK_ENTERED_ZONE>().zone_id);
        Assert.Equal(0, again.Ask<PACKET_ACK_LEAVE_DUNGEON>(new PACKET_REQ_LEAVE_DUNGEON()).result);
        again.Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
        // Waits until he has arrived outside, so that he joins again from there.
        again.Hear<PACKET_ACK_ENTERED_ZONE>();
        Join(again);
        // Leaving marks the member, and joining again must clear the mark. Single also demands
        // that he isn't entered a second time.
        Assert.False(game.Hero("Bryn").Zone!.Run!.Members.Single(member => member.Id == bryn.Id).Left);
    }

    /// <summary>The last member who leaves also gets the rewards that all have earned together.</summary>
    [Theory]
    [InlineData(false, 5)]
    [InlineData(true, 15)]
    public void LeavingAGuildPaysItsUnclaimedRewards(bool isLast, int coins)
    {
        using var game = Grown();
        using var cara = new Companion(game, "Cara", 1);
        var guild = Found(game, cara, "Cara");
        using var bryn = new Companion(game, "Bryn", 2);
        bryn.Say(new PACKET_REQ_JOIN_REQUEST_GUILD { guild_id = guild.guild_basic_info.guild_id });
        bryn.Hear<PACKET_ACK_JOIN_GUILD>();
        // When Cara leaves first, Bryn is the last member.
        if (isLast)
            Assert.Equal(0, cara.Ask<PACKET_ACK_LEAVE_GUILD>(new PACKET_REQ_LEAVE_GUILD()).result);
        var hero = game.Hero("Bryn").Character!;
        // Sets the progress of both goals directly, dated now. The hero's own goal brings 5 coins
        // and the common one 10, so he gets 5 as one of two members, and 5 + 10 = 15 as the last.
        game.Server.Loop.Do(() =>
        {
            hero.Missions[OwnGoal] = new() { Value = 10, Since = GameServer.Stamp };
            Of<GuildBooks>(game).BookOf(guild).Missions[CommonGoal] = new() { Value = 100, Since = GameServer.Stamp };
        });
        Assert.Equal(0, bryn.Ask<PACKET_ACK_LEAVE_GUILD>(new PACKET_REQ_LEAVE_GUILD()).result);
        // The rewards come by mail, perhaps in several letters, so the amounts are added up.
        Assert.Equal(coins, hero.Mail.Where(letter => letter.Item == GuildCoin).Sum(letter => letter.Amount));
    }

    [Fact]
    public void NewGuildMembersSeeTheWeeksPurchases()
    {
        using var game = Grown();
        using var cara = new Companion(game, "Cara", 1);
        var guild = Found(game, cara, "Cara");
        // Picks any goods with a weekly limit; the test doesn't depend on which.
        var goods = game.Server.Game.Tables.GoodsTable.arrayData.First(row => row is { PurchaseLimitPeriod: 2, PurchaseLimitCount: > 0 });
        game.Server.Loop.Do(() =>
        {
            // Enters 3 purchases in the guild's book, and ShowPurchases carries them over to the
            // record that members are sent.
            Of<GuildBooks>(game).BookOf(guild).Purchases[goods.GoodsID] = new() { Count = 3, Last = GameServer.Stamp };
            Of<Shop>(game).ShowPurchases(guild);
        });
        // Moves the clock by 7 days, in seconds, so the purchases belong to a past week before
        // Bryn joins.
        GameServer.Ahead += 7 * 86_400;
        using var bryn = new Companion(game, "Bryn", 2);
        bryn.Say(new PACKET_REQ_JOIN_REQUEST_GUILD { guild_id = guild.guild_basic_info.guild_id });
        // The record last showed 3, so it must be brought up to date when a member joins. The
        // goods are still listed, with a count of 0.
        Assert.Equal(0, bryn.Hear<PACKET_ACK_JOIN_GUILD>().guild_info.guild_goods_purchase_info_list.Single().purchase_count);
    }

    [Fact]
    public void ADeletedHeroIsRemovedFromOtherRecords()
    {
        using var game = Grown();
        using var cara = new Companion(game, "Cara", 1);
        using var bryn = new Companion(game, "Bryn", 2);
        var (hero, friend) = (game.Hero("Bryn").Character!, game.Hero("Cara").Character!);
        var guild = Found(game, cara, "Cara");
        game.Server.Loop.Do(() =>
        {
            // Friendship is stored with both heroes, so deleting one must also change the record
            // of the other.
            friend.Friends[hero.Id] = hero.Friends[friend.Id] = FRIEND_INFO.FRIEND_STATE.FRIEND;
            // The request is entered by hand, since this guild would accept a real one at once and
            // leave nothing in the list.
            guild.guild_join_request_player_info_list.Add(new() { char_basic_info = Characters.BasicsOf(hero) });
        });
        cara.Forget();
        Assert.Equal(0, bryn.Ask<PACKET_ACK_DELETE_CHAR>(new PACKET_REQ_DELETE_CHAR { char_id = bryn.Id }).result);
        // Cara is still online and must be told. Forget above dropped older messages, so this one
        // comes from the deletion.
        var told = cara.Listen().Select(one => one.Record).OfType<PACKET_ACK_FRIEND_INFO>().Last().friend_info;
        Assert.Equal((bryn.Id, FRIEND_INFO.FRIEND_STATE.DELETE), (told.char_id, told.friend_state));
        Assert.Empty(friend.Friends);
        Assert.Empty(guild.guild_join_request_player_info_list);
    }
}
