/*
 * Shows fading copies of a moving model and reuses them instead of building new ones each time.
 * The Show that takes a string hands valid input to the one that takes a material, which finds or
 * makes the entity's pool, picks an image and lets ResetAndPlay copy the model's current pose. The
 * image then runs by itself, fading in OnUpdate until it hides. Its remaining time also tells Show
 * which image to reuse. A repeated sweep destroys pools that have been idle too long.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>Manager of afterimages: transparent copies of a moving entity, each in the pose that it had when the copy was made.</summary>
public sealed class AfterImageEffectMgr2 : MonoSingletonDestroyOnLoad<AfterImageEffectMgr2>
{
    const int ImagesOfOne = 5;
    const float SweepEvery = 10,
        IdleFor = 120,
        LongestLife = 10;

    static readonly string[] mPathAfterImageMaterialList =
    [
        .. new[] { "Default", "Red", "Green", "Blue", "Purple", "Orange", "Yellow" }.Select(
            (name, i) => $"Etc/AfterImageMaterial/{i}_AfterImage_{name}"
        ),
    ];

    sealed class AfterImagePool(long objectId, SceneObject container)
    {
        public readonly long mObjectId = objectId;
        public readonly SceneObject mGo = container;
        public readonly List<AfterImageEffectObj2> mAfterImageObjList = [];
        public double mUsedLastTime;
    }

    readonly List<Material> mAfterImageMaterialList = [];
    readonly List<AfterImagePool> mAfterImagePoolList = [];

    protected override void AwakeSelf()
    {
        foreach (var path in mPathAfterImageMaterialList)
            if (Resources.Load<Material>(path) is { } material)
                mAfterImageMaterialList.Add(material);
            else
                GLog.LogError("AfterImageEffect(null) : " + path);
    }

    protected override void OnStarted() => Repeat(CheckAndDestroyUnsedPool, SweepEvery, SweepEvery);

    /// <summary>Shows an afterimage. The parameter holds the index of the colour and the seconds, for example "2|0.5".</summary>
    public void Show(long objectId, SceneObject goModel, string param)
    {
        // Needs exactly two parts, and both limits on the seconds are exclusive: "2|0.5" takes the
        // material at index 2 for half a second, while "2|0" and "2|10" are refused. The invariant
        // culture keeps the point a decimal separator on every system.
        if (
            goModel != null
            && param?.Split('|') is [var number, var seconds]
            && int.TryParse(number, NumberStyles.Integer, CultureInfo.InvariantCulture, out var index)
            && index >= 0
            && index < mAfterImageMaterialList.Count
            && float.TryParse(seconds, NumberStyles.Float, CultureInfo.InvariantCulture, out var life)
            && life is > 0 and < LongestLife
        )
            Show(objectId, goModel, mAfterImageMaterialList[index], life);
        else
            GUtilCore.Err_FuncDesc("AfterImageEffect.Show", objectId, goModel, param);
    }

    public void Show(long objectId, SceneObject goModel, Material mtrl, float tmLife)
    {
        if (goModel == null || mtrl == null)
            return;
        var pool = mAfterImagePoolList.Find(pool => pool.mObjectId == objectId);
        if (pool == null)
            mAfterImagePoolList.Add(pool = new(objectId, new SceneObject($"aie_{objectId}_{goModel.Name}", Transform)));
        pool.mUsedLastTime = Clock.Real;
        var images = pool.mAfterImageObjList;
        // Below the limit only a finished image is reused, and null leads to a new one. At the
        // limit the image with the least time left is taken, even if it is still visible.
        var image = images.Count < ImagesOfOne ? images.Find(image => image._remainTime <= 0) : images.MinBy(image => image._remainTime);
        if (image == null)
            images.Add(image = new SceneObject($"aieffectobj_{images.Count}", pool.mGo.Transform).Add<AfterImageEffectObj2>());
        image.ResetAndPlay(goModel, mtrl, tmLife);
    }

    /// <summary>Marks the pool of an entity that no longer exists, so that the next check removes it.</summary>
    public void RemovePool(long objectId)
    {
        // A Show for the same id before the sweep sets a new time and so keeps the pool.
        foreach (var pool in mAfterImagePoolList)
            if (pool.mObjectId == objectId)
                pool.mUsedLastTime = 0;
    }

    void CheckAndDestroyUnsedPool()
    {
        // Runs backwards because RemoveAt shifts the later pools down.
        for (var i = mAfterImagePoolList.Count - 1; i >= 0; i--)
        {
            if (Clock.Real - mAfterImagePoolList[i].mUsedLastTime <= IdleFor)
                continue;
            GUtilCore.SafeDestroy(mAfterImagePoolList[i].mGo);
            mAfterImagePoolList.RemoveAt(i);
        }
    }
}

/// <summary>Afterimage of an entity. Its parts are reused and only take the new pose.</summary>
public sealed class AfterImageEffectObj2 : Component
{
    const string RimColor = "_RimColor",
        NotWings = "effect_wing",
        NotShadows = "shadow";

    static readonly List<MeshRenderer> Sources = [];

    static void ResetStatics() => Sources.Clear();

    readonly Dictionary<string, MeshRenderer> mClones = [];
    float mLifeTimeMax,
        mLifeReaminTime;
    Color mMatColor;

    public float _remainTime => mLifeReaminTime;

    public void ResetAndPlay(SceneObject goEntity, Material defaultMtrl, float tmLife)
    {
        // Read on each use, since a reused clone keeps its first material copy and takes only the
        // new colour, through Fade.
        mMatColor = defaultMtrl.GetColor(RimColor);
        mLifeTimeMax = mLifeReaminTime = tmLife;
        // Hides parts left from the last use that the model may no longer show; the loop below
        // turns on those it finds.
        foreach (var clone in mClones.Values)
            clone.Owner.SetActive(false);
        // The list is shared by all images to save allocations, so its content only counts within
        // this call.
        Sources.Clear();
        goEntity.GetAllInChildren(Sources);
        foreach (var source in Sources)
        {
            if (!source.Enabled || source.Name.Contains(source is SkinnedRenderer ? NotWings : NotShadows, StringComparison.Ordinal))
                continue;
            if (!mClones.TryGetValue(source.Name, out var clone))
                mClones.Add(source.Name, clone = CloneOf(source, defaultMtrl));
            Pose(source, clone);
            clone.Owner.SetActive(true);
        }
        Fade();
        Owner.SetActive(true);
    }

    MeshRenderer CloneOf(MeshRenderer source, Material mtrl)
    {
        var own = new SceneObject(source.Name, Transform) { Layer = source.Owner.Layer };
        own.SetActive(false);
        // The clone is of the same kind as its source, so that Pose can copy bones. It gets its
        // own copy of the material because each image fades separately.
        var clone = source is SkinnedRenderer ? own.Add<SkinnedRenderer>() : own.Add<MeshRenderer>();
        (clone.CastsShadow, clone.Materials) = (false, [mtrl.Copy()]);
        return clone;
    }

    static void Pose(MeshRenderer source, MeshRenderer clone)
    {
        clone.Mesh = source.Mesh;
        Place(source.Transform, clone.Transform);
        if (!source.Is(out SkinnedRenderer skin) || !clone.Is(out SkinnedRenderer own))
            return;
        // Bones are rebuilt only when their number changes. A missing bone still gets an object,
        // so that the indices match those of the source.
        if (own.Bones.Length != skin.Bones.Length)
        {
            GUtilCore.SafeDestroyChildAll(own.Owner);
            own.Bones = Array.ConvertAll(skin.Bones, bone => new SceneObject(bone == null ? "" : bone.Name, own.Transform).Transform);
            own.RootBone = own.Transform;
        }
        // The clone itself was placed first, because moving it afterwards would carry its bones
        // along.
        for (var i = 0; i < own.Bones.Length; i++)
            if (skin.Bones[i] != null)
                Place(skin.Bones[i], own.Bones[i]);
    }

    static void Place(Transform from, Transform to) =>
        (to.Position, to.Rotation, to.LocalScale) = (from.Position, from.Rotation, from.Scale);

    protected override void OnUpdate()
    {
        mLifeReaminTime -= Clock.Delta;
        Fade();
        if (mLifeReaminTime <= 0)
            Owner.SetActive(false);
    }

    void Fade()
    {
        // With a life of 0.5 and 0.125 left, the ratio is 0.75. The clamp catches the last frame,
        // when the time left drops below zero. The life is the divisor, so it must not be zero.
        var ratio = Math.Clamp(1 - mLifeReaminTime / mLifeTimeMax, 0, 1);
        foreach (var clone in mClones.Values)
            clone.Material.SetColor(RimColor, mMatColor with { A = MyUtil.LerpSin1(1, 0, ratio) });
    }
}
