namespace Vandor.Client;

/// <summary>Popup with a spinner, shown while a request waits for its answer.</summary>
public sealed class PopupSendAsk : BasePopup
{
    // The spinner hides after this many seconds, in case the answer never comes.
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
