namespace Vandor.Client;

// Performing one command: walking, attacking, and the action on arrival.
public sealed partial class AutoPlayMgr
{
    const float MountFrom = 20,
        GatherWithin = 1,
        CrystalWithin = 5,
        Strays = 2;

    Vector3 _standsAt;
    double _standsSince;

    /// <summary>Since when there has been no way to the goal, and when that was last found.</summary>
    (double Since, double Last) _noWay;

    void ProcessAutoCommand()
    {
        if (RunsOnTheSpot())
        {
            // Other targets come first now, since my hero can't reach this one.
            if (currentCommand.commandType == eAutoCommandType.Battle && currentCommand.targetEntity != null)
                Util.LetBe(currentCommand.targetEntity);
            MyNavMgr.instance.MyNav_StopMove();
            currentCommand.Clear();
            return;
        }
        if (currentCommand.commandType is eAutoCommandType.Move or eAutoCommandType.Action)
            RunMoveCommand();
        else if (currentCommand.commandType == eAutoCommandType.Battle)
            RunBattleCommand();
    }

    /// <summary>Whether my hero is running without getting anywhere: an obstacle that the path ignores is in his way.</summary>
    bool RunsOnTheSpot()
    {
        const float hardly = 0.5f,
            patience = 1.5f;
        var me = GetCurrentPlayer();
        if (me.IsState_Move() && !Steers && IsInnerDistance(me.Pos, _standsAt, hardly))
            return Clock.Time - _standsSince > patience;
        (_standsAt, _standsSince) = (me.Pos, Clock.Time);
        return false;
    }

    static bool Near(Vector3 pos, float distance) => IsInnerDistance(GetCurrentPlayer().Pos, pos, distance);

    /// <summary>Whether my hero stands beside a person. On a mount he stops farther away, because of its length.</summary>
    static bool Beside(Vector3 person, float distance) => Near(person, distance + GetCurrentPlayer()._vehicleReach);

    /// <summary>Whether my hero has reached the position, or stands beside the hero who is the goal.</summary>
    bool IsThere(Vector3 place) =>
        refrenceCommand.targetCharId > 0 && refrenceCommand.targetZoneId == GetCurrentZoneID()
            ? Beside(place, DISTANCE_ACTION)
            : Near(place, _autoBtnMgr.IsAutoBattle() ? 1 : 0.1f);

    void RunMoveCommand()
    {
        var (command, nav) = (currentCommand, MyNavMgr.instance);
        command.mCurrentTime += Clock.Delta;
        if (Steers)
            ConstDataMgr._currentZoneInfo._isFirstNavPath = true;
        if (!GetCurrentPlayer().IsState_CanMove())
            return;
        switch (command.targetEntityType)
        {
            case eEntityType.None when command.targetEntityId == 0:
                if (!IsThere(command.targetPos))
                    break;
                if (!MemberJourney.GoOn())
                    Arrive();
                return;
            case eEntityType.NPC:
                if (!Beside(command.targetPos, DISTANCE_NPC))
                    break;
                Arrive();
                return;
            case eEntityType.Monster:
                if (ConstQuest.mAutoQuestID == 0 && !Near(command.targetPos, DISTANCE_NPC) && !_autoBtnMgr.IsAuto())
                    break;
                if (Battle(FocusOrSearch()))
                    return;
                // Don't wait for a field boss that reappears only after minutes.
                if (!FieldBossClock.IsAway(command.targetEntityId) || !Near(command.targetPos, BOSS_AROUND_DISTANCE))
                    break;
                FieldBossClock.SayAway();
                CancelAutoMode();
                return;
            case eEntityType.Gather when !Steers && GetCurrentZoneID() == refrenceCommand.targetZoneId:
                if (!GoGather(command))
                    break;
                return;
            case eEntityType.Gather:
                break;
            default:
                if (!Near(command.targetPos, DISTANCE_ACTION))
                    break;
                Arrive();
                return;
        }
        WalkOn(command, nav);
    }

    void Arrive()
    {
        if (GetCurrentPlayer().IsState_Move())
            MyNavMgr.instance.MyNav_StopMove();
        ExecuteCommandAction(currentCommand);
    }

