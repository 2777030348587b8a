using System.Globalization;

namespace Vandor.Client;

/// <summary>Parses values from tables and placement files, and does small calculations. The parsing methods throw on invalid text; the code
/// that reads the file has to catch that for each row.</summary>
public static class MyUtil
{
    static float[] Numbers(string text) => StringUtils.GetSplitToFloats(text, ",");

    public static void GetVector3ToString(ref Vector3 result, string temp, bool bInvertYpos)
    {
        var parts = Numbers(temp);
        result = new(parts[0], bInvertYpos ? -parts[1] : parts[1], parts[2]);
    }

    public static void GetQuaternionToString(ref Quaternion result, string temp) =>
        result = Numbers(temp) is var q ? new(q[0], q[1], q[2], q[3]) : default;

    /// <summary>Parses a point and inverts its y, because the text counts y downwards.</summary>
    public static void GetVector2ToString(ref Vector2 result, string temp) => result = Numbers(temp) is var v ? new(v[0], -v[1]) : default;

    /// <summary>Parses x, y, width and height.</summary>
    public static void GetRectToFloat(ref Vector4 result, string temp) =>
        result = Numbers(temp) is var r ? new(r[0], r[1], r[2], r[3]) : default;

    public static void GetRectToInt(ref Vector4 result, string temp) =>
        result = StringUtils.GetSplitToInts(temp, ",") is var r ? new(r[0], r[1], r[2], r[3]) : default;

    /// <summary>Parses a colour like "255, 128, 0". An empty text means white.</summary>
    public static Color StringToColor(string str)
    {
        if (string.IsNullOrEmpty(str))
            return Color.White;
        var parts = str.Split(',');
        return Color.FromBytes(Part(0), Part(1), Part(2));
        byte Part(int index) => byte.Parse(parts[index], CultureInfo.InvariantCulture);
    }

    /// <summary>Parses a colour like "FF8000".</summary>
    public static Color HexToColor(string hex)
    {
        return Color.FromBytes(Part(0), Part(2), Part(4));
        byte Part(int start) => byte.Parse(hex.AsSpan(start, 2), NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture);
    }

    public static string ColorToHex(Color color)
    {
        return $"{Byte(color.R):X2}{Byte(color.G):X2}{Byte(color.B):X2}";
        static int Byte(float part) => (int)MathF.Round(Maths.Clamp01(part) * 255);
    }

    public static Color GetCurColorValue(Color start, Color target, float ratio) =>
        new(Lerp(start.R, target.R, ratio), Lerp(start.G, target.G, ratio), Lerp(start.B, target.B, ratio), Lerp(start.A, target.A, ratio));

    /// <summary>Interpolates and limits the ratio to 0 to 1. The methods for numbers below don't limit it.</summary>
    public static Vector3 LerpVector3(Vector3 from, Vector3 to, float ratio) => Maths.Lerp(from, to, ratio);

    public static float Lerp(float a, float b, float ratio) => a + (b - a) * ratio;

    public static float LerpLine(float a, float b, float ratio) => Lerp(a, b, ratio);

    public static int Lerp(int a, int b, float ratio) => (int)(a + (b - a) * ratio);

    /// <summary>Sine of an angle given in full turns.</summary>
    public static float Sin(float r) => MathF.Sin(r * MathF.Tau);

    // Each method uses one quarter of the sine wave; the last one uses the first half.
    public static float LerpSin1(float a, float b, float ratio) => Lerp(a, b, Sin(ratio / 4));

    public static float LerpSin2(float a, float b, float ratio) => Lerp(a, b, Sin(ratio / 4 + 0.25f));

    public static float LerpSin3(float a, float b, float ratio) => Lerp(a, b, Sin(ratio / 4 + 0.5f) + 1);

    public static float LerpSin4(float a, float b, float ratio) => Lerp(a, b, Sin(ratio / 4 + 0.75f) + 1);

    public static float LerpSin12(float a, float b, float ratio) => Lerp(a, b, Sin(ratio / 2));

    /// <summary>Next power of two, but at least 32.</summary>
    public static int GetPow2(int value) => (int)BitOperations.RoundUpToPowerOf2((uint)Math.Max(value, 32));

    /// <summary>Point where the ray through a screen position meets the plane z = 0.</summary>
    public static Vector3 GetWorldPos(Vector2 screenPos)
    {
        var ray = Camera.Main.ScreenToRay(screenPos);
        return ray.At(-ray.Origin.Z / ray.Direction.Z);
    }

    public static void PlayChildParticleSystem(SceneObject go)
    {
        if (go == null)
            return;
        var particles = go.Get<ParticleSystem>();
        for (var i = 0; particles == null && i < go.Transform.ChildCount; i++)
            particles = go.Transform.GetChild(i).Get<ParticleSystem>();
        if (particles != null)
            particles.Play();
    }

    /// <summary>Puts the object below the object with the given name, which is created if it doesn't exist.</summary>
    public static void SetParent(string objectName, Transform targetTR, bool isDontDestroyOnLoad)
    {
        var parent = SceneObject.FindActive(objectName);
        if (parent == null)
        {
            parent = new SceneObject(objectName);
            if (isDontDestroyOnLoad)
                parent.Survive();
        }
        targetTR.SetParent(parent.Transform, keepWorld: true);
    }

    public static int UnixTimeStamp_s() => (int)new DateTimeOffset(Clock.UtcNow, TimeSpan.Zero).ToUnixTimeSeconds();

    public static string GetDataPath() => Device.DataFolder;

    public static void PlayerPrefs_SetBool(string key, bool value) => Preferences.Set(key, value ? 1 : 0);

    public static bool PlayerPrefs_GetBool(string key, bool defaultValue = false) =>
        Preferences.Has(key) ? Preferences.GetInt(key) == 1 : defaultValue;

    public static int CompareByName(SceneObject x, SceneObject y) => string.CompareOrdinal(x.Name, y.Name);

    public static void Swap<T>(ref T a, ref T b) => (a, b) = (b, a);
}
