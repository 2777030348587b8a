/*
 * Fills the hero list and the panel beside it from the shared UserInfo, whose entryCharInfoList
 * and selectedCharId decide what is drawn. ShowCharSlot sorts that list and repairs the selection,
 * then Refresh draws the rows and the description; pressing a hero's row changes the selection and
 * runs Refresh again. OnUpdate drops heroes whose time has run out and redraws the rows when a
 * shown time changes. Entering, renaming and deleting check the selected hero again at the click
 * and then send a request, without changing the list themselves. OnCreated must have run before
 * ShowCharSlot, which closes the two popups found there.
 */
namespace Vandor.Client;

/// <summary>Component that lists the player's heroes, to enter the world with one, rename or delete him.</summary>
public sealed class SlotPlayer : Component
{
    /// <summary>
    /// How long a deleted hero stays in the list, counted from delete_time: deleted at noon, he is
    /// removed at noon the next day.
    /// </summary>
    static readonly TimeSpan Kept = TimeSpan.FromDays(1);
    /// <summary>
    /// Local Y of the name in a hero's row. The row for creating a hero uses 0, as it has no second
    /// text.
    /// </summary>
    const float NameUp = 14;

    static UserInfo User => UserDataMgr.myUserInfo;
    /// <summary>
    /// Searched anew on each use, so it follows changes to the list and the selection. It is null
    /// when no hero has the selected id, as with -1 for an empty list; a pattern such as {
    /// delete_time: 0 } rejects that case too.
    /// </summary>
    static EntryCharInfo Selected => User.entryCharInfoList.Find(info => info.char_id == User.selectedCharId);

    SceneObject mRenamePopup,
        mDeletePopup;
    /// <summary>
    /// Null unless a request to enter is running. It takes precedence over WhyNotWhileDeleted
    /// wherever the two are combined.
    /// </summary>
    string _whyNotWhileEntering;
    /// <summary>
    /// Result of MinutesLeft when the rows were last drawn, with which OnUpdate notices that a
    /// shown time is outdated.
    /// </summary>
    int _minutesLeft;

    protected override void OnCreated()
    {
        mRenamePopup = GUtilCore.GetChild(Owner, "Rename");
        mDeletePopup = GUtilCore.GetChild(Owner, "Delete");
    }

    public void ShowCharSlot()
    {
        // The answer to an open question applies to whichever hero is selected at that moment, and
        // the selection may change below.
        CloseQuestion();
        // Oldest hero first. The sort must be stable: heroes created in the same second keep their order.
        var sorted = User.entryCharInfoList.OrderBy(info => info.create_time).ToList();
        // ToList has already made a copy. A lazy query would read the list only after it was
        // cleared and find nothing.
        User.entryCharInfoList.Clear();
        User.entryCharInfoList.AddRange(sorted);
        // A selected hero who isn't deleted stays selected. Otherwise the newest one who isn't
        // deleted is taken, then the oldest deleted one, then -1. With A, B and C in order of
        // creation and B deleted while selected, C is selected.
        if (Selected is not { delete_time: 0 })
            User.SetSelectedSimpleCharId((sorted.FindLast(info => info.delete_time == 0) ?? sorted.FirstOrDefault())?.char_id ?? -1);
        Refresh();
    }

    void Refresh()
    {
        ShowRows();
        GUtil.SetUILabelText(
            Owner,
            "LEFT/txt_char_list",
            $"{GetLanguageText("UI_CharacterSelection_CharacterList")}   [9aa0a8]{User.entryCharInfoList.Count}/{CharSelectWnd.MaxCharacters}"
        );
        ShowDescription();
    }

    void ShowRows()
    {
        // Stored with each drawing, so that OnUpdate doesn't draw the same minutes a second time.
        _minutesLeft = MinutesLeft();
        // A copy, because the null added for the row that creates a hero must not get into the
        // shared list, where Selected and MinutesLeft read fields of each entry. Deleted heroes
        // still count as occupied slots here.
        List<EntryCharInfo> rows = [.. User.entryCharInfoList];
        if (rows.Count < CharSelectWnd.MaxCharacters)
            rows.Add(null);
        GUtil.FillRows(GUtilCore.GetChild(Owner, "LEFT/UITable"), rows, SetPlayerInfo);
    }

