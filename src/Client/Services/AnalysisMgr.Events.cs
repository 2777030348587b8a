/*
 * Forwards what happens in the game to analytics listeners. A listener subscribes to the On events
 * of the hub instance, as FBAnalytics does, and game code calls the static Event_ methods, which
 * go through Live and invoke the matching event with their arguments. Live is null until
 * Event_ApplicationInit has finished and while _IsTest is set; a call made then does nothing and
 * isn't kept for later. Listeners run synchronously inside the call, in the order in which they
 * subscribed. Subscriptions belong to one instance, so after ResetStatics they must be made again.
 */
namespace Vandor.Client;

// Analytics events.
public sealed partial class AnalysisMgr
{
    /// <summary>
    /// Raised by Event_ApplicationInit itself and not through Live, before bIsInit is set. A
    /// listener that calls an Event_ method from its handler therefore reaches nobody, since Live
    /// is still null.
    /// </summary>
    public event Action OnAppicationInit;

    public event Action<string> OnChannelConnect;

    /// <summary>
    /// The first ?. covers a hub that isn't live, the second an event without subscribers, which is
    /// null in C#.
    /// </summary>
    public static void Event_ChannelConnect(string strChannelCode) => Live?.OnChannelConnect?.Invoke(strChannelCode);

    public event Action OnAccountLogin;

    public static void Event_AccountLogin() => Live?.OnAccountLogin?.Invoke();

    public event Action OnCharacterLogin;

    /// <summary>
    /// A handler that throws cuts off the listeners after it, and the exception comes out at the
    /// game code that raised the event.
    /// </summary>
    public static void Event_CharLogin() => Live?.OnCharacterLogin?.Invoke();

    public event Action OnTermAgree;

    public static void Event_TermAgree() => Live?.OnTermAgree?.Invoke();

    public event Action<string> OnGraphicOption;

    /// <summary>
    /// The quality goes on as the caller's text, without a check against known names.
    /// </summary>
    public static void Event_SetGraphicOption(string strQuality) => Live?.OnGraphicOption?.Invoke(strQuality);

    public event Action<string> OnAccountJoin;

    /// <summary>
    /// strLogin reaches the listeners unchanged, so take care what the caller puts into it.
    /// </summary>
    public static void Event_AccountCreate(string strLogin) => Live?.OnAccountJoin?.Invoke(strLogin);

    public event Action OnStartGame;

    public static void Event_StartGame() => Live?.OnStartGame?.Invoke();

    public event Action OnStartPatch;

    public static void Event_StartPatch() => Live?.OnStartPatch?.Invoke();

    public event Action OnCompletePatch;

    public static void Event_CompletePatch() => Live?.OnCompletePatch?.Invoke();

    public event Action<string> OnCreateCharacter;

    public static void Event_CreateCharacter(string strCharacter) => Live?.OnCreateCharacter?.Invoke(strCharacter);

    public event Action OnPrologueComplete;

    public static void Event_PrologueComplete() => Live?.OnPrologueComplete?.Invoke();

    /// <summary>
    /// The three OnLogin events carry no data, so a listener that needs the user or the time must
    /// look them up itself.
    /// </summary>
    public event Action OnLoginActive;

    public static void Event_LoginActive() => Live?.OnLoginActive?.Invoke();

    public event Action OnLoginInActive;

    public static void Event_LoginInActive() => Live?.OnLoginInActive?.Invoke();

    public event Action OnLoginReturn;

    public static void Event_LoginReturn() => Live?.OnLoginReturn?.Invoke();

    /// <summary>
    /// FBAnalytics listens here: it looks up goods_id in the goods table and logs
    /// spend_virtual_currency with the row's name, price and currency. An id without a row logs
    /// nothing.
    /// </summary>
    public event Action<BUY_GOODS_RESULT> OnBuyGoodsResult;

    public static void Event_BuyGoodsResult(BUY_GOODS_RESULT resultData) => Live?.OnBuyGoodsResult?.Invoke(resultData);

