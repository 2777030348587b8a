using System.Numerics;
using System.Runtime.InteropServices;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Samples the bones' matrices in each frame of some clips into a texture, for crowds that are posed by a shader. A row of the
/// texture is a frame; each bone takes three pixels.</summary>
sealed class GPUSkinningSampler(Skeleton skeleton)
{
    /// <summary>The shader reads only two bones for each vertex, because these reads are most of its cost.</summary>
    const int BonesPerVertex = 2,
        PixelsPerBone = 3;

    /// <summary>The bones that the shader poses. Those of faces are left out: in a crowd faces are too small.</summary>
    readonly string[] _bones = [.. skeleton.Bones.Select(bone => bone.Name).Where(bone => !skeleton.Features.Contains(bone))];
    readonly List<(AnimationClip Clip, bool Loops, (int Frame, int Id)[] Events)> _clips = [];

    /// <param name="events">Events of the clip: their time from 0 to 1, and their id.</param>
    public GPUSkinningSampler Add(AnimationClip clip, bool loops, params (float At, int Id)[] events)
    {
        _clips.Add((clip, loops, [.. events.Select(one => ((int)(one.At * FramesOf(clip)), one.Id))]));
        return this;
    }

    static int FramesOf(AnimationClip clip) => (int)(clip.Length * AnimationClip.Rate);

    /// <param name="exposed">Bones to which objects can be attached.</param>
    public void Save(BundleWriter bundle, string name, params string[] exposed)
    {
        var (width, height) = (_bones.Length * PixelsPerBone, _clips.Sum(clip => FramesOf(clip.Clip)));
        var numbers = new List<Half>(width * height * 4);
        bundle.Add(
            "skeleton",
            name,
            writer =>
            {
                writer.Write(name);
                writer.Write(0);
                Write(writer, new Vector3(0, 1, 0));
                Write(writer, new Vector3(1, 1.2f, 1));
                writer.Write(width);
                writer.Write(height);
                writer.Write(_bones.Length);
                foreach (var bone in _bones)
                {
                    var (_, parent, place) = skeleton.Bones[skeleton.Number(bone)];
                    writer.Write(bone);
                    writer.Write(bone);
                    writer.Write(exposed.Contains(bone));
                    writer.Write(Array.IndexOf(_bones, parent));
                    Write(writer, Matrix4x4.CreateTranslation(-place));
                }
                writer.Write(_clips.Count);
                foreach (var (clip, loops, events) in _clips)
                {
                    writer.Write(clip.Name);
                    writer.Write(clip.Length);
                    writer.Write(AnimationClip.Rate);
                    writer.Write((byte)(loops ? 1 : 0));
                    writer.Write(numbers.Count / 4);
                    // No root motion, since spectators stay where they are. Looping clips start at different times, so that neighbours
                    // don't move alike.
                    writer.Write(false);
                    writer.Write(loops);
                    writer.Write(events.Length);
                    foreach (var (frame, id) in events)
                    {
                        writer.Write(frame);
                        writer.Write(id);
                    }
                    for (var frame = 0; frame < FramesOf(clip); frame++)
                        foreach (var bone in PosesAt(clip, frame))
                            for (var column = 0; column < PixelsPerBone; column++)
                            for (var row = 0; row < 4; row++)
                                numbers.Add((Half)bone[row, column]);
                }
            }
        );
        bundle.Add("bytes", name, MemoryMarshal.AsBytes(CollectionsMarshal.AsSpan(numbers)).ToArray());
    }

    static void Write<T>(BinaryWriter writer, T value)
        where T : unmanaged => writer.Write(MemoryMarshal.AsBytes(new ReadOnlySpan<T>(in value)));

