/*
 * Passes position, rotation and scale through to the component's transform, in world or local
 * terms. Subclasses can override the virtual members; the setters for a single angle or a uniform
 * scale go through them and so follow an override.
 */
namespace Vandor.Client;

/// <summary>Base of components on placed objects: models, controllers and projectiles.</summary>
public class GameBehaviour : Component
{
    public Transform MyTransform => Transform;

    public virtual Vector3 Pos => Transform.Position;

    public virtual void SetEntityPos(Vector3 pos)
    {
        // A position with NaN or infinity is only logged, and the object stays where it was.
        if (Maths.IsFinite(pos))
            Transform.Position = pos;
        else
            GLog.TestLog($"잘못된 포지션: pos({pos}) name({Owner.Name})");
    }

    public virtual Vector3 LocalPos
    {
        get => Transform.LocalPosition;
        set => Transform.LocalPosition = value;
    }
    public virtual Quaternion Rotation
    {
        get => Transform.Rotation;
        set => Transform.Rotation = value;
    }
    /// <summary>
    /// Reads the transform directly, so overriding EulerAngles doesn't change it.
    /// </summary>
    public virtual float RotationAngle => Transform.Euler.Y;

    /// <summary>
    /// Keeps X and Z: (10, 20, 0) with y 90 becomes (10, 90, 0).
    /// </summary>
    public void SetRotationAngle(float y) => EulerAngles = EulerAngles with { Y = y };

    public virtual Quaternion LocalRotation
    {
        get => Transform.LocalRotation;
        set => Transform.LocalRotation = value;
    }
    public virtual Vector3 EulerAngles
    {
        get => Transform.Euler;
        set => Transform.Euler = value;
    }

    public virtual void SetScale(Vector3 scale) => Transform.LocalScale = scale;

    public void SetDrawScale(float drawScale) => SetScale(new Vector3(drawScale));

    /// <summary>Scale in the world. Differs from the value that was set if a parent is scaled.</summary>
    public virtual Vector3 Scale => Transform.Scale;
    public virtual Vector3 Forward => Transform.Forward;
}
