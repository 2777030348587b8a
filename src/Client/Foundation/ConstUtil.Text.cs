/*
 * Builds the texts that players read and checks the names and chat lines that they type. Texts
 * come from the locale tables by key, and StringFormatKey passes them on to StringFormat to fill
 * in values. The duration methods search Units and the Roman numerals walk through Roman; both
 * tables must stay sorted from large to small. Name and chat checks draw their words from
 * BannedWords, each with its own scope.
 */
using System.Text;
using System.Text.RegularExpressions;

namespace Vandor.Client;

/// <summary>Texts by key, formatting, durations, and checks for names.</summary>
public static partial class ConstUtil
{
    /// <summary>
    /// A year counts as 365 days and a month as 30, so twelve months are five days short of a year.
    /// </summary>
    public const int YEAR_TO_SECOND = 31536000,
        MONTH_TO_SECOND = 2592000,
        DAY_TO_SECOND = 86400,
        HOUR_TO_SECOND = 3600,
        MINUTE_TO_SECOND = 60;

    /// <summary>
    /// Searches take the first unit that fits, so the order matters, and the entry of 1 second must
    /// stay last as the fallback. A null Before leaves the unit out of "how long ago" texts.
    /// </summary>
    static readonly (int Seconds, string Name, string Before)[] Units =
    [
        (YEAR_TO_SECOND, "UI_CommonText_Year", "UI_CommonText_YearBefore"),
        (MONTH_TO_SECOND, "UI_CommonText_Month", null),
        (DAY_TO_SECOND, "UI_CommonText_Day", "UI_CommonText_DayBefore"),
        (HOUR_TO_SECOND, "UI_CommonText_Hour", "UI_CommonText_HourBefore"),
        (MINUTE_TO_SECOND, "UI_CommonText_Min", "UI_CommonText_MinBefore"),
        (1, "UI_CommonText_Sec", "UI_CommonText_SecBefore"),
    ];

    /// <summary>Text for a key. A missing text shows the key, so that the error is noticed.</summary>
    public static string GetLanguageText(string key) =>
        string.IsNullOrEmpty(key) ? ""
        : GExcelTableMgr.LocaleTable.TryGetData(key, out var row) ? row.Text
        : "No Language Text:" + key;

    /// <summary>
    /// Uses its own table and its own error text, so a missing key shows which table lacks it.
    /// </summary>
    public static string GetLanguageDialogText(string key) =>
        string.IsNullOrEmpty(key) ? ""
        : GExcelTableMgr.LocaleDialogTable.TryGetData(key, out var row) ? row.Text
        : "No Language Dialog Text:" + key;

    /// <summary>
    /// For most currencies the enum name is also the text key, so renaming a member breaks its
    /// text. The named cases have other keys, and None or an undefined value reads as gold.
    /// </summary>
    public static string GetTextByCurrencyType(eCurrencyType eType) =>
        GetLanguageText(
            eType switch
            {
                eCurrencyType.Currency_Lawful_Coin => "Currency_HonorCoin",
                eCurrencyType.Currency_ContentsCoin => "Currency_MarketTicket",
                eCurrencyType.None => "Currency_Gold",
                _ when Enum.IsDefined(eType) => eType.ToString(),
                _ => "Currency_Gold",
            }
        );

    /// <summary>
    /// An unknown zone gives a placeholder with its id instead of an empty name.
    /// </summary>
    public static string GetZoneName(int zoneID) =>
        GExcelTableMgr.ZoneTable.GetData(zoneID, out var row) ? GetLanguageText(row.Name) : $"무명Zone({zoneID})";

    /// <summary>Formats a text. If the number of arguments doesn't match the placeholders, returns the text unchanged.</summary>
    public static string StringFormat(string format, params object[] obj)
    {
        var count = 0;
        // Counts different plain placeholders from {0} to {6}. "{0} {0}" counts as one, and one
        // with a format such as "{0:00}" isn't counted.
        for (var i = 0; i < 7; i++)
            if (format.Contains($"{{{i}}}", StringComparison.Ordinal))
                count++;
        if (count != obj.Length)
            return format;
        try
        {
            return KoreanParticles.Fit(string.Format(format, obj));
        }
        catch (FormatException)
        {
            // Still possible when the count matches: "{0} {2}" with two arguments passes the
            // check, but index 2 has no value.
            return format;
        }
    }

    /// <summary>
    /// A missing key stays visible: its error text has no placeholders, so with arguments it comes
    /// back unchanged.
    /// </summary>
    public static string StringFormatKey(string key, params object[] obj) => StringFormat(GetLanguageText(key), obj);

    /// <summary>Duration in its two largest units.</summary>
    public static string ChangeTimeSecToTwoString(int sec)
    {
        // The comparison is strict, so exactly 3600 seconds are shown as 60 minutes, and 3661 as 1
        // hour 1 minute.
        var unit = Array.FindIndex(Units, entry => sec > entry.Seconds);
        // Covers zero and negative values, which match no unit, and also keeps unit + 1 inside the
        // table.
        if (unit < 0 || unit == Units.Length - 1)
            return sec + GetLanguageText(Units[^1].Name);
        var (seconds, name, _) = Units[unit];
        var (next, nextName, _) = Units[unit + 1];
        var text = sec / seconds + GetLanguageText(name);
        // Only the directly following unit is considered: 1 day and 2 minutes shows just the day,
        // because the rest holds no full hour.
        var rest = sec % seconds / next;
        return rest > 0 ? $"{text} {rest}{GetLanguageText(nextName)}" : text;
    }

