using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Hair and beards, modelled as locks that lie beside each other.</summary>
static partial class Humans
{
    static readonly int[] Both = [-1, 1];

    /// <summary>Hair close to the skull, with the face and ears left free.</summary>
    static void Cap(Flesh f, float thick, float line = 1.742f, float back = 1.59f)
    {
        f.Soft(0.02f).Ball(0, 1.716f, -0.018f, 0.083f + thick, 0.089f + thick, 0.099f + thick);
        f.Ball(0, 1.66f, -0.05f, 0.07f + thick, 0.075f, 0.062f + thick);
        f.Soft(0.012f).Carve(0, line - 0.088f, 0.1f, 0.082f, 0.088f, 0.078f);
        foreach (var x in Both) f.Carve(x * 0.105f, 1.645f, 0.03f, 0.035f, 0.045f, 0.05f);
        f.Cut(new(0, back, -0.06f), new(0, -1, 0.3f));
    }

    static Flesh? Locks(Face face)
    {
        if (face.Locks == "bald") return null;
        var f = new Flesh { Paint = Hex(face.Hair), Limb = HeadLimb };
        void Lock(float from, float to, float flat, Vector3 thin, params ReadOnlySpan<Vector3> points) => f.Strand(points, from, MathF.Max(to, 0.0068f), flat, thin, 0.004f);
        switch (face.Locks)
        {
            case "cropped":
                Cap(f, 0.008f);
                break;
            case "short":
                Cap(f, 0.009f);
                f.Soft(0.006f);
                for (var i = -3; i <= 3; i++) Lock(0.0125f, 0.005f, 0.75f, Vector3.UnitY, new(i * 0.016f, 1.793f, -0.02f), new(i * 0.02f, 1.803f - i * i * 0.0022f, 0.035f), new(i * 0.024f + 0.004f, 1.763f - i * i * 0.0018f, 0.08f - i * i * 0.0022f));
                break;
            case "swept":
                // Combed back, longer at the nape.
                Cap(f, 0.01f, 1.752f, 1.565f);
                f.Soft(0.005f);
                for (var i = -3; i <= 3; i++) Lock(0.011f, 0.008f, 0.7f, Vector3.UnitY, new(i * 0.018f, 1.757f - i * i * 0.0022f, 0.083f - i * i * 0.002f), new(i * 0.022f, 1.809f - i * i * 0.003f, 0.035f), new(i * 0.026f, 1.79f - i * i * 0.003f, -0.07f), new(i * 0.02f, 1.69f, -0.13f), new(i * 0.02f, 1.575f - (i & 1) * 0.015f, -0.125f));
                break;
            case "tail":
                // Bound high, with a fringe to one side.
                Cap(f, 0.008f, 1.748f, 1.61f);
                f.Soft(0.007f).Ball(0, 1.775f, -0.108f, 0.026f, 0.026f, 0.026f);
                foreach (var x in Both) Lock(0.024f, 0.004f, 0.6f, Vector3.UnitX, new(x * 0.006f, 1.78f, -0.125f), new(x * 0.02f, 1.76f, -0.195f), new(x * 0.026f, 1.63f, -0.225f), new(x * 0.012f, 1.46f + x * 0.02f, -0.2f));
                Lock(0.026f, 0.004f, 0.7f, Vector3.UnitX, new(0, 1.78f, -0.12f), new(0, 1.78f, -0.19f), new(0, 1.64f, -0.24f), new(0, 1.43f, -0.225f));
                foreach (var x in Both) Lock(0.012f, 0.003f, 0.6f, Vector3.UnitZ, new(x * 0.02f, 1.785f, 0.06f), new(x * 0.064f, 1.74f, 0.075f), new(x * 0.083f, 1.66f, 0.05f), new(x * 0.076f, 1.585f, 0.056f));
                for (var i = 0; i < 3; i++) Lock(0.014f, 0.004f, 0.5f, Vector3.UnitY, new(-0.03f, 1.79f, 0.05f), new(-0.01f + i * 0.02f, 1.782f, 0.086f), new(0.015f + i * 0.02f, 1.735f - i * 0.006f, 0.095f - i * 0.014f));
                break;
            case "long":
                // Parted, falling over the shoulders.
                Cap(f, 0.01f, 1.75f, 1.5f);
                f.Soft(0.02f).Bone(new(0, 1.66f, -0.06f), new(0, 1.47f, -0.095f), 0.088f, 0.07f, 0.55f).Soft(0.008f);
                foreach (var x in Both)
                {
                    Lock(0.02f, 0.005f, 0.5f, new(x, 0, 0.8f), new(x * 0.006f, 1.79f, 0.066f), new(x * 0.058f, 1.755f, 0.078f), new(x * 0.088f, 1.66f, 0.048f), new(x * 0.087f, 1.54f, 0.045f), new(x * 0.1f, 1.4f, 0.085f));
                    Lock(0.026f, 0.006f, 0.55f, new(x, 0, 0.2f), new(x * 0.03f, 1.8f, 0.01f), new(x * 0.09f, 1.72f, -0.01f), new(x * 0.1f, 1.6f, -0.03f), new(x * 0.09f, 1.45f, -0.075f));
                    Lock(0.032f, 0.008f, 0.6f, new(x, 0, -1), new(x * 0.03f, 1.78f, -0.08f), new(x * 0.062f, 1.68f, -0.115f), new(x * 0.066f, 1.53f, -0.13f), new(x * 0.05f, 1.37f, -0.165f));
                }
                Lock(0.034f, 0.01f, 0.6f, Vector3.UnitZ, new(0, 1.78f, -0.09f), new(0, 1.66f, -0.135f), new(0, 1.5f, -0.145f), new(0, 1.34f, -0.175f));
                break;
            case "braid" or "plait":
                Cap(f, 0.009f, 1.75f, 1.58f);
                f.Soft(0.006f);
                for (var i = 0; i < 7; i++) f.Ball((i % 2 * 2 - 1) * 0.007f, 1.63f - i * 0.04f, -0.118f - i * 0.009f, 0.024f - i * 0.0017f, 0.03f, 0.021f - i * 0.001f, 0, 0, (i % 2 * 2 - 1) * 28);
                if (face.Locks == "braid") foreach (var x in Both) Lock(0.014f, 0.004f, 0.6f, new(x, 0, 0.7f), new(x * 0.004f, 1.792f, 0.062f), new(x * 0.055f, 1.752f, 0.08f), new(x * 0.085f, 1.68f, 0.045f), new(x * 0.078f, 1.61f, 0.05f));
                break;
            case "wild":
                // A mane that nobody combed.
                Cap(f, 0.014f, 1.752f, 1.52f);
                f.Soft(0.007f);
                var random = new Random(5);
                for (var i = 0; i < 22; i++)
                {
                    var (around, up) = (i * 2.4f, 0.15f + i % 5 * 0.28f);
                    var way = new Vector3(MathF.Sin(around) * MathF.Cos(up), MathF.Sin(up), MathF.Cos(around) * MathF.Cos(up));
                    if (way.Z > 0.3f && way.Y < 0.72f) continue;
                    var root = new Vector3(0, 1.71f, -0.02f) + way * 0.085f;
                    var out_ = way * new Vector3(1, 0.3f, 1) + new Vector3(0, 0, -0.5f);
                    Lock(0.024f, 0.003f, 0.75f, way, root, root + out_ * 0.045f, root + out_ * 0.07f + new Vector3(0, -0.05f - random.NextSingle() * 0.05f, -0.01f));
                }
                for (var i = -2; i <= 2; i++) Lock(0.025f, 0.004f, 0.6f, Vector3.UnitZ, new(i * 0.03f, 1.7f, -0.1f), new(i * 0.045f, 1.58f, -0.14f), new(i * 0.05f, 1.44f + (i & 1) * 0.03f, -0.17f));
                break;
            case "crest":
                // Shaved at the sides.
                f.Soft(0.006f);
                for (var i = 0; i < 6; i++) { var a = 0.95f - i * 0.42f; var root = new Vector3(0, 1.712f + MathF.Sin(a + 0.6f) * 0.085f, -0.014f + MathF.Cos(a + 0.6f) * 0.096f); Lock(0.024f, 0.004f, 0.62f, Vector3.UnitX, root, root + new Vector3(0, 0.04f, -0.02f), root + new Vector3(0, 0.05f - i * 0.012f, -0.07f)); }
                break;
            case "crown":
                // Bald on top, long around.
                Cap(f, 0.007f, 1.74f, 1.5f);
                f.Soft(0.01f).Carve(0, 1.81f, 0.01f, 0.075f, 0.06f, 0.095f);
                f.Soft(0.02f).Bone(new(0, 1.65f, -0.055f), new(0, 1.52f, -0.08f), 0.088f, 0.074f, 0.6f).Soft(0.008f);
                for (var i = -3; i <= 3; i++) { var a = i * 0.62f; Lock(0.02f, 0.006f, 0.55f, new(MathF.Sin(a), 0, -MathF.Cos(a)), new(MathF.Sin(a) * 0.086f, 1.72f, -0.018f - MathF.Cos(a) * 0.1f), new(MathF.Sin(a) * 0.092f, 1.62f, -0.02f - MathF.Cos(a) * 0.102f), new(MathF.Sin(a) * 0.1f, 1.46f + (i & 1) * 0.03f, -0.03f - MathF.Cos(a) * 0.12f)); }
                break;
            case "bun":
                Cap(f, 0.009f, 1.75f, 1.6f);
                f.Soft(0.006f).Ball(0, 1.765f, -0.125f, 0.038f, 0.036f, 0.032f);
                f.Bone(new(-0.03f, 1.775f, -0.13f), new(0.03f, 1.755f, -0.14f), 0.014f, 0.014f);
                foreach (var x in Both) { Lock(0.016f, 0.005f, 0.6f, new(x, 0, 0.7f), new(x * 0.004f, 1.79f, 0.065f), new(x * 0.058f, 1.752f, 0.078f), new(x * 0.088f, 1.69f, 0.02f), new(x * 0.07f, 1.7f, -0.08f)); Lock(0.007f, 0.002f, 1, Vector3.UnitX, new(x * 0.078f, 1.7f, 0.05f), new(x * 0.084f, 1.64f, 0.045f), new(x * 0.075f, 1.58f, 0.05f)); }
                break;
        }
        // Light lies on the crown, dark at the roots below.
        f.Tint(Mix(face.Hair, "fff0d0", 0.3f), p => Math.Clamp((p.Y - 1.72f) * 9, 0, 1) * 0.7f);
        f.Tint(Mix(face.Hair, "120a10", 0.5f), p => Math.Clamp((1.66f - p.Y) * 4, 0, 0.55f));
        return f;
    }

