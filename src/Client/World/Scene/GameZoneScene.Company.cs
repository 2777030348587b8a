namespace Vandor.Client;

// Questions from other players, which this player answers.
public sealed partial class GameZoneScene
{
    /// <summary>Asks the player, until the time for votes is over or <paramref name="lastsWhile"/> returns false.</summary>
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
