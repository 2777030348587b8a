namespace Vandor.Engine;

/// <summary>Interface between the engine and the machine: window, input and sound.</summary>
public interface IPlatform
{
    int Width { get; }
    int Height { get; }

    /// <summary>Fills in the input since the last frame.</summary>
    void Sample(InputState state);

    /// <summary>Submits the drawing of all cameras to the graphics driver. Does nothing without a window.</summary>
    void Draw();

    /// <summary>Shows the finished frame and waits until the next one is due.</summary>
    void Show();

    /// <summary>Plays a sound between left (-1) and right (1). Returns null if no sound can be played; the sound source then keeps time by
    /// itself.</summary>
    IVoice? Play(AudioClip clip, float volume, bool loop, float side);

    /// <summary>Renders one letter of a font file at a height in pixels. Returns null without a window.</summary>
    UI.GlyphBitmap? DrawGlyph(byte[] fontFile, int letter, int pixels);
    string Clipboard { get; set; }

    /// <summary>Maximum frames per second; 0 for the screen's refresh rate.</summary>
    int FrameLimit { get; set; }
    bool FullScreen { get; set; }
    void SetWindowSize(int width, int height);

    /// <summary>Size of the whole screen that shows the window.</summary>
    (int Width, int Height) Screen { get; }

    /// <summary>The system's scale factor for high-resolution screens.</summary>
    float Scale { get; }

    /// <summary>Whether the window's size was given on the command line, so that the saved option doesn't change it.</summary>
    bool HoldsSize { get; }

    /// <summary>Hides the pointer and reports mouse movement even beyond the edges of the screen. When released, the pointer is back in its
    /// old position.</summary>
    void HoldPointer(bool holds);

    /// <summary>Shows or hides the system's pointer; hidden if the game draws its own.</summary>
    void ShowPointer(bool shown);
}

/// <summary>A sound being played.</summary>
public interface IVoice
{
    float Volume { set; }
    bool Playing { get; }
    void Stop();
}

/// <summary>Platform without window and sound, for tests, which set the window's size and the input themselves.</summary>
public sealed class SilentPlatform : IPlatform
{
    public int Width { get; set; } = 1280;
    public int Height { get; set; } = 720;
    public string Clipboard { get; set; } = "";
    public int FrameLimit { get; set; }
    public bool FullScreen { get; set; }

    /// <summary>Input for the next frame. It stays until changed, except for typed text and the wheel.</summary>
    public InputState Next { get; } = new();

    public (int Width, int Height) Screen { get; set; } = (1920, 1080);
    public float Scale { get; set; } = 1;
    public bool HoldsSize { get; set; } = true;

    public void SetWindowSize(int width, int height) => (Width, Height) = (width, height);

    public void HoldPointer(bool holds) { }

    public void ShowPointer(bool shown) { }

    public void Sample(InputState state) => state.TakeFrom(Next);

    public void Draw() { }

    public void Show() { }

    /// <summary>Returns the glyph for a letter's code and height in pixels, for tests.</summary>
    public Func<int, int, UI.GlyphBitmap?> Letters { get; set; } = static (_, _) => null;

    public UI.GlyphBitmap? DrawGlyph(byte[] fontFile, int letter, int pixels) => Letters(letter, pixels);

    public IVoice? Play(AudioClip clip, float volume, bool loop, float side) => null;
}
