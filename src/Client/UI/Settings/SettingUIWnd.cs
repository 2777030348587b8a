namespace Vandor.Client;

/// <summary>The options that one changes while playing.</summary>
public sealed class SettingUIWnd : BaseUIWnd
{
    public Slider volume_main,
        volume_bgm,
        volume_sfx,
        camera_turn,
        potion_hp,
        potion_mp;
    public Toggle names,
        shake,
        flights,
        boss,
        click_move,
        stick;

    /// <summary>One for each slot from the second on: whether auto play may use what lies there.</summary>
    public SceneObject auto_skills;

    public DropDown language;

    bool _filling;

    static TData_LanguageList[] Languages => [.. GExcelTableMgr.LanguageListTable.arrayData.Where(row => row.IsLanguageUse != 0)];

    static string AutoSkillKey(int option) => $"set_gameplay_auto_use_skill0{option + 1}";

    protected override void OnEnabled()
    {
        _filling = true;
        volume_main.Value = SettingUIOptions._volume_Main;
        volume_bgm.Value = SettingUIOptions._volume_BGM;
        volume_sfx.Value = SettingUIOptions._volume_Effect;
        camera_turn.Value = SettingUIOptions._cameraSensitivity;
        potion_hp.Value = SettingUIOptions._hpPotionAutoRate;
        potion_mp.Value = SettingUIOptions._manaPotionAutoRate;
        names.Value = SettingUIOptions._displayNickName;
        shake.Value = SettingUIOptions._camera_Shake;
        flights.Value = SettingUIOptions._camera_Ani;
        boss.Value = SettingUIOptions._focusView_ToBoss;
        click_move.Value = SettingUIOptions._autoMove_Touch;
        stick.Value = Preferences.GetInt(GJoystick.ShownKey) > 0;
        ShowLanguage();
        for (var i = 0; i < auto_skills.Transform.ChildCount; i++)
            AutoSkill(i).Value = SettingUIOptions.GetData(AutoSkillKey(i)) is > 0;
        _filling = false;
    }

    void ShowLanguage()
    {
        var filled = _filling;
        _filling = true;
        language.Items = [.. Languages.Select(row => row.Language)];
        language.Index = Array.FindIndex(Languages, row => row.LanguageID == SettingUIOptions._setLanguage);
        _filling = filled;
    }

    /// <summary>Every window is made anew for it, so the game goes back to its title.</summary>
    [Callable]
    public void OnChange_Language()
    {
        if (_filling || language.Index < 0)
            return;
        var chosen = Languages[language.Index].LanguageID;
        if (chosen == SettingUIOptions._setLanguage)
            return;
        GameMsgCore.instance.Show_GameMsgBox(
            ConstUtil.GetLanguageText("UI_Login_Language"),
            ConstUtil.StringFormatKey("UI_Setting_LanguageAsk", language.Value),
            eMsgBoxType.YesNo,
            (_, yes) =>
            {
                if (!yes)
                {
                    ShowLanguage();
                    return;
                }
                SelectLanguageUI.Speak(chosen);
                ReConnectUIMgr.instance.LoginSceneChange();
            }
        );
    }

    Toggle AutoSkill(int option) => auto_skills.Transform.GetChild(option).Owner.Get<Toggle>();

    protected override void OnDisabled()
    {
        if (!_filling)
            SettingUIOptions.SaveOptionInfo();
    }

    [Callable]
    public void OnChange()
    {
        if (_filling)
            return;
        for (var i = 0; i < auto_skills.Transform.ChildCount; i++)
            SettingUIOptions.SetData(AutoSkillKey(i), AutoSkill(i).Value ? 1 : 0);
        SoundMgr.MAINVolume = SettingUIOptions._volume_Main = volume_main.Value;
        SoundMgr.BGMVolume = SettingUIOptions._volume_BGM = volume_bgm.Value;
        SoundMgr.SFXVolume = SettingUIOptions._volume_Effect = volume_sfx.Value;
        SettingUIOptions._cameraSensitivity = camera_turn.Value;
        SettingUIOptions._hpPotionAutoRate = potion_hp.Value;
        SettingUIOptions._manaPotionAutoRate = potion_mp.Value;
        SettingUIOptions._displayNickName = names.Value;
        SettingUIOptions._camera_Shake = shake.Value;
        SettingUIOptions._camera_Ani = flights.Value;
        SettingUIOptions._focusView_ToBoss = boss.Value;
        SettingUIOptions._autoMove_Touch = click_move.Value;
        Preferences.Set(GJoystick.ShownKey, stick.Value ? 1 : 0);
        GJoystick.instance.Refresh();
    }

    [Callable]
    public void OnClick_Blocked() => MainUIWnd.instance.OpenPopup(nameof(PopupBlockList));

    [Callable]
    public void OnClick_Keys() => PopupControlPC.Open();

    [Callable]
    public void OnClick_Title() =>
        GameMsgCore.instance.Show_GameMsgBoxKey(
            "UI_System_Notice",
            "UI_Common_Back_Beginning_Screen_Desc",
            eMsgBoxType.YesNo,
            (_, yes) =>
            {
                if (yes)
                    ReConnectUIMgr.instance.LoginSceneChange();
            }
        );
}
