namespace Vandor.Client;

/// <summary>Animation that shows an object enlarged and shrinks it to its normal size.</summary>
static class Swelling
{
    const float Lasts = 0.3f;

    public static void Swell(SceneObject thing, float from)
    {
        thing.Transform.LocalScale = new Vector3(from);
        TweenScale.Begin(thing, Lasts, Vector3.One);
    }
}
