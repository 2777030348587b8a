/*
 * Settles what follows when one hero kills another outside a dungeon run, and answers the client's
 * requests about it. Beaten logs the kill on both sides, then either pays out the fallen hero's
 * bounty through EarnBounty or gives the killer a bounty and takes points from him. Point changes
 * go through ChangePoints, which clamps them, may cancel a bounty, renews the grade buff and tells
 * the player and his zone. A bounty above 0 is what puts a hero on the wanted lists, so code that
 * changes one calls TellWanted afterwards. Trace and Curse let players pay to find a wanted hero
 * or to debuff a killer from their log.
 */
namespace Vandor.LocalServer;

public sealed partial class Character
{
    /// <summary>The PK mode, which decides whom the hero attacks. Peace must stay the default: saved heroes in peace mode have no entry for
    /// it.</summary>
    public PK_MODE_TYPE PkMode { get; set; } = PK_MODE_TYPE.PK_MODE_PEACE;

    /// <summary>Alignment points: below 0 for heroes who kill others without being attacked, above 0 for those who hunt them.</summary>
    public float PkPoints { get; set; }

    /// <summary>Bounty on the hero.</summary>
    public int Bounty { get; set; }

    /// <summary>Heroes whom this one has killed, and those who killed him. The newest is the last.</summary>
    public List<PkEntry> PkLog { get; set; } = [];

    /// <summary>Wanted heroes whose position the player has paid to see, by id, and until when on the server's clock.</summary>
    public Dictionary<long, long> Traces { get; set; } = [];
}

/// <summary>
/// One line of a hero's kill log. Name, level and class are copied when the kill happens, so the
/// entry keeps showing the other hero as he was then.
/// </summary>
public sealed class PkEntry
{
    /// <summary>
    /// Names the entry in a curse request, where 0 stands for the newest death instead of an entry.
    /// </summary>
    public long Id { get; set; }
    /// <summary>
    /// Starts as dead or kill. A paid curse turns dead into curse, which also bars a second curse
    /// for the same death.
    /// </summary>
    public PK_LOG_TYPE Type { get; set; }
    /// <summary>
    /// Id of the other hero: the killer in a death entry, the victim in a kill entry.
    /// </summary>
    public long Who { get; set; }
    public string Name { get; set; } = "";
    public int Level { get; set; }
    public int Class { get; set; }
    /// <summary>
    /// Id of the debuff row that was bought for this death, or 0 as long as there was none.
    /// </summary>
    public int Curse { get; set; }
    public long At { get; set; }
}

/// <summary>Server feature: the consequences of killing other heroes. The killer becomes a renegade with a bounty on him, which others can
/// hunt for.</summary>
sealed class Renegades : Feature
{
    readonly Belongings _belongings = null!;
    readonly Buffs _buffs = null!;
    readonly Counts _counts = null!;
    readonly Missions _missions = null!;
    readonly Movement _movement = null!;

    /// <summary>
    /// Changes of PkPoints. One hunt makes up for one murder exactly, unless the limits in
    /// ChangePoints cut either of them short.
    /// </summary>
    const float ForMurder = -50,
        ForHunting = 50;
    /// <summary>
    /// PriceOfMurder is added to the killer's bounty for each murder, so three murders without a
    /// hunt in between make 30. BountyCoin is the id of the item that hunters are paid in.
    /// </summary>
    const int PriceOfMurder = 10,
        WantedOnPage = 5,
        LogKept = 50,
        BountyCoin = 7;
    /// <summary>
    /// Counted in units of Stamp, from the latest accepted trace request.
    /// </summary>
    const int TraceLasts = 60;

    /// <summary>Bounties that a hero has earned today.</summary>
    DailyCount _earned = null!;

