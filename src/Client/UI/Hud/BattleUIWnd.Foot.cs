/*
 * Finds the potion, mount and transformation buttons and keeps their availability, place, effects
 * and cooldowns up to date. CreateFoot has to run first, as it fills the fields that the other
 * methods test for null and gathers the cooldown overlays in mCoolTimeSlotList. FollowCooling
 * carries cooldowns from Riding and ItemActions to the mount and potion overlays. The time of a
 * shape takes another path: SetChangeformButtonToggle writes it to the skill manager, to the
 * overlay on the button and to BattleUIChangeform, which counts down the short delay.
 */
namespace Vandor.Client;

// Buttons at the bottom of the screen: potions, mount and transformation.
public partial class BattleUIWnd
{
    const int ShapeShop = 180000000;
    const string TOGGLE_EFFECT = "UI_Ingame_Changeform";

    /// <summary>
    /// The order fixes the index used throughout: 0 is HP and 1 is MP, in step with PotionAt and
    /// _goShopHints.
    /// </summary>
    static readonly ePotionType[] Drinks = [ePotionType.HP, ePotionType.MP];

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
            potion.Type = Drinks[i];
            // Called here so that _coolTimeSlot is filled before the next line reads it, even if
            // the component's own creation hook hasn't run yet.
            potion.CreateUI();
            waits.Add(potion._coolTimeSlot);
            _goShopHints[i] = GUtilCore.TryGetChild(potion.Owner, "txt_go_shop");
        }
        // Buttons or overlays that weren't found are left out, so the list holds no null entries.
        mCoolTimeSlotList = [.. waits.Where(wait => wait != null)];
    }

    /// <summary>
    /// Searches inactive children as well, so an overlay that is hidden at this moment is still
    /// found.
    /// </summary>
    static CoolTimeSlot WaitOf(Button button) => button == null ? null : button.GetInChildren<CoolTimeSlot>(inactive: true);

    BattleUIPotion PotionAt(int index) => index == 0 ? _cUIPotionItem_1 : _cUIPotionItem_2;

    static SceneObject LoadUIEffect_MainToggle(Button button) =>
        button == null ? null : SkillSlotButton.LoadEffect(TOGGLE_EFFECT, button.Owner);

    // The effects are synchronised, so that they pulse together.
    static void ShowEffect(SceneObject effect, bool shown)
    {
        // Returning when nothing changes keeps repeated refreshes from restarting the particles of
        // an effect that is already visible.
        if (effect == null || effect.Active == shown)
            return;
        effect.SetActive(shown);
        if (shown)
            GUtilCore.PlayParticleWithSyncSeconds(GUtilCore.TryGetChild<ParticleSystem>(effect, "Ring"), true, 2);
    }

    public void SetMountActiveEffectVisible(bool shown) => ShowEffect(mGoMountEffect, shown);

    public void SetChangeformActiveEffectVisible(bool shown) => ShowEffect(mGoChangeformEffect, shown);

    public void SetMountButtonToggle(bool shown) => SetMountActiveEffectVisible(shown);

    // ---- Positions and availability

    public void SetPotionButtonVisible(bool shown)
    {
        // Moves the pair together or not at all: if one slot is missing, the other stays where it
        // is.
        if (_cUIPotionItem_1 == null || _cUIPotionItem_2 == null)
            return;
        Glide(_cUIPotionItem_1.Owner, AtFoot(POSITION_BTN_POTION1_DEFAULT, POSITION_BTN_POTION1_AUTO));
        Glide(_cUIPotionItem_2.Owner, AtFoot(POSITION_BTN_POTION2_DEFAULT, POSITION_BTN_POTION2_AUTO));
    }

    public void SetMountButtonVisible(bool shown)
    {
        if (mBtnMount == null)
            return;
        // The button needs both conditions. Where mounts are forbidden the reason is NoMountHere;
        // where they are allowed but shown is false, it is NoMountInShape. Dim has to follow,
        // because it reads the button's Interactable.
        WhyNot.Set(mBtnMount, shown && Rules._isMountable, Rules._isMountable ? "GameMsgText_NoMountInShape" : "GameMsgText_NoMountHere");
        Dim(mBtnMount, "icon");
        Glide(mBtnMount.Owner, AtFoot(POSITION_BTN_MOUNT_DEFAULT, POSITION_BTN_MOUNT_AUTO));
    }

    public void SetChangeformButtonVisible(bool shown)
    {
        if (mBtnChangeform == null)
            return;
        // Sprite, reason and icon change only when the rule differs from the button's state. The
        // glide below is outside this test, since the place can change while the rule stays the
        // same.
        if (mBtnChangeform.Interactable != Rules._isFormChangeable)
        {
            mBtnChangeform.Interactable = Rules._isFormChangeable;
            WhyNot.Tell(mBtnChangeform, Rules._isFormChangeable ? null : GetLanguageText("GameMsgText_NoFormHere"));
            mBtnChangeform.NormalSprite = Rules._isFormChangeable ? "00_btn_pad_changeform_on" : "00_btn_pad_changeform_off";
            Dim(mBtnChangeform, "icon");
        }
        Glide(mBtnChangeform.Owner, AtFoot(POSITION_BTN_CHANGEFORM_DEFAULT, POSITION_BTN_CHANGEFORM_AUTO));
    }

    /// <summary>Dims the icon of a disabled button, which by itself darkens only its frame.</summary>
    static void Dim(Button button, string icon) => GUtilCore.GetChild<Sprite>(button.Owner, icon).Alpha = button.Interactable ? 1 : 0.35f;

    // ---- Potions

    /// <summary>Starts the cooldown display of the mount and potion buttons when a new cooldown has begun.</summary>
    void FollowCooling()
    {
        Follow(mMountCooltime, Riding.Cooling);
        for (var i = 0; i < Drinks.Length; i++)
            if (PotionAt(i).Is(out var potion))
                Follow(potion._coolTimeSlot, ItemActions.CoolingOf(Drinks[i]));

        static void Follow(CoolTimeSlot slot, (float Seconds, double Since) cooling)
        {
            // Passes on a cooldown that the slot doesn't show yet and that hasn't run out. With a
            // start of 50 and a length of 10, a slot whose last cast was at 20 is set at time 55
            // but left alone at 61.
            if (slot != null && slot._lastCastTime != cooling.Since && Clock.Real < cooling.Since + cooling.Seconds)
                slot.SetCoolTime(cooling.Seconds, cooling.Since);
        }
    }

    public void RefreshPotions()
    {
        PotionItemUpdate();
        RefreshGoShop();
    }

    /// <summary>Shows the current potions in the two quick slots.</summary>
    public void PotionItemUpdate()
    {
        for (var i = 0; i < Drinks.Length; i++)
        {
            if (!PotionAt(i).Is(out var button))
                continue;
            // WhyNone is null when potions may be used. Otherwise its text both disables the
            // button and serves as the reason given, and Dim then reads the new state.
            button.Get<Button>().Interactable = ItemActions.WhyNone == null;
            WhyNot.Tell(button.Get<Button>(), ItemActions.WhyNone);
            Dim(button.Get<Button>(), "spr_potion");
            // A type without a linked potion empties its slot, so an icon from an earlier link
            // doesn't stay behind.
            if (ItemActions.LinkedPotion(Drinks[i]) is { } potion)
                button.RefreshPotion(potion);
            else
                button.InitPotion();
        }
    }

    public void RefreshGoShop()
    {
        // The hint depends on owning a potion of the type, not on one being linked to the slot.
        for (var i = 0; i < Drinks.Length; i++)
            GUtilCore.TrySetActive(_goShopHints[i], !ConstItem.IsHavePotion((int)Drinks[i]));
    }

    [Callable]
    public void OnClick_Item_1() => DrinkByHand(0);

    [Callable]
    public void OnClick_Item_2() => DrinkByHand(1);

    void DrinkByHand(int index)
    {
        // Drinking can change what is owned, so the hints are refreshed afterwards.
        ItemActions.DrinkPotion(Drinks[index]);
        RefreshGoShop();
    }

    // ---- Mount

    [Callable]
    public void OnClick_Mount()
    {
        RefreshGoShop();
        Riding.Toggle();
    }

    // ---- Transformation

    [Callable]
    public void OnClick_Changeform()
    {
        RefreshGoShop();
        // The hints above are refreshed even without a hero; everything below needs one.
        if (GetCurrentPlayer() == null)
            return;
        // The shortcut key also calls this method while the button is disabled.
        if (!Rules._isFormChangeable)
            GameMsgCore.instance.Show_GameMsgText(GetLanguageText("GameMsgText_NoFormHere"));
        else if (ConstCollection.IsHaveCollectionItem(eItemType.Changeform))
            PopupChangeform.Toggle();
        else
            ItemActions.OfferShop("Popup_GotoChangeform_Shop", ShapeShop);
    }

    /// <summary>Updates the button when my hero is transformed or back to normal. remainTime is the seconds left, or -1 if
    /// unknown.</summary>
    public void SetChangeformButtonToggle(bool isChangeform, float remainTime)
    {
        if (!isChangeform)
        {
            // This must come before EndCooltime, which looks at the overlay's last cast time to
            // decide whether the label for the remaining time stays visible.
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
        // The effect follows isChangeform alone, even if no item or level row was found and no
        // time could be shown.
        SetChangeformActiveEffectVisible(isChangeform);
    }

    /// <summary>
    /// Works out when the shape began and hands that start to the skill manager and the overlay,
    /// then starts, keeps or ends the short delay.
    /// </summary>
    void ShowShapeTime(float duration, float remainTime)
    {
        var (now, isKnown) = (Clock.Real, remainTime != -1);
        // With a duration of 60 and 45 seconds left at time 1000, the shape began at 985. If the
        // rest is unknown, a stored start other than 0 is used, so a repeated call doesn't restart
        // the countdown; otherwise it begins now.
        var last =
            isKnown ? now - (duration - remainTime)
            : Skills.LastCastTimeGet(ConstSkill.KEY_SKILL_ID_CHANGEFORM) is not 0 and var begun ? begun
            : now;
        Skills.LastCastTimeSet(ConstSkill.KEY_SKILL_ID_CHANGEFORM, last);
        if (_changeformCooltime != null)
            _changeformCooltime.SetCoolTime(duration, last);
        // A running delay is replaced only by a known rest above 0. An unknown or used-up rest
        // leaves it to finish by itself.
        if (cUIChangeform == null || cUIChangeform._isCooltime && (!isKnown || remainTime <= 0))
            return;
        // Time already spent in the shape counts towards the delay. If 3 seconds are configured, a
        // shape begun 1 second ago waits 2 more, while one begun 15 seconds ago gives -12 and ends
        // the delay at once.
        var delay = ConstDataMgr.GetDesignerConfigValue("Changeform_Delay_Time_Sec", 0f) - (float)(now - last);
        if (delay > 0)
            cUIChangeform.StartCooltime(delay);
        else
            cUIChangeform.EndCooltime();
    }

    /// <summary>Whether the short wait after a transformation is still running.</summary>
    public bool IsChangeformCooltime() => cUIChangeform != null && cUIChangeform._isCooltime;
}
