/*
 * Builds one scene twice, once from engine objects and once as a hand-written draw loop, and times
 * a frame of each. Run opens the window, starts the runtime, lets Scene create cameras, ground,
 * figures and widgets, and then gives the same camera and ground mesh to Bare, whose Frame enters
 * the Race first and so becomes the yardstick. Counts, words, figure places and the picture are
 * shared by both sides. The grids of widgets and lines are written out in Scene and again in
 * Frame, so a change to one must be repeated in the other.
 */
using System.Numerics;
using Raylib_cs;
using Vandor.Engine;
using Vandor.Engine.UI;
using Vandor.Engine.Window;
using Vandor.Play.Tests;
using Camera = Vandor.Engine.Camera;
using Color = Vandor.Engine.Color;
using Font = Vandor.Engine.UI.Font;
using Material = Vandor.Engine.Material;
using Mesh = Vandor.Engine.Mesh;
using Rlgl = Raylib_cs.Rlgl;
using Transform = Vandor.Engine.Transform;

namespace Vandor.Benchmarks;

/// <summary>Compares a whole frame of the engine with a plain loop over the drawing library: same window, shaders, passes, meshes and
/// poses.</summary>
static unsafe class DrawingBench
{
    const int Figures = 100,
        Widgets = 300,
        Lines = 100;
    const string Words = "The quick brown fox jumps";

    static readonly Vector3 Eye = new(0, 7, -13);

    /// <summary>
    /// Ten figures stand in a row, 1.8 apart, and the integer division picks the row. Figure 37
    /// gets x = 7 * 1.8 - 8 = 4.6 and z = 3 * 1.8 = 5.4.
    /// </summary>
    static Vector3 PlaceOf(int i) => new(i % 10 * 1.8f - 8, 0, i / 10 * 1.8f);

    public static void Run()
    {
        using var screen = new VirtualScreen();
        // Without a window the reason is printed and Run returns normally, so Program doesn't
        // count this as a failure.
        if (!RaylibPlatform.TryOpen(new WindowOptions(FrameLimit: 0), out var window, out var why))
        {
            Console.WriteLine("  " + why);
            return;
        }
        Runtime.Start(window);
        var fontFile = File.ReadAllBytes(Above("content/fonts/Pretendard-Medium.ttf"));
        Fonts.Regular = Fonts.Bold = new Font(fontFile);
        // Scene must come before Bare, which reads the placed camera in its constructor. Bare also
        // creates shaders and meshes, so the window has to be open by now.
        var (camera, ground) = Scene();
        var bare = new Bare(camera, ground, fontFile);
        var times = new Race(rounds: 31, secondsEach: 0.05).Add("bare loop", bare.Frame).Add("engine", () => Runtime.Step()).Run("frame");
        // The medians come back in the order of the Add calls, so this is engine over bare loop: 3
        // ms against 2 ms prints 1.50.
        Console.WriteLine($"  {times[1] / times[0]:0.00} times as long as the bare loop");
        Runtime.End();
        window!.Close();
    }

    /// <summary>One frame of the plain loop. Other measurements are divided by its time, which shows how fast the machine is at the
    /// moment.</summary>
    public static Action BareLoop()
    {
        // The camera only supplies a pose and a projection to Bare's constructor, so it stays
        // disabled. A window must already be open, because the constructor creates GPU objects;
        // the returned delegate keeps them referenced between calls.
        var camera = new SceneObject("bare loop").Add<Camera>();
        (camera.Enabled, camera.Transform.Position, camera.Transform.Rotation) = (false, Eye, Maths.Euler(new Vector3(22, 0, 0)));
        return new Bare(camera, Ground(), File.ReadAllBytes(Above("content/fonts/Pretendard-Medium.ttf"))).Frame;
    }

    static string Above(string path)
    {
        // Climbs from the program's folder until the relative path exists below the current one,
        // so it works from any build output depth. At the root GetDirectoryName returns null,
        // which ends the search with an exception.
        var folder = AppContext.BaseDirectory;
        while (!File.Exists(Path.Combine(folder, path)))
            folder = Path.GetDirectoryName(folder) ?? throw new FileNotFoundException(path);
        return Path.Combine(folder, path);
    }

