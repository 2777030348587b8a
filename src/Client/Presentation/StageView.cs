namespace Vandor.Client;

/// <summary>Puts a piece of the world behind a hero who stands in no zone.</summary>
public sealed class StageView : Component
{
    public string stage = "";

    protected override void OnCreated()
    {
        if (stage.Split('|') is not [var bundle, var name])
            return;
        var made = GUtilCore.NewPrefabGameObj(Resources.Load<SceneObject>(bundle, name), Owner);
        if (made != null)
            made.SetActive(true);
        (Environment3D.FogStart, Environment3D.FogEnd) = (18, 90);
    }
}
