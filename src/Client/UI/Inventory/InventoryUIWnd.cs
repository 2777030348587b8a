namespace Vandor.Client;

/// <summary>My bag in six tabs, with me beside it.</summary>
public sealed class InventoryUIWnd : BaseUIWndSingletonDestroyOnLoad<InventoryUIWnd>
{
    /// <summary>Kept from one opening to the next; whoever opens the bag for something sets it before.</summary>
    public eInvenTabType mInvenTabType = eInvenTabType.Equipment;

    public InvenController controller;

    protected override void OnEnabled()
    {
        ShowMe();
        controller.Open();
    }

    protected override void OnDisabled() => PopupCharEquipSlot.Hide();

    static void ShowMe()
    {
        if (PopupCharEquipSlot.Find().Is(out var me))
            me.ShowMyUICharModel(ConstUIModelTexPos.Key_Pos_InventoryUIWnd);
    }

    public override void WndRefresh()
    {
        if (!Owner.ActiveInHierarchy)
            return;
        controller.Refresh();
        ShowMe();
    }

    [Callable]
    public void SetTab(int tab) => controller.OnClick_TabBtn(tab);
}
