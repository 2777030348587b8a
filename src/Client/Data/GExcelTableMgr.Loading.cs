using System.Globalization;

namespace Vandor.Client;

// Loading of the tables. A few are built into the program, so that texts and server names are available before any download. The others are
// in the data bundle.
public sealed partial class GExcelTableMgr
{
    public const string KeyUpdateDataTable = "KeyUpdateDataTable";
    public const string DataBundle = "datatable";
    const double FrameBudget = 0.008;

    static bool mIsResouceTableLoaded,
        mIsBundleTableLoaded,
        mBundleIsNew;

    /// <summary>Whether the player has chosen another language since the last full load.</summary>
    public static bool _IsChangedLanguage { get; set; }

    /// <summary>Progress of the full load, from 0 to 1.</summary>
    public static float _Progress { get; private set; }

    /// <summary>Errors of the last full load.</summary>
    public static IReadOnlyList<string> Failures { get; private set; } = [];

    static void ResetStatics()
    {
        Tables = new();
        mIsResouceTableLoaded = mIsBundleTableLoaded = mBundleIsNew = _IsChangedLanguage = false;
        _Progress = 0;
        Failures = [];
    }

    static TableFiles Files =>
        new(
            static (asset, bundle) =>
                bundle ? Resources.Open(DataBundle)?.Read("bytes", asset) : Resources.Load<byte[]>("DataTable/" + asset),
            Globals.GetCurrentLanguage().ToString()
        );

    /// <summary>Checks whether the data bundle was downloaded after the program was built. Once true, the result stays true.</summary>
    public static void CheckUpdateTable()
    {
        if (mBundleIsNew)
            return;
        const string form = "yyyy-MM-dd HH:mm:ss";
        mBundleIsNew =
            DateTime.TryParseExact(
                Preferences.GetText(KeyUpdateDataTable),
                form,
                CultureInfo.InvariantCulture,
                DateTimeStyles.None,
                out var downloaded
            )
            && DateTime.TryParseExact(Globals.CreateTime, form, CultureInfo.InvariantCulture, DateTimeStyles.None, out var built)
            && downloaded > built;
    }

    public static void LoadResourceTable()
    {
        if (mIsResouceTableLoaded)
            return;
        mIsResouceTableLoaded = true;
        foreach (var table in new TableData[] { LocalInfoTable, ServerListTable, ServerGroupTable, ClassTable, ErrorCode, SettingTable })
            Load(table, false);
        LoadResourceLanguageListTable();
    }

    public static void LoadResourceLanguageListTable()
    {
        CheckUpdateTable();
        LoadNewest(LanguageListTable);
    }

    public static void LoadResourceLocaleTable()
    {
        CheckUpdateTable();
        LoadNewest(LocaleTable);
    }

    /// <summary>Reloads the texts of the title screen after the player has chosen another language. All other texts are reloaded by the
    /// next full load.</summary>
    public static void LoadBundleLocaleTable()
    {
        CheckUpdateTable();
        var texts = Tables.LocaleBundleTable;
        texts.Clear();
        LoadNewest(LanguageListTable);
        LoadNewest(texts);
        LocaleTable.Merge(texts.dicData.Values);
        LoadNewest(LocaleContentTable);
    }

    static void LoadNewest(TableData table)
    {
        if (!(mBundleIsNew && File.Exists(Path.Combine(Resources.DownloadFolder, DataBundle)) && Load(table, true)))
            Load(table, false);
    }

    // If the downloaded table is damaged, the built-in copy is used.
    static bool Load(TableData table, bool bundle)
    {
        try
        {
            return table.Load(Files, bundle);
        }
        catch (Exception error) when (error is InvalidDataException or IOException)
        {
            GLog.LogError($"(!) ============== Load Table Fail !! ({table.Asset}) : {error.Message})");
            return false;
        }
    }

    /// <summary>Loads all tables. Other threads read them ahead, and each frame takes those that are ready.</summary>
    public static IEnumerator<Wait> Co_LoadBundleTable()
    {
        if (mIsBundleTableLoaded && !_IsChangedLanguage)
            yield break;
        // Reset these first: if the load is interrupted, some tables may be in another language.
        (mIsBundleTableLoaded, _IsChangedLanguage, _Progress) = (false, false, 0);
        var load = new TableLoad(Tables.GetTableList(), Files, bundle: true);
        while (!load.Done)
        {
            var until = Clock.Real + FrameBudget;
            while (load.TakeNext() && Clock.Real < until) { }
            _Progress = load.Progress;
            if (!load.Done)
                yield return null;
        }
        EndLoad(load);
    }

    /// <summary>Loads all tables in a single call, for code that can't wait.</summary>
    public static void LoadAllDataTableImmediately()
    {
        var load = new TableLoad(Tables.GetTableList(), Files, bundle: true);
        load.Finish();
        EndLoad(load);
    }

    // Marks the load as complete. If it is interrupted before this, the next call loads everything again.
    static void EndLoad(TableLoad load)
    {
        mIsBundleTableLoaded = true;
        _Progress = 1;
        Failures = load.Failures;
        LocaleTable.Merge(Tables.LocaleBundleTable.dicData.Values);
        ErrorCode.Merge(Tables.ErrorCodeBundleTable.dicData.Values);
        Tables.ErrorCodeBundleTable.Clear();
        foreach (var row in BanWordTable.arrayData)
            row.Key = row.Key.ToLowerInvariant();
        LoadBanWordLanguage();
    }

    /// <summary>Adds the banned words of the current language.</summary>
    public static bool LoadBanWordLanguage()
    {
        var asset = $"BanWordTable_{Globals.GetCurrentLanguage()}";
        try
        {
            if (Resources.Open(DataBundle)?.Read("bytes", asset) is not { } file)
            {
                GLog.LogError("No Resources File : BanWordTable");
                return false;
            }
            foreach (var row in TableReader.Read<TData_BanWord>(file))
            {
                row.Key = row.Key.ToLowerInvariant();
                if (row.Key.Length > 0 && !BanWordTable.IsValidData(row.Key))
                    BanWordTable.RegistData(row.Key, row);
            }
            return true;
        }
        catch (Exception error) when (error is InvalidDataException or IOException)
        {
            // Start with fewer banned words.
            GLog.LogError($"(!) ============== Load Table Fail !! ({asset}) : {error.Message})");
            return false;
        }
    }

    /// <summary>Clears the tables before the next full load. Texts are kept, because they are still shown meanwhile.</summary>
    public static void Clear()
    {
        foreach (var table in Tables.GetTableList())
            if (!table.Name.StartsWith("Locale", StringComparison.Ordinal) && table.Name is not ("LanguageList" or "MissionPurchase"))
                table.Clear();
        mIsBundleTableLoaded = false;
    }
}
