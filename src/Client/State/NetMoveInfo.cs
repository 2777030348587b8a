#nullable enable
namespace Vandor.Client;

/// <summary>Where the server wants an entity to walk.</summary>
public sealed class NetMoveInfo
{
    public Vector3 mGoalPos { get; private set; }

    /// <summary>Whom it follows there; 0 for nobody.</summary>
    public long mTraceId { get; private set; }

    /// <summary>The server knows no heights, so its goals are put on the ground.</summary>
    public void SetGoalPos(Vector3 posTo, long traceId) => (mGoalPos, mTraceId) = (GetNavPos(posTo), traceId);

    public void SetGoalPos(Vector3 posTo) => (mGoalPos, mTraceId) = (posTo, 0);

    public void Clear() => mTraceId = 0;

    public void Clear(Vector3 pos) => (mGoalPos, mTraceId) = (pos, 0);
}
