/*
 * Runs MD5Async.Compute by hand on a temporary file and checks both its answer and the number of
 * frames over which it spreads the work.
 */
using System.Security.Cryptography;

namespace Vandor.Client.Tests;

public sealed class MD5AsyncTests : ClientTest
{
    const int Block = 1 << 20;

    [Theory]
    [InlineData(0, false, 0, true)]
    [InlineData(3 * Block, true, 1, true)]
    [InlineData(12 * Block, false, 2, true)]
    [InlineData(Block, true, 0, true)]
    [InlineData(3 * Block, true, 1, false)]
    public void A_file_is_compared_a_little_each_frame(int length, bool hasFront, int frames, bool isWhole)
    {
        var content = new byte[length];
        new Random(3).NextBytes(content);
        // Hashes at most the given number of bytes; the front hash covers the first block.
        string HashOf(int part) => Convert.ToHexStringLower(MD5.HashData(content.AsSpan(0, Math.Min(length, part))));
        var file = new DownloadFileInfo("", (uint)length, HashOf(length), hasFront ? HashOf(Block) : "");
        // Changed after hashing, and far behind the first block, so the front hash still matches
        // and only the full one can reveal the damage.
        if (!isWhole)
            content[^1]++;
        var path = Path.GetTempFileName();
        File.WriteAllBytes(path, content);
        var answer = (bool?)null;
        var routine = MD5Async.Compute(path, file, (_, _, isMatch) => answer = isMatch);
        var passed = 0;
        while (routine.MoveNext())
            passed++;
        File.Delete(path);
        Assert.Equal((frames, isWhole), (passed, answer));
    }
}
