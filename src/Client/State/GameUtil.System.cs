#nullable enable
namespace Vandor.Client;

// What a log needs to tell of the machine it was written on.
public sealed partial class GameUtil
{
    /// <summary>Nothing that tells one player's machine from another's of its kind.</summary>
    public static void PrintSystemInfo()
    {
        foreach (
            var (key, value) in ((string, string)[])
                [
                    ("operatingSystem", System.Runtime.InteropServices.RuntimeInformation.OSDescription),
                    ("deviceModel", Device.PlatformName),
                    ("graphicsDeviceName", Device.GraphicsName),
                    ("graphicsDeviceVendor", Device.GraphicsVendor),
                    ("processorType", Device.Processor),
                    ("graphicsMemorySize", $"{Device.GraphicsMemory}"),
                    ("systemMemorySize", $"{Device.Memory}"),
                ]
        )
            GLog.MustLog($"{key} = {value}");
    }
}
