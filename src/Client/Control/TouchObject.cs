namespace Vandor.Client;

/// <summary>Manager of clicks that no window takes. My hero attacks, talks to, gathers or walks to what was clicked.</summary>
public sealed class TouchObject : MonoSingletonDestroyOnLoad<TouchObject>
{
    const float Farthest = 1000,
        NameReach = 40,
        Hidden = 1.5f;
    static readonly Vector2 NameSize = new(110, 36);

    BaseEntity mTouchEntity;
    BaseAIEntity oldTargetAIEntity;
    readonly List<APARaycastHit> _groundHits = [];
    Ray mMouseRay;

    // The first wall or ground under the pointer.
    RayHit _sight;

    public Dictionary<string, TouchBoundObject> TouchBoundObjectList { get; } = [];

    static BasePlayer Me => GetCurrentPlayer();
    static AutoPlayMgr Auto => AutoPlayMgr.instance;
    static AutoPlayUtil Util => AutoPlayUtil.instance;

    protected override void OnTap() => OnClick();

    public void OnClick()
    {
        var camera = Camera.Main;
        if (camera == null || Me == null || Me.IsDead() || !Moment.Allows(eAllowed.Clicks))
            return;
        mMouseRay = camera.ScreenToRay(Events.TouchPosition);
        if (UnitProcess_TouchBoundObjectList())
            return;
        if (!Physics.Raycast(mMouseRay, out _sight, Farthest, GLayers.Mask_Solid))
            _sight.Distance = Farthest;
        mTouchEntity = Pick();
        if (mTouchEntity == null)
        {
            Auto.CancelAutoCommand();
            Screen.TargetContextMenuUI(null);
            if (NameUnderPointer().Is(out var named))
                UnitProcessTouchETC(named);
            else
                UnitProcessTouchTerrain();
        }
        else if (mTouchEntity._entityType != eEntityType.Monster && mTouchEntity._objectType != eNetObjectType.OtherPlayerCharacter)
            UnitProcessTouchETC(mTouchEntity);
        else if (KeyboardShortCutManager.instance.PCControlType == ePCControlType.Normal)
            UnitProcessTouchEnemy(mTouchEntity);
    }

    // ---- Finding the clicked entity

    /// <summary>The entity nearest to my hero of all that are visible under the pointer.</summary>
    BaseEntity Pick()
    {
        var (best, nearest) = ((BaseEntity)null, Farthest);
        foreach (var entity in NetObjectMgr.instance.objectCaching)
            if (IsCandidate(entity))
                Try(entity);
        foreach (var entity in LocalObjectMgr.instance._allEntityGroup)
            if (entity != null && entity._objectType is eNetObjectType.NPC or eNetObjectType.Portal)
                Try(entity);
        return best == null || !IsPicking(best) || ConstUtil.IsGuildWarZone() && best._teamId == Me._teamId ? null : best;

        void Try(BaseEntity entity)
        {
            var away = Vector3.Distance(entity.Pos, Me.Pos);
            if (away < nearest && !entity._isMyAvatar && IsUnderPointer(entity))
                (best, nearest) = (entity, away);
        }
    }

    static bool IsCandidate(BaseEntity entity) =>
        entity != null
        && entity._entityType switch
        {
            eEntityType.Monster or eEntityType.PlayerCharacter => entity.IsAlive(),
            eEntityType.NPC or eEntityType.Gather => true,
            _ => false,
        };

    bool IsUnderPointer(BaseEntity entity)
    {
        if (entity._entityData is not { } row)
            return false;
        var half = new Vector3(row.PickSizeX, row.PickSizeY, row.PickSizeZ) * (row.DrawScale / 2);
        return new Bounds(entity.Pos + new Vector3(0, half.Y, 0), half).IsHitBy(mMouseRay, out var distance)
            && distance < _sight.Distance + Hidden;
    }

    static bool IsPicking(BaseEntity entity) =>
        entity._entityType switch
        {
            eEntityType.Gather => entity.Is(out BaseGather gather) && gather._isGatherAble,
            eEntityType.NPC => GExcelTableMgr.EntityNpcTable.TryGetData(entity._entityId) is { DefaultDialogID: not 0 },
            _ => true,
        };

    // ---- Reacting to the click

