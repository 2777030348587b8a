namespace Vandor.Client;

// Potions, the mount and other shapes, at the foot of the screen.
public sealed partial class BattleUIWnd
{
    const int PotionShop = 70000001,
        MountShop = 160000000,
        ShapeShop = 180000000;
    const string TOGGLE_EFFECT = "UI_Ingame_Changeform";

    // What differs between the two flasks.
    readonly record struct Drink(ePotionType Type, STAT_TYPE Stat, STAT_TYPE Most, string Full, string Sound, string Shop, int SkillId);

    static readonly Drink[] Drinks =
    [
        new(
            ePotionType.HP,
            STAT_TYPE.HP,
            STAT_TYPE.MaxHP,
            "GameMsgText_Hpfull",
            "UI_HP_01",
            "Popup_GotoRecorveryPotion_Shop",
            ConstSkill.KEY_SKILL_ID_POTION_1
        ),
        new(
            ePotionType.MP,
            STAT_TYPE.MP,
            STAT_TYPE.MaxMP,
            "GameMsgText_Manafull",
            "UI_HP_02",
            "Popup_GotoManaPotion_Shop",
            ConstSkill.KEY_SKILL_ID_POTION_2
        ),
    ];

    readonly float[] _potionCoolTimes = [GConsts.GLOBAL_POTION_COOLTIME, GConsts.GLOBAL_POTION_COOLTIME];
    readonly SceneObject[] _goShopHints = new SceneObject[2];
    CoolTimeSlot mMountCooltime;
    BattleUIChangeform cUIChangeform;
    Button mBtnMount,
        mBtnChangeform;
    SceneObject mGoMountEffect,
        mGoChangeformEffect;

    public BattleUIPotion _cUIPotionItem_1 { get; private set; }
    public BattleUIPotion _cUIPotionItem_2 { get; private set; }
    public CoolTimeSlot _changeformCooltime { get; private set; }

    /// <summary>I want to ride, or to get off, as soon as I can.</summary>
    public bool mIsReserveInputMount { get; set; }

    void CreateFoot()
    {
        (mBtnMount, mBtnChangeform) = (
            GUtilCore.GetChild<Button>(mGoCentre, "btn_mount"),
            GUtilCore.GetChild<Button>(mGoCentre, "btn_changeform")
        );
        (mMountCooltime, _changeformCooltime) = (WaitOf(mBtnMount), WaitOf(mBtnChangeform));
        (mGoMountEffect, mGoChangeformEffect) = (LoadUIEffect_MainToggle(mBtnMount), LoadUIEffect_MainToggle(mBtnChangeform));
        cUIChangeform = mBtnChangeform == null ? null : mBtnChangeform.Get<BattleUIChangeform>();
        (_cUIPotionItem_1, _cUIPotionItem_2) = (
            GUtilCore.GetChild<BattleUIPotion>(mGoCentre, "btn_potion_1"),
            GUtilCore.GetChild<BattleUIPotion>(mGoCentre, "btn_potion_2")
        );
        var waits = new List<CoolTimeSlot> { _changeformCooltime, mMountCooltime };
        for (var i = 0; i < Drinks.Length; i++)
        {
            if (!PotionAt(i).Is(out var potion))
                continue;
            potion.SetSlotIndex(i + 1);
            potion.CreateUI();
            waits.Add(potion._coolTimeSlot);
            _goShopHints[i] = GUtilCore.TryGetChild(potion.Owner, "txt_go_shop");
        }
        mCoolTimeSlotList = [.. waits.Where(wait => wait != null)];
    }

    static CoolTimeSlot WaitOf(Button button) => button == null ? null : button.GetInChildren<CoolTimeSlot>(inactive: true);

    BattleUIPotion PotionAt(int index) => index == 0 ? _cUIPotionItem_1 : _cUIPotionItem_2;

    static SceneObject LoadUIEffect_MainToggle(Button button) =>
        button == null ? null : SkillSlotButton.LoadEffect(TOGGLE_EFFECT, button.Owner);

    // All of them pulse together.
    static void ShowEffect(SceneObject effect, bool shown)
    {
        if (effect == null || effect.Active == shown)
            return;
        effect.SetActive(shown);
        if (shown)
            GUtilCore.PlayParticleWithSyncSeconds(GUtilCore.TryGetChild<ParticleSystem>(effect, "Ring"), true, 2);
    }

    public void SetMountActiveEffectVisible(bool shown) => ShowEffect(mGoMountEffect, shown);

    public void SetChangeformActiveEffectVisible(bool shown) => ShowEffect(mGoChangeformEffect, shown);

    public void SetMountButtonToggle(bool shown) => SetMountActiveEffectVisible(shown);

    // ---- Their places, and whether they can be used here

    public void SetPotionButtonVisible(bool shown)
    {
        if (_cUIPotionItem_1 == null || _cUIPotionItem_2 == null)
            return;
        Glide(_cUIPotionItem_1.Owner, AtFoot(POSITION_BTN_POTION1_DEFAULT, POSITION_BTN_POTION1_AUTO));
        Glide(_cUIPotionItem_2.Owner, AtFoot(POSITION_BTN_POTION2_DEFAULT, POSITION_BTN_POTION2_AUTO));
    }

