/*
 * Shows a pooled number or word above an entity. ShowDamageHUD picks text and colour,
 * UpdatePosition looks for a free place above the target, and the Display routine shrinks, raises
 * and fades the label before it goes back to the pool. The instances share the list _shown,
 * through which a new number keeps away from those in view. OnDisabled takes the instance off that
 * list and clears its target, so a reused object starts without them.
 */
namespace Vandor.Client;

/// <summary>Floating number or text above an entity that was hit, missed or healed. After its animation it returns to the pool.</summary>
public sealed class DamageHUD : BaseHUD
{
    /// <summary>
    /// Rest and Rising are seconds, and Speed is world units per second. Aside, Above and Enough
    /// are UI pixels, which UpdatePosition converts.
    /// </summary>
    const float MAX_HUDSCALE = 1.24f,
        CriticalScale = 2,
        Rest = 0.4f,
        Rising = 0.4f,
        Speed = 0.6f,
        Aside = 90,
        Above = 70,
        Enough = 50;
    const int Tries = 8;

    public Color _normalColor = Color.White,
        _criticalColor = Color.White,
        _missColor = Color.White,
        _hpColor = Color.White,
        _mpColor = Color.White,
        _enemy_normalColor = Color.White;
    public Label mTxtLable;

    static readonly List<DamageHUD> _shown = [];

    static void ResetStatics() => _shown.Clear();

    bool mIsMyAvatar;

    public override void SetFollowTarget(Transform target, bool isMyAvatar, int entityId, long objectId) =>
        (TargetTransform, mIsMyAvatar) = (target, isMyAvatar);

    public override void ShowDamageHUD(Transform target, bool isMyAvatar, eDamageHUDType type, int amount, float stayTime)
    {
        (TargetTransform, mIsMyAvatar) = (target, isMyAvatar);
        Transform.LocalPosition = default;
        var (text, own) = type switch
        {
            eDamageHUDType.Miss => (Sign("UI_Damage_Miss"), _missColor),
            eDamageHUDType.Critical => ($"{Sign("UI_Damage_Critical")}\n{amount}", _criticalColor),
            eDamageHUDType.Hp => ($"+{amount}", _hpColor),
            eDamageHUDType.Mp => ($"+{amount}", _mpColor),
            eDamageHUDType.PKDefense => (Sign("UI_Damage_Defense"), _enemy_normalColor),
            _ => (amount.ToString(), _normalColor),
        };
        // None, MAX and values outside them are unknown types. They get the plain number in
        // _normalColor, whoever was hit.
        var isKnown = type is > eDamageHUDType.None and < eDamageHUDType.MAX;
        mTxtLable.Text = text;
        // The colours by type serve my own avatar. A critical hit on another entity, for example,
        // has _enemy_normalColor.
        mTxtLable.Color = mIsMyAvatar || !isKnown ? own : _enemy_normalColor;
        mTxtLable.Owner.SetActive(true);
        UpdatePosition();
        if (Owner.ActiveInHierarchy)
            StartRoutine(Display(type == eDamageHUDType.Critical));
    }

    // Translated word for a miss, a critical hit or a blocked attack.
    static string Sign(string key) => $"[b]{GetLanguageText(key)}[/b]";

    void UpdatePosition()
    {
        if (TargetTransform == null)
            return;
        // World units above the target's position. The socket is tested first, so a boss that has
        // one also uses 0.3.
        var high =
            IsHaveSocket ? 0.3f
            : IsBoss ? 3.7f
            : 2.5f;
        if (!WorldUI.Project(TargetTransform.Position + new Vector3(0, high, 0), out var head))
        {
            // The label stays hidden, but the routine can still run and return the object. It
            // isn't added to _shown, so it blocks no place.
            mTxtLable.Owner.SetActive(false);
            return;
        }
        // Look for a free position close to the head, then farther away while other numbers are near.
        var (best, free, unit) = (head, -1f, 2 * WorldUI.instance.view.OrthographicSize / UIRoot.Height);
        // The range grows with each try: the first reaches 90 / 8 = 11.25 pixels to either side,
        // the eighth the full 90. Since free starts at -1, the first place is always accepted, and
        // it ends the search if no other number is shown. If no try finds a distance of 50 pixels,
        // the best of the eight is used.
        for (var i = 1; i <= Tries && free < Enough * unit; i++)
        {
            var place = head + new Vector3(Dice.Range(-Aside, Aside), Dice.Range(0, Above), 0) * (unit * i / Tries);
            var nearest = float.MaxValue;
            foreach (var other in _shown)
                nearest = Math.Min(nearest, Apart(place - other.mTxtLable.Transform.Position));
            if (nearest > free)
                (free, best) = (nearest, place);
        }
        mTxtLable.Transform.Position = best;
        _shown.Add(this);
    }

    // Horizontal distance counts half, because numbers are wider than high.
    static float Apart(Vector3 way) => MathF.Abs(way.X) / 2 + MathF.Abs(way.Y);

    IEnumerator Display(bool isCritical)
    {
        var label = mTxtLable;
        label.Transform.LocalScale = new(isCritical ? CriticalScale : MAX_HUDSCALE);
        TweenScale.Begin(label.Owner, isCritical ? 0.2f : 0.3f, Vector3.One).Easing = TweenEase.BackOut;
        yield return Wait.Seconds(Rest);
        // The least step of 0.0001 ends the loop even if Clock.Delta stays 0, after about 4000
        // frames.
        for (var elapsed = 0f; elapsed < Rising; elapsed += Math.Max(Clock.Delta, 1e-4f))
        {
            // Stays at 1 or more for the first 0.16 seconds, then falls towards 0.4, where the
            // label is switched off.
            label.Alpha = 1.4f - elapsed / Rising;
            label.Transform.Position += new Vector3(0, Speed * Clock.Delta, 0);
            yield return null;
        }
        ResetDamagePopup();
    }

    void ResetDamagePopup()
    {
        // The object will be reused, so the fade must not carry over to the next number.
        mTxtLable.Alpha = 1;
        mTxtLable.Owner.SetActive(false);
        SpawnerMgr.DeSpawn(Owner);
    }

    // If a number is deactivated during its animation, nothing else returns it to the pool.
    protected override void OnDisabled()
    {
        _shown.Remove(this);
        StopAllRoutines();
        TargetTransform = null;
        // An object that is already switched off itself is not returned a second time.
        if (Owner.Active)
            SpawnerMgr.DeSpawn(Owner);
    }
}

/// <summary>
/// A new type belongs between None and MAX, because ShowDamageHUD treats everything else as
/// unknown.
/// </summary>
public enum eDamageHUDType
{
    None = -1,
    Normal,
    Miss,
    Critical,
    Hp,
    Mp,
    PKDefense,
    MAX,
}
