/*
 * Shows the battle pad's slots and skill groups and handles clicks on them. The slots have two
 * modes, told apart by mIsRegisterBtn: normally a click selects the skill in the slot, while in
 * assigning mode it puts the selected skill there. SetRegistrationBtn switches modes and redraws
 * everything that depends on them. Slots are counted from 1 and groups from 0, and in both cases
 * only the next one after those already owned can be offered for sale. Cooldowns are updated
 * separately, in OnLateUpdate.
 */
namespace Vandor.Client;

// The battle pad's slots: assigning the selected skill, and buying more slots and groups.
public sealed partial class ActiveSkillInfoBoard
{
    const int Groups = 5,
        FirstForSale = 7;
    /// <summary>
    /// Scale of the slots while the player is choosing one.
    /// </summary>
    const float Chosen = 1.12f;
    const string RegisterEffect = "UI_Skill_SkillReady01";

    /// <summary>
    /// Indexed by slot number, hence the extra element. An entry stays null until its slot first
    /// needs the effect.
    /// </summary>
    readonly SceneObject[] mSkillRegisterEffectList = new SceneObject[ConstSkill.SKILL_SLOT_9 + 1];

    public SceneObject slots,
        groups,
        overlay;

    bool mIsRegisterBtn;

    static int Group => ConstSkill.GetCurrentSkillGroupNo();
    /// <summary>
    /// Also the number of the highest open slot, so a slot is open if its number is not above this.
    /// </summary>
    static int OpenSlots => GetMyCharInfo()._myCharSpecificInfo._skillActiveLock;
    /// <summary>
    /// Number of groups owned. Groups below it can be used, and the group equal to it is the next
    /// one to buy.
    /// </summary>
    static int GroupSize => ConstSkill._skillInfoMgr._groupSize;
    static bool IsPCStyle => UserDataMgr.myUserInfo._IsPCStyleServer;

    /// <summary>
    /// Slot 1 is child 0, so the order of the children must match the slot numbers.
    /// </summary>
    SceneObject SlotAt(int slot) => slots.Transform.GetChild(slot - 1).Owner;

    void ShowSlots()
    {
        for (var slot = ConstSkill.SKILL_SLOT_1; slot <= ConstSkill.SKILL_SLOT_9; slot++)
        {
            var (place, open) = (SlotAt(slot), slot <= OpenSlots);
            // A closed slot is treated as empty, whatever skill is registered for it.
            var laid = open ? GExcelTableMgr.SkillTable.TryGetData(ConstSkill.GetRegistedSkillId(slot, Group)) : null;
            // While a slot is being chosen, the icon in the ultimate skill's slot is hidden,
            // except on PC-style servers.
            var isKept = mIsRegisterBtn && !IsPCStyle && slot == ConstSkill.KEY_SKILL_ULTIMATE_SLOTINDEX;
            GUtilCore.SetActive(place, "icon", laid != null && !isKept);
            if (laid != null)
                GUtil.SetUISpriteAtlasSpr(place, "icon", laid.IconAtlas, laid.IconSprite);
            // Lock and plus exclude each other: a closed slot shows the plus if it is the next for
            // sale, otherwise the lock.
            GUtilCore.SetActive(place, "lock", !open && !IsForSale(slot));
            GUtilCore.SetActive(place, "plus", IsForSale(slot));
            // The mode is tested first, since MayLie reads mSkillData, which may be null outside
            // assigning mode. MayLie compares two truth values: the ultimate slot needs an
            // ultimate skill, and the other slots need one that is not.
            GUtilCore.SetActive(place, "select", mIsRegisterBtn && MayLie(slot));
        }
    }

    /// <summary>
    /// With 6 open slots only slot 7 is for sale, and with 7 only slot 8. With 4, slot 5 is next
    /// but lies below FirstForSale, so none is.
    /// </summary>
    static bool IsForSale(int slot) => slot >= FirstForSale && slot == OpenSlots + 1;

    /// <summary>Whether a slot is offered to the selected skill. Slot 1 is the attack's. Except on PC-style servers, slot 6 is
    /// only for the ultimate skill.</summary>
    bool MayLie(int slot) =>
        slot > ConstSkill.SKILL_SLOT_1
        && slot <= OpenSlots
        && (IsPCStyle || slot == ConstSkill.KEY_SKILL_ULTIMATE_SLOTINDEX == ConstSkill.IsUltimate(mSkillData.SkillID));

    void SetRegistrationBtn(bool bRegisterBtn)
    {
        // Set first, because both ShowSlots and the effects below read it.
        mIsRegisterBtn = bRegisterBtn;
        overlay.SetActive(bRegisterBtn);
        slots.Transform.LocalScale = new(bRegisterBtn ? Chosen : 1);
        if (mSkillData != null)
            ShowSlots();
        SetEffectCanRegisterSlots();
    }

    /// <summary>Plays an effect on empty slots that the selected skill can be assigned to.</summary>
    void SetEffectCanRegisterSlots()
    {
        for (var slot = ConstSkill.SKILL_SLOT_1 + 1; slot <= ConstSkill.SKILL_SLOT_9; slot++)
            if (mIsRegisterBtn && MayLie(slot) && ConstSkill.GetRegistedSkillId(slot, Group) == 0)
                SetActiveSkillRegisterEffect(slot);
            else if (mSkillRegisterEffectList[slot].Is(out var effect))
                effect.SetActive(false);
    }

