/*
 * Gives the layer numbers and tag names of scene objects, with masks for testing several layers at
 * once. A layer is a bit position and its mask has that bit set: Mob is 10 and Mask_Mob is 1024,
 * so one can't stand in for the other.
 */
namespace Vandor.Client;

/// <summary>Layers of scene objects.</summary>
public static class GLayers
{
    public const int UI = 5,
        Terrain = 8,
        Player = 9,
        Mob = 10,
        NPC = 11,
        Effect = 12,
        HideObejct = 25,
        NoCull = 29,
        Trunk = 30,
        BlockingVolume = 31;
    /// <summary>
    /// BlockingVolume is bit 31, the sign bit of an int, which makes its mask and Mask_Solid
    /// negative. Test a result with != 0, not with &gt; 0.
    /// </summary>
    public const int Mask_UI = 1 << UI,
        Mask_Terrain = 1 << Terrain,
        Mask_Player = 1 << Player,
        Mask_Mob = 1 << Mob,
        Mask_NPC = 1 << NPC,
        Mask_Effect = 1 << Effect,
        Mask_NoCull = 1 << NoCull,
        Mask_BlockingVolume = 1 << BlockingVolume,
        // This mask includes tree trunks, which are solid but don't block the camera.
        Mask_Solid = Mask_BlockingVolume | 1 << Trunk;
}

/// <summary>Tags of scene objects.</summary>
public static class GTags
{
    public const string Player = "Player",
        MainCamera = "MainCamera",
        MainCameraParent = "MainCameraParent",
        PostEffectCamera = "PostEffectCamera",
        Weapon = "Weapon",
        NPC = "NPC",
        Mob = "Mob",
        Boss = "Boss",
        Enemy = "Enemy",
        Prop = "Prop",
        Harvestable = "harvestable",
        DistanceMid = "DistanceMid",
        DistanceFar = "DistanceFar",
        DistanceFar2 = "DistanceFar2",
        NoCull = "NoCull",
        Wyvern = "Wyvern";
}
