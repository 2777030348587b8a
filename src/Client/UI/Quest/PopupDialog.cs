namespace Vandor.Client;

/// <summary>Popup for a dialogue: the speaker's 3D model and one line at a time, continued with a click. After the last line it shows the
/// NPC's offers, or completes the quest step.</summary>
public sealed partial class PopupDialog : ZonePopup<PopupDialog>
{
    public const int MyPlayer = -1;
    const float Pause = 0.1f,
        NameAside = 440,
        Aftermath = 1,
        Standstill = 0.4f,
        ReinedIn = 1;

    public SceneObject stage;
    public Sprite spr_balloon,
        spr_more,
        spr_npc_function_wnd;
    public Label txt_balloon,
        txt_name,
        txt_dailog;
    public Button btn_next,
        btn_skip,
        btn_exit;

    readonly List<TData_DialogContents> mDialogContentsList = [];
    int mDialogIndex,
        mNpcEntityID,
        mDialogID,
        mSubQuestId;
    double mEndTime = double.NegativeInfinity;

    public static PopupDialog instance => Self;
    public static bool HasJustEnded => instance != null && Clock.Real < instance.mEndTime + Aftermath;

    TData_Dialog Row => GExcelTableMgr.DialogTable.TryGetData(mDialogID);
    static KeyboardShortCutManager Keys => KeyboardShortCutManager.instance;
    static GameUIWndMgr Windows => GameUIWndMgr.instance;

    // ---- Opening

    public void CallDialog(int entityId, int dialogId)
    {
        (mNpcEntityID, mDialogID, mSubQuestId) = (entityId, dialogId, 0);
        if (!IsPending(SleepCallDialog))
            Delay(SleepCallDialog, Pause);
    }

    public void SleepCallDialog()
    {
        GLog.Log("============= SleepCallDialog");
        if (PowerSavingMgr.IsSaving || PetRaceCam._IsTakingCam)
            return;
        // Wait for the end of a cutscene or a flight, and don't interrupt the player while he is typing.
        if (Moment.Now < eMoment.Picture || TextInput.AnyFocused)
        {
            // Meanwhile my hero waits where the dialogue belongs. Auto play would lead him on, past what he is going to talk about.
            if (TextInput.AnyFocused && AutoPlayMgr.instance.autoMode is eAutoMode.Quest or eAutoMode.Journey)
                Halt();
            Delay(SleepCallDialog, Pause);
            return;
        }
        // A dead hero needs the popup for reviving, which the dialogue would close.
        if (GetCurrentPlayer().Is(out var fallen) && fallen.IsDead())
            return;
        PopupUIMgr.instance.CloseAllPopup();
        Windows.CloseAllWindows();
        if (GetCurrentPlayer().Is(out var me))
        {
            Halt();
            if (LocalObjectMgr.instance.SearchEntity(mNpcEntityID, me.Pos, -1).Is(out DevNPC npc))
            {
                me.SetRotToTarget(npc.Pos);
                npc.Talk(me);
            }
        }
        mDialogContentsList.Refill(GExcelTableMgr.DialogContentsTable.TryGetDataListById(mDialogID) ?? []);
        if (mDialogContentsList.Count == 0 || Row == null)
        {
            GLog.Log($"dialogId is not : {mDialogID}");
            return;
        }
        mDialogIndex = 0;
        isCreatedOrSet();
        PopupUIMgr.instance.OpenPopup(Owner);
        TalkAbout();
    }

    static void Halt()
    {
        MyNavMgr.instance.MyNav_StopMove();
        if (AutoPlayMgr.instance.IsAutoMode())
            AutoPlayMgr.instance.SetAutoMode(eAutoMode.None);
        if (GetCurrentPlayer().Is(out var me))
            me.MyPlayerController.PlayState_Idle();
    }

