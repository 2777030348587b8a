/*
 * Builds the graphics and camera options and applies their changes. A quality level is the central
 * case: Callback_SetGraphicQuality looks up a preset and pushes its values into the other elements
 * of the tab, whose callbacks then run as if the player had used them. The flag _byLevel lets the
 * callbacks for resolution and HDR tell the two cases apart. Elements are found by their option
 * key, so SetElementData must have added them first.
 */
namespace Vandor.Client;

/// <summary>Settings tab for graphics and the camera. Choosing a quality level sets the options that belong to it.</summary>
public sealed class SettingUIWnd_Graphic : SettingUIWnd_Base
{
    // A resolution set by a quality level takes effect only when a zone is entered again, because the player didn't ask for another window
    // size. He is told so once.
    bool _told,
        _byLevel;

    static ResolutionManager Sizes => ResolutionManager.instance;

    protected override void SetElementData()
    {
        // Each rebuild of the tab allows the notice about the resolution to appear once more.
        _told = false;
        SetInfo_Title(SettingUIOptions.GRAPHIC_TITLE_GRAPHIC);
        SetInfo_RadioBtn(SettingUIOptions.GRAPHIC_QUALITY, SettingUIOptions._graphicQuality, Callback_SetGraphicQuality);
        // The list must be made before Resolutions reads it, and the stored resolution is an index
        // into it.
        Sizes.MakeResolutionList(ResolutionManager.UsualWidth);
        SetInfo_DropDownMenu(
            SettingUIOptions.GRAPHIC_RESOLUTION,
            Resolutions(),
            SettingUIOptions._graphicResolution,
            Callback_SetGraphicResolution
        );
        // The first button stands for full screen and the second for any other mode; the callback
        // translates the choice back into a mode.
        SetInfo_RadioBtn(
            SettingUIOptions.GRAPHIC_WINDOW,
            SettingUIOptions._windowMode == SettingUIOptions.FULL_SCREEN ? 0 : 1,
            choice => Callback_SetWindowMode(choice == 0 ? SettingUIOptions.FULL_SCREEN : SettingUIOptions.WINDOWED)
        );
        SetInfo_RadioBtn(SettingUIOptions.GRAPHIC_SHOW_VIEW_EFFECT, SettingUIOptions._showViewEffect, Callback_SetShowViewEffect);
        SetInfo_Option(SettingUIOptions.GRAPHIC_LIMIT_PER_SECOND);
        SetInfo_Option(SettingUIOptions.GRAPHIC_LIMIT_VIEW_OTHER);
        SetInfo_Option(SettingUIOptions.GRAPHIC_HDR, Callback_SetHDR);
        SetInfo_Option(SettingUIOptions.GRAPHIC_BLOOM);
        SetInfo_Option(SettingUIOptions.GRAPHIC_ANTIALIASING);
        SetInfo_Title(SettingUIOptions.GRAPHIC_TITLE_CAMERA);
        SetInfo_Option(SettingUIOptions.GRAPHIC_DISPLAY_NICKNAME, Callback_Display_NickName);
        SetInfo_Option(SettingUIOptions.GRAPHIC_FOCUSVIEW_BOSS, Callback_SetFocusView_ToBoss);
        SetInfo_Option(SettingUIOptions.GRAPHIC_CAMERA_SENSITIVITY);
        SetInfo_Option(SettingUIOptions.GRAPHIC_BATTLE_CAMERA_SHAKE);
        SetInfo_Option(SettingUIOptions.GRAPHIC_BATTLE_CAMERA_ANI);
        SetInfo_Option(SettingUIOptions.GRAPHIC_BATTLE_CAMERA_SKILL);
    }

    void Callback_SetGraphicQuality(int level)
    {
        var hasHDR = SettingUIOptions.ChooseHDR(level);
        SettingUIOptions._graphicQuality = level;
        SettingUIOptions.SetValue(SettingUIOptions.GRAPHIC_QUALITY, level);
        NetObjectMgr.instance.ModifySpecularCubeMap();
        // The level is used as an index, so each level on offer needs an entry in the presets.
        var preset = SettingUIOptions.GRAPHIC_PRESETS[level];
        GetElementItemSlot<SettingUIElement_RadioBtn>(SettingUIOptions.GRAPHIC_SHOW_VIEW_EFFECT).SetToggleBtnInfo(preset.Effects);
        // Called directly, so that the effect is stored and refreshed along with the button.
        Callback_SetShowViewEffect(preset.Effects);
        Sizes.MakeResolutionList(ResolutionManager.UsualWidth);
        // Must be set before the resolution and HDR change, and cleared afterwards. If it stayed
        // set, a later choice by the player would be stored but not applied to the window.
        _byLevel = true;
        GetElementItemSlot<SettingUIElement_DropDown>(SettingUIOptions.GRAPHIC_RESOLUTION)
            .SetDropDownValue(Sizes.GetDefaultResolutionIndex(preset.Width));
        Switch(SettingUIOptions.GRAPHIC_HDR, hasHDR);
        _byLevel = false;
        Switch(SettingUIOptions.GRAPHIC_BLOOM, true);
        Switch(SettingUIOptions.GRAPHIC_ANTIALIASING, preset.IsSmooth);
        SettingUIOptions.SetRichness(preset);
    }

    void Switch(string key, bool value) => GetElementItemSlot<SettingUIElement_Toggle>(key).SetToggleBtnValue(value);

    /// <summary>
    /// Stores the index in both cases. Only a choice by the player changes the window at once; one
    /// made by a level ends in the notice, shown the first time only.
    /// </summary>
    void Callback_SetGraphicResolution(int index)
    {
        SettingUIOptions._graphicResolution = index;
        if (!_byLevel)
        {
            Sizes.SetResolution(index, Runtime.Platform.FullScreen, chosen: true);
            return;
        }
        if (!_told)
            GameMsgCore.instance.Show_GameMsgBoxKey("UI_System_Notice", "UI_Popup_Option_Reset");
        _told = true;
    }

    /// <summary>
    /// HDRChosen is reserved for the player's own choice; a switch caused by a quality level must
    /// not count as one.
    /// </summary>
    void Callback_SetHDR()
    {
        if (!_byLevel)
            SettingUIOptions.HDRChosen();
    }

    static List<string> Resolutions() => [.. Sizes.FullscreenResolutions.Select(size => $"{size.Width} x {size.Height}")];

    /// <summary>
    /// The entries are read again after the mode has changed, and the stored index is selected
    /// among them.
    /// </summary>
    void Callback_SetWindowMode(int value)
    {
        Sizes.SetWindowMode(value);
        GetElementItemSlot<SettingUIElement_DropDown>(SettingUIOptions.GRAPHIC_RESOLUTION)
            .SetEntries(Resolutions(), SettingUIOptions._graphicResolution);
    }

    static void Callback_SetShowViewEffect(int value)
    {
        SettingUIOptions._showViewEffect = value;
        GameUtilCore.OnRefreshShowViewEffect();
    }

    static void Callback_Display_NickName()
    {
        // Without a current player there is no name to show or hide; the option itself keeps its
        // value.
        if (GetCurrentPlayer().Is(out var me))
            me.SetNameHUDVisible(SettingUIOptions._displayNickName);
    }

    static void Callback_SetFocusView_ToBoss() => AutoPlayUtil.instance.RefreshFocusView(SettingUIOptions._focusView_ToBoss);
}
