/*
 * Lets the player choose a game server, either from the grouped list or through one of his heroes,
 * and shows the queue of a full server. SelectGameServerUI keeps the choice in its fields, and a
 * click changes them and calls Fill, which builds tabs and rows anew from GameServerMgr. Both ways
 * end in Take, which hands the server to LoginUI and closes the list. FindMyCharacterUI sits below
 * the list window in the scene and reaches Take through its parent.
 */
namespace Vandor.Client;

/// <summary>Helpers that describe a game server and its heroes in the lists of the title screen.</summary>
static class ServerRows
{
    /// <summary>
    /// A closed server is reported as down whatever its load. For open ones the limits are
    /// exclusive: 80 is crowded, 79 and 50 are normal, 49 is good.
    /// </summary>
    public static string StateText(SERVER_INFO server) =>
        !GameServerMgr.IsOpen(server) ? "[9aa0a8]" + GetLanguageText("UI_LogIn_ServerState_Down")
        : server.session_ratio > 79 ? "[ff8a6a]" + GetLanguageText("UI_LogIn_ServerState_Crowd")
        : server.session_ratio > 49 ? "[ffd27a]" + GetLanguageText("UI_LogIn_ServerState_Nomal")
        : "[8fe08a]" + GetLanguageText("UI_LogIn_ServerState_Good");

    /// <summary>
    /// Used by both lists, so the hero rows of both need children with these names. A logout time
    /// of 0 leaves the date empty.
    /// </summary>
    public static void FillHero(SceneObject row, SERVER_CHAR_INFO hero)
    {
        GUtilCore.GetChild<RankBadge>(row, "Rank").Show(hero.char_class, hero.char_level);
        GUtil.SetUILabelText(row, "txt_nickname", GUtilCore.Literal(hero.char_name));
        GUtil.SetUILabelText(row, "txt_class", GetLanguageText(CharSelectWnd.ClassKey(Convert_ClassId(hero.char_class))));
        GUtil.SetUILabelText(
            row,
            "txt_last_connected",
            hero.logout_time > 0 ? GTimeMgr.MomentText(hero.logout_time, "yyyy-MM-dd HH:mm:ss") : ""
        );
    }
}

/// <summary>Window that lists the game servers by group, with their load and the player's heroes there.</summary>
public sealed class SelectGameServerUI : Login_BaseUI
{
    /// <summary>
    /// The first is the server that is marked and will be taken; the second stays as given to
    /// ActivateUI, so that Take can tell whether the player changed it.
    /// </summary>
    SERVER_INFO mSelectedServerInfo,
        mLastConnectedServerInfo;
    int mSelectGroupKey;
    bool mHasChosen;

    static GameServerMgr Servers => GameServerMgr.instance;

    public void ActivateUI(SERVER_INFO current)
    {
        // If the window is already open, only its contents are renewed; the player's tab and
        // choice stay.
        if (Owner.Active)
        {
            Fill();
            return;
        }
        mSelectedServerInfo = mLastConnectedServerInfo = current;
        (mSelectGroupKey, mHasChosen) = (Groups()[0], false);
        Owner.SetActive(true);
        LoginUI.AddUI(Owner.Name, this, isScene: true);
        Fill();
    }

    /// <summary>
    /// Undoes AddUI however the window gets disabled, not just through CloseUI.
    /// </summary>
    protected override void OnDisabled() => LoginUI.Forget(this);

    /// <summary>Ids of the server groups: the recommended servers first, then the others in the order of their first servers.</summary>
    static List<int> Groups()
    {
        List<int> groups = Servers.IsHaveRecommendServer() ? [GConsts.SERVERGROUP_RECOMMEND_ID] : [];
        // Example: servers in groups 2, 1, 2 and -1 give 2, 1, after the recommended group if
        // there is one. Negative ids mark no tab of their own.
        groups.AddRange(
            Servers
                .GameServerList.Where(server => !server.is_pcstyle_server)
                .Select(server => ConstLogin.GetServerGroupId(server.server_id))
                .Where(group => group >= 0)
                .Distinct()
        );
        // The result must not be empty, because ActivateUI takes its first element.
        return groups.Count > 0 ? groups : [-1];
    }

