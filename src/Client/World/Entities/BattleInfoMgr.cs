namespace Vandor.Client;

/// <summary>The present level: who I am in it, and the roots under which its entities hang, one for each kind.</summary>
public sealed class BattleInfoMgr : MonoSingletonDestroyOnLoad<BattleInfoMgr>
{
    readonly SceneObject[] mEntityObjectRootList = new SceneObject[(int)eEntityObjectRoot.Max];

    public BasePlayer mMyPlayer { get; private set; }
    public SceneObject mLevelRoot { get; private set; }
    /// <summary>I stand where nobody may fight.</summary>
    public bool _isSafetyZone { get; set; }

    public static BasePlayer MyPlayer => IsCreated() ? instance.mMyPlayer : null;
    public SceneObject LevelRoot => mLevelRoot;

    protected override void AwakeSelf() => SetParent("Manager - Volatile");

    public void SetLevelRoot()
    {
        if (mLevelRoot == null) mLevelRoot = new SceneObject("Level Root");
        for (var i = 0; i < mEntityObjectRootList.Length; i++)
            if (mEntityObjectRootList[i] == null) mEntityObjectRootList[i] = new SceneObject(((eEntityObjectRoot)i).ToString(), mLevelRoot.Transform);
    }

    public SceneObject GetEntityObjectRoot(eEntityObjectRoot root)
    {
        if (mLevelRoot == null) SetLevelRoot();
        return mEntityObjectRootList[(int)root];
    }

    public SceneObject MobRoot => GetEntityObjectRoot(eEntityObjectRoot.Monsters);
    public SceneObject PetsRoot => GetEntityObjectRoot(eEntityObjectRoot.Pets);
    public SceneObject VehicleRoot => GetEntityObjectRoot(eEntityObjectRoot.Vehicle);
    public SceneObject EtcRoot => GetEntityObjectRoot(eEntityObjectRoot.Etc);

    /// <summary>This is me, and the camera follows.</summary>
    public void SetRPGCamera(BasePlayer player)
    {
        mMyPlayer = player;
        AutoPlayUtil.instance.ClearFocusEntity();
    }
}
