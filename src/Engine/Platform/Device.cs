using System.Diagnostics;
using System.Runtime.InteropServices;
using Vandor.Base;

namespace Vandor.Engine;

/// <summary>Information about the machine, and small services of the operating system.</summary>
public static partial class Device
{
    public static string Version { get; set; } = "1.0.0";
    public static string Package { get; set; } = "vandor";

    /// <summary>Folder of this player's files. If it is empty, nothing is saved.</summary>
    public static string DataFolder { get; set; } = "";

    /// <summary>A random identifier, created at the first start and then kept.</summary>
    public static string Id
    {
        get
        {
            var id = Preferences.GetText("DeviceId");
            if (id.Length == 0)
                Preferences.Set("DeviceId", id = Guid.NewGuid().ToString("N"));
            return id;
        }
    }

    public static string PlatformName =>
        OperatingSystem.IsWindows() ? "Windows"
        : OperatingSystem.IsMacOS() ? "macOS"
        : "Linux";

    /// <summary>The system's language as two letters, such as "en" or "ko". Tests set it.</summary>
    public static string Language { get; set; } = PlaceOf(LocaleName).Language;

    /// <summary>The system's country as two letters, such as "US" or "KR".</summary>
    public static string Country { get; set; } = PlaceOf(LocaleName).Country;

    /// <summary>Parses the locale names of different systems, such as "ko-KR", "ko_KR.UTF-8", "zh-Hans-CN" or "C".</summary>
    public static (string Language, string Country) PlaceOf(string locale)
    {
        var parts = locale.Split('.', '@')[0].Split('-', '_');
        return (
            parts[0].Length == 2 ? parts[0].ToLowerInvariant() : "en",
            parts.Length > 1 && parts[^1].Length == 2 ? parts[^1].ToUpperInvariant() : "US"
        );
    }

    // .NET runs without cultures here, so the locale comes from the operating system.
    static string LocaleName
    {
        get
        {
            if (!OperatingSystem.IsWindows())
                return ((string[])["LC_ALL", "LC_MESSAGES", "LANG"])
                        .Select(Environment.GetEnvironmentVariable)
                        .FirstOrDefault(static name => !string.IsNullOrEmpty(name))
                    ?? "";
            Span<char> name = stackalloc char[85];
            return new string(name[..Math.Max(0, GetUserDefaultLocaleName(ref name[0], name.Length) - 1)]);
        }
    }

    [LibraryImport("kernel32", StringMarshalling = StringMarshalling.Utf16)]
    private static partial int GetUserDefaultLocaleName(ref char name, int length);

    public static long FreeSpace
    {
        get
        {
            try
            {
                return new DriveInfo(Path.GetFullPath(DataFolder.Length == 0 ? "." : DataFolder)).AvailableFreeSpace;
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException or ArgumentException)
            {
                return long.MaxValue;
            }
        }
    }

    /// <summary>Memory available to programs, in megabytes.</summary>
    public static int Memory => (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);

    /// <summary>Whether a graphics card draws. Without one, the processor does.</summary>
    public static bool HasGraphicsCard { get; set; } = true;

    /// <summary>Name of the graphics card or software renderer; the window's platform sets it.</summary>
    public static string GraphicsName { get; set; } = "";
    public static string GraphicsVendor { get; set; } = "";
    public static string GraphicsVersion { get; set; } = "";

    /// <summary>Graphics memory in megabytes, or 0 if unknown.</summary>
    public static int GraphicsMemory => 0;

    public static string Processor
    {
        get
        {
            const string facts = "/proc/cpuinfo";
            try
            {
                if (File.Exists(facts))
                    return File.ReadLines(facts)
                            .FirstOrDefault(static line => line.StartsWith("model name", StringComparison.Ordinal))
                            ?.Split(':')[1]
                            .Trim()
                        ?? "";
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException) { }
            return Environment.GetEnvironmentVariable("PROCESSOR_IDENTIFIER") ?? RuntimeInformation.ProcessArchitecture.ToString();
        }
    }

    /// <summary>Battery charge from 0 to 1, or -1 if unknown.</summary>
    public static float Battery => -1;
    public static bool Online => System.Net.NetworkInformation.NetworkInterface.GetIsNetworkAvailable();

    /// <summary>Opens an http or https address in the player's browser; anything else is refused.</summary>
    public static bool OpenAddress(string address)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out var uri) || uri.Scheme is not ("http" or "https"))
        {
            Log.Warning("An address wasn't opened, because it doesn't begin with http or https.");
            return false;
        }
        try
        {
            var start = OperatingSystem.IsWindows()
                ? new ProcessStartInfo(uri.AbsoluteUri) { UseShellExecute = true }
                : new ProcessStartInfo(OperatingSystem.IsMacOS() ? "open" : "xdg-open")
                {
                    ArgumentList = { uri.AbsoluteUri },
                    RedirectStandardError = true,
                };
            return Process.Start(start) is not null;
        }
        catch (Exception error) when (error is System.ComponentModel.Win32Exception or IOException)
        {
            Log.Warning("The browser could not be opened: " + error.Message);
            return false;
        }
    }
}
