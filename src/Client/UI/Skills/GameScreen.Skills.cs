namespace Vandor.Client;

// Combo counter, skill level effects, and names of new buffs and debuffs.
public sealed partial class GameScreen
{
    public void ShowCombo(int count)
    {
        if (MainUIWnd.instance != null)
            MainUIWnd.instance.Redov.ShowRedovEffectUI(count);
    }

    public void ShowSkillUp(TData_Skill skill)
    {
        if (SkillUIWnd.IsCreated())
            SkillUIWnd.instance.SetActiveSkillEffect(skill.SkillType, skill.SkillID);
    }

    /// <summary>Shows the name of a new buff in green, or of a debuff in red.</summary>
    public void ShowEffect(TData_StatusEffect effect)
    {
        if (
            SpawnerMgr.instance != null
            && SpawnerMgr.instance.Spawn(nameof(eSpawnPoolType.UI_BufferHUD), TEMP_SPAWN_POS).Is(out var notice)
        )
            notice
                .Get<NotifyHUD>()
                .Show(GetCurrentPlayer().Transform, (effect.IsBuff != 0 ? "[70f38d]" : "[d80504]") + GetLanguageText(effect.Name));
    }
}
