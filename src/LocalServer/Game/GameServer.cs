using System.Reflection;
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>The game's rules. One thread runs them all; each feature has a file of its own and says there what it answers.</summary>
public sealed partial class GameServer
{
    public const double Step = 0.1;
    const double SaveEvery = 15;

    readonly LocalGame _game;
    readonly Routes<Player> _routes = new();
    readonly Dictionary<(int Id, long Channel), Zone> _zones = [];
    readonly Dictionary<long, Player> _playing = [];
    int _ticks;
    readonly Func<string, byte[]?> _file;
    readonly Random _random;
    long _lastObject = 1000;

    public GameTables Tables { get; }
    public Prices Prices { get; }
    public WireServer Wire { get; }
    public int PlayerCount => Wire.Sessions.Count(session => session.Owner is Player { Character: not null });

    public GameServer(LocalGame game, GameTables tables, byte[] secret, Func<string, byte[]?> file)
    {
        (_game, Tables, _file, _random) = (game, tables, file, new Random(game.Options.Seed));
        Prices = new Prices(tables);
        // A feature's file says in a method of this name what it answers.
        foreach (var method in typeof(GameServer).GetMethods(BindingFlags.NonPublic | BindingFlags.Instance | BindingFlags.DeclaredOnly))
            if (method.Name.StartsWith("Route", StringComparison.Ordinal) && method.GetParameters().Length == 0)
                method.CreateDelegate<Action>(this)();
        foreach (var character in game.Accounts.Characters)
            Restore(character);
        Wire = new WireServer(game.Loop, secret)
        {
            Fuse = game.Fuse,
            Opened = session => session.Owner = new Player(session),
            Received = (session, type, message) =>
            {
                var player = (Player)session.Owner!;
                if (player.Deleted)
                    return;
                if (player.Account is null && type is not (int)MessageType.packet_req_auth_game)
                {
                    session.Close();
                    return;
                }
                // Whoever hasn't entered with a character has nothing to do with the world.
                if (player.Character is null && type >= (int)MessageType.packet_req_sync_object_list)
                    return;
                _routes.Handle(player, session, type, message);
            },
            Closed = session => Leave((Player)session.Owner!),
            Telling = WriteDown,
            Settle = game.Accounts.Commit,
        };
        game.Loop.Every(Step, Tick);
        game.Loop.Every(1, TellParties);
        game.Loop.Every(
            1,
            () =>
            {
                foreach (var zone in _zones.Values)
                    if (zone.IsWatched)
                        CallWanted(zone);
            }
        );
        game.Loop.Every(SaveEvery, SaveAll);
        game.Loop.Post(Settle);
    }

    double Now => _game.Loop.Now;

    /// <summary>Seconds since 1970 on the servers' clock, which is nine hours ahead.</summary>
    public static long Stamp => new DateTimeOffset(UtcNow()).ToUnixTimeSeconds() + 32400 + Ahead;

    /// <summary>The machine's clock, or the one that a test moves.</summary>
    public static Func<DateTime> UtcNow { get; set; } = MachineTime;

#pragma warning disable RS0030 // The one place where it is read.
    internal static DateTime MachineTime() => DateTime.UtcNow;
#pragma warning restore RS0030

    /// <summary>Seconds that the servers' clock goes ahead of the machine's, to see today what tomorrow brings.</summary>
    public static long Ahead { get; set; }

    long NewObject() => ++_lastObject;

    /// <summary>What the game's designers have set, or 0.</summary>
    float Setting(string name) => Tables.Setting(name);

    bool Chance(double chance) => _random.NextDouble() < chance;

    Zone ZoneOf(int id, long channel = 0)
    {
        if (_zones.TryGetValue((id, channel), out var zone))
            return zone;
        _zones.Add(
            (id, channel),
            zone = new Zone(
                id,
                channel,
                _file($"zone_{id}") is { } file ? Placement.Read(file, $"zone_{id}") : new Placement(),
                GroundOf(id)
            )
        );
        Populate(zone);
        return zone;
    }

    void Tick()
    {
        _ticks++;
        foreach (var zone in _zones.Values)
        {
            if (!zone.IsWatched)
                continue;
            foreach (var player in zone.Players.ToArray())
                Tick(zone, player);
            foreach (var monster in zone.Monsters)
                Tick(zone, monster);
        }
    }

    /// <summary>Whatever is wrong with one of them stops nobody else.</summary>
    void Tick(Zone zone, Creature creature)
    {
        try
        {
            if (creature is Monster monster)
                Think(zone, monster);
            else
                Recover((Player)creature);
            if (creature is Person person)
                Live(zone, person);
        }
        catch (Exception error)
        {
            _game.Loop.Report($"[server] {creature.GetType().Name} in zone {zone.Id}", error);
        }
    }

    public void SaveAll()
    {
        var any = false;
        foreach (var session in Wire.Sessions)
            if (session.Owner is Player { Character: not null } player)
            {
                Remember(player);
                any = true;
            }
        if (any)
            _game.Accounts.Save();
    }

    /// <summary>Everybody in the world, the server's own people among them.</summary>
    Dictionary<long, Player>.ValueCollection Playing => _playing.Values;

    Player? Online(long charId) => _playing.GetValueOrDefault(charId);

    Player? Online(string name) => Playing.FirstOrDefault(player => player.Character!.Name == name);

    /// <summary>Whoever looks somebody up may change him, so he is written down anew.</summary>
    Character? CharacterOf(long charId)
    {
        if (_selves.TryGetValue(charId, out var own))
            return own;
        var found = _game.Accounts.Characters.FirstOrDefault(character => character.Id == charId && character.Deleted == 0);
        if (found is not null)
            _game.Accounts.Changed(found);
        return found;
    }

    /// <summary>What somebody is told about himself must outlive this process: he and his account are written down before it leaves.</summary>
    void WriteDown(ServerSession session, MessageType told)
    {
        if (Fleeting.Contains(told) || session.Owner is not Player { Account: { } account } player)
            return;
        _game.Accounts.Changed(account);
        if (player.Character is { } character)
            _game.Accounts.Changed(character);
    }

    /// <summary>Told all the time, and nothing of it lasts: what others do, and how he moves and fights.</summary>
    static readonly HashSet<MessageType> Fleeting =
    [
        .. Enum.GetValues<MessageType>().Where(type => type.ToString().StartsWith("packet_ntf_", StringComparison.Ordinal)),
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
    ];

    void Leave(Player player)
    {
        if (player.Character is not { } character)
            return;
        LeaveParty(player, kicked: false);
        Remember(player);
        if (player.Zone?.Run is { Status: DUNGEON_STATUS.DUNGEON_STATUS_COMPLETE } over && IsRing(over) && over.Of(player) is { } member)
            BringHome(character, member);
        character.LastLogout = Stamp;
        Disappear(player);
        player.Character = null;
        _playing.Remove(character.Id);
        TellPresence(character);
        if (player is not Person)
            _game.Accounts.Save();
    }
}
