/*
 * Reads key=value arguments and either hands over to WindowLook or PlacePictures, or renders
 * models or a level itself. In the second case it opens a window, starts the runtime, loads the
 * models once per moment in time=, arranges and poses them, aims the camera, runs some frames and
 * saves the picture to the path in the first argument. The steps depend on this order: positions
 * with a height above the ground need loaded terrain, and effects need a posed animation. The exit
 * code is 2 for unusable arguments, 1 for a failure and 0 for success.
 */
using System.Globalization;
using System.Numerics;
using Vandor.Client;
using Vandor.Engine;
using Vandor.Engine.Window;
using Vandor.Look;

const string Help = """
    Renders a window, models or a level into a PNG file, as players see them.

      tools/look OUT.png window=BlacksmithUIWnd2 hero=rich lang=ko size=1920x1080
                                          a window or popup, with one of the sample heroes:
                                          new, rich, full (owns everything), alone (without bots), master (of a guild)
      tools/look windows Shop Guild       all windows in both languages, or those with these words in their names, on one page

      tools/look OUT.png visit=2001 after=20
                                          a zone when a hero enters it (OUT_first.png), and after 20 seconds of auto battle (OUT.png). 1000_2 is a dungeon's
                                          second difficulty; a guild's zones need hero=master
      tools/look story from=12 until=13   each line of the story's dialogues and scenes in these quests, or in all, into out/story
      tools/look pictures vault tower     renders the pictures of these dungeons, or of all, for windows and the loading screen;
                                          content/pictures/places.txt describes them

      tools/look OUT.png [options] BUNDLE|TEMPLATE ...

      ent_npc|elder ent_monster|boar      models, side by side
      ent_player|player_3 ent_player|part_3_3_0
                                          a part of a body, on the skeleton that is named before it
      zone_aldermoor|zone_aldermoor       a level; it needs eye= and at=
      zone=4000                           a zone by its number, with its own light
      ent_npc|elder@215,+0,386,90,1.2     a model at a position (x,y,z), with its direction in degrees and its size
      marks=10                            the NPCs, monsters, triggers and areas of this zone, with their numbers and ranges;
                                          marks=1000_1 for a dungeon's first difficulty, with its tasks
      shade=0                             the original colours, without baked shade and light

      weapon_3_1@B_LeftHand               a thing on this bone of the body that is named before it
      play=Run time=0.4                   an animation at this time, in seconds
      face=Speak                          the animation of the face
      time=0.1,0.2,0.3 apart=1.4 turn=90  several times of an animation side by side, with their distance and direction
      effects=1                           also the effects that the animation has started
      yaw=30 pitch=12 away=4              the camera's direction and distance from the models
      eye=300,24,280 at=300,+1.5,300      the camera's position, and the point that it looks at; +1.5 is the height above the ground
      follows=1                           hides what stands between the camera and that point, as for a hero
      size=1280x720 view=40               the picture's size, and the camera's field of view
      cost=1                              also prints the processor time of a frame
    """;

// Splits at the first equals sign, so a value may contain more of them. A key that is given twice
// makes ToDictionary throw.
var values = args.Where(arg => arg.Contains('=', StringComparison.Ordinal))
    .ToDictionary(arg => arg[..arg.IndexOf('=')], arg => arg[(arg.IndexOf('=') + 1)..]);
// A part that isn't a number becomes 0, which the check below rejects together with a wrong count
// of parts: 1280x gives [1280, 0], and 1280x720x2 has three parts.
int[] size =
[
    .. values
        .GetValueOrDefault("size", "1280x720")
        .Split('x')
        .Select(part => int.TryParse(part, CultureInfo.InvariantCulture, out var length) ? length : 0),
];
if (size is not [> 0, > 0])
{
    Console.Error.WriteLine("size= must have the form 1280x720");
    return 2;
}
// The modes that begin with a word come first, because everything after them takes args[0] as the
// path of the picture. The modes of WindowLook open their own window, so they have to return
// before one is opened here.
if (args is ["windows", ..])
    return WindowLook.All(
        values.GetValueOrDefault("to", "out/windows"),
        [.. args.Skip(1).Where(arg => !arg.Contains('=', StringComparison.Ordinal))],
        values.GetValueOrDefault("hero", "rich"),
        (size[0], size[1])
    );
if (args is ["story", ..])
    return WindowLook.Story(
        values.GetValueOrDefault("to", "out/story"),
        int.Parse(values.GetValueOrDefault("from", "1"), CultureInfo.InvariantCulture),
        int.Parse(values.GetValueOrDefault("until", "999"), CultureInfo.InvariantCulture),
        (size[0], size[1])
    );
