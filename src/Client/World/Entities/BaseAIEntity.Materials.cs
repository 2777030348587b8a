/*
 * Drives the look of the body by writing to the materials of its renderers. Fill collects the
 * renderers into _renderers, where they stay until ForgetRenderers empties the list; helpers such
 * as Each only walk that list, so something must have filled it first, which InitMaterials does at
 * the start. Timed effects are iterators that StartFunc_Routine picks by name, and Along turns the
 * clock into a progress from which they compute alpha, glow or dissolve. mModelAlphaValue
 * remembers the transparency reached, so a later fade can go on from there. The outline methods
 * swap shaders instead and collect the renderers afresh.
 */
namespace Vandor.Client;

// Changes to the body's materials: fading in and out, flashing when hit, freezing, outlines and dissolving.
public partial class BaseAIEntity
{
    /// <summary>
    /// A key both selects the iterator in StartFunc_Routine and is the name under which a running
    /// one is stopped.
    /// </summary>
    public const string KEY_Func_FadeChangeAlpha = nameof(Func_FadeChangeAlpha),
        KEY_Func_DissolveEffect = nameof(Func_DissolveEffect),
        KEY_Func_FakeLightEffect = nameof(Func_FakeLightEffect),
        KEY_Func_FadeInEffect = nameof(Func_FadeInEffect),
        KEY_Func_FadeOutEffect = nameof(Func_FadeOutEffect);
    /// <summary>
    /// The WAIT values are pauses between two steps of an effect, not its length. ShortestFade
    /// replaces a duration of zero or less.
    /// </summary>
    const float WAIT_FadeChange = 0.03f,
        WAIT_DisolveEffect = 0.03f,
        WAIT_FakeLightEffect1 = 0.025f,
        WAIT_FakeLightEffect3 = 0.03f,
        ShortestFade = 0.1f,
        OutlineOfGreatOnes = 3;

    /// <summary>Distance in <see cref="eVandorM_Shader_Type"/> from a shader to its variant with an outline.</summary>
    const int Outlined = eVandorM_Shader_Type.NSGAOCRT_Outline - eVandorM_Shader_Type.NSGAOCRT;

    static readonly Color COLOR_GlowReset = new(0, 0, 0, 0),
        COLOR_GlowWhite = new(0.8f, 0.8f, 0.8f, 0),
        COLOR_GlowDamaged = new(1, 0.5f, 0, 0),
        OutlineColor = new(2, 1.382353f, 1.778499f, 1);
    static readonly Color mFreezingDiffuseColor = new(0.098f, 0.675f, 1, 1);

    /// <summary>
    /// Empty means "not collected yet", so a body without renderers is searched again at each Fill.
    /// </summary>
    MeshRenderer[] _renderers = [];
    /// <summary>
    /// Stays white if no renderer has a material when the colour is saved.
    /// </summary>
    Color mOldDiffuseColor = Color.White;
    bool mIsSavedDiffuseColor;
    /// <summary>
    /// The request for the next fade. It goes through fields because StartFunc_Routine passes on
    /// only one number.
    /// </summary>
    float mFadeChangeAlphaBegin,
        mFadeChangeAlphaMaxTime;
    protected float mFadeChangeAlphaEnd { get; private set; }
    /// <summary>
    /// 1 is opaque. It is updated at each step of a fade, so after an interrupted fade it still
    /// matches what is shown.
    /// </summary>
    protected float mModelAlphaValue { get; private set; } = 1;

    /// <summary>Call this when parts of the model have changed: the renderers are collected again when next needed.</summary>
    protected void ForgetRenderers() => _renderers = [];

    /// <summary>
    /// Gives parts added during or after a fade the transparency of the rest. Call ForgetRenderers
    /// first, or Fill keeps the old list and the new parts are missed.
    /// </summary>
    protected void RefreshFadeOfNewParts()
    {
        if (mModelAlphaValue >= 1)
            return;
        Fill();
        MatShader_ToggleFadeMode(true, mModelAlphaValue);
    }