    /// <summary>For each bone, the matrix from a point's rest position to its position in a frame.</summary>
    IEnumerable<Matrix4x4> PosesAt(AnimationClip clip, int frame)
    {
        static T At<T>(T[] track, int frame, T otherwise) => track.Length == 0 ? otherwise : track[Math.Min(frame, track.Length - 1)];
        var places = new Dictionary<string, Matrix4x4> { [""] = Matrix4x4.Identity };
        foreach (var name in _bones)
        {
            var (number, track) = (skeleton.Number(name), Array.IndexOf(clip.Bones, name));
            var (_, parent, rest) = skeleton.Bones[number];
            places[name] =
                Matrix4x4.CreateScale(At(clip.Scales[track], frame, Vector3.One))
                * Matrix4x4.CreateFromQuaternion(At(clip.Rotations[track], frame, Quaternion.Identity))
                * Matrix4x4.CreateTranslation(At(clip.Positions[track], frame, skeleton.Local(number)))
                * places[parent];
            yield return Matrix4x4.CreateTranslation(-rest) * places[name];
        }
    }

    // ---- Meshes

    record struct BoneWeightSortData(int index, float weight) : IComparable<BoneWeightSortData>
    {
        /// <summary>Sorts the largest weight first.</summary>
        public readonly int CompareTo(BoneWeightSortData other) => other.weight.CompareTo(weight);
    }

    /// <summary>Saves a body's levels of detail as separate meshes, and the file that lists them.</summary>
    /// <param name="distances">The distance from which each level after the first is shown.</param>
    public void Save(BundleWriter bundle, string bundleName, Mesh body, params ReadOnlySpan<float> distances)
    {
        var text = new System.Text.StringBuilder("radius 1.3\n");
        for (var form = 0; form < body.Coarse.Length; form++)
        {
            var (name, coarse) = ($"{body.Name}_{form}", body.Coarse[form]);
            var count = coarse.Vertices;
            var (indices, weights) = (new byte[count * 4], new Vector4[count]);
            for (var i = 0; i < count; i++)
                Rebind(body, i, indices.AsSpan(i * 4, 4), ref weights[i]);
            Models.Add(
                bundle,
                new Mesh
                {
                    Name = name,
                    Positions = body.Positions[..count],
                    Normals = body.Normals[..count],
                    Colors = body.Colors[..count],
                    TexturePlaces = body.TexturePlaces[..count],
                    Triangles = coarse.Triangles,
                    BoneIndices = indices,
                    BoneWeights = weights,
                    BoneNames = _bones,
                    BindPoses = [.. _bones.Select(bone => Matrix4x4.CreateTranslation(-skeleton.Place(bone)))],
                }
            );
            text.Append(
                System.Globalization.CultureInfo.InvariantCulture,
                $"{(form == 0 ? "mesh" : $"lod {distances[form - 1]}")} {bundleName}|{name}\n"
            );
        }
        bundle.Add("figure", body.Name, text.ToString());
    }

    /// <summary>Moves the weights of a face's bones to the bone that carries them, and keeps only the largest weights.</summary>
    void Rebind(Mesh body, int vertex, Span<byte> indices, ref Vector4 weights)
    {
        var pulls = new List<BoneWeightSortData>();
        for (var i = 0; i < 4; i++)
        {
            var name = body.BoneNames[body.BoneIndices[vertex * 4 + i]];
            while (skeleton.Features.Contains(name))
                name = skeleton.Bones[skeleton.Number(name)].Parent;
            var bone = Array.IndexOf(_bones, name);
            var known = pulls.FindIndex(pull => pull.index == bone);
            if (known < 0)
                pulls.Add(new(bone, body.BoneWeights[vertex][i]));
            else
                pulls[known] = new(bone, pulls[known].weight + body.BoneWeights[vertex][i]);
        }
        pulls.Sort();
        var sum = pulls.Take(BonesPerVertex).Sum(pull => pull.weight);
        for (var i = 0; i < Math.Min(BonesPerVertex, pulls.Count); i++)
            (indices[i], weights[i]) = ((byte)pulls[i].index, pulls[i].weight / sum);
    }
}
