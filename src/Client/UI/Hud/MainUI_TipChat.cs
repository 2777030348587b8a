namespace Vandor.Client;

/// <summary>Component that writes gameplay tips to the chat at intervals. Every tip appears once before any is repeated.</summary>
public sealed class MainUI_TipChat : Component
{
    const int GameplayTip = 1;

    /// <summary>Tips still to come in this round, and the time of the next one. Both are static, so that they outlive the main
    /// screen.</summary>
    static readonly List<int> _left = [];
    static double _nextAt;

    readonly List<string> mTipStringList = [];

    static void ForgetHero()
    {
        _left.Clear();
        _nextAt = 0;
    }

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
        while (true)
        {
            // Nobody would see a tip while a zone is loading.
            while (Clock.Time < _nextAt || !Globals.isEnteredZone)
                yield return null;
            if (_left.Count == 0)
                _left.AddRange(Enumerable.Range(0, mTipStringList.Count));
            var drawn = Dice.Range(0, _left.Count);
            ConstSocial.AddSystemChat(
                $"[ffda20]Tip.[-]  [ffffff]{KeyboardShortCutManager.instance.NameKeys(mTipStringList[_left[drawn]])}[-]",
                true
            );
            _left.RemoveAt(drawn);
            _nextAt = Clock.Time + minutes * 60;
        }
    }
}
