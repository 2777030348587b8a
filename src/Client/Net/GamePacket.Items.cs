/*
 * Builds the requests that act on items: store purchases, inventory and storage, equipment with
 * its sockets and gems, collections, and the market. Each method copies its arguments into a new
 * packet and passes it to Send, without looking at the inventory, so a serial number that is out
 * of date is not noticed here. Most items are named by a long serial number, which stands for one
 * particular item, while int ids stand for a kind of item, a material or an option. Lists are
 * added to the packet's own list through a collection initializer. No method waits for an answer
 * or changes local item data, so the caller must not count on the result when the call returns.
 */
namespace Vandor.Client;

public sealed partial class GamePacket
{
    // Shop and store purchases
    public void SendReq_PurchaseGoogle(
        SERVICE_PROVIDER_INFO provider,
        int goodsID,
        string packageName,
        string productId,
        string purchaseToken,
        string order_id
    ) =>
        Send(
            new PACKET_REQ_PURCHASE_GOOGLE
            {
                provider_info = provider,
                goods_id = goodsID,
                google_package_name = packageName,
                google_product_id = productId,
                google_purchase_token = purchaseToken,
                order_id = order_id,
            }
        );

    /// <summary>
    /// Differs from the Google request in what proves the purchase: receipt data and a transaction
    /// identifier in place of a purchase token and an order id. It also carries a quantity.
    /// </summary>
    public void SendReq_PurchaseApple(
        SERVICE_PROVIDER_INFO provider,
        int goodsID,
        string receipt,
        string productId,
        int quantity,
        string transaction_identifier
    ) =>
        Send(
            new PACKET_REQ_PURCHASE_APPLE
            {
                provider_info = provider,
                goods_id = goodsID,
                apple_receipt_data = receipt,
                apple_product_id = productId,
                quantity = quantity,
                transaction_identifier = transaction_identifier,
            }
        );

    /// <summary>
    /// The last four arguments are strings in a row and are passed on unchanged, so a wrong order
    /// compiles and only shows up when the request is handled.
    /// </summary>
    public void SendReq_PurchaseOneStore(
        SERVICE_PROVIDER_INFO provider,
        int goodsID,
        string txid,
        string appid,
        string signdata,
        string product
    ) =>
        Send(
            new PACKET_REQ_PURCHASE_ONESTORE
            {
                provider_info = provider,
                goods_id = goodsID,
                txid = txid,
                appid = appid,
                signdata = signdata,
                product = product,
            }
        );

    // Inventory, item use and storage
    public void SendReq_UseItem(long sn, int amount, ITEM_CONTAINER_CATEGORY itemContainerCategory) =>
        Send(
            new PACKET_REQ_USE_ITEM
            {
                serial_number = sn,
                amount = amount,
                item_container_category = itemContainerCategory,
            }
        );

    /// <summary>
    /// Each entry pairs an item with an amount, so part of a stack can be named. SendReq_BreakItem
    /// takes bare serial numbers and has no place for an amount.
    /// </summary>
    public void SendReq_SellItem(List<ITEM_AMOUNT> lstAmount) => Send(new PACKET_REQ_SELL_ITEM { item_amount = { lstAmount } });

    public void SendReq_BreakItem(List<long> lstItem) => Send(new PACKET_REQ_BREAK_ITEM { serial_number = { lstItem } });

    /// <summary>
    /// Locks and unlocks: bLock is the state wanted afterwards, not a toggle, so sending the same
    /// request twice asks for the same state. The category goes along with the serial number to say
    /// which container is meant.
    /// </summary>
    public void SendReq_LockItem(long sn, bool bLock, ITEM_CONTAINER_CATEGORY category) =>
        Send(
            new PACKET_REQ_LOCK_ITEM
            {
                item_container_category = category,
                serial_number = sn,
                is_lock = bLock,
            }
        );

    public void SendReq_ArrangeItem() => Send(new PACKET_REQ_ARRANGE_ITEM());

