using System.Runtime.InteropServices;

namespace Vandor.Engine.Window;

/// <summary>Makes the graphics driver start on the draw calls submitted so far. Without a graphics card, it computes pixels on other
/// threads, but by default begins only at the end of the frame.</summary>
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
