namespace Vandor.Client;

/// <summary>Window of the bag, with six tabs and my hero's 3D model beside it.</summary>
public sealed class InventoryUIWnd : BaseUIWndSingletonDestroyOnLoad<InventoryUIWnd>
{
    /// <summary>The chosen tab, kept while the window is closed. Set it before opening the window to open another tab.</summary>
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
