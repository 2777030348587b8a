using System.Runtime.CompilerServices;

namespace Vandor.Client;

/// <summary>Shows what the rules tell, in whatever windows there are just now. Those that are missing show nothing.</summary>
public sealed partial class GameScreen : IScreen
{
#pragma warning disable CA2255 // the game is one application, and rules may speak before any scene has begun
    [ModuleInitializer]
    internal static void Register() => Screen = new GameScreen();
#pragma warning restore CA2255

    public void OpenWindow(eMenuType menu)
    {
        if (GameUIWndMgr.instance != null)
            GameUIWndMgr.instance.OpenWindow(menu, true);
    }

    public void Refresh()
    {
        if (GameUIWndMgr.instance != null)
            GameUIWndMgr.instance.WindowRefresh();
    }
}
