namespace Vandor.Client;

/// <summary>The stage with one hero on it, and beside him either the list of mine or the making of a new one.</summary>
public sealed class CharSelectWnd : BaseUIWndSingletonDestroyOnLoad<CharSelectWnd>
{
    public const int MaxCharacters = 4;
    const float CreatePatience = 10;

    SlotPlayer _slotPlayer;
    SlotCreate _slotCreate;

    public DemoCharUI _cDemoCharUI { get; private set; }
    static UserInfo User => UserDataMgr.myUserInfo;

    protected override void AwakeSelf()
    {
        _slotPlayer = GUtilCore.GetChild<SlotPlayer>(Owner, "SLOT_PLAYER");
        _slotCreate = GUtilCore.GetChild<SlotCreate>(Owner, "SLOT_CREATE");
    }

    protected override void OnStarted()
    {
        _cDemoCharUI = SceneObject.FindAny<DemoCharUI>();
        ReConnectUIMgr.SceneBackAction = Back;
        ChangeUI(create: User.entryCharInfoList.Count == 0);
    }

    public override void WndRefresh() => ChangeUI(create: false);

    public void ChangeUI(bool create)
    {
        _slotPlayer.Owner.SetActive(!create);
        _slotCreate.Owner.SetActive(create);
        if (create)
            _slotCreate.Show();
        else
            _slotPlayer.ShowCharSlot();
    }

    bool Back()
    {
        if (!_slotCreate.Owner.Active || User.entryCharInfoList.Count == 0)
            return false;
        ChangeUI(create: false);
        return true;
    }

    /// <summary>A hero who was made just now goes straight into the world.</summary>
    public void WorldEnter() => GamePacket.instance.SendReq_EnterChar(User.selectedCharId);

    public void SetWorldEnterButton(bool enable) => _slotPlayer.SetWorldEnterButton(enable);

    public void SetCreateCharButton(bool enable)
    {
        _slotCreate.SetCreateButton(enable);
        Cancel(EnableCreate);
        // A lost answer must not block the button for good.
        if (!enable)
            Delay(EnableCreate, CreatePatience);
    }

    void EnableCreate() => _slotCreate.SetCreateButton(true);

    public static string ClassKey(ePlayerClassId id) =>
        "Class_" + (id is > ePlayerClassId.Unknown and < ePlayerClassId.Max ? id : ePlayerClassId.Slayer);
}

/// <summary>My heroes: who they are, and into the world with one of them.</summary>
public sealed class SlotPlayer : Component
{
    static UserInfo User => UserDataMgr.myUserInfo;
    static EntryCharInfo Selected => User.entryCharInfoList.Find(info => info.char_id == User.selectedCharId);

    public void ShowCharSlot()
    {
        User.entryCharInfoList.Sort((a, b) => a.create_time.CompareTo(b.create_time));
        if (Selected == null)
            User.SetSelectedSimpleCharId(User.entryCharInfoList.LastOrDefault()?.char_id ?? -1);
        List<EntryCharInfo> rows = [.. User.entryCharInfoList];
        if (rows.Count < CharSelectWnd.MaxCharacters)
            rows.Add(null);
        GUtil.FillRows(GUtilCore.GetChild(Owner, "LEFT/UITable"), rows, Fill);
        GUtil.SetUILabelText(
            Owner,
            "LEFT/txt_char_list",
            $"{ConstUtil.GetLanguageText("UI_Char_Select")}   [9aa0a8]{User.entryCharInfoList.Count}/{CharSelectWnd.MaxCharacters}"
        );
        ShowDescription();
    }

    const float NameUp = 14;

    void Fill(SceneObject row, EntryCharInfo info)
    {
        GUtilCore.SetActive(row, "spr_plus_icon", info == null);
        GUtilCore.SetActive(row, "spr_class_icon", info != null);
        GUtil.SetUILabelText(row, "txt_char_name", info == null ? ConstUtil.GetLanguageText("UI_Char_Create") : info.name);
        var name = GUtilCore.GetChild(row, "txt_char_name").Transform;
        name.LocalPosition = name.LocalPosition with { Y = info == null ? 0 : NameUp };
        GUtil.SetUILabelText(
            row,
            "txt_level",
            info == null
                ? ""
                : $"{ConstUtil.GetLanguageText(CharSelectWnd.ClassKey(info.class_id))}  {ConstUtil.StringFormatKey("UI_Char_Level", info.level)}"
        );
        if (info != null)
            GUtil.SetUISprite(row, "spr_class_icon", "class_" + info.class_id.ToString().ToLowerInvariant());
        var button = row.Get<Button>();
        GUtil.SetUIButtonSprite(button, info != null && info.char_id == User.selectedCharId ? "row_on" : "row");
        GUtil.SetUIButtonOnClickEvent(
            button,
            () =>
            {
                if (info == null)
                {
                    CharSelectWnd.instance.ChangeUI(create: true);
                    return;
                }
                User.SetSelectedSimpleCharId(info.char_id);
                ShowCharSlot();
            }
        );
    }

