namespace Vandor.Client;

/// <summary>Popup that asks whether to quit the client or to switch to another hero.</summary>
public sealed class OptionUI : ZonePopup<OptionUI>
{
    public static void Open()
    {
        if (Self.Is(out var popup))
            popup.Show();
    }

    [Callable]
    public void OnClick_Close() => CloseSelf();

    [Callable]
    public void OnClick_CharSelect()
    {
        CloseSelf();
        ReConnectUIMgr.instance.LoginSceneChange();
    }

    [Callable]
    public void OnClick_GameExit() => GUtilCore.GameExit();
}
