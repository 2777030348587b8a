namespace Vandor.Client;

/// <summary>Turned another way each time it is shown.</summary>
public sealed class FX_RandomRotation : Component
{
    protected override void OnEnabled() =>
        Transform.Rotation = Quaternion.Normalize(new(Dice.OnSphere() * MathF.Sqrt(Dice.Value), Dice.Range(-1f, 1f)));
}

/// <summary>Shows the pictures of a sheet one after another, from its top row on.</summary>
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

/// <summary>Lets a texture flow over its mesh.</summary>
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
        if (_renderer != null && _renderer.Enabled && materialIndex < _renderer.Materials.Length)
            _renderer.Materials[materialIndex].TextureOffset = uvOffset;
    }
}

/// <summary>Always faces who looks at the zone.</summary>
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

/// <summary>Holds a surface before the camera so that it fills the picture, or shows the whole of what has this size.</summary>
public sealed class ScaleRelativeToCamera : Component
{
    const float BeforeLens = 0.001f;

    public Camera cam;
    public SceneObject target;
    public Vector2 PlaySize;
    public bool ReSizeWidth = true;

    public Camera _Camera
    {
        get => cam;
        set => cam = value;
    }

    protected override void OnUpdate()
    {
        if (target == null)
            return;
        if (cam == null)
        {
            cam = Camera.Main;
            return;
        }
        var (eye, away) = (cam.Transform, cam.Near + BeforeLens);
        target.Transform.Position = eye.Position + eye.Forward * away;
        var high = 2 * away * MathF.Tan(cam.FieldOfView * Maths.DegToRad / 2);
        var fills = PlaySize == Vector2.Zero;
        if (fills && cam.Orthographic)
            high = 2 * cam.OrthographicSize;
        else
            target.Transform.Euler = eye.Euler;
        var wide = high * cam.Aspect;
        if (!fills)
            (wide, high) = ReSizeWidth ? (wide, wide * PlaySize.Y / PlaySize.X) : (high * PlaySize.X / PlaySize.Y, high);
        target.Transform.LocalScale = new(wide, high, 1);
    }
}
