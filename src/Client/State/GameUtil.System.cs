#nullable enable
namespace Vandor.Client;

// System information for the log.
public sealed partial class GameUtil
{
    /// <summary>Logs the machine's type. Nothing in it must identify a single machine.</summary>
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
