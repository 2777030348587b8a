namespace Vandor.Client;

/// <summary>Asks whoever wants to leave the world what he means: the game as a whole, or only this hero.</summary>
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
