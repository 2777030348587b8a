using System.ComponentModel;
using System.Diagnostics;
using System.Runtime.InteropServices;
using Vandor.Base;

/// <summary>Messages of the program outside its window. On Windows it has no console of its own: it uses the one that it was started from
/// or, if there is none, shows a message box.</summary>
static partial class Terminal
{
    static readonly bool HasConsole = !OperatingSystem.IsWindows() || AttachConsole(-1);

    public static int Help()
    {
        using var help = new StreamReader(typeof(Terminal).Assembly.GetManifestResourceStream("help.txt")!);
        _ = HasConsole;
        Console.Write(help.ReadToEnd());
        return 0;
    }

    public static int Fail(string why, int code = 1)
    {
        Log.Error(why);
        Log.Flush();
        if (HasConsole)
            try
            {
                Console.Error.WriteLine(why);
                if (OperatingSystem.IsLinux() && Console.IsInputRedirected && Console.IsErrorRedirected)
                    ShowBox(why);
            }
            // The terminal has been closed.
            catch (IOException) { }
        else
            MessageBox(0, why, "Vandor", 0x10);
        return code;
    }

    /// <summary>Shows the message in a dialog, for a program started by its icon, whose output nobody sees. Each desktop has another
    /// program for that.</summary>
    static void ShowBox(string why)
    {
        foreach (
            var (program, before) in ((string, string[])[])
                [("notify-send", ["Vandor"]), ("kdialog", ["--error"]), ("zenity", ["--error", "--no-markup", "--text"]), ("xmessage", [])]
        )
            try
            {
                using var box = Process.Start(new ProcessStartInfo(program, [.. before, why]));
                return;
            }
            catch (Win32Exception) { }
    }

    [LibraryImport("kernel32")]
    [return: MarshalAs(UnmanagedType.Bool)]
    private static partial bool AttachConsole(int process);

    [LibraryImport("user32", EntryPoint = "MessageBoxW", StringMarshalling = StringMarshalling.Utf16)]
    private static partial int MessageBox(nint owner, string text, string title, uint kind);
}
