/*
 * Rebuilds, on each tick of a repeating timer, the list of potions from the item list whose first
 * link is a consumption slot, then requests the use of those whose status effect is missing. The
 * timer runs only while the component is enabled. Other code can ask through the static methods
 * whether an item is registered, listed or has its buff active.
 */
namespace Vandor.Client;

/// <summary>Component that uses the potions chosen by the player again when their buffs have ended. It checks them once a second.</summary>
public sealed class AutoUseItemMgr : Component
{
    const int mAutoUseSlotCount = 20,
        // Seconds to wait for the server's answer before requesting the same potion again.
        Patience = 3;

    readonly record struct AutoUseItem(int itemId, long sn);

    static AutoUseItemMgr _instance;

    static void ResetStatics() => _instance = null;

    public static AutoUseItemMgr instance => _instance;

    readonly List<AutoUseItem> mAutoUseItemList = [];
    /// <summary>
    /// Maps a status effect ID, not an item ID, to the Clock.Real time before which it isn't
    /// requested again. Potions with the same effect therefore share one wait.
    /// </summary>
    readonly Dictionary<int, double> _asked = [];

    protected override void OnCreated() => _instance = this;

    protected override void OnEnabled() => Repeat(AutoUseItemCheckTimer, 1, 1);

    protected override void OnDisabled() => Cancel(AutoUseItemCheckTimer);

    /// <summary>
    /// Looks only at the first link; an item with no links doesn't match.
    /// </summary>
    public static bool IsRegistered(ITEM_INFO item) =>
        item.symboliclink_info_list is [{ symboliclink_category: SYMBOLICLINK_CATEGORY.CONSUMPTION } link, ..]
        && link.slot is >= 1 and <= mAutoUseSlotCount;

    public void SetAutoUseItem()
    {
        mAutoUseItemList.Clear();
        foreach (var item in ConstItem.GetCurrentItemList())
            if (IsRegistered(item))
                mAutoUseItemList.Add(new(item.item_id, item.serial_number));
    }

    public static bool IsAutoUseItemList(long serial) => _instance != null && _instance.mAutoUseItemList.Exists(item => item.sn == serial);

    /// <summary>
    /// Null for HP and MP potions as well as for items without a potion row, so neither is used
    /// automatically.
    /// </summary>
    static TData_ItemPotion Tonic(int itemId) =>
        GExcelTableMgr.ItemPotionTable.TryGetData(itemId) is { } row
        && (ePotionType)row.PotionType is not (ePotionType.HP or ePotionType.MP)
            ? row
            : null;

    public static bool IsHaveBuff(ITEM_INFO item) =>
        item != null && Tonic(item.item_id) is { } tonic && ConstItem.IsHaveBuff(tonic.StatusEffectID);

    void AutoUseItemCheckTimer()
    {
        var me = GetCurrentPlayer();
        // Comes before the early return so that IsAutoUseItemList stays current even while my hero
        // is dead or potions are barred.
        SetAutoUseItem();
        if (
            Globals.isReconnect
            || mAutoUseItemList.Count == 0
            || me == null
            || me.IsDead()
            || GExcelTableMgr.ZoneTable.TryGetData(GetCurrentZoneID()) is not { IsPotionUsable: not 0 }
        )
            return;
        foreach (var chosen in mAutoUseItemList)
        {
            if (
                Tonic(chosen.itemId) is not { } tonic
                || ConstItem.IsHaveBuff(tonic.StatusEffectID)
                || ConstItem.GetItemInfoBySN(chosen.sn) is not { amount: > 0 } item
                || GExcelTableMgr.ItemTable.TryGetData(item.item_id) is not { } row
                || !ConstItem.CheckItemRequirement(row)
                || ConstItem.IsPotionPeaceFlag_ChaoticPoint(item.item_id)
                || Clock.Real < _asked.GetValueOrDefault(tonic.StatusEffectID)
            )
                continue;
            // Asked at 10.0, the effect is skipped until 13.0, then requested again if the buff is
            // still missing.
            _asked[tonic.StatusEffectID] = Clock.Real + Patience;
            GamePacket.instance.SendReq_UseItem(item.serial_number, 1, ITEM_CONTAINER_CATEGORY.COMMON);
        }
    }
}
