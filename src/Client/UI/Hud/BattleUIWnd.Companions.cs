/*
 * Runs the mount slot and the shape slot: their icons, their waits and what a click on them does.
 * ShowCompanions redraws both from the current player and then tries to carry out a reserved wish
 * to mount, so a click on the mount only flips mIsReserveInputMount. FindCompanionSlots must have
 * run before it, because it creates the slots. Each wait is a start and a length in GetRealTime
 * seconds, where a length of 0 means no wait.
 */
namespace Vandor.Client;

// The mount and the other shape on the pad.
public sealed partial class BattleUIWnd
{
    const float CalmBeforeRiding = 5;
    const int MountShop = 160000000, ShapeShop = 180000000;

    Slot _mount, _shape;
    float _mountStart, _mountPause, _shapeStart, _shapeTime;

    /// <summary>I want to ride, or to get off, as soon as I can.</summary>
    public bool mIsReserveInputMount { get; set; }

    static BasePlayer Me => ConstUtil.GetCurrentPlayer();
    static void Tell(string key) => GameMsgCore.instance.Show_PopupMessage_UINotify(eNotifyType.MISSION_MSG, ConstUtil.GetLanguageText(key));

    /// <summary>
    /// The shop window is opened first, since its instance is needed to jump to the entry with the
    /// given key. Any answer but yes leaves everything as it was.
    /// </summary>
    static void OfferShop(string question, int identifyKey) => GameMsgCore.instance.Show_GameMsgBox(ConstUtil.GetLanguageText("UI_System_Notice"), ConstUtil.GetLanguageText(question), eMsgBoxType.YesNo, (_, yes) =>
    {
        if (!yes) return;
        GameUIWndMgr.instance.OpenWindow(eMenuType.Shop, true);
        if (ShopUIWnd.instance != null) ShopUIWnd.instance.ShowShopWindowByIdentifyKey(identifyKey);
    });

    void FindCompanionSlots() => (_mount, _shape) = (new(Owner.Find("slot_mount")), new(Owner.Find("slot_shape")));

    void ShowCompanions()
    {
        var me = Me;
        if (me == null) return;
        ShowCompanion(_mount, ConstCollection.GetRegistedCollectionItem(eItemType.Mount, 0), "icon_mount", me._isModelVehicle, Left(_mountStart, _mountPause), _mountPause);
        ShowCompanion(_shape, me._itemInfoChangeform, "icon_shape", me._isModelChangeform, Left(_shapeStart, _shapeTime), _shapeTime);
        // The wish stays set while the player can't move or the slot isn't ready, and is tried
        // again on the next call. It isn't cleared here after the button call either.
        if (!mIsReserveInputMount || !me.IsState_CanMove() || !IsReady_MountSlot()) return;
        MyJoystickMgr.instance.SetBtn_Mount();
    }

    /// <summary>
    /// With start 100 and length 30, the result is 18 at time 112 and 0 at time 140, never
    /// negative.
    /// </summary>
    static float Left(float start, float length) => Math.Max(0, start + length - GUtilCore.GetRealTime());

    /// <summary>Empty, it shows what it is for.</summary>
    static void ShowCompanion(Slot slot, ITEM_INFO item, string purpose, bool isOn, float left, float whole)
    {
        // No item counts as id 0. The sprite is set only when the id differs from the one shown
        // last; without a table row it falls back to the icon named by purpose.
        var id = item?.item_id ?? 0;
        if (slot.Shown != id)
        {
            slot.Shown = id;
            var row = GExcelTableMgr.ItemTable.TryGetData(id);
            GUtil.SetUISpriteAtlasSpr(slot.Icon, row?.IconAtlas ?? "MainUI_Atlas2", row?.IconSprite ?? purpose);
        }
        slot.Root.Find("on").SetActive(isOn);
        // The share left, such as 18 of 30 giving 0.6. The test keeps a length of 0 from being a
        // divisor.
        ShowWait(slot, whole > 0 ? left / whole : 0, left);
    }

    // ---- Riding

    [Callable] public void OnClick_Mount()
    {
        var me = Me;
        if (me == null) return;
        // Fighting stops getting on, not getting off. It is tested before IsReady_MountSlot, which
        // also fails in a fight, so that the player gets the fitting message instead of the one
        // about the cooldown.
        if (!me._isModelVehicle && IsFighting(me)) { Tell("GameMsgNotice_Collection_NotMount"); return; }
        if (!IsReady_MountSlot()) { Tell("GameMsgText_Cooldown"); return; }
        if (ConstCollection.GetRegistedCollectionItem(eItemType.Mount, 0) == null)
        {
            if (ConstCollection.IsHaveCollectionItem(eItemType.Mount)) Tell("UI_CommonText_NeedToEquipMount");
            else OfferShop("Popup_Gotomount_Shop", MountShop);
            return;
        }
        SoundMgr.instance.PlaySoundEffect("UI_Vehicle");
        // A second click before the wish is carried out takes it back.
        mIsReserveInputMount = !mIsReserveInputMount;
    }

