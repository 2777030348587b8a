/*
 * Runs a skill slot of the battle pad and, as a second component, a skill icon in a window, with
 * cooldown, ready effect and rage gauge. InitSkillSlotButton must run first, since it finds the
 * widgets that the other methods use; SetSkillId then fills or empties the slot. Cooldown changes
 * go through SetSlotCoolTime into the skill's record, and DrawCoolTime reads the remaining time
 * back by skill id. UpdateTime moves that picture on and hands over to EndCoolTime when the time
 * is up. SkillCool leaves the counting to its CoolTimeSlot child and restarts its own effect when
 * that calls back.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>Skill button of the battle pad: icon, cooldown, whether my hero has enough mana, and for some skills how full his rage
/// is.</summary>
public sealed class SkillSlotButton : Component
{
    const string SPR_OPEN = "00_btn_pad_skill_on",
        SPR_LOCKED = "00_btn_pad_skill_off",
        READY = "UI_MainUI_SkillReady",
        RAGE_FULL = "UI_MainUI_Skill06";
    /// <summary>
    /// RageResource is the ResourceType that makes a skill use the rage gauge. Slots numbered
    /// FirstThatHides or higher disappear while closed, and lower ones stay visible with the locked
    /// background.
    /// </summary>
    const int RageResource = 4,
        FirstThatHides = 7;

    public PC_ShortCut mPcShortCut;
    public bool mIsButtonPressed;

    /// <summary>Whether the button was held in the last frame, by mouse or gamepad.</summary>
    public bool mIsHeld;

    Sprite mSprBack,
        mSprSkillIcon,
        mSprCoolTimeCompleteEffect,
        mSprMaskBlack,
        mSprRageGauge,
        mSprNotPayable;
    Label mTxtCoolTime;
    SceneObject mGoEffectRageFull,
        mEffectReady,
        mGoNext;
    /// <summary>
    /// Create_UIObj reads this, so it must be set before that runs.
    /// </summary>
    bool mIsNoCoolTimeSlot;
    /// <summary>
    /// Whole seconds now written in the label, or 0 when it is empty. DrawCoolTime compares with it
    /// to set the text only when the number changes.
    /// </summary>
    int mTempRemainSec;

    public int mSkillSlot { get; private set; }
    /// <summary>
    /// Below 1 the slot is empty, and mSkillInfo and mSkillActiveData are null.
    /// </summary>
    public int mSkillId { get; private set; }
    public SkillInfo mSkillInfo { get; private set; }
    public TData_SkillActive mSkillActiveData { get; private set; }
    public Button mButton { get; private set; }
    public SceneObject mGoButton { get; private set; }
    public Vector3 mOriginPos { get; private set; }

    /// <summary>Time at which the skill was cast whose cooldown is shown.</summary>
    public double _lastCastTime { get; private set; }

    public bool IsPressedOnScreen => Events.PressedObject.Is(out var held) && (held == mGoButton || held == Owner);

    public void InitSkillSlotButton(int skillSlot, bool bIsNoCoolTime)
    {
        (mSkillSlot, mIsNoCoolTimeSlot) = (skillSlot, bIsNoCoolTime);
        Create_UIObj();
        RefreshCoolTimeEffectIcon();
        // Comes last because it hides the button and effects that Create_UIObj has just found or
        // loaded.
        SetSkillId(0, false);
    }

    void Create_UIObj()
    {
        mOriginPos = Transform.LocalPosition;
        mSprBack = Get<Sprite>();
        // Inactive children count too, because an empty slot has its button switched off.
        mButton = GetInChildren<Button>(inactive: true);
        if (mButton == null)
            return;
        mGoButton = mButton.Owner;
        // The text is built from the current fields when the tip is asked for, so setting it once
        // is enough for later skills. Without a skill record the description is that of level 1.
        HoverTip.Set(
            mGoButton,
            () =>
                mSkillId > 0 && GExcelTableMgr.SkillTable.TryGetData(mSkillId) is { } row
                    ? $"{GetLanguageText(row.Name)}\n[b8b4a8]{ConstSkill.GetSkillDesc(row, mSkillInfo?._skillLevel ?? 1)}[-]"
                    : ""
        );
        mSprSkillIcon = mGoButton.Get<Sprite>();
        mSprNotPayable = GUtilCore.TryGetChild<Sprite>(mGoButton, "spr_no_mana");
        mGoNext = GUtilCore.TryGetChild(Owner, "next");
        // A slot without cooldown stops here, so its mask, seconds, rage gauge and ready effect
        // stay null. That is why later methods test these for null.
        if (mIsNoCoolTimeSlot)
            return;
        mSprCoolTimeCompleteEffect = GUtilCore.TryGetChild<Sprite>(mGoButton, "spr_icon_effect");
        mSprMaskBlack = GUtilCore.TryGetChild<Sprite>(mGoButton, "spr_mask_black");
        mTxtCoolTime = GUtilCore.TryGetChild<Label>(mGoButton, "txt_cooltime");
        mSprRageGauge = GUtilCore.TryGetChild<Sprite>(mGoButton, "spr_rage_gauge");
        Show(mSprCoolTimeCompleteEffect, false);
        ClearCoolTime();
        mEffectReady = LoadEffect(READY, Owner);
    }

    /// <summary>Loads a particle effect below a widget. It starts hidden and is drawn just above the widget's panel.</summary>
    public static SceneObject LoadEffect(string name, SceneObject parent)
    {
        var effect = GUtil.LoadUIEffect(name, parent, Vector3.Zero);
        if (effect == null)
            return null;
        effect.Transform.LocalScale = Vector3.One;
        effect.GetOrAdd<UIParticleRenderqueue>();
        effect.SetActive(false);
        return effect;
    }

    /// <summary>Shows or hides a particle effect, and loads it on first use.</summary>
    public static void ShowEffect(ref SceneObject effect, string name, SceneObject parent, bool shown)
    {
        // Hiding an effect that was not loaded yet loads nothing. The loaded object is kept in the
        // caller's field through the ref parameter.
        if (effect == null && shown)
            effect = LoadEffect(name, parent);
        if (effect != null && effect.Active != shown)
            effect.SetActive(shown);
    }

    /// <summary>
    /// Accepts null, because some slots lack some of the widgets.
    /// </summary>
    static void Show(Component part, bool shown)
    {
        if (part != null)
            part.Owner.SetActive(shown);
    }

    /// <summary>
    /// Switches the effect off with the slot, so that it doesn't play again when the slot is next
    /// enabled.
    /// </summary>
    protected override void OnDisabled() => GUtilCore.TrySetActive(mEffectReady, false);

    // ---- The skill

    public void SetSkillId(int skillId, bool bChangeFormTemp)
    {
        // Storing the empty id also makes a later call with the previous skill pass the equality
        // test below and fill the slot again.
        if (skillId < 1)
        {
            (mSkillId, mSkillInfo, mSkillActiveData) = (skillId, null, null);
            SetVisibleSkillButton(false);
            return;
        }
        if (skillId == mSkillId)
            return;
        (mSkillId, mSkillInfo, mSkillActiveData) = (
            skillId,
            ConstSkill.GetSkillInfo(skillId),
            GExcelTableMgr.SkillActiveTable.GetData(skillId)
        );
        // The button appears only if the skill has a record with both its general and its active
        // data.
        if (mSkillInfo is { _skillData: { } row, _skillActiveData: not null })
        {
            SetVisibleSkillButton(true);
            GUtil.SetUISpriteAtlasSpr(mSprSkillIcon, row.IconAtlas, row.IconSprite);
            // The button holds a sprite name of its own for its normal state, so it must get the
            // new icon as well.
            if (mButton != null)
                mButton.NormalSprite = row.IconSprite;
            // Undoes the locked background that ShowNext or SetOpenSkillSlot may have set. Slots 0
            // and 1 keep their own background.
            if (mSkillSlot > 1 && mSprBack != null)
                mSprBack.SpriteName = SPR_OPEN;
            PreLoadEffects();
        }
        else
            SetVisibleSkillButton(false);
        // Needs the new mSkillActiveData, which decides whether this skill uses rage.
        RefreshRageGauge();
    }

    // Loads the skill's hit effects when it is assigned, so that its first hit doesn't stutter.
    void PreLoadEffects()
    {
        foreach (var ability in GExcelTableMgr.SkillActiveAbilityTable.TryGetDataListById(mSkillId) ?? [])
            if (GExcelTableMgr.AbilityAttackTable.TryGetData(ability.AbilityID) is { } attack)
                PreLoadEffect(attack);
    }

    public void PreLoadEffect(TData_AbilityAttack ability)
    {
        PreLoadEffectParse(ability.HitVFX);
        PreLoadEffectParse(ability.CriticalHitVFX);
    }

    public void PreLoadEffectParse(string param)
    {
        // The parse must come first, because it yields the bundle and asset that form the pool
        // key. A text that can't be parsed, a missing spawner or a key that it already knows ends
        // the method.
        if (
            !BaseEntity.PreloadEffectWithParam(param, out var bundle, out var asset)
            || SpawnerMgr.instance == null
            || SpawnerMgr.instance.IsSpawn($"{bundle}_{asset}")
        )
            return;
        // Takes one instance and returns it at once, so that the pool holds it before the first
        // hit.
        SpawnerMgr.DeSpawn(SpawnerMgr.instance.GetGameObject(bundle, asset));
    }

    public void SetVisibleSkillButton(bool toggle)
    {
        GUtilCore.TrySetActive(mGoButton, toggle);
        if (toggle)
            return;
        // The loaded effects hang below the slot and not below the button, so switching off the
        // button would leave them visible. Showing the button doesn't bring them back:
        // RefreshRageGauge and EndCoolTime do that.
        Show(mSprRageGauge, false);
        GUtilCore.TrySetActive(mGoEffectRageFull, false);
        GUtilCore.TrySetActive(mEffectReady, false);
    }

    public void SetOpenSkillSlot(bool isOpen)
    {
        // For example, a closed slot 6 stays visible with the locked background, while a closed
        // slot 7 is hidden.
        Owner.SetActive(isOpen || mSkillSlot < FirstThatHides);
        if (mSprBack != null)
            mSprBack.SpriteName = isOpen ? SPR_OPEN : SPR_LOCKED;
    }

    /// <summary>Shows in an empty slot which skill will come here, and at what level.</summary>
    public void ShowNext(TData_ClassSkill next)
    {
        if (mGoNext == null)
            return;
        // A null entry and a skill that is missing from the table both end with the preview
        // hidden.
        var skill = next == null ? null : GExcelTableMgr.SkillTable.TryGetData(next.SkillID);
        mGoNext.SetActive(skill != null);
        if (skill == null)
            return;
        if (mSprBack != null)
            mSprBack.SpriteName = SPR_LOCKED;
        GUtil.SetUISpriteAtlasSpr(mGoNext, "icon", skill.IconAtlas, skill.IconSprite);
        GUtil.SetUILabelText(mGoNext, "txt_level", StringFormatKey("UI_Char_Level", next.LearnSkillLevel));
        HoverTip.Set(mGoNext, () => $"{GetLanguageText(skill.Name)}\n[b8b4a8]{StringFormatKey("UI_Item_Level", next.LearnSkillLevel)}[-]");
    }

    // ---- Cooldown. It is stored in the skill's record, so that all windows show the same.

    public bool IsReadySlot() => mIsNoCoolTimeSlot || mSkillInfo == null || mSkillInfo.IsReadySkill();

    public void SetSlotCoolTime(float tmCoolMax, double lastCastTime)
    {
        // An empty slot has no record to keep a cooldown in, so the call does nothing.
        if (mSkillInfo == null)
            return;
        // The record must be written before DrawCoolTime, which asks ConstSkill for the remaining
        // time instead of using these arguments.
        mSkillInfo.SetCoolTime(tmCoolMax, lastCastTime);
        _lastCastTime = lastCastTime;
        DrawCoolTime();
        RefreshCoolTimeEffectIcon();
    }

    /// <summary>
    /// Gets only a length, so the cooldown counts from the present moment of Clock.Real.
    /// </summary>
    public void SyncServerCoolTime(float tmCoolTimeMax) => SetSlotCoolTime(tmCoolTimeMax, Clock.Real);

    public void RestoreCoolTime(double lastCastTime)
    {
        // Keeps the length that the record holds and replaces only the time of the cast.
        if (mSkillInfo != null)
            SetSlotCoolTime(mSkillInfo.GetCurrentSkillCoolTime, lastCastTime);
    }

    public void UpdateTime()
    {
        Show(mSprNotPayable, mSkillInfo != null && !mSkillInfo.CanPaySkillCostValue());
        // A cast time of 0 means that no cooldown is running. Without this test an idle skill,
        // which has no time left either, would end its cooldown and flash on each call.
        if (mSkillInfo is { _lastCastTime: > 0 } && mSkillInfo.GetRemainCoolTime() <= 0)
            EndCoolTime();
        else
            DrawCoolTime();
    }

    public void EndCoolTime()
    {
        // Clears the cast time in the manager and in the record, so that UpdateTime doesn't find
        // the same cooldown finished again.
        ConstSkill._skillInfoMgr.LastCastTimeClear(mSkillId);
        SetSlotCoolTime(0, 0);
        ClearCoolTime();
        // The cooldown is over by now in any case. Only the effect is left out when the slot, its
        // icon or its background can't be seen.
        if (
            !Owner.ActiveInHierarchy
            || mSprSkillIcon == null
            || mSprSkillIcon.Alpha <= 0
            || mSprBack == null
            || mSprBack.Alpha <= 0
            || mEffectReady == null
        )
            return;
        // Switching off and on restarts the effect even if it is still active from the last time.
        mEffectReady.SetActive(false);
        mEffectReady.SetActive(true);
        PlayCompleteEffect();
    }

    public void DrawCoolTime()
    {
        var left = ConstSkill.GetSkillRemainCoolTime(mSkillId);
        if (left <= 0)
        {
            ClearCoolTime();
            return;
        }
        if (mSprMaskBlack != null && mSprBack != null)
        {
            Show(mSprMaskBlack, true);
            mSprMaskBlack.Fill = ConstSkill.GetSkillRemainCoolTimeRate(mSkillId);
        }
        // Rounds up, so 2.1 seconds left show as 3 and 0.4 as 1. The result is at least 1 here and
        // so differs from the 0 that ClearCoolTime stores, which means that a new cooldown always
        // writes its first number.
        var seconds = (int)MathF.Ceiling(left);
        if (mTxtCoolTime != null && seconds != mTempRemainSec)
            mTxtCoolTime.Text = (mTempRemainSec = seconds).ToString(CultureInfo.InvariantCulture);
    }

    void ClearCoolTime()
    {
        Show(mSprMaskBlack, false);
        mTempRemainSec = 0;
        if (mTxtCoolTime != null)
            mTxtCoolTime.Text = "";
    }

    /// <summary>
    /// Gives the flash the same picture as the icon. SetSlotCoolTime calls it, so the copy is
    /// renewed whenever a cooldown is set.
    /// </summary>
    public void RefreshCoolTimeEffectIcon()
    {
        if (mSprSkillIcon != null && mSprCoolTimeCompleteEffect != null)
            (mSprCoolTimeCompleteEffect.Atlas, mSprCoolTimeCompleteEffect.SpriteName) = (mSprSkillIcon.Atlas, mSprSkillIcon.SpriteName);
    }

    public void PlayCompleteEffect() => CoolTimeSlot.Flash(mSprCoolTimeCompleteEffect);

    // ---- Rage

    public void RefreshRageGauge()
    {
        if (mSprRageGauge == null)
            return;
        // In a safety zone the gauge and the full effect stay hidden, even for a skill that uses
        // rage.
        var uses = mSkillActiveData is { ResourceType: RageResource } && !BattleInfoMgr.instance._isSafetyZone;
        // A maximum of 0 gives the rate 0 instead of a division by zero.
        var rate =
            uses && GetMyCharInfo().GetStatValue(STAT_TYPE.MaxRage) is > 0 and var most
                ? GetMyCharInfo().GetStatValue(STAT_TYPE.Rage) / most
                : 0;
        if (rate >= 1)
            LoadUIEffect_Ultimate();
        // Gauge and effect exclude each other: below 1 the gauge shows, and from 1 on the effect
        // takes its place.
        GUtilCore.TrySetActive(mGoEffectRageFull, rate >= 1);
        Show(mSprRageGauge, uses && rate < 1);
        mSprRageGauge.Fill = rate;
    }

    public void LoadUIEffect_Ultimate()
    {
        if (mGoEffectRageFull == null)
            mGoEffectRageFull = LoadEffect(RAGE_FULL, Owner);
    }
}

/// <summary>Skill icon in a window, with its cooldown and a flash when that ends.</summary>
public sealed class SkillCool : Component
{
    Sprite mSprIcon,
        mSprIconSkill;
    SceneObject mEffectReady;

    public CoolTimeSlot _coolTimeSlot { get; private set; }

    protected override void OnCreated() => CreateUI();

    protected override void OnDisabled() => GUtilCore.TrySetActive(mEffectReady, false);

    public void CreateUI()
    {
        // The found slot marks the work as done, so further calls don't set up the callback again.
        if (_coolTimeSlot != null)
            return;
        mSprIcon = Get<Sprite>();
        _coolTimeSlot = GetInChildren<CoolTimeSlot>(inactive: true);
        if (_coolTimeSlot == null)
            return;
        mSprIconSkill = _coolTimeSlot.Get<Sprite>();
        // The slot reports the end of its cooldown here, which is how CoolTimeEnd gets to run.
        _coolTimeSlot.callback = CoolTimeEnd;
        LoadUIEffect();
    }

    public void LoadUIEffect()
    {
        if (mEffectReady == null)
            mEffectReady = SkillSlotButton.LoadEffect("UI_MainUI_SkillReady", Owner);
    }

    public void SetCoolTime(float coolTimeMax, double lastCastTime)
    {
        // A length of 0 or less is ignored and doesn't stop a running cooldown. EndCoolTime does
        // that.
        if (coolTimeMax > 0 && _coolTimeSlot != null)
            _coolTimeSlot.SetCoolTime(coolTimeMax, lastCastTime);
    }

    public void EndCoolTime()
    {
        if (_coolTimeSlot != null)
            _coolTimeSlot.EndCoolTime();
    }

    /// <summary>
    /// Without a CoolTimeSlot there is nothing to wait for, so the skill counts as ready.
    /// </summary>
    public bool IsReadySlot() => _coolTimeSlot == null || _coolTimeSlot.IsReadySlot();

    public void CoolTimeEnd()
    {
        // The outer icon may be missing, but if it exists it must be visible. The skill's own icon
        // must exist and be visible.
        if (
            mEffectReady == null
            || !Owner.ActiveInHierarchy
            || mSprIcon != null && mSprIcon.Alpha <= 0
            || mSprIconSkill == null
            || mSprIconSkill.Alpha <= 0
        )
            return;
        mEffectReady.SetActive(false);
        mEffectReady.SetActive(true);
    }
}

public enum eSkillSlotButtonType
{
    None,
    Attack,
    Skill,
}