    public override void Answers()
    {
        // Bounty income is limited per day by the named setting. The callback writes the count
        // into the client's field for it.
        _earned = _counts.Daily("Bounties", "PK_BountyCoin_DayLimit", static (told, count) => told.daily_lawful_coin = count);
        // The requested page is stored as it came, since TellWanted sends the same page again
        // later. WantedFor clamps it each time, as the list may have shrunk by then.
        Routes.On<PACKET_REQ_ZONE_WANTED_LIST>(
            (player, request) => player.Tell(WantedFor(player, player.WantedPage = request.page_number))
        );
        Routes.On<PACKET_REQ_CHASE_WANTED_COORDINATE>(Trace);
        // The log is stored with the oldest entry first and sent with the newest first.
        // Enumerable.Reverse is called by name because the list's own Reverse would turn the saved
        // log around in place.
        Routes.On<PACKET_REQ_PK_LOG>(
            (player, _) =>
                player.Tell(
                    new PACKET_ACK_PK_LOG
                    {
                        pk_log_info_list =
                        {
                            Enumerable
                                .Reverse(player.Character!.PkLog)
                                .Select(entry => new PK_LOG_INFO
                                {
                                    pk_log_id = entry.Id,
                                    pk_log_type = entry.Type,
                                    char_level = entry.Level,
                                    char_class_id = entry.Class,
                                    char_name = entry.Name,
                                    curse_id = entry.Curse,
                                    create_time = entry.At,
                                }),
                        },
                    }
                )
        );
        Routes.On<PACKET_REQ_PK_CURSE>(Curse);
        // Renegades slowly regain their points while they play.
        Loop.Every(
            60,
            () =>
            {
                // Bots are skipped and keep their negative points. The step is cut to what is
                // missing to 0, so -0.4 rises by 0.4 and not by 1: otherwise waiting alone would
                // turn a renegade into a bounty hunter.
                foreach (var player in Playing.ToArray())
                    if (player is not Person && player.Character!.PkPoints < 0)
                        ChangePoints(player, Math.Min(1, -player.Character.PkPoints));
            }
        );
    }

    // ---- Standing

    public static bool IsRenegade(Character character) => character.PkPoints < 0;

    /// <summary>
    /// Only the sign of the points counts, not the bounty. A hero with 60 points who commits a
    /// murder drops to 10 and still shows as a bounty hunter, though he now has a bounty.
    /// </summary>
    public static CHAOTIC_TYPE ChaoticType(Character character) =>
        character.PkPoints switch
        {
            < 0 => CHAOTIC_TYPE.CHAOTIC_RENEGADE,
            > 0 => CHAOTIC_TYPE.CHAOTIC_BOUNTYHUNTER,
            _ => CHAOTIC_TYPE.CHAOTIC_NORMAL,
        };

    public override void Entering(Player player, PACKET_ACK_ENTER_CHAR told)
    {
        var character = player.Character!;
        // Renews the grade buff from the saved points, as no change of points may come for a long
        // time after entering. The standing itself travels in the enter packet, so TellStanding
        // isn't called.
        KeepGrade(player);
        var specific = told.char_specific_info;
        (specific.pk_mode_type, specific.pk_bounty_coin, specific.pk_chaotic_type) = (
            character.PkMode,
            character.Bounty,
            ChaoticType(character)
        );
    }

    /// <summary>
    /// Sends the hero's grade, bounty and alignment to himself, and the last two to the others in
    /// his zone. It reads the current values, so call it after they have been changed.
    /// </summary>
    void TellStanding(Player player)
    {
        var character = player.Character!;
        player.Tell(new PACKET_ACK_CHAR_GRADE { grade_info = Characters.GradeOf(character) });
        player.Tell(
            new PACKET_ACK_CHAR_SPECIFIC
            {
                specific_info = new() { pk_bounty_coin = character.Bounty, pk_chaotic_type = ChaoticType(character) },
            }
        );
        player.Zone?.Tell(
            new PACKET_NTF_CHAR_PK_SYSTEM
            {
                object_id = player.ObjectId,
                pk_bounty_coin = character.Bounty,
                pk_chaotic_type = ChaoticType(character),
            },
            except: player
        );
    }

