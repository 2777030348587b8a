/*
 * Compares what the C# sources and the layouts name with what the content holds, by searching
 * their text with regular expressions. CheckCode looks up texts, sounds and UI_ names itself and
 * hands sprites and widget paths to the Build, while CheckReading matches the members that the
 * code reads against the column names of the tables. Both report problems and change no content.
 * CheckCode needs build.Sounds filled beforehand, and CheckReading needs sources whose extra
 * columns are already merged in.
 */
using System.Text.RegularExpressions;
using Vandor.GameData;

namespace Vandor.ContentBuilder;

// Checks what the code needs from the content: the names that it uses must exist, and the columns that it reads must be filled.
public static partial class Tables
{
    /// <summary>
    /// Group 2 matches a plus sign after the literal. It means that the code adds the rest of the
    /// key, so group 1 is only its beginning.
    /// </summary>
    [GeneratedRegex(@"(?:GetLanguageText|StringFormatKey)\(""(\w+)""(\s*\+)?")]
    private static partial Regex AskedKeys();

    /// <summary>
    /// The match starts at the line's beginning and lets no # come before the key, so text after a
    /// # is passed over and a line gives one key at most.
    /// </summary>
    [GeneratedRegex(@"^[^#]*?=@(\w+)")]
    private static partial Regex ShownKeys();

    /// <summary>
    /// Group 2 is the brace of an interpolated string and group 3 a plus sign. Either one says that
    /// the name goes on at run time, so group 1 is only its beginning.
    /// </summary>
    [GeneratedRegex(@"""(\d\d_[A-Za-z_0-9]+)(?:""|(\{))(\s*\+)?")]
    private static partial Regex AskedSprites();

    /// <summary>
    /// Finds only a literal that is the first argument. It is looked up as a whole name, so there
    /// is no group for a plus sign here.
    /// </summary>
    [GeneratedRegex(@"Play(?:SoundEffect|BGM)\(""(\w+)""")]
    private static partial Regex AskedSounds();

    // In these calls a widget's path is the second argument, after the object to search in.
    [GeneratedRegex(@"\b(?:GetChild(?:<\w+>)?|SetUI\w+|(?:Try)?SetActive)\(\s*\w+,\s*""(?!\w*_Atlas)([\w/]+)""\s*[,)]")]
    private static partial Regex AskedWidgets();

    // Texts, sounds and effects of windows all begin with UI_. The code also has such names in lists and conditions, or adds the end of a
    // name later.
    [GeneratedRegex(@"""(UI_\w+)""")]
    private static partial Regex Named();

    /// <summary>
    /// Finds a name inside any other text, so it counts as made wherever it stands in a content
    /// file, even in a comment.
    /// </summary>
    [GeneratedRegex(@"\bUI_\w+")]
    private static partial Regex Made();

    /// <summary>Checks the texts, sprites, sounds, effects and widgets that the client's code names.</summary>
    static void CheckCode(Build build, SortedDictionary<string, Text> texts)
    {
        // The ordinal order is what makes the range search below work: names with a common
        // beginning lie side by side, right after that beginning.
        var made = new SortedSet<string>(StringComparer.Ordinal);
        foreach (var file in build.Files("", "*.txt"))
        foreach (Match name in Made().Matches(File.ReadAllText(file)))
            made.Add(name.Value);
        // Index counts from 0 and problems count lines from 1, hence number + 1.
        foreach (var file in build.Files("layouts", "*.txt"))
        foreach (var (number, line) in File.ReadLines(file).Index())
            if (ShownKeys().Match(line) is { Success: true } shown && !texts.ContainsKey(shown.Groups[1].Value))
                build.Problem(file, number + 1, $"there is no text '{shown.Groups[1].Value}' in content/texts");
        foreach (var file in build.Files("../src/Client", "*.cs"))
        {
            // Sources below an obj folder are written by the build, so a problem there would point
            // at a line that nobody edits by hand.
            if (IsGenerated(file))
                continue;
            var number = 0;
            foreach (var line in File.ReadLines(file))
            {
                number++;
                // The star marks a name that is known only in part: "12_Box" + n asks for 12_Box*.
                foreach (Match asked in AskedSprites().Matches(line))
                    build.NeedsSprite(
                        file,
                        number,
                        "",
                        asked.Groups[1].Value + (asked.Groups[2].Success || asked.Groups[3].Success ? "*" : "")
                    );
                // build.Nodes is filled only later, by LayoutFiles.Make, so the path is handed
                // over with its place instead of being looked up here.
                foreach (Match asked in AskedWidgets().Matches(line))
                    build.NeedsNodes(file, number, asked.Groups[1].Value);
                // The view reaches from the name to the name plus the highest char, so it holds
                // the name itself and the longer ones that begin with it. "UI_Shop" passes if the
                // content has only UI_Shop_Open, which covers names that are completed at run
                // time.
                foreach (Match asked in Named().Matches(line))
                    if (made.GetViewBetween(asked.Groups[1].Value, asked.Groups[1].Value + char.MaxValue).Count == 0)
                        build.Problem(file, number, $"content/ has no text, sound or effect '{asked.Groups[1].Value}'");
                // Make adds the keys of the table Sound to build.Sounds before it calls CheckCode.
                // Without them, each sound would be reported.
                foreach (Match asked in AskedSounds().Matches(line))
                    if (!build.Sounds.Contains(asked.Groups[1].Value))
                        build.Problem(file, number, $"there is no sound '{asked.Groups[1].Value}' in the table Sound");
                // With a plus sign after the literal, one key with this beginning is enough:
                // "Day_" + n passes if Day_1 exists. Otherwise the key must exist just as it is
                // written.
                foreach (Match asked in AskedKeys().Matches(line))
                    if (
                        !(
                            asked.Groups[2].Success
                                ? texts.Keys.Any(key => key.StartsWith(asked.Groups[1].Value, StringComparison.Ordinal))
                                : texts.ContainsKey(asked.Groups[1].Value)
                        )
                    )
                        build.Problem(file, number, $"there is no text '{asked.Groups[1].Value}' in content/texts");
            }
        }
    }

