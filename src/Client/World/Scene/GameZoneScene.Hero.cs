/*
 * Handles moves between bag and account storage, lookups of other heroes, and new names. A storage
 * move changes two stores, the hero's bag through ConstItem and the account's through
 * ConstStorage. A rename arrives as an answer for my hero or as a notification about a player in
 * the zone, and both end in ShowName.
 */
namespace Vandor.Client;

// Packets about the account's storage, the details of other heroes, and renaming a hero.
public sealed partial class GameZoneScene
{
    const int CannotStore = 134150,
        TicketCategory = 10;

    void RecvAck_MoveItemStorage(PACKET_ACK_MOVE_ITEM_STORAGE packet)
    {
        // Checked before Refused, because this refusal gets its own question, whose yes opens the
        // shop at TicketCategory.
        if (packet.result == CannotStore)
        {
            GameMsgCore.instance.Show_GameMsgBoxKey(
                "UI_System_Notice",
                "SVR_ERROR_ITEM_CANNOT_MOVE_STORAGE_TIME_LIMITED",
                eMsgBoxType.YesNo,
                static (_, isYes) =>
                {
                    if (isYes)
                        Screen.OpenShop(TicketCategory);
                }
            );
            return;
        }
        if (Refused(packet.result))
            return;
        // UpdateMyItem fills this list, so it must run before the potions among the gained items
        // can go to quick slots.
        var gained = new List<ITEM_INFO>();
        ConstItem.UpdateMyItem(packet.character_item_list, gained);
        ConstItem.AutoRegisterPotion_fromGetItemList(gained);
        ConstStorage.UpdateMyStorage(packet.account_item_list);
    }

    void RecvAck_ReferenceChar(PACKET_ACK_REFERENCE_CHAR packet)
    {
        // Here a missing char_info, not a result code, means that there is no such hero.
        if (packet.char_info == null)
            Notice("GameMsgNotice_User_NotExist");
        else
            Screen.ShowCharacter(packet.char_info);
    }

    void RecvAck_RenameCharItem(PACKET_ACK_RENAME_CHAR_BY_ITEM packet)
    {
        if (Refused(packet.result) || string.IsNullOrEmpty(packet.new_name))
            return;
        // The name is held in several places: my character's info, the entry list of heroes and
        // the player object in the zone. The last two are updated only if they exist.
        GetMyCharInfo().SetCharName(packet.new_name);
        if (GetEntryCharInfoList().Find(hero => hero.char_id == GetMyCharInfo()._charId) is { } entry)
            entry.name = packet.new_name;
        if (GetCurrentPlayer() != null)
            ShowName(GetCurrentPlayer(), packet.new_name);
        GameMsgCore.instance.Show_GameMsgBoxKey("UI_System_Notice", "UI_Desc_NicknameChange_Complet");
    }

    void RecvNtf_RenameCharItem(PACKET_NFT_RENAME_CHAR_BY_ITEM packet)
    {
        if (packet.object_id > 0 && packet.new_name.Length > 0 && Zone.GetPlayerByObjectId(packet.object_id).Is(out var player))
            ShowName(player, packet.new_name);
    }

    static void ShowName(BasePlayer player, string name)
    {
        player._netObjectInfo.SetObjectName(name);
        player.RefreshHUDColor();
    }
}
