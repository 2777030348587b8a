namespace Vandor.LocalServer;

/// <summary>Server feature: announcements to all players, such as bosses that appear or die, and rare finds. Other features send theirs
/// with TellWorld.</summary>
sealed class News : Feature
{
    readonly Shop _shop = null!;

    const int RareQuality = 4;

    public void TellWorld(PACKET_WORLD_NOTIFY news)
    {
        foreach (var player in Playing)
            player.Tell(news);
    }

    bool IsFieldBoss(Monster monster) =>
        Array.Exists(
            Tables.ZonePermanentFieldBossTable.arrayData,
            row => row.ZoneID == monster.Zone!.Id && row.FieldBossID == monster.Row.EntityID
        );

    public override void Fallen(Player victor, Monster monster)
    {
        if (victor is not Person)
            TellBoss(monster, victor.Character!.Name);
    }

    public void TellBoss(Monster monster, string? victor = null)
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

    // ---- Prizes from boxes

    /// <summary>Seconds until a prize is announced. The finder must turn over his cards first, and shouldn't read the result in the
    /// chat.</summary>
    const double CardsTurn = 4;

    /// <summary>Prizes of a box that become more likely with a full bonus gauge, rarest first. Only boxes whose table row asks for
    /// announcements have any.</summary>
    IEnumerable<int> PrizesOf(Character character, int box) =>
        Tables.ItemTreasureBoxTable.TryGetData(box) is { LootNoticeType: > 0 }
            ? _shop
                .InsideFor(character, box)
                .Where(row => row.FeverWeight > row.Weight)
                .OrderBy(row => row.Weight)
                .Select(row => row.RewardItemID)
            : [];

    public void TellJackpots(Character finder, int box, List<Thing> found)
    {
        foreach (var prize in PrizesOf(finder, box).Where(prize => found.Exists(thing => thing.Item == prize)))
            Loop.After(
                CardsTurn,
                () =>
                    TellWorld(
                        new PACKET_WORLD_NOTIFY
                        {
                            msg_type = WORLD_NOTIFY_TYPE.WORLD_NOTIFY_JACKPOT,
                            char_name_1 = finder.Name,
                            entity_id = prize,
                        }
                    )
            );
    }

    /// <summary>Announces that a hero's bonus gauge is full, which makes the best prize more likely.</summary>
    public void TellFullGauge(Character character, int box)
    {
        foreach (var prize in PrizesOf(character, box).Take(1))
            TellWorld(new PACKET_WORLD_NOTIFY { msg_type = WORLD_NOTIFY_TYPE.WORLD_NOTIFY_JACKPOT_UPGRADE, entity_id = prize });
    }

    public void TellFind(Character finder, int itemId)
    {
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
