/*
 * Answers questions about the player's own hero by reading UserDataMgr.myUserInfo at each call, so
 * results follow the record and nothing is cached here. The character getters go through
 * GetMyCharInfo and need that record to exist; the scene entity from GetCurrentPlayer is a
 * separate thing and can be missing. The currency methods build on each other: CanPay asks
 * GetCurrency in shop mode, which pools both Tolen currencies for a blue price. The rest looks up
 * zones, levels and options, or destroys scene objects.
 */
#nullable enable
namespace Vandor.Client;

// Shortcuts to my hero's record.
public static partial class ConstUtil
{
    public const int Zone_GuildFort = 10000,
        NullValue = -1,
        MAX_PET_LEVEL = 10,
        MAX_PLAYER_CHAR_SKILL_ID = 10000;
    public const string LOGIN_SCENE = "LoginScene",
        PATCH_SCENE = "PatchScene",
        CHAR_SELECT_SCENE = "CharSelectScene",
        GAME_ZONE_SCENE = "GameZoneScene";

#pragma warning disable RS0030 // Everybody else asks here.
    /// <summary>
    /// Can be null while the hero has no entity in the scene, so callers test the result before
    /// they use it.
    /// </summary>
    public static BasePlayer GetCurrentPlayer() => BattleInfoMgr.MyPlayer;
#pragma warning restore RS0030

    /// <summary>
    /// Gives the zero vector while there is no hero entity. A caller that must tell this from a
    /// real position has to test GetCurrentPlayer itself.
    /// </summary>
    public static Vector3 GetCurrentPlayerPos() => GetCurrentPlayer().Is(out var me) ? me.Pos : default;

    [Lasting("A developer's switch.")]
    public static bool bNetLogOn;

    /// <summary>
    /// The switch is tested only after the caller has built the text, so an interpolated string
    /// costs its formatting even while logging is off.
    /// </summary>
    public static void NetLog(string text)
    {
        if (bNetLogOn)
            GLog.Log(text);
    }

    public static UserInfo GetMyUserInfo() => UserDataMgr.myUserInfo;

    public static FullCharInfo GetMyCharInfo() => UserDataMgr.myUserInfo.myCharInfo;

    public static List<EntryCharInfo> GetEntryCharInfoList() => GetMyUserInfo().entryCharInfoList;

    public static string GetCurrentCharName() => GetMyCharInfo()._charName;

    public static int GetCurrentPlayerClassId_Int() => GetMyCharInfo()._classId;

    /// <summary>Whether a table row is for my hero's class; 0 means all classes.</summary>
    public static bool IsForMyClass(int classId) => classId == 0 || classId == GetCurrentPlayerClassId_Int();

    public static ModelCustomSet GetMyCustomModelInfo() => GetMyCharInfo()._modelCustomSet;

    public static int GetCurrentHeadType() => GetMyCharInfo()._headType;

    public static bool IsHideHelmet() => GetMyCharInfo()._hideHelmet;

    public static bool IsHideWing() => GetMyCharInfo()._hideWing;

    public static bool IsHideCostume() => GetMyCharInfo()._hideCostume;

    public static bool IsHideCostumeBack() => GetMyCharInfo()._hideCostumeBack;

    public static List<ITEM_INFO> GetCurrentItemList() => GetMyCharInfo()._itemList;

    public static List<ITEM_INFO> GetCurrentEquipItemList() => GetMyCharInfo()._equipItemList;

    public static List<ITEM_INFO> GetCurrentCostumeItemList() => GetMyCharInfo()._costumeItemList;

    public static int GetCurrentZoneID() => GetMyCharInfo()._zoneId;

    public static long GetCurrentChannelId() => GetMyCharInfo()._channelId;

    public static int GetCurrentLevel() => GetMyCharInfo()._level;

    public static long GetCurrentExp() => GetMyCharInfo()._exp;

    public static int GetCurrentMasteryLevel() => GetMyCharInfo()._masteryLevel;

    public static long GetCurrentMasteryExp() => GetMyCharInfo()._masteryExp;

    public static int GetCurrentRedovNumber() => GetMyCharInfo()._redovNumber;

    public static void SetRedovNumber(int nRedov) => GetMyCharInfo().SetRedovNumber(nRedov);

    public static float GetMyStatInfo(STAT_TYPE statType) => GetMyCharInfo().GetStatValue(statType);

    public static long GetMyObjectId() => GetMyCharInfo()._objectId;

    public static bool IsMyObjectId(long id) => id == GetMyObjectId();

    public static bool IsIndunZone() => GetMyCharInfo()._isIndunZone;

    public static bool IsGuildWarZone() => GetMyCharInfo().IsGuildWarZone();

    public static bool IsPetRaceZone() => GetMyCharInfo().IsPetRaceZone();

    /// <summary>
    /// Read from a static member of FullCharInfo, not from the hero's own record. It is 0 while no
    /// game server is set.
    /// </summary>
    public static int GetCurrentServerId() => FullCharInfo.mGameServerInfo?.server_id ?? 0;

    /// <summary>Sum of both Tolen currencies. The shop accepts both.</summary>
    public static long GetCurrencyTotalTolen() =>
        ConstItem.GetCurrency(eCurrencyType.Currency_GoldTolen) + ConstItem.GetCurrency(eCurrencyType.Currency_BlueTolen);

