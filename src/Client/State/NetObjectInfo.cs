/*
 * Keeps what the client knows about networked entities as plain data: identity, level, stats and
 * buffs in NetObjectInfo, hero details in NetPlayerInfo, and my hero's counters in
 * MyCharSpecificInfo. Values arrive through setters, some of which check, cap or merge them, while
 * most only store. Each NetBuffInfo turns a remaining time into an end time on the local clock.
 * Resets are partial: Init and Clear touch different fields, so a reused record keeps its other
 * values until a setter replaces them.
 */
#nullable enable
namespace Vandor.Client;

/// <summary>Record of a networked entity, independent of its scene object.</summary>
public class NetObjectInfo
{
    /// <summary>
    /// The level begins at 1, the same value that Init restores, while the other numbers begin at
    /// 0.
    /// </summary>
    int mEntityId,
        mClassId,
        mTeamId,
        mLevel = 1,
        mMasteryLevel,
        mGrade;
    long mObjectId,
        mExp,
        mMasteryExp;
    string mObjectName = "";
    eNetObjectType mObjectType = eNetObjectType.None;
    eNetObjectMonsterType mObjectMonsterType = eNetObjectMonsterType.None;
    /// <summary>
    /// A stat that was never received is absent here rather than stored as 0.
    /// </summary>
    readonly Dictionary<STAT_TYPE, float> mDicStatInfo = [];
    readonly List<NetBuffInfo> mBuffList = [];

    public NetObjectInfo() { }

    public NetObjectInfo(long objectId, int entityId, string name) => (mObjectId, mEntityId, mObjectName) = (objectId, entityId, name);

    public int _entityId => mEntityId;
    public eNetObjectType _objectType => mObjectType;
    public eNetObjectMonsterType _objectMonsterType => mObjectMonsterType;
    public long _objectId => mObjectId;
    public int _classId => mClassId;
    public string _objectName => mObjectName;
    /// <summary>
    /// Hands out the live dictionary, not a copy. Writes through it skip the finite check in
    /// SetStatValue, and ClearStatAndBuffList empties it for whoever still holds it.
    /// </summary>
    public Dictionary<STAT_TYPE, float> _statInfoList => mDicStatInfo;
    public List<NetBuffInfo> _buffList => mBuffList;
    public int _teamId => mTeamId;
    public int _level => mLevel;
    public int _masteryLevel => mMasteryLevel;
    public long _exp => mExp;
    public long _masteryExp => mMasteryExp;
    public int _grade => mGrade;

    public void SetNetObjectType(eNetObjectType type) => mObjectType = type;

    public void SetObjectId(long objectId) => mObjectId = objectId;

    public void SetClassId(int classId) => mClassId = classId;

    public void SetEntityId(int entityId) => mEntityId = entityId;

    public void SetObjectName(string name) => mObjectName = name;

    /// <summary>Upper limit for levels from the server. Some loops run up to the level, so a wrong value would freeze the client.</summary>
    const int HighestLevel = 1000;

    /// <summary>
    /// An incoming 1500 is stored as 1000, while 37 stays 37. Get_CHAR_GRADE_INFO goes through here
    /// too, so that it gets the same cap.
    /// </summary>
    public void SetLevel(int level) => mLevel = Math.Min(level, HighestLevel);

    public void SetMasteryLevel(int level) => mMasteryLevel = Math.Min(level, HighestLevel);

    public void SetExp(long exp) => mExp = exp;

    public void SetMasteryExp(long exp) => mMasteryExp = exp;

    public void SetGrade(int grade) => mGrade = grade;

    public void SetTeamId(int teamId) => mTeamId = teamId;

    /// <summary>Resets the record when a pooled entity is reused.</summary>
    public virtual void Init() => (mObjectId, mEntityId, mLevel, mObjectName) = (0, 0, 1, "");

    /// <summary>Clears the record when the entity is removed. My hero's record is kept.</summary>
    public virtual void Clear(bool bMyAvatar)
    {
        if (bMyAvatar)
            return;
        // Entity id, type, class, name and level stay readable after the removal, until Init or a
        // setter replaces them.
        mObjectId = 0;
        ClearStatAndBuffList();
    }

    public void SetEntityInfo(int entityId, eNetObjectType objType, long objectId)
    {
        (mEntityId, mObjectType, mObjectId) = (entityId, objType, objectId);
        // The monster kind is looked up for monsters only; for other types the earlier value
        // stays, so read it together with _objectType. A monster without a table row counts as an
        // ordinary one, because BuldingMonster needs both a row and IsStructure 1.
        if (objType == eNetObjectType.Monster)
            mObjectMonsterType =
                GExcelTableMgr.EntityMonsterTable.TryGetData(entityId, out var row) && row.IsStructure == 1
                    ? eNetObjectMonsterType.BuldingMonster
                    : eNetObjectMonsterType.Monster;
    }