if (args is ["pictures", .. var places])
    return PlacePictures.Take(places);
// 1000_2 means zone 1000 with difficulty 2. Without an underscore, the difficulty is 1.
if (values.TryGetValue("visit", out var visited))
    return WindowLook.Visit(
        args[0],
        int.Parse(visited.Split('_')[0], CultureInfo.InvariantCulture),
        visited.Split('_') is [_, var hard] ? int.Parse(hard, CultureInfo.InvariantCulture) : 1,
        float.Parse(values.GetValueOrDefault("after", "10"), CultureInfo.InvariantCulture),
        values.GetValueOrDefault("hero", "rich"),
        (size[0], size[1])
    );
if (values.TryGetValue("window", out var named))
    return WindowLook.One(
        args[0],
        named,
        values.GetValueOrDefault("hero", "rich"),
        values.GetValueOrDefault("lang", "en"),
        (size[0], size[1])
    );
var models = args.Where(arg => arg.Contains('|', StringComparison.Ordinal)).Select(arg => arg.Split('|')).ToList();
// Without arguments, the first half is already true, so args[0] isn't read. A bar in args[0] means
// that the output path was forgotten and a model stands in its place.
if (models.Count == 0 && !values.ContainsKey("zone") || args[0].Contains('|', StringComparison.Ordinal))
{
    Console.WriteLine(Help);
    return 2;
}

// A missing key gives the default, but a malformed number throws.
float Number(string key, float otherwise) =>
    values.TryGetValue(key, out var text) ? float.Parse(text, CultureInfo.InvariantCulture) : otherwise;
// Throws if the key is missing, so eye= can't be used without at=.
Vector3 Place(string key) => Point(values[key]);

// Reads x,y,z and ignores further parts, so it also accepts a model's position that is followed by
// direction and size.
Vector3 Point(string text)
{
    var words = text.Split(',');
    var (x, y, z) = (Coordinate(words[0]), Coordinate(words[1]), Coordinate(words[2]));
    // The plus sign has to be looked up in the text, since parsing 1.5 and +1.5 gives the same
    // number.
    if (words[1][0] != '+')
        return new(x, y, z);
    Runtime.Step(0.0001f);
    var above = new Ray(new Vector3(x, 300, z), -Vector3.UnitY);
    // Where the ground is at 24, +1.5 gives 25.5. The ray starts at a height of 300 and hits only
    // terrain that has been created already, so a model placed this way must be named after its
    // level. Without a hit, the height counts from 0.
    return new(x, y + (Physics.Raycast(above, out var hit, mask: 1 << Layers.Terrain) ? hit.Point.Y : 0), z);
}

static float Coordinate(string text) => float.Parse(text, CultureInfo.InvariantCulture);

if (!RaylibPlatform.TryOpen(new WindowOptions(Width: size[0], Height: size[1], FrameLimit: 0), out var window, out var why))
{
    Console.Error.WriteLine(why);
    return 1;
}
window!.Adapts = false;
// Set the folders before anything is loaded. They are relative to the folder in which the tool is
// started.
Resources.ContentFolder = Path.GetFullPath("out/content");
Device.DataFolder = Path.GetFullPath("out/look");
Runtime.Start(window);

// Add only the client's components that draw: others need a player, a server or tables.
ComponentTypes.Add(
    typeof(AnimatedUVs_Curve),
    typeof(AutoRotate),
    typeof(FX_TileAnimation),
    typeof(GPUSkinningModelAnimation),
    typeof(GPUSkinningPreviewModel),
    typeof(LookAt),
    typeof(Onlookers),
    typeof(RoundVolume),
    typeof(TorchLightFlicker),
    typeof(UVScrollScript)
);
// Shade is on unless the value is exactly 0. A missing key gives null, which also counts as on.
var shaded = values.GetValueOrDefault("shade") != "0";

// With "shade=0", meshes get back their original colours. They are found by name, so they must not be combined into one mesh before.
if (shaded)
    ComponentTypes.Add(typeof(CombineChildren));
(Environment3D.FogStart, Environment3D.FogEnd) = (90, 420);
if (values.TryGetValue("zone", out var number))
{
    GExcelTableMgr.LoadAllDataTableImmediately();
    var row = GExcelTableMgr.ZoneTable.TryGetData(int.Parse(number, CultureInfo.InvariantCulture))!;
    // The level goes to the front, whatever the order of the arguments, so that its terrain exists
    // when the other models look for the ground.
    models.Insert(0, [row.BundleName, row.Prefab]);
    GameZoneScene.ShowLight(row.ZoneID);
}

