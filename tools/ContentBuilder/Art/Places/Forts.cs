using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>The buildings of a guild's fort: intact, burnt, and in ruins.</summary>
static class Forts
{
    static readonly string[] Kinds = ["hall", "mill", "inn", "cottage", "smithy", "mill", "smithy", "barn"];
    static readonly string[] Roofs = ["4f6a84", "4f6a9c", "5a7a4f", "c89a3c", "6a6f78", "7a5a9c", "8a5a3c", "a88c58"];

    public static void Make(BundleWriter things)
    {
        for (var i = 0; i < Kinds.Length; i++)
        {
            var kind = Kinds[i];
            Stand($"fort_{i + 1}", kind, new() { ["roof"] = Roofs[i] }, Team(1) + Team(2));
            Stand(
                $"fort_{i + 1}_burnt",
                kind,
                new()
                {
                    ["roof"] = "3a3430",
                    ["plaster"] = "7a7064",
                    ["timber"] = "2e2824",
                    ["shutters"] = "3a3430",
                },
                ""
            );
        }
        // The banners aren't blue and red: these mean ally and enemy on screen, and both sides see both banners.
        Banners(things, "1", "e0a526");
        Banners(things, "2", "7b4ba6");
        Models.Still(
            things,
            "fort_ruin",
            shape =>
            {
                for (var i = 0; i < 26; i++)
                {
                    var (angle, away) = (i * 2.4f, 0.9f + i * 0.13f);
                    shape
                        .With(C(i % 3 == 0 ? "4a443e" : "7d776c"))
                        .Rock(
                            new(MathF.Cos(angle) * away, 0.25f + i % 4 * 0.12f, MathF.Sin(angle) * away),
                            new(0.8f, 0.5f + i % 5 * 0.14f, 0.7f),
                            i
                        );
                }
            },
            "ent_object"
        );

        // Banners that show which guild owns the building. They hang on four tall poles around it, visible over its roof from every side.
        static void Banners(BundleWriter things, string team, string color)
        {
            var (poles, cloth) = (new Shape(), new Shape());
            var site = new Site(poles, cloth, poles, Vector3.Zero, 0);
            foreach (var (x, z) in (ReadOnlySpan<(float, float)>)[(-4.3f, -3.7f), (4.3f, -3.7f), (-4.3f, 3.7f), (4.3f, 3.7f)])
            {
                poles
                    .With(C("5c4230"))
                    .Pole(new(x, -0.4f, z), new(x, 8.2f, z), 0.11f)
                    .With(C("f0c860"))
                    .Ball(x, 8.3f, z, 0.2f, 0.2f, 0.2f, 6, 4);
                site.On(x, 8, z * 1.05f, 0, () => Goods.Cloth(site, 1.5f, 3.4f, color, true));
            }
            Models.Add(things, poles.ToMesh("poles_" + team));
            Models.Add(things, cloth.ToMesh("cloth_" + team));
        }

        static string Team(int team) =>
            $"  Node Team_{team} off\n    Mesh poles Mesh=ent_object|poles_{team} SharedMaterials=ent_common|plain\n    Mesh cloth Mesh=ent_object|cloth_{team} SharedMaterials=ent_common|cloth\n";

        // The client finds the building's model by its animator and replaces it when the building burns. The banners aren't part of the
        // model, so they stay.
        void Stand(string name, string kind, Dictionary<string, string> colors, string banners)
        {
            var shape = new Shape();
            Houses.Paint(new Site(shape, shape, shape, Vector3.Zero, 0), kind, colors);
            Models.Add(things, shape.ToMesh(name));
            things.Add(
                "template",
                name,
                $"Node {name}\n  Node model\n    +Animator\n    Mesh body Mesh=ent_object|{name} SharedMaterials=ent_common|figure\n"
                    + banners
            );
        }
    }
}
