/*
 * Controls which name tags are visible while the player takes a picture. Enabling the popup shows
 * the guide, resets the toggles to my name only, applies them and starts the timer. Clicks on the
 * toggles go through the same two helpers, and disabling the popup calls them again to bring the
 * names back.
 */
namespace Vandor.Client;

/// <summary>Popup for taking screenshots without the interface. The player chooses whose names stay visible. It closes by itself after a
/// minute.</summary>
public sealed class PopupScreenShot : ZonePopup<PopupScreenShot>
{
    const float Time = 60;

    public SceneObject guide;
    public Toggle show_me,
        show_others;

    public bool _isShowScreenShotMenu => guide.Active;
    public bool _isShowMeOnly => show_me.Value;
    public bool _isShowOtherOnly => show_others.Value;

    public override eMoment AsMoment => eMoment.Picture;

    public override void OpenFromMenu() => Show();

    protected override void OnEnabled()
    {
        guide.SetActive(true);
        (show_me.Value, show_others.Value) = (true, false);
        // The handlers are called directly, so that the names match the toggles from the start.
        OnClickShowMeOnly();
        OnClickShowOtherOnly();
        // Cancelled first, so that opening the popup again gives a full minute.
        Cancel(OnClickClose);
        Delay(OnClickClose, Time);
    }

    /// <summary>Brings the main screen back, unless a dialogue or cutscene has hidden it for its own reason meanwhile.</summary>
    protected override void OnDisabled()
    {
        Cancel(OnClickClose);
        if (GameUIWndMgr.instance != null && GameUIWndMgr.instance.MainUICloseType == eMainUICloseType.ScreenShot)
            GameUIWndMgr.instance.StopScreenShot();
        MyHUDSetActive(true);
        MonsterEtcHUDSetActive(true);
    }

    static void MyHUDSetActive(bool shown)
    {
        // The player's setting still applies: a name that is switched off there stays hidden after
        // the picture too.
        if (GetCurrentPlayer().Is(out var me))
            me.SetNameHUDVisible(shown && SettingUIOptions._displayNickName);
    }

    static void MonsterEtcHUDSetActive(bool shown)
    {
        if (NetObjectMgr.instance == null || ZoneDisposeDataMgr.instance == null)
            return;
        // My own object is skipped, because its name follows the other toggle.
        foreach (var entity in NetObjectMgr.instance.objectCaching)
            if (entity != null && !IsMyObjectId(entity._objectId) && entity._nameHUD != null)
                entity._nameHUD.SetInPicture(shown);
        ZoneDisposeDataMgr.instance.NPCHUDSetActive(shown);
    }

    [Callable]
    public void OnClickShowMeOnly() => MyHUDSetActive(show_me.Value);

    [Callable]
    public void OnClickShowOtherOnly() => MonsterEtcHUDSetActive(show_others.Value);

    /// <summary>
    /// Hides or shows just the guide; the choice of names stays as it is.
    /// </summary>
    [Callable]
    public void OnClickBackground() => guide.SetActive(!guide.Active);

    [Callable]
    public void OnClickClose() => CloseSelf();
}
