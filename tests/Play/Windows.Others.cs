/*
 * Pairs, by name, a function that opens a part of the game's interface and returns its object with
 * an action that closes it again. These parts live in singletons and stay open until told
 * otherwise, so Close has to run after Open and before the next entry. TellAll and HearNothing
 * serve the two entries with notices, and Account builds the pairs for the account pages, some of
 * them filled with the sample sign-ins from Signed. The keys of Others also tell IsRedrawn which
 * windows to leave out.
 */
#nullable disable
using Vandor.GameData;

namespace Vandor.Play.Tests;

// Everything that is neither a window nor a popup of its own: the main screen with its menus, questions, and the pages for accounts.
static partial class Windows
{
    const int Greeting = 9001;

    /// <summary>Shows an invitation and all kinds of notices at once.</summary>
    static SceneObject TellAll(Game game)
    {
        var notices = PopupUIWnd.instance._popupMessage;
        // Notices of an earlier entry may still be on the screen and would mix with the new ones,
        // so this waits until they are gone.
        game.Until(() => !notices.IsPresenting, "an empty screen");
        notices.UINotifyBanner(
            eNotifyType.BANNER_CANCEL_OK,
            eBannerVoteType.InviteParty,
            StringFormatKey("UI_Party_Invite", "Merle", ""),
            agreeSecond: 20
        );
        notices.UINotify(eNotifyType.ZONE, GetLanguageText(GExcelTableMgr.ZoneTable.TryGetData(10).Name));
        notices.UINotify(eNotifyType.SYSTEM_MSG, GetLanguageText("GameMsgNotice_Party_Modified"));
        GameMsgCore.instance.Show_RollingText(StringFormatKey("UI_Guild_Join_Message", "Bryn"));
        GameMsgCore.instance.Show_GameMsgText(StringFormatKey("UI_GuildWar_CenterNotice_Start", 30));
        GameMsgCore.instance.Show_GameMsgText(StringFormatKey("UI_Guild_Quit_Message", "Cole"));
        game.Settle(2);
        return notices.Owner;
    }

    /// <summary>
    /// Withdraws the banner and leaves the other notices alone; the wait at the start of TellAll
    /// covers what is still being presented.
    /// </summary>
    static void HearNothing() => PopupUIWnd.instance._popupMessage.UINotifyBannerClose();

