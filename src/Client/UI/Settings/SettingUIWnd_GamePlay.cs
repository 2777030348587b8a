namespace Vandor.Client;

/// <summary>Rest, potions and what auto play does.</summary>
public sealed class SettingUIWnd_GamePlay : SettingUIWnd_Base
{
    protected override void SetElementData()
    {
        SetInfo_Title(SettingUIOptions.GAMEPLAY_TITLE_POWERSAVE);
        SetInfo_Toggle(SettingUIOptions.GAMEPLAY_AUTO_POWERSAVE, SettingUIOptions._autoPowerSave, Callback_SetAutoPowerSave);
        SetInfo_RadioBtn(SettingUIOptions.GAMEPLAY_AUTO_POWERSAVETIME, SettingUIOptions._autoPowerSaveTime, Callback_SetAutoPowerSaveTime);
        SetInfo_Title(SettingUIOptions.GAMEPLAY_TITLE_AUTO_POTION);
        SetInfo_Slider(
            SettingUIOptions.GAMEPLAY_HP_POTION_RATE,
            20,
            SettingUIOptions._hpPotionAutoRate,
            value => SettingUIOptions._hpPotionAutoRate = value
        );
        SetInfo_Slider(
            SettingUIOptions.GAMEPLAY_MANA_POTION_RATE,
            20,
            SettingUIOptions._manaPotionAutoRate,
            value => SettingUIOptions._manaPotionAutoRate = value
        );
        SetInfo_RadioBtn(
            SettingUIOptions.GAMEPLAY_HP_POTION_REGISTER,
            SettingUIOptions._hpPotionAutoRegister,
            value => SettingUIOptions._hpPotionAutoRegister = value
        );
        SetInfo_RadioBtn(
            SettingUIOptions.GAMEPLAY_MANA_POTION_REGISTER,
            SettingUIOptions._manaPotionAutoRegister,
            value => SettingUIOptions._manaPotionAutoRegister = value
        );
        SetInfo_Title(SettingUIOptions.GAMEPLAY_TITLE_AUTO_BATTLE);
        SetInfo_Toggle(
            SettingUIOptions.GAMEPLAY_AUTO_SUB_QUEST,
            SettingUIOptions._autoSubQuest,
            value => SettingUIOptions._autoSubQuest = value
        );
        SetInfo_Slider(
            SettingUIOptions.GAMEPLAY_BATTLE_RANGE_AUTO,
            10,
            SettingUIOptions._battleRange_InAuto,
            Callback_SetBattleRange_InAuto
        )._sliderText = static value => $"{SettingUIOptions.GetDetectRange(value)}m";
        SetInfo_Toggle(
            SettingUIOptions.GAMEPLAY_HOLD_POSITION_AUTO,
            SettingUIOptions._holdPosition_InAuto,
            Callback_SetHoldPosition_InAuto
        );
        SetInfo_BattleSkill(
            SettingUIOptions.GAMEPLAY_AUTO_USE_SKILL,
            [.. Enumerable.Range(1, 8).Select(n => SettingUIOptions.GetData(SkillKey(n)) is > 0)],
            Callback_SetBattleSkillOnOff_InAuto
        );
        SetInfo_Toggle(
            SettingUIOptions.GAMEPLAY_HIT_ME_AUTO_FIGHT,
            SettingUIOptions._hitMeAutoBattle,
            value => SettingUIOptions._hitMeAutoBattle = value
        );
        SetInfo_Toggle(
            SettingUIOptions.GAMEPLAY_AUTO_MOVE_TOUCH,
            SettingUIOptions._autoMove_Touch,
            value => SettingUIOptions._autoMove_Touch = value
        );
    }

    static void Callback_SetAutoPowerSave(bool value)
    {
        SettingUIOptions._autoPowerSave = value;
        PowerSavingMgr.instance.Init();
    }

    static void Callback_SetAutoPowerSaveTime(int value)
    {
        SettingUIOptions._autoPowerSaveTime = value;
        PowerSavingMgr.instance.ChangePowerSaveTime();
    }

    static void Callback_SetBattleRange_InAuto(float value)
    {
        SettingUIOptions._battleRange_InAuto = value;
        GetMyCharInfo().SetInitDetectRange(SettingUIOptions.GetDetectRange(value));
    }

    static void Callback_SetHoldPosition_InAuto(bool value)
    {
        SettingUIOptions._holdPosition_InAuto = value;
        AutoPlayMgr.instance.SetAutoPlayFixedPos(GetCurrentPlayerPos());
    }

    static string SkillKey(int number) => $"set_gameplay_auto_use_skill0{number}";

    static void Callback_SetBattleSkillOnOff_InAuto(int number, bool value) => SettingUIOptions.SetData(SkillKey(number), value ? 1 : 0);
}
