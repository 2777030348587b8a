/*
 * Hands out one resource per pair of animation GUID and mesh, so that equal models share
 * materials, matrix texture and loop clock. A resource is made for the first model that registers
 * and destroyed with the last that unregisters. In between, OnUpdate has it check its models.
 */
namespace Vandor.Client;

/// <summary>Manager of the resources that models of the same kind share. It updates in each frame which of them are visible.</summary>
public sealed class GPUSkinningPlayerResourceManager : MonoSingleton<GPUSkinningPlayerResourceManager>
{
    readonly List<GPUSkinningResource> mSkinResources = [];

    public void Register(
        GPUSkinningAnimation animData,
        GPUSkinningMesh meshData,
        Material materialData,
        RawData textureRawData,
        GPUSkinningModelMesh model,
        out GPUSkinningResource outSkinResource
    )
    {
        outSkinResource = null;
        if (animData is null || meshData is null || materialData is null || textureRawData is null || model == null)
            return;
        outSkinResource = mSkinResources.Find(one => one.AnimationData.guid == animData.guid && one.MeshData == meshData);
        if (outSkinResource is null)
            mSkinResources.Add(outSkinResource = new(animData, meshData));
        // The material isn't part of the key: the variants and the texture are made for the first
        // model, and later models get those.
        outSkinResource.InitMaterial(materialData);
        outSkinResource.MatrixTexData ??= GPUSkinningUtil.CreateTexture2D(textureRawData, animData);
        outSkinResource.Add(model);
    }

    public void Unregister(GPUSkinningModelMesh model)
    {
        // Remove is the test and also takes the model out. It is true only for a resource that
        // held the model.
        var index = mSkinResources.FindIndex(one => one.Remove(model));
        if (index < 0 || mSkinResources[index].MyModels.Count > 0)
            return;
        mSkinResources[index].Destroy();
        mSkinResources.RemoveAt(index);
    }

    protected override void OnUpdate()
    {
        for (var i = 0; i < mSkinResources.Count; i++)
            mSkinResources[i].UpdateCullingBounds();
    }
}
