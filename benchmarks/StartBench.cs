using System.Diagnostics;
using Vandor.Client;
using Vandor.Engine;
using Vandor.Engine.UI;
using Vandor.LocalServer;

namespace Vandor.Benchmarks;

/// <summary>Measures the parts of the startup, from the program's start to the title screen, and of entering the first village. Runs
/// without a window.</summary>
static class StartBench
{
    public static void Run()
    {
        var data = Directory.CreateTempSubdirectory("vandor-start").FullName;
        var content = Path.GetFullPath("out/content");
        var clock = Stopwatch.StartNew();
        double last = 0,
            all = 0;
        void Tell(string what)
        {
            var now = clock.Elapsed.TotalMilliseconds;
            Console.WriteLine($"  {what, -34} {now - last, 7:0} ms");
            (all, last) = (all + now - last, now);
        }

        // As in the client, the server starts on another thread and isn't needed before the title screen.
        var server = Task.Run(() => new LocalGame(new LocalGameOptions { DataFolder = data, ContentFolder = content }));
        Runtime.Start(new SilentPlatform());
        (Device.DataFolder, Resources.ContentFolder) = (data, content);
        ComponentTypes.Add(typeof(LoginUI).Assembly);
        Fonts.Regular = Fonts.Bold = new Font(Resources.Load<byte[]>("Fonts/Regular")!);
        Startup.Prepare();
        Tell("built-in tables, options, texts");
        Load("LoginScene");
        Tell("the title");
        server.Wait();
        Tell("what the local server still needs");
        GExcelTableMgr.LoadAllDataTableImmediately();
        Tell("all tables, if nothing else goes on");
        Load("GameUIScene", add: true);
        Tell("the main screen");
        Load("zone_aldermoor");
        Tell("the village");
        Console.WriteLine($"  {"together", -34} {all, 7:0} ms");
        Runtime.End();
        server.Result.Dispose();
        Directory.Delete(data, recursive: true);
    }

    static void Load(string scene, bool add = false)
    {
        var load = add ? Scenes.Add(scene) : Scenes.Load(scene);
        while (!load.Ended)
            Runtime.Step();
        Runtime.Step();
    }
}
