using Microsoft.Data.Sqlite;
using SQLitePCL;
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Messages for save errors, written so that a player can solve the problem.</summary>
public static class Trouble
{
    const int NoSpace = 28,
        ReadOnlyDisk = 30,
        SharingViolation = 32,
        LockViolation = 33,
        WouldBlock = 11,
        WouldBlockOnMac = 35,
        DiskFull = 112;

    public static Saying WordsFor(Exception error, string folder) =>
        error switch
        {
            SqliteException { SqliteErrorCode: raw.SQLITE_FULL } => Full(folder),
            SqliteException { SqliteErrorCode: raw.SQLITE_BUSY or raw.SQLITE_LOCKED } => Taken(folder),
            SqliteException { SqliteErrorCode: raw.SQLITE_READONLY or raw.SQLITE_PERM or raw.SQLITE_CANTOPEN } => NoRight(folder),
            UnauthorizedAccessException => NoRight(folder),
            IOException when (error.HResult & 0xffff) is NoSpace or DiskFull => Full(folder),
            IOException when (error.HResult & 0xffff) is ReadOnlyDisk => NoRight(folder),
            IOException when IsTaken(error) => Taken(folder),
            IOException or SqliteException => new(
                $"{folder} can't be used: {error.Message}",
                $"{folder} 폴더를 사용할 수 없습니다: {error.Message}"
            ),
            // Other errors, such as a missing library, have nothing to do with the folder.
            _ => new(error.GetBaseException().Message, error.GetBaseException().Message),
        };

    /// <summary>Whether another program has locked the file.</summary>
    public static bool IsTaken(Exception error) =>
        error is IOException
        && (error.HResult & 0xffff) is var code
        && (OperatingSystem.IsWindows() ? code is SharingViolation or LockViolation : code is WouldBlock or WouldBlockOnMac);

    static Saying Full(string folder) =>
        new(
            $"The disk with {folder} is full. Make some room on it.",
            $"{folder} 폴더가 있는 디스크가 가득 찼습니다. 공간을 확보해 주세요."
        );

    static Saying NoRight(string folder) =>
        new(
            $"The game isn't allowed to write in {folder}. Allow it, or choose another folder.",
            $"{folder} 폴더에 쓸 권한이 없습니다. 권한을 주거나 다른 폴더를 선택해 주세요."
        );

    static Saying Taken(string folder) =>
        new(
            $"Another program holds the files in {folder}. Close it.",
            $"다른 프로그램이 {folder} 폴더의 파일을 사용하고 있습니다. 그 프로그램을 닫아 주세요."
        );
}
