/*
 * Opens popups by name with sample arguments, so that they can be shown without the events that
 * lead to them in play. An action in Popups returns nothing, so its caller has to find the opened
 * popup itself. Get fetches a popup's component, Buy covers the shop popups that need two calls,
 * and One, Row, Gear, Goods, Member and Somewhere supply arguments from the tables, the hero and
 * the main screen. These are read when an action runs and not when the dictionary is built, so the
 * tables, the hero and the main screen must be there by then.
 */
#nullable disable
using Vandor.GameData;

namespace Vandor.Play.Tests;

// Popups that need arguments. All others are opened as by a button of the main screen.
static partial class Windows
{
    /// <summary>
    /// The popup's name is passed separately from its component type because several popups share
    /// one class: ShopPopupPurchase serves PopupPurchase, PopupPurchaseMulti, PopupPurchaseMission
    /// and PopupPurchasePackage. Callers use the result at once without a null check, so the name
    /// must belong to a popup that carries a T.
    /// </summary>
    static T Get<T>(string name)
        where T : Component => PopupUIWnd.TryGetPopupUI<T>(name);

    /// <summary>
    /// Takes the class name as the popup's name, so Get&lt;PopupPetInfo&gt;() asks for
    /// "PopupPetInfo". This suits popups whose class is named like them; for ShopPopupPurchase it
    /// would ask for a popup of that name, so those entries pass the name themselves. Renaming a
    /// popup class changes what is looked up here.
    /// </summary>
    static T Get<T>()
        where T : Component => Get<T>(typeof(T).Name);

    /// <summary>An item of this type from the hero's bag, or a new one if he has none.</summary>
    static ITEM_INFO One(eItemType type) =>
        ConstItem.GetCurrentItemList().Find(item => ConstItem.GetItemData(item)?.ItemType == (int)type)
        ?? new ITEM_INFO { item_id = Row(type).ItemID, amount = 1 };

    /// <summary>
    /// Takes the first row of this type in table order, and First throws if the table has none. The
    /// choice does not depend on the hero's bag, which makes it the fallback of One.
    /// PopupPurchaseCollection also relies on it: some goods must sell exactly the first mount in
    /// the table, or its own First throws.
    /// </summary>
    static TData_Item Row(eItemType type) => GExcelTableMgr.ItemTable.arrayData.First(row => row.ItemType == (int)type);

    /// <summary>
    /// Evaluated anew at each read. If the bag holds no equipment, each read builds another item,
    /// so the two lists given to PopupAutoEquip then hold two separate objects with the same item
    /// id and an amount of 1. Keep the result in a variable where both uses must mean the same
    /// item.
    /// </summary>
    static ITEM_INFO Gear => One(eItemType.Equipment);

    /// <summary>
    /// Passes on what the lookup yields without a check, so the ids written in the entries, such as
    /// 6001 and 6002, have to exist in the goods table.
    /// </summary>
    static TData_Goods Goods(int id) => GExcelTableMgr.GoodsTable.TryGetData(id);

    /// <summary>
    /// Prefers a real member, the first in the hero's guild. Without a guild the ?. yields null,
    /// and with an empty member list FirstOrDefault does; both lead to the made-up guild master
    /// Ash, so the popup for changing grades opens for a hero without a guild, too.
    /// </summary>
    static GUILD_MEMBER_INFO Member =>
        GetMyCharInfo()._guildInfo?.guild_member_info_list.FirstOrDefault()
        ?? new GUILD_MEMBER_INFO
        {
            char_basic_info = new CHAR_BASIC_INFO { char_name = "Ash", char_class = 1 },
            grade_type = GUILD_MEMBER_GRADE_TYPE.GUILD_MEMBER_GRADE_MASTER,
        };

    /// <summary>
    /// Tooltips need a widget to attach to, and which one does not matter here, so the first one
    /// found in the main screen will do. The main screen must therefore exist before the tooltip
    /// entries run.
    /// </summary>
    static Widget Somewhere => MainUIWnd.instance.GetInChildren<Widget>();

