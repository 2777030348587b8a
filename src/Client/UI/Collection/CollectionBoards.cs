/*
 * Describes one collection item, with a board class for each kind: wings, mounts, pets and
 * changeforms. SetItem stores the item and calls Refresh, which writes the texts and then shows
 * the 3D model. The shared text code calls the subclass's Tell, which reads that kind's level
 * table, adds its stat lines to Lines and switches the extra buttons and icons it needs. Disabling
 * the board forgets the item, so it has to be set again before the board can show anything.
 */
namespace Vandor.Client;

/// <summary>Base class of the boards that describe one collection item: its name, its stats at its level, its bonus while equipped, and its
/// 3D model.</summary>
public abstract class CollectionBoard : Component
{
    public Label txt_name,
        txt_quality,
        txt_expiry,
        txt_no_show,
        txt_tip,
        font_equip_stat,
        txt_equip_stat;
    public Sprite spr_type,
        spr_equip_stat;
    public SceneObject stats,
        material,
        figure;
    public Button btn_skill_info,
        btn_dispatch,
        btn_question;
    public Toggle btn_hide_wing;

    /// <summary>
    /// Shared between the base class and Tell: emptied before each call, filled by Tell and then
    /// drawn in the order of adding.
    /// </summary>
    protected readonly List<(string Icon, string Text)> Lines = [];

    /// <summary>Off in popups, which show the 3D model themselves.</summary>
    bool mIsUseModelDirect = true;
    /// <summary>
    /// The item whose model this board last asked for, which lets ShowModel tell a plain refresh
    /// from a change of item.
    /// </summary>
    ITEM_INFO _shown;

    public ITEM_INFO mItemInfo { get; private set; }

    public void SetUseModelDirect(bool value) => mIsUseModelDirect = value;

    /// <summary>
    /// Setting the same item again does nothing. After a change inside the item, such as a new
    /// level, call Refresh instead.
    /// </summary>
    public void SetItem(ITEM_INFO item)
    {
        if (item == mItemInfo)
            return;
        mItemInfo = item;
        Refresh();
    }

    // Hidden once here; each kind of board shows the ones it needs. Hiding them for a moment at every refresh would lose the second click
    // of a double click.
    protected override void OnCreated()
    {
        foreach (var extra in (ReadOnlySpan<Component>)[btn_hide_wing, btn_skill_info, btn_dispatch, btn_question, spr_type, txt_tip])
            GUtilCore.SetActive(extra, false);
        material.SetActive(false);
    }

    /// <summary>
    /// ShowModel skips a board that isn't active, so an item set before then gets its model here.
    /// Without an item, Refresh switches the board off again.
    /// </summary>
    protected override void OnEnabled() => Refresh();

    /// <summary>
    /// Forgetting the item also makes a later SetItem with the same item count as a change, so it
    /// refreshes the board.
    /// </summary>
    protected override void OnDisabled()
    {
        (mItemInfo, _shown) = (null, null);
        // The model view is shared, so a board that leaves the model to its popup must not close
        // it.
        if (mIsUseModelDirect)
            UIModelObjRenderTextureMgr.Show_UIModelObjRenderTexture_False();
    }

    public void Refresh()
    {
        // The board's visibility follows the item: setting null hides the whole board.
        Owner.SetActive(mItemInfo != null);
        if (mItemInfo == null || ConstItem.GetItemData(mItemInfo) is not { } row)
            return;
        ShowText(row);
        ShowModel(row);
    }

