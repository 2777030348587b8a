#nullable enable
namespace Vandor.Client;

/// <summary>Cache of the rankings by category. Cleared when the server updates them or the hero changes.</summary>
public static class ConstRanking
{
    static readonly Dictionary<RANKING_CATEGORY, int> myRankingDictionary = [],
        myRankingScoreDictionary = [];
    static readonly Dictionary<RANKING_CATEGORY, List<PLAYER_RANKING_INFO>> RankingTotalDictionary = [];
    static readonly Dictionary<RANKING_CATEGORY, GUILD_RANKING_INFO> DicMyGuildRankingInfo = [];
    static readonly Dictionary<RANKING_CATEGORY, List<GUILD_RANKING_INFO>> GuildRankingTotalDictionary = [];
    static PLAYER_RANKING_INFO? myRankingInfo;
    static int baseServerId;
    static long baseCharId,
        baseGuildId;
    static string? baseName;

    /// <summary>Category that the window shows. Changing it resets IsRefused, which belongs to the previous one.</summary>
    public static RANKING_CATEGORY curSelectCategory
    {
        get;
        set => (field, IsRefused) = (value, false);
    }

    static void ResetStatics()
    {
        (curSelectCategory, baseServerId, baseCharId, baseGuildId, baseName) = (RANKING_CATEGORY.RANKING_BATTLE_POWER, 0, 0, 0, null);
        Clear();
    }

    static void Clear()
    {
        (myRankingInfo, IsRefused) = (null, false);
        myRankingDictionary.Clear();
        myRankingScoreDictionary.Clear();
        RankingTotalDictionary.Clear();
        DicMyGuildRankingInfo.Clear();
        GuildRankingTotalDictionary.Clear();
    }

    public static bool IsOfGuilds(RANKING_CATEGORY category) =>
        category is RANKING_CATEGORY.RANKING_GUILD_TOTAL or RANKING_CATEGORY.RANKING_GUILD_WARFARE;

    /// <summary>Clears the rankings if the server, the hero, his name or his guild has changed.</summary>
    public static void CheckServerId()
    {
        var now = (GetCurrentServerId(), GetMyCharInfo()._charId, GetCurrentGuildID(), GetMyCharInfo()._charName);
        if (now == (baseServerId, baseCharId, baseGuildId, baseName))
            return;
        (baseServerId, baseCharId, baseGuildId, baseName) = now;
        Clear();
    }

    // ---- Players

    /// <summary>Stores my hero's rank, or null if he has none. It belongs to the category of the answer, which may no longer be the
    /// selected one.</summary>
    public static void SetMyRankingInfo(RANKING_CATEGORY category, PLAYER_RANKING_INFO myInfo)
    {
        CheckServerId();
        if (myInfo != null)
        {
            myRankingInfo = myInfo;
            (myRankingDictionary[category], myRankingScoreDictionary[category]) = (myInfo.ranking, myInfo.score);
            return;
        }
        myRankingInfo ??= new();
        (myRankingInfo.basic_info, myRankingInfo.guild_name) = (GetMyBasicInfo()!, GetCurrentGuildName());
        (myRankingInfo.ranking, myRankingInfo.score) = (-1, -1);
    }

    /// <summary>My hero's rank and score in the selected category; -1 for both if he has none.</summary>
    public static PLAYER_RANKING_INFO? GetMyRankingInfo()
    {
        if (myRankingInfo == null)
            return null;
        myRankingInfo.ranking = myRankingDictionary.GetValueOrDefault(curSelectCategory, -1);
        myRankingInfo.score = myRankingScoreDictionary.GetValueOrDefault(curSelectCategory, -1);
        return myRankingInfo;
    }

    public static CHAR_BASIC_INFO? GetMyBasicInfo() =>
        GetMyCharInfo() is not { } my
            ? null
            : new()
            {
                char_id = my._charId,
                char_name = my._charName,
                char_class = my._classId,
                char_level = my._level,
                char_mastery_level = my._masteryLevel,
            };

    public static void SetRankingInfoList(RANKING_CATEGORY subCategory, List<PLAYER_RANKING_INFO> rankingInfoList)
    {
        CheckServerId();
        RankingTotalDictionary[subCategory] = rankingInfoList;
    }

    public static List<PLAYER_RANKING_INFO>? GetRankingInfoList(RANKING_CATEGORY subCategory) =>
        RankingTotalDictionary.GetValueOrDefault(subCategory);

    /// <summary>Called when the server has updated the rankings; they are requested again when needed.</summary>
    public static void ForgetRankings()
    {
        RankingTotalDictionary.Clear();
        GuildRankingTotalDictionary.Clear();
    }

    /// <summary>Whether the server refused the last request.</summary>
    public static bool IsRefused { get; private set; }

    public static void Ask(RANKING_CATEGORY category)
    {
        IsRefused = false;
        GamePacket.instance.SendReq_PlayerRanking(category);
    }

    public static void LoadDataError() => IsRefused = true;

    // ---- Guilds

    public static void SetMyGuildRankingInfo(RANKING_CATEGORY rankCategory, GUILD_RANKING_INFO myGuildInfo)
    {
        CheckServerId();
        DicMyGuildRankingInfo[rankCategory] = myGuildInfo;
    }

    public static GUILD_RANKING_INFO? GetMyGuildRankingInfo(RANKING_CATEGORY rankCategory) =>
        DicMyGuildRankingInfo.GetValueOrDefault(rankCategory);

    public static void SetGuildRankingInfoList(RANKING_CATEGORY subCategory, List<GUILD_RANKING_INFO> rankingInfoList)
    {
        CheckServerId();
        GuildRankingTotalDictionary[subCategory] = rankingInfoList;
    }

    public static List<GUILD_RANKING_INFO>? GetGuildRankingInfoList(RANKING_CATEGORY subCategory) =>
        GuildRankingTotalDictionary.GetValueOrDefault(subCategory);
}
