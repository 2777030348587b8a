namespace Vandor.Client;

/// <summary>Manager of the power saving mode, in which the client goes on but draws and plays almost nothing. The player starts it in the
/// menu, or it starts after some time without input.</summary>
public sealed class PowerSavingMgr : MonoSingleton<PowerSavingMgr>
{
    const string Template = "PowerSavingUI",
        Bundle = "powersaving";
    static readonly int[] SAVING_TIMES = [60, 120, 180, 300];

    int m_iSavingTime = 180;

    /// <summary>Culling mask of the world's camera after the mode ends. During the mode, change it by SetSavedCamCulMask.</summary>
    int mSavedCullMask;
    Camera mCamera;
    PowerSavingUI mSavingUI;

    public bool _IsPowerSaving { get; private set; }
    public static bool IsSaving => IsCreated() && instance._IsPowerSaving;

    public void Init()
    {
        ChangePowerSaveTime();
        StopRoutine(nameof(Co_CheckUserInput));
        if (SettingUIOptions._autoPowerSave)
            StartRoutine(Co_CheckUserInput());
    }

    public void ChangePowerSaveTime() =>
        m_iSavingTime =
            SettingUIOptions._autoPowerSaveTime is >= 0 and var choice && choice < SAVING_TIMES.Length
                ? SAVING_TIMES[choice]
                : SAVING_TIMES[0];

    /// <summary>Ends the mode when the player leaves the world, so that the screen isn't black and silent afterwards.</summary>
    public void Stop()
    {
        StopRoutine(nameof(Co_CheckUserInput));
        if (!_IsPowerSaving)
            return;
        Wake();
        if (mSavingUI != null)
            mSavingUI.Owner.SetActive(false);
    }

    IEnumerator Co_CheckUserInput()
    {
        do yield return Untouched(m_iSavingTime);
        while (!Moment.Allows(eAllowed.PowerSaving));
        SetSavingMode(true);
    }

    /// <summary>Waits until there has been no input for this many seconds.</summary>
    public static IEnumerator Untouched(float seconds)
    {
        var last = Input.LastActivity;
        for (var idle = 0f; idle < seconds; idle += Clock.UnscaledDelta)
        {
            if (last != Input.LastActivity)
                (last, idle) = (Input.LastActivity, 0);
            yield return null;
        }
    }

    public void SetSavingMode(bool isPowerSaving)
    {
        if (_IsPowerSaving == isPowerSaving)
        {
            GLog.Log("[PowerSaving] Input Same Mode.");
            return;
        }
        if (!isPowerSaving)
        {
            Wake();
            // My hero may have reached an NPC or the place of a cutscene. The story's dialogues and cutscenes don't start during power
            // saving. Those of a dungeon do, because its time is limited.
            QuestFollow.AutoQuest(false);
            SoundMgr.instance.PlayBGMOfZone();
            mSavingUI.EndPowerSaving(HidePowerSavingUI);
            return;
        }
        // Without its window the player couldn't end the mode.
        var camera = Camera.Main;
        if (camera == null || !LoadPowerSavingUI())
            return;
        (_IsPowerSaving, mCamera, mSavedCullMask, camera.Mask) = (true, camera, camera.Mask, 0);
        SoundMgr.instance._DoNotPlay = true;
        SoundMgr.instance.StopBGM(1);
        SetPostProcessing(false);
    }

    void Wake()
    {
        _IsPowerSaving = false;
        SoundMgr.instance._DoNotPlay = false;
        if (mCamera == null)
            return;
        mCamera.Mask = mSavedCullMask;
        SetPostProcessing(true);
    }

    void SetPostProcessing(bool on)
    {
        if (mCamera.Get<VELLPostEffects>().Is(out var effects))
            effects.Enabled = on;
    }

    public int GetSavedCamCulMask(Camera cam) => _IsPowerSaving && cam == mCamera ? mSavedCullMask : cam.Mask;

    public void SetSavedCamCulMask(Camera cam, int cullingMask)
    {
        if (_IsPowerSaving && cam == mCamera)
            mSavedCullMask = cullingMask;
        else
            GLog.Log("[PowerSavingMgr] Not Exist Camera!! " + cam.Name);
    }

    bool LoadPowerSavingUI()
    {
        if (mSavingUI == null)
        {
            var root = SceneObject.FindActive("GameUIRoot/UIRoot");
            var made = root == null ? null : GUtilCore.NewPrefabGameObj(Resources.Load<SceneObject>(Bundle, Template), root, Template);
            mSavingUI = made == null ? null : made.Get<PowerSavingUI>();
        }
        if (mSavingUI == null)
            return false;
        mSavingUI.Owner.SetActive(true);
        return true;
    }

    void HidePowerSavingUI()
    {
        mSavingUI.Owner.SetActive(false);
        Init();
    }

    /// <summary>Handles the back key, which ends the mode, too. Returns false outside of the mode.</summary>
    public static bool TakesBack()
    {
        if (!IsSaving)
            return false;
        if (!instance.mSavingUI.Brighten())
            instance.SetSavingMode(false);
        return true;
    }
}
