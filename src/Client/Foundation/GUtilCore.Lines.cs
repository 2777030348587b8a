/*
 * Builds log lines for missing objects and for calls with their arguments, and holds shared
 * constants and name helpers. The Err_NoObj overloads pass their text down to the one with a
 * single string, which adds the prefix and writes it; the two FuncDesc methods format through
 * Call. Each overload checks the log switch itself, so that no text is built while the log is off.
 */
using System.Diagnostics;
using System.Runtime.CompilerServices;

namespace Vandor.Client;

// Common log lines for missing objects and wrong calls. They are written only while the log is on.
public static partial class GUtilCore
{
    /// <summary>
    /// CHAR_LF is two characters, carriage return and line feed.
    /// </summary>
    public const string KEY_NULL_TEXT = "null",
        TEXT_WILLGOING = "구현 예정입니다.",
        CHAR_LF = "\r\n";
    public const long LONG_MAX = long.MaxValue,
        LONG_MIN = long.MinValue;
    public const ulong ULONG_MAX = ulong.MaxValue,
        ULONG_MIN = 0;
    public const int FOR_MAX = 20000,
        TIME_HOUR = 3600,
        TIME_MIN = 60;
    /// <summary>
    /// The f makes this a float division, about 0.0167; in integers it would be 0.
    /// </summary>
    public const float TIME_ONE_FRAME = 1 / 60f;

    public static void Err_NoObj(string objName)
    {
        if (GLog.UseLog)
            GLog.Log("======(!) NO OBJ : " + objName);
    }

    public static void Err_NoObj(string obj, string objName)
    {
        if (GLog.UseLog)
            Err_NoObj($"obj({obj}), {objName}");
    }

    public static void Err_NoObj(SceneObject go, string objName)
    {
        if (GLog.UseLog)
            Err_NoObj(go == null ? KEY_NULL_TEXT : go.Name, objName);
    }

    public static void Err_NoObj(SceneObject go, string objName, string param0)
    {
        if (GLog.UseLog)
            Err_NoObj(go, objName + " : " + param0);
    }

    /// <summary>
    /// Empty parameters are left out with their comma: "F", "a" and "" log "obj(F), a" after the
    /// prefix.
    /// </summary>
    public static void Err_NoObj(string go, string param0, string param1)
    {
        if (GLog.UseLog)
            Err_NoObj($"obj({(string.IsNullOrEmpty(go) ? KEY_NULL_TEXT : go)}){Part(param0)}{Part(param1)}");
        static string Part(string text) => string.IsNullOrEmpty(text) ? "" : ", " + text;
    }

    public static void Err_FuncDesc(string funcName, params ReadOnlySpan<object> lstParam)
    {
        if (GLog.UseLog)
            GLog.Log("======(!) ERROR FUNC Param : " + Call(funcName, lstParam));
    }

    public static void FuncDesc(string funcName, params ReadOnlySpan<object> lstParam)
    {
        if (GLog.UseLog)
            GLog.Log(Call(funcName, lstParam));
    }

    static string Call(string funcName, ReadOnlySpan<object> values)
    {
        var texts = new string[values.Length];
        // Values that aren't alive are written as null, without calling ToString on them.
        for (var i = 0; i < texts.Length; i++)
            texts[i] = EngineObject.Alive(values[i]) ? values[i].ToString() : KEY_NULL_TEXT;
        return $"{funcName}({string.Join(", ", texts)})";
    }

    public static string SafeString(object obj) => EngineObject.Alive(obj) ? obj.ToString() : "";

    public static string GetObjName(SceneObject v) => v == null ? "GameObject(null)" : v.Name;

    public static string GetObjName(Transform v) => v == null ? "Transform(null)" : v.Name;

    public static string GetObjName(Component v) => v == null ? "Component(null)" : v.Name;

    /// <summary>
    /// The compiler fills in the calling member's name when the argument is omitted.
    /// </summary>
    public static string GetCurrentFuncName([CallerMemberName] string caller = "") => caller;

    /// <summary>
    /// Frame 0 is this method and frame 1 its caller, so depth 0 names the method that called the
    /// caller. Inlining this method would shift that count. A depth beyond the stack gives "".
    /// </summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    public static string GetPreviousFuncton(int depth) => new StackFrame(depth + 2).GetMethod()?.Name ?? "";
}
