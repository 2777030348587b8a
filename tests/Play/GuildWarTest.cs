/*
 * Plays guild wars between real clients and a server in the same process, and checks what they
 * leave behind: buffs, gold, mail, and counts of wins and defeats. A test founds the guild Embers,
 * gives it an opponent by packets or by direct changes to the server's data, and then moves the
 * war on with Hurry instead of waiting for its stages. Time limits are tested by moving a clock
 * forward, with a Settle afterwards so that the server can react. Server state that a running game
 * may touch is mostly changed inside Loop.Do or Loop.Ask, and the client is given time to follow
 * before it is checked.
 */
using static Vandor.Play.Tests.GuildTest;

namespace Vandor.Play.Tests;

/// <summary>Tests of the hourly guild war, its rewards and its costs.</summary>
public class GuildWarTest
{
    /// <summary>Skips the stages of the war until this condition is met.</summary>
    internal static void Hurry(Game game, Func<GUILD_WARFARE_INFO, bool> until) =>
        game.Server.Loop.Do(() =>
        {
            // The condition is tested before the first skip, so nothing is skipped if it already
            // holds. Only the first guild is looked at, so one must exist, and a condition that no
            // stage fulfils would keep the server's loop here forever.
            while (!until(game.Server.Accounts.Guilds[0].guild_warfare_info))
                game.Server.Game.Of<GuildWars>().HurryWar();
        });

    /// <summary>Both masters apply for the war, and Ash enters the battlefield.</summary>
    internal static void GoToWar(Game game, Companion foe)
    {
        // The order matters: both applications must arrive in the application stage, because the
        // last Hurry skips straight on to the fight.
        Hurry(game, war => war.guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_APPLICATION);
        GamePacket.instance.SendReq_ApplicationGuildWarfare([], GUILD_WARFARE_APPLICATION_TYPE.GUILD_WARFARE_APPLICATION_TRUE);
        // The client's request has no answer to wait for here, so it gets a moment to reach the
        // server before the stages move on.
        game.Settle(0.1);
        // Ask returns only with the server's answer, so the opponent has applied before the war is
        // hurried on.
        foe.Ask<PACKET_ACK_APPLICATION_GUILD_WARFARE>(
            new PACKET_REQ_APPLICATION_GUILD_WARFARE
            {
                guild_warfare_application_type = GUILD_WARFARE_APPLICATION_TYPE.GUILD_WARFARE_APPLICATION_TRUE,
            }
        );
        Hurry(game, war => war.guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_PLAY);
        ConstGuild.EnterZone(11000);
        game.Arrive(11000, "the field");
    }

