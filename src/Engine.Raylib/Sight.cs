using System.Numerics;
using System.Runtime.CompilerServices;

namespace Vandor.Engine.Window;

/// <summary>Selects what one camera draws of the world: which meshes, in what order, and in which level of detail.</summary>
sealed class Sight
{
    /// <summary>Opaque meshes from near to far, so that the colours of hidden pixels needn't be computed. The ground comes last.</summary>
    public List<(MeshRenderer Renderer, Material Material, float Away)> Opaque { get; } = [];

    /// <summary>Transparent meshes from far to near.</summary>
    public List<(MeshRenderer Renderer, Material Material, float Away)> Clear { get; } = [];

    /// <summary>Mountains in the background.</summary>
    public List<MeshRenderer> Horizon { get; } = [];
    public Vector3 Eye { get; private set; }

    /// <summary>Position of the hero, which nothing may hide.</summary>
    public Vector3? Focus { get; private set; }

    /// <summary>The house that the camera is in or right in front of.</summary>
    public House House { get; private set; }

    /// <summary>A number that changes whenever the view does.</summary>
    public int View { get; private set; }

    /// <summary>Whether the camera is orthographic, so that distance doesn't change sizes.</summary>
    public bool Flat { get; private set; }

    // Whether a box may be visible. Stored as a delegate, since a new one would be allocated for each use.
    public Func<Bounds, bool> Sees { get; }

    /// <summary>Like <see cref="Sees"/>, but also true for what is hidden behind a house.</summary>
    public Func<Bounds, bool> InView { get; }

    readonly Vector4[] _planes = new Vector4[6];
    readonly List<(Occluder Wall, float Away)> _walls = [];

    // The last view of each camera. The interface's camera draws after the world's in every frame, which must not count as a change of the
    // world's view.
    readonly ConditionalWeakTable<Camera, StrongBox<(int View, Matrix4x4 Camera, Vector3? Focus, int Walls)>> _last = new();
    int _views;
    float _rows;

    public Sight() => (Sees, InView) = (IsSeen, IsInView);

    public static Matrix4x4 ViewOf(Camera camera) =>
        Matrix4x4.CreateTranslation(-camera.Transform.Position)
        * Matrix4x4.CreateFromQuaternion(Quaternion.Inverse(camera.Transform.Rotation));

    /// <summary>Own projection matrices, since the engine's z axis points forwards. Depth becomes -1 to 1.</summary>
    public static Matrix4x4 ProjectionOf(Camera camera)
    {
        var (near, far) = (camera.Near, Math.Max(camera.Far, camera.Near + 0.01f));
        if (camera.Orthographic)
            return new Matrix4x4(
                1 / (camera.OrthographicSize * camera.Aspect),
                0,
                0,
                0,
                0,
                1 / camera.OrthographicSize,
                0,
                0,
                0,
                0,
                2 / (far - near),
                0,
                0,
                0,
                -(far + near) / (far - near),
                1
            );
        var height = 1 / MathF.Tan(camera.FieldOfView * Maths.DegToRad / 2);
        return new Matrix4x4(
            height / camera.Aspect,
            0,
            0,
            0,
            0,
            height,
            0,
            0,
            0,
            0,
            (far + near) / (far - near),
            1,
            0,
            0,
            -2 * far * near / (far - near),
            0
        );
    }

    public void Look(Camera camera, Matrix4x4 viewProjection)
    {
        (Eye, Flat, Focus) = (camera.Transform.Position, camera.Orthographic, camera.Focus);
        _rows = camera.PixelHeight / 2 / MathF.Tan(camera.FieldOfView * Maths.DegToRad / 2);
        House = Focus is { } him && !Flat ? House.Around(Eye, him) : default;
        _clearing.Look(Eye, Focus, House);
        _crowns.Look(Eye, Focus, House);
        FindPlanes(viewProjection);
        FindWalls(camera);
        ref var last = ref _last.GetOrCreateValue(camera).Value;
        if (last != (last.View, viewProjection, Focus, Occluder.All.Count))
            last = (++_views, viewProjection, Focus, Occluder.All.Count);
        View = last.View;
        Collect(camera);
    }

    void FindPlanes(Matrix4x4 m)
    {
        Vector4 Column(int i) => new(m[0, i], m[1, i], m[2, i], m[3, i]);
        var w = Column(3);
        for (var i = 0; i < 3; i++)
        {
            _planes[i * 2] = w + Column(i);
            _planes[i * 2 + 1] = w - Column(i);
        }
    }

    // Maximum number of occluders to test. Those farther away hide little.
    const int MostWalls = 8;

    // In metres: how far a house extends beyond its occluder, and the distance below which the camera may look past an occluder.
    const float HouseStandsOut = 1,
        RightBeforeTheEye = 1.5f;

    /// <summary>Finds the nearest occluders. A house that is see-through at the moment hides nothing.</summary>
    void FindWalls(Camera camera)
    {
        _walls.Clear();
        if (Flat)
            return;
        foreach (var wall in Occluder.All)
        {
            var box = wall.WorldBounds;
            if ((camera.Mask & 1 << wall.Owner.Layer) == 0 || !IsInView(box))
                continue;
            var away = Grass.Away(box, Eye);
            var house = box with { Extents = box.Extents + new Vector3(HouseStandsOut) };
            if (away > RightBeforeTheEye && !_clearing.Touches(house))
                _walls.Add((wall, away));
        }
        _walls.Sort(static (a, b) => a.Away.CompareTo(b.Away));
        if (_walls.Count > MostWalls)
            _walls.RemoveRange(MostWalls, _walls.Count - MostWalls);
        foreach (var (wall, _) in _walls)
            wall.Look(Eye);
    }

