namespace Vandor.Engine;

/// <summary>Graphics settings that limit the cost of drawing the world. The window reads them in each frame.</summary>
public sealed record Quality
{
    public static Quality Now { get; set; } = new();

    /// <summary>Maximum height in pixels at which the world is rendered, or 0 for the window's. The interface always has full
    /// resolution.</summary>
    public static int WorldHeight { get; set; }

    static Quality() => Runtime.OnStart(() => (Now, WorldHeight) = (new(), 0));

    /// <summary>Resolution of the world relative to the window's, in each direction.</summary>
    public float WorldShare = 1;

    /// <summary>Width and height of a shadow map in pixels.</summary>
    public int ShadowResolution = 2048;

    /// <summary>Distance from the camera up to which shadows are drawn, in metres.</summary>
    public float ShadowDistance = 40;

    /// <summary>With 2 or more, entities cast real shadows; otherwise they only have a soft disc below their feet.</summary>
    public int ShadowCascades = 2;
    public bool BodiesShade => ShadowCascades > 1;

    /// <summary>Multiplies the distances at which objects and entities are simplified and grass ends; 1 is near.</summary>
    public float LodBias = 2;

    /// <summary>Whether water reflects the sky and glitters.</summary>
    public bool Reflections = true;

    /// <summary>Whether fires light up the entities beside them.</summary>
    public bool Firelight = true;
}
