namespace Vandor.Client;

/// <summary>Manager of all sounds: music with fades, effects and voices.</summary>
public sealed class SoundMgr : MonoSingleton<SoundMgr>
{
    const int MAX_SFX_CHANNELS = 20,
        MAX_VOC_CHANNELS = 10,
        SFX_SKIP_FRAMES = 2,
        MAX_SFX_PLAYCOUNT = 3;

    // Without a limit, the steps of very large monsters would be heard in the whole zone.
    const float FarthestHeard = 40;

    /// <summary>State of a clip, by which it isn't played too often at once, for example in a burst of hits.</summary>
    sealed class SFXPlayInfo
    {
        public AudioSource Channel;
        public int LastPlayedFrame = -1,
            PlayingCount;
    }

    static float mMainVolume = 1,
        mBGMVolume = 1,
        mSFXVolume = 1,
        mVocVolume = 1;

    static void ResetStatics() => mMainVolume = mBGMVolume = mSFXVolume = mVocVolume = 1;

    readonly Dictionary<(bool IsVoice, string Bundle, string Name), SFXPlayInfo> mDicSfxStatus = [];
    AudioSource[] mSFXChannels = [],
        mVocChannels = [];
    AudioSource mBGMChannel;
    (string Bundle, string Name, bool Loop) mLastBGM = ("", "", false);
    eFadeMode mFadeMode;
    float mFadeTimer,
        mFadeDurationTime;
    bool mEnableBGM = true;

    public bool EnableSFX { get; set; } = true;
    public bool _DoNotPlay { private get; set; }

    // Static, since the settings are loaded before this manager exists.
    public static float MAINVolume
    {
        get => mMainVolume;
        set
        {
            mMainVolume = value;
            Apply();
        }
    }
    public static float BGMVolume
    {
        get => mBGMVolume;
        set
        {
            mBGMVolume = value;
            Apply();
        }
    }
    public static float SFXVolume
    {
        get => mSFXVolume;
        set
        {
            mSFXVolume = value;
            Apply();
        }
    }
    public static float VOCVolume
    {
        get => mVocVolume;
        set
        {
            mVocVolume = value;
            Apply();
        }
    }

    static void Apply()
    {
        if (!IsCreated())
            return;
        if (instance.mFadeMode == eFadeMode.None)
            instance.mBGMChannel.Volume = mBGMVolume * mMainVolume;
        foreach (var channel in instance.mSFXChannels)
            channel.Volume = mSFXVolume * mMainVolume;
        foreach (var channel in instance.mVocChannels)
            channel.Volume = mVocVolume * mMainVolume;
    }

    protected override void AwakeSelf()
    {
        mSFXChannels = Make(MAX_SFX_CHANNELS, 128);
        mVocChannels = Make(MAX_VOC_CHANNELS, 150);
        mBGMChannel = Make(1, 100)[0];
        Apply();

        AudioSource[] Make(int count, int priority) =>
            [
                .. Enumerable
                    .Range(0, count)
                    .Select(_ =>
                    {
                        var source = Owner.Add<AudioSource>();
                        source.Priority = priority;
                        return source;
                    }),
            ];
    }

    static AudioClip LoadClip(string bundleName, string soundName)
    {
        var clip = string.IsNullOrEmpty(bundleName)
            ? Resources.Load<AudioClip>("Sound/" + soundName)
            : Resources.Load<AudioClip>(bundleName, soundName);
        if (clip == null)
            GLog.Log($"[SoundMgr] Not Found Audio Clip. Check SoundTable!! {bundleName}, {soundName}");
        return clip;
    }

    public void PlaySoundEffect(string sdTableKey, float volume = 1, bool loop = false, bool noSkip = false) =>
        PlaySoundEffect(GExcelTableMgr.SoundTable.TryGetData(sdTableKey), volume, loop, noSkip);

    public void PlaySoundEffect(TData_Sound datSound, float volume = 1, bool loop = false, bool noSkip = false)
    {
        if (datSound != null)
            PlaySoundEffect(datSound.BundleName, datSound.FileName, datSound.SoundType, volume, loop, noSkip);
    }