    public void SendReq_Extend_Expired_Time_Item(List<long> lstItemSn) =>
        Send(new PACKET_REQ_EXTEND_EXPIRED_TIME_ITEM { serial_number_list = { lstItemSn } });

    public void SendReq_CraftItem(ITEM_AMOUNT item_amount, CRAFT_TYPE type) =>
        Send(new PACKET_REQ_CRAFT_ITEM { item_amount = item_amount });

    public void SendReq_AttachConsumptionItem(long sn) => Send(new PACKET_REQ_ATTACH_CONSUMPTION_ITEM { serial_number = sn });

    public void SendReq_DetachConsumptionItem(long sn) => Send(new PACKET_REQ_DETACH_CONSUMPTION_ITEM { serial_number = sn });

    /// <summary>
    /// Sends several serial numbers in one request, where attach and detach above name one item
    /// each.
    /// </summary>
    public void SendReq_SyncConsumptionItem(List<long> lstSN) => Send(new PACKET_REQ_SYNC_CONSUMPTION_ITEM { serial_number = { lstSN } });

    /// <summary>
    /// The direction is seen from the character: isPulling true sets to_character, taking items out
    /// of storage, and false puts them in. All entries of one request move the same way, so a mixed
    /// move needs two calls.
    /// </summary>
    public void SendReq_MoveItemStorage(bool isPulling, List<ITEM_AMOUNT> lstItem) =>
        Send(new PACKET_REQ_MOVE_ITEM_STORAGE { to_character = isPulling, item_list = { lstItem } });

    public void SendReq_RemoveItem(List<ITEM_AMOUNT> lstItem) => Send(new PACKET_REQ_REMOVE_ITEM { item_amount = { lstItem } });

    // Equipment, costumes and orbs
    public void SendReq_AttachEquipmentItem(long sn) => Send(new PACKET_REQ_ATTACH_EQUIPMENT_ITEM { serial_number = sn });

    public void SendReq_DetachEquipmentItem(long sn) => Send(new PACKET_REQ_DETACH_EQUIPMENT_ITEM { serial_number = sn });

    public void SendReq_AttachCostumeItem(long sn) => Send(new PACKET_REQ_ATTACH_COSTUME_ITEM { serial_number = sn });

    public void SendReq_DetachCostumeItem(long sn) => Send(new PACKET_REQ_DETACH_COSTUME_ITEM { serial_number = sn });

    /// <summary>
    /// Both arguments are long serial numbers, so a swap compiles but exchanges the main costume
    /// and the sub costume. The same care is needed in the other methods that take a main and a sub
    /// item.
    /// </summary>
    public void SendReq_CompoundCostumeItem(long main_sn, long sub_sn) =>
        Send(new PACKET_REQ_COMPOUND_COSTUME_ITEM { main_costume_serial_number = main_sn, sub_costume_serial_number = sub_sn });

    /// <summary>
    /// Needs both the orb's serial number and orbInfo. Detaching and adding a slot send orbInfo
    /// alone, so there it must identify the target by itself.
    /// </summary>
    public void SendReq_AttachOrbItem(long sn, ORB_INFO orbInfo) =>
        Send(new PACKET_REQ_ATTACH_ORB_ITEM { serial_number = sn, orb_info = orbInfo });

    public void SendReq_DetachOrbItem(ORB_INFO orbInfo) => Send(new PACKET_REQ_DETACH_ORB_ITEM { orb_info = orbInfo });

    public void SendReq_AddOrbSlot(ORB_INFO orbInfo) => Send(new PACKET_REQ_ADD_ORB_SLOT { orb_info = orbInfo });

    /// <summary>
    /// Passes activeNum on as the index without a range check, unlike SendReq_SwitchSkillGroup,
    /// which refuses an index outside its limits.
    /// </summary>
    public void SendReq_Swap_EquipmentItem(int activeNum) => Send(new PACKET_REQ_SWAP_EQUIPMENT_ITEM { index = activeNum });

