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

    /// <summary>One window into a picture.</summary>
    public static int One(string path, string name, string hero, eLanguage language, (int Width, int Height) size) =>
        Draw(
            size,
            still =>
            {
                using var game = Heroes.Wake(hero, language, still);
                if (Windows.Open(game, name).Is(out var root))
                {
                    foreach (var fault in Windows.Faults(root))
                        Console.WriteLine(fault);
                    still.Take(path);
                }
                else
                    Console.Error.WriteLine($"{name} doesn't come up. There are: {string.Join(' ', Windows.Names)}");
            }
        );

    /// <summary>All windows in both languages, into a folder with a page that shows them beside each other.</summary>
    public static int All(string folder, string[] wanted, string hero, (int Width, int Height) size) =>
        Draw(
            size,
            still =>
            {
                eLanguage[] languages = [eLanguage.en, eLanguage.ko];
                var names = Windows.Names.Where(name => wanted.Length == 0 || wanted.Any(name.Contains)).ToList();
                foreach (var language in languages)
                {
                    Directory.CreateDirectory(Path.Combine(folder, language.ToString()));
                    using var game = Heroes.Wake(hero, language, still);
                    foreach (var name in names)
                    {
                        if (Windows.Open(game, name).Is(out var root))
                        {
                            foreach (var shown in Windows.Pages(game, root))
                            {
                                foreach (var fault in Windows.Faults(root))
                                    Console.WriteLine($"{language} {name}{shown}: {fault}");
                                still.Take(Path.Combine(folder, language.ToString(), $"{name}{shown}.png"));
                            }
                        }
                        else
                            Console.Error.WriteLine($"{name} doesn't come up");
                        Windows.CloseAll(game);
                    }
                }
                var rows = names.Select(name =>
                    $"<h2>{name}</h2>"
                    + string.Concat(languages.Select(language => $"<a href='{language}/{name}.png'><img src='{language}/{name}.png'></a>"))
                );
                var page = Path.Combine(folder, "index.html");
                File.WriteAllText(page, "<meta charset=utf-8><style>img{width:49%}</style>" + string.Join('\n', rows));
                Console.WriteLine(Path.GetFullPath(page));
            }
        );

    static int Draw((int Width, int Height) size, Action<Still> draw)
    {
        if (!RaylibPlatform.TryOpen(new WindowOptions(Width: size.Width, Height: size.Height, FrameLimit: 0), out var window, out var why))
        {
            Console.Error.WriteLine(why);
            return 1;
        }
        draw(new Still(window));
        return 0;
    }
}