    /// <summary>Sum for all deleted heroes. It changes whenever one of their rows has to show another time.</summary>
    static int MinutesLeft() => User.entryCharInfoList.Sum(static info => info.delete_time == 0 ? 0 : (int)TimeLeft(info).TotalMinutes);

    // The list may stay open until a deleted hero is removed. The server doesn't report that.
    protected override void OnUpdate()
    {
        // Removal comes first and goes through ShowCharSlot, because the removed hero may have
        // been the selected one and the count of heroes changes as well.
        if (User.entryCharInfoList.RemoveAll(static info => info.delete_time != 0 && TimeLeft(info) == TimeSpan.Zero) > 0)
            ShowCharSlot();
        else if (_minutesLeft != MinutesLeft())
            ShowRows();
    }

    /// <summary>Time until a deleted hero is removed and his slot is free.</summary>
    static TimeSpan TimeLeft(EntryCharInfo info)
    {
        // Cut off at zero, which OnUpdate takes as the sign to remove the hero. Deleted 20 hours
        // ago, he has 4 hours left.
        var left = GTimeMgr.CalcDateTime_SVR(info.delete_time, false) + Kept - GTimeMgr.GetNow_Server();
        return left > TimeSpan.Zero ? left : TimeSpan.Zero;
    }

    static string TimeLeftText(string key, EntryCharInfo info)
    {
        // TotalHours is needed because Hours starts again at 0 after a full day: 24 hours left
        // gives 24 and 0, and 23:59:30 gives 23 and 59.
        var left = TimeLeft(info);
        return StringFormatKey(key, (int)left.TotalHours, left.Minutes);
    }

    static string ClassAndLevel(EntryCharInfo info) =>
        $"{GetLanguageText(CharSelectWnd.ClassKey(info.class_id))}  {StringFormatKey("UI_Char_Level", info.level)}";

    /// <summary>
    /// Draws a hero, or the row for creating one if info is null. Visibility is set both on and
    /// off, so the result doesn't depend on what the row showed before.
    /// </summary>
    void SetPlayerInfo(SceneObject row, EntryCharInfo info)
    {
        GUtilCore.SetActive(row, "spr_plus_icon", info == null);
        GUtilCore.SetActive(row, "spr_class_icon", info is { delete_time: 0 });
        GUtil.SetUILabelText(
            row,
            "txt_char_name",
            info == null ? GetLanguageText("UI_CharacterSelection_Create") : GUtilCore.Literal(info.name)
        );
        var name = GUtilCore.GetChild(row, "txt_char_name").Transform;
        name.LocalPosition = name.LocalPosition with { Y = info == null ? 0 : NameUp };
        GUtil.SetUILabelText(row, "txt_level", info is { delete_time: 0 } ? ClassAndLevel(info) : "");
        GUtilCore.SetActive(row, "spr_deleting_bg", info is { delete_time: not 0 });
        if (info != null)
        {
            GUtil.SetUISprite(row, "spr_class_icon", CharSelectWnd.ClassIcon(info.class_id));
            if (info.delete_time != 0)
                GUtil.SetUILabelText(
                    row,
                    "spr_deleting_bg/txt_delete_remaintime",
                    TimeLeftText("UI_CharacterSelection_Delete_RemainingTime", info)
                );
        }
        else
            CharSelectWnd.ShowReward(row, "btn_recommend_server_reward");
        if (info != null)
            GUtilCore.SetActive(row, "btn_recommend_server_reward", false);
        var button = row.Get<Button>();
        GUtil.SetUIButtonSprite(button, info != null && info.char_id == User.selectedCharId ? "row_on" : "row");
        GUtil.SetUIButtonOnClickEvent(button, () => SlotPress(info));
    }

