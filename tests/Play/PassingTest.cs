/*
 * Checks which state of heroes and monsters outlives a login or a restart. The tests that play
 * start a Game, join it through Companion connections and change the server's state inside Loop.Do
 * or Loop.Ask. They then log in again with another Companion, built from the account's and the
 * character's ids, move the clock, or open a second Game on the same home directory.
 * PACKET_ACK_ENTERED_ZONE has to be heard before the new hero is looked at. The last test plays
 * nothing: it compares the fields of Player with a list of names by reflection.
 */
using System.Reflection;

namespace Vandor.Play.Tests;

/// <summary>Tests of temporary states of heroes and monsters, such as cooldowns and wounds: logging in again or restarting the game must
/// not change them.</summary>
public sealed class PassingTest
{
    const int Potion = 9003;

    [Fact]
    public void ANewLoginKeepsTemporaryStates()
    {
        using var game = new Game();
        using var cara = new Companion(game, "Cara", 1);
        using var bryn = new Companion(game, "Bryn", 2);
        var (before, other) = (game.Hero("Bryn"), game.Hero("Cara"));
        var account = before.Account!;
        game.Server.Loop.Do(() =>
        {
            // Both heroes go to channel 1 of the first zone, so that the same monster can hold
            // wounds from both. The assertion about Zone.Channel below relies on this number, too.
            foreach (var hero in (Player[])[before, other])
                game.Server.Game.Of<Zones>().MoveTo(hero, game.Server.Game.ZoneOf(Characters.FirstZone, 1), hero.Position);
        });
        var foe = game.Server.Loop.Ask(() => before.Zone!.Monsters.First(monster => !monster.Dead && monster.Row.MaxDamage > 0));
        game.Server.Loop.Do(() =>
        {
            // Rage may fall by up to 20 before it is checked, hence the range from 60 to 80. The
            // potion's 8 are counted on the loop's clock, so the login has to be over before they
            // pass.
            var now = game.Server.Loop.Now;
            (before.Rage, before.Recent.FoughtAt, before.ReadyAt[Potion]) = (80, now, now + 8);
            // Traces hold times on the scale of GameServer.Stamp, not of Loop.Now as above. Mixing
            // the two would make the comparison after the login meaningless.
            before.Character!.Traces[77] = GameServer.Stamp + 50;
            before.Character.Opponents.Add(78);
            before.Recent.Attackers[other.Character!.Id] = now;
            for (var i = 0; i < 5; i++)
                account.CouponsTyped.Enqueue(GameServer.Stamp);
            (foe.Hurt[before.Character.Id], foe.Hurt[other.Character.Id], foe.Target) = (50, 1, before);
        });

        // The connection of bryn is still open here, because it isn't disposed before the test
        // ends. The new login therefore meets a hero who is still in the world.
        using var again = new Companion(game, account.Id, bryn.Id);
        again.Hear<PACKET_ACK_ENTERED_ZONE>();
        var after = game.Hero("Bryn");
        // Without a new Player object, the assertions below would just read back what was set on
        // the old one.
        Assert.NotSame(before, after);
        Assert.Equal(1, after.Zone!.Channel);
        Assert.InRange(after.Rage, 60, 80);
        Assert.True(after.ReadyAt[Potion] > game.Server.Loop.Now, "a potion waits on");
        Assert.True(after.Character!.Traces[77] > GameServer.Stamp, "a hunt that was paid goes on");
        Assert.Contains(78, after.Character.Opponents);
        Assert.True(after.Recent.Attackers.ContainsKey(cara.Id), "who struck first stays the one who began");
        // Wounds are stored under the character's id, so the new object finds the 50 that the old
        // one dealt. Cara's 1 shows that the other entry wasn't disturbed.
        Assert.Equal((50f, 1f), (foe.HurtBy(after), foe.HurtBy(other)));
        // Five entries were queued before the login. The guess has to be refused, and the queue
        // must still hold five afterwards.
        Assert.NotEqual(0, again.Ask<PACKET_ACK_USE_COUPON>(new PACKET_REQ_USE_COUPON { coupon_code = "GUESS" }).result);
        Assert.Equal(5, account.CouponsTyped.Count);
    }

    [Fact]
    public void AMonsterRecoversWhenItsOnlyAttackerIsGone()
    {
        using var game = new Game();
        using var cara = new Companion(game, "Cara", 1);
        using var bryn = new Companion(game, "Bryn", 2);
        var hero = game.Hero("Bryn");
        var foe = game.Server.Loop.Ask(() => hero.Zone!.Monsters.First(monster => !monster.Dead && monster.Row.MaxDamage > 0));
        // One point of health and a single entry in Hurt: the hero is the one attacker on record,
        // and the recovery to full health can't be mistaken for a small gain.
        game.Server.Loop.Do(() => (foe.Health, foe.Target, foe.Hurt[hero.Character!.Id]) = (1, null, 50));
        // The hero dies and logs in again.
        game.Server.Loop.Do(() => game.Server.Game.Of<Zones>().Die(hero, foe));
        using var again = new Companion(game, hero.Account!.Id, bryn.Id);
        again.Hear<PACKET_ACK_ENTERED_ZONE>();
        Assert.Equal(foe.MaxHealth, foe.Health);
    }

