namespace Vandor.Client;

/// <summary>Window with the skills of my hero's class: one page for active skills, one for passive skills.</summary>
public sealed class SkillUIWnd : BaseUIWndSingletonDestroyOnLoad<SkillUIWnd>
{
    const int Active = 1,
        Passive = 2;

    public TabRow tabs;
    public ActiveSkillController active;
    public PassiveSkillController passive;

    public int _tabType { get; private set; } = Active;

    /// <summary>Skill to select when the window opens; 0 for none.</summary>
    public int _selectSkillID { get; set; }

    protected override void AwakeSelf() => tabs.Chose = tab => ShowTab(tab + 1);

    protected override void OnEnabled()
    {
        // The lesson about skills trains an active one, whatever the player looked at last.
        if (PopupTutorial2.IsTutorial())
            _tabType = Active;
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

    /// <summary>Sets the page that opens next and, for a skill book, the skill to select on it.</summary>
    public void SetTabBtnLabel(int tabType, int itemId)
    {
        _tabType = tabType;
        if (tabType == Active && GExcelTableMgr.ItemSkillBookTable.TryGetData(itemId) is { } book)
            _selectSkillID = book.SkillID;
    }

    /// <summary>Plays the level-up effect of a skill if its page is open.</summary>
    public void SetActiveSkillEffect(int skillType, int skillId)
    {
        if (skillType == Passive && passive.Owner.ActiveInHierarchy)
            passive.SetActiveSkillUpGradeEffect(skillId);
        else if (skillType == Active && active.Owner.ActiveInHierarchy)
            active._activeSkillInfoBoard.SetActiveSkillLevelUpEffect();
    }
}
