namespace Vandor.Client;

/// <summary>Component for creating a hero: one of four classes, a face and a name.</summary>
public sealed partial class SlotCreate : Component
{
    const float CreatePatience = 10;

    ePlayerClassId newClassType;
    int mHeadType;
    bool mIsHideHelmet,
        mIsFirstClothes,
        mAnswerAwaited;
    TextInput _inputNickName;

    static DemoCharUI Hero => CharSelectWnd.instance._cDemoCharUI;

    public void Show()
    {
        _inputNickName = GUtilCore.GetChild<TextInput>(Owner, "RIGHT/input_nickname");
        _inputNickName.Text = "";
        mAnswerAwaited = mCutSceneIsPlay = mPerviewAction = false;
        CharSelectWnd.ShowReward(Owner, "LEFT/btn_recommend_server_reward");
        RefreshCreateButton();
        SetClass((ePlayerClassId)GUtilCore.Rand(1, 5));
    }

    /// <summary>Whether a scene or a skill is playing, or the server is creating the hero. Clicks are ignored meanwhile.</summary>
    public bool IsBusy => mCutSceneIsPlay || mPerviewAction || mAnswerAwaited;

    [Callable]
    public void OnClick_Class(ePlayerClassId id)
    {
        if (!IsBusy && newClassType != id)
            SetClass(id);
    }

    void SetClass(ePlayerClassId id)
    {
        newClassType = id;
        for (var i = 1; i < (int)ePlayerClassId.Max; i++)
            GUtil.SetUIButtonSprite(GUtilCore.GetChild<Button>(Owner, $"LEFT/btn_class_{i}"), i == (int)id ? "row_on" : "row");
        var key = CharSelectWnd.ClassKey(newClassType);
        GUtil.SetUILabelText(Owner, "RIGHT/txt_model_type_name", GetLanguageText(key));
        GUtil.SetUILabelText(Owner, "RIGHT/txt_model_desc", GetLanguageText("Desc_" + key));
        GUtil.SetUISprite(Owner, "RIGHT/spr_model_mark", CharSelectWnd.ClassIcon(newClassType));
        GUtil.SetUILabelText(Owner, "RIGHT/txt_skill", GetLanguageText("UI_Char_SkillHint"));
        FillSkills();
        // The scene shows the hero with his helmet, which is hidden afterwards for choosing a face.
        (mHeadType, mIsHideHelmet, mIsFirstClothes) = (0, false, false);
        Dress();
        StartRoutine(Co_CutScene());
    }

    void Dress()
    {
        for (var i = 0; i < 3; i++)
            GUtil.SetUIButtonSprite(GUtilCore.GetChild<Button>(Owner, $"LEFT/btn_face_{i}"), i == mHeadType ? "btn_over" : "btn");
        GUtilCore.SetActive(Owner, "LEFT/btn_hide_helmet/spr_select", mIsHideHelmet);
        GUtilCore.SetActive(Owner, "LEFT/btn_clothes/spr_select", mIsFirstClothes);
        Hero.SetTopTierChar((int)newClassType, mHeadType, mIsHideHelmet);
        if (mIsFirstClothes)
            Hero.ChangeClothes();
    }

    [Callable]
    public void OnClick_Clothes()
    {
        if (IsBusy)
            return;
        mIsFirstClothes = !mIsFirstClothes;
        GUtilCore.SetActive(Owner, "LEFT/btn_clothes/spr_select", mIsFirstClothes);
        Hero.ChangeClothes();
        AskName();
    }

    [Callable]
    public void SetHeadType(int headType)
    {
        if (IsBusy)
            return;
        mHeadType = headType;
        Dress();
        Look(near: true);
        AskName();
    }

    [Callable]
    public void OnClick_HideHelmet()
    {
        if (IsBusy)
            return;
        mIsHideHelmet = !mIsHideHelmet;
        Dress();
        AskName();
    }

    // ---- The name and the request

    public void AskName() => _inputNickName.Focused = true;

    [Callable]
    public void Input_CharNameChanged() => RefreshCreateButton();

    void RefreshCreateButton() =>
        CharSelectWnd.SetStartButton(
            GUtilCore.GetChild<Button>(Owner, "RIGHT/btn_create_char"),
            mAnswerAwaited ? GetLanguageText("UI_CharacterSelection_Creating")
                : _inputNickName.Text.Trim().Length == 0 ? GetLanguageText("UI_Char_NameRule")
                : null
        );

    public void SetCreateCharButton(bool enable)
    {
        mAnswerAwaited = !enable;
        RefreshCreateButton();
        Cancel(EnableCreate);
        // If no answer arrives, the button is enabled again after a while.
        if (!enable)
            Delay(EnableCreate, CreatePatience);
    }

    void EnableCreate() => SetCreateCharButton(true);

    /// <summary>Called when the hero has been created. The buttons stay locked while he enters the world, which may take long.</summary>
    public void StayLocked() => Cancel(EnableCreate);

    [Callable]
    public void OnClick_CreateChar()
    {
        if (mAnswerAwaited)
            return;
        var name = _inputNickName.Text.Trim();
        if (IsNotPossibleName(name.ToLowerInvariant()))
        {
            GameMsgCore.instance.Show_GameMsgBoxKey(
                "UI_CharacterSelection_Create_Error_Title",
                // The text about valid characters would be wrong for a banned word.
                IsBanWordByName(name) ? "SVR_ERROR_CHAR_WRONG_NAME" : "UI_Char_NameRule",
                callback: (_, _) => AskName()
            );
            return;
        }
        TrackingMgr.instance.FirstTimeExperience(TrackingMgr.FIRST_CREATE_CHARACTER);
        AnalysisMgr.Event_CreateCharacter("create_" + newClassType.ToString().ToLowerInvariant());
        GameMsgCore.instance.Show_SystemMsgText("[70f38d]" + GetLanguageText("UI_CharacterSelection_Creating"), new Vector3(0, -60, 0));
        GamePacket.instance.SendReq_CreateChar(name, (int)newClassType, mHeadType);
        CharSelectWnd.instance.AwaitAnswer();
        SetCreateCharButton(false);
        // Keys must go to the intro that follows.
        _inputNickName.Focused = false;
    }

    [Callable]
    public void OnClick_BackSlotPlayer()
    {
        if (IsBusy)
            return;
        if (UserDataMgr.myUserInfo.entryCharInfoList.Count == 0)
            ReConnectUIMgr.instance.LoginSceneChange();
        else
            CharSelectWnd.instance.ChangeUI(create: false);
    }
}
