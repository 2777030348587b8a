/*
 * Checks that the builder names mistakes in content files with file and line, and that correct
 * rows reach the finished tables. Each test writes small files into its own temporary folder, runs
 * one or more of the makers on it and compares Build.Problems. The problems are sorted first, so
 * the order in which they are found doesn't matter. One test reads the repository instead, to
 * compare the rows in the contributing guide with the real tables.
 */
using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;
using Vandor.GameData;

namespace Vandor.ContentBuilder.Tests;

public partial class TablesTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("content").FullName;

    public TablesTests() => Directory.CreateDirectory(Path.Combine(_folder, "levels"));

    /// <summary>
    /// The path is relative to the temporary folder. Folders on the way are created, and an
    /// existing file is replaced.
    /// </summary>
    void Write(string path, string text)
    {
        path = Path.Combine(_folder, path);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path, text);
    }

    [Fact]
    public void MistakesAreReportedWithFileAndLine()
    {
        Write("texts/a.txt", "Known = yes | 네\nBroken line\n");
        Write(
            "tables/a.txt",
            "[Item]\nItemID Name Nonsense MaxRequireLevel\n1 Known 5 10\n2 Missing 5 x\n3 Known 5\n4 Known 5 0\n[ItemPotion]\nItemID\n1\n9\n[Nothing]\nA\n"
        );
        // The second file continues the Item table, so row 1 clashes with the one in a.txt.
        // LootReward is identified by two columns: 7 0 and 7 1 may stand together, but a second 7
        // 0 may not, and 7 2 is proposed.
        Write(
            "tables/b.txt",
            "[Item]\nItemID Name MaxRequireLevel IconAtlas IconSprite\n1 Known 5 Icons unpainted\n[LootReward]\nLootID Index\n7 0\n7 1\n7 0\n"
        );
        var build = new Build(_folder, Path.Combine(_folder, "out"));
        Tables.Make(build);
        // Needs are checked after all tables are made, as a row may refer to something that is
        // read later.
        build.CheckNeeds();
        Assert.Equal(
            [
                "tables/a.txt(1): Item has no column 'Nonsense'",
                "tables/a.txt(10): ItemID: there is no row 9 in Item",
                "tables/a.txt(11): there is no table 'Nothing'",
                "tables/a.txt(4): MaxRequireLevel must be a number, not 'x'",
                "tables/a.txt(4): there is no text 'Missing' in content/texts",
                "tables/a.txt(5): 3 values for 4 columns: write - for an empty value, and quotes around blanks",
                "tables/a.txt(6): Item.MaxRequireLevel must not be 0 or empty",
                "tables/b.txt(3): Item already has a row 1 in a.txt(3); the next free one is 3",
                "tables/b.txt(3): there is no 'unpainted' in Icons",
                "tables/b.txt(8): LootReward already has a row 7 0 in b.txt(6); the next free one is 7 2",
                "texts/a.txt(2): a text must have the form \"Key = English | Korean\"",
            ],
            build.Problems.Order(StringComparer.Ordinal)
        );
    }

    [Fact]
    public void MistakesInFramesAreNamed()
    {
        Write(
            "sprites/frames.txt",
            "# a remark\nfor n=1..2 bar bar_{n} ffffff\nbar bar_2 ff0000\nround dot 20 1 ffffff 000000 none white\nflat row x 12 6 1 0 0 0 0\nbar back\n"
        );
        var build = new Build(_folder, Path.Combine(_folder, "out"));
        // All frames go into the one atlas, which must be in the dictionary beforehand. Names must
        // be unique within it.
        Interface.ReadSprites(build, "frames.txt", new() { ["Atlas"] = [] }, static (words, _) => ("Atlas", Interface.Frame(words)));
        Assert.Equal(
            [
                "sprites/frames.txt(3): Atlas has 'bar_2' already",
                "sprites/frames.txt(4): 'white' is not a colour",
                "sprites/frames.txt(5): 'x' is not a size from 1 to 512",
                "sprites/frames.txt(6): 2 words are too few or too many",
            ],
            build.Problems.Order(StringComparer.Ordinal)
        );
    }

    [Fact]
    public void MissingWordsAreNamed()
    {
        Write("levels/a.txt", "zone 7 zone_a\nlevel\nnpc 101 300,300\nhill 300 radius=4\nflat 300,300 radius=4 height=2\n");
        Write("people.txt", "spot 10\n101 Alder 1 0 5 hunter 10\n  Hello | 안녕\n");
        Write("sounds/a.txt", "[snd]\n");
        var build = new Build(_folder, Path.Combine(_folder, "out"));
        Levels.Make(build, Path.Combine(_folder, "levels/a.txt"));
        People.Make(build);
        // A heading without a name gives no sound, only a problem.
        Assert.Empty(Sounds.Read(build, Path.Combine(_folder, "sounds/a.txt")));
        Assert.Equal(
            [
                "levels/a.txt(0): a level needs a line 'level HEIGHT'",
                "levels/a.txt(2): 'level': HEIGHT is missing: write level HEIGHT",
                "levels/a.txt(3): 'npc': X,Z is missing: write npc NUMBER ENTITY X,Z",
                "levels/a.txt(4): 'hill': '300' isn't a point: write X,Z",
                "people.txt(1): X,Z is missing: write spot ZONE X,Z",
                "people.txt(2): GUILD is missing: write ID NAME CLASS HEAD LEVEL TRADE ZONE GUILD",
                "sounds/a.txt(1): expected a sound, as in '[BUNDLE NAME]', or one of its lines, as in 'hiss long=0.2'",
            ],
            build.Problems.Order(StringComparer.Ordinal)
        );
    }

    /// <summary>
    /// Finds rows shown as an optional path, blanks, the table in brackets and the values, and
    /// leaves out a remark that starts with "below" after three or more blanks. Group 1 is the
    /// table, group 2 the values. At least one blank must precede the bracket.
    /// </summary>
    [GeneratedRegex(@"^(?:tables/\S+)? +\[(\w+)\] +(.+?)(?: {3,}below.*)?$", RegexOptions.Multiline)]
    private static partial Regex ShownRow();

    // Colleagues copy the rows shown in CONTRIBUTING.md, so these must have the right number of columns.
    [Fact]
    public void RowsInTheContributingGuideFitTheirTables()
    {
        // Splits at each blank and knows no quotes, so a quoted value with blanks counts as
        // several words.
        static string[] Words(string line) => line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        var root = Path.Combine(Path.GetDirectoryName(Here())!, "../..");
        // Pairs each line with the next, as the column names follow the heading. A table can occur
        // in several files with different columns, so the lookup keeps all the counts and a row
        // may fit any of them.
        var columns = Directory
            .GetFiles(Path.Combine(root, "content/tables"))
            .SelectMany(file => File.ReadLines(file).Zip(File.ReadLines(file).Skip(1)))
            .Where(static lines => lines.First.StartsWith('['))
            .ToLookup(static lines => lines.First.Trim('[', ']'), lines => Words(lines.Second).Length);
        var rows = ShownRow().Matches(File.ReadAllText(Path.Combine(root, "docs/CONTRIBUTING.md")));
        Assert.NotEmpty(rows);
        // A table that doesn't exist has no counts in the lookup, so its rows fail here as well.
        Assert.All(rows, row => Assert.Contains(Words(row.Groups[2].Value).Length, columns[row.Groups[1].Value]));
    }

    /// <summary>
    /// The compiler fills in the path of this source file, so the repository is found wherever the
    /// tests run. It must be called without an argument.
    /// </summary>
    static string Here([CallerFilePath] string here = "") => here;

    [Fact]
    public void RowsRepeatAndCalculate()
    {
        // The two loops give 2 * 2 = 4 rows. HeadType isn't among the columns but calculated for
        // each row, as in 1 * 10 + 3 = 13.
        Write(
            "tables/a.txt",
            "[ClassBasicResource]\nClassID EquipmentType PartsResource\nHeadType = ClassID*10+EquipmentType\nfor c=1..2 t=3..4: {c} {t} part_{c}_{t}\n"
        );
        var build = new Build(_folder, Path.Combine(_folder, "out"));
        Tables.Make(build);
        // Writes the bundle to the output folder, so it must come before the bundle is opened.
        build.Save();
        using var bundle = Vandor.Engine.Bundle.Open(Path.Combine(_folder, "out", "datatable"));
        // The table is stored under its name with "Table" added, and reading it back checks the
        // written format too.
        var rows = TableReader.Read<TData_ClassBasicResource>(bundle.Read("bytes", "ClassBasicResourceTable")!);
        Assert.Equal(["1 3 13", "1 4 14", "2 3 23", "2 4 24"], rows.Select(row => $"{row.ClassID} {row.EquipmentType} {row.HeadType}"));
    }

    public void Dispose() => Directory.Delete(_folder, recursive: true);
}
