namespace Vandor.Client;

// How its body is drawn: it comes out of nothing, flashes, freezes and dissolves.
public partial class BaseAIEntity
{
    const float FlashTime = 0.14f;

    MeshRenderer[] _renderers;
    float mModelAlphaValue = 1;

    MeshRenderer[] Renderers => _renderers ??= [.. Owner.GetAllInChildren<MeshRenderer>()];
    protected void ForgetRenderers() => _renderers = null;

    void Paint(string name, Vector4 value) { foreach (var renderer in Renderers) if (renderer != null) foreach (var material in renderer.Materials) material.SetVector(name, value); }
    void Tint(string name, float value) { foreach (var renderer in Renderers) if (renderer != null) foreach (var material in renderer.Materials) material.SetFloat(name, value); }

    void InitMaterials()
    {
        MatShader_InitFakeLight();
        MatShader_InitDissolve();
    }

    public void MatShader_InitFakeLight() => Paint("_HitColor", default);
    public void MatShader_InitDissolve() => Tint("_DissolveValue", 0);
    public void MatShader_SaveDiffuseColor() { }
    public virtual void ModifySpecularCubeMap() { }
    public void StartFreezing() => Paint("_HitColor", new(0.098f, 0.675f, 1, 0.6f));
    public void EndFreezing() => Paint("_HitColor", default);

    public virtual void ShowShadow(bool bShow)
    {
        var shadow = Get<GroundShadow>();
        if (shadow != null) shadow.Enabled = bShow;
    }

    public virtual void ShowHitShaderEfx()
    {
        StopRoutine(nameof(Func_FakeLightEffect));
        StartRoutine(Func_FakeLightEffect());
    }

    public virtual IEnumerator Func_FakeLightEffect()
    {
        for (var left = 1f; left > 0; left -= Clock.Delta / FlashTime)
        {
            Paint("_HitColor", new Vector4(1, 0.92f, 0.85f, left * (_isMyAvatar ? 0.3f : 0.6f)));
            yield return null;
        }
        Paint("_HitColor", default);
    }

    public void StartModelAlphaChange(float alphaBegin, float alphaEnd, float tmMax)
    {
        StopRoutine(nameof(Func_FadeChangeAlpha));
        if (Owner.ActiveInHierarchy) StartRoutine(Func_FadeChangeAlpha(alphaBegin < 0 ? mModelAlphaValue : alphaBegin, alphaEnd, tmMax));
    }

    protected virtual IEnumerator Func_FadeChangeAlpha(float begin, float end, float seconds)
    {
        for (var t = 0f; t < 1; t += Clock.Delta / seconds)
        {
            SetAlpha(Maths.Lerp(begin, end, t));
            yield return null;
        }
        SetAlpha(end);
    }

    void SetAlpha(float alpha)
    {
        mModelAlphaValue = alpha;
        Tint("_FadeValue", alpha);
        foreach (var renderer in Renderers) if (renderer != null) renderer.Visible = alpha > 0.01f;
        ShowShadow(alpha > 0.5f);
    }

    public virtual IEnumerator Func_FadeOutEffect(float tmMax)
    {
        if (_objectId != 0) ClearNetObjectId();
        yield return Wait.Seconds(tmMax);
        DespawnEntity();
    }

    public void StartDissolve(float seconds)
    {
        StopRoutine(nameof(Func_DissolveEffect));
        StartRoutine(Func_DissolveEffect(seconds));
    }

    public virtual IEnumerator Func_DissolveEffect(float tmMax)
    {
        ShowShadow(false);
        if (_objectId != 0) ClearNetObjectId();
        for (var t = 0f; t < 1; t += Clock.Delta / tmMax)
        {
            Tint("_DissolveValue", t);
            yield return null;
        }
        DespawnEntity();
    }
}
