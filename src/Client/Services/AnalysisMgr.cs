namespace Vandor.Client;

/// <summary>Where counted events end up. Here that is nobody; a real service can be put in its place.</summary>
public interface IAnalyticsService
{
    void LogEvent(string name, params (string Name, object Value)[] parameters);
    void SetUserProperty(string name, string value);
}

/// <summary>What happens in the game, told to whoever counts it. Nothing is told before the hub is ready, nor from a test server.</summary>
public sealed partial class AnalysisMgr
{
    static AnalysisMgr mInstance = new();

    static void ResetStatics() => (mInstance, _IsTest) = (new(), true);

    public static AnalysisMgr instance => mInstance;

    bool bIsInit;

    public static bool _IsTest { get; set; } = true;

    static AnalysisMgr Live => mInstance.bIsInit && !_IsTest ? mInstance : null;

    /// <summary>Once, after those who listen have said so.</summary>
    public static void Event_ApplicationInit()
    {
        if (mInstance.bIsInit)
            return;
        _IsTest = false;
        mInstance.OnAppicationInit?.Invoke();
        mInstance.bIsInit = true;
    }
}

/// <summary>The one who listens: purchases with the game's money, and levels.</summary>
public sealed class FBAnalytics
{
    /// <summary>Who hears of the game's events; nobody on this machine.</summary>
    public static IAnalyticsService Service { get; set; }

    static void ResetStatics() => Service = null;

    public void SetAnalysisEventHandler(AnalysisMgr hub)
    {
        hub.OnBuyGoodsResult += OnBuyGoodsResult;
        hub.OnUserLevelUp += OnUserLevelUp;
        Service?.SetUserProperty("market", "google");
    }

    void OnBuyGoodsResult(BUY_GOODS_RESULT resultData)
    {
        if (GExcelTableMgr.GoodsTable.TryGetData(resultData.goods_id) is { } row)
            Service?.LogEvent(
                "spend_virtual_currency",
                ("item_name", row.Name),
                ("value", (int)row.Price),
                ("virtual_currency_name", ((eCurrencyType)row.CurrencyType).ToString())
            );
    }

    void OnUserLevelUp(int level) =>
        Service?.LogEvent(
            "level_up",
            ("level", level),
            ("character", ((ePlayerClassId)GetCurrentPlayerClassId_Int()).ToString().ToLowerInvariant())
        );
}
