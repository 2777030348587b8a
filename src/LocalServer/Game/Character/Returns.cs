namespace Vandor.LocalServer;

public enum Lying
{
    Nowhere,
    InTheField,
    InACopy,
}

public sealed partial class Character
{
    /// <summary>Whether the hero is dead, and in what kind of zone.</summary>
    public Lying Lies { get; set; }

    public float Rage { get; set; }

    /// <summary>When the hero was last saved during a fight with a monster, on the server's clock; 0 if he has ended that fight.</summary>
    public long LeftFightAt { get; set; }

    /// <summary>When the cooldown of each skill and potion ends, in milliseconds since 1970.</summary>
    public Dictionary<int, long> Rests { get; set; } = [];
}

public partial class Player
{
    /// <summary>Whether the player has just signed in and the client doesn't know his hero's state yet.</summary>
    public bool IsBack;

    /// <summary>Whether the hero has moved, used a skill or changed zones since he entered the world or returned from an instance.</summary>
    public bool HasActed;

    /// <summary>Monsters overlook the hero until this time, unless he has acted.</summary>
    public double OverlookedUntil;
}

/// <summary>Server feature: saves and restores a hero's state, so that signing in again brings no advantage. Dead heroes stay dead, and
/// cooldowns go on.</summary>
sealed class Returns : Feature
{
    readonly Flights _flights = null!;
    readonly Matching _matching = null!;
    readonly Skills _skills = null!;
    readonly Strikes _strikes = null!;

    /// <summary>Share of his health with which a hero revives for free.</summary>
    public const float Risen = 0.6f;

    /// <summary>Seconds for which monsters overlook a hero who has entered the world, and for which he must have been away to get that
    /// time after leaving a fight.</summary>
    const int OverlookedFor = 60,
        FightGoesOnFor = 300;

    static long Milliseconds => new DateTimeOffset(GameServer.UtcNow()).ToUnixTimeMilliseconds();

    static Lying LiesIn(Zone? zone) => zone is { Passes: true } ? Lying.InACopy : Lying.InTheField;

    /// <summary>Saves the hero's position and state in his record.</summary>
    public void Remember(Player player)
    {
        // Without a zone the hero hasn't entered yet, and his record is up to date.
        if (player is not { Character: { } character, Zone: { } zone })
            return;
        if (zone.Passes)
            character.InsideAt = player.Position;
        else
            (character.Zone, character.Recent.Channel, character.X, character.Y, character.Z) = (
                zone.Id,
                zone.Channel,
                player.Position.X,
                player.Position.Y,
                player.Position.Z
            );
        (character.Health, character.Mana, character.Rage) = (player.Health, player.Mana, player.Rage);
        character.Lies = player.Dead ? LiesIn(zone) : Lying.Nowhere;
        if (!player.Dead && zone.Monsters.Exists(monster => monster.Fights(player)))
            character.LeftFightAt = Stamp;
        else if (player.HasActed)
            character.LeftFightAt = 0;
        character.Rests.Clear();
        foreach (var (skill, ready) in player.ReadyAt)
            if (ready > Now)
                character.Rests[skill] = Milliseconds + (long)((ready - Now) * 1000);
        if (player is not Person)
            Accounts.Changed(character);
    }

    /// <summary>Restores the hero's state from his record. If he died in an instance that has ended since, he is revived.</summary>
    public void Recall(Player player)
    {
        var character = player.Character!;
        player.Health = character.Health > 0 ? Math.Min(character.Health, player.MaxHealth) : player.MaxHealth;
        player.Mana = character.Mana > 0 ? Math.Min(character.Mana, player.MaxMana) : player.MaxMana;
        player.Rage = character.Rage;
        // Bots always return with full health and without cooldowns.
        if (player is Person)
            return;
        if (character.Lies != Lying.Nowhere)
            player.Health = character.Lies == LiesIn(player.Zone) ? 0 : player.MaxHealth * Risen;
        foreach (var (skill, ready) in character.Rests)
        {
            var longest =
                Tables.SkillActiveTable.TryGetData(skill)?.CooldownTime
                ?? Tables.SkillPassiveAbilityTable.TryGetData(skill)?.CooldownTime
                ?? 0;
            // If the clock was set back meanwhile, the saved time could be far in the future: wait for one cooldown at most.
            player.ReadyAt.TryAdd(skill, Now + Math.Min(longest, (ready - Milliseconds) / 1000.0));
        }
    }

    /// <summary>Lets monsters overlook the hero for a while, until he acts. Any fight that he was in has ended.</summary>
    public void Overlook(Player player) =>
        (player.HasActed, player.OverlookedUntil, player.Character!.LeftFightAt) = (false, Now + OverlookedFor, 0);

    /// <summary>Sends what a client doesn't know after signing in. It assumes that every hero is alive and has no cooldowns.</summary>
    public void GoOnWaiting(Player player)
    {
        if (!player.IsBack)
            return;
        player.IsBack = false;
        // The window of events opens by itself and hides the hero's health. Signing in again must not give him a rest in a fight, though.
        var hasFled = Stamp - player.Character!.LeftFightAt is >= 0 and < FightGoesOnFor;
        player.OverlookedUntil = hasFled || player is Person || player.Zone!.Run is not null ? 0 : Now + OverlookedFor;
        _strikes.TellAttackers(player);
        _matching.AskAgain(player);
        var resting = player.ReadyAt.Keys.Where(skill => _skills.CoolsDown(player, skill)).Select(skill => RestOf(player, skill)).ToList();
        if (resting.Count > 0)
            player.Tell(new PACKET_ACK_SKILL_COOLTIME { skill_cooltime = { resting } });
        // The client claims gifts for first clears when it receives a notice about them, which it may have missed.
        foreach (var id in Tables.ZoneInstanceTable.arrayData.Select(static row => row.FirstClearMissionID).Distinct())
            if (player.Character!.Missions.TryGetValue(id, out var count) && count.Value > count.Phase)
                player.Tell(new PACKET_ACK_MISSION_INFO { mission_info = Missions.InfoOf(id, count) });
        // The client reports the end of a flight only after it has shown the landing, so the flight is counted here.
        _flights.CountFlight(player);
        if (player.Dead)
            player.Tell(new PACKET_ACK_CHAR_DEAD { killer_object_id = 0 });
    }

    public SKILL_COOLTIME RestOf(Player player, int skill) =>
        new() { skill_id = skill, cooltime_milliseconds = (int)((player.ReadyAt[skill] - Now) * 1000) };
}
