#nullable enable
namespace Vandor.Client;

/// <summary>Movement of an entity as sent by the server.</summary>
public sealed class NetMoveInfo
{
    public Vector3 mGoalPos { get; private set; }

    /// <summary>Object id of the entity to follow, or 0.</summary>
    public long mTraceId { get; private set; }

    /// <summary>Sets the goal. Its height is taken from the ground, because the server knows no heights.</summary>
    public void SetGoalPos(Vector3 posTo, long traceId) => (mGoalPos, mTraceId) = (GetNavPos(posTo), traceId);

    public void SetGoalPos(Vector3 posTo) => (mGoalPos, mTraceId) = (posTo, 0);

    public void Clear() => mTraceId = 0;

    public void Clear(Vector3 pos) => (mGoalPos, mTraceId) = (pos, 0);
}