    public void PlaySoundEffect(
        string bundleName,
        string soundName,
        int soundType,
        float volume = 1,
        bool loop = false,
        bool noSkip = false,
        float side = 0
    )
    {
        if (!EnableSFX || _DoNotPlay)
            return;
        var key = (soundType != 0, bundleName ?? "", soundName);
        var status = mDicSfxStatus.GetValueOrDefault(key);
        if (
            status != null
            && !noSkip
            && (
                status.LastPlayedFrame >= 0 && Clock.Frame <= status.LastPlayedFrame + SFX_SKIP_FRAMES
                || status.PlayingCount >= MAX_SFX_PLAYCOUNT
            )
        )
            return;
        var bank = soundType == 0 ? mSFXChannels : mVocChannels;
        var channel = status?.Channel;
        if (channel == null)
            channel = Array.Find(bank, source => source.Clip == null);
        if (channel == null)
        {
            GLog.Log(
                $"[SoundMgr] {(soundType == 0 ? "SFX" : "VOC")} Play Channel is Full. Increase MAX_{(soundType == 0 ? "SFX" : "VOC")}_CHANNELS COUNT."
            );
            return;
        }
        if (LoadClip(bundleName, soundName) is not { } clip)
            return;
        if (status == null)
            mDicSfxStatus.Add(key, status = new());
        (status.Channel, status.LastPlayedFrame) = (channel, Clock.Frame);
        status.PlayingCount++;
        channel.Clip = clip;
        channel.Volume = (soundType == 0 ? mSFXVolume : mVocVolume) * mMainVolume;
        channel.PlayOnce(clip, volume, side);
        StartRoutine(Watch(status, clip.Length));
    }

    // Frees the channel when the last playback of the clip has ended.
    static IEnumerator Watch(SFXPlayInfo status, float length)
    {
        for (var end = Clock.Time + length; Clock.Time < end && status.Channel != null && status.Channel.Playing; )
            yield return Wait.Seconds(Math.Min(0.1f, length));
        if (--status.PlayingCount > 0)
            yield break;
        status.PlayingCount = 0;
        if (status.Channel != null)
            status.Channel.Clip = null;
        status.Channel = null;
    }

    public void PlaySoundEffectAtPos(TData_Sound datSound, Vector3 ownerPos, Vector3 listenerPos)
    {
        if (datSound != null)
            PlaySoundEffectAtPos(datSound.BundleName, datSound.FileName, ownerPos, listenerPos);
    }

    /// <summary>Plays an effect with a volume by its distance. Far ones stay audible.</summary>
    public void PlaySoundEffectAtPos(string bundleName, string soundName, Vector3 ownerPos, Vector3 listenerPos) =>
        PlaySoundEffect(
            bundleName,
            soundName,
            0,
            Math.Clamp(1 - (GetDistanceNoY(ownerPos, listenerPos) - 15) * 0.1f, 0.3f, 1),
            side: SideOf(ownerPos - listenerPos)
        );

    // Stereo position, as seen by the camera.
    static float SideOf(Vector3 away) =>
        Camera.Main.Is(out var camera) ? Math.Clamp(Vector3.Dot(away, camera.Transform.Right) / 14, -0.7f, 0.7f) : 0;

    /// <summary>Plays an effect at a position, with my hero as the listener.</summary>
    public void PlaySoundEffectNearMe(string sdTableKey, Vector3 pos)
    {
        var me = GetCurrentPlayer();
        PlaySoundEffectAtPos(GExcelTableMgr.SoundTable.TryGetData(sdTableKey), pos, me == null ? pos : me.Pos);
    }

    /// <summary>Plays an effect at a position, unless it is too far away from my hero.</summary>
    public void PlaySoundEffectInReach(string sdTableKey, Vector3 pos)
    {
        if (GetDistanceNoY(pos, GetCurrentPlayerPos()) < FarthestHeard)
            PlaySoundEffectNearMe(sdTableKey, pos);
    }

    public void StopSoundEffect(string sdTableKey) => StopSoundEffect(GExcelTableMgr.SoundTable.TryGetData(sdTableKey));

    public void StopSoundEffect(TData_Sound datSound)
    {
        if (
            datSound != null
            && mDicSfxStatus.GetValueOrDefault((datSound.SoundType != 0, datSound.BundleName ?? "", datSound.FileName)) is { } status
            && status.Channel.Is(out var channel)
        )
            channel.Stop();
    }

    /// <summary>Stops all effects and voices when the scene changes.</summary>
    public void ClearEffectAll()
    {
        // Routines that still wait for the end of a clip must not free a channel that plays another one by then.
        foreach (var status in mDicSfxStatus.Values)
            status.Channel = null;
        foreach (var channel in mSFXChannels.Concat(mVocChannels))
        {
            channel.Stop();
            channel.Clip = null;
        }
        mDicSfxStatus.Clear();
    }

    public void PlayBGM(string sdTableKey, float fadeTime) => PlayBGM(GExcelTableMgr.SoundTable.TryGetData(sdTableKey), fadeTime);

