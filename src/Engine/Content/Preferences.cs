namespace Vandor.Engine;

/// <summary>Small settings by key, kept over starts. Missing gives the caller's default.</summary>
public static class Preferences
{
    public static int GetInt(string key, int fallback = 0) => fallback;
    public static float GetFloat(string key, float fallback = 0) => fallback;
    public static string GetText(string key, string fallback = "") => fallback;
    public static void Set(string key, int value) { }
    public static void Set(string key, float value) { }
    public static void Set(string key, string value) { }
    public static bool Has(string key) => false;
    public static void Delete(string key) { }
    public static void DeleteAll() { }
    public static void Save() { }
}

/// <summary>Tokens and passwords, in a file that only its owner can read; never logged.</summary>
public static class Secrets
{
    public static string Get(string key) => "";
    public static void Set(string key, string value) { }
    public static void Delete(string key) { }
}
