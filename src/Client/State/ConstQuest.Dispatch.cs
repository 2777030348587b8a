/*
 * Reads my hero's dispatch missions from the character info and answers how long one still runs
 * and which items are away on it. A mission holds only serial numbers: SentOn resolves them to
 * items, and GetDispatchTargetType sorts these into pets, transformations and mounts by their row
 * in the item table. Nothing here changes a mission.
 */
#nullable enable
namespace Vandor.Client;

// Dispatch missions, on which pets, transformations and mounts are sent out.
public static partial class ConstQuest
{
    /// <summary>States of a dispatch mission.</summary>
    public const int DispatchNone = -1,
        DispatchIdle = 0,
        DispatchUnderWay = 1,
        DispatchFinished = 2;

    static readonly string[] PetTypes = ["", "Attack", "Defense", "Support"];

    public static List<DISPATCH_MISSION_INFO> GetDispatchInfoList() => GetMyCharInfo()._dispatchInfoList;

    public static DISPATCH_MISSION_INFO? GetDispatchInfoById(int dispatchId) =>
        GetDispatchInfoList().Find(info => info.dispatch_mission_id == dispatchId);

    /// <summary>
    /// Returns -1 when there is nothing to count down, as without a record or with a start or end
    /// time of 0. Time that has run out gives 0.
    /// </summary>
    public static int GetDispatchLeftTimeSeconds(DISPATCH_MISSION_INFO info)
    {
        if (info == null || info.end_time == 0 || info.start_time == 0)
            return -1;
        var left = GTimeMgr.SecondsUntil(info.end_time);
        return left < 0 ? 0
            : info.start_type == DISPATCH_MISSION_START_TYPE.DISPATCH_MISSION_START_NONE ? -1
            : left;
    }

    public static eDispatchTargetType GetDispatchTargetType(ITEM_INFO iInfo) =>
        iInfo == null ? eDispatchTargetType.None : GetDispatchTargetType(GExcelTableMgr.ItemTable.TryGetData(iInfo.item_id)!);

    /// <summary>
    /// A null row is read as item type 0, so an item missing from the table doesn't throw here.
    /// </summary>
    public static eDispatchTargetType GetDispatchTargetType(TData_Item itemData) =>
        (eItemType)(itemData?.ItemType ?? 0) switch
        {
            eItemType.Mount => eDispatchTargetType.Mount,
            eItemType.Pet => eDispatchTargetType.Pet,
            eItemType.Changeform => eDispatchTargetType.ChangeForm,
            _ => eDispatchTargetType.None,
        };

    /// <summary>
    /// Lazy: the items are looked up anew at each enumeration.
    /// </summary>
    static IEnumerable<ITEM_INFO?> SentOn(DISPATCH_MISSION_INFO dInfo) => dInfo.serial_number_list.Select(ConstItem.GetItemInfoBySN);

    /// <summary>Pets and transformations sent out on a mission. An entry is null if the item has expired meanwhile.</summary>
    public static List<ITEM_INFO?> GetDispatchTargetInfo(DISPATCH_MISSION_INFO dInfo) =>
        [
            .. SentOn(dInfo)
                .Where(static item =>
                    item == null || GetDispatchTargetType(item) is eDispatchTargetType.Pet or eDispatchTargetType.ChangeForm
                ),
        ];

    /// <summary>
    /// Entries without an item are skipped, since their type can't be known; an expired mount
    /// therefore gives null here.
    /// </summary>
    public static ITEM_INFO? GetDispatchMountInfo(DISPATCH_MISSION_INFO dInfo) =>
        SentOn(dInfo).FirstOrDefault(static item => item != null && GetDispatchTargetType(item) == eDispatchTargetType.Mount);

    /// <summary>
    /// The range check keeps the index inside PetTypes: 2 gives UI_DispatchMission_PetType_Defense,
    /// while 4 never reaches the array.
    /// </summary>
    public static string GetStringDispatchTargetType(int iType) =>
        iType is >= 1 and <= 3 ? "UI_DispatchMission_PetType_" + PetTypes[iType] : "";

    /// <summary>Highest unlocked mission level. Each success on it unlocks the next.</summary>
    public static long OpenDispatchLevel =>
        1 + GetMissionObjectiveValue((int)ConstDataMgr.GetDesignerConfigValue("DispatchMission_OpenMission", 337));
}

public enum eDispatchTargetType
{
    None,
    Pet,
    ChangeForm,
    Mount,
}
