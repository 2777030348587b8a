/*
 * Static methods drive one shared popup through the wait for a dungeon run. ShowReady opens it
 * with the waiting text, ShowCount rewrites that text as players arrive, and WaitTimer starts a
 * clock that Tick lowers once a second. ShowStart ends the wait: it either hides the popup at once
 * or runs CountDown, which hides it when done. Disabling the popup cancels the clock and destroys
 * the effects the countdown has loaded.
 */
namespace Vandor.Client;

/// <summary>Popup before a dungeon run: shows how many players are still missing, then counts down from three. The back key doesn't close
/// it.</summary>
public sealed class PopupDungeonStart : BasePopup
{
    const float BeforeCount = 2,
        Step = 1;
    static readonly string[] Effects = ["UI_PVP_CountB3", "UI_PVP_CountB2", "UI_PVP_CountB1"];

    public SceneObject spr_loading;
    public Label txt_ready,
        txt_time;

    /// <summary>
    /// Effects loaded by CountDown. They stay here until the popup is disabled, so an interrupted
    /// countdown's effects are destroyed too.
    /// </summary>
    readonly List<SceneObject> mlstEffects = [];
    int mWaitTime;

    static PopupDungeonStart Self => PopupUIWnd.TryGetPopupUI<PopupDungeonStart>(nameof(PopupDungeonStart));

    /// <summary>
    /// Looks the popup up among the existing ones and gives null when there is none, so Hide and
    /// WaitTimer then do nothing.
    /// </summary>
    static PopupDungeonStart Made =>
        PopupUIWnd.Existing(nameof(PopupDungeonStart)).Is(out var popup) ? popup.Get<PopupDungeonStart>() : null;

    public static void Hide()
    {
        if (Made.Is(out var popup))
            popup.Owner.SetActive(false);
    }

    protected override void OnDisabled()
    {
        CancelAll();
        foreach (var effect in mlstEffects)
            GUtilCore.SafeDestroy(effect);
        mlstEffects.Clear();
    }

    public static void ShowReady()
    {
        if (!Self.Is(out var popup))
            return;
        popup.Owner.SetActive(true);
        popup.spr_loading.SetActive(true);
        popup.txt_ready.Owner.SetActive(true);
        popup.txt_time.Owner.SetActive(false);
        popup.txt_ready.Text = GetLanguageText("UI_Dungeon_PendingGameStart");
    }

    public static void ShowCount(int present, int expected)
    {
        // In a guild war zone the text has no numbers, so both arguments are ignored there.
        if (Self.Is(out var popup))
            popup.txt_ready.Text = ConstUtil.IsGuildWarZone()
                ? GetLanguageText("UI_GuildWar_Begin_Message")
                : $"{GetLanguageText("UI_Dungeon_PendingGameStart")} ({present}/{expected})";
    }

    public static void WaitTimer(PACKET_ACK_DUNGEON_REMAIN_TIME pkt)
    {
        if (!Made.Is(out var popup) || !popup.Owner.Active)
            return;
        popup.mWaitTime = pkt.remain_second;
        popup.txt_time.Owner.SetActive(pkt.dungeon_status == DUNGEON_STATUS.DUNGEON_STATUS_OPEN);
        // Cancelling first keeps a second packet from leaving two repeats, which would lower the
        // time by two each second.
        popup.Cancel(popup.Tick);
        if (popup.txt_time.Owner.Active)
            popup.Repeat(popup.Tick, 0, 1);
    }

    void Tick()
    {
        // The time drops before it is shown: a packet with 3 seconds gives 2, 1 and 0, and the
        // fourth call reaches -1, resets it to 0, stops the repeat and hides the label.
        if (--mWaitTime < 0)
        {
            mWaitTime = 0;
            Cancel(Tick);
            txt_time.Owner.SetActive(false);
        }
        txt_time.Text = GUtilCore.GetTimeStringMMSS(mWaitTime);
    }

    public static void ShowStart(bool already_work)
    {
        if (!Self.Is(out var popup))
            return;
        if (already_work)
        {
            popup.Owner.SetActive(false);
            return;
        }
        popup.Owner.SetActive(true);
        popup.spr_loading.SetActive(false);
        // A repeated call restarts the countdown instead of running two at once.
        popup.StopAllRoutines();
        popup.StartRoutine(popup.CountDown());
    }

    IEnumerator CountDown()
    {
        yield return Wait.Seconds(BeforeCount);
        txt_ready.Owner.SetActive(false);
        // The loop runs once more than there are numbers: indexes 0 to 2 show three, two and one,
        // and index 3 the start sign in the player's language. With the first wait, the popup
        // closes after about 2 + 4 * 1 = 6 seconds.
        for (var i = 0; i <= Effects.Length; i++)
        {
            SoundMgr.instance.PlaySoundEffect("UI_CountDown");
            var name =
                i < Effects.Length ? Effects[i]
                : SettingUIOptions.GetLanguageCode() == "ko" ? "UI_PVP_CountBS"
                : "UI_PVP_CountBS_en";
            if (GUtil.LoadUIEffect(name, Owner, Vector3.Zero).Is(out var effect))
            {
                effect.Transform.LocalScale = Vector3.One;
                mlstEffects.Add(effect);
            }
            yield return Wait.Seconds(Step);
        }
        Owner.SetActive(false);
    }
}
