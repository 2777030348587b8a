namespace Vandor.Client;

/// <summary>
/// A panel that opens over windows and closes by the back key. Its controls are built once. How it stands to whatever else wants the screen
/// it says itself.
/// </summary>
public class BasePopup : Component
{
    protected SceneObject mGo;
    bool? _coversAll;

    /// <summary>What the moment is while it is open.</summary>
    public virtual eMoment AsMoment => eMoment.Popup;

    /// <summary>
    /// The player hasn't had yet what it is for. Where everything is closed at once (a film, a cut line, a death, a journey), it comes back
    /// as soon as the moment allows it; its own clock has gone on meanwhile.
    /// </summary>
    public virtual bool OwesSomething => false;

    /// <summary>False as soon as what it is about has ended, or is no longer his: then the next refresh closes it.</summary>
    public virtual bool Lasts => true;

    /// <summary>False when only its own work may close it.</summary>
    public virtual bool MayBeClosed => true;

    /// <summary>Asked before it closes; false when it stays, or closes by itself.</summary>
    public virtual bool CloseUI() => true;

    /// <summary>Keys are for it alone: it has asked for them, or nothing behind it can be touched either.</summary>
    public virtual bool TakesKeys => _coversAll ??= HasShade;

    bool HasShade
    {
        get
        {
            foreach (var shade in Owner.GetAllInChildren<Stretch>(inactive: true))
                if (
                    shade.Container == null
                    && shade.Horizontal
                    && shade.Vertical
                    && shade.Margins is { X: <= 0, Y: <= 0, Z: <= 0, W: <= 0 }
                    && shade.Get<TouchArea>() != null
                )
                    return true;
            return false;
        }
    }

    /// <summary>Something else has closed it with all others: whoever waits for its answer gets one.</summary>
    public virtual void ClosedFromOutside() { }

    /// <summary>The back key, while it is the last that has opened.</summary>
    public virtual void Back() => PopupUIMgr.instance.ClosePopup(Owner);

    /// <summary>False the first time only.</summary>
    protected bool isCreatedOrSet()
    {
        if (mGo != null)
            return true;
        mGo = Owner;
        return false;
    }

    public virtual void PopupRefresh() { }

    /// <summary>A button of the main screen asks for it.</summary>
    public virtual void OpenFromMenu()
    {
        isCreatedOrSet();
        PopupUIMgr.instance.OpenPopup(Owner);
        PopupRefresh();
    }

    [Callable]
    public virtual void CloseSelf()
    {
        if (PopupUIMgr.IsCreated() && mGo != null)
            PopupUIMgr.instance.ClosePopup(mGo);
    }
}
