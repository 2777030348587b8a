namespace Vandor.Client;

/// <summary>Root of the interface objects drawn at entities in the zone, such as name plates.</summary>
public sealed class WorldUI : BaseUIWndSingletonDestroyOnLoad<WorldUI>
{
    const int mEntityHUDPoolCount = 10,
        mTargetMarkPoolCount = 5;

    /// <summary>Interface units per unit of a name plate. Plates are laid out in metres above the head.</summary>
    const float PlateUnit = 60,
        ScreenUnits = 720,
        HideTime = 0.15f;

    public Camera view;

    SceneObject mGoRoot;
    Panel mPanel;
    TargetMark mTargetMark;

    public SceneObject _goRoot => mGoRoot;

    protected override void OnUpdate()
    {
        // The pools are created with the zone, shortly after the interface.
        if (SpawnerMgr.instance == null)
            return;
        CreateUI();
        // Hide the name plates behind windows, dialogues and banners, through which they would be visible.
        var hidden = !Moment.Allows(eAllowed.Names) || PopupUIWnd.instance._popupMessage.Is(out var message) && message.IsPresenting;
        mPanel.Alpha += (hidden ? -1 : 1) * Clock.Delta / HideTime;
    }

    public void CreateUI()
    {
        if (mGoRoot != null)
            return;
        (mGoRoot, mPanel) = (Owner, Get<Panel>());
        UISpawn.Register(eSpawnPoolType.UI_EntityHUD, "EntityHUD", mEntityHUDPoolCount, NewPool("EntityHUDPool", PlateUnit), grows: true);
        UISpawn.Register(eSpawnPoolType.UI_TargetMark, "TargetMark", mTargetMarkPoolCount, null, grows: true);
        UISpawn.instance.SpawnInit();
    }

    SceneObject NewPool(string name, float scale)
    {
        var pool = GUtilCore.NewGameObj(mGoRoot, name);
        pool.Transform.LocalScale = new(scale);
        return pool;
    }

    /// <summary>Converts a point of the world to the interface's space. Returns false if the point isn't on the screen.</summary>
    public static bool Project(Vector3 point, out Vector3 place)
    {
        place = TEMP_SPAWN_POS;
        var (world, it) = (Camera.Main, instance);
        if (world == null || it == null || it.view == null)
            return false;
        var seen = world.WorldToViewport(point);
        if (seen.Z < 0.5f || seen.X is < -0.15f or > 1.15f || seen.Y is < -0.15f or > 1.15f)
            return false;
        place = it.view.ViewportToWorld(new(seen.X, seen.Y, 0));
        place.Z = 0;
        return true;
    }

    /// <summary>Height in metres that lifts an object of the world above the name plate at a point. Plates keep their size on the screen, so
    /// the height grows with the distance.</summary>
    public static float HeightAbovePlate(Vector3 point, float units)
    {
        var world = Camera.Main;
        if (world == null)
            return units;
        var seen = world.WorldToViewport(point);
        var height = Vector3.Distance(
            world.ViewportToWorld(seen),
            world.ViewportToWorld(seen with { Y = seen.Y + units * PlateUnit / ScreenUnits })
        );
        // A camera that looks down sees the height shortened.
        return Math.Max(units, height / Math.Max(0.5f, world.Transform.Up.Y));
    }

    /// <summary>Whether terrain, a building or a tree hides a point of the world from the camera.</summary>
    public static bool IsHidden(Vector3 point)
    {
        var world = Camera.Main;
        if (world == null)
            return false;
        var way = world.Transform.Position - point;
        return Physics.Raycast(new Ray(point, way), out _, way.Length(), GLayers.Mask_Solid)
            || TreeCrowns.Hide(point, world.Transform.Position);
    }

    /// <summary>Moves the ring to the entity that my hero attacks; null hides it.</summary>
    public void ShowAttackTargetMark(BaseEntity entity)
    {
        if (
            mTargetMark == null
            && entity != null
            && SpawnerMgr.instance.Spawn(nameof(eSpawnPoolType.UI_TargetMark), TEMP_SPAWN_POS).Is(out var made)
        )
        {
            mTargetMark = made.Get<TargetMark>();
            if (mTargetMark != null)
                mTargetMark.SetTargetMarkType(true);
        }
        if (mTargetMark == null)
            return;
        if (entity == null)
        {
            mTargetMark.Owner.SetActive(false);
            mTargetMark.SetFollowTargetMark(null, 0);
            return;
        }
        if (!mTargetMark.Owner.Active)
        {
            mTargetMark.Owner.SetActive(true);
            mTargetMark.SetHUDActive(true);
        }
        if (mTargetMark.TargetTransform != entity.Transform)
            mTargetMark.SetFollowTargetMark(entity.Transform, entity._entityId);
    }
}
