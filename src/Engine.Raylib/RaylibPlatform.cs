using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;
using Vandor.Base;
using Vandor.Engine.UI;

namespace Vandor.Engine.Window;

/// <param name="Width">Width requested on the command line, together with the height. Without them, the window chooses its size.</param>
/// <param name="GiveUp">Reports why no window can be opened, and ends the program. The library would go on without a window and
/// crash.</param>
public sealed record WindowOptions(
    string Title = "Vandor",
    int? Width = null,
    int? Height = null,
    bool FullScreen = false,
    int FrameLimit = 60,
    Action<string>? GiveUp = null
);

/// <summary>The native window. It draws the engine's cameras and collects the player's input.</summary>
public sealed unsafe partial class RaylibPlatform : IPlatform
{
    readonly WorldRenderer _world;
    readonly Finishing _finishing = new();
    readonly Pace _pace = new();
    readonly InterfaceRenderer _interface;
    readonly Sounds _sounds = new();
    readonly List<Camera> _cameras = [];
    readonly Rest _rest = new();

    // The camera of the last RenderOnce. Its image stays while no other camera fills the window, and is rendered again if the window's size
    // changes.
    Camera? _lastAsked;
    string? _picture;
    bool _drawsWorld;

    // Frames per second while the window is minimized: the screen's refresh rate doesn't limit them then.
    const int UnseenFrames = 60;

    RaylibPlatform()
    {
        var particles = new ParticleRenderer();
        _world = new WorldRenderer(particles);
        _interface = new InterfaceRenderer(particles);
    }

    [LibraryImport("libc")]
    private static partial int mallopt(int parameter, int value);

