/*
 * Moves, scales, rotates and places interface objects, and plays their sounds; the components
 * don't depend on each other. The two SimpleTween classes work only while they are enabled: a
 * tween call stores the start, end and duration, applies the start and enables the component, and
 * OnUpdate disables it again at the end. TweenDelay and UIAutoRotate rely on timers instead.
 * UIFollowTarget and UIParticleRenderqueue check their state in OnLateUpdate and change their
 * children or effects only when it differs from the last one.
 */
namespace Vandor.Client;

/// <summary>Component that moves its object in a straight line.</summary>
public sealed class SimpleTweenMove : Component
{
    /// <summary>
    /// Whether the positions are relative to the parent or to the world. It is set anew by each
    /// tween, and Place follows it.
    /// </summary>
    bool mIsLocal;
    Vector3 mPosFrom,
        mPosTo;
    float mTmMax,
        mTmCur;

    void Place(Vector3 position)
    {
        if (mIsLocal)
            Transform.LocalPosition = position;
        else
            Transform.Position = position;
    }

    public void TweenMove(Vector3 posTo, Vector3 posFrom, float tmDuration) => Begin(false, posTo, posFrom, tmDuration);

    /// <summary>
    /// Starts from the current position, so a call during a running tween replaces it without a
    /// jump.
    /// </summary>
    public void TweenMove(Vector3 posTo, float tmDuration) => Begin(false, posTo, Transform.Position, tmDuration);

    public void TweenMoveLocal(Vector3 posTo, Vector3 posFrom, float tmDuration) => Begin(true, posTo, posFrom, tmDuration);

    public void TweenMoveLocal(Vector3 posTo, float tmDuration) => Begin(true, posTo, Transform.LocalPosition, tmDuration);

    /// <summary>
    /// Without this, the first update would move the object to the zero position, since no tween
    /// has been set yet.
    /// </summary>
    protected override void OnCreated() => Enabled = false;

    void Begin(bool local, Vector3 to, Vector3 from, float duration)
    {
        (mIsLocal, mPosTo, mPosFrom, mTmMax, mTmCur) = (local, to, from, duration, 0);
        Place(from);
        Enabled = true;
    }

    protected override void OnUpdate()
    {
        mTmCur += Clock.Delta;
        // Share of the way covered: 0.2 of a duration of 0.5 gives 0.4. The limit of 1 keeps a
        // long frame from overshooting, and a duration of 0 or less goes straight to the end.
        var t = mTmMax > 0 ? Math.Min(1, mTmCur / mTmMax) : 1;
        Place(Vector3.Lerp(mPosFrom, mPosTo, t));
        if (t >= 1)
            Enabled = false;
    }
}

/// <summary>Component that changes its object's scale over time.</summary>
public sealed class SimpleTweenScale : Component
{
    Vector3 mScaleFrom,
        mScaleTo;
    float mTmMax,
        mTmCur;

    /// <summary>
    /// Without this, the first update would shrink the object to scale zero.
    /// </summary>
    protected override void OnCreated() => Enabled = false;

    public void TweenScale(Vector3 scaleTo, float tmDuration) => TweenScale(scaleTo, Transform.LocalScale, tmDuration);

    /// <summary>
    /// Takes the target first and the start second. The start is applied at once, not at the next
    /// update.
    /// </summary>
    public void TweenScale(Vector3 scaleTo, Vector3 scaleFrom, float tmDuration)
    {
        (mScaleTo, mScaleFrom, mTmMax, mTmCur) = (scaleTo, scaleFrom, tmDuration, 0);
        Transform.LocalScale = scaleFrom;
        Enabled = true;
    }

    protected override void OnUpdate()
    {
        mTmCur += Clock.Delta;
        var t = mTmMax > 0 ? Math.Min(1, mTmCur / mTmMax) : 1;
        Transform.LocalScale = Vector3.Lerp(mScaleFrom, mScaleTo, t);
        if (t >= 1)
            Enabled = false;
    }
}

/// <summary>Component that restarts the position tween on the same object after a pause.</summary>
public sealed class TweenDelay : Component
{
    public float mDelay = 0.2f;
    TweenPosition _tween;

    protected override void OnStarted()
    {
        _tween = Get<TweenPosition>();
        // Every end schedules the next start, so the tween repeats with a pause of mDelay in
        // between.
        if (_tween != null)
            _tween.Ended.Add(() => Delay(PlayTween, mDelay));
    }

    void PlayTween() => _tween.Restart();
}

/// <summary>Component that rotates its sprite in steps, like the hand of a clock.</summary>
public sealed class UIAutoRotate : Component
{
    /// <summary>
    /// Angles are added at every step: with the defaults, eight steps of -45 make a full turn.
    /// </summary>
    public float mRotateTime = 0.2f,
        mRotateAmountX,
        mRotateAmountY,
        mRotateAmountZ = -45;

