/*
 * Runs a tutorial from table rows found by tutorial id and step index. RefreshTutorial opens the
 * popup and leads through SetTutorial, which clears the last step's display, to TutorialIng, which
 * draws text, highlight, pointer and mask. A click, a shortcut key or a timer reaches
 * NextTutorial, which raises the index and goes through SetTutorial again, or closes the popup
 * when no row is left. Meanwhile OnUpdate moves the drawing along with the control kept in
 * _target. Bind has to run before the drawing, since it fills _mask and the two sprites.
 */
namespace Vandor.Client;

/// <summary>Popup that runs a tutorial: step by step it highlights a real control, and a click on the highlight also clicks that control.
/// The back key ends the tutorial, and so does a step whose control isn't there.</summary>
public sealed class PopupTutorial2 : BasePopup
{
    /// <summary>
    /// The step table stores these as numbers counted from None = 0, so TouchMask is 1 and
    /// TimeDelayed is 4. Changing the order would change what existing rows mean.
    /// </summary>
    public enum eStepFinishType
    {
        None,
        TouchMask,
        TouchFocus,
        TouchExcludeFocus,
        TimeDelayed,
    }

    enum eScreenMaskType
    {
        None,
        FullScreen,
        ExcludeFocus,
        Focus,
    }

    enum eScreenAnchorType
    {
        None,
        LeftTop,
        Top,
        RightTop,
        Left,
        Center,
        Right,
        LeftBottom,
        Bottom,
        RightBottom,
    }

    enum ePointerPositionType
    {
        None,
        Up,
        Left,
        Right,
        Down,
    }

    enum eUIElementType
    {
        None,
        Button,
        ListItem,
    }

    /// <summary>Ids of tutorials that other code has to know: the offer of better equipment, and the minimap.</summary>
    const int OfFinds = 2,
        OfMap = 18;

    const int Common = 1,
        Help = 2,
        Areas = 6,
        Texts = 6,
        PointerWay = 30,
        Everywhere = 4000;

    int mTutorialID,
        mStepIndex = 1;
    string mLoadTextureName = "";
    SceneObject _target,
        _mask;
    Widget mSprFocus,
        mSprPointer;
    Vector3 _shownAt;

    /// <summary>Only the question at the start takes the keys. During the steps, their controls can be used by key, too.</summary>
    public override bool TakesKeys => Owner.Find("MsgBox").Active;

    static PopupTutorial2 Self => PopupUIWnd.instance == null ? null : PopupUIWnd.instance.Preset<PopupTutorial2>(nameof(PopupTutorial2));

    public static bool IsTutorial() => Self.Is(out var popup) && popup.Owner.Active;

    public static bool IsTutorial_QuickEquip() => IsTutorial() && Self.mTutorialID == OfFinds;

    TData_TutorialStep Step => GExcelTableMgr.TutorialStepTable.TryGetData(mTutorialID, mStepIndex);

    public static void RefreshTutorial(int tutorialId)
    {
        if (Self.Is(out var popup))
            popup.Begin(tutorialId);
    }

    void Begin(int tutorialId)
    {
        // Bind goes first because SetTutorial uses _mask. The popup is opened before SetTutorial
        // because that closes it again when the id has no row.
        Bind();
        (mTutorialID, mStepIndex) = (tutorialId, 1);
        if (tutorialId == OfMap && MainUIWnd.instance != null)
            MainUIWnd.instance._mMainMinimapUI.SetMinimapDefaultMode(false);
        PopupUIMgr.instance.OpenPopup(Owner);
        SetTutorial();
        RedrawQuests();
    }

    static void RedrawQuests()
    {
        if (MainUI_QuestController.instance != null)
            MainUI_QuestController.instance.Refresh(false);
    }

    void Bind()
    {
        if (isCreatedOrSet())
            return;
        _mask = Owner.Find("BoxCollider");
        mSprFocus = GUtilCore.GetChild<Widget>(Owner, "Panel/spr_focus");
        mSprPointer = GUtilCore.GetChild<Widget>(Owner, "Panel/spr_pointer");
    }

