using System.Diagnostics;
using System.Numerics;
using Vandor.Engine.Window;
using Raylib = Raylib_cs.Raylib;

namespace Vandor.Play.Tests;

/// <summary>Plays in a real window on a virtual screen. Its pictures are saved in out/pictures.</summary>
public sealed class WindowTest : IDisposable
{
    readonly VirtualScreen _screen = new();

    public void Dispose() => _screen.Dispose();

    [Fact]
    public void TheFirstScreensAreDrawn()
    {
        Assert.True(RaylibPlatform.TryOpen(new WindowOptions(FrameLimit: 0), out var window, out var why), why);
        var pictures = Directory.CreateDirectory(Path.Combine(Sources.FindUp("out/content"), "../pictures")).FullName;
        using (var game = new Game(platform: window))
        {
            void Show(string name, double seconds = 1.5)
            {
                game.Settle(seconds);
                window.SavePicture(Path.Combine(pictures, name + ".png"));
                Runtime.Step();
                // An empty picture is only a few kilobytes large.
                Assert.True(new FileInfo(Path.Combine(pictures, name + ".png")).Length > 60_000, name + " shows nothing");
            }

            Scenes.Load("LoginScene");
            game.Until(() => SceneObject.FindActive("btn_left") != null, "the terms");
            Show("terms");
            game.Tap("btn_left");
            game.Tap("btn_right");
            game.Until(() => SceneObject.FindActive("touchScreen") != null, "the title");
            Show("title");
            game.Tap("touchScreen");
            game.Until(() => CharSelectWnd.instance != null && SceneObject.FindActive("SLOT_CREATE") != null, "the making of a hero");
            Show("hero", 4);
            SceneObject.FindActive("input_nickname").Get<TextInput>().Text = "Ash";
            game.Tap("btn_create_char");
            game.Until(() => Globals.isEnteredZone, "the first zone");
            game.Until(
                () => NetObjectMgr.instance.objectCaching.Count > 20 && NetObjectMgr.instance.mSyncObjectGenerageMgr.Count == 0,
                "the zone's creatures"
            );
            Show("village", 6);
            MainUIWnd.instance.OpenMenu(eMenuType.Setting);
            Show("settings");
            PopupControlPC.Open();
            Show("keys");
            PopupUIMgr.instance.ClosePopup();
            GameUIWndMgr.instance.CloseWindow();
            foreach (
                var menu in (eMenuType[])[eMenuType.Inventory, eMenuType.Skill, eMenuType.MiniMap, eMenuType.Shop, eMenuType.Blacksmith]
            )
            {
                GameUIWndMgr.instance.OpenWindow(menu, false);
                Show("window " + menu, 0.5);
                GameUIWndMgr.instance.CloseWindow();
            }
            using (var bryn = new Companion(game, "Bryn", 2))
            {
                BaseEntity Other() =>
                    NetObjectMgr.instance.objectCaching.FirstOrDefault(entity =>
                        entity.Is(out BasePlayer player) && player._charId == bryn.Id
                    );
                game.Until(() => Other() != null, "another player");
                TargetContextMenu.SetActiveContextMenu(Other());
                Show("another player", 1);
            }
            game.Tap("btn_mail");
            Show("mail", 0.5);
            game.Tap("PopupMail/list/grid/row");
            Show("letter", 0.5);
            PopupUIMgr.instance.ClosePopup();
            // While a window covers the world, or the camera is off, the last picture of the world is kept.
            Camera.WorldRests = true;
            Show("covered", 0.5);
            LosesNoLetter(window);
            LosesNoClick();
            Camera.WorldRests = false;
            GUtil.MainCameraEnabled(false);
            Show("camera off", 0.5);
            GUtil.MainCameraEnabled(true);
            Assert.Empty(game.Lines.Errors);
        }
        NearMountainsHideFarOnes(window, Path.Combine(pictures, "mountains.png"));
        window.Close();
    }

