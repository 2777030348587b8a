/*
 * Starts the client and runs it until it is closed. Play reads the options, locks the data folder,
 * finds the content, loads the settings and opens the window, in this order, since each step needs
 * results of earlier ones. Without a gate address in the settings and without --scene, it also
 * starts a local server on another thread and hands its future addresses to Deployment. The main
 * loop then steps the runtime until the player, the window or a signal ends it. Every way out of
 * the loop passes the finally block, which shuts down the local server and flushes the log.
 */
using Vandor.Base;
using Vandor.Client;
using Vandor.Engine;
using Vandor.Engine.UI;
using Vandor.Engine.Window;
using Vandor.LocalServer;

// Holds the English and the Korean text, divided by a bar. The {0} before each help address isn't
// filled in here: the text goes to the local server as it stands, unless the settings contain
// another note.
const string Greeting =
    "Welcome to Aldermoor!\n\nThe story on the left leads you through your first day: click it, and your hero goes there by himself."
    + " [url={0}help/en/quests.html][8fc8ff]More about quests[-][/url]"
    + "\n\nYou can walk yourself, too, with the arrow keys or by a click on the ground. A click on a foe begins a fight."
    + " Hold the right mouse button to look around."
    + " | 알더무어에 오신 것을 환영합니다!\n\n화면 왼쪽의 퀘스트를 클릭하면 캐릭터가 스스로 이동합니다."
    + " [url={0}help/ko/quests.html][8fc8ff]퀘스트 도움말[-][/url]"
    + "\n\n방향키를 누르거나 땅을 클릭해 직접 걸을 수도 있습니다. 적을 클릭하면 싸움이 시작됩니다."
    + " 마우스 오른쪽 버튼을 누른 채 둘러보세요.";

try
{
    return Play(args);
}
catch (Exception error)
{
    Log.Error("The game can't start", error);
    return Terminal.Fail($"The game can't start: {error.Message}");
}

