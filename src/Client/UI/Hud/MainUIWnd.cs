namespace Vandor.Client;

/// <summary>The main screen: everything around the edges while one plays.</summary>
public sealed partial class MainUIWnd : BaseUIWndSingletonDestroyOnLoad<MainUIWnd>
{
    static readonly (eShortcutType Action, eMenuType Menu)[] Keys =
    [
        (eShortcutType.UI_Inventory, eMenuType.Inventory), (eShortcutType.UI_Character, eMenuType.Character), (eShortcutType.UI_Skill, eMenuType.Skill), (eShortcutType.UI_Blacksmith, eMenuType.Blacksmith),
        (eShortcutType.UI_Collection, eMenuType.Collection), (eShortcutType.UI_Quest, eMenuType.Quest), (eShortcutType.UI_Minimap, eMenuType.MiniMap),
    ];

    public override void Create_UIObj() => SetShowWndOnLoad(true);
    protected override void OnStarted() => GameUIWndMgr.instance.MainUIShown += Show;
    protected override void OnDestroySelf() { if (GameUIWndMgr.instance != null) GameUIWndMgr.instance.MainUIShown -= Show; }

    void Show(eMainUICloseType type) => ShowWnd(type == eMainUICloseType.Init);

    protected override void OnUpdate()
    {
        if (!KeyboardShortCutManager.IsKeyboardPlay || !ConstUtil.IsAbleUIShortCutKeyInput() || !Globals.isEnteredZone) return;
        foreach (var (action, menu) in Keys) if (KeyboardShortCutManager.instance.GetKeyDown(action)) OpenMenu((int)menu);
        if (Input.Down(Key.B)) OpenMenu((int)eMenuType.Shop);
        if (Input.Down(Key.F10)) OpenMenu((int)eMenuType.Setting);
    }

    /// <summary>Opens a window; the one that is open closes.</summary>
    [Callable] public void OpenMenu(int menu)
    {
        var windows = GameUIWndMgr.instance;
        if (windows.IsWindows((eMenuType)menu)) { windows.CloseWindow(); return; }
        SoundMgr.instance.PlaySoundEffect("UI_Open");
        windows.OpenWindow((eMenuType)menu, false);
    }

    [Callable] public void OnClick_Auto() => QuestMgr.ToggleAuto();
    [Callable] public void OnClick_Exit() => ReConnectUIMgr.instance.OnClick_BackButton();
}
