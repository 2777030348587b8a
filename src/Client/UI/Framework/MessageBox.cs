namespace Vandor.Client;

/// <summary>
/// One box that asks one question after the other. A question stays until the player has answered it; what closes all popups answers an
/// open yes-or-no with no, while a notice that somebody waits for comes back.
/// </summary>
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

        /// <summary>What it means when he doesn't answer: something else has closed the box.</summary>
        public bool Silence;
    }

    readonly List<Question> _questions = [];

    protected SceneObject mMsgBox { get; private set; }
    protected abstract string Template { get; }

    /// <summary>Where the parts lie below the box.</summary>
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

    // The box goes with its scene, and popups may be closed around it; the question is still there.
    protected override void OnUpdate()
    {
        if (_questions.Count > 0 && _questions[0].Holds?.Invoke() == false)
            Answer(_questions[0].Silence);
        if (_questions.Count > 0 && (mMsgBox == null || !mMsgBox.Active) && !LoadLevelMgr.IsLoading)
            Present();
    }

    /// <summary>
    /// The question asked last is taken back as soon as this holds no longer: what it asks has lost its sense. That is a no, as whenever
    /// something else closes it, unless silence means a yes.
    /// </summary>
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
            // Nobody can be asked; whoever waits goes on as if it had been read.
            GLog.LogError($"There is no box for '{_questions[0].Title}: {_questions[0].Text}'");
            Answer(_questions[0].Type == eMsgBoxType.Ok);
            return;
        }
        Write(_questions[0]);
        PopupUIMgr.instance.OpenPopup(mMsgBox);
        mMsgBox.SetActive(true);
        mMsgBox.Transform.LocalScale = new(0.92f);
        var punch = TweenScale.Begin(mMsgBox, 0.2f, Vector3.One);
        punch.Easing = TweenEase.BackOut;
        punch.Unscaled = true;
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

    /// <summary>Closes first, so that what follows from the answer may ask at once.</summary>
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

    /// <summary>The back key: a question gets a no, a notice has been read.</summary>
    public void AnswerBack() => Answer(_questions.Count > 0 && (_questions[0].Type == eMsgBoxType.Ok || _questions[0].Silence));

    /// <summary>Takes the question back; nobody is told.</summary>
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

    /// <summary>Something else takes the screen. Whoever waits for the reading of a notice has to go on waiting.</summary>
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

/// <summary>A box among the other popups.</summary>
public sealed class BoxPopup : BasePopup
{
    public Action AnswerBack { private get; set; }

    public override void Back() => AnswerBack();
}
