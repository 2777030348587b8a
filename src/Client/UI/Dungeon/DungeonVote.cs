/*
 * Turns a party's vote on a dungeon into a banner and marks in the party panel. Ask starts the
 * vote, Mark shows each answer, and End takes both displays back. The panel is marked before the
 * banner is looked for, and each is checked for null on its own, so one can be missing without
 * stopping the other.
 */
namespace Vandor.Client;

/// <summary>Banners for the party's vote on entering a dungeon: the leader sees that he must wait, the members are asked and see the
/// price.</summary>
static class DungeonVote
{
    static PopupMessage Notices => PopupUIWnd.instance != null ? PopupUIWnd.instance._popupMessage : null;

    public static void Ask(PACKET_NTF_VOTE_JOIN_DUNGEON vote)
    {
        Mark(0, true, MainUI_PartyNotify.VoteState.Question);
        if (Notices.Is(out var notices))
            Ask(notices, vote);
    }

    static void Ask(PopupMessage notices, PACKET_NTF_VOTE_JOIN_DUNGEON vote)
    {
        var (zone, difficulty) = (vote.zoneid, vote.zoneparameter);
        // The leader gets a banner without buttons, and no price is worked out for him.
        if (ConstParty.IsParty() && ConstParty.IsMyPartyLeader(GetMyCharInfo()._charId))
        {
            Tell("UI_Party_Vote_Waiting");
            return;
        }
        var kind = GExcelTableMgr.ZoneInstanceTable.TryGetData(zone);
        var (item, amount) = (0, 0);
        // With the free entries used up, the price is one key if the hero holds any, else the
        // currency of the difficulty row: with 3 keys it is (EnterItemID, 1). If a row is missing,
        // no banner appears. The level cap is tested only while entries are free.
        if (ConstDungeon.IsOverFreeEnterCount(zone))
        {
            if (kind == null || GExcelTableMgr.ZoneInstanceDifficultyTable.TryGetData(zone, difficulty) is not { } row)
                return;
            (item, amount) = ConstItem.GetItemInfoByItemId(kind.EnterItemID) is { amount: > 0 }
                ? (kind.EnterItemID, 1)
                : (row.DungeonEnterCostType, row.DungeonEnterCostAmount);
        }
        else if (ConstDungeon.CanRegistDungeon(zone, difficulty) == ConstDungeon.DungeonRegistResult.LevelCap)
        {
            Tell("UI_Dungeon_EnterCondition_Block");
            return;
        }
        // item is still 0 for a free entry, which picks the banner without a price.
        notices.UINotifyBanner(
            item == 0 ? eNotifyType.BANNER_CANCEL_OK : eNotifyType.BANNER_MONEY_CANCEL_OK,
            ConstDungeon.GetDungeonInstanceType(zone) == eInstanceType.Raid_Guild ? eBannerVoteType.GuildRaid : eBannerVoteType.Dungeon,
            ConstDungeon.ChangeDungeonPurposeToVoteString(zone, difficulty),
            GamePacket.instance.SendReq_VoteJoinDungeon,
            item,
            amount,
            vote.agreesecond,
            vote.vote_serial_num,
            zone
        );

        void Tell(string key) => notices.UINotifyBanner(eNotifyType.BANNER_NOT_BTN, eBannerVoteType.None, GetLanguageText(key));
    }

    /// <summary>Marks a party member's answer in the party panel.</summary>
    public static void Mark(long charId, bool agrees) =>
        Mark(charId, true, agrees ? MainUI_PartyNotify.VoteState.Yes : MainUI_PartyNotify.VoteState.No);

    static void Mark(long charId, bool shown, MainUI_PartyNotify.VoteState state)
    {
        if (MainUI_PartyController.instance != null)
            MainUI_PartyController.instance.SetPartyVoteState(charId, shown, state);
    }

    public static void End()
    {
        Mark(0, false, MainUI_PartyNotify.VoteState.Question);
        if (Notices.Is(out var notices))
            notices.UINotifyVoteEnd();
    }
}
