using Vandor.LocalServer;

namespace Vandor.Play.Tests;

public class ContestTest
{
    static FullCharInfo My => ConstUtil.GetMyCharInfo();

    [Fact]
    public void WhoStandsHighestIsCountedNowAndThen()
    {
        using var game = new Game(options => options.People = 30);
        game.Enter();
        MainUIWnd.instance.OnClick_RootMenu(eMenuType.Ranking);
        string Own(string part) => Game.Text($"RankUIWnd/page/frame/mine/{part}");
        game.Until(() => Own("txt_name") == "Ash", "my own row");
        Assert.Equal("31", Own("txt_ranking"));
        game.Tap("RankUIWnd/page/frame/btn_next");
        Assert.Equal("2", Game.Text("RankUIWnd/page/frame/txt_page"));
        Assert.Equal(11, RankingUIWnd.instance.list.itemCount);

        // He has done nothing yet that would count there.
        game.Tap("main_tabs/tab_progress");
        game.Until(() => RankingUIWnd.instance.list.itemCount > 0, "deeds");
        Assert.Equal("-", Own("txt_ranking"));

        game.Tap("main_tabs/tab_general");
        game.Tap("sub_tabs/tab_2");
        game.Until(() => Own("txt_ranking") == "31", "his place by level");
        var player = game.Hero();
        game.Server.Loop.Ask(() =>
        {
            player.Character!.Level = 99;
            game.Server.Game.RankAnew();
            return true;
        });
        game.Until(() => ConstRanking.GetRankingInfoList(RANKING_CATEGORY.RANKING_LEVEL) == null, "word of a new count");
        game.Tap("sub_tabs/tab_2");
        game.Until(() => SceneObject.FindActive("RankUIWnd/page/frame/mine/spr_ranking") != null, "the first place");
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>Two strangers meet far from the camp.</summary>
    static Game InTheWilds() =>
        new(options =>
            options.Born = character =>
            {
                (character.Level, character.Zone, character.X, character.Y, character.Z) = (12, 20, 346, 22, 250);
                character.Items.Find(item => item.Item == 1).Amount = 5000;
            }
        );

    static long Gold => ConstItem.GetItemAmount(1, true, true, true, 0);

    /// <summary>Strikes until the other lies on the ground.</summary>
    static void Fell(Game game, Companion striker, int skill, Player victim)
    {
        game.Server.Loop.Ask(() => victim.Health = 1);
        game.Until(
            () =>
            {
                striker.Say(
                    MessageType.packet_req_skill_cast,
                    new PACKET_REQ_SKILL_CAST { skill_id = skill, target_list = { victim.ObjectId } }
                );
                striker.Say(
                    MessageType.packet_req_skill_fire,
                    new PACKET_REQ_SKILL_FIRE { skill_id = skill, target_list = { victim.ObjectId } }
                );
                for (var i = 0; i < 20; i++)
                {
                    Runtime.Step();
                    Thread.Sleep(5);
                }
                return game.Server.Loop.Ask(() => victim.Dead);
            },
            "his fall"
        );
    }

    [Fact]
    public void WhoeverMurdersIsMarkedCursedHuntedAndPaysWithHisHead()
    {
        using var game = InTheWilds();
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 2);
        var (me, foe) = (game.Hero("Ash"), game.Hero("Bryn"));
        game.Until(() => NetObjectMgr.instance.GetPlayerByCharId(bryn.Id) != null, "a stranger");
        var stranger = NetObjectMgr.instance.GetPlayerByCharId(bryn.Id);

        // At peace nobody is a foe, for the game as for the server; in hostility a stranger is.
        Assert.False(GameUtilCore.IsMyAttackableEntity(stranger, false));
        game.Tap("btn_pk");
        game.Tap("PopupPKModeTypeInfo/popup/frame/list/grid/row");
        game.Until(() => My._pkModeType == PK_MODE_TYPE.PK_MODE_DEFENCE, "defence");
        Assert.False(GameUtilCore.IsMyAttackableEntity(stranger, false));

        // He strikes first, and everybody agrees on what that did.
        bryn.Say(
            MessageType.packet_req_update_pk_mode_type,
            new PACKET_REQ_UPDATE_PK_MODE_TYPE { pk_mode_type = PK_MODE_TYPE.PK_MODE_HOSTILE }
        );
        Fell(game, bryn, 200, me);
        game.Until(() => ConstUtil.GetCurrentPlayer().IsDead() && PopupRevival.IsOpen, "my death");
        Assert.Equal((-50f, 10), game.Server.Loop.Ask(() => (foe.Character.PkPoints, foe.Character.Bounty)));
        game.Until(() => stranger._netPlayerInfo._chaoticType == CHAOTIC_TYPE.CHAOTIC_RENEGADE, "his mark");

        // The dead curse once.
        game.Tap("PopupRevival/btn_curse");
        var gold = Gold;
        game.Tap("PopupPvpCurse/popup/frame/list/grid/row/btn_curse");
        game.Until(() => Gold == gold - 1000 && SceneObject.FindActive("PopupRevival/btn_curse") == null, "the price of a curse");
        Assert.True(game.Server.Loop.Ask(() => foe.Character.Buffs.Exists(buff => buff.Effect == 201)));
        game.Tap("PopupRevival/btn_here");
        game.Until(() => !ConstUtil.GetCurrentPlayer().IsDead(), "rising again");

        // He is wanted; a trace costs gold, and shows him on the map.
        game.Tap("btn_wanted");
        game.Tap("Wanted_00/btn_trace");
        gold = Gold;
        game.Tap("PvpUIPopup_Trace/popup/frame/btn_go");
        game.Until(() => Gold == gold - 100, "the price of a trace");
        game.Until(() => GameUIWndMgr.instance.IsWindows(eMenuType.MiniMap), "the way to him");
        GameUIWndMgr.instance.CloseAllWindows();

        // A renegade may be struck by the lawful, and his price is theirs.
        GamePacket.instance.SendReq_UpdatePKModeType(PK_MODE_TYPE.PK_MODE_LAWFUL);
        game.Until(() => My._pkModeType == PK_MODE_TYPE.PK_MODE_LAWFUL, "lawfulness");
        Assert.True(GameUtilCore.IsMyAttackableEntity(stranger, false));
        game.Server.Loop.Ask(() =>
        {
            foe.Health = 1;
            foe.Position = foe.Goal = me.Position;
            return true;
        });
        var basic = GExcelTableMgr.ClassTable.TryGetData(My._classId).BasicAttackSkill;
        game.Until(
            () =>
            {
                if (Clock.Frame % 20 == 0)
                {
                    GamePacket.SendReq_Packet(MessageType.packet_req_skill_cast, new PACKET_REQ_SKILL_CAST { skill_id = basic });
                    GamePacket.SendReq_Packet(
                        MessageType.packet_req_skill_fire,
                        new PACKET_REQ_SKILL_FIRE { skill_id = basic, target_list = { foe.ObjectId } }
                    );
                }
                return My._MyNetPlayerInfo._dailyLawfulCoin == 10;
            },
            "the price on his head"
        );
        Assert.Equal(10, ConstItem.GetItemAmount(7, true, true, true, 0));
        Assert.Equal(50, My._MyNetPlayerInfo._chaoticPoint);
        game.Until(() => My._wantedCharInfoList.Count == 0, "an empty list");
        GamePacket.instance.SendReq_BountHuntLog();
        game.Until(() => PopupBountyHunterRecord.IsOpen, "the record");
        Assert.Equal([PK_LOG_TYPE.PK_LOG_KILL, PK_LOG_TYPE.PK_LOG_CURSE], My._bountyHuntLogInfo.Select(entry => entry.pk_log_type));
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>With 20,000 more strength he wins every time.</summary>
    static Game AtTheArena(float damage)
    {
        var game = new Game(options =>
        {
            options.People = 40;
            options.Born = character =>
            {
                character.Level = 12;
                character.Elixirs[(int)STAT_TYPE.MaxHP] = 200_000;
                character.Elixirs[(int)STAT_TYPE.Damage] = damage;
            };
        });
        game.Enter("Ash", 3);
        return game;
    }

    static void Challenge(Game game)
    {
        MainUIWnd.instance.OnClick_RootMenu(eMenuType.PvP);
        game.Tap("cards/card_0/btn_fight");
        game.Until(() => ConstUtil.GetCurrentZoneID() == 5000 && Globals.isEnteredZone, "the ring");
    }

    static void Leave(Game game)
    {
        game.Until(() => SceneObject.FindActive("PopupDungeonResult/BG/btn_leave") != null, "its figures", 20);
        game.Tap("PopupDungeonResult/BG/btn_leave");
        game.Until(() => ConstUtil.GetCurrentZoneID() == 10 && Globals.isEnteredZone, "the way back");
    }

    [Fact]
    public void AMatchOfTheArenaIsWonAndPays()
    {
        using var game = AtTheArena(20_000);
        Challenge(game);
        game.Until(() => PopupDungeonResult.IsOpen, "the result", 200);
        Assert.Equal(20, PvpUIWnd.instance._myRankInfo.ranking_value);
        Leave(game);

        // The day's first win, and what the tier brings: each once.
        MainUIWnd.instance.OnClick_RootMenu(eMenuType.PvP);
        game.Tap("boards/Enter/btn_claim");
        game.Until(() => ConstQuest.GetMissionInfoByMissionID(103)?.phase_index == 1, "the first phase");
        game.Tap("arena_tabs/tab_tiers");
        game.Tap("boards/Tiers/list/grid/row/btn_accept");
        game.Until(() => ConstDungeon.mArenaDailyRewardInfo.able_rank_id == 0, "the tier's reward");
        Assert.Equal(20, ConstDungeon.mArenaDailyRewardInfo.arena_reward_score);
        Assert.Equal(1, ConstDungeon.GetDungeonEnterCount(5000));
        game.Until(() => game.Server.Loop.Ask(() => game.Server.Game.Copies) == 0, "the end of the ring");
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void AMatchIsLostByDeathOrByStayingAway()
    {
        using var game = AtTheArena(0);
        var player = game.Hero();
        game.Server.Loop.Ask(() => player.Character.Arena.Points = 100);
        Challenge(game);
        // He doesn't lift a hand, and the other is no weakling.
        game.Until(
            () =>
            {
                if (AutoPlayMgr.instance.IsAutoMode())
                    MainUIWnd.instance.SetAutoPlay(false, false);
                game.Server.Loop.Ask(() => player.Health = Math.Min(player.Health, 1));
                return PopupDungeonResult.IsOpen;
            },
            "the result",
            100
        );
        Assert.True(ConstUtil.GetCurrentPlayer().IsDead());
        Leave(game);
        Assert.False(ConstUtil.GetCurrentPlayer().IsDead());
        game.Until(() => PvpUIWnd.instance._myRankInfo.ranking_value == 90, "his new standing");

        // Nobody whom he wasn't offered, and nobody by another way.
        Assert.Equal(136001, game.Server.Loop.Ask(() => game.Server.Game.AskForMatch(player, 7777)));
        Challenge(game);
        game.Server.Game.Wire.CutAll();
        game.Until(() => game.Server.Loop.Ask(() => player.Zone?.Run?.Status == DUNGEON_STATUS.DUNGEON_STATUS_WORK), "the fight goes on");
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void ADuelIsOfferedRefusedAndFought()
    {
        using var game = new Game();
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 2);
        var (me, foe) = (game.Hero("Ash"), game.Hero("Bryn"));
        game.Until(() => NetObjectMgr.instance.GetPlayerByCharId(bryn.Id) != null, "a stranger");
        void Invite()
        {
            TargetContextMenu.SetActiveContextMenu(NetObjectMgr.instance.GetPlayerByCharId(bryn.Id));
            game.Tap("TargetContextMenu/box/btn_duel");
            Assert.Equal("Ash", bryn.Hear<PACKET_ACK_SUGGEST_DUEL>(MessageType.packet_ack_suggest_duel).suggest_char_name);
        }
        void Reply(long who, bool agree) =>
            bryn.Say(MessageType.packet_req_accept_duel, new PACKET_REQ_ACCEPT_DUEL { player_id = who, agree = agree });

        Invite();
        Reply(7777, true);
        Assert.NotEqual(0, bryn.Hear<PACKET_ACK_ACCEPT_DUEL>(MessageType.packet_ack_accept_duel).result);
        Reply(My._charId, false);
        Assert.Equal(0, bryn.Hear<PACKET_ACK_ACCEPT_DUEL>(MessageType.packet_ack_accept_duel).result);

        var place = game.Server.Loop.Ask(() => me.Position);
        Invite();
        Reply(My._charId, true);
        bryn.Hear<PACKET_ACK_MOVE_ZONE>(MessageType.packet_ack_move_zone);
        bryn.Say(MessageType.packet_req_client_state_playable, new PACKET_REQ_CLIENT_STATE_PLAYABLE());
        game.Until(() => ConstUtil.GetCurrentZoneID() == 5100 && Globals.isEnteredZone, "the ring");
        game.Until(() => MainUI_DungeonQuestController.instance._dungeonQuestNotify.mDungeonState == eDungeonState.START, "the start", 40);
        game.Server.Loop.Ask(() => foe.Position = foe.Goal = me.Position);
        Fell(game, bryn, 200, me);
        game.Until(() => PopupDungeonResult.IsOpen, "the result");
        Assert.False(PopupRevival.IsOpen);
        Leave(game);
        Assert.False(ConstUtil.GetCurrentPlayer().IsDead());
        Assert.Equal(place, game.Server.Loop.Ask(() => me.Position));
        Assert.Equal(0, game.Server.Loop.Ask(() => foe.Character.Bounty));
        Assert.Empty(game.Lines.Errors);
    }
}
