/*
 * Wraps the libsodium functions for agreeing on a shared secret over Curve25519 and for the
 * ChaCha20 stream cipher, and adds random bytes and the parsing of a hexadecimal key. The static
 * constructor runs sodium_init before the first method call, so callers need no setup. Secrets and
 * peer keys pass through Sized on their way to the native functions, which get pointers without
 * lengths.
 */
using System.Runtime.InteropServices;
using System.Security.Cryptography;

namespace Vandor.Protocol.Wire;

public static partial class Sodium
{
    public const int KeySize = 32;

    static Sodium() => sodium_init();

    public static byte[] RandomBytes(int count) => RandomNumberGenerator.GetBytes(count);

    public static byte[] ScalarMultBase(byte[] secret)
    {
        var result = new byte[KeySize];
        crypto_scalarmult_base(result, Sized(secret));
        return result;
    }

    /// <summary>Throws for a public key that would make the shared secret predictable.</summary>
    public static byte[] ScalarMult(byte[] secret, byte[] peer)
    {
        var result = new byte[KeySize];
        if (crypto_scalarmult(result, Sized(secret), Sized(peer)) != 0)
            throw new CryptographicException("The peer's public key is not usable.");
        return result;
    }

    /// <summary>
    /// Encrypts or decrypts in place: a second call with the same nonce, key and counter restores
    /// the bytes. The counter counts blocks of 64 bytes, so data that continues at byte 128 needs
    /// counter 2. Empty input succeeds before nonce and key are looked at; a wrong length of either
    /// gives false and leaves the bytes unchanged.
    /// </summary>
    public static bool StreamChacha20XorIc(Span<byte> bytes, byte[] nonce, byte[] key, ulong counter) =>
        bytes.IsEmpty
        || nonce.Length == 8
            && key.Length == KeySize
            && crypto_stream_chacha20_xor_ic(bytes, bytes, (ulong)bytes.Length, nonce, counter, key) == 0;

    /// <summary>Parses a public key of 64 hexadecimal characters.</summary>
    public static byte[] UnHexifyKey(string text) =>
        text.Length == 2 * KeySize
            ? Convert.FromHexString(text)
            : throw new ArgumentException("Length of public key is not 64. The length should be 64 bytes.", "QuorinEncryptor.public_key");

    /// <summary>
    /// The native code reads 32 bytes whatever the array's length, so a shorter one would be read
    /// past its end.
    /// </summary>
    static byte[] Sized(byte[] key) =>
        key.Length == KeySize ? key : throw new CryptographicException($"A key has {key.Length} bytes in place of {KeySize}.");

    [LibraryImport("libsodium")]
    private static partial int sodium_init();

    [LibraryImport("libsodium")]
    private static partial int crypto_scalarmult_base(Span<byte> point, ReadOnlySpan<byte> secret);

    [LibraryImport("libsodium")]
    private static partial int crypto_scalarmult(Span<byte> point, ReadOnlySpan<byte> secret, ReadOnlySpan<byte> peer);

    [LibraryImport("libsodium")]
    private static partial int crypto_stream_chacha20_xor_ic(
        Span<byte> to,
        ReadOnlySpan<byte> from,
        ulong length,
        ReadOnlySpan<byte> nonce,
        ulong counter,
        ReadOnlySpan<byte> key
    );
}
