/*
 * Lists the previewable skills of the player's class and shows one of them in detail, with its
 * training button and the key slots. `_chosen` ties the two halves together: clicking a row sets
 * it and calls `WndRefresh`, which refills the rows and ends in `ShowChosen`. The train and key
 * handlers send a request and change nothing here themselves, so a new level or key shows up at
 * the next refresh.
 */
namespace Vandor.Client;

/// <summary>What my class can learn; here skills are trained and laid under the keys.</summary>
public sealed class SkillUIWnd : BaseUIWnd
{
    public SceneObject list,
        slots,
        detail;
    public Label txt_name,
        txt_level,
        txt_desc,
        txt_facts,
        txt_train,
        txt_short;
    public Sprite spr_skill;
    public Button btn_train;

    const int Rage = 4;

    int _chosen;

    static FullCharInfo My => ConstUtil.GetMyCharInfo();

    protected override void OnEnabled() => WndRefresh();

    public override void WndRefresh()
    {
        // A closed window skips the work, since `OnEnabled` refreshes it on opening.
        if (!Owner.ActiveInHierarchy)
            return;
        var rows = GExcelTableMgr
            .ClassSkillTable.arrayData.Where(row => row.ClassID == My._classId && row.IsPreviewable == 1)
            .OrderBy(row => row.LearnSkillLevel)
            .ToList();
        // 0 stands for no choice yet. The sort above makes the first pick the skill with the
        // lowest learn level, and later refreshes keep the player's choice.
        if (_chosen == 0 && rows.Count > 0)
            _chosen = rows[0].SkillID;
        GUtil.FillRows(
            list,
            rows,
            (row, skill) =>
            {
                var data = GExcelTableMgr.SkillTable.TryGetData(skill.SkillID);
                var mine = ConstSkill.GetSkillInfo(skill.SkillID);
                GUtil.SetUISpriteAtlasSpr(row, "icon", data?.IconAtlas, data?.IconSprite);
                GUtilCore.GetChild<Sprite>(row, "icon").Color = mine == null ? new Color(0.4f, 0.4f, 0.45f) : Color.White;
                GUtil.SetUILabelText(row, "txt_name", ConstUtil.GetLanguageText(data?.Name ?? ""));
                GUtil.SetUILabelText(
                    row,
                    "txt_level",
                    mine == null
                        ? $"[ff9a8a]{ConstUtil.StringFormatKey("UI_Item_Level", skill.LearnSkillLevel)}[-]"
                        : ConstUtil.StringFormatKey("UI_Char_Level", mine._skillLevel)
                );
                row.Get<Button>().NormalSprite = skill.SkillID == _chosen ? "row_on" : "row";
                GUtil.SetUIButtonOnClickEvent(
                    row.Get<Button>(),
                    () =>
                    {
                        _chosen = skill.SkillID;
                        WndRefresh();
                    }
                );
            }
        );
        ShowChosen();
    }

    void ShowChosen()
    {
        var (data, active, mine) = (
            GExcelTableMgr.SkillTable.TryGetData(_chosen),
            GExcelTableMgr.SkillActiveTable.TryGetData(_chosen),
            ConstSkill.GetSkillInfo(_chosen)
        );
        detail.SetActive(data != null);
        if (data == null)
            return;
        GUtil.SetUISpriteAtlasSpr(spr_skill, data.IconAtlas, data.IconSprite);
        txt_name.Text = ConstUtil.GetLanguageText(data.Name);
        txt_desc.Text = ConstUtil.GetLanguageText(data.Descriptions);
        // A skill not yet learned is described as if at level 1, so its cost comes from the level
        // 1 row.
        var level = mine?._skillLevel ?? 1;
        txt_level.Text = $"{ConstUtil.StringFormatKey("UI_Char_Level", level)} / {data.MaxSkillLevel}";
        var cost = GExcelTableMgr.SkillLevelTable.TryGetData(_chosen, level)?.ResourceCost ?? 0;
        txt_facts.Text =
            ConstUtil.StringFormatKey("UI_Skill_Cool", active?.CooldownTime ?? 0)
            + (cost == 0 ? "" : $"    {ConstUtil.GetLanguageText(active?.ResourceType == Rage ? "Stat_Rage" : "Stat_MP")} {cost}");
        var next = mine == null ? null : GExcelTableMgr.SkillLevelTable.TryGetData(_chosen, level + 1);
        // `ripe` implies that `next` isn't null, which lets the line below read its price without
        // another check. Exactly the price is enough: 500 held against a cost of 500 enables the
        // button.
        var ripe = next != null && next.RequireLevel <= My._level;
        btn_train.Interactable = ripe && ConstItem.GetCurrency(next.ItemID_1) >= next.Cost_1;
        // The shortage is named when gold is the sole obstacle; a character level that is too low
        // shows in the button's own text instead.
        txt_short.Text = ripe && !btn_train.Interactable ? ConstUtil.GetLanguageText("UI_CommonText_NotEnoughGold") : "";
        txt_train.Text =
            next == null ? ConstUtil.GetLanguageText("UI_Skill_Max")
            : ripe ? ConstUtil.StringFormatKey("UI_Skill_TrainFor", GUtilCore.NumberToCommaText(next.Cost_1))
            : ConstUtil.StringFormatKey("UI_Item_Level", next.RequireLevel);
        var group = ConstSkill.GetCurrentSkillGroupNo();
        foreach (var place in slots.Transform.Children)
        {
            // The slot number comes from the object's name, "key_3" giving 3. Each child of
            // `slots` must follow that pattern, or the parse throws and the remaining keys aren't
            // drawn.
            var slot = int.Parse(place.Name["key_".Length..], System.Globalization.CultureInfo.InvariantCulture);
            var laid = GExcelTableMgr.SkillTable.TryGetData(ConstSkill.GetRegistedSkillId(slot, group));
            GUtilCore.SetActive(place.Owner, "icon", laid != null);
            // The bound is inclusive: with a value of 3, slots 1 to 3 are open and 4 shows the
            // lock.
            var open = slot <= My._myCharSpecificInfo._skillActiveLock;
            GUtilCore.SetActive(place.Owner, "lock", !open);
            place.Owner.Get<Button>().Interactable = open;
            if (laid != null)
                GUtil.SetUISpriteAtlasSpr(place.Owner, "icon", laid.IconAtlas, laid.IconSprite);
        }
    }

    [Callable]
    public void OnClick_Train() => GamePacket.instance.SendReq_SkillUp(_chosen);

    [Callable]
    public void OnClick_Key(int slot)
    {
        // A skill that can be previewed may still be unlearned, and such a one isn't sent to a
        // key.
        if (ConstSkill.GetSkillInfo(_chosen) != null)
            GamePacket.instance.SendReq_AttachSkill(_chosen, slot);
    }
}
