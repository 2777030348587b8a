/*
 * Decides which action buttons the item popup shows, why a shown one can't be used, and what a
 * click does. RefreshBtns looks up the held item by mSN and gives Show a condition, a reason and a
 * caption for each button, then lines up the active ones; SetRightBtnName does similar work for
 * the buttons that lead to the smithy, set info and lock. Click handlers send a request through
 * GamePacket or pass the item to another window. They rely on mSN, mItemData and mItemInfo being
 * set, and many read them after OnClick_Close, so closing must not clear them.
 */
namespace Vandor.Client;

// Buttons for the actions on an item. An action that sends a request closes the popup.
public partial class PopupItemInfo
{
    /// <summary>
    /// The values are indexes into mBtnType, and Names follows the same order: Storage_Push is 9,
    /// and Names[9] is "storage_push". Insert a new action at the same place in both.
    /// </summary>
    public enum eBtnType
    {
        Equip,
        Use,
        Regist,
        Sale,
        Disassemble,
        EquipOrb,
        GemLevelUp,
        GemCompose,
        SkillBook,
        Storage_Push,
        Storage_Pull,
        UnBelong,
        RegistMarket,
        Remove,
        Extension,
        /// <summary>
        /// Not an action: its value, 15, equals the number of actions before it.
        /// </summary>
        End,
    }

    static readonly string[] Names =
    [
        "equip",
        "use",
        "regist",
        "sale",
        "disassemble",
        "equip_orb",
        "gem_levelup",
        "gem_compose",
        "skill_book",
        "storage_push",
        "storage_pull",
        "unbelong",
        "regist_market",
        "remove",
        "extension",
    ];

    /// <summary>
    /// The first two are item IDs, compared with ItemID. The last two are indexes of right-hand
    /// buttons, which follow the eight smithy tabs at 0 to 7.
    /// </summary>
    const int SkillReset = 1200,
        MasteryReset = 1201,
        SetInfoButton = 8,
        LockButton = 9;
    /// <summary>
    /// Opens a colour tag; text that starts with it must end with "[-]", or the colour would run
    /// on.
    /// </summary>
    const string Warning = "[ff002a]";

    // The smithy's tabs, in the order of the buttons that open them.
    static readonly eBlacksmithTabType2[] SmithyTabs =
    [
        eBlacksmithTabType2.Tab_LevelUp,
        eBlacksmithTabType2.Tab_Enchant,
        eBlacksmithTabType2.Tab_OptionReroll,
        eBlacksmithTabType2.UnBelong,
        eBlacksmithTabType2.Tab_Repair,
        eBlacksmithTabType2.Gem,
        eBlacksmithTabType2.Tab_EquipmentCompose,
        eBlacksmithTabType2.Tab_EquipmentUpgrade,
    ];

    // ---- Which buttons are shown

    protected void InitBottomBtnList()
    {
        foreach (var button in mBtnType)
            GUtilCore.SetActive(button, false);
    }

    void Show(eBtnType type, bool isShown, string why = null, string caption = null)
    {
        var button = mBtnType[(int)type];
        GUtilCore.SetActive(button, isShown);
        // A hidden button keeps its old reason and caption; both are set again when it is next
        // shown.
        if (!isShown)
            return;
        WhyNot.Set(button, why);
        // With no caption given, the label stays as it is, so a button whose caption can vary must
        // pass one on each call.
        if (caption != null)
            GUtil.SetUIButtonLabel(button, GetLanguageText(caption));
    }

    void RepositionBottomBtnList()
    {
        // The first active button stands at BottomStep and each further one a step to the left.
        // With a step of 100 the positions are 100, 0, -100. Hidden buttons leave no gap.
        var x = BottomStep;
        foreach (var button in mBtnType)
            if (button.Owner.Active)
            {
                button.Transform.LocalPosition = new(x, BottomY, 0);
                x -= BottomStep;
            }
    }

    public void ShowBtnText()
    {
        // RefreshBtns doesn't touch the storage, unbinding and market buttons, and returns early
        // for some items, so this is what turns off leftovers from the previous item.
        InitBottomBtnList();
        RefreshBtns();
    }