    /// <summary>All mountain chains have the same depth, so rounding must not decide which one is seen while the camera turns.</summary>
    static void NearMountainsHideFarOnes(RaylibPlatform window, string picture)
    {
        const uint Red = 0x000000ff,
            Green = 0x0000ff00;
        static Vector3[] Chain(float z) => [new(-z, -z, z), new(-z, z, z), new(z, z, z), new(z, -z, z)];
        Runtime.Start(window, stepped: true);
        var chains = new SceneObject("mountains").Add<MeshRenderer>();
        chains.Mesh = new Mesh
        {
            Positions = [.. Chain(940), .. Chain(540)],
            Colors = [Red, Red, Red, Red, Green, Green, Green, Green],
            Triangles = [0, 1, 2, 0, 2, 3, 4, 5, 6, 4, 6, 7],
        };
        chains.SharedMaterials = [new Material { Shader = "Horizon" }];
        var camera = new SceneObject("camera").Add<Camera>();
        camera.FieldOfView = 30;
        Environment3D.Fog = false;
        var wrong = 0;
        for (var turn = 0; turn < 10; turn++)
        {
            camera.Transform.Rotation = Maths.Euler(turn * 0.7f, turn, 0);
            window.SavePicture(picture);
            Runtime.Step();
            var image = Raylib.LoadImage(picture);
            for (var y = 0; y < image.Height; y += 16)
            for (var x = 0; x < image.Width; x += 16)
                if (Raylib.GetImageColor(image, x, y) is var color && color.G < color.R + 100)
                    wrong++;
            Raylib.UnloadImage(image);
        }
        Runtime.End();
        Assert.Equal(0, wrong);
    }

    /// <summary>Must also work where nothing has been built before.</summary>
    [Fact]
    public void ASingleCommandStartsTheGame()
    {
        var data = Directory.CreateTempSubdirectory().FullName;
        var errors = Path.Combine(data, "errors");
        // Build processes must not go on running after the test.
        using var game = Process.Start(
            new ProcessStartInfo("bash", ["-c", "exec \"$0\" --data \"$1\" 2>\"$2\"", Sources.FindUp("play"), data, errors])
            {
                Environment = { ["MSBUILDDISABLENODEREUSE"] = "1" },
            }
        )!;
        // A process that the system has killed has said nothing, but has an exit code.
        string Reason() => $"exit code {(game.HasExited ? $"{game.ExitCode}" : "none")}, {File.ReadAllText(errors)}";
        try
        {
            // The window must appear, and the game must not end.
            for (var patience = 5000; Hands("search --onlyvisible --name Vandor") != 0; patience--)
                if (patience == 0 || game.WaitForExit(200))
                    Assert.Fail("no window: " + Reason());
            if (game.WaitForExit(2000))
                Assert.Fail("it ended: " + Reason());
        }
        finally
        {
            game.Kill(true);
            game.WaitForExit();
            Directory.Delete(data, true);
        }
    }

    static int Hands(string line)
    {
        using var hands = Process.Start("xdotool", line.Split(' '));
        hands.WaitForExit();
        return hands.ExitCode;
    }

    /// <summary>A click can be shorter than a slow frame, and must still count.</summary>
    static void LosesNoClick()
    {
        var clicks = 0;
        Events.Enabled = false;
        for (var i = 0; i < 5; i++)
        {
            Hands("mousemove --sync 5 5 mousedown 1 mouseup 1 mousemove --sync 25 5");
            // On a busy machine the click may arrive some frames later.
            for (var frame = 0; frame < 1000 && (clicks <= i || Input.Held(Key.Mouse0)); frame++)
            {
                Runtime.Step();
                if (Input.Down(Key.Mouse0))
                    clicks++;
            }
        }
        Events.Enabled = true;
        Assert.Equal((5, false), (clicks, Input.Held(Key.Mouse0)));
    }

    /// <summary>A frame that is ready early waits, and the window's events are read both before and after that. No key press may get lost
    /// between the two.</summary>
    static void LosesNoLetter(RaylibPlatform window)
    {
        const string Line = "every letter that is typed arrives once and in its place";
        var input = new SceneObject("typed").Add<TextInput>();
        input.Focused = true;
        window.FrameLimit = 60;
        using (var hands = Process.Start("xdotool", ["type", "--delay", "15", Line]))
            while (!hands.HasExited)
                Runtime.Step();
        Runtime.Step();
        Runtime.Step();
        window.FrameLimit = 0;
        Assert.Equal(Line, input.Text);
        Objects.DestroyNow(input.Owner);
    }
}
