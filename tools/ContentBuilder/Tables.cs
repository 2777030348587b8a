/*
 * Turns the text files of tables and texts into packed XML for the client's bundles and the local
 * server, and reports mistakes with file and line on the way. Read yields the sections of each
 * table, with loops, formulas and "[+Name]" parts already worked in, and ReadTexts yields the
 * texts by key. Make sends these through RewardSteps, Pack and the checks, in an order that the
 * later steps rely on. Load comes after Make and reads the packed files back as game tables.
 * Problems gather in the Build and don't end the run.
 */
using System.Data;
using System.Globalization;
using System.Security;
using System.Text;
using System.Text.RegularExpressions;
using Vandor.Base;
using Vandor.GameData;

namespace Vandor.ContentBuilder;

/// <summary>Reads the tables' text files: "[Name]", a line of column names, then rows. A table may go on in another file, with other
/// columns. "for a=1..4 b=1..3,10:" before a row repeats it, and {a*100+b} is computed. Columns that aren't named stay empty. "[+Name]" adds
/// columns to rows that are defined elsewhere. "MaxHP = 90+50*Level" below the column names computes a whole number for each row from its
/// other columns. Texts are written "Key = English | Korean".</summary>
public static partial class Tables
{
    /// <summary>
    /// These tables go into build.BuiltIn as well as into the bundle. Make adds them to the known
    /// names, so they are accepted and packed even where GetTableList doesn't list them.
    /// </summary>
    static readonly string[] BuiltIn = ["LocalInfo", "LanguageList", "ServerGroup", "ServerList", "Class", "Setting", "ErrorCode"];
    /// <summary>
    /// The order counts: a language's index picks its part of each text line. One more language
    /// here means that each line in content/texts needs one more part.
    /// </summary>
    static readonly string[] Languages = ["en", "ko"];

    /// <summary>
    /// One "[Name]" section of one file. Line is the heading's, for problems that concern the whole
    /// section; each row keeps its own. A copy made by "with" shares the Rules list, and the Rows
    /// list too unless Rows is replaced.
    /// </summary>
    sealed record Source(string File, int Line, string[] Columns, List<(int Line, string[] Cells)> Rows)
    {
        /// <summary>Formulas of the last columns, which are computed from the others.</summary>
        public List<string> Rules { get; } = [];
    }

    /// <summary>
    /// The order matters. RewardSteps must move experience and gold from quests to their steps
    /// before Pack writes both, Pack needs the texts to check keys, and CheckCode needs the names
    /// in build.Sounds. CheckReading counts the columns that RewardSteps added as filled.
    /// </summary>
    public static void Make(Build build)
    {
        var sources = Read(build);
        RewardSteps(sources);
        var texts = ReadTexts(build);
        var tables = new GameTables().GetTableList();
        var known = tables.Select(table => table.Name).ToHashSet();
        known.UnionWith(BuiltIn);
        var data = build.Bundle("datatable");
        foreach (var (name, parts) in sources)
            if (!known.Contains(name))
                build.Problem(parts[0].File, parts[0].Line, $"there is no table '{name}'");
        // A known table without a source is packed as well, with no rows. A hash set promises no
        // order, so sorting keeps the files in the same order in each run.
        foreach (var name in known.Order(StringComparer.Ordinal))
        {
            var rowType = typeof(GameTables).Assembly.GetType("Vandor.GameData.TData_" + name);
            if (rowType is null)
                continue;
            if (name.StartsWith("Locale", StringComparison.Ordinal))
                continue;
            var file = Pack(build, name, rowType, sources.GetValueOrDefault(name, []), texts);
            data.Add("bytes", name + "Table", file);
            build.ForServer(name + "Table", file);
            if (BuiltIn.Contains(name))
                build.BuiltIn.Add("bytes", "DataTable/" + name + "Table", file);
            // The client loads one table of banned words for all languages and one more for each language.
            if (name == "BanWord")
                foreach (var language in Languages)
                    data.Add("bytes", $"BanWordTable_{language}", Pack(build, name, rowType, [], texts));
        }
        Check(build, sources);
        build.Sounds.UnionWith(sources.GetValueOrDefault("Sound", []).SelectMany(part => part.Rows.Select(row => row.Cells[0])));
        CheckCode(build, texts);
        CheckReading(build, sources);
        foreach (var name in known.Where(name => name.StartsWith("Locale", StringComparison.Ordinal)).Append("Locale").Distinct())
            for (var language = 0; language < Languages.Length; language++)
            {
                var dialogs = name == "LocaleDialog";
                // Dialogue goes to LocaleDialog and the other texts to Locale. Any further Locale
                // table is written without rows.
                var rows = name is "Locale" or "LocaleDialog" ? texts.Where(text => text.Value.IsDialog == dialogs) : [];
                var xml = new StringBuilder("<DataTable><Datas>");
                foreach (var (key, text) in rows)
                    xml.Append($"<data Key=\"{SecurityElement.Escape(key)}\" Text=\"{Escape(text.Words[language])}\"/>");
                var file = PackedFile.Pack(Encoding.UTF8.GetBytes(xml.Append("</Datas></DataTable>").ToString()));
                data.Add("bytes", $"{name}Table_{Languages[language]}", file);
                if (name is "Locale" or "LocaleContent")
                    build.BuiltIn.Add("bytes", $"DataTable/{name}Table_{Languages[language]}", file);
            }
    }

