namespace Vandor.Client;

/// <summary>Base of components that change a shader value on all meshes of a model.</summary>
public abstract class BaseCustomShader : GameBehaviour
{
    MeshRenderer[] mRenderers = [];

    protected override void OnCreated() => UpdateMeshRenderers();

    public void UpdateMeshRenderers() => mRenderers = [.. GetAllInChildren<MeshRenderer>()];

    public void ChangeMeshColor(string property, Color color)
    {
        foreach (var renderer in mRenderers)
            if (renderer != null)
                foreach (var material in renderer.Materials)
                    material?.SetColor(property, color);
    }

    public void ChangeMeshFloat(string property, float value)
    {
        foreach (var renderer in mRenderers)
            if (renderer != null)
                foreach (var material in renderer.Materials)
                    material?.SetFloat(property, value);
    }
}

/// <summary>Component that makes the edges of a model pulse.</summary>
public sealed class ShaderRimBlingBling : BaseCustomShader
{
    const float StepTime = 0.03f;

    public float BlingDurationTime = 0.5f,
        StartValue = 0.8f,
        BlingValue = 2;
    bool mIsRetrun;
    float mElapsedTime;

    protected override void OnEnabled() => StartRoutine(Bling());

    protected override void OnDisabled() => StopAllRoutines();

    IEnumerator Bling()
    {
        while (true)
        {
            // Only frames with a step count, so a pulse takes longer than its duration.
            mElapsedTime += Clock.Delta;
            var ratio = Math.Min(mElapsedTime / BlingDurationTime, 1);
            ChangeMeshFloat("_RimPower", Maths.Lerp(StartValue, BlingValue, mIsRetrun ? 1 - ratio : ratio));
            if (ratio >= 1)
                (mIsRetrun, mElapsedTime) = (!mIsRetrun, 0);
            yield return Wait.Seconds(StepTime);
        }
    }
}

/// <summary>Component that makes a model flash in one or two colours.</summary>
public sealed class ShaderGlowBlingBling : BaseCustomShader
{
    const float StepTime = 0.03f;

    public int MaxPhase = 2;
    public Color StartColor,
        FirstBlingColor,
        SecondBlingColor;
    public float FirstBlingDurationTime = 1,
        SecondBlingDurationTime = 1,
        ReternDurationTime = 1;
    int mPhase;
    float mElapsedTime,
        mDurationTime;
    Color mTempColor;

    protected override void OnCreated()
    {
        base.OnCreated();
        (mDurationTime, mTempColor) = (FirstBlingDurationTime, StartColor);
    }

    protected override void OnEnabled() => StartRoutine(Bling());

    protected override void OnDisabled() => StopAllRoutines();

    IEnumerator Bling()
    {
        while (true)
        {
            Step();
            yield return Wait.Seconds(StepTime);
        }
    }

    void Step()
    {
        mElapsedTime += Clock.Delta;
        var ratio = mDurationTime > 0 ? Math.Min(mElapsedTime / mDurationTime, 1) : 1;
        mTempColor = (mPhase, MaxPhase) switch
        {
            (0, _) => Color.Lerp(StartColor, FirstBlingColor, ratio),
            (1, 1) => Color.Lerp(FirstBlingColor, StartColor, ratio),
            (1, 2) => Color.Lerp(FirstBlingColor, SecondBlingColor, ratio),
            (2, _) => Color.Lerp(SecondBlingColor, StartColor, ratio),
            _ => mTempColor,
        };
        ChangeMeshColor("_GlowBlendColor", mTempColor);
        // Add the time of a second frame, for which the routine waits between its steps.
        mElapsedTime += Clock.Delta;
        if (ratio < 1)
            return;
        mPhase++;
        mDurationTime = (mPhase, MaxPhase) switch
        {
            (1, 1) => SecondBlingDurationTime,
            (1 or 2, _) => ReternDurationTime,
            _ => mDurationTime,
        };
        if (mPhase > MaxPhase)
            (mPhase, mDurationTime) = (0, FirstBlingDurationTime);
        mElapsedTime = 0;
    }
}

/// <summary>Light that tints the heroes near it. Works only in scenes without a server, such as the test scene.</summary>
public sealed class FakeLight : GameBehaviour
{
    public float m_Range = 5,
        m_Intensity = 1;
    public Color m_Color = Color.Black;

    protected override void OnStarted() => SetLightEnable(true);

    protected override void OnEnabled() => SetLightEnable(true);

    protected override void OnDisabled() => SetLightEnable(false);

    public void SetLightEnable(bool isLit)
    {
        if (
            Globals.NetworkMode
            || !LocalObjectMgr.IsCreated()
            || !LocalObjectMgr.instance.GetNearbyEnemyEntities(Pos, m_Range, out var near)
        )
            return;
        foreach (var entity in near)
            if (entity.Is(out BasePlayer player))
            {
                player.MatShader_ToggleFakeLight(isLit);
                player.ChangeMeshColor("_FakeLightColor", isLit ? m_Color : Color.Black);
                player.ChangeMeshFloat("_FakeLightIntensity", m_Intensity);
            }
    }
}

/// <summary>Component that rotates a texture around its center.</summary>
public sealed class ShaderUVTwirl : BaseCustomShader
{
    const float StepTime = 0.03f,
        Hour = 3600;

    public float SpeedValue = 1;

    protected override void OnEnabled() => StartRoutine(Turn());

    protected override void OnDisabled() => StopAllRoutines();

    IEnumerator Turn()
    {
        while (true)
        {
            // Restart each hour: a large float has too few decimals for small steps.
            ChangeMeshFloat("_DeltaTime", (float)(Clock.Time % Hour) * SpeedValue);
            yield return Wait.Seconds(StepTime);
        }
    }
}
