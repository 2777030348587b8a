namespace Vandor.Client;

/// <summary>What both message boxes share: one box, shown again for each question. An earlier question that it replaces is answered with no.</summary>
public abstract class MessageBox<T> : MonoSingleton<T>
    where T : MessageBox<T>, new()
{
    GameMsgCore.CALLBACK _callback;
    eMsgBoxType _type;

    protected SceneObject mMsgBox { get; private set; }
    protected abstract string Template { get; }

    /// <summary>Where the parts lie below the box.</summary>
    protected abstract string Root { get; }
    protected abstract SceneObject Parent { get; }

    protected virtual void Built() { }

    public bool IsActive() => _callback != null || mMsgBox != null && mMsgBox.Active;

    public bool IsBox(SceneObject popup) => popup == mMsgBox && popup != null;

    protected static SceneObject CurrentCamera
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

    protected bool Show(string title, string msg, eMsgBoxType boxType, GameMsgCore.CALLBACK callback, string yes, string no)
    {
        var replaced = _callback;
        var replacedType = _type;
        _callback = null;
        replaced?.Invoke(replacedType, false);
        var parent = Parent;
        if (mMsgBox == null && parent != null)
        {
            mMsgBox = GUtilCore.NewPrefabGameObj(Resources.Load<SceneObject>(Template), parent);
            if (mMsgBox != null)
            {
                GUtil.SetUIButtonOnClickEvent(GUtilCore.GetChild<Button>(mMsgBox, Root + "BTN/btnOK"), () => Answer(true));
                GUtil.SetUIButtonOnClickEvent(GUtilCore.GetChild<Button>(mMsgBox, Root + "BTN/btnYES"), () => Answer(true));
                GUtil.SetUIButtonOnClickEvent(GUtilCore.GetChild<Button>(mMsgBox, Root + "BTN/btnNO"), () => Answer(false));
                Built();
            }
        }
        else if (mMsgBox != null && parent != null)
            GUtilCore.SetParent(mMsgBox.Transform, parent.Transform);
        if (mMsgBox == null)
        {
            // Nobody can be asked; whoever waits goes on as if it had been read.
            GLog.LogWarning($"No screen for the message '{title}: {msg}'");
            callback?.Invoke(boxType, boxType == eMsgBoxType.Ok);
            return false;
        }
        (_type, _callback) = (boxType, callback);
        GUtil.SetUILabelText(mMsgBox, Root + "TEXT/title", title);
        GUtil.SetUILabelText(mMsgBox, Root + "TEXT/msg", msg);
        var isQuestion = boxType == eMsgBoxType.YesNo;
        GUtilCore.SetActive(mMsgBox, Root + "BTN/btnOK", !isQuestion);
        GUtilCore.SetActive(mMsgBox, Root + "BTN/btnYES", isQuestion);
        GUtilCore.SetActive(mMsgBox, Root + "BTN/btnNO", isQuestion);
        yes ??= ConstUtil.GetLanguageText("UI_CommonText_Confirm");
        GUtil.SetUIButtonLabel(GUtilCore.GetChild<Button>(mMsgBox, Root + "BTN/btnOK"), yes);
        GUtil.SetUIButtonLabel(GUtilCore.GetChild<Button>(mMsgBox, Root + "BTN/btnYES"), yes);
        GUtil.SetUIButtonLabel(
            GUtilCore.GetChild<Button>(mMsgBox, Root + "BTN/btnNO"),
            no ?? ConstUtil.GetLanguageText("UI_CommonText_Cancel")
        );
        PopupUIMgr.instance.OpenPopup(mMsgBox);
        mMsgBox.SetActive(true);
        mMsgBox.Transform.LocalScale = new(0.92f);
        var punch = TweenScale.Begin(mMsgBox, 0.2f, Vector3.One);
        punch.Easing = TweenEase.BackOut;
        punch.Unscaled = true;
        return true;
    }

    /// <summary>Closes first, so that the answer may show the next box.</summary>
    public void Answer(bool isYes)
    {
        var (callback, type) = (_callback, _type);
        _callback = null;
        CloseMsgBox();
        callback?.Invoke(type, isYes);
    }

    public void CloseMsgBox()
    {
        _callback = null;
        if (mMsgBox != null && PopupUIMgr.IsCreated())
            PopupUIMgr.instance.AbsoluteClosePopup(mMsgBox);
    }
}

/// <summary>The game's own questions, with a price when there is one.</summary>
public sealed class MsgBox : MessageBox<MsgBox>
{
    protected override string Template => "Prefabs/UI/MsgBox";
    protected override string Root => "";
    protected override SceneObject Parent => CurrentCamera;

    public MsgBox CreateMsgBox(
        string title,
        string msg,
        eMsgBoxType boxType,
        GameMsgCore.CALLBACK callback,
        int itemId,
        long value,
        string strBtn1,
        string strBtn2
    )
    {
        if (!Show(title, msg, boxType, callback, strBtn1, strBtn2))
            return null;
        SetSubMessage("");
        GUtilCore.SetActive(mMsgBox, "MONEY", itemId != 0);
        if (itemId == 0)
            return this;
        var row = GExcelTableMgr.ItemTable.GetData(itemId);
        if (row != null)
            GUtil.SetUISpriteAtlasSpr(mMsgBox, "MONEY/spr_icon", row.IconAtlas, row.IconSprite);
        GUtil.SetUILabelText(mMsgBox, "MONEY/txt_value", GUtilCore.NumberToCommaText(value));
        return this;
    }

    public void SetSubMessage(string msgSub)
    {
        GUtilCore.SetActive(mMsgBox, "TEXT/msg_sub", !string.IsNullOrEmpty(msgSub));
        GUtil.SetUILabelText(mMsgBox, "TEXT/msg_sub", msgSub);
    }
}

/// <summary>The system's questions; they work in every scene.</summary>
public sealed class SMsgBox : MessageBox<SMsgBox>
{
    protected override string Template => "Prefabs/UI/SMsgBox";
    protected override string Root => "MsgBox/";
    protected override SceneObject Parent => CurrentCamera;

    public void CreateMsgBox(string title, string msg, eMsgBoxType boxType, GameMsgCore.CALLBACK callback) =>
        Show(title, msg, boxType, callback, null, null);
}

/// <summary>One line over everything.</summary>
public sealed class MsgUI : MonoSingleton<MsgUI>
{
    SceneObject mMsgUI;

    public void ShowMsg(string msg, Vector3 pos, int fontsize)
    {
        if (mMsgUI == null)
        {
            var root = SceneObject.FindAny<UIRoot>();
            if (root != null)
                mMsgUI = GUtilCore.NewPrefabGameObj(Resources.Load<SceneObject>("Prefabs/UI/MsgUI"), root.Owner);
        }
        if (mMsgUI == null)
            return;
        mMsgUI.SetActive(true);
        mMsgUI.Transform.LocalPosition = pos;
        var label = GUtilCore.GetChild<Label>(mMsgUI, "txt_msg");
        if (label == null)
            return;
        (label.FontSize, label.Text) = (fontsize, msg);
    }

    public void HideMsg()
    {
        if (mMsgUI != null)
            mMsgUI.SetActive(false);
    }
}