    /// <summary>The tables as the game reads them, for checks of whole rows. Null if a table has problems, which are reported
    /// already.</summary>
    public static GameTables? Load(Build build)
    {
        // This looks at all problems that the Build has collected so far, not only at those of
        // tables. Later checks can thus rely on rows whose numbers and references were accepted.
        if (!build.Problems.IsEmpty)
            return null;
        var tables = new GameTables();
        foreach (var table in tables.GetTableList().Append(tables.ClassTable))
            if (build.Beside.TryGetValue($"server/{table.Asset}", out var file))
                table.Take(table.ReadRows(file));
        return tables;
    }

    /// <summary>
    /// The line break is replaced last, or its &amp; would be escaped again. It must be a character
    /// reference, because an XML reader turns a raw line break in an attribute into a blank.
    /// </summary>
    static string Escape(string text) => SecurityElement.Escape(text).Replace("\n", "&#10;");

    /// <summary>
    /// Goes through the lines with "table" as the open section: a heading opens it, the next line
    /// names its columns, "Name = formula" adds a computed column, and the rest are rows. "[+Name]"
    /// sections stay under a key with the plus sign until all files are read, then they are merged
    /// and removed.
    /// </summary>
    static Dictionary<string, List<Source>> Read(Build build)
    {
        var sources = new Dictionary<string, List<Source>>();
        foreach (var file in build.Files("tables", "*.txt"))
        {
            // The open section ends with its file, so each file needs a heading before its first
            // row.
            List<Source> parts = [];
            Source? table = null;
            var number = 0;
            foreach (var raw in File.ReadLines(file))
            {
                number++;
                var line = raw.Trim();
                if (line.Length == 0 || line[0] == '#')
                    continue;
                if (line[0] == '[')
                {
                    var name = line.Trim('[', ']');
                    if (!sources.TryGetValue(name, out parts!))
                        sources.Add(name, parts = []);
                    parts.Add(table = new Source(file, number, [], []));
                    continue;
                }
                if (table is null)
                {
                    build.Problem(file, number, "this row belongs to no table: write [NAME] and the column names above it");
                    continue;
                }
                if (table.Columns.Length == 0)
                {
                    // Columns can't be changed on an existing record, so a copy takes its place
                    // both in the list and in "table". If only one were replaced, the two would
                    // disagree about the columns.
                    parts[^1] = table = table with { Columns = line.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries) };
                    continue;
                }
                // Formulas must stand above the rows, because a row that was read earlier doesn't
                // get the computed cell.
                if (Following().Match(line) is { Success: true } following)
                {
                    // Rules and their columns are added in step, so the last columns belong to the
                    // rules in the same order. Follow relies on that.
                    table.Rules.Add(following.Groups[2].Value);
                    parts[^1] = table = table with { Columns = [.. table.Columns, following.Groups[1].Value] };
                    continue;
                }
                foreach (var text in Repeat(line))
                {
                    // A bare - becomes an empty cell, while "-" in quotes stays a dash.
                    var cells = Cells()
                        .Matches(text)
                        .Select(match =>
                            match.Value is ['"', .., '"'] quoted ? quoted[1..^1]
                            : match.Value == "-" ? ""
                            : match.Value
                        )
                        .ToArray();
                    // Only columns without a formula are typed in: with Id, Level and a computed
                    // MaxHP, a row has 2 values. A row with another count is reported and left
                    // out, as its cells couldn't be matched to columns.
                    var given = table.Columns.Length - table.Rules.Count;
                    if (cells.Length != given)
                        build.Problem(
                            file,
                            number,
                            $"{cells.Length} values for {given} columns: write - for an empty value, and quotes around blanks"
                        );
                    else
                        table.Rows.Add((number, Follow(table, cells)));
                }
            }
        }
        // This waits for all files, so a "[+Name]" part may be read before the rows that it
        // extends. ToList fixes the names first, because the loop removes entries.
        foreach (var name in sources.Keys.Where(static name => name[0] == '+').ToList())
        {
            foreach (var more in sources[name])
                Extend(build, sources.GetValueOrDefault(name[1..], []), more);
            sources.Remove(name);
        }
        return sources;
    }

    /// <summary>Adds the columns of a "[+Name]" part to the rows with the same key.</summary>
    static void Extend(Build build, List<Source> parts, Source more)
    {
        // An entry is taken out when a row uses it, so what is left at the end matched no row. Of
        // two entries with the same key, the first is kept.
        var cells = new Dictionary<string, (int Line, string[] Cells)>();
        foreach (var row in more.Rows)
            if (!cells.TryAdd(row.Cells[0], row))
                build.Problem(more.File, row.Line, $"there is a second row {row.Cells[0]}");
        // Rows without a match get one empty cell for each new column, so that cells and columns
        // stay equally many.
        string[] none = [.. more.Columns.Skip(1).Select(static _ => "")];
        for (var i = 0; i < parts.Count; i++)
        {
            if (!parts[i].Rows.Exists(row => cells.ContainsKey(row.Cells[0])))
                continue;
            foreach (var column in more.Columns.Skip(1).Intersect(parts[i].Columns))
                build.Problem(
                    more.File,
                    more.Line,
                    $"the column '{column}' of these rows is already filled in {parts[i].File}({parts[i].Line})"
                );
            // An entry is handed out once: the first row with this key gets the cells, and further
            // rows with the same key get empty ones.
            var rows = parts[i]
                .Rows.ConvertAll(row =>
                    (row.Line, (string[])[.. row.Cells, .. cells.Remove(row.Cells[0], out var found) ? found.Cells.Skip(1) : none])
                );
            // The caller's dictionary holds this same list, so replacing the entry is enough. The
            // new columns may stand behind the computed ones, since Follow has already run for
            // these rows.
            parts[i] = parts[i] with { Columns = [.. parts[i].Columns, .. more.Columns.Skip(1)], Rows = rows };
        }
        foreach (var (key, (line, _)) in cells)
            build.Problem(more.File, line, $"there is no row {key} that could get these columns");
    }

    /// <summary>
    /// Each result is appended at once, so a formula can use columns to its left, computed ones
    /// included, but none to its right, which have no cell yet. With Level 3, "90+50*Level" becomes
    /// "90+50*3" and gives 240. Words that are no column stay as they are.
    /// </summary>
    static string[] Follow(Source table, string[] cells)
    {
        foreach (var rule in table.Rules)
        {
            var formula = Words()
                .Replace(rule, word => Array.IndexOf(table.Columns, word.Value) is >= 0 and var at ? cells[at] : word.Value);
            // Math.Round takes a half to the even neighbour: 2.5 gives 2 and 3.5 gives 4.
            cells = [.. cells, Math.Round(Compute(formula)).ToString(CultureInfo.InvariantCulture)];
        }
        return cells;
    }

    [GeneratedRegex(@"^(\w+) = (.+)$")]
    private static partial Regex Following();

    [GeneratedRegex(@"[A-Za-z]\w*")]
    private static partial Regex Words();

    [GeneratedRegex("\"[^\"]*\"|\\S+")]
    private static partial Regex Cells();

    /// <summary>
    /// Group 4 is one extra value behind the range, such as the 10 in b=1..3,10. The ends of the
    /// range may be negative, the extra value may not.
    /// </summary>
    [GeneratedRegex(@"(\w+)=(-?\d+)\.\.(-?\d+)(?:,(\d+))?")]
    private static partial Regex Loops();

    [GeneratedRegex(@"\{([^}]+)\}")]
    private static partial Regex Formulas();

    /// <summary>
    /// "for a=1..2 b=1..3:" gives 6 rows, with b changing fastest. Without "for " the line comes
    /// back as it is, and braces in it aren't computed.
    /// </summary>
    static IEnumerable<string> Repeat(string line)
    {
        if (!line.StartsWith("for ", StringComparison.Ordinal))
            return [line];
        // The first colon ends the loops, so the row behind it may contain colons of its own.
        var colon = line.IndexOf(':');
        var row = line[(colon + 1)..].Trim();
        IEnumerable<string> rows = [row];
        foreach (Match loop in Loops().Matches(line[..colon]))
        {
            var (name, from, to) = (loop.Groups[1].Value, int.Parse(loop.Groups[2].Value), int.Parse(loop.Groups[3].Value));
            var values = Enumerable
                .Range(from, to - from + 1)
                .Concat(loop.Groups[4] is { Success: true } one ? [int.Parse(one.Value)] : []);
            // A loop's name is replaced as a whole word and only inside braces, and the braces
            // stay for the next loop. With a=2, {a*100+b} becomes {2*100+b}; with b=3, it becomes
            // {2*100+3}, which is computed at the end as 203.
            rows =
            [
                .. rows.SelectMany(text =>
                    values.Select(value =>
                        Formulas()
                            .Replace(text, formula => "{" + Regex.Replace(formula.Groups[1].Value, $@"\b{name}\b", value.ToString()) + "}")
                    )
                ),
            ];
        }
        return rows.Select(text => Formulas().Replace(text, formula => Work(formula.Groups[1].Value)));
    }

    /// <summary>
    /// This table stays empty and serves as a calculator, so formulas follow the syntax of
    /// DataTable expressions.
    /// </summary>
    static readonly DataTable Calculator = new();

    static double Compute(string formula) => Convert.ToDouble(Calculator.Compute(formula, null), CultureInfo.InvariantCulture);

    /// <summary>
    /// Unlike Follow, this keeps fractions, up to four digits: {3*0.5} gives 1.5 and {2*3} gives 6.
    /// The invariant culture makes sure of a decimal point.
    /// </summary>
    static string Work(string formula)
    {
        var value = Compute(formula);
        return value == Math.Floor(value)
            ? value.ToString("0", CultureInfo.InvariantCulture)
            : value.ToString("0.####", CultureInfo.InvariantCulture);
    }

    // Columns that hold the keys of texts, and columns of the same name that don't.
    static readonly HashSet<string> TextColumns =
    [
        "Name",
        "Descriptions",
        "Description",
        "KeyText",
        "KeyTitle",
        "Title",
        "ServerName",
        "ActiveNotifyDesc",
        "CategoryName",
        "LocaleKey",
        "MissionTitle",
        "MainCategoryName",
        "SubCategoryName",
        "ColorName",
        "ShotDesc",
        "ShortDescriptions",
        "DetailDescription",
        "MailTitleName",
        "MailContentsName",
        "DescString",
        "BattleLogString",
        "Attribute_Txt",
        "ChangeformName",
        "Contents",
        "BalloonText",
        "SystemNotifyDesc",
        "TooltipType.Key",
        "WorldMsg.Key",
    ];
    static readonly HashSet<string> NotTexts =
    [
        "Setting.Name",
        "DesignerConfig.Name",
        "Ability.Name",
        "Dialog.Name",
        "ViewAds.Name",
        "EntityMonsterStance.Name",
        "BattleLog.Name",
    ];

    // Columns that name an asset, each with the column of its bundle. A lowercase bundle is the bundle's own name.
    static readonly (string Bundle, string Name)[] AssetColumns =
    [
        ("BundleName", "Prefab"),
        ("BundleNameDefault", "DefaultPrefab"),
        ("BundleNameTopTier", "TopTierPerfab"),
        ("BundleNameMaterial", "PrefabMaterial"),
        ("BundleName", "PrefabName"),
        ("BundleName", "Resource"),
        ("BundleName", "FileName"),
        ("mapindun", "MiniMapSprite"),
        ("disposedata", "DisposeData"),
    ];
    static readonly string[] SpriteColumns = ["Icon", "Socket", "Thumbnail", "Tumbnail", "WorldMapIcon"];

    /// <summary>
    /// Writes one element for each row and checks its cells on the way. A problem doesn't keep the
    /// row out of the file. Needs for assets, sprites and widgets are handed to the Build with the
    /// row's place.
    /// </summary>
    static byte[] Pack(Build build, string name, Type rowType, List<Source> parts, SortedDictionary<string, Text> texts)
    {
        var xml = new StringBuilder("<DataTable><Datas>");
        foreach (var source in parts)
        {
            var columns = source.Columns;
            var types = columns
                .Select(column => rowType.GetProperty(column)?.PropertyType ?? rowType.GetField(column)?.FieldType)
                .ToArray();
            for (var i = 0; i < types.Length; i++)
                if (types[i] is null)
                    build.Problem(source.File, source.Line, $"{name} has no column '{columns[i]}'");
            var isText = columns
                .Select(column =>
                    (TextColumns.Contains(column) || TextColumns.Contains($"{name}.{column}")) && !NotTexts.Contains($"{name}.{column}")
                )
                .ToArray();
            foreach (var (line, cells) in source.Rows)
            {
                xml.Append("<data");
                for (var i = 0; i < cells.Length; i++)
                {
                    // An empty cell writes no attribute and skips the checks here. Check reports
                    // it if the column is required.
                    if (cells[i].Length == 0)
                        continue;
                    // Strings may hold anything, floats are tried as double, ints must fit an int,
                    // and other types must be whole numbers that fit a long. So 3000000000 is
                    // refused in an int column but accepted in a long one.
                    if (
                        types[i] != typeof(string)
                        && !(
                            types[i] == typeof(float) ? double.TryParse(cells[i], CultureInfo.InvariantCulture, out _)
                            : types[i] == typeof(int) ? int.TryParse(cells[i], CultureInfo.InvariantCulture, out _)
                            : long.TryParse(cells[i], CultureInfo.InvariantCulture, out _)
                        )
                    )
                        build.Problem(source.File, line, $"{columns[i]} must be a number, not '{cells[i]}'");
                    if (isText[i] && !texts.ContainsKey(cells[i]))
                        build.Problem(source.File, line, $"there is no text '{cells[i]}' in content/texts");
                    xml.Append($" {columns[i]}=\"{Escape(cells[i])}\"");
                }
                xml.Append("/>");
                string Of(string column) => Array.IndexOf(columns, column) is >= 0 and var at ? cells[at] : "";
                // A lesson's step names a button by its path; a whole number there is a time.
                if (name == "TutorialStep" && Of("StepFinishParameter") is { Length: > 0 } path && !int.TryParse(path, out _))
                    build.NeedsNodes(source.File, line, path);
                // A bundle that begins with a capital is a column, and this section must have it,
                // though its cell may be empty. Without that column the asset isn't asked for.
                foreach (var (bundle, asset) in AssetColumns)
                    if (Of(asset).Length > 0 && (char.IsLower(bundle[0]) || Array.IndexOf(columns, bundle) >= 0))
                    {
                        var place = char.IsLower(bundle[0]) ? bundle : Of(bundle);
                        // A sound without a bundle is built into the program.
                        build.NeedsAsset(
                            source.File,
                            line,
                            name == "Sound" && place.Length == 0 ? "resources" : place,
                            name == "Sound" && place.Length == 0 ? "Sound/" + Of(asset) : Of(asset)
                        );
                    }
                foreach (var kind in SpriteColumns)
                    if (Of(kind + "Sprite").Length > 0 && Of(kind + "Atlas").Length > 0)
                        build.NeedsSprite(source.File, line, Of(kind + "Atlas"), Of(kind + "Sprite"));
            }
        }
        return PackedFile.Pack(Encoding.UTF8.GetBytes(xml.Append("</Datas></DataTable>").ToString()));
    }

    // Columns that must be filled: left empty, they would switch a thing off or make it unusable.
    static readonly string[] Needed =
    [
        "Entity.DrawScale",
        "Entity.Prefab",
        "Entity.BundleName",
        "Class.EntityID",
        "Class.MoveSpeed",
        "Class.RushSpeed",
        "Zone.Prefab",
        "Zone.BundleName",
        "ZonePermanent.MaxChannelAmount",
        "EntityMonster.MaxHP",
        "EntityMonster.RunSpeed",
        "AbilityTargetBase.FriendlyType",
        "AbilityTargetBase.ShapeType",
        "Item.MaxRequireLevel",
        "PlayerCharacterLevel.RequireExp",
        "LoadingScreen.Resource",
        "SettingEnumDefine.Name",
    ];

    // Columns that refer to a table whose name they don't end with. An empty name marks a column that only looks like a reference.
    static readonly Dictionary<string, string> References = new()
    {
        ["MonsterID"] = "EntityMonster",
        ["FieldBossID"] = "EntityMonster",
        ["GiveNpcID"] = "EntityNpc",
        ["Link_EntityId"] = "Entity",
        ["LootID"] = "LootReward",
        ["FixedOptionID"] = "EquipmentOption",
        ["BuffStateEffectID"] = "StatusEffect",
        ["BasicAttackSkill"] = "Skill",
        ["EvadeSkill"] = "Skill",
        ["DefaultItem"] = "Item",
        ["DefaultQuest"] = "Quest",
        ["ResultItem"] = "Item",
        ["MaterialItem"] = "Item",
        ["MaterialItem2"] = "Item",
        ["ItemID_1"] = "Item",
        ["ItemID_2"] = "Item",
        ["ItemId"] = "Item",
        ["UseItemIdPerExp"] = "Item",
        ["UseItemIdCast"] = "Item",
        ["CurrencyType"] = "Item",
        ["CurrencyType2"] = "Item",
        ["CurrencyType3"] = "Item",
        ["DungeonEnterCostType"] = "Item",
        ["Reward"] = "Item",
        ["StatType"] = "CharacterStatType",
        ["MainStatType"] = "CharacterStatType",
        ["EquipStatType"] = "CharacterStatType",
        ["SoundKey"] = "Sound",
        ["Bgm"] = "Sound",
        ["EndSound"] = "Sound",
        ["HitSFX"] = "Sound",
        ["UseSFX"] = "Sound",
        ["MarketGoodsID"] = "",
        ["QuestTriggerID"] = "Entity",
        ["LinkZoneID"] = "Zone",
    };

    /// <summary>Tables in which a pair of keys names a list of rows. In all others it names one row, and the client would mostly find only
    /// the first.</summary>
    static readonly HashSet<string> Lists =
    [
        "AntiqueEquipmentMigrationResult",
        "AntiqueEquipmentOption",
        "ChapterMainQuest",
        "ClassBasicResource",
        "CollectionSetContents",
        "CollectionSetOption",
        "EquipmentBreakResult",
        "EquipmentOptionEnchant",
        "GuildBuildingDispose",
        "ItemCollectionCompound",
        "QuestTrigger",
        "ShopGoods",
        "SkillActiveAbility",
        "TutorialStepImageText",
    ];

    /// <summary>How many of a table's first columns form its key; 0 if several rows may share a key.</summary>
    static int KeysOf(string table)
    {
        // Without such a class, or with a base class that isn't generic, the result is 0, which
        // turns off the search for duplicate keys in that table.
        if (typeof(GameTables).Assembly.GetType("Vandor.GameData.TableData_" + table)?.BaseType is not { IsGenericType: true } shape)
            return 0;
        return shape.GetGenericTypeDefinition() != typeof(TwoKeyTable<>) ? 1
            : Lists.Contains(table) ? 0
            : 2;
    }

    /// <summary>
    /// Counts up the last part of the key: with "7 3" and "7 4" taken, a second "7 3" gets the hint
    /// "7 5". If that part is no whole number, there is no hint.
    /// </summary>
    static string NextFree(string key, HashSet<string> taken)
    {
        var last = key.LastIndexOf(' ') + 1;
        if (!int.TryParse(key[last..], out var id))
            return "";
        while (taken.Contains(key[..last] + id.ToString(CultureInfo.InvariantCulture)))
            id++;
        return $"; the next free one is {key[..last]}{id}";
    }

    /// <summary>Checks that references exist, that required columns are filled, and that no key is used twice.</summary>
    static void Check(Build build, Dictionary<string, List<Source>> sources)
    {
        // Only the first cell is kept, so a reference to a table with two keys is met by any row
        // with that first key.
        var keys = sources.ToDictionary(
            table => table.Key,
            table => table.Value.SelectMany(part => part.Rows.Select(row => row.Cells[0])).ToHashSet()
        );
        // A column whose name ends like another table's key refers to that table; the longest such name wins.
        string TargetOf(string column) =>
            References.GetValueOrDefault(column)
            ?? keys.Keys.Where(table => column.EndsWith(table + "ID", StringComparison.Ordinal)).MaxBy(table => table.Length)
            ?? "";
        foreach (var (name, parts) in sources)
        {
            var named = KeysOf(name);
            string KeyOf(string[] cells) => string.Join(' ', cells.Take(named));
            var taken = parts.SelectMany(part => part.Rows.Select(row => KeyOf(row.Cells))).ToHashSet();
            var seen = new Dictionary<string, string>();
            foreach (var source in parts)
            {
                if (named > 0)
                    foreach (var (line, cells) in source.Rows)
                        if (KeyOf(cells) is var key && !seen.TryAdd(key, $"{Path.GetFileName(source.File)}({line})"))
                            build.Problem(source.File, line, $"{name} already has a row {key} in {seen[key]}{NextFree(key, taken)}");
                for (var column = 0; column < source.Columns.Length; column++)
                {
                    var needed = Needed.Contains($"{name}.{source.Columns[column]}");
                    // An empty name in References ends the search, because ?? goes on only after
                    // null. That is how MarketGoodsID escapes the check by its ending.
                    var target = TargetOf(source.Columns[column]);
                    // Null means no check: the column refers to nothing or to its own table. A
                    // target that has no source gives an empty set, so each filled cell is
                    // reported.
                    var known = target.Length == 0 || target == name ? null : keys.GetValueOrDefault(target, []);
                    foreach (var (line, cells) in source.Rows)
                    {
                        // 0 and -1 count as "none" in the same way as an empty cell, so they are
                        // no broken references.
                        var empty = cells[column] is "" or "0" or "-1";
                        if (needed && empty)
                            build.Problem(source.File, line, $"{name}.{source.Columns[column]} must not be 0 or empty");
                        if (known is not null && !empty && !known.Contains(cells[column]))
                            build.Problem(source.File, line, $"{source.Columns[column]}: there is no row {cells[column]} in {target}");
                    }
                }
                // This goes by section: where a table goes on in another file, its required
                // columns must be named there, too.
                foreach (
                    var missing in Needed.Where(needed =>
                        needed.StartsWith(name + ".", StringComparison.Ordinal) && !source.Columns.Contains(needed[(name.Length + 1)..])
                    )
                )
                    build.Problem(source.File, source.Line, $"the column {missing} is missing, and must not be empty");
            }
        }
        // NPCs, monsters and other entities in a level must have a row in Entity.
        foreach (var file in build.Files("levels", "*.txt"))
        foreach (var (line, text) in File.ReadLines(file).Index())
            if (Placed().Match(text) is { Success: true } placed && !keys["Entity"].Contains(placed.Groups[1].Value))
                build.Problem(file, line + 1, $"there is no row {placed.Groups[1].Value} in Entity");
    }

    [GeneratedRegex(@"^(?:npc|monsters|gather|quest|barrier|trigger) \d+ (\d+) ")]
    private static partial Regex Placed();

    sealed record Text(bool IsDialog, string[] Words);

    static SortedDictionary<string, Text> ReadTexts(Build build)
    {
        var texts = new SortedDictionary<string, Text>(StringComparer.Ordinal);
        foreach (var file in build.Files("texts", "*.txt"))
        {
            var number = 0;
            foreach (var line in File.ReadLines(file))
            {
                number++;
                if (line.Length == 0 || line[0] == '#')
                    continue;
                var equals = line.IndexOf(" = ", StringComparison.Ordinal);
                // Without " = " there are no words, so the count is wrong and the line is
                // reported. The key below is therefore cut only at a valid position.
                var words = equals < 0 ? [] : line[(equals + 3)..].Split(" | ");
                if (words.Length != Languages.Length)
                {
                    build.Problem(file, number, "a text must have the form \"Key = English | Korean\"");
                    continue;
                }
                var key = line[..equals].Trim();
                // Dialogue has a table of its own, apart from the texts of windows.
                var isDialog = key.StartsWith("D_", StringComparison.Ordinal);
                // The two characters \n become a line break before the blanks are trimmed, so a
                // line break at either end stays. Of two texts with the same key, the first is
                // kept.
                if (!texts.TryAdd(key, new Text(isDialog, [.. words.Select(word => word.Replace("\\n", "\n").Trim(' '))])))
                    build.Problem(file, number, $"there is a second text '{key}'");
            }
        }
        return texts;
    }
}
