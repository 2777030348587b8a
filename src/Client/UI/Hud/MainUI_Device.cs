using System.Globalization;

namespace Vandor.Client;

/// <summary>Clock on the main screen. It shows UTC, so that it is the same for all players.</summary>
public sealed class MainUI_Device : Component
{
    public Label mTxtTime;

    protected override void OnEnabled() => Repeat(ShowTime, 0, 1);

    protected override void OnDisabled() => Cancel(ShowTime);

    void ShowTime() => mTxtTime.Text = GTimeMgr.GetNow_UTC().ToString("HH:mm", CultureInfo.InvariantCulture);
}
