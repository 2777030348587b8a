/*
 * Keeps a folder of downloaded files in step with a patch server. The constructor reads the list
 * of earlier downloads, Compare checks the server's list against it and the disk and fills
 * mPatchList, and Start then works through mPatchList on a background thread. Each download goes
 * into a ".part" file and takes its final name only after its checks. The caller polls progress,
 * errors and finished names, which the download thread passes on through volatile fields,
 * Interlocked counters and a queue. Compare has to return before Start is called, because
 * mPatchList and _cached are shared without a lock.
 */
using System.Collections.Concurrent;
using System.Net.Http.Headers;
using System.Security.Cryptography;

namespace Vandor.Client;

/// <summary>File on the patch server.</summary>
public sealed record PatchInfo(string mName, long mLength, string mHash)
{
    /// <summary>
    /// The tests look at the whole name, in this order and case-sensitively: "intro.mp4" is a
    /// Video, and a name that matches nothing is a Bundle. Compare filters only bundles by
    /// language, Fetch opens only bundles as a test, and IsDownloaded accepts an absent file only
    /// for PopcornFX.
    /// </summary>
    public ePatchType mPatchType =>
        mName.Contains(".mp") || mName.Contains(".og") ? ePatchType.Video
        : mName.Contains(".popfx") ? ePatchType.PopcornFX
        : ePatchType.Bundle;

    /// <summary>Name of the bundle without the language suffix.</summary>
    public string BaseName => mName.Split('.')[0];
}

/// <summary>Downloads the files from the patch server's list that are missing or outdated, on its own thread.</summary>
public sealed class PatchThread(string address, int version, string folder) : IDisposable
{
    const int Tries = 4,
        Piece = 81920;

    /// <summary>Limit for the sizes in the list. Larger values are errors.</summary>
    const long MostBytes = 1L << 40;
    /// <summary>
    /// The caching file lies beside the download folder, in its parent, so it can't collide with a
    /// downloaded name. NoHash also supplies the length, 32 hex digits, by which a hash is
    /// recognised as one that MD5 can check.
    /// </summary>
    const string CachingFile = "caching.txt",
        NoHash = "00000000000000000000000000000000";
    /// <summary>
    /// Used twice: as the client's timeout until the headers arrive, and in Receive as the longest
    /// silence between two pieces of the body.
    /// </summary>
    static readonly TimeSpan Patience = TimeSpan.FromSeconds(30);

    /// <summary>
    /// Maps a file name to the hash the patch list gave when it was downloaded. Compare and Forget
    /// change it on the caller's thread, Fetch on the download thread, so these mustn't overlap.
    /// </summary>
    readonly Dictionary<string, string> _cached = ReadCaching(folder);
    readonly CancellationTokenSource _stop = new();
    readonly ConcurrentQueue<string> _finished = new();
    /// <summary>
    /// Bytes of the current file and of the finished files. The download thread writes them while
    /// others read, hence Interlocked. While _received is 0 for a file after the first, ShareOfFile
    /// gives 1.
    /// </summary>
    long _received,
        _accumulated;
    volatile int _index;
    volatile bool _done;
    volatile string _error = "";
    volatile bool _full;

    public int PauseMs { private get; init; } = 5000;

    /// <summary>Folder with the files that were installed with the program. Files that are identical there aren't downloaded.</summary>
    public string Shipped { private get; init; } = "";

    public List<PatchInfo> mPatchList { get; private set; } = [];
    public long mTotalSize { get; private set; }
    /// <summary>
    /// Equals mPatchList.Count after the last file, so check it before using it as an index. After
    /// a failure it stays at the file that failed.
    /// </summary>
    public int _CurPatchIndex => _index;

    /// <summary>Progress of the current file, from 0 to 1.</summary>
    public float ShareOfFile =>
        _index < mPatchList.Count && Interlocked.Read(ref _received) is var got && (got > 0 || _index == 0)
            ? (float)got / Math.Max(1, mPatchList[_index].mLength)
            : 1;
    public long Received => Interlocked.Read(ref _accumulated) + Interlocked.Read(ref _received);
    public string Error => _error;

    /// <summary>Whether the list is invalid. Nothing was downloaded or deleted then.</summary>
    public bool IsListWrong { get; private set; }

    /// <summary>Whether the disk is full.</summary>
    public bool IsDiskFull => _full;
    public bool Done => _done;

