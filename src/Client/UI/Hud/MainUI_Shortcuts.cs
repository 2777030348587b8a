namespace Vandor.Client;

/// <summary>The menus that the player keeps at hand, up to six; the settings choose them.</summary>
public sealed class MainUI_Shortcuts : Component
{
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

    protected override void OnEnabled() => Refresh();

    public void Refresh()
    {
        var chosen = Chosen;
        for (var i = 0; i < chosen.Length; i++)
            if (chosen[i] != _shown[i])
                Show(Transform.GetChild(i).Owner, _shown[i] = chosen[i]);
        Get<Grid>().Reposition();
    }

    static void Show(SceneObject button, string key)
    {
        var row = string.IsNullOrEmpty(key) ? null : MainUIWnd.GetShortkeyData_ByKeyName(key);
        button.SetActive(row != null);
        if (row == null)
            return;
        GUtil.SetUISpriteAtlasSpr(button, "icon", row.IconAtlas, row.IconSprite);
        button.Get<HoverTip>().text = ConstUtil.GetLanguageText(row.Name);
    }
}
