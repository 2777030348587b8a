/*
 * Keeps a Finish material on the camera that matches the switches here and the player's graphics
 * options. OnLateUpdate combines the two and calls UpdateShaderSetting only when the result
 * differs from mShown. That method builds a fresh material and hands it to the camera's Blit
 * together with the HDR flag; OnDisabled takes both away.
 */
namespace Vandor.Client;

/// <summary>Component that adds bloom and colour grading to the world's camera.</summary>
public sealed class VELLPostEffects : Component
{
    const int mBloomSamples = 3;
    const string KeyIntensity = "_BloomIntensity";

    public bool UseBloom = true,
        UseColorFX = true,
        ShowOnlyBloomTex,
        SquareLowerDownSampleBuffers = true;
    public int CaptureBufferWidth = 512,
        CaptureBufferHeight = 256;
    public Color BloomTint = Color.White,
        CloseTint = new(1, 0.5f, 0);
    public float BloomThreshold = 0.8f,
        BloomIntensity = 1.5f,
        BloomSoftness = 0.5f,
        CloseTintStrength = 0.5f,
        DesaturateDarksStrength = 0.5f;

    Camera mCamera;
    (bool Bloom, bool Colors, bool Smooth, bool HDR)? mShown;

    /// <summary>
    /// Null equals no computed state, so the next late update rebuilds the look that OnDisabled
    /// removed.
    /// </summary>
    protected override void OnEnabled() => mShown = null;

    protected override void OnDisabled()
    {
        if (mCamera != null)
            (mCamera.Blit, mCamera.HDR) = (null, false);
    }

    // Checked in each frame, so that changes of the settings apply at once.
    protected override void OnLateUpdate()
    {
        var now = (
            UseBloom && SettingUIOptions._isBloom,
            UseColorFX && SettingUIOptions._isColorGrading,
            SettingUIOptions._isAntialiasing,
            SettingUIOptions._isGraphicHDR
        );
        // Only these four switches are compared; a new tint or threshold shows after the next
        // rebuild.
        if (mShown == now)
            return;
        mShown = now;
        UpdateShaderSetting();
    }

    public void SetBloomIntensity(float intensity)
    {
        // Kept even while bloom is off, as the next rebuild reads it.
        BloomIntensity = intensity;
        if (mShown is { Bloom: true } && mCamera != null)
            mCamera.Blit?.SetFloat(KeyIntensity, MathF.Exp(intensity) - 1);
    }

    public void UpdateShaderSetting()
    {
        if (mCamera == null)
            mCamera = Get<Camera>();
        if (mCamera == null || mShown is not { } shown)
            return;
        // HDR alone keeps no material: with these three off, it is switched off too.
        if (shown is { Bloom: false, Colors: false, Smooth: false })
        {
            (mCamera.Blit, mCamera.HDR) = (null, false);
            return;
        }
        var look = new Material { Shader = "Finish" };
        if (shown.Bloom)
        {
            look.SetFloat("_BloomThreshold", BloomThreshold);
            // Exp minus 1 maps 0 to 0 and the default 1.5 to about 3.48.
            look.SetFloat(KeyIntensity, MathF.Exp(BloomIntensity) - 1);
            look.SetColor("_BloomTint", BloomTint);
            look.SetVector("_BloomTexFactors", Factors(BloomSoftness));
            var (width, height) = (CaptureBufferWidth, CaptureBufferHeight);
            // With 512 by 256 the last two values are 256 and 256, or 256 and 128 when not square.
            look.SetVector("_CaptureSize", new(width, height, width / 2, (SquareLowerDownSampleBuffers ? width : height) / 2));
            if (ShowOnlyBloomTex)
                look.Keywords.Add("SHOW_BLOOM_ON");
        }
        if (shown.Colors)
        {
            look.SetColor("_CloseTint", CloseTint);
            look.SetFloat("_CloseTintStrength", CloseTintStrength);
            look.SetFloat("_DesaturateDarksStrength", DesaturateDarksStrength);
            look.Keywords.Add("COLOR_FX_ON");
        }
        if (shown.Smooth)
            look.Keywords.Add("SMOOTH_ON");
        (mCamera.Blit, mCamera.HDR) = (look, shown.HDR);
    }

    /// <summary>Weights of the blurred images; their sum is 1.</summary>
    public static Vector4 Factors(float softness)
    {
        // Before scaling, the weights run evenly from 1 to last. Softness 0.5 gives the parts 1,
        // 0.82 and 0.65, so the weights are about 0.40, 0.33 and 0.26.
        var last = MathF.Exp(softness) - 1;
        var parts = Enumerable.Range(0, mBloomSamples).Select(i => 1 + (last - 1) * i / (mBloomSamples - 1)).ToArray();
        var sum = parts.Sum();
        return new(parts[0] / sum, parts[1] / sum, parts[2] / sum, 0);
    }
}
