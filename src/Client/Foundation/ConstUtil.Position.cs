namespace Vandor.Client;

/// <summary>Converts world positions between packets, the scene and the navigation mesh. Distances ignore the height.</summary>
public static partial class ConstUtil
{
    public const float FIELD_MIN_F = -5,
        FIELD_MAX_F = 600;
    public const float NAV_GOAL_CLOSE_SQR = 0.01f,
        NAV_GOAL_ROUGH_SQR = 0.25f,
        FLOAT_MIN_VALUE = 0.0001f;
    public const int LAYER_NAVMESH_WALKABLE = 1;
    public const float FORCE_SYNC_POS_DISTANCE = 20;

    const float SampleRange = 256;

    public static Vector3 Convert_CoordinateInfo(COORDINATE_INFO posInfo)
    {
        if (posInfo == null)
            return default;
        var pos = new Vector3(posInfo.x, posInfo.y, posInfo.z);
        CheckOrGetValidWorldPos(ref pos);
        return pos;
    }

    /// <summary>Position of an entity that exists already. If the packet holds no valid one, the entity stays where it is.</summary>
    public static Vector3 Convert_CoordinateInfo(COORDINATE_INFO posInfo, BaseEntity entity) =>
        posInfo == null || IsPos_NanOrInfinity(new(posInfo.x, posInfo.y, posInfo.z)) ? entity.Pos : Convert_CoordinateInfo(posInfo);

    public static COORDINATE_INFO Convert_CoordinateInfo(Vector3 pos) =>
        new()
        {
            x = pos.X,
            y = pos.Y,
            z = pos.Z,
        };

    public static void CheckOrGetValidWorldPos(ref Vector3 pos)
    {
        if (IsPos_NanOrInfinity(pos))
            pos = default;
        if (!Inside(pos.X) || !Inside(pos.Y) || !Inside(pos.Z))
            pos = Vector3.Clamp(pos, default, new(FIELD_MAX_F));
        static bool Inside(float value) => value >= FIELD_MIN_F && value < FIELD_MAX_F;
    }

    public static void CheckOrGetValidNormalizeVector3(ref Vector3 dir)
    {
        if (Math.Abs(dir.Y) > 10)
            dir = Vector3.Normalize(dir with { Y = 0 });
    }

    public static bool IsPos_NanOrInfinity(Vector3 pos) => !float.IsFinite(pos.X) || !float.IsFinite(pos.Y) || !float.IsFinite(pos.Z);

    /// <summary>Nearest walkable point; the position itself if there is none near it.</summary>
    public static Vector3 GetNavPos(Vector3 pos)
    {
        CheckOrGetValidWorldPos(ref pos);
        return Navigation.Nearest(pos, SampleRange, out var found) ? found : pos;
    }

    /// <summary>Moves the destination in front of a wall or a monster that blocks the way. If it can't be reached at all, it becomes the
    /// current position.</summary>
    public static void GetMoveSyncGoalPos(Vector3 posCur, ref Vector3 posTo)
    {
        if (GetDistanceNoYSqr(posCur, posTo) <= FLOAT_MIN_VALUE)
            return;
        if (Navigation.Ray(posCur, posTo, out var edge))
            posTo = edge;
        var way = (posTo - posCur) with { Y = 0 };
        List<RayHit> hits = [];
        if (way.LengthSquared() > FLOAT_MIN_VALUE)
            Physics.RaycastAll(new Ray(posCur, Vector3.Normalize(way)), hits, way.Length(), GLayers.Mask_Mob);
        // A dead monster lies there for some seconds, and stops nobody.
        hits.RemoveAll(static hit => hit.Collider.Owner.Get<BaseEntity>().Is(out var fallen) && fallen.IsDead());
        if (hits.Count > 0)
            posTo = hits[0].Point;
        posTo = GetNavPos(posTo);
        if (IsPos_NanOrInfinity(posTo) || Vector3.Distance(posCur, posTo) >= 100)
            posTo = posCur;
    }

    public static float GetDistanceNoYSqr(Vector3 v) => v.X * v.X + v.Z * v.Z;

    public static float GetDistanceNoYSqr(Vector3 v1, Vector3 v2) => GetDistanceNoYSqr(v2 - v1);

    public static float GetDistanceNoY(Vector3 v) => MathF.Sqrt(GetDistanceNoYSqr(v));

    public static float GetDistanceNoY(Vector3 v1, Vector3 v2) => GetDistanceNoY(v2 - v1);

    public static bool IsInnerDistance(Vector3 v1, Vector3 v2, float f) => GetDistanceNoYSqr(v1, v2) <= f * f;

    public static bool IsReachGoal_Close(Vector3 vCur, Vector3 vGoal) => GetDistanceNoYSqr(vCur, vGoal) <= NAV_GOAL_CLOSE_SQR;

    public static bool IsReachGoal_Rough(Vector3 vCur, Vector3 vGoal) => GetDistanceNoYSqr(vCur, vGoal) <= NAV_GOAL_ROUGH_SQR;

    public static float GetRotationY(Vector3 vDir) => GUtilCore.GetWorldDegree_ByPos(vDir);
}