    // Doesn't switch the buttons off first: one that is held down would lose its click.
    void RefreshBtns()
    {
        // For an item that isn't mine or is no longer held, the buttons stay as they are; after
        // ShowBtnText that means hidden.
        if (!mIsMyItem || ConstItem.GetItemInfoBySN(mSN) is not { } held)
            return;
        var (type, item) = ((eItemType)mItemData.ItemType, mItemData);
        var (isWorn, isLinked, hasNoEnd) = (ConstItem.IsHaveEquipItem(mSN), held.symboliclink_info_list.Count > 0, held.expiry_time < 1);
        // Two different reasons: kept blocks selling, disassembling and removing, while unfit
        // blocks equipping, registering and most kinds of use.
        var (kept, unfit) = (Reasons.Kept(held), ConstItem.WhyUnfit(item));
        // Without a type row this whole group is skipped, but the remove, extension and skill book
        // buttons below are still set.
        if (GExcelTableMgr.ItemTypeTable.TryGetData(item.ItemType) is { } rules)
        {
            // Expiry is tested first and wins. Next, a worn item gets no reason even if it is
            // unfit, so that it can still be taken off.
            Show(
                eBtnType.Equip,
                rules.HasEquipBtn == 1,
                ConstItem.isExpiryItem(held) ? GetLanguageText("UI_DurationItem_Expired")
                    : isWorn ? null
                    : unfit,
                isWorn ? "UI_Inventory_ItemInfo_Equipment_UnEquip" : "UI_Inventory_ItemInfo_Equipment_Equip"
            );
            // The first matching case in WhyUseless decides. The two reset items are judged only
            // by whether there is something to reset, so neither unfit nor expiry counts for them,
            // and a potion's own checks come after expiry and fitness.
            Show(eBtnType.Use, rules.HasUseBtn == 1, WhyUseless(held, unfit));
            Show(
                eBtnType.Regist,
                rules.HasRegisterBtn == 1 && (type != eItemType.Potion || ConstItem.IsItemPotion(item)),
                unfit,
                isLinked ? "UI_CommonText_UnRegister" : "UI_CommonText_Register"
            );
            // Items that expire can be neither sold nor disassembled; they get the remove and
            // extension buttons instead.
            Show(eBtnType.Sale, rules.HasSellBtn == 1 && item.IsSellable == 1 && hasNoEnd, kept);
            Show(eBtnType.Disassemble, rules.HasDisassembleBtn == 1 && hasNoEnd, kept);
            Show(eBtnType.EquipOrb, type == eItemType.Orb);
            // Stays null for other item types and for gems without a row, which hides both gem
            // buttons.
            var gem = type == eItemType.Gem ? GExcelTableMgr.ItemGemTable.TryGetData(item.ItemID) : null;
            // Levelling and composing exclude each other. With a maximum of 10, a gem at level 9
            // shows level-up; at level 10 it shows compose, provided it isn't Mythic and has a
            // compose row. A full-grown Mythic gem shows neither.
            var isGrown = gem != null && held.equipment_level >= gem.MaxGemLevel;
            Show(eBtnType.GemLevelUp, gem != null && !isGrown);
            Show(
                eBtnType.GemCompose,
                isGrown && item.ItemQualityType != (int)eItemQualityType.Mythic && GExcelTableMgr.GemComposeTable.IsValidData(item.ItemID)
            );
        }
        Show(eBtnType.Remove, !hasNoEnd, kept);
        var canExtend = GExcelTableMgr.ItemExtendTable.IsValidData(item.ItemID);
        // Shown for each expiring item, even one that can't be extended; the caption and the
        // reason then tell the player so.
        Show(
            eBtnType.Extension,
            !hasNoEnd,
            Reasons.NotExtended(held),
            canExtend ? "UI_DurationItem_ListPopup_ExtendButton" : "UI_DurationItem_ListPopup_ExtendButton_Impossible"
        );
        Show(eBtnType.SkillBook, type == eItemType.SkillBook);
        // Must come after the last Show, because the layout depends on which buttons are active.
        RepositionBottomBtnList();
    }

