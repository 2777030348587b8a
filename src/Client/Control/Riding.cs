namespace Vandor.Client;

/// <summary>Getting on a mount and off it: asked for once, it happens as soon as it can.</summary>
public static class Riding
{
    const int MountShop = 160000000;

    /// <summary>I want to ride, or to get off.</summary>
    public static bool mIsReserveInputMount { get; set; }

    /// <summary>How long one waits after getting off, and since when.</summary>
    public static (float Seconds, double Since) Cooling { get; private set; }

    static void ForgetHero() => (mIsReserveInputMount, Cooling) = (false, default);

    static bool HasMount => ConstCollection.GetRegistedCollectionItem(eItemType.Mount, 0) != null;

    public static bool IsReady_MountSlot() =>
        GetCurrentPlayer().Is(out var me)
        && (me._isModelVehicle || !me.MyPlayerController.IsFighting)
        && Clock.Real >= Cooling.Since + Cooling.Seconds;

    public static void StartCooltime_Mount()
    {
        if (
            ConstCollection.GetRegistedCollectionItem(eItemType.Mount, 0) is { } mount
            && GExcelTableMgr.ItemMountLevelTable.TryGetData(mount.item_id, mount.equipment_level) is { } level
        )
            Cooling = (level.CooldownTime, Clock.Real);
    }

    public static void Toggle()
    {
        var me = GetCurrentPlayer();
        if (me == null)
            return;
        if (!me._isModelVehicle && me.MyPlayerController.IsFighting)
        {
            Tell("GameMsgNotice_Collection_NotMount");
            return;
        }
        if (!me._isModelVehicle && !ConstDataMgr._currentZoneInfo._isMountable)
        {
            Tell("GameMsgText_NoMountHere");
            return;
        }
        if (!IsReady_MountSlot())
        {
            Tell("GameMsgText_Cooldown");
            return;
        }
        if (!HasMount)
        {
            if (!ConstCollection.IsHaveCollectionItem(eItemType.Mount))
            {
                ItemActions.OfferShop("Popup_Gotomount_Shop", MountShop);
                return;
            }
            Tell("UI_CommonText_NeedToEquipMount");
        }
        SoundMgr.instance.PlaySoundEffect("UI_Vehicle");
        mIsReserveInputMount = !mIsReserveInputMount;
    }

    static void Tell(string key) => GameMsgCore.instance.Show_GameMsgText(GetLanguageText(key));

    /// <summary>Each frame, before the hero looks what is wanted of him.</summary>
    public static void Step()
    {
        if (!mIsReserveInputMount || !GetCurrentPlayer().Is(out var me))
            return;
        if (!HasMount)
            mIsReserveInputMount = false;
        else if (me.IsState_CanMove() && IsReady_MountSlot())
            MyJoystickMgr.instance.SetBtn_Mount();
    }
}
