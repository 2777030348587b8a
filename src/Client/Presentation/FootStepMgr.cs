using System.Buffers.Binary;

namespace Vandor.Client;

/// <summary>Manager of my hero's footstep sounds. Each zone has a bitmap of its ground, with one pixel for each meter, whose colour tells
/// the kind of ground.</summary>
public sealed class FootStepMgr : MonoSingleton<FootStepMgr>
{
    const string SFX_WATER_FOOT = "Water_Run",
        SFX_SNOW_FOOT = "Snow_Run";
    const int PaletteAt = 54,
        PixelsAt = PaletteAt + 256 * 4,
        SfxResource = 2;

    static readonly (eFootType Type, int Color)[] Colors =
    [
        (eFootType.Grass, 0x00FF00),
        (eFootType.Wood, 0xE04000),
        (eFootType.Ground, 0xFFFF00),
        (eFootType.Stone, 0xA0A0A4),
        (eFootType.Mud, 0x604040),
        (eFootType.Sand, 0xE0C000),
        (eFootType.Water, 0x0000FF),
        (eFootType.Snow, 0xFFFFFF),
        (eFootType.Metal, 0x404040),
    ];

    readonly eFootType[] mPalette = new eFootType[256];
    byte[] _pixelData = [];
    int _width;

    public void ClearAll()
    {
        Array.Clear(mPalette);
        (_pixelData, _width) = ([], 0);
    }

    /// <summary>Loads the bitmap of a zone. If it is missing or invalid, the zone has no special kinds of ground.</summary>
    public void LoadBmp(string bundleName, string filename)
    {
        ClearAll();
        if (Resources.Load<byte[]>(bundleName, filename) is { } file)
            Load(file);
    }

    public void Load(ReadOnlySpan<byte> file)
    {
        ClearAll();
        if (file.Length < PixelsAt)
            return;
        var (width, height) = (BinaryPrimitives.ReadInt32LittleEndian(file[18..]), BinaryPrimitives.ReadInt32LittleEndian(file[22..]));
        if (width <= 0 || height <= 0 || BinaryPrimitives.ReadInt16LittleEndian(file[28..]) != 8)
            return;
        _width = width;
        _pixelData = file[PixelsAt..(int)Math.Min(file.Length, PixelsAt + (long)width * height)].ToArray();
        // If the palette has the same colour twice, the later entry counts.
        foreach (var (type, color) in Colors)
            for (var i = 255; i >= 0; i--)
                if ((BinaryPrimitives.ReadInt32LittleEndian(file[(PaletteAt + i * 4)..]) & 0xFFFFFF) == color)
                {
                    mPalette[i] = type;
                    break;
                }
    }

    public eFootType GetFootType(Vector3 pos)
    {
        var index = (int)pos.X + (long)_width * (int)pos.Z;
        return index >= 0 && index < _pixelData.Length ? mPalette[_pixelData[index]] : eFootType.None;
    }

    /// <summary>Plays a footstep. Water and snow have one sound for everybody; on other ground the sound depends on the entity.</summary>
    public eFootType FootStepSound(int entityId)
    {
        var me = GetCurrentPlayer();
        if (entityId == 0 || me == null)
            return eFootType.None;
        var type = GetFootType(me.Pos);
        var key = type switch
        {
            eFootType.Water => SFX_WATER_FOOT,
            eFootType.Snow => SFX_SNOW_FOOT,
            _ => GExcelTableMgr
                .EntityEventEffectTable.TryGetDataListById(entityId)
                ?.Find(static row => row.EffectResourceType == SfxResource)
                ?.Resource,
        };
        if (!string.IsNullOrEmpty(key))
            SoundMgr.instance.PlaySoundEffectNearMe(key, me.Pos);
        return type;
    }
}

public enum eFootType
{
    None,
    Grass,
    Wood,
    Ground,
    Stone,
    Mud,
    Sand,
    Water,
    Snow,
    Metal,
}
