using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Base class of all server features. A feature is one part of the game's rules with its own state and helpers. Fields whose type
/// is another feature are filled by <see cref="GameServer"/> before anything starts. The virtual methods are the events that a feature can
/// react to.</summary>
abstract class Feature
{
    protected GameServer Server { get; private set; } = null!;

    internal void Join(GameServer server) => Server = server;

    /// <summary>Registers the feature's request handlers and timers.</summary>
    public virtual void Answers() { }

    /// <summary>A player enters the world: adds the feature's data to the answer, or sends packets of its own.</summary>
    public virtual void Entering(Player player, PACKET_ACK_ENTER_CHAR snapshot) { }

    /// <summary>The day changes for a hero, who may be offline: resets the feature's daily counts and adds rewards that the hero earned but
    /// didn't claim to <paramref name="unclaimed"/>, which is sent to him by mail.</summary>
    public virtual void TurnDay(Character hero, Turn turn, List<Thing> unclaimed) { }

    /// <summary>The day changes for a guild. Notices to its members are sent here, too.</summary>
    public virtual void TurnDay(GUILD_INFO guild, Turn turn) { }

    /// <summary>The day has changed and all counts are reset: sends the new values to an online player.</summary>
    public virtual void DayTurned(Player player) { }

    /// <summary>The clock was set back: it was wrong before, or is wrong now. Saved start and wait times would then last too long, so each
    /// goes through <see cref="Calendar.NoLater(long, long)"/>. Things bought for a time keep their end.</summary>
    public virtual void ClockSetBack(Character hero) { }

    /// <summary>The clock was set back: limits the saved times that belong to no single hero.</summary>
    public virtual void ClockSetBack() { }

    /// <summary>A player leaves the game. His hero is still in the zone.</summary>
    public virtual void Leaving(Player player) { }

    /// <summary>A hero is about to be deleted: removes references to him from other records.</summary>
    public virtual void Deleting(Character hero) { }

    // ---- Events. Features get each event in the order of their names; code that must run earlier or later uses an event of its own.

    /// <summary>A player's attack has landed or missed. <paramref name="lost"/> is the part of the damage that the target had health left
    /// for.</summary>
    public virtual void Struck(Player player, Creature struck, int damage, float lost) { }

    /// <summary>A monster has lost health and is still alive.</summary>
    public virtual void Weakened(Monster monster) { }

    /// <summary>A monster has died, and its death hasn't been sent to anybody yet.</summary>
    public virtual void Falling(Player killer, Monster monster) { }

    /// <summary>A monster's death has been sent to all players nearby. The victor did the most damage; players come before bots.</summary>
    public virtual void Fallen(Player victor, Monster monster) { }

    /// <summary>A player who helped to kill a monster has got his reward.</summary>
    public virtual void Slain(Player player, Monster monster, long experience, int gold) { }

    /// <summary>All rewards for a dead monster have been given. Only now may a feature end what the death decides, such as a dungeon run or
    /// a guild war.</summary>
    public virtual void FallRewarded(Monster monster) { }

    /// <summary>A hero was killed by another hero, inside or outside of a dungeon run. <paramref name="struckFirst"/>: the fallen hero had
    /// attacked first.</summary>
    public virtual void Beaten(Player fallen, Player killer, DungeonRun? run, bool struckFirst) { }

    /// <summary>Adds the feature's bonuses to a hero's stats.</summary>
    public virtual void Strengthen(Character character, Strength sum) { }

    // ---- Helpers for all features

    protected LocalGame Home => Server.Home;
    protected ServerLoop Loop => Server.Home.Loop;
    protected AccountStore Accounts => Server.Home.Accounts;
    protected LocalGameOptions Options => Server.Home.Options;
    protected Routes<Player> Routes => Server.Routes;
    protected GameTables Tables => Server.Tables;
    protected Prices Prices => Server.Prices;
    protected Random Random => Server.Random;

    /// <summary>Seconds since the server started.</summary>
    protected double Now => Server.Now;

    /// <summary>See <see cref="GameServer.Stamp"/>.</summary>
    protected static long Stamp => GameServer.Stamp;

    /// <summary>A number from the table of design settings, or 0.</summary>
    protected float Setting(string name) => Tables.Setting(name);

    protected bool Chance(double chance) => Random.NextDouble() < chance;

    protected int KindOf(int itemId) => Tables.ItemTable.TryGetData(itemId)?.ItemType ?? 0;

    protected int KindOf(HeldItem item) => KindOf(item.Item);

    protected long NewObject() => Server.NewObject();

    protected Zone ZoneOf(int id, long channel = 0) => Server.ZoneOf(id, channel);

    /// <summary>See <see cref="GameServer.Playing"/>.</summary>
    protected Dictionary<long, Player>.ValueCollection Playing => Server.Playing;

    protected Player? Online(long charId) => Server.Online(charId);

    protected Player? Online(string? name) => Server.Online(name);

    /// <summary>See <see cref="GameServer.CharacterOf"/>.</summary>
    protected Character? CharacterOf(long charId) => Server.CharacterOf(charId);
}
