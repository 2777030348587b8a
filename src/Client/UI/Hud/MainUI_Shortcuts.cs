/*
 * Keeps six child buttons in step with the slots in the settings. Child i belongs to slot i, so
 * the order of the children must not change. Refresh redraws only slots whose key differs from the
 * one in _shown, while a repeated check dims icons as menus lock or unlock.
 */
namespace Vandor.Client;

/// <summary>Row of up to six shortcut buttons to menus, chosen in the settings.</summary>
public sealed class MainUI_Shortcuts : Component
{
    const float Locked = 0.2f;

    readonly string[] _shown = new string[6];

    static string[] Chosen =>
        [
            SettingUIOptions._shortkeySlot_00,
            SettingUIOptions._shortkeySlot_01,
            SettingUIOptions._shortkeySlot_02,
            SettingUIOptions._shortkeySlot_03,
            SettingUIOptions._shortkeySlot_04,
            SettingUIOptions._shortkeySlot_05,
        ];

    protected override void OnEnabled()
    {
        Refresh();
        Repeat(SetMainUIWndSideMenuAlpha, 0, 1);
    }

    protected override void OnDisabled() => Cancel(SetMainUIWndSideMenuAlpha);

    /// <summary>Dims the buttons of locked menus. A click on one still says what unlocks it.</summary>
    void SetMainUIWndSideMenuAlpha()
    {
        for (var i = 0; i < _shown.Length; i++)
            if (!string.IsNullOrEmpty(_shown[i]))
                GUtilCore.GetChild<Sprite>(Transform.GetChild(i).Owner, "icon").Alpha = MainUIWnd.IsOpenShortKey(_shown[i]) ? 1 : Locked;
    }

    public void Refresh()
    {
        var chosen = Chosen;
        // Stores the new key while passing it on, so the next Refresh skips this slot.
        for (var i = 0; i < chosen.Length; i++)
            if (chosen[i] != _shown[i])
                Show(Transform.GetChild(i).Owner, _shown[i] = chosen[i]);
        Get<Grid>().Reposition();
        // Sets the dimming at once, so that a new button doesn't wait for the next repetition.
        SetMainUIWndSideMenuAlpha();
    }

    static void Show(SceneObject button, string key)
    {
        // An empty slot and a key without a row both hide the button.
        var row = string.IsNullOrEmpty(key) ? null : MainUIWnd.GetShortkeyData_ByKeyName(key);
        button.SetActive(row != null);
        if (row == null)
            return;
        GUtil.SetUISpriteAtlasSpr(button, "icon", row.IconAtlas, row.IconSprite);
        button.Get<HoverTip>().text = GetLanguageText(row.Name);
    }
}
