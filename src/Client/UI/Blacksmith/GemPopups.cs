/*
 * Holds the popups for working on gems and sockets. Those based on SmithPopup start a new
 * SmithWork for one item and draw it in a SmithView. PopupGemInfo shows a single gem, loose or in
 * a socket, and its buttons close it before they go on: to the smithy window for attaching, to the
 * server for removing, or to the popups for levelling up and composing. It keeps the item and
 * socket it was opened with and looks the item up again at each refresh.
 */
namespace Vandor.Client;

/// <summary>Base class of popups that offer a single smith work.</summary>
public abstract class SmithPopup<T> : ZonePopup<T>
    where T : SmithPopup<T>
{
    public SmithView view;

    protected SmithWork Work { get; private set; }

    /// <summary>
    /// The item is taken before the socket is chosen, and both before the first Draw, so the view
    /// starts with the full choice. Sent is set to close the popup. A null item opens nothing.
    /// </summary>
    protected static void Open(SmithWork work, ITEM_INFO item, int socket)
    {
        if (item == null || !Self.Is(out var popup))
            return;
        work.Take(item, eSmithList.Equipment);
        work.Choose(socket);
        popup.Work = work;
        work.Sent = popup.CloseSelf;
        popup.Show();
        popup.view.Draw(work);
    }

    /// <summary>
    /// Work is null until Open has run once, so a refresh before that draws nothing.
    /// </summary>
    public override void PopupRefresh()
    {
        if (Work != null)
            view.Draw(Work);
    }
}

public sealed class PopupGemSocketAdd : SmithPopup<PopupGemSocketAdd>
{
    public static void Open(ITEM_INFO item) => Open(new SocketDrilling(), item, 0);
}

public sealed class PopupGemSocketChange : SmithPopup<PopupGemSocketChange>
{
    public static void Open(ITEM_INFO item, int socket) => Open(new SocketColouring(), item, socket);
}

public sealed class PopupGemLevelUp : SmithPopup<PopupGemLevelUp>
{
    /// <summary>Opens for a loose gem, or for the gem in that socket of a piece of equipment.</summary>
    public static void Open(ITEM_INFO item, int socket) => Open(new GemLevelling(), item, socket);
}

public sealed class PopupGemCompose : SmithPopup<PopupGemCompose>
{
    public static void Open(ITEM_INFO item, int socket) => Open(new GemComposing(), item, socket);
}

/// <summary>Popup that shows a gem's stats and offers to attach, remove, level up or compose it.</summary>
public sealed class PopupGemInfo : ZonePopup<PopupGemInfo>
{
    public ItemSlotEquip cell;
    public Label txt_name,
        txt_level,
        txt_desc,
        txt_stats;
    public CurrencyValue_slot price;
    public Button btn_attach,
        btn_remove_gem_socket,
        btn_level_up,
        btn_compose;

    ITEM_INFO _item;
    int _socket,
        _cost;

    /// <summary>
    /// Tells the two uses of _item apart: the gem itself, or the piece of equipment that holds it.
    /// </summary>
    bool IsLoose => ConstItem.GetItemData(_item) is { ItemType: (int)eItemType.Gem };

    /// <summary>Opens for a loose gem (socket 0), or for the gem in that socket of a piece of equipment.</summary>
    public static void Open(ITEM_INFO item, int socket)
    {
        if (!Self.Is(out var popup))
            return;
        (popup._item, popup._socket) = (item, socket);
        popup.Show();
        popup.PopupRefresh();
    }

