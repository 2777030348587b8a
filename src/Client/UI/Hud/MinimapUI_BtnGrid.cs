/*
 * Shows and hides the event buttons and handles their clicks. SetActiveBtn is the common path for
 * visibility: InitRefresh uses it to hide the buttons, and SetFieldBossInfo, tied to the zone
 * record through Redraw, uses it for the field boss. Clicks open a popup or go through Enter,
 * which checks the entry conditions and starts the matching.
 */
namespace Vandor.Client;

/// <summary>Buttons below the minimap for events that are running: field boss, crystal mine and pet race.</summary>
public sealed class MinimapUI_BtnGrid : Component
{
    const string EFFECT_NAME_FIELDBOSS = "UI_MainUI_FieldBoss";
    const int CrystalMine = 290,
        PetRace = 300;

    public Grid grid;
    public SceneObject FieldBoss,
        Elite_Crystal,
        Pet_Race;

    SceneObject mGoEffectFieldBoss;

    protected override void OnCreated() => Redraw.With(this, eRecord.Zone, SetFieldBossInfo);

    public void InitRefresh()
    {
        foreach (
            var kind in (ReadOnlySpan<eMainUI_BtnGridType>)
                [eMainUI_BtnGridType.FieldBoss, eMainUI_BtnGridType.Elite_Crystal, eMainUI_BtnGridType.PetRace]
        )
            SetActiveBtn(kind, false);
    }

    /// <summary>
    /// The grid is laid out again after each change, so that a hidden button leaves no gap. A type
    /// without a button here maps to null.
    /// </summary>
    public void SetActiveBtn(eMainUI_BtnGridType btnType, bool isActive)
    {
        GUtilCore.TrySetActive(
            btnType switch
            {
                eMainUI_BtnGridType.FieldBoss => FieldBoss,
                eMainUI_BtnGridType.Elite_Crystal => Elite_Crystal,
                eMainUI_BtnGridType.PetRace => Pet_Race,
                _ => null,
            },
            isActive
        );
        grid.Reposition();
    }

    public void SetFieldBossInfo()
    {
        SetActiveBtn(eMainUI_BtnGridType.FieldBoss, FieldBossClock.IsKnown);
        // The effect is touched only while the boss time is known, and is on when Remain is below
        // 1. The field goes in by ref so that ShowEffect can keep its object there between calls.
        if (FieldBossClock.IsKnown)
            SkillSlotButton.ShowEffect(ref mGoEffectFieldBoss, EFFECT_NAME_FIELDBOSS, FieldBoss, FieldBossClock.Remain < 1);
    }

    [Callable]
    public void OnClick_FieldBoss()
    {
        if (!GUtilCore.IsPhaseChange())
            MainUIWnd.instance.OpenPopup("PopupFieldBoss");
    }

    [Callable]
    public void OnClick_EliteCrystal() => Enter(CrystalMine);

    /// <summary>Enters the pet race, or opens its bets if my hero is already there.</summary>
    [Callable]
    public void OnClick_PetRace()
    {
        if (ConstUtil.IsPetRaceZone())
            MainUIWnd.instance.OpenPetRaceUI();
        else
            Enter(PetRace);
    }

    /// <summary>
    /// A phase space blocks entry with a notice. A zone for which ZoneInstanceTable has no valid
    /// data goes straight to matching; with valid data, matching starts only if
    /// IsOverFreeEnterCount returns false. The boss wave reward is cleared beforehand, even if
    /// entry is then refused.
    /// </summary>
    static void Enter(int zoneId)
    {
        ConstDungeon.ClearBossWaveRewardItem();
        if (GUtilCore.IsPhaseChange())
            GameMsgCore.instance.Show_GameMsgBoxKey("SVR_ERROR_COMMON_TITLE_NOTICE", "UI_Dungeon_NoEnter_PhaseSpace");
        else if (!GExcelTableMgr.ZoneInstanceTable.IsValidData(zoneId) || !ConstDungeon.IsOverFreeEnterCount(zoneId))
            ConstDungeon.QuickStartMatchingPartyCheck(zoneId, 1, 0);
    }
}
