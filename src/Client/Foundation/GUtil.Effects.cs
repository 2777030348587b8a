namespace Vandor.Client;

public static partial class GUtil
{
    /// <summary>Creates an effect in a window. Without a position, it uses the parent's local position.</summary>
    public static SceneObject LoadUIEffect(string effPathName, SceneObject parent, Vector3? pos = null)
    {
        var template = Resources.Load<SceneObject>("vfx_ui", effPathName);
        if (template == null)
            return null;
        var effect = Engine.Objects.Copy(template);
        GUtilCore.SetLayer(effect, GLayers.UI);
        if (parent == null)
            return effect;
        effect.Transform.SetParent(parent.Transform, keepWorld: true);
        effect.Transform.LocalPosition = pos ?? parent.Transform.LocalPosition;
        return effect;
    }

    public static Texture LoadUIEffectTexture(string effPathName) => Resources.Load<Texture>("vfx_ui_texture", effPathName);

    /// <summary>Calls back when the effect has ended. The first end time set for an effect is kept.</summary>
    public static void SetUIEffectCallback(SceneObject target, float endTime, Action callback)
    {
        var end = GUtilCore.GetOrAddComponent<UIParticleEndCallback>(target);
        if (end._endTime <= 0)
            end._endTime = endTime;
        end._callback = callback;
    }

    /// <summary>Draws the effect just above a panel, or at the given position in the draw order.</summary>
    public static void SetUIEffectRenderQueue(SceneObject effectObj, Panel basePanel, float scale = 1) =>
        SetUIEffectRenderQueue(effectObj, basePanel == null ? 0 : basePanel.FirstDrawOrder + 1, scale);

    public static void SetUIEffectRenderQueue(SceneObject effectObj, int rendererQueue, float scale = 1)
    {
        if (effectObj != null)
            GUtilCore.GetOrAddComponent<SetRenderQueue>(effectObj).UpdatePaticleRenderQueueInChildren(rendererQueue, scale, true);
    }

    /// <summary>Scales the object from zero to its normal size.</summary>
    public static void LeanTweenScale(SceneObject obj, TweenEase tweenType)
    {
        obj.Transform.LocalScale = Vector3.Zero;
        TweenScale.Begin(obj, 0.3f, Vector3.One).Easing = tweenType;
    }

    /// <summary>Removes the client's own components from a model that is only shown. Components of the engine, which draw it, are
    /// kept.</summary>
    public static void DestoryScript(SceneObject obj)
    {
        foreach (var component in obj.Components)
            if (component.GetType().Assembly == typeof(GUtil).Assembly)
                Engine.Objects.Destroy(component);
    }

    /// <summary>Switches the zone's camera. While it is off, the last frame stays visible.</summary>
    public static void MainCameraEnabled(bool b)
    {
        var camera = Camera.Main;
        if (camera == null)
            return;
        if (!b)
        {
            GLog.Log("Force Cam Update");
            camera.RenderOnce();
        }
        camera.Enabled = b;
    }

    public static void ErrMsgBox(string title, string msg) => GameMsgCore.instance.Show_GameMsgBox(title, msg);

    /// <summary>Callback of the message box that asks whether to quit.</summary>
    public static void GameExit(eMsgBoxType boxType, bool isYes)
    {
        if (isYes)
            GUtilCore.GameExit();
    }
}