    /// <summary>Why the item can't be used now; null if it can.</summary>
    string WhyUseless(ITEM_INFO held, string unfit) =>
        mItemData switch
        {
            { ItemType: (int)eItemType.SkillBook } => unfit ?? WhyUnread(),
            { ItemID: SkillReset } => IsCanUseSkillInitialrizeItem() ? null : GetLanguageText("UI_Item_NothingTrained"),
            { ItemID: MasteryReset } => IsCanUseMasteryLevelInitialrizeItem() ? null : GetLanguageText("UI_Item_NothingSpent"),
            // Scrolls of travel and phoenix drops are taken out of the bag by the map and after a death.
            { ItemType: (int)eItemType.Consumable } when !GExcelTableMgr.ItemConsumable.IsValidData(mItemData.ItemID) => GetLanguageText(
                "UI_Item_TakenWhenNeeded"
            ),
            _ when ConstItem.isExpiryItem(held) => GetLanguageText("UI_DurationItem_Expired"),
            _ when unfit != null => unfit,
            { ItemType: (int)eItemType.Potion } when ItemActions.WhyNone is { } why => why,
            _ when !ConstItem.CheckItemPotionBooster(mItemData) || !ConstItem.AddsUp(mItemData.ItemID) && AutoUseItemMgr.IsHaveBuff(held) =>
                GetLanguageText("UI_Item_StillHelps"),
            _ when ConstItem.IsPotionPeaceFlag_ChaoticPoint(mItemData.ItemID) => GetLanguageText("UI_Item_NoHelpHere"),
            _ => null,
        };

    /// <summary>
    /// Returns null if the book can be read. It checks in turn that the skill is known, that a next
    /// level exists and that the hero's level suffices. For a skill at level 3 it reads the row of
    /// level 4; if that requires 20 and the hero is 18, the text names 20.
    /// </summary>
    string WhyUnread() =>
        GExcelTableMgr.ItemSkillBookTable.TryGetData(mItemData.ItemID) is not { } book
        || ConstSkill.GetSkillInfo(book.SkillID) is not { } skill
            ? GetLanguageText("UI_Skill_NotLearned_UseTip")
        : GExcelTableMgr.SkillLevelTable.TryGetData(book.SkillID, skill._skillLevel + 1) is not { } next
            ? GetLanguageText("UI_CommonText_MaxLevel")
        : GetCurrentLevel() < next.RequireLevel ? StringFormatKey("UI_Item_Level", next.RequireLevel)
        : null;

    /// <summary>
    /// A skill counts from level 2 on. One without a row in SkillActiveTable passes the last test,
    /// since only a row with category 6 rules it out.
    /// </summary>
    static bool IsCanUseSkillInitialrizeItem() =>
        ConstSkill._skillInfoMgr.mSkillInfoList.Values.Any(skill =>
            skill._skillLevel >= 2
            && skill._skillData is { SkillUserType: 1 }
            && GExcelTableMgr.SkillActiveTable.TryGetData(skill._skillId) is not { ActiveSkillCategoryType: 6 }
        );

    static bool IsCanUseMasteryLevelInitialrizeItem() => GetMyCharInfo()._masteryStatList.Exists(stat => stat.value != 0);

    // ---- Opening the smithy

    void SetRightBtnName()
    {
        if (!RIGHT_BTN.Active)
            return;
        // The index picks the child by name, btn_00 to btn_09, and is the same number that
        // OnClick_RightBtn expects. The fixed 0 in the name works for single digits only.
        for (var i = 0; i <= LockButton; i++)
        {
            var button = GUtilCore.TryGetChild(RIGHT_BTN, $"table/btn_0{i}");
            if (button == null)
                continue;
            // Tabs are shown by the smithy's own rules, set info only for equipment with a set for
            // the current class, and lock in all cases.
            button.SetActive(
                i < SetInfoButton ? IsBlacksmithBtnCheck(button, SmithyTabs[i])
                : i == SetInfoButton
                    ? ConstItem.IsEquipmentType(mItemData.ItemID)
                        && ConstItem.GetSetItemData(mItemData.ItemID, GetCurrentPlayerClassId_Int()) != null
                : true
            );
            // The smithy lists only what my hero can use, except for unbinding.
            if (i < SetInfoButton && SmithyTabs[i] != eBlacksmithTabType2.UnBelong)
                WhyNot.Set(button.Get<Button>(), ConstItem.WhyUnfit(mItemData));
        }
        // Names what a click will do, not the present state: a locked item reads "Unlock". The
        // path btn_09 must match LockButton.
        GUtil.SetUILabelText(RIGHT_BTN, "table/btn_09/txt", GetLanguageText(mItemInfo.locked ? "UI_ItemLock_Unlock" : "UI_ItemLock_Lock"));
        // Runs after the loop because hiding and showing buttons changes what the table has to
        // arrange.
        GUtilCore.GetChild<Grid>(RIGHT_BTN, "table").Reposition();
    }

