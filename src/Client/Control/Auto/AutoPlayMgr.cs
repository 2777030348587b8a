namespace Vandor.Client;

/// <summary>Manager of auto play: leads my hero to the goal of a quest or click, and fights. It yields when the player steers.</summary>
public sealed partial class AutoPlayMgr : MonoSingletonDestroyOnLoad<AutoPlayMgr>
{
    public const float DISTANCE_NPC = 2,
        DISTANCE_ACTION = 1,
        BOSS_AROUND_DISTANCE = 5;
    const string Splash = "click",
        MOVE_TARGETMARK = "Common_E_MousePointer";
    const float MarkHeight = 0.3f;

    readonly ReferenceCommand mBackupRefrencecommand = new();
    eAutoMode mBackupAutoMode;

    /// <summary>The quest that my hero followed before a disconnect, and whether he was on his way for it.</summary>
    (int Quest, bool IsUnderWay)? _pausedQuest;
    SceneObject mMoveTargetMark;
    Vector3 mAutoBattleFixedPos;
    float mAutoBattleExtraMovableRange;

    /// <summary>Since when my hero has stood still on auto play. Infinite after the player was told why.</summary>
    double _idleSince;

    public eAutoMode autoMode { get; private set; }
    public ReferenceCommand refrenceCommand { get; } = new();
    public AutoCommand currentCommand { get; } = new();
    public double lastSkillCastTime { get; set; }
    public long CurrentGatherObjectID { get; set; }

    /// <summary>Whether my hero walks to a position on the ground that the player has clicked.</summary>
    public bool TouchMove { get; private set; }

    /// <summary>The player's two buttons for auto play: auto battle and quest play.</summary>
    public AutoBtnMgr _autoBtnMgr { get; } = new();

    static AutoPlayUtil Util => AutoPlayUtil.instance;
    static bool Steers => MyJoystickMgr.instance._isMoving;

    protected override void AwakeSelf() =>
        mAutoBattleExtraMovableRange = ConstDataMgr.GetDesignerConfigValue("AutoBattle_ExtraMovableRange", 0f);

    public bool IsAutoMode() => autoMode != eAutoMode.None;

    public bool IsAutoMode(eAutoMode mode) => autoMode == mode;

    public bool IsAutoCommand_Battle() => IsAutoMode() && currentCommand.commandType == eAutoCommandType.Battle;

    public bool IsAutoCommand_Move() => IsAutoMode() && currentCommand.commandType == eAutoCommandType.Move;

    /// <summary>Whether auto play leads my hero to another position in this zone, so that he only passes by this one.</summary>
    public bool IsLedPast(Vector3 place, float within) =>
        IsAutoMode()
        && !TouchMove
        && !Steers
        && refrenceCommand.targetZoneId == GetCurrentZoneID()
        && !IsInnerDistance(refrenceCommand.targetPos, place, within);

    // ---- Modes

    public bool SetAutoMode(eAutoMode mode)
    {
        var old = autoMode;
        if (mode != old && old != eAutoMode.None)
            MyNavMgr.instance.MyNav_StopMove();
        refrenceCommand.Clear();
        currentCommand.Clear();
        _questAfterAttack = null;
        _idleSince = Clock.Time;
        autoMode = mode;
        if (mode != eAutoMode.None && mode != old)
            Begin(mode);
        if (mode != eAutoMode.Journey)
            SetMoveTargetMark(false);
        return true;
    }

    void Begin(eAutoMode mode)
    {
        if (mode == eAutoMode.War)
        {
            if (!_autoBtnMgr.IsAutoBattle())
                _autoBtnMgr.SetAutoBattleButtonToggle(true);
            SetAutoPlayFixedPos(GetCurrentPlayer().Pos);
        }
        if (mode is eAutoMode.War or eAutoMode.Journey or eAutoMode.AttackOnece or eAutoMode.RepeatNormalAttack)
            _autoBtnMgr.SetAIPlayButtonToggle(false);
    }

    public void CancelAutoMode()
    {
        SetAutoMode(eAutoMode.None);
        MyNavMgr.instance.MyNav_StopMove();
        _autoBtnMgr.OnClick_AI_Play(false, false);
    }

    /// <summary>Ends the hunt for a wanted hero, because the player has chosen another goal.</summary>
    static void GiveUpHunt() => GameZoneMgr.instance.ClearWantedChase();

    public void CancelAutoCommand() => currentCommand.Clear();

