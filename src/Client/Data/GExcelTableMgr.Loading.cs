using System.Globalization;

namespace Vandor.Client;

// A few tables come with the program, so that texts and server names stand before any download; the rest come with the data bundle.
public sealed partial class GExcelTableMgr
{
    public const string KeyUpdateDataTable = "KeyUpdateDataTable";
    public const string DataBundle = "datatable";
    const double FrameBudget = 0.008;

    static bool mIsResouceTableLoaded,
        mIsBundleTableLoaded,
        mBundleIsNew;

    /// <summary>The player chose another language since the last full load.</summary>
    public static bool _IsChangedLanguage { get; set; }

    /// <summary>How much of the full load is done, 0 to 1.</summary>
    public static float _Progress { get; private set; }

    /// <summary>What the last full load could not read.</summary>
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

    /// <summary>Finds out whether the data bundle was downloaded after the program was built; once it was, that stays true.</summary>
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

    /// <summary>The title's texts again, after the player chose another language. Those of the world come with the next full load.</summary>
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

    // A damaged download must not keep the game from starting: the built-in copy serves then.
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

    /// <summary>The full load: other threads read ahead, each frame takes what is ready.</summary>
    public static IEnumerator<Wait> Co_LoadBundleTable()
    {
        if (mIsBundleTableLoaded && !_IsChangedLanguage)
            yield break;
        // Half of them may be of another language if somebody leaves now.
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

    /// <summary>Everything in one call, where no frame waits.</summary>
    public static void LoadAllDataTableImmediately()
    {
        var load = new TableLoad(Tables.GetTableList(), Files, bundle: true);
        load.Finish();
        EndLoad(load);
    }

    // Whoever leaves in the midst of the load finds it undone.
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

    /// <summary>Adds the words that are banned in the current language only.</summary>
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
            // Fewer words are banned then, but the game starts.
            GLog.LogError($"(!) ============== Load Table Fail !! ({asset}) : {error.Message})");
            return false;
        }
    }

    /// <summary>Empties what the full load fills, before it runs again. Texts stay: someone reads them meanwhile.</summary>
    public static void Clear()
    {
        foreach (var table in Tables.GetTableList())
            if (!table.Name.StartsWith("Locale", StringComparison.Ordinal) && table.Name is not ("LanguageList" or "MissionPurchase"))
                table.Clear();
        mIsBundleTableLoaded = false;
    }
}
