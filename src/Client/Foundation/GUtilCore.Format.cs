/*
 * Turns numbers, times, vectors and lists into text and back, cuts strings and paths, and does
 * small calculations with rates, random numbers and angles. The methods hold no state of their
 * own. The list and vector parsers build on the number parsers, so they share their rules: empty
 * text counts as 0, while malformed text throws.
 */
using System.Globalization;
using System.Text.RegularExpressions;

namespace Vandor.Client;

/// <summary>General helpers. Values are formatted and parsed with the invariant culture.</summary>
public static partial class GUtilCore
{
    static readonly CultureInfo Plain = CultureInfo.InvariantCulture;

    public static string NumberToCommaText(long value) => value.ToString("#,##0", Plain);

    /// <summary>
    /// Floor goes towards the lower number: 12.9 gives "12", but -0.5 gives "-1".
    /// </summary>
    public static string StatToValue(float value) => NumberToCommaText((long)MathF.Floor(value));

    /// <summary>
    /// Decimals appear only if needed: 2 gives "2" and 1.26 gives "1.3".
    /// </summary>
    public static string NumberToTextF1(float value) => value.ToString("#0.#", Plain);

    public static string NumberToTextF2(float value) => value.ToString("#0.##", Plain);

    public static string NumberToCommaTextF1(float value) => value.ToString("#,##0.#", Plain);

    public static string NumberToCommaTextF2(float value) => value.ToString("#,##0.##", Plain);

    public static string NumberToCommaTextF3(float value) => value.ToString("#,##0.###", Plain);

    /// <summary>
    /// Both decimals are kept: 1234 gives "12.34" and 50 gives "0.50".
    /// </summary>
    public static string Money_To_Cent(int nCent100) => (nCent100 * 0.01f).ToString("0.00", Plain);

    public static string GetVec3StrInt(Vector3 p) => string.Create(Plain, $"{p.X:0},{p.Y:0},{p.Z:0}");

    public static string GetVect3StrFloat(Vector3 v) => string.Create(Plain, $"{v.X}, {v.Y}, {v.Z}");

    public static string GetVect3StrF1(Vector3 v) => string.Create(Plain, $"{v.X:0.0}, {v.Y:0.0}, {v.Z:0.0}");

    public static string GetVect3StrF2(Vector3 v) => string.Create(Plain, $"{v.X:0.00}, {v.Y:0.00}, {v.Z:0.00}");

    /// <summary>
    /// Takes seconds. Hours don't wrap into days: 90061 gives "25:01:01".
    /// </summary>
    public static string GetTimeStringHHMMSS(int time, string colon = ":") =>
        $"{time / 3600:00}{colon}{time % 3600 / 60:00}{colon}{time % 60:00}";

    /// <summary>
    /// Minutes run on past 59: 3661 gives "61:01".
    /// </summary>
    public static string GetTimeStringMMSS(int time) => $"{time / 60:00}:{time % 60:00}";

    public static string DateTimeToString(DateTime dateTime) => dateTime.ToString("yyyyMMddHHmmss", Plain);

    /// <summary>
    /// A slash in a date format stands for the culture's own separator; the invariant culture keeps
    /// it a slash.
    /// </summary>
    public static string DateTimeToString2(DateTime dateTime) => dateTime.ToString("yyyy/MM/dd", Plain);

    public static string DateTimeToString3(DateTime dateTime) => dateTime.ToString("yyyy/MM/dd HH:mm:ss", Plain);

    public static double GetRealTime() => Clock.Real;

    public static double GetCurTime() => Clock.Time;

    public static float GetPassedTime() => Clock.Delta;

    /// <summary>
    /// Group separators aren't accepted, so text from NumberToCommaText can't be read back here:
    /// "1,234" throws.
    /// </summary>
    public static int StringToInt(string txt) => string.IsNullOrEmpty(txt) ? 0 : int.Parse(txt, Plain);

    public static long StringToLong(string txt) => string.IsNullOrEmpty(txt) ? 0 : long.Parse(txt, Plain);

    /// <summary>
    /// Unlike the integer parsers, this accepts group separators: "1,234" gives 1234.
    /// </summary>
    public static float StringToFloat(string txt) => string.IsNullOrEmpty(txt) ? 0 : float.Parse(txt, Plain);

    public static double StringToDouble(string txt) => string.IsNullOrEmpty(txt) ? 0 : double.Parse(txt, Plain);

    /// <summary>
    /// Case matters: this reads what bool.ToString writes, and "true" or "1" give false.
    /// </summary>
    public static bool StringToBool(string txt) => txt == "True";

    /// <summary>Parses three numbers, separated by commas or bars, with or without brackets. Anything else returns the zero
    /// vector.</summary>
    public static Vector3 StringToVector3(string txt)
    {
        if (string.IsNullOrEmpty(txt))
            return default;
        txt = txt.Replace("(", "").Replace(")", "");
        // A comma anywhere makes the comma the separator; bars count only without one. An empty
        // part becomes 0, but three parts with a word among them throw.
        var parts = txt.Split(txt.Contains(',') ? ',' : '|');
        return parts.Length == 3 ? new(StringToFloat(parts[0]), StringToFloat(parts[1]), StringToFloat(parts[2])) : default;
    }

