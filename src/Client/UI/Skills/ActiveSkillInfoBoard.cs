/*
 * Displays one selected skill from the game's tables together with the hero's own progress in it,
 * and asks the server to raise it. SetActiveSkillInfoBoard stores the selection in mSkillData, and
 * Refresh redraws everything from that field: texts, price, slots, then the group button. The
 * hero's level isn't cached: Mine and Next look it up at each use, so another Refresh is enough to
 * show a change. Mine, Next and ByBook read mSkillData unchecked, so a skill must have been
 * selected before they are used.
 */
namespace Vandor.Client;

/// <summary>Board for the selected skill: its effect at this and the next level, the price of the next level, and its slot on the battle
/// pad.</summary>
public sealed partial class ActiveSkillInfoBoard : Component
{
    const string LevelUpEffect = "UI_Skill_SkillLevelUP01";

    public Sprite spr_skill,
        spr_attribute,
        spr_cost_1,
        spr_cost_2;
    public Label txt_name,
        txt_attribute,
        txt_now,
        txt_now_cost,
        txt_next,
        txt_next_cost,
        txt_required,
        txt_cost_1,
        txt_cost_2,
        txt_train,
        txt_register;
    public Button btn_train,
        btn_register;

    TData_Skill mSkillData;
    /// <summary>
    /// Loaded at the first level-up and then replayed. While it is null, the next level-up tries to
    /// load it again.
    /// </summary>
    SceneObject mSkillLevelupEffect;

    /// <summary>
    /// Null means that the hero hasn't learned the skill; the methods below rely on that to choose
    /// texts, prices and buttons.
    /// </summary>
    SkillInfo Mine => ConstSkill.GetSkillInfo(mSkillData.SkillID);

    protected override void OnEnabled() => SetRegistrationBtn(false);

    /// <summary>Shows another skill, and cancels the choice of a slot for the previous one.</summary>
    public void SetActiveSkillInfoBoard(TData_Skill skillData)
    {
        // Null leaves the previous skill on the board rather than clearing it.
        if (skillData == null)
            return;
        mSkillData = skillData;
        GUtil.SetUISpriteAtlasSpr(spr_skill, skillData.IconAtlas, skillData.IconSprite);
        SetRegistrationBtn(false);
        Refresh();
    }

    public void Refresh()
    {
        if (mSkillData == null)
            return;
        ShowText();
        ShowCost();
        ShowSlots();
        ShowGroupButton();
    }

    // ---- Description

    void ShowText()
    {
        // A skill without a row in SkillActiveTable gives a null active, which blanks the
        // attribute and both cost texts below.
        var (mine, active) = (Mine, GExcelTableMgr.SkillActiveTable.TryGetData(mSkillData.SkillID));
        // An unlearned skill counts as level 0, so the text for the next level describes level 1.
        var (level, name) = (mine?._skillLevel ?? 0, GetLanguageText(mSkillData.Name));
        var mastered = level >= mSkillData.MaxSkillLevel;
        txt_name.Text =
            mine == null
                ? $"{name}  [ff6a7a]{GetLanguageText("UI_Skill_NotLearned")}[-]"
                : $"{name}  Lv.{level}/{mSkillData.MaxSkillLevel}";
        txt_attribute.Text = active == null ? "" : $"[ffc100]{ConstSkill.GetAttributeText(active)}[-]";
        spr_attribute.Owner.SetActive(active != null);
        if (active != null)
            spr_attribute.SpriteName = ConstSkill.GetAttributeSprite(active);
        txt_now.Text = mine == null ? GetLanguageText("UI_Skill_NotLearned_UseTip") : ConstSkill.GetSkillDesc(mSkillData, level);
        txt_next.Text = mastered ? GetLanguageText("SVR_ERROR_SKILL_MAXLEVEL") : ConstSkill.GetSkillDesc(mSkillData, level + 1);
        txt_now_cost.Text = mine == null ? "" : CostText(active, level);
        // A mastered skill has no next level, so its current cost is repeated. With a maximum of
        // 10, both level 9 and level 10 show the cost of level 10.
        txt_next_cost.Text = CostText(active, mastered ? level : level + 1);
        // A learned skill takes the requirement from the row of its next level, an unlearned one
        // from the level at which the hero's class learns it. A missing row gives 0, which hides
        // the text.
        var required =
            mine != null
                ? Next?.RequireLevel ?? 0
                : GExcelTableMgr.ClassSkillTable.TryGetData(GetCurrentPlayerClassId_Int(), mSkillData.SkillID)?.LearnSkillLevel ?? 0;
        txt_required.Text = required == 0 ? "" : $"Lv.{required} {GetLanguageText("UI_CommonText_Need")}";
        txt_required.Color = GetCurrentLevel() >= required ? COLOR_WHITE : COLOR_LIGHTRED;
    }

