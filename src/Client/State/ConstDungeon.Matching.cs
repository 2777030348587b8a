#nullable enable
namespace Vandor.Client;

// Party search for dungeons, and entering them: what my hero must leave first, and what the player has to confirm.
public static partial class ConstDungeon
{
    public enum DungeonRegistResult
    {
        Error,
        Success,
        NeedBuy,
        LevelCap,
    }

    /// <summary>Running searches: difficulties by zone, in the order in which the searches began.</summary>
    public static OrderedDictionary<int, List<int>> mDungeonSearchingList { get; } = [];

    public static bool IsDungeonSearching(int zoneID, int difficultyType) =>
        mDungeonSearchingList.TryGetValue(zoneID, out var difficulties)
        && (GetDungeonInstanceType(zoneID) == eInstanceType.BattleField || difficulties.Contains(difficultyType));

    public static int GetDungeonSearchingCount() => mDungeonSearchingList.Values.Sum(difficulties => difficulties.Count);

    /// <summary>The search that began first, or null.</summary>
    public static (int Zone, int Difficulty)? FirstSearch =>
        mDungeonSearchingList.Count > 0 ? (mDungeonSearchingList.GetAt(0).Key, mDungeonSearchingList.GetAt(0).Value[0]) : null;

    public static void AddDungeonSearchingList(int zoneID, int difficultyType)
    {
        if (!mDungeonSearchingList.TryGetValue(zoneID, out var difficulties))
            mDungeonSearchingList.Add(zoneID, difficulties = []);
        if (!difficulties.Contains(difficultyType))
            difficulties.Add(difficultyType);
        GetMyCharInfo().SetPartyState(ConstParty.PartyState.FIND_DUNGEON);
    }

    public static void RemoveDungeonSearchingList(int zoneID, int difficultyType)
    {
        if (mDungeonSearchingList.TryGetValue(zoneID, out var difficulties))
        {
            difficulties.Remove(difficultyType);
            if (difficulties.Count == 0)
                mDungeonSearchingList.Remove(zoneID);
        }
        // A search for a party may still be running.
        if (mDungeonSearchingList.Count == 0 && !ConstParty.IsSeekingParty)
            GetMyCharInfo().SetPartyState(ConstParty.PartyState.NONE);
    }

    static void ForgetSession() => ResetDungeonSearchingList();

    public static void ResetDungeonSearchingList() => mDungeonSearchingList.Clear();

    public static DungeonRegistResult CanRegistDungeon(int zoneID, int difficultyType) =>
        GExcelTableMgr.ZoneInstanceDifficultyTable.TryGetData(zoneID, difficultyType) is not { } row ? DungeonRegistResult.Error
        : !IsForMyLevel(row) ? DungeonRegistResult.LevelCap
        : GetDungeonEnterCount(zoneID) < GetDungeonFreeMaxEnterCount(zoneID) ? DungeonRegistResult.Success
        : DungeonRegistResult.NeedBuy;

    public static bool IsForMyLevel(TData_ZoneInstanceDifficulty? row) =>
        row is null || GetCurrentLevel() >= row.MinEnterLevel && GetCurrentLevel() <= row.MaxEnterLevel;

    /// <summary>Text with the required levels, or null if my hero's level fits.</summary>
    public static string? LevelNeeded(TData_ZoneInstanceDifficulty? row) =>
        row is null ? null : LevelNeeded(row.MinEnterLevel, row.MaxEnterLevel);

    public static string? LevelNeeded(int from, int to) =>
        GetCurrentLevel() < from ? StringFormatKey("UI_Dungeon_FromLevel", from)
        : GetCurrentLevel() > to ? StringFormatKey("UI_Dungeon_LevelsOnly", from, to)
        : null;

    static void StopSearch((int Zone, int Difficulty) search)
    {
        // The search may have ended while the question was open.
        if (mDungeonSearchingList.TryGetValue(search.Zone, out var held) && held.Contains(search.Difficulty))
            GamePacket.instance.SendReq_StopSearchJoinDungeon(search.Zone, search.Difficulty);
    }

    /// <summary>Begins a search. There can be only one, so while another is running the player is asked whether to end that.</summary>
    public static void FindStart(int zoneId, int difficulty)
    {
        if (FirstSearch is { } other)
            GameMsgCore.Ask(GetLanguageText("UI_System_Title"), StopText(other), () => StopSearch(other));
        else
            AskForPrice(zoneId, difficulty, () => Search(zoneId, difficulty));
    }

    static string StopText((int Zone, int Difficulty) search) =>
        $"{GetLanguageText("UI_Dungeon_SearchingList_Cancel")} {ChangeDungeonPurposeToVoteString(search.Zone, search.Difficulty)}";

