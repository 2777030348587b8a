using System.Runtime.InteropServices;

namespace Vandor.Client;

public enum GPUSkinningWrapMode
{
    Once,
    Loop,
}

public sealed class GPUSkinningBone
{
    public string name,
        guid;

    /// <summary>Whether objects can be attached to the bone.</summary>
    public bool isExposed;
    public int parentBoneIndex = -1;

    /// <summary>Matrix from the model's space to that of the bone.</summary>
    public Matrix4x4 bindpose;
    Matrix4x4? mBindposeInv;

    public Matrix4x4 BindposeInv => mBindposeInv ??= Matrix4x4.Invert(bindpose, out var inverse) ? inverse : Matrix4x4.Identity;
}

/// <summary>Frame of a clip: the bones, and the movement of the whole model since the previous frame.</summary>
public sealed class GPUSkinningFrame
{
    /// <summary>One matrix for each bone, from the rest pose to the pose of this frame.</summary>
    public Matrix4x4[] matrices = [];
    public Quaternion rootMotionDeltaPositionQ = Quaternion.Identity,
        rootMotionDeltaRotation = Quaternion.Identity;
    public float rootMotionDeltaPositionL;
    Matrix4x4? mRootMotionInv;

    /// <summary>Matrix that removes the movement of the root bone. Cached, since all callers pass the same bone.</summary>
    public Matrix4x4 RootMotionInv(int rootBoneIndex) =>
        mRootMotionInv ??= Matrix4x4.Invert(matrices[rootBoneIndex], out var inverse) ? inverse : Matrix4x4.Identity;
}

public sealed record GPUSkinningAnimEvent(int frameIndex, int eventId)
{
    /// <summary>Sorts later events first.</summary>
    public int CompareTo(GPUSkinningAnimEvent other) => other.frameIndex.CompareTo(frameIndex);
}

public sealed class GPUSkinningClip
{
    public string name;
    public float length;
    public int fps;
    public GPUSkinningWrapMode wrapMode;
    public GPUSkinningFrame[] frames = [];

    /// <summary>Index of the clip's first pixel in the texture, which contains all clips.</summary>
    public int pixelSegmentation;

    /// <summary>Whether the root bone's movement moves the model itself.</summary>
    public bool rootMotionEnabled;

    /// <summary>Whether each model plays the loop with an offset of its own, so that they don't move in step.</summary>
    public bool individualDifferenceEnabled;
    public GPUSkinningAnimEvent[] events = [];

    public int FrameCount => (int)(length * fps);
}

/// <summary>Skeleton with its clips. The content builder computes the bones of each frame in advance. The same matrices are in a separate
/// raw file, which becomes a texture for the shader.</summary>
public sealed class GPUSkinningAnimation : EngineObject
{
    const int MostBones = 256,
        MostClips = 256,
        MostFrames = 20_000,
        LargestTexture = 8192;

    /// <summary>A matrix takes three pixels of four numbers, since its last column is always the same.</summary>
    public const int PixelsPerBone = 3,
        BytesPerPixel = 8;

    public string guid;
    public GPUSkinningBone[] bones = [];
    public int rootBoneIndex;
    public GPUSkinningClip[] clips = [];
    public Bounds bounds;
    public int textureWidth,
        textureHeight;

    static GPUSkinningAnimation() => Resources.AddKind("skeleton", Read);

    public int PixelsPerFrame => bones.Length * PixelsPerBone;

