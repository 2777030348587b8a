/*
 * Lists the options for power saving, potions and auto play, and passes some changes on to the
 * running game. Options without a callback are only registered here; the others tell
 * PowerSavingMgr, AutoPlayMgr or the hero's info about the new value. Skill switches are kept
 * under one key per skill, built by SkillKey.
 */
namespace Vandor.Client;

/// <summary>Settings tab for power saving, potions and auto play.</summary>
public sealed class SettingUIWnd_GamePlay : SettingUIWnd_Base
{
    protected override void SetElementData()
    {
        SetInfo_Title(SettingUIOptions.GAMEPLAY_TITLE_POWERSAVE);
        SetInfo_Option(SettingUIOptions.GAMEPLAY_AUTO_POWERSAVE, Callback_SetAutoPowerSave);
        SetInfo_Option(SettingUIOptions.GAMEPLAY_AUTO_POWERSAVETIME, Callback_SetAutoPowerSaveTime);
        SetInfo_Title(SettingUIOptions.GAMEPLAY_TITLE_AUTO_POTION);
        SetInfo_Option(SettingUIOptions.GAMEPLAY_HP_POTION_RATE);
        SetInfo_Option(SettingUIOptions.GAMEPLAY_MANA_POTION_RATE);
        SetInfo_Option(SettingUIOptions.GAMEPLAY_HP_POTION_REGISTER);
        SetInfo_Option(SettingUIOptions.GAMEPLAY_MANA_POTION_REGISTER);
        SetInfo_Title(SettingUIOptions.GAMEPLAY_TITLE_AUTO_BATTLE);
        SetInfo_Option(SettingUIOptions.GAMEPLAY_AUTO_SUB_QUEST);
        // The label converts the slider value with GetDetectRange, just as
        // Callback_SetBattleRange_InAuto does, so the metres on display match the range that is
        // applied.
        SetInfo_Option(SettingUIOptions.GAMEPLAY_BATTLE_RANGE_AUTO, Callback_SetBattleRange_InAuto)._sliderText = static value =>
            $"{SettingUIOptions.GetDetectRange(value)}m";
        SetInfo_Option(SettingUIOptions.GAMEPLAY_HOLD_POSITION_AUTO, Callback_SetHoldPosition_InAuto);
        // Reads the switches of skills 1 to 8 in order. A value that is missing or isn't a
        // positive int counts as off.
        SetInfo_BattleSkill(
            SettingUIOptions.GAMEPLAY_AUTO_USE_SKILL,
            [.. Enumerable.Range(1, 8).Select(n => SettingUIOptions.GetData(SkillKey(n)) is > 0)],
            Callback_SetBattleSkillOnOff_InAuto
        );
        SetInfo_Option(SettingUIOptions.GAMEPLAY_HIT_ME_AUTO_FIGHT);
        SetInfo_Option(SettingUIOptions.GAMEPLAY_AUTO_MOVE_TOUCH);
    }

    static void Callback_SetAutoPowerSave() => PowerSavingMgr.instance.Init();

    static void Callback_SetAutoPowerSaveTime() => PowerSavingMgr.instance.Init();

    static void Callback_SetBattleRange_InAuto() =>
        GetMyCharInfo().SetInitDetectRange(SettingUIOptions.GetDetectRange(SettingUIOptions._battleRange_InAuto));

    /// <summary>
    /// Fixes the position where the hero stands at the moment of the change.
    /// </summary>
    static void Callback_SetHoldPosition_InAuto() => AutoPlayMgr.instance.SetAutoPlayFixedPos(GetCurrentPlayerPos());

    /// <summary>
    /// Number 3 gives "set_gameplay_auto_use_skill03". Reading and writing share this method, so
    /// the number has to start at 1 in both.
    /// </summary>
    static string SkillKey(int number) => $"set_gameplay_auto_use_skill0{number}";

    static void Callback_SetBattleSkillOnOff_InAuto(int number, bool value) => SettingUIOptions.SetData(SkillKey(number), value ? 1 : 0);
}
