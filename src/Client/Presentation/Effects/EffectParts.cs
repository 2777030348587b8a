namespace Vandor.Client;

/// <summary>Component that gives an object a random rotation each time it is shown.</summary>
public sealed class FX_RandomRotation : Component
{
    protected override void OnEnabled() =>
        Transform.Rotation = Quaternion.Normalize(new(Dice.OnSphere() * MathF.Sqrt(Dice.Value), Dice.Range(-1f, 1f)));
}

/// <summary>Component that plays the frames of a sprite sheet, from its top row on.</summary>
public sealed class FX_TileAnimation : Component
{
    public int Columns = 5,
        Rows = 5;
    public float FramesPerSecond = 10,
        StartDelay;
    public bool RunOnce = true;
    Material _material;

    public float RunTimeInSeconds() => Columns * Rows / FramesPerSecond;

    protected override void OnCreated()
    {
        var renderer = Get<MeshRenderer>();
        if (renderer == null || (_material = renderer.Material) == null)
            return;
        _material.TextureScale = new(1f / Columns, 1f / Rows);
    }

    protected override void OnEnabled()
    {
        if (_material == null)
            return;
        _material.TextureOffset = Vector2.Zero;
        StopRoutine(nameof(Run));
        StartRoutine(Run());
    }

    IEnumerator Run()
    {
        yield return Wait.Seconds(StartDelay);
        do for (var tile = 0; tile < Columns * Rows; tile++)
        {
            _material.TextureOffset = new((float)(tile % Columns) / Columns, (float)(Rows - 1 - tile / Columns) / Rows);
            yield return Wait.Seconds(1 / FramesPerSecond);
        }
        while (!RunOnce);
    }
}

/// <summary>Component that scrolls a texture over its mesh.</summary>
public sealed class UVScrollScript : Component
{
    public int materialIndex;
    public Vector2 uvAnimationRate = new(1, 0);
    Vector2 uvOffset;
    MeshRenderer _renderer;

    protected override void OnCreated() => _renderer = Get<MeshRenderer>();

    protected override void OnLateUpdate()
    {
        uvOffset += uvAnimationRate * Clock.Delta;
        // Drop whole repetitions of the texture: after days the offset would be too large for small steps.
        uvOffset -= new Vector2(MathF.Truncate(uvOffset.X), MathF.Truncate(uvOffset.Y));
        if (_renderer != null && _renderer.Enabled && materialIndex < _renderer.Materials.Length)
            _renderer.Materials[materialIndex].TextureOffset = uvOffset;
    }
}

/// <summary>Component that moves a texture over its mesh along two curves.</summary>
public sealed class AnimatedUVs_Curve : Component
{
    public EasingType easingType;
    public float length = 1;
    public Curve curveU = new(),
        curveV = new();
    public TweenStyle loopType = TweenStyle.Loop;
    public int materialIndex;
    float _elapsed;
    bool _back;
    MeshRenderer thisRenderer;

    protected override void OnCreated() => thisRenderer = Get<MeshRenderer>();

    protected override void OnUpdate()
    {
        _elapsed += Clock.UnscaledDelta;
        if (_elapsed >= length)
        {
            if (loopType == TweenStyle.Once)
            {
                Enabled = false;
                return;
            }
            _elapsed = 0;
            _back ^= loopType == TweenStyle.PingPong;
        }
        if (thisRenderer == null || !thisRenderer.Enabled || materialIndex >= thisRenderer.Materials.Length)
            return;
        var rate = Easing.EaseValue(easingType, 0, 1, _back ? 1 - _elapsed / length : _elapsed / length);
        thisRenderer.Materials[materialIndex].TextureOffset = new(curveU.Evaluate(rate), curveV.Evaluate(rate));
    }
}

/// <summary>Component that turns an object to the camera.</summary>
public sealed class LookAt : Component
{
    protected override void OnLateUpdate()
    {
        var camera = Camera.Main;
        if (camera == null)
            return;
        var euler = camera.Transform.Euler;
        Transform.Euler = new(-euler.X, euler.Y + 180, 0);
    }
}