    /// <summary>Played time isn't rest. The time for which the computer slept during the game is, and counts once, whatever the player does
    /// when it wakes.</summary>
    [Theory]
    [InlineData("plays on")]
    [InlineData("enters again")]
    [InlineData("signs in again")]
    [InlineData("leaves")]
    public void TheComputersSleepCountsOnceAsRest(string what)
    {
        const int night = 8 * 3600;
        using var game = new Game();
        using var bryn = new Companion(game, "Bryn", 2);
        var hero = game.Hero("Bryn");
        var character = hero.Character!;
        // Moves the server's stamp and the loop forward together, 15 times 60 seconds, which makes
        // 900 seconds of play. The night below moves the stamp alone, and that difference is what
        // marks it as sleep.
        void PassMinutes()
        {
            for (var minute = 0; minute < 15; minute++)
            {
                GameServer.Ahead += 60;
                game.Server.Loop.Advance(60);
            }
        }
        PassMinutes();
        // Entering the character again gives the server an occasion to count rest. The 900 seconds
        // just played must not appear in it.
        bryn.Ask<PACKET_ACK_ENTER_CHAR>(new PACKET_REQ_ENTER_CHAR { char_id = bryn.Id });
        Assert.Equal(0, character.Rested);

        GameServer.Ahead += night;
        if (what == "enters again")
            bryn.Ask<PACKET_ACK_ENTER_CHAR>(new PACKET_REQ_ENTER_CHAR { char_id = bryn.Id });
        if (what == "leaves")
            bryn.Ask<PACKET_ACK_LEAVE_CHAR>(new PACKET_REQ_LEAVE_CHAR());
        // The other three cases leave this null, which a using declaration accepts.
        using var again = what == "signs in again" ? new Companion(game, hero.Account!.Id, bryn.Id) : null;
        again?.Hear<PACKET_ACK_ENTERED_ZONE>();
        PassMinutes();
        // The night is 28,800 seconds, and 120 are allowed on top. Counting it twice would give
        // 57,600, and adding the 900 played seconds would give 29,700, so both mistakes fall
        // outside.
        Assert.InRange(character.Rested, night, night + 120);
    }

    [Fact]
    public void ADeadBossStaysDeadAfterARestart()
    {
        var home = Directory.CreateTempSubdirectory("vandor-great").FullName;
        // Doesn't ask whether the monster is dead, because the second game has to find the same
        // one after its fall. First throws if the zone has no such monster.
        Monster Great(Game game, int zone) =>
            game.Server.Loop.Ask(() =>
                game
                    .Server.Game.ZoneOf(zone)
                    .Monsters.First(monster => monster.Row.MonsterGradeType >= 4 && monster.Spawn.SpawnInterval > 30)
            );
        int zone;
        // The block disposes the first game before the second one opens the same home directory.
        using (var game = new Game(home: home))
        {
            using var bryn = new Companion(game, "Bryn", 2);
            zone = game.Server.Game.Tables.ZonePermanentFieldBossTable.arrayData[0].ZoneID;
            var great = Great(game, zone);
            game.Server.Loop.Do(() =>
            {
                great.Health = 0;
                game.Server.Game.Of<Combat>().Fall(game.Hero("Bryn"), great);
            });
        }
        using (var game = new Game(home: home))
            Assert.True(Great(game, zone).Dead, "it had just fallen");
    }

    /// <summary>If you add a field to Player, decide whether it has to survive a disconnect. If so, it belongs to the hero's
    /// record.</summary>
    [Fact]
    public void PlayerHasNoFieldsThatMustSurviveADisconnect()
    {
        string[] own =
        [
            "Session Locale Account Character Server Deleted HeardOf IsBack IsAtList", // The connection, the account, and what the client knows already
            "Sees Hears Mana Rage Stats ReadyAt", // The hero's state in the world: saved when he leaves, and restored when he returns
            "Goal Mode MovedAt Cast PetCast Combo ComboAt Chain ChainAt Gathering GatherSince Leaves Summons Rival Picked LooksFor WantedPage", // His current actions
            "Invitations Seeks KnownParty Advertises AwaitsStanding Unheard HasActed OverlookedUntil", // Ends when he leaves
        ];
        var allowed = own.SelectMany(line => line.Split(' ')).ToHashSet();
        // DeclaredOnly leaves out inherited fields. The backing field of an automatic property is
        // named like "<Rage>k__BackingField"; split at the angle brackets it has three parts, and
        // the middle one is the property's name. An ordinary field stays in one part and keeps its
        // name.
        var fields = typeof(Player)
            .GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
            .Select(field => field.Name.Split('<', '>') is [_, var property, _] ? property : field.Name);
        // Except works in one direction: a new field that isn't listed fails the test, while a
        // listed name without a field does not.
        Assert.Empty(fields.Except(allowed));
    }
}
