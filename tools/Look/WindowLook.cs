/*
 * Plays the real client with a sample hero against a test server and takes pictures of its windows
 * or of a zone. Each public method first checks its names, then lets Draw open a window and wrap
 * it in a Still, which the game gets as its platform. The game runs without drawing until Still is
 * asked for a picture. Results are exit codes: 2 for names that don't fit, 1 for a failure, 0 for
 * success.
 */
#nullable disable
using Vandor.Engine.Window;
using Vandor.Play.Tests;

namespace Vandor.Look;

using Windows = Vandor.Play.Tests.Windows;

/// <summary>Takes pictures of the client's windows with a sample hero's data, without playing up to them.</summary>
static partial class WindowLook
{
    /// <summary>Platform that draws only the frames needed for a picture. This saves the time for drawing all frames until the hero has
    /// entered the world.</summary>
    sealed class Still(RaylibPlatform window) : IPlatform
    {
        /// <summary>
        /// While this is false, frames still run, but Draw and Show do nothing. Take, Watch and
        /// Measure switch it on only for their own steps.
        /// </summary>
        bool _draws;

        public int Width => window.Width;
        public int Height => window.Height;
        /// <summary>
        /// The client's settings end here and don't reach the real window.
        /// </summary>
        public string Clipboard { get; set; } = "";
        public int FrameLimit { get; set; }
        public bool FullScreen { get; set; }
        /// <summary>
        /// The client takes the picture's size for the whole screen, so its layout doesn't depend
        /// on the monitor.
        /// </summary>
        public (int Width, int Height) Screen => (Width, Height);
        public float Scale => 1;
        public bool HoldsSize => true;

        /// <summary>
        /// Passes on no input, so mouse and keyboard can't disturb a picture.
        /// </summary>
        public void Sample(InputState state) { }

        public void Draw()
        {
            if (_draws)
                window.Draw();
        }

        public void Show()
        {
            if (_draws)
                window.Show();
        }

        public void Take(string path)
        {
            _draws = true;
            // The figure in a popup is visible from the second frame on.
            Runtime.Step(0.01f);
            window.SavePicture(Path.GetFullPath(path));
            Runtime.Step(0.01f);
            _draws = false;
        }

        /// <summary>Draws for some seconds, so that the background, which is drawn only from time to time, is up to date.</summary>
        public void Watch(float seconds)
        {
            _draws = true;
            // Advances the game in steps of 0.1 seconds and rounds up: 0.25 seconds take three
            // steps.
            for (var passed = 0f; passed < seconds; passed += 0.1f)
                Runtime.Step(0.1f);
            _draws = false;
        }

        public string Measure()
        {
            // Without drawing, the measured time would lack the cost of the picture itself.
            _draws = true;
            var cost = FrameCost.Measure(0.01f);
            _draws = false;
            return cost;
        }

        /// <summary>
        /// Without a voice, the client stays silent.
        /// </summary>
        public IVoice Play(AudioClip clip, float volume, bool loop, float side) => null;

        /// <summary>
        /// Letters need the real window even while no frames are drawn.
        /// </summary>
        public GlyphBitmap? DrawGlyph(byte[] fontFile, int letter, int pixels) => window.DrawGlyph(fontFile, letter, pixels);

        public void SetWindowSize(int width, int height) { }

        public void ShowPointer(bool shown) { }

        public void HoldPointer(bool holds) { }
    }

    /// <summary>
    /// The keys are the values of lang= and also the names of the folders that All writes to.
    /// </summary>
    static readonly Dictionary<string, eLanguage> Languages = new() { ["en"] = eLanguage.en, ["ko"] = eLanguage.ko };

