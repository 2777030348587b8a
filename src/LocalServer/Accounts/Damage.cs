namespace Vandor.LocalServer;

/// <summary>Record of a damaged save file, or of an older one that was put back, for the message to the players.</summary>
public sealed class Damage
{
    /// <summary>Path to which the damaged file was moved, or of the file with the newer records if an older one was put back.</summary>
    public string File { get; set; } = "";

    /// <summary>Names of the records that are now older than before, or lost.</summary>
    public string[] Missed { get; set; } = [];

    /// <summary>Whether the file was sound, but older than the copies beside it.</summary>
    public bool IsPutBack { get; set; }

    /// <summary>Whether nothing in the file could be read.</summary>
    public bool IsAll { get; set; }

    /// <summary>Whether the server hasn't started since the damage was found.</summary>
    public bool IsNew { get; set; }

    /// <summary>Ids of the accounts whose players have seen the message.</summary>
    public HashSet<string> Told { get; set; } = [];
}
