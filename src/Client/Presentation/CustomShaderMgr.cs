namespace Vandor.Client;

/// <summary>Manager of the names of the shaders for entities. The shaders themselves are created when the client's window opens, and are
/// found by these names.</summary>
public sealed class CustomShaderMgr : MonoSingleton<CustomShaderMgr>
{
    readonly string[] _shaders = new string[(int)eVandorM_Shader_Type.Max];

    protected override void AwakeSelf() => LoadShaders();

    public void LoadShaders()
    {
        for (var type = eVandorM_Shader_Type.UnKnown + 1; type < eVandorM_Shader_Type.Max; type++)
            _shaders[(int)type] = ConstCustomShaders.GetShaderName(type);
        GLog.Log("CustomShaderMgr::LoadShaders -- WarmupAllShaders()");
    }

    public bool GetShader(eVandorM_Shader_Type type, out string shader) => (shader = _shaders[(int)type]) != null;
}