    public void PlayBGM(TData_Sound datSound, float fadeTime)
    {
        if (datSound != null)
            PlayBGM(datSound.BundleName, datSound.FileName, datSound.Loop > 0, fadeTime);
    }

    /// <summary>Plays the music for my hero's position: that of the area, otherwise that of the zone.</summary>
    public void PlayBGMOfZone()
    {
        if (BaseSafetyZone.MusicHere is { } area)
            PlayBGM(area, 1);
        else if (GExcelTableMgr.ZoneTable.TryGetData(GetCurrentZoneID()) is { Bgm.Length: > 0 } zone)
            PlayBGM(zone.BundleNameBgm, zone.Bgm, true, 1);
    }

    /// <summary>Plays music. If other music is playing, it fades out first; otherwise the new one fades in.</summary>
    public void PlayBGM(string bundleName, string soundName, bool isLoop, float fadeTime)
    {
        // My hero may walk into an area with other music while the prologue plays again. At its end, the right one starts.
        if (mEnableBGM && !string.IsNullOrEmpty(soundName) && !PowerSavingMgr.IsSaving && !PrologueMovie.IsReplay)
            PlayBGMWithFade(bundleName, soundName, isLoop, fadeTime);
    }

    void PlayBGMWithFade(string bundleName, string soundName, bool isLoop, float fadeTime)
    {
        if (LoadClip(bundleName, soundName) is not { } clip)
            return;
        mLastBGM = (bundleName, soundName, isLoop);
        // Music takes much memory: free the bundle, and keep only what plays now or next.
        if (!string.IsNullOrEmpty(bundleName))
            Resources.Close(bundleName);
        // Cancel a fade to silence that was requested earlier.
        StopRoutine(nameof(StopBGMWithFade));
        if (mBGMChannel.Clip == clip && mBGMChannel.Playing)
        {
            if (mFadeMode == eFadeMode.FadeOut)
                mFadeMode = eFadeMode.None;
            mBGMChannel.Volume = mBGMVolume * mMainVolume;
            return;
        }
        (mFadeTimer, mFadeDurationTime) = (0, fadeTime);
        if (mBGMChannel.Playing)
        {
            mFadeMode = eFadeMode.FadeOut;
            return;
        }
        mFadeMode = eFadeMode.FadeIn;
        (mBGMChannel.Clip, mBGMChannel.Loop, mBGMChannel.Volume) = (clip, isLoop, fadeTime > 0 ? 0 : mBGMVolume * mMainVolume);
        mBGMChannel.Play();
    }

    /// <summary>Stops the music. With a fade it is remembered, and plays again when the player turns music back on.</summary>
    public void StopBGM(float fadeTime)
    {
        if (!mEnableBGM)
            return;
        mFadeMode = eFadeMode.None;
        StopRoutine(nameof(StopBGMWithFade));
        if (fadeTime > 0)
        {
            StartRoutine(StopBGMWithFade(fadeTime));
            return;
        }
        Silence();
        mLastBGM = ("", "", false);
    }

    IEnumerator StopBGMWithFade(float fadeTime)
    {
        for (var left = fadeTime; left > 0 && mBGMChannel.Playing; left -= Clock.UnscaledDelta)
        {
            mBGMChannel.Volume = left / fadeTime * mBGMVolume * mMainVolume;
            yield return null;
        }
        Silence();
    }

    void Silence()
    {
        mBGMChannel.Stop();
        mBGMChannel.Clip = null;
    }

    public bool EnableBGM
    {
        get => mEnableBGM;
        set
        {
            if (mEnableBGM == value)
                return;
            mEnableBGM = value;
            if (value && mLastBGM.Name.Length > 0)
                PlayBGMWithFade(mLastBGM.Bundle, mLastBGM.Name, mLastBGM.Loop, 0.1f);
            else
                mBGMChannel.Stop();
        }
    }

    protected override void OnUpdate()
    {
        if (mFadeMode == eFadeMode.None)
            return;
        mFadeTimer += Clock.UnscaledDelta;
        var rate = mFadeDurationTime <= 0 ? 1 : Math.Clamp(mFadeTimer / mFadeDurationTime, 0, 1);
        mBGMChannel.Volume = (mFadeMode == eFadeMode.FadeIn ? rate : 1 - rate) * mBGMVolume * mMainVolume;
        if (rate < 1)
            return;
        var isOut = mFadeMode == eFadeMode.FadeOut;
        mFadeMode = eFadeMode.None;
        if (!isOut)
            return;
        Silence();
        PlayBGM(mLastBGM.Bundle, mLastBGM.Name, mLastBGM.Loop, 0);
    }
}

public enum eFadeMode
{
    None,
    FadeIn,
    FadeOut,
}