    void ShowText(TData_Item row)
    {
        // Items outside the collection table leave the texts untouched. Tell can rely on this
        // check: PetBoard reads the item's collection row without testing it for null.
        if (GExcelTableMgr.ItemCollectionTable.GetData(row.ItemID) == null)
            return;
        // The level tables are read from level 1 up, so an item at level 0 gets the stats of level
        // 1.
        var level = Math.Max(1, mItemInfo.equipment_level);
        txt_quality.Text = ConstCollection.GetGradeText(mItemInfo);
        Lines.Clear();
        // Has to run before the label is placed below, because Tell decides whether spr_type is
        // visible.
        if (!Tell(row.ItemID, level))
        {
            GLog.LogWarning($"{GetType().Name}: {row.ItemID} has no level {level}");
            return;
        }
        // The text moves right if there is an icon before it.
        txt_quality.Transform.LocalPosition = txt_quality.Transform.LocalPosition with
        {
            X = spr_type.Owner.Active ? 30 : 0,
        };
        txt_name.Text = $"{GetLanguageText(row.Name)}[adb0b4] Lv.{mItemInfo.equipment_level}";
        GUtil.FillRows(
            stats,
            Lines,
            static (line, stat) =>
            {
                // A line without an icon is a heading, such as the title above a pet's bonuses.
                GUtilCore.SetActive(line, "spr_icon", stat.Icon.Length > 0);
                if (stat.Icon.Length > 0)
                    GUtil.SetUISprite(line, "spr_icon", stat.Icon);
                GUtil.SetUILabelText(line, "txt_stat", stat.Text);
            }
        );
        // The bonus while equipped comes from the common collection table, not from Tell. Its
        // three widgets are hidden together if the level has no row or no stat type.
        var placed = GExcelTableMgr.ItemCollectionLevelTable.TryGetData(row.ItemID, level) is { EquipStatType: > 0 } stat ? stat : null;
        GUtilCore.SetActive(font_equip_stat, placed != null);
        GUtilCore.SetActive(spr_equip_stat, placed != null);
        GUtilCore.SetActive(txt_equip_stat, placed != null);
        if (placed != null)
            txt_equip_stat.Text =
                $"{ConstItem.GetStatName((STAT_TYPE)placed.EquipStatType)} +{ConstItem.GetStatValue((STAT_TYPE)placed.EquipStatType, placed.EquipStatValue, false)}";
        txt_expiry.Text = $"({GetLanguageText("UI_DurationItem_ListPopup_ExtendButton_Impossible")})";
        // The note that the time can't be extended needs both an expiry time and no row in the
        // extension table.
        txt_expiry.Owner.SetActive(mItemInfo.expiry_time >= 1 && !GExcelTableMgr.ItemExtendTable.IsValidData(row.ItemID));
    }

    // These buttons stay hidden on boards that don't use them.

    [Callable]
    public virtual void OnClick_Skillinfo() { }

    [Callable]
    public void OnClick_Dispatch() => ConstQuest.GoDispatchWindow();

    [Callable]
    public void OnClick_Question()
    {
        if (PopupUIWnd.TryGetPopupUI<PopupDescription>(nameof(PopupDescription)).Is(out var popup))
            popup.Show(GetLanguageText("UI_Collection_Changeform_Hint_Title"), GetLanguageText("UI_Collection_Changeform_Hint"));
    }

    [Callable]
    public void OnClick_HideWing()
    {
        // WingBoard.Tell sets the toggle from HidesWing in code. Comparing the two keeps such a
        // change, or a repeated one, from sending a request.
        if (btn_hide_wing.Value == GamePacket.instance.HidesWing)
            return;
        GamePacket.instance.SendReq_CharLookHideWing(btn_hide_wing.Value);
        GLog.Log("날개 감추기:" + btn_hide_wing.Value);
    }

    /// <summary>Fills <see cref="Lines"/> with the item's stats at a level; false if there is no such level.</summary>
    protected abstract bool Tell(int itemId, int level);

    /// <summary>
    /// Stats of 0 or less get no line, so callers can pass each column without testing it first.
    /// </summary>
    protected void AddStat(STAT_TYPE stat, float value)
    {
        if (value > 0)
            Lines.Add((StatTypeToSpriteName(stat), $"{ConstItem.GetStatName(stat)} {ConstItem.GetStatValue(stat, value, false)}"));
    }

    void ShowModel(TData_Item row)
    {
        var isOthers = !IsForMyClass(row.RequireClassID);
        // The notice for items of other classes belongs to boards that show the model themselves;
        // popups don't get it here.
        txt_no_show.Owner.SetActive(isOthers && mIsUseModelDirect);
        // If the item hasn't changed, keep the model and its rotation, unless a popup has taken over the model view.
        if (!mIsUseModelDirect || !ActiveAndEnabled || mItemInfo == _shown && UIModelObjRenderTextureMgr.IsShown)
            return;
        _shown = mItemInfo;
        ConstCollection.ShowPreviewModel_CollectionUIWnd(mItemInfo);
    }
}