    /// <summary>
    /// Method groups stand for popups that open without arguments, lambdas for the rest. Callbacks
    /// do nothing, so confirming has no effect beyond the popup's own. Entries that search a table
    /// with First need a matching row: PopupPurchaseMission, for instance, needs goods with a
    /// mission id other than 0. PopupQuestDiverge takes the first two quests that have an order
    /// above 0 in the current chapter, or fewer if there are not as many. PopupConfirmPeriod copies
    /// just the item id of Gear into a new item, so the expiry time is not written to an item from
    /// the bag.
    /// </summary>
    static readonly Dictionary<string, Action> Popups = new()
    {
        ["PopupAutoEquip"] = static () => Get<PopupAutoEquip>().InitPopup([Gear], [Gear]),
        ["PopupBlacksmithResult"] = static () => PopupBlacksmithResult.Open(eBlacksmithTabType2.Tab_Enchant, [Gear]),
        ["PopupBountyHunterClass"] = PopupBountyHunterClass.ShowPopup,
        ["PopupBountyHunterRecord"] = PopupBountyHunterRecord.ShowPopup,
        ["PopupBuffInfo"] = PopupBuffInfo.ShowPopupBuffInfo,
        ["PopupBuyGuildWarBuff"] = static () =>
            Get<PopupBuyGuildWarBuff>().SetPopupEnchantGuildWarBuff(new GUILD_SUPPORT_INFO { buff_id = 1, level = 1 }),
        ["PopupChangeGuildGrade"] = static () => Get<PopupChangeGuildGrade>().SetPopupChangeGuildGrade(Member),
        ["PopupChangeGuildGradeName"] = static () =>
            Get<PopupChangeGuildGradeName>().SetPopupChangeGuildGradeName(GUILD_MEMBER_GRADE_TYPE.GUILD_MEMBER_GRADE_ELDER, "Elder"),
        ["PopupChangeformInfo"] = static () =>
            Get<PopupChangeformInfo>().SetChangeformInfo(GExcelTableMgr.ItemChangeformTable.arrayData[0], false),
        ["PopupCharReference"] = static () =>
            Get<PopupCharReference>()
                .ShowCharReference(
                    new CHAR_EXTERIOR_INFO
                    {
                        basic_info = new CHAR_BASIC_INFO
                        {
                            char_id = 7,
                            char_name = "Bryn",
                            char_level = 12,
                            char_class = 2,
                        },
                        online = true,
                        guild_id = 3,
                        guild_name = "Emberwatch",
                    }
                ),
        ["PopupCollectionInfo"] = static () => PopupCollectionInfo.Open(One(eItemType.Mount)),
        ["PopupCollectionSetInfo"] = static () =>
            PopupCollectionSetInfo.Open(GExcelTableMgr.CollectionSetTable.arrayData[0].CollectionSetID),
        ["PopupCollectionSetLevelUpInfo"] = static () =>
            PopupCollectionSetLevelUpInfo.Open(
                new COLLECTION_SET_INFO
                {
                    collection_set_id = GExcelTableMgr.CollectionSetTable.arrayData[0].CollectionSetID,
                    collection_set_level = 1,
                }
            ),
        ["PopupConfirmPeriod"] = static () =>
            PopupConfirmPeriod.Ask(
                eItemChangeType.Equip_Enchant,
                new ITEM_INFO
                {
                    item_id = Gear.item_id,
                    amount = 1,
                    expiry_time = GameServer.Stamp + 90_000,
                },
                static () => { }
            ),
        ["PopupCostumeInfo"] = static () => Get<PopupCostumeInfo>().SetItem(One(eItemType.Costume)),
        ["PopupCraft"] = static () => PopupCraft.SetPopupCraft(GExcelTableMgr.CraftRecipeTable.arrayData[0]),
        ["PopupCraftMessage"] = static () => PopupCraftMessage.Tell(GetLanguageText("UI_Smith_Craft"), Color.White, static () => { }),
        ["PopupCreateEmblem"] = static () =>
            Get<PopupCreateEmblem>().SetPopupCreateEmblem(new GUILD_MARK_INFO { main_guild_mark_id = 1 }, isFirst: !ConstGuild.IsGuild()),
        ["PopupCreateGuild"] = static () => Get<PopupCreateGuild>().SetPopupCreateGuild(),
        ["PopupCurrencyMsgBox"] = static () =>
            PopupCurrencyMsgBox.ShowPopup(
                GetLanguageText("UI_System_Notice"),
                GetLanguageText("UI_Warp_FriendPosition"),
                "",
                eMsgBoxType.YesNo,
                new Dictionary<int, long> { [1] = 25_000, [2] = 99_999_999 },
                static (_, _) => { }
            ),
        ["PopupDeleteAccount"] = PopupDeleteAccount.Open,
        ["PopupDescription"] = static () =>
            Get<PopupDescription>().Show(GetLanguageText("UI_System_Notice"), GetLanguageText("UI_Warp_FriendPosition")),
        ["PopupEditGuildGrade"] = static () => Get<PopupEditGuildGrade>().SetPopupEditGuildGrade(),
        ["PopupEditGuildIntroduce"] = static () => Get<PopupEditGuildIntroduce>().SetPopupEditGuildIntroduce("Embers"),
        ["PopupEditGuildNotification"] = static () => Get<PopupEditGuildNotification>().SetPopupEditGuildNotification(null),
        ["PopupGMNoteUI"] = static () =>
        {
            // The note is stored in the user's data first and then read back from there, so the
            // popup gets it in the form in which SetGMNote keeps it. The sample has a line break
            // to show a note of two lines.
            UserDataMgr.myUserInfo.SetGMNote("Good to know.\nHonest words.");
            Get<PopupGMNoteUI>().ShowPopupPKInfo(UserDataMgr.myUserInfo._GMNote);
        },
        ["PopupGMNoteWeb"] = static () => PopupGMNoteWeb.ShowHelp(30),
        ["PopupGemCompose"] = static () => PopupGemCompose.Open(One(eItemType.Gem), 0),
        ["PopupGemInfo"] = static () => PopupGemInfo.Open(One(eItemType.Gem), 0),
        ["PopupGemLevelUp"] = static () => PopupGemLevelUp.Open(One(eItemType.Gem), 0),
        ["PopupGemSocketAdd"] = static () => PopupGemSocketAdd.Open(Gear),
        ["PopupGemSocketChange"] = static () => PopupGemSocketChange.Open(Gear, 0),
        ["PopupGetItem"] = static () => PopupGetItem.Show([Gear, One(eItemType.Gem), One(eItemType.Material)]),
        ["PopupGuildBuildUpAndFix"] = static () =>
            Get<PopupGuildBuildUpAndFix>().ShowPopup(GUILD_BUILDING_TYPE.GUILD_BUILDING_GOLD_FOUNDRY),
        ["PopupGuildHalidom"] = static () =>
            Get<PopupGuildHalidom>().ShowPopup(ConstGuild.GetEnhanceGuildHalidomDIc(eGuildHaildomCategory.Attack).Values.First()[0]),
        ["PopupGuildMission"] = static () => Get<PopupGuildMission>().ShowPopup(eGuildMissionTabType.Person),
        ["PopupHasPeriodItem"] = PopupHasPeriodItem.ShowPopup,
        ["PopupItemExtension"] = static () =>
            PopupItemExtension.Ask([new ITEM_INFO { item_id = GExcelTableMgr.ItemExtendTable.arrayData[0].ItemID, amount = 1 }]),
        ["PopupItemExtensionResult"] = static () => Get<PopupItemExtensionResult>().SetPopupUI([Gear]),
        ["PopupItemInfo"] = static () => GameUtil.ShowPopupItemInfo(Gear, ConstItem.GetItemData(Gear), true),
        ["PopupJoinGuildRequirement"] = static () => Get<PopupJoinGuildRequirement>().SetPopupJoinGuildRequirement(),
        ["PopupMarketItemInfo"] = static () => PopupMarket_ItemInfo.Offer(Gear),
        ["PopupMenuLockTooltip"] = static () => PopupMenuLockTooltip.ShowFor(90, Somewhere),
        ["PopupNumberPad"] = static () => PopupNumberPad.Ask(1, 1, 999_999, static _ => { }),
        ["PopupPKModeTypeInfo"] = PopupPKModeTypeInfo.ShowPopupPKInfo,
        ["PopupPartyPurposeSelect"] = static () =>
            PopupPartyPurposeSelect.ShowUI(ConstParty.GetListPurposeCategoryEnable(), static _ => { }, true),
        ["PopupPartyUI"] = PopupPartyUI.OpenManagement,
        ["PopupPartyUI2"] = static () => PopupPartyUI2.Open(),
        ["PopupPetInfo"] = static () => Get<PopupPetInfo>().SetPetInfo(GExcelTableMgr.ItemPetTable.arrayData[0]),
        ["PopupPetRaceNotice"] = static () => PopupPetRaceNotice.ShowNotice(GetLanguageText("UICategory_PetRace")),
        ["PopupPurchase"] = static () => Buy<ShopPopupPurchase>("PopupPurchase", 6001),
        ["PopupPurchaseCollection"] = static () =>
            Get<ShopPopupPurchaseCollection>("PopupPurchaseCollection")
                .ShowPopupPurchaseCollection(
                    GExcelTableMgr.GoodsTable.arrayData.First(static goods => goods.ItemID == Row(eItemType.Mount).ItemID)
                ),
        ["PopupPurchaseList"] = static () => Get<ShopPopupPurchaseList>("PopupPurchaseList").SetPopupPurchase([Goods(6001), Goods(6002)]),
        ["PopupPurchaseMulti"] = static () => Buy<ShopPopupPurchase>("PopupPurchaseMulti", 6002),
        ["PopupPurchaseMission"] = static () =>
            Buy<ShopPopupPurchase>(
                "PopupPurchaseMission",
                GExcelTableMgr.GoodsTable.arrayData.First(static goods => ConstShop.TryGetMissionID(goods.GoodsID) != 0).GoodsID
            ),
        ["PopupPurchasePackage"] = static () => Buy<ShopPopupPurchase>("PopupPurchasePackage", 6001),
        ["PopupPvpCurse"] = static () => PopupPvpCurse.ShowPopup(1, "Bryn"),
        ["PopupQuestComplete"] = static () =>
            Get<PopupQuestComplete>().SetPopupQuestComplete(1, [new ITEM_AMOUNT { item_id = 11501, amount = 1 }]),
        ["PopupQuestDiverge"] = static () =>
            Get<PopupQuestDiverge>()
                .ShowQuestDiverge([
                    .. GExcelTableMgr
                        .QuestTable.arrayData.Select(static row => row.QuestID)
                        .Where(static quest => ConstQuest.GetChapterMainQuestOrder(ConstQuest.GetProgressChapterId(), quest) > 0)
                        .Take(2),
                ]),
        ["PopupQuestLevelShortage"] = static () => Get<PopupQuestLevelShortage>().SetQuestLevelShortage(),
        ["PopupRankInfo"] = static () => Get<PopupRankInfo>().SetPopupRankInfo(),
        ["PopupRenameCharacter"] = static () => Get<PopupRenameCharacter>().ShowPopup(0),
        ["PopupSetItemInfo"] = static () =>
            Get<PopupSetItemInfo>()
                .SetInfo(GExcelTableMgr.ItemTable.arrayData.First(static row => ConstItem.GetSetItemData(row.ItemID, 1) != null).ItemID, 1),
        ["PopupStatInfo"] = static () => Get<PopupStatInfo>().SetStatList(),
        ["PopupSubQuestAccept"] = static () => Get<PopupSubQuestAccept>().ShowSubQuestAccept(101),
        ["PopupTerms"] = static () => PopupTerms.Open(PopupTerms.eTermsType.Privacy_Policy),
        ["PopupTextTooltip"] = static () =>
            Get<PopupTextTooltip>().Show(GetLanguageText("UI_System_Notice"), GetLanguageText("UI_Warp_FriendPosition"), Somewhere, true),
        ["PopupTooltip"] = static () => PopupTooltip.ShowFor(11501, Somewhere),
        ["PopupUseSale"] = static () =>
            PopupUseSale.Ask(One(eItemType.Potion).serial_number, Row(eItemType.Potion), PopupUseSale.eOkType.Sale, 9999),
        ["PopupFilm"] = static () => Get<PopupFilm>().Play(static _ => { }),
        ["PopupWorldNotice"] = static () =>
            Get<PopupWorldNotice>().SetWorldNotice(new PACKET_WORLD_NOTIFY { msg_type = WORLD_NOTIFY_TYPE.WORLD_NOTIFY_PET_RACE_START }),
    };

    /// <summary>
    /// Opens one of the shop popups that are built on ShopPopupPurchase or a class derived from it.
    /// The name picks the popup and the goods id its content, so the same goods can appear in
    /// different popups: 6001 is used for both PopupPurchase and PopupPurchasePackage.
    /// </summary>
    static void Buy<T>(string name, int goods)
        where T : ShopPopupPurchase
    {
        var popup = Get<T>(name);
        // The goods are set before the popup is shown, so that it has its content when it appears.
        popup.SetPopupPurchase(Goods(goods));
        popup.ShowPopup();
    }
}
