/*
 * Resolves the match_id in a party's option to its row in PartyPurposeSetTable and builds the
 * lists of categories and dungeons from the same table. InstanceType is the category of a row, and
 * 0 stands for purposes that need no quest. Other lookups start from the zone or go on to the
 * zone's difficulty row for member counts and fees. When the leader changes the category,
 * ShowPartyCategoryChangePopup compares the old and new rows and may offer the member a way out.
 */
#nullable enable
namespace Vandor.Client;

// Purposes of a party: hunting in the field, or one of the instances.
public static partial class ConstParty
{
    static readonly Dictionary<int, string> PurposeIcons = new()
    {
        [0] = "hunt",
        [1] = "scenario",
        [4] = "raid",
        [6] = "battlefield",
        [14] = "bosswave",
    };

    /// <summary>
    /// Without an option the result is a new object that isn't attached to the party, so changes
    /// made to it are lost.
    /// </summary>
    public static PARTY_OPTION GetPartyOption() => GetPartyInfo().party_option ?? new();

    /// <summary>
    /// Copies from the party into the argument, not the other way round, and leaves the argument's
    /// other fields alone.
    /// </summary>
    public static void CopyPartyOption(PARTY_OPTION option)
    {
        var held = GetPartyOption();
        (option.access_type, option.match_id, option.require_power) = (held.access_type, held.match_id, held.require_power);
    }

    static TData_PartyPurposeSet? PurposeRow(int matchId) => GExcelTableMgr.PartyPurposeSetTable.TryGetData(matchId);

    static TData_PartyPurposeSet[] Purposes => GExcelTableMgr.PartyPurposeSetTable.arrayData;

    /// <summary>
    /// IsParty comes first because GetPartyOption returns a default option when there is none, and
    /// its match_id would still be looked up.
    /// </summary>
    public static TData_PartyPurposeSet? GetPartyPurpose() => IsParty() ? PurposeRow(GetPartyOption().match_id) : null;

    public static TData_PartyPurposeSet? GetPartyPurpose(PARTY_INFO partyInfo) =>
        partyInfo?.party_option is { } option ? PurposeRow(option.match_id) : null;

    /// <summary>
    /// If several rows share a zone, the first in table order is returned.
    /// </summary>
    public static TData_PartyPurposeSet? GetPartyPurposeByZoneID(int zoneID) => Array.Find(Purposes, row => row.ZoneID == zoneID);

    /// <summary>One row for each category; the table has several.</summary>
    public static List<TData_PartyPurposeSet> GetListPurposeCategoryAll() => FirstOfEach(_ => true);

    /// <summary>
    /// A category whose first row is locked is represented by its first selectable one, and is left
    /// out if there is none.
    /// </summary>
    public static List<TData_PartyPurposeSet> GetListPurposeCategoryEnable() => FirstOfEach(IsPurposeSelectable);

    public static List<TData_PartyPurposeSet> GetListPurposeDungeonAll(int categoryIndex) =>
        [.. Purposes.Where(row => row.InstanceType == categoryIndex)];

    public static List<TData_PartyPurposeSet> GetListPurposeDungeonEnable(int categoryIndex) =>
        GetListPurposeDungeonAll(categoryIndex).FindAll(IsPurposeSelectable);

    /// <summary>
    /// Compares a row only with the last one added, so the rows of a category must be adjacent in
    /// the table: types 1, 1, 4 give two rows, but 1, 4, 1 would give three.
    /// </summary>
    static List<TData_PartyPurposeSet> FirstOfEach(Predicate<TData_PartyPurposeSet> wanted)
    {
        var rows = new List<TData_PartyPurposeSet>();
        foreach (var row in Purposes)
            if ((rows.Count == 0 || rows[^1].InstanceType != row.InstanceType) && wanted(row))
                rows.Add(row);
        return rows;
    }

    /// <summary>Whether the purpose can be chosen. Instances are unlocked by the main quests.</summary>
    public static bool IsPurposeSelectable(TData_PartyPurposeSet pData) =>
        pData != null
        && (
            pData.InstanceType == 0
            || GExcelTableMgr.ZoneUnlockQuestTable.TryGetData(pData.ZoneID, GetCurrentPlayerClassId_Int()) is { } unlock
                && ConstQuest.IsUnLockQuest(unlock.UnlockQuestID, unlock.UnLockQuestObjID)
        );

    /// <summary>
    /// Returns 0 for an unknown purpose, for category 0, and when the zone has no row for its
    /// default difficulty.
    /// </summary>
    public static int GetPartyPurposeMinMember(int purposeID) =>
        PurposeRow(purposeID) is { InstanceType: not 0 } row
            ? GExcelTableMgr
                .ZoneInstanceDifficultyTable.TryGetData(row.ZoneID, ConstDungeon.GetPartyDungeonDefaultDifficulty(row.ZoneID))
                ?.MinPlayer
                ?? 0
            : 0;

    public static string GetPurposeCategoryIconName(int iCategory) =>
        PurposeIcons.TryGetValue(iCategory, out var icon) ? "07_icon_" + icon : "";

    /// <summary>Called when the leader has changed the party's purpose. If the new one costs an entry fee, the member is asked whether to
    /// stay.</summary>
    public static void ShowPartyCategoryChangePopup(int prevPurposeID, int afterPurposeID)
    {
        if (
            JudgeMyPositionState() != ePartyPosition.Participant
            || PurposeRow(prevPurposeID) is not { } before
            || PurposeRow(afterPurposeID) is not { } after
            || before.InstanceType == after.InstanceType
        )
            return;
        // Sounds for any change of category that gets this far; a change to a raid, for example,
        // ends after the sound, without a question.
        SoundMgr.instance.PlaySoundEffect("UI_Goodnews");
        if (
            after.InstanceType != (int)eInstanceType.BossWave
            || GExcelTableMgr.ZoneInstanceDifficultyTable.TryGetData(after.ZoneID, 1) is not { } difficulty
        )
            return;
        GameMsgCore.instance.Show_GameMsgBox(
            GetLanguageText("UI_System_Notice"),
            StringFormatKey("UI_PartyMatch_Popup_CashDungeonEnter", difficulty.DungeonEnterCostAmount),
            eMsgBoxType.YesNo,
            (_, isYes) =>
            {
                // Only a No sends a request; after a Yes the member simply stays.
                if (!isYes)
                    GamePacket.instance.SendReq_LeaveParty();
            },
            strBtn2: GetLanguageText("UI_PartyMatch_Button_PartyLeave")
        );
        // Keep the hero in the party if a cutscene or a zone change closes the popup.
        Screen.QuestionLastsWhile(IsParty, silence: true);
    }
}