    void SetTutorial()
    {
        // FocusOf keeps a control as long as it is active, so without this the new step could
        // still point to the old one's control.
        _target = null;
        // A timer left from a step that was cut short, for example by a new RefreshTutorial, would
        // otherwise skip the step shown now.
        Cancel(InvokeStepFinish);
        foreach (
            var part in (ReadOnlySpan<string>)
                ["Panel/TutorialType_1", "Panel/TutorialType_2", "Panel/spr_focus", "Panel/spr_pointer", "MsgBox"]
        )
            GUtilCore.SetActive(Owner, part, false);
        _mask.SetActive(false);
        if (GExcelTableMgr.TutorialTable.TryGetData(mTutorialID) is not { } lesson)
        {
            Close();
            return;
        }
        var asks = lesson.IsSkippable == 1 && mStepIndex == 1;
        GUtilCore.SetActive(Owner, "Panel/btn_end", !asks);
        if (!asks)
        {
            TutorialIng();
            return;
        }
        GUtilCore.SetActive(Owner, "MsgBox", true);
        GUtil.SetUILabelText(Owner, "MsgBox/TEXT/msg", StringFormatKey("Tutorial_Start", GetLanguageText(lesson.Name)));
    }

    void TutorialIng()
    {
        if (Step is not { } step)
            return;
        GUtilCore.SetActive(Owner, "Panel/btn_end", true);
        ShowDesc(step);
        Place(step);
        // The parameter column holds seconds here, such as 3, but the name of a control in steps
        // with a button. Text that isn't a whole number starts no timer.
        if (step.StepFinishType == (int)eStepFinishType.TimeDelayed && int.TryParse(step.StepFinishParameter, out var seconds))
            Delay(InvokeStepFinish, seconds);
    }

    // ---- Text, image, highlight and mask of a step

    void ShowDesc(TData_TutorialStep step)
    {
        var type = GExcelTableMgr.TutorialTable.TryGetData(mTutorialID)?.TutorialType ?? 0;
        GUtilCore.SetActive(Owner, "Panel/TutorialType_1", type == Common);
        GUtilCore.SetActive(Owner, "Panel/TutorialType_2", type == Help);
        var panel = Owner.Find($"Panel/TutorialType_{(type == Help ? Help : Common)}");
        var (words, goesOn) = (
            KeyboardShortCutManager.instance.NameKeys(GetLanguageText(step.DescString)),
            step.StepFinishType == (int)eStepFinishType.TouchMask
        );
        if (type == Help)
        {
            GUtilCore.SetActive(panel, "txt_next", goesOn);
            GUtil.SetUILabelText(panel, "txt_desc", words);
            ShowPicture(panel, step);
            return;
        }
        panel.Get<PopupUIHelpTutorialItem>().SetHelpInfo(words, goesOn);
        panel.Transform.LocalPosition = new(0, step.DescStringPositionY, 0);
    }

    void ShowPicture(SceneObject panel, TData_TutorialStep step)
    {
        // The labels are hidden before the early returns, so that texts of the step before don't
        // stay on the screen.
        for (var i = 0; i < Texts; i++)
            GUtilCore.SetActive(panel, "txt_desc_0" + i, false);
        if (step.DescImage == mLoadTextureName)
            return;
        mLoadTextureName = step.DescImage;
        var texture = Resources.Load<Texture>("ingameui", step.DescImage);
        if (texture == null)
            return;
        GUtilCore.GetChild<Picture>(panel, "img_desc").Texture = texture;
        var texts = GExcelTableMgr.TutorialStepImageTextTable.arrayData.Where(row =>
            row.TutorialID == mTutorialID && row.StepIndex == mStepIndex
        );
        foreach (var (row, i) in texts.Take(Texts).Select((row, i) => (row, i)))
        {
            var label = GUtilCore.GetChild<Label>(panel, "txt_desc_0" + i);
            label.Owner.SetActive(true);
            (label.FontSize, label.Pivot) = (row.FontSize, (Pivot)row.TextAlignType);
            label.Transform.LocalPosition = new(Two(row.TextFieldPosition), 0);
            label.Text = GetLanguageText(row.DescString);
        }
    }