    /// <summary>
    /// Separate from OnBuyGoodsResult: raising one doesn't raise the other, and this one isn't
    /// among the events that FBAnalytics subscribes to.
    /// </summary>
    public event Action<int, List<ITEM_AMOUNT>> OnPurchaseGoodsResult;

    public static void Event_PurchaseGoodsResult(int goodsID, List<ITEM_AMOUNT> itemList) =>
        Live?.OnPurchaseGoodsResult?.Invoke(goodsID, itemList);

    /// <summary>
    /// Hands over the TData_Goods itself, where OnPurchaseGoodsResult has only the id.
    /// </summary>
    public event Action<TData_Goods, string> OnPurchaseGoods;

    public static void Event_PurchaseGoods(TData_Goods goodsData, string transactionID) =>
        Live?.OnPurchaseGoods?.Invoke(goodsData, transactionID);

    /// <summary>
    /// Has the same arguments as OnPurchaseGoods, so a handler shared by both can't tell which of
    /// the two was raised.
    /// </summary>
    public event Action<TData_Goods, string> OnPurchaseGoodsFail;

    public static void Event_PurchaseGoodsFail(TData_Goods goodsData, string transactionID) =>
        Live?.OnPurchaseGoodsFail?.Invoke(goodsData, transactionID);

    public event Action<MARKET_ITEM_INFO, int> OnMarketReserveBuy;

    public static void Event_MarketReserveBuy(MARKET_ITEM_INFO marketInfo, int purchaseCount) =>
        Live?.OnMarketReserveBuy?.Invoke(marketInfo, purchaseCount);

    /// <summary>
    /// Only the outcome is passed. A listener that needs the item or the count must keep them from
    /// OnMarketReserveBuy, as nothing here links the two.
    /// </summary>
    public event Action<bool> OnMarketResultBuy;

    public static void Event_MarketResultBuy(bool bIsSuccess) => Live?.OnMarketResultBuy?.Invoke(bIsSuccess);

    public event Action<MARKET_ITEM_INFO, int> OnMarketReserveCollect;

    /// <summary>
    /// The count is fixed at 1, as the caller gives none. The event keeps the shape of
    /// OnMarketReserveBuy, so one handler can serve both.
    /// </summary>
    public static void Event_MarketReserveCollect(MARKET_ITEM_INFO marketInfo) => Live?.OnMarketReserveCollect?.Invoke(marketInfo, 1);

    public event Action<bool> OnMarketResultCollect;

    public static void Event_MarketResultCollect(bool bIsSuccess) => Live?.OnMarketResultCollect?.Invoke(bIsSuccess);

    /// <summary>
    /// Blacksmith events other than OnBlacksmith_GemInsertResult come in pairs: the plain one takes
    /// an item id and an amount, the Result one a list. The hub stores no request, so a listener
    /// that wants to join the two must remember the id itself.
    /// </summary>
    public event Action<int, int> OnBlacksmith_EquipLvUp;

    public static void Event_Blacksmith_EquipLvUp(int item_id, int amount) => Live?.OnBlacksmith_EquipLvUp?.Invoke(item_id, amount);

    public event Action<List<ITEM_INFO>> OnBlacksmith_EquipLvUpResult;

    /// <summary>
    /// Listeners get the caller's own list, not a copy. One that adds or removes entries changes it
    /// for the later listeners and for the caller, so copy it before changing or keeping it.
    /// </summary>
    public static void Event_Blacksmith_EquipLvUpResult(List<ITEM_INFO> itemList) => Live?.OnBlacksmith_EquipLvUpResult?.Invoke(itemList);

    public event Action<int, int> OnBlacksmith_EquipEnchant;

    /// <summary>
    /// Id and amount are both plain ints, so swapping them at a call still compiles.
    /// </summary>
    public static void Event_Blacksmith_EquipEnchant(int item_id, int amount) => Live?.OnBlacksmith_EquipEnchant?.Invoke(item_id, amount);

    public event Action<List<ITEM_INFO>> OnBlacksmith_EquipEnchantResult;