    void Work(eAutoMode mode, eAutoCommandType type, int zoneId, int entityId, long objectId, long charId, long channelId, Vector3 pos)
    {
        if (!GameZoneMgr.instance.IsHunting(charId))
            GiveUpHunt();
        // A skill that was pressed before it was ready would interrupt the hero on his way, where nobody is left to hit.
        MyJoystickMgr.ClearSkillButtonPressed();
        SetAutoMode(mode);
        SetMoveTargetMark(false);
        if (!refrenceCommand.SetRefrenceCommand(type, zoneId, entityId, objectId, charId, channelId, pos, pos))
            CancelAutoMode();
    }

    public void SetQuestMode(eAutoCommandType type, int zoneId, int entityId, Vector3 pos) =>
        Work(eAutoMode.Quest, type, zoneId, entityId, 0, 0, 0, pos);

    public void SetDungeonQuestMode(eAutoCommandType type, int zoneId, int entityId, Vector3 pos) =>
        Work(eAutoMode.DungeonQuest, type, zoneId, entityId, 0, 0, 0, pos);

    public void SetJourneyMode(eAutoCommandType type, int zoneId, int entityId, Vector3 pos) =>
        Work(eAutoMode.Journey, type, zoneId, entityId, 0, 0, 0, pos);

    public void SetJourneyMode(eAutoCommandType type, int zoneId, int entityId, long channelId, Vector3 pos) =>
        Work(eAutoMode.Journey, type, zoneId, entityId, 0, 0, channelId, pos);

    public void SetJourneyModeToObject(eAutoCommandType type, int zoneId, int entityId, long objectId, Vector3 pos) =>
        Work(eAutoMode.Journey, type, zoneId, entityId, objectId, 0, 0, pos);

    public void SetJourneyModeToChar(
        eAutoCommandType type,
        int zoneId,
        int entityId,
        long objectId,
        long charId,
        long channelId,
        Vector3 pos
    ) => Work(eAutoMode.Journey, type, zoneId, entityId, objectId, charId, channelId, pos);

    public void SetJourneyModeByTouch(eAutoCommandType type, int zoneId, int entityId, Vector3 pos, Vector3 normal)
    {
        if (GetCurrentPlayer() == null)
            return;
        GiveUpHunt();
        // A skill that was pressed before it was ready would lead the hero back into the fight.
        MyJoystickMgr.ClearSkillButtonPressed();
        refrenceCommand.Clear();
        currentCommand.Clear();
        if (autoMode != eAutoMode.Journey)
            SetAutoMode(eAutoMode.Journey);
        TouchMove = true;
        if (!refrenceCommand.SetRefrenceCommand(type, zoneId, entityId, 0, 0, 0, pos, pos))
            return;
        EfxMgr.NewEfxObj(KEY_BUNDLE_VFX_COMMON, Splash, pos);
        UpdateTargetMarkTransform(pos, normal);
        SetMoveTargetMark(true);
    }

    /// <summary>Shows the mark where the player has clicked, until my hero is there or does something else.</summary>
    public void SetMoveTargetMark(bool toggle)
    {
        TouchMove = toggle;
        if (mMoveTargetMark != null)
            mMoveTargetMark.SetActive(toggle);
    }

    void UpdateTargetMarkTransform(Vector3 pos, Vector3 normal)
    {
        if (mMoveTargetMark == null)
            mMoveTargetMark = GUtilCore.NewPrefabGameObj(Resources.Load<SceneObject>(KEY_BUNDLE_VFX_COMMON, MOVE_TARGETMARK), Owner);
        if (mMoveTargetMark == null)
            return;
        var up = Maths.Unit(normal);
        (mMoveTargetMark.Transform.Position, mMoveTargetMark.Transform.Rotation) = (
            pos + up * MarkHeight,
            Maths.LookRotation(Vector3.Cross(Vector3.UnitX, up), up)
        );
    }

    void Attack(eAutoMode mode, int skillId, BaseEntity target)
    {
        if (autoMode == mode && currentCommand.targetEntity == target)
            return;
        if (autoMode == eAutoMode.None || autoMode == eAutoMode.Journey)
            SetAutoMode(mode);
        // SetAutoMode doesn't end my hero's way while a skill button is pressed. He would run on, away from the enemy.
        var control = GetCurrentPlayer().MyPlayerController;
        if (!Steers && !IsInnerDistance(control.GetNavDestination(), target.Pos, Strays))
            control.NavAgent_StopMove(true);
        Util.SetAutoCommand_Battle(currentCommand, SkillPad.IsReadyAttackSkillId(skillId) ? skillId : 0, target);
    }