    /// <summary>Columns that the code reads but that stay empty on purpose, with the reason.</summary>
    static readonly Dictionary<string, string> LeftEmpty = new()
    {
        ["PlacemntIDAos"] = "belongs to a phone",
        ["OnestoreIAPProductID"] = "belongs to a phone's shop",
        ["GoogleAchievementID"] = "belongs to a phone's shop",
        ["BundleNameMaterial"] = "each model brings its own materials",
        ["PrefabMaterial"] = "each model brings its own materials",
        ["UiCamPosX"] = "figures stand in the middle of their window as they are",
        ["UiCamPosY"] = "figures stand in the middle of their window as they are",
        ["UiCamPosZ"] = "figures stand in the middle of their window as they are",
        ["DialogOffsetX"] = "who talks stands in the middle as he is",
        ["DialogOffsetY"] = "who talks stands in the middle as he is",
        ["DialogOffsetZ"] = "who talks stands in the middle as he is",
        ["RotX"] = "buildings stand upright",
        ["RotZ"] = "buildings stand upright",
        ["PositionOffsetY"] = "blows reach as far up as a body does",
        ["Penetration"] = "a stat of the same name is read, not a monster's",
        ["Width"] = "areas of the ground are round; widgets have a width, too",
        ["MaterialItem3"] = "two materials are enough for any work",
        ["MaterialItem4"] = "two materials are enough for any work",
        ["MaterialItem5"] = "two materials are enough for any work",
        ["MaterialCost3"] = "two materials are enough for any work",
        ["MaterialCost4"] = "two materials are enough for any work",
        ["MaterialCost5"] = "two materials are enough for any work",
        ["ResultItem3"] = "at most two kinds of things are left of what was broken",
        ["ResultAmount3"] = "at most two kinds of things are left of what was broken",
        ["BreakResultItemID2"] = "one kind of thing is left of what was broken",
        ["BreakResultAmount2"] = "one kind of thing is left of what was broken",
        ["ApplyChancePerSkillLevel"] = "a skill's level makes it stronger, not surer",
        ["PlusMarkable"] = "nothing is forged before somebody works on it",
        ["LevelLimitedSale"] = "no goods are sold below their level",
        ["IsTimeComplete"] = "a dungeon whose time is up is lost",
        ["IsFull"] = "a costume covers one part of the body",
        ["UseSFX"] = "things sound by their kind when they are used",
        ["FireSFX"] = "what a hero has learned for good works silently",
    };

    /// <summary>
    /// Splits at both separators, so either style of path works. One part must be exactly obj; a
    /// folder named objects doesn't count.
    /// </summary>
    static bool IsGenerated(string file) => file.Split('/', '\\').Contains("obj");

    // Finds members that the code reads. Members of enums such as the stat types aren't columns, so names after "TYPE." are skipped.
    [GeneratedRegex(@"(?<!TYPE)\.(\w+)\b|\b(\w+):")]
    private static partial Regex Members();

    /// <summary>Reports columns that the client or the server reads but no table fills: such rules would never apply.</summary>
    static void CheckReading(Build build, Dictionary<string, List<Source>> sources)
    {
        // Names are gathered without their types: row.MaxHP gives MaxHP through group 1, and the
        // pattern { MaxHP: > 0 } gives it through group 2. A column therefore counts as read if
        // some member of that name is used.
        var read = new HashSet<string>();
        foreach (var folder in (ReadOnlySpan<string>)["../src/Client", "../src/LocalServer"])
        foreach (var file in build.Files(folder, "*.cs").Where(static file => !IsGenerated(file)))
        foreach (Match member in Members().Matches(File.ReadAllText(file)))
            read.Add(member.Groups[1].Success ? member.Groups[1].Value : member.Groups[2].Value);
        // The columns of all tables share one set, so a name counts as filled as soon as one table
        // has that column, even if its cells are empty.
        var filled = sources.Values.SelectMany(static parts => parts).SelectMany(static part => part.Columns).ToHashSet();
        // Locale tables are written from content/texts, not from the sources, so they are left
        // out. For the others, the properties and fields of the row type are taken as the columns.
        foreach (var table in new GameTables().GetTableList())
            if (
                !table.Name.StartsWith("Locale", StringComparison.Ordinal)
                && typeof(GameTables).Assembly.GetType("Vandor.GameData.TData_" + table.Name) is { } row
            )
                foreach (
                    var column in row.GetProperties()
                        .Select(static column => column.Name)
                        .Concat(row.GetFields().Select(static column => column.Name))
                )
                    if (read.Contains(column) && !filled.Contains(column) && !LeftEmpty.ContainsKey(column))
                        build.Problem(
                            Path.Combine(build.Content, "tables"),
                            0,
                            $"the code reads {table.Name}.{column}, but no table has this column"
                        );
    }
}