    /// <summary>Sets type and name. Heroes have a real name, everything else a text key.</summary>
    public void SetEntityInfo(int entityId, eNetObjectType objType, long objectId, int classId, string name)
    {
        // The shorter overload stores the ids and type and also settles the monster kind.
        SetEntityInfo(entityId, objType, objectId);
        mClassId = classId;
        // Bots aren't counted as heroes here, so their name goes through the text lookup as well.
        var isPlayer = objType is eNetObjectType.MyPlayerCharacter or eNetObjectType.OtherPlayerCharacter;
        // The looked-up text is used only if it has at least one character. Otherwise the name is
        // kept as received, so a key without a text shows up as itself.
        mObjectName = !isPlayer && GetLanguageText(name) is { Length: > 0 } text ? text : name;
    }

    public void Get_CHAR_GRADE_INFO(CHAR_GRADE_INFO info)
    {
        // The pattern also rejects a null info. Without levelSpecified the known level stays,
        // instead of being overwritten by a default value.
        if (info is { levelSpecified: true })
            SetLevel(info.level);
    }

    /// <summary>
    /// Returns 0 for a missing stat. Use the other overload where a missing stat must be told apart
    /// from a stored 0.
    /// </summary>
    public float GetStatValue(STAT_TYPE statType) => mDicStatInfo.GetValueOrDefault(statType);

    public bool GetStatValue(STAT_TYPE statType, out float v) => mDicStatInfo.TryGetValue(statType, out v);

    public void SetStatValue(STAT_TYPE statType, float v)
    {
        // NaN and infinity are dropped and the earlier value stays: a stat that holds 12 still
        // reads 12 after a NaN arrives. NaN would otherwise spread through the calculations that
        // use the stat.
        if (float.IsFinite(v))
            mDicStatInfo[statType] = v;
    }

    public void AddStatInfoList(List<STAT_INFO> list)
    {
        // Merges into the existing stats: those not in the list keep their value, and if a type
        // occurs twice, the later finite value wins.
        if (list != null)
            foreach (var stat in list)
                SetStatValue(stat.stat_type, stat.value);
    }

    public void AddBuffInfoList(List<BUFF_INFO> list)
    {
        if (list == null)
            return;
        // The serial id decides whether a buff is already held. With 7 held and 7 and 9 arriving,
        // 7 only gets a new remaining time and 9 is appended. Held buffs that the list doesn't
        // mention stay.
        foreach (var buff in list)
            if (mBuffList.Find(held => held._buffInfo.buff_serial_id == buff.buff_serial_id) is { } known)
                known.SetRemainTime(buff.remain_time);
            else
                mBuffList.Add(new NetBuffInfo(buff));
    }

    public void ClearStatAndBuffList()
    {
        mDicStatInfo.Clear();
        mBuffList.Clear();
    }

    /// <summary>
    /// A buff counts for as long as it is in the list; its end time isn't looked at. Without a
    /// status effect row _buffData is null, the comparison is false, and the buff doesn't match.
    /// </summary>
    public bool IsCCOn(eCrowdControlType ccType) => mBuffList.Exists(buff => buff._buffData?.CrowdControlStateType == (int)ccType);
}

/// <summary>Active buff with its end time on this client.</summary>
public sealed class NetBuffInfo
{
    public NetBuffInfo(BUFF_INFO buffInfo)
    {
        // Keeps the received object itself, and SetRemainTime later writes into it.
        _buffInfo = buffInfo;
        // The row can be missing in spite of the "!", so readers of _buffData must allow for null.
        _buffData = GExcelTableMgr.StatusEffectTable.TryGetData(buffInfo.status_effect_id)!;
        // With Clock.Real at 100, a remaining time of 30 gives an end time of 130. Anything below
        // 1 gives 0, which stands for no end.
        _realDestroyTime = buffInfo.remain_time >= 1 ? Clock.Real + buffInfo.remain_time : 0;
        // The pattern fails on a missing row and on a null or empty icon name, so a buff is
        // flagged only if it has an icon to show.
        _isNoti = _buffData is { isViewonHUD: > 0, IconSprite.Length: > 0 };
    }

    public BUFF_INFO _buffInfo { get; private set; }
    public TData_StatusEffect? _buffData { get; private set; }

