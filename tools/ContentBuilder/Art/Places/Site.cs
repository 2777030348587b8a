using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>A building site for one object, in its own coordinates with its front towards +z. Collects its solid, windblown and glowing
/// meshes, its lights, the blocks that stop heroes and cameras, and further nodes of the level.</summary>
sealed class Site
{
    public readonly Shape Solid,
        Cloth,
        Glow;

    /// <summary>Boxes that heroes can't walk through. High ones stop the camera, too.</summary>
    public readonly List<(Vector3 Center, Vector3 Size, float Yaw)> Blocks = [];
    public readonly List<(Vector3 At, float Yaw, string Name, string Keys, string Below)> Nodes = [];
    public readonly List<(Vector3 At, float Reach, Color Color)> Lights = [],
        Lamps = [];
    public readonly Random Random;
    readonly Matrix4x4 _home;
    Matrix4x4 _part = Matrix4x4.Identity;
    readonly float _turn;
    float _yaw;

    public Site(Shape solid, Shape cloth, Shape glow, Vector3 at, float yaw)
    {
        (Solid, Cloth, Glow) = (solid, cloth, glow);
        _turn = yaw;
        _home = solid.Move(at.X, at.Y, at.Z, yaw).At;
        Random = new((int)(at.X * 31 + at.Z * 17));
        Turn(Matrix4x4.Identity, 0);
    }

    void Turn(Matrix4x4 part, float yaw)
    {
        (_part, _yaw) = (part, yaw);
        Solid.At = Cloth.At = Glow.At = part * _home;
    }

    /// <summary>Builds a part in coordinates of its own.</summary>
    public Site On(float x, float y, float z, float yaw, Action paint, float size = 1, float pitch = 0, float roll = 0)
    {
        var (part, before) = (_part, _yaw);
        Turn(new Shape().Move(x, y, z, yaw, pitch, roll, size).At * part, before + yaw);
        paint();
        Turn(part, before);
        return this;
    }

    public float Chance(float from, float to) => from + (to - from) * Random.NextSingle();

    public Site Block(float x, float z, float width, float depth, float height = 2, float yaw = 0)
    {
        Blocks.Add((Vector3.Transform(new(x, height / 2, z), _part), new(width, height, depth), _yaw + yaw));
        return this;
    }

    /// <summary>Lets a house occlude things behind it: with its walls up to the eaves, and with most of its roof.</summary>
    /// <param name="front">How far a tower stands out in front of the eaves.</param>
    /// <param name="top">How far a tower rises above the roof.</param>
    public void Hide(float width, float depth, float eaves, float roof, float front = 0, float top = 0)
    {
        // The occluder is a little smaller than the house, because walls are uneven and coarser from afar.
        const float within = 0.3f;
        foreach (var (deep, high) in (ReadOnlySpan<(float, float)>)[(depth - within, eaves), (0.6f, eaves + roof * 0.62f)])
        {
            var size = new Vector3(width - within, high, deep) * Vector3.TransformNormal(Vector3.UnitX, _part).Length();
            Hang(
                0,
                high / 2,
                0,
                "Node solid",
                FormattableString.Invariant($"scale={size.X:0.##},{size.Y:0.##},{size.Z:0.##}"),
                FormattableString.Invariant($"    +Occluder Front={front:0.##} Top={top:0.##}\n")
            );
        }
    }

    /// <summary>Adds a node to the level: its kind, its keys, and the lines of its components and children.</summary>
    public void Hang(float x, float y, float z, string kind, string keys, string below = "") =>
        Nodes.Add((Vector3.Transform(new(x, y, z), _part), _yaw, kind, keys, below));

    /// <summary>The added nodes as lines of a level.</summary>
    public string Lines()
    {
        var text = new System.Text.StringBuilder();
        foreach (var (local, own, name, keys, below) in Nodes)
        {
            var at = Vector3.Transform(local, _home);
            text.Append(
                FormattableString.Invariant($"  {name} at={at.X:0.##},{at.Y:0.##},{at.Z:0.##} rot=0,{_turn + own:0.#},0 {keys}\n{below}")
            );
        }
        return text.ToString();
    }

    public void Smoke(float x, float y, float z, float size = 1) =>
        Hang(
            x,
            y,
            z,
            "Particles",
            FormattableString.Invariant(
                $"Texture=vfx_common|puff Additive=false Loop=true Radius={0.12f * size:0.##} Spread=6 StartSpeed=0.9 Life=6 Rate=3 Drag=0.12 Spin=20 StartSize={0.5f * size:0.##} EndSize={2.4f * size:0.##} StartColor=d8d4cc66 EndColor=e8ecf000"
            )
        );

    /// <summary>Adds a light that is baked into the colours of the surroundings.</summary>
    public void Shine(float x, float y, float z, float reach, string color) =>
        Lights.Add((Vector3.Transform(new(x, y, z), _part * _home), reach, C(color)));

    /// <summary>Adds a weak light that only shines on characters below it.</summary>
    public void Lamp(float x, float y, float z, float reach)
    {
        // Lamps of upper floors are too high to reach anyone.
        var at = Vector3.Transform(new(x, y, z), _part);
        if (at.Y < reach + 1)
            Lamps.Add((Vector3.Transform(at, _home), reach, C(LampColor)));
    }

    const string LampColor = "f4b468";

    /// <summary>The component that lets these lights shine on characters, too.</summary>
    public static string Probes(IEnumerable<(Vector3 At, float Reach, Color Color)> lights) =>
        "+ApplyLightProbe m_LightProbes="
        + string.Join(
            ',',
            lights.Select(light =>
                FormattableString.Invariant(
                    $"{light.At.X:0.##},{light.At.Y:0.##},{light.At.Z:0.##},{light.Reach:0.##},{light.Color.R:0.##},{light.Color.G:0.##},{light.Color.B:0.##}"
                )
            )
        )
        + "\n";

    public void Fire(float x, float y, float z, float size = 1)
    {
        Shine(x, y + 0.5f, z, 5 * size, "ff9040");
        Hang(
            x,
            y - 0.1f,
            z,
            "Mesh tongues",
            FormattableString.Invariant(
                $"scale={1.25f * size:0.##} Mesh=vfx_common|board SharedMaterials=vfx_common|tongues CastsShadow=false"
            ),
            "    +LookAt\n    +FX_TileAnimation Columns=4 Rows=2 FramesPerSecond=11 RunOnce=false\n"
        );
        Hang(
            x,
            y,
            z,
            "Particles",
            FormattableString.Invariant(
                $"Loop=true Radius={0.26f * size:0.##} Spread=6 StartSpeed={1.5f * size:0.##} Life=0.8 Rate=26 StartSize={0.55f * size:0.##} EndSize={0.08f * size:0.##} StartColor=ff9a3acc EndColor=ff3a1000"
            )
        );
        Hang(
            x,
            y + 0.2f,
            z,
            "Particles",
            FormattableString.Invariant(
                $"Loop=true Radius={0.2f * size:0.##} Spread=24 StartSpeed=1.8 Gravity=-0.6 Drag=0.4 Life=1.7 Rate=7 StartSize=0.05 EndSize=0.02 Stretch=0.03 StartColor=ffc060ff EndColor=ff5a1000"
            )
        );
    }
}
