namespace Vandor.Client;

/// <summary>Hides its effect after a time and tells whoever waits for it. The time runs from each showing.</summary>
public sealed class UIParticleEndCallback : Component
{
    [Field]
    float _seconds;
    public Action _callback;

    /// <summary>Given while the effect plays, it counts from then.</summary>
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
