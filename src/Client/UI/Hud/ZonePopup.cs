namespace Vandor.Client;

/// <summary>Base class of popups that exist once per zone and that code reaches by their type.</summary>
public abstract class ZonePopup<T> : BasePopup
    where T : ZonePopup<T>
{
    protected static T Self => PopupUIWnd.TryGetPopupUI<T>(typeof(T).Name);

    public static bool IsOpen => PopupUIMgr.IsCreated() && PopupUIMgr.instance.IsOpen(typeof(T).Name);

    protected void Show()
    {
        isCreatedOrSet();
        PopupUIMgr.instance.OpenPopup(Owner);
    }

    public static void Close()
    {
        if (Self.Is(out var popup))
            PopupUIMgr.instance.AbsoluteClosePopup(popup.Owner);
    }
}
