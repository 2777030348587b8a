using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using Vandor.Base;

namespace Vandor.Engine;

/// <summary>Text file of "key=value" lines with escaped line ends. It is written beside the old file and then renamed, so that a crash
/// leaves the old one intact. Files with login secrets (<c>ownerOnly</c>) can't be recreated, so each of their lines ends with a checksum,
/// and a second copy replaces a damaged file.</summary>
sealed class TextStore(string fileName, bool ownerOnly)
{
    /// <summary>Last line of a file with checksums. If it is missing, the file was truncated.</summary>
    const string End = ".";

    readonly Dictionary<string, string> _values = [];
    bool _read,
        _changed;

    string FilePath => Path.Combine(Device.DataFolder, fileName);

    Dictionary<string, string> Values
    {
        get
        {
            if (_read)
                return _values;
            _read = true;
            if (Device.DataFolder.Length > 0 && !TryRead(FilePath) && ownerOnly)
                TryRead(CopyPath);
            return _values;
        }
    }

    string CopyPath => FilePath + ".copy";

    /// <summary>Reads all undamaged lines; returns whether the file was complete and undamaged.</summary>
    bool TryRead(string path)
    {
        if (!File.Exists(path))
            return false;
        var (isWhole, isEnded) = (true, !ownerOnly);
        try
        {
            foreach (var line in File.ReadLines(path))
            {
                if (ownerOnly && line == End)
                {
                    isEnded = true;
                    continue;
                }
                var (equals, end) = (line.IndexOf('='), ownerOnly ? line.LastIndexOf('=') : -1);
                // Files from older versions have neither a copy nor checksums.
                if (end == equals && !File.Exists(CopyPath))
                    end = -1;
                if (equals <= 0 || end >= 0 && line[(end + 1)..] != SumOf(line[..end]))
                    isWhole = false;
                else
                    _values.TryAdd(Unescape(line[..equals]), Unescape(end < 0 ? line[(equals + 1)..] : line[(equals + 1)..end]));
            }
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error($"{fileName} can't be read: {error.Message}");
            return false;
        }
        return isWhole && isEnded;
    }

    public void Reach()
    {
        try
        {
            if (File.Exists(FilePath))
                File.OpenRead(FilePath).Dispose();
        }
        catch (UnauthorizedAccessException error)
        {
            // Callers report an UnauthorizedAccessException as a problem of the folder, but here only the file is unreadable; its message
            // names the file.
            throw new IOException(error.Message, error);
        }
    }

    static string SumOf(string line) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(line)).AsSpan(0, 4));

    static string Escape(string text) => text.Replace("%", "%25").Replace("=", "%3d").Replace("\n", "%0a").Replace("\r", "%0d");

    static string Unescape(string text) => text.Replace("%0d", "\r").Replace("%0a", "\n").Replace("%3d", "=").Replace("%25", "%");

    public string? Get(string key) => Values.GetValueOrDefault(key);

    public void Set(string key, string? value)
    {
        if (value is null ? Values.Remove(key) : Values.GetValueOrDefault(key) != value)
        {
            if (value is not null)
                Values[key] = value;
            _changed = true;
        }
    }

    public void Forget()
    {
        _values.Clear();
        _read = _changed = false;
    }

    public void Save()
    {
        if (!_changed || Device.DataFolder.Length == 0)
            return;
        try
        {
            Directory.CreateDirectory(Device.DataFolder);
            foreach (var path in ownerOnly ? (string[])[CopyPath, FilePath] : [FilePath])
                Write(path);
            _changed = false;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error($"{fileName} can't be saved: {error.Message}");
        }
    }

    void Write(string path)
    {
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (ownerOnly && !OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        File.Delete(path + ".new");
        using (var file = new FileStream(path + ".new", options))
        {
            using var writer = new StreamWriter(file);
            foreach (var (key, value) in Values)
            {
                var line = Escape(key) + "=" + Escape(value);
                writer.WriteLine(ownerOnly ? line + "=" + SumOf(line) : line);
            }
            if (ownerOnly)
                writer.WriteLine(End);
            writer.Flush();
            // Flush to the disk before renaming: otherwise a power failure could leave an empty file under the final name.
            file.Flush(flushToDisk: ownerOnly);
        }
        File.Move(path + ".new", path, overwrite: true);
    }
}

/// <summary>Store for small settings by key, kept between starts. A missing key gives the caller's default.</summary>
public static class Preferences
{
    static readonly TextStore Store = new("preferences.txt", ownerOnly: false);

    static Preferences() => Runtime.OnStart(Store.Forget);

    public static int GetInt(string key, int fallback = 0) =>
        int.TryParse(Store.Get(key), NumberStyles.Integer, CultureInfo.InvariantCulture, out var value) ? value : fallback;

    public static string GetText(string key, string fallback = "") => Store.Get(key) ?? fallback;

    public static void Set(string key, int value) => Store.Set(key, value.ToString(CultureInfo.InvariantCulture));

    public static void Set(string key, float value) => Store.Set(key, value.ToString("R", CultureInfo.InvariantCulture));

    public static void Set(string key, string value) => Store.Set(key, value ?? "");

    public static bool Has(string key) => Store.Get(key) is not null;

    public static void Delete(string key) => Store.Set(key, null);

    public static void Save() => Store.Save();
}

/// <summary>Store for tokens and passwords, in a file that only its owner can read. Its values are never logged, and each change is saved
/// at once.</summary>
public static class Secrets
{
    static readonly TextStore Store = new("secrets.txt", ownerOnly: true);

    static Secrets() => Runtime.OnStart(Store.Forget);

    /// <summary>Throws if the file exists but can't be read: the client would otherwise sign in as a new player and overwrite the login
    /// that leads to the player's heroes.</summary>
    public static void Reach() => Store.Reach();

    public static string Get(string key) => Store.Get(key) ?? "";

    public static void Set(string key, string value)
    {
        Store.Set(key, value);
        Store.Save();
    }

    public static void Delete(string key)
    {
        Store.Set(key, null);
        Store.Save();
    }

    /// <summary>Tries again to write what couldn't be written before, for instance on a full disk.</summary>
    public static void Save() => Store.Save();
}
