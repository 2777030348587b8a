using Microsoft.Data.Sqlite;
using Microsoft.Win32.SafeHandles;
using SQLitePCL;

namespace Vandor.LocalServer;

/// <summary>Database file of named records, each with a checksum (its seal). Records written together are saved together or not at all,
/// even if the process dies. The three newest backup copies lie beside the file, and damaged records are restored from them.</summary>
public sealed partial class Database : IDisposable
{
    internal const int PageSize = 4096;

    /// <summary>Size of the log at which it is merged into the file.</summary>
    const long LongestLog = 4000 * PageSize;

    // The index repeats each record's name and version, so that a damaged file still shows which records it has lost.
    const string Layout = """
        CREATE TABLE record (id INTEGER PRIMARY KEY, name TEXT NOT NULL, version INTEGER NOT NULL, seal INTEGER, body TEXT NOT NULL);
        CREATE INDEX newest ON record (name, version, seal);
        """;

    /// <summary>Name of the record that describes the last damage.</summary>
    public const string DamageRecord = "damage";

    readonly string _path;
    readonly bool _isLasting;
    readonly OrderedDictionary<string, byte[]> _records = new(StringComparer.Ordinal);
    readonly Dictionary<string, long> _rows = new(StringComparer.Ordinal);
    SqliteConnection? _connection;

    /// <summary>Handle for writing the file's mark. Closing it before the connection would release the connection's file locks.</summary>
    SafeFileHandle? _head;
    SqliteCommand _begin = null!,
        _write = null!,
        _commit = null!;
    readonly Lock _flush = new();
    long _version,
        _lastRow;
    int _isFlushing;
    bool _isLogBegun;

    /// <param name="path">The file, or a link to it. Its log and copies lie beside the real file.</param>
    /// <param name="isLasting">Whether the data must survive damaged files and a power failure. Tests don't need that.</param>
    public Database(string path, bool isLasting = true)
    {
        var isLink = new FileInfo(path) is { LinkTarget: not null };
        (_path, _isLasting) = (isLink ? File.ResolveLinkTarget(path, true)!.FullName : path, isLasting);
        if (isLink)
            RefuseMissingTarget(path);
        try
        {
            // Only the owner may read the folder: an account's id is enough to sign in as its guest.
            var folder = Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            if (!OperatingSystem.IsWindows())
                folder.UnixFileMode = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute;
            Open();
        }
        catch
        {
            Close();
            throw;
        }
    }

    /// <summary>All records by name, in the order in which they were added.</summary>
    public IReadOnlyDictionary<string, byte[]> Records => _records;

    /// <summary>Whether the file has no records yet.</summary>
    public bool IsNew { get; private set; }

    /// <summary>Stops the file from growing, like a full disk. For tests.</summary>
    public bool IsFull
    {
        set => Run($"PRAGMA max_page_count = {(value ? 1 : uint.MaxValue - 1)}");
    }

    /// <summary>Folder in which the file really lies, after following a link.</summary>
    public string Folder => Path.GetDirectoryName(_path)!;

    string LogPath => _path + "-wal";

    /// <summary>Refuses a link to a missing file, for instance on a disk that isn't mounted: a new file would look as if all heroes were
    /// lost. If a log or copy of the file is there, it can be restored.</summary>
    void RefuseMissingTarget(string link)
    {
        if (!Directory.Exists(Folder) || !Directory.EnumerateFiles(Folder, Path.GetFileName(_path) + "*").Any())
            throw new FileNotFoundException($"{Path.GetFileName(link)} is a link to {_path}, which is missing.");
    }

    void Open()
    {
        FinishMending();
        SetStrangeLogAside();
        var (mark, log) = (FileMark.Of(_path), ReadIfThere(LogPath));
        var isCut = mark.NeedsLog && !File.Exists(LogPath);
        if (IsAlone(log) || !Salvage.IsWhole(log) || !TryRead())
            Mend();
        else
            CompareWithCopies(mark, isCut);
        File.Delete(StrangeLogPath);
        IsNew = _records.Count == 0;
    }

    /// <summary>Whether the file is missing or empty while its log holds records. SQLite would take the file for a new one and delete the
    /// log.</summary>
    bool IsAlone(byte[] log)
    {
        if (log.Length == 0 || File.Exists(_path) && new FileInfo(_path).Length > 0)
            return false;
        var salvage = new Salvage();
        salvage.Take([], log);
        return salvage.Newest.Count > 0;
    }

    static byte[] ReadIfThere(string path) => File.Exists(path) ? File.ReadAllBytes(path) : [];

    void Connect(string path)
    {
        CreatePrivate(path);
        _head = FileMark.Open(path);
        _isLogBegun = false;
        var how = new SqliteConnectionStringBuilder
        {
            DataSource = path,
            Pooling = false,
            DefaultTimeout = 5,
        };
        _connection = new SqliteConnection(how.ToString());
        _connection.Open();
        // The log isn't merged into the file before the file has been checked, not even on closing.
        FoldAtEnd(false);
        Run(
            $"PRAGMA page_size = {PageSize}; PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = WAL;"
                + $"PRAGMA synchronous = {(_isLasting ? "NORMAL" : "OFF")}; PRAGMA wal_autocheckpoint = 0; PRAGMA journal_size_limit = 0"
        );
    }