    static Flesh? Beard(Face face)
    {
        if (face.Beard is "" or "stubble") return null;
        var f = new Flesh { Paint = Hex(face.Hair), Limb = HeadLimb, Melt = 0.008f };
        void Lock(float from, float to, params ReadOnlySpan<Vector3> points) => f.Strand(points, from, to, 0.65f, Vector3.UnitZ, 0.004f);
        var length = face.Beard switch { "short" => 0.02f, "full" => 0.07f, "long" => 0.2f, _ => 0 };
        if (length > 0)
        {
            foreach (var x in Both)
            {
                f.Soft(0.012f).Strand([new(x * 0.072f, 1.69f, 0.016f), new(x * 0.07f, 1.655f, 0.026f), new(x * 0.062f, 1.605f, 0.042f), new(x * 0.036f, 1.573f, 0.07f), new(0, 1.565f, 0.082f)], 0.006f, 0.018f);
                f.Soft(0.006f);
                for (var i = 0; i < 3; i++) Lock(0.019f - i * 0.002f, 0.004f, new(x * (0.012f + i * 0.02f), 1.58f + i * 0.008f, 0.08f - i * 0.014f), new(x * (0.012f + i * 0.02f), 1.56f - length * 0.5f + i * 0.01f, 0.096f - i * 0.014f), new(x * (0.006f + i * 0.01f), 1.556f - length * (1 - i * 0.16f), 0.098f - i * 0.006f));
            }
            f.Soft(0.01f).Ball(0, 1.585f, 0.084f, 0.018f, 0.009f, 0.012f);
        }
        // The moustache parts over the mouth.
        var hang = face.Beard == "moustache" ? 0.05f : 0.022f;
        foreach (var x in Both) f.Soft(0.005f).Strand([new(x * 0.004f, 1.6225f, 0.1f), new(x * 0.02f, 1.617f, 0.095f), new(x * 0.034f, 1.602f, 0.079f), new(x * 0.039f, 1.602f - hang, 0.074f)], 0.0075f, 0.003f, belly: 0.003f);
        f.Tint(Mix(face.Hair, "fff0d0", 0.25f), p => Math.Clamp((1.56f - p.Y) * 6, 0, 0.6f));
        return f;
    }
}
