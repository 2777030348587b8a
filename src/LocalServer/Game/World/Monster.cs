using System.Numerics;
using Vandor.GameData;

namespace Vandor.LocalServer;

public sealed partial class Monster : Creature
{
    public required TData_EntityMonster Row;
    public required TData_DisposeMob Spawn;
    public int Skill;

    /// <summary>What it can do beside that, and when it may again.</summary>
    public TData_EntityMonsterSkill[] Feats = [];
    public readonly Dictionary<int, double> ReadyAt = [];
    public Player? Target;
    public Vector3 Home,
        Goal;

    /// <summary>The corners still before it.</summary>
    public readonly Queue<Vector3> Way = [];
    public bool Walking => Way.Count > 0;
    public float Speed;
    protected override (Vector3 Goal, MOVE_MODE Mode) Course =>
        Walking ? (Way.Last(), Speed > Row.WalkSpeed ? MOVE_MODE.MOVE_RUN : MOVE_MODE.MOVE_WALK) : (Position, MOVE_MODE.MOVE_STOP);
    public double ThinkAt,
        WandersAt,
        AttackAt,
        BackAt,
        HeldUntil;

    /// <summary>It has given up a hunt, and turns round to nobody before it is home again.</summary>
    public double HomeBy;

    /// <summary>Which heroes hurt it, and how much: the reward goes to the one who did most, though he may have signed in again meanwhile.</summary>
    public readonly Dictionary<long, float> Hurt = [];

    public float HurtBy(Player player) => Hurt.GetValueOrDefault(player.Character!.Id);
}
