/*
 * Offers a paid shortcut to the place auto play is walking to. CheckAndShow tests the conditions,
 * sets the price and stores the target; OnUpdate hides the button as soon as the conditions fail.
 * A click runs Warp, which compares the shown price with the current one, pays, and sends the
 * request only if the target is still the same. WarpTo takes a given place instead and needs no
 * button. Create_UI has to run first, because it loads the price, distance and level that the
 * checks use.
 */
namespace Vandor.Client;

/// <summary>Button that appears while auto play walks a long way, and teleports my hero to the target for a scroll or some
/// Tolens.</summary>
public sealed class MainUI_Teleport : Component
{
    /// <summary>Target of auto play at the time when the button appeared.</summary>
    sealed record TeleportInfo(int _targetZoneId, int _teleportEntityId, Vector3 _teleportPos, Quaternion _teleportRot)
    {
        /// <summary>
        /// Compares the ids alone, not the position.
        /// </summary>
        public bool IsSame(ReferenceCommand command) =>
            command.targetZoneId == _targetZoneId && command.targetEntityId == _teleportEntityId;
    }

    static readonly Vector3 Before = new(0, 0, 2);

    public SceneObject btn;
    public Sprite spr_cost;
    public Label txt_cost;

    int mTeleportCost,
        mTeleportItemId,
        mTeleportOpenCharacterLevel;
    float mTeleportDistance;
    /// <summary>
    /// Copy of the target, because auto play can move on to another one while the button is
    /// visible.
    /// </summary>
    TeleportInfo mTeleportInfo;

    /// <summary>Whether the button shows a scroll as its price, not Tolens.</summary>
    bool _showsScroll;

    static ReferenceCommand Command => AutoPlayMgr.instance.refrenceCommand;

    protected override void OnStarted() => Create_UI();

    public void Create_UI()
    {
        mTeleportCost = (int)ConstDataMgr.GetDesignerConfigValue("TeleportTolenCost", 0f);
        mTeleportItemId = (int)ConstDataMgr.GetDesignerConfigValue("TeleportItemID", 0f);
        mTeleportDistance = ConstDataMgr.GetDesignerConfigValue("TeleportDistance", 0f);
        mTeleportOpenCharacterLevel = (int)ConstDataMgr.GetDesignerConfigValue("TeleportOpenCharacterLevel", 0f);
        btn.SetActive(false);
    }

    protected override void OnUpdate()
    {
        if (btn.Active && !CanUseTeleport(true))
            btn.SetActive(false);
    }

    bool HasScroll => ConstItem.GetItemAmount(mTeleportItemId, true, true, true, 0) > 0;

    /// <summary>
    /// With requireAuto, auto play must also be on its way to a target that is far enough off;
    /// WarpTo passes false, as its place doesn't come from auto play.
    /// </summary>
    public bool CanUseTeleport(bool requireAuto)
    {
        if (
            !Globals.NetworkMode
            || MyJoystickMgr.instance._isMoving
            || !GetCurrentPlayer().Is(out var me)
            || me.IsDead()
            || !SettingUIOptions._isUITeleportBtnOnOff
        )
            return false;
        var command = Command;
        // Distance matters only within the current zone: a target in another zone always counts as
        // far. Target zone 0 means that there is no target.
        if (
            requireAuto
            && (
                AutoPlayMgr.instance.autoMode is not (eAutoMode.Quest or eAutoMode.Journey)
                || command.targetZoneId == 0
                || command.targetZoneId == GetCurrentZoneID() && IsInnerDistance(me.Pos, command.realTargetPos, mTeleportDistance)
            )
        )
            return false;
        // A scroll replaces the required level. If that is 30, a hero of level 20 can teleport
        // only while he owns a scroll. Dungeons are excluded either way.
        return !ConstUtil.IsDungeon(command.targetZoneId) && (mTeleportOpenCharacterLevel <= GetCurrentLevel() || HasScroll);
    }

    public void CheckAndShow()
    {
        if (!CanUseTeleport(true))
        {
            btn.SetActive(false);
            return;
        }
        SetCostTeleport();
        var command = Command;
        var (place, rotation) = (
            command.targetZoneId == GetCurrentZoneID() ? command.targetPos : command.realTargetPos,
            Quaternion.Identity
        );
        // The position from the command is only a fallback. If the zone's map data knows the
        // entity, its place and facing are used, and Send needs the facing to find the point in
        // front of it.
        if (
            command.targetEntityId > 0
            && ConstMinimap.GetZoneInfo(command.targetZoneId) is { } zone
            && zone.GetEntiyPosAndRot(command.targetEntityId, out var found, out var faces, command.realTargetPos)
        )
            (place, rotation) = (found, faces);
        mTeleportInfo = new(command.targetZoneId, command.targetEntityId, place, rotation);
        btn.SetActive(true);
    }

    public void SetCostTeleport()
    {
        // Kept for Warp, which has to know which price the player saw when he clicked.
        _showsScroll = HasScroll;
        if (_showsScroll)
        {
            GUtil.SetUICurrencyIcon(spr_cost, mTeleportItemId);
            (txt_cost.Text, txt_cost.Color) = ("1", COLOR_WHITE);
            return;
        }
        // Without a scroll the price is in Tolens. Too few of them only turn the number red; the
        // button stays visible.
        GUtil.SetUICurrencyIcon(spr_cost, (int)eCurrencyType.Currency_BlueTolen);
        (txt_cost.Text, txt_cost.Color) = (
            GUtilCore.NumberToCommaText(mTeleportCost),
            GetCurrencyTotalTolen() < mTeleportCost ? COLOR_RED : COLOR_WHITE
        );
    }

    [Callable]
    public void OnClick() => Warp();

    public void Warp()
    {
        // The scroll may be gone since the button was shown.
        if (!Terms.Hold(_showsScroll, HasScroll, SetCostTeleport))
            return;
        // Conditions and target are checked inside the callback, right before sending, since my
        // hero may have moved, died or got another target by then. The button disappears whether
        // or not a request was sent.
        ConstTeleport.Pay(() =>
        {
            if (CanUseTeleport(true) && mTeleportInfo != null && mTeleportInfo.IsSame(Command))
                Send(
                    mTeleportInfo._targetZoneId,
                    mTeleportInfo._teleportPos,
                    mTeleportInfo._teleportRot,
                    mTeleportInfo._targetZoneId == GetCurrentZoneID() ? GetCurrentChannelId() : -1
                );
            btn.SetActive(false);
        });
    }

    public void WarpTo(int zoneId, Vector3 pos, Quaternion rot) =>
        ConstTeleport.Pay(() =>
        {
            if (CanUseTeleport(false))
                Send(zoneId, pos, rot, -1);
        });

    // The target is a point in front of an NPC, so that my hero doesn't arrive inside him.
    static void Send(int zoneId, Vector3 place, Quaternion rotation, long channel)
    {
        // Moves the place 2 units along the direction the entity faces. With no rotation, (10, 0,
        // 5) becomes (10, 0, 7). Targets without an entity are used as they are.
        if (Command.targetEntityId > 0)
            place += Vector3.Transform(Before, rotation);
        GamePacket.instance.SendReq_TeleportToDestination(
            zoneId,
            new()
            {
                x = place.X,
                y = place.Y,
                z = place.Z,
            },
            false,
            channel
        );
    }
}
