using System.Diagnostics;

namespace Vandor.Play.Tests;

public class SuddenDeathTest
{
    /// <summary>The number of times the server is killed.</summary>
    static readonly int Deaths = Environment.GetEnvironmentVariable("VANDOR_TEST_LONG") == "1" ? 50 : 4;

    [Fact]
    public void ConfirmedChangesSurviveACrash()
    {
        var folder = Directory.CreateTempSubdirectory("vandor-mortal").FullName;
        var (told, random) = (new Dictionary<long, (int Item, long Amount)>(), new Random(7));
        // The hero's payments in advance (for a race, a dungeon or a war): as confirmed to him, and as the restarted server knows them.
        var (promised, kept) = (new Dictionary<string, long>(), new Dictionary<string, long>());
        (long Gold, long Ore)? worth = null;
        for (var death = 0; death <= Deaths; death++)
        {
            var had = new Dictionary<long, (int Item, long Amount)>(told);
            using var server = Start(folder, death);
            string Next()
            {
                var line = server.StandardOutput.ReadLine();
                if (line?.Split(' ') is [var serial, var item, var amount, "."])
                    told[long.Parse(serial)] = (int.Parse(item), long.Parse(amount));
                else if (line?.Split(' ') is [var name, var count, "." or "!"])
                    (line.EndsWith('!') ? kept : promised)[name] = long.Parse(count);
                return line;
            }
            try
            {
                told.Clear();
                kept.Clear();
                while (Next() is var line && line != "ready")
                    if (line == null)
                        Assert.Fail(server.StandardError.ReadToEnd());

                foreach (var (name, amount) in promised)
                    Assert.True(kept.GetValueOrDefault(name) >= amount, $"{name}: {kept.GetValueOrDefault(name)} of {amount}");
                promised.Clear();

                long Of(Dictionary<long, (int Item, long Amount)> things, int item) =>
                    things.Values.Where(thing => thing.Item == item).Sum(thing => thing.Amount);
                foreach (var (serial, thing) in had)
                    // Only items that can be spent may have become fewer. All others must still be there.
                    if (thing.Item is not (1 or 15 or 30004))
                        Assert.True(
                            told.GetValueOrDefault(serial) is var now && now.Item == thing.Item && now.Amount >= thing.Amount,
                            $"{serial} {thing}: {now}"
                        );
                Assert.True(had.Count == 0 || Of(told, 1) <= Of(had, 1) && Of(told, 30004) <= Of(had, 30004), "money came back");
                var sum = Mortal.Worth(item => Of(told, item), name => kept[name]);
                // The first run only gives the hero his items, so there is nothing to compare yet.
                if (death > 0)
                    Assert.Equal(worth ??= sum, sum);
                // Reads a random number of lines, so that the process is killed in the middle of something on any machine.
                for (var lines = random.Next(400); lines > 0 && Next() != null; lines--) { }
            }
            finally
            {
                server.Kill();
            }
            while (Next() != null) { }
            server.WaitForExit();
        }
        Directory.Delete(folder, recursive: true);
    }

    static Process Start(string folder, int life) =>
        Process.Start(
            new ProcessStartInfo("dotnet", [typeof(Mortal).Assembly.Location, folder, $"{life}"])
            {
                RedirectStandardOutput = true,
                RedirectStandardError = true,
                // Put the server's temporary files into this folder, so that they are deleted together with it.
                Environment = { ["TMPDIR"] = folder },
            }
        );
}
