namespace Vandor.Client;

/// <summary>Window for choosing or creating a hero, with the hero's 3D model in the middle.</summary>
public sealed class CharSelectWnd : BaseUIWndSingletonDestroyOnLoad<CharSelectWnd>
{
    public const int MaxCharacters = 4;
    const string StartEffect = "UI_MainUI_Start";
    const float Fade = 0.3f,
        RewardTime = 3;

    /// <summary>Seconds without an answer. ReConnectUIMgr waits a little longer before it shows the message.</summary>
    const float Patience = 25;

    /// <summary>A new hero is entering the world: greetings there wait until his intro has ended.</summary>
    public static bool sPlayPrologue;

    static void ResetStatics() => sPlayPrologue = false;

    bool? mIsCreating;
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
        sPlayPrologue = false;
        ChangeUI(create: User.entryCharInfoList.Count == 0);
    }

    public override void WndRefresh() => ChangeUI(create: false);

    public void ChangeUI(bool create)
    {
        _slotPlayer.Owner.SetActive(!create);
        _slotCreate.Owner.SetActive(create);
        var shown = create ? _slotCreate.Owner : _slotPlayer.Owner;
        if (mIsCreating != create)
        {
            shown.Get<Panel>().Alpha = 0;
            TweenAlpha.Begin(shown, Fade, 1);
        }
        mIsCreating = create;
        _cDemoCharUI._ChangeCharShotShader = create;
        if (create)
            _slotCreate.Show();
        else
        {
            _slotCreate.Look(near: false);
            _slotPlayer.ShowCharSlot();
        }
    }

    bool Back()
    {
        if (!_slotCreate.Owner.Active)
            return _slotPlayer.CloseQuestion();
        // The back key skips the scene of a class, and does nothing while a skill is shown.
        if (_slotCreate.Onclick_Back() || _slotCreate.IsBusy)
            return true;
        if (User.entryCharInfoList.Count == 0)
            return false;
        _slotCreate.OnClick_BackSlotPlayer();
        return true;
    }

    /// <summary>Takes a hero who was just created into the world.</summary>
    public void WorldEnter()
    {
        Preferences.Set("CharCreated", 1);
        Preferences.Save();
        sPlayPrologue = true;
        _slotCreate.StayLocked();
        RequestEntry(User.selectedCharId);
    }

    public void RequestEntry(long charId)
    {
        GameMsgCore.instance.Show_SystemMsgText("[70f38d]" + GetLanguageText("UI_LogIn_Entering_World_Requesting"), new Vector3(0, -60, 0));
        GamePacket.instance.SendReq_EnterChar(charId);
        AwaitAnswer();
    }

    /// <summary>Called after a request that locks the buttons: if the game server doesn't answer, the player is told and returns to the
    /// title.</summary>
    public void AwaitAnswer()
    {
        Answered();
        Delay(NotAnswered, Patience);
    }

    public void Answered() => Cancel(NotAnswered);

    void NotAnswered()
    {
        // ReConnectUIMgr reports lost connections. When the connection is back, the server gets the request again.
        if (ZekoSessionMgr.instance.mGameSession.getNetwork is not { Connected: true })
        {
            AwaitAnswer();
            return;
        }
        ZekoSessionMgr.instance.CloseAll();
        ReConnectUIMgr.instance.ZekoSessionEvent(eNetType.ConnectFailed);
    }

    public void SetWorldEnterButton(bool enable) => _slotPlayer.SetEntering(!enable);

    public void SetCreateCharButton(bool enable) => _slotCreate.SetCreateCharButton(enable);

    public void AskName() => _slotCreate.AskName();

    public static string ClassKey(ePlayerClassId id) =>
        "Class_" + (id is > ePlayerClassId.Unknown and < ePlayerClassId.Max ? id : ePlayerClassId.Slayer);

    public static string ClassIcon(ePlayerClassId id) => ClassKey(id).ToLowerInvariant();

    /// <summary>Sets up a start button, which sparkles while it can be clicked; otherwise it says why not.</summary>
    public static void SetStartButton(Button button, string whyNot)
    {
        var isOn = whyNot == null;
        GUtil.SetGoldButton(button, isOn);
        WhyNot.Tell(button, whyNot);
        var effect = GUtilCore.TryGetChild(button.Owner, StartEffect);
        if (effect == null)
        {
            if (!isOn || (effect = SkillSlotButton.LoadEffect(StartEffect, button.Owner)) == null)
                return;
            effect.Name = StartEffect;
        }
        effect.SetActive(isOn);
    }

    /// <summary>Shows the item that players receive for choosing this server; its tooltip names it.</summary>
    public static void ShowReward(SceneObject panel, string path)
    {
        var button = GUtilCore.GetChild<Button>(panel, path);
        if (button == null)
            return;
        GameServerMgr.instance.SetRewardServerItemButtonActive(button);
        if (!GameServerMgr.instance.IsInRewardServer(out var item) || !button.Get<HoverTip>().Is(out var tip))
            return;
        tip.text = StringFormatKey("UI_CharacterSelection_Reward", GetLanguageText(item.Name));
        GUtil.SetUIButtonOnClickEvent(button, () => GameMsgCore.instance.Show_SystemMsgText(tip.text, RewardTime));
    }
}
