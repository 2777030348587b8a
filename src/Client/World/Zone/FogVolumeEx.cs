namespace Vandor.Client;

/// <summary>Area with fog that thickens when my hero enters, can vary while he is there, and clears when he leaves.</summary>
public sealed class FogVolumeEx : ZoneArea
{
    public Color FogColor = Color.Black;
    public float DurationTime = 1,
        FogStart,
        FogEnd = 100;

    /// <summary>State towards which the fog varies while my hero is here, and the seconds for it; with 0 the fog stays still.</summary>
    public float StayDurationTime,
        StayFogStart,
        StayFogEnd = 50;

    protected override void OnMyEnter()
    {
        Weather.mAir = this;
        StopAllRoutines();
        StartRoutine(Breathe());
    }

    protected override void OnMyExit()
    {
        if (Weather.mAir != this)
            return;
        StopAllRoutines();
        if (ActiveAndEnabled && Fog.OfZone() is var (color, start, end))
            StartRoutine(Lift(color, start, end));
        else
            Weather.mAir = null;
    }

    IEnumerator Breathe()
    {
        yield return Blend(DurationTime, FogColor, FogStart, FogEnd);
        // Another area's weather may have replaced this fog.
        while (StayDurationTime > 0 && Weather.mAir == this)
        {
            yield return Blend(StayDurationTime, FogColor, StayFogStart, StayFogEnd);
            yield return Blend(StayDurationTime, FogColor, FogStart, FogEnd);
        }
    }

    IEnumerator Lift(Color color, float start, float end)
    {
        yield return Blend(DurationTime, color, start, end);
        if (Weather.mAir == this)
            Weather.mAir = null;
    }

    /// <summary>Changes the fog from its present state. Stops when another area takes control of it.</summary>
    IEnumerator Blend(float seconds, Color color, float start, float end)
    {
        var (oldColor, oldStart, oldEnd) = (Environment3D.FogColor, Environment3D.FogStart, Environment3D.FogEnd);
        for (var time = 0f; Weather.mAir == this; time += Clock.Delta)
        {
            var part = seconds > 0 ? Math.Min(time / seconds, 1) : 1;
            (Environment3D.FogColor, Environment3D.FogStart, Environment3D.FogEnd) = (
                Color.Lerp(oldColor, color, part),
                Maths.Lerp(oldStart, start, part),
                Maths.Lerp(oldEnd, end, part)
            );
            if (time >= seconds)
                yield break;
            yield return null;
        }
    }
}
