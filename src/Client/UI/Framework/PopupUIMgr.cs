namespace Vandor.Client;

/// <summary>The open popups, oldest first. The back key closes the last one; some may only be closed by their own work.</summary>
public sealed class PopupUIMgr : MonoSingleton<PopupUIMgr>
{
    static readonly HashSet<string> Kept = ["PopupRevival", "PopupDungeonResult", "PopupGuildWarResult", "PopupRaceStart"];

    readonly List<SceneObject> mPopupList = [];
    readonly HashSet<SceneObject> _changed = [];

    static bool InZone => Globals._eSceneType == Globals.eSCENE_TYPE.GAMEZONE_SCENE && PopupUIWnd.instance != null;

    /// <summary>For a popup that wants to be asked before it closes.</summary>
    public interface IAsked
    {
        bool CloseUI();
    }

    public void OpenPopup(SceneObject goPopup)
    {
        if (goPopup == null || mPopupList.Contains(goPopup))
            return;
        mPopupList.Add(goPopup);
        goPopup.SetActive(true);
        OpenMotion.Play(goPopup);
    }

    public void ClosePopup(SceneObject goPopup)
    {
        if (goPopup == null)
            return;
        if (mPopupList.Contains(goPopup))
        {
            if (InZone)
            {
                if (Kept.Contains(goPopup.Name))
                    return;
                if (goPopup.Name == "PopupScreenShot" && GameUIWndMgr.instance != null)
                    GameUIWndMgr.instance.SetMainUICloseType(eMainUICloseType.Init, false);
            }
            if (goPopup.Components.OfType<IAsked>().Any(asked => !asked.CloseUI()))
                return;
            mPopupList.Remove(goPopup);
        }
        goPopup.SetActive(false);
    }

    /// <summary>The back key. True when there was something to close.</summary>
    public bool ClosePopup()
    {
        mPopupList.RemoveAll(popup => popup == null);
        if (mPopupList.Count == 0)
            return false;
        var last = mPopupList[^1];
        // Whatever a lesson has opened, the way back ends the lesson first.
        if (InZone && PopupTutorial2.IsTutorial() && last.Name != nameof(PopupDialog))
        {
            PopupTutorial2.End();
            return true;
        }
        if (InZone && last.Name.Contains("PopupGachaEnchantEffect"))
            return true;
        if (SMsgBox.IsCreated() && SMsgBox.instance.IsBox(last))
            SMsgBox.instance.Answer(true);
        else if (MsgBox.IsCreated() && MsgBox.instance.IsBox(last))
            MsgBox.instance.AnswerBack();
        else
            ClosePopup(last);
        return true;
    }

    /// <summary>Whether a control lies in the popup that opened last.</summary>
    public bool IsInLast(Component part) =>
        mPopupList.Count > 0 && mPopupList[^1] is var last && last != null && part.Transform.IsBelow(last.Transform);

    public bool AnyOpen => mPopupList.Exists(popup => popup != null);

    /// <summary>Without any rule.</summary>
    public void AbsoluteClosePopup(SceneObject goPopup)
    {
        mPopupList.Remove(goPopup);
        if (goPopup != null)
            goPopup.SetActive(false);
    }

    /// <summary>Without any rule. Open questions get a no.</summary>
    public void CloseAllPopup()
    {
        foreach (var popup in mPopupList.ToArray())
            if (popup != null)
                popup.SetActive(false);
        mPopupList.Clear();
        if (MsgBox.IsCreated())
            MsgBox.instance.Dismiss();
        if (SMsgBox.IsCreated())
            SMsgBox.instance.Dismiss();
    }

    public void CloseAllPopupExceptPetRace()
    {
        foreach (var popup in Enumerable.Reverse(mPopupList).ToArray())
            if (popup != null && popup.Name != "PopupPetRaceRank")
                ClosePopup(popup);
    }

    public void SetActivePopup(bool isActive)
    {
        if (mPopupList.Count > 0 && mPopupList[^1] != null)
            mPopupList[^1].SetActive(isActive);
    }

    /// <summary>Every open popup has to look anew; it does so once, at the end of this frame.</summary>
    public void PopupRefresh() => _changed.UnionWith(mPopupList);

