using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Description of a bots' guild. Its members are listed in people.txt.</summary>
/// <param name="Level">Level of the guild, from which those of its buildings follow.</param>
/// <param name="Asks">Level and battle power that applicants need.</param>
record FolkGuild(string Name, Saying Introduces, GUILD_MARK_INFO Mark, int Level, bool Open, (int Level, int Power) Asks = default);

public sealed partial class GuildBook
{
    /// <summary>The day on which bots last opened a raid for the guild's players.</summary>
    public long CalledToRaidOn { get; set; }

    /// <summary>Bots who have already applied to this guild, in this order. None applies twice.</summary>
    public List<long> HaveAsked { get; set; } = [];
}

/// <summary>Server feature: the bots' own guilds, and what bots do in guilds. They contribute, chat, apply to guilds and accept
/// applications.</summary>
sealed class GuildFolk : Feature
{
    readonly GuildBooks _guildBooks = null!;
    readonly GuildFields _guildFields = null!;
    readonly GuildFinder _guildFinder = null!;
    readonly GuildForts _guildForts = null!;
    readonly GuildOffice _guildOffice = null!;
    readonly GuildRelics _guildRelics = null!;
    readonly GuildWars _guildWars = null!;
    readonly Guilds _guilds = null!;
    readonly People _people = null!;
    readonly PeopleDays _peopleDays = null!;

    const double TendsFolkEvery = 5,
        HoldsCouncilEvery = 420;
    const long ThinksOver = 30,
        TiresOfWaiting = 120;
    const int MostAsk = 3;

    static readonly FolkGuild[] FolkGuilds =
    [
        new("Emberwatch", new("Everybody is welcome at our fire.", "누구든 우리의 불가로 오세요."), Emblem(3, 21, 3), 3, Open: true),
        new("Lakeside", new("Ask, and Liv's tea is on the stove.", "신청하시면 차를 끓여 두겠습니다."), Emblem(5, 23, 4), 2, Open: false),
        new(
            "Thornbound",
            new("We go to war. Are you coming?", "우리는 전쟁에 나갑니다. 함께하시겠습니까?"),
            Emblem(9, 24, 2),
            4,
            Open: false
        ),
        new("Oldoak", new("Our hall is full to the last chair.", "우리 회관은 빈자리가 없습니다."), Emblem(2, 22, 5), 1, Open: false),
        new("Highmark", new("Only for the greatest.", "가장 위대한 영웅만 받습니다."), Emblem(7, 25, 1), 5, Open: true, Asks: (20, 2500)),
    ];

    static readonly Saying[] GuildTalk =
    [
        new("Good hunting today.", "오늘 사냥이 잘되네요."),
        new("Who looks after the newcomers today?", "오늘 새내기는 누가 챙기나요?"),
        new("I have put something into the treasury.", "금고에 조금 보태 두었습니다."),
        new("See you at the hall.", "회관에서 봐요."),
        new("The next war is ours.", "다음 길드전은 우리가 이깁니다."),
        new("I've brought herbs, if anybody brews.", "약초 가져왔어요. 물약 만드실 분?"),
        new("Has anybody seen my whetstone?", "제 숫돌 보신 분 계신가요?"),
        new("The boars are fat this year.", "올해는 멧돼지들이 통통하네요."),
        new("Whoever has time: our goals aren't done yet.", "시간 되시는 분, 길드 임무가 아직 남았어요."),
        new("I'll be at the smith's for a while.", "잠시 대장간에 다녀올게요."),
        new("Has anybody looked at today's goals? I like the one with the herbs.", "오늘 길드 임무 보신 분? 약초 캐는 게 제일 좋아요."),
    ];

    static readonly Saying CallToRaid = new(
        "I'm opening the raid. Who comes along? We'll wait a minute.",
        "레이드 문 엽니다. 같이 가실 분? 1분 기다릴게요."
    );

    static GUILD_MARK_INFO Emblem(int sign, int pattern, int color) =>
        new()
        {
            main_guild_mark_id = sign,
            main_guild_mark_color_id = color,
            pattern_id = pattern,
        };