    /// <summary>
    /// Empty text gives null, not an empty list. An empty entry becomes 0: "1,,3" gives 1, 0, 3.
    /// </summary>
    public static List<int> StringToList(string txt) => string.IsNullOrEmpty(txt) ? null : [.. txt.Split(',').Select(StringToInt)];

    /// <summary>
    /// Bars separate the vectors here, so each vector needs commas: "1,2,3|4,5,6" gives two.
    /// </summary>
    public static List<Vector3> StringToVector3List(string txt) =>
        string.IsNullOrEmpty(txt) ? null : [.. txt.Split('|').Select(StringToVector3)];

    public static string ListToString(IEnumerable<int> list) => list == null ? "" : string.Join(",", list);

    /// <summary>
    /// Keeps what follows the last key: "a/b/c" with "/" gives "c". Without a match the text is
    /// unchanged.
    /// </summary>
    public static string StringNameOnly(string text, string key) =>
        !string.IsNullOrEmpty(key) && text.LastIndexOf(key, StringComparison.Ordinal) is var at and >= 0 ? text[(at + key.Length)..] : text;

    /// <summary>
    /// Cuts at the first key instead: "a/b/c" gives "b/c".
    /// </summary>
    public static string StringRemoveHead(string text, string key) =>
        !string.IsNullOrEmpty(key) && text.IndexOf(key, StringComparison.Ordinal) is var at and >= 0 ? text[(at + key.Length)..] : text;

    /// <summary>
    /// Keeps what precedes the last key: "a/b/c" gives "a/b".
    /// </summary>
    public static string StringRemoveTail(string text, string key) =>
        !string.IsNullOrEmpty(key) && text.LastIndexOf(key, StringComparison.Ordinal) is var at and >= 0 ? text[..at] : text;

    /// <summary>
    /// Only the first run of digits counts: "lv12_3" gives "12", and text without digits gives "".
    /// </summary>
    public static string ExtractionNumberString(string str) => Regex.Match(str, "[0-9]+").Value;

    /// <summary>
    /// Backslashes are replaced first, as not every platform treats them as path separators.
    /// </summary>
    public static string AssetPathNameOnly(string path) => Path.GetFileNameWithoutExtension(path.Replace('\\', '/'));

    public static string PathNormalize(string path) => path.Replace('\\', '/').Replace("//", "/");

    /// <summary>
    /// Truncated and not capped: 2 of 3 gives 66, 3 of 2 gives 150.
    /// </summary>
    public static int CalcPercent(long nCur, long nMax) => nMax < 1 ? 0 : (int)((float)nCur / nMax * 100);

    public static float CalcRate(int nCur, int nMax) => nMax < 1 ? 0 : (float)nCur / nMax;

    /// <summary>
    /// Differs from the integer overload, which returns 0 without a maximum and doesn't clamp: 0 of
    /// 0 is 1 here and 0 there.
    /// </summary>
    public static float CalcRate(float cur, float max) => max <= 0 ? 1 : Math.Clamp(cur / max, 0, 1);

    /// <summary>
    /// The maximum is excluded, so a list's count can be passed to check an index.
    /// </summary>
    public static bool IsValidNum(int num, int min, int max) => min <= num && num < max;

    public static bool IsValidNum(int num, int max) => IsValidNum(num, 0, max);

    public static int BoolToInt(bool flag) => flag ? 1 : 0;

    public static int GetShowLevel(int level) => level;

    public static int Rand(int min, int max) => Dice.Range(min, max);

    /// <summary>Shuffles a list.</summary>
    public static void ShuffleList<T>(List<T> list)
    {
        for (var i = list.Count - 1; i > 0; i--)
        {
            // The range includes i itself, so that an item can also stay in place; otherwise some
            // orders could not occur.
            var other = Dice.Range(0, i + 1);
            (list[i], list[other]) = (list[other], list[i]);
        }
    }

    /// <summary>
    /// Angle 0 points to +z and 90 to +x, matching GetWorldDegree_ByPos.
    /// </summary>
    public static Vector3 GetWorldVector3_ByDegree(float angle) =>
        new(MathF.Sin(angle * MathF.PI / 180), 0, MathF.Cos(angle * MathF.PI / 180));

    /// <summary>Angle of a direction in degrees, clockwise from +z, from 0 to 360.</summary>
    public static float GetWorldDegree_ByPos(Vector3 pos)
    {
        var turned = MathF.Atan2(pos.X, pos.Z) * 180 / MathF.PI;
        // Tiny angles snap to 0, or one just below zero would become nearly 360. Direction -x
        // gives -90, hence 270.
        return Math.Abs(turned) < 0.0001f ? 0
            : turned < 0 ? turned + 360
            : turned;
    }

    /// <summary>
    /// Rises from 0 to 1 at the half and falls back to 0.
    /// </summary>
    public static float LerpSin12(float rate) => MathF.Sin(MathF.PI * rate);

    /// <summary>
    /// Has the same end points and peak as LerpSin12, but starts and ends gently.
    /// </summary>
    public static float LerpSin43(float rate) => (MathF.Sin(2 * MathF.PI * (rate + 0.75f)) + 1) / 2;

    public static string GetAppVersion() => Device.Version;
}
