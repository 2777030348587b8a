/*
 * Times the saving of one changed hero against a plain file write, both in the same temporary
 * folder.
 */
using Vandor.LocalServer;

namespace Vandor.Benchmarks;

/// <summary>Compares saving a hero's loot, which the server does before it notifies the client, with appending as many bytes to a
/// file.</summary>
static class KeepingBench
{
    public static void Run()
    {
        var folder = Directory.CreateTempSubdirectory("vandor-keeping").FullName;
        // A buffer size of 0 turns off FileStream's own buffering, so each Write goes straight to
        // the system. The block closes both files before the folder is deleted, which Windows
        // would refuse while they are open.
        using (var store = new AccountStore(folder))
        using (var plain = new FileStream(Path.Combine(folder, "plain"), FileMode.Create, FileAccess.Write, FileShare.None, bufferSize: 0))
        {
            var account = store.Create();
            var hero = new Character { Id = store.NewId(), Name = "Ash" };
            for (var item = 0; item < 120; item++)
                hero.Items.Add(
                    new HeldItem
                    {
                        Serial = store.NewId(),
                        Item = 10000 + item,
                        Amount = 1,
                        Options = { new(101, item), new(102, item) },
                    }
                );
            account.Characters.Add(hero);
            // Store the whole account first, so the race measures only later changes.
            store.Save();
            // 16 << 10 is 16,384 bytes for each plain write.
            var bytes = new byte[16 << 10];
            new Race()
                .Add("plain writing", () => plain.Write(bytes))
                .Add(
                    "loot event",
                    () =>
                    {
                        // The amount grows in each run, so the hero's data really differs from
                        // what was saved before.
                        hero.Items[60].Amount++;
                        store.Changed(hero);
                    }
                )
                .Run("keeping");
        }
        Directory.Delete(folder, recursive: true);
    }
}