    protected override void OnEnabled()
    {
        if (Get<Sprite>() != null)
            Repeat(StartRotate, 0, mRotateTime);
    }

    /// <summary>
    /// Stops the repetition started by OnEnabled, so that enabling the object again doesn't leave
    /// two of them running.
    /// </summary>
    protected override void OnDisabled() => Cancel(StartRotate);

    void StartRotate() => Transform.LocalEuler += new Vector3(mRotateAmountX, mRotateAmountY, mRotateAmountZ);
}

/// <summary>Component that keeps a widget at the screen position of an object in the 3D world.</summary>
public sealed class UIFollowTarget : Component
{
    public Camera gameCamera,
        uiCamera;
    public bool disableIfInvisible = true;
    Transform mTarget;

    public bool IsVIsible { get; private set; } = true;

    public void SetTatget(Transform target, bool bUpdate)
    {
        if (target == null)
        {
            GLog.LogError("Expected to have 'target' set to a valid transform : " + Name);
            Enabled = false;
            return;
        }
        mTarget = target;
        // Without bUpdate the children stay hidden until a later Follow finds the target in view;
        // it shows them only if disableIfInvisible is set.
        if (bUpdate)
            Follow();
        else
            SetVisible(false);
    }

    /// <summary>
    /// Switches the children, not the object itself, because OnLateUpdate must go on running here
    /// to notice when the target comes back into view.
    /// </summary>
    public void SetVisible(bool val)
    {
        IsVIsible = val;
        foreach (var child in Transform.Children)
            child.Owner.SetActive(val);
    }

    protected override void OnLateUpdate() => Follow();

    void Follow()
    {
        var eye = gameCamera != null ? gameCamera : Camera.Main;
        var screen = uiCamera != null ? uiCamera : Camera.ForLayer(Owner.Layer);
        if (mTarget == null || eye == null || screen == null)
            return;
        var point = eye.WorldToViewport(mTarget.Position);
        // In view means strictly between 0 and 1 on both axes and in front of the camera; a point
        // behind it has a Z that isn't positive.
        var visible = point is { X: > 0 and < 1, Y: > 0 and < 1, Z: > 0 };
        if (disableIfInvisible && visible != IsVIsible)
            SetVisible(visible);
        if (!visible)
            return;
        // The viewport point links the two cameras: the game camera's point is turned into a place
        // in the interface camera's world, then into the parent's space.
        var place = screen.ViewportToWorld(point);
        if (Transform.Parent != null)
            place = Transform.Parent.WorldToLocal(place);
        // Dropping the depth keeps the widget in its parent's plane.
        Transform.LocalPosition = place with { Z = 0 };
    }
}

/// <summary>Component that plays sounds for interface animations.</summary>
public sealed class UIAniEvent : Component
{
    public string soundKey = "";

    [Callable]
    public void OnAnimEvent_Sound() => OnAnimEvent_SoundDirect(soundKey);

    [Callable]
    public void OnAnimEvent_SoundDirect(string keySound)
    {
        if (!string.IsNullOrEmpty(keySound))
            SoundMgr.instance.PlaySoundEffect(keySound);
    }
}

/// <summary>Component that draws the particle effects below it just above their panel, and hides them while a panel around them is faded
/// out.</summary>
public sealed class UIParticleRenderqueue : Component
{
    const float Faded = 0.05f;

    public Widget mTarget;
    public Panel mPanel;
    /// <summary>
    /// Panels above this object, collected once at the start; a later change of parent isn't
    /// noticed.
    /// </summary>
    readonly List<Panel> _around = [];
    /// <summary>
    /// No real order is -1, so the first pass with a panel applies one.
    /// </summary>
    int _last = -1;

    protected override void OnStarted()
    {
        if (mTarget == null)
            mTarget = GetInParents<Widget>(inactive: true);
        if (mPanel == null)
            mPanel = GetInParents<Panel>(inactive: true);
        // With neither a widget nor a panel above it, the whole object is removed.
        if (mTarget == null && mPanel == null)
            GUtilCore.SafeDestroy(Owner);
        for (var above = Transform.Parent; above != null; above = above.Parent)
            if (above.Owner.Get<Panel>().Is(out var panel))
                _around.Add(panel);
    }

    protected override void OnLateUpdate()
    {
        if (mPanel == null)
            return;
        // Effects are hidden on the loading screen: its own camera would draw them over its image.
        var order = Globals.isEnteredZone ? mPanel.LastDrawOrder + 1 : 0;
        // One faded panel is enough to hide the effects, even if their own panel is opaque.
        foreach (var panel in _around)
            if (panel.Alpha < Faded)
                order = 0;
        if (order == _last)
            return;
        _last = order;
        GUtil.SetUIEffectRenderQueue(Owner, _last);
    }
}