/// <summary>
/// Adds the hide toggle to the four basic stats, but just where the board sits inside the
/// collection window.
/// </summary>
public sealed class WingBoard : CollectionBoard
{
    protected override bool Tell(int itemId, int level)
    {
        if (GExcelTableMgr.ItemWingLevelTable.TryGetData(itemId, level) is not { } row)
            return false;
        AddStat(STAT_TYPE.Damage, row.Damage);
        AddStat(STAT_TYPE.Armor, row.Armor);
        AddStat(STAT_TYPE.MaxHP, row.MaxHP);
        AddStat(STAT_TYPE.MaxMP, row.MaxMP);
        // Inactive parents count too, so the answer is the same while the window is still closed.
        var inWindow = GetInParents<CollectionUIWnd>(inactive: true) != null;
        btn_hide_wing.Owner.SetActive(inWindow);
        btn_hide_wing.Value = GamePacket.instance.HidesWing;
        return true;
    }
}

public sealed class MountBoard : CollectionBoard
{
    protected override bool Tell(int itemId, int level)
    {
        if (GExcelTableMgr.ItemMountLevelTable.TryGetData(itemId, level) is not { } row)
            return false;
        // Doesn't use AddStat, because the speed has its own text format and is written as a plain
        // number.
        if (row.FixedMoveSpeed > 0)
            Lines.Add(
                (
                    StatTypeToSpriteName(STAT_TYPE.MoveSpeed),
                    $"{ConstItem.GetStatName(STAT_TYPE.MoveSpeed)} {StringFormatKey("UI_Collection_Speed", ConstCollection.PlainOf(row.FixedMoveSpeed))}"
                )
            );
        return true;
    }
}

public sealed class PetBoard : CollectionBoard
{
    const int DispatchCategory = 64;

    protected override bool Tell(int itemId, int level)
    {
        // Needs both the pet row and the level row; both are checked before any widget changes.
        if (!GExcelTableMgr.ItemPetTable.IsValidData(itemId) || GExcelTableMgr.ItemPetLevelTable.TryGetData(itemId, level) is not { } row)
            return false;
        // Pets without a type icon hide spr_type, which also moves the quality text back to the
        // left.
        var icon = ConstCollection.GetPetTypeIcon(itemId);
        spr_type.Owner.SetActive(icon != null);
        if (icon != null)
            spr_type.SpriteName = icon;
        if (row.AttackDelay > 0)
            Lines.Add(
                (
                    StatTypeToSpriteName(STAT_TYPE.AttackDelay),
                    $"{ConstItem.GetStatName(STAT_TYPE.AttackDelay)} {row.AttackDelay}{GetLanguageText("UI_CommonText_Sec")}"
                )
            );
        // Bonuses that only apply while the pet is summoned.
        var most = GExcelTableMgr.ItemCollectionTable.TryGetData(itemId).MaxLevel;
        // Levels above the collection's maximum use the bonuses of the maximum: level 12 with a
        // maximum of 10 reads row 10. The other lines still use the real level.
        if (GExcelTableMgr.ItemPetLevelTable.TryGetData(itemId, Math.Min(level, most)) is { } luck)
        {
            // The heading appears if at least one of the two rates will follow it.
            if (luck.ExpBonusRate > 0 || luck.GoldBonusRate > 0)
                Lines.Add(("", $"[f4e4bc]{GetLanguageText("UI_Collection_PetSubStat")}[-]"));
            AddRate("01_icon_exp_02", "UI_Collection_PetSubStat_ExpBounsRate", luck.ExpBonusRate);
            AddRate("01_icon_gold_02", "UI_Collection_PetSubStat_GoldBounsRate", luck.GoldBonusRate);
        }
        btn_skill_info.Owner.SetActive(PopupPetInfo.SkillsOf(itemId).Count > 0);
        btn_dispatch.Owner.SetActive(GameUtil.IsOpenUI(DispatchCategory));
        return true;
    }

    /// <summary>
    /// Does for the bonus rates what AddStat does for stats, with its own icon and text key. The 1
    /// takes the place of a stat row's isRateStat, so the number is formatted as a rate.
    /// </summary>
    void AddRate(string icon, string key, float rate)
    {
        if (rate > 0)
            Lines.Add((icon, $"{GetLanguageText(key)} {ConstItem.GetStatValue(1, rate, false)}"));
    }

