/*
 * Holds the hero's guild record and applies the server's changes to it. A GUILD_INFO replaces the
 * whole record, while a GUILD_SYNC_INFO is merged into the held one, section by section; small
 * setters and removers handle single entries. Lists are matched by the key passed with each call,
 * such as char_id for members. After a change the methods report eRecord.Guild to Records, and the
 * removers do so even if no entry matched.
 */
#nullable enable
namespace Vandor.Client;

// The hero's guild. Without a guild the record is empty.
public sealed partial class FullCharInfo
{
    /// <summary>
    /// Upper limit that TakeNotice keeps when it adds a notice.
    /// </summary>
    const int NoticeSlots = 3;

    /// <summary>
    /// Starts as an empty record and is replaced by one when null arrives, so code in this class
    /// reads its lists without a null check on the record.
    /// </summary>
    public GUILD_INFO _guildInfo { get; private set; } = new();
    public List<LAST_BUY_TIME_GUILD_HALIDOM_BUFF> _lastBuyTimeGuildHalidomBuffList { get; } = [];
    public bool _isBadgeGuildBuildingComplete { get; private set; }

    /// <summary>
    /// Setting the value already held returns early and sends no change notice.
    /// </summary>
    public void SetBadgeGuildBuildingComplete(bool value)
    {
        if (_isBadgeGuildBuildingComplete == value)
            return;
        _isBadgeGuildBuildingComplete = value;
        Records.Changed(eRecord.Guild);
    }

    /// <summary>
    /// Takes the given object itself as the record, so the filtering below also changes the
    /// caller's list. Null means that there is no guild.
    /// </summary>
    public void SetGuildInfo(GUILD_INFO info)
    {
        // Reset the daily limits first, so that a later reset doesn't clear today's purchases in this update.
        ConstShop.DailyShopCountRefresh();
        _guildInfo = info ?? new GUILD_INFO();
        _guildInfo.guild_member_info_list.RemoveAll(member => !HasId(member));
        Records.Changed(eRecord.Guild);
    }

    /// <summary>
    /// Accepts ids from 1 up; 0 and negative ids are logged and refused. Both SetGuildInfo methods
    /// use it, so a member without a usable id doesn't enter the list through them.
    /// </summary>
    static bool HasId(GUILD_MEMBER_INFO member)
    {
        if (member.char_id >= 1)
            return true;
        GLog.Log("mGuildInfo.guild_member_info char_id == 0");
        return false;
    }

    /// <summary>Applies the parts of the guild record that the update contains.</summary>
    public void SetGuildInfo(GUILD_SYNC_INFO info)
    {
        if (info == null)
            return;
        // Comes before the merge for the same reason as in the other overload: purchases taken
        // below must not be wiped by a later daily reset.
        ConstShop.DailyShopCountRefresh();
        var guild = _guildInfo;
        // A section that the held record lacks is created first, so that there is something to
        // merge into. A section that is null in the update stays untouched. The other merged
        // sections follow the same pattern.
        if (info.guild_basic_info != null)
            (guild.guild_basic_info ??= new()).TakePresent(info.guild_basic_info);
        foreach (var member in info.guild_member_info_list)
        {
            if (member == null || !HasId(member))
                continue;
            guild.guild_member_info_list.TakeOrAdd(member, entry => entry.char_id);
        }
        guild.guild_join_request_player_info_list.TakeOrAdd(info.guild_join_request_player_info, entry => entry.char_basic_info?.char_id);
        if (info.guild_join_requirement_info != null)
            (guild.guild_join_requirement_info ??= new()).TakePresent(info.guild_join_requirement_info);
        guild.guild_member_grade_name_info_list.ReplaceOrAdd(info.guild_member_grade_name_info, entry => entry.grade_type);
        // With add: false, a right replaces the held entry of the same type, and a type that isn't
        // held is ignored. The support buffs below work the same way, but purchased goods may add
        // entries.
        foreach (var right in info.guild_member_grade_authorize_info_list)
            guild.guild_member_grade_authorize_info_list.ReplaceOrAdd(right, entry => entry.authorize_type, add: false);
        // The mark is swapped as a whole rather than merged field by field.
        if (info.guild_mark_info != null)
            guild.guild_mark_info = info.guild_mark_info;
        if (info.guild_introduce_info != null)
            (guild.guild_introduce_info ??= new()).TakePresent(info.guild_introduce_info);
        TakeNotice(info.guild_notification_info);
        guild.guild_building_info_list.TakeOrAdd(info.guild_building_info, entry => entry.guild_building_type);
        if (info.guild_currency_info != null)
            (guild.guild_currency_info ??= new()).TakePresent(info.guild_currency_info);
        guild.guild_mission_info_list.TakeOrAdd(info.guild_mission_info, entry => entry.mission_id);
        guild.guild_halidom_info_list.TakeOrAdd(info.guild_halidom_info, entry => entry.guild_halidom_id);
        guild.guild_raid_info_list.ReplaceOrAdd(info.guild_raid_info, entry => entry.zone_id);
        if (info.guild_warfare_info != null)
            (guild.guild_warfare_info ??= new()).TakePresent(info.guild_warfare_info);
        foreach (var support in info.guild_support_info_list)
            guild.guild_support_info_list.ReplaceOrAdd(support, entry => entry.buff_id, add: false);
        foreach (var goods in info.guild_goods_purchase_info_list)
            guild.guild_goods_purchase_info_list.ReplaceOrAdd(goods, entry => entry.goods_id);
        Records.Changed(eRecord.Guild);
    }

