/*
 * Passes changes in my hero's state on to the windows that draw them: MainUIWnd for health, mana,
 * rage, buffs, power and shape, BattleUIWnd for the skill pad, the evade button and safety zones.
 * Each method does nothing while its window doesn't exist, so a caller needn't check, but the call
 * is not kept for later either.
 */
namespace Vandor.Client;

// My hero's state on the main screen.
public sealed partial class GameScreen
{
    public void ShowMyHealth()
    {
        if (MainUIWnd.instance != null)
            MainUIWnd.instance.RefreshStatInfoHP();
    }

    public void ShowMyMana()
    {
        if (MainUIWnd.instance != null)
            MainUIWnd.instance.RefreshStatInfoMP();
    }

    public void ShowMyRage()
    {
        if (MainUIWnd.instance != null)
            MainUIWnd.instance.RefreshStatInfoRage();
    }

    public void ShowMyBuffs()
    {
        if (MainUIWnd.instance != null)
            MainUIWnd.instance.RefreshBuffInfoIcon();
    }

    public void ShowMyPower(bool isAnnounced)
    {
        if (MainUIWnd.instance != null)
            MainUIWnd.instance.RefreshBattlePower(isAnnounced);
    }

    public void ShowMyShape(bool isOther)
    {
        if (MainUIWnd.instance != null)
            MainUIWnd.instance.SetChangeformOn(isOther);
    }

    public void ShowMyPad(bool hasOtherSkills)
    {
        if (BattleUIWnd.instance == null)
            return;
        // The slot list is rebuilt only when the skills themselves differ, and before Refresh, so
        // that the pad is refreshed with the new slots.
        if (hasOtherSkills)
            BattleUIWnd.instance.RefreshSkillSlotList();
        BattleUIWnd.instance.Refresh();
    }

    public void ShowWhetherIRoll()
    {
        if (BattleUIWnd.instance != null)
            BattleUIWnd.instance.RefreshJumpOrEvadeButtonVisible();
    }

    public void ShowSafety(string name)
    {
        if (BattleUIWnd.instance != null)
            BattleUIWnd.instance.OnEventEnterSafetyZone(name);
    }

    public void EndSafety()
    {
        if (BattleUIWnd.instance != null)
            BattleUIWnd.instance.OnEventExitSafetyZone();
    }
}
