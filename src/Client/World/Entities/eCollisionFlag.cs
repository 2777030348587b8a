namespace Vandor.Client;

/// <summary>Flags for the kinds of entities, so that a search can ask for several at once.</summary>
public static class eCollisionFlag
{
    public const int None = 0,
        PlayerCharacter = 2,
        ChangeFormCharacter = 4,
        Mount = 8,
        Pet = 16,
        NPC = 32,
        Monster = 64,
        Gather = 128,
        SpawnPoint = 256,
        QuestTrigger = 512,
        Portal = 1024,
        Trigger = 2048,
        SafetyVolume = 4096,
        NavBlockingVolume = 8192,
        FieldBox = 16384,
        DynamicVolume = 32768,
        Projectile = 65536,
        DropItem = 131072,
        All = 65535,
        FLAG_PLAYER_AND_MONSTER = PlayerCharacter | Monster;

    public static int GetEntityCollisionFlag(eEntityType type) =>
        type is >= eEntityType.PlayerCharacter and <= eEntityType.DropItem ? 1 << (int)type : None;
}