    /// <summary>
    /// A deleted hero can be selected as well: his description appears and the message tells how
    /// long he remains, while entering and deleting stay blocked.
    /// </summary>
    void SlotPress(EntryCharInfo info)
    {
        if (info == null)
        {
            CharSelectWnd.instance.ChangeUI(create: true);
            return;
        }
        User.SetSelectedSimpleCharId(info.char_id);
        Refresh();
        if (info.delete_time != 0)
            GameMsgCore.instance.Show_GameMsgBox(
                GetLanguageText("UI_CharacterSelection_CantCreateCharacter"),
                $"{GetLanguageText("UI_CharacterSelection_CantCreate_Desc")}\n[ff8a6a]{TimeLeftText("UI_CharacterSelection_RemainingTime_Popup", info)}[-]"
            );
    }

    void ShowDescription()
    {
        GUtilCore.SetActive(Owner, "RIGHT", Selected != null);
        GUtilCore.SetActive(Owner, "LEFT/btn_char_delete", Selected != null);
        if (Selected is not { } info)
        {
            CharSelectWnd.instance._cDemoCharUI.Clear();
            return;
        }
        ShowDeleteButton();
        GUtil.SetUISprite(Owner, "RIGHT/spr_class", CharSelectWnd.ClassIcon(info.class_id));
        GUtil.SetUILabelText(Owner, "RIGHT/txt_nickname", GUtilCore.Literal(info.name));
        GUtil.SetUILabelText(Owner, "RIGHT/txt_class", ClassAndLevel(info));
        GUtil.SetUILabelText(
            Owner,
            "RIGHT/txt_location_name",
            GExcelTableMgr.ZoneTable.TryGetData(info.last_zone_id) is { } zone ? GetLanguageText(zone.Name) : ""
        );
        GUtil.SetUILabelText(Owner, "RIGHT/txt_power_value", GUtilCore.NumberToCommaText(info.battle_power));
        // At the maximum level the gauge is full.
        var grown =
            info.level >= ConstDataMgr.GetDesignerConfigValue("MaxLevel", int.MaxValue)
                ? 1
                : (float)info.exp / Math.Max(1, GExcelTableMgr.PlayerCharacterLevelTable.TryGetData(info.level)?.RequireExp ?? 1);
        // The gauge takes a fraction and the text a percentage: 250 of 1000 required points give
        // 0.25 and 25. A missing level row or a requirement of 0 counts as 1, which avoids
        // dividing by zero.
        GUtil.SetUILabelText(Owner, "RIGHT/txt_exp_value", GUtilCore.NumberToTextF2(grown * 100) + "%");
        var gauge = GUtilCore.GetChild<Slider>(Owner, "RIGHT/gauge_exp");
        if (gauge != null)
            gauge.Value = grown;
        // A logout time of 0 is shown as "-". A time slightly ahead of the client's clock would
        // give negative seconds, so these become 0.
        GUtil.SetUILabelText(
            Owner,
            "RIGHT/txt_connected_time",
            info.last_logout_time == 0
                ? "-"
                : ChangeBeforeTimeSecToOneString(
                    Math.Max(0, (int)(GTimeMgr.GetNow_UTC() - GTimeMgr.CalcDateTime_UTC0(info.last_logout_time)).TotalSeconds),
                    -1
                )
        );
        SetWorldEnterButton(_whyNotWhileEntering ?? WhyNotWhileDeleted);
        CharSelectWnd.instance._cDemoCharUI.SetDemoChar(info);
    }

    /// <summary>
    /// Null means that nothing stands in the way. Without a selected hero the pattern fails, so
    /// there is a reason then too.
    /// </summary>
    static string WhyNotWhileDeleted => Selected is { delete_time: 0 } ? null : GetLanguageText("UI_CharacterSelection_CantCreate_Desc");

    /// <summary>Disables deleting while the server is asked to let a hero enter the world: he could be there a moment later.</summary>
    public void SetEntering(bool isEntering)
    {
        // Set before the two calls below, since both buttons depend on it. Once it is null again,
        // a deleted hero still stays locked by the second reason.
        _whyNotWhileEntering = isEntering ? GetLanguageText("UI_LogIn_Entering_World_Requesting") : null;
        SetWorldEnterButton(_whyNotWhileEntering ?? WhyNotWhileDeleted);
        ShowDeleteButton();
    }

