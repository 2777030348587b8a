namespace Vandor.Client;

// What skills do, and how they grow.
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

    /// <summary>A blessing in green, a curse in red, over my head.</summary>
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