    /// <summary>End time in seconds since the start; 0 if the buff doesn't end.</summary>
    public double _realDestroyTime { get; private set; }
    public bool _isNoti { get; private set; }

    /// <summary>Description for bug reports.</summary>
    public string GetBuffDesc()
    {
        // Clear puts null into _buffInfo although its type doesn't allow null, so this check is
        // needed.
        if (_buffInfo == null || _buffData == null)
            return "버프정보가 널값임" + (_buffInfo == null ? " buffInfo(null)" : "") + (_buffData == null ? " buffData(null)" : "");
        var ability = GExcelTableMgr.AbilityTable.TryGetData(_buffInfo.ability_id);
        return $"버프:SN({_buffInfo.buff_serial_id}) 남은시간({_buffInfo.remain_time}) {(ability == null ? "어빌리티" : GetLanguageText(ability.Name))}({_buffInfo.ability_id}) StatusEffectId({_buffInfo.status_effect_id})";
    }

    public void SetRemainTime(float seconds)
    {
        // The fraction is cut off first: 5.7 becomes 5, and with the clock at 100 the buff ends at
        // 105. The time counts from now, not from the previous end.
        _buffInfo.remain_time = (int)seconds;
        _realDestroyTime = _buffInfo.remain_time >= 1 ? Clock.Real + _buffInfo.remain_time : 0;
    }

    /// <summary>
    /// Don't call SetRemainTime after this, because it would fail on the null _buffInfo.
    /// GetBuffDesc still works.
    /// </summary>
    public void Clear() => (_buffInfo, _buffData, _realDestroyTime, _isNoti) = (null!, null!, 0, false);
}

/// <summary>Options that change how a hero looks.</summary>
public sealed class ModelCustomSet
{
    public int _headType { get; private set; }
    public bool _hideHelmet { get; private set; }
    public bool _hideWing { get; private set; }
    public bool _hideCostume { get; private set; }
    public bool _hideCostumeBack { get; private set; }

    public void Set(int headType, bool hideHelmet, bool hideWing, bool hideCostume, bool hideCostumeBack) =>
        (_headType, _hideHelmet, _hideWing, _hideCostume, _hideCostumeBack) = (
            headType,
            hideHelmet,
            hideWing,
            hideCostume,
            hideCostumeBack
        );

    /// <summary>
    /// Copies the values, so the two sets stay independent afterwards. A null source leaves this
    /// set as it is.
    /// </summary>
    public void LoadFrom(ModelCustomSet r)
    {
        if (r != null)
            Set(r._headType, r._hideHelmet, r._hideWing, r._hideCostume, r._hideCostumeBack);
    }

    public void SetHeadType(int headType) => _headType = headType;

    public void SetHideHelmet(bool hide) => _hideHelmet = hide;

    public void SetHideWing(bool hide) => _hideWing = hide;

    public void SetHideCostume(bool hide) => _hideCostume = hide;

    public void SetHideCostumeBack(bool hide) => _hideCostumeBack = hide;
}

/// <summary>Data that only heroes have.</summary>
public sealed class NetPlayerInfo
{
    /// <summary>
    /// There is no setter, so a holder of this object keeps seeing the current options; change them
    /// with Set or LoadFrom.
    /// </summary>
    public ModelCustomSet _modelCustomSet { get; } = new();
    public long _charId { get; private set; }
    public CHAOTIC_TYPE _chaoticType { get; private set; }
    public int _dailyLawfulCoin { get; private set; }
    public int _dailyChaoticCoin { get; private set; }
    public int _bountyCoin { get; private set; }
    public float _chaoticPoint { get; private set; }
    public List<BUFF_INFO> _buffInfoList { get; private set; } = [];
    public long _partyId { get; private set; }
    public long _guildId { get; private set; }
    public string _guildName { get; private set; } = "";
    public GUILD_MARK_INFO _guildMarkInfo { get; private set; } = new();
    public int _equipSetActiveNum { get; private set; }

    public void SetCharId(long charId) => _charId = charId;

    public void SetChaoticType(CHAOTIC_TYPE type) => _chaoticType = type;

    public void SetDailyLawfulCoin(int coin) => _dailyLawfulCoin = coin;

    public void SetDailyChaoticCoin(int coin) => _dailyChaoticCoin = coin;

    public void SetBountyCoin(int coin) => _bountyCoin = coin;

    public void SetChaoticPoint(float point) => _chaoticPoint = point;

