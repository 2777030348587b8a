/*
 * Opens popups that need a prepared state or several steps, with pauses in which the game runs on
 * between them. Results of battles share one set of samples: Won builds a reward packet from Side
 * and Rewards, while War writes the same two teams, the buildings and the score into the static
 * state of ConstDungeon and ConstGuild. The guild war entries therefore call War before they open
 * their popup. Entries that move the hero's data to another zone put the old zone back at the end,
 * whereas what War writes stays.
 */
#nullable disable
using Vandor.GameData;

namespace Vandor.Play.Tests;

// Popups that appear after an event, often in several steps.
static partial class Windows
{
    /// <summary>
    /// Dungeon and WarZone are ids for SetZoneData; Members is the size of one team, so Won lists
    /// 36 players.
    /// </summary>
    const int Dungeon = 1000,
        WarZone = 11000,
        Members = 18;

    static readonly Dictionary<string, Action<Game>> Staged = new()
    {
        ["PopupCollectionBonusStat"] = static _ =>
            Get<PopupCollectionBonusStat>()
                .SetStatList(
                    ConstCollection.GetCollectionItemBonusStat(eItemType.Mount),
                    StringFormatKey("UI_Collection_EquipStat_Title", ConstCollection.ItemTypeToString(eItemType.Mount)),
                    GetLanguageText("UI_Collection_Level_Hint"),
                    -1
                ),
        ["PopupDispatchResult"] = static game =>
        {
            PopupDispatchResult.ShowResult(true, static () => { });
            game.Settle(1);
        },
        ["PopupDungeonResult"] = static game =>
        {
            // The hero's data names a dungeon while the result is built up, although he has not
            // moved. The old zone is kept first and restored after the settling, so that the popup
            // runs through its steps in the dungeon's zone and later entries find the real one.
            var here = GetMyCharInfo()._zoneId;
            GetMyCharInfo().SetZoneData(Dungeon);
            PopupDungeonResult.ShowResult(Won);
            game.Settle(9);
            GetMyCharInfo().SetZoneData(here);
        },
        ["PopupDungeonStart"] = static _ =>
        {
            PopupDungeonStart.ShowReady();
            // Follows the ready step without a pause, so the popup is left at the count.
            PopupDungeonStart.ShowCount(2, 4);
        },
        ["PopupGachaEffect"] = static game =>
        {
            PopupGachaEffect.TryShow(
                [
                    .. GExcelTableMgr
                        .ItemTable.arrayData.Where(static row => row.ItemType == (int)eItemType.Equipment)
                        .Take(11)
                        .Select(static row => new ITEM_INFO { item_id = row.ItemID, amount = 1 }),
                ],
                Goods(6101),
                1
            );
            // The shop effect comes before the draw itself. Closing it skips ahead, and the
            // settling gives the next popup time before all its items are opened at once.
            PopupUIMgr.instance.ClosePopup(PopupUIWnd.Existing(nameof(PopupShopEffect)));
            game.Settle(2);
            Get<PopupGachaEffect>().OnClick_OpenAllItems();
            game.Settle(2.5);
        },
        ["PopupGachaEnchantEffect"] = static game =>
        {
            PopupGachaEnchantEffect.TryShow(
                [
                    new ITEM_INFO
                    {
                        item_id = Row(eItemType.Equipment).ItemID,
                        amount = 1,
                        equipment_level = 3,
                        enchant_level = 5,
                    },
                ],
                Goods(6105)
            );
            PopupUIMgr.instance.ClosePopup(PopupUIWnd.Existing(nameof(PopupShopEffect)));
            // With a single item there is one result to turn over, so it is clicked directly; the
            // long settling lets its effect play out.
            Get<PopupGachaEnchantEffect>().mGachaResult_1.OnClick();
            game.Settle(8);
        },
        ["PopupGuildWarBuildingInfo"] = static _ =>
        {
            War();
            PopupGuildWarBuildingInfo.Open();
        },
        ["PopupGuildWarRank"] = static _ =>
        {
            War();
            PopupGuildWarRank.Open();
        },
        ["PopupGuildWarResult"] = static game =>
        {
            War();
            var here = GetMyCharInfo()._zoneId;
            // The zone is set before the effect and the result are started and restored after the
            // settling, as for PopupDungeonResult.
            GetMyCharInfo().SetZoneData(WarZone);
            CutSceneUIMgr.instance.DungeonResult_Effect(eZoneUIType.GuildWar, true);
            PopupGuildWarResult.SetGuildWarResult(Won);
            game.Settle(1);
            GetMyCharInfo().SetZoneData(here);
        },
        ["PopupItemInfo_equiped"] = static _ =>
        {
            // A new item takes over the id alone, so nothing else of an item from the bag, such as
            // its serial number, reaches the popup.
            var loose = new ITEM_INFO { item_id = Gear.item_id, amount = 1 };
            GameUtil.ShowPopupItemInfo_Market(loose, ConstItem.GetItemData(loose), false);
        },
        ["PopupMarketBuy"] = static _ =>
        {
            var offer = new MARKET_ITEM_INFO
            {
                market_item_id = 1,
                item_info = new ITEM_INFO { item_id = GExcelTableMgr.MarketItemListTable.arrayData[0].ItemId, amount = 20 },
                unit_price = 45,
            };
            // The offer is put into the market's list before the popup asks about it, so both hold
            // the same object. Buying all 20 at 45 each would come to 900.
            ConstMarket.SetMarketItemInfoList([offer]);
            PopupMarket_Buy.Ask(offer);
        },
        ["PopupMopUp"] = static _ =>
            PopupMopUp.SetMopUp(
                new PACKET_ACK_SWEEP_DUNGEON_REWARD
                {
                    exp = 1_234_567,
                    gold = 45_000,
                    aether = 120,
                    reward_item_list = { Rewards },
                }
            ),
        ["PopupPetBetting"] = static _ => PopupPetBetting.Open(Runners[0].Link_EntityId),
        ["PopupPetRaceRank"] = static _ =>
            PopupPetRaceRank.ShowResult([.. Runners.Select(static (runner, place) => (runner.Link_EntityId, place is 0 or 3))]),
        ["PopupRaceStart"] = static _ => PopupRaceStart.ShowCountdown3(),
        ["PopupShopEffect"] = static game =>
        {
            PopupShopEffect.Play(static () => { });
            game.Settle(0.5);
        },
        ["PopupWhiteEffect"] = static _ => PopupWhiteEffect.Show(1, 3),
    };