    void SetActiveSkillRegisterEffect(int slot)
    {
        // A reference into the array, so the assignment below stores the loaded effect and later
        // calls only replay it.
        ref var effect = ref mSkillRegisterEffectList[slot];
        if (effect == null)
            effect = SkillSlotButton.LoadEffect(RegisterEffect, SlotAt(slot));
        Replay(effect);
    }

    protected override void OnLateUpdate()
    {
        for (var slot = ConstSkill.SKILL_SLOT_1 + 1; slot <= ConstSkill.SKILL_SLOT_9; slot++)
        {
            var (cool, skill) = (SlotAt(slot).Get<SkillCool>(), ConstSkill.GetSkillInfo(ConstSkill.GetRegistedSkillId(slot, Group)));
            // An empty slot gives a null skill, and null > 0 is false, so it takes the second
            // branch like a skill that is ready. EndCoolTime is called only while the slot still
            // counts as cooling, not on every frame.
            if (skill?.GetRemainCoolTime() > 0)
                cool.SetCoolTime(skill.GetCurrentSkillCoolTime, skill._lastCastTime);
            else if (!cool.IsReadySlot())
                cool.EndCoolTime();
        }
    }

    /// <summary>Removes the skill from its slot, or assigns it: an ultimate skill at once to its own slot, any other to the slot that the
    /// player clicks next.</summary>
    [Callable]
    public void OnClick_RegistrationBtn()
    {
        if (mSkillData == null || Mine is not { } mine)
            return;
        // A skill that already lies in the current group is removed, but only when it is ready;
        // during its cooldown the player gets a notice instead.
        if (ConstSkill.GetSkillSlot(mSkillData.SkillID, Group) > 0)
            if (mine.IsReadySkill())
                GamePacket.instance.SendReq_DetachSkill(mSkillData.SkillID);
            else
                GameMsgCore.instance.Show_GameMsgBoxKey("UI_System_Notice", "UI_Ingame_Activecooltime");
        else if (!IsPCStyle && ConstSkill.IsUltimate(mSkillData.SkillID))
            ConstSkill.SetAttachSkill(ConstSkill.KEY_SKILL_ULTIMATE_SLOTINDEX, mSkillData.SkillID);
        else
            SetRegistrationBtn(true);
    }

    [Callable]
    public void OnClick_NotRegistration() => SetRegistrationBtn(false);

    [Callable]
    public void OnClick_SkillSlotBtn(int slot)
    {
        if (mSkillData == null)
            return;
        // The sale is tested first, so a slot for sale opens the purchase even in assigning mode.
        // The number in the setting counts from the first slot sold: slot 7 gives Extra1, slot 9
        // gives Extra3. Slots that are still locked match no branch and end in the message.
        if (IsForSale(slot))
            Buy($"Goods_Function_ActiveSkillSlot_Extra{slot - FirstForSale + 1}");
        else if (slot <= OpenSlots && !mIsRegisterBtn)
            GetInParents<ActiveSkillController>().SelectSkillBtn(slot);
        // The server decides whether slot 1 can hold something other than the attack.
        else if (mIsRegisterBtn && (MayLie(slot) || slot == ConstSkill.SKILL_SLOT_1))
        {
            ConstSkill.SetAttachSkill(slot, mSkillData.SkillID);
            SetRegistrationBtn(false);
        }
        else
            GameMsgCore.instance.Show_GameMsgBoxKey("UI_System_Notice", "UI_Skillslot_ImposibleSkill");
    }

    // ---- Skill groups

    void ShowGroupButton()
    {
        // With 2 groups owned, buttons 0 and 1 show "1" and "2", button 2 shows the plus, and 3
        // and 4 the lock. The current group is gold.
        for (var i = 0; i < Groups; i++)
        {
            var button = groups.Transform.GetChild(i).Owner;
            button.Get<Button>().NormalSprite =
                i == Group ? "btn_gold"
                : i < GroupSize ? "btn"
                : "btn_off";
            GUtil.SetUILabelText(button, "txt", i < GroupSize ? (i + 1).ToString() : "");
            GUtilCore.SetActive(button, "plus", i == GroupSize);
            GUtilCore.SetActive(button, "lock", i > GroupSize);
        }
    }

    [Callable]
    public void OnClick_SkillGroupBtn(int group)
    {
        // Group indexes start at 0 but the setting's number at 1, so with 2 groups owned the third
        // button asks for setting 3. A click on the current group matches no branch and does
        // nothing.
        if (group == GroupSize)
            Buy($"Goods_Item_SkillSwitchGroupSlot_{group + 1}_Tolen");
        else if (group < GroupSize && group != Group)
            GamePacket.instance.SendReq_SwitchSkillGroup(group);
        else if (group > GroupSize)
            GameMsgCore.Notice("UI_Skill_GroupLater");
    }

    /// <summary>Asks whether to buy the goods whose id is in the given setting.</summary>
    static void Buy(string setting)
    {
        // A missing setting gives 0; if no goods have the resulting ID, nothing is asked.
        if (GExcelTableMgr.GoodsTable.TryGetData((int)ConstDataMgr.GetDesignerConfigValue(setting, 0)) is { } goods)
            PopupUseSale.AskToBuy(goods, 0, PopupUseSale.eOkType.Buy, 1);
    }
}