var moments = values.GetValueOrDefault("time", "0.01").Split(',').Select(part => float.Parse(part, CultureInfo.InvariantCulture)).ToArray();
// Holds only models that stand for themselves. Things on a bone, parts of a body and models with a
// position of their own aren't in it, so they are neither lined up nor posed by the loops over
// this list.
var bodies = new List<SceneObject>();
// Creates the whole set of models once per moment. With two bodies and three moments, the list
// holds both bodies of the first moment, then both of the second, then both of the third.
foreach (var _ in moments)
{
    foreach (var (bundle, name) in models.Select(model => (model[0], model[1])))
    {
        // The text behind the @ is either a bone or a position. Without an @ it is empty.
        var (asset, bone) = name.Split('@') is [var thing, var on] ? (thing, on) : (name, "");
        if (Resources.Load<SceneObject>(bundle, asset) is not { } template)
        {
            Console.Error.WriteLine($"There is no {bundle}|{asset}");
            return 1;
        }
        var made = Objects.Copy(template);
        // AddTo does its work only while it is enumerated, so this loop is needed for more than
        // its body. Disabling a component switches its mesh to the original colours.
        if (!shaded && Path.Combine(Resources.ContentFolder, "look", bundle) is var paint && File.Exists(paint))
            foreach (var light in VAOColorHandler.AddTo(made, paint))
                light.Enabled = false;
        // A comma tells a position from the name of a bone.
        if (bone.Contains(','))
        {
            made.Transform.Position = Point(bone);
            // Direction and size are optional: 215,+0,386,90,1.2 turns the model by 90 degrees and
            // makes it 1.2 times as large. With only three numbers it keeps its rotation and gets
            // size 1.
            if (bone.Split(',') is [_, _, _, var turned, .. var larger])
                made.Transform.Rotation = Maths.Euler(new Vector3(0, Coordinate(turned), 0));
            else
                larger = [];
            made.Transform.LocalScale = Vector3.One * (larger is [var times] ? Coordinate(times) : 1);
        }
        else if (bone.Length > 0)
            made.Transform.SetParent(bodies[^1].Transform.FindDeep(bone)!, keepWorld: false);
        else if (made.Get<SkinnedRenderer>() is { } skin && bodies.Count > 0)
        {
            // A template that carries a skinned renderer itself is a part of a body. It is bound
            // to the skeleton of the latest body in the list, so that body has to be named before
            // it. If there is none yet, the part becomes a body of its own.
            made.Transform.SetParent(bodies[^1].Transform, keepWorld: false);
            skin.Bind(bodies[^1].Transform);
        }
        else
            bodies.Add(made);
    }
}
// The key eye= decides about this, not zone=. Without it, the models are lined up on a plain
// ground, and the camera is placed by yaw, pitch and away.
var level = values.ContainsKey("eye");
if (!level)
{
    // Centres the row on x = 0. Three bodies at the default distance stand at 1.6, 0 and -1.6.
    for (var i = 0; i < bodies.Count; i++)
        (bodies[i].Transform.Position, bodies[i].Transform.Rotation) = (
            new((i - (bodies.Count - 1) / 2f) * -Number("apart", 1.6f), 0, 0),
            Maths.Euler(new Vector3(0, Number("turn", 0), 0))
        );
    var ground = new SceneObject("ground") { Layer = Layers.Terrain }.Add<MeshRenderer>();
    ground.Mesh = new Mesh
    {
        Positions = [new(-30, 0, -30), new(-30, 0, 30), new(30, 0, 30), new(30, 0, -30)],
        Normals = [Vector3.UnitY, Vector3.UnitY, Vector3.UnitY, Vector3.UnitY],
        Colors = [0xff58a67d, 0xff58a67d, 0xff58a67d, 0xff58a67d],
        Triangles = [0, 1, 2, 0, 2, 3],
    };
    ground.Mesh.FitBounds();
    ground.SharedMaterials = [new Material { Shader = "Terrain" }];
}
// The integer division finds the moment to which a body belongs: with six bodies and three
// moments, bodies 0 and 1 get the first, 2 and 3 the second, 4 and 5 the third. This relies on
// each round above adding the same number of bodies.
foreach (var (i, body) in bodies.Index())
foreach (var system in body.GetAllInChildren<ParticleSystem>())
    system.Restart(moments[i * moments.Length / bodies.Count]);
foreach (var (i, body) in bodies.Index())
    if (body.Get<GPUSkinningPreviewModel>() is { } preview)
    {
        preview.Init();
        preview.PlayerData?.Play(values.GetValueOrDefault("play", ""));
        preview.Update_Editor(0);
        // This kind of model takes the moment as a fraction of the animation, unlike the animators
        // below.
        if (preview.PlayerData is { } player)
            player.NormalizedTime = moments[i * moments.Length / bodies.Count];
        preview.Update_Editor(0);
    }
