using System.Collections.Frozen;
using System.Globalization;
using System.Text.RegularExpressions;

namespace Vandor.LocalServer;

/// <summary>Rules for the names of heroes, guilds and guild ranks. Also finds names that look the same.</summary>
public static partial class Names
{
    // Pairs of letters that look the same: Cyrillic and Latin ones, some Latin ones, and kana with each other or with Chinese characters.
    const string Twins = "АВЕКМНОРСТУХЅІЈԚԜҮаеорсухѕіјһԁԛԝүёЁїЇ" + "ɑɡǀƖIÐƉ" + "へべぺりカロニハエタトー",
        Shapes = "ABEKMHOPCTYXSlJQWYaeopcyxsijhdqwyëËïÏ" + "aglllĐĐ" + "ヘベペリ力口二八工夕卜一";

    static readonly FrozenDictionary<char, char> ShapeOf = Twins
        .Zip(Shapes)
        .ToFrozenDictionary(static pair => pair.First, static pair => pair.Second);

    // The same letters that the client's input fields for names accept.
    [GeneratedRegex(
        @"^(?![0-9])[\u00C0-\u00FF\u0100-\u02AF\u0400-\u052F\u0600-\u06FF\u0750-\u077F\u0900-\u097F\u0B80-\u0BFF\u0E00-\u0E7F\u0E80-\u0EFF\u1000-\u109F\u1700-\u171F\u1780-\u17FF\u3040-\u30FF\u3400-\u4DBF\u4E00-\u9FFFa-zA-Z0-9가-힣]{2,10}\z"
    )]
    private static partial Regex OfLetters();

    /// <summary>Whether a name is allowed. It needs a real letter, as it could otherwise consist of invisible or combining
    /// characters.</summary>
    public static bool IsGood(string? name) => name is not null && OfLetters().IsMatch(name) && name.Any(char.IsLetter);

    public static bool AreAlike(string one, string other) =>
        string.Equals(one, other, StringComparison.OrdinalIgnoreCase) || Look(one) == Look(other);

    static string Look(string name) =>
        string.Concat(name.Where(IsSeen).Select(static letter => ShapeOf.GetValueOrDefault(letter, letter))).ToLowerInvariant();

    // Two Khmer vowel characters are never displayed.
    static bool IsSeen(char letter) =>
        letter is not ('\u17B4' or '\u17B5')
        && char.GetUnicodeCategory(letter) is not (UnicodeCategory.Format or UnicodeCategory.OtherNotAssigned);
}