    static Texture Paint()
    {
        var pixels = new byte[64 * 64 * 4];
        // Each fourth byte is alpha, fixed at 200, so drawing the picture needs blending. The
        // others hold i / 64, which runs from 0 to 16383 / 64 = 255 and therefore fits a byte.
        for (var i = 0; i < pixels.Length; i++)
            pixels[i] = i % 4 == 3 ? (byte)200 : (byte)(i / 64);
        return new Texture(64, 64, pixels);
    }

    static (Camera, Mesh) Scene()
    {
        // This mask takes in all layers except UI, and the interface camera below has exactly the
        // opposite one, so no layer belongs to both.
        var camera = new SceneObject("camera").Add<Camera>();
        (camera.Transform.Position, camera.Transform.Rotation, camera.Mask) = (Eye, Maths.Euler(new Vector3(22, 0, 0)), ~(1 << Layers.UI));
        var ground = Ground();
        var earth = new SceneObject("ground") { Layer = Layers.Terrain }.Add<MeshRenderer>();
        (earth.Mesh, earth.SharedMaterials) = (ground, [new Material { Shader = "Terrain" }]);
        var set = Figure.Motion();
        for (var i = 0; i < Figures; i++)
            Figure.Make(set, PlaceOf(i));

        var root = new SceneObject("interface") { Layer = Layers.UI };
        root.Add<UIRoot>();
        var film = new SceneObject("interface camera").Add<Camera>();
        (film.Orthographic, film.Near, film.Far, film.Clear, film.Depth, film.Mask) = (true, -10, 10, ClearMode.Depth, 10, 1 << Layers.UI);
        var panel = new SceneObject("panel") { Layer = Layers.UI };
        panel.Transform.SetParent(root.Transform, keepWorld: false);
        panel.Add<Panel>();
        var picture = Paint();
        // Thirty widgets to a row, 42 apart, with rows 36 apart. Widget 31 lands at x = 42 - 610 =
        // -568 and y = 36 - 160 = -124.
        for (var i = 0; i < Widgets; i++)
        {
            var widget = Widget<Picture>(panel.Transform, i % 30 * 42 - 610, i / 30 * 36 - 160);
            (widget.Width, widget.Height, widget.Texture) = (30, 30, picture);
        }
        for (var i = 0; i < Lines; i++)
        {
            var label = Widget<Label>(panel.Transform, i % 5 * 250 - 500, i / 5 * 34 - 330);
            (label.Width, label.Height, label.FontSize, label.Text, label.Depth) = (240, 20, 16, Words, 5);
        }
        return (camera, ground);
    }

    /// <summary>
    /// A flat grid of 64 by 64 vertices, 2.5 apart, from x = -80 to 77.5 and z = -30 to 127.5. Its
    /// 63 * 63 cells give 7,938 triangles.
    /// </summary>
    static Mesh Ground()
    {
        const int side = 64;
        var ground = new Mesh
        {
            Positions = new Vector3[side * side],
            Normals = new Vector3[side * side],
            Colors = new uint[side * side],
        };
        var faces = new List<int>();
        for (var i = 0; i < side * side; i++)
        {
            ground.Positions[i] = new Vector3(i % side * 2.5f - 80, 0, i / side * 2.5f - 30);
            (ground.Normals[i], ground.Colors[i]) = (Vector3.UnitY, 0xff5a9a70);
            // A vertex opens a cell only if it has a neighbour in both directions. Vertex 63 ends
            // its row, and without the test its cell would join onto the next row.
            if (i % side + 1 < side && i / side + 1 < side)
                faces.AddRange([i, i + side, i + side + 1, i, i + side + 1, i + 1]);
        }
        ground.Triangles = [.. faces];
        ground.FitBounds();
        return ground;
    }

    static T Widget<T>(Transform parent, float x, float y)
        where T : Widget, new()
    {
        var item = new SceneObject("widget") { Layer = Layers.UI };
        item.Transform.SetParent(parent, keepWorld: false);
        item.Transform.LocalPosition = new Vector3(x, y, 0);
        return item.Add<T>();
    }