    bool IsSeen(Bounds box)
    {
        if (!IsInView(box))
            return false;
        foreach (var (wall, _) in _walls)
            if (wall.Hides(box))
                return false;
        return true;
    }

    bool IsInView(Bounds box)
    {
        foreach (var plane in _planes)
        {
            var normal = new Vector3(plane.X, plane.Y, plane.Z);
            if (Vector3.Dot(normal, box.Center) + plane.W + Vector3.Dot(Vector3.Abs(normal), box.Extents) < 0)
                return false;
        }
        return true;
    }

    void Collect(Camera camera)
    {
        Opaque.Clear();
        Clear.Clear();
        Horizon.Clear();
        foreach (var renderer in MeshRenderer.All)
        {
            if ((camera.Mask & 1 << renderer.Owner.Layer) == 0 || renderer.Mesh is null)
                continue;
            var materials = renderer.SharedMaterials;
            if (materials is [{ Shader: "Horizon" }, ..])
            {
                Horizon.Add(renderer);
                continue;
            }
            var box = renderer.WorldBounds;
            renderer.Visible = IsSeen(box) && (materials.Length == 0 || InReach(materials[0], Vector3.Distance(box.Center, Eye)));
            if (!renderer.Visible)
                continue;
            var material = materials.Length > 0 ? materials[0] : Plain;
            var see = material.Shader == "Water" || AlphaOf(material) < 0.995f || material.Keywords.Contains("Transparent");
            (see ? Clear : Opaque).Add((renderer, material, Vector3.DistanceSquared(box.Center, Eye)));
        }
        Opaque.Sort(
            static (a, b) =>
                (a.Material.Shader == "Terrain") != (b.Material.Shader == "Terrain")
                    ? (a.Material.Shader == "Terrain" ? 1 : -1)
                    : a.Away.CompareTo(b.Away)
        );
        Clear.Sort(
            static (a, b) =>
                a.Renderer.SortingOrder != b.Renderer.SortingOrder ? a.Renderer.SortingOrder.CompareTo(b.Renderer.SortingOrder)
                : QueueOf(a.Material) != QueueOf(b.Material) ? QueueOf(a.Material).CompareTo(QueueOf(b.Material))
                : b.Away.CompareTo(a.Away)
        );

        static int QueueOf(Material material) => material.DrawOrder < 0 ? UsualQueue : material.DrawOrder;
    }

    const int UsualQueue = 3000;

    /// <summary>Whether a material is drawn at a distance: fine details only nearby, their simple replacements only farther away.</summary>
    static bool InReach(Material material, float away) =>
        (!material.Floats.TryGetValue("_Reach", out var reach) || away < reach)
        && (!material.Floats.TryGetValue("_From", out var from) || away > from);

    static readonly Material Plain = new();

    /// <summary>Shader for the after-images that a fast entity leaves behind.</summary>
    public static readonly string Trail = ConstCustomShaders.GetShaderName(eVandorM_Shader_Type.ForAfterImage);
    const float TrailAlpha = 0.45f;

    public static float AlphaOf(Material material)
    {
        if (material.Shader == Trail)
            return material.GetColor("_RimColor").A * TrailAlpha;
        var alpha = material.Color.A * (material.Vectors.TryGetValue("_DiffuseColor", out var own) ? own.W : 1);
        return alpha * (material.Floats.TryGetValue("_FadeValue", out var fade) ? Maths.Clamp01(fade) : 1);
    }

    // A larger radius for foliage, so that the whole crown of a tree fades.
    readonly Clearing _clearing = new(2.2f, sways: 0),
        _crowns = new(4, sways: 0.3f);

    public Clearing ClearingFor(bool leaves) => leaves ? _crowns : _clearing;

    /// <summary>Whether a mesh may reach into the cleared space between the camera and the hero or close to the camera.</summary>
    /// <param name="share">Tests only one of the two spaces; <see cref="Share.Whole"/> tests both.</param>
    public bool MayHide(MeshRenderer renderer, Material material, Share share = Share.Whole)
    {
        if (renderer is SkinnedRenderer || renderer.Owner.Layer is not (Layers.Default or Layers.Hideable))
            return false;
        var (box, clearing) = (renderer.WorldBounds, ClearingFor(leaves: material.Shader == "Foliage"));
        return share switch
        {
            Share.Clear => clearing.IsBetween(box),
            Share.Near => clearing.IsBeforeTheEye(box),
            _ => clearing.Touches(box),
        };
    }

    // Pixels per metre below which each coarser form is used. Static objects have larger triangles, so they need fewer pixels.
    static readonly float[] BodyForms = [75, 33],
        ThingForms = [15, 6];

    /// <summary>The coarsest form that looks the same as the finest at its size on the screen.</summary>
    public int FormOf(MeshRenderer renderer)
    {
        var forms = renderer.Mesh!.Coarse.Length;
        if (forms == 0 || Flat)
            return 0;
        var limits = renderer is SkinnedRenderer ? BodyForms : ThingForms;
        var metre = _rows / Math.Max(0.1f, Grass.Away(renderer.WorldBounds, Eye)) * Math.Min(1, 0.3f + Quality.Now.LodBias * 0.35f);
        var form = 0;
        while (form < forms && metre < limits[form])
            form++;
        return form;
    }
}
