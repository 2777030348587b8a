/*
 * Shows another player's hero by following the moves and skills received for him, without reading
 * input or sending requests from here. UpdateState handles the states in which a hero differs from
 * a mob and leaves the rest, such as Spawn, Die and crowd control, to the common table. Idle and
 * Attack look for a due move and hand its goal to the nav agent, while Move follows it frame by
 * frame.
 */
namespace Vandor.Client;

/// <summary>State machine of another player's hero, whom the server moves. His mount and equipment decide the animations.</summary>
public sealed class SimpleFSM_OtherPlayer : SimpleFSM_Player
{
    /// <summary>
    /// Leaves the nav speed alone; EndMove refreshes it itself after calling this.
    /// </summary>
    public override void OnRushRunEnd(bool resetAni)
    {
        if (!_isRushRun)
            return;
        _isRushRun = false;
        if (resetAni && mMyPlayer.IsAnimState(EntityAnimHash.FastRun))
            mMyPlayerController.RefreshPlayerIdlerOrMoveAni();
    }

    protected override void UpdateState(bool isUpdate, bool isBegin, bool isEnd)
    {
        var (player, control) = (mMyPlayer, mMyPlayerController);
        switch (_stateCur)
        {
            case eAIEntityState.Idle:
                // False means that crowd control has already changed the state, so the update
                // below would act on the wrong one.
                if (isBegin && !BeginIdle())
                    return;
                if (isUpdate)
                    Idle(isBegin);
                if (isEnd)
                    player.RefreshMotionSpeed(_stateCur, true);
                break;
            case eAIEntityState.Move:
                if (isBegin)
                    BeginMove();
                if (isUpdate)
                {
                    RefreshMoveAni();
                    player.UpdateMove_OtherAIEntity();
                    control.ProcessAnimator();
                    CalmDownOnTheWay();
                }
                if (isEnd)
                    EndMove();
                break;
            case eAIEntityState.Attack:
                if (isBegin)
                    player.RefreshMotionSpeed(_stateCur, false);
                if (isUpdate)
                {
                    control.ProcessAnimator();
                    // An attacking hero may walk only while _isMoveConnectOn is set; otherwise a
                    // due move waits for Idle.
                    if (control._isMoveConnectOn && control.CheckMovingRequired())
                        control.NavAgent_StartMove(control._netMoveInfo.mGoalPos);
                }
                if (isEnd)
                {
                    player.RefreshMotionSpeed(eAIEntityState.Attack, true);
                    control._netSkillInfo.Clear();
                    control.ClearRedovInfo();
                    // The stance begins when the attack ends, so its five seconds do not run out
                    // during a long attack.
                    SetBattleIdleActive(true);
                }
                break;
            case eAIEntityState.Gather:
                // Among changed forms, only hero changes and NPC forms play the gathering clip.
                if (isBegin && (!player._isModelChangeform || player._isChangeformHeroChange || player._isChangeformNPC))
                    FSM_PlayAnim(EntityAnimHash.Gather);
                break;
            case eAIEntityState.CommonAction:
                // Walking on ends a gesture, as it does for my hero.
                if (isUpdate && !isBegin && control.CheckMovingRequired())
                    ChangeState(eAIEntityState.Idle, 0);
                break;
            case eAIEntityState.ChangeChannel:
                // Shows just the animation and effect; no countdown runs for other players.
                if (isBegin)
                    BeginReturn();
                if (isEnd)
                    EndReturn();
                break;
            default:
                Update_DefaultOtherAIEntity(isUpdate, isBegin, isEnd);
                break;
        }
    }

    void Idle(bool isBegin)
    {
        LandFromJump();
        // On the beginning the move is left for the next update, so that it does not nest in
        // ChangeState. A hero who sets off skips the idle animations.
        if (!isBegin && mMyPlayerController.CheckMovingRequired())
            mMyPlayerController.NavAgent_StartMove(mMyPlayerController._netMoveInfo.mGoalPos);
        else
            WhileIdle();
    }
}
