namespace Vandor.Client;

/// <summary>Entity for the hero on display: plays the sounds and effects of his animations without a zone around him.</summary>
public sealed class DemoCharObj : BaseEntity
{
    protected override void OnCreated()
    {
        base.OnCreated();
        SetMyAvatar(true);
    }

    public void Watch(ModelObj model, int classId)
    {
        SetMyAnimator(model.mAniModel);
        MecanimEventEmitterWithExcel.Attach(this, eAnimEntityType.Player, GExcelTableMgr.EntityTable.TryGetData(classId)?.Prefab ?? "");
    }

    public override void OnAnimEvent_Effect(int stateHash, string param) => ParseEffectParam(param, 0);

    public override void OnAnimEvent_Sound(int stateHash, string param) =>
        SoundMgr.instance.PlaySoundEffectAtPos(GExcelTableMgr.SoundTable.TryGetData(param), Pos, Vector3.Zero);
}
