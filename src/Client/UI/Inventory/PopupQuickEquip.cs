/*
 * Suggests equipment that is better than what is worn, in two separate popups. CheckNewEquipment
 * filters new items and passes them to Offer, which keeps the best one for each equipment type in
 * mQuickEquipItemInfoList and queues a Find entry in ScreenQueue if the popup is hidden. When its
 * turn comes, ShowFirst presents the head of the list and starts a countdown; equipping, closing
 * or running out of time removes that item and moves on to the next, until an empty list hides the
 * popup. PopupAutoEquip instead gets complete lists of current and next items, and requests all
 * changes at once.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>Popup that offers to equip a new item that beats the equipped one. It closes by itself after some seconds.</summary>
public sealed class PopupQuickEquip : BasePopup
{
    public ItemSlotEquip slot;
    public Label txt_item_name,
        txt_power;

    sealed class Find(PopupQuickEquip popup) : ScreenEntry
    {
        public override eAllowed Kind => eAllowed.Finds;
        public override bool IsShown => popup != null && popup.Owner.Active;

        public override void Show()
        {
            // Items can be sold or equipped while the entry waits in the queue, and the popup's
            // own timer doesn't run while it is hidden. If nothing is left, ShowFirst keeps it
            // hidden.
            popup.mQuickEquipItemInfoList.RemoveAll(static item => !IsOffer(item));
            popup.ShowFirst();
        }

        public override bool Withdraw()
        {
            // The tutorial on equipping items points at this popup.
            if (PopupTutorial2.IsTutorial_QuickEquip())
                return false;
            // Hiding the popup runs OnDisabled, which empties the list. The offers are therefore
            // copied first and put back afterwards, ready to be shown again.
            List<ITEM_INFO> offers = [.. popup.mQuickEquipItemInfoList];
            popup.Owner.SetActive(false);
            popup.mQuickEquipItemInfoList.AddRange(offers);
            return true;
        }
    }

    /// <summary>
    /// Offer keeps at most one item for each equipment type. The head is the item on show.
    /// </summary>
    readonly List<ITEM_INFO> mQuickEquipItemInfoList = [];
    /// <summary>
    /// Whether the tutorial was running when Dismiss last looked.
    /// </summary>
    bool _isExplained;

    // The popup isn't registered as open: keys keep their function, and the back key ignores it.
    protected override void OnEnabled() => Repeat(PopupRefresh, 0.5f, 0.5f);

    protected override void OnDisabled()
    {
        Cancel(PopupRefresh);
        InitReservedList();
    }

    public void InitReservedList()
    {
        mQuickEquipItemInfoList.Clear();
        Cancel(Dismiss);
    }

    /// <summary>
    /// ShowFirst is called only if something was removed. It restarts the countdown, so calling it
    /// on every tick would keep the popup from ever timing out.
    /// </summary>
    public override void PopupRefresh()
    {
        // The item was equipped or sold elsewhere, or a better one is worn now.
        if (mQuickEquipItemInfoList.RemoveAll(item => !IsOffer(item)) > 0)
            ShowFirst();
    }

    /// <summary>
    /// The item is looked up again by serial number and judged by the bag's current entry, so one
    /// that has left the bag is no longer an offer.
    /// </summary>
    static bool IsOffer(ITEM_INFO item) =>
        ConstItem.GetItemInfoBySN(item.serial_number) is { } held
        && !ConstItem.IsHaveEquipItem(held.serial_number)
        && ConstItem.IsBetterThanWorn(held);

    public static void CheckNewEquipment(List<ITEM_INFO> newItemList)
    {
        // Swaps the received entries for those in the bag. The lookup gives null for an item that
        // isn't there, so null is tested before IsOffer reads the serial number.
        var found = newItemList
            .ConvertAll(item => ConstItem.GetItemInfoBySN(item.serial_number))
            .FindAll(item => item != null && IsOffer(item));
        if (found.Count > 0 && PopupUIWnd.TryGetPopupUI<PopupQuickEquip>(nameof(PopupQuickEquip)).Is(out var popup))
            popup.Offer(found);
    }

    void Offer(List<ITEM_INFO> found)
    {
        isCreatedOrSet();
        // Remembered before merging, to tell below whether the item on show was replaced.
        var first = mQuickEquipItemInfoList.FirstOrDefault();
        foreach (var item in found)
        {
            // Offer only the best item for each equipment slot.
            var type = ConstItem.GetEquipmentType(item.item_id);
            // With a helmet of strength 100 pending, one of 120 takes over its place in the list,
            // while one of 90 or another of 100 is dropped.
            var pending = mQuickEquipItemInfoList.FindIndex(known => ConstItem.GetEquipmentType(known.item_id) == type);
            if (pending < 0)
                mQuickEquipItemInfoList.Add(item);
            else if (ConstItem.GetStrength(item) > ConstItem.GetStrength(mQuickEquipItemInfoList[pending]))
                mQuickEquipItemInfoList[pending] = item;
        }
        // If the head is unchanged, new offers wait behind it and its countdown goes on. A hidden
        // popup needs only one queued entry, because that entry shows whatever the list holds by
        // then. Index 0 exists, since found is never empty here.
        if (Owner.Active && first != mQuickEquipItemInfoList[0])
            ShowFirst();
        else if (!Owner.Active && !ScreenQueue.IsWaiting(static entry => entry is Find))
            ScreenQueue.Add(new Find(this));
    }

    void ShowFirst()
    {
        // Stops the countdown of the item before, so that the next one gets its full time.
        Cancel(Dismiss);
        if (mQuickEquipItemInfoList is not [var item, ..])
        {
            Owner.SetActive(false);
            return;
        }
        if (!Owner.Active)
        {
            Owner.SetActive(true);
            OpenMotion.Play(Owner);
        }
        // The second click of a double click was meant for the item before.
        if (slot._itemInfo != item)
            TouchArea.ShowAnew(Owner);
        slot.SetItemInfo(item, true, true);
        txt_item_name.Text = ConstItem.GetItemColorName(ConstItem.GetItemData(item));
        // The worn item's power is derived from the two: a power of 1,200 with a gain of 150 reads
        // "1,050 → 1,200".
        var (power, gain) = (ConstItem.GetBattlePowerByItemInfo(item), ConstItem.GetBattlePowerGain(item));
        txt_power.Text = string.Create(
            CultureInfo.InvariantCulture,
            $"{GetLanguageText("StatType_BattlePower")} {power - gain:#,##0} [8fe08a]→ {power:#,##0}[-]"
        );
        Delay(Dismiss, Stays);
    }

    /// <summary>
    /// In seconds, and at least 1, so a configured 0 doesn't close the popup at once.
    /// </summary>
    static float Stays => Math.Max(1, (float)ConstDataMgr.GetDesignerConfigValue("AutoEquipTime", 10));

    // Closes the popup when its time is up. During the tutorial about it the time doesn't run, and starts over afterwards.
    void Dismiss()
    {
        // While the tutorial runs, this looks again every 0.5 seconds. The first call after it
        // ends still has was = true and starts one full wait; the call after that closes.
        var (was, now) = (_isExplained, PopupTutorial2.IsTutorial_QuickEquip());
        _isExplained = now;
        if (was || now)
            Delay(Dismiss, now ? 0.5f : Stays);
        else
            OnClick_Close();
    }

    public void RemoveFromList(long serialNumber)
    {
        mQuickEquipItemInfoList.RemoveAll(item => item.serial_number == serialNumber);
        ShowFirst();
    }

    [Callable]
    public void OnClick_Equip()
    {
        if (mQuickEquipItemInfoList is not [var item, ..])
            return;
        // An item that is already worn needs no request. Either way it leaves the list at once,
        // without waiting for the server's answer.
        if (!ConstItem.IsHaveEquipItem(item.serial_number))
            GamePacket.instance.SendReq_AttachEquipmentItem(item.serial_number);
        RemoveFromList(item.serial_number);
    }

    /// <summary>
    /// Turns down only the item on show, so the next offer may appear. With an empty list nothing
    /// is removed and ShowFirst hides the popup. Dismiss ends here too.
    /// </summary>
    [Callable]
    public void OnClick_Close() => RemoveFromList(mQuickEquipItemInfoList.FirstOrDefault()?.serial_number ?? 0);
}

/// <summary>Popup that lists all items that beat the equipped ones, and equips them with one click.</summary>
public sealed class PopupAutoEquip : BasePopup
{
    public UIScrollViewRecycle list;
    public Label txt_battle_power_change;

    List<ITEM_INFO> lstAutoEquipList = [];

    /// <summary>
    /// The lists are matched by position, so both need the same order of slots. A serial number of
    /// 0 stands for an empty slot and counts as no power: 100 and empty against 150 and 80 gives a
    /// gain of 130.
    /// </summary>
    public void InitPopup(List<ITEM_INFO> lstCurEquipId, List<ITEM_INFO> lstNextEquipId)
    {
        isCreatedOrSet();
        PopupUIMgr.instance.OpenPopup(Owner);
        // A copy, so OnClick_Ok equips what was listed even if the caller changes its list
        // meanwhile.
        lstAutoEquipList = [.. lstNextEquipId];
        static int Power(ITEM_INFO item) => item.serial_number > 0 ? ConstItem.GetBattlePowerByItemInfo(item) : 0;
        list.Show(
            [.. lstCurEquipId.Zip(lstNextEquipId)],
            (row, pair) =>
            {
                Fill(row, "Current", pair.First, Power(pair.First));
                Fill(row, "Next", pair.Second, Power(pair.Second));
            }
        );
        var gain = lstNextEquipId.Sum(Power) - lstCurEquipId.Sum(Power);
        txt_battle_power_change.Text = string.Create(CultureInfo.InvariantCulture, $"[01c8ff]▲{gain:#,##0}");
    }

    static void Fill(SceneObject row, string side, ITEM_INFO item, int power)
    {
        var isThere = item.serial_number > 0;
        var slot = GUtilCore.GetChild<ItemSlotEquip>(row, side + "/slot_item");
        if (isThere)
            slot.SetItemInfo(item, true, true);
        else
            slot.Clear();
        GUtil.SetUILabelText(
            row,
            side + "/txt_name",
            isThere
                ? ConstItem.GetItemColorName(ConstItem.GetItemData(item)) + (item.enchant_level > 0 ? $" +{item.enchant_level}" : "")
                : $"{BBC_COLOR_IDLE}{GetLanguageText("UI_Inventory_AutoEquip_NoneEquipment")}[-]"
        );
        GUtil.SetUILabelText(row, side + "/txt_power", power.ToString("#,##0", CultureInfo.InvariantCulture));
    }

    [Callable]
    public void OnClick_Ok()
    {
        foreach (var item in lstAutoEquipList)
            GamePacket.instance.SendReq_AttachEquipmentItem(item.serial_number);
        // Emptied so that a second click sends nothing.
        lstAutoEquipList = [];
        CloseSelf();
    }

    [Callable]
    public void OnClick_Close() => CloseSelf();
}
