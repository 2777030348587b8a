/*
 * Builds world notices and sends each to everybody in Playing. TellBoss and TellFind do their own
 * filtering, so callers may pass any monster or item and ordinary ones stay silent.
 */
using Vandor.GameData;

namespace Vandor.LocalServer;

// What the whole world hears of: great foes that come and fall, and rare finds. Others send theirs by TellWorld.
public sealed partial class GameServer
{
    /// <summary>
    /// The lowest quality that is told: 3 stays quiet, 4 and above are news.
    /// </summary>
    const int RareQuality = 4;

    void TellWorld(PACKET_WORLD_NOTIFY news)
    {
        foreach (var player in Playing)
            player.Tell(news);
    }

    /// <summary>
    /// Zone and entity must both match one row, so the same monster elsewhere is no field boss. The
    /// monster must still have its Zone.
    /// </summary>
    bool IsFieldBoss(Monster monster) =>
        Array.Exists(
            Tables.ZonePermanentFieldBossTable.arrayData,
            row => row.ZoneID == monster.Zone!.Id && row.FieldBossID == monster.Row.EntityID
        );

    /// <summary>
    /// Without a victor the news is that the boss appeared, with one that it fell.
    /// </summary>
    void TellBoss(Monster monster, string? victor = null)
    {
        if (!IsFieldBoss(monster))
            return;
        var news = new PACKET_WORLD_NOTIFY
        {
            msg_type = victor is null ? WORLD_NOTIFY_TYPE.WORLD_NOTIFY_FIELD_BOSS_APPEAR : WORLD_NOTIFY_TYPE.WORLD_NOTIFY_FIELD_BOSS_CLEAR,
            entity_id = monster.Row.EntityID,
            channel = monster.Zone!.Channel,
        };
        if (victor is not null)
            news.char_name_1 = victor;
        TellWorld(news);
    }

    void TellFind(Character finder, int itemId)
    {
        // An unknown item matches nothing and is not told.
        if (Tables.ItemTable.TryGetData(itemId) is { ItemQualityType: >= RareQuality })
            TellWorld(
                new PACKET_WORLD_NOTIFY
                {
                    msg_type = WORLD_NOTIFY_TYPE.WORLD_NOTIFY_EQUIPMENT_GET,
                    char_name_1 = finder.Name,
                    entity_id = itemId,
                }
            );
    }
}