    public static void Event_Blacksmith_EquipEnchantResult(List<ITEM_INFO> itemList) =>
        Live?.OnBlacksmith_EquipEnchantResult?.Invoke(itemList);

    public event Action<int, int> OnBlacksmith_EquipOptionReroll;

    public static void Event_Blacksmith_EquipOptionReroll(int item_id, int amount) =>
        Live?.OnBlacksmith_EquipOptionReroll?.Invoke(item_id, amount);

    public event Action<List<ITEM_INFO>> OnBlacksmith_EquipOptionRerollResult;

    public static void Event_Blacksmith_EquipOptionRerollResult(List<ITEM_INFO> itemList) =>
        Live?.OnBlacksmith_EquipOptionRerollResult?.Invoke(itemList);

    public event Action<int, int> OnBlacksmith_CostumeMagic;

    /// <summary>
    /// Many events here share this signature, so a copied method that still invokes its neighbour's
    /// event compiles too; compare the names on both sides.
    /// </summary>
    public static void Event_Blacksmith_CostumeMagic(int item_id, int amount) => Live?.OnBlacksmith_CostumeMagic?.Invoke(item_id, amount);

    public event Action<List<ITEM_INFO>> OnBlacksmith_CostumeMagicResult;

    public static void Event_Blacksmith_CostumeMagicResult(List<ITEM_INFO> itemList) =>
        Live?.OnBlacksmith_CostumeMagicResult?.Invoke(itemList);

    public event Action<int, int> OnBlacksmith_EquipRepair;

    public static void Event_Blacksmith_EquipRepair(int item_id, int amount) => Live?.OnBlacksmith_EquipRepair?.Invoke(item_id, amount);

    public event Action<List<ITEM_INFO>> OnBlacksmith_EquipRepairResult;

    /// <summary>
    /// An empty list or null is passed on like any other, so a handler must test before it reads
    /// the first entry.
    /// </summary>
    public static void Event_Blacksmith_EquipRepairResult(List<ITEM_INFO> itemList) =>
        Live?.OnBlacksmith_EquipRepairResult?.Invoke(itemList);

    public event Action<int, int> OnBlacksmith_Unbelong;

    public static void Event_Blacksmith_Unbelong(int item_id, int amount) => Live?.OnBlacksmith_Unbelong?.Invoke(item_id, amount);

    public event Action<List<ITEM_INFO>> OnBlacksmith_UnbelongResult;

    public static void Event_Blacksmith_UnbelongResult(List<ITEM_INFO> itemList) => Live?.OnBlacksmith_UnbelongResult?.Invoke(itemList);

    public event Action<int, int> OnBlacksmith_Upgrade;

    public static void Event_Blacksmith_Upgrade(int item_id, int amount) => Live?.OnBlacksmith_Upgrade?.Invoke(item_id, amount);

    public event Action<List<ITEM_INFO>> OnBlacksmith_UpgradeResult;

    public static void Event_Blacksmith_UpgradeResult(List<ITEM_INFO> itemList) => Live?.OnBlacksmith_UpgradeResult?.Invoke(itemList);

    public event Action<int, int> OnBlacksmith_Compose;

    public static void Event_Blacksmith_Compose(int item_id, int amount) => Live?.OnBlacksmith_Compose?.Invoke(item_id, amount);

    public event Action<List<ITEM_INFO>> OnBlacksmith_ComposeResult;

    public static void Event_Blacksmith_ComposeResult(List<ITEM_INFO> itemList) => Live?.OnBlacksmith_ComposeResult?.Invoke(itemList);

    public event Action<int, int> OnBlacksmith_Craft;

    public static void Event_Blacksmith_Craft(int item_id, int amount) => Live?.OnBlacksmith_Craft?.Invoke(item_id, amount);

    /// <summary>
    /// Differs from the other blacksmith results: the entries are ITEM_AMOUNT, not ITEM_INFO, so a
    /// handler for those lists can't be subscribed here.
    /// </summary>
    public event Action<List<ITEM_AMOUNT>> OnBlacksmith_CraftResult;