    /// <summary>
    /// Replaces the list with the caller's own instance, whereas NetObjectInfo.AddBuffInfoList
    /// merges entry by entry.
    /// </summary>
    public void SetBuffInfoList(List<BUFF_INFO> list) => _buffInfoList = list;

    public void SetPartyId(long partyId) => _partyId = partyId;

    public void SetGuildName(string name) => _guildName = name;

    public void SetEquipSetActiveNum(int number) => _equipSetActiveNum = number;

    public void SetPkInfo(CHAOTIC_TYPE chaoticType, int bountyCoin) => (_chaoticType, _bountyCoin) = (chaoticType, bountyCoin);

    public void SetGuildId(long guildId)
    {
        _guildId = guildId;
        // Id 0 means no guild, so the old name and mark must go with it. Another id leaves both as
        // they are until their own setters are called.
        if (guildId == 0)
            (_guildMarkInfo, _guildName) = (new(), "");
    }

    public void SetGuildMarkInfo(GUILD_MARK_INFO mark) => _guildMarkInfo.TakePresent(mark);

    public void SetEquipSetActiveNum(List<ACTIVATE_SYMBOLICLINK_INDEX> list)
    {
        // Only entries of category 0 count, and the last of them wins. Without one, the earlier
        // number stays; null entries are skipped.
        foreach (var entry in list)
            if (entry is { symboliclink_category: 0 })
                _equipSetActiveNum = entry.activate_index;
    }
}

/// <summary>Counters that only my hero has.</summary>
public sealed class MyCharSpecificInfo
{
    public int _skillActiveLock { get; private set; }
    public int _achievementPoint { get; private set; }
    public int _restSeconds { get; private set; }
    public int _dailyQuestRewenal { get; private set; }
    public int _dailyDungeonSweep { get; private set; }
    public int _dailyInstantRevive { get; private set; }
    public int _consumption_slot_size { get; private set; }
    public long _last_guild_aether_harvest_time { get; private set; }
    public long _last_guild_gold_harvest_time { get; private set; }
    public int _dailyCrystalMineCount { get; private set; }
    public List<ITEM_EXCHANGE_INFO> _itemExchangeList { get; } = [];

    public void SetSkillActiveLock(int value)
    {
        _skillActiveLock = value;
        // Comes after the assignment, so that code reacting to the notice can already read the new
        // value.
        Records.Changed(eRecord.Skills);
    }

    public void SetAchievementPoint(int value) => _achievementPoint = value;

    public void SetRestSeconds(int value) => _restSeconds = value;

    public void SetDailyQuestRewenal(int value) => _dailyQuestRewenal = value;

    public void SetDailyDungeonSweep(int value) => _dailyDungeonSweep = value;

    public void SetDailyInstantRevive(int value) => _dailyInstantRevive = value;

    public void SetConsumptionSlotSize(int value) => _consumption_slot_size = value;

    public void SetLastGuildAetherHarvestTime(long value) => _last_guild_aether_harvest_time = value;

    public void SetLastGuildGoldHarvestTime(long value) => _last_guild_gold_harvest_time = value;

    public void SetDailyCrystalMineCount(int value) => _dailyCrystalMineCount = value;

    public void SetItemExchangeList(List<ITEM_EXCHANGE_INFO> list)
    {
        foreach (var entry in list)
            SetItemExchange(entry);
    }

    public void SetItemExchange(ITEM_EXCHANGE_INFO info)
    {
        // Keeps one entry per equipment type. If type 3 is held with count 2 and arrives with
        // count 5, the held entry changes to 5 and the list doesn't grow. A new type is stored as
        // the received object itself.
        if (_itemExchangeList.Find(held => held.equipment_type == info.equipment_type) is { } known)
            known.count = info.count;
        else
            _itemExchangeList.Add(info);
    }
}

public enum eMonsterGradeType
{
    Normal = 1,
    Elite,
    Rare,
    Boss,
    EliteBoss,
    UberBoss,
}

/// <summary>
/// The zero value is Monster, a real kind, so NetObjectInfo has to set its field to None
/// explicitly.
/// </summary>
public enum eNetObjectMonsterType
{
    Monster,
    BuldingMonster,
    None = 255,
}

/// <summary>
/// None is 255, the highest value that fits the byte. Zero is MyPlayerCharacter, so an unset field
/// would pass for my hero.
/// </summary>
public enum eNetObjectType : byte
{
    MyPlayerCharacter,
    OtherPlayerCharacter,
    NPC,
    Monster,
    Bot,
    Portal,
    Gathering,
    Pet,
    DynamicVolume,
    QuestTrigger,
    GuildBulding,
    None = 255,
}