// Returns the exit code of the process: 0 after a normal end, 1 when the game can't start or has
// to close, 2 for a wrong command line or a setting that it requires.
static int Play(string[] args)
{
    var options = new Dictionary<string, string>();
    for (var i = 0; i < args.Length; i++)
    {
        if (args[i] is "--help" or "-h")
            return Terminal.Help();
        if (args[i] is "--fullscreen" or "--verbose")
            options[args[i]] = "";
        else if (args[i] is "--settings" or "--data" or "--size" or "--content" or "--link" or "--scene")
        {
            // An empty value is refused like a missing one.
            if (i + 1 == args.Length || args[i + 1].Length == 0)
                return Terminal.Fail($"{args[i]} needs a value; see --help.", 2);
            // The increment steps over the value, which would otherwise be read as the next
            // option. If an option is repeated, the last value counts.
            options[args[i]] = args[++i];
        }
        else
            return Terminal.Fail($"Unknown option '{args[i]}'; see --help.", 2);
    }

    // DoNotVerify: the folder may not exist yet. It is created below, where an error message can name it.
    var home = Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify);
    // Without a home folder the path is empty and thus not rooted. That matters only if --data
    // doesn't name a folder.
    if (!Path.IsPathRooted(home) && !options.ContainsKey("--data"))
        return Terminal.Fail("There is no home folder (HOME) in which your heroes can be saved. Choose a folder with --data FOLDER.");
    var data = options.GetValueOrDefault("--data") ?? Path.Combine(home, "vandor");
    Device.DataFolder = data;
    var logPath = Path.Combine(data, "vandor.log");
    FileStream? taken;
    try
    {
        Directory.CreateDirectory(data);
        taken = TakeFolder(data);
        // Only the client that holds the lock may open the log; a second one would write into the
        // log of the first.
        if (taken is not null)
            Log.OpenFile(logPath);
        Secrets.Reach();
    }
    catch (Exception error) when (error is IOException or UnauthorizedAccessException)
    {
        return Terminal.Fail($"{Trouble.WordsFor(error, data).English} You can choose another folder with --data FOLDER.");
    }
    // Keeps the lock until Play returns, so after the server has written its last data in the
    // finally block below.
    using var alone = taken;
    if (alone is null)
        return Terminal.Fail(
            $"The game is already running and uses {data}. To start it a second time, choose another folder with --data FOLDER."
        );
    // The folder given by --content is taken as it is. Only the default folder, if it has no
    // bundles, is replaced by one found above the program.
    if (options.TryGetValue("--content", out var content))
        Resources.ContentFolder = Path.GetFullPath(content);
    else if (!Directory.Exists(Path.Combine(Resources.ContentFolder, "bundles")) && BuiltContent() is { } built)
        Resources.ContentFolder = built;
    if (!Directory.Exists(Path.Combine(Resources.ContentFolder, "bundles")))
        return Terminal.Fail($"There is no content in {Resources.ContentFolder}. Start the game with ./play, which builds the content.");
    // Only a file named by the player must exist. The default settings.txt isn't checked here.
    if (options.TryGetValue("--settings", out var settings) && !File.Exists(settings))
        return Terminal.Fail($"The settings file {settings} doesn't exist.", 2);
    Deployment.Load(settings ?? Path.Combine(data, "settings.txt"));

    var stage = options.GetValueOrDefault("--scene");
    // Can be checked only now, since IsDeveloper comes from the settings loaded above.
    if (stage is not null && !Deployment.IsDeveloper)
        return Terminal.Fail("--scene is for developers: the settings file must contain \"developer = 1\".", 2);

    int? width = null,
        height = null;
    if (options.TryGetValue("--size", out var size))
    {
        // Exactly two whole numbers around a small x are accepted: "1280" and "1280x720x1" fail.
        // Numbers out of range are no error but are clamped, so "100x100" opens a window of
        // 640x360.
        if (size.Split('x') is not [var wide, var high] || !int.TryParse(wide, out var w) || !int.TryParse(high, out var h))
            return Terminal.Fail("--size needs WIDTHxHEIGHT, such as 1280x720.", 2);
        (width, height) = (Math.Clamp(w, 640, 16384), Math.Clamp(h, 360, 16384));
    }
    if (
        !RaylibPlatform.TryOpen(
            new WindowOptions(
                Width: width,
                Height: height,
                FullScreen: options.ContainsKey("--fullscreen"),
                GiveUp: static why => Environment.Exit(Terminal.Fail(why))
            ),
            out var window,
            out var why
        )
    )
        return Terminal.Fail(why);

    // Disposed after the finally block below. Only then may a waiting signal handler return and
    // the system kill the process.
    using var signals = new Signals();
    Task<LocalGame>? local = null;
    try
    {
        if (stage is null && Deployment.GateAddress.Length == 0)
        {
            // A maintenance of 5 minutes lasts from now until 300 seconds later. A missing,
            // unreadable or non-positive number means none.
            var served = new LocalGameOptions
            {
                DataFolder = Path.Combine(data, "server"),
                ContentFolder = Resources.ContentFolder,
                GateKey = Deployment.GateKey,
                GateVector = Deployment.GateVector,
                Service = Deployment.ServerNature("service", "live"),
                AsksConsent = Deployment.ServerNature("consent") == "1",
                Note = Deployment.ServerNature("note", Greeting),
                Coupons = Coupons(Deployment.ServerNature("coupon", "WELCOME 24002 1")),
                ClosedNations = [.. Deployment.ServerNature("closed").Split(' ', StringSplitOptions.RemoveEmptyEntries)],
                Maintenance =
                    int.TryParse(Deployment.ServerNature("maintenance"), out var minutes) && minutes > 0
                        ? (GameServer.Stamp, GameServer.Stamp + 60L * minutes)
                        : default,
            };
            HttpClient.DefaultProxy = new LocalBypass(HttpClient.DefaultProxy);
            // Start the server on another thread: it isn't needed before the title screen, so the first frames don't wait for it.
            local = Background.Run(() => new LocalGame(served));
            // Passes on a task and not the addresses themselves, which are known only when the
            // server has started.
            Deployment.PlayAtHome(Addresses(local));
        }
        Runtime.Start(window);
        ComponentTypes.Add(typeof(LoginUI).Assembly);
        Fonts.Regular = new Font(Resources.Load<byte[]>("Fonts/Regular")!);
        Fonts.Bold = new Font(Resources.Load<byte[]>("Fonts/Bold")!);
        GLog.UseLog = options.ContainsKey("--verbose");
        Startup.Prepare();
        // A size given by --size wins over the resolution from the options.
        if (width is null)
            SettingUIOptions.UseResolution();
        if (options.TryGetValue("--link", out var link))
            TrackingMgr.instance.OnReceiveDeeplinkDataAndroid(link);
        Scenes.Load(stage ?? "SplashScene");
        // A signal only sets a flag on its own thread. The loop sees it after the current step, so
        // the client is always closed from this thread.
        while (!Runtime.Quitting && !window!.ShouldClose && !signals.IsLeaving)
        {
            // Nobody awaits the server's start here, so its failure would go unnoticed. GetResult
            // throws the original exception, whose message the catch block below shows.
            if (local is { IsFaulted: true })
                local.GetAwaiter().GetResult();
            Runtime.StepByClock();
        }
        Runtime.End();
        return 0;
    }
    catch (Exception error)
    {
        Log.Error("The game had to close", error);
        return Terminal.Fail($"The game had to close: {error.Message}\nThe log has the details: {logPath}");
    }
    finally
    {
        window!.Close(() =>
        {
            // A server whose start failed has nothing to dispose. One that is still starting is
            // waited for in End.
            if (local is { IsFaulted: false })
                End(local);
            Log.Flush();
        });
    }
}