    public void SetAttackOneceMode(int skillId, BaseEntity target) => Attack(eAutoMode.AttackOnece, skillId, target);

    public void SetRepeatNormalAttackMode(int skillId, BaseEntity target) => Attack(eAutoMode.RepeatNormalAttack, skillId, target);

    /// <summary>Sets the position to which my hero returns after each fight in auto battle.</summary>
    public void SetAutoPlayFixedPos(Vector3 pos)
    {
        if (autoMode == eAutoMode.War && SettingUIOptions._holdPosition_InAuto && pos != default)
            mAutoBattleFixedPos = GetNavPos(pos);
    }

    // ---- Keeping the mode while changing the zone

    public void BackupCurrentMode()
    {
        var keeps = autoMode is eAutoMode.War or eAutoMode.Journey;
        mBackupAutoMode = keeps ? autoMode : eAutoMode.None;
        if (keeps)
            mBackupRefrencecommand.SetRefrenceCommand(refrenceCommand);
        else
            mBackupRefrencecommand.Clear();
    }

    public void RestoreCurrentMode()
    {
        if (mBackupAutoMode != eAutoMode.None)
        {
            SetAutoMode(mBackupAutoMode);
            refrenceCommand.SetRefrenceCommand(mBackupRefrencecommand);
        }
        mBackupAutoMode = eAutoMode.None;
        mBackupRefrencecommand.Clear();
        if (_pausedQuest is not var (quest, isUnderWay))
            return;
        _pausedQuest = null;
        // The dungeon has ended meanwhile, and there is nothing to follow outside.
        if (MyDungeon.mDungeonState == eDungeonState.END)
            return;
        ConstQuest.mAutoQuestID = quest;
        if (isUnderWay)
            _autoBtnMgr.OnClick_AI_Play(true, true);
        else
            _autoBtnMgr.SetAIPlayButtonToggle(true);
    }

    /// <summary>Stops auto play until the server has sent the zone's state after a disconnect. RestoreCurrentMode then goes on: a hero who
    /// stays where he is would be killed while his player is away.</summary>
    public void Pause()
    {
        // The connection may break a second time before the answer has come.
        if (IsAutoMode() || _autoBtnMgr.IsAutoPlay())
        {
            BackupCurrentMode();
            _pausedQuest = FollowedQuest is { } quest ? (quest, IsAutoMode()) : null;
        }
        CancelAutoMode();
    }

    // ---- Update in each frame

    protected override void OnUpdate()
    {
        if (GetCurrentPlayer() == null)
            return;
        if (GetCurrentPlayer().IsDead())
        {
            // A skill button that is still pressed would be used as soon as the hero is revived.
            MyJoystickMgr.ClearSkillButtonPressed();
            if (IsAutoMode())
                CancelAutoMode();
            return;
        }
        Util.UpdateFocusTargetEntity();
        if (IsAutoMode())
            Step();
        // Gates, deaths, cutscenes and dialogues end the mode, but leave the auto battle button on: start again afterwards, but not at the
        // end of a dungeon.
        else if (_autoBtnMgr.IsAutoBattle() && Moment.Now > eMoment.Talk && MyDungeon.mDungeonState != eDungeonState.END)
            SetAutoMode(eAutoMode.War);
    }

    void Step()
    {
        var me = GetCurrentPlayer();
        if (!me._clientStatePlayable || !me.IsState_CanCastSkill())
            return;
        switch (autoMode)
        {
            case eAutoMode.Quest:
                RunQuestMode(refrenceCommand is { targetEntityId: > 0, targetEntityType: eEntityType.Monster });
                break;
            case eAutoMode.DungeonQuest:
                if (Steers)
                    currentCommand.Clear();
                else
                {
                    // Fight the monsters on the way, too.
                    if (currentCommand.commandType == eAutoCommandType.Move)
                        Battle(FocusOrSearch());
                    RunQuestMode(fights: true);
                }
                break;
            case eAutoMode.War when _questAfterAttack is { } quest && !IsPlayer(Util.GetFocusEntityAttackable()):
                ConstQuest.mAutoQuestID = quest;
                _autoBtnMgr.OnClick_AI_Play(true, true);
                break;
            case eAutoMode.War:
                if (Steers)
                    _questAfterAttack = null;
                if (!Gathering.IsUnderWay)
                    RunWarMode();
                break;
            case eAutoMode.Journey:
                RunJourneyMode();
                break;
            case eAutoMode.AttackOnece:
                RunAttack(me.GetCurrentCCType() == eCCType.None && !Steers);
                break;
            case eAutoMode.RepeatNormalAttack:
                RunAttack(true);
                break;
        }
    }