    public override void Answers()
    {
        Loop.Every(TendsFolkEvery, TendFolk);
        Loop.Every(HoldsCouncilEvery, HoldCouncil);
        _people.Deeds.Add(new(0.5, person => _guilds.GuildOf(person) is not null, Help));
        _people.Deeds.Add(
            new(
                0.3,
                person => _guilds.GuildOf(person) is { } guild && Now >= _peopleDays.LinesFrom && IsShared(guild),
                person => _peopleDays.SayOnce(person, GuildTalk[Random.Next(GuildTalk.Length)], MESSAGE_TYPE.MESSAGE_GUILD)
            )
        );
        _people.Answer<PACKET_ACK_INVITE_GUILD>(
            (person, told) =>
                !told.guild_idSpecified
                    ? null
                    : () =>
                        _people.Do(
                            person,
                            new PACKET_REQ_ACCEPT_INVITE_GUILD { guild_id = told.guild_id, accept = person.Row.Trade != Trade.Grump }
                        )
        );
    }

    /// <summary>A guild's introduction. That of a bots' guild is in the reader's language, as long as nobody has changed it.</summary>
    public static string IntroductionOf(GUILD_INFO guild, Player reader)
    {
        var words = guild.guild_introduce_info?.introduce_message ?? "";
        var plan = Array.Find(FolkGuilds, plan => plan.Name == guild.guild_basic_info.guild_name);
        return plan is not null && (words.StartsWith(plan.Introduces.English, StringComparison.Ordinal) || words == plan.Introduces.Korean)
            ? plan.Introduces.In(reader.Locale)
            : words;
    }

    /// <summary>Whether a player of this guild is online.</summary>
    bool IsShared(GUILD_INFO guild) =>
        guild.guild_member_info_list.Exists(member => Online(member.char_id) is { Character: not null } player and not Person);

    /// <summary>The answer of a bot to a player's message in the guild chat. Only the first online bot of the guild answers.</summary>
    public Action? TalkBack(Person person, Player speaker) =>
        _guilds.GuildOf(person)?.guild_member_info_list.Find(member => Online(member.char_id) is Person)?.char_id != person.Self.Id
        || !speaker.Recent.GetsAnswer(MESSAGE_TYPE.MESSAGE_GUILD, Now, PeopleDays.LinesApart)
            ? null
            : () =>
            {
                var fresh = Array.FindAll(GuildTalk, line => !_peopleDays.WasSaid(line, within: OneHour));
                _peopleDays.Say(person, Random.GetItems(fresh.Length > 0 ? fresh : GuildTalk, 1)[0], MESSAGE_TYPE.MESSAGE_GUILD);
            };

    /// <summary>Lets a bot contribute to his guild.</summary>
    void Help(Person person)
    {
        var guild = _guilds.GuildOf(person)!;
        guild.guild_currency_info.guild_gold += person.Self.Level;
        _guildBooks.Contribute(guild, person.Self.Id, 2 + Random.Next(person.Self.Level));
    }

    /// <summary>A bot who is online and has this right in the guild.</summary>
    Person? Officer(GUILD_INFO guild, Right right) =>
        guild
            .guild_member_info_list.Select(member => Online(member.char_id))
            .OfType<Person>()
            .FirstOrDefault(person => _guildOffice.Holding(person, right, out _) == 0);

    // ---- Founding the bots' guilds