    /// <summary>Returns false as long as no object to gather is in sight.</summary>
    bool GoGather(AutoCommand command)
    {
        var (reference, objects) = (refrenceCommand, NetObjectMgr.instance);
        // In the crystal mine, the player chooses one of many crystals on the map. It isn't in sight at first.
        var isChosen = autoMode == eAutoMode.Journey && reference.targetObjectId < 1 && GUtilCore.IsEliteCrystal();
        var found =
            isChosen ? objects.SearchEntity(reference.targetEntityId, reference.targetPos, CrystalWithin)
            : reference.targetObjectId < 1 ? objects.SearchEntity(reference.targetEntityId, GetCurrentPlayer().Pos, -1)
            : objects.GetEntityByObjectId(reference.targetObjectId);
        if (found == null && (isChosen ? Near(reference.targetPos, GatherWithin) : reference.targetObjectId >= 1))
        {
            CancelAutoMode();
            return true;
        }
        if (found == null)
            return false;
        if (!Near(found.Pos, GatherWithin))
        {
            command.targetPos = found.Pos;
            return false;
        }
        if (GetCurrentPlayer().IsState_Gather())
            return true;
        if (GUtilCore.IsEliteCrystal())
        {
            if (CurrentGatherObjectID == found._objectId)
                return true;
            CurrentGatherObjectID = found._objectId;
        }
        Arrive();
        return true;
    }

    void WalkOn(AutoCommand command, MyNavMgr nav)
    {
        var me = GetCurrentPlayer();
        var agent = me.MyPlayerController.MyNavAgentController;
        if (Near(command.targetPos, 1))
            SetMoveTargetMark(false);
        if (!me.IsState_Move())
        {
            // A hero who waits at his goal would otherwise send a packet in each frame.
            if (Steers || Near(command.targetPos, 0.1f))
                return;
            if (!Walk(command.targetPos) && !nav.reservedNavRun && IsOutOfReach(command))
            {
                GameMsgCore.Notice("SVR_ERROR_ZONE_CANNOT_GO");
                CancelAutoMode();
                return;
            }
            SpreadAround(command.targetEntityId, command.targetPos);
            return;
        }
        if (!IsInnerDistance(agent._navGoalPosition, command.targetPos, 1))
            Walk(command.targetPos);
        if (me._isModelVehicle || me._isChangeformMonsterOrNPC || me.MyPlayerController._simpleFSM._isRushRun)
        {
            command.mTryMountTime = 0;
            return;
        }
        // Mount up for a long way.
        command.mTryMountTime += Clock.Delta;
        if (
            command.mTryMountTime <= CameraConfig._autoMountTime
            || agent.GetRemainDistance() < MountFrom
            || MyJoystickMgr.instance.IsJoystickBtn()
            || ConstCollection.GetRegistedCollectionItem(eItemType.Mount, 0) == null
            || !Riding.IsReady_MountSlot()
        )
            return;
        me.TrySend_MountMountingItem();
        command.mTryMountTime = 0;

        bool Walk(Vector3 goal) => TouchMove ? nav.NavBeginMouseClick(goal, false) : nav.NavBegin(goal, false);
    }

    /// <summary>Call this in each frame in which no way leads nearer to the goal. Returns true if it is a place chosen on the map and there
    /// has been no way for a second: a teleport or a mount can interrupt the path for a moment.</summary>
    bool IsOutOfReach(AutoCommand command)
    {
        const float pause = 0.5f,
            patience = 1;
        if (Clock.Time - _noWay.Last > pause)
            _noWay.Since = Clock.Time;
        _noWay.Last = Clock.Time;
        return autoMode == eAutoMode.Journey
            && !TouchMove
            && command.targetEntityId == 0
            && refrenceCommand.targetCharId == 0
            && !Near(command.targetPos, DISTANCE_NPC)
            && Clock.Time - _noWay.Since > patience;
    }

    void RunBattleCommand()
    {
        var (command, me) = (currentCommand, GetCurrentPlayer());
        var target = FocusOrSearch();
        if (target == null || target != command.targetEntity || !SkillPad.IsReadyAttackSkillId(command.skillId))
        {
            command.Clear();
            return;
        }
        if (!me.IsState_CanCastSkill())
            return;
        if (Steers)
        {
            Util.SetNextSkillId(0);
            return;
        }
        if (Near(target.Pos, command.fireDistance + target._hitRadius))
        {
            // A target that the player chose by hand is kept, even if it takes no damage.
            if (autoMode is not (eAutoMode.AttackOnece or eAutoMode.RepeatNormalAttack) && Util.LetsBeWhoTakesNoHarm(target))
                command.Clear();
            else
                ExecuteCommandAction(command);
            return;
        }
        if (!me.IsState_CanMove())
            return;
        var place = GetNavPos(target.Pos);
        if (me.IsState_Move() && IsInnerDistance(place, command.targetPos, Strays))
            return;
        command.targetPos = place;
        // Run to the target, except to a boss around which the heroes have to spread out.
        var spreads = !me.IsState_Move() && IsBossAroundMoveRequired(target._entityId, GetDistanceNoY(me.Pos, place));
        if (!MyNavMgr.instance.NavBegin(place, !spreads) && !MyNavMgr.instance.reservedNavRun)
        {
            // No path leads to the target.
            Util.LetBe(target);
            command.Clear();
            return;
        }
        if (spreads)
            ChangePath();
    }