    static BaseEntity FocusOrSearch() => Util.GetFocusEntityAttackable().Is(out var focus) ? focus : Util.SearchAttackTargetEntity(null);

    bool Battle(BaseEntity target) => target != null && Util.SetAutoCommand_Battle(currentCommand, 0, target);

    /// <summary>Starts the way to the goal. Returns false if it lies in another zone to which no way is known: its position means nothing
    /// here.</summary>
    bool MoveToReference() =>
        refrenceCommand.targetZoneId == GetCurrentZoneID()
        && AutoPlayUtil.SetAutoCommand_MoveToObject(
            currentCommand,
            eAutoCommandType.Move,
            refrenceCommand.targetZoneId,
            refrenceCommand.targetEntityId,
            refrenceCommand.targetObjectId,
            refrenceCommand.targetPos
        );

    void RunQuestMode(bool fights)
    {
        if (
            currentCommand.commandType == eAutoCommandType.None
            && !(fights && Battle(FocusOrSearch()))
            && !GoToReferenceZone()
            && !MoveToReference()
        )
        {
            GameMsgCore.instance.Show_GameMsgNotice(GetLanguageText("UI_Auto_NoQuest"));
            CancelAutoMode();
            return;
        }
        SayWhyIdle();
        ProcessAutoCommand();
    }

    void RunWarMode()
    {
        var holds = !ConstDataMgr._currentZoneInfo._isInstanceZone && !GUtilCore.IsPhaseChange() && SettingUIOptions._holdPosition_InAuto;
        if (holds)
        {
            if (Steers)
            {
                SetAutoPlayFixedPos(GetCurrentPlayer().Pos);
                currentCommand.Clear();
            }
            var reach = GetMyCharInfo()._detectRange + mAutoBattleExtraMovableRange;
            if (Util.GetFocusEntityAttackable() != null && Util.GetAutoTargetType() == eAutoTargetType.TouchFocus)
                reach *= 3;
            if (!IsInnerDistance(GetCurrentPlayer().Pos, mAutoBattleFixedPos, reach))
            {
                Util.SetAttackTargetEntity(null, eAutoTargetType.None);
                AutoPlayUtil.SetAutoCommand_Move(currentCommand, eAutoCommandType.Move, GetCurrentZoneID(), 0, mAutoBattleFixedPos);
            }
        }
        if (!Steers && currentCommand.commandType is not (eAutoCommandType.Battle or eAutoCommandType.Move))
        {
            var target = Util.GetFocusEntityAttackable();
            if (target == null && holds)
                target = Util.SearchAttackTargetEntity(mAutoBattleFixedPos, null);
            if (target == null)
                target = Util.SearchAttackTargetEntity(null);
            Battle(target);
        }
        SayWhyIdle();
        ProcessAutoCommand();
    }

    /// <summary>Tells the player why his hero stands still. Auto battle finds only enemies near him; on a quest or a journey he waits where
    /// the next ones will appear. Said only once for each start of auto play and each place to which the player steers, because a hunting
    /// hero often waits.</summary>
    void SayWhyIdle()
    {
        const float patience = 3;
        var waits = currentCommand is { commandType: eAutoCommandType.Move, targetEntityType: eEntityType.Monster or eEntityType.Gather };
        if (Steers)
            _idleSince = Clock.Time;
        else if (!GetCurrentPlayer().IsState_Idle() || !waits && currentCommand.commandType != eAutoCommandType.None)
            _idleSince = Math.Max(_idleSince, Clock.Time);
        else if (Clock.Time - _idleSince > patience)
        {
            _idleSince = double.PositiveInfinity;
            GameMsgCore.instance.Show_GameMsgNotice(waits ? GetLanguageText("UI_Auto_Waits") : AutoBtnMgr.WhyIdle());
        }
    }

