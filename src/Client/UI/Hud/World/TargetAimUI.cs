/*
 * Follows auto play's focus entity with a pair of brackets. Each late update fetches the focus; if
 * my hero may attack it, the brackets are placed over it, and a change of target also replays the
 * closing animation. Otherwise Init hides them and forgets the target.
 */
namespace Vandor.Client;

/// <summary>Two brackets around my hero's target. They close when it is selected, and follow it.</summary>
[UpdateOrder(100)]
public sealed class TargetAimUI : Component
{
    const float SCALE_VALUE_MAX = 2.5f,
        SCALE_VALUE_MIN = 0.75f,
        SCALE_UNIT = 0.05f,
        POSITION_DIVIDE_UNIT = 0.1f,
        POSITION_ENTITY_OFFSET_Y = 0.15f,
        ALPHA_VALUE_MIN = 0.75f;
    const float GuideTime = 0.25f,
        ArrowTime = 0.15f;

    public SceneObject aim;
    public Sprite guide_left,
        arrow_left,
        guide_right,
        arrow_right;

    /// <summary>
    /// The target of the last update, kept to notice a change. OnLateUpdate tests it by reference,
    /// so even an entity destroyed since then still leads to Init, which hides the brackets.
    /// </summary>
    BaseEntity mTargetEntity;

    protected override void OnStarted() => Init();

    public void Init()
    {
        mTargetEntity = null;
        aim.SetActive(false);
    }

    protected override void OnLateUpdate()
    {
        var focus = AutoPlayUtil.IsCreated() ? AutoPlayUtil.instance.GetFocusEntity() : null;
        if (focus != null && GameUtilCore.IsMyAttackableEntity(focus, false))
        {
            if (focus != mTargetEntity)
                SetAttackTarget(true);
            mTargetEntity = focus;
            UpdatePosition(focus, aim);
        }
        else if (!ReferenceEquals(mTargetEntity, null))
            Init();
    }

    public void SetAttackTarget(bool on)
    {
        if (on)
            PlayAimTween();
        aim.SetActive(on);
    }

    public void PlayAimTween()
    {
        PlayTween(guide_left, GuideTime);
        PlayTween(arrow_left, ArrowTime);
        PlayTween(guide_right, GuideTime);
        PlayTween(arrow_right, ArrowTime);
    }

    /// <summary>
    /// Only timing and easing are set here; the path is the one stored in the sprite's own
    /// TweenPosition. Sprites without one are skipped.
    /// </summary>
    public static void PlayTween(Sprite sprite, float seconds)
    {
        var way = sprite == null ? null : sprite.Get<TweenPosition>();
        if (way == null)
            return;
        (way.Duration, way.Easing) = (seconds, TweenEase.EaseIn);
        way.Restart();
    }

    public static bool CheckExistEntity(long objectId) => NetObjectMgr.instance.GetEntityByObjectId(objectId).Is(out BaseAIEntity _);

    public void UpdatePosition(BaseEntity entity, SceneObject aim)
    {
        // If the object id no longer belongs to a BaseAIEntity, the brackets stay where they are.
        if (CheckExistEntity(entity._objectId))
            SetTargetPosition(aim.Transform, entity.Transform, entity._entityId);
    }

    public void SetTargetPosition(Transform aim, Transform target, int entityId)
    {
        var camera = Camera.Main;
        if (camera == null)
            return;
        var distance = Vector3.Distance(camera.Transform.Position, target.Position);
        var widget = aim.Owner.Get<Widget>();
        // Opacity falls by 0.014 per metre: 0.86 at 10 m, and the floor of 0.75 from about 18 m
        // on.
        if (widget != null)
            widget.Alpha = MathF.Max(ALPHA_VALUE_MIN, 1 - distance * 1.4f / 100);
        // Shrinks with distance: 2.5 - 20 * 0.05 = 1.5 at 20 m, and the floor of 0.75 from 35 m
        // on.
        aim.LocalScale = new(MathF.Max(SCALE_VALUE_MIN, SCALE_VALUE_MAX - distance * SCALE_UNIT));
        aim.Position = WorldUI.Project(target.Position, out var place)
            ? place + new Vector3(0, GetTargetPickSizeY_FromEntityHeight(entityId, distance), 0)
            : TEMP_SPAWN_POS;
    }

    /// <summary>
    /// Lifts the brackets by half the scaled pick height, less a little for distance. A PickSizeY
    /// of 20 at scale 1 and 10 m gives 0.15 + (1 - 0.05) = 1.1. Without a table row there is no
    /// lift.
    /// </summary>
    public static float GetTargetPickSizeY_FromEntityHeight(int entityId, float distance) =>
        GExcelTableMgr.EntityTable.TryGetData(entityId) is { } row
            ? POSITION_ENTITY_OFFSET_Y
                + (row.PickSizeY * row.DrawScale * 0.5f * POSITION_DIVIDE_UNIT - POSITION_DIVIDE_UNIT * SCALE_UNIT * distance)
            : 0;

    public void SetTouchTarget_color(bool canAttack)
    {
        foreach (var sprite in new[] { guide_left, arrow_left, guide_right, arrow_right })
            sprite.Color = canAttack ? COLOR_RED : COLOR_WHITE;
    }
}