    /// <summary>
    /// The name is appended directly, so the address must bring its own separator. Escaping keeps
    /// special characters in the name from changing the request: "a b.en" becomes "a%20b.en".
    /// </summary>
    public string AddressOf(string name) => $"{address}{Uri.EscapeDataString(name)}?v={version}";

    public bool TryTakeFinished(out string name) => _finished.TryDequeue(out name);

    /// <summary>
    /// A missing or unreadable file gives an empty result, so files count as not downloaded instead
    /// of the start failing. Lines without a comma are skipped, and the first of two lines with the
    /// same name wins.
    /// </summary>
    static Dictionary<string, string> ReadCaching(string folder)
    {
        var path = Path.Combine(folder, "..", CachingFile);
        var cached = new Dictionary<string, string>(StringComparer.Ordinal);
        try
        {
            if (File.Exists(path))
                foreach (var line in File.ReadAllLines(path))
                    if (line.Split(',') is [var name, var hash, ..])
                        cached.TryAdd(name, hash);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            GLog.LogWarning("The list of earlier downloads can't be read: " + error.Message);
        }
        return cached;
    }

    /// <summary>Checks the downloaded files, spread over several frames. A damaged file isn't deleted, because it may be open, but the next
    /// comparison counts it as missing and it is downloaded again.</summary>
    public static IEnumerator CheckDownloads(string folder)
    {
        var (known, damaged) = (ReadCaching(folder), new List<string>());
        // Entries whose hash isn't an MD5 one, or whose file is absent, are passed over. The
        // callback fills the damaged list, which is read only after the loop.
        foreach (var (name, hash) in known)
            if (hash.Length == NoHash.Length && hash != NoHash && Resources.SafePath(folder, name) is { } path && File.Exists(path))
                yield return MD5Async.Compute(
                    path,
                    new(path, (uint)new FileInfo(path).Length, hash.ToLowerInvariant()),
                    (_, _, isMatch) =>
                    {
                        if (!isMatch)
                            damaged.Add(name);
                    }
                );
        if (damaged.Count == 0)
            yield break;
        GLog.LogWarning("These downloads are damaged and will be downloaded again: " + string.Join(", ", damaged));
        // Without its entry a file fails the hash comparison in IsDownloaded. A PatchThread
        // created earlier still holds the old entries, because it read the list in its
        // constructor.
        WriteCaching(folder, known.Where(entry => !damaged.Contains(entry.Key)));
    }

    static void WriteCaching(string folder, IEnumerable<KeyValuePair<string, string>> cached)
    {
        var caching = Path.Combine(folder, "..", CachingFile);
        // Writing a second file and then moving it over the first means that an interrupted write
        // leaves the previous list whole.
        File.WriteAllLines(caching + ".new", cached.Select(static entry => $"{entry.Key},{entry.Value}"));
        File.Move(caching + ".new", caching, overwrite: true);
    }

