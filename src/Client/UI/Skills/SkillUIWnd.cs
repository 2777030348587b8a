namespace Vandor.Client;

/// <summary>What my class can learn: one page for skills that one casts, one for those that work by themselves.</summary>
public sealed class SkillUIWnd : BaseUIWndSingletonDestroyOnLoad<SkillUIWnd>
{
    const int Active = 1,
        Passive = 2;

    public TabRow tabs;
    public ActiveSkillController active;
    public PassiveSkillController passive;

    public int _tabType { get; private set; } = Active;

    /// <summary>The skill that the list chooses when the window shows next; 0 for none.</summary>
    public int _selectSkillID { get; set; }

    protected override void AwakeSelf() => tabs.Chose = tab => ShowTab(tab + 1);

    protected override void OnEnabled()
    {
        tabs.Choose(_tabType - 1);
        if (Globals.isLockPacket)
            TrackingMgr.instance.ShowNoticePopup("notice_skill");
    }

    protected override void OnDisabled() => _selectSkillID = 0;

    void ShowTab(int tab)
    {
        _tabType = tab;
        WndRefresh();
    }

    public override void WndRefresh()
    {
        if (active.Owner.ActiveInHierarchy)
            active.Refresh();
        else if (passive.Owner.ActiveInHierarchy)
            passive.Refresh();
        BadgeUIMgr2.instance.UpdateSkill();
    }

    /// <summary>Opens next on the skill that a book is about.</summary>
    public void SetTabBtnLabel(int tabType, int itemId)
    {
        _tabType = tabType;
        if (tabType == Active && GExcelTableMgr.ItemSkillBookTable.TryGetData(itemId) is { } book)
            _selectSkillID = book.SkillID;
    }

    /// <summary>Lights up what has just been trained, if its page shows.</summary>
    public void SetActiveSkillEffect(int skillType, int skillId)
    {
        if (skillType == Passive && passive.Owner.ActiveInHierarchy)
            passive.SetActiveSkillUpGradeEffect(skillId);
        else if (skillType == Active && active.Owner.ActiveInHierarchy)
            active._activeSkillInfoBoard.SetActiveSkillLevelUpEffect();
    }
}