/// <summary>Component that gives a flat object the camera's rotation, so that it is never seen from the side.</summary>
public sealed class BillboardObject : Component
{
    public bool enable = true;
    public Transform targetCamTR;

    protected override void OnLateUpdate()
    {
        if (!enable)
            return;
        if (targetCamTR == null && Camera.Main.Is(out var camera))
            targetCamTR = camera.Transform;
        if (targetCamTR != null)
            Transform.Rotation = targetCamTR.Rotation;
    }
}

/// <summary>Component that rotates an object all the time, counterclockwise as seen from above.</summary>
public sealed class AutoRotate : Component
{
    public float rotSpeed = 30;

    protected override void OnUpdate() =>
        Transform.Rotation = Quaternion.Normalize(
            Quaternion.CreateFromAxisAngle(Vector3.UnitY, -rotSpeed * Clock.Delta * Maths.DegToRad) * Transform.Rotation
        );
}

/// <summary>Component that makes lanterns and lit windows flicker, with a rhythm that depends on their position.</summary>
public sealed class TorchLightFlicker : Component
{
    const float Usual = 0.675f;

    Material thisLight;
    Vector3 mPlace;

    protected override void OnStarted()
    {
        if (!Get<MeshRenderer>().Is(out var renderer))
            return;
        (thisLight, mPlace) = (renderer.Material, renderer.WorldBounds.Center);
    }

    protected override void OnUpdate()
    {
        var wave = (float)(Math.Sin(mPlace.X + Clock.Time * 15.58213) + Math.Sin(mPlace.Z + Clock.Time * 6.4624));
        thisLight?.SetFloat("_Glow", (wave * 0.25f + 0.5f) * 0.35f + 1.5f - Usual);
    }
}

/// <summary>Component that destroys an effect when all its particles are gone and its sound has ended.</summary>
public sealed class AutoDestructParticleSystem : Component
{
    ParticlesEnd mEnd;

    protected override void OnCreated() => mEnd = new(Owner);

    protected override void OnLateUpdate()
    {
        if (mEnd.IsOver())
            Objects.Destroy(Owner);
    }
}

/// <summary>Component that returns an effect to its pool when it has ended, or after a fixed time.</summary>
public class AutoDeSpawnParticleSystem : Component
{
    public string spawnPoolName = "";
    public Transform trToDespawn;
    public bool isTimeDespawn;
    public float despawnTime;

    ParticlesEnd mEnd;
    double timeCount;
    bool _gone;

    protected override void OnCreated()
    {
        mEnd = new(Owner);
        if (trToDespawn == null)
            trToDespawn = Transform;
    }

    protected override void OnEnabled() => (timeCount, _gone) = (Clock.Time, false);

    protected override void OnLateUpdate()
    {
        if (!_gone && (isTimeDespawn ? Clock.Time >= timeCount + despawnTime : mEnd.IsOver()))
            Despawn();
    }

    public void Despawn()
    {
        _gone = true;
        if (spawnPoolName.Length > 0)
            DespawnInPool();
    }

    protected virtual void DespawnInPool() => SpawnerMgr.DeSpawn(trToDespawn.Owner);
}

/// <summary>The same component for the effects of spells.</summary>
public sealed class AutoDeSpawnParticleSystemEx : AutoDeSpawnParticleSystem;

/// <summary>Particles and sound of an effect, and whether they have ended.</summary>
sealed class ParticlesEnd(SceneObject effect)
{
    readonly ParticleSystem[] _particles = effect.GetAllInChildren<ParticleSystem>(inactive: true);
    readonly AudioSource _sound = effect.Get<AudioSource>();

    public bool IsOver()
    {
        if (_sound != null && !_sound.Loop && _sound.Playing)
            return false;
        foreach (var system in _particles)
            if (system != null && system.HasParticles)
                return false;
        return true;
    }
}