    void ShowDescription()
    {
        GUtilCore.SetActive(Owner, "RIGHT", Selected != null);
        if (Selected is not { } info)
        {
            CharSelectWnd.instance._cDemoCharUI.Clear();
            return;
        }
        GUtil.SetUISprite(Owner, "RIGHT/spr_class", "class_" + info.class_id.ToString().ToLowerInvariant());
        GUtil.SetUILabelText(Owner, "RIGHT/txt_nickname", info.name);
        GUtil.SetUILabelText(
            Owner,
            "RIGHT/txt_class",
            $"{ConstUtil.GetLanguageText(CharSelectWnd.ClassKey(info.class_id))}   {ConstUtil.StringFormatKey("UI_Char_Level", info.level)}"
        );
        GUtil.SetUILabelText(
            Owner,
            "RIGHT/txt_location_name",
            GExcelTableMgr.ZoneTable.TryGetData(info.last_zone_id) is { } zone ? ConstUtil.GetLanguageText(zone.Name) : ""
        );
        GUtil.SetUILabelText(Owner, "RIGHT/txt_power_value", GUtilCore.NumberToCommaText(info.battle_power));
        var needed = Math.Max(1, GExcelTableMgr.PlayerCharacterLevelTable.TryGetData(info.level)?.RequireExp ?? 1);
        GUtil.SetUILabelText(Owner, "RIGHT/txt_exp_value", GUtilCore.NumberToTextF2(info.exp * 100f / needed) + "%");
        var gauge = GUtilCore.GetChild<Slider>(Owner, "RIGHT/gauge_exp");
        if (gauge != null)
            gauge.Value = (float)info.exp / needed;
        SetWorldEnterButton(true);
        CharSelectWnd.instance._cDemoCharUI.SetDemoChar(info);
    }

    public void SetWorldEnterButton(bool enable) =>
        GUtil.SetUIButtonEnable(GUtilCore.GetChild<Button>(Owner, "RIGHT/btn_world_enter"), enable);

    [Callable]
    public void OnClick_WorldEnter()
    {
        if (Selected is not { } info)
            return;
        SetWorldEnterButton(false);
        GameMsgCore.instance.Show_SystemMsgText(
            "[70f38d]" + ConstUtil.GetLanguageText("UI_LogIn_Entering_World_Requesting"),
            new Vector3(0, -60, 0)
        );
        GamePacket.instance.SendReq_EnterChar(info.char_id);
    }

    [Callable]
    public void OnClick_CharDelete()
    {
        if (Selected is not { } info)
            return;
        GameMsgCore.instance.Show_GameMsgBox(
            ConstUtil.GetLanguageText("UI_Char_Delete"),
            ConstUtil.StringFormatKey("UI_Char_DeleteAsk", info.name),
            eMsgBoxType.YesNo,
            (_, isYes) =>
            {
                if (isYes)
                    GamePacket.instance.SendReq_DeleteChar(info.char_id);
            }
        );
    }

    [Callable]
    public void OnClick_SceneBack() => ReConnectUIMgr.instance.LoginSceneChange();
}

/// <summary>A new hero: one of four classes, a face, a name.</summary>
public sealed class SlotCreate : Component
{
    ePlayerClassId newClassType = ePlayerClassId.Slayer;
    int mHeadType;
    TextInput _inputNickName;

    public void Show()
    {
        _inputNickName = GUtilCore.GetChild<TextInput>(Owner, "RIGHT/input_nickname");
        _inputNickName.Text = "";
        SetCreateButton(true);
        SetClass(GUtilCore.Rand(1, 5));
    }

