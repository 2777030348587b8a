using System.Diagnostics;
using System.Globalization;
using Vandor.Base;

namespace Vandor.Engine;

/// <summary>Facts about the machine and small services of it.</summary>
public static class Device
{
    public static string Version { get; set; } = "1.0.0";
    public static string Package { get; set; } = "vandor";

    /// <summary>Where this player's files are kept; empty keeps nothing.</summary>
    public static string DataFolder { get; set; } = "";
    public static string CacheFolder => DataFolder.Length == 0 ? Path.GetTempPath() : Path.Combine(DataFolder, "cache");

    /// <summary>Random, made at first start and kept.</summary>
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

    /// <summary>Two letters: "en", "ko". Tests set it.</summary>
    public static string Language { get; set; } =
        CultureInfo.CurrentUICulture.TwoLetterISOLanguageName is { Length: 2 } code and not "iv" ? code : "en";

    /// <summary>Two letters: "US", "KR".</summary>
    public static string Country { get; set; } = MakeCountry();

    static string MakeCountry()
    {
        try
        {
            return CultureInfo.CurrentCulture.Name.Length > 0
                ? new RegionInfo(CultureInfo.CurrentCulture.Name).TwoLetterISORegionName
                : "US";
        }
        catch (ArgumentException)
        {
            return "US";
        }
    }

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

    /// <summary>Megabytes that programs can use.</summary>
    public static int Memory => (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);

    /// <summary>Without one the processor draws in its place.</summary>
    public static bool HasGraphicsCard { get; set; } = true;

    /// <summary>0 to 1, or -1 when unknown.</summary>
    public static float Battery => -1;
    public static bool Online => System.Net.NetworkInformation.NetworkInterface.GetIsNetworkAvailable();

    /// <summary>Opens an http or https address in the player's browser; anything else is refused.</summary>
    public static bool OpenAddress(string address)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out var uri) || uri.Scheme is not ("http" or "https"))
        {
            Log.Warning("An address that is no web page was not opened.");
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
