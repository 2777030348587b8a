/*
 * Checks what a player gets back, and is told in chat, when the server's files can't be written,
 * are damaged or are out of date. The full disk is played within one running game, where
 * AfterRestart shows what a restart would load. The other tests run several games in turn on one
 * home folder: the first creates the hero with Enter, later ones load the login scene and call
 * Return. Files are read or changed only between these games, after the using block has disposed
 * of the last one.
 */
namespace Vandor.Play.Tests;

/// <summary>Tests of what players see when the files with their heroes are damaged or can't be written.</summary>
public class KeepingTest
{
    /// <summary>
    /// Matches a part of any system message in the chat, so a test needs to know only the words
    /// that matter. Until polls it.
    /// </summary>
    static bool Hears(string text) =>
        ConstSocial.GetChatListByMessageType(MESSAGE_TYPE.MESSAGE_SYSTEM, 0).Exists(line => line.message.Contains(text));

    [Fact]
    public void AFullDiskLosesNothing()
    {
        using var game = new Game();
        game.Enter();
        MainUIWnd.instance.SetAutoBattle(true);
        var hero = game.Hero();
        // An assignment has a value, so Ask can run it on the server's loop and return once it is
        // done.
        game.Server.Loop.Ask(() => game.Server.Accounts.IsFull = true);
        for (var second = 0; second < 30; second++)
        {
            // Items that don't fit into the bag are sent by mail.
            game.Server.Loop.Do(() =>
            {
                // Thirty rounds of five give 150 gloves, one at a time, so the hero keeps changing
                // while nothing can be saved.
                for (var glove = 0; glove < 5; glove++)
                    game.Server.Game.Of<Belongings>().Give(hero, [(11401, 1)]);
            });
            game.Settle(1);
        }
        game.Until(() => Hears("What you do now isn't being saved! The disk"), "word of the full disk");
        // Shows that the saved state really lags behind. Without this, the comparison at the end
        // would also pass if IsFull did nothing.
        using (var lost = game.AfterRestart())
            Assert.NotEqual(hero.Character.Mail.Count, lost.Characters.Single().Mail.Count);
        game.Settle(30);
        game.Server.Loop.Ask(() => game.Server.Accounts.IsFull = false);
        game.Until(() => Hears("All is saved again"), "word that there is room");
        using var kept = game.AfterRestart();
        Assert.Equal(hero.Character.Mail.Count, kept.Characters.Single().Mail.Count);
        Assert.Equal(
            hero.Character.Items.Select(item => (item.Serial, item.Amount)),
            kept.Characters.Single().Items.Select(item => (item.Serial, item.Amount))
        );
        // The disk was full for about a minute, yet the failure may be logged only once.
        Assert.Single(game.Lines.Errors);
    }

    [Fact]
    public void PlayersAreToldWhichHeroesAreOlder()
    {
        var home = Directory.CreateTempSubdirectory("vandor-damage");
        // Each start uses the same home, so a game finds the files of the one before.
        Game Start() => new(options => options.IsLasting = true, home: home.FullName);
        using (var game = Start())
            game.Enter();
        using (var game = Start())
        {
            Scenes.Load("LoginScene");
            game.Return();
            // The level tells the versions apart: records from the first game have 1, later ones
            // 7.
            game.Server.Loop.Ask(() => game.Hero().Character.Level = 7);
        }
        // The hero's record is damaged, and the newest copy is missing.
        var path = Path.Combine(home.FullName, "server", "accounts.db");
        File.Delete(Directory.GetFiles(Path.GetDirectoryName(path)!, "*.copy-*").Max()!);
        // Index 8 of the pattern is the A of Ash, which becomes a B. The pattern then no longer
        // matches there, so the loop goes on to the next place and ends when none is left.
        var bytes = File.ReadAllBytes(path);
        // The file may also contain older versions of the record.
        while (bytes.AsSpan().IndexOf("\"Name\":\"Ash\""u8) is >= 0 and var at)
            bytes[at + 8]++;
        File.WriteAllBytes(path, bytes);
        using (var game = Start())
        {
            Scenes.Load("LoginScene");
            game.Return();
            game.Until(() => Hears("Older than before, or lost: Ash."), "word of what is older");
            Assert.Equal(1, game.Hero().Character.Level);
        }
        home.Delete(recursive: true);
    }

    [Fact]
    public void PlayersAreToldWhereTheNewerFileIs()
    {
        var home = Directory.CreateTempSubdirectory("vandor-older");
        Game Start() => new(options => options.IsLasting = true, home: home.FullName);
        using (var game = Start())
            game.Enter();
        var path = Path.Combine(home.FullName, "server", "accounts.db");
        // Taken between the games, so it holds the hero at level 1.
        var older = File.ReadAllBytes(path);
        using (var game = Start())
        {
            Scenes.Load("LoginScene");
            game.Return();
            game.Server.Loop.Ask(() => game.Hero().Character.Level = 7);
        }
        // This file is undamaged but older than what the server wrote last.
        File.WriteAllBytes(path, older);
        using (var game = Start())
        {
            Scenes.Load("LoginScene");
            game.Return();
            game.Until(() => Hears($"The newer file is {path}.newer-1"), "word of the newer file");
            Assert.Equal(1, game.Hero().Character.Level);
        }
        home.Delete(recursive: true);
    }

    /// <summary>Whichever byte is wrong, the game starts and the hero is there.</summary>
    [Fact]
    public void AWrongByteInAnyFileKeepsNobodyOut()
    {
        // With a fixed seed, and the files sorted below, the same bytes are picked as long as the
        // files are the same.
        var (home, random) = (Directory.CreateTempSubdirectory("vandor-byte").FullName, new Random(3));
        Game Start(string folder) => new(options => options.IsLasting = true, home: folder);
        using (var game = Start(Path.Combine(home, "sound")))
            game.Enter();
        var files = Directory
            .GetFiles(Path.Combine(home, "sound"), "*", SearchOption.AllDirectories)
            .Order(StringComparer.Ordinal)
            .ToArray();
        var times = Environment.GetEnvironmentVariable("VANDOR_TEST_LONG") == "1" ? 10 * files.Length : 2;
        for (var time = 0; time < times; time++)
        {
            var folder = Path.Combine(home, $"{time}");
            // Each round damages a new copy of the sound folder, so damage doesn't add up.
            foreach (var file in files)
            {
                var to = file.Replace(Path.Combine(home, "sound"), folder);
                Directory.CreateDirectory(Path.GetDirectoryName(to)!);
                File.Copy(file, to);
            }
            var damaged = files[random.Next(files.Length)].Replace(Path.Combine(home, "sound"), folder);
            var bytes = File.ReadAllBytes(damaged);
            // An empty file has no byte to change. The folder of this round goes with the whole
            // home at the end.
            if (bytes.Length == 0)
                continue;
            var at = random.Next(bytes.Length);
            // The upper bound is exclusive, so the mask is 1 to 255 and the byte always changes. A
            // mask of 0 would leave it as it was.
            bytes[at] ^= (byte)random.Next(1, 256);
            File.WriteAllBytes(damaged, bytes);
            using (var game = Start(folder))
            {
                Scenes.Load("LoginScene");
                game.Return($"him again after byte {at} of {damaged}");
                Assert.Equal("Ash", game.Hero().Character.Name);
            }
            Directory.Delete(folder, recursive: true);
        }
        Directory.Delete(home, recursive: true);
    }
}