// The server may still be starting when the window is closed, and its start may fail only then.
static void End(Task<LocalGame> local)
{
    try
    {
        // Waits for the end of the start, then shuts the server down. Errors are only logged, so
        // that the closing goes on and the exit code stays.
        local.GetAwaiter().GetResult().Dispose();
    }
    catch (Exception error)
    {
        Log.Error("The local server couldn't shut down properly", error);
    }
}

// If the server can't start, this task fails with the same exception, and so the waiting client
// learns of it too.
static async Task<(string Gate, string PublicKey, string Web)> Addresses(Task<LocalGame> starting)
{
    var game = await starting;
    // Compute the content's version now, since the gate sends it to the client. On a slow disk, reading all files takes longer than the
    // client waits for the answer.
    _ = Background.Run(() => game.Patches.Version);
    return (game.GateAddress, game.PublicKey, game.Web.Root);
}

// Reads entries divided by commas: "welcome 24002 1,GIFT 5 0" gives one coupon, WELCOME, for item
// 24002 once. The second entry is logged and skipped because its amount isn't positive. Codes are
// stored in capitals, and a repeated code keeps its last item.
static Dictionary<string, Thing> Coupons(string setting)
{
    var coupons = new Dictionary<string, Thing>();
    foreach (var entry in setting.Split(',', StringSplitOptions.RemoveEmptyEntries))
        if (
            entry.Split(' ', StringSplitOptions.RemoveEmptyEntries) is [var code, var item, var amount]
            && int.TryParse(item, out var id)
            && int.TryParse(amount, out var count)
            && count > 0
        )
            coupons[code.ToUpperInvariant()] = (id, count);
        else
            Log.Error($"home.coupon: '{entry.Trim()}' isn't a code, an item number and an amount");
    return coupons;
}

// When started from the build folder, the content is in a folder above the program.
static string? BuiltContent()
{
    // BaseDirectory ends with a separator, which the first call merely removes: "/game/bin/" leads
    // to "/game/bin", "/game", "/" and then null, which ends the search.
    for (var folder = Path.GetDirectoryName(AppContext.BaseDirectory); folder is not null; folder = Path.GetDirectoryName(folder))
        if (Path.Combine(folder, "out", "content") is var found && Directory.Exists(Path.Combine(found, "bundles")))
            return found;
    return null;
}

// Locks the data folder, since two clients would overwrite each other's heroes and options. Waits some seconds for one that is just
// closing.
static FileStream? TakeFolder(string folder)
{
    // The open handle is the lock, not the file, so a file left behind by a crash blocks nobody.
    // 25 attempts with 24 pauses of 200 ms wait almost 5 seconds; then null tells the caller that
    // the folder is in use. Other errors go to the caller.
    for (var attempt = 1; ; attempt++)
        try
        {
            return new FileStream(Path.Combine(folder, "running"), FileMode.OpenOrCreate, FileAccess.Write, FileShare.None);
        }
        catch (IOException error) when (Trouble.IsTaken(error))
        {
            if (attempt == 25)
                return null;
            Thread.Sleep(200);
        }
}