    /// <summary>
    /// Returns an empty string if the skill or this level has no row. Ultimates are priced in rage
    /// and show no cooldown; other skills show MP and, on a second line, the reuse time.
    /// </summary>
    string CostText(TData_SkillActive active, int level)
    {
        if (active == null || GExcelTableMgr.SkillLevelTable.TryGetData(mSkillData.SkillID, level) is not { } row)
            return "";
        var ultimate = ConstSkill.IsUltimate(mSkillData.SkillID);
        var cost =
            $"{GetLanguageText(ultimate ? "ResourceType_Rage" : "ResourceType_MP")} : {row.ResourceCost} {GetLanguageText("UI_CommonText_Consume")}";
        // The invariant culture keeps a point in a fractional cooldown, so 1.5 doesn't become 1,5
        // on some systems.
        return ultimate
            ? cost
            : string.Create(
                System.Globalization.CultureInfo.InvariantCulture,
                $"{cost}\n{GetLanguageText("UI_CommonText_Reuse")} : {active.CooldownTime}{GetLanguageText("UI_CommonText_Sec")}"
            );
    }

    // ---- Price of the next level

    TData_SkillLevel Next => Mine is { } mine ? GExcelTableMgr.SkillLevelTable.TryGetData(mSkillData.SkillID, mine._skillLevel + 1) : null;

    /// <summary>
    /// Chooses between two ways to pay: a single skill book, or the items in the row of the next
    /// level. Price, click and refusal text all depend on it.
    /// </summary>
    bool ByBook => mSkillData.IsSkillBookRequired != 0;

    void ShowCost()
    {
        var (mine, next) = (Mine, Next);
        // A next level can be bought only for a learned skill. A row above MaxSkillLevel doesn't
        // count, hence the separate check against the maximum.
        var open = mine != null && next != null && mine._skillLevel < mSkillData.MaxSkillLevel;
        var book = ByBook ? BadgeRules.BookOf(mSkillData.SkillID) : 0;
        // A book always costs 1, whatever the level row says. If no level can be bought, the cost
        // is 0, which makes ShowPrice hide icon and amount.
        ShowPrice(
            spr_cost_1,
            txt_cost_1,
            open
                ? ByBook
                    ? book
                    : next.ItemID_1
                : 0,
            open
                ? ByBook
                    ? 1
                    : next.Cost_1
                : 0
        );
        // A book replaces both items, so the second price gets item 0 and relies on ItemTable
        // having no row for it.
        ShowPrice(spr_cost_2, txt_cost_2, open && !ByBook ? next.ItemID_2 : 0, next?.Cost_2 ?? 0);
        txt_train.Text =
            mine != null && !open ? GetLanguageText("UI_CommonText_MaxLevel")
            : ByBook ? GetLanguageText("StatusEffectStackType_LevelUp")
            : GetLanguageText("UI_CommonText_LevelUp");
        var canTrain = open && BadgeRules.IsSkillLevelUp(mine, mSkillData);
        GUtil.SetGoldButton(btn_train, canTrain);
        // The first reason that applies is shown, so a missing level is reported before missing
        // items. With a book, Unpaid isn't asked, and the general text about materials is used.
        WhyNot.Set(
            btn_train,
            canTrain ? null
                : mine == null ? GetLanguageText("UI_Skill_NotLearned_UseTip")
                : !open ? GetLanguageText("UI_CommonText_MaxLevel")
                : next.RequireLevel > GetCurrentLevel() ? StringFormatKey("UI_Item_Level", next.RequireLevel)
                : (ByBook ? null : Reasons.Unpaid(next.ItemID_1, next.Cost_1) ?? Reasons.Unpaid(next.ItemID_2, next.Cost_2))
                    ?? GetLanguageText("UI_Smithy_NoMaterials")
        );

        // Only a slot above SKILL_SLOT_1 turns the label into "unregister". A skill in
        // SKILL_SLOT_1 keeps the "register" label, but its button refuses with the UI_Skill_Attack
        // text.
        var slot = mine == null ? 0 : ConstSkill.GetSkillSlot(mSkillData.SkillID, ConstSkill.GetCurrentSkillGroupNo());
        GUtil.SetUIButtonLabel(
            txt_register,
            GetLanguageText(slot > ConstSkill.SKILL_SLOT_1 ? "UI_CommonText_UnRegister" : "UI_CommonText_Register")
        );
        WhyNot.Set(
            btn_register,
            mine != null && slot != ConstSkill.SKILL_SLOT_1,
            mine == null ? "UI_Skill_NotLearned_UseTip" : "UI_Skill_Attack"
        );
    }

