/*
 * Steers the hero by itself, one decision at a time. OnUpdate thinks at most every 0.2 seconds and
 * takes the first case that applies: an open dialogue, a hero who is busy, a finished main quest,
 * an attacker, the present target, the quest's objective, then some foe nearby. The case taken
 * gives its order through Fight, Follow or the walking helpers, and the next turn decides afresh
 * from the state of the world. IsOn switches all this except drinking potions, which goes on
 * without it.
 */
namespace Vandor.Client;

/// <summary>Plays in my place: it follows the main quest, fights whatever stands in the way, and drinks in time. Any key of mine takes over again.</summary>
public sealed class AutoPlayMgr : Component
{
    /// <summary>
    /// Seconds, a distance, and a share of maximum health. Near limits both how far a present
    /// target is kept and how far a new one is sought.
    /// </summary>
    const float ThinkEvery = 0.2f, Near = 45, HealBelow = 0.55f;

    /// <summary>
    /// Until this time OnUpdate does nothing. Steps that need longer to take effect push it further
    /// ahead than ThinkEvery.
    /// </summary>
    float _thinkAt;
    /// <summary>
    /// Item count at the last look through the bag. No count equals -1, so the first look takes
    /// place.
    /// </summary>
    int _worn = -1;

    public static AutoPlayMgr instance { get; private set; }
    static void ResetStatics() => instance = null;
    protected override void OnCreated() => instance = this;

    public bool IsOn { get; private set; }
    public static bool On => instance != null && instance.IsOn;

    static BasePlayer Me => NetObjectMgr.MyPlayer;

    public static void Toggle() { if (On) Stop(); else Begin(); }
    /// <summary>
    /// Needs a living hero. If he dies later, IsOn stays as it is and OnUpdate merely pauses.
    /// </summary>
    public static void Begin() { if (instance != null && Me != null && !Me.IsDead) instance.IsOn = true; }
    /// <summary>
    /// Besides clearing IsOn, it cancels the orders already given, or the hero would still carry
    /// out the last one. Touched leaves them alone.
    /// </summary>
    public static void Stop()
    {
        if (!On) return;
        instance.IsOn = false;
        if (Me != null && Me.Get<BasePlayerController>().Is(out var will)) will.CancelOrders();
    }
    /// <summary>The player has taken the reins.</summary>
    public static void Touched() { if (instance != null) instance.IsOn = false; }

    protected override void OnUpdate()
    {
        if (Me == null || Me.IsDead || !Globals.isEnteredZone || Clock.Time < _thinkAt) return;
        _thinkAt = Clock.Time + ThinkEvery;
        // Comes before the check of IsOn, so potions are also drunk while the player steers.
        DrinkInTime();
        if (!IsOn || !Me.Get<BasePlayerController>().Is(out var will)) return;
        // Advances one step and then waits 0.9 seconds instead of 0.2, which slows the dialogue
        // down.
        if (PopupDialog.IsOpen) { PopupDialog.Advance(); _thinkAt = Clock.Time + 0.9f; return; }
        if (QuestMgr.IsGathering || will.IsCasting) return;
        // Waits a second after taking the reward, since the quest may still count as finished 0.2
        // seconds later.
        if (ConstQuest.GetMainQuestProgressInfo() is { quest_progress_type: QUEST_PROGRESS_TYPE.FINISHED } done) { PopupQuestComplete.Take(done); _thinkAt = Clock.Time + 1; return; }
        WearBetter();
        // Whoever attacks comes before the present target: with a target 20 away and an attacker
        // 10 away, the hero turns to the attacker.
        if (Attacker().Is(out var attacker)) Fight(will, attacker);
        else if (will.Target != null && !will.Target.IsDead && ConstUtil.IsInnerDistance(Me.Pos, will.Target.Pos, Near)) Fight(will, will.Target);
        else if (QuestMgr.CurrentObjective() is { } objective) Follow(will, objective);
        else if (will.FindFoe(Near).Is(out var foe)) Fight(will, foe);
    }

    static void DrinkInTime()
    {
        // The rate is a share of the maximum: at 0.5 and 1000 health, he drinks from 499 down. A
        // rate of 0 never applies to a living hero.
        if (Me.Health < Me.MaxHealth * SettingUIOptions._hpPotionAutoRate) ItemActions.DrinkPotion(ePotionType.HP, quietly: true);
        if (Me.mNetObjectInfo.GetStatValue(STAT_TYPE.MP) < Me.mNetObjectInfo.GetStatValue(STAT_TYPE.MaxMP) * SettingUIOptions._manaPotionAutoRate) ItemActions.DrinkPotion(ePotionType.MP, quietly: true);
    }

    static IEnumerable<BaseNPC> Foes => NetObjectMgr.instance.Foes;
    /// <summary>
    /// Null if nobody within 12 has the hero as target, because MinBy gives null for an empty
    /// sequence of objects.
    /// </summary>
    static BaseNPC Attacker() => Foes.Where(foe => foe.mTargetId == Me._objectId && ConstUtil.IsInnerDistance(Me.Pos, foe.Pos, 12)).MinBy(foe => ConstUtil.GetDistanceNoY(Me.Pos, foe.Pos));