    /// <summary>
    /// Reads a pair such as "(12.5,-40)": Trim takes off the brackets and Split gives 12.5 and -40.
    /// Null, another number of parts or a part that isn't a number gives (0, 0). The invariant
    /// culture keeps the point as decimal sign whatever the system's language.
    /// </summary>
    static Vector2 Two(string text) =>
        text?.Trim('(', ')').Split(',') is [var x, var y]
        && float.TryParse(x, System.Globalization.CultureInfo.InvariantCulture, out var first)
        && float.TryParse(y, System.Globalization.CultureInfo.InvariantCulture, out var second)
            ? new(first, second)
            : default;

    /// <summary>
    /// The size comes from the table, the position from FocusOf. Pointer and mask are computed from
    /// both, so they are redrawn together with the highlight. A width or height of 0 hides it.
    /// </summary>
    void Place(TData_TutorialStep step)
    {
        var size = Two(step.FocusAreaSize);
        var at = FocusOf(step);
        _shownAt = new(at, 0);
        var (w, h) = ((int)size.X, (int)size.Y);
        mSprFocus.Owner.SetActive(w != 0 && h != 0);
        mSprFocus.Transform.LocalPosition = _shownAt;
        (mSprFocus.Width, mSprFocus.Height) = (w, h);
        GUtilCore.GetChild<TouchArea>(Owner, "Panel/spr_focus").Enabled = step.StepFinishType == (int)eStepFinishType.TouchFocus;
        ShowPointer(step, at, w, h);
        ShowMask(step, at, w, h);
    }

    void ShowPointer(TData_TutorialStep step, Vector2 at, int w, int h)
    {
        var way = (ePointerPositionType)step.PointerPositionType;
        mSprPointer.Owner.SetActive(way != ePointerPositionType.None);
        if (way == ePointerPositionType.None)
            return;
        var half = mSprPointer.Width / 2;
        // The pointer starts half its own width outside the highlight's edge and moves further
        // away. For Up, with the highlight at y 50, height 40 and a pointer 60 wide, it goes from
        // 50 + 20 + 30 = 100 to 130.
        var (turn, from, to) = way switch
        {
            ePointerPositionType.Up => (180, new Vector2(0, h / 2f + half), new Vector2(0, PointerWay)),
            ePointerPositionType.Left => (-90, new(-w / 2f - half, 0), new(-PointerWay, 0)),
            ePointerPositionType.Right => (90, new(w / 2f + half, 0), new(PointerWay, 0)),
            _ => (0, new(0, -h / 2f - half), new(0, -PointerWay)),
        };
        mSprPointer.Transform.LocalEuler = new(0, 0, turn);
        var tween = mSprPointer.Get<TweenPosition>();
        (tween.From, tween.To) = (new(at + from, 0), new(at + from + to, 0));
    }

    void ShowMask(TData_TutorialStep step, Vector2 at, int w, int h)
    {
        var mask = (eScreenMaskType)step.ScreenMaskType;
        _mask.SetActive(mask != eScreenMaskType.None);
        for (var i = 0; i < Areas; i++)
        {
            Area(i).Owner.SetActive(false);
            GUtilCore.SetActive(Area(i).Owner, "spr_mask_visual_type", step.ScreenMaskVisualType == 1);
        }
        switch (mask)
        {
            case eScreenMaskType.FullScreen:
                ShowArea(4, default, Everywhere, Everywhere);
                break;
            case eScreenMaskType.ExcludeFocus:
                // The areas are placed on the highlight's edges, so the hole stays open only if
                // their pivots lie on the side facing it. A highlight at (100, 50) of 80 by 40
                // gives x 60 and 140, then y 70 and 30. The last two need just the highlight's
                // width, as the first two cover the sides.
                ShowArea(0, at with { X = at.X - w / 2f }, Everywhere, Everywhere);
                ShowArea(1, at with { X = at.X + w / 2f }, Everywhere, Everywhere);
                ShowArea(2, at with { Y = at.Y + h / 2f }, w, Everywhere);
                ShowArea(3, at with { Y = at.Y - h / 2f }, w, Everywhere);
                // Area 5 at this size also spans the highlight, so it stays off when the click has
                // to arrive there.
                if (step.StepFinishType != (int)eStepFinishType.TouchFocus)
                    ShowArea(5, default, Everywhere, Everywhere);
                break;
            case eScreenMaskType.Focus:
                ShowArea(5, at, w, h);
                ShowArea(4, default, Everywhere, Everywhere);
                break;
        }
        // Area 5 only takes clicks. The screen is darkened by the areas around the highlight.
        GUtilCore.SetActive(Area(5).Owner, "spr_mask_visual_type", false);
    }

