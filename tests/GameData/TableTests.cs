/*
 * Checks how packed XML tables are read, indexed and looked up, and how a full load copes with bad
 * ones. File builds a packed table from attribute strings, and Load passes it through ReadRows,
 * which parses it, and Take, which opens the rows to lookups. Damaged input must surface as
 * InvalidDataException from ReadRows, whereas TableLoad collects such errors in Failures and goes
 * on.
 */
using System.Text;
using Vandor.Base;

namespace Vandor.GameData.Tests;

public class TableTests
{
    static byte[] File(params string[] rows) =>
        PackedFile.Pack(
            Encoding.UTF8.GetBytes(
                $"\uFEFF<?xml version=\"1.0\"?>\n<DataTable><Datas>{string.Concat(rows.Select(row => $"<data {row}/>"))}</Datas></DataTable>\n"
            )
        );

    static T Load<T>(T table, byte[] file)
        where T : TableData
    {
        table.Take(table.ReadRows(file));
        return table;
    }

    [Fact]
    public void Rows_come_in_file_order_and_the_first_of_a_key_counts()
    {
        using var log = Log.Capture();
        var zones = Load(
            new TableData_Zone(),
            File("ZoneID='5' Name='A &amp; &#xAC00;'", "Name=\"B\" Unknown='x' ZoneID=' 3 '", "ZoneID='5' Name='C'")
        );
        // Count and GetDataByIndex see one row per key, while arrayData keeps the repeated row
        // too. So index 1 is zone 3, index 2 is already out of range, and arrayData has 3 rows.
        Assert.Equal(2, zones.Count);
        Assert.Equal("A & 가", zones.GetData(5)!.Name);
        Assert.Equal("B", zones.GetDataByIndex(1)!.Name);
        Assert.Equal(3, zones.arrayData.Length);
        // TryGetData misses silently, while GetData and GetDataByIndex log. The list below thus
        // holds one repeated key and two failed lookups, in the order they happened.
        Assert.Null(zones.TryGetData(7));
        Assert.False(zones.GetData(7, out _));
        Assert.Null(zones.GetDataByIndex(2));
        Assert.Equal(
            ["### 이미 존재하는 키[ZoneTable] : 5", "TData:TData_Zone is null, excelID(ZoneID): 7", "TData_Zone is null, excel index: 2"],
            log.Errors
        );
        zones.Clear();
        Assert.Equal((0, 3), (zones.Count, zones.arrayData.Length));
    }

    [Fact]
    public void Pairs_of_keys_keep_all_rows()
    {
        var phases = Load(
            new TableData_MissionPhase(),
            File(
                "MissionID='7' Index='1' ObjectiveValue='1'",
                "MissionID='7' Index='2' ObjectiveValue='2'",
                "MissionID='7' Index='1' ObjectiveValue='3'",
                "MissionID='8' Index='1'"
            )
        );
        var stored = phases.GetDataListById(7)!;
        Assert.Equal([1, 2, 3], stored.Select(row => row.ObjectiveValue));
        // For a repeated pair, GetData gives the first row and GetDataList gives all of them in
        // file order.
        Assert.Equal(1, phases.GetData(7, 1)!.ObjectiveValue);
        Assert.Equal([1, 3], phases.GetDataList(7, 1)!.Select(row => row.ObjectiveValue));
        // A known mission without this index gives an empty list, an unknown mission gives null.
        Assert.Empty(phases.GetDataList(7, 3)!);
        Assert.Null(phases.TryGetDataList(9, 1));
        // Taking the same rows again must not append them to a list handed out before, which would
        // then hold 6. Clear, however, empties the list that was handed out last.
        phases.Take(phases.arrayData, phases.MakeIndex(phases.arrayData));
        Assert.Equal(3, stored.Count);
        stored = phases.GetDataListById(7)!;
        phases.Clear();
        Assert.Empty(stored);
    }

    [Fact]
    public void Rows_equal_by_their_first_key()
    {
        Assert.Equal(9017, new TData_Zone { ZoneID = 1 }.GetHashCode());
        // Only SkillID decides equality, so two levels of one skill count as equal.
        Assert.True(new TData_SkillLevel { SkillID = 4, SkillLevel = 1 } == new TData_SkillLevel { SkillID = 4, SkillLevel = 2 });
        Assert.False(new TData_Zone { ZoneID = 1 } == null);
    }

