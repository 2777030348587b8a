using Vandor.Base;

namespace Vandor.LocalServer.Tests;

public class KeepingTests
{
    [Fact]
    public void AccountsComeBackAndDamagedOnesAreKeptAside()
    {
        var folder = Directory.CreateTempSubdirectory("vandor-accounts").FullName;
        var path = Path.Combine(folder, "accounts.json");
        var store = new AccountStore(path);
        var account = store.Create();
        account.Characters.Add(
            new Character
            {
                Id = store.NewId(),
                Name = "Ash",
                Level = 7,
            }
        );
        store.Save();
        var again = new AccountStore(path);
        Assert.Equal(7, again.Find(account.Id)!.Characters.Single().Level);
        Assert.NotEqual(account.Characters[0].Id, again.NewId());

        File.WriteAllText(path, "{\"Accounts\": [{\"Id\"");
        using var lines = Log.Capture();
        Assert.Empty(new AccountStore(path).Characters);
        Assert.Single(lines.Errors);
        Assert.StartsWith("{\"Accounts\"", File.ReadAllText(path + ".damaged"));
    }

    [Fact]
    public void WhateverMomentAProcessDiesAtAllThatWasWrittenStaysWhole()
    {
        var folder = Directory.CreateTempSubdirectory("vandor-accounts").FullName;
        var path = Path.Combine(folder, "accounts.json");
        using var store = new AccountStore(path);
        var hero = new Character { Id = store.NewId(), Name = "Ash" };
        store.Create().Characters.Add(hero);
        store.Save();
        var log = Directory.GetFiles(folder, "*.log").Single();
        // In each step something comes or goes, and he learns.
        var ends = new List<(long End, long Gold, int Items)>();
        var random = new Random(3);
        for (var step = 0; step < 200; step++)
        {
            if (hero.Items.Count > 0 && random.Next(3) == 0)
                hero.Items.RemoveAt(random.Next(hero.Items.Count));
            else
                hero.Items.Add(new HeldItem { Serial = store.NewId(), Options = { new(101, step) } });
            hero.Experience += 7;
            store.Changed(hero);
            ends.Add((new FileInfo(log).Length, hero.Experience, hero.Items.Count));
        }
        var whole = File.ReadAllBytes(log);
        foreach (var cut in Enumerable.Range(0, 50).Select(_ => random.Next((int)ends[0].End, whole.Length + 1)))
        {
            var copy = Directory.CreateTempSubdirectory("vandor-accounts").FullName;
            File.Copy(path, Path.Combine(copy, "accounts.json"));
            File.WriteAllBytes(Path.Combine(copy, Path.GetFileName(log)), whole[..cut]);
            using var after = new AccountStore(Path.Combine(copy, "accounts.json"));
            var (_, experience, items) = ends.Last(entry => entry.End <= cut);
            var found = after.Characters.Single();
            Assert.Equal((experience, items), (found.Experience, found.Items.Count));
            Assert.True(after.NewId() > found.Items.Max(item => item.Serial));
        }
    }

    [Fact]
    public void AccountsOfEarlierVersionsAreRead()
    {
        var path = Path.Combine(Directory.CreateTempSubdirectory("vandor-accounts").FullName, "accounts.json");
        File.WriteAllText(
            path,
            """
            {"NextId": 1044, "Accounts": [{"Id": "abc", "Characters": [{"Id": 1002, "Name": "Ash", "Level": 7,
              "Items": [{"Serial": 1003, "Item": 10101, "Amount": 1, "Slot": 1}]}]}], "Guilds": []}
            """
        );
        for (var time = 0; time < 2; time++)
        {
            using var store = new AccountStore(path);
            var hero = store.Find("abc")!.Characters.Single();
            Assert.Equal((7, 1), (hero.Level, hero.Items.Single().SlotIn(0)));
            Assert.True(store.NewId() >= 1044);
        }
    }

    [Fact]
    public async Task TheWebServesItsOwnFilesAndNoOthers()
    {
        var folder = Directory.CreateTempSubdirectory("vandor-web").FullName;
        Directory.CreateDirectory(Path.Combine(folder, "bundles"));
        Directory.CreateDirectory(Path.Combine(folder, "server"));
        File.WriteAllText(Path.Combine(folder, "bundles", "one"), "content");
        File.WriteAllText(Path.Combine(folder, "secret"), "never");
        using var game = new LocalGame(new LocalGameOptions { DataFolder = Path.Combine(folder, "data"), ContentFolder = folder });
        using var web = new HttpClient();
        Assert.StartsWith("one,7,", await web.GetStringAsync(game.Web.Root + "patch/PatchList.txt"));
        Assert.Equal("content", await web.GetStringAsync(game.Web.Root + "patch/one"));
        foreach (var path in (string[])["patch/..%2Fsecret", "patch/%2e%2e/secret", "web/..%2Fsecret", "secret", "patch/"])
            Assert.Equal(404, (int)(await web.GetAsync(game.Web.Root + path)).StatusCode);
    }
}
