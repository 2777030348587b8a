/*
 * Lists the skills of a pet, one row for each. Both SetPetInfo methods lead to Open, which takes
 * the skills from SkillsOf and lets PopupPetInfoScrollItem fill the rows. The item travels along
 * to the rows only for its level.
 */
namespace Vandor.Client;

/// <summary>Popup with a pet's skills at its level, or at level 1 for a pet that the hero doesn't have.</summary>
public sealed class PopupPetInfo : ZonePopup<PopupPetInfo>
{
    public UIScrollViewRecycle list;

    /// <summary>
    /// Follows the pet's skill rows to the skill table. A pet without rows gives an empty list, and
    /// OfType drops skills that aren't found: three rows with one unknown skill give two entries.
    /// </summary>
    public static List<TData_Skill> SkillsOf(int itemId) =>
        [
            .. (GExcelTableMgr.ItemPetSkillTable.TryGetDataListById(itemId) ?? [])
                .Select(static row => GExcelTableMgr.SkillTable.TryGetData(row.SkillID))
                .OfType<TData_Skill>(),
        ];

    public void SetPetInfo(TData_ItemPet petData) => Open(petData.ItemID, null);

    /// <summary>
    /// For a null item, or one that isn't in the pet table, the popup isn't opened.
    /// </summary>
    public void SetPetInfo(ITEM_INFO itemInfo)
    {
        if (itemInfo != null && GExcelTableMgr.ItemPetTable.GetData(itemInfo.item_id) != null)
            Open(itemInfo.item_id, itemInfo);
    }

    void Open(int itemId, ITEM_INFO item)
    {
        Show();
        list.Show(SkillsOf(itemId), (row, skill) => row.Get<PopupPetInfoScrollItem>().Show(skill, itemId, item));
        list.ResetPosition();
    }
}

/// <summary>List row for a skill of a pet or a transformation.</summary>
public sealed class PopupPetInfoScrollItem : Component
{
    public Sprite spr_icon,
        spr_attribute;
    public Label txt_name,
        txt_cost,
        txt_cooltime,
        txt_desc,
        txt_attribute;

    /// <summary>
    /// Fills the row in steps: first the icon, then name and description, then cooldown, cost and
    /// attribute, which only active skills have.
    /// </summary>
    public void Show(TData_Skill skill, int itemId, ITEM_INFO item)
    {
        GUtil.SetUISpriteAtlasSpr(spr_icon, skill.IconAtlas, skill.IconSprite);
        if (GExcelTableMgr.ItemTable.GetData(itemId) == null || GExcelTableMgr.ItemCollectionTable.TryGetData(itemId) == null)
            return;
        var level = item?.equipment_level ?? 1;
        txt_name.Text = $"{GetLanguageText(skill.Name)} Lv. {level}";
        txt_desc.Text = ConstSkill.GetSkillDesc(skill, level);
        // Rows are reused while scrolling, and the lines below write cooldown and cost only if
        // there are any. Without this, the values of another skill would stay.
        txt_cooltime.Text = txt_cost.Text = "";
        if (GExcelTableMgr.SkillActiveTable.GetData(skill.SkillID) is not { } active)
            return;
        if (active.CooldownTime > 0)
            txt_cooltime.Text =
                $"{GetLanguageText("UI_Collection_UseCooltime")} {active.CooldownTime}{GetLanguageText("UI_CommonText_Sec")}";
        // The cost at this level wins if it is above 0; otherwise the skill's basic cost counts.
        // With 0 in the level row and a basic cost of 30, the row shows 30. If both are 0, it
        // stays blank.
        var cost = GExcelTableMgr.SkillLevelTable.TryGetData(skill.SkillID, level) is { ResourceCost: > 0 } row
            ? row.ResourceCost
            : active.ResourceCost;
        if (cost > 0)
            txt_cost.Text = $"{cost} {GetLanguageText("ResourceType_MP")}";
        txt_attribute.Text = ConstSkill.GetAttributeText(active);
        spr_attribute.SpriteName = ConstSkill.GetAttributeSprite(active);
    }
}
