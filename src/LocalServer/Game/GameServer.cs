using System.Reflection;
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Core of the game server: clock, random numbers, tables, online players and zones. The rules are in the <see cref="Feature"/>
/// classes. Everything runs on one thread.</summary>
public sealed class GameServer
{
    public const double Step = 0.1;
    public const double SaveEvery = 15;

    readonly Feature[] _features;
    readonly Copies _copies = null!;
    readonly Counts _counts = null!;
    readonly Gear _gear = null!;
    readonly Levels _levels = null!;
    readonly Monsters _monsters = null!;
    readonly People _people = null!;
    readonly PeopleDays _peopleDays = null!;
    readonly Returns _returns = null!;
    readonly Zones _zones = null!;
    readonly Friends _friends = null!;

    long _lastObject = 1000;

    internal LocalGame Home { get; }
    internal Routes<Player> Routes { get; } = new();
    internal Random Random { get; }

    /// <summary>Open zones by their id and channel.</summary>
    internal Dictionary<(int Id, long Channel), Zone> Zones { get; } = [];

    /// <summary>Reads a file that the content builder made for the server, by its name.</summary>
    internal Func<string, byte[]?> File { get; }
    internal int Ticks { get; private set; }

    public GameTables Tables { get; }
    public Prices Prices { get; }
    public WireServer Wire { get; }
    public int PlayerCount => Wire.Sessions.Count(session => session.Owner is Player { Character: not null });

    public GameServer(LocalGame game, GameTables tables, byte[] secret, Func<string, byte[]?> file)
    {
        (Home, Tables, File, Random) = (game, tables, file, new Random(game.Options.Seed));
        Prices = new Prices(tables);
        _features = Meet();
        foreach (var feature in _features)
            feature.Answers();
        foreach (var character in game.Accounts.Characters)
            _gear.Restore(character);
        Wire = new WireServer(game.Loop, secret)
        {
            Fuse = game.Fuse,
            Opened = session => session.Owner = new Player(session),
            StandingOf = static session =>
                session.Owner switch
                {
                    Player { Character: not null } => Standing.Playing,
                    Player { Account: not null } => Standing.SignedIn,
                    _ => Standing.Unknown,
                },
            Received = (session, type, message) =>
            {
                var player = (Player)session.Owner!;
                if (player.Deleted)
                    return;
                if (player.Account is null && type is not (int)MessageType.packet_req_auth_game)
                {
                    // A client whose token was refused still shows the reason, and may send a reconnect request meanwhile. That one doesn't
                    // close the session.
                    if (type is not (int)MessageType.packet_req_reconnect)
                        session.Close();
                    return;
                }
                // Requests about the world need a hero who has entered it.
                if (player.Character is null && type >= (int)MessageType.packet_req_sync_object_list)
                    return;
                _counts.Turn();
                Routes.Handle(player, session, type, message);
            },
            Closed = session => Leave((Player)session.Owner!),
            Telling = WriteDown,
            Settle = game.Accounts.Commit,
        };
        game.Loop.Every(Step, Tick);
        game.Loop.Every(SaveEvery, SaveAll);
        game.Loop.Post(_people.Settle);
    }

    /// <summary>Creates all features and fills their fields that refer to other features.</summary>
    Feature[] Meet()
    {
        const BindingFlags own = BindingFlags.NonPublic | BindingFlags.Instance;
        var features = typeof(Feature)
            .Assembly.GetTypes()
            .Where(static type => type.IsSubclassOf(typeof(Feature)))
            .OrderBy(static type => type.Name, StringComparer.Ordinal)
            .Select(static type => (Feature)Activator.CreateInstance(type)!)
            .ToArray();
        var byType = features.ToDictionary(static feature => feature.GetType());
        foreach (var feature in features)
            feature.Join(this);
        foreach (var user in features.Append<object>(this))
        foreach (var field in user.GetType().GetFields(own))
            if (byType.TryGetValue(field.FieldType, out var used))
                field.SetValue(user, used);
        return features;
    }