    void ChangePoints(Player player, float by)
    {
        var character = player.Character!;
        // The limits come from the settings, so a change may have less effect than its size or
        // none at all.
        character.PkPoints = Math.Clamp(character.PkPoints + by, Setting("PK_TendencyMin"), Setting("PK_TendencyMax"));
        // Nobody could earn the bounty on a player who has made amends: the lawful mode forbids attacking him.
        if (by > 0 && character is { PkPoints: >= 0, Bounty: > 0 } && player is not Person)
        {
            character.Bounty = 0;
            if (player.Zone is { } zone)
                TellWanted(zone);
        }
        // Comes after the clamping and the bounty check, so that both the buff and the packets
        // reflect the final values.
        KeepGrade(player);
        TellStanding(player);
    }

    /// <summary>Keeps the buff of the hero's alignment grade active as long as he has that grade.</summary>
    void KeepGrade(Player player)
    {
        var point = player.Character!.PkPoints;
        // The first row whose range holds the points wins. Both bounds are inclusive and are
        // sorted by Min and Max, because a row may give them in either order. Without a matching
        // row the effect is null.
        var effect = Array
            .Find(
                Tables.PKBuffTable.arrayData,
                row => point >= Math.Min(row.MinTendency, row.MaxTendency) && point <= Math.Max(row.MinTendency, row.MaxTendency)
            )
            ?.BuffStateEffectID;
        // Removes only buffs that belong to some alignment grade, and spares the current one so
        // that it isn't restarted. With a null effect the comparison holds for every buff, so all
        // grade buffs go.
        _buffs.RemoveBuffs(
            player,
            buff => buff.Effect != effect && Array.Exists(Tables.PKBuffTable.arrayData, row => row.BuffStateEffectID == buff.Effect)
        );
        if (effect > 0 && !player.Character.Buffs.Exists(buff => buff.Effect == effect))
            _buffs.AddBuff(player, effect.Value, 0, 1, evenDead: true);
    }

    // ---- After a kill

    public override void Beaten(Player fallen, Player killer, DungeonRun? run, bool struckFirst)
    {
        // Kills inside runs, such as duels and arena matches, leave no log entry, points or
        // bounty.
        if (run is not null)
            return;
        // From here on, "his" is the fallen hero and "mine" is the killer.
        var (his, mine) = (fallen.Character!, killer.Character!);
        NoteFall(his, PK_LOG_TYPE.PK_LOG_DEAD, mine);
        NoteFall(mine, PK_LOG_TYPE.PK_LOG_KILL, his);
        Rankings.CountDeed(mine, RANKING_CATEGORY.RANKING_PK);
        _missions.Achieve(killer, Merit.KillPlayer);
        // A bounty is checked first, so killing a wanted hero is never murder. A renegade without
        // a bounty, for instance one who was hunted down already, brings neither reward nor
        // punishment.
        if (his.Bounty > 0)
            EarnBounty(fallen, killer);
        else if (!IsRenegade(his) && !struckFirst)
        {
            // The bounty must grow before ChangePoints, which sends it along with the new
            // alignment. As the change is negative, ChangePoints doesn't refresh the wanted lists,
            // so that follows separately.
            mine.Bounty += PriceOfMurder;
            ChangePoints(killer, ForMurder);
            TellWanted(killer.Zone!);
        }
    }

    void NoteFall(Character whose, PK_LOG_TYPE type, Character other)
    {
        whose.PkLog.Add(
            new PkEntry
            {
                Id = Accounts.NewId(),
                Type = type,
                Who = other.Id,
                Name = other.Name,
                Level = other.Level,
                Class = other.Class,
                At = Stamp,
            }
        );
        // One entry is added per call, so dropping one is enough: the 51st pushes out the oldest.
        if (whose.PkLog.Count > LogKept)
            whose.PkLog.RemoveAt(0);
    }

