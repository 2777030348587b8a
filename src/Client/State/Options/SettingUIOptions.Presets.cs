#nullable enable
namespace Vandor.Client;

// Options that belong to each graphics quality level.
public static partial class SettingUIOptions
{
    /// <summary>Preset for a quality level: whose effects are shown, maximum width of the resolution, antialiasing (IsSmooth), and
    /// distortion with colour grading (IsRich).</summary>
    public readonly record struct GraphicPreset(int Effects, int Width, bool IsSmooth, bool IsRich);

    public static readonly GraphicPreset[] GRAPHIC_PRESETS =
    [
        new(1, 960, false, false),
        new(1, 1350, false, false),
        new(2, 1920, false, true),
        new(3, int.MaxValue, true, true),
    ];

    /// <summary>Applies a preset while the settings window is closed.</summary>
    public static void SetGraphicPreset(int level)
    {
        var preset = GRAPHIC_PRESETS[level];
        _isGraphicHDR = ChooseHDR(level);
        ResolutionManager.instance.MakeResolutionList(ResolutionManager.UsualWidth);
        (_graphicQuality, _showViewEffect) = (level, preset.Effects);
        _graphicResolution = ResolutionManager.instance.GetDefaultResolutionIndex(preset.Width);
        (_isBloom, _isAntialiasing) = (true, preset.IsSmooth);
        SetRichness(preset);
        SetValue(GRAPHIC_QUALITY, level);
    }

    /// <summary>Whether HDR is on at this level: the lowest one switches it off, and a higher one restores what the player had before.</summary>
    public static bool ChooseHDR(int level)
    {
        var isOn = _isGraphicHDR || _isHDRPaused;
        _isHDRPaused = isOn && level == 0;
        return isOn && level > 0;
    }

    /// <summary>Called when the player has switched HDR on or off. A higher level then restores nothing.</summary>
    public static void HDRChosen()
    {
        _isHDRPaused = false;
        SetRichness();
    }

    /// <summary>Sets the options that have no row in the settings, from the level and HDR.</summary>
    public static void SetRichness() => SetRichness(GRAPHIC_PRESETS[Math.Clamp(_graphicQuality, 0, GRAPHIC_PRESETS.Length - 1)]);

    public static void SetRichness(GraphicPreset preset) =>
        (_isColorGrading, _isDistortion) = (preset.IsRich && _isGraphicHDR, preset.IsRich);
}
