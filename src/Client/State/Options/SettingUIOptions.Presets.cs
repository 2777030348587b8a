#nullable enable
namespace Vandor.Client;

// Which options go along with a level of quality.
public static partial class SettingUIOptions
{
    /// <summary>The widest resolution that suits it; the last ones add smooth edges, and what bends light.</summary>
    public readonly record struct GraphicPreset(int Effects, int Width, bool IsSmooth, bool IsRich);

    public static readonly GraphicPreset[] GRAPHIC_PRESETS =
    [
        new(1, 960, false, false),
        new(1, 1350, false, false),
        new(2, 1920, false, true),
        new(3, int.MaxValue, true, true),
    ];

    /// <summary>Sets them all at once, where no window shows them.</summary>
    public static void SetGraphicPreset(int level)
    {
        var preset = GRAPHIC_PRESETS[level];
        _isGraphicHDR = HasHDR(level);
        ResolutionManager.instance.MakeResolutionList(ResolutionManager.UsualWidth);
        (_graphicQuality, _showViewEffect) = (level, preset.Effects);
        _graphicResolution = ResolutionManager.instance.GetDefaultResolutionIndex(preset.Width);
        (_isBloom, _isAntialiasing) = (true, preset.IsSmooth);
        SetRichness(preset);
        SetValue(GRAPHIC_QUALITY, level);
    }

    /// <summary>Only the lowest level does without; what it took away comes back with the next one.</summary>
    public static bool HasHDR(int level) => level > 0 && (_isGraphicHDR || _graphicQuality == 0);

    /// <summary>The title begins with all that the chosen level can show.</summary>
    public static void ResetHDR()
    {
        _isGraphicHDR = _graphicQuality > 0;
        SetRichness(GRAPHIC_PRESETS[Math.Clamp(_graphicQuality, 0, GRAPHIC_PRESETS.Length - 1)]);
    }

    public static void SetRichness(GraphicPreset preset) =>
        (_isColorGrading, _isDistortion) = (preset.IsRich && _isGraphicHDR, preset.IsRich);
}
