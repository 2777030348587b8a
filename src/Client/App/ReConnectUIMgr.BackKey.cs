/*
 * Decides what a press of the back key does and lets the client quit in an orderly way. OnUpdate
 * turns the key or joypad button into OnClick_BackButton, which handles one thing per press, from
 * open lists and popups down to the scene itself, and asks before leaving. Quit ends the tracking
 * session and the runtime; TakeLeave, which Startup sets as Runtime.Ending, then closes windows
 * and connections within a time limit.
 */
namespace Vandor.Client;

// The back key, and quitting the client.
public sealed partial class ReConnectUIMgr
{
    public static void Quit()
    {
        TrackingMgr.instance.EndSession();
        Runtime.Quit();
    }

    /// <summary>Called when the client quits. Closes all windows and waits until their last requests are sent.</summary>
    public static void TakeLeave()
    {
        // Windows close first, because closing them may cause requests that the wait below still
        // has to send.
        if (GameUIWndMgr.instance != null)
            GameUIWndMgr.instance.CloseAllWindows();
        // Both waits share this one deadline, so a server that doesn't answer can't hold up
        // quitting for twice LongestLeave. The line is kept in a variable so that the second wait
        // watches the same connection after CloseAll.
        var (line, until) = (GameLine, Clock.Real + LongestLeave);
        while (Owes(line, until))
            Runtime.Step();
        ZekoSessionMgr.instance.CloseAll();
        while (line is { Started: true } && Clock.Real < until)
            Runtime.Step();
    }

    public static void AskToQuit() => Ask("UI_Common_ExitGame", Quit);

    protected override void OnUpdate()
    {
        if (Input.Up(Key.Escape) || GJoypadMapping.IsJoyActBtn_Up(eJoyBtnAct.Jump))
            OnClick_BackButton();
    }

    public void OnClick_BackButton()
    {
        if (SceneObject.FindAll<DropDown>().FirstOrDefault(static list => list.IsOpen).Is(out var open))
        {
            open.Close();
            return;
        }
        // The order matters, because these calls act as well as test, and the first that returns
        // true uses up the press. A focused text input swallows it unless
        // UIMultipleIntInput.IsTyped is set. Without a SceneBackAction the result is null, which
        // isn't true, so the scene decides.
        if (
            PowerSavingMgr.TakesBack()
            || TextInput.AnyFocused && !UIMultipleIntInput.IsTyped
            || PopupUIMgr.IsCreated() && PopupUIMgr.instance.ClosePopup()
            || SceneBackAction?.Invoke() == true
        )
            return;
        switch (Globals._eSceneType)
        {
            case Globals.eSCENE_TYPE.LOGIN_SCENE:
                AskToQuit();
                break;
            case Globals.eSCENE_TYPE.PATCH_SCENE or Globals.eSCENE_TYPE.CHARSELECT_SCENE:
                Ask("UI_Common_Back_Beginning_Screen_Desc", LoginSceneChange);
                break;
            case Globals.eSCENE_TYPE.GAMEZONE_SCENE:
                // Runs from what lies on top to leaving the zone. The Moment check comes after the
                // window stack, so windows can still be closed while the back key is otherwise
                // blocked.
                if (MainUIWnd.instance != null && MainUIWnd.instance.IsMainMenuOpen)
                    MainUIWnd.instance.MainMenuOpen(false);
                else if (BackKey.Press())
                    break;
                else if (GameUIWndMgr.instance != null && GameUIWndMgr.instance._isStackExist)
                    GameUIWndMgr.instance.CloseWindow();
                // Cutscenes and the like can't be cancelled with the back key.
                else if (!Moment.Allows(eAllowed.BackKey))
                    break;
                else if (GameUIWndMgr.instance != null && GameUIWndMgr.instance.MainUICloseType != eMainUICloseType.Init)
                    GameUIWndMgr.instance.SetMainUICloseType(eMainUICloseType.Init, false);
                else if (TargetContextMenu.IsOpen)
                    TargetContextMenu.SetActiveContextMenu(null);
                else if (MainUIWnd.instance == null || !MainUIWnd.instance.BringBackChat())
                    Ask("UI_Common_Back_Beginning_Screen_Desc", LoginSceneChange);
                break;
        }
    }

    static void Ask(string text, Action yes) => GameMsgCore.Ask(GetLanguageText("UI_System_Notice"), GetLanguageText(text), yes);
}