    /// <summary>Founds the bots' guilds if they don't exist. Afterwards they develop like any other guild.</summary>
    public void FoundFolkGuilds()
    {
        foreach (var plan in FolkGuilds)
        {
            var members = _people
                .All.FindAll(person => person.Row.Guild == plan.Name && _guilds.GuildOf(person.Self.Id) is null)
                // The first two become officers, who must be online to answer applicants.
                .OrderByDescending(static person => person.Character is not null)
                .ThenByDescending(static person => person.Row.Level)
                .ToList();
            var known = Accounts.Guilds.Find(guild => guild.guild_basic_info.guild_name == plan.Name);
            // Saved guilds may have terms that no hero can meet.
            if (known is not null && known.guild_join_requirement_info.min_level > Setting("MaxLevel"))
                SetTerms(known, plan);
            if (members.Count == 0 || known is not null)
                continue;
            var guild = _guilds.Found(plan.Name, plan.Mark, plan.Open, members[0].Self);
            guild.guild_basic_info.guild_level = plan.Level;
            (guild.guild_currency_info.guild_gold, guild.guild_currency_info.guild_dark_aether) = (plan.Level * 4000, plan.Level * 600);
            SetTerms(guild, plan);
            guild.guild_introduce_info = new()
            {
                introduce_message = plan.Introduces.English,
                char_id = members[0].Self.Id,
                char_name = members[0].Self.Name,
                last_update_time = Stamp,
            };
            foreach (var row in Tables.GuildBuildingMainTable.arrayData)
                if (GuildForts.BuildingOf(guild, (GUILD_BUILDING_TYPE)row.GuildBuildingID) is null && row.GuildBuildingID <= plan.Level)
                    guild.guild_building_info_list.Add(
                        new()
                        {
                            guild_building_type = (GUILD_BUILDING_TYPE)row.GuildBuildingID,
                            guild_building_level = 1,
                            build_complete_time = 0,
                            repair_complete_time = 0,
                        }
                    );
            for (var i = 1; i < members.Count && !_guilds.IsFull(guild); i++)
            {
                var member = Guilds.NewMember(members[i].Self.Id, i == 1 ? Rank.GUILD_MEMBER_GRADE_ELDER : Rank.GUILD_MEMBER_GRADE_NORMAL);
                (member.total_contribution, member.weekly_contribution) = (members[i].Row.Level * 40, members[i].Row.Level * 3);
                guild.guild_member_info_list.Add(member);
            }
            if (plan.Name == "Lakeside")
                Remember(guild, members);
        }
        foreach (var person in _people.All)
            if (person.Character is not null && _guilds.GuildOf(person) is { } guild)
                Guilds.ShowGuild(person, guild);
        Accounts.Save();
    }

    static void SetTerms(GUILD_INFO guild, FolkGuild plan) =>
        (guild.guild_join_requirement_info.min_level, guild.guild_join_requirement_info.min_power) = (
            Math.Max(1, plan.Asks.Level),
            plan.Asks.Power
        );

    /// <summary>Fills the log of a new bots' guild with one event of each kind, as if it were an old guild.</summary>
    void Remember(GUILD_INFO guild, List<Person> members)
    {
        var events = _guildBooks.BookOf(guild).Events;
        events.Clear();
        foreach (var type in Enum.GetValues<GUILD_LOG_TYPE>())
        {
            if (type is GUILD_LOG_TYPE.GUILD_LOG_NONE)
                continue;
            var about = type switch
            {
                GUILD_LOG_TYPE.GUILD_LOG_CLEARE_MISSION_PERSONAL => 601,
                GUILD_LOG_TYPE.GUILD_LOG_CLEARE_MISSION_COOPERATIVE => 611,
                GUILD_LOG_TYPE.GUILD_LOG_START_SPECIAL_HALIDOM_CRAFT or GUILD_LOG_TYPE.GUILD_LOG_END_SPECIAL_HALIDOM_CRAFT => 11,
                GUILD_LOG_TYPE.GUILD_LOG_CLEARE_GUILD_DUNGEON
                or GUILD_LOG_TYPE.GUILD_LOG_RAID_CREATE
                or GUILD_LOG_TYPE.GUILD_LOG_RAID_COMPLETE => 7001,
                GUILD_LOG_TYPE.GUILD_LOG_BUY_SHOP_ITEM => 9501,
                GUILD_LOG_TYPE.GUILD_LOG_APPOINTMENT_MEMBER => (long)Rank.GUILD_MEMBER_GRADE_NORMAL,
                _ => 1,
            };
            var who = type switch
            {
                GUILD_LOG_TYPE.GUILD_LOG_END_REPAIRBUILDING => guild.guild_basic_info.guild_name,
                GUILD_LOG_TYPE.GUILD_LOG_GAIN_RESOURCE_GUILD_WARFARE
                or GUILD_LOG_TYPE.GUILD_LOG_LOSE_RESOURCE_GUILD_WARFARE
                or GUILD_LOG_TYPE.GUILD_LOG_WARFARE_RESULT_TIE => "Thornbound",
                _ => members[(int)type % members.Count].Self.Name,
            };
            var more = type is GUILD_LOG_TYPE.GUILD_LOG_APPOINTMENT_MEMBER ? (long)Rank.GUILD_MEMBER_GRADE_ELDER : 1;
            _guildBooks.Write(guild, type, who, about, more, members[0].Self.Name);
            events[^1].Time -= (40 - (int)type) * OneHour;
        }
    }

    // ---- Decisions of the bots' guilds

