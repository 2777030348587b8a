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
