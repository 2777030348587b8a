namespace Vandor.Client;

// More conversions of texts, values and paths.
public static partial class GUtilCore
{
    static float[] Parts(string txt, char separator) => Array.ConvertAll(txt.Split(separator), StringToFloat);

    /// <summary>Parses two numbers, separated by a comma or a bar, with or without brackets. Anything else returns the zero
    /// vector.</summary>
    public static Vector2 StringToVector2(string txt)
    {
        if (string.IsNullOrEmpty(txt))
            return default;
        txt = txt.Replace("(", "").Replace(")", "");
        return Parts(txt, txt.Contains(',') ? ',' : '|') is [var x, var y] ? new(x, y) : default;
    }

    /// <summary>Parses four numbers. Anything else returns all zeros, which isn't a valid rotation.</summary>
    public static Quaternion StringToQuaternion(string txt) =>
        !string.IsNullOrEmpty(txt) && Parts(txt, ',') is [var x, var y, var z, var w] ? new(x, y, z, w) : default;

    public static string Vector3ToFloat42String(Vector3 v) => GetVect3StrF2(v);

    public static string Vector3ListToString(IEnumerable<Vector3> posList) =>
        posList == null ? "" : string.Join("|", posList.Select(GetVect3StrF1));

    /// <summary>Parses x, y, width and height. On failure the value is 0, 0, 100, 100.</summary>
    public static bool Format_RectFromString(ref Vector4 v, string str)
    {
        v = new(0, 0, 100, 100);
        if (string.IsNullOrEmpty(str) || Array.ConvertAll(str.Split(','), StringToInt) is not [var x, var y, var width, var height])
            return false;
        v = new(x, y, width, height);
        return true;
    }

    public static string Format_RectToString(Vector4 v) => $"{(int)v.X},{(int)v.Y},{(int)v.Z},{(int)v.W}";

    /// <summary>Escapes text from players, so that brackets in it don't act as tags.</summary>
    public static string Literal(string text) => text.Replace("[", "[\u200b");

    public static bool IsWebAddress(Uri address) => address.Scheme == Uri.UriSchemeHttp || address.Scheme == Uri.UriSchemeHttps;

    public static bool IsWebAddress(string address) => Uri.TryCreate(address, UriKind.Absolute, out var uri) && IsWebAddress(uri);

    /// <summary>Opens an address in the browser. If that fails, shows the address.</summary>
    public static void OpenInBrowser(string address)
    {
        if (!Device.OpenAddress(address))
            GameMsgCore.instance.Show_SystemMsgBox(GetLanguageText("UI_System_Notice"), StringFormatKey("UI_Web_NoBrowser", address));
    }

    public static string StringRemoveLastText(string text, string key) =>
        !string.IsNullOrEmpty(key) && text.EndsWith(key, StringComparison.Ordinal) ? text[..^key.Length] : text;

    public static string StringRemoveLastLF(string text) => StringRemoveLastText(text, CHAR_LF);

    public static string PathReverseSlash(string path, bool toReverse) =>
        string.IsNullOrEmpty(path) ? path
        : toReverse ? path.Replace('/', '\\')
        : path.Replace('\\', '/');

    /// <summary>Path below the Resources folder, without extension.</summary>
    public static string GetResourcesLoadPath(string fullPath) =>
        PathNormalize(StringRemoveTail(StringRemoveHead(fullPath, "Resources/"), "."));

    public static bool IsInvalidNum(int nNum, int nMax) => !IsValidNum(nNum, nMax);

    /// <summary>The numbers from 0 to nMax - 1 in random order.</summary>
    public static List<int> ShuffleNumList(int nMax)
    {
        List<int> list = [.. Enumerable.Range(0, Math.Max(0, nMax))];
        ShuffleList(list);
        return list;
    }

    /// <summary>Angle of a direction in degrees, clockwise from +z, from -180 to 180.</summary>
    public static float GetWorldDegree_ByPos2(Vector3 pos)
    {
        var angle = GetWorldDegree_ByPos(pos);
        return angle > 180 ? angle - 360 : angle;
    }

    /// <summary>Difference of two angles, from 0 to 180 degrees.</summary>
    public static float CalcAngle(float ry1, float ry2) => MathF.Abs(Maths.DeltaAngle(ry1, ry2));
}

public static class ClassExtensions
{
    /// <summary>Measure for comparing the size of bounds; not the real volume.</summary>
    public static int GetBoundsVolume(this Bounds rBounds) => (int)MathF.Ceiling(rBounds.Size.LengthSquared());

    /// <summary>Squared distance.</summary>
    public static float GetDistanceFast(this Vector3 v1, Vector3 v2) => Vector3.DistanceSquared(v1, v2);
}
