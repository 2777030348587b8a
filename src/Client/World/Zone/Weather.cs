namespace Vandor.Client;

/// <summary>Area of the level with weather of its own, which fades in and out when my hero enters and leaves.</summary>
public sealed class Weather : ZoneArea
{
    static readonly Color Neutral = new(128 / 255f, 128 / 255f, 128 / 255f, 128 / 255f);

    public SceneObject mGoRain,
        mGoSnow,
        mGoFire,
        mGoFog;
    public eWeatherType _weatherType;
    public Color _skyColor = Neutral;

    Falling mRain,
        mSnow,
        mFire;
    Fog mFog;

    /// <summary>The area whose fog was applied last. Only this one may still change the fog.</summary>
    internal static ZoneArea mAir;

    /// <summary>The area whose sky colour was applied last. Mist changes only the fog, so this can be another area than
    /// <see cref="mAir"/>.</summary>
    static Weather mSky;

    static void ResetStatics() => (mAir, mSky) = (null, null);

    protected override void OnStarted() => Init();

    public void Init()
    {
        mRain = Effect<Falling>(ref mGoRain, "Rain");
        mSnow = Effect<Falling>(ref mGoSnow, "Snow");
        mFire = Effect<Falling>(ref mGoFire, "Fire");
        if ((mFog = Effect<Fog>(ref mGoFog, "Fog")) == null)
            return;
        mFog.Init();
        Delay(DefaultSkyBox, 1);
    }

    T Effect<T>(ref SceneObject child, string name)
        where T : Component
    {
        if (child == null && Transform.Find(name).Is(out var found))
            child = found.Owner;
        return child == null ? null : child.Get<T>();
    }

    /// <summary>Sets the sky's default colour. The sky may be loaded later than this area: try again then.</summary>
    public void DefaultSkyBox()
    {
        if (Environment3D.Sky == null)
            Delay(DefaultSkyBox, 1);
        else if (!IsInside)
            Environment3D.Sky.SetColor("_Tint", _skyColor);
    }

    protected override void OnMyEnter() => SetWeather();

    public void SetWeather()
    {
        var (rain, snow, fire) = (
            _weatherType is eWeatherType.Rain or eWeatherType.RainOrFog,
            _weatherType is eWeatherType.Snow or eWeatherType.SnowOrFog,
            _weatherType == eWeatherType.Fire
        );
        var fog = _weatherType is eWeatherType.Fog or eWeatherType.RainOrFog or eWeatherType.SnowOrFog;
        Show(rain, snow, fire, fog);
        if (rain)
            TriggerEnter(mRain);
        if (snow)
            TriggerEnter(mSnow);
        if (fire)
            TriggerEnter(mFire);
        if (!fog || mFog == null)
            return;
        mAir = mSky = this;
        Fade(mFog.mTriggerFogColor, mFog.mTriggerFogStart, mFog.mTriggerFogEnd, mFog.mTriggerSkyColor);
    }

    protected override void OnMyExit()
    {
        Show(false, false, false, false);
        if (mSky != this)
            return;
        // If the area was left because its level is being destroyed, there is nothing to fade back to.
        if (ActiveAndEnabled)
            Fade(mFog.mZoneFogColor, mFog.mZoneFogStart, mFog.mZoneFogEnd, _skyColor);
        else
            Release();
    }

    void Release()
    {
        if (mAir == this)
            mAir = null;
        mSky = null;
    }

    void Show(bool rain, bool snow, bool fire, bool fog)
    {
        Switch(mGoRain, rain);
        Switch(mGoSnow, snow);
        Switch(mGoFire, fire);
        Switch(mGoFog, fog);

        static void Switch(SceneObject effect, bool on)
        {
            if (effect != null)
                effect.SetActive(on);
        }
    }

    // Easing that starts fast and slows down.
    static float Soft(float part) => part >= 1 ? 1 : 1 - MathF.Pow(2, -10 * part);

    static void TriggerEnter(Falling drops)
    {
        if (drops != null)
            TweenValue
                .Begin(
                    drops.Owner,
                    drops.mDurationTimer,
                    0,
                    1,
                    part => drops.SetMaximum((int)float.Lerp(1, drops.mMaxParticles, Soft(part)))
                )
                .Easing = TweenEase.Linear;
    }

    /// <summary>Fades from the present fog and sky, so that neighboring areas blend into each other.</summary>
    void Fade(Color color, float start, float end, Color tint)
    {
        var (oldColor, oldStart, oldEnd) = (Environment3D.FogColor, Environment3D.FogStart, Environment3D.FogEnd);
        var oldTint = Environment3D.Sky != null && Environment3D.Sky.Has("_Tint") ? Environment3D.Sky.GetColor("_Tint") : _skyColor;
        TweenValue
            .Begin(
                Owner,
                mFog.mDurationTimer,
                0,
                1,
                part =>
                {
                    if (mSky != this)
                        return;
                    var isAir = mAir == this;
                    if (part >= 1 && !IsInside)
                        Release();
                    part = Soft(part);
                    if (isAir)
                        (Environment3D.FogColor, Environment3D.FogStart, Environment3D.FogEnd) = (
                            Color.Lerp(oldColor, color, part),
                            float.Lerp(oldStart, start, part),
                            float.Lerp(oldEnd, end, part)
                        );
                    if (Environment3D.Sky != null)
                        Environment3D.Sky.SetColor("_Tint", Color.Lerp(oldTint, tint, part));
                }
            )
            .Easing = TweenEase.Linear;
    }
}

/// <summary>Component for falling particles: rain, snow or sparks. They fall around the camera, however large the area is.</summary>
public sealed class Falling : Component
{
    public int mMaxParticles = 5000,
        mEmissionCount = 1000;
    public float mDurationTimer = 1,
        Height = 9;

    ParticleSystem mPS;

    protected override void OnCreated()
    {
        mPS = Get<ParticleSystem>();
        mPS.Rate = mEmissionCount;
    }

    public void SetMaximum(int count) => mPS.Maximum = count;

    protected override void OnUpdate()
    {
        if (GetCurrentPlayer().Is(out var me))
            Transform.Position = me.Pos + new Vector3(0, Height, 0);
    }
}

/// <summary>Component with the fog of an area, and the zone's own fog to go back to.</summary>
public sealed class Fog : Component
{
    public Color mTriggerFogColor = Color.White,
        mTriggerSkyColor = Color.White;
    public float mTriggerFogStart,
        mTriggerFogEnd,
        mDurationTimer = 1;

    public Color mZoneFogColor { get; private set; }
    public float mZoneFogStart { get; private set; }
    public float mZoneFogEnd { get; private set; }

    public void Init()
    {
        if (OfZone() is { } zone)
            (mZoneFogColor, mZoneFogStart, mZoneFogEnd) = zone;
    }

    public static (Color, float, float)? OfZone() =>
        GExcelTableMgr.ZoneSettingTable.TryGetData(GetCurrentZoneID(), out var row)
            ? (MyUtil.StringToColor(row.Fog_RGB), row.Fog_Start, row.Fog_End)
            : null;
}

/// <summary>Area that changes the sky when my hero enters it. The new sky stays until he enters another such area.</summary>
public sealed class SkyBoxChange : ZoneArea
{
    public Material mSkyBox;

    protected override void OnMyEnter()
    {
        if (mSkyBox != null)
            Environment3D.Sky = mSkyBox.Copy();
    }
}

public enum eWeatherType
{
    None,
    Rain,
    Snow,
    Fog,
    RainOrFog,
    SnowOrFog,
    Fire,
}