    // Drop the oldest notice if the list is full.
    void TakeNotice(GUILD_NOTIFICATION_INFO notice)
    {
        if (notice == null)
            return;
        var held = _guildInfo.guild_notification_info_list;
        // Room is made only for a notice with a new id. With 1, 2 and 3 held, notice 4 pushes out
        // 1; a changed notice 2 updates its entry and removes nothing. The entry at index 0 counts
        // as the oldest.
        if (!held.Exists(entry => entry.notification_id == notice.notification_id) && held.Count >= NoticeSlots)
            held.RemoveAt(0);
        held.TakeOrAdd(notice, entry => entry.notification_id);
    }

    /// <summary>
    /// Swaps the complete mission list, unlike the sync update, which merges single missions by id.
    /// </summary>
    public void SetGuildMissionList(List<MISSION_INFO> guildMissionList)
    {
        _guildInfo.guild_mission_info_list.Refill(guildMissionList);
        Records.Changed(eRecord.Guild);
    }

    public void RemoveGuildMember(long charId)
    {
        _guildInfo.guild_member_info_list.RemoveFirst(member => member.char_id == charId);
        Records.Changed(eRecord.Guild);
    }

    public void RemoveGuildJoinRequestPlayer(long charId)
    {
        // A request without basic info yields null here, which equals no id, so it is passed over.
        _guildInfo.guild_join_request_player_info_list.RemoveFirst(request => request.char_basic_info?.char_id == charId);
        Records.Changed(eRecord.Guild);
    }

    public void RemoveGuildNotification(long notiId)
    {
        _guildInfo.guild_notification_info_list.RemoveFirst(notice => notice.notification_id == notiId);
        Records.Changed(eRecord.Guild);
    }

    public void RemoveGuildHalidom(int halidomID)
    {
        _guildInfo.guild_halidom_info_list.RemoveFirst(halidom => halidom.guild_halidom_id == halidomID);
        Records.Changed(eRecord.Guild);
    }

    /// <summary>
    /// Adds to what is held and doesn't clear it; GetInfo empties the list beforehand. A null list
    /// does nothing.
    /// </summary>
    public void SetLastBuyTimeGuildHalidomBuff(List<LAST_BUY_TIME_GUILD_HALIDOM_BUFF> buffList)
    {
        if (buffList != null)
            foreach (var buff in buffList)
                SetLastBuyTimeGuildHalidomBuff(buff);
    }

    /// <summary>
    /// Matched by halidom_id, so a later purchase updates the entry of that halidom.
    /// </summary>
    public void SetLastBuyTimeGuildHalidomBuff(LAST_BUY_TIME_GUILD_HALIDOM_BUFF buff)
    {
        _lastBuyTimeGuildHalidomBuffList.TakeOrAdd(buff, entry => entry.halidom_id);
        Records.Changed(eRecord.Guild);
    }
}