    public static GPUSkinningAnimation Read(byte[] bytes, string source)
    {
        using var reader = AssetFiles.Reader(bytes);
        var (bundle, name) = source.Split('|') is [var first, var second] ? (first, second) : ("", source);
        var made = new GPUSkinningAnimation
        {
            Name = name,
            guid = reader.ReadString(),
            rootBoneIndex = reader.ReadInt32(),
            bounds = new(ReadValue<Vector3>(reader), ReadValue<Vector3>(reader)),
            textureWidth = Count(reader, LargestTexture),
            textureHeight = Count(reader, LargestTexture),
            bones = new GPUSkinningBone[Count(reader, MostBones)],
        };
        for (var i = 0; i < made.bones.Length; i++)
            made.bones[i] = new()
            {
                name = reader.ReadString(),
                guid = reader.ReadString(),
                isExposed = reader.ReadBoolean(),
                parentBoneIndex = reader.ReadInt32(),
                bindpose = ReadValue<Matrix4x4>(reader),
            };
        if ((uint)made.rootBoneIndex >= made.bones.Length)
            throw new InvalidDataException($"the root bone {made.rootBoneIndex} doesn't exist");
        var numbers = Resources.Load<RawData>(bundle, name)?.Bytes ?? [];
        if (numbers.Length != made.textureWidth * made.textureHeight * BytesPerPixel)
            throw new InvalidDataException(
                $"{numbers.Length} bytes don't match a texture of {made.textureWidth} x {made.textureHeight} pixels"
            );
        made.clips = new GPUSkinningClip[Count(reader, MostClips)];
        for (var i = 0; i < made.clips.Length; i++)
            made.clips[i] = made.ReadClip(reader, MemoryMarshal.Cast<byte, Half>(numbers));
        return made;
    }

    GPUSkinningClip ReadClip(BinaryReader reader, ReadOnlySpan<Half> numbers)
    {
        var clip = new GPUSkinningClip
        {
            name = reader.ReadString(),
            length = reader.ReadSingle(),
            fps = reader.ReadInt32(),
            wrapMode = (GPUSkinningWrapMode)reader.ReadByte(),
            pixelSegmentation = reader.ReadInt32(),
            rootMotionEnabled = reader.ReadBoolean(),
            individualDifferenceEnabled = reader.ReadBoolean(),
            events = new GPUSkinningAnimEvent[Count(reader, MostFrames, least: 0)],
        };
        for (var i = 0; i < clip.events.Length; i++)
            clip.events[i] = new(reader.ReadInt32(), reader.ReadInt32());
        var pixels = (long)clip.FrameCount * PixelsPerFrame;
        if (clip.FrameCount is < 1 or > MostFrames || clip.pixelSegmentation < 0 || (clip.pixelSegmentation + pixels) * 4 > numbers.Length)
            throw new InvalidDataException($"the frames of {clip.name} are outside the texture");
        clip.frames = new GPUSkinningFrame[clip.FrameCount];
        for (var frame = 0; frame < clip.frames.Length; frame++)
        {
            var made = clip.frames[frame] = new() { matrices = new Matrix4x4[bones.Length] };
            for (var bone = 0; bone < bones.Length; bone++)
                made.matrices[bone] = MatrixAt(numbers[((clip.pixelSegmentation + frame * PixelsPerFrame + bone * PixelsPerBone) * 4)..]);
            if (clip.rootMotionEnabled)
                (made.rootMotionDeltaPositionQ, made.rootMotionDeltaPositionL, made.rootMotionDeltaRotation) = (
                    ReadValue<Quaternion>(reader),
                    reader.ReadSingle(),
                    ReadValue<Quaternion>(reader)
                );
        }
        return clip;
    }

    static Matrix4x4 MatrixAt(ReadOnlySpan<Half> n)
    {
        var matrix = Matrix4x4.Identity;
        for (var column = 0; column < PixelsPerBone; column++)
        for (var row = 0; row < 4; row++)
            matrix[row, column] = (float)n[column * 4 + row];
        return matrix;
    }

    static int Count(BinaryReader reader, int most, int least = 1) =>
        reader.ReadInt32() is var count && count >= least && count <= most
            ? count
            : throw new InvalidDataException($"invalid size or count: {count}");

    static T ReadValue<T>(BinaryReader reader)
        where T : unmanaged
    {
        Span<T> value = stackalloc T[1];
        reader.BaseStream.ReadExactly(MemoryMarshal.AsBytes(value));
        return value[0];
    }
}
