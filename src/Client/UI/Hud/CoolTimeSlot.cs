/*
 * Draws a cooldown over an icon and reports its end. SetCoolTime stores the length and start, and
 * the owner must then call UpdateTime regularly, as this component has no update of its own.
 * UpdateTime works out the time left and redraws it until it reaches zero, when EndCoolTime clears
 * the state, invokes the callback and plays the flash. The widgets are created once by CreateUI,
 * from the icon's size and depth, so the icon and the options should be set before that.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>Cooldown drawn over any icon: a dark pie that shrinks, the time left, and a flash at the end. It creates its own
/// widgets.</summary>
public sealed class CoolTimeSlot : Component
{
    public const string SPR_MASK_DARK = "00_btn_pad_skill_cool";
    const float FlashTime = 0.4f,
        FlashScale = 1.5f;

    public Sprite mSprIcon;
    public bool IsUseCoolTimeText = true,
        IsUseCoolItemEffect = true;
    public int CooltimeFontSize = 30;

    /// <summary>Format of the time left. 0: seconds. 1: the largest unit, if over a minute. 2: the two largest units, if over six
    /// minutes.</summary>
    public int CooltimeStringCount;
    public Action callback;

    Sprite mSprCoolTimeCompleteEffect,
        mSprMaskBlack;
    Label mTxtCoolTime;
    /// <summary>
    /// The number of seconds last written to the label. DrawCoolTime compares with it, so the text
    /// is only rebuilt when the whole second changes.
    /// </summary>
    int mTempRemainSec;
    bool mIsUICreated;

    public float _coolTimeMax { get; private set; }
    public double _lastCastTime { get; private set; }
    public float _remainSec { get; private set; }

    protected override void OnCreated() => CreateUI();

    protected override void OnDisabled()
    {
        // Hides a flash that was cut short, so it doesn't stand half faded over the icon when the
        // slot is shown again.
        if (mSprCoolTimeCompleteEffect != null)
            mSprCoolTimeCompleteEffect.Owner.SetActive(false);
    }

    public void CreateUI()
    {
        // Both OnCreated and SetCoolTime come here, in either order. The flag is set before the
        // icon is looked up, so a slot without an icon isn't tried again.
        if (mIsUICreated)
            return;
        mIsUICreated = true;
        if (mSprIcon == null)
        {
            mSprIcon = Get<Sprite>();
            GLog.LogWarning($"{Owner.Path}: the layout sets no icon, so the object's own sprite is used");
        }
        if (mSprIcon == null)
            return;
        if (IsUseCoolItemEffect)
        {
            mSprCoolTimeCompleteEffect = NewSprite("spr_icon_effect", mSprIcon.Atlas, mSprIcon.SpriteName);
            mSprCoolTimeCompleteEffect.Owner.SetActive(false);
            mSprMaskBlack = NewSprite("spr_mask_black", AtlasUIMgr.instance.FindAtlas("MainUI_Atlas2"), SPR_MASK_DARK);
            (mSprMaskBlack.Mode, mSprMaskBlack.FillMode, mSprMaskBlack.Fill, mSprMaskBlack.Alpha) = (
                SpriteMode.Filled,
                FillMode.Radial360,
                0,
                0.7f
            );
        }
        if (IsUseCoolTimeText)
        {
            // Effect and mask lie 2 above the icon, so 10 or 12 keeps the number on top of them.
            mTxtCoolTime = NewChild<Label>("txt_cooltime", mSprIcon.Depth + (IsUseCoolItemEffect ? 12 : 10));
            (mTxtCoolTime.FontSize, mTxtCoolTime.Bold, mTxtCoolTime.Effect) = (CooltimeFontSize, true, TextEffect.Outline);
        }
        RefreshCoolTimeEffectIcon();
    }

    T NewChild<T>(string name, int depth)
        where T : Widget, new()
    {
        var made = new SceneObject(name, Transform) { Layer = Owner.Layer }.Add<T>();
        made.Depth = depth;
        return made;
    }

    Sprite NewSprite(string name, Atlas atlas, string sprite)
    {
        var made = NewChild<Sprite>(name, mSprIcon.Depth + 2);
        (made.Atlas, made.SpriteName, made.Width, made.Height) = (atlas, sprite, mSprIcon.Width, mSprIcon.Height);
        return made;
    }

    /// <summary>Starts a cooldown of some seconds that began at the given real time; 0 and 0 clear it.</summary>
    public void SetCoolTime(float tmCoolMax, double lastCastTime)
    {
        CreateUI();
        (_coolTimeMax, _lastCastTime, _remainSec) = (tmCoolMax, lastCastTime, (float)(tmCoolMax + lastCastTime - Clock.Real));
        DrawCoolTime();
        RefreshCoolTimeEffectIcon();
    }

    public bool IsReadySlot() => _remainSec <= 0;

    public void UpdateTime()
    {
        if (_remainSec <= 0)
            return;
        // Calculated from the start time and not by subtracting frame times, so it is still right
        // after a stretch without updates.
        _remainSec = (float)(_lastCastTime + _coolTimeMax - Clock.Real);
        if (_remainSec <= 0)
            EndCoolTime();
        else
            DrawCoolTime();
    }

    public void EndCoolTime()
    {
        // Cleared before the callback, so a callback that starts a new cooldown isn't overwritten.
        // Clearing through SetCoolTime alone neither invokes the callback nor flashes.
        SetCoolTime(0, 0);
        callback?.Invoke();
        if (Owner.ActiveInHierarchy && mSprIcon != null && mSprIcon.Alpha > 0)
            PlayCompleteEffect();
    }

    public void DrawCoolTime()
    {
        if (mSprMaskBlack != null)
            mSprMaskBlack.Fill = _coolTimeMax > 0 ? _remainSec / _coolTimeMax : 0;
        if (mTxtCoolTime == null)
            return;
        // Rounded up, so 0.2 seconds still show as 1 and the text goes blank only at the end.
        var seconds = _remainSec > 0 ? (int)MathF.Ceiling(_remainSec) : 0;
        if (seconds == mTempRemainSec)
            return;
        mTempRemainSec = seconds;
        // The limits themselves still show plain seconds: with format 2, 360 is written as 360 and
        // 361 in two units.
        mTxtCoolTime.Text =
            seconds == 0 ? ""
            : CooltimeStringCount == 2 && seconds > 360 ? ChangeTimeSecToTwoString(seconds)
            : CooltimeStringCount == 1 && seconds > 60 ? ChangeTimeSecToOneString(seconds, 1)
            : seconds.ToString(CultureInfo.InvariantCulture);
    }

    public void RefreshCoolTimeEffectIcon()
    {
        if (!IsUseCoolItemEffect)
            return;
        if (mSprIcon == null)
            GLog.LogWarning("RefreshCoolTimeEffectIcon : mSprIcon Null : " + Name);
        else if (mSprCoolTimeCompleteEffect == null)
            GLog.LogWarning("RefreshCoolTimeEffectIcon : mSprCoolTimeCompleteEffect Null : " + Name);
        else
            (mSprCoolTimeCompleteEffect.Atlas, mSprCoolTimeCompleteEffect.SpriteName) = (mSprIcon.Atlas, mSprIcon.SpriteName);
    }

    public void PlayCompleteEffect() => Flash(mSprCoolTimeCompleteEffect);

    /// <summary>Plays a flash: a copy of the icon grows and fades out.</summary>
    public static void Flash(Sprite copy)
    {
        if (copy == null)
            return;
        var flash = copy.Owner;
        // The last flash left the copy enlarged and transparent, so size and alpha are reset
        // before each new one.
        flash.SetActive(true);
        (flash.Transform.LocalScale, copy.Alpha) = (Vector3.One, 1);
        TweenScale.Begin(flash, FlashTime, new(FlashScale)).Ended.Set(() => flash.SetActive(false));
        TweenAlpha.Begin(flash, FlashTime, 0);
    }
}