    void Fill()
    {
        if (_renderers.Length == 0)
            _renderers = GetAllInChildren<MeshRenderer>();
    }

    /// <summary>Applies a change to all materials of this body. They are its own copies, so other entities keep their look.</summary>
    void Each<T>(T value, Action<Material, T> change)
    {
        // The value travels as an argument, so callers can pass static lambdas that capture
        // nothing. An empty list is no error: nothing changes.
        foreach (var renderer in _renderers)
            if (renderer != null)
                foreach (var material in renderer.Materials)
                    change(material, value);
    }

    /// <summary>
    /// The keywords used here switch a feature off, which is why the callers pass the negated
    /// toggle: turning the fake light on removes "_FAKELIGHT_OFF". Unlike ChangeMeshColor, this
    /// fills the list itself.
    /// </summary>
    void Keyword(string name, bool set)
    {
        Fill();
        Each(
            (name, set),
            static (material, word) =>
            {
                if (word.set)
                    material.Keywords.Add(word.name);
                else
                    material.Keywords.Remove(word.name);
            }
        );
    }

    /// <summary>
    /// The first step collects the renderers for the others. The diffuse colour has to be saved
    /// before StartFreezing can overwrite it, or EndFreezing would restore the tint.
    /// </summary>
    void InitMaterials()
    {
        InitRendererSetting();
        MatShader_SaveDiffuseColor();
        MatShader_InitFakeLight();
        MatShader_InitDissolve();
    }

    public virtual void InitRendererSetting()
    {
        Fill();
        foreach (var renderer in _renderers)
            renderer.CastsShadow = true;
    }

    /// <summary>
    /// Switches both kinds of shadow together: those cast by the meshes and the GroundShadow, which
    /// an entity may lack.
    /// </summary>
    public virtual void ShowShadow(bool bShow)
    {
        Fill();
        foreach (var renderer in _renderers)
            if (renderer != null)
                renderer.CastsShadow = bShow;
        var shadow = Get<GroundShadow>();
        if (shadow != null)
            shadow.Enabled = bShow;
    }

    public void ChangeMeshVisible(bool bToggle)
    {
        foreach (var renderer in _renderers)
            if (renderer != null)
                renderer.Enabled = bToggle;
    }

    public void ChangeMeshColor(string propertyName, Color newColor) =>
        Each((propertyName, newColor), static (material, to) => material.SetColor(to.propertyName, to.newColor));

    public void ChangeMeshFloat(string propertyName, float newValue) =>
        Each((propertyName, newValue), static (material, to) => material.SetFloat(to.propertyName, to.newValue));

    /// <summary>Saves the original colour, only once: an entity that is reused from the pool keeps its first colour.</summary>
    public void MatShader_SaveDiffuseColor()
    {
        if (mIsSavedDiffuseColor)
            return;
        mIsSavedDiffuseColor = true;
        Fill();
        // The first material of the first renderer that has one supplies the colour, and
        // EndFreezing later writes this single colour to the whole body.
        foreach (var renderer in _renderers)
            if (renderer.SharedMaterials is [var first, ..])
            {
                mOldDiffuseColor = first.GetColor("_DiffuseColor");
                return;
            }
    }

    /// <summary>
    /// Also the last step of Func_FakeLightEffect. Black adds no glow, so the next flash starts
    /// from nothing.
    /// </summary>
    public void MatShader_InitFakeLight()
    {
        MatShader_ToggleFakeLight(false);
        ChangeMeshColor("_FakeLightColor", Color.Black);
    }

    public void MatShader_InitDissolve()
    {
        ChangeOutlineShader(false, true);
        MatShader_ToggleDissolveMode(false);
        // 1 is the whole body; Func_DissolveEffect lowers the amount to 0.
        MatShader_DissolveValue(1);
    }

