/*
 * Builds and runs the foldable list of active skills and keeps one of them selected. The lines are
 * created once, when the page is first enabled, and kept in display order in mActiveSkillList,
 * where a header is a line whose _skillData is null. Clicks on a line come back to the controller,
 * which folds a category or selects a skill, updates every line and fills the info board. Another
 * page can ask for a skill through SkillUIWnd's _selectSkillID, which is handled after a short
 * delay and cleared when this page is hidden.
 */
namespace Vandor.Client;

/// <summary>List of active skills, grouped under headers that can be folded. The selected skill is shown on the board beside it.</summary>
public sealed class ActiveSkillController : Component
{
    const float BookWait = 0.3f;
    const int Active = 1;

    /// <summary>
    /// Sets the order of the groups. Only the categories listed here are given lines, so a skill of
    /// any other category does not appear.
    /// </summary>
    static readonly (eActiveSkillCategoryType Category, string Name)[] Categories =
    [
        (eActiveSkillCategoryType.Primary, "ActiveSkillCategoryType_Primary"),
        (eActiveSkillCategoryType.Secondary, "ActiveSkillCategoryType_Secondary"),
        (eActiveSkillCategoryType.Defensive, "ActiveSkillCategoryType_Defensive"),
        (eActiveSkillCategoryType.Trait, "ActiveSkillCategoryType_Special"),
        (eActiveSkillCategoryType.Ultimate, "ActiveSkillCategoryType_Ultimate"),
    ];

    public ScrollView scroll;
    public Table mTable;
    public SceneObject header,
        row;
    public ActiveSkillInfoBoard _activeSkillInfoBoard;

    /// <summary>
    /// Headers and skills together, in display order; the scroll position is worked out from a
    /// line's index here.
    /// </summary>
    readonly List<SkillScrollItem> mActiveSkillList = [];
    /// <summary>
    /// Survives hiding the page, so the same skill is selected when it is shown again.
    /// </summary>
    SkillScrollItem mSelectActiveSkill;

    static SkillUIWnd Window => SkillUIWnd.instance;

    /// <summary>Skills of my hero's class of one type (1 active, 2 passive), in the order of the class table.</summary>
    public static IEnumerable<TData_Skill> SkillsOf(int skillType) =>
        (GExcelTableMgr.ClassSkillTable.GetDataListById(GetCurrentPlayerClassId_Int()) ?? [])
            .Select(entry => GExcelTableMgr.SkillTable.GetData(entry.SkillID))
            .Where(skill => skill != null && skill.SkillType == skillType);

    void InitNewItem()
    {
        // A lookup returns an empty group for a missing key, so a category without skills still
        // gets its header. A skill without a row in the active skill table is filed under value 0.
        var skills = SkillsOf(Active)
            .ToLookup(skill =>
                (eActiveSkillCategoryType)(GExcelTableMgr.SkillActiveTable.TryGetData(skill.SkillID)?.ActiveSkillCategoryType ?? 0)
            );
        foreach (var (category, name) in Categories)
        {
            Add(header).SetSkillScrollItem(this, null, GetLanguageText(name), category);
            foreach (var skill in skills[category])
                Add(row).SetSkillScrollItem(this, skill, GetLanguageText(skill.Name), category);
        }
    }

    SkillScrollItem Add(SceneObject pattern)
    {
        var line = GUtilCore.NewPrefabGameObj(pattern, mTable.Owner, pattern.Name).Get<SkillScrollItem>();
        // Switched on explicitly, so the pattern itself may be inactive.
        line.Owner.SetActive(true);
        mActiveSkillList.Add(line);
        return line;
    }

    protected override void OnEnabled()
    {
        if (mActiveSkillList.Count == 0)
            InitNewItem();
        else
            // Skills may have been learned while this page was hidden and not refreshed.
            ShowLines();
        // A requested skill takes precedence over the earlier selection. The list is laid out now,
        // and the selection and scrolling follow after BookWait.
        if (Window != null && Window._selectSkillID != 0)
        {
            Reposition(true);
            Delay(Invoke_SkillBook, BookWait);
            return;
        }
        // Nothing was selected before, so the list starts at the top; later visits keep the scroll
        // position.
        if (mSelectActiveSkill == null)
            Reposition(true);
        // Falls back to the first line that is a skill, passing over headers. If the class has no
        // active skills, Find gives null, which SelectSkillScrollItem ignores.
        SelectSkillScrollItem(
            mSelectActiveSkill != null ? mSelectActiveSkill : mActiveSkillList.Find(line => line._skillData != null),
            dragAmount: false
        );
    }

    protected override void OnDisabled()
    {
        // Clears the request, otherwise the next visit would jump to the same skill again.
        if (Window != null)
            Window._selectSkillID = 0;
    }

    /// <summary>
    /// Reads the ID when the delay ends, not when it starts, so it uses whatever request is current
    /// by then.
    /// </summary>
    void Invoke_SkillBook() => SelectSkillId(Window._selectSkillID);

    public void Refresh()
    {
        _activeSkillInfoBoard.Refresh();
        ShowLines();
    }

