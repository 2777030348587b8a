namespace Vandor.Client;

/// <summary>Says something useful in the chat now and then; each tip once before any comes again.</summary>
public sealed class MainUI_TipChat : Component
{
    const int GameplayTip = 1;

    readonly List<string> mTipStringList = [];

    public bool _isInitialized { get; private set; }

    public void Initialize()
    {
        if (!_isInitialized)
            RebuildTipString();
    }

    public void RebuildTipString()
    {
        _isInitialized = true;
        mTipStringList.Refill([
            .. GExcelTableMgr.TooltipTypeTable.arrayData.Where(row => row.TipType == GameplayTip).Select(row => GetLanguageText(row.Key)),
        ]);
    }

    protected override void OnEnabled()
    {
        StopAllRoutines();
        Initialize();
        StartRoutine(ChatRoutine());
    }

    protected override void OnDisabled() => StopAllRoutines();

    IEnumerator ChatRoutine()
    {
        var minutes = ConstDataMgr.GetDesignerConfigValue("ChattingTipOutputInterval", 0f);
        if (minutes <= 0 || mTipStringList.Count == 0)
            yield break;
        for (var left = new List<string>(); ; )
        {
            if (left.Count == 0)
                left.AddRange(mTipStringList);
            var drawn = Dice.Range(0, left.Count);
            ConstSocial.AddSystemChat($"[ffda20]Tip.[-]  [ffffff]{left[drawn]}[-]", true);
            left.RemoveAt(drawn);
            yield return Wait.Seconds(minutes * 60);
        }
    }
}
