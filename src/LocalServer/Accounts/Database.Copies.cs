using System.Text.Json;

namespace Vandor.LocalServer;

// The backup copies beside the file, and restoring from them when it is damaged, incomplete or was replaced by an older one.
public sealed partial class Database
{
    const int Copies = 3;

    /// <summary>Added to the version number after an older file was put back, so that all its new records count as newer than those of the
    /// replaced file.</summary>
    const long Leap = 1_000_000;

    string MendedPath => _path + ".mended";
    string StrangeLogPath => _path + ".strange-wal";
    string[] CopyPaths => [.. Directory.GetFiles(Folder, Path.GetFileName(_path) + ".copy-*").OrderDescending(StringComparer.Ordinal)];

    /// <summary>An unused file name beside the database.</summary>
    string NewPath(string kind)
    {
        var number = 1;
        while (File.Exists($"{_path}.{kind}-{number}"))
            number++;
        return $"{_path}.{kind}-{number}";
    }

    /// <summary>Makes a backup copy beside the file, unless one of the same version exists.</summary>
    public void Copy()
    {
        var path = $"{_path}.copy-{_version:D12}";
        if (!_isLasting || _connection is null || File.Exists(path))
            return;
        // The file must be on the disk first: if a copy were newer than its file, the next start would report lost records.
        Flush();
        var written = _path + ".new";
        File.Delete(written);
        CreatePrivate(written);
        try
        {
            using var command = Prepare("VACUUM INTO @path");
            command.Parameters.AddWithValue("@path", written);
            command.ExecuteNonQuery();
            FileMark.End(written, _isLasting);
            File.Move(written, path);
        }
        finally
        {
            // On a full disk an incomplete copy would only take up space.
            File.Delete(written);
        }
        foreach (var old in CopyPaths.Skip(Copies))
            File.Delete(old);
    }

    /// <summary>Moves away a log that belongs to another file. SQLite would otherwise mix its pages into the file that was put
    /// back.</summary>
    void SetStrangeLogAside()
    {
        if (new FileInfo(LogPath) is { Exists: true, Length: > 0 } && FileMark.Of(_path).IsEnded)
            File.Move(LogPath, StrangeLogPath, overwrite: true);
    }

    void TakeCopies(Salvage salvage)
    {
        foreach (var copy in CopyPaths)
            try
            {
                salvage.Take(File.ReadAllBytes(copy), []);
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                Log.Error($"{copy} can't be read: {error.Message}");
            }
        salvage.Take([], ReadIfThere(StrangeLogPath));
    }

    /// <summary>Compares the file with its copies. If they are newer, the file has lost the end of its log, or somebody has put an older one back.</summary>
    /// <param name="isCut">Whether the log is missing though it was never merged into the file.</param>
    void CompareWithCopies(FileMark mark, bool isCut)
    {
        var copies = new Salvage();
        TakeCopies(copies);
        var forms = new Dictionary<string, Form>(StringComparer.Ordinal);
        using (var command = Prepare("SELECT name, version, seal FROM record"))
        using (var rows = command.ExecuteReader())
            while (rows.Read())
                forms[rows.GetString(0)] = new(rows.GetInt64(1), rows.GetInt64(2));
        var newer = copies.NewerThan(forms).Where(name => name != DamageRecord).Order(StringComparer.Ordinal).ToArray();
        if (newer.Length == 0 && !isCut)
            return;
        FoldAtEnd(false);
        Close();
        if (newer.Length == 0 || !mark.IsEnded && mark.Run != 0 && CopyPaths is [var newest, ..] && FileMark.Of(newest).Run == mark.Run)
        {
            Log.Error($"The newest changes to {_path} are missing");
            Mend(isCut: true);
        }
        else
            PutAside(copies, newer);
    }

    /// <summary>Goes on with an older file that somebody has put back. The newer records are written to a file beside it, and the newer
    /// copies are deleted.</summary>
    void PutAside(Salvage copies, string[] newer)
    {
        var damage = new Damage
        {
            File = NewPath("newer"),
            Missed = newer,
            IsPutBack = true,
            IsNew = true,
        };
        Log.Warning(
            $"{_path} was replaced by an older file. The newer records are now in {damage.File}: {string.Join(", ", newer.Select(Shown))}"
        );
        WriteFile([.. copies.Found], damage.File);
        ReadAgain();
        _version = Math.Max(_version, copies.Newest.Values.Max(static form => form.Version)) + Leap;
        Write([(DamageRecord, JsonSerializer.SerializeToUtf8Bytes(damage))]);
        foreach (var copy in CopyPaths)
            File.Delete(copy);
    }

    /// <summary>Makes a new file from the sound records of the damaged one, and takes the others from the copies.</summary>
    /// <param name="isCut">Whether the log is lost. Changes since the newest copy are then unknown, so every record counts as possibly older.</param>
    void Mend(bool isCut = false)
    {
        var salvage = new Salvage();
        salvage.Take(ReadIfThere(_path), ReadIfThere(LogPath));
        var known = salvage.Newest.ToDictionary(StringComparer.Ordinal);
        TakeCopies(salvage);
        var missed = (isCut ? salvage.Newest.Keys : salvage.Missed.Union(salvage.NewerThan(known)))
            .Where(static name => name != DamageRecord)
            .ToHashSet(StringComparer.Ordinal);
        var damage = new Damage
        {
            File = NewPath("damaged"),
            Missed = [.. missed.Order(StringComparer.Ordinal)],
            IsAll = salvage.Newest.Count == 0,
            IsNew = true,
        };
        // The restored forms get the newest version number, so that a damaged copy with a newer form can't replace them later.
        var version = salvage.Newest.Values.Select(static form => form.Version).DefaultIfEmpty().Max() + 1;
        var found = salvage.Found.Where(static record => record.Name != DamageRecord).ToDictionary(static record => record.Name);
        foreach (var name in missed)
            found[name] = new Kept(name, version, found.GetValueOrDefault(name)?.Body ?? []);
        Log.Error(
            $"{found.Count} records were restored. The damaged file is now {damage.File}. Older than before, or lost: "
                + (damage.Missed.Length == 0 ? "nothing" : string.Join(", ", damage.Missed.Select(Shown)))
        );
        Replace([.. found.Values, new Kept(DamageRecord, version, JsonSerializer.SerializeToUtf8Bytes(damage))]);
        ReadAgain();
    }

    void ReadAgain()
    {
        if (!TryRead())
            throw new InvalidDataException($"{_path} can't be read, although it was only just written.");
    }

    /// <summary>Writes these records to a new file and puts it in the database's place. The old file is kept under another name.</summary>
    void Replace(List<Kept> records)
    {
        WriteFile(records, MendedPath);
        FinishMending();
    }

    void WriteFile(List<Kept> records, string path)
    {
        var written = _path + ".new";
        File.Delete(written);
        File.Delete(written + "-wal");
        Connect(written);
        Begin();
        _begin.ExecuteNonQuery();
        for (var row = 0; row < records.Count; row++)
            Put(row + 1, records[row]);
        _commit.ExecuteNonQuery();
        Close();
        FileMark.End(written, _isLasting);
        File.Move(written, path, overwrite: true);
    }

    /// <summary>Puts the repaired file in the damaged one's place. Also called at the start, in case the process died in between.</summary>
    void FinishMending()
    {
        if (!File.Exists(MendedPath))
            return;
        var aside = NewPath("damaged");
        if (File.Exists(LogPath))
            File.Move(LogPath, aside + "-wal", overwrite: true);
        if (File.Exists(_path))
            File.Move(_path, aside);
        File.Move(MendedPath, _path);
    }
}
