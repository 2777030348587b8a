using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Faces: one skull, bent to man or woman, young or old; eyes, brows and mouth lie on it as crisp pieces.</summary>
static partial class Humans
{
    /// <summary>Who somebody is, whatever he wears.</summary>
    public sealed record Face(string Skin, string Hair, string Eyes, string Locks = "short", string Beard = "", bool Woman = false, float Age = 0, string Paint = "");

    static Color Mix(string a, string b, float share) => Color.Lerp(Hex(a), Hex(b), share);

    /// <summary>The head's own shape, down to where a collar hides the neck.</summary>
    static Flesh Skull(Face face)
    {
        var woman = face.Woman;
        var f = new Flesh { Paint = Hex(face.Skin), Melt = 0.03f, Limb = HeadLimb };
        f.Ball(0, 1.712f, -0.014f, 0.08f, 0.09f, 0.098f);
        f.Ball(0, 1.645f, 0.026f, woman ? 0.061f : 0.065f, 0.084f, 0.064f);
        // Jaw, chin, cheekbones, brow.
        f.Soft(0.025f).Ball(0, woman ? 1.572f : 1.569f, 0.069f, woman ? 0.017f : 0.026f, 0.017f, 0.02f);
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
        {
            f.Soft(0.03f).Ball(x * (woman ? 0.038f : 0.047f), 1.603f, 0.014f, 0.02f, 0.026f, 0.032f);
            f.Soft(0.022f).Ball(x * 0.043f, 1.642f, woman ? 0.058f : 0.062f, 0.02f, 0.015f, 0.018f);
            if (woman) f.Soft(0.03f).Ball(x * 0.033f, 1.616f, 0.046f, 0.028f, 0.03f, 0.03f);
        }
        f.Soft(0.014f).Bone(new(-0.02f, 1.696f, 0.083f), new(0.02f, 1.696f, 0.083f), 0.009f, 0.009f);
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
        {
            if (!woman) f.Soft(0.014f).Bone(new(x * 0.018f, 1.693f, 0.084f), new(x * 0.055f, 1.693f, 0.066f), 0.0085f, 0.007f);
            f.Soft(0.016f).Carve(x * 0.034f, 1.672f, 0.1f, 0.021f, 0.012f, 0.014f);
            f.Soft(0.008f).Ball(x * 0.034f, 1.671f, 0.07f, 0.0185f, 0.016f, 0.0175f);
        }
        // Nose and mouth.
        var nose = woman ? 0.8f : 1 + face.Age * 0.15f;
        f.Soft(0.012f).Bone(new(0, 1.686f, 0.086f), new(0, 1.64f, 0.1f + 0.008f * nose), 0.0065f, 0.0085f * nose);
        f.Soft(0.007f).Ball(0, 1.637f, 0.104f + 0.007f * nose, 0.0105f * nose, 0.0085f, 0.0095f);
        foreach (var x in (ReadOnlySpan<int>)[-1, 1]) f.Ball(x * 0.0115f * nose, 1.6345f, 0.1f, 0.007f, 0.0062f, 0.0085f);
        f.Soft(0.02f).Ball(0, 1.605f, 0.072f, 0.026f, 0.018f, 0.019f);
        f.Soft(0.005f).Ball(0, 1.6115f, 0.0885f, woman ? 0.0165f : 0.019f, 0.0046f, 0.0058f);
        f.Soft(0.005f).Ball(0, 1.601f, 0.0875f, woman ? 0.0145f : 0.016f, woman ? 0.0058f : 0.0048f, 0.0066f);
        foreach (var x in (ReadOnlySpan<int>)[-1, 1]) f.Soft(0.008f).Ball(x * 0.083f, 1.66f, -0.004f, 0.0085f, 0.026f, 0.016f, 10, x * 24, x * -8);
        f.Soft(0.016f).On(NeckLimb).Bone(new(0, 1.43f, -0.03f), new(0, 1.6f, -0.024f), woman ? 0.042f : 0.054f, woman ? 0.037f : 0.05f);
        // Blood under the skin.
        foreach (var x in (ReadOnlySpan<int>)[-1, 1]) f.Tint(Mix(face.Skin, "ff5a48", 0.3f), x * 0.046f, 1.636f, 0.07f, 0.034f, 0.024f, 0.045f, woman ? 0.75f : 0.55f);
        f.Tint(Mix(face.Skin, "ff5a48", 0.28f), 0, 1.636f, 0.115f, 0.02f, 0.016f, 0.024f, 0.7f);
        f.Tint(Mix(face.Skin, "8a4038", 0.3f), 0, 1.672f, 0.09f, 0.075f, 0.02f, 0.06f, woman ? 0.5f : 0.35f);
        return f;
    }

