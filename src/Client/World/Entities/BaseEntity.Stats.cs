/*
 * Takes stats and buffs from server messages into mNetObjectInfo and refreshes what depends on
 * them: health bar, speed, crowd control, buff effects and the battle power on screen. Data is
 * stored before anything is refreshed, because the refresh methods read it back from there. Buff
 * messages may carry stats too, and these pass through RegistStatInfoList before the buffs are
 * handled. Several refresh methods do nothing here and are left to derived classes.
 */
namespace Vandor.Client;

// Stats and buffs, as the server sends them.
public partial class BaseEntity
{
    public float GetStatValue(STAT_TYPE statType) => mNetObjectInfo.GetStatValue(statType);

    public bool GetStatValue(STAT_TYPE statType, out float value) => mNetObjectInfo.GetStatValue(statType, out value);

    /// <summary>
    /// Stats are floats and the cast cuts off the fraction: 12.9 reads as 12, and 0.6 as 0.
    /// </summary>
    public int _hpCur => (int)GetStatValue(STAT_TYPE.HP);
    public int _hpMax => (int)GetStatValue(STAT_TYPE.MaxHP);
    public int _shield => (int)GetStatValue(STAT_TYPE.Shield);

    public virtual void RefreshHP() => UpdataHPSlider();

    public virtual void RefreshHP(bool bEffect) => UpdataHPSlider();

    public virtual void RefreshMP() { }

    public virtual void RefreshRage() { }

    public virtual void RefreshMotionSpeed(eAIEntityState stateCur, bool bEnd) { }

    /// <summary>Returns true while crowd control keeps the entity from moving and attacking.</summary>
    public virtual bool RefreshBuffState(eCCType enterCCType) => true;

    public virtual eCCType RefreshCCType(eCCType enterCCType) => eCCType.None;

    public virtual eCCType GetCurrentCCType() => eCCType.None;

    public virtual void RefreshNavMoveSpeed()
    {
        // Any crowd control stops the entity by a speed of 0. Otherwise the plain MoveSpeed is
        // passed on, and MoveSpeedRate is left to the controller, which would apply it twice if it
        // were included here.
        if (_myEntityController != null)
            _myEntityController.SetNavMoveSpeed(GetCurrentCCType() != eCCType.None ? 0 : GetStatValue(STAT_TYPE.MoveSpeed));
    }

    /// <summary>Updates stats. With <paramref name="isBattlePower"/> a popup announces the change of my hero's battle power; otherwise only
    /// the main screen shows it.</summary>
    public void RegistStatInfoList(List<STAT_INFO> lstStatInfo, bool isBattlePower)
    {
        if (lstStatInfo == null || lstStatInfo.Count == 0)
            return;
        mNetObjectInfo.AddStatInfoList(lstStatInfo);
        // Refreshes once per entry, so a list with HP and MaxHP updates the bar twice, both times
        // with the final values.
        foreach (var stat in lstStatInfo)
            switch (stat.stat_type)
            {
                case STAT_TYPE.HP or STAT_TYPE.Shield or STAT_TYPE.MaxHP:
                    RefreshHP();
                    break;
                case STAT_TYPE.MP or STAT_TYPE.MaxMP:
                    RefreshMP();
                    break;
                case STAT_TYPE.Rage:
                    RefreshRage();
                    break;
                // The rate needs the same refresh as the speed, since the controller multiplies
                // the two.
                case STAT_TYPE.MoveSpeed or STAT_TYPE.MoveSpeedRate:
                    RefreshMotionSpeed(GetFSMState(), false);
                    RefreshNavMoveSpeed();
                    break;
                case STAT_TYPE.AttackSpeedRate:
                    RefreshMotionSpeed(GetFSMState(), false);
                    break;
                case STAT_TYPE.BattlePower when _isMyAvatar:
                    Screen.ShowMyPower(isBattlePower);
                    break;
            }
    }

    public void RegistBuffInfoList(List<BUFF_INFO> lstBuffInfo, List<STAT_INFO> lstStatInfo)
    {
        // Runs before the test for an empty list, so stats are taken over even if no buff came
        // with them.
        RegistStatInfoList(lstStatInfo, false);
        if (lstBuffInfo == null || lstBuffInfo.Count == 0)
            return;
        mNetObjectInfo.AddBuffInfoList(lstBuffInfo);
        RefreshBuffState(eCCType.None);
        // A dead entity keeps the buff data but gets no effects.
        if (IsDead())
            return;
        foreach (var buff in lstBuffInfo)
            if (buff.status_effect_id != 0)
                CreateBuffVFX(buff.status_effect_id, buff.buff_serial_id);
    }

    public void UnregistBuffInfoList(List<long> lstBuffSID, List<STAT_INFO> lstStatInfo)
    {
        RegistStatInfoList(lstStatInfo, false);
        var held = mNetObjectInfo._buffList;
        // A null list counts as empty; the state is still refreshed at the end.
        foreach (var serial in lstBuffSID ?? [])
        {
            var index = held.FindIndex(buff => buff._buffInfo.buff_serial_id == serial);
            // A buff that isn't held is skipped, so a repeated removal does no harm.
            if (index < 0)
                continue;
            held[index].Clear();
            held.RemoveAt(index);
            // The serial number ties the effect to its buff; CreateBuffVFX has tagged it with the
            // same one.
            UnregistVFXObj(eVFXObjType.VFXObj_Buff, serial, "");
        }
        RefreshBuffState(eCCType.None);
    }

    public void ModifyBuffInfo(BUFF_INFO buffInfo)
    {
        if (mNetObjectInfo._buffList.Count == 0)
            return;
        // Only the remaining time is taken over. An unknown buff isn't added; that is up to
        // RegistBuffInfoList.
        if (mNetObjectInfo._buffList.Find(buff => buff._buffInfo.buff_serial_id == buffInfo.buff_serial_id) is { } held)
            held.SetRemainTime(buffInfo.remain_time);
        RefreshBuffState(eCCType.None);
    }
}
