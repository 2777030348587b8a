using System.Collections.Concurrent;

namespace Vandor.Client;

/// <summary>One file that the patch server offers.</summary>
public sealed record PatchInfo(string mName, long mLength, string mHash);

/// <summary>The list of files, what of it is here already, and the thread that fetches the rest.</summary>
public sealed class PatchThread(string address, int version, string folder) : IDisposable
{
    const int Tries = 4,
        PauseMs = 2000,
        Piece = 81920;
    const string CachingFile = "caching.txt";

    readonly Dictionary<string, string> _cached = ReadCaching(folder);
    readonly CancellationTokenSource _stop = new();
    readonly ConcurrentQueue<string> _finished = new();
    long _received,
        _accumulated;
    volatile int _index;

    public List<PatchInfo> mPatchList { get; private set; } = [];
    public long mTotalSize { get; private set; }
    public int _CurPatchIndex => _index;
    public long Received => Interlocked.Read(ref _accumulated) + Interlocked.Read(ref _received);
    public string Error { get; private set; } = "";
    public bool Done { get; private set; }

    public string AddressOf(string name) => $"{address}{Uri.EscapeDataString(name)}?v={version}";

    public bool TryTakeFinished(out string name) => _finished.TryDequeue(out name);

    static Dictionary<string, string> ReadCaching(string folder)
    {
        var path = Path.Combine(folder, "..", CachingFile);
        var cached = new Dictionary<string, string>(StringComparer.Ordinal);
        if (File.Exists(path))
            foreach (var line in File.ReadAllLines(path))
                if (line.Split(',') is [var name, var hash, ..])
                    cached.TryAdd(name, hash);
        return cached;
    }

    /// <summary>Reads "name,length,hash" lines. A list that names places outside the folder, or nonsense, is refused whole.</summary>
    public bool Compare(string list)
    {
        var all = new Dictionary<string, PatchInfo>(StringComparer.Ordinal);
        foreach (var line in list.Split('\n', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
        {
            if (
                line.Split(',') is not [var name, var size, var hash, ..]
                || !long.TryParse(size, out var length)
                || length < 0
                || Resources.SafePath(folder, name) is null
            )
            {
                GLog.LogError("The patch list has a line that can't be used.");
                return false;
            }
            all[name] = new(name, length, hash);
        }
        if (all.Count == 0)
            return false;
        Directory.CreateDirectory(folder);
        // Files that the server no longer knows only take room.
        foreach (var old in _cached.Keys.Where(name => !all.ContainsKey(name)).ToList())
        {
            _cached.Remove(old);
            if (Resources.SafePath(folder, old) is { } path && File.Exists(path))
                File.Delete(path);
        }
        mPatchList =
        [
            .. all.Values.Where(info =>
                _cached.GetValueOrDefault(info.mName) != info.mHash
                || new FileInfo(Path.Combine(folder, info.mName)) is not { Exists: true } file
                || file.Length != info.mLength
            ),
        ];
        mTotalSize = mPatchList.Sum(info => info.mLength);
        Done = mPatchList.Count == 0;
        return true;
    }

    public void Start() => new Thread(Run) { IsBackground = true, Name = "patch" }.Start();

    void Run()
    {
        using var client = new HttpClient { Timeout = TimeSpan.FromSeconds(30) };
        for (_index = 0; _index < mPatchList.Count && !_stop.IsCancellationRequested; _index++)
        for (var attempt = 1; ; attempt++)
        {
            var reason = Fetch(client, mPatchList[_index]);
            if (reason.Length == 0)
                break;
            Interlocked.Exchange(ref _received, 0);
            if (_stop.IsCancellationRequested)
                return;
            if (attempt == Tries)
            {
                Error = reason;
                return;
            }
            _stop.Token.WaitHandle.WaitOne(PauseMs);
        }
        Done = true;
    }

    // A file takes its place only when it has come whole, so an old one serves until then.
    string Fetch(HttpClient client, PatchInfo info)
    {
        var path = Path.Combine(folder, info.mName);
        try
        {
            using (
                var answer = client
                    .GetAsync(AddressOf(info.mName), HttpCompletionOption.ResponseHeadersRead, _stop.Token)
                    .GetAwaiter()
                    .GetResult()
            )
            {
                if (!answer.IsSuccessStatusCode)
                    return $"{info.mName}: the server answered {(int)answer.StatusCode}";
                using var body = answer.Content.ReadAsStream(_stop.Token);
                using var file = File.Create(path + ".part");
                var buffer = new byte[Piece];
                for (int read; (read = body.Read(buffer)) > 0; )
                {
                    file.Write(buffer, 0, read);
                    if (Interlocked.Add(ref _received, read) > info.mLength)
                        return $"{info.mName} is longer than it should be";
                }
            }
            if (new FileInfo(path + ".part").Length != info.mLength)
                return $"{info.mName} came incomplete";
            Resources.Renew(info.mName);
            File.Move(path + ".part", path, overwrite: true);
            Interlocked.Exchange(ref _received, 0);
            Interlocked.Add(ref _accumulated, info.mLength);
            _cached[info.mName] = info.mHash;
            File.WriteAllLines(Path.Combine(folder, "..", CachingFile), _cached.Select(entry => $"{entry.Key},{entry.Value}"));
            _finished.Enqueue(info.mName);
            return "";
        }
        catch (Exception error)
            when (error is HttpRequestException or IOException or OperationCanceledException or UnauthorizedAccessException)
        {
            return error.Message;
        }
    }

    public void Dispose() => _stop.Cancel();
}
