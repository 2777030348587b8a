using Vandor.Base;

namespace Vandor.Engine;

/// <summary>Shaders that entities are drawn with.</summary>
public enum eVandorM_Shader_Type
{
    UnKnown,
    NSGAOCRT,
    SGR,
    Ghost,
    NSGAOCRT_Outline,
    SGR_Outline,
    Ghost_Outline,
    NSGAOCRT_Plus,
    ForAfterImage,
    Max,
}

/// <summary>Names of these shaders as materials use them.</summary>
public static class ConstCustomShaders
{
    const string UnKnown = "UnKnown";

    static readonly string[] Names =
    [
        UnKnown,
        "TolenGames/Character/Character [Normal + Spec + Gloss + AO + Cube + Rim]",
        "TolenGames/Character/Character [Spec + Gloss + Rim]",
        "TolenGames/Character/Ghost",
        "Hidden/TolenGames/Character/Character [Normal + Spec + Gloss + AO + Cube + Rim][Outline]",
        "Hidden/TolenGames/Character/Character [Spec + Gloss + Rim][Outline]",
        "Hidden/TolenGames/Character/Ghost [Outline]",
        "TolenGames/Character/Character Shot [Normal + Spec + Gloss + AO + Cube + Rim]",
        "My Shaders/Effect/ForAfterImage",
    ];

    public static string GetShaderName(eVandorM_Shader_Type type)
    {
        if (type is >= 0 and < eVandorM_Shader_Type.Max)
            return Names[(int)type];
        Log.Warning($"[x] ConstCustomShader : UnKnown Shader Type : {type}");
        return UnKnown;
    }

    /// <summary>The shader with this name, or UnKnown for shaders that aren't for entities.</summary>
    public static eVandorM_Shader_Type GetShaderType(string name) => (eVandorM_Shader_Type)Math.Max(0, Array.IndexOf(Names, name));

    /// <summary>The last part of the shader's name.</summary>
    public static string GetShaderAssetBundle(eVandorM_Shader_Type type) =>
        GetShaderName(type) is var name ? name[(name.LastIndexOf('/') + 1)..] : "";
}
