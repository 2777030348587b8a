/*
 * Checks that frames written by FrameBuffer come back whole from FrameReader, that paired ciphers
 * undo each other and that compressors restore what they packed. The framing tests feed their
 * stream through Cut, which hands it over in pieces of a size that the test chooses and collects
 * the finished frames. Among the cipher tests, one lets two Encryptor objects talk to each other,
 * and another recomputes the expected bytes from Sodium, SHA-512 and AES.
 */
using System.Security.Cryptography;
using System.Text;
using Vandor.Protocol.Wire;

namespace Vandor.Protocol.Tests;

public class WireTests
{
    /// <summary>
    /// Bodies are returned as hex text so that the tuples compare by content; an array inside a
    /// tuple would compare by reference.
    /// </summary>
    static List<(string Encryption, int Size, string Body)> Cut(FrameReader reader, ReadOnlySpan<byte> stream, Func<int> chunk)
    {
        var frames = new List<(string, int, string)>();
        while (!stream.IsEmpty)
        {
            var free = reader.Free.Span;
            // The piece is also limited by the room in the reader. chunk must return at least 1
            // and Free must not be empty, or a count of 0 would leave the stream as it is and the
            // loop would not move on.
            var count = Math.Min(Math.Min(chunk(), stream.Length), free.Length);
            stream[..count].CopyTo(free);
            stream = stream[count..];
            reader.Received(count);
            // One piece can complete several frames or none, so the reader is drained before its
            // free room is asked for again.
            while (reader.Next(out var frame))
                frames.Add((frame.Encryption, frame.UncompressedSize, Convert.ToHexString(frame.Body)));
        }
        return frames;
    }

    [Theory, InlineData(1), InlineData(7), InlineData(1500), InlineData(1 << 20)]
    public void Messages_come_out_whole_however_the_stream_is_cut(int longest)
    {
        // The fixed seed repeats the same lengths, bodies and cuts in each run. With longest 1 the
        // stream arrives byte by byte.
        var random = new Random(longest);
        var sent = new List<(string, int, string)>();
        var buffer = new FrameBuffer();
        foreach (var length in (int[])[0, 1, 60, 0, 200_000, 65_536, 3, .. Enumerable.Range(0, 300).Select(_ => random.Next(400))])
        {
            var body = new byte[length];
            random.NextBytes(body);
            var cipher = random.Next(2) == 0 ? EncryptionType.kNoneEncryption : EncryptionType.kChaCha20Encryption;
            // The bodies aren't compressed. The size is just a number that has to survive the
            // trip: 400,000 for the body of 200,000 bytes, 0 for the one of 60.
            var size = length > 100 ? length * 2 : 0;
            buffer.Add(body, cipher, uncompressedSize: size, announce: sent.Count == 0);
            sent.Add((cipher == 0 ? "" : "104-", size, Convert.ToHexString(body)));
        }
        Assert.Equal(sent, Cut(new FrameReader("TCP"), buffer.Written.Span, () => random.Next(1, longest + 1)));
    }

    /// <summary>
    /// The outcome is either the body of the single frame or a part of the error message.
    /// 99999999999 doesn't fit in an int and so isn't a length, while 2000000000 fits and is
    /// refused as too long.
    /// </summary>
    [Theory]
    [InlineData("VER:1\nLEN:2\n\nhi", "hi")]
    [InlineData("len:2\nver:1\nMOOD:fine\nENC:1:2\nENC\n\nhi", "hi")]
    [InlineData("VER:1\n\n", "TCP header is invalid. It doesn't have 'LEN' field")]
    [InlineData("VER:2\nLEN:0\n\n", "The protocol version doesn't match. client:1 server:2")]
    [InlineData("VER:1\nLEN:-1\n\n", "isn't a length")]
    [InlineData("VER:1\nLEN:99999999999\n\n", "isn't a length")]
    [InlineData("VER:1\nLEN:2000000000\n\n", "too long")]
    [InlineData("VER:1\nLEN:1\nC:2000000000\n\n", "too long")]
    public void Headers(string stream, string outcome)
    {
        var reader = new FrameReader("TCP");
        try
        {
            Assert.Equal(
                Convert.ToHexString(Encoding.ASCII.GetBytes(outcome)),
                Cut(reader, Encoding.ASCII.GetBytes(stream), () => 5).Single().Body
            );
        }
        catch (FrameException error)
        {
            Assert.Contains(outcome, error.Message);
        }
    }

    [Fact]
    public void A_header_without_end_is_not_waited_for() =>
        Assert.Throws<FrameException>(() => Cut(new FrameReader("TCP"), new byte[5000], () => 100));

