/*
 * Sends packets to a running server as a player would and checks the answers as well as the
 * server's own data. A test creates a Game, signs in one or more Companions and prepares the state
 * with Give or Loop.Do. Ask then sends a request and returns its answer, Say only sends, and Hear
 * waits for a message of the given type. In the answers a result of 0 means accepted, and any
 * other value refused. The tests of wrong clocks use two separate measures: GameServer.Ahead
 * shifts the date, while Loop.Advance and LetRun add running time.
 */
using System.Numerics;

namespace Vandor.Play.Tests;

/// <summary>Tests of rules that the server must keep, whatever a client requests and whenever. They use packets only, without a
/// client.</summary>
public class RulesTest
{
    /// <summary>
    /// Field is the zone in which heroes stand after signing in here, and Key pays for entries to
    /// Dungeon.
    /// </summary>
    const int Field = 10,
        HuntingGround = 210,
        Dungeon = 2001,
        Key = 25001;

    /// <summary>
    /// The name decides the level: Young has 5 and everyone else 20. Tests choose a name to get a
    /// hero below or above a required level.
    /// </summary>
    static void Born(Character hero) => (hero.Level, hero.Quest) = (hero.Name == "Young" ? 5 : 20, 0);

    static Game Start() => new(options => options.Born = Born);

    /// <summary>
    /// Puts things straight into the hero's bag, in the server's loop so that it doesn't change
    /// while the server works with it. The hero must be signed in, as he is looked up by name
    /// first.
    /// </summary>
    static void Give(Game game, string name, params (int Item, long Amount)[] things)
    {
        var player = game.Hero(name);
        game.Server.Loop.Do(() =>
            game.Server.Game.Of<Belongings>().Give(player, things.Select(thing => new Thing(thing.Item, thing.Amount)))
        );
    }

    /// <summary>
    /// Adds up all stacks of the item, so the amount is right however it is spread, and 0 if there
    /// is none.
    /// </summary>
    static long Held(Player player, int item) => player.Character!.Items.Where(held => held.Item == item).Sum(held => held.Amount);

    // ---- In the world

    /// <summary>Requests sent just before the flight reach the server after the hero has taken off.</summary>
    [Fact]
    public void AFlyingHeroCannotBeTakenElsewhere()
    {
        // The keeper is a type of NPC command here, not an NPC. The other two are zones.
        const int raid = 7001,
            wilds = 20,
            keeper = 3;
        using var game = Start();
        using var bryn = new Companion(game, "Bryn", 2);
        var (hero, commands) = (game.Hero("Bryn"), game.Server.Game.Tables.EntityNpcCommandTable);
        // Gold for the guild and for the flight. The guild is needed so that the raid can't be
        // refused for the lack of one.
        Give(game, "Bryn", (1, 50_000));
        bryn.Ask<PACKET_ACK_CREATE_GUILD>(
            new PACKET_REQ_CREATE_GUILD
            {
                guild_name = "Embers",
                guild_mark_info = new() { main_guild_mark_id = 1 },
            }
        );
        // Puts the hero beside the first NPC that offers this command. NPCs without rows in the
        // table count as not offering it, and First throws if none does.
        game.Server.Loop.Do(() =>
            hero.Position = hero.Zone!.Placement.NPCs.First(npc =>
                commands.TryGetDataListById(npc.EntityID)?.Exists(static row => row.NpcCommandType == keeper) ?? false
            ).Position
        );
        Assert.Equal(0, bryn.Ask<PACKET_ACK_RIDE_WYVERN>(new PACKET_REQ_RIDE_WYVERN { ride_on = true, zone_id = wilds }).result);
        var opens = new PACKET_REQ_OPEN_GUILD_RAID { dungeon_option = new() { zone_id = raid } };
        // Both requests are made in the air and must be refused, not carried out after the
        // landing.
        Assert.NotEqual(0, bryn.Ask<PACKET_ACK_OPEN_GUILD_RAID>(opens).result);
        var goes = new PACKET_REQ_MOVE_ELITE_DUNGEON { zoneid = HuntingGround };
        Assert.NotEqual(0, bryn.Ask<PACKET_ACK_MOVE_ELITE_DUNGEON>(goes).result);
        // Its answer isn't awaited. Had it moved the hero, the zone checked after the landing
        // would be a different one.
        bryn.Say(new PACKET_REQ_ENTER_GUILD_FORT());
        bryn.Say(new PACKET_REQ_RIDE_WYVERN { ride_on = false, zone_id = wilds });
        game.Settle();
        // He is in the zone he paid for, and a FliesTo of 0 means that no flight is left.
        Assert.Equal((wilds, 0), (hero.Zone!.Id, hero.Character!.FliesTo));
        // The same request is now accepted, which shows that only the flight stood in its way.
        Assert.Equal(0, bryn.Ask<PACKET_ACK_OPEN_GUILD_RAID>(opens).result);
    }

