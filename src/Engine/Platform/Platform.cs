namespace Vandor.Engine;

/// <summary>What the engine asks of the machine: a window to draw in, hands, ears.</summary>
public interface IPlatform
{
    int Width { get; }
    int Height { get; }

    /// <summary>Fills in what was pressed, moved and typed since the last frame.</summary>
    void Sample(InputState state);

    /// <summary>Tells the driver to draw all cameras, or nothing where there is no window.</summary>
    void Draw();

    /// <summary>Shows the picture when it is complete, and waits until the next one is due.</summary>
    void Show();

    /// <summary>Sounds between left (-1) and right (1). Null where no sound can be made; the source keeps its own time all the same.</summary>
    IVoice? Play(AudioClip clip, float volume, bool loop, float side);

    /// <summary>Draws one letter of a font file at a pixel height; null without a window.</summary>
    UI.GlyphBitmap? DrawGlyph(byte[] fontFile, int letter, int pixels);
    string Clipboard { get; set; }

    /// <summary>Frames a second at most; 0 for as many as the screen shows.</summary>
    int FrameLimit { get; set; }
    bool FullScreen { get; set; }
    void SetWindowSize(int width, int height);

    /// <summary>The whole screen on which the window stands.</summary>
    (int Width, int Height) Screen { get; }

    /// <summary>How many times larger than usual the player's screen shows things, since its pixels are small.</summary>
    float Scale { get; }

    /// <summary>Whoever started the program asked for this window's size, so no option that was kept changes it.</summary>
    bool HoldsSize { get; }

    /// <summary>Hides the pointer, and lets it tell of movement that would have taken it off the screen. It comes back where it was.</summary>
    void HoldPointer(bool holds);

    /// <summary>Off for whoever draws a pointer of his own.</summary>
    void ShowPointer(bool shown);
}

/// <summary>A sound being played.</summary>
public interface IVoice
{
    float Volume { set; }
    bool Playing { get; }
    void Stop();
}

/// <summary>Draws and sounds nothing; stands in for the window in tests, which set size and input themselves.</summary>
public sealed class SilentPlatform : IPlatform
{
    public int Width { get; set; } = 1280;
    public int Height { get; set; } = 720;
    public string Clipboard { get; set; } = "";
    public int FrameLimit { get; set; }
    public bool FullScreen { get; set; }

    /// <summary>What the next frame will see; kept until changed, but for typed text and wheel.</summary>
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

    /// <summary>Draws letters for tests, from their code and pixel height.</summary>
    public Func<int, int, UI.GlyphBitmap?> Letters { get; set; } = static (_, _) => null;

    public UI.GlyphBitmap? DrawGlyph(byte[] fontFile, int letter, int pixels) => Letters(letter, pixels);

    public IVoice? Play(AudioClip clip, float volume, bool loop, float side) => null;
}