    internal T Of<T>()
        where T : Feature => _features.OfType<T>().Single();

    internal IReadOnlyList<Feature> All => _features;

    internal double Now => Home.Loop.Now;

    /// <summary>The time on the server's clock, in seconds since 1970. It runs nine hours ahead of UTC.</summary>
    public static long Stamp => new DateTimeOffset(UtcNow()).ToUnixTimeSeconds() + 9 * OneHour + Ahead;

    /// <summary>The machine's clock in UTC; tests replace it.</summary>
    public static Func<DateTime> UtcNow { get; set; } = MachineTime;

#pragma warning disable RS0030 // The one place where it is read.
    internal static DateTime MachineTime() => DateTime.UtcNow;
#pragma warning restore RS0030

    /// <summary>Seconds added to the machine's clock, to try out a later date.</summary>
    public static long Ahead { get; set; }

    internal long NewObject() => ++_lastObject;

    /// <summary>A zone's channel, opened if it isn't yet.</summary>
    internal Zone ZoneOf(int id, long channel = 0)
    {
        if (Zones.TryGetValue((id, channel), out var zone))
            return zone;
        Zones.Add(
            (id, channel),
            zone = new Zone(
                id,
                channel,
                File($"zone_{id}") is { } file ? Placement.Read(file, $"zone_{id}") : new Placement(),
                _copies.GroundOf(id)
            )
        );
        _monsters.Populate(zone);
        return zone;
    }

    void Tick()
    {
        Ticks++;
        foreach (var zone in Zones.Values)
        {
            if (!zone.IsWatched)
                continue;
            foreach (var player in zone.Players.ToArray())
                Tick(zone, player);
            foreach (var monster in zone.Monsters)
                Tick(zone, monster);
        }
    }

    /// <summary>Updates one player or monster. An error in one must not stop the others.</summary>
    internal void Tick(Zone zone, Creature creature)
    {
        try
        {
            if (creature is Monster monster)
                _monsters.Think(zone, monster);
            else
                _levels.Recover((Player)creature);
            if (creature is Person person)
                _peopleDays.Live(zone, person);
        }
        catch (Exception error)
        {
            Home.Loop.Report($"[server] {creature.GetType().Name} in zone {zone.Id}", error);
        }
    }

    public void SaveAll()
    {
        var any = false;
        foreach (var session in Wire.Sessions)
            if (session.Owner is Player { Character: not null } player)
            {
                _returns.Remember(player);
                any = true;
            }
        if (any)
            Home.Accounts.Save();
    }

    /// <summary>All heroes in the world, bots included, by character id.</summary>
    internal Dictionary<long, Player> Entered { get; } = [];

    /// <summary>All players in the world, bots included.</summary>
    internal Dictionary<long, Player>.ValueCollection Playing => Entered.Values;

    internal Player? Online(long charId) => Entered.GetValueOrDefault(charId);

    /// <summary>A hero in the world by his name, or by his former name, which friends' lists may still show after he was renamed.</summary>
    internal Player? Online(string? name)
    {
        if (string.IsNullOrEmpty(name))
            return null;
        // The copy of a hero whom others fight in the arena has his name, but can't answer for him.
        var heroes = Playing.Where(static player => player is not Person { IsCopy: true });
        return heroes.FirstOrDefault(player => player.Character!.Name == name)
            // Meanwhile the name may belong to another hero, who is offline.
            ?? (_people.IsNameTaken(name) ? null : heroes.FirstOrDefault(player => player.Character!.Recent.FormerName == name));
    }

    /// <summary>A hero by his id, online or not. Marks him as changed, since the caller may change him.</summary>
    internal Character? CharacterOf(long charId)
    {
        if (_people.Selves.TryGetValue(charId, out var own))
            return own;
        var found = Home.Accounts.Characters.FirstOrDefault(character => character.Id == charId && character.Deleted == 0);
        if (found is not null)
            Home.Accounts.Changed(found);
        return found;
    }

