#nullable enable
namespace Vandor.Client;

/// <summary>
/// What rules have to tell whoever plays. A rule changes its records first and then says here what is new; the screen shows it, where there
/// is one. Nothing comes back but the answer to a question, so that every rule goes on without a window. Each feature adds its part beside
/// its rules, and `GameScreen` shows it.
/// </summary>
public partial interface IScreen
{
    void OpenWindow(eMenuType menu);

    /// <summary>Back to the main screen, from which one leaves.</summary>
    void CloseWindow();
}

public static partial class ConstUtil
{
    /// <summary>Set by whoever draws the game, before anything runs.</summary>
    public static IScreen Screen { get; set; } = null!;
}