    bool IsBlacksmithBtnCheck(SceneObject button, eBlacksmithTabType2 tab)
    {
        // Conditions shared by all tabs. A button without a UISubCategory can't be locked and
        // passes that test.
        if (
            mItemData.ItemType != (int)eItemType.Equipment
            || button.Get<UISubCategory>().Is(out var menu) && menu.IsLock()
            || GExcelTableMgr.ItemEquipmentTable.TryGetData(mItemData.ItemID) is not { } row
        )
            return false;
        // An item with durability 0 is offered only repair; the seven other tabs need isWhole,
        // directly or through isGrown.
        var (item, isWhole) = (mItemInfo, mItemInfo.durability != 0);
        var isMine = IsForMyClass(mItemData.RequireClassID);
        // Needed for both upgrade and compose: the item must be at its maximum level, whole,
        // without an expiry time and below Mythic.
        var isGrown =
            isWhole
            && item.equipment_level >= row.MaxEquipmentLevel
            && item.expiry_time < 1
            && mItemData.ItemQualityType != (int)eItemQualityType.Mythic;
        // Unbinding alone doesn't ask for isMine, so gear of another class can be unbound. Repair
        // shows for any difference from the maximum: 40 of 100 shows it, 100 of 100 doesn't.
        return tab switch
        {
            eBlacksmithTabType2.Gem => isMine && isWhole && row.MaxSocketAmount >= 1,
            eBlacksmithTabType2.UnBelong => isWhole
                && item.belong != BELONG_TYPE.BELONG_NONE
                && item.expiry_time < 1
                && item.symboliclink_info_list.Count == 0
                && !ConstItem.IsCheckItemBelong_Permanent(item)
                && GExcelTableMgr.EquipmentUnbindTable.IsValidData(mItemData.ItemQualityType),
            eBlacksmithTabType2.Tab_LevelUp => isMine && isWhole && item.equipment_level < row.MaxEquipmentLevel,
            eBlacksmithTabType2.Tab_Enchant => isMine && isWhole && item.enchant_level < row.MaxEnchantLevel,
            eBlacksmithTabType2.Tab_OptionReroll => isMine && isWhole && item.equipment_option_list.Count > 0,
            eBlacksmithTabType2.Tab_Repair => isMine && item.durability != item.max_durability,
            eBlacksmithTabType2.Tab_EquipmentUpgrade => isMine
                && isGrown
                && GExcelTableMgr.EquipmentUpgradeTable.IsValidData(mItemData.ItemID),
            eBlacksmithTabType2.Tab_EquipmentCompose => isMine && isGrown && mItemData.ItemComposeable != 0,
            _ => true,
        };
    }

    [Callable]
    public void OnClick_RightBtn(int index)
    {
        OnClick_Close();
        if (index < SmithyTabs.Length)
            BlacksmithUIWnd2.SetToggleBtn(SmithyTabs[index], mSN);
        else if (index == SetInfoButton && PopupUIWnd.TryGetPopupUI<PopupSetItemInfo>(nameof(PopupSetItemInfo)).Is(out var set))
            set.SetInfo(mItemData.ItemID, GetCurrentPlayerClassId_Int());
        else if (index == LockButton)
            SendLockItem();
    }

    /// <summary>
    /// Asks for the opposite of the current state. The local flag isn't changed here.
    /// </summary>
    void SendLockItem() => GamePacket.instance.SendReq_LockItem(mSN, !mItemInfo.locked, mItemInfo.item_container_category);