    /// <summary>
    /// Changes the materials but not mModelAlphaValue, so a caller that passes a new value must
    /// store it there itself, as ChangeAlpha does.
    /// </summary>
    public void MatShader_ToggleFadeMode(bool toggle, float fadeValue)
    {
        foreach (var renderer in _renderers)
            if (renderer != null)
                GameUtilCore.ToggleMaterialsFadeMode(renderer.Materials, toggle, fadeValue);
        // With -1 the body keeps its present transparency.
        if (fadeValue != -1)
            MatShader_FadeValue(fadeValue);
    }

    public void MatShader_ToggleFakeLight(bool toggle) => Keyword("_FAKELIGHT_OFF", !toggle);

    public void MatShader_ToggleDissolveMode(bool toggle) => Keyword("_DISSOLVE_OFF", !toggle);

    public void MatShader_ToggleSpecularCubeMap(bool toggle) => Keyword("_SPECULARCUBEMAP_OFF", !toggle);

    public void MatShader_FadeValue(float value)
    {
        foreach (var renderer in _renderers)
            if (renderer != null)
                GameUtilCore.SetMaterialsFadeValue(renderer.Materials, value);
    }

    public void MatShader_DissolveValue(float value) => ChangeMeshFloat("_DissolveAmount", value);

    public void MatShader_OutlineColor(Color color) => ChangeMeshColor("_OutlineColor", color);

    // ---- Outlines

    public void ChangeOutlineShader(bool toggle, bool applyDefaultColor)
    {
        // A rollback still pending from an earlier outline would end the new one too soon:
        // outlined again after 2 of the 3 seconds, the body would lose its outline 1 second later.
        Cancel(nameof(RollbackShader));
        if (!toggle)
        {
            RollbackShader();
            return;
        }
        // Only the three plain shaders with an outlined variant are swapped. Adding Outlined to
        // the type gives the variant, so the enum must list both groups in the same order. A body
        // that is outlined already matches none of them and stays as it is.
        foreach (var renderer in GetAllInChildren<MeshRenderer>())
            if (
                renderer.Material is { } material
                && ConstCustomShaders.GetShaderType(material.Shader)
                    is var type
                        and (eVandorM_Shader_Type.NSGAOCRT or eVandorM_Shader_Type.SGR or eVandorM_Shader_Type.Ghost)
                && CustomShaderMgr.instance.GetShader(type + Outlined, out var outline)
            )
            {
                material.Shader = outline;
                if (applyDefaultColor)
                    material.SetColor("_OutlineColor", OutlineColor);
            }
        // NPCs and monsters of grade 3 or more lose the outline by themselves; others keep it
        // until it is switched off.
        if (_entityType == eEntityType.NPC || _objectType == eNetObjectType.Monster && _monsterGrade >= 3)
            Delay(nameof(RollbackShader), OutlineOfGreatOnes);
    }

    /// <summary>
    /// Runs directly or, by its name, through Delay. Subtracting Outlined leads back to the plain
    /// shader, so a body without an outline is left alone and repeated calls do no harm.
    /// </summary>
    [Callable]
    public void RollbackShader()
    {
        foreach (var renderer in GetAllInChildren<MeshRenderer>())
            if (
                renderer.SharedMaterials is [var shown, ..]
                && ConstCustomShaders.GetShaderType(shown.Shader)
                    is var type
                        and >= eVandorM_Shader_Type.NSGAOCRT_Outline
                        and <= eVandorM_Shader_Type.Ghost_Outline
                && CustomShaderMgr.instance.GetShader(type - Outlined, out var plain)
            )
                renderer.Material.Shader = plain;
    }

    // ---- Freezing

    public bool IsChangeableMeshColor()
    {
        // The comparison is case-sensitive: "ghost" matches, "Ghost" does not. Bodies without it
        // in their name are judged by their shaders below, where a single ghost material rules out
        // the whole body.
        if (Owner.Name.Contains("ghost", StringComparison.Ordinal))
            return false;
        foreach (var renderer in _renderers)
            if (renderer != null)
                foreach (var material in renderer.SharedMaterials)
                    if (
                        ConstCustomShaders.GetShaderType(material.Shader)
                        is eVandorM_Shader_Type.Ghost
                            or eVandorM_Shader_Type.Ghost_Outline
                    )
                        return false;
        return true;
    }