    /// <summary>
    /// levelUpCount is how many levels to gain, not the level to reach: to go from 10 to 15, pass
    /// 5.
    /// </summary>
    public void SendReq_LevelUpEquipmentItem(long sn, int levelUpCount) =>
        Send(new PACKET_REQ_LEVEL_UP_EQUIPMENT_ITEM { serial_number = sn, level_count = levelUpCount });

    /// <summary>
    /// The item is named by its serial number but the material by its item id, so the request says
    /// which kind of material to use and not which stack.
    /// </summary>
    public void SendReq_EnchantEquipmentItem(long sn, int materialItemId) =>
        Send(new PACKET_REQ_ENCHANT_EQUIPMENT_ITEM { serial_number = sn, material_item_id = materialItemId });

    public void SendReq_OptionRerollEquipmentItem(long sn, int optionId) =>
        Send(new PACKET_REQ_OPTION_REROLL_EQUIPMENT_ITEM { serial_number = sn, option_id = optionId });

    public void SendReq_MagicEnhanceCostumeItem(long sn, int materialItemId, int optionId) =>
        Send(
            new PACKET_REQ_MAGIC_ENHANCE_COSTUME_ITEM
            {
                serial_number = sn,
                material_item_id = materialItemId,
                option_id = optionId,
            }
        );

    public void SendReq_ReleaseBelongItem(long itemSN) => Send(new PACKET_REQ_RELEASE_BELONG_ITEM { serial_number = itemSN });

    public void SendReq_UpgradeEquipmentItem(long sn) => Send(new PACKET_REQ_UPGRADE_EQUIPMENT_ITEM { serial_number = sn });

    public void SendReq_ComposeEquipmentItem(long mainSN, long subSN) =>
        Send(new PACKET_REQ_COMPOSE_EQUIPMENT_ITEM { main_serial_number = mainSN, sub_serial_number = subSN });

    public void SendReq_ExchangeEquipmentItem(long sn, int exchangeItemId) =>
        Send(new PACKET_REQ_EXCHANGE_EQUIPMENT_ITEM { serial_number = sn, exchange_item_id = exchangeItemId });

    /// <summary>
    /// repair_sn is a second serial number, so the thing used for the repair is one particular
    /// item. Enchanting, by contrast, names its material by item id.
    /// </summary>
    public void SendReq_RepairEquipmentItem(long sn, long repair_sn) =>
        Send(new PACKET_REQ_REPAIR_EQUIPMENT_ITEM { serial_number = sn, repair_serial_number = repair_sn });

    public void SendReq_AddSocketEquipmentItem(long sn) => Send(new PACKET_REQ_ADD_SOCKET_EQUIPMENT_ITEM { serial_number = sn });

    public void SendReq_ChangeColorSocketEquipmentItem(long sn, int socketIndex) =>
        Send(new PACKET_REQ_CHANGE_COLOR_SOCKET_EQUIPMENT_ITEM { serial_number = sn, socket_index = socketIndex });

    /// <summary>
    /// Three things are named: sn is the equipment, gemSN the loose gem and socketIndex the socket
    /// it goes into. Both serial numbers are long, so keep their order.
    /// </summary>
    public void SendReq_InsertGemSocketEquipmentItem(long sn, long gemSN, int socketIndex) =>
        Send(
            new PACKET_REQ_INSERT_GEM_SOCKET_EQUIPMENT_ITEM
            {
                serial_number = sn,
                gem_serial_number = gemSN,
                socket_index = socketIndex,
            }
        );

    /// <summary>
    /// The gem has no serial number in this request; the equipment and the socket index together
    /// point to it.
    /// </summary>
    public void SendReq_RemoveGemSocketEquipmentItem(long sn, int socketIndex) =>
        Send(new PACKET_REQ_REMOVE_GEM_SOCKET_EQUIPMENT_ITEM { serial_number = sn, socket_index = socketIndex });