    void RunJourneyMode()
    {
        if (Steers)
        {
            GiveUpHunt();
            CancelAutoMode();
            return;
        }
        if (currentCommand.commandType == eAutoCommandType.None && !GoToReferenceZone())
        {
            if (
                refrenceCommand.realTargetPos == default
                && ConstMinimap.GetZoneInfo(refrenceCommand.targetZoneId) is { } map
                && map.GetEntiyPosAndRot(refrenceCommand.targetEntityId, out var place, out _)
            )
                refrenceCommand.SetTargetPos(place);
            if (refrenceCommand.targetEntityType == eEntityType.Monster)
            {
                // A journey to a monster ends with a fight.
                if (!Battle(FocusOrSearch()) && IsInnerDistance(GetCurrentPlayer().Pos, refrenceCommand.targetPos, BOSS_AROUND_DISTANCE))
                {
                    // The next monsters appear in seconds, and my hero won't fight back.
                    if (!_autoBtnMgr.IsAutoBattle())
                        GameMsgCore.Notice("UI_Auto_Arrived");
                    CancelAutoMode();
                    return;
                }
            }
            if (currentCommand.commandType == eAutoCommandType.None && !MoveToReference())
            {
                CancelAutoMode();
                return;
            }
        }
        SayWhyIdle();
        ProcessAutoCommand();
    }

    /// <summary>Starts the way to the gate of the goal's zone. Returns false in that zone, or if no way leads there.</summary>
    bool GoToReferenceZone()
    {
        var (zone, goal) = (GetCurrentZoneID(), refrenceCommand.targetZoneId);
        return goal != zone
            && ConstQuest.IsMovableZonePathPos(zone, goal, out var gate)
            && AutoPlayUtil.SetAutoCommand_Move(currentCommand, eAutoCommandType.Move, zone, 0, gate);
    }

    void RunAttack(bool may)
    {
        var focus = Util.GetFocusEntityAttackable();
        if (!may || focus == null)
        {
            CancelAutoMode();
            return;
        }
        if (currentCommand.commandType != eAutoCommandType.Battle)
            Battle(focus);
        ProcessAutoCommand();
    }

    // ---- When my hero is hit

    /// <summary>The quest that quest play followed before another player attacked. It goes on after that fight, unless the player chooses
    /// something else.</summary>
    int? _questAfterAttack;

    /// <summary>The quest that quest play follows now, or will follow again after a fight with another player; null if none.</summary>
    public int? FollowedQuest => _autoBtnMgr.IsAutoPlay() ? ConstQuest.mAutoQuestID : _questAfterAttack;

    static bool IsPlayer(BaseEntity entity) => entity != null && entity._objectType == eNetObjectType.OtherPlayerCharacter;

    public void OnHitMyPlayer(long attackerId)
    {
        if (GetCurrentPlayer() == null || IsMyObjectId(attackerId))
            return;
        GetCurrentPlayer().MyPlayerController.mLastAttackOrHitTime = Clock.Real;
        var attacker = NetObjectMgr.instance.GetAIEntityByObjectId(attackerId);
        if (!AutoPlayUtil.IsValidAttackTargetEntity(attacker))
            return;
        var follows = _autoBtnMgr.IsAutoPlay();
        var fightsBack = attacker._objectType == eNetObjectType.Monster ? !follows && SettingUIOptions._hitMeAutoBattle : follows;
        if (fightsBack && !Steers && !_autoBtnMgr.IsAutoBattle())
        {
            int? quest = follows ? ConstQuest.mAutoQuestID : null;
            _autoBtnMgr.OnClick_AutoBattle(true);
            _questAfterAttack = quest;
        }
        Util.SetPreemitiveAttacker(attacker);
        // My hero doesn't interrupt a journey, whoever attacks him.
        if (!IsPlayer(attacker) || IsAutoMode(eAutoMode.Journey))
            return;
        var (focus, chosen) = (Util.GetFocusEntityAttackable(), Util.GetAutoTargetType() == eAutoTargetType.TouchFocus);
        if (
            focus != null
            && (chosen && (focus == attacker || IsPlayer(focus)) || focus != attacker && ConstDataMgr._currentZoneInfo._isNoTargetChange)
        )
            return;
        currentCommand.Clear();
        Util.SetAttackTargetEntity(attacker, eAutoTargetType.TouchFocus);
        Battle(attacker);
    }
}

public enum eAutoCommandType
{
    None,
    Move,
    Action,
    Battle,
    GoToAllKill,
}

public enum eAutoMode
{
    None,
    Quest,
    DungeonQuest,
    War,
    Journey,
    AttackOnece,
    RepeatNormalAttack,
}
