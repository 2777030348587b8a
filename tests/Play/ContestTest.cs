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
}