    /// <summary>
    /// Signing in again over the same connection must first take the hero out of his zone, whether
    /// the account or only the character is entered anew.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AHeroIsInOneZoneOnly(bool signsInAnew)
    {
        using var game = Start();
        using var bryn = new Companion(game, "Bryn", 2);
        var player = game.Hero("Bryn");
        var (first, moves) = (player.Zone!, CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_CHANNEL);
        // Changing the channel takes two requests: the cast, and after a wait its execution.
        Assert.Equal(0, bryn.Ask<PACKET_ACK_CAST_MOVE_INSTANCE>(new PACKET_REQ_CAST_MOVE_INSTANCE { type = moves, channel_id = 1 }).result);
        game.Settle(10);
        bryn.Say(new PACKET_REQ_EXECUTE_MOVE_INSTANCE { type = moves, channel_id = 1 });
        bryn.Hear<PACKET_ACK_MOVE_ZONE>();
        var second = player.Zone!;
        // Both channels belong to the same field, so the objects are compared and not the zone's
        // number.
        Assert.NotSame(first, second);

        if (signsInAnew)
            bryn.Ask<PACKET_ACK_AUTH_GAME>(
                new PACKET_REQ_AUTH_GAME
                {
                    account = "nobody",
                    access_token = "none",
                    protocol_version = (int)PROTOCOL_INFO.VERSION,
                    client_version = "",
                    client_os = "",
                    client_locale = "",
                }
            );
        else
            bryn.Ask<PACKET_ACK_ENTER_CHAR>(new PACKET_REQ_ENTER_CHAR { char_id = bryn.Id });
        // Counts the players of both channels together, so a hero left behind in one would make it
        // 2. After a new login to the account he is in neither until he chooses a character, hence
        // 0.
        Assert.Equal(signsInAnew ? 0 : 1, first.Players.Concat(second.Players).Count());
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void HeroesCannotLeaveTheZonesBounds()
    {
        using var game = Start();
        using var bryn = new Companion(game, "Bryn", 2);
        var player = game.Hero("Bryn");
        // Comparisons with NaN are false, so it can slip through a check that only asks whether a
        // value is too small or too large. The other two lie beyond any bounds, one infinite and
        // one finite.
        foreach (var x in (float[])[float.NaN, float.PositiveInfinity, -1e30f])
            bryn.Ask<PACKET_ACK_MOVE_TO_GOAL_COORDINATE>(
                new PACKET_REQ_MOVE_TO_GOAL_COORDINATE
                {
                    current_coordinate_info = new()
                    {
                        x = player.Position.X,
                        y = player.Position.Y,
                        z = player.Position.Z,
                    },
                    goal_coordinate_info = new()
                    {
                        x = x,
                        y = 0,
                        z = x,
                    },
                    move_mode = MOVE_MODE.MOVE_RUN,
                }
            );
        // The goal must stay where the hero stands. A goal of NaN would fail here too, because its
        // distance is NaN and not below 1.
        Assert.True(Vector3.Distance(player.Goal, player.Position) < 1, $"on the way to {player.Goal}");

        // An invalid direction of a skill isn't sent to other players.
        using var ash = new Companion(game, "Ash", 1);
        // A single coordinate that isn't a number makes the whole direction invalid, though z
        // alone would be fine.
        bryn.Say(
            new PACKET_REQ_SKILL_CAST
            {
                skill_id = 200,
                direction_coordinate = new()
                {
                    x = float.NaN,
                    y = 0,
                    z = 1,
                },
            }
        );
        // Ash still hears of the skill itself, only without the direction.
        Assert.Null(ash.Hear<PACKET_NTF_SKILL_CAST>().direction_coordinate);
    }

    [Fact]
    public void TeleportsRespectTheLevelOfAHuntingGround()
    {
        using var game = Start();
        using var young = new Companion(game, "Young", 1);
        using var old = new Companion(game, "Bryn", 2);
        // Item 2 pays for teleports. Both get enough of it, so that a refusal can't be due to the
        // price.
        foreach (var name in (string[])["Young", "Bryn"])
            Give(game, name, (2, 100));
        // Bryn may enter at level 20. With her inside, Young has somebody to teleport to.
        Assert.Equal(0, old.Ask<PACKET_ACK_MOVE_ELITE_DUNGEON>(new PACKET_REQ_MOVE_ELITE_DUNGEON { zoneid = HuntingGround }).result);

        PACKET_REQ_TELEPORT_TO_DESTINATION There(int zone) =>
            new()
            {
                zone_id = zone,
                channel_id = 0,
                coordinate_info = new()
                {
                    x = 300,
                    y = 10,
                    z = 300,
                },
            };
        // Young tries both ways past the entrance, to a place and to a player, and the level must
        // hold for each.
        Assert.NotEqual(0, young.Ask<PACKET_ACK_TELEPORT_TO_DESTINATION>(There(HuntingGround)).result);
        Assert.NotEqual(0, young.Ask<PACKET_ACK_TELEPORT_TO_PLAYER>(new PACKET_REQ_TELEPORT_TO_PLAYER { char_id = old.Id }).result);
        // A refused teleport neither moves the hero nor costs anything, so all 100 are left.
        Assert.Equal((Field, 100), (game.Hero("Young").Zone!.Id, Held(game.Hero("Young"), 2)));

        // A hero who may enter the hunting ground can also teleport into it, and later finds the way back.
        old.Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
        // Bryn first goes back to the field, so that the next teleport really enters the hunting
        // ground from outside.
        Assert.Equal(0, old.Ask<PACKET_ACK_TELEPORT_TO_DESTINATION>(There(Field)).result);
        Assert.Equal(0, old.Ask<PACKET_ACK_TELEPORT_TO_DESTINATION>(There(HuntingGround)).result);
        // CameFrom must name the field, as it is the way back when she leaves.
        Assert.Equal((HuntingGround, Field), (game.Hero("Bryn").Zone!.Id, game.Hero("Bryn").Character!.CameFrom!.Zone));
    }

    [Fact]
    public void AnEntryPaidWithAKeyCountsLikeAnyOther()
    {
        using var game = Start();
        using var bryn = new Companion(game, "Bryn", 2);
        var player = game.Hero("Bryn");
        Give(game, "Bryn", (Key, 1));
        // Today's free entry is marked as used, so the next one has to be paid with the key.
        game.Server.Loop.Do(() => player.Character!.Dungeons[Dungeon] = new() { Free = 1, Today = 1 });
        bryn.Say(
            new PACKET_REQ_QUICK_JOIN_DUNGEON
            {
                dungeon_option = new() { zone_id = Dungeon, zone_parameter = 1 },
            }
        );
        // The count includes the free entry and the paid one, 1 + 1.
        Assert.Equal(2, bryn.Hear<PACKET_ACK_DUNGEON_ENTERCOUNT>().limit_count);
        Assert.Equal(0, Held(player, Key));
        // The entry counts for this mission as well, just as a free one would.
        Assert.Equal(1, player.Character!.Missions[9205].Value);
    }

    [Fact]
    public void HeroesWhoDeclinedOrDiedAreNotAskedAgain()
    {
        using var game = Start();
        using var bryn = new Companion(game, "Bryn", 2);
        var player = game.Hero("Bryn");
        var search = new PACKET_REQ_SEARCH_JOIN_DUNGEON
        {
            dungeon_option = new() { zone_id = 1000, zone_parameter = 2 },
        };
        // Notes 1 as cleared, so that a search with parameter 2 is accepted.
        game.Server.Loop.Do(() => player.Character!.Dungeons[1000] = new() { Cleared = { 1 } });
        Assert.Equal(0, bryn.Ask<PACKET_ACK_SEARCH_JOIN_DUNGEON>(search).result);
        var asked = bryn.Hear<PACKET_NTF_VOTE_JOIN_DUNGEON>();
        // The vote is answered with its own serial number, taken from the question. Declining it
        // ends the search, which the next Hear confirms.
        bryn.Say(new PACKET_REQ_VOTE_JOIN_DUNGEON { agree = false, vote_serial_num = asked.vote_serial_num });
        bryn.Hear<PACKET_ACK_STOP_SEARCH_JOIN_DUNGEON>();
        game.Settle(30);
        // Listen gives what has arrived in the meantime. Another question within these 30 would
        // mean that the search went on in spite of the refusal.
        Assert.DoesNotContain(bryn.Listen(), told => told.Record is PACKET_NTF_VOTE_JOIN_DUNGEON);

        // The first search is over, so a new one is started. It stays open through death, flight
        // and instance until the end of the test.
        Assert.Equal(0, bryn.Ask<PACKET_ACK_SEARCH_JOIN_DUNGEON>(search).result);
        game.Server.Loop.Do(() => game.Server.Game.Of<Zones>().Die(player, player));
        game.Settle(30);
        Assert.DoesNotContain(bryn.Listen(), told => told.Record is PACKET_NTF_VOTE_CHECK_DUNGEON or PACKET_NTF_VOTE_JOIN_DUNGEON);
        // The flight is set before the hero is revived. Otherwise there would be a moment in which
        // he is alive and free, and could rightly be asked.
        game.Server.Loop.Do(() => player.Character!.FliesTo = 20);
        bryn.Say(new PACKET_REQ_REVIVE { revive_option = REVIVE_OPTION.STAND });
        game.Settle(30);
        Assert.DoesNotContain(bryn.Listen(), told => told.Record is PACKET_NTF_VOTE_CHECK_DUNGEON or PACKET_NTF_VOTE_JOIN_DUNGEON);
        // The hero is moved from the flight into a field where he fights a quest's monster alone.
        game.Server.Loop.Do(() =>
        {
            player.Character!.FliesTo = 0;
            var field = game.Server.Game.Of<Copies>().Copy(20, 17, "20_q17")!;
            // The monsters must be there before the hero arrives, since he stays in this instance
            // only while he is near them.
            game.Server.Game.Of<Monsters>().Populate(field);
            // Near enough to the quest's monsters to stay in the instance, too far to be attacked.
            game.Server.Game.Of<Zones>().MoveTo(player, field, new(226, field.SpawnPoint().Y, 345), ENTER_REASON.PHASE_CHANGE);
        });
        bryn.Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
        game.Settle(30);
        Assert.DoesNotContain(bryn.Listen(), told => told.Record is PACKET_NTF_VOTE_CHECK_DUNGEON or PACKET_NTF_VOTE_JOIN_DUNGEON);
        // This removes the last obstacle. The question now comes without a new search, which
        // proves that the earlier silence wasn't due to a search that had ended.
        bryn.Say(new PACKET_REQ_LEAVE_PHASE_CHANGE());
        bryn.Hear<PACKET_NTF_VOTE_JOIN_DUNGEON>();
    }

    // ---- Guilds

    [Fact]
    public void AHeroIsInOneGuildOnly()
    {
        using var game = Start();
        using var ash = new Companion(game, "Ash", 1);
        using var bryn = new Companion(game, "Bryn", 2);
        // Unknown fields in the emblem would be saved and sent to every player nearby.
        var emblem = new GUILD_MARK_INFO { main_guild_mark_id = 1 };
        // Adds a field that the emblem's type doesn't know, with a text of 100,000 characters. The
        // server has to drop it before it stores the emblem.
        emblem.KeepFields().Append(900, new PACKET_REQ_SEARCH_GUILD { guild_name = new string('x', 100_000) }, new WireWriter());
        // Founds a guild with the padded emblem and returns the result, so the two attempts below
        // differ only in founder and name.
        int Found(Companion who, string name) =>
            who.Ask<PACKET_ACK_CREATE_GUILD>(
                new PACKET_REQ_CREATE_GUILD
                {
                    guild_name = name,
                    guild_mark_info = emblem,
                    guild_join_requiredment_type = GUILD_JOIN_REQUIREMENT_TYPE.GUILD_JOIN_REQUIREMENT_NONE,
                }
            ).result;
        foreach (var name in (string[])["Ash", "Bryn"])
            Give(game, name, (1, 5000));
        Assert.Equal(0, Found(ash, "Embers"));
        var guild = game.Server.Accounts.Guilds.Single();
        // A known emblem needs only a few bytes, so any size near 100,000 would show that the
        // unknown field was kept.
        Assert.True(guild.guild_mark_info.ToBytes().Length < 100, "a slim emblem");

        var asks = new PACKET_REQ_JOIN_REQUEST_GUILD { guild_id = guild.guild_basic_info.guild_id };
        // The guild doesn't accept members automatically, so this request stays open while Bryn
        // founds her own guild.
        Assert.Equal(0, bryn.Ask<PACKET_ACK_JOIN_REQUEST_GUILD>(asks).result);
        Assert.Equal(0, Found(bryn, "Ashes"));
        var accepts = new PACKET_REQ_MANAGE_JOIN_REQUEST_GUILD { char_id = bryn.Id, accept = true };
        // The old request must not be accepted any more, or Bryn would be a member of two guilds.
        Assert.NotEqual(0, ash.Ask<PACKET_ACK_MANAGE_JOIN_REQUEST_GUILD>(accepts).result);
        // Two guilds exist now, each with its founder as the only member.
        Assert.All(game.Server.Accounts.Guilds, one => Assert.Single(one.guild_member_info_list));
    }

    [Fact]
    public void AClockSetBackCausesNoLongWaits()
    {
        var home = Directory.CreateTempSubdirectory("vandor-clock");
        using (var game = new Game(home: home.FullName))
        {
            // The first game runs one day in the future, so the times it saves for the war and the
            // race lie ahead of the next game's clock.
            Clock.SetUtcNow(Clock.UtcNow.AddDays(1));
            game.Settle(5);
            game.Server.Game.Of<GuildWars>().HurryWar();
            game.Server.Game.Of<PetRaces>().RaceIn(0);
            // The race must be running when the game ends, so that the next one loads it halfway
            // through.
            game.Until(() => game.Server.Accounts.Realm.Race.Runs, "the race");
        }
        // The server is started again with a clock that is one day behind.
        using (var game = new Game(home: home.FullName))
        {
            game.Settle(5);
            var realm = game.Server.Accounts.Realm;
            Assert.True(realm.Race.Runs);
            // The war may start between an hour ago and two hours from now. A start kept from the
            // first game would lie about 86,400 seconds ahead.
            Assert.InRange(realm.GuildWar.Starts - GameServer.Stamp, -3600, 2 * 3600);
            // The race must also end in the usual time. With its old date it would run for another
            // day.
            game.Until(() => !realm.Race.Runs, "the race's end");
        }
        home.Delete(recursive: true);
    }

    /// <summary>The client changes only the options named in the answer, and may still have those of another hero.</summary>
    [Fact]
    public void AllBlockOptionsAreSentAtLogin()
    {
        using var game = Start();
        using var bryn = new Companion(game, "Bryn", 2);
        game.Server.Loop.Do(() => game.Hero("Bryn").Character!.Refuses.Add(BLOCK_OPTION_TYPE.BLOCK_OPTION_TYPE_INVITE_PARTY));
        var options = bryn.Ask<PACKET_ACK_ENTER_CHAR>(new PACKET_REQ_ENTER_CHAR { char_id = bryn.Id }).social_block_option_list;
        // The list has to contain the options that are off as well, since a client would otherwise
        // keep an old value for them.
        Assert.Equal(4, options.Count);
        // Assert.Single returns the one blocked option, which must be the one set above.
        Assert.Equal(BLOCK_OPTION_TYPE.BLOCK_OPTION_TYPE_INVITE_PARTY, Assert.Single(options, option => option.is_block).block_option_type);
    }

    [Fact]
    public void PlayTimeIsCountedBeyondTheLastGiftAndWeeksEndForOnlinePlayers()
    {
        const int playTime = 20070,
            twoHours = 7200;
        using var game = Start();
        using var bryn = new Companion(game, "Bryn", 2);
        Give(game, "Bryn", (1, 5000));
        bryn.Ask<PACKET_ACK_CREATE_GUILD>(
            new PACKET_REQ_CREATE_GUILD
            {
                guild_name = "Embers",
                guild_mark_info = new() { main_guild_mark_id = 1 },
            }
        );
        var (missions, realm) = (game.Hero("Bryn").Character!.Missions, game.Server.Accounts.Realm);
        // Takes the mission from the table by its kind, so the test doesn't depend on its number.
        var common = game.Server.Game.Tables.MissionTable.arrayData.First(row => row is { MissionCategoryType: 6, MissionResetType: 2 });
        game.Server.Loop.Do(() =>
        {
            // The play time starts at exactly the two hours after which the last gift is due. A
            // little more than a minute must raise it further.
            missions[playTime] = new() { Value = twoHours, Since = GameServer.Stamp };
            realm.GuildBooks.Values.Single().Missions[common.MissionID] = new() { Value = 5, Since = GameServer.Stamp };
            game.Server.Loop.Advance(61);
        });
        Assert.True(missions[playTime].Value > twoHours, "more than two hours");

        // Seven days later it is a different week, on whatever day the test runs.
        GameServer.Ahead += 7 * 86400;
        // Bryn doesn't sign in again. The server must send the guild's mission by itself, with its
        // value reset from 5 to 0.
        game.Until(
            () =>
                bryn.Listen()
                    .Any(told => told.Record is PACKET_NTF_GUILD_SYNC_INFO { guild_sync_info.guild_mission_info.objective_value: 0 }),
            "a new week"
        );
    }

    // ---- Belongings

    [Fact]
    public void LettersOfUnknownKindsKeepTheirGifts()
    {
        using var game = Start();
        using var bryn = new Companion(game, "Bryn", 2);
        var letters = game.Hero("Bryn").Character!.Mail;
        // Moves the kinds far beyond those the server knows, as if the letters came from
        // elsewhere.
        game.Server.Loop.Do(() => letters.ForEach(letter => letter.Kind += 1000));
        var told = bryn.Ask<PACKET_ACK_ENTER_CHAR>(new PACKET_REQ_ENTER_CHAR { char_id = bryn.Id });
        // Without letters the comparison below would hold for an empty list and test nothing.
        Assert.NotEmpty(letters);
        // Each letter in the mailbox must be among those told at login. The list may hold more.
        Assert.Superset(
            letters.Select(letter => letter.Serial).ToHashSet(),
            told.mail_list.Select(letter => letter.mail_serial_id).ToHashSet()
        );
    }

    /// <summary>The clock is a year ahead for a few hours and is then corrected. A letter is deleted only after the server has run for a
    /// day past its date.</summary>
    [Fact]
    public void AWrongClockDeletesNothing()
    {
        const int blessing = 101,
            relic = 11,
            ticket = 132,
            day = 86400;
        using var game = Start();
        using var bryn = new Companion(game, "Bryn", 2);
        // Cara founds the guild and then leaves, so the test also covers a guild whose master is
        // offline while the clock is wrong.
        using var cara = new Companion(game, "Cara", 1);
        var hero = game.Hero("Bryn").Character!;
        Give(game, "Cara", (1, 5000));
        // With automatic joining Bryn becomes a member by her request alone, without Cara's
        // consent.
        var founds = new PACKET_REQ_CREATE_GUILD
        {
            guild_name = "Embers",
            guild_mark_info = new() { main_guild_mark_id = 1 },
            guild_join_requiredment_type = GUILD_JOIN_REQUIREMENT_TYPE.GUILD_JOIN_REQUIREMENT_AUTO,
        };
        Assert.Equal(0, cara.Ask<PACKET_ACK_CREATE_GUILD>(founds).result);
        var guild = game.Server.Accounts.Guilds.Single();
        bryn.Say(new PACKET_REQ_JOIN_REQUEST_GUILD { guild_id = guild.guild_basic_info.guild_id });
        bryn.Hear<PACKET_ACK_JOIN_GUILD>();
        cara.Ask<PACKET_ACK_LEAVE_CHAR>(new PACKET_REQ_LEAVE_CHAR());
        game.Server.Loop.Do(() =>
        {
            // Three kinds of things with an end date: a buff, a doubled collection set and a relic
            // of the guild. Ten days are far less than the year by which the clock will jump.
            game.Server.Game.Of<Buffs>().AddBuff(hero, blessing);
            hero.CollectionSets[1] = new() { Level = 1, DoubledUntil = GameServer.Stamp + 10 * day };
            guild.guild_halidom_info_list.Add(
                new()
                {
                    guild_halidom_id = relic,
                    guild_halidom_level = 1,
                    build_complete_time = 0,
                    remove_time = GameServer.Stamp + 10 * day,
                }
            );
        });
        Give(game, "Bryn", (ticket, 1));
        // One letter stands for the mailbox, recognized by its serial number, since more letters
        // may arrive during the test.
        var first = hero.Mail[0].Serial;
        (int Letters, int Blessings, int Relics, int DoubledSets) Enter()
        {
            // Signs in again to count what the client is told, which can be less than what the
            // server still keeps.
            var told = bryn.Ask<PACKET_ACK_ENTER_CHAR>(new PACKET_REQ_ENTER_CHAR { char_id = bryn.Id });
            bryn.Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
            game.Settle(0.2);
            return (
                told.mail_list.Count(letter => letter.mail_serial_id == first),
                told.buff_list.Count(buff => buff.status_effect_id == blessing),
                told.guild_info.guild_halidom_info_list.Count,
                told.collection_set_info_list.Count(set => set.double_expiry_time > 0)
            );
        }
        void Run(int hours) => LetRun(game, hours);
        var before = Enter();
        Assert.Equal((1, 1, 1, 1), before);

        // With a year added, everything above is past its date.
        GameServer.Ahead = 365 * 86400L;
        // Four hours are less than the day for which expired things are still kept.
        Run(4);
        // The default is four zeros: nothing expired is shown, though nothing is deleted yet
        // either.
        Assert.Equal(default, Enter());
        Assert.Contains(game.Lines.All, line => line.Contains("clock has jumped"));
        // The expired pass is still in the bag, and a new one extends it.
        Assert.True(hero.Items.Single(item => item.Item == ticket).HasRunOut);
        Give(game, "Bryn", (ticket, 1));
        // Single also shows that the new pass was merged with the expired one and isn't a second
        // item.
        Assert.False(hero.Items.Single(item => item.Item == ticket).HasRunOut);
        GameServer.Ahead = 0;
        // With the right date nothing has expired, so even 30 hours of running must delete
        // nothing. The four hours from before must not count towards a later deletion.
        Run(30);
        // What was hidden is shown again, so it had been kept all the time.
        Assert.Equal(before, Enter());

        GameServer.Ahead = 365 * 86400L;
        // The two runs add up to 27 hours with the date passed. The server first has to see that
        // it has passed, and the 25 hours after that exceed a day.
        Run(2);
        Run(25);
        Assert.Equal(default, Enter());
        GameServer.Ahead = 0;
        game.Settle(2);
        // The clock is right again, yet nothing comes back, so this time it was really deleted.
        Assert.Equal(default, Enter());
        // Cara was offline for a year by the wrong clock, but she must not lose the guild for
        // that.
        Assert.Equal(cara.Id, guild.guild_basic_info.guild_master_char_id);
    }

    /// <summary>Adds hours to the running time of the server, without changing the clock.</summary>
    internal static void LetRun(Game game, int hours)
    {
        // The first step lets the server take note of the present clock before the hours are
        // added, and the last one lets it act on them. For 4 hours, 14,400 seconds are added.
        game.Server.Loop.Advance(61);
        game.Server.Loop.Do(() => game.Server.Accounts.Realm.Running.Seconds += hours * 3600);
        game.Server.Loop.Advance(61);
    }

    /// <summary>The clock is a year ahead for a moment. Waits that began then must last as long as usual, not a year.</summary>
    [Fact]
    public void WaitsBegunWithAWrongClockLastTheirUsualTime()
    {
        const int chest = 6001,
            shop = 6,
            film = 1;
        using var game = Start();
        using var bryn = new Companion(game, "Bryn", 2);
        var hero = game.Hero("Bryn").Character!;
        // Any effect that lasts less than a minute will do. It must have ended by the later check,
        // half an hour on.
        var slow = game.Server.Game.Tables.StatusEffectTable.arrayData.First(row => row.Duration is > 0 and < 60).StatusEffectID;
        // Returns the result of watching the film: 0 if it counts, anything else while the hero
        // still has to wait.
        int Watch() => bryn.Ask<PACKET_ACK_REWARD_ADS>(new PACKET_REQ_REWARD_ADS { ads_index = film }).result;
        // Buys the chest and returns the gold it cost. A price of 0 means that the free purchase
        // was available.
        long Pay()
        {
            var gold = Held(game.Hero("Bryn"), 1);
            var line = new GOODS_AMOUNT
            {
                goods_id = chest,
                amount = 1,
                shop_id = shop,
            };
            Assert.Equal(0, bryn.Ask<PACKET_ACK_BUY_GOODS>(new PACKET_REQ_BUY_GOODS { goods_list = { line } }).result);
            return gold - Held(game.Hero("Bryn"), 1);
        }

        GameServer.Ahead = 365 * 86400L;
        game.Server.Loop.Advance(2);
        // Both are available at first. Using them starts their waits with the wrong date.
        Assert.Equal((0, 0), (Watch(), Pay()));
        Assert.NotEqual(0, Watch());
        game.Server.Loop.Do(() => game.Server.Game.Of<Buffs>().AddBuff(hero, slow));
        // So many messages in a row get the hero silenced, which is another wait that begins under
        // the wrong clock.
        for (var line = 0; line < 7; line++)
            bryn.Say(new PACKET_REQ_CHAT { message_type = MESSAGE_TYPE.MESSAGE_WORLD, message = "?" });
        game.Until(() => hero.Bars.Count > 0, "silence");
        game.Server.Loop.Do(() => hero.LastLogout = GameServer.Stamp);

        GameServer.Ahead = 0;
        // Gives the server time to notice that the clock was set back and to correct the saved
        // times.
        game.Server.Loop.Advance(2);
        // The saved time of logout must not lie in the future, or the hero would get no reward for rest until then.
        Assert.True(game.Server.Loop.Ask(() => hero.LastLogout <= GameServer.Stamp));
        // The waits must not be dropped either: the film is still refused and the silence still
        // holds.
        Assert.NotEqual(0, Watch());
        Assert.NotEmpty(hero.Bars);
        Assert.All(hero.Missions.Values, count => Assert.True(count.Since <= GameServer.Stamp));
        // Half an hour and one second later the waits must be over. If their dates had stayed a
        // year ahead, they would still hold.
        GameServer.Ahead = 1801;
        game.Server.Loop.Advance(2);
        Assert.Equal((0, 0), (Watch(), Pay()));
        Assert.Empty(hero.Bars);
        Assert.DoesNotContain(hero.Buffs, buff => buff.Effect == slow);
    }

    [Fact]
    public void ItemsReceivedWhileTheClockIsBehindAreKept()
    {
        const int ticket = 132;
        using var game = Start();
        using var bryn = new Companion(game, "Bryn", 2);
        var hero = game.Hero("Bryn").Character!;
        // About 26 years behind, so that an end date counted from this clock is long past by the
        // right one.
        GameServer.Ahead = -26 * 365 * 86400L;
        game.Server.Loop.Do(() => game.Server.Loop.Advance(2));
        game.Server.Loop.Do(() => game.Server.Game.Of<Mail>().Post(hero, LetterKind.Reward, (1, 500)));
        Give(game, "Bryn", (ticket, 1));
        // The letter just posted is the last in the mailbox.
        var letter = hero.Mail[^1].Serial;
        GameServer.Ahead = 0;
        var told = bryn.Ask<PACKET_ACK_ENTER_CHAR>(new PACKET_REQ_ENTER_CHAR { char_id = bryn.Id });
        // Letter and pass must count from the corrected clock, or both would be expired at once.
        Assert.Contains(told.mail_list, one => one.mail_serial_id == letter);
        Assert.False(hero.Items.Single(item => item.Item == ticket).HasRunOut);
    }

    [Fact]
    public void BagAndStorageKeepTheirLimits()
    {
        const int honey = 20011,
            storagePlaces = 9002;
        using var game = Start();
        using var bryn = new Companion(game, "Bryn", 2);
        var player = game.Hero("Bryn");
        // Fills each free place in the bag with a piece of equipment. From then on more honey can
        // only go onto a stack that exists.
        Give(
            game,
            "Bryn",
            (2, 100_000),
            (11201, game.Server.Game.Of<Belongings>().FreeIn(player.Character!, ITEM_CONTAINER_CATEGORY.COMMON))
        );
        var account = player.Account!;
        var most = game.Server.Game.Tables.ItemTable.TryGetData(honey)!.MaxStackAmount;
        // Each of the items would fit onto the hero's only stack, but not all of them.
        game.Server.Loop.Do(() =>
        {
            // Worn pieces are removed, so that the search below finds one that lies in the bag.
            player.Character.Items.RemoveAll(item => item.Item == 11201 && item.InUse);
            // Turns one of the pieces into honey, since the bag has no place for another item. Its
            // stack then has room for exactly 10 more.
            player.Character.Items.Find(item => item.Item == 11201)!.Item = honey;
            player.Character.Items.Find(item => item.Item == honey)!.Amount = most - 10;
            // Each of the 15 items holds 9, which would fit into the room for 10, but together
            // they are 135.
            for (var i = 0; i < 15; i++)
                account.Storage.Add(
                    new()
                    {
                        Serial = 900_000 + i,
                        Item = honey,
                        Amount = 9,
                    }
                );
        });
        var before = player.Character.Items.Count;
        var moves = new PACKET_REQ_MOVE_ITEM_STORAGE { to_character = true };
        // All of them go into one request. The server has to add them up, not compare each with
        // the stack as it was before.
        moves.item_list.AddRange(account.Storage.Select(item => new ITEM_AMOUNT { serial_number = item.Serial, amount = 9 }));
        Assert.NotEqual(0, bryn.Ask<PACKET_ACK_MOVE_ITEM_STORAGE>(moves).result);
        // The request is refused as a whole, so neither the bag nor the storage may have changed.
        Assert.Equal((before, 15), (player.Character.Items.Count, account.Storage.Count));

        var buys = new PACKET_REQ_BUY_GOODS();
        // Forty lines of 5 ask for 200 in one purchase. Each line alone is small, so the limit
        // must take the earlier lines into account.
        for (var i = 0; i < 40; i++)
            buys.goods_list.Add(
                new()
                {
                    shop_id = 0,
                    goods_id = storagePlaces,
                    amount = 5,
                }
            );
        bryn.Ask<PACKET_ACK_BUY_GOODS>(buys);
        // Something must have been bought, or a server that refuses every purchase would pass as
        // well.
        Assert.InRange(account.BoughtStorageSlots, 1, 80);
    }

    [Fact]
    public void ResetSkillsAndRemovedGemsAreReturnedUnchanged()
    {
        const int scroll = 1200,
            aether = 4,
            helm = 11206,
            gem = 40201,
            skill = 201;
        using var game = Start();
        using var bryn = new Companion(game, "Bryn", 2);
        var player = game.Hero("Bryn");
        var hero = player.Character!;
        // Searches anew at each call, because stacks come and go. It can return null in spite of
        // the operator, and the test uses that to see that the gem has left the bag.
        HeldItem Piece(int item) => hero.Items.Find(held => held.Item == item)!;

        // Resetting the skills returns the cost of the training, but no books.
        Give(game, "Bryn", (1, 1_000_000), (aether, 100), (scroll, 1), (helm, 1), (gem, 1));
        // Read after the gifts and before the training, as this is the wealth to which the reset
        // must return.
        var wealth = (Held(player, 1), Held(player, aether));
        // This level is set without any payment, so the reset has nothing to return for it and
        // must leave it as it is.
        game.Server.Loop.Do(() => hero.Skills[206] = 3);
        for (var level = 2; level <= 6; level++)
            Assert.Equal(0, bryn.Ask<PACKET_ACK_SKILL_UP>(new PACKET_REQ_SKILL_UP { skill_id = skill }).result);
        // Makes sure that the training cost something. Otherwise the comparison after the reset
        // would hold without any refund.
        Assert.True(Held(player, aether) < 100, "lessons that cost aether");
        bryn.Ask<PACKET_ACK_USE_ITEM>(new PACKET_REQ_USE_ITEM { serial_number = Piece(scroll).Serial, amount = 1 });
        Assert.Equal(wealth, (Held(player, 1), Held(player, aether)));
        // The trained skill is back at level 1, and the other one still has its 3.
        Assert.Equal((1, 3), (hero.Skills[skill], hero.Skills[206]));

        // A bound gem is still bound after it was taken out of the socket.
        game.Server.Loop.Do(() =>
        {
            // The helm gets an empty socket with index 1, the index that both requests below name.
            Piece(helm).Sockets.Add(new(1, GEM_TYPE.GEM_NONE));
            Piece(gem).Belong = BELONG_TYPE.BELONG_GENERAL;
        });
        bryn.Ask<PACKET_ACK_INSERT_GEM_SOCKET_EQUIPMENT_ITEM>(
            new PACKET_REQ_INSERT_GEM_SOCKET_EQUIPMENT_ITEM
            {
                serial_number = Piece(helm).Serial,
                socket_index = 1,
                gem_serial_number = Piece(gem).Serial,
            }
        );
        // The gem is no longer an item in the bag, so its binding has to be remembered in the
        // socket.
        Assert.Null(Piece(gem));
        bryn.Ask<PACKET_ACK_REMOVE_GEM_SOCKET_EQUIPMENT_ITEM>(
            new PACKET_REQ_REMOVE_GEM_SOCKET_EQUIPMENT_ITEM { serial_number = Piece(helm).Serial, socket_index = 1 }
        );
        Assert.Equal(BELONG_TYPE.BELONG_GENERAL, Piece(gem).Belong);
    }

    [Fact]
    public void StatBonusesCountOnce()
    {
        const int costume = 53001,
            strength = 50;
        using var game = Start();
        using var young = new Companion(game, "Young", 1);
        var player = game.Hero("Young");
        Give(game, "Young", (costume, 1));
        var row = game.Server.Game.Tables.EquipmentOptionTable.arrayData.First(option => option.EquipmentOptionType == 1);
        var dress = player.Character!.Items.Find(item => item.Item == costume)!;
        // The costume gets this one option instead of its own, so any change in the stat comes
        // from it.
        game.Server.Loop.Do(() => dress.Options = [new(row.EquipmentOptionID, strength)]);
        var before = player.Stats[(STAT_TYPE)row.StatType];
        young.Ask<PACKET_ACK_ATTACH_COSTUME_ITEM>(new PACKET_REQ_ATTACH_COSTUME_ITEM { serial_number = dress.Serial });
        // Counted twice, the bonus would give 100 instead of 50, far outside the tolerance of 1.
        Assert.Equal(before + strength, player.Stats[(STAT_TYPE)row.StatType], 1f);

        // After the last level, experience counts for the mastery level. Skills learned on the way to the last level work at once.
        game.Server.Loop.Do(() => game.Server.Game.Of<Levels>().GainExperience(player, 10_000_000));
        Assert.True(player.Stats[STAT_TYPE.DamageRate] > 0, "what he has learned");
        // At the last level no experience is stored. The surplus has gone into the mastery level,
        // which must therefore be above 1.
        Assert.Equal((20, 0), (player.Character.Level, player.Character.Experience));
        Assert.True(player.Character.MasteryLevel > 1, "mastery");
    }

    [Fact]
    public void AJackpotIsAnnouncedToEverybody()
    {
        const int box = 24021;
        using var game = Start();
        using var ash = new Companion(game, "Ash", 1);
        using var bryn = new Companion(game, "Bryn", 2);
        // The boxes are opened by chance, so a large number is used to have a jackpot among them.
        Give(game, "Bryn", (box, 200));
        // One request opens all 200, which must lie in a single stack because it names one serial
        // number.
        bryn.Ask<PACKET_ACK_USE_ITEM>(
            new PACKET_REQ_USE_ITEM
            {
                serial_number = game.Hero("Bryn").Character!.Items.Find(item => item.Item == box)!.Serial,
                amount = 200,
            }
        );
        // Ash has opened nothing, so hearing Bryn's name shows that the news goes to other players
        // too.
        var news = ash.Hear<PACKET_WORLD_NOTIFY>();
        Assert.Equal((WORLD_NOTIFY_TYPE.WORLD_NOTIFY_JACKPOT, "Bryn"), (news.msg_type, news.char_name_1));
    }
}
