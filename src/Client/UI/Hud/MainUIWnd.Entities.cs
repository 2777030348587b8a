namespace Vandor.Client;

// What entities tell the main screen. Its parts look at my record by themselves.
public sealed partial class MainUIWnd
{
    public void RefreshStatInfoHP() { }
    public void RefreshStatInfoMP() { }
    public void RefreshStatInfoRage() { }
    public void RefreshBuffInfoIcon() { }
    public void SetChangeformOn(bool on) { if (BattleUIWnd.instance != null) BattleUIWnd.instance.SetChangeformButtonToggle(on, -1); }
    public void ShowFocusEntityInfo(BaseEntity entity) { if (TargetInfoUI.instance != null) TargetInfoUI.instance.Show(entity); }
    public void TargetContextMenuUI(BaseEntity entity) => TargetContextMenu.SetActiveContextMenu(entity);
}
