using System.Numerics;

namespace Vandor.Engine;

public enum EmitterShape
{
    Point,
    Sphere,
    Circle,
    Cone,
    Box,
}

/// <summary>Component that emits particles. It ends on time even if nothing is drawn.</summary>
public sealed class ParticleSystem : Component
{
    public struct Particle
    {
        public Vector3 Position,
            Velocity;
        public float Age,
            Life,
            Size,
            Angle,
            Spin;
        public Color Color;
    }

    internal static readonly List<ParticleSystem> All = [];

    static ParticleSystem() => Runtime.OnStart(All.Clear);

    public float Duration = 1,
        Life = 0.8f,
        LifeSpread = 0.3f,
        StartSpeed = 2,
        SpeedSpread = 0.4f,
        StartSize = 0.3f,
        EndSize = 0.1f,
        Rate = 20;

    /// <summary>Number of particles emitted at once at the start.</summary>
    public int Burst;
    public int Maximum = 200;
    public float Gravity,
        Drag,
        Spin,
        StartDelay;

    /// <summary>Range of the random initial rotation in degrees. With 0, all particles have the same rotation and spin in the same
    /// direction.</summary>
    public float Turns = 360;

    /// <summary>Whether particles lie flat in their object's ground plane instead of facing the camera.</summary>
    public bool Flat;
    public bool Loop,
        PlayOnStart = true,
        Additive = true;

    /// <summary>Whether particles stay behind when the object moves.</summary>
    public bool InWorld = true;

    /// <summary>Stretches particles along their movement, by the distance that they travel in this many seconds.</summary>
    public float Stretch;

    /// <summary>Draws particles this many metres closer to the camera, so that the entity that an attack hits doesn't hide its
    /// effect.</summary>
    public float Near;
    public EmitterShape Shape = EmitterShape.Cone;
    public float Radius = 0.2f,
        Spread = 25;
    public Vector3 BoxSize = Vector3.One;
    public Color StartColor = Color.White,
        EndColor = new(1, 1, 1, 0);
    public Texture? Texture;

    /// <summary>Position among the draw calls of the interface, or 0 for effects in the world.</summary>
    public int DrawOrder;
    public float TimeScale = 1;

    Particle[] _particles = [];
    float _time,
        _toBirth;
    bool _burstDue;

    public ReadOnlySpan<Particle> Particles => _particles.AsSpan(0, Count);
    public int Count { get; private set; }
    public bool Playing { get; private set; }

    /// <summary>Whether the system is still playing or has particles left.</summary>
    public bool HasParticles => Playing || Count > 0;

    protected internal override void OnEnabled()
    {
        All.Add(this);
        if (PlayOnStart)
            Restart();
    }

    protected internal override void OnDisabled()
    {
        All.Remove(this);
        Playing = _burstDue = false;
        Count = 0;
    }

    void Each(bool withChildren, Action<ParticleSystem> action)
    {
        action(this);
        if (!withChildren)
            return;
        foreach (var child in GetAllInChildren<ParticleSystem>())
            if (!ReferenceEquals(child, this))
                action(child);
    }

    public void Play(bool withChildren = true) =>
        Each(
            withChildren,
            static system =>
            {
                if (system.Playing)
                    return;
                system.Playing = true;
                (system._time, system._toBirth) = (-system.StartDelay, 0);
                system._burstDue = true;
            }
        );

    public void Stop(bool withChildren = true) => Each(withChildren, static system => system.Playing = system._burstDue = false);

    public void Clear(bool withChildren = true) => Each(withChildren, static system => system.Count = 0);

    /// <summary>Starts over, optionally at a later time of the effect.</summary>
    public void Restart(float at = 0)
    {
        Playing = false;
        Count = 0;
        Play(withChildren: false);
        for (var t = 0f; t < at; t += 0.05f)
            Step(MathF.Min(0.05f, at - t));
    }

    internal static void StepAll()
    {
        for (var i = 0; i < All.Count; i++)
            All[i].Step(Clock.Delta);
    }

    void Step(float seconds)
    {
        seconds *= TimeScale;
        if (Playing)
        {
            _time += seconds;
            if (_time >= Duration)
            {
                if (Loop)
                {
                    _time -= Duration;
                    _burstDue = true;
                }
                else
                    Playing = false;
            }
            if (_time > 0 && Playing)
            {
                _toBirth += seconds * Rate;
                Born((int)_toBirth);
                _toBirth -= (int)_toBirth;
            }
        }
        var slow = MathF.Max(0, 1 - Drag * seconds);
        for (var i = 0; i < Count; i++)
        {
            ref var p = ref _particles[i];
            p.Age += seconds;
            if (p.Age >= p.Life)
            {
                p = _particles[--Count];
                i--;
                continue;
            }
            p.Velocity = p.Velocity * slow - new Vector3(0, Gravity * seconds, 0);
            p.Position += p.Velocity * seconds;
            p.Angle += p.Spin * seconds;
            var part = p.Age / p.Life;
            // Particles grow quickly at first and then more slowly.
            p.Size = StartSize + (EndSize - StartSize) * part * (2 - part);
            p.Color = Color.Lerp(StartColor, EndColor, part);
        }
        // The burst can't come earlier: code that creates an effect sets its position only afterwards.
        if (!_burstDue || _time < 0)
            return;
        _burstDue = false;
        Born(Burst);
    }

    void Born(int count)
    {
        for (; count > 0 && Count < Maximum; count--)
        {
            if (Count == _particles.Length)
                Array.Resize(ref _particles, Math.Clamp(_particles.Length * 2, 16, Math.Max(16, Maximum)));
            var (place, way) = Shape switch
            {
                EmitterShape.Sphere => Dice.OnSphere() is var v ? (v * Radius, v) : default,
                EmitterShape.Circle => Dice.InCircle() is var c
                    ? (new Vector3(c.X, 0, c.Y) * Radius, Maths.Unit(new Vector3(c.X, 0, c.Y)))
                    : default,
                EmitterShape.Box => (
                    new Vector3(Dice.Range(-0.5f, 0.5f), Dice.Range(-0.5f, 0.5f), Dice.Range(-0.5f, 0.5f)) * BoxSize,
                    Vector3.UnitY
                ),
                EmitterShape.Cone => Dice.InCircle() is var c
                    ? (
                        new Vector3(c.X, 0, c.Y) * Radius,
                        Maths.Unit(new Vector3(c.X * MathF.Tan(Spread * Maths.DegToRad), 1, c.Y * MathF.Tan(Spread * Maths.DegToRad)))
                    )
                    : default,
                _ => (Vector3.Zero, Dice.OnSphere()),
            };
            if (InWorld)
                (place, way) = (Transform.LocalToWorld(place), Transform.DirectionToWorld(way) * Transform.Scale.Y);
            _particles[Count++] = new Particle
            {
                Position = place,
                Velocity = way * StartSpeed * (1 + Dice.Range(-SpeedSpread, SpeedSpread)),
                Life = MathF.Max(0.02f, Life * (1 + Dice.Range(-LifeSpread, LifeSpread))),
                Size = StartSize,
                Color = StartColor,
                Angle = Turns * Dice.Range(-0.5f, 0.5f),
                Spin = Turns == 0 ? Spin : Spin * Dice.Range(-1f, 1f),
            };
        }
    }
}
