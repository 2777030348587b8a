#nullable enable
namespace Vandor.Client;

// Render settings for each graphics quality level.
public static partial class SettingUIOptions
{
    public const int FULL_SCREEN = 0,
        WINDOWED = 2;

    static readonly Quality[] QUALITY_PRESETS =
    [
        new()
        {
            WorldShare = 0.75f,
            ShadowResolution = 768,
            ShadowDistance = 20,
            ShadowCascades = 0,
            LodBias = 0.4f,
            Reflections = false,
            Firelight = false,
        },
        new()
        {
            ShadowResolution = 1024,
            ShadowDistance = 25,
            ShadowCascades = 0,
            LodBias = 1,
        },
        new()
        {
            ShadowResolution = 1536,
            ShadowDistance = 32,
            ShadowCascades = 2,
            LodBias = 1.5f,
        },
        new()
        {
            ShadowResolution = 2048,
            ShadowDistance = 40,
            ShadowCascades = 2,
            LodBias = 2,
        },
    ];

    /// <summary>Applies a quality level. Unknown levels are ignored.</summary>
    static void ApplyQuality(int level)
    {
        if (level >= 0 && level < QUALITY_PRESETS.Length)
            Quality.Now = QUALITY_PRESETS[level];
    }

    /// <summary>Quality for the hero selection. Only one hero is shown there, so the low levels can use a better one.</summary>
    public static Quality GetLobbyQuality() =>
        _graphicQuality is 0 or 1
            ? new()
            {
                ShadowResolution = 1024,
                ShadowDistance = 25,
                ShadowCascades = 0,
                LodBias = 1,
            }
            : new() { ShadowDistance = 25 };

    /// <summary>Restores the player's quality and resolution when the hero enters the world.</summary>
    public static void LoadOptionInfo_EnterGameZone()
    {
        SetValue(GRAPHIC_QUALITY, _graphicQuality);
        UseResolution();
    }

    /// <summary>Applies the player's resolution, or the default if the screen has become too small for it.</summary>
    public static void UseResolution()
    {
        var sizes = ResolutionManager.instance;
        sizes.MakeResolutionList(ResolutionManager.UsualWidth);
        if (_graphicResolution < 0 || _graphicResolution >= sizes.FullscreenResolutions.Count)
            _graphicResolution = sizes.GetDefaultResolutionIndex_PC(ResolutionManager.UsualWidth);
        sizes.SetResolution(_graphicResolution, Runtime.Platform.FullScreen);
    }
}