    Widget Area(int number) => GUtilCore.GetChild<Widget>(_mask, "boxcollider_0" + number);

    void ShowArea(int number, Vector2 at, int width, int height)
    {
        var area = Area(number);
        area.Transform.LocalPosition = new(at, 0);
        (area.Width, area.Height) = (width, height);
        area.Owner.SetActive(true);
    }

    // ---- Position of the highlight

    Vector2 FocusOf(TData_TutorialStep step)
    {
        // Searches again when the control is gone or hidden, for example after its window was
        // closed. Until one is found, the position from the table is used.
        if (_target == null || !_target.ActiveInHierarchy)
            _target = TargetOf(step);
        if (_target != null)
            return PlaceOf(_target);
        var at = Two(step.FocusAreaPosition);
        // Table positions fit a screen of ScreenSizeX by ScreenSizeY, so x and y are half of what
        // the present one has more. If it is 320 wider, a Right anchor moves 500 to 660 and a Left
        // anchor moves -500 to -660.
        var (x, y) = ((UIRoot.WidthNow - Globals.ScreenSizeX) / 2f, (UIRoot.Height - Globals.ScreenSizeY) / 2f);
        var anchor = (eScreenAnchorType)step.ScreenAnchorType;
        if (anchor is eScreenAnchorType.LeftTop or eScreenAnchorType.LeftBottom or eScreenAnchorType.Left)
            at.X -= x;
        else if (anchor is eScreenAnchorType.RightTop or eScreenAnchorType.RightBottom or eScreenAnchorType.Right)
            at.X += x;
        // The sign of Y, not the anchor's name, decides between up and down, and 0 goes down.
        // Center is moved, too.
        if (anchor is not (eScreenAnchorType.None or eScreenAnchorType.Left or eScreenAnchorType.Right))
            at.Y += at.Y > 0 ? y : -y;
        return at;
    }

    /// <summary>
    /// Top and Bottom double as the mark of a step whose StepFinishParameter names a control.
    /// </summary>
    static bool IsNamed(TData_TutorialStep step) =>
        (eScreenAnchorType)step.ScreenAnchorType is eScreenAnchorType.Top or eScreenAnchorType.Bottom;

    static SceneObject TargetOf(TData_TutorialStep step) =>
        step.TutorialListType != 0 ? TutorialTargets.Find(step.TutorialListType, step.ObjectID)
        : IsNamed(step) ? SceneObject.FindActive(step.StepFinishParameter)
        : null;

    /// <summary>
    /// Goes from the control's own space through world space to that of the highlight's parent,
    /// because LocalPosition counts from there. A control without a widget is taken at its origin.
    /// </summary>
    Vector2 PlaceOf(SceneObject target)
    {
        var middle = target.Get<Widget>().Is(out var widget) ? widget.LocalCenter : default;
        var at = mSprFocus.Transform.Parent.WorldToLocal(target.Transform.LocalToWorld(middle));
        return new(at.X, at.Y);
    }

    // The highlight follows the control, which can move while its window opens or its list scrolls.
    protected override void OnUpdate()
    {
        if (mGo == null || Owner.Find("MsgBox").Active || Step is not { } step || step.TutorialListType == 0 && !IsNamed(step))
            return;
        var at = FocusOf(step);
        // Half a unit of tolerance keeps the pointer's tween from being set again for tiny
        // movements.
        if (Vector2.Distance(at, new(_shownAt.X, _shownAt.Y)) > 0.5f)
            Place(step);
        // The control's shortcut key counts as a click on it.
        if (
            _target.Is(out var button)
            && button.Get<HoverTip>().Is(out var tip)
            && tip.key != eShortcutType.None
            && KeyboardShortCutManager.IsKeyboardPlay
            && KeyboardShortCutManager.instance.GetKeyDown(tip.key)
        )
            OnClick_Focus(eStepFinishType.TouchFocus);
    }

    // ---- Input

    bool IsStepFinishType(eStepFinishType touchType) =>
        touchType == eStepFinishType.TouchExcludeFocus || Step is { } step && step.StepFinishType == (int)touchType;