    public void StartFreezing()
    {
        if (IsChangeableMeshColor())
            ChangeMeshColor("_DiffuseColor", mFreezingDiffuseColor);
    }

    /// <summary>
    /// Makes the same check as StartFreezing, so a body that was not tinted for being a ghost is
    /// not given the saved colour either. For one that was not frozen it rewrites the colour it
    /// should have.
    /// </summary>
    public void EndFreezing()
    {
        if (IsChangeableMeshColor())
            ChangeMeshColor("_DiffuseColor", mOldDiffuseColor);
    }

    /// <summary>Sets reflections by the graphics quality. On the middle one only my hero, NPCs and strong monsters have them.</summary>
    public virtual void ModifySpecularCubeMap() =>
        MatShader_ToggleSpecularCubeMap(
            SettingUIOptions._graphicQuality switch
            {
                0 => false,
                1 => _objectType is eNetObjectType.MyPlayerCharacter or eNetObjectType.NPC
                    || _objectType == eNetObjectType.Monster && _monsterGrade >= 3,
                _ => true,
            }
        );

    // ---- Effects over several frames. Each kind runs once at a time: starting it again ends the earlier run.

    public void StartFunc_Routine(string funcName, float value = 0)
    {
        // The request is dropped, not kept for later. For fading out and dissolving this means
        // that no despawn follows from here.
        if (!Owner.ActiveInHierarchy)
            return;
        StopRoutine(funcName);
        // The last case takes every name not listed above, so a new effect needs its own case, or
        // it would fade out and despawn the entity. The value is the duration, for those effects
        // that take one.
        StartRoutine(
            funcName switch
            {
                KEY_Func_FadeChangeAlpha => Func_FadeChangeAlpha(),
                KEY_Func_DissolveEffect => Func_DissolveEffect(value),
                KEY_Func_FakeLightEffect => Func_FakeLightEffect(),
                KEY_Func_FadeInEffect => Func_FadeInEffect(value),
                _ => Func_FadeOutEffect(value),
            },
            funcName
        );
    }

    public virtual void ShowHitShaderEfx() => StartFunc_Routine(KEY_Func_FakeLightEffect);

    /// <summary>Fades the model from one alpha value to another. A start below 0 means the present value.</summary>
    public void StartModelAlphaChange(float alphaBegin, float alphaEnd, float tmMax)
    {
        (mFadeChangeAlphaBegin, mFadeChangeAlphaEnd, mFadeChangeAlphaMaxTime) = (alphaBegin, alphaEnd, tmMax);
        StartFunc_Routine(KEY_Func_FadeChangeAlpha);
    }

    protected virtual IEnumerator Func_FadeChangeAlpha()
    {
        yield return ChangeAlpha(WAIT_FadeChange);
        // The shadow returns only for an opaque body: a fade that ends at 0.5 leaves it without
        // one.
        ShowShadow(mModelAlphaValue >= 1);
    }

    /// <summary>Fades the model as requested last. Ends at once if the model already has the final alpha.</summary>
    protected IEnumerator ChangeAlpha(float stepTime)
    {
        // Copied, so this run keeps its own numbers whatever is written to the fields later.
        var (begin, end, seconds) = (mFadeChangeAlphaBegin, mFadeChangeAlphaEnd, mFadeChangeAlphaMaxTime);
        if (begin < 0)
            begin = mModelAlphaValue;
        // Equal ends alone are not enough to stop: with a present alpha of 1, a request from 0.5
        // to 0.5 still has to bring the model to 0.5.
        if (begin == end && mModelAlphaValue == end)
            yield break;
        Fill();
        MatShader_ToggleFadeMode(true, begin);
        yield return null;
        yield return Along(seconds, stepTime, rate => MatShader_FadeValue(mModelAlphaValue = Maths.Lerp(begin, end, rate)));
        MatShader_ToggleFadeMode(false, mModelAlphaValue);
    }

