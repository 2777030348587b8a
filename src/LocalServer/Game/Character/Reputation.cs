namespace Vandor.LocalServer;

/// <summary>Server feature: the hero's reputation in each zone, and the information that other players see about him.</summary>
sealed class Reputation : Feature
{
    readonly Belongings _belongings = null!;
    readonly Gear _gear = null!;
    readonly Guilds _guilds = null!;
    readonly Parties _parties = null!;
    readonly Stats _stats = null!;

    public const int ReputeOfAnErrand = 10;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_REFERENCE_CHAR>(
            (player, request) =>
            {
                var answer = new PACKET_ACK_REFERENCE_CHAR();
                if (CharacterOf(request.char_id) is { } found)
                    answer.char_info = Exterior(found);
                player.Tell(answer);
            }
        );
    }

    CHAR_EXTERIOR_INFO Exterior(Character character)
    {
        var (online, strength) = (Online(character.Id), _stats.StrengthOf(character));
        var info = new CHAR_EXTERIOR_INFO
        {
            basic_info = Characters.BasicsOf(character),
            online = online is not null,
            party_id = (int)(online is null ? 0 : _parties.PartyOf(online)?.Id ?? 0),
            zone_id = online?.Zone?.Id ?? character.Zone,
        };
        info.equipment_item_list.AddRange(_gear.WornBy(character).Select(_belongings.InfoOf));
        info.costume_item_list.AddRange(
            character.Items.Where(item => item.InUse && KindOf(item) == ItemKind.Costume).Select(_belongings.InfoOf)
        );
        foreach (
            var stat in (ReadOnlySpan<STAT_TYPE>)
                [STAT_TYPE.MinDamage, STAT_TYPE.MaxDamage, STAT_TYPE.Armor, STAT_TYPE.MaxHP, STAT_TYPE.MaxMP, STAT_TYPE.BattlePower]
        )
            info.extra_stat_list.Add(Stats.InfoOf(stat, strength[stat]));
        if (_guilds.GuildOf(character.Id) is { } guild)
            (info.guild_id, info.guild_name) = (guild.guild_basic_info.guild_id, guild.guild_basic_info.guild_name);
        return info;
    }

    /// <summary>Whether a zone has a reputation. Only zones on the map do.</summary>
    public bool IsKept(int zone) => Array.Exists(Tables.RegionZoneTable.arrayData, place => place.ZoneID == zone);

    /// <summary>The highest reputation that any side quest in this zone requires. More of it has no use.</summary>
    public int MostAskedFor(int zone) =>
        Tables
            .QuestSubTable.arrayData.Where(errand => errand.ZoneID == zone)
            .Select(static errand => errand.RequireReputation)
            .DefaultIfEmpty(0)
            .Max();

    /// <summary>The zone whose reputation an action counts for: the one where it was asked for, else the hero's current one. In a dungeon
    /// or hunting ground it is the zone that he came from.</summary>
    public int LandOf(Player player, int askedIn = 0) =>
        IsKept(askedIn) ? askedIn
        : IsKept(player.Zone!.Id) ? player.Zone.Id
        : player.Character!.CameFrom?.Zone ?? (IsKept(player.Character.Zone) ? player.Character.Zone : Characters.FirstZone);

    public void GainReputation(Player player, int zone, int gained)
    {
        var repute = player.Character!.Reputation;
        repute[zone] = repute.GetValueOrDefault(zone) + gained;
        player.Tell(new PACKET_ACK_CHAR_REPUTATION { reputation_info_list = { ReputationOf(player.Character) } });
    }

    static IEnumerable<REPUTATION_INFO> ReputationOf(Character character) =>
        character.Reputation.Select(land => new REPUTATION_INFO { zone_id = land.Key, zone_reputation = land.Value });

    public override void Entering(Player player, PACKET_ACK_ENTER_CHAR snapshot) =>
        snapshot.reputation_list.AddRange(ReputationOf(player.Character!));
}

public sealed partial class Character
{
    /// <summary>Reputation in each zone, by the zone's id.</summary>
    public Dictionary<int, int> Reputation { get; set; } = [];
}