    public static void Event_Blacksmith_CraftResult(List<ITEM_AMOUNT> itemList) => Live?.OnBlacksmith_CraftResult?.Invoke(itemList);

    public event Action<int, int> OnBlacksmith_AddGemSocket;

    public static void Event_Blacksmith_AddGemSocket(int item_id, int amount) => Live?.OnBlacksmith_AddGemSocket?.Invoke(item_id, amount);

    public event Action<List<ITEM_INFO>> OnBlacksmith_AddGemSocketResult;

    public static void Event_Blacksmith_AddGemSocketResult(List<ITEM_INFO> itemList) =>
        Live?.OnBlacksmith_AddGemSocketResult?.Invoke(itemList);

    public event Action<int, int> OnBlacksmith_ChangeGemSocket;

    public static void Event_Blacksmith_ChangeGemSocket(int item_id, int amount) =>
        Live?.OnBlacksmith_ChangeGemSocket?.Invoke(item_id, amount);

    public event Action<List<ITEM_INFO>> OnBlacksmith_ChangeGemSocketResult;

    public static void Event_Blacksmith_ChangeGemSocketResult(List<ITEM_INFO> itemList) =>
        Live?.OnBlacksmith_ChangeGemSocketResult?.Invoke(itemList);

    /// <summary>
    /// Has no partner with id and amount, so this list is what a listener learns about an inserted
    /// gem.
    /// </summary>
    public event Action<List<ITEM_INFO>> OnBlacksmith_GemInsertResult;

    public static void Event_Blacksmith_GemInsertResult(List<ITEM_INFO> itemList) => Live?.OnBlacksmith_GemInsertResult?.Invoke(itemList);

    public event Action<int, int> OnBlacksmith_GemRemove;

    public static void Event_Blacksmith_GemRemove(int item_id, int amount) => Live?.OnBlacksmith_GemRemove?.Invoke(item_id, amount);

    public event Action<List<ITEM_INFO>> OnBlacksmith_GemRemoveResult;

    public static void Event_Blacksmith_GemRemoveResult(List<ITEM_INFO> itemList) => Live?.OnBlacksmith_GemRemoveResult?.Invoke(itemList);

    public event Action<int, int> OnBlacksmith_GemLvUp;

    public static void Event_Blacksmith_GemLvUp(int item_id, int amount) => Live?.OnBlacksmith_GemLvUp?.Invoke(item_id, amount);

    public event Action<List<ITEM_INFO>> OnBlacksmith_GemLvUpResult;

    public static void Event_Blacksmith_GemLvUpResult(List<ITEM_INFO> itemList) => Live?.OnBlacksmith_GemLvUpResult?.Invoke(itemList);

    /// <summary>
    /// Raised apart from OnBlacksmith_GemLvUp, so a listener that counts both kinds must subscribe
    /// to both.
    /// </summary>
    public event Action<int, int> OnBlacksmith_GemLvUp_Equipped;

    public static void Event_Blacksmith_GemLvUp_Equipped(int item_id, int amount) =>
        Live?.OnBlacksmith_GemLvUp_Equipped?.Invoke(item_id, amount);

    public event Action<List<ITEM_INFO>> OnBlacksmith_GemLvUp_EquippedResult;

    public static void Event_Blacksmith_GemLvUp_EquippedResult(List<ITEM_INFO> itemList) =>
        Live?.OnBlacksmith_GemLvUp_EquippedResult?.Invoke(itemList);

    public event Action<int, int> OnBlacksmith_GemCompose;

    public static void Event_Blacksmith_GemCompose(int item_id, int amount) => Live?.OnBlacksmith_GemCompose?.Invoke(item_id, amount);

    public event Action<List<ITEM_INFO>> OnBlacksmith_GemComposeResult;

    public static void Event_Blacksmith_GemComposeResult(List<ITEM_INFO> itemList) => Live?.OnBlacksmith_GemComposeResult?.Invoke(itemList);

