namespace Vandor.Play.Tests;

/// <summary>The frames of the play tests: 60 a second, as in the game. VANDOR_TEST_FRAMES gives another number, or is "uneven": about 60 a
/// second, with a hitch every few seconds.</summary>
static class Frames
{
    static readonly string Wanted = Environment.GetEnvironmentVariable("VANDOR_TEST_FRAMES") ?? "";
    static readonly bool IsUneven = Wanted == "uneven";
    static readonly int Rate = IsUneven || Wanted == "" ? 60 : int.Parse(Wanted);
    static Random _dice = new(5);

    /// <summary>Gives each game the same sequence of uneven frames.</summary>
    public static void Reset() => _dice = new(5);

    /// <summary>Runs one frame, and returns its length in seconds.</summary>
    public static float Step()
    {
        var seconds = 1f / Rate;
        if (IsUneven)
            seconds = _dice.Next(200) == 0 ? 0.1f + 0.15f * _dice.NextSingle() : seconds * (0.7f + 0.6f * _dice.NextSingle());
        Runtime.Step(seconds);
        return seconds;
    }

    /// <summary>Runs frames for this many seconds. Unlike <see cref="Game.Settle"/>, it also counts the time of a disconnect.</summary>
    public static void Run(float seconds)
    {
        while (seconds > 0)
            seconds -= Step();
    }

    /// <summary>True in one frame of each period of about this many seconds.</summary>
    public static bool Every(double seconds) => Clock.Frame % Math.Max(1, (int)Math.Round(seconds * Rate)) == 0;
}
