namespace Vandor.Client;

/// <summary>Component with an animated model: entities, mounts, gates, models in windows. States are played by their hashes, and animation
/// events call the OnAnimEvent methods below.</summary>
public partial class EntityBehaviour : GameBehaviour
{
    public SceneObject _goEntityModel { get; private set; }

    /// <summary>Animator of the original model.</summary>
    public Animator _aniEntityModel { get; private set; }

    /// <summary>Animator in use: another one than the original while the hero is transformed.</summary>
    public Animator MyAnimator { get; private set; }
    public Animator _currentAnimator => MyAnimator;
    public int _lastPlayedAnimHash { get; private set; }

    protected override void OnCreated() => FindModel();

    protected void FindModel()
    {
        MyAnimator = Owner.GetInChildren<Animator>();
        if (MyAnimator == null)
            return;
        MyAnimator.AppliesRootMotion = false;
        (_goEntityModel, _aniEntityModel) = (MyAnimator.Owner, MyAnimator);
    }

    public void SetMyAnimator(Animator animator) => MyAnimator = animator;

    public void Native_PlayAnim(int animHash, float animBlendTime, float animSpeed, bool bAnimForce = false)
    {
        if (!HasAnimState(animHash))
            return;
        MyAnimator.CrossFade(animHash, animBlendTime);
        SetAnimationSpeed(Math.Clamp(animSpeed, 0, 2));
        _lastPlayedAnimHash = animHash;
    }

    public void Native_PlayAnim_OneSpeed(int animHash) => Native_PlayAnim(animHash, EntityAnimHash.BLEND_ANI_TIME, 1);

    public void PlayDramaAnim(int animHash, float animBlendTime) => Native_PlayAnim(animHash, animBlendTime, 1);

    public int GetCurrentAnimHash() => MyAnimator == null ? 0 : MyAnimator.Current().Hash;

    public int GetNextAnimHash() => MyAnimator == null ? 0 : MyAnimator.Next().Hash;

    public string GetCurrentAnimHashName() => EntityAnimHash.GetAnimHashName(GetCurrentAnimHash());

    public string GetNextAnimHashName() =>
        GetNextAnimHash() is not 0 and var next ? EntityAnimHash.GetAnimHashName(next) : "없슴(nextAni, 0)";

    public bool IsInAnimTransition() => MyAnimator != null && MyAnimator.Fading();

    public bool IsAnimState(int animHash) => MyAnimator != null && MyAnimator.Current().Hash == animHash;

    public bool HasAnimState(int animHash) => animHash != 0 && MyAnimator != null && MyAnimator.HasState(animHash);

    public virtual float GetAnimationSpeed() => MyAnimator == null ? 1 : MyAnimator.Speed;

    public virtual void SetAnimationSpeed(float animSpeed)
    {
        if (MyAnimator != null)
            MyAnimator.Speed = Math.Clamp(animSpeed, 0, 2);
    }

    public virtual Transform GetCurrentModelTransform() => Transform;

    // ---- Animation events. The argument is the hash of the state that raised the event.

    public virtual void OnAnimEvent_AnimEnd(int stateHash) { }

    public virtual void OnAnimEvent_AllowInput(int stateHash) { }

    public virtual void OnAnimEvent_MotionConnect(int stateHash) { }

    public virtual void OnAnimEvent_MoveConnect(int stateHash) { }

    public virtual void OnAnimEvent_MoveStart(int stateHash) { }

    public virtual void OnAnimEvent_MoveEnd(int stateHash) { }

    public virtual void OnAnimEvent_Effect(int stateHash, string param) { }

    public virtual void OnAnimEvent_Sound(int stateHash, string param) { }

    public virtual void OnAnimEvent_FootStep(int stateHash) { }

    public virtual void OnAnimEvent_CameraAnim(int stateHash, string param) { }

    public virtual void OnAnimEvent_AfterImage(int stateHash, string param) { }

    public virtual void OnAnimEvent_JumpEnd(int stateHash) { }

    public virtual void OnAnimEvent_Fire(int stateHash) { }
}

/// <summary>Component that shows the image of its own camera in a window.</summary>
public sealed class EntityRenderTexture : Component
{
    const int FilmSize = 400;

    public Camera ModelCamera;
    SceneObject _obj;

    public RenderTexture _RenderTexture { get; set; }
    public Picture _UITexture { get; set; }

    protected override void OnStarted()
    {
        Init();
        CreateRenderTexture(_UITexture.Width, _UITexture.Height);
        ModelCamera.Target = _UITexture.Film = _RenderTexture;
    }

    public void Init()
    {
        if (_obj == null)
            (_obj, _UITexture) = (Owner, GUtilCore.GetChild<Picture>(Owner, "UITexture"));
    }

    /// <summary>Creates the render texture once. Later calls only change the size at which it is shown.</summary>
    public void CreateRenderTexture(int width, int height)
    {
        Init();
        (_UITexture.Width, _UITexture.Height, _UITexture.Part) = (width, height, new(0.1f, 0, (float)width / height, 1));
        _RenderTexture ??= new(FilmSize, FilmSize);
    }
}