    public override void OnClick_Skillinfo()
    {
        // The item is null once the board has been disabled, and then there is nothing to open.
        if (mItemInfo != null && PopupUIWnd.TryGetPopupUI<PopupPetInfo>(nameof(PopupPetInfo)).Is(out var popup))
            popup.SetPetInfo(mItemInfo);
    }
}

/// <summary>
/// Besides stats, shows the form's attack range, the skills it brings and the material it uses.
/// </summary>
public sealed class ChangeformBoard : CollectionBoard
{
    protected override bool Tell(int itemId, int level)
    {
        // Both rows are fetched before the range and material widgets are touched, so a missing
        // level changes none of them.
        if (
            GExcelTableMgr.ItemChangeformTable.GetData(itemId) is not { } form
            || GExcelTableMgr.ItemChangeformLevelTable.TryGetData(itemId, level) is not { } row
        )
            return false;
        ShowRange(form);
        AddStat(STAT_TYPE.Damage, row.Damage);
        AddStat(STAT_TYPE.Armor, row.Armor);
        AddStat(STAT_TYPE.MaxHP, row.MaxHP);
        AddStat(STAT_TYPE.MaxMP, row.MaxMP);
        AddStat(STAT_TYPE.AttackSpeedRate, row.AtkSpdStatValue);
        AddStat(STAT_TYPE.MoveSpeedRate, row.MovSpdStatValue);
        if (row.Duration > 0)
            Lines.Add(("01_icon_duration", $"{GetLanguageText("UI_CommonText_Duration")} {ChangeTimeSecToOneString(row.Duration, -1)}"));
        if (ConstChangeform.GetSkillsInstead(itemId) is { Length: > 0 } skills)
            Lines.Add(("icon_skills", $"{GetLanguageText("UI_Changeform_SkillsInstead")} {skills}"));
        // The table holds a fraction, shown in whole percent with the rest cut off: 0.25 becomes
        // 25%.
        if (row.GatheringSpeed > 0)
            Lines.Add(
                (
                    "01_icon_gatheringspeed",
                    $"{GetLanguageText("Word_Changeform_Improving_GatheringSpeed_Growth")} {(int)(row.GatheringSpeed * 100)}%"
                )
            );
        ShowMaterial(form);
        btn_question.Owner.SetActive(true);
        btn_skill_info.Owner.SetActive(ConstChangeform.SkillsOf(itemId).Count > 0);
        return true;
    }

    void ShowRange(TData_ItemChangeform form)
    {
        // Three cases: a form that isn't for battle has its own icon and no tip; a battle form
        // gets the icon and tip for range type 1 or those for any other type.
        var (icon, tip) =
            form.IsBattleform == 0 ? ("01_icon_nonbattle", "")
            : form.AttackRangeType == 1 ? ("01_icon_damage", "UI_Changeform_Info_Tip1")
            : ("01_icon_range", "UI_Changeform_Info_Tip2");
        spr_type.Owner.SetActive(true);
        spr_type.SpriteName = icon;
        // The tip needs a battle form, a passed attack range check and an item that my class can
        // use.
        txt_tip.Owner.SetActive(
            tip.Length > 0
                && ConstChangeform.IsMatchChangeformAttackRangeType(form.ItemID, 0)
                && IsForMyClass(GExcelTableMgr.ItemTable.TryGetData(form.ItemID).RequireClassID)
        );
        txt_tip.Text = GetLanguageText(tip);
    }

    void ShowMaterial(TData_ItemChangeform form)
    {
        var row = GExcelTableMgr.ItemTable.TryGetData(form.ChangeMaterialItemID);
        // Forms whose material id has no item row hide the whole block.
        material.SetActive(row != null);
        if (row == null)
            return;
        GUtilCore.GetChild<ItemSlotBasic>(material, "cell").SetItemID(row.ItemID, 1);
        GUtil.SetUILabelText(material, "txt_name", $"{GetLanguageText(row.Name)}x{GUtilCore.NumberToCommaText(form.ChangeMaterialCost)}");
        GUtil.SetUILabelText(material, "txt_need", StringFormatKey("UI_Changeform_Needs", GetLanguageText(row.Name)));
    }

    public override void OnClick_Skillinfo()
    {
        if (mItemInfo != null && PopupUIWnd.TryGetPopupUI<PopupChangeformInfo>(nameof(PopupChangeformInfo)).Is(out var popup))
            popup.SetChangeformInfo(mItemInfo, true);
    }
}
