/*
 * Draws two kinds of button state: a potion slot that swaps a default icon for an item's icon and
 * amount, and the delay text shown after a transformation. Both look up their child widgets in
 * CreateUI, which the other entry points call again and which returns early once the widgets are
 * found, so a caller need not wait for the creation or start hook. The transformation part stores
 * a start and a length in Clock.Real seconds, recomputes the rest on update, and relies on a
 * delayed OnEndCooltime to reset the labels.
 */
namespace Vandor.Client;

/// <summary>Quick slot for a potion: icon, amount and cooldown.</summary>
public sealed class BattleUIPotion : Component
{
    Sprite mSprIconDefault,
        mSprIconPotion;
    Label mTxtCount;

    public ePotionType Type { get; set; } = ePotionType.HP;

    public CoolTimeSlot _coolTimeSlot { get; private set; }
    public ITEM_INFO _potionInfo { get; private set; }

    protected override void OnCreated() => CreateUI();

    public void CreateUI()
    {
        // The icon doubles as the mark that setup is done; while it is missing, a later call
        // searches again.
        if (mSprIconPotion != null)
            return;
        (mSprIconDefault, mSprIconPotion, mTxtCount) = (
            GUtilCore.GetChild<Sprite>(Owner, "spr_default"),
            GUtilCore.GetChild<Sprite>(Owner, "spr_potion"),
            GUtilCore.GetChild<Label>(Owner, "txt_count")
        );
        if (mSprIconPotion == null)
            return;
        _coolTimeSlot = mSprIconPotion.Get<CoolTimeSlot>();
        // Clears _potionInfo, so RefreshPotion has to call CreateUI before it stores its item, not
        // after.
        InitPotion();
    }

    public void RefreshPotion(ITEM_INFO itemInfo)
    {
        CreateUI();
        _potionInfo = itemInfo;
        if (ConstItem.GetItemData(itemInfo) is { } row)
        {
            GUtil.SetUISpriteAtlasSpr(mSprIconPotion, row.IconAtlas, row.IconSprite);
            GUtil.SetUILabelText(mTxtCount, GUtilCore.NumberToCommaText(itemInfo.amount));
        }
        ShowPotion(true);
    }

    public void InitPotion()
    {
        _potionInfo = null;
        GUtil.SetUILabelText(mTxtCount, "");
        ShowPotion(false);
    }

    void ShowPotion(bool shown)
    {
        if (mSprIconDefault != null)
            mSprIconDefault.Owner.SetActive(!shown);
        if (mSprIconPotion != null)
            mSprIconPotion.Owner.SetActive(shown);
    }

    public bool IsReadySlot() => ItemActions.IsReady(Type);
}

/// <summary>Countdown on the transformation button: after a transformation, the next one has to wait a little.</summary>
public sealed class BattleUIChangeform : Component
{
    Label mLabelCooltime,
        mLabelRemaintime;
    CoolTimeSlot mCoolTimeSlot;
    double mStartTime;
    float mCooltime;
    int _shown;

    /// <summary>
    /// With start 100 and length 2.5 this holds until 102.5. Start and length both 0 mean that
    /// nothing is running.
    /// </summary>
    public bool _isCooltime => Clock.Real < mStartTime + mCooltime;

    protected override void OnStarted() => CreateUI();

    public void CreateUI()
    {
        if (mLabelCooltime != null)
            return;
        mLabelCooltime = GUtilCore.GetChild<Label>(Owner, "txt_delay");
        mCoolTimeSlot = GetInChildren<CoolTimeSlot>(inactive: true);
        if (mCoolTimeSlot != null)
            mLabelRemaintime = GUtilCore.TryGetChild<Label>(mCoolTimeSlot.Owner, "txt_cooltime");
        if (mLabelCooltime != null)
            mLabelCooltime.Owner.SetActive(false);
    }

    /// <summary>
    /// Resetting _shown to 0 forces the first text: while the wait runs, the rounded-up seconds are
    /// at least 1 and so differ from it.
    /// </summary>
    public void StartCooltime(float cooltime)
    {
        CreateUI();
        (mCooltime, mStartTime, _shown) = (cooltime, Clock.Real, 0);
        ShowDelay(true, false);
        if (mLabelCooltime != null)
            mLabelCooltime.Color = COLOR_WHITE;
        UpdateCooltimeText();
        // Without this, the delayed call of an earlier wait would end the new one too soon.
        Cancel(OnEndCooltime);
        Delay(OnEndCooltime, cooltime);
    }

    void ShowDelay(bool delay, bool remaining)
    {
        if (mLabelCooltime != null)
            mLabelCooltime.Owner.SetActive(delay);
        if (mLabelRemaintime != null)
            mLabelRemaintime.Owner.SetActive(remaining);
    }

    protected override void OnUpdate() => UpdateCooltimeText();

    public void UpdateCooltimeText()
    {
        if (!_isCooltime || mLabelCooltime == null)
            return;
        // Rounded up, so 2.3 seconds left reads 3 and the text stays at 1 until the end. It is
        // rebuilt when the whole number changes, not on each update.
        var left = (int)Math.Ceiling(mStartTime + mCooltime - Clock.Real);
        if (left != _shown)
            mLabelCooltime.Text = StringFormatKey("UI_Changeform_Delay_Cooltime", _shown = left);
    }

    public void EndCooltime()
    {
        Cancel(OnEndCooltime);
        OnEndCooltime();
    }

    public void OnEndCooltime()
    {
        CreateUI();
        (mStartTime, mCooltime) = (0, 0);
        // The label for the shape's own time appears only if the slot has a cast time, so a caller
        // that ends the shape must clear the slot before it calls EndCooltime.
        ShowDelay(false, mCoolTimeSlot != null && mCoolTimeSlot._lastCastTime != 0);
        PopupChangeform.RefreshOpen();
    }
}