    /// <summary>
    /// Close gets no reference to what Open returned and goes through the singletons instead. The
    /// main screen stays as it is, so its close action is empty.
    /// </summary>
    static readonly Dictionary<string, (Func<Game, SceneObject> Open, Action Close)> Others = new()
    {
        ["MainUIWnd"] = (static _ => MainUIWnd.instance.Owner, static () => { }),
        ["ActionMenu"] = (
            static _ =>
            {
                MainUIWnd.instance.MainMenuOpen(true);
                return MainUIWnd.instance.ActionMenu;
            },
            static () => MainUIWnd.instance.MainMenuOpen(false)
        ),
        ["TargetContextMenu"] = (
            static _ =>
            {
                // The menu needs somebody else as its target, so the hero's own object is passed
                // over. Passing null, as the close action does, takes the menu away.
                TargetContextMenu.SetActiveContextMenu(
                    NetObjectMgr.instance.objectCaching.Find(static one => one is BasePlayer && one != GetCurrentPlayer())
                );
                return SceneObject.FindActive("TargetContextMenu");
            },
            static () => TargetContextMenu.SetActiveContextMenu(null)
        ),
        ["NewsColumn"] = (static game => TellAll(game), HearNothing),
        ["NewsColumnInWindow"] = (
            static game =>
            {
                // The window is opened before the notices are sent. The result of TellAll is
                // dropped, because this entry is about the window and returns that.
                GameUIWndMgr.instance.OpenWindow(eMenuType.Collection, true);
                TellAll(game);
                return GameUIWndMgr.TryGetWnd(eMenuType.Collection);
            },
            static () =>
            {
                HearNothing();
                GameUIWndMgr.instance.CloseAllWindows();
            }
        ),
        ["PopupDialog"] = (
            static game =>
            {
                PopupDialog.instance.CallDialog(0, Greeting);
                game.Settle(3);
                return PopupDialog.instance.Owner;
            },
            static () =>
            {
                // The dialog may have ended by itself or by a tap before Close runs, hence the
                // check.
                if (PopupDialog.IsOpen)
                    PopupDialog.instance.DialogClose();
            }
        ),
        ["PopupRevival"] = (
            static _ =>
            {
                PopupRevival.SetRevival(eEntityType.PlayerCharacter, "Bryn", null);
                return PopupUIWnd.Existing("PopupRevival");
            },
            PopupRevival.Close
        ),
        ["PopupTutorial2"] = (
            static game =>
            {
                // The switch has to be on before the tutorial is asked for. The lesson shown is
                // the first row of the table, so reordering the table changes it.
                game.SeesLessons = true;
                PopupTutorial2.RefreshTutorial(GExcelTableMgr.TutorialTable.arrayData[0].TutorialID);
                game.Settle();
                return SceneObject.FindActive("PopupTutorial2");
            },
            PopupTutorial2.End
        ),
        ["MsgBox"] = (
            static _ =>
            {
                // The callback is empty, so an answer has no effect beyond the box. This entry and
                // SMsgBox both find their box as any BoxPopup, so one must be dismissed before the
                // other opens, or the lookup could return the wrong one.
                GameMsgCore.Ask(GetLanguageText("UI_System_Notice"), GetLanguageText("UI_Warp_FriendPosition"), static () => { });
                return SceneObject.FindAny<BoxPopup>().Owner;
            },
            static () => MsgBox.instance.Dismiss()
        ),
        ["SMsgBox"] = (
            static _ =>
            {
                SMsgBox.instance.CreateMsgBox(
                    GetLanguageText("UI_System_Notice"),
                    GetLanguageText("UI_Warp_FriendPosition"),
                    eMsgBoxType.YesNo,
                    static (_, _) => { }
                );
                return SceneObject.FindAny<BoxPopup>().Owner;
            },
            static () => SMsgBox.instance.Dismiss()
        ),
        ["PowerSavingUI"] = (
            static _ =>
            {
                PowerSavingMgr.instance.SetSavingMode(true);
                return SceneObject.FindActive("PowerSavingUI");
            },
            static () => PowerSavingMgr.instance.Stop()
        ),
        ["GraphicSettingUI"] = Account(
            "GraphicSettingUI",
            static window => ((GraphicSettingUI)window).ShowGraphicSettingUI(isShowCancel: true)
        ),
        ["LinkAccountUI"] = Account("LinkAccountUI"),
        ["MoveAccountUI"] = Account(
            "MoveAccountUI",
            static window => ((MoveAccountUI)window).SetData(Signed(SERVICE_PROVIDER.GUEST, 3), Signed(SERVICE_PROVIDER.TOLEN, 60))
        ),
        ["OfficialAccountUI"] = Account("OfficialAccountUI"),
        ["SelectAccountUI"] = Account(
            "SelectAccountUI",
            static window => ((SelectAccountUI)window).SetData(Signed(SERVICE_PROVIDER.GUEST, 3), Signed(SERVICE_PROVIDER.TOLEN, 60))
        ),
        ["SelectLanguageUI"] = Account("SelectLanguageUI"),
        ["SelectNationUI"] = Account("SelectNationUI"),
    };

    /// <summary>A page for accounts, which the title can open, too.</summary>
    static (Func<Game, SceneObject>, Action) Account(string name, Action<Login_BaseUI> fill = null) =>
        (
            _ =>
            {
                // The page arrives as its base type, so a fill action casts it to the class that
                // belongs to the name; without a fill the page is left as created. Close shuts
                // whichever account page was opened last, so no other may be opened in between.
                var window = LoginUI.GetCreateUI(name);
                fill?.Invoke(window);
                return window.Owner;
            },
            static () => LoginUI.CloseLastUI()
        );

    /// <summary>
    /// Provider and level are what tells two sign-ins apart, for example a guest at level 3 from
    /// another account at level 60; hero, server and time are the same. The cast narrows the stamp,
    /// which therefore has to fit into an int.
    /// </summary>
    static SERVICE_PROVIDER_INFO Signed(SERVICE_PROVIDER by, int level) =>
        new()
        {
            service_provider = by,
            last_server_id = 1,
            last_time = (int)GameServer.Stamp,
            last_char_info = new SERVER_CHAR_INFO
            {
                char_name = "Ash",
                char_class = 1,
                char_level = level,
            },
        };
}