    /// <summary>Shows one cost of the next level, in red if my hero has too little.</summary>
    void ShowPrice(Sprite icon, Label amount, int itemId, int cost)
    {
        // A cost of 0 or an unknown item gives null, and the price is then hidden as a whole.
        var row = cost > 0 ? GExcelTableMgr.ItemTable.TryGetData(itemId) : null;
        icon.Owner.SetActive(row != null);
        amount.Owner.SetActive(row != null);
        if (row == null)
            return;
        GUtil.SetUISpriteAtlasSpr(icon, row.IconAtlas, row.IconSprite);
        // Under the pointer, a button shows its own sprite again.
        if (icon.Get<Button>().Is(out var button))
            button.NormalSprite = row.IconSprite;
        HoverTip.Set(icon.Owner, () => $"{ConstItem.GetItemColorName(row)}\n{PopupTooltip.DescriptionOf(row, null)}");
        var held = ConstItem.GetItemAmount(itemId, true, true, true, 0);
        // Books show held and needed, such as 3/1. Other items show only the price, so the colour
        // alone tells whether the hero has enough.
        amount.Text = ByBook ? $"{held}/{cost}" : GUtilCore.NumberToCommaText(cost);
        amount.Color = held >= cost ? COLOR_WHITE : COLOR_LIGHTRED;
    }

    /// <summary>
    /// Items are paid with one request that carries just the skill id. Books first open a popup for
    /// the quantity, and nothing is sent from here.
    /// </summary>
    [Callable]
    public void OnClick_SkillUp()
    {
        if (ByBook)
            ReadBooks();
        else
        {
            GamePacket.instance.SendReq_SkillUp(mSkillData.SkillID);
            Unanswered.ShowWait();
        }
    }

    /// <summary>Asks how many skill books to use, at most as many as my hero's level allows.</summary>
    void ReadBooks()
    {
        // Does nothing if the skill isn't learned or the hero holds no such book.
        if (Mine is not { } mine || ConstItem.GetItemInfoByItemId(BadgeRules.BookOf(mSkillData.SkillID)) is not { } book)
            return;
        // Counts the levels above the current one that the hero's level permits. For a skill at
        // level 3 and a hero at 20, with levels 4, 5 and 6 requiring 15, 20 and 25, this gives 2;
        // with five books held, the popup then offers at most 2.
        var levels = GExcelTableMgr
            .SkillLevelTable.GetDataListById(mSkillData.SkillID)
            .Count(row => row.SkillLevel > mine._skillLevel && row.RequireLevel <= GetCurrentLevel());
        PopupUseSale.Ask(
            book.serial_number,
            GExcelTableMgr.ItemTable.GetData(book.item_id),
            PopupUseSale.eOkType.Use,
            Math.Min(ConstItem.GetItemAmount(book.item_id, true, true, true, 0), levels)
        );
    }

    /// <summary>
    /// Responds only if the skill is paid with a book that has an id above 0. The tooltip is placed
    /// at spr_cost_1, because ShowCost puts the book there.
    /// </summary>
    [Callable]
    public void OnClick_SkillUpMaterial()
    {
        if (ByBook && BadgeRules.BookOf(mSkillData.SkillID) is > 0 and var book)
            PopupTooltip.ShowFor(book, spr_cost_1);
    }

    public void SetActiveSkillLevelUpEffect()
    {
        // The next level has another price, so ignore the second click of a double click.
        btn_train.Get<TouchArea>().ShowAnew();
        if (mSkillLevelupEffect == null)
            mSkillLevelupEffect = SkillSlotButton.LoadEffect(LevelUpEffect, spr_skill.Owner);
        Replay(mSkillLevelupEffect);
    }

    /// <summary>
    /// Switching the effect off first makes one that is still active start again; switching on an
    /// active object would change nothing.
    /// </summary>
    static void Replay(SceneObject effect)
    {
        if (effect == null)
            return;
        effect.SetActive(false);
        effect.SetActive(true);
    }
}
