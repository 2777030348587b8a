/*
 * Drives the static table loader GExcelTableMgr through its resource, locale and bundle loads and
 * checks progress, failures and loaded rows. The tables and the chosen language are static state,
 * so each test picks the language before the load that depends on it. Load runs the bundle
 * coroutine to its end, and Dispose closes the bundle before the base class tears down.
 */
namespace Vandor.Client.Tests;

public class TableLoadingTests : ClientTest
{
    public override void Dispose()
    {
        Resources.Close("datatable");
        base.Dispose();
    }

    static void Load()
    {
        // The coroutine is stepped by hand until MoveNext returns false; what it yields is
        // ignored, and Rest runs between two steps.
        var routine = GExcelTableMgr.Co_LoadBundleTable();
        while (routine.MoveNext())
            Rest();
    }

    [Fact]
    public void Every_table_of_the_content_loads_and_the_language_changes()
    {
        GExcelTableMgr.LoadResourceTable();
        GExcelTableMgr.LoadResourceLocaleTable();
        SettingUIOptions._setLanguage = (int)eLanguage.en;
        GExcelTableMgr.LoadResourceLocaleTable();
        Assert.Equal("Slayer", GetLanguageText("Class_Slayer"));
        Load();
        Assert.Empty(GExcelTableMgr.Failures);
        Assert.Equal(1, GExcelTableMgr._Progress);
        Assert.Equal(60, GExcelTableMgr.ClassBasicResource.RowCount);
        // Assert.Same compares references, so a second complete load has to keep the array of the
        // first and not build an equal one.
        var rows = GExcelTableMgr.ItemTable.arrayData;
        Load();
        Assert.Same(rows, GExcelTableMgr.ItemTable.arrayData);

        SettingUIOptions._setLanguage = (int)eLanguage.ko;
        GExcelTableMgr.LoadBundleLocaleTable();
        Assert.Equal("슬레이어", GetLanguageText("Class_Slayer"));
        Assert.DoesNotContain(Lines.Errors, line => line.Contains("Load Table Fail", StringComparison.Ordinal));
    }

    [Fact]
    public void An_interrupted_load_starts_again()
    {
        GExcelTableMgr.LoadResourceTable();
        GExcelTableMgr.LoadResourceLocaleTable();
        // One step starts a load whose enumerator is then dropped. Load creates a new one, which
        // must still reach progress 1 and not stay blocked by the unfinished run.
        GExcelTableMgr.Co_LoadBundleTable().MoveNext();
        Load();
        Assert.Equal(1, GExcelTableMgr._Progress);
        Assert.Equal(60, GExcelTableMgr.ClassBasicResource.RowCount);
    }

    [Fact]
    public void Damaged_downloaded_tables_are_replaced_by_the_built_in_ones()
    {
        Directory.CreateDirectory(Resources.DownloadFolder);
        File.WriteAllText(Path.Combine(Resources.DownloadFolder, "datatable"), "broken");
        Globals.CreateTime = "2026-01-01 00:00:00";
        // The stored update time is later than Globals.CreateTime, which makes the downloaded file
        // the newer one. Its content is no bundle, yet both tables must have entries.
        Preferences.Set(GExcelTableMgr.KeyUpdateDataTable, "2026-02-01 00:00:00");
        GExcelTableMgr.LoadResourceTable();
        GExcelTableMgr.LoadResourceLocaleTable();
        Assert.NotEmpty(GExcelTableMgr.LanguageListTable.arrayData);
        Assert.NotEmpty(GExcelTableMgr.LocaleTable.dicData);
    }

    [Fact]
    public void A_damaged_list_of_banned_words_does_not_end_the_load()
    {
        SettingUIOptions._setLanguage = (int)eLanguage.en;
        var bundle = new BundleWriter();
        // Nine bytes stand in for the table of the selected language. The load has to carry on to
        // progress 1 and name the table in the error log.
        bundle.Add("bytes", "BanWordTable_en", [1, 2, 3, 4, 5, 6, 7, 8, 9]);
        bundle.Save(Path.Combine(Resources.DownloadFolder, "datatable"));
        Load();
        Assert.Equal(1, GExcelTableMgr._Progress);
        Assert.Contains(Lines.Errors, line => line.Contains("BanWordTable_en", StringComparison.Ordinal));
    }
}