    /// <summary>
    /// AsEnumerable selects the LINQ Reverse, which yields a reversed copy. The Reverse of a List
    /// would turn the manager's own list round at each call.
    /// </summary>
    static List<SERVER_INFO> ServersOf(int group) =>
        group == GConsts.SERVERGROUP_RECOMMEND_ID
            ? [.. Servers.RecommendServerList.AsEnumerable().Reverse()]
            : Servers.GameServerList.FindAll(server => !server.is_pcstyle_server && ConstLogin.GetServerGroupId(server.server_id) == group);

    void Fill()
    {
        GUtil.FillRows(
            GUtilCore.GetChild(Owner, "TabBtnList"),
            Groups(),
            (tab, group) =>
            {
                var name =
                    group == GConsts.SERVERGROUP_RECOMMEND_ID
                        ? "UI_LogIn_RecommendServer"
                        : GExcelTableMgr.ServerGroupTable.TryGetData(group)?.Name ?? "";
                GUtil.SetUILabelText(tab, "txt", GetLanguageText(name));
                GUtil.SetUIButtonSprite(tab.Get<Button>(), group == mSelectGroupKey ? "tab_on" : "tab");
                GUtil.SetUIButtonOnClickEvent(
                    tab.Get<Button>(),
                    () =>
                    {
                        // Changing the tab leaves the selected server alone. The scroll position
                        // is reset after Fill, since it belonged to the rows of the other group.
                        mSelectGroupKey = group;
                        Fill();
                        GUtilCore.GetChild<ScrollView>(Owner, "ScrollView").ResetPosition();
                    }
                );
            }
        );
        GUtil.FillRows(GUtilCore.GetChild(Owner, "ScrollView/Table"), ServersOf(mSelectGroupKey), FillServer);
        var heroes = Servers.CreatedMyCahrInfoList.Count;
        var button = GUtilCore.GetChild<Button>(Owner, "btn_mychar");
        GUtil.SetUIButtonEnable(button, heroes > 0);
        WhyNot.Tell(button, GetLanguageText("UI_Login_NoHeroes"));
        GUtil.SetUIButtonLabel(button, GetLanguageText("UI_CommonText_MyCharacter") + (heroes > 0 ? $" ({heroes})" : ""));
    }

    const int RowHeight = 58,
        HeroHeight = 51;

    void FillServer(SceneObject row, SERVER_INFO server)
    {
        var heroes = Servers.CreatedMyCahrInfoList.FindAll(hero => hero.server_id == server.server_id);
        GUtil.SetUILabelText(row, "txt_server_name", LoginUI.ServerName(server.server_id));
        GUtil.SetUILabelText(row, "txt_server_state", ServerRows.StateText(server));
        GUtilCore.SetActive(row, "font_server_lastconnet", server.server_id == LoginPacket.LastConnectedWorld);
        GUtilCore.SetActive(row, "font_server_recommend", server.is_recommended_server);
        GUtilCore.SetActive(row, "font_new", server.is_new_server);
        GUtilCore.SetActive(row, "spr_character_icon", heroes.Count > 0);
        GUtil.SetUILabelText(row, "txt_character_count", heroes.Count > 0 ? heroes.Count.ToString() : "");
        GUtil.FillRows(GUtilCore.GetChild(row, "tween"), heroes, ServerRows.FillHero);
        // The row grows with its heroes: none gives 58, two give 58 + 2 * 51 = 160.
        row.Get<Widget>().Height = RowHeight + HeroHeight * heroes.Count;
        var button = row.Get<Button>();
        // The recommended servers are a proposal, so none of them is marked before the player has clicked one.
        var isMarked = server == mSelectedServerInfo && (mHasChosen || mSelectGroupKey != GConsts.SERVERGROUP_RECOMMEND_ID);
        GUtil.SetUIButtonSprite(button, isMarked ? "row_on" : "row");
        GUtil.SetUIButtonOnClickEvent(
            button,
            () =>
            {
                (mSelectedServerInfo, mHasChosen) = (server, true);
                Fill();
            }
        );
    }

