#nullable enable
namespace Vandor.Client;

// Rules for guild wars: application times, possible plunder, and the state of the buildings.
public static partial class ConstGuild
{
    const int UNIT_SECOND = 60;
    static readonly int[] LIST_TIME_APPLICATION_UNIT_LIMIT = [1800, 1200, 600, 300],
        LIST_TIME_START_UNIT_LIMIT = [1200, 900, 600, 300, 60];

    public static GUILD_WARFARE_STATE_TYPE _curGuildWarMatchingState;

    /// <summary>State of both guilds from the server's last answer.</summary>
    public static PACKET_ACK_GUILD_WARFARE_CONDITION? _guildWarConditionInfo;

    public static int iGuildWarScore_Building_My { get; private set; }
    public static int iGuildWarScore_Building_Enemy { get; private set; }

    /// <summary>Gold that the enemy's fort would yield.</summary>
    public static long _totalGuildWarGetGuildGold { get; private set; }
    public static long _totalGuildWarGetDarkAether { get; private set; }

    /// <summary>Sets the number of buildings left on both sides.</summary>
    public static void SetGuildWarScore(int myScore, int enemyScore) =>
        (iGuildWarScore_Building_My, iGuildWarScore_Building_Enemy) = (myScore, enemyScore);

    /// <summary>Type of a building in the war; 0 if the entity isn't a building.</summary>
    public static int GetBuildingType(bool isMyTeam, long objectId) =>
        (isMyTeam ? ConstDungeon.mMyBuildingList : ConstDungeon.mOtherBuildingList)
            .Find(building => building.object_id == objectId)
            ?.building_type
        ?? 0;

    /// <summary>Level, health and maximum health of a building in the current war. Level 0 if that side doesn't have it; health 0 if it is
    /// destroyed.</summary>
    public static (int Level, int Now, int Most) GetGuildBuildingHp(bool myBuilding, int guildBuildingID)
    {
        var building = (myBuilding ? ConstDungeon.mMyBuildingList : ConstDungeon.mOtherBuildingList).FindLast(known =>
            known.building_type == guildBuildingID
        );
        if (building == null)
            return default;
        return NetObjectMgr.instance.GetAIEntityByObjectId(building.object_id).Is(out var body)
            ? (building.level, body._hpCur, body._hpMax)
            : (building.level, 0, 0);
    }

    static void ResetWar()
    {
        _curGuildWarMatchingState = 0;
        _guildWarConditionInfo = null;
        (iGuildWarScore_Building_My, iGuildWarScore_Building_Enemy) = (0, 0);
        (_totalGuildWarGetGuildGold, _totalGuildWarGetDarkAether) = (0, 0);
        (_leftToApply, _leftToStart) = (0, 0);
        (_hasWon, mWinSelectBuffId) = (false, 0);
    }

    public static bool IsGuildRaid(int zoneId) => zoneId > 0 && ConstDungeon.GetDungeonInstanceType(zoneId) == eInstanceType.Raid_Guild;

    public static bool IsGuildWar(int zoneId) =>
        zoneId > 0 && ConstDungeon.GetDungeonInstanceType(zoneId) == eInstanceType.GuildFort_Pillage;

    public const int ZONE_ID_GUID_WAR = 11000;

    /// <summary>Always true: despite its name, the method says whether the player's nation has guild wars, and all nations have
    /// them.</summary>
    public static bool IsGuildWarBlockedNation() => true;

    // ---- Notices before a war, when the time left passes certain marks. A late tick skips none.

    static int _leftToApply,
        _leftToStart;

    public static int MinutesOf(string setting) => (int)ConstDataMgr.GetDesignerConfigValue(setting, 0f);

    /// <summary>Row of UISubCategory that unlocks guild wars.</summary>
    const int WarMenu = 96;

    /// <summary>Whether the player needs the notices about this war: not if his guild stays away, nor if wars are still locked for his
    /// hero.</summary>
    static bool Concerns(GUILD_WARFARE_INFO war) =>
        GameUtil.IsOpenUI(WarMenu)
        && war.guild_warfare_application_type
            is not (
                GUILD_WARFARE_APPLICATION_TYPE.GUILD_WARFARE_APPLICATION_FALSE
                or GUILD_WARFARE_APPLICATION_TYPE.GUILD_WARFARE_APPLICATION_NOTHING
            );

