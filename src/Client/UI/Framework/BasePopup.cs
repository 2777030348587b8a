namespace Vandor.Client;

/// <summary>A panel that opens over windows and closes by the back key. Its controls are built once.</summary>
public class BasePopup : Component
{
    protected SceneObject mGo;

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