    [LibraryImport("libc", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int setenv(string name, string value, int overwrite);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Hear(int level, sbyte* text, sbyte* values)
    {
        if (level < (int)TraceLogLevel.Warning)
        {
            // The library reports the graphics driver only here, in its first log lines.
            if (Device.GraphicsVersion.Length == 0 && level == (int)TraceLogLevel.Info)
                HearDevice(Logging.GetLogMessage((nint)text, (nint)values));
            return;
        }
        var line = Logging.GetLogMessage((nint)text, (nint)values);
        if (_giveUp is not null && Array.Exists(NoGraphics, line.Contains))
            _giveUp($"{NeedsGraphics}\n{line}");
        if (_giveUp is not null && line.Contains(NoScreen))
            _giveUp($"The screen can't be reached.\n{line}");
        if (_giveUp is not null && line.Contains(NoLibrary))
            _giveUp(
                $"No window could be opened: libX11 is missing. On Debian and Ubuntu, install it with: sudo apt-get install libgl1\n{line}"
            );
        if (level >= (int)TraceLogLevel.Error)
            Log.Error(line);
        else
            Log.Warning(line);
    }

    const string NeedsGraphics =
        "No window could be opened: OpenGL 3.3 or newer is needed. A newer driver for the graphics card may bring it; remote desktops and virtual machines often have none.";

    // Error codes: OpenGL isn't available, its version is too old, or there is no suitable pixel format.
    static readonly string[] NoGraphics = ["Error: 65542", "Error: 65543", "Error: 65545"];
    const string NoScreen = "Error: 65550";
    const string NoLibrary = "Failed to load Xlib";
    static Action<string>? _giveUp;

    static void HearDevice(string line)
    {
        if (line.Split("> ") is not [_, var fact] || fact.Split(':', 2) is not [var name, var value])
            return;
        if (name == "Vendor")
            Device.GraphicsVendor = value.Trim();
        else if (name == "Renderer")
            Device.GraphicsName = value.Trim();
        else if (name == "Version")
            Device.GraphicsVersion = value.Trim();
    }

    // Decides about antialiasing, among other things: it costs a graphics card little, but a processor more than half of each frame.
    static bool HasCard =>
        !OperatingSystem.IsLinux() || Directory.Exists("/dev/dri") && Directory.EnumerateFileSystemEntries("/dev/dri", "renderD*").Any();

    /// <summary>Opens the window, or returns one line that says what is missing.</summary>
    public static bool TryOpen(WindowOptions options, out RaylibPlatform? platform, out string why)
    {
        platform = null;
        why = "";
        if (
            OperatingSystem.IsLinux()
            && string.IsNullOrEmpty(Environment.GetEnvironmentVariable("DISPLAY"))
            && string.IsNullOrEmpty(Environment.GetEnvironmentVariable("WAYLAND_DISPLAY"))
        )
        {
            why = "There is no screen: neither DISPLAY nor WAYLAND_DISPLAY is set.";
            return false;
        }
        try
        {
            Device.HasGraphicsCard = HasCard;
            // Don't return freed memory to the system: with software rendering, that takes more than half of each frame.
            if (OperatingSystem.IsLinux())
                try
                {
                    mallopt(-1, 1 << 30);
                    // For software rendering, let the driver work on a thread of its own, and keep it from reporting that in the terminal.
                    // It reads the C library's environment when it is loaded, which .NET's own functions don't change. Values that the
                    // player has set stay.
                    if (!Device.HasGraphicsCard)
                    {
                        setenv("mesa_glthread", "true", 0);
                        setenv("MESA_DEBUG", "silent", 0);
                    }
                }
                catch (Exception error) when (error is DllNotFoundException or EntryPointNotFoundException) { }
            Raylib.SetTraceLogCallback(&Hear);
            Raylib.SetConfigFlags(
                ConfigFlags.ResizableWindow | ConfigFlags.AlwaysRunWindow | (Device.HasGraphicsCard ? ConfigFlags.Msaa4xHint : 0)
            );
            _giveUp = options.GiveUp;
            Raylib.InitWindow(options.Width ?? UsualWidth, options.Height ?? UsualHeight, options.Title);
        }
        catch (DllNotFoundException error)
        {
            why = "The drawing library can't be loaded: " + error.Message;
            return false;
        }
        if (!Raylib.IsWindowReady() || Rlgl.GetVersion() < GlVersion.OpenGl33)
        {
            why = NeedsGraphics;
            return false;
        }
        _giveUp = null;
        ShowIcon();
        Raylib.SetExitKey(KeyboardKey.Null);
        Raylib.SetWindowMinSize(640, 360);
        platform = new RaylibPlatform { FrameLimit = options.FrameLimit, HoldsSize = options.Width is not null };
        if (options.Width is null)
            platform.FitScreen();
        platform.FullScreen = options.FullScreen;
        return true;
    }

    /// <summary>Draws the window's icon: a golden gem on slate.</summary>
    static void ShowIcon()
    {
        const int size = 64;
        var icon = Raylib.GenImageColor(size, size, new Raylib_cs.Color(30, 38, 50, 255));
        foreach (
            var (half, color) in new[]
            {
                (28, new Raylib_cs.Color(226, 184, 92, 255)),
                (21, new Raylib_cs.Color(30, 38, 50, 255)),
                (14, new Raylib_cs.Color(255, 233, 176, 255)),
            }
        )
            for (var row = -half; row <= half; row++)
                Raylib.ImageDrawRectangle(
                    ref icon,
                    size / 2 - (half - Math.Abs(row)),
                    size / 2 + row,
                    (half - Math.Abs(row)) * 2,
                    1,
                    color
                );
        Raylib.SetWindowIcon(icon);
        Raylib.UnloadImage(icon);
    }

    public bool ShouldClose => _closes || Raylib.WindowShouldClose();
    public string Clipboard
    {
        get => Raylib.GetClipboardText_() ?? "";
        set => Raylib.SetClipboardText(value);
    }
    public int FrameLimit { get; set; }

    /// <summary>Whether the world is rendered at a lower resolution while frames take too long.</summary>
    public bool Adapts
    {
        set => _pace.Adapts = value;
    }

    public IVoice? Play(AudioClip clip, float volume, bool loop, float side) => _sounds.Play(clip, volume, loop, side);

    static readonly ConditionalWeakTable<byte[], UI.Font> Faces = new();

    public GlyphBitmap? DrawGlyph(byte[] fontFile, int letter, int pixels)
    {
        if (fontFile.Length == 0)
            return null;
        var face = Faces.GetValue(fontFile, static file => new UI.Font(file));
        // The library's font size is the height of a line, ours is the em size.
        var line = (int)MathF.Round(pixels * face.LineHeight);
        fixed (byte* file = fontFile)
        {
            var data = Raylib.LoadFontData(file, fontFile.Length, line, &letter, 1, FontType.Default);
            if (data is null)
                return null;
            var glyph = data[0];
            var size = glyph.Image.Width * glyph.Image.Height;
            var bitmap = new GlyphBitmap(
                glyph.Image.Width,
                glyph.Image.Height,
                glyph.OffsetX,
                glyph.OffsetY - (int)MathF.Truncate(face.Ascent * line / face.LineHeight),
                size > 0 && glyph.Image.Data != null ? new ReadOnlySpan<byte>(glyph.Image.Data, size).ToArray() : []
            );
            Raylib.UnloadFontData(data, 1);
            return bitmap.Coverage.Length == 0 ? null : bitmap;
        }
    }

    public void Draw()
    {
        Leftovers.Free();
        _sounds.Step();
        // While the window is minimized, the game goes on without drawing. RenderOnce requests wait until it is visible.
        if (Raylib.IsWindowMinimized())
        {
            ImmediatePass.Pieces.Clear();
            return;
        }
        _cameras.Clear();
        foreach (var camera in Camera.All)
            _cameras.Add(camera);
        _cameras.Sort(static (a, b) => (a.Target is null) != (b.Target is null) ? (a.Target is null ? 1 : -1) : a.Depth.CompareTo(b.Depth));
        Raylib.BeginDrawing();
        InterfaceRenderer.Upload();
        var resting = Camera.WorldRests && _cameras.Exists(ShowsWorld);
        if (resting && !_rest.Holds(Width, Height))
            foreach (var camera in _cameras)
                if (ShowsWorld(camera))
                    DrawWorld(camera, _rest.Take(Width, Height));
        foreach (var camera in Camera.Asked)
            if (!camera.Destroyed)
            {
                DrawWorld(camera, camera.Target is null ? _rest.Take(Width, Height) : null);
                if (camera.Target is null)
                    _lastAsked = camera;
            }
        Camera.Asked.Clear();
        var filled = _cameras.Exists(static camera => camera.Target is null && camera.Clear is ClearMode.Sky or ClearMode.Color);
        if (!resting && !filled && _rest.Texture != 0 && !_rest.Holds(Width, Height) && _lastAsked is { Destroyed: false } last)
            DrawWorld(last, _rest.Take(Width, Height));
        if (resting || !filled && _rest.Texture != 0)
            _finishing.Show(_rest.Texture);
        else if (filled)
        {
            _rest.Forget();
            _lastAsked = null;
        }
        else
            Raylib.ClearBackground(new Raylib_cs.Color(0, 0, 0, 255));
        _drawsWorld = !resting && _cameras.Exists(ShowsWorld);
        foreach (var camera in _cameras)
        {
            if (!resting || !ShowsWorld(camera))
                DrawWorld(camera, null);
            Ask();
        }
        Rlgl.DisableShader();
        DrawPieces();
        TakePicture();
        Rlgl.DrawRenderBatchActive();
    }

    public void Show()
    {
        if (Raylib.IsWindowMinimized())
        {
            _pace.Wait(FrameLimit > 0 ? FrameLimit : UnseenFrames, drawsWorld: false);
            Ask();
            return;
        }
        // Don't call EndDrawing here: it polls the input, and clicks that are still waiting would be lost.
        Raylib.SwapScreenBuffer();
        Ask();
        if (_pace.Wait(FrameLimit, _drawsWorld))
            Ask();
    }

    static void DrawPieces()
    {
        if (ImmediatePass.Pieces.Count == 0)
            return;
        Rlgl.ActiveTextureSlot(0);
        Rlgl.DisableVertexArray();
        Rlgl.DisableDepthTest();
        Rlgl.DisableBackfaceCulling();
        Rlgl.EnableColorBlend();
        Rlgl.SetBlendMode(BlendMode.Alpha);
        foreach (var (texture, place, part, color) in ImmediatePass.Pieces)
            Raylib.DrawTexturePro(
                new Texture2D
                {
                    Id = GpuTextures.Of(texture),
                    Width = texture.Width,
                    Height = texture.Height,
                    Mipmaps = 1,
                    Format = PixelFormat.UncompressedR8G8B8A8,
                },
                new(part.X * texture.Width, (1 - part.Y - part.W) * texture.Height, part.Z * texture.Width, part.W * texture.Height),
                new(place.X, place.Y, place.Z, place.W),
                default,
                0,
                new((byte)(color.R * 255), (byte)(color.G * 255), (byte)(color.B * 255), (byte)(color.A * 255))
            );
        ImmediatePass.Pieces.Clear();
        // This call also submits everything drawn so far, so that it appears on screenshots.
        Raylib.EndScissorMode();
    }

    static bool ShowsWorld(Camera camera) => camera.Target is null && camera.Clear == ClearMode.Sky;

    void DrawWorld(Camera camera, RenderTexture2D? into)
    {
        if (!ShowsWorld(camera) || _finishing.For(camera, Width, Height, _pace.Share) is not { } film)
        {
            if (camera.Target is { } target)
                into = GpuTextures.Of(target);
            Draw(camera, into?.Id ?? 0, into?.Texture.Width ?? Width, into?.Texture.Height ?? Height);
            return;
        }
        Draw(camera, film.Frame, film.Width, film.Height);
        _finishing.Show(film, camera, into?.Id ?? 0, Width, Height);
        Rlgl.DisableFramebuffer();
    }

    void Draw(Camera camera, uint frame, int width, int height)
    {
        if (frame != 0)
            Rlgl.EnableFramebuffer(frame);
        Rlgl.Viewport(0, 0, width, height);
        Rlgl.EnableDepthMask();
        if (camera.Clear is ClearMode.Color or ClearMode.Sky)
        {
            var c = camera.Background;
            Rlgl.ClearColor((byte)(c.R * 255), (byte)(c.G * 255), (byte)(c.B * 255), (byte)(c.A * 255));
            Rlgl.ClearScreenBuffers();
        }
        else if (camera.Clear == ClearMode.Depth)
            ClearDepth();
        if ((camera.Mask & ~(1 << Layers.UI)) != 0)
        {
            _world.Draw(camera, frame, width, height);
            DriverQueue.Begin();
        }
        _interface.Draw(camera, width, height);
        if (frame != 0)
        {
            Rlgl.DisableFramebuffer();
            Rlgl.Viewport(0, 0, Width, Height);
        }
    }

    /// <summary>The last image of the world, shown behind windows that cover it.</summary>
    sealed class Rest
    {
        RenderTexture2D _film;
        bool _taken;

        public uint Texture => _taken ? _film.Texture.Id : 0;

        public bool Holds(int width, int height) => _taken && _film.Texture.Width == width && _film.Texture.Height == height;

        public void Forget() => _taken = false;

        public RenderTexture2D Take(int width, int height)
        {
            if (_film.Id == 0 || _film.Texture.Width != width || _film.Texture.Height != height)
            {
                if (_film.Id != 0)
                    Raylib.UnloadRenderTexture(_film);
                _film = Raylib.LoadRenderTexture(width, height);
            }
            _taken = true;
            return _film;
        }
    }

    static void ClearDepth()
    {
        // The library can only clear everything at once. With colour writing off, only the depth is cleared.
        Rlgl.ColorMask(false, false, false, false);
        Rlgl.ClearScreenBuffers();
        Rlgl.ColorMask(true, true, true, true);
    }

    /// <summary>Saves the next frame as a PNG file.</summary>
    public void SavePicture(string path) => _picture = path;

    void TakePicture()
    {
        if (_picture is not { } path)
            return;
        _picture = null;
        var picture = Raylib.LoadImageFromScreen();
        if (!Raylib.ExportImage(picture, path))
            Log.Warning($"The picture {path} couldn't be written.");
        Raylib.UnloadImage(picture);
    }

    /// <param name="finish">Work that must be done before the window is closed, since some drivers crash while closing.</param>
    public void Close(Action? finish = null)
    {
        _sounds.Close();
        Raylib.SetWindowState(ConfigFlags.HiddenWindow);
        finish?.Invoke();
        Raylib.CloseWindow();
    }
}
