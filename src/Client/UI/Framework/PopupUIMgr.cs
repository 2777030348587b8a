namespace Vandor.Client;

/// <summary>Manager of the open popups, oldest first. The back key closes the newest; see <see cref="BasePopup"/> for the rules of each
/// popup.</summary>
public sealed class PopupUIMgr : MonoSingleton<PopupUIMgr>
{
    readonly List<SceneObject> mPopupList = [],
        _owing = [];

    static bool InZone => Globals._eSceneType == Globals.eSCENE_TYPE.GAMEZONE_SCENE && PopupUIWnd.instance != null;

    static void ForgetHero()
    {
        if (IsCreated())
            instance._owing.Clear();
    }

    public void OpenPopup(SceneObject goPopup)
    {
        if (goPopup == null)
            return;
        // A popup that is opened again comes to the front.
        if (goPopup.Get<Panel>().Is(out var panel))
            panel.Raise();
        if (mPopupList.Contains(goPopup))
            return;
        mPopupList.Add(goPopup);
        Moment.Changed();
        goPopup.SetActive(true);
        OpenMotion.Play(goPopup);
    }

    public void ClosePopup(SceneObject goPopup)
    {
        if (goPopup == null)
            return;
        if (
            mPopupList.Contains(goPopup)
            && goPopup.Get<BasePopup>().Is(out var popup)
            && (InZone && !popup.MayBeClosed || !popup.CloseUI())
        )
            return;
        AbsoluteClosePopup(goPopup);
    }

    /// <summary>Handles the back key. Returns false when no popup is open.</summary>
    public bool ClosePopup()
    {
        mPopupList.RemoveAll(static popup => popup == null);
        if (mPopupList.Count == 0)
            return false;
        var last = mPopupList[^1];
        // During a tutorial, the back key only ends the tutorial. The popups that it has opened stay.
        if (InZone && PopupTutorial2.IsTutorial() && last.Name != nameof(PopupDialog))
            PopupTutorial2.End();
        else if (last.Get<BasePopup>().Is(out var popup))
            popup.Back();
        else
            ClosePopup(last);
        return true;
    }

    /// <summary>Whether a control is inside the newest popup.</summary>
    public bool IsInLast(Component part) =>
        mPopupList.Count > 0 && mPopupList[^1].Is(out var last) && part.Transform.IsBelow(last.Transform);

    /// <summary>Whether no popup covers a control.</summary>
    public bool IsInFront(Component part) => mPopupList.Count == 0 || IsInLast(part);

    /// <summary>States of the screen that the open popups cause (dialogue, cutscene and so on), with one bit for each <see
    /// cref="eMoment"/>.</summary>
    public int MomentsOfPopups()
    {
        var moments = 0;
        foreach (var popup in mPopupList)
            if (popup != null)
                moments |= 1 << (int)(popup.Get<BasePopup>().Is(out var known) ? known.AsMoment : eMoment.Popup);
        return moments;
    }

    public bool TakesKeys
    {
        get
        {
            foreach (var popup in mPopupList)
                if (popup != null && popup.Get<BasePopup>().Is(out var known) && known.TakesKeys)
                    return true;
            return false;
        }
    }

    /// <summary>Closes a popup without asking whether it may be closed.</summary>
    public void AbsoluteClosePopup(SceneObject goPopup)
    {
        mPopupList.Remove(goPopup);
        Moment.Changed();
        if (goPopup != null)
            goPopup.SetActive(false);
    }

    /// <summary>Closes all popups, even those that the player can't close. Open questions get their default answer, and popups that the
    /// player still needs open again later.</summary>
    public void CloseAllPopup()
    {
        SceneObject[] open = [.. mPopupList.Where(static popup => popup != null)];
        mPopupList.Clear();
        Moment.Changed();
        foreach (var go in open)
        {
            var popup = go.Get<BasePopup>();
            if (popup != null && popup.OwesSomething)
                Await(go);
            go.SetActive(false);
            if (popup == null)
                continue;
            try
            {
                popup.ClosedFromOutside();
            }
            catch (Exception error) when (error is not OutOfMemoryException)
            {
                GLog.LogError($"{go.Name}: error while closing: {error}");
            }
        }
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

    /// <summary>Closes the popups that leave the main screen's buttons free, such as the mailbox: they would cover a window that is opened
    /// there. A tutorial stays, as it may have asked the player to open the window.</summary>
    public void MakeWayForWindow()
    {
        foreach (var go in Enumerable.Reverse(mPopupList).ToArray())
            if (
                go != null
                && go.Name != nameof(PopupTutorial2)
                && go.Get<BasePopup>().Is(out var popup)
                && !popup.TakesKeys
                && !popup.OwesSomething
            )
                ClosePopup(go);
    }

    public void SetActivePopup(bool isActive)
    {
        if (mPopupList.Count > 0 && mPopupList[^1] != null)
            mPopupList[^1].SetActive(isActive);
    }

    /// <summary>Refreshes all open popups at the end of the frame.</summary>
    public void PopupRefresh()
    {
        foreach (var popup in mPopupList)
            Redraw.Ask(popup);
    }

    public void PopupRefresh(SceneObject obj) => Redraw.Ask(obj);

    protected override void OnUpdate()
    {
        if (_owing.Count == 0 || !Moment.Allows(eAllowed.Debts))
            return;
        SceneObject[] owing = [.. _owing];
        _owing.Clear();
        foreach (var go in owing)
            if (go != null && go.Get<BasePopup>().Is(out var popup) && popup.OwesSomething)
            {
                if (popup.MayReturn)
                    OpenPopup(go);
                else
                    Await(go);
            }
    }

    /// <summary>Opens the popup as soon as it may be shown.</summary>
    public void Await(SceneObject popup)
    {
        if (!_owing.Contains(popup))
            _owing.Add(popup);
    }

    public bool IsAwaited(SceneObject popup) => _owing.Contains(popup);

    protected override void OnLateUpdate() => Redraw.Run();

    public bool IsOpen(string popupName)
    {
        foreach (var popup in mPopupList)
            if (popup != null && popup.Name == popupName)
                return true;
        return false;
    }
}

/// <summary>Popup that covers the screen after a zone has loaded, until its server confirms that the hero has entered.</summary>
public sealed class PopupConnecting : BasePopup
{
    const float Shade = 0.4f;

    public static void Show(bool isShown)
    {
        var cover = PopupUIWnd.TryGetPopupUI(nameof(PopupConnecting));
        if (cover == null)
            return;
        // The cover is opaque after a wyvern flight: the player shouldn't see his hero on the ground before the landing.
        GUtilCore.GetChild<Sprite>(cover, "shade").Alpha = CutSceneUIMgr.mIsRideWyvern ? 1 : Shade;
        cover.SetActive(isShown);
    }
}
