namespace Vandor.Client;

/// <summary>Line that shows for some seconds who has killed whom.</summary>
public sealed class KillInfoNotifyText : Component
{
    const float Fade = 0.3f;

    public float _fadeOutTime = 5;
    public Label txt_attacker,
        txt_victim;
    public Sprite spr_icon;

    float mTmCur;

    /// <summary>Shows who has killed whom. Kill type 0 means that a tower was destroyed.</summary>
    public void Begin(string fromName, string toName, int killType)
    {
        (txt_attacker.Text, txt_victim.Text, mTmCur) = (fromName, toName, 0);
        spr_icon.SpriteName = killType != 0 ? "08_battlefield_icon_kill" : "08_battlefield_icon_tower";
        Owner.SetActive(true);
        Get<Panel>().Alpha = 0;
    }

    public void SetPosition(Vector3 pos)
    {
        if (pos.Y == 0)
            Transform.LocalPosition = default;
        TweenPosition.Begin(Owner, 0.1f, pos);
    }

    protected override void OnUpdate()
    {
        mTmCur += Clock.Delta;
        Get<Panel>().Alpha = Math.Clamp(Math.Min(mTmCur, _fadeOutTime - mTmCur) / Fade, 0, 1);
        if (mTmCur >= _fadeOutTime)
            Owner.SetActive(false);
    }
}
