namespace Vandor.Client;

/// <summary>Hides an effect after a time and then calls back. The time starts again whenever the effect is shown.</summary>
public sealed class UIParticleEndCallback : Component
{
    [Field]
    float _seconds;
    public Action _callback;

    /// <summary>Seconds until the end. If set while the effect plays, they start now.</summary>
    public float _endTime
    {
        get => _seconds;
        set
        {
            _seconds = value;
            Schedule();
        }
    }

    protected override void OnEnabled() => Schedule();

    void Schedule()
    {
        Cancel(PlayEndCallback);
        if (_seconds > 0 && ActiveAndEnabled)
            Delay(PlayEndCallback, _seconds);
    }

    public void PlayEndCallback()
    {
        Owner.SetActive(false);
        _callback?.Invoke();
    }
}
