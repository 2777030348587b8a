namespace Vandor.Client;

/// <summary>Manager that draws a mouse cursor of its own in the test scene. It lags one frame behind the mouse, so everywhere else the
/// client uses the system's cursor.</summary>
public sealed class MouseCursorMgr : MonoSingleton<MouseCursorMgr>
{
    public Texture cursorNormal;
    public bool hotSpotIsCenter;
    public Vector2 adjustHotSpot;

    public Vector2 hotSpot { get; private set; }

    protected override void AwakeSelf() => StartRoutine(CustomCursor());

    public IEnumerator CustomCursor()
    {
        yield return null;
        if (cursorNormal == null)
            yield break;
        hotSpot = hotSpotIsCenter ? new(cursorNormal.Width / 2, cursorNormal.Height / 2) : adjustHotSpot;
        Runtime.Platform.ShowPointer(false);
    }

    protected override void OnLateUpdate()
    {
        if (cursorNormal == null || Input.HoldsPointer)
            return;
        var place = new Vector2(Input.Mouse.X, Runtime.Platform.Height - Input.Mouse.Y) - hotSpot;
        ImmediatePass.DrawTexture(new(place.X, place.Y, cursorNormal.Width, cursorNormal.Height), cursorNormal, new(0, 0, 1, 1));
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        Runtime.Platform.ShowPointer(true);
    }
}