    /// <summary>Duration in hours and minutes, leaving out a part that is zero.</summary>
    public static string HoursAndMinutes(long seconds)
    {
        var (hours, minutes) = (seconds / HOUR_TO_SECOND, seconds / MINUTE_TO_SECOND % 60);
        // Zero minutes are written only if there are no hours either, so 30 seconds give 0 minutes
        // and not an empty text.
        var text = minutes > 0 || hours == 0 ? minutes + GetLanguageText("UI_CommonText_Min") : "";
        return hours > 0 ? $"{hours}{GetLanguageText("UI_CommonText_Hour")} {text}".TrimEnd() : text;
    }

    public static string ChangeTimeSecToOneString(int sec, int round)
    {
        // The test for 1 second makes sure that First finds an entry, even for zero.
        var unit = Units.First(entry => sec > entry.Seconds || entry.Seconds == 1);
        // With 3601 seconds, a positive round gives 2 hours and a negative one gives 1. Nearest
        // rounding takes halves to the even number, so 2.5 becomes 2.
        return RoundToInt((float)sec / unit.Seconds, round) + GetLanguageText(unit.Name);
    }

    /// <summary>Text that says how long ago something was.</summary>
    public static string ChangeBeforeTimeSecToOneString(int sec, int round)
    {
        if (sec < 0)
        {
            GLog.Log("[Warning] Invalid Time Span " + sec);
            sec = 0;
        }
        // Months are skipped, so 40 days ago stays 40 days and isn't turned into a month.
        var unit = Units.First(entry => entry.Before != null && (sec > entry.Seconds || entry.Seconds == 1));
        return StringFormatKey(unit.Before, RoundToInt((float)sec / unit.Seconds, round));
    }

    /// <summary>Rounds up if round is positive, down if it is negative, otherwise to the nearest integer.</summary>
    public static int RoundToInt(float value, int round) =>
        (int)(
            round > 0 ? MathF.Ceiling(value)
            : round < 0 ? MathF.Floor(value)
            : MathF.Round(value)
        );

    /// <summary>
    /// The subtractive pairs must stand between the plain letters; without CM, 900 would become
    /// DCCCC.
    /// </summary>
    static readonly (string Letters, int Value)[] Roman =
    [
        ("M", 1000),
        ("CM", 900),
        ("D", 500),
        ("CD", 400),
        ("C", 100),
        ("XC", 90),
        ("L", 50),
        ("XL", 40),
        ("X", 10),
        ("IX", 9),
        ("V", 5),
        ("IV", 4),
        ("I", 1),
    ];

    public static string ChangeIntToRomanNumeric(int number)
    {
        // Zero and negative numbers have no Roman form, and 3999 is the largest that these letters
        // write with at most three in a row.
        if (number is < 1 or > 3999)
            return "";
        var text = new StringBuilder();
        // Takes the largest value that still fits, again and again: 1994 leaves 994, 94, 4 and 0,
        // which gives MCMXCIV.
        foreach (var (letters, value) in Roman)
            for (; number >= value; number -= value)
                text.Append(letters);
        return text.ToString();
    }

    /// <summary>
    /// Gives one star more than n and at least one, so a masked word is longer than the word
    /// itself.
    /// </summary>
    public static string GetStarText(int n) => new('*', Math.Max(n, 0) + 1);

    public static string GetCurrentRankName() => $"Lv.{GUtilCore.GetShowLevel(GetCurrentLevel())}";

    // IsBanned says where a word is banned: 0 everywhere, 1 in names, 2 in chat.
    static IEnumerable<string> BannedWords(int scope) =>
        GExcelTableMgr
            .BanWordTable.dicData.Values.Where(row => row.Key.Length > 0 && (row.IsBanned == 0 || row.IsBanned == scope))
            .Select(row => row.Key);

    /// <summary>
    /// Finds a word anywhere inside the name. Only the name is lowered, so this relies on lowercase
    /// words in the table.
    /// </summary>
    public static bool IsBanWordByName(string name)
    {
        var lower = name.ToLowerInvariant();
        return BannedWords(1).Any(word => lower.Contains(word, StringComparison.Ordinal));
    }

    public static bool IsBanWordByChat(string name)
    {
        var lower = name.ToLowerInvariant();
        return BannedWords(2).Any(word => lower.Contains(word, StringComparison.Ordinal));
    }

    public static string SetBanWordChatText(string textOri)
    {
        // Words are replaced one after another in table order, each in the result of the one
        // before. BannedWords leaves out empty words, on which Replace would throw.
        foreach (var word in BannedWords(2))
            textOri = textOri.Replace(word, GetStarText(word.Length), StringComparison.OrdinalIgnoreCase);
        return textOri;
    }

    // Letters and digits of the supported languages.
    const string Letters =
        @"\u00C0-\u00FF\u0100-\u02AF\u0400-\u052F\u0600-\u06FF\u0750-\u077F\u0900-\u097F\u0B80-\u0BFF\u0E00-\u0E7F\u0E80-\u0EFF\u1000-\u109F\u1700-\u171F\u1780-\u17FF\u3040-\u30FF\u3400-\u4DBF\u4E00-\u9FFFa-zA-Z0-9가-힣";

    public static bool IsNotPossibleName(string name) => IsNotPossible(name, 10, "");

    public static bool IsNotPossibleFindName(string name) => IsNotPossible(name, 16, "#");

    /// <summary>
    /// True means that the name is refused. The cheap checks run before the search through the
    /// banned words. \z is used because $ would also accept a line break at the end. The text in
    /// also goes into a character class, so special characters there need escaping.
    /// </summary>
    static bool IsNotPossible(string name, int longest, string also) =>
        string.IsNullOrEmpty(name)
        || name.Length < 2
        || name.Length > longest
        || char.IsAsciiDigit(name[0])
        || !Regex.IsMatch(name, $@"^[{Letters}{also}]*\z")
        || IsBanWordByName(name);
}
