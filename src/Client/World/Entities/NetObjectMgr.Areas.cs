/*
 * Answers positional questions for skills. The rectangle and arc searches gather candidates with
 * the circle search, which filters the manager's entity list, then bring each candidate into the
 * shape's own frame and drop those that miss it. Safety volumes are separate state:
 * BuildCollisionSafetyVolume has to fill them before IsInSafetyZone can find any, and the shape
 * searches don't consult them. Sorting hits and computing a skill's move are static and use
 * neither list.
 */
namespace Vandor.Client;

// Searches for the entities in a skill's area, and the position to which a skill moves its caster.
public sealed partial class NetObjectMgr
{
    const float StopShort = 2;

    readonly List<CollisionSafetyVolume> mSafetyVolumeList = [];

    /// <summary>Volume in which nobody can be attacked.</summary>
    public sealed class CollisionSafetyVolume
    {
        readonly Vector3 mMidPos;
        /// <summary>
        /// Squared radius of a ball. For a box it is the squared diagonal between its bounds, a
        /// coarse first test: bounds 6 and 8 apart on two axes give 100.
        /// </summary>
        readonly float mRadiusSqr;
        readonly bool _isBall;
        /// <summary>
        /// Takes a world position into the box's own space, where the box is a cube of side 1
        /// around the origin.
        /// </summary>
        readonly Matrix4x4 mWorldInverse;

        public CollisionSafetyVolume(TData_DisposeSafetyVolume row)
        {
            (mMidPos, mRadiusSqr) = (
                row.Position,
                row.SafetyRadius > 0 ? row.SafetyRadius * row.SafetyRadius : Vector3.DistanceSquared(row.BoundsMin, row.BoundsMax)
            );
            _isBall = row.SafetyRadius > 0;
            // A unit quaternion has a squared length of 1, so one below 0.5, such as all zeros, is
            // taken as no rotation.
            var turn = row.Rotation.LengthSquared() < 0.5f ? Quaternion.Identity : row.Rotation;
            // The leftmost matrix applies first: scale, turn, then move. Another order would skew
            // or misplace the box.
            Matrix4x4.Invert(
                Matrix4x4.CreateScale(row.Scale) * Matrix4x4.CreateFromQuaternion(turn) * Matrix4x4.CreateTranslation(row.Position),
                out mWorldInverse
            );
        }

        /// <summary>
        /// The distance test is the whole test for a ball. For a box it only spares distant
        /// positions the matrix transform.
        /// </summary>
        public bool IsInVolume(Vector3 pos) =>
            Vector3.DistanceSquared(pos, mMidPos) <= mRadiusSqr
            && (_isBall || Vector3.Abs(Vector3.Transform(pos, mWorldInverse)) is { X: <= 0.5f, Y: <= 0.5f, Z: <= 0.5f });
    }

    /// <summary>
    /// Replaces the volumes of an earlier call. Null rows leave none, so no position counts as
    /// safe.
    /// </summary>
    public void BuildCollisionSafetyVolume(IEnumerable<TData_DisposeSafetyVolume> rows)
    {
        mSafetyVolumeList.Clear();
        foreach (var row in rows ?? [])
            if (row.IsSafety)
                mSafetyVolumeList.Add(new(row));
    }

    public bool IsInSafetyZone(Vector3 pos) => mSafetyVolumeList.Exists(volume => volume.IsInVolume(pos));

    // ---- Shapes

    public List<BaseEntity> GetCollisionEntities_ByCircle(BaseEntity baseEntity, Vector3 pos, float radius, int collisionFlag)
    {
        // Null means no caster or no entities at all; an empty list means that nothing matched.
        // Callers have to expect both.
        if (baseEntity == null || mObjectsCaching.Count == 0)
            return null;
        var found = new List<BaseEntity>();
        // One shared flag bit is enough. The entity's hit radius widens the circle: with radius 5
        // and hit radius 1, its center may be about 6 away.
        foreach (var entity in mObjectsCaching)
            if (
                entity != null
                && (collisionFlag & entity.mEntityCollisionFlag) != 0
                && entity != baseEntity
                && entity.ActiveAndEnabled
                && entity.IsAlive()
                && IsInnerDistance(entity.Pos, pos, entity._hitRadius + radius)
            )
                found.Add(entity);
        return found;
    }

    public List<BaseEntity> GetCollisionEntities_ByCircle(
        BaseEntity baseEntity,
        int collisionFlag,
        float fLimitDistance,
        Vector3 pos,
        Vector3 offsetPos,
        float offsetAngle,
        bool isBot
    ) =>
        baseEntity == null
            ? null
            : GetCollisionEntities_ByCircle(
                baseEntity,
                Frame(baseEntity, pos, offsetPos, 0, fLimitDistance, isBot).Translation,
                fLimitDistance,
                collisionFlag
            );

