namespace Vandor.Client;

/// <summary>Triangle of a level's mesh, in world coordinates. Triangles of the same object count as equal.</summary>
public sealed class Triangle : Equatable<Triangle>
{
    readonly int mHashCode;

    public Vector3 pt0 { get; }
    public Vector3 pt1 { get; }
    public Vector3 pt2 { get; }
    public Vector3 normal { get; }
    public Transform MyTransform { get; }

    public Triangle(Vector3 pt0, Vector3 pt1, Vector3 pt2, Transform trans)
    {
        (MyTransform, mHashCode) = (trans, HashCodeUtils.HashObject(HashCodeUtils.Base, trans));
        (this.pt0, this.pt1, this.pt2) = (trans.LocalToWorld(pt0), trans.LocalToWorld(pt1), trans.LocalToWorld(pt2));
        normal = Maths.Unit(Vector3.Cross(this.pt0 - this.pt1, this.pt0 - this.pt2));
    }

    public override int GetHashCode() => mHashCode;
}

/// <summary>Dictionary key that finds objects by the name of their transform.</summary>
public sealed class TransformKey : Equatable<TransformKey>
{
    int? mHashCode;
    public Transform MyTransform { get; set; }

    public override int GetHashCode() => mHashCode ??= HashCodeUtils.HashObject(HashCodeUtils.Base, MyTransform.Name);
}
