namespace Vandor.Client;

/// <summary>Analytics service that receives events. By default there is none.</summary>
public interface IAnalyticsService
{
    void LogEvent(string name, params (string Name, object Value)[] parameters);
    void SetUserProperty(string name, string value);
}

/// <summary>Hub for analytics events. No events are raised before Event_ApplicationInit, or on a test server.</summary>
public sealed partial class AnalysisMgr
{
    static AnalysisMgr mInstance = new();

    static void ResetStatics() => (mInstance, _IsTest) = (new(), true);

    public static AnalysisMgr instance => mInstance;

    bool bIsInit;

    public static bool _IsTest { get; set; } = true;

    static AnalysisMgr Live => mInstance.bIsInit && !_IsTest ? mInstance : null;

    /// <summary>Called once, after the listeners have subscribed.</summary>
    public static void Event_ApplicationInit()
    {
        if (mInstance.bIsInit)
            return;
        _IsTest = false;
        mInstance.OnAppicationInit?.Invoke();
        mInstance.bIsInit = true;
    }
}

/// <summary>Listener that reports purchases and level-ups to the analytics service.</summary>
public sealed class FBAnalytics
{
    /// <summary>Service that receives the events; null by default.</summary>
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
