using System.Globalization;

namespace Vandor.LocalServer.Wire;

/// <summary>
/// How many connections each server may hold. Where a process has no file handle left it can't even load its own code, and ends; so the game
/// keeps enough for itself, and whoever comes too many is sent away.
/// </summary>
static class Handles
{
    const int OfTheGame = 250,
        Servers = 3;

    public static int MostConnections { get; } = Math.Max(10, (Limit() - OfTheGame) / Servers);

    // Elsewhere there are always enough.
    static int Limit()
    {
        const string Name = "Max open files",
            Path = "/proc/self/limits";
        var line = File.Exists(Path)
            ? File.ReadLines(Path).FirstOrDefault(static line => line.StartsWith(Name, StringComparison.Ordinal))
            : null;
        var words = line?[Name.Length..].Split(' ', StringSplitOptions.RemoveEmptyEntries);
        return words is [var most, ..] && int.TryParse(most, CultureInfo.InvariantCulture, out var limit) ? limit : int.MaxValue;
    }
}
