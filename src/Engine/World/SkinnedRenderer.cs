using System.Numerics;

namespace Vandor.Engine;

/// <summary>Component that draws a mesh deformed by the bones of a skeleton. The vertices are computed here; the window only uploads
/// them.</summary>
public sealed class SkinnedRenderer : MeshRenderer
{
    /// <summary>The bones, in the order of the mesh's bone names.</summary>
    public Transform?[] Bones = [];
    public Transform? RootBone;
    Matrix4x4[] _matrices = [];
    internal int PosedFrame { get; private set; } = -1;
    internal int PosedCount { get; private set; }

    /// <summary>Vertices and normals in world space, as computed by the last <see cref="Pose"/>.</summary>
    public Vector3[] PosedPositions { get; private set; } = [];
    public Vector3[] PosedNormals { get; private set; } = [];

    protected internal override void OnEnabled()
    {
        base.OnEnabled();
        if (Bones.Length == 0 && Mesh is not null)
            Bind(RootBone == null ? Transform.Parent ?? Transform : RootBone);
    }

    /// <summary>Finds the mesh's bones by name below the skeleton's root.</summary>
    public void Bind(Transform skeleton)
    {
        RootBone = skeleton;
        Bones = Mesh is null ? [] : [.. Mesh.BoneNames.Select(name => skeleton.FindDeep(name))];
    }

    public override Bounds WorldBounds
    {
        get
        {
            var center = RootBone == null ? Transform.Position : RootBone.Position;
            // A generous size in all directions: the head is far from the root, and a fallen figure lies on the ground.
            var reach = Mesh is null ? 1 : Mesh.Bounds.Center.Length() + Mesh.Bounds.Extents.Length();
            return new Bounds(center, new Vector3(reach * MathF.Max(0.01f, Transform.Scale.Y)));
        }
    }

    /// <summary>Computes the vertices of one of the mesh's forms (0 is the finest), at most once a frame unless more vertices are needed.
    /// Returns whether it computed any.</summary>
    public bool Pose(int form = 0)
    {
        if (Mesh is not { IsSkinned: true } mesh)
            return false;
        var count = mesh.VerticesOf(form);
        var known = PosedFrame == Clock.Frame ? PosedCount : 0;
        if (known >= count)
            return false;
        (PosedFrame, PosedCount) = (Clock.Frame, count);
        if (PosedPositions.Length != mesh.Positions.Length)
            (PosedPositions, PosedNormals) = (new Vector3[mesh.Positions.Length], new Vector3[mesh.Positions.Length]);
        if (_matrices.Length != mesh.BindPoses.Length)
            _matrices = new Matrix4x4[mesh.BindPoses.Length];
        for (var i = 0; i < _matrices.Length; i++)
            _matrices[i] = mesh.BindPoses[i] * (i < Bones.Length && Bones[i] is { Destroyed: false } bone ? bone.World : Transform.World);
        var (positions, normals, indices, weights) = (mesh.Positions, mesh.Normals, mesh.BoneIndices, mesh.BoneWeights);
        for (var i = known; i < count; i++)
        {
            var weight = weights[i];
            Matrix4x4 m;
            if (weight.X >= 0.999f)
                m = _matrices[indices[i * 4]];
            else
            {
                m = _matrices[indices[i * 4]] * weight.X + _matrices[indices[i * 4 + 1]] * weight.Y;
                if (weight.Z > 0)
                    m += _matrices[indices[i * 4 + 2]] * weight.Z;
                if (weight.W > 0)
                    m += _matrices[indices[i * 4 + 3]] * weight.W;
            }
            PosedPositions[i] = Vector3.Transform(positions[i], m);
            PosedNormals[i] = Vector3.TransformNormal(normals[i], m);
        }
        return true;
    }
}
