/*
 * Turns the player's wish to mount or dismount into a press of the mount button at a moment when
 * the hero can follow it. Toggle refuses with a message or flips mIsReserveInputMount, and Step
 * checks that flag in each frame until the hero is able to act. StartCooltime_Mount sets the pause
 * that both of them respect through IsReady_MountSlot.
 */
namespace Vandor.Client;

/// <summary>Functions for mounting and dismounting. A request waits until my hero can do it.</summary>
public static class Riding
{
    const int MountShop = 160000000;

    /// <summary>Whether the player has asked to mount or dismount.</summary>
    public static bool mIsReserveInputMount { get; set; }

    /// <summary>Cooldown after dismounting in seconds, and the time at which it started.</summary>
    public static (float Seconds, double Since) Cooling { get; private set; }

    /// <summary>
    /// An empty cooldown starts at 0 and lasts 0 seconds, so it holds nobody back.
    /// </summary>
    static void ForgetHero() => (mIsReserveInputMount, Cooling) = (false, default);

    static bool HasMount => ConstCollection.GetRegistedCollectionItem(eItemType.Mount, 0) != null;

    /// <summary>
    /// Fighting prevents only mounting, while the cooldown applies to both directions.
    /// </summary>
    public static bool IsReady_MountSlot() =>
        GetCurrentPlayer().Is(out var me)
        && (me._isModelVehicle || !me.MyPlayerController.IsFighting)
        && Clock.Real >= Cooling.Since + Cooling.Seconds;

    public static void StartCooltime_Mount()
    {
        // Without a registered mount or a row for its level, the previous cooldown stays as it is.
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
        // Checked before IsReady_MountSlot, which is false in a fight too. That way, a refusal
        // further down can only mean the cooldown, and its message is right.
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
        // A second press before the hero was able to act withdraws the request.
        mIsReserveInputMount = !mIsReserveInputMount;
    }

    static void Tell(string key) => GameMsgCore.instance.Show_GameMsgText(GetLanguageText(key));

    /// <summary>Called in each frame, before the hero's controller reads the buttons.</summary>
    public static void Step()
    {
        if (!mIsReserveInputMount || !GetCurrentPlayer().Is(out var me))
            return;
        // Without a registered mount the request could wait forever, so it is dropped. While he
        // merely can't move or the cooldown runs, it stays.
        if (!HasMount)
            mIsReserveInputMount = false;
        else if (me.IsState_CanMove() && IsReady_MountSlot())
            MyJoystickMgr.instance.SetBtn_Mount();
    }
}