    /// <summary>
    /// A click counts if its kind equals the step's finish type, while TouchExcludeFocus counts in
    /// every step. The control itself isn't clicked here.
    /// </summary>
    [Callable]
    public void OnClick_Touch(eStepFinishType touchType)
    {
        if (IsStepFinishType(touchType))
            NextTutorial();
    }

    /// <summary>
    /// FocusAction has to come before NextTutorial, which changes the step it reads. When it
    /// returns false it has closed the popup, and raising the index then would undo the reset to 1.
    /// </summary>
    [Callable]
    public void OnClick_Focus(eStepFinishType touchType)
    {
        if (IsStepFinishType(touchType) && FocusAction())
            NextTutorial();
    }

    /// <summary>
    /// Goes to TutorialIng directly, because SetTutorial would ask again while the index is 1.
    /// </summary>
    [Callable]
    public void OnClick_Ok()
    {
        GUtilCore.SetActive(Owner, "MsgBox", false);
        // The steps begin on the main screen, but a quest's reward can also be taken in the quest window. An open menu would be closed by
        // the step that opens it.
        GameUIWndMgr.instance.CloseAllWindows();
        MainUIWnd.instance.MainMenuOpen(false);
        TutorialIng();
    }

    [Callable]
    public void OnClick_Cancel() => Close();

    void InvokeStepFinish() => NextTutorial();

    void NextTutorial()
    {
        if (PopupUIWnd.Existing(nameof(PopupBlacksmithResult)).Is(out var work) && work.Get<PopupBlacksmithResult>().IsEffectBegin)
            return;
        mStepIndex++;
        if (Step == null)
            Close();
        else
            SetTutorial();
    }

    /// <summary>Whether the next step can be shown without the click that this one asks for. The skill to train may need a higher level,
    /// for example if the player has trained it by himself before.</summary>
    bool CanGoOn =>
        GExcelTableMgr.TutorialStepTable.TryGetData(mTutorialID, mStepIndex + 1) is { } next && IsNamed(next) && TargetOf(next) != null;

    /// <summary>Clicks the control of the current step. If that isn't possible, a message says so and the tutorial ends.</summary>
    bool FocusAction()
    {
        if (Step is not { } step || step.UIElementType == (int)eUIElementType.None)
            return true;
        var target =
            step.UIElementType == (int)eUIElementType.Button
                ? SceneObject.FindActive(step.StepFinishParameter)
                : TutorialTargets.Find(step.TutorialListType, step.ObjectID);
        // Tap runs first, and CanGoOn is asked just when it fails: the tutorial goes on if the
        // next step's named control is already there.
        if (target != null && (TutorialTargets.Tap(target) || CanGoOn))
            return true;
        GLog.Log($"++++++++++++++++{step.StepFinishParameter} is not");
        // The step was read before this, so the message still fits it although Close sets the
        // index back to 1.
        Close();
        GameMsgCore.instance.Show_GameMsgBoxKey(
            "UI_System_Notice",
            step.UIElementType == (int)eUIElementType.Button ? "UI_Tutorial_StopMsg" : TutorialTargets.MessageOf(step.TutorialListType),
            eMsgBoxType.Ok,
            null
        );
        return false;
    }

    public static void End()
    {
        if (IsTutorial())
            Self.Close();
    }

    /// <summary>
    /// End, CloseSelf and the last step come through here, so that the index returns to 1 and the
    /// quests are redrawn once the popup is closed.
    /// </summary>
    void Close()
    {
        mStepIndex = 1;
        PopupUIMgr.instance.AbsoluteClosePopup(Owner);
        RedrawQuests();
    }

    public override void CloseSelf() => Close();

    /// <summary>
    /// Forgets the picture's name so that the next opening loads it again, and stops the timer so
    /// that a closed popup can't advance.
    /// </summary>
    protected override void OnDisabled()
    {
        mLoadTextureName = "";
        Cancel(InvokeStepFinish);
    }
}

public enum eScreenMaskVisualType
{
    None,
    DarkScreen,
}

/// <summary>
/// The popup's own constants Common and Help repeat the numbers 1 and 2 of this list, so both have
/// to change together.
/// </summary>
public enum eTutorialType
{
    None,
    Common,
    Help,
}
