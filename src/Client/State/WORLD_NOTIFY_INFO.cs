/*
 * Wraps one notice packet, notes the local time at construction, and builds the text and the chat
 * line on first use. A click is handled by message type: a boss appearance leads to a teleport
 * offer, equipment and enchant notices open an item tip, and pet race notices ask about joining.
 * The teleport offer first consults the shared notice log, so what an old line does depends on
 * newer notices.
 */
#nullable enable
namespace Vandor.Client;

/// <summary>World notice, also shown as a chat line. Clicking it offers a teleport there or shows the item that it is about.</summary>
public sealed class WORLD_NOTIFY_INFO(PACKET_WORLD_NOTIFY pkt)
{
    public DateTime time { get; } = GTimeMgr.GetNow_Local();
    public PACKET_WORLD_NOTIFY basePkt => pkt;

    string cachedMessage = "";
    CHAT_INFO? cachedChatInfo;

    /// <summary>
    /// Empty means not built yet. Once built, the text stays the same for the life of the notice.
    /// </summary>
    public string ToStringMessage() => cachedMessage.Length > 0 ? cachedMessage : cachedMessage = GetWorldMsg(pkt);

    public CHAT_INFO? ToChatInfo()
    {
        // The chat line carries the current player's id, so without a player the result is null.
        // Nothing is cached in that case, and a later call tries again.
        var me = GetCurrentPlayer();
        if (cachedChatInfo == null && me != null)
            cachedChatInfo = new CHAT_INFO
            {
                charID = me._charId,
                message = ToStringMessage(),
                receiveTime = time,
                showTime = true,
                isNotChatMessage = true,
                onClickChat = OnClick,
            };
        return cachedChatInfo;
    }

    /// <summary>
    /// Message types not listed here ignore the click.
    /// </summary>
    public void OnClick(Widget tapped)
    {
        switch (pkt.msg_type)
        {
            case WORLD_NOTIFY_TYPE.WORLD_NOTIFY_FIELD_BOSS_APPEAR:
                OfferTheWay();
                break;
            case WORLD_NOTIFY_TYPE.WORLD_NOTIFY_EQUIPMENT_GET or WORLD_NOTIFY_TYPE.WORLD_NOTIFY_ENCHANT_SUCCESS:
                ShowItem(tapped, pkt.level);
                break;
            case WORLD_NOTIFY_TYPE.WORLD_NOTIFY_ENCHANT_FAIL:
                // Shows the item two levels below the packet's level, but never below zero: level
                // 7 gives 5, level 1 gives 0.
                ShowItem(tapped, Math.Max(0, pkt.level - 2));
                break;
            case WORLD_NOTIFY_TYPE.WORLD_NOTIFY_PET_RACE_START
            or WORLD_NOTIFY_TYPE.WORLD_NOTIFY_PET_RACE_REMAIN_TIME
            or WORLD_NOTIFY_TYPE.WORLD_NOTIFY_PET_RACE_END:
                OfferTheRace();
                break;
        }
    }

    void ShowItem(Widget tapped, int enchant)
    {
        // An item id without a table row shows no tip.
        if (tapped != null && GExcelTableMgr.ItemTable.TryGetData(pkt.entity_id) is { } item)
            Screen.ShowItemTip(item, enchant, tapped);
    }

    static void OfferTheRace() =>
        GameMsgCore.Ask(
            GetLanguageText("UI_System_Notice"),
            GetLanguageText("UI_Warp_DungeonsPosition"),
            () => ConstDungeon.QuickStartMatchingPartyCheck(ConstPetRace.PetRaceZoneNumber, 1, 0)
        );

    /// <summary>The latest notice that this boss has appeared or fallen in this channel.</summary>
    WORLD_NOTIFY_INFO? LatestNews =>
        ConstSocial
            .GetAllWorldNotifyLog()
            .FindLast(news =>
                news.basePkt.msg_type is WORLD_NOTIFY_TYPE.WORLD_NOTIFY_FIELD_BOSS_APPEAR or WORLD_NOTIFY_TYPE.WORLD_NOTIFY_FIELD_BOSS_CLEAR
                && (news.basePkt.entity_id, news.basePkt.channel) == (pkt.entity_id, pkt.channel)
            );

    /// <summary>Offers a teleport to the field boss, for a scroll or Tolens.</summary>
    void OfferTheWay()
    {
        // A player who clicks an old line must not pay for the way to a dead boss.
        if (LatestNews is { basePkt.msg_type: WORLD_NOTIFY_TYPE.WORLD_NOTIFY_FIELD_BOSS_CLEAR } fall)
        {
            // Reached only if the last logged notice for this boss and channel is a clear. After
            // appear, clear, appear, the last one is an appearance, so even the oldest line offers
            // the teleport again.
            GameMsgCore.instance.Show_GameMsgNotice(fall.ToStringMessage());
            return;
        }
        // Without a zone, its map data or a placement of the boss there is no destination, so the
        // click ends silently.
        var zone = ConstMinimap.GetFieldBossZoneId(pkt.entity_id);
        if (zone < 1 || ConstMinimap.GetZoneInfo(zone) is not { } map || !map.GetEntiyPosAndRot(pkt.entity_id, out var place, out _))
            return;
        // The notice's own channel is sent along, because the log check above was made for that
        // channel only.
        ConstTeleport.Ask(() => GamePacket.instance.SendReq_TeleportToDestination(zone, Convert_CoordinateInfo(place), false, pkt.channel));
    }
}

public partial interface IScreen
{
    void ShowItemTip(TData_Item item, int enchant, Widget beside);
}
