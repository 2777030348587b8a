/*
 * Checks that AccountStore keeps accounts and characters through crashes, damaged files and
 * changes by hand. The crash and damage tests fill a store in a temporary folder, take a snapshot
 * with CopyOf while the store is still open, harm the snapshot and open a second store on it. They
 * compare its characters with the expected ones and look at Damage, whose Missed names records
 * that are older than they were, and at Trouble, which is set after a failed write. TwelveHeroes
 * returns an open store for several of them, which must stay open until the copies are made.
 */
using Microsoft.Data.Sqlite;

namespace Vandor.LocalServer.Tests;

public sealed class KeepingTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance for each test and each case of a theory, so each has its own
    /// folder. Dispose runs after the test method, when stores declared with using have let go of
    /// their files.
    /// </summary>
    readonly string _folder = Directory.CreateTempSubdirectory("vandor-accounts").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    /// <summary>Copies the folder as it would be if the process were killed now.</summary>
    internal static string CopyOf(string folder, string copy)
    {
        Directory.CreateDirectory(copy);
        // Only files directly in the folder are copied. File.Copy doesn't overwrite here, so each
        // snapshot needs a target of its own.
        foreach (var file in Directory.GetFiles(folder))
            File.Copy(file, Path.Combine(copy, Path.GetFileName(file)));
        return copy;
    }

    [Fact]
    public void AccountsAreSavedAndReadableOnlyByTheirOwner()
    {
        string id;
        using (var store = new AccountStore(_folder))
        {
            var account = store.Create();
            id = account.Id;
            account.Characters.Add(
                new Character
                {
                    Id = store.NewId(),
                    Name = "Ash",
                    Level = 7,
                }
            );
            store.Create();
            store.Save();
            // No Save follows, so the removal has to reach the disk through Remove or Dispose.
            store.Remove(store.All[1]);
        }
        using var again = new AccountStore(_folder);
        Assert.Equal(7, again.Find(id)!.Characters.Single().Level);
        Assert.Single(again.All);
        Assert.NotEqual(again.Characters.Single().Id, again.NewId());
        if (OperatingSystem.IsWindows())
            return;
        // The folder must deny reading to group and others, and each file must have exactly the
        // owner's read and write rights. Windows has no such modes, hence the return above.
        Assert.Equal(UnixFileMode.None, File.GetUnixFileMode(_folder) & (UnixFileMode.GroupRead | UnixFileMode.OtherRead));
        foreach (var file in Directory.GetFiles(_folder))
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(file));
    }

    [Fact]
    public void AllWrittenDataSurvivesACrashAtAnyMoment()
    {
        using var store = new AccountStore(Path.Combine(_folder, "one"));
        var log = Path.Combine(_folder, "one", "accounts.db-wal");
        var hero = new Character { Id = store.NewId(), Name = "Ash" };
        store.Create().Characters.Add(hero);
        store.Save();
        // Each step adds or removes an item and raises the hero's experience.
        var ends = new List<(long End, long Gold, int Items)>();
        var random = new Random(3);
        for (var step = 0; step < 200; step++)
        {
            if (hero.Items.Count > 0 && random.Next(3) == 0)
                hero.Items.RemoveAt(random.Next(hero.Items.Count));
            else
                hero.Items.Add(new HeldItem { Serial = store.NewId(), Options = { new(101, step) } });
            // The experience rises at each step, so no two states are equal and the last step that
            // survived can be told from it.
            hero.Experience += 7;
            store.Changed(hero);
            // Changed has to write at once, without Save, because the log's length right after it
            // marks where this step ends. The search below needs rising lengths, so the log
            // mustn't start over meanwhile.
            ends.Add((new FileInfo(log).Length, hero.Experience, hero.Items.Count));
        }
        for (var time = 0; time < 50; time++)
        {
            var copy = CopyOf(Path.Combine(_folder, "one"), Path.Combine(_folder, $"{time}"));
            // The upper bound is exclusive, so + 1 lets a cut fall at the very end, where nothing
            // is lost. Cuts before the first end aren't tried, since no entry would describe their
            // result.
            var cut = random.NextInt64(ends[0].End, ends[^1].End + 1);
            using (var file = File.OpenWrite(Path.Combine(copy, "accounts.db-wal")))
                file.SetLength(cut);
            using var after = new AccountStore(copy);
            Assert.Null(after.Damage);
            // A step counts only if it was written completely. With ends at 1000, 1500 and 2100, a
            // cut at 1800 must bring back the second state, and the half-written third one must
            // not be reported as damage.
            var (_, experience, items) = ends.Last(entry => entry.End <= cut);
            var found = after.Characters.Single();
            Assert.Equal((experience, items), (found.Experience, found.Items.Count));
            // New ids must lie above those of the items found, however much of the log was cut.
            // DefaultIfEmpty gives 0 for a hero without items, where Max alone would throw.
            Assert.True(after.NewId() > found.Items.Select(item => item.Serial).DefaultIfEmpty().Max());
        }
    }

    /// <summary>Changes one byte at any position of any file: at most one record may be older than it was, and it must be
    /// reported.</summary>
    [Fact]
    public void AWrongByteDamagesOneRecordAtMost()
    {
        var times = Environment.GetEnvironmentVariable("VANDOR_TEST_LONG") == "1" ? 500 : 40;
        var one = Path.Combine(_folder, "one");
        using var store = TwelveHeroes(one);
        // GetFiles promises no order, so the names are sorted to make the fixed seed hit the same
        // files each time.
        var files = Directory.GetFiles(one).Order(StringComparer.Ordinal).ToArray();
        Assert.Equal(3, files.Length);
        var (random, missed) = (new Random(5), 0);
        for (var time = 0; time < times; time++)
        {
            var copy = CopyOf(one, Path.Combine(_folder, $"{time}"));
            var damaged = Path.Combine(copy, Path.GetFileName(files[time % files.Length]));
            var bytes = File.ReadAllBytes(damaged);
            // A quarter of the changes hit the file's header.
            var at = random.Next(4) == 0 ? random.Next(Math.Min(150, bytes.Length)) : random.Next(bytes.Length);
            // The range 1 to 255 leaves out 0, because XOR with 0 would keep the byte as it was.
            var change = (byte)random.Next(1, 256);
            bytes[at] ^= change;
            File.WriteAllBytes(damaged, bytes);
            var where = $"{Path.GetFileName(damaged)}, byte {at} by {change}";
            using var after = new AccountStore(copy);
            var lost = after.Damage?.Missed ?? [];
            Assert.True(lost.Length <= 1, $"{where}: {string.Join(' ', lost)}");
            missed += lost.Length;
            Assert.True(12 == after.All.Count && 12 == after.Characters.Count(), where);
            // TwelveHeroes gave each hero experience 7 in its last change. Any other value means
            // an older record, which is allowed only if it is the one record that Damage names.
            foreach (var hero in store.Characters)
                if (after.Characters.Single(other => other.Id == hero.Id) is var found && found.Experience != 7)
                    Assert.True(lost is [var name] && name == $"character/{hero.Id}", $"{where}: nobody hears that {hero.Name} is older");
            if (lost.Length > 0)
                Assert.True(File.Exists(after.Damage!.File), where);
            // The store must go on working after the repair.
            foreach (var hero in after.Characters)
                hero.Experience = 8;
            after.Save();
            Assert.True(after.Trouble is null, where);
        }
        // If no round had lost a record, the checks of the reports above would have proved
        // nothing.
        Assert.True(missed > 0);
    }

    /// <summary>A failing disk loses whole blocks. Records after a lost block of the log must be found, and those inside it
    /// reported.</summary>
    [Fact]
    public void ALostBlockOfTheLogDamagesOnlyItsOwnRecords()
    {
        var one = Path.Combine(_folder, "one");
        using var store = TwelveHeroes(one);
        var length = new FileInfo(Path.Combine(one, "accounts.db-wal")).Length;
        const int Stretch = 4096;
        // Each stretch is filled with zeros in a copy of its own. The last one is shorter, because
        // writing beyond the end would lengthen the log.
        for (var at = 0; at < length; at += Stretch)
        {
            var copy = CopyOf(one, Path.Combine(_folder, $"{at}"));
            using (var log = File.OpenWrite(Path.Combine(copy, "accounts.db-wal")))
            {
                log.Position = at;
                log.Write(new byte[Math.Min(Stretch, length - at)]);
            }
            using var after = new AccountStore(copy);
            var older = after.Characters.Where(hero => hero.Experience != 7).Select(hero => $"character/{hero.Id}").ToList();
            // One stretch can touch the end of one hero's record and the start of another's, so
            // two older heroes are allowed. Each of them must be reported, but Damage may name
            // further records.
            Assert.True(after.Characters.Count() == 12 && older.Count <= 2, $"at {at}: {string.Join(' ', older)}");
            Assert.Empty(older.Except(after.Damage?.Missed ?? []));
        }
    }

    /// <summary>Creates twelve heroes whose last changes are only in the log.</summary>
    static AccountStore TwelveHeroes(string folder)
    {
        using (var first = new AccountStore(folder))
        {
            for (var hero = 0; hero < 12; hero++)
            {
                var account = first.Create();
                account.Characters.Add(new Character { Id = first.NewId(), Name = $"Ash{hero}" });
                // The first hero gets no items and the last one 220, so the records differ widely
                // in size.
                for (var item = 0; item < hero * 20; item++)
                    account.Characters[0].Items.Add(new HeldItem { Serial = first.NewId(), Options = { new(101, item) } });
            }
            first.Save();
        }
        // The heroes are already stored by the first session, so if the log is harmed, an older
        // record with another experience can turn up. The caller owns the returned store and must
        // copy the files before disposing of it.
        var store = new AccountStore(folder);
        foreach (var hero in store.Characters.ToList())
        {
            hero.Experience = 7;
            store.Changed(hero);
        }
        return store;
    }

    /// <summary>After a first session that ended by a crash, all data are only in the log.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AnEmptyOrMissingFileIsRestoredFromTheLog(bool isGone)
    {
        var one = Path.Combine(_folder, "one");
        using var store = new AccountStore(one);
        store.Create().Characters.Add(new Character { Id = store.NewId(), Name = "Ash" });
        store.Save();
        var copy = CopyOf(one, Path.Combine(_folder, "copy"));
        if (isGone)
            File.Delete(Path.Combine(copy, "accounts.db"));
        else
            File.WriteAllBytes(Path.Combine(copy, "accounts.db"), []);
        using var after = new AccountStore(copy);
        Assert.Equal("Ash", after.Characters.Single().Name);
        // Damage is set because the file had to be restored, but it names no record, as the log
        // held them all.
        Assert.Empty(after.Damage!.Missed);
    }

    /// <summary>An older file is put back. Tested also after a crash, whose log still lies beside the file.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AnOlderFilePutBackIsUsedAndTheNewerOneIsKept(bool hasDied)
    {
        var (one, file) = (Path.Combine(_folder, "one"), Path.Combine(_folder, "one", "accounts.db"));
        // Each call is a whole session that ends with Dispose. The hero is created only in the
        // first one, so the experience alone tells which session a file comes from.
        void Play(int experience)
        {
            using var store = new AccountStore(one);
            if (store.All.Count == 0)
                store.Create().Characters.Add(new Character { Id = store.NewId(), Name = "Ash" });
            store.Characters.Single().Experience = experience;
            store.Save();
        }
        long Found(string folder)
        {
            using var store = new AccountStore(folder);
            return store.Characters.Single().Experience;
        }
        Play(1);
        File.Copy(file, file + ".mine");
        Play(2);
        if (hasDied)
        {
            // The crash is played in a copy. Its store is still open when its log is taken, so
            // experience 3 is in that log, which is then laid beside the newer file before the
            // older one replaces it.
            var living = CopyOf(one, Path.Combine(_folder, "living"));
            using var store = new AccountStore(living);
            store.Characters.Single().Experience = 3;
            store.Save();
            File.Copy(Path.Combine(living, "accounts.db-wal"), file + "-wal");
        }
        File.Copy(file + ".mine", file, overwrite: true);
        Damage damage;
        using (var store = new AccountStore(one))
        {
            Assert.Equal(1, store.Characters.Single().Experience);
            damage = store.Damage!;
            Assert.True(damage.IsPutBack);
            Assert.Contains($"character/{store.Characters.Single().Id}", damage.Missed);
        }
        Play(4);
        // The repair of a damaged record must not take data from the newer file that was put aside.
        var bytes = File.ReadAllBytes(file);
        // The name starts 8 bytes after the start of the match, so A becomes B wherever the file
        // holds the record's text. A changed place no longer matches, which ends the loop.
        for (int at; (at = bytes.AsSpan().IndexOf("\"Name\":\"Ash\""u8)) >= 0; )
            bytes[at + 8]++;
        File.WriteAllBytes(file, bytes);
        Assert.Equal(4, Found(one));
        File.Copy(damage.File, file, overwrite: true);
        // Only damage.File is put back, and after a crash it must give 3. So the log that lay
        // beside the newer file has to be merged into it when it is put aside.
        Assert.Equal(hasDied ? 3 : 2, Found(one));
    }

    [Fact]
    public void ACutLogIsCompletedFromCopiesAndOlderHeroesAreReported()
    {
        var one = Path.Combine(_folder, "one");
        using var store = TwelveHeroes(one);
        // This copy is taken while the heroes are at 7, so they can come back at 7 even if the
        // whole log is cut away.
        store.Copy();
        foreach (var hero in store.Characters.Take(3))
        {
            hero.Experience = 8;
            store.Changed(hero);
        }
        // Each length must end before the three later changes, which were written last. The log
        // must also be longer than 30000 bytes, as SetLength would otherwise extend it instead of
        // cutting it.
        foreach (var length in (long[])[0, 5000, 30000])
        {
            var copy = CopyOf(one, Path.Combine(_folder, $"{length}"));
            using (var log = File.OpenWrite(Path.Combine(copy, "accounts.db-wal")))
                log.SetLength(length);
            using var after = new AccountStore(copy);
            Assert.All(after.Characters, hero => Assert.Equal(7, hero.Experience));
            // Three heroes had reached 8 and come back at 7, so the store must notice that they
            // are older and name them.
            Assert.Empty(store.Characters.Take(3).Select(hero => $"character/{hero.Id}").Except(after.Damage?.Missed ?? []));
        }
    }

    /// <summary>When records grow and shrink, database pages keep remains of old versions, which new rows cover only in part.</summary>
    [Fact]
    public void RemainsOfOldRecordsNeverCountAsNewer()
    {
        var random = new Random(11);
        for (var run = 0; run < 60; run++)
        {
            // All runs use the same folder, so each opening meets what earlier runs left in the
            // file. Nothing was harmed, so any damage found here is a false alarm.
            using var store = new AccountStore(_folder);
            Assert.True(store.Damage is null, $"run {run}: {string.Join(' ', store.Damage?.Missed ?? [])}");
            for (var deed = 0; deed < 12; deed++)
            {
                var heroes = store.Characters.ToList();
                // The 12 deeds of the first run create the 12 heroes, and later runs change a
                // random one.
                var hero = heroes.Count < 12 ? new Character { Id = store.NewId(), Name = "Ash" } : heroes[random.Next(heroes.Count)];
                if (heroes.Count < 12)
                    store.Create().Characters.Add(hero);
                hero.Items =
                [
                    .. Enumerable.Range(0, random.Next(30)).Select(item => new HeldItem { Serial = item, Amount = random.Next() }),
                ];
                store.Changed(hero);
                if (random.Next(6) == 0)
                    store.Copy();
            }
        }
    }

    /// <summary>At the first moment only the run's mark is written; at the last one everything is in the file except the mark.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ACrashInTheFirstOrLastMomentLosesNothing(bool isFirst)
    {
        var (file, log) = (Path.Combine(_folder, "accounts.db"), Path.Combine(_folder, "accounts.db-wal"));
        var store = new AccountStore(_folder);
        store.Create().Characters.Add(new Character { Id = store.NewId(), Name = "Ash" });
        store.Save();
        if (isFirst)
        {
            store.Dispose();
            // A folder under the log's name keeps the log from being opened, so this start fails
            // partway. Once it is removed, the next start must find all data and report no damage.
            Directory.CreateDirectory(log);
            Assert.ThrowsAny<Exception>(() => new AccountStore(_folder));
            Directory.Delete(log);
        }
        else if (!OperatingSystem.IsWindows())
        {
            // The file is moved away while the store has it open, which makes Dispose fail.
            // Windows is left out, as it doesn't let an open file be moved like this.
            File.Move(file, file + ".away");
            Assert.ThrowsAny<IOException>(store.Dispose);
            File.Move(file + ".away", file);
        }
        using var after = new AccountStore(_folder);
        Assert.Equal("Ash", after.Characters.Single().Name);
        Assert.Null(after.Damage);
    }

    /// <summary>If the accounts file is a link, a crash loses nothing either, and the permissions of the linked folder aren't
    /// changed.</summary>
    [Fact]
    public void IfTheFileIsALinkAllFilesAreStoredAtItsTarget()
    {
        if (OperatingSystem.IsWindows())
            return;
        var (one, far) = (Path.Combine(_folder, "one"), Path.Combine(_folder, "far"));
        Directory.CreateDirectory(one);
        var rights = Directory.CreateDirectory(far).UnixFileMode;
        // A relative link is resolved from the folder that holds it, so the path leads from one up
        // and into far.
        File.CreateSymbolicLink(Path.Combine(one, "accounts.db"), Path.Combine("..", "far", "heroes.db"));
        // The link leads to no file yet, as when a disk isn't mounted.
        var error = Assert.Throws<FileNotFoundException>(() => new AccountStore(one));
        Assert.Contains(Path.Combine(far, "heroes.db"), Trouble.WordsFor(error, one).English);
        // A missing target must be an error and leave nothing behind. A new empty store would hide
        // that the real one is out of reach.
        Assert.Empty(Directory.GetFileSystemEntries(far));
        File.Create(Path.Combine(far, "heroes.db")).Dispose();
        using (var store = new AccountStore(one))
        {
            store.Create().Characters.Add(new Character { Id = store.NewId(), Name = "Ash" });
            store.Save();
            store.Copy();
            store.Characters.Single().Level = 7;
            store.Save();
            // The store is still open, so the snapshot is that of a crash. It replaces far below,
            // and since level 7 was saved after the last Copy, it must come from heroes.db or the
            // log beside it.
            CopyOf(far, Path.Combine(_folder, "dead"));
        }
        Assert.Equal(rights, File.GetUnixFileMode(far));
        Directory.Delete(far, recursive: true);
        Directory.Move(Path.Combine(_folder, "dead"), far);
        using var after = new AccountStore(one);
        Assert.Equal(7, after.Characters.Single().Level);
        Assert.Null(after.Damage);
        Assert.Single(Directory.GetFileSystemEntries(one));
    }

    [Fact]
    public void AFileDamagedWhileRunningIsWrittenAgain()
    {
        using (var store = new AccountStore(_folder))
        {
            for (var hero = 0; hero < 40; hero++)
            {
                store.Create().Characters.Add(new Character { Id = store.NewId(), Name = $"Ash{hero}" });
                // 40 heroes with 1000 items each make the file much longer than the part that is
                // spared below.
                for (var item = 0; item < 1000; item++)
                    store.All[hero].Characters[0].Items.Add(new HeldItem { Serial = store.NewId(), Options = { new(101, item) } });
            }
            store.Save();
        }
        using (var store = new AccountStore(_folder))
        {
            // The store has the file open, so this stream must share it for reading and writing.
            // All bytes after the first 1 << 16 = 65536 become zero.
            using (var file = new FileStream(Path.Combine(_folder, "accounts.db"), FileMode.Open, FileAccess.Write, FileShare.ReadWrite))
            {
                file.Position = 1 << 16;
                file.Write(new byte[file.Length - file.Position]);
            }
            foreach (var hero in store.Characters)
                hero.Level = 7;
            // The first attempt to write the new file fails.
            var place = Directory.CreateDirectory(Path.Combine(_folder, "accounts.db.new"));
            // Save must not throw when writing fails but set Trouble. The changes wait in the open
            // store until the obstacle is gone and Retry writes them.
            store.Save();
            Assert.NotNull(store.Trouble);
            place.Delete();
            store.Retry();
            Assert.Null(store.Trouble);
            Assert.NotEmpty(Directory.GetFiles(_folder, "*.damaged-1"));
        }
        using var again = new AccountStore(_folder);
        Assert.Equal(40, again.Characters.Count(hero => hero is { Level: 7, Items.Count: 1000 }));
        Assert.Null(again.Damage);
    }

    /// <summary>Players who read the folder's name would change its permissions or free space on the disk. That must only be suggested if
    /// it helps.</summary>
    [Fact]
    public void ErrorsNameTheFolderOnlyIfItIsTheCause()
    {
        static string Words(Exception error) => Trouble.WordsFor(error, "/heroes").English;
        Assert.Contains("/heroes", Words(new UnauthorizedAccessException("no")));
        Assert.Contains("/heroes", Words(new IOException("cut")));
        // The wrapper's own message would hide the cause, so the words must be exactly those of
        // the inner exception, without the folder.
        Assert.Equal("no libsodium", Words(new TypeInitializationException("Sodium", new DllNotFoundException("no libsodium"))));
    }

    /// <summary>Other database programs merge the log into the file and delete it. If the log was lost instead, the heroes in it are
    /// older.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void RecordsEditedByHandAreAccepted(bool hasDied)
    {
        var one = Path.Combine(_folder, "one");
        using (var store = new AccountStore(one))
        {
            store.Create();
            // Enough data for the log to be merged into the file meanwhile.
            var hero = new Character { Id = store.NewId() };
            store.All[0].Characters.Add(hero);
            while (hero.Level < 20)
            {
                // The level rises inside the expression, so the last pass turns 19 into a name of
                // 1 << 20 letters t and leaves level 20.
                hero.Name = new string((char)('a' + hero.Level++), 1 << 20);
                store.Save();
            }
            if (hasDied)
                CopyOf(one, Path.Combine(_folder, "dead"));
        }
        if (hasDied)
        {
            one = Path.Combine(_folder, "dead");
            // Here the log is lost without having been merged, so older records turn up and must
            // be reported.
            var cut = CopyOf(one, Path.Combine(_folder, "cut"));
            File.Delete(Path.Combine(cut, "accounts.db-wal"));
            using var older = new AccountStore(cut);
            Assert.NotEmpty(older.Damage!.Missed);
        }
        // Without pooling, leaving the block really closes the file. SQLite then merges the log
        // into it and deletes the log, so unlike in the folder cut, nothing is lost although the
        // log is gone.
        using (var database = new SqliteConnection($"Data Source={Path.Combine(one, "accounts.db")};Pooling=False"))
        {
            database.Open();
            using var command = database.CreateCommand();
            // The body is changed and the seal set to NULL in one statement. The store must take
            // such a record as edited by hand and not as damaged.
            command.CommandText = "UPDATE record SET body = json_set(body, '$.BlockedUntil', 7), seal = NULL WHERE name LIKE 'account/%'";
            Assert.Equal(1, command.ExecuteNonQuery());
        }
        // The second opening checks that the first one left the edited record in a state that is
        // accepted again.
        for (var time = 0; time < 2; time++)
        {
            using var store = new AccountStore(one);
            Assert.Equal((7, 20), (store.All.Single().BlockedUntil, store.Characters.Single().Level));
            Assert.Null(store.Damage);
        }
    }

    [Fact]
    public void UnreadableRecordsAreKeptForLater()
    {
        long hero;
        using (var store = new AccountStore(_folder))
        {
            store.Create().Characters.Add(new Character { Id = hero = store.NewId(), Name = "Ash" });
            store.Save();
        }
        // Changes the record straight in the database, and is called only while no store is open.
        // Each match is replaced, so the way back relies on the record holding no other [].
        void Rename(string from, string to)
        {
            using var database = new Database(Path.Combine(_folder, "accounts.db"));
            var text = System.Text.Encoding.UTF8.GetString(database.Records[$"character/{hero}"]);
            database.Write([($"character/{hero}", System.Text.Encoding.UTF8.GetBytes(text.Replace(from, to)))]);
        }
        Rename("\"Ash\"", "[]");
        using (var store = new AccountStore(_folder))
        {
            Assert.Empty(store.Characters);
            // Saving the account while one of its heroes is unreadable must not drop that hero.
            // Otherwise Ash would still be missing once the record can be read again.
            store.All[0].Characters.Add(new Character { Id = store.NewId(), Name = "Bryn" });
            store.Save();
        }
        Rename("[]", "\"Ash\"");
        using var again = new AccountStore(_folder);
        Assert.Equal(["Ash", "Bryn"], again.Characters.Select(character => character.Name).Order());
    }

    [Theory]
    [InlineData(
        """
            {"NextId": 1044, "Accounts": [{"Id": "abc", "Characters": [{"Id": 1002, "Name": "Ash", "Level": 8,
              "Items": [{"Serial": 1003, "Item": 10101, "Amount": 1, "Slot": 1}]}]}], "Guilds": []}
            """,
        ""
    )]
    [InlineData(
        """
            {"Log":3,"Documents":{
            "next":1044,
            "account/abc":{"Id":"abc","Roster":[1002]},
            "account/xyz":{"Id":"xyz"},
            "character/1002":{"Id":1002,"Name":"Ash","Level":7}
            }}
            """,
        "NAAAAC6BgjUOY2hhcmFjdGVyLzEwMDIgAAAAAQAAAAEAAAA4C2FjY291bnQveHl6AAAAAAAAAAD/////"
    )]
    public void FilesOfTheOlderFormatAreImportedOnce(string file, string log)
    {
        // In the second case the file alone holds two accounts and level 7. The single account and
        // level 8 expected below have to come from the log, whose name bears the same number 3 as
        // the file's Log field.
        File.WriteAllText(Path.Combine(_folder, "accounts.json"), file);
        File.WriteAllText(Path.Combine(_folder, "people.json"), """[{"Id":7,"Level":3}]""");
        if (log.Length > 0)
            File.WriteAllBytes(Path.Combine(_folder, "accounts.json.3.log"), Convert.FromBase64String(log));
        // The first opening imports the old files. After it accounts.json is gone, so the second
        // one must find everything in the new store, and new ids must still not fall below 1044,
        // the next id in the old files.
        for (var time = 0; time < 2; time++)
        {
            using var store = new AccountStore(_folder);
            Assert.Equal("abc", store.All.Single().Id);
            Assert.Equal(8, store.Find("abc")!.Characters.Single().Level);
            Assert.Equal(3, store.People[7].Level);
            Assert.True(store.NewId() >= 1044);
            Assert.False(File.Exists(Path.Combine(_folder, "accounts.json")));
        }
    }
}
