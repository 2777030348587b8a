/*
 * Holds what is allowed in the hero's zone as plain fields filled from the zone tables.
 * SetCurrentZoneInfo finds the zone's row, calls Reset and then copies the general rules; instance
 * zones go on to a second step that adds their type, player limit and targeting rule. Readers use
 * the fields directly, so they see the new rules as soon as a refill has run.
 */
#nullable enable
namespace Vandor.Client;

/// <summary>Rules of the current zone. The same object is refilled when another zone is entered.</summary>
public sealed class CurrentZoneInfo
{
    public bool _isInstanceZone,
        _isEliteDungeon,
        _isPotionUsable,
        _isMountable,
        _isPetSummonable,
        _isFormChangeable,
        _isFlyable;
    public ePKRuleType _pkRuleType;
    public eInstanceType _eInstanceType;
    public int _maxPlayer;

    /// <summary>Whether auto play has already found its first path in this zone.</summary>
    public bool _isFirstNavPath;
    public bool _isNoTargetChange;

    public void SetCurrentZoneInfo(int zoneId)
    {
        // Tested before Reset, so an unknown zone id leaves the rules of the previous zone in
        // force.
        if (GExcelTableMgr.ZoneTable.GetData(zoneId) is not { } zone)
            return;
        // Needed because the steps below can end early or find no row. Without it, the instance
        // type and player limit of the last dungeon would survive in the field.
        Reset();
        (_isInstanceZone, _isEliteDungeon, _pkRuleType) = (
            zone.IsInstanceZone > 0,
            ConstDungeon.IsEliteDungeon(zoneId),
            (ePKRuleType)zone.PkRuleType
        );
        (_isPotionUsable, _isMountable, _isPetSummonable, _isFormChangeable, _isFlyable) = (
            zone.IsPotionUsable > 0,
            zone.IsMountable > 0,
            zone.IsPetSummonable > 0,
            zone.IsFormChangeable > 0,
            zone.IsFlyable > 0
        );
        // Only the value 1 goes on, though _isInstanceZone accepts anything above 0. A row with 2
        // counts as an instance but keeps type None and player limit 0.
        if (zone.IsInstanceZone != 1)
            return;
        if (GExcelTableMgr.ZoneInstanceTable.TryGetData(zoneId) is { } instanceZone)
            _eInstanceType = (eInstanceType)instanceZone.InstanceType;
        if (GExcelTableMgr.ZoneInstanceDifficultyTable.TryGetData(zoneId, 1) is { } difficulty)
            _maxPlayer = difficulty.MaxPlayer;
        // Depends on _eInstanceType, so it has to follow the lookup above.
        _isNoTargetChange =
            _eInstanceType is eInstanceType.GuildFort_Pillage or eInstanceType.BattleField or eInstanceType.BattleField_Siege;
    }

    public void Reset()
    {
        _isInstanceZone = _isEliteDungeon = _isFlyable = _isFirstNavPath = _isNoTargetChange = false;
        // These four are allowed unless a row forbids them, while flying has to be granted by a
        // row.
        _isPotionUsable = _isMountable = _isPetSummonable = _isFormChangeable = true;
        (_pkRuleType, _eInstanceType, _maxPlayer) = (ePKRuleType.Common, eInstanceType.None, 0);
    }

    public string GetDesc() =>
        $"인던({_isInstanceZone}) 엘리트던전({_isEliteDungeon}) PK({_pkRuleType}) 물약({_isPotionUsable}) 탈것({_isMountable}) 펫({_isPetSummonable}) 변신({_isFormChangeable}) 비행({_isFlyable}) 플레이어수({_maxPlayer})";
}

/// <summary>
/// The zone table stores these as numbers that are cast directly, so the order matters: Safety is 0
/// and FreePK is 4. A member inserted in the middle would shift the meaning of existing rows.
/// </summary>
public enum ePKRuleType
{
    Safety,
    Common,
    Contest,
    Instance,
    FreePK,
}
