namespace Vandor.Client;

/// <summary>Position of the camera and the point that it looks at, both relative to the followed entity.</summary>
public record struct PivotParam(Vector3 pos, Vector3 at);

/// <summary>View of the camera between a near and a far position; the zoom rate tells how far.</summary>
public sealed class PivotInfo(Vector3 nearPos, Vector3 nearRot, Vector3 farPos, Vector3 farRot, float zoomRate)
{
    readonly Vector3 mNearAt = AtOf(nearPos, nearRot),
        mFarAt = AtOf(farPos, farRot);

    /// <summary>0 is near, 1 is far.</summary>
    public float _zoomRate { get; private set; } = zoomRate;

    public void SetZoomRate(float rate) => _zoomRate = rate;

    static float Tan(float degrees) => MathF.Tan(degrees * Maths.DegToRad);

    static Vector3 AtOf(Vector3 pos, Vector3 rot) => new(0, pos.Y - Tan(rot.X) * MathF.Abs(pos.Z), 0);

    public PivotParam GetPivot(Vector3 inputRot, Vector3 head) => Pivot(Maths.Lerp(nearRot, farRot, _zoomRate) + inputRot, head);

    /// <summary>Uses only the given angles, without those of the view.</summary>
    public PivotParam GetPivotFly(Vector3 inputRot, Vector3 head) => Pivot(inputRot, head);

    PivotParam Pivot(Vector3 angles, Vector3 head)
    {
        var offset = Maths.Lerp(nearPos, farPos, _zoomRate);
        var away = Vector3.Distance(Maths.Lerp(mNearAt, mFarAt, _zoomRate), offset);
        var turn = Maths.Euler(angles);
        var place = Vector3.Transform(offset, turn);
        // The point that the camera looks at is always straight above the followed entity.
        var ahead = place + Vector3.Transform(Vector3.UnitZ, turn) * away;
        return new(place + head, new Vector3(0, ahead.Y + new Vector2(ahead.X, ahead.Z).Length() * Tan(angles.X), 0) + head);
    }
}

/// <summary>Tilt of the automatic view: it looks up when my hero climbs and down when he descends.</summary>
public sealed class AutoRotX
{
    const float Slowest = 3,
        Slope = 0.5f,
        Longest = 2,
        Turn = 10;

    float mClimbTime;
    Vector3 mPosOld;

    public float mRotXValue { get; private set; }

    public void Clear() => (mClimbTime, mRotXValue, mPosOld) = (0, 0, default);

    public void UpdateRotX(Vector3 posNew)
    {
        var t = Clock.Delta;
        if (Vector3.Distance(mPosOld, posNew) < Slowest * t)
            return;
        var climb = posNew.Y - mPosOld.Y;
        mPosOld = posNew;
        if (climb > Slope * t)
            mClimbTime += t;
        else if (climb < -Slope * t || mClimbTime > t)
            mClimbTime -= t;
        else if (mClimbTime < -t)
            mClimbTime += t;
        mClimbTime = Math.Clamp(mClimbTime, -Longest, Longest);
        var turn = Turn * t;
        mRotXValue = mClimbTime switch
        {
            > 1 => mRotXValue - turn,
            < -1 => mRotXValue + turn,
            _ => Maths.MoveTowards(mRotXValue, 0, turn),
        };
        mRotXValue = Math.Clamp(mRotXValue, CameraConfig._autoRotationMinAngle, CameraConfig._autoRotationMaxAngle);
    }
}
