#nullable disable
using Vandor.Engine.Window;
using Vandor.Play.Tests;

namespace Vandor.Look;

using Windows = Vandor.Play.Tests.Windows;

/// <summary>Draws windows of the game as a sample hero sees them, without playing to them.</summary>
static class WindowLook
{
    /// <summary>Draws only frames of which a picture is wanted: until he stands in the world, nobody looks.</summary>
    sealed class Still(RaylibPlatform window) : IPlatform
    {
        bool _draws;

        public int Width => window.Width;
        public int Height => window.Height;
        public string Clipboard { get; set; } = "";
        public int FrameLimit { get; set; }
        public bool FullScreen { get; set; }
        public (int Width, int Height) Screen => (Width, Height);
        public bool HoldsSize => true;

        public void Sample(InputState state) { }

        public void Draw()
        {
            if (_draws)
                window.Draw();
        }

        public void Take(string path)
        {
            _draws = true;
            window.SavePicture(Path.GetFullPath(path));
            Runtime.Step(0.01f);
            _draws = false;
        }

        public IVoice Play(AudioClip clip, float volume, bool loop, float side) => null;

        public GlyphBitmap? DrawGlyph(byte[] fontFile, int letter, int pixels) => window.DrawGlyph(fontFile, letter, pixels);

        public void SetWindowSize(int width, int height) { }

        public void ShowPointer(bool shown) { }

        public void HoldPointer(bool holds) { }
    }

    static readonly Dictionary<string, eLanguage> Languages = new() { ["en"] = eLanguage.en, ["ko"] = eLanguage.ko };

    /// <summary>One window into a picture.</summary>
    public static int One(string path, string window, string hero, string language, (int Width, int Height) size) =>
        Names("window", window, Windows.Names) is not [var name, ..]
        || Names("hero", hero, Heroes.Names) is not [var who, ..]
        || Names("language", language, Languages.Keys) is not [var words, ..]
            ? 2
            : Draw(
                size,
                still =>
                {
                    using var game = Heroes.Wake(who, Languages[words], still);
                    if (!Windows.Open(game, name).Is(out var root))
                        return Fail($"{name} doesn't come up");
                    foreach (var fault in Windows.Faults(root))
                        Console.WriteLine(fault);
                    still.Take(path);
                    return 0;
                }
            );

    /// <summary>All windows in both languages, into a folder with a page that shows them beside each other.</summary>
    public static int All(string folder, string[] wanted, string hero, (int Width, int Height) size)
    {
        var windows = wanted.Length == 0 ? Windows.Names : [.. wanted.SelectMany(part => Names("window", part, Windows.Names, many: true))];
        if (windows.Length == 0 || Names("hero", hero, Heroes.Names) is not [var who, ..])
            return 2;
        return Draw(
            size,
            still =>
            {
                var (result, pictures) = (0, new HashSet<string>());
                foreach (var (language, spoken) in Languages)
                {
                    Directory.CreateDirectory(Path.Combine(folder, language));
                    using var game = Heroes.Wake(who, spoken, still);
                    foreach (var name in windows.Distinct())
                    {
                        if (Windows.Open(game, name).Is(out var root))
                            foreach (var shown in Windows.Pages(game, root))
                            {
                                foreach (var fault in Windows.Faults(root))
                                    Console.WriteLine($"{language} {name}{shown}: {fault}");
                                still.Take(Path.Combine(folder, language, $"{name}{shown}.png"));
                                pictures.Add(name + shown);
                            }
                        else
                            result = Fail($"{name} doesn't come up");
                        Windows.CloseAll(game);
                    }
                }
                var rows = pictures.Select(name =>
                    $"<h2>{name}</h2>"
                    + string.Concat(
                        Languages.Keys.Select(language =>
                            $"<a href='{language}/{name}.png'><img loading=lazy src='{language}/{name}.png'></a>"
                        )
                    )
                );
                var page = Path.Combine(folder, "index.html");
                File.WriteAllText(page, "<meta charset=utf-8><style>img{width:49%}</style>" + string.Join('\n', rows));
                Console.WriteLine(Path.GetFullPath(page));
                return result;
            }
        );
    }

    /// <summary>What a name or a part of one means; none after saying which there are.</summary>
    static string[] Names(string kind, string wanted, IEnumerable<string> all, bool many = false)
    {
        var near = all.Where(name => name.Contains(wanted, StringComparison.OrdinalIgnoreCase)).ToArray();
        if (!many && near.Contains(wanted))
            return [wanted];
        if (near.Length == 1 || many && near.Length > 0)
            return near;
        Fail($"There is no {kind} '{wanted}'. There are: {string.Join(' ', near.Length > 0 ? near : all)}");
        return [];
    }

    static int Fail(string why)
    {
        Console.Error.WriteLine(why);
        return 1;
    }

    static int Draw((int Width, int Height) size, Func<Still, int> draw)
    {
        if (!RaylibPlatform.TryOpen(new WindowOptions(Width: size.Width, Height: size.Height, FrameLimit: 0), out var window, out var why))
            return Fail(why);
        return draw(new Still(window));
    }
}
