namespace Vandor.Client;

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
        if (PopupUIWnd.instance != null && PopupUIWnd.instance._popupSendAsk.Is(out var spinner))
            spinner.SetServerSendAsk(bActive);
    }
}