    /// <summary>
    /// Messages count rows from 1. A document type is refused as a whole, so its entity that points
    /// to a file isn't resolved.
    /// </summary>
    [Theory]
    [InlineData("row 2, ZoneID: 'abc' is no whole number", "<DataTable><Datas><data ZoneID='1'/><data ZoneID='abc'/></Datas></DataTable>")]
    [InlineData("the root element is not DataTable", "<Other/>")]
    [InlineData("ends inside an element", "<DataTable><Datas><data ZoneID='1'/>")]
    [InlineData(
        "Document types are not allowed",
        "<!DOCTYPE x [<!ENTITY e SYSTEM 'file:///etc/passwd'>]><DataTable><Datas><data Name='&e;'/></Datas></DataTable>"
    )]
    [InlineData("There is no character named 'e'", "<DataTable><Datas><data Name='&e;'/></Datas></DataTable>")]
    [InlineData("the file is empty", "  \n")]
    public void A_damaged_text_says_why(string reason, string text) =>
        Assert.Contains(
            reason,
            Assert.Throws<InvalidDataException>(() => new TableData_Zone().ReadRows(PackedFile.Pack(Encoding.UTF8.GetBytes(text)))).Message
        );

    [Fact]
    public void A_cut_or_inconsistent_file_is_refused()
    {
        var good = File(Enumerable.Range(0, 500).Select(i => $"ZoneID='{i}' Name='zone {i * 7919}'").ToArray());
        // The first two are cut short, the next two change only the first four bytes, and the last
        // overwrites bytes 20 to 22 while the length stays the same. Assert.Throws wants exactly
        // InvalidDataException, so an index error escaping from the reader fails the test.
        foreach (
            var bad in new[]
            {
                good[..3],
                good[..(good.Length / 2)],
                [0xFF, 0xFF, 0xFF, 0x7F, .. good[4..]],
                [0, 0, 0, 8, .. good[4..]],
                [.. good[..20], 1, 2, 3, .. good[23..]],
            }
        )
            Assert.Throws<InvalidDataException>(() => new TableData_Zone().ReadRows(bad));
    }

    [Fact]
    public void The_full_load_skips_missing_and_damaged_tables()
    {
        var tables = new GameTables();
        var files = new Dictionary<string, byte[]>
        {
            ["ZoneTable"] = File("ZoneID='1'"),
            ["ItemTable"] = File("ItemID='x'"),
            ["LocaleTable_ko"] = File("Key='a' Text='main'"),
            ["LocaleSkillTable_ko"] = File("Key='a' Text='skill'", "Key='b' Text='skill'"),
        };
        var list = tables.GetTableList();
        Assert.Equal(216, list.Count);
        var load = new TableLoad(list, new TableFiles((asset, _) => files.GetValueOrDefault(asset), "ko"), bundle: true);
        load.Finish();
        Assert.Equal(1, load.Progress);
        // Three of the 216 tables load: the four files given, less ItemTable with its bad key.
        // Tables without a file count as failures too, and Progress still reaches 1.
        Assert.Equal(213, load.Failures.Count);
        Assert.Contains("ItemTable: row 1, ItemID: 'x' is no whole number", load.Failures);
        Assert.Equal(1, tables.ZoneTable.Count);
        // Key b stands only in the skill file and is still found through LocaleTable. Key a stands
        // in both files, and the text of the main one counts.
        Assert.Equal("skill", tables.LocaleTable.GetData("b")!.Text);
        Assert.Equal("main", tables.LocaleBundleTable.GetData("a")!.Text);
    }

    [Fact]
    public void Lookups_by_key_allocate_nothing()
    {
        var zones = Load(new TableData_Zone(), File("ZoneID='5'"));
        var phases = Load(new TableData_MissionPhase(), File("MissionID='7' Index='1'"));
        void Look()
        {
            for (var i = 0; i < 100; i++)
            {
                zones.GetData(5);
                zones.IsValidData(4);
                phases.GetData(7, 1);
                phases.TryGetDataListById(7);
            }
        }
        // The first call gets one-time work such as JIT compilation done before the counter is
        // read. GetData is asked only for keys that exist, since a miss logs a message, which
        // allocates.
        Look();
        var before = GC.GetAllocatedBytesForCurrentThread();
        Look();
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
    }
}
