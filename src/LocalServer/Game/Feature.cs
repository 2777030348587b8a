using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>
/// A part of the game's rules, with its own state and helpers. What several need of the server stands here; the other features that one uses
/// it names in fields, which <see cref="GameServer"/> fills before anything begins. The methods to override say all that a feature has to do
/// with a player's way through the game.
/// </summary>
abstract class Feature
{
    protected GameServer Server { get; private set; } = null!;

    internal void Join(GameServer server) => Server = server;

    /// <summary>Which requests it answers, and what it does by itself from time to time.</summary>
    public virtual void Answers() { }

    /// <summary>What somebody hears of it who comes into the game.</summary>
    public virtual void Entering(Player player, PACKET_ACK_ENTER_CHAR snapshot) { }

    /// <summary>
    /// A day has ended for a hero, who may be away: zeroes what is counted of him, and adds to <paramref name="unclaimed"/> what he has earned by
    /// it and not taken, which he gets by letter.
    /// </summary>
    public virtual void TurnDay(Character hero, Turn turn, List<Thing> unclaimed) { }

    /// <summary>The same for a guild, which is also told of it here.</summary>
    public virtual void TurnDay(GUILD_INFO guild, Turn turn) { }

    /// <summary>All has been zeroed, and somebody who plays is told of the new day.</summary>
    public virtual void DayTurned(Player player) { }

    /// <summary>
    /// The clock has gone back: it was wrong, or is now. Whatever has begun meanwhile would hold for as long, so each beginning and each wait goes
    /// through <see cref="Calendar.NoLater(long, long)"/>. What was bought for a time keeps its end.
    /// </summary>
    public virtual void ClockSetBack(Character hero) { }

    /// <summary>The same for what belongs to no single hero.</summary>
    public virtual void ClockSetBack() { }

    /// <summary>What becomes of it when somebody leaves the game. He still stands in his zone.</summary>
    public virtual void Leaving(Player player) { }

    /// <summary>A hero is about to be deleted: what others hold of him goes with him.</summary>
    public virtual void Deleting(Character hero) { }

    // ---- Deeds. Features hear each in the order of their names; what must come earlier or later has a moment of its own.

    /// <summary>Somebody's blow has come down, and maybe missed. <paramref name="lost"/> is what there was left to lose of the damage.</summary>
    public virtual void Struck(Player player, Creature struck, int damage, float lost) { }

    /// <summary>A foe has lost blood and still stands.</summary>
    public virtual void Weakened(Monster monster) { }

    /// <summary>A foe has fallen, and nobody knows yet.</summary>
    public virtual void Falling(Player killer, Monster monster) { }

    /// <summary>Everybody has seen it fall. The victor is who has hurt it most, and players go before the server's people.</summary>
    public virtual void Fallen(Player victor, Monster monster) { }

    /// <summary>Somebody had a part in its fall, and has got his reward.</summary>
    public virtual void Slain(Player player, Monster monster, long experience, int gold) { }

    /// <summary>All have got theirs: what its fall brings to an end, ends now.</summary>
    public virtual void FallRewarded(Monster monster) { }

    /// <summary>A hero has fallen by another's hand, in a run or outside of any. <paramref name="struckFirst"/>: he had begun it.</summary>
    public virtual void Beaten(Player fallen, Player killer, DungeonRun? run, bool struckFirst) { }

    /// <summary>What it adds to a hero's stats.</summary>
    public virtual void Strengthen(Character character, Strength sum) { }

    // ---- What all need

    protected LocalGame Home => Server.Home;
    protected ServerLoop Loop => Server.Home.Loop;
    protected AccountStore Accounts => Server.Home.Accounts;
    protected LocalGameOptions Options => Server.Home.Options;
    protected Routes<Player> Routes => Server.Routes;
    protected GameTables Tables => Server.Tables;
    protected Prices Prices => Server.Prices;
    protected Random Random => Server.Random;

    /// <summary>Seconds since the servers began.</summary>
    protected double Now => Server.Now;

    /// <summary>See <see cref="GameServer.Stamp"/>.</summary>
    protected static long Stamp => GameServer.Stamp;

    /// <summary>What the game's designers have set, or 0.</summary>
    protected float Setting(string name) => Tables.Setting(name);

    protected bool Chance(double chance) => Random.NextDouble() < chance;

    protected int KindOf(int itemId) => Tables.ItemTable.TryGetData(itemId)?.ItemType ?? 0;

    protected int KindOf(HeldItem item) => KindOf(item.Item);

    protected long NewObject() => Server.NewObject();

    protected Zone ZoneOf(int id, long channel = 0) => Server.ZoneOf(id, channel);

    /// <summary>See <see cref="GameServer.Playing"/>.</summary>
    protected Dictionary<long, Player>.ValueCollection Playing => Server.Playing;

    protected Player? Online(long charId) => Server.Online(charId);

    protected Player? Online(string name) => Server.Online(name);

    /// <summary>See <see cref="GameServer.CharacterOf"/>.</summary>
    protected Character? CharacterOf(long charId) => Server.CharacterOf(charId);
}
