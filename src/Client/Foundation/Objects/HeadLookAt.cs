namespace Vandor.Client;

/// <summary>Turns bones of a model toward a target while the target is within a cone in front of the model.</summary>
public sealed class HeadLookAt : Component
{
    /// <summary>Bone to turn, with three helper objects: the pivot at the bone's position, the bone's rest rotation, and the target's
    /// position.</summary>
    public sealed class RotBone : ICopied
    {
        public Transform Bone;
        public float LookSpeed = 5,
            LimitAngle = 45;
        public SceneObject DumA,
            DumB,
            DumC;
        public bool ActivateTarget;

        public object Copy(Func<EngineObject, EngineObject> remap) =>
            new RotBone
            {
                Bone = Bone == null ? null : (Transform)remap(Bone),
                LookSpeed = LookSpeed,
                LimitAngle = LimitAngle,
            };
    }

    public Transform m_Target;
    public float m_LimitAngle = 45;
    public List<RotBone> m_RotationBone = [];

    protected override void OnEnabled()
    {
        foreach (var entry in m_RotationBone)
            if (entry.Bone != null)
                Prepare(entry);
    }

    // Takes the model's own forward direction, however it is rotated in the level.
    void Prepare(RotBone entry)
    {
        var (bone, root) = (entry.Bone, Transform);
        if (entry.DumA == null)
            entry.DumA = new SceneObject("DummyA for" + bone.Name);
        if (entry.DumB == null)
            entry.DumB = new SceneObject("DummyB for" + bone.Name);
        if (entry.DumC == null)
            entry.DumC = new SceneObject("DummyC for" + bone.Name);
        var (rest, pivot) = (entry.DumA.Transform, entry.DumB.Transform);
        pivot.Position = bone.Position;
        pivot.Rotation = root.Rotation;
        pivot.SetParent(root, keepWorld: true);
        entry.DumC.Transform.SetParent(root, keepWorld: true);
        rest.Position = bone.Position;
        rest.SetParent(pivot, keepWorld: true);
        rest.Rotation = bone.Rotation;
        entry.ActivateTarget = true;
    }

    // In OnLateUpdate, because the animation has to set the pose first.
    protected override void OnLateUpdate()
    {
        if (m_Target == null)
            return;
        var sees = Maths.Angle(m_Target.Position - Transform.Position, Transform.Forward) < m_LimitAngle;
        foreach (var entry in m_RotationBone)
        {
            if (entry.Bone == null || entry.DumB == null)
                continue;
            var (pivot, mark) = (entry.DumB.Transform, entry.DumC.Transform);
            pivot.Position = entry.Bone.Position;
            mark.Position = m_Target.Position;
            if (entry.ActivateTarget)
                entry.Bone.Rotation = entry.DumA.Transform.Rotation;
            var aim = entry.ActivateTarget && sees ? Maths.LookRotation(mark.LocalPosition - pivot.LocalPosition) : Quaternion.Identity;
            pivot.LocalRotation = Maths.Slerp(pivot.LocalRotation, aim, Clock.Delta * entry.LookSpeed);
            if (!entry.ActivateTarget)
                continue;
            var (turn, limit) = (pivot.LocalEuler, entry.LimitAngle);
            pivot.LocalEuler = new(ClampAngle(turn.X, -limit, limit), ClampAngle(turn.Y, -limit, limit), ClampAngle(turn.Z, -limit, limit));
        }
    }

    /// <summary>Limits an angle from 0 to 360 to a range that may include negative angles.</summary>
    public static float ClampAngle(float angle, float min, float max)
    {
        Reduce(ref angle, ref min, ref max);
        angle = MathF.Min(MathF.Max(angle, min), max);
        return angle < 0 ? angle + 360 : angle;
    }

    public static bool IsMinMax(float angle, float min, float max)
    {
        Reduce(ref angle, ref min, ref max);
        return angle <= min || angle >= max;
    }

    static void Reduce(ref float angle, ref float min, ref float max)
    {
        if (angle is >= 90 and <= 270)
            return;
        if (angle > 180)
            angle -= 360;
        if (min > 180)
            min -= 360;
        if (max > 180)
            max -= 360;
    }
}