    /// <summary>
    /// Pays the hunter and clears the whole bounty, even if his daily limit lets him have only part
    /// of it. The fallen hero's points stay as they are, so he remains a renegade.
    /// </summary>
    void EarnBounty(Player fallen, Player hunter)
    {
        var (character, price) = (hunter.Character!, fallen.Character!.Bounty);
        // With 15 left for today and a bounty of 20, the hunter earns 15, and the other 5 are
        // lost.
        var earned = Math.Min(_earned.LeftFor(character), price);
        _earned.Add(hunter, earned);
        Rankings.CountDeed(character, RANKING_CATEGORY.RANKING_BOUNTY_REWARD, earned);
        fallen.Character.Bounty = 0;
        TellStanding(fallen);
        if (earned > 0)
            _belongings.Give(hunter, (BountyCoin, earned));
        // The points are granted even when the daily limit left no coins. They may lift the hunter
        // himself to 0 or more, which cancels his own bounty.
        ChangePoints(hunter, ForHunting);
        var zone = hunter.Zone!;
        hunter.Tell(
            new PACKET_ACK_BOUNTY_HUNT
            {
                target_basic_info = Characters.BasicsOf(fallen.Character),
                instance_id = zone.Channel,
                bounty_coin = earned,
            }
        );
        zone.Tell(
            new PACKET_NTF_BOUNTY_HUNT
            {
                char_name = character.Name,
                target_char_name = fallen.Character.Name,
                bounty_coin = earned,
            },
            except: hunter
        );
        // Runs last, when the fallen hero's bounty is 0 and he therefore drops off the lists.
        TellWanted(zone);
    }

    // ---- Wanted heroes

    List<Player> WantedIn(int zone) =>
        [
            .. Playing
                .Where(player => player.Character!.Bounty > 0 && player.Zone is { Passes: false } here && here.Id == zone)
                .OrderByDescending(player => player.Character!.Bounty)
                .ThenBy(player => player.Character!.Id),
        ];

    /// <summary>
    /// Builds one page for this player, who never sees himself on it. Tracked heroes are added on
    /// top, so a page can hold more than five, while the total counts only the wanted heroes of his
    /// zone.
    /// </summary>
    PACKET_ACK_ZONE_WANTED_LIST WantedFor(Player player, int page)
    {
        // Wanted heroes in the player's own channel come first.
        var wanted = player.Zone is { Passes: false } zone ? WantedIn(zone.Id).OrderByDescending(one => one.Zone == zone).ToList() : [];
        // Must happen before the pages are counted, or the total and the last page would include
        // the player himself.
        wanted.Remove(player);
        // Pages start at 0. For 11 heroes the last one is (11 - 1) / 5 = 2, and an empty list
        // gives page 0.
        page = Math.Clamp(page, 0, Math.Max(0, (wanted.Count - 1) / WantedOnPage));
        var shown = wanted.Skip(page * WantedOnPage).Take(WantedOnPage).ToList();
        // Heroes whom the player is tracking are always in the list, wherever they are: the client ends the tracking of one who is missing.
        var hunted = player
            .Character!.Traces.Where(static trace => trace.Value > Stamp)
            .Select(trace => Online(trace.Key))
            .OfType<Player>();
        return new()
        {
            total_player_count = wanted.Count,
            current_page_number = page,
            char_wanted_info_list =
            {
                shown
                    .Concat(hunted.Where(one => one.Character!.Bounty > 0 && one.Zone is { Passes: false } && !shown.Contains(one)))
                    .Select(one => new CHAR_WANTED_INFO
                    {
                        char_basic_info = Characters.BasicsOf(one.Character!),
                        pk_bounty_coin = one.Character!.Bounty,
                        zone_id = one.Zone!.Id,
                        instance_id = one.Zone.Channel,
                    }),
            },
        };
    }

    /// <summary>Sends the list of wanted heroes to all players in the zone, in every channel.</summary>
    public void TellWanted(Zone zone)
    {
        // Compares zone ids, not zone objects, because each channel is a zone object of its own
        // with the same id. Each player gets a list built for him, at the page he last asked for.
        foreach (var player in Playing)
            if (player is not Person && player.Sees && player.Zone?.Id == zone.Id)
                player.Tell(WantedFor(player, player.WantedPage));
    }

