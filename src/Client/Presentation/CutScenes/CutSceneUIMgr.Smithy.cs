namespace Vandor.Client;

// Animation of the blacksmith's work: an item on the anvil, and the item that it becomes.
public sealed partial class CutSceneUIMgr
{
    const float Turns = 2.07f,
        Hammers = 4;
    const string Anvil = "Under_Effect/UI/Item_Plane/Item/";

    SceneObject mGoBlacksmithEffect;
    int mBlacksmithEffectAfterID;
    Action _smithed;

    /// <summary>Plays the animation below an object of a popup. The callback is called once, when the animation ends or is stopped. Without
    /// a resulting item the first one stays visible.</summary>
    public void Blacksmith_Effect(SceneObject place, int itemId, int resultItemId, bool isSuccess, Action callback)
    {
        _smithed = null;
        Blacksmith_EffectStop();
        mGoBlacksmithEffect = GUtil.LoadUIEffect(isSuccess ? "Ani_Success_vfx" : "Ani_Failure_vfx", place, Vector3.Zero);
        if (mGoBlacksmithEffect == null)
        {
            callback();
            return;
        }
        mGoBlacksmithEffect.Transform.LocalScale = Vector3.One;
        var panel = mGoBlacksmithEffect.Get<Panel>();
        panel.Depth = place.GetInParents<Panel>().Depth + 1;
        GUtil.SetUIEffectRenderQueue(mGoBlacksmithEffect, panel);
        (_smithed, mBlacksmithEffectAfterID) = (callback, resultItemId);
        LayOnAnvil(itemId);
        if (resultItemId != 0)
            Delay(Blacksmith_EffectAfter, Turns);
        if (!isSuccess && mGoBlacksmithEffect.GetInChildren<ShakeObject>().Is(out var failed))
            failed.Delay(() => failed.StartShake(9, 0.6f), Turns);
        Delay(Blacksmith_EffectStop, Hammers);
    }

    void LayOnAnvil(int itemId)
    {
        var row = GExcelTableMgr.ItemTable.TryGetData(itemId);
        var frame = row == null ? "03_item_bg_00" : ConstItem.ItemQualityTypeSprName(row);
        GUtil.SetUISpriteAtlasSpr(mGoBlacksmithEffect, Anvil + "spr_item_bg", "MainUI_Atlas2", frame);
        GUtil.SetUISpriteAtlasSpr(mGoBlacksmithEffect, Anvil + "spr_item", row?.IconAtlas ?? "MainUI_Atlas2", row?.IconSprite ?? frame);
    }

    public void Blacksmith_EffectAfter()
    {
        if (mBlacksmithEffectAfterID != 0 && mGoBlacksmithEffect != null)
            LayOnAnvil(mBlacksmithEffectAfterID);
    }

    /// <summary>Stops the animation and calls the callback. The popup removes the objects itself.</summary>
    public void Blacksmith_EffectStop()
    {
        if (mGoBlacksmithEffect == null)
            return;
        Cancel(Blacksmith_EffectStop);
        Cancel(Blacksmith_EffectAfter);
        (mGoBlacksmithEffect, mBlacksmithEffectAfterID) = (null, 0);
        var smithed = _smithed;
        _smithed = null;
        smithed?.Invoke();
    }
}