    void ShowDeleteButton()
    {
        var (button, whyNot) = (GUtilCore.GetChild<Button>(Owner, "LEFT/btn_char_delete"), _whyNotWhileEntering ?? WhyNotWhileDeleted);
        GUtil.SetUIButtonEnable(button, whyNot == null);
        WhyNot.Tell(button, whyNot);
    }

    void SetWorldEnterButton(string whyNot) =>
        CharSelectWnd.SetStartButton(GUtilCore.GetChild<Button>(Owner, "RIGHT/btn_world_enter"), whyNot);

    [Callable]
    public void OnClick_WorldEnter()
    {
        // Enter also presses this button while the question to rename or delete a hero is open.
        if (Selected is not { delete_time: 0 } info || mRenamePopup.Active || mDeletePopup.Active)
            return;
        // Only heroes who aren't deleted count here, unlike in ShowRows. Having exactly the
        // maximum is allowed.
        if (User.entryCharInfoList.Count(hero => hero.delete_time == 0) > CharSelectWnd.MaxCharacters)
        {
            GameMsgCore.instance.Show_GameMsgBoxKey("UI_System_Notice", "UI_LogIn_OverMaxCharacterSlot");
            return;
        }
        // A hero with '#' in his name must be renamed first. OnClick_RenameOk only sends the new
        // name and doesn't continue with entering.
        if (info.name.Contains('#'))
        {
            Ask(mRenamePopup);
            return;
        }
        CharSelectWnd.instance.SetWorldEnterButton(false);
        CharSelectWnd.instance.RequestEntry(info.char_id);
    }

    // ---- Popups for renaming and deleting, in which the player types a name

    static void Ask(SceneObject popup)
    {
        var input = GUtilCore.GetChild<TextInput>(popup, "input_nickname");
        // The popups are only hidden and shown again, so the text typed last time would otherwise
        // still be there.
        input.Text = "";
        popup.SetActive(true);
        OpenMotion.Play(popup);
        input.Focused = true;
    }

    /// <summary>Closes the open popup for the back key; false if there was none.</summary>
    [Callable]
    public bool CloseQuestion()
    {
        // Read before the popups are hidden, or the result would be false in any case.
        var open = mRenamePopup.Active || mDeletePopup.Active;
        mRenamePopup.SetActive(false);
        mDeletePopup.SetActive(false);
        return open;
    }

    [Callable]
    public void OnClick_CharDelete()
    {
        if (Selected is not { delete_time: 0 } info)
            return;
        GUtil.SetUILabelText(mDeletePopup, "txt_des", StringFormatKey("UI_CharacterSelection_Delete_Desc", GUtilCore.Literal(info.name)));
        Ask(mDeletePopup);
    }

    [Callable]
    public void OnClick_DeleteOk()
    {
        if (!mDeletePopup.Active || Selected is not { } info)
            return;
        // Taken as typed, without trimming, and compared exactly: for a hero "Anna", "anna" is
        // refused. The popup closes either way, so another try starts with the delete button.
        var typed = GUtilCore.GetChild<TextInput>(mDeletePopup, "input_nickname").Text;
        CloseQuestion();
        if (typed == info.name)
            GamePacket.instance.SendReq_DeleteChar(info.char_id);
        else
            GameMsgCore.instance.Show_GameMsgBoxKey("UI_CharacterSelection_Delete", "UI_CharacterSelection_Delete_WrongName");
    }

    [Callable]
    public void OnClick_RenameOk()
    {
        if (!mRenamePopup.Active || Selected is not { } info)
            return;
        var name = GUtilCore.GetChild<TextInput>(mRenamePopup, "input_nickname").Text.Trim();
        // A refused name leaves the popup open with its text, so that the player can correct it.
        if (IsNotPossibleName(name))
        {
            GameMsgCore.instance.Show_GameMsgBoxKey("UI_CharacterSelection_Create_Error_Title", "SVR_ERROR_CHAR_WRONG_NAME");
            return;
        }
        CloseQuestion();
        GamePacket.instance.SendReq_RenameChar(info.char_id, name);
    }

    [Callable]
    public void OnClick_SceneBack() => ReConnectUIMgr.instance.LoginSceneChange();
}
