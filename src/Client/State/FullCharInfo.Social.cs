/*
 * Keeps mail, friends, chat bans and blocked players, and passes the server's social options on to
 * the settings. Mail, friends and chat bans are merged into the held lists, so a full snapshot
 * needs those lists emptied first, as GetInfo does; the list of blocked players is refilled in one
 * step. Changes to mail and friends are reported to Records, while changes to bans and blocks
 * aren't.
 */
#nullable enable
namespace Vandor.Client;

// Mail, friends and blocked players.
public sealed partial class FullCharInfo
{
    public List<MAIL_INFO> _mailInfoList { get; } = [];
    public List<FRIEND_INFO> _allFriendInfoList { get; } = [];

    /// <summary>Chat bans that are in force.</summary>
    public List<BLOCK_TIME_INFO> _chatBlockTimeInfoList { get; } = [];
    public List<BLOCK_PLAYER_INFO> _playerBlockInfoList { get; } = [];

    /// <summary>
    /// An entry without basic info matches no id.
    /// </summary>
    public bool IsTargetExistBlockList(long targetId) => _playerBlockInfoList.Exists(block => block.basic_info?.char_id == targetId);

    /// <summary>
    /// The name must match exactly, including upper and lower case.
    /// </summary>
    public bool IsTargetExistBlockList(string targetName) =>
        _playerBlockInfoList.Exists(block => block.basic_info?.char_name == targetName);

    public void SetMailInfoList(List<MAIL_INFO> info)
    {
        if (info == null)
            return;
        // The set catches mail already held as well as repeats within the update, because Add
        // returns false for both. With 5 held, an update of 5, 6, 6 adds a single 6. Mail already
        // held isn't refreshed.
        var held = _mailInfoList.Select(mail => mail.mail_serial_id).ToHashSet();
        foreach (var mail in info)
            if (held.Add(mail.mail_serial_id))
                _mailInfoList.Add(mail);
        Records.Changed(eRecord.Mail);
    }

    /// <summary>
    /// Serial ids that aren't held are passed over, and a null list removes nothing; the change is
    /// reported either way.
    /// </summary>
    public void RemoveMailInfoListBySN(List<long> serialList)
    {
        foreach (var serial in serialList ?? [])
            _mailInfoList.RemoveFirst(mail => mail.mail_serial_id == serial);
        Records.Changed(eRecord.Mail);
    }

    public void SetFriendInfoList(List<FRIEND_INFO> info)
    {
        foreach (var friend in info ?? [])
        {
            // A new friend is stored as received. For a known one, only what the update contains
            // is copied below.
            if (_allFriendInfoList.Find(entry => entry.char_id == friend.char_id) is not { } held)
            {
                _allFriendInfoList.Add(friend);
                continue;
            }
            if (friend.friend_stateSpecified)
                held.friend_state = friend.friend_state;
            if (friend.logout_timeSpecified)
                held.logout_time = friend.logout_time;
            if (friend.char_info == null)
                continue;
            // Without held details there is nothing to merge with, so the received ones are taken
            // whole.
            if (held.char_info == null)
            {
                held.char_info = friend.char_info;
                continue;
            }
            // Some servers send only what has changed.
            if (friend.char_info.char_name.Length > 0)
                held.char_info.char_name = friend.char_info.char_name;
            // A level of 0 or an empty name counts as not sent. A held "Ara" at level 30, updated
            // with an empty name and level 31, stays "Ara" and becomes 31.
            if (friend.char_info.char_level > 0)
                held.char_info.char_level = friend.char_info.char_level;
        }
        Records.Changed(eRecord.Friends);
    }

    public void RemoveFriendByID(long charID)
    {
        // An id of 0 stands for nobody and removes no entry.
        if (charID != 0)
            _allFriendInfoList.RemoveFirst(friend => friend.char_id == charID);
        Records.Changed(eRecord.Friends);
    }

    public void SetChatBlock(List<BLOCK_TIME_INFO> blockList)
    {
        foreach (var block in blockList ?? [])
            SetChatBlock(block);
    }

    /// <summary>
    /// One entry per type of ban: is_block sets or replaces it, and its absence lifts the ban of
    /// that type. Null is ignored.
    /// </summary>
    public void SetChatBlock(BLOCK_TIME_INFO blockInfo)
    {
        if (blockInfo == null)
            return;
        if (blockInfo.is_block)
            _chatBlockTimeInfoList.ReplaceOrAdd(blockInfo, entry => entry.block_time_type);
        else
            _chatBlockTimeInfoList.RemoveFirst(entry => entry.block_time_type == blockInfo.block_time_type);
    }

    public void SetPlayerBlockInfo(List<BLOCK_PLAYER_INFO> blockList) => _playerBlockInfoList.Refill(blockList);

    /// <summary>
    /// Doesn't look for an existing entry, so a player can be listed twice; RemovePlayerBlockInfo
    /// therefore removes all matches rather than the first.
    /// </summary>
    public void AddPlayerBlockInfo(BLOCK_PLAYER_INFO blockInfo) => _playerBlockInfoList.Add(blockInfo);

    public void RemovePlayerBlockInfo(long blockCharID)
    {
        _playerBlockInfoList.RemoveAll(block => block.basic_info?.char_id == blockCharID);
    }

    /// <summary>
    /// Writes to the shared settings, not to this record. Options missing from the list keep their
    /// value, and types other than 1 to 4 are ignored.
    /// </summary>
    public void SetSocialBlockOption(List<SOCIAL_BLOCK_OPTION> blockOptionList)
    {
        foreach (var option in blockOptionList ?? [])
            switch ((int)option.block_option_type)
            {
                case 1:
                    SettingUIOptions._isBlockInviteFriend = option.is_block;
                    break;
                case 2:
                    SettingUIOptions._isBlockInviteWhisper = option.is_block;
                    break;
                case 3:
                    SettingUIOptions._isBlockInviteParty = option.is_block;
                    break;
                case 4:
                    SettingUIOptions._isBlockDuelRequest = option.is_block;
                    break;
            }
    }
}