    /// <summary>
    /// The order is that of the table's values. The betting popup takes the first runner, so there
    /// must be one; the ranking marks places 0 and 3, the first and the fourth.
    /// </summary>
    static TData_PetRaceParticipationPet[] Runners => [.. GExcelTableMgr.PetRaceParticipationPet.dicData.Values];

    /// <summary>
    /// The amounts grow with the position, 1, 41, 81 and 121, which gives numbers of one to three
    /// digits.
    /// </summary>
    static List<ITEM_AMOUNT> Rewards =>
        [
            .. ((eItemType[])[eItemType.Equipment, eItemType.Potion, eItemType.Gem, eItemType.Material]).Select(
                static (type, i) => new ITEM_AMOUNT { item_id = Row(type).ItemID, amount = 1 + i * 40 }
            ),
        ];

    /// <summary>The result of a battle of two teams, with as many players and as large numbers as possible.</summary>
    static PACKET_ACK_COMPLETE_DUNGEON_REWARD Won =>
        new()
        {
            complete_type = DUNGEON_COMPLETE_TYPE.DUNGEON_QUEST_CLEAR,
            exp = 1_234_567,
            gold = 98_765,
            guild_warfare_reward_gold = 12_500,
            guild_warfare_reward_darkaether = 3_400,
            guild_warfare_bonus_reward_gold = 2_500,
            reward_item_list = { Rewards },
            member_info = { Side(1), Side(2) },
        };

    /// <summary>
    /// The hero himself is fourth in team 1, with his own ids and name; if he has no player object,
    /// his object id falls back to 1003. The others get ids from 1000 and 2000 upwards, which keeps
    /// the teams apart. Values fall with the index: level from 60 to 43, score from 1000 to 473. A
    /// team of more than 33 would bring scores below zero. The sequence is lazy, so each pass over
    /// it builds new members.
    /// </summary>
    static IEnumerable<TEAM_MEMBER_INFO> Side(int team) =>
        Enumerable
            .Range(0, Members)
            .Select(i => new TEAM_MEMBER_INFO
            {
                char_id = i == 3 && team == 1 ? GetMyCharInfo()._charId : team * 1000 + i,
                object_id = i == 3 && team == 1 && GetCurrentPlayer().Is(out var me) ? me._objectId : team * 1000 + i,
                team_id = team,
                name = i == 3 && team == 1 ? GetMyCharInfo()._charName : $"Wanderer{team}{i}",
                class_id = 1 + i % 4,
                level = 60 - i,
                progress_info = new TEAM_MEMBER_PROGRESS_INFO
                {
                    kill_player = 40 - i,
                    death = i,
                    score = 1000 - i * 31,
                    make_damage = 123_456_789 / (i + 1),
                    progress_exp = 345_678,
                    progress_gold = 12_345,
                    destroy_building_type = { 1, 2, 3 },
                },
            });

    /// <summary>
    /// Fills the state that the guild war popups work with. The lists are static and outlive the
    /// popup, so they are cleared first; otherwise each call would add another 18 players to either
    /// team.
    /// </summary>
    static void War()
    {
        ConstDungeon.mMyTeamMemberList.Clear();
        ConstDungeon.mOtherTeamMemberList.Clear();
        ConstDungeon.mMyTeamMemberList.AddRange(Side(1));
        ConstDungeon.mOtherTeamMemberList.AddRange(Side(2));
        ConstDungeon.mMyBuildingList.Clear();
        ConstDungeon.mOtherBuildingList.Clear();
        // Both sides get each building of the table, with levels that go round in threes: 1, 2, 3,
        // 1 and so on.
        foreach (var (i, building) in GExcelTableMgr.GuildBuildingMainTable.arrayData.Index())
        {
            ConstDungeon.mMyBuildingList.Add(new TEAM_BUILDING_INFO { building_type = building.GuildBuildingID, level = 1 + i % 3 });
            ConstDungeon.mOtherBuildingList.Add(new TEAM_BUILDING_INFO { building_type = building.GuildBuildingID, level = 1 + i % 3 });
        }
        ConstGuild.SetGuildWarScore(7, 5);
        ConstGuild._guildWarConditionInfo = new PACKET_ACK_GUILD_WARFARE_CONDITION
        {
            my_guild_warfare_condition_info = Guild("Embers"),
            target_guild_warfare_condition_info = Guild("Thornbound"),
        };
    }

    static GUILD_WARFARE_CONDITION_INFO Guild(string name) =>
        new()
        {
            guild_basic_info = new GUILD_BASIC_INFO { guild_name = name, guild_level = 5 },
        };
}
