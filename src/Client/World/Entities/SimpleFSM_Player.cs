/*
 * Supplies the steps from which the machines of my hero and of other heroes build their Idle, Move
 * and ChangeChannel states. The subclasses call the Begin and End methods on the matching flags
 * and the others in each update. They share the countdown to the next small idle animation and the
 * battle stance of the base class.
 */
namespace Vandor.Client;

/// <summary>States that my hero and other heroes share.</summary>
public abstract class SimpleFSM_Player : SimpleFSM
{
    const string ReturnEffect = "Common_E_Return";

    float tmIdleAniBegin = 15;

    public BasePlayer mMyPlayer { get; private set; }
    public BasePlayerController mMyPlayerController { get; private set; }

    public override void InitState(BaseAIEntity aiEntity)
    {
        base.InitState(aiEntity);
        // The cast throws for an entity that is not a BasePlayer, so this machine can serve heroes
        // only.
        mMyPlayer = (BasePlayer)aiEntity;
        mMyPlayerController = mMyPlayer.MyPlayerController;
    }

    public override void Destroy()
    {
        base.Destroy();
        (mMyPlayer, mMyPlayerController) = (null, null);
    }

    /// <summary>
    /// Each wait is drawn anew from about 10 to 17 seconds, so heroes standing together do not move
    /// in step.
    /// </summary>
    void Rearm() => tmIdleAniBegin = 10 + GUtilCore.Rand(0, 7);

    /// <summary>Returns false if crowd control has put the hero into another state instead.</summary>
    protected bool BeginIdle()
    {
        if (mMyPlayer.RefreshBuffState(eCCType.None))
            return false;
        mMyPlayerController.RefreshPlayerIdlerOrMoveAni();
        mMyPlayer.RefreshMotionSpeed(_stateCur, false);
        Rearm();
        return true;
    }

    protected void BeginMove()
    {
        // The animation is chosen below, so an older request would only repeat it.
        mIsRefreshAni = false;
        mMyPlayer.RefreshMotionSpeed(_stateCur, false);
        mMyPlayer.RefreshNavMoveSpeed();
        mMyPlayerController.RefreshPlayerIdlerOrMoveAni();
    }

    protected void RefreshMoveAni()
    {
        // A requested refresh goes before the landing check, which then waits for the next update.
        if (mIsRefreshAni)
        {
            mIsRefreshAni = false;
            mMyPlayerController.RefreshPlayerIdlerOrMoveAni();
        }
        else if (mMyPlayerController.mIsJumpAni)
            mMyPlayerController.RefreshJumpToIdleOrMoveAni();
    }

    protected void CalmDownOnTheWay()
    {
        // Switching the stance off makes this test fail again, so the animation is chosen once.
        if (!IsBattleIdleOver)
            return;
        SetBattleIdleActive(false);
        mMyPlayerController.RefreshPlayerIdlerOrMoveAni();
    }

    protected void EndMove()
    {
        // Ends the rush run before the speeds are refreshed. False leaves the animation to the
        // state that follows.
        OnRushRunEnd(false);
        Stop();
        mMyPlayer.RefreshMotionSpeed(eAIEntityState.Move, true);
        mMyPlayer.RefreshNavMoveSpeed();
    }

    protected void LandFromJump()
    {
        if (!mMyPlayerController.mIsJumpAni)
            return;
        mMyPlayerController.RefreshJumpToIdleOrMoveAni();
        Rearm();
    }

    /// <summary>Ends the battle stance when its time is over, and plays a small idle animation now and then.</summary>
    protected void WhileIdle()
    {
        var player = mMyPlayer;
        if (IsBattleIdleOver)
        {
            SetBattleIdleActive(false);
            // Another clip may be playing, and then it is left to finish.
            if (player.IsAnimState(EntityAnimHash.IdleBattle))
            {
                FSM_PlayAnim(EntityAnimHash.Idle);
                Rearm();
            }
        }
        else if (!player._isChangeformMonsterOrNPC && tmIdleAniBegin >= 0 && (tmIdleAniBegin -= Math.Min(Clock.Delta, 0.5f)) <= 0)
        {
            Rearm();
            if (player._isModelVehicle)
                player.PlayVehicleAni(EntityAnimHash.Idle01, 0.1f);
            else
                FSM_PlayAnim(EntityAnimHash.Idle01);
        }
    }

    protected void BeginReturn()
    {
        // Monster and NPC forms get the effect without the clip. EndReturn removes the effect by
        // the name given here.
        if (!mMyPlayer._isChangeformMonsterOrNPC)
            FSM_PlayAnim(EntityAnimHash.Channel_Change);
        mMyPlayer.SpawnEfxObj(
            "vfx_common",
            ReturnEffect,
            EntityAnimHash.KEY_MECANIM_SOCKET_ENTITY,
            true,
            default,
            eVFXObjType.VFXObj_Visual,
            0,
            ReturnEffect
        );
    }

    protected void EndReturn() => mMyPlayer.DespawnEffectAllSameName(ReturnEffect);
}