    /// <summary>
    /// Only a blue price in a shop is pooled. With 30 blue and 50 gold, blue gives 80 in a shop and
    /// 30 elsewhere, while gold gives 50 in both cases.
    /// </summary>
    public static long GetCurrency(eCurrencyType currencyType, bool isShop) =>
        currencyType == eCurrencyType.Currency_BlueTolen && isShop ? GetCurrencyTotalTolen() : ConstItem.GetCurrency(currencyType);

    public static long GetCurrency(int currencyType, bool isShop) => GetCurrency((eCurrencyType)currencyType, isShop);

    /// <summary>Whether the player can pay; if not, shows which currency is missing.</summary>
    public static bool CanPay(int currencyType, long price)
    {
        // Asks in shop mode, so gold helps to cover a blue price: 30 blue and 50 gold pay a price
        // of 70. An exact match is enough.
        if (GetCurrency(currencyType, true) >= price)
            return true;
        // Refusing has a visible effect, so call this when the player tries to pay, not just to
        // decide how a button looks.
        GameMsgCore.Show_Msg_CurrenyInsufficient(currencyType);
        return false;
    }

    public static bool CanPay(eCurrencyType currencyType, long price) => CanPay((int)currencyType, price);

    /// <summary>
    /// Pools both Tolen currencies whichever of the two is asked for, whereas GetCurrency does so
    /// only for blue in a shop.
    /// </summary>
    public static long GetCurrencyDungeonEnter(eCurrencyType currencyType) =>
        currencyType is eCurrencyType.Currency_BlueTolen or eCurrencyType.Currency_GoldTolen
            ? GetCurrencyTotalTolen()
            : ConstItem.GetCurrency(currencyType);

    /// <summary>
    /// Levels below 1 skip the table, and a level without a row also gives 0. Code that divides by
    /// this to show progress has to handle 0.
    /// </summary>
    public static long GetCurrentMaxExp() =>
        GetCurrentLevel() < 1 ? 0 : GExcelTableMgr.PlayerCharacterLevelTable.GetData(GetCurrentLevel())?.RequireExp ?? 0;

    /// <summary>
    /// Mastery level 0 is looked up like any other, unlike hero level 0 above; only negative levels
    /// skip the table.
    /// </summary>
    public static long GetCurrentMaxMasteryExp() =>
        GetCurrentMasteryLevel() < 0
            ? 0
            : GExcelTableMgr.PlayerCharacterMasteryLevelTable.GetData(GetCurrentMasteryLevel())?.RequireExp ?? 0;

    /// <summary>
    /// True from the configured maximum on: with MaxLevel 60, level 59 gives false and level 60
    /// gives true.
    /// </summary>
    public static bool IsUsingMasteryLevel() => ConstDataMgr.GetDesignerConfigValue("MaxLevel", 0) <= GetCurrentLevel();

    /// <summary>
    /// MathF.Round takes halves to the even neighbour, so 100.5 becomes 100 and 101.5 becomes 102.
    /// </summary>
    public static int GetCurrentBattlePower() => (int)MathF.Round(GetMyStatInfo(STAT_TYPE.BattlePower));

    /// <summary>
    /// A hero without guild_basic_info gets a dash here and id 0 below, but _guildInfo itself must
    /// exist.
    /// </summary>
    public static string GetCurrentGuildName() => GetMyCharInfo()._guildInfo.guild_basic_info?.guild_name ?? "-";

    public static long GetCurrentGuildID() => GetMyCharInfo()._guildInfo.guild_basic_info?.guild_id ?? 0;

    public static bool IsZone_GuildFort(int nZoneId) => nZoneId == Zone_GuildFort;

    /// <summary>
    /// Compares with two fixed ids and doesn't read IsFlyable from the zone table, so a change to
    /// that table doesn't alter this answer.
    /// </summary>
    public static bool IsFlyingEnabledMap() => GetCurrentZoneID() is Zone_GuildFort or 99;

    /// <summary>
    /// Judges any zone by its table row, while the overload without a parameter asks the hero's
    /// record. A zone without an instance row gives false.
    /// </summary>
    public static bool IsGuildWarZone(int zoneId) =>
        GExcelTableMgr.ZoneInstanceTable.TryGetData(zoneId)?.InstanceType == (int)eInstanceType.GuildFort_Pillage;

    /// <summary>
    /// Ids of 0 or less never reach the table, and a missing row counts as no dungeon.
    /// </summary>
    public static bool IsDungeon(int zoneId) => zoneId > 0 && GExcelTableMgr.ZoneTable.GetData(zoneId) is { IsInstanceZone: > 0 };

    public static int Convert_ClassId(ePlayerClassId classId) => (int)classId;

    /// <summary>
    /// Numbers outside 1 to 4 become 0, so 5 doesn't turn into an undefined class.
    /// </summary>
    public static ePlayerClassId Convert_ClassId(int modeltype) => modeltype is >= 1 and <= 4 ? (ePlayerClassId)modeltype : 0;

    /// <summary>
    /// Setting 0 and unknown values fall to the smallest limit, 20.
    /// </summary>
    public static int GetOptionShowPlayerMax() =>
        SettingUIOptions._limitViewOther switch
        {
            1 => 30,
            2 => 40,
            3 => 50,
            _ => 20,
        };

    /// <summary>
    /// Null is accepted and does nothing, so callers needn't test first. The same holds for
    /// SafeDestroyImmediate.
    /// </summary>
    public static void SafeDestroy(SceneObject go)
    {
        if (go != null)
            Objects.Destroy(go);
    }

    public static void SafeDestroyImmediate(SceneObject go)
    {
        if (go != null)
            Objects.DestroyNow(go);
    }
}
