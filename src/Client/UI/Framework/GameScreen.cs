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

    public void OpenShop(int identifyKey)
    {
        if (GameUIWndMgr.instance != null)
            PopupTopMenu.OpenShopPage(identifyKey);
    }

    public void OpenBag(eInvenTabType tab)
    {
        if (GameUIWndMgr.TryGetWnd<InventoryUIWnd>(nameof(InventoryUIWnd)).Is(out var bag))
            bag.mInvenTabType = tab;
        OpenWindow(eMenuType.Inventory);
    }

    public void ToggleShapes()
    {
        if (BattleUIWnd.instance != null)
            BattleUIWnd.instance.OnClick_Changeform();
    }

    public void ChangeView()
    {
        if (MainUIWnd.instance != null)
            MainUIWnd.instance.OnClick_FrontView();
    }

    public void Refresh()
    {
        if (GameUIWndMgr.instance != null)
            GameUIWndMgr.instance.WindowRefresh();
    }
}