    public void SetMountButtonVisible(bool shown)
    {
        if (mBtnMount == null)
            return;
        mBtnMount.Interactable = shown && Rules._isMountable;
        Glide(mBtnMount.Owner, AtFoot(POSITION_BTN_MOUNT_DEFAULT, POSITION_BTN_MOUNT_AUTO));
    }

    public void SetChangeformButtonVisible(bool shown)
    {
        if (mBtnChangeform == null)
            return;
        if (mBtnChangeform.Interactable != Rules._isFormChangeable)
        {
            mBtnChangeform.Interactable = Rules._isFormChangeable;
            mBtnChangeform.NormalSprite = Rules._isFormChangeable ? "00_btn_pad_changeform_on" : "00_btn_pad_changeform_off";
        }
        Glide(mBtnChangeform.Owner, AtFoot(POSITION_BTN_CHANGEFORM_DEFAULT, POSITION_BTN_CHANGEFORM_AUTO));
    }

    // ---- Potions

    void ReadPotionCoolTimes()
    {
        for (var i = 0; i < Drinks.Length; i++)
            if (GExcelTableMgr.SkillActiveTable.TryGetData(Drinks[i].SkillId) is { CooldownTime: > 0 } row)
                _potionCoolTimes[i] = row.CooldownTime;
    }

    void RefreshPotions()
    {
        PotionItemUpdate();
        RefreshGoShop();
    }

    /// <summary>What lies in the two quick slots.</summary>
    public void PotionItemUpdate()
    {
        for (var i = 0; i < Drinks.Length; i++)
        {
            if (!PotionAt(i).Is(out var button))
                continue;
            if (LinkedPotion(Drinks[i].Type) is { } potion)
                button.RefreshPotion(potion);
            else
                button.InitPotion();
        }
    }

    static ITEM_INFO LinkedPotion(ePotionType type) =>
        ConstItem
            .GetCurrentItemList()
            .FindLast(item =>
                item.amount > 0
                && item.symboliclink_info_list.Exists(link => link.symboliclink_category == SYMBOLICLINK_CATEGORY.CONSUMPTION)
                && GExcelTableMgr.ItemPotionTable.TryGetData(item.item_id) is { } row
                && row.PotionType == (int)type
            );

    public void RefreshGoShop()
    {
        for (var i = 0; i < Drinks.Length; i++)
            GUtilCore.TrySetActive(_goShopHints[i], !ConstItem.IsHavePotion((int)Drinks[i].Type));
    }

    [Callable]
    public void OnClick_Item_1() => DrinkByHand(0);

    [Callable]
    public void OnClick_Item_2() => DrinkByHand(1);

    void DrinkByHand(int index)
    {
        if (GetCurrentPlayer() == null)
            return;
        var drink = Drinks[index];
        if (PotionAt(index).Is(out var button) && GetCurrentPlayer().Owner.ActiveInHierarchy)
        {
            if (button._potionInfo != null)
            {
                if (GetMyStatInfo(drink.Stat) >= GetMyStatInfo(drink.Most))
                {
                    Tell(drink.Full);
                    return;
                }
                if (!TryDrink(index))
                    Tell("GameMsgText_Cooldown");
            }
            else if (ConstItem.IsHavePotion((int)drink.Type))
            {
                if (GameUIWndMgr.TryGetWnd<InventoryUIWnd>(nameof(InventoryUIWnd)).Is(out var bag))
                    bag.mInvenTabType = eInvenTabType.Consumable;
                GameUIWndMgr.instance.OpenWindow(eMenuType.Inventory, true);
            }
            else
                OfferShop(drink.Shop, PotionShop);
        }
        RefreshGoShop();
    }

    bool TryDrink(int index)
    {
        var (button, drink) = (PotionAt(index), Drinks[index]);
        if (GetCurrentPlayer().IsDead() || !button.IsReadySlot())
            return false;
        button.StartPotionCool(_potionCoolTimes[index], GUtilCore.GetRealTime());
        SoundMgr.instance.PlaySoundEffect(drink.Sound);
        GamePacket.instance.SendReq_UseItem(button._potionInfo.serial_number, 1, button._potionInfo.item_container_category);
        return true;
    }

    /// <summary>For one that is drunk out of the bag: says why not, or begins the wait.</summary>
    public bool BeginDrink(ePotionType type)
    {
        var index = Array.FindIndex(Drinks, drink => drink.Type == type);
        if (index < 0)
            return true;
        if (GetMyStatInfo(Drinks[index].Stat) >= GetMyStatInfo(Drinks[index].Most))
        {
            GameMsgCore.Notice(Drinks[index].Full);
            return false;
        }
        if (!PotionAt(index).Is(out var button))
            return true;
        if (!button.IsReadySlot())
        {
            GameMsgCore.Notice("GameMsgText_Cooldown");
            return false;
        }
        button.StartPotionCool(_potionCoolTimes[index], GUtilCore.GetRealTime());
        return true;
    }