    void FoldAtEnd(bool does) => raw.sqlite3_db_config(_connection!.Handle, raw.SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, does ? 0 : 1, out _);

    /// <summary>Starts a new log. The log's first entry marks the file as complete; only then the file itself is marked as needing its log.
    /// So any program that merges the log leaves a complete file, and a file whose log was lost can be recognised, whenever the process
    /// dies.</summary>
    void BeginLog()
    {
        var tellsTaken = $"PRAGMA user_version = {FileMark.LogTaken}";
        Run($"{tellsTaken}; PRAGMA wal_checkpoint(TRUNCATE); {tellsTaken}");
        if (_isLasting)
            Flush();
        FileMark.NeedLog(_head!);
        _isLogBegun = true;
    }

    /// <summary>Merges the log into the file and marks the file as complete. If the disk is too full for that, the log stays and is still
    /// needed.</summary>
    void EndRun()
    {
        try
        {
            Run("PRAGMA wal_checkpoint(TRUNCATE)");
        }
        catch (SqliteException error)
        {
            Log.Warning($"{LogPath} couldn't be merged into its database and is kept: {error.Message}");
        }
        FoldAtEnd(false);
        Close();
        if (new FileInfo(LogPath) is { Exists: true, Length: > 0 })
            return;
        FileMark.End(_path, _isLasting);
        File.Delete(LogPath);
    }

    /// <summary>Prepares the file for writing, and creates the tables in a new one.</summary>
    void Begin()
    {
        if (Ask("SELECT count(*) FROM sqlite_schema") is 0L)
            // The mark must be in the file itself, as the log may get lost.
            Run(
                $"BEGIN; {Layout} COMMIT; PRAGMA application_id = {FileMark.NewRun()}; PRAGMA user_version = {FileMark.LogTaken};"
                    + "PRAGMA wal_checkpoint(TRUNCATE)"
            );
        _begin = Prepare("BEGIN IMMEDIATE");
        _commit = Prepare("COMMIT");
        _write = Prepare("REPLACE INTO record VALUES (@id, @name, @version, @seal, CAST(@body AS TEXT))");
        foreach (var name in (string[])["@id", "@name", "@version", "@seal", "@body"])
            _write.Parameters.Add(new SqliteParameter { ParameterName = name });
        // An empty transaction fails here if the file's header declares it as read-only.
        _begin.ExecuteNonQuery();
        _commit.ExecuteNonQuery();
        FoldAtEnd(true);
    }

    static void CreatePrivate(string path)
    {
        var options = new FileStreamOptions
        {
            Mode = FileMode.OpenOrCreate,
            Access = FileAccess.ReadWrite,
            Share = FileShare.ReadWrite | FileShare.Delete,
        };
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        new FileStream(path, options).Dispose();
    }

    SqliteCommand Prepare(string text)
    {
        var command = _connection!.CreateCommand();
        command.CommandText = text;
        return command;
    }

    void Run(string text)
    {
        using var command = Prepare(text);
        command.ExecuteNonQuery();
    }

    object? Ask(string text)
    {
        using var command = Prepare(text);
        return command.ExecuteScalar();
    }

    /// <summary>The part of a record's name that may appear in the server's log: a full account id would let anybody sign in.</summary>
    public static string Shown(string name) => name[..Math.Min(name.Length, 16)];

    /// <summary>Reads all records; false if the file is damaged.</summary>
    bool TryRead()
    {
        _records.Clear();
        _rows.Clear();
        (_version, _lastRow) = (0, 0);
        try
        {
            FileMark.Begin(_path, _isLasting);
            Connect(_path);
            if (Ask("PRAGMA integrity_check(1)") is not "ok")
                return Fail("its integrity check failed");
            var setByHand = new List<(string, byte[]?)>();
            if (Ask("SELECT count(*) FROM sqlite_schema") is not 0L)
            {
                using var command = Prepare("SELECT id, name, version, seal, body FROM record ORDER BY id");
                using var rows = command.ExecuteReader();
                while (rows.Read())
                {
                    var record = new Kept(rows.GetString(1), rows.GetInt64(2), rows.GetFieldValue<byte[]>(4));
                    if (rows.IsDBNull(3))
                        setByHand.Add((record.Name, record.Body));
                    else if (rows.GetInt64(3) != record.Seal)
                        return Fail($"the checksum of '{Shown(record.Name)}' is wrong");
                    _rows.Add(record.Name, _lastRow = rows.GetInt64(0));
                    if (record.Body.Length > 0)
                        _records.Add(record.Name, record.Body);
                    _version = Math.Max(_version, record.Version);
                }
            }
            else if (CopyPaths.Length > 0 || Ask("PRAGMA page_count") is > 1L)
                return Fail("it is empty");
            Begin();
            if (setByHand.Count > 0)
                Write(setByHand);
            return true;
        }
        catch (SqliteException error) when (IsDamage(error))
        {
            return Fail(error.Message);
        }
        catch (Exception error) when (error is InvalidOperationException or InvalidCastException or ArgumentException)
        {
            return Fail(error.Message);
        }

        bool Fail(string why)
        {
            Log.Error($"{_path} is damaged: {why}");
            Close();
            return false;
        }
    }

