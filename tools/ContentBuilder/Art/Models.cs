/*
 * Adds the shared materials to the bundle ent_common, then hands the same Build to one maker after
 * another, each for its own kind of model. For makers, Add stores a mesh under its own name, and
 * Still also stores a template that points to that mesh. Templates refer to meshes and materials
 * by text, so a renamed material must be renamed in those strings, too.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Builds all models of the world from code.</summary>
public static class Models
{
    public static void Make(Build build)
    {
        static string Body(eVandorM_Shader_Type type) => $"shader {ConstCustomShaders.GetShaderName(type)}\ncolor ffffff\n";
        var hero = Body(eVandorM_Shader_Type.NSGAOCRT);
        build.Bundle("ent_common").Add("material", "figure", Body(eVandorM_Shader_Type.SGR));
        build.Bundle("ent_common").Add("material", "hero", hero);
        // Appending works because Body ends its text with a line break; without it, _Gloss would
        // run into the color line.
        build.Bundle("ent_common").Add("material", "steel", hero + "_Gloss 0.8\n");
        build.Bundle("ent_common").Add("material", "plain", "shader Standard\ncolor ffffff\n");
        build.Bundle("ent_common").Add("material", "glow", "shader Standard\ncolor ffffff\n_Glow 1\n");
        Houses.Make(build);
        Humans.Make(build);
        Weapons.Make(build);
        Armour.Make(build);
        Wings.Make(build);
        Beasts.Make(build);
        Companions.Make(build);
        Effects.Make(build);
        Stage.Make(build);
        Cameras.Make(build);
        Wyverns.Make(build);
        WorldMaps.Make(build);
    }

    internal static void Add(BundleWriter bundle, Mesh mesh) => bundle.Add("mesh", mesh.Name, writer => AssetFiles.WriteMesh(writer, mesh));

    /// <summary>Adds a model without bones, as a mesh and a template of the same name.</summary>
    internal static void Still(
        BundleWriter bundle,
        string name,
        Action<Shape> paint,
        string bundleName = "ent_player",
        string material = "figure",
        string more = ""
    )
    {
        var shape = new Shape();
        paint(shape);
        Add(bundle, shape.ToMesh(name));
        // The reference is plain text, so bundleName has to name the same bundle that the bundle
        // argument writes to.
        bundle.Add("template", name, $"Mesh {name} Mesh={bundleName}|{name} SharedMaterials=ent_common|{material}\n{more}");
    }
}
