using Vandor.GameData;

namespace Vandor.Play.Tests;

/// <summary>Tests of the pet race: the bets, the race itself and the winnings.</summary>
public class PetRaceTest
{
    static PetRaceInfo Info => ConstPetRace._RaceInfoHolder;

    static long Gold => ConstItem.GetCurrency(1);

    [Fact]
    public void TheTicketTraderSellsGoodsForMarketTickets()
    {
        const int pim = 2302,
            tickets = 15,
            scroll = 21022;
        using var game = new Game();
        game.Enter();
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Belongings>().Give(game.Hero(), (tickets, 2));
            game.Server.Game.Of<Zones>().MoveTo(game.Hero(), 300, 0);
        });
        game.Arrive(300);
        game.Settle(3);
        GameUIWndMgr.instance.CloseAllWindows();
        Assert.True(Nearby.Approach(LocalObjectMgr.instance._allEntityGroup.OfType<BaseNPC>().First(static npc => npc._entityId == pim)));
        game.Until(static () => PopupDialog.IsOpen, "the trader", 120);
        game.Settle(5);
        Game.Press("PopupDialog/btn_skip");
        game.Settle(1);
        SceneObject
            .FindLoaded<Label>()
            .First(static label => label.Owner.ActiveInHierarchy && label.Text == GetLanguageText("UI_Dialog_Shop"))
            .Owner.Transform.Parent.Owner.Get<Button>()
            .Tap();
        var scrolls = ConstItem.GetItemAmount(scroll, true, true, true, 0);
        ShopTest.Choose(game, 9053);
        game.Tap("PopupPurchaseMulti/popup/frame/view/btn_price");
        game.Until(() => ConstItem.GetItemAmount(scroll, true, true, true, 0) == scrolls + 1, "a scroll", 30);
        Assert.Equal(1, ConstItem.GetCurrency(tickets));
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void ABetOnTheRaceIsPlacedAndPaid()
    {
        using var game = new Game();
        game.Enter();
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Belongings>().Give(game.Hero(), (1, 50000), (15, 20));
            // Put the hero beside the gate at the edge of the village.
            game.Hero().Position = new(322, 22, 346);
        });
        GamePacket.instance.SendReq_WarpZone(300, -1);
        game.Until(() => Globals.isEnteredZone && ConstUtil.IsPetRaceZone() && PetRaceMgr.IsCreated(), "the race meadow");
        var race = PetRaceMgr.instance;
        game.Until(() => race.IsBetState() && race._PetRunnerList.Count == 6, "six runners in their boxes");
        game.Server.Game.Of<PetRaces>().RaceIn(100);
        game.Until(() => race.IsAbleBetting() && Gold >= 50000, "open bets");

        // Bets on three animals, one of which will win.
        Assert.True(race.OnClickPetRaceBtn());
        game.Until(() => PetRaceUIWnd.instance.list_betting.itemCount == 6 && Info.curRaceBetList.Count == 6, "the list of runners");
        var runners = Info.curRaceRunnerList.Select(runner => runner.runnerId).ToArray();
        static PopupNumberPad Pad() => SceneObject.FindActive("PopupNumberPad").Get<PopupNumberPad>();
        // The hero has less than the highest allowed bet, so "Max" means everything that he has.
        race.OpenBettingPopupByEntityId(runners[0]);
        game.Tap("PopupPetBetting/popup/frame/coin/btn_amount");
        float Aside() => SceneObject.FindActive("PopupPetBetting").Transform.LocalPosition.X;
        Assert.NotEqual(0, Aside());
        PopupUIMgr.instance.ClosePopup();
        game.Settle(0.1);
        Assert.Equal(0, Aside());
        game.Tap("PopupPetBetting/popup/frame/coin/btn_amount");
        Pad().OnClick_Etc(eBtnType.Max);
        Pad().OnClick_Confirm();
        Assert.Equal("20", Game.Text("PopupPetBetting/popup/frame/coin/txt_bet"));
        PopupUIMgr.instance.ClosePopup();
        void Offer(int runner)
        {
            race.OpenBettingPopupByEntityId(runner);
            game.Tap("PopupPetBetting/popup/frame/gold/btn_amount");
            foreach (var digit in "1000")
                Pad().OnClick_Number(digit.ToString());
            Pad().OnClick_Confirm();
            game.Tap("PopupPetBetting/popup/frame/btn_ok");
            game.Until(() => SceneObject.FindActive("btnYES") != null, "the question");
        }
        foreach (var runner in runners.Take(3))
        {
            GamePacket.instance.SendReq_PetRaceBettingInfo();
            game.Settle();
            Offer(runner);
            // The hero's own bet hardly changes the rate that he was shown.
            var shown = float.Parse(Game.Text("PopupPetBetting/popup/frame/gold/txt_rate")[2..]);
            game.Tap("btnYES");
            game.Until(() => PetRaceMgr.GetCurBettingInfo(runner).myBetCoin == 1000, "the bet");
            Assert.Equal(shown, PetRaceMgr.GetCurBettingInfo(runner).bettingRate, shown * 0.01f);
        }
        Assert.False(ConstPetRace.IsBettingAble(runners[3]));
        var poorer = Gold;
        // Refused: negative amounts, amounts above the limit, a fourth animal, an unknown animal, and a bet on another race.
        foreach (
            var (gold, coins, runner, late) in ((int, int, int, int)[])
                [(-5, 0, 0, 0), (200000, 0, 0, 0), (100, 1, 3, 0), (100, 0, 99, 0), (100, 0, 0, 1), (0, 21, 0, 0)]
        )
            GamePacket.instance.SendReq_PetRaceBetting(gold, coins, Info.raceIndex - late, runners.ElementAtOrDefault(runner));
        Assert.Equal(3000, game.Server.Loop.Ask(() => game.Server.Game.Of<PetRaces>().StakesOf(game.Hero())));

        // Bets are refused in the last minute, too. A question that is still open then must close, so that its answer doesn't count for the
        // next race.
        Offer(runners[0]);
        game.Server.Game.Of<PetRaces>().RaceIn(59);
        game.Until(() => SceneObject.FindActive("btnYES") == null, "an end of the question", 5);
        GamePacket.instance.SendReq_PetRaceBetting(100, 0, Info.raceIndex, runners[0]);
        game.Settle();
        Assert.Equal(poorer, Gold);

        // The rates shown now are the ones that are paid.
        GamePacket.instance.SendReq_PetRaceBettingInfo();
        game.Settle();
        var promised = Info.curRaceBetList.ToDictionary(bet => bet.runnerId, bet => (long)(bet.bettingRate * bet.myBetCoin));
        Assert.Equal(1, Info.curRaceBetList.Sum(bet => bet.winRate), 0.01f);
        game.Server.Game.Of<PetRaces>().RaceIn(2);
        game.Until(() => race._CurState == ePetRaceState.StartPos, "the start line");
        Assert.True(PetRaceCam._IsTakingCam);
        Assert.False(GameUIWndMgr.instance._isStackExist);
        game.Until(() => race._CurState == ePetRaceState.Running, "the start", 20);
        // This bet comes too late. The hero's gold is compared at the end.
        GamePacket.instance.SendReq_PetRaceBetting(100, 0, Info.raceIndex, runners[0]);
        SettingUIOptions._showViewEffect = (int)eSettingShowVFX.AllOn;
        game.Until(
            () => SceneObject.FindLoaded<VFXCore>().Any(effect => effect.Owner.ActiveInHierarchy && effect.Owner.Name.StartsWith("slam")),
            "one to tumble",
            60
        );
        game.Until(() => race._PetRunnerList.Exists(runner => runner.mOverRunTime > 0), "the winner", 60);
        var order = Info.curRaceRunnerList.OrderBy(runner => runner.lapTime).Select(runner => runner.runnerId).ToArray();
        Assert.Equal(order[0], race._PetRunnerList.Find(runner => runner.mOverRunTime > 0).entityId);
        var crowd = SceneObject.FindAny<Onlookers>();
        Assert.True(crowd.IsCheering);
        game.Until(() => SceneObject.FindActive("PopupPetRaceRank") != null, "the result", 20);
        game.Tap("PopupPetRaceRank/popup/frame/btn_ok");
        game.Until(() => race.IsBetState() && !crowd.IsCheering, "the next race", 20);
        Assert.False(PetRaceCam._IsTakingCam);

        // The result is shown as soon as it is known, even if the window was opened before.
        Assert.True(race.OnClickPetRaceBtn());
        game.Until(() => Info.prevRaceBetList.Count == 6 && Info.prevRaceBetList[0].rank == 1, "the last result", 20);
        var winner = Info.prevRaceBetList[0];
        Assert.Equal(order[0], winner.runnerId);
        game.Until(() => Gold == poorer + promised[winner.runnerId], "the winnings");
        game.Settle();
        var paid = $"Gold: {promised[winner.runnerId]:N0}";
        Assert.Equal(
            promised[winner.runnerId] > 0,
            ConstSocial._allChatList.Exists(line => line.message.Contains(paid, StringComparison.Ordinal))
        );
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void AllClientsSeeTheSameRace()
    {
        using var game = new Game();
        game.SpareLine("This test breaks the connection itself, and measures tenths of a second.");
        game.Enter();
        // From the announcement of a race on, the main screen has a button that leads there.
        game.Server.Game.Of<PetRaces>().RaceIn(301);
        game.Until(() => SceneObject.FindActive("btn_race") != null, "the way to the race");
        // The button stays after the bets have closed, because heroes can still come to watch.
        game.Server.Game.Of<PetRaces>().RaceIn(50);
        game.Settle(2);
        Assert.NotNull(SceneObject.FindActive("btn_race"));
        game.Server.Game.Of<PetRaces>().RaceIn(301);
        game.Settle();
        game.Tap("btn_race");
        game.Until(() => Globals.isEnteredZone && ConstUtil.IsPetRaceZone() && PetRaceMgr.IsCreated(), "the race meadow");
        var race = PetRaceMgr.instance;
        game.Until(() => race.IsBetState() && race._PetRunnerList.Count == 6, "six runners in their boxes");

        // Two bets at once, with enough gold for only one.
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Belongings>().Give(game.Hero(), (1, 1000 - (int)Gold % 1000));
        });
        game.Until(() => Gold % 1000 == 0, "a round sum");
        var all = (int)Gold;
        for (var i = 0; i < 2; i++)
            GamePacket.instance.SendReq_PetRaceBetting(all, 0, Info.raceIndex, Info.curRaceRunnerList[i].runnerId);
        game.Until(() => Gold == 0, "the bet");
        game.Settle();
        Assert.Equal(all, game.Server.Loop.Ask(() => game.Server.Game.Of<PetRaces>().StakesOf(game.Hero())));

        // With less gold than the smallest bet, the number pad doesn't open.
        BagTest.Get(game, (1, 60));
        race.OpenBettingPopupByEntityId(Info.curRaceRunnerList[0].runnerId);
        game.Tap("PopupPetBetting/popup/frame/gold/btn_amount");
        Assert.Null(SceneObject.FindActive("PopupNumberPad"));
        PopupUIMgr.instance.CloseAllPopup();

        void SeesItAsItIs(string when)
        {
            game.Settle(0.2);
            var (here, there) = (
                race._PetRunnerList[0].mTimeTot + 12,
                game.Server.Loop.Ask(() => game.Server.Game.Of<PetRaces>().RaceClock)
            );
            Assert.True(Math.Abs(here - there) < 0.1, $"{when}: {here} here, {there} there");
        }

        // The race begins while the connection is broken.
        game.Server.Game.Wire.CutAll();
        game.Server.Game.Of<PetRaces>().RaceIn(0);
        game.Until(() => race._CurState == ePetRaceState.Running, "the start", 30);
        SeesItAsItIs("after a cut at the start");
        Runtime.Step(3);
        SeesItAsItIs("after a long frame");
        game.Server.Game.Wire.CutAll();
        game.Settle(3);
        SeesItAsItIs("after a cut on the way");

        // Another player arrives in the middle of the race.
        using var late = new Companion(game, "Bryn", 2);
        var news = late.Hear<PACKET_NTF_PET_RACE_INFO>();
        Assert.Equal(race._PetRunnerList[0].mTimeTot + 12, news.race_time / 1000f, 0.1f);
        Assert.Equal(
            Info.curRaceRunnerList.Select(runner => (runner.runnerId, runner.randomSeed, runner.lapTime)),
            news.pet_race_list.Select(runner => (runner.runner_id, runner.race_seed, (float)runner.lap_time))
        );
        Assert.Empty(game.Lines.Errors);
    }
}