    public List<BaseEntity> GetCollisionEntities_ByRectangle(
        BaseEntity baseEntity,
        int collisionFlag,
        float height2,
        float width2,
        Vector3 pos,
        Vector3 offsetPos,
        float offsetAngle,
        bool isBot
    )
    {
        if (baseEntity == null)
            return null;
        var frame = Frame(baseEntity, pos, offsetPos, offsetAngle, height2, isBot);
        // The circle reaches the corners, so it loses no candidate before the exact test: 4 and 3
        // give a radius of 5.
        var found = GetCollisionEntities_ByCircle(
            baseEntity,
            frame.Translation,
            MathF.Sqrt(height2 * height2 + width2 * width2),
            collisionFlag
        );
        // In the frame's own space the rectangle needs no turning, and setting Y to 0 makes the
        // test flat.
        Matrix4x4.Invert(frame, out var back);
        found?.RemoveAll(entity =>
            !ConstLine.IsCollision_Circle_Rect(Vector3.Transform(entity.Pos, back) with { Y = 0 }, entity._hitRadius, width2, height2)
        );
        return found;
    }

    public List<BaseEntity> GetCollisionEntities_ByArc(
        BaseEntity baseEntity,
        int collisionFlag,
        float fLimitDistance,
        float arcDegree,
        Vector3 pos,
        Vector3 offsetPos,
        float offsetAngle,
        bool isBot
    )
    {
        if (baseEntity == null)
            return null;
        var frame = Frame(baseEntity, pos, offsetPos, offsetAngle, fLimitDistance, isBot);
        // The arc has the same radius as this circle, so the test below only has to narrow the
        // candidates by angle.
        var found = GetCollisionEntities_ByCircle(baseEntity, frame.Translation, fLimitDistance, collisionFlag);
        Matrix4x4.Invert(frame, out var back);
        found?.RemoveAll(entity =>
            !ConstLine.IsCollision_Circle_Arc(
                Vector3.Transform(entity.Pos, back) with
                {
                    Y = 0,
                },
                entity._hitRadius,
                fLimitDistance,
                arcDegree
            )
        );
        return found;
    }

    static Matrix4x4 Frame(BaseEntity caster, Vector3 pos, Vector3 offsetPos, float offsetAngle, float reach, bool isBot) =>
        GameUtilCore.CalcCollisionMatrix(pos with { Y = 0 }, caster.RotationAngle, offsetPos, offsetAngle, reach, isBot);

    /// <summary>Sorts the entities by distance if there are more than the skill can hit. The list isn't cut here.</summary>
    public static List<BaseEntity> SortHitEntityByCount(List<BaseEntity> lstHitEntity, int maxCount)
    {
        // A short list comes back as the same object, a longer one as a new list, sorted from the
        // current player's position, whoever the caster is.
        if (lstHitEntity == null || lstHitEntity.Count <= maxCount)
            return lstHitEntity;
        var me = GetCurrentPlayerPos();
        return [.. lstHitEntity.OrderBy(entity => Vector3.DistanceSquared(entity.Pos, me))];
    }

    /// <summary>Position to which a skill moves its caster.</summary>
    public static Vector3 GetSkillMovePos(TData_SkillActiveMotion motionData, BaseEntity targetEntity, Vector3 curPos, Vector3 vForward)
    {
        CheckOrGetValidNormalizeVector3(ref vForward);
        if (motionData == null || motionData.MotionMoveType == (int)eMotionMoveType.None)
            return curPos;
        var goal = curPos;
        if (motionData.MotionMoveType == (int)eMotionMoveType.Target && targetEntity != null)
        {
            var way = targetEntity.Pos - curPos;
            var length = Math.Min(way.Length(), motionData.MoveParameter);
            // The caster stops short of the target's edge: at distance 10, with a move parameter
            // of 15 and a hit radius of 1, he moves 10 - (1 + 2) = 7. At zero distance this check
            // also avoids normalizing a zero vector.
            if (length > targetEntity._hitRadius)
                goal += Vector3.Normalize(way) * (length - (targetEntity._hitRadius + StopShort));
        }
        else if (motionData.MotionMoveType is (int)eMotionMoveType.Target or (int)eMotionMoveType.Fixed && vForward != default)
            goal += Vector3.Normalize(vForward) * motionData.MoveParameter;
        GetMoveSyncGoalPos(curPos, ref goal);
        return goal;
    }
}