    [Callable]
    public void SetClass(int id)
    {
        newClassType = (ePlayerClassId)id;
        mHeadType = 0;
        for (var i = 1; i < (int)ePlayerClassId.Max; i++)
            GUtil.SetUIButtonSprite(GUtilCore.GetChild<Button>(Owner, $"LEFT/btn_class_{i}"), i == id ? "row_on" : "row");
        var key = CharSelectWnd.ClassKey(newClassType);
        GUtil.SetUILabelText(Owner, "RIGHT/txt_model_type_name", ConstUtil.GetLanguageText(key));
        GUtil.SetUILabelText(Owner, "RIGHT/txt_model_desc", ConstUtil.GetLanguageText(key + "_Desc"));
        GUtil.SetUISprite(Owner, "RIGHT/spr_model_mark", "class_" + newClassType.ToString().ToLowerInvariant());
        GUtil.SetUILabelText(Owner, "RIGHT/txt_skill", ConstUtil.GetLanguageText("UI_Char_SkillHint"));
        var skills = GExcelTableMgr.ClassSkillTable.arrayData.Where(row => row.ClassID == id && row.IsPreviewable == 1).Take(6).ToList();
        GUtil.FillRows(
            GUtilCore.GetChild(Owner, "RIGHT/Skills"),
            skills,
            (row, skill) =>
            {
                if (GExcelTableMgr.SkillTable.TryGetData(skill.SkillID) is { } data)
                    GUtil.SetUIButtonAtlasSprite(row.Get<Button>(), data.IconAtlas, data.IconSprite);
                GUtil.SetUIButtonOnClickEvent(row.Get<Button>(), () => Preview(skill.SkillID));
            }
        );
        Dress();
        CharSelectWnd.instance._cDemoCharUI.Play("StartAction", 0);
        Look(near: false);
    }

    void Dress()
    {
        for (var i = 0; i < 3; i++)
            GUtil.SetUIButtonSprite(GUtilCore.GetChild<Button>(Owner, $"LEFT/btn_face_{i}"), i == mHeadType ? "btn_over" : "btn");
        CharSelectWnd.instance._cDemoCharUI.SetTopTierChar((int)newClassType, mHeadType);
    }

    [Callable]
    public void SetHeadType(int headType)
    {
        mHeadType = headType;
        Dress();
        Look(near: true);
    }

    CharSelectCamera mCharSelectCamera;
    CharSelectCamera Camera => mCharSelectCamera = mCharSelectCamera != null ? mCharSelectCamera : SceneObject.FindAny<CharSelectCamera>();

    /// <summary>Faces are chosen from near, everything else shows the whole hero.</summary>
    void Look(bool near)
    {
        const float Time = 0.5f;
        if (Camera == null)
            return;
        Camera.DoZoomIn(near ? 2.1f : Camera.StartDistance, TweenEase.EaseInOut, Time);
        Camera.DoLookAtHeight(near ? 1.42f : 1.1f, TweenEase.EaseInOut, Time);
    }

    void Preview(int skillId)
    {
        if (GExcelTableMgr.SkillTable.TryGetData(skillId) is { } skill)
        {
            GUtil.SetUILabelText(
                Owner,
                "RIGHT/txt_skill",
                $"[ffd27a]{ConstUtil.GetLanguageText(skill.Name)}[-]\n{ConstUtil.GetLanguageText(skill.Descriptions)}"
            );
            CharSelectWnd.instance._cDemoCharUI.PlaySkill((int)newClassType, skillId % 100);
            StopRoutine(nameof(StepBack));
            StartRoutine(StepBack());
        }
    }

    // The whole move shall be seen: back and a little up, then home again.
    IEnumerator StepBack()
    {
        const float Time = 0.5f;
        var (home, away) = (new Vector3(0, 0.3f, 0), new Vector3(0.5f, 0.75f, 0));
        if (Camera == null)
            yield break;
        Look(near: false);
        Camera.DoZoomInEx(7.6f, Camera.LocalPos, away, TweenEase.EaseInOut, Time);
        yield return Wait.Seconds(1.7f);
        Camera.DoZoomOutEx(Camera.StartDistance, away, home, TweenEase.EaseInOut, Time);
    }

    public void SetCreateButton(bool enable) => GUtil.SetUIButtonEnable(GUtilCore.GetChild<Button>(Owner, "RIGHT/btn_create_char"), enable);

    [Callable]
    public void OnClick_CreateChar()
    {
        var name = _inputNickName.Text.Trim();
        if (ConstUtil.IsNotPossibleName(name))
        {
            GameMsgCore.instance.Show_GameMsgBoxKey("UI_Char_CreateTitle", "UI_Char_NameRule");
            return;
        }
        GameMsgCore.instance.Show_SystemMsgText(
            "[70f38d]" + ConstUtil.GetLanguageText("UI_CharacterSelection_Creating"),
            new Vector3(0, -60, 0)
        );
        GamePacket.instance.SendReq_CreateChar(name, (int)newClassType, mHeadType);
        CharSelectWnd.instance.SetCreateCharButton(false);
    }

    [Callable]
    public void OnClick_BackSlotPlayer()
    {
        if (UserDataMgr.myUserInfo.entryCharInfoList.Count == 0)
            ReConnectUIMgr.instance.LoginSceneChange();
        else
            CharSelectWnd.instance.ChangeUI(create: false);
    }
}
