namespace Vandor.Client;

/// <summary>An arrow or a ball of fire on its way; the hit itself comes from the server.</summary>
public sealed class Projectile : Component
{
    const float Speed = 26, FarReach = 8;
    BaseEntity _target;

    /// <summary>Nothing for what is done with the hand.</summary>
    public static void Launch(BaseEntity from, BaseEntity to, int skillId)
    {
        if (to == null || skillId >= 9000 || GExcelTableMgr.SkillActiveTable.TryGetData(skillId) is not { FireRange: > FarReach } || ConstSkill.IsEvadeSkill(skillId)) return;
        var kind = from._netObjectInfo._classId == (int)ePlayerClassId.Ranger ? 4 : 2;
        var made = GUtilCore.NewPrefabGameObj(Resources.Load<SceneObject>("vfx_common", $"projectile_{kind}"), null);
        if (made == null) return;
        made.Transform.Position = from.ChestPos + from.Forward * 0.5f;
        made.SetActive(true);
        made.Add<Projectile>()._target = to;
        Engine.Objects.Destroy(made, 2);
    }

    protected override void OnUpdate()
    {
        if (_target == null) { Engine.Objects.Destroy(Owner); return; }
        var way = _target.ChestPos - Transform.Position;
        var step = Speed * Clock.Delta;
        if (way.Length() <= step) { Engine.Objects.Destroy(Owner); return; }
        Transform.Position += Vector3.Normalize(way) * step;
    }
}