    [Theory]
    [InlineData(EncryptionType.kDummyEncryption)]
    [InlineData(EncryptionType.kZekoEngine1Encryption)]
    [InlineData(EncryptionType.kZekoEngine2Encryption)]
    [InlineData(EncryptionType.kChaCha20Encryption)]
    [InlineData(EncryptionType.kAes128Encryption)]
    public void Client_and_server_ciphers_match(EncryptionType type)
    {
        var (client, server) = (Encryptor.Create(type)!, Encryptor.Create(type)!);
        Assert.True(client.Handshake("4000000000") && server.Handshake("4000000000"));
        var secret = Sodium.RandomBytes(32);
        var key = client.generatePublicKey(Sodium.ScalarMultBase(secret));
        if (Encryptor.IsSecret(type))
            server.AcceptPublicKey(Sodium.UnHexifyKey(key), secret);
        // One pair of ciphers serves all lengths in both directions, so the two ends must keep
        // their state in step from message to message. Lengths such as 1, 7 and 100 end in the
        // middle of a 16 or 64 byte block.
        foreach (var length in (int[])[6, 1, 100, 64, 5000, 7])
        foreach (var (from, to) in ((Encryptor, Encryptor)[])[(client, server), (server, client)])
        {
            var plain = new byte[length];
            new Random(length).NextBytes(plain);
            var body = plain.ToArray();
            Assert.True(from.Encrypt(body));
            // A short body can come out unchanged by chance, so the difference is tested for 100,
            // 64 and 5000 bytes.
            if (length > 60 && type != EncryptionType.kDummyEncryption)
                Assert.NotEqual(plain, body);
            Assert.True(to.Decrypt(body));
            Assert.Equal(plain, body);
        }
    }

    // A mistake that client and server have in common would go unnoticed, so this computes keys and streams independently, as other servers
    // do: SHA-512 over the shared point, the client's key and the server's key gives the key, the server's nonce and the client's nonce.
    [Fact]
    public void Ciphers_follow_what_servers_expect()
    {
        var secret = Sodium.RandomBytes(32);
        var serverKey = Sodium.ScalarMultBase(secret);
        // The server's secret and the client's public key give the same shared point that the
        // client computes, so nothing from inside the cipher is needed. Bytes 0 to 31 are the key,
        // 32 to 39 the server's nonce and 40 to 47 the client's.
        byte[] Digest(string clientKey) =>
            SHA512.HashData([
                .. Sodium.ScalarMult(secret, Convert.FromHexString(clientKey)),
                .. Convert.FromHexString(clientKey),
                .. serverKey,
            ]);

        var chacha = new EncryptorChacha20();
        var digest = Digest(chacha.generatePublicKey(serverKey));
        byte[] first = new byte[100],
            second = new byte[10],
            expected = new byte[10];
        Assert.True(chacha.Encrypt(first) && chacha.Encrypt(second));
        // The messages and this buffer are filled with zeros, and XOR with zero leaves the bare
        // key stream. The second message is expected at counter 100, the length of the first in
        // bytes.
        Sodium.StreamChacha20XorIc(expected, digest[40..48], digest[..32], counter: 100);
        Assert.Equal(expected, second);

        var aes = new EncryptorAes128();
        digest = Digest(aes.generatePublicKey(serverKey));
        (first, second) = (new byte[5], new byte[40]);
        Assert.True(aes.Encrypt(first) && aes.Encrypt(second));
        using var block = Aes.Create();
        block.Key = digest[..16];
        var counter = digest[32..48];
        // From one message to the next the counter goes up by one, starting at its first byte; a
        // byte that wraps to 0 carries into the next, so FF 00 becomes 00 01. The second message
        // begins with a whole new block, although the first used just 5 bytes.
        for (var i = 0; ++counter[i] == 0; i++) { }
        Assert.Equal(block.EncryptEcb(counter, PaddingMode.None), second[..16]);
        // Within a message the carry runs the other way, from the last byte towards the first.
        for (var i = 15; ++counter[i] == 0; i--) { }
        Assert.Equal(block.EncryptEcb(counter, PaddingMode.None), second[16..32]);

        byte[] shifted = [0x01, 0x80, 0x00];
        new Encryptor2().Encrypt(shifted);
        Assert.Equal([0x10, 0x1C, 0x18], shifted);
    }

    [Theory, InlineData(EncryptionType.kChaCha20Encryption), InlineData(EncryptionType.kAes128Encryption)]
    public void Without_keys_nothing_is_encrypted_or_decrypted(EncryptionType type)
    {
        var cipher = Encryptor.Create(type)!;
        Assert.False(cipher.Encrypt(new byte[4]));
        Assert.False(cipher.Decrypt(new byte[4]));
        Assert.Throws<CryptographicException>(() => cipher.generatePublicKey(new byte[32]));
    }

    [Theory, InlineData(QuoCompressionType.kZstd), InlineData(QuoCompressionType.kDeflate)]
    public void Compressed_bodies_come_back_or_fail_quietly(QuoCompressionType type)
    {
        var compressor = QuorinCompressor.Create(type)!;
        var body = Encoding.UTF8.GetBytes(string.Concat(Enumerable.Repeat("the same again, ", 1000)));
        var packed = compressor.Compress(body);
        Assert.InRange(packed.Length, 1, body.Length / 10);
        Assert.Equal(body, compressor.Decompress(packed, body.Length));
        // Invalid input gives an empty result: a size that is too large or too small, half a body, and bytes that aren't compressed data.
        Assert.Empty(compressor.Decompress(packed, body.Length + 1));
        Assert.Empty(compressor.Decompress(packed, body.Length - 1));
        Assert.Empty(compressor.Decompress(packed[..(packed.Length / 2)], body.Length));
        Assert.Empty(compressor.Decompress([1, 2, 3, 4, 5, 6, 7, 8], 100));
        // The same compressor has to work again after the failures above, so they may not leave
        // broken state behind.
        Assert.Equal(body, compressor.Decompress(packed, body.Length));
    }
}