    /// <summary>Before a packet about a player's own data is sent, his hero and account are marked as changed, so that they are saved
    /// first: a crash must not undo anything that the client was told.</summary>
    void WriteDown(ServerSession session, MessageType told)
    {
        if (Fleeting.Contains(told) || session.Owner is not Player { Account: { } account } player)
            return;
        Home.Accounts.Changed(account);
        if (player.Character is { } character)
            Home.Accounts.Changed(character);
    }

    /// <summary>Frequent packets about movement, fights, other heroes and the world. They tell of nothing that is saved for the
    /// player.</summary>
    static readonly HashSet<MessageType> Fleeting =
    [
        MessageType.packet_world_notify,
        MessageType.packet_ntf_crystal_mine_status,
        MessageType.packet_ntf_field_boss_info,
        MessageType.packet_ntf_player_ranking_updated,
        MessageType.packet_ack_char_stat,
        MessageType.packet_ack_skill_cast,
        MessageType.packet_ack_skill_motion,
        MessageType.packet_ack_skill_fire,
        MessageType.packet_ack_skill_redov,
        MessageType.packet_ack_steal_hp,
        MessageType.packet_ack_visible_object,
        MessageType.packet_ack_invisible_object,
        MessageType.packet_ack_sync_object_list,
        MessageType.packet_ack_move_to_goal_coordinate,
        MessageType.packet_ack_move_stop,
        MessageType.packet_ack_warp_position,
        MessageType.packet_ack_party_member_info,
        MessageType.packet_ntf_add_buff,
        MessageType.packet_ntf_attach_collection_item,
        MessageType.packet_ntf_attach_costume_item,
        MessageType.packet_ntf_attach_equipment_item,
        MessageType.packet_ntf_boss_target,
        MessageType.packet_ntf_call_collection_item,
        MessageType.packet_ntf_cancel_move_instance,
        MessageType.packet_ntf_cast_move_instance,
        MessageType.packet_ntf_char_look,
        MessageType.packet_ntf_char_pk_system,
        MessageType.packet_ntf_chat,
        MessageType.packet_ntf_common_action,
        MessageType.packet_ntf_detach_collection_item,
        MessageType.packet_ntf_detach_costume_item,
        MessageType.packet_ntf_detach_equipment_item,
        MessageType.packet_ntf_execute_move_instance,
        MessageType.packet_ntf_fire_buff,
        MessageType.packet_ntf_jump,
        MessageType.packet_ntf_move_stop,
        MessageType.packet_ntf_move_to_goal_coordinate,
        MessageType.packet_ntf_object_dead,
        MessageType.packet_ntf_object_grade,
        MessageType.packet_ntf_object_guild,
        MessageType.packet_ntf_object_party,
        MessageType.packet_ntf_object_spawn,
        MessageType.packet_ntf_object_stat,
        MessageType.packet_ntf_remove_buff,
        MessageType.packet_ntf_revive,
        MessageType.packet_ntf_skill_cast,
        MessageType.packet_ntf_skill_fire,
        MessageType.packet_ntf_skill_motion,
        MessageType.packet_ntf_steal_hp,
        MessageType.packet_ntf_swap_equipment_item,
        MessageType.packet_ntf_update_buff,
        MessageType.packet_ntf_warp_position,
    ];

    internal void Leave(Player player)
    {
        if (player.Character is not { } character)
            return;
        _returns.Remember(player);
        foreach (var feature in _features)
            feature.Leaving(player);
        character.LastLogout = Stamp;
        _zones.Disappear(player);
        player.Character = null;
        Entered.Remove(character.Id);
        _friends.TellPresence(character);
        if (player is not Person)
            Home.Accounts.Save();
    }
}