    static void Fight(BasePlayerController will, BaseAIEntity foe)
    {
        // OnUpdate finds this target again on the next turn and so stays with the same foe.
        will.SetTarget(foe);
        var close = ConstUtil.IsInnerDistance(Me.Pos, foe.Pos, 16);
        // Tries the slots from the highest down to 2, and the first skill that is ready,
        // affordable and accepted ends the turn. Beyond 16, or if none is cast, the plain attack
        // below is ordered.
        if (close)
            for (var slot = ConstSkill.SKILL_SLOT_9; slot > 1; slot--)
            {
                var skill = ConstSkill.GetSkillInfo(ConstSkill.GetRegistedSkillId(slot, ConstSkill.GetCurrentSkillGroupNo()));
                if (skill?._skillActiveData == null || !skill.IsReadySkill() || !skill.CanPaySkillCostValue()) continue;
                // A skill without a foe to strike is a healing one.
                if (skill._skillActiveData.IsRedovAttack == 0 && Me.Health > Me.MaxHealth * HealBelow) continue;
                if (will.CastSkill(skill._skillId)) return;
            }
        will.Attack(foe);
    }

    void Follow(BasePlayerController will, TData_QuestObjective objective)
    {
        // The first parameter is read as the zone, whatever the objective's type. Within the zone,
        // the second is the entity sought.
        if (objective.ParameterValue1 != ConstUtil.GetCurrentZoneID()) { GoToZone(will, objective.ParameterValue1); return; }
        var id = objective.ParameterValue2;
        switch ((eQuestObjectiveType)objective.QuestObjectiveType)
        {
            case eQuestObjectiveType.TalkToNPC:
                // Only a standing hero gets the order, or his walk would start anew on each turn.
                if (!Me.IsMoving) QuestMgr.Approach(NetObjectMgr.instance.Placed.FirstOrDefault(entity => entity != null && entity._entityId == id));
                break;
            case eQuestObjectiveType.KillMonster:
                // Prey in reach is fought even while he walks. Otherwise he heads for the place
                // where the map has it.
                if (Foes.Where(foe => foe._entityId == id && ConstUtil.IsInnerDistance(Me.Pos, foe.Pos, Near)).MinBy(foe => ConstUtil.GetDistanceNoY(Me.Pos, foe.Pos)).Is(out var prey)) Fight(will, prey);
                else GoToPlaceOf(will, id);
                break;
            case eQuestObjectiveType.GatherObject:
                if (Me.IsMoving) break;
                if (NetObjectMgr.instance.All.OfType<BaseGather>().Where(thing => thing != null && thing._entityId == id).MinBy(thing => ConstUtil.GetDistanceNoY(Me.Pos, thing.Pos)).Is(out var found)) QuestMgr.Approach(found);
                else GoToPlaceOf(will, id);
                break;
        }
    }

    static void GoToPlaceOf(BasePlayerController will, int entityId)
    {
        if (!Me.IsMoving && ConstMinimap.GetZoneInfo(ConstUtil.GetCurrentZoneID()) is { } map && map.GetEntiyPosAndRot(entityId, out var place, out _)) will.MoveTo(place, 4);
    }

    static void GoToZone(BasePlayerController will, int zoneId)
    {
        // Takes only a gate that links directly to the zone. Without one he gets no order.
        if (!Me.IsMoving && NetObjectMgr.instance.Placed.OfType<BasePortal>().FirstOrDefault(portal => portal != null && portal._linkZoneID == zoneId).Is(out var gate)) will.MoveTo(gate.Pos);
    }

    // A new piece that is better than what I wear goes on at once.
    void WearBetter()
    {
        // Runs on many turns, so the bag is searched only when its count has changed.
        if (_worn == ConstItem.GetCurrentItemList().Count) return;
        _worn = ConstItem.GetCurrentItemList().Count;
        // Picks the first item that the hero may wear and whose main stat beats the worn piece of
        // its type: 121 replaces 120, another 120 doesn't. An empty place takes any such item, and
        // a worn piece without a table row counts as 0.
        foreach (var item in ConstItem.GetCurrentItemList())
            if (item.symboliclink_info_list.Count == 0 && GExcelTableMgr.ItemEquipmentTable.TryGetData(item.item_id) is { } row && GExcelTableMgr.ItemTable.TryGetData(item.item_id) is { } data && ConstItem.CheckItemRequirement(data)
                && (ConstItem.GetItemInfoByEquipmentType(row.EquipmentType) is not { } worn || (GExcelTableMgr.ItemEquipmentTable.TryGetData(worn.item_id)?.MainStatValue ?? 0) < row.MainStatValue))
            {
                GamePacket.instance.SendReq_AttachEquipmentItem(item.serial_number);
                return;
            }
    }
}