    // ---- Button clicks

    [Callable]
    public void OnClick_EquipBtn()
    {
        // One button serves both directions, so the worn state is read again on the click instead
        // of being taken from the caption.
        if (ConstItem.IsHaveEquipItem(mSN))
            GamePacket.instance.SendReq_DetachEquipmentItem(mSN);
        else
            GamePacket.instance.SendReq_AttachEquipmentItem(mSN);
        OnClick_Close();
    }

    [Callable]
    public void OnClick_UseBtn()
    {
        // Ends without closing the popup if the item isn't of the consumable tab or is no longer
        // held.
        if (ConstItem.GetInvenTabType(mItemData.ItemType) != eInvenTabType.Consumable || ConstItem.GetItemInfoBySN(mSN) is not { } held)
            return;
        // The order of the branches matters: renaming, elixirs and questions come before bulk use.
        // An item that needs a question is thus used one at a time, even if it could be used in
        // bulk.
        if (GExcelTableMgr.ItemConsumable.TryGetData(mItemData.ItemID) is { ConsumableType: 11 })
        {
            OnClick_Close();
            if (PopupUIWnd.TryGetPopupUI<PopupRenameCharacter>(nameof(PopupRenameCharacter)).Is(out var rename))
                rename.ShowPopup(mItemData.ItemID);
        }
        else if (mItemData.ItemType == (int)eItemType.Elixir)
        {
            OnClick_Close();
            GameUtil.ItemElixirUseCheck(mItemData.ItemID);
        }
        else if (QuestionBefore() is { } question)
        {
            // Reached by the two reset items and by books whose skill is known. For a skill at
            // level 3 the question names levels 3 and 4. A book without a known skill gets no
            // question and goes on to the branches below.
            OnClick_Close();
            GameMsgCore.Ask(
                GetLanguageText(mItemData.Name),
                question,
                () =>
                {
                    // Uses the captured item, not the popup's fields: the popup is closed by now
                    // and could be showing another item when the answer comes.
                    GamePacket.instance.SendReq_UseItem(held.serial_number, 1, held.item_container_category);
                    Unanswered.ShowWait();
                }
            );
        }
        else if (mItemData is { IsBulkUsable: not 0, MaxStackAmount: > 1 })
        {
            OnClick_Close();
            // The stack size goes along so that the player can choose how many to use; nothing is
            // sent from here.
            PopupUseSale.Ask(mSN, mItemData, PopupUseSale.eOkType.Use, held.amount);
        }
        else
        {
            // Close first: a notice about why the item can't be used would appear behind the popup.
            OnClick_Close();
            // Potions have one more check at the moment of the click, and a refusal sends nothing.
            if (mItemData.ItemType == (int)eItemType.Potion && !ItemActions.CanDrink(held))
                return;
            GamePacket.instance.SendReq_UseItem(mSN, 1, held.item_container_category);
            Unanswered.ShowWait();
        }
    }

    /// <summary>Confirmation text for items with an effect that can't be undone; null for all others.</summary>
    string QuestionBefore() =>
        mItemData.ItemID switch
        {
            SkillReset => GetLanguageText("UI_Inventory_ForgetSkills"),
            MasteryReset => GetLanguageText("UI_Inventory_ForgetMastery"),
            var id
                when GExcelTableMgr.ItemSkillBookTable.TryGetData(id) is { } book && ConstSkill.GetSkillInfo(book.SkillID) is { } skill =>
                StringFormatKey("UI_Inventory_ReadBook", GetLanguageText(skill._skillData.Name), skill._skillLevel, skill._skillLevel + 1),
            _ => null,
        };

    [Callable]
    public void OnClick_RegistBtn()
    {
        // An item that fails the requirement is not registered, but the popup closes either way.
        if (ConstItem.CheckItemRequirement(mItemData))
            ConstItem.SendRegistPotionItem(mSN);
        OnClick_Close();
    }

    [Callable]
    public void OnClick_SellBtn()
    {
        OnClick_Close();
        PopupUseSale.Ask(mSN, mItemData, PopupUseSale.eOkType.Sale, ConstItem.GetItemAmount(mSN));
    }

