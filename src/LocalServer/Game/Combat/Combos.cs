namespace Vandor.LocalServer;

/// <summary>Server feature: combos, which count hits that follow each other without a pause.</summary>
sealed class Combos : Feature
{
    readonly Quests _quests = null!;

    const double ComboPause = 3;

    public void CountCombo(Player player, int skill, int hits)
    {
        if (hits == 0 || Tables.SkillActiveTable.TryGetData(skill) is not { IsRedovAttack: 1 })
            return;
        (player.Combo, player.ComboAt) = (player.Combo + hits, Now);
        TellCombo(player);
    }

    /// <summary>Damage bonus of the current combo. The client shows the same number beside the count.</summary>
    public float ComboBonus(Player player) =>
        Tables.RedovStatusEffectTable.arrayData.LastOrDefault(step => step.RedovCount < player.Combo) is { } reached
            ? Tables.StatusEffectStatTable.TryGetData(reached.StatusEffectID, (int)STAT_TYPE.DamageRate)?.StatValue ?? 0
            : 0;

    public void EndCombo(Player player)
    {
        if (player.Combo == 0 || Now - player.ComboAt < ComboPause)
            return;
        player.Combo = 0;
        TellCombo(player);
    }

    void TellCombo(Player player)
    {
        player.Tell(new PACKET_ACK_SKILL_REDOV { redov_count = player.Combo });
        _quests.Count(player, ObjectiveKind.Chain, 0, reached: player.Combo);
    }
}

public partial class Player
{
    public int Combo;
    public double ComboAt;
}
