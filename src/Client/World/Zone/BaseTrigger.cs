namespace Vandor.Client;

/// <summary>Trigger that tells the server that my hero has entered it. The server decides what happens then.</summary>
public sealed class BaseTrigger : ZoneArea
{
    TData_DisposeTrigger _row;

    public int _disposeID => _row.DisposeID;

    protected override void OnCreated()
    {
        base.OnCreated();
        SetEntityType(eEntityType.Trigger);
    }

    /// <summary>Sets up the trigger. One that is switched off notices nobody.</summary>
    public void SetBaseTrigger(TData_DisposeTrigger row)
    {
        _row = row;
        Owner.SetActive(row.SwitchOnOff);
    }

    protected override void OnMyEnter()
    {
        if (Globals.isEnteredZone && _row.ConditionType == eTriggerConditionType.Trigger)
            GamePacket.instance.SendReq_TriggerActive(_disposeID);
    }
}

/// <summary>Area that a quest's objective names as its goal: the objective is reached when my hero enters it.</summary>
public sealed class BaseQuestTrigger : ZoneArea
{
    bool mIsOneEnter = true;

    public int _disposeID { get; private set; }
    public int mQuestID { get; set; }
    public int mObjectiveIndex { get; set; }
    public int mQuestLevel { get; set; }

    protected override void OnCreated()
    {
        base.OnCreated();
        SetEntityType(eEntityType.QuestTrigger);
    }

    public void Arm(int disposeID) => (_disposeID, mIsOneEnter) = (disposeID, true);

    protected override void OnEnabled() => mIsOneEnter = true;

    /// <summary>Leaving the area allows another try, in case my hero left before he was finished here.</summary>
    protected override void OnMyExit() => mIsOneEnter = true;

    protected override void OnMyStay()
    {
        // No dialogue opens for a dead hero or during power saving.
        if (Globals.isReconnect || GetCurrentPlayer().IsDead() || PowerSavingMgr.IsSaving && Talks)
        {
            mIsOneEnter = true;
            return;
        }
        if (!mIsOneEnter || !Globals.isEnteredZone || !IsAskedFor())
            return;
        mIsOneEnter = false;
        QuestFollow.QuestTriggerEnter(_entityId);
    }

    /// <summary>Whether an objective leads here now. Checked all the time: my hero may already stand here when its quest begins.</summary>
    bool IsAskedFor()
    {
        if (ConstDungeon.IsDungeon(GetCurrentZoneID()))
            return MyDungeon.LeadsTo(_entityId);
        if (ConstDataMgr._currentZoneInfo._isInstanceZone)
            return true;
        if (GetCurrentLevel() < mQuestLevel)
            return false;
        foreach (var quest in GetMyCharInfo()._questProgressList)
            if (
                quest.quest_progress_type == QUEST_PROGRESS_TYPE.WORK
                && quest.quest_id == mQuestID
                && quest.quest_objective_index == mObjectiveIndex
            )
                return true;
        return false;
    }

    bool Talks =>
        GExcelTableMgr.QuestObjectiveTable.TryGetData(mQuestID, mObjectiveIndex)
            is { QuestObjectiveParameterType3: (int)eQuestObjectiveParameterType.DialogID };
}

/// <summary>Door or barricade that blocks the way while it is closed.</summary>
public sealed class BaseNavBlockingVolume : BaseEntity
{
    static readonly int Open = Animator.HashOf("Base Layer.Open"),
        Close = Animator.HashOf("Base Layer.Close"),
        Shut = Animator.HashOf("Base Layer.Idle");

    public int _disposeID { get; set; }

    protected override void OnCreated()
    {
        base.OnCreated();
        SetEntityType(eEntityType.NavBlockingVolume);
    }

    public void SetBlocking(bool blocks) => Set(blocks, blocks ? Close : Open);

    /// <summary>Shuts a barrier without a sound. One from the pool may still be open from its last use.</summary>
    public void Restore() => Set(true, Shut);

    void Set(bool blocks, int state)
    {
        if (GetInChildren<NavObstacle>(inactive: true).Is(out var obstacle))
            obstacle.Enabled = blocks;
        PlayDramaAnim(state, 0);
    }

    public override void OnAnimEvent_Sound(int stateHash, string param) => SoundMgr.instance.PlaySoundEffectInReach(param, Pos);
}