    protected override void OnEnabled()
    {
        SkipOrExit(true);
        HideFunctions();
        stage.SetActive(true);
        // His figure on the stage stands for him. Behind it he would be in the picture twice, close to the camera even in full size.
        CutSceneUIMgr.ShowMe(false);
        // Pause the world only after the hero, and his mount, have come to a stop.
        Delay(RestWorld, GetCurrentPlayer().Is(out var me) && me._isModelVehicle ? ReinedIn : Standstill);
        Windows.SetMainUICloseType(eMainUICloseType.Dialog, false);
        if (WorldUI.instance != null)
            WorldUI.instance.Owner.SetActive(false);
    }

    static void RestWorld() => GUtil.MainCameraEnabled(false);

    /// <summary>Restores the world and the main screen, however the dialogue ended.</summary>
    protected override void OnDisabled()
    {
        mEndTime = Clock.Real;
        if (stage != null)
            stage.SetActive(false);
        ClearStage();
        _used.Clear();
        Cancel(RestWorld);
        CutSceneUIMgr.ShowMe(true);
        GUtil.MainCameraEnabled(true);
        if (WorldUI.instance != null)
            WorldUI.instance.Owner.SetActive(true);
        if (Windows != null)
            Windows.SetMainUICloseType(eMainUICloseType.Init, true);
    }

    // ---- Lines

    static string Words(string key) => GetLanguageDialogText(key).Replace("[@@]", GetCurrentCharName());

    void TalkAbout()
    {
        var row = mDialogContentsList[mDialogIndex];
        CreateCharacter(0, row.Character1, row.Speaker == (int)eSpeakerType.LEFT);
        CreateCharacter(1, row.Character2, row.Speaker != (int)eSpeakerType.LEFT);
        GUtilCore.SetActive(spr_balloon, !string.IsNullOrEmpty(row.BalloonText));
        if (!string.IsNullOrEmpty(row.BalloonText))
            ShowBalloon(Words(row.BalloonText), row.Speaker == (int)eSpeakerType.RIGHT);
        if (row.Speaker is (int)eSpeakerType.LEFT or (int)eSpeakerType.RIGHT)
            ShowName(row.Speaker == (int)eSpeakerType.LEFT, row.Speaker == (int)eSpeakerType.LEFT ? row.Character1 : row.Character2);
        txt_dailog.Text = Words(row.Contents);
        // Ignore the second click of a double click, which would skip a line that hasn't been read.
        btn_next.Get<TouchArea>().ShowAnew();
        Speak(row.Speaker == (int)eSpeakerType.LEFT ? 0 : 1, txt_dailog.Text);
        if (!string.IsNullOrEmpty(row.SoundKey))
            GUtilCore.PlaySpeech(row.SoundKey);
    }

    /// <summary>Shows a speech balloon beside the speaker's head, pointing at him.</summary>
    void ShowBalloon(string text, bool right)
    {
        (txt_balloon.Text, spr_balloon.FlipX) = (text, right);
        var place = spr_balloon.Transform.LocalPosition;
        spr_balloon.Transform.LocalPosition = place with { X = right ? Math.Abs(place.X) : -Math.Abs(place.X) };
    }

    void ShowName(bool left, int character)
    {
        txt_name.Pivot = left ? Pivot.Left : Pivot.Right;
        txt_name.Align = left ? TextAlign.Left : TextAlign.Right;
        var (side, anchor) = (left ? -NameAside : NameAside, txt_name.Get<Anchor>());
        txt_name.Transform.LocalPosition = txt_name.Transform.LocalPosition with { X = side };
        // The anchor places the label again when the window's size changes.
        anchor.Offset = anchor.Offset with
        {
            X = side,
        };
        if (character == MyPlayer)
            txt_name.Text = $"[ {GetCurrentCharName()} ]";
        else if (character <= 0)
            txt_name.Text = "";
        else if (GExcelTableMgr.EntityTable.TryGetData(character) is { } entity)
            txt_name.Text = $"[ {GetLanguageText(entity.Name)} ]";
    }