    sealed class Bare
    {
        readonly GpuShader _world = new("world.vs", "world.fs"),
            _earth = new("world.vs", "world.fs", "GROUND"),
            _sky = new("sky.vs", "sky.fs"),
            _shadow = new("world.vs", "shadow.fs");
        readonly ShadowMap _shade = new(2048, 58),
            _bodies = new(1024, 13);
        /// <summary>
        /// Each figure needs a GPU mesh of its own, because Skin writes different vertices for each
        /// in every frame.
        /// </summary>
        readonly GpuMesh[] _figures = [.. Enumerable.Range(0, Figures).Select(_ => new GpuMesh(Figure.Mesh, moves: true))];
        /// <summary>
        /// The single triangle of _screen covers the whole clip square from -1 to 1: its long edge
        /// is the line x + y = 2, which just touches the corner (1, 1).
        /// </summary>
        readonly GpuMesh _ground,
            _screen = new(new Mesh { Positions = [new(-1, -1, 0), new(3, -1, 0), new(-1, 3, 0)], Triangles = [0, 1, 2] }, false);
        /// <summary>
        /// Thirty poses are one full cycle, since Figure's swing repeats after 30 frames. They are
        /// computed once, so the loop doesn't pay for the animation itself.
        /// </summary>
        readonly Matrix4x4[][] _poses = [.. Enumerable.Range(0, 30).Select(Figure.Pose)];
        /// <summary>
        /// Scratch space that each Skin call overwrites. The 16 must equal the number of limbs in
        /// Figure.
        /// </summary>
        readonly Matrix4x4[] _matrices = new Matrix4x4[16];
        readonly Vector3[] _positions = new Vector3[Figure.Mesh.Positions.Length],
            _normals = new Vector3[Figure.Mesh.Positions.Length];
        readonly Raylib_cs.Font _font;
        readonly Texture2D _picture;
        readonly uint _grain = Grain.Make();
        readonly Matrix4x4 _view;
        readonly Vector3 _forward;
        int _frame;

        public Bare(Camera camera, Mesh ground, byte[] font)
        {
            _ground = new GpuMesh(ground, moves: false);
            // Combined once, so later movement of the camera has no effect on this loop.
            _view = Sight.ViewOf(camera) * Sight.ProjectionOf(camera);
            _forward = camera.Transform.Forward;
            // With no list of characters, raylib takes consecutive ones from the space on; 95 of
            // them reach code 126, the tilde.
            _font = Raylib.LoadFontFromMemory(".ttf", font, 16, null, 95);
            _picture = new Texture2D
            {
                Id = GpuTextures.Of(Paint()),
                Width = 64,
                Height = 64,
                Mipmaps = 1,
                Format = PixelFormat.UncompressedR8G8B8A8,
            };
        }

        static void Light(GpuShader shader, Matrix4x4 view)
        {
            shader.Use();
            shader.Set("uViewProjection", view);
            shader.Set("uEye", Eye);
            shader.Set("uSunWay", -Vector3.Transform(Vector3.UnitZ, Maths.Euler(Environment3D.SunEuler)));
            shader.Set("uSun", new Vector3(1, 0.9f, 0.7f));
            shader.Set("uAmbient", new Vector3(0.25f, 0.28f, 0.38f));
            shader.Set("uSkyTop", new Vector3(0.1f, 0.27f, 0.66f));
            shader.Set("uSkyHorizon", new Vector3(0.58f, 0.72f, 0.83f));
            shader.Set("uFog", new Vector4(0.52f, 0.66f, 0.79f, 1));
            shader.Set("uFogRange", new Vector2(60, 260));
        }

        void Shade(GpuShader shader)
        {
            // The vertices are already in world space, as Skin adds each figure's place, so the
            // model matrix stays the identity.
            shader.Set("uModel", Matrix4x4.Identity);
            shader.Set("uShades", 1f);
            shader.Set("uToShade", _shade.ToMap);
            shader.Set("uToBodies", _bodies.ToMap);
            shader.Set("uShadeSizes", new Vector2(_shade.Size, _bodies.Size));
            shader.Set("uShade", 2, _shade.Texture);
            shader.Set("uBodies", 3, _bodies.Texture);
            shader.Set("uGrain", 4, _grain);
            // Go back to slot 0, because raylib binds its own textures to the active slot when it
            // draws the widgets and text later.
            Rlgl.ActiveTextureSlot(0);
        }

