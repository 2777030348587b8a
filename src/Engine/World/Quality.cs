namespace Vandor.Engine;

/// <summary>How much a picture of the world may cost. The window reads it in each frame.</summary>
public sealed record Quality
{
    public static Quality Now { get; set; } = new();

    /// <summary>Rows of the world's picture at most; 0 for as many as the window has. The interface always has them all.</summary>
    public static int WorldHeight { get; set; }

    static Quality() => Runtime.OnStart(() => (Now, WorldHeight) = (new(), 0));

    /// <summary>Of the window's pixels, each way, that the world gets.</summary>
    public float WorldShare = 1;

    /// <summary>Pixels of a shadow map, each way.</summary>
    public int ShadowResolution = 2048;

    /// <summary>Metres before the eye.</summary>
    public float ShadowDistance = 40;

    /// <summary>Below 2 nobody casts a shadow in his own shape, only a soft disc below his feet.</summary>
    public int ShadowCascades = 2;
    public bool BodiesShade => ShadowCascades > 1;

    /// <summary>From how far on things and bodies are drawn in their coarse form, and how far grass reaches: 1 is near.</summary>
    public float LodBias = 2;

    /// <summary>Whether water mirrors the sky, and glitters.</summary>
    public bool Reflections = true;

    /// <summary>Whether fires shine on whoever stands beside them.</summary>
    public bool Firelight = true;
}