    public static void SetGuildWarApplicationNotice()
    {
        if (
            GetMyGuildWarInfo() is { guild_warfare_state: GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_APPLICATION } war
            && Concerns(war)
            && !TakesPart(war)
        )
            TellAt(
                LIST_TIME_APPLICATION_UNIT_LIMIT,
                ref _leftToApply,
                GTimeMgr.SecondsUntil(war.guild_warfare_start_time) - MinutesOf("GuildWar_Maching_Waiting_TimeMinutes") * UNIT_SECOND,
                "UI_GuildWar_CenterNotice_Reservation"
            );
    }

    public static void SetGuildWarStartNotice()
    {
        if (
            GetMyGuildWarInfo() is { guild_warfare_state: <= GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_MATCHMAKING } war
            && Concerns(war)
        )
            TellAt(
                LIST_TIME_START_UNIT_LIMIT,
                ref _leftToStart,
                GTimeMgr.SecondsUntil(war.guild_warfare_start_time),
                "UI_GuildWar_CenterNotice_Start"
            );
    }

    static void TellAt(int[] marks, ref int before, int left, string key)
    {
        // A dialogue or cutscene would hold the line back until its time is wrong.
        if (!Moment.Allows(eAllowed.Notices))
            return;
        var passed = before;
        before = left;
        if (left > 0 && Array.Exists(marks, mark => left <= mark && mark < passed))
            GameMsgCore.instance.Show_GameMsgText(StringFormatKey(key, (left + UNIT_SECOND - 1) / UNIT_SECOND));
    }

    /// <summary>Reason why buildings can't be built or repaired now, with the time left; null if they can.</summary>
    public static string? WhyNoBuilding() =>
        GetMyGuildWarInfo() is { guild_warfare_state: > GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_APPLICATION } war
            ? StringFormatKey(
                "UI_GuildWar_Popup_Buildings_cant_be_repair",
                ChangeTimeSecToTwoString(
                    Math.Max(
                        1,
                        GTimeMgr.SecondsUntil(war.guild_warfare_start_time)
                            + (MinutesOf("GuildWar_Upkeep_TimeMinutes") + MinutesOf("GuildWar_Result_Delay_TimeMinutes")) * UNIT_SECOND
                    )
                )
            )
            : null;

    /// <summary>Whether building is blocked by a war; if so, shows the reason.</summary>
    public static bool TellNoBuilding()
    {
        if (WhyNoBuilding() is not { } why)
            return false;
        GameMsgCore.instance.Show_GameMsgBox(GetLanguageText("UI_GuildWar_Inability_proceed"), why);
        return true;
    }

    // ---- Buffs

    /// <summary>The guild's buffs of a type, or null if there are none.</summary>
    public static List<GUILD_SUPPORT_INFO>? GetGuildWarBuffList_byType(int buffType)
    {
        var found = GetMyGuildInfo()
            .guild_support_info_list.FindAll(buff => GExcelTableMgr.GuildBuffGroupTable.TryGetData(buff.buff_id)?.BuffType == buffType);
        return found.Count > 0 ? found : null;
    }

    /// <summary>Whether the buff is reserved for the coming war.</summary>
    public static bool IsGuildWarTowerBuff(int buffId) =>
        GetMyGuildWarInfo()?.reserved_guild_buff_group_list.Exists(buff => buff.buff_id == buffId) ?? false;

    public static bool IsCanBuffBuy() =>
        GetMyGuildInfo().guild_currency_info != null
        && GetGuildWarBuffList_byType(2) is { } buffs
        && (GetGuildGold() > 0 || buffs.Exists(buff => IsGuildWarTowerBuff(buff.buff_id)));

    public static bool IsCanBuffSelect() => false;

    public static bool IsCanReceiveGuildWarReward() => false;

    /// <summary>Whether my hero has the buff.</summary>
    public static bool IsGuildWarPersonalBuff(int buffStatusEffectId) => ConstItem.IsHaveBuff(buffStatusEffectId);

    // ---- The winners' buff. The choice is still made if the window closes first.

    static bool _hasWon;

    /// <summary>Buff that the player chose, or 0.</summary>
    public static int mWinSelectBuffId;

    public static void EndWar(bool isWon) => (_hasWon, mWinSelectBuffId) = (isWon, 0);

