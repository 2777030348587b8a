/*
 * Turns message bodies into zstd or zlib data and back, behind one abstract class whose factory
 * picks the implementation. Neither Compress looks at the threshold, so the caller has to compare
 * sizes first. The compressed data is returned without its original size, which must travel
 * separately and come back as expected_size. Decompress allocates that many bytes before reading
 * anything, so the caller must limit the number beforehand.
 */
using System.IO.Compression;

namespace Vandor.Protocol.Wire;

public enum QuoCompressionType
{
    kNone,
    kZstd,
    kDeflate,
}

/// <summary>Compresses message bodies. Both operations return an empty array if they fail.</summary>
public abstract class QuorinCompressor
{
    /// <summary>Shorter bodies are sent uncompressed.</summary>
    public int compression_threshold { get; set; } = 128;

    public abstract byte[] Compress(ReadOnlySpan<byte> src);
    public abstract byte[] Decompress(ReadOnlySpan<byte> src, int expected_size);

    /// <summary>
    /// Returns null for kNone and for undefined values, so callers must handle having no
    /// compressor.
    /// </summary>
    public static QuorinCompressor? Create(QuoCompressionType type) =>
        type switch
        {
            QuoCompressionType.kZstd => new QuorinZstdCompressor(),
            QuoCompressionType.kDeflate => new QuorinDeflateCompressor(),
            _ => null,
        };
}

public sealed class QuorinZstdCompressor : QuorinCompressor
{
    /// <summary>
    /// Both contexts are reused for every message, so calls on one instance must not overlap.
    /// </summary>
    readonly ZstdSharp.Compressor _compressor = new(1);
    readonly ZstdSharp.Decompressor _decompressor = new();

    /// <summary>Prepares compression with a dictionary of typical messages, which both sides must share.</summary>
    public void Create(byte[] dictionary)
    {
        if (dictionary.Length == 0)
            return;
        _compressor.LoadDictionary(dictionary);
        _decompressor.LoadDictionary(dictionary);
    }

    public void Destroy()
    {
        _compressor.Dispose();
        _decompressor.Dispose();
    }

    public override byte[] Compress(ReadOnlySpan<byte> src) => _compressor.Wrap(src).ToArray();

    public override byte[] Decompress(ReadOnlySpan<byte> src, int expected_size)
    {
        var restored = new byte[expected_size];
        try
        {
            // A body that restores to fewer bytes fails this comparison, and one that needs more
            // throws because the array is full.
            return _decompressor.Unwrap(src, restored) == expected_size ? restored : [];
        }
        catch (ZstdSharp.ZstdException)
        {
            return [];
        }
    }
}

public sealed class QuorinDeflateCompressor : QuorinCompressor
{
    public override byte[] Compress(ReadOnlySpan<byte> src)
    {
        using var memory = new MemoryStream(src.Length);
        // Disposing the stream writes the last block and the checksum, so this must end before
        // ToArray.
        using (var deflate = new ZLibStream(memory, CompressionLevel.Fastest, leaveOpen: true))
            deflate.Write(src);
        return memory.ToArray();
    }

    public override byte[] Decompress(ReadOnlySpan<byte> src, int expected_size)
    {
        var restored = new byte[expected_size];
        try
        {
            using var inflate = new ZLibStream(new MemoryStream(src.ToArray()), CompressionMode.Decompress);
            // With expected_size 100, a body of 90 bytes fails the first test, and one of 101
            // fails the second because ReadByte still finds a byte.
            return inflate.ReadAtLeast(restored, expected_size, throwOnEndOfStream: false) == expected_size && inflate.ReadByte() < 0
                ? restored
                : [];
        }
        catch (InvalidDataException)
        {
            return [];
        }
    }
}
