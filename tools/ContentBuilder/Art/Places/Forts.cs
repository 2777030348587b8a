using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>The buildings of a guild's fort: whole, burnt, and what is left of them.</summary>
static class Forts
{
    static readonly string[] Kinds = ["hall", "mill", "inn", "cottage", "smithy", "mill", "smithy", "barn"];
    static readonly string[] Roofs = ["a8523c", "4f6a9c", "5a7a4f", "c89a3c", "6a6f78", "7a5a9c", "8a5a3c", "a88c58"];

    public static void Make(BundleWriter things)
    {
        for (var i = 0; i < Kinds.Length; i++)
        {
            var kind = Kinds[i];
            Stand($"fort_{i + 1}", kind, new() { ["roof"] = Roofs[i] });
            Stand(
                $"fort_{i + 1}_burnt",
                kind,
                new()
                {
                    ["roof"] = "3a3430",
                    ["plaster"] = "7a7064",
                    ["timber"] = "2e2824",
                    ["shutters"] = "3a3430",
                }
            );
        }
        Banners(things, "banners_1", "2f62a8");
        Banners(things, "banners_2", "b8342e");
        Models.Still(
            things,
            "fort_ruin",
            shape =>
            {
                for (var i = 0; i < 26; i++)
                {
                    var (angle, away) = (i * 2.4f, 0.9f + i * 0.13f);
                    shape
                        .With(Humans.Hex(i % 3 == 0 ? "4a443e" : "7d776c"))
                        .Rock(
                            new(MathF.Cos(angle) * away, 0.25f + i % 4 * 0.12f, MathF.Sin(angle) * away),
                            new(0.8f, 0.5f + i % 5 * 0.14f, 0.7f),
                            i
                        );
                }
            },
            "ent_object"
        );

        // Whose it is, on four tall poles round it, to be seen from every side over its roof.
        static void Banners(BundleWriter things, string name, string cloth)
        {
            var shape = new Shape();
            var site = new Site(shape, shape, shape, Vector3.Zero, 0);
            foreach (var (x, z) in (ReadOnlySpan<(int, int)>)[(-1, -1), (1, -1), (-1, 1), (1, 1)])
            {
                shape
                    .With(Humans.Hex("5c4230"))
                    .Pole(new(x * 4.3f, -0.4f, z * 3.7f), new(x * 4.3f, 8.2f, z * 3.7f), 0.11f)
                    .With(Humans.Hex("f0c860"))
                    .Ball(x * 4.3f, 8.3f, z * 3.7f, 0.2f, 0.2f, 0.2f, 6, 4);
                site.On(x * 4.3f, 8, z * 3.7f + z * 0.14f, z > 0 ? 0 : 180, () => Goods.Cloth(site, 1.5f, 3.4f, cloth, true));
            }
            Models.Add(things, shape.ToMesh(name));
        }

        // The model hangs below the body: it gives way to what a fire leaves.
        void Stand(string name, string kind, Dictionary<string, string> colors)
        {
            var shape = new Shape();
            Houses.Paint(new Site(shape, shape, shape, Vector3.Zero, 0), kind, colors);
            Models.Add(things, shape.ToMesh(name));
            things.Add(
                "template",
                name,
                $"Node {name}\n  Node model\n    Mesh body Mesh=ent_object|{name} SharedMaterials=ent_common|figure\n"
                    + "  Mesh Team_1 off Mesh=ent_object|banners_1 SharedMaterials=ent_common|plain\n  Mesh Team_2 off Mesh=ent_object|banners_2 SharedMaterials=ent_common|plain\n"
            );
        }
    }
}
