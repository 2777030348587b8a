namespace Vandor.Play.Tests;

public class SignInTest
{
    [Fact]
    public void ANewcomerSignsInAndMakesAHero()
    {
        using var game = new Game();
        Scenes.Load("LoginScene");
        game.Tap("btn_left");
        game.Tap("btn_right");
        game.Tap("touchScreen");
        game.Tap("btnYES");
        game.Until(() => CharSelectWnd.instance != null && SceneObject.FindActive("SLOT_CREATE") != null, "the making of a hero", 30);
        SceneObject.FindActive("input_nickname").Get<TextInput>().Text = "Ash";
        game.Tap("btn_create_char");
        game.Until(() => ConstUtil.GetMyCharInfo()._zoneId == 10, "the hero's record");
        Assert.Equal("Ash", game.Server.Loop.Ask(() => game.Server.Accounts.Characters.Single().Name));
    }
}
