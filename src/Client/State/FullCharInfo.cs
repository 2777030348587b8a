/*
 * Gathers the hero's state behind one object. Identity, level, stats and looks are read through
 * from _MyNetObjectInfo and _MyNetPlayerInfo, while items, quests and collections sit in lists
 * that this object creates itself. The forwarding properties store nothing, so a change in those
 * two objects shows at the next read. The setters write into the same objects, and the id checks
 * search the party, friend, guild and attacker lists anew at each call.
 */
#nullable enable
namespace Vandor.Client;

/// <summary>Record of my hero. All data comes from the server: the snapshot on entry fills it, and later answers and notices update it.
/// Lists are refilled and never replaced, so a window can keep a reference to one.</summary>
public sealed partial class FullCharInfo
{
    /// <summary>Server that the player chose. It stays set when the hero changes.</summary>
    public static SERVER_INFO? mGameServerInfo;

    static void ResetStatics() => mGameServerInfo = null;

    // These two objects are shared with the hero's entity, so that both see every change.
    public NetObjectInfo _MyNetObjectInfo { get; } = new();
    /// <summary>
    /// A second name for the same object, not a copy: a write through either name is seen through
    /// both.
    /// </summary>
    public NetObjectInfo _shareNetObjectInfo => _MyNetObjectInfo;
    public NetPlayerInfo _MyNetPlayerInfo { get; } = new();
    public NetPlayerInfo _shareNetPlayerInfo => _MyNetPlayerInfo;
    public MyCharSpecificInfo _myCharSpecificInfo { get; } = new();

    public bool _IsPartyLeaderCastMove;

    public long _objectId => _MyNetObjectInfo._objectId;
    public int _entityId => _MyNetObjectInfo._entityId;
    public int _classId => _MyNetObjectInfo._classId;
    public int _level => _MyNetObjectInfo._level;
    public int _masteryLevel => _MyNetObjectInfo._masteryLevel;
    public long _exp => _MyNetObjectInfo._exp;
    public long _masteryExp => _MyNetObjectInfo._masteryExp;
    public string _charName => _MyNetObjectInfo._objectName;
    public Dictionary<STAT_TYPE, float> _statInfoList => _MyNetObjectInfo._statInfoList;
    public List<NetBuffInfo> _buffList => _MyNetObjectInfo._buffList;
    public long _charId => _MyNetPlayerInfo._charId;
    public ModelCustomSet _modelCustomSet => _MyNetPlayerInfo._modelCustomSet;
    public int _headType => _modelCustomSet._headType;
    public bool _hideHelmet => _modelCustomSet._hideHelmet;
    public bool _hideWing => _modelCustomSet._hideWing;
    public bool _hideCostume => _modelCustomSet._hideCostume;
    public bool _hideCostumeBack => _modelCustomSet._hideCostumeBack;

    /// <summary>
    /// Passes the flag on to the custom set; unlike SetCharName, it makes no Records.Changed call
    /// itself.
    /// </summary>
    public void SetHideHelmet(bool hide) => _modelCustomSet.SetHideHelmet(hide);

    public void SetHideWing(bool hide) => _modelCustomSet.SetHideWing(hide);

    public void SetHideCostume(bool hide) => _modelCustomSet.SetHideCostume(hide);

    public void SetHideCostumeBack(bool hide) => _modelCustomSet.SetHideCostumeBack(hide);

    public void SetCharName(string name)
    {
        // The name is stored before the change is reported, so that code reacting to the report
        // reads the new one.
        _MyNetObjectInfo.SetObjectName(name);
        Records.Changed(eRecord.Hero);
    }

    public float GetStatValue(STAT_TYPE statType) => _MyNetObjectInfo.GetStatValue(statType);

    /// <summary>
    /// The inner call takes v as out, so the caller's value is overwritten even when the result is
    /// false; a default put into v beforehand doesn't survive.
    /// </summary>
    public bool GetStatValue(STAT_TYPE statType, ref float v) => _MyNetObjectInfo.GetStatValue(statType, out v);

    public List<ITEM_INFO> _itemList { get; } = [];
    /// <summary>
    /// A separate object from _itemList: filling or clearing one leaves the other as it was.
    /// </summary>
    public Dictionary<long, ITEM_INFO> _itemDic { get; } = [];
    public List<ITEM_INFO> _equipItemList { get; } = [];
    public List<ITEM_INFO> _costumeItemList { get; } = [];
    public List<ITEM_INFO> _periodItemList { get; } = [];
    public List<ORB_INFO> _orbList { get; } = [];
    public List<COLLECTION_SET_INFO> _collectionSetList { get; } = [];
    public Dictionary<SYMBOLICLINK_CATEGORY, int> _collectionSlotSizeList { get; } = [];
    public List<QUEST_COMPLETE_INFO> _questCompleteList { get; } = [];
    public List<QUEST_PROGRESS_INFO> _questProgressList { get; } = [];
    public List<DUNGEON_COMPLETE_INFO> _dungeonCompleteList { get; } = [];
    public List<ITEM_INFO> _StorageItemList { get; } = [];

    public bool IsMyPartyMemberCharId(long charId) => _partyInfo.member_list.Exists(member => member.char_id == charId);

    /// <summary>
    /// Being in the list isn't enough: an entry in any state other than FRIEND gives false.
    /// </summary>
    public bool IsMyFriendCharId(long charId) =>
        _allFriendInfoList.Exists(friend => friend.char_id == charId && friend.friend_state == FRIEND_INFO.FRIEND_STATE.FRIEND);

    public bool IsMyGuildMemberCharId(long charId) => _guildInfo.guild_member_info_list.Exists(member => member.char_id == charId);

    public bool IsPreemptiveAttackerCharId(long charId) => _charPreemptiveAttackerList.Contains(charId);
}

/// <summary>
/// Values count up from Unknown = 0, so Slayer is 1, Ranger is 4 and Max is 5, one past the last
/// class. A class inserted in the middle would shift the numbers after it.
/// </summary>
public enum ePlayerClassId
{
    Unknown,
    Slayer,
    Wizard,
    Berserker,
    Ranger,
    Max,
}
