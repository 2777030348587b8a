namespace Vandor.LocalServer;

/// <summary>What the players are told of a damaged file, or of an older one that was put back.</summary>
public sealed class Damage
{
    /// <summary>Where the damaged file lies now, or what was newer than the one that was put back.</summary>
    public string File { get; set; } = "";

    /// <summary>The records that are older than they were, or gone.</summary>
    public string[] Missed { get; set; } = [];

    /// <summary>The file is sound, only older than what lay beside it.</summary>
    public bool IsPutBack { get; set; }

    /// <summary>Nothing in it could be read, not even whose it was.</summary>
    public bool IsAll { get; set; }

    /// <summary>Nobody has read it since.</summary>
    public bool IsNew { get; set; }

    /// <summary>Accounts whose players have heard of it.</summary>
    public HashSet<string> Told { get; set; } = [];
}
