namespace Vandor.Client;

/// <summary>Tells the server that I came. What follows from that the server says.</summary>
public sealed class BaseTrigger : ZoneArea
{
    TData_DisposeTrigger _row;

    public int _disposeID => _row.DisposeID;

    protected override void OnCreated()
    {
        base.OnCreated();
        SetEntityType(eEntityType.Trigger);
    }

    /// <summary>Switched off it notices nobody.</summary>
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

/// <summary>A place that an objective names: who is on that quest has reached it.</summary>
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

    /// <summary>Whoever was called away before he had done here may come back.</summary>
    protected override void OnMyExit() => mIsOneEnter = true;

    protected override void OnMyStay()
    {
        if (Globals.isReconnect)
        {
            mIsOneEnter = true;
            return;
        }
        if (!mIsOneEnter || !Globals.isEnteredZone || !IsAskedFor())
            return;
        mIsOneEnter = false;
        QuestFollow.QuestTriggerEnter(_entityId);
    }

    /// <summary>Whoever is there before his task is has reached it as soon as it comes.</summary>
    bool IsAskedFor()
    {
        if (ConstDungeon.IsDungeon(GetCurrentZoneID()))
            return MyDungeon.LeadsTo(_entityId);
        if (ConstDataMgr._currentZoneInfo._isInstanceZone)
            return true;
        if (GetCurrentLevel() < mQuestLevel)
            return false;
        foreach (var quest in GetMyCharInfo()._questProgressList)
            if (quest.quest_id == mQuestID && quest.quest_objective_index == mObjectiveIndex)
                return true;
        return false;
    }
}

/// <summary>A door or a barricade: shut, nobody's way leads through it.</summary>
public sealed class BaseNavBlockingVolume : BaseEntity
{
    static readonly int Open = Animator.HashOf("Base Layer.Open"),
        Close = Animator.HashOf("Base Layer.Close");

    public int _disposeID { get; set; }

    protected override void OnCreated()
    {
        base.OnCreated();
        SetEntityType(eEntityType.NavBlockingVolume);
    }

    public void SetBlocking(bool blocks)
    {
        if (GetInChildren<NavObstacle>(inactive: true).Is(out var obstacle))
            obstacle.Enabled = blocks;
        PlayDramaAnim(blocks ? Close : Open, 0);
    }

    public override void OnAnimEvent_Sound(int stateHash, string param) => SoundMgr.instance.PlaySoundEffectInReach(param, Pos);
}
