using System.Buffers.Binary;
using ICSharpCode.SharpZipLib.BZip2;

namespace Vandor.Base;

/// <summary>A compressed file: the length of its content in four bytes, little-endian, then one BZip2 stream.</summary>
public static class PackedFile
{
    /// <summary>No content is longer; a length beyond it is a damaged or hostile file.</summary>
    public const int LongestContent = 256 << 20;

    public static byte[] Pack(ReadOnlySpan<byte> content)
    {
        using var output = new MemoryStream();
        Span<byte> length = stackalloc byte[4];
        BinaryPrimitives.WriteInt32LittleEndian(length, content.Length);
        output.Write(length);
        // Readers take memory for the whole block size, so small files ask for a small one.
        using (var packer = new BZip2OutputStream(output, Math.Clamp(content.Length / 100_000 + 1, 1, 9)) { IsStreamOwner = false })
            packer.Write(content);
        return output.ToArray();
    }

    /// <summary>The content; throws <see cref="InvalidDataException"/> when the file is cut, damaged or lies about its length.</summary>
    public static byte[] Unpack(byte[] file)
    {
        if (file.Length < 4)
            throw new InvalidDataException("the file is too short for its length");
        var length = BinaryPrimitives.ReadInt32LittleEndian(file);
        if (length is < 0 or > LongestContent)
            throw new InvalidDataException($"a content of {length} bytes is not believable");
        if (length == 0)
            return [];
        try
        {
            using var unpacker = new BZip2InputStream(new MemoryStream(file, 4, file.Length - 4, writable: false));
            // The length is only believed as far as bytes come.
            var content = new byte[Math.Min(length, 1 << 20)];
            var read = 0;
            while (read < length)
            {
                if (read == content.Length)
                    Array.Resize(ref content, (int)Math.Min(length, content.Length * 2L));
                var got = unpacker.Read(content, read, content.Length - read);
                if (got <= 0)
                    throw new InvalidDataException($"the content ends after {read} of {length} bytes");
                read += got;
            }
            return content;
        }
        catch (Exception error) when (error is BZip2Exception or IOException or IndexOutOfRangeException)
        {
            throw new InvalidDataException("the compressed stream is damaged: " + error.Message, error);
        }
    }
}
