namespace Vandor.Client;

/// <summary>Another's character: the server moves it, the rest is told by what he rides and wears.</summary>
public sealed class SimpleFSM_OtherPlayer : SimpleFSM
{
    const string ReturnEffect = "Common_E_Return";

    float tmIdleAniBegin = 15;

    public BasePlayer myPlayer { get; private set; }
    public BasePlayerController myPlayerController { get; private set; }

    public override void InitState(BaseAIEntity aiEntity)
    {
        base.InitState(aiEntity);
        myPlayer = (BasePlayer)aiEntity;
        myPlayerController = myPlayer.MyPlayerController;
    }

    public override void Destroy()
    {
        base.Destroy();
        (myPlayer, myPlayerController) = (null, null);
    }

    public override void OnRushRunEnd(bool resetAni)
    {
        if (!_isRushRun) return;
        _isRushRun = false;
        if (resetAni && myPlayer.IsAnimState(EntityAnimHash.FastRun)) myPlayerController.RefreshPlayerIdlerOrMoveAni();
    }

    void Rearm() => tmIdleAniBegin = 10 + GUtilCore.Rand(0, 7);

    protected override void UpdateState(bool isUpdate, bool isBegin, bool isEnd)
    {
        var (player, control) = (myPlayer, myPlayerController);
        switch (_stateCur)
        {
            case eAIEntityState.Idle:
                if (isBegin)
                {
                    if (player.RefreshBuffState(eCCType.None)) return;
                    control.RefreshPlayerIdlerOrMoveAni();
                    player.RefreshMotionSpeed(_stateCur, false);
                    Rearm();
                }
                if (isUpdate) Idle(isBegin);
                if (isEnd) player.RefreshMotionSpeed(_stateCur, true);
                break;
            case eAIEntityState.Move:
                if (isBegin)
                {
                    mIsRefreshAni = false;
                    player.RefreshMotionSpeed(_stateCur, false);
                    player.RefreshNavMoveSpeed();
                    control.RefreshPlayerIdlerOrMoveAni();
                }
                if (isUpdate)
                {
                    if (mIsRefreshAni) { mIsRefreshAni = false; control.RefreshPlayerIdlerOrMoveAni(); }
                    else if (control.mIsJumpAni) control.RefreshJumpToIdleOrMoveAni();
                    player.UpdateMove_OtherAIEntity();
                    control.ProcessAnimator();
                    if (IsBattleIdleOver) { SetBattleIdleActive(false); control.RefreshPlayerIdlerOrMoveAni(); }
                }
                if (isEnd)
                {
                    OnRushRunEnd(false);
                    Stop();
                    player.RefreshMotionSpeed(_stateCur, true);
                    player.RefreshNavMoveSpeed();
                }
                break;
            case eAIEntityState.Attack:
                if (isBegin) player.RefreshMotionSpeed(_stateCur, false);
                if (isUpdate)
                {
                    control.ProcessAnimator();
                    if (control._isMoveConnectOn && control.CheckMovingRequired()) control.NavAgent_StartMove(control._netMoveInfo.mGoalPos);
                }
                if (isEnd)
                {
                    player.RefreshMotionSpeed(eAIEntityState.Attack, true);
                    control._netSkillInfo.Clear();
                    control.ClearRedovInfo();
                    SetBattleIdleActive(true);
                }
                break;
            case eAIEntityState.Gather: if (isBegin && (!player._isModelChangeform || player._isChangeformHeroChange || player._isChangeformNPC)) FSM_PlayAnim(EntityAnimHash.Gather); break;
            case eAIEntityState.CommonAction: break;
            case eAIEntityState.ChangeChannel:
                if (isBegin)
                {
                    if (!player._isChangeformMonsterOrNPC) FSM_PlayAnim(EntityAnimHash.Channel_Change);
                    player.SpawnEfxObj("vfx_common", ReturnEffect, EntityAnimHash.KEY_MECANIM_SOCKET_ENTITY, true, default, eVFXObjType.VFXObj_Visual, 0, ReturnEffect);
                }
                if (isEnd) player.DespawnEffectAllSameName(ReturnEffect);
                break;
            default: Update_DefaultOtherAIEntity(isUpdate, isBegin, isEnd); break;
        }
    }

    void Idle(bool isBegin)
    {
        var (player, control) = (myPlayer, myPlayerController);
        if (control.mIsJumpAni) { control.RefreshJumpToIdleOrMoveAni(); Rearm(); }
        if (!isBegin && control.CheckMovingRequired()) { control.NavAgent_StartMove(control._netMoveInfo.mGoalPos); return; }
        if (IsBattleIdleOver)
        {
            SetBattleIdleActive(false);
            if (player.IsAnimState(EntityAnimHash.IdleBattle)) { FSM_PlayAnim(EntityAnimHash.Idle); Rearm(); }
        }
        else if (!player._isChangeformMonsterOrNPC && tmIdleAniBegin >= 0 && (tmIdleAniBegin -= Math.Min(Clock.Delta, 0.5f)) <= 0)
        {
            Rearm();
            if (player._isModelVehicle) player.PlayVehicleAni(EntityAnimHash.Idle01, 0.1f);
            else FSM_PlayAnim(EntityAnimHash.Idle01);
        }
    }
}