    public override void PopupRefresh()
    {
        if (_item == null)
            return;
        // The item may have left the bag since the popup opened.
        if (ConstItem.GetItemInfoBySN(_item.serial_number) is not { } item)
        {
            CloseSelf();
            return;
        }
        _item = item;
        // Null for a loose gem and for a socket index that the piece does not have. The latter
        // gives item id 0 below, and an id without a row in both tables closes the popup.
        var socket = IsLoose ? null : item.socket_info_list.Find(other => other.index == _socket);
        // A socketed gem gets a temporary item, so both cases are drawn by the same code. It has
        // no serial number of its own, so the button handlers use _item instead.
        var gem = IsLoose ? item : new ITEM_INFO { item_id = socket?.item_id ?? 0, equipment_level = socket?.item_level ?? 0 };
        if (
            GExcelTableMgr.ItemTable.TryGetData(gem.item_id) is not { } row
            || GExcelTableMgr.ItemGemTable.TryGetData(gem.item_id) is not { } data
        )
        {
            CloseSelf();
            return;
        }
        cell.SetItemInfo(gem, false, true);
        txt_name.Text = ConstItem.GetItemColorName(row);
        txt_level.Text = $"{GetLanguageText("ItemData_Gem_Level")} {gem.equipment_level}";
        txt_desc.Text = GetLanguageText(row.Descriptions);
        txt_stats.Text = GemWork.StatsText(GemWork.StatsOf(socket, gem.item_id, gem.equipment_level));
        // The gem board counts only while the smithy is visible; otherwise board is null and the
        // attach button is hidden.
        var board =
            BlacksmithUIWnd2.instance.Is(out var window) && window.Owner.ActiveInHierarchy
                ? (GemBoard2)window.WorkOf(eBlacksmithTabType2.Gem)
                : null;
        _cost = data.UnsocketGoldCost;
        // Needs a chosen piece with at least one socket. If all its sockets are filled, the button
        // stays visible and is given the reason.
        btn_attach.Owner.SetActive(IsLoose && board?.Piece is { socket_info_list.Count: > 0 });
        WhyNot.Set(btn_attach, board?.HasEmptySocket ?? false, "UI_Smith_NoEmptySocket");
        btn_remove_gem_socket.Owner.SetActive(!IsLoose);
        WhyNot.Set(btn_remove_gem_socket, Reasons.Unpaid((int)eCurrencyType.Currency_Gold, _cost));
        price.Owner.SetActive(!IsLoose);
        price.SetData(new((int)eCurrencyType.Currency_Gold, _cost));
        // The two buttons exclude each other: with a maximum of 5, level 4 offers levelling up,
        // and level 5 offers composing if the gem has an entry in the compose table.
        btn_level_up.Owner.SetActive(gem.equipment_level < data.MaxGemLevel);
        btn_compose.Owner.SetActive(gem.equipment_level >= data.MaxGemLevel && GExcelTableMgr.GemComposeTable.IsValidData(gem.item_id));
    }

    /// <summary>
    /// Agreeing only marks the gem as waiting on the board; it goes into a socket when the player
    /// taps one in the smithy.
    /// </summary>
    [Callable]
    public void OnClick_Attach()
    {
        CloseSelf();
        var window = BlacksmithUIWnd2.instance;
        PopupConfirmPeriod.Ask(
            eItemChangeType.Equip_EquipGem,
            window.WorkOf(eBlacksmithTabType2.Gem).Piece,
            () => window.SetAttach(_item.serial_number)
        );
    }

    /// <summary>
    /// The serial number is that of the equipment, and _socket says which gem to remove. _cost is
    /// the price found by the last refresh.
    /// </summary>
    [Callable]
    public void OnClick_RemoveGemSocket()
    {
        CloseSelf();
        AnalysisMgr.Event_Blacksmith_GemRemove((int)eCurrencyType.Currency_Gold, _cost);
        GamePacket.instance.SendReq_RemoveGemSocketEquipmentItem(_item.serial_number, _socket);
        Unanswered.ShowWait();
    }

    [Callable]
    public void OnClick_LevelUp()
    {
        CloseSelf();
        PopupGemLevelUp.Open(_item, _socket);
    }

    [Callable]
    public void OnClick_Compose()
    {
        CloseSelf();
        PopupGemCompose.Open(_item, _socket);
    }
}