    /// <summary>Reports a progress that rises to 1 in the given time, even if the waits between the steps take too long.</summary>
    static IEnumerator Along(float seconds, float stepTime, Action<float> show)
    {
        // Also keeps the division below from dividing by zero.
        if (seconds <= 0)
            seconds = ShortestFade;
        // Starting one frame back makes the first step visible at once: with a frame of 0.02 s and
        // a duration of 0.1 s the first rate is 0.2, not 0.
        var begun = Clock.Time - Clock.Delta;
        // The cap makes the last reported rate exactly 1. One more wait follows it, so the final
        // look is shown before the caller goes on.
        for (var rate = 0f; rate < 1; )
        {
            rate = Math.Min((float)(Clock.Time - begun) / seconds, 1);
            show(rate);
            yield return stepTime > 0 ? Wait.Seconds(stepTime) : null;
        }
    }

    /// <summary>Does nothing by itself: the change of alpha that runs at the same time is the visible effect.</summary>
    public virtual IEnumerator Func_FadeInEffect(float tmMax)
    {
        yield return null;
    }

    /// <summary>
    /// Common start of both ways to vanish. The network id is given up before the effect plays, not
    /// at the despawn, and switching the outline off also cancels its pending rollback.
    /// </summary>
    void LeaveTheOthers()
    {
        ShowShadow(false);
        if (_objectId != 0)
            ClearNetObjectId();
        ChangeOutlineShader(false, true);
    }

    /// <summary>
    /// Only waits and despawns. The fade itself must be started with StartModelAlphaChange; if that
    /// takes longer than tmMax, the body disappears halfway.
    /// </summary>
    public virtual IEnumerator Func_FadeOutEffect(float tmMax)
    {
        LeaveTheOthers();
        yield return Wait.Seconds(tmMax);
        DespawnEntity();
    }

    public virtual IEnumerator Func_DissolveEffect(float tmMax)
    {
        LeaveTheOthers();
        // Takes the frozen tint away, so that the body dissolves in its own colour.
        EndFreezing();
        yield return null;
        MatShader_ToggleDissolveMode(true);
        // The amount runs against the progress: at a rate of 0.25 it is 0.75.
        yield return Along(tmMax, WAIT_DisolveEffect, rate => MatShader_DissolveValue(1 - rate));
        DespawnEntity();
    }

    /// <summary>
    /// Three glows of 0.05, 0.1 and 0.2 s, each starting at the colour where the one before ended.
    /// A new hit starts again from the first.
    /// </summary>
    public virtual IEnumerator Func_FakeLightEffect()
    {
        MatShader_ToggleFakeLight(true);
        yield return Glow(0.05f, COLOR_GlowReset, COLOR_GlowWhite, WAIT_FakeLightEffect1);
        yield return Glow(0.1f, COLOR_GlowWhite, COLOR_GlowDamaged, WAIT_FakeLightEffect1);
        yield return Glow(0.2f, COLOR_GlowDamaged, COLOR_GlowReset, WAIT_FakeLightEffect3);
        MatShader_InitFakeLight();
    }

    IEnumerator Glow(float seconds, Color from, Color to, float stepTime) =>
        Along(seconds, stepTime, rate => ChangeMeshColor("_FakeLightColor", Color.Lerp(from, to, rate)));

    // ---- Afterimages

    public override void OnAnimEvent_AfterImage(int stateHash, string param)
    {
        // An animation event without a parameter shows no afterimage.
        if (!string.IsNullOrEmpty(param))
            ShowAfterImageEffect(param);
    }

    public virtual void ShowAfterImageEffect(string param) =>
        AfterImageEffectMgr2.instance.Show(_objectId, GetCurrentModelTransform().Owner, param);
}
