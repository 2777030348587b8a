#nullable enable
namespace Vandor.Client;

/// <summary>Interface through which rules show something to the player. A rule first changes its records and then calls this. Only
/// questions return something, through a callback, so rules also work without a window. Each feature declares its part beside its rules,
/// and `GameScreen` implements it.</summary>
public partial interface IScreen
{
    void OpenWindow(eMenuType menu);

    /// <summary>Returns to the main screen.</summary>
    void CloseWindow();
}

public static partial class ConstUtil
{
    /// <summary>The implementation; set by the user interface before anything else runs.</summary>
    public static IScreen Screen { get; set; } = null!;
}