    /// <summary>Called by the start buttons. Some zones end my search or make me leave my party, and the player has to confirm that.
    /// setsOut is called only if the hero really sets out.</summary>
    public static void QuickStartMatchingPartyCheck(int zoneId, int difficulty, long target_player_id, Action? setsOut = null)
    {
        if (RowOf(zoneId) is not { } zone)
            return;
        var instance = GExcelTableMgr.ZoneInstanceTable.TryGetData(zoneId);
        if (instance == null && zone.ZoneEnterDelayValue == 1)
        {
            CastInstanceMoveCheck(CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_ENTER_DUNGEON, 0, zoneId, difficulty, target_player_id);
            return;
        }
        var (search, party) = (FirstSearch, ConstParty.IsParty());
        if (
            zone.ZoneInstancePartyOutValue != 1
            || instance is { InstanceType: (int)eInstanceType.Dungeon } && difficulty > 1
            || search == null && !party
        )
        {
            SetOut();
            return;
        }
        if (IsTooEarly(zoneId, difficulty))
            return;
        GameMsgCore.Ask(
            GetLanguageText("UI_System_Notice"),
            party ? GetLanguageText("UI_Dungeon_NoPartyLeader_Desc") : StopText(search!.Value),
            () =>
            {
                // Search or party may have changed while the question was open; then ask again about the present state.
                if ((FirstSearch, ConstParty.IsParty()) != (search, party))
                {
                    QuickStartMatchingPartyCheck(zoneId, difficulty, target_player_id, setsOut);
                    return;
                }
                if (party)
                    GamePacket.instance.SendReq_LeaveParty();
                else
                    StopSearch(search!.Value);
                SetOut();
            }
        );

        void SetOut()
        {
            DungeonEnterCasting(zoneId, difficulty, target_player_id);
            setsOut?.Invoke();
        }
    }

    public static void DungeonEnterCasting(int zoneId, int difficulty, long target_player_id)
    {
        if (IsDungeonCasting())
        {
            if (GetCurrentPlayer().Is(out var me))
                me.SendReq_CancelChannelChange();
            return;
        }
        if (RowOf(zoneId) is not { } zone)
            return;
        if (zone.ZoneEnterDelayValue == 1)
            CastInstanceMoveCheck(CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_ENTER_DUNGEON, 0, zoneId, difficulty, target_player_id);
        else if (!IsDungeon(zoneId))
            GamePacket.instance.SendReq_MoveEliteDungeon(zoneId);
        else
            GamePacket.instance.SendReq_QuickJoinDungeon(new INSTANCE_ZONE_OPTION { zone_id = zoneId, zone_parameter = difficulty });
    }

    public static void CastInstanceMoveCheck(
        CAST_INSTANCE_MOVE_TYPE cast_type,
        long channelId,
        int enterZoneId,
        int difficulty,
        long target_player_id
    )
    {
        if (cast_type is CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_CHANNEL or CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_ENTER_DUNGEON)
            Screen.CloseWindow();
        if (GetCurrentPlayer().Is(out var me))
            me.TrySend_ChannelChangeCast(cast_type, channelId, enterZoneId, difficulty, target_player_id);
    }

    public static bool IsDungeonCasting() =>
        GetCurrentPlayer().Is(out var me) && (me.IsState_MoveChannel() || ConstParty.IsPartyLeaderCastMove);

    public static void PartyDungeonStart(int zoneId)
    {
        if (zoneId == 0 || GExcelTableMgr.ZoneInstanceTable.TryGetData(zoneId) == null)
            return;
        var difficulty = GetPartyDungeonDefaultDifficulty(zoneId);
        if (GetDungeonInstanceType(zoneId) == eInstanceType.BattleField)
            BattleFieldFindStart(zoneId, difficulty);
        else if (IsDungeonCasting())
            // The hero is already setting out. This cancels it, which costs nothing.
            DungeonEnterCasting(zoneId, difficulty, 0);
        else
            AskForPrice(zoneId, difficulty, () => DungeonEnterCasting(zoneId, difficulty, 0));
    }

    /// <summary>First difficulty that fits my hero's level, or the last one if none does.</summary>
    public static TData_ZoneInstanceDifficulty? FittingDifficulty(int zoneId)
    {
        var rows = GExcelTableMgr.ZoneInstanceDifficultyTable.TryGetDataListById(zoneId) ?? [];
        return rows.Find(row => CanRegistDungeon(zoneId, row.DungeonDifficultyType) != DungeonRegistResult.LevelCap)
            ?? rows.LastOrDefault();
    }

    /// <summary>For battlefields the server matches the levels, so no difficulty is sent.</summary>
    static void Search(int zoneId, int difficulty) =>
        GamePacket.instance.SendReq_SearchJoinDungeon(
            new INSTANCE_ZONE_OPTION
            {
                zone_id = zoneId,
                zone_parameter = GetDungeonInstanceType(zoneId) == eInstanceType.BattleField ? 0 : difficulty,
            }
        );

