namespace Vandor.Client;

// More forms of values in texts, and of paths.
public static partial class GUtilCore
{
    static float[] Parts(string txt, char separator) => Array.ConvertAll(txt.Split(separator), StringToFloat);

    /// <summary>Numbers in brackets or not, split by a comma or a bar; anything but two of them is the zero vector.</summary>
    public static Vector2 StringToVector2(string txt)
    {
        if (string.IsNullOrEmpty(txt))
            return default;
        txt = txt.Replace("(", "").Replace(")", "");
        return Parts(txt, txt.Contains(',') ? ',' : '|') is [var x, var y] ? new(x, y) : default;
    }

    /// <summary>Anything but four numbers is all zero, which is no rotation at all.</summary>
    public static Quaternion StringToQuaternion(string txt) =>
        !string.IsNullOrEmpty(txt) && Parts(txt, ',') is [var x, var y, var z, var w] ? new(x, y, z, w) : default;

    public static string Vector3ToFloat42String(Vector3 v) => GetVect3StrF2(v);

    public static string Vector3ListToString(IEnumerable<Vector3> posList) =>
        posList == null ? "" : string.Join("|", posList.Select(GetVect3StrF1));

    /// <summary>x, y, width and height; false leaves 0, 0, 100, 100.</summary>
    public static bool Format_RectFromString(ref Vector4 v, string str)
    {
        v = new(0, 0, 100, 100);
        if (string.IsNullOrEmpty(str) || Array.ConvertAll(str.Split(','), StringToInt) is not [var x, var y, var width, var height])
            return false;
        v = new(x, y, width, height);
        return true;
    }

    public static string Format_RectToString(Vector4 v) => $"{(int)v.X},{(int)v.Y},{(int)v.Z},{(int)v.W}";

    /// <summary>Text that players wrote: its brackets never act as tags.</summary>
    public static string Literal(string text) => text.Replace("[", "[\u200b");

    public static bool IsWebAddress(Uri address) => address.Scheme == Uri.UriSchemeHttp || address.Scheme == Uri.UriSchemeHttps;

    public static bool IsWebAddress(string address) => Uri.TryCreate(address, UriKind.Absolute, out var uri) && IsWebAddress(uri);

    /// <summary>In the player's browser. Where none starts, he reads where to go.</summary>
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

    /// <summary>Below the built-in resources, without extension.</summary>
    public static string GetResourcesLoadPath(string fullPath) =>
        PathNormalize(StringRemoveTail(StringRemoveHead(fullPath, "Resources/"), "."));

    public static bool IsInvalidNum(int nNum, int nMax) => !IsValidNum(nNum, nMax);

    /// <summary>The numbers below a count in any order.</summary>
    public static List<int> ShuffleNumList(int nMax)
    {
        List<int> list = [.. Enumerable.Range(0, Math.Max(0, nMax))];
        ShuffleList(list);
        return list;
    }

    /// <summary>The compass angle of a direction, clockwise from +z, from -180 to 180.</summary>
    public static float GetWorldDegree_ByPos2(Vector3 pos)
    {
        var angle = GetWorldDegree_ByPos(pos);
        return angle > 180 ? angle - 360 : angle;
    }

    /// <summary>Between two headings, 0 to 180.</summary>
    public static float CalcAngle(float ry1, float ry2) => MathF.Abs(Maths.DeltaAngle(ry1, ry2));
}

public static class ClassExtensions
{
    /// <summary>To rank boxes by size.</summary>
    public static int GetBoundsVolume(this Bounds rBounds) => (int)MathF.Ceiling(rBounds.Size.LengthSquared());

    /// <summary>The distance, squared.</summary>
    public static float GetDistanceFast(this Vector3 v1, Vector3 v2) => Vector3.DistanceSquared(v1, v2);
}