    /// <summary>A piece of paint between two lines, laid upon a face.</summary>
    static void Lay(Shape s, Flesh on, float from, float to, int columns, Func<float, float> low, Func<float, float> high, float lift, Color below, Color above, float bulge = 0)
    {
        var (before, head) = ((0, 0), On(Head));
        s.Glow = 0;
        for (var i = 0; i <= columns; i++)
        {
            var x = from + (to - from) * i / columns;
            int Point(float y, Color paint, float more)
            {
                var at = new Vector3(x, y, 0.17f);
                for (var step = 0; step < 24 && on.Distance(at) is var far && far > 0.0002f; step++) at.Z -= far * 0.8f;
                var normal = Maths.Unit(on.Slope(at, 0.006f));
                return s.Point(at + normal * (lift + more), normal, paint, head);
            }
            var (bottom, top) = (Point(low(x), below, 0), Point(high(x), above, bulge));
            if (i > 0)
            {
                var turned = to > from;
                s.Triangle(before.Item1, turned ? bottom : before.Item2, turned ? before.Item2 : bottom);
                s.Triangle(before.Item2, turned ? bottom : top, turned ? top : bottom);
            }
            before = (bottom, top);
        }
    }

    static void PaintFace(Shape s, Flesh skull, Face face)
    {
        var woman = face.Woman;
        var dark = Mix(face.Skin, "2a1512", 0.72f);
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
        {
            // Eyes: white between the lids, then what looks out of it.
            var (inner, outer, middle, y) = (0.0185f, woman ? 0.0505f : 0.0495f, 0.0345f, 1.6705f);
            float Along(float at) => Math.Clamp((MathF.Abs(at) - inner) / (outer - inner), 0, 1);
            float Arc(float at, float skew) => MathF.Pow(MathF.Max(0, MathF.Sin(MathF.PI * MathF.Pow(Along(at), skew))), 0.75f);
            var open = (woman ? 0.0098f : 0.0078f) - face.Age * 0.0014f;
            float Tilt(float at) => (Along(at) - 0.5f) * (woman ? 0.004f : 0.002f) - face.Age * Along(at) * 0.002f;
            float Upper(float at) => y + Tilt(at) + Arc(at, 0.85f) * open;
            float Lower(float at) => y + Tilt(at) - Arc(at, 1.2f) * (woman ? 0.0062f : 0.0055f);
            Lay(s, skull, x * inner, x * outer, 7, Lower, Upper, 0.0012f, Hex("f4efe8"), Hex("b9b3b4"));
            void Disc(float radius, float up, float lift, Color below, Color above, int columns)
            {
                float Half(float at) => MathF.Sqrt(MathF.Max(0, radius * radius - MathF.Pow(MathF.Abs(at) - middle, 2)));
                Lay(s, skull, x * (middle - radius), x * (middle + radius), columns, at => Math.Clamp(y + up - Half(at), Lower(at), Upper(at)), at => Math.Clamp(y + up + Half(at), Lower(at), Upper(at)), lift, below, above);
            }
            var iris = woman ? 0.0084f : 0.0076f;
            Disc(iris, 0.0012f, 0.0017f, Mix(face.Eyes, "141018", 0.45f), Mix(face.Eyes, "0c0a10", 0.8f), 8);
            Disc(iris * 0.8f, 0.0008f, 0.0021f, Mix(face.Eyes, "ffffff", 0.25f), Mix(face.Eyes, "101018", 0.35f), 6);
            Disc(iris * 0.42f, 0.0012f, 0.0025f, Hex("100c12"), Hex("100c12"), 4);
            // The light is the same in both eyes.
            Lay(s, skull, x * middle - 0.0046f, x * middle - 0.0012f, 1, _ => y + 0.0028f, _ => y + 0.0062f, 0.0029f, Color.White, Color.White);
            // Lashes, the lid's fold, the shade below.
            Lay(s, skull, x * (inner - 0.001f), x * (outer + (woman ? 0.004f : 0.0015f)), 8, at => Upper(at) - 0.0006f, at => Upper(at) + (woman ? 0.0012f + Along(at) * 0.0022f : 0.0014f), 0.0026f, Hex(woman ? "1c1216" : "33211c"), dark, 0.0008f);
            Lay(s, skull, x * (inner + 0.002f), x * (outer + 0.001f), 6, at => Upper(at) + 0.0036f, at => Upper(at) + 0.0048f, 0.0012f, Mix(face.Skin, "5a2a22", 0.38f), Hex(face.Skin));
            Lay(s, skull, x * (inner + 0.004f), x * outer, 5, at => Lower(at) - 0.0011f, at => Lower(at) + 0.0002f, 0.0017f, Mix(face.Skin, "6a3028", 0.15f), Mix(face.Skin, "4a201c", 0.55f));
            // Brows.
            var (rise, thick) = (0.003f, (woman ? 0.0038f : 0.0068f) + face.Age * 0.002f);
            float Brow(float at) { var t = (MathF.Abs(at) - 0.013f) / 0.046f; return 1.6895f + MathF.Sin(MathF.Min(1, t * 1.15f) * 2.2f) * rise + (woman ? 0.0055f * (1 - t * 0.6f) : 0.0008f) - t * t * 0.004f; }
            Lay(s, skull, x * 0.013f, x * 0.059f, 6, Brow, at => Brow(at) + thick * (1 - MathF.Pow(MathF.Max(0, (MathF.Abs(at) - 0.022f) / 0.037f), 2)) * MathF.Min(1, 0.55f + (MathF.Abs(at) - 0.013f) * 60), 0.002f, Mix(face.Hair, "1a1010", 0.45f), Mix(face.Hair, "1a1010", 0.2f), 0.0012f);
        }
        // Three strokes below one eye.
        if (face.Paint.Length > 0 && !woman) for (var i = 0; i < 3; i++) Lay(s, skull, 0.02f + i * 0.0115f, 0.0265f + i * 0.0115f, 1, _ => 1.628f + i * 0.004f, _ => 1.661f, 0.0024f, Hex(face.Paint), Hex(face.Paint));
        var (lip, wide) = (Mix(face.Skin, woman ? "b8303a" : "8a3a30", woman ? 0.6f : 0.4f), woman ? 0.019f : 0.0225f);
        float Smile(float at) => 1.6065f + MathF.Pow(at / wide, 2) * (woman ? 0.0036f : 0.003f);
        float Taper(float at) => MathF.Sqrt(MathF.Max(0, 1 - MathF.Pow(at / wide, 2)));
        Lay(s, skull, -wide, wide, 8, at => Smile(at) - Taper(at) * (woman ? 0.0085f : 0.0068f), Smile, 0.0009f, Color.Lerp(lip, Hex(face.Skin), 0.35f), lip);
        Lay(s, skull, -wide, wide, 8, Smile, at => Smile(at) + Taper(at) * (woman ? 0.0058f : 0.004f) * (1 - 0.3f * MathF.Exp(-MathF.Pow(at / 0.004f, 2))), 0.0009f, Color.Lerp(lip, dark, 0.3f), Color.Lerp(lip, Hex(face.Skin), woman ? 0.15f : 0.5f));
        Lay(s, skull, -wide * 1.04f, wide * 1.04f, 8, at => Smile(at) - 0.0007f, at => Smile(at) + 0.0006f, 0.0017f, dark, dark);
    }
}
