/*
 * Passes requests from the game's rules on to the window manager, the popups and the main screen.
 * One object is registered when the module loads, before any scene has to exist. It keeps no
 * window of its own: the static instances are read anew on each call, so windows can come and go
 * without leaving a stale reference here. Where state must be prepared, as for the shop and the
 * bag, that happens before the window opens.
 */
using System.Runtime.CompilerServices;

namespace Vandor.Client;

/// <summary>Implementation of <see cref="IScreen"/>, through which the game's rules reach the interface. Calls for windows that don't exist
/// do nothing.</summary>
public sealed partial class GameScreen : IScreen
{
#pragma warning disable CA2255 // this is an application, not a library, and rules may need Screen before any scene has started
    /// <summary>
    /// The runtime calls this by itself when the module is first used, so neither it nor the
    /// constructor may touch scene objects.
    /// </summary>
    [ModuleInitializer]
    internal static void Register() => Screen = new GameScreen();
#pragma warning restore CA2255

    public void OpenWindow(eMenuType menu)
    {
        // The second argument asks for the top bar. A menu that is already on top of the stack is
        // left as it is.
        if (GameUIWndMgr.instance != null)
            GameUIWndMgr.instance.OpenWindow(menu, true);
    }

    public void CloseWindow()
    {
        if (GameUIWndMgr.instance == null)
            return;
        // Comes first because the manager's CloseWindow returns at once when the stack is empty,
        // and the main screen should be shown then too. Init also cancels a pending end of
        // screenshot mode.
        GameUIWndMgr.instance.SetMainUICloseType(eMainUICloseType.Init, false);
        GameUIWndMgr.instance.CloseWindow();
    }

    public void OpenShop(int identifyKey)
    {
        if (GameUIWndMgr.instance == null)
            return;
        // A popup from which the player goes to the shop, such as another hero's page, would cover it.
        PopupUIMgr.instance.CloseAllPopupExceptPetRace();
        PopupTopMenu.OpenShopPage(identifyKey);
    }

    public void OpenBag(eInvenTabType tab)
    {
        // Creates the bag if needed, so that its tab is set before OpenWindow activates it.
        if (GameUIWndMgr.TryGetWnd<InventoryUIWnd>(nameof(InventoryUIWnd)).Is(out var bag))
            bag.mInvenTabType = tab;
        OpenWindow(eMenuType.Inventory);
    }

    public void AskHowManyToUse(ITEM_INFO item, long most) =>
        PopupUseSale.Ask(item.serial_number, ConstItem.GetItemData(item), PopupUseSale.eOkType.Use, most);

    public void AskHowManyToBuy(TData_Goods goods, long most) => PopupUseSale.AskToBuy(goods, 0, PopupUseSale.eOkType.BuyInventory, most);

    public void ShowItemTip(TData_Item item, int enchant, Widget beside)
    {
        if (PopupUIWnd.TryGetPopupUI<PopupTooltip>(nameof(PopupTooltip)).Is(out var tip))
            tip.ShowTooltip(item, enchant, beside);
    }

    public void ShowFocusEntityInfo(BaseEntity entity)
    {
        if (MainUIWnd.instance != null)
            MainUIWnd.instance.ShowFocusEntityInfo(entity);
    }

    public void TargetContextMenuUI(BaseEntity entity)
    {
        if (MainUIWnd.instance != null)
            MainUIWnd.instance.TargetContextMenuUI(entity);
    }

    public void CheckAndShowTeleportUI()
    {
        if (MainUIWnd.instance != null)
            MainUIWnd.instance.CheckAndShowTeleportUI();
    }

    public void CloseGestures()
    {
        if (MainUIWnd.instance != null && MainUIWnd.instance.Social != null)
            MainUIWnd.instance.Social.Close_Social();
    }

    public void MarkView(bool isHigh)
    {
        if (MainUIWnd.instance != null)
            MainUIWnd.instance.Set2dViewToggle(isHigh);
    }

    public void UpdateCharGradeInfo(bool bLevel, bool bMasteryLevel, long exp, long masteryExp)
    {
        if (MainUIWnd.instance != null)
            MainUIWnd.instance.UpdateCharGradeInfo(bLevel, bMasteryLevel, exp, masteryExp);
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
}
