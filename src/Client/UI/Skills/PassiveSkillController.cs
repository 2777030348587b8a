/*
 * Lists the passive skills, each in a row with its own button to raise it. PassiveSkillController
 * gets the skills from ActiveSkillController and gives each to a PassiveSkillScrollItem, which
 * draws itself from the game's tables and the hero's SkillInfo. A click sends the row's skill id
 * to the server and changes nothing on the row. To play the level-up effect, the controller looks
 * for the row with the given id.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>List of passive skills with their effects and the price of the next level.</summary>
public sealed class PassiveSkillController : Component
{
    /// <summary>
    /// Has to match the number that SkillUIWnd compares with a skill's type to find the right page.
    /// </summary>
    const int Passive = 2;

    public Grid mGrid;

    protected override void OnEnabled() => Refresh();

    public void Refresh() =>
        GUtil.FillRows(
            mGrid.Owner,
            [.. ActiveSkillController.SkillsOf(Passive)],
            (row, skill) => row.Get<PassiveSkillScrollItem>().Show(skill)
        );

    public void SetActiveSkillUpGradeEffect(int skillId)
    {
        // If no row shows this skill, nothing plays.
        foreach (var row in mGrid.GetAllInChildren<PassiveSkillScrollItem>())
            if (row._skillId == skillId)
                row.SetActiveSkillUpGradeEffect();
    }
}

/// <summary>List row for a passive skill.</summary>
public sealed class PassiveSkillScrollItem : Component
{
    const string LevelUpEffect = "UI_Skill_SkillLevelUP01";
    const float AbovePrice = 12;
    static readonly Color Unlearnt = new(0.5f, 0.5f, 0.5f);

    public Sprite icon,
        spr_price;
    public Label txt_name,
        txt_desc,
        txt_effect,
        txt_level,
        txt_price,
        txt_train;
    public Button btn_train;
    public SceneObject spr_lock;
    public UIBadge spr_badge;

    SceneObject mGoSkillUpGradeEffect;

    /// <summary>
    /// Set by Show, which must run first: both the request to the server and the controller's
    /// search for a row use this id.
    /// </summary>
    public int _skillId { get; private set; }

    public void Show(TData_Skill skill)
    {
        _skillId = skill.SkillID;
        var mine = ConstSkill.GetSkillInfo(skill.SkillID);
        GUtil.SetUISpriteAtlasSpr(icon, skill.IconAtlas, skill.IconSprite);
        icon.Color = mine == null ? Unlearnt : Color.White;
        var name = GetLanguageText(skill.Name);
        txt_name.Text = mine == null ? name : $"{name} Lv.{mine._skillLevel}";
        txt_name.Color = mine == null ? COLOR_LIGHTGRAY : COLOR_WHITE;
        // An unlearned skill previews its value at level 1.
        txt_desc.Text = StatText(skill.SkillID, mine?._skillLevel ?? 1);
        txt_effect.Text = GetLanguageText(skill.Descriptions);
        ShowButton(skill, mine);
        spr_badge.ShowBadge(BadgeRules.IsSkillLevelUp(mine, skill));
    }

    /// <summary>
    /// Returns an empty string if the skill has no stat row at this level or the stat itself is
    /// unknown.
    /// </summary>
    static string StatText(int skillId, int level)
    {
        if (
            GExcelTableMgr.SkillPassiveStatTable.GetData(skillId, level) is not { } row
            || GExcelTableMgr.CharacterStatTypeTable.GetData(row.StatType) is not { } stat
        )
            return "";
        // Rates are stored as fractions, so 0.125 is shown as 12.5%. Rounding to three decimals
        // removes the noise of float multiplication; other stats are shown as stored.
        var value =
            stat.isRateStat != 0
                ? MathF.Round(row.StatValue * 100, 3).ToString(CultureInfo.InvariantCulture) + "%"
                : row.StatValue.ToString(CultureInfo.InvariantCulture);
        return $"{GetLanguageText(stat.Name)} [01c8ff]+{value}";
    }

    void ShowButton(TData_Skill skill, SkillInfo mine)
    {
        var mastered = mine != null && mine._skillLevel >= skill.MaxSkillLevel;
        var next = mine == null || mastered ? null : GExcelTableMgr.SkillLevelTable.GetData(skill.SkillID, mine._skillLevel + 1);
        // An unlearned skill needs the level at which the class learns it, a learned one the level
        // in its next row. A mastered skill has no next row, so it needs 0 and is never closed
        // below.
        var required =
            mine == null
                ? GExcelTableMgr.ClassSkillTable.TryGetData(GetCurrentPlayerClassId_Int(), skill.SkillID)?.LearnSkillLevel ?? 0
                : next?.RequireLevel ?? 0;
        // Closed swaps the button for the required level, while the lock marks only unlearned
        // skills. A hero at level 20 whose learned skill next requires 25 sees "Lv.25" without a
        // lock.
        var closed = mine == null || required > GetCurrentLevel();
        spr_lock.SetActive(mine == null);
        txt_level.Owner.SetActive(closed);
        txt_level.Text = $"Lv.{required}";
        btn_train.Owner.SetActive(!closed);
        GUtil.SetUIButtonLabel(txt_train, GetLanguageText(mastered ? "UI_CommonText_MaxLevel" : "UI_CommonText_LevelUp"));
        // The label moves up to leave room for the price; a mastered skill has no price, so its
        // label stays in the centre.
        txt_train.Transform.LocalPosition = new(0, mastered ? 0 : AbovePrice, 0);
        spr_price.Owner.SetActive(next != null);
        txt_price.Owner.SetActive(next != null);
        GUtil.SetUICurrencyIcon(spr_price, next?.ItemID_1 ?? 0);
        txt_price.Text = GUtilCore.NumberToCommaText(next?.Cost_1 ?? 0);
        // An unlearned skill also has no next row, but its button is hidden above, so the text
        // about the maximum level is seen only on mastered skills.
        WhyNot.Set(btn_train, next == null ? GetLanguageText("UI_CommonText_MaxLevel") : Reasons.Unpaid(next.ItemID_1, next.Cost_1));
    }

    [Callable]
    public void OnClick_SkillUp()
    {
        GamePacket.instance.SendReq_SkillUp(_skillId);
        Unanswered.ShowWait();
    }

    public void SetActiveSkillUpGradeEffect()
    {
        // The next level has another price, so ignore the second click of a double click.
        btn_train.Get<TouchArea>().ShowAnew();
        if (mGoSkillUpGradeEffect == null)
            mGoSkillUpGradeEffect = SkillSlotButton.LoadEffect(LevelUpEffect, icon.Owner);
        // Without a loaded effect there is nothing to play; the next call tries to load it again.
        if (mGoSkillUpGradeEffect == null)
            return;
        mGoSkillUpGradeEffect.SetActive(false);
        mGoSkillUpGradeEffect.SetActive(true);
    }
}
