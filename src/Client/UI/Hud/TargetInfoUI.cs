namespace Vandor.Client;

/// <summary>Whom I am after.</summary>
public sealed class TargetInfoUI : Component
{
    public SceneObject root;
    public Label txt_name, txt_hp;
    public ProgressBar gauge;

    BaseAIEntity _target;
    int _percent = -1;

    protected override void OnUpdate()
    {
        var will = NetObjectMgr.MyPlayer == null ? null : NetObjectMgr.MyPlayer.Get<BasePlayerController>();
        var target = will == null ? null : will.Target;
        var shown = target != null && !target.IsDead;
        root.SetActive(shown);
        if (!shown) return;
        if (target != _target)
        {
            _target = target;
            txt_name.Text = $"{ConstUtil.StringFormatKey("UI_Char_Level", target.mNetObjectInfo._level)}  {target._name}";
            gauge.Value = target.Health / target.MaxHealth;
        }
        gauge.Value = Maths.MoveTowards(gauge.Value, target.Health / target.MaxHealth, Clock.Delta * 1.5f);
        var percent = (int)MathF.Ceiling(100 * target.Health / target.MaxHealth);
        if (_percent != percent) txt_hp.Text = $"{_percent = percent}%";
    }
}
