/*
 * Builds two root objects in the zone and registers the object pools below them. SpawnInit must
 * run before the layers can be hidden or scaled; WorldUI calls it once the spawner exists. Objects
 * are then fetched from SpawnerMgr by pool name, while the Show and Hide methods tint a whole
 * layer through the sprite on its root.
 */
namespace Vandor.Client;

/// <summary>Pools of small interface objects in the zone: damage numbers, item notices and marks. Each of the two layers can be hidden as a
/// whole.</summary>
public sealed class UISpawn : MonoSingletonDestroyOnLoad<UISpawn>
{
    const float MAX_HUDSCALE = 0.74f,
        LeastZoom = 0.4f;
    const int mDamageHUDPoolCount = 30;
    /// <summary>
    /// Hiding is done by a transparent tint rather than by deactivation, so the objects stay active
    /// and their timers run on.
    /// </summary>
    static readonly Color Unseen = new(0, 0, 0, 0);

    SceneObject mSundryRoot,
        mDamageHUDRoot;
    Sprite mSprSundryHURRoot,
        mSprDamageHURRoot;

    public SceneObject _sundryRoot => mSundryRoot;

    public void SpawnInit()
    {
        // Removes the roots of an earlier call, so that a repeated SpawnInit doesn't leave two
        // sets.
        GUtilCore.SafeDestroyImmediate(mSundryRoot);
        GUtilCore.SafeDestroyImmediate(mDamageHUDRoot);
        mSprSundryHURRoot = NewRoot("SundryPool", 1);
        mSprDamageHURRoot = NewRoot("DamageHUDPool", MAX_HUDSCALE);
        (mSundryRoot, mDamageHUDRoot) = (mSprSundryHURRoot.Owner, mSprDamageHURRoot.Owner);
        Register(eSpawnPoolType.UI_BufferHUD, "BufferHUD", 3, mSundryRoot);
        Register(eSpawnPoolType.UI_HuntItemNotify, "HuntItemNotify", 5, mSundryRoot);
        Register(eSpawnPoolType.UI_UIItemNotify, "UIItemNotify", 5, mSundryRoot);
        Register(eSpawnPoolType.UI_GatherMark, "GatherMark", 3, mSundryRoot);
        Register(eSpawnPoolType.UI_DialogMark, "DialogMark", 2, mSundryRoot);
        Register(eSpawnPoolType.UI_DamageHUD, "DamageHUD", mDamageHUDPoolCount, mDamageHUDRoot);
    }

    /// <summary>
    /// The root gets a sprite only to carry the tint for its layer.
    /// </summary>
    Sprite NewRoot(string name, float scale)
    {
        var root = GUtilCore.NewGameObj(Owner, name);
        root.Transform.LocalScale = new(scale);
        return root.Add<Sprite>();
    }

    /// <summary>Creates a pool of interface objects from a template.</summary>
    public static void Register(eSpawnPoolType pool, string template, int count, SceneObject root, bool grows = false)
    {
        var spawner = SpawnerMgr.instance;
        // A name that is already registered is left alone, which makes repeated calls harmless.
        // The pools made in SpawnInit leave grows at false, while those of WorldUI pass true.
        if (!spawner.IsSpawn(pool.ToString()))
            spawner.Register(
                pool.ToString(),
                Resources.Load<SceneObject>("ingameui", template),
                count,
                ObjectCache.eSpawnType.UI,
                ObjectCache.Type.FixedLimit,
                root,
                grows
            );
    }

    public void ShowSundryHUD() => Tint(mSprSundryHURRoot, Color.White);

    public void HideSundryHUD() => Tint(mSprSundryHURRoot, Unseen);

    public void ShowDamageHUD() => Tint(mSprDamageHURRoot, Color.White);

    public void HideDamageHUD() => Tint(mSprDamageHURRoot, Unseen);

    static void Tint(Sprite root, Color color)
    {
        // Before SpawnInit there is no root, and the call does nothing.
        if (root != null)
            root.Color = color;
    }

    /// <summary>Makes damage numbers smaller when the camera is farther away.</summary>
    public void SetScaleDamageHUD(float value)
    {
        // Full size, 0.74, holds up to a value of 0.66; at 0.8 the scale is 1.4 - 0.8 = 0.6.
        // Values below 0.4 count as 0.4.
        if (mDamageHUDRoot != null)
            mDamageHUDRoot.Transform.LocalScale = new(MathF.Min(1.4f - MathF.Max(value, LeastZoom), MAX_HUDSCALE));
    }
}

/// <summary>
/// The member's name, not its number, is the key of the pool: registering and spawning both turn it
/// into a string.
/// </summary>
public enum eSpawnPoolType
{
    UI_EntityHUD,
    UI_DamageHUD,
    UI_SliderHUD,
    UI_TargetMark,
    UI_QuestMark,
    UI_GatherMark,
    UI_DialogMark,
    UI_BufferHUD,
    UI_HuntItemNotify,
    UI_UIItemNotify,
    UI_PetRaceRankHUD,
}
