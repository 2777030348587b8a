namespace Vandor.LocalServer;

public enum Lying
{
    Nowhere,
    InTheField,
    InACopy,
}

public sealed partial class Character
{
    /// <summary>Where he lies who has fallen and not risen yet.</summary>
    public Lying Lies { get; set; }

    public float Rage { get; set; }

    /// <summary>Until when his skills and potions rest, in milliseconds since 1970.</summary>
    public Dictionary<int, long> Rests { get; set; } = [];
}

public partial class Player
{
    /// <summary>He has signed in, and his game doesn't know yet how he is.</summary>
    public bool IsBack;
}

/// <summary>Signing in again changes nothing: whoever lay dead lies there still, and skills go on resting.</summary>
sealed class Returns : Feature
{
    readonly Flights _flights = null!;
    readonly Matching _matching = null!;
    readonly Skills _skills = null!;
    readonly Strikes _strikes = null!;

    /// <summary>With so much of his strength somebody rises who doesn't pay for it.</summary>
    public const float Risen = 0.6f;

    static long Milliseconds => new DateTimeOffset(GameServer.UtcNow()).ToUnixTimeMilliseconds();

    static Lying LiesIn(Zone? zone) => zone is { Passes: true } ? Lying.InACopy : Lying.InTheField;

    /// <summary>Writes into his record where and how he is.</summary>
    public void Remember(Player player)
    {
        // Whoever has signed in and not entered yet is as he was.
        if (player is not { Character: { } character, Zone: { } zone })
            return;
        if (zone.Passes)
            character.InsideAt = player.Position;
        else
            (character.Zone, character.X, character.Y, character.Z) = (zone.Id, player.Position.X, player.Position.Y, player.Position.Z);
        (character.Health, character.Mana, character.Rage) = (player.Health, player.Mana, player.Rage);
        character.Lies = player.Dead ? LiesIn(zone) : Lying.Nowhere;
        character.Rests.Clear();
        foreach (var (skill, ready) in player.ReadyAt)
            if (ready > Now)
                character.Rests[skill] = Milliseconds + (long)((ready - Now) * 1000);
        if (player is not Person)
            Accounts.Changed(character);
    }

    /// <summary>Puts him back as his record says. Whoever fell in a copy that has ended since comes out of it on his feet.</summary>
    public void Recall(Player player)
    {
        var character = player.Character!;
        player.Health = character.Health > 0 ? Math.Min(character.Health, player.MaxHealth) : player.MaxHealth;
        player.Mana = character.Mana > 0 ? Math.Min(character.Mana, player.MaxMana) : player.MaxMana;
        player.Rage = character.Rage;
        // The server's own people come rested.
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
            // With a clock that was set back since, they would rest for as long.
            player.ReadyAt.TryAdd(skill, Now + Math.Min(longest, (ready - Milliseconds) / 1000.0));
        }
    }

    /// <summary>His game takes everybody who comes in for alive and ready.</summary>
    public void GoOnWaiting(Player player)
    {
        if (!player.IsBack)
            return;
        player.IsBack = false;
        _strikes.TellAttackers(player);
        _matching.AskAgain(player);
        var resting = player.ReadyAt.Keys.Where(skill => _skills.CoolsDown(player, skill)).Select(skill => RestOf(player, skill)).ToList();
        if (resting.Count > 0)
            player.Tell(new PACKET_ACK_SKILL_COOLTIME { skill_cooltime = { resting } });
        // His game takes the gifts of first clears by itself when it hears of one, which it may have missed.
        foreach (var id in Tables.ZoneInstanceTable.arrayData.Select(static row => row.FirstClearMissionID).Distinct())
            if (player.Character!.Missions.TryGetValue(id, out var count) && count.Value > count.Phase)
                player.Tell(new PACKET_ACK_MISSION_INFO { mission_info = Missions.InfoOf(id, count) });
        // Of a flight it tells only when it has shown the landing.
        _flights.CountFlight(player);
        if (player.Dead)
            player.Tell(new PACKET_ACK_CHAR_DEAD { killer_object_id = 0 });
    }

    public SKILL_COOLTIME RestOf(Player player, int skill) =>
        new() { skill_id = skill, cooltime_milliseconds = (int)((player.ReadyAt[skill] - Now) * 1000) };
}
