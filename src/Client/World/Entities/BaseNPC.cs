namespace Vandor.Client;

/// <summary>Monsters and townsfolk.</summary>
public sealed class BaseNPC : BaseAIEntity
{
    const float FidgetTime = 2.4f;

    float _fidgetAt;

    /// <summary>Its number in the zone's placement, for those who were placed there.</summary>
    public int _disposeID { get; set; }
    public bool IsMonster => _entityType == eEntityType.Monster;
    public TData_EntityMonster MonsterData => GExcelTableMgr.EntityMonsterTable.TryGetData(_entityId);

    /// <summary>Turns to whoever speaks with it.</summary>
    public void Talk(BaseEntity to)
    {
        TurnTo(to.Pos);
        Act("Talk01", 3);
    }

    // People who wait do something now and then, each in his own time.
    protected override void OnUpdate()
    {
        if (!IsMonster && Clock.Time >= _fidgetAt && !IsBusy && !IsMoving)
        {
            if (_fidgetAt > 0 && mAnimator != null && mAnimator.HasState("Idle01")) Act("Idle01", FidgetTime, 0.4f);
            _fidgetAt = Clock.Time + FidgetTime + Dice.Range(10f, 20f);
        }
        base.OnUpdate();
    }
}