        /// <summary>
        /// Skins one figure on the processor and passes the result to its GPU mesh. Each figure is
        /// one pose ahead of the one before it: in frame 25, figure 7 uses pose 32 % 30 = 2.
        /// </summary>
        void Skin(int figure)
        {
            var (mesh, pose, place) = (Figure.Mesh, _poses[(_frame + figure) % 30], Matrix4x4.CreateTranslation(PlaceOf(figure)));
            // Vectors are rows here, so the left matrix applies first: the pose, then the move to
            // the figure's place.
            for (var i = 0; i < _matrices.Length; i++)
                _matrices[i] = pose[i] * place;
            for (var i = 0; i < _positions.Length; i++)
            {
                var weight = mesh.BoneWeights[i];
                // Most vertices follow one bone and skip the blend. Only the lowest ring of each
                // limb is split between two bones, so two of the four indices are enough.
                var matrix =
                    weight.X >= 0.999f
                        ? _matrices[mesh.BoneIndices[i * 4]]
                        : _matrices[mesh.BoneIndices[i * 4]] * weight.X + _matrices[mesh.BoneIndices[i * 4 + 1]] * weight.Y;
                _positions[i] = Vector3.Transform(mesh.Positions[i], matrix);
                _normals[i] = Vector3.TransformNormal(mesh.Normals[i], matrix);
            }
            _figures[figure].Move(_positions, _normals, _positions.Length);
        }

        public void Frame()
        {
            _frame++;
            Raylib.BeginDrawing();
            Raylib.ClearBackground(Raylib_cs.Color.Black);
            for (var i = 0; i < Figures; i++)
                Skin(i);
            // The wide map is renewed only when it no longer suits the centre, which is the same
            // in every frame. No figure is drawn into it; their shadows go into the _bodies map.
            if (!_shade.Suits(Eye + new Vector3(0, 0, 30), 12))
            {
                _shade.Follow(Eye + new Vector3(0, 0, 30));
                _shade.Begin();
                ShadowMap.End();
            }
            // Follow comes before Begin, whose matrix the shadow shader needs to draw into the map
            // from the light.
            _bodies.Follow(Eye + _forward * 9);
            _shadow.Use();
            _shadow.Set("uViewProjection", _bodies.Begin());
            _shadow.Set("uModel", Matrix4x4.Identity);
            Rlgl.DisableBackfaceCulling();
            Rlgl.DisableColorBlend();
            // Figures outside the map's area can't leave a mark in it, so their draw calls are
            // saved. The box is centred 0.6 above the figure's feet.
            for (var i = 0; i < Figures; i++)
                if (_bodies.Covers(new Bounds(PlaceOf(i) + new Vector3(0, 0.6f, 0), new Vector3(1.3f))))
                    _figures[i].Draw();
            ShadowMap.End();

            // The shadow pass drew into a square map with culling and blending off, so the
            // viewport and culling are set again for the window.
            Rlgl.Viewport(0, 0, Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
            Rlgl.EnableBackfaceCulling();
            Rlgl.SetCullFace(0);
            Light(_world, _view);
            Shade(_world);
            _world.Set("uTint", new Vector4(0.56f, 0.36f, 0.25f, 1));
            _world.Set("uRim", 0.55f);
            foreach (var figure in _figures)
                figure.Draw();
            Light(_earth, _view);
            Shade(_earth);
            _ground.Draw();
            Light(_sky, _view);
            // The inverse leads from clip space back to the world, which gives the sky shader a
            // way to find what each pixel looks at.
            Matrix4x4.Invert(_view, out var toWorld);
            _sky.Set("uToWorld", toWorld);
            Rlgl.DisableBackfaceCulling();
            _screen.Draw();
            // Release the vertex array and shader before raylib's own batch drawing takes over.
            Rlgl.DisableVertexArray();
            Rlgl.DisableShader();

            // From here the order of calls decides what lies on top, so the text comes after the
            // widgets.
            Rlgl.DisableDepthTest();
            Rlgl.EnableColorBlend();
            // The same grid as in Scene, but these are left upper corners and y points down, so
            // higher rows get smaller values. Widget 31 goes to x = 57 and y = 505 - 36 = 469.
            for (var i = 0; i < Widgets; i++)
                Raylib.DrawTexturePro(
                    _picture,
                    new Rectangle(0, 0, 64, 64),
                    new Rectangle(i % 30 * 42 + 15, 505 - i / 30 * 36, 30, 30),
                    default,
                    0,
                    Raylib_cs.Color.White
                );
            for (var i = 0; i < Lines; i++)
                Raylib.DrawTextEx(_font, Words, new Vector2(i % 5 * 250 + 50, 680 - i / 5 * 34), 16, 0, Raylib_cs.Color.White);
            // Raylib sends its batched widgets and text to the GPU and swaps the buffers here, so
            // this call belongs to the measured time.
            Raylib.EndDrawing();
        }
    }
}