    /// <summary>Whether an error comes from the file's content. The file is known to be writable and not in use elsewhere, so these codes
    /// leave no other cause.</summary>
    static bool IsDamage(SqliteException error) =>
        error.SqliteErrorCode is raw.SQLITE_CORRUPT or raw.SQLITE_NOTADB or raw.SQLITE_ERROR or raw.SQLITE_READONLY or raw.SQLITE_MISMATCH
        || error.SqliteExtendedErrorCode == raw.SQLITE_IOERR_SHORT_READ;

    /// <summary>Writes records, or removes those without a body. Once this returns, the changes survive the end of the process.</summary>
    public void Write(IReadOnlyList<(string Name, byte[]? Body)> changes)
    {
        if (_connection is null)
            WriteAnew();
        try
        {
            TryWrite(changes);
        }
        catch (SqliteException error) when (error.SqliteErrorCode is raw.SQLITE_CORRUPT or raw.SQLITE_NOTADB)
        {
            Log.Error($"{_path} was damaged while the server was running. All records are written to a new file", error);
            FoldAtEnd(false);
            WriteAnew();
            TryWrite(changes);
        }
    }

    /// <summary>Writes all records to a new file. If that fails the database stays closed, and the next write tries again.</summary>
    void WriteAnew()
    {
        Close();
        try
        {
            var names = _rows.Keys.ToList();
            Replace([.. names.Select(name => new Kept(name, _version + 1, _records.GetValueOrDefault(name) ?? []))]);
            for (var row = 0; row < names.Count; row++)
                _rows[names[row]] = row + 1;
            (_version, _lastRow) = (_version + 1, names.Count);
            FileMark.Begin(_path, _isLasting);
            Connect(_path);
            Begin();
        }
        catch
        {
            Close();
            throw;
        }
    }

    void TryWrite(IReadOnlyList<(string Name, byte[]? Body)> changes)
    {
        if (!_isLogBegun || new FileInfo(LogPath) is { Exists: true, Length: > LongestLog })
            BeginLog();
        var version = _version + 1;
        try
        {
            _begin.ExecuteNonQuery();
            foreach (var (name, body) in changes)
                Put(_rows.TryGetValue(name, out var row) ? row : _rows[name] = ++_lastRow, new Kept(name, version, body ?? []));
            _commit.ExecuteNonQuery();
        }
        catch
        {
            if (raw.sqlite3_get_autocommit(_connection!.Handle) == 0)
                Run("ROLLBACK");
            throw;
        }
        _version = version;
        foreach (var (name, body) in changes)
            if (body is null)
                _records.Remove(name);
            else
                _records[name] = body;
        if (_isLasting)
            FlushSoon();
    }

    // A removed record keeps its name and gets an empty body, so that no copy can bring it back.
    void Put(long row, Kept record)
    {
        _write.Parameters[0].Value = row;
        _write.Parameters[1].Value = record.Name;
        _write.Parameters[2].Value = record.Version;
        _write.Parameters[3].Value = record.Seal;
        _write.Parameters[4].Value = record.Body;
        _write.ExecuteNonQuery();
    }

    /// <summary>Flushes the file to the disk in the background, so that it survives a power failure. Answers don't wait for it, as it is
    /// too slow.</summary>
    void FlushSoon()
    {
        if (Interlocked.Exchange(ref _isFlushing, 1) == 1)
            return;
        _ = Task.Delay(200)
            .ContinueWith(
                _ =>
                {
                    Volatile.Write(ref _isFlushing, 0);
                    Flush();
                },
                TaskScheduler.Default
            );
    }

    void Flush()
    {
        // The database may close only after the flush: on Windows a deleted log keeps its name while it is open.
        using var _ = _flush.EnterScope();
        if (_connection is null)
            return;
        try
        {
            using var log = File.OpenHandle(LogPath, access: FileAccess.ReadWrite, share: FileShare.ReadWrite | FileShare.Delete);
            RandomAccess.FlushToDisk(log);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error($"{LogPath} couldn't be flushed to the disk: {error.Message}");
        }
    }

    void Close()
    {
        using var _ = _flush.EnterScope();
        _connection?.Dispose();
        _connection = null;
        _head?.Dispose();
        _head = null;
    }

    public void Dispose()
    {
        if (_connection is null)
            return;
        try
        {
            Copy();
        }
        catch (Exception error) when (error is SqliteException or IOException or UnauthorizedAccessException)
        {
            Log.Error($"{_path} couldn't be backed up", error);
        }
        EndRun();
    }
}