    protected override void OnUpdate()
    {
        if (GetCurrentPlayer().Is(out var me) && me.IsDead())
        {
            DialogClose();
            return;
        }
        // A line must be visible for a moment before keys work: the player may still be pressing them for the fight before the dialogue.
        if (
            btn_next.Get<TouchArea>().IsRead
            && (
                Input.Down(Key.Return)
                || Keys.GetKeyDown(eShortcutType.Move_Evade)
                || Keys.GetKeyDown(eShortcutType.Talk)
                // The gamepad's button that has begun the dialogue.
                || GJoypadMapping.IsJoyActBtn_Down(eJoyBtnAct.Skill00)
            )
        )
            OnClick_Next();
    }

    [Callable]
    public void OnClick_Next()
    {
        if (spr_npc_function_wnd.Owner.Active)
            return;
        if (++mDialogIndex < mDialogContentsList.Count)
            TalkAbout();
        else
            NpcFunctionCheck();
    }

    [Callable]
    public void OnClick_Skip() => NpcFunctionCheck();

    [Callable]
    public void OnClick_Exit() => DialogClose();

    public override eMoment AsMoment => eMoment.Talk;

    public override bool CloseUI()
    {
        BackButton();
        return false;
    }

    /// <summary>The back key skips to the end of a main quest's dialogue instead of cancelling it, so that the quest goes on.</summary>
    public void BackButton()
    {
        if (Row?.DialogType == (int)eDialogType.MainQuest)
            NpcFunctionCheck();
        else
            DialogClose();
    }

    void SkipOrExit(bool flag)
    {
        GUtilCore.SetActive(btn_skip, flag);
        GUtilCore.SetActive(spr_more, flag);
        GUtilCore.SetActive(btn_exit, !flag);
    }

    // ---- The end

    void NpcFunctionCheck()
    {
        mDialogIndex = mDialogContentsList.Count - 1;
        var offers = GExcelTableMgr.EntityNpcTable.TryGetData(mNpcEntityID) is { HasNpcFunction: 1 } && !IsAskedFor();
        if (offers && Row.DialogType == (int)eDialogType.Basic && ShowNpcFunction())
            return;
        if (
            offers
            && Row.DialogType == (int)eDialogType.SubQuest
            && mSubQuestId != 0
            && PopupUIWnd.TryGetPopupUI<PopupSubQuestAccept>(nameof(PopupSubQuestAccept)).Is(out var popup)
        )
            popup.ShowSubQuestAccept(mSubQuestId);
        else
            Complete();
    }

    /// <summary>Whether a side quest in progress needs this dialogue.</summary>
    bool IsAskedFor() =>
        ConstQuest
            .GetProgressQuestList(QUEST_CATEGORY.SUB)
            .Exists(info =>
                info.quest_progress_type == QUEST_PROGRESS_TYPE.WORK
                && GExcelTableMgr.QuestObjectiveTable.TryGetData(info.quest_id, info.quest_objective_index) is { } row
                && row.ParameterValue2 == mNpcEntityID
                && row.ParameterValue3 == mDialogID
            );

    void Complete()
    {
        if (!string.IsNullOrEmpty(Row.EndSound))
            SoundMgr.instance.PlaySoundEffect(Row.EndSound);
        ConstQuest.ObjectiveDialogCompleteCheck(
            Row.DialogType == (int)eDialogType.MainQuest ? QUEST_CATEGORY.MAIN : QUEST_CATEGORY.SUB,
            mNpcEntityID
        );
        DialogClose();
    }

    public void DialogClose()
    {
        if (Owner.Active && GetCurrentPlayer().Is(out var me) && me.IsAlive())
            me.MyPlayerController.PlayState_Idle();
        PopupUIMgr.instance.AbsoluteClosePopup(Owner);
    }
}

public enum eDialogType
{
    Basic,
    MainQuest,
    SubQuest,
}

public enum eSpeakerType
{
    LEFT = 1,
    RIGHT,
}