    /// <summary>
    /// Split in the same way as the gem level-ups: raising this doesn't reach
    /// OnBlacksmith_GemCompose.
    /// </summary>
    public event Action<int, int> OnBlacksmith_GemCompose_Equipped;

    public static void Event_Blacksmith_GemCompose_Equipped(int item_id, int amount) =>
        Live?.OnBlacksmith_GemCompose_Equipped?.Invoke(item_id, amount);

    public event Action<List<ITEM_INFO>> OnBlacksmith_GemCompose_EquippedResult;

    public static void Event_Blacksmith_GemCompose_EquippedResult(List<ITEM_INFO> itemList) =>
        Live?.OnBlacksmith_GemCompose_EquippedResult?.Invoke(itemList);

    public event Action<int, int> OnCollection_Compound;

    public static void Event_Collection_Compound(int item_id, int amount) => Live?.OnCollection_Compound?.Invoke(item_id, amount);

    /// <summary>
    /// Takes the same list type as OnBlacksmith_ComposeResult. One handler could serve both, but it
    /// couldn't see which action caused the call.
    /// </summary>
    public event Action<List<ITEM_INFO>> OnCollection_CompoundResult;

    public static void Event_Collection_CompoundResult(List<ITEM_INFO> itemList) => Live?.OnCollection_CompoundResult?.Invoke(itemList);

    public event Action<int, int> OnCollection_Upgrade;

    public static void Event_Collection_Upgrade(int item_id, int amount) => Live?.OnCollection_Upgrade?.Invoke(item_id, amount);

    public event Action<List<ITEM_INFO>> OnCollection_UpgradeResult;

    public static void Event_Collection_UpgradeResult(List<ITEM_INFO> itemList) => Live?.OnCollection_UpgradeResult?.Invoke(itemList);

    /// <summary>
    /// Nothing ties an entry of the item list to one of the mail serials, and the lengths aren't
    /// compared, so don't read the two lists in step.
    /// </summary>
    public event Action<List<long>, List<ITEM_AMOUNT>> OnReceptionMail;

    public static void Event_ReceptionMail(List<long> mailSerialList, List<ITEM_AMOUNT> itemList) =>
        Live?.OnReceptionMail?.Invoke(mailSerialList, itemList);

    public event Action<List<ITEM_INFO>> OnBreakItem;

    public static void Event_BreakItem(List<ITEM_INFO> itemList) => Live?.OnBreakItem?.Invoke(itemList);

    public event Action<List<ITEM_INFO>> OnSellItem;

    public static void Event_SellItem(List<ITEM_INFO> itemList) => Live?.OnSellItem?.Invoke(itemList);

    public event Action OnAdVisit;

    public static void Event_AdVisit() => Live?.OnAdVisit?.Invoke();

    public event Action OnAdmobTry;

    /// <summary>
    /// AdMobMgr calls this after taking the slot and before the video starts, so a video that then
    /// fails to begin is counted as well.
    /// </summary>
    public static void Event_AdmobTry() => Live?.OnAdmobTry?.Invoke();

    public event Action OnAdmobComplete;

    /// <summary>
    /// AdMobMgr calls this once a video was watched to the end and the reward request was sent. It
    /// doesn't wait for the answer, so a refused reward counts too.
    /// </summary>
    public static void Event_AdmobComplete() => Live?.OnAdmobComplete?.Invoke();

    public event Action OnTrelvoAdsTry;

    public static void Event_TrelvoAdsTry() => Live?.OnTrelvoAdsTry?.Invoke();

    public event Action OnTrelvoAdsComplete;

    public static void Event_TrelvoAdsComplete() => Live?.OnTrelvoAdsComplete?.Invoke();

    /// <summary>
    /// FBAnalytics logs level_up from this and adds the class of the current hero, read at that
    /// moment. Raise it while the hero who gained the level is still the current one.
    /// </summary>
    public event Action<int> OnUserLevelUp;

    public static void Event_UserLevelUp(int level) => Live?.OnUserLevelUp?.Invoke(level);
}
