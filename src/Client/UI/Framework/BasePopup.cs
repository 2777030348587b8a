namespace Vandor.Client;

/// <summary>Base class of popups: panels that open over windows and are closed by the back key. Overrides say how a popup behaves towards
/// keys, other windows and the rest of the screen.</summary>
public class BasePopup : Component
{
    protected SceneObject mGo;
    bool? _coversAll;

    /// <summary>State of the screen while the popup is open, for example that of a dialogue or a cutscene. It decides which keys work and
    /// which notices appear meanwhile.</summary>
    public virtual eMoment AsMoment => eMoment.Popup;

    /// <summary>Whether the player still needs the popup. If all popups are closed meanwhile (by a cutscene, disconnect, death or zone
    /// change), this one opens again afterwards. Its timers go on in between.</summary>
    public virtual bool OwesSomething => false;

    /// <summary>Whether the popup may be opened again now. Until then it waits.</summary>
    public virtual bool MayReturn => true;

    /// <summary>False once the popup's subject no longer exists or no longer concerns the player: the next refresh closes the
    /// popup.</summary>
    public virtual bool Lasts => true;

    /// <summary>False when the player can't close the popup; only its own code does.</summary>
    public virtual bool MayBeClosed => true;

    /// <summary>Called before the popup closes. Return false to keep it open, or if the override has closed it itself.</summary>
    public virtual bool CloseUI() => true;

    /// <summary>Whether the popup takes all key presses. By default it does when its background covers the whole screen and blocks
    /// clicks.</summary>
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

    /// <summary>Called when the popup was closed together with all others. A caller that waits for its answer must get one here.</summary>
    public virtual void ClosedFromOutside() { }

    /// <summary>Handles the back key. Called only while this is the newest popup.</summary>
    public virtual void Back() => PopupUIMgr.instance.ClosePopup(Owner);

    /// <summary>Returns false on the first call only, when the controls have to be looked up.</summary>
    protected bool isCreatedOrSet()
    {
        if (mGo != null)
            return true;
        mGo = Owner;
        return false;
    }

    public virtual void PopupRefresh() { }

    /// <summary>Opens the popup from a button of the main screen.</summary>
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