    /// <summary>Takes a picture of one window.</summary>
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
                    var isThere = Windows.Open(game, name).Is(out var root);
                    // Faults are only printed and don't change the exit code. Only a window that
                    // didn't open does.
                    foreach (var fault in isThere ? game.Lines.Errors.Concat(Windows.Faults(root)) : game.Lines.Errors)
                        Console.WriteLine(fault);
                    if (!isThere)
                        return Fail(Missing(name));
                    still.Take(path);
                    return 0;
                }
            );

    /// <summary>Takes pictures of a zone when the hero enters it and after some seconds of auto play, and measures a frame there.</summary>
    public static int Visit(string path, int zone, int difficulty, float after, string hero, (int Width, int Height) size) =>
        Names("hero", hero, Heroes.Names) is not [var who, ..]
            ? 2
            : Draw(
                size,
                still =>
                {
                    using var game = Heroes.Wake(who, eLanguage.en, still);
                    // Asks for the move only if the hero didn't wake up in this zone.
                    if (GetCurrentZoneID() != zone)
                        Enter(zone, difficulty);
                    // The zone's number alone isn't enough: the client must also report that it
                    // has entered.
                    game.Until(() => GetCurrentZoneID() == zone && Globals.isEnteredZone, "zone " + zone, 120);
                    // Wait until the zone's name and the countdown have disappeared.
                    game.Settle(7);
                    // Removes the extension before adding the suffix: a.png gives a_first.png for
                    // the arrival, while a.png itself shows the zone after the battle.
                    still.Take(Path.ChangeExtension(path, null) + "_first.png");
                    Console.WriteLine($"{zone}: {still.Measure()}");
                    MainUIWnd.instance.SetAutoBattle(true);
                    game.Settle(after);
                    still.Take(path);
                    // Both counts come from one request to the server's loop, so that they belong
                    // together.
                    var (left, all) = game.Server.Loop.Ask(() =>
                        (game.Hero("Ash").Zone.Monsters.Count(static foe => !foe.Dead), game.Hero("Ash").Zone.Monsters.Count)
                    );
                    Console.WriteLine($"{zone}: {left} of {all} monsters are alive, and the hero is at {GetCurrentPlayer().Pos:0}");
                    return 0;
                }
            );

    static void Enter(int zone, int difficulty)
    {
        // The order of the cases matters: guild zones and elite dungeons are picked out first, and
        // only what remains is split into open zones, to which the hero travels, and ordinary
        // dungeons. The difficulty has an effect only for the last.
        if (
            ConstDungeon.GetDungeonInstanceType(zone)
            is eInstanceType.Raid_Guild
                or eInstanceType.GuildFort
                or eInstanceType.GuildFort_Pillage
        )
            ConstGuild.EnterZone(zone);
        else if (GExcelTableMgr.ZoneEliteDungeonTable.TryGetData(zone) != null)
            GamePacket.instance.SendReq_MoveEliteDungeon(zone);
        else if (!ConstDungeon.IsDungeon(zone))
            AutoPlayMgr.instance.SetJourneyMode(eAutoCommandType.Move, zone, 0, new(300, 25, 300));
        else
            ConstDungeon.QuickStartMatchingPartyCheck(zone, difficulty, 0);
    }

    /// <summary>Takes pictures of all windows in both languages, and writes a page that shows them side by side.</summary>
    public static int All(string folder, string[] wanted, string hero, (int Width, int Height) size)
    {
        // Keep the order of the list: the last windows take the hero out of the world.
        var windows =
            wanted.Length == 0
                ? Windows.Names
                : [.. Windows.Names.Intersect(wanted.SelectMany(part => Names("window", part, Windows.Names, many: true)))];
        // A word that fits no window has already been reported by Names and adds nothing. The run
        // goes on as long as another word fits.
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
                    // Each language gets a new game, which ends before the next one starts.
                    using var game = Heroes.Wake(who, spoken, still);
                    foreach (var name in windows.Distinct())
                    {
                        // A window can have several pages. Their suffix becomes part of the file
                        // name, and each gets its own row on the HTML page.
                        if (Windows.Open(game, name).Is(out var root))
                            foreach (var shown in Windows.Pages(game, root))
                            {
                                foreach (var fault in Windows.Faults(root))
                                    Console.WriteLine($"{language} {name}{shown}: {fault}");
                                still.Take(Path.Combine(folder, language, $"{name}{shown}.png"));
                                // Both languages add the same names, and the set keeps each once,
                                // so a row holds both pictures.
                                pictures.Add(name + shown);
                            }
                        else
                            result = Fail(Missing(name));
                        // Close everything, even after a failure, or the next picture could still
                        // show this window.
                        Windows.CloseAll(game);
                    }
                    foreach (var fault in game.Lines.Errors)
                        Console.WriteLine(fault);
                }
                // Evaluated only when the page is written, after all pictures are known. The links
                // are relative, so the folder can be moved as a whole.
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

    /// <summary>Finds a name by a part of it. If no name fits, or several do and only one is wanted, it prints the possible ones and
    /// returns none.</summary>
    static string[] Names(string kind, string wanted, IEnumerable<string> all, bool many = false)
    {
        var near = all.Where(name => name.Contains(wanted, StringComparison.OrdinalIgnoreCase)).ToArray();
        // An exact name wins over longer ones that contain it. Otherwise a name such as Shop could
        // never be chosen beside another that includes it.
        if (!many && near.Contains(wanted))
            return [wanted];
        // With many, all hits are returned. Otherwise two or more hits count as unclear, and the
        // message lists just those; if there are none, it lists all names.
        if (near.Length == 1 || many && near.Length > 0)
            return near;
        Fail($"There is no {kind} '{wanted}'. There are: {string.Join(' ', near.Length > 0 ? near : all)}");
        return [];
    }

    /// <summary>
    /// Tells a window that can't be reached from any menu from one that has an entry but stayed
    /// closed.
    /// </summary>
    static string Missing(string name) =>
        name.Contains("Wnd") && GameUIWndMgr.SubCategoryOf(name) == 0
            ? $"No menu opens {name}: GameUIWndMgr.Menus has no line for it"
            : $"{name} didn't open";

    /// <summary>
    /// Returns 1 so that callers can print and leave in one statement. Names ignores the value, and
    /// its callers return 2 instead.
    /// </summary>
    static int Fail(string why)
    {
        Console.Error.WriteLine(why);
        return 1;
    }

    /// <summary>
    /// Passes on the result of draw as exit code, or returns 1 with the reason if no window can be
    /// opened.
    /// </summary>
    static int Draw((int Width, int Height) size, Func<Still, int> draw)
    {
        if (!RaylibPlatform.TryOpen(new WindowOptions(Width: size.Width, Height: size.Height, FrameLimit: 0), out var window, out var why))
            return Fail(why);
        return draw(new Still(window));
    }
}