    /// <summary>
    /// After a blow at 200 this holds at 203 and no longer at 205. A last time of 0 or less counts
    /// as no fight.
    /// </summary>
    static bool IsFighting(BasePlayer me) => me.MyPlayerController.mLastAttackOrHitTime > 0 && GUtilCore.GetRealTime() - me.MyPlayerController.mLastAttackOrHitTime < CalmBeforeRiding;
    public bool IsReady_MountSlot() => Me is var me && me != null && (me._isModelVehicle || !IsFighting(me)) && Left(_mountStart, _mountPause) <= 0;

    public void StartCooltime_Mount()
    {
        // The length comes from the table row for the registered mount's id and level. If either
        // is missing, the previous wait stays as it is.
        if (ConstCollection.GetRegistedCollectionItem(eItemType.Mount, 0) is { } mount && GExcelTableMgr.ItemMountLevelTable.TryGetData(mount.item_id, mount.equipment_level) is { } level)
            (_mountStart, _mountPause) = (GUtilCore.GetRealTime(), level.CooldownTime);
    }

    // ---- Another shape

    [Callable] public void OnClick_Changeform()
    {
        if (Me == null) return;
        if (ConstCollection.IsHaveCollectionItem(eItemType.Changeform)) PopupChangeform.Toggle();
        else OfferShop("Popup_GotoChangeform_Shop", ShapeShop);
    }

    /// <summary>How long the shape lasts; -1 for one that has just begun, or of which nothing new is known.</summary>
    public void SetChangeformButtonToggle(bool isChangeform, float remainTime)
    {
        var skills = ConstSkill._skillInfoMgr;
        if (!isChangeform)
        {
            (_shapeStart, _shapeTime) = (0, 0);
            // Both the change itself and the skills of the shape lose their cast times, so the
            // next shape doesn't inherit them.
            skills.LastCastTimeClear(ConstSkill.KEY_SKILL_ID_CHANGEFORM);
            skills.LastCastTimeClearAllChangeformSkill();
        }
        else if (Me != null && Me._itemInfoChangeform is { } item && GExcelTableMgr.ItemChangeformLevelTable.TryGetData(item.item_id, Math.Max(1, item.equipment_level)) is { } level)
        {
            var now = GUtilCore.GetRealTime();
            // A known rest is turned back into a start: with a duration of 60 and 45 left at time
            // 1000, the start is 985, and Left then gives 45. With a negative rest, a stored start
            // other than 0 is kept; failing that, the shape begins now.
            var last = remainTime >= 0 ? now - (level.Duration - remainTime) : skills.LastCastTimeGet(ConstSkill.KEY_SKILL_ID_CHANGEFORM) is not 0 and var known ? known : now;
            skills.LastCastTimeSet(ConstSkill.KEY_SKILL_ID_CHANGEFORM, last);
            (_shapeStart, _shapeTime) = (last, level.Duration);
        }
        PopupUIMgr.instance.PopupRefresh();
    }

    /// <summary>A short while after a change nobody changes again.</summary>
    public bool IsChangeformCooltime() => _shapeTime > 0 && GUtilCore.GetRealTime() - _shapeStart < ConstDataMgr.GetDesignerConfigValue("Changeform_Delay_Time_Sec", 0f);

    /// <summary>In another body the pad holds that body's skills.</summary>
    public void RefreshSkillSlotList()
    {
        if (Me == null || !Me._isChangeformMonsterOrNPC) return;
        // Skills already present are skipped, so repeated calls add nothing twice. The level is
        // raised to at least 1.
        foreach (var row in FormSkills ?? []) if (row.SkillID > 0 && !ConstSkill._skillInfoMgr.IsContainSkillId(row.SkillID)) ConstSkill._skillInfoMgr.AddChangeformSkill(row.SkillID, Math.Max(1, Me._itemInfoChangeform.equipment_level));
    }

    static bool IsOtherBody => Me is var me && me != null && me._isChangeformMonsterOrNPC;
    /// <summary>
    /// Reads the hero's shape item directly, so check IsOtherBody, or the same flag on Me, before
    /// using this or FormSkill.
    /// </summary>
    static List<TData_ItemChangeformSkill> FormSkills => GExcelTableMgr.ItemChangeformSkillTable.TryGetDataListById(Me._itemInfoChangeform.item_id);
    /// <summary>
    /// Slots count from 1 and rows from 0: slot 1 is rows[0]. A slot outside the list gives 0,
    /// meaning no skill.
    /// </summary>
    static int FormSkill(int slot) => FormSkills is { } rows && slot >= 1 && slot <= rows.Count ? rows[slot - 1].SkillID : 0;
}