    /// <summary>Before it is too late, as far as the player wants that. Never a word, never a window: it may happen in a fight.</summary>
    public void DrinkInTime()
    {
        if (GetCurrentPlayer() == null || GetCurrentPlayer().IsDead() || !Rules._isPotionUsable)
            return;
        for (var i = 0; i < Drinks.Length; i++)
        {
            var (now, most) = (GetMyStatInfo(Drinks[i].Stat), GetMyStatInfo(Drinks[i].Most));
            var rate = i == 0 ? SettingUIOptions._hpPotionAutoRate : SettingUIOptions._manaPotionAutoRate;
            if (most > 0 && now < most * rate && PotionAt(i).Is(out var button) && button._potionInfo != null)
                TryDrink(i);
        }
    }

    static void OfferShop(string question, int identifyKey) =>
        GameMsgCore.Ask(GetLanguageText("UI_System_Notice"), GetLanguageText(question), () => PopupTopMenu.OpenShopPage(identifyKey));

    // ---- Riding

    [Callable]
    public void OnClick_Mount()
    {
        var me = GetCurrentPlayer();
        if (me == null)
            return;
        if (!me._isModelVehicle && me.MyPlayerController.IsFighting)
        {
            Tell("GameMsgNotice_Collection_NotMount");
            return;
        }
        RefreshGoShop();
        if (!IsReady_MountSlot())
        {
            Tell("GameMsgText_Cooldown");
            return;
        }
        if (ConstCollection.GetRegistedCollectionItem(eItemType.Mount, 0) == null)
        {
            if (!ConstCollection.IsHaveCollectionItem(eItemType.Mount))
            {
                OfferShop("Popup_Gotomount_Shop", MountShop);
                return;
            }
            Tell("UI_CommonText_NeedToEquipMount");
        }
        SoundMgr.instance.PlaySoundEffect("UI_Vehicle");
        mIsReserveInputMount = !mIsReserveInputMount;
    }

    public bool IsReady_MountSlot() =>
        GetCurrentPlayer().Is(out var me)
        && (me._isModelVehicle || !me.MyPlayerController.IsFighting)
        && (mMountCooltime == null || mMountCooltime.IsReadySlot());

    public void StartCooltime_Mount()
    {
        if (
            mMountCooltime != null
            && ConstCollection.GetRegistedCollectionItem(eItemType.Mount, 0) is { } mount
            && GExcelTableMgr.ItemMountLevelTable.TryGetData(mount.item_id, mount.equipment_level) is { } level
        )
            mMountCooltime.SetCoolTime(level.CooldownTime, GUtilCore.GetRealTime());
    }

    // ---- Another shape

    [Callable]
    public void OnClick_Changeform()
    {
        RefreshGoShop();
        if (GetCurrentPlayer() == null)
            return;
        if (ConstCollection.IsHaveCollectionItem(eItemType.Changeform))
            PopupChangeform.Toggle();
        else
            OfferShop("Popup_GotoChangeform_Shop", ShapeShop);
    }

    /// <summary>With the seconds that the shape still lasts, or -1 when nothing new is known of them.</summary>
    public void SetChangeformButtonToggle(bool isChangeform, float remainTime)
    {
        if (!isChangeform)
        {
            if (_changeformCooltime != null)
                _changeformCooltime.SetCoolTime(0, 0);
            Skills.LastCastTimeClear(ConstSkill.KEY_SKILL_ID_CHANGEFORM);
            Skills.LastCastTimeClearAllChangeformSkill();
            if (cUIChangeform != null)
                cUIChangeform.EndCooltime();
        }
        else if (
            GetCurrentPlayer() != null
            && GetCurrentPlayer()._itemInfoChangeform is { } item
            && GExcelTableMgr.ItemChangeformLevelTable.TryGetData(item.item_id, Math.Max(1, item.equipment_level)) is { } level
        )
            ShowShapeTime(level.Duration, remainTime);
        SetChangeformActiveEffectVisible(isChangeform);
    }

    void ShowShapeTime(float duration, float remainTime)
    {
        var (now, isKnown) = (GUtilCore.GetRealTime(), remainTime != -1);
        var last =
            isKnown ? now - (duration - remainTime)
            : Skills.LastCastTimeGet(ConstSkill.KEY_SKILL_ID_CHANGEFORM) is not 0 and var begun ? begun
            : now;
        Skills.LastCastTimeSet(ConstSkill.KEY_SKILL_ID_CHANGEFORM, last);
        if (_changeformCooltime != null)
            _changeformCooltime.SetCoolTime(duration, last);
        if (cUIChangeform == null || cUIChangeform._isCooltime && (!isKnown || remainTime <= 0))
            return;
        var delay = ConstDataMgr.GetDesignerConfigValue("Changeform_Delay_Time_Sec", 0f) - (now - last);
        if (delay > 0)
            cUIChangeform.StartCooltime(delay);
        else
            cUIChangeform.EndCooltime();
    }

    /// <summary>A short while after a change nobody changes again.</summary>
    public bool IsChangeformCooltime() => cUIChangeform != null && cUIChangeform._isCooltime;
}