    /// <summary>
    /// For a gem that sits in a socket, so sn is the equipment's serial number. A loose gem is
    /// levelled with SendReq_LevelUpGemItem, where sn is the gem itself.
    /// </summary>
    public void SendReq_LevelUpGemSocketEquipmentItem(long sn, int socketIndex, int levelUpCount) =>
        Send(
            new PACKET_REQ_LEVEL_UP_GEM_SOCKET_EQUIPMENT_ITEM
            {
                serial_number = sn,
                socket_index = socketIndex,
                level_count = levelUpCount,
            }
        );

    public void SendReq_LevelUpGemItem(long sn, int levelUpCount) =>
        Send(new PACKET_REQ_LEVEL_UP_GEM_ITEM { serial_number = sn, level_count = levelUpCount });

    /// <summary>
    /// Combines the gem in the given socket with the loose gem gemSN. SendReq_ComposeGemItem does
    /// the same for two loose gems and therefore needs no socket.
    /// </summary>
    public void SendReq_ComposeGemSocketEquipmentItem(long sn, long gemSN, int socketIndex) =>
        Send(
            new PACKET_REQ_COMPOSE_GEM_SOCKET_EQUIPMENT_ITEM
            {
                serial_number = sn,
                gem_serial_number = gemSN,
                socket_index = socketIndex,
            }
        );

    public void SendReq_ComposeGemItem(long mainSN, long subSN) =>
        Send(new PACKET_REQ_COMPOSE_GEM_ITEM { main_serial_number = mainSN, sub_serial_number = subSN });

    // Collections and collection sets
    public void SendReq_UpgradeCollection(int collectionId) => Send(new PACKET_REQ_UPGRAE_COLLECTION { collection_id = collectionId });

    public void SendReq_SelectCollection(int collectionId, bool isSelect) =>
        Send(new PACKET_REQ_SELECT_COLLECTION { collection_id = collectionId, is_select = isSelect });

    /// <summary>
    /// isCall is the state asked for, so the same method calls a collection and sends it away
    /// again. SendReq_CallCollectionItem works alike, but takes an item's serial number in place of
    /// a collection id.
    /// </summary>
    public void SendReq_CallCollection(int collectionId, bool isCall) =>
        Send(new PACKET_REQ_CALL_COLLECTION { collection_id = collectionId, is_call = isCall });

    public void SendReq_AttachCollectionItem(long serial_number, int slot) =>
        Send(new PACKET_REQ_ATTACH_COLLECTION_ITEM { serial_number = serial_number, slot = slot });

    /// <summary>
    /// No slot is needed, since the serial number is enough to find the item; only attaching has to
    /// say where it goes.
    /// </summary>
    public void SendReq_DetachCollectionItem(long serial_number) =>
        Send(new PACKET_REQ_DETACH_COLLECTION_ITEM { serial_number = serial_number });

    /// <summary>
    /// Takes any number of stuff items for one main item. The list is added as given, so the main
    /// item's own serial number is not filtered out if it is in there.
    /// </summary>
    public void SendReq_UpgradeCollectionitem(long main_serial_number, List<long> stuff_serial_number_list) =>
        Send(
            new PACKET_REQ_UPGRADE_COLLECTION_ITEM
            {
                main_serial_number = main_serial_number,
                stuff_serial_number_list = { stuff_serial_number_list },
            }
        );

    /// <summary>
    /// Takes exactly one stuff item, so it is a separate packet and not the upgrade with a list of
    /// one.
    /// </summary>
    public void SendReq_CompoundCollectionItem(long main_serial_number, long stuff_serial_number) =>
        Send(
            new PACKET_REQ_COMPOUND_COLLECTION_ITEM { main_serial_number = main_serial_number, stuff_serial_number = stuff_serial_number }
        );

    public void SendReq_CallCollectionItem(bool is_call, long serial_number) =>
        Send(new PACKET_REQ_CALL_COLLECTION_ITEM { is_call = is_call, serial_number = serial_number });

    public void SendReq_UnlockCollectionItemSlot(SYMBOLICLINK_CATEGORY symboliclink_category, int slot) =>
        Send(new PACKET_REQ_UNLOCK_COLLECTION_ITEM_SLOT { symboliclink_category = symboliclink_category, slot = slot });

