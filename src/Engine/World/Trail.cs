using System.Numerics;

namespace Vandor.Engine;

/// <summary>Component that draws the band that a moving blade leaves in the air. It fades out towards the blade's root, and ends on time
/// even if nothing is drawn.</summary>
public sealed class Trail : Component
{
    const int Steps = 5;

    internal static readonly List<Trail> All = [];

    static Trail() => Runtime.OnStart(All.Clear);

    /// <summary>Both ends of the blade, in local space.</summary>
    public Vector3 Root,
        Tip = Vector3.UnitZ;

    /// <summary>How long the trail is drawn, and how long each part of it stays visible.</summary>
    public float Duration = 0.2f,
        Life = 0.14f;
    public float StartDelay;
    public bool Loop,
        Additive;
    public Color Color = Color.White;

    readonly List<(Vector3 Root, Vector3 Tip, float At)> _places = [];
    float _time;

    protected internal override void OnEnabled()
    {
        All.Add(this);
        Restart();
    }

    protected internal override void OnDisabled()
    {
        All.Remove(this);
        _places.Clear();
    }

    public void Restart()
    {
        _time = -StartDelay;
        _places.Clear();
    }

    /// <summary>In the late update, since entities have their pose only then.</summary>
    protected internal override void OnLateUpdate()
    {
        _time += Clock.Delta;
        while (_places.Count > 0 && _time - _places[0].At > Life)
            _places.RemoveAt(0);
        if (_time >= 0 && (Loop || _time <= Duration))
            _places.Add((Transform.LocalToWorld(Root), Transform.LocalToWorld(Tip), _time));
    }

    /// <summary>Cross lines of the band, with the remaining visibility of each. Between two frames the band follows a smooth
    /// curve.</summary>
    internal void Ribs(List<(Vector3 Root, Vector3 Tip, float Left)> ribs)
    {
        ribs.Clear();
        for (var i = 0; i + 1 < _places.Count; i++)
        {
            var (a, b, c, d) = (_places[Math.Max(0, i - 1)], _places[i], _places[i + 1], _places[Math.Min(_places.Count - 1, i + 2)]);
            for (var step = i == 0 ? 0 : 1; step <= Steps; step++)
            {
                var t = (float)step / Steps;
                ribs.Add(
                    (
                        Maths.Curve(a.Root, b.Root, c.Root, d.Root, t),
                        Maths.Curve(a.Tip, b.Tip, c.Tip, d.Tip, t),
                        Maths.Clamp01(1 - (_time - Maths.Lerp(b.At, c.At, t)) / Life)
                    )
                );
            }
        }
    }
}
