using System.Collections.Frozen;
using System.Globalization;
using System.Text.RegularExpressions;

namespace Vandor.LocalServer;

/// <summary>What heroes, guilds and their ranks may be called, and which names nobody can tell apart.</summary>
public static partial class Names
{
    // Cyrillic letters and the Latin ones that look the same, Latin ones among themselves, and kana beside each other and beside Chinese signs.
    const string Twins = "АВЕКМНОРСТУХЅІЈԚԜҮаеорсухѕіјһԁԛԝүёЁїЇ" + "ɑɡǀƖIÐƉ" + "へべぺりカロニハエタトー",
        Shapes = "ABEKMHOPCTYXSlJQWYaeopcyxsijhdqwyëËïÏ" + "aglllĐĐ" + "ヘベペリ力口二八工夕卜一";

    static readonly FrozenDictionary<char, char> ShapeOf = Twins
        .Zip(Shapes)
        .ToFrozenDictionary(static pair => pair.First, static pair => pair.Second);

    // The letters that the windows take where a name is typed.
    [GeneratedRegex(
        @"^(?![0-9])[\u00C0-\u00FF\u0100-\u02AF\u0400-\u052F\u0600-\u06FF\u0750-\u077F\u0900-\u097F\u0B80-\u0BFF\u0E00-\u0E7F\u0E80-\u0EFF\u1000-\u109F\u1700-\u171F\u1780-\u17FF\u3040-\u30FF\u3400-\u4DBF\u4E00-\u9FFFa-zA-Z0-9가-힣]{2,10}\z"
    )]
    private static partial Regex OfLetters();

    /// <summary>Signs that only change the letter before them can't stand alone, and some are never seen.</summary>
    public static bool IsGood(string? name) => name is not null && OfLetters().IsMatch(name) && name.Any(char.IsLetter);

    public static bool AreAlike(string one, string other) =>
        string.Equals(one, other, StringComparison.OrdinalIgnoreCase) || Look(one) == Look(other);

    static string Look(string name) =>
        string.Concat(name.Where(IsSeen).Select(static letter => ShapeOf.GetValueOrDefault(letter, letter))).ToLowerInvariant();

    // Two Khmer vowels are there for machines alone.
    static bool IsSeen(char letter) =>
        letter is not ('\u17B4' or '\u17B5')
        && char.GetUnicodeCategory(letter) is not (UnicodeCategory.Format or UnicodeCategory.OtherNotAssigned);
}