    void SpreadAround(int entityId, Vector3 place)
    {
        if (IsBossAroundMoveRequired(entityId, GetDistanceNoY(GetCurrentPlayer().Pos, place)))
            ChangePath();
    }

    static void ChangePath()
    {
        if (GetCurrentPlayer().MyPlayerController.MyNavAgentController.Is(out NavAgentControllerEx agent))
            agent.ChangePathPosForBossAround();
    }

    static bool IsBossAroundMoveRequired(int entityId, float distance)
    {
        var zone = ConstDataMgr._currentZoneInfo;
        if (
            zone._isFirstNavPath
            || zone._eInstanceType is not (eInstanceType.Raid or eInstanceType.Raid_Guild)
            || distance <= BOSS_AROUND_DISTANCE
            || entityId <= 0
            || NetObjectMgr.instance.GetOtherPlayerCount() == 0
            || GExcelTableMgr.EntityMonsterTable.TryGetData(entityId) is not { MonsterGradeType: >= (int)eMonsterGradeType.Boss }
        )
            return false;
        return zone._isFirstNavPath = true;
    }

    // ---- Action on arrival

    void ExecuteCommandAction(AutoCommand command)
    {
        if (command.commandType == eAutoCommandType.Battle)
        {
            if (
                ConstQuest.mAutoQuestID > 0
                || autoMode is eAutoMode.War or eAutoMode.AttackOnece or eAutoMode.RepeatNormalAttack
                || autoMode == eAutoMode.Journey && refrenceCommand.targetEntityType == eEntityType.Monster
                || _autoBtnMgr.IsAuto()
            )
                PressSkill(command);
        }
        else if (command.commandType == eAutoCommandType.Move)
        {
            var target = command.targetEntity;
            if (target == null && command.targetEntityId != 0)
                target = Util.SearchAutoCommandTargetEntity(command.targetEntityId, command.targetEntityType, 5);
            switch (target == null ? eEntityType.None : target._entityType)
            {
                case eEntityType.QuestTrigger:
                    SetAutoMode(eAutoMode.None);
                    return;
                case eEntityType.Gather:
                    if (target.Is(out BaseGather gather) && gather._isGatherAble)
                        Gathering.SendBeginGather(gather._objectId);
                    break;
                case eEntityType.NPC:
                    QuestFollow.CallDailog(target._entityId);
                    SetAutoMode(eAutoMode.None);
                    return;
            }
        }
        Callback_AutoCommandFinished(command);
        command.Clear();
    }

    void PressSkill(AutoCommand command)
    {
        var skillId = SkillPad.CheckValidOrGetRandomSkillId(command.skillId);
        // In the repeated basic attack, keep a skill button that the player pressed before the skill was ready.
        if (autoMode != eAutoMode.RepeatNormalAttack)
            MyJoystickMgr.ClearSkillButtonPressed();
        if (skillId > 0)
            MyJoystickMgr.SetSkillSlotButtonPressed(SkillPad.GetAttackSkillSlot(command.skillId));
    }

    void Callback_AutoCommandFinished(AutoCommand command)
    {
        var reference = refrenceCommand;
        var reached = (autoMode, reference.commandType) switch
        {
            (eAutoMode.Journey, eAutoCommandType.Move) => reference.targetZoneId == GetCurrentZoneID() && IsThere(reference.targetPos),
            (eAutoMode.Journey, eAutoCommandType.Action) => Beside(reference.targetPos, DISTANCE_NPC),
            (eAutoMode.Quest, eAutoCommandType.Battle) => ConstQuest.ObjectiveCompleteCheck(reference.targetEntityId),
            (eAutoMode.Quest, eAutoCommandType.Action) => Beside(command.targetPos, DISTANCE_NPC),
            (eAutoMode.Quest, eAutoCommandType.Move) => IsThere(command.targetPos),
            _ => false,
        };
        if (reached)
            SetAutoMode(
                autoMode == eAutoMode.Journey && reference.commandType == eAutoCommandType.Move && _autoBtnMgr.IsAutoBattle()
                    ? eAutoMode.War
                    : eAutoMode.None
            );
    }
}
