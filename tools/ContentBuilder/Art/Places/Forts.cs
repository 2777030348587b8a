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
            );
        }
    }
}
