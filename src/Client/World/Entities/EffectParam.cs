/*
 * Turns an effect text into an object that holds the bundle, asset, bone, offset and flags. Of is
 * the way in: it looks the text up in a shared dictionary and calls Read only on a miss. Read
 * splits the text at the bars, and Number converts the offsets. Callers with the same text share
 * one object, which the private setters keep them from changing.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>Description of an effect as tables and animations write it, for example "bundle|asset|bone=B_RightHand|y=0.5". Each text is
/// parsed only once.</summary>
public sealed class EffectParam
{
    static readonly Dictionary<string, EffectParam> Known = [];

    static void ResetStatics() => Known.Clear();

    public string Bundle { get; private init; }
    public string Asset { get; private init; }
    public string Bone { get; private set; } = "";
    public bool Attaches { get; private set; } = true;
    public bool Distorts { get; private set; }

    /// <summary>Whether the effect is for runners of the pet race, who show it themselves.</summary>
    public bool OfPetRace { get; private set; }
    public Vector3 Offset { get; private set; }

    /// <summary>Returns null and writes to the log if the text names no effect.</summary>
    public static EffectParam Of(string text)
    {
        if (string.IsNullOrEmpty(text))
        {
            GUtilCore.Err_NoObj(EntityAnimHash.ERR_TEXT_NO_MECANIM_PARAM);
            return null;
        }
        // A text that Read rejects is stored as null, so it isn't parsed again, but each request
        // for it still writes to the log.
        if (!Known.TryGetValue(text, out var known))
            Known.Add(text, known = Read(text));
        if (known == null)
            GUtilCore.Err_NoObj(EntityAnimHash.ERR_TEXT_NO_MECANIM_PARAM, text);
        return known;
    }

    static EffectParam Read(string text)
    {
        if (text.Split('|') is not [var bundle, var asset, .. var options])
            return null;
        var read = new EffectParam { Bundle = bundle, Asset = asset };
        // The first matching key decides, so an option sets one property. Options without a match
        // are skipped silently, and a repeated key overwrites the earlier value.
        foreach (var option in options)
            if (option.Contains(EntityAnimHash.KEY_MECANIM_BONE))
                read.Bone = option[EntityAnimHash.KEY_MECANIM_BONE.Length..];
            else if (option.Contains(EntityAnimHash.KEY_MECANIM_NO_ATTACH))
                read.Attaches = false;
            else if (option.Contains(EntityAnimHash.KEY_MECANIM_X))
                read.Offset = read.Offset with { X = Number(option, EntityAnimHash.ERR_TEXT_NO_MECANIM_X, text) };
            else if (option.Contains(EntityAnimHash.KEY_MECANIM_Y))
                read.Offset = read.Offset with { Y = Number(option, EntityAnimHash.ERR_TEXT_NO_MECANIM_Y, text) };
            else if (option.Contains(EntityAnimHash.KEY_MECANIM_Z))
                read.Offset = read.Offset with { Z = Number(option, EntityAnimHash.ERR_TEXT_NO_MECANIM_Z, text) };
            else if (option.Contains(EntityAnimHash.KEY_MECANIM_DISTORTION))
                read.Distorts = true;
            else if (option.Contains(EntityAnimHash.KEY_MECANIM_PETRACE))
                read.OfPetRace = true;
        return read;
    }

    static float Number(string option, string error, string text)
    {
        // Cuts the two characters of the key, so "y=0.5" gives 0.5. The invariant culture keeps
        // the point a decimal point in every locale. For "y=" the parse fails and the offset
        // becomes 0.
        if (float.TryParse(option.AsSpan(2), NumberStyles.Float, CultureInfo.InvariantCulture, out var value))
            return value;
        GUtilCore.Err_FuncDesc(error, option, text);
        return 0;
    }
}