    [Fact]
    public void AWarIsWonByBuildingsAndRewardedWithABuff()
    {
        // The hero is made strong at birth because he later has to burn down and destroy the
        // enemy's hall alone, by automatic battle.
        using var game = new Game(options =>
            options.Born = hero =>
            {
                hero.Level = 20;
                (hero.Elixirs[(int)STAT_TYPE.Damage], hero.Elixirs[(int)STAT_TYPE.HitRating]) = (600, 1000);
            }
        );
        game.Enter();
        Found(game, "Embers");
        using var bryn = new Companion(game, "Bryn", 2);
        // This must come before the second guild is created: Single would throw if there were two.
        // Bryn gets what she needs to found a guild by packet, and Embers gets a known amount of
        // gold.
        game.Server.Loop.Ask(() =>
        {
            game.Server.Game.Of<Belongings>().Give(game.Hero("Bryn"), [(1, 5000)]);
            return game.Server.Accounts.Guilds.Single().guild_currency_info.guild_gold = 1000;
        });
        bryn.Say(new PACKET_REQ_CREATE_GUILD { guild_name = "Ashes", guild_mark_info = Emblem });
        bryn.Hear<PACKET_ACK_CREATE_GUILD>();
        // These are the steps of GoToWar, written out because this test passes 11 with the
        // application and checks that the opponent's application is answered with result 0.
        Hurry(game, war => war.guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_APPLICATION);
        GamePacket.instance.SendReq_ApplicationGuildWarfare([11], GUILD_WARFARE_APPLICATION_TYPE.GUILD_WARFARE_APPLICATION_TRUE);
        Assert.Equal(
            0,
            bryn.Ask<PACKET_ACK_APPLICATION_GUILD_WARFARE>(
                new PACKET_REQ_APPLICATION_GUILD_WARFARE
                {
                    guild_warfare_application_type = GUILD_WARFARE_APPLICATION_TYPE.GUILD_WARFARE_APPLICATION_TRUE,
                }
            ).result
        );
        Hurry(game, war => war.guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_PLAY);
        ConstGuild.EnterZone(11000);
        game.Arrive(11000, "the field");
        // Reads the buffs from the server's hero, not from the client. ToList makes a copy inside
        // the loop, so the comparison later doesn't walk a list that the server may be changing.
        IEnumerable<int> Effects() => game.Server.Loop.Ask(() => game.Hero("Ash").Character.Buffs.Select(buff => buff.Effect).ToList());
        Assert.Equal([7321], Effects());

        // The window now compares the buildings of both sides.
        GameUIWndMgr.instance.OpenWindow(eMenuType.GuildWar, true);
        game.Until(() => GuildWarUIWnd.instance._guildWarInfo.group_guild_building.ActiveInHierarchy, "the buildings", 5);
        GameUIWndMgr.instance.CloseWindow();

        // A hero who went back to the title returns to his team.
        game.SpareLine("A disconnect would end the walk that this test starts.");
        ReConnectUIMgr.instance.LoginSceneChange();
        game.Return("the field again");
        Assert.Equal(11000, GetCurrentZoneID());
        // The other team is empty because Bryn has only applied for the war and never entered the
        // field.
        Assert.Equal((1, 0), (ConstDungeon.mMyTeamMemberList.Count, ConstDungeon.mOtherTeamMemberList.Count));
        Assert.Equal((1, 1), (ConstDungeon.mMyBuildingList.Count, ConstDungeon.mOtherBuildingList.Count));

        // Each building shows which side it belongs to.
        var buildings = NetObjectMgr.instance.objectCaching.FindAll(entity => entity._entityId is > 6010 and < 6019);
        // The search above takes the ids 6011 to 6018. Two different teams must be among the
        // results, or the check below would pass on an empty list or on one side's buildings
        // alone.
        Assert.Equal(2, buildings.DistinctBy(building => building._teamId).Count());
        // Exactly one of the two marks may be active: team 1 expects (true, false), and the other
        // team expects (false, true).
        Assert.All(
            buildings,
            building =>
                Assert.Equal(
                    (building._teamId == 1, building._teamId != 1),
                    (
                        GUtilCore.TryGetChildByName(building.Owner, "Team_1").Active,
                        GUtilCore.TryGetChildByName(building.Owner, "Team_2").Active
                    )
                )
        );

        // An enemy building blocks the hero's path until it is destroyed.
        var building = buildings.MinBy(entity => System.Numerics.Vector3.Distance(entity.Pos, GetCurrentPlayerPos()));
        // The goal lies 5 metres beyond the building's centre on the straight line from the hero.
        // If the building is 10 metres away, the goal is 15 metres away, and the direct way leads
        // through the walls.
        var behind = building.Pos + System.Numerics.Vector3.Normalize(building.Pos - GetCurrentPlayerPos()) * 5;
        MyNavMgr.instance.NavBegin(behind, false);
        game.Until(
            () =>
            {
                // The assertion sits inside the condition, so it is repeated at each poll during
                // the walk. Checking only the end position couldn't tell a way around the building
                // from a way through it.
                Assert.True(GetDistanceNoY(GetCurrentPlayerPos(), building.Pos) > 1.7f, "through a wall");
                return GetDistanceNoY(GetCurrentPlayerPos(), behind) < 1;
            },
            "the other side",
            20
        );

        // The hall is looked up again at each use, because the client may not have loaded it yet.
        // Until then the result is null, which is why the next step waits for it.
        BaseEntity Hall() =>
            NetObjectMgr.instance.objectCaching.FirstOrDefault(entity =>
                entity._entityId == 6011 && entity._teamId != GetCurrentPlayer()._teamId
            );
        game.Until(() => Hall() != null, "the enemy's hall");
        // Remembered before the fight, to show later that changing the model doesn't move the
        // building.
        var stood = Hall().Pos;
        // Many lines about kills are still waiting at the end of the war, and must not be shown any more.
        for (var i = 0; i < 99; i++)
            GuildWarKillInfoNotify.instance.SetGuildWarKillInfoNotify(
                new() { attacker_id = GetCurrentPlayer()._objectId, target_id = Hall()._objectId },
                GetCurrentPlayer()
            );
        MainUIWnd.instance.SetAutoBattle(true);
        // With a maximum of 1000, this waits until the health is below 250. The burnt model is
        // expected from there on.
        game.Until(() => Hall()._hpCur < Hall()._hpMax / 4, "its walls burning");
        // Single also proves that the previous model was hidden: two active parts, or none, would
        // throw.
        string Walls() => Hall()._goEntityModel.Transform.Children.Single(part => part.Owner.Active).Name;
        Assert.Equal("fort_1_burnt(Clone)", Walls());
        // The pooled model is used next for an undamaged building, and then for a damaged one again.
        var told = game.Server.Loop.Ask(() => Monsters.Seen((Monster)game.Hero("Ash").Zone.Find(Hall()._objectId)));
        // The server's description of the hall is handed to the client's entity directly below,
        // with its health replaced, so both models can be checked without healing or hurting the
        // real building.
        var health = told.stat_info.Find(stat => stat.stat_type == STAT_TYPE.HP);
        foreach (var (points, model) in ((int, string)[])[(Hall()._hpMax, "body"), (Hall()._hpMax / 5, "fort_1_burnt(Clone)")])
        {
            // The hall is burnt at this point. Full health must bring back the intact body, and a
            // fifth of it, such as 200 of 1000, must lead to the burnt model again.
            health.value = points;
            ((BaseAIEntity)Hall()).RecvNtf_SyncInfoMonster(told, eNetSyncType.Visible);
            game.Settle(0.1);
            Assert.Equal(model, Walls());
        }
        // The damage stays for the whole war, even if all heroes leave the battlefield.
        var walls = game.Server.Accounts.Realm.GuildWar.Matches.Single().Sides.SelectMany(side => side.Buildings);
        // Reads the health that the match itself keeps, not that of the monster in the zone. One
        // building must be damaged but still standing, below the same quarter as above.
        Assert.Contains(
            game.Server.Loop.Ask(() => walls.Select(wall => wall.Health).ToList()),
            left => left > 0 && left < Hall()._hpMax / 4
        );
        Assert.Equal(stood, Hall().Pos);
        game.Until(() => PopupGuildWarResult.IsOpen, "the victory");
        Assert.NotNull(SceneObject.FindActive("fort_ruin(Clone)"));
        // The war is over for the hero's guild, although other matches may still go on.
        var own = ConstGuild.GetMyGuildInfo();
        // The state is read from what the client knows of its own guild, so this also shows that
        // the server has told it.
        Assert.Equal(GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_PLAY_END, own.guild_warfare_info.guild_warfare_state);
        Assert.InRange(own.guild_member_info_list.Single().daily_contribution, 90, 100);
        // The result stays after a disconnect and after all popups were closed, and its countdown goes on.
        var left = MyDungeon.LeavesIn;
        // The line is cut first and the popups are closed after that. The check that the result is
        // gone makes sure that the one seen three seconds later was opened anew.
        game.Server.Game.Wire.CutAll();
        PopupUIMgr.instance.CloseAllPopup();
        Assert.False(PopupGuildWarResult.IsOpen);
        game.Settle(3);
        Assert.True(PopupGuildWarResult.IsOpen);
        // The lines queued before the battle would still be running here if the end of the war
        // hadn't dropped them.
        Assert.False(GuildWarKillInfoNotify.instance.notice.Active);
        // If 60 seconds were left before the cut, 1 to 58 are allowed now. A countdown that
        // started again with the new popup would fail.
        Assert.InRange(MyDungeon.LeavesIn, 1, left - 2);

        // A banner would cover the result.
        PopupUIWnd.instance._popupMessage.UINotify(eNotifyType.ACHIEVEMENT, $"{GExcelTableMgr.MissionTable.arrayData[0].MissionID},0,0");
        // The hero loses his health while the result is open. The buttons below must still work,
        // and he must still get home.
        game.Server.Loop.Ask(() => game.Hero("Ash").Health = 0);
        game.Settle(12);
        Assert.False(PopupUIWnd.instance._popupMessage.IsPresenting);
        // The order follows the window: the first page leads to the second, where a buff must be
        // chosen before it is confirmed.
        game.Tap("PopupGuildWarResult/Result_01/btn_next");
        game.Tap("PopupGuildWarResult/Result_02/buffs/row/btn_select");
        game.Tap("PopupGuildWarResult/Result_02/btn_ok");
        game.Arrive(10, "the way home");
        game.Settle(2);
        // The effect 7321 from the battlefield is gone, and only the chosen reward is left.
        Assert.Equal([7221], Effects());
        // The two jumps enclose the end of the reward: it is still there after 9.9 hours and gone
        // after 10.1, so it lasts about ten hours.
        Clock.SetUtcNow(Clock.UtcNow.AddHours(9.9));
        game.Settle(2);
        Assert.Equal([7221], Effects());
        Clock.SetUtcNow(Clock.UtcNow.AddHours(0.2));
        game.Settle(2);
        Assert.Empty(Effects());
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void WarRewardsReachOfflineHeroes()
    {
        using var game = new Game(options => options.Born = static hero => (hero.Level, hero.Quest) = (18, 0));
        game.Enter();
        Found(game, "Embers");
        // Taken while Embers is the only guild, because Single would throw once Cole has founded
        // his.
        var embers = game.Server.Accounts.Guilds.Single();
        // Bryn joins the guild and is gone at the end of this block, so she is offline for both
        // wars. The counts of players below rely on that.
        using (var bryn = new Companion(game, "Bryn", 2))
        {
            bryn.Say(new PACKET_REQ_JOIN_REQUEST_GUILD { guild_id = embers.guild_basic_info.guild_id });
            // Waits until she is really a member. Otherwise the block could end before the server
            // has handled her request.
            bryn.Hear<PACKET_ACK_JOIN_GUILD>();
        }
        using var cole = new Companion(game, "Cole", 3);
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Belongings>().Give(game.Hero("Cole"), [(1, 5000)]);
        });
        cole.Ask<PACKET_ACK_CREATE_GUILD>(new PACKET_REQ_CREATE_GUILD { guild_name = "Ashes", guild_mark_info = Emblem });
        // Searches the accounts, not the heroes in the game, so it also finds those who are
        // offline.
        Character Known(string name) => game.Server.Accounts.Characters.Single(hero => hero.Name == name);
        List<int> Blessings(string name) => game.Server.Loop.Ask(() => Known(name).Buffs.ConvertAll(buff => buff.Effect));
        // Relies on the order of the enum: any stage after the fight ends the skipping.
        void End() => Hurry(game, war => war.guild_warfare_state > GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_PLAY);

