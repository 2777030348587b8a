namespace Vandor.LocalServer;

/// <summary>What the whole world hears of: great foes that come and fall, and rare finds. Others send theirs by TellWorld.</summary>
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

    // ---- Great luck with a box

    /// <summary>Somebody turns his cards first, and doesn't read in the chat what lies under them.</summary>
    const double CardsTurn = 4;

    /// <summary>What comes more often with a full gauge, where the table says that all shall hear of it.</summary>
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

    /// <summary>Somebody's gauge is full, so that the best has become likelier.</summary>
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
