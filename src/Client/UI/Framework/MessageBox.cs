namespace Vandor.Client;

/// <summary>Message box that shows its questions one after the other; each stays until the player answers it. When all popups are closed,
/// open yes/no questions are answered with no, while a notice with a callback is shown again.</summary>
public abstract class MessageBox<T> : MonoSingleton<T>
    where T : MessageBox<T>, new()
{
    protected sealed class Question
    {
        public string Title,
            Text,
            Yes,
            No,
            Sub = "";
        public eMsgBoxType Type;
        public GameMsgCore.CALLBACK Callback;
        public int ItemId;
        public long Value;
        public Func<bool> Holds;

        /// <summary>Answer that the caller gets if something other than the player closes the box.</summary>
        public bool Silence;
    }

    // A box becomes a tenth larger at once, and then swings back to its own size.
    static readonly Curve Punch = new(new(0, 0), new(0.1f, 1), new(0.3f, -0.25f), new(0.5f, 0.08f), new(1, 0));

    readonly List<Question> _questions = [];

    protected SceneObject mMsgBox { get; private set; }
    protected abstract string Template { get; }

    /// <summary>Path of the box's controls below its root object.</summary>
    protected abstract string Root { get; }

    protected virtual void Fill(Question question) { }

    public bool IsActive() => _questions.Count > 0;

    static SceneObject CurrentCamera
    {
        get
        {
            var root = SceneObject.FindActive("GameUIRoot/UIRoot/Camera");
            if (root != null)
                return root;
            var any = SceneObject.FindAny<UIRoot>();
            return any == null ? null : any.Owner;
        }
    }

    protected void Ask(Question question)
    {
        _questions.Add(question);
        if (_questions.Count == 1)
            Present();
    }

    // The box is destroyed with its scene and hidden when all popups close, but the question remains: show it again.
    protected override void OnUpdate()
    {
        if (_questions.Count > 0 && _questions[0].Holds?.Invoke() == false)
            Answer(_questions[0].Silence);
        if (_questions.Count > 0 && (mMsgBox == null || !mMsgBox.Active) && !LoadLevelMgr.IsLoading)
            Present();
    }

    /// <summary>Withdraws the newest question as soon as the condition no longer holds. The caller then gets the silence argument as the
    /// answer, by default no.</summary>
    public void LastsWhile(Func<bool> holds, bool silence = false)
    {
        if (Newest is { } question)
            (question.Holds, question.Silence) = (holds, silence);
    }

    void Present()
    {
        var parent = CurrentCamera;
        if (parent == null)
            return;
        if (mMsgBox != null)
            GUtilCore.SetParent(mMsgBox.Transform, parent.Transform);
        else if (!Build(parent))
        {
            // The box can't be shown: answer as if a notice had been read and a question declined.
            GLog.LogError($"The message box can't be created for '{_questions[0].Title}: {_questions[0].Text}'");
            Answer(_questions[0].Type == eMsgBoxType.Ok);
            return;
        }
        Write(_questions[0]);
        PopupUIMgr.instance.OpenPopup(mMsgBox);
        mMsgBox.SetActive(true);
        mMsgBox.Transform.LocalScale = Vector3.One;
        var punch = TweenScale.Begin(mMsgBox, 1, new(1.1f, 1.1f, 1));
        (punch.Curve, punch.Unscaled) = (Punch, true);
    }

    bool Build(SceneObject parent)
    {
        mMsgBox = GUtilCore.NewPrefabGameObj(Resources.Load<SceneObject>(Template), parent);
        if (mMsgBox == null)
            return false;
        mMsgBox.Add<BoxPopup>().AnswerBack = AnswerBack;
        GUtil.SetUIButtonOnClickEvent(mMsgBox, Root + "BTN/btnOK", () => Answer(true));
        GUtil.SetUIButtonOnClickEvent(mMsgBox, Root + "BTN/btnYES", () => Answer(true));
        GUtil.SetUIButtonOnClickEvent(mMsgBox, Root + "BTN/btnNO", () => Answer(false));
        return true;
    }

    void Write(Question question)
    {
        GUtil.SetUILabelText(mMsgBox, Root + "TEXT/title", question.Title);
        GUtil.SetUILabelText(mMsgBox, Root + "TEXT/msg", question.Text);
        var asks = question.Type == eMsgBoxType.YesNo;
        GUtilCore.SetActive(mMsgBox, Root + "BTN/btnOK", !asks);
        GUtilCore.SetActive(mMsgBox, Root + "BTN/btnYES", asks);
        GUtilCore.SetActive(mMsgBox, Root + "BTN/btnNO", asks);
        var yes = question.Yes ?? GetLanguageText("UI_CommonText_Confirm");
        GUtil.SetUIButtonLabel(GUtilCore.GetChild<Button>(mMsgBox, Root + "BTN/btnOK"), yes);
        GUtil.SetUIButtonLabel(GUtilCore.GetChild<Button>(mMsgBox, Root + "BTN/btnYES"), yes);
        GUtil.SetUIButtonLabel(
            GUtilCore.GetChild<Button>(mMsgBox, Root + "BTN/btnNO"),
            question.No ?? GetLanguageText("UI_CommonText_Cancel")
        );
        Fill(question);
    }

    /// <summary>Closes the box before it calls back, so that the callback can ask the next question.</summary>
    public void Answer(bool isYes)
    {
        if (_questions.Count == 0)
            return;
        var question = _questions[0];
        CloseMsgBox();
        question.Callback?.Invoke(question.Type, isYes);
        if (_questions.Count > 0 && (mMsgBox == null || !mMsgBox.Active))
            Present();
    }

    /// <summary>Handles the back key: a question gets its default answer (usually no), a notice counts as read.</summary>
    public void AnswerBack() => Answer(_questions.Count > 0 && (_questions[0].Type == eMsgBoxType.Ok || _questions[0].Silence));

    /// <summary>Removes the current question without calling back.</summary>
    public void CloseMsgBox()
    {
        if (_questions.Count > 0)
            _questions.RemoveAt(0);
        Hide();
    }

    void Hide()
    {
        if (mMsgBox != null && PopupUIMgr.IsCreated())
            PopupUIMgr.instance.AbsoluteClosePopup(mMsgBox);
    }

    /// <summary>Closes the box because all popups are closed. Questions get their default answer; notices with a callback remain and are
    /// shown again.</summary>
    public void Dismiss()
    {
        Question[] asked = [.. _questions.Where(question => question.Type == eMsgBoxType.YesNo)];
        _questions.RemoveAll(question => question.Type == eMsgBoxType.YesNo || question.Callback == null);
        Hide();
        foreach (var question in asked)
            question.Callback?.Invoke(question.Type, question.Silence);
    }

    protected Question Newest => _questions.LastOrDefault();

    protected bool IsShown(Question question) =>
        mMsgBox != null && mMsgBox.Active && ReferenceEquals(_questions.FirstOrDefault(), question);
}

/// <summary>Popup component of a message box.</summary>
public sealed class BoxPopup : BasePopup
{
    public Action AnswerBack { private get; set; }

    public override void Back() => AnswerBack();
}
