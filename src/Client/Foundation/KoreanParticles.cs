using System.Text.RegularExpressions;

namespace Vandor.Client;

/// <summary>Chooses Korean particles. Their form depends on the sound before them, which is known only after a name was inserted: "을(를)"
/// becomes "을" or "를".</summary>
public static partial class KoreanParticles
{
    const int FirstSyllable = 0xAC00,
        LastSyllable = 0xD7A3,
        Endings = 28,
        Rieul = 8;

    [GeneratedRegex(
        @"(?<=(\S))(?<between>(?:\[[^\[\]]*\]|[""'”’)])*)(?:(?<closed>을|은|이|과|아)\((?<open>를|는|가|와|야)\)|\(이\)(?<link>라|랑|나|며)|\(으\)(?<way>로))"
    )]
    private static partial Regex Choices();

    public static string Fit(string text) =>
        text.Contains('(')
            ? Choices()
                .Replace(
                    text,
                    static match =>
                    {
                        var ending = EndingOf(match.Groups[1].Value[0]);
                        var between = match.Groups["between"].Value;
                        if (match.Groups["way"].Success)
                            return between + (ending is 0 or Rieul ? "로" : "으로");
                        if (match.Groups["link"].Success)
                            return between + (ending == 0 ? "" : "이") + match.Groups["link"].Value;
                        return between + match.Groups[ending == 0 ? "open" : "closed"].Value;
                    }
                )
            : text;

    /// <summary>Final consonant of a syllable, or 0. Digits and Latin letters count as they are pronounced.</summary>
    static int EndingOf(char last) =>
        last switch
        {
            >= (char)FirstSyllable and <= (char)LastSyllable => (last - FirstSyllable) % Endings,
            '1' or '7' or '8' or 'l' or 'L' or 'R' => Rieul,
            '0' or '3' or '6' or 'm' or 'n' or 'M' or 'N' or 'b' or 'c' or 'k' or 'p' or 't' => 1,
            _ => 0,
        };
}
