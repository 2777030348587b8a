using System.Numerics;

namespace Vandor.Engine.Window;

/// <summary>What is drawn of a thing that may hide somebody whom nothing may hide.</summary>
enum Share
{
    /// <summary>Its triangles that lie aside.</summary>
    Firm,

    /// <summary>What is left as it is of the others.</summary>
    Whole,

    /// <summary>What one sees through, between the eye and him.</summary>
    Clear,

    /// <summary>What fades right before the eye.</summary>
    Near,
}

/// <summary>What a material says to the shaders of the world, apart from its texture. Things that look alike can be drawn together.</summary>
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
    /// <summary>Whoever is shown as in a picture: light runs round him, and what is smooth shines.</summary>
    static readonly string Shot = ConstCustomShaders.GetShaderName(eVandorM_Shader_Type.NSGAOCRT_Plus);
    const float ShotRim = 2.4f,
        ShotGloss = 0.3f;

    /// <param name="givesWay">Whether it stands where it may hide somebody whom nothing may hide.</param>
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