    /// <summary>Reads the list, which has "name,length,hash" lines, and finds the missing files. If any line is invalid or names a path
    /// outside the folder, the whole list is refused and no file is changed.</summary>
    public bool Compare(string list)
    {
        var all = new Dictionary<string, PatchInfo>(StringComparer.Ordinal);
        var bases = new HashSet<string>(StringComparer.Ordinal);
        var offered = 0L;
        // Set in advance, so that each early return for a bad or empty list leaves it true. It is
        // cleared before the disk is touched, so an I/O failure shows up in Error instead.
        IsListWrong = true;
        foreach (var line in list.Split('\n', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
        {
            // The sum covers all lines, also those of other languages. It can't overflow: both the
            // length and the sum so far are at most 2^40 when they are added.
            if (
                line.Split(',') is not [var name, var size, var hash, ..]
                || !long.TryParse(size, out var length)
                || length is < 0 or > MostBytes
                || (offered += length) > MostBytes
                || name != Path.GetFileName(name)
                || Resources.SafePath(folder, name) is null
            )
            {
                GLog.LogError($"The patch list has a line that can't be used: {line}");
                return false;
            }
            var info = new PatchInfo(name, length, hash);
            if (info.mPatchType == ePatchType.Bundle && name.Contains('.'))
            {
                // With Korean chosen, "hero.kr" is wanted and "hero.en" is skipped, but both
                // record "hero". That keeps an earlier download of "hero.en" from being deleted
                // below.
                bases.Add(info.BaseName);
                // Bundles of other languages are kept, but not downloaded.
                if (name.Split('.')[1] != Startup.VariantOf(info.BaseName))
                    continue;
            }
            all[name] = info;
        }
        if (all.Count == 0)
            return false;
        IsListWrong = false;
        try
        {
            Directory.CreateDirectory(folder);
            // The keys are copied because Forget removes entries during the loop. An entry goes if
            // it was stored with NoHash, or if the list has neither its name nor its base name.
            foreach (var old in _cached.Keys.ToList())
                if (_cached[old].Contains(NoHash) || !all.ContainsKey(old) && !bases.Contains(old.Split('.')[0]))
                    Forget(old);
            // Reading the installed files takes the most time, so use all cores.
            var missing = all.Values.Where(info => !IsDownloaded(info)).ToArray();
            // AsOrdered keeps each result at the index of its file, which the two filters below
            // depend on.
            var shipped = missing.AsParallel().AsOrdered().Select(IsShipped).ToArray();
            mPatchList = [.. missing.Where((_, index) => !shipped[index])];
            // Delete old downloads, because they would be used in place of the installed files.
            foreach (var info in missing.Where((_, index) => shipped[index]))
                Forget(info.mName);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            _error = error.Message;
            return false;
        }
        mTotalSize = mPatchList.Sum(info => info.mLength);
        // With nothing to download, Done is already true without a call to Start.
        _done = mPatchList.Count == 0;
        return true;
    }

    /// <summary>Deletes a file, so that the next comparison counts it as missing.</summary>
    public void Forget(string name)
    {
        // The entry goes first, so the file counts as missing in memory even if deleting it then
        // fails. The caching file isn't rewritten here, but by the next finished download.
        _cached.Remove(name);
        if (Resources.SafePath(folder, name) is not { } path || !File.Exists(path))
            return;
        Resources.Renew(name);
        File.Delete(path);
    }

    /// <summary>
    /// Compares only the recorded hash and the length, without reading the content; that is left to
    /// CheckDownloads. A file without an entry yields null, which doesn't equal the listed hash.
    /// </summary>
    bool IsDownloaded(PatchInfo info)
    {
        var file = new FileInfo(Path.Combine(folder, info.mName));
        return _cached.GetValueOrDefault(info.mName) == info.mHash
            && (file.Exists ? file.Length == info.mLength : info.mPatchType == ePatchType.PopcornFX);
    }

    // A file that can't be read counts as missing.
    bool IsShipped(PatchInfo info)
    {
        var file = new FileInfo(Path.Combine(Shipped, info.mName));
        try
        {
            return Shipped.Length > 0 && file.Exists && file.Length == info.mLength && IsHashOf(info.mHash, file.FullName);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            GLog.LogWarning($"{info.mName} can't be read and will be downloaded: {error.Message}");
            return false;
        }
    }

    static bool IsHashOf(string hash, string path)
    {
        using var content = File.OpenRead(path);
        return Convert.ToHexString(MD5.HashData(content)).Equals(hash, StringComparison.OrdinalIgnoreCase);
    }

    public void Start() => Background.Run(Run);

    void Run()
    {
        using var client = new HttpClient { Timeout = Patience };
        client.DefaultRequestHeaders.CacheControl = new CacheControlHeaderValue { NoCache = true };
        // The inner loop repeats one file until Fetch returns an empty reason. With 4 tries and a
        // pause of 5000 ms, a file that keeps failing is fetched 4 times with 3 pauses, at least
        // 15 seconds, before Error is set and the thread ends.
        for (_index = 0; _index < mPatchList.Count && !_stop.IsCancellationRequested; _index++)
        for (var attempt = 1; ; attempt++)
        {
            var reason = Fetch(client, mPatchList[_index]);
            if (reason.Length == 0)
                break;
            DropPart(mPatchList[_index].mName);
            // A retry starts from the first byte. Without the reset, its bytes would be added to
            // those of the failed attempt and Receive would reject the file as too long.
            Interlocked.Exchange(ref _received, 0);
            // Checked before the number of tries, so that stopping isn't reported as an error.
            if (_stop.IsCancellationRequested)
                return;
            if (attempt == Tries)
            {
                _error = reason;
                return;
            }
            // Stopping ends this wait at once. The next Fetch then fails on the cancelled token
            // and the check above returns.
            _stop.Token.WaitHandle.WaitOne(PauseMs);
        }
        _done = true;
    }

    void DropPart(string name)
    {
        try
        {
            File.Delete(Path.Combine(folder, name + ".part"));
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            GLog.LogWarning("An incomplete download can't be deleted: " + error.Message);
        }
    }

    // The old file is replaced only after the new one is complete.
    string Fetch(HttpClient client, PatchInfo info)
    {
        var path = Path.Combine(folder, info.mName);
        try
        {
            Receive(client, info, path + ".part");
            // A connection can end early without an exception, so the length is compared before
            // the hash is computed.
            if (new FileInfo(path + ".part").Length != info.mLength)
                return $"the download of {info.mName} is incomplete";
            // Some servers send another kind of hash, which can't be checked.
            if (info.mHash.Length == NoHash.Length && info.mHash != NoHash && !IsHashOf(info.mHash, path + ".part"))
                return $"{info.mName} differs from its hash in the patch list";
            // Opening the bundle tests that it is readable, also when its hash couldn't be
            // checked. It is closed again before the file is moved.
            if (info.mPatchType == ePatchType.Bundle)
                Bundle.Open(path + ".part").Dispose();
            Resources.Renew(info.mName);
            File.Move(path + ".part", path, overwrite: true);
            // Reset before the sum grows: Received may fall short for a moment, but doesn't count
            // the file twice.
            Interlocked.Exchange(ref _received, 0);
            Interlocked.Add(ref _accumulated, info.mLength);
            // The entry follows the move, so a stop in between only costs another download. The
            // name is queued last, when file and list are both in place.
            _cached[info.mName] = info.mHash;
            WriteCaching(folder, _cached);
            _finished.Enqueue(info.mName);
            return "";
        }
        catch (Exception error)
            when (error
                    is HttpRequestException
                        or IOException
                        or OperationCanceledException
                        or UnauthorizedAccessException
                        or InvalidDataException
            )
        {
            _full = IsFull(error);
            return error.Message;
        }
    }

    static bool IsFull(Exception error)
    {
        // The Windows value is the Win32 disk-full code 112 (0x70) as an HRESULT, which is
        // negative as an int and so needs unchecked. On Unix, .NET puts the plain error number
        // there, and 28 means that no space is left.
        const int windows = unchecked((int)0x80070070),
            unix = 28;
        return error is IOException && error.HResult is windows or unix;
    }

    void Receive(HttpClient client, PatchInfo info, string path)
    {
        // Returning after the headers lets the body be streamed to disk instead of held in memory,
        // but the client's timeout no longer covers the body.
        using var answer = client
            .GetAsync(AddressOf(info.mName), HttpCompletionOption.ResponseHeadersRead, _stop.Token)
            .GetAwaiter()
            .GetResult();
        if (!answer.IsSuccessStatusCode)
            throw new IOException($"{info.mName}: the server answered {(int)answer.StatusCode}");
        using var body = answer.Content.ReadAsStream(_stop.Token);
        using var file = File.Create(path);
        var buffer = new byte[Piece];
        while (true)
        {
            // The timeout also applies while a file is being received.
            using var silence = CancellationTokenSource.CreateLinkedTokenSource(_stop.Token);
            // The time starts anew with each piece, so a slow file may take far longer than 30
            // seconds as long as data keeps coming.
            silence.CancelAfter(Patience);
            var read = body.ReadAsync(buffer, silence.Token).AsTask().GetAwaiter().GetResult();
            if (read == 0)
                return;
            file.Write(buffer, 0, read);
            // Stops a body that exceeds its listed length after at most one extra piece. For
            // 100000 bytes, reads of 81920 and 18080 pass, and one more byte throws.
            if (Interlocked.Add(ref _received, read) > info.mLength)
                throw new IOException($"{info.mName} is longer than it should be");
        }
    }

    /// <summary>
    /// Only signals the thread and doesn't wait for it, so it may still be using the token for a
    /// moment.
    /// </summary>
    public void Dispose() => _stop.Cancel();
}

public enum ePatchType
{
    Bundle,
    Video,
    PopcornFX,
}

public enum eErrorType
{
    None,
    Already_Created_Thread,
    Invalid_File_Size,
    Exception,
}