    void ShowLines()
    {
        foreach (var line in mActiveSkillList)
            line.Refresh();
    }

    public void SelectSkillScrollItem(SkillScrollItem chosen, bool dragAmount)
    {
        if (chosen == null)
            return;
        mSelectActiveSkill = chosen;
        // Every line is told, so the old highlight goes out as the new one appears; headers ignore
        // the call.
        foreach (var line in mActiveSkillList)
            line.ShowSelect(line == chosen);
        _activeSkillInfoBoard.SetActiveSkillInfoBoard(chosen._skillData);
        if (dragAmount)
            scroll.SetDragAmount(0, (float)mActiveSkillList.IndexOf(chosen) / (mActiveSkillList.Count - 1));
    }

    public void SelectSkillId(int skillId)
    {
        // On a header the ID is null, which equals no number, so only skill lines can match.
        var line = mActiveSkillList.Find(entry => entry._skillData?.SkillID == skillId);
        if (line == null)
            return;
        // Unfolds the group first, because a folded line is inactive and could not be seen after
        // scrolling to it.
        Fold(line._activeSkillCategoryType, false);
        SelectSkillScrollItem(line, dragAmount: true);
    }

    /// <summary>Selects the skill in a slot of the battle pad.</summary>
    public void SelectSkillBtn(int slot) => SelectSkillId(ConstSkill.GetRegistedSkillId(slot, ConstSkill.GetCurrentSkillGroupNo()));

    public void Fold(eActiveSkillCategoryType category, bool folded)
    {
        // The header stays visible and only notes the state; the skills under it are switched on
        // or off. The table is then laid out again to close or open the gap, without moving the
        // scroll position.
        foreach (var line in mActiveSkillList)
            if (line._activeSkillCategoryType == category)
                if (line._skillData == null)
                    line.ShowFolded(folded);
                else
                    line.Owner.SetActive(!folded);
        Reposition(false);
    }

    void Reposition(bool bStart)
    {
        mTable.Reposition();
        if (bStart)
            scroll.ResetPosition();
    }
}

/// <summary>Row of the skill list: a header or a skill.</summary>
public sealed class SkillScrollItem : Component
{
    ActiveSkillController _list;
    /// <summary>
    /// The name without a level. Refresh adds the level to this each time, so repeated calls do not
    /// pile up suffixes.
    /// </summary>
    string mName;

    public TData_Skill _skillData { get; private set; }
    public eActiveSkillCategoryType _activeSkillCategoryType { get; private set; }
    public bool IsFolded { get; private set; }

    public void SetSkillScrollItem(ActiveSkillController list, TData_Skill skillData, string name, eActiveSkillCategoryType category)
    {
        (_list, _skillData, mName, _activeSkillCategoryType) = (list, skillData, name, category);
        if (skillData != null)
            GUtil.SetUISpriteAtlasSpr(Owner, "icon", skillData.IconAtlas, skillData.IconSprite);
        Refresh();
    }

    public void Refresh()
    {
        if (_skillData == null)
        {
            GUtil.SetUILabelText(Owner, "txt_name", mName);
            return;
        }
        // Null if the hero has not learned the skill; the line is then grey, faded and locked, and
        // shows no level.
        var mine = ConstSkill.GetSkillInfo(_skillData.SkillID);
        GUtil.SetUILabelText(Owner, "txt_name", mine == null ? mName : $"{mName}  Lv.{mine._skillLevel}");
        GUtilCore.GetChild<Label>(Owner, "txt_name").Color = mine == null ? COLOR_LIGHTGRAY : COLOR_WHITE;
        GUtilCore.GetChild<Sprite>(Owner, "icon").Alpha = mine == null ? 0.4f : 1;
        GUtilCore.SetActive(Owner, "lock", mine == null);
        // Tells whether the skill lies in a slot of the current group; other groups do not count.
        GUtilCore.SetActive(Owner, "laid", ConstSkill.GetSkillSlot(_skillData.SkillID, ConstSkill.GetCurrentSkillGroupNo()) > 0);
        GUtilCore.GetChild<UIBadge>(Owner, "spr_badge").ShowBadge(BadgeRules.IsSkillLevelUp(mine, _skillData));
    }

    public void ShowSelect(bool bSelect)
    {
        // A header uses the same button sprite to show its folding, so selection must leave it
        // alone.
        if (_skillData == null)
            return;
        Get<Button>().NormalSprite = bSelect ? "row_on" : "row";
        GUtilCore.SetActive(Owner, "chosen", bSelect);
    }

    public void ShowFolded(bool folded)
    {
        // Kept so that the next click on the header can reverse it.
        IsFolded = folded;
        Get<Button>().NormalSprite = folded ? "row" : "tab";
        GUtilCore.GetChild<Sprite>(Owner, "fold").FlipY = folded;
    }

    [Callable]
    public void OnClick()
    {
        // A header toggles its group. A skill is selected without scrolling, since the player has
        // just clicked it and can see it.
        if (_skillData == null)
            _list.Fold(_activeSkillCategoryType, !IsFolded);
        else
            _list.SelectSkillScrollItem(this, dragAmount: false);
    }
}
