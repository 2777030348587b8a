using System.Diagnostics;
using Vandor.ContentBuilder;
using Vandor.GameData;

// ContentBuilder icon FILE: draws the program's icon. The compiler embeds it, so it is kept in the client's project folder.
if (args is ["icon", var icon])
{
    GameIcon.Write(icon);
    return 0;
}

// ContentBuilder CONTENT OUT: packs the content folder into the bundles that the client loads.
if (args is not [var content, var output])
{
    Console.Error.WriteLine("usage: ContentBuilder CONTENT-FOLDER OUT-FOLDER");
    return 2;
}
var clock = Stopwatch.StartNew();
var build = new Build(content, output);

// Slow steps have sources of their own, and their results are cached for the next run.
var kept = new Kept(build, Path.Combine(output, "..", "..", "kept"));
const string art = "tools/ContentBuilder/Art";
string[] engine = ["src/Engine/Content", "src/Engine/Maths", "src/Engine/World"];
string[] shapes =
[
    .. engine,
    .. (
        (string[])["Beasts", "Effects", "Land", "People", "Places", "Shapes", "Models.cs", "Pictures.cs", "WorldMaps.cs", "Wyverns.cs"]
    ).Select(part => $"{art}/{part}"),
];
Task<Build>[] steps =
[
    kept.Make("sounds", [$"{art}/Sound", .. engine], build.Files("sounds", "*.txt"), Sounds.Make),
    kept.Make("models", shapes, [], Models.Make),
    .. build
        .Files("levels", "*.txt")
        .Select(file => kept.Make("level-" + Path.GetFileNameWithoutExtension(file), shapes, [file], part => Levels.Make(part, file))),
    kept.Make("sprites", [art, .. engine], [.. build.Files("sprites", "*.txt"), .. build.Files("pictures", "*.webp")], Interface.Make),
];
Tables.Make(build);
var tables = Tables.Load(build);
if (tables is not null)
{
    Economy.Check(build, tables);
    AnimationEvents.Make(build, tables);
}
LayoutFiles.Make(build);
Levels.Make(build);
People.Make(build);
foreach (var step in steps)
    build.Take(await step);
foreach (var zone in tables?.ZonePermanentFieldBossTable.arrayData.Select(static row => row.ZoneID).Distinct() ?? [])
    if (build.Beside.TryGetValue($"server/zone_{zone}", out var placed))
        foreach (var what in Kinds.NearFieldBoss(tables!, Placement.Read(placed, $"zone_{zone}")))
            build.Problems.Add($"levels, zone {zone}: {what}");
build.CheckNeeds();
build.ListSprites();
build.Save();
LayoutFiles.Check(build);
foreach (var problem in build.Problems.Order(StringComparer.Ordinal))
    Console.Error.WriteLine(problem);
Console.WriteLine($"{build.AssetCount} assets, {build.Problems.Count} problems, {clock.Elapsed.TotalSeconds:0.0} s");
return build.Problems.Count == 0 ? 0 : 1;