    void TendFolk()
    {
        foreach (var guild in Accounts.Guilds.ToArray())
        {
            if (IsLedByFolk(guild))
            {
                AnswerApplicants(guild);
                if (IsOfFolk(guild))
                    DecideOnWar(guild);
                else
                    GiveBack(guild);
            }
            else if (IsShared(guild) && !_guilds.IsFull(guild))
                AskToComeIn(guild);
        }
    }

    void AnswerApplicants(GUILD_INFO guild)
    {
        if (
            guild.guild_join_request_player_info_list.Find(asked => Stamp - asked.request_time >= ThinksOver) is { } applicant
            && Officer(guild, Right.GUILD_MEMBER_GRADE_AUTHORIZE_ASK_JOIN_REQUEST) is { } officer
        )
            _people.Do(
                officer,
                new PACKET_REQ_MANAGE_JOIN_REQUEST_GUILD { char_id = applicant.char_basic_info.char_id, accept = !_guilds.IsFull(guild) }
            );
    }

    /// <summary>A bot who became master of a players' guild, because its master left or stayed away, hands the guild over to a player as
    /// soon as he is online. The players of the highest rank come first, as the former master is among them.</summary>
    void GiveBack(GUILD_INFO guild)
    {
        var players = guild.guild_member_info_list.FindAll(member =>
            !_people.Selves.ContainsKey(member.char_id) && !_guildBooks.StaysAway(member)
        );
        if (
            players.Find(member =>
                member.grade_type == players.Min(static player => player.grade_type) && Online(member.char_id) is { Sees: true }
            )
                is { } hero
            && Officer(guild, Right.GUILD_MEMBER_GRADE_AUTHORIZE_DELEGATE_MASTER) is { } master
        )
            _people.Do(
                master,
                new PACKET_REQ_CHANGE_GUILD_MEMBER_GRADE { char_id = hero.char_id, grade_type = Rank.GUILD_MEMBER_GRADE_MASTER }
            );
    }

    /// <summary>Applies to every guild war, so that players' guilds always find an enemy.</summary>
    void DecideOnWar(GUILD_INFO guild)
    {
        if (
            _guildWars.War.Stage == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_APPLICATION
            && guild.guild_warfare_info.guild_warfare_application_type == GUILD_WARFARE_APPLICATION_TYPE.GUILD_WARFARE_APPLICATION_NONE
            && Officer(guild, Right.GUILD_MEMBER_GRADE_AUTHORIZE_APPLICATION_GUILD_WARFARE) is { } officer
        )
            _people.Do(
                officer,
                new PACKET_REQ_APPLICATION_GUILD_WARFARE
                {
                    guild_warfare_application_type = GUILD_WARFARE_APPLICATION_TYPE.GUILD_WARFARE_APPLICATION_TRUE,
                }
            );
    }

    void HoldCouncil()
    {
        foreach (var guild in Accounts.Guilds.FindAll(IsLedByFolk))
        {
            if (
                IsOfFolk(guild)
                && _guildForts.NextOf(guild) is { } building
                // The hall adds places for members. A full guild of bots alone stays full, as its introduction says.
                && (
                    building != GUILD_BUILDING_TYPE.GUILD_BUILDING_GUILD_HALL
                    || !_guilds.IsFull(guild)
                    || guild.guild_member_info_list.Exists(member => !_people.Selves.ContainsKey(member.char_id))
                )
                && Officer(guild, Right.GUILD_MEMBER_GRADE_AUTHORIZE_MANAGE_FORT) is { } officer
            )
                _people.Do(officer, new PACKET_REQ_BUILD_GUILD_BUILDING { guild_building_type = building });
            if (
                IsOfFolk(guild)
                && _guildRelics.NextOf(guild) is not 0 and var relic
                && Officer(guild, Right.GUILD_MEMBER_GRADE_AUTHORIZE_CRAFT_HALIDOM) is { } maker
            )
                _people.Do(maker, new PACKET_REQ_CRAFT_GUILD_HALIDOM { guild_halidom_id = relic });
            CallHeroes(guild);
        }
    }

