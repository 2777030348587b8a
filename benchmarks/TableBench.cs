/*
 * Makes a packed XML file in memory for each game table, then times two ways of reading them all.
 * Walk unpacks and scans the files one after the other on the calling thread, while Load runs the
 * game's TableLoad on a source that serves the same bytes. After one unmeasured pass of both, they
 * take turns for five rounds, and the report compares their medians.
 */
using System.Diagnostics;
using System.Text;
using System.Xml;
using Vandor.Base;
using Vandor.GameData;

namespace Vandor.Benchmarks;

/// <summary>Compares the full load of 216 tables with 300,000 rows with unpacking the same files and scanning their XML on one
/// thread.</summary>
static class TableBench
{
    public static void Run()
    {
        var files = new Dictionary<string, byte[]>();
        var random = new Random(1);
        Parallel.ForEach(
            new GameTables().GetTableList(),
            table =>
            {
                // The row type is the first type argument of the table's base class, or else the
                // last one of the class above that. A table with neither gets the columns of
                // TData_Locale.
                var columns = table.GetType().BaseType!.GetGenericArguments() is [var row, ..]
                    ? row
                    : table.GetType().BaseType!.BaseType!.GetGenericArguments().LastOrDefault() ?? typeof(TData_Locale);
                var text = new StringBuilder("<DataTable><Datas>");
                // Each table has its own generator, because a Random created with a seed must not
                // be shared between threads.
                var local = new Random(table.Name.Length);
                for (var i = 0; i < 1389; i++)
                {
                    text.Append("<data");
                    // Strings end in the row number, and a numeric first property is the row
                    // number itself, so both differ from row to row. Other numbers are below 2000,
                    // and 0 in row 0.
                    foreach (var property in columns.GetProperties().Where(p => p.CanWrite))
                        text.Append(
                            $" {property.Name}=\"{(property.PropertyType == typeof(string) ? $"{table.Name}_{property.Name}_{i}" : i == 0 || property == columns.GetProperties()[0] ? i : local.Next(2000))}\""
                        );
                    text.Append(" />");
                }
                var packed = PackedFile.Pack(Encoding.UTF8.GetBytes(text.Append("</Datas></DataTable>").ToString()));
                // A Dictionary can't take writes from several threads at once; the costly packing
                // stays outside the lock.
                lock (files)
                    files[table.Asset] = packed;
            }
        );
        Console.WriteLine($"  {files.Count} files, {files.Values.Sum(file => file.Length) / 1e6:0.0} MB");
        // Files are stored without a language ending, so a request for a name with "_en" must drop
        // it to find its file.
        var source = new TableFiles((asset, _) => files.GetValueOrDefault(asset.Replace("_en", "")), "en");
        var longest = 0.0;

        double Walk()
        {
            var watch = Stopwatch.StartNew();
            foreach (var file in files.Values)
            {
                using var xml = XmlReader.Create(new MemoryStream(PackedFile.Unpack(file)));
                while (xml.Read())
                while (xml.MoveToNextAttribute()) { }
            }
            return watch.Elapsed.TotalSeconds;
        }

        double Load()
        {
            var watch = Stopwatch.StartNew();
            var tables = new GameTables();
            var load = new TableLoad(tables.GetTableList(), source, bundle: true);
            while (!load.Done)
            {
                var step = Stopwatch.GetTimestamp();
                // False means that no table could be taken yet. Such waits don't count towards the
                // longest hold.
                if (!load.TakeNext())
                    Thread.Sleep(1);
                else
                    longest = Math.Max(longest, Stopwatch.GetElapsedTime(step).TotalSeconds);
            }
            return watch.Elapsed.TotalSeconds;
        }

        Load();
        Walk();
        // The warm-up load also raised this maximum, so it must start again.
        longest = 0;
        var rounds = Enumerable.Range(0, 5).Select(_ => (Walk: Walk(), Load: Load())).ToArray();
        // Index 2 of five sorted times is the median; the longest hold remains the worst of all
        // five loads.
        var (walk, ours) = (rounds.Select(r => r.Walk).Order().ElementAt(2), rounds.Select(r => r.Load).Order().ElementAt(2));
        Console.WriteLine($"  unpack and walk, one core   {walk:0.00} s  1.00x");
        Console.WriteLine(
            $"  full load                   {ours:0.00} s  {ours / walk:0.00}x   longest hold of the main thread {longest * 1000:0.0} ms"
        );
    }
}
