namespace Vandor.Play.Tests;

public class SignInTest
{
    [Fact]
    public void ANewcomerSignsInMakesAHeroAndStandsInTheVillage()
    {
        using var game = new Game();
        game.Enter("Ash");
        Assert.Equal("Ash", game.Server.Loop.Ask(() => game.Server.Accounts.Characters.Single().Name));
        Assert.True(NetObjectMgr.MyPlayer.mAgent.OnMesh);
        Assert.Equal("Ash", Game.Text("MainUIWnd/Player/txt_name"));
        game.Until(() => NetObjectMgr.instance.All.Count > 20 && NetObjectMgr.instance.WaitingCount == 0, "the zone's creatures");
    }
}
