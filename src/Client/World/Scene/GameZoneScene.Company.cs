namespace Vandor.Client;

// Questions of others, and the player's answers.
public sealed partial class GameZoneScene
{
    /// <summary>Somebody waits for the player's answer, as long as votes last, but no longer than the question has a sense.</summary>
    static void Ask(eBannerVoteType vote, string text, Action<bool> answer, Func<bool> lastsWhile = null)
    {
        SoundMgr.instance.PlaySoundEffect("UI_Goodnews");
        if (PopupUIWnd.instance != null && PopupUIWnd.instance._popupMessage.Is(out var notices))
            notices.UINotifyBanner(
                eNotifyType.BANNER_CANCEL_OK,
                vote,
                text,
                (isYes, _) => answer(isYes),
                agreeSecond: ConstDataMgr.GetDesignerConfigValue("DungeonVoteTime", 0),
                lastsWhile: lastsWhile
            );
        else
            answer(false);
    }
}