    /// <summary>Opens a raid for the guild's players once a day, when one of them is free.</summary>
    void CallHeroes(GUILD_INFO guild)
    {
        var book = _guildBooks.BookOf(guild);
        if (
            book.CalledToRaidOn == DayOf(Stamp)
            || GuildForts.IsWarNear(guild)
            || guild
                .guild_member_info_list.Select(member => Online(member.char_id))
                .FirstOrDefault(member => member is { Sees: true, Dead: false, Zone.Passes: false } and not Person)
                is not { } hero
            || _guildFields.RaidFor(hero.Character!.Level) is not (> 0 and var raid)
            || _guildFields
                .Fighters(guild, hero)
                .Find(person => _guildOffice.Holding(person, Right.GUILD_MEMBER_GRADE_AUTHORIZE_REQUEST_GUILD_RAID, out _) == 0)
                is not { } officer
        )
            return;
        _people.Do(officer, new PACKET_REQ_OPEN_GUILD_RAID { dungeon_option = new() { zone_id = raid } });
        // Without a new raid the players have one open already, or have used up the day's entries.
        if (book.Raid?.Of(officer) is null)
            return;
        book.CalledToRaidOn = DayOf(Stamp);
        Accounts.Save();
        _peopleDays.Say(officer, CallToRaid, MESSAGE_TYPE.MESSAGE_GUILD);
    }

    /// <summary>Whether bots founded this guild. If a bot only stands in for the master of a players' guild, he doesn't spend its treasury
    /// or risk it in a war.</summary>
    static bool IsOfFolk(GUILD_INFO guild) => Array.Exists(FolkGuilds, plan => plan.Name == guild.guild_basic_info.guild_name);

    bool IsLedByFolk(GUILD_INFO guild) => _people.Selves.ContainsKey(guild.guild_basic_info.guild_master_char_id);

    public bool IsLedByFolk(GuildSide side) => _guilds.GuildBy(side.Guild) is { } guild && IsLedByFolk(guild);

    public bool HasHeroes(GuildSide side) =>
        _guilds.GuildBy(side.Guild)?.guild_member_info_list.Exists(member => !_people.Selves.ContainsKey(member.char_id)) ?? false;

    /// <summary>Decides a war between two bots' guilds in which no player took part, by chance and by the levels of the bots who are
    /// online.</summary>
    public void FightItOut(GuildMatch match)
    {
        foreach (var side in match.Sides)
        foreach (var person in _guildFields.Fighters(_guilds.GuildBy(side.Guild)!))
            side.Warriors.Add(
                new()
                {
                    Id = person.Self.Id,
                    Name = person.Self.Name,
                    Class = person.Self.Class,
                    Level = person.Self.Level,
                    Kills = Random.Next(5),
                    Deaths = Random.Next(5),
                    Score = Random.Next(1, 10) * person.Self.Level,
                }
            );
        foreach (var side in match.Sides)
        {
            var (own, foes) = (side.Score, match.Foe(side)!.Score);
            foreach (var building in side.Buildings)
                if (Random.Next(own + foes + 1) > own)
                    building.Health = 0;
        }
    }

    /// <summary>Lets bots without a guild apply to players' guilds now and then. The last of them withdraws his application after a while.
    /// Renegades don't apply: in most PK modes members can't attack each other, so the guild's players couldn't earn their bounties.</summary>
    void AskToComeIn(GUILD_INFO guild)
    {
        var id = guild.guild_basic_info.guild_id;
        var known = _guildBooks.BookOf(guild).HaveAsked;
        var asked = known.Count;
        foreach (var request in guild.guild_join_request_player_info_list.ToArray())
            if (
                asked == MostAsk
                && Stamp - request.request_time > TiresOfWaiting
                && Online(request.char_basic_info.char_id) is Person tired
                && known[^1] == tired.Self.Id
            )
                _people.Do(tired, new PACKET_REQ_CANCEL_JOIN_REQUEST_GUILD { guild_id = id });
        if (asked >= MostAsk || !Chance(0.15))
            return;
        var loner = _people.Draw(
            _people.All.FindAll(person =>
                person.Character is not null
                && person.Row.Trade != Trade.Grump
                && !PeopleFights.IsOutlaw(person)
                && !known.Contains(person.Self.Id)
                && _guildFinder.MayJoin(guild, person.Self) == 0
            )
        );
        if (loner is null)
            return;
        known.Add(loner.Self.Id);
        _people.Do(loner, new PACKET_REQ_JOIN_REQUEST_GUILD { guild_id = id });
    }
}
