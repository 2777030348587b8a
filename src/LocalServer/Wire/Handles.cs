using System.Globalization;

namespace Vandor.LocalServer.Wire;

/// <summary>Limit of connections for each server. A process without free file handles can't even load its own code and crashes, so some are
/// reserved for the program itself, and further connections are refused.</summary>
static class Handles
{
    const int OfTheGame = 250,
        Servers = 3;

    public static int MostConnections { get; } = Math.Max(10, (Limit() - OfTheGame) / Servers);

    // The limit on Linux; other systems have no low one.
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