    public void PopupRefresh(SceneObject obj)
    {
        if (obj != null)
            _changed.Add(obj);
    }

    protected override void OnLateUpdate()
    {
        if (_changed.Count == 0)
            return;
        SceneObject[] changed = [.. _changed];
        _changed.Clear();
        foreach (var obj in changed)
            if (obj != null && obj.Active && obj.Get<BasePopup>().Is(out var popup))
                popup.PopupRefresh();
    }

    public bool IsOpen(string popupName) => mPopupList.Exists(popup => popup != null && popup.Name == popupName);
}

/// <summary>Where popups hang: the ones that are always there, and those that come from their bundle when first asked for.</summary>
public sealed class PopupUIWnd : Component
{
    const string Bundle = "ingame_popupui";

    static PopupUIWnd m_Instance;

    static void ResetStatics() => m_Instance = null;

    public static PopupUIWnd instance => m_Instance;

    readonly Dictionary<string, SceneObject> mListUIPopup = [];

    protected override void OnCreated() => m_Instance = this;

    protected override void OnDestroyed()
    {
        if (ReferenceEquals(m_Instance, this))
            m_Instance = null;
    }

    public PopupMessage _popupMessage => Preset<PopupMessage>("PopupMessage");
    public PopupMessageSub _popupMessageSub => Preset<PopupMessageSub>("CENTER_LEFT/PopupMessageSub");
    public PopupSendAsk _popupSendAsk => Preset<PopupSendAsk>("PopupSendAsk");

    public T Preset<T>(string path)
        where T : Component => GUtilCore.TryGetChild<T>(Owner, path);

    SceneObject ParentOf(eAnchorType anchor) => anchor == eAnchorType.None ? Owner : Owner.Find(anchor.ToString());

    /// <summary>The popup of a name, made when there is none yet; null when the bundle has none.</summary>
    public static SceneObject TryGetPopupUI(string popupName, eAnchorType anchorType = eAnchorType.None)
    {
        if (m_Instance == null)
            return null;
        if (m_Instance.mListUIPopup.TryGetValue(popupName, out var known) && known != null)
            return known;
        var parent = m_Instance.ParentOf(anchorType);
        if (parent == null)
            parent = m_Instance.Owner;
        var found = parent.Find(popupName);
        if (found == null && Resources.Load<SceneObject>(Bundle, popupName) is var template && template != null)
            found = GUtilCore.NewPrefabGameObj(template, parent, popupName);
        if (found != null)
            m_Instance.mListUIPopup[popupName] = found;
        return found;
    }

    public static T TryGetPopupUI<T>(string popupName, eAnchorType anchorType = eAnchorType.None)
        where T : Component
    {
        var popup = TryGetPopupUI(popupName, anchorType);
        return popup == null ? null : popup.Get<T>();
    }

    /// <summary>Without making it.</summary>
    public static SceneObject Existing(string popupName) =>
        m_Instance == null ? null : m_Instance.mListUIPopup.GetValueOrDefault(popupName);
}

/// <summary>The spinner while a request is under way.</summary>
public sealed class PopupSendAsk : BasePopup
{
    // An answer that never comes must not lock the player out.
    const float Patience = 15;

    public void SetServerSendAsk(bool bActive)
    {
        Cancel(Hide);
        Owner.SetActive(bActive);
        if (bActive)
            Delay(Hide, Patience);
    }

    void Hide() => Owner.SetActive(false);

    public static void Show(bool bActive)
    {
        if (PopupUIWnd.instance != null && PopupUIWnd.instance._popupSendAsk is var spinner && spinner != null)
            spinner.SetServerSendAsk(bActive);
    }
}

/// <summary>The cover between a zone that is ready and its server's word that one is in it.</summary>
public sealed class PopupConnecting : BasePopup
{
    const float Shade = 0.4f;

    public static void Show(bool isShown)
    {
        var cover = PopupUIWnd.TryGetPopupUI(nameof(PopupConnecting));
        if (cover == null)
            return;
        // Who is still in the air mustn't see himself on the ground.
        GUtilCore.GetChild<Sprite>(cover, "shade").Alpha = CutSceneUIMgr.mIsRideWyvern ? 1 : Shade;
        cover.SetActive(isShown);
    }
}
