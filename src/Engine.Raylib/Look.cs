using System.Numerics;

namespace Vandor.Engine.Window;

/// <summary>Parts in which a mesh is drawn that may hide the hero.</summary>
enum Share
{
    /// <summary>Triangles outside the cleared space.</summary>
    Firm,

    /// <summary>Opaque pixels of the other triangles.</summary>
    Whole,

    /// <summary>See-through pixels between the camera and the hero.</summary>
    Clear,

    /// <summary>Pixels that fade close to the camera.</summary>
    Near,
}

/// <summary>A material's values for the world's shaders, apart from its texture. Meshes with equal values can be drawn together.</summary>
readonly record struct Look(
    Vector4 Tint,
    Vector4 Flash,
    float Rim,
    float Gloss,
    float Glow,
    float Dissolve,
    float Sway,
    float Leafy,
    bool GivesWay
)
{
    /// <summary>Shader for the hero on the creation screen, with a stronger rim light and gloss.</summary>
    static readonly string Shot = ConstCustomShaders.GetShaderName(eVandorM_Shader_Type.NSGAOCRT_Plus);
    const float ShotRim = 2.4f,
        ShotGloss = 0.3f;

    /// <param name="givesWay">Whether the mesh is where it may hide the hero.</param>
    public static Look Of(MeshRenderer renderer, Material material, bool givesWay)
    {
        var (trail, shot) = (material.Shader == Sight.Trail, material.Shader == Shot);
        var tint = trail ? material.GetColor("_RimColor") with { A = 1 } : material.Color;
        if (material.Vectors.TryGetValue("_DiffuseColor", out var diffuse))
            tint *= new Color(diffuse.X, diffuse.Y, diffuse.Z, diffuse.W);
        return new(
            new Vector4(Sunlight.Linear(tint), Sight.AlphaOf(material)),
            (material.Keywords.Contains("_FAKELIGHT_OFF") ? default : material.Vectors.GetValueOrDefault("_FakeLightColor"))
                + material.Vectors.GetValueOrDefault("_GlowBlendColor"),
            material.Floats.GetValueOrDefault(
                "_RimPower",
                shot ? ShotRim
                    : renderer is SkinnedRenderer ? 0.55f
                    : 0.08f
            ),
            material.Keywords.Contains("_SPECULARCUBEMAP_OFF") ? 0 : material.GetFloat("_Gloss") + (shot ? ShotGloss : 0),
            trail ? 2 : material.GetFloat("_Glow"),
            material.Keywords.Contains("_DISSOLVE_OFF") ? 0 : 1 - material.Floats.GetValueOrDefault("_DissolveAmount", 1),
            material.Shader == "Foliage" ? 1 : 0,
            material.GetFloat("_Leafy"),
            givesWay
        );
    }

    public void Apply(GpuShader shader, Vector3? focus, Share share = Share.Whole)
    {
        shader.Set("uTint", Tint);
        shader.Set("uFocus", GivesWay && share != Share.Firm && focus is { } place ? new Vector4(place, (int)share) : default);
        shader.Set("uFlash", Flash);
        shader.Set("uRim", Rim);
        shader.Set("uGloss", Gloss);
        shader.Set("uGlow", Glow);
        shader.Set("uDissolve", Dissolve);
        shader.Set("uSway", Sway);
        shader.Set("uLeafy", Leafy);
    }
}