    /// <summary>Takes the chosen buff after a victory, or a random one if the player chose none.</summary>
    public static void TakeWinBuff()
    {
        if (!_hasWon)
            return;
        _hasWon = false;
        if (mWinSelectBuffId == 0 && GetGuildWarBuffList_byType(1) is { Count: > 0 } free)
            mWinSelectBuffId = RandomUtils.PickRandomFromArray(free).buff_id;
        if (mWinSelectBuffId > 0)
            GamePacket.instance.SendReq_SelectGuildWarfareWinBuff(mWinSelectBuffId);
    }

    // ---- The war itself

    /// <summary>Whether the guild has applied for the war.</summary>
    public static bool TakesPart(GUILD_WARFARE_INFO? war) =>
        war?.guild_warfare_application_type == GUILD_WARFARE_APPLICATION_TYPE.GUILD_WARFARE_APPLICATION_TRUE;

    /// <summary>Whether my guild's war is decided; other guilds may still be fighting.</summary>
    public static bool IsOver(GUILD_WARFARE_INFO war) => war.guild_warfare_complete_id == war.guild_warfare_id;

    public static bool IsCompleteCurrentGuildWar() => GetMyGuildWarInfo() is { } war && IsOver(war);

    public static float GetTotalGuildBuildingHp(GUILD_WARFARE_CONDITION_INFO warfareInfo) =>
        warfareInfo.guild_building_info_list.Sum(building =>
            (int)(building.stat_info_list.Find(stat => stat.stat_type == STAT_TYPE.HP)?.value ?? 0)
        );

    public static float GetTotalGuildBuildingHpMax(GUILD_WARFARE_CONDITION_INFO warfareInfo) =>
        warfareInfo.guild_building_info_list.Sum(building =>
            Row(building.guild_building_type, building.guild_building_level) is { } row
                ? GExcelTableMgr.EntityMonsterTable.TryGetData(row.EntityID)?.MaxHP ?? 0
                : 0
        );

    public static void SetTotalGuildWarGetGuildGold(GUILD_WARFARE_CONDITION_INFO targetInfo)
    {
        if (targetInfo?.guild_currency_info == null)
            return;
        (_totalGuildWarGetGuildGold, _totalGuildWarGetDarkAether) = (0, 0);
        var bank = GetBankLevelRow(GetBankBuildingLevel(targetInfo));
        foreach (var building in targetInfo.guild_building_info_list)
        {
            var (gold, aether) = Plunder(targetInfo, bank!, (int)building.guild_building_type, Math.Max(1, building.guild_building_level));
            _totalGuildWarGetGuildGold += gold;
            _totalGuildWarGetDarkAether += aether;
        }
    }

    public static TEAM_MEMBER_INFO? GetMyTeamInfo(List<TEAM_MEMBER_INFO> myTeamList, int rank) =>
        myTeamList.Find(member => member.progress_info?.ranking == rank);

    public static TEAM_MEMBER_INFO? GetOtherTeamInfo(List<TEAM_MEMBER_INFO> otherTeamList, int rank) => GetMyTeamInfo(otherTeamList, rank);
}

// Entering the zones of a guild.
public static partial class ConstGuild
{
    /// <summary>Enters the fort, a raid or the war. Parties can't come along, so a party has to be left first.</summary>
    public static void EnterZone(int zoneId)
    {
        if (ConstDungeon.IsTooEarly(zoneId, 1))
            return;
        var joins = IsOpenGuildRaidNow();
        if (!ConstParty.IsParty())
        {
            Go();
            return;
        }
        GameMsgCore.Ask(
            GetLanguageText("UI_Dungeon_NoPartyLeader_Title"),
            GetLanguageText("UI_Dungeon_NoPartyLeader_Desc"),
            () =>
            {
                GamePacket.instance.SendReq_LeaveParty();
                Go();
            }
        );

        void Go()
        {
            if (IsGuildWar(zoneId))
                GamePacket.instance.SendReq_JoinGuildWarfare(zoneId);
            else if (!IsGuildRaid(zoneId))
                GamePacket.instance.SendReq_EnterGuildFort();
            // If the raid that the player wanted to join has ended meanwhile, don't open a new one.
            else if (joins || IsOpenGuildRaidNow())
                GamePacket.instance.SendReq_JoinGuildRaid(zoneId);
            else
                GamePacket.instance.SendReq_OpenGuildRaid(0, zoneId, 1);
        }
    }
}