if (values.TryGetValue("play", out var state))
    foreach (var (i, body) in bodies.Index())
    foreach (var animator in body.GetAllInChildren<Animator>())
    {
        var moment = moments[i * moments.Length / bodies.Count];
        animator.Play(state);
        if (values.TryGetValue("face", out var look))
            animator.Play(look, 1);
        // Both layers have to be playing before the pose is taken. The speed of 0 then holds it
        // during the frames that are still to come.
        animator.PoseNow(moment);
        animator.Speed = 0;
        if (values.ContainsKey("effects"))
            Show(body, animator.Current(), moment);
    }

// Without a level, the camera looks at a point 0.95 above the ground, which height= can change.
var target = level ? Place("at") : new Vector3(0, Number("height", 0.95f), 0);
var turn = Maths.Euler(new Vector3(Number("pitch", 8), 180 + Number("yaw", 20), 0));
// Goes back from the target against the view direction. The 180 degrees above make a yaw of 0 look
// along -Z, towards the front of models that face +Z.
var eye = level ? Place("eye") : target - Vector3.Transform(Vector3.UnitZ, turn) * Number("away", 3.6f);
var camera = new SceneObject("camera").Add<Camera>();
// The two points must differ, or there is no direction to normalise.
var way = Vector3.Normalize(target - eye);
camera.Transform.Position = eye;
// Turns the direction into angles and then from radians into degrees. A direction of (0, 0, -1)
// gives a yaw of 180, and a falling one gives a positive pitch.
camera.Transform.Rotation = Maths.Euler(new Vector3(-MathF.Asin(way.Y), MathF.Atan2(way.X, way.Z), 0) * (180 / MathF.PI));
(camera.FieldOfView, camera.Far, camera.Mask) = (Number("view", 40), 600, ~(1 << Layers.UI));

if (values.ContainsKey("follows"))
    camera.Focus = target;

var marks = values.TryGetValue("marks", out var zone) ? new LevelMarks(zone, camera, bodies) : null;

// Static objects appear in the shadow map only after some frames.
for (var frame = 0; frame < 12; frame++)
{
    marks?.Write();
    Runtime.Step(0.0001f);
}
window!.SavePicture(Path.GetFullPath(args[0]));
marks?.Write();
Runtime.Step(0.0001f);
// Measured after the picture is saved, so the extra frames can't change it.
if (values.ContainsKey("cost"))
    Console.WriteLine(FrameCost.Measure(0.0001f));
Runtime.End();
window.Close();
return 0;

// Creates the effects that the animation has started up to this moment, each at its current age.
static void Show(SceneObject body, StateInfo state, float moment)
{
    // The table knows models by their plain names, so anything from the first parenthesis on is
    // cut off. The first type that has events for this name is used.
    var events = Enum.GetValues<eAnimEntityType>()
        .Select(type => GameAnimEventMgr.GetAnimEvnetDataByExcelData(type, body.Name.Split('(')[0]))
        .FirstOrDefault(static known => known is not null);
    foreach (var row in events?.GetValueOrDefault(state.Hash) ?? [])
    {
        // The event's time is a fraction of the animation: 0.5 in an animation of 2 seconds means
        // second 1.
        var at = row.normalizedTime * state.Length;
        // Leaves out events with other functions, events that come after the moment shown, and
        // those whose text doesn't begin with a bundle and an asset.
        if (row.functionName != "OnAnimEvent_Effect" || at > moment || row.stringParam?.Split('|') is not [var bundle, var asset, ..] words)
            continue;
        // A missing effect is reported and left out, while a missing model ends the program.
        if (Resources.Load<SceneObject>(bundle, asset) is not { } template)
        {
            Console.Error.WriteLine($"There is no {bundle}|{asset}");
            continue;
        }
        var made = Objects.Copy(template);
        var bone = Array.Find(words, word => word.StartsWith("bone=", StringComparison.Ordinal)) is { } named
            ? body.Transform.FindDeep(named[5..])
            : null;
        // An effect without a bone, or with one that this body lacks, is attached to the body
        // itself.
        made.Transform.SetParent(bone ?? body.Transform, keepWorld: false);
        float Offset(string axis) =>
            Array.Find(words, word => word.StartsWith(axis, StringComparison.Ordinal)) is { } found
                ? float.Parse(found[2..], CultureInfo.InvariantCulture)
                : 0;
        made.Transform.LocalPosition = new(Offset("x="), Offset("y="), Offset("z="));
        // An effect that started at 0.3 is 0.2 seconds old in a picture at 0.5.
        foreach (var system in made.GetAllInChildren<ParticleSystem>())
            system.Restart(moment - at);
    }
}
