/*
 * Shows level, name and health of one target: Show sets the target or hides the panel on null, and
 * OnUpdate eases the gauge and closes the panel when the target is dead or gone.
 */
namespace Vandor.Client;

/// <summary>Whom I am after.</summary>
public sealed class TargetInfoUI : Component
{
    public SceneObject root;
    public Label txt_name, txt_hp;
    public ProgressBar gauge;

    BaseEntity _target;
    int _percent = -1;

    public static TargetInfoUI instance { get; private set; }
    static void ResetStatics() => instance = null;
    protected override void OnCreated() => instance = this;

    public void Show(BaseEntity target)
    {
        _target = target;
        root.SetActive(target != null);
        if (target == null) return;
        txt_name.Text = $"{ConstUtil.StringFormatKey("UI_Char_Level", target._netObjectInfo._level)}  {target._objectName}";
        gauge.Value = Rate;
    }

    /// <summary>
    /// The lower limit of 1 avoids a division by zero.
    /// </summary>
    float Rate => (float)_target._hpCur / Math.Max(1, _target._hpMax);

    protected override void OnUpdate()
    {
        if (!root.Active) return;
        if (_target == null || _target.IsDead()) { Show(null); return; }
        gauge.Value = Maths.MoveTowards(gauge.Value, Rate, Clock.Delta * 1.5f);
        // Rounds up, so 1 of 1000 health points shows as 1% and not as 0%.
        var percent = (int)MathF.Ceiling(100 * Rate);
        if (_percent != percent) txt_hp.Text = $"{_percent = percent}%";
    }
}