    public void SendReq_CollectionSetLevelUp(int collectionSetId) =>
        Send(new PACKET_REQ_COLLECTION_SET_LEVEL_UP { collection_set_id = collectionSetId });

    public void SendReq_CollectionSetDouble(int collectionSetId) =>
        Send(new PACKET_REQ_COLLECTION_SET_DOUBLE { collection_set_id = collectionSetId });

    /// <summary>
    /// Acts on a whole group chosen by doubleType, where SendReq_CollectionSetDouble names one set
    /// by its id.
    /// </summary>
    public void SendReq_CollectionSetDoubles(COLLECTION_SET_DOUBLE_TYPE doubleType) =>
        Send(new PACKET_REQ_COLLECTION_SET_DOUBLES { collection_set_double_type = doubleType });

    public void SendReq_CollectionSetAddBookmark(int collectionSetId) =>
        Send(new PACKET_REQ_ADD_COLLECTION_SET_BOOKMARK { collection_set_id = collectionSetId });

    public void SendReq_CollectionSetRemoveBookmark(int collectionSetId) =>
        Send(new PACKET_REQ_REMOVE_COLLECTION_SET_BOOKMARK { collection_set_id = collectionSetId });

    // Market
    public void SendReq_RegisterMarketItem(long itemSerialNum, long itemAmount, long unitPrice) =>
        Send(
            new PACKET_REQ_REGISTER_MARKET_ITEM
            {
                serial_number = itemSerialNum,
                amount = Amount(itemAmount),
                unit_price = unitPrice,
            }
        );

    /// <summary>
    /// marketSerialNum identifies the market entry, not the item in the bag. Registering uses the
    /// item's serial_number; buying, cancelling and collecting use market_item_id. Both are long,
    /// so the compiler won't notice a mix-up. As in registering, the long amount goes through
    /// Amount before it is put in the packet.
    /// </summary>
    public void SendReq_BuyMarketItem(long marketSerialNum, long itemAmount) =>
        Send(new PACKET_REQ_BUY_MARKET_ITEM { market_item_id = marketSerialNum, amount = Amount(itemAmount) });

    public void SendReq_CancelMarketItem(long marketSerialNum) =>
        Send(new PACKET_REQ_CANCEL_MARKET_ITEM { market_item_id = marketSerialNum });

    /// <summary>
    /// Collects for several market entries in one request, so the list holds market ids and not
    /// item serial numbers.
    /// </summary>
    public void SendReq_CollectMarketPayment(List<long> marketSerialNumList) =>
        Send(new PACKET_REQ_COLLECT_MARKET_PAYMENT { market_item_id_list = { marketSerialNumList } });

    public void SendReq_SaleMarketCategoryList(int categoryID) =>
        Send(new PACKET_REQ_SALE_MARKET_CATEGORY_LIST { category_id = categoryID });

    /// <summary>
    /// Narrows the category request above down to one item: it takes the same category id plus the
    /// item id.
    /// </summary>
    public void SendReq_SaleMarketItemList(int categoryID, int itemID) =>
        Send(new PACKET_REQ_SALE_MARKET_ITEM_LIST { category_id = categoryID, item_id = itemID });

    /// <summary>
    /// One request serves both directions: isSellCoin true sells the coin, false buys it. amount
    /// gives only the size, so don't use its sign for the direction.
    /// </summary>
    public void SendReq_ExchangeContentsCoin(bool isSellCoin, int amount) =>
        Send(new PACKET_REQ_EXCHANGE_CONTENTS_COIN { sell_coin = isSellCoin, amount = amount });

    /// <summary>
    /// Asks by item id, equipment level and enchant level, so a price belongs to that combination
    /// and not to one particular item. All three are int; keep the order.
    /// </summary>
    public void SendReq_MarketPrice(int itemID, int eqLevel, int enchantLevel) =>
        Send(
            new PACKET_REQ_MARKET_PRICE
            {
                item_id = itemID,
                equipment_level = eqLevel,
                enchant_level = enchantLevel,
            }
        );
}
