using System.Buffers.Binary;
using ICSharpCode.SharpZipLib.BZip2;

namespace Vandor.Base;

/// <summary>Compressed files: the length of the content in four bytes (little-endian), then one BZip2 stream.</summary>
public static class PackedFile
{
    /// <summary>Maximum length of the content. A file that claims more is damaged or malicious.</summary>
    public const int LongestContent = 256 << 20;

    public static byte[] Pack(ReadOnlySpan<byte> content)
    {
        using var output = new MemoryStream();
        Span<byte> length = stackalloc byte[4];
        BinaryPrimitives.WriteInt32LittleEndian(length, content.Length);
        output.Write(length);
        // Readers allocate memory for a whole block, so small files get a small block size.
        using (var packer = new BZip2OutputStream(output, Math.Clamp(content.Length / 100_000 + 1, 1, 9)) { IsStreamOwner = false })
            packer.Write(content);
        return output.ToArray();
    }

    /// <summary>Returns the content. Throws <see cref="InvalidDataException"/> if the file is truncated, damaged or has a wrong
    /// length.</summary>
    public static byte[] Unpack(byte[] file)
    {
        if (file.Length < 4)
            throw new InvalidDataException("the file is too short");
        var length = BinaryPrimitives.ReadInt32LittleEndian(file);
        if (length is < 0 or > LongestContent)
            throw new InvalidDataException($"invalid content length {length}");
        if (length == 0)
            return [];
        try
        {
            using var unpacker = new BZip2InputStream(new MemoryStream(file, 4, file.Length - 4, writable: false));
            // Don't allocate the claimed length at once; grow only as data really arrives.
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