    /// <summary>Begins the search, or ends the running one.</summary>
    public static void BattleFieldFindStart(int zoneId, int dungeonDifficulty)
    {
        if (mDungeonSearchingList.TryGetValue(zoneId, out var held))
            GamePacket.instance.SendReq_StopSearchJoinDungeon(zoneId, held[0]);
        else
            FindStart(zoneId, dungeonDifficulty);
    }

    /// <summary>Whether the daily entry limit is reached; if so, shows a message.</summary>
    public static bool IsRefusedToday(int zoneId)
    {
        if (!IsOverDalyLimitEnterCount(zoneId))
            return false;
        GameMsgCore.instance.Show_GameMsgBoxKey("SVR_ERROR_COMMON_TITLE_NOTICE", "SVR_ERROR_DUNGEON_ENTER_COUNT");
        return true;
    }

    /// <summary>Asks the player to confirm the price once the free entries are used up: a key or a currency. The server takes the
    /// payment.</summary>
    public static void AskForPrice(int zoneId, int difficulty, Action enter)
    {
        if (IsRefusedToday(zoneId) || IsTooEarly(zoneId, difficulty))
            return;
        if (!IsOverFreeEnterCount(zoneId))
        {
            enter();
            return;
        }
        if (
            GExcelTableMgr.ZoneInstanceTable.TryGetData(zoneId) is not { } instance
            || GExcelTableMgr.ZoneInstanceDifficultyTable.GetData(zoneId, difficulty) is not { } row
        )
            return;
        Terms.Ask(
            () => ConstItem.GetItemInfoByItemId(instance.EnterItemID) is { amount: > 0 },
            (hasKey, yes) =>
            {
                if (hasKey && GExcelTableMgr.ItemTable.TryGetData(instance.EnterItemID) is { } key)
                {
                    GameMsgCore.Ask(
                        GetLanguageText("UI_Dungeon_EnterItemConsume_Title"),
                        StringFormatKey("UI_Dungeon_EnterItemConsume_Desc", GetLanguageText(key.Name)),
                        yes
                    );
                    return;
                }
                var currency = GetTextByCurrencyType((eCurrencyType)row.DungeonEnterCostType);
                GameMsgCore.Ask(
                    StringFormatKey("UI_Dungeon_NoTolen_Title", currency),
                    StringFormatKey("UI_Dungeon_NoTolen_Desc", currency, row.DungeonEnterCostAmount),
                    () =>
                    {
                        if (CanPay(row))
                            yes();
                    }
                );
            },
            enter
        );
    }

    /// <summary>Text that a story dungeon must first be cleared at the difficulty below; null if it has been.</summary>
    public static string? DifficultyNeeded(int zoneId, int difficulty) =>
        difficulty > 1 && GetDungeonInstanceType(zoneId) == eInstanceType.Dungeon && !HasCleared(zoneId, difficulty - 1)
            ? GetLanguageText("SVR_ERROR_DUNGEON_DIFFICULTY")
            : null;

    /// <summary>Whether my hero can't enter yet; if so, shows the requirement. Checked before the price, so that the player doesn't agree
    /// to pay and is refused afterwards.</summary>
    public static bool IsTooEarly(int zoneId, int difficulty)
    {
        var text = LevelNeeded(GExcelTableMgr.ZoneInstanceDifficultyTable.TryGetData(zoneId, difficulty)) is { } level
            ? $"{GetLanguageText("SVR_ERROR_DUNGEON_LEVEL")}\n{level}"
            : DifficultyNeeded(zoneId, difficulty);
        if (text != null)
            GameMsgCore.instance.Show_GameMsgBox(GetLanguageText("SVR_ERROR_COMMON_TITLE_NOTICE"), text);
        return text != null;
    }

    /// <summary>Whether the player can pay the entry fee; if not, shows a message.</summary>
    public static bool CanPay(TData_ZoneInstanceDifficulty row)
    {
        if (GetCurrencyDungeonEnter((eCurrencyType)row.DungeonEnterCostType) >= row.DungeonEnterCostAmount)
            return true;
        GameMsgCore.Show_Msg_CurrenyInsufficient(row.DungeonEnterCostType);
        return false;
    }

    public static bool IsBattleFieldBadgeCheck(int zoneId) =>
        GetZoneMissionId(zoneId, eMissionCategoryType.Miscellaneous) is var mission
        && mission >= 0
        && ConstQuest.GetMissionInfoByMissionID(mission)?.phase_index
            != GExcelTableMgr.MissionPhaseTable.TryGetDataListById(mission)?.Count;
}
