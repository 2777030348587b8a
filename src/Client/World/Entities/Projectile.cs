namespace Vandor.Client;

/// <summary>An arrow or a ball of fire on its way; the hit itself comes from the server.</summary>
public sealed class Projectile : Component
{
    const float Speed = 26;
    BaseEntity _target;

    public static void Launch(BaseEntity from, BaseEntity to, int skillId)
    {
        var kind = from.mNetObjectInfo._classId == (int)ePlayerClassId.Ranger ? 4 : 2;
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
