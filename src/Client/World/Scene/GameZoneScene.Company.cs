namespace Vandor.Client;

// Questions of others, and the player's answers.
public sealed partial class GameZoneScene
{
    /// <summary>Somebody waits for the player's answer, as long as votes last, but no longer than the question has a sense.</summary>
    static void Ask(eBannerVoteType vote, string text, Action<bool> answer, Func<bool> lastsWhile = null)
    {
        SoundMgr.instance.PlaySoundEffect("UI_Goodnews");
        Screen.AskFor(vote, text, answer, lastsWhile);
    }
}

public partial interface IScreen
{
    void AskFor(eBannerVoteType vote, string text, Action<bool> answer, Func<bool> lastsWhile);
}
