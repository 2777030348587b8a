/*
 * Plays random lives of an AccountStore and keeps its own record of what each hero should have. In
 * each run, Live opens the store, compares it with that record, changes and saves heroes, and
 * leaves a new folder behind, whose files Harm may then damage before the next run. The seed
 * decides all random choices, and the story of the runs goes into the failure message, so a
 * failure can be traced. The last entry of that story also tells Compare how much loss it has to
 * accept.
 */
namespace Vandor.LocalServer.Tests;

/// <summary>Tests that the server always starts again, and reports each hero who is older than he was. Between two runs, which end normally
/// or by a crash, a file is deleted, emptied, cut, damaged or replaced.</summary>
public sealed class SwapTests : IDisposable
{
    const int Runs = 12;

    readonly string _root = Directory.CreateTempSubdirectory("vandor-swaps").FullName;
    /// <summary>
    /// The experience of each hero as last saved, by his id. _copied holds the same as of the last
    /// copy or normal end.
    /// </summary>
    readonly Dictionary<long, long> _told = [];
    readonly List<byte[]> _earlier = [];
    readonly List<string> _story = [];
    Dictionary<long, long> _copied = [];
    Random _random = new(0);
    /// <summary>
    /// Grows with each deed, across all heroes, so a hero from an older state has a lower number
    /// than the one recorded.
    /// </summary>
    long _lastDeed;

    public void Dispose() => Directory.Delete(_root, recursive: true);

    [Fact]
    public void OlderHeroesAreReportedWhateverHappensToTheFiles()
    {
        var times = Environment.GetEnvironmentVariable("VANDOR_TEST_LONG") == "1" ? 200 : 4;
        for (var seed = 0; seed < times; seed++)
        {
            (_random, _lastDeed, _copied) = (new Random(seed), 0, []);
            _told.Clear();
            _earlier.Clear();
            _story.Clear();
            // The seed comes first, so Compare finds a last entry even before the first harm.
            _story.Add($"{seed}");
            var folder = Path.Combine(_root, $"{seed}");
            for (var run = 0; run < Runs; run++)
            {
                folder = Live(folder, Path.Combine(_root, $"{seed}-{run}"));
                _story.Add(Harm(Path.Combine(folder, "accounts.db")));
            }
        }
    }

    /// <summary>Runs the server once, and returns the folder that it leaves.</summary>
    string Live(string folder, string next)
    {
        var store = new AccountStore(folder);
        Compare(store);
        Copy(store);
        for (var deeds = _random.Next(1, 7); deeds > 0; deeds--)
        {
            var heroes = store.Characters.ToList();
            var hero = heroes.Count == 0 || _random.Next(3) == 0 ? Born(store) : heroes[_random.Next(heroes.Count)];
            hero.Experience = _told[hero.Id] = ++_lastDeed;
            store.Save();
            if (_random.Next(6) == 0)
                Copy(store);
        }
        if (_random.Next(2) == 0)
        {
            // The files are copied while the store is still open, as a crash would leave them.
            // Disposing it afterwards only changes the old folder, which is not used again.
            KeepingTests.CopyOf(folder, next);
            store.Dispose();
            _story.Add("dies,");
        }
        else
        {
            // The store has to be closed before its folder can stand for a normal end. Everything
            // told counts as copied from then on.
            store.Dispose();
            _copied = new(_told);
            Directory.Move(folder, next);
            _story.Add("ends,");
        }
        return next;
    }

    void Copy(AccountStore store)
    {
        store.Copy();
        // Needs a dictionary of its own, because _told goes on changing with later deeds.
        _copied = new(_told);
    }

    Character Born(AccountStore store)
    {
        var hero = new Character { Id = store.NewId(), Name = "Ash" };
        store.Create().Characters.Add(hero);
        for (var item = _random.Next(200); item > 0; item--)
            hero.Items.Add(new HeldItem { Serial = store.NewId(), Options = { new(101, item) } });
        return hero;
    }

    void Compare(AccountStore store)
    {
        var missed = store.Damage?.Missed ?? [];
        foreach (var (id, deed) in _told)
        {
            // A hero who is gone counts as 0, which is below any deed, since deeds start at 1. If
            // his deed was 7 and the copy had 4, then 4 is enough after "log cut", but after "cut"
            // he needs 7 or an entry in Missed.
            var found = store.Characters.FirstOrDefault(hero => hero.Id == id)?.Experience ?? 0;
            // Changes that were only in a lost log can't be reported, so the last copy counts then. A file that was put back may also be
            // newer.
            var least = _story[^1].StartsWith("log", StringComparison.Ordinal) ? _copied.GetValueOrDefault(id) : deed;
            Assert.True(found >= least || missed.Contains($"character/{id}"), $"{string.Join(' ', _story)}: {id} is {found}, was {deed}");
        }
        // Starts again from what the store really holds, so that a loss already reported isn't
        // expected back in the next run.
        _told.Clear();
        foreach (var hero in store.Characters)
            _told[hero.Id] = hero.Experience;
    }

    string Harm(string file)
    {
        var log = file + "-wal";
        var copies = Directory.GetFiles(Path.GetDirectoryName(file)!, "*.copy-*");
        // Includes the present state, so "put back" may also change nothing.
        _earlier.Add(File.ReadAllBytes(file));
        // Without a log, cases 3 and 4 fall through to "whole". Names of harm to the log must
        // begin with "log", as Compare looks for that.
        switch (_random.Next(9))
        {
            case 0:
                File.Delete(file);
                return "gone";
            case 1:
                File.WriteAllBytes(file, []);
                return "emptied";
            case 2:
                Cut(file);
                return "cut";
            case 3 when File.Exists(log):
                Cut(log);
                return "log cut";
            case 4 when File.Exists(log):
                File.Delete(log);
                return "log gone";
            case 5:
                File.WriteAllBytes(file, _earlier[_random.Next(_earlier.Count)]);
                return "put back";
            case 6:
                File.Copy(copies[_random.Next(copies.Length)], file, overwrite: true);
                return "copy put back";
            case 7:
                Spoil(file);
                return "spoiled";
            case 8:
                Spoil(copies[_random.Next(copies.Length)]);
                return "copy spoiled";
            default:
                return "whole";
        }
    }

    void Cut(string path)
    {
        using var file = File.OpenWrite(path);
        // The new length is always shorter than the old one, and may be 0.
        file.SetLength(_random.NextInt64(file.Length));
    }

    void Spoil(string path)
    {
        using var file = File.OpenWrite(path);
        file.Position = _random.NextInt64(file.Length);
        // Overwrites with zeros but never lengthens the file: at position 9,000 of 10,000, at most
        // 1,000 bytes are written.
        file.Write(new byte[Math.Min(file.Length - file.Position, _random.Next(8000))]);
    }
}
