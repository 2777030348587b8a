using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Vandor.Play.Tests;

/// <summary>An invisible screen for windows that this process opens.</summary>
public sealed partial class VirtualScreen : IDisposable
{
    readonly Process _server;

    [LibraryImport("libc", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int setenv(string name, string value, int replace);

    public VirtualScreen(string size = "1280x720")
    {
        // Without -noreset, the server restarts when its last client leaves, and refuses programs that connect at that moment.
        _server = Process.Start(
            new ProcessStartInfo("Xvfb", $"-displayfd 1 -screen 0 {size}x24 -nolisten tcp -noreset")
            {
                RedirectStandardOutput = true,
                RedirectStandardError = true,
            }
        )!;
        var display = ":" + _server.StandardOutput.ReadLine();
        // The window library reads the environment of the process, of which the runtime only has a copy.
        setenv("DISPLAY", display, 1);
        Environment.SetEnvironmentVariable("DISPLAY", display);
    }

    public void Dispose()
    {
        _server.Kill();
        _server.Dispose();
    }
}
