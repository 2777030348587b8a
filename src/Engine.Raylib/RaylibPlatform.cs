using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;
using Vandor.Base;
using Vandor.Engine.UI;

namespace Vandor.Engine.Window;

/// <param name="Width">With the height, a size that the program was asked for; else the window takes its own.</param>
/// <param name="GiveUp">Tells why there can be no window, and ends the program: the library would go on without one, and fall.</param>
public sealed record WindowOptions(
    string Title = "Vandor",
    int? Width = null,
    int? Height = null,
    bool FullScreen = false,
    int FrameLimit = 60,
    Action<string>? GiveUp = null
);

/// <summary>The native window: draws the engine's cameras, and hands over what hands do.</summary>
public sealed unsafe partial class RaylibPlatform : IPlatform
{
    readonly WorldRenderer _world;
    readonly Finishing _finishing = new();
    readonly Pace _pace = new();
    readonly InterfaceRenderer _interface;
    readonly Sounds _sounds = new();
    readonly List<Camera> _cameras = [];
    readonly Rest _rest = new();

    // Whose picture stays while none fills the window. It draws a new one when that changes its size.
    Camera? _lastAsked;
    string? _picture;
    bool _drawsWorld;

    // A second, while the window is minimized: then no screen paces them.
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
            // The library tells only here what draws, in its first lines.
            if (Device.GraphicsVersion.Length == 0 && level == (int)TraceLogLevel.Info)
                HearDevice(Logging.GetLogMessage((nint)text, (nint)values));
            return;
        }
        var line = Logging.GetLogMessage((nint)text, (nint)values);
        if (_giveUp is not null && Array.Exists(NoGraphics, line.Contains))
            _giveUp($"{NeedsGraphics}\n{line}");
        if (_giveUp is not null && line.Contains(NoScreen))
            _giveUp($"The screen can't be reached.\n{line}");
        if (level >= (int)TraceLogLevel.Error)
            Log.Error(line);
        else
            Log.Warning(line);
    }

    const string NeedsGraphics =
        "No window could be opened: OpenGL 3.3 or newer is needed. A newer driver for the graphics card may bring it; remote desktops and virtual machines often have none.";

    // No such interface, an older one, no such picture.
    static readonly string[] NoGraphics = ["Error: 65542", "Error: 65543", "Error: 65545"];
    const string NoScreen = "Error: 65550";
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

    // Smooth edges cost a card little, and a processor that draws in its place more than half a frame.
    static bool HasCard =>
        !OperatingSystem.IsLinux() || Directory.Exists("/dev/dri") && Directory.EnumerateFileSystemEntries("/dev/dri", "renderD*").Any();

    /// <summary>Opens the window, or says in one line what is missing.</summary>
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
            // Freed memory stays with the program; giving it back costs more than half a frame with software drawing.
            if (OperatingSystem.IsLinux())
                try
                {
                    mallopt(-1, 1 << 30);
                    // Where the processor draws, the driver does its part beside the game's own thread if it is told so before it is loaded. It
                    // reads the C library's environment, which .NET's own functions don't change, and would remark on it in the terminal.
                    // What somebody has set himself stays.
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

    /// <summary>A golden stone on slate.</summary>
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

    /// <summary>Whether the world gets fewer pixels while frames take too long.</summary>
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
        // The library counts a font's whole line, we count its em.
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
        // The game goes on, since its world does. What was asked to be drawn once waits until it can be seen.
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
        // The library's own end of a frame would ask the system before we have seen what waits there.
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
        // Its end sends all that was drawn, so that it stands on saved pictures, too.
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

    /// <summary>The last picture of the world, for windows that cover it.</summary>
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
        // The library clears all or nothing; without colour writing only the depth goes.
        Rlgl.ColorMask(false, false, false, false);
        Rlgl.ClearScreenBuffers();
        Rlgl.ColorMask(true, true, true, true);
    }

    /// <summary>Writes the next frame as a PNG file.</summary>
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

    /// <param name="finish">What must be done whatever happens then: some drivers fall while they are let go.</param>
    public void Close(Action? finish = null)
    {
        _sounds.Close();
        Raylib.SetWindowState(ConfigFlags.HiddenWindow);
        finish?.Invoke();
        Raylib.CloseWindow();
    }
}
