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
        mPopupList.Count > 0 && mPopupList[^1].Is(out var last) && part.Transform.IsBelow(last.Transform);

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