    /// <summary>
    /// Closing by the button confirms the choice. Without a click this is the server given to
    /// ActivateUI, even if the recommended tab shows no mark; if that was null, the first server of
    /// the shown group is taken.
    /// </summary>
    [Callable]
    public void OnClick_SelectGameServerUI_Close() => Take(mSelectedServerInfo ?? ServersOf(mSelectGroupKey).FirstOrDefault());

    public void Take(SERVER_INFO server)
    {
        // Only a real change is tracked, but LoginUI is told in either case.
        if (server != mLastConnectedServerInfo)
            TrackingMgr.instance.FirstTimeExperience(TrackingMgr.FIRST_SERVER_CHANGE);
        LoginUI.instance.OnChange_GameServerSelect(server);
        CloseUI();
    }

    [Callable]
    public void OnClick_FindMyCharacter() => GUtilCore.GetChild<FindMyCharacterUI>(Owner, "MyCharListUI").ActivateUI();

    /// <summary>Closes the list; the chosen server stays as it was.</summary>
    public override bool CloseUI()
    {
        // The hero window is switched off separately, or it would still be active when the list is
        // next opened.
        GUtilCore.SetActive(Owner, "MyCharListUI", false);
        Owner.SetActive(false);
        return true;
    }
}

/// <summary>Window that lists all heroes of the account with their servers. A click on one chooses his server.</summary>
public sealed class FindMyCharacterUI : Login_BaseUI
{
    public void ActivateUI()
    {
        Owner.SetActive(true);
        LoginUI.AddUI(Owner.Name, this, isScene: true);
        // Heroes whose server isn't known to GameServerMgr are left out, which is why the row code
        // can use the server without a null check.
        GUtil.FillRows(
            GUtilCore.GetChild(Owner, "ScrollView/Table"),
            GameServerMgr.instance.CreatedMyCahrInfoList.FindAll(hero => GameServerMgr.instance.GetGameServerInfo(hero.server_id) != null),
            (row, hero) =>
            {
                var server = GameServerMgr.instance.GetGameServerInfo(hero.server_id);
                ServerRows.FillHero(row, hero);
                GUtil.SetUILabelText(row, "txt_server_name", LoginUI.ServerName(server.server_id));
                GUtil.SetUILabelText(row, "txt_server_state", ServerRows.StateText(server));
                // Take closes the list together with this window. The lookup needs this object to
                // stay a direct child of the one with SelectGameServerUI.
                GUtil.SetUIButtonOnClickEvent(row.Get<Button>(), () => Transform.Parent.Owner.Get<SelectGameServerUI>().Take(server));
            }
        );
    }

    protected override void OnDisabled() => LoginUI.Forget(this);

    public override bool CloseUI()
    {
        Owner.SetActive(false);
        return true;
    }
}

/// <summary>Window with the player's position in the queue of a full server.</summary>
public sealed class ServerWaitUI : Component
{
    int mServerId;

    public void SetServerWaitUI(int serverId, int waitCount)
    {
        // Kept for OnClick_Cancel, which has to name the server whose queue is left. The method
        // can be called again to show a new position.
        mServerId = serverId;
        Owner.SetActive(true);
        GUtil.SetUILabelText(Owner, "txt_title", LoginUI.ServerName(serverId));
        GUtil.SetUILabelText(Owner, "txt_desc", StringFormatKey("UI_LogIn_ServerState_CrowdWaitLine", waitCount));
    }

    [Callable]
    public void OnClick_Cancel()
    {
        // Only sends the request and waits for the answer; the window isn't hidden here.
        LoginPacket.instance.SendReq_CancelConnect(mServerId);
        LoginUI.instance.AwaitAnswer();
    }
}
