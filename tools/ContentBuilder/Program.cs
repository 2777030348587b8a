using System.Diagnostics;
using Vandor.ContentBuilder;

// ContentBuilder CONTENT OUT: packs everything in the content folder into the bundles that the game loads.
if (args is not [var content, var output])
{
    Console.Error.WriteLine("usage: ContentBuilder CONTENT-FOLDER OUT-FOLDER");
    return 2;
}
var clock = Stopwatch.StartNew();
var build = new Build(content, output);

// Sounds need nothing of the others, only time.
var sounds = Task.Run(() => Sounds.Make(build));
Tables.Make(build);
LayoutFiles.Make(build);
AnimationEvents.Make(build);
Interface.Make(build);
Models.Make(build);
Levels.Make(build);
await sounds;
build.CheckNeeds();
build.Save();
foreach (var problem in build.Problems.Order(StringComparer.Ordinal))
    Console.Error.WriteLine(problem);
Console.WriteLine($"{build.AssetCount} assets, {build.Problems.Count} problems, {clock.Elapsed.TotalSeconds:0.0} s");
return build.Problems.Count == 0 ? 0 : 1;