    /// <summary>Warnings before the item is lost: it is rare, was improved, contains gems, or is needed for a set.</summary>
    public static string Warnings(TData_Item row, ITEM_INFO item, string gemsKey) =>
        (
            row.ItemQualityType > (int)eItemQualityType.Uncommon
                ? $"{Warning}{StringFormatKey("UI_Inventory_QualityWarning", ConstItem.ItemQualityToStringKOR(row.ItemQualityType))}[-]\n"
                : ""
        )
        + (ConstItem.IsWorkedOn(item) ? Warn("UI_Inventory_WorkedOn") : "")
        + (ConstItem.HasGem(item) ? Warn(gemsKey) : "")
        + (ConstCollection.IsNeededForSets([item]) ? Warn("UI_CollectionSet_Needed") : "");

    /// <summary>
    /// Ends with a line break, so that Warnings can join any number of these and the caller can put
    /// its question on the line below.
    /// </summary>
    public static string Warn(string key) => $"{Warning}{GetLanguageText(key)}[-]\n";

    [Callable]
    public void OnClick_DisassembleBtn()
    {
        // Looked up again because the warnings and the request need the item as it is held now.
        if (ConstItem.GetItemInfoBySN(mSN) is not { } held)
            return;
        GameMsgCore.Ask(
            GetLanguageText("UI_System_Notice"),
            Warnings(mItemData, held, "UI_Inventory_BreakSocketedGear") + GetLanguageText("UI_Inventory_EquipmentDisassembleConfirm"),
            () =>
            {
                // Runs after Yes. The popup has stayed open behind the question and closes only
                // now, so No returns the player to it.
                GamePacket.instance.SendReq_BreakItem([held.serial_number]);
                Unanswered.ShowWait();
                OnClick_Close();
            }
        );
    }

    [Callable]
    public void OnClick_StoragePushBtn()
    {
        ConstStorage.Func_PushItem(mSN, Amount);
        OnClick_Close();
    }

    [Callable]
    public void OnClick_StoragePullBtn()
    {
        ConstStorage.Func_PullItem(mSN, Amount);
        OnClick_Close();
    }

    [Callable]
    public void OnClick_UnBelong()
    {
        OnClick_Close();
        BlacksmithUIWnd2.SetToggleBtn(eBlacksmithTabType2.UnBelong, mSN);
    }

    [Callable]
    public void OnClick_RegistMarket()
    {
        OnClick_Close();
        PopupMarket_ItemInfo.Offer(mItemInfo);
    }

    [Callable]
    public void OnClick_EquipOrb()
    {
        OnClick_Close();
        // The orb's row tells which orb type to open the character window on; without a row the
        // click only closes the popup.
        if (GExcelTableMgr.ItemOrbTable.TryGetData(mItemData.ItemID) is { } orb)
            CharUIWnd.Open(CharUIWnd.eCharTab.Orb, orb.OrbType);
    }

    [Callable]
    public void OnClick_GemLevelUp()
    {
        OnClick_Close();
        PopupGemLevelUp.Open(mItemInfo, 0);
    }

    [Callable]
    public void OnClick_GemCompose()
    {
        OnClick_Close();
        PopupGemCompose.Open(mItemInfo, 0);
    }

    [Callable]
    public void OnClick_SkillBook()
    {
        OnClick_Close();
        if (GameUIWndMgr.TryGetWnd<SkillUIWnd>(nameof(SkillUIWnd)).Is(out var skills))
            skills.SetTabBtnLabel(1, mItemData.ItemID);
        GameUIWndMgr.instance.OpenWindow(eMenuType.Skill, true);
    }

    [Callable]
    public void OnClick_Remove()
    {
        OnClick_Close();
        // Remove asks for confirmation and looks the item up again, so nothing is deleted by this
        // click alone.
        PopupHasPeriodItem.Remove(mItemInfo);
    }

    [Callable]
    public void OnClick_Extension()
    {
        // Leaves this popup open, since nothing is sent until Yes is clicked in
        // PopupItemExtension. The list popup's extend button takes the same path with a list of
        // one.
        if (mItemInfo != null)
            PopupItemExtension.Ask([mItemInfo]);
    }
}