    /// <summary>Warns a zone's players that a wanted hero has entered.</summary>
    public void Warn(Player wanted)
    {
        // Heroes without a bounty pass silently, so this can be called for anyone who enters.
        if (wanted.Character!.Bounty == 0 || wanted.Zone is not { Passes: false } zone)
            return;
        zone.Tell(
            new PACKET_NTF_ENTER_WANTED
            {
                char_name = wanted.Character.Name,
                zone_id = zone.Id,
                zone_instance_id = zone.Channel,
                bounty_coin = wanted.Character.Bounty,
            },
            except: wanted
        );
        TellWanted(zone);
    }

    /// <summary>
    /// Starts or prolongs the tracking of a wanted hero. Starting costs gold and needs a target in
    /// a zone. Going on is free, but only while the last trace still runs: one started at 1000
    /// lasts to 1060, a request at 1050 moves that to 1110, and one that comes at 1110 is refused.
    /// </summary>
    void Trace(Player player, PACKET_REQ_CHASE_WANTED_COORDINATE request)
    {
        var answer = new PACKET_ACK_CHASE_WANTED_COORDINATE();
        var (id, goesOn) = (request.char_id, request.is_continue);
        // A hero who was never traced gives 0, which counts as expired.
        var led = player.Character!.Traces.GetValueOrDefault(id) > Stamp;
        var hunted = Online(id) is { Character.Bounty: > 0 } one && one != player ? one : null;
        // Checked before the payment, so that a request for a missing target costs nothing.
        if (hunted is null || goesOn && !led || !goesOn && hunted.Zone is null or { Passes: true })
            answer.result = Errors.Nobody;
        else if (!goesOn && !_belongings.Pay(player, 1, (long)Setting("PK_BountyChaseGold")))
            answer.result = Errors.TooPoor;
        else
        {
            player.Character.Traces[id] = Stamp + TraceLasts;
            // The target may be between zones while tracking goes on. The trace is still prolonged
            // then, but the answer carries no position.
            if (hunted.Zone is { Passes: false } zone)
                (answer.char_id, answer.zone_id, answer.zone_instance_id, answer.coordinate_info, answer.is_continue) = (
                    id,
                    zone.Id,
                    zone.Channel,
                    _movement.PlaceOf(hunted).ToRecord(),
                    goesOn
                );
        }
        player.Tell(answer);
    }

    // ---- Curses on a killer

    void Curse(Player player, PACKET_REQ_PK_CURSE request)
    {
        var log = player.Character!.PkLog;
        // Id 0 means the newest death. Cursed deaths are included in that search so that it stops
        // at the last one: if that is cursed already, the request fails below instead of reaching
        // back to an older death.
        var death =
            request.pk_log_id == 0
                ? log.FindLast(entry => entry.Type is PK_LOG_TYPE.PK_LOG_DEAD or PK_LOG_TYPE.PK_LOG_CURSE)
                : log.Find(entry => entry.Id == request.pk_log_id);
        // The name must match the one in the log entry. The killer is looked up as a character and
        // not as a player, so he needn't be online.
        var killer = death is { Type: PK_LOG_TYPE.PK_LOG_DEAD } && death.Name == request.char_name ? CharacterOf(death.Who) : null;
        var row = Tables.PKDebuffTable.TryGetData(request.pk_debuff_ID);
        // The payment is the last condition, so nothing is taken if the killer or the debuff is
        // unknown.
        var result =
            killer is null ? Errors.Nobody
            : row is null ? Errors.NoItem
            : _belongings.Pay(player, row.CurrencyType, row.DebuffPrice) ? 0
            : Errors.TooPoor;
        if (result == 0)
        {
            (death!.Type, death.Curse) = (PK_LOG_TYPE.PK_LOG_CURSE, row!.PKdebuffID);
            _buffs.AddBuff(killer!, row.PKdebuffID);
        }
        var answer = new PACKET_ACK_PK_CURSE { result = result };
        // Name and debuff are filled in only after a success; a refusal carries just the error.
        if (result == 0)
            (answer.char_name, answer.pk_debuff_id) = (request.char_name, row!.PKdebuffID);
        player.Tell(answer);
    }
}

public partial class Player
{
    /// <summary>Page of the list of wanted heroes that the player looks at.</summary>
    public int WantedPage;
}