        // Ash is the only hero on the battlefield, and he has left the game when the time is up: his guild still wins.
        GoToWar(game, cole);
        ReConnectUIMgr.instance.LoginSceneChange();
        // Cole is the one player left. The war must not end before the server has noticed that Ash
        // is gone.
        game.Until(() => game.Server.Game.PlayerCount == 1, "him gone");
        // Counted before the end, so that the letters already in his box are left out of the
        // comparison.
        var mails = Known("Ash").Mail.Count;
        End();
        Assert.Equal(1, embers.guild_warfare_info.win_count);
        // Bryn never entered the field, yet she gets the same buff as Ash, who fought.
        Assert.Equal(
            [
                [7221],
                [7221],
            ],
            [Blessings("Ash"), Blessings("Bryn")]
        );
        Assert.Equal([(8, 10), (4, 20)], Known("Ash").Mail.Skip(mails).Select(letter => (letter.Item, (int)letter.Amount)));
        game.Return();
        Assert.Equal((10, 1), (GetCurrentZoneID(), GetMyCharInfo()._buffList.Count));

        // In the next war Ash sees the victory, but leaves before he has chosen his reward.
        Known("Ash").Buffs.Clear();
        // The buff of the first war was removed above. Otherwise the check for no buff below
        // couldn't tell an old reward from a new one.
        GoToWar(game, cole);
        End();
        game.Until(() => PopupGuildWarResult.IsOpen, "the victory");
        ReConnectUIMgr.instance.LoginSceneChange();
        game.Until(() => game.Server.Game.PlayerCount == 1, "him gone again");
        // He was in the game when the war ended, so the choice was his and nothing has been given
        // yet. By the next application stage he gets the standard buff without choosing.
        Assert.Empty(Blessings("Ash"));
        Hurry(game, war => war.guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_APPLICATION);
        Assert.Equal([7221], Blessings("Ash"));
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>Nobody enters the war, and the opponent has one building more. If the server was off meanwhile, the war doesn't
    /// count.</summary>
    [Theory]
    [InlineData(false, false)]
    [InlineData(false, true)]
    [InlineData(true, true)]
    public void AWarWithoutHeroesCountsOnlyWhileTheServerRuns(bool isFoeLedByFolk, bool wereServersOff)
    {
        // Without folk, Embers stays the only guild and the opponent is added by hand below. With
        // them, the server itself must bring at least one more guild.
        using var game = new Game(options => options.People = isFoeLedByFolk ? int.MaxValue : 0);
        game.Enter();
        Found(game, "Embers");
        // Found by name, because guilds of the folk may stand in the list as well.
        var guild = game.Server.Accounts.Guilds.Single(known => known.guild_basic_info.guild_name == "Embers");
        if (!isFoeLedByFolk)
            game.Server.Loop.Do(() =>
            {
                game.Server.Accounts.Guilds.Add(
                    new()
                    {
                        guild_basic_info = new() { guild_id = 99, guild_name = "Ashes" },
                        guild_currency_info = new(),
                        guild_warfare_info = new(),
                    }
                );
            });
        var foe = game.Server.Accounts.Guilds.First(known => known != guild);
        // The buff must cost something, or a repayment couldn't be seen in the gold.
        var buff = GExcelTableMgr.GuildBuffGroupLevelTable.arrayData.First(row => row.UseNumberCast > 0);
        game.Server.Loop.Do(() =>
        {
            var (wars, hall, bank) = (
                game.Server.Game.Of<GuildWars>(),
                GUILD_BUILDING_TYPE.GUILD_BUILDING_GUILD_HALL,
                GUILD_BUILDING_TYPE.GUILD_BUILDING_BANK
            );
            // Builds an undamaged building of the first level. With full health on both sides and
            // no warriors, the number of buildings is the only difference that can decide the
            // match.
            WarBuilding Whole(GUILD_BUILDING_TYPE type) =>
                new()
                {
                    Type = type,
                    Level = 1,
                    Health = wars.HealthOf(type, 1),
                };
            (guild.guild_currency_info.guild_gold, guild.guild_warfare_info.lose_count) = (100_000, 0);
            // The buff is reserved without taking its price from the gold. A repayment therefore
            // shows as a surplus over 100,000.
            guild.guild_warfare_info.reserved_guild_buff_group_list.Add(new() { buff_id = buff.BuffGroupId, level = buff.BuffLevel });
            wars.War.Matches.Clear();
            wars.War.Matches.Add(
                new()
                {
                    Sides =
                    {
                        new()
                        {
                            Guild = guild.guild_basic_info.guild_id,
                            Team = 1,
                            Buildings = { Whole(hall) },
                        },
                        new()
                        {
                            Guild = foe.guild_basic_info.guild_id,
                            Team = 2,
                            Buildings = { Whole(hall), Whole(bank) },
                        },
                    },
                }
            );
            (wars.War.Stage, wars.War.Starts) = (GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_PLAY, GameServer.Stamp + 5 - wars.WarTime);
        });
        // The start was set so that 5 seconds of the war are left: if it takes 3600, it began 3595
        // seconds ago. Going 90 seconds ahead leaps over the end at once, which counts as a server
        // that was off. Without the leap, the server runs through the end during the 7 seconds
        // below.
        if (wereServersOff)
            GameServer.Ahead += 90;
        game.Settle(7);
        // After the leap, the price is returned and no defeat is counted. Otherwise the gold stays
        // as it is, and one building against two is a defeat.
        Assert.Equal(
            wereServersOff ? (100_000 + buff.UseNumberCast, 0) : (100_000, 1),
            (guild.guild_currency_info.guild_gold, guild.guild_warfare_info.lose_count)
        );
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void PaymentsForACancelledWarAreReturned()
    {
        using var game = new Game();
        game.Enter();
        Found(game, "Embers");
        game.Settle(2);
        // A guild that doesn't take part is shown the time until the war ends.
        Hurry(game, war => war.guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_MATCHMAKING);
        GameUIWndMgr.instance.OpenWindow(eMenuType.GuildWar, true);
        game.Until(
            () => GuildWarUIWnd.instance._guildWarStateInfo.font_time.Text == GetLanguageText("UI_GuildWar_Process_EndRemainTime"),
            "the time to its end",
            20
        );
        // The guild has no match, so there are no buildings to compare, unlike in the test of a
        // won war.
        Assert.False(GuildWarUIWnd.instance._guildWarInfo.group_guild_building.Active);
        var buff = GExcelTableMgr.GuildBuffGroupLevelTable.arrayData.First(row => row.UseNumberCast > 0);
        var guild = game.Server.Accounts.Guilds.Single();
        game.Server.Loop.Do(() =>
        {
            // With no gold to begin with, the balance after the repayment must be exactly the
            // price of the buff.
            guild.guild_currency_info.guild_gold = 0;
            guild.guild_warfare_info.reserved_guild_buff_group_list.Add(new() { buff_id = buff.BuffGroupId, level = buff.BuffLevel });
        });
        // If the server was off during the war, the guild gets back what it paid for buffs.
        GameServer.Ahead += 5 * 3600;
        game.Settle(2);
        Assert.Equal(buff.UseNumberCast, guild.guild_currency_info.guild_gold);
        // The reservation must go together with the repayment, or the same price could be paid
        // back again.
        Assert.Empty(guild.guild_warfare_info.reserved_guild_buff_group_list);

        // Nothing is paid back if the guild's own match was already over.
        game.Server.Loop.Do(() =>
        {
            guild.guild_warfare_info.reserved_guild_buff_group_list.Add(new() { buff_id = buff.BuffGroupId, level = buff.BuffLevel });
            var war = game.Server.Accounts.Realm.GuildWar;
            war.Stage = GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_PLAY;
            // The guild's match is marked as over while the war as a whole is still in its
            // fighting stage.
            war.Matches.Add(new() { Over = true, Sides = { new() { Guild = guild.guild_basic_info.guild_id } } });
        });
        GameServer.Ahead += 5 * 3600;
        game.Settle(2);
        // The balance is the one from the first case: with a price of 300, it stays at 300. The
        // reservation is used up all the same.
        Assert.Equal(buff.UseNumberCast, guild.guild_currency_info.guild_gold);
        Assert.Empty(guild.guild_warfare_info.reserved_guild_buff_group_list);

        // An opponent whose guild is dissolved before any fight doesn't count.
        game.Server.Loop.Do(() =>
        {
            guild.guild_warfare_info.reserved_guild_buff_group_list.Add(new() { buff_id = buff.BuffGroupId, level = buff.BuffLevel });
            var (war, foe) = (
                game.Server.Accounts.Realm.GuildWar,
                game.Server.Game.Of<Guilds>().Found("Ashes", new() { main_guild_mark_id = 1 }, true, new() { Id = 7, Name = "Cole" })
            );
            war.Stage = GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_PLAY;
            war.Matches.Add(
                new()
                {
                    Sides =
                    {
                        new() { Guild = guild.guild_basic_info.guild_id },
                        new() { Guild = foe.guild_basic_info.guild_id },
                    },
                }
            );
            // Cole is the only member of the new guild, and it is dissolved when he leaves. All
            // this happens in one call to the loop, so the server can't act on the war in between.
            game.Server.Game.Of<Guilds>().LeaveGuild(7);
        });
        GameServer.Ahead += 5 * 3600;
        game.Settle(2);
        // With a price of 300, the 300 from the first case are now 600.
        Assert.Equal((2 * buff.UseNumberCast, 1), (guild.guild_currency_info.guild_gold, guild.guild_warfare_info.win_count));
        // Set back, so that the last case counts its victory from zero.
        guild.guild_warfare_info.win_count = 0;

        // If heroes had fought before the server went off, the result at that moment counts.
        var ash = game.Hero().Character;
        var mails = game.Server.Loop.Ask(() =>
        {
            var war = game.Server.Accounts.Realm.GuildWar;
            war.Stage = GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_PLAY;
            var own = new GuildSide
            {
                Guild = guild.guild_basic_info.guild_id,
                Warriors =
                {
                    new() { Id = ash.Id, Score = 100 },
                },
            };
            // The match is still open, and the opponent has neither warriors nor buildings, so the
            // 100 points of Ash decide it.
            war.Matches.Add(new() { Sides = { own, new() } });
            return ash.Mail.Count;
        });
        GameServer.Ahead += 5 * 3600;
        game.Settle(2);
        // The victory counts, and it brings two letters, as many as in the test of the offline
        // heroes.
        Assert.Equal((1, mails + 2), (guild.guild_warfare_info.win_count, ash.Mail.Count));
    }

    [Fact]
    public void AfterALostWarTheWatchtowerKeepsTheTreasurySafe()
    {
        using var game = new Game();
        game.Enter();
        Found(game, "Embers");
        using var bryn = new Companion(game, "Bryn", 2);
        var (guilds, wars) = (game.Server.Game.Of<Guilds>(), game.Server.Game.Of<GuildWars>());
        // Embers was founded first, so it is also the guild whose stage Hurry watches.
        var embers = game.Server.Accounts.Guilds[0];
        game.Server.Loop.Ask(() =>
        {
            guilds.Found("Ashes", Emblem, true, game.Hero("Bryn").Character);
            // The tower is put up directly and at its first level, which sets how long the
            // protection lasts.
            embers.guild_building_info_list.Add(
                new() { guild_building_type = GUILD_BUILDING_TYPE.GUILD_BUILDING_GUARDIAN_TOWER, guild_building_level = 1 }
            );
            return embers.guild_currency_info.guild_gold = 100_000;
        });
        // Lets the guild lose a war. Returns whether the enemy was shown gold to win, and whether the guild lost any.
        (bool IsOpen, bool HasPaid) Lose()
        {
            Hurry(game, war => war.guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_APPLICATION);
            game.Server.Loop.Do(() =>
            {
                // Sets the applications of all guilds directly, as each call of Lose goes through
                // a new war and needs them again.
                foreach (var guild in game.Server.Accounts.Guilds)
                    guild.guild_warfare_info.guild_warfare_application_type = GUILD_WARFARE_APPLICATION_TYPE.GUILD_WARFARE_APPLICATION_TRUE;
            });
            Hurry(game, war => war.guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_PLAY);
            // Bryn asks, so the target is Embers and her own side is Ashes. The gold shown and
            // both rewards must agree: either all are above zero or none is.
            var told = bryn.Ask<PACKET_ACK_GUILD_WARFARE_CONDITION>(new PACKET_REQ_GUILD_WARFARE_CONDITION());
            var isOpen = told.target_guild_warfare_condition_info.guild_currency_info.guild_gold > 0;
            Assert.Equal(isOpen, told.my_guild_warfare_condition_info.reward_gold > 0);
            Assert.Equal(isOpen, told.my_guild_warfare_condition_info.perfect_kill_reward_gold > 0);
            return (
                isOpen,
                game.Server.Loop.Ask(() =>
                {
                    // The gold is noted just before the match is ended by hand. Embers must have a
                    // match here, or reading Value would throw.
                    var (before, (match, side)) = (embers.guild_currency_info.guild_gold, wars.FightOf(embers)!.Value);
                    side.Buildings.ForEach(static building => building.Health = 0);
                    // The enemy needs a warrior with a score, so that the match counts as fought
                    // and won by him.
                    match.Foe(side)!.Warriors.Add(new() { Id = bryn.Id, Score = 1 });
                    game.Server.Game.Of<GuildWarEnds>().EndMatch(match);
                    return embers.guild_currency_info.guild_gold < before;
                })
            );
        }
        // Nothing protects the guild in its first defeat. That defeat starts the protection, which
        // the second one then meets.
        Assert.Equal((true, true), Lose());
        Assert.Equal((false, false), Lose());
        // The tower's first level protects for an hour, and the second defeat doesn't extend it.
        GameServer.Ahead += 3700;
        // 3700 seconds are just more than the hour of protection. If the second defeat had added
        // another hour, it would still hold and the last check would fail.
        game.Settle(2);
        Assert.Equal((true, true), Lose());
    }

    [Fact]
    public void HiredBladesDefendTheirHalfOfTheFieldAndCountForNothing()
    {
        using var game = new Game(static options => options.Born = static hero => hero.Level = 20);
        game.Enter();
        Found(game, "Embers");
        using var bryn = new Companion(game, "Bryn", 2);
        game.Server.Loop.Do(() =>
        {
            // The barracks must stand before the war begins. Their level, 3, is the number of
            // hired blades expected on the field.
            game.Server.Game.Of<Guilds>()
                .Found("Ashes", Emblem, true, game.Hero("Bryn").Character)
                .guild_building_info_list.Add(
                    new() { guild_building_type = GUILD_BUILDING_TYPE.GUILD_BUILDING_BARRACK, guild_building_level = 3 }
                );
        });
        GoToWar(game, bryn);
        List<BaseEntity> Blades() => NetObjectMgr.instance.objectCaching.FindAll(static entity => entity._entityId == 6023);
        game.Until(() => Blades().Count == 3, "three hired blades of the third rank");
        Assert.All(Blades(), static blade => Assert.NotEqual(GetCurrentPlayer()._teamId, blade._teamId));

        // The mercenaries kill a hero who comes near, and he is revived with his team.
        game.Server.Loop.Do(() =>
        {
            // The hero is set beside a blade on the server. His goal is moved along with him, so
            // that he doesn't walk away again.
            var (ash, blade) = (game.Hero("Ash"), game.Hero("Ash").Zone.Monsters.First(static monster => monster.Row.EntityID == 6023));
            (ash.Position, ash.Goal) = (blade.Position, blade.Position);
        });
        // Each poll also lowers his health: 500 becomes 1, and 0 stays 0, so a dead hero isn't
        // brought back. The next hit of a blade then kills him.
        bool Falls() =>
            game.Server.Loop.Ask(() =>
            {
                var ash = game.Hero("Ash");
                // A potion or his regeneration would save him.
                ash.Health = Math.Min(ash.Health, 1);
                return ash.Dead;
            });
        // The server must count him as dead and the client must show it, or the wait for his
        // rising could end before he has fallen on the screen.
        game.Until(() => Falls() && GetCurrentPlayer().IsDead(), "his fall", 60);
        game.Until(static () => !GetCurrentPlayer().IsDead(), "his rising", 20);

        // Neither the hero's death nor that of the mercenaries changes the score.
        var (score, standing, isOver) = game.Server.Loop.Ask(() =>
        {
            var ash = game.Hero("Ash");
            // FindAll returns a list of its own, so the zone may remove its monsters while this
            // loop goes on.
            foreach (var blade in ash.Zone.Monsters.FindAll(static monster => monster.Row.EntityID == 6023))
                game.Server.Game.Of<Combat>().Fall(ash, blade);
            var match = game.Server.Accounts.Realm.GuildWar.Matches.Single();
            return (match.Sides.Sum(static side => side.Score), match.Sides.Sum(static side => side.Standing), match.Over);
        });
        Assert.Equal((0, 3, false), (score, standing, isOver));
        Assert.Empty(game.Lines.Errors);
    }
}
