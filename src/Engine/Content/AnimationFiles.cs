/*
 * Converts animation sets to and from a plain sequence of binary fields. Nothing in the stream
 * labels a field, so each reader has to consume the values in exactly the order in which its
 * writer emits them. WriteSet and ReadSet handle a whole set and hand each clip to WriteClip and
 * ReadClip, whose tracks pass through the generic Write and Read. Clips precede layers because
 * states refer to them by index. Counts are checked before arrays are allocated, and a bad one
 * throws InvalidDataException.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using System.Text;

namespace Vandor.Engine;

/// <summary>Reader and writer for the binary form of animation sets. A rotation is stored as four 16-bit numbers.</summary>
public static class AnimationFiles
{
    /// <summary>
    /// Limits both a clip's frame count and the number of elements in one stored track. Rotations
    /// take four elements each, so a rotation track can hold at most 5,000 of them.
    /// </summary>
    const int MostFrames = 20_000;

    /// <summary>
    /// The prefix counts elements, not bytes, and the raw memory of the values follows. The field
    /// layout of T is therefore part of the format. An empty array is stored as just a zero.
    /// </summary>
    static void Write<T>(BinaryWriter writer, T[] values)
        where T : unmanaged
    {
        writer.Write(values.Length);
        writer.Write(MemoryMarshal.AsBytes(values.AsSpan()));
    }

    static T[] Read<T>(BinaryReader reader)
        where T : unmanaged
    {
        var count = reader.ReadInt32();
        if (count is < 0 or > MostFrames)
            throw new InvalidDataException($"invalid track length {count}");
        var values = new T[count];
        // Fills the new array directly, without a temporary buffer, and throws
        // EndOfStreamException if the data ends early.
        reader.BaseStream.ReadExactly(MemoryMarshal.AsBytes(values.AsSpan()));
        return values;
    }

    /// <summary>
    /// Maps -1..1 to -32767..32767, so 0.5 becomes 16384. Without the clamp, a component that
    /// rounding has pushed slightly above 1 could leave the range of a short.
    /// </summary>
    static short[] Pack(Quaternion[] rotations) =>
        [.. rotations.SelectMany(q => new[] { q.X, q.Y, q.Z, q.W }).Select(value => (short)MathF.Round(Math.Clamp(value, -1, 1) * 32767))];

    static Quaternion[] Unpack(short[] packed)
    {
        var rotations = new Quaternion[packed.Length / 4];
        // The shorts needn't be divided by 32767, because normalizing removes the common scale:
        // (0, 0, 0, 32767) becomes (0, 0, 0, 1). It also evens out rounding errors from packing.
        for (var i = 0; i < rotations.Length; i++)
            rotations[i] = Quaternion.Normalize(new Quaternion(packed[i * 4], packed[i * 4 + 1], packed[i * 4 + 2], packed[i * 4 + 3]));
        return rotations;
    }

    public static void WriteClip(BinaryWriter writer, AnimationClip clip)
    {
        writer.Write(clip.Name);
        writer.Write(clip.Length);
        writer.Write(clip.Frames);
        writer.Write(clip.Bones.Length);
        for (var i = 0; i < clip.Bones.Length; i++)
        {
            writer.Write(clip.Bones[i]);
            Write(writer, clip.Positions[i]);
            Write(writer, Pack(clip.Rotations[i]));
            Write(writer, clip.Scales[i]);
            // Alphas may have fewer entries than Bones. An empty track fills the gap, since the
            // reader expects four tracks after every bone name.
            Write(writer, clip.Alphas.Length > i ? clip.Alphas[i] : []);
        }
        Write(writer, clip.RootMotion);
    }

    public static AnimationClip ReadClip(BinaryReader reader)
    {
        // Initializers run in the order they are written, so reordering these properties would
        // misread the stream. A frame count of zero or less becomes 1.
        var clip = new AnimationClip
        {
            Name = reader.ReadString(),
            Length = reader.ReadSingle(),
            Frames = Math.Clamp(reader.ReadInt32(), 1, MostFrames),
        };
        var bones = reader.ReadInt32();
        if (bones is < 0 or > 512)
            throw new InvalidDataException($"invalid number of bones {bones}");
        (clip.Bones, clip.Positions, clip.Rotations, clip.Scales, clip.Alphas) = (
            new string[bones],
            new Vector3[bones][],
            new Quaternion[bones][],
            new Vector3[bones][],
            new float[bones][]
        );
        for (var i = 0; i < bones; i++)
        {
            clip.Bones[i] = reader.ReadString();
            clip.Positions[i] = Check(Read<Vector3>(reader), clip);
            // Unpacking comes first, so that Check compares the number of rotations with the
            // frames, not the number of shorts.
            clip.Rotations[i] = Check(Unpack(Read<short>(reader)), clip);
            clip.Scales[i] = Check(Read<Vector3>(reader), clip);
            clip.Alphas[i] = Check(Read<float>(reader), clip);
        }
        clip.RootMotion = Read<Vector3>(reader);
        return clip;
    }

    /// <summary>
    /// Accepts an empty track, a single value, or at least one value per frame. For a clip of 30
    /// frames, lengths 0, 1, 30 and 31 pass, while 2 to 29 throw. Needs clip.Frames to be set
    /// already.
    /// </summary>
    static T[] Check<T>(T[] track, AnimationClip clip) =>
        track.Length == 0 || track.Length == 1 || track.Length >= clip.Frames
            ? track
            : throw new InvalidDataException($"{clip.Name}: a track has {track.Length} of {clip.Frames} frames");

    /// <summary>
    /// Stores two nested lists, each with its count in front as ReadList expects: the transitions,
    /// and within each one its conditions.
    /// </summary>
    static void WriteTransitions(BinaryWriter writer, AnimationTransition[] transitions)
    {
        writer.Write(transitions.Length);
        foreach (var t in transitions)
        {
            writer.Write(t.To);
            writer.Write(t.Fade);
            writer.Write(t.ExitTime);
            writer.Write(t.Conditions.Length);
            foreach (var c in t.Conditions)
            {
                writer.Write(c.Parameter);
                writer.Write((byte)c.Mode);
                writer.Write(c.Value);
            }
        }
    }

    /// <summary>
    /// Calls the delegate once per element, in stream order. The delegate must consume exactly one
    /// element from the same reader, or everything after it is misread.
    /// </summary>
    static T[] ReadList<T>(BinaryReader reader, Func<T> read)
    {
        var count = reader.ReadInt32();
        if (count is < 0 or > 4096)
            throw new InvalidDataException($"invalid list length {count}");
        var list = new T[count];
        for (var i = 0; i < count; i++)
            list[i] = read();
        return list;
    }

    /// <summary>
    /// Constructor arguments are evaluated from left to right, which matches the field order of
    /// WriteTransitions.
    /// </summary>
    static AnimationTransition[] ReadTransitions(BinaryReader reader) =>
        ReadList(
            reader,
            () =>
                new AnimationTransition(
                    reader.ReadString(),
                    reader.ReadSingle(),
                    reader.ReadSingle(),
                    ReadList(
                        reader,
                        () => new AnimationCondition(reader.ReadString(), (ConditionMode)reader.ReadByte(), reader.ReadSingle())
                    )
                )
        );

    public static void WriteSet(BinaryWriter writer, AnimationSet set)
    {
        // One snapshot supplies both the order in which clips are written and the indices that
        // states store below.
        var clips = set.Clips.ToList();
        writer.Write(set.ControllerId);
        writer.Write(clips.Count);
        foreach (var clip in clips)
            WriteClip(writer, clip);
        writer.Write(set.Parameters.Count);
        foreach (var (name, kind) in set.Parameters)
        {
            writer.Write(name);
            writer.Write((byte)kind);
        }
        writer.Write(set.Layers.Length);
        foreach (var layer in set.Layers)
        {
            writer.Write(layer.Name);
            writer.Write(layer.Start);
            WriteTransitions(writer, layer.FromAny);
            writer.Write(layer.States.Length);
            foreach (var state in layer.States)
            {
                writer.Write(state.Name);
                writer.Write(state.Tag);
                writer.Write(state.Speed);
                writer.Write(state.Loops);
                // Stores the clip's position in the list above, or -1 for a state without a clip.
                writer.Write(state.Clip is null ? -1 : clips.IndexOf(state.Clip));
                WriteTransitions(writer, state.Transitions);
            }
        }
    }

    public static AnimationSet ReadSet(byte[] bytes, string source)
    {
        using var reader = new BinaryReader(new MemoryStream(bytes, writable: false), Encoding.UTF8);
        // The name is what follows the first bar: "bundle|hero" gives "hero". Without a bar,
        // IndexOf returns -1 and the whole source is used.
        var set = new AnimationSet { Name = source[(source.IndexOf('|') + 1)..], ControllerId = reader.ReadString() };
        var clips = ReadList(reader, () => ReadClip(reader));
        foreach (var (name, kind) in ReadList(reader, () => (reader.ReadString(), (ParameterKind)reader.ReadByte())))
            set.Parameters[name] = kind;
        set.Layers = ReadList(
            reader,
            () =>
            {
                var layer = new AnimationLayer
                {
                    Name = reader.ReadString(),
                    Start = reader.ReadString(),
                    FromAny = ReadTransitions(reader),
                };
                layer.States = ReadList(
                    reader,
                    () =>
                    {
                        var state = new AnimationState
                        {
                            Name = reader.ReadString(),
                            Tag = reader.ReadString(),
                            Speed = reader.ReadSingle(),
                            Loops = reader.ReadBoolean(),
                        };
                        var clip = reader.ReadInt32();
                        // Clips were all read before the layers, so the index can be resolved at
                        // once. States with the same index share one clip object.
                        state.Clip = clip < 0 ? null : clips[clip];
                        state.Transitions = ReadTransitions(reader);
                        return state;
                    }
                );
                return layer;
            }
        );
        return set;
    }
}