    void UnitProcessTouchEnemy(BaseEntity entity)
    {
        Screen.TargetContextMenuUI(entity._objectType == eNetObjectType.OtherPlayerCharacter ? entity : null);
        ChangeTargetShader(entity);
        if (!GameUtilCore.IsMyAttackableEntity(entity, true))
        {
            // A hero who is fighting keeps his target, or the attack would end.
            if (!Auto.IsAutoMode())
                Util.SetFocusEntity(entity);
            return;
        }
        Auto.SetAutoMode(eAutoMode.RepeatNormalAttack);
        // Also if it is the target already: a hero who couldn't be attacked at the last click wasn't chosen for an attack then.
        Util.SetAttackTargetEntity(entity, eAutoTargetType.TouchFocus);
        Auto.SetRepeatNormalAttackMode(SkillPad.GetSkillIdFromSkillSlotList(SkillPad.Attack), entity);
    }

    void UnitProcessTouchETC(BaseEntity entity)
    {
        if (entity._entityType == eEntityType.NPC)
            ChangeTargetShader(entity);
        Auto.CancelAutoCommand();
        Screen.TargetContextMenuUI(null);
        if (Nearby.Approach(entity))
            Auto.SetMoveTargetMark(false);
    }

    /// <summary>The NPC whose name was clicked; null for none.</summary>
    static BaseEntity NameUnderPointer()
    {
        var perPixel = UIRoot.PerPixel;
        foreach (var entity in LocalObjectMgr.instance._npcGroup)
        {
            if (entity == null || entity._nameHUD == null || !IsPicking(entity))
                continue;
            var place = Camera.Main.WorldToScreen(entity.HeadPos);
            var away = (Events.TouchPosition - new Vector2(place.X, place.Y)) * perPixel;
            if (place.Z > 0 && place.Z < NameReach && MathF.Abs(away.X) < NameSize.X / 2 && away.Y > 0 && away.Y < NameSize.Y)
                return entity;
        }
        return null;
    }

    /// <summary>Outlines the entity that was clicked last; null removes the outline. Objects to gather are never outlined.</summary>
    public void ChangeTargetShader(BaseEntity entity)
    {
        if (entity != null && entity._entityType == eEntityType.Gather)
            return;
        if (oldTargetAIEntity != null)
            oldTargetAIEntity.ChangeOutlineShader(false, true);
        oldTargetAIEntity = entity.Is(out BaseAIEntity body) ? body : null;
        if (oldTargetAIEntity != null)
            oldTargetAIEntity.ChangeOutlineShader(true, true);
    }

    void UnitProcessTouchTerrain()
    {
        // Players who click through a dialogue often click once too often: ignore that click.
        if (
            Moment.HasJustTalked
            || !SettingUIOptions._autoMove_Touch
            || !APARaycast.RaycastAll(mMouseRay, Farthest, GLayers.Mask_Terrain, _groundHits)
        )
            return;
        var (place, normal) = (_groundHits[0].point, _groundHits[0].normal);
        // A click on a house leads to the house, not to the ground hidden behind it.
        if (_sight.Distance < _groundHits[0].distance - Hidden)
            (place, normal) = (ConstUtil.GetNavPos(_sight.Point), Vector3.UnitY);
        Auto.SetJourneyModeByTouch(eAutoCommandType.Move, ConstUtil.GetCurrentZoneID(), 0, place, normal);
    }

    /// <summary>Calls the nearest <see cref="TouchBoundObject"/> under the pointer. These take precedence over entities.</summary>
    bool UnitProcess_TouchBoundObjectList()
    {
        var (best, nearest) = ((TouchBoundObject)null, Farthest);
        foreach (var box in TouchBoundObjectList.Values)
            if (box != null && box._Bounds.IsHitBy(mMouseRay, out var distance) && distance < nearest)
                (best, nearest) = (box, distance);
        if (best == null)
            return false;
        best.OnTouch?.Invoke(nearest);
        return true;
    }
}

/// <summary>Box in the world that raises an event when it is clicked, with the distance from the camera.</summary>
public sealed class TouchBoundObject : Component
{
    public string strKey = "";
    public Bounds _Bounds = new(default, new(0.5f));
    public Action<float> OnTouch;

    protected override void OnCreated()
    {
        if (strKey.Length > 0)
            TouchObject.instance.TouchBoundObjectList[strKey] = this;
    }

    protected override void OnDestroyed()
    {
        if (strKey.Length > 0 && TouchObject.IsCreated() && TouchObject.instance.TouchBoundObjectList.GetValueOrDefault(strKey) == this)
            TouchObject.instance.TouchBoundObjectList.Remove(strKey);
    }
}
