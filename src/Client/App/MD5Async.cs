using System.Security.Cryptography;

namespace Vandor.Client;

/// <summary>Local file with its expected size and hashes.</summary>
/// <param name="hash">MD5 hash of the whole file, in lower case.</param>
/// <param name="hash_front">Hash of the first block, or empty if unknown.</param>
public sealed record DownloadFileInfo(string path, uint size, string hash, string hash_front = "");

/// <summary>Compares a file with its hash over several frames, so that large files don't delay a frame.</summary>
public static class MD5Async
{
    public delegate void OnResult(string path, DownloadFileInfo file, bool is_match);

    const int kBlockSize = 1 << 20,
        kSleepCountMax = 5;

    public static IEnumerator Compute(string path, DownloadFileInfo file, OnResult on_result)
    {
        if (!File.Exists(path))
        {
            GLog.Log("MD5Async.Compute - Can't find a file.\npath: " + path);
            on_result(path, file, false);
            yield break;
        }
        var isMatch = false;
        using (var content = new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete))
        using (var hash = IncrementalHash.CreateHash(HashAlgorithmName.MD5))
        {
            var block = new byte[kBlockSize];
            string Digest() => Convert.ToHexStringLower(hash.GetHashAndReset());
            if (file.hash_front.Length > 0)
            {
                var read = content.ReadAtLeast(block, kBlockSize, throwOnEndOfStream: false);
                hash.AppendData(block, 0, read);
                var front = Digest();
                if (front != file.hash_front || content.Length == read)
                {
                    content.Dispose();
                    on_result(path, file, front == file.hash_front && front == file.hash);
                    yield break;
                }
                content.Position = 0;
                yield return null;
            }
            for (var blocks = 1; ; blocks++)
            {
                var read = content.ReadAtLeast(block, kBlockSize, throwOnEndOfStream: false);
                hash.AppendData(block, 0, read);
                if (content.Position >= content.Length)
                    break;
                if (blocks % kSleepCountMax == 0)
                    yield return null;
            }
            isMatch = Digest() == file.hash;
        }
        on_result(path, file, isMatch);
    }
}
