using System.Runtime.InteropServices;

namespace Vandor.Engine.Window;

/// <summary>What the driver was told and hasn't done yet. Without a graphics card it works out pixels beside everything else, but begins with them
/// only at the end of a picture, or when it is told to.</summary>
static partial class DriverQueue
{
    static bool _knows = OperatingSystem.IsLinux();

    [LibraryImport("libGL.so.1")]
    private static partial void glFlush();

    public static void Begin()
    {
        if (Device.HasGraphicsCard || !_knows)
            return;
        try
        {
            glFlush();
        }
        catch (Exception error) when (error is DllNotFoundException or EntryPointNotFoundException)
        {
            _knows = false;
        }
    }
}
